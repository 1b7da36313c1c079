/*
 * Keeps one row of widgets in step with a status. The constructor builds the row, tags widgets
 * with the statuses they show in and prepares one reusable animation. A status change then picks
 * look, visible widgets, text and width from the tags and `m_infos`. The change to Finished is
 * animated: the Applying row widens and fades out, the widgets are swapped in a pause, and the new
 * row fades in. Stop, cancel, apply, change and retry reach the owner as signals.
 */
#include "zenpando/beautify/progress/kxbeautifytoastwidget.h"

#include "host/runtime/configvalues.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/progress/kxbeautifyapplybutton.h"
#include "zenpando/beautify/progress/nudge.h"
#include "zenpando/beautify/progress/wandlabel.h"
#include "zenpando/web/utils/browser.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QApplication>
#include <QGraphicsOpacityEffect>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QMetaEnum>
#include <QParallelAnimationGroup>
#include <QPauseAnimation>
#include <QPropertyAnimation>
#include <QSequentialAnimationGroup>

using enum KxBeautifyToastWidget::BeautifyStatus;

namespace
{

constexpr int ApplyingWidth = 320;
constexpr int FinishedWidth = 400;
constexpr int WarningWidth = 272;
constexpr int WideWarningWidth = 350;
constexpr int SideMargin = 10;
constexpr int Spacing = 8;
constexpr int RowHeight = 24;
constexpr int IconSide = 16;
constexpr int FadeTime = 300; // ms
constexpr int PauseTime = 200;

// The key doubles as the name of the property that tags a widget. A number outside the enum, which
// the configuration can bring, has no key and counts as NoStatus.
const char* keyOf(BeautifyStatus status)
{
    const char* key = QMetaEnum::fromType<BeautifyStatus>().valueToKey(int(status));
    return key ? key : "NoStatus";
}

// An unset property reads as false, so an untagged widget stays hidden. No widget is tagged
// NoStatus, hence that status hides the whole row.
bool showsIn(const QWidget& widget, BeautifyStatus status)
{
    return widget.property(keyOf(status)).toBool();
}

bool isWarning(BeautifyStatus status)
{
    return status == Failed || status == NoResult;
}

} // namespace

// `m_infos` must be filled before addTransition() reads widths from it, and the transition must
// exist before the first setBeautifyStatus(), which asks for its state. Labels precede buttons
// because the row keeps the order of adding.
KxBeautifyToastWidget::KxBeautifyToastWidget(QWidget* parent, const ToastOptions& options)
    : SlideToast(parent, options.placeInView)
{
    const bool applies = options.applyWording;
    m_infos = {
        {Applying,
         {applies ? tr("beautify working, please wait a while...") : tr("beautify working, replace slide..."),
          scaled(ApplyingWidth)}},
        {Finished,
         {applies ? tr("finished, click to apply") : tr("finished, click to replace"), scaled(FinishedWidth)}},
        {Failed, {tr("load fail, please retry."), scaled(WarningWidth)}},
        {NoResult, {tr("no beautify result."), scaled(WarningWidth)}},
    };

    setFixedWidth(scaled(hint(nullptr, "width", ApplyingWidth)));
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(scaled(SideMargin), 0, scaled(SideMargin), 0);
    row->setSpacing(scaled(hint(nullptr, "spacing", Spacing)));
    addLabels();
    addButtons(options);
    addTransition();

    // Hides the row explicitly, because setBeautifyStatus() returns early if the configured status
    // is -1, which `m_status` already holds. Without a configured value the toast starts with 0,
    // Applying.
    showWidgetsOfStatus(NoStatus);
    const QVariant first = ovrt::zev::value("vivezadavez/plugins/zenpando/kxbeautifytoastwidget/status", 0);
    setBeautifyStatus(BeautifyStatus(first.toInt()));
    connect(this, &KxBeautifyToastWidget::sigActivationChanged, this, &KxBeautifyToastWidget::nudge);
    qApp->installNativeEventFilter(this); // it leaves by itself when it dies
}

KxBeautifyToastWidget::~KxBeautifyToastWidget()
{
    // The group is a child and is deleted by the base class, after the members here are gone. A
    // running animation reports its stop when destroyed, and that would call onStateChanged() with
    // `m_opacityEffects` already destroyed.
    m_transition->disconnect(this);
}

void KxBeautifyToastWidget::addStatusWidget(QWidget* widget, const QList<BeautifyStatus>& statuses)
{
    for (const BeautifyStatus status : statuses)
        widget->setProperty(keyOf(status), true);
    m_statusWidgets.append(widget);
    layout()->addWidget(widget);
}

// The effect starts switched off, so the widget paints normally until onStateChanged() turns it on
// for the transition. The wand gets no fade and stays visible throughout, as Applying and Finished
// share it.
void KxBeautifyToastWidget::addFade(QWidget* widget)
{
    auto* effect = new QGraphicsOpacityEffect(widget);
    effect->setOpacity(1);
    effect->setEnabled(false);
    widget->setGraphicsEffect(effect);
    m_opacityEffects.append(effect);
}

KLiteButton* KxBeautifyToastWidget::addButton(const char* role, const QString& text,
                                              const QList<BeautifyStatus>& statuses)
{
    auto* button = new KLiteButton(text, this);
    button->setObjectName(role);
    button->applyThemeClass(themeClassName(role));
    button->setSizeType(KLiteButton::Large);
    button->setFixedHeight(scaled(hint(role, "height", RowHeight)));
    button->setIconSize({scaled(IconSide), scaled(IconSide)});
    addStatusWidget(button, statuses);
    return button;
}

void KxBeautifyToastWidget::addLabels()
{
    const int side = scaled(hint("Icon", "height", RowHeight));
    m_wand = new WandLabel(this);
    m_wand->setFixedSize(side, side);
    addStatusWidget(m_wand, {Applying, Finished});

    auto* warning = new KLiteLabel(this);
    warning->setFixedSize(side, side);
    warning->setAlignment(Qt::AlignCenter);
    warning->setPixmap(QIcon(":/icons/warn.svg").pixmap(scaled(IconSide)));
    addStatusWidget(warning, {Failed, NoResult});

    m_text = new KLiteLabel(this);
    m_text->setObjectName("Text");
    m_text->setTextFormat(Qt::PlainText);
    m_text->applyThemeClass(themeClassName("Text"));
    m_text->setFixedHeight(scaled(hint("Text", "height", RowHeight)));
    m_text->setAutoElide(true);
    addStatusWidget(m_text, {Applying, Finished, Failed, NoResult});
    addFade(m_text);
    for (QWidget* label : std::initializer_list<QWidget*>{m_wand, warning, m_text})
        addChildToDragArea(label);

    m_privacy = addButton("Privacy", {}, {});
    m_privacy->setFixedSize(scaled(IconSide), scaled(IconSide));
    m_privacy->setIcon(QIcon(":/icons/ai_toast_privacy.svg"));
    m_privacy->setCursor(Qt::PointingHandCursor);
    connect(m_privacy, &QAbstractButton::clicked, this, &KxBeautifyToastWidget::onPrivacyClicked);
    addFade(m_privacy);

    auto* cancel = new KLiteClickableLabel(this);
    cancel->setObjectName("Cancel");
    cancel->setText(tr("cancel"));
    cancel->applyThemeClass(themeClassName("Cancel"));
    cancel->setFixedHeight(scaled(hint("Cancel", "height", RowHeight)));
    QFont font = cancel->font();
    font.setUnderline(hint("Cancel", "underlineMode", 2) != 0);
    cancel->setFont(font);
    connect(cancel, &KLiteClickableLabel::clicked, this, &KxBeautifyToastWidget::sigCancelClicked);
    addStatusWidget(cancel, {Finished});
    addFade(cancel);

    // The stretch takes the spare width, so the labels stay left and the buttons added later sit
    // right. The cast holds because the constructor installed a QHBoxLayout.
    static_cast<QHBoxLayout*>(layout())->addStretch(1);
}

void KxBeautifyToastWidget::addSlideButtons()
{
    const auto add = [this](const char* role, const char* icon, const QString& tip, int by) {
        KLiteButton* button = addButton(role, {}, {Finished});
        button->applyThemeClass(themeClassName("Close"));
        button->setFixedWidth(button->height());
        button->setIcon(KDrawHelper::loadIcon(QLatin1String(icon)));
        button->setToolTip(tip);
        connect(button, &QAbstractButton::clicked, this, [this, by] { emit sigSlideWanted(by); });
        addFade(button);
    };
    add("PreviousSlide", "gallery-up", tr("previous slide"), -1);
    add("NextSlide", "gallery-down", tr("next slide"), 1);
}

void KxBeautifyToastWidget::addButtons(const ToastOptions& options)
{
    using Toast = KxBeautifyToastWidget;
    KLiteButton* stop = addButton("Stop", tr("stop with esc"), {Applying});
    stop->setIcon(QIcon(":/icons/stop.svg"));
    connect(stop, &QAbstractButton::clicked, this, &Toast::sigStopClicked);
    addFade(stop);

    if (options.withSlideButtons)
        addSlideButtons();

    m_apply = options.extendedApplyButton ? new KxBeautifyApplyButtonEx(options.rmsp, this)
                                          : new KxBeautifyApplyButton(options.rmsp, this);
    m_apply->setObjectName("Apply");
    m_apply->updateLookValid(m_apply->currentLook());
    m_apply->requestLookConfig();
    connect(m_apply, &QAbstractButton::clicked, this, &Toast::sigApplyClicked);
    // A delivered look can bring a longer title, so the row is measured again. With the present
    // width as the least, the toast can grow but not shrink.
    connect(m_apply, &KxBeautifyApplyButton::lookApplied, this, [this] { fitWidth(width()); });
    addStatusWidget(m_apply, {Finished});
    addFade(m_apply);

    m_retry = addButton("Retry", tr("retry"), {Failed});
    connect(m_retry, &QAbstractButton::clicked, this, &Toast::sigRetryClicked);

    if (options.withChangeButton) {
        m_change = addButton("Change", tr("change"), {Finished});
        connect(m_change, &QAbstractButton::clicked, this, &Toast::sigChangeClicked);
        addFade(m_change);
    }

    m_close = addButton("Close", {}, {Failed, NoResult});
    m_close->setFixedWidth(m_close->height());
    m_close->setIcon(KDrawHelper::loadIcon(QStringLiteral("close")));
    if (options.closeDirectly)
        connect(m_close, &QAbstractButton::clicked, this, &QWidget::close);
    else
        connect(m_close, &QAbstractButton::clicked, this, &Toast::sigCloseClicked);
}

// With the default times the whole change takes 300 + 200 + 300 = 800 ms. The widths given here
// are initial values; setBeautifyStatus() replaces both before it starts the group.
void KxBeautifyToastWidget::addTransition()
{
    const auto animate = [this](const char* property, const QVariant& from, const QVariant& to) {
        auto* animation = new QPropertyAnimation(this, property, this);
        animation->setDuration(hint(nullptr, "duration", FadeTime));
        animation->setStartValue(from);
        animation->setEndValue(to);
        return animation;
    };
    m_widthAnimation = animate("toastWidth", statusWidth(Applying), statusWidth(Finished));
    auto* widenAndFade = new QParallelAnimationGroup(this);
    widenAndFade->addAnimation(m_widthAnimation);
    widenAndFade->addAnimation(animate("toastOpacity", 1.0, 0.0));

    using Group = QSequentialAnimationGroup;
    using Toast = KxBeautifyToastWidget;
    m_transition = new Group(this);
    m_transition->addAnimation(widenAndFade);
    m_transition->addPause(PauseTime);
    m_transition->addAnimation(animate("toastOpacity", 0.0, 1.0));
    // Qt calls receivers in the order of connection, so the widgets are swapped before listeners
    // of sigCurrentAnimationChanged hear of it. finished comes once the state is Stopped, so a
    // listener of sigAnimationFinished can set the next status at once.
    connect(m_transition, &Group::currentAnimationChanged, this, &Toast::onCurrentAnimationChanged);
    connect(m_transition, &Group::currentAnimationChanged, this, &Toast::sigCurrentAnimationChanged);
    connect(m_transition, &Group::stateChanged, this, &Toast::onStateChanged);
    connect(m_transition, &Group::stateChanged, this, &Toast::sigAnimationStateChanged);
    connect(m_transition, &Group::finished, this, &Toast::sigAnimationFinished);
}

bool KxBeautifyToastWidget::isInTransition() const
{
    return m_transition->state() == QAbstractAnimation::Running;
}

// A call that repeats the present status does nothing. In the branches visibility comes first,
// then text, then width, because fitWidth() measures the widgets not hidden and the text in
// `m_text`.
void KxBeautifyToastWidget::setBeautifyStatus(BeautifyStatus status)
{
    if (isInTransition() || status == m_status)
        return;
    applyLookOf(status);
    // Finished starts with the Applying row as well, even after a failure, so the fade-out has
    // content to work on. onCurrentAnimationChanged() brings in the Finished widgets.
    if (status == Applying || status == Finished) {
        showWidgetsOfStatus(Applying);
        setTipText(Applying);
        fitWidth(statusWidth(Applying));
    } else if (isWarning(status)) {
        showWidgetsOfStatus(status);
        setTipText(status);
        const bool wide = ovrt::ovcmc::boolValue("PANDOBeautify", "AdjustBeautifyToastWidgetNoResultWidth");
        fitWidth(wide ? scaled(WideWarningWidth) : statusWidth(status));
    } else {
        showWidgetsOfStatus(NoStatus);
    }
    if (status != Finished)
        return;
    // `m_text` still holds the Applying text here, so the target is worked out from the stored
    // Finished text. If the stored width is 400 and the content needs 430, the toast widens to 430
    // before the swap.
    m_widthAnimation->setStartValue(width());
    m_widthAnimation->setEndValue(qMax(statusWidth(Finished), neededWidth(Finished, m_infos.value(Finished).text)));
    m_transition->start();
}

void KxBeautifyToastWidget::applyStatusStyle(const QString& text, bool retryVisible, int width)
{
    if (isInTransition())
        return;
    // Unlike setBeautifyStatus(), this accepts Failed after Failed, so a new message can replace
    // the old one. Retry must be set after showWidgetsOfStatus(), which shows it, and before the
    // width is measured.
    applyLookOf(Failed);
    showWidgetsOfStatus(Failed);
    m_retry->setVisible(retryVisible);
    setTipText(Failed, text);
    fitWidth(width);
}

void KxBeautifyToastWidget::applyLookOf(BeautifyStatus status)
{
    // Set before the transition starts, so isFinished() is already true while the Applying row is
    // still fading out.
    m_status = status;
    applyLook(status == Failed ? Look::Failure : status == NoResult ? Look::Warning : Look::Work);
    if (status == Applying)
        m_wand->start();
    else if (status != NoStatus)
        m_wand->stopAtLoopEnd();
}

void KxBeautifyToastWidget::showWidgetsOfStatus(BeautifyStatus status)
{
    for (QWidget* widget : std::as_const(m_statusWidgets))
        widget->setVisible(showsIn(*widget, status));
}

// For the widgets of a status; with NoStatus for those that show now.
int KxBeautifyToastWidget::neededWidth(BeautifyStatus status, const QString& text) const
{
    // The loop adds a gap per widget, one too many, so one is taken off first. With margin 10,
    // spacing 8 and widgets of 24, 100 and 60 the sum runs 12, 44, 152, 220.
    int width = 2 * scaled(SideMargin) - layout()->spacing();
    for (const QWidget* widget : m_statusWidgets) {
        // isHidden() tells whether the widget itself was hidden. isVisible() would be false for
        // the whole row until the toast is shown, and the constructor measures before that.
        if (status == NoStatus ? widget->isHidden() : !showsIn(*widget, status))
            continue;
        width += layout()->spacing();
        width += widget == m_text ? m_text->fontMetrics().horizontalAdvance(text) + 1
                                  : qBound(widget->minimumWidth(), widget->sizeHint().width(), widget->maximumWidth());
    }
    return width;
}

// Takes the larger of `least` and the need of the row. A small `least` can therefore narrow the
// toast, while fitWidth(width()) can just widen it.
void KxBeautifyToastWidget::fitWidth(int least)
{
    setFixedWidth(qMax(least, neededWidth(NoStatus, m_text->text())));
}

// Replaces the whole entry and leaves the shown text alone. The width is used as given, without
// scaled(); with 0 the content decides.
void KxBeautifyToastWidget::setStatusText(BeautifyStatus status, const BeautifyStatusInfo& info)
{
    m_infos.insert(status, info);
}

void KxBeautifyToastWidget::setTipText(BeautifyStatus status, const QString& text)
{
    m_text->setText(text.isEmpty() ? m_infos.value(status).text : text);
    m_text->setFixedWidth(m_text->fontMetrics().horizontalAdvance(m_text->text()) + 1); // advances are rounded
    fitWidth(width());
}

void KxBeautifyToastWidget::setApplyButtonText(const QString& text)
{
    m_apply->setText(text.isEmpty() ? tr("apply") : text);
    fitWidth(width());
}

void KxBeautifyToastWidget::setApplyButtonLookKey(int key)
{
    // The cast fails for the plain button, so the call has an effect only in a toast built with
    // `extendedApplyButton`. An invalid look leaves the button's appearance as it was.
    auto* button = qobject_cast<KxBeautifyApplyButtonEx*>(m_apply);
    if (!button)
        return;
    button->setLookKey(key);
    if (const ApplyButtonLook look = button->currentLook(); look.isValid()) {
        button->updateLookValid(look);
        button->applyLook(look);
    }
}

void KxBeautifyToastWidget::setChangeButtonVisible(bool visible)
{
    if (!m_change)
        return;
    // Rewriting the tag makes the choice last: later calls of showWidgetsOfStatus() would
    // otherwise restore the visibility from the old one.
    m_change->setProperty(keyOf(Finished), visible);
    m_change->setVisible(visible);
    fitWidth(width());
}

void KxBeautifyToastWidget::setPrivacyButtonVisible(bool visible)
{
    m_privacy->setProperty(keyOf(Applying), visible);
    m_privacy->setVisible(visible);
    fitWidth(width());
}

double KxBeautifyToastWidget::toastOpacity() const
{
    double sum = 0;
    for (const QGraphicsOpacityEffect* effect : m_opacityEffects)
        sum += effect->opacity();
    return sum / m_opacityEffects.size();
}

void KxBeautifyToastWidget::setToastOpacity(double opacity)
{
    for (QGraphicsOpacityEffect* effect : std::as_const(m_opacityEffects))
        effect->setOpacity(qBound(0.0, opacity, 1.0));
}

// The widgets change places during the pause, while nothing of them is seen.
void KxBeautifyToastWidget::onCurrentAnimationChanged(QAbstractAnimation* current)
{
    if (!qobject_cast<QPauseAnimation*>(current))
        return;
    showWidgetsOfStatus(Finished);
    setTipText(Finished);
    if (m_adjustsFinishedWidth)
        fitWidth(statusWidth(Finished));
    // Enter clicks the focused button, so from the end of the transition Enter means apply.
    m_apply->setFocus();
}

void KxBeautifyToastWidget::onStateChanged(QAbstractAnimation::State newState, QAbstractAnimation::State)
{
    const bool runs = newState == QAbstractAnimation::Running;
    for (QGraphicsOpacityEffect* effect : std::as_const(m_opacityEffects))
        effect->setEnabled(runs);
    setAreaDragable(!runs);
}

void KxBeautifyToastWidget::onPrivacyClicked()
{
    openUrlInBrowser(KPomraUtils::getDomainUrl("privacy") + "/policies/privacy/Quarx-AI");
}

// Escape does what the button says that ends the status; the toast never closes by itself.
void KxBeautifyToastWidget::keyPressEvent(QKeyEvent* event)
{
    // Page keys come first, then Enter, then Escape by status. During the transition Enter and the
    // page keys go to the base class, while Escape matches no branch and is swallowed, so a result
    // not yet shown can't be cancelled. For the warnings Escape clicks Close, which closes or
    // emits as `closeDirectly` chose.
    auto* chosen = qobject_cast<QAbstractButton*>(focusWidget());
    const char* slide = event->key() == Qt::Key_PageUp     ? "PreviousSlide"
                        : event->key() == Qt::Key_PageDown ? "NextSlide"
                                                           : nullptr;
    if (auto* button = slide ? findChild<QAbstractButton*>(slide) : nullptr;
        button && button->isVisible() && !isInTransition())
        return button->click();
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isEnter && chosen && !isInTransition())
        chosen->click();
    else if (!event->matches(QKeySequence::Cancel))
        SlideToast::keyPressEvent(event);
    else if (m_status == Applying)
        emit sigStopClicked();
    else if (m_status == Finished && !isInTransition())
        emit sigCancelClicked();
    else if (isWarning(m_status))
        m_close->click();
}

bool KxBeautifyToastWidget::nativeEventFilter(const QByteArray& eventType, void* message, long*)
{
    // The filter returns false throughout, so the events still reach Qt. internalWinId() compares
    // without creating a native window, as winId() might.
    if (eventType != "xcb_generic_event_t" || !message)
        return false;
    const std::optional<ButtonPress> press = readButtonPress(static_cast<const char*>(message));
    if (press && press->window != internalWinId())
        emit sigActivationChanged(true);
    return false;
}

void KxBeautifyToastWidget::nudge(bool active)
{
    // `m_nudge` turns null when the animation deletes itself, so presses during a swing are
    // ignored. A second swing would take the shifted place for its home and leave the toast there.
    if (!active || !isVisible() || QApplication::activeModalWidget() != this || m_nudge)
        return;
    m_nudge = nudgeWindow(*this);
}
