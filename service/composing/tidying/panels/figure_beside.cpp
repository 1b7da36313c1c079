/*
 * Finds up to three pictures standing in a column at one side of a text, together with the
 * captions under them, and fits them to the height of panels placed beside them.
 * FigureBeside::of() gathers the parts and settles side, gap and outer edge, or gives nothing if
 * the slide doesn't suit. placesBeside() only computes, so several fits can be tried in turn; the
 * moving is left to set(), which takes its result. Both rely on m_parts running from the top and
 * on places matching it by index.
 */
#include "service/composing/tidying/panels/figure_beside.h"

#include "service/composing/rearranging/photo_crop.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

static constexpr double keeps = 0.92; // of a picture's area

FigureBeside::FigureBeside(Drawing& drawing, int text)
    : m_drawing(drawing)
    , m_text(text)
{
}

// The result keeps a reference to the drawing and reads the boxes from it at each call, so it must
// not outlive the drawing.
std::optional<FigureBeside> FigureBeside::of(Drawing& drawing, int text)
{
    constexpr double besideIt = 12;  // points
    constexpr double margin = 0.015; // of the page's width
    FigureBeside found(drawing, text);
    if (!found.findParts())
        return {};
    QRectF box;
    for (const Part& part : qAsConst(found.m_parts))
        box |= drawing.boxes[part.picture];
    const QRectF words = drawing.withMarks(text, drawing.letters[text]);
    const Passages& title = drawing.order.drawing.title;
    const double start = title.isEmpty() ? words.left() : drawing.letters[title.first().parts.first().shape].left();
    const double least = margin * drawing.page.width();
    found.m_gap = besideIt * drawing.scale;
    // Pictures that already reach further out than the title or text keep that edge, but 1.5% of
    // the page's width stays free: on a page from 0 to 960, the edge lies between 14.4 and 945.6.
    found.m_edge = found.m_isLeft
                       ? std::max(least, std::min(start, box.left()))
                       : std::min(drawing.page.right() - least,
                                  std::max(drawing.margins.endFrom(std::min(start, words.left())), box.right()));
    const double own = found.m_isLeft ? box.left() : box.right();
    // The strip between the pictures' present edge and the new one, as high as pictures and text
    // together. Where it would hide some of the art, the present edge stays. The new edge may lie
    // on either side of the present one, hence min and max for the corners.
    const QRectF beyond(QPointF(std::min(own, found.m_edge), std::min(box.top(), words.top())),
                        QPointF(std::max(own, found.m_edge), std::max(box.bottom(), words.bottom())));
    if (drawing.art.isHiddenBy(beyond))
        found.m_edge = own;
    return found;
}

bool FigureBeside::findParts()
{
    constexpr double level = 0.3, overlap = 0.2; // of the lower one's height
    constexpr int most = 3;
    QVector<int> pictures, texts;
    // Whatever has no text goes with the pictures, so a shape that is no picture makes the loop
    // below fail instead of being overlooked.
    for (const int shape : m_drawing.outermost())
        if (shape != m_text && !m_drawing.forgotten.contains(shape) && !m_drawing.isSubtitle(shape))
            (m_drawing.at(shape).hasText() ? texts : pictures) += shape;
    if (pictures.isEmpty() || pictures.size() > most)
        return false;
    const QVector<QRectF>& boxes = m_drawing.boxes;
    // The order from the top is needed by the overlap test below, by the backward search in
    // findCaptions() and by the stacking in placesBeside().
    std::sort(pictures.begin(), pictures.end(),
              [&](int one, int other) { return boxes[one].top() < boxes[other].top(); });
    const QRectF words = m_drawing.withMarks(m_text, m_drawing.letters[m_text]);
    QRectF all;
    for (const int one : qAsConst(pictures)) {
        const SlideShape& picture = m_drawing.at(one);
        // Each may share at most a fifth of the lower height with those above it, which keeps them
        // in one column: for heights of 200 and 100, that is 20.
        if (!is(picture.node, "p:pic") || picture.kind != Kind::Picture || picture.rotation != 0 ||
            m_drawing.isBadge(one) || m_drawing.isPlate(one) || m_drawing.isWriting(one) ||
            sharedHeight(all, boxes[one]) > overlap * std::min(all.height(), boxes[one].height()))
            return false;
        all |= boxes[one];
        m_parts += Part{one, {}, 0};
    }
    // Pictures that overlap the text sideways are at neither side and fail. They must also share
    // 30% of the lower height with it: 200 high beside words 300 high, they need 60 in common.
    m_isLeft = all.right() < words.left();
    return (m_isLeft || all.left() >= words.right()) &&
           sharedHeight(all, words) >= level * std::min(all.height(), words.height()) && findCaptions(texts);
}

bool FigureBeside::findCaptions(const QVector<int>& texts)
{
    for (const int text : texts) {
        const QRectF& caption = m_drawing.letters[text];
        // Searched from the lowest picture upwards, so that a caption goes to the nearest one
        // above it. A single text that finds none gives up the whole figure.
        const auto found = std::find_if(m_parts.rbegin(), m_parts.rend(), [&](const Part& part) {
            const QRectF& box = m_drawing.boxes[part.picture];
            return caption.center().y() >= box.bottom() && caption.center().x() >= box.left() &&
                   caption.center().x() <= box.right();
        });
        if (!m_drawing.isPlainText(text) || found == m_parts.rend())
            return false;
        found->captions += text;
        found->below = std::max(found->below, caption.bottom() - m_drawing.boxes[found->picture].bottom());
    }
    return true;
}

// Captions count as well, so that isFree() doesn't take what moves along for an obstacle.
bool FigureBeside::holds(int shape) const
{
    return std::any_of(m_parts.begin(), m_parts.end(),
                       [&](const Part& part) { return part.picture == shape || part.captions.contains(shape); });
}

double FigureBeside::endOfPanels() const
{
    double widest = 0;
    for (const Part& part : m_parts)
        widest = std::max(widest, sizeOf(part).width());
    // Scaling both sides by the square root of the share keeps that share of the area: a widest
    // picture of 300 may shrink to about 288.
    return m_edge - std::sqrt(keeps) * widest - m_gap;
}

// Equally wide, unless one would lose by that.
QVector<QSizeF> FigureBeside::sizesIn(const QSizeF& room) const
{
    double widest = 0, height = 0, heightByWidth = 0;
    for (const Part& part : m_parts) {
        const QSizeF own = sizeOf(part);
        widest = std::max(widest, own.width());
        height += own.height();
        heightByWidth += own.height() / own.width();
    }
    // At a common width, the heights add up to that width times the sum of the ratios, which gives
    // the largest width that fits the room's height.
    const double width = std::min(room.width(), room.height() / heightByWidth);
    const double growth = std::min(room.width() / widest, room.height() / height);
    QVector<QSizeF> sizes;
    // Pictures of 200 x 100 and 100 x 100 in a room of 200 x 200 would both be 133 wide, leaving
    // the first about 44% of its area. So one factor serves for both, here 1, and they keep their
    // sizes.
    for (const Part& part : m_parts)
        sizes += sizeOf(part) * (width * width >= keeps * widest * widest ? width / sizeOf(part).width() : growth);
    return sizes;
}

QVector<QRectF> FigureBeside::placesBeside(const QRectF& panels, Fit fit) const
{
    constexpr double nearly = 0.97; // of the panels' height
    // Captions and gaps keep their height whatever the pictures' size, so they are taken off
    // before the rest is shared out.
    double between = (m_parts.size() - 1) * m_gap, former = 0;
    for (const Part& part : m_parts) {
        between += part.below;
        former += sizeOf(part).height();
    }
    QRectF room = panels.adjusted(0, 0, 0, -between);
    room.setLeft(m_isLeft ? m_edge : panels.right() + m_gap);
    room.setRight(m_isLeft ? panels.left() - m_gap : m_edge);
    // Whole pictures needn't shrink to the panels' height; the check of the foot at the end limits
    // how far down they may reach.
    if (fit == Fit::Whole)
        room.setHeight(std::max(room.height(), former));
    if (!room.isValid())
        return {};
    // Only a single picture may be cropped, as a column has no rule for sharing out the loss.
    const auto mayHave = [this](const QSizeF& size) {
        return m_parts.size() == 1 && PhotoCrop(m_drawing, m_parts.first().picture).shareKept(size) > 0;
    };
    if (fit == Fit::Cropped && !mayHave(room.size()))
        return {};
    QVector<QSizeF> sizes = fit == Fit::Cropped ? QVector<QSizeF>{room.size()} : sizesIn(room.size());
    double widest = 0, height = 0;
    for (const QSizeF& size : qAsConst(sizes)) {
        widest = std::max(widest, size.width());
        height += size.height();
    }
    if (fit != Fit::Whole && height < nearly * room.height())
        return {};
    // The height may fall short by up to 3% here; cropping a little at the sides closes that, so
    // that the picture ends level.
    if (fit == Fit::Level && mayHave({widest, room.height()}))
        sizes.first().setHeight(room.height());
    // All are centred on one line, with the widest touching the outer edge; what width is left
    // over lies towards the panels.
    const double middle = m_isLeft ? room.left() + widest / 2 : room.right() - widest / 2;
    QVector<QRectF> places;
    double top = room.top();
    for (int i = 0; i < m_parts.size(); ++i) {
        const QRectF place({middle - sizes[i].width() / 2, top}, sizes[i]);
        const QSizeF own = sizeOf(m_parts[i]);
        if (areaOf(place) < keeps * own.width() * own.height() || !isFree(m_parts[i], place))
            return {};
        places += place;
        top = place.bottom() + m_parts[i].below + m_gap;
    }
    const Part& last = m_parts.last();
    // The last step added a gap too many, hence its removal. The column may end below the panels
    // only as far as it does already.
    const double foot = std::max(panels.bottom() + 1, m_drawing.boxes[last.picture].bottom() + last.below);
    return top - m_gap <= foot ? places : QVector<QRectF>();
}

bool FigureBeside::isFree(const Part& part, const QRectF& place) const
{
    const QRectF& box = m_drawing.boxes[part.picture];
    // Art that the picture hides already is no reason to refuse the new place.
    if (m_drawing.art.isHiddenBy(place) && !m_drawing.art.isHiddenBy(box))
        return false;
    for (const int caption : part.captions) {
        const QRectF words = wordsOf(caption).translated(wayOf(caption, part, place));
        if (words.left() < place.left() - 1 || words.right() > place.right() + 1)
            return false;
    }
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
        if (other != m_text && !holds(other) && m_drawing.isSeen(other) &&
            !m_drawing.order.drawing.grounds.contains(other) && m_drawing.shownBox(other).intersects(place))
            return false;
    return true;
}

// As painted: letters that have grown have a place that may be wider than their lines.
QRectF FigureBeside::wordsOf(int caption) const
{
    QRectF words;
    if (const PaintedLines* seen = m_drawing.order.lines)
        for (const PaintedLine& line : seen->value(idOf(m_drawing.at(caption).node)))
            words |= line.box;
    return words.isEmpty() ? m_drawing.letters[caption] : words;
}

// It stays below the picture's middle, or begins where that does.
QPointF FigureBeside::wayOf(int caption, const Part& part, const QRectF& place) const
{
    const QRectF box = m_drawing.boxes[part.picture], words = wordsOf(caption);
    const bool isCentred = m_drawing.isCentredBelow(caption, box);
    // A centred caption stays centred: words 80 wide under a place from 100 to 300 begin at 160,
    // others at 100. Downwards it moves as far as the picture's foot, so its distance to that is
    // kept.
    const double left = isCentred ? place.center().x() - words.width() / 2 : place.left();
    return {left - words.left(), place.bottom() - box.bottom()};
}

void FigureBeside::set(const QVector<QRectF>& places)
{
    // Needs one place for each part, so an empty result of placesBeside() must not come here.
    // Captions go first, because wayOf() measures from the box the picture had before.
    for (int i = 0; i < m_parts.size(); ++i) {
        const Part& part = m_parts[i];
        for (const int caption : part.captions)
            m_drawing.place(caption, m_drawing.boxes[caption].translated(wayOf(caption, part, places[i])));
        PhotoCrop crop(m_drawing, part.picture);
        if (crop.shareKept(places[i].size()) < wholePhoto)
            crop.fill(places[i]);
        else
            m_drawing.place(part.picture, places[i]);
    }
}
