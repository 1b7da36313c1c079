/*
 * Keeps pictures from melting into the page when its colours change. The constructor looks at the
 * slide before the change and remembers by shape id which pictures had a thick line in clear
 * contrast, and which frameless ones had edges that could be told from the page in a painted copy.
 * PictureEdges::keep looks again afterwards, recolours lines that have been lost and gives a thin
 * edge to pictures that have sunk, together with their equals beside them. A tag marks these thin
 * edges, by which hasThinEdge and PictureEdges::takeAway find them later.
 */
#include "zenpando/beautify/apply/memory/picture_edges.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/outline.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>
#include <utility>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

static const QString edgeTag = QStringLiteral("thinEdge");

// The colour is derived from the page's background in the theme, a quarter lighter on dark and a
// quarter darker on light. 9525 EMU are 0.75 points.
static drawing::Outline thinEdge(bool isOnDark)
{
    constexpr int width = 9525;    // EMU
    constexpr double apart = 0.25; // from the page
    drawing::Color color(drawing::Color::Background1);
    color.setBrightness(isOnDark ? apart : -apart);
    drawing::Outline line;
    line.setFill(drawing::Fill::solid(color));
    line.setWidth(width);
    return line;
}

void giveThinEdge(Shape& shape, bool isOnDark)
{
    shape.setLine(thinEdge(isOnDark));
    shape.tags().add(edgeTag, QStringLiteral("1"));
}

namespace
{

// Unless somebody has given the picture another line since.
bool hasThinEdge(Shape& picture)
{
    if (!picture.tags().contains(edgeTag))
        return false;
    const drawing::Outline line = picture.line();
    // The tag does not say which of the two variants was given, so either will do; fill and width
    // must both match.
    return std::ranges::any_of(std::array{true, false}, [&](bool isOnDark) {
        const drawing::Outline edge = thinEdge(isOnDark);
        return line.fill() == edge.fill() && line.width() == edge.width();
    });
}

// Whole rectangles of some size that stand free on the page, and on no card.
std::vector<Shape*> framelessPictures(_Slide& slide)
{
    constexpr double smallest = 0.04; // of the page
    // The margin leaves room for the pixels compared outside. At half scale a frame 4 points in
    // starts at pixel 2, its inner edge lies at 4 and the outer pixel at 0, just on the page.
    const QRectF page = QRectF({}, slide.size()).adjusted(4, 4, -4, -4);
    std::vector<Shape*> pictures;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const QRectF frame = shape.frame();
        const drawing::PictureAtomPtr picture = leaf->isPicture() ? leaf->picture().blip().blipAtom() : nullptr;
        // A picture with our thin edge still counts as frameless, so that keep can judge its group
        // and renew the line for a new ground. The small copy is made last, for those that pass
        // all else.
        if (picture && isShown(shape) && !shape.fill() && (!leaf->outline().isVisible() || hasThinEdge(shape)) &&
            shape.rotation() == 0 && page.contains(frame) &&
            frame.width() * frame.height() > smallest * page.width() * page.height() &&
            !isSeeThrough(smallCopyOf(*picture)))
            pictures.push_back(&shape);
    }
    return pictures;
}

constexpr int visible = 10; // of 255

// In the dark the eye tells less apart.
bool isToldFrom(QRgb one, QRgb other)
{
    constexpr float seen = 1.2f;
    // The contrast ratio has a say only if both colours are dark; otherwise the plain difference
    // decides.
    return differenceBetween(one, other) > visible &&
           !(isDarkColor(one) && isDarkColor(other) && drawing::contrast(one, other) < seen);
}

struct Side {
    QRect pixels;    // one row or column of the picture
    QPoint outwards; // to the next one
};

std::array<Side, 4> sidesOf(const QRect& picture)
{
    // Top, bottom, left, right: SeenEdge::sides is filled in this order and hasSunk reads it by
    // the same index. Each corner pixel belongs to two sides.
    return {{{{picture.topLeft(), picture.topRight()}, {0, -1}},
             {{picture.bottomLeft(), picture.bottomRight()}, {0, 1}},
             {{picture.topLeft(), picture.bottomLeft()}, {-1, 0}},
             {{picture.topRight(), picture.bottomRight()}, {1, 0}}}};
}

template<class Visit>
void forEachPixel(const QRect& area, Visit visit)
{
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x)
            visit(QPoint(x, y));
}

class PaintedPicture
{
public:
    PaintedPicture(const QImage& page, const QRectF& frame, const QSizeF& size);
    PictureEdges::SeenEdge seenEdge() const;
    bool hasSunk(const PictureEdges::SeenEdge& former) const;

private:
    static constexpr int away = 2; // pixels from its frame, on both sides
    bool fades(const Side& side) const;

    // Only a reference, so the painted image must outlive this object.
    const QImage& m_page;
    QRect m_inside;
};

PaintedPicture::PaintedPicture(const QImage& page, const QRectF& frame, const QSizeF& size)
    : m_page(page)
{
    const double across = page.width() / size.width(), down = page.height() / size.height();
    // From slide units to pixels, then inwards. On a page of 960 by 540 painted at 480 by 270, a
    // frame of 200 by 100 at (100, 100) becomes 100 by 50 at (50, 50), and m_inside 96 by 46 at
    // (52, 52).
    m_inside = QRectF(frame.left() * across, frame.top() * down, frame.width() * across, frame.height() * down)
                   .toRect()
                   .adjusted(away, away, -away, -away);
}

// Where its outermost pixels differ from those beside them.
PictureEdges::SeenEdge PaintedPicture::seenEdge() const
{
    PictureEdges::SeenEdge edge;
    int count = 0, seen = 0;
    for (auto share = edge.sides.begin(); const Side& side : sidesOf(m_inside)) {
        int ofSide = 0, seenOfSide = 0;
        forEachPixel(side.pixels, [&](const QPoint& inside) {
            // Two pixels back to the frame and two beyond it, so blended pixels on the frame
            // itself are not compared.
            const QPoint outside = inside + 2 * away * side.outwards;
            if (!m_page.rect().contains(inside) || !m_page.rect().contains(outside))
                return;
            ++ofSide;
            seenOfSide += isToldFrom(m_page.pixel(inside), m_page.pixel(outside));
        });
        *share++ = ofSide > 0 ? double(seenOfSide) / ofSide : 1;
        count += ofSide;
        seen += seenOfSide;
    }
    // Counted over all pixels, so long sides weigh more than short ones. With nothing to compare
    // the edge counts as fully seen, and hasSunk will not report it.
    edge.whole = count > 0 ? double(seen) / count : 1;
    return edge;
}

// Into the page, as snow or a white sky does. A thing on white has an edge of its own there.
bool PaintedPicture::fades(const Side& side) const
{
    constexpr int sharp = 30; // of 255, from one pixel to the next
    int soft = 0, count = 0;
    forEachPixel(side.pixels, [&](const QPoint& first) {
        ++count;
        // Walks inwards from the side to the first pixel that differs visibly from the start, and
        // judges the last step alone: a jump of 80 at once is a hard edge, a slow drift is soft. A
        // line that never differs adds nothing to soft.
        for (QPoint at = first, next = at - side.outwards; m_inside.contains(next); at = next, next -= side.outwards)
            if (differenceBetween(m_page.pixel(next), m_page.pixel(first)) > visible) {
                soft += differenceBetween(m_page.pixel(next), m_page.pixel(at)) < sharp;
                return;
            }
    });
    // More than half must be soft: 49 of 96 pixels.
    return soft > count / 2;
}

bool PaintedPicture::hasSunk(const PictureEdges::SeenEdge& former) const
{
    constexpr double most = 0.4; // of what was seen: a screenshot may have a dark bar at its top
    constexpr double nearlyAll = 0.9, nearlyNone = 0.1;
    const PictureEdges::SeenEdge now = seenEdge();
    // An edge seen along 0.9 of its length before has sunk at 0.36 or less.
    if (now.whole <= most * former.whole)
        return true;
    const std::array<Side, 4> sides = sidesOf(m_inside);
    // A side that vanished is not enough by itself: the picture must also fade there, or a thing
    // on a plain ground of the page's colour would get a line.
    for (size_t side = 0; side < sides.size(); ++side) // one is enough to look cut off there
        if (former.sides[side] >= nearlyAll && now.sides[side] <= nearlyNone && fades(sides[side]))
            return true;
    return false;
}

// By words or lines, as the labels of its parts: a line around it would run through them. An arrow came in over the
// picture's edge before, too. A caption that begins right at its foot has some air above its letters.
bool isCrossed(const Shape* picture)
{
    constexpr double air = 2; // points
    const QRectF frame = picture->frame();
    return std::ranges::any_of(
        collectSlideShapes(picture->page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            Shape& other = leaf->api();
            // Filled shapes cover the line where they lie, and other pictures are no labels, so
            // neither counts as crossing.
            if (&other == picture || !isShown(other) || leaf->isPicture() || other.fill() || isArrow(other))
                return false;
            // If the picture ends at 300 and the words begin at 299, the air moves their top to
            // 301 and they no longer touch.
            const QRectF place =
                leaf->hasText() ? shapeWordBounds(other).adjusted(0, air, 0, 0) : thickened(seenFrame(other));
            // Only what lies partly inside and partly outside crosses the edge; a label wholly
            // within the picture or a frame wholly around it does not.
            return place.intersects(frame) && !frame.contains(place) && !place.contains(frame);
        });
}

// Equal ones in a row or a column, or the same one.
bool areSideBySide(const Shape& one, const Shape& other)
{
    constexpr double alike = 0.05; // of their height
    const QRectF first = one.frame(), second = other.frame();
    // The tolerance comes from the first picture: 10 points at a height of 200. Near that limit,
    // swapping the two can change the answer.
    const double most = alike * first.height();
    return std::min(std::abs(first.top() - second.top()), std::abs(first.left() - second.left())) <= most &&
           std::abs(first.height() - second.height()) <= most && std::abs(first.width() - second.width()) <= most;
}

// A line around a single screenshot of three, or around all but one, would say something.
std::vector<Shape*> allBeside(Shape* picture, const std::vector<Shape*>& pictures)
{
    std::vector<Shape*> all{picture};
    // The list grows while it is walked, so neighbours of neighbours join as well: if A is beside
    // B and B beside C, all three are one group. An index stays valid when push_back moves the
    // elements.
    for (size_t known = 0; known < all.size(); ++known)
        for (Shape* other : pictures)
            if (std::ranges::find(all, other) == all.end() && areSideBySide(*all[known], *other))
                all.push_back(other);
    return all;
}

QImage paint(_Slide& slide)
{
    constexpr double scale = 0.5;
    // Without texts, so that letters near an edge are not taken for a difference between picture
    // and page.
    return drawing::paintSlide(slide, (slide.size() * scale).toSize(), {.paintsText = false});
}

// With how far their line stands out from the page.
std::vector<std::pair<Shape*, float>> framedPictures(_Slide& slide)
{
    constexpr int thick = 25400; // EMU
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::vector<std::pair<Shape*, float>> pictures;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const drawing::Outline line = leaf->isPicture() && isShown(shape) ? shape.line() : drawing::Outline();
        if (!line.isVisible() || line.width() < thick || line.fill()->kind() != drawing::FillType::Solid)
            continue;
        // Pictures for which no single ground colour is found are left out, as there is nothing to
        // measure the line against.
        if (const std::optional<QColor> ground = page.behind(shape.frame()))
            pictures.emplace_back(&shape, drawing::contrast(line.fill()->color().toRgb(theme), ground->rgb()));
    }
    return pictures;
}

HRESULT frameInColorOfTexts(Shape& picture)
{
    // Made before the line changes and noted only if setLine succeeded.
    const OwnColors own(picture);
    drawing::Outline line = picture.line();
    line.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Text1)));
    const HRESULT code = picture.setLine(line);
    return failed(code) ? code : own.note();
}

} // namespace

PictureEdges::PictureEdges(_Slide& slide)
{
    for (const auto& [picture, contrast] : framedPictures(slide))
        if (contrast >= drawing::visibleContrast)
            m_framed.insert(picture->id());
    constexpr double least = 0.35;
    const std::vector<Shape*> pictures = framelessPictures(slide);
    const QImage page = pictures.empty() ? QImage() : paint(slide);
    // Pictures with a weak edge, 0.35 or less, are not remembered. They cannot count as sunk
    // later, though they may still get a line along with their group.
    for (Shape* picture : pictures)
        if (const SeenEdge edge =
                hasThinEdge(*picture) ? SeenEdge() : PaintedPicture(page, picture->frame(), slide.size()).seenEdge();
            edge.whole > least)
            m_seen.insert(picture->id(), edge);
}

void PictureEdges::keep(_Slide& slide) const
{
    constexpr float lost = 1.5f;
    if (!m_framed.isEmpty())
        for (const auto& [picture, contrast] : framedPictures(slide))
            if (m_framed.contains(picture->id()) && contrast < lost)
                frameInColorOfTexts(*picture);
    if (m_seen.isEmpty())
        return;
    const std::vector<Shape*> pictures = framelessPictures(slide);
    const QImage page = pictures.empty() ? QImage() : paint(slide);
    std::vector<Shape*> sunk;
    // The sunk ones are all found from one painting before the first line is given, so new lines
    // cannot sway the verdict on other pictures.
    std::ranges::copy_if(pictures, std::back_inserter(sunk), [&](Shape* picture) {
        const auto former = m_seen.constFind(picture->id());
        return former != m_seen.constEnd() && PaintedPicture(page, picture->frame(), slide.size()).hasSunk(*former);
    });
    for (Shape* picture : pictures) {
        // One sunk picture brings the line to its whole group, and one crossed picture keeps it
        // from the whole group, so equals in a row look alike.
        const std::vector<Shape*> all = allBeside(picture, pictures);
        const bool isOneOfThem = std::ranges::find_first_of(all, sunk) != all.end();
        if (!isOneOfThem || std::ranges::any_of(all, isCrossed))
            continue;
        const QRgb ground = drawing::Color(drawing::Color::Background1).toRgb(slide.themeAgent().interpreter());
        // Judged by the background colour as it is now: a grey below 128 asks for the lighter
        // line.
        giveThinEdge(*picture, qGray(ground) < 128);
    }
}

void PictureEdges::takeAway(_Slide& slide)
{
    drawing::Outline none;
    none.setFill(drawing::Fill(drawing::FillType::None));
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        // The line goes before the tag, because hasThinEdge needs the tag. A line that somebody
        // set since stays, but its tag is removed too.
        if (hasThinEdge(shape))
            shape.setLine(none);
        shape.tags().remove(edgeTag);
    }
}
