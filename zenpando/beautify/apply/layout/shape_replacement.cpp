/*
 * Copies shapes to a slide, puts copies in the place of other shapes, works out the rotation they
 * carry over, and clears away groups and tags. Replacing is built from the smaller steps: copy,
 * lay out in the old outline, stack, and remove the old shapes last, since their page, outline and
 * position are needed until then.
 */
#include "zenpando/beautify/apply/layout/shape_replacement.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/constraints/constraint_tags.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr float fullTurn = 360;

// Rounding down brings negative angles in as well: -90 becomes 270, and 360 becomes 0.
float withinTurn(float angle)
{
    return angle - fullTurn * std::floor(angle / fullTurn);
}

HRESULT dissolveUnitGroup(Shape& shape)
{
    const ShapeRange members = shape.groupItems();
    const KBeautifyShapeUnit unit(&shape);
    const auto isUnit = [](Shape* member) { return KBeautifyShapeUnit(member).isBeautifyUnit(); };
    // A group stays whole if it is a unit itself, other than of type I, or if none of its direct
    // members is a unit. Units deeper inside don't open it.
    if ((unit.isBeautifyUnit() && !unit.isUnitTypeI()) || std::none_of(members.begin(), members.end(), isUnit))
        return S_OK;

    ShapeRange freed;
    HRESULT code = shape.ungroup(&freed);
    // Freed members may be groups themselves, so each goes through the same test.
    for (auto member = freed.begin(); succeeded(code) && member != freed.end(); ++member)
        code = dissolveUnitGroup(**member);
    return code;
}

} // namespace

HRESULT copyShapesToSlide(_Slide& slide, const ShapeRange& shapes, ShapeRange::Look look, ShapeRange* copies)
{
    std::vector<Shape*> sources = shapes.shapes();
    // From the lowest to the highest, the order in which the copies are expected, so that source i
    // belongs to copy i + 1; items count from 1.
    std::sort(sources.begin(), sources.end(),
              [](const Shape* a, const Shape* b) { return drawing::paintsAbove(b->drawing(), a->drawing()); });
    ShapeRange made;
    HRESULT code = shapes.copyTo(slide, look, &made);
    for (int i = 0; succeeded(code) && i < made.count(); ++i)
        if (const Shape* source = sources[size_t(i)]; source->isPlaceholder())
            code = made.item(i + 1)->ConvertToPlaceHolder(source->placeholderKind());
    // Handed out after a failure too, so the caller can get at what was made.
    if (copies)
        *copies = made;
    return code;
}

HRESULT stackAbove(const ShapeRange& shapes, Shape& other)
{
    // A shape inside a group counts with its outermost group. From index 4, three shapes get 5, 6
    // and 7, so their own order stays.
    int position = getTopLevelShape(&other.drawing())->indexAmongSiblings();
    for (Shape* shape : shapes)
        if (const HRESULT code = shape->setZOrderPosition(++position); failed(code))
            return code;
    return S_OK;
}

HRESULT replaceShapesWith(const ShapeRange& sources, ShapeRange targets, ShapeRange::Look look, double scale)
{
    if (sources.count() == 0 || targets.count() == 0)
        return E_FAIL;
    ShapeRange copies;
    HRESULT code = sources.copyTo(targets.item(1)->page(), look, &copies);
    if (succeeded(code))
        code = layoutShapesInRect(targets.outerRectangle(), copies, true, {}, scale);
    if (succeeded(code))
        code = stackAbove(copies, *targets.item(1));
    // The targets are only removed once everything before has worked.
    return failed(code) ? code : targets.remove();
}

float quadrantResidual(float angle)
{
    constexpr float quarter = fullTurn / 4;
    // The distance to the nearest quarter turn, which may be negative: 100 gives 10, while 80
    // gives -10 and so 350.
    return withinTurn(std::remainder(angle, quarter));
}

float carriedRotation(float axis, float tilt)
{
    // The axis gives the quarter and the tilt the deviation from it: an axis of 95 and a tilt of
    // 10 make 10 + 95 - 5 = 100.
    return withinTurn(quadrantResidual(tilt) + axis - quadrantResidual(axis));
}

HRESULT clearAdjustLayoutIds(_Slide& slide)
{
    HRESULT code = S_OK;
    visitSlideShapeTree(slide, [&](Shape& shape) {
        // Each shape overwrites the code, so the walk has to be told to stop at a failure, or a
        // later success would hide it.
        code = shape.tags().remove(TagKey::adjustLayoutId);
        return succeeded(code);
    });
    return code;
}

HRESULT dissolveUnitGroups(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (const HRESULT code = dissolveUnitGroup(*shape); failed(code))
            return code;
    return S_OK;
}
