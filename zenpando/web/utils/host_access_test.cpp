// The application as the module sees it, and what its settings switch on and off.
#include "host/document/customproperties.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/hostconfig.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/browser.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

#include <QDesktopServices>
#include <QImage>
#include <QJsonArray>
#include <QUrlQuery>

using HostAccess = HostFixture;

// Checks the lookups against the fixture's window and presentation, including the answers for null
// and for unknown names.
TEST_F(HostAccess, seesTheDocumentInTheWindow)
{
    EXPECT_EQ(getActivePresentation(), &presentation());
    EXPECT_EQ(getPresentationName(&presentation()), presentation().name());
    EXPECT_TRUE(isPandoApplication(getCoreAppContext()));
    EXPECT_FALSE(isActiveDocumentRestricted());
    EXPECT_FALSE(isPandoPlaying());
    // The state is set back to 0 below, so the rest of the test runs outside a slide show.
    presentation().setSlideShowState(1);
    EXPECT_TRUE(isPandoPlaying(&window()));
    presentation().setSlideShowState(0);
    // No widget is given, so this relies on mainWindowOf falling back to the current main window.
    EXPECT_FALSE(currentRibbonTabId(nullptr).isEmpty());
    EXPECT_FALSE(mainWindowScreenGeometry().isEmpty());
    EXPECT_FALSE(isTaskPaneCommandActive(&window(), {}));
    EXPECT_EQ(findCommand(&window(), "nobody"), nullptr);
    EXPECT_EQ(findCommand(nullptr, "nobody"), nullptr);

    CustomProperties& properties = presentation().customProperties();
    properties.set("text", "a");
    properties.set("flag", true);
    EXPECT_EQ(readDocumentProperty(&properties, "text", "x"), "a");
    // The flag was stored as true and comes back as the number 1, not as the default "x".
    EXPECT_EQ(readDocumentProperty(&properties, "flag", "x"), 1);
    // Only the capital letter differs, which is enough for the default.
    EXPECT_EQ(readDocumentProperty(&properties, "Text", "x"), "x");
    EXPECT_EQ(readDocumentProperty(nullptr, "text", "x"), "x");
}

TEST_F(HostAccess, readsTextsAndMakesPictures)
{
    _Slide* slide = presentation().slides().item(1);
    Shape* box = slide->shapes().addTextBox(10, 10, 100, 50);
    bool hasText = true;
    EXPECT_EQ(shapeHasNonBlankText(nullptr, &hasText), E_FAIL);
    // Blank text must succeed with false; E_FAIL is kept for a shape or frame that is missing, as
    // with the null shape above.
    for (const auto& [text, expected] : {std::pair{"", false}, {"  ", false}, {" a ", true}}) {
        box->textFrame().textRange().setText(text);
        EXPECT_EQ(shapeHasNonBlankText(box, &hasText), S_OK);
        EXPECT_EQ(hasText, expected) << '"' << text << '"';
    }

    QTemporaryDir folder;
    const QString path = folder.filePath("a.png");
    Shape* made = nullptr;
    // The file doesn't exist yet. The same call succeeds once the image has been saved under this
    // path.
    EXPECT_EQ(createShapeFromFile(path, slide, &made), E_FAIL);
    QImage image(20, 10, QImage::Format_RGB32);
    image.fill(Qt::blue);
    image.save(path);
    // Asserted rather than expected, because made is dereferenced next.
    ASSERT_EQ(createShapeFromFile(path, slide, &made), S_OK);
    // The image is 20 by 10 pixels. Checking the ratio instead of the size keeps the test
    // independent of how pixels are converted to page units.
    EXPECT_FLOAT_EQ(made->width(), 2 * made->height());
}

TEST_F(HostAccess, settingsOpenAndCloseFeatures)
{
    using Section = HostConfig::Section;
    HostConfig& config = HostConfig::instance();
    EXPECT_TRUE(isSmartTableButtonShown());
    // Kind 2 belongs to no type, so the default comes back. It still does further down, after the
    // switch itself has been turned off.
    EXPECT_TRUE(querySwitchByKind("smarttable_btn", static_cast<SwitchKind>(2), true));
    config.set(Section::Switches, "type.scene_recommend", "smarttable_btn", false);
    EXPECT_FALSE(isSmartTableButtonShown());
    EXPECT_FALSE(querySwitchByKind("smarttable_btn", SwitchKind::SceneRecommend, true));
    EXPECT_TRUE(querySwitchByKind("smarttable_btn", static_cast<SwitchKind>(2), true));

    EXPECT_TRUE(isOneKeyEntranceEnabled("beautify"));
    config.set(Section::Items, "53288", "oneKeyEntranceList", QJsonArray{"assistant"});
    EXPECT_FALSE(isOneKeyEntranceEnabled("beautify"));
    config.set(Section::Items, "53288", "oneKeyEntranceList", QJsonArray{"beautify"});
    EXPECT_TRUE(isOneKeyEntranceEnabled("beautify"));
    EXPECT_FALSE(isOneKeyEntranceEnabled("Beautify"));
    // The list still names "beautify" at this point, so the refusal shows that the online
    // parameter goes first.
    config.set(Section::Online, "pc_pando_beautify", "changeThemeOneClick", false);
    EXPECT_FALSE(isOneKeyEntranceEnabled("beautify"));

    // This has to be set before the first call of isBeautifyAssistantEnabled in the process, since
    // that call's delivered answer is kept in a static.
    config.set(Section::Items, "48309", "beautifyassistant_switch", true);
    EXPECT_TRUE(isBeautifyAssistantEnabled(nullptr));
    // The mark needs a command to sit on. Adding the command alone changes nothing; only
    // setForceSingleBeautify does.
    window().commands()->addCommand("PomraTpFeature", new KCommand(&window(), &window()));
    EXPECT_TRUE(isBeautifyAssistantEnabled(&window()));
    setForceSingleBeautify(&window());
    EXPECT_FALSE(isBeautifyAssistantEnabled(&window()));

    // Asking without using up leaves the flag on, the second call returns true and writes false,
    // and the third reads that false. "Other" has an entry of its own and stays on.
    EXPECT_TRUE(readSceneRecommendOnceFlag("Pane", false));
    EXPECT_TRUE(readSceneRecommendOnceFlag("Pane", true));
    EXPECT_FALSE(readSceneRecommendOnceFlag("Pane", true));
    EXPECT_TRUE(readSceneRecommendOnceFlag("Other", false));
    // "Other" was never used up, so the false below comes from the switch alone.
    config.set(Section::Switches, "", "type.scene_recommend", false);
    EXPECT_FALSE(readSceneRecommendOnceFlag("Other", false));
    // The configuration is one shared instance, so values set here would otherwise reach the tests
    // that follow.
    config.reset();
}

namespace
{
// Stands in for the system's browser: while it lives, QDesktopServices hands addresses of the
// listed schemes to its slot instead of starting a program. The handler is called directly, so
// opened is up to date as soon as openUrl returns. The slot is found by its name, "open", which
// needs the moc output included at the end.
class Browser : public QObject
{
    Q_OBJECT

public:
    const QStringList schemes{"https", "file", "javascript", "smb"};
    Browser()
    {
        for (const QString& scheme : schemes)
            QDesktopServices::setUrlHandler(scheme, this, "open");
    }
    ~Browser() override
    {
        // Handlers are registered for the whole process, so they are taken back for the tests that
        // follow.
        for (const QString& scheme : schemes)
            QDesktopServices::unsetUrlHandler(scheme);
    }
    QList<QUrl> opened;

public slots:
    void open(const QUrl& url) { opened.append(url); }
};
} // namespace

TEST_F(HostAccess, onlyWebAddressesGoToTheBrowser)
{
    Browser browser;
    // The three refused schemes have handlers as well, so an address that slipped through would
    // show up in opened.
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "smb://host/a", "https://example.com/a"})
        openUrlInBrowser(address);
    EXPECT_EQ(browser.opened, QList<QUrl>{QUrl("https://example.com/a")});
}

TEST_F(HostAccess, feedbackTellsWhereTheUserAsked)
{
    Browser browser;
    HostConfig& config = HostConfig::instance();
    config.set(HostConfig::Section::Domains, "qaquarx", "https://help.example.com");
    // The name holds a space and the query's own separator, to show that it arrives as one value.
    openFeedbackPage("a & b");
    config.set(HostConfig::Section::Values, "support", "PomraCommonOpenFeddback", true);
    // This address would be a query without a page, and it isn't opened: four calls give three
    // entries.
    openFeedbackPage("changeTheme"); // no page is configured
    config.set(HostConfig::Section::Values, "FeedBack", "FeedBackWebUrl", "https://feedback.example.com/web");
    openFeedbackPage("changeTheme");
    config.set(HostConfig::Section::Values, "FeedBack", "FeedBackWebUrl", "https://feedback.example.com/#/form");
    openFeedbackPage("beautify single");
    // Reset comes before the checks, because a failing ASSERT_EQ leaves the function at once.
    config.reset();

    ASSERT_EQ(browser.opened.size(), 3);
    EXPECT_TRUE(browser.opened[0].toString().startsWith("https://help.example.com/feedback/front?app_type=client&"));
    EXPECT_EQ(QUrlQuery(browser.opened[0]).queryItemValue("product_name", QUrl::FullyDecoded), "a & b");
    EXPECT_EQ(browser.opened[1].host(), "feedback.example.com");
    EXPECT_EQ(QUrlQuery(browser.opened[1]).queryItemValue("opt_category"), "9");
    // The page has a "#", so the items end up in the fragment, and QUrlQuery on this address
    // wouldn't find them.
    EXPECT_TRUE(browser.opened[2].fragment().startsWith("/form?version="));
    // The category is last only because the test has no user id; user_id would be appended after
    // it.
    EXPECT_TRUE(browser.opened[2].fragment().endsWith("&opt_category=10"));
}

#include "host_access_test.moc"
