/*
 * Finds the marks drawn on a slide's pictures: rings, red signs, numbers, and pointers with their
 * notes. For each picture the constructor first sorts things into these kinds and gathers their
 * colours, then takes in other small things on it in the same colours; a last pass adds lookalikes
 * elsewhere on the slide. What is found is kept as pointers into the caller's vector and compared
 * by address. So that vector must outlive the object unchanged, and questions must be asked with
 * its own elements, not with copies.
 */
#include "zenpando/beautify/apply/memory/picture_marks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/art_pictures.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

namespace
{

// Not the frame of the whole picture; it may go round a row or a column.
bool isRing(const Thing& thing, const QRectF& picture)
{
    // Being clearly smaller in one direction is enough. On a picture of 400 by 300 a frame of 400
    // by 60 is a ring, but one of 380 by 290 isn't, as it exceeds both 360 and 270.
    constexpr double most = 0.9;
    return !thing.isOfTable() && !thing.fill && thing.words.empty() && thing.line && isColored(thing.line->color) &&
           picture.contains(thing.frame) &&
           (thing.frame.width() <= most * picture.width() || thing.frame.height() <= most * picture.height());
}

bool isNoteIn(QRgb color, const Thing& thing)
{
    // One run in the colour is enough, and it has to be exactly the same, unlike in isPickedIn.
    return !thing.isOfTable() &&
           std::ranges::any_of(thing.words, [&](const TextRun& run) { return colored::pickedColorOf(run) == color; });
}

// An arrow from the notes beside it, which have its colour. A pale one was made for a dark page.
bool isPointer(const Thing& thing, const QRectF& picture, const std::vector<Thing>& things)
{
    // It has to touch the picture and also lead out of it. Its notes are found by their colour
    // alone, wherever they stand on the slide; without any such words a line is no pointer. On a
    // picture of 380 by 230 it must stay below 304 in width and 184 in height.
    constexpr double reach = 1, most = 0.8; // a line has no height; the frame of a picture reaches around it
    return !thing.isOfTable() && !thing.ground && thing.words.empty() && thing.line && thing.line->isPicked &&
           isColored(thing.line->color) &&
           drawing::contrast(thing.line->color, 0xFFFFFFFF) >= drawing::visibleContrast &&
           picture.intersects(thing.frame.adjusted(-reach, -reach, reach, reach)) && !picture.contains(thing.frame) &&
           thing.frame.width() < most * picture.width() && thing.frame.height() < most * picture.height() &&
           std::ranges::any_of(things, [&](const Thing& note) { return isNoteIn(thing.line->color, note); });
}

bool isSmallOn(const QRectF& picture, const Thing& thing)
{
    // Touching is enough here, so the thing may stick out; callers that need more ask for the
    // centre or the whole frame themselves.
    constexpr double small = 0.5, reach = 1; // a line has no height
    return !thing.isOfTable() && thing.frame.width() <= small * picture.width() &&
           thing.frame.height() <= small * picture.height() &&
           picture.intersects(thing.frame.adjusted(-reach, -reach, reach, reach));
}

bool isRedSign(const Thing& thing, const QRectF& picture)
{
    // A sign may hang over the edge as long as its centre is on the picture. Words other than a
    // figure make it a label, which is left out.
    return thing.fill && !thing.fill->isOfPage && colored::toneOf(thing.fill->color) == colored::Tone::Red &&
           isSmallOn(picture, thing) && picture.contains(thing.frame.center()) &&
           (thing.words.empty() || colored::isFigure(thing.text));
}

// On a map, beside dots in other colours.
bool isNumber(const Thing& thing, const QRectF& picture)
{
    return thing.fill && thing.fill->isPicked && isColored(thing.fill->color) && colored::isFigure(thing.text) &&
           isSmallOn(picture, thing) && picture.contains(thing.frame);
}

bool isPickedIn(QRgb color, const Thing& thing)
{
    // The line counts only where there is no fill: a box with a red line and a blue fill is blue
    // here.
    const std::optional<colored::Paint>& paint = thing.fill ? thing.fill : thing.line;
    return paint && !paint->isOfPage && differenceBetween(paint->color, color) <= colored::same;
}

} // namespace

PictureMarks::PictureMarks(const std::vector<Thing>& things, const colored::Dress& dress, _Slide& slide)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!leaf->isPicture())
            continue;
        const QRectF picture = leaf->api().frame();
        // Gathered anew for each picture, so that a ring's colour on one doesn't turn things on
        // another into marks.
        std::vector<QRgb> colors;
        for (const Thing& thing : things)
            if (isRing(thing, picture)) {
                m_colors.push_back(thing.line->color);
                colors.push_back(thing.line->color);
            } else if (isRedSign(thing, picture) && !dress.has(thing.fill->color) &&
                       (thing.fill->isPicked || !theme_color::isAlongEdge(leaf->api()))) { // badges on a page's art
                colors.push_back(thing.fill->color);
            } else if (isNumber(thing, picture) && !dress.has(thing.fill->color) &&
                       !theme_color::isAlongEdge(leaf->api())) {
                colors.push_back(thing.fill->color);
            } else if (isPointer(thing, picture, things)) {
                m_colors.push_back(thing.line->color);
                // Pointers and notes are stored at once, because they may lie outside the picture
                // or be too large for isSmallOn. Rings, signs and numbers only leave their colours
                // here and are picked up by the loop below.
                m_found.push_back(&thing);
                for (const Thing& note : things)
                    if (isNoteIn(thing.line->color, note))
                        m_found.push_back(&note);
            }
        // Needs a loop of its own, since a mark may come before the one that gives its colour. On
        // overlapping pictures a thing can be stored twice, which makes no difference to isOne.
        for (const Thing& thing : things)
            if (std::ranges::any_of(colors, [&](QRgb color) { return isPickedIn(color, thing); }) &&
                (isRing(thing, picture) || isSmallOn(picture, thing)))
                m_found.push_back(&thing);
    }
    // The same numbers stand beside the words about them.
    const std::vector<const Thing*> marks = m_found;
    // Compares with a copy of the marks found so far, so that what is added here draws in nothing
    // further. A mark with text asks for the same text: beside a "3" on the picture, another "3"
    // in its colour is taken, but not a "4".
    for (const Thing& thing : things)
        if (!isOne(thing) && !thing.isOfTable() && thing.fill && std::ranges::any_of(marks, [&](const Thing* mark) {
                return mark->fill && isPickedIn(mark->fill->color, thing) &&
                       (mark->text.isEmpty() ? thing.isLike(*mark) : thing.text == mark->text);
            }))
            m_found.push_back(&thing);
}

bool PictureMarks::isOne(const Thing& thing) const
{
    return std::ranges::find(m_found, &thing) != m_found.end();
}

bool PictureMarks::isFramedNote(const Thing& thing) const
{
    // The frame and at least one run must have exactly the same colour, and the thing must have
    // been found as a mark before.
    return isOne(thing) && thing.ground && !thing.fill && thing.line && isNoteIn(thing.line->color, thing);
}
