// What the handlers of the pages answer, and what they leave alone.
#include "host/document/presentation.h"
#include "host/runtime/folders.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kappmgr.h"
#include "host/runtime/settings.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/testing/hostfixture.h"
#include "host/testing/httpresponder.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/pomra/kxpomraresourcehandler.h"
#include "zenpando/web/pomra/plugins_and_apps.h"
#include "zenpando/web/utils/host_access.h"

#include <QBuffer>
#include <QDirIterator>
#include <QImage>
#include <QJsonArray>
#include <QJsonDocument>
#include <QStandardPaths>

namespace
{
// Remembers what the page would be told.
class TestApi : public KxWebViewJsApiBase
{
public:
    // Works without a container: nothing is shown, and callbackToJS below collects what would go
    // to a page.
    TestApi()
        : KxWebViewJsApiBase(nullptr)
    {
        init();
    }
    void callbackToJS(const QString& function, const QString& text, bool) override
    {
        // The space separates the function from its text, as in pluginloadFailed
        // {"name":"../evil"}.
        told.append(function + QLatin1Char(' ') + text);
    }
    // The answer as JSON; "null" for none.
    QString ask(const QString& name, const QString& arguments)
    {
        QJsonValue answer;
        bool isAnswered = false;
        // Takes the same way as a call from a page: the slot is found by name, and the lambda
        // receives the answer whether it comes at once or later.
        dispatch(name, KxWebViewJSContext(JsonHelper::convertStringToQJson(arguments).toVariantMap(),
                                          [&](const QJsonValue& value) {
                                              answer = value;
                                              isAnswered = true;
                                          }));
        // Some handlers set no answer. The wait then runs out and the null that answer started
        // with is what the caller sees.
        waitUntil([&] { return isAnswered; });
        // The value may be a bare number or null, so it is wrapped in an array and the brackets
        // are cut off again: [7] becomes 7. Qt writes the members of an object sorted by key, so
        // the expected texts must list them in that order.
        const QByteArray text = QJsonDocument(QJsonArray{answer}).toJson(QJsonDocument::Compact);
        return QString::fromUtf8(text.mid(1, text.size() - 2));
    }

    QStringList told;
};

struct Case {
    const char* call;
    const char* arguments;
    const char* answer;
};

// The cases run in the order given on the same api, so one may rely on what an earlier one stored.
void check(TestApi& api, std::initializer_list<Case> cases)
{
    for (const Case& one : cases)
        EXPECT_EQ(api.ask(QLatin1String(one.call), QString::fromUtf8(one.arguments)), QString::fromUtf8(one.answer))
            << one.call << one.arguments;
}

// Hidden files count too, so stray files cannot escape the comparison. Sorting makes two lists
// comparable, as a directory has no fixed order.
QStringList filesBelow(const QString& folder)
{
    QStringList files;
    for (QDirIterator all(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); all.hasNext();)
        files.append(all.next());
    files.sort();
    return files;
}

// Gives the same bytes at each call, so a stored icon can be compared with what the server sent.
QByteArray picture()
{
    QImage image(16, 16, QImage::Format_RGB32);
    image.fill(Qt::red);
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "PNG");
    return buffer.data();
}

// In place of the library that has the shop's dialogs.
class DialogCommands : public KCommandFactoryItemBase
{
public:
    KCommand* create(QObject* hostObject, QObject* parent) const override
    {
        // The cast gives null when the host object is not the main window.
        return new KTriggerCommand(qobject_cast<KMainWindow*>(hostObject), parent);
    }
};

// Knows one application, and its plug-in's folder; none of the libraries.
QString installationWithApp()
{
    // Static, so the folder lasts until the process ends and the returned path stays usable for
    // each fixture that is built on it.
    static const QTemporaryDir folder;
    writeFile(folder.filePath("frameworks/apps/shop.json"),
              R"({"id": "shop", "pluginName": "pshop", "pluginDependParams": {"a": "1", "b": "2"},
                  "webappUrl": "https://apps.example.com/shop?x=1"})");
    writeFile(folder.filePath("frameworks/apps/plain.json"),
              R"({"id": "plain", "pluginDependParams": {"a": "7", "empty": ""}})");
    writeFile(folder.filePath("frameworks/apps/bare.json"),
              R"({"id": "bare", "webappUrl": "https://apps.example.com"})");
    writeFile(folder.filePath("frameworks/addons/pshop/pshop.so"), "");
    // These values, not those of shop.json, are what canOpenApp reports for the application
    // "shop".
    writeFile(folder.filePath("frameworks/addons/pshop/cfg.ini"), "a=true\nb=1\n");
    return folder.path();
}
} // namespace

class PageHandlers : public HostFixture
{
protected:
    // The members are built before this body runs, so api is made while HOME still has its former
    // value. HOME must be changed before the desktop is looked up, or the tests would write to the
    // real one.
    PageHandlers()
    {
        qputenv("HOME", home.path().toLocal8Bit());
        desktop = QStandardPaths::writableLocation(QStandardPaths::DesktopLocation);
        // The new home is empty, so the desktop folder has to be made.
        QDir().mkpath(desktop);
    }
    // An empty former value stands for a HOME that was not set, so the variable is removed instead
    // of being set to nothing.
    ~PageHandlers() override { former.isEmpty() ? qunsetenv("HOME") : qputenv("HOME", former); }

    // Read while the members are initialised, before the constructor body replaces HOME.
    const QByteArray former = qgetenv("HOME");
    QTemporaryDir home;
    QString desktop;
    TestApi api;
};

TEST_F(PageHandlers, answerMissingArgumentsAndMissingThings)
{
    // Arguments are checked one after another: openApp first asks for appId, then for src, and
    // only with both does it look for the application. The shape of the error belongs to each
    // handler: some nest it in "result", others use "callstatus" or a plain false. An openmode
    // that is not known, such as "sideways", still gives true.
    check(api, {
                   {"pomra.util.openVantixPluginPage", R"({"pluginName": ""})",
                    R"({"result":{"callstatus":"error","errormsg":"plugin name can not be empty."}})"},
                   {"pomra.util.openVantixPluginPage", R"({"pluginName": "p"})",
                    R"({"result":{"callstatus":"error","errormsg":"page type can not be empty."}})"},
                   {"pomra.util.getPluginFeatureList", R"({"pluginName": "nobody"})",
                    R"({"callstatus":"ok","featureList":""})"},
                   {"pomra.util.creatDesktopShortCut", R"({"icon": "a", "argument": "b", "shortCutName": "c"})",
                    R"({"callstatus":"error","errormsg":"callback empty"})"},
                   {"pomra.util.resolveDesktopShortCut", R"({"shortCutName": "c"})",
                    R"({"callstatus":"error","errormsg":"argument empty"})"},
                   {"common.util.canOpenApp", "{}", R"({"callstatus":"error","errormsg":"appId can not be empty."})"},
                   {"common.util.openApp", R"({"appId": "a"})",
                    R"({"callstatus":"error","errormsg":"src can not be empty."})"},
                   {"common.util.openApp", R"({"appId": "a", "src": "b"})",
                    R"({"result":{"message":"plugin not found.","status":"false"}})"},
                   {"common.util.innerOpenUrl", R"({"url": "file:///etc/passwd"})", "null"},
                   {"common.util.isFileExist", "{}", R"({"callstatus":"error","errormsg":"path can not be empty."})"},
                   {"common.pomraresource.getOpenSplitResourceShopMode", "{}",
                    R"({"callstatus":"error","errormsg":"appId can not be empty."})"},
                   {"common.pomraresource.setOpenSplitResourceShopMode", R"({"appId": "a"})",
                    R"({"callstatus":"error","errormsg":"mode can not be empty."})"},
                   {"openResourcePage", "{}", R"({"errormsg":"open mode is empty","result":false})"},
                   {"openResourcePage", R"({"openmode": "popup", "appId": "a"})",
                    R"({"errormsg":"entry cannot be empty","result":false})"},
                   {"openResourcePage", R"({"openmode": "popup", "appId": "picture_resourceshop"})",
                    R"({"errormsg":"runApp failed","result":false})"},
                   {"openResourcePage", R"({"openmode": "taskpane"})",
                    R"({"errormsg":"openPomraResourceTaskpane failed","result":false})"},
                   {"openResourcePage", R"({"openmode": "emedd"})",
                    R"({"errormsg":"OpenVantixPomraPage failed","result":false})"},
                   {"openResourcePage", R"({"openmode": "sideways"})", R"({"errormsg":"","result":true})"},
                   {"openResourceShop", R"({"entry": "a", "action": "b"})", R"({"result":false})"},
                   {"isResourceShopEnabled", "{}", R"({"result":false})"},
                   {"getResourcePageOpenMode", R"({"pluginName": "kpomraresource", "appId": "pomraresourceshop"})",
                    R"({"openmode":"","result":true})"},
                   {"getResourcePageOpenMode", R"({"appId": "SymbolDlg"})", R"({"openmode":"popup","result":true})"},
               });
    // Nobody knows this plug-in, so nothing is fetched or loaded.
    api.ask(QStringLiteral("pomra.util.openVantixPluginPage"), R"({"pluginName": "../evil", "pageType": "t"})");
    EXPECT_TRUE(waitUntil([this] { return api.told.contains(R"(pluginloadFailed {"name":"../evil"})"); }));
    // The failure is the only message of the whole test: there was no progress before it, and the
    // calls in the table above told the page nothing.
    EXPECT_EQ(api.told.size(), 1);
}

TEST_F(PageHandlers, bareFileNamesAreLookedForOnTheDesktop)
{
    writeFile(desktop + "/a.txt", "a");
    // The full path is given back only for a file that exists; for the other one the answer has no
    // filePath.
    EXPECT_EQ(api.ask("common.util.isFileExist", R"({"path": "a.txt"})"),
              QStringLiteral(R"({"bexist":1,"filePath":"%1/a.txt"})").arg(desktop));
    EXPECT_EQ(api.ask("common.util.isFileExist", R"({"path": "b.txt"})"), R"({"bexist":0})");
}

TEST_F(PageHandlers, splitShopOpensAsStored)
{
    // The order of the rows matters, as they share the stored mode. It starts at 0, is set to 2
    // and read back as 2, and after the two calls that open the shop it is 0 again. A mode that is
    // not a number is accepted without an error.
    check(api, {
                   {"common.pomraresource.getOpenSplitResourceShopMode", R"({"appId": "a"})",
                    R"({"callstatus":"ok","errormsg":"ok","result":0})"},
                   {"common.pomraresource.setOpenSplitResourceShopMode", R"({"appId": "a", "mode": 2})",
                    R"({"callstatus":"ok","errormsg":"ok","result":true})"},
                   {"common.pomraresource.getOpenSplitResourceShopMode", R"({"appId": "a"})",
                    R"({"callstatus":"ok","errormsg":"ok","result":2})"},
                   {"common.pomraresource.openSplitResourceShop", R"({"appId": "a"})",
                    R"({"callstatus":"ok","errormsg":"ok","result":false})"},
                   {"openResourceShop", R"({"appId": "a", "split_pomraresourceshop": true})", R"({"result":true})"},
                   {"common.pomraresource.getOpenSplitResourceShopMode", R"({"appId": "a"})",
                    R"({"callstatus":"ok","errormsg":"ok","result":0})"},
                   {"common.pomraresource.setOpenSplitResourceShopMode", R"({"appId": "a", "mode": "x"})",
                    R"({"callstatus":"ok","errormsg":"ok","result":true})"},
               });
}

TEST_F(PageHandlers, plugInsAreMadeReadyByName)
{
    api.ask("pomra.util.openVantixPluginPage", R"({"pluginName": "kpomracore", "pageType": "t"})");
    // Both messages are waited for, since the progress must come before the completion and neither
    // may be repeated.
    EXPECT_TRUE(waitUntil([this] { return api.told.size() == 2; }));
    EXPECT_EQ(api.told, QStringList({R"(pluginloadProgress {"name":"kpomracore","progress":100})",
                                     R"(pluginloadComplete {"name":"kpomracore"})"}));
    EXPECT_EQ(api.ask("pomra.util.getPluginFeatureList", R"({"pluginName": "kpomracore"})"),
              R"({"callstatus":"ok","featureList":""})");
}

TEST_F(PageHandlers, shopOpensInThePaneWhenTheUserWantsThat)
{
    // The pane is opened through this command, so it must be known to the window under the same
    // name.
    auto* command = new KCommand(&window(), &window());
    command->setCommandName("TpPomraResourceShop");
    window().commands()->addCommand("TpPomraResourceShop", command);
    ovrt::KPluginsSettings().setValue("kpomraresourceshop/mode", 1);
    // The %1 leaves room for one more member, so both requests differ in nothing but
    // forcePopupMode.
    const QString request = R"({"pluginName": "kpomracore", "action": "pictures", "entry": "a"%1})";

    // With forcePopupMode in the request the pane stays closed, even though its value is false.
    // Without it, the stored mode of 1 opens the pane.
    EXPECT_EQ(api.ask("openResourceShop", request.arg(R"(, "forcePopupMode": false)")), R"({"result":false})");
    EXPECT_FALSE(window().taskpaneContainer()->isActivated(command));
    EXPECT_EQ(api.ask("openResourceShop", request.arg("")), R"({"result":true})");
    EXPECT_TRUE(window().taskpaneContainer()->isActivated(command));
    // The arguments travel to the pane as a property of the command. The action is changed on the
    // way, from "pictures" to "task-pictures".
    const QVariantMap given = command->property("KxTaskPaneContainer_activateItem_params").toMap();
    EXPECT_EQ(given.value("action"), "task-pictures");
    EXPECT_EQ(given.value("invokeMethod"), "onOpenTpbyAction");
    EXPECT_EQ(api.ask("getResourcePageOpenMode", R"({"pluginName": "kpomracore", "command": "TpPomraResourceShop"})"),
              R"({"openmode":"taskpane","result":true})");
}

TEST_F(PageHandlers, picturesHaveADialogOfTheirOwn)
{
    const DialogCommands item;
    // The factory is given the address of item, so the command is unregistered at the end of the
    // test, before item goes out of scope.
    KCommandFactory::registerCommand("KxResourceSplitDlgCommand", &item);
    const QString request = R"({"appId": "picture_resourceshop", "openmode": "popup", "from": "page"})";
    // In answerMissingArgumentsAndMissingThings, where DialogCommands is not registered, the same
    // application and mode end in "runApp failed".
    EXPECT_EQ(api.ask("openResourcePage", request), R"({"errormsg":"","result":true})");
    // The name is put together from the registered command, the appId and "split", joined by
    // underscores.
    const KCommand* command = findCommand(&window(), "KxResourceSplitDlgCommand_picture_resourceshop_split");
    ASSERT_TRUE(command);
    EXPECT_EQ(command->property("params").toMap().value("from"), "page");

    // The same request as before is refused while a slide show runs, so the state alone makes the
    // difference.
    presentation().setSlideShowState(1);
    EXPECT_EQ(api.ask("openResourcePage", request), R"({"errormsg":"pando is playing","result":false})");
    presentation().setSlideShowState(0);
    KCommandFactory::unregisterCommand("KxResourceSplitDlgCommand");
}

TEST_F(PageHandlers, shortcutsWriteOnlyAPictureAmongTheIconsAndTheShortcut)
{
    HttpResponder server;
    server.answers["/icon.png"] = {200, picture()};
    server.answers["/page.html"] = {200, "<html></html>"};
    const QString icons = ovrt::dirs::zavuriData() + "/pomracommon/icon";
    // A shortcut the module did not make. It must be neither overwritten nor deleted, although its
    // name is a valid one.
    writeFile(desktop + "/Mail.desktop", "[Desktop Entry]\nExec=mail\n");

    const struct {
        const char* icon;
        const char* iconName;
        const char* iconFolder;
        const char* name;
        const char* written; // the icon below the folder for icons; null: the request is refused
    } cases[] = {
        {"/icon.png", "", "", "Deck", "icon.png"},
        {"/icon.png?size=1", "", "", "Deck", nullptr}, // not there
        {"/icon.png", "own.png", "shops", "Deck.v2", "shops/own.png"},
        {"/icon.png", "../out.png", "", "Deck", nullptr},
        {"/icon.png", "", "../..", "Deck", nullptr},
        {"/icon.png", "", "/tmp", "Deck", nullptr},
        {"/icon.png", "", "", "../Deck", nullptr},
        {"/icon.png", "", "", "a\nb", nullptr},
        {"/icon.png", "", "", "Mail", nullptr}, // the user's own
        {"/page.html", "", "", "Deck", nullptr},
        {"/missing.png", "", "", "Deck", nullptr},
        {"file:///etc/hostname", "", "", "Deck", nullptr},
    };
    for (const auto& one : cases) {
        const QString icon = QLatin1String(one.icon);
        // Icons and Deck.desktop of the case before are removed, so that an old file cannot pass
        // for a new one. Deck.v2.desktop stays, as the deletions after the loop need it.
        QDir(icons).removeRecursively();
        QFile::remove(desktop + "/Deck.desktop");
        // Taken before the request, so it holds whatever earlier cases have left, and the
        // comparison below sees just the changes of this case.
        QStringList expected = filesBelow(home.path());
        // Icons that begin with a slash are fetched from the test server; the file address is
        // passed on unchanged and has to be refused.
        const QVariantMap request{
            {"callback", "done"},           {"icon", icon.startsWith('/') ? server.url(icon) : icon},
            {"argument", "--shop"},         {"shortCutName", one.name},
            {"saveIconName", one.iconName}, {"saveIconPath", one.iconFolder}};
        api.told.clear();
        api.ask("pomra.util.creatDesktopShortCut", JsonHelper::variantMapSerialize(request));
        // The outcome arrives through the callback named in the request, after the download, and
        // not in the answer to the call.
        ASSERT_TRUE(waitUntil([&] { return !api.told.isEmpty(); }, 20000)) << one.icon << one.name;
        EXPECT_EQ(api.told.first().contains("\"success\":true"), one.written != nullptr)
            << api.told.first().toStdString();

        if (one.written) {
            EXPECT_EQ(readFile(icons + '/' + one.written), picture());
            // ".desktop" is added to the whole name, so "Deck.v2" becomes "Deck.v2.desktop" and
            // keeps its "v2".
            expected.append(desktop + '/' + one.name + ".desktop");
            expected.sort();
            // The first arg() fills %1 and leaves %2 for the two questions below. A shortcut is
            // recognised by its name and its argument together, so "--else" must fail.
            const QString question = QStringLiteral(R"({"shortCutName": "%1", "argument": "%2"})").arg(one.name);
            EXPECT_TRUE(
                api.ask("pomra.util.resolveDesktopShortCut", question.arg("--shop")).contains("\"success\":true"));
            EXPECT_TRUE(
                api.ask("pomra.util.resolveDesktopShortCut", question.arg("--else")).contains("\"success\":false"));
        }
        // In the home folder nothing but the new shortcut may have appeared, and nothing at all
        // after a refusal.
        EXPECT_EQ(filesBelow(home.path()), expected) << one.icon << one.name;
        // Counts from the folder above the icons. "../out.png" would land there, beside the icon
        // folder, and be noticed.
        EXPECT_EQ(filesBelow(ovrt::dirs::zavuriData() + "/pomracommon").size(), one.written ? 1 : 0)
            << one.icon << one.name;
    }

    // "Deck.v2" is the shortcut left by the third case of the loop. A shortcut of the user and a
    // name that leads out of the desktop are answered with false.
    check(api, {
                   {"pomra.util.deleteDesktopShortCut", R"({"shortCutName": "Deck.v2"})",
                    R"({"callstatus":"ok","success":true})"},
                   {"pomra.util.deleteDesktopShortCut", R"({"shortCutName": "Mail"})",
                    R"({"callstatus":"ok","success":false})"},
                   {"pomra.util.deleteDesktopShortCut", R"({"shortCutName": "../x"})",
                    R"({"callstatus":"ok","success":false})"},
               });
    EXPECT_TRUE(QFile::exists(desktop + "/Mail.desktop"));
}

class PageHandlersOfApps : public HostFixture
{
protected:
    // The files are written before the base class is constructed with their folder, so the
    // applications are already there when the fixture starts.
    PageHandlersOfApps()
        : HostFixture(installationWithApp())
    {
    }
    TestApi api;
};

TEST_F(PageHandlersOfApps, tellWhatAnApplicationNeeds)
{
    // For "shop" the values come from the cfg.ini of its plug-in and are read as numbers: b=1
    // gives "1", while a=true and the unknown c give "0". "plain" names no plug-in, so its own
    // pluginDependParams are used: a gives "7" and the empty one is left out.
    check(api,
          {
              {"common.util.canOpenApp", R"({"appId": "shop"})", R"({"result":{"dependParams":{},"status":"true"}})"},
              {"common.util.canOpenApp", R"({"appId": "shop", "dependParams": ["a", "b", "c"]})",
               R"({"result":{"dependParams":{"a":"0","b":"1","c":"0"},"status":"true"}})"},
              {"common.util.canOpenApp", R"({"appId": "plain", "dependParams": ["a", "empty"]})",
               R"({"result":{"dependParams":{"a":"7"},"status":"true"}})"},
          });
    // A plug-in whose folder is there counts as available without being loaded or installed.
    EXPECT_TRUE(KPomraUtils::isPluginAvailable("pshop"));
    EXPECT_FALSE(KPomraUtils::isPluginLoadedOrInstalled("pshop"));
    // The folder "apps" does exist next to "addons", so looking for a folder alone would find it.
    // The name must be refused because it is a path.
    EXPECT_FALSE(KPomraUtils::isPluginAvailable("../apps"));
}

TEST_F(PageHandlersOfApps, openAnApplicationsOwnPageOnly)
{
    QStringList urls;
    // Replaces the real start of an application and notes the address it would open.
    KAppMgr::instance()->getAppRunner()->setStart([&](const KAppObj&, const std::shared_ptr<KAppContext>& run) {
        urls.append(run->parameters.value("fullUrl").toString());
        return true;
    });
    // urlParams is appended as it stands and wins over urlQueryParams: x stays 1 in the first
    // case. Alone, urlQueryParams replaces x by 9 and leaves out the empty y. In the refused cases
    // the appended text would change where the address leads: a leading dot lengthens the host
    // name, '@' turns the host into a user name, and ':' picks another port.
    const struct {
        const char* app;
        const char* arguments;
        const char* url; // null: refused
    } cases[] = {
        {"shop", R"("urlParams": "&y=2", "urlQueryParams": {"x": "9"})", "https://apps.example.com/shop?x=1&y=2"},
        {"shop", R"("urlQueryParams": {"x": "9", "y": ""})", "https://apps.example.com/shop?x=9"},
        {"shop", R"("appParams": {"cmdLine": "a", "entrance": 3})", ""},
        {"bare", R"("urlParams": "/page")", "https://apps.example.com/page"},
        {"bare", R"("urlParams": ".evil.com/")", nullptr},
        {"bare", R"("urlParams": "@evil.com/")", nullptr},
        {"bare", R"("urlParams": ":99/")", nullptr},
    };
    for (const auto& one : cases) {
        const QString answer = api.ask(
            "common.util.openApp", QStringLiteral(R"({"appId": "%1", "src": "s", %2})").arg(one.app, one.arguments));
        EXPECT_EQ(answer.contains("\"status\":\"true\""), one.url != nullptr) << one.arguments;
        // An empty url and a null one differ. With "" the application is started and the list
        // holds one empty text; with null it is not started and the list is empty.
        EXPECT_EQ(urls, one.url ? QStringList(one.url) : QStringList()) << one.arguments;
        urls.clear();
    }
}
