/*
 * Compares texts in a new look with what they were, and tells whether their new places are close
 * to the former ones or would part them from a picture, a box or a column beside them. The present
 * state is read from the shape, the former one comes paired with it, so the new look must be in
 * place already and the former looks must outlive the call. inPlaceOf goes further and builds the
 * look that a text should get in its former letters. What has to be tried out on the slide is
 * written in a transaction that fails on purpose.
 */
#include "zenpando/beautify/apply/memory/words/near_places.h"

#include "zenpando/beautify/apply/memory/words/texts_in_room.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Writes the text into its shape, lays it out and reads how much height is missing. The layout has
// to come before the reading, which would otherwise tell of the words as they were. The answer is
// kept outside the transaction, so it outlasts the trial.
bool hasRoomFor(const FormerText& text, drawing::AbstractShape& leaf)
{
    bool hasRoom = false;
    leaf.api().presentation().transactionTool().change([&] {
        text.writeTo(leaf);
        leaf.textBody()->layoutNow();
        hasRoom = missingHeight(leaf) <= 0;
        return E_FAIL; // this was a trial
    });
    return hasRoom;
}

// Two columns.
bool standBeside(const KnownText& one, const KnownText& other)
{
    constexpr double same = 2; // points
    const auto isColumn = [](const drawing::AbstractShape& text) {
        return !text.api().isTitle() && !placeholder::isHeaderOrFooter(PlaceholderKind(text.api().placeholderKind()));
    };
    // The former frames count, so two columns still belong together where the new look has moved
    // one of them.
    const QRectF &place = one.second->frame, &next = other.second->frame;
    return one.first != other.first && isColumn(*one.first) && isColumn(*other.first) &&
           std::abs(place.top() - next.top()) < same && !place.intersects(next);
}

// Takes the runs, lines and size of the former text. All else, such as the frame, is that of the
// shape as it is now.
FormerText inSizeOf(const FormerText& former, const drawing::AbstractShape& leaf)
{
    FormerText text = FormerText::of(leaf);
    text.runs = former.runs;
    text.lines = former.lines;
    text.size = former.size;
    return text;
}

bool canKeepWideGaps(const KnownText& text)
{
    const FormerText close = inSizeOf(*text.second, *text.first);
    FormerText apart = close;
    apart.takeWideGapsOf(*text.second);
    // Where the former gaps change nothing the two are equal, and no trial is needed.
    return apart == close || hasRoomFor(apart, *text.first);
}

// To a sign or a lamp before its words.
bool runsUpTo(const QRectF& drawing, const FormerText& now, const FormerText& former)
{
    constexpr double tight = 0.3, much = 0.5; // of the size of its letters, of the former gap
    const double middle = former.words.center().y();
    // A lamp ends at 50, the words of 40 points began at 70 and now begin at 55. The gap of 5 is
    // below 0.3 * 40 = 12 and below half of the former 20, so they run up to it. Had they begun at
    // 58 before, 5 would not be below 4, and the words were close to it anyway.
    const double before = former.words.left() - drawing.right(), gap = now.words.left() - drawing.right();
    return drawing.top() < middle && drawing.bottom() > middle && before > 0 && gap < tight * former.size &&
           gap < much * before;
}

// For the title, and for what began in line with it. 0 where it has room.
double wayOffDrawings(const KnownText& text, const KnownTexts& texts)
{
    const auto title = std::ranges::find_if(texts, [](const KnownText& one) { return one.first->api().isTitle(); });
    // The left sides must be exactly equal. A text that began elsewhere isn't moved along with the
    // title.
    if (title == texts.end() || text.second->frame.left() != title->second->frame.left())
        return 0;
    const FormerText &former = *title->second, now = FormerText::of(*title->first);
    const auto isReached = [&](const drawing::AbstractShape* leaf) {
        return !leaf->hasText() && isShown(leaf->api()) && runsUpTo(seenFrame(leaf->api()), now, former);
    };
    // The way is measured at the title's words for the texts in line with it too, so they stay in
    // line. Words that began at 73 and now begin at 61 give 12, to the right.
    return std::ranges::any_of(collectSlideShapes(title->first->api().page().shapes(), Collect::Leaves), isReached)
               ? former.words.left() - now.words.left()
               : 0;
}

} // namespace

bool isNearby(const FormerText& now, const FormerText& former, const _Slide& slide)
{
    constexpr double near = 0.025; // of the page's width
    const QPointF way = now.frame.center() - former.frame.center();
    // The lesser of two ways, since a frame may have kept its left side and only become wider.
    // From 400 to 500 wide its middle goes 50 aside, but its left side 0.
    const double aside = std::min(std::abs(way.x()), std::abs(now.frame.left() - former.frame.left()));
    // The way up or down is held against the page's width as well: on a page 960 wide both must be
    // below 24.
    return now.followsLayout && former.followsLayout && now.alignment == former.alignment &&
           std::max(aside, std::abs(way.y())) < near * slide.size().width();
}

// The wide gaps come back only if this text and all columns beside it have room for theirs.
// Otherwise one list would be loose and its neighbour dense.
FormerText inPlaceOf(const KnownText& text, const KnownTexts& texts)
{
    FormerText now = inSizeOf(*text.second, *text.first);
    if (canKeepWideGaps(text) && std::ranges::none_of(texts, [&](const KnownText& other) {
            return standBeside(text, other) && !canKeepWideGaps(other);
        }))
        now.takeWideGapsOf(*text.second);
    // Moves the left side alone. The right side stays, so the frame becomes narrower by that way.
    now.frame.setLeft(now.frame.left() + wayOffDrawings(text, texts));
    return now;
}

bool isLevelWithOwnPlace(const KnownText& text, const KnownTexts& texts)
{
    return std::ranges::any_of(
        texts, [&](const KnownText& other) { return !other.second->followsLayout && standBeside(text, other); });
}

bool leavesPictureBeside(const FormerText& now, const FormerText& former, _Slide& slide)
{
    constexpr double level = 12, seen = 12; // points
    const auto isBeside = [&](const QRectF& picture) {
        const double below = former.words.top() - picture.top();
        // A picture reaches from 100 to 300 and the words stood from 150 to 250 beside it. They
        // weren't level with its top, but if they now begin at 80, above 100 - 12, they rise above
        // it.
        const bool risesAbove =
            below > 0 && former.words.bottom() < picture.bottom() && now.words.top() < picture.top() - level;
        return (picture.left() >= former.words.right() || picture.right() <= former.words.left()) &&
               (std::abs(below) < level || risesAbove);
    };
    // Words that have moved by 12 points or less leave nothing, and the shapes needn't be
    // collected.
    return std::abs(now.words.top() - former.words.top()) > seen &&
           std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves),
                               [&](const drawing::AbstractShape* leaf) {
                                   return leaf->isPicture() && isShown(leaf->api()) && isBeside(seenFrame(leaf->api()));
                               });
}

bool leavesBoxBelow(const KnownText& text, const KnownTexts& texts)
{
    constexpr double close = 1, seen = 12; // in sizes of its letters, points
    const DrawingShapes leaves = collectSlideShapes(text.first->api().page().shapes(), Collect::Leaves);
    const auto leavesBox = [&](const KnownText& one) {
        const QRectF before = one.second->words, now = FormerText::of(*one.first).words;
        // Words of 24 points ended at 160, a box begins at 175 and they now end at 140. They went
        // up by 20, more than 12, and the gap of 15 was below one size, so they leave the box.
        return before.bottom() - now.bottom() > seen &&
               std::ranges::any_of(leaves, [&](const drawing::AbstractShape* leaf) {
                   // What has no fill or isn't shown becomes an empty rectangle at 0, which
                   // doesn't reach the middle of words on the page.
                   const QRectF box = leaf->api().fill() && isShown(leaf->api()) ? seenFrame(leaf->api()) : QRectF();
                   const double gap = box.top() - before.bottom();
                   return box.left() < before.center().x() && box.right() > before.center().x() && gap >= 0 &&
                          gap < close * one.second->size;
               });
    };
    // Columns beside the text are asked too, so a heading without a box of its own stays with the
    // one that has it.
    return std::ranges::any_of(texts, [&](const KnownText& other) {
        return (other.first == text.first || standBeside(text, other)) && leavesBox(other);
    });
}
