/*
 * Takes media and heavy pictures out of a presentation's shapes and later puts them back, with a
 * mark in the shapes' tags to link both steps. MarkRefShapeOp has to run before CompressOp, since
 * rememberOriginals can store only what a shape still has. RestoreBlipAtomOp then looks the mark
 * up in the same ShapeOriginals. Backgrounds get no mark here: CompressOp files their originals
 * under the digest of the reduced picture, and the way back finds them by it.
 */
#include "zenpando/document/slides/shape_originals.h"

#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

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
    if (const PictureAtomPtr png = readablePictureFor(shape, atom))
        setEncodedPicture(shape, png);
}

// It goes on to show the same, so what other programs have in its place stays as true as it was.
void reducePicture(Shape& shape, const PictureReduction& reduction, CompressedPictures& cache)
{
    const package::Journal::AllBranches keep(shape.journal());
    makeReadable(shape.drawing());
    compressShapePicture(&shape.drawing(), reduction, cache);
}

void putPictureBack(Shape& shape, const PictureAtomPtr& original)
{
    const package::Journal::AllBranches keep(shape.journal());
    setEncodedPicture(shape.drawing(), original);
}

void removeMarks(Shape& shape)
{
    for (const QString& name : {TagKey::originalShape, TagKey::originalShapeId, likeShapesTag})
        shape.tags().remove(name);
}

// Compares type and size, not content, so a reduced picture that kept both passes as well. That is
// why RestoreBlipAtomOp also asks reducedPictures.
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
    const QString mark = QString::number(markOf(shape));
    // rememberOriginals has to stay on the left: it fills the originals, and behind the option it
    // would be skipped whenever every shape is marked.
    if (rememberOriginals(shape, mark, *m_originals) || !(m_options & OnlyWhatHasOriginals)) {
        shape.tags().add(TagKey::originalShapeId, QString::number(shape.id()));
        shape.tags().add(TagKey::originalShape, mark);
        if (!m_likeShapes)
            m_likeShapes = std::make_shared<LikeShapes>();
        markLikes(m_likeShapes->countFor(shape), shape);
    }
    return true;
}

bool BEAUTIFYDOCUMENT::rememberOriginals(Shape& shape, const QString& mark, ShapeOriginals& originals)
{
    // An open shape gets the same mark each time. Without this, media or data it has lost since
    // the last call would come back with the restore.
    originals.media.remove(mark);
    originals.pictures.remove(mark);
    originals.extensionData.remove(mark);
    const QByteArray media = shape.drawing().media();
    if (!media.isEmpty())
        originals.media.insert(mark, {media, shape.drawing().mediaType()});
    const PictureAtomPtr picture = pictureOf(shape);
    if (picture)
        originals.pictures.insert(mark, picture);
    const QStringList names = shape.extDataNames();
    for (const QString& name : names)
        originals.extensionData[mark].insert(name, shape.extData(name));
    return !media.isEmpty() || picture || !names.isEmpty();
}

bool BEAUTIFYDOCUMENT::makeSmall(_Presentation& copy, const PictureReduction& reduction, ShapeOriginals& originals,
                                 const std::function<bool(int slidesDone)>& goOn)
{
    // One operation for masters and slides, so that both share its cache of reduced pictures.
    CompressOp compress(reduction, &originals);
    visitPresentationMasterLeafShapes(copy, compress);
    for (_Slide* slide : copy.slides().range()) {
        visitSlideLeafShapes(*slide, compress);
        // Giving up leaves the copy half done: the masters and the slides up to this one are
        // small, the others untouched.
        if (goOn && !goOn(slide->index()))
            return false;
    }
    return true;
}

bool CompressOp::visitShape(Shape& shape)
{
    drawing::AbstractShape& drawn = shape.drawing();
    if (drawn.hasMedia()) {
        drawn.removeMedia();
        resetMediaPicture(&shape, m_restoreMediaSize);
    }
    // Read after the media step, so that a change of picture there doesn't count as a reduction.
    const PictureAtomPtr original = pictureOf(shape);
    reducePicture(shape, m_reduction, m_compressed);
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
    // Changed in a copy, because m_reduction still serves the shapes.
    reduction.onlyDensePictures = false;
    reducePicture(background, reduction, m_compressed);
    const PictureAtomPtr reduced = pictureOf(background);
    // If two backgrounds shrink to the same picture, the first original stays and both get that
    // one back.
    if (reduced && reduced != original && !m_backgrounds->backgrounds.contains(reduced->digest()))
        m_backgrounds->backgrounds.insert(reduced->digest(), original);
    return true;
}

bool RestoreBlipAtomOp::visitShape(Shape& shape)
{
    // A mark unknown to the originals finds nothing in the three tables, and the shape only loses
    // its tags.
    const QString mark = shape.tags().value(m_markTag);
    const QMap<QString, QString> data = m_originals.extensionData.value(mark);
    for (auto one = data.begin(); one != data.end(); ++one)
        shape.addExtData(one.key(), one.value());

    if (const auto media = m_originals.media.find(mark); media != m_originals.media.end())
        shape.drawing().setMedia(media->bytes, media->type);
    const PictureAtomPtr now = pictureOf(shape);
    const PictureAtomPtr before = m_originals.pictures.value(mark);
    // An original of 800 by 600 that returns as 400 by 300 is put back. Another picture of 800 by
    // 600 and the same type stays, unless its digest is a reduced one's.
    if (now && before && now != before &&
        (!looksAsBefore(*now, *before) || m_originals.reducedPictures.contains(now->digest())))
        putPictureBack(shape, before);

    removeMarks(shape);
    // The mark may have been read from another tag than those that removeMarks knows.
    for (const QString& name : {m_markTag, TagKey::replacingFeature})
        shape.tags().remove(name);
    return true;
}

bool RestoreBlipAtomOp::visitBackground(Shape& background)
{
    const PictureAtomPtr now = pictureOf(background);
    // A background that was exchanged meanwhile has an unknown digest and stays.
    const PictureAtomPtr before = now ? m_originals.backgrounds.value(now->digest()) : nullptr;
    if (before && before != now)
        putPictureBack(background, before);
    return true;
}
