/*
 * Answers what diagram a slide holds by filling a map that the caller passes in. The call for a
 * slide builds the units first, since buildDiagramInfo only searches them by key; describeDiagram
 * then writes the origin of the unit found and nests the description of its items. A text slide
 * takes another way: its paragraphs are read as a list that could become a diagram.
 */
#include "zenpando/beautify/info/diagram_info.h"

#include "zenpando/beautify/info/unitinfotree.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/paragraph_units.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

void describeDiagram(const KPandoBeautifyUnit& diagram, QVariantMap description, QVariantMap& info)
{
    UnitInfoTree tree;
    tree.build(diagram.children(), description);
    // Asked only after build, which reads the children that are to be counted.
    description.insert(QStringLiteral("diagCnt"), tree.diagramCountName());
    description.insert(QStringLiteral("uid"), diagram.fullUnitId());

    info.insert(QStringLiteral("category"), diagram.templateCategory());
    info.insert(QStringLiteral("tdx"), diagram.templateIndex());
    info.insert(QStringLiteral("diagGroupCode"), diagram.diagramGroupCode());
    // Inserted last, because the map takes a copy that later entries in the description would not
    // reach.
    info.insert(unitTypeShortName(diagram.unitTypeLetter()), description);
}

HRESULT buildDiagramInfo(const KBeautifySlide& slide, const QString& unitKey, QVariantMap& info)
{
    const KPandoBeautifyUnit* diagram = slide.findUnitByKey(unitKey, true);
    if (!diagram)
        return E_FAIL;
    describeDiagram(*diagram, {{QStringLiteral("dSubTp"), diagram->diagramSubType()}}, info);

    const QString firstVersion = QStringLiteral("2.0");
    const QString version = diagram->tagVersion().isEmpty() ? firstVersion : diagram->tagVersion();
    info.insert(QStringLiteral("modelType"), 0);
    info.insert(QStringLiteral("version"), version);
    // A diagram without a version tag counts as 2.0 and gets a scheme entry, even an empty one;
    // one tagged 3.0 gets none.
    if (version == firstVersion)
        info.insert(QStringLiteral("scheme"), diagram->tagValue(QStringLiteral("scheme")));
    return S_OK;
}

bool hasChartMapOrIconContent(KBeautifySlide& slide)
{
    // The group code can settle the answer alone, and then the units are not built.
    const QString groupCode = slide.diagramGroupCode();
    if (std::any_of(groupCode.begin(), groupCode.end(), isUnitTypeEpsilon))
        return true;
    slide.buildUnits();
    const std::vector<KPandoBeautifyUnit*> units = slide.units();
    return std::any_of(units.begin(), units.end(), [](const KPandoBeautifyUnit* unit) {
        const QString& type = unit->unitType();
        return std::any_of(type.begin(), type.end(), isChartUnitType) ||
               unit->diagramModelType() == QLatin1String("map");
    });
}

HRESULT KBeautifyOperations::getSlideDiagramInfo(_Slide& slide, const QString& unitKey, QVariantMap& info)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    return buildDiagramInfo(units, unitKey, info);
}

HRESULT KBeautifyOperations::getTextSlideDiagramType(_Slide& slide, QVariantMap& info)
{
    text::TextBody* body = getShapeTextBody(getDrawingShape(KBeautifySlide(&slide).textBodyShape()));
    if (!body)
        return E_FAIL;
    const ListOutline list = listOutlineOf(*body);
    info.insert(QStringLiteral("diagramType"), list.diagramType);
    info.insert(QStringLiteral("diagramCnt"), list.itemCount);
    return S_OK;
}
