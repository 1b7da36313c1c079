/*
 * Compares how a slide was laid out before and after it was rearranged, and finds what the new
 * arrangement spoils. harmedTexts wraps both layouts in a Look, which finds shapes and painted
 * lines by id and turns overlaps into numbers. The new number has to exceed the former one by a
 * margin, so that what was crowded before isn't blamed on the change. Line breaks are judged from
 * the painted lines, and the page's own art from the pixels of the bare page. bringsToLight stands
 * apart: it compares the two painted pictures directly.
 */
#include "service/composing/changes/harm.h"

#include "service/composing/changes/strokes.h"
#include "service/composing/tidying/forms.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/package/theme.h"
#include "service/reading/reading.h"
#include "service/reading/slidecontent.h"
#include "service/reading/texts/points.h"

#include <QLineF>
#include <QRegularExpression>

#include <array>

using Kind = SlideShape::Kind;

namespace
{

// A line's box has room above and below its letters.
QRectF lettersOf(const PaintedLine& line)
{
    constexpr double air = 0.15; // of its height
    // A box from 100 to 140 leaves letters from 106 to 134. Depths below are measured against
    // these 28, not against the 40 of the box.
    return line.box.adjusted(0, air * line.box.height(), 0, -air * line.box.height());
}

// Where a connector looks as if it underlined them.
QRectF withAirBelow(const PaintedLine& line)
{
    constexpr double air = 0.15; // of its height
    // For a box from 100 to 140 this reaches from 106 to 146, a little below the box itself.
    return lettersOf(line).adjusted(0, 0, 0, 2 * air * line.box.height());
}

// How far one lies in another, against its height.
double depthIn(const QRectF& letters, const QRectF& box)
{
    const QRectF shared = letters & box;
    // The lesser side of the overlap counts: letters 200 wide and 20 high that share a strip of
    // 200 by 5 give 0.25. It can't exceed 1, and empty letters give 0 instead of a division by
    // zero.
    return letters.isEmpty() ? 0 : std::min(shared.width(), shared.height()) / letters.height();
}

// How far letters run over a box's edge. It is the lesser of how deep they are in it and how far
// they stick out, so letters wholly inside and letters wholly outside both give 0. Letters 100 by
// 20 that stick out by 5 at the right give 0.25.
double crossingOf(const QRectF& letters, const QRectF& box)
{
    const double outside = std::max({box.left() - letters.left(), letters.right() - box.right(),
                                     box.top() - letters.top(), letters.bottom() - box.bottom(), 0.0});
    return std::min(depthIn(letters, box), outside / std::max(1.0, letters.height()));
}

// What such letters can reach of a circle: its corners are empty.
QRectF withoutCorners(const QRectF& circle, const QRectF& letters)
{
    const QPointF middle = circle.center();
    // Takes the point of the letters that is nearest to the middle, and how wide the circle still
    // is there. If they begin 30 above the middle and the radius is 50, away is 0.6 and the share
    // 0.8. Letters that span the middle get 1, those beyond the circle 0.
    const auto reached = [](double from, double to, double middle, double radius) { // share of the other radius
        const double away = (std::clamp(middle, from, to) - middle) / std::max(1.0, radius);
        return std::sqrt(std::max(0.0, 1 - away * away));
    };
    const double wide = reached(letters.top(), letters.bottom(), middle.y(), circle.height() / 2);
    const double high = reached(letters.left(), letters.right(), middle.x(), circle.width() / 2);
    return centredIn(circle, {circle.width() * wide, circle.height() * high});
}

// A shape without a preset form reads as an empty string, so a list that has "" in it accepts such
// shapes too; hidesMore relies on this.
bool hasForm(const pugi::xml_node& shape, const QStringList& forms)
{
    return forms.contains(shape.child("p:spPr").child("a:prstGeom").attribute("prst").value());
}

// A line's, with its corners; curved ones have none.
QPolygonF wayOf(const SlideShape& line, const pugi::xml_node& node)
{
    const pugi::xml_node form = node.child("p:spPr").child("a:prstGeom"), frame = node.child("p:spPr").child("a:xfrm");
    // The way is first laid in a square with sides of 1, from its top left to its bottom right
    // corner. Size, flips and rotation come at the end, so that the bends needn't know about them.
    QVector<QPointF> way{{0, 0}, {1, 1}};
    if (hasForm(node, {"bentConnector2"})) {
        way.insert(1, {1, 0});
    } else if (hasForm(node, {"bentConnector3"})) {
        // The formula is a word and a number in 100000ths of the width: "val 25000" puts the turn
        // at 0.25. Without one it is in the middle.
        const QString turn = form.child("a:avLst").child("a:gd").attribute("fmla").as_string("val 50000");
        const double at = turn.section(' ', 1).toDouble() / 100000;
        way = {{0, 0}, {at, 0}, {at, 1}, {1, 1}};
    } else if (!hasForm(node, {"line", "straightConnector1"})) {
        // An empty way has no parts, so lengthIn finds nothing on it.
        return {};
    }
    const QPointF middle = line.box.center();
    const double wide = (frame.attribute("flipH").as_bool() ? -1 : 1) * line.box.width();
    const double high = (frame.attribute("flipV").as_bool() ? -1 : 1) * line.box.height();
    // The leftmost transform acts first: the square is centred on the origin, sized and flipped,
    // turned, and only then moved to its place. Turning before flipping would give another line.
    // With flipH, a line in a box of 200 by 100 around (300, 200) starts at (400, 150), the top
    // right corner.
    const QTransform place = QTransform::fromTranslate(-0.5, -0.5) * QTransform::fromScale(wide, high) *
                             QTransform().rotate(line.rotation) * QTransform::fromTranslate(middle.x(), middle.y());
    return place.map(QPolygonF(way));
}

// How long a part of the line lies in the letters, against their height.
double lengthIn(const QRectF& letters, const QPolygonF& way)
{
    // Each part is sampled at 101 points, and each point inside stands for a hundredth of its
    // length. On a part 200 long, 30 points inside make 60, or 3 heights of letters that are 20
    // high. The result has no upper limit; callers cap it.
    constexpr int steps = 100;
    double length = 0;
    for (int corner = 1; corner < way.size(); ++corner) {
        const QLineF part(way[corner - 1], way[corner]);
        int inside = 0;
        for (int step = 0; step <= steps; ++step)
            inside += letters.contains(part.pointAt(double(step) / steps));
        length += inside * part.length() / steps;
    }
    return length / std::max(1.0, letters.height());
}

// One laid-out slide, asked by shape id. It keeps a reference to the slide and pointers into its
// list of shapes, so the slide must outlive it and the list mustn't change meanwhile. The pointers
// also tell the stacking order: a shape later in the list has the higher address and lies above.
class Look
{
public:
    // Both slides are given the same width, so that what is measured on the samples can be
    // compared. A width of 0 leaves the sample null.
    Look(const LaidOutSlide& slide, int width) // of the pictures that are compared
        : m_slide(slide)
        , m_sample(width > 0 ? slide.painted.picture.scaledToWidth(width, Qt::SmoothTransformation) : QImage())
    {
        // Hidden marks are left out, so a lookup by their id gives null, as for an id that doesn't
        // exist.
        for (int i = 0; i < slide.content.shapes.size(); ++i)
            if (!slide.content.isHiddenMark(i))
                m_shapes.insert(slide.content.shapes[i].id, &slide.content.shapes[i]);
    }

    const QHash<int, const SlideShape*>& shapes() const { return m_shapes; }
    QVector<PaintedLine> linesOf(int text) const { return m_slide.painted.lines.value(text); }

    // One box around all lines, so it also covers the empty space beside a short last line. A text
    // without lines gives a null rectangle, which lies in no box.
    QRectF wordsOf(int text) const
    {
        QRectF all;
        for (const PaintedLine& line : linesOf(text))
            all |= lettersOf(line);
        return all;
    }

    // By how much its lines, together, touch what they shouldn't. The former slide's own nodes may be gone.
    double touched(int text, int other, const pugi::xml_node& node) const
    {
        // The sum is in heights of a line and grows with the number of lines that touch. The form
        // is read from the node that is passed in, while the boxes are this slide's own.
        constexpr double across = 0.5; // an edge; further is no worse
        const SlideShape* shape = m_shapes.value(other);
        double sum = 0;
        // A turned shape's box doesn't say where the shape is, so only lines may be turned: wayOf
        // follows their rotation.
        if (!shape || shape->isHidden || shape->kind == Kind::Group ||
            (std::abs(shape->rotation) > 1 && shape->kind != Kind::Line))
            return 0;
        const QPolygonF way = shape->kind == Kind::Line ? wayOf(*shape, node) : QPolygonF();
        if (shape->kind == Kind::Line) // also where its lines leave a corner free
            sum += std::min(1.0, lengthIn(wordsOf(text), way));
        // Words on words count whatever kind the other shape is. Beyond that, pictures, charts and
        // the like count by depth, but a painted panel only where its edge runs through the
        // letters, since words may well stand inside it. A connector with bends also counts a
        // little below the letters.
        for (const PaintedLine& line : linesOf(text)) {
            const QRectF letters = lettersOf(line);
            for (const PaintedLine& there : linesOf(other))
                sum += depthIn(letters, lettersOf(there));
            if (shape->kind == Kind::Line)
                sum += std::min(1.0, lengthIn(way.size() > 2 ? withAirBelow(line) : letters, way));
            else if (shape->kind != Kind::Text)
                sum += depthIn(letters, shape->box);
            else if (shape->isPainted && hasForm(node, {"rect", "roundRect"}))
                sum += crossingOf(letters, shape->box);
            else if (shape->isPainted && hasForm(node, {"ellipse", "flowChartConnector"}))
                sum += std::min(across, crossingOf(letters, withoutCorners(shape->box, letters)));
        }
        return sum;
    }

    // By what the words stand on, such as the lines of a grid behind bars; without a shape, the page itself.
    bool isHiddenBelow(int text, int shape = -1) const
    {
        // A card must lie above the other shape and no higher than the text's own, which may
        // itself be the card if it is filled. Without a shape, other is null and comes before
        // every card, so anything opaque up to the text hides the page.
        const SlideShape *own = m_shapes.value(text), *other = m_shapes.value(shape);
        const QRectF words = wordsOf(text);
        return std::any_of(m_shapes.begin(), m_shapes.end(), [&](const SlideShape* card) {
            return card->isOpaque && card->kind == Kind::Text && !card->isHidden && std::abs(card->rotation) < 1 &&
                   other < card && card <= own && card->box.contains(words);
        });
    }

    // With lines of its own, such as a chart's curves, and no card between.
    bool isOnFigure(int text) const
    {
        const QRectF words = wordsOf(text);
        // Here a solid fill in the node is enough for a card. That reads the node, so this is
        // asked of the new slide only, as the former one's nodes may be gone.
        const auto isCovered = [&](const SlideShape* figure) {
            return std::any_of(m_shapes.begin(), m_shapes.end(), [&](const SlideShape* card) {
                return card->node.child("p:spPr").child("a:solidFill") && !card->isHidden && figure < card &&
                       card->box.contains(words);
            });
        };
        return std::any_of(m_shapes.begin(), m_shapes.end(), [&](const SlideShape* other) {
            const bool isFigure =
                other->kind == Kind::Chart || other->kind == Kind::Picture || other->kind == Kind::Other;
            return isFigure && !other->isHidden && other->box.intersects(words) && !isCovered(other);
        });
    }

    // Such as a ring's segment, whose box says little about where it is.
    bool isOnFreeForm(int text) const
    {
        // Forms that touched can measure by their boxes are excluded here. For the others
        // leavesForm looks at the painted ground instead.
        const QRectF words = wordsOf(text);
        return std::any_of(m_shapes.begin(), m_shapes.end(), [&](const SlideShape* form) {
            return form->kind == Kind::Text && form->isPainted && !form->hasText() && !form->isHidden &&
                   form->box.contains(words) &&
                   !hasForm(form->node, {"rect", "roundRect", "ellipse", "flowChartConnector"});
        });
    }

    double outsideAt(int text) const { return outsideOfGround(wordsOf(text), m_sample, m_slide.content.size); }

    int strokesAt(int text) const { return strokesAcross(linesOf(text), m_sample, m_slide.content.size); }

    // A filled box on what lies behind it: lines against their height, else the share that nobody sees any more.
    double hidden(int other, int box) const
    {
        const SlideShape *below = m_shapes.value(other), *above = m_shapes.value(box);
        // Only what lies lower in the stack can be hidden, so a shape never hides itself.
        if (!below || !above || below->isHidden || below->kind == Kind::Group || !(below < above))
            return 0;
        double sum = below->kind == Kind::Picture ? shareIn(below->box, above->box) : 0;
        for (const PaintedLine& line : linesOf(other))
            sum += depthIn(lettersOf(line), above->box);
        return sum;
    }

    // The page's own art and words, in pixels.
    double hiddenArt(int box, const QImage& bare) const
    {
        // The share of art times the area in pixels gives about the number of pixels with art: 200
        // by 100 pixels with a share of 0.05 make 1000. What hangs over the page's edge isn't
        // counted. The box must be a known id.
        const QRectF page({}, m_slide.content.size), area = m_shapes[box]->box & page;
        return artIn(area, page, bare) * areaOf(transformBetween(page, bare.rect()).mapRect(area));
    }

    double artBelow(int text, const QImage& bare, int step = 24) const
    {
        double art = 0, all = 0;
        if (isHiddenBelow(text))
            return 0;
        // The mean over the lines, weighted by area, so that a short last line doesn't count as
        // much as a full one. Areas of 3000 with 0.1 and 1000 with 0.02 give 0.08.
        for (const PaintedLine& line : linesOf(text)) {
            const QRectF letters = lettersOf(line);
            art += areaOf(letters) * artIn(letters, {{}, m_slide.content.size}, bare, step);
            all += areaOf(letters);
        }
        return art / std::max(1.0, all);
    }

    // It stood on one even piece of the page, such as a cloud, and runs out of that, however faint the outline is.
    bool crossesOutlines(int text, const Look& former, const QImage& bare, double grain) const
    {
        constexpr double nearlyNone = 0.03;          // of what is below the letters
        constexpr int seen = 10;                     // of 255: fainter ones don't disturb anybody
        constexpr double most = 0.5, ofLines = 0.25; // of a line's height; a few of many lines may touch one
        // Turns the area of faint art below the words into a length of outline, in heights of the
        // tallest line. With one pixel to a unit of the page, an area of 4000 and a share of 0.02
        // give 80, which is an outline 40 long and 2 pixels wide, or 2 heights of a line that is
        // 20 high.
        const auto lengthOn = [&](const Look& look) {
            constexpr double wide = 2; // pixels, as an outline counts
            double area = 0, height = 1;
            for (const PaintedLine& line : look.linesOf(text)) {
                area += areaOf(lettersOf(line));
                height = std::max(height, line.box.height());
            }
            const double pixel = m_slide.content.size.width() / bare.width();
            return look.artBelow(text, bare, faintOutline) * area / (wide * pixel * height);
        };
        return !bare.isNull() && former.artBelow(text, bare, faintOutline) < nearlyNone &&
               artBelow(text, bare, faintOutline) > grain && artBelow(text, bare, seen) > 0 &&
               lengthOn(*this) > lengthOn(former) + std::max(most, ofLines * linesOf(text).size());
    }

    int tornLines(int text) const
    {
        // Begins at the second line: a text's first line has none before it from which a word
        // could run on.
        const QVector<PaintedLine> lines = linesOf(text);
        int torn = 0;
        for (int line = 1; line < lines.size(); ++line)
            torn += isTorn(lines, line);
        return torn;
    }

private:
    const LaidOutSlide& m_slide;
    const QImage m_sample;
    QHash<int, const SlideShape*> m_shapes; // by id
};

} // namespace

double artIn(const QRectF& area, const QRectF& page, const QImage& bare, int step)
{
    constexpr int reach = 2;
    // One channel that differs by more than the step is enough.
    const auto differ = [&](QRgb one, QRgb other) {
        return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                         std::abs(qBlue(one) - qBlue(other))}) > step;
    };
    // The last two columns and rows are given up, because each pixel is compared with those two to
    // the right and two below. Looking two away also finds soft edges: a change of 30 that is
    // spread over two pixels is only 15 from one to the next, but 30 here. An area too small for
    // this gives 0.
    const QRect pixels = (transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect())
                             .adjusted(0, 0, -reach, -reach);
    int art = 0;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            art += differ(bare.pixel(x, y), bare.pixel(x + reach, y)) ||
                   differ(bare.pixel(x, y), bare.pixel(x, y + reach));
    return double(art) / std::max(1, pixels.width() * pixels.height());
}

double grainOf(const QImage& bare)
{
    constexpr int side = 8;
    constexpr double uneven = 1.5; // it isn't the same in all parts
    // The median of 64 parts is used and not the mean, so that a picture or ornament in fewer than
    // half of them doesn't pass for grain. A median of 0.01 gives 0.015.
    std::array<double, side * side> parts;
    const QRectF page = bare.rect();
    const QSizeF size = page.size() / side;
    for (int i = 0; i < side * side; ++i)
        parts[i] = artIn({{i % side * size.width(), i / side * size.height()}, size}, page, bare, faintOutline);
    std::nth_element(parts.begin(), parts.begin() + parts.size() / 2, parts.end());
    return uneven * parts[parts.size() / 2];
}

bool isPatterned(const QImage& bare)
{
    // Since grainOf raises the median by half, this is reached once the median part has faint
    // outlines on more than about 1.3 % of its pixels.
    constexpr double some = 0.02; // of the pixels
    return !bare.isNull() && grainOf(bare) > some;
}

bool endsParagraph(const PaintedLine& line)
{
    // An empty line counts as an end too, so whoever gets false may ask for the line's last sign.
    return line.text.isEmpty() || QString("\r\n\v").contains(line.text.back());
}

bool isTorn(const QVector<PaintedLine>& lines, int line)
{
    constexpr ushort eastAsian = 0x2E80; // there lines end anywhere
    const QString own = lines[line].text.trimmed();
    // A break that somebody typed tears nothing. This also makes sure that the line above and this
    // one have signs to look at below.
    if (line == 0 || endsParagraph(lines[line - 1]) || own.isEmpty())
        return false;
    const auto isLetter = [](QChar one) { return one.isLetterOrNumber() && one.unicode() < eastAsian; };
    const bool isSecond = line == 1 || endsParagraph(lines[line - 2]);
    // The line above isn't trimmed here: "Conver" before "sion" is torn, but "Our " before "plan"
    // ends with a blank and is an ordinary break. A lone punctuation mark counts in any line,
    // another lone sign or a numeral left alone above only at a paragraph's second line.
    return (isLetter(lines[line - 1].text.back()) && isLetter(own.front())) ||
           (own.size() == 1 && own.front().isPunct()) ||
           (isSecond && (own.size() == 1 || isNumeral(lines[line - 1].text.trimmed())));
}

// Lines that were set apart with blanks or tabs, which don't grow as letters do.
static bool losesIndents(const QVector<PaintedLine>& before, const QVector<PaintedLine>& after)
{
    constexpr double most = 1; // of a line's height
    if (before.size() != after.size() || before.isEmpty())
        return false;
    const auto isSetIn = [](const PaintedLine& line) {
        return !line.text.trimmed().isEmpty() && line.text.front().isSpace();
    };
    // Steps between the left edges of neighbouring lines should grow as the letters do. If a step
    // was 40 and lines grow from 12 to 18, 60 is expected; a step still at 40 is off by 20, more
    // than the line's 18, and so the columns no longer fit.
    const double by = after.first().box.height() / std::max(1.0, before.first().box.height());
    for (int line = 1; line < before.size(); ++line) {
        const double was = before[line].box.left() - before[line - 1].box.left();
        const double now = after[line].box.left() - after[line - 1].box.left();
        if ((isSetIn(after[line]) || isSetIn(after[line - 1])) && // else somebody has straightened them
            before[line].text.trimmed() == after[line].text.trimmed() &&
            std::abs(now - by * was) > most * after[line].box.height())
            return true;
    }
    return false;
}

// A word with a hyphen, a unit such as mg/mL or a few signs in brackets, in a label or headline. Longer texts may break
// there.
static bool breaksWhatBelongsTogether(const QVector<PaintedLine>& before, const QVector<PaintedLine>& after)
{
    constexpr int most = 2; // lines
    struct Break {
        QRegularExpression begun, rest;
    };
    // Each pair describes the end of one line and the start of the next. The first finds a hyphen,
    // dash or slash after a word, the second a bracket that is opened above and closed below with
    // at most eight signs on either side.
    static const std::array breaks{
        Break{QRegularExpression("\\S*\\w[-/\u2010\u2013]$"), QRegularExpression("^\\w+")},
        Break{QRegularExpression("[(\uFF08][^)\uFF09]{0,8}$"), QRegularExpression("^[^(\uFF08]{0,8}[)\uFF09]")}};
    if (before.size() > most)
        return false;
    // The joined pieces must have stood on one former line, so a break that was there before isn't
    // counted again.
    const auto stoodWhole = [&](const QString& words) {
        return std::any_of(before.begin(), before.end(),
                           [&](const PaintedLine& line) { return line.text.contains(words); });
    };
    for (int line = 1; line < after.size(); ++line)
        for (const Break& one : breaks) {
            // For "5 mg/" above "mL" the pieces are "mg/" and "mL", and "mg/mL" is looked for in
            // the former lines.
            const QString from = one.begun.match(after[line - 1].text).captured();
            const QString to = one.rest.match(after[line].text).captured();
            if (!from.isEmpty() && !to.isEmpty() && stoodWhole(from + to))
                return true;
        }
    return false;
}

bool breaksUnits(const QVector<PaintedLine>& before, const QVector<PaintedLine>& after)
{
    // Blanks after the number are kept, so that "12 " and "000" join to "12 000" as it stood
    // before. The word boundary after a unit keeps "5 " before "minor" from passing for minutes.
    static const QRegularExpression number("[\\d.,]*\\d\\s*$"),
        rest("^(\\d{3}\\b|[%‰°€$£¥]|([kcm]?m|[km]?g|m?[lL]|k?Wh?|min|h|bar|ha)\\b)");
    // An equation is told by its sign and by having no word of five letters or more; otherwise a
    // sentence with an arrow in it would count.
    static const QRegularExpression equals("[=≈≤≥→⇒⇌↔]"), word("\\p{L}{5,}");
    const auto stoodWhole = [&](const QString& words) {
        return std::any_of(before.begin(), before.end(),
                           [&](const PaintedLine& line) { return line.text.contains(words); });
    };
    for (int line = 1; line < after.size(); ++line) {
        const QString &above = after[line - 1].text, own = after[line].text.trimmed();
        const QString from = number.match(above).captured(), to = rest.match(own).captured();
        // Unlike labels with hyphens, texts of any length are looked at here, but a line that was
        // ended on purpose isn't.
        if (!endsParagraph(after[line - 1]) &&
            ((!from.isEmpty() && !to.isEmpty() && stoodWhole(from + to)) ||
             ((above + own).contains(equals) && !(above + own).contains(word) && stoodWhole(above + own))))
            return true;
    }
    return false;
}

// One word no longer has room on the line that they were, though the letters are hardly larger.
static bool leavesWordAlone(const QVector<PaintedLine>& before, const QVector<PaintedLine>& after)
{
    constexpr double larger = 1.15;
    constexpr int fewest = 3; // words that stay; labels may break anywhere
    // "Our plan for growth" on one line that becomes "Our plan for" and "growth" counts if lines
    // grow from 20 to 22, but not from 20 to 24: there the larger letters are worth the second
    // line.
    return before.size() == 1 && after.size() == 2 && !endsParagraph(after.first()) &&
           after.first().text.trimmed().count(' ') + 1 >= fewest && !after.last().text.trimmed().contains(' ') &&
           after.first().box.height() < larger * before.first().box.height();
}

// Running text whose lines somebody has ended by hand: the last word of each would stand alone before the next.
static bool breaksTypedLines(const QVector<PaintedLine>& before, const QVector<PaintedLine>& after)
{
    constexpr double full = 0.8; // of the longest line
    constexpr int fewest = 2;
    // Paragraphs are matched by their number, so this presumes that the text kept its paragraphs.
    QMap<int, QVector<PaintedLine>> former; // by paragraph
    QHash<int, int> now;
    double longest = 0;
    for (const PaintedLine& line : before) {
        former[line.paragraph] += line;
        longest = std::max(longest, line.box.width());
    }
    for (const PaintedLine& line : after)
        ++now[line.paragraph];
    // A paragraph counts if it filled one line, now needs more, and reads on into the next: it was
    // over 0.8 as wide as the longest line, ends no sentence and has words after it. A single such
    // line may be chance, so two are needed.
    int broken = 0;
    for (auto one = former.begin(); one != former.end(); ++one) {
        const PaintedLine& line = one->first();
        const QVector<PaintedLine> next = former.value(one.key() + 1);
        broken += one->size() == 1 && now[one.key()] > 1 && line.box.width() > full * longest &&
                  !endsSentence(line.text.trimmed()) && !next.isEmpty() && !next.first().text.trimmed().isEmpty();
    }
    return broken >= fewest;
}

// A filled box lies on words, a picture or the page's art that could be seen before; or a picture does, but for art.
static bool hidesMore(int box, const Look& former, const Look& now, const QImage& bare)
{
    constexpr double least = 0.1, leastArt = 0.08; // of the page's width
    constexpr double more = 1.4;                   // than before
    const SlideShape *was = former.shapes().value(box), *shape = now.shapes()[box];
    // A shape with a drawn outline has no preset form either and would pass as "", so it is
    // excluded by itself: its box may be larger than what it covers.
    const bool isBox = shape->kind == Kind::Text && shape->isOpaque && std::abs(shape->rotation) < 1 &&
                       !shape->node.child("p:spPr").child("a:custGeom") &&
                       hasForm(shape->node, {"", "rect", "roundRect", "wedgeRectCallout", "wedgeRoundRectCallout"});
    const bool isPicture = shape->kind == Kind::Picture && std::abs(shape->rotation) < 1;
    // A new shape has no former place to compare with, and one that stays within its former box,
    // give or take 1, covers no new ground.
    if (!was || !(isBox || isPicture) || grown(was->box, 1).contains(shape->box))
        return false;
    const auto stoodOn = [&](int other) { // such as a photo behind all
        return isPicture && grown(former.shapes()[other]->box, 1).contains(was->box);
    };
    // If 0.2 of something was hidden before, more than 0.38 must be hidden now; if nothing was,
    // more than 0.1. Shapes that are new on the slide don't count.
    for (const int other : now.shapes().keys())
        if (const double hidden = now.hidden(other, box); hidden > least && former.shapes().contains(other) &&
                                                          !stoodOn(other) &&
                                                          hidden > more * former.hidden(other, box) + least)
            return true;
    if (isPicture)
        return false;
    // In pixels of the bare page: at a width of 1000, a box that hid 100 pixels of art before must
    // hide more than 220 now.
    const double art = now.hiddenArt(box, bare), leastMore = leastArt * bare.width();
    return art > leastMore && art > more * former.hiddenArt(box, bare) + leastMore;
}

// It stands elsewhere on what it has pointed to, or beside that.
static bool missesAim(int bubble, const Look& former, const Look& now, double pageWidth)
{
    constexpr double farthest = 0.03; // of the page's width
    const SlideShape *was = former.shapes().value(bubble), *shape = now.shapes()[bubble];
    // The former shape is read with the present node, as its own may be gone.
    const std::optional<QPointF> tip = was ? tipOf(*was, shape->node) : std::nullopt;
    if (!tip || was->box == shape->box)
        return false;
    // Of all the shapes below the former tip the smallest is taken, so that a detail wins over the
    // panel it stands on. It must still be there, or there is nothing left to point to.
    const SlideShape* aim = nullptr;
    for (const SlideShape* other : former.shapes())
        if (other != was && other->kind != Kind::Group && !other->isHidden && now.shapes().contains(other->id) &&
            other->box.contains(*tip) && (!aim || areaOf(other->box) < areaOf(aim->box)))
            aim = other;
    if (!aim)
        return false;
    const QRectF there = now.shapes()[aim->id]->box;
    // The tip is wanted at the same relative place: if it was a quarter across the aim, it should
    // be a quarter across the aim's new box.
    const QPointF present = *tipOf(*shape, shape->node), wanted = transformBetween(aim->box, there).map(*tip);
    // On a page 960 wide it may be off by 28.8. Within a picture the exact spot matters; on other
    // shapes the tip may move about as long as it stays inside.
    return QLineF(present, wanted).length() > farthest * pageWidth &&
           (aim->kind == Kind::Picture || !there.contains(present));
}

// It stood on a figure, and reaches over the edge of that.
static bool leavesForm(int text, const Look& former, const Look& now)
{
    constexpr double few = 0.35, most = 0.6; // of a side
    // The gap between the two limits keeps a text that was already near the edge from being blamed
    // for a small shift.
    return now.isOnFreeForm(text) && former.outsideAt(text) < few && now.outsideAt(text) > most;
}

static bool isNear(const QRectF& one, const QRectF& other)
{
    // Each must hold the other, so all four edges agree to within 1; one alone would also accept a
    // small box inside a large one.
    constexpr double near = 1; // points
    return grown(one, near).contains(other) && grown(other, near).contains(one);
}

QSet<int> harmedTexts(const LaidOutSlide& before, const LaidOutSlide& after, const QImage& bare)
{
    constexpr double onWords = 0.1, onLines = 0.2, onOthers = 0.35; // of a line's height
    constexpr double more = 0.4;                                    // than what they touched before
    constexpr double mostStrokes = 1.3;                             // as many as before
    // The smaller width serves both, so that neither picture is enlarged and strokes are counted
    // at one scale.
    const int width = std::min(before.painted.picture.width(), after.painted.picture.width());
    const Look former(before, width), now(after, width);
    const QRectF page({}, before.content.size);
    const auto isOnMore = [&](int text, int other) {
        const pugi::xml_node node = now.shapes()[other]->node;
        const double touched = former.touched(text, other, node);
        // Words on words disturb soonest, then lines, then pictures and edges. From nothing, a
        // text may come to touch other words by 0.1; if it touched them by 0.5 before, the limit
        // is 0.7.
        const double usual = !now.linesOf(other).isEmpty()             ? onWords
                             : now.shapes()[other]->kind == Kind::Line ? onLines
                                                                       : onOthers;
        const double least = std::max(usual, more * touched);
        // What lies under a card can't disturb the words on it, however much the boxes overlap.
        return now.touched(text, other, node) > touched + least && !now.isHiddenBelow(text, other);
    };
    const double grain = grainOf(bare);
    QSet<int> harmed;
    // Only texts that had lines before are judged, since a new one has nothing to be compared
    // with.
    for (const int text : after.painted.lines.keys()) {
        if (!former.shapes().contains(text) || former.linesOf(text).isEmpty())
            continue;
        // Any one reason is enough, and the later ones are no longer worked out once one holds.
        // Strokes count only on a figure and only if the words have moved; 10 before allow 13 now.
        bool isHarmed =
            now.tornLines(text) > former.tornLines(text) || losesIndents(former.linesOf(text), now.linesOf(text)) ||
            leavesWordAlone(former.linesOf(text), now.linesOf(text)) ||
            (!now.shapes()[text]->hasMarks() && breaksTypedLines(former.linesOf(text), now.linesOf(text))) ||
            breaksWhatBelongsTogether(former.linesOf(text), now.linesOf(text)) ||
            breaksUnits(former.linesOf(text), now.linesOf(text)) ||
            breaksRows(before.content, {{text, former.linesOf(text)}}, {{text, now.linesOf(text)}}) ||
            (holds(page, former.wordsOf(text)) && // else it comes back onto the page
             now.artBelow(text, bare) > former.artBelow(text, bare) + moreArt) ||
            now.crossesOutlines(text, former, bare, grain) || leavesForm(text, former, now) ||
            (now.isOnFigure(text) && !isNear(now.wordsOf(text), former.wordsOf(text)) &&
             now.strokesAt(text) > mostStrokes * former.strokesAt(text));
        // Shapes that are new are passed over here, as their overlap has no former value.
        for (const int other : now.shapes().keys())
            isHarmed = isHarmed || (other != text && former.shapes().contains(other) && isOnMore(text, other));
        if (isHarmed)
            harmed.insert(text);
    }
    // Boxes and bubbles go into the same set as texts, so an id in it may belong to a shape
    // without words.
    for (const int box : now.shapes().keys())
        if (hidesMore(box, former, now, bare) || missesAim(box, former, now, after.content.size.width()))
            harmed.insert(box);
    return harmed;
}

static int apart(QRgb one, QRgb other) // of 255
{
    // The channel that differs most decides: (200, 100, 50) and (210, 95, 50) are 10 apart.
    return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                     std::abs(qBlue(one) - qBlue(other))});
}

// How long the edges are, in pixels, between what has taken the tint and what was like it but hasn't.
static int newEdgesIn(const QRect& area, const QImage& before, const QImage& after, const QColor& tint)
{
    constexpr int reach = 2;                         // edges are soft
    constexpr int alike = 3, visible = 6, pale = 50; // of 255; stronger panels have words of their own
    // How far a pixel has gone from its former colour to the tinted one. With 255 before and 235
    // tinted, 237 gives 0.9 and 253 gives 0.1. There is no answer where the tint would hardly show
    // or be too strong, or where the new colour isn't about on the way between the two.
    const auto shareOfTint = [&](const QPoint& at) -> std::optional<double> {
        const QRgb was = before.pixel(at), now = after.pixel(at), tinted = over(tint, QColor(was)).rgb();
        const int most = apart(was, tinted);
        if (most < visible || most > pale || apart(was, now) + apart(now, tinted) > most + 2 * alike)
            return {};
        return double(apart(was, now)) / most;
    };
    // A pixel without an answer is neither tinted nor as before, which is why the two defaults
    // differ.
    const auto isTinted = [&](const QPoint& at) { return shareOfTint(at).value_or(0) > 0.8; };
    const auto isAsBefore = [&](const QPoint& at) { return shareOfTint(at).value_or(1) < 0.4; };
    // Needs two tinted pixels, then one of any shade for the soft edge, then two that are as
    // before. Formerly they had to look alike, so an edge that could be seen already doesn't
    // count.
    const auto isEdge = [&](const QPoint& one, const QPoint& step) {
        const QPoint other = one + reach * step;
        return apart(before.pixel(one), before.pixel(other)) <= alike &&
               apart(before.pixel(one), before.pixel(one + step)) <= alike && isTinted(one) && isTinted(one - step) &&
               isAsBefore(other) && isAsBefore(other + step); // else it is a letter's soft edge
    };
    // Pixels from one before to three after the current one are read, so the far sides need the
    // wider border. Both pictures must have the same size.
    const QRect inner = area.adjusted(reach, reach, -2 * reach, -2 * reach);
    int edges = 0;
    // Each pair is tried in both directions, as the tint may be on either side. Pairs that look
    // alike now are skipped first, which saves the costlier test for most even ground.
    for (int y = inner.top(); y <= inner.bottom(); ++y)
        for (int x = inner.left(); x <= inner.right(); ++x)
            for (const QPoint& step : {QPoint(1, 0), QPoint(0, 1)})
                if (const QPoint one(x, y), other = one + reach * step;
                    apart(after.pixel(one), after.pixel(other)) >= visible / 2)
                    edges += isEdge(one, step) || isEdge(other, -step);
    return edges;
}

bool bringsToLight(const LaidOutSlide& before, const LaidOutSlide& after, const Theme& theme)
{
    constexpr double least = 0.1; // of the page's width
    constexpr int margin = 3;     // pixels: the panel's own edges
    const QRectF page({}, after.content.size);
    const QImage& now = after.painted.picture;
    if (now.isNull() || before.painted.picture.isNull())
        return false;
    // The former picture is brought to the new one's size, so that the same pixel means the same
    // place in both.
    const QImage was = before.painted.picture.scaled(now.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return std::any_of(after.content.shapes.begin(), after.content.shapes.end(), [&](const SlideShape& panel) {
        const bool isNew = std::none_of(before.content.shapes.begin(), before.content.shapes.end(),
                                        [&](const SlideShape& one) { return one.id == panel.id; });
        // Other shapes get an invalid colour, which ends the test below before pixels are counted.
        const QColor tint = isNew && panel.kind == Kind::Text && panel.isPainted && !panel.hasText()
                                ? theme.fillOf(panel.node)
                                : QColor();
        const QRect area = transformBetween(page, now.rect()).mapRect(panel.box).toAlignedRect() & now.rect();
        // At a width of 1000 it takes more than 100 pixels of new edges, so a few stray ones don't
        // matter.
        return tint.isValid() &&
               newEdgesIn(area.adjusted(margin, margin, -margin, -margin), was, now, tint) > least * now.width();
    });
}
