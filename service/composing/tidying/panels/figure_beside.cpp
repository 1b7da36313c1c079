#include "service/composing/tidying/panels/figure_beside.h"

#include "service/composing/rearranging/photo_crop.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

FigureBeside::FigureBeside(Drawing& drawing, int text, int picture)
    : m_drawing(drawing)
    , m_text(text)
    , m_picture(picture)
{
}

std::optional<FigureBeside> FigureBeside::of(Drawing& drawing, int text)
{
    constexpr double level = 0.3;    // of the lower one's height
    constexpr double besideIt = 14;  // points
    constexpr double margin = 0.015; // of the page's width
    QVector<int> pictures, others;
    for (const int shape : drawing.outermost())
        if (shape != text && !drawing.forgotten.contains(shape))
            (drawing.at(shape).hasText() ? others : pictures) += shape;
    if (pictures.size() != 1)
        return {};
    FigureBeside found(drawing, text, pictures.first());
    const SlideShape& picture = drawing.at(found.m_picture);
    const QRectF box = drawing.boxes[found.m_picture], words = drawing.withMarks(text, drawing.letters[text]);
    found.m_isLeft = box.right() < words.left();
    if (!is(picture.node, "p:pic") || picture.kind != Kind::Picture || picture.rotation != 0 ||
        drawing.isBadge(found.m_picture) || drawing.isPlate(found.m_picture) || drawing.isWriting(found.m_picture) ||
        (!found.m_isLeft && box.left() < words.right()) ||
        sharedHeight(box, words) < level * std::min(box.height(), words.height()))
        return {};
    for (const int other : others) {
        const QRectF& caption = drawing.letters[other];
        if (!drawing.isPlainText(other) || caption.center().y() < box.bottom() || caption.center().x() < box.left() ||
            caption.center().x() > box.right())
            return {};
        found.m_captions += other;
        found.m_below = std::max(found.m_below, caption.bottom() - box.bottom());
    }
    const Passages& title = drawing.order.drawing.title;
    const double start = title.isEmpty() ? words.left() : drawing.letters[title.first().parts.first().shape].left();
    const double least = margin * drawing.page.width();
    found.m_gap = besideIt * drawing.scale;
    found.m_edge = found.m_isLeft
                       ? std::max(least, std::min(start, box.left()))
                       : std::min(drawing.page.right() - least,
                                  std::max(drawing.margins.endFrom(std::min(start, words.left())), box.right()));
    return found;
}

double FigureBeside::endOfPanels() const
{
    return m_edge - m_drawing.at(m_picture).box.width() - m_gap;
}

QRectF FigureBeside::placeBeside(const QRectF& panels, Fit fit) const
{
    constexpr double keeps = 0.95, leastHigh = 0.6; // of its area; of the panels' height
    constexpr double nearly = 0.97;
    QRectF room = panels.adjusted(0, 0, 0, -m_below);
    room.setLeft(m_isLeft ? m_edge : panels.right() + m_gap);
    room.setRight(m_isLeft ? panels.left() - m_gap : m_edge);
    if (!room.isValid())
        return {};
    const QSizeF own = m_drawing.at(m_picture).box.size();
    const QSizeF size = fit == Fit::Cropped ? room.size() : own.scaled(room.size(), Qt::KeepAspectRatio);
    const QRectF place({m_isLeft ? room.left() : room.right() - size.width(), room.top()}, size);
    const bool isLarge = areaOf(place) >= keeps * own.width() * own.height() &&
                         size.height() > (fit == Fit::Whole ? leastHigh : nearly) * room.height();
    const bool mayBeSo = fit != Fit::Cropped || PhotoCrop(m_drawing, m_picture).shareKept(size) > 0;
    return isLarge && mayBeSo && isFree(place) ? place : QRectF();
}

bool FigureBeside::isFree(const QRectF& place) const
{
    const QRectF& box = m_drawing.boxes[m_picture];
    if (m_drawing.art.isHiddenBy(place) && !m_drawing.art.isHiddenBy(box))
        return false;
    for (const int caption : m_captions) {
        const QRectF words = m_drawing.letters[caption].translated(wayOf(caption, place));
        if (words.left() < place.left() - 1 || words.right() > place.right() + 1)
            return false;
    }
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
        if (other != m_text && !holds(other) && m_drawing.isSeen(other) &&
            !m_drawing.order.drawing.grounds.contains(other) && m_drawing.shownBox(other).intersects(place))
            return false;
    return true;
}

// It stays below the picture's middle, or begins where that does.
QPointF FigureBeside::wayOf(int caption, const QRectF& place) const
{
    const QRectF &box = m_drawing.boxes[m_picture], &words = m_drawing.letters[caption];
    const bool isCentred = m_drawing.isCentredBelow(caption, box);
    const double left = isCentred ? place.center().x() - words.width() / 2 : place.left();
    return {left - words.left(), place.bottom() - box.bottom()};
}

void FigureBeside::set(const QRectF& place)
{
    for (const int caption : qAsConst(m_captions))
        m_drawing.place(caption, m_drawing.boxes[caption].translated(wayOf(caption, place)));
    PhotoCrop crop(m_drawing, m_picture);
    if (crop.shareKept(place.size()) < wholePhoto)
        crop.fill(place);
    else
        m_drawing.place(m_picture, place);
}
