/*
 * Draws a tab bar by itself in one of two looks and, for sheets, adds a cross to each tab. Mouse
 * moves store the pointer and repaint, and paintEvent() derives from it what is hovered. Painting
 * and clicking share cross(), so the drawn cross and the one that reacts stay in the same place.
 * Closing is only requested by a signal; the owner of the bar has to remove the tab.
 */
#include "host/shell/widgets/flattabbar.h"

#include "host/shell/widgets/skinned.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace
{

constexpr double Height = 30;
constexpr double Space = 12; // on both sides of the text
constexpr double CrossSide = 16;
constexpr double WidestSheet = 220;
constexpr double LineWidth = 2;

QColor brand()
{
    return KDrawHelper::getColorFromTheme(QStringLiteral("CommonThemePalette"), QStringLiteral("kd-color-line-brand"));
}

} // namespace

FlatTabBar::FlatTabBar(Look look, QWidget* parent)
    : QTabBar(parent)
    , m_look(look)
{
    setDrawBase(false);
    setExpanding(false);
    setFocusPolicy(Qt::NoFocus);
    // Without tracking, moves would arrive only while a button is down, and nothing could light up
    // under the pointer.
    setMouseTracking(true);
}

QSize FlatTabBar::tabSizeHint(int index) const
{
    int width = fontMetrics().horizontalAdvance(tabText(index)) + 2 * scaled(Space);
    // Sheets need room for the cross, but a long name stops at the widest size and is shortened in
    // paintEvent().
    if (m_look == Sheets)
        width = qMin(width + scaled(CrossSide), scaled(WidestSheet));
    return {width, scaled(Height)};
}

QSize FlatTabBar::minimumTabSizeHint(int index) const
{
    // The same as the wanted size, so that tabs aren't squeezed when the bar gets narrow.
    return tabSizeHint(index);
}

QRect FlatTabBar::cross(int index) const
{
    if (m_look != Sheets)
        return {};
    const QRect tab = tabRect(index);
    const int side = scaled(CrossSide);
    // The added 1 makes up for the rounded centre. Unscaled, a tab from 0 to 29 has its centre at
    // 14, so the cross covers 7 to 22 and leaves 7 free above and below.
    return {tab.right() - side - scaled(Space / 2), tab.center().y() - side / 2 + 1, side, side};
}

int FlatTabBar::crossAt(const QPoint& point) const
{
    const int index = tabAt(point);
    // In the underlined look cross() is a null rectangle, which contains no point, so the result
    // is -1.
    return index >= 0 && cross(index).contains(point) ? index : -1;
}

void FlatTabBar::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    for (int index = 0; index < count(); ++index) {
        const QRectF tab = tabRect(index);
        const bool isCurrent = index == currentIndex();
        const bool isHovered = tab.contains(m_pointer);
        constexpr int upperCorners = 3;
        // The current sheet is filled with the window's colour, which makes it one with the area
        // below; it gets no hover colour.
        if (m_look == Sheets && isCurrent)
            painter.fillPath(KDrawHelper::getBoundPathF(tab.adjusted(0, scaled(3), 0, 0), scaled(6), upperCorners),
                             commonColor("window"));
        else if (isHovered && !isCurrent)
            painter.fillPath(KDrawHelper::getBoundPathF(tab.adjusted(2, scaled(4), -2, -scaled(3)), scaled(4)),
                             commonColor("hover"));
        if (m_look == Underlined && isCurrent)
            painter.fillRect(QRectF(tab.left() + scaled(Space), tab.bottom() - scaled(LineWidth),
                                    tab.width() - 2 * scaled(Space), scaled(LineWidth)),
                             brand());

        QRectF room = tab.adjusted(scaled(Space), 0, -scaled(Space), 0);
        // The text ends before the cross even while that isn't drawn, so it doesn't jump when the
        // pointer comes.
        if (m_look == Sheets)
            room.setRight(cross(index).left());
        painter.setPen(m_look == Underlined && isCurrent ? brand() : commonColor(isCurrent ? "text" : "muted"));
        // The extra pixel keeps a text that just fits from being shortened by the rounding down to
        // whole pixels.
        painter.drawText(room, Qt::AlignVCenter | (m_look == Sheets ? Qt::AlignLeft : Qt::AlignHCenter),
                         fontMetrics().elidedText(tabText(index), Qt::ElideMiddle, int(room.width()) + 1));

        if (m_look != Sheets || !(isCurrent || isHovered))
            continue;
        const QRectF place = cross(index);
        if (place.contains(m_pointer))
            painter.fillPath(KDrawHelper::getBoundPathF(place, scaled(3)), commonColor("pressed"));
        const double inset = KQUARXStyle::dpiScaled(5);
        const QRectF arms = place.adjusted(inset, inset, -inset, -inset);
        painter.setPen(QPen(commonColor("muted"), KQUARXStyle::dpiScaled(1.2)));
        painter.drawLine(arms.topLeft(), arms.bottomRight());
        painter.drawLine(arms.topRight(), arms.bottomLeft());
    }
}

void FlatTabBar::mousePressEvent(QMouseEvent* event)
{
    // A press on a cross is kept from the base class, which would make that tab the current one.
    m_pressedCross = event->button() == Qt::LeftButton ? crossAt(event->pos()) : -1;
    if (m_pressedCross < 0)
        QTabBar::mousePressEvent(event);
}

void FlatTabBar::mouseReleaseEvent(QMouseEvent* event)
{
    // Only a release on the same cross closes, so the user can still move away to give up. The
    // stored index is reset before the signal, since a receiver may remove the tab. The base class
    // gets no release when it got no press.
    const int pressed = std::exchange(m_pressedCross, -1);
    if (pressed < 0)
        QTabBar::mouseReleaseEvent(event);
    else if (crossAt(event->pos()) == pressed)
        emit tabCloseRequested(pressed);
}

void FlatTabBar::mouseMoveEvent(QMouseEvent* event)
{
    m_pointer = event->pos();
    update();
    QTabBar::mouseMoveEvent(event);
}

void FlatTabBar::leaveEvent(QEvent* event)
{
    // A point outside the bar, so no tab counts as hovered any more.
    m_pointer = {-1, -1};
    update();
    QTabBar::leaveEvent(event);
}
