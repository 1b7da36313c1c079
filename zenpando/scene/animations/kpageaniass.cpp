/*
 * Animates the tagged parts of a cover, section or end page in a fixed order. Shapes are picked by
 * their unit tags, sorted by rank and handed to the engine with the demo's slide. Applying clears
 * the whole timeline first, while cleaning and the question whether the slide is animated look at
 * the picked shapes alone.
 */
#include "zenpando/scene/animations/kpageaniass.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/document/slides/kaniassfactory.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Three models share one class; it tells them apart nowhere and goes by the shapes that it finds.
const KAniAssFactoryItem<KPageAniAss> section("sectionTitle");
const KAniAssFactoryItem<KPageAniAss> cover("cover");
const KAniAssFactoryItem<KPageAniAss> end("endPage");

const QString qrCode = QStringLiteral("j"); // the subtype of a picture

// A picture, "i", counts only with the subtype of a QR code, so other pictures get no effects.
// Shapes without unit tags are left out as well.
bool isOfPage(const KBeautifyShapeUnit& unit)
{
    const QString letter = unit.unitTypeLetter();
    return letter == "a" || letter == "b" || unit.unitType() == "e" || (letter == "i" && unit.unitSubType() == qrCode);
}

// The QR code comes first, then the number, the title and the subtitle; each by its index.
int rankOf(Shape* shape)
{
    const KBeautifyShapeUnit unit(shape);
    static const QHash<QString, QString> ranks{{"i", "1"}, {"e", "2"}, {"a", "3"}, {"b", "4"}};
    // The digit of the type and the index are joined as text and read as a number: a code with
    // index 1 gives 11, a title 31, a subtitle 41 and a second subtitle 42.
    return (ranks.value(unit.unitType()) + unit.unitIndex()).toInt();
}

DrawingShapes shapesOfPage(_Slide& slide)
{
    std::vector<Shape*> shapes;
    for (Shape* shape : slide.shapes().range())
        if (isOfPage(KBeautifyShapeUnit(shape)))
            shapes.push_back(shape);
    // Stable, so shapes of equal rank keep their order on the slide.
    std::ranges::stable_sort(shapes, {}, rankOf);
    DrawingShapes drawn;
    for (Shape* shape : shapes)
        drawn.push_back(&shape->drawing());
    return drawn;
}

} // namespace

HRESULT KPageAniAss::applyAnimation(int id, const QString& path, const QString& key, _Slide& slide)
{
    const Demo demo(path, key);
    DrawingShapes shapes = shapesOfPage(slide);
    if (!demo.isValid() || shapes.empty())
        return E_FAIL;
    return animate(slide, demo, id, [&] {
        // Takes effects off all shapes, also those that are no part of the page. Decorations have
        // to go separately, as they are shapes and not effects.
        HRESULT code = clearSlideTimeline(&slide);
        if (succeeded(code))
            code = deleteDecorationShapes(&slide, shapes, true, true);
        return failed(code) ? code : applyDiagramAnimationClass(&slide, demo.slide, demo.kind, shapes);
    });
}

HRESULT KPageAniAss::cleanAnimation(_Slide& slide)
{
    const DrawingShapes shapes = shapesOfPage(slide);
    if (shapes.empty())
        return E_FAIL;
    return clean(slide, [&] {
        // Not the whole timeline here: effects that the user gave to other shapes survive the
        // cleaning.
        const HRESULT code = removeShapesEffectsFromSlide(&slide, shapes);
        return failed(code) ? code : deleteDecorationShapes(&slide, shapes, true, true);
    });
}

bool KPageAniAss::isAnimated(_Slide& slide) const
{
    return hasEffects(slide, shapesOfPage(slide));
}

HRESULT KPageAniAss::getExtFilter(_Slide& slide, QJsonObject& filter)
{
    const ShapeRange shapes = slide.shapes().range();
    // Looks at the subtype alone. The filter gets an entry just when no code is there and is never
    // emptied, so callers pass a fresh one.
    if (std::ranges::none_of(shapes, [](Shape* shape) { return KBeautifyShapeUnit(shape).unitSubType() == qrCode; }))
        filter.insert("qr_code", 0);
    return S_OK;
}
