/*
 * Lays a card of words below each figure of a row and lets the letters grow as far as the room
 * allows. The parts are first checked to form such a row, then the gaps and paddings in airs are
 * tried in turn until one works. For each of them the pitch, left edge and width of the cards are
 * set as shared state, sizes of letters are weighed by merit, and the chosen size is written into
 * PartCards. Cards of an attempt that fails are cleared again, so the next one starts afresh.
 */
#include "service/composing/rearranging/hung_cards.h"

#include "service/composing/rearranging/rearranger.h"
#include "service/composing/workpiece.h"
#include "service/package/geometry.h"

namespace
{

using Part = SameParts::Part;

// In points, on a slide of the usual size.
struct Air {
    double between, within; // cards
};
// From roomy to tight: run() stops at the first pair that works, so the order is a preference.
constexpr Air airs[] = {{10, 10}, {8, 7}, {6, 5}};
constexpr double belowFigures = 8;
constexpr double goodLetters = 22;

constexpr double surely = 0.95; // of a width: fonts differ
constexpr double mostCautious = 1.25;

class Layout
{
public:
    Layout(Drawing& drawing, PartCards& cards, const QRectF& room)
        : m_drawing(drawing)
        , m_cards(cards)
        , m_parts(cards.found.parts)
        , m_room(room)
        , m_scale(drawing.scale)
    {
    }

    bool run()
    {
        // The padding has to be set before sizes of letters are tried, as widthOfWords() and
        // heightOfAll() read it. findColumns() works out its three results anew, so a failed try
        // does not disturb the next.
        return isRow() && std::any_of(std::begin(airs), std::end(airs), [&](const Air& air) {
                   m_padding = air.within * m_scale;
                   return findColumns(air.between * m_scale) && layWithLargestLetters();
               });
    }

private:
    bool layWithLargestLetters()
    {
        // The start value is what meritOf() returns for a size that cannot be used, and the
        // comparison is strict, so such a size is not taken. Sizes go down from the largest; of
        // two equal merits the larger stays.
        double best = -1e9, raised = 1;
        for (double by = lettersWanted(), step = 0.04; by >= 1; by -= step)
            if (const double merit = meritOf(by); merit > best)
                std::tie(best, raised) = std::pair(merit, by);
        // The average growth in place is worked out only where some size fits. Cards that would
        // raise the letters less than that are refused.
        return best > -1e9 && raised >= raisedInPlace() && place(raised);
    }

    // Drawn figures on one level, with all words below them, and nothing between two of them.
    bool isRow() const
    {
        constexpr int fewest = 3;
        return m_parts.size() >= fewest && m_cards.middle.isEmpty() &&
               std::all_of(m_cards.rules.begin(), m_cards.rules.end(),
                           [](const PartCards::Rule& rule) { return rule.kind == PartCards::Rule::Through; }) &&
               std::all_of(m_parts.begin(), m_parts.end(), [&](const Part& part) {
                   return part.panel < 0 && part.pictures == 0 && part.plates.isEmpty() && part.rules.isEmpty() &&
                          std::any_of(part.figures.begin(), part.figures.end(),
                                      [&](int figure) { return m_drawing.at(figure).isPainted; }) &&
                          m_drawing.letters[part.texts.first()].center().y() > part.figure.bottom() &&
                          std::abs(part.figure.center().y() - m_parts.first().figure.center().y()) < m_scale;
               });
    }

    // As wide as the figures, which may touch each other; around the middles of small ones.
    bool findColumns(double gap)
    {
        constexpr double even = 3; // points
        const QRectF &first = m_parts.first().figure, &last = m_parts.last().figure;
        const int gaps = m_parts.size() - 1;
        // Middles at 100, 250 and 400 give a pitch of 150; with a gap of 10 the cards are 140 wide
        // and the first begins at 30.
        m_pitch = (last.center().x() - first.center().x()) / gaps;
        for (int i = 1; i < m_parts.size(); ++i)
            if (std::abs(m_parts[i].figure.center().x() - m_parts[i - 1].figure.center().x() - m_pitch) >
                even * m_scale)
                return false;
        m_wide = m_pitch - gap;
        m_left = first.center().x() - m_wide / 2;
        // Wider figures share out their own span instead. If they are 160 wide and reach from 20
        // to 480, the cards become (460 - 2 * 10) / 3 = 146.7 wide, with a pitch of 156.7.
        if (first.width() > m_wide) {
            m_left = first.left();
            m_wide = (last.right() - first.left() - gaps * gap) / m_parts.size();
            m_pitch = m_wide + gap;
        }
        return m_wide > 0 && m_left > m_room.left() - even * m_scale &&
               m_left + gaps * m_pitch + m_wide < m_room.right() + even * m_scale;
    }

    double widthOfWords() const { return m_wide - 2 * m_padding; }
    double heightOfFigures() const
    {
        double height = 0;
        for (const Part& part : m_parts)
            height = std::max(height, part.figure.height());
        return height;
    }

    double lettersWanted() const
    {
        constexpr double most = 1.7;
        QVector<int> texts;
        for (const Part& part : m_parts)
            texts += part.texts;
        const double wanted = growthTo(goodLetters * m_scale, m_drawing, m_parts);
        // The lower bound of 1 keeps letters from shrinking where they are already larger than
        // wanted.
        return m_drawing.order.caution >= raisesNone
                   ? 1
                   : std::clamp(std::min(wanted, m_drawing.largestGrowthOf(texts)), 1.0, most);
    }

    // On average, where all stands now.
    double raisedInPlace() const
    {
        Heights heights;
        int letters = 0;
        for (const int shape : m_drawing.body)
            letters += widthOf(m_drawing.at(shape).text());
        // This changes the drawing although the method is const, and the new area stays after the
        // call.
        m_drawing.area = m_drawing.withinMargins() | m_room;
        return 1 + m_drawing.gainOfLetters(heights) / std::max(1, letters);
    }

    // From the top; what follows a heading begins on one level.
    QVector<QVector<PartCards::Text>> levelsWith(double by)
    {
        // Room of 100 for words and a caution of 1.5 are measured as 95 / 1.25 = 76.
        const double width = surely * widthOfWords() / std::min(m_drawing.order.caution, mostCautious);
        QVector<QVector<PartCards::Text>> levels(m_parts.size());
        for (int part = 0; part < m_parts.size(); ++part) {
            ColumnOfTexts& column = m_cards.texts[part];
            for (int i = 0; i < column.texts.size(); ++i) {
                const double height = column.heightOf(column.texts[i], width, by);
                levels[part] += {height, height, i + 1 < column.texts.size() ? column.between(i + 1) * by : 0, by, 0};
            }
        }
        // Headings of 20 and 40 both take up 40, so the texts after them start level. The last
        // text of a part is left as it is, since nothing follows it.
        for (QVector<PartCards::Text>& part : levels)
            for (int i = 0; i + 1 < part.size(); ++i)
                for (const QVector<PartCards::Text>& other : qAsConst(levels))
                    if (i + 1 < other.size()) {
                        part[i].height = std::max(part[i].height, other[i].height);
                        part[i].between = std::max(part[i].between, other[i].between);
                    }
        return levels;
    }

    double heightOfWords(double by)
    {
        double highest = 0;
        for (const QVector<PartCards::Text>& part : levelsWith(by)) {
            double height = 0;
            for (const PartCards::Text& text : part)
                height += text.height + text.between;
            highest = std::max(highest, height);
        }
        return highest;
    }

    double heightOfAll(double words) const
    {
        return heightOfFigures() + belowFigures * m_scale + words + 2 * m_padding;
    }

    double meritOf(double by)
    {
        constexpr double broken = 2, poorEnd = 0.2; // lines, against the size of letters
        constexpr double fewestInLine = 5.5;        // such words are short
        double torn = 0;
        for (ColumnOfTexts& column : m_cards.texts) {
            if (!column.keepsWords(widthOfWords(), by, fewestInLine))
                return -1e9;
            torn += broken * column.brokenLines(surely * widthOfWords(), by) +
                    poorEnd * column.poorEnds(widthOfWords(), by);
        }
        // Growth counts by its logarithm: 1.7 earns 0.53. A result of 1 from brokenLines() in one
        // of three columns costs 2 / 3 = 0.67, so no growth up to 1.7 makes up for it.
        return heightOfAll(heightOfWords(by)) > m_room.height() ? -1e9 : std::log(by) - torn / m_parts.size();
    }

    bool place(double by)
    {
        constexpr double aboveMiddle = 0.4; // of what is left
        const QVector<QVector<PartCards::Text>> levels = levelsWith(by);
        const double words = heightOfWords(by);
        // Of 100 points left over, 40 stay above the figures and 60 below the cards.
        const double top = m_room.top() + aboveMiddle * (m_room.height() - heightOfAll(words));
        const double head = top + heightOfFigures() + belowFigures * m_scale;
        for (int i = 0; i < m_parts.size(); ++i) {
            const QRectF card(m_left + i * m_pitch, head, m_wide, words + 2 * m_padding);
            // Cards of earlier parts are taken back here. The place, the columns and the hanging
            // are set only after the loop, so a failure does not touch them.
            if (!isFree(i, card)) {
                m_cards.cards.clear();
                return false;
            }
            // A figure keeps its left edge and width but gets the height of the tallest, so that
            // all boxes for figures share one top and bottom.
            const QRectF figure(m_parts[i].figure.left(), top, m_parts[i].figure.width(), heightOfFigures());
            m_cards.cards += PartCards::Card{card, figure, grown(card, -m_padding), levels[i]};
        }
        m_cards.place = PartCards::Place::Above;
        m_cards.columns = m_parts.size();
        m_cards.hang = true;
        return true;
    }

    bool isFree(int part, const QRectF& card) const
    {
        return (m_drawing.isCalmIn(card) || m_drawing.isEvenIn(card, m_drawing.order.inks.groundOf(card), 3)) &&
               !m_drawing.clearLook(m_parts[part].tops, card).isEmpty();
    }

    Drawing& m_drawing;
    PartCards& m_cards;
    const QVector<Part>& m_parts;
    const QRectF m_room;
    const double m_scale;
    double m_pitch = 0, m_left = 0, m_wide = 0; // of the cards
    double m_padding = 0;
};

} // namespace

bool layHungCards(Drawing& drawing, PartCards& cards, const QRectF& room)
{
    return Layout(drawing, cards, room).run();
}
