/*
 * Gives tests one application object, runtimes that live in a temporary folder, and helpers to
 * wait and to handle files. A TestRuntime first makes sure of the application and then builds its
 * Runtime. The application belongs to a global test environment, which ends it after the last
 * test. Waiting turns nested event loops, so timers and sockets go on meanwhile.
 */
#include "host/testing/testruntime.h"

#include "host/shell/kxapplication.h"

#include <QApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QFile>
#include <QFileInfo>
#include <QTimer>

#include <gtest/gtest.h>

#include <stdexcept>

namespace
{
// The toolkit wants its application object gone before the process tidies up.
class ApplicationEnvironment : public testing::Environment
{
public:
    void TearDown() override { application.reset(); }
    std::unique_ptr<QApplication> application;
};

// The test framework owns and deletes the environment; this pointer only borrows it.
auto* const environment =
    static_cast<ApplicationEnvironment*>(testing::AddGlobalTestEnvironment(new ApplicationEnvironment));
} // namespace

QApplication& testApplication()
{
    if (!qApp) {
        if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
            qputenv("QT_QPA_PLATFORM", "offscreen");
        qputenv("PANDO_TEST_SERVICE", "1"); // tests bend its answers
        // Static, since the toolkit keeps references to the count and the arguments for as long as
        // the application lives.
        static int count = 1;
        static char name[] = "pando";
        static char* arguments[] = {name, nullptr};
        environment->application = std::make_unique<KxApplication>(count, arguments);
    }
    return *qApp;
}

void endTestApplication()
{
    environment->application.reset();
}

TestRuntime::TestRuntime()
{
    testApplication();
    restart();
}

QString TestRuntime::user(const QString& path) const
{
    return m_folder.filePath(QStringLiteral("user/") + path);
}

QString TestRuntime::install(const QString& path) const
{
    return m_folder.filePath(QStringLiteral("install/") + path);
}

void TestRuntime::restart()
{
    // The old runtime has to be gone before the new one starts on the same folders; the assignment
    // alone would build the new one first.
    m_runtime.reset();
    m_runtime = std::make_unique<Runtime>(Runtime::Options{user(), install()});
}

bool waitUntil(const std::function<bool()>& condition, int ms)
{
    QElapsedTimer timer;
    timer.start();
    // The condition comes first, so one that already holds succeeds even with a time of 0.
    while (!condition()) {
        if (timer.elapsed() > ms)
            return false;
        QEventLoop loop;
        QTimer::singleShot(2, &loop, &QEventLoop::quit);
        loop.exec();
    }
    return true;
}

void runEvents(int ms)
{
    QElapsedTimer timer;
    timer.start();
    waitUntil([&] { return timer.elapsed() >= ms; }, ms);
}

void layKeys(const QString& home)
{
    QDir().mkpath(home);
    QFile::copy(testApplication().applicationDirPath() + QStringLiteral("/testing/secrets.json"),
                home + QStringLiteral("/secrets.json"));
}

void writeFile(const QString& path, const QByteArray& content)
{
    QDir().mkpath(QFileInfo(path).absolutePath());
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
        throw std::runtime_error("cannot write " + path.toStdString());
}

QByteArray readFile(const QString& path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}
