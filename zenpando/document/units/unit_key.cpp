#include "zenpando/document/units/unit_key.h"

#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/document/units/recognized_units.h"

#include <QStringList>

namespace BEAUTIFYDOCUMENT
{

namespace
{

const QLatin1Char separator('_');

// The types of the diagrams that hold the unit, the innermost first.
QStringList diagramTypes(const QString& unitType)
{
    QStringList path = unitType.split(separator, Qt::SkipEmptyParts);
    QStringList types;
    for (; !path.isEmpty(); path.removeLast())
        if (isGraphicUnitType(path.last()))
            types << path.join(separator);
    return types;
}

} // namespace

QString unitKey(drawing::AbstractShape* shape)
{
    return shape ? unitKey(KPandoBeautifyUnit(getApiShape(shape))) : QString();
}

QString unitKey(const KPandoBeautifyUnit& unit)
{
    QStringList types = unit.isBeautifyUnit() ? diagramTypes(unit.unitType()) : QStringList();
    if (types.isEmpty())
        return {};
    // Levels stand below the letters of the type, character for character.
    const auto levelOf = [&](const QString& type) { return unit.layerLevel().mid(type.size() - 1, 1); };
    while (types.size() > 1 && levelOf(types[0]) == levelOf(types[1]))
        types.removeFirst();
    const QString& type = types.first();
    const QStringList index = unit.unitIndex(true).split(separator).mid(0, type.count(separator) + 1);
    return QStringList{unit.templateCategory(), unit.templateIndex(), unit.diagramGroupCode(), type,
                       index.join(separator)}
        .join(QLatin1Char('*'));
}

bool isAiDiagramId(const QString& key)
{
    // Recognised diagrams have no template, but a hundred numbers of their own.
    constexpr int distance = 7;
    constexpr int count = 100;
    const int offset = key.split(QLatin1Char('*'), Qt::SkipEmptyParts).value(1).toInt() - recognizedTemplateIndex;
    return offset >= 0 && offset < count * distance && offset % distance == 0;
}

} // namespace BEAUTIFYDOCUMENT
