/*
 * Gives each shape of a diagram one theme colour from a list, set directly or read from JSON, and
 * leaves the colouring to ColorMatchContext. The type of the first shape settles for the whole
 * diagram whether unit indexes are read by item or by level.
 */
#include "zenpando/theme/colour/match/diagramcolorconfig.h"

#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/theme/colour/color_values.h"
#include "zenpando/theme/colour/match/colormatchcontext.h"

#include <QJsonArray>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;
using namespace theme_color;

namespace
{

// From 1.
int colorNumberOf(const QString& unitIndex, bool isByLevel)
{
    // By item, "1_3_1" gives its last part but one, 3. By level the number of parts counts:
    // "1_3_1" gives 1 and "1_3_1_1" gives 2.
    const QStringList parts = unitIndex.split(u'_');
    if (isByLevel)
        return std::max(1, parts.size() - 2);
    return parts.size() == 3 || parts.size() == 4 ? parts[parts.size() - 2].toInt() : 1;
}

} // namespace

void DiagramColorConfig::setThemeColorIndexes(const QVector<int>& indexes)
{
    colorScheme = ThemeColors;
    themeColorIndexes = indexes;
    valid = true;
}

void readDiagramColorConfig(DiagramColorConfig& config, const QJsonObject& json)
{
    config.colorScheme = json[u"color_scheme"].toInt(DiagramColorConfig::ThemeColors);
    // Entries are appended, so the config should come in with empty lists. Entries that are no
    // numbers become 0.
    for (const QJsonValue index : json[u"theme_color_indexes"].toArray())
        config.themeColorIndexes.append(index.toInt());
    for (const QJsonValue rgb : json[u"rgbs"].toArray())
        config.rgbs.append(rgb.toString());
    config.valid = !(config.colorScheme == DiagramColorConfig::ThemeColors && config.themeColorIndexes.isEmpty()) &&
                   !(config.colorScheme == DiagramColorConfig::PlainColors && config.rgbs.isEmpty());
}

void applyDiagramColorMatch(const DiagramColorConfig& config, const DrawingShapes& shapes)
{
    const QVector<int>& indexes = config.themeColorIndexes;
    if (!config.valid || shapes.empty() || indexes.isEmpty())
        return;
    Shape* first = getApiShape(shapes.front());
    const bool isByLevel = first && firstPathPart(KPandoBeautifyUnit(first).unitType()) == u'p';
    for (drawing::AbstractShape* drawn : shapes) {
        Shape* shape = getApiShape(drawn);
        if (!shape || shape->isFree() || shape->type() == ShapeType::Group)
            continue;
        const int number = colorNumberOf(KPandoBeautifyUnit(shape).unitIndex(), isByLevel);
        // The list starts again when it runs out: with [7, 9], number 3 gives (3 - 1) % 2 = 0 and
        // so 7. Numbers below 1 are caught first, as the remainder could be negative.
        const int target = number > 0 ? indexes[(number - 1) % indexes.size()] : NoThemeColor;
        if (isThemeIndex(target) && target != DiagramColorConfig::leaveUnchanged)
            ColorMatchContext(*shape, target).apply();
    }
}

bool hasColorMatchValue(Shape& shape)
{
    return !ColorMatchContext::valueOf(shape).isEmpty();
}
