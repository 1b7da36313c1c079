/*
 * Takes stock of what a slide lets people see, so that two states of it can be compared. The
 * constructor asks SeenContent for hidden and cut words, then walks the collected shapes once,
 * counting pointers and adding up how much of each photo lies below panels. The walk relies on the
 * order of the list: what comes after a photo counts as lying above it. holdAllOf is called on the
 * later state with the earlier one as its argument, and the two can't be swapped.
 */
#include "zenpando/beautify/apply/layout/shown_things.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A veil covers nothing.
bool covers(const drawing::AbstractShape& shape)
{
    // A fill that is exactly half transparent is a veil already. Pictures don't count as covering,
    // so a photo partly below another photo has no covered share from it.
    constexpr float half = 0.5f;
    const FillFormat fill = shape.api().fillFormat();
    return !shape.isPicture() && isShown(shape.api()) && fill.visible() == TriTrue && fill.transparency() < half;
}

// Paper and other plain grounds show nothing that a panel could hide.
bool showsThings(const drawing::PictureAtom& photo)
{
    const QImage copy = smallCopyOf(photo);
    std::vector<QRgb> colors;
    for (int y = 0; y < copy.height(); ++y)
        for (int x = 0; x < copy.width(); ++x)
            colors.push_back(copy.pixel(x, y));
    return spreadOfLights(colors) > unrestDifference;
}

// The iterator has to point just behind the photo's own shape. One shape can take several places
// on the page, and all of them go into a single call, so that the share is worked out from the
// panels together and not added up panel by panel.
double coveredShareOf(const QRectF& photo, const DrawingShapes& shapes, DrawingShapes::const_iterator above)
{
    QVector<QRectF> panels;
    for (; above != shapes.end(); ++above)
        if (covers(**above))
            for (const QRectF& place : placesOnPage((*above)->api()))
                panels.append(place);
    return coveredShare(photo, panels);
}

// Lines below a headline or between columns end beside nothing, or along one thing.
bool joinsTwo(const drawing::AbstractShape& line, const DrawingShapes& shapes)
{
    constexpr double reach = 6; // points
    if (line.api().type() != ShapeType::Line)
        return false;
    const QRectF frame = line.api().frame();
    // The frame only gives a box, and the flips tell which diagonal the line takes: one flip alone
    // runs from bottom left to top right, none or both from top left to bottom right. Which end is
    // the start doesn't matter, as both need a neighbour.
    const bool rises = line.isFlippedHorizontally() != line.isFlippedVertically();
    const QPointF start = rises ? frame.bottomLeft() : frame.topLeft();
    const QPointF end = rises ? frame.topRight() : frame.bottomRight();
    const drawing::AbstractShape* atStart = nullptr;
    const drawing::AbstractShape* atEnd = nullptr;
    for (const drawing::AbstractShape* other : shapes) {
        if (!other->hasText() && !other->isPicture())
            continue;
        const QRectF place = seenFrame(other->api()).adjusted(-reach, -reach, reach, reach);
        const bool holdsBoth = place.contains(start) && place.contains(end);
        if (holdsBoth && other->isPicture()) // on which both things stand
            continue;
        // A text that holds both ends settles it at once, whatever else is near. So the two things
        // found below can't be the same shape.
        if (holdsBoth)
            return false;
        atStart = place.contains(start) ? other : atStart;
        atEnd = place.contains(end) ? other : atEnd;
    }
    return atStart && atEnd;
}

// Around what matters there.
bool isRingOnPicture(const drawing::AbstractShape& shape, const DrawingShapes& shapes)
{
    constexpr double largest = 0.5; // else it is the picture's frame
    const Shape& api = shape.api();
    if (shape.hasText() || shape.isPicture() || api.type() == ShapeType::Line || !api.line().isVisible() ||
        api.fillFormat().visible() == TriTrue)
        return false;
    const QRectF ring = api.frame();
    return std::ranges::any_of(shapes, [&](const drawing::AbstractShape* picture) {
        // What is no picture gives an empty frame, which contains no ring. On a picture of 300 by
        // 200 a ring of 200 by 100 counts, one of 250 by 150 is over half of the area and doesn't.
        const QRectF frame = picture->isPicture() ? picture->api().frame() : QRectF();
        return frame.contains(ring) && ring.width() * ring.height() < largest * frame.width() * frame.height();
    });
}

// A template brings such things, too.
bool isPointerOfUser(const drawing::AbstractShape& shape, const DrawingShapes& shapes)
{
    return !KBeautifyShapeUnit(&shape.api()).isBeautifyUnit() &&
           (isArrow(shape.api()) || hasFormOfArrow(shape.api()) || joinsTwo(shape, shapes) ||
            isRingOnPicture(shape, shapes));
}

} // namespace

ShownThings::ShownThings(_Slide& slide)
{
    constexpr double aPart = 0.2;
    const SeenContent seen(slide);
    m_hiddenWords = seen.hiddenWords();
    m_cutWords = seen.hiddenWords(aPart);
    constexpr double smallest = 0.1; // of the slide
    const DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const QRectF page({}, slide.size());
    for (auto shape = shapes.begin(); shape != shapes.end(); ++shape) {
        const drawing::AbstractShape& one = **shape;
        m_pointers += isPointerOfUser(one, shapes);
        const drawing::PictureAtomPtr photo =
            one.isPicture() && shapeCoversSlide(*shape, smallest) ? getPictureBlipAtom(*shape) : nullptr;
        // Shares of copies add up, so two that are covered by 0.6 and 0.7 give 1.3. An uncovered
        // photo gets its entry as well, with 0, and that entry is what makes a later comparison
        // look at it. Parts beyond the page are cut off first.
        if (photo && showsThings(*photo) && !isMereOrnament(one.api()))
            m_covered[photo->digest()] += coveredShareOf(one.api().frame() & page, shapes, shape + 1);
    }
}

bool ShownThings::holdAllOf(const ShownThings& former) const
{
    constexpr double hardlyAny = 0.1;
    // Only photos of the former state are compared. One with 0.3 before may have 0.38 now, but not
    // 0.45.
    for (auto photo = former.m_covered.begin(); photo != former.m_covered.end(); ++photo)
        if (m_covered.value(photo.key()) > *photo + hardlyAny)
            return false;
    // A word that was already cut before may be hidden now without counting as a loss, so the
    // former side is the wider set of cut words.
    return (m_hiddenWords - former.m_cutWords).isEmpty() && m_pointers >= former.m_pointers;
}
