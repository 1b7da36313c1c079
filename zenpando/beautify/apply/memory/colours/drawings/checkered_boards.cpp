/*
 * Finds boards of fields in two alternating colours and returns the looks of what lies on them, by
 * place. Picked grounds are sorted into heaps of like shapes, and a heap passes if its fields fill
 * a whole grid whose two sets of alternate fields have differing main colours. Then the things
 * within the board, fields or not, go into the result.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/checkered_boards.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

namespace colored
{

// Somebody may have marked a few fields in others.
static std::optional<QRgb> mainColorOf(const std::multiset<QRgb>& colors)
{
    // Of 32 fields of one turn, 24 must share a colour, so 8 may be marked. An empty set has no
    // main colour.
    constexpr double nearlyAll = 0.75;
    const auto countOf = [&](QRgb color) { return colors.count(color); };
    const auto main = std::ranges::max_element(colors, {}, countOf);
    return main != colors.end() && double(countOf(*main)) >= nearlyAll * double(colors.size()) ? std::optional(*main)
                                                                                               : std::nullopt;
}

// Side by side, without gaps as between cards.
static bool areCheckered(const Things& fields, const QRectF& area)
{
    constexpr size_t fewest = 16, fewestInLine = 4;
    constexpr double furthest = 0.2; // of a field from its place
    if (fields.size() < fewest)
        return false;
    // The first field stands for all, as they come from a heap of like ones. Its sides aren't
    // zero, since empty frames were left out before.
    const QSizeF size = fields.front()->frame.size();
    std::set<std::pair<long, long>> places;
    std::set<long> rows, columns;
    std::array<std::multiset<QRgb>, 2> byTurns;
    for (const Thing* field : fields) {
        const double x = (field->frame.left() - area.left()) / size.width();
        const double y = (field->frame.top() - area.top()) / size.height();
        const long column = std::lround(x), row = std::lround(y);
        // With fields 40 wide and gaps of 10, the second begins at 1.25 widths and is 0.25 off.
        // Smaller gaps add up: with 4 the fourth is at 3.3 and fails. A second field in a taken
        // place fails as well.
        if (std::abs(x - double(column)) > furthest || std::abs(y - double(row)) > furthest ||
            !places.emplace(column, row).second)
            return false;
        columns.insert(column);
        rows.insert(row);
        // Column 0 in row 0 and column 1 in row 1 give an even sum and go into one set, column 1
        // in row 0 into the other.
        byTurns.at(size_t(column + row) % byTurns.size()).insert(field->ground->color);
    }
    const std::optional<QRgb> first = mainColorOf(byTurns.front()), second = mainColorOf(byTurns.back());
    // An 8 by 8 board needs all 64 places; with one missing, 63 isn't 8 times 8 and it is no
    // board.
    return first && second && first != second && std::min(rows.size(), columns.size()) >= fewestInLine &&
           places.size() == rows.size() * columns.size();
}

KeptLooks boardsAmong(const std::vector<Thing>& things, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double rounded = 0.05; // of a field
    constexpr double rim = 1;        // points
    const auto areAlike = [](const Thing& one, const Thing& other) { return one.isLike(other, rounded); };
    Things all;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.ground && thing.ground->isPicked && !thing.frame.isEmpty())
            all.push_back(&thing);
    KeptLooks kept;
    for (const Things& fields : heapsOf(std::move(all), areAlike)) {
        // The point of rim lets in things that stick out by a trifle. The grid is still measured
        // from the bare area.
        const QRectF area = frameOf(fields), board = area.adjusted(-rim, -rim, rim, rim);
        if (!areCheckered(fields, area))
            continue;
        // Taken by value, as the changes below are for the look alone and must not reach the
        // caller's things. Both corners have to be inside, so a thing reaching beyond the board
        // isn't kept.
        for (Thing thing : things)
            if (!thing.isOfTable() && board.contains(thing.frame.topLeft()) &&
                board.contains(thing.frame.bottomRight())) {
                // Ground and stroke replace fill and line before lookOf() reads the copy.
                thing.fill = thing.ground;
                thing.line = thing.stroke;
                fixWords(thing.words, theme);
                kept.emplace(thing.place, lookOf(thing));
            }
    }
    return kept;
}

} // namespace colored
