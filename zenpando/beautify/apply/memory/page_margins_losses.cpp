/*
 * Looks for what a move of a slide's items would spoil: words newly covered, a margin overrun, a
 * middle lost, lines torn apart. The checks that take two lists compare each item with the one at
 * the same index, so both lists must hold the same items in the same order. They read alignment,
 * page size and text from the shapes, places from the items, and change neither. The first loss
 * found ends a check with true; false means that it found none.
 */
#include "zenpando/beautify/apply/memory/page_margins.h"

#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <iterator>

using namespace BEAUTIFYDOCUMENT;

// The left edge goes out to the first line's beginning, bullets included, and never inwards. Where
// the words begin at 227 and a line at 207, the place grows by 20 to the left. Other shapes keep
// what is seen of them.
QRectF PageMargins::withBullets(const Item& item)
{
    if (!isPlainTextShape(item.shape))
        return item.seen;
    const double words = shapeWordBounds(*item.shape).left();
    double first = words;
    for (const QRectF& line : seen_pages::linesOf(item.shape->drawing()))
        first = std::min(first, line.left());
    return item.seen.adjusted(first - words, 0, 0, 0);
}

// Compares every pair once. Pairs that were apart may not touch now; pairs that lay on each other
// may go on so, as long as about the same part stays hidden.
bool PageMargins::coverOthers(const std::vector<Item>& now, const std::vector<Item>& before)
{
    constexpr double sameWay = 1;      // points
    constexpr double hardlyAny = 0.01; // of what two drawings have in common
    const auto common = [](const Item& one, const Item& other) {
        const bool hasWords = one.shape->drawing().hasText() || other.shape->drawing().hasText();
        // Words take a pair out of this measure: its common area counts as 0 before and after, so
        // a label on a panel may shift on it.
        const QRectF place = hasWords ? QRectF() : one.seen & other.seen;
        return place.width() * place.height();
    };
    const auto wayOf = [&](size_t item) { return now[item].seen.left() - before[item].seen.left(); };
    const auto placesOf = [](const std::vector<Item>& items) {
        std::vector<QRectF> places;
        std::ranges::transform(items, std::back_inserter(places), withBullets);
        return places;
    };
    const std::vector<QRectF> places = placesOf(now), formerPlaces = placesOf(before);
    // Two texts side by side would read as one line even without touching, so the first is widened
    // at both sides. It counts as a loss only where they didn't stand so close before.
    const auto readOn = [&](const std::vector<QRectF>& at, size_t one, size_t other) { // from a text to that beside it
        return now[one].isText && now[other].isText &&
               at[one].adjusted(-nearlyInLine, 0, nearlyInLine, 0).intersects(at[other]);
    };
    for (size_t one = 0; one < now.size(); ++one)
        for (size_t other = 0; other < one; ++other) {
            if (readOn(places, one, other) && !readOn(formerPlaces, one, other))
                return true;
            const bool layOnEachOther = formerPlaces[one].intersects(formerPlaces[other]);
            const bool areRigid = isRigid(before[one]) && isRigid(before[other]); // as signs in the gaps of a text
            const double hidden = common(before[one], before[other]); // of a logo below a picture: other parts of it
            // Measured against what was hidden before: of 5000 square points, a change of more
            // than 50 counts. With 0 hidden before, any common area does.
            const bool hidesOthers = std::abs(common(now[one], now[other]) - hidden) > hardlyAny * hidden;
            if (layOnEachOther ? hidesOthers || (areRigid && std::abs(wayOf(one) - wayOf(other)) > sameWay)
                               : places[one].intersects(places[other]))
                return true;
        }
    return false;
}

// It stands beside the words, and has its margin to itself. Only short titles would go out towards it.
bool PageMargins::isTakenByLogo(const std::vector<Item>& items) const
{
    // A title needs only its middle at the logo's height, while another text has to lie wholly
    // between the logo's top and bottom.
    const auto isBeside = [](const Item& logo, const Item& text) {
        const double middle = text.seen.center().y();
        return text.isTitle
                   ? middle > logo.seen.top() && middle < logo.seen.bottom()
                   : text.isElastic && text.seen.top() > logo.seen.top() && text.seen.bottom() < logo.seen.bottom();
    };
    return std::ranges::any_of(items, [&](const Item& logo) {
        return logo.role == Fixed && logo.shape->drawing().isPicture() && logo.seen.right() < m_former->from &&
               std::ranges::any_of(items, [&](const Item& text) { return isBeside(logo, text); });
    });
}

// What reached over the former margin would go on to the edge of the page.
bool PageMargins::leavesRoom(const std::vector<Item>& now, const std::vector<Item>& before, const Span& room)
{
    for (size_t item = 0; item < now.size(); ++item) {
        // Half of the margin may be used: with room up to 900 on a page of 960, things may reach
        // 930. What reached further before may keep that end, but gain no more than a point on
        // what is seen.
        const double middleOfMargin = (room.to + now[item].shape->page().size().width()) / 2;
        const double former = std::max(before[item].seen.right() + 1, before[item].isText ? before[item].end : 0);
        if (now[item].role != Fixed && now[item].seen.right() > std::max(middleOfMargin, former))
            return true;
    }
    return false;
}

bool PageMargins::isCentredTitle(const Item& item)
{
    return item.isTitle && item.shape->textFrame().textRange().paragraphFormat().alignment() == AlignCenter;
}

// A centred title goes towards the middle of the page, or hardly off it.
bool PageMargins::leavesMiddle(const std::vector<Item>& now, const std::vector<Item>& before)
{
    constexpr double hardly = 0.03; // of the page's width
    const auto title = std::ranges::find_if(before, isCentredTitle);
    if (title == before.end())
        return false;
    const double page = title->shape->page().size().width();
    // Only the distance counts, not the side. On a page of 960 a title may get 28.8 points further
    // from the middle than it was, and any way nearer to it.
    const auto fromMiddle = [&](const Item& item) { return std::abs(item.seen.center().x() - page / 2); };
    return fromMiddle(now[size_t(title - before.begin())]) > fromMiddle(*title) + hardly * page;
}

// Centred words and what had one middle with them have it again.
bool PageMargins::partsMiddles(const std::vector<Item>& now, const std::vector<Item>& before)
{
    // The two limits lie apart on purpose of tolerance: middles within 1 point count as one, and
    // only a gap of more than 4 counts as lost. Texts that aren't centred are no partners here, as
    // their middle depends on their length.
    constexpr double same = 1, seen = 4; // points
    const auto isCentred = [](const Item& item) {
        return item.isText && item.shape->textFrame().textRange().paragraphFormat().alignment() == AlignCenter;
    };
    for (size_t one = 0; one < now.size(); ++one)
        for (size_t other = 0; isCentred(before[one]) && other < now.size(); ++other)
            if (before[one].role != Fixed && before[other].role != Fixed &&
                (isCentred(before[other]) || !before[other].isText) &&
                std::abs(before[one].seen.center().x() - before[other].seen.center().x()) < same &&
                std::abs(now[one].seen.center().x() - now[other].seen.center().x()) > seen)
                return true;
    return false;
}

// What began in line begins so again.
bool PageMargins::tearsLines(const std::vector<Item>& now, const std::vector<Item>& before, Goes way)
{
    // As one figure, the others go together and the title may begin elsewhere, so pairs with a
    // title don't count then.
    const auto mayLeave = [&](size_t item) { return way == Goes::AsFigure && before[item].isTitle; };
    for (size_t one = 0; one < now.size(); ++one)
        for (size_t other = 0; other < one; ++other)
            if (const double aside = before[one].start - before[other].start;
                before[one].role != Fixed && before[other].role != Fixed && !mayLeave(one) && !mayLeave(other) &&
                std::abs(aside) < nearlyInLine && std::abs(now[one].start - now[other].start - aside) > clearlyAside)
                return true;
    return false;
}

// From what begins in line below it, unless that is a figure, or ends so below one at the right, or from the picture
// that it stands below.
bool PageMargins::tearsTitleOff(const std::vector<Item>& now, const std::vector<Item>& before, Goes way)
{
    constexpr double flush = 2, sticksOut = 4; // points
    const auto title = std::ranges::find_if(before, &Item::isTitle);
    if (title == before.end())
        return false;
    const Item& moved = now[size_t(title - before.begin())];
    const bool isAtRight = title->shape->textFrame().textRange().paragraphFormat().alignment() == AlignRight;
    // A picture is above the words if it ends no lower than their middle and, give or take
    // clearlyAside, shares some of their width.
    const auto isBelow = [](const Item& words, const Item& picture) {
        return !picture.isText && picture.seen.bottom() <= words.seen.center().y() &&
               picture.seen.left() < words.seen.right() + clearlyAside &&
               picture.seen.right() > words.seen.left() - clearlyAside;
    };
    for (size_t other = 0; other < now.size(); ++other) {
        // Kept with its sign, so that a thing that began 3 points right of the title is measured
        // against those 3 points, not against 0.
        const double aside = before[other].start - title->start;
        const bool wasInLine = (way != Goes::AsFigure || before[other].isElastic) &&
                               before[other].seen.top() > title->seen.center().y() && std::abs(aside) < nearlyInLine;
        // Right-aligned words share their end rather than their start, so the right edges are
        // compared, whichever way the things go.
        const bool endedInLine = isAtRight && before[other].shape->drawing().hasText() &&
                                 std::abs(before[other].seen.right() - title->seen.right()) < flush;
        if ((wasInLine && std::abs(now[other].start - moved.start - aside) > clearlyAside) ||
            (endedInLine && std::abs(now[other].seen.right() - moved.seen.right()) > sticksOut) ||
            (isBelow(*title, before[other]) && !isBelow(moved, now[other])))
            return true;
    }
    return false;
}
