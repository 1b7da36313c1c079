// Starting and quitting with an add-on. A loaded library stays until the process ends, so each case has its own.
#include "host/addons/kpluginmanager.h"
#include "host/addons/runatload.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/testing/hostfixture.h"

#include <QPointer>
#include <QTimer>

#include <cstdio>

namespace
{

enum class AddOn { Installed, Missing, Damaged };

QString installation(const QTemporaryDir& folder, AddOn addOn)
{
    if (addOn == AddOn::Missing)
        return folder.path();
    const QString path = installationWithTestAddOn(folder);
    const QString library = path + "/frameworks/addons/zenpando/1.0.0.0/testaddon.so";
    // One byte too many is enough: the file is still there, but the start is expected to go on
    // without its command.
    if (addOn == AddOn::Damaged)
        writeFile(library, readFile(library) + "x");
    return path;
}

// Used in the child process, where a failed check must end with a code other than 0 for
// EXPECT_EXIT to notice; the condition goes to standard error.
#define REQUIRE(condition)                                                                                             \
    if (!(condition)) {                                                                                                \
        std::fprintf(stderr, "not so: %s\n", #condition);                                                              \
        std::_Exit(1);                                                                                                 \
    }

// In a process of its own.
void startAndQuit(AddOn addOn, bool aboutToQuitFirst)
{
    testApplication();
    const QTemporaryDir folder;
    const QTemporaryDir home;
    const Runtime runtime(Runtime::Options{home.path(), installation(folder, addOn)});
    const bool loads = addOn == AddOn::Installed;

    REQUIRE(kxApp->start({}));
    REQUIRE(KCommandFactory::isRegistered("GreetingCommand") == loads);
    REQUIRE(kxApp->coreApplication()->activePresentation());
    // One that nobody takes along when the windows go.
    const QPointer<KCommand> left =
        KCommandFactory::createCommand("GreetingCommand", kxApp->currentMainWindow(), nullptr);
    // The pointer clears itself when the command is deleted, so it tells later whether the command
    // outlived the windows.
    REQUIRE(bool(left) == loads);

    struct : KCommandFactoryItemBase {
        KCommand* create(QObject*, QObject*) const override { return nullptr; }
    } const forgotten;
    // Registered and never taken back, so the empty list of names after shutDown shows that
    // shutting down clears what an owner left behind.
    KCommandFactory::registerCommand("ForgottenCommand", &forgotten);

    int announced = 0;
    QObject::connect(kxApp, &KxApplication::quitting, [&] { ++announced; });
    if (aboutToQuitFirst) {
        // Posted before exec, since exec returns only after quit. This case goes through Qt's own
        // quit first and then through shutDown, and quitting must still be announced exactly once.
        QTimer::singleShot(0, kxApp, &QCoreApplication::quit);
        kxApp->exec();
    }
    kxApp->shutDown();
    REQUIRE(announced == 1);
    REQUIRE(kxApp->getMainWindows().isEmpty());
    REQUIRE(KCommandFactory::registeredNames().isEmpty());
    REQUIRE(!kxApp->aiBeautifyTool());
    if (left) {
        // The windows are gone by now; updating and deleting a command that survived them mustn't
        // crash, or the exit code wouldn't be 0.
        left->update();
        delete left;
    }
    runEvents(20);
    std::_Exit(0);
}

// What an add-on finds when its parts run.
struct Found {
    bool hadWindowAtLoad = false;
    bool hadDocumentAtCore = false;
    bool hadWindowAtCore = false;
    bool hadAllLater = false;
} found;

// The constructor runs while static objects are set up, before main, and hands over the code to
// run at load. That code resets found first, so the values describe the latest start.
struct Entry {
    Entry()
    {
        runAtLoad([] {
            found = {};
            found.hadWindowAtLoad = kxApp->currentMainWindow();
            QObject::connect(kxApp->coreApplication(), &IKApplication::coreInitialized, kxApp, [] {
                found.hadWindowAtCore = kxApp->currentMainWindow();
                found.hadDocumentAtCore = kxApp->coreApplication()->activePresentation();
                // A zero timer fires only once the event loop turns again, after the
                // coreInitialized handlers have returned.
                QTimer::singleShot(0, kxApp, [] {
                    _Presentation* document = kxApp->coreApplication()->activePresentation();
                    found.hadAllLater = kxApp->currentMainWindow() && document && document->selection().currentSlide();
                });
            });
        });
    }
} entry;

} // namespace

TEST(StartDeathTest, goesOnWithAndWithoutAnAddOn)
{
    // This style runs the test binary anew for each case instead of going on in a forked copy, so
    // the child begins without what this process has loaded.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto ends = testing::ExitedWithCode(0);
    EXPECT_EXIT(startAndQuit(AddOn::Installed, false), ends, "");
    EXPECT_EXIT(startAndQuit(AddOn::Installed, true), ends, "");
    EXPECT_EXIT(startAndQuit(AddOn::Missing, false), ends, "");
    EXPECT_EXIT(startAndQuit(AddOn::Damaged, true), ends, "");
}

class StartOrder : public HostFixture
{
};

TEST_F(StartOrder, registrationsComeFirstAndTheDocumentLast)
{
    EXPECT_FALSE(found.hadWindowAtLoad);
    EXPECT_TRUE(found.hadWindowAtCore);
    EXPECT_FALSE(found.hadDocumentAtCore);
    EXPECT_TRUE(found.hadAllLater);
}
