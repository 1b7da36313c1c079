// Pictures of shapes on their way out: small images for pages and services, and smaller data for uploads.
#pragma once

#include "host/base/result.h"
#include "host/drawing/pictureatom.h"

#include <QHash>
#include <QImage>

#include <map>

namespace drawing
{
class AbstractShape;
}

namespace BEAUTIFYDOCUMENT
{

struct PictureReduction {
    double dotsPerInch = 200;      // written into the smaller picture
    int longestSide = 450;         // pixels, of what is seen where a picture is cropped
    bool onlyDensePictures = true; // leaves those that are not sharper than needed where they are shown
    bool smallFilesToo = false;
    qint64 smallestFile = 102400;
};

// What the shape shows: its picture, or the raster image of its drawing. Null for other shapes.
drawing::PictureAtomPtr getPictureBlipAtom(drawing::AbstractShape* shape);

QImage smallCopyOf(const drawing::PictureAtom& picture);              // enough to judge its colours by
bool isSeeThrough(const QImage& picture);                             // anywhere
bool picturesMatch(const QImage& one, const QImage& other, int most); // of one size; each pixel within so many of 255

// Not larger than the side allows, in the picture's proportions, never without a pixel. Empty for a negative side.
QSize computeScaledImageSize(const ovpt::VariantImage& image, int longestSide);

// Drawings and small files come in their own size. E_FAIL: nothing to draw, or not dense enough.
HRESULT renderBlipToImage(drawing::AbstractShape* shape, const drawing::PictureAtomPtr& atom,
                          const PictureReduction& reduction, QImage* out);

using Base64Pictures = std::map<drawing::PictureAtomPtr, QByteArray>;
HRESULT blipToBase64Png(const drawing::PictureAtomPtr& atom, int longestSide, Base64Pictures& cache);

QString blipFormatName(const drawing::PictureAtomPtr& atom); // "jpeg", "png", "bmp", "svg"; empty without a picture

// From the old picture and the longest side to the smaller one. Shapes that share a picture share the smaller one too,
// unless their crops need it in several sizes.
using CompressedPictures = std::map<std::pair<drawing::PictureAtomPtr, int>, drawing::PictureAtomPtr>;

// Another encoding of the picture that the shape has. A vector picture keeps its source.
HRESULT setEncodedPicture(drawing::AbstractShape& shape, const drawing::PictureAtomPtr& atom);

// As png. Metafiles may state any size, so they come as sharp as the shape shows them. Null when it can't be read.
drawing::PictureAtomPtr readablePictureFor(const drawing::AbstractShape& shape, const drawing::PictureAtomPtr& atom);

// Gives the shape a smaller copy of its picture. S_OK, too, when it needs none.
HRESULT compressShapePicture(drawing::AbstractShape* shape, const PictureReduction& reduction,
                             CompressedPictures& cache);

} // namespace BEAUTIFYDOCUMENT
