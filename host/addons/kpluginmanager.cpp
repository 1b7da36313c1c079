/*
 * Finds the add-ons of the installation, hands them out by name and loads their libraries on
 * request. The manager reads the manifests once, when it is built, and keeps a KPlugin in the
 * state Known for each one whose name matches its folder. KPlugin::load() later checks the
 * library's place and digest before it is loaded, and resolve() gives functions only once that has
 * succeeded. The static and free functions reach their services through the running Runtime and
 * give a null, empty or false answer without one.
 */
#include "host/addons/kpluginmanager.h"

#include "host/addons/copilotentry.h"
#include "host/drawing/digest.h"
#include "host/runtime/folders.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/localpaths.h"
#include "host/runtime/runtime.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QHash>
#include <QJsonDocument>
#include <QJsonObject>

namespace
{

const QString LogTag = QStringLiteral("addons");

// Each start of the application asks again, and a library has tens of megabytes. The time of the last change to the
// file's record can't be set back, as that of its content can.
QByteArray digestOf(const QString& path)
{
    static QHash<QString, QByteArray> known;
    const QFileInfo info(path);
    // The key changes with the file, so a replaced library gets a new digest within the same run:
    // size 10, times 5 and 7 and path /a give "10|5|7|/a". The path comes last, so a "|" in it
    // can't be taken for a separator.
    const QString state =
        QStringLiteral("%1|%2|%3|%4")
            .arg(QString::number(info.size()), QString::number(info.lastModified().toMSecsSinceEpoch()),
                 QString::number(info.metadataChangeTime().toMSecsSinceEpoch()), info.absoluteFilePath());
    if (const auto it = known.constFind(state); it != known.cend())
        return *it;
    // A file that can't be opened or mapped gives an empty digest that isn't remembered, so a
    // later call tries again.
    QFile file(path);
    const uchar* bytes = file.open(QIODevice::ReadOnly) ? file.map(0, file.size()) : nullptr; // loading maps it, too
    if (!bytes)
        return {};
    constexpr int wholeLength = 32;
    // The array borrows the mapped bytes without copying them. It must not outlive the QFile,
    // whose end removes the mapping; the hex digest that is stored is a copy of its own.
    const QByteArray content = QByteArray::fromRawData(reinterpret_cast<const char*>(bytes), int(file.size()));
    return *known.insert(state, drawing::digestOf(content, wholeLength).toHex());
}

QVariantMap readManifest(const QString& path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    return QJsonDocument::fromJson(file.readAll()).object().toVariantMap();
}

} // namespace

KPlugin::KPlugin(const QString& folder, const QVariantMap& manifest, QObject* parent)
    : QObject(parent)
    , m_folder(folder)
    , m_manifest(manifest)
{
}

QString KPlugin::name() const
{
    return m_manifest.value(QStringLiteral("name")).toString();
}

QString KPlugin::version() const
{
    return m_manifest.value(QStringLiteral("version")).toString();
}

QString KPlugin::libraryPath() const
{
    return m_folder + QLatin1Char('/') + m_manifest.value(QStringLiteral("library")).toString();
}

// Only a loaded add-on returns early. A failed one goes through all the steps again, so it can
// succeed later, for instance once its library is there.
KPlugin::State KPlugin::load(unsigned, unsigned)
{
    if (m_state == Loaded)
        return m_state;

    const QString path = libraryPath();
    if (!LocalPaths::inside(ovrt::dirs::frameworks(), path))
        return fail(QStringLiteral("the library lies outside the installation"));
    const QByteArray digest = digestOf(path);
    if (digest.isEmpty())
        return fail(QStringLiteral("path not exist %1").arg(path));
    // Compared byte by byte with the output of toHex(), so the manifest has to spell the digest in
    // lower case. A manifest without one gives an empty array, which never equals the digest here,
    // and the library is refused.
    if (digest != m_manifest.value(QStringLiteral("digest")).toByteArray())
        return fail(QStringLiteral("the library is not the one that was installed"));

    // Loading runs the library's own initialisers, so the checks of place and digest have to come
    // before it.
    m_library = std::make_unique<QLibrary>(path);
    // Its objects may outlive the last call into it, so it stays until the process ends.
    m_library->setLoadHints(QLibrary::PreventUnloadHint | QLibrary::ResolveAllSymbolsHint);
    if (!m_library->load())
        return fail(m_library->errorString());
    // Set before the signal, so that a slot of loadSuccess can already call resolve().
    m_state = Loaded;
    emit loadSuccess();
    return Loaded;
}

// The common end of a failed load(). State and reason are stored before loadFailed is emitted, so
// its slots can read both.
KPlugin::State KPlugin::fail(const QString& reason)
{
    m_state = Failed;
    m_failure = reason;
    KxLoggerLite::writeError(LogTag, QStringLiteral("%1: %2").arg(name(), reason));
    emit loadFailed();
    return Failed;
}

QFunctionPointer KPlugin::resolve(const char* symbol) const
{
    // The state is asked first because m_library is null until load() has passed its checks.
    return m_state == Loaded ? m_library->resolve(symbol) : nullptr;
}

KPluginManager* KPluginManager::getInstance()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<KPluginManager>() : nullptr;
}

KPluginManager::KPluginManager()
{
    const QDir addons(ovrt::dirs::frameworks() + QStringLiteral("/addons"));
    const QStringList folders = addons.entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name);
    for (const QString& folder : folders) {
        const QString path = addons.filePath(folder);
        const QVariantMap manifest = readManifest(path + QStringLiteral("/manifest.json"));
        const QString name = manifest.value(QStringLiteral("name")).toString();
        // An unreadable or malformed manifest gives an empty name, which matches no folder, so it
        // is passed over here. Since the name must be that of the folder, two add-ons can't share
        // one. The manager is the parent and owns the objects; the hash merely points to them.
        if (name == folder)
            m_plugins.insert(name, new KPlugin(path, manifest, this));
    }
    registerInstanceObject(QStringLiteral("ovcopilotentrylite"), new CopilotEntry(this));
}

KPlugin* KPluginManager::getPlugin(const QString& name) const
{
    return m_plugins.value(name);
}

QString KPluginManager::getPluginPath(const QString& name, bool) const
{
    const KPlugin* plugin = getPlugin(name);
    return plugin ? plugin->localPath() : QString();
}

QString KPluginManager::getPluginResourcePath(const QString& name, bool) const
{
    return getPlugin(name) ? ovrt::dirs::resources(name) : QString();
}

// The instances are held by QPointer, so an object that was deleted without being withdrawn gives
// null here, as an unknown name does.
QObject* KPluginManager::getPluginInstanceObject(const QString& name) const
{
    return m_instances.value(name).data();
}

void KPluginManager::registerInstanceObject(const QString& name, QObject* object)
{
    if (object)
        m_instances.insert(name, object);
    else
        m_instances.remove(name);
}

QString ovpluginconfig::getPluginPath(const QString& name, const QString&)
{
    const KPluginManager* manager = KPluginManager::getInstance();
    return manager ? manager->getPluginPath(name) : QString();
}

// True as soon as a fitting manifest was found; it says nothing about whether the library loads.
bool ovpluginconfig::isPluginConfiged(const QString& name, const QString&)
{
    const KPluginManager* manager = KPluginManager::getInstance();
    return manager && manager->getPlugin(name);
}

void KLocalUrlConfigMgr::registerFolder(const QString& name, const QString& folder)
{
    m_folders.insert(name, folder);
}

QString KLocalUrlConfigMgr::folder(const QString& name) const
{
    return m_folders.value(name);
}

KLocalUrlConfigMgr* ovolite::GetLocalUrlConfigMgr()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<KLocalUrlConfigMgr>() : nullptr;
}
