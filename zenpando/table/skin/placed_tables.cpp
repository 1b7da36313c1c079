/*
 * Dresses the tables among the shapes that were placed for a design. The arranger registered at
 * the end ties dressTables to the table feature; it turns the look and the entry's size into a
 * context for each table and hands that to runTablePostProcessor.
 */
#include "zenpando/beautify/apply/layout/placed_objects.h"
#include "zenpando/table/skin/table_postprocessor.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"

namespace
{

// A table that the design can't take stays as it is.
HRESULT dressTables(const PlacedObjects& objects, const FeatureResult& features, ShapeRange::Look shapeLook)
{
    const FeatureResult::TableBeautifyInfo& look = *features.tableBeautify;
    const FeatureResult::TableAdjustInfo& size = look.adjustments[objects.entry];
    for (Shape* shape : objects.shapes) {
        if (shape->isFree() || !shape->table())
            continue;
        TablePostProcessContext context;
        // A single shape gets the whole place. Several would land on top of each other there, so
        // each keeps its own frame.
        context.targetRect = objects.shapes.size() == 1 ? objects.place : shape->frame();
        context.skinIndex = look.skinIdx;
        context.schemeColors = look.colors;
        context.keepsDeckColors = shapeLook == ShapeRange::TargetLook;
        context.colorIndex = look.colorIdx;
        context.referenceSize = {size.adjustW, size.adjustH};
        context.kind = look.caller;
        context.mode = look.strategy;
        // The result isn't looked at, so a refused table doesn't hold up the next.
        shape->presentation().transactionTool().change([&] { return runTablePostProcessor(*shape, context); });
    }
    return S_OK;
}

const PlacedObjectsArranger arranger(ArrangingFeature::Table, dressTables);

} // namespace
