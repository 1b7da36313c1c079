/*
 * Shows loading as a card on a veil window laid over the main window, and an outcome as a host
 * notice in the slide view with the veil hidden. A click on Stop passes from the page through the
 * container to the veil, which emits sigCancel and closes a little later, from the event loop.
 * After an outcome the hidden veil lives on until the notice goes, because it turns the end of the
 * notice into sigCancel or sigFinished, or a click on its button into sigRetry.
 */
#include "zenpando/copilot/summarize/toast/kxpandocopilottoastwidgetv2.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/klitetoastwidget.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/copilot/summarize/toast/loadingring.h"
#include "zenpando/web/utils/host_access.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QPainter>
#include <QPainterPath>
#include <QStackedLayout>

namespace
{

// Includes the room for the shadow; the visible frame is smaller, see paintEvent.
constexpr QSize PageSize(370, 65);
constexpr int AboveEdge = 74; // of the view
constexpr double Radius = 9;
constexpr double Shadow = 5;
constexpr double LowerShadow = 12;
const QColor veil(13, 13, 38, 38);
const QString icons = QStringLiteral(":/icons_svg/16x16/");

} // namespace

// --- the card ---

KxPandoCopilotToastLoadingPage::KxPandoCopilotToastLoadingPage(QWidget* parent)
    : QWidget(parent)
    , m_text(new KLiteLabel(this))
{
    setChildSpyName(this, "loadingpage");
    // Read back only after the line above has set it, as the prefix of both button names.
    const QString name = property("qtspyName").toString();
    QFont font = m_text->font();
    font.setPixelSize(scaled(14));
    m_text->setFont(font);
    m_text->setTextFormat(Qt::PlainText);

    KLiteButton* privacy = makeSpyButton(this, name + "_privacyButton");
    privacy->setToolTip(tr("Privacy"));
    privacy->setIcon(QIcon(icons + "ai_toast_privacy.svg"));
    privacy->setIconSize({scaled(16), scaled(16)});
    privacy->setFixedSize(scaled(24), scaled(24));
    KLiteButton* stop = makeSpyButton(this, name + "_stopButton");
    // The key named here is handled by the veil's keyPressEvent, not by this button.
    stop->setText(tr("Stop") + " Esc");
    stop->setSizeType(KLiteButton::Small);
    stop->setIcon(QIcon(icons + "ai_toast_stop_v2.svg"));
    stop->setIconSize({scaled(12), scaled(12)});

    auto* row = new QHBoxLayout(this);
    // The margins contain the shadow: 17 above is 5 + 12, 24 below is 12 + 12. Of the height 65
    // this leaves 24, just the height of the privacy button.
    row->setContentsMargins(scaled(21), scaled(17), scaled(17), scaled(24));
    row->setSpacing(scaled(4));
    row->addWidget(new KxPandoCopilotToastLoadingRing(this));
    row->addWidget(m_text);
    row->addWidget(privacy);
    row->addStretch();
    row->addWidget(stop);
    connect(privacy, &QAbstractButton::clicked, this, &KxPandoCopilotToastLoadingPage::sigPrivacyClicked);
    connect(stop, &QAbstractButton::clicked, this, &KxPandoCopilotToastLoadingPage::sigStopClicked);
}

void KxPandoCopilotToastLoadingPage::setText(const QString& text)
{
    m_text->setText(text);
}

QSize KxPandoCopilotToastLoadingPage::sizeHint() const
{
    // Independent of the text, so the card keeps its size and place when the message changes.
    return {scaled(PageSize.width()), scaled(PageSize.height())};
}

void KxPandoCopilotToastLoadingPage::paintEvent(QPaintEvent*)
{
    const double shadow = KQUARXStyle::dpiScaled(Shadow), radius = KQUARXStyle::dpiScaled(Radius),
                 line = KQUARXStyle::dpiScaled(1);
    // At scale 1 a page of 370 x 65 gets a frame of 360 x 48: 5 off the left, top and right, 12
    // off the bottom.
    const QRectF frame = QRectF(rect()).adjusted(shadow, shadow, -shadow, -KQUARXStyle::dpiScaled(LowerShadow));
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    KDrawHelper::drawShadowBorder(painter, frame, shadow, radius);
    // The border is made by two fills: the gradient over the whole frame, then the background one
    // line further in. The inner radius shrinks by the same line, from 9 to 8, so that the rim
    // stays equally wide round the corners.
    painter.fillPath(KDrawHelper::getBoundPathF(frame, radius), assistantGradient({0, 0}, {double(width()), 0}));
    painter.fillPath(KDrawHelper::getBoundPathF(frame.adjusted(line, line, -line, -line), radius - line),
                     KDrawHelper::getColorFromTheme("KLiteToastWidget", KDrawHelper::Prop_Background));
}

KxPandoCopilotToastContainer::KxPandoCopilotToastContainer(QWidget* parent)
    : QWidget(parent)
{
    setChildSpyName(this, "toastContainer");
    m_pages = new QStackedLayout(this);
    m_loading = new KxPandoCopilotToastLoadingPage(this);
    m_pages->addWidget(m_loading);
    connect(m_loading, &KxPandoCopilotToastLoadingPage::sigStopClicked, this,
            &KxPandoCopilotToastContainer::sigStopClicked);
    connect(m_loading, &KxPandoCopilotToastLoadingPage::sigPrivacyClicked, this,
            &KxPandoCopilotToastContainer::sigPrivacyClicked);
}

void KxPandoCopilotToastContainer::showLoading(const QString& text)
{
    m_loading->setText(text);
    m_pages->setCurrentWidget(m_loading);
}

QSize KxPandoCopilotToastContainer::sizeHint() const
{
    // Passes on the size of the page, as placeContainer sizes the container by it.
    return m_loading->sizeHint();
}

// --- the veil that carries it ---

using Toast = KxPandoCopilotToastWidgetV2;

Toast::KxPandoCopilotToastWidgetV2(QWidget* parent, const QString& spyName)
    : KxPandoCopilotToastBase(parent, spyName)
    , m_container(new KxPandoCopilotToastContainer(this))
{
    setAreaDragable(false);
    setAttribute(Qt::WA_TranslucentBackground);
    connect(m_container, &KxPandoCopilotToastContainer::sigStopClicked, this, &Toast::sigCancel);
    // Queued, because the click comes from a button inside this window, which is deleted after
    // closing: the click handler has to return first. The owner also gets sigCancel before the
    // window goes.
    connect(m_container, &KxPandoCopilotToastContainer::sigStopClicked, this, &QWidget::close, Qt::QueuedConnection);
    connect(m_container, &KxPandoCopilotToastContainer::sigPrivacyClicked, this, &Toast::onPrivacyClicked);
    // Taken at construction, before any state is shown.
    setMainWindowUiEnabled(false);
}

void Toast::placeContainer()
{
    m_container->resize(m_container->sizeHint());
    const KMainWindow* window = mainWindowOf(this);
    const KxView* view = window ? window->getActiveView() : nullptr;
    // Without a view there is nothing to align to, and the card stays where it was.
    if (!view)
        return;
    const QSize card = m_container->size();
    // At scale 1 a view of 1000 x 600 puts the card at x = (1000 - 370) / 2 = 315 and y = 600 - 65
    // - 74 = 461. In a view narrower than the card, centring would give a negative x, so it starts
    // at 2.
    const int left = view->width() < card.width() ? scaled(2) : (view->width() - card.width()) / 2;
    const QPoint place(left, view->height() - card.height() - scaled(AboveEdge));
    // The card is a child of the veil, but the veil starts at the window's origin, so window
    // coordinates fit both.
    m_container->move(view->mapTo(const_cast<KMainWindow*>(window), place));
}

void Toast::showToast()
{
    // Aligned on each call, also when already visible, so that a new loading text picks up a
    // window that was moved or resized.
    if (const KMainWindow* window = mainWindowOf(this)) {
        move(window->mapToGlobal(QPoint(0, 0)));
        setFixedSize(window->size());
    }
    update();
    show();
}

void Toast::showLoading(const QString& text)
{
    m_container->showLoading(text + "...");
    placeContainer();
    showToast();
}

// Replaces the veil by a notice. The last argument is the signal that tells the owner how the run
// ended: sigCancel for an error, sigFinished for a success.
void Toast::showNotice(const QString& text, int kind, const QString& name, bool canRetry, void (Toast::*ended)())
{
    hide();
    const KMainWindow* window = mainWindowOf(this);
    QWidget* view = window ? window->getActiveView() : nullptr;
    // No view can carry the notice, so the end is reported at once, else the owner would wait for
    // it in vain.
    if (!view) {
        emit(this->*ended)();
        close();
        return;
    }
    auto* notice = new KLiteToastWidget(view);
    notice->setProperty("qtspyName", property("qtspyName").toString() + '_' + name);
    notice->setMessageType(kind);
    notice->setText(text);
    connect(notice, &KLiteToastWidget::aboutToHide, this, ended);
    // Queued, so that the signal connected above reaches the owner before this object closes.
    connect(notice, &KLiteToastWidget::aboutToHide, this, &QWidget::close, Qt::QueuedConnection);
    if (canRetry) {
        notice->setOperationButton(tr("Retry"));
        // Retry keeps this object: cutting the connections also drops the close, and the owner can
        // call showLoading on it again.
        connect(notice, &KLiteToastWidget::operationClicked, this, [this, notice] {
            notice->disconnect(this); // else it would end the run as well
            notice->close();
            emit sigRetry();
        });
    }
    notice->show(view);
}

void Toast::showError(const QString& text, bool canRetry)
{
    showNotice(text, KLiteToastWidget::Warning, "errorToast", canRetry, &Toast::sigCancel);
}

void Toast::showSuccess(const QString& text)
{
    showNotice(text, KLiteToastWidget::Success, "successToast", false, &Toast::sigFinished);
}

void Toast::keyPressEvent(QKeyEvent* event)
{
    // Swallowed, so that the base never sees these keys.
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        return;
    if (event->key() == Qt::Key_Escape)
        emit sigCancel();
    KxPandoCopilotToastBase::keyPressEvent(event);
}

void Toast::paintEvent(QPaintEvent*)
{
    // An alpha of 38 out of 255 lets the window show through, which needs the translucent
    // background set in the constructor. The card, as a child, is painted on top.
    QPainter(this).fillRect(rect(), veil);
}
