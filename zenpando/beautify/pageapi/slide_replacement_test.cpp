// The road of a slide to the service and back into its place.
#include "host/animation/timeline.h"
#include "host/document/application.h"
#include "host/document/design.h"
#include "host/document/small_decks_test.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/net/kdownloadmgr.h"
#include "host/package/journal.h"
#include "host/testing/belongings.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/info/widgets/kxsmartbeautifypreviewwidget.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/beautify/pageapi/preview_sizes.h"
#include "zenpando/web/pagescripts_test.h"
#include "zenpando/web/utils/local_folders.h"

#include <QBuffer>
#include <QDirIterator>
#include <QRandomGenerator>

namespace
{

const QString Applied = R"({"result":true})";
const QString Refused = R"({"result":false})";
const QString DownloadFailed = "downloadTemplateFailed";
// The length is given because the text begins with zero bytes, at which a plain conversion would
// stop: 4 bytes and 8 letters make 12. The literal is split since the "f" of "ftyp" is a
// hexadecimal digit and would otherwise be read as part of the escape before it.
const QByteArray Video = QByteArray("\0\0\0\x18"
                                    "ftypmp42",
                                    12) +
                         QByteArray(200000, 'v');

// Random pixels hardly compress, so the pictures are heavy. The width is the seed: the same call
// gives the same picture in every run, and pictures of different widths differ.
QByteArray noise(int width, int height, const char* format)
{
    QImage image(width, height, QImage::Format_RGB32);
    QRandomGenerator random(width);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.setPixel(x, y, random.generate() | 0xFF000000);
    QBuffer buffer;
    image.save(&buffer, format, 100);
    return buffer.data();
}

// The effect names its shape by the shape's id. It is lost if a replacement numbers the shapes
// anew without following up here.
void addEntrance(_Slide& slide, const Shape& shape)
{
    const QString effect =
        R"(<p:tnLst><p:par><p:cTn id="1" dur="indefinite" nodeType="tmRoot"><p:childTnLst><p:seq><p:cTn id="2")"
        R"( dur="indefinite" nodeType="mainSeq"><p:childTnLst><p:par><p:cTn id="3"><p:childTnLst><p:par><p:cTn id="4">)"
        R"(<p:childTnLst><p:par><p:cTn id="5" presetID="1" presetClass="entr" nodeType="clickEffect"><p:childTnLst>)"
        R"(<p:set><p:cBhvr><p:cTn id="6" dur="1"/><p:tgtEl><p:spTgt spid="%1"/></p:tgtEl></p:cBhvr></p:set>)"
        R"(</p:childTnLst></p:cTn></p:par></p:childTnLst></p:cTn></p:par></p:childTnLst></p:cTn></p:par>)"
        R"(</p:childTnLst></p:cTn></p:seq></p:childTnLst></p:cTn></p:par></p:tnLst>)";
    edit(slide.presentation(), [&](package::Journal& journal) {
        journal.insertXml(journal.ensure(slide.node(), "p:timing"), effect.arg(shape.id()).toStdString());
    });
}

// Refers to slides in two ways that can break separately: the sections name them by slide id, the
// custom show by a relationship to the slide's part. Slide 1 is in the first section, slides 2 and
// 3 are in the second, and the show has slide 2 alone.
void addSectionAndShow(const Deck& built)
{
    const QString sections =
        R"(<p:ext uri="{521415D9-36F7-43E2-AB2F-B90AF26B5E84}"><p14:sectionLst>)"
        R"(<p14:section name="a" id="{00000000-0000-0000-0000-000000000001}"><p14:sldIdLst><p14:sldId id="%1"/>)"
        R"(</p14:sldIdLst></p14:section><p14:section name="b" id="{00000000-0000-0000-0000-000000000002}">)"
        R"(<p14:sldIdLst><p14:sldId id="%2"/><p14:sldId id="%3"/></p14:sldIdLst></p14:section></p14:sectionLst></p:ext>)";
    const QString show = R"(<p:custShow name="Short" id="0"><p:sldLst><p:sld r:id="%1"/></p:sldLst></p:custShow>)";
    edit(built.presentation(), [&](package::Journal& journal) {
        package::Part& main = *built.presentation().package().mainPart();
        journal.insertXml(journal.ensure(main.root(), "p:extLst"),
                          sections.arg(built.on(1).id()).arg(built.on(2).id()).arg(built.on(3).id()).toStdString());
        journal.insertXml(journal.ensure(main.root(), "p:custShowLst"),
                          show.arg(journal.addRelationship(main, relation::slide, *built.on(2).part())).toStdString());
    });
}

// Its second slide has all that can get lost.
QByteArray richDeck()
{
    // The first shapes of slides 1 and 2 become jumps to the slide that their text names. On slide
    // 2 the pictures follow as shapes 2 to 4, and later code counts on this order: shape 2 gets
    // the entrance and shape 4 has the video.
    const Deck built = deck().slide().shape("to 2").slide().shape("to 3").slide().textBox("End");
    _Slide& slide = built.on(2);
    slide.shapes().addPicture(noise(1200, 900, "jpg"), 20, 20, 200, 150);
    slide.shapes().addPicture(noise(400, 300, "jpg"), 240, 20, 40, 30); // heavy, but with few pixels
    slide.shapes().addPicture(pngOf(plainImage(Qt::blue)), 300, 200, 160, 120)->drawing().setMedia(Video, 0);
    slide.master()->shapes().addPicture(noise(900, 600, "jpg"), 600, 10, 90, 60);
    built.on(3).shapes().addPicture(noise(800, 600, "jpg"), 20, 200, 120, 90);
    slide.setNotesText("Speak slowly");
    addComment(slide);
    addEntrance(slide, built.shape(2, 2));
    addJump(built.shape(1, 1), slide);
    addJump(built.shape(2, 1), built.on(3));
    addSectionAndShow(built);
    slide.master()->shapes().addTextBox(10, 10, 400, 50)->textFrame().textRange().setText("On the master");
    edit(built.presentation(), [&](package::Journal& journal) {
        const pugi::xml_node main = built.presentation().package().mainPart()->root();
        // A text size of 30 points, written in hundredths, which stands in the presentation's main
        // part. An upload that took along just the slide, its layout and its master would miss it.
        journal.setAttribute(package::descend(main, {"p:defaultTextStyle", "a:lvl1pPr", "a:defRPr"}), "sz", 3000);
    });
    return built.saved();
}

// Hidden files count as well, so that a half-finished download cannot go unnoticed. A folder that
// does not exist gives an empty list.
QStringList downloadedFiles()
{
    return QDir(getOnlineTemplateCacheDir() + "online").entryList(QDir::Files | QDir::Hidden);
}

// Typing as one finished step of the user, so it raises the undo count by one.
void retype(const Deck& user, int slide, const QString& text)
{
    user.tool().begin();
    user.shape(slide, 1).textFrame().textRange().setText(text);
    user.tool().commit("Typing");
}

// Keeps the road in separate pieces: upload() gives an address, request() only starts the
// download, and ends() waits for the result. Whatever a test does between the last two happens
// while the design is on its way.
class SlideRoad : public WithPageApi
{
protected:
    Deck openWords(const QStringList& texts = {"One", "Two", "Three"})
    {
        Deck built = deck();
        for (const QString& text : texts)
            built.slide().textBox(text);
        // The returned deck is the opened document, not the one that was built.
        return open(built.saved());
    }

    // The address of the upload, which is a finished slide as good as any.
    QString upload(_Slide& slide)
    {
        // The request names no slide, so the upload takes the selected one. The key from its
        // answer is then exchanged for the address.
        slide.select();
        const QJsonObject keys = page->askLater("startTypesetting");
        EXPECT_EQ(keys["result"], 1);
        EXPECT_FALSE(keys["structObjKey"].toString().isEmpty());
        const QJsonObject voucher{{"dlVoucher", keys["slideObjKey"]}};
        const QByteArray answer = fetchFromStandIn(
            getDomainUrlWithPath("pomraapiquarx", "/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy"),
            &voucher);
        return QJsonDocument::fromJson(answer)["data"]["url"].toString();
    }

    void request(const QString& url)
    {
        page->ask("insertOnlineSlideByUrl", {{"url", url}, {"cat", "custom"}, {"useSourceFormat", true}});
    }

    // All ends that the page hears.
    QStringList ends()
    {
        // Waits for the first end and then lets everything else run out, so that a second end
        // would be in the list too. Tests compare with a list of one entry and thereby prove that
        // there was just one.
        waitUntil([&] { return page->hasHeard("applyTemplateFinished") || page->hasHeard(DownloadFailed); }, PatientMs);
        idle();
        // The name of the failure event is put before its argument, so that it can be told from
        // the ends of applying in the same list.
        return page->take("applyTemplateFinished") +
               page->take(DownloadFailed).replaceInStrings(QRegExp("^"), DownloadFailed);
    }

    KxSmartBeautifyPreviewWidget* preview() const
    {
        // Hidden widgets are passed over: one whose preview has ended may still be a child of the
        // window.
        for (auto* widget : window().findChildren<KxSmartBeautifyPreviewWidget*>())
            if (!widget->isHidden())
                return widget;
        return nullptr;
    }
};

} // namespace

TEST_F(SlideRoad, aSlideComesBackWithAllThatItHad)
{
    const Deck user = open(richDeck());
    const QByteArray before = user.saved();
    const QImage painted = user.painted(2);
    const int id = user.on(2).id();

    // In the second round another slide is uploaded in between. What the upload of slide 2 left
    // out must still be found for slide 2, and its second upload must give the same address.
    for (const bool uploadsAnother : {false, true}) {
        SCOPED_TRACE(uploadsAnother);
        const QString url = upload(user.on(2));
        const QByteArray sent = fetchFromStandIn(url);
        // The upload stays below an eighth of the deck: large pictures and the video are not sent,
        // nor are further designs or layouts.
        EXPECT_LT(sent.size(), before.size() / 8);
        EXPECT_EQ(deckFrom(sent).designs().count(), 1);
        EXPECT_EQ(deckFrom(sent).on(1).master()->layoutCount(), 1);
        EXPECT_FALSE(holds(deckFrom(sent), "ftypmp42"));
        // Preparing the upload must not show in the user's document, neither in its bytes nor as
        // an undo step.
        EXPECT_EQ(user.saved(), before);
        EXPECT_EQ(user.tool().undoCount(), 0);
        if (uploadsAnother) {
            upload(user.on(3));
            EXPECT_EQ(upload(user.on(2)), url);
        }

        request(url);
        ASSERT_EQ(ends(), QStringList(Applied));

        const Deck after = user.reopened();
        ASSERT_EQ(after.slides().count(), 3);
        EXPECT_EQ(lostBetween(before, user.saved()), QStringList());
        EXPECT_EQ(after.painted(2), painted);
        // The same id and the same part are what keep the jumps, the section and the custom show
        // working. They are checked one by one below, in the saved and reopened document.
        EXPECT_EQ(after.on(2).id(), id);
        EXPECT_EQ(after.shape(2, 4).drawing().media(), Video);
        EXPECT_EQ(after.on(2).notesText(), "Speak slowly");
        EXPECT_EQ(after.on(2).commentCount(), 1);
        EXPECT_EQ(after.on(2).timeline().mainSequenceCount(), 1);
        EXPECT_EQ(jumpOf(after.shape(1, 1)), 2);
        EXPECT_EQ(jumpOf(after.shape(2, 1)), 3);
        EXPECT_EQ(after.presentation().sections().slides(2).item(1), &after.on(2));
        const package::Part& main = *after.presentation().package().mainPart();
        const pugi::xml_node shown =
            package::descend(main.root(), {"p:custShowLst", "p:custShow", "p:sldLst", "p:sld"});
        EXPECT_EQ(main.target(shown.attribute("r:id").value()), after.on(2).part());
        // The file brings a design of its own. One design afterwards means that it was matched
        // with the user's and not added beside it.
        EXPECT_EQ(after.designs().count(), 1);
        // Marks with these names must not stay behind in the user's shapes.
        EXPECT_FALSE(holds(after, "REFSHAPE") || holds(after, "MH_OLD_SHAPE_ID"));

        EXPECT_EQ(user.tool().undoCount(), 1);
        EXPECT_EQ(user.tool().undoName(), "Smart beautify");
        // Besides testing the undo, this brings back the state from which the second round starts.
        user.tool().undo();
        EXPECT_EQ(partsOf(user.saved()), partsOf(before));
    }
}

TEST_F(SlideRoad, anUnchangedSlideIsSentOnce)
{
    const Deck user = openWords();
    // An upload may use either address, so both are counted.
    const auto requests = [] { return seen("/proxy/orvik/api/zr4").size() + seen("/proxy/orvik/api/service").size(); };
    const QString first = upload(user.on(1));
    const int sent = requests();
    // Without this the comparison below could hold with zero requests on both sides.
    ASSERT_GT(sent, 0);
    EXPECT_EQ(upload(user.on(1)), first);
    EXPECT_EQ(requests(), sent);

    retype(user, 1, "Changed");
    EXPECT_TRUE(holds(deckFrom(fetchFromStandIn(upload(user.on(1)))), "Changed"));
    // Undoing returns to a state that was sent before the latest one. The upload must follow the
    // slide as it is and not simply repeat the last address.
    user.tool().undo();
    EXPECT_FALSE(holds(deckFrom(fetchFromStandIn(upload(user.on(1)))), "Changed"));
}

TEST_F(SlideRoad, everyUploadHasOneEnd)
{
    const Deck user = openWords();
    // The answer says "ok" but has nothing else in it, so the upload cannot go on. It has to end
    // with the result 0 and be reported, and not leave the page waiting.
    bend("/proxy/orvik/api/service/task/setcache", {{"body", QJsonObject{{"result", "ok"}}}});
    EXPECT_EQ(page->askLater("startTypesetting"), (QJsonObject{{"result", 0}}));
    EXPECT_TRUE(events.contains("zq_smtwo_unusual_err"));
    // Without the structure only the slide's key is returned. The keys can be compared as a list
    // because QJsonObject gives them sorted.
    EXPECT_EQ(page->askLater("startTypesetting", {{"uploadJson", false}}).keys(),
              (QStringList{"result", "slideObjKey"}));

    user.on(2).select();
    // Only started here, not awaited, so the next upload overtakes it. The first callback must
    // still be called, once and with the result 0.
    page->ask("startTypesetting", {{"callback", "overtaken"}});
    EXPECT_EQ(page->askLater("startTypesetting")["result"], 1);
    idle();
    EXPECT_EQ(page->take("overtaken"), QStringList(R"({"result":0})"));
}

TEST_F(SlideRoad, aLateDesignLandsOnItsOwnSlideOrNowhere)
{
    // What the user may do while a design is on its way, and whether the design may still land.
    // Moving the slide or working elsewhere does no harm; any change to the slide itself, its
    // notes included, makes the design outdated.
    const struct {
        const char* meanwhile;
        std::function<void(const Deck&)> act;
        bool lands;
    } cases[] = {
        {"moves it", [](const Deck& user) { user.on(2).moveTo(1); }, true},
        {"goes to another", [](const Deck& user) { user.on(3).select(); }, true},
        {"types in another", [](const Deck& user) { retype(user, 1, "New"); }, true},
        {"goes to another document",
         [&](const Deck&) { window().showDocument(*DocumentCollection::instance().create()); }, true},
        {"types in it", [](const Deck& user) { retype(user, 2, "New"); }, false},
        {"writes notes", [](const Deck& user) { user.on(2).setNotesText("New"); }, false},
        {"deletes it", [](const Deck& user) { user.on(2).remove(); }, false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.meanwhile);
        // The name of the case is also the text of the slide, by which the design is recognised
        // further down.
        const Deck user = openWords({"One", one.meanwhile, "Three"});
        _Slide& slide = user.on(2);
        const Shape& former = user.shape(2, 1);
        request(upload(slide));
        one.act(user);
        // Taken after the user's act, so that only the effect of the design is compared. After a
        // landing and its undo, just the user's own work must be left.
        const QByteArray before = user.saved();
        const int steps = user.tool().undoCount();

        EXPECT_EQ(ends(), QStringList(one.lands ? Applied : Refused));
        // The bool counts as 0 or 1: a design that lands adds one step, a refused one adds none.
        EXPECT_EQ(user.tool().undoCount(), steps + one.lands);
        EXPECT_EQ(lostBetween(before, user.saved()), QStringList());
        if (one.lands) {
            // The slide is still the same object, but its shapes are new ones. A removed slide is
            // not touched here, since that case does not land.
            EXPECT_NE(slide.shapes().item(1), &former);
            EXPECT_EQ(slide.shapes().item(1)->textFrame().textRange().text(), one.meanwhile);
            user.tool().undo();
        }
        EXPECT_EQ(partsOf(user.saved()), partsOf(before));
        // True when the user has gone to another document. The design must have landed in the
        // first one and left no step in the one now shown.
        if (&presentation() != &user.presentation()) {
            EXPECT_EQ(presentation().transactionTool().undoCount(), 0);
        }
    }
}

TEST_F(SlideRoad, aDesignOfAnotherStateOrSlideIsRefused)
{
    const Deck user = openWords();
    const QString first = upload(user.on(1));
    // The other slide is selected before the request, so the design is meant for a slide that it
    // was not made from. Selecting another slide after the request does no harm, as the test above
    // shows.
    user.on(2).select();
    request(first);
    EXPECT_EQ(ends(), QStringList(Refused));

    user.on(1).select();
    for (int round = 0; round < 2; ++round) { // the user tries one design after the other
        request(first);
        // The second round works only because the first design was accepted as the application's
        // own change. Typing by the user, as below, is not.
        EXPECT_EQ(ends(), QStringList(Applied));
    }
    retype(user, 1, "Changed");
    request(first);
    EXPECT_EQ(ends(), QStringList(Refused));
    EXPECT_TRUE(holds(user, "Changed"));
}

TEST_F(SlideRoad, documentAndPageMayGoDuringTheDownload)
{
    request(upload(openWords().on(2)));
    // Closing the document during the download still gives the page an end, and the presentation
    // that is active afterwards gets no step.
    closeActiveDocument();
    EXPECT_EQ(ends(), QStringList(Refused));
    EXPECT_EQ(presentation().transactionTool().undoCount(), 0);

    const Deck user = openWords({"Other"});
    const QString url = upload(user.on(1));
    request(url);
    // Having cancelled, the page is told nothing more, not even a refusal.
    page->ask("onCancelDownloadTemplate");
    idle();
    EXPECT_FALSE(page->hasHeard("applyTemplateFinished"));
    request(url);
    // With the page gone nobody can hear an end. The design must not be applied any more, and the
    // downloaded files go too.
    page.reset();
    idle();
    EXPECT_EQ(user.tool().undoCount(), 0);
    EXPECT_EQ(downloadedFiles(), QStringList());
}

TEST_F(SlideRoad, aBadDownloadChangesNothingAndIsNotKept)
{
    const Deck user = openWords();
    const QString url = upload(user.on(1));
    // A bad status and a broken connection are failed downloads. A complete file that is no
    // presentation arrives well and is refused only when it is opened.
    const std::pair<QJsonObject, QString> cases[] = {{{{"status", 403}}, DownloadFailed},
                                                     {{{"body", "no presentation"}}, Refused},
                                                     {{{"cutAfter", 500}}, DownloadFailed}};
    for (const auto& [how, end] : cases) {
        bend(QUrl(url).path(), how);
        request(url);
        EXPECT_EQ(ends(), QStringList(end));
        EXPECT_EQ(user.tool().undoCount(), 0);
        // A bad file that stayed could be taken for the finished download at the next try.
        EXPECT_EQ(downloadedFiles(), QStringList());
    }
    // The same address works again without further setting up, so a bent answer holds for one
    // request.
    request(url);
    EXPECT_EQ(ends(), QStringList(Applied));
}

TEST_F(SlideRoad, aDownloadThatTheApplicationStopsHasOneEnd)
{
    const Deck user = openWords();
    request(upload(user.on(1)));
    delete KDownloadMgr::defaultInstance()->findChild<NetworkManager*>(); // as at the application's end
    // The page hears a refusal here and not a failed download, and it hears it once.
    EXPECT_EQ(ends(), QStringList(Refused));
    EXPECT_EQ(user.tool().undoCount(), 0);
    EXPECT_EQ(downloadedFiles(), QStringList());
}

TEST_F(SlideRoad, eachOfferHasItsOwnPreview)
{
    const QColor colors[] = {Qt::red, Qt::blue};
    Deck built = deck();
    // Each slide is covered by one color, so the middle of a preview tells which slide it shows.
    for (const QColor& color : colors)
        built.slide().shape().at(0, 0, 960, 540).fill(drawing::Color::fromQColor(color));
    const Deck user = open(built.saved());
    const QStringList urls{upload(user.on(1)), upload(user.on(2))};

    // The download itself succeeds, but its content is no picture. No widget may appear for it.
    bend("/broken.jpg", {{"status", 200}, {"body", "no picture"}});
    EXPECT_EQ(page->askLater("beginPreview", {{"url", getDomainUrlWithPath("pomraapiquarx", "/broken.jpg")}})["result"],
              0);
    EXPECT_FALSE(preview());

    // Going back to the first offer shows that its own picture is found again and not the latest
    // one.
    for (const int offer : {0, 1, 0}) {
        ASSERT_EQ(page->askLater("beginPreview", {{"url", urls[offer]}})["result"], 1);
        ASSERT_TRUE(preview());
        // Set by hand, so that the grabbed color does not depend on how far the animation has
        // come.
        preview()->setAnimTransparency(1);
        const QColor shown = preview()->grab().toImage().pixelColor(preview()->imageRect().center());
        EXPECT_NEAR(shown.red(), colors[offer].red(), 20);
        EXPECT_NEAR(shown.blue(), colors[offer].blue(), 20);
    }
    page->ask("endPreview");
    EXPECT_FALSE(preview());
    // Three previews but two files: the first offer was not downloaded again. The files live as
    // long as the page, which the end of the test checks.
    EXPECT_EQ(downloadedFiles().size(), 2);
    page.reset();
    EXPECT_EQ(downloadedFiles(), QStringList());
}

TEST(PreviewSizes, fitTheRoomInWholeSteps)
{
    const QSizeF slide(1280, 720);
    EXPECT_EQ(previewSizeInRoom(slide, {1000, 700}), QSize(967, 544));
    // Here the height is the limit: 500 is cut to 496, and 1280 * 496 / 720 gives 882.
    EXPECT_EQ(previewSizeInRoom(slide, {3000, 500}), QSize(882, 496));
    // The second size is wide enough for one step of 16, but the slide would be only 9 high, which
    // is less than a step. The third has no whole step in its height.
    for (const QSize tiny : {QSize(0, 0), QSize(16, 700), QSize(1000, 15)})
        EXPECT_TRUE(previewSizeInRoom(slide, tiny).isEmpty());
}

TEST_F(SlideRoad, thePageKitOffersPreviewsAndApplies)
{
    const Deck user = open(readFile(sampleTalk()));
    // Selected before anything else, because the kit uploads the slide that is selected.
    user.on(4).select();
    const QByteArray before = user.saved();
    KxWebViewContainer browser;
    KxSmartBeautifyJsApiBase api(&browser, &browser);
    browser.setApi(&api);
    browser.resize(600, 300);
    browser.show();
    // What the page shows does not matter, as the script below replaces its body. It is needed for
    // its address, against which the path of the import is resolved.
    browser.loadURL(getDomainUrlWithPath("pomraclientweb", "/feedback/front"));
    ASSERT_TRUE(waitUntil([&] { return browser.isScriptReady(); }, PatientMs));
    // Asks again and again until the condition holds or the time is up. Boolean() turns an element
    // or an undefined value into a plain yes or no.
    const auto comesTrue = [&](const QString& condition) {
        return waitUntil([&] { return runInPage(browser, "Boolean(" + condition + ")").toBool(); }, PatientMs);
    };
    const auto tell = [&](const QString& event) {
        runInPage(browser, "document.querySelector('.offer.ready').dispatchEvent(new Event('" + event + "'))");
    };

    // Makes one of the three designs fail. That is why only two offers are expected to be ready
    // and counted.
    bend("/proxy/orvik/api/service/task/applysmartlayout", {{"body", QJsonObject{{"result", "fail"}}}});
    // The offers and the list of what was heard are put on the window, since each later script
    // runs by itself and finds them only there.
    runInPage(browser, R"(void import("/beautifypando/common/offers.js").then(async kit => {
        const list = Object.assign(document.createElement("main"), { className: "tiles" });
        document.body.replaceChildren(list);
        window.heard = [];
        window.offers = new kit.Offers(list, { onApplied: () => heard.push("applied"), onProblem: what => heard.push(what) });
        const keys = await kit.uploadSlide();
        await offers.begin(keys);
        offers.add((await kit.matchDesigns("features/v2", keys)).designs.slice(0, 3));
    }))");
    ASSERT_TRUE(comesTrue("document.querySelectorAll('.offer.ready').length == 2 && offers.count == 2"));

    tell("mouseenter");
    EXPECT_TRUE(waitUntil([&] { return preview(); }, PatientMs));
    tell("mouseleave");
    EXPECT_TRUE(waitUntil([&] { return !preview(); }, PatientMs));

    // Both calls are in one script, so the cancelling comes before an answer can. The promise of
    // apply() must be settled all the same, or a page would wait for ever.
    runInPage(browser, "offers.apply(document.querySelector('.offer.ready')).then(() => window.over = true); "
                       "void offers.cancel()");
    ASSERT_TRUE(comesTrue("window.over && !offers.isApplying"));
    idle();
    EXPECT_EQ(user.tool().undoCount(), 0);

    tell("click");
    // Comparing the array with a text joins its entries with commas. This also proves that the
    // cancelled try above has reported nothing.
    ASSERT_TRUE(comesTrue("heard == 'applied' && document.querySelector('.offer[aria-selected=true]')"));
    EXPECT_EQ(user.tool().undoCount(), 1);
    EXPECT_EQ(lostBetween(before, user.saved()), QStringList());

    retype(user, 4, "Changed");
    // The slide has changed since its upload, so the same offer is now refused. The page hears
    // this as "failed" and is ready for another try.
    tell("click");
    EXPECT_TRUE(comesTrue("heard == 'applied,failed' && !offers.isApplying"));
}
