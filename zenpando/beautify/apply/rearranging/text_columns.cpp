/*
 * Reworks places already computed for the blocks of a slide, so that texts and pictures stand to
 * each other much as they did before. withFormerAir first narrows texts that came too near a
 * picture, then stacks the texts of a column anew, and gives up the whole result if blocks meet or
 * hang too low. asCloseAsBefore stands apart from that and handles one text and one figure that
 * have changed sides. In both, places and blocks share their indices, and the caller's places stay
 * untouched because the work is done on a copy.
 */
#include "zenpando/beautify/apply/rearranging/text_columns.h"

#include "host/document/shape.h"
#include "zenpando/document/base/geometry.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Touching edges don't count: blocks from 0 to 100 and from 100 to 200 share no column.
bool shareColumn(const QRectF& one, const QRectF& other)
{
    return one.left() < other.right() && other.left() < one.right();
}

// The text and those below it, from above. Empty where a picture stands among them, or two beside each other.
std::vector<int> columnBelow(int first, const std::vector<SlideBlock>& blocks, const QVector<QRectF>& places)
{
    std::vector<int> column;
    for (int i = 0; i < places.size(); ++i) {
        if (!shareColumn(places[i], places[first]))
            continue;
        // A text with another one above it gets an empty column too, so a column is arranged once,
        // from its topmost text.
        if (RoomBlock::isFigure(blocks[size_t(i)].kind) || places[i].top() < places[first].top())
            return {};
        column.push_back(i);
    }
    std::ranges::sort(column, {}, [&](int text) { return places[text].top(); });
    const auto overlap = [&](int one, int next) { return places[next].top() < places[one].bottom(); };
    return std::ranges::adjacent_find(column, overlap) == column.end() ? column : std::vector<int>();
}

// As it was, where nothing stood between them. Texts that come together stand close.
double gapBetween(int one, int next, const std::vector<SlideBlock>& blocks, const QVector<QRectF>& places)
{
    const QRectF &above = blocks[size_t(one)].frame, &below = blocks[size_t(next)].frame;
    const auto standsBetween = [&](const SlideBlock& block) {
        return shareColumn(block.frame, below) && block.frame.top() > above.top() && block.frame.top() < below.top();
    };
    // Judged by the former frames, not by the new places: the two shared a column, didn't overlap,
    // and no block of that column began between their tops.
    const bool wereNeighbours =
        shareColumn(above, below) && above.bottom() <= below.top() && std::ranges::none_of(blocks, standsBetween);
    constexpr double close = 28; // points
    // Texts that weren't neighbours keep their new distance up to 28 points: 50 becomes 28, while
    // 10 stays 10.
    return wereNeighbours ? below.top() - above.bottom() : std::min(close, places[next].top() - places[one].bottom());
}

void keepColumns(const std::vector<SlideBlock>& blocks, QVector<QRectF>& places, double highest, double lowest)
{
    for (int first = 0; first < places.size(); ++first) {
        const std::vector<int> column = columnBelow(first, blocks, places);
        if (column.size() < 2)
            continue;
        // The column may reach down to the lowest line, or further where one of its texts did so
        // before.
        double line = places[first].top(), heights = 0, end = lowest;
        QRectF figure;
        for (int i = 0; i < places.size(); ++i)
            if (RoomBlock::isFigure(blocks[size_t(i)].kind) && areSideBySide(places[i], places[first])) {
                figure = places[i];
                // A figure beside the first text can only raise the start here, and not above the
                // highest line for texts.
                line = std::min(line, std::max(figure.top(), highest));
            }
        double left = places[first].left();
        for (const int text : column)
            left = std::min(left, places[text].left());
        std::vector<double> gaps{0};
        for (size_t i = 0; i < column.size(); ++i) {
            // Moves the left edge alone, so a text that began further in gets wider and keeps its
            // height.
            places[column[i]].setLeft(left);
            heights += places[column[i]].height();
            end = std::max(end, blocks[size_t(column[i])].frame.bottom());
            if (i > 0)
                gaps.push_back(gapBetween(column[i - 1], column[i], blocks, places));
        }
        const double all = std::accumulate(gaps.begin(), gaps.end(), 0.0);
        // A column shorter than the figure starts level with it, even if that lowers the texts.
        // Without a figure the height is 0 and the start stays as it is.
        if (heights + all < figure.height())
            line = std::max(figure.top(), highest);
        // Gaps shrink together when room is short, but don't grow. From 100 to 400 with texts of
        // 250 in height, 50 points are left; for gaps of 100 in sum the share is 0.5. Without gaps
        // there is nothing to divide by.
        const double share = all > 0 ? std::clamp((end - line - heights) / all, 0.0, 1.0) : 1;
        for (size_t i = 0; i < column.size(); ++i) {
            // The first gap is 0, so the first text stands right at the line.
            places[column[i]].moveTop(line + share * gaps[i]);
            line = places[column[i]].bottom();
        }
    }
}

// As far as they need no more lines than before.
void keepAirBesidePictures(const std::vector<SlideBlock>& blocks, QVector<QRectF>& places, double most,
                           const std::function<double(int text, double width)>& heightOf)
{
    // One of the two differences is the distance, the other is negative. For 100 to 300 and 340 to
    // 500 they are -400 and 40, which gives 40. Overlapping blocks give a negative result.
    const auto airBetween = [](const QRectF& one, const QRectF& other) {
        return std::max(one.left() - other.right(), other.left() - one.right());
    };
    for (int text = 0; text < places.size(); ++text)
        for (int figure = 0; figure < places.size(); ++figure) {
            const SlideBlock &words = blocks[size_t(text)], &picture = blocks[size_t(figure)];
            if (words.kind != RoomBlock::Text || !RoomBlock::isFigure(picture.kind) ||
                !areSideBySide(words.frame, picture.frame) || !areSideBySide(places[text], places[figure]))
                continue;
            // Formerly 60 apart, with 48 as the most and 20 now, the text lacks 28 points.
            const double lack =
                std::min(most, airBetween(words.frame, picture.frame)) - airBetween(places[text], places[figure]);
            if (lack <= 0)
                continue;
            const double highest = words.frame.height() + 1;
            const bool isAtLeft = places[text].left() < places[figure].left();
            // The text gives way at the edge that faces the picture, by the whole lack if
            // possible, else by less: 28, then 21, 14 and 7 points. If it would get higher than
            // before even then, its place stays.
            for (const double share : {1.0, 0.75, 0.5, 0.25}) {
                QRectF place = places[text].adjusted(isAtLeft ? 0 : share * lack, 0, isAtLeft ? -share * lack : 0, 0);
                // heightOf takes the number of the shape, not that of the block.
                place.setHeight(heightOf(words.shapes.front(), place.width()));
                if (place.height() <= highest) {
                    places[text] = place;
                    break;
                }
            }
        }
}

} // namespace

QVector<QRectF> withFormerAir(const std::vector<SlideBlock>& blocks, const QVector<QRectF>& places, double pageWidth,
                              double highest, double lowest,
                              const std::function<double(int text, double width)>& heightOf)
{
    constexpr double mostBeside = 0.05; // of the page's width
    QVector<QRectF> spaced = places;
    keepAirBesidePictures(blocks, spaced, mostBeside * pageWidth, heightOf);
    // Comes second, since narrowing can change the heights from which the column is stacked.
    keepColumns(blocks, spaced, highest, lowest);
    for (int i = 0; i < spaced.size(); ++i) {
        // A block is told from the others by its address, so the search must run over spaced
        // itself and not over a copy.
        const auto meets = [&](const QRectF& other) { return &other != &spaced[i] && other.intersects(spaced[i]); };
        // One block that meets another or ends too low discards the changes to the others as well.
        // The point added allows for rounding.
        if (std::ranges::any_of(std::as_const(spaced), meets) ||
            spaced[i].bottom() > std::max({lowest, places[i].bottom(), blocks[size_t(i)].frame.bottom()}) + 1)
            return places;
    }
    return spaced;
}

QVector<QRectF> asCloseAsBefore(const std::vector<SlideBlock>& blocks, const QVector<QRectF>& places,
                                const std::vector<Shape*>& shapes)
{
    if (places.size() != 2)
        return places;
    // If neither block is a text, this picks the second one, and the test of kinds below turns it
    // away.
    const int text = blocks[0].kind == RoomBlock::Text ? 0 : 1, figure = 1 - text;
    QRectF words = blocks[size_t(text)].frame;
    const QRectF& picture = blocks[size_t(figure)].frame;
    if (blocks[size_t(text)].kind != RoomBlock::Text || !RoomBlock::isFigure(blocks[size_t(figure)].kind) ||
        !areSideBySide(words, picture) || !areSideBySide(places[text], places[figure]))
        return places;
    Shape& shape = *shapes[size_t(blocks[size_t(text)].shapes.front())];
    const QRectF inside = shape.frame().marginsRemoved(marginsOf(shape));
    const double width = inside.width();
    words.setLeft(inside.left()); // with the marks of a list
    const bool isAtLeft = places[text].left() < places[figure].left();
    // Left alone are texts that kept their side, that are no wider than before, or whose lines
    // aren't aligned left: for those the left edge of the frame doesn't tell where the words
    // begin.
    if (isAtLeft == (words.left() < picture.left()) || places[text].width() <= width ||
        shape.textFrame().textRange().paragraphFormat().alignment() != AlignLeft)
        return places;
    const double gap = std::max(words.left() - picture.right(), picture.left() - words.right());
    const double all = words.width() + gap + places[figure].width();
    const QRectF room = places[text] | places[figure], former = words | picture;
    if (all > room.width())
        return places;
    // The pair starts where it formerly did, shifted as little as needed to lie within the room of
    // both new places. With a room from 50 to 850 and 500 points for the pair, the start lies
    // between 50 and 350.
    const double start = std::clamp(former.left(), room.left(), room.right() - all);
    QVector<QRectF> close = places;
    close[figure].moveLeft(isAtLeft ? start + words.width() + gap : start);
    // At the right, the text hangs on the figure's new edge, so the figure has to be moved first.
    close[text].moveLeft(isAtLeft ? start : close[figure].right() + gap);
    // The width is the former one, unless the figure or the edge of the room comes sooner.
    close[text].setSize(
        {std::min(width, isAtLeft ? words.width() + gap : room.right() - close[text].left()), words.height()});
    return close;
}
