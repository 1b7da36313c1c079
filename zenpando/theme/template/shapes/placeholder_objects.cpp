/*
 * Frees content from a slide's placeholders and moves text from a shape to the one that the map
 * holds for its type. Each function changes the document directly; the first two report failure by
 * their result, while the last leaves the shape standing when its text can't be moved.
 */
#include "zenpando/theme/template/shapes/placeholder_objects.h"

#include "host/document/layoutedits.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/shapes/leaf_shapes.h"

HRESULT detachPlaceholderObjects(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        if (!shape->isPlaceholder() || placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())))
            continue;
        // A failure ends the loop at once; shapes handled before it stay changed.
        if (const HRESULT code = placeholder::hasContent(*shape) ? shape->detachPlaceholder() : shape->remove();
            failed(code))
            return code;
    }
    return S_OK;
}

HRESULT copyShapeFrame(const Shape& source, Shape& target, bool sizeOnly)
{
    if (source.isFree())
        return E_FAIL;
    // With sizeOnly the target keeps its own top-left corner.
    return target.setFrame(sizeOnly ? QRectF(target.frame().topLeft(), source.frame().size()) : source.frame());
}

void moveTextToMappedShape(QMap<QString, Shape*>& shapesByUnitType, Shape& shape, const QString& unitType)
{
    // Types such as "l_a" and "f" share the place under the key "f".
    const bool isBody = unitType.endsWith("_a") || unitType.endsWith('f');
    const QString type = isBody ? QStringLiteral("f") : unitType;
    Shape* place = shapesByUnitType.value(type);
    // A shape that is itself the place must stay, or its text would be appended to itself and then
    // deleted with it.
    if (type.isEmpty() || !place || place == &shape)
        return;
    // Groups and shapes without text pass. The first failed append ends the visit, and then
    // neither the shape nor the map entry is removed.
    const bool hasArrived = BEAUTIFYDOCUMENT::visitShapeTree(shape, [place](Shape& one) {
        return one.drawing().isGroup() || !one.drawing().hasText() || succeeded(appendParagraphs(*place, one));
    });
    if (!hasArrived)
        return;
    if (!isBody)
        shapesByUnitType.remove(type);
    shape.remove();
}
