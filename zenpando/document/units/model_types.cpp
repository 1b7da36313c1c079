/*
 * Sorts drawing shapes by model type and by diagram type. Each shape is wrapped in a short-lived
 * unit, whose tags and unit type are tried from the most particular sign to the most general, so
 * the order of the tests is part of the result. A separate query asks whether a plugin for online
 * table styles is configured.
 */
#include "zenpando/document/units/model_types.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/units/kpandorecognizedunit.h"
#include "zenpando/document/units/scenemodel.h"

#include "host/addons/kpluginmanager.h"
#include "host/document/shape.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

const QString invalid = QStringLiteral("invalid model type");
const QString normal = QStringLiteral("normal");
const QString stripeEnum = QStringLiteral("stripeEnum");

} // namespace

QString shapeModelType(drawing::AbstractShape* shape)
{
    if (!shape)
        return invalid;
    const KPandoRecognizedUnit unit(getApiShape(shape));
    // Both tags are read before isBeautifyUnit, so they name the type even where the unit's flag
    // says no.
    if (!unit.tagValue(TagKey::tableBeautify).isEmpty())
        return QStringLiteral("smartTable");
    if (!unit.tagValue(TagKey::placingPicture).isEmpty())
        return QStringLiteral("placingPicture");
    if (!unit.isBeautifyUnit())
        return invalid;
    // A scene model goes before the diagram in the unit type, so its own type is the answer where
    // both would fit.
    if (const SceneModel* model = SceneModel::ofTags(unit))
        return model->type;

    const QString diagram = graphicTypeAbove(unit.unitType());
    if (diagram.isEmpty())
        return invalid;
    if (isUnitTypeZeta(diagram))
        return unit.diagramModelType();
    if (isUnitTypeEpsilon(diagram))
        return QStringLiteral("numdgm");
    if (isUnitTypeL(diagram))
        return stripeEnum;
    // The tagged type is passed on only if it is one of the flash picture models; any other
    // becomes "normal".
    return isFlashPictureModel(unit.diagramModelType()) ? unit.diagramModelType() : normal;
}

QString shapesModelType(const DrawingShapes& shapes)
{
    // The first shape with a particular type speaks for the whole selection. An empty list, or one
    // with invalid shapes only, gives "normal", not "invalid".
    for (drawing::AbstractShape* shape : shapes)
        if (const QString type = shapeModelType(shape); type != normal && type != invalid)
            return type;
    return normal;
}

bool hasStripeEnumShape(const DrawingShapes& shapes)
{
    return std::any_of(shapes.begin(), shapes.end(), [](drawing::AbstractShape* shape) {
        // Compares the tag itself and leaves the unit type aside; null shapes are skipped.
        return shape && getApiShape(shape)->tags().value(TagKey::diagramModelType) == stripeEnum;
    });
}

bool isOnlineTableStyleAvailable()
{
    return ovpluginconfig::isPluginConfiged(QStringLiteral("ovonlinepandotablestyle"));
}

DiagramType diagramTypeOfShape(drawing::AbstractShape* shape)
{
    // A plain unit, so no identity from a recognition record is handed in, unlike in
    // shapeModelType.
    const KPandoBeautifyUnit unit(getApiShape(shape));
    if (!shape || !unit.isBeautifyUnit())
        return DiagramType::None;
    if (SceneModel::ofTags(unit))
        return DiagramType::TimelineItem;
    // The search starts at the parent's path, so the last part of the unit's own type doesn't
    // count.
    const QString diagram = graphicTypeAbove(parentPath(unit.unitType()));
    if (diagram.isEmpty())
        return DiagramType::None;
    if (isUnitTypeZeta(diagram))
        return DiagramType::Combination;
    return isUnitTypeEpsilon(diagram) ? DiagramType::NumberDiagram : DiagramType::Graphic;
}

} // namespace BEAUTIFYDOCUMENT
