#include "zenpando/effects/flashpicture/frames/frame_pictures.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/effects/animation/pictures/picture_frames.h"
#include "zenpando/effects/flashpicture/frames/frame_boxes.h"
#include "zenpando/picture/filters/blurred_ground.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/shapelinks.h"
#include "host/drawing/abstractshape.h"

#include <QTransform>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// By these later designs find the user's own picture again.
const QString originTags[] = {TagKey::originalShape, TagKey::replacingFeature};

HRESULT writeTag(Shape& shape, const QString& name, const QString& value)
{
    return value.isEmpty() ? shape.tags().remove(name) : shape.tags().add(name, value);
}

// What the user has cut off. What a design or another carousel cut to fit its frame comes back.
drawing::RelativeRectangle cutByUser(const drawing::AbstractShape& shape)
{
    const Tags& tags = shape.api().tags();
    if (!tags.value(TagKey::originalShape).isEmpty() || !tags.value(TagKey::diagramModelType).isEmpty())
        return {};
    const drawing::RelativeRectangle cut = shape.picture().sourceRectangle();
    return {std::max(0.0, cut.left), std::max(0.0, cut.top), std::max(0.0, cut.right), std::max(0.0, cut.bottom)};
}

// Frames stand straight and cut their pictures as they need it, so a photo that the user has put upright or cropped
// must be so by itself. Null when it is.
drawing::PictureAtomPtr pictureAsSeen(const drawing::AbstractShape& shape)
{
    const int quarters = (int(std::lround(shape.rotation() / 90)) % 4 + 4) % 4;
    const drawing::PictureAtomPtr atom = shape.picture().blip().blipAtom();
    const bool isFlipped = shape.isFlippedHorizontally() || shape.isFlippedVertically();
    const drawing::RelativeRectangle cut = cutByUser(shape);
    if (!atom || !atom->image().isRasterImage() || (quarters == 0 && !isFlipped && cut.isNull()))
        return nullptr;
    const QImage whole = atom->image().toImage();
    const QRect seen = cut.appliedTo(whole.rect()).toRect();
    if (seen.isEmpty())
        return nullptr;
    const QImage image = whole.copy(seen)
                             .mirrored(shape.isFlippedHorizontally(), shape.isFlippedVertically())
                             .transformed(QTransform().rotate(quarters * 90));
    return drawing::PictureAtom::fromBitmap(atom->type(), ovpt::NativeBitmap(image), atom);
}

// Its colouring stays.
HRESULT exchangePicture(drawing::AbstractShape& shape, const drawing::PictureAtomPtr& picture)
{
    drawing::Fill fill = shape.picture();
    drawing::Blip blip = fill.blip();
    blip.setSvg(drawing::Svg(nullptr, picture));
    fill.setBlip(blip);
    const HRESULT code = shape.setPicture(fill);
    return failed(code) ? code : shape.api().picture().cropToFill();
}

DrawingShapes smallCopies(const FlashPictureFrame& frame)
{
    DrawingShapes copies;
    for (drawing::AbstractShape* shape : frame.relatedShapes)
        if (showsFramePicture(flashShapeKind(*shape)))
            copies.push_back(shape);
    return copies;
}

// A photo bears being cut to its frame, up to a point; drawings and screenshots hardly do. What would lose too much is
// shown whole. Nothing of the picture below may be seen around it.
HRESULT fitInFrame(drawing::AbstractShape& frame)
{
    constexpr double mostOfPhoto = 0.35;
    constexpr double mostOfDrawing = 0.05;
    const drawing::PictureAtomPtr atom = getPictureBlipAtom(&frame);
    const QSizeF room = frame.api().frame().size();
    if (!atom || atom->naturalSize().isEmpty() || room.isEmpty())
        return S_FALSE;
    const bool isPhoto = blipFormatName(atom) == QLatin1String("jpeg");
    const double ratio = atom->naturalSize().width() / atom->naturalSize().height() / (room.width() / room.height());
    const bool isWhole = 1 - std::min(ratio, 1 / ratio) > (isPhoto ? mostOfPhoto : mostOfDrawing);
    const QRectF place = frame.frame().rectangle();
    if (isPhoto && isWhole)
        return blurPictureImage(&frame, place, PictureFit::Show);
    const drawing::Color paper(drawing::Color::Background1);
    const HRESULT code = frame.setFill(isPhoto ? drawing::Fill() : drawing::Fill::solid(paper));
    return failed(code) || !isWhole ? code : cropPictureToRect(&frame, place, PictureFit::Show);
}

} // namespace

HRESULT showPictureOf(const FlashPictureFrame& frame, drawing::AbstractShape& source)
{
    Shape& target = frame.pictureShape->api();
    const drawing::PictureAtomPtr seen = pictureAsSeen(source);
    const auto take = [&](drawing::AbstractShape* shape) {
        const HRESULT code = replaceShapePicture(&source, shape);
        return failed(code) || !seen ? code : exchangePicture(*shape, seen);
    };
    HRESULT code = removeLinkAndDescription(target);
    if (succeeded(code))
        code = take(frame.pictureShape);
    if (succeeded(code))
        code = fitInFrame(*frame.pictureShape);
    for (const QString& name : originTags)
        if (succeeded(code))
            code = writeTag(target, name, source.api().tags().value(name));
    for (drawing::AbstractShape* copy : smallCopies(frame))
        if (succeeded(code))
            code = take(copy);
    return code;
}

HRESULT showPicture(const FlashPictureFrame& frame, const drawing::PictureAtomPtr& picture)
{
    Shape& target = frame.pictureShape->api();
    HRESULT code = removeLinkAndDescription(target);
    if (succeeded(code))
        code = setShapePictureCropToFit(frame.pictureShape, picture);
    if (succeeded(code))
        code = fitInFrame(*frame.pictureShape);
    for (const QString& name : originTags)
        if (succeeded(code))
            code = writeTag(target, name, {});
    for (drawing::AbstractShape* copy : smallCopies(frame))
        if (succeeded(code))
            code = setShapePictureCropToFit(copy, picture);
    return code;
}

HRESULT swapFramePictures(const Carousel& carousel, int i, int j)
{
    const int count = carousel.frames.size();
    if (i < 0 || j < 0 || i >= count || j >= count)
        return E_FAIL;
    if (i == j)
        return S_FALSE;
    const FlashPictureFrame& one = carousel.frames[i];
    const FlashPictureFrame& other = carousel.frames[j];
    HRESULT code = swapShapePictures(*one.pictureShape, *other.pictureShape);
    for (const FlashPictureFrame* frame : {&one, &other})
        if (succeeded(code))
            code = fitInFrame(*frame->pictureShape);
    Tags& tags = one.pictureShape->api().tags();
    for (const QString& name : originTags) {
        const QString value = tags.value(name);
        if (succeeded(code))
            code = writeTag(one.pictureShape->api(), name, other.pictureShape->api().tags().value(name));
        if (succeeded(code))
            code = writeTag(other.pictureShape->api(), name, value);
    }
    const DrawingShapes copies = smallCopies(one);
    const DrawingShapes others = smallCopies(other);
    for (size_t k = 0; succeeded(code) && k < std::min(copies.size(), others.size()); ++k)
        code = swapShapePictures(*copies[k], *others[k]);
    return code;
}

HRESULT arrangeFramePictures(const Carousel& carousel, QVector<int> order)
{
    if (order.size() != carousel.frames.size())
        return E_FAIL;
    for (int i = 0; i < order.size(); ++i) {
        const int from = order[i];
        if (from == i)
            continue;
        if (const HRESULT code = swapFramePictures(carousel, i, from); failed(code))
            return code;
        // What stood here stands there now.
        for (int k = i + 1; k < order.size(); ++k)
            if (order[k] == i) {
                order[k] = from;
                break;
            }
    }
    return S_OK;
}
