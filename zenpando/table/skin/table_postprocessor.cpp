/*
 * Fits a design's table into its place and then gives it a skin, or does just one of the two, as
 * the mode says. Fitting comes first, and its failure ends the run before a colour is touched.
 * giveSkin paints, turns a remaining table style into cell properties and writes the tags last, so
 * they never name a skin that wasn't painted.
 */
#include "zenpando/table/skin/table_postprocessor.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/tablegraphic.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/fit/ktablefitcontext.h"
#include "zenpando/table/skin/ktableskin.h"
#include "zenpando/table/skin/stated_style.h"

namespace
{

constexpr int lastSkin = 4;     // of those that designs have
constexpr double margin = 1.27; // centimetres

TablePalette colorsFor(SlideBase& page, const TablePostProcessContext& context)
{
    const QVector<QColor> theme = BEAUTIFYDOCUMENT::themeColorsOfModel(&page);
    // The deck's colours are used only if its theme can fill a whole palette, which paletteOf
    // relies on; otherwise those of the design serve.
    const bool hasOwn = context.keepsDeckColors && theme.size() >= int(context.schemeColors.size());
    return hasOwn ? KTableSkin::paletteOf(theme) : context.schemeColors;
}

HRESULT giveSkin(Shape& table, const TablePostProcessContext& context)
{
    if (context.skinIndex < firstTableSkin || context.skinIndex > lastSkin)
        return E_FAIL;
    const TablePalette colors = colorsFor(table.page(), context);
    const HRESULT code = KTableSkin::applySkin(&table, context.skinIndex, colors);
    // S_FALSE, for a table without a head row, leaves here as well: no tags are written and its
    // style stays.
    if (code != S_OK)
        return code;
    // Comes after painting, so what the skin has set counts as the cells' own and isn't replaced
    // by the style's look.
    if (!objtable::TableGraphic(*table.table()).styleId().isEmpty())
        if (const HRESULT stated = stateTableStyle(*table.table()); failed(stated))
            return stated;
    const QString skin = QString::number(context.skinIndex);
    Tags& tags = table.tags();
    for (const HRESULT written :
         {tags.add(TagKey::designTableSkin, skin), tags.add(TagKey::designTableColorIndex, context.colorIndex),
          // The look also comes back when rows are inserted, and new colours of the theme reach it.
          KTableSkin::writeTags(table, context.skinIndex, context.colorIndex, colors)})
        if (failed(written))
            return written;
    return S_OK;
}

} // namespace

HRESULT runTablePostProcessor(Shape& table, const TablePostProcessContext& context)
{
    using Context = TablePostProcessContext;
    // Divides the reference size into points: a width of 705 becomes 200.
    constexpr double perPoint = 3.525F;
    QRectF room = context.targetRect;
    // Narrows the room in place, so the test for an empty one must come after it.
    if (const HRESULT code = BEAUTIFYDOCUMENT::clampRectToSlideMargins(&table, &room, margin, margin, margin, margin);
        failed(code))
        return code;
    const bool isKnown = context.mode >= Context::FitAndSkin && context.mode <= Context::FitOnly;
    if (context.kind != Context::ForPresentations || !isKnown || !table.table() || room.isEmpty())
        return E_FAIL;
    if (context.mode != Context::SkinOnly) {
        // A table that gets no skin afterwards must keep its look while it is fitted.
        const bool keepsLook = context.mode == Context::FitOnly;
        const HRESULT code =
            KTableFitContext().fitTableOfDesign(&table, room, context.referenceSize / perPoint, keepsLook);
        if (failed(code))
            return code;
    }
    return context.mode == Context::FitOnly ? S_OK : giveSkin(table, context);
}
