#include "host/shell/widgets/klitebutton.h"

#include "host/shell/widgets/skinned.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace
{

constexpr double Heights[] = {24, 28, 32}; // by size type
constexpr double Space = 14;
constexpr double Radius = 4;
constexpr double CloseSide = 20;

} // namespace

void KLiteLabel::applyThemeClass(const QString& name)
{
    m_themeClass = name;
    setPalette(KDrawHelper::getPaletteFromTheme(name));
}

void KLiteLabel::setOpacity(double opacity)
{
    m_opacity = qBound(0.0, opacity, 1.0);
    update();
}

void KLiteLabel::setAutoElide(bool elide)
{
    m_elides = elide;
    update();
}

void KLiteLabel::paintEvent(QPaintEvent* event)
{
    if (!m_elides && m_opacity == 1) {
        QLabel::paintEvent(event);
        return;
    }
    QPainter painter(this);
    painter.setOpacity(m_opacity);
    painter.setPen(palette().color(QPalette::WindowText));
    const QRect room = contentsRect();
    if (const QPixmap* picture = pixmap())
        painter.drawPixmap(room.center() - picture->rect().center(), *picture);
    else
        painter.drawText(room, int(alignment()),
                         m_elides ? fontMetrics().elidedText(text(), Qt::ElideRight, room.width()) : text());
}

KLiteClickableLabel::KLiteClickableLabel(QWidget* parent)
    : KLiteLabel(parent)
{
    setCursor(Qt::PointingHandCursor);
}

void KLiteClickableLabel::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton && rect().contains(event->pos()))
        emit clicked();
}

KLiteButton::KLiteButton(QWidget* parent)
    : QAbstractButton(parent)
{
    setAttribute(Qt::WA_Hover);
}

KLiteButton::KLiteButton(const QString& text, QWidget* parent)
    : KLiteButton(parent)
{
    setText(text);
}

void KLiteButton::applyThemeClass(const QString& name)
{
    m_themeClass = name;
    update();
}

void KLiteButton::setSizeType(int type)
{
    m_sizeType = qBound(int(Small), type, int(Large));
    updateGeometry();
}

void KLiteButton::setOpacity(double opacity)
{
    m_opacity = qBound(0.0, opacity, 1.0);
    update();
}

QSize KLiteButton::sizeHint() const
{
    const int icon = this->icon().isNull() ? 0 : iconSize().width() + scaled(Radius);
    return {fontMetrics().horizontalAdvance(text()) + icon + 2 * scaled(Space), scaled(Heights[m_sizeType])};
}

QColor KLiteButton::themeColor(const QString& entry) const
{
    return KDrawHelper::getColorFromTheme(m_themeClass, entry,
                                          KDrawHelper::getColorFromTheme(QStringLiteral("KLiteButton"), entry));
}

void KLiteButton::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setOpacity(isEnabled() ? m_opacity : m_opacity / 2);
    drawBackground(painter);
    drawText(painter);
}

void KLiteButton::drawBackground(QPainter& painter)
{
    const QString entry = isDown()       ? QStringLiteral("pressed")
                          : underMouse() ? QStringLiteral("hover")
                                         : KDrawHelper::Prop_Background;
    const QPainterPath frame =
        KDrawHelper::getBoundPathF(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5), KQUARXStyle::dpiScaled(Radius));
    painter.fillPath(frame, themeColor(entry));
    painter.strokePath(frame, themeColor(KDrawHelper::Prop_Border));
}

QRect KLiteButton::prepareTextArea() const
{
    return contentsRect();
}

void KLiteButton::drawText(QPainter& painter)
{
    QRect room = prepareTextArea();
    if (!icon().isNull()) {
        const int textWidth = text().isEmpty() ? 0 : fontMetrics().horizontalAdvance(text()) + scaled(Radius);
        const QRect place(room.center().x() - (iconSize().width() + textWidth) / 2,
                          room.center().y() - iconSize().height() / 2, iconSize().width(), iconSize().height());
        icon().paint(&painter, place);
        room.setLeft(place.right() + scaled(Radius));
        room.setWidth(textWidth);
    }
    painter.setPen(themeColor(KDrawHelper::Prop_Text));
    painter.drawText(room, Qt::AlignCenter, text());
}

KLiteCloseButton::KLiteCloseButton(QWidget* parent)
    : KLiteButton(parent)
{
    setFixedSize(scaled(CloseSide), scaled(CloseSide));
    setFocusPolicy(Qt::NoFocus);
}

void KLiteCloseButton::drawBackground(QPainter& painter)
{
    if (underMouse())
        painter.fillPath(KDrawHelper::getBoundPathF(rect(), KQUARXStyle::dpiScaled(Radius)),
                         themeColor(QStringLiteral("hover")));
}

void KLiteCloseButton::drawText(QPainter& painter)
{
    const double inset = width() * 0.3;
    const QRectF arms = QRectF(rect()).adjusted(inset, inset, -inset, -inset);
    painter.setPen(QPen(themeColor(KDrawHelper::Prop_Text), KQUARXStyle::dpiScaled(1.2)));
    painter.drawLine(arms.topLeft(), arms.bottomRight());
    painter.drawLine(arms.topRight(), arms.bottomLeft());
}
