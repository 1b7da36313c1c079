/*
 * Reduces a window's selection to one video or null, for commands that work on a single film.
 */
#include "zenpando/effects/mediacover/selected_video.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/web/utils/host_access.h"

using namespace BEAUTIFYDOCUMENT;

Shape* selectedVideo(KMainWindow* window)
{
    ShapeRange shapes;
    if (getViewSelectedShapes(window, &shapes) != S_OK || shapes.count() != 1)
        return nullptr;
    // Items are numbered from 1, so this is the only one.
    Shape* shape = shapes.item(1);
    return isDrawingShapeKindZero(getDrawingShape(shape)) ? shape : nullptr;
}

Shape* selectedVideo()
{
    return selectedVideo(currentMainWindow());
}
