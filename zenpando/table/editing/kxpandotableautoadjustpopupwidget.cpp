/*
 * Paints a speech bubble with a bold title, a line of text and an arrow at its lower edge. The
 * constructor fixes the size from the translated texts, so the owner can place the bubble before
 * showing it, and then sets the arrow with pointAt(). A click closes and deletes it.
 */
#include "zenpando/table/editing/kxpandotableautoadjustpopupwidget.h"

#include "host/shell/widgets/skinned.h"

#include <QFontMetrics>
#include <QPainter>
#include <QPainterPath>

namespace
{

// These measures are unscaled; each use passes them through scaled().
constexpr int arrowHeight = 8;
constexpr int arrowWidth = 12;
constexpr int side = 16;
constexpr int edge = 12;
constexpr int between = 5;

} // namespace

kxPandoTableAutoAdjustPopupWidget::kxPandoTableAutoAdjustPopupWidget(QWidget* view)
    : QWidget(view)
{
    setAttribute(Qt::WA_DeleteOnClose);
    QFont font = this->font();
    font.setPixelSize(scaled(12));
    setFont(font);
    m_bold = font;
    m_bold.setBold(true);
    const QFontMetrics title(m_bold);
    const QFontMetrics text(font);
    // The same texts are drawn in paintEvent(). If they change in one place only, the width no
    // longer fits.
    const int width = std::max(title.horizontalAdvance(tr("Click here to organize the table smartly.")),
                               text.horizontalAdvance(tr("Intelligently adjust the table row and format.")));
    // Unscaled, the width is the longer text plus 32, and the height is both lines plus 5 between
    // them, 24 for the edges and 8 for the arrow.
    setFixedSize(width + 2 * scaled(side),
                 title.height() + text.height() + scaled(between) + 2 * scaled(edge) + scaled(arrowHeight));
}

void kxPandoTableAutoAdjustPopupWidget::pointAt(int x)
{
    // In a bubble 300 wide at 161, a target of 431 gives 270. The arrow is held between 12 and
    // 288, unscaled, to keep it off the round corners.
    m_arrow = std::clamp(x - this->x(), scaled(arrowWidth), width() - scaled(arrowWidth));
    update();
}

void kxPandoTableAutoAdjustPopupWidget::mousePressEvent(QMouseEvent*)
{
    close();
}

void kxPandoTableAutoAdjustPopupWidget::paintEvent(QPaintEvent*)
{
    const bool isDark = KDrawHelper::isDarkSkin();
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    // Leaves the arrow's height free below, and half a pixel around for the outline.
    const QRectF body = QRectF(rect()).adjusted(0.5, 0.5, -0.5, -scaled(arrowHeight) - 0.5);
    QPainterPath bubble;
    bubble.addRoundedRect(body, scaled(4), scaled(4));
    QPainterPath arrow;
    // The arrow's base reaches one pixel into the body, so that united() makes one outline with no
    // line between them.
    arrow.addPolygon(QPolygonF({{m_arrow - scaled(arrowWidth) / 2.0, body.bottom() - 1},
                                {m_arrow + scaled(arrowWidth) / 2.0, body.bottom() - 1},
                                {double(m_arrow), body.bottom() + scaled(arrowHeight)}}));
    painter.setPen(isDark ? QColor(255, 255, 255, 76) : QColor(54, 66, 90, 38));
    painter.setBrush(isDark ? QColor(45, 45, 45) : QColor(255, 255, 255));
    painter.drawPath(bubble.united(arrow));

    painter.setPen(isDark ? QColor(255, 255, 255, 216) : QColor(79, 93, 121));
    painter.setFont(m_bold);
    const int height = QFontMetrics(m_bold).height();
    const QRect title(scaled(side), scaled(edge), width() - scaled(side), height);
    painter.drawText(title, Qt::AlignVCenter, tr("Click here to organize the table smartly."));
    painter.setFont(font());
    painter.drawText(title.translated(0, height + scaled(between)), Qt::AlignVCenter,
                     tr("Intelligently adjust the table row and format."));
}
