/*
 * Animates a single diagram, found on the slide by the key set beforehand. What an earlier
 * animation left is removed, the shapes are freed from their groups and grouped anew by item, and
 * the effects of the demo slide go to these groups. Scene events are blocked during both applying
 * and cleaning.
 */
#include "zenpando/scene/animations/knormaldiagramaniass.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/slides/kaniassfactory.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/items/item_groups.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KAniAssFactoryItem<KNormalDiagramAniAss> item("normal");

// The units are built afresh at each call, from the slide as it is now. An unknown key gives an
// empty list, which applying and cleaning turn into E_FAIL.
DrawingShapes shapesOfDiagram(_Slide& slide, const QString& key)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    const KPandoBeautifyUnit* diagram = units.findUnitByKey(key, true);
    DrawingShapes shapes;
    if (diagram)
        for (Shape* shape : diagram->shapes())
            shapes.push_back(&shape->drawing());
    return shapes;
}

// An earlier animation may have grouped the items.
HRESULT removeAnimation(_Slide& slide, const DrawingShapes& shapes)
{
    const DrawingShapes whole = toTopLevelShapes(shapes);
    const HRESULT code = removeShapesEffectsFromSlide(&slide, whole);
    return failed(code) ? code : deleteDecorationShapes(&slide, whole, true, true);
}

} // namespace

HRESULT KNormalDiagramAniAss::applyAnimation(int id, const QString& path, const QString& key, _Slide& slide)
{
    // Declared first and so destroyed last: the block also covers the opening and closing of the
    // demo file.
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockAll);
    const Demo demo(path, key);
    const DrawingShapes shapes = shapesOfDiagram(slide, diagramId());
    if (!demo.isValid() || shapes.empty())
        return E_FAIL;
    return animate(slide, demo, id, [&] {
        // Has to come before the ungrouping, since effects may sit on the old groups and these are
        // found through their shapes.
        HRESULT code = removeAnimation(slide, shapes);
        for (drawing::AbstractShape* shape : shapes)
            if (succeeded(code))
                code = ungroupWithAncestors(getApiShape(shape));
        const std::vector<DrawingShapes> items = shapesByItems(shapes);
        // A diagram without items has its shapes animated one by one. Otherwise grouping fills the
        // targets: four items give four targets, however many shapes they hold.
        DrawingShapes targets = items.empty() ? shapes : DrawingShapes();
        if (succeeded(code) && !items.empty())
            code = groupItems(items, &targets);
        return failed(code) ? code : applyDiagramAnimationClass(&slide, demo.slide, demo.kind, targets);
    });
}

HRESULT KNormalDiagramAniAss::cleanAnimation(_Slide& slide)
{
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockAll);
    const DrawingShapes shapes = shapesOfDiagram(slide, diagramId());
    return shapes.empty() ? E_FAIL : clean(slide, [&] { return removeAnimation(slide, shapes); });
}

bool KNormalDiagramAniAss::isAnimated(_Slide& slide) const
{
    // Asks the outermost groups, as applying puts the effects on groups of items and not on the
    // shapes within.
    return hasEffects(slide, toTopLevelShapes(shapesOfDiagram(slide, diagramId())));
}
