/*
 * Lists the ways to part pictures into nested rows and columns, puts words into them, and works
 * out their sizes in a given room. An album is a tree whose leaves are pictures or words. For a
 * fixed guess of its text heights, each part's height is a linear function of its width, so a
 * whole tree comes down to one slope and one base, from which the boxes are then placed top down.
 * Pictures can also be set on one line at their present relative sizes, without a tree.
 */
#include "service/composing/rearranging/album/album_plan.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{

using Nodes = QVector<AlbumNode>;

AlbumNode joined(AlbumNode::Kind kind, const Nodes& nodes)
{
    return {kind, 0, 0, nodes};
}

// All ways to part a row into columns, these into rows, and so on.
Nodes partings(const QVector<int>& pictures, AlbumNode::Kind kind, int depth)
{
    // Tested before the depth, so that a single picture still gets its leaf where no further
    // parting is allowed.
    if (pictures.size() == 1)
        return Nodes(1, {AlbumNode::Picture, pictures.first()});
    if (depth == 0)
        return {};
    const AlbumNode::Kind other = kind == AlbumNode::Row ? AlbumNode::Column : AlbumNode::Row;
    Nodes all;
    // With enough depth, a row of pictures 0, 1 and 2 gives three albums: 0 beside a column of 1
    // and 2, all three side by side, and a column of 0 and 1 beside 2.
    for (int first = 1; first < pictures.size(); ++first) {
        const QVector<int> behind = pictures.mid(first);
        const Nodes heads = partings(pictures.mid(0, first), other, depth - 1);
        Nodes rests = partings(behind, other, depth - 1);
        // A single picture would come out of both calls and give the same album twice. The depth
        // stays the same, as this only continues the row or column.
        if (behind.size() > 1)
            rests += partings(behind, kind, depth);
        // A rest of the same kind is dissolved into its nodes, so a row never holds a row here,
        // nor a column a column.
        for (const AlbumNode& head : heads)
            for (const AlbumNode& rest : qAsConst(rests))
                all += joined(kind, Nodes(1, head) + (rest.kind == kind ? rest.nodes : Nodes(1, rest)));
    }
    return all;
}

// Its height is a linear function of its width, but for captions, whose lines depend on it.
class Hanger
{
public:
    // The sizes are held by reference. A picture's number is its index in `forms` and in the boxes
    // returned, so numbers must run from 0 to less than the count of forms.
    Hanger(const AlbumSizes& sizes, double width)
        : m_sizes(sizes)
        , m_width(width)
        , m_below(sizes.forms.size(), 0)
        , m_hung{{}, QVector<QRectF>(sizes.forms.size()), {}}
    {
    }

    // Text heights depend on widths, and these on text heights. They start at zero, and each round
    // places the album and measures them anew, until none is off by half a point or more. An album
    // that hasn't settled after six rounds is given up.
    HungAlbum hang(const AlbumNode& album, const QSizeF& room, bool fills)
    {
        constexpr int rounds = 6;
        constexpr double same = 0.5; // points
        for (int round = 0; round < rounds; ++round) {
            const double foot = footOf(album);
            if (fills && !fill(album, {room.width(), room.height() - foot}))
                return {};
            const Line line = lineOf(album);
            // The room's width, unless the album would then be too high; in that case the width at
            // which its height just fits.
            const double width = std::min(room.width(), (room.height() - foot - line.base) / line.slope);
            m_isPossible = true;
            place(album, {0, 0}, {width, line.heightIn(width)});
            if (!m_isPossible)
                return {};
            m_hung.size = {width, line.heightIn(width) + foot};
            if (measure() < same)
                return isRoomForWords(album) ? m_hung : HungAlbum();
        }
        return {};
    }

private:
    struct Line {
        double slope = 0, base = 0;
        double heightIn(double width) const { return slope * width + base; }
        double widthIn(double height) const { return (height - base) / slope; }
    };

    // The height is linear in the spare room, so one trial point shows what each point brings.
    // Words above pictures in 300 of 340 points get 40 more. Beside a picture of form 1.5, each
    // point of their width takes 2/3 off the height, so getting from 400 down to 340 takes 90. A
    // negative result would squeeze the words and is refused.
    bool fill(const AlbumNode& album, const QSizeF& room)
    {
        const double height = lineOf(album).heightIn(room.width());
        m_spare += 1;
        const double more = lineOf(album).heightIn(room.width()) - height;
        m_spare += (room.height() - height) / more - 1;
        return more != 0 && m_spare > 0;
    }

    double widthOf(const AlbumNode& words) const { return words.width * m_width + m_spare; }

    // Captions hang below the line in which pictures side by side end.
    double footOf(const AlbumNode& node) const
    {
        double foot = node.kind == AlbumNode::Picture ? m_below[node.picture] : 0;
        // A row needs room for its deepest caption. In a column each pass overwrites the last, so
        // only the lowest node counts; captions further up are part of the column's own height.
        for (const AlbumNode& one : node.nodes)
            foot = node.kind == AlbumNode::Row ? std::max(foot, footOf(one)) : footOf(one);
        return foot;
    }

    Line lineOf(const AlbumNode& node) const
    {
        if (node.kind == AlbumNode::Picture)
            return {1 / m_sizes.forms[node.picture], 0};
        if (node.kind == AlbumNode::Words)
            return {0, m_words + m_spare};
        return node.kind == AlbumNode::Row ? lineOfRow(node) : lineOfColumn(node);
    }

    // Solves for the one height at which all widths, gaps and words add up to the row's width.
    // Forms 1.5 and 0.75 with a gap of 10 in a width of 460 give 450 / 2.25 = 200 high, so 300 and
    // 150 wide.
    Line lineOfRow(const AlbumNode& row) const
    {
        double slopes = 0, widths = m_sizes.gap * (row.nodes.size() - 1);
        for (const AlbumNode& one : row.nodes) {
            if (one.kind == AlbumNode::Words) {
                widths += widthOf(one);
                continue;
            }
            const Line line = lineOf(one);
            slopes += 1 / line.slope;
            widths -= line.base / line.slope;
        }
        return {1 / slopes, -widths / slopes};
    }

    // All nodes share the width, so slopes and bases simply add up. The caption below the last
    // node is left out, because footOf() accounts for it.
    Line lineOfColumn(const AlbumNode& column) const
    {
        Line all;
        double above = 0; // what the one before it needs for captions and the gap
        for (const AlbumNode& one : column.nodes) {
            const Line line = lineOf(one);
            all.slope += line.slope;
            all.base += line.base + above;
            above = footOf(one) + gapBelow(column, one);
        }
        return all;
    }

    // Words bring their own air.
    double gapBelow(const AlbumNode& column, const AlbumNode& one) const
    {
        // The index comes from the address, so `one` must be the element inside the column's own
        // list, not a copy.
        const int next = int(&one - column.nodes.constData()) + 1;
        const bool isBesideWords =
            one.kind == AlbumNode::Words || (next < column.nodes.size() && column.nodes[next].kind == AlbumNode::Words);
        return isBesideWords ? 0 : m_sizes.gap;
    }

    void place(const AlbumNode& node, QPointF corner, const QSizeF& size)
    {
        // Words may have no height yet, as theirs is zero in the first round of an album that
        // doesn't fill the room.
        m_isPossible &= size.width() > 0 && (size.height() > 0 || node.kind == AlbumNode::Words);
        if (node.kind == AlbumNode::Picture)
            m_hung.pictures[node.picture] = {corner, size};
        if (node.kind == AlbumNode::Words)
            m_hung.words = {corner, size};
        for (const AlbumNode& one : node.nodes) {
            const Line line = lineOf(one);
            if (node.kind == AlbumNode::Row) {
                // Words have a slope of zero, so widthIn() would divide by it; their width comes
                // from their share instead.
                const double width = one.kind == AlbumNode::Words ? widthOf(one) : line.widthIn(size.height());
                place(one, corner, {width, size.height()});
                corner.rx() += width + m_sizes.gap;
            } else {
                const double height = line.heightIn(size.width());
                place(one, corner, {size.width(), height});
                corner.ry() += height + footOf(one) + gapBelow(node, one);
            }
        }
    }

    // By how much texts need more or less room than was thought.
    double measure()
    {
        // Also stores the new heights, so the next round starts from them.
        double most = 0;
        const auto take = [&](double& known, double found) {
            most = std::max(most, std::abs(known - found));
            known = found;
        };
        for (int picture = 0; picture < m_below.size(); ++picture)
            take(m_below[picture], m_sizes.below(picture, m_hung.pictures[picture].width()));
        // Stays null where the album has no words, since place() then never sets it.
        if (!m_hung.words.isNull())
            take(m_words, m_sizes.heightOfWords(m_hung.words.width()));
        return most;
    }

    // In a row it is as high as the pictures.
    bool isRoomForWords(const AlbumNode& node) const
    {
        // In a column the height given still comes from the previous measure, which may be off by
        // almost half a point. This allowance lets that pass.
        constexpr double hardly = 1; // point
        return (node.kind != AlbumNode::Words || m_words < m_hung.words.height() + hardly) &&
               std::all_of(node.nodes.begin(), node.nodes.end(), [&](auto& one) { return isRoomForWords(one); });
    }

    const AlbumSizes& m_sizes;
    const double m_width; // of the room
    QVector<double> m_below;
    double m_words = 0; // their height
    // Serves as width in a row and as height in a column. One value is enough because an album
    // holds a single Words node.
    double m_spare = 0; // for words
    HungAlbum m_hung;
    bool m_isPossible = true;
};

// A row is opened up so that the words stand among its pictures as one more node; anything else
// becomes the second node of a new row.
Nodes besideRow(const AlbumNode& row, const AlbumNode& text)
{
    const Nodes pictures = row.kind == AlbumNode::Row ? row.nodes : Nodes(1, row);
    return {joined(AlbumNode::Row, Nodes(1, text) + pictures), joined(AlbumNode::Row, pictures + Nodes(1, text))};
}

} // namespace

Nodes albumsOf(const QVector<int>& pictures)
{
    constexpr int few = 4;
    const int depth = pictures.size() > few ? 2 : 3; // more would look cut up
    return partings(pictures, AlbumNode::Row, depth) + partings(pictures, AlbumNode::Column, depth);
}

// A row of two pictures with one width gives twelve albums: words above, below, left and right of
// the row, and the same four for each picture. A column as a whole gets none beside it, but its
// parts do.
Nodes withWords(const AlbumNode& album, const QVector<double>& widths)
{
    const AlbumNode text{AlbumNode::Words};
    Nodes all{joined(AlbumNode::Column, {text, album}), joined(AlbumNode::Column, {album, text})};
    if (album.kind != AlbumNode::Column)
        for (const double width : widths)
            all += besideRow(album, {AlbumNode::Words, 0, width});
    for (int side = 0; side < album.nodes.size(); ++side)
        for (const AlbumNode& other : withWords(album.nodes[side], widths)) {
            // The copy detaches when its node is replaced, so `album` stays as it was for the next
            // one.
            all += album;
            all.last().nodes[side] = other;
        }
    return all;
}

HungAlbum hang(const AlbumNode& album, const AlbumSizes& sizes, const QSizeF& room, bool fills)
{
    return Hanger(sizes, room.width()).hang(album, room, fills);
}

static QVector<int> fromLeftToRight(const QVector<QRectF>& pictures)
{
    QVector<int> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](int one, int other) { return pictures[one].left() < pictures[other].left(); });
    return order;
}

HungAlbum hangOnLine(const QVector<QRectF>& pictures, const AlbumSizes& sizes, const QSizeF& room)
{
    constexpr double step = 0.01, hardlySmaller = 0.97;
    double widths = 0, highest = 0;
    for (const QRectF& one : pictures) {
        widths += one.width();
        highest = std::max(highest, one.height());
    }
    const double gaps = sizes.gap * (pictures.size() - 1);
    // Starts at the scale that fills the width and goes down until the height fits too. Widths of
    // 300 and 400 with a gap of 20 in a room of 762 start at 742 / 700 = 1.06, then try 1.05 and
    // so on.
    for (double scale = (room.width() - gaps) / widths; scale >= hardlySmaller; scale -= step) {
        double below = 0;
        for (int i = 0; i < pictures.size(); ++i)
            below = std::max(below, sizes.below(i, scale * pictures[i].width()));
        if (scale * highest + below > room.height())
            continue;
        HungAlbum hung{{scale * widths + gaps, scale * highest + below}, QVector<QRectF>(pictures.size()), {}};
        double left = 0;
        // Placed by their left edges, but stored under their own index, so the result matches the
        // list given.
        for (const int next : fromLeftToRight(pictures)) {
            const QRectF& one = pictures[next];
            // Lower pictures start further down, so that all bottoms meet on the line.
            hung.pictures[next] = {{left, scale * (highest - one.height())}, scale * one.size()};
            left = hung.pictures[next].right() + sizes.gap;
        }
        return hung;
    }
    return {};
}
