/*
 * Runs the bar as a small state machine over two views and a wand. setStatus() is the way in: it
 * picks the views, the look, the focus and the width, and only the step from Failed to Progress is
 * animated. Auto-save is locked on construction and given back in done(), or at the latest in the
 * destructor. The event filter runs beside this for as long as the bar lives, turning keys and
 * wheel into page changes and clicks elsewhere into a shake.
 */
#include "zenpando/theme/oneclick/toast/themetoastqwidget.h"

#include "host/runtime/configvalues.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/progress/nudge.h"
#include "zenpando/beautify/progress/wandlabel.h"
#include "zenpando/theme/oneclick/toast/themetoasteventfilter.h"
#include "zenpando/theme/oneclick/toast/themetoastfailed.h"
#include "zenpando/theme/oneclick/toast/themetoastprogress.h"
#include "zenpando/theme/oneclick/toast/themetoastselectpages.h"
#include "zenpando/theme/oneclick/toast/toast_support.h"

#include <QHBoxLayout>
#include <QParallelAnimationGroup>
#include <QPauseAnimation>
#include <QSequentialAnimationGroup>

namespace slide_theme
{

using enum ThemeToastStatus;

namespace
{

constexpr int ProgressWidth = 320;
constexpr int FailedWidth = 312;
constexpr QMargins Margins(16, 8, 12, 8);
constexpr int PauseTime = 200; // ms
constexpr int TimeBetweenShakes = 2000;

} // namespace

ThemeToastQWidget::ThemeToastQWidget(_Presentation* presentation, QWidget* parent)
    : SlideToast(parent)
    , ThemeLocker(presentation)
{
    // The views must exist before setStatus(), which shows and hides them.
    buildViews();

    const int first = ovrt::zev::value("vivezadavez/plugins/zenpando/kxbeautifytoastwidget/status", 0).toInt();
    // Only the value 3 starts with the failure; all others start with the progress.
    setStatus(first == int(Failed) ? Failed : Progress);
    lockAutoSave();
    watchUser();
}

ThemeToastQWidget::~ThemeToastQWidget()
{
    // Left to the QObject base, the group would outlive the members that its connected functions
    // use.
    delete m_transition;
}

void ThemeToastQWidget::buildViews()
{
    m_wand = new WandLabel(this);
    m_wand->setFixedSize(toastIconSize("Icon"));
    m_progress = new ThemeToastProgress(this);
    m_failed = new ThemeToastFailed(this);
    connect(m_progress, &ThemeToastProgress::stop, this, &ThemeToastQWidget::reject);
    connect(m_failed, &ThemeToastFailed::closeClicked, this, &ThemeToastQWidget::reject);
    connect(m_failed, &ThemeToastFailed::retryClicked, this, &ThemeToastQWidget::retryClicked);

    auto* row = new QHBoxLayout(this);
    // The bar sets its width itself, also step by step in the transition, so the layout must not
    // impose one.
    row->setSizeConstraint(QLayout::SetNoConstraint);
    row->setSpacing(0);
    row->setContentsMargins(toastPixels("", KDrawHelper::Prop_MarginLeft, Margins.left()),
                            toastPixels("", KDrawHelper::Prop_MarginTop, Margins.top()),
                            toastPixels("", KDrawHelper::Prop_MarginRight, Margins.right()),
                            toastPixels("", KDrawHelper::Prop_MarginBottom, Margins.bottom()));
    for (QWidget* view : std::initializer_list<QWidget*>{m_wand, m_progress, m_failed}) {
        row->addWidget(view);
        addChildToDragArea(view);
    }
}

void ThemeToastQWidget::watchUser()
{
    const auto* filter = new ThemeToastEventFilter(this);
    auto* pages = new ThemeToastSelectPages(this);
    connect(filter, &ThemeToastEventFilter::pageUpSignal, pages, &ThemeToastSelectPages::previousPage);
    connect(filter, &ThemeToastEventFilter::pageDownSignal, pages, &ThemeToastSelectPages::nextPage);
    connect(filter, &ThemeToastEventFilter::sigActivationChanged, this, [this](bool byMouse) {
        // Focus that moved by keyboard does not shake the bar.
        if (byMouse && isVisible())
            shake();
    });
}

// More than the usual width where the texts need it.
int ThemeToastQWidget::widthOf(ThemeToastStatus status) const
{
    const QMargins margins = layout()->contentsMargins();
    const int needed =
        status == Failed ? m_failed->sizeHint().width() : m_wand->width() + m_progress->sizeHint().width();
    // At scale 1, with margins of 16 and 12 and a wand of 24, a progress view that asks for 300
    // gives 352 instead of 320.
    return std::max(scaled(status == Failed ? FailedWidth : ProgressWidth), margins.left() + needed + margins.right());
}

void ThemeToastQWidget::showViewOf(ThemeToastStatus status)
{
    // None and Stopped match neither status, so they hide all three widgets.
    m_wand->setVisible(status == Progress);
    m_progress->setVisible(status == Progress);
    m_failed->setVisible(status == Failed);
    applyLook(status == Failed ? Look::Failure : Look::Work);
    if (status == Progress)
        m_wand->start();
    else
        m_wand->stopAtLoopEnd();
    if (status == Failed)
        m_failed->setFocus();
    else
        setFocus();
}

void ThemeToastQWidget::setStatus(ThemeToastStatus status)
{
    const ThemeToastStatus before = std::exchange(m_status, status);
    if (status == before)
        return;
    // Ended for every new status, and opened again below for Progress only.
    m_work.reset();
    if (status == Progress)
        m_work.emplace(QStringLiteral("change of theme"));
    // A transition under way must not go on changing the views and the width under the new status.
    stopTransition();
    if (before == Failed && status == Progress)
        return startTransition();
    showViewOf(status);
    // A stopped bar keeps the width it had.
    if (status != Stopped)
        setFixedWidth(widthOf(status));
}

void ThemeToastQWidget::showFontDownloading()
{
    m_progress->setText(tr("download font ..."));
    // The bar only grows here. During a transition the width belongs to the animation.
    if (m_status == Progress && !m_transition)
        setFixedWidth(std::max(width(), widthOf(Progress)));
}

// The views change places during the pause, while nothing of them is seen.
void ThemeToastQWidget::startTransition()
{
    // Shrinking or growing and fading out run side by side, then comes the pause, then the fading
    // in. With the usual fade time that makes 300 + 200 + 300 = 800 ms.
    m_transition = new QSequentialAnimationGroup(this);
    auto* leave = new QParallelAnimationGroup(m_transition);
    createPropertyAnimation(this, leave, "toastWidth", width(), widthOf(Progress), toastFadeTime());
    leave->addAnimation(m_failed->fadeOutAnimation());
    m_transition->addAnimation(leave);
    const QPauseAnimation* pause = m_transition->addPause(PauseTime);
    m_transition->addAnimation(m_progress->fadeInAnimation());

    // Connected after the parts are added, because adding the first one already announces it as
    // current, which would show the progress too early.
    connect(m_transition, &QSequentialAnimationGroup::currentAnimationChanged, this,
            [this, pause](const QAbstractAnimation* current) { showViewOf(current == pause ? None : Progress); });
    connect(m_transition, &QAbstractAnimation::finished, this, &ThemeToastQWidget::stopTransition);
    setInTransition(true);
    m_transition->start();
}

void ThemeToastQWidget::stopTransition()
{
    if (!m_transition)
        return;
    // Cut off first, so that stopping the group does not call back into the bar.
    m_transition->disconnect(this);
    m_transition->stop();
    std::exchange(m_transition, nullptr)->deleteLater(); // it may be the sender
    // The failure view has faded to 0 and a broken-off fade leaves values in between, so both go
    // back to 1 for their next showing.
    m_progress->resetOpacity();
    m_failed->resetOpacity();
    setInTransition(false);
}

void ThemeToastQWidget::setInTransition(bool isInTransition)
{
    m_progress->setButtonsEnabled(!isInTransition);
    m_failed->setButtonsEnabled(!isInTransition);
    setAreaDragable(!isInTransition);
    // Ends a drag that is still going on.
    if (isInTransition)
        releaseMouse();
}

void ThemeToastQWidget::reject()
{
    // The status changes before the signal goes out, so a slot that leads back here does not send
    // it twice.
    if (std::exchange(m_status, Stopped) != Stopped)
        emit stop();
    SlideToast::reject();
}

void ThemeToastQWidget::done(int result)
{
    // Also set when the bar ends without reject(), so that a later reject() sends no stop.
    m_status = Stopped;
    SlideToast::done(result);
    restoreAutoSave();
    m_work.reset();
}

// The answer to a click beside the bar.
void ThemeToastQWidget::shake()
{
    // The first click shakes at once; further ones within 2000 ms of the last shake do nothing.
    if (m_lastShake.isValid() && !m_lastShake.hasExpired(TimeBetweenShakes))
        return;
    m_lastShake.start();
    nudgeWindow(*this);
}

} // namespace slide_theme
