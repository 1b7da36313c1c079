/*
 * Gathers figures about the shapes it is handed one by one: pictures, videos, and whether there is
 * a graphic unit or a table with a head. A shape counts for the first of these kinds that fits.
 */
#include "zenpando/document/slides/fetchshapesinfoop.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "host/document/shape.h"
#include "host/document/tags.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool isTableWithHead(Shape& shape)
{
    // A table that cannot be read, or has a single column, counts as one without a head.
    KTableGridModel grid;
    return succeeded(grid.build(&shape)) && grid.columnCount() > 1 && grid.headerRowIndex() > 0;
}

} // namespace

bool FetchShapesInfoOp::visitShape(Shape& shape)
{
    // Once a head is found, the grid is not built again for later shapes.
    if (!m_hasTableHead && isTableWithHead(shape)) {
        m_hasTableHead = true;
        return true;
    }
    if (KPandoBeautifyUnit(&shape).isPictureFillShape())
        countPicture(shape);
    else if (isVideoShape(&shape))
        ++m_videos;
    else if (!m_hasGraphicUnit)
        m_hasGraphicUnit = isGraphicUnitType(firstPathPart(shape.tags().value(TagKey::unitType)));
    return true;
}

void FetchShapesInfoOp::countPicture(Shape& shape)
{
    constexpr float smallestSide = 56; // points
    const Tags& tags = shape.tags();
    const QString type = tags.value(TagKey::unitType);
    if (!type.isEmpty() && type != QLatin1String("d"))
        return;
    // Cut pictures count at any size. Others need 56 points on both sides, so one of 200 by 40 is
    // left out.
    if (isCreativeCropKind(tags.value(TagKey::diagramModelType))) {
        ++m_pictures;
        ++m_cropGroups[tags.value(TagKey::diagramGroupCode)];
    } else if (shape.width() >= smallestSide && shape.height() >= smallestSide) {
        ++m_pictures;
    }
}
