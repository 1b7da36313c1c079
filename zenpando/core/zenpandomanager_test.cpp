/*
 * Checks the module's life in the host: loading, deferred start, quitting and unloading, with the
 * commands and the tool it registers. The tests expect the module to be loaded when they begin, so
 * those about starting unload it first and load it again. Steps that the manager queues need turns
 * of the event loop before their results can be seen.
 */
#include "zenpando/core/zenpandomanager.h"

#include "host/addons/aibeautifytool.h"
#include "host/addons/kpluginmanager.h"
#include "host/addons/runatload.h"
#include "host/runtime/language.h"
#include "host/shell/commandrows.h"
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kskin.h"
#include "host/testing/hostfixture.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/moduleresources.h"
#include "zenpando/core/new_slide_button.h"
#include "zenpando/core/siblinglibraries.h"

class Module : public HostFixture
{
};

TEST_F(Module, isLoadedAndKnownToTheHost)
{
    ASSERT_TRUE(ZenPandoManager::instance());
    EXPECT_TRUE(kxApp->aiBeautifyTool());
    EXPECT_EQ(KPluginManager::getInstance()->getPluginInstanceObject("zenpando_openfulltxtbeautify"),
              ZenPandoManager::instance());
    EXPECT_TRUE(QFileInfo::exists(getModuleResourceDir() + "/mui/zh_CN/res/web/common/loading.html"));
    EXPECT_TRUE(getPomraBase() && getPomraNetWork() && getPomraCore() && getPomraCoreLite());
}

// Whoever adds a command lays its icon and its text in the catalogues beside it.
TEST_F(Module, bringsItsCommandsToTheirPlaces)
{
    QStringList slides;
    for (const CommandRow& row : commandRows("ribbon/Home/Slides"))
        slides.append(row.name);
    // Only the first four names and their order are fixed; rows behind them may change freely.
    EXPECT_EQ(slides.mid(0, 4).join(' '), "NewSlide NewSlideFromTemplate NewSlideGallery SlideLayout");
    EXPECT_EQ(commandRows("ribbon/Insert/Objects").at(3).className,
              "KxPandoOnlineGalleryTableCommand"); // the host's own is plain

    // Set before the ModuleResources are made, so that the texts are there in this language when
    // the rows are read.
    ovrt::i18n::setLanguage("zh_CN");
    const ModuleResources texts;
    for (const char* place : {"ribbon", "quickhelp", "menu", "pane", "status", "list", "feature"}) {
        for (const CommandRow& row : commandRows(place)) {
            // The first letter must lie above 0x250, beyond the Latin letters: "N" is 0x4E and
            // fails, while a Chinese character from 0x4E00 on passes. So a text left untranslated
            // is noticed.
            EXPECT_GT(row.text.at(0).unicode(), 0x250) << row.text.toStdString();
            // Rows of size "strip" are let through without an icon.
            EXPECT_TRUE(row.size == "strip" || !KDrawHelper::loadIcon(row.icon).isNull()) << row.icon.toStdString();
        }
    }
    // The language is global, so it is put back for the tests that follow.
    ovrt::i18n::setLanguage("en_US");
}

TEST_F(Module, leavesNothingBehindWhenUnloaded)
{
    // A QPointer turns null when its object is deleted, which lets the test see the manager's end
    // without touching freed memory.
    const QPointer<ZenPandoManager> manager(ZenPandoManager::instance());
    const QString command = "KxPandoSmartDiagramBridgeCommand";
    EXPECT_TRUE(std::unique_ptr<KCommand>(KCommandFactory::createCommand(command, &window(), nullptr)));
    // The manager is a QObject but no main window, so the factory must refuse it. The expected
    // null leaves nothing to delete.
    EXPECT_FALSE(KCommandFactory::createCommand(command, manager, nullptr)); // only for a main window
    kxApp->shutDown();
    EXPECT_FALSE(KCommandFactory::isRegistered(command));
    EXPECT_FALSE(manager);
    EXPECT_FALSE(ZenPandoManager::instance());
    EXPECT_FALSE(kxApp->aiBeautifyTool());
    EXPECT_TRUE(jsApiKeys().isEmpty());
    // Calls still queued for deleted objects would show themselves here.
    turn(3); // the host still runs its event loop
}

TEST_F(Module, givesTheFormerToolBack)
{
    // The former tool must be in place before the manager is constructed, as that is the moment
    // when it is remembered.
    runUnloadFunctions();
    IAiBeautifyTool former;
    kxApp->setAiBeautifyTool(&former);
    runLoadFunctions();
    EXPECT_NE(kxApp->aiBeautifyTool(), &former);
    runUnloadFunctions();
    EXPECT_EQ(kxApp->aiBeautifyTool(), &former);
    // The tool is a local of this test, so the application must not keep its address.
    kxApp->setAiBeautifyTool(nullptr);
}

TEST_F(Module, stopsItsServicesWhenTheHostQuits)
{
    bool told = false;
    QObject::connect(ZenPandoManager::instance(), &ZenPandoManager::quitBegins, [&] {
        told = true;
        // The flag has to be set before the signal goes out, so that listeners already see the
        // quitting state.
        EXPECT_TRUE(ZenPandoManager::instance()->isQuitting());
    });
    kxApp->shutDown();
    EXPECT_TRUE(told);
}

TEST_F(Module, startsAlsoWhenTheApplicationRunsAlready)
{
    runUnloadFunctions();
    ASSERT_FALSE(ZenPandoManager::instance());
    runLoadFunctions();
    // Registration is queued when the core is already initialised, so it is waited for rather than
    // expected at once.
    EXPECT_TRUE(waitUntil([] {
        return KPluginManager::getInstance()->getPluginInstanceObject("zenpando_openfulltxtbeautify") ==
               ZenPandoManager::instance();
    }));
}

TEST_F(Module, bearsQuittingBeforeItsDeferredStart)
{
    runUnloadFunctions();
    runLoadFunctions();
    // The start is still in the queue here. The turns that follow must not register the module
    // after all.
    kxApp->shutDown(); // no turn of the event loop in between
    turn(3);
    EXPECT_FALSE(KPluginManager::getInstance()->getPluginInstanceObject("zenpando_openfulltxtbeautify"));
}

TEST_F(Module, findsTheButtonThatAddsASlide)
{
    KxPandoSlideSmartWidget* widget = nullptr;
    KQuickHelpShadowButton* button = nullptr;
    // Without a view the answer is false and both pointers keep their null.
    EXPECT_FALSE(findNewSlideSmartButton(nullptr, &widget, &button, true));
    EXPECT_FALSE(widget || button);
    EXPECT_TRUE(findNewSlideSmartButton(&view(), &widget, &button, false));
    EXPECT_TRUE(widget && button);
}
