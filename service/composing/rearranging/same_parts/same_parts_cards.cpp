/*
 * Plans cards for parts that repeat on a slide, without placing the parts itself. The parts are
 * first sorted as they are read, then the room left by everything else is measured, and headed
 * cards get the first chance. After that, numbers of columns, places for figures and scales are
 * tried; each trial is filled, refused or given a merit, and the best becomes the plan. Later
 * steps rely on what sorting and measuring have stored, such as the former direction, lines
 * between parts and the least distance of cards, so that order must stay. If nothing fits, the
 * strictest demands are loosened round by round.
 */
#include "service/composing/rearranging/same_parts/same_parts_cards.h"

#include "service/composing/rearranging/headed_cards.h"
#include "service/composing/rearranging/rearranger.h"
#include "service/composing/rearranging/same_parts/same_parts_figures.h"
#include "service/composing/tidying/forms.h"
#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;
using Part = SameParts::Part;
using Place = PartCards::Place;
using Rule = PartCards::Rule;
using Level = PartCards::Text;

// In points, on a slide of the usual size.
constexpr double gap = 16;
constexpr double widest = 20, narrowest = 10; // within cards
// Sizes that the usual letter should reach: the larger one for lists side by side, the other for
// all else.
constexpr double goodLetters = 24, largeLetters = 28;

// However small the letters were, they are at most doubled.
constexpr double mostRaised = 2;
constexpr double mostGrownPicture = 2.2; // else it is blurred
constexpr double mostGrownIcon = 1.6;
constexpr double hardlySmaller = 0.975; // figures, as wide as a card's place for them

// One trial. Without cards it stands for no solution, and its very low merit lets the first trial
// that fits replace it.
struct Arrangement {
    int columns = 0;
    Place place = Place::None;
    QSizeF figure;          // the largest
    double scale = 1;       // of the figures
    QVector<double> growth; // of those that were smaller than others, before that
    double raised = 1;
    QVector<QRectF> cards;
    double inset = 0; // above the first line, where texts don't stand in the middle
    double merit = -1e9;
};

class Arranger
{
public:
    Arranger(Drawing& drawing, const SameParts& found)
        : m_drawing(drawing)
        , m_scale(drawing.scale)
    {
        m_cards.found = found;
    }

    // Sorting comes before the room, which needs to know the former direction and columns. Nothing
    // is returned if the parts have no clear order, no room is left, or no trial fits in any
    // round.
    std::optional<PartCards> run()
    {
        if (!sortAsRead() || !findRoom())
            return {};
        // Headed cards keep the number of columns that was there: that of a grid, one for each
        // part of a row, or a single one.
        const int columns = m_columns > 0 ? m_columns : m_cards.wasRow ? m_cards.found.parts.size() : 1;
        if (layHeadedCards(m_drawing, m_cards, columns, m_room))
            return m_cards;
        m_cards.paper = paperOf(m_drawing, m_cards.found.parts);
        // Eight rounds at most, from strict to loose. Equal letters are given up first, then part
        // of the padding, and last the full size of the figures. The first round with a result
        // ends the search, so a looser one never competes with it by merit.
        for (const double smallest : {1.0, hardlySmaller})
            for (const double closeness : {1.0, 0.65})
                for (const bool isEven : {true, false}) {
                    m_smallest = smallest;
                    m_closeness = closeness;
                    m_isEven = isEven;
                    if (const Arrangement best = arrange(); !best.cards.isEmpty()) {
                        take(best);
                        return m_cards;
                    }
                }
        return {};
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    const QRectF& lettersOf(int shape) const { return m_drawing.letters[shape]; }

    // Writes the chosen trial into the plan. Rooms and levels are computed again with the final
    // card and inset, as the trial keeps only the cards themselves.
    void take(const Arrangement& chosen)
    {
        m_cards.place = chosen.place;
        m_cards.columns = chosen.columns;
        for (int i = 0; i < chosen.cards.size(); ++i) {
            const Rooms rooms = roomsIn(chosen.cards[i], chosen);
            // A figure's full scale is the common one times its own growth: 1.2 and 1.5 make 1.8.
            PartCards::Card card{chosen.cards[i], rooms.figure, rooms.text, {}, chosen.scale * chosen.growth[i]};
            const QVector<int>& texts = m_cards.found.parts[i].texts;
            card.texts = levelsOf(i, rooms.text.width(), chosen.raised, areLevel(chosen));
            // The common growth is multiplied for texts that are evened out with larger ones in
            // other parts; the plate grows by the common factor alone.
            for (int text = 0; text < texts.size(); ++text) {
                card.texts[text].raised = chosen.raised * evenOf(i, texts[text]);
                card.texts[text].plate = plateAround(i, texts[text]) * chosen.raised;
            }
            m_cards.cards += card;
        }
    }

    // Rows or columns of parts; empty when some stand between two.
    QVector<QVector<int>> linesOf(bool isLevel) const
    {
        // Works on spans along one axis: from top to bottom for rows, from left to right for
        // columns.
        const auto from = [&](int i) {
            return isLevel ? m_cards.found.parts[i].box.top() : m_cards.found.parts[i].box.left();
        };
        const auto to = [&](int i) {
            return isLevel ? m_cards.found.parts[i].box.bottom() : m_cards.found.parts[i].box.right();
        };
        QVector<int> order(m_cards.found.parts.size());
        std::iota(order.begin(), order.end(), 0);
        // The sum of both ends orders the parts by their centres.
        std::sort(order.begin(), order.end(), [&](int a, int b) { return from(a) + to(a) < from(b) + to(b); });
        QVector<QVector<int>> lines;
        for (const int one : qAsConst(order)) {
            const int last = lines.isEmpty() ? one : lines.last().last();
            // A part joins the line of the one before it if they share at least 30% of the shorter
            // span. Spans of 0 to 100 and 60 to 160 share 40 and stay together; 80 to 180 would
            // share 20 and begin a new line.
            const double shared = std::min(to(one), to(last)) - std::max(from(one), from(last));
            if (lines.isEmpty() || shared < 0.3 * std::min(to(one) - from(one), to(last) - from(last)))
                lines += QVector<int>{one};
            else
                lines.last() += one;
        }
        return lines;
    }

    // All rows but the last are full, and that begins at the left.
    bool isFilledInOrder(const QVector<QVector<int>>& rows) const
    {
        // Accepts five parts as three and two, but not four as three and one: the last row needs
        // at least two parts, fewer than the others, and must begin within a gap of the first
        // row's left.
        const auto left = [&](const QVector<int>& row) {
            double left = 1e9;
            for (const int part : row)
                left = std::min(left, m_cards.found.parts[part].box.left());
            return left;
        };
        return std::all_of(rows.begin(), rows.end() - 1,
                           [&](const QVector<int>& row) { return row.size() == rows.first().size(); }) &&
               rows.last().size() < rows.first().size() && rows.last().size() > 1 &&
               std::abs(left(rows.first()) - left(rows.last())) < gap * m_scale;
    }

    // Brings the parts into reading order and notes how they stood. Parts that form no grid, and
    // are neither all below nor all beside each other, are refused.
    bool sortAsRead()
    {
        const QVector<QVector<int>> rows = linesOf(true), columns = linesOf(false);
        const int count = m_cards.found.parts.size();
        QVector<int> order;
        const auto sorted = [&](const QVector<QVector<int>>& lines, bool isLevel) {
            for (QVector<int> line : lines) {
                std::sort(line.begin(), line.end(), [&](int a, int b) {
                    return isLevel ? m_cards.found.parts[a].box.left() < m_cards.found.parts[b].box.left()
                                   : m_cards.found.parts[a].box.top() < m_cards.found.parts[b].box.top();
                });
                order += line;
            }
        };
        // Rows times columns gives the count for a full grid, and for a plain row or column too: 2
        // times 3 for six, 1 times 4 for four. A staggered row of four has two rows and four
        // columns, so it isn't a grid but is sorted by columns.
        const bool isGrid =
            rows.size() * columns.size() == count || (rows.size() > 1 && columns.size() > 2 && isFilledInOrder(rows));
        if (isGrid || rows.size() == count)
            sorted(rows, true);
        else if (columns.size() == count)
            sorted(columns, false);
        else
            return false;
        m_cards.wasRow = columns.size() > 1;
        m_areBeside = isGrid && columns.size() == 2;
        // Stays 0 for a single row or column, which leaves the later search free to choose the
        // columns.
        m_columns = isGrid && rows.size() > 1 && columns.size() > 1 ? columns.size() : 0;
        QVector<Part> parts;
        for (const int part : qAsConst(order))
            parts += m_cards.found.parts[part];
        // Outside a grid the reading order is less certain, so numbers in the figures have to
        // confirm it.
        if (!isGrid && !areCounted(parts))
            return false;
        const Part& first = parts.first();
        // Figures count as beside the texts if the first one's middle is between the top of the
        // first text and the bottom of the last. The first part speaks for all.
        const double level = first.figure.center().y();
        m_hadBeside = !first.figures.isEmpty() && level > lettersOf(first.texts.first()).top() &&
                      level < lettersOf(first.texts.last()).bottom();
        m_cards.found.parts = parts;
        // Columns of texts are built after sorting, so that each has the index of its part. A
        // single text that counts its blanks ends the attempt.
        for (const Part& part : qAsConst(m_cards.found.parts)) {
            m_cards.texts.emplace_back(m_drawing);
            m_cards.texts.back().texts = part.texts;
            for (const int text : part.texts)
                if (m_cards.texts.back().countsBlanks(text))
                    return false;
        }
        return true;
    }

    // Their numbers still follow each other, up or down.
    bool areCounted(const QVector<Part>& parts) const
    {
        // Text that isn't a whole number converts to 0 and is passed over. Unless there are
        // exactly as many numbers as parts they prove nothing, and the order is accepted. 1, 2, 3
        // and 3, 2, 1 pass; 1, 3, 2 doesn't.
        QVector<int> numbers;
        for (const Part& part : parts)
            for (const int shape : part.figures)
                if (const int number = at(shape).text().trimmed().toInt(); number > 0)
                    numbers += number;
        return numbers.size() != parts.size() || std::is_sorted(numbers.begin(), numbers.end()) ||
               std::is_sorted(numbers.rbegin(), numbers.rend());
    }

    // A course in time: each leads to its neighbour.
    bool pointOn() const
    {
        // The last part has no neighbour to lead to, so it isn't asked. A yes ties the search to
        // the former direction, since arrows would otherwise point nowhere.
        const Qt::Orientation way = m_cards.wasRow ? Qt::Horizontal : Qt::Vertical;
        return m_columns == 0 &&
               std::all_of(m_cards.found.parts.begin(), m_cards.found.parts.end() - 1, [&](auto& part) {
                   return std::any_of(part.figures.begin(), part.figures.end(),
                                      [&](int figure) { return pointsAlong(at(figure), way); });
               });
    }

    // A short line or an arrow between two parts, which gets room between their cards.
    bool isLink(int shape, const QRectF& box)
    {
        // A yes also records the link, so this must be asked once for each shape. An arrow 30
        // points long then demands 36 between cards, with 3 clear at each end. Lines make no such
        // demand, because they are stretched to whatever gap there is.
        constexpr double longest = 60, clear = 3;
        const bool isRow = m_cards.wasRow;
        const double length = isRow ? box.width() : box.height();
        if (m_columns > 0 || at(shape).hasText() || length > longest * m_scale || !isBetween(box))
            return false;
        m_cards.rules += Rule{shape, Rule::Link};
        if (!m_drawing.isLine(shape))
            m_between = std::max(m_between, length + 2 * clear * m_scale);
        return true;
    }

    // Along the direction of the parts, the middle of the box must lie within none of them.
    bool isBetween(const QRectF& box) const
    {
        return std::none_of(m_cards.found.parts.begin(), m_cards.found.parts.end(), [&](const Part& part) {
            return m_cards.wasRow ? part.box.left() < box.center().x() && part.box.right() > box.center().x()
                                  : part.box.top() < box.center().y() && part.box.bottom() > box.center().y();
        });
    }

    // A line through the figures of all parts, or between two of them.
    bool isRule(int shape, const QRectF& box, const QRectF& parts)
    {
        // Thin means at most 5% of the length: 20 for a line of 400. Like a link, a rule is
        // recorded when it is accepted, and grids have none.
        constexpr double thin = 0.05, longest = 0.5;
        const bool isLevel = box.width() > box.height();
        const double length = isLevel ? box.width() : box.height(), thickness = isLevel ? box.height() : box.width();
        const bool isRow = m_columns == 0 && m_cards.wasRow, isColumn = m_columns == 0 && !m_cards.wasRow;
        if (thickness > thin * length || at(shape).hasText() || at(shape).group >= 0 || !(isRow || isColumn))
            return false;
        // A line that runs the way the parts do can just be one through their figures. One across
        // that way has to stand between parts.
        if (isLevel == isRow) {
            const bool isThrough =
                std::all_of(m_cards.found.parts.begin(), m_cards.found.parts.end(), [&](const Part& part) {
                    return !part.figures.isEmpty() &&
                           (isRow ? part.figure.top() < box.center().y() && part.figure.bottom() > box.center().y()
                                  : part.figure.left() < box.center().x() && part.figure.right() > box.center().x());
                });
            // It must also cover half the extent of all parts, or it is no line that joins them.
            if (!isThrough || length < longest * (isRow ? parts.width() : parts.height()))
                return false;
            m_cards.rules += Rule{shape, Rule::Through};
            return true;
        }
        if (!isBetween(box))
            return false;
        m_cards.rules += Rule{shape, Rule::Between};
        return true;
    }

    // Each stands below a figure of its own, which would stay where it is.
    bool areCaptionsOfOthers() const
    {
        // The part's top may be up to 8 points above the other's bottom or 40 below it, and their
        // left sides or middles must nearly agree. All parts need such a neighbour; lines and
        // plain others don't count.
        constexpr double near = 40, nearly = 8; // points
        return std::all_of(m_cards.found.parts.begin(), m_cards.found.parts.end(), [&](const Part& part) {
            return std::any_of(m_cards.found.rest.begin(), m_cards.found.rest.end(), [&](const SameParts::Other& one) {
                const double below = part.box.top() - one.box.bottom();
                return !one.isPlain && !m_drawing.isLine(one.shape) && below > -nearly * m_scale &&
                       below < near * m_scale &&
                       (std::abs(part.box.left() - one.box.left()) < nearly * m_scale ||
                        std::abs(part.box.center().x() - one.box.center().x()) < nearly * m_scale);
            });
        });
    }

    // What belongs to no part stays at its side, or in the middle between two columns.
    bool findRoom()
    {
        // Such parts would lose the figures they explain if they were moved to cards.
        if (areCaptionsOfOthers())
            return false;
        QRectF parts, figures; // words that run past the margin wrap
        for (const Part& part : qAsConst(m_cards.found.parts)) {
            parts |= part.box;
            figures |= part.figure;
        }
        // Where there are figures, the right side is held to the figures' own right or to a margin
        // as wide as the left one. Parts from 40 on a page that ends at 960 then reach 920 at
        // most.
        if (!figures.isNull())
            parts.setRight(std::min(parts.right(), std::max(figures.right(), m_drawing.page.right() - parts.left())));
        const Passages& title = m_drawing.order.drawing.title;
        const QRectF headline = title.isEmpty() ? m_cards.found.headline : lettersOf(title.first().parts.first().shape);
        QRectF room = roomInLine(m_drawing, parts, headline, gap * m_scale);
        const double touched = 3 * m_scale;
        // Keeps the distance there was, but between one and two gaps: 5 points become 16, 100
        // become 32.
        const auto clear = [&](double was) { return std::clamp(was, gap * m_scale, 2 * gap * m_scale); };
        // Each other shape is put above, below, left or right of the parts, in that order, with 3
        // points of overlap forgiven. What fits nowhere is a plain text that ends the attempt,
        // unless it lies on a panel, or a rule, a link, or something for the middle.
        for (const SameParts::Other& other : qAsConst(m_cards.found.rest)) {
            const QRectF& box = other.box;
            if (box.bottom() < parts.top() + touched)
                room.setTop(std::max(room.top(), box.bottom() + clear(parts.top() - box.bottom())));
            else if (box.top() > parts.bottom() - touched)
                room.setBottom(std::min(room.bottom(), box.top() - clear(box.top() - parts.bottom())));
            else if (box.right() < parts.left() + touched)
                room.setLeft(std::max(room.left(), box.right() + clear(parts.left() - box.right())));
            else if (box.left() > parts.right() - touched)
                room.setRight(std::min(room.right(), box.left() - clear(box.left() - parts.right())));
            else if (other.isPlain && !m_drawing.liesOnPanel(other.shape))
                return false;
            else if (isRule(other.shape, box, parts) || isLink(other.shape, box))
                continue;
            else
                m_cards.middle |= box;
        }
        // The sides are widened first, then held to wide neighbours, and last made even around the
        // headline. In another order the room could lose its symmetry again.
        m_room = aroundMiddle(betweenOtherSides(withFormerSides(room, parts), parts), headline.center().x());
        if (m_room.isEmpty())
            return false;
        if (m_cards.middle.isEmpty())
            return true;
        // Something in the middle is accepted between exactly two columns that keep clear of it
        // and if it is no higher than the room.
        if (!m_areBeside)
            return false;
        for (const Part& part : qAsConst(m_cards.found.parts))
            if (part.box.left() < m_cards.middle.right() - touched &&
                part.box.right() > m_cards.middle.left() + touched)
                return false;
        return m_cards.middle.height() <= m_room.height();
    }

    // What stands right below the headline's middle still does.
    QRectF aroundMiddle(QRectF room, double middle) const
    {
        constexpr double nearly = 2;     // points
        constexpr double visible = 0.02; // of the page's width
        // The nearer side sets the half width, so the room can shrink but not grow. A room from
        // 100 to 900 around 480 has a half of 380 and becomes 100 to 860.
        const double half = std::min(middle - room.left(), room.right() - middle);
        const auto isInMiddle = [&](const QRectF& box) {
            return std::abs(box.center().x() - middle) < nearly * m_scale;
        };
        QRectF frames; // of texts, whose lines end anywhere
        bool hasFigure = false;
        for (const Part& part : m_cards.found.parts) {
            hasFigure |= !part.figures.isEmpty() && isInMiddle(part.figure);
            for (const int text : part.texts)
                frames |= m_drawing.boxes[text];
        }
        const bool isAside = std::abs(room.center().x() - middle) > visible * m_drawing.page.width();
        // A figure below the headline's middle is reason enough. Texts need a room that is visibly
        // off the middle as well, measured by their frames.
        if (half > 0 && (hasFigure || (isAside && isInMiddle(frames)))) {
            room.setLeft(middle - half);
            room.setRight(middle + half);
        }
        return room;
    }

    // The room may have given way to something at its foot, beside which nothing stands any more.
    QRectF withFormerSides(const QRectF& room, const QRectF& parts) const
    {
        // A side that has given way by more than 2 points goes back to where the parts ended. Both
        // sides are widened together or not at all, depending on whether the wider room is free
        // and calm.
        const double clearly = 2 * m_scale;
        const QRectF wider =
            room.adjusted(room.left() - parts.left() > clearly ? parts.left() - room.left() : 0, 0,
                          parts.right() - room.right() > clearly ? parts.right() - room.right() : 0, 0);
        const QVector<int> others = m_drawing.order.drawing.fixed + m_drawing.order.drawing.head;
        // Fixed and head shapes that can be seen need a whole gap around them.
        const bool isFree = std::none_of(others.begin(), others.end(), [&](int other) {
            return m_drawing.isSeen(other) && grown(m_drawing.shownBox(other), gap * m_scale).intersects(wider);
        });
        return wider != room && isFree && m_drawing.isCalmIn(wider) ? wider : room;
    }

    // Where a text, a box or a line above or below them is as wide, they stay in line with it.
    QRectF betweenOtherSides(QRectF room, const QRectF& parts) const
    {
        // Counts what is wider than 85% of the parts and reaches both their sides, give or take 4
        // points.
        constexpr double asWide = 0.85, nearly = 4 /* points */;
        QRectF measure;
        const auto add = [&](const QRectF& other) {
            if (other.width() > asWide * parts.width() && other.left() < parts.left() + nearly * m_scale &&
                other.right() > parts.right() - nearly * m_scale)
                measure |= grown(other, 0.01);
        };
        for (const SameParts::Other& other : m_cards.found.rest)
            add(other.box);
        for (const QRectF& line : m_drawing.order.marks.lines())
            add(line);
        if (!measure.isEmpty()) {
            room.setLeft(std::max(room.left(), measure.left()));
            room.setRight(std::min(room.right(), measure.right()));
        }
        return room;
    }

    // The growth at which the search begins. It is 1 once caution is high enough to keep letters,
    // and otherwise between 1 and 2.
    double lettersWanted() const
    {
        const double size = (areLists() ? largeLetters : goodLetters) * m_scale;
        return m_drawing.order.caution >= keepsLetters
                   ? 1
                   : std::clamp(growthTo(size, m_drawing, m_cards.found.parts), 1.0, mostRaised);
    }

    // Letters may turn out larger than they were measured, and signs that mustn't begin a line take a word along.
    double heightOf(int part, int text, double width, double by)
    {
        // Measures against 95% of the width, or 99% in lists, so that a slightly wider font still
        // fits. Below the limit that keeps letters, caution multiplies the height too. A plate
        // takes its rim from the width twice and adds it to the height twice.
        const double careful = areLists() ? 0.99 : 0.95;
        const double caution = m_drawing.order.caution;
        const double plate = plateAround(part, text) * by;
        return m_cards.texts[part].heightOf(text, careful * width - 2 * plate, by * evenOf(part, text)) *
                   (caution < keepsLetters ? caution : 1) +
               2 * plate;
    }

    // A rim of half the letter size: 10 around letters of 20. Texts without a plate get 0, which
    // other steps take as the sign that there is none.
    double plateAround(int part, int text) const
    {
        return m_cards.found.parts[part].plates.contains(text) ? 0.5 * at(text).size() : 0;
    }

    // Letters that say the same in each part get one size.
    double evenOf(int part, int text) const
    {
        if (!m_isEven)
            return 1;
        // Texts correspond by their position in the part. If the second text has 18 here and 24
        // elsewhere, it grows by 1.33 to match. The factor is at least 1, so larger ones are never
        // made smaller.
        const int i = m_cards.found.parts[part].texts.indexOf(text);
        double largest = 0;
        for (const Part& other : m_cards.found.parts)
            if (i >= 0 && i < other.texts.size())
                largest = std::max(largest, at(other.texts[i]).size());
        return std::max(1.0, largest / std::max(1.0, at(text).size()));
    }

    // Side by side the texts of each kind begin on one level.
    QVector<Level> levelsOf(int part, double width, double by, bool areLevel)
    {
        // A text's own height is kept next to that of its level, so that it can be centred on a
        // plate as high as the level.
        const auto own = [&](int one, int i) {
            const ColumnOfTexts& column = m_cards.texts[one];
            const double height = heightOf(one, column.texts[i], width, by);
            return Level{height, height, i + 1 < column.texts.size() ? column.between(i + 1) * by : 0};
        };
        QVector<Level> levels;
        for (int i = 0; i < m_cards.found.parts[part].texts.size(); ++i) {
            Level level = own(part, i);
            // If first texts are 20 and 40 high, both levels become 40 and the second texts begin
            // side by side. The last text of a part isn't evened, as nothing follows it, and parts
            // in which this is the last text don't raise the level of others.
            for (int other = 0;
                 areLevel && other < m_cards.found.parts.size() && i + 1 < m_cards.found.parts[part].texts.size();
                 ++other)
                if (i + 1 < m_cards.found.parts[other].texts.size()) {
                    const Level beside = own(other, i);
                    level.height = std::max(level.height, beside.height);
                    level.between = std::max(level.between, beside.between);
                }
            levels += level;
        }
        return levels;
    }

    // Levels matter when all cards stand in one row. Beside figures, texts are centred on their
    // cards instead.
    bool areLevel(const Arrangement& chosen) const
    {
        return chosen.place != Place::Left && chosen.columns == m_cards.found.parts.size();
    }

    static double heightOf(const QVector<Level>& levels)
    {
        return std::accumulate(levels.begin(), levels.end(), 0.0,
                               [](double sum, const Level& one) { return sum + one.height + one.between; });
    }

    // Tries each number of columns with each place and scale, and keeps the trial of highest
    // merit. The result has no cards if all were refused.
    Arrangement arrange()
    {
        const int count = m_cards.found.parts.size();
        const bool hasFigures = !m_cards.found.parts.first().figures.isEmpty();
        const double largest = m_cards.found.parts.first().pictures > 0 ? mostGrownPicture : mostGrownIcon;
        Arrangement best;
        for (int columns = 1; columns <= count; ++columns) {
            // Parts must fill their rows unless the former grid didn't, and a grid keeps its
            // columns. Something in the middle needs two; rules, links and arrows keep the
            // direction; lists stay side by side. Fewer than four parts become no grid. So six
            // plain parts in a row are tried with 1, 2, 3 and 6 columns, three with 1 and 3.
            if ((count % columns != 0 && columns != m_columns) || (!m_cards.middle.isEmpty() && columns != 2) ||
                (m_columns > 0 && columns != m_columns) ||
                ((!m_cards.rules.isEmpty() || pointOn()) && columns != (m_cards.wasRow ? count : 1)) ||
                (m_columns == 0 && columns != 1 && columns != count && count < 4) || (areLists() && columns != count))
                continue;
            for (const Place place : {Place::None, Place::Left, Place::Above}) {
                const QVector<double> growth =
                    growthToCells(m_drawing, m_cards.found.parts, place == Place::Above && columns > 1);
                // No growth at all means that the figures can't be evened out for this place.
                if (growth.isEmpty())
                    continue;
                // With rules, a row doesn't take figures at the left and a column takes nothing
                // else. Parts without figures are tried once and without a place for any; figures
                // grow in steps of 0.1 up to their limit.
                for (double scale = m_smallest;
                     (m_cards.rules.isEmpty() || (place == Place::Left) != m_cards.wasRow) &&
                     scale <= (hasFigures ? largest : m_smallest) && (place == Place::None) != hasFigures;
                     scale += 0.1) {
                    Arrangement tried;
                    tried.columns = columns;
                    tried.place = place;
                    tried.scale = scale;
                    tried.growth = growth;
                    if (fill(tried) && tried.merit > best.merit)
                        best = tried;
                }
            }
        }
        return best;
    }

    struct Rooms {
        QRectF figure, text;
    };
    // Splits a card into a room for the figure and one for the texts. It reads the figure's size
    // and the inset from the trial, so the size must be set before.
    Rooms roomsIn(const QRectF& card, const Arrangement& chosen) const
    {
        constexpr double share = 0.08; // of the card's shorter side
        // A card of 300 by 150 gets 8% of 150, that is 12 points. Closeness is applied after the
        // limits, so a close card can go below the narrowest padding: 0.65 of 12 is 7.8.
        const double padding = std::clamp(share * std::min(card.width(), card.height()) / m_scale, narrowest, widest) *
                               m_scale * m_closeness;
        const double behind = (m_cards.paper.isValid() ? 1.6 : 1) * padding; // figures
        const QRectF inner = grown(card, -padding);
        if (chosen.place == Place::None)
            return {{}, inner.adjusted(0, chosen.inset, 0, 0)};
        if (chosen.place == Place::Left) {
            const double width = chosen.figure.width();
            return {{inner.left(), inner.top(), width, inner.height()}, inner.adjusted(width + behind, 0, 0, 0)};
        }
        const double height = chosen.figure.height();
        return {{inner.left(), inner.top() + chosen.inset, inner.width(), height},
                inner.adjusted(0, chosen.inset + height + 0.8 * behind, 0, 0)};
    }

    // Sets letters, inset, cards and merit of a trial whose columns, place, scale and growth are
    // given. When it returns false the trial is half filled and must be dropped.
    bool fill(Arrangement& tried)
    {
        const double fullEnough = std::max(tried.place == Place::Left ? 0.6
                                           : areLists()               ? 0.92
                                                                      : 0.72,
                                           fullnessOfPanels());
        constexpr double leastFull = 0.4;
        constexpr double asItWas = 0.8; // figures stay beside or above their texts
        // Rounds up, so five parts in three columns need two rows.
        const int count = m_cards.found.parts.size(), rows = (count + tried.columns - 1) / tried.columns;
        const double between = std::max(0.75 * gap * m_scale, m_between);
        // The middle takes its own width and one more distance, so that it is clear of both
        // columns.
        const double middle = m_cards.middle.isEmpty() ? 0 : m_cards.middle.width() + between;
        // The largest size a card can have here. The final height may be less, the width is kept.
        QSizeF size((m_room.width() - (tried.columns - 1) * between - middle) / tried.columns,
                    (m_room.height() - (rows - 1) * between) / rows);
        for (int i = 0; i < count; ++i)
            tried.figure =
                tried.figure.expandedTo(m_cards.found.parts[i].figure.size() * tried.scale * tried.growth[i]);
        // A trial card at the origin, still without an inset, shows whether figure and texts have
        // enough room. The extra 0.1 forgives rounding.
        const Rooms rooms = roomsIn({{}, size}, tried);
        if (rooms.text.width() < 40 * m_scale || rooms.text.height() < 10 * m_scale ||
            tried.figure.height() > rooms.figure.height() + 0.1 || tried.figure.width() > rooms.figure.width() + 0.1)
            return false;
        double highest = 0, lowest = 0;
        // Besides its answer it leaves the highest and lowest text behind, which the steps below
        // use. It stops at the first part in which a word would be broken.
        const auto fits = [&](double by) {
            highest = 0, lowest = 1e6;
            bool keepsWords = true;
            for (int i = 0; i < count && keepsWords; ++i) {
                const double height = heightOf(levelsOf(i, rooms.text.width(), by, areLevel(tried)));
                highest = std::max(highest, height);
                lowest = std::min(lowest, height);
                keepsWords = m_cards.texts[i].keepsWords(rooms.text.width(), by);
            }
            return keepsWords && highest <= rooms.text.height();
        };
        constexpr double step = 0.04, mostForSigns = 0.12;
        // Goes down from the wanted growth in steps of 0.04. Below 1 the letters would be smaller
        // than they were, and the trial is refused.
        tried.raised = lettersWanted();
        while (tried.raised >= 1 && !fits(tried.raised))
            tried.raised -= step;
        // Somewhat smaller they may break better, and must where some turned out badly.
        const bool isSecond = !m_drawing.order.harmed.isEmpty();
        // Where some texts were harmed before, the search starts a tenth smaller, from 1.5 at
        // 1.35, but not below 1.
        if (isSecond && tried.raised >= 1)
            tried.raised = std::max(1.0, 0.9 * tried.raised);
        // Among somewhat smaller sizes the one with the fewest bad breaks wins. As it must have
        // fewer, the larger size stays when two are equal.
        double fewest = 1e9;
        for (double by = tried.raised, least = isSecond ? 1 : std::max(1.0, by - mostForSigns); by >= least;
             by -= step) {
            double bad = 0;
            for (int i = 0; i < count; ++i)
                bad += lonelySigns(i, rooms.text.width(), by) +
                       (isSecond || areLists() ? m_cards.texts[i].brokenLines(rooms.text.width(), by) : 0);
            if (bad < fewest && fits(by)) {
                fewest = bad;
                tried.raised = by;
            }
        }
        if (isSecond && fewest >= 1) // a sign stays alone, or all lines break
            return false;
        // The trials above have overwritten the highest and lowest text, so they are measured
        // again for the size that was chosen.
        if (tried.raised >= 1)
            fits(tried.raised);
        if (tried.raised < 1)
            return false;
        if (!gainsMuch(tried))
            return false;
        // An average over the parts, in which a lonely sign counts a little less than a broken
        // line. Letters that grow by less than 8% aren't worth more than 0.1 of it, except in
        // lists.
        double broken = 0;
        for (int i = 0; i < count; ++i)
            broken += (m_cards.texts[i].brokenLines(rooms.text.width(), tried.raised) +
                       0.8 * lonelySigns(i, rooms.text.width(), tried.raised)) /
                      count;
        if (tried.raised < 1.08 && broken > 0.1 && !areLists())
            return false;
        // None of them is half empty.
        const double needed = size.height() - rooms.text.height() +
                              (tried.place == Place::Left ? std::max(highest, tried.figure.height()) : highest);
        // The card is made just high enough to look full: 180 needed at a fullness of 0.72 gives
        // 250, unless the cell is lower.
        const double height = std::min(size.height(), needed / fullEnough);
        // Tells how full the emptiest card is next to the fullest. Texts 150 and 50 high on cards
        // of 250 give 0.6, which is enough; below 0.4 the trial is refused.
        const double lowestFull = 1 - (highest - lowest) / height;
        if (lowestFull < leastFull)
            return false;
        // Of the free height, 40% goes above the first line: 28 of 70. There is none where the
        // texts are centred on the card later, or in lists.
        tried.inset = tried.place == Place::Left || (tried.place == Place::None && tried.columns == 1) || areLists()
                          ? 0
                          : 0.4 * (height - needed);
        const double all = rows * height + (rows - 1) * between;
        // The cards stand slightly above the middle of the room, with 40% of what is left over
        // them.
        const double top = m_room.top() + 0.4 * (m_room.height() - all);
        for (int i = 0; i < count; ++i)
            tried.cards += QRectF(m_room.left() + (i % tried.columns) * (size.width() + between + middle),
                                  top + (i / tried.columns) * (height + between), size.width(), height);
        // One card without a free place refuses the whole trial.
        for (int i = 0; i < count; ++i)
            if (!isFree(i, tried.cards[i]))
                return false;
        const bool staysBeside = (tried.place == Place::Left) == m_hadBeside;
        // Logarithms make growth count by its ratio. Keeping figures beside or above their texts
        // is worth 0.8, more than doubling the letters, which brings about 0.69. Keeping the
        // direction is worth half of that, while broken lines, an empty room and uneven texts
        // cost.
        tried.merit = std::log(tried.raised) + 0.3 * std::log(tried.scale) - 0.5 * broken -
                      0.6 * (1 - all / m_room.height()) - 0.3 * (1 - lowestFull) + (staysBeside ? asItWas : 0) +
                      (m_cards.wasRow == (tried.columns > 1) ? asItWas / 2 : 0);
        return true;
    }

    // Side by side, and on nothing yet: panels give each a place of its own, even where letters stay as they are.
    bool areLists() const
    {
        // Needs a former row without figures or panels in which some part has more than a few
        // lines.
        const Part& first = m_cards.found.parts.first();
        return m_cards.wasRow && m_columns == 0 && first.figures.isEmpty() && first.panel < 0 && !holdFewLines();
    }

    // Panels that somebody has made are there already, and what he has put side by side isn't stacked for nothing.
    bool gainsMuch(const Arrangement& tried) const
    {
        constexpr double muchLarger = 1.25;
        // Pictures count with their full scale, icons with its root: an icon at 1.44 adds as much
        // as letters at 1.2.
        const double figures = m_cards.found.parts.first().pictures > 0 ? tried.scale : std::sqrt(tried.scale);
        const bool isStacked = m_cards.wasRow && tried.columns == 1;
        const bool isNew = m_cards.found.parts.first().panel < 0 && !isStacked;
        if (!isNew) // larger panels alone only crowd the page
            return tried.raised >= muchLarger;
        // Lists and short parts gain from the cards as such, so unchanged letters will do for
        // them. Others must become visibly larger.
        return tried.raised * figures >= (areLists() || holdFewLines() ? 1 : visiblyLarger);
    }

    // Those that somebody has made don't become emptier. 0 without any.
    double fullnessOfPanels() const
    {
        constexpr double most = 0.85;
        // The fullest panel sets the measure, but no more than 0.85, so that tight panels still
        // get some air. The least height of 1 avoids a division by zero.
        double fullest = 0;
        for (const Part& part : m_cards.found.parts) {
            QRectF words;
            for (const int text : part.texts)
                words |= m_drawing.letters[text];
            if (part.panel >= 0)
                fullest = std::max(fullest, words.height() / std::max(1.0, m_drawing.boxes[part.panel].height()));
        }
        return std::min(fullest, most);
    }

    // Such as a number and what it counts, which a panel holds together.
    bool holdFewLines() const
    {
        // Lines are added up over all texts of a part, and every part must stay within three.
        constexpr int most = 3;
        return std::all_of(m_cards.found.parts.begin(), m_cards.found.parts.end(), [&](const Part& part) {
            return std::accumulate(part.texts.begin(), part.texts.end(), 0,
                                   [&](int sum, int text) { return sum + at(text).lines.size(); }) <= most;
        });
    }

    // Paragraphs that end with one sign in a line, as far as one can tell.
    double lonelySigns(int part, double width, double by)
    {
        // As fonts differ, nine widths from 8% narrower to 8% wider are tried. A lonely end within
        // 3% counts as 1, one farther off as 0.2, and a paragraph counts once with its worst.
        constexpr double step = 0.02, sure = 0.03, farthest = 0.08; // of the width: fonts differ
        constexpr double shortest = 2.2, unlikely = 0.2;
        double count = 0;
        for (const int text : m_cards.texts[part].texts)
            for (const SlideLine& line : at(text).lines) {
                const Measure::Text& measured = m_measure.of(line.text, {line.face, {}, line.bold});
                // The width in units of the letter size, since the line is measured without one:
                // 300 at a size of 20 and a growth of 1.5 leaves 10.
                const double free = width / (std::max(1.0, line.size) * by * evenOf(part, text));
                double found = 0;
                // Half a step is added to the end because the rounded sums might otherwise miss
                // the last width.
                for (double off = -farthest; off < farthest + step / 2; off += step)
                    if (const double one = (1 + off) * free;
                        measured.linesIn(one) > 1 && measured.lastLineIn(one) < shortest)
                        found = std::max(found, std::abs(off) < sure ? 1 : unlikely);
                count += found;
            }
        return count;
    }

    // A part with a panel keeps its look, so the place alone matters. A new card also needs a look
    // that shows on the ground there.
    bool isFree(int part, const QRectF& card) const
    {
        return mayTakeCard(m_drawing, card) && (m_cards.found.parts[part].panel >= 0 ||
                                                !m_drawing.clearLook(m_cards.found.parts[part].tops, card).isEmpty());
    }

    Drawing& m_drawing;
    const double m_scale;
    // The plan, filled step by step: sorting replaces the parts, measuring the room adds rules and
    // the middle, and taking a trial adds the cards.
    PartCards m_cards;
    QRectF m_room;
    Measure m_measure;
    double m_between = 0;     // cards, at least
    double m_smallest = 1;    // scale of figures
    double m_closeness = 1;   // padding, against the usual one
    bool m_isEven = true;     // letters that say the same
    bool m_hadBeside = false; // figures, beside texts
    bool m_areBeside = false; // in two columns
    int m_columns = 0;        // that he has; 0 for one row or column
};

} // namespace

// The factor that brings the usual letters of the parts to the given size. The usual size is that
// of the middle letter when all are ordered by size, so a few large figures or small notes don't
// shift it.
double growthTo(double size, const Drawing& drawing, const QVector<SameParts::Part>& parts)
{
    constexpr double below = 0.85; // the headline's size
    QMap<double, int> letters;     // by their sizes
    int all = 0;
    for (const SameParts::Part& part : parts)
        for (const int text : part.texts)
            for (const SlideLine& line : drawing.at(text).lines) {
                letters[std::max(1.0, line.size)] += widthOf(line.text);
                all += widthOf(line.text);
            }
    // Without any lines there is nothing to grow, and the search for the usual size would have no
    // start.
    if (letters.isEmpty())
        return 1;
    auto usual = letters.begin();
    // Walks up until half the letters are covered. With 30 at size 12 and 100 at size 18, 30 is
    // less than half of 130, so 18 is the usual size.
    for (int smaller = *usual; 2 * smaller < all; smaller += *usual)
        ++usual;
    const Passages& title = drawing.order.drawing.title;
    const double headline = title.isEmpty() ? 0 : below * lineOf(drawing.content, title.first().parts.first()).size;
    const double largest = letters.lastKey(), by = size / usual.key();
    // Letters larger than the usual ones mustn't outgrow the headline. With a usual 12, a largest
    // 20 and a headline of 30, the limit is 25.5, so a wish for 24 gives 1.275 and not 2. If they
    // were as large as that already, no limit applies.
    return usual.key() < largest && largest < headline ? std::min(by, headline / largest) : by;
}

// Each call plans afresh with an arranger of its own and gives no value if no cards fit.
std::optional<PartCards> cardsFor(Drawing& drawing, const SameParts& found)
{
    return Arranger(drawing, found).run();
}
