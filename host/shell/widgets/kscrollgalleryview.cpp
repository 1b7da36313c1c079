/*
 * Lays a gallery's items out in lines, paints them and moves one highlight among them. arrange()
 * turns the model into a list of rectangles with the same indexes, and painting, hit tests and
 * arrow steps read that list, so it has to be rebuilt when the model reports a change. Mouse and
 * arrows both end in hover(). A click or Enter is only reported to the model; the checked mark
 * moves through setCheckedIndex() alone.
 */
#include "host/shell/widgets/kscrollgalleryview.h"

#include "host/shell/widgets/skinned.h"

#include <QHelpEvent>
#include <QKeyEvent>
#include <QPainter>
#include <QToolTip>

namespace
{
constexpr double Margin = 10;
}

KScrollGalleryView::KScrollGalleryView(KGalleryAbstractModel& model, QWidget* parent)
    : QWidget(parent)
    , m_model(model)
{
    // Without tracking, Qt reports moves only while a button is held, and nothing would light up
    // under a free mouse.
    setMouseTracking(true);
    setFocusPolicy(Qt::StrongFocus);
    connect(&model, &KGalleryAbstractModel::changed, this, &KScrollGalleryView::arrange);
    arrange();
}

// Items that fill a line are as wide as the widest line of others.
void KScrollGalleryView::arrange()
{
    using Span = KGalleryModelAbstractItem::Span;
    m_places.clear();
    int x = 0, y = scaled(Margin), lineHeight = 0, width = 0;
    // Ending an empty line adds no height, so two calls in a row leave no gap.
    const auto endLine = [&] {
        y += lineHeight;
        x = lineHeight = 0;
    };
    for (int index = 0; index < m_model.count(); ++index) {
        const KGalleryModelAbstractItem& item = *m_model.element(index);
        if (item.span() != Span::InLine)
            endLine();
        m_places.append(QRect(QPoint(scaled(Margin) + x, y), item.itemSize()));
        x += item.itemSize().width();
        lineHeight = qMax(lineHeight, item.itemSize().height());
        width = qMax(width, x);
        if (item.span() == Span::WholeLine)
            endLine();
    }
    endLine();
    // The widest line is known only after all items are placed. A whole-line item's own width
    // counted towards it, so none gets narrower here.
    for (int index = 0; index < m_model.count(); ++index)
        if (m_model.element(index)->span() == Span::WholeLine)
            m_places[index].setWidth(width);
    // y began with the top margin and needs only the bottom one; width holds neither side's.
    m_size = {width + 2 * scaled(Margin), y + scaled(Margin)};
    updateGeometry();
    update();
}

void KScrollGalleryView::setCheckedIndex(int index)
{
    m_checked = index;
    update();
}

void KScrollGalleryView::hover(int index)
{
    // Moves within the same item stop here, so the model hears of each change once, -1 included.
    if (std::exchange(m_hovered, index) == index)
        return;
    emit m_model.indexHovered(index);
    update();
}

int KScrollGalleryView::indexAt(const QPoint& point) const
{
    for (int index = 0; index < m_places.size(); ++index)
        if (m_places[index].contains(point))
            return m_model.element(index)->isEnabled() ? index : -1;
    return -1;
}

// The nearest one in that direction; the present one when there is none.
int KScrollGalleryView::nextIndex(int dx, int dy) const
{
    // Keys go on from the highlight, else from the checked item, else from the view's corner.
    const int start = m_hovered >= 0 ? m_hovered : m_checked;
    const QPoint from = start >= 0 ? m_places[start].center() : QPoint();
    int best = start, least = 0;
    for (int index = 0; index < m_places.size(); ++index) {
        const QPoint way = m_places[index].center() - from;
        // For Right, an item 100 to the right and 10 lower has ahead 100, aside 10 and distance
        // 410. Sideways steps must stay within half the item's height, which keeps them in the
        // line; up and down take any offset.
        const int ahead = way.x() * dx + way.y() * dy;
        const int aside = qAbs(way.x() * dy) + qAbs(way.y() * dx);
        const bool isInWay = dy != 0 || aside < m_places[index].height() / 2;
        const int distance = ahead * 4 + aside;
        // While best is still start, least means nothing and the first fitting item is taken.
        if (index == start || !m_model.element(index)->isEnabled() || ahead <= 0 || !isInWay ||
            (best != start && distance >= least))
            continue;
        best = index;
        least = distance;
    }
    return best;
}

bool KScrollGalleryView::event(QEvent* event)
{
    if (event->type() != QEvent::ToolTip)
        return QWidget::event(event);
    // Qt hides the tip when it is given an empty text.
    const QString tip = m_hovered < 0 ? QString() : m_model.element(m_hovered)->tip();
    QToolTip::showText(static_cast<QHelpEvent*>(event)->globalPos(), tip, this);
    return true;
}

void KScrollGalleryView::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    for (int index = 0; index < m_places.size(); ++index) {
        painter.save();
        m_model.element(index)->drawItem(painter, m_places[index], index == m_hovered);
        painter.restore();
    }
    if (m_checked < 0)
        return;
    // Drawn after the items, or they would cover the frame.
    painter.setPen(QPen(KDrawHelper::getColorFromTheme("CommonThemePalette", "kd-color-line-brand"), scaled(2)));
    painter.drawRoundedRect(m_places[m_checked].adjusted(1, 1, -1, -1), scaled(3), scaled(3));
}

void KScrollGalleryView::mouseMoveEvent(QMouseEvent* event)
{
    hover(indexAt(event->pos()));
}

void KScrollGalleryView::mouseReleaseEvent(QMouseEvent* event)
{
    const int index = indexAt(event->pos());
    if (event->button() == Qt::LeftButton && index >= 0)
        emit m_model.indexClicked(index);
}

void KScrollGalleryView::leaveEvent(QEvent*)
{
    hover(-1);
}

void KScrollGalleryView::keyPressEvent(QKeyEvent* event)
{
    switch (event->key()) {
    case Qt::Key_Left:
        return hover(nextIndex(-1, 0));
    case Qt::Key_Right:
        return hover(nextIndex(1, 0));
    case Qt::Key_Up:
        return hover(nextIndex(0, -1));
    case Qt::Key_Down:
        return hover(nextIndex(0, 1));
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Space:
        if (m_hovered >= 0)
            emit m_model.indexClicked(m_hovered);
        return;
    default:
        QWidget::keyPressEvent(event);
    }
}
