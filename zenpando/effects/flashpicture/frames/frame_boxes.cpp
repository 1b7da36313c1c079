/*
 * Works out where pictures and their related shapes go when a carousel gains or loses a frame, and
 * moves them there. Boxes are read from the shapes into a row, changed as plain values and written
 * back to the frames from the first on. When a frame is added, it must already be the last in the
 * list, and the places follow from those before it. When one is removed, the list must still have
 * its full length; the last frame in it then gets no box.
 */
#include "zenpando/effects/flashpicture/frames/frame_boxes.h"

#include "zenpando/effects/animation/engine/layout_helpers.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

namespace
{

// Small copies share the length that they take together. With fewer frames they keep their size instead: a single one
// would grow over the picture that it belongs to.
constexpr int fewestSharing = 3;

// A row of boxes along one axis, whichever it is.
struct Axis {
    // Pointers to members let the same arithmetic serve rows and columns. After a change of start
    // or length comes derive(), since the end of a box is read when the next one is placed behind
    // it.
    float ShapeGeometry::*start;
    float ShapeGeometry::*length;
    float ShapeGeometry::*end;
    float ShapeGeometry::*breadth;
};
constexpr Axis across{&ShapeGeometry::left, &ShapeGeometry::width, &ShapeGeometry::right, &ShapeGeometry::height};
constexpr Axis down{&ShapeGeometry::top, &ShapeGeometry::height, &ShapeGeometry::bottom, &ShapeGeometry::width};

Axis axisOf(GeometryAlignment alignment)
{
    return isColumn(alignment) ? down : across;
}

float gapIn(const ShapeGeometries& row, const Axis& axis)
{
    float sum = 0;
    for (int i = 1; i < row.size(); ++i)
        sum += row[i].*axis.start - row[i - 1].*axis.end;
    // The mean of the gaps: 10 and 20 give 15. It is negative where boxes overlap, and 0 for a
    // single box.
    return row.size() < 2 ? 0 : sum / float(row.size() - 1);
}

// So many boxes in the room of the row, with its gaps, in their own proportions.
void share(ShapeGeometries& row, GeometryAlignment alignment, int count)
{
    const Axis axis = axisOf(alignment);
    const float gap = gapIn(row, axis);
    const float start = row.first().*axis.start;
    const float room = row.last().*axis.end - start;
    // Three boxes of 100 with gaps of 10 take up 320. Shared by four, each gets (320 − 30) / 4 =
    // 72.5, and they start at 0, 82.5 and 165, which leaves 247.5 to 320 for the fourth.
    const float length = (room - float(count - 1) * gap) / float(count);
    for (int i = 0; i < row.size(); ++i) {
        ShapeGeometry& box = row[i];
        // A column keeps its right edge when its boxes change width, so the old edge is noted
        // before anything changes.
        const float right = box.right;
        // Gaps may use up the room, and a box may have no length to divide by. Such a box stays as
        // it is.
        if (length <= 0 || box.*axis.length <= 0)
            continue;
        // The breadth goes first, as it needs the old length for the proportion.
        box.*axis.breadth *= length / box.*axis.length;
        box.*axis.length = length;
        box.*axis.start = start + (length + gap) * float(i);
        if (isColumn(alignment))
            box.left = right - box.width;
        box.derive();
    }
}

void shift(ShapeGeometries& row, const Axis& axis, float distance)
{
    for (ShapeGeometry& box : row) {
        box.*axis.start += distance;
        box.derive();
    }
}

ShapeGeometry behind(const ShapeGeometries& row, const Axis& axis, float gap)
{
    // Size and position across the row come from the first box, only the start from the last.
    ShapeGeometry box = row.first();
    box.*axis.start = row.last().*axis.end + gap;
    box.derive();
    return box;
}

HRESULT place(drawing::AbstractShape& shape, const ShapeGeometry& box)
{
    return shape.api().setFrame(QRectF(box.left, box.top, box.width, box.height));
}

ShapeGeometry boxOf(const drawing::AbstractShape* shape)
{
    ShapeGeometry box;
    readShapeGeometry(shape, &box);
    return box;
}

// How many shapes belong to each of the first frames.
int relatedCount(const Carousel& carousel, int frames)
{
    // The smallest number counts, so that a position is valid in each of these frames even if one
    // lacks a shape.
    size_t fewest = carousel.frames.first().relatedShapes.size();
    for (int i = 1; i < frames; ++i)
        fewest = std::min(fewest, carousel.frames[i].relatedShapes.size());
    return int(fewest);
}

ShapeGeometries relatedRow(const Carousel& carousel, int frames, int position)
{
    ShapeGeometries row;
    for (int i = 0; i < frames; ++i)
        row.append(boxOf(carousel.frames[i].relatedShapes[size_t(position)]));
    return row;
}

using Change = ShapeGeometries (*)(ShapeGeometries, GeometryAlignment, FlashShapeKind);

// `count` frames have their places. Each of the others gets the box that the change has made for it.
HRESULT changeRelatedRows(const Carousel& carousel, int count, Change change)
{
    const int positions = relatedCount(carousel, carousel.frames.size());
    // The first row decides the direction for the others as well, and the first frame decides the
    // kind at each position.
    const GeometryAlignment alignment =
        positions > 0 ? geometryAlignmentClass(relatedRow(carousel, count, 0)) : GeometryAlignment::None;
    for (int position = 0; position < positions; ++position) {
        const FlashShapeKind kind = flashShapeKind(*carousel.frames[0].relatedShapes[size_t(position)]);
        const ShapeGeometries row = change(relatedRow(carousel, count, position), alignment, kind);
        // The change returns one box more or one fewer than it was given. With one more, the last
        // box is that of the new frame.
        for (int i = 0; i < row.size(); ++i)
            if (const HRESULT code = place(*carousel.frames[i].relatedShapes[size_t(position)], row[i]); failed(code))
                return code;
    }
    return S_OK;
}

ShapeGeometries pictureBoxes(const Carousel& carousel, int count)
{
    ShapeGeometries boxes;
    for (int i = 0; i < count; ++i)
        boxes.append(boxOf(carousel.frames[i].pictureShape));
    return boxes;
}

HRESULT placePictures(const Carousel& carousel, const ShapeGeometries& boxes)
{
    for (int i = 0; i < boxes.size(); ++i)
        if (const HRESULT code = place(*carousel.frames[i].pictureShape, boxes[i]); failed(code))
            return code;
    return S_OK;
}

} // namespace

FlashShapeKind flashShapeKind(const drawing::AbstractShape& shape)
{
    switch (shape.api().type()) {
    case ShapeType::TextBox:
        return FlashShapeKind::TextBox;
    case ShapeType::Picture:
    case ShapeType::VectorPicture:
        return FlashShapeKind::Picture;
    case ShapeType::Freeform:
        return FlashShapeKind::Freeform;
    case ShapeType::AutoShape:
        break;
    default:
        return FlashShapeKind::Other;
    }
    // A plain shape is told by its fill. One without any still counts as framed when its outline
    // has a fill.
    switch (shape.api().fillFormat().type()) {
    case FillFormatType::Picture:
        return FlashShapeKind::PictureFilledShape;
    case FillFormatType::Solid:
        return FlashShapeKind::FramedShape;
    case FillFormatType::None:
        return shape.outline().fill().value_or(drawing::Fill()) ? FlashShapeKind::FramedShape : FlashShapeKind::Other;
    default:
        return FlashShapeKind::Other;
    }
}

ShapeGeometries layoutRelatedShapesForNewFrame(ShapeGeometries row, GeometryAlignment alignment, FlashShapeKind kind)
{
    const int count = row.size();
    const Axis axis = axisOf(alignment);
    const float gap = gapIn(row, axis);
    const bool isRow = alignment != GeometryAlignment::None;
    if (isRow && kind == FlashShapeKind::Freeform) {
        // The row grows at its two ends by turns: behind with an even count, in front with an odd
        // one. A box put in front shifts the frames along, so that the first frame takes the new
        // place and the new frame the last.
        if (count % 2 == 0) {
            row.append(behind(row, axis, gap));
        } else {
            ShapeGeometry before = row.first();
            before.*axis.start -= gap + before.*axis.length;
            before.derive();
            row.prepend(before);
        }
    } else if (isRow && showsFramePicture(kind) && count >= fewestSharing) {
        // share() keeps start, end and gap, and leaves just the room into which the next box goes.
        share(row, alignment, count + 1);
        row.append(behind(row, axis, gap));
    } else if (isRow && (showsFramePicture(kind) || kind == FlashShapeKind::FramedShape)) {
        // Half a step back keeps the row centred. Boxes of 100 at 0 and 110 move to −55 and 55,
        // the new one lies at 165, and the middle stays at 105.
        shift(row, axis, -(row.first().*axis.length + gap) / 2);
        row.append(behind(row, axis, gap));
    } else {
        row.append(row.first()); // the copy lies there already
    }
    return row;
}

ShapeGeometries shrinkRelatedBoxesByOneFrame(ShapeGeometries row, GeometryAlignment alignment, FlashShapeKind kind)
{
    const int count = row.size();
    if (count < 2)
        return {};
    const Axis axis = axisOf(alignment);
    const bool isRow = alignment != GeometryAlignment::None;
    // The reverse of adding: from four to three frames the copies share the room again and grow,
    // from three to two they keep their size and the row moves half a step forward. When sharing,
    // the surplus box ends up beyond the room and is the one removed below.
    if (isRow && showsFramePicture(kind) && count > fewestSharing)
        share(row, alignment, count - 1);
    else if (isRow && (showsFramePicture(kind) || kind == FlashShapeKind::FramedShape))
        shift(row, axis, (row.first().*axis.length + gapIn(row, axis)) / 2);
    // A row that grew in front from three to four loses that same end again.
    if (isRow && kind == FlashShapeKind::Freeform && count % 2 == 0)
        row.removeFirst();
    else
        row.removeLast();
    return row;
}

HRESULT applyFrameLayout(const Carousel& carousel)
{
    const int placed = carousel.frames.size() - 1;
    if (placed < 1)
        return E_FAIL;
    ShapeGeometries boxes = pictureBoxes(carousel, placed);
    HRESULT code = S_OK;
    // In a stack the new picture takes the box of the one before it. In a strip the boxes of all
    // frames are written back, not only the new one.
    if (isStrip(carousel.layout))
        code = appendGhostItemGeometry(geometryAlignmentClass(boxes), boxes);
    else
        boxes.append(boxes.last());
    if (succeeded(code))
        code = placePictures(carousel, boxes);
    return failed(code) ? code : changeRelatedRows(carousel, placed, layoutRelatedShapesForNewFrame);
}

HRESULT relayoutRelatedShapesAfterDelete(const Carousel& carousel)
{
    const int count = carousel.frames.size();
    return count < 2 ? E_FAIL : changeRelatedRows(carousel, count, shrinkRelatedBoxesByOneFrame);
}

HRESULT compactPictureGeometry(const Carousel& carousel)
{
    const int count = carousel.frames.size();
    if (count < 2)
        return E_FAIL;
    ShapeGeometries boxes = pictureBoxes(carousel, count);
    // Of four boxes the first goes and the first three frames move into the other three; of three
    // the last goes and the frames before it stay.
    if (count % 2 == 0)
        boxes.removeFirst();
    else
        boxes.removeLast();
    return placePictures(carousel, boxes);
}

HRESULT writeGeometriesToShapeRange(const ShapeRange& range, const ShapeGeometries& geometries)
{
    // Checked before anything moves, so a mismatch leaves the shapes where they are. The items of
    // the range count from 1, the boxes from 0.
    if (range.count() != geometries.size())
        return E_FAIL;
    for (int i = 0; i < geometries.size(); ++i)
        if (const HRESULT code = place(range.item(i + 1)->drawing(), geometries[i]); failed(code))
            return code;
    return S_OK;
}
