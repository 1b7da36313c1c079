// Classes 1 and 25: shapes of the template that go with the user's ones.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/moves.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/shape_geometries.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double decorationGrowth = 1.5; // over the larger side of what is decorated

Shape* copyTo(_Slide& slide, Shape& shape)
{
    // The result of the copying isn't looked at here; callers check the returned pointer for null
    // instead. Items count from 1.
    ShapeRange copies;
    ShapeRange({&shape}).copyTo(slide, ShapeRange::TargetLook, &copies);
    return copies.item(1);
}

// In its own proportions, with its middle on the lower edge.
QRectF placeBelow(const QRectF& decorated, const QSizeF& size)
{
    // For example, shapes around (100, 100) of 200 by 100 and a decoration of 40 by 20 give a
    // width of 300 and a height of 150. Centred on (200, 200), the place starts at (50, 125).
    const double width = std::max(decorated.width(), decorated.height()) * decorationGrowth;
    QRectF place(0, 0, width, width * size.height() / size.width());
    place.moveCenter({decorated.center().x(), decorated.bottom()});
    return place;
}

HRESULT linkToAll(Shape& decoration, const DrawingShapes& decorated)
{
    // The link goes both ways: each shape is tagged with the decoration's id, and the decoration
    // with all their ids, such as "4;7".
    QStringList ids;
    for (drawing::AbstractShape* shape : decorated) {
        const QString id = QString::number(decoration.id());
        if (const HRESULT code = shape->api().tags().add(TagKey::decorateShapeId, id); failed(code))
            return code;
        ids.append(QString::number(shape->id()));
    }
    return decoration.tags().add(TagKey::decorationTargets, ids.join(QLatin1Char(';')));
}

} // namespace

HRESULT placeDecorationShape(_Slide* slide, _Slide* templateSlide, const DrawingShapes& shapes)
{
    if (!slide || !templateSlide || shapes.empty())
        return E_FAIL;
    QRectF decorated;
    for (const drawing::AbstractShape* shape : shapes)
        decorated |= drawingShapeBounds(shape);
    // The shapes' bounds come in twips, while the frames that are set below are in points.
    decorated = rectTwipsToPoints(decorated);
    int behind = slide->shapes().count(); // what they stand on must not cover them
    // The lowest of the shapes counts: with shapes at 4 and 2 the decoration goes to 2.
    for (const drawing::AbstractShape* shape : shapes)
        behind = std::min(behind, shape->api().zOrderPosition());

    for (Shape* shape : selectAllSlideShapes(templateSlide)) {
        // An empty size must be skipped, as placeBelow divides by the width to keep the
        // proportions.
        const QSizeF size = shape->frame().size();
        if (!isDecorationShape(&shape->drawing()) || size.isEmpty() || decorated.isEmpty())
            continue;
        Shape* decoration = copyTo(*slide, *shape);
        HRESULT code = decoration ? decoration->setFrame(placeBelow(decorated, size)) : E_FAIL;
        if (succeeded(code))
            code = decoration->setZOrderPosition(std::max(behind, 0));
        if (succeeded(code))
            code = linkToAll(*decoration, shapes);
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT attachDecorationPenPath(_Slide* slide, _Slide* templateSlide, const DrawingShapes& shapes)
{
    if (!slide || !templateSlide || shapes.empty())
        return E_FAIL;
    const ShapeRange all = selectAllSlideShapes(templateSlide);
    const auto pen =
        std::find_if(all.begin(), all.end(), [](Shape* shape) { return isDecorationShape(&shape->drawing()); });
    // A template without a decoration isn't a failure; nothing is added then.
    if (pen == all.end())
        return S_OK;
    Shape* decoration = copyTo(*slide, **pen);
    // Only the first shape gets the pen. They are linked before the path is built, and a failed
    // copy ends up as E_FAIL, so the null pointer isn't used below.
    HRESULT code = decoration ? linkDecorations(shapes.front(), {&decoration->drawing()}) : E_FAIL;
    if (succeeded(code))
        code = buildTextLinePenPath(slide, shapes.front(), &decoration->drawing());
    return code;
}
