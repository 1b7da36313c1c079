/*
 * Sorts out what on a slide is decoration, judged by place, size and how often a shape recurs on
 * other slides. For shapes without words, OrnamentFinder first gathers candidates, keeps those
 * that are ornaments by themselves, then adds small ones lying on these, and at last parts logos
 * from the rest. Texts that recur are found apart from that, with the same tests for small boxes
 * and for the edge. The counts in likes must be filled in before, as they are just read here.
 */
#include "service/reading/parts/ornaments.h"

#include "service/package/geometry.h"
#include "service/reading/parts/connectors.h"

namespace
{

using Kind = SlideShape::Kind;

// On a page of 960 by 540 this is 20736 square points, about a square of 144.
constexpr double smallShare = 0.04; // of the page
constexpr double groundShare = 0.8;
constexpr double edgeZone = 0.16; // of each side
constexpr double thin = 8;        // points, on a slide of the usual size

QRectF pageOf(const SlideContent& content)
{
    return {{}, content.size};
}

// Counts just the part that lies on the page, so a large shape of which a corner shows is small,
// too.
bool isSmall(const SlideContent& content, const QRectF& box)
{
    return areaOf(box & pageOf(content)) < smallShare * areaOf(pageOf(content));
}

class OrnamentFinder
{
public:
    OrnamentFinder(const SlideContent& content, const QVector<int>& shapes)
        : m_content(content)
        , m_shapes(shapes)
        , m_page(pageOf(content))
        , m_joined(joinedAmong(content, shapes))
    {
        // canDecorate reads m_joined, so the candidates are gathered here, after the initialisers
        // have run.
        for (const int shape : shapes)
            if (canDecorate(shape))
                m_wordless += shape;
    }

    Ornaments run() const
    {
        QVector<int> found;
        std::copy_if(m_wordless.begin(), m_wordless.end(), std::back_inserter(found),
                     [&](int shape) { return isSheet(shape) || isRepeatedOrnament(shape) || hangsOverEdge(shape); });
        // Carriers are fixed before small shapes join them. If the growing list were searched
        // instead, one small shape could bring in the next, and a chain of them would spread away
        // from the real ornament.
        const QVector<int> carriers = found;
        for (const int shape : m_wordless)
            if (!found.contains(shape) && isSmall(m_content, boxOf(shape)) && liesOnOneOf(shape, carriers))
                found += shape;

        Ornaments ornaments;
        for (const int shape : qAsConst(found)) {
            // A small picture that crosses or touches the border goes to the drawn ones, since it
            // is part of the look and not a sign by itself.
            const bool isLogo =
                at(shape).kind == Kind::Picture && isSmall(m_content, boxOf(shape)) && !reachesOut(shape);
            (isLogo ? ornaments.logos : ornaments.drawn) += shape;
        }
        return ornaments;
    }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }
    QRectF boxOf(int shape) const { return at(shape).bounds(); }

    // Placeholders and shapes with words are content. A line that touches joined texts is a
    // connector, and to take it for decoration would tear a diagram apart.
    bool canDecorate(int shape) const
    {
        const Kind kind = at(shape).kind;
        return (kind == Kind::Text || kind == Kind::Line || kind == Kind::Picture || kind == Kind::Group) &&
               at(shape).placeholder.isEmpty() && !m_content.hasWords(shape) &&
               !(kind == Kind::Line && touchesJoined(shape));
    }

    bool touchesJoined(int line) const
    {
        return std::any_of(m_joined.begin(), m_joined.end(), [&](int shape) {
            // A level or upright line has a box without height or width, and QRectF finds no
            // intersection with such a box. The 0.1 gives it some area; the 4 points bridge the
            // gap that often stays between a line and its text.
            return grown(at(shape).box, 4 * m_content.scale()).intersects(grown(boxOf(line), 0.1));
        });
    }

    // The page is shrunk by one point first, so a box that ends exactly at the border reaches out
    // as well.
    bool reachesOut(int shape) const { return !grown(m_page, -1).contains(boxOf(shape)); }

    // All that the slide says lies on it.
    bool isSheet(int shape) const
    {
        // Shapes of lower index must be wordless drawings, too: words or pictures beneath mean
        // that this one is no ground for the whole slide. What comes after it may be anything.
        return isWordlessDrawing(m_content, shape) && areaOf(boxOf(shape) & m_page) > groundShare * areaOf(m_page) &&
               std::all_of(m_shapes.begin(), m_shapes.end(),
                           [&](int other) { return other >= shape || isWordlessDrawing(m_content, other); });
    }

    // Recurrence alone is not enough: a box of middling size in the middle of the page may be a
    // part of a diagram that several slides share.
    bool isRepeatedOrnament(int shape) const
    {
        const QRectF box = boxOf(shape);
        const bool isWhole = areaOf(box & m_page) > groundShare * areaOf(m_page);
        if (at(shape).likes.slides < 2 || (isWhole && at(shape).kind == Kind::Picture)) // that one is a ground
            return false;
        return isSmall(m_content, box) || reachesOut(shape) || isAtEdge(m_content, box) || isWhole;
    }

    // Photos are often cut by the edge, and drawings touch it or reach over it.
    bool hangsOverEdge(int shape) const
    {
        // Used twice: for the members of a group and for the wordless shapes lying on it. More
        // than four of either suggest a picture drawn from pieces.
        constexpr int mostParts = 4;
        const QRectF box = boxOf(shape);
        if (!isWordlessDrawing(m_content, shape) || !reachesOut(shape))
            return false;
        // Comes before the other tests, so that a thin strip passes even if it is of kind Line or
        // something lies on it. On a page 960 wide it has to be wider than 912.
        if (box.height() < thin * m_content.scale() && box.width() > 0.95 * m_page.width())
            return true; // a rule across the page
        const auto lies = [&](int other) { return other != shape && shareIn(at(other).seen(), box) > 0.6; };
        // One shape of the slide that is no candidate, such as a text or a placeholder, with more
        // than 0.6 of it inside this box shows that the box carries content and has to stay.
        return at(shape).kind != Kind::Line && m_content.membersOf(shape).size() <= mostParts &&
               std::none_of(m_shapes.begin(), m_shapes.end(),
                            [&](int other) { return !m_wordless.contains(other) && lies(other); }) &&
               std::count_if(m_wordless.begin(), m_wordless.end(), lies) <= mostParts;
    }

    bool liesOnOneOf(int shape, const QVector<int>& carriers) const
    {
        // The carrier has to be the larger one and hold more than a fifth of the shape.
        return std::any_of(carriers.begin(), carriers.end(), [&](int other) {
            return areaOf(boxOf(other)) > areaOf(boxOf(shape)) && shareIn(boxOf(shape), boxOf(other)) > 0.2;
        });
    }

    // Both are references, so the slide and the list must outlive the finder. ornamentsAmong
    // builds and runs it in one expression.
    const SlideContent& m_content;
    const QVector<int>& m_shapes;
    const QRectF m_page;
    const QVector<int> m_joined; // texts, by lines between them
    QVector<int> m_wordless;
};

} // namespace

Ornaments ornamentsAmong(const SlideContent& content, const QVector<int>& shapes)
{
    return OrnamentFinder(content, shapes).run();
}

// Across the page at its edge, on this slide and others: the strip with the page number, whatever that is.
bool isBandOfPage(const SlideContent& content, int shape)
{
    constexpr double widest = 0.9, highest = 0.15; // of the page
    // Cut to the page first, so a strip that hangs over the edge is measured, and placed, by what
    // shows of it. On 960 by 540 it must be wider than 864 and lower than 81.
    const QRectF box = content.shapes[shape].bounds() & pageOf(content);
    return content.shapes[shape].likes.slides >= 2 && box.width() > widest * content.size.width() &&
           box.height() < highest * content.size.height() && isAtEdge(content, box);
}

bool standsOnBandOfPage(const SlideContent& content, int shape)
{
    constexpr double mostOfIt = 0.7;
    // Looks at lower indices, since the band has to lie beneath the shape, and passes over members
    // of groups.
    for (int other = 0; other < shape; ++other)
        if (content.shapes[other].group < 0 && isBandOfPage(content, other) &&
            shareIn(content.shapes[shape].seen(), content.shapes[other].bounds()) > mostOfIt)
            return true;
    return false;
}

QVector<int> runningTextsAmong(const SlideContent& content, const QVector<int>& shapes, double title)
{
    constexpr double ofTitle = 0.8;
    QVector<int> running;
    for (const int shape : shapes) {
        const SlideShape& one = content.shapes[shape];
        const QRectF box = one.seen();
        // A text changes little if the same words recur, or if it is a single line alike on three
        // slides and clearly smaller than the title: below 32 for a title of 40. With a title of 0
        // the second way can't hold.
        const bool changesLittle = one.likes.sameText >= 2 || (one.likes.slides >= 3 && one.lines.size() == 1 &&
                                                               one.size() < ofTitle * title && box.top() > 0);
        // The first three signs are enough whatever the words do; text that merely changes little
        // must also be small and near the edge.
        if (content.hasWords(shape) && one.placeholder.isEmpty() &&
            (content.isHiddenMark(shape) || isBandOfPage(content, shape) || standsOnBandOfPage(content, shape) ||
             (changesLittle && isSmall(content, box) && isAtEdge(content, box))))
            running += shape;
    }
    return running;
}

bool isWordlessDrawing(const SlideContent& content, int shape)
{
    const auto isForm = [&](int one) {
        const Kind kind = content.shapes[one].kind;
        return (kind == Kind::Text || kind == Kind::Line) && !content.shapes[one].hasText();
    };
    const QVector<int> members = content.membersOf(shape);
    // A group counts when all its members are plain forms or lines. One picture or one word inside
    // rules it out; a group without members passes.
    return content.shapes[shape].kind == Kind::Group ? std::all_of(members.begin(), members.end(), isForm)
                                                     : isForm(shape);
}

bool isAtEdge(const SlideContent& content, const QRectF& box)
{
    // The centre decides, not the border of the box. On 960 by 540 the inner field runs from 153.6
    // to 806.4 across and from 86.4 to 453.6 down, so a wide box in the middle is not at the edge
    // even if it touches it.
    const double x = content.size.width() * edgeZone, y = content.size.height() * edgeZone;
    return !pageOf(content).adjusted(x, y, -x, -y).contains(box.center());
}
