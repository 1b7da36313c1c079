/*
 * Sorts what a slide shows near a set of ornaments and tells whether a figure made of these would
 * be in its way. The constructor paints each leaf onto sheets for drawings, logos, words, art cut
 * by the page and dots. Then disturbs paints the figure on a sheet of its own and counts how many
 * of its pixels the others cover, and isFreeOf does so for a figure that is moved. Sheets count in
 * pixels and frames in points, with pointsPerPixel between them.
 */
#include "zenpando/theme/template/slide/own_content.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/logo_boards.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

// Overlaps up to this many pixels are let pass, both as nearness in disturbs and as free room in
// isFreeOf.
constexpr int fewestPixels = 4;
constexpr int touching = 2, close = 4; // pixels
constexpr int besideDots = 12;         // pixels; others seem to go on with their pattern
constexpr double lineReach = 1;        // point; lines have no width

bool isLarge(const QRectF& drawing, const QSizeF& page)
{
    constexpr double least = 0.05; // of the page
    return drawing.width() * drawing.height() >= least * page.width() * page.height();
}

QRectF widened(const QRectF& frame, double reach)
{
    return frame.adjusted(-reach, -reach, reach, reach);
}

bool isNearAny(const QRectF& frame, const Ornaments& ornaments, double reach)
{
    // Qt finds no intersection with a rectangle that has no width or height, so callers that must
    // catch lines pass frames widened by lineReach.
    return std::ranges::any_of(ornaments,
                               [&](const Ornament& one) { return widened(one.frame, reach).intersects(frame); });
}

double pointsPerPixel(_Slide& slide)
{
    return slide.size().width() / PaintedSheet::width;
}

// A dark page clears the white around a logo later. One that needs paper there has it when ornaments are looked at
// again.
QRectF inkedFrame(Shape& logo, _Slide& slide)
{
    const QRectF frame = seenFrame(logo);
    if (!logo.drawing().isPicture() || !theme_color::canHaveRim(logo) || !isDarkColor(pageColorOf(slide)))
        return frame;
    const QImage alone = theme_color::paintAlone(logo);
    // A see-through picture already shows its ink alone; from others the white has to be taken off
    // first. If that leaves no image, the whole frame counts.
    const QImage ink = isSeeThrough(alone) ? alone : theme_color::inkOnWhite(alone);
    return ink.isNull() ? frame : theme_color::paintedFrame(logo, theme_color::paintedPart(ink));
}

// The white around other logos is taken for the page, which shows no end of what goes on behind it.
bool isBoardInCorner(const Shape& logo)
{
    return fillsCorner(logo) && theme_color::inkOnWhite(theme_color::paintAlone(logo)).isNull();
}

} // namespace

// On a page of 960 by 540 this takes more than 720 across or more than 405 down, so a sheet over
// the whole page counts as well.
bool isAlongSide(const QRectF& frame, const QSizeF& page)
{
    constexpr double most = 0.75;
    return frame.width() > most * page.width() || frame.height() > most * page.height();
}

bool isOneOf(const Shape& shape, const Ornaments& ornaments)
{
    // A leaf inside a group is looked up by its outermost shape, and shapes are compared by
    // address.
    return std::ranges::find(ornaments, &getTopLevelShape(&shape.drawing())->api(), &Ornament::shape) !=
           ornaments.end();
}

QRectF frameOf(const Ornaments& figure)
{
    QRectF frame;
    for (const Ornament& one : figure)
        frame |= one.frame;
    return frame;
}

OwnContent::OwnContent(_Slide& slide, const Ornaments& ornaments)
    : m_slide(slide)
    , m_drawings(slide.size())
    , m_largeDrawings(slide.size())
    , m_logos(slide.size())
    , m_words(slide.size())
    , m_artAtEdges(slide.size())
    , m_dots(slide.size())
{
    addDots(ornaments);
    // No question in disturbs reaches further than besideDots, so leaves beyond that can't change
    // its answer.
    const double near = besideDots * pointsPerPixel(slide) + lineReach;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const QRectF frame = widened(seenFrame(shape), lineReach);
        if (isShown(shape) && !isOneOf(shape, ornaments) && isNearAny(frame, ornaments, near) &&
            !(isLogo(shape) && isBoardInCorner(shape)))
            add(*leaf, frame, ornaments);
    }
}

void OwnContent::addDots(const Ornaments& ornaments)
{
    constexpr int largest = 6, many = 12; // pixels; of a pattern
    const double pixel = pointsPerPixel(m_slide);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(m_slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const QRectF frame = seenFrame(shape);
        // Small shapes count wherever they are, as a pattern can spread over the slide; larger
        // ones only near an ornament. Ornaments themselves are left out, or a dot would be near
        // itself.
        if (isShown(shape) && !isOneOf(shape, ornaments) &&
            (std::max(frame.width(), frame.height()) <= largest * pixel ||
             isNearAny(frame, ornaments, besideDots * pixel)))
            m_dots.add(shape, m_slide);
    }
    m_hasPattern = m_dots.keepPattern(largest) >= many;
}

void OwnContent::add(const drawing::AbstractShape& leaf, const QRectF& frame, const Ornaments& ornaments)
{
    Shape& shape = leaf.api();
    // One leaf within reach clears this, and disturbs then has to look at the sheets.
    m_isBeside = false;
    if (isLogo(shape) && isCutByPage(shape)) {
        m_artAtEdges.add(shape, m_slide);
        return;
    }
    if (leaf.hasText())
        addWords(leaf, ornaments);
    if (shape.table()) // dots between its lines would look like a part of it
        m_words.add(frame);
    if (isLogo(shape) || theme_color::isPartOfLogo(shape) || !logosOnBoard(shape).empty()) {
        // A board that carries logos is kept as a logo too. The sheet and m_logoPlaces get the
        // same widened frame, on which onlyStandsOn relies.
        const QRectF ink = widened(inkedFrame(shape, m_slide), lineReach);
        m_logos.add(ink);
        m_logoPlaces.push_back(ink);
        return;
    }
    // Something that lies wholly on an ornament, as on a card, isn't disturbed by it.
    if (std::ranges::any_of(ornaments,
                            [&](const Ornament& one) { return one.frame.contains(frame) && isCard(one, frame); }))
        return;
    m_drawings.add(shape, m_slide);
    if (isLarge(frame, m_slide.size()) && !isAlongSide(frame, m_slide.size()))
        m_largeDrawings.add(shape, m_slide);
}

bool OwnContent::disturbs(const Ornaments& figure) const
{
    constexpr double least = 0.03, largestAtRim = 0.03; // of the figure, of the page
    constexpr double scrap = 6;                         // pixels; a dot that looks out from behind a photo
    constexpr double thick = 8;                         // points
    constexpr double largestStop = 16;                  // points
    constexpr int longSide = 60;                        // pixels; a photo seems to have slipped to the bar
    if (m_isBeside && !m_hasPattern)
        return false;
    const PaintedSheet alone = sheetOf(figure);
    const auto [all, covered] = alone.coveredBy(m_drawings);
    // Goes by size and not by place: the figure paints less than 3% of the page.
    const bool isAtRim = all < largestAtRim * alone.pixelCount();
    const bool isStripe = // above which logos stand
        std::ranges::any_of(figure, [&](const Ornament& one) { return isStripeAtEdge(one.frame, m_slide.size()); });
    const bool isLine = std::ranges::any_of(figure, [&](const Ornament& one) {
        return isAlongSide(one.frame, m_slide.size()) && std::min(one.frame.width(), one.frame.height()) < thick;
    });
    const bool isDot = isAtRim && !isStripe && !isLine;
    const bool isFullStop =
        isDot && std::ranges::all_of(figure, [](const Ornament& one) { // or a colon, behind words
            return one.frame.width() <= largestStop && std::abs(one.frame.width() - one.frame.height()) < 1;
        });
    const auto isNear = [&](const PaintedSheet& things, int reach) {
        return alone.coveredBy(things, reach).second > fewestPixels;
    };
    if (isDot && m_hasPattern && isNear(m_dots, besideDots))
        return true;
    // A dot has to keep off cut art and logos in any case, but off drawings only while more than 6
    // of its pixels show. One that a photo hides does no harm.
    if (isDot &&
        (isNear(m_artAtEdges, close) || isNear(m_logos, close) || (all - covered > scrap && isNear(m_drawings, close))))
        return true;
    if ((isStripe || isLine) && all - covered > scrap && alone.coveredBy(m_largeDrawings).second > 0)
        return true;
    // Drawings matter only while enough of the figure shows: 3 pixels of 100, but no more than 6
    // of 1000. Then they must cover over 3% of it, or run along a stripe or line for more than 60
    // pixels. Logos count unless they merely stand on a stripe. Words count only against small
    // figures that drawings hardly cover.
    return (all - covered > std::min(least * all, scrap) &&
            (alone.coveredBy(m_drawings, touching).second > least * all ||
             ((isStripe || isLine) && alone.lengthBeside(m_drawings, close) > longSide))) ||
           (isNear(m_logos, isAtRim && !isStripe ? touching : 0) && !(isStripe && onlyStandsOn(frameOf(figure)))) ||
           (isAtRim && covered < least * all && isNear(m_words, isFullStop ? besideDots : 0));
}

// As on the ground.
bool OwnContent::onlyStandsOn(const QRectF& stripe) const
{
    constexpr double deepest = 2 + lineReach; // points
    // The smaller side of the overlap is its depth, for stripes at any edge. A logo 1 point deep
    // measures 2 here, since its frame was widened, and passes; one 8 deep measures 9.
    const QRectF common = logosIn(stripe) & stripe;
    return std::min(common.width(), common.height()) < deepest;
}

QRectF OwnContent::logosIn(const QRectF& place) const
{
    QRectF all;
    for (const QRectF& logo : m_logoPlaces)
        if (logo.intersects(place))
            all |= logo;
    return all;
}

bool OwnContent::isFreeOf(const Ornaments& figure, const QTransform& change) const
{
    constexpr int air = 3; // pixels
    const PaintedSheet changed = sheetOf(figure, change);
    // Words need no air here, as addWords has already put a gap around them.
    return changed.coveredBy(m_drawings, air).second <= fewestPixels &&
           changed.coveredBy(m_logos, air).second <= fewestPixels && changed.coveredBy(m_words).second <= fewestPixels;
}

PaintedSheet OwnContent::sheetOf(const Ornaments& figure, const QTransform& change) const
{
    PaintedSheet alone(m_slide.size());
    // Paints the shapes and not their frames, so the inside of a ring stays empty.
    for (const Ornament& one : figure)
        alone.add(*one.shape, m_slide, change);
    return alone;
}

// A wide ring has nothing behind most of what it encloses, and a photo may cut discs that lie on each other.
bool OwnContent::isCard(const Ornament& ornament, const QRectF& place) const
{
    constexpr double most = 0.8;
    PaintedSheet area(m_slide.size()), painted(m_slide.size());
    area.add(place);
    painted.add(*ornament.shape, m_slide);
    // Here the place is what gets covered: the ornament has to lie behind more than 80% of it, and
    // evenly.
    const auto [all, covered] = area.coveredBy(painted);
    return covered > most * all && painted.isEvenAlong(place);
}

void OwnContent::addWords(const drawing::AbstractShape& leaf, const Ornaments& ornaments)
{
    constexpr double above = 0.25, below = 0.2; // of a line, around its letters
    constexpr double gap = 7;                   // points; less looks like touching
    for (QRectF words : seenLines(leaf)) {
        // A line from 100 to 140 becomes 103 to 139: a quarter off the top and a fifth off the
        // bottom, then 7 points added all around.
        words.adjust(-gap, above * words.height() - gap, gap, gap - below * words.height());
        // Words that fit wholly inside an ornament's frame, gap included, stand on it and don't
        // count against it.
        if (std::ranges::none_of(ornaments, [&](const Ornament& one) { return one.frame.contains(words); }))
            m_words.add(words);
    }
}

} // namespace theme_template
