/*
 * Reads the shapes and table cells of a slide as things with resolved colours, frames and words,
 * and tells which belong together by size, colour and position. forEachThing walks the slide,
 * thingsOf makes a vector of Thing from what it visits, and linesOf, heapsOf and countKinds group
 * pointers to such things, so the vector must stay in place while the groups are in use. Dress
 * gathers the colours that titles, a heading and the pages behind the slide wear, and answers how
 * a given colour relates to them. Fills and outlines pass through paintOf, which takes solid ones
 * only.
 */
#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/geometry2d.h"
#include "host/text/textbody.h"

#include <QColor>

#include <algorithm>
#include <array>
#include <string_view>

using namespace BEAUTIFYDOCUMENT;
using drawing::Fill;
using drawing::FillType;
using theme_color::CellFillAgent;
using theme_color::ShapeFillAgent;

using Theme = drawing::SchemeColorInterpreter;

namespace colored
{

namespace
{

// What paintOf turns down, such as a gradient or a missing fill, leaves the list as it was.
void add(std::vector<QRgb>& colors, const std::optional<Fill>& fill, const Theme& theme)
{
    if (const std::optional<Paint> paint = paintOf(fill, theme))
        colors.push_back(paint->color);
}

bool isIn(const std::vector<QRgb>& colors, QRgb color)
{
    return std::ranges::any_of(colors, [&](QRgb one) { return differenceBetween(one, color) <= same; });
}

// Stop, give way, beware.
bool isRoadSign(const QByteArray& form, const std::optional<Paint>& fill, const std::optional<Paint>& rim)
{
    const auto isRed = [](const std::optional<Paint>& paint) { return paint && toneOf(paint->color) == Tone::Red; };
    if (form == "octagon" || form == "noSmoking")
        return isRed(fill);
    // fill is empty for whatever paintOf turned down, so a triangle counts by its red rim alone,
    // while an octagon needs the red inside.
    return (form == "triangle" || form == "flowChartMerge") && !fill && isRed(rim);
}

// A crest or a badge.
bool isEmblem(const std::optional<Paint>& fill, const std::optional<Paint>& rim)
{
    constexpr int strong = 64; // of 255
    const auto isStrong = [](const std::optional<Paint>& paint) {
        return paint && paint->isPicked && chromaOf(paint->color) >= strong;
    };
    // Both colours must be fixed ones, since a pair from the theme would change with it, and their
    // hues must lie at least otherHue apart.
    return isStrong(fill) && isStrong(rim) && hueDistance(fill->color, rim->color) >= otherHue;
}

// As cards and notes lie on a table.
bool liesAskew(const Shape& shape)
{
    constexpr double regular = 45, tolerance = 2; // degrees
    // The remainder is the distance to the nearest multiple of 45, with a sign: 88 degrees gives
    // -2 and is still regular, 87 gives -3 and lies askew.
    return std::abs(std::remainder(shape.rotation(), regular)) > tolerance;
}

bool isCross(const Shape& shape)
{
    constexpr double nearly = 0.1; // of its width
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    return form && form->presetName() == "plus" && std::abs(shape.width() - shape.height()) < nearly * shape.width();
}

// A face, a sun, or what is outlined in black as on paper. Boxes are cards and bars.
bool isSketched(const Shape& shape, const Theme& theme)
{
    static constexpr std::array<std::string_view, 5> pictures{"smileyFace", "sun", "moon", "heart", "lightningBolt"};
    static constexpr std::array<std::string_view, 4> plain{"rect", "roundRect", "ellipse", "line"};
    constexpr float black = 0.01f; // of luminance
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    if (!form)
        return false;
    const QByteArray preset = form->presetName();
    const std::string_view name(preset.constData(), size_t(preset.size()));
    const bool isPlain = std::ranges::find(plain, name) != plain.end();
    const std::optional<Paint> fill = paintOf(shape.fill(), theme), rim = paintOf(shape.line().fill(), theme);
    // Signs and emblems are settled before the test for text, so a sign keeps its standing with a
    // mark written on it. For the shapes further down that aren't in pictures, text rules a sketch
    // out.
    if (isRoadSign(preset, fill, rim) || (!isPlain && isEmblem(fill, rim)))
        return true;
    if (std::ranges::find(pictures, name) != pictures.end())
        return true;
    if (shape.drawing().hasText())
        return false;
    // A plain form counts only when turned and filled with a fixed colour; its black outline isn't
    // looked at.
    if (isPlain)
        return fill && fill->isPicked && liesAskew(shape);
    const drawing::Outline line = shape.line();
    return line.isVisible() && line.fill()->kind() == FillType::Solid &&
           drawing::relativeLuminance(line.fill()->color().toRgb(theme)) < black;
}

bool isOfPage(const drawing::Color& color)
{
    return color.isScheme() &&
           (color.getScheme() < drawing::Color::Accent1 || color.getScheme() > drawing::Color::Accent6);
}

bool isAccent(const TextRun& run)
{
    return run.isOwn && run.fill.kind() == FillType::Solid && run.fill.color().isScheme() &&
           !isOfPage(run.fill.color());
}

// Accents of the theme say as much as colours that a hand picked.
TextRuns asSeen(TextRuns words, const Theme& theme)
{
    // Works on a copy, so thingsOf can still ask the runs it passed in whether they were accents.
    // A changed run keeps isOwn, and pickedColorOf then takes it for a picked colour.
    for (TextRun& run : words)
        if (isAccent(run))
            run.fill = Fill::solid(drawing::Color::fromRgb(run.fill.color().toRgb(theme)));
    return words;
}

// Swaps x and y, so that areInLine, which tests for rows, serves for columns too.
QRectF transposed(const QRectF& frame)
{
    return {frame.topLeft().transposed(), frame.size().transposed()};
}

// From left to right. Stairs and bars may grow from one to the next, on one ground or on both sides of a middle.
bool areInLine(const QRectF& one, const QRectF& other)
{
    constexpr double equal = 0.1, similar = 0.4, tolerance = 6; // points
    // Relative to the greater of the two; the 1.0 avoids a division by zero for empty frames.
    const auto differ = [](double a, double b) { return std::abs(a - b) / std::max({a, b, 1.0}); };
    const double width = differ(one.width(), other.width()), height = differ(one.height(), other.height());
    const bool shareEdge = std::abs(one.top() - other.top()) <= tolerance ||
                           std::abs(one.bottom() - other.bottom()) <= tolerance ||
                           std::abs(one.center().y() - other.center().y()) <= tolerance;
    // The frames must overlap in height. Sizes 100x50 and 100x80 differ by 0 and 0.375 and pass as
    // they are; 100x20 and 100x80 differ by 0.75 in height and pass only with a shared top, bottom
    // or middle.
    return other.top() < one.bottom() && other.bottom() > one.top() &&
           ((std::min(width, height) <= equal && std::max(width, height) <= similar) || (width <= equal && shareEdge));
}

std::optional<QRgb> colorOfHeading(_Slide& slide)
{
    constexpr double larger = 1.2;
    const Theme theme = slide.themeAgent().interpreter();
    double largest = 0, next = 0;
    std::optional<Paint> paint;
    forEachThing(slide, [&](const auto&, const Shape*, const theme_color::IShapeFillAgent& agent) {
        // Sizes 12, 28 and 18 end with largest 28 and next 18, and 28 is more than 1.2 times 18,
        // so the second run is the heading. Two runs of the same greatest size leave next equal to
        // largest, and there is no heading. Nor is there one if paintOf turns down the colour of
        // the largest run.
        for (const TextRun& run : agent.textRuns())
            if (run.size > largest) {
                next = std::exchange(largest, run.size);
                paint = paintOf(run.fill, theme);
            } else {
                next = std::max(next, double(run.size));
            }
    });
    return paint && largest > larger * next ? std::optional(paint->color) : std::nullopt;
}

bool isAreaOnPage(const Shape& shape)
{
    constexpr double largest = 0.8; // of the page
    const QSizeF page = shape.page().size();
    return isLargeArea(shape) &&
           shape.frame().width() * shape.frame().height() < largest * page.width() * page.height();
}

// Kept apart because paintOf gives nothing for gradients.
std::optional<Fill> gradientOf(const theme_color::IShapeFillAgent& agent)
{
    const std::optional<Fill> fill = agent.getForeFill();
    return fill && fill->kind() == FillType::Gradient ? fill : std::nullopt;
}

// A green too pale to pass as a fill is still there as the ground, which has no least chroma. It
// becomes the fill only if a thing like it is pale red or orange, as the two then speak as a pair;
// alone it stays mere background.
void countHints(std::vector<Thing>& things)
{
    const auto isOpposite = [](const Thing& thing) { return thing.fill && isPaleRedOrOrange(thing.fill->color); };
    for (Thing& thing : things)
        if (!thing.fill && thing.ground && isHintOfGreen(thing.ground->color) &&
            std::ranges::any_of(things, [&](const Thing& other) { return isOpposite(other) && thing.isLike(other); }))
            thing.fill = thing.ground;
}

} // namespace

Tone toneOf(QRgb color)
{
    constexpr double saturated = 0.5, darkest = 0.25, lightest = 0.72;
    const QColor shown(color);
    // Leaving here for dull colours also keeps greys, whose hue is -1, from passing as red below.
    if (shown.hslSaturationF() < saturated || shown.lightnessF() < darkest || shown.lightnessF() > lightest)
        return Tone::None;
    const int hue = shown.hslHue();
    // Red spans the zero of the colour circle, so 350 and 10 are both red. The gaps between the
    // bands, as at 25 or 70, belong to no tone.
    if (hue <= 17 || hue >= 345)
        return Tone::Red;
    return hue >= 32 && hue <= 58 ? Tone::Amber : hue >= 80 && hue <= 165 ? Tone::Green : Tone::None;
}

bool hasOtherHue(QRgb one, QRgb other)
{
    // A grey differs from any colour, two greys don't differ, and two colours do from otherHue on.
    return isColored(one) != isColored(other) || (isColored(one) && hueDistance(one, other) >= otherHue);
}

// Gives nothing for colours with a chroma below least; with 0, as thingsOf asks for ground and
// line, greys come through as well.
std::optional<Paint> paintOf(const std::optional<Fill>& fill, const Theme& theme, int least)
{
    if (!fill || fill->kind() != FillType::Solid)
        return {};
    // Made opaque so that colours compare by what they are; the transparency stays in the fill.
    const QRgb color = fill->color().toRgb(theme) | 0xFF000000;
    return chromaOf(color) < least
               ? std::nullopt
               : std::optional(Paint{*fill, color, !fill->color().isScheme(), isOfPage(fill->color())});
}

// Turns a colour of the theme into the one it shows now, so that a later change of theme leaves it
// alone. The transparency has to be carried over, as paint.color is opaque.
Fill fixed(const Paint& paint)
{
    if (paint.isPicked)
        return paint.fill;
    drawing::Color color = drawing::Color::fromRgb(paint.color);
    color.setTransparency(paint.fill.transparency());
    return Fill::solid(color);
}

std::optional<QRgb> pickedColorOf(const TextRun& run, int least)
{
    if (!run.isOwn || !run.isVisible || run.fill.kind() != FillType::Solid || run.fill.color().isScheme())
        return {};
    const QRgb color = run.fill.color().toRgb() | 0xFF000000;
    return chromaOf(color) >= least ? std::optional(color) : std::nullopt;
}

// A number with a short unit: "25 km" and "Q3" are figures, "12 days" with its four letters isn't.
bool isFigure(const QString& text)
{
    constexpr int mostLetters = 3; // of a unit
    const auto letters = std::ranges::count_if(text, [](QChar one) { return one.isLetter(); });
    return letters <= mostLetters && std::ranges::any_of(text, [](QChar one) { return one.isDigit(); });
}

bool isMarkOfSign(const QString& text)
{
    static const QStringList marks{QStringLiteral("!"), QStringLiteral("?"), QStringLiteral("⚠")};
    // The mark must be the whole text apart from spaces around it: " ! " counts, "!!" doesn't.
    return marks.contains(text.trimmed());
}

// Cells have an empty frame, so with a cell on either side the id of the table decides instead of
// the size. For shapes the tolerance is measured on this frame, so the answer can depend on which
// of the two is asked.
bool Thing::isLike(const Thing& other, double tolerance) const
{
    const QSizeF difference = frame.size() - other.frame.size();
    return isOfTable() || other.isOfTable() ? place.first == other.place.first
                                            : std::abs(difference.width()) <= tolerance * frame.width() &&
                                                  std::abs(difference.height()) <= tolerance * frame.height();
}

bool Thing::isNearlyLike(const Thing& other) const
{
    constexpr double nearly = 0.2;
    // Asked both ways to make it symmetric: widths 100 and 124 differ by 24, too much for 20
    // percent of the first, but within 24.8 of the second.
    return isLike(other, nearly) || other.isLike(*this, nearly);
}

// One side is enough: 200x40 and 200x90 share their width. Widths are compared with widths only,
// not with heights.
bool Thing::hasSideOf(const Thing& other) const
{
    constexpr double tolerance = 0.05;
    const auto areSame = [](double a, double b) { return std::abs(a - b) <= tolerance * std::max(a, b); };
    return areSame(frame.width(), other.frame.width()) || areSame(frame.height(), other.frame.height());
}

// Two missing paints are the same, one missing is not. Transparency is compared separately because
// the colour itself is opaque.
static bool haveSame(const std::optional<Paint>& a, const std::optional<Paint>& b)
{
    return a.has_value() == b.has_value() &&
           (!a || (a->color == b->color && a->fill.transparency() == b->fill.transparency()));
}

bool Thing::hasGroundOf(const Thing& other) const
{
    return haveSame(ground, other.ground);
}

bool Thing::hasColorsOf(const Thing& other) const
{
    return hasGroundOf(other) && haveSame(line, other.line);
}

bool Thing::isEqual(const Thing& other) const
{
    return isLike(other) && hasColorsOf(other);
}

// Both edges across the line must agree, which means nearly equal heights in a row or widths in a
// column. isStepBeside is looser and lets things grow.
bool Thing::isInLineWith(const Thing& other) const
{
    constexpr double near = 1; // points
    const auto areNearly = [](double one, double another) { return std::abs(one - another) <= near; };
    return !isOfTable() && !other.isOfTable() &&
           ((areNearly(frame.top(), other.frame.top()) && areNearly(frame.bottom(), other.frame.bottom())) ||
            (areNearly(frame.left(), other.frame.left()) && areNearly(frame.right(), other.frame.right())));
}

bool Thing::isStepBeside(const Thing& other) const
{
    return !isOfTable() && !other.isOfTable() &&
           (areInLine(frame, other.frame) || areInLine(transposed(frame), transposed(other.frame)));
}

// The centre must lie on the other thing, and a text box may stick out a little: 110 wide on 100
// still passes.
bool Thing::isCaptionOf(const Thing& other) const
{
    constexpr double wider = 1.1;
    return !isOfTable() && !words.empty() && other.frame.contains(frame.center()) &&
           frame.width() <= wider * other.frame.width();
}

// Returns a reference into the thing, so the thing must outlive it.
const std::optional<Paint>& mainPaintOf(const Thing& thing)
{
    return thing.ground ? thing.ground : thing.line;
}

std::vector<Line> linesOf(const std::vector<Thing>& things)
{
    Line picked;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && !thing.fill->isOfPage)
            picked.push_back(&thing);
    std::vector<Line> lines;
    // Gathers for each thing all that are in line with it, itself included. They need not be in
    // line with one another, as steps may add up along the way.
    for (const Thing* first : picked) {
        Line row, column;
        for (const Thing* thing : picked) {
            if (areInLine(first->frame, thing->frame))
                row.push_back(thing);
            if (areInLine(transposed(first->frame), transposed(thing->frame)))
                column.push_back(thing);
        }
        std::ranges::stable_sort(row, {}, [](const Thing* one) { return one->frame.left(); });
        std::ranges::stable_sort(column, {}, [](const Thing* one) { return one->frame.top(); });
        // A line is kept only from its first thing, or it would come back once for each member. A
        // frame with no height isn't in line even with itself, hence the test for empty. A thing
        // standing alone gives a row and a column of one.
        for (Line* line : {&row, &column})
            if (!line->empty() && line->front() == first)
                lines.push_back(std::move(*line));
    }
    return lines;
}

// Takes its own copy of the list, because takeHeap takes the members of a heap out of it until
// nothing is left.
std::vector<Things> heapsOf(Things things, const std::function<bool(const Thing&, const Thing&)>& hangTogether)
{
    std::vector<Things> heaps;
    while (!things.empty())
        heaps.push_back(takeHeap(things, things.end() - 1,
                                 [&](const Thing* one, const Thing* other) { return hangTogether(*one, *other); }));
    return heaps;
}

// The first thing of a kind stands for it, and later ones are compared with that one only. If
// areAlike isn't transitive, the count can depend on the order.
size_t countKinds(const Things& things, const std::function<bool(const Thing&, const Thing&)>& areAlike)
{
    Things kinds;
    for (const Thing* thing : things)
        if (std::ranges::none_of(kinds, [&](const Thing* one) { return areAlike(*one, *thing); }))
            kinds.push_back(thing);
    return kinds.size();
}

// A place is the id of the shape with 0, or the id of the table with the number of the cell from
// 1. Cells come with a null Shape, by which visitors tell them apart. The agents of shapes live
// only during the visit and must not be kept.
void forEachThing(_Slide& slide,
                  const std::function<void(const std::pair<int, int>&, Shape*, theme_color::IShapeFillAgent&)>& visit)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (Table* table = shape.table()) {
            int number = 0;
            for (CellFillAgent& cell : CellFillAgent::cellsOf(*table))
                visit({shape.id(), ++number}, nullptr, cell);
        } else if (!leaf->isPicture() && !leaf->isEmbeddedObject() && shape.hasChart() != TriTrue &&
                   shape.hasSmartArt() != TriTrue && !shape.isTitle()) {
            ShapeFillAgent agent(shape);
            visit({shape.id(), 0}, &shape, agent);
        }
    }
}

std::vector<Thing> thingsOf(_Slide& slide, const Theme& theme)
{
    std::vector<Thing> things;
    forEachThing(slide, [&](const auto& place, const Shape* shape, const theme_color::IShapeFillAgent& agent) {
        const TextRuns words = agent.textRuns();
        // Rests on forEachThing passing a null shape for cells and for nothing else.
        const auto* cell = shape ? nullptr : static_cast<const CellFillAgent*>(&agent);
        // Filled by position, so the order here must follow that of the fields in Thing. The
        // foreground and line are each read twice, once with the usual least chroma and once with
        // 0.
        things.push_back({place, shape ? shape->frame() : QRectF(), paintOf(agent.getForeFill(), theme),
                          paintOf(agent.getLineFill(), theme), paintOf(agent.getForeFill(), theme, 0),
                          paintOf(agent.getLineFill(), theme, 0), asSeen(words, theme),
                          std::ranges::any_of(words, isAccent), static_cast<const ShapeFillAgent&>(agent).text(),
                          shape && isSketched(*shape, theme), shape && shape->type() == ShapeType::Freeform,
                          shape && isAreaOnPage(*shape), cell ? cell->row() : 0, cell ? cell->column() : 0,
                          gradientOf(agent), shape && isCross(*shape), cell && !cell->hasOwnFill()});
    });
    // Has to wait until all things are there, as a hint is judged by its counterparts.
    countHints(things);
    return things;
}

QRgb mainColorOf(_Slide& slide)
{
    return drawing::Color(drawing::Color::Accent1).toRgb(slide.themeAgent().interpreter());
}

Dress::Dress(_Slide& slide)
    : m_main(mainColorOf(slide))
{
    LikeShapes likes;
    // From the slide up through its parent pages, each read with its own theme, since the same
    // place can show another colour there.
    for (SlideBase* page = &slide; page; page = page->parentPage()) {
        const Theme theme = page->themeAgent().interpreter();
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            if (shape.isTitle())
                for (const TextRun& run : textRunsOf(shape))
                    add(m_words, run.fill, theme);
            // Fills and outlines of the pages behind count as art at once. A fill on the slide
            // itself may be content, so it needs a text that likes has counted more than once.
            if (page != &slide) {
                add(m_art, shape.fill(), theme);
                add(m_art, shape.line().fill(), theme);
            } else if (likes.countFor(shape).sameText > 1) {
                add(m_repeated, shape.fill(), theme);
            }
        }
    }
    // Titles are passed over by forEachThing, so this finds a heading set in an ordinary box or
    // cell.
    m_heading = colorOfHeading(slide);
}

// Repeated fills are no proof of a dress by themselves, so has can be true where this is false.
bool Dress::isKnown() const
{
    return m_heading || !m_art.empty() || !m_words.empty();
}

bool Dress::has(QRgb color) const
{
    return isIn(m_art, color) || isIn(m_words, color) || isIn(m_repeated, color);
}

bool Dress::hasWordsIn(QRgb color) const
{
    return isIn(m_words, color);
}

bool Dress::hasArtIn(QRgb color) const
{
    return isIn(m_art, color);
}

bool Dress::isMain(QRgb color) const
{
    return differenceBetween(m_main, color) <= same;
}

bool Dress::hasMainHue(QRgb color, int within) const
{
    // A grey main colour has no hue to share.
    return isColored(m_main) && hueDistance(m_main, color) < within;
}

bool Dress::hasHueOf(QRgb color, int within) const
{
    const auto isNear = [&](QRgb one) { return hueDistance(one, color) < within; };
    return std::ranges::any_of(m_art, isNear) || std::ranges::any_of(m_words, isNear);
}

bool Dress::writesInHueOf(QRgb color, int within) const
{
    // Titles tell more than art, which is asked only when they gave no colour.
    const std::vector<QRgb>& telling = m_words.empty() ? m_art : m_words;
    return std::ranges::any_of(telling, [&](QRgb one) { return hueDistance(one, color) < within; });
}

// Art in many hues, as coloured tabs at an edge, dresses the deck in none of them. A cream is next to any warm colour.
bool Dress::isOfOtherHue(QRgb color) const
{
    constexpr int sameHue = 20; // degrees
    constexpr size_t many = 3;
    std::vector<QRgb> hues;
    // Keeps one colour for each hue, at least otherHue from those already kept. From three on, the
    // art no longer speaks for any hue, and only the main colour, heading and titles can claim the
    // colour.
    for (const QRgb one : m_art)
        if (isColored(one) &&
            std::ranges::none_of(hues, [&](QRgb other) { return hueDistance(one, other) < otherHue; }))
            hues.push_back(one);
    const auto isNear = [&](QRgb one) { return isColored(one) && hueDistance(one, color) < sameHue; };
    // An unknown dress gives false, so nothing counts as foreign where there is nothing to compare
    // with.
    return isKnown() && !isMain(color) && !(m_heading && isNear(*m_heading)) && std::ranges::none_of(m_words, isNear) &&
           (hues.size() >= many || std::ranges::none_of(m_art, isNear));
}

bool Dress::isAllIn(QRgb color) const
{
    constexpr int sameHue = 20; // degrees
    // Greys go with any colour and don't count as others. A single coloured title, heading or
    // piece of art 20 degrees or more away is enough for a no.
    const auto isOther = [&](QRgb one) { return isColored(one) && hueDistance(one, color) >= sameHue; };
    return has(color) && std::ranges::none_of(m_art, isOther) && std::ranges::none_of(m_words, isOther) &&
           !(m_heading && isOther(*m_heading));
}

} // namespace colored
