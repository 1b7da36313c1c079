#include "zenpando/beautify/info/widgets/kxpandoslidetipwidgetbase.h"
#include "zenpando/beautify/info/widgets/kxsmartbeautifypreviewwidget.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"
#include "host/shell/widgets/kskin.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QApplication>
#include <QResizeEvent>

namespace
{

class Offers : public QWidget
{
    Q_OBJECT

public:
    int closeRequests = 0;

public slots:
    void onHiddenLargeImgPreview() { ++closeRequests; }
};

class LargePreview : public HostFixture
{
protected:
    QPointer<KxSmartBeautifyPreviewWidget> shownOver(QWidget* covered, const QSize& picture = {1600, 900})
    {
        return new KxSmartBeautifyPreviewWidget(offers.get(), covered,
                                                plainImage(Qt::green, picture.width(), picture.height()));
    }

    std::unique_ptr<Offers> offers = std::make_unique<Offers>();
};

} // namespace

TEST_F(LargePreview, showsThePictureUndistortedWithFrameAndBadge)
{
    for (const QSize& size : {QSize(1600, 900), QSize(400, 300), QSize(90, 160)}) {
        const auto preview = shownOver(&view(), size);
        preview->setAnimTransparency(1);
        const QRect place = preview->imageRect();
        EXPECT_EQ(preview->size(), view().size());
        EXPECT_TRUE(preview->rect().contains(place));
        EXPECT_NEAR(place.width(), double(place.height()) * size.width() / size.height(), 2);

        const QImage painted = preview->grab().toImage().scaled(preview->size());
        EXPECT_EQ(painted.pixelColor(place.center()), QColor(Qt::green));
        EXPECT_EQ(painted.pixelColor(place.center().x(), place.top() - 2),
                  KDrawHelper::getColorFromTheme("CommonThemePalette", "kd-color-line-brand"));
        EXPECT_LT(painted.pixelColor(place.bottomLeft() + QPoint(6, -6)).green(), 200);
        delete preview;
    }
}

TEST_F(LargePreview, paintsNothingWithoutRoom)
{
    QWidget tiny;
    tiny.resize(40, 40);
    for (const auto& preview : {shownOver(&tiny), shownOver(&view(), {4000, 2}), shownOver(&view(), {0, 0})}) {
        EXPECT_TRUE(preview->imageRect().isNull());
        preview->grab();
        delete preview;
    }
}

TEST_F(LargePreview, keepsTheQuickHelpBarsAwayWhileItShows)
{
    auto* bar = window().findChild<KxQuickHelpBarContainer*>();
    ASSERT_TRUE(bar);
    KxQuickHelpBarManager& bars = KxQuickHelpBarManager::instance();
    const auto preview = shownOver(&view());
    EXPECT_TRUE(bars.isHeldBack(bar));
    preview->hide();
    EXPECT_FALSE(bars.isHeldBack(bar));

    bars.hide(bar); // somebody else's wish outlasts it
    preview->show();
    preview->hide();
    delete preview;
    EXPECT_TRUE(bars.isHeldBack(bar));
    bars.restore(bar);
    EXPECT_FALSE(bars.isHeldBack(bar));
}

TEST_F(LargePreview, asksToCloseWhenThePointerLeavesOrTheViewChanges)
{
    QWidget covered;
    offers->setGeometry(100, 100, 50, 50);
    const auto preview = shownOver(&covered);
    const auto asksAfter = [&](QObject* receiver, QEvent&& event) {
        turn(2);
        offers->closeRequests = 0;
        QApplication::sendEvent(receiver, &event);
        EXPECT_EQ(offers->closeRequests, 0); // not inside the event
        turn(2);
        return offers->closeRequests > 0;
    };
    QCursor::setPos(149, 149);
    EXPECT_FALSE(asksAfter(&covered, QEvent(QEvent::Enter)));
    EXPECT_TRUE(asksAfter(offers.get(), QEvent(QEvent::Leave)));
    EXPECT_TRUE(asksAfter(&covered, QResizeEvent({}, {})));
    QCursor::setPos(150, 149);
    EXPECT_TRUE(asksAfter(&covered, QEvent(QEvent::Enter)));
}

TEST_F(LargePreview, bearsLosingItsOwnerOrItsView)
{
    auto covered = std::make_unique<QWidget>(&window());
    const auto ofLostView = shownOver(covered.get());
    covered.reset();
    EXPECT_FALSE(ofLostView);

    const auto ofLostOwner = shownOver(&view());
    offers.reset();
    view().update();
    turn();
    QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(ofLostOwner);
    EXPECT_FALSE(KxQuickHelpBarManager::instance().isHeldBack(window().findChild<KxQuickHelpBarContainer*>()));

    shownOver(&view()); // still there when the window closes
}

class SlideTip : public HostFixture
{
};

TEST_F(SlideTip, findsTheSlideInItsView)
{
    const KxPandoSlideTipWidgetBase tip(&window());
    ASSERT_EQ(tip.slideView(), &view());
    QRect slide;
    EXPECT_FALSE(KxPandoSlideTipWidgetBase::slideRectInView(nullptr, 0, &slide));
    ASSERT_TRUE(KxPandoSlideTipWidgetBase::slideRectInView(view().coreView(), 0, &slide));
    EXPECT_TRUE(view().rect().contains(slide));
    EXPECT_NEAR(double(slide.width()) / slide.height(), 16.0 / 9, 0.02);
}

#include "widgets_test.moc"
