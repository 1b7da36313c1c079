/*
 * Looks for parts of a slide that are made alike, and for what is left over beside them. The
 * shapes that count are gathered first, then divided in several ways, by distance and around like
 * texts, and each division is sorted into panels, texts, rules and figures. Each part serves once
 * as the model for the others, and the division that leaves the least over wins. Boxes, kinds and
 * labels go by position in m_shapes, parts and rest by shape number, so that list must not change
 * once the search for parts has begun.
 */
#include "service/composing/rearranging/same_parts/same_parts_found.h"

#include "service/composing/rearranging/rearranger.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QLineF>

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;
using Part = SameParts::Part;

// Serves a single search, and keeps a reference to the drawing, which must outlive it.
class Finder
{
public:
    explicit Finder(const Drawing& drawing)
        : m_drawing(drawing)
        , m_scale(drawing.scale)
    {
    }

    std::optional<SameParts> run()
    {
        // collect has to come first: findParts divides what it gathered, and leaves in m_rest what
        // the chosen parts do not take.
        if (m_drawing.bare.isNull() || !collect() || !findParts())
            return {};
        for (const int shape : qAsConst(m_rest))
            m_found.rest += {shape, shownBox(shape), isPlain(shape)};
        return m_found;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    const QRectF& lettersOf(int shape) const { return m_drawing.letters[shape]; }
    QRectF shownBox(int shape) const
    {
        if (at(shape).kind == Kind::Group) { // without the empty frames in it
            QRectF seen;
            // Each member is grown a little so that a flat line has an area too, then cut at the
            // box of the group. Where no member is seen, the group is measured like another shape.
            for (int member = 0; member < m_drawing.content.shapes.size(); ++member)
                if (at(member).group == shape && isShown(member))
                    seen |= grown(m_drawing.boxes[member], 0.1) & m_drawing.boxes[shape];
            if (!seen.isEmpty())
                return seen;
        }
        const bool isTurned = !at(shape).hasText() && at(shape).rotation != 0;
        const QRectF box = isTurned                          ? at(shape).bounds()
                           : at(shape).kind == Kind::Picture ? m_drawing.boxes[shape]
                                                             : m_drawing.shownBox(shape);
        // Without this margin a flat line would have no area, and kinds could not compare areas by
        // their logarithm.
        return m_drawing.isLine(shape) ? grown(box, 0.5) : box;
    }

    bool isShown(int shape) const // also in the colour of its group
    {
        return m_drawing.isSeen(shape) || at(shape).node.child("p:spPr").child("a:grpFill");
    }

    // Words that are turned, painted or vertical are not plain: partOf puts them with the figures
    // instead of the texts, unless they are a box that makes a part alone.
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
            // A group without words stands for its members, so they are left out here; where it
            // has words, the members come and the group is dropped below.
            if (isLeft(shape) || (isMember && !m_drawing.content.hasWords(one.group)))
                continue;
            // False gives up the whole slide, while continue leaves out one shape.
            if (isMember && isTurnedAlong(shape))
                return false;
            if (one.kind == Kind::Group && !isMember && m_drawing.content.hasWords(shape))
                continue;
            if (one.kind != Kind::Group && !isShown(shape))
                continue;
            if (one.kind == Kind::Line && one.node.select_node(".//a:stCxn|.//a:endCxn"))
                return false;
            if (one.kind != Kind::Group && one.kind != Kind::Picture && one.kind != Kind::Text &&
                one.kind != Kind::Line)
                return false;
            m_shapes += shape;
        }
        // Before the count, as a headline that leaves makes the list shorter: three shapes may
        // become two, which still suffice.
        takeHeadline();
        if (m_shapes.size() < 2 || takeTurns())
            return false;
        return true;
    }

    // By a group around it: its measures are not those of the page.
    bool isTurnedAlong(int shape) const
    {
        // Climbs from group to group, as a turn or mirroring of an outer one carries over to what
        // it holds.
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
        // One exit effect anywhere on the slide is enough: shapes that replace each other may
        // share a place, so distances would not tell what belongs together.
        const pugi::xml_node slide = m_drawing.slide.root(m_drawing.slide.slide());
        return slide.select_node(".//p:cTn[@presetClass='exit']");
    }

    // Nobody has marked it as one: a line above all else, in letters that are no smaller.
    void takeHeadline()
    {
        if (!m_drawing.order.drawing.title.isEmpty() || m_shapes.size() < 3)
            return;
        const int first = *std::min_element(m_shapes.begin(), m_shapes.end(),
                                            [&](int a, int b) { return shownBox(a).top() < shownBox(b).top(); });
        const QRectF words = lettersOf(first);
        // Below a line of size 40, the others may begin up to 8 above the bottom of its letters,
        // and have letters of up to 44.
        const bool isAbove = std::all_of(m_shapes.begin(), m_shapes.end(), [&](int other) {
            return other == first || (shownBox(other).top() >= words.bottom() - 0.2 * at(first).size() &&
                                      (!at(other).hasText() || at(other).size() <= at(first).size() * 1.1));
        });
        // The height is checked besides the count of lines: at size 40 the letters must stay below
        // 72. Once out of m_shapes, the headline belongs neither to the parts nor to the rest.
        if (isAbove && isPlain(first) && at(first).lines.size() == 1 && words.height() < 1.8 * at(first).size()) {
            m_found.headline = words;
            m_shapes.removeOne(first);
        }
    }

    // -- which belongs to which --------------------------------------------------------------------------------------

    using Partition = QVector<QVector<int>>;

    bool findParts()
    {
        // Of 300 letters the rest may hold 90, or 210 if exactly one of its shapes has text, which
        // then passes as a lead.
        constexpr double mostLettersOfRest = 0.3, mostLettersOfLead = 0.7;
        double best = 1e9;
        int all = 0;
        for (const int shape : qAsConst(m_shapes))
            all += lettersIn({shape});
        for (const Partition& tried : partitions()) {
            QVector<Part> parts;
            for (const QVector<int>& shapes : tried)
                parts += partOf(shapes);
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
                if (alike.size() < 2 || alike.size() > SameParts::most ||
                    letters > (hasLead ? mostLettersOfLead : mostLettersOfRest) * all || areUneven(alike) ||
                    missesOne(alike, rest))
                    continue;
                // Two shapes left with 30 of 300 letters cost 2 + 10 = 12, one shape with 60
                // letters costs 1 + 20 = 21, so the first wins. `all` is above zero here, as
                // areUneven refuses parts with fewer than four letters.
                const double cost = rest.size() + 100.0 * letters / all;
                // On a tie the earlier division stays, and those by distance are tried before
                // those around texts.
                if (cost >= best)
                    continue;
                best = cost;
                m_found.parts = alike;
                m_rest = rest;
            }
        }
        return !m_found.parts.isEmpty();
    }

    // Among or beside the parts stands another text like theirs, or something else for each of them.
    bool missesOne(const QVector<Part>& parts, const QVector<int>& rest) const
    {
        QVector<QRectF> boxes;
        for (const int shape : m_shapes)
            boxes += shownBox(shape);
        const QVector<QVector<int>> kinds = this->kinds(boxes);
        QRectF large; // something in the middle, with labels of its own
        // Takes the largest shape in the rest that is the only one of its kind. Shapes whose
        // centre lies in it count as its labels, not as missed; without such a shape `large` stays
        // null and contains nothing.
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
        // Three parts and three like pictures in the rest, say, mean that each part lacks its
        // picture, so this division is refused.
        for (const QVector<int>& kind : kinds)
            if (kind.size() == parts.size() && areApart(kind) && std::all_of(kind.begin(), kind.end(), [&](int one) {
                    return rest.contains(m_shapes[one]) && !large.contains(boxes[one].center());
                }))
                return true;
        QRectF all;
        for (const Part& part : parts)
            all |= part.box;
        const bool areInRow = std::any_of(parts.begin(), parts.end(), [&](const Part& part) {
            return part.box.left() > parts.first().box.right() || part.box.right() < parts.first().box.left();
        });
        // A text of 20 in the first part is matched by one in the rest of more than 18.4 and less
        // than 21.6. A lead is excepted: the parts stand in a row, it lies outside their common
        // box, and no other plain text is left.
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
        // With more than 60 shapes nothing is tried, so no parts are found.
        constexpr int mostShapes = 60, mostParts = 12;
        constexpr double clearer = 1.15; // gaps between parts, against those within them
        QVector<Partition> all;
        const int count = m_shapes.size();
        if (count > mostShapes)
            return all;
        QVector<QRectF> boxes;
        for (const int shape : m_shapes)
            boxes += shownBox(shape);
        // `partOf` holds a label for each position in m_shapes, and equal labels make a part: 0,
        // 0, 2, 2 gives two. Divisions into one part or more than twelve are dropped.
        const auto add = [&](const QVector<int>& partOf) {
            QMap<int, QVector<int>> parts;
            for (int i = 0; i < count; ++i)
                parts[partOf[i]] += m_shapes[i];
            if (parts.size() > 1 && parts.size() <= mostParts)
                all += parts.values().toVector();
        };
        for (const QVector<int>& partOf : groupingsOf(boxes, clearer, 1))
            add(partOf);
        // The limit on the texts also bounds the work, as around goes through all orders of a
        // kind: 6 texts already mean 720.
        for (const QVector<int>& texts : kinds(boxes))
            if (isPlain(m_shapes[texts.first()]) && texts.size() > 1 && texts.size() <= SameParts::most)
                if (const QVector<int> found = around(texts, boxes); !found.isEmpty())
                    add(found);
        return all;
    }

    // Shapes that are made alike.
    QVector<QVector<int>> kinds(const QVector<QRectF>& boxes) const
    {
        constexpr double alikeLetters = 1.08, alikeArea = 4;
        const auto areAlike = [&](int a, int b) {
            const SlideShape &one = at(m_shapes[a]), &other = at(m_shapes[b]);
            if (one.hasText() != other.hasText() || isPlain(m_shapes[a]) != isPlain(m_shapes[b]) ||
                (one.kind == Kind::Picture) != (other.kind == Kind::Picture) ||
                (one.kind == Kind::Line) != (other.kind == Kind::Line) || isSign(one.text()) != isSign(other.text()))
                return false;
            // Logarithms make the comparison the same both ways: sizes may differ by a factor
            // below 1.08, areas by one below 4.
            return one.hasText() ? std::abs(std::log(one.size() / other.size())) < std::log(alikeLetters)
                                 : std::abs(std::log(areaOf(boxes[a]) / areaOf(boxes[b]))) < std::log(alikeArea);
        };
        QVector<QVector<int>> kinds;
        for (int i = 0; i < boxes.size(); ++i) {
            // Compared only with the first of each kind, so the order counts: 20 and 21.5 go
            // together, but 23 starts a new kind although it is close to 21.5.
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
        // Each position starts as a part of its own; the labels that others take on are the
        // positions of the texts.
        QVector<int> partOf(boxes.size());
        std::iota(partOf.begin(), partOf.end(), 0);
        double apart = 1e9;
        // The smallest distance between the centres of two texts sets the measure: with 200, a
        // companion may be up to 140 away from its text.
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
            QVector<int> order = kind, best;
            double least = 1e9;
            // next_permutation reaches all orders only from the sorted one. The sum over all pairs
            // decides, so one shape may go to a farther text if the others gain more by it.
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
            // One pair too far apart gives up the whole kind: with `best` empty, this loop ends,
            // the next does nothing, and the kind becomes lonely.
            for (int i = 0; i < best.size(); ++i)
                if (gapBetween(boxes[best[i]], boxes[texts[i]]) > near * apart)
                    best.clear();
            for (int i = 0; i < best.size(); ++i)
                partOf[best[i]] = texts[i];
            lonely += best.isEmpty() ? kind : QVector<int>();
        }
        // Measured before the lonely ones join, so that they cannot widen a part for each other.
        // If several parts hold one of them, the last text gets it.
        QHash<int, QRectF> parts;
        for (int i = 0; i < boxes.size(); ++i)
            parts[partOf[i]] |= boxes[i];
        for (const int one : qAsConst(lonely))
            for (const int text : texts)
                if (shareIn(boxes[one], parts[text]) > 0.9)
                    partOf[one] = text;
        return partOf;
    }

    // The first test that fits decides: panel, edge, plate, text, rule, and figure for whatever
    // remains. Edges and plates have the form of panels and would be taken for figures if they
    // were not asked for earlier.
    Part partOf(const QVector<int>& shapes) const
    {
        Part part;
        for (const int shape : shapes)
            part.box |= shownBox(shape);
        part.shapes = shapes;
        // A painted box with words is text and panel at once, so there is nothing to sort.
        if (shapes.size() == 1 && isBox(shapes.first())) {
            part.texts = shapes;
            part.panel = shapes.first();
            part.isBox = true;
            part.tops += m_drawing.topOf(shapes.first());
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
                part.rules += shape;
            } else {
                part.figures += shape;
                part.figure |= shownBox(shape);
                part.pictures += at(shape).kind == Kind::Picture;
            }
        }
        // Sorted before the tops are read, as those run parallel to the texts, and isAlike
        // compares texts by their place in this order.
        std::sort(part.texts.begin(), part.texts.end(),
                  [&](int a, int b) { return lettersOf(a).top() < lettersOf(b).top(); });
        for (const int text : qAsConst(part.texts))
            part.tops += m_drawing.topOf(text);
        // Counts the texts above each rule: with centres at 100 and 180, a rule at 130 gives 1. A
        // rule above or below all texts gives 0 or their number, and isAlike refuses both.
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
        // `shapes` keeps the order of the body, so the first one is the lowest.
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
        // A single text on a band is left to textOn, which can make the band its plate.
        if (count < 2)
            return -1;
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
        // On a panel of 300 by 200, an edge is narrower than 30 and taller than 180, or lower than
        // 20 and wider than 270.
        constexpr double thin = 0.1, whole = 0.9;
        const QRectF& box = m_drawing.boxes[shape];
        return isPanel(shape) && ((box.width() < thin * panel.width() && box.height() > whole * panel.height()) ||
                                  (box.height() < thin * panel.height() && box.width() > whole * panel.width()));
    }

    // Words on a circle or a sign go with it.
    bool isLabel(int text, const QVector<int>& shapes, int panel) const
    {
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
        // A second shape on the plate, or one that is not plain text above it, gives -1. What has
        // less than three tenths of itself on the plate is passed over.
        int found = -1;
        for (const int shape : shapes) {
            if (shape == plate || shareIn(shownBox(shape), m_drawing.boxes[plate]) < 0.3)
                continue;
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
        // Parts with 2 and 3 texts can be alike, as one may lack the last; 1 and 2 cannot, since a
        // single common text proves too little.
        const int common = std::min(part.texts.size(), other.texts.size());
        if (common == 0 || std::abs(part.texts.size() - other.texts.size()) > (common > 1 ? 1 : 0))
            return false;
        if (part.figures.isEmpty() != other.figures.isEmpty() || (part.panel < 0) != (other.panel < 0) ||
            part.isBox != other.isBox || part.plates.size() != other.plates.size())
            return false;
        if (part.rulesBelow != other.rulesBelow || part.pictures != other.pictures)
            return false;
        if (!areColumn(m_drawing, part.texts))
            return false;
        // Where a second text or a figure confirms the likeness, sizes may differ by a factor of
        // about 1.42, else by about 1.13: from 20 up to about 28, or 22.5.
        const bool areRich = common > 1 || !part.figures.isEmpty();
        for (int i = 0; i < common; ++i)
            if (std::abs(std::log(at(part.texts[i]).size() / at(other.texts[i]).size())) >
                (areRich ? nearlyAlike : alike))
                return false;
        // Texts of one size, each on a single line, read as a list and not as a heading with its
        // text. At size 20, a height below 38 passes as one line.
        const auto isLikeFirst = [&](int text) {
            return at(text).size() == at(part.texts.first()).size() && lettersOf(text).height() < 1.9 * at(text).size();
        };
        if (part.texts.size() > 1 && std::all_of(part.texts.begin(), part.texts.end(), isLikeFirst))
            return false;
        for (const int figure : part.figures)
            for (const int text : part.texts)
                if (shareIn(lettersOf(text), shownBox(figure)) > 0.3)
                    return false; // they belong together
        // A rule has to lie between texts. Lines that are not flat come among the figures in
        // partOf, and one of them is enough to refuse the part.
        return !part.rulesBelow.contains(0) && !part.rulesBelow.contains(part.texts.size()) &&
               std::none_of(part.figures.begin(), part.figures.end(),
                            [&](int shape) { return m_drawing.isLine(shape); });
    }

    // One of their texts says much more than another.
    bool areUneven(const QVector<Part>& parts) const
    {
        // The first part speaks for the others, as isAlike lets through only parts that agree in
        // having figures and in having more than one text.
        const bool areRich = parts.first().texts.size() > 1 || !parts.first().figures.isEmpty();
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
        // A shortest text of 10 letters counts as 20, so the longest may have 160 in rich parts
        // and 80 in others; with 50 it is 400 and 200.
        return shortest < fewest || longest > most * std::max(usual, shortest);
    }

    // Texts without headings or pictures are alike only side by side: below each other they are often a lead and a
    // list.
    bool standInRow(const QVector<Part>& parts) const
    {
        constexpr int fewestLines = 3;
        // A neighbour lies wholly to one side and shares more than 60% of the lower one's height:
        // with heights of 100 and 50, more than 30.
        const auto hasNeighbour = [&](const Part& part) {
            return std::any_of(parts.begin(), parts.end(), [&](const Part& other) {
                const QRectF &one = part.box, &two = other.box;
                return &part != &other && (one.right() < two.left() || two.right() < one.left()) &&
                       sharedHeight(one, two) > 0.6 * std::min(one.height(), two.height());
            });
        };
        // Boxes need neither a neighbour nor three lines. The first text exists, since isAlike
        // lets no part without texts through.
        return parts.first().isBox || std::all_of(parts.begin(), parts.end(), [&](const Part& part) {
                   return hasNeighbour(part) &&
                          m_drawing.order.users.lines.value(idOf(at(part.texts.first()).node)).size() >= fewestLines;
               });
    }

    const Drawing& m_drawing;
    const double m_scale;
    // Shape numbers in the order of the body, without the headline.
    QVector<int> m_shapes;
    // What the cheapest division so far leaves over; set together with the parts, so that both
    // come from the same one.
    QVector<int> m_rest;
    SameParts m_found;
};

} // namespace

std::optional<SameParts> findSameParts(const Drawing& drawing)
{
    return Finder(drawing).run();
}
