/*
 * Enlarges code in painted boxes until it fills them, with one common factor for all boxes of a
 * slide. Drawing::fillBoxesOfCode wraps the texts of the body one by one, passes over the
 * unsuitable ones, and takes the smallest growth among the rest. Only then does it write, since
 * set() changes both the markup and the drawing's records of growth and heights. A text that
 * another shape marks keeps its letters but is entered in `parted`.
 */
#include "service/composing/tidying/drawing.h"

#include "service/composing/tidying/letters/whole_lines.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double margin = 10;  // points, on a slide of the usual size
constexpr double spare = 3;    // lines that fill their frame exactly would break
constexpr double single = 1.2; // lines, in sizes of their letters

// Code in a box that somebody has drawn for it.
class BoxedCode
{
public:
    BoxedCode(Drawing& drawing, int text)
        : m_drawing(drawing)
        , m_text(text)
        , m_lines(drawing.order.users.lines.value(idOf(shape().node)))
    {
        // Paragraphs without a SlideLine are the blank ones. They still take height, so heightOf()
        // counts them apart.
        QSet<pugi::xml_node_struct*> withWords;
        for (const SlideLine& line : shape().lines)
            withWords += line.paragraph.internal_object();
        for (const pugi::xml_node paragraph : textBodyOf(shape().node).children("a:p"))
            if (!withWords.contains(paragraph.internal_object()))
                m_blanks.push_back(paragraph);
    }

    bool isMarked() const // in some of its lines, which would leave what lies there
    {
        const QRectF& box = m_drawing.boxes[m_text];
        // Shrunk by 1, so a neighbour that merely touches the edge doesn't count. A shape that
        // contains the whole box is a backdrop and marks no line either.
        return std::any_of(m_drawing.content.shapes.begin(), m_drawing.content.shapes.end(), [&](auto& one) {
            const int other = int(&one - m_drawing.content.shapes.begin());
            const QRectF there = grown(m_drawing.shownBox(other), -1);
            return other != m_text && !one.isHidden && one.kind != Kind::Group && m_drawing.isSeen(other) &&
                   there.intersects(box) && !there.contains(box);
        });
    }

    bool isSuitable() const
    {
        const SlideShape& one = shape();
        const pugi::xml_node properties = one.node.child("p:spPr");
        // Growth is measured on the painted lines, so a text without them is refused. Rotated or
        // grouped shapes stay out too, as do those with an outline of their own (a:custGeom).
        return one.kind == Kind::Text && one.isPainted && !one.isHidden && one.group < 0 && one.rotation == 0 &&
               !m_lines.isEmpty() && !properties.child("a:custGeom") &&
               QStringList{"", "rect", "roundRect"}.contains(
                   properties.child("a:prstGeom").attribute("prst").value()) &&
               hasListing(one) && !isTypedAsTable(one) && !m_drawing.order.mayNotGrow(idOf(one.node));
    }

    // Its letters reach the edges, or lie over them.
    bool isCramped() const
    {
        constexpr double near = 2; // points
        const QRectF inner = grown(shape().box, -near * m_drawing.scale);
        return std::any_of(m_lines.begin(), m_lines.end(), [&](const PaintedLine& line) {
            return !line.text.trimmed().isEmpty() && !inner.contains(line.box);
        });
    }

    // By which its letters fill the box, if lines stand no further apart than they need to. Some break, at best where
    // they did.
    double growth() const
    {
        // First as if each line stayed whole. Where that would need smaller letters, it is
        // computed again from the rows as painted, breaks included, but then not above 1.
        const double whole = growthWith(widest(true), int(shape().lines.size()));
        return whole < 1 ? std::min(1.0, growthWith(widest(false), rows())) : whole;
    }

    void set(double by, Heights& heights)
    {
        constexpr double widely = 1.3;
        const int rows = by < 1 ? this->rows() : int(shape().lines.size());
        // Height left over goes between the lines. With 310 points inside the margins and 200
        // needed, `free` is 1.55, held to 1.3 and written as 130000, since a:spcPct counts
        // thousandths of a percent.
        const double free = (m_drawing.boxes[m_text].height() - 2 * side()) / (heightOf(rows) * by);
        const QString apart = QString::number(std::lround(100000 * std::clamp(free, 1.0, widely)));
        const SlideShape& one = shape();
        pugi::xml_node body = textBodyOf(one.node);
        for (const pugi::xml_node blank : m_blanks)
            lowerBlankLine(blank, usualSize());
        for (pugi::xml_node paragraph : body.children("a:p")) {
            pugi::xml_node own = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
            // Old distances go first, or each would stand twice in a:pPr. heightOf() reckons
            // without space before or after paragraphs, so both are set to 0.
            for (const char* space : {"a:lnSpc", "a:spcBef", "a:spcAft"})
                own.remove_child(space);
            putInOrder(appendMarkup(own, QString(R"(<a:lnSpc><a:spcPct val="%1"/></a:lnSpc>)").arg(apart)));
            putInOrder(appendMarkup(own, R"(<a:spcBef><a:spcPts val="0"/></a:spcBef>)"));
            putInOrder(appendMarkup(own, R"(<a:spcAft><a:spcPts val="0"/></a:spcAft>)"));
        }
        pugi::xml_node frame = body.child("a:bodyPr");
        for (const char* inset : {"lIns", "tIns", "rIns", "bIns"})
            ::set(frame, inset, emu(side()));
        ::set(frame, "wrap", "square");
        // The finder of columns passes over what is in `parted`, so this text won't be grown there
        // again.
        m_drawing.raised[m_text] = by;
        m_drawing.parted.insert(m_text);
        heights[idOf(one.node)] = m_drawing.boxes[m_text].height() - side();
    }

private:
    const SlideShape& shape() const { return m_drawing.at(m_text); }
    double side() const { return margin * m_drawing.scale; }

    double growthWith(double width, int rows) const
    {
        constexpr double most = 1.6, surely = 0.985;
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : m_drawing.at(title.first().parts.first().shape).size();
        const QSizeF room = m_drawing.boxes[m_text].size();
        const double by = std::min({most, surely * (room.width() - 2 * side() - spare) / width,
                                    surely * (room.height() - 2 * side()) / heightOf(rows)});
        // Letters don't outgrow the headline: 28 over 20 allows 1.4. A headline smaller than the
        // code gives 1, so it stops growth but shrinks nothing.
        return headline > 0 ? std::min(by, std::max(1.0, headline / shape().size())) : by;
    }

    int rows() const
    {
        return int(std::count_if(m_lines.begin(), m_lines.end(),
                                 [](const PaintedLine& line) { return !line.text.trimmed().isEmpty(); }));
    }

    double widest(bool inOneRow) const // also what broke
    {
        // Measured from the left of the frame rather than of each line, so indentation counts.
        // Starting at 1 keeps the divisor in growthWith() away from zero.
        const double left = m_drawing.withoutInsets(m_text, shape().box).left();
        const QVector<double> ends = endsOfWholeLines(m_lines);
        double widest = 1;
        for (int i = 0; i < m_lines.size(); ++i)
            widest = std::max(widest, (inOneRow ? ends[i] : m_lines[i].box.right()) - left);
        return widest * m_drawing.growth;
    }

    double heightOf(int rows) const
    {
        return (rows + ofBlankLines * m_blanks.size()) * single * usualSize() * m_drawing.growth;
    }

    double usualSize() const // of its letters, on average
    {
        const QVector<SlideLine>& lines = shape().lines;
        return std::accumulate(lines.begin(), lines.end(), 0.0,
                               [](double sum, auto& line) { return sum + line.size; }) /
               lines.size();
    }

    Drawing& m_drawing;
    const int m_text;
    const QVector<PaintedLine> m_lines;
    std::vector<pugi::xml_node> m_blanks; // paragraphs
};

} // namespace

bool Drawing::fillBoxesOfCode(Heights& heights)
{
    constexpr double visibly = 1.1, hardlySmaller = 0.93;
    std::vector<BoxedCode> boxed;
    double by = 10;
    bool isCramped = false;
    for (const int text : qAsConst(body)) {
        const BoxedCode code(*this, text);
        if (!code.isSuitable())
            continue;
        if (code.isMarked()) {
            parted.insert(text);
            continue;
        }
        by = std::min(by, code.growth());
        isCramped |= code.isCramped();
        boxed.push_back(code);
    }
    // Cramped code may even shrink a little: 0.95 is accepted if letters reach an edge, whereas
    // without that 1.05 is too little.
    if (boxed.empty() || by < (isCramped ? hardlySmaller : visibly))
        return false;
    for (BoxedCode& code : boxed)
        code.set(by, heights);
    return true;
}
