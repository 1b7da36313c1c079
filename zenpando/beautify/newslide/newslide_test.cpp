// In the deck's look or in their own, behind the slide that was meant, and gone with one undo.
#include "zenpando/beautify/newslide/newslide_test.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/design.h"
#include "host/document/ownprompt.h"
#include "host/text/textframe.h"

// The second slide is selected when the request is made; the move and the other selection come
// between the request and its end. The new slide must still go behind the one that was selected at
// first.
TEST_F(NewSlides, takeTheDecksLookBehindTheSlideThatWasMeant)
{
    _Slide* second = slides().item(2);
    ASSERT_EQ(second->AddHeadersFooters(second->layout()->GetHeadersFooters(), false), S_OK);
    const int footers = second->GetHeadersFooters().count();
    // Taken after the footers were added, so the two undos at the end, of the new slide and of the
    // move, lead back to exactly this.
    const std::string before = contentOf(presentation());
    const int designs = presentation().designs().count();
    second->select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    {
        KUndoTransactionGuard step(presentation().transactionTool(), "Move"); // the user goes on meanwhile
        slides().item(3)->moveTo(1);
        step.setSuccess();
    }
    slides().item(1)->select();
    ASSERT_TRUE(awaitEnd());

    EXPECT_EQ(slides().count(), 4);
    EXPECT_EQ(presentation().designs().count(), designs);
    // Moving the third slide to the front puts the second at 3, so the new one is expected at 4.
    // The index is read anew for that reason.
    _Slide* added = slides().item(second->index() + 1);
    EXPECT_EQ(added->tags().value("OVO_VQ_SLIDE_TYPE"), "text");
    EXPECT_EQ(added->design(), second->design());
    EXPECT_EQ(added->GetHeadersFooters().count(), footers); // its neighbour's page number, too
    int prompts = 0;
    // Samples such as "Add text" have a space in them, so one left as real text would be noticed
    // here. A prompt is counted by ownPrompt, apart from the text of the shape.
    for (const Shape* shape : added->shapes().range()) {
        prompts += !ownPrompt(*shape).isEmpty();
        EXPECT_FALSE(shape->textFrame().textRange().text().contains(' ')); // an audience would see it
    }
    EXPECT_GE(prompts, 3);
    presentation().transactionTool().undo();
    presentation().transactionTool().undo(); // the move
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(NewSlides, haveNoPageNumberWhenTheOtherSlidesHaveNone)
{
    // One slide without footers is all that is left for the new one to go by.
    while (slides().count() > 1)
        slides().item(2)->remove();
    slides().item(1)->setLayoutCode(LayoutTitle);
    ASSERT_TRUE(addTextSlide());
    EXPECT_EQ(slides().item(2)->GetHeadersFooters().count(), 0);
}

TEST_F(NewSlides, haveWordsThatStay)
{
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "endPage")}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    // The range is held in a variable because the search result and end() must belong to the same
    // one.
    const ShapeRange shapes = slides().item(2)->shapes().range();
    const auto thanks = std::ranges::find_if(
        shapes, [](Shape* shape) { return shape->textFrame().textRange().text() == QLatin1String("Thank you"); });
    // ASSERT ends the test here, before the next line would read what wasn't found.
    ASSERT_NE(thanks, shapes.end());
    EXPECT_FALSE(KBeautifyShapeUnit(*thanks).isPresetTextUnchanged()); // nobody may take them for a sample
}

TEST_F(NewSlides, keepTheirOwnLookWhenTheUserWantsIt)
{
    // With useSourceFormat the slide brings its own design, so there is one more. Without it the
    // count stays, as in the first test.
    const int designs = presentation().designs().count();
    page->ask("insertOnlineSlide", {{"templateInfo", slideOf(catalogueSet(), "text", 4)},
                                    {"useSourceFormat", true},
                                    {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    EXPECT_EQ(presentation().designs().count(), designs + 1);
}

TEST_F(NewSlides, goNowhereWithoutTheirPlace)
{
    const QVariantMap slide = slideOf(catalogueSet(), "text", 3);
    slides().item(2)->select();
    page->ask("insertOnlineSlide", {{"templateInfo", slide}, {"showDownloadWindow", false}});
    // The slide is removed after the request went out, which leaves the request without a place:
    // it must end as failed, and two of the three slides remain.
    slides().item(2)->remove();
    EXPECT_FALSE(awaitEnd());
    EXPECT_EQ(slides().count(), 2);

    // A slide that the service doesn't know.
    QVariantMap unknown = slide;
    // Both keys are changed because slideOf fills id from sid.
    unknown["id"] = unknown["sid"] = 99999999;
    page->ask("insertOnlineSlide", {{"templateInfo", unknown}, {"showDownloadWindow", false}});
    QString reason;
    QObject::connect(&service, &KOnlineNewSlideDataService::downloadFailedWithMessage, &window(),
                     [&](const QString&, const QString& message) { reason = message; });
    // awaitEnd would return at once, since ends still holds the outcome of the first request. So
    // the message itself is waited for.
    EXPECT_TRUE(waitUntil([&] { return !reason.isEmpty(); }, PatientMs));
    EXPECT_EQ(reason, "no record");
    EXPECT_EQ(slides().count(), 2);
}

TEST_F(NewSlides, ofOneSetComeInOneStepAndStandUnderRecent)
{
    const QVariantMap set = catalogueSet();
    const int steps = presentation().transactionTool().undoCount();
    slides().item(3)->select();
    // Two types in one request give two slides behind the third, in the order of the list, and a
    // single undo step for both.
    page->ask("insertMultiOnlineSlideByType", {{"templateId", set["tid"]},
                                               {"selectSlideType", QStringList{"sectionTitle", "endPage"}},
                                               {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    ASSERT_EQ(slides().count(), 5);
    EXPECT_EQ(slides().item(4)->tags().value("OVO_VQ_SLIDE_TYPE"), "sectionTitle");
    EXPECT_EQ(slides().item(5)->tags().value("OVO_VQ_SLIDE_TYPE"), "endPage");
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);

    const auto recent = [&](int screenType) {
        QStringList ids;
        for (const QVariant& entry : service.getRecentThumbnails(screenType))
            ids += entry.toMap()["sid"].toString();
        return ids;
    };
    // The list runs against the order of insertion: the end page came in last and stands first.
    const QStringList expected{slideOf(set, "endPage")["sid"].toString(),
                               slideOf(set, "sectionTitle")["sid"].toString()};
    EXPECT_EQ(recent(2), expected);
    EXPECT_EQ(recent(1), QStringList()); // each form has a list of its own
    // Asked again, since reading the list of the other form must leave this one as it was.
    EXPECT_EQ(recent(2), expected);
}

TEST_F(NewSlides, onALayoutOfTheDeckNeedNoService)
{
    const CustomLayout* layout = slides().item(1)->master()->layout(2);
    slides().item(1)->select();
    // There is no awaitEnd here: the slide must be in the deck as soon as the call returns.
    page->ask("insertLocalSlide", {{"templateInfo", QVariantMap{{"layoutId", layout->id()}}}});
    ASSERT_EQ(slides().count(), 4);
    EXPECT_EQ(slides().item(2)->layout(), layout);
    // An id that belongs to no layout must add nothing.
    page->ask("insertLocalSlide", {{"templateInfo", QVariantMap{{"layoutId", 12345}}}});
    EXPECT_EQ(slides().count(), 4);
}

TEST_F(NewSlides, endWithTheirPresentation)
{
    const Deck other = open(deck().slide().slide().saved());
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    // The document is closed before the request has ended. The request must then end as failed,
    // and its slide must not turn up in the presentation that is left, which keeps its three.
    closeActiveDocument();
    EXPECT_FALSE(awaitEnd());
    EXPECT_EQ(slides().count(), 3);
}
