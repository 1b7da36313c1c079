// Several new slides at once.
#include "zenpando/beautify/newslide/batch/kxnewslideapplyctrl.h"
#include "zenpando/beautify/newslide/newslide_test.h"
#include "zenpando/beautify/progress/kxbeautifyprogresswidget.h"
#include "zenpando/document/designs/theme_colors.h"

#include "host/base/openwork.h"

#include <QApplication>

// The path that requestUrl posts to; the tests disturb the answer there and look at the last body
// sent.
static const QString batchPath = QStringLiteral("/beautify/mb/sse/newslide/batch_download");

// Provides four wishes of different kinds, with the expected kinds in the same order. All three
// flags are set, so insertSlide takes the look of the deck unless a test builds its own wish.
class SlideBatches : public NewSlides
{
protected:
    KxNewSlideApplyCtrl control;
    QVariantList wishes;
    QStringList kinds;

    SlideBatches()
    {
        const QVariantMap set = catalogueSet();
        for (const auto& [kind, items] : {std::pair("title", 0), {"text", 2}, {"sectionTitle", 0}, {"endPage", 0}}) {
            kinds += kind;
            wishes.append(QVariantMap{{"id", slideOf(set, kind, items)["sid"]},
                                      {"isUserLayout", true},
                                      {"isUserFont", true},
                                      {"isUserColor", true}});
        }
    }

    // Finds only a visible window, so a null result means that it has closed, even if the object
    // still exists.
    static KxBeautifyProgressWidget* progress()
    {
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (auto* found = qobject_cast<KxBeautifyProgressWidget*>(widget); found && found->isVisible())
                return found;
        return nullptr;
    }

    // Slides are numbered from 1: behind number 3 in a deck of 7 it reads the slides 4 to 7.
    QStringList kindsBehind(int number) const
    {
        QStringList found;
        for (int i = number + 1; i <= slides().count(); ++i)
            found += slides().item(i)->tags().value("OVO_VQ_SLIDE_TYPE");
        return found;
    }
};

TEST_F(SlideBatches, standInTheirOrderHoweverTheirFilesArrive)
{
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    slides().item(3)->select();
    const QVariantMap set = catalogueSet();
    // The first file comes last.
    const QJsonObject ask{{"ids", QJsonArray{slideOf(set, "title")["sid"].toInt()}}};
    // The delay is set by path, so the address of the title's file has to be asked for before the
    // batch starts.
    const QJsonObject file =
        QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", fileUrls), &ask)).object();
    // The other three files overtake the title, which must still end up in front of them.
    bend(QUrl(file["data"][0]["mb_url"].toString()).path(), {{"delay", 1500}});
    control.startApply({{"download_mbs", wishes}});
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 7 && !progress(); }, PatientMs));
    EXPECT_EQ(kindsBehind(3), kinds);
    // Four insertions at different times give a single undo step, and one undo restores the deck.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    presentation().transactionTool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(SlideBatches, fillExactlyTheirGapsWithAnotherTry)
{
    slides().item(3)->select();
    bend(batchPath, {{"cutAfter", 700}}); // inside a later line
    control.startApply({{"download_mbs", wishes}});
    ASSERT_TRUE(waitUntil(
        [&] {
            // A failure alone may be reported while slides are still arriving. The page count
            // reaches the total in applyFinish, so both together show that the round is over.
            return progress() && progress()->failedCount() > 0 && progress()->currentPage() == progress()->totalPages();
        },
        PatientMs));
    const int first = slides().count();
    // The cut must leave some of the four slides in and some out, or the second try would have no
    // gap to fill.
    EXPECT_LT(first, 7);
    EXPECT_GT(first, 3);
    emit progress()->sigRetryClicked();
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 7; }, PatientMs));
    EXPECT_EQ(kindsBehind(3), kinds);
    // Only the missing slides are asked for: with 5 slides after the first round, the second
    // request has 2 wishes.
    EXPECT_EQ(lastBody(batchPath)["download_mbs"].toArray().size(), 7 - first);
}

TEST_F(SlideBatches, canBeStoppedWhileTheServiceIsSilent)
{
    slides().item(3)->select();
    bend(batchPath, {{"delay", 2000}});
    control.startApply({{"download_mbs", wishes}});
    // Waits until the request has really gone out, so that closing the window interrupts a running
    // one.
    ASSERT_TRUE(waitUntil([&] { return lastBody(batchPath).contains("download_mbs"); }, PatientMs));
    progress()->close();
    runEvents(100);
    // stopApplyService has to release its OpenWork entry, although no sigApplyFinish comes.
    EXPECT_FALSE(OpenWork::all().contains("new slides"));
    control.startApply({{"download_mbs", wishes}});
    // The deck starts with 3 slides, so 7 shows that only the second batch was inserted.
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 7 && !progress(); }, PatientMs));
    EXPECT_EQ(kindsBehind(3), kinds);
}

TEST_F(SlideBatches, takeOnlyTheColoursWhenTheUserWantsThat)
{
    slides().item(3)->select();
    // With isUserColor alone the slide is rebuilt from its file and does not take the look of the
    // deck.
    control.startApply(
        {{"download_mbs", QVariantList{QVariantMap{{"id", wishes[1].toMap()["id"]}, {"isUserColor", true}}}}});
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 4 && !progress(); }, PatientMs));
    const QJsonObject wish = lastBody(batchPath)["download_mbs"].toArray()[0].toObject();
    EXPECT_TRUE(wish.contains("theme_color_info"));
    EXPECT_FALSE(wish.contains("theme_font_info"));
    // The new slide keeps a design of its own, yet the six colour names from index 4 to 9 must
    // match those of the deck.
    EXPECT_NE(slides().item(4)->design(), slides().item(1)->design());
    EXPECT_EQ(BEAUTIFYDOCUMENT::themeColorNames(slides().item(4)).mid(4, 6),
              BEAUTIFYDOCUMENT::themeColorNames(slides().item(1)).mid(4, 6));
}
