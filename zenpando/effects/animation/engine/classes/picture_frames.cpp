// Class 20: pictures in the template's frames.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/layout_helpers.h"
#include "zenpando/effects/animation/pictures/picture_frames.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/animation/timeline/property_animations.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Those of an item of a single row have three digits, "1_1_3"; all others stay behind them as they are.
void sortShapesByUnitIndex(DrawingShapes& frames)
{
    const auto indexOf = [](drawing::AbstractShape* frame) {
        // Five characters mean three single digits with their separators, so comparing them as
        // text gives the order of the numbers. The tilde comes after all digits, and the stable
        // sort keeps the order among those that share it.
        const QString index = frame->api().tags().value(TagKey::unitIndex);
        return index.size() == 5 ? index : QStringLiteral("~");
    };
    std::stable_sort(frames.begin(), frames.end(), [&](auto* a, auto* b) { return indexOf(a) < indexOf(b); });
}

// Needs at least one frame, as the last one is copied. The copy gets the next number, 4 after
// three frames, in place of the one it shares with its model.
Shape* addFrame(DrawingShapes& frames)
{
    Shape* copy = frames.back()->api().duplicate();
    if (!copy)
        return nullptr;
    const int number = int(frames.size()) + 1;
    writeUnitIndexTag(&copy->drawing(), number); // where the template numbers them
    writeUnitIdTag(&copy->drawing(), number);
    frames.push_back(&copy->drawing());
    return copy;
}

// The template's own effects know nothing of the added frames: all take part in one round.
HRESULT extendTemplateLayout(_Slide* slide, const DrawingShapes& surplus, DrawingShapes& frames)
{
    // Without surplus pictures the frames keep their places and the effects they have.
    if (surplus.empty())
        return S_OK;
    // Read before any frame is added, as a copy's own position says nothing about where it
    // belongs.
    ShapeGeometries places;
    for (const drawing::AbstractShape* frame : frames)
        places.append(ShapeGeometry::of(frame->api().frame()));
    for (drawing::AbstractShape* picture : surplus) {
        const Shape* added = addFrame(frames);
        HRESULT code = added ? replaceShapePicture(picture, frames.back()) : E_FAIL;
        // One place is added for each new frame, and the alignment is worked out again from the
        // longer list. The loop below relies on both lists having the same length.
        if (succeeded(code))
            code = appendGhostItemGeometry(geometryAlignmentClass(places), places);
        if (failed(code))
            return code;
    }
    for (size_t i = 0; i < frames.size(); ++i) {
        const ShapeGeometry& place = places[int(i)];
        const HRESULT code = frames[i]->api().setFrame({place.left, place.top, place.width, place.height});
        if (failed(code))
            return code;
    }
    // After the old effects are gone, the round is built for old and new frames alike; otherwise
    // both would play on the same shapes.
    const HRESULT code = removeShapesEffectsFromSlide(slide, frames);
    return failed(code) ? code : addCyclicMoveAnimation(slide, frames, places, false);
}

} // namespace

HRESULT replaceShapesWithTemplate(_Slide* slide, const DrawingShapes& shapes, const ShapeRange& frames)
{
    if (!slide || frames.count() == 0 || shapes.empty())
        return E_FAIL;
    // Five pictures and three frames make three pairs and a surplus of two. With fewer pictures
    // than frames the surplus is empty.
    const size_t paired = std::min(shapes.size(), size_t(frames.count()));
    DrawingShapes all;
    for (Shape* frame : frames)
        all.push_back(&frame->drawing());
    for (size_t i = 0; i < paired; ++i)
        if (const HRESULT code = replaceShapePicture(shapes[i], all[i]); failed(code))
            return code;

    // Has to come after the pairing, which goes by the order of the range, and before frames are
    // added, as they are numbered on from the end of this list.
    sortShapesByUnitIndex(all);
    const DrawingShapes surplus(shapes.begin() + long(paired), shapes.end());
    if (const HRESULT code = extendTemplateLayout(slide, surplus, all); failed(code))
        return code;
    // The user's shapes go last, because the surplus ones are still read as sources in
    // extendTemplateLayout.
    for (drawing::AbstractShape* shape : shapes)
        if (const HRESULT code = shape->api().remove(); failed(code))
            return code;
    return S_OK;
}
