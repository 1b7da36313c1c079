#include "zenpando/online/uploads/completecommondataattachments.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/online/uploads/zenlayoutzr4assistant.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QHash>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;

namespace
{
const QString vectorFormat = QStringLiteral("svg");

struct StoredPicture {
    QString objectKey;
    QString url;
};

// What has been brought to the storage since the program began, by file name. The name changes with the content.
QHash<QString, StoredPicture>& storedPictures()
{
    static QHash<QString, StoredPicture> known;
    return known;
}

drawing::AbstractShape* findShape(_Slide& slide, int id)
{
    drawing::AbstractShape* shape = getDrawingShape(slide.shapes().findById(id));
    return isGroupDrawingShape(shape) ? nullptr : shape;
}

drawing::PictureAtomPtr pictureOf(drawing::AbstractShape& shape)
{
    const drawing::PictureAtomPtr atom = shape.picture().blip().blipAtom();
    return atom ? atom : getPictureBlipAtom(&shape);
}
} // namespace

CompleteCommonDataAttachments::CompleteCommonDataAttachments(Root& root, _Slide& slide, QObject* parent)
    : QObject(parent)
    , m_root(root)
{
    if (root.rootNode)
        collectPictureShapes(*root.rootNode, slide);
    m_limit.setSingleShot(true);
    connect(&m_limit, &QTimer::timeout, this, [this] {
        if (m_uploader)
            m_uploader->cancelUpload();
        for (Entry& entry : m_pictures)
            entry.isDone = true;
        emit finish(false);
    });
}

CompleteCommonDataAttachments::~CompleteCommonDataAttachments() = default;

void CompleteCommonDataAttachments::collectPictureShapes(TreeNodeBase& node, _Slide& slide)
{
    if (const auto* container = dynamic_cast<ContainerNode*>(&node)) {
        for (const NodePtr& child : container->children())
            collectPictureShapes(*child, slide);
        return;
    }
    auto* picture = dynamic_cast<Picture*>(&node);
    if (!picture)
        return;
    bool isNumber = false;
    const int id = picture->shapeGuid.toInt(&isNumber);
    drawing::AbstractShape* shape = isNumber ? findShape(slide, id) : nullptr;
    picture->shapeGuid = shape ? QString::number(id) : QString();
    if (shape)
        m_pictures.push_back({picture, pictureOf(*shape), {}, {}, false});
}

bool CompleteCommonDataAttachments::start(int longestWaitMs)
{
    for (int i = 0; i < count(); ++i) {
        Entry& entry = m_pictures[i];
        entry.info = {entry.atom ? entry.atom->data().size() : 0, 0, blipFormatName(entry.atom)};
        entry.isDone = entry.info.format.isEmpty();
        if (entry.isDone)
            continue;
        if (entry.info.format == vectorFormat) {
            upload(entry, entry.atom->data());
            continue;
        }
        auto* task = new PictureZr4Upload(i, entry.atom, entry.info.format);
        connect(task, &PictureZr4Upload::compressFinished, this, &CompleteCommonDataAttachments::onCompressFinished);
        entry.isDone = !ovolite::KThreadPool::globalInstance()->queue(task);
    }
    const bool isPending =
        std::any_of(m_pictures.begin(), m_pictures.end(), [](const Entry& entry) { return !entry.isDone; });
    if (isPending)
        m_limit.start(longestWaitMs);
    return isPending;
}

void CompleteCommonDataAttachments::onCompressFinished(int index, const QByteArray& data)
{
    Entry& entry = m_pictures[index];
    if (entry.isDone)
        return;
    upload(entry, data);
    finishWhenDone();
}

void CompleteCommonDataAttachments::upload(Entry& entry, const QByteArray& data)
{
    if (data.isEmpty()) {
        entry.isDone = true;
        return;
    }
    entry.info.uploadedSize = data.size();
    const QString name = QString::fromLatin1(md5Hex(data)) + QLatin1Char('.') + entry.info.format;
    if (const StoredPicture known = storedPictures().value(name); !known.objectKey.isEmpty()) {
        attach(entry, known.objectKey, known.url);
        return;
    }
    // Equal pictures wait for one upload.
    const bool isUnderWay = std::any_of(m_pictures.begin(), m_pictures.end(),
                                        [&](const Entry& other) { return !other.isDone && other.fileName == name; });
    entry.fileName = name;
    if (isUnderWay)
        return;
    if (!m_uploader) {
        m_uploader = std::make_unique<ZenLayoutZr4Assistant>(QStringLiteral("change diagram"));
        connect(m_uploader.get(), &Kzr4AssistantBase::uploadFileSucceeded, this,
                &CompleteCommonDataAttachments::onUploadFileSucceeded);
        connect(m_uploader.get(), &ZenLayoutZr4Assistant::uploadFileFinished, this,
                &CompleteCommonDataAttachments::giveUpUploads);
    }
    m_uploader->startUpload(name, data, QString());
}

void CompleteCommonDataAttachments::onUploadFileSucceeded(const QString& fileName, const QString& objectKey,
                                                          const QString& url)
{
    const QString address =
        isSpecialEdition() ? url : getDomainUrlWithPath(QStringLiteral("lumeoservice"), QLatin1Char('/') + objectKey);
    storedPictures().insert(fileName, {objectKey, address});
    for (Entry& entry : m_pictures)
        if (!entry.isDone && entry.fileName == fileName)
            attach(entry, objectKey, address);
}

// No upload is under way any more: what still waits for one has failed.
void CompleteCommonDataAttachments::giveUpUploads()
{
    for (Entry& entry : m_pictures)
        entry.isDone = entry.isDone || !entry.fileName.isEmpty();
    finishWhenDone();
}

void CompleteCommonDataAttachments::attach(Entry& entry, const QString& objectKey, const QString& url)
{
    AttachmentItem item;
    item.attachmentId = objectKey;
    item.url = url;
    m_root.attachment.items.push_back(item);
    entry.node->attachmentId = objectKey;
    entry.isDone = true;
}

void CompleteCommonDataAttachments::finishWhenDone()
{
    if (!m_limit.isActive() ||
        std::any_of(m_pictures.begin(), m_pictures.end(), [](const Entry& entry) { return !entry.isDone; }))
        return;
    m_limit.stop();
    emit finish(true);
}

QVector<CompleteCommonDataAttachments::UploadPictureInfo> CompleteCommonDataAttachments::infos() const
{
    QVector<UploadPictureInfo> infos;
    for (const Entry& entry : m_pictures)
        infos.append(entry.info);
    return infos;
}

PictureZr4Upload::PictureZr4Upload(int index, const drawing::PictureAtomPtr& atom, const QString& format)
    : m_index(index)
    , m_atom(atom)
    , m_format(format)
{
}

void PictureZr4Upload::run()
{
    PictureReduction reduction;
    reduction.onlyDensePictures = false;
    reduction.smallFilesToo = true;
    QImage picture;
    const bool isReadable = succeeded(renderBlipToImage(nullptr, m_atom, reduction, &picture));
    emit compressFinished(m_index, isReadable ? saveImageToBuffer(picture, m_format.toLatin1()) : QByteArray());
}

ExportImageTask::ExportImageTask(const QImage& picture)
    : m_picture(picture)
{
}

void ExportImageTask::run()
{
    emit exportFinished(saveImageToBuffer(m_picture, "png"));
}
