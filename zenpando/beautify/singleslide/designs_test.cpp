// A slide on its way through the service and back, against the real one.
#include "host/testing/deck.h"
#include "zenpando/beautify/pane/talk_test.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

using Worker = KxPandoBeautifySingleSlideService;

namespace
{

constexpr int Long = 200000; // ms

class SingleSlide : public TalkFixture
{
protected:
    SingleSlide()
    {
        QObject::connect(&worker, &Worker::recommendStatus, [this](RecommendStatu one) { recommended = one; });
        QObject::connect(&worker, &Worker::applyFinish, [this](StatusCode one) {
            applied = one;
            ++ends;
        });
    }

    // What a click on "Quick Design" does, without its toast.
    void takeRecommendedDesign(int number)
    {
        slide(number).select();
        recommended.reset();
        applied.reset();
        ASSERT_TRUE(worker.prepareCurrentSlide());
        worker.requestRecommend();
        EXPECT_TRUE(waitUntil(
            [&] { return applied || (recommended && *recommended != RecommendStatu::Chosen); }, Long));
    }

    QByteArray presentationBytes() const
    {
        QByteArray bytes;
        presentation().saveToBytes(bytes);
        return bytes;
    }

    Worker worker;
    std::optional<RecommendStatu> recommended;
    std::optional<StatusCode> applied;
    int ends = 0;
};

} // namespace

TEST_F(SingleSlide, aDesignComesBehindTheSlideWithAllThatItHolds)
{
    const QByteArray before = presentationBytes();
    for (int number = 1; number <= 14; ++number) {
        SCOPED_TRACE("slide " + std::to_string(number));
        takeRecommendedDesign(number);
        ASSERT_EQ(applied, StatusCode::Success);
        ASSERT_EQ(presentation().slides().count(), 15);
        slide(number).remove(); // the new one has all that it held
        EXPECT_EQ(lostBetween(before, presentationBytes()).join(", ").toStdString(), "");
        presentation().transactionTool().undo();
        if (presentation().slides().count() == 15) // the removal joined the step before, or was one of its own
            presentation().transactionTool().undo();
        ASSERT_EQ(presentation().slides().count(), 14);
    }
    EXPECT_TRUE(partsOf(presentationBytes()) == partsOf(before));
}
