/*
 * Shows a small modal window in one of two states: a turning ring with "Stop", or a failure mark
 * with "Retry" and "Cancel". showLoading() and showFailure() both lead to showState(), which sets
 * text, buttons, timer, size and place together; paintEvent() then draws the sign from m_failed
 * and m_angle. Buttons, the cancel key and a close by the window system end in signals, and the
 * owner decides what follows.
 */
#include "host/addons/kloadingtoast.h"

#include "host/runtime/language.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QCloseEvent>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QPainter>

namespace
{

constexpr double PlaceInView = 0.12; // of the view's height, from its top
constexpr int Sign = 18;             // the turning ring, or the mark of a failure
constexpr int Side = 16;
constexpr int Height = 52;
constexpr int StepTime = 40; // ms
constexpr int StepAngle = 12;

QColor brandColor()
{
    return KDrawHelper::getColorFromTheme(QStringLiteral("CommonThemePalette"), QStringLiteral("kd-color-line-brand"));
}

} // namespace

KLoadingToast::KLoadingToast(const QString& text, const QString& failure, KxView* view)
    : KLiteDialog(view ? view->window() : nullptr)
    , m_view(view)
    , m_text(text)
    , m_failure(failure)
    , m_label(new KLiteLabel(this))
{
    if (m_failure.isEmpty())
        m_failure = ovrt::kCachedTr("pando_pandouil", "That didn't work. Your slides are as they were.",
                                    "That didn't work. Your slides are as they were.");
    // Closing only hides it, so the owner can show it again and has to delete it.
    setAttribute(Qt::WA_DeleteOnClose, false);
    setModal(true);
    setDefaultCloseBtnVisible(false);
    setProperty("qtspyName", "LoadingToast");
    m_label->setTextFormat(Qt::PlainText);
    addChildToDragArea(m_label);

    auto* row = new QHBoxLayout(this);
    // The sign is painted, not laid out, so the left margin keeps its room: 16 before it, 18 for
    // it and 16 after it make 50, before scaling.
    row->setContentsMargins(scaled(2 * Side + Sign), scaled(8), scaled(Side), scaled(8));
    row->setSpacing(scaled(10));
    row->addWidget(m_label, 1);
    m_stop = addButton("Stop", &KLoadingToast::sigStopClicked);
    m_retry = addButton("Retry", &KLoadingToast::sigRetryClicked);
    m_cancel = addButton("Cancel", &KLoadingToast::sigCancelClicked);
    m_retry->applyThemeClass(QStringLiteral("KLiteButton_Status_Highlight"));

    m_turn.setInterval(StepTime);
    connect(&m_turn, &QTimer::timeout, this, [this] {
        // 12 degrees every 40 ms make 30 steps, or 1.2 seconds, for a full turn.
        m_angle = (m_angle + StepAngle) % 360;
        update();
    });
}

// Adds to the window's layout, so the row must exist before the first call.
KLiteButton* KLoadingToast::addButton(const char* text, void (KLoadingToast::*clicked)())
{
    auto* button = new KLiteButton(ovrt::kCachedTr("pando_pandouil", text, text), this);
    button->setProperty("qtspyName", text);
    connect(button, &QAbstractButton::clicked, this, clicked);
    layout()->addWidget(button);
    return button;
}

void KLoadingToast::showLoading()
{
    showState(false);
}

void KLoadingToast::showFailure()
{
    showState(true);
}

void KLoadingToast::showState(bool failed)
{
    m_failed = failed;
    m_label->setText(failed ? m_failure : m_text);
    m_stop->setVisible(!failed);
    m_retry->setVisible(failed);
    m_cancel->setVisible(failed);
    (failed ? m_retry : m_stop)->setFocus();
    if (failed)
        m_turn.stop();
    else
        m_turn.start();
    // The buttons shown have just changed; the layout must take that in before its width is asked
    // for.
    layout()->activate();
    setFrameSize(layout()->sizeHint().width(), scaled(Height));
    // Comes after the sizing, because rect() has to be the new one. In a view of 800 by 600 the
    // toast's centre lies at (400, 72). Without a view it stays where it is.
    if (m_view)
        move(m_view->mapToGlobal({m_view->width() / 2, int(m_view->height() * PlaceInView)}) - rect().center());
    show();
    update();
}

void KLoadingToast::paintEvent(QPaintEvent* event)
{
    KLiteDialog::paintEvent(event);
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRect inner = rect().marginsRemoved(getShadowContentsMargins());
    const QRectF sign(inner.left() + scaled(Side), inner.center().y() - scaled(Sign) / 2.0, scaled(Sign), scaled(Sign));
    const double width = KQUARXStyle::dpiScaled(2.5);
    const auto pen = [width](const QColor& color) { return QPen(color, width, Qt::SolidLine, Qt::RoundCap); };
    if (m_failed) {
        painter.setPen(pen(brandColor()));
        painter.drawLine(sign.center() - QPointF(0, sign.height() * 0.35),
                         sign.center() + QPointF(0, sign.height() * 0.1));
        painter.drawPoint(sign.center() + QPointF(0, sign.height() * 0.38));
        return;
    }
    painter.setPen(pen(commonColor("line")));
    painter.drawEllipse(sign);
    painter.setPen(pen(brandColor()));
    // Qt counts arcs in sixteenths of a degree, anticlockwise. The negative start makes the
    // quarter run clockwise: an angle of 12 starts it at -192.
    painter.drawArc(sign, -m_angle * 16, 90 * 16);
}

void KLoadingToast::keyPressEvent(QKeyEvent* event)
{
    // The cancel key isn't passed on to the dialog; it becomes the signal of the button that is
    // visible now.
    if (!event->matches(QKeySequence::Cancel))
        KLiteDialog::keyPressEvent(event);
    else if (m_failed)
        emit sigCancelClicked();
    else
        emit sigStopClicked();
}

// The window system's own way of closing means the same as the button.
void KLoadingToast::closeEvent(QCloseEvent* event)
{
    // True only for a close that the window system sent. When the owner calls close(), no signal
    // goes out.
    const bool isUsers = event->spontaneous();
    KLiteDialog::closeEvent(event);
    if (isUsers)
        emit sigCancelClicked();
}
