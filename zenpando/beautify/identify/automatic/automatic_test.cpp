// The search that runs by itself while a person moves through a deck and edits it.
#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"

#include "zenpando/beautify/identify/drawn_slides_test.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/model_types.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/application.h"
#include "host/shell/useredit.h"
#include "host/testing/hostfixture.h"

using namespace BEAUTIFYDOCUMENT;

// Each test starts with a user's slide that holds a heading and three cards, and with no search
// open. The tests select that slide, edit it or close its presentation, and then look at what the
// manager has stored.
class AutomaticSearch : public HostFixture
{
protected:
    AutomaticSearch()
    {
        editByUser(presentation(), "draw", [&] {
            slide = presentation().slides().add(0, LayoutBlank).item(1);
            heading = drawn::heading(*slide);
            cards = drawn::cards(*slide, 3, 3);
            return S_OK;
        });
        // A search that the drawing may have set off is over before the test begins.
        presentation().slides().item(1)->select();
        settle();
    }

    static KxPandoSmartDiagramRecognizeMgr& manager() { return *KxPandoSmartDiagramRecognizeMgr::instance(); }
    void settle()
    {
        // The turns come first, because queued calls may still have to open the work. The name
        // must be the one that noteOpenWork uses, or the wait would end at once.
        turn(2);
        ASSERT_TRUE(waitUntil([] { return !OpenWork::all().contains("the search for diagrams"); }, 60000));
    }
    void arrive()
    {
        slide->select();
        settle();
    }
    // The pass is on its way, or its answer is.
    void arriveWithoutWaiting()
    {
        slide->select();
        // Only calls queued for the manager are delivered, runRecognize among them; the rest of
        // the event loop stands still. So a test can edit or close before the answer is handled.
        for (int call = 0; call < 2; ++call)
            QCoreApplication::sendPostedEvents(&manager(), QEvent::MetaCall);
    }
    int itemsFound() const // -1 without a result
    {
        const KxSmartDiagramRecognizeData* data = manager().findDataForSlide(*slide);
        // 0 stands for a search that ended without a diagram, which differs from having no result.
        return !data ? -1 : data->diagrams.empty() ? 0 : int(data->diagrams.front().sections.size());
    }
    void removeLastCard()
    {
        ASSERT_TRUE(editByUser(presentation(), "delete", [&] { return cards.back().remove(); }));
    }

    _Slide* slide = nullptr;
    Shape* heading = nullptr;
    std::vector<ShapeRange> cards;
};

TEST_F(AutomaticSearch, makesDrawnCardsADiagramForAllFeaturesAndChangesNothing)
{
    Shape& title = *cards[1].item(3);
    // Content and undo count are taken before the search and compared at the end, since a search
    // must not write to the user's slide.
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    EXPECT_EQ(shapeModelType(&title.drawing()), "invalid model type");

    arrive();

    EXPECT_TRUE(presentationTool()->isRecognizedDiagramShape(presentation().id(), slide->id(), title.id()));
    EXPECT_FALSE(presentationTool()->isRecognizedDiagramShape(presentation().id(), slide->id(), heading->id()));
    EXPECT_EQ(shapeModelType(&title.drawing()), "stripeEnum");
    EXPECT_EQ(recognizedUnitGraphicType(&title.drawing()), "l");
    EXPECT_EQ(getDiagramTagSource(), "auto_other");
    QString type;
    QString key;
    ASSERT_TRUE(KSceneBeautifyAssistant::extractModel(&title, &type, &key));
    EXPECT_EQ(key, "diagram*19882022*l1-1*l*1");
    KBeautifySlide units(slide);
    units.buildRecognizedUnits();
    // The middle number is the place of the card, counted from one: cards[1] is the second card,
    // hence 1_2_1.
    ASSERT_TRUE(units.findUnit("l_h_a", "1_2_1"));
    EXPECT_EQ(units.findUnit("l_h_a", "1_2_1")->shape(), &title);

    presentation().slides().item(1)->select();
    settle();
    arrive();
    // The second arrival finds the stored result, so no second pass runs and the event count stays
    // at one.
    EXPECT_EQ(events.count("pomra_diagram_auto_recognize"), 1);
    EXPECT_TRUE(contentOf(presentation()) == before);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
}

// As a change of theme does it. What is left of a template's diagram is none of the user's items.
TEST_F(AutomaticSearch, looksAtSlidesWhereOtherThingsAreTagged)
{
    editByUser(presentation(), "tag", [&] {
        heading->tags().add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
        return heading->tags().add(TagKey::unitType, "a");
    });
    // The flag alone does not keep the search away: isSlideTagged also needs tags that readTags
    // can use. The heading's tags do not give that, so the pass runs and finds all three cards.
    arrive();
    EXPECT_EQ(itemsFound(), 3);

    editByUser(presentation(), "tag", [&] {
        for (Shape* shape : cards[2]) {
            shape->tags().add(TagKey::unitType, "l_h_a");
            shape->tags().add(TagKey::unitIndex, "1_3_1");
            shape->tags().add(TagKey::templateIndex, "7");
        }
        heading->setTop(20);
        return S_OK;
    });
    // All shapes of the third card carry a template's tags now, which leaves two of the three
    // cards.
    settle();
    EXPECT_EQ(itemsFound(), 2);
}

TEST_F(AutomaticSearch, followsEditsAndUndo)
{
    arrive();
    removeLastCard();
    // Between the edit and the end of the next search nobody may get a count that still includes
    // the deleted card.
    EXPECT_EQ(itemsFound(), -1); // at once
    settle();
    EXPECT_EQ(itemsFound(), 2);
    // An undo drops all results, and the new search sees the third card again.
    presentation().transactionTool().undo();
    settle();
    EXPECT_EQ(itemsFound(), 3);
}

TEST_F(AutomaticSearch, keepsItsResultOverAPreviewAndNeverThatOfThePreview)
{
    TransactionTool& tool = presentation().transactionTool();
    slide->select();
    // The open transaction plays the preview. A search during it finds 2, which is right only
    // until the cancel.
    tool.begin();
    cards.back().remove();
    settle();
    EXPECT_EQ(itemsFound(), 2);
    tool.cancel();
    // This read does more than check: findData sees that the result no longer fits, answers null
    // and queues the call that leads to the new search.
    EXPECT_EQ(itemsFound(), -1);
    settle();
    EXPECT_EQ(itemsFound(), 3);

    // No search runs between begin and cancel this time, so the stored result of 3 fits the slide
    // again and is given out without a new pass.
    tool.begin();
    cards.back().remove();
    tool.cancel();
    EXPECT_EQ(itemsFound(), 3);
}

TEST_F(AutomaticSearch, dropsARunThatAnEditOrADeletionHasOvertaken)
{
    arriveWithoutWaiting();
    // The pass under way was started with three cards. The commit takes it out of the running
    // list, so its late answer is ignored and only the count of 2 from the next pass remains.
    removeLastCard();
    settle();
    EXPECT_EQ(itemsFound(), 2);

    presentation().transactionTool().undo();
    arriveWithoutWaiting();
    // The id is read first, because the slide must not be used once it is deleted.
    const int id = slide->id();
    editByUser(presentation(), "delete", [&] { return slide->remove(); });
    settle();
    EXPECT_FALSE(manager().findData(presentation().id(), id));
}

TEST_F(AutomaticSearch, bearsClosingWhileItRuns)
{
    const quint32 document = presentation().id();
    const int id = slide->id();
    arriveWithoutWaiting();
    // Marked as saved, so that closing does not meet unsaved changes.
    presentation().setSaved(true);
    presentation().close();
    settle();
    EXPECT_FALSE(manager().findData(document, id));
}

TEST_F(AutomaticSearch, bearsQuittingWhileItRuns)
{
    arriveWithoutWaiting();
    // The body ends while the search is still open; the fixture's end has to cope with that.
    EXPECT_TRUE(OpenWork::all().contains("the search for diagrams"));
}

TEST_F(AutomaticSearch, writesItsTagsOntoACopyAndKeepsTheMarksOfItsPictures)
{
    arrive();
    const Deck other = deck();
    SlideRange({slide}).copyTo(other.presentation(), 0, nullptr);
    Tags& tags = other.on(1).shapes().findById(cards[2].item(2)->id())->tags();
    // This mark is on the copy before the tagging, which must add the unit tags and leave it as it
    // is.
    tags.add(TagKey::originalShape, "77");

    EXPECT_TRUE(manager().tagRecognizedSlide(presentation().id(), slide->id(), other.on(1)));

    EXPECT_EQ(tags.value(TagKey::unitIndex), "1_3_1");
    EXPECT_EQ(tags.value(TagKey::unitSubType), "d");
    EXPECT_EQ(tags.value(TagKey::originalShape), "77");
    // The tags went to the copy alone. The copy counts as tagged now, so marking it again is
    // refused.
    EXPECT_FALSE(isSlideTagged(*slide));
    EXPECT_FALSE(manager().markSlideDiagramTags(other.on(1)));
}

TEST_F(AutomaticSearch, looksAtOnceWhenAskedAndMayTakeADoubtfulDiagram)
{
    const Deck other = deck().slide();
    // Nine cards in three rows of three. For i = 5 the column is 2 and the row 1, so the card
    // stands at 150 + 2 * 224 = 598 and 10 + 1 * 160 = 170.
    for (int i = 0; i < 9; ++i)
        drawn::card(other.on(1), {150.0 + i % 3 * 224, 10.0 + i / 3 * 160}, QString("0%1").arg(i + 1), drawn::english,
                    i);
    // The same slide is searched twice. The first pass turns the diagram down and leaves no units;
    // the second keeps it in spite of that and leaves one.
    for (const bool keepRejected : {false, true}) {
        manager().recognizeSlideNow(other.on(1), keepRejected);
        EXPECT_EQ(manager().findDataForSlide(other.on(1))->units.size(), keepRejected ? 1u : 0u);
    }

    EXPECT_TRUE(manager().markSlideDiagramTags(*slide));
    EXPECT_EQ(cards[0].item(3)->tags().value(TagKey::unitType), "l_h_a");
    arrive();
    EXPECT_EQ(itemsFound(), -1); // its tags say it
}
