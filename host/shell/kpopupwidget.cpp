/*
 * Shows lent content in a frameless, translucent window that paints its own shadow and border.
 * setContentWidget puts the content in, and exec sizes the window, places it and returns at once.
 * Escape, loss of activation, an event of CommonEventType or a press outside, seen through a
 * filter on the whole application, lead to close(). closeEvent then announces the hide and lets
 * the content go before the popup is deleted.
 */
#include "host/shell/kpopupwidget.h"

#include "host/base/events.h"
#include "host/shell/kcommand.h"
#include "host/shell/widgets/compositing.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QScreen>
#include <QVBoxLayout>

namespace
{

constexpr double ShadowWidth = 6;
constexpr double BorderWidth = 1;
constexpr double Radius = 6;

} // namespace

// Not one of the toolkit's popup windows: those close at every click outside, also on a dialog of their own.
KPopupWidget::KPopupWidget(QWidget* owner)
    : QWidget(owner, Qt::Tool | Qt::FramelessWindowHint | Qt::NoDropShadowWindowHint)
    , m_owner(owner)
{
    // close() therefore ends in deletion, and a caller that keeps the popup needs a guarded
    // pointer.
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_TranslucentBackground);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(totalMargins());
    qApp->installEventFilter(this);
}

KPopupWidget::~KPopupWidget()
{
    // Covers a popup that is deleted without being closed; its content would otherwise be deleted
    // along with it as a child. After a close m_content is null and nothing happens here.
    releaseContent();
}

KPopupWidget* KPopupWidget::showCommand(KxGalleryCommand& command, QWidget& button)
{
    auto* popup = new KPopupWidget(&button);
    QWidget* content = command.createExtendedWidget(popup);
    if (!content) {
        popup->deleteLater();
        return nullptr;
    }
    popup->setContentWidget(content);
    popup->exec(getWidgetGlobalBottomLeftPos(button));
    return popup;
}

void KPopupWidget::setContentWidget(QWidget* content)
{
    m_content = content;
    layout()->addWidget(content);
    content->show();
    // The unique connection keeps a second call from making each size signal adjust the popup
    // twice.
    connect(this, &KPopupWidget::updateContentWidgetSize, this, &KPopupWidget::adjust, Qt::UniqueConnection);
}

void KPopupWidget::exec(const QPoint& at)
{
    adjust();
    const QRect screen = getAvailScreenRect(at);
    const QMargins shadow = shadowMargins();
    // The point is meant for the visible body, so the window starts one shadow width before it:
    // with a shadow of 6, (100, 200) becomes (94, 194).
    QPoint corner = at - QPoint(shadow.left(), shadow.top());
    // The inner qMax keeps the upper bound from falling below the lower one. A popup wider than
    // the screen then starts at the left edge and runs out on the right.
    corner.setX(qBound(screen.left(), corner.x(), qMax(screen.left(), screen.right() - width())));
    corner.setY(qBound(screen.top(), corner.y(), qMax(screen.top(), screen.bottom() - height())));
    move(corner);
    show();
    activateWindow();
}

void KPopupWidget::adjust()
{
    if (!m_content)
        return;
    layout()->activate(); // else the content's former size is the smallest that it takes
    resize(getPreferSize());
}

QMargins KPopupWidget::shadowMargins() const
{
    const int width = int(KQUARXStyle::dpiScaled(ShadowWidth));
    return {width, width, width, width};
}

QMargins KPopupWidget::totalMargins() const
{
    const int border = int(KQUARXStyle::dpiScaled(BorderWidth));
    return shadowMargins() + QMargins(border, border, border, border);
}

QRect KPopupWidget::getAvailScreenRect(const QPoint& at)
{
    const QScreen* screen = QGuiApplication::screenAt(at);
    return (screen ? screen : QGuiApplication::primaryScreen())->availableGeometry();
}

QSize KPopupWidget::getPreferSize() const
{
    const QMargins margins = totalMargins();
    // A content of 200 x 100 with margins of 7 on each side gives a window of 214 x 114.
    const QSize content = m_content ? m_content->sizeHint().expandedTo(m_content->minimumSize()) : QSize();
    return content + QSize(margins.left() + margins.right(), margins.top() + margins.bottom());
}

QPoint KPopupWidget::getWidgetGlobalBottomLeftPos(const QWidget& widget)
{
    return widget.mapToGlobal(QPoint(0, widget.height()));
}

// A dialog that the popup was opened from is no reason to stay.
bool KPopupWidget::isBelowDialog() const
{
    // Only a modal dialog outside the owner's chain of parents counts. One that the owner sits in
    // ends the loop with false, so a press on it still closes the popup.
    const QWidget* dialog = QApplication::activeModalWidget();
    for (const QWidget* widget = m_owner; widget; widget = widget->parentWidget())
        if (widget == dialog)
            return false;
    return dialog != nullptr;
}

bool KPopupWidget::event(QEvent* event)
{
    if (event->type() == QEvent::Resize)
        cutOffShadow(*this, shadowMargins(), KQUARXStyle::dpiScaled(Radius));
    const QWidget* other = QApplication::activeWindow();
    const bool isPreview = other && other->testAttribute(Qt::WA_ShowWithoutActivating); // active on some platforms
    const bool left =
        event->type() == QEvent::WindowDeactivate && m_closesOnFocusLoss && !isPreview && !isBelowDialog();
    // An event of CommonEventType closes regardless of m_closesOnFocusLoss; that flag only governs
    // deactivation.
    if (event->type() == CommonEventType || left) {
        event->accept();
        close();
        return true;
    }
    return QWidget::event(event);
}

// A click anywhere else closes, except on a dialog that was opened from here.
bool KPopupWidget::eventFilter(QObject* watched, QEvent* event)
{
    // Objects that are not widgets, such as native window objects, receive presses too; the cast
    // drops them.
    auto* widget = event->type() == QEvent::MouseButtonPress ? qobject_cast<QWidget*>(watched) : nullptr;
    if (widget && isVisible() && !isBelowDialog() && widget->window() != this && !isAncestorOf(widget->window()))
        close();
    // The base returns false, so the press that closed the popup still reaches the widget under
    // it.
    return QWidget::eventFilter(watched, event);
}

void KPopupWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRectF inner = QRectF(rect()).marginsRemoved(shadowMargins());
    KDrawHelper::drawShadowBorder(painter, inner, KQUARXStyle::dpiScaled(ShadowWidth), KQUARXStyle::dpiScaled(Radius));
    KDrawHelper::drawBackGroundPlus(painter, inner, QStringLiteral("KPopupWidget"), KQUARXStyle::dpiScaled(Radius),
                                    KQUARXStyle::dpiScaled(BorderWidth));
}

void KPopupWidget::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_Escape)
        close();
    else
        QWidget::keyPressEvent(event);
}

void KPopupWidget::closeEvent(QCloseEvent* event)
{
    // close() may be called again before the deferred deletion takes place; the flag keeps
    // aboutToHide to a single emission. It goes out while the content is still in place.
    if (!std::exchange(m_closed, true)) {
        emit aboutToHide();
        releaseContent();
    }
    QWidget::closeEvent(event);
}

void KPopupWidget::releaseContent()
{
    if (!m_content)
        return;
    emit aboutToDestory();
    // Content that has meanwhile moved to another parent, for example the next popup, is left as
    // it is; only the pointer to it is dropped.
    if (QWidget* content = m_content; content && content->parent() == this) {
        content->hide();
        content->setParent(nullptr);
    }
    m_content = nullptr;
}
