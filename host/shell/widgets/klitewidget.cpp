#include "host/shell/widgets/klitewidget.h"

#include "host/shell/widgets/compositing.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace
{

constexpr double ShadowWidth = 16;
constexpr double Radius = 8;
constexpr double CloseInset = 12;

} // namespace

KLiteWidget::KLiteWidget(QWidget* parent)
    : QWidget(parent)
{
}

void KLiteWidget::applyThemeClass(const QString& name)
{
    m_themeClass = name;
    update();
}

void KLiteWidget::paintEvent(QPaintEvent*)
{
    if (m_themeClass.isEmpty())
        return;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    KDrawHelper::drawBackGround(painter, rect(), m_themeClass,
                                KDrawHelper::getHintFromTheme(m_themeClass, KDrawHelper::Prop_BorderRadius));
}

KLiteDialog::KLiteDialog(QWidget* parent, Qt::WindowFlags flags)
    : QDialog(parent, flags)
    , m_close(new KLiteCloseButton(this))
    , m_radius(scaled(Radius))
{
    setAttribute(Qt::WA_TranslucentBackground);
    connect(m_close, &QAbstractButton::clicked, this, &QDialog::reject);
    const int shadow = scaled(ShadowWidth);
    setShadowContentsMargins({shadow, shadow, shadow, shadow});
}

KLiteDialog::~KLiteDialog() = default;

void KLiteDialog::applyThemeClass(const QString& name)
{
    m_themeClass = name;
    update();
}

void KLiteDialog::setBorderRadius(int radius)
{
    m_radius = radius;
    update();
}

void KLiteDialog::setFrameSize(int width, int height)
{
    setFixedSize(width + m_shadow.left() + m_shadow.right(), height + m_shadow.top() + m_shadow.bottom());
}

void KLiteDialog::setShadowContentsMargins(const QMargins& margins)
{
    m_shadow = margins;
    setContentsMargins(margins);
    update();
}

void KLiteDialog::addChildToDragArea(QWidget* child)
{
    if (child)
        child->installEventFilter(this);
}

void KLiteDialog::setDefaultCloseBtnVisible(bool visible)
{
    m_close->setVisible(visible);
}

void KLiteDialog::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRectF frame = rect().marginsRemoved(m_shadow);
    if (!m_shadow.isNull())
        KDrawHelper::drawShadowBorder(painter, frame, m_shadow.left(), m_radius);
    KDrawHelper::drawBackGroundPlus(painter, frame, m_themeClass, m_radius, 1);
}

void KLiteDialog::resizeEvent(QResizeEvent* event)
{
    QDialog::resizeEvent(event);
    cutOffShadow(*this, m_shadow, m_radius);
    const QRect frame = rect().marginsRemoved(m_shadow);
    m_close->move(frame.right() - m_close->width() - scaled(CloseInset), frame.top() + scaled(CloseInset));
    m_close->raise();
}

void KLiteDialog::beginDrag(QMouseEvent* event)
{
    m_dragging = m_dragable && event->button() == Qt::LeftButton;
    m_grip = event->globalPos() - pos();
}

void KLiteDialog::drag(QMouseEvent* event)
{
    if (!m_dragging || !m_dragable || !(event->buttons() & Qt::LeftButton))
        return;
    move(event->globalPos() - m_grip);
    emit dragged();
}

bool KLiteDialog::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::MouseButtonPress)
        beginDrag(static_cast<QMouseEvent*>(event));
    else if (event->type() == QEvent::MouseMove)
        drag(static_cast<QMouseEvent*>(event));
    return QDialog::eventFilter(watched, event);
}

void KLiteDialog::mousePressEvent(QMouseEvent* event)
{
    beginDrag(event);
}

void KLiteDialog::mouseMoveEvent(QMouseEvent* event)
{
    drag(event);
}

KLiteShadowBorder::KLiteShadowBorder(QWidget* target, QWidget* parent)
    : QWidget(parent ? parent : target,
              Qt::Tool | Qt::FramelessWindowHint | Qt::NoDropShadowWindowHint | Qt::WindowTransparentForInput)
    , m_target(target)
    , m_width(scaled(ShadowWidth))
{
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_ShowWithoutActivating);
    target->installEventFilter(this);
    follow();
}

void KLiteShadowBorder::setBorderThemeClass(const QString& name)
{
    m_themeClass = name;
    update();
}

void KLiteShadowBorder::setShadowWidth(int pixels)
{
    m_width = pixels;
    follow();
}

void KLiteShadowBorder::notifyAppActivation()
{
    follow();
    if (m_target && m_target->isVisible())
        m_target->raise();
}

void KLiteShadowBorder::follow()
{
    if (!m_target)
        return;
    setGeometry(m_target->frameGeometry().adjusted(-m_width, -m_width, m_width, m_width));
    cutOffShadow(*this, {m_width, m_width, m_width, m_width}, 0);
    setVisible(m_target->isVisible());
}

bool KLiteShadowBorder::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::Show:
    case QEvent::Hide:
    case QEvent::Move:
    case QEvent::Resize:
        follow();
        break;
    default:
        break;
    }
    return QWidget::eventFilter(watched, event);
}

void KLiteShadowBorder::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const int radius = KDrawHelper::getHintFromTheme(m_themeClass, KDrawHelper::Prop_BorderRadius, scaled(Radius));
    KDrawHelper::drawShadowBorder(painter, QRectF(rect()).adjusted(m_width, m_width, -m_width, -m_width), m_width,
                                  radius);
}
