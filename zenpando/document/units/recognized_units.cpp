/*
 * Writes a recognised diagram into the tags of its shapes, and looks up or describes single
 * recognised units. Tagging goes through the groups and then the other units, and replaces the
 * tags of each shape that it finds. The identity built for a unit uses the same template index,
 * group code and local version as the tags, so the constants below must serve both.
 */
#include "zenpando/document/units/recognized_units.h"

#include "zenpando/core/services/irecognizeddiagrams.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <utility>

namespace
{

const QString recognizedTemplate = QString::number(recognizedTemplateIndex);
const QString recognizedGroupCode = QStringLiteral("l1-1");
const QString localVersion = QStringLiteral("2.0");

HRESULT tagUnit(_Slide& slide, const RecognizedUnit& unit, size_t groupCount, RecognizedBy by)
{
    // A unit without a type, a shape that is gone and a group all count as success, so the rest of
    // the diagram still gets its tags.
    Shape* shape = unit.unitType.isEmpty() ? nullptr : slide.shapes().findById(unit.shapeId);
    if (!shape || shape->type() == ShapeType::Group)
        return S_OK;
    const bool isNew = by == RecognizedBy::Service;
    // With two groups, "l_h_f" at "1_2_1" gets the id "diagram19882022_2*l_h_f*1_2_1".
    const QString id = QStringLiteral("diagram%1_%2*").arg(recognizedTemplate).arg(groupCount) + unit.unitType +
                       QLatin1Char('*') + unit.unitIndex;
    // The whole list must be built before the tags are cleared, because its last two values are
    // read from the old tags.
    const std::pair<QString, QString> tags[] = {
        {TagKey::beautifyFlag, TagKey::beautifyFlagValue},
        {TagKey::unitType, unit.unitType},
        {TagKey::unitIndex, unit.unitIndex},
        {TagKey::unitId, id},
        {TagKey::templateIndex, recognizedTemplate},
        {TagKey::tagVersion, isNew ? QStringLiteral("3.0") : localVersion},
        {TagKey::diagramVersion, isNew ? QStringLiteral("3") : QString()},
        {TagKey::diagramGroupCode, recognizedGroupCode},
        {TagKey::unitSubType, unit.subType},
        // By these an uploaded copy gets its full pictures back.
        {TagKey::originalShape, shape->tags().value(TagKey::originalShape)},
        {TagKey::originalShapeId, shape->tags().value(TagKey::originalShapeId)},
    };
    if (const HRESULT code = shape->tags().clear(); failed(code))
        return code;
    for (const auto& [name, value] : tags) {
        // Empty values leave no tag behind, such as the diagram version of a diagram found by
        // local rules, or a missing subtype.
        if (value.isEmpty())
            continue;
        if (const HRESULT code = shape->tags().add(name, value); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

RecognizedUnit* recognitionRecord(Shape& shape)
{
    IRecognizedDiagrams* diagrams = recognizedDiagrams();
    // The order matters: a freed shape must be ruled out before it is asked for its page.
    if (!diagrams || shape.isFree() || shape.page().kind() != PageKind::Slide)
        return nullptr;
    return diagrams->findRecognizedShape(shape.presentation().id(), shape.page().id(), shape.id());
}

UnitIdentity recognizedIdentity(const RecognizedUnit& unit)
{
    UnitIdentity identity{unit.unitType, unit.unitIndex};
    identity.templateCategory = QStringLiteral("diagram");
    identity.templateIndex = recognizedTemplate;
    identity.diagramGroupCode = recognizedGroupCode;
    identity.tagVersion = localVersion;
    // Without a subtype the identity keeps its own default.
    if (!unit.subType.isEmpty())
        identity.unitSubType = unit.subType;
    return identity;
}

HRESULT tagRecognizedDiagram(_Slide& slide, const RecognizedDiagram& diagram, RecognizedBy by)
{
    // A copy, so that the other units can be appended as one more group. The count in the ids
    // comes from the diagram itself and leaves them out.
    std::vector<std::vector<RecognizedUnit>> all = diagram.groups;
    all.push_back(diagram.others);
    for (const std::vector<RecognizedUnit>& units : all)
        for (const RecognizedUnit& unit : units)
            if (const HRESULT code = tagUnit(slide, unit, diagram.groups.size(), by); failed(code))
                return code;
    return S_OK;
}
