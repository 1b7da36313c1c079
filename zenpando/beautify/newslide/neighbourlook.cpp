#include "zenpando/beautify/newslide/neighbourlook.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int farthest = 6;

std::vector<_Slide*> nearestWithContent(_Slide& slide)
{
    Slides& slides = slide.presentation().slides();
    std::vector<_Slide*> found;
    for (int distance = 1; distance <= farthest; ++distance)
        for (const int step : {-distance, distance}) {
            _Slide* other = slides.item(slide.index() + step);
            const int code = other ? other->layoutCode() : int(LayoutTitle);
            if (code != LayoutTitle && code != LayoutSectionHeader && other->shapes().count() > 0 && found.size() < 2)
                found.push_back(other);
        }
    return found;
}

bool haveOneGround(_Slide& one, _Slide& other)
{
    return one.followMasterBackground() == other.followMasterBackground() &&
           (one.followMasterBackground() || singleShapeRangesEqual(one.background(), other.background()));
}

// The same words, or none.
bool standsOn(_Slide& slide, Shape& shape)
{
    const QString text = getShapeTextRange(&shape).text();
    return std::ranges::any_of(slide.shapes().range().shapes(), [&](Shape* other) {
        return shapesEquivalent(&shape.drawing(), &other->drawing()) && getShapeTextRange(other).text() == text;
    });
}

} // namespace

HRESULT takeLookOfNeighbours(_Slide& slide)
{
    const std::vector<_Slide*> neighbours = nearestWithContent(slide);
    if (neighbours.empty() || neighbours.front()->design() != slide.design())
        return S_OK;
    _Slide& model = *neighbours.front();
    _Slide& other = *neighbours.back();

    HRESULT code = S_OK;
    if (!model.displayMasterShapes() && !other.displayMasterShapes())
        code = slide.setDisplayMasterShapes(false);
    if (succeeded(code) && !model.followMasterBackground() && haveOneGround(model, other)) {
        code = slide.setFollowMasterBackground(false);
        if (succeeded(code))
            code = slide.background().item(1)->setFill(model.background().item(1)->fill());
    }
    std::vector<Shape*> shared;
    if (&model != &other)
        for (Shape* shape : model.shapes().range())
            if (!shape->isPlaceholder() && !shape->drawing().isGroup() && !KBeautifyShapeUnit(shape).isBeautifyUnit() &&
                standsOn(other, *shape))
                shared.push_back(shape);
    if (failed(code) || shared.empty())
        return code;
    ShapeRange copies;
    code = ShapeRange(shared).copyTo(slide, ShapeRange::TargetLook, &copies);
    for (int number = copies.count(); succeeded(code) && number > 0; --number)
        code = copies.item(number)->zOrder(Shape::ToBack);
    return code;
}
