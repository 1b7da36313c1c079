/*
 * Shows the state of a diagram run as a toast on the slide and passes the user's clicks back as
 * signals. Each status number comes in through onStatusChanged(), which picks a loading text, the
 * question about the preview, a message or the closing. A status that arrives during a transition
 * is held in m_waiting and shown when the animation ends. The width and the offer of another
 * design are remembered from the loading stages for those that follow.
 */
#include "zenpando/diagram/run/kxtexttodiagramtoast.h"

#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/klitetoastwidget.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/diagram/run/texttodiagram_values.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QCloseEvent>
#include <QCoreApplication>
#include <QTimer>

#include <utility>

using Toast = KxTextToDiagramToast;

namespace
{

constexpr int loadingWidth = 320;
constexpr int wideLoadingWidth = 335;
constexpr int decisionWidth = 400;
constexpr int messageTime = 5000; // ms
constexpr int applyButtonLook = 2;

// The texts are filed under the service's name, so they are looked up in that context and not in
// the toast's own.
QString translated(const char* source)
{
    return QCoreApplication::translate("KxMultiTextToDiagramService", source);
}

int scaledWidth(int width)
{
    return int(KLiteStyle::dpiScaled(width));
}

ToastOptions toastOptions()
{
    ToastOptions options;
    options.closeDirectly = false;
    options.extendedApplyButton = true;
    options.rmsp = KPomraUtils::makeRmspValue(QStringLiteral("smartgraphic"));
    return options;
}

void tellWindowState(QWidget* widget, bool isPreviewing)
{
    if (IKPomraCore* core = getPomraCore())
        core->setWindowState(mainWindowOf(widget), isPreviewing);
}

} // namespace

Toast::KxTextToDiagramToast(QWidget* parent)
    : KxBeautifyToastWidget(parent, toastOptions())
{
    // Connected before the signals below are passed on: Qt calls slots in the order of connection,
    // so the toast closes first and the listeners hear of it after that.
    for (const auto ending : {&Toast::sigStopClicked, &Toast::sigCloseClicked, &Toast::sigCancelClicked})
        connect(this, ending, this, &QWidget::close);
    connect(this, &Toast::sigStopClicked, this, &Toast::stopClicked);
    // Closing the toast means the same as Stop, while Cancel has a signal of its own.
    connect(this, &Toast::sigCloseClicked, this, &Toast::stopClicked);
    connect(this, &Toast::sigCancelClicked, this, &Toast::cancelClicked);
    connect(this, &Toast::sigRetryClicked, this, &Toast::retryClicked);
    connect(this, &Toast::sigApplyClicked, this, &Toast::confirmClicked);
    connect(this, &Toast::sigChangeClicked, this, &Toast::changeClicked);
    connect(this, &Toast::sigAnimationFinished, this, [this] {
        // Emptied before the call, because onStatusChanged() may put a new status there if another
        // transition has begun.
        if (const auto waiting = std::exchange(m_waiting, std::nullopt))
            onStatusChanged(*waiting);
    });
}

void Toast::onStatusChanged(int status)
{
    // Only the latest status waits: Recognizing followed by Matching within one transition shows
    // Matching alone. Confirmed and Closed end the toast and so don't wait.
    if (isInTransition() && status != Confirmed && status != Closed) {
        m_waiting = status;
        return;
    }
    switch (status) {
    case Recognizing:
        m_isWide = false;
        setPrivacyButtonVisible(false);
        return showLoading(translated("analyzing and generating outline..."), false);
    case Refining:
        // Stays set for the stages after it, so the toast keeps its 335 when Matching follows and
        // doesn't shrink to 320 in between.
        m_isWide = true;
        setPrivacyButtonVisible(true);
        return showLoading(translated("poor hierarchy of the content, optimizing..."), false);
    case Matching:
    case Converting:
        // Only Matching leads to a preview with the Change button; after Converting it is left
        // out.
        return showLoading(translated("converting to diagram, please wait..."), status == Matching);
    case Previewing:
        return showDecision();
    case Confirmed:
        return showNotice();
    case Hidden:
        return hide();
    case NetworkFailed:
        return showMessage(translated("network error, please retry later"), 280, Retry::Offered);
    case TextMissing:
        return showMessage(translated("please insert content and retry"), 216, Retry::Useless);
    case TextTooLong:
        return showMessage(
            translated("exceeded %1 words, please reduce content and retry").arg(textToDiagramMaxWordCount()), 300,
            Retry::Useless);
    case TextRejected:
    case TextNotParsed:
        return showMessage(translated("unable to parse the content, please try to revise"), 312, Retry::Useless);
    case RecognizeFailed:
    case AssistantFailed:
    case RefineFailed:
        return showMessage(translated("analyze failed, please retry"), 312, Retry::Offered);
    case NothingMatches:
        return showMessage(translated("no match resource"), 168, Retry::Useless);
    case FetchFailed:
    case ApplyFailed:
        return showMessage(translated("fetch resource failed, please retry"), 304, Retry::Offered);
    case SeveralTexts:
        return showMessage(translated("not support multiple texts yet"), 250, Retry::Useless);
    // Outcomes without a text of their own, such as ClosedByUser after the refine question, just
    // close the toast.
    default:
        close();
    }
}

void Toast::showLoading(const QString& text, bool offersChange)
{
    // Kept for showDecision(), which runs later and isn't told whether there is another design.
    m_offersChange = offersChange;
    const int width = scaledWidth(m_isWide ? wideLoadingWidth : loadingWidth);
    setStatusText(BeautifyStatus::Applying, {text, width});
    setBeautifyStatus(BeautifyStatus::Applying);
    setFixedWidth(width);
    setTipText(BeautifyStatus::Applying, text);
    if (isHidden())
        show();
}

void Toast::showDecision()
{
    setChangeButtonVisible(m_offersChange);
    setApplyButtonLookKey(applyButtonLook);
    setStatusText(BeautifyStatus::Finished,
                  {translated("previewing, please decide whether to apply?"), scaledWidth(decisionWidth)});
    setBeautifyStatus(BeautifyStatus::Finished);
    if (isHidden())
        show();
}

void Toast::showMessage(const QString& text, int width, Retry retry)
{
    applyStatusStyle(text, retry == Retry::Offered, scaledWidth(width));
    if (isHidden())
        show();
    // A message that a retry can't help goes away after 5 seconds; one with Retry stays until the
    // user reacts.
    if (retry == Retry::Useless)
        QTimer::singleShot(messageTime, this, &QWidget::close);
}

void Toast::showNotice()
{
    close();
    auto* view = qobject_cast<QWidget*>(BEAUTIFYDOCUMENT::findMainWindowFrameWidget(IKView::SlideFrame));
    if (!view)
        return;
    // The notice belongs to the slide view and not to this toast, which has just been closed. It
    // sits a fifth of the way down: 160 in a view 800 high.
    auto* notice = new KLiteToastWidget(view);
    notice->setMessageType(KLiteToastWidget::Success);
    notice->setText(translated("convert finished, please check the result"));
    notice->setDurations(300, 3000, 300);
    notice->show(view, Qt::AlignTop | Qt::AlignHCenter, {0, view->height() / 5});
}

// Escape gives up at every stage; a preview goes with it.
void Toast::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Cancel))
        emit sigStopClicked();
    else
        KxBeautifyToastWidget::keyPressEvent(event);
}

void Toast::showEvent(QShowEvent* event)
{
    KxBeautifyToastWidget::showEvent(event);
    // The state is taken back only in closeEvent(). Hiding sends no close event, so the window
    // still counts as previewing while the refine question is open.
    tellWindowState(this, true);
}

void Toast::closeEvent(QCloseEvent* event)
{
    KxBeautifyToastWidget::closeEvent(event);
    tellWindowState(this, false);
    IKPomraCore* core = getPomraCore();
    // Both the core and its pane may be absent; then there is nobody to hand the closing toast to.
    if (IFeaturePane* pane = core ? core->featurePane() : nullptr)
        pane->takeClosing(this);
}
