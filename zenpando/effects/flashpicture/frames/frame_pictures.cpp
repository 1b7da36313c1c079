/*
 * Puts pictures into the frames of a carousel and moves them among frames by swaps. Showing and
 * swapping both lead to fitInFrame, which decides by format and proportions whether a picture is
 * cut to its frame or shown whole on paper or on a blurred ground. What the user has cut off is
 * kept in the tag FlashTag::userCrop of the frame, since fitting overwrites the frame's own source
 * rectangle. That tag must be up to date before fitInFrame runs, because cropOnRecord reads it
 * there. Small copies get the same picture and crop but aren't fitted this way.
 */
#include "zenpando/effects/flashpicture/frames/frame_pictures.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/pictures/filters/blurred_ground.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/placing_tags.h"
#include "zenpando/effects/animation/pictures/picture_frames.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"
#include "zenpando/effects/flashpicture/frames/frame_boxes.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/shapelinks.h"
#include "host/drawing/abstractshape.h"

#include <QTransform>

#include <algorithm>
#include <cmath>
#include <functional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// By these later designs find the user's own picture again.
const QString originTags[] = {TagKey::originalShape, TagKey::replacingFeature};

constexpr double mostOfPhoto = 0.35; // that a frame may cut off; drawings and screenshots hardly bear it
constexpr double mostOfDrawing = 0.05;

// An empty value takes the tag away, so handing on a tag that the source lacks also clears what
// the target had from its former picture.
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
    // A negative side means air around the picture, not a cut, and counts as 0: a left side of
    // -0.1 hides nothing.
    return {std::max(0.0, cut.left), std::max(0.0, cut.top), std::max(0.0, cut.right), std::max(0.0, cut.bottom)};
}

// The same of a frame, whose own crop is the carousel's.
drawing::RelativeRectangle cropOnRecord(Shape& frame)
{
    drawing::RelativeRectangle crop;
    parseRelativeRectJson(frame.tags().value(FlashTag::userCrop), crop);
    // A record that leaves nothing to see counts as none: 0.6 off the left and 0.5 off the right
    // would leave a width of -0.1. So fitInFrame and frameThumbnail can divide by what is seen.
    const QRectF seen = crop.appliedTo(QRectF(0, 0, 1, 1));
    return seen.width() > 0 && seen.height() > 0 ? crop : drawing::RelativeRectangle();
}

// Null for what has no pixels to cut.
drawing::PictureAtomPtr cutPicture(const drawing::PictureAtomPtr& atom, const drawing::RelativeRectangle& crop,
                                   const std::function<QImage(const QImage&)>& change = {})
{
    if (!atom || !atom->image().isRasterImage())
        return nullptr;
    const QImage whole = atom->image().toImage();
    const QRect seen = crop.appliedTo(whole.rect()).toRect();
    if (seen.isEmpty())
        return nullptr;
    // Unlike a source rectangle this drops the pixels outside the crop for good, so whoever uses
    // the result must not apply the same crop again.
    const QImage cut = whole.copy(seen);
    return drawing::PictureAtom::fromBitmap(atom->type(), ovpt::NativeBitmap(change ? change(cut) : cut), atom);
}

// Frames stand straight, so a photo that the user has put upright must be so by itself. Null when it is.
drawing::PictureAtomPtr pictureAsTurned(const drawing::AbstractShape& shape)
{
    // Rounded to quarter turns and brought into 0 to 3: -90 degrees gives -1 and then 3, 100
    // degrees gives 1, and 40 degrees gives 0, which counts as straight.
    const int quarters = (int(std::lround(shape.rotation() / 90)) % 4 + 4) % 4;
    if (quarters == 0 && !shape.isFlippedHorizontally() && !shape.isFlippedVertically())
        return nullptr;
    // The crop counts along the sides of the picture as it is in the file, so it is cut first,
    // then mirrored, and turned last, as a shape is flipped within its box before it is rotated.
    return cutPicture(shape.picture().blip().blipAtom(), cutByUser(shape), [&](const QImage& image) {
        return image.mirrored(shape.isFlippedHorizontally(), shape.isFlippedVertically())
            .transformed(QTransform().rotate(quarters * 90));
    });
}

// What the user has cut off stays out of sight, and in the file.
HRESULT cropFurther(drawing::AbstractShape& shape, const drawing::RelativeRectangle& crop)
{
    const drawing::PictureAtomPtr atom = crop.isNull() ? nullptr : getPictureBlipAtom(&shape);
    if (!atom)
        return S_OK;
    // Only this copy is fitted to the proportions of the shape. The crop on record stays as the
    // user made it, so that the picture can later be fitted to a frame of another form.
    drawing::RelativeRectangle shown = crop;
    fitCropToFrame(atom->naturalSize(), shape.api().frame().size(), shown);
    return shape.api().picture().setSourceRectangle(shown);
}

// Its colouring stays.
HRESULT exchangePicture(drawing::AbstractShape& shape, const drawing::PictureAtomPtr& picture)
{
    // The present fill is taken along and only the picture in it changes. Its source rectangle was
    // meant for the former picture, hence cropToFill.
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

// Through the smoothed edge of paper alone the picture below would shine as a hairline.
HRESULT coverEdge(drawing::AbstractShape& frame, const drawing::Fill& paper, bool isNeeded)
{
    constexpr int onePoint = 12700;
    drawing::Outline cover;
    cover.setFill(paper);
    cover.setWidth(onePoint);
    const drawing::Outline present = frame.outline();
    const bool isOurs = present.fill() == cover.fill() && present.width() == onePoint;
    // An outline that is already visible covers the edge as well and is left alone. When no cover
    // is needed, only one with the paper's fill and a width of one point is taken away, so that
    // other outlines survive.
    if (isNeeded ? present.isVisible() : !isOurs)
        return S_OK;
    cover.setFill(isNeeded ? paper : drawing::Fill());
    return frame.setOutline(cover);
}

// All that the user has left of the picture, with air around it. The rest stays in the file.
HRESULT showWithAir(drawing::AbstractShape& frame, drawing::Fill picture, const drawing::RelativeRectangle& crop,
                    const QSizeF& seen)
{
    const QSizeF room = frame.api().frame().size();
    const QSizeF shown = seen.scaled(room, Qt::KeepAspectRatio);
    // The air is a share of the frame on each side: a square picture in a frame of 400 by 300 is
    // shown 300 by 300, which gives (1 - 300 / 400) / 2 = 0.125 left and right and 0 above and
    // below. The room must not be empty.
    const double sideways = (1 - shown.width() / room.width()) / 2;
    const double upright = (1 - shown.height() / room.height()) / 2;
    picture.setSourceRectangle(crop);
    picture.setStretchRectangle({sideways, upright, sideways, upright});
    picture.setStretched(true);
    return frame.setPicture(picture);
}

// A photo bears being cut to its frame, up to a point; drawings and screenshots hardly do. What would lose too much is
// shown whole. Nothing of the picture below may be seen around it.
HRESULT fitInFrame(drawing::AbstractShape& frame)
{
    const drawing::PictureAtomPtr atom = getPictureBlipAtom(&frame);
    const QSizeF room = frame.api().frame().size();
    // Guards the divisions below. S_FALSE isn't a failure, so the callers go on with tags and
    // small copies.
    if (!atom || atom->naturalSize().isEmpty() || room.isEmpty())
        return S_FALSE;
    const bool isPhoto = blipFormatName(atom) == QLatin1String("jpeg");
    const drawing::RelativeRectangle crop = cropOnRecord(frame.api());
    const QSizeF seen = crop.appliedTo(QRectF(QPointF(), atom->naturalSize())).size();
    const double ratio = seen.width() / seen.height() / (room.width() / room.height());
    // The share that filling the frame would cut off. A picture of 3 to 2 in a square loses 1 - 1
    // / 1.5 = 0.33: a JPEG is cut, anything else is shown whole. At 16 to 9 it is 0.44, and a JPEG
    // is shown whole too.
    const bool isWhole = 1 - std::min(ratio, 1 / ratio) > (isPhoto ? mostOfPhoto : mostOfDrawing);
    const QRectF place = frame.frame().rectangle();
    const drawing::Fill paper = drawing::Fill::solid(drawing::Color(drawing::Color::Background1));
    HRESULT code = coverEdge(frame, paper, isWhole && !isPhoto);
    if (succeeded(code) && isPhoto && isWhole) {
        // What the user has cut off isn't to be seen in the blurred ground either.
        const drawing::Fill picture = frame.picture();
        // The cut pixels go into the frame only for the blurring. Afterwards showWithAir puts back
        // the fill kept above, with the whole picture and its crop. Without a cut the result of
        // blurPictureImage stands.
        const drawing::PictureAtomPtr cut = crop.isNull() ? nullptr : cutPicture(atom, crop);
        if (cut)
            code = exchangePicture(frame, cut);
        if (succeeded(code))
            code = blurPictureImage(&frame, place, PictureFit::Show);
        return cut && succeeded(code) ? showWithAir(frame, picture, crop, seen) : code;
    }
    // Also replaces the ground that a former picture may have left behind this one.
    if (succeeded(code))
        code = frame.setFill(isPhoto ? drawing::Fill() : paper);
    if (failed(code))
        return code;
    // Without a crop on record cropFurther changes nothing, and the source rectangle that the
    // frame got with its picture stands.
    if (!isWhole)
        return cropFurther(frame, crop);
    return crop.isNull() ? cropPictureToRect(&frame, place, PictureFit::Show)
                         : showWithAir(frame, frame.picture(), crop, seen);
}

} // namespace

HRESULT showPictureOf(const FlashPictureFrame& frame, drawing::AbstractShape& source)
{
    Shape& target = frame.pictureShape->api();
    // A turned picture has the user's cut in its pixels already, so it goes on without a crop, or
    // it would be cut twice. Otherwise a record on the source comes before its source rectangle,
    // which in a frame is the carousel's own.
    const drawing::PictureAtomPtr turned = pictureAsTurned(source);
    const drawing::RelativeRectangle known = cropOnRecord(source.api());
    const drawing::RelativeRectangle crop = turned           ? drawing::RelativeRectangle()
                                            : known.isNull() ? cutByUser(source)
                                                             : known;
    const auto take = [&](drawing::AbstractShape* shape) {
        const HRESULT code = replaceShapePicture(&source, shape);
        if (failed(code))
            return code;
        return turned ? exchangePicture(*shape, turned) : cropFurther(*shape, crop);
    };
    HRESULT code = removeLinkAndDescription(target);
    // Before the picture is taken over, because fitInFrame reads this tag. An old record would cut
    // the new picture like the former one.
    if (succeeded(code))
        code = writeTag(target, FlashTag::userCrop, crop.isNull() ? QString() : relativeRectToJson(crop));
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
    // A new picture has no cut by the user yet. The record of the former one must go before
    // fitInFrame looks for it.
    if (succeeded(code))
        code = target.tags().remove(FlashTag::userCrop);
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

QString frameThumbnail(const FlashPictureFrame& frame, const QSize& size)
{
    const drawing::PictureAtomPtr atom = getPictureBlipAtom(frame.pictureShape);
    if (!atom || atom->naturalSize().isEmpty() || size.isEmpty())
        return {};
    const drawing::RelativeRectangle crop = cropOnRecord(frame.pictureShape->api());
    const QSizeF natural = atom->naturalSize();
    const QSizeF seen = crop.appliedTo(QRectF(QPointF(), natural)).size();
    // Asks for just enough pixels for the seen part to cover the thumbnail. For 400 by 300 without
    // a crop and a thumbnail of 100 by 100 the factor is max(0.25, 0.33), so the image is about
    // 133 by 100 and the middle 100 by 100 is kept.
    const QImage image =
        atom->image().toImageFor(natural * std::max(size.width() / seen.width(), size.height() / seen.height()));
    // Measured on the image that came back, whose size may differ from the one asked for.
    const QRectF left = crop.appliedTo(image.rect());
    QRectF middle({}, QSizeF(size).scaled(left.size(), Qt::KeepAspectRatio));
    middle.moveCenter(left.center());
    const QImage part = image.copy(middle.toRect()).scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return QString::fromLatin1(saveImageToBuffer(part, "png").toBase64());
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
    // Crossed over, and read while the tags still stand with their old owners: the first is for
    // the small copies of one, which get the other's picture. After the loop below the records
    // would be the wrong way round.
    const drawing::RelativeRectangle crops[] = {cropOnRecord(other.pictureShape->api()),
                                                cropOnRecord(one.pictureShape->api())};
    Tags& tags = one.pictureShape->api().tags();
    for (const QString& name : {originTags[0], originTags[1], FlashTag::userCrop}) {
        const QString value = tags.value(name);
        if (succeeded(code))
            code = writeTag(one.pictureShape->api(), name, other.pictureShape->api().tags().value(name));
        if (succeeded(code))
            code = writeTag(other.pictureShape->api(), name, value);
    }
    // Only now, as each frame has to be fitted by the record that came with its new picture.
    for (const FlashPictureFrame* frame : {&one, &other})
        if (succeeded(code))
            code = fitInFrame(*frame->pictureShape);
    const DrawingShapes copies = smallCopies(one);
    const DrawingShapes others = smallCopies(other);
    // Copies are paired by their order among the related shapes; where one frame has more, the
    // surplus keeps what it shows. The three calls of a pair run from left to right before the
    // first result is looked at, and the first failure is the one kept.
    for (size_t k = 0; succeeded(code) && k < std::min(copies.size(), others.size()); ++k)
        for (const HRESULT done : {swapShapePictures(*copies[k], *others[k]), cropFurther(*copies[k], crops[0]),
                                   cropFurther(*others[k], crops[1])})
            code = failed(code) ? code : done;
    return code;
}

HRESULT arrangeFramePictures(const Carousel& carousel, QVector<int> order)
{
    if (order.size() != carousel.frames.size())
        return E_FAIL;
    // The order must name each frame once. Take pictures A, B, C and the order 1, 2, 0. Swapping 0
    // and 1 gives B, A, C, and as A now stands in 1, the last entry becomes 1. Swapping 1 and 2
    // gives B, C, A, and the entry becomes 2, so nothing is left to do. Each swap settles frame i,
    // which later ones don't touch.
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
