/*
 * Repairs texts that stand badly on a slide: headlines that run off the page or into pictures,
 * lines broken by another face, torn words, and words that reach over their painted box. Each pass
 * compares the letters and boxes kept in Drawing, corrects them, and returns whether it changed
 * something; the passes other than holdWords also write to the XML. clearHeadline tries
 * bringBackHeadline first and then searches with HeadlinePlace. joinBrokenLines should run before
 * widenTornTexts, which leaves out frames that no longer wrap.
 */
#include "service/composing/changes/harm.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/letters/letter_text.h"
#include "service/composing/tidying/letters/whole_lines.h"

#include "service/composing/setting/objects.h"
#include "service/composing/workpiece/subject.h"
#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

namespace
{

using Kind = SlideShape::Kind;

// Both ways of saving a headline keep to this limit.
constexpr double leastSize = 0.8; // of its letters; else it stays as it is
// The sizes tried are 1, 0.96, 0.92 and so on, down to the limit above.
constexpr double step = 0.04;
constexpr double gap = 6; // points

// Where a headline can stand as one line, clear of pictures and words.
class HeadlinePlace
{
public:
    // Sorts the other visible shapes once: obstacles that a new place must avoid, and the pictures
    // among them that can cut the headline. What fills over 0.8 of the page is background and
    // counts as neither.
    HeadlinePlace(Drawing& drawing, int title)
        : m_drawing(drawing)
        , m_title(title)
        , m_words(drawing.letters[title])
    {
        for (int other = 0; other < drawing.content.shapes.size(); ++other) {
            const SlideShape& one = drawing.at(other);
            const QRectF box = drawing.shownBox(other) & drawing.page;
            if (other == title || !drawing.isSeen(other) || shareIn(drawing.page, box) > 0.8)
                continue;
            const double covered = shareIn(m_words, box);
            // Added before a ground is skipped, so that a headline on its own plate reaches 0.85
            // and isn't taken as cut. Shares of several shapes add up, even where they overlap.
            m_covered += covered;
            if (covered > 0.85)
                continue; // its ground
            // QRectF finds no intersection with a rectangle of zero width or height. The small
            // margin lets straight lines count as obstacles.
            m_others += grown(box, 0.1);
            // Ornaments belong to the headline.
            const bool isOrnament = !drawing.body.contains(other) &&
                                    std::abs(box.center().x() - m_words.center().x()) < 0.05 * drawing.page.width();
            if (is(one.node, "p:pic") && !isOrnament && !drawing.order.subjectOf(one).isSeeThrough)
                m_pictures += box;
        }
    }

    // Its letters run into a picture, but aren't hidden by it.
    bool isCut() const
    {
        // The upper and lower quarter of a line hold little of the letters. At a size of 40 a line
        // is 48 high, so words from 100 to 148 are tested from 112 to 136, and a picture ending at
        // 110 only touches them.
        constexpr double share = 0.25; // of a line
        const QRectF letters = m_words.adjusted(0, share * lineHeight(1), 0, -share * lineHeight(1));
        return m_covered < 0.85 &&
               std::any_of(m_pictures.begin(), m_pictures.end(), [&](auto& box) { return box.intersects(letters); });
    }

    // Null where there is none.
    QRectF find(double by, double width) const
    {
        // Tries the present height first, then the places just above and below each obstacle,
        // nearest first. Other heights needn't be tried, since the nearest free row begins at one
        // of these.
        const double clear = gap * m_drawing.scale, height = lineHeight(by);
        QVector<double> tops{m_words.top()};
        for (const QRectF& box : m_others) {
            tops += box.top() - height - clear;
            tops += box.bottom() + clear;
        }
        std::sort(tops.begin(), tops.end(), [&](double one, double other) {
            return std::abs(one - m_words.top()) < std::abs(other - m_words.top());
        });
        for (const double top : qAsConst(tops))
            if (std::abs(top - m_words.top()) < 1.5 * height && top >= clear)
                if (const QRectF place = inRow(top, height, width, clear); !place.isNull())
                    return place;
        return {};
    }

private:
    // For a scaled size; 1.2 is the usual distance of lines.
    double lineHeight(double by) const { return 1.2 * m_drawing.at(m_title).size() * by; }

    // As near to its middle as the row allows.
    QRectF inRow(double top, double height, double width, double clear) const
    {
        // The same search as in find(), from side to side: the centred place first, then those
        // right beside the obstacles that cross this row.
        const QRectF row(0, top, m_drawing.page.width(), height);
        const double wanted = m_words.center().x() - width / 2;
        QVector<double> lefts{wanted};
        for (const QRectF& box : m_others)
            if (box.intersects(row))
                lefts += {box.left() - clear - width, box.right() + clear};
        std::sort(lefts.begin(), lefts.end(),
                  [&](double one, double other) { return std::abs(one - wanted) < std::abs(other - wanted); });
        for (const double left : qAsConst(lefts)) {
            const QRectF place(left, top, width, height);
            // The sides of the page keep three times the usual distance, 18 points at scale 1.
            if (m_drawing.page.adjusted(3 * clear, 0, -3 * clear, 0).contains(place) &&
                std::none_of(m_others.begin(), m_others.end(), [&](auto& box) { return box.intersects(place); }) &&
                isEven(place))
                return place;
        }
        return {};
    }

    // Where the headline itself doesn't hide it.
    bool isEven(const QRectF& place) const
    {
        // The pixels under the present words show the letters, not the ground, and can't be
        // judged. They are left out by testing the four parts of the place around them.
        const QRectF words = grown(m_words, 0.3 * m_drawing.at(m_title).size()); // letters can reach over their line
        // Parts that don't exist come out with a negative width or height and are skipped below.
        // For a place from 100 to 500 and grown words from 138 to 462 at the same height, 38
        // remain at the left and at the right, none above or below.
        const QRectF parts[] = {{place.topLeft(), QPointF(std::min(place.right(), words.left()), place.bottom())},
                                {QPointF(std::max(place.left(), words.right()), place.top()), place.bottomRight()},
                                {place.topLeft(), QPointF(place.right(), std::min(place.bottom(), words.top()))},
                                {QPointF(place.left(), std::max(place.top(), words.bottom())), place.bottomRight()}};
        return std::all_of(std::begin(parts), std::end(parts), [&](const QRectF& part) {
            return part.width() <= 0 || part.height() <= 0 ||
                   m_drawing.isEvenIn(part, m_drawing.order.inks.groundOf(part));
        });
    }

    const Drawing& m_drawing;
    const int m_title;
    // A copy of where the words stood at the start, so distances are measured from there even
    // after the drawing's letters have changed.
    const QRectF m_words;
    QVector<QRectF> m_others;
    QVector<QRectF> m_pictures;
    // Can exceed 1, as it is a sum over shapes.
    double m_covered = 0;
};

} // namespace

// In a frame that doesn't wrap its lines it has run over both sides of the page.
bool Drawing::bringBackHeadline(int title)
{
    // On a page 960 wide the line gets 902.4, so one of 1000 shrinks to 0.9, and one wider than
    // 1128 is left alone because it would fall below leastSize.
    constexpr double margin = 0.03; // of the page's width
    const SlideShape& one = at(title);
    const QRectF within(margin * page.width(), letters[title].top(), (1 - 2 * margin) * page.width(),
                        letters[title].height());
    const double by = within.width() / std::max(1.0, letters[title].width());
    // Both sides must be reached. A line that leaves the page at one side only isn't handled here.
    if (letters[title].left() > 0 || letters[title].right() < page.right() || by < leastSize || one.group >= 0 ||
        one.rotation != 0 || one.kind != Kind::Text ||
        qstrcmp(Inheritance(slide, one.node).ofFrame("wrap").value(), "none") != 0)
        return false;
    letters[title] = centredIn(within, letters[title].size() * by);
    // The letters should fill the given area, so the frame is made larger by its insets: with 7
    // points at the left it begins 7 points farther left.
    const QRectF inner = withoutInsets(title, within);
    setBox(one.node, within.adjusted(within.left() - inner.left(), within.top() - inner.top(),
                                     within.right() - inner.right(), within.bottom() - inner.bottom()));
    scaleLetters(slide, one.node, by);
    return true;
}

// Moves the headline as one line to a clear place nearby, with letters as large as possible.
// Returns false, leaving it as it is, where no size finds a place.
bool Drawing::clearHeadline()
{
    if (order.drawing.title.isEmpty())
        return false;
    const int title = order.drawing.title.first().parts.first().shape;
    const SlideShape& one = at(title);
    const Inheritance inherited(slide, one.node);
    if (bringBackHeadline(title))
        return true;
    // The search works with a single upright, horizontal line in a bare frame of its own; other
    // headlines are left out.
    if (one.lines.size() != 1 || one.group >= 0 || one.rotation != 0 || one.isPainted || one.kind != Kind::Text ||
        is(one.node, "mc:AlternateContent") || !QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value()))
        return false;
    const HeadlinePlace places(*this, title);
    if (!places.isCut())
        return false;
    Measure measure;
    const SlideLine& line = one.lines.first();
    // Separates one line of about 1.2 times the size from two of about 2.4.
    const bool isOneLine = letters[title].height() < 1.8 * line.size;
    // If the headline is broken, its painted width is that of its longest line, so the whole text
    // is measured instead, per unit of size. The factor of 1.04 and the caution leave room for
    // faces that run wider.
    const double width =
        1.04 * order.caution *
        (isOneLine ? letters[title].width()
                   : measure.of(line.text.simplified(), {line.face, {}, line.bold}).width() * line.size);
    // Goes from large to small and ends at the first size that fits, so letters shrink no more
    // than they must.
    for (double by = 1; by >= leastSize; by -= step) {
        const QRectF place = places.find(by, width * by);
        if (place.isNull())
            continue;
        letters[title] = place;
        const QRectF inner = withoutInsets(title, place);
        setBox(one.node, place.adjusted(place.left() - inner.left(), place.top() - inner.top(),
                                        place.right() - inner.right(), place.bottom() - inner.bottom()));
        // The line was measured to fit as one. Without wrapping, a small difference in widths
        // can't break it again, and centring keeps it at the middle of its new place.
        pugi::xml_node frame = textBodyOf(one.node).child("a:bodyPr");
        set(frame, "wrap", "none");
        set(frame, "anchor", "ctr");
        if (by < 1)
            scaleLetters(slide, one.node, by);
        // Content below must begin under the moved headline. The top is only ever lowered: with a
        // place ending at 120 it is at least 126 at scale 1. A room whose middle lies higher isn't
        // touched.
        if (room.center().y() > place.bottom())
            room.setTop(std::max(room.top(), place.bottom() + gap * scale));
        return true;
    }
    return false;
}

// Puts numbers and short texts back on one line where they are painted on several. The frame
// stays; only the area of the letters and the wrapping change.
bool Drawing::joinBrokenLines()
{
    constexpr double oneLine = 1.8, fittedLine = 1.6, digit = 0.56; // by the size of its letters
    constexpr double mostWidened = 1.15;
    Measure measure;
    bool changes = false;
    for (int shape = 0; shape < content.shapes.size(); ++shape) {
        const SlideShape& one = at(shape);
        const QString text = one.text().trimmed();
        const Inheritance inherited(slide, one.node);
        // A numeral without blanks has no place to break, so more than one line is wrong whatever
        // the frame's height.
        const bool isNumber = isNumeral(text) && text.size() > 1 && !text.contains(' ');
        // A frame without room for a second line was made for one; another face has broken it. Those of headlines come
        // from the layout, whatever stands in them.
        const bool isFitted = textBodyOf(one.node).child("a:bodyPr").child("a:spAutoFit");
        const bool wasOneLine = (isFitted || one.placeholder != "title") && one.group < 0 &&
                                withoutInsets(shape, boxes[shape]).height() < fittedLine * one.size();
        // The height of the letters shows the break: at a size of 20 it needs 36 or more, which
        // one line of 24 doesn't reach.
        if (one.kind != Kind::Text || one.lines.size() != 1 || one.isHidden || !(isNumber || wasOneLine) ||
            letters[shape].height() < oneLine * one.size() || order.harmed.contains(idOf(one.node)) ||
            !QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value()))
            continue;
        // A reference into the drawing, so the steps below change it at once; its former value is
        // copied before.
        QRectF& line = letters[shape];
        const SlideLine& words = one.lines.first();
        const QVector<double> ends = endsOfWholeLines(order.users.lines.value(idOf(one.node)));
        const double measured = measure.of(text, {words.face, {}, words.bold}).width() * one.size();
        const bool hasBlanks = !ends.isEmpty() && text.contains(' '); // torn words have no blank between lines
        // Numbers are estimated by digits: "2024" at 40 takes 4 * 0.56 * 40 = 89.6. Where the
        // breaks fall at blanks, the painted lines give a second estimate, and the larger one
        // counts.
        const double wide = isNumber    ? digit * text.size() * one.size()
                            : hasBlanks ? std::max(measured, ends.last() - line.left())
                                        : measured;
        const QRectF picture = pictureAbove(*this, shape); // beyond which its caption would jut out
        // A painted box can't be exceeded without the words leaving it; a bare frame of 200 may be
        // exceeded up to 230.
        const double most = (one.isPainted ? 1 : mostWidened) * boxes[shape].width();
        if (!isNumber && wide > (picture.isNull() ? most : std::min(most, withoutInsets(shape, picture).width())))
            continue;
        // Numbers grow to both sides, whatever their alignment says.
        const QString align = isNumber ? "ctr" : inherited.ofParagraph(words.paragraph, "algn").as_string("l");
        const QRectF former = line;
        line = centredIn(line, {std::max(line.width(), wide), line.height()});
        if (align != "ctr")
            line.moveLeft(align == "r" ? former.right() - line.width() : former.left());
        // The top stays and the lines below it are given up.
        line.setHeight(1.2 * one.size());
        set(textBodyOf(one.node).child("a:bodyPr"), "wrap", "none");
        changes = true;
    }
    return changes;
}

// Widens frames in which a word was broken between two lines, just enough to hold it, if nothing
// stands in the way.
bool Drawing::widenTornTexts()
{
    constexpr double most = 1.25, spare = 1.02;
    constexpr double margin = 0.03; // of the page's width
    constexpr double hardly = 1.06; // in groups, whose members stay where they are
    bool changes = false;
    for (int shape = 0; shape < content.shapes.size(); ++shape) {
        const SlideShape& one = at(shape);
        const QVector<PaintedLine> lines = order.users.lines.value(idOf(one.node));
        const QRectF frame = boxes[shape], inner = withoutInsets(shape, frame);
        double needed = 0;
        int torn = 0;
        for (int line = 1; line < lines.size(); ++line)
            if (isTorn(lines, line)) {
                // The two pieces were painted on lines of their own and must fit on one: 90 and 30
                // need 122.4 with the spare. The widest such pair decides.
                needed = std::max(needed, spare * (lines[line - 1].box.width() + lines[line].box.width()));
                ++torn;
            }
        const double by = needed - inner.width();
        // In a group the frame stays, and the word may reach over it slightly. Wrapping can go
        // only if each surplus line comes from a torn word; a line that ended at a blank would
        // otherwise run on past the frame.
        if (by > 0 && needed < hardly * inner.width() && one.group >= 0 && !one.isPainted && one.rotation == 0 &&
            lines.size() - torn == one.lines.size() && !order.harmed.contains(idOf(one.node))) {
            set(textBodyOf(one.node).child("a:bodyPr"), "wrap", "none");
            changes = true;
            continue;
        }
        if (by <= 0 || needed > most * inner.width() || !isPlainText(shape) || order.harmed.contains(idOf(one.node)) ||
            qstrcmp(Inheritance(slide, one.node).ofFrame("wrap").value(), "none") == 0) // joined already
            continue;
        const QString align =
            Inheritance(slide, one.node).ofParagraph(one.lines.first().paragraph, "algn").as_string("l");
        // The side that the lines are aligned to stays in place, and centred text grows by half at
        // each side.
        const double left = align == "r" ? by : align == "ctr" ? by / 2 : 0;
        const QRectF wide = frame.adjusted(-left, 0, by - left, 0);
        const QRectF words = letters[shape].adjusted(-left, 0, by - left, 0);
        // A shape that met the words before doesn't count, as widening makes nothing new of it.
        // One that holds over 0.8 of them is their ground, and must go on holding them.
        const auto isInWay = [&](int other) { // or its ground, which the words would leave
            constexpr double mostly = 0.8;
            const QRectF box = shownBox(other);
            if (other == shape || !isSeen(other) || shareIn(page, box) > mostly)
                return false;
            return shareIn(letters[shape], box) > mostly ? !holds(withinForm(other), words)
                                                         : box.intersects(words) && !box.intersects(letters[shape]);
        };
        // Neighbours with the same top and width, within a point, would no longer look alike if
        // one were widened.
        const bool isInRow = std::any_of(body.begin(), body.end(), [&](int other) { // of frames that are made alike
            return other != shape && at(other).hasText() && std::abs(at(other).box.top() - one.box.top()) < 1 &&
                   std::abs(at(other).box.width() - one.box.width()) < 1;
        });
        bool isFree = !isInRow && wide.left() > margin * page.width() && wide.right() < (1 - margin) * page.width();
        for (int other = 0; other < content.shapes.size(); ++other)
            isFree &= !isInWay(other);
        if (!isFree)
            continue;
        // Each mended word saves a line: five lines of 100 in all with one torn become four of 80.
        // A torn word takes two lines, so the divisor can't be zero here.
        const double height = letters[shape].height() * (lines.size() - torn) / lines.size();
        const QString anchor = Inheritance(slide, one.node).ofFrame("anchor").as_string("t");
        // The saved height is freed where the text isn't anchored: of 20 points, text at the
        // bottom begins 20 lower, centred text 10, and text at the top stays.
        const double above = (letters[shape].height() - height) * (anchor == "b" ? 1 : anchor == "ctr" ? 0.5 : 0);
        letters[shape] = {words.left(), words.top() + above, words.width(), height};
        boxes[shape] = wide;
        setBox(one.node, wide);
        changes = true;
    }
    return changes;
}

// Heightens painted rectangles over whose upper or lower edge their words run, so that the box
// holds them again. The words don't move, and the change is kept in boxes only.
bool Drawing::holdWords()
{
    constexpr double over = 0.15, air = 0.25; // of their size
    bool changes = false;
    for (const int shape : qAsConst(body)) {
        const SlideShape& one = at(shape);
        const QString form = one.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        const QRectF &box = boxes[shape], &words = letters[shape];
        if (one.kind != Kind::Text || !one.hasText() || !one.isPainted || one.isHidden || one.group >= 0 ||
            one.rotation != 0 || !(form == "rect" || form == "roundRect") || order.harmed.contains(idOf(one.node)) ||
            std::max(box.top() - words.top(), words.bottom() - box.bottom()) < over * one.size())
            continue;
        // At a size of 20, a box from 100 to 140 with words from 98 to 146 becomes 93 to 151. A
        // side that has enough air already stays where it is.
        const double top = std::min(box.top(), words.top() - air * one.size());
        const double bottom = std::max(box.bottom(), words.bottom() + air * one.size());
        const QRectF high(box.left(), top, box.width(), bottom - top);
        // Painted shapes of the same size block the change wherever they stand, as they would no
        // longer match. Otherwise only what the added height newly touches counts, or text of
        // which it would cover more than before.
        const auto isInWay = [&](int other) {
            const QRectF there = shownBox(other);
            const bool isTwin = at(other).isPainted && at(other).box.size() == one.box.size();
            const bool cutsWords = // which its edge would run through
                at(other).hasText() && (letters[other] & high).height() > (letters[other] & box).height();
            return other != shape && isSeen(other) &&
                   (isTwin || cutsWords || (there.intersects(high) && !there.intersects(box)));
        };
        bool isFree = page.contains(high);
        for (int other = 0; other < content.shapes.size(); ++other)
            isFree &= !isInWay(other);
        if (!isFree)
            continue;
        boxes[shape] = high;
        changes = true;
    }
    return changes;
}
