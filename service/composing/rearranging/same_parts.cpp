/*
 * Looks for several groups of shapes on a slide that are made alike, such as pictures with a
 * heading and a text each, and lays them anew as cards of one size with larger letters.
 * Parter::run first collects the shapes, then finds the parts, their order and the room for them;
 * each of these steps builds on members set by the ones before, and gives up where the slide
 * doesn't fit. After that arrange tries numbers of columns, places and sizes of the figures, while
 * fill measures and rates every try. Only the winner is written into the drawing, by take. The
 * parts, their cards and their columns of texts go by the same index throughout.
 */
#include "service/composing/rearranging/rearranger.h"
#include "service/composing/tidying/column_of_texts.h"

#include "service/composing/effects.h"
#include "service/composing/workpiece.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QLineF>

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double gap = 16;
constexpr double widest = 20, narrowest = 10; // within cards
constexpr double goodLetters = 24;

// Also a limit on work: around goes through all orders of up to this many shapes, which are 40320
// for eight.
constexpr int most = 8; // parts
constexpr double mostRaised = 2;
constexpr double mostGrownPicture = 2.2; // else it is blurred
constexpr double mostGrownIcon = 1.6;

// A picture, an icon or a number, with what is said about it.
struct Part {
    // In the order of m_shapes. panelOf and putPanelBelow count on the first being the lowest of
    // them in the pile.
    QVector<int> shapes;
    QVector<int> figures;   // all but its texts: they keep their places to each other
    int panel = -1;         // that somebody has put below it
    bool isBox = false;     // which has the words itself
    // From the text to its plate. Each text has at most one; a second one counts as a figure.
    QHash<int, int> plates; // below single texts
    QVector<int> edges;     // bars along a side of the panel
    QRectF box;
    QRectF figure;      // around its figures
    QVector<int> texts; // from the top
    // The two lists run together: rulesBelow[i] says how many texts stand above rules[i]. A line
    // between a heading and its text has 1, and setRules sets it as soon as one text has its
    // place.
    QVector<int> rules; // level lines, each below as many texts as it says
    QVector<int> rulesBelow;
};

// None is for parts without figures, and for them alone; arrange lets no other pairing through.
enum class Place { None, Left, Above };

// One try of arrange. The same scale and the same raise go for all parts, so that they stay alike.
// If cards is empty, nothing has been found, and run goes by that.
struct Arrangement {
    int columns = 0;
    Place place = Place::None; // of the figures, in each card
    // Already scaled, and taken apart by width and height: a broad and a high figure together give
    // a box that is larger than either.
    QSizeF figure;             // the largest
    double scale = 1;          // of the figures
    double raised = 1;
    QVector<QRectF> cards;
    double inset = 0; // above the first line, where texts don't stand in the middle
    double merit = -1e9;
};

// Meant for a single run: the steps add to m_shapes, m_parts, m_rules and m_texts and none of them
// clears what was there, so a second run would mix two states.
class Parter : Rearranger
{
public:
    Parter(Drawing& drawing, Heights& heights)
        : Rearranger(drawing, heights)
    {
    }

    bool run()
    {
        // The order matters. findParts needs the collected shapes, sortAsRead the parts, and
        // findRoom asks for the columns and the direction that sortAsRead has found.
        if (m_drawing.bare.isNull() || !collect() || !findParts() || !sortAsRead() || !findRoom())
            return false;
        // Four rounds: the usual padding with evened letters, the same without evening them, then
        // both again with 0.65 of the padding. The first round that yields something ends the
        // search, so merits are compared within a round and not between rounds.
        for (const double closeness : {1.0, 0.65})
            for (const bool isEven : {true, false}) {
                m_closeness = closeness;
                m_isEven = isEven;
                if (const Arrangement best = arrange(); !best.cards.isEmpty()) {
                    take(best);
                    return true;
                }
            }
        return false;
    }

private:
    QRectF shownBox(int shape) const
    {
        // The box is put together from the members that can be seen, each grown by 0.1 so that a
        // level line still has some height, and cut to the frame of the group. A group in which
        // nothing is seen falls back on its own box.
        if (at(shape).kind == Kind::Group) { // without the empty frames in it
            QRectF seen;
            for (int member = 0; member < m_drawing.content.shapes.size(); ++member)
                if (at(member).group == shape && isShown(member))
                    seen |= grown(m_drawing.boxes[member], 0.1) & m_drawing.boxes[shape];
            if (!seen.isEmpty())
                return seen;
        }
        const bool isTurned = !at(shape).hasText() && at(shape).rotation != 0;
        const QRectF box = isTurned || at(shape).kind == Kind::Picture ? at(shape).bounds() : m_drawing.shownBox(shape);
        // A line gets a little thickness, since kinds divides the areas of shapes and takes the
        // logarithm of it, which needs more than zero.
        return m_drawing.isLine(shape) ? grown(box, 0.5) : box;
    }

    bool isShown(int shape) const // also in the colour of its group
    {
        return m_drawing.isSeen(shape) || at(shape).node.child("p:spPr").child("a:grpFill");
    }

    // Words that can be set in a column. A text that is painted, turned or runs upright isn't
    // plain; in partOf it ends among the figures, unless the whole part is one box.
    bool isPlain(int shape) const
    {
        const SlideShape& one = at(shape);
        return one.kind == Kind::Text && one.hasText() && !one.isPainted && one.rotation == 0 &&
               !is(one.node, "mc:AlternateContent") &&
               QStringList{"", "horz"}.contains(Inheritance(m_drawing.slide, one.node).ofFrame("vert").value());
    }

    // Groups in which there are words come as what they hold.
    bool collect()
    {
        const auto isLeft = [&](int shape) { return at(shape).isHidden || m_drawing.forgotten.contains(shape); };
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            const bool isMember = one.group >= 0;
            if (isLeft(shape) || (isMember && !m_drawing.content.hasWords(one.group)))
                continue;
            // Members are moved by measures of the page. A group that turns or mirrors them would
            // show them elsewhere, so the whole run ends.
            if (isMember && isTurnedAlong(shape))
                return false;
            // Its members come in the same loop instead, so the group itself must not be counted
            // as well.
            if (one.kind == Kind::Group && !isMember && m_drawing.content.hasWords(shape))
                continue;
            if (one.kind != Kind::Group && !isShown(shape))
                continue;
            // A connector that is fastened to a shape at one end at least. The lines that are
            // moved here are bars, rules and plain strokes, so such a slide is left alone.
            if (one.kind == Kind::Line && one.node.select_node(".//a:stCxn|.//a:endCxn"))
                return false;
            if (one.kind != Kind::Group && one.kind != Kind::Picture && one.kind != Kind::Text &&
                one.kind != Kind::Line)
                return false;
            m_shapes += shape;
        }
        takeHeadline();
        if (m_shapes.size() < 2 || takeTurns())
            return false;
        return true;
    }

    // By a group around it: its measures are not those of the page.
    bool isTurnedAlong(int shape) const
    {
        // Climbs through nested groups until the parent is no group; one turned or mirrored frame
        // on the way is enough.
        for (pugi::xml_node group = at(shape).node.parent(); is(group, "p:grpSp"); group = group.parent()) {
            const pugi::xml_node frame = group.child("p:grpSpPr").child("a:xfrm");
            if (frame.attribute("rot").as_int() != 0 || frame.attribute("flipH").as_bool() ||
                frame.attribute("flipV").as_bool())
                return true;
        }
        return false;
    }

    // One leaves when another comes.
    bool takeTurns() const
    {
        const pugi::xml_node slide = m_drawing.slide.root(m_drawing.slide.slide());
        // A single exit effect on the slide stops the run. Shapes that take turns may lie on top
        // of each other, and side by side they would show what was meant to follow.
        return slide.select_node(".//p:cTn[@presetClass='exit']");
    }

    // Nobody has marked it as one: a line above all else, in letters that are no smaller.
    void takeHeadline()
    {
        // Three are needed so that two remain for the parts once the headline has been taken out.
        if (!m_drawing.order.drawing.title.isEmpty() || m_shapes.size() < 3)
            return;
        const int first = *std::min_element(m_shapes.begin(), m_shapes.end(),
                                            [&](int a, int b) { return shownBox(a).top() < shownBox(b).top(); });
        const QRectF words = lettersOf(first);
        const bool isAbove = std::all_of(m_shapes.begin(), m_shapes.end(), [&](int other) {
            // The others may begin a little above the lower end of its words: with letters of 30
            // points by 6. Their letters may be larger by a tenth, to 33 points, and it still
            // counts as the headline.
            return other == first || (shownBox(other).top() >= words.bottom() - 0.2 * at(first).size() &&
                                      (!at(other).hasText() || at(other).size() <= at(first).size() * 1.1));
        });
        // One paragraph in one line: with letters of 30 points its words stay below 54 in height,
        // which two lines usually exceed.
        if (isAbove && isPlain(first) && at(first).lines.size() == 1 && words.height() < 1.8 * at(first).size()) {
            m_headline = words;
            m_shapes.removeOne(first);
        }
    }

    // -- which belongs to which --------------------------------------------------------------------------------------

    using Partition = QVector<QVector<int>>;

    // Every partition is tried with every part of it as the pattern, and the cheapest split into
    // like parts and a rest is kept. m_parts and m_rest change only together, so they belong to
    // the same partition. Without a find m_parts stays empty, and run ends.
    bool findParts()
    {
        constexpr double mostLettersOfRest = 0.3, mostLettersOfLead = 0.7;
        double best = 1e9;
        int all = 0;
        for (const int shape : qAsConst(m_shapes))
            all += lettersIn({shape});
        for (const Partition& tried : partitions()) {
            QVector<Part> parts;
            for (const QVector<int>& shapes : tried)
                parts += partOf(shapes);
            // It matters which part is the pattern, because likeness doesn't carry on. In parts
            // with figures, letters of 13 points match both 10 and 17, but 10 doesn't match 17; so
            // only the middle one gathers all three.
            for (const Part& first : qAsConst(parts)) {
                QVector<Part> alike;
                QVector<int> rest;
                for (const Part& part : qAsConst(parts))
                    if (isAlike(part, first))
                        alike += part;
                    else
                        rest += part.shapes;
                const int letters = lettersIn(rest);
                const bool hasLead =
                    std::count_if(rest.begin(), rest.end(), [&](int one) { return at(one).hasText(); }) == 1;
                // What is left out may hold three tenths of all letters, or seven tenths if it has
                // exactly one text, which can then be a lead beside short parts.
                if (alike.size() < 2 || alike.size() > most ||
                    letters > (hasLead ? mostLettersOfLead : mostLettersOfRest) * all || areUneven(alike) ||
                    missesOne(alike, rest))
                    continue;
                // Left out shapes cost one each and the words in them one for each hundredth:
                // three shapes with a tenth of the letters cost 13, one shape with a fifth of them
                // 21. So rather a few ornaments are left out than a text.
                const double cost = rest.size() + 100.0 * letters / all;
                if (cost >= best)
                    continue;
                best = cost;
                m_parts = alike;
                m_rest = rest;
            }
        }
        return !m_parts.isEmpty();
    }

    // Among or beside the parts stands another text like theirs, or something else for each of them.
    bool missesOne(const QVector<Part>& parts, const QVector<int>& rest) const
    {
        QVector<QRectF> boxes;
        for (const int shape : m_shapes)
            boxes += shownBox(shape);
        // The kinds hold positions in m_shapes, not shapes, as the boxes do. Hence m_shapes[one]
        // wherever the rest is asked.
        const QVector<QVector<int>> kinds = this->kinds(boxes);
        QRectF large; // something in the middle, with labels of its own
        for (const QVector<int>& kind : kinds)
            if (const QRectF& box = boxes[kind.first()];
                kind.size() == 1 && rest.contains(m_shapes[kind.first()]) && areaOf(box) > areaOf(large))
                large = box;
        const auto areApart = [&](const QVector<int>& kind) { // else they are one drawing
            return std::none_of(kind.begin(), kind.end(), [&](int one) {
                return std::any_of(kind.begin(), kind.end(),
                                   [&](int other) { return one != other && shareIn(boxes[one], boxes[other]) > 0.3; });
            });
        };
        // As many like shapes in the rest as there are parts suggest that each belongs to one of
        // them, so this partition has split what goes together. Shapes that overlap by more than
        // 0.3 are taken for one drawing, and those centred within the large single one for its
        // labels.
        for (const QVector<int>& kind : kinds)
            if (kind.size() == parts.size() && areApart(kind) && std::all_of(kind.begin(), kind.end(), [&](int one) {
                    return rest.contains(m_shapes[one]) && !large.contains(boxes[one].center());
                }))
                return true;
        QRectF all;
        for (const Part& part : parts)
            all |= part.box;
        // One part wholly to the left or right of the first is enough.
        const bool areInRow = std::any_of(parts.begin(), parts.end(), [&](const Part& part) {
            return part.box.left() > parts.first().box.right() || part.box.right() < parts.first().box.left();
        });
        // A plain text in the rest with letters like those in the first part is probably a part
        // that wasn't recognised: beside 20 points, anything between 18.4 and 21.6. Excepted is
        // the only plain text left over a row of parts, if it doesn't touch them.
        return std::any_of(rest.begin(), rest.end(), [&](int shape) {
            const QRectF& words = lettersOf(shape);
            const bool isLead = areInRow && !words.intersects(all) &&
                                std::count_if(rest.begin(), rest.end(), [&](int one) { return isPlain(one); }) == 1;
            return !isLead && isPlain(shape) &&
                   std::any_of(parts.first().texts.begin(), parts.first().texts.end(), [&](int text) {
                       return std::abs(at(text).size() - at(shape).size()) < 0.08 * at(text).size();
                   });
        });
    }

    int lettersIn(const QVector<int>& shapes) const
    {
        int letters = 0;
        for (const int shape : shapes)
            letters += widthOf(at(shape).text());
        return letters;
    }

    // As more and more distant shapes are taken together; then by the nearest of texts that are alike.
    QVector<Partition> partitions() const
    {
        // Beyond 60 shapes nothing is tried at all. Up to twelve parts are let through although
        // eight is the limit, since some of them may go to the rest in findParts.
        constexpr int mostShapes = 60, mostParts = 12;
        constexpr double clearer = 1.15; // gaps between parts, against those within them
        QVector<Partition> all;
        const int count = m_shapes.size();
        if (count > mostShapes)
            return all;
        QVector<QRectF> boxes;
        for (const int shape : m_shapes)
            boxes += shownBox(shape);
        // Takes for each position in m_shapes the mark of its part, and turns equal marks into one
        // list. The positions are walked upwards, so the shapes in a part keep their order. A
        // split into one part says nothing and is dropped.
        const auto add = [&](const QVector<int>& partOf) {
            QMap<int, QVector<int>> parts;
            for (int i = 0; i < count; ++i)
                parts[partOf[i]] += m_shapes[i];
            if (parts.size() > 1 && parts.size() <= mostParts)
                all += parts.values().toVector();
        };
        // At first each shape is a part of its own and has its own position as mark.
        QVector<int> partOf(count);
        std::iota(partOf.begin(), partOf.end(), 0);
        double width = -1;
        for (const Gap& gap : gapsBetween(boxes)) {
            // Copies, and they have to be: std::replace takes the old value by reference, and one
            // into the list would change on the way.
            const int kept = partOf[gap.one], gone = partOf[gap.other];
            if (kept == gone)
                continue;
            // The state is noted before a clearly wider gap is closed. After a gap of 5 points one
            // of 5.5 is below 5.75 and adds nothing; one of 30 adds the parts as they stood until
            // then. Widths below 1 count as 1, so that touching shapes don't give a partition
            // each.
            if (gap.width > clearer * std::max(width, 1.0))
                add(partOf);
            width = gap.width;
            std::replace(partOf.begin(), partOf.end(), gone, kept);
        }
        // Distances alone fail where the gaps within parts are as wide as those between them. So
        // each kind of plain texts with two to eight members may also gather its surroundings.
        for (const QVector<int>& texts : kinds(boxes))
            if (isPlain(m_shapes[texts.first()]) && texts.size() > 1 && texts.size() <= most)
                if (const QVector<int> found = around(texts, boxes); !found.isEmpty())
                    add(found);
        return all;
    }

    // Shapes that are made alike.
    QVector<QVector<int>> kinds(const QVector<QRectF>& boxes) const
    {
        constexpr double alikeLetters = 1.08, alikeArea = 2.5;
        // Whatever differs in nature is never alike: words or none, plain or not, picture, line,
        // sign. Only then do sizes count: letters within 1.08, so 20 points go with 21.5, and
        // areas within a factor of 2.5.
        const auto areAlike = [&](int a, int b) {
            const SlideShape &one = at(m_shapes[a]), &other = at(m_shapes[b]);
            if (one.hasText() != other.hasText() || isPlain(m_shapes[a]) != isPlain(m_shapes[b]) ||
                (one.kind == Kind::Picture) != (other.kind == Kind::Picture) ||
                (one.kind == Kind::Line) != (other.kind == Kind::Line) || isSign(one.text()) != isSign(other.text()))
                return false;
            // The logarithm makes twice as large and half as large equally far apart, so it
            // doesn't matter which of the two comes first.
            return one.hasText() ? std::abs(std::log(one.size() / other.size())) < std::log(alikeLetters)
                                 : std::abs(std::log(areaOf(boxes[a]) / areaOf(boxes[b]))) < std::log(alikeArea);
        };
        QVector<QVector<int>> kinds;
        for (int i = 0; i < boxes.size(); ++i) {
            // Compared with the first member only. A slow drift in size can't chain unlike shapes
            // into one kind, but the outcome depends on which shape comes first.
            const auto found =
                std::find_if(kinds.begin(), kinds.end(), [&](auto& kind) { return areAlike(kind.first(), i); });
            if (found == kinds.end())
                kinds += QVector<int>{i};
            else
                *found += i;
        }
        return kinds;
    }

    // Each text takes one of each other kind, so that all together are near. The rest stands for itself.
    QVector<int> around(const QVector<int>& texts, const QVector<QRectF>& boxes) const
    {
        constexpr double near = 0.7; // of the way to the next text
        QVector<int> partOf(boxes.size());
        std::iota(partOf.begin(), partOf.end(), 0);
        double apart = 1e9;
        for (const int one : texts)
            for (const int other : texts)
                if (one != other)
                    apart = std::min(apart, QLineF(boxes[one].center(), boxes[other].center()).length());
        QVector<int> lonely;
        for (const QVector<int>& kind : kinds(boxes)) {
            if (kind == texts)
                continue;
            if (kind.size() != texts.size()) {
                lonely += kind;
                continue;
            }
            // All orders are tried for the least sum of distances between middles, so a shape may
            // go to a farther text if the others gain more by it. next_permutation reaches every
            // order only when it starts with the sorted one.
            QVector<int> order = kind, best;
            double least = 1e9;
            std::sort(order.begin(), order.end());
            do {
                double sum = 0;
                for (int i = 0; i < texts.size(); ++i)
                    sum += QLineF(boxes[order[i]].center(), boxes[texts[i]].center()).length();
                if (sum < least) {
                    least = sum;
                    best = order;
                }
            } while (std::next_permutation(order.begin(), order.end()));
            for (int i = 0; i < texts.size(); ++i)
                if (gapBetween(boxes[best[i]], boxes[texts[i]]) > near * apart)
                    best.clear();
            for (int i = 0; i < best.size(); ++i)
                partOf[best[i]] = texts[i];
            lonely += best.isEmpty() ? kind : QVector<int>();
        }
        QHash<int, QRectF> parts;
        for (int i = 0; i < boxes.size(); ++i)
            parts[partOf[i]] |= boxes[i];
        // What stayed single joins a part that holds more than nine tenths of it. The boxes of the
        // parts don't grow meanwhile, so the order of the lonely ones makes no difference.
        for (const int one : qAsConst(lonely))
            for (const int text : texts)
                if (shareIn(boxes[one], parts[text]) > 0.9)
                    partOf[one] = text;
        return partOf;
    }

    // Gives each shape one role, and the first that fits wins: panel, edge, plate, text, rule, and
    // figure for whatever remains. The order of the questions is part of the result, since a bar
    // at the side of a panel would pass for a plate, too.
    Part partOf(const QVector<int>& shapes) const
    {
        Part part;
        for (const int shape : shapes)
            part.box |= shownBox(shape);
        part.shapes = shapes;
        // A single painted shape with words is both the panel and the text. The return leaves its
        // other lists empty, and take relies on isBox to handle it apart.
        if (shapes.size() == 1 && isBox(shapes.first())) {
            part.texts = shapes;
            part.panel = shapes.first();
            part.isBox = true;
            return part;
        }
        part.panel = panelOf(shapes, part.box);
        for (const int shape : shapes) {
            if (shape == part.panel)
                continue;
            if (part.panel >= 0 && isEdge(shape, m_drawing.boxes[part.panel])) {
                part.edges += shape;
                continue;
            }
            if (const int text = textOn(shape, shapes); text >= 0 && !part.plates.contains(text)) {
                part.plates.insert(text, shape);
                continue;
            }
            if (isPlain(shape) && !isSign(at(shape).text()) && !isLabel(shape, shapes, part.panel)) {
                part.texts += shape;
            } else if (m_drawing.isLine(shape) && m_drawing.boxes[shape].height() < 1) {
                // Level strokes only. An upright or slanting line goes to the figures, and isAlike
                // then rejects the part.
                part.rules += shape;
            } else {
                part.figures += shape;
                part.figure |= shownBox(shape);
            }
        }
        std::sort(part.texts.begin(), part.texts.end(),
                  [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
        // Counted by the middles of the words, so that letters reaching slightly over the line
        // don't matter. In a part with three texts, a line below the second gets 2.
        for (const int rule : qAsConst(part.rules))
            part.rulesBelow += int(std::count_if(part.texts.begin(), part.texts.end(), [&](int text) {
                return lettersOf(text).center().y() < m_drawing.boxes[rule].top();
            }));
        return part;
    }

    bool isBox(int shape) const
    {
        const SlideShape& one = at(shape);
        const QString form = one.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        return one.kind == Kind::Text && one.hasText() && one.isPainted && one.rotation == 0 && !isSign(one.text()) &&
               (form == "rect" || form == "roundRect" || form == "flowChartTerminator" || form == "flowChartProcess" ||
                form == "flowChartAlternateProcess" || form.startsWith("snip") || form.startsWith("round"));
    }

    // The one below all, or a pale one below all texts, which then comes below the figures, too.
    int panelOf(const QVector<int>& shapes, const QRectF& all) const
    {
        // It may miss the others by 3 points at each side and still holds them, as hand-placed
        // shapes often stick out slightly.
        if (const int first = shapes.first();
            shapes.size() > 1 && isPanel(first) && grown(m_drawing.boxes[first], 3 * m_scale).contains(all))
            return first;
        QRectF words;
        int count = 0;
        for (const int shape : shapes)
            if (isPlain(shape) && !isSign(at(shape).text())) {
                words |= lettersOf(shape);
                ++count;
            }
        if (count < 2)
            return -1;
        // The second way, for at least two plain texts: a ground with a contrast below 1.3 to what
        // is behind it. It must be in no group, because putPanelBelow moves its node among those
        // of the page.
        const auto holdsWords = [&](int shape) {
            return isPanel(shape) && at(shape).group < 0 &&
                   grown(m_drawing.boxes[shape], 3 * m_scale).contains(words) &&
                   contrast(m_drawing.order.inks.theme().fillOf(at(shape).node),
                            m_drawing.order.inks.groundOf(m_drawing.boxes[shape])) < 1.3;
        };
        const auto found = std::find_if(shapes.begin(), shapes.end(), holdsWords);
        return found == shapes.end() ? -1 : *found;
    }

    bool isEdge(int shape, const QRectF& panel) const
    {
        // On a panel of 200 by 100 points an upright edge is less than 20 wide and more than 90
        // high, a level one less than 10 high and more than 180 wide.
        constexpr double thin = 0.1, whole = 0.9;
        const QRectF& box = m_drawing.boxes[shape];
        return isPanel(shape) && ((box.width() < thin * panel.width() && box.height() > whole * panel.height()) ||
                                  (box.height() < thin * panel.height() && box.width() > whole * panel.width()));
    }

    // Words on a circle or a sign go with it.
    bool isLabel(int text, const QVector<int>& shapes, int panel) const
    {
        // Fewer than three lines, and nine tenths of the words on something that lies below them,
        // as its smaller index says. Panels and lines don't count as such a ground, or each text
        // on a card would be a label.
        return m_drawing.order.users.lines.value(idOf(at(text).node)).size() < 3 &&
               std::any_of(shapes.begin(), shapes.end(), [&](int shape) {
                   return shape != text && shape != panel && !isPlain(shape) && shape < text &&
                          !m_drawing.isLine(shape) && !isPanel(shape) &&
                          shareIn(lettersOf(text), shownBox(shape)) > 0.9;
               });
    }

    // A band or box with one text on it, and nothing else.
    int textOn(int plate, const QVector<int>& shapes) const
    {
        if (!isPanel(plate))
            return -1;
        int found = -1;
        for (const int shape : shapes) {
            if (shape == plate || shareIn(shownBox(shape), m_drawing.boxes[plate]) < 0.3)
                continue;
            // A second shape on the plate, something other than plain words, or words that come
            // before the plate and so lie beneath it: in each case it is no plate. The words may
            // stick out by 2 points.
            if (found >= 0 || !isPlain(shape) || shape < plate ||
                !grown(m_drawing.boxes[plate], 2 * m_scale).contains(lettersOf(shape)))
                return -1;
            found = shape;
        }
        return found;
    }

    bool isPanel(int shape) const
    {
        const SlideShape& one = at(shape);
        const QString form = one.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        return one.kind == Kind::Text && !one.hasText() && one.isPainted && one.rotation == 0 &&
               (form == "rect" || form == "roundRect");
    }

    bool isAlike(const Part& part, const Part& other) const
    {
        constexpr double alike = 0.12, nearlyAlike = 0.35; // sizes of letters
        const int common = std::min(part.texts.size(), other.texts.size());
        // One text more or less is allowed if two at least can be compared: two match three, but
        // one doesn't match two.
        if (common == 0 || std::abs(part.texts.size() - other.texts.size()) > (common > 1 ? 1 : 0))
            return false;
        if (part.figures.isEmpty() != other.figures.isEmpty() || (part.panel < 0) != (other.panel < 0) ||
            part.isBox != other.isBox || part.plates.size() != other.plates.size())
            return false;
        if (part.rulesBelow != other.rulesBelow || pictures(part) != pictures(other))
            return false;
        if (!areColumn(part.texts))
            return false;
        // As logarithms: 0.35 allows a factor of 1.42 and 0.12 one of 1.13. Beside 20 points that
        // is up to about 28 where a second text or a figure confirms the likeness, and about 22.5
        // where only one text does.
        const bool areRich = common > 1 || !part.figures.isEmpty();
        for (int i = 0; i < common; ++i)
            if (std::abs(std::log(at(part.texts[i]).size() / at(other.texts[i]).size())) >
                (areRich ? nearlyAlike : alike))
                return false;
        // Several single lines in one size have no heading among them. They are rather a list,
        // whose entries would be torn into columns of their own.
        const auto isLikeFirst = [&](int text) {
            return at(text).size() == at(part.texts.first()).size() && lettersOf(text).height() < 1.9 * at(text).size();
        };
        if (part.texts.size() > 1 && std::all_of(part.texts.begin(), part.texts.end(), isLikeFirst))
            return false;
        // Words over a third of which or so lie on a figure explain a spot of it. Laid below or
        // beside the figure they would lose that.
        for (const int figure : part.figures)
            for (const int text : part.texts)
                if (shareIn(lettersOf(text), shownBox(figure)) > 0.3)
                    return false; // they belong together
        // A line above the first or below the last text has no gap between two texts to stand in,
        // which is where setRules puts it.
        return !part.rulesBelow.contains(0) && !part.rulesBelow.contains(part.texts.size()) &&
               std::none_of(part.figures.begin(), part.figures.end(),
                            [&](int shape) { return m_drawing.isLine(shape); });
    }

    // One of their texts says much more than another.
    bool areUneven(const QVector<Part>& parts) const
    {
        const bool areRich = parts.first().texts.size() > 1 || !parts.first().figures.isEmpty();
        // With figures or several texts the longest may say eight times as much as the shortest,
        // else four times, and the shortest counts as 20 at least. So 10 against 150 passes among
        // rich parts, up to 160, but not among bare texts, up to 80.
        const double most = areRich ? 8 : 4;
        constexpr int fewest = 4, usual = 20;
        int shortest = 1 << 20, longest = 0;
        for (const Part& part : parts) {
            const int letters = lettersIn(part.texts);
            shortest = std::min(shortest, letters);
            longest = std::max(longest, letters);
        }
        if (!areRich && !standInRow(parts))
            return true;
        return shortest < fewest || longest > most * std::max(usual, shortest);
    }

    // Texts without headings or pictures are alike only side by side: below each other they are often a lead and a
    // list.
    bool standInRow(const QVector<Part>& parts) const
    {
        constexpr int fewestLines = 3;
        const auto hasNeighbour = [&](const Part& part) {
            return std::any_of(parts.begin(), parts.end(), [&](const Part& other) {
                const QRectF &one = part.box, &two = other.box;
                // The addresses tell a part from itself, which works because both loops go over
                // the same list by reference. Beside means clear of each other in width, and
                // sharing more than 0.6 of the lower one's height.
                return &part != &other && (one.right() < two.left() || two.right() < one.left()) &&
                       std::min(one.bottom(), two.bottom()) - std::max(one.top(), two.top()) >
                           0.6 * std::min(one.height(), two.height());
            });
        };
        return parts.first().isBox || std::all_of(parts.begin(), parts.end(), [&](const Part& part) {
                   return hasNeighbour(part) &&
                          m_drawing.order.users.lines.value(idOf(at(part.texts.first()).node)).size() >= fewestLines;
               });
    }

    int pictures(const Part& part) const
    {
        return int(std::count_if(part.figures.begin(), part.figures.end(),
                                 [&](int shape) { return at(shape).kind == Kind::Picture; }));
    }

    // -- their order -------------------------------------------------------------------------------------------------

    // Rows or columns of parts; empty when some stand between two.
    QVector<QVector<int>> linesOf(bool isLevel) const
    {
        const auto from = [&](int i) { return isLevel ? m_parts[i].box.top() : m_parts[i].box.left(); };
        const auto to = [&](int i) { return isLevel ? m_parts[i].box.bottom() : m_parts[i].box.right(); };
        QVector<int> order(m_parts.size());
        std::iota(order.begin(), order.end(), 0);
        // By their middles: the sum of both ends is twice that.
        std::sort(order.begin(), order.end(), [&](int a, int b) { return from(a) + to(a) < from(b) + to(b); });
        QVector<QVector<int>> lines;
        for (const int one : qAsConst(order)) {
            const int last = lines.isEmpty() ? one : lines.last().last();
            // Compared with the last one added. Between 100 to 200 and 180 to 280 only 20 are
            // shared, less than 0.3 of 100, so a new line begins; 150 to 250 shares 50 and joins.
            // Every part comes into exactly one line.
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
        const auto left = [&](const QVector<int>& row) {
            double left = 1e9;
            for (const int part : row)
                left = std::min(left, m_parts[part].box.left());
            return left;
        };
        // Five parts as three and two pass, if both rows begin within a gap of each other. A last
        // row with a single part doesn't, since that may be something else. The caller makes sure
        // that there are two rows.
        return std::all_of(rows.begin(), rows.end() - 1,
                           [&](const QVector<int>& row) { return row.size() == rows.first().size(); }) &&
               rows.last().size() < rows.first().size() && rows.last().size() > 1 &&
               std::abs(left(rows.first()) - left(rows.last())) < gap * m_scale;
    }

    bool sortAsRead()
    {
        const QVector<QVector<int>> rows = linesOf(true), columns = linesOf(false);
        const int count = m_parts.size();
        QVector<int> order;
        const auto sorted = [&](const QVector<QVector<int>>& lines, bool isLevel) {
            for (QVector<int> line : lines) {
                std::sort(line.begin(), line.end(), [&](int a, int b) {
                    return isLevel ? m_parts[a].box.left() < m_parts[b].box.left()
                                   : m_parts[a].box.top() < m_parts[b].box.top();
                });
                order += line;
            }
        };
        // Two rows and three columns with six parts make a grid, and so does a single row or
        // column, as 1 * 3 == 3. With five parts 2 * 3 doesn't fit, and the rows have to be filled
        // in order.
        const bool isGrid =
            rows.size() * columns.size() == count || (rows.size() > 1 && columns.size() > 2 && isFilledInOrder(rows));
        // No grid, but each part has a row or a column to itself, like stairs. That still gives
        // one way to read them; anything looser is given up.
        if (isGrid || rows.size() == count)
            sorted(rows, true);
        else if (columns.size() == count)
            sorted(columns, false);
        else
            return false;
        // Three notes for later: the direction, whether something may stand in the middle between
        // two columns, and the number of columns in a true grid. That number stays 0 for a single
        // row or column, and then arrange is free to choose.
        m_wasRow = columns.size() > 1;
        m_areBeside = isGrid && columns.size() == 2;
        m_columns = isGrid && rows.size() > 1 && columns.size() > 1 ? columns.size() : 0;
        QVector<Part> parts;
        for (const int part : qAsConst(order))
            parts += m_parts[part];
        // On stairs or a bent path the order is a guess, so numbers on the parts must agree with
        // it.
        if (!isGrid && !areCounted(parts))
            return false;
        const Part& first = parts.first();
        const double level = first.figure.center().y();
        // Asked of the first part for all: its figures stood beside the texts if their middle is
        // at a height between the top of the first and the bottom of the last text.
        m_hadBeside = !first.figures.isEmpty() && level > lettersOf(first.texts.first()).top() &&
                      level < lettersOf(first.texts.last()).bottom();
        m_parts = parts;
        for (const Part& part : qAsConst(m_parts)) {
            // Filled after the parts have been put in order, so that m_texts[i] goes with
            // m_parts[i].
            m_texts.emplace_back(m_drawing);
            m_texts.back().texts = part.texts;
            for (const int text : part.texts)
                if (m_texts.back().countsBlanks(text))
                    return false;
        }
        return true;
    }

    // Their numbers still follow each other, up or down.
    bool areCounted(const QVector<Part>& parts) const
    {
        // 1, 2, 3 and 3, 2, 1 pass, 1, 3, 2 doesn't. Words give 0 in toInt and are left out. If
        // there aren't as many numbers as parts, they prove nothing, and the order stands.
        QVector<int> numbers;
        for (const Part& part : parts)
            for (const int shape : part.figures)
                if (const int number = at(shape).text().trimmed().toInt(); number > 0)
                    numbers += number;
        return numbers.size() != parts.size() || std::is_sorted(numbers.begin(), numbers.end()) ||
               std::is_sorted(numbers.rbegin(), numbers.rend());
    }

    // A line through the figures of all parts, or between two of them.
    struct Rule {
        int shape;
        bool isThrough;
    };

    // Not only a question: a line that is recognised goes to m_rules, which then binds arrange to
    // the former direction. Up to a twentieth of its length counts as thin, so 20 points for 400.
    // In a grid there is none, since its direction wouldn't be clear.
    bool isRule(int shape, const QRectF& parts)
    {
        constexpr double thin = 0.05, longest = 0.5;
        const QRectF box = shownBox(shape);
        const bool isLevel = box.width() > box.height();
        const double length = isLevel ? box.width() : box.height(), thickness = isLevel ? box.height() : box.width();
        const bool isRow = m_columns == 0 && m_wasRow, isColumn = m_columns == 0 && !m_wasRow;
        if (thickness > thin * length || at(shape).hasText() || at(shape).group >= 0 || !(isRow || isColumn))
            return false;
        // Along the parts it has to pass through the figures of all of them and be at least half
        // as long as they reach together. A shorter one is no line that joins them.
        if (isLevel == isRow) {
            const bool isThrough = std::all_of(m_parts.begin(), m_parts.end(), [&](const Part& part) {
                return !part.figures.isEmpty() &&
                       (isRow ? part.figure.top() < box.center().y() && part.figure.bottom() > box.center().y()
                              : part.figure.left() < box.center().x() && part.figure.right() > box.center().x());
            });
            if (!isThrough || length < longest * (isRow ? parts.width() : parts.height()))
                return false;
            m_rules += Rule{shape, true};
            return true;
        }
        // Across the parts it must cut none of them, judged by its middle.
        const bool isBetween = std::none_of(m_parts.begin(), m_parts.end(), [&](const Part& part) {
            return isRow ? part.box.left() < box.center().x() && part.box.right() > box.center().x()
                         : part.box.top() < box.center().y() && part.box.bottom() > box.center().y();
        });
        if (isBetween)
            m_rules += Rule{shape, false};
        return isBetween;
    }

    // They stand between the same parts as before, or go from the first figure to the last.
    void setLines(const Arrangement& chosen)
    {
        const bool isRow = m_wasRow;
        for (const Rule& rule : qAsConst(m_rules)) {
            QRectF box = at(rule.shape).rotation != 0 ? at(rule.shape).bounds() : m_drawing.boxes[rule.shape];
            if (rule.isThrough) {
                // The middle of the room for the figure, not of the figure: setFigures centres in
                // the same room, so the line meets them unless they are set to the left.
                const auto centre = [&](int i) { return roomsIn(chosen.cards[i], chosen).figure.center(); };
                const QPointF from = centre(0), to = centre(m_parts.size() - 1);
                box = isRow ? QRectF(from.x(), from.y() - box.height() / 2, to.x() - from.x(), box.height())
                            : QRectF(from.x() - box.width() / 2, from.y(), box.width(), to.y() - from.y());
            } else {
                // The last part whose middle came before the line. The parts are in reading order,
                // so the next one stands after it.
                int before = 0;
                for (int i = 0; i < m_parts.size(); ++i)
                    if (isRow ? m_parts[i].box.center().x() < box.center().x()
                              : m_parts[i].box.center().y() < box.center().y())
                        before = i;
                // Behind the last part there is no gap to go to, and the line keeps its place.
                if (before + 1 == m_parts.size())
                    continue;
                const QRectF &one = chosen.cards[before], &other = chosen.cards[before + 1];
                box = isRow
                          ? QRectF((one.right() + other.left() - box.width()) / 2, one.top(), box.width(), one.height())
                          : QRectF(one.left(), (one.bottom() + other.top() - box.height()) / 2, one.width(),
                                   box.height());
            }
            // The frame in the markup is the one before turning. At 90 or 270 degrees the
            // remainder is 90, so width and height change places around the same middle; at 180 it
            // is 0, and the box goes as it is.
            const bool isOnSide = std::abs(std::remainder(at(rule.shape).rotation, 180)) > 45;
            move(rule.shape, isOnSide ? centredIn(box, box.size().transposed()) : box);
        }
    }

    // What belongs to no part stays at its side, or in the middle between two columns.
    bool findRoom()
    {
        constexpr double leastMargin = 0.05; // of the page's height
        // On a page 540 points high the margin is 27 at each side, even where the free room
        // reaches farther.
        QRectF room = m_drawing.freeRoom(gap * m_scale) & grown(m_drawing.page, -leastMargin * m_drawing.page.height());
        if (!m_headline.isNull())
            room.setTop(std::max(room.top(), m_headline.bottom() + gap * m_scale));
        const Passages& title = m_drawing.order.drawing.title;
        const QRectF headline = title.isEmpty() ? m_headline : lettersOf(title.first().parts.first().shape);
        // Cards begin where the headline does, if that narrows the room by less than 0.07 of the
        // page's width, 67 points of 960. A headline farther in, as a centred one is, doesn't
        // count.
        if (const double by = headline.left() - room.left();
            !headline.isNull() && by > 0 && by < 0.07 * m_drawing.page.width())
            room.setLeft(headline.left());
        const double belowHeadline = headline.bottom() + gap * m_scale, step = 2;
        const QColor ground = m_drawing.order.inks.groundOf(room);
        // The room rises in steps of 2 points while the strip above it has the same ground, until
        // it is one gap below the headline. That takes back empty height which freeRoom left out.
        while (!headline.isNull() && room.top() - step > belowHeadline &&
               m_drawing.isEvenIn({room.left(), room.top() - gap * m_scale, room.width(), gap * m_scale}, ground))
            room.setTop(room.top() - step);
        QRectF parts;
        for (const Part& part : qAsConst(m_parts))
            parts |= part.box;
        const double clear = gap * m_scale, touched = 3 * m_scale;
        // Each side is cut by what stands there, with a gap kept; an overlap of 3 points still
        // counts as standing outside. What lies within the parts is either a plain text that ends
        // the run, a line to be kept, or something for the middle.
        for (const int shape : qAsConst(m_rest)) {
            const QRectF box = shownBox(shape);
            if (box.bottom() < parts.top() + touched)
                room.setTop(std::max(room.top(), box.bottom() + clear));
            else if (box.top() > parts.bottom() - touched)
                room.setBottom(std::min(room.bottom(), box.top() - clear));
            else if (box.right() < parts.left() + touched)
                room.setLeft(std::max(room.left(), box.right() + clear));
            else if (box.left() > parts.right() - touched)
                room.setRight(std::min(room.right(), box.left() - clear));
            else if (isPlain(shape) && !m_drawing.liesOnPanel(shape))
                return false;
            else if (isRule(shape, parts))
                continue;
            else
                m_middle |= box;
        }
        m_room = room;
        if (room.isEmpty())
            return false;
        if (m_middle.isEmpty())
            return true;
        // The middle only stays free between two columns. With more, or one below the other, a
        // card would cover it.
        if (!m_areBeside)
            return false;
        // No part may reach across it by more than 3 points, and it has to fit into the height of
        // the room, since it is moved but not made smaller.
        for (const Part& part : qAsConst(m_parts))
            if (part.box.left() < m_middle.right() - touched && part.box.right() > m_middle.left() + touched)
                return false;
        return m_middle.height() <= room.height();
    }

    // -- the arrangement ---------------------------------------------------------------------------------------------

    double lettersWanted() const
    {
        QVector<int> texts;
        for (const Part& part : m_parts)
            texts += part.texts;
        const double size = m_drawing.content.usualSize(texts);
        // At the usual scale letters of 14 points want 24 / 14 = 1.71, those of 10 want 2.4 and
        // get 2, and those of 30 stay at 1. This is where fill begins, and from there it only goes
        // down.
        return m_drawing.order.caution >= keepsLetters
                   ? 1
                   : std::clamp(goodLetters * m_scale / std::max(1.0, size), 1.0, mostRaised);
    }

    // Letters may turn out larger than they were measured, and signs that mustn't begin a line take a word along.
    double heightOf(int part, int text, double width, double by)
    {
        // A text in 200 points is measured as if it had 190. A caution of 1.1 makes 55 of a height
        // of 50. From keepsLetters on the number only says that letters stay as they are, so it
        // must not be multiplied.
        constexpr double careful = 0.95;
        const double caution = m_drawing.order.caution;
        // The plate's margin grows with the letters and goes off the width at both sides before
        // measuring; it is added to the height again at the end. setTexts takes it off in the same
        // way.
        const double plate = plateAround(part, text) * by;
        return m_texts[part].heightOf(text, careful * width - 2 * plate, by * evenOf(part, text)) *
                   (caution < keepsLetters ? caution : 1) +
               2 * plate;
    }

    double plateAround(int part, int text) const
    {
        return m_parts[part].plates.contains(text) ? 0.5 * at(text).size() : 0;
    }

    // Letters that say the same in each part get one size.
    double evenOf(int part, int text) const
    {
        if (!m_isEven)
            return 1;
        // Texts at the same place in their parts belong together: headings of 18 and 20 points get
        // 20 / 18 = 1.11 and 1, on top of the common raise. It never makes letters smaller. A text
        // without counterparts stays at 1.
        const int i = m_parts[part].texts.indexOf(text);
        double largest = 0;
        for (const Part& other : m_parts)
            if (i >= 0 && i < other.texts.size())
                largest = std::max(largest, at(other.texts[i]).size());
        return std::max(1.0, largest / std::max(1.0, at(text).size()));
    }

    struct Level {
        // What the text needs itself, while height is what its level takes in the whole row. A
        // heading of 30 points beside one of 60 has 30 here and 60 there, and the next texts of
        // both parts begin at the same height.
        double own = 0;                 // of its letters
        double height = 0, between = 0; // with the room below it
    };
    // Side by side the texts of each kind begin on one level.
    QVector<Level> levelsOf(int part, double width, double by, bool areLevel)
    {
        const auto own = [&](int one, int i) {
            const ColumnOfTexts& column = m_texts[one];
            const double height = heightOf(one, column.texts[i], width, by);
            return Level{height, height, i + 1 < column.texts.size() ? column.between(i + 1) * by : 0};
        };
        QVector<Level> levels;
        for (int i = 0; i < m_parts[part].texts.size(); ++i) {
            Level level = own(part, i);
            // The last text of a part is left out on both sides: nothing begins below it, so a
            // long one would only make the others' cards look fuller than they are.
            for (int other = 0; areLevel && other < m_parts.size() && i + 1 < m_parts[part].texts.size(); ++other)
                if (i + 1 < m_parts[other].texts.size()) {
                    const Level beside = own(other, i);
                    level.height = std::max(level.height, beside.height);
                    level.between = std::max(level.between, beside.between);
                }
            levels += level;
        }
        return levels;
    }

    bool areLevel(const Arrangement& chosen) const
    {
        // Only when all parts stand in one row. With figures at the left the texts are set in the
        // middle of their cards, and common levels would work against that.
        return chosen.place != Place::Left && chosen.columns == m_parts.size();
    }

    static double heightOf(const QVector<Level>& levels)
    {
        return std::accumulate(levels.begin(), levels.end(), 0.0,
                               [](double sum, const Level& one) { return sum + one.height + one.between; });
    }

    Arrangement arrange()
    {
        const int count = m_parts.size();
        const bool hasFigures = !m_parts.first().figures.isEmpty();
        const double largest = pictures(m_parts.first()) > 0 ? mostGrownPicture : mostGrownIcon;
        Arrangement best;
        for (int columns = 1; columns <= count; ++columns) {
            // The number must divide the parts evenly or be the one he has; something in the
            // middle asks for two, a former grid keeps its own, and kept lines keep the direction.
            // So four parts in a row may become four, two or one, while five as three and two stay
            // at three columns.
            if ((count % columns != 0 && columns != m_columns) || (!m_middle.isEmpty() && columns != 2) ||
                (m_columns > 0 && columns != m_columns) || (!m_rules.isEmpty() && columns != (m_wasRow ? count : 1)) ||
                (m_columns == 0 && columns != 1 && columns != count && count < 4))
                continue;
            // Where lines are kept, a row has its figures above and a column has them at the left.
            // A line through all figures then still runs straight from the first to the last.
            for (const Place place : {Place::None, Place::Left, Place::Above})
                for (double scale = 1; (m_rules.isEmpty() || (place == Place::Left) != m_wasRow) &&
                                       scale <= (hasFigures ? largest : 1) && (place == Place::None) != hasFigures;
                     scale += 0.1) {
                    Arrangement tried;
                    tried.columns = columns;
                    tried.place = place;
                    tried.scale = scale;
                    // Only a better one replaces the best, so among equals the earlier wins, with
                    // fewer columns or smaller figures.
                    if (fill(tried) && tried.merit > best.merit)
                        best = tried;
                }
        }
        return best;
    }

    struct Rooms {
        QRectF figure, text;
    };
    // Divides a card into the room for the figure and that for the texts. fill measures by it,
    // setLines and take lay by it, so a change here acts on all three alike. It needs
    // chosen.figure and, for the final places, chosen.inset.
    Rooms roomsIn(const QRectF& card, const Arrangement& chosen) const
    {
        constexpr double share = 0.08; // of the card's shorter side
        // A card of 300 by 200 points gets 0.08 * 200 = 16; one of 500 by 400 would get 32 and is
        // held at 20. The closer round makes 0.65 of that, which may go below the narrowest.
        const double padding = std::clamp(share * std::min(card.width(), card.height()) / m_scale, narrowest, widest) *
                               m_scale * m_closeness;
        const QRectF inner = grown(card, -padding);
        if (chosen.place == Place::None)
            return {{}, inner.adjusted(0, chosen.inset, 0, 0)};
        if (chosen.place == Place::Left) {
            const double width = chosen.figure.width();
            return {{inner.left(), inner.top(), width, inner.height()}, inner.adjusted(width + padding, 0, 0, 0)};
        }
        const double height = chosen.figure.height();
        return {{inner.left(), inner.top() + chosen.inset, inner.width(), height},
                inner.adjusted(0, chosen.inset + height + 0.8 * padding, 0, 0)};
    }

    bool fill(Arrangement& tried)
    {
        const double fullEnough = tried.place == Place::Left ? 0.6 : 0.72;
        constexpr double leastFull = 0.4;
        constexpr double asItWas = 0.8; // figures stay beside or above their texts
        // Rounded up, so five parts in three columns need two rows.
        const int count = m_parts.size(), rows = (count + tried.columns - 1) / tried.columns;
        const double between = 0.75 * gap * m_scale;
        const double middle = m_middle.isEmpty() ? 0 : m_middle.width() + between;
        // The largest card that the room allows; later it may become lower, but not narrower. In
        // 800 by 400 points three columns and two rows with 12 between them give about 259 by 194.
        QSizeF size((m_room.width() - (tried.columns - 1) * between - middle) / tried.columns,
                    (m_room.height() - (rows - 1) * between) / rows);
        // Before roomsIn, which takes the size of the figures from here.
        for (const Part& part : qAsConst(m_parts))
            tried.figure = tried.figure.expandedTo(part.figure.size() * tried.scale);
        const Rooms rooms = roomsIn({{}, size}, tried);
        // Cheap tests before the measuring of texts: a strip too narrow or low for words, or
        // figures that don't go into the card at this scale.
        if (rooms.text.width() < 40 * m_scale || rooms.text.height() < 10 * m_scale ||
            tried.figure.height() > rooms.figure.height() + 0.1 || tried.figure.width() > rooms.figure.width() + 0.1)
            return false;
        double highest = 0, lowest = 0;
        // Leaves behind the heights of the fullest and the emptiest part for this raise, which are
        // used far below. If a word would break, it stops early, and both are incomplete.
        const auto fits = [&](double by) {
            highest = 0, lowest = 1e6;
            bool keepsWords = true;
            for (int i = 0; i < count && keepsWords; ++i) {
                const double height = heightOf(levelsOf(i, rooms.text.width(), by, areLevel(tried)));
                highest = std::max(highest, height);
                lowest = std::min(lowest, height);
                keepsWords = m_texts[i].keepsWords(rooms.text.width(), by);
            }
            return keepsWords && highest <= rooms.text.height();
        };
        constexpr double step = 0.04, mostForSigns = 0.12;
        tried.raised = lettersWanted();
        // Goes down by 0.04 until the texts fit. Ending below 1 means that they wouldn't even fit
        // at their present size, and the try is dropped further down.
        while (tried.raised >= 1 && !fits(tried.raised))
            tried.raised -= step;
        // Somewhat smaller they may break better, and must where some turned out badly.
        const bool isSecond = !m_drawing.order.harmed.isEmpty();
        // Some texts were harmed in an earlier attempt, so it begins a tenth smaller, but not
        // below the present size.
        if (isSecond && tried.raised >= 1)
            tried.raised = std::max(1.0, 0.9 * tried.raised);
        double fewest = 1e9;
        // Looks a little further down, from 1.4 to about 1.28, for a size at which fewer
        // paragraphs end with a lonely sign. Equal counts keep the larger letters. After harm it
        // goes down to 1 and counts broken lines as well.
        for (double by = tried.raised, least = isSecond ? 1 : std::max(1.0, by - mostForSigns); by >= least;
             by -= step) {
            double bad = 0;
            for (int i = 0; i < count; ++i)
                bad += lonelySigns(i, rooms.text.width(), by) +
                       (isSecond ? m_texts[i].brokenLines(rooms.text.width(), by) : 0);
            if (bad < fewest && fits(by)) {
                fewest = bad;
                tried.raised = by;
            }
        }
        if (isSecond && fewest >= 1) // a sign stays alone, or all lines break
            return false;
        // The loop may have measured other sizes last, so the heights are taken again for the one
        // that was chosen.
        if (tried.raised >= 1)
            fits(tried.raised);
        if (tried.raised < 1)
            return false;
        if (!gainsMuch(tried))
            return false;
        double broken = 0;
        for (int i = 0; i < count; ++i)
            broken += (m_texts[i].brokenLines(rooms.text.width(), tried.raised) +
                       0.8 * lonelySigns(i, rooms.text.width(), tried.raised)) /
                      count;
        // Letters that hardly grow are no reason to break lines that were whole before.
        if (tried.raised < 1.08 && broken > 0.1)
            return false;
        // None of them is half empty.
        const double needed = size.height() - rooms.text.height() +
                              (tried.place == Place::Left ? std::max(highest, tried.figure.height()) : highest);
        // Cards shrink until they are at least 0.72 full, or 0.6 with figures at the left:
        // contents of 144 points make a card of 200. They don't grow beyond what the room gave.
        const double height = std::min(size.height(), needed / fullEnough);
        // With parts of 150 and 60 points in cards of 200 the emptiest reaches 1 - 90 / 200 =
        // 0.55, as against the fullest one. Below 0.4 the try is dropped.
        const double lowestFull = 1 - (highest - lowest) / height;
        if (lowestFull < leastFull)
            return false;
        // Where texts stand in the middle there is no inset; take asks the same two questions when
        // it calls setTexts, and both have to agree. Else 0.4 of the spare height goes above: 22.4
        // points for contents of 144 in a card of 200.
        tried.inset = tried.place == Place::Left || (tried.place == Place::None && tried.columns == 1)
                          ? 0
                          : 0.4 * (height - needed);
        // The cards together stand somewhat above the middle of the room too, with 0.4 of the
        // spare height above them.
        const double all = rows * height + (rows - 1) * between;
        const double top = m_room.top() + 0.4 * (m_room.height() - all);
        // Filled row by row in reading order, so a last row that isn't full begins at the left.
        // What stands in the middle is added once, since it comes with two columns only.
        for (int i = 0; i < count; ++i)
            tried.cards += QRectF(m_room.left() + (i % tried.columns) * (size.width() + between + middle),
                                  top + (i / tried.columns) * (height + between), size.width(), height);
        for (int i = 0; i < count; ++i)
            if (!isFree(i, tried.cards[i]))
                return false;
        const bool staysBeside = (tried.place == Place::Left) == m_hadBeside;
        // Logarithms, so that each further step in size counts by its ratio. Doubled letters bring
        // 0.69, which alone doesn't outweigh the 0.8 for figures that stay beside or above their
        // texts. Keeping the direction brings 0.4; broken lines, unused height and uneven cards
        // cost.
        tried.merit = std::log(tried.raised) + 0.3 * std::log(tried.scale) - 0.5 * broken -
                      0.6 * (1 - all / m_room.height()) - 0.3 * (1 - lowestFull) + (staysBeside ? asItWas : 0) +
                      (m_wasRow == (tried.columns > 1) ? asItWas / 2 : 0);
        return true;
    }

    // Panels that somebody has made are there already.
    bool gainsMuch(const Arrangement& tried) const
    {
        // Cards that exist already don't count as a gain, so something has to grow by 0.15. Icons
        // count by the root of their scale: 1.44 times larger is worth 1.2, enough even with
        // letters as they were.
        const double figures = pictures(m_parts.first()) > 0 ? tried.scale : std::sqrt(tried.scale);
        return tried.raised * figures >= (m_parts.first().panel < 0 ? 1 : 1.15);
    }

    // Paragraphs that end with one sign in a line, as far as one can tell.
    double lonelySigns(int part, double width, double by)
    {
        constexpr double step = 0.02, sure = 0.03, farthest = 0.08; // of the width: fonts differ
        constexpr double shortest = 2.2, unlikely = 0.2;
        double count = 0;
        for (const int text : m_texts[part].texts)
            for (const SlideLine& line : at(text).lines) {
                // Measured in sizes of the letters, so one measure serves for all raises.
                const Measure::Text& measured = m_measure.of(line.text, {line.face, {}, line.bold});
                // 240 points with letters of 20, raised by 1.2, are 240 / 24 = 10 sizes.
                const double free = width / (std::max(1.0, line.size) * by * evenOf(part, text));
                double found = 0;
                // Tries widths up to 8 hundredths narrower and wider. A last line shorter than 2.2
                // sizes counts fully if it comes within 3 hundredths of the expected width and 0.2
                // if only farther off. Each paragraph counts once, by its worst case.
                for (double off = -farthest; off < farthest + step / 2; off += step)
                    if (const double one = (1 + off) * free;
                        measured.linesIn(one) > 1 && measured.lastLineIn(one) < shortest)
                        found = std::max(found, std::abs(off) < sure ? 1 : unlikely);
                count += found;
            }
        return count;
    }

    bool isFree(int part, const QRectF& card) const
    {
        // The ground below the card has to be calm or about even. Without a panel of its own the
        // part also needs a look for the new card that stands out there.
        constexpr double softly = 3; // contrast; grounds may run from dark to light
        return (m_drawing.isCalmIn(card) || m_drawing.isEvenIn(card, m_drawing.order.inks.groundOf(card), softly)) &&
               (m_parts[part].panel >= 0 || !m_drawing.clearLook(topsOf(m_parts[part]), card).isEmpty());
    }

    // ----------------------------------------------------------------------------------------------------------------

    void take(const Arrangement& chosen)
    {
        // Set before the texts, because align asks for it: captions are the one case in which it
        // writes centred paragraphs.
        m_areCaptions = chosen.place == Place::Above && areCaptions();
        const bool isCentred = chosen.place != Place::Left && (this->isCentred() || m_areCaptions);
        QRectF all;
        for (const QRectF& card : chosen.cards)
            all |= card;
        // Things in the middle go along by one common shift, so they keep their places to each
        // other, and come to the middle of all cards.
        if (!m_middle.isEmpty())
            for (const int shape : qAsConst(m_rest))
                if (m_middle.contains(shownBox(shape)))
                    move(shape, m_drawing.boxes[shape].translated(all.center() - m_middle.center()));
        setLines(chosen);
        // levelsOf looks at the texts of all parts, not just its own. Measured within the loop
        // below, later parts would see columns that are already changed.
        QVector<QVector<Level>> levels; // before any of them has its place
        for (int i = 0; i < m_parts.size(); ++i)
            levels += levelsOf(i, roomsIn(chosen.cards[i], chosen).text.width(), chosen.raised, areLevel(chosen));
        for (int i = 0; i < m_parts.size(); ++i) {
            const Part& part = m_parts[i];
            const QRectF& card = chosen.cards[i];
            const Rooms rooms = roomsIn(card, chosen);
            if (part.panel >= 0)
                movePanel(part, card);
            else
                addCard(part, card);
            // Its words lie in the panel that has just been moved, so there is nothing to set but
            // the raise and the height.
            if (part.isBox) {
                const int text = part.texts.first();
                m_drawing.raised[text] = chosen.raised * evenOf(i, text);
                m_drawing.parted.insert(text);
                m_heights[idOf(at(text).node)] = card.height();
                continue;
            }
            putPanelBelow(part);
            if (!part.figures.isEmpty())
                setFigures(part, rooms.figure, chosen.scale, chosen.place == Place::Above && !isCentred);
            setTexts(i, levels[i], rooms.text, chosen.raised,
                     chosen.place == Place::Left || (chosen.place == Place::None && chosen.columns == 1), isCentred);
        }
    }

    void movePanel(const Part& part, const QRectF& card)
    {
        // A copy, since the places of the edges are judged by where the panel was. They keep their
        // thickness and side and take the length of the new card.
        const QRectF former = m_drawing.boxes[part.panel];
        for (const int edge : part.edges) {
            QRectF box = m_drawing.boxes[edge];
            const bool isUpright = box.width() < box.height();
            const bool isFirst =
                isUpright ? box.center().x() < former.center().x() : box.center().y() < former.center().y();
            if (isUpright)
                box = {isFirst ? card.left() : card.right() - box.width(), card.top(), box.width(), card.height()};
            else
                box = {card.left(), isFirst ? card.top() : card.bottom() - box.height(), card.width(), box.height()};
            move(edge, box);
        }
        move(part.panel, card);
    }

    void putPanelBelow(const Part& part)
    {
        // Needed where panelOf took a pale ground from among the shapes: now that it covers the
        // whole card, it would hide those that lie below it. It goes before the first shape, or
        // before the group that holds this one.
        if (part.panel < 0 || part.panel == part.shapes.first())
            return;
        pugi::xml_node first = at(m_drawing.topOf(part.shapes.first())).node, panel = at(part.panel).node;
        first.parent().insert_move_before(panel, first);
    }

    void move(int shape, const QRectF& box)
    {
        // A member of a group can't be placed like a shape of the page. It is noted for parting
        // from the group, and its box and letters are kept up to date here.
        if (at(shape).group < 0)
            return m_drawing.place(shape, box);
        m_drawing.parting.insert(shape);
        // Taken from the old box before this is overwritten; the letters then go the same way as
        // the box.
        const QTransform move = transformBetween(m_drawing.boxes[shape], box);
        m_drawing.boxes[shape] = box;
        m_drawing.letters[shape] = move.mapRect(lettersOf(shape));
    }

    // What comes only after a while brings it along.
    void addCard(const Part& part, const QRectF& box)
    {
        QSet<int> ids;
        bool isEntering = true;
        // The card is delayed only if all shapes of its part enter later. If one is there from the
        // beginning, the card is too. An effect may also hang on the group around a shape, hence
        // both ids.
        for (const int shape : part.shapes) {
            const QSet<int> own{idOf(at(shape).node), idOf(at(m_drawing.topOf(shape)).node)};
            isEntering &= own.intersects(m_drawing.entering);
            ids |= own;
        }
        const pugi::xml_node card = m_drawing.addCard(topsOf(part), box);
        if (isEntering)
            letEnterWith(m_drawing.slide.root(m_drawing.slide.slide()), idOf(card), ids);
    }

    QVector<int> topsOf(const Part& part) const
    {
        QVector<int> tops;
        for (const int text : part.texts)
            tops += m_drawing.topOf(text);
        return tops;
    }

    void setFigures(const Part& part, const QRectF& room, double by, bool isLeft)
    {
        // The room was made for the largest figure, so smaller ones are centred in it, or set to
        // the left where the texts below begin there.
        QRectF there = centredIn(room, part.figure.size() * by);
        if (isLeft)
            there.moveLeft(room.left());
        // One transform for the whole part, which keeps its figures in their places to each other.
        const QTransform move = transformBetween(part.figure, there);
        for (const int shape : part.figures) {
            this->move(shape, move.mapRect(m_drawing.boxes[shape]));
            if (!at(shape).hasText())
                continue;
            const Inheritance inherited(m_drawing.slide, at(shape).node);
            for (const char* side : {"lIns", "rIns"}) { // lines break where they did
                // Insets grow with the words: one of 7.2 points at a scale of 1.5 becomes 10.8.
                // The 7.2 stands in where none is given, as it is the usual inset in this format.
                const pugi::xml_attribute inset = inherited.ofFrame(side);
                set(textBodyOf(at(shape).node).child("a:bodyPr"), side,
                    long(by * (inset ? inset.as_double() : 7.2 * emuPerPoint)));
            }
            m_drawing.raised[shape] = by;
            m_drawing.parted.insert(shape);
            m_heights[idOf(at(shape).node)] = lettersOf(shape).height() + 0.6 * at(shape).size() * by;
        }
    }

    // Short lines below the middle of their pictures.
    bool areCaptions() const
    {
        return std::all_of(m_parts.begin(), m_parts.end(), [&](const Part& part) {
            const int text = part.texts.first();
            // Besides being one text of fewer than three lines, its words must have their middle
            // near that of the figure, within 30 points in a part 200 wide.
            return part.texts.size() == 1 && !at(text).lines.first().text.isRightToLeft() &&
                   m_drawing.order.users.lines.value(idOf(at(text).node)).size() < 3 &&
                   std::abs(lettersOf(text).center().x() - part.figure.center().x()) < 0.15 * part.box.width();
        });
    }

    bool isCentred() const
    {
        return std::all_of(m_texts.begin(), m_texts.end(), [&](const ColumnOfTexts& column) {
            return std::all_of(column.texts.begin(), column.texts.end(), [&](int text) {
                // The first paragraph speaks for its text, and a single text that isn't centred
                // decides for all parts.
                const Inheritance inherited(m_drawing.slide, at(text).node);
                return QString(inherited.ofParagraph(at(text).lines.first().paragraph, "algn").value()) == "ctr";
            });
        });
    }

    void setTexts(int part, const QVector<Level>& levels, const QRectF& room, double by, bool isInMiddle,
                  bool isCentred)
    {
        ColumnOfTexts& column = m_texts[part];
        double top = room.top();
        // Never above the room, even if the texts turn out higher than it.
        if (isInMiddle)
            top += std::max(0.0, room.height() - heightOf(levels)) / 2;
        for (int i = 0; i < column.texts.size(); ++i) {
            const int text = column.texts[i];
            if (at(text).group >= 0)
                m_drawing.parting.insert(text);
            // The height in own includes the plate's margin above and below: 54 with a plate of 12
            // leaves 30 for the words.
            const double plate = plateAround(part, text) * by, own = levels[i].own;
            if (plate > 0)
                move(m_parts[part].plates[text], {room.left(), top, room.width(), levels[i].height});
            // The plate fills its whole level, so plates in a row are equally high, and the words
            // stand in its middle: on a level of 80 they begin 12 + (80 - 54) / 2 = 25 points
            // down.
            const QRectF place(room.left() + plate, top + plate + (plate > 0 ? (levels[i].height - own) / 2 : 0),
                               room.width() - 2 * plate, own - 2 * plate);
            column.set(text, place, by * evenOf(part, text), false);
            m_heights[idOf(at(text).node)] = place.height() + 2;
            top += levels[i].height + levels[i].between;
            // Words on a plate keep the alignment they have there.
            if (plate == 0)
                align(text, isCentred);
            if (column.texts.size() == 1) // none of them becomes a heading
                m_drawing.inked.insert(text);
            // By now top is where the next text begins, so half of the space between goes back to
            // the middle of the gap.
            setRules(m_parts[part], i + 1, top - levels[i].between / 2, room, isCentred);
        }
    }

    // Short lines between texts.
    void setRules(const Part& part, int above, double level, const QRectF& room, bool isCentred)
    {
        for (int i = 0; i < part.rules.size(); ++i) {
            if (part.rulesBelow[i] != above)
                continue;
            QRectF line = m_drawing.boxes[part.rules[i]];
            // A line may get shorter to fit the card but not longer, as a short stroke is meant to
            // be short.
            line.setWidth(std::min(line.width(), room.width()));
            line.moveTopLeft({isCentred ? room.center().x() - line.width() / 2 : room.left(), level});
            move(part.rules[i], line);
        }
    }

    void align(int text, bool isCentred)
    {
        const Inheritance inherited(m_drawing.slide, at(text).node);
        for (const SlideLine& line : at(text).lines) {
            const QString align = inherited.ofParagraph(line.paragraph, "algn").as_string("l");
            const char* wanted = isCentred ? "ctr" : "l";
            // Paragraphs from right to left are left alone. Centred ones are written only for
            // captions; in the other centred case the texts are centred already.
            if (line.text.isRightToLeft() || align == wanted || (isCentred && !m_areCaptions))
                continue;
            // In this markup the properties come first in a paragraph, before its runs, so missing
            // ones are put at the front.
            pugi::xml_node paragraph = line.paragraph;
            set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", wanted);
        }
    }

    QVector<int> m_shapes;
    QVector<int> m_rest; // of them, which stand in no part
    // Empty if nothing stands there, and most questions about it are asked in that way.
    QRectF m_middle;     // around those that stand between the parts
    QRectF m_room;
    QRectF m_headline;
    // In reading order once sortAsRead is through; cards and m_texts follow the same index.
    QVector<Part> m_parts;
    QVector<Rule> m_rules;
    Measure m_measure;
    std::vector<ColumnOfTexts> m_texts; // one for each
    bool m_areCaptions = false;
    double m_closeness = 1;   // padding, against the usual one
    bool m_isEven = true;     // letters that say the same
    // Weighs 0.8 in the merit, so a wrong guess here easily turns the layout around.
    bool m_hadBeside = false; // figures, beside texts
    bool m_wasRow = false;    // or several
    bool m_areBeside = false; // in two columns
    int m_columns = 0;        // that he has; 0 for one row or column
};

} // namespace

bool Drawing::laySameParts(Heights& heights)
{
    // False means that a step gave up or that no try was good enough; take hasn't run then.
    return Parter(*this, heights).run();
}
