/*
 * Moves pictures into line with the words of a cover when the former layout had a picture
 * placeholder under them and the present one has none. Each picture is judged by itself: its new
 * place is worked out from the words, and taken only if it lies on the page and is free of
 * everything in takenBeside.
 */
#include "zenpando/beautify/apply/memory/covers/freed_pictures.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/covers/pictures_on_edges.h"
#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static bool hasPlaceFor(const QRectF& picture, _Slide& slide)
{
    // The picture's centre decides, so it need not fill the placeholder exactly.
    return slide.layout() && std::ranges::any_of(slide.layout()->shapes().range(), [&](const Shape* place) {
               return PlaceholderKind(place->placeholderKind()) == PlaceholderKind::Picture &&
                      place->frame().contains(picture.center());
           });
}

static std::vector<QRectF> takenBeside(const Shape& picture, _Slide& slide)
{
    std::vector<QRectF> taken = artBeside(slide, {});
    for (Shape* other : slide.shapes().range())
        if (other != &picture && isShown(*other))
            taken.push_back(other->drawing().hasText() ? shapeWordBounds(*other) : seenFrame(*other));
    return taken;
}

void alignFreedPictures(_Slide& former, _Slide& now)
{
    constexpr double same = 1; // points
    const CoverWords cover(now);
    const QRectF words = cover.place(), page({}, now.size());
    if (words.isEmpty() || cover.texts().front()->textFrame().textRange().paragraphFormat().alignment() != AlignLeft)
        return;
    for (Shape* picture : now.shapes().range()) {
        const QRectF frame = picture->frame();
        const Shape* before = former.shapes().findById(picture->id());
        if (!picture->drawing().isPicture() || !isShown(*picture) || !before ||
            (before->frame().topLeft() - frame.topLeft()).manhattanLength() > same || !hasPlaceFor(frame, former) ||
            hasPlaceFor(frame, now) || edgesUnder(frame, now.size()))
            continue;
        // With words from 72 to 300, a picture below them at 140 goes to 72, and one beside them
        // at 400 takes their middle height. In other positions place stays equal to frame and
        // nothing moves.
        QRectF place = frame;
        if (frame.left() < words.right() && frame.top() > words.bottom())
            place.moveLeft(words.left());
        else if (frame.left() > words.right())
            place.moveCenter({frame.center().x(), words.center().y()});
        // What is taken is collected anew for each picture, so those already moved count where
        // they are now.
        if (place != frame && page.contains(place) && isFree(place, takenBeside(*picture, now)))
            moveAside(*picture, place);
    }
}
