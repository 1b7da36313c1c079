/*
 * Adds accent lines, drawn as filled boxes without an outline, to a slide: under the title, beside
 * headings, or at the largest or longest text. The four methods that choose a place return true
 * once something is drawn, and false with the slide untouched when alignment, neighbours or ground
 * do not suit. They start from the boxes in letters and multiply sizes in points by scale. A place
 * passes either through addLine, which asks isFreeFor before drawLine, or through tests of the
 * method's own, which then calls drawLine directly.
 */
#include "service/composing/tidying/drawing.h"

#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

// Nothing for lines that stand as columns.
static QString alignmentOf(const SlideFile& slide, const SlideShape& text)
{
    const Inheritance inherited(slide, text.node);
    const bool isLevel = QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value());
    // The paragraph of the first line decides for the whole text, so the text must have one.
    // Callers take the empty result as a refusal, while an alignment that is set nowhere counts as
    // "l".
    return isLevel ? inherited.ofParagraph(text.lines.first().paragraph, "algn").as_string("l") : QString();
}

// Call it only when there is a title with at least one part. The line starts at the left of the
// words and is then moved for "ctr" and "r"; other alignments keep the left.
bool Drawing::underlineTitle()
{
    constexpr double length = 64; // points, on a slide of the usual size
    constexpr double width = 4;
    constexpr double gap = 8;
    const int title = order.drawing.title.first().parts.first().shape;
    if (at(title).group >= 0 || at(title).rotation != 0 || hasPanel(title))
        return false;
    const QString align = alignmentOf(slide, at(title));
    const bool isMovedByBlanks = at(title).text().contains("   "); // nobody knows where its letters begin
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(at(title).node), "a:r");
    const bool isUnderlined = std::any_of(runs.begin(), runs.end(), [&](const pugi::xml_node& run) {
        return !QStringList{"", "none"}.contains(Inheritance(slide, at(title).node).ofRun(run, "u").value());
    });
    if (align.isEmpty() || isMovedByBlanks || isUnderlined)
        return false;
    const QRectF& words = letters[title];
    QRectF line(words.left(), words.bottom() + gap * scale, length * scale, width * scale);
    if (align == "ctr")
        line.moveLeft(words.center().x() - line.width() / 2);
    else if (align == "r")
        line.moveRight(words.right());
    // A rule of the page's own takes precedence: the line is centred on its height and drawn
    // without isFreeFor, which could refuse the place because of that very rule.
    if (const std::optional<double> rule = middleOfRule(line)) {
        line.moveTop(*rule - line.height() / 2);
        drawLine(line, title, order.inks.groundOf(line));
        return true;
    }
    return addLine(line, title);
}

// Of a fine one of the page's own, right below where this line would be: that gets a strong part instead.
std::optional<double> Drawing::middleOfRule(const QRectF& line) const
{
    constexpr double farthest = 30, thickest = 6; // points
    constexpr double visible = 1.15;              // contrast
    // The search starts at the top of the planned line and reaches 30 points past its bottom, over
    // the line's width only.
    const QRectF below = line.adjusted(0, 0, 0, farthest * scale);
    const QColor ground = order.inks.groundOf(below);
    const QTransform toPage = transformBetween(bare.rect(), page);
    const QRect pixels = toPage.inverted().mapRect(below).toAlignedRect() & bare.rect();
    double weight = 0, middle = 0, thick = 0;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y) {
        // The pixel most like the ground speaks for its row, so a row counts only if it differs
        // from the ground over the whole width. Letters or short strokes leave a gap and drop out.
        double least = 100;
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            least = std::min(least, contrast(bare.pixelColor(x, y), ground));
        if (least < visible)
            continue;
        // Rows weigh by their contrast, so soft edges pull the middle less. Rows 10 and 11 with
        // contrasts 3 and 2 give (2 * 10.5 + 1 * 11.5) / 3, about 10.83; the 0.5 is for the centre
        // of a pixel.
        weight += least - 1;
        middle += (least - 1) * (y + 0.5);
        thick += toPage.m22();
    }
    // The thickness is the sum of all rows that counted, in page units, so a band or the edge of a
    // large area is not taken for a fine rule.
    if (weight <= 0 || thick > thickest * scale)
        return {};
    return toPage.map(QPointF(0, middle / weight)).y();
}

// Of the template or the user: a second line would only double it.
bool Drawing::hasRuleBelow(const QRectF& words) const
{
    constexpr double farthest = 40; // points
    const QRectF below(words.left(), words.bottom(), words.width(), farthest * scale);
    // Either sign is enough: ground that is not even within 40 points below the words, or a
    // visible shape of the head that reaches in there.
    return !isEvenIn(below, order.inks.groundOf(below)) ||
           std::any_of(order.drawing.head.begin(), order.drawing.head.end(),
                       [&](int shape) { return isSeen(shape) && shownBox(shape).intersects(below); });
}

// Where no text is a headline, and what lies below it belongs to the drawing.
bool Drawing::markLargest()
{
    constexpr double visible = 1.5, alike = 1.1;                  // contrast
    constexpr double width = 5, gap = 10, length = 64, clear = 5; // points
    constexpr double larger = 1.3;                                // than all others
    // Pairs compare by size first, and the length of the text only breaks a tie.
    const auto weightOf = [&](int shape) { return std::pair(at(shape).size(), at(shape).text().size()); };
    int largest = -1;
    for (const int shape : qAsConst(body))
        if (const SlideShape& one = at(shape);
            one.kind == Kind::Text && one.hasText() && !one.isHidden && one.group < 0 && one.rotation == 0 &&
            contrast(one.lines.first().ink, order.inks.groundOf(letters[shape])) > visible &&
            (largest < 0 || weightOf(shape) > weightOf(largest)))
            largest = shape;
    const QImage& painted = order.users.picture;
    const QString align = largest < 0 ? QString() : alignmentOf(slide, at(largest));
    if (painted.isNull() || align.isEmpty() || align == "r")
        return false;
    // With a largest size of 40, another text of 32 is a rival, as 1.3 * 32 is 41.6, but one of 30
    // is not. Two signs never rival each other, as they may be letters of one title.
    const bool isOneOfSome = std::any_of(body.begin(), body.end(), [&](int other) {
        return at(other).hasText() && !(isSign(at(other).text()) && isSign(at(largest).text())) && other != largest &&
               larger * at(other).size() > at(largest).size();
    });
    if (isOneOfSome && !standsAbove(largest))
        return false; // such as a caption
    QRectF words = letters[largest];
    // The box grows as letters join, so each one is measured against those already taken in, not
    // against the first letter alone.
    for (const int shape : qAsConst(body)) // some titles have a text for each letter
        if (isSign(at(largest).text()) && isSign(at(shape).text()) && weightOf(shape) == weightOf(largest) &&
            gapBetween(letters[shape], words) < words.height())
            words |= letters[shape];
    // At scale 1, words that start at 100 get a bar from 85 to 90, as tall as they are. Other
    // alignments get a short line centred below.
    const QRectF line = align == "l"
                            ? QRectF(words.left() - (gap + width) * scale, words.top(), width * scale, words.height())
                            : QRectF(words.center().x() - length * scale / 2, words.bottom() + gap * scale,
                                     length * scale, width * scale);
    const QRect pixels = transformBetween(page, painted.rect()).mapRect(grown(line, clear * scale)).toAlignedRect();
    // Must come before the pixels are read, since those outside the picture have no colour to
    // compare.
    if (!painted.rect().contains(pixels))
        return false;
    // The centre pixel stands for the ground, and one pixel that differs from it in the line or
    // its 5-point margin ends the attempt. This test on the user's picture replaces isFreeFor
    // here.
    const QColor ground = painted.pixelColor(pixels.center());
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            if (contrast(painted.pixelColor(x, y), ground) > alike)
                return false;
    drawLine(line, largest, ground);
    return true;
}

// Templates also fill titles with the colour of their ground.
bool Drawing::hasPanel(int title) const
{
    constexpr double alike = 1.08; // contrast
    const pugi::xml_node node = shownForm(at(title).node);
    const Theme& theme = order.inks.theme();
    const QColor outline = theme.fillIn(node.child("p:spPr").child("a:ln")), fill = theme.fillOf(node);
    // The outline reference of the style decides only where the shape yields no valid outline
    // colour of its own; a fully transparent colour counts as no outline.
    const bool hasOutline =
        outline.isValid() ? outline.alpha() > 0 : node.child("p:style").child("a:lnRef").attribute("idx").as_int() > 0;
    const QRectF& box = boxes[title];
    // The ground is taken from a strip 2 to 6 points under the box, clear of the fill it is
    // compared with.
    const QRectF below(box.left(), box.bottom() + 2 * scale, box.width(), 4 * scale);
    return at(title).isPainted &&
           (hasOutline || (fill.isValid() && fill.alpha() > 0 && contrast(fill, order.inks.groundOf(below)) > alike));
}

// Of a heading that is the first line of its text; empty for all others.
QRectF Drawing::firstLineOf(const Heading& heading) const
{
    constexpr double usual = 1.25; // of the size
    const SlideShape& one = at(heading.shape);
    const SlideLine& line = one.lines.first();
    const double size = line.size * growth * raised[heading.shape];
    if (one.lines.size() == 1) {
        const QRectF words = lineOfWords(heading.shape);
        // Words of 1.5 sizes or more in height have wrapped: at size 20, a box 24 high passes and
        // one 48 high does not.
        return words.height() < 1.5 * size ? words : QRectF();
    }
    Measure measure;
    const double width = measure.of(line.text, {line.face, {}, true}).width() * size;
    const QRectF& text = letters[heading.shape];
    // The heading must have the first paragraph to itself and fit into the width of the text;
    // otherwise the computed box would not match what is shown.
    if (line.paragraph != heading.paragraph || one.lines[1].paragraph == heading.paragraph || width > text.width() ||
        alignmentOf(slide, one) != "l")
        return {};
    // Line spacing beyond single is taken to lie above the first line: spacing 1.5 at size 20
    // moves the box down by 0.5 * 1.25 * 20 = 12.5. Tighter spacing moves nothing.
    const double above = std::max(0.0, Inheritance(slide, one.node).spacingOf(line.paragraph) - 1) * usual * size;
    return {text.left(), text.top() + above, width, usual * size};
}

bool Drawing::markHeadings()
{
    constexpr int most = 3;
    constexpr double width = 5; // points
    constexpr double gap = 8;
    constexpr double before = 24; // signs and numbers that stand there mark a heading already
    const double farthest = shownArea().left() + 0.05 * page.width(); // those of columns have none
    QVector<QRectF> lines, strips;
    // Places are only gathered here, and one unsuitable heading ends it all, so headings are never
    // marked in part. It also keeps lines[i] and coloured[i] in step.
    for (const Heading& heading : qAsConst(coloured)) {
        const SlideShape& one = at(heading.shape);
        const QRectF words = firstLineOf(heading);
        const QRectF line(words.left() - (gap + width) * scale, words.top(), width * scale, words.height());
        const double spare = 0.2 * words.height(); // above and below its letters
        if (words.isEmpty() || one.group >= 0 || one.rotation != 0 || words.left() > farthest ||
            !isFreeFor(line.adjusted(-before * scale, spare, 0, -spare), heading.shape, 1))
            return false;
        lines += line;
        const QRectF strip(line.topLeft(), QPointF(words.right() + 2 * gap * scale, words.bottom()));
        const bool meetsPicture = std::any_of(body.begin(), body.end(), [&](int other) {
            return at(other).kind == Kind::Picture && shownBox(other).intersects(strip);
        });
        if (!meetsPicture && isFreeFor(strip.adjusted(0, spare, 0, -spare), heading.shape, 0))
            strips += strip;
    }
    if (lines.size() > most)
        return false;
    for (int i = 0; i < lines.size(); ++i) {
        // Cards come for all headings or for none. Equal counts also mean that strips[i] belongs
        // to the same heading as lines[i].
        if (strips.size() == lines.size())
            addBelow("Card", strips[i], tint(order.inks.groundOf(strips[i])));
        drawLine(lines[i], coloured[i].shape, order.inks.groundOf(lines[i]));
    }
    return !lines.isEmpty();
}

bool Drawing::markText()
{
    constexpr double width = 4; // points
    constexpr double gap = 12;
    constexpr int fewest = 24; // in Latin letters
    int longest = -1;
    for (const int shape : qAsConst(body))
        if (const SlideShape& one = at(shape); one.hasText() && one.group < 0 && !one.isPainted && one.rotation == 0 &&
                                               one.lines.first().mark == Mark::None)
            longest = longest < 0 || widthOf(one.text()) > widthOf(at(longest).text()) ? shape : longest;
    // The height must come near two lines: at size 18 without growth, at least 34.2.
    if (longest < 0 || widthOf(at(longest).text()) < fewest ||
        letters[longest].height() < 1.9 * at(longest).size() * growth)
        return false;
    // A text within one point of the same size and more than half as long makes this one of
    // several, and marking one of them would look arbitrary.
    const bool isOneOfSome = std::any_of(body.begin(), body.end(), [&](int other) {
        return other != longest && !at(other).isPainted && std::abs(at(other).size() - at(longest).size()) < 1 &&
               2 * widthOf(at(other).text()) > widthOf(at(longest).text());
    });
    const QRectF& words = letters[longest];
    const QString align = alignmentOf(slide, at(longest));
    const double left = align == "r" ? words.right() + gap * scale : words.left() - (gap + width) * scale;
    // addLine stands last, so nothing is drawn unless the other conditions hold.
    return !isOneOfSome && !align.isEmpty() && align != "ctr" &&
           addLine({left, words.top(), width * scale, words.height()}, longest);
}

bool Drawing::isFreeFor(const QRectF& line, int owner, double clear) const
{
    const QRectF room = grown(line, clear * scale);
    // Shapes that cover the whole page count as background. The others grow by 0.1 because QRectF
    // finds no intersection with a box of no width or height, such as that of a straight line.
    for (int shape = 0; shape < content.shapes.size(); ++shape)
        if (shape != owner && !at(shape).isHidden && !shownBox(shape).contains(page) &&
            grown(shownBox(shape), 0.1).intersects(room))
            return false;
    return page.contains(room) && isEvenIn(line, order.inks.groundOf(line));
}

// Above its owner, which can have a fill like the ground.
void Drawing::drawLine(const QRectF& line, int owner, const QColor& ground)
{
    const QString ink = order.inks.accentOn(ground, headlineInk());
    const pugi::xml_node made =
        addBelow("Line", line, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill><a:ln><a:noFill/></a:ln>");
    // Later siblings are painted on top. The owner must be a direct child of the shape tree, or
    // pugixml moves nothing, which is why callers turn down grouped shapes.
    slide.shapeTree().insert_move_after(made, at(owner).node);
}

bool Drawing::addLine(const QRectF& line, int owner)
{
    if (!isFreeFor(line, owner))
        return false;
    drawLine(line, owner, order.inks.groundOf(line));
    return true;
}
