/*
 * Joins the pieces of drawn icons by sorting shapes by area and sweeping from the smallest up.
 * sweep offers each piece to the larger shapes before it and removes it from the list once one
 * accepts. For the pool, attach keeps the pieces in the carrier's chain; for decorations, unite
 * keeps nothing but the common rectangle.
 */
#include "zenpando/beautify/identify/pass/fragments.h"

#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/model/rect_measures.h"
#include "zenpando/document/base/geometry.h"

namespace identify::diagram
{

namespace
{

constexpr double speckArea = 208;

bool isAreaGreater(const OriginalShape* a, const OriginalShape* b)
{
    // With a tolerance, being equal does not carry over from pair to pair, so this is no valid
    // order for std::sort.
    return area(a->rect) - area(b->rect) > negligible;
}

bool isTextlessWithin(const OriginalShape& shape, double side, double largestArea)
{
    return !shape.hasText() && shape.rect.width() <= side && shape.rect.height() <= side &&
           area(shape.rect) <= largestArea;
}

bool isSpeck(const OriginalShape& shape)
{
    return !shape.hasText() && area(shape.rect) < speckArea;
}

bool isAttachableFragment(const OriginalShape& shape)
{
    // A shape without text that already carries pieces counts at whatever size. Otherwise 64 by 50
    // (3200) just passes, while 64 by 64 (4096) does not.
    return (!shape.hasText() && shape.attached) || isSpeck(shape) || isTextlessWithin(shape, 64, 3200);
}

bool isTiny(const OriginalShape& shape)
{
    return isSpeck(shape) || isTextlessWithin(shape, 32, 625);
}

bool isIconSized(const OriginalShape& shape)
{
    return isTextlessWithin(shape, 100, 100 * 100);
}

// The piece brings its own chain along: c-a and p-q become c-a-p-q. It must not be in the
// carrier's chain already, or the chain would close into a ring.
void attach(OriginalShape& carrier, OriginalShape& piece)
{
    OriginalShape* last = &carrier;
    while (last->attached)
        last = last->attached;
    last->attached = &piece;
}

// From the smallest shape on, each piece goes to the largest shape that carries it. Answers whether any did.
template<class IsPiece, class Carries, class Merge>
bool sweep(ShapeList& shapes, IsPiece isPiece, Carries carries, Merge merge)
{
    const size_t before = shapes.size();
    // Erasing moves only entries that were already visited. Index 0 is never a piece, as nothing
    // before it could carry it.
    for (size_t i = shapes.size(); i-- > 1;) {
        OriginalShape& piece = *shapes[i];
        if (!isPiece(piece))
            continue;
        const auto place = shapes.begin() + std::ptrdiff_t(i);
        const auto carrier =
            std::find_if(shapes.begin(), place, [&](OriginalShape* one) { return carries(*one, piece); });
        if (carrier == place)
            continue;
        merge(**carrier, piece);
        shapes.erase(place);
    }
    return shapes.size() != before;
}

} // namespace

void mergeAttachedFragments(ShapeList& pool)
{
    const auto carriesHalf = [](const OriginalShape& carrier, const OriginalShape& piece) {
        return 2 * area(carrier.rect & piece.rect) >= area(piece.rect);
    };
    const auto isIconAround = [](const OriginalShape& carrier, const OriginalShape& piece) {
        const double common = area(carrier.rect & piece.rect);
        // A piece of 60 by 60 (3600) needs 2700 in common. For one of 80 by 80 (6400), three
        // quarters are 4800, above 3600, so it needs 95 percent, 6080.
        return isIconSized(carrier) &&
               (common >= 0.95 * area(piece.rect) || (common >= 0.75 * area(piece.rect) && common <= 3600));
    };
    insertionSort(pool, isAreaGreater);
    // Tiny pieces may go to carriers of all kinds, texts included; the second sweep accepts
    // icon-sized carriers only. attach changes no rectangle, so the sorting still holds for it.
    sweep(pool, isTiny, carriesHalf, attach);
    sweep(pool, isIconSized, isIconAround, attach);
}

void mergeDecorationFragments(ShapeList& shapes)
{
    constexpr double widestGap = 6.4;
    const auto isNear = [](const OriginalShape& carrier, const OriginalShape& piece) {
        return isAttachableFragment(carrier) && BEAUTIFYDOCUMENT::gapBetween(carrier.rect, piece.rect) < widestGap;
    };
    const auto unite = [](OriginalShape& carrier, const OriginalShape& piece) { carrier.rect |= piece.rect; };
    insertionSort(shapes, isAreaGreater);
    // A united rectangle may come near pieces that were too far away before, hence the repeats;
    // each successful sweep shortens the list. Two pieces of 60 by 40 side by side become wider
    // than 64 and, without a chain, take no more.
    while (sweep(shapes, isAttachableFragment, isNear, unite)) {
    }
}

} // namespace identify::diagram
