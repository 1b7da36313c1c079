/*
 * Sorts shapes into the items of the diagrams they belong to and makes one shape of each item. An
 * item is known by its diagram and its number there, both read from the shape's unit tags.
 * shapesByItems collects the lists, and groupItems takes such lists and groups what is not one
 * shape yet.
 */
#include "zenpando/effects/animation/items/item_groups.h"

#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/engine/structure_codes.h"

#include "host/document/shape.h"
#include "host/document/shaperange.h"

#include <QStringList>

#include <map>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Two diagrams of one slide may have the same design, but never the same first number.
QString diagramOf(const KBeautifyUnitBase& unit)
{
    return QStringList{unit.templateCategory(), unit.templateIndex(), unit.diagramGroupCode(), unit.unitTypePrefix(),
                       unit.topIndex()}
        .join(QLatin1Char('*'));
}

struct ItemKey {
    QString diagram;
    int number = 0;

    bool operator==(const ItemKey&) const = default;
};

// An earlier animation may have grouped an item: the group has no tags, its members agree.
std::optional<ItemKey> itemOf(Shape& shape)
{
    std::optional<ItemKey> common;
    // Groups are searched to their innermost members. Members with numbers 2 and 2 make the group
    // item 2; 2 and 3, or one member without an item, leave it without any.
    for (Shape* member : shape.groupItems()) {
        const std::optional<ItemKey> item = itemOf(*member);
        if (!item || (common && *common != *item))
            return {};
        common = item;
    }
    if (common)
        return common;
    const KBeautifyShapeUnit unit(&shape);
    const QStringList numbers = unit.unitIndex().split(QLatin1Char('_'));
    if (!isHeadItemUnitType(unit.unitType()) || numbers.size() < 2)
        return {};
    // The second number is the item's: "1_3_2" belongs to item 3.
    return ItemKey{diagramOf(unit), numbers[1].toInt()};
}

} // namespace

std::vector<DrawingShapes> shapesByItems(const DrawingShapes& shapes)
{
    QStringList diagrams;
    std::map<std::pair<int, int>, DrawingShapes> items; // by the diagram's place in the list and the item's number
    for (drawing::AbstractShape* shape : shapes) {
        Shape* api = getApiShape(shape);
        if (!api)
            continue;
        const std::optional<ItemKey> item = itemOf(*api);
        if (!item)
            continue;
        if (!diagrams.contains(item->diagram))
            diagrams.append(item->diagram);
        // The map sorts by diagram in order of appearance, then by number: A2, B1, A1 come out as
        // A1, A2, B1. Shapes within an item keep the order of the list.
        items[{diagrams.indexOf(item->diagram), item->number}].push_back(shape);
    }
    std::vector<DrawingShapes> lists;
    for (const auto& [key, item] : items)
        lists.push_back(item);
    return lists;
}

HRESULT groupItems(const std::vector<DrawingShapes>& items, DrawingShapes* groups)
{
    for (const DrawingShapes& item : items) {
        const DrawingShapes whole = toTopLevelShapes(item);
        // A single shape stands for its item as it is, so no group is made around it.
        if (whole.size() == 1) {
            groups->push_back(whole.front());
            continue;
        }
        Shape* group = makeShapeRange(whole, false).group();
        // Groups made for earlier items stay on the slide and in the list when a later one fails.
        if (!group)
            return E_FAIL;
        groups->push_back(&group->drawing());
    }
    return S_OK;
}
