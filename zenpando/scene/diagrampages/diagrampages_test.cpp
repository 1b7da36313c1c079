// Diagrams and layouts as pages change them, against the local service: no word is lost, one undo takes a change back.
#include "host/document/application.h"
#include "host/document/placeholder.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"
#include "host/shell/viewdiagram.h"
#include "host/testing/hostfixture.h"
#include "host/text/textframe.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/newslide/layout/kintelligentlayoutdataservice.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/scene/diagrampages/kxintelligentlayoutjsapi.h"
#include "zenpando/scene/diagrampages/kxvirtualdiagramhelpbarcontainer.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int patience = 60000; // ms

// The page API as its page meets it: slots are called by name, and what it tells the page is kept.
class Page : public KxIntelligentLayoutJsApi
{
public:
    using KxIntelligentLayoutJsApi::KxIntelligentLayoutJsApi;

    // Kept by event in the order of arrival, so an event that comes before anyone waits for it
    // isn't lost.
    void callbackToJS(const QString& function, const QString& text, bool) override { m_told[function].append(text); }

    // The context lives on the stack and is read right after the call, so a slot that answers
    // later gives null here. What such slots tell in the end is fetched with await.
    QJsonValue ask(const QByteArray& slot, const QVariantMap& arguments)
    {
        KxWebViewJSContext context(arguments, [](const QJsonValue&) {});
        EXPECT_TRUE(QMetaObject::invokeMethod(this, slot, Q_ARG(KxWebViewJSContext&, context))) << slot.data();
        return context.isAnswered() ? context.result() : QJsonValue();
    }
    // The first of the events that comes, with its text.
    QString await(const QStringList& events)
    {
        // Searched anew at each call, as events arrive while the wait runs. If several have come,
        // the one that stands first in the list wins, whatever the order of arrival.
        const auto come = [&] {
            return std::find_if(events.begin(), events.end(),
                                [&](const QString& event) { return m_told.contains(event); });
        };
        waitUntil([&] { return come() != events.end(); }, patience);
        const auto event = come();
        // Taking removes all that was told under this name, so the next wait sees new events only.
        // The result is the name, a blank and the text: an event without text ends in the blank,
        // and a timeout gives an empty string.
        return event == events.end() ? QString() : *event + ' ' + m_told.take(*event).first();
    }

private:
    QHash<QString, QStringList> m_told;
};

QJsonObject answerOf(const QString& path, const QJsonObject& body)
{
    return QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", path), &body))["data"]
        .toObject();
}

QVector<QJsonObject> diagrams(const QJsonObject& wish)
{
    QJsonObject body = wish;
    body["screen"] = "16:9";
    QVector<QJsonObject> found;
    for (const QJsonValue diagram : answerOf("/proxy/zqsuitmb/quibo/v1/diagram/list", body)["diagrams"].toArray())
        found.append(diagram.toObject());
    return found;
}

// Gives an empty object when the service has no such diagram.
QJsonObject diagramOfStyle(const QString& style, int items)
{
    return diagrams({{"style", style}, {"items", items}}).value(0)["templateInfo"].toObject();
}

} // namespace

// Opens each test on slide 2 with a page API that is bound to a command. The command's properties
// connect the two: relatedSlideIndex names the slide and diagramID the diagram to change, and
// after a change the page writes the new diagram's key there. The words put into the diagram are
// remembered, so that tests can look for them after any change.
class DiagramPages : public HostFixture
{
protected:
    DiagramPages()
    {
        container.resize(50, 50);
        container.show();
        page.setCommand(&command);
        command.setProperty("relatedSlideIndex", 2);
        slide().select();
    }

    _Slide& slide() const { return *presentation().slides().item(2); }

    // Cards with words of the user's.
    void insertDiagram(int items)
    {
        const int id = diagramOfStyle("cards", items)["id"].toString().toInt();
        const QJsonObject file =
            answerOf("/proxy/zqsuitmb/quibo/v1/diagram/fileurls", {{"ids", QJsonArray{id}}, {"app", 3}})["fetchResults"]
                .toArray()[0]
                .toObject();
        const QString path = folder.filePath("diagram.pptx");
        writeFile(path, fetchFromStandIn(file["mb_url"].toString()));
        ASSERT_EQ(KPandoBeautifyDiagramTool::instance().insertDiagramFile(view().coreView(), path), S_OK);
        // Every shape with a type ending in _a or _f gets a word of its own. There are two such
        // shapes for each item, so three items give word1 to word6.
        int number = 0;
        for (Shape* shape : presentation().selection().shapes())
            if (const QString type = shape->tags().value(TagKey::unitType);
                type.endsWith("_a") || type.endsWith("_f")) {
                words.append(QStringLiteral("word%1").arg(++number));
                shape->textFrame().textRange().setText(words.last());
            }
        ASSERT_EQ(words.size(), 2 * items);
        // The inserted shapes are the selection now, and the key of the first one stands for the
        // diagram they form.
        command.setProperty("diagramID", unitKey(getDrawingShape(presentation().selection().shapes().item(1))));
    }

    QStringList wordsOnSlide() const
    {
        QStringList found;
        // A shape may hold several words, one in each paragraph, after items were joined. Text
        // that isn't the user's is passed over, and a word that stands twice is found twice, so
        // the comparison also notices doubled ones.
        for (const Shape* shape : slide().shapes().range())
            for (const QString& line : shape->textFrame().textRange().text().split('\r'))
                if (words.contains(line))
                    found.append(line);
        // The sorted list equals the words in their numbered order as long as the numbers have one
        // digit. Four items, the most that is inserted here, need eight words; with ten, word10
        // would sort before word2.
        found.sort();
        return found;
    }

    // Waits for either end, so that a failed download is returned as such and doesn't use up the
    // patience.
    QString change(const QJsonObject& diagram, int pageSource)
    {
        page.ask("changeDiagramStyle",
                 {{"templateInfo", diagram.toVariantMap()}, {"pageSource", pageSource}, {"showDownloadWindow", false}});
        return page.await({"applyTemplateFinished", "downloadTemplateFailed"});
    }

    // Builds the units anew, so the answer is about the slide as it is at this moment.
    bool hasDiagram(const QString& key) const
    {
        KBeautifySlide units(&slide());
        units.buildUnits();
        return units.findUnitByKey(key, true);
    }
    QString diagramOfPage() const { return command.property("diagramID").toString(); }

    QTemporaryDir folder;
    QObject command;
    KxWebViewContainer container;
    // Declared after the command and the container, and so destroyed before both.
    Page page{&container};
    QStringList words;
};

TEST_F(DiagramPages, threeStylesInARowLoseNoWordAndTheBarFollows)
{
    insertDiagram(3);
    // Taken after the insertion: the undos below have to lead back to the inserted diagram, not to
    // the empty slide.
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    QStringList keys{diagramOfPage()};
    for (const QString style : {"timeline", "pyramid", "rows"}) {
        SCOPED_TRACE(style.toStdString());
        EXPECT_EQ(change(diagramOfStyle(style, 3), DiagramStyleOfBar), "applyTemplateFinished {\"result\":true}");
        EXPECT_EQ(wordsOnSlide(), words);
        // Each change brings a new diagram with a key not seen before, and the command has to name
        // that one, or the next change would look for a diagram that is gone.
        EXPECT_FALSE(keys.contains(diagramOfPage()));
        keys.append(diagramOfPage());
        EXPECT_TRUE(hasDiagram(diagramOfPage()));
        EXPECT_EQ(view().coreView()->diagram()->current(), diagramOfPage());
    }
    // Each style is one step, whatever number of edits it takes.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 3);
    for (int i = 0; i < 3; ++i)
        window().commands()->command("Undo")->trigger();
    // Compared within EXPECT_TRUE, so a failure doesn't print the whole content of both decks.
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(DiagramPages, moreOrFewerItemsHoldAllWords)
{
    insertDiagram(4);
    for (const int items : {5, 3}) { // what has no item any more joins the others
        EXPECT_EQ(change(diagramOfStyle("cards", items), DiagramCountOfBar), "applyTemplateFinished {\"result\":true}");
        // With five items one has none of the user's words, and its own text isn't counted. With
        // three, the eight words have to fit where six shapes took one each.
        EXPECT_EQ(wordsOnSlide(), words) << items;
    }

    const std::string before = contentOf(presentation());
    const QString current = diagramOfPage();
    EXPECT_TRUE(hasDiagram(current));
    QJsonObject broken = diagramOfStyle("rows", 3);
    broken["unitType"] = "z"; // the file has no such diagram
    // The download succeeds and the change fails afterwards, so the end is applyTemplateFinished
    // with false and not downloadTemplateFailed.
    EXPECT_EQ(change(broken, DiagramStyleOfBar), "applyTemplateFinished {\"result\":false}");
    EXPECT_TRUE(contentOf(presentation()) == before);
    EXPECT_EQ(diagramOfPage(), current); // a diagram that never came has no name
}

TEST_F(DiagramPages, aLateFileFindsItsOwnSlide)
{
    insertDiagram(3);
    const std::string others = contentOf(presentation());
    // Delays the answer with the file's address, so that the test can act while the change is
    // under way.
    bend("/proxy/easy/pandov3/fetch/fileurls", {{"delay", 300}});
    // Asked directly, since change would wait for the end and leave no time to move to another
    // slide.
    page.ask("changeDiagramStyle", {{"templateInfo", diagramOfStyle("rows", 3).toVariantMap()},
                                    {"pageSource", int(DiagramStyleOfBar)},
                                    {"showDownloadWindow", false}});
    presentation().slides().item(3)->select();
    const int shapes = presentation().slides().item(3)->shapes().count();
    EXPECT_EQ(page.await({"applyTemplateFinished"}), "applyTemplateFinished {\"result\":true}");
    // The slide that is current when the file comes keeps its number of shapes, and the words are
    // still on slide 2.
    EXPECT_EQ(presentation().slides().item(3)->shapes().count(), shapes);
    EXPECT_EQ(wordsOnSlide(), words);

    bend("/proxy/easy/pandov3/fetch/fileurls", {{"delay", 300}});
    page.ask("changeDiagramStyle", {{"templateInfo", diagramOfStyle("cards", 3).toVariantMap()},
                                    {"pageSource", int(DiagramStyleOfBar)},
                                    {"showDownloadWindow", false}});
    // This time the slide itself goes while the file is awaited. The change has to end with an
    // answer all the same, or the page would wait for good.
    slide().remove();
    EXPECT_EQ(page.await({"applyTemplateFinished"}), "applyTemplateFinished {\"result\":false}");
}

TEST_F(DiagramPages, aRefusedChangeEndsWhenTheUserGivesUp)
{
    insertDiagram(3);
    // The service answers, but with a refusal in place of the addresses.
    bend("/proxy/easy/pandov3/fetch/fileurls", {{"body", QJsonObject{{"result", "fail"}, {"msg", "belimited"}}}});
    page.ask("changeDiagramStyle", {{"templateInfo", diagramOfStyle("rows", 3).toVariantMap()},
                                    {"pageSource", int(DiagramStyleOfBar)},
                                    {"showDownloadWindow", false}});
    // The window comes up for the refusal although the request asked for no download window.
    const auto isExplained = [] {
        return KDownloadWindow::isShownFor(*ZenPandoManager::instance()->getOnlineDiagramDataService());
    };
    // An assertion, as the next line uses the window without checking that there is one.
    ASSERT_TRUE(waitUntil(isExplained, patience));
    window().findChild<KDownloadWindow*>()->reject();
    // The event has an empty text, hence the blank at the end.
    EXPECT_EQ(page.await({"downloadTemplateFailed"}), "downloadTemplateFailed ");
}

TEST_F(DiagramPages, theDiagramsBarTakesThePlaceOfTheShapes)
{
    insertDiagram(3);
    auto* bar = window().findChild<KxVirtualDiagramHelpBarContainer*>();
    KxQuickHelpBarContainer* shapeBar = nullptr;
    // The search finds the diagram's bar too when it is of this type, so that one is skipped and
    // the other kept.
    for (auto* one : window().findChildren<KxQuickHelpBarContainer*>())
        shapeBar = one == bar ? shapeBar : one;
    ASSERT_TRUE(bar && shapeBar);
    // Inserting leaves the diagram selected, which is enough for its bar to show in place of the
    // other.
    EXPECT_TRUE(waitUntil([&] { return bar->isVisible() && !shapeBar->isVisible(); }));

    // The diagram of another view has taken another one's place.
    DocumentCollection::instance().notices().sendNotify(NotifyDiagramIsReplaced, nullptr, 1, {});
    // The key belongs to no diagram of this view, so the view's current one has to stay.
    DocumentCollection::instance().notices().sendNotify(NotifyDiagramWasReplaced, nullptr, 1,
                                                        QStringLiteral("other*1*q1*e*1"));
    EXPECT_EQ(view().coreView()->diagram()->current(), diagramOfPage());

    // The first shape of the slide is no part of the diagram, so the bars change places.
    ASSERT_TRUE(succeeded(presentation().selection().setShapes(ShapeRange({slide().shapes().item(1)}))));
    EXPECT_TRUE(waitUntil([&] { return !bar->isVisible() && shapeBar->isVisible(); }));

    // The last shape belongs to the diagram, as that was inserted last; one of its shapes is
    // enough to bring the bar back.
    ASSERT_TRUE(
        succeeded(presentation().selection().setShapes(ShapeRange({slide().shapes().item(slide().shapes().count())}))));
    EXPECT_TRUE(waitUntil([&] { return bar->isVisible(); }));
    QStringList deleted;
    QObject::connect(ZenPandoManager::instance()->getSceneEvent(), &KSceneEvent::diagramDelete, &page,
                     [&](const QString& key) { deleted.append(key); });
    // Read before the deletion, to have something to compare the signal with afterwards.
    const QString key = diagramOfPage();
    std::vector<Shape*> all;
    // Collects the shapes that carry the diagram's key, so that the command deletes the diagram as
    // a whole.
    for (Shape* shape : slide().shapes().range())
        if (unitKey(getDrawingShape(shape)) == key)
            all.push_back(shape);
    ASSERT_TRUE(succeeded(presentation().selection().setShapes(ShapeRange(all))));
    window().commands()->command("Delete")->trigger();
    EXPECT_TRUE(waitUntil([&] { return !bar->isVisible(); }));
    // One signal for the diagram, not one for each deleted shape.
    EXPECT_EQ(deleted, QStringList{key});
}

TEST_F(DiagramPages, severalShowOtherStylesAtTheSameTime)
{
    insertDiagram(3);
    // A second page on the same container and command. Each keeps what it was told by itself, so a
    // picture that reached the wrong page would leave the other waiting.
    Page other(&container);
    other.setCommand(&command);
    const QVariantMap wish{{"templateInfo", diagramOfStyle("arrows", 3).toVariantMap()}, {"pageSource", 302}};
    page.ask("getIntelligentLayoutPreviewThumb", wish);
    other.ask("getIntelligentLayoutPreviewThumb", wish);
    EXPECT_TRUE(other.await({"onGetIntelligentLayoutPreviewThumb"}).contains("data:image/"));
    EXPECT_TRUE(page.await({"onGetIntelligentLayoutPreviewThumb"}).contains("data:image/"));

    page.ask("getIntelligentLayoutPreviewThumb", wish);
    other.ask("getIntelligentLayoutPreviewThumb", wish);
    // One page cancels while both wait for the same picture; the other still has to get its own.
    page.ask("onCancelDownloadPreview", {});
    EXPECT_TRUE(other.await({"onGetIntelligentLayoutPreviewThumb"}).contains("data:image/"));
}

TEST_F(DiagramPages, aLayoutIsShownWithTheUsersWordsAndThenTaken)
{
    // Layouts concern the slide as a whole, so the page works here without a command that names a
    // diagram.
    page.setCommand(nullptr);
    Shape& body = *slide().shapes().item(2);
    // Paragraphs are parted by a carriage return; the three are looked for again at the end.
    body.textFrame().textRange().setText("Digging\rWatering\rReaping");
    // The title stands at the side, and the place of the text is as high as that.
    const QSizeF size = getSlideSize(&presentation());
    Shape& title = *slide().shapes().item(1);
    // The title spans 5% to 30% of the width and the text 35% to 95%. Both begin at 30% of the
    // height and are 20% high.
    title.setFrame({0.05 * size.width(), 0.3 * size.height(), 0.25 * size.width(), 0.2 * size.height()});
    body.setFrame({0.35 * size.width(), 0.3 * size.height(), 0.6 * size.width(), 0.2 * size.height()});
    // Taken after the texts and frames are set, as the undo at the end should lead back to this
    // state.
    const std::string before = contentOf(presentation());
    page.ask("getStructureRecognise", {{"callback", "recognised"}, {"origin", 1}});
    // The answer comes as an event under the name that was passed as the callback.
    EXPECT_EQ(page.await({"recognised"}), "recognised {\"result\":\"2000\"}");
    ASSERT_TRUE(page.ask("canMatchLayout", {}).toBool());
    // The page describes the slide itself, and the service matches its layouts against that
    // description.
    const QJsonObject wish{{"slideInfos", page.ask("getRelativeSlideBeautifyInfo", {})}, {"aspectRatio", "16:9"}};
    const QJsonArray offers = answerOf("/proxy/easy/pandov3/match", wish)["fetchResults"].toArray();
    const QJsonObject offer = offers[0].toObject(), other = offers[1].toObject();
    ASSERT_FALSE(offer["sUidMap"].toArray().isEmpty());

    const auto preview = [&] {
        page.ask("getIntelligentLayoutPreviewThumb",
                 {{"templateInfo", offer.toVariantMap()}, {"width", 320}, {"height", 180}});
        return page.await({"onGetIntelligentLayoutPreviewThumb", "downloadTemplateFailed"});
    };
    const QString picture = preview();
    EXPECT_TRUE(picture.contains("data:image/png;base64,")) << picture.left(80).toStdString();
    // A preview must leave no trace in the document, though it shows the user's own words.
    EXPECT_TRUE(contentOf(presentation()) == before);

    const auto take = [&](const QJsonObject& one) {
        page.ask("changeOnlineLayout", {{"templateInfo", one.toVariantMap()}, {"showDownloadWindow", false}});
        EXPECT_EQ(page.await({"applyTemplateFinished", "downloadTemplateFailed"}),
                  "applyTemplateFinished {\"result\":true}");
        // The picture of the slide stands for the result, so two layouts can be compared as
        // strings.
        return page.ask("getCurrentSlidePreviewThumb", {{"width", 320}, {"height", 180}}).toString();
    };
    const QString first = take(offer);
    EXPECT_TRUE(take(other) != first);
    // The preview is made from the user's content and not from the layout now on the slide;
    // otherwise the picture would differ after the other layout was taken.
    EXPECT_TRUE(preview() == picture); // whatever was tried between
    // Going back to the first layout gives the same slide as at first, so nothing of the one
    // between has stuck.
    EXPECT_TRUE(take(offer) == first);
    QString all;
    for (const Shape* shape : slide().shapes().range()) {
        all += shape->textFrame().textRange().text() + '|';
        // The right edge of the title was at 0.05 + 0.25 = 0.3 of the width. All shapes but the
        // title have to begin to the right of it, so the new layout keeps to the place of the
        // text.
        EXPECT_TRUE(shape->placeholderType() == int(PlaceholderType::Title) ||
                    shape->frame().left() > 0.3 * size.width());
    }
    for (const QString line : {"Digging", "Watering", "Reaping"})
        EXPECT_TRUE(all.contains(line)) << all.toStdString();
    // Three layouts were taken, and a single undo leads back to the state before the first: trying
    // one after another counts as one step.
    window().commands()->command("Undo")->trigger();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(DiagramPages, aPlainListHasSeveralOtherLayoutsInItsOwnLook)
{
    page.setCommand(nullptr);
    // Both lists go onto the same slide one after the other: six short points, then four questions
    // of uneven length.
    for (const auto& [title, points] :
         {std::pair("Agenda", "Why a garden\rWhat neighbours asked for\rThe site\rOur first season\rCosts\rQuestions"),
          {"The beds", "Who waters them?\rWhat grows there?\rHow much is this going to cost, and who pays for it?\r"
                       "Who gets the beans that are left?"}}) {
        slide().shapes().item(1)->textFrame().textRange().setText(title);
        slide().shapes().item(2)->textFrame().textRange().setText(points);
        // Repeated for each list, since the texts of the slide have changed since the last
        // recognition.
        page.ask("getStructureRecognise", {{"callback", "recognised"}, {"origin", 1}});
        EXPECT_EQ(page.await({"recognised"}), "recognised {\"result\":\"2000\"}");
        const QJsonObject wish{
            {"slideInfos", page.ask("getRelativeSlideBeautifyInfo", {})}, {"aspectRatio", "16:9"}, {"own", true}};
        int shown = 0;
        for (const QJsonValue offer : answerOf("/proxy/easy/pandov3/match", wish)["fetchResults"].toArray()) {
            page.ask("getIntelligentLayoutPreviewThumb",
                     {{"templateInfo", offer.toObject().toVariantMap()}, {"useSourceFormat", false}});
            // Adds 1 for a picture and 0 otherwise. An offer without a picture costs the whole
            // patience, as no other event ends this wait.
            shown += page.await({"onGetIntelligentLayoutPreviewThumb"}).contains("data:image/");
        }
        // At least three of the offers have to give a picture, for each of the two lists.
        EXPECT_GT(shown, 2) << title;
    }
}
