/*
 * Runs the bar in a real main window and checks what a user would notice: signals, numbers,
 * widths, slides and auto-save. The fixture creates a toast and records its stop and cancel
 * signals in order. Most input goes through the same widgets, windows and filters as in use, so
 * these tests depend on the object names of the buttons.
 */
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/testing/hostfixture.h"
#include "zenpando/theme/oneclick/toast/deckchangebar.h"
#include "zenpando/theme/oneclick/toast/ithemetoast.h"
#include "zenpando/theme/oneclick/toast/themetoasteventfilter.h"
#include "zenpando/theme/oneclick/toast/themetoastprogress.h"
#include "zenpando/theme/oneclick/toast/themetoastqwidget.h"

#include <QApplication>
#include <QKeyEvent>
#include <QSequentialAnimationGroup>
#include <QThread>
#include <QWindow>

using namespace slide_theme;

namespace
{

class Toast : public HostFixture
{
protected:
    // The caller owns the toast; letting go of the pointer ends it.
    std::unique_ptr<IThemeToast> shown()
    {
        auto toast = createThemeToast(&window(), &presentation());
        QObject::connect(toast.get(), &IThemeToast::stop, [this] { heard << "stop"; });
        QObject::connect(toast.get(), &IThemeToast::cancel, [this] { heard << "cancel"; });
        toast->showProgress();
        turn();
        return toast;
    }

    ThemeToastQWidget* bar() const { return window().findChild<ThemeToastQWidget*>(); }
    void click(const char* name) const { bar()->findChild<QAbstractButton*>(name)->click(); }
    void press(Qt::Key key) const
    {
        QKeyEvent event(QEvent::KeyPress, key, {});
        // Sent to the QWindow, since the event filter passes over events for widgets.
        QApplication::sendEvent(bar()->windowHandle(), &event);
    }

    void expectWholeTexts()
    {
        turn();
        // Labels and buttons both have a text property; for other widgets it is empty and they are
        // skipped.
        for (const QWidget* child : bar()->findChildren<QWidget*>())
            if (child->isVisible() && !child->property("text").toString().isEmpty()) {
                EXPECT_GE(child->width(), child->sizeHint().width()) << qPrintable(child->property("text").toString());
                // The right edge is taken in the coordinates of the bar, so a text cut off by the
                // bar fails even if its own widget is wide enough.
                EXPECT_LT(child->mapTo(bar(), child->rect().topRight()).x(), bar()->width());
            }
    }

    QStringList heard;
};

} // namespace

TEST_F(Toast, everyWayOfTheUsersOutStopsAndCancelsOnce)
{
    const std::function<void(IThemeToast&)> ways[] = {
        [this](auto&) { click("Stop"); },
        [this](auto&) { press(Qt::Key_Escape); },
        [this](auto&) { bar()->close(); },
        [this](auto& toast) { toast.showFailed(), click("Close"); },
    };
    for (const auto& way : ways) {
        const auto toast = shown();
        way(*toast);
        // A failure reported after the user has left must not bring the bar back or send more
        // signals.
        toast->showFailed();
        turn();
        // Emptied here for the next way out.
        EXPECT_EQ(std::exchange(heard, {}), (QStringList{"stop", "cancel"}));
        EXPECT_EQ(bar(), nullptr);
    }

    const auto toast = shown();
    // The ending that is no way out of the user's: the bar goes, and nothing is heard.
    emit toast->commitTrans();
    turn();
    EXPECT_EQ(heard, QStringList());
    EXPECT_EQ(bar(), nullptr);
}

TEST_F(Toast, theNumberCreepsOnAfterTheFetchAndNeverShowsTheEnd)
{
    const auto toast = shown();
    const ThemeToastProgress& view = bar()->progressView();
    toast->addPercent(35);
    EXPECT_EQ(view.displayPercentage(), 35);
    // The sum is now 45, inside the range of the creep, which starts from the 35 on display.
    toast->addPercent(10);
    // Passing 45 shows that the number moves on without further additions.
    EXPECT_TRUE(waitUntil([&] { return view.displayPercentage() > 45; }));
    // This would make 100. The toast does not take it, so the sum stays at 45.
    toast->addPercent(55);
    EXPECT_EQ(toast->percent(), 45);
    // 45 + 51 = 96 lies past the end of the creep and is shown at once.
    toast->addPercent(51);
    EXPECT_EQ(view.displayPercentage(), 96);
}

TEST_F(Toast, aRetryLeadsBackToTheStartWithWholeTexts)
{
    const auto toast = shown();
    const int centre = bar()->geometry().center().x();
    toast->addPercent(20);
    toast->showFontDownloading();
    expectWholeTexts();
    toast->showFailed();
    expectWholeTexts();
    // The bar changes its width around its centre; 1 pixel is left for rounding.
    EXPECT_NEAR(bar()->geometry().center().x(), centre, 1);

    click("Retry");
    EXPECT_EQ(toast->percent(), 0);
    const auto* stop = bar()->findChild<KLiteButton*>("Stop");
    // Buttons are off as long as the transition runs, so the button coming back on marks its end.
    EXPECT_FALSE(stop->isEnabled());
    ASSERT_TRUE(waitUntil([&] { return stop->isEnabled(); }));
    EXPECT_TRUE(stop->isVisible());
    // The fade must leave the button fully opaque.
    EXPECT_EQ(stop->opacity(), 1);
    expectWholeTexts();
}

TEST_F(Toast, theArrowsAndTheWheelPageThroughTheSlides)
{
    presentation().selection().setSlides(presentation().slides().range(1));
    const auto toast = shown();
    // Up on slide 1 and Down on slide 3 stay where they are, which covers both ends of the deck.
    for (const auto [key, slide] :
         {std::pair{Qt::Key_Up, 1}, {Qt::Key_Down, 2}, {Qt::Key_Down, 3}, {Qt::Key_Down, 3}, {Qt::Key_Up, 2}}) {
        press(key);
        EXPECT_EQ(presentation().currentSlideNumber(), slide);
    }

    // So does the wheel over the slide, which the toolkit keeps from windows behind a modal one.
    auto* filter = bar()->findChild<ThemeToastEventFilter*>();
    for (const auto [button, slide] : {std::pair{4, 1}, {5, 2}, {1, 2}}) {
        // Laid out as an X button press: the low byte is the type 4, the next byte the button, so
        // button 5 gives 4 + 1280 = 1284. The fourth word is the window, here the main one,
        // because presses on the bar's own are passed over.
        quint32 event[8] = {quint32(4 | button << 8), 0, 0, quint32(window().winId())};
        filter->nativeEventFilter("xcb_generic_event_t", event, nullptr);
        EXPECT_EQ(presentation().currentSlideNumber(), slide);
    }
    // Button 1 turns no page but shakes the bar. No retry has happened here, so the group found is
    // not a transition.
    EXPECT_FALSE(bar()->findChildren<QSequentialAnimationGroup*>(QString(), Qt::FindDirectChildrenOnly).isEmpty());
}

TEST_F(Toast, autoSaveComesBackWithTheLastBar)
{
    // Both values are tried, since merely switching auto-save on at the end would pass with true
    // alone.
    for (const bool before : {true, false}) {
        presentation().setAutoSave(before);
        auto first = shown();
        auto second = shown();
        first.reset();
        // The second bar still holds the lock.
        EXPECT_FALSE(presentation().isAutoSaveOn());
        second.reset();
        EXPECT_EQ(presentation().isAutoSaveOn(), before);
    }
}

TEST_F(Toast, longChangesOfADeckShowItAndCanBeStopped)
{
    DeckChangeBar change(presentation(), "Colors");
    EXPECT_TRUE(change.goesOn(0.1));
    // No bar appears for a change that has only just begun.
    EXPECT_EQ(bar(), nullptr);
    QThread::msleep(350);
    EXPECT_TRUE(change.goesOn(0.5));
    ASSERT_NE(bar(), nullptr);
    EXPECT_EQ(bar()->progressView().percent(), 50);
    QThread::msleep(60);
    click("Stop");
    // After the stop, the next question is answered with no, which tells the caller to break off.
    EXPECT_FALSE(change.goesOn(0.6));
}
