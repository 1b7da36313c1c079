/*
 * Carries the look of a slide's own text over to placeholders. The format travels by pickUp on the
 * source and applyPickedUp on the target, so no other pickUp may come between the two. The body
 * variant also copies the font itself, and the two copy functions at the end work on their own,
 * without a pick-up.
 */
#include "zenpando/theme/template/standard/pickupplaceholdershape.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/theme/template/standard/slideshapes.h"

namespace theme_template
{

namespace
{

constexpr float footerSize = 12; // points

// Returns a shape only if its format has really been picked up; the callers can then apply it at
// once.
Shape* pickUpUnit(_Slide& slide, const QString& unitType)
{
    Shape* shape = SlideShapes(slide).findUnitShape(unitType);
    return shape && shape->hasTextFrame() == TriTrue && succeeded(shape->pickUp()) ? shape : nullptr;
}

bool showsPrompt(const Shape& shape)
{
    return shape.isPlaceholder() && shape.visible() == TriTrue && !shape.textFrame().textRange().text().isEmpty();
}

} // namespace

HRESULT PickUpPlaceholderShape::pickUp(_Slide& slide, const QString& unitType, Shapes& targets, PlaceholderType type)
{
    if (!pickUpUnit(slide, unitType))
        return E_FAIL;
    for (Shape* target : targets.range())
        if (showsPrompt(*target) && target->placeholderType() == int(type))
            return target->applyPickedUp();
    // Reached when no target fits, which is no failure.
    return S_OK;
}

HRESULT PickUpPlaceholderBodyShape::pickUp(_Slide& slide, const QString& unitType, Shapes& targets)
{
    const Shape* source = pickUpUnit(slide, unitType);
    if (!source)
        return E_FAIL;
    for (Shape* target : targets.range()) {
        const auto kind = PlaceholderKind(target->placeholderKind());
        if (!showsPrompt(*target) || placeholder::isTitle(kind))
            continue;
        Font font = target->textFrame().textRange().font();
        // Read before copyFont overwrites it. From a source of 20 points, a slide number of 10
        // goes back to 10, other headers and footers end at 12 and the rest keep 20.
        const float ownSize = font.size();
        if (failed(copyFont(source->textFrame().textRange().font(), font, true)) || failed(target->applyPickedUp()))
            continue;
        if (placeholder::isHeaderOrFooter(kind))
            font.setSize(kind == PlaceholderKind::SlideNumber ? ownSize : footerSize);
    }
    return S_OK;
}

HRESULT copyFont(const Font& from, Font to, bool withColour)
{
    constexpr int mixed = -2;
    HRESULT code = withColour ? to.setColor(from.color()) : S_OK;
    // A size that isn't positive, a mixed bold or an empty name is skipped. The first setter to
    // fail ends the copying, with the earlier ones already in effect.
    if (succeeded(code) && from.size() > 0)
        code = to.setSize(from.size());
    if (succeeded(code) && from.bold() != mixed)
        code = to.setBold(from.bold() == TriTrue);
    if (succeeded(code) && !from.name().isEmpty())
        code = to.setName(from.name());
    return code;
}

HRESULT copyParagraphFormat(const TextFrame& from, const TextFrame& to)
{
    if (from.isNull() || to.isNull())
        return E_FAIL;
    const ParagraphFormat source = from.textRange().paragraphFormat();
    ParagraphFormat target = to.textRange().paragraphFormat();
    HRESULT code = S_OK;
    // Compares only whether there are bullets. A numbered source leaves a target with character
    // bullets alone, but gives character bullets to a plain one.
    if (const bool isPlain = source.bulletKind() == BulletNone; isPlain != (target.bulletKind() == BulletNone))
        code = target.setBulletKind(isPlain ? BulletNone : BulletCharacter);
    return failed(code) || source.alignment() == AlignMixed ? code : target.setAlignment(source.alignment());
}

} // namespace theme_template
