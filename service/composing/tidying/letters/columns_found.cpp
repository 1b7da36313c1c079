/*
 * Finds texts that stand below each other on a panel, joins them into columns, and sorts columns
 * made alike into kinds that can grow together. Candidates are taken from top to bottom, so a
 * heading comes before its notes, and each either goes on an existing column or begins one. Kinds
 * that are single, lack headings or would leave a similar panel behind are dropped, and the room
 * is measured for the rest. The drawing is only read: the caller gets indices, sizes and rooms as
 * they stand at this moment.
 */
#include "service/composing/tidying/letters/columns_found.h"

#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/forms.h"
#include "service/composing/tidying/letters/letter_text.h"
#include "service/composing/tidying/letters/room_for_letters.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

class Finder
{
public:
    explicit Finder(const Drawing& drawing)
        : m_drawing(drawing)
        , m_room(drawing)
    {
    }

    QVector<TextColumns> run() const
    {
        QVector<TextColumns> kinds;
        const QVector<TextColumn> columns = this->columns();
        for (const TextColumn& column : columns) {
            // Compared with the first of each kind only, so the order from top to bottom decides
            // which column sets the measure.
            const auto kind =
                std::find_if(kinds.begin(), kinds.end(), [&](auto& one) { return areAlike(one.first(), column); });
            if (kind == kinds.end())
                kinds += TextColumns{column};
            else
                *kind += column;
        }
        kinds.erase(std::remove_if(kinds.begin(), kinds.end(),
                                   [&](auto& kind) {
                                       return kind.size() < 2 || !haveHeadings(kind) || wereUneven(kind) ||
                                              leavesTwin(kind, columns);
                                   }),
                    kinds.end());
        for (TextColumns& alike : kinds)
            findRoom(alike);
        return kinds;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    const QRectF& lettersOf(int text) const { return m_drawing.letters[text]; }
    QRectF frameOf(int text) const { return m_drawing.withoutInsets(text, m_drawing.boxes[text]); }
    double grownBy(int text) const { return m_drawing.growth * m_drawing.raised[text]; }

    bool isBox(int shape) const
    {
        const SlideShape& one = at(shape);
        return one.kind == Kind::Text && one.hasText() && one.isPainted && !one.isHidden && one.group < 0 &&
               one.rotation == 0 && isPanel(one) && !is(one.node, "mc:AlternateContent");
    }

    // Texts in `parted` are settled already and stay out. So do those that don't wrap, as a
    // column's width would have no hold on them.
    bool isCandidate(int shape) const
    {
        const SlideShape& one = at(shape);
        return (m_drawing.isPlainText(shape) || isBox(shape)) && !m_drawing.parted.contains(shape) &&
               !isSign(one.text()) && !isMixed(one) && !hasColumns(one) &&
               qstrcmp(Inheritance(m_drawing.slide, one.node).ofFrame("wrap").value(), "none") != 0;
    }

    int panelBelow(int text) const
    {
        int found = -1;
        // The smallest panel that holds more than 90% of the letters wins: for a card of 200 by
        // 200 on a backdrop of 800 by 400, it is the card. Only earlier shapes count, as later
        // ones are drawn above the text.
        for (const int shape : m_drawing.body)
            if (shape < text && at(shape).group < 0 && at(shape).isPainted && !at(shape).hasText() &&
                isPanel(at(shape)) && shareIn(lettersOf(text), m_drawing.boxes[shape]) > 0.9 &&
                (found < 0 || areaOf(m_drawing.boxes[shape]) < areaOf(m_drawing.boxes[found])))
                found = shape;
        return found;
    }

    QVector<TextColumn> columns() const
    {
        QVector<int> texts;
        for (const int shape : m_drawing.body)
            if (isCandidate(shape))
                texts += shape;
        std::stable_sort(texts.begin(), texts.end(),
                         [&](int one, int other) { return lettersOf(one).top() < lettersOf(other).top(); });
        QVector<TextColumn> columns;
        for (const int text : qAsConst(texts)) {
            const bool isBox = at(text).isPainted;
            const int panel = isBox ? text : panelBelow(text);
            if (panel < 0) // it may get one
                continue;
            // A painted box is its own panel and begins a column each time, so it stays alone in
            // it. Other texts join the first column they go on.
            auto column = std::find_if(columns.begin(), columns.end(),
                                       [&](const TextColumn& one) { return !isBox && goesOn(one, text, panel); });
            if (column == columns.end()) {
                // Inserting may move the whole list, so the iterator it returns is used from here
                // on.
                column = columns.insert(columns.end(), {panel, m_room.alignmentOf(text)});
                column->isBox = isBox;
            }
            column->texts += text;
            column->letters |= lettersOf(text);
            addLevels(*column, text);
        }
        return columns;
    }

    bool goesOn(const TextColumn& column, int text, int panel) const
    {
        constexpr double near = 1.2, nearly = 4; // sizes of letters; points
        // Only the last text of the column matters. A note in letters of 12 has to begin less than
        // 14.4 below it, and may overlap it by less than 3.6.
        const int last = column.texts.last();
        const QRectF &above = lettersOf(last), &own = lettersOf(text), frame = frameOf(text), first = frameOf(last);
        const double size = at(text).size() * grownBy(text), gap = own.top() - above.bottom();
        const double away = column.align == "ctr" ? own.center().x() - above.center().x()
                            : column.align == "r" ? frame.right() - first.right()
                                                  : frame.left() - first.left();
        return panel == column.panel && m_room.alignmentOf(text) == column.align && std::abs(away) < nearly &&
               gap < near * size && gap > -0.3 * size && !areParted(last, text, panel);
    }

    // By a line or figure.
    bool areParted(int text, int next, int panel) const
    {
        const QRectF &above = lettersOf(text), &below = lettersOf(next);
        const QRectF between(QPointF(std::min(above.left(), below.left()), above.center().y()),
                             QPointF(std::max(above.right(), below.right()), below.center().y()));
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            // A plain line has no height, and QRectF finds no intersection with an empty
            // rectangle, hence the 0.1. A shape around the whole stretch is a backdrop and parts
            // nothing.
            const QRectF box = grown(m_drawing.shownBox(other), 0.1);
            return other != text && other != next && other != panel && m_drawing.isSeen(other) &&
                   box.intersects(between) && !box.contains(between);
        });
    }

    void addLevels(TextColumn& column, int text) const
    {
        constexpr double larger = 1.1;
        const QVector<SlideLine>& lines = at(text).lines;
        // The first line is a heading if every later one is clearly smaller: 18 over 14 is (14 *
        // 1.1 = 15.4), 18 over 17 isn't (18.7). Then all lines form one level, in the size of the
        // last.
        const auto isNote = [&](const SlideLine& line) { return lines.first().size > larger * line.size; };
        const int heading = lines.size() > 1 && std::all_of(lines.begin() + 1, lines.end(), isNote) ? 1 : 0;
        if (heading > 0)
            column.levels += {text, {lines.first()}, lines.first().size * grownBy(text)};
        column.levels += {text, lines.mid(heading), lines.last().size * grownBy(text)};
    }

    // Once they had grown.
    bool wereUneven(const TextColumns& alike) const
    {
        return std::any_of(alike.begin(), alike.end(), [&](const TextColumn& column) {
            return std::any_of(column.texts.begin(), column.texts.end(),
                               [&](int text) { return m_drawing.order.unlike.contains(idOf(at(text).node)); });
        });
    }

    // On a panel of the same size, whose letters would differ.
    bool leavesTwin(const TextColumns& alike, const QVector<TextColumn>& all) const
    {
        const double nearly = 4 * m_drawing.scale;
        const auto isTwin = [&](const TextColumn& one, const TextColumn& other) {
            const QRectF &box = m_drawing.boxes[one.panel], &there = m_drawing.boxes[other.panel];
            return std::abs(box.width() - there.width()) < nearly && std::abs(box.height() - there.height()) < nearly;
        };
        // Take four equal cards, three with a heading and a note, the fourth with a single text.
        // The fourth is of another kind, so growing the three would set it apart, and they are
        // left alone.
        return std::any_of(all.begin(), all.end(), [&](const TextColumn& other) {
            const auto isOnPanelOf = [&](const TextColumn& one) { return one.panel == other.panel; };
            return std::none_of(alike.begin(), alike.end(), isOnPanelOf) &&
                   std::any_of(alike.begin(), alike.end(), [&](const TextColumn& one) { return isTwin(one, other); });
        });
    }

    static bool haveHeadings(const TextColumns& alike)
    {
        constexpr double larger = 1.08;
        // Compares the largest size on each level: 13 over 12 just passes, as 12 * 1.08 is 12.96.
        return alike.first().levels.size() > 1 && sizeOf(alike, 0) > larger * sizeOf(alike, 1);
    }

    static bool areAlike(const TextColumn& one, const TextColumn& other)
    {
        constexpr double otherSize = 1.25;
        // Equal counts come first, as the loop below and sizeOf() use one column's levels as
        // indices into another's.
        if (one.texts.size() != other.texts.size() || one.levels.size() != other.levels.size() ||
            one.align != other.align || one.isBox != other.isBox)
            return false;
        // Logarithms make the ratio count alike both ways: 12 and 14 match, 12 and 16 don't.
        for (int i = 0; i < one.levels.size(); ++i)
            if (std::abs(std::log(one.levels[i].size / other.levels[i].size)) > std::log(otherSize))
                return false;
        return true;
    }

    // -- and their room -----------------------------------------------------------------------------------------------

    void findRoom(TextColumns& alike) const
    {
        constexpr double least = 0.06, most = 0.08; // of a panel's width, on both sides
        for (TextColumn& column : alike) {
            QRectF frame;
            for (const int text : qAsConst(column.texts))
                frame |= frameOf(text);
            if (!column.isBox) {
                const QRectF& panel = m_drawing.boxes[column.panel];
                const double margin =
                    std::clamp(frame.left() - panel.left(), least * panel.width(), most * panel.width());
                // Text keeps the edge it is aligned to, and the other side gets the margin. On a
                // panel 200 wide with the frame 6 from its left, the margin is 12 (6%):
                // left-aligned text gets 200 - 6 - 12 = 182, centred text 176.
                const double before = column.align == "l" ? frame.left() - panel.left() : margin;
                const double behind = column.align == "r" ? panel.right() - frame.right() : margin;
                frame = {panel.left() + before, frame.top(), panel.width() - before - behind, frame.height()};
            }
            column.left = frame.left();
            column.width = frame.width();
            // Comes last, since bottomOf() looks at what lies within the left and width set above.
            column.bottom = bottomOf(column);
        }
    }

    // Of what is free below them: up to the next text on their panel, or its edge.
    double bottomOf(const TextColumn& column) const
    {
        double bottom = m_drawing.boxes[column.panel].bottom();
        // Whatever ends below the letters and overlaps the column sideways limits the room, though
        // not to less than the letters' own end. A shape that contains the letters is a backdrop
        // and doesn't count.
        for (const int other : m_drawing.body)
            if (const QRectF box = m_drawing.shownBox(other);
                m_drawing.isSeen(other) && other != column.panel && !column.texts.contains(other) &&
                box.bottom() > column.letters.bottom() && box.right() > column.left &&
                box.left() < column.left + column.width && !box.contains(column.letters))
                bottom = std::min(bottom, std::max(box.top(), column.letters.bottom()));
        return bottom;
    }

    const Drawing& m_drawing;
    const RoomForLetters m_room;
};

} // namespace

double sizeOf(const TextColumns& alike, int level)
{
    // Each column must have this level; areAlike() sees to that within a kind.
    double largest = 0;
    for (const TextColumn& column : alike)
        largest = std::max(largest, column.levels[level].size);
    return largest;
}

QVector<TextColumns> findColumns(const Drawing& drawing)
{
    return Finder(drawing).run();
}
