#include "zenpando/document/slides/shape_originals.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;
using drawing::PictureAtom;
using drawing::PictureAtomPtr;

namespace
{

PictureAtomPtr pictureOf(const Shape& shape)
{
    return shape.drawing().picture().blip().blipAtom();
}

// Formats that can't be reduced become png first.
void makeReadable(drawing::AbstractShape& shape)
{
    const PictureAtomPtr atom = shape.picture().blip().blipAtom();
    if (!atom || atom->type() != PictureAtom::Other)
        return;
    if (const PictureAtomPtr png = drawing::convertBlipToPng(atom))
        setEncodedPicture(shape, png);
}

void removeMarks(Shape& shape)
{
    for (const QString& name : {TagKey::originalShape, TagKey::originalShapeId})
        shape.tags().remove(name);
}

bool looksAsBefore(const PictureAtom& now, const PictureAtom& before)
{
    return now.type() == before.type() && now.image().orgWidth() == before.image().orgWidth() &&
           now.image().orgHeight() == before.image().orgHeight();
}

} // namespace

qint64 MarkRefShapeOp::markOf(Shape& shape)
{
    return qint64(reinterpret_cast<quintptr>(&shape.drawing()));
}

bool MarkRefShapeOp::visitShape(Shape& shape)
{
    if (!m_originals) {
        removeMarks(shape);
        return true;
    }
    if (m_options & ClearBeautifyTags)
        KBeautifyShapeUnit(&shape).clearTags(TagsToClear::Family);
    const qint64 key = markOf(shape);
    if (remember(shape, key) || !(m_options & OnlyWhatHasOriginals)) {
        shape.tags().add(TagKey::originalShapeId, QString::number(shape.id()));
        shape.tags().add(TagKey::originalShape, QString::number(key));
    }
    return true;
}

bool MarkRefShapeOp::remember(Shape& shape, qint64 key)
{
    m_originals->media.remove(key); // what the shape had when it was marked before
    m_originals->pictures.remove(key);
    m_originals->extensionData.remove(key);
    const QByteArray media = shape.drawing().media();
    if (!media.isEmpty())
        m_originals->media.insert(key, {media, shape.drawing().mediaType()});
    const PictureAtomPtr picture = pictureOf(shape);
    if (picture)
        m_originals->pictures.insert(key, picture);
    const QStringList names = shape.extDataNames();
    for (const QString& name : names)
        m_originals->extensionData[key].insert(name, shape.extData(name));
    return !media.isEmpty() || picture || !names.isEmpty();
}

bool CompressOp::visitShape(Shape& shape)
{
    drawing::AbstractShape& drawn = shape.drawing();
    if (drawn.hasMedia()) {
        drawn.removeMedia();
        resetMediaPicture(&shape, m_restoreMediaSize);
    }
    const PictureAtomPtr original = pictureOf(shape);
    makeReadable(drawn);
    compressShapePicture(&drawn, m_reduction, m_compressed);
    if (const PictureAtomPtr reduced = pictureOf(shape); m_backgrounds && reduced && reduced != original)
        m_backgrounds->reducedPictures.insert(reduced->digest());
    return true;
}

bool CompressOp::visitBackground(Shape& background)
{
    const PictureAtomPtr original = pictureOf(background);
    if (!m_backgrounds || !original)
        return true;
    PictureReduction reduction = m_reduction;
    reduction.onlyDensePictures = false;
    makeReadable(background.drawing());
    compressShapePicture(&background.drawing(), reduction, m_compressed);
    const PictureAtomPtr reduced = pictureOf(background);
    if (reduced && reduced != original && !m_backgrounds->backgrounds.contains(reduced->digest()))
        m_backgrounds->backgrounds.insert(reduced->digest(), original);
    return true;
}

bool RestoreBlipAtomOp::visitShape(Shape& shape)
{
    const qint64 key = shape.tags().value(TagKey::originalShape).toLongLong();
    const QMap<QString, QString> data = m_originals.extensionData.value(key);
    for (auto one = data.begin(); one != data.end(); ++one)
        shape.addExtData(one.key(), one.value());

    if (const auto media = m_originals.media.find(key); media != m_originals.media.end())
        shape.drawing().setMedia(media->bytes, media->type);
    const PictureAtomPtr now = pictureOf(shape);
    const PictureAtomPtr before = m_originals.pictures.value(key);
    if (now && before && now != before &&
        (!looksAsBefore(*now, *before) || m_originals.reducedPictures.contains(now->digest())))
        setEncodedPicture(shape.drawing(), before);

    removeMarks(shape);
    shape.tags().remove(TagKey::replacingFeature);
    return true;
}

bool RestoreBlipAtomOp::visitBackground(Shape& background)
{
    const PictureAtomPtr now = pictureOf(background);
    const PictureAtomPtr before = now ? m_originals.backgrounds.value(now->digest()) : nullptr;
    if (before && before != now)
        setEncodedPicture(background.drawing(), before);
    return true;
}
