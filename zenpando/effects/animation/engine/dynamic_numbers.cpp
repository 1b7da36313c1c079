/*
 * Copies a template's single counting effect onto one shape and lets the shape's own text decide
 * how long it runs. The text is scanned paragraph by paragraph into number tokens, and the first
 * of them becomes the duration. Type tag and duration are written only after the copy exists, so a
 * failed copy leaves the shape's tags alone.
 */
#include "zenpando/effects/animation/engine/dynamic_numbers.h"

#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/engine/dynamic_number_tags.h"
#include "zenpando/effects/animation/engine/number_tokens.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace animation;

QStringList collectShapeNumbers(drawing::AbstractShape* shape)
{
    QStringList numbers;
    const text::TextBody* body = BEAUTIFYDOCUMENT::getShapeTextBody(shape);
    // A shape without a text body skips the loop and yields an empty list.
    for (int number = 0; body && number < body->paragraphCount(); ++number) {
        const text::TextSpan span = body->paragraph(number);
        numbers += scanNumberTokens(body->text(span.start, span.length));
    }
    return numbers;
}

void animateDynamicNumber(_Slide* slide, const AnimationEffects& templateEffects,
                          const BEAUTIFYDOCUMENT::DrawingShapes& shapes)
{
    constexpr double longest = 9999; // seconds
    Shape* source = templateEffects.size() == 1 ? templateEffects.front()->target() : nullptr;
    if (!source || shapes.size() != 1)
        return;
    AnimationEffect* effect = copyEffectToShape(getOrCreateSlideAnimationRoot(slide), templateEffects.front(),
                                                Trigger::OnClick, shapes.front());
    if (!effect)
        return;
    const KBeautifyShapeUnit sample(source);
    KBeautifyShapeUnit unit(&shapes.front()->api());
    // The end tag is asked first, so a sample that has both gets "4"; with neither, no type is
    // written.
    if (!sample.tagValue(TagKey::dynamicNumberEnd).isEmpty())
        unit.setTag(TagKey::dynamicNumberType, QStringLiteral("4"));
    else if (!sample.tagValue(TagKey::dynamicNumberStart).isEmpty())
        unit.setTag(TagKey::dynamicNumberType, QStringLiteral("3"));
    // "12,500 units" gives 12500, held to 9999; without a number the copied duration stays.
    if (const QStringList numbers = collectShapeNumbers(shapes.front()); !numbers.isEmpty())
        setEffectDuration(effect, float(std::min(numberValue(numbers.first()), longest)));
}
