/*
 * Settles texts on a slide that clash with their frames, each other, pictures or the page's foot.
 * One pass first keeps words whole in painted shapes and then, if moving is allowed, shrinks free
 * texts whose words are too wide and shifts those that lack room, from the top down. Changes go
 * into the shared drawing at once, so later steps measure what earlier ones left, and the new
 * heights are noted by node id for the caller. Separately, a lone text can get closer lines so
 * that it ends before an edge in the art behind it.
 */
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"

#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

constexpr double leastShrunk = 0.7; // letters; else somebody has to shorten the text
constexpr double clear = 3;         // points

// Works on references to the caller's drawing and heights, and remembers which texts a column has
// already placed, so one object serves one pass.
class Parter
{
public:
    Parter(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
    {
    }

    bool run(bool mayMove)
    {
        bool changes = keepWordsWholeInForms();
        if (!mayMove)
            return changes;
        QVector<int> texts;
        for (const int shape : qAsConst(m_drawing.body))
            if (canMove(shape))
                texts += shape;
        // The order matters twice: a text above is settled before those below it look for room,
        // and columnOf hands on this order as that of its column.
        std::sort(texts.begin(), texts.end(),
                  [&](int a, int b) { return m_drawing.letters[a].top() < m_drawing.letters[b].top(); });
        // The |= evaluates its right side even when changes is already true, so no text is skipped
        // after a first success. Widths come before places because a smaller scale changes the
        // height that giveRoom has to fit in.
        for (const int shape : qAsConst(texts))
            changes |= keepWordsWhole(shape);
        for (const int shape : qAsConst(texts))
            changes |= giveRoom(shape, texts);
        return changes;
    }

private:
    bool canMove(int shape) const
    {
        const SlideShape& one = m_drawing.at(shape);
        const Inheritance inherited(m_drawing.slide, one.node);
        // An unset direction reads as an empty string and counts as horizontal. Painted, grouped
        // or turned shapes stay where they are, since the steps below shift upright boxes on the
        // page without regard to a fill or a group.
        return one.hasText() && one.kind == Kind::Text && one.group < 0 && !one.isHidden && !one.isPainted &&
               one.rotation == 0 && QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value()) &&
               wraps(shape) && !is(one.node, "mc:AlternateContent");
    }

    bool wraps(int shape) const
    {
        return qstrcmp(Inheritance(m_drawing.slide, m_drawing.at(shape).node).ofFrame("wrap").value(), "none") != 0;
    }

    double widthOf(int shape) const { return m_drawing.withoutInsets(shape, m_drawing.withinForm(shape)).width(); }

    // Estimates the rows after wrapping, with the scale changed by the factor. The width is given
    // in units of the letters' size: 200 wide at size 20 gives 10.1 with the one percent of
    // tolerance, and 12.6 at a factor of 0.8. The result is at least 1, so heightWith can divide
    // by it.
    int rowsWith(int shape, double by)
    {
        int rows = 0;
        for (const SlideLine& line : m_drawing.at(shape).lines)
            rows += m_measure.of(line.text, {line.face, {}, line.bold})
                        .linesIn(1.01 * (widthOf(shape) - line.margin) /
                                 std::max(1.0, line.size * m_drawing.growth * m_drawing.raised[shape] * by));
        return std::max(1, rows);
    }

    // Smaller letters save height twice, by their size and by needing fewer rows. A text 100 high
    // in 5 rows that needs 4 at 0.8 becomes 100 * 0.8 * 4 / 5 = 64 high.
    double heightWith(int shape, double by)
    {
        return m_drawing.letters[shape].height() * by * rowsWith(shape, by) / rowsWith(shape, 1);
    }

    // Multiplies the scale that rowsWith reads, so a factor of 1 means the new size from then on.
    // Heights for a factor must therefore be worked out before this call, or the factor would
    // count twice.
    void take(int shape, double by, const QRectF& place)
    {
        m_drawing.raised[shape] *= by;
        m_drawing.letters[shape] = place;
        m_drawing.parted.insert(shape);
        m_heights[idOf(m_drawing.at(shape).node)] = place.height() + 0.6 * m_drawing.at(shape).size();
    }

    // In circles and boxes they first take the margins beside them. Those that are made alike keep one size.
    bool keepWordsWholeInForms()
    {
        constexpr double leastMargin = 1; // points
        constexpr double spare = 1.12;    // faces that are replaced can be wider
        constexpr double twoLines = 1.8;
        QVector<int> forms;
        for (const int shape : qAsConst(m_drawing.body))
            if (const SlideShape& one = m_drawing.at(shape);
                one.hasText() && one.kind == Kind::Text && one.isPainted && !one.isHidden && one.rotation == 0 &&
                !m_drawing.isDeepInGroup(shape) && !isSign(one.text()) && wraps(shape))
                forms += shape;
        // Width that the longest word takes up at the drawing's growth, leaving out any scale
        // already taken.
        const auto neededBy = [&](int shape) { // of the width
            double most = 0;
            for (const SlideLine& line : m_drawing.at(shape).lines)
                most = std::max(most, m_measure.of(line.text, {line.face, {}, line.bold}).widestWord() * line.size *
                                          m_drawing.growth);
            return most;
        };
        bool changes = false;
        while (!forms.isEmpty()) {
            const int first = forms.takeFirst();
            // Likeness is judged against the first shape only, so the order in the body can decide
            // which shapes end up together.
            const QVector<int> alike =
                QVector<int>{first} + takeWhere(forms, [&](int shape) { return areAlike(first, shape); });
            // A word counts as broken if it is wider than the room, unless the letters were
            // already fitted. It also counts if it comes near the width, with the reserve of 1.12
            // taken twice, and the letters stand much higher than the estimated rows: at size 20
            // with one row, above 36.
            const auto isBroken = [&](int shape) {
                const double height = m_drawing.letters[shape].height(), width = widthOf(shape);
                const double size = m_drawing.at(shape).size() * m_drawing.growth;
                return (neededBy(shape) > width && !isFitted(shape)) ||
                       (spare * spare * neededBy(shape) > width && height > twoLines * size * rowsWith(shape, 1));
            };
            if (std::none_of(alike.begin(), alike.end(), isBroken))
                continue;
            double by = 1;
            // The margins are narrowed before the width is asked for, and the tightest shape
            // decides for the whole group. With 90 of width for a word of 100 the factor is 90 /
            // 112, about 0.8.
            for (const int shape : alike) {
                for (const char* side : {"lIns", "rIns"})
                    set(textBodyOf(m_drawing.at(shape).node).child("a:bodyPr"), side, emu(leastMargin));
                by = std::min(by, widthOf(shape) / (spare * neededBy(shape)));
            }
            changes = true;
            // If even the tightest shape would need less than the least scale, the group keeps its
            // letters' size and only gains the narrower margins.
            for (const int shape : alike)
                take(shape, by < leastShrunk ? 1 : by, m_drawing.letters[shape]);
        }
        return changes;
    }

    // The tolerance is a share of the first one's size, so swapping the two can change the answer:
    // 86 is alike to 100, as 14 < 15, but 100 is not alike to 86, as 14 > 12.9.
    bool areAlike(int one, int other) const
    {
        constexpr double tolerance = 0.15;
        const QSizeF size = m_drawing.boxes[one].size(), there = m_drawing.boxes[other].size();
        return std::abs(m_drawing.at(one).size() - m_drawing.at(other).size()) < 1 &&
               std::abs(size.width() - there.width()) < tolerance * size.width() &&
               std::abs(size.height() - there.height()) < tolerance * size.height();
    }

    // Programs have made its letters smaller when it was painted.
    bool isFitted(int shape)
    {
        const double size = m_drawing.content.usualSize({shape}) * m_drawing.growth;
        // Three rows at a usual size of 20 would fill about 60, so letters less than 54 high must
        // have been painted smaller.
        return m_drawing.letters[shape].height() < 0.9 * rowsWith(shape, 1) * size;
    }

    // A word that is wider than its frame goes on in the next line.
    bool keepWordsWhole(int shape)
    {
        constexpr double spare = 1.02;
        double by = 1;
        // The line that needs most shrinking decides for the whole text. A word of 220 in a width
        // of 200 gives 200 / (1.02 * 220), about 0.89.
        for (const SlideLine& line : m_drawing.at(shape).lines) {
            const double widest = m_measure.of(line.text, {line.face, {}, line.bold}).widestWord() * line.size;
            const double width = widthOf(shape) - line.margin;
            if (widest * m_drawing.growth > width)
                by = std::min(by, width / (spare * widest * m_drawing.growth));
        }
        // The exact comparison with 1 holds, because the factor is either untouched or at most 1 /
        // 1.02.
        if (by == 1 || by < leastShrunk || isFitted(shape))
            return false;
        QRectF place = m_drawing.letters[shape];
        const double less = place.height() - heightWith(shape, by);
        const QString anchor = Inheritance(m_drawing.slide, m_drawing.at(shape).node).ofFrame("anchor").as_string("t");
        // The height saved comes off the side away from the anchor. If 12 are saved, text at the
        // top ends 12 higher, text at the bottom begins 12 lower, and centred text loses 6 on both
        // sides.
        place.adjust(0,
                     anchor == "b"     ? less
                     : anchor == "ctr" ? less / 2
                                       : 0,
                     0,
                     anchor == "b"     ? 0
                     : anchor == "ctr" ? -less / 2
                                       : -less);
        take(shape, by, place);
        return true;
    }

    static bool shareColumn(const QRectF& one, const QRectF& other)
    {
        // Judged by the narrower one: beside a text 50 wide, an overlap of 5 or less is not yet a
        // common column.
        return std::min(one.right(), other.right()) - std::max(one.left(), other.left()) >
               0.1 * std::min(one.width(), other.width());
    }

    // The blocks share an area, but in one row a line of the other ends before the text begins.
    bool standBeside(int one, int other) const
    {
        const auto linesOf = [&](int shape) {
            QVector<QRectF> lines;
            // A slice of 15 percent is cut from the top and bottom of each line, so that rows set
            // closely do not seem to touch.
            for (const PaintedLine& line : m_drawing.order.users.lines.value(idOf(m_drawing.at(shape).node)))
                if (!line.text.trimmed().isEmpty())
                    lines += line.box.adjusted(0, 0.15 * line.box.height(), 0, -0.15 * line.box.height());
            return lines;
        };
        const QVector<QRectF> own = linesOf(one), there = linesOf(other);
        const auto isClear = [&](const QRectF& line) {
            return std::none_of(there.begin(), there.end(), [&](const QRectF& box) { return box.intersects(line); });
        };
        const auto isInRow = [&](const QRectF& box) {
            return !own.isEmpty() && box.top() < own.first().center().y() && own.first().center().y() < box.bottom();
        };
        // Painted lines show where the words stood, which tells nothing about a text at another
        // scale, so both must be at 1. Without painted lines of its own a text never stands beside
        // another.
        return std::any_of(there.begin(), there.end(), isInRow) && m_drawing.raised[one] == 1 &&
               m_drawing.raised[other] == 1 && std::all_of(own.begin(), own.end(), isClear);
    }

    struct Room {
        double top = 0;
        double bottom = 0;
    };

    // Below the words and pictures that the text begins on, and above what follows.
    Room roomFor(int shape, const QVector<int>& moving) const
    {
        constexpr double touching = 0.12; // of the letters' size
        constexpr double inPicture = 0.4; // which can have a margin
        constexpr double lowest = 0.97;   // of the page
        const QRectF own = m_drawing.letters[shape];
        const double gap = clear * m_drawing.scale, size = m_drawing.at(shape).size();
        // The top can only move down from where the text begins, and the bottom can only move up
        // from near the page's foot. The bottom can end above the top, and then nothing fits.
        Room room{own.top(), lowest * m_drawing.page.height()};
        for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
            const SlideShape& one = m_drawing.at(other);
            const QRectF there = m_drawing.shownBox(other);
            if (other == shape || moving.contains(other) || !m_drawing.isSeen(other) || !shareColumn(own, there))
                continue;
            const bool isAbove = there.top() < own.top() && there.bottom() < own.center().y();
            const double shared = std::min(own.right(), there.right()) - std::max(own.left(), there.left());
            const double into = (there.bottom() - own.top()) / size;
            // At size 20, another text may reach 2.4 into this one before it pushes, and a picture
            // 8, if it also covers more than a third of the width. What begins below limits the
            // bottom, and so does the lower edge of a shape that the text stands on.
            if (isAbove && ((one.hasText() && !one.isPainted && into > touching && !standBeside(shape, other)) ||
                            (one.kind == Kind::Picture && into > inPicture && 3 * shared > own.width())))
                room.top = std::max(room.top, there.bottom() + gap);
            else if (there.top() >= own.bottom() - gap)
                room.bottom = std::min(room.bottom, there.top() - gap);
            else if (there.contains(own.center()) && there.bottom() > own.bottom())
                room.bottom = std::min(room.bottom, there.bottom() - gap);
        }
        return room;
    }

    // Something else is seen between two texts of a column, such as the picture that one of them names.
    bool arePartedByOthers(int one, int other, const QVector<int>& texts) const
    {
        const QRectF own = m_drawing.letters[one], there = m_drawing.letters[other];
        const double top = std::min(own.center().y(), there.center().y());
        const double bottom = std::max(own.center().y(), there.center().y());
        // Only centres strictly between the two count, so a text is not parted from itself.
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int shape) {
            const QRectF box = m_drawing.shownBox(shape);
            return !texts.contains(shape) && m_drawing.isSeen(shape) && shareColumn(own, box) &&
                   top < box.center().y() && box.center().y() < bottom;
        });
    }

    // Those that stand above each other in the same letters, from the top.
    QVector<int> columnOf(int shape, const QVector<int>& texts) const
    {
        constexpr double nearly = 0.8;
        const QRectF own = m_drawing.letters[shape];
        QVector<int> column;
        // A text with some width matches itself, so the column is not empty and giveRoom can take
        // its first and last.
        for (const int other : texts) {
            const QRectF there = m_drawing.letters[other];
            const double shared = std::min(own.right(), there.right()) - std::max(own.left(), there.left());
            if (std::abs(m_drawing.at(other).size() - m_drawing.at(shape).size()) < 0.5 &&
                shared > nearly * std::max(own.width(), there.width()) && !arePartedByOthers(shape, other, texts))
                column += other;
        }
        return column;
    }

    void stand(int shape, double top, double by)
    {
        const QRectF own = m_drawing.letters[shape];
        const QRectF place(own.left(), top, own.width(), heightWith(shape, by));
        QRectF& box = m_drawing.boxes[shape];
        const QRectF inner = m_drawing.withoutInsets(shape, box);
        // The box grows outwards from the letters by its own insets, so that the letters, not the
        // box, begin at the given top. With an inset of 5 and letters at 100, the box begins at
        // 95.
        box.setCoords(box.left(), place.top() - (inner.top() - box.top()), box.right(),
                      place.bottom() + (box.bottom() - inner.bottom()));
        set(textBodyOf(m_drawing.at(shape).node).child("a:bodyPr"), "anchor", "t"); // blank lines may follow
        take(shape, by, place);
    }

    // One that only reaches over the page's foot stands higher, as large as others of its kind.
    bool rise(int shape, double by)
    {
        constexpr double highest = 0.1; // of the page
        constexpr double corner = 0.03; // of the text, on another's empty edge
        const QRectF own = m_drawing.letters[shape];
        const QRectF place(own.left(), own.top() - by, own.width(), heightWith(shape, 1));
        if (by <= 0 || by > highest * m_drawing.page.height())
            return false;
        // A shape that already surrounds the text, such as a panel, is no obstacle.
        for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
            if (const QRectF there = m_drawing.shownBox(other);
                other != shape && m_drawing.isSeen(other) && !there.contains(own) && shareIn(place, there) > corner)
                return false;
        stand(shape, place.top(), 1);
        return true;
    }

    // Words that lie on those above them, or reach over the page's foot, stand in the free room below these. Nothing
    // that stands in a column becomes smaller alone.
    bool giveRoom(int shape, const QVector<int>& texts)
    {
        constexpr double step = 0.03;
        constexpr double between = 0.4; // of the letters' size
        const QRectF own = m_drawing.letters[shape];
        const Room room = roomFor(shape, {});
        // A text that its column has already placed is left alone, and so is one that nothing
        // pushes down and that ends on the page.
        if (m_placed.contains(shape) || (room.top == own.top() && own.bottom() <= m_drawing.page.bottom()))
            return false;
        if (m_drawing.at(shape).lines.first().start > 0) { // blank lines above it keep their height
            if (own.bottom() + room.top - own.top() > m_drawing.page.bottom())
                return false;
            m_drawing.place(shape, m_drawing.boxes[shape].translated(0, room.top - own.top()));
            return true;
        }
        if (heightWith(shape, 1) <= room.bottom - room.top) {
            stand(shape, room.top, 1);
            return true;
        }
        // On a page 540 high the room ends at 523.8. A text from 480 to 550 is 26.2 too long, less
        // than the tenth of 54 that is allowed, so it can begin at 453.8.
        if (room.top == own.top() && rise(shape, heightWith(shape, 1) - (room.bottom - room.top)))
            return true;
        const QVector<int> column = columnOf(shape, texts);
        // Members of the column do not limit each other here, since all of them are about to be
        // placed anew.
        const Room whole{roomFor(column.first(), column).top, roomFor(column.last(), column).bottom};
        const double gap = between * m_drawing.at(shape).size() * m_drawing.growth;
        const auto heightOf = [&](double by) {
            return std::accumulate(column.begin(), column.end(), (column.size() - 1) * gap * by,
                                   [&](double sum, int one) { return sum + heightWith(one, by); });
        };
        double by = 1;
        // Rows drop by whole numbers as letters shrink, so the scale is searched for in steps
        // rather than divided out. Two texts of 100 with a gap of 8 in a room of 180 need 208, and
        // if the rows stay the same, 0.85 is the first step that fits, with 176.8.
        while (by >= leastShrunk && heightOf(by) > whole.bottom - whole.top)
            by -= step;
        if (by < leastShrunk)
            return false;
        double top = whole.top;
        for (const int one : column) {
            // The height is taken before the text is placed, because placing it changes the scale
            // that the height is worked out from.
            const double height = heightWith(one, by);
            stand(one, top, by);
            top += height + gap * by;
            m_placed.insert(one);
        }
        return true;
    }

    Drawing& m_drawing;
    Heights& m_heights;
    Measure m_measure;
    // Texts that a column has placed, so that their own later turn in run does not move them
    // again.
    QSet<int> m_placed;
};

} // namespace

// A lone text whose last lines run through the page's art, such as that of a corner, has them closer together.
bool Drawing::liftOffArt()
{
    constexpr double closest = 0.85; // of the height
    constexpr int fewestLines = 4;
    // With more than one shape in sight, closer lines in one text would make it differ from its
    // neighbours.
    if (!order.drawing.grounds.isEmpty() || bare.isNull() ||
        std::count_if(body.begin(), body.end(), [&](int shape) { return isSeen(shape); }) != 1)
        return false;
    const CalmGround ground(bare, page);
    bool changes = false;
    for (const int shape : qAsConst(body)) {
        const QRectF words = letters[shape];
        const Inheritance inherited(slide, at(shape).node);
        // Only text that hangs from the top keeps its first line in place while its end moves up,
        // which is what the search below assumes.
        const bool hangs = QString(inherited.ofFrame("anchor").as_string("t")) == "t";
        if (!isPlainText(shape) || !hangs || words.height() < fewestLines * at(shape).size() ||
            ground.hasNoEdgeIn(words))
            continue;
        double by = 1;
        // Cuts the area from below, one percent at a time, until no edge is left in it. A text
        // that would have to go down to the limit keeps its spacing.
        while (by > closest && !ground.hasNoEdgeIn({words.topLeft(), QSizeF(words.width(), by * words.height())}))
            by -= 0.01;
        if (by <= closest)
            continue;
        for (pugi::xml_node paragraph : textBodyOf(at(shape).node).children("a:p")) {
            // Read before any nodes are added, so that it is the spacing the paragraph had until
            // now, and the new value is a share of it.
            const double former = inherited.spacingOf(paragraph);
            // The format wants the properties first in a paragraph and the line spacing first in
            // these, hence prepending.
            pugi::xml_node look =
                paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
            pugi::xml_node spacing = look.child("a:lnSpc") ? look.child("a:lnSpc") : look.prepend_child("a:lnSpc");
            // Spacing in points is an alternative to a share, and the two cannot stand together.
            if (spacing.child("a:spcPts"))
                continue;
            // The value counts thousandths of a percent, so 0.93 of single spacing is written as
            // about 93000.
            const pugi::xml_node share =
                spacing.child("a:spcPct") ? spacing.child("a:spcPct") : spacing.append_child("a:spcPct");
            set(share, "val", int(100000 * by * former));
        }
        changes = true;
    }
    return changes;
}

// Without leave to move, only the words in painted shapes are dealt with. Returns whether anything
// was changed.
bool Drawing::partTexts(Heights& heights, bool mayMove)
{
    return Parter(*this, heights).run(mayMove);
}
