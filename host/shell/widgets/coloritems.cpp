/*
 * Sizes and paints the two kinds of gallery entry, a colour square and a line of text. Both take
 * their measures through scaled() and their line and text colours from the skin.
 */
#include "host/shell/widgets/coloritems.h"

#include "host/shell/widgets/skinned.h"

#include <QFontMetrics>
#include <QGuiApplication>
#include <QPainter>

namespace
{
constexpr double SquareSize = 22;
constexpr double LineHeight = 26;
} // namespace

KxColorItem::KxColorItem(const QColor& color, const QString& tip, Span span)
    : m_color(color)
    , m_tip(tip)
    , m_span(span)
{
}

QSize KxColorItem::itemSize() const
{
    return {scaled(SquareSize), scaled(SquareSize)};
}

void KxColorItem::drawItem(QPainter& painter, const QRect& rect, bool isHovered) const
{
    // On hover the margin shrinks from 3 to 1, so the square grows within its cell and its
    // neighbours stay put. The extra half pixel puts the thin outline on pixel centres.
    const int space = scaled(isHovered ? 1 : 3);
    painter.setPen(commonColor(isHovered ? "text" : "line"));
    painter.setBrush(m_color);
    painter.drawRoundedRect(QRectF(rect).adjusted(space + 0.5, space + 0.5, -space - 0.5, -space - 0.5), 2, 2);
}

KGalleryTextItem::KGalleryTextItem(const QString& text, Role role)
    : m_text(text)
    , m_role(role)
{
}

QSize KGalleryTextItem::itemSize() const
{
    // Of the 12 added, drawItem() uses 4 on the left; the rest stays free on the right.
    return {QFontMetrics(QGuiApplication::font()).horizontalAdvance(m_text) + scaled(12), scaled(LineHeight)};
}

void KGalleryTextItem::drawItem(QPainter& painter, const QRect& rect, bool isHovered) const
{
    if (isHovered && isEnabled())
        painter.fillPath(KDrawHelper::getBoundPath(rect, scaled(4)), commonColor("hover"));
    painter.setPen(commonColor(isEnabled() ? "text" : "muted"));
    painter.drawText(rect.adjusted(scaled(4), 0, 0, 0), Qt::AlignVCenter | Qt::TextSingleLine, m_text);
}
