// What a picture of a collage has on record: the size and crop that the user gave it, and those that the collage gave.
// By them a later layout starts from the user's own choice. Sizes are twips, frames points on the page.
// A picture that lies on its side counts as it is seen: as wide as it is high in its own frame.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"

#include <QRectF>
#include <QString>

class Shape;

namespace PlacingTag
{

inline const QString info = QStringLiteral("OVO_VQ_UNIT_PLACING_PICTURE_INFO");
inline const QString denyCrop = QStringLiteral("OVO_VQ_UNIT_PLACING_PICTURE_DENYCROP"); // any value: shown whole

} // namespace PlacingTag

// Two records: of the collage itself, and of how a layout of the pane left the picture.
enum class PlacingRecord { Collage, SmartMenu };

class KPlacingViewportTags
{
public:
    explicit KPlacingViewportTags(Shape& shape, PlacingRecord record = PlacingRecord::Collage);

    void read();
    HRESULT clear();
    HRESULT setUserViewport(const QSizeF& size);
    HRESULT setCollageViewport(const QSizeF& size);

    QSizeF userViewport; // not valid when there is none
    QSizeF collageViewport;

private:
    Shape& m_shape;
    QString m_userKey;
    QString m_collageKey;
};

class KPlacingRelativeRectTags
{
public:
    explicit KPlacingRelativeRectTags(Shape& shape, PlacingRecord record = PlacingRecord::Collage);

    void read();
    HRESULT clear();
    HRESULT setUserRect(const drawing::RelativeRectangle& crop);
    HRESULT setCollageRect(const drawing::RelativeRectangle& crop);
    bool matchesCollageRect(const drawing::RelativeRectangle& crop) const;
    // The user's own crop: the one on record while the picture has the collage's, else the picture's.
    bool keepsUserRect(const drawing::RelativeRectangle& current) const;

    drawing::RelativeRectangle userRect;
    drawing::RelativeRectangle collageRect;
    bool hasUser = false;
    bool hasCollage = false;

private:
    Shape& m_shape;
    QString m_userKey;
    QString m_collageKey;
};

// Sides and keys that the text doesn't have stay as they are.
void parseViewportJson(const QString& json, QSizeF& size);
QString viewportToJson(const QSizeF& size);
void parseRelativeRectJson(const QString& json, drawing::RelativeRectangle& crop);
QString relativeRectToJson(const drawing::RelativeRectangle& crop);

// The size that the user gave the picture. update: a size that he has changed goes on record.
QSizeF placingUserViewportSize(Shape* shape, bool update); // not valid without a shape
QSize placingUserViewportIntSize(Shape* shape, bool update);

// Of a picture that is seen so large with that crop. Empty when nothing of it is seen.
QSizeF wholeSize(const QSizeF& seen, const drawing::RelativeRectangle& crop);

// The whole picture as large as it is shown, the frame, and its crop, which changes so that the picture covers the
// frame and shows on what it showed.
void fitCropToFrame(const QSizeF& picture, const QSizeF& frame, drawing::RelativeRectangle& crop);

QRectF placedRect(Shape& shape); // points; as it is seen
// The picture covers the frame. keepUserCrop: what the user has cut away stays away, and all goes on record.
HRESULT placePictureInFrameCropped(bool keepUserCrop, Shape& shape, const QRectF& frame);
// All of it, in its own proportions, in the middle of the frame.
HRESULT placePictureInFrameWhole(Shape& shape, const QRectF& frame);

// "placingPicture_" and the id that the pictures of one collage share.
QString newPlacingGroupId();
QString placingKeyOf(const QString& groupId);
QString placingGroupIdOf(const QString& key); // empty for other keys
