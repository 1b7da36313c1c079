/*
 * Gives words on filled boxes more room, or gives a text a filled box of its own. For growth, the
 * outermost shapes are sorted into kinds of panels of like size, the free margin common to a kind
 * is measured, and shares of it are tried on the drawing's boxes and letters. Each trial starts
 * from a copy of these, which also comes back when none is worth it; lines that end at the panels
 * follow their edges. The last methods work on the XML of a single text instead: they set its
 * insets, its fill and its place, and adapt its animation.
 */
#include "service/composing/tidying/drawing.h"

#include "service/composing/setting/objects.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double betweenPanels = 12;
// Kept to anything that isn't a panel of the same kind.
constexpr double besideOthers = 14;
constexpr double belowHeadline = 24;
constexpr double leastLine = 28; // between boxes that it joins
// The sum of the room at all four sides; with less than this a kind isn't tried.
constexpr double leastAdded = 8; // in all

// A panel and the indices of what lies on it. The contents move along when it grows, and don't
// count as neighbours.
struct Panel {
    int shape = 0;
    QVector<int> contents; // without the members of groups
};

// Panels of one size, with words on them, grow into the gaps around them, all by the same.
class PanelGrower
{
public:
    PanelGrower(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
    {
        // A group stands here as one shape, so that its members don't move on their own.
        for (const int shape : drawing.outermost())
            if (!drawing.forgotten.contains(shape))
                m_shapes += shape;
        // The measure for grow(), which leaves panels alone that hold only a small part of the
        // slide's words.
        for (const int shape : drawing.body)
            m_letters += drawing.at(shape).isHidden ? 0 : widthOf(drawing.at(shape).text());
    }

    // Kinds are sorted once, by the sizes before any growth, but grown one after the other. A
    // later kind thus finds the room that an earlier one has left.
    bool run()
    {
        bool changes = false;
        for (const QVector<Panel>& alike : kinds())
            changes |= grow(alike);
        return changes;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    const QRectF& box(int shape) const { return m_drawing.boxes[shape]; }

    // A painted text box that lies level, or a group that isn't turned and whose members in the
    // body are such boxes without words. An angle of 179.5 degrees passes, as its remainder by 180
    // is -0.5.
    bool isPanel(int shape) const
    {
        const auto isBox = [&](int one) {
            return at(one).kind == Kind::Text && at(one).isPainted &&
                   std::abs(std::remainder(at(one).rotation, 180)) < 1;
        };
        if (at(shape).kind != Kind::Group)
            return isBox(shape);
        return at(shape).rotation == 0 && std::all_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int member) {
                   return at(member).group != shape || (isBox(member) && !at(member).hasText());
               });
    }

    // What comes later among the shapes, is smaller, and lies on the panel by more than nine
    // tenths. The order matters: a shape with a lower index isn't taken to be on it.
    QVector<int> contentsOf(int panel) const
    {
        QVector<int> contents;
        for (const int shape : m_shapes)
            if (shape > panel && areaOf(box(panel)) > areaOf(m_drawing.shownBox(shape)) &&
                shareIn(m_drawing.shownBox(shape), box(panel)) > 0.9)
                contents += shape;
        return contents;
    }

    // Sorts panels by form and size. Each is compared with the first of a kind and not with the
    // latest, so that sizes can't drift: beside a first one 200 wide, 219 still belongs to it and
    // 220 doesn't. A kind may have just one panel.
    QVector<QVector<Panel>> kinds() const
    {
        constexpr double tolerance = 0.1;
        QVector<QVector<Panel>> kinds;
        for (const int shape : m_shapes) {
            const Panel panel{shape, isPanel(shape) ? contentsOf(shape) : QVector<int>()};
            const bool hasWords = at(shape).hasText() || std::any_of(panel.contents.begin(), panel.contents.end(),
                                                                     [&](int one) { return at(one).hasText(); });
            if (!isPanel(shape) || !hasWords)
                continue;
            const auto found = std::find_if(kinds.begin(), kinds.end(), [&](const QVector<Panel>& kind) {
                const int first = kind.first().shape;
                return at(first).kind == at(shape).kind &&
                       std::abs(box(first).width() - box(shape).width()) < tolerance * box(first).width() &&
                       std::abs(box(first).height() - box(shape).height()) < tolerance * box(first).height();
            });
            if (found == kinds.end())
                kinds += QVector<Panel>{panel};
            else
                *found += panel;
        }
        return kinds;
    }

    // With something else, which doesn't grow along.
    bool standsInLine(const QVector<Panel>& alike, const Panel& panel, double (*edge)(const QRectF&)) const
    {
        // Such an edge forms a line with the other shape that growth would break, so roomAround()
        // gives that side no room at all.
        const double near = 5 * m_drawing.scale;
        return std::any_of(m_shapes.begin(), m_shapes.end(), [&](int other) {
            return std::none_of(alike.begin(), alike.end(),
                                [&](const Panel& one) { return one.shape == other || one.contents.contains(other); }) &&
                   !m_drawing.isLine(other) &&
                   std::abs(edge(m_drawing.shownBox(other)) - edge(box(panel.shape))) < near;
        });
    }

    // Rather than running along the panel's edge, as an accent on a card does.
    bool endsAt(const QPointF& end, const QPointF& other, const QRectF& panel) const
    {
        // An end counts as touching within this distance inside or outside the edge.
        const double near = 4 * m_drawing.scale;
        const auto isAtEdge = [&](const QPointF& point) {
            return grown(panel, near).contains(point) && !grown(panel, -near).contains(point);
        };
        const QLineF line(end, other);
        const double start = 6 * near;
        // The end has to be at the edge, and a point 24 points further along must have left it. On
        // a line of 100 points that is the one at 0.24; on a line shorter than 24 it is the other
        // end.
        return isAtEdge(end) && !isAtEdge(line.pointAt(start / std::max(start, line.length())));
    }

    bool leadsTo(int line, const QRectF& panel) const
    {
        // Members of a group stay with the group, so they don't count as connections.
        if (!m_drawing.isLine(line) || at(line).group >= 0)
            return false;
        const auto [from, to] = m_drawing.endsOf(line);
        return endsAt(from, to, panel) || endsAt(to, from, panel);
    }

    bool areJoined(const QRectF& panel, const QRectF& other) const
    {
        return std::any_of(m_shapes.begin(), m_shapes.end(),
                           [&](int line) { return leadsTo(line, panel) && leadsTo(line, other); });
    }

    // Lines go on to the edges that have moved.
    bool followEdges(const QVector<Panel>& alike, const QVector<QRectF>& former)
    {
        // Shifts an end by as much as its nearest edge has moved, and only across that edge. If
        // the right edge goes from 300 to 320, an end at 301 comes to 321 and keeps its height.
        // The first panel it touches decides.
        const auto moved = [&](QPointF end, const QPointF& other) {
            for (const Panel& panel : alike) {
                const QRectF &own = former[panel.shape], &now = box(panel.shape);
                if (!endsAt(end, other, own))
                    continue;
                const double left = std::abs(end.x() - own.left()), right = std::abs(end.x() - own.right());
                const double top = std::abs(end.y() - own.top()), bottom = std::abs(end.y() - own.bottom());
                const double nearest = std::min({left, right, top, bottom});
                end += nearest == left    ? QPointF(now.left() - own.left(), 0)
                       : nearest == right ? QPointF(now.right() - own.right(), 0)
                       : nearest == top   ? QPointF(0, now.top() - own.top())
                                          : QPointF(0, now.bottom() - own.bottom());
                break;
            }
            return end;
        };
        for (const int line : qAsConst(m_shapes)) {
            // Lines among the contents have been moved by enlarge() already and would be shifted
            // twice.
            const bool hasMoved = std::any_of(alike.begin(), alike.end(),
                                              [&](const Panel& panel) { return panel.contents.contains(line); });
            if (!m_drawing.isLine(line) || at(line).group >= 0 || hasMoved)
                continue;
            const auto [from, to] = m_drawing.endsOf(line);
            const QPointF first = moved(from, to), last = moved(to, from);
            if (first == from && last == to)
                continue;
            const std::optional<QRectF> now = m_drawing.lineBetween(line, first, last);
            // A line that can't be drawn between the new ends spoils the trial: gainWith() then
            // counts no gain, and the boxes are reset from the copy.
            if (!now)
                return false;
            m_drawing.boxes[line] = *now;
        }
        return true;
    }

    // Lines meet other forms in the middle of a side, such as the tips of a diamond.
    bool isRectangle(int shape) const
    {
        // A form without a preset counts as a rectangle. The endings cover rect, roundRect and the
        // process boxes of flow charts.
        const pugi::xml_node properties = shownForm(at(shape).node).child("p:spPr");
        const QString form = properties.child("a:prstGeom").attribute("prst").as_string("rect");
        return at(shape).kind == Kind::Group ||
               (!properties.child("a:custGeom") && (form.endsWith("ect") || form.endsWith("Process")));
    }

    // What is free at each side of all of them.
    QMarginsF roomAround(const QVector<Panel>& alike) const
    {
        // The result is one margin for the whole kind, so the panel with the least room at a side
        // decides for all. limit() can only lower a side, and not below 0.
        const double scale = m_drawing.scale;
        const auto limit = [&](double& side, double gap, double margin) {
            side = std::max(0.0, std::min(side, gap - margin));
        };
        const QRectF page = m_drawing.withinMargins();
        const Passages& title = m_drawing.order.drawing.title;
        // Panels stop below the headline's letters, not below its frame, which may be higher.
        const double head = title.isEmpty() ? 0 : m_drawing.letters[title.first().parts.first().shape].bottom();
        double left = 1e6, top = 1e6, right = 1e6, bottom = 1e6;
        for (const Panel& panel : alike) {
            const QRectF own = box(panel.shape);
            const auto isInLine = [&](double (*edge)(const QRectF&)) { return standsInLine(alike, panel, edge); };
            // Once a side is 0, limit() can't raise it again, so one panel in line holds back the
            // whole kind.
            left = isInLine([](const QRectF& one) { return one.left(); }) ? 0 : left;
            right = isInLine([](const QRectF& one) { return one.right(); }) ? 0 : right;
            top = isInLine([](const QRectF& one) { return one.top(); }) ? 0 : top;
            bottom = isInLine([](const QRectF& one) { return one.bottom(); }) ? 0 : bottom;
            limit(left, own.left() - page.left(), 0);
            limit(top, own.top() - std::max(page.top(), head), head > page.top() ? belowHeadline * scale : 0);
            limit(right, page.right() - own.right(), 0);
            limit(bottom, page.bottom() - own.bottom(), 0);
            // Goes through members of groups as well, since their own boxes show better than the
            // group's where room is taken. topOf() leads back to the whole, to skip what belongs
            // to the panel.
            for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
                const int whole = m_drawing.topOf(other);
                if (whole == panel.shape || panel.contents.contains(whole) || !m_drawing.isSeen(other) ||
                    m_drawing.forgotten.contains(other) || m_drawing.order.drawing.grounds.contains(other))
                    continue;
                // The small addition lets a shape with the very same edges count as containing the
                // panel.
                const QRectF there = grown(m_drawing.shownBox(other), 0.1);
                if (leadsTo(other, own))
                    continue;              // it follows
                if (there.contains(own)) { // it stays on it
                    if (at(other).kind == Kind::Picture)
                        return {}; // and covers no more of it
                    // The panel must stay on the larger shape, at least half the usual distance
                    // inside its edges.
                    const double edge = betweenPanels / 2 * scale;
                    limit(left, own.left() - there.left(), edge);
                    limit(top, own.top() - there.top(), edge);
                    limit(right, there.right() - own.right(), edge);
                    limit(bottom, there.bottom() - own.bottom(), edge);
                    continue;
                }
                const bool isAlike =
                    std::any_of(alike.begin(), alike.end(), [&](const Panel& one) { return one.shape == whole; });
                // A line between two panels needs enough length to remain visible, so it asks for
                // the widest distance.
                const double between = areJoined(own, m_drawing.boxes[whole]) ? leastLine
                                       : isAlike                              ? betweenPanels
                                                                              : besideOthers;
                // Both panels of a kind grow into the gap between them, so each gets half. With 40
                // points between and 12 to keep, each gains 20 - 6 = 14, and 12 remain. If a line
                // joins them, each gains 20 - 14 = 6, and 28 remain.
                const double share = isAlike ? 0.5 : 1, margin = share * between * scale;
                const auto meets = [&](const QRectF& strip) { return strip.intersects(there); };
                // Other shapes also limit a side when they stand slightly past the panel's corner,
                // within the distance to keep.
                const double far = 1e5, around = isAlike ? 0 : margin;
                // Each strip reaches from one side far beyond the page. Whatever it meets limits
                // that side; a shape that overlaps the panel gives a negative gap, and so no room.
                if (meets({own.left() - far, own.top() - around, far, own.height() + 2 * around}))
                    limit(left, share * (own.left() - there.right()), margin);
                if (meets({own.right(), own.top() - around, far, own.height() + 2 * around}))
                    limit(right, share * (there.left() - own.right()), margin);
                if (meets({own.left() - around, own.top() - far, own.width() + 2 * around, far}))
                    limit(top, share * (own.top() - there.bottom()), margin);
                if (meets({own.left() - around, own.bottom(), own.width() + 2 * around, far}))
                    limit(bottom, share * (there.top() - own.bottom()), margin);
            }
        }
        // The page's ornaments and bands end it, too.
        const double step = 2;
        for (const Panel& panel : alike) {
            const QRectF own = box(panel.shape);
            const QColor ground = m_drawing.order.inks.groundOf(own);
            const auto isFree = [&](const QRectF& strip) { return m_drawing.isEvenIn(strip, ground); };
            // Takes the side back in small steps until the strip shows nothing but even ground.
            // The strip is a function because it has to be measured anew with each shorter side.
            const auto endBeforeArt = [&](double& side, const auto& strip) {
                const double former = side;
                while (side > 0 && !isFree(strip()))
                    side -= step;
                if (side < former)
                    side = std::max(side / 2, side - besideOthers * m_drawing.scale);
            };
            endBeforeArt(left, [&] { return QRectF(own.left() - left, own.top(), left, own.height()); });
            endBeforeArt(right, [&] { return QRectF(own.right(), own.top(), right, own.height()); });
            // Left and right are settled first, because the strips above and below span the
            // widened panel with its corners.
            const auto width = [&] { return own.width() + left + right; };
            endBeforeArt(top, [&] { return QRectF(own.left() - left, own.top() - top, width(), top); });
            endBeforeArt(bottom, [&] { return QRectF(own.left() - left, own.bottom(), width(), bottom); });
        }
        // The steps of endBeforeArt() can pass below 0.
        return {std::max(0.0, left), std::max(0.0, top), std::max(0.0, right), std::max(0.0, bottom)};
    }

    bool grow(const QVector<Panel>& alike)
    {
        constexpr double mostHigher = 1.7, mostWider = 1.5;
        constexpr double leastGained = 0.12; // of its letters' size
        constexpr double nearly = 0.9;       // of what all the room would give
        constexpr double leastOfAll = 0.3;   // letters
        QMarginsF room = roomAround(alike);
        if (!std::all_of(alike.begin(), alike.end(), [&](const Panel& panel) { return isRectangle(panel.shape); })) {
            const double beside = std::min(room.left(), room.right()), above = std::min(room.top(), room.bottom());
            // Other forms grow by the same on opposite sides, so that their middles, where lines
            // meet them, stay in place.
            room = {beside, above, beside, above};
        }
        if (room.left() + room.right() + room.top() + room.bottom() < leastAdded * m_drawing.scale)
            return false;
        const QRectF first = box(alike.first().shape);
        // The part of the room that may be used. A panel 200 wide with 80 and 120 free could gain
        // 200, but only 100 are allowed, so the factor is 0.5 for both sides. The divisor is at
        // least 1 in case there is no room.
        const double wide = std::min(1.0, (mostWider - 1) * first.width() / std::max(1.0, room.left() + room.right()));
        const double high =
            std::min(1.0, (mostHigher - 1) * first.height() / std::max(1.0, room.top() + room.bottom()));
        int letters = 0;
        for (const Panel& panel : alike)
            for (const int shape : qAsConst(m_drawing.body))
                if (m_drawing.topOf(shape) == panel.shape || panel.contents.contains(m_drawing.topOf(shape)))
                    letters += widthOf(at(shape).text());
        if (letters < leastOfAll * m_letters)
            return false;
        // Trials write to the drawing itself, so these copies are what each one starts from and
        // what a failure brings back.
        const QVector<QRectF> boxes = m_drawing.boxes, words = m_drawing.letters;
        const double before = m_drawing.gainOfLetters(m_heights);
        const QSet<std::pair<int, int>> crossed = m_drawing.linesAtBoxes();
        // Tries shares of the room from 0 to 1 and returns what the letters gain. The drawing is
        // left in the tried state, which is why a success below needs no further step.
        const auto gainWith = [&](double aside, double above) {
            m_drawing.boxes = boxes;
            m_drawing.letters = words;
            const QMarginsF added(wide * room.left() * aside, high * room.top() * above, wide * room.right() * aside,
                                  high * room.bottom() * above);
            for (const Panel& panel : alike)
                enlarge(panel, box(panel.shape).marginsAdded(added));
            // The pairs found now must all have been there before: growth that brings a line to a
            // box it didn't touch counts as no gain.
            return followEdges(alike, boxes) && crossed.contains(m_drawing.linesAtBoxes())
                       ? m_drawing.gainOfLetters(m_heights) - before
                       : 0;
        };
        const double most = gainWith(1, 1);
        const auto sharesOf = [](double free, const QVector<double>& all) {
            // A direction without room is tried once, with 0, rather than four times with the same
            // result.
            return free > 0 ? all : QVector<double>{0};
        };
        const QVector<double> aboves = sharesOf(room.top() + room.bottom(), {0, 0.4, 0.7, 1});
        const QVector<double> asides = sharesOf(room.left() + room.right(), {0.4, 0.6, 0.8, 1});
        if (most >= leastGained * letters)
            for (const double above : aboves) // no higher than the words need
                for (const double aside : asides)
                    if (gainWith(aside, above) >= nearly * most)
                        return true;
        m_drawing.boxes = boxes;
        m_drawing.letters = words;
        return false;
    }

    // Words get more room, and all else keeps its form.
    void enlarge(const Panel& panel, const QRectF& there)
    {
        // Must be taken before the panel is placed, as it maps the old box to the new one.
        const QTransform move = transformBetween(box(panel.shape), there);
        const QRectF own = m_drawing.letters[panel.shape];
        m_drawing.place(panel.shape, there);
        if (at(panel.shape).kind == Kind::Text)
            m_drawing.letters[panel.shape] = own.translated(move.map(own.center()) - own.center());
        for (const int shape : panel.contents) {
            const QRectF frame = box(shape), shown = m_drawing.shownBox(shape);
            // Lines stretch with the panel. Others move by their centre alone: if a panel from 0
            // to 100 grows to 150, a picture centred at 50 comes to 75 and stays as wide as it
            // was.
            m_drawing.place(shape, m_drawing.isLine(shape)
                                       ? move.mapRect(frame)
                                       : frame.translated(move.map(shown.center()) - shown.center()));
        }
    }

    Drawing& m_drawing;
    Heights& m_heights;
    QVector<int> m_shapes;
    int m_letters = 0;
};

} // namespace

bool Drawing::growPanels(Heights& heights)
{
    return !area.isEmpty() && PanelGrower(*this, heights).run();
}

// Makes the frame as large as the panel and keeps the words off its edge by insets instead. These
// are a quarter as high as they are wide: a padding of 12 leaves 3 above and below.
void Drawing::fill(int text, const QRectF& panel, double padding)
{
    pugi::xml_node frame = textBodyOf(at(text).node).child("a:bodyPr");
    for (const char* side : {"lIns", "rIns"})
        set(frame, side, emu(padding));
    for (const char* side : {"tIns", "bIns"})
        set(frame, side, emu(padding / 4));
    boxes[text] = panel;
}

// Its only paragraph would come onto a panel that is there already.
static void letEnterAsOne(const pugi::xml_node& slide, int id)
{
    // Without its text element, the target of an effect is the whole shape.
    for (pugi::xml_node target : descendants(slide, "p:spTgt"))
        if (target.attribute("spid").as_int() == id)
            target.remove_child("p:txEl");
    for (pugi::xml_node built : descendants(slide, "p:bldP"))
        if (built.attribute("spid").as_int() == id) {
            // Building by paragraph ends, and the background is animated together with the words.
            built.remove_attribute("build");
            set(built, "animBg", 1);
        }
}

// Turns the text's own shape into the panel, instead of putting another one below it. Its present
// fill goes, whichever kind it is, as a shape may have only one.
void Drawing::bringPanel(int text, const QRectF& panel, const QString& look, double padding)
{
    const pugi::xml_node node = at(text).node;
    pugi::xml_node properties = node.child("p:spPr");
    for (const char* fill : {"a:noFill", "a:solidFill", "a:gradFill", "a:pattFill", "a:blipFill", "a:grpFill"})
        properties.remove_child(fill);
    setBox(node, panel);
    const pugi::xml_node outline = outlineIn(properties);
    // Only the part of the look before its outline is used, so the text keeps the outline it has.
    // The fill is appended and then moved, because the format wants it in front of the outline.
    properties.insert_move_before(appendMarkup(properties, look.section("<a:ln>", 0, 0)), outline);
    // Also records the panel as the text's box, so that the drawing agrees with what setBox()
    // wrote.
    fill(text, panel, padding);
    coverGround(node, groundBelow(panel));
    order.inks.cover(node);
    // A text with more lines keeps its animation as it is.
    if (at(text).lines.size() == 1)
        letEnterAsOne(slide.root(slide.slide()), idOf(node));
}
