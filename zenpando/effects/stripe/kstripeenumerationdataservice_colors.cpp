/*
 * Changes the theme colours of a slide, tints the texts of a diagram and corrects texts that stand
 * out too little from their ground. In changeColors these run in that order within one step, and
 * the highlight of an animation follows last, because each part builds on the colours set before
 * it. The chosen tint is kept as a tag of the slide, from which it can be read and applied again.
 */
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/effects/stripe/stripe_colors.h"
#include "zenpando/effects/stripe/stripe_tints.h"
#include "zenpando/effects/stripe/stripediagram.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"

#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

// Written only by applyTextTint, when a request brings colours and the diagram doesn't use
// accents.
const QString textTintTag = QStringLiteral("stripeEnumTextTint");

// A slide that has these colours goes on following its theme.
HRESULT setSlideColors(_Slide& slide, const QJsonArray& colors)
{
    // Both sides are compared as names written by QColor, so "#FF0000" and "#ff0000" are equal. An
    // unreadable entry becomes an empty name.
    QStringList names;
    for (const QJsonValue& value : colors) {
        const QColor color(value.toString());
        names.append(color.isValid() ? color.name() : QString());
    }
    return names == themeColorNames(&slide) ? S_OK : setThemeSchemeColors(&slide, colors);
}

} // namespace

HRESULT KStripeEnumerationDataService::changeColors(const TintRequest& request)
{
    _Slide* slide = getCurrentSlide();
    const bool isKnownTint = request.textTint >= 0 && request.textTint <= int(StripeTint::SecondStressed);
    if (!slide || !isKnownTint)
        return E_FAIL;
    const QString step = ovrt::kCachedTr("zenpando_translate", "change diagram color", "ZenPando_ChangeDiagramColor");
    return inStep(slide->presentation(), step, [&] {
        keepFoundDiagrams(*slide);
        const HRESULT code = applyTextTint(*slide, request);
        if (failed(code))
            return code;
        // Texts are checked after theme and tint have changed, as both decide what is seen. With
        // accent colours they keep what the tinting gave them.
        if (!request.usedAccentColor)
            fixTextContrast(*slide, StripeDiagram(slide, request.diagramKey).shapes());
        // An empty highlight colour follows the theme, so it has to be worked out again after the
        // theme has changed.
        return recolorHighlight(*slide, request.diagramKey, currentStripeColor());
    });
}

HRESULT KStripeEnumerationDataService::applyTextTint(_Slide& slide, const TintRequest& request)
{
    const bool hasColors = !request.colors.isEmpty();
    HRESULT code = hasColors ? setSlideColors(slide, request.colors) : S_OK;
    if (failed(code))
        return code;
    // Built only after the slide has its new colours.
    StripeEnumLayout layout(&slide, request.diagramKey);
    code = applyStripeEnumColors(layout, request.textTint, request.usedAccentColor);
    // A request without colours leaves the remembered tint alone; reapplyTextTint relies on this,
    // as it passes none.
    if (failed(code) || !hasColors || request.usedAccentColor)
        return code;
    return slide.tags().add(textTintTag, QString::number(request.textTint));
}

int KStripeEnumerationDataService::currentTextTint() const
{
    _Slide* slide = getCurrentSlide();
    // A missing or unreadable tag gives 0, the value for no choice.
    return slide ? slide->tags().value(textTintTag).toInt() : 0;
}

HRESULT KStripeEnumerationDataService::reapplyTextTint(_Slide& slide, const QString& diagramKey)
{
    const int tint = slide.tags().value(textTintTag).toInt();
    return tint == 0 ? S_OK : applyTextTint(slide, {diagramKey, {}, tint, false});
}

// --- contrast ---

namespace
{

// On white, 255, a text of grey 200 differs by 55 and is changed; one of grey 100 differs by 155
// and stays.
constexpr int leastDifference = 80; // of greys from 0 to 255
// Greys from 128 on count as light, 127 itself as dark.
constexpr int lightGround = 127;

// Accents stay what they are and become lighter or darker; other colours keep their hue.
Color readableOn(int grey, const Color& own, const QColor& seen)
{
    const bool isLight = grey > lightGround;
    Color color = own;
    if (isAccent(own.getScheme())) {
        // On light ground an accent that had been lightened goes back to 0, its plain form; one at
        // 0 or below goes to -0.5. On dark ground it gets 0.8.
        const double darker = own.brightness() > 0 ? 0 : -0.5; // the accent itself may be too light
        color.setBrightness(isLight ? darker : 0.8);
        return color;
    }
    // Lightness 0 gives black and 255 gives white, whatever the hue and saturation.
    color.setRgb(QColor::fromHsl(seen.hslHue(), seen.hslSaturation(), isLight ? 0 : 255).rgb());
    return color;
}

} // namespace

HRESULT KStripeEnumerationDataService::fixTextContrast(_Slide& slide)
{
    return fixTextContrast(slide, collectSlideShapes(slide.shapes(), Collect::Leaves));
}

// Goes text by text and stops at the first colour that can't be set; texts changed before that
// keep their new colour. Without grounds it fails before touching a text.
HRESULT KStripeEnumerationDataService::fixTextContrast(_Slide& slide, const DrawingShapes& shapes)
{
    const SlideGrounds grounds(slide);
    if (grounds.isNull())
        return E_FAIL;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (drawing::AbstractShape* drawn : shapes) {
        const TextFrame frame = drawn->api().textFrame();
        const TextRange text = frame.hasText() == TriTrue ? frame.textRange() : TextRange();
        // Gradients and other fills have no single colour to compare, so those texts are left
        // alone.
        if (text.isNull() || text.font().fill().kind() != drawing::FillType::Solid)
            continue;
        const std::optional<QColor> ground = grounds.behind(shapeTextBounds(&drawn->api()));
        const Color own = text.font().color();
        // The theme is needed to turn a scheme colour into the one that is seen.
        const QColor seen = own.toQColor(&theme);
        const int grey = ground ? qGray(ground->rgb()) : 0;
        // Where no ground can be told, the text stays as it is.
        if (!ground || std::abs(qGray(seen.rgb()) - grey) >= leastDifference)
            continue;
        if (const HRESULT code = text.font().setColor(readableOn(grey, own, seen)); failed(code))
            return code;
    }
    return S_OK;
}
