/*
 * Finds the ways to cut a room into rows and columns so that each block gets a cell it fits.
 * divideRoom goes through the orders of the blocks, partsOf builds the trees of cuts for an order,
 * and Divider tries each tree on the room. There fill searches the shares for the cuts, and place
 * goes down the same tree again to set the blocks, which works only after fill has succeeded. The
 * divisions come back with the largest growth of the pictures first.
 */
#include "zenpando/beautify/apply/rearranging/slicing.h"

#include <algorithm>
#include <map>
#include <memory>
#include <optional>

namespace
{

// Also what texts and fixed blocks report as their growth, so that in the minimum of two halves
// only pictures count.
constexpr double largestGrowth = 1.8;
// Forgives half a percent of rounding: a picture 300 wide still fits a cell of 299, but not one of
// 298.
constexpr double hair = 1.005;

struct Part { // of the room: a block, or two parts
    int block = -1;
    bool isRow = false;
    std::shared_ptr<const Part> first, second;
};
using PartPointer = std::shared_ptr<const Part>;

// How well a part fills its cell.
struct Filling {
    double growth = largestGrowth; // the least of its pictures
    double width = 0;              // of its texts, in parts of the room
    double share = 0.5;            // of the first half

    // Growth leads and width decides between near equals: a growth of 1.2 with a width of 0.4 is
    // worth 1.26, less than 1.25 with 0.3, which is 1.295.
    double worth() const { return growth + 0.15 * width; }
};

class Divider
{
public:
    Divider(const QRectF& room, const std::vector<RoomBlock>& blocks, double gap)
        : m_room(room)
        , m_blocks(blocks)
        , m_gap(gap)
    {
    }

    std::optional<RoomDivision> divide(const Part& whole) const
    {
        const std::optional<Filling> filling = fill(whole, m_room.size());
        if (!filling)
            return {};
        RoomDivision division;
        const bool growsAny = std::ranges::count(m_blocks, RoomBlock::Picture, &RoomBlock::kind) > 0;
        // Without pictures filling still holds the neutral 1.8, which would rank as real growth,
        // so 1 is given.
        division.growth = growsAny ? filling->growth : 1;
        division.places.resize(int(m_blocks.size()));
        // All blocks need their places before any text is aligned, since that looks at the others.
        place(whole, m_room, division);
        for (int i = 0; i < division.places.size(); ++i)
            alignWithPicture(i, division.places);
        return division;
    }

private:
    // A text alone beside a picture begins as high as that.
    void alignWithPicture(int text, QVector<QRectF>& places) const
    {
        if (m_blocks[size_t(text)].kind != RoomBlock::Text || m_blocks[size_t(text)].isTitle)
            return;
        QRectF& words = places[text];
        const QRectF* beside = nullptr;
        for (int i = 0; i < places.size(); ++i) {
            if (i == text)
                continue;
            // Something above or below in the same column means that the text isn't alone, and
            // rising could run into it.
            if (places[i].left() < words.right() && places[i].right() > words.left())
                return;
            if (RoomBlock::isFigure(m_blocks[size_t(i)].kind) && places[i].height() > words.height() &&
                places[i].top() < words.top() && places[i].bottom() > words.bottom())
                beside = &places[i];
        }
        // The text only ever rises. With the picture's top at 100 and the text at 180, a highest
        // of 120 gives 120, one of 80 gives 100, and one of 200 leaves it at 180.
        if (beside)
            words.moveTop(std::max(beside->top(), std::min(words.top(), m_blocks[size_t(text)].highest)));
    }

    std::optional<Filling> fillWithBlock(const RoomBlock& block, const QSizeF& cell) const
    {
        constexpr double narrowestText = 0.24;
        Filling filling;
        if (block.kind == RoomBlock::Text) {
            filling.width = cell.width() / m_room.width();
            if (filling.width < narrowestText || block.heightFor(cell.width()) > cell.height())
                return {};
            return filling;
        }
        const double growth = std::min(cell.width() / block.size.width(), cell.height() / block.size.height());
        if (growth * hair < 1)
            return {};
        // Pictures never shrink: a growth a hair below 1 counts as 1.
        if (block.kind == RoomBlock::Picture)
            filling.growth = std::clamp(growth, 1.0, largestGrowth);
        return filling;
    }

    std::pair<QSizeF, QSizeF> cut(const Part& part, const QSizeF& cell, double share) const
    {
        // The gap comes off before sharing: 600 with a gap of 20 and a share of 0.4 gives 232 and
        // 348.
        const double length = (part.isRow ? cell.width() : cell.height()) - m_gap;
        const auto half = [&](double size) {
            return part.isRow ? QSizeF(size, cell.height()) : QSizeF(cell.width(), size);
        };
        return {half(share * length), half((1 - share) * length)};
    }

    // Even ones, and those that leave a block just the size that it has.
    std::vector<double> sharesOf(const Part& part, const QSizeF& cell) const
    {
        constexpr int steps = 20;
        std::vector<double> shares;
        // From 0.1 to 0.9 in steps of 0.05.
        for (int step = 2; step <= steps - 2; ++step)
            shares.push_back(double(step) / steps);
        const double length = (part.isRow ? cell.width() : cell.height()) - m_gap;
        const auto ownShare = [&](const Part& half) {
            // A half that is itself cut has no size of its own. The default QSizeF is -1 by -1, so
            // its share falls outside 0 to 1 and is dropped below.
            const QSizeF size = half.block >= 0 ? m_blocks[size_t(half.block)].size : QSizeF();
            return (part.isRow ? size.width() : size.height()) / length;
        };
        // In a row of 580 a picture 300 wide needs 0.517. The even 0.5 leaves 290, too little, and
        // 0.55 gives away more than it needs.
        for (const double share : {ownShare(*part.first), 1 - ownShare(*part.second)})
            if (share > 0 && share < 1)
                shares.push_back(share);
        return shares;
    }

    std::optional<Filling> fill(const Part& part, const QSizeF& cell) const
    {
        if (part.block >= 0)
            return fillWithBlock(m_blocks[size_t(part.block)], cell);
        std::optional<Filling> best;
        // Each cut tries up to 19 shares and each of these searches the cuts within, so the work
        // multiplies with every further block.
        for (const double share : sharesOf(part, cell)) {
            const auto [one, other] = cut(part, cell, share);
            const std::optional<Filling> first = fill(*part.first, one);
            const std::optional<Filling> second = first ? fill(*part.second, other) : std::nullopt;
            if (!second)
                continue;
            const Filling both{std::min(first->growth, second->growth), (first->width + second->width) / 2, share};
            // The tiny margin keeps rounding from replacing an equal share that was found earlier.
            if (!best || both.worth() > best->worth() + 1e-6)
                best = both;
        }
        return best;
    }

    void place(const Part& part, const QRectF& cell, RoomDivision& division) const
    {
        if (part.block < 0) {
            // Filling holds only the share of its outermost cut, so inner cuts are searched again.
            // The result is there because fill has accepted these very sizes before, which needs
            // heightFor to answer alike each time.
            const auto [one, other] = cut(part, cell.size(), fill(part, cell.size())->share);
            place(*part.first, {cell.topLeft(), one}, division);
            place(*part.second, {cell.bottomRight() - QPointF(other.width(), other.height()), other}, division);
            return;
        }
        const RoomBlock& block = m_blocks[size_t(part.block)];
        // All pictures grow by the one growth of the division, the least that any of them allows,
        // so they keep their sizes relative to each other.
        QRectF place({}, block.kind == RoomBlock::Text      ? QSizeF(cell.width(), block.heightFor(cell.width()))
                         : block.kind == RoomBlock::Picture ? block.size * division.growth
                                                            : block.size);
        place.moveCenter(cell.center());
        if (block.isTitle)
            place.moveTop(cell.top());
        division.places[part.block] = place;
    }

    QRectF m_room;
    // Only a reference, so the blocks must outlive the divider.
    const std::vector<RoomBlock>& m_blocks;
    double m_gap;
};

std::vector<PartPointer> partsOf(const std::vector<int>& order, size_t from, size_t to)
{
    // Ends the recursion. An empty range gives no parts, and so no divisions.
    if (to - from == 1)
        return {std::make_shared<Part>(Part{order[from]})};
    std::vector<PartPointer> parts;
    for (size_t middle = from + 1; middle < to; ++middle)
        for (const PartPointer& first : partsOf(order, from, middle))
            for (const PartPointer& second : partsOf(order, middle, to))
                for (const bool isRow : {true, false})
                    if (first->block >= 0 || first->isRow != isRow) // the same cuts in another order
                        parts.push_back(std::make_shared<Part>(Part{-1, isRow, first, second}));
    return parts;
}

} // namespace

std::vector<RoomDivision> divideRoom(const QRectF& room, const std::vector<RoomBlock>& blocks, double gap)
{
    const auto isPicture = [&](int number) { return blocks[size_t(number)].kind == RoomBlock::Picture; };
    std::vector<int> order(blocks.size());
    // Must start in ascending order, or next_permutation would miss the orders before it.
    for (size_t i = 0; i < order.size(); ++i)
        order[i] = int(i);
    const Divider divider(room, blocks, gap);
    std::vector<RoomDivision> divisions;
    do {
        std::map<RoomBlock::Kind, int> last;
        // Blocks of a kind keep their order, with fixed ones counted among the texts. For text,
        // picture, text only 0 1 2, 0 2 1 and 1 0 2 pass.
        const bool keepsOrder = std::ranges::all_of(order, [&](int number) {
            const RoomBlock::Kind kind = blocks[size_t(number)].kind;
            return number >= std::exchange(last[kind == RoomBlock::Fixed ? RoomBlock::Text : kind], number);
        });
        // Pictures that stand together aren't parted by a text.
        const auto isParted = [&](int number) {
            const auto next = std::ranges::find(order, number) + 1;
            return number + 1 < int(order.size()) && isPicture(number) && isPicture(number + 1) &&
                   (next == order.end() || *next != number + 1);
        };
        // In a do loop this still goes on to the next order.
        if (!keepsOrder || std::ranges::any_of(order, isParted))
            continue;
        for (const PartPointer& whole : partsOf(order, 0, order.size()))
            if (std::optional<RoomDivision> division = divider.divide(*whole))
                divisions.push_back(std::move(*division));
    } while (std::ranges::next_permutation(order).found);
    // Stable, so among equal growths the order nearest to the given one comes first.
    std::ranges::stable_sort(divisions, std::ranges::greater(), &RoomDivision::growth);
    return divisions;
}
