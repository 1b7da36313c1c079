/*
 * Chooses the colours for the parts of a shape that an animation effect lights up and writes them
 * into the effect. The constructor gathers the texts of the diagram's items with their
 * backgrounds, and the page's colour, for the later checks. lightUp() first calls letGo(), which
 * fills in the shape's own colours, and then overwrites the parts that partsOf() names with a
 * shade from colorFor(). The shade of a fill or a text is judged as seen, with the theme worked
 * in, against the words or the ground it meets.
 */
#include "zenpando/effects/stripe/stripehighlight.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/engine/template_effects.h"
#include "zenpando/effects/stripe/stripe_colors.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <QRegularExpression>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using animation::Property;
using drawing::Color;

namespace
{

constexpr double brightnesses[] = {0, -0.25, -0.5, 0.4, 0.6, 0.8, -0.75}; // in the order in which they are tried

Color textColorOf(Shape& shape)
{
    return shape.textFrame().textRange().font().color();
}

bool hasWords(Shape& shape)
{
    return shape.hasTextFrame() == TriTrue && shape.textFrame().hasText() == TriTrue;
}

// An effect that colours what the shape hasn't would leave it behind: a frame around a plain number, an outline around
// a card.
HRESULT fitToShape(AnimationEffect& effect, Shape& shape, bool isLit)
{
    // From the end, as each removal moves the later items down by one and would make a forward
    // loop skip some.
    for (int position = effect.count() - 1; position >= 0; --position) {
        AnimationBehaviour& behaviour = *effect.item(position);
        const Property property = behaviour.property();
        const bool isKindOfFill = property == Property::None && behaviour.type() == animation::BehaviourType::Set;
        const bool isOfFill = property == Property::FillColor || property == Property::FillShown || isKindOfFill;
        HRESULT code = S_OK;
        // Fill behaviours are taken out where there is no fill. An outline is switched instead: on
        // while the shape is lit, off when it is let go, so that none remains on a shape that had
        // none.
        if (isOfFill && !shapeHasFill(&shape))
            code = effect.removeItem(position);
        else if (property == Property::LineShown && !shapeHasLine(&shape))
            code = behaviour.setSwitch(isLit);
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

std::optional<Color> stripeColor(const QString& text)
{
    static const QRegularExpression digits(QStringLiteral("^#?([0-9A-Fa-f]{6})$"));
    const QRegularExpressionMatch match = digits.match(text);
    // In the pattern "$" also matches before a final line break, so "#FF8800" with one after it
    // would pass without this test.
    if (!match.hasMatch() || text.endsWith(QLatin1Char('\n')))
        return {};
    return Color::fromQColor(QColor(QLatin1Char('#') + match.captured(1)));
}

StripeHighlight::Variant StripeHighlight::stripeAnimationVariant(const QString& animationId)
{
    static const QHash<QString, Variant> variants{
        {"3110632", GroundsAndNumbers}, {"3110626", Outlines}, {"3110630", NumbersAndWords}};
    return variants.value(animationId, AsTemplate);
}

StripeHighlight::StripeHighlight(_Slide& slide, const QString& diagramKey, Variant variant, const QString& color)
    : m_slide(slide)
    , m_variant(variant)
    , m_color(stripeColor(color).value_or(Color(Color::Accent1)))
    , m_page(pageColorOf(slide))
    , m_grounds(slide)
{
    StripeEnumLayout layout(&slide, diagramKey);
    // If the slide has no such diagram, m_texts stays empty and no text counts as standing on a
    // fill.
    analyzeStripeEnumLayout(layout);
    for (const StripeEnumItem& item : layout.items)
        for (const auto* pairs : {&item.texts, &item.shapeTexts})
            m_texts.insert(m_texts.end(), pairs->begin(), pairs->end());
}

bool StripeHighlight::lights(Shape& shape) const
{
    return m_variant == AsTemplate || partsOf(shape) != 0;
}

int StripeHighlight::partsOf(Shape& shape) const
{
    const KBeautifyShapeUnit unit(&shape);
    const bool isFoundNumber = unit.isUnitTypeI() && unit.unitSubType() == QLatin1String("d");
    const int parts =
        effectColourMask(isFoundNumber ? QStringLiteral("e") : unit.unitSubType(), unit.unitType(), m_variant);
    // Only a lone FillPart on a shape without a fill needs a substitute; other masks are passed on
    // as they are.
    if (parts != FillPart || shapeHasFill(&shape))
        return parts;
    // A number without a ground of its own lights up itself, unless it stands on something that does.
    return hasWords(shape) && !standsOnFill(shape) ? TextPart : 0;
}

bool StripeHighlight::standsOnFill(Shape& text) const
{
    const auto pair = std::ranges::find(m_texts, &text, &TextBackgroundPair::text);
    return pair != m_texts.end() && shapeHasFill(pair->background);
}

QColor StripeHighlight::seen(const Color& color) const
{
    const drawing::SchemeColorInterpreter theme = m_slide.themeAgent().interpreter();
    return color.toQColor(&theme);
}

QColor StripeHighlight::fillOf(Shape& shape, const Color& color) const
{
    // Half transparent black on a white page is seen as a mid grey, and it is the grey that the
    // contrast is measured with.
    return blendOverBackground(shape.fillFormat().transparency(), seen(color), m_page);
}

QColor StripeHighlight::groundOf(Shape& text) const
{
    if (shapeHasFill(&text))
        return fillOf(text, text.fillFormat().foreColor());
    return m_grounds.behind(shapeTextBounds(&text)).value_or(m_page);
}

std::vector<QColor> StripeHighlight::wordsOn(Shape& ground) const
{
    std::vector<QColor> words;
    if (hasWords(ground))
        words.push_back(seen(textColorOf(ground)));
    // A text with a fill of its own is left out, since it is read against that fill and not
    // against this ground.
    for (const TextBackgroundPair& pair : m_texts)
        if (pair.background == &ground && !shapeHasFill(pair.text) && hasWords(*pair.text))
            words.push_back(seen(textColorOf(*pair.text)));
    return words;
}

// The wanted colour, or the first of its shades that can be told from the shape's own and read.
Color StripeHighlight::colorFor(Shape& shape, int part) const
{
    if (part == LinePart)
        return m_color;
    const bool isFill = part == FillPart;
    const QColor own = isFill ? fillOf(shape, shape.fillFormat().foreColor()) : seen(textColorOf(shape));
    const std::vector<QColor> words = isFill ? wordsOn(shape) : std::vector<QColor>();
    const QColor ground = isFill ? QColor() : groundOf(shape);
    const auto canBeRead = [&](const Color& color) {
        if (!isFill)
            return !isTextColorTooClose(seen(color), ground);
        const QColor lit = fillOf(shape, color);
        return std::ranges::none_of(words, [&](const QColor& word) { return isTextColorTooClose(word, lit); });
    };
    // On a ground that is neither light nor dark nothing stands out well; then the clearest shade it is.
    const auto clarity = [&](const Color& color) {
        if (!isFill)
            return drawing::contrast(seen(color).rgb(), ground.rgb());
        float least = 0;
        // least is 0 until the first word sets it: contrasts of 7 and then 4 give 4. Without words
        // it stays 0, no shade beats another and clearest remains the wanted colour.
        for (const QColor& word : words)
            least = std::min(least > 0 ? least : 21, drawing::contrast(word.rgb(), fillOf(shape, color).rgb()));
        return least;
    };
    std::optional<Color> readable;
    Color clearest = m_color;
    // The first shade that is readable and differs from the shape's own colour is returned at
    // once. One that is readable but looks like the own colour is only kept in reserve: if 0 is
    // such a shade and -0.25 is readable and differs, -0.25 wins. If none differs, the reserve is
    // taken, and clearest only when nothing was readable.
    for (const double brightness : brightnesses) {
        Color color = m_color;
        color.setBrightness(brightness);
        if (clarity(color) > clarity(clearest))
            clearest = color;
        if (!canBeRead(color))
            continue;
        if (!isNearlySameColor(isFill ? fillOf(shape, color) : seen(color), own))
            return color;
        readable = readable.value_or(color);
    }
    return readable.value_or(clearest);
}

HRESULT StripeHighlight::lightUp(AnimationEffect& effect, Shape& shape) const
{
    if (m_variant == AsTemplate)
        return S_OK;
    // letGo() has to come first: it sets the shape's own colours and would wipe out the lit ones.
    if (const HRESULT code = letGo(effect, shape); failed(code)) // what isn't lit stays as it is
        return code;
    const int parts = partsOf(shape);
    for (const int part : {FillPart, LinePart, TextPart})
        if (parts & part)
            if (const HRESULT code = applyEffectColour(&effect, part, colorFor(shape, part)); failed(code))
                return code;
    // letGo() has switched the outline off for a shape without one; this pass switches it on.
    return fitToShape(effect, shape, true);
}

HRESULT StripeHighlight::letGo(AnimationEffect& effect, Shape& shape) const
{
    applyOwnColoursToEffect(&effect, &shape.drawing());
    return fitToShape(effect, shape, false);
}
