// Class 17: one shape in the place of the other.
#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/layout_helpers.h"
#include "zenpando/effects/animation/engine/structure_codes.h"
#include "zenpando/effects/animation/pictures/picture_frames.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

void sortShapesByArea(DrawingShapes& shapes)
{
    const auto areaOf = [](const drawing::AbstractShape* shape) {
        return shape->api().width() * shape->api().height();
    };
    std::stable_sort(shapes.begin(), shapes.end(), [&](const auto* a, const auto* b) { return areaOf(a) < areaOf(b); });
}

// The frame changes, the picture goes on covering it. In a frame of the same form the user's own crop stays.
HRESULT fillFrame(Shape& shape, const QRectF& frame)
{
    constexpr double nearEnough = 0.01;
    // Compares the proportions of both frames, and must be worked out before setFrame changes the
    // shape's. A shape of 200 by 100 in a frame of 100 by 50 gives 1 and keeps its crop; in one of
    // 150 by 100 it gives 0.75 and is cropped anew.
    const double stretch = frame.width() * shape.height() / (frame.height() * shape.width());
    HRESULT code = shape.setFrame(frame);
    if (succeeded(code) && std::abs(stretch - 1) > nearEnough)
        code = replaceShapePicture(&shape.drawing(), &shape.drawing());
    return code;
}

} // namespace

HRESULT stackShapesAtCentre(_Slide* slide, DrawingShapes& shapes)
{
    const ListContent content = shapeListContentKind(shapes);
    const QRectF area = textAwareBoundingRect(shapes);
    if (!slide || content == ListContent::None || area.isEmpty())
        return E_FAIL;
    // Sorts the caller's own list, so animateInTurn then goes from the smallest shape to the
    // largest.
    sortShapesByArea(shapes);
    // The size in the middle of the order, so that one very large or small shape doesn't decide.
    // Of four shapes it is the third.
    QRectF place = shapes[shapes.size() / 2]->api().frame();
    place.moveCenter(area.center());
    for (drawing::AbstractShape* shape : shapes) {
        // Shapes that aren't fitted keep their size and share the upper left corner of the place;
        // films share its centre.
        QRectF frame(place.topLeft(), shape->api().frame().size());
        const bool isFilm = shape->hasMedia(); // can't be cropped
        if (isFilm)
            frame.moveCenter(place.center());
        const bool fills = content == ListContent::Pictures && !isFilm;
        const HRESULT code = fills ? fillFrame(shape->api(), place) : shape->api().setFrame(frame);
        if (failed(code))
            return code;
    }
    return S_OK;
}
