#include "zenpando/document/shapes/page_art.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

namespace BEAUTIFYDOCUMENT
{

bool isShown(const Shape& shape)
{
    const Shape* group = shape.parentGroup();
    return shape.visible() != TriFalse && (!group || isShown(*group));
}

std::vector<QRectF> artBeside(const SlideBase& slide, const QRectF& place)
{
    std::vector<QRectF> art;
    for (const SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();
         page = page->parentPage()) {
        for (drawing::AbstractShape* shape : collectSlideShapes(page->parentPage()->shapes(), Collect::Leaves)) {
            const QRectF frame = shapeRectF(getApiShape(shape));
            if (!shape->isPlaceholder() && isShown(*getApiShape(shape)) && !frame.intersects(place))
                art.push_back(frame);
        }
    }
    return art;
}

} // namespace BEAUTIFYDOCUMENT
