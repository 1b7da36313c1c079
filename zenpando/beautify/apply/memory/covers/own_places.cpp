#include "zenpando/beautify/apply/memory/covers/own_places.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"
#include "zenpando/beautify/apply/memory/grounds/displaced_pictures.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Line {
    QRectF was, is;
    double size; // of its letters, as they were
    bool isTitle;
    bool hasMadeRoom; // in a text of the user's own, beside the places of the look
    bool isFigure;    // such as the number of a chapter
};

// Those of which others say the same can't be told from each other.
std::vector<ShownParagraph> uniqueParagraphs(_Slide& slide)
{
    std::vector<ShownParagraph> all = shownParagraphs(slide);
    QHash<QString, int> counts;
    for (const ShownParagraph& one : all)
        ++counts[one.words];
    std::erase_if(all, [&](const ShownParagraph& one) { return counts.value(one.words) > 1; });
    return all;
}

// From top to bottom, as they were.
std::vector<Line> linesOn(_Slide& former, _Slide& now)
{
    QHash<QString, std::pair<QRectF, bool>> present;
    for (const ShownParagraph& one : uniqueParagraphs(now))
        present.insert(one.words, {one.place(), placeBeforeLook(*one.shape).has_value()});
    std::vector<Line> lines;
    for (const ShownParagraph& one : uniqueParagraphs(former))
        if (const auto is = present.constFind(one.words); is != present.constEnd())
            lines.push_back({one.place(), is->first, one.range.characters(0, 1).font().size(), one.shape->isTitle(),
                             is->second, colored::isFigure(one.words)});
    std::ranges::sort(lines, {}, [](const Line& line) { return line.was.top(); });
    return lines;
}

bool changesOrder(const std::vector<Line>& lines, double height)
{
    constexpr double apart = 0.1, leastLeft = 0.35; // of the page, of the gap
    constexpr double touching = 2;                  // points
    for (size_t i = 1; i < lines.size(); ++i) {
        const Line &upper = lines[i - 1], &lower = lines[i];
        const double gap = lower.was.top() - upper.was.bottom();
        const bool isTurned = gap > -touching && lower.is.bottom() < upper.is.top() + touching;
        const bool isJoined =
            lower.isTitle && gap > apart * height && lower.is.top() - upper.is.bottom() < leastLeft * gap;
        if (isTurned || isJoined)
            return true;
    }
    return false;
}

// "04" stood on a drawing before the name of its section, and comes after it now.
bool turnsRow(const std::vector<Line>& lines)
{
    const auto isBefore = [](const QRectF& one, const QRectF& other) {
        return one.right() < other.left() && one.top() < other.bottom() && one.bottom() > other.top();
    };
    return std::ranges::any_of(lines, [&](const Line& moved) {
        return moved.hasMadeRoom && std::ranges::any_of(lines, [&](const Line& other) {
                   return !other.hasMadeRoom && ((isBefore(moved.was, other.was) && isBefore(other.is, moved.is)) ||
                                                 (isBefore(other.was, moved.was) && isBefore(moved.is, other.is)));
               });
    });
}

bool shareAxis(const QRectF& one, const QRectF& other, double tolerance)
{
    return std::abs(one.left() - other.left()) < tolerance || std::abs(one.right() - other.right()) < tolerance ||
           std::abs(one.center().x() - other.center().x()) < tolerance;
}

// One stood below the other, centred or from the same margin.
bool leavesLine(const std::vector<Line>& lines, double width)
{
    constexpr double inLine = 0.004, clearlyOut = 0.03; // of the page
    for (size_t i = 1; i < lines.size(); ++i) {
        const Line &upper = lines[i - 1], &lower = lines[i];
        if (lower.was.top() > upper.was.bottom() && shareAxis(upper.was, lower.was, inLine * width) &&
            !shareAxis(upper.is, lower.is, clearlyOut * width))
            return true;
    }
    return false;
}

// "Teacher:" right before a name, in a text of its own, stands above it now.
bool partsLabels(const std::vector<Line>& lines)
{
    constexpr double near = 1; // in sizes of letters
    const auto areLevel = [](const QRectF& one, const QRectF& other) {
        return one.top() < other.center().y() && one.bottom() > other.center().y();
    };
    const auto isBeside = [&](const Line& label, const Line& name) {
        return !label.isTitle && !label.isFigure && !name.isTitle && areLevel(label.was, name.was) &&
               std::abs(name.was.left() - label.was.right()) < near * label.size;
    };
    return std::ranges::any_of(lines, [&](const Line& label) {
        return std::ranges::any_of(
            lines, [&](const Line& name) { return isBeside(label, name) && !areLevel(label.is, name.is); });
    });
}

// A second heading with a place of its own, such as "Thank you" to the left of an address, would follow the small
// print.
bool sinksHeading(const std::vector<Line>& lines)
{
    constexpr double clearly = 1.3, apart = 1; // in sizes of letters
    const auto followsSmallPrint = [&](const Line& heading, const Line& small) {
        const double aside =
            std::max(heading.was.left(), small.was.left()) - std::min(heading.was.right(), small.was.right());
        return !small.isFigure && heading.size > clearly * small.size && aside > apart * heading.size &&
               heading.was.top() < small.was.bottom() + small.size && heading.is.top() > small.is.center().y() &&
               heading.is.left() < small.is.right() && heading.is.right() > small.is.left();
    };
    return std::ranges::any_of(lines, [&](const Line& heading) {
        return std::ranges::any_of(lines, [&](const Line& small) { return followsSmallPrint(heading, small); });
    });
}

// Words on a drawing, such as a year above the path of a rocket. Without them it would hang loose.
bool leavesDrawing(const std::vector<Line>& lines, _Slide& former, _Slide& now)
{
    constexpr double largest = 0.6, far = 0.08; // of the page
    return std::ranges::any_of(former.shapes().range(), [&](Shape* drawing) {
        Shape* present = drawing->isPlaceholder() || !isShown(*drawing) || page_shares::shareOfPage(*drawing) > largest
                             ? nullptr
                             : now.shapes().findById(drawing->id());
        if (!present || !isShown(*present) ||
            std::ranges::any_of(collectRangeShapes(ShapeRange({drawing}), Collect::Leaves),
                                [](const drawing::AbstractShape* leaf) { return leaf->hasText(); }))
            return false;
        const QRectF was = seenFrame(*drawing), is = seenFrame(*present);
        return std::ranges::any_of(lines, [&](const Line& line) {
            return was.contains(line.was.center()) && gapBetween(is, line.is) > far * now.size().height();
        });
    });
}

// A firm's sign right before its name.
bool partsSignsFromNames(const std::vector<Line>& lines, const PicturePlaces& before, const PicturePlaces& now)
{
    constexpr double near = 1, far = 2; // in sizes of letters
    const auto gapIn = [](const QRectF& sign, const QRectF& name) {
        const bool areLevel = sign.top() < name.center().y() && sign.bottom() > name.center().y();
        const double gap = std::max(name.left() - sign.right(), sign.left() - name.right());
        return areLevel && gap > 0 ? std::optional(gap) : std::nullopt;
    };
    return std::ranges::any_of(lines, [&](const Line& name) {
        for (auto sign = before.begin(); sign != before.end(); ++sign) {
            const QRectF is = now.value(sign.key());
            const bool isOne = !name.isTitle && gapIn(*sign, name.was).value_or(far * name.size) < near * name.size;
            if (isOne && !is.isEmpty() && gapIn(is, name.is).value_or(far * name.size) >= far * name.size)
                return true;
        }
        return false;
    });
}

// A sign drawn above the middle of a headline, in one or several parts, that would hang over its end.
bool leavesSignAbove(const std::vector<Line>& lines, _Slide& former, _Slide& now)
{
    constexpr double largest = 2.5, nearest = 2, inLine = 0.5; // in sizes of letters
    constexpr double far = 0.06;                               // of the page
    const auto headline = std::ranges::max_element(lines, {}, &Line::size);
    QRectF sign;
    for (Shape* part : former.shapes().range()) {
        const QRectF frame = seenFrame(*part);
        const double gap = headline->was.top() - frame.bottom();
        if (!part->isPlaceholder() && isShown(*part) && !part->drawing().hasText() && gap > 0 &&
            gap < nearest * headline->size && std::max(frame.width(), frame.height()) < largest * headline->size &&
            now.shapes().findById(part->id()) && seenFrame(*now.shapes().findById(part->id())) == frame)
            sign |= frame;
    }
    const double middle = sign.center().x(), tolerance = inLine * headline->size;
    return !sign.isEmpty() && std::abs(middle - headline->was.center().x()) < tolerance &&
           std::abs(middle - headline->is.center().x()) > far * now.size().width() &&
           std::abs(sign.left() - headline->is.left()) > tolerance;
}

// Neither what all slides have in their corner, nor a part of the page; it may stand on the foot.
bool isOwnPicture(drawing::AbstractShape& leaf, LikeShapes& likes)
{
    constexpr double smallest = 0.02, largest = 0.6; // of the page
    const double share = isShown(leaf.api()) && page_shares::pictureOf(leaf) ? page_shares::shareOfPage(leaf.api()) : 0;
    return share > smallest && share < largest && edgesReached(leaf.api().frame(), leaf.api().page().size()) < 2 &&
           likes.countFor(leaf.api()).slides < 2;
}

// Not where the margins of the new look have taken all words along.
bool isMovedAway(const QRectF& was, const QRectF& is, const std::vector<Line>& lines, const QSizeF& page)
{
    constexpr double far = 0.08; // of the page
    const QPointF way = is.center() - was.center();
    const auto goesAlong = [&](const Line& line) {
        return shareAxis(line.was.translated(way.x(), 0), line.is, far * page.width());
    };
    return std::abs(way.y()) > far * page.height() ||
           (std::abs(way.x()) > far * page.width() && !std::ranges::all_of(lines, goesAlong));
}

// A portrait above a name in the middle, or beside the lines of an address. Now it floats.
bool isLeftBehind(const QRectF& was, const QRectF& is, const std::vector<Line>& lines, const QSizeF& page)
{
    constexpr double inLine = 0.01, clearlyOut = 0.06; // of the page
    const auto offAxis = [&](const QRectF& picture, const QRectF& words) {
        return std::abs(picture.center().x() - words.center().x()) / page.width();
    };
    const auto leavesAxis = [&](const Line& line) {
        return offAxis(was, line.was) < inLine && offAxis(is, line.is) > clearlyOut;
    };
    QRectF wordsThen, wordsNow;
    for (const Line& line : lines) {
        wordsThen |= line.was;
        wordsNow |= line.is;
    }
    const auto isBeside = [](const QRectF& picture, const QRectF& words) {
        return picture.center().y() > words.top() && picture.center().y() < words.bottom();
    };
    const auto isAboveOrBelow = [](const QRectF& picture, const QRectF& words) {
        return picture.center().x() > words.left() && picture.center().x() < words.right();
    };
    return std::ranges::all_of(lines, leavesAxis) ||
           (isBeside(was, wordsThen) && !isBeside(is, wordsNow) && !isAboveOrBelow(is, wordsNow));
}

bool isSmaller(const QRectF& was, const QRectF& is)
{
    constexpr double leastWidth = 0.85; // of what it was
    return is.width() < leastWidth * was.width();
}

} // namespace

bool leavesOwnPlaces(_Slide& former, _Slide& now)
{
    constexpr double beside = 0.04, parted = 0.12; // of the page
    const bool isCoverOrEnd = isFirstOrLast(former);
    if (isOfOurDesign(former) && !former.tags().contains(recoloredCopy))
        return false;
    const QSizeF page = former.size();
    const std::vector<Line> lines = linesOn(former, now);
    if (lines.empty())
        return false;
    if (turnsRow(lines) || sinksHeading(lines) || leavesDrawing(lines, former, now))
        return true;
    if (isCoverOrEnd && (changesOrder(lines, page.height()) || leavesLine(lines, page.width()) || partsLabels(lines) ||
                         areGroupsJoined(former, now) || leavesSignAbove(lines, former, now)))
        return true;
    const PicturePlaces before = placesOfPictures(former), present = placesOfPictures(now);
    if (isCoverOrEnd && partsSignsFromNames(lines, before, present))
        return true;
    LikeShapes likes;
    return std::ranges::any_of(collectSlideShapes(former.shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
        if (!isOwnPicture(*leaf, likes))
            return false;
        const QByteArray picture = page_shares::pictureOf(*leaf)->digest();
        const QRectF was = before.value(picture), is = present.value(picture);
        const auto isParted = [&](const Line& line) {
            return gapBetween(was, line.was) < beside * page.height() &&
                   gapBetween(is, line.is) > parted * page.height();
        };
        return !is.isEmpty() && (isSmaller(was, is) || (isCoverOrEnd && (isMovedAway(was, is, lines, page) ||
                                                                         isLeftBehind(was, is, lines, page) ||
                                                                         std::ranges::any_of(lines, isParted))));
    });
}

bool movesWords(_Slide& former, _Slide& now)
{
    constexpr double clearly = 0.06; // of the page
    return std::ranges::any_of(linesOn(former, now), [&](const Line& line) {
        return std::abs(line.is.center().x() - line.was.center().x()) > clearly * former.size().width();
    });
}
