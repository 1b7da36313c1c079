// Whether the survey comes, and what is sent.
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/fulltext/survey/kxuserfeedbackcontroller.h"
#include "zenpando/fulltext/survey/kxuserfeedbackdialog.h"
#include "zenpando/online/standin_test.h"

#include <QCheckBox>
#include <QMouseEvent>
#include <QPushButton>
#include <QTextEdit>

namespace
{

const QString Services = "/proxy/orvik/api/easy/pandov3/multi/";

class Survey : public HostFixture
{
protected:
    KxUserFeedBackController& controller() { return *ZenPandoManager::instance()->getUserFeedBackController(); }
    // Null once the dialog has deleted itself, so the test can wait for that to see that it has
    // closed.
    KxUserFeedBackDialog* shown() const { return window().findChild<KxUserFeedBackDialog*>(); }
};

} // namespace

TEST_F(Survey, comesOnceAWeekAndSendsWhatTheUserHasAgreedTo)
{
    controller().startConfigRequest();
    ASSERT_TRUE(waitUntil([this] { return controller().canShowAfterFinish(); }));
    EXPECT_TRUE(controller().canShowAfterQuit());
    // The ids and the function are set although the box for agreeing is not ticked below; without
    // them the later check for empty values would prove nothing.
    controller().setFileId("mine.pptx", 1);
    controller().setBeaFileId("result.pptx", 3);
    controller().setUseFunc("skin");
    controller().setApplied(true);
    controller().showSurvey();

    KxUserFeedBackDialog* survey = shown();
    ASSERT_TRUE(survey);
    auto* stars = survey->findChild<KxIconListWidget*>();
    const auto clickStar = [stars](int star) {
        // The middle of a star when five share the width: star 4 lies at 7/10 of it, star 5 at
        // 9/10. sendEvent() delivers at once, so the score can be read right after.
        const QPointF point((2 * star - 1) * stars->width() / 10, stars->height() / 2);
        QMouseEvent press(QEvent::MouseButtonPress, point, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QCoreApplication::sendEvent(stars, &press);
        return stars->score();
    };
    EXPECT_EQ(clickStar(4), 4);
    EXPECT_EQ(clickStar(4), 0);
    EXPECT_EQ(clickStar(5), 5);
    // Taken before the first click, so buttons of pages that are not on view yet are in the list
    // too; the last one sends.
    const QList<QPushButton*> buttons = survey->findChildren<QPushButton*>();
    const int height = survey->height();
    buttons.first()->click(); // "Tell us more"
    EXPECT_TRUE(waitUntil([&] { return survey->height() > height; }));
    survey->findChild<QTextEdit*>()->setPlainText(QString(900, 'x'));
    buttons.last()->click();

    ASSERT_TRUE(waitUntil([] { return !seen(Services + "feedback/add").isEmpty(); }));
    const QJsonObject sent = lastBody(Services + "feedback/add");
    EXPECT_EQ(sent["score"].toInt(), 5);
    EXPECT_EQ(sent["source"].toInt(), 1);
    // 900 characters were entered, and the message is cut to 800.
    EXPECT_EQ(sent["msg"].toString().size(), 800);
    for (const char* key : {"fileId", "beaFileId", "useFunc"})
        EXPECT_EQ(sent[key].toString(), "") << "he has not agreed";
    EXPECT_FALSE(sent.contains("fileIdType"));
    EXPECT_TRUE(waitUntil([this] { return !shown(); })) << "it thanks, and closes itself";

    // Counted before the second request and compared after it. A request that must not come can't
    // be waited for, so the events run on for 100 ms once the configuration has been fetched
    // again.
    const int asked = seen(Services + "distribute/limit").size();
    controller().startConfigRequest();
    EXPECT_FALSE(controller().isApplied());
    ASSERT_TRUE(waitUntil([] { return seen("/easy/pandov3/fetch/config").size() == 2; }));
    runEvents(100);
    EXPECT_EQ(seen(Services + "distribute/limit").size(), asked) << "not again this week";
    EXPECT_FALSE(controller().canShowAfterFinish());
}
