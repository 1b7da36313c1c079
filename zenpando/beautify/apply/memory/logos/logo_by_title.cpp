/*
 * Gives a logo a place by the title again after a slide has taken on another look. Both entry
 * points find the title on the new slide, then the same words on the former one, and look up where
 * each logo stood there. putLogoAboveTitle takes logos that have ended up below the title and
 * makes room by lowering the words; keepLogoByTitle leaves the words alone and tries a list of
 * places from the best to the worst. Places are plain rectangles in points, and an empty one means
 * that there is none.
 */
#include "zenpando/beautify/apply/memory/logos/logo_by_title.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QHash>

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
    QString text;
};

// Where it was typed into a plain box, it has the words that are the title now.
std::optional<Heading> headingOf(_Slide& slide, const QString& title = {})
{
    std::optional<Heading> heading;
    QRectF words;
    // Goes on after the title is found, since the words of all texts count. The first match stays
    // the heading.
    for (const Shape* text : textsOfCover(slide)) {
        const QRectF place = shapeWordBounds(*text);
        words |= place;
        const TextRange range = text->textFrame().textRange();
        if ((text->isTitle() || (!title.isEmpty() && range.text().trimmed() == title)) && !heading)
            heading = {place, {}, range.paragraphFormat().alignment() == AlignCenter, range.text().trimmed()};
    }
    // Filled in only now, when the union is complete.
    if (heading)
        heading->words = words;
    return heading;
}

bool isInLine(const QRectF& logo, const Heading& heading)
{
    // Centres are compared for a centred title, left edges for any other, as inLineWith sets them.
    constexpr double near = 12; // points
    return heading.isCentred ? std::abs(logo.center().x() - heading.title.center().x()) < near
                             : std::abs(logo.left() - heading.title.left()) < near;
}

bool standsApart(const QRectF& logo, const QRectF& words)
{
    // Only heights count: a logo beside the words doesn't stand apart, however far off it is.
    // Touching is allowed.
    return logo.bottom() <= words.top() || logo.top() >= words.bottom();
}

// Of a picture, in the colours that it had first.
QByteArray nameOf(Shape& shape)
{
    if (!shape.drawing().isPicture() || shape.isPlaceholder() || !isShown(shape))
        return {};
    // The tag has the digest in hex. Without it the digest is taken from the picture, so that a
    // tagged and an untagged copy of one logo get the same name.
    const QString source = shape.tags().value(theme_color::keptLogoTag);
    return source.isEmpty() ? digestOfOriginal(shape.drawing().picture().blip().blipAtom())
                            : QByteArray::fromHex(source.toLatin1());
}

bool isDrawnFromShapes(Shape& logo)
{
    return logo.drawing().isGroup() && isShown(logo) &&
           std::ranges::none_of(collectRangeShapes(ShapeRange({&logo}), Collect::Leaves),
                                [](const drawing::AbstractShape* leaf) { return leaf->hasText(); });
}

bool isSmall(const QRectF& logo, _Slide& slide)
{
    constexpr double largest = 0.2; // of the page
    return logo.width() * logo.height() <= largest * slide.size().width() * slide.size().height();
}

// Several in a row are art, and so is what hangs from the edge of the page.
bool standsAlone(const Shape& drawing, _Slide& slide)
{
    const QRectF frame = drawing.frame();
    // Another small picture or drawing counts as a neighbour if it shares some of the height,
    // wherever it is from left to right.
    return frame.top() > 0 && std::ranges::none_of(slide.shapes().range(), [&](Shape* other) {
               return other != &drawing && (other->drawing().isPicture() || isDrawnFromShapes(*other)) &&
                      isSmall(other->frame(), slide) && other->top() < frame.bottom() &&
                      other->frame().bottom() > frame.top();
           });
}

// Those of its layout and master come onto the slide in another look.
QRectF formerPlaceOf(Shape& logo, _Slide& former, const KeptLogos& logos)
{
    // A drawing has no digest to go by, so it must have both the id and the name of the former
    // shape.
    if (isDrawnFromShapes(logo)) {
        const Shape* same = former.shapes().findById(logo.id());
        return same && same->name() == logo.name() && standsAlone(*same, former) ? same->frame() : QRectF();
    }
    const QByteArray name = nameOf(logo);
    if (name.isEmpty())
        return {};
    // The kept places come first; the pages are searched only where these have none.
    if (const QRectF place = logos.placeOf(name); !place.isEmpty())
        return place;
    // From the slide to its layout and master, ending at a page that doesn't show the shapes of
    // the one behind it.
    for (SlideBase* page = &former; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (Shape* shape : page->shapes().range())
            if (nameOf(*shape) == name)
                return shape->frame();
    return {};
}

// No corner or edge is its place.
bool isInMiddle(const QRectF& logo, const QSizeF& page)
{
    constexpr double edgeZone = 0.22; // of each side
    // On a page of 960 by 540, the centre has to lie between about 211 and 749 across, and 119 and
    // 421 down.
    const double aside = edgeZone * page.width(), above = edgeZone * page.height();
    return QRectF({}, page).adjusted(aside, above, -aside, -above).contains(logo.center());
}

// Such as a sun, which the look has put onto the slide itself: it leaves its place to what the user has there.
std::vector<Shape*> smallOrnamentsOn(_Slide& now, _Slide& former)
{
    constexpr double largest = 0.02, thinnest = 8; // of the page, points; a rule belongs to the title
    const double page = now.size().width() * now.size().height();
    std::vector<Shape*> ornaments = now.shapes().range().shapes();
    // What remains is a plain shape without words that the former slide didn't have, at least 8
    // points thick. On a page of 960 by 540 it may cover up to 10368 square points, so 100 by 100
    // still passes.
    std::erase_if(ornaments, [&](Shape* shape) {
        const QRectF frame = shape->frame();
        return shape->isPlaceholder() || shape->drawing().hasText() || shape->drawing().isPicture() ||
               shape->drawing().isGroup() || former.shapes().findById(shape->id()) ||
               std::min(frame.width(), frame.height()) < thinnest || frame.width() * frame.height() > largest * page;
    });
    return ornaments;
}

// On a panel or beside it, but not across its edge.
bool crossesNothing(const QRectF& place, const Shape& logo, _Slide& slide, const std::vector<Shape*>& leaving)
{
    // A shape that contains the whole place is a ground for it. One that lies within the place
    // counts as crossed, as it doesn't contain it.
    const auto isCrossed = [&](const QRectF& one) { return one.intersects(place) && !one.contains(place); };
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            // Only the shape given as the logo is skipped by itself; further parts of the same
            // logo have to be among those leaving. Placeholders of a layout or master don't show
            // on the slide, and empty ones have nothing to collide with.
            if (getTopLevelShape(leaf) == &logo.drawing() || !isShown(shape) ||
                std::ranges::find(leaving, &shape) != leaving.end() ||
                (shape.isPlaceholder() && (page != &slide || !leaf->hasText())))
                continue;
            // Words must not be touched at all, not even by a place that lies wholly within them.
            if (leaf->hasText() ? shapeWordBounds(shape).intersects(place)
                                : std::ranges::any_of(placesOnPage(shape), isCrossed))
                return false;
        }
    return true;
}

bool isFree(const QRectF& place, const Shape& logo, _Slide& slide, const std::vector<Shape*>& leaving = {})
{
    constexpr double margin = 0.03; // of the page's height
    // About 16 points on a page 540 high, the same on all four sides.
    const double rim = margin * slide.size().height();
    return QRectF({}, slide.size()).adjusted(rim, rim, -rim, -rim).contains(place) &&
           crossesNothing(place, logo, slide, leaving);
}

QRectF inLineWith(const Heading& heading, QRectF logo)
{
    // Moves it sideways only; the caller sets the height.
    logo.moveLeft(heading.isCentred ? heading.title.center().x() - logo.width() / 2 : heading.title.left());
    return logo;
}

constexpr double leastGap = 16, mostGap = 36; // points

// Above the words, beside them or below, from the best. Rather nearer to them than smaller.
std::vector<QRectF> placesOver(const Heading& heading, const QSizeF& logo, const QRectF& beside, double gap)
{
    std::vector<QRectF> places;
    // With a gap of 30 and words that begin at 200, a logo 50 high is tried from 120 to 170, then
    // from 134 to 184, and only then at 0.85 of its size.
    for (const auto& [scale, above] :
         {std::pair(1.0, gap), {1.0, leastGap}, {0.85, gap}, {0.85, leastGap}, {0.7, gap}}) {
        QRectF place = inLineWith(heading, QRectF({}, scale * logo));
        place.moveBottom(heading.words.top() - above);
        places.push_back(place);
    }
    // Comes before the places below, and in the present size only.
    places.push_back(beside);
    for (const double scale : {1.0, 0.85, 0.7}) {
        QRectF place = inLineWith(heading, QRectF({}, scale * logo));
        place.moveTop(heading.words.bottom() + gap);
        places.push_back(place);
    }
    return places;
}

// The next look finds a drawing where its user had it.
HRESULT put(Shape& logo, const QRectF& place)
{
    return logo.drawing().isGroup() ? moveAside(logo, place) : logo.setFrame(place);
}

// A sign and the name beside it were drawn into one ground, and are two pictures on the slide.
struct WholeLogo {
    std::vector<Shape*> parts;

    QRectF frame() const
    {
        QRectF whole;
        for (const Shape* part : parts)
            whole |= part->frame();
        return whole;
    }

    HRESULT putAt(const QRectF& place) const
    {
        // A single part takes the place as it is, even where its proportions differ.
        if (parts.size() == 1)
            return put(*parts.front(), place);
        // Taken before the loop: frame() is worked out from the parts and would change as soon as
        // the first has moved. Each part is mapped from this frame to the new one, so sizes and
        // the gap between them scale alike.
        const QRectF former = frame();
        for (Shape* part : parts)
            if (const HRESULT code = put(*part, mapRectBetweenFrames(part->frame(), place, former)); failed(code))
                return code;
        return S_OK;
    }
};

// Each shape, with what belongs to the same logo.
std::vector<WholeLogo> logosOn(_Slide& slide)
{
    std::vector<Shape*> open = slide.shapes().range().shapes();
    // Read once for each shape, as the tags are compared pair by pair.
    QHash<const Shape*, QString> sources;
    for (Shape* shape : open)
        sources.insert(shape, shape->tags().value(theme_color::keptLogoTag));
    // Shapes without the tag are never joined, so each of them ends up alone. Text boxes are in
    // the result too; they drop out later, when no former place is found for them.
    const auto areOne = [&](const Shape* one, const Shape* other) {
        const QString source = sources.value(one);
        return !source.isEmpty() && sources.value(other) == source &&
               gapBetween(one->frame(), other->frame()) < KeptLogos::closeTogether;
    };
    std::vector<WholeLogo> logos;
    // takeHeap has to take the shapes out of open, or this would not end.
    while (!open.empty())
        logos.push_back({takeHeap(open, open.begin(), areOne)});
    return logos;
}

HRESULT lowerWordsBelow(const QRectF& logo, _Slide& slide)
{
    const CoverWords cover(slide);
    // With a logo that ends at 100 and words that begin at 90, they go down by 26. Where there are
    // 16 points or more between them, nothing moves.
    const double way = logo.bottom() + leastGap - cover.place().top();
    return way > 0 ? cover.move(way) : S_OK;
}

} // namespace

void putLogoAboveTitle(_Slide& former, _Slide& now)
{
    const std::optional<Heading> heading = headingOf(now);
    const std::optional<Heading> before = heading ? headingOf(former, heading->text) : std::nullopt;
    if (!before)
        return;
    const KeptLogos logos(former);
    for (const WholeLogo& logo : logosOn(now)) {
        // The first part speaks for the whole logo, as all parts have the same source.
        const QRectF old = formerPlaceOf(*logo.parts.front(), former, logos);
        // Only a logo that stood above all words and in line with the title is taken up, and only
        // if it now begins at or below the bottom of the title.
        if (old.isEmpty() || !isSmall(old, former) || old.bottom() > before->words.top() || !isInLine(old, *before) ||
            logo.frame().top() < heading->title.bottom())
            continue;
        for (const double scale : {1.0, 0.85, 0.7}) {
            // Size and height come from the former slide, the line from the new title.
            QRectF place = inLineWith(*heading, QRectF({}, scale * old.size()));
            place.moveTop(old.top());
            // Logo and words move in one change. If either fails, so does the try, and the next
            // smaller size has its turn.
            if (succeeded(now.presentation().transactionTool().change([&] {
                    const HRESULT code = logo.putAt(place);
                    return failed(code) ? code : lowerWordsBelow(place, now);
                })))
                break;
        }
    }
}

void keepLogoByTitle(_Slide& former, _Slide& now)
{
    const std::optional<Heading> heading = headingOf(now);
    const std::optional<Heading> before = heading ? headingOf(former, heading->text) : std::nullopt;
    if (!before)
        return;
    const KeptLogos logos(former);
    const std::vector<Shape*> ornaments = smallOrnamentsOn(now, former);
    std::vector<QRectF> taken;
    for (const WholeLogo& whole : logosOn(now)) {
        Shape* logo = whole.parts.front();
        // Ornaments may be in the way for now, since those that end up too close are removed at
        // the end. The logo's own parts must not block it either.
        std::vector<Shape*> leaving = ornaments;
        leaving.insert(leaving.end(), whole.parts.begin(), whole.parts.end());
        const QRectF place = whole.frame(), old = formerPlaceOf(*logo, former, logos);
        if (old.isEmpty() || !isSmall(old, former) || !standsApart(old, before->words))
            continue;
        const bool isOverTitle = old.center().x() > before->title.left() && old.center().x() < before->title.right();
        // A logo over the title in the middle of the page goes with it even if it wasn't in line.
        // Any other has to have been in line.
        const bool isBeforeAll = isOverTitle && isInMiddle(old, former.size()) && old.bottom() <= before->words.top();
        if (!isBeforeAll && !isInLine(old, *before))
            continue;
        // More than 36 points below the words and in a corner, it belongs to the page rather than
        // to the title.
        const bool isAtFoot = old.top() - before->words.bottom() > mostGap && isInCorner(old, former.size(), 0);
        if (isAtFoot) // of the page, as on all slides
            continue;
        const bool wasAbove = old.bottom() <= before->words.top();
        const double formerGap = before->words.top() - old.bottom();
        // Nearer than before counts only up to 16 points: after a former gap of 10, a logo that
        // ends at 195 over words at 200 is too near, as 205 is past them. One that is now beside
        // or below the words is caught as well.
        const bool isNear = wasAbove && place.bottom() + std::min(leastGap, formerGap) > heading->words.top();
        // Keeps the present proportions and covers the former size: 80 by 40 now and 100 by 60
        // before give 120 by 60.
        const QSizeF size = place.size().scaled(old.size(), Qt::KeepAspectRatioByExpanding); // it may have paper
        // Already well placed, so it may at most grow back from its top left corner. Ornaments do
        // block it here, because none is removed for a logo that only grows.
        if (isInLine(place, *heading) && !isNear && crossesNothing(place, *logo, now, leaving)) {
            const QRectF large(place.topLeft(), size);
            const double gap = wasAbove ? std::min(leastGap, formerGap) : 0;
            if (size.width() > place.width() && isFree(large.adjusted(0, 0, 0, gap), *logo, now, whole.parts))
                whole.putAt(large);
            continue;
        }
        QRectF beside = place;
        beside.moveCenter({place.center().x(), heading->words.center().y()});
        // formerGap is negative for a logo that stood below, but each of these conditions implies
        // that it stood above.
        const bool goesWithWords = isNear || isBeforeAll || (wasAbove && formerGap <= mostGap);
        const QRectF inLine = inLineWith(*heading, place);
        QRectF below = inLine;
        // For a logo that stood under the words: as close as before up to 16 points, but no higher
        // than it is now. For one that stood above, this stays the same as inLine.
        if (const double gap = old.top() - before->words.bottom(); gap >= 0)
            below.moveTop(std::max(inLine.top(), heading->words.bottom() + std::min(leastGap, gap)));
        for (const QRectF& one : goesWithWords
                                     ? placesOver(*heading, size, beside, std::clamp(formerGap, leastGap, mostGap))
                                     : std::vector{below, inLine, beside})
            if (isFree(one, *logo, now, leaving)) {
                whole.putAt(one);
                // Widened by 16 points on each side, so that an ornament close by goes too.
                taken.push_back(one.adjusted(-leastGap, -leastGap, leastGap, leastGap));
                break;
            }
    }
    // Only after the loop, as the list of ornaments is used for each logo. Those that no moved
    // logo has come near are kept.
    for (Shape* ornament : ornaments)
        if (rectIntersectsAny(ornament->frame(), {taken.begin(), taken.end()}))
            ornament->remove();
}
