#include "zenpando/document/pictures/picture_crops.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <utility>

using drawing::RelativeRectangle;

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Width to height as the picture is meant to be seen. A resolution below that of screens is taken for a wrong one.
double ratioOf(const ovpt::VariantImage& image)
{
    constexpr double screenDpi = 96;
    const bool isKnown = image.originalDpiX() >= screenDpi && image.originalDpiY() >= screenDpi;
    const double pixelRatio = isKnown ? image.originalDpiY() / image.originalDpiX() : 1;
    return image.orgHeight() > 0 ? pixelRatio * image.orgWidth() / image.orgHeight() : 0;
}

// Where something begins that has to lie in, or over, a stretch.
double placed(double from, double room, double length, bool atStart, bool atEnd)
{
    if (atStart)
        return from;
    return atEnd ? from + room - length : from + (room - length) / 2;
}

QRectF grown(const QRectF& frame, const QRectF& target, int alignment)
{
    const QSizeF size = frame.size().scaled(target.size(), Qt::KeepAspectRatio);
    const double left = placed(target.left(), target.width(), size.width(), alignment & AlignPictureLeft,
                               alignment & AlignPictureRight);
    const double top = placed(target.top(), target.height(), size.height(), alignment & AlignPictureTop,
                              alignment & AlignPictureBottom);
    return {QPointF(left, top), size};
}

bool isWider(const CropState& a, const CropState& b)
{
    return a.frameWidth / a.frameHeight > b.frameWidth / b.frameHeight;
}

// The picture scaled so that the source's frame becomes as wide as the target's.
CropState scaledToWidth(const CropState& source, const CropState& target)
{
    const float factor = target.frameWidth / source.frameWidth;
    CropState scaled = target;
    scaled.pictureOffsetX = source.pictureOffsetX * factor;
    scaled.pictureOffsetY = source.pictureOffsetY * factor;
    scaled.pictureWidth = source.pictureWidth * factor;
    scaled.pictureHeight = source.pictureHeight * factor;
    return scaled;
}

} // namespace

RelativeRectangle computeFitCrop(const drawing::PictureAtomPtr& atom, const QRectF& target, PictureFit fit,
                                 int alignment)
{
    const double ratio = atom ? ratioOf(atom->image()) : 0;
    if (ratio <= 0 || target.isEmpty())
        return {};
    const double targetRatio = target.width() / target.height();
    const bool cutsSideways = fit == PictureFit::Fill                                 ? ratio > targetRatio
                              : fit == PictureFit::Show || fit == PictureFit::ShowToo ? ratio < targetRatio
                                                                                      : false;
    if (cutsSideways) {
        const double width = target.height() * ratio;
        const double left =
            placed(target.left(), target.width(), width, alignment & AlignPictureLeft, alignment & AlignPictureRight);
        return {(target.left() - left) / width, 0, (left + width - target.right()) / width, 0};
    }
    const double height = target.width() / ratio;
    const double top =
        placed(target.top(), target.height(), height, alignment & AlignPictureTop, alignment & AlignPictureBottom);
    return {0, (target.top() - top) / height, 0, (top + height - target.bottom()) / height};
}

HRESULT cropPictureToRect(drawing::AbstractShape* shape, const QRectF& target, PictureFit fit, int alignment)
{
    const drawing::Fill picture = shape ? shape->picture() : drawing::Fill();
    const drawing::Svg svg = picture.blip().svg();
    const drawing::PictureAtomPtr atom = picture.blip().blipAtom() ? picture.blip().blipAtom() : svg.getSvgBilpAtom();
    if (!atom)
        return S_FALSE;
    drawing::Frame frame = shape->frame();
    if (fit == PictureFit::GrowFrame) {
        const QRectF old = frame.rectangle();
        const bool isLarger = target.width() > old.width() && target.height() > old.height();
        return isLarger ? frame.setRectangle(grown(old, target, alignment)) : S_FALSE;
    }
    const HRESULT code = frame.setRectangle(target);
    if (failed(code) || target.isEmpty())
        return code;
    return PictureFormat(&shape->api()).setSourceRectangle(computeFitCrop(atom, target, fit, alignment));
}

HRESULT resetMediaPicture(Shape* shape, bool restoreSize)
{
    constexpr double longestSide = 15840; // twips: 11 inches
    if (!shape)
        return E_FAIL;
    if (shape->verticalFlip() != TriFalse)
        if (const HRESULT code = shape->flip(Shape::Vertical); failed(code))
            return code;
    if (shape->horizontalFlip() != TriFalse)
        if (const HRESULT code = shape->flip(Shape::Horizontal); failed(code))
            return code;
    PictureFormat picture = shape->picture();
    if (!restoreSize || picture.isNull())
        return S_OK;
    QSizeF size(pointsToTwips(picture.naturalSize().width()), pointsToTwips(picture.naturalSize().height()));
    if (size.isEmpty())
        return E_FAIL;
    if (size.width() > longestSide || size.height() > longestSide)
        size.scale(longestSide, longestSide, Qt::KeepAspectRatio);
    // What showed before stays where it was.
    const RelativeRectangle cut = picture.sourceRectangle();
    drawing::Frame frame = shape->drawing().frame();
    const QPointF corner = frame.rectangle().topLeft() - QPointF(cut.left * size.width(), cut.top * size.height());
    const HRESULT code = frame.setRectangle({corner, size});
    return failed(code) ? code : picture.setSourceRectangle({});
}

HRESULT fitPictureFillToShape(Shape* shape, const QSizeF& pictureSize)
{
    const QSizeF frame = shape ? shape->frame().size() : QSizeF();
    if (!shape || shape->fillFormat().isNull())
        return E_FAIL;
    if (frame.isEmpty() || pictureSize.isEmpty())
        return E_INVALIDARG;
    const QSizeF covering = pictureSize.scaled(frame, Qt::KeepAspectRatioByExpanding);
    const int sideways = -int((covering.width() - frame.width()) * 50 / frame.width());
    const int upright = -int((covering.height() - frame.height()) * 50 / frame.height());
    return shape->fillFormat().setStretchInsets(sideways, upright, sideways, upright);
}

HRESULT readPictureCrop(Shape* shape, CropState* out)
{
    if (!shape || !out || shape->isFree())
        return E_FAIL;
    if (!shape->picture().isNull()) {
        *out = shape->picture().crop().state();
        return S_OK;
    }
    const QRectF frame = shape->frame();
    out->pictureWidth = out->frameWidth = float(frame.width());
    out->pictureHeight = out->frameHeight = float(frame.height());
    out->frameLeft = float(frame.left());
    out->frameTop = float(frame.top());
    return S_OK;
}

CropState transposed(const CropState& state)
{
    return {state.pictureOffsetY, state.pictureOffsetX, state.pictureHeight, state.pictureWidth,
            state.frameHeight,    state.frameWidth,     state.frameTop,      state.frameLeft};
}

CropState fixedRegionCrop(const CropState& source, const CropState& target)
{
    if (isWider(target, source))
        return transposed(fixedRegionCrop(transposed(source), transposed(target)));
    CropState crop = scaledToWidth(source, target);
    if (crop.pictureHeight <= target.frameHeight) {
        const float growth = target.frameHeight / crop.pictureHeight;
        crop.pictureWidth *= growth;
        crop.pictureOffsetX *= growth;
        crop.pictureHeight = target.frameHeight;
        crop.pictureOffsetY = 0;
        return crop;
    }
    // As far up or down as needed to leave no gap.
    const float play = (crop.pictureHeight - target.frameHeight) / 2;
    crop.pictureOffsetY = std::clamp(crop.pictureOffsetY, -play, play);
    return crop;
}

CropState variableRegionCrop(const CropState& source, const CropState& target)
{
    if (isWider(target, source))
        return transposed(variableRegionCrop(transposed(source), transposed(target)));
    CropState crop = scaledToWidth(source, target);
    crop.frameHeight = source.frameHeight * target.frameWidth / source.frameWidth;
    crop.frameTop = target.frameTop + (target.frameHeight - crop.frameHeight) / 2;
    return crop;
}

HRESULT applyFixedRegionPictureCrop(const CropState& source, const CropState& target, Shape* shape)
{
    if (!shape || shape->picture().isNull())
        return S_FALSE;
    const CropState own = shape->picture().crop().state();
    CropState crop = fixedRegionCrop(source, target);
    crop.frameWidth = own.frameWidth;
    crop.frameHeight = own.frameHeight;
    crop.frameLeft = own.frameLeft;
    crop.frameTop = own.frameTop;
    return shape->picture().crop().setState(crop);
}

HRESULT adjustPictureClip(const CropState& source, Shape* shape, const CropState& target)
{
    if (!shape)
        return E_FAIL;
    const bool isVariable = shape->tags().value(TagKey::unitPictureClipFlag).startsWith(QLatin1Char('0'));
    return shape->picture().crop().setState(isVariable ? variableRegionCrop(source, target)
                                                       : fixedRegionCrop(source, target));
}

} // namespace BEAUTIFYDOCUMENT
