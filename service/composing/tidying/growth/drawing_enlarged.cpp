/*
 * Enlarges the drawing on a slide as one piece, with the same factor in both directions, and looks
 * for a place that is clear of the headline, the footers and texts that stay behind.
 * Drawing::enlarge turns away slides that don't suit this and calls run(), which parts the shapes
 * into those that move (m_shapes) and those that stay (m_kept), searches the place and applies it
 * through Drawing::magnify. That notes the factors in `magnified`, from which
 * Drawing::magnifyLines scales outlines and insets in the markup, so it has to come later. A
 * result of 1 means no change.
 */
#include "service/composing/tidying/growth/page_filler.h"
#include "service/composing/workpiece/subject.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// The search in largestPlace ends here, and a Place that found nothing keeps the factor 1.
constexpr double leastEnlarged = 1.12;

// Finds the largest place on the page for a drawing that keeps its form.
class Enlarger : PageFiller
{
public:
    // `bare`: the page without its headline, too.
    Enlarger(Drawing& drawing, const QImage& bare)
        : PageFiller(drawing, bare)
    {
    }

    double run()
    {
        m_shapes = m_drawing.outermost();
        // Goes first, so that forgotten shapes count neither for the headline nor for the extent
        // of the drawing.
        takeWhere(m_shapes, [&](int shape) { return m_drawing.forgotten.contains(shape); });
        if (m_drawing.order.drawing.title.isEmpty())
            keepHeadline();
        if (!isDrawn() || leavesOthers())
            return 1;
        Place best = largestPlace();
        // keepTexts changes both lists, so they are copied to return to when leaving texts behind
        // doesn't pay.
        const QVector<int> all = m_shapes, kept = m_kept;
        if (keepTexts() && isDrawn()) {
            const Place alone = largestPlace();
            // If the whole drawing reaches 1.3, the part without texts has to pass 1.495 and fill
            // more than 15% of the page. A failed search has the factor 1 and loses on the first
            // condition.
            if (alone.by > worthIt * best.by && areaOf(alone.to) > leastAlone * areaOf(m_page))
                best = alone;
            else
                std::tie(m_shapes, m_kept) = std::tie(all, kept);
        }
        if (best.by < leastEnlarged)
            return 1;
        take(best);
        return best.by;
    }

private:
    static constexpr double worthIt = 1.15;    // to leave texts behind
    static constexpr double leastAlone = 0.15; // of the page, beside texts

    struct Place {
        double by = 1;
        QRectF from, to;
    };

    bool isTurned(int shape) const { return at(shape).rotation != 0 && !m_drawing.isLine(shape); }

    // It reaches further than the shape's own.
    QRectF turnedBox(int shape) const
    {
        // The bounds belong to the box in the content; the transform carries them over to where
        // the shape stands now.
        return transformBetween(at(shape).box, m_drawing.boxes[shape]).mapRect(at(shape).bounds());
    }

    QRectF boxOf(int shape) const
    {
        QRectF box = isTurned(shape) ? turnedBox(shape) : m_drawing.shownBox(shape);
        // Members are united with the group's box, as they may stick out of it.
        if (at(shape).kind == Kind::Group) {
            for (const int member : m_drawing.body)
                if (at(member).group == shape && m_drawing.isSeen(member))
                    box |= isTurned(member) ? turnedBox(member) : m_drawing.shownBox(member);
        } else if (at(shape).isPainted && at(shape).hasText()) {
            box |= m_drawing.letters[shape]; // they may run over its edge
        }
        if (at(shape).hasMarks())
            box.setLeft(std::min(box.left(), m_drawing.withoutInsets(shape, m_drawing.boxes[shape]).left()));
        // A level line has no height, and QRectF::intersects is false for such a box, so it gets a
        // little.
        return m_drawing.isLine(shape) ? grown(withTurns(shape), 0.5) : box;
    }

    // Lines with corners, and curves, may turn beyond their ends.
    QRectF withTurns(int line) const
    {
        const QRectF& box = m_drawing.boxes[line];
        const pugi::xml_node properties = at(line).node.child("p:spPr"), frame = properties.child("a:xfrm");
        // Worked out as if the line were neither flipped nor rotated, with its upper left corner
        // at the origin.
        QRectF all({}, box.size());
        for (const pugi::xml_node guide : descendants(properties, "a:gd")) {
            // The guide is a share of the box and may lie outside 0 to 1: with 150000 and a width
            // of 200, the line turns at 300, which is 100 beyond its end. With -50000 it turns 100
            // before its beginning.
            const double by = QString(guide.attribute("fmla").value()).section(' ', 1).toDouble() / 100000;
            if (QString(guide.attribute("name").value()) == "adj2")
                all |= QRectF(0, std::min(0.0, by * box.height()), 1, std::abs(by * box.height()));
            else
                all |= QRectF(std::min(0.0, by * box.width()), 0, std::abs(by * box.width()), 1);
        }
        if (frame.attribute("flipH").as_bool())
            all = mirrored(all, box.width() / 2);
        if (frame.attribute("flipV").as_bool())
            all.moveTop(box.height() - all.bottom());
        const QPointF middle(box.width() / 2, box.height() / 2);
        // QTransform applies the last call first: the line, moved so that its middle is at the
        // origin, is rotated there and then shifted to its place.
        const QTransform turn = QTransform().translate(box.center().x(), box.center().y()).rotate(at(line).rotation);
        return turn.mapRect(all.translated(-middle));
    }

    QRectF used() const
    {
        QRectF all;
        for (const int shape : m_shapes)
            all |= boxOf(shape);
        return all;
    }

    // More than words and pictures, which have arrangements of their own.
    bool isDrawn() const
    {
        const auto isTable = [&](int shape) { return at(shape).kind == Kind::Table; };
        const auto isPlain = [&](int shape) {
            return at(shape).kind == Kind::Picture || at(shape).kind == Kind::Media || m_drawing.isPlainText(shape);
        };
        const auto isIcon = [&](int shape) { return ::isIcon(at(shape)); };
        // An empty list counts as plain, so run() stops when there is nothing left to move.
        return !std::all_of(m_shapes.begin(), m_shapes.end(), isPlain) &&
               std::none_of(m_shapes.begin(), m_shapes.end(), isIcon) &&
               std::none_of(m_shapes.begin(), m_shapes.end(), isTable);
    }

    // Something else lies among it, and would stay there.
    bool leavesOthers() const
    {
        const Passages& title = m_drawing.order.drawing.title;
        const QRectF all = used();
        // Looks at outermost shapes that neither move nor were kept on purpose. Groups are
        // included whatever isSeen says of them, as boxOf takes in their visible members. The
        // headline is left out because largestPlace keeps clear of it.
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape)
            if (at(shape).group < 0 && !m_shapes.contains(shape) && !m_kept.contains(shape) &&
                !m_drawing.forgotten.contains(shape) && (m_drawing.isSeen(shape) || at(shape).kind == Kind::Group) &&
                !(!title.isEmpty() && title.first().parts.first().shape == shape) && boxOf(shape).intersects(all) &&
                shareIn(all, boxOf(shape)) < 0.95)
                return true;
        return false;
    }

    // Nobody has marked it as one: a line above all else, in the largest letters.
    void keepHeadline()
    {
        constexpr double headZone = 0.2; // of the page's height
        const auto isHeadline = [&](int text) {
            const QRectF& words = m_drawing.letters[text];
            // Other shapes may begin a little above the lower edge of the words, by 0.2 of the
            // letter size, and their letters may be just under 1.1 times as large: below 22 beside
            // a line of 20.
            return m_drawing.isPlainText(text) && words.center().y() < headZone * m_page.height() &&
                   std::all_of(m_shapes.begin(), m_shapes.end(), [&](int other) {
                       return other == text || (boxOf(other).top() > words.bottom() - 0.2 * at(text).size() &&
                                                (!at(other).hasText() || at(other).size() < 1.1 * at(text).size()));
                   });
        };
        m_kept += takeWhere(m_shapes, isHeadline);
    }

    bool isLong(int text) const
    {
        constexpr int fewest = 60; // in Latin letters
        return at(text).hasMarks() || widthOf(at(text).text()) >= fewest;
    }

    // That say something by themselves, and touch nothing that is drawn.
    bool keepTexts()
    {
        constexpr double farAway = 0.15, footZone = 0.75; // of the page's height; such as a source
        // Distances are measured to this copy, as takeWhere works on m_shapes itself.
        const QVector<int> all = m_shapes;
        const auto isRunning = [&](int text) {
            double away = m_page.height();
            for (const int other : all)
                if (!m_drawing.isPlainText(other))
                    away = std::min(away, gapBetween(boxOf(other), m_drawing.letters[text]));
            // On a page 540 high, a short text stays behind if it is more than 81 away from what
            // is drawn and begins below 405. A long one stays behind wherever it doesn't touch the
            // drawing.
            const bool isFar =
                away > farAway * m_page.height() && m_drawing.letters[text].top() > footZone * m_page.height();
            return m_drawing.isPlainText(text) && (isLong(text) ? away > 0 : isFar);
        };
        const QVector<int> texts = takeWhere(m_shapes, isRunning);
        m_kept += texts;
        return !texts.isEmpty();
    }

    double mostEnlarged() const
    {
        constexpr double most = 3.5, usually = 1.3;
        constexpr double largest = 44, ofSigns = 72, withHeadline = 24; // points
        constexpr double sharp = 0.8;                                   // pixels to a point
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        // `letters` begins at 1, so a drawing without words doesn't lead to a division by zero
        // below.
        double letters = 1, by = std::min(most, m_drawing.largestGrowthOf(m_shapes));
        int longest = 0;
        for (const int shape : qAsConst(m_drawing.body)) {
            if (!m_shapes.contains(m_drawing.topOf(shape)) || at(shape).isHidden)
                continue;
            if (at(shape).hasText()) {
                letters = std::max(letters, m_drawing.content.usualSize({shape}));
                longest = std::max(longest, int(widthOf(at(shape).text())));
            }
            if (const Kind kind = at(shape).kind; kind == Kind::Picture) {
                const Subject subject = m_drawing.order.subjectOf(at(shape));
                // A picture 800 pixels wide that is shown 400 wide may grow by 800 / 0.8 / 400 =
                // 2.5 before it gets blurred. Small ones don't push the limit below 1.3.
                if (!subject.size.isEmpty())
                    by = std::min(by, std::max(usually, subject.size.width() / sharp / at(shape).box.width()));
            }
        }
        constexpr double larger = 1.1;
        double left = 0; // letters that stay as they are beside it, and which it doesn't outgrow
        for (const int text : m_kept)
            if (isLong(text))
                left = std::max(left, m_drawing.content.usualSize({text}));
        // Beside long texts of 18, letters of 12 may grow by 1.1 * 18 / 12 = 1.65. This limit can
        // go down to 1, and then the drawing stays as it is.
        if (left > 0)
            by = std::min(by, std::max(1.0, larger * left / letters));
        // With a headline of 28 and letters of 14, the factor ends at 2. Without a headline, the
        // goal depends on the longest text: up to a width of 4 it may become larger, as a sign
        // does.
        const double wanted =
            headline > 0 ? std::max(headline, withHeadline * m_scale) : (longest > 4 ? largest : ofSigns) * m_scale;
        return std::min(by, std::max(usually, wanted / letters));
    }

    // With the room that leads to the page's edges: nothing stands above a headline, nor at both sides of it.
    QRectF withSides(QRectF words) const
    {
        constexpr double atSide = 0.12; // of the page's width
        if (words.center().y() < m_page.center().y())
            words.setTop(0);
        else
            words.setBottom(m_page.bottom());
        const bool isAtLeft = words.left() < atSide * m_page.width();
        const bool isAtRight = words.right() > (1 - atSide) * m_page.width();
        // Words at one side alone block the way to that side. Those in the middle, or that reach
        // from side to side, block the whole width.
        if (isAtLeft || !isAtRight)
            words.setLeft(0);
        if (isAtRight || !isAtLeft)
            words.setRight(m_page.right());
        return words;
    }

    Place largestPlace() const
    {
        constexpr double margin = 0.045;                                                 // of the page
        constexpr double clear = 10, belowHeadline = 24, comfortable = 36, ofCards = 14; // points
        constexpr double step = 0.02;                                                    // in scale
        constexpr int columns = 24, rows = 24;                                           // places that are tried
        Place place{1, used(), {}};
        const double forCards = m_drawing.longTexts().isEmpty() ? 0 : ofCards * m_scale;
        QRectF inner = grown(within(margin), -forCards);
        const Passages& title = m_drawing.order.drawing.title;
        if (!title.isEmpty() && at(title.first().parts.first().shape).isPainted) { // the drawing hangs below its panel
            const QRectF& panel = m_drawing.boxes[title.first().parts.first().shape];
            // Applies if the drawing was within the panel's width before; one that was wider isn't
            // forced into it.
            if (place.from.left() > panel.left() - 1 && place.from.right() < panel.right() + 1)
                inner &= QRectF(panel.left(), 0, panel.width(), m_page.height());
        }
        // What sticks out of the page by more than a small tolerance was placed so, and keeps its
        // size.
        if (place.from.isEmpty() || !holds(grown(m_page, 2 * m_scale), place.from))
            return place;
        QVector<QRectF> others;
        // At a scale of 1, a distance of 50 may shrink to 36, one of 20 stays, and one of 4 has to
        // become 10.
        const auto distanceTo = [&](const QRectF& words) { // as it was, but for what is more than comfortable
            double nearest = comfortable * m_scale;
            for (const int shape : m_shapes)
                nearest = std::min(nearest, gapBetween(boxOf(shape), words));
            return std::max(clear * m_scale, nearest);
        };
        const QVector<int> texts = m_kept + m_drawing.order.drawing.footers;
        if (!title.isEmpty()) {
            const QRectF& words = m_drawing.letters[title.first().parts.first().shape];
            const QRectF band(0, 0, m_page.width(), words.bottom() + belowHeadline * m_scale);
            // A drawing that began beside the headline blocks just the words and their way to the
            // edge. One below it has to stay below, across the full width.
            others += place.from.top() < words.bottom() ? withSides(grown(words, belowHeadline * m_scale)) : band;
        }
        for (const int shape : qAsConst(texts))
            others += withSides(grown(m_drawing.letters[shape], distanceTo(m_drawing.letters[shape])));
        QVector<QRectF> parts;
        for (const int shape : m_shapes)
            parts += boxOf(shape);
        const auto isFree = [&](const QRectF& box) { // headlines may stand in a corner that the drawing leaves free
            const QTransform move = transformBetween(place.from, box);
            // The new place is checked together with the former one, so an edge between the two
            // counts as well.
            return m_calm.hasNoEdgeIn(grown(box, 0.5 * clear * m_scale) | place.from) && // it stays within a frame
                   std::none_of(others.begin(), others.end(), [&](const QRectF& other) {
                       // The box as a whole is tested first; the single parts, moved as they would
                       // be, are compared if it meets something.
                       return other.intersects(box) && std::any_of(parts.begin(), parts.end(), [&](const QRectF& part) {
                                  return other.intersects(move.mapRect(part));
                              });
                   });
        };
        // The last two limits make sure that the enlarged drawing fits into `inner`, so `rest`
        // isn't negative in the search.
        const double most =
            std::min({mostEnlarged(), inner.width() / place.from.width(), inner.height() / place.from.height()});
        // Goes from large to small, so the first factor with a free corner is the result. Each
        // factor is tried at 25 by 25 corners.
        for (double by = most; by >= leastEnlarged; by -= step) {
            const QSizeF size = place.from.size() * by, rest = inner.size() - size;
            QVector<QPointF> corners;
            for (int i = 0; i <= columns; ++i)
                for (int j = 0; j <= rows; ++j) {
                    const QPointF corner =
                        inner.topLeft() + QPointF(rest.width() * i / columns, rest.height() * j / rows);
                    if (isFree({corner, size}))
                        corners += corner;
                }
            if (corners.isEmpty())
                continue;
            const auto [left, right] =
                std::minmax_element(corners.begin(), corners.end(), [](auto& a, auto& b) { return a.x() < b.x(); });
            const auto [top, bottom] =
                std::minmax_element(corners.begin(), corners.end(), [](auto& a, auto& b) { return a.y() < b.y(); });
            const QPointF middle((left->x() + right->x()) / 2, (top->y() + bottom->y()) / 2);
            const QPointF corner = *std::min_element(corners.begin(), corners.end(), [&](auto& a, auto& b) {
                return QLineF(a, middle).length() < QLineF(b, middle).length();
            });
            place.by = by;
            // The free corners may lie on both sides of an obstacle, with their middle on it. Then
            // the free corner nearest to that middle is taken.
            place.to = {isFree({middle, size}) ? middle : corner, size};
            return place;
        }
        return place;
    }

    void take(const Place& place)
    {
        // With nothing kept back, a single growth for the slide will do; otherwise the factor is
        // noted shape by shape.
        m_drawing.magnify(m_shapes, transformBetween(place.from, place.to), m_kept.isEmpty());
        setAreaAround(place.to);
    }

    QVector<int> m_shapes, m_kept;
};

} // namespace

double Drawing::enlarge()
{
    // This search needs the picture of the empty page, and leaves covers and drawings with grounds
    // as they are.
    if (bare.isNull() || !order.drawing.grounds.isEmpty() || order.drawing.isCover())
        return 1;
    return Enlarger(*this, withClearRules(order.inks.groundOf(shownArea()))).run();
}

void Drawing::magnify(const QVector<int>& shapes, const QTransform& move, bool isWhole)
{
    // `from` and `to` have the same proportions, so the horizontal factor holds for the height
    // too.
    const double by = move.m11();
    for (const int shape : shapes)
        place(shape, move.mapRect(boxes[shape]));
    for (const int shape : qAsConst(body)) {
        if (!shapes.contains(topOf(shape)))
            continue;
        magnified.insert(shape, by);
        // For the whole drawing, `growth` below stands for its letters. Raising them here as well
        // would count the factor twice.
        if (isWhole)
            continue;
        if (at(shape).group >= 0)
            parted.insert(shape); // letters grow with their groups
        else if (at(shape).hasText() && at(shape).kind == Kind::Text)
            raised[shape] *= by;
    }
    if (isWhole)
        growth = by;
}

void Drawing::magnifyLines()
{
    for (auto one = magnified.begin(); one != magnified.end(); ++one) {
        const pugi::xml_node node = at(one.key()).node;
        // Just outlines that name their own width are scaled. The product is written back to the
        // attribute it was read from, so a second call would scale it again.
        if (pugi::xml_node outline = node.child("p:spPr").child("a:ln"); outline.attribute("w"))
            set(outline, "w", std::lround(outline.attribute("w").as_double() * one.value()));
        if (!at(one.key()).hasText() || at(one.key()).group >= 0 || at(one.key()).kind != Kind::Text)
            continue;
        const Inheritance inherited(slide, node);
        for (const char* side : {"lIns", "rIns"}) { // lines break where they did
            // Letters and box have grown by the same factor, so the insets have to follow or the
            // lines would get another width. Without an inset, the usual 7.2 points are taken,
            // which become 10.8 at a factor of 1.5.
            const pugi::xml_attribute inset = inherited.ofFrame(side);
            set(textBodyOf(node).child("a:bodyPr"), side,
                std::lround(one.value() * (inset ? inset.as_double() : 7.2 * emuPerPoint)));
        }
    }
}
