// A slide that goes to a service is made small first: without media, with reduced pictures. These operations remember
// what its shapes had, mark them, make them small, and put everything back into what the service answers.
#pragma once

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/leaf_shapes.h"

#include <QByteArray>
#include <QHash>
#include <QMap>
#include <QSet>
#include <QString>

#include <memory>

namespace BEAUTIFYDOCUMENT
{

class LikeShapes;

struct ShapeOriginals {
    struct Media {
        QByteArray bytes;
        int type = -1;
    };
    // By what marks the shape. Sound and film have their poster among the pictures.
    QHash<QString, drawing::PictureAtomPtr> pictures;
    QHash<QString, Media> media;
    QHash<QString, QMap<QString, QString>> extensionData;
    QHash<QByteArray, drawing::PictureAtomPtr> backgrounds; // by the digest of the reduced picture
    QSet<QByteArray> reducedPictures;                       // their digests
};

// In place of what was remembered under this mark. False when the shape has nothing that could get lost.
bool rememberOriginals(Shape& shape, const QString& mark, ShapeOriginals& originals);

// All slides, layouts and masters. `goOn` is asked after each slide; false gives up and is the answer.
bool makeSmall(_Presentation& copy, const PictureReduction& reduction, ShapeOriginals& originals,
               const std::function<bool(int slidesDone)>& goOn = {});

} // namespace BEAUTIFYDOCUMENT

// Marks shapes and remembers what they have; without a place for it, it takes the marks away.
class MarkRefShapeOp : public BEAUTIFYDOCUMENT::EnumLeafShapeOp
{
public:
    enum Option { MarkEveryShape = 0, OnlyWhatHasOriginals = 1, ClearBeautifyTags = 2 };
    explicit MarkRefShapeOp(BEAUTIFYDOCUMENT::ShapeOriginals* originals, int options = MarkEveryShape)
        : m_originals(originals)
        , m_options(options)
    {
    }
    bool visitShape(Shape& shape) override;
    static qint64 markOf(Shape& shape); // no other shape has it while the document is open

private:
    BEAUTIFYDOCUMENT::ShapeOriginals* m_originals;
    int m_options;
    std::shared_ptr<BEAUTIFYDOCUMENT::LikeShapes> m_likeShapes; // a copy of some slides can't tell them
};

// Removes media and reduces pictures. Backgrounds only when there is a place to remember them.
class CompressOp : public BEAUTIFYDOCUMENT::EnumLeafShapeOp
{
public:
    explicit CompressOp(const BEAUTIFYDOCUMENT::PictureReduction& reduction,
                        BEAUTIFYDOCUMENT::ShapeOriginals* backgrounds = nullptr, bool restoreMediaSize = false)
        : m_reduction(reduction)
        , m_backgrounds(backgrounds)
        , m_restoreMediaSize(restoreMediaSize)
    {
    }
    bool visitShape(Shape& shape) override;
    bool visitBackground(Shape& background) override;

private:
    BEAUTIFYDOCUMENT::PictureReduction m_reduction;
    BEAUTIFYDOCUMENT::ShapeOriginals* m_backgrounds;
    bool m_restoreMediaSize;
    BEAUTIFYDOCUMENT::CompressedPictures m_compressed;
};

// Gives marked shapes their originals back and takes the marks away. A picture that has still the size and format of
// the original is the service's work and stays, unless it is known as a reduced one.
class RestoreBlipAtomOp : public BEAUTIFYDOCUMENT::EnumLeafShapeOp
{
public:
    // The tag holds the mark.
    explicit RestoreBlipAtomOp(const BEAUTIFYDOCUMENT::ShapeOriginals& originals,
                               const QString& markTag = TagKey::originalShape)
        : m_originals(originals)
        , m_markTag(markTag)
    {
    }
    bool visitShape(Shape& shape) override;
    bool visitBackground(Shape& background) override;

private:
    const BEAUTIFYDOCUMENT::ShapeOriginals& m_originals;
    const QString m_markTag;
};
