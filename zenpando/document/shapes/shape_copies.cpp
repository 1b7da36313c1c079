/*
 * Checks its arguments and leaves the copying to the host's objects. Shapes go through
 * ShapeRange::copyTo with the target's look, and the caller gets a drawn shape, a range or a new
 * selection.
 */
#include "zenpando/document/shapes/shape_copies.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

namespace BEAUTIFYDOCUMENT
{

drawing::AbstractShape* copyShapeToSlide(_Slide* slide, drawing::AbstractShape* shape)
{
    if (!slide || !shape)
        return nullptr;
    ShapeRange copies;
    if (failed(ShapeRange({&shape->api()}).copyTo(*slide, ShapeRange::TargetLook, &copies)))
        return nullptr;
    return getDrawingShape(copies.item(1));
}

HRESULT pasteToSlideAndSelect(_Slide* slide, const ShapeRange& source, ShapeRange* copies)
{
    if (!slide || source.count() == 0)
        return E_FAIL;
    ShapeRange pasted;
    if (const HRESULT code = source.copyTo(*slide, ShapeRange::TargetLook, &pasted); failed(code))
        return code;
    // Without a place for the range, the result of selecting is the result of the call.
    if (!copies)
        return pasted.select();
    *copies = pasted;
    return S_OK;
}

// No second shape arises: the pointer returned is the one passed in.
Shape* replacePlaceholderByCopy(Shape* placeholder)
{
    if (!placeholder || !placeholder->isPlaceholder())
        return nullptr;
    return failed(placeholder->detachPlaceholder()) ? nullptr : placeholder;
}

HRESULT copyMissingLayouts(_Slide* slide, const SlideRange& sources)
{
    _Master* master = slide ? slide->master() : nullptr;
    if (!master)
        return E_FAIL;
    for (const _Slide* source : sources) {
        CustomLayout* layout = source->layout();
        if (!layout)
            return E_FAIL;
        // Looked up anew for each source, so a layout copied for one slide serves later ones that
        // use the same name.
        if (!master->layoutByName(layout->name()) && !layout->copyTo(*master, -1))
            return E_FAIL;
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
