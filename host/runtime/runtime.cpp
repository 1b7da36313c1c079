/*
 * Brings up the process-wide parts that the host relies on and takes them down again. The
 * constructor sets the folders first, because the log, the temporary folder and the configuration
 * are placed by them, then makes itself the running instance, loads the language and starts the
 * workers. The destructor ends the services while all the rest still stands, then the workers, and
 * after them the message handler, the log and the folder settings.
 */
#include "host/runtime/runtime.h"

#include "host/base/threadpool.h"
#include "host/runtime/folders.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"

#include <QCoreApplication>
#include <QDir>

#include <csignal>
#include <unistd.h>

namespace
{
Runtime* running = nullptr;
QtMessageHandler formerHandler = nullptr;

// What the toolkit and the code below report goes to the log as well.
void logMessage(QtMsgType type, const QMessageLogContext& context, const QString& text)
{
    // Said whenever a window without a screen is laid out or raised.
    if (text.startsWith(QLatin1String("This plugin does not support ")))
        return;
    if (type == QtWarningMsg || type == QtCriticalMsg)
        KxLoggerLite::writeWarning(QStringLiteral("toolkit"), text);
    if (type == QtFatalMsg)
        KxLoggerLite::writeFatal(QStringLiteral("toolkit"), text);
    if (formerHandler)
        formerHandler(type, context, text);
}

// Folders of processes that ended without tidying up. Their names hold the process.
void removeLeftovers(const QDir& folder)
{
    const QStringList names = folder.entryList({QStringLiteral("pando-*-*")}, QDir::Dirs | QDir::NoSymLinks);
    for (const QString& name : names) {
        // "pando-123-abcdef" gives 123. A part that is no number gives 0, and that folder is left
        // alone.
        const pid_t process = name.section(QLatin1Char('-'), 1, 1).toInt();
        const QFileInfo info(folder.filePath(name));
        // Signal 0 is not delivered, it only asks whether the process exists. Another error than
        // ESRCH, such as EPERM for a process of another user, does not prove that it is gone.
        const bool isGone = process > 0 && kill(process, 0) != 0 && errno == ESRCH;
        if (isGone && info.ownerId() == getuid())
            QDir(info.filePath()).removeRecursively();
    }
}

std::unique_ptr<QTemporaryDir> makeTemporary()
{
    removeLeftovers(QDir::temp());
    // Qt fills the XXXXXX with random characters and deletes the folder together with this object.
    return std::make_unique<QTemporaryDir>(
        QDir::temp().filePath(QStringLiteral("pando-%1-XXXXXX").arg(QString::number(getpid()))));
}
} // namespace

Runtime::Runtime(const Options& options)
{
    Q_ASSERT(!running);
    ovrt::setUserData(options.userFolder);
    ovrt::setInstallRoot(options.installFolder);
    const QString data = ovrt::dirs::zavuriData();
    // The data folder comes before the log folder, which lies in it.
    for (const QString& folder : {data, ovrt::dirs::zavuriHome(), _ovo_GetUserDirInfo(1), data + "/log"}) {
        if (!makePrivateFolder(folder))
            qWarning("%s cannot be made", qUtf8Printable(folder));
    }
    KxLoggerLite::open(data + QStringLiteral("/log"));
    // If logMessage were kept as the former handler, it would call itself without end.
    if (const QtMessageHandler handler = qInstallMessageHandler(logMessage); handler != logMessage)
        formerHandler = handler;

    m_temporary = makeTemporary();
    ovrt::setTemporary(m_temporary->path());
    m_config = std::make_unique<HostConfig>(ovrt::dirs::zavuriInstallRoot() + QStringLiteral("/config.json"),
                                            data + QStringLiteral("/config.json"));
    running = this;
    ovrt::i18n::loadLanguage();
    ovolite::KThreadPool::globalInstance()->start();
}

Runtime::~Runtime()
{
    // From here on service() still finds what exists but makes nothing new.
    m_isEnding = true;
    while (!m_services.empty()) {
        // Moved out and taken off the list first, so the object is destroyed at the end of the
        // round, when service() can no longer find it.
        const std::shared_ptr<void> last = std::move(m_services.back().second);
        m_services.pop_back();
    }
    ovolite::KThreadPool::globalInstance()->stop();
    running = nullptr;
    // When no handler was kept this is null, which brings back Qt's default.
    qInstallMessageHandler(formerHandler);
    KxLoggerLite::close();
    ovrt::setTemporary(QString());
    ovrt::setUserData(QString());
    ovrt::setInstallRoot(QString());
}

Runtime* Runtime::instance()
{
    return running;
}
