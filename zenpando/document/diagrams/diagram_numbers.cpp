/*
 * Keeps diagrams of one template on a page apart by raising the first number in the indexes of
 * newly added units. Shapes are compared by a key made of their template's tags: the highest
 * number among the page's older shapes is what the new ones are shifted by. For copies, the items
 * per diagram are counted first, and only shapes that make up a whole diagram go on to the
 * renumbering.
 */
#include "zenpando/document/diagrams/diagram_numbers.h"

#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"

#include <QHash>
#include <QSet>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// What all diagrams of one kind and template have in common; empty for other shapes.
QString templateOf(const KPandoBeautifyUnit& unit)
{
    if (!unit.isBeautifyUnit() || !unit.isTypePrefixGraphic())
        return {};
    return QStringList{unit.templateCategory(), unit.templateIndex(), unit.diagramGroupCode(), unit.unitTypePrefix()}
        .join(QLatin1Char('*'));
}

QString diagramOf(Shape* shape) // empty for other shapes
{
    const KPandoBeautifyUnit unit(shape);
    const QString name = templateOf(unit);
    return name.isEmpty() ? name : name + QLatin1Char('*') + unit.topIndex();
}

// Which items of each diagram are among the shapes.
QHash<QString, QSet<QString>> itemsByDiagram(const DrawingShapes& shapes)
{
    QHash<QString, QSet<QString>> items;
    for (drawing::AbstractShape* shape : shapes)
        if (const QString diagram = diagramOf(getApiShape(shape)); !diagram.isEmpty())
            items[diagram].insert(KPandoBeautifyUnit(getApiShape(shape)).unitIndex().section(QLatin1Char('_'), 0, 1));
    return items;
}

// Moves the first part of the index, so "1_2_1" with a delta of 2 becomes "3_2_1". The id repeats
// the index as its third part and has to follow; an id without exactly three parts stays as it is.
HRESULT shiftNumber(KPandoBeautifyUnit& unit, int delta)
{
    const QString index = shiftUnitIndex(unit.unitIndex(), FirstPart, delta);
    if (const HRESULT code = unit.setTag(TagKey::unitIndex, index); failed(code))
        return code;
    QStringList id = unit.tagValue(TagKey::unitId).split(QLatin1Char('*'));
    if (id.size() != 3)
        return S_OK;
    id[2] = index;
    return unit.setTag(TagKey::unitId, id.join(QLatin1Char('*')));
}

} // namespace

HRESULT renumberNewDiagrams(SlideBase& page, const ShapeRange& added, DiagramUnitIndexOptions options)
{
    const DrawingShapes newShapes = collectRangeShapes(added, Collect::Leaves);
    if (options.copyMode && !options.keepBeautify) {
        for (drawing::AbstractShape* shape : newShapes)
            if (const HRESULT code = getApiShape(shape)->tags().remove(TagKey::beautifyFlag); failed(code))
                return code;
        return S_OK;
    }
    // The new shapes are on the page already. Counted among the others, they would raise the
    // number that they are to be shifted by.
    const QSet<drawing::AbstractShape*> isNew(newShapes.begin(), newShapes.end());
    QHash<QString, int> highest; // number in use, by template
    for (drawing::AbstractShape* shape : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        const KPandoBeautifyUnit unit(getApiShape(shape));
        if (const QString name = templateOf(unit); !name.isEmpty() && !isNew.contains(shape))
            highest[name] = qMax(highest.value(name), unit.topIndex().toInt());
    }
    // All new shapes of a template move by the same delta, so several new diagrams also stay
    // apart: with 2 in use, new numbers 1 and 2 become 3 and 4. Shapes outside diagrams have an
    // empty key, which is never stored, so their delta is 0.
    for (drawing::AbstractShape* shape : newShapes) {
        KPandoBeautifyUnit unit(getApiShape(shape));
        const int delta = highest.value(templateOf(unit));
        if (delta == 0)
            continue;
        if (const HRESULT code = shiftNumber(unit, delta); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT separateCopiedDiagrams(const ShapeRange& copies)
{
    if (copies.count() == 0)
        return S_OK;
    // The first copy decides on the page, so all copies have to stand on the same one.
    SlideBase& page = copies.item(1)->page();
    const DrawingShapes added = collectRangeShapes(copies, Collect::Leaves);
    DrawingShapes others = collectSlideShapes(page.shapes(), Collect::Leaves);
    std::erase_if(others, [&](auto* shape) { return std::ranges::find(added, shape) != added.end(); });
    const auto copied = itemsByDiagram(added);
    const auto there = itemsByDiagram(others);
    std::vector<Shape*> whole;
    for (drawing::AbstractShape* shape : added) {
        const QString diagram = diagramOf(getApiShape(shape));
        const int items = copied.value(diagram).size();
        // With three items on the page, a copy of one stays in its diagram, while a copy of two or
        // more becomes a new one. In a diagram with a single item, that item is the whole. Shapes
        // outside diagrams count 0 items and are left out.
        if (items > 1 || (items == 1 && there.value(diagram).size() == 1))
            whole.push_back(getApiShape(shape));
    }
    return renumberNewDiagrams(page, ShapeRange(std::move(whole)));
}

} // namespace BEAUTIFYDOCUMENT

HRESULT ZenPandoInterface::afterCopyShapes(const ShapeRange& copies)
{
    return BEAUTIFYDOCUMENT::separateCopiedDiagrams(copies);
}
