/*
 * Finds the thin lines of a slide's layout that belong to its words, and draws them on the slide
 * when another look no longer has them. The constructor reads the slide before the change and
 * keeps the lines, and the starting points of their words by shape id. Afterwards bring reads the
 * words again and draws nothing if some have moved. What it draws gets the gauge tag, so that
 * removeNeedlessGauges can take it off where a layout draws the same line.
 */
#include "zenpando/beautify/apply/memory/grounds/layout_rules.h"

#include "zenpando/beautify/apply/memory/grounds/gauges.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Place {
    QRectF words; // from their mark on, if they have one
    bool isFromRight;

    QPointF start() const { return isFromRight ? words.topRight() : words.topLeft(); }
};
using Words = QHash<int, Place>; // by shape

constexpr double thickest = 1, shortest = 0.1; // points, of the page's side

bool isLine(const Shape& shape)
{
    return isShown(shape) && !shape.isPlaceholder() && shape.line().isVisible() && !isArrow(shape);
}

Place placeOf(const drawing::AbstractShape& text)
{
    const ParagraphFormat first = text.api().textFrame().textRange().characters(0, 1).paragraphFormat();
    const bool isFromRight = text.textBody()->paragraphProperties(0).get(text::RightToLeft) > 0;
    // A mark hangs before the words by a negative first line indent, at most as far as the left
    // indent leaves room. With indents of 84 and -28 the words begin 84 into the box, and the
    // place begins 28 before them, at 56.
    const double mark =
        first.bulletKind() > BulletNone ? std::max(0.F, std::min(-first.firstLineIndent(), first.leftIndent())) : 0;
    return {shapeWordBounds(text.api()).adjusted(isFromRight ? 0 : -mark, 0, isFromRight ? mark : 0, 0), isFromRight};
}

Words wordsOn(_Slide& slide)
{
    Words words;
    // Headers and footers are left out, or a header over a rule would count as words above it.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && isShown(leaf->api()) && !isHeaderOrFooter(leaf->api()))
            words.insert(leaf->id(), placeOf(*leaf));
    return words;
}

// It begins where they do, a line or two above them.
bool isHeadOf(const QRectF& rule, const Place& words, const QSizeF& page)
{
    constexpr double farthest = 0.08, aside = 0.02; // of the page's sides
    // Measured from the end of the rule where reading begins. On a 960 by 540 page the words have
    // to start less than 43.2 below it and less than 19.2 to either side.
    const QPointF way = words.start() - (words.isFromRight ? rule.topRight() : rule.topLeft());
    return way.y() > 0 && way.y() < farthest * page.height() && std::abs(way.x()) < aside * page.width();
}

bool isAbove(const QRectF& words, const QRectF& rule)
{
    return words.top() < rule.top() && words.left() < rule.right() && words.right() > rule.left();
}

Words wordsBelow(const QRectF& rule, const Words& words, const QSizeF& page)
{
    constexpr double highest = 0.2; // of the page's height; above it titles stand
    if (rule.height() >= thickest || rule.width() <= shortest * page.width() || rule.top() <= highest * page.height() ||
        std::ranges::any_of(words, [&](const Place& one) { return isAbove(one.words, rule); }))
        return {};
    for (auto one = words.begin(); one != words.end(); ++one)
        if (isHeadOf(rule, *one, page))
            return {{one.key(), *one}};
    return {};
}

// Those level with it; none unless there are some at both of its sides.
Words wordsBeside(const QRectF& rule, const Words& words, const QSizeF& page)
{
    if (rule.width() >= thickest || rule.height() <= shortest * page.height())
        return {};
    Words beside;
    bool isLeft = false, isRight = false;
    for (auto one = words.begin(); one != words.end(); ++one) {
        // Level means that the middle of the words lies between the rule's ends. Words that cross
        // the rule are kept, but count for neither side.
        if (one->words.center().y() < rule.top() || one->words.center().y() > rule.bottom())
            continue;
        beside.insert(one.key(), *one);
        isLeft |= one->words.right() < rule.left();
        isRight |= one->words.left() > rule.right();
    }
    return isLeft && isRight ? beside : Words();
}

// In the colours of another theme.
drawing::Outline inThemeColor(drawing::Outline line, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::Color color = line.fill() ? line.fill()->color() : drawing::Color();
    if (color.isScheme())
        return line;
    drawing::Color own(isColored(color.toRgb(theme)) ? drawing::Color::Accent1 : drawing::Color::Text1);
    // A fixed colour wouldn't follow the next look, so a coloured line takes the first accent and
    // others the colour for texts. The new colour knows nothing of the old one's transparency,
    // which is therefore carried over.
    own.setTransparency(color.transparency());
    line.setFill(drawing::Fill::solid(own));
    return line;
}

} // namespace

LayoutRules::LayoutRules(_Slide& slide)
{
    if (!slide.layout() || slide.displayMasterShapes() == TriFalse)
        return;
    const Words words = wordsOn(slide);
    for (const Shape* shape : slide.layout()->shapes().range()) {
        if (!isLine(*shape))
            continue;
        const QRectF rule = shape->frame();
        Words own = wordsBelow(rule, words, slide.size());
        own.insert(wordsBeside(rule, words, slide.size()));
        if (own.isEmpty())
            continue;
        // One table serves all rules: when the words of a single one have moved, bring draws none
        // of them.
        for (auto one = own.begin(); one != own.end(); ++one)
            m_words.insert(one.key(), one->start());
        m_rules.push_back({rule, inThemeColor(shape->line(), slide.themeAgent().interpreter())});
    }
}

HRESULT LayoutRules::bring(_Slide& slide) const
{
    constexpr double near = 12, air = 2; // points
    const Words words = wordsOn(slide);
    // Words that are gone read as starting at 0, 0, too far from any place well inside the page.
    // The distance adds both directions: 7 across and 6 down make 13, which is too much.
    for (auto former = m_words.begin(); former != m_words.end(); ++former)
        if ((words.value(former.key()).start() - *former).manhattanLength() > near)
            return S_OK;
    std::vector<QRectF> taken = artBeside(slide, {}); // maybe by the rule itself
    // Text counts by its words, since the empty part of a box may reach over the rule's place.
    // Other frames are thickened because QRectF::intersects is false for a line without height or
    // width.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()))
            taken.push_back(leaf->hasText() ? shapeWordBounds(leaf->api()) : thickened(leaf->api().frame()));
    for (const Rule& rule : m_rules) {
        const QRectF place = rule.frame.adjusted(-air, -air, air, air);
        if (std::ranges::any_of(taken, [&](const QRectF& one) { return one.intersects(place); }))
            continue;
        Shape* copy = slide.shapes().addLine(float(rule.frame.left()), float(rule.frame.top()),
                                             float(rule.frame.right()), float(rule.frame.bottom()));
        if (!copy)
            return E_FAIL;
        copy->setLine(rule.line);
        HRESULT code = copy->zOrder(Shape::ToBack);
        if (!failed(code))
            code = markAsGauge(*copy);
        if (failed(code))
            return code;
    }
    return S_OK;
}
