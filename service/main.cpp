// Local stand-in of the online services. Prints {"port": n} when it is ready, and ends when its standard input closes,
// so that it never outlives the application that started it.
#include "service/matching/fitting/measure.h"
#include "service/service.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QLoggingCategory>
#include <QSocketNotifier>
#include <QStandardPaths>
#include <QTimer>

#include <cstdio>
#include <future>
#include <unistd.h>

namespace
{

int fail(const char* message)
{
    std::fprintf(stderr, "pando-service: %s\n", message);
    return 1;
}

void quitWhenInputCloses(QCoreApplication& application)
{
    auto* notifier = new QSocketNotifier(STDIN_FILENO, QSocketNotifier::Read, &application);
    QObject::connect(notifier, &QSocketNotifier::activated, &application, [] {
        char ignored[256];
        if (read(STDIN_FILENO, ignored, sizeof ignored) <= 0)
            QCoreApplication::quit();
    });
}

} // namespace

int main(int argc, char** argv)
{
    // It measures texts, and so needs fonts, but no screen.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QLoggingCategory::setFilterRules(QStringLiteral("default.warning=false"));
    QGuiApplication application(argc, argv);
    QCoreApplication::setApplicationName("pando");

    QCommandLineParser options;
    options.addHelpOption();
    const QCommandLineOption data("data", "Folder for keys and uploads.", "folder",
                                  QStandardPaths::writableLocation(QStandardPaths::AppDataLocation));
    options.addOption(data);
    const QCommandLineOption port("port", "Port to listen on, if it is free.", "port", "0");
    options.addOption(port);
    options.process(application);

    const std::optional<Keys> keys = Keys::load(options.value(data));
    if (!keys)
        return fail("the keys in the data folder can be neither read nor made");
    Designs designs;
    if (!designs.load(QCoreApplication::applicationDirPath() + "/service-data"))
        return fail("there are no designs beside the program");

    Service service(options.value(data), *keys, designs);
    HttpServer server([&](const HttpRequest& request) { return service.answer(request); });
    if (!server.start(options.value(port).toUShort()))
        return fail("no free port");

    // The list takes a moment to read: beside all else, and before a person asks. Most tests never do.
    std::future<void> list;
    if (!qEnvironmentVariableIsSet("PANDO_TEST_SERVICE")) {
        list = std::async(std::launch::async, [&] { designs.all(); });
        QTimer::singleShot(std::chrono::seconds(3), [] { Measure().of("Fonts 字", {"Carlito", {}}); });
    }
    quitWhenInputCloses(application);
    std::printf("{\"port\": %d}\n", server.serverPort());
    std::fflush(stdout);
    const int code = QCoreApplication::exec();
    designs.stopReading(); // the application waits for the end, also when it is closed at once
    return code;
}
