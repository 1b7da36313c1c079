/*
 * Gives pictures in a row one common height and places their texts below them. framesInEvenRow
 * first looks for pictures with texts below, then for pictures with one text at their right, and
 * both searches end in the same Figures. It then tries heights from the largest down, each in an
 * EvenRow that works out all places in its constructor, and takes the first that fits. The result
 * has a frame for each shape, null where a shape is not part of the row, and is empty where no
 * height fits.
 */
#include "zenpando/beautify/apply/rearranging/figure_row.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/document/base/geometry.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Item {
    int number; // of its shape
    QRectF place;
    bool isLine = false; // a text that stays on its only one
};

struct Figure {
    Item picture;
    std::vector<Item> words; // from above
    double widthFor(double height) const { return height * picture.place.width() / picture.place.height(); }
};

struct Figures {
    std::vector<Figure> row; // from the left
    double end = 1e6;        // where a remark on all of them begins
};

bool standInRow(const std::vector<Figure>& row)
{
    constexpr double level = 0.75; // of the lower one
    // Compares neighbours only, so the row has to be sorted from the left. Pictures 100 and 200
    // high may have their centres 75 apart.
    return std::ranges::adjacent_find(row, [](const Figure& one, const Figure& other) {
               const QRectF &first = one.picture.place, &second = other.picture.place;
               return !areSideBySide(first, second) || std::abs(first.center().y() - second.center().y()) >
                                                           level * std::min(first.height(), second.height());
           }) == row.end();
}

double sharedWidth(const QRectF& one, const QRectF& other)
{
    // Below zero where there is a gap: 0 to 100 and 130 to 200 give -30, 0 to 100 and 60 to 200
    // give 40.
    return std::min(one.right(), other.right()) - std::max(one.left(), other.left());
}

// A last line far below all others says something about all pictures, too.
void takeOutRemark(Figures& figures)
{
    constexpr double far = 20; // points
    for (Figure& one : figures.row) {
        const size_t count = one.words.size();
        const double top = count > 1 ? one.words.back().place.top() : 0;
        const auto endsAbove = [&](const Figure& other) {
            return &other == &one || other.words.empty() || other.words.back().place.bottom() < top;
        };
        // The count is tested first, as count - 2 would wrap around for fewer than two texts.
        // Below a text that ends at 300, a last one at 325 is taken for a remark, one at 315
        // isn't.
        if (count < 2 || top < one.words[count - 2].place.bottom() + far ||
            !std::ranges::all_of(figures.row, endsAbove))
            continue;
        figures.end = std::min(figures.end, top);
        // Otherwise EvenRow would move the remark along with this one picture.
        one.words.pop_back();
    }
}

// Without words, from the left.
std::vector<Figure> picturesOf(const std::vector<Shape*>& shapes, const std::vector<int>& moving)
{
    std::vector<Figure> pictures;
    for (const int number : moving)
        if (Shape& shape = *shapes[size_t(number)]; isPicture(shape)) {
            if (shape.rotation() != 0)
                return {};
            pictures.push_back({{number, shape.frame()}, {}});
        }
    std::ranges::sort(pictures, {}, [](const Figure& one) { return one.picture.place.left(); });
    return pictures;
}

// None where a text is not below its picture, or a picture has none.
Figures figuresWithWordsBelow(const std::vector<Shape*>& shapes, const std::vector<int>& moving)
{
    Figures figures{picturesOf(shapes, moving)};
    if (figures.row.size() < 2 || !standInRow(figures.row))
        return {};
    for (const int number : moving) {
        Shape& shape = *shapes[size_t(number)];
        if (isPicture(shape))
            continue;
        const QRectF words = seenPlace(shape);
        const auto isAbove = [&](const Figure& one) {
            return sharedWidth(one.picture.place, words) > one.picture.place.width() / 2;
        };
        // Tested before the kind of shape: whatever lies under more than half of two pictures
        // limits the room from below, belongs to no figure and so keeps a null frame.
        if (std::ranges::count_if(figures.row, isAbove) > 1) {
            figures.end = std::min(figures.end, words.top());
            continue;
        }
        Figure& own = *std::ranges::max_element(
            figures.row, {}, [&](const Figure& one) { return sharedWidth(one.picture.place, words); });
        // One text without a clear picture gives up the whole row. A text 200 wide needs at least
        // 100 of it in line with the picture, and may begin over the picture's lower half.
        if (!isFlowingText(shape) || sharedWidth(own.picture.place, words) < words.width() / 2 ||
            words.top() < own.picture.place.center().y())
            return {};
        own.words.push_back({number, words, shape.textFrame().textRange().lineCount() == 1});
    }
    for (Figure& one : figures.row)
        std::ranges::sort(one.words, {}, [](const Item& text) { return text.place.top(); });
    takeOutRemark(figures);
    // Has to wait until all remarks are known, as each of them can move the end further up, over
    // words that were accepted before.
    const auto isWordless = [&](const Figure& one) {
        return one.words.empty() || one.words.back().place.bottom() > figures.end;
    };
    return std::ranges::any_of(figures.row, isWordless) ? Figures() : figures;
}

// Pictures below each other come one after the other.
void orderByColumns(std::vector<Figure>& figures)
{
    const auto areInColumn = [](const Figure& one, const Figure& other) {
        return sharedWidth(one.picture.place, other.picture.place) > 0;
    };
    // Needs pictures sorted by their left edges, as a column is a run of neighbours that share
    // width with its first one. From 0 to 100, 10 to 110 and 150 to 250, the first two form a
    // column and the third stands alone.
    for (auto column = figures.begin(); column != figures.end();) {
        const auto end =
            std::find_if_not(column, figures.end(), [&](const Figure& one) { return areInColumn(*column, one); });
        std::sort(column, end, [](const Figure& one, const Figure& other) {
            return one.picture.place.top() < other.picture.place.top();
        });
        column = end;
    }
}

// Each with one text at its right, which gets below it.
Figures figuresWithWordsBeside(const std::vector<Shape*>& shapes, const std::vector<int>& moving)
{
    constexpr size_t fewest = 3, most = 6;
    constexpr double farthest = 0.06, air = 0.012; // of the page's width
    constexpr int longestName = 24;
    Figures figures{picturesOf(shapes, moving)};
    // As many texts as pictures, and each text below takes a picture that has none yet: so no
    // picture is left without words, which EvenRow couldn't handle.
    if (figures.row.size() < fewest || figures.row.size() > most || moving.size() != 2 * figures.row.size())
        return {};
    const double page = shapes.front()->page().size().width();
    for (const int number : moving) {
        Shape& shape = *shapes[size_t(number)];
        if (isPicture(shape))
            continue;
        const QRectF words = seenPlace(shape);
        // On a page 960 wide, the text has to begin less than 57.6 to the right of its picture.
        const auto own = std::ranges::find_if(figures.row, [&](const Figure& one) {
            const double gap = words.left() - one.picture.place.right();
            return one.words.empty() && gap > 0 && gap < farthest * page && areSideBySide(one.picture.place, words);
        });
        if (!isFlowingText(shape) || own == figures.row.end())
            return {};
        // Not where the text stands, but where it would stand below its picture. EvenRow measures
        // the gap between picture and words from these places, here 11.52 on a page 960 wide.
        const QPointF below(own->picture.place.left(), own->picture.place.bottom() + air * page);
        const TextRange range = shape.textFrame().textRange();
        own->words.push_back({number, {below, words.size()}, range.lineCount() == 1 && range.length() <= longestName});
    }
    // From here on the row is no longer sorted from the left. EvenRow places the pictures in this
    // order, so two columns of two become a row with the first column's pictures in front.
    orderByColumns(figures.row);
    return figures;
}

constexpr double leastGap = 0.025, mostGap = 0.08; // of the page's width

// For one height of all pictures. Texts of one line stay on it: where they are wider than their picture, all pictures
// stand further apart.
class EvenRow
{
public:
    using HeightOf = std::function<double(int text, double width)>;
    // Needs two pictures or more, as the free width is divided by the gaps between them, and words
    // for each, as airIn reads the first of them. An early return leaves the frames empty, which
    // makes fits() false.
    EvenRow(const std::vector<Shape*>& shapes, const std::vector<Figure>& row, double height, const QRectF& room,
            const HeightOf& heightOf)
        : m_shapes(shapes)
        , m_room(room)
        , m_heightOf(heightOf)
    {
        const double page = shapes.front()->page().size().width(), gaps = double(row.size() - 1);
        double widths = 0, overhang = 0;
        for (const Figure& one : row) {
            widths += one.widthFor(height);
            overhang = std::max(overhang, lineWidthIn(one) - one.widthFor(height));
        }
        // With three pictures 200 wide, a room of 860 and a page of 960, most is 130 and least 24,
        // so the gap becomes 76.8. An overhang of 60 raises least to 84, and the gap with it.
        // Pictures 280 wide leave only 10 for each gap, so this height is given up.
        const double most = (room.width() - widths) / gaps, least = leastGap * page + overhang;
        const double gap = std::min(most, std::max(least, mostGap * page));
        if (gap < least)
            return;
        m_frames.resize(int(shapes.size()));
        const double air = std::max(0.0, airIn(*std::ranges::min_element(row, {}, airIn)));
        // Laid out from a top of 0 at first, as the row can be placed only once the end of its
        // longest words is known.
        QRectF picture(room.center().x() - (widths + gap * gaps) / 2, 0, 0, height);
        double top = room.bottom(), end = 0;
        for (const Figure& one : row) {
            picture.setWidth(one.widthFor(height));
            m_frames[one.picture.number] = picture;
            // Words may spread into the gap beside their picture, except for the least gap, which
            // stays free between the texts of neighbours.
            end = std::max(
                end, placeWords(one.words, picture.adjusted(0, 0, gap - leastGap * page, air), picture.center().x()));
            picture.moveLeft(picture.right() + gap);
            top = std::min(top, one.picture.place.top());
        }
        m_fits &= end <= room.height();
        // The row begins where the highest picture stood, or further up if it would pass the
        // bottom. In a room from 100 to 500, a former top of 180 and an end of 350 let it begin at
        // 150.
        for (ShapeFrame& frame : m_frames)
            if (!frame.isNull())
                frame.translate(0, std::max(room.top(), std::min(top, room.bottom() - end)));
    }

    bool fits() const { return m_fits && !m_frames.isEmpty(); }
    const ShapeFrames& frames() const { return m_frames; }

private:
    static double airIn(const Figure& one) { return one.words.front().place.top() - one.picture.place.bottom(); }

    static double lineWidthIn(const Figure& one)
    {
        constexpr double surely = 8; // points more than the words have: heights are known for some widths only
        double widest = 0;
        for (const Item& text : one.words)
            widest = std::max(widest, text.isLine ? text.place.width() + surely : 0);
        return widest;
    }

    // Below what is above them, with the gaps that they had. Where they end.
    double placeWords(const std::vector<Item>& texts, const QRectF& above, double middle)
    {
        constexpr double endless = 4000;
        // Starts at the first text's own top, so that no gap is added for it: the air below the
        // picture is already in the given rectangle.
        double line = above.bottom(), formerLine = texts.front().place.top();
        for (const Item& text : texts) {
            Shape& shape = *m_shapes[size_t(text.number)];
            const bool isCentred = shape.textFrame().textRange().paragraphFormat().alignment() == AlignCenter;
            const double width = isCentred ? above.width() : std::min(above.width(), m_room.right() - above.left());
            line += std::max(0.0, text.place.top() - formerLine);
            QRectF words(above.left(), line, width, m_heightOf(text.number, width));
            if (isCentred)
                words.moveLeft(middle - width / 2);
            m_frames[text.number] = words.marginsAdded(marginsOf(shape));
            // So wide a text breaks only at its own line ends. If it is higher at the real width,
            // its line has wrapped, and this height doesn't fit.
            m_fits &= !text.isLine || words.height() <= m_heightOf(text.number, endless) + 1;
            line = words.bottom();
            formerLine = text.place.bottom();
        }
        return line;
    }

    const std::vector<Shape*>& m_shapes;
    const QRectF m_room;
    const HeightOf& m_heightOf;
    ShapeFrames m_frames;
    bool m_fits = true;
};

} // namespace

ShapeFrames framesInEvenRow(const std::vector<Shape*>& shapes, const std::vector<int>& moving, QRectF room,
                            const std::function<double(int text, double width)>& heightOf)
{
    constexpr double step = 4;                       // points
    constexpr double mostGrowth = 1.6, least = 0.87; // of their height
    Figures figures = figuresWithWordsBelow(shapes, moving);
    if (figures.row.empty())
        figures = figuresWithWordsBeside(shapes, moving);
    if (figures.row.empty())
        return {};
    const double page = shapes.front()->page().size().width();
    room.setBottom(std::min(room.bottom(), figures.end - leastGap * page));
    const auto heightOfPicture = [](const Figure& one) { return one.picture.place.height(); };
    const double lowest = heightOfPicture(*std::ranges::min_element(figures.row, {}, heightOfPicture));
    const double highest = heightOfPicture(*std::ranges::max_element(figures.row, {}, heightOfPicture));
    // Pictures 100 and 150 high are tried from 160 down, as long as the height is above 130.5. For
    // 100 and 200 the start of 160 is already below the limit of 174, so nothing is tried.
    for (double height = std::min(room.height(), mostGrowth * lowest); height > least * highest; height -= step)
        if (const EvenRow row(shapes, figures.row, height, room, heightOf); row.fits())
            return row.frames();
    return {};
}
