#include "zenpando/theme/template/slide/mirrored_places.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

static HRESULT mirror(const ShapeRange& shapes)
{
    const auto isDrawn = [](Shape* shape) {
        return !shape->isPlaceholder() && std::ranges::none_of(collectRangeShapes(ShapeRange({shape}), Collect::Leaves),
                                                               [](const drawing::AbstractShape* leaf) {
                                                                   return leaf->hasText() || leaf->isPicture();
                                                               });
    };
    for (Shape* shape : shapes) {
        HRESULT code = shape->setLeft(float(shape->page().size().width() - shape->frame().right()));
        if (!failed(code) && isDrawn(shape))
            code = shape->flip(Shape::Horizontal);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// Other slides share the layout: they may read from the left.
static HRESULT takeMirroredLayout(_Slide& slide)
{
    static const QString tag = QStringLiteral("mirroredLayout");
    CustomLayout& given = *slide.layout();
    const QString wanted = QString::number(given.id());
    const std::vector<CustomLayout*>& layouts = slide.master()->layouts();
    const auto known =
        std::ranges::find_if(layouts, [&](CustomLayout* layout) { return layout->tags().value(tag) == wanted; });
    if (known != layouts.end())
        return slide.setLayoutOnly(**known);
    CustomLayout* mirrored = given.copyTo(*slide.master(), -1);
    if (!mirrored || failed(mirrored->tags().add(tag, wanted)))
        return E_FAIL;
    std::vector<Shape*> shapes = mirrored->shapes().range().shapes();
    std::erase_if(shapes, [](const Shape* shape) { return isHeaderOrFooter(*shape); });
    const HRESULT code = mirror(ShapeRange(shapes));
    return failed(code) ? code : slide.setLayoutOnly(*mirrored);
}

void mirrorPlaces(_Slide& slide, const FormerContent& former)
{
    if (!former.directions().areFromTheRight() || !slide.layout())
        return;
    std::vector<Shape*> places = slide.shapes().range().shapes();
    std::erase_if(places, [&](Shape* shape) { return isHeaderOrFooter(*shape) || former.isLeftIn(slide, *shape); });
    if (!page_shares::groundPictureOf(slide)) // whose calm side is for the words
        slide.presentation().transactionTool().change([&] {
            const HRESULT code = mirror(ShapeRange(places));
            return failed(code) ? code : takeMirroredLayout(slide);
        });
    former.directions().keep(slide);
}

} // namespace theme_template
