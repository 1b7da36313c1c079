#include "zenpando/document/pictures/pictures.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/temporary_files.h"

#include "host/drawing/abstractshape.h"
#include "host/drawing/fill.h"

#include <algorithm>
#include <cmath>

using drawing::PictureAtom;
using drawing::PictureAtomPtr;

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr quint32 reducedFlagsProperty = 0xE00000EA;
constexpr int reducedFlags = 0x4 | 0x8; // was made small for the screen or for mail

void setResolution(QImage& image, double dotsPerInch)
{
    const int dotsPerMeter = int(dotsPerInch / 0.0254);
    image.setDotsPerMeterX(dotsPerMeter);
    image.setDotsPerMeterY(dotsPerMeter);
}

bool isSmallFile(const PictureAtom& atom, const PictureReduction& reduction)
{
    return !reduction.smallFilesToo && atom.data().size() < reduction.smallestFile;
}

// Which part of the picture's width and height a crop lets see, at most 1.
QSizeF seenPart(const drawing::RelativeRectangle& crop)
{
    constexpr double smallest = 0.01;
    return {std::clamp(1 - crop.left - crop.right, smallest, 1.0),
            std::clamp(1 - crop.top - crop.bottom, smallest, 1.0)};
}

// In points, with what a crop hides.
QSizeF wholePictureSize(const drawing::AbstractShape& shape)
{
    const QSizeF shown = rectTwipsToPoints(shape.frame().anchorRectangle()).size();
    const QSizeF part = seenPart(shape.picture().sourceRectangle());
    return {shown.width() / part.width(), shown.height() / part.height()};
}

bool isTooCoarse(drawing::AbstractShape* shape, const PictureAtom& atom, const PictureReduction& reduction)
{
    if (!reduction.onlyDensePictures)
        return false;
    if (!shape)
        return !drawing::CanDecreaseDPI(atom, {});
    return !drawing::CanDecreaseDPI(atom, wholePictureSize(*shape));
}

// The part that a crop lets see gets the pixels that a whole picture gets, as far as its data stays small.
int longestSideFor(const drawing::AbstractShape& shape, const ovpt::VariantImage& image, int longestSide)
{
    constexpr int largest = 2000;
    const QSizeF part = seenPart(shape.picture().sourceRectangle());
    const double longer = std::max(image.orgWidth(), image.orgHeight());
    const double seen = std::max(part.width() * image.orgWidth(), part.height() * image.orgHeight());
    return seen > 0 ? std::max(longestSide, std::min(largest, int(std::lround(longestSide * longer / seen))))
                    : longestSide;
}

// The smaller picture; null when the old one is small enough. Failure: it can't be made smaller.
HRESULT compress(drawing::AbstractShape& shape, const PictureAtomPtr& atom, const PictureReduction& reduction,
                 CompressedPictures& cache, PictureAtomPtr& smaller)
{
    const int longestSide = longestSideFor(shape, atom->image(), reduction.longestSide);
    if (const auto known = cache.find({atom, longestSide}); known != cache.end()) {
        smaller = known->second;
        return S_OK;
    }
    if (atom->image().isNull() || !atom->image().isRasterImage())
        return E_FAIL;
    if (isSmallFile(*atom, reduction))
        return S_OK;
    if (isTooCoarse(&shape, *atom, reduction))
        return E_FAIL;
    QImage image = atom->image().toImage(computeScaledImageSize(atom->image(), longestSide));
    if (image.isNull())
        return E_FAIL;
    setResolution(image, reduction.dotsPerInch);
    smaller = PictureAtom::fromBitmap(atom->type(), ovpt::NativeBitmap(image), atom);
    if (!smaller)
        return E_FAIL;
    cache.emplace(std::pair(atom, longestSide), smaller);
    return S_OK;
}

} // namespace

PictureAtomPtr getPictureBlipAtom(drawing::AbstractShape* shape)
{
    if (!shape)
        return nullptr;
    if (shape->isPicture())
        if (const PictureAtomPtr atom = shape->picture().blip().blipAtom())
            return atom;
    const drawing::Svg svg = shape->svg();
    return svg.getLatestBilpAtom() ? svg.getLatestBilpAtom() : svg.getSvgBilpAtom();
}

QImage smallCopyOf(const PictureAtom& picture)
{
    constexpr int side = 24;
    return picture.image().toImage({side, side}).convertToFormat(QImage::Format_ARGB32);
}

bool isSeeThrough(const QImage& picture)
{
    constexpr int opaque = 250;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (qAlpha(picture.pixel(x, y)) < opaque)
                return true;
    return false;
}

bool picturesMatch(const QImage& one, const QImage& other, int most)
{
    for (int y = 0; y < one.height(); ++y)
        for (int x = 0; x < one.width(); ++x)
            if (differenceBetween(one.pixel(x, y), other.pixel(x, y)) > most)
                return false;
    return true;
}

QSize computeScaledImageSize(const ovpt::VariantImage& image, int longestSide)
{
    const QSize own(image.orgWidth(), image.orgHeight());
    if (longestSide < 0 || own.isEmpty())
        return {};
    const int longer = std::max(own.width(), own.height());
    if (longer < longestSide)
        return own;
    const auto scaled = [&](int side) { return std::max(1, int(std::lround(double(longestSide) * side / longer))); };
    return {scaled(own.width()), scaled(own.height())};
}

HRESULT renderBlipToImage(drawing::AbstractShape* shape, const PictureAtomPtr& atom, const PictureReduction& reduction,
                          QImage* out)
{
    if (!atom || !out)
        return E_FAIL;
    const ovpt::VariantImage& picture = atom->image();
    const bool keepsSize = !picture.isRasterImage() || isSmallFile(*atom, reduction);
    if (!keepsSize && isTooCoarse(shape, *atom, reduction))
        return E_FAIL;
    const QSize size = keepsSize ? QSize() : computeScaledImageSize(picture, reduction.longestSide);
    QImage image = keepsSize || !size.isEmpty() ? picture.toImage(size) : QImage();
    if (image.isNull())
        return E_FAIL;
    if (!keepsSize)
        setResolution(image, reduction.dotsPerInch);
    *out = image;
    return S_OK;
}

HRESULT blipToBase64Png(const PictureAtomPtr& atom, int longestSide, Base64Pictures& cache)
{
    if (!atom)
        return E_INVALIDARG;
    const QSize size = computeScaledImageSize(atom->image(), longestSide);
    const QImage image = size.isEmpty() ? QImage() : atom->image().toImage(size);
    const QByteArray png = saveImageToBuffer(image, "png");
    if (png.isEmpty())
        return E_FAIL;
    cache[atom] = png.toBase64();
    return S_OK;
}

QString blipFormatName(const PictureAtomPtr& atom)
{
    if (!atom)
        return {};
    switch (atom->type()) {
    case PictureAtom::Png:
    case PictureAtom::PngFromBitmap:
        return QStringLiteral("png");
    case PictureAtom::Bitmap:
        return QStringLiteral("bmp");
    case PictureAtom::Svg:
        return QStringLiteral("svg");
    default:
        return QStringLiteral("jpeg");
    }
}

HRESULT setEncodedPicture(drawing::AbstractShape& shape, const PictureAtomPtr& atom)
{
    const PictureAtomPtr source = shape.svg().getSvgBilpAtom();
    return source ? shape.setSvg({source, atom}) : shape.setPicID(atom);
}

PictureAtomPtr readablePictureFor(const drawing::AbstractShape& shape, const PictureAtomPtr& atom)
{
    constexpr double pixelsPerPoint = 2;
    constexpr double longestSide = 2000;
    const bool isTexture = !shape.picture().isStretched(); // its tiles are as large as its pixels make them
    if (!atom || atom->type() != PictureAtom::Other || atom->image().isRasterImage() || isTexture)
        return drawing::convertBlipToPng(atom);
    const QSizeF size = wholePictureSize(shape) * pixelsPerPoint;
    const double share = std::min(1.0, longestSide / std::max({size.width(), size.height(), 1.0}));
    const QImage image = atom->image().toImageFor(size * share);
    return image.isNull() ? nullptr : PictureAtom::fromImage(image);
}

HRESULT compressShapePicture(drawing::AbstractShape* shape, const PictureReduction& reduction,
                             CompressedPictures& cache)
{
    if (!shape || reduction.dotsPerInch < 0 || reduction.longestSide < 0)
        return E_FAIL;
    const drawing::Fill picture = shape->picture();
    const PictureAtomPtr atom = picture.blip().blipAtom();
    const bool isTexture = !picture.isStretched();
    if (!atom || isTexture || (shape->integerProperty(reducedFlagsProperty) & reducedFlags) != 0)
        return S_OK;
    PictureAtomPtr smaller;
    const HRESULT code = compress(*shape, atom, reduction, cache, smaller);
    return smaller && smaller != atom ? setEncodedPicture(*shape, smaller) : code;
}

} // namespace BEAUTIFYDOCUMENT
