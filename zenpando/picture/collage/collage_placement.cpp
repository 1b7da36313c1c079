/*
 * Arranges pictures in the frames of a collage layout and records the arrangement in their tags.
 * applyPlacingScheme turns a single masked picture into a plain one, has placeCollagePictures fill
 * the frames, writes the record on request and sorts the stacking order. The steps share
 * KPlacingPicturesData and change it: its list grows or shrinks to the number of frames, and its
 * pool keeps the content of removed pictures for later use. The first picture in the list is the
 * model for group id and tags, so the order matters.
 */
#include "zenpando/picture/collage/collage_placement.h"

#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/masked_pictures.h"
#include "zenpando/picture/collage/kplacingpicturesinfo.h"

#include <QDateTime>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString unitTags[] = {TagKey::beautifyFlag, TagKey::unitType, TagKey::unitIndex, TagKey::unitId};

HRESULT copyMissingTags(Shape& source, Shape& target)
{
    HRESULT code = S_OK;
    // A value the target already has stays; after a failure the loop runs on without writing.
    for (const QString& name : unitTags)
        if (const QString value = source.tags().value(name);
            succeeded(code) && !value.isEmpty() && target.tags().value(name).isEmpty())
            code = target.tags().add(name, value);
    return code;
}

// Small turns go; a picture that stands on its side stays so.
HRESULT straighten(Shape& picture, int geometry)
{
    // Rounds to quarter turns: 30 degrees become 0 and 100 become 90, while 45, exactly between
    // two, goes up to 90.
    const float quarters = std::round(picture.rotation() / 90);
    HRESULT code = picture.setRotation(90 * quarters);
    const std::optional<drawing::Geometry2D> form = picture.drawing().geometry();
    if (succeeded(code) && geometry >= 0 && form && form->geometryType() != geometry)
        code = picture.drawing().setGeometry(drawing::Geometry2D(geometry));
    return code;
}

Shape* addCollagePicture(KPlacingPicturesData& data, _Slide& slide)
{
    Shape* picture = insertCollagePlaceholder(&slide);
    if (!picture)
        return nullptr;
    HRESULT code = S_OK;
    // The picture that was removed last comes back first. With an empty pool the placeholder stays
    // as it was inserted.
    if (!data.pool.empty()) {
        code = picture->picture().replace(data.pool.back().picture);
        data.pool.pop_back();
    }
    Shape* reference = data.pictures.empty() ? nullptr : data.pictures.front();
    Tags& tags = picture->tags();
    // The first picture of a collage gets a group id from the clock, in seconds; a later one takes
    // over the id of the first, if there is one, and the tags it lacks.
    if (succeeded(code) && !reference) {
        code = tags.add(TagKey::placingPicture, QString::number(QDateTime::currentSecsSinceEpoch()));
        if (succeeded(code))
            code = tags.add(TagKey::unitType, QStringLiteral("d"));
    } else if (succeeded(code)) {
        if (!reference->parentGroup())
            code = picture->setZOrderPosition(reference->zOrderPosition() + 1);
        if (const QString id = reference->tags().value(TagKey::placingPicture); succeeded(code) && !id.isEmpty())
            code = tags.add(TagKey::placingPicture, id);
        if (succeeded(code))
            code = copyMissingTags(*reference, *picture);
    }
    if (succeeded(code))
        return picture;
    // A placeholder that couldn't be finished is taken off the slide again.
    picture->remove();
    return nullptr;
}

HRESULT removeCollagePicture(KPlacingPicturesData& data, Shape& picture)
{
    KPlacingViewportTags sizes(picture);
    sizes.read();
    KPlacingRelativeRectTags crops(picture);
    crops.read();
    const drawing::RelativeRectangle current = picture.picture().sourceRectangle();
    // If the present crop is the one the collage made, the user's earlier crop is kept for the
    // pool; if it has been changed since, the present crop counts.
    const bool isCollages = crops.hasUser && crops.hasCollage && crops.matchesCollageRect(current);
    const KPlacingPicturesData::Pooled pooled{picture.picture().atom(),
                                              sizes.userViewport.isEmpty() ? rectPointsToTwips(picture.frame()).size()
                                                                           : sizes.userViewport,
                                              isCollages ? crops.userRect : current};
    const HRESULT code = pooled.picture ? picture.remove() : E_FAIL;
    if (succeeded(code))
        data.pool.push_back(pooled);
    return code;
}

HRESULT placeCollagePictures(const KPlacingPicturesScheme& scheme, _Slide& slide, QMarginsF& margins)
{
    KPlacingPicturesData& data = *scheme.data;
    const QRectF& area = data.area;
    const std::vector<CollageFrame> frames =
        collagePlaces(scheme.layout, {area.x(), area.y(), area.width(), area.height()}, data.spacing);
    if (frames.empty())
        return E_FAIL;
    HRESULT code = S_OK;
    for (size_t i = 0; i < frames.size() && succeeded(code); ++i) {
        // With two pictures and three frames, i reaches 2 and one picture is added, which makes
        // the list long enough for the access below.
        if (i == data.pictures.size()) {
            Shape* added = addCollagePicture(data, slide);
            if (!added)
                return E_FAIL;
            data.pictures.push_back(added);
        }
        Shape& picture = *data.pictures[i];
        const QRectF frame(frames[i].x, frames[i].y, frames[i].width, frames[i].height);
        code = straighten(picture, scheme.frameGeometry);
        if (succeeded(code))
            code = data.fullPicture ? placePictureInFrameWhole(picture, frame)
                                    : placePictureInFrameCropped(scheme.keepUserCrop, picture, frame);
    }
    // Surplus pictures go from the end, so the first one, whose tags are the model, stays.
    while (succeeded(code) && data.pictures.size() > frames.size()) {
        code = removeCollagePicture(data, *data.pictures.back());
        data.pictures.pop_back();
    }
    const QRectF covered = unionPlacedRects(data.pictures);
    // Distances from the edges of the area to the pictures, negative where they stick out. An area
    // from 10 to 110 that is covered from 15 to 105 gives 5 on both sides.
    margins = {covered.left() - area.left(), covered.top() - area.top(), area.right() - covered.right(),
               area.bottom() - covered.bottom()};
    return code;
}

// A picture that shows through a mask becomes a plain one, beside where it was.
void convertSingleCollageShape(KPlacingPicturesData& data, _Slide& slide)
{
    constexpr double step = 50; // points
    Shape* shape = data.pictures.size() == 1 ? data.pictures.front() : nullptr;
    Shape* picture = nullptr;
    if (!shape || !isMaskedPicture(shape, {}) || !flattenMaskedPicture(shape, &picture) || !picture)
        return;
    KPlacingViewportTags(*picture).setUserViewport(rectPointsToTwips(picture->frame()).size());
    data.pictures = {picture};
    const QSizeF page = slide.size();
    // Moves by up to 50 but not past the page: with a page 960 wide and an area ending at 940 the
    // shift is 20, and it is 0 when the area already ends beyond the page.
    data.area.translate(std::clamp(page.width() - data.area.right(), 0.0, step),
                        std::clamp(page.height() - data.area.bottom(), 0.0, step));
}

HRESULT writeRecord(const KPlacingPicturesScheme& scheme, const QMarginsF& margins)
{
    const KPlacingPicturesData& data = *scheme.data;
    Shape& first = *data.pictures.front();
    KPlacingPicturesInfo info;
    // Loaded first so that what isn't set below is carried over from the earlier record.
    info.fromJson(first.tags().value(PlacingTag::info));
    info.fullPicture = data.fullPicture;
    info.spacing = data.spacing;
    info.margin = margins;
    info.setCode(scheme.name);
    info.scheme = scheme.code;
    const QString known = first.tags().value(TagKey::placingPicture);
    const QString id = known.isEmpty() ? newPlacingGroupId() : known;

    HRESULT code = S_OK;
    for (Shape* picture : data.pictures) {
        if (succeeded(code))
            code = picture->tags().add(PlacingTag::info, info.toJson());
        // This also reaches pictures that were added while the first one had no id to hand on.
        if (succeeded(code) && picture->tags().value(TagKey::placingPicture).isEmpty()) {
            code = picture->tags().add(TagKey::placingPicture, id);
            if (succeeded(code))
                code = copyMissingTags(first, *picture);
        }
    }
    return code;
}

} // namespace

KPlacingPicturesData::KPlacingPicturesData(const std::vector<Shape*>& pictures, const QRectF& area, double spacing,
                                           bool fullPicture)
{
    reset(pictures, area, spacing, fullPicture);
}

// Leaves the pool alone, so pictures removed under an earlier arrangement can still come back.
void KPlacingPicturesData::reset(const std::vector<Shape*>& pictures, const QRectF& area, double spacing,
                                 bool fullPicture)
{
    this->pictures = pictures;
    this->area = area;
    this->spacing = spacing;
    this->fullPicture = fullPicture;
}

KPlacingPicturesScheme::KPlacingPicturesScheme(KPlacingPicturesData* data, const CollageLayout& layout, int ordinal)
    : data(data)
    , name(QString::fromStdString(layout.name))
    , code(QString::fromStdString(layout.code))
    , layout(layout)
{
    // Three frames with ordinal 2 give "3-2".
    if (code.isEmpty())
        code = QStringLiteral("%1-%2").arg(layout.frames.size()).arg(ordinal);
}

HRESULT applyPlacingScheme(const KPlacingPicturesScheme& scheme, _Slide& slide, bool writeInfo)
{
    if (!scheme.data)
        return E_FAIL;
    // Comes before placing, since it may replace the picture and move the area from which the
    // frames are computed.
    convertSingleCollageShape(*scheme.data, slide);
    QMarginsF margins;
    HRESULT code = placeCollagePictures(scheme, slide, margins);
    if (succeeded(code) && writeInfo && !scheme.data->pictures.empty())
        code = writeRecord(scheme, margins);
    return failed(code) ? code : sortCollageZOrder(scheme.data->pictures);
}

HRESULT exchangeZOrder(Shape& one, Shape& other)
{
    const int first = one.zOrderPosition();
    const int second = other.zOrderPosition();
    // S_FALSE is a success code, so sortCollageZOrder goes on with the next picture.
    if (one.parentGroup() != other.parentGroup() || first < 0 || second < 0)
        return S_FALSE;
    // The other shape makes room first. With one at 7 and other at 3, other goes to -1, one to 3
    // and other to 7.
    HRESULT code = other.setZOrderPosition(-1);
    if (succeeded(code))
        code = one.setZOrderPosition(second);
    return failed(code) ? code : other.setZOrderPosition(first);
}

// Exchanges positions the pictures already have until they rise in the order of the list.
// Positions 9, 2, 5 become 2, 9, 5 and then 2, 5, 9. A pair that can't be exchanged is passed
// over.
HRESULT sortCollageZOrder(const std::vector<Shape*>& pictures)
{
    const auto isBelow = [](const Shape* a, const Shape* b) { return a->zOrderPosition() < b->zOrderPosition(); };
    for (auto picture = pictures.begin(); picture != pictures.end(); ++picture) {
        Shape* lowest = *std::min_element(picture, pictures.end(), isBelow);
        if (lowest != *picture)
            if (const HRESULT code = exchangeZOrder(**picture, *lowest); failed(code))
                return code;
    }
    return S_OK;
}

QRectF unionPlacedRects(const std::vector<Shape*>& shapes, double* areaSum)
{
    // Starts as a null rectangle, which a union ignores, so the origin isn't drawn in.
    QRectF covered;
    double sum = 0;
    for (Shape* shape : shapes) {
        const QRectF rect = placedRect(*shape);
        covered |= rect;
        // Overlaps count twice: two squares of 10 by 10 in the same place give 200.
        sum += rect.width() * rect.height();
    }
    if (areaSum)
        *areaSum = sum;
    return covered;
}
