/*
 * Finds ornaments that recur on all the given pages and gives the target one copy of each. The
 * first page sets the pattern: decorationsOf lists what may move on each page,
 * takeMatchingDecorations looks for a partner on every page, and the first page's own shape is the
 * one copied. Originals that should go are only gathered in this loop. They are removed at the
 * end, after belongsToWhatStays has held back those that form one piece with something that stays.
 */
#include "zenpando/theme/template/standard/common_decorations.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/memory/grounds/gauges.h"
#include "zenpando/beautify/apply/memory/logos/logo_bands.h"
#include "zenpando/beautify/apply/memory/logos/logo_boards.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/figure_parts.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/theme/template/shapes/likeness.h"
#include "zenpando/theme/template/shapes/shape_transfer.h"
#include "zenpando/theme/template/shapes/z_order.h"
#include "zenpando/theme/template/slide/drawings.h"
#include "zenpando/theme/template/slide/title_place.h"

#include <algorithm>

using namespace identify::diagram;

namespace theme_template
{

namespace
{

// The rect is the one in the page's record. It stays that of the single picture even where the
// shape is a whole group around it.
struct Decoration {
    Shape* shape;
    QRectF rect;
    const QImage* picture; // null for one that covers the slide
};
using Decorations = std::vector<Decoration>;

// Lists a page's records without text in two cases. A picture counts at any size. Anything else
// counts only when the slide lies mostly within it, as with a ground drawn as a plain rectangle; a
// small rectangle without a picture is passed over.
Decorations decorationsOf(PageRecord& page)
{
    const QRectF slideRect({}, page.slide->size());
    Decorations all;
    for (const OriginalShape* record : textEntries(page)) {
        if (record->hasText() || !record->presetText.isEmpty())
            continue;
        const QImage* picture = page.pictureMap.value(record->id);
        Shape* shape = decorationShape(page, record->id);
        if (shape && page.slide->timeline().animates(shape->id()))
            continue;
        // decorationShape may hand back a group in place of the recorded shape. For a picture the
        // group moves as a whole; a ground has to be the very shape that was recorded, hence the
        // comparison of ids.
        if (shape && picture)
            all.push_back({shape, record->rect, picture});
        else if (shape && shape->id() == record->id && isRectMostlyInside(slideRect, record->rect))
            all.push_back({shape, record->rect, nullptr});
    }
    return all;
}

// Needs two pictures or none: with one null the pointers differ and the null one would be
// dereferenced. isSameDecoration sees to that before it calls.
bool samePicture(const Decoration& a, const Decoration& b)
{
    return a.picture == b.picture || isImageSimilar(*a.picture, *b.picture);
}

// A picture and a shape without one don't match, since only one of the pointers is null. Two
// without pictures are compared as drawings, wherever they stand.
bool isSameDecoration(const Decoration& a, const Decoration& b)
{
    constexpr double sizeTolerance = 0.1;
    // Measured against the size of the first decoration, not of the slide: a logo 100 wide and 40
    // high may be off by about 3 sideways, but only by about 1.2 up or down.
    constexpr double placeTolerance = 0.03;
    if (!a.picture || !b.picture)
        return a.picture == b.picture && BEAUTIFYDOCUMENT::shapesEquivalent(&a.shape->drawing(), &b.shape->drawing());
    return isSimilarSize(a.rect, b.rect, sizeTolerance) &&
           isNearlyEqualRelative(a.rect.left(), b.rect.left(), a.rect.width(), placeTolerance) &&
           isNearlyEqualRelative(a.rect.top(), b.rect.top(), a.rect.height(), placeTolerance) && samePicture(a, b);
}

// One for each page, taken out of its candidates; none unless every page has one.
std::vector<Shape*> takeMatchingDecorations(const Decoration& decoration, std::vector<Decorations>& candidates)
{
    // Only looked up at first. Nothing is erased until every page has a match, so a failure leaves
    // all candidates for the decorations that follow.
    std::vector<Decorations::iterator> matches;
    for (Decorations& ofPage : candidates) {
        matches.push_back(
            std::ranges::find_if(ofPage, [&](const Decoration& one) { return isSameDecoration(decoration, one); }));
        if (matches.back() == ofPage.end())
            return {};
    }
    std::vector<Shape*> shapes;
    for (size_t page = 0; page < matches.size(); ++page) {
        shapes.push_back(matches[page]->shape);
        // Each match serves once. If the first page has a logo twice and another page has it once,
        // the first of the two finds partners everywhere and the second finds none, so it stays.
        // The other iterators remain valid, as each belongs to a different vector.
        candidates[page].erase(matches[page]);
    }
    return shapes;
}

} // namespace

Shape* decorationShape(const PageRecord& page, int shapeId)
{
    Shape* shape = BEAUTIFYDOCUMENT::findShapeById(page.slide, shapeId);
    // The null test has to stay in front, as all the others dereference the shape. A test added
    // here also narrows what decorationsOf offers for moving.
    return shape && !shape->isPlaceholder() && !shape->hasLink() && !holdsUsersObject(*shape) &&
                   !BEAUTIFYDOCUMENT::isArrow(*shape) && !BEAUTIFYDOCUMENT::isDrawnSign(*shape) &&
                   !isInDrawing(*shape) && !isOnGauge(*shape)
               ? shape
               : nullptr;
}

static bool isPartOfPictureThatStays(const Shape& shape, const std::vector<Shape*>& leaving)
{
    return std::ranges::any_of(shape.page().shapes().range(), [&](Shape* picture) {
        if (!picture->drawing().isPicture() || std::ranges::find(leaving, picture) != leaving.end())
            return false;
        const std::vector<Shape*> parts = BEAUTIFYDOCUMENT::drawnPartsOf(*picture);
        return std::ranges::find(parts, &shape) != parts.end();
    });
}

// A company's name, on a box that cuts its band in two.
static bool isNameAcross(const Shape& words, const Shape& band)
{
    // All bounds are strict: on a band 600 wide the box must be narrower than 300, and must stick
    // out both above and below it.
    constexpr double widest = 0.5; // of the band
    const QRectF box = words.frame(), stripe = band.frame();
    return words.drawing().hasText() && words.fill() && band.fill() && box.intersects(stripe) &&
           box.top() < stripe.top() && box.bottom() > stripe.bottom() && box.width() < widest * stripe.width();
}

// The parts of a bar, or the wires of a binding.
static bool lookAlike(const Shape& one, const Shape& other)
{
    // Two shapes without a fill have equal fills too, so they need a visible line in common.
    // Without fill and line they are not alike.
    return one.fill() == other.fill() && (one.fill() || (one.line().isVisible() && one.line() == other.line()));
}

bool belongsToWhatStays(const Shape& shape, const std::vector<Shape*>& leaving)
{
    constexpr double near = 1; // points
    const auto stays = [&](const Shape* logo) { return std::ranges::find(leaving, logo) == leaving.end(); };
    if (bearsLogoAlone(shape) || std::ranges::any_of(logosOnBoard(shape), stays) ||
        isPartOfPictureThatStays(shape, leaving))
        return true;
    // Looks for a partner on the same page that isn't leaving. Top and height must agree to within
    // a point, but the distance sideways is free for partners without text, so that the halves of
    // a bar on both sides of a logo find each other. A partner with text must touch the shape.
    return std::ranges::any_of(shape.page().shapes().range(), [&](const Shape* other) {
        const bool isPart = other->drawing().hasText()
                                ? shape.fill() && other->fill() && other->frame().intersects(shape.frame())
                                : lookAlike(*other, shape);
        const bool isInRow =
            std::abs(other->top() - shape.top()) < near && std::abs(other->height() - shape.height()) < near;
        // Without the first test the shape would be its own partner, as it looks like itself and
        // stands in its own row.
        return other != &shape && std::ranges::find(leaving, other) == leaving.end() && !other->isPlaceholder() &&
               ((isPart && isInRow) || isNameAcross(*other, shape));
    });
}

void moveCommonDecorations(const PageRecords& pages, const std::vector<int>& slideIndexes, SlideBase& target,
                           DeleteMatched deleteMatched)
{
    // Also empty when there are no pages, so the calls to front() further down are reached only
    // with at least one page.
    const Decorations ofFirst = pages.empty() ? Decorations() : decorationsOf(*pages.front());
    if (ofFirst.empty())
        return;
    // Parallel to the pages, as are the matches taken from it: matches[page] stands on
    // pages[page]. The first page is listed here once more, so that erasing doesn't disturb the
    // loop over ofFirst.
    std::vector<Decorations> candidates;
    for (PageRecord* page : pages)
        candidates.push_back(decorationsOf(*page));

    const bool areTexts = pages.front()->snapshot->slideType == "text"; // whose titles keep what stands by them
    std::vector<Shape*> leaving;
    for (const Decoration& decoration : ofFirst) {
        if (BEAUTIFYDOCUMENT::isLogo(*decoration.shape) ||
            BEAUTIFYDOCUMENT::showsSign(*decoration.shape) || // the deck's own, whatever its look
            (areTexts && standsByTitle(*decoration.shape, *pages.front()->slide)))
            continue;
        const std::vector<Shape*> matches = takeMatchingDecorations(decoration, candidates);
        if (matches.empty())
            continue;
        const ShapeRange original({matches.front()});
        writeSlideZOrderTags(original);
        // A failed copy leaves this decoration on all its pages, and the loop goes on with the
        // next.
        if (ShapeRange copies; failed(original.copyTo(target, ShapeRange::KeepLook, &copies)))
            continue;
        for (size_t page = 0; page < pages.size(); ++page) {
            // With one title page and two text pages, OnTextPages takes the shape from the two at
            // most, though it had to match on all three. With Nowhere the target still gets its
            // copy.
            const bool loses =
                deleteMatched == DeleteMatched::OnAllPages ||
                (deleteMatched == DeleteMatched::OnTextPages && pages[page]->snapshot->slideType == "text");
            if (loses && isPageSelected(*pages[page], slideIndexes))
                leaving.push_back(matches[page]);
        }
    }
    // Every shape is judged against the same full list, so the outcome doesn't depend on their
    // order. Removal waits for a loop of its own because the tests walk the shapes of the page.
    std::vector<Shape*> free = leaving;
    std::erase_if(free, [&](const Shape* shape) { return belongsToWhatStays(*shape, leaving); });
    for (Shape* shape : free)
        shape->remove();
}

} // namespace theme_template
