/*
 * Puts a logo back in line with the title when a new look has moved the title away from it. The
 * heading of the former and of the present slide is measured first, then pictures on the two are
 * matched by their content. A logo that was lined up before and isn't now is tried at two places,
 * and moves only if one of them is free.
 */
#include "zenpando/beautify/apply/memory/logo_by_title.h"

#include "zenpando/beautify/apply/memory/cover_words.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Heading {
    QRectF title;
    QRectF words; // with all others
    bool isCentred = false;
};

std::optional<Heading> headingOf(_Slide& slide)
{
    std::optional<Heading> heading;
    QRectF words;
    // The first title found sets the alignment, while the words of the other texts only widen the
    // common bounds. Without a title there is no heading, and the caller leaves the slide alone.
    for (const Shape* text : textsOfCover(slide)) {
        const QRectF place = shapeWordBounds(*text);
        words |= place;
        if (text->isTitle() && !heading)
            heading = {place, {}, text->textFrame().textRange().paragraphFormat().alignment() == AlignCenter};
    }
    if (heading)
        heading->words = words;
    return heading;
}

bool isInLine(const QRectF& logo, const Heading& heading)
{
    constexpr double near = 12; // points
    return heading.isCentred ? std::abs(logo.center().x() - heading.title.center().x()) < near
                             : std::abs(logo.left() - heading.title.left()) < near;
}

bool standsApart(const QRectF& logo, const QRectF& words)
{
    // Only the height counts: a logo beside the words is not apart from them, however far to the
    // side it is.
    return logo.bottom() <= words.top() || logo.top() >= words.bottom();
}

// Of a picture of the user's, in the colours that it had first.
QByteArray nameOf(const Shape& shape)
{
    return shape.drawing().isPicture() && !shape.isPlaceholder() && isShown(shape)
               ? digestOfOriginal(shape.drawing().picture().blip().blipAtom())
               : QByteArray();
}

// On a panel or beside it, but not across its edge.
bool isFree(const QRectF& place, const Shape& logo, _Slide& slide)
{
    constexpr double margin = 0.03; // of the page's height
    const double rim = margin * slide.size().height();
    const auto isCrossed = [&](const QRectF& one) { return one.intersects(place) && !one.contains(place); };
    // On a page 540 points high the rim is 16.2 points on all four sides.
    if (!QRectF({}, slide.size()).adjusted(rim, rim, -rim, -rim).contains(place))
        return false;
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            // Placeholders of the layout and master don't show on the slide, and an empty one on
            // the slide has nothing to collide with.
            if (&shape == &logo || !isShown(shape) || (shape.isPlaceholder() && (page != &slide || !leaf->hasText())))
                continue;
            // Text blocks the place only where its words are, not with its whole frame. Other
            // shapes may lie around the place, as a panel does, but one that it overlaps in part,
            // or that is smaller and inside it, blocks it.
            if (leaf->hasText() ? shapeWordBounds(shape).intersects(place)
                                : std::ranges::any_of(placesOnPage(shape), isCrossed))
                return false;
        }
    return true;
}

} // namespace

void keepLogoByTitle(_Slide& former, _Slide& now)
{
    constexpr double largest = 0.15, leastGap = 10, mostGap = 36; // of the page; points
    const std::optional<Heading> before = headingOf(former), heading = headingOf(now);
    if (!before || !heading)
        return;
    const std::vector<Shape*> known = former.shapes().range().shapes();
    for (Shape* logo : now.shapes().range()) {
        const QByteArray name = nameOf(*logo);
        const auto same = std::ranges::find_if(known, [&](const Shape* one) { return nameOf(*one) == name; });
        const QRectF place = logo->frame(), old = same == known.end() ? QRectF() : (*same)->frame();
        // Shapes without a name would match one another, so they are ruled out here; a logo that
        // the former slide lacks has an empty old frame. At 15 percent of a page of 960 by 540,
        // anything above 77760 square points is too large for a logo.
        if (name.isEmpty() || old.isEmpty() || old.width() * old.height() > largest * former.size().width() * former.size().height() ||
            !isInLine(old, *before) || !standsApart(old, before->words) || isInLine(place, *heading))
            continue;
        QRectF inLine = place;
        inLine.moveLeft(heading->isCentred ? heading->title.center().x() - place.width() / 2 : heading->title.left());
        // A logo that stood above the words keeps its distance within limits: a gap of 50 becomes
        // 36 and one of 4 becomes 10. One that stood below them keeps its present height and only
        // moves sideways.
        if (old.bottom() <= before->words.top())
            inLine.moveBottom(heading->words.top() -
                              std::clamp(before->words.top() - old.bottom(), leastGap, mostGap));
        QRectF beside = place;
        beside.moveCenter({place.center().x(), heading->words.center().y()});
        // In line with the title is tried first, then level with the middle of the words at its
        // present distance from the side. If neither is free the logo stays where it is.
        for (const QRectF& one : {inLine, beside})
            if (isFree(one, *logo, now)) {
                logo->setFrame(one);
                break;
            }
    }
}
