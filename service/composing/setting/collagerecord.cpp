/*
 * Writes what is known of a collage into the tags of its pictures and reads it back. Sizes and
 * crops are stored as compact JSON in two pairs: as the user had them, and as they were in the
 * frame. The second pair serves as a check: bringBackUserCrops restores the first only while the
 * picture still matches its frame. So tagsFor has to be called before a picture gets its frame,
 * and tagsOfFrame after.
 */
#include "service/composing/setting/collagerecord.h"

#include "collage/layouts.h"
#include "service/package/markup.h"

#include <QJsonDocument>
#include <QTime>

namespace
{

using Kind = SlideShape::Kind;

constexpr double twipsPerPoint = 20;
// The format gives crops in thousandths of a percent, so 100000 is the whole side.
constexpr double shares = 100000;
constexpr double nothing = 1e-6;

// The other names are built from this one, so it has to come first. Records in existing files are
// found by these names, and changing one would orphan them.
const QString idTag = "OVO_VQ_UNIT_PLACING_PICTURE";
const QString infoTag = idTag + "_INFO";
const QString userSize = idTag + "_USER_VIEWPORT";
const QString frameSize = idTag + "_COLLAGE_VIEWPORT";
const QString userCrop = idTag + "_USER_RELATIVERECTANGLE";
const QString frameCrop = idTag + "_COLLAGE_RELATIVERECTANGLE";

struct Side {
    const char* name;
    const char* attribute;
};
constexpr Side sides[] = {{"left", "l"}, {"top", "t"}, {"right", "r"}, {"bottom", "b"}};

QString textOf(const QJsonObject& object)
{
    return QString::fromUtf8(QJsonDocument(object).toJson(QJsonDocument::Compact));
}

QJsonObject objectIn(const QMap<QString, QString>& tags, const QString& name)
{
    // A missing or broken tag gives an empty object, which areNear then refuses.
    return QJsonDocument::fromJson(tags.value(name).toUtf8()).object();
}

QJsonObject sizeOf(const SlideShape& picture)
{
    // A picture 72 points wide is recorded with 1440.
    return {{"width", picture.box.width() * twipsPerPoint}, {"height", picture.box.height() * twipsPerPoint}};
}

QJsonObject cropOf(const SlideShape& picture)
{
    const pugi::xml_node cut = pictureFill(picture.node).child("a:srcRect");
    QJsonObject crop;
    // A side without an attribute, or a fill without a crop, reads as 0. An attribute of 25000
    // becomes 0.25.
    for (const Side& side : sides)
        crop[side.name] = cut.attribute(side.attribute).as_double() / shares;
    return crop;
}

bool areNear(const QJsonObject& one, const QJsonObject& other, double tolerance)
{
    // Goes by the names in `one`, so the measured values belong there and the recorded ones in
    // `other`. A name that the record lacks makes the two differ, which is how pictures without a
    // record drop out.
    for (const QString& name : one.keys())
        if (!other[name].isDouble() || std::abs(one[name].toDouble() - other[name].toDouble()) > tolerance)
            return false;
    return true;
}

void setCrop(const SlideShape& picture, const QJsonObject& crop)
{
    pugi::xml_node fill = ownPictureFill(picture.node);
    // A new crop has to follow the image directly, as the format prescribes the order.
    const pugi::xml_node cut =
        fill.child("a:srcRect") ? fill.child("a:srcRect") : fill.insert_child_after("a:srcRect", fill.child("a:blip"));
    for (const Side& side : sides)
        set(cut, side.attribute, std::lround(crop[side.name].toDouble() * shares));
}

QJsonObject marginsOf(const QRectF& area, const QRectF& pictures)
{
    // Negative where the pictures reach beyond the area. Such margins are kept, and only those of
    // practically nothing are left out.
    const QPair<const char*, double> margins[] = {{"left", pictures.left() - area.left()},
                                                  {"top", pictures.top() - area.top()},
                                                  {"right", area.right() - pictures.right()},
                                                  {"bottom", area.bottom() - pictures.bottom()}};
    QJsonObject object;
    for (const auto& [name, margin] : margins)
        if (std::abs(margin) > nothing)
            object[name] = margin;
    return object;
}

} // namespace

QString collageIdOf(const SlideFile& file, const SlideShape& picture)
{
    return file.tags(applicationPart(picture.node)).value(idTag);
}

bool isOneCollage(const SlideFile& file, const SlideContent& content, const Reading& reading)
{
    const QString id = reading.objects.isEmpty()
                           ? QString()
                           : collageIdOf(file, content.shapes[reading.objects.first().shapes.first()]);
    // The test for an empty id is needed, since pictures without tags would all agree on it. It
    // also covers a slide without objects.
    return !id.isEmpty() && std::all_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& one) {
        return collageIdOf(file, content.shapes[one.shapes.first()]) == id;
    });
}

void bringBackUserCrops(const SlideFile& file, SlideContent& content)
{
    constexpr double sameSize = 1; // twips; files round
    constexpr double sameCrop = 0.001;
    for (SlideShape& picture : content.shapes) {
        if (picture.kind != Kind::Picture || picture.group >= 0)
            continue;
        const QMap<QString, QString> tags = file.tags(applicationPart(picture.node));
        // If the user has resized or cropped the picture since, the record is out of date and the
        // picture stays as it is.
        if (!areNear(sizeOf(picture), objectIn(tags, frameSize), sameSize) ||
            !areNear(cropOf(picture), objectIn(tags, frameCrop), sameCrop))
            continue;
        const QJsonObject size = objectIn(tags, userSize);
        const QJsonObject crop = objectIn(tags, userCrop);
        // Written with a negation so that a missing size, which reads as 0, is refused too.
        if (!(size["width"].toDouble() > 0) || !(size["height"].toDouble() > 0) || crop.isEmpty())
            continue;
        // The picture grows or shrinks around its present centre, as the record has a size but no
        // place.
        QRectF box({}, QSizeF(size["width"].toDouble(), size["height"].toDouble()) / twipsPerPoint);
        box.moveCenter(picture.box.center());
        picture.box = box;
        // The node has to follow the box in `content`, as later steps may read either.
        setBox(picture.node, box);
        setCrop(picture, crop);
    }
}

CollageRecord::CollageRecord(const PlannedCollage& collage, const QVector<PlannedObject>& objects, const QString& id)
{
    QRectF pictures;
    for (const PlannedObject& object : objects)
        pictures |= object.box;
    // The name of the layout is stored twice, the second time under a key that depends on whether
    // the pictures are shown whole.
    QJsonObject info{{"full_picture", collage.isWhole},
                     {"spacing", collageSpacing},
                     {"code", collage.name},
                     {"scheme", collage.scheme},
                     {collage.isWhole ? "last_full_picture" : "last_crop_picture", collage.name}};
    if (const QJsonObject margins = marginsOf(collage.area, pictures); !margins.isEmpty())
        info["margin"] = margins;
    // A new id is the time of day down to the millisecond, such as 140509.123. It is made once
    // here, so all pictures of this record share it.
    m_common = {{idTag, id.isEmpty() ? QTime::currentTime().toString("HHmmss.zzz") : id}, {infoTag, textOf(info)}};
}

QMap<QString, QString> CollageRecord::tagsFor(const SlideShape& picture) const
{
    QMap<QString, QString> tags = m_common;
    tags[userSize] = textOf(sizeOf(picture));
    tags[userCrop] = textOf(cropOf(picture));
    return tags;
}

QMap<QString, QString> CollageRecord::tagsOfFrame(const SlideShape& picture)
{
    // The box may still be the one from before, so it is read from the node again. The crop comes
    // from the node anyway.
    SlideShape placed = picture;
    placed.box = boxOf(picture.node);
    return {{frameSize, textOf(sizeOf(placed))}, {frameCrop, textOf(cropOf(placed))}};
}
