// The pane in its window: opening, closing, and following what the user does.
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"

#include "host/base/events.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/kxsplitterwebwidget.h"
#include "zenpando/beautify/pane/pane_look.h"
#include "zenpando/core/new_slide_button.h"
#include "zenpando/web/utils/host_access.h"

#include <QPainter>
#include <QPropertyAnimation>
#include <QTimer>

#include <algorithm>

namespace
{

constexpr int AnimationTime = 250; // ms

// Null when the search fills nothing in, so callers have to test the result.
KxPandoSlideSmartWidget* smartWidgetOfView(const KxView* view)
{
    KxPandoSlideSmartWidget* widget = nullptr;
    KQuickHelpShadowButton* button = nullptr;
    findNewSlideSmartButton(view, &widget, &button, false);
    return widget;
}

} // namespace

// A wheel that still turns when the pane opens would go to another slide, and so close it. It is held back until the
// user's next click, key or change of windows.
class KxSmartBeautifyKxViewEventFilter : public QObject
{
public:
    KxSmartBeautifyKxViewEventFilter(QObject* parent, KxView* view)
        : QObject(parent)
        , m_view(view)
    {
    }

    void begin() { qApp->installEventFilter(this); }
    void end() { qApp->removeEventFilter(this); }

private:
    // Installed on the application, this sees the events of all objects. The click or key that
    // ends the guard is itself let through; only wheel events sent to the view are swallowed.
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        const QEvent::Type type = event->type();
        if (type == QEvent::MouseButtonPress || type == QEvent::KeyPress || type == QEvent::WindowActivate ||
            type == QEvent::WindowDeactivate)
            end();
        return type == QEvent::Wheel && watched == m_view;
    }

    // Becomes null when the view is deleted, so a later object at the same address can't be taken
    // for it.
    QPointer<KxView> m_view;
};

KxSmartBeautifyPane::KxSmartBeautifyPane(QSplitter& splitter, KxView& view, QWidget* notes,
                                         const RecognitionSnapshot* snapshot)
    : m_splitter(splitter)
    , m_notes(notes)
    , m_controller(new KxRunnerController(this, *this, view))
    , m_heightAnimation(new QPropertyAnimation(this, "animHeight", this))
    , m_wheelGuard(new KxSmartBeautifyKxViewEventFilter(this, &view))
    , m_application(kxApp->coreApplication())
    , m_rightMargin(std::max(0, coreViewSideInset(&view)))
{
    setProperty("qtspyName", "smartBeautifyPane");
    setContentsMargins(0, 0, m_rightMargin, 0);
    connect(this, &KxSmartBeautifyPane::splitterMoved, &splitter, &QSplitter::splitterMoved);
    m_heightAnimation->setDuration(AnimationTime);
    // Runs at the natural end of both movements, and m_isOpen tells which one it was. A stopped
    // animation doesn't come here.
    connect(m_heightAnimation, &QPropertyAnimation::finished, this, [this] {
        m_moving.reset();
        m_isOpen ? _onShowAnimEnd() : finishHide(true);
    });

    // The page doesn't exist yet, so the syncWebWidgetSize in showPane has no effect this first
    // time.
    showPane(snapshot);
    createPage();

    m_application.get()->addNotifyFilter(this); // the notices of all windows come by there
    kxApp->deferredEvents()->add(this);
    if (m_notes)
        m_notes->installEventFilter(this);
    followQuickHelp();
    connect(kxApp->childProcess(), &KChildProcess::afterSubWinMoveTo, this, &KxSmartBeautifyPane::followQuickHelp);
}

KxSmartBeautifyPane::~KxSmartBeautifyPane()
{
    if (m_application)
        m_application.get()->removeNotifyFilter(this);
    // Gives back each pause that notify took and no end has matched, since the pauses would
    // otherwise outlast the pane.
    for (; m_timerPauses > 0; --m_timerPauses)
        KxRunnerTimerControl::resumeAll();
    delete m_webWidget; // its page API works with the controller
    delete m_controller;
}

bool KxSmartBeautifyPane::isNarrow() const
{
    // The limit itself counts as narrow: at a scale of 1 with a margin of 20, a splitter of 1108
    // is narrow and one of 1109 is not.
    return m_splitter.width() - m_rightMargin <= scaled(1088);
}

int KxSmartBeautifyPane::openHeight() const
{
    return scaled(isNarrow() ? 280 : 360);
}

void KxSmartBeautifyPane::showPane(const RecognitionSnapshot* snapshot)
{
    m_controller->clearTimeStamps();
    m_controller->stampTime("sm_start");
    m_controller->checkSlideSwitched();
    m_heightAnimation->stop();
    m_isOpen = true;
    // Kept from before this opening, so that _onShowAnimEnd reloads only a page whose failure is
    // older than it.
    m_hadFailed = m_pageState == PageState::Failed;

    const int height = m_chosenHeight > 0 ? m_chosenHeight : openHeight();
    // The pane starts at the height of the notes it replaces, so the slide view doesn't jump.
    // Notes of 120 and a target of 360 make it grow from 120; notes of 400 make it start at 360.
    // Without notes it grows from 0. Closing shrinks back to the same height.
    m_startHeight = 0;
    if (m_notes && !m_notes->isHidden()) {
        // Has to be read before the notes are hidden. That it has a value also tells finishHide
        // that the pane was what turned them off.
        m_notesHeight = m_notes->height();
        m_startHeight = std::min(*m_notesHeight, height);
        showNotes(false);
    }
    // Fixed before the pane enters the splitter, so that it is laid out at the starting height.
    setFixedHeight(m_startHeight);
    // Place 1 is right after the slide view. finishHide moves the pane to place 2, so each opening
    // has to put it back.
    m_splitter.insertWidget(1, this);
    m_splitter.setCollapsible(1, false);
    show();
    m_wheelGuard->begin();
    animateTo(height);
    syncWebWidgetSize();

    m_reportsTimings = m_controller->canRecognize();
    if (m_reportsTimings) {
        m_controller->loadSnapshot(snapshot);
        m_controller->startRequests(1, {}, {});
    }
}

void KxSmartBeautifyPane::animateTo(int height)
{
    // From here until the animation ends or hidePaneNow stops it, isAnimating() is true.
    m_moving.emplace(QStringLiteral("the pane of designs"));
    m_heightAnimation->stop();
    // Closing starts from the present height, which the user may have dragged or a half-finished
    // opening may have left.
    m_heightAnimation->setStartValue(m_isOpen ? m_startHeight : this->height());
    m_heightAnimation->setEndValue(height);
    m_heightAnimation->start();
}

void KxSmartBeautifyPane::_onShowAnimEnd()
{
    // The splitter has to lay out first.
    QTimer::singleShot(0, this, [this, work = std::make_shared<OpenWork>("the pane of designs")] { makeResizable(); });
    // Cleared as it is read, so the next opening sends onShowPanel unless the page has become
    // stale again.
    const bool wasStale = std::exchange(m_pageIsStale, false);
    m_pageKnowsStale = false;
    if (m_pageState == PageState::Failed) { // while it opened, the page has just been tried
        if (m_hadFailed)
            _onWebPageReload();
        return;
    }
    if (wasStale)
        post("onReloadPanel", m_controller->hasSlideContent() ? R"({"tail":"dock"})" : R"({"tail":"dock_empty"})");
    else
        post("onShowPanel");
    if (m_pageState == PageState::Shown)
        _onShowWebView();
}

void KxSmartBeautifyPane::makeResizable()
{
    // This runs from a timer, and by then the pane may be closing or moving again.
    if (!m_isOpen || isAnimating())
        return;
    // Must be set first, because holdOpenHeight does nothing while it is false.
    m_isResizable = true;
    holdOpenHeight(false);
    syncWebWidgetSize();
    m_controller->uploadForRecCache();
}

void KxSmartBeautifyPane::holdOpenHeight(bool hold)
{
    if (!m_isResizable)
        return;
    if (hold)
        return setFixedHeight(openHeight());
    // Equal limits mean a fixed height, and that one is kept; otherwise the pane keeps the height
    // it has. It has to be read before the next lines lift the limits.
    const int height = maximumHeight() == minimumHeight() ? maximumHeight() : this->height();
    setMaximumHeight(QWIDGETSIZE_MAX);
    setMinimumHeight(scaled(isNarrow() ? 165 : 210));
    setHeightInSplitter(this, height);
}

// The slide view gives or takes the difference.
void KxSmartBeautifyPane::setHeightInSplitter(QWidget* widget, int height)
{
    QList<int> sizes = m_splitter.sizes();
    const int index = m_splitter.indexOf(widget);
    // -1 means that the widget isn't in the splitter, and 0 is the slide view, which can't trade
    // room with itself.
    if (index < 1)
        return;
    // With sizes of 600 and 120 and a wanted height of 360, the view gets 600 + 120 - 360 = 360.
    // It keeps at least 1, so it is never squeezed to nothing.
    sizes[0] = std::max(1, sizes[0] + sizes[index] - height);
    sizes[index] = height;
    m_splitter.setSizes(sizes);
    // QSplitter sends this signal only when a handle is moved, not from setSizes, so listeners are
    // told here.
    emit splitterMoved(sizes[0], 1);
}

void KxSmartBeautifyPane::_onMoveSplitter()
{
    // The cursor's y counts from the pane's upper edge: 30 above it is -30, which turns a height
    // of 360 into 390.
    if (m_isResizable)
        setHeightInSplitter(this, std::max(minimumHeight(), height() - mapFromGlobal(QCursor::pos()).y()));
}

void KxSmartBeautifyPane::onHiddenButtonClicked(const QString& closeType)
{
    if (!m_isOpen) {
        if (isHidden() && m_pageIsStale && !m_pageKnowsStale)
            tellPageHidden();
        return;
    }
    m_controller->stampTime("sm_close");
    // Both change before the animation starts: animateTo and the handler at its end go by
    // m_isOpen, and resizeEvent would otherwise store the shrinking heights as the user's choice.
    m_isOpen = m_isResizable = false;
    animateTo(m_startHeight);
    reportClose(closeType);
    reportAllTimings("close");
}

void KxSmartBeautifyPane::hidePaneNow(bool restoreNotes)
{
    if (isHidden())
        return;
    // A pane that is already on its way out has had its closing reported by onHiddenButtonClicked.
    if (m_isOpen)
        reportClose("other");
    m_isOpen = m_isResizable = false;
    // Stopping sends no finished signal, so the end of the movement and finishHide are dealt with
    // here.
    m_heightAnimation->stop();
    m_moving.reset();
    finishHide(restoreNotes);
}

void KxSmartBeautifyPane::finishHide(bool restoreNotes)
{
    m_controller->endOwnEdit();
    m_wheelGuard->end();
    // Done before hide(), while the focus can still be found inside the pane. Without this the
    // keyboard might not return to the slide.
    if (KxView* view = m_controller->view(); view && isAncestorOf(QApplication::focusWidget()))
        view->setFocus();
    hide();
    emit paneHidden();
    tellPageHidden();

    // Taken out once, so the notes come back only if the pane had turned them off. The pane is
    // already hidden here, so the show event of the notes makes hidePaneNow return at once instead
    // of starting over.
    const std::optional<int> notesHeight = std::exchange(m_notesHeight, std::nullopt);
    if (notesHeight && restoreNotes)
        showNotes(true);
    const auto giveRoomBack = [this, notesHeight] {
        // When this runs from the timer, the pane may have been opened again, and must then keep
        // its place.
        if (!isHidden())
            return;
        m_splitter.insertWidget(2, this);
        if (notesHeight && m_notes && !m_notes->isHidden())
            setHeightInSplitter(m_notes, *notesHeight);
    };
    if (restoreNotes)
        giveRoomBack();
    else // the splitter may be showing the notes just now
        QTimer::singleShot(0, this, giveRoomBack);
}

// Not by the application's command, which works on whatever document is in front.
void KxSmartBeautifyPane::showNotes(bool shown)
{
    if (KxSubWindow* window = nearestOf<KxSubWindow>(&m_splitter))
        window->setNotesVisible(shown);
    kxApp->requestCommandUpdate();
}

bool KxSmartBeautifyPane::isAnimating()
{
    return m_moving.has_value();
}

bool KxSmartBeautifyPane::eventFilter(QObject* watched, QEvent* event)
{
    // Somebody else has turned the notes on, so the pane gives way without turning them on again.
    if (watched == m_notes && event->type() == QEvent::Show)
        hidePaneNow(false);
    return QWidget::eventFilter(watched, event);
}

bool KxSmartBeautifyPane::event(QEvent* event)
{
    if (event->type() == DeferredEventType)
        followApplication();
    return QWidget::event(event);
}

void KxSmartBeautifyPane::followApplication()
{
    const KxView* view = m_controller->view();
    if (!view)
        return;
    const IKApplication* application = kxApp->coreApplication();
    // Closing clears m_isOpen, so later deferred events don't ask for it a second time.
    if (m_isOpen && (application->isClosing(view->presentation()) || application->runningSlideShows() > 0))
        return onHiddenButtonClicked("other");

    const KMainWindow* window = mainWindowOf(this);
    const bool isInFront = window && window->getActiveView() == view;
    // A view that isn't the active one may still be seen beside others, so its page is hidden only
    // when a maximized window covers it.
    if (m_isOpen && m_pageState == PageState::Shown && !m_pageIsStale)
        m_webWidget->setVisible(isInFront || !isCoveredByOtherWindow());
    if (!m_isOpen || !isInFront)
        onHiddenLargeImgPreview();
    m_controller->checkSlideSwitched();
}

bool KxSmartBeautifyPane::isCoveredByOtherWindow() const
{
    const KMainWindow* window = mainWindowOf(this);
    // The pane's own window counts as well, so the answer means covered only when the view isn't
    // in front, as the caller tests first.
    return window && std::ranges::any_of(window->getMdiArea()->subWindowList(), &QWidget::isMaximized);
}

int KxSmartBeautifyPane::notify(const ovoNotify& notice)
{
    // The filter hears of all windows, so only the closing of the one around this pane counts. Its
    // notes aren't brought back.
    if (notice.id == NotifyWindowClosing && notice.source == nearestOf<KSubWindow>(this)) {
        m_controller->resetAll();
        hidePaneNow(false);
    } else if (notice.id == NotifyLongOperationBegins) {
        // Long operations can nest. With two of them, the first end takes the count from 2 to 1
        // and resumes once, and the second reaches 0 and also restarts the HTTP timer. An end
        // without a counted beginning is ignored.
        ++m_timerPauses;
        stopHttpAccessTimer();
        KxRunnerTimerControl::pauseAll();
    } else if (notice.id == NotifyLongOperationEnds && m_timerPauses > 0) {
        if (--m_timerPauses == 0)
            startHttpAccessTimer();
        KxRunnerTimerControl::resumeAll();
    }
    return 1;
}

// A view gets new buttons when it moves to another window.
void KxSmartBeautifyPane::followQuickHelp()
{
    // This runs again after each move, and the unique connection keeps buttons that are still the
    // same from being connected twice.
    if (const KxPandoSlideSmartWidget* widget = smartWidgetOfView(m_controller->view()))
        for (KQuickHelpShadowButton* button : widget->findChildren<KQuickHelpShadowButton*>())
            connect(button, &KQuickHelpButton::aboutPopup, this, &KxSmartBeautifyPane::_onBeforePopupWidget,
                    Qt::UniqueConnection);
}

// A popup must not come up beside a button that is still moving.
void KxSmartBeautifyPane::_onBeforePopupWidget()
{
    // The slide is checked only while the pane is showing; a popup on the same slide leaves it
    // open.
    if (isHidden() || !m_controller->checkSlideSwitched())
        return;
    hidePaneNow(true);
    if (KxPandoSlideSmartWidget* widget = smartWidgetOfView(m_controller->view())) {
        widget->raise();
        widget->activateWindow();
    }
}

void KxSmartBeautifyPane::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    // Heights that the animation passes through aren't stored, as the pane isn't resizable while
    // it moves. The stored one replaces openHeight() at the next opening.
    if (m_isResizable)
        m_chosenHeight = height();
    syncWebWidgetSize();
}

// While the pane moves, the page keeps the height of the open one.
void KxSmartBeautifyPane::syncWebWidgetSize()
{
    if (!m_webWidget || !m_isOpen)
        return;
    // During the opening the final height is used, so the page is laid out once rather than at
    // each step.
    m_webWidget->resize(m_splitter.width() - m_rightMargin,
                        m_isResizable ? height() : m_heightAnimation->endValue().toInt());
}

void KxSmartBeautifyPane::paintEvent(QPaintEvent*)
{
    if (m_rightMargin <= 0 || width() < m_rightMargin)
        return;
    QPainter painter(this);
    paintWaitingGround(painter, rect().adjusted(0, 0, -m_rightMargin - 1, 0),
                       m_pageState == PageState::Requested ? tr("Typesetting for you...") : QString());
    // Fills the strip that the contents margin keeps free on the right, which the page's width
    // leaves out too.
    painter.fillRect(width() - m_rightMargin, 0, m_rightMargin, height(),
                     KDrawHelpFunc::getColorFromTheme("CornerWidget", "background"));
}
