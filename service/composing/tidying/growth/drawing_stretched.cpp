#include "service/composing/tidying/growth/page_filler.h"
#include "service/composing/tidying/growth/rims.h"
#include "service/composing/tidying/growth/ring.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

QString formOf(const SlideShape& shape)
{
    return shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
}

bool isLineLike(const SlideShape& shape)
{
    return shape.kind == Kind::Line || (shape.kind == Kind::Text && formOf(shape).contains("Connector"));
}

bool isUprightOrLevel(const SlideShape& shape)
{
    return std::abs(std::remainder(shape.rotation, 90)) < 0.1;
}

bool isTurnedOver(const pugi::xml_node& group)
{
    const pugi::xml_node frame = frameOf(group);
    return frame.attribute("rot").as_double() != 0 || frame.attribute("flipH").as_bool() ||
           frame.attribute("flipV").as_bool();
}

// Fills the free area with a drawing, its width and its height each by a scale of its own. Boxes and lines take both;
// circles, pictures and turned forms keep their proportions, together with what touches them.
class Stretcher : PageFiller
{
public:
    Stretcher(Drawing& drawing, const QImage& bare)
        : PageFiller(drawing, bare)
    {
    }

    bool run()
    {
        if (!collect())
            return false;
        for (const Part& part : qAsConst(m_parts))
            m_used |= part.box;
        const QRectF free = freeAround(m_used);
        if (free.isEmpty())
            return false;
        for (const double share : {1.0, 0.8, 0.6}) {
            const auto between = [&](double from, double to) { return from + share * (to - from); };
            const QRectF room(QPointF(between(m_used.left(), free.left()), between(m_used.top(), free.top())),
                              QPointF(between(m_used.right(), free.right()), between(m_used.bottom(), free.bottom())));
            if (takes(room))
                return true;
        }
        return false;
    }

private:
    enum class Way { Stretched, Kept, Line, Words };
    struct Part {
        int shape = 0;
        Way way = Way::Stretched;
        QRectF box;       // that is seen
        int cluster = -1; // of kept ones
        QTransform move;
    };

    bool takes(const QRectF& room)
    {
        for (const double share : {1.0, 0.5, 0.0}) {
            aimAt(room);
            m_rims = share > 0 ? share * rims() : QSizeF(0, 0);
            if (share > 0 && m_rims.width() < leastRim * m_scale && m_rims.height() < leastRim * m_scale)
                continue;
            if (fills(room.adjusted(m_rims.width(), m_rims.height(), -m_rims.width(), -m_rims.height())))
                return true;
        }
        return false;
    }

    bool fills(const QRectF& room)
    {
        const QRectF to = aimAt(room);
        const QRectF around = to.adjusted(-m_rims.width(), -m_rims.height(), m_rims.width(), m_rims.height());
        if (areaGrown() < (m_rims.isNull() ? leastArea : leastWithRims) || !move())
            return false;
        m_drawing.growth = m_by;
        setAreaAround(around);
        return true;
    }

    double areaGrown() const
    {
        double before = 0, after = 0;
        for (const Part& part : m_parts)
            if (hasRims(part)) {
                before += areaOf(part.box);
                after += areaOf(grownBox(part));
            }
        return before > 0 ? after / before : m_all.m11() * m_all.m22();
    }

    QRectF aimAt(const QRectF& room)
    {
        const QSizeF by = scalesIn(room);
        m_by = std::max(m_rims.isNull() ? 0.0 : 1.0, std::min(by.width(), by.height()));
        const QSizeF size(m_used.width() * by.width(), m_used.height() * by.height());
        QRectF to = centredIn(m_used, size);
        to.moveLeft(std::clamp(to.left(), room.left(), std::max(room.left(), room.right() - size.width())));
        to.moveTop(std::clamp(to.top(), room.top(), std::max(room.top(), room.bottom() - size.height())));
        if (size.height() < room.height() - 1)
            to.moveTop(room.top() + (room.height() - size.height()) * aboveMiddle);
        m_all = transformBetween(m_used, to);
        return to;
    }

    // Boxes grow into the gaps between them, all by the same.
    bool hasRims(const Part& part) const
    {
        constexpr double least = 14; // points
        return part.way == Way::Stretched && at(part.shape).kind == Kind::Text && at(part.shape).isPainted &&
               !formOf(at(part.shape)).isEmpty() && std::min(part.box.width(), part.box.height()) > least * m_scale;
    }

    QRectF grownBox(const Part& part) const
    {
        const QRectF box = m_all.mapRect(part.box);
        return hasRims(part) ? box.adjusted(-m_rims.width(), -m_rims.height(), m_rims.width(), m_rims.height()) : box;
    }

    QSizeF rims() const
    {
        constexpr double near = 1; // sizes of letters
        QVector<Rimmed> all;
        for (const Part& part : m_parts) {
            Rimmed one{m_all.mapRect(part.box), hasRims(part) ? Rimmed::Grows : Rimmed::Stays};
            if (part.way == Way::Line)
                continue;
            if (one.way == Rimmed::Grows && part.box.height() >= flat * part.box.width() &&
                !std::isinf(m_drawing.largestGrowthOf({part.shape})))
                return {0, 0}; // it has been too large already
            const double size = at(part.shape).size();
            if (part.way == Way::Words)
                one.way = std::any_of(m_parts.begin(), m_parts.end(),
                                      [&](const Part& other) {
                                          return hasRims(other) && gapBetween(other.box, part.box) < near * size;
                                      })
                              ? Rimmed::Follows
                              : Rimmed::Stands;
            all += one;
        }
        return rimsOf(all, m_scale);
    }

    static constexpr double flat = 0.62; // height by width
    static constexpr double leastArea = 1.2, leastWithRims = 1.12;
    static constexpr double leastRim = 2;       // points
    static constexpr double aboveMiddle = 0.45; // of what is left

    // -- what there is ------------------------------------------------------------------------------------------------

    bool collect()
    {
        constexpr int fewest = 4, many = 400;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            if (one.kind == Kind::Table || isIcon(one))
                return false;
            if (one.group >= 0 && m_opened.contains(one.group))
                add(shape);
            else if (one.kind == Kind::Group && mayBeOpened(shape))
                m_opened.insert(shape);
            else if (one.group < 0)
                add(shape);
        }
        const int drawn = std::count_if(m_parts.begin(), m_parts.end(), [&](const Part& part) {
            return part.way == Way::Line || (part.way == Way::Stretched && at(part.shape).hasText());
        });
        if (drawn < fewest || m_parts.size() > many)
            return false;
        joinKept();
        return true;
    }

    void add(int shape)
    {
        if ((!m_drawing.isSeen(shape) && at(shape).kind != Kind::Group) || m_drawing.forgotten.contains(shape)) {
            m_unseen += shape;
            return;
        }
        Part part{shape, wayOf(shape), {}, -1, {}};
        part.box = part.way == Way::Words ? m_drawing.letters[shape] : boundsOf(shape, m_drawing.boxes[shape]);
        m_parts += part;
    }

    // Its members have measures that a stretched drawing can give them.
    bool mayBeOpened(int group) const
    {
        constexpr double even = 0.02;
        const pugi::xml_node node = at(group).node;
        if (!is(node, "p:grpSp") || isTurnedOver(node))
            return false;
        for (const pugi::xml_node inner : descendants(node, "p:grpSp"))
            if (isTurnedOver(inner))
                return false;
        int kept = 0, words = 0;
        const QVector<int> members = m_drawing.content.membersOf(group);
        for (const int member : members) {
            const QRectF own = boxOf(at(member).node), shown = at(member).box;
            const bool isEven = own.isEmpty() || shown.isEmpty() ||
                                std::abs(own.width() * shown.height() / own.height() / shown.width() - 1) < even;
            if (at(member).rotation != 0 && !isEven)
                return false;
            kept += wayOf(member) == Way::Kept;
            words += at(member).hasText();
        }
        return words > 0 && 2 * kept <= members.size();
    }

    Way wayOf(int shape) const
    {
        const SlideShape& one = at(shape);
        if (isLineLike(one))
            return Way::Line;
        if (one.kind == Kind::Chart && one.rotation == 0)
            return Way::Stretched;
        if (one.kind != Kind::Text || !isUprightOrLevel(one) || is(one.node, "mc:AlternateContent"))
            return Way::Kept;
        if (one.hasText() && !one.isPainted)
            return one.rotation == 0 ? Way::Words : Way::Kept;
        const QString form = formOf(one);
        if (form.isEmpty())
            return one.isOpaque || one.hasText() ? Way::Kept : Way::Stretched; // a free line
        return isBox(form) || isNearlyBox(one, form) ? Way::Stretched : Way::Kept;
    }

    static bool isBox(const QString& form)
    {
        return form.endsWith("ect") || form.contains("Brace") || form.contains("Bracket") ||
               form == "flowChartProcess" || form == "flowChartAlternateProcess" ||
               form == "flowChartPredefinedProcess" || form == "bracePair" || form == "bracketPair";
    }

    // They look well a little higher or wider.
    static bool isNearlyBox(const SlideShape& shape, const QString& form)
    {
        static const QSet<QString> arrows{"leftArrow",      "rightArrow",  "upArrow",  "downArrow",
                                          "leftRightArrow", "upDownArrow", "homePlate"};
        constexpr double round = 1.1;
        const double ratio = shape.box.width() / std::max(0.1, shape.box.height());
        return arrows.contains(form) || form == "can" || form == "cube" || form.startsWith("wedgeR") ||
               (std::max(ratio, 1 / ratio) > round &&
                (form.startsWith("flowChart") || form == "parallelogram" || form == "diamond" || form == "ellipse"));
    }

    QRectF boundsOf(int shape, const QRectF& box) const
    {
        const SlideShape& one = at(shape);
        if (isLineLike(one)) {
            const auto [start, end] = m_drawing.endsOf(shape);
            return QRectF(start, end).normalized();
        }
        QRectF bounds = transformBetween(one.box, box).mapRect(one.rotation != 0 ? one.bounds() : one.box);
        if (liesOnSide(one) && isUprightOrLevel(one))
            bounds = centredIn(box, box.size().transposed());
        if (one.kind == Kind::Group)
            for (const int member : m_drawing.content.membersOf(shape))
                if (m_drawing.isSeen(member))
                    bounds |= m_drawing.shownBox(member);
        return bounds;
    }

    // Most of its box is empty, and others stand there.
    static bool isOpen(const SlideShape& shape)
    {
        const QString form = formOf(shape);
        return form == "arc" || form == "blockArc" || form == "circularArrow" ||
               (form.startsWith("curved") && form.endsWith("Arrow"));
    }

    // Where forms that keep their proportions touch each other, or have something on them, they do so afterwards.
    void joinKept()
    {
        constexpr double near = 3; // points
        QVector<int> of(m_parts.size());
        std::iota(of.begin(), of.end(), 0);
        const auto join = [&](int one, int other) {
            const int from = of[one], to = of[other];
            std::replace(of.begin(), of.end(), from, to);
        };
        for (int i = 0; i < m_parts.size(); ++i)
            for (int j = 0; j < m_parts.size() && m_parts[i].way == Way::Kept; ++j) {
                const Part &kept = m_parts[i], &other = m_parts[j];
                if (i == j || of[i] == of[j])
                    continue;
                const bool touches = gapBetween(kept.box, other.box) < near * m_scale &&
                                     !(isOpen(at(kept.shape)) && at(other.shape).hasText());
                if (other.way == Way::Kept ? touches
                    : other.way == Way::Line
                        ? holds(kept.box, other.box)
                        : touches && shareIn(other.box, kept.box) > 0.1 && !holds(other.box, kept.box))
                    join(j, i);
            }
        for (int i = 0; i < m_parts.size(); ++i)
            if (m_parts[i].way == Way::Kept)
                for (int j = 0; j < m_parts.size(); ++j)
                    if (of[j] == of[i])
                        m_parts[j].cluster = of[i];
        for (Part& part : m_parts)
            if (part.cluster >= 0)
                part.way = Way::Kept;
    }

    QSizeF scalesIn(const QRectF& room) const
    {
        constexpr double ofMost = 0.7, ofEach = 0.75;        // the heights of boxes, against their widths
        constexpr double keepsForm = 1.3, slantsLines = 1.5; // between both scales
        constexpr double largest = 28, smallest = 10;        // letters
        double most = 3;
        for (const Part& part : m_parts)
            if (at(part.shape).kind == Kind::Picture)
                most = std::min(most, m_drawing.largestGrowthOf({part.shape}));
        double wide = std::min(most, room.width() / m_used.width());
        double high = std::min(most, room.height() / m_used.height());
        QVector<double> forms;
        QVector<QRectF> boxes;
        for (const Part& part : m_parts)
            if (at(part.shape).isPainted)
                boxes += part.box;
        double ratio = haveRing(boxes) ? 1 : most, letters = 1;
        for (const Part& part : m_parts) {
            const SlideShape& one = at(part.shape);
            if (one.hasText())
                letters = std::max(letters, m_drawing.content.usualSize({part.shape}));
            if (part.way == Way::Kept || (part.way == Way::Stretched && !isBox(formOf(one)) && one.kind == Kind::Text))
                ratio = std::min(ratio, keepsForm);
            if (part.way == Way::Line && part.box.width() > 2 * m_scale && part.box.height() > 2 * m_scale &&
                (formOf(one) == "line" || formOf(one) == "straightConnector1"))
                ratio = std::min(ratio, slantsLines);
            if (part.way == Way::Stretched && one.hasText() && isBox(formOf(one)))
                forms += part.box.height() / std::max(1.0, part.box.width());
        }
        std::sort(forms.begin(), forms.end());
        const double mostOfEach = m_drawing.order.largest.isEmpty() ? ofEach : flat; // some have outgrown their letters
        const double form = forms.isEmpty() ? 0 : forms[forms.size() / 2];
        if (form > 0)
            high = std::min(high, std::max(1.0, std::min(ofMost / form, mostOfEach / forms.last())) * wide);
        high = std::min(high, ratio * wide);
        wide = std::min(wide, ratio * high);
        const double mostLetters = std::max(1.2, largest * m_scale / std::max(letters, smallest));
        if (const double least = std::min(wide, high); least > mostLetters) {
            wide *= mostLetters / least;
            high *= mostLetters / least;
        }
        return {wide, high};
    }

    // -- and how ------------------------------------------------------------------------------------------------------

    bool move()
    {
        QHash<int, QRectF> clusters;
        for (const Part& part : qAsConst(m_parts))
            if (part.cluster >= 0)
                clusters[part.cluster] |= grown(part.box, 0.01);
        for (const QRectF& cluster : qAsConst(clusters))
            if (areaOf(cluster) > 0.5 * areaOf(m_used))
                return false; // it would only leave what is around it
        for (Part& part : m_parts)
            if (part.cluster >= 0)
                part.move = transformBetween(clusters[part.cluster], mappedInForm(m_all, clusters[part.cluster]));
            else
                part.move = hasRims(part) ? transformBetween(part.box, grownBox(part)) : m_all;
        for (const int cluster : clusters.keys())
            keepTouching(cluster);
        QVector<Part*> words;
        for (Part& part : m_parts)
            if (part.way == Way::Words)
                words += &part;
        std::stable_sort(words.begin(), words.end(),
                         [](auto* one, auto* other) { return one->box.top() < other->box.top(); });
        for (int i = 0; i < words.size(); ++i)
            words[i]->move = transformBetween(words[i]->box, placeOfWords(*words[i], words.mid(0, i)));
        keepWordsLevel();
        if (!isSound())
            return false;
        QVector<QRectF> lines;
        for (const Part& part : qAsConst(m_parts))
            if (part.way == Way::Line) {
                const std::optional<QRectF> line = lineOf(part);
                if (!line)
                    return false;
                lines += *line;
            }
        int line = 0;
        for (const Part& part : qAsConst(m_parts))
            if (part.way == Way::Line)
                m_drawing.boxes[part.shape] = lines[line++];
            else
                place(part);
        for (const int shape : qAsConst(m_unseen))
            m_drawing.boxes[shape] = m_all.mapRect(m_drawing.boxes[shape]);
        for (const int group : qAsConst(m_opened))
            m_drawing.stretched.insert(group);
        return true;
    }

    // What keeps its form fills less than its place, and would come off the boxes at whose edges it hangs.
    void keepTouching(int cluster)
    {
        constexpr double near = 3; // points
        QVector<double> across, down;
        const auto take = [&](QVector<double>& ways, double gap, double now) {
            if (std::abs(gap) < near * m_scale)
                ways += gap - now;
        };
        for (const Part& kept : qAsConst(m_parts)) {
            if (kept.cluster != cluster)
                continue;
            for (const Part& other : qAsConst(m_parts)) {
                if (other.way != Way::Stretched || gapBetween(kept.box, other.box) > near * m_scale)
                    continue;
                const QRectF &was = kept.box, &there = other.box;
                const QRectF now = kept.move.mapRect(was), thereNow = other.move.mapRect(there);
                const double wide = std::min(was.right(), there.right()) - std::max(was.left(), there.left());
                const double high = std::min(was.bottom(), there.bottom()) - std::max(was.top(), there.top());
                if (wide > high) {
                    take(down, was.top() - there.bottom(), now.top() - thereNow.bottom());
                    take(down, was.bottom() - there.top(), now.bottom() - thereNow.top());
                } else {
                    take(across, was.left() - there.right(), now.left() - thereNow.right());
                    take(across, was.right() - there.left(), now.right() - thereNow.left());
                }
            }
        }
        const auto shared = [](const QVector<double>& ways) { // between two boxes it stays in the middle
            const auto [least, most] = std::minmax_element(ways.begin(), ways.end());
            return !ways.isEmpty() && *most - *least < 1 ? *least : 0;
        };
        const QTransform shift = QTransform::fromTranslate(shared(across), shared(down));
        for (Part& part : m_parts)
            if (part.cluster == cluster)
                part.move *= shift;
    }

    // Nothing comes over anything else.
    bool isSound() const
    {
        constexpr double near = 5;       // points
        constexpr double covered = 0.03; // of the smaller one
        const auto overlap = [](const QRectF& one, const QRectF& other) {
            return areaOf(one & other) / std::max(1.0, std::min(areaOf(one), areaOf(other)));
        };
        const auto areApart = [&](const QRectF& box, const QRectF& other, const QRectF& now, const QRectF& otherNow) {
            return overlap(now, otherNow) < overlap(box, other) + covered &&
                   gapBetween(now, otherNow) > std::min(gapBetween(box, other), near * m_scale) - 0.5;
        };
        for (int i = 0; i < m_parts.size(); ++i) {
            const Part& one = m_parts[i];
            const QRectF now = one.move.mapRect(one.box);
            for (const int other : m_among) {
                const QRectF box = m_drawing.shownBox(other);
                if (!areApart(one.box, box, now, box))
                    return false;
            }
            for (int j = 0; j < i && one.way != Way::Line; ++j)
                if (const Part& other = m_parts[j]; other.way != Way::Line &&
                                                    (one.way != Way::Stretched || other.way != Way::Stretched) &&
                                                    !areApart(one.box, other.box, now, other.move.mapRect(other.box)))
                    return false;
        }
        return true;
    }

    void place(const Part& part)
    {
        const int shape = part.shape;
        const QRectF box = m_drawing.boxes[shape], words = m_drawing.letters[shape];
        if (part.way == Way::Words) { // letters are never stretched
            m_drawing.letters[shape] = part.move.mapRect(words);
            const QPointF corner = m_drawing.letters[shape].topLeft() - (words.topLeft() - box.topLeft()) * m_by;
            m_drawing.boxes[shape] = {corner, box.size() * m_by};
            return;
        }
        if (part.way == Way::Kept) {
            if (at(shape).kind == Kind::Group)
                m_drawing.place(shape, part.move.mapRect(box));
            else
                std::tie(m_drawing.boxes[shape], m_drawing.letters[shape]) =
                    std::pair(part.move.mapRect(box), part.move.mapRect(words));
            return;
        }
        const QRectF now = part.move.mapRect(part.box);
        m_drawing.boxes[shape] = liesOnSide(at(shape)) ? centredIn(now, now.size().transposed()) : now;
        if (!at(shape).hasText())
            return;
        const QString anchor = Inheritance(m_drawing.slide, at(shape).node).ofFrame("anchor").as_string("t");
        const QString align = Inheritance(m_drawing.slide, at(shape).node)
                                  .ofParagraph(at(shape).lines.first().paragraph, "algn")
                                  .as_string("l");
        QRectF letters({}, words.size() * m_by);
        letters.moveCenter(now.center() + (words.center() - part.box.center()) * m_by);
        if (align == "l")
            letters.moveLeft(now.left() + (words.left() - part.box.left()) * m_by);
        else if (align == "r")
            letters.moveRight(now.right() - (part.box.right() - words.right()) * m_by);
        if (anchor == "t")
            letters.moveTop(now.top() + (words.top() - part.box.top()) * m_by);
        else if (anchor == "b")
            letters.moveBottom(now.bottom() - (part.box.bottom() - words.bottom()) * m_by);
        m_drawing.letters[shape] = letters;
    }

    // Beside what they stood near, else in the middle of where they would lie.
    QRectF placeOfWords(const Part& words, const QVector<Part*>& placed) const
    {
        const QRectF cell = m_all.mapRect(words.box);
        QRectF place = centredIn(cell, words.box.size() * m_by);
        constexpr double larger = 1.3; // letters
        const double near = at(words.shape).size();
        struct Side {
            double gap = 1e9, at = 0;
        };
        Side left, right, above, below;
        const auto take = [](Side& side, double gap, double at) {
            if (gap < side.gap)
                side = {gap, at};
        };
        for (const Part& other : m_parts) {
            if (other.way == Way::Words || holds(other.box, words.box))
                continue;
            const QRectF now = other.move.mapRect(other.box);
            const bool isBeside =
                other.box.top() < words.box.bottom() && other.box.bottom() > words.box.top() && other.box.height() > 1;
            const bool isAbove =
                other.box.left() < words.box.right() && other.box.right() > words.box.left() && other.box.width() > 1;
            if (isBeside && other.box.right() <= words.box.center().x())
                take(left, words.box.left() - other.box.right(), now.right());
            if (isBeside && other.box.left() >= words.box.center().x())
                take(right, other.box.left() - words.box.right(), now.left());
            if (isAbove && other.box.bottom() <= words.box.center().y())
                take(above, words.box.top() - other.box.bottom(), now.bottom());
            if (isAbove && other.box.top() >= words.box.center().y())
                take(below, other.box.top() - words.box.bottom(), now.top());
        }
        for (const Part* figure : placed) // which these words explain
            if (at(figure->shape).size() > larger * near && figure->box.bottom() <= words.box.center().y() &&
                figure->box.left() < words.box.right() && figure->box.right() > words.box.left())
                take(above, words.box.top() - figure->box.bottom(), figure->move.mapRect(figure->box).bottom());
        const auto holdsTo = [&](const Side& one, const Side& other) {
            return one.gap < near && one.gap + 0.3 * near < other.gap;
        };
        const QString align = Inheritance(m_drawing.slide, at(words.shape).node)
                                  .ofParagraph(at(words.shape).lines.first().paragraph, "algn")
                                  .as_string("l");
        if (holdsTo(left, right))
            place.moveLeft(left.at + left.gap * m_by);
        else if (holdsTo(right, left))
            place.moveRight(right.at - right.gap * m_by);
        else if (align == "l" && right.gap > near)
            place.moveLeft(cell.left());
        else if (align == "r" && left.gap > near)
            place.moveRight(cell.right());
        if (holdsTo(above, below))
            place.moveTop(above.at + above.gap * m_by);
        else if (holdsTo(below, above))
            place.moveBottom(below.at - below.gap * m_by);
        return place;
    }

    // What has begun on one level still does, whatever each of them stood near.
    void keepWordsLevel()
    {
        constexpr double nearly = 1; // points
        const QVector<Part> former = m_parts;
        for (Part& part : m_parts) {
            if (part.way != Way::Words)
                continue;
            const double now = part.move.mapRect(part.box).top();
            double top = now;
            for (const Part& other : former)
                if (other.way == Way::Words && std::abs(other.box.top() - part.box.top()) < nearly * m_scale)
                    top = std::min(top, other.move.mapRect(other.box).top());
            part.move *= QTransform::fromTranslate(0, top - now);
        }
    }

    // It ends where it did, at the edge of a box or of a form that has kept its proportions.
    std::optional<QRectF> lineOf(const Part& line) const
    {
        const auto [start, end] = m_drawing.endsOf(line.shape);
        QPointF from = moved(start), to = moved(end);
        if (std::abs(start.x() - end.x()) < 0.5)
            from.rx() = to.rx() = (from.x() + to.x()) / 2;
        if (std::abs(start.y() - end.y()) < 0.5)
            from.ry() = to.ry() = (from.y() + to.y()) / 2;
        return m_drawing.lineBetween(line.shape, from, to);
    }

    QPointF moved(const QPointF& end) const
    {
        constexpr double near = 4; // points
        const auto isNear = [&](const Part& part) { return grown(part.box, near * m_scale).contains(end); };
        const Part* found = nullptr;
        for (const Part& part : m_parts) {
            if (part.way == Way::Line || !isNear(part))
                continue;
            const bool isRound = formOf(at(part.shape)) == "ellipse"; // its corners are free
            if (part.way == Way::Stretched && (isRound || !grown(part.box, -near * m_scale).contains(end)))
                return part.move.map(end);
            if (part.way == Way::Kept || (part.way == Way::Words && !found))
                found = &part;
        }
        return found ? found->move.map(end) : withRims(end);
    }

    // A loose end at the drawing's edge, such as that of a timeline, reaches as far as the boxes.
    QPointF withRims(const QPointF& end) const
    {
        constexpr double near = 12; // points
        const auto isNear = [&](double one, double other) { return std::abs(one - other) < near * m_scale; };
        const double aside = isNear(end.x(), m_used.left()) ? -1 : isNear(end.x(), m_used.right()) ? 1 : 0;
        const double away = isNear(end.y(), m_used.top()) ? -1 : isNear(end.y(), m_used.bottom()) ? 1 : 0;
        return m_all.map(end) + QPointF(aside * m_rims.width(), away * m_rims.height());
    }

    QVector<Part> m_parts;
    QVector<int> m_unseen;
    QSet<int> m_opened; // groups
    QRectF m_used;
    QTransform m_all;
    QSizeF m_rims{0, 0}; // by which boxes grow beyond that
    double m_by = 1;     // letters, and what keeps its form
};

} // namespace

bool Drawing::stretch()
{
    if (bare.isNull() || !order.drawing.grounds.isEmpty() || order.drawing.isCover() || order.caution >= keepsLetters)
        return false;
    return Stretcher(*this, withClearRules(order.inks.groundOf(shownArea()))).run();
}

// From now on the measures of all that is in them are those of the page.
void Drawing::writeStretched()
{
    const std::function<QRectF(const pugi::xml_node&)> reach = [&](const pugi::xml_node& group) {
        QRectF all;
        for (const pugi::xml_node member : shapesIn(group))
            all |= grown(is(member, "p:grpSp") ? reach(member) : boxOf(member), 0.01);
        setBox(group, all);
        pugi::xml_node frame = frameOf(group);
        const pugi::xml_node corner = frame.child("a:off"), size = frame.child("a:ext");
        for (const char* side : {"x", "y"})
            set(frame.child("a:chOff"), side, long(corner.attribute(side).as_llong()));
        for (const char* side : {"cx", "cy"})
            set(frame.child("a:chExt"), side, long(size.attribute(side).as_llong()));
        return all;
    };
    for (const int group : qAsConst(stretched)) {
        for (const int member : content.membersOf(group))
            setBox(at(member).node, boxes[member]);
        reach(at(group).node);
    }
}
