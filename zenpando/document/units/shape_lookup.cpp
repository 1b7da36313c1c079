/*
 * Collects shapes by what their unit tags, a recognition or their ids say, and turns them into
 * ranges or the user's selection. The lookups wrap a shape in a temporary KPandoBeautifyUnit to
 * read its tags, while collectUnitTree walks units that were built before. Results meet in
 * selectSlideShapes, which either fills the caller's range or selects. The functions at the end
 * dissolve groups, downwards from a shape or from the outermost group inwards.
 */
#include "zenpando/document/units/shape_lookup.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QStringList>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool isPlainShape(Shape* shape)
{
    const KPandoBeautifyUnit unit(shape);
    return !unit.isBeautifyUnit() && !unit.isHostValueInRange() && !unit.isInCurrentRecognizedUnit();
}

// "1_2" is the start of "1_2_1", not of "1_20".
bool startsWithPath(const QString& path, const QString& start)
{
    return path == start || path.startsWith(start + QLatin1Char('_'));
}

// Reads five parts without checking, so the caller has to make sure of their number. The first
// three must be equal, the last two are starts: type "l" with index "1_2" takes a unit "l_h_t" at
// "1_2_1".
bool matchesKey(const KPandoBeautifyUnit& unit, const QStringList& key)
{
    return unit.templateCategory() == key[0] && unit.templateIndex() == key[1] && unit.diagramGroupCode() == key[2] &&
           unit.unitType().startsWith(key[3]) && startsWithPath(unit.unitIndex(true), key[4]);
}

} // namespace

HRESULT selectSlideShapes(const DrawingShapes& shapes, bool topLevel, ShapeRange* out)
{
    ShapeRange range = makeShapeRange(topLevel ? toTopLevelShapes(shapes) : shapes, false);
    if (!out)
        return range.select();
    *out = range;
    return S_OK;
}

HRESULT selectUnitShapes(const std::vector<KPandoBeautifyUnit*>& units, ShapeRange* out)
{
    return selectSlideShapes(collectUnitTree(units), true, out);
}

DrawingShapes collectUnitTree(const std::vector<KPandoBeautifyUnit*>& units)
{
    DrawingShapes found;
    for (const KPandoBeautifyUnit* unit : units) {
        // Such a unit is never added itself; its children stand for it, at any depth.
        if (unit->isTypeHOrGraphic()) {
            const DrawingShapes below = collectUnitTree(unit->children());
            found.insert(found.end(), below.begin(), below.end());
            continue;
        }
        if (unit->shape()) {
            found.push_back(getDrawingShape(unit->shape()));
            continue;
        }
        // Without a shape of its own, a unit is known by the ids in its extInfo. Ids that lead to
        // no shape are skipped.
        for (int i = 0; i < unit->extInfo().shapeIds.size(); ++i)
            if (Shape* shape = unit->extInfoShape(i))
                found.push_back(getDrawingShape(shape));
    }
    return found;
}

HRESULT collectSlideUnits(_Slide* slide, const QString& key, DrawingShapes* out)
{
    // Empty parts are dropped before the count, so "diagram**g*l*1" has four parts and fails
    // instead of matching anything.
    const QStringList parts = key.split(QLatin1Char('*'), Qt::SkipEmptyParts);
    if (!slide || !out || parts.size() != 5)
        return E_FAIL;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide->shapes(), Collect::GroupsAndLeaves)) {
        const KPandoBeautifyUnit unit(getApiShape(shape));
        // Matches are appended; what the caller's list already holds stays in it.
        if (unit.isBeautifyUnit() && matchesKey(unit, parts))
            out->push_back(shape);
    }
    return S_OK;
}

bool hasPlainShapes(_Slide* slide, bool* allPlain)
{
    bool somePlain = false;
    bool someOther = false;
    const DrawingShapes shapes = slide ? collectSlideShapes(slide->shapes(), Collect::TopLevel) : DrawingShapes();
    for (drawing::AbstractShape* shape : shapes) {
        // A plain group is opened and its leaves are judged one by one, so a single group can set
        // both flags. A group that is itself a unit counts as one shape that isn't plain. On an
        // empty slide neither flag is set: the answer is false, yet allPlain becomes true.
        drawing::GroupShape* group = isPlainShape(getApiShape(shape)) ? shape->asGroup() : nullptr;
        for (drawing::AbstractShape* leaf :
             group ? collectGroupChildren(*group, Collect::Leaves) : DrawingShapes{shape})
            (isPlainShape(getApiShape(leaf)) ? somePlain : someOther) = true;
    }
    if (allPlain)
        *allPlain = !someOther;
    return somePlain;
}

Shape* findShapeById(_Slide* slide, int id)
{
    return slide ? getApiShape(getTopLevelShape(getDrawingShape(slide->shapes().findById(id)))) : nullptr;
}

Shape* findShapeByTagValue(_Slide* slide, const QString& name, const QString& value)
{
    if (!slide || value.isEmpty())
        return nullptr;
    const bool mustBePicture = name == TagKey::creativeCropPictureId || name == TagKey::changeFlashPictureId;
    const ShapeRange shapes = slide->shapes().range();
    const auto found = std::find_if(shapes.begin(), shapes.end(), [&](Shape* shape) {
        return shape->tags().value(name) == value && (!mustBePicture || isPictureShape(getDrawingShape(shape)));
    });
    return found == shapes.end() ? nullptr : *found;
}

HRESULT processSlideShapeTrees(_Slide* slide)
{
    if (!slide)
        return E_FAIL;
    // The range is taken once, before the first group is dissolved. Groups that come free on the
    // way are reached through the recursion of processShapeTree.
    for (Shape* shape : slide->shapes().range())
        if (const HRESULT code = processShapeTree(shape); failed(code))
            return code;
    return S_OK;
}

HRESULT processShapeTree(Shape* shape)
{
    if (!isGroupApiShape(shape))
        return S_OK;
    // The members are known once the group is dissolved, so the work goes from the outside in. On
    // a failure the groups dissolved so far stay so, which is why the caller's step is needed.
    ShapeRange members;
    if (const HRESULT code = shape->ungroup(&members); failed(code))
        return code;
    for (Shape* member : members)
        if (const HRESULT code = processShapeTree(member); failed(code))
            return code;
    return S_OK;
}

HRESULT ungroupWithAncestors(Shape* shape)
{
    if (!shape)
        return E_FAIL;
    // Goes up first and dissolves on the way back, so the outermost group goes first and each
    // inner one is free of its parent when its turn comes.
    if (Shape* group = shape->parentGroup())
        if (const HRESULT code = ungroupWithAncestors(group); failed(code))
            return code;
    return shape->type() == ShapeType::Group ? shape->ungroup(nullptr) : S_OK;
}

} // namespace BEAUTIFYDOCUMENT
