// Crops that keep pictures looking right when they move into frames of another size. Rectangles are in twips, crop
// states in points.
#pragma once

#include "host/base/result.h"
#include "host/document/pictureformat.h"
#include "host/drawing/fill.h"

#include <QRectF>

class Shape;

namespace drawing
{
class AbstractShape;
}

namespace BEAUTIFYDOCUMENT
{

enum class PictureFit : int {
    GrowFrame = 0, // the frame grows with its picture
    Fill = 1,      // the picture covers the frame; what stands over is cut
    Show = 2,      // the whole picture shows; the rest of the frame stays empty
    ShowToo = 3    // as Show; requests use both numbers
};
// Without a flag for an axis the picture is centred on it.
enum PictureAlignment : int {
    AlignPictureLeft = 1,
    AlignPictureRight = 2,
    AlignPictureTop = 4,
    AlignPictureBottom = 8
};

drawing::RelativeRectangle computeFitCrop(const drawing::PictureAtomPtr& atom, const QRectF& target, PictureFit fit,
                                          int alignment = 0);
// S_FALSE: the shape has no picture, or its frame needs no growing.
HRESULT cropPictureToRect(drawing::AbstractShape* shape, const QRectF& target, PictureFit fit, int alignment = 0);

// Takes back the flips of a film's or sound's picture; with its size it shows the whole picture in its own size, too.
HRESULT resetMediaPicture(Shape* shape, bool restoreSize);

// Lets a picture fill cover the shape without distortion.
HRESULT fitPictureFillToShape(Shape* shape, const QSizeF& pictureSize);

// As the shape's picture lies in its frame. A shape without one reads as if a picture covered it; what it can't tell
// keeps its value.
HRESULT readPictureCrop(Shape* shape, CropState* out);
// Width for height, so that what works on one axis works on the other.
CropState transposed(const CropState& state);

// How a crop goes from one frame to another. Fixed: the frame becomes the target's, the picture goes on covering it.
// Variable: the frame keeps its proportions and stands centred in the target.
CropState fixedRegionCrop(const CropState& source, const CropState& target);
CropState variableRegionCrop(const CropState& source, const CropState& target);

HRESULT applyFixedRegionPictureCrop(const CropState& source, const CropState& target, Shape* shape); // keeps the frame
HRESULT adjustPictureClip(const CropState& source, Shape* shape, const CropState& target); // as the shape's tag says

} // namespace BEAUTIFYDOCUMENT
