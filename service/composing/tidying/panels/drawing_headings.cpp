/*
 * Turns the upper points of a slide's main text into small headings. liftLeadingPoints picks the
 * text with the most letters and hands it to a helper, which first gathers one point per paragraph
 * and then tests ink, levels and painted lines. The slide's XML is edited only after all these
 * tests have passed, so a refusal leaves it as it was. The tests also fill in what the edits rely
 * on: the points, whether bold fits, and the free space below the last line.
 */
#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

namespace
{

// One paragraph that has words. Level and size come from its first line with words; the gap stays
// 0 until setApart() measures it.
struct Point {
    pugi::xml_node paragraph;
    int level = 1;
    double size = 0;
    double gap = 0; // to the one above it, in points
};

// Replaces the space on one side by a fixed one, written in hundredths of a point: 7.5 becomes
// 750. The paragraph must have its a:pPr by now, which setApart() sees to.
void setSpace(const pugi::xml_node& paragraph, const char* side, double points)
{
    pugi::xml_node own = paragraph.child("a:pPr");
    own.remove_child(side);
    putInOrder(appendMarkup(own, QString("<%1><a:spcPts val=\"%2\"/></%1>").arg(side).arg(std::lround(points * 100))));
}

// Points of a list that lead others get the colour of headings, and stand nearer to these than to what is above them.
class LeadingPoints
{
public:
    LeadingPoints(Drawing& drawing, int text)
        : m_drawing(drawing)
        , m_text(text)
        , m_inherited(drawing.slide, drawing.at(text).node)
    {
    }

    bool run()
    {
        const TidyingOrder& order = m_drawing.order;
        const QColor ground = order.inks.groundOf(m_drawing.letters[m_text]);
        // findPoints() has to come first, as leads() and seeLines() read the points that it
        // gathers.
        if (!findPoints() || !m_drawing.hasPlainInk(m_text, ground))
            return false;
        const QColor present = m_drawing.at(m_text).lines.first().ink;
        const QString ink = order.inks.headingInk(m_drawing.headlineInk(), ground, present);
        // Without painted lines nothing can be measured. The caller is told that they are needed,
        // and this run ends without a change.
        if (!order.lines && order.needsLines)
            *order.needsLines = true;
        if (ink.isEmpty() || !order.lines || !seeLines(order.lines->value(idOf(m_drawing.at(m_text).node))))
            return false;
        for (const Point& point : qAsConst(m_points))
            if (leads(point))
                emphasise(point.paragraph, ink);
        setApart();
        return true;
    }

private:
    // The first point sets the level of those that lead; findPoints() refuses lists where a later
    // one stands higher.
    bool leads(const Point& point) const { return point.level == m_points.first().level; }

    // At least half of the upper ones lead some.
    bool findPoints()
    {
        // A paragraph can have several lines. Comparing with the last point's paragraph keeps its
        // further lines from becoming points, and blank ones are left out.
        for (const SlideLine& line : m_drawing.at(m_text).lines)
            if (!line.text.trimmed().isEmpty() && (m_points.isEmpty() || m_points.last().paragraph != line.paragraph))
                m_points += Point{line.paragraph, line.level, line.size};
        int upper = 0, leading = 0;
        for (int i = 0; i < m_points.size(); ++i) {
            if (m_points[i].level < m_points.first().level)
                return false;
            upper += leads(m_points[i]);
            // A point leads when the next one is lower. Levels 1, 2, 2, 1, 2 give two upper ones
            // that both lead; 1, 1, 1, 2 give three of which one leads, and 2 * 1 < 3 refuses the
            // list.
            leading += leads(m_points[i]) && i + 1 < m_points.size() && !leads(m_points[i + 1]);
        }
        return leading > 0 && 2 * leading >= upper;
    }

    // None of those that lead is a paragraph. They become bold where none needs another line for that.
    bool seeLines(const QVector<PaintedLine>& lines)
    {
        constexpr int most = 2;
        constexpr double wider = 1.1, ragged = 0.85; // bold letters; lines above others, against their room
        const auto paragraphs = textBodyOf(m_drawing.at(m_text).node).children("a:p");
        const std::vector<pugi::xml_node> all(paragraphs.begin(), paragraphs.end());
        const QRectF frame = m_drawing.withoutInsets(m_text, m_drawing.boxes[m_text]);
        double bottom = 0;
        for (const Point& point : qAsConst(m_points)) {
            int count = 0;
            double width = 0, room = 0;
            for (const PaintedLine& line : lines)
                if (line.paragraph < int(all.size()) && all[line.paragraph] == point.paragraph) {
                    // The widths add up over the paragraph's lines, while room and bottom keep the
                    // values of the last line seen.
                    ++count;
                    width += line.box.width();
                    room = frame.right() - line.box.left();
                    bottom = line.box.bottom();
                }
            // A point without painted lines can't be judged, and one that leads over three lines
            // or more is a paragraph. Either refuses the whole text.
            if (count == 0 || (leads(point) && count > most))
                return false;
            // One point that doesn't fit keeps all of them from becoming bold. With 400 points of
            // room, one line may be up to 363 wide (400 / 1.1), and two together up to 672 (400 *
            // 1.85 / 1.1), since the upper line rarely fills its room.
            m_isBold &= !leads(point) || wider * width < room * (1 + (count - 1) * ragged);
        }
        // Only text that hangs from the top has its free space below the last line, where
        // setApart() can use it.
        if (QString(m_inherited.ofFrame("anchor").as_string("t")) == "t")
            m_free = std::max(0.0, frame.bottom() - bottom);
        return true;
    }

    void emphasise(const pugi::xml_node& paragraph, const QString& ink) const
    {
        // A bullet with a plain colour of its own would keep it beside the new ink. It is told to
        // follow the text instead.
        if (const QColor mark = m_inherited.inkOfBullet(paragraph, m_drawing.order.inks.theme());
            mark.isValid() && isPlain(mark)) {
            pugi::xml_node own =
                paragraph.child("a:pPr") ? paragraph.child("a:pPr") : pugi::xml_node(paragraph).prepend_child("a:pPr");
            own.remove_child("a:buClr");
            putInOrder(own.append_child("a:buClrTx"));
        }
        for (const pugi::xml_node& run : runsOf(paragraph)) {
            pugi::xml_node letters = lettersOf(run);
            setFill(letters, ink);
            if (m_isBold)
                set(letters, "b", 1);
        }
    }

    // What the lower ones give up goes above those that lead, and so does what is free below them all.
    void setApart()
    {
        constexpr double near = 0.4;
        constexpr double most = 1;    // of the letters' size
        constexpr double share = 0.5; // of what is free
        double freed = share * m_free;
        int apart = 0;
        // Gaps are all measured before the first is written, because setSpace() overwrites the
        // spaces they come from. Leaving in this loop therefore changes nothing.
        for (int i = 1; i < m_points.size(); ++i) {
            const pugi::xml_node former = m_points[i - 1].paragraph;
            if (former.next_sibling("a:p") != m_points[i].paragraph)
                return; // blank lines do it
            m_points[i].gap = m_inherited.spaceBelow(former) + m_inherited.spaceAbove(m_points[i].paragraph);
            // The first point has none above it, so it gets no share.
            apart += leads(m_points[i]);
            freed += leads(m_points[i]) ? 0 : (1 - near) * m_points[i].gap;
        }
        if (apart == 0)
            return;
        for (int i = 1; i < m_points.size(); ++i) {
            const Point& point = m_points[i];
            // Either of the two may lack its properties, and setSpace() needs them on both.
            for (pugi::xml_node paragraph : {m_points[i - 1].paragraph, point.paragraph})
                if (!paragraph.child("a:pPr"))
                    paragraph.prepend_child("a:pPr");
            // Levels 1, 2, 2, 1, 2, 2 with gaps of 10 and letters of 20 points: four lower ones
            // free 4 * 6 = 24 for one that leads. 10 + 24 is cut to 20, the letters' size, and the
            // lower gaps become 4. A gap that was wider than that already stays.
            const double wide = std::max(point.gap, std::min(point.gap + freed / apart, most * point.size));
            // The whole gap goes above the lower paragraph, so that the two spaces don't add up.
            setSpace(m_points[i - 1].paragraph, "a:spcAft", 0);
            setSpace(point.paragraph, "a:spcBef", leads(point) ? wide : near * point.gap);
        }
    }

    Drawing& m_drawing;
    const int m_text;
    const Inheritance m_inherited;
    QVector<Point> m_points;
    bool m_isBold = true;
    double m_free = 0; // below the last one
};

} // namespace

bool Drawing::liftLeadingPoints()
{
    constexpr double most = 0.6; // of all letters
    int all = 0, longest = -1;
    for (const int shape : qAsConst(body)) {
        const int length = at(shape).isHidden ? 0 : widthOf(at(shape).text());
        all += length;
        if (longest < 0 || length > widthOf(at(longest).text()))
            longest = shape;
    }
    // With 100 letters' width in all, the longest text needs 60. The edits start in run(), so it
    // comes last.
    return longest >= 0 && widthOf(at(longest).text()) >= most * all && isPlainText(longest) &&
           !hasListing(at(longest)) && LeadingPoints(*this, longest).run();
}
