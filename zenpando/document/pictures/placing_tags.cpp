/*
 * Fits pictures into frames and keeps two pairs of size and crop for them as JSON in the shape's
 * tags, one pair from the user and one from the collage. A placement that keeps the crop compares
 * the collage's pair with what the shape has now, and so finds out whether the user has changed it
 * since. It writes the user's values before the shape changes and the collage's after. Placements
 * without that wish set frame and crop and leave the tags alone. Turned shapes go through ownFrame
 * on the way in and out.
 */
#include "zenpando/document/pictures/placing_tags.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/pictures/pictures.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QTime>

#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using drawing::RelativeRectangle;

namespace
{

constexpr double sameSize = 0.001; // twips
constexpr double sameCrop = 0.001;
// A side or share that isn't above this counts as none, which keeps it out of the divisions.
constexpr double nothing = 1e-12;

const QString keyStart = QStringLiteral("placingPicture_");

// USER_VIEWPORT becomes OVO_VQ_UNIT_PLACING_PICTURE_USER_VIEWPORT, and the SmartMenu record adds
// _SMARTMENU. Tags already written are found only by the same text.
QString keyFor(const char* kind, PlacingRecord record)
{
    return QStringLiteral("OVO_VQ_UNIT_PLACING_PICTURE_") + QLatin1String(kind) +
           QLatin1String(record == PlacingRecord::SmartMenu ? "_SMARTMENU" : "");
}

QString textOf(const QJsonObject& object)
{
    return QString::fromUtf8(QJsonDocument(object).toJson(QJsonDocument::Compact));
}

void readNumber(const QJsonObject& object, const char* key, double& number)
{
    // A missing key gives an undefined value and a text is no double, so both leave the number
    // alone.
    if (const QJsonValue value = object[QLatin1String(key)]; value.isDouble())
        number = value.toDouble();
}

bool isSame(const QSizeF& one, const QSizeF& other)
{
    return std::abs(one.width() - other.width()) <= sameSize && std::abs(one.height() - other.height()) <= sameSize;
}

// A default QSizeF is -1 by -1, so a size that no tag has filled counts as absent.
bool isPresent(const QSizeF& size)
{
    return size.width() > 0 && size.height() > 0;
}

QSizeF ownSize(Shape& shape)
{
    return rectPointsToTwips(shape.frame()).size();
}

// Rounds to quarter turns and asks for an odd number: 90 and 270 degrees give 1 and 3, 180 gives
// 2. The remainder of -90 degrees is -1, hence the comparison with 0 and not with 1.
bool liesOnSide(const Shape& shape)
{
    return int(std::lround(shape.rotation() / 90)) % 2 != 0;
}

// The frame before the shape is turned.
QRectF ownFrame(const Shape& shape, const QRectF& seen)
{
    if (!liesOnSide(shape))
        return seen;
    // Width and height change places around the same centre: 300 by 400 at (100, 100) becomes 400
    // by 300 at (50, 150). Doing it twice gives the first rectangle again, so placedRect can use
    // the same function for the way back.
    QRectF own(QPointF(), seen.size().transposed());
    own.moveCenter(seen.center());
    return own;
}

HRESULT place(Shape& shape, const QRectF& frame, const RelativeRectangle& crop)
{
    const HRESULT code = shape.setFrame(frame);
    return failed(code) ? code : shape.picture().setSourceRectangle(crop);
}

} // namespace

KPlacingViewportTags::KPlacingViewportTags(Shape& shape, PlacingRecord record)
    : m_shape(shape)
    , m_userKey(keyFor("USER_VIEWPORT", record))
    , m_collageKey(keyFor("COLLAGE_VIEWPORT", record))
{
}

// Without a tag the sizes stay as they are, which in a fresh object means not valid.
void KPlacingViewportTags::read()
{
    parseViewportJson(m_shape.tags().value(m_userKey), userViewport);
    parseViewportJson(m_shape.tags().value(m_collageKey), collageViewport);
}

HRESULT KPlacingViewportTags::clear()
{
    const HRESULT code = m_shape.tags().remove(m_userKey);
    return failed(code) ? code : m_shape.tags().remove(m_collageKey);
}

HRESULT KPlacingViewportTags::setUserViewport(const QSizeF& size)
{
    userViewport = size;
    return m_shape.tags().add(m_userKey, viewportToJson(size));
}

HRESULT KPlacingViewportTags::setCollageViewport(const QSizeF& size)
{
    collageViewport = size;
    return m_shape.tags().add(m_collageKey, viewportToJson(size));
}

KPlacingRelativeRectTags::KPlacingRelativeRectTags(Shape& shape, PlacingRecord record)
    : m_shape(shape)
    , m_userKey(keyFor("USER_RELATIVERECTANGLE", record))
    , m_collageKey(keyFor("COLLAGE_RELATIVERECTANGLE", record))
{
}

// The flags come from the texts themselves, since a crop of zeros on record looks just like the
// default one.
void KPlacingRelativeRectTags::read()
{
    const QString user = m_shape.tags().value(m_userKey);
    const QString collage = m_shape.tags().value(m_collageKey);
    hasUser = !user.isEmpty();
    hasCollage = !collage.isEmpty();
    parseRelativeRectJson(user, userRect);
    parseRelativeRectJson(collage, collageRect);
}

HRESULT KPlacingRelativeRectTags::clear()
{
    const HRESULT code = m_shape.tags().remove(m_userKey);
    return failed(code) ? code : m_shape.tags().remove(m_collageKey);
}

// hasUser goes on telling what read() found.
HRESULT KPlacingRelativeRectTags::setUserRect(const RelativeRectangle& crop)
{
    userRect = crop;
    return m_shape.tags().add(m_userKey, relativeRectToJson(crop));
}

HRESULT KPlacingRelativeRectTags::setCollageRect(const RelativeRectangle& crop)
{
    collageRect = crop;
    return m_shape.tags().add(m_collageKey, relativeRectToJson(crop));
}

bool KPlacingRelativeRectTags::matchesCollageRect(const RelativeRectangle& crop) const
{
    const auto isNear = [](double one, double other) { return std::abs(one - other) <= sameCrop; };
    return isNear(crop.left, collageRect.left) && isNear(crop.top, collageRect.top) &&
           isNear(crop.right, collageRect.right) && isNear(crop.bottom, collageRect.bottom);
}

// A current crop that differs from the collage's was changed after the last placement, so the
// older user crop no longer holds. Without a collage crop there is nothing to compare, and the
// record holds.
bool KPlacingRelativeRectTags::keepsUserRect(const RelativeRectangle& current) const
{
    return hasUser && (!hasCollage || matchesCollageRect(current));
}

void parseViewportJson(const QString& json, QSizeF& size)
{
    // Text that is no JSON object gives an empty object here, and so changes nothing.
    const QJsonObject object = QJsonDocument::fromJson(json.toUtf8()).object();
    double width = size.width();
    double height = size.height();
    readNumber(object, "width", width);
    readNumber(object, "height", height);
    size = {width, height};
}

QString viewportToJson(const QSizeF& size)
{
    return textOf({{"width", size.width()}, {"height", size.height()}});
}

void parseRelativeRectJson(const QString& json, RelativeRectangle& crop)
{
    const QJsonObject object = QJsonDocument::fromJson(json.toUtf8()).object();
    readNumber(object, "left", crop.left);
    readNumber(object, "top", crop.top);
    readNumber(object, "right", crop.right);
    readNumber(object, "bottom", crop.bottom);
}

QString relativeRectToJson(const RelativeRectangle& crop)
{
    return textOf({{"left", crop.left}, {"top", crop.top}, {"right", crop.right}, {"bottom", crop.bottom}});
}

// While the shape still has the size that the collage gave it, the recorded user size is the
// answer. With any other size the user has sized it himself, and that size is returned. Collage
// 8000 by 6000 and shape now 4000 by 4000: the answer is 4000 by 4000.
QSizeF placingUserViewportSize(Shape* shape, bool update)
{
    if (!shape || shape->isFree())
        return {};
    const QSizeF size = ownSize(*shape);
    KPlacingViewportTags tags(*shape);
    tags.read();
    const bool isKnown = isPresent(tags.userViewport);
    if (isKnown && isPresent(tags.collageViewport) && isSame(size, tags.collageViewport))
        return tags.userViewport;
    // Writes only a size that differs from the record, so repeated calls leave the tag untouched.
    if (update && !(isKnown && isSame(size, tags.userViewport)))
        tags.setUserViewport(size);
    return size;
}

QSize placingUserViewportIntSize(Shape* shape, bool update)
{
    const QSizeF size = placingUserViewportSize(shape, update);
    return {int(size.width()), int(size.height())};
}

// Divides by the share that the crop leaves: 400 wide with 0.1 cut off at the left and right is
// 400 / 0.8 = 500 for the whole.
QSizeF wholeSize(const QSizeF& seen, const RelativeRectangle& crop)
{
    const QSizeF share(1 - crop.left - crop.right, 1 - crop.top - crop.bottom);
    return share.width() > nothing && share.height() > nothing
               ? QSizeF(seen.width() / share.width(), seen.height() / share.height())
               : QSizeF(0, 0);
}

void fitCropToFrame(const QSizeF& picture, const QSizeF& frame, RelativeRectangle& crop)
{
    // What the old crop shows, in the units of picture. The frame may have other units, as only
    // its proportions count for the crop.
    const QSizeF visible(picture.width() * (1 - crop.left - crop.right),
                         picture.height() * (1 - crop.top - crop.bottom));
    // Written as a negated comparison so that NaN leaves the crop unchanged too.
    for (const QSizeF& size : {picture, frame, visible})
        if (!(size.width() > nothing) || !(size.height() > nothing))
            return;
    CropState shown;
    shown.pictureWidth = float(picture.width());
    shown.pictureHeight = float(picture.height());
    // Offsets run from the middle of the frame to the middle of the picture, right and down being
    // positive. With only the lower half of 100 cut off, the picture's middle lies 100 * 0.5 / 2 =
    // 25 below the visible middle.
    shown.pictureOffsetX = float(picture.width() * (crop.right - crop.left) / 2);
    shown.pictureOffsetY = float(picture.height() * (crop.bottom - crop.top) / 2);
    shown.frameWidth = float(visible.width());
    shown.frameHeight = float(visible.height());
    CropState target;
    target.frameWidth = float(frame.width());
    target.frameHeight = float(frame.height());

    const CropState fitted = fixedRegionCrop(shown, target);
    // Back to shares: sides is the mean of left and right, sideways half their difference. A frame
    // of 50 on a picture of 100 without offset gives 0.25 on both sides.
    const double sides = (1 - fitted.frameWidth / fitted.pictureWidth) / 2;
    const double ends = (1 - fitted.frameHeight / fitted.pictureHeight) / 2;
    const double sideways = fitted.pictureOffsetX / fitted.pictureWidth;
    const double upright = fitted.pictureOffsetY / fitted.pictureHeight;
    crop = {sides - sideways, ends - upright, sides + sideways, ends + upright};
}

QRectF placedRect(Shape& shape)
{
    return ownFrame(shape, shape.frame());
}

HRESULT placePictureInFrameCropped(bool keepUserCrop, Shape& shape, const QRectF& seen)
{
    const PictureFormat picture = shape.picture();
    if (picture.isNull() || seen.isEmpty())
        return S_FALSE;
    const QRectF frame = ownFrame(shape, seen);
    // Starts from the picture file alone, so neither the current crop nor the records have a say.
    if (!keepUserCrop)
        return place(shape, frame, computeFitCrop(picture.atom(), frame, PictureFit::Fill));

    KPlacingRelativeRectTags crops(shape);
    crops.read();
    const RelativeRectangle current = picture.sourceRectangle();
    // After an earlier placement the user's crop is taken from the record. Starting from the
    // current one would let each new frame cut away more.
    RelativeRectangle crop = crops.keepsUserRect(current) ? crops.userRect : current;
    // What is seen now tells the proportions of the whole picture, also when its size is no longer the collage's.
    const QSizeF whole = wholeSize(shape.frame().size(), current);
    // The second wholeSize only checks that the crop leaves something to see. fitCropToFrame would
    // return silently and leave the crop unfitted.
    if (whole.isEmpty() || wholeSize(whole, crop).isEmpty())
        return S_FALSE;
    // Both user records must be written before place(), which overwrites the crop and size they
    // are taken from.
    HRESULT code = crops.keepsUserRect(current) ? S_OK : crops.setUserRect(current);
    placingUserViewportSize(&shape, true);
    fitCropToFrame(whole, frame.size(), crop);
    if (succeeded(code))
        code = place(shape, frame, crop);
    if (succeeded(code))
        code = crops.setCollageRect(crop);
    // Reads the size back from the shape after placing, because later calls compare the shape's
    // own size with this record.
    return failed(code) ? code : KPlacingViewportTags(shape).setCollageViewport(ownSize(shape));
}

HRESULT placePictureInFrameWhole(Shape& shape, const QRectF& seen)
{
    const PictureFormat picture = shape.picture();
    const QSizeF natural = picture.naturalSize();
    if (picture.isNull() || seen.isEmpty() || natural.isEmpty())
        return S_FALSE;
    const QRectF frame = ownFrame(shape, seen);
    // A picture of 400 by 300 in a frame of 100 by 100 becomes 100 by 75, and centring moves it
    // down by 12.5. The empty crop then undoes any earlier one.
    QRectF whole(QPointF(), natural.scaled(frame.size(), Qt::KeepAspectRatio));
    whole.moveCenter(frame.center());
    return place(shape, whole, {});
}

// The digits of the time of day, with milliseconds: 14:05:09.250 gives 140509.250.
QString newPlacingGroupId()
{
    const QTime now = QTime::currentTime();
    return QString::number((now.hour() * 100 + now.minute()) * 100 + now.second() + now.msec() / 1000.0, 'f', 3);
}

QString placingKeyOf(const QString& groupId)
{
    return keyStart + groupId;
}

QString placingGroupIdOf(const QString& key)
{
    return key.startsWith(keyStart) ? key.mid(keyStart.size()) : QString();
}
