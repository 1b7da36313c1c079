/*
 * Lays captioned pictures out as cards in rows, the picture across the head and the words below.
 * The entry function makes a Layout for one set of parts; its run() refuses unsuitable ones,
 * settles the forms of the frames and then searches losses, rooms and airs from the mildest on.
 * For a room and an air, sizes() lists what fits with its merit, and place() writes the cards of
 * the first size that stands free into PartCards. The members for room, gap, padding and loss are
 * shared by all these steps and must be set before anything is measured.
 */
#include "service/composing/rearranging/headed_cards.h"

#include "service/composing/rearranging/photo_crop.h"
#include "service/composing/rearranging/rearranger.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;
using Part = SameParts::Part;

// In points, on a slide of the usual size.
constexpr double goodLetters = 24;
// Both are multiplied by the drawing's scale in take() before use.
struct Air {
    double between, within; // cards
};
constexpr Air usual{16, 12}, close{12, 10}, closest{8, 8};

constexpr double surely = 0.95; // of a width: fonts differ
constexpr double alike = 1.015; // forms
constexpr double rim = 3;       // around pictures in the page's own colour, which would end nowhere

struct Sizes {
    double picture = 0; // height of them all
    double wider = 1;   // against whole photos, which lose as much of their height
    double raised = 1;  // letters
    double words = 0;   // height of the longest caption
    // Stands for "nothing fits": fit() starts from it and reports failure if it is still there at
    // the end.
    double merit = -1e9;
    bool breaksLines = false;
};

// What cards may cost, from the least.
struct Loss {
    double lines; // more than the user has, where letters hardly grow
    double wider; // frames of photos, against whole ones
};
// Tried in this order, so photos are cut by up to 1.3 before the words may take more than 0.8 of a
// line extra.
constexpr Loss losses[] = {{0.8, 1}, {0.8, 1.3}, {1.3, 1.3}};

struct Attempt {
    QRectF room;
    Air air;
    QVector<Sizes> sizes; // that fit, from the best
};

class Layout
{
public:
    // Rows are rounded up: 7 parts in 3 columns give (7 + 2) / 3 = 3 rows.
    Layout(Drawing& drawing, PartCards& cards, int columns, const QRectF& room)
        : m_drawing(drawing)
        , m_cards(cards)
        , m_parts(cards.found.parts)
        , m_columns(columns)
        , m_rows((m_parts.size() + columns - 1) / columns)
        , m_room(room)
        , m_scale(drawing.scale)
    {
    }

    bool run()
    {
        // This comes before anything takes the first figure of a part or divides by its height,
        // since isCaptioned() ensures that there is one figure and that it is not empty.
        if (m_columns < 2 || !m_cards.rules.isEmpty() || !m_cards.middle.isEmpty() ||
            !std::all_of(m_parts.begin(), m_parts.end(), [&](const Part& part) { return isCaptioned(part); }))
            return false;
        QVector<QRectF> figures;
        for (const Part& part : m_parts) {
            m_photos.emplace_back(m_drawing, part.figures.first());
            figures += part.figure;
            m_forms += formOf(part);
            // One picture without edges gives all cards the rim, so that the pictures stay on one
            // level and the cards alike.
            if (!m_photos.back().hasEdges())
                m_rim = rim * m_scale;
        }
        m_areUneven = areUneven(figures);
        // Columns line up over several rows only if all frames have nearly one form; in a single
        // row each card may have its own width.
        return m_areUneven ? layUneven() : (m_rows == 1 || haveOneForm(alike)) && layOnPage();
    }

private:
    // In frames of one form, where that costs them little of their edges.
    bool layUneven()
    {
        constexpr double nearlyAlike = 2;
        // A copy, because narrowest and widest point into it while m_forms is overwritten.
        const QVector<double> own = m_forms;
        const auto [narrowest, widest] = std::minmax_element(own.begin(), own.end());
        // The geometric mean changes the narrowest and the widest by the same factor: forms of 1
        // and 2 both become 1.41.
        m_forms.fill(std::sqrt(*narrowest * *widest));
        if (layOnPage())
            return true;
        m_forms = own;
        // With their own forms again, a single row bears a ratio below 2, several rows one below
        // 1.015.
        return haveOneForm(m_rows == 1 ? nearlyAlike : alike) && layOnPage();
    }

    bool layOnPage()
    {
        const QRectF room = m_room;
        QVector<QRectF> rooms{room};
        // The room the parts take up now may reach beyond the given one; it is tried second, and
        // only if it adds something.
        if (const QRectF wider = room | ownRoom(); wider != room)
            rooms += wider;
        const bool isLaid = std::any_of(std::begin(losses), std::end(losses), [&](const Loss& one) {
            m_loss = one;
            return layIn(rooms);
        });
        // take() has changed m_room during the search, and layUneven() may call this a second
        // time, which has to begin with the given room.
        m_room = room;
        return isLaid;
    }

    bool layIn(const QVector<QRectF>& rooms)
    {
        // Sizes that break lines wait here until all rooms and airs have been tried without such
        // breaks. The room and air are kept with them, as place() needs the same gap and padding
        // with which the sizes were measured.
        QVector<Attempt> broken;
        for (const QRectF& room : rooms)
            for (const Air& air : {usual, close, closest}) {
                take(room, air);
                const Attempt attempt{room, air, sizes()};
                if (placeBest(attempt, false))
                    return true;
                broken += attempt;
            }
        return std::any_of(broken.begin(), broken.end(), [&](const Attempt& one) { // less air was the lesser evil
            take(one.room, one.air);
            return placeBest(one, true);
        });
    }

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    static double formOf(const Part& part) { return part.figure.width() / part.figure.height(); }

    void take(const QRectF& room, const Air& air)
    {
        m_room = room;
        m_gap = air.between * m_scale;
        m_padding = air.within * m_scale;
    }

    // The sizes come sorted by merit, so the first that finds a free place is the best one
    // possible here.
    bool placeBest(const Attempt& attempt, bool breaksLines)
    {
        return std::any_of(attempt.sizes.begin(), attempt.sizes.end(),
                           [&](const Sizes& one) { return one.breaksLines == breaksLines && place(one); });
    }

    // A photo with straight edges, and words that nobody has put on anything.
    bool isCaptioned(const Part& part) const
    {
        // Anything already behind or between the parts, such as a panel, plates or rules, rules
        // them out.
        if (part.panel >= 0 || part.figures.size() != 1 || part.pictures != 1 || part.figure.isEmpty() ||
            !part.plates.isEmpty() || !part.rules.isEmpty())
            return false;
        const QRectF& first = m_drawing.letters[part.texts.first()];
        // Only the first text is checked for its place: its middle has to be below the picture,
        // and it must share some of the picture's width.
        return !m_drawing.isWriting(part.figures.first()) && PhotoCrop(m_drawing, part.figures.first()).isPlain() &&
               first.center().y() > part.figure.bottom() && first.left() < part.figure.right() &&
               first.right() > part.figure.left();
    }

    bool haveOneForm(double within) const
    {
        // For a limit of 1.015, forms of 1.50 and 1.52 pass, as 1.52 is below 1.5225, while 1.53
        // does not.
        const auto [narrowest, widest] = std::minmax_element(m_forms.begin(), m_forms.end());
        return *widest < within * *narrowest;
    }

    // Forms of 1, 1.5 and 1.5 give 4, so pictures 150 high need a width of 600. Summing the first
    // row is enough, because further rows are allowed only with frames of one form. There must be
    // at least as many parts as columns.
    double widthOfForms() const // of a row, in heights of its pictures
    {
        return std::accumulate(m_forms.begin(), m_forms.begin() + m_columns, 0.0);
    }

    // Where they stand, with a card's rim below them.
    QRectF ownRoom() const
    {
        QRectF all;
        for (const Part& part : m_parts) {
            all |= part.figure;
            // Texts count with their height but just one point of width, so a caption wider than
            // its picture does not widen the room.
            for (const int text : part.texts)
                all |= {part.figure.left(), m_drawing.letters[text].top(), 1, m_drawing.letters[text].height()};
        }
        return all.adjusted(0, 0, 0, closest.within * m_scale);
    }

    bool mayBeCut(const Sizes& sizes) const
    {
        for (int i = 0; i < m_parts.size(); ++i) {
            const QSizeF frame(m_forms[i] * sizes.wider * sizes.picture, sizes.picture);
            // The frame has exactly the picture's own form, so nothing is cut and it need not be a
            // photo. The comparison of doubles holds because m_forms then has the result of the
            // same formOf().
            if (sizes.wider == 1 && m_forms[i] == formOf(m_parts[i]))
                continue;
            if (!m_photos[i].isPhoto() || m_photos[i].shareKept(frame) <= 0)
                return false;
        }
        return true;
    }

    // Pictures don't become smaller; but where they were uneven the largest gives the others a little of its room, and
    // more where all of them gain clearly.
    double leastHeight() const
    {
        constexpr double asLarge = 0.975, clearlyLarger = 1.05;    // of a height
        constexpr double ofLargest = 0.85, ofLargestAtMost = 0.66; // of an area
        double highest = 0, largest = 0, all = 0, forms = 0;
        for (int i = 0; i < m_parts.size(); ++i) {
            const QRectF& figure = m_parts[i].figure;
            highest = std::max(highest, figure.height());
            // Area divided by form is the square of the height that this area has in the new
            // frame.
            largest = std::max(largest, areaOf(figure) / m_forms[i]);
            all += areaOf(figure);
            forms += m_forms[i];
        }
        // The height at which all frames together cover the area that the pictures cover now.
        const double same = std::sqrt(all / forms);
        // Squares of 190, 160 and 200 have a common height of 184.1. The first bound is max(184.4,
        // 179.5), the second max(162.5, 193.3), and the smaller, 184.4, is the least height.
        // Pictures that are even may lose 2.5% of the highest: 200 may become 195.
        return m_areUneven ? std::min(std::max(std::sqrt(ofLargest * largest), asLarge * same),
                                      std::max(std::sqrt(ofLargestAtMost * largest), clearlyLarger * same))
                           : asLarge * highest;
    }

    // Those with which all fits, from the best. Photos stay whole where they can.
    QVector<Sizes> sizes()
    {
        constexpr double mostGrown = 2.2, step = 0.02; // of pictures
        constexpr double cut = 0.1;
        double highest = 0, lowest = 1e9;
        for (const Part& part : m_parts) {
            highest = std::max(highest, part.figure.height());
            lowest = std::min(lowest, part.figure.height());
        }
        QVector<Sizes> all;
        // Ends with the first width that yields anything, so photos are cut no more than needed.
        // Half a step is added to the limit because sums of 0.1 are not exact: up to 1.3 it tries
        // 1, 1.1, 1.2 and 1.3.
        for (double wider = 1; wider < m_loss.wider + cut / 2 && all.isEmpty(); wider += cut) {
            // The height at which a row fills the room. With 860 of width, three square frames,
            // gaps of 16 and no rim it is (860 - 32) / 3 = 276; the other limit is 2.2 times the
            // lowest picture, or the highest if that is more.
            const double most =
                std::min((m_room.width() - (m_columns - 1) * m_gap - 2 * m_columns * m_rim) / (wider * widthOfForms()),
                         std::max(highest, mostGrown * lowest));
            // A frame wider by some factor keeps its area if its height is divided by the root of
            // that factor.
            const double least = leastHeight() / std::sqrt(wider);
            const int steps = std::ceil((most - least) / (step * highest));
            for (int i = 0; i <= steps && most >= least; ++i) {
                Sizes tried;
                tried.wider = wider;
                // The last step would often fall below the least height and is held there. From
                // 276 down to 184.4 by 4 there are 23 steps, and the last gives 184.4 instead of
                // 184.
                tried.picture = std::max(least, most - i * step * highest);
                if (mayBeCut(tried) && fit(tried))
                    all += tried;
            }
        }
        // Being stable, it leaves the larger pictures first among equal merits, as they were added
        // from the largest.
        std::stable_sort(all.begin(), all.end(), [](auto& one, auto& other) { return one.merit > other.merit; });
        return all;
    }

    double widthOfWords(int part, const Sizes& sizes) const
    {
        // The padding counts from the card's edge, which lies a rim outside the picture. A picture
        // 200 wide with a rim of 3 and a padding of 12 leaves 182, the same as 206 - 24.
        return m_forms[part] * sizes.wider * sizes.picture - 2 * (m_padding - m_rim);
    }

    // The same words of all parts get one size.
    double raisedBy(int part, int i, double by) const
    {
        double largest = 0;
        for (const Part& other : m_parts)
            if (i < other.texts.size())
                largest = std::max(largest, at(other.texts[i]).size());
        // For texts of 14 and 16 points and a factor of 1.1, the smaller gets 17.6 / 14 = 1.26,
        // and both end at 17.6. The lower bound of 1 avoids dividing by a size of zero.
        return by * largest / std::max(1.0, at(m_parts[part].texts[i]).size());
    }

    // Than the user has.
    double linesMore(int part, const Sizes& sizes)
    {
        double more = 0;
        for (int i = 0; i < m_parts[part].texts.size(); ++i) {
            const int text = m_parts[part].texts[i];
            const double by = raisedBy(part, i, sizes.raised);
            double line = 1e9;
            for (const SlideLine& one : at(text).lines)
                line = std::min(line, 1.2 * std::max(1.0, one.size));
            // The new height is divided by the growth of the letters to compare it with the
            // present one. At 14 points a line is 16.8 high, so 75.6 at a factor of 1.5 means
            // 50.4, and against 33.6 now that is one line more. Texts that lose lines make up for
            // others.
            more += (m_cards.texts[part].heightOf(text, widthOfWords(part, sizes), by) / by -
                     m_drawing.letters[text].height()) /
                    line;
        }
        return more;
    }

    // Of each part, from the top; what follows a heading begins on one level.
    QVector<QVector<PartCards::Text>> levelsWith(const Sizes& sizes)
    {
        // Below keepsLetters the caution is a factor on the heights; from there on they stay as
        // measured.
        const double caution = m_drawing.order.caution < keepsLetters ? m_drawing.order.caution : 1;
        QVector<QVector<PartCards::Text>> levels(m_parts.size());
        for (int part = 0; part < m_parts.size(); ++part) {
            ColumnOfTexts& column = m_cards.texts[part];
            const double width = widthOfWords(part, sizes);
            for (int i = 0; i < column.texts.size(); ++i) {
                const double by = raisedBy(part, i, sizes.raised);
                const double height = caution * column.heightOf(column.texts[i], surely * width, by);
                const double between = i + 1 < column.texts.size() ? column.between(i + 1) * by : 0;
                levels[part] += PartCards::Text{height, height, between, by, 0};
            }
        }
        // Only texts with another one after them are levelled, and only among parts that have a
        // next text too. If one heading of three takes two lines, the others reserve as much, so
        // the texts below begin together; the last text of a part keeps its own height.
        for (QVector<PartCards::Text>& part : levels)
            for (int i = 0; i + 1 < part.size(); ++i)
                for (const QVector<PartCards::Text>& other : qAsConst(levels))
                    if (i + 1 < other.size()) {
                        part[i].height = std::max(part[i].height, other[i].height);
                        part[i].between = std::max(part[i].between, other[i].between);
                    }
        return levels;
    }

    bool keepsWords(const Sizes& sizes)
    {
        // Clearly larger letters justify more wrapping than the present loss would allow.
        const double mostLines = sizes.raised > visiblyLarger ? 2.5 : m_loss.lines; // more
        for (int i = 0; i < m_parts.size(); ++i)
            if (!m_cards.texts[i].keepsWords(widthOfWords(i, sizes), sizes.raised) || linesMore(i, sizes) >= mostLines)
                return false;
        return true;
    }

    bool fit(Sizes& tried)
    {
        constexpr double most = 2, step = 0.04, mostEmpty = 0.3; // of a card
        constexpr double broken = 2, poorEnd = 0.3;              // lines, against the size of letters
        // Sizes that keep lines whole outrank those that break them, whatever their merit. The
        // initial best breaks lines and has the lowest merit, so anything that fits replaces it.
        const auto rank = [](const Sizes& one) { return std::pair(!one.breaksLines, one.merit); };
        Sizes best;
        best.breaksLines = true;
        const double wanted = m_drawing.order.caution >= raisesNone
                                  ? 1
                                  : std::clamp(growthTo(goodLetters * m_scale, m_drawing, m_parts), 1.0, most);
        for (tried.raised = wanted; tried.raised >= 1; tried.raised -= step) {
            if (!keepsWords(tried))
                continue;
            double highest = 0, lowest = 1e9;
            const QVector<QVector<PartCards::Text>> levels = levelsWith(tried);
            for (int i = 0; i < m_parts.size(); ++i) {
                double height = 0;
                for (const PartCards::Text& text : levels[i])
                    height += text.height + text.between;
                highest = std::max(highest, height);
                lowest = std::min(lowest, height);
            }
            // heightOfCard() reads this, so it has to be set before the call.
            tried.words = highest;
            const double card = heightOfCard(tried);
            // Two rows of cards 220 high with a gap of 16 need 456. At that height captions may
            // differ by 66 at most, or the shortest would leave its card too empty.
            if (m_rows * card + (m_rows - 1) * m_gap > m_room.height() || highest - lowest > mostEmpty * card)
                continue;
            double torn = 0;
            tried.breaksLines = false;
            for (int i = 0; i < m_parts.size(); ++i) {
                const double width = widthOfWords(i, tried);
                const double brokenLines = m_cards.texts[i].brokenLines(surely * width, tried.raised);
                tried.breaksLines |= brokenLines > 0;
                torn += broken * brokenLines + poorEnd * m_cards.texts[i].poorEnds(width, tried.raised);
            }
            // Letters 10% larger add 0.095, as much as pictures about 27% larger. Among three
            // parts one broken line costs 0.67 and one poor end 0.1, so a poor end outweighs those
            // 10%.
            tried.merit = std::log(tried.raised) + 0.4 * std::log(tried.picture) - torn / m_parts.size();
            if (rank(tried) > rank(best))
                best = tried;
        }
        tried = best;
        return best.merit > -1e9;
    }

    double heightOfCard(const Sizes& sizes) const { return m_rim + sizes.picture + sizes.words + 2 * m_padding; }

    bool place(const Sizes& sizes)
    {
        constexpr double widest = 2.5; // gaps, against the usual one
        const double height = heightOfCard(sizes);
        const double width = widthOfForms() * sizes.wider * sizes.picture + 2 * m_columns * m_rim;
        const double all = m_rows * height + (m_rows - 1) * m_gap;
        QRectF former;
        double between = 0;
        for (int i = 0; i < m_columns; ++i) {
            // Adds up the gaps between the pictures of the first row as they stand now.
            between += i > 0 ? m_parts[i].figure.left() - former.right() : 0;
            former |= m_parts[i].figure;
        }
        // At least 1, since run() turns away fewer than two columns.
        const int gaps = m_columns - 1;
        // Keeps the present average gap or 2.5 usual ones, whichever is more, as far as the room
        // allows. With 160 to spare for two gaps, 16 as usual and 60 now, it is min(80, max(40,
        // 60)) = 60.
        const double gap = std::min((m_room.width() - width) / gaps, std::max(widest * m_gap, between / gaps));
        const double wide = width + gaps * gap;
        // A row that began within a gap of the room's left edge stays aligned there; others are
        // centred.
        const bool beginsAtLeft = former.left() - m_room.left() < m_gap;
        const QVector<QVector<PartCards::Text>> levels = levelsWith(sizes);
        const double left = beginsAtLeft ? m_room.left() : m_room.center().x() - wide / 2;
        // First leaves 40% of the spare height above the cards, which looks balanced; if something
        // is in the way there, they move up to the top of the room.
        for (const double share : {0.4, 0.0}) {
            const double top = m_room.top() + share * (m_room.height() - all);
            // areFree() finds the cards by the index of their part, so those of the former try
            // must be gone.
            m_cards.cards.clear();
            QPointF corner(left, top);
            for (int i = 0; i < m_parts.size(); ++i) {
                if (i > 0 && i % m_columns == 0)
                    corner = {left, corner.y() + height + m_gap};
                const QSizeF picture(m_forms[i] * sizes.wider * sizes.picture, sizes.picture);
                const QRectF card(corner, QSizeF(picture.width() + 2 * m_rim, height));
                m_cards.cards += PartCards::Card{
                    card,
                    {corner + QPointF(m_rim, m_rim), picture},
                    card.adjusted(m_padding, m_rim + picture.height() + m_padding, -m_padding, -m_padding),
                    levels[i]};
                corner.rx() += card.width() + gap;
            }
            if (areFree()) {
                m_cards.place = PartCards::Place::Head;
                m_cards.columns = m_columns;
                return true;
            }
        }
        // A failed try leaves no cards behind for the next size or for the caller.
        m_cards.cards.clear();
        return false;
    }

    bool areFree() const
    {
        // What the cards must not touch: everything found besides the parts, and the fixed and
        // head shapes that can be seen.
        QVector<QRectF> others;
        for (const SameParts::Other& other : m_cards.found.rest)
            others += other.box;
        for (const int other : m_drawing.order.drawing.fixed + m_drawing.order.drawing.head)
            if (m_drawing.isSeen(other))
                others += m_drawing.shownBox(other);
        for (int i = 0; i < m_parts.size(); ++i) {
            const QRectF& card = m_cards.cards[i].box;
            if (std::any_of(others.begin(), others.end(), [&](auto& other) { return other.intersects(card); }) ||
                !mayTakeCard(m_drawing, card) || m_drawing.clearLook(m_parts[i].tops, card).isEmpty())
                return false;
        }
        return true;
    }

    Drawing& m_drawing;
    PartCards& m_cards;
    const QVector<Part>& m_parts;
    // Rows are computed from m_parts and m_columns, so these must stay declared before them.
    const int m_columns, m_rows;
    QRectF m_room;
    const double m_scale;
    double m_gap = 0, m_padding = 0;
    Loss m_loss = losses[0];
    // Filled once in run(), in the order of the parts, and used by the same index.
    std::vector<PhotoCrop> m_photos; // of the parts: looking into a picture takes a while
    QVector<double> m_forms;         // of their frames, width by height
    double m_rim = 0;                // around them
    bool m_areUneven = false;
};

} // namespace

// The Layout holds references to both arguments and lives just for this call; what remains of a
// success is written in cards.
bool layHeadedCards(Drawing& drawing, PartCards& cards, int columns, const QRectF& room)
{
    return Layout(drawing, cards, columns, room).run();
}
