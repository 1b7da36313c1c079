// From the file that the user has chosen to the copy that the service works on.
#include "zenpando/convert/theme/kxdocfileconvertapply.h"

#include "host/base/threadpool.h"
#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kfpccomb.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/convert/slide/config_items.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDateTime>
#include <QFile>
#include <QJsonDocument>
#include <QPointer>
#include <QUrl>

namespace doc_to_theme
{

namespace
{

constexpr int requestMs = 5000;
constexpr int slideParameters = 56027;

QByteArray fingerprintOf(const QString& path)
{
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    return file.open(QIODevice::ReadOnly) && hash.addData(&file) ? hash.result().toHex() : QByteArray();
}

} // namespace

KxDocFileConvertApply::KxDocFileConvertApply(_Presentation& target, const QString& entrance, QObject* parent)
    : QObject(parent)
    , m_target(&target)
    , m_targetLife(target.transactionTool().life())
    , m_entrance(entrance)
    , m_startTime(QDateTime::currentMSecsSinceEpoch())
{
}

KxDocFileConvertApply::~KxDocFileConvertApply()
{
    stopEngine();
}

_Presentation* KxDocFileConvertApply::target() const
{
    return m_targetLife.expired() || m_target->isClosed() ? nullptr : m_target;
}

void KxDocFileConvertApply::tell(FrontDisplayState state)
{
    if (!isOver())
        emit sigUpdateCurrentState(state);
}

// The step stays, so that it can be tried again.
void KxDocFileConvertApply::fail(FrontDisplayState state, const QString& why)
{
    if (isOver())
        return;
    KxLoggerLite::writeError("zenpando convert", why);
    m_failure = state;
    m_stepTimer.reset();
    m_totalTimer.reset();
    m_work.reset();
    tell(state);
}

void KxDocFileConvertApply::startLocalFile(const QString& path, qint64 size)
{
    m_localPath = path;
    m_fileSize = size;
    m_collected["data_source"] = "1";
    start();
}

void KxDocFileConvertApply::startCloudFile(qint64 fileId, qint64 groupId, qint64 size)
{
    m_source.cloudFileId = fileId;
    m_source.cloudGroupId = groupId;
    m_fileSize = size;
    m_collected["data_source"] = "0";
    start();
}

void KxDocFileConvertApply::start()
{
    loadSlideCountConfig();
    startCollectInfo();
    requestServerTime();
}

void KxDocFileConvertApply::startCollectInfo()
{
    m_work.emplace("a theme from a presentation");
    m_stepTimer.reset();
    m_totalTimer.reset();
    m_times = std::make_shared<slide_theme::ChangeThemeTimeInfoCollector>("pomra_changetheme_upload");
    m_times->setValue("original_file_size", int(std::min<qint64>(m_fileSize, std::numeric_limits<int>::max())));
    m_stepTimer.emplace(&m_times->durations(), "preprocess_time");
    m_totalTimer.emplace(&m_times->durations(), "total_apply_theme_local_time");
}

void KxDocFileConvertApply::loadSlideCountConfig()
{
    m_source.leadingSlides = 50;
    const auto block = KFpccomb::getInstance()->getData(slideParameters);
    const KFpccombEntry leading = block ? block->entries.value("prefixPageCount") : KFpccombEntry();
    if (!isWholeNumber(leading))
        return;
    m_source.leadingSlides = configItemIntValue(leading);
    if (const KFpccombEntry trailing = block->entries.value("suffixPageCount"); isWholeNumber(trailing))
        m_source.trailingSlides = configItemIntValue(trailing);
}

// Whether the service is there at all.
void KxDocFileConvertApply::requestServerTime()
{
    m_step = AskingTime;
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return fail(FrontDisplayState::Failed, "getPomraNetWork failed");
    const QPointer self(this);
    const QVariantMap header{{"X-Client-Type", "pcpando"},
                             {"X-Client-Entrance", "aigc"},
                             {"X-Client-Version", KDcInfoCDetail::getVersion()},
                             {"X-Pomra-Version", "3.0"}};
    network->request(
        getDomainUrlWithPath("pomraapiquarx", "/beautify/service/api_time"), {{"header", header}}, KPomraNetWork::Get,
        "zenpando", {},
        [self](const QByteArray& reply) {
            if (!self || self->m_step != AskingTime)
                return;
            const QJsonObject answer = QJsonDocument::fromJson(reply).object();
            if (answer["code"].toInt(-1) != 0 || !answer["data"].toObject().contains("timestamp"))
                return self->fail(FrontDisplayState::Failed, "serverTime Respone Code Not 0");
            if (self->m_source.isCloudFile())
                self->getCloudFileChecksum();
            else
                self->getFileFingerprint();
        },
        [self](const ovpomraresnetwork::DownloadFailInfo& reason) {
            if (self && self->m_step == AskingTime)
                self->fail(FrontDisplayState::Failed, "request serverTime error : " + reason.errorMsg);
        },
        requestMs);
}

void KxDocFileConvertApply::getFileFingerprint()
{
    m_step = Fingerprint;
    const QPointer self(this);
    ovolite::KThreadPool::globalInstance()->queue([self, path = m_localPath] {
        const QByteArray fingerprint = fingerprintOf(path);
        QMetaObject::invokeMethod(
            qApp,
            [self, fingerprint] {
                if (!self || self->m_step != Fingerprint)
                    return;
                self->m_fingerprint = fingerprint;
                if (fingerprint.isEmpty())
                    self->fail(FrontDisplayState::CannotOpen, "get file MD5 failed");
                else
                    self->findLocalTemplateCache();
            },
            Qt::QueuedConnection);
    });
}

void KxDocFileConvertApply::getCloudFileChecksum()
{
    m_step = CloudChecksum;
    const QPointer self(this);
    getPomraNetWork()->request(
        getDomainUrlWithPath("ruzararezuru", QStringLiteral("/api/v5/files/%1/metadata").arg(m_source.cloudFileId)) +
            "?rmsp=" + QUrl::toPercentEncoding(KPomraUtils::makeRmspValue(getModuleAppTag())),
        {{"header", QVariantMap{{"content-type", "application/json"}, {"X-Requested-With", "XMLHttpRequest"}}}},
        KPomraNetWork::Get, "zenpando", {},
        [self](const QByteArray& reply) {
            if (!self || self->m_step != CloudChecksum)
                return;
            const QJsonObject answer = QJsonDocument::fromJson(reply).object();
            if (answer["result"].toString() != "ok")
                return self->fail(FrontDisplayState::Failed, "get sha1 error");
            self->m_fingerprint = answer["fileinfo"].toObject()["fsha"].toString().toLatin1();
            self->findLocalTemplateCache();
        },
        [self](const ovpomraresnetwork::DownloadFailInfo& reason) {
            if (!self || self->m_step != CloudChecksum)
                return;
            if (reason.content.contains("fileNotExists")) // the service may know better
                self->convertFile();
            else
                self->fail(FrontDisplayState::Failed, "get cloud file sha1 error");
        },
        requestMs);
}

void KxDocFileConvertApply::findLocalTemplateCache()
{
    bool isKept = false;
    const slide_theme::cache::CloudTemplateCacheEntry kept =
        slide_theme::cache::CloudTemplateCache::instance().find({0, -1, m_fingerprint}, &isKept);
    slide_theme::TemplataData theme;
    if (isKept)
        theme.setFileData(kept.data, kept.fileKey);
    if (theme.presentation()) {
        m_cachedTemplate = theme;
        return applyTemplate();
    }
    if (m_source.isCloudFile())
        convertFile();
    else
        compressAndUploadFile();
}

void KxDocFileConvertApply::compressAndUploadFile()
{
    m_step = Compressing;
    const OpenFreePresentationFileHelper file(m_localPath);
    _Presentation* source = file.GetPresentation();
    if (!source)
        return fail(FrontDisplayState::CannotOpen, "open pres error");
    if (source->slides().count() == 0)
        return fail(FrontDisplayState::NoSlides, "slides num is zero error");
    const QPointer self(this); // events pass meanwhile
    const bool isMade = compressDocument(*source);
    if (!self || m_step != Compressing)
        return;
    if (!isMade)
        return fail(FrontDisplayState::Failed, "comperss save copy doc error");
    uploadCompressedFile();
}

bool KxDocFileConvertApply::compressDocument(_Presentation& source)
{
    const auto times = m_times; // this object may go meanwhile
    const ScopedDurationTimer timer(&times->durations(), "compression_time");
    const int count = source.slides().count();
    m_times->setValue("original_file_page_size", count);
    QVector<int> positions;
    const bool takesAll = m_source.leadingSlides + m_source.trailingSlides == 0;
    for (int position = 0; position < count; ++position)
        if (takesAll || position < m_source.leadingSlides || position >= count - m_source.trailingSlides)
            positions.append(position);

    SmallCopyOptions options;
    options.reduction.smallestFile = 51200;
    options.keepsUnusedLayouts = true;
    options.goOn = [self = QPointer(this)](int) {
        QCoreApplication::processEvents();
        return self && self->m_step == Compressing;
    };
    const auto mapping = std::make_shared<KSlideMappingData>();
    const std::unique_ptr<_Presentation> copy = mapping->makeSmallCopy(source.slides().range(positions), options);
    if (!copy)
        return false;
    for (_Slide* slide : copy->slides().range())
        slide->tags().clear();
    m_mapping = mapping;
    return succeeded(copy->saveToBytes(m_compressed));
}

void KxDocFileConvertApply::uploadCompressedFile()
{
    m_step = Uploading;
    m_times->setValue("upload_file_size", m_compressed.size());
    m_stepTimer.emplace(&m_times->durations(), "upload_local_time");
    m_uploader = std::make_unique<slide_convert::UploadAsPptx>();
    connect(m_uploader.get(), &Kzr4AssistantBase::uploadFileSucceeded, this,
            [this](const QString&, const QString& key) { onUploadDocFinished(key); });
    connect(m_uploader.get(), &Kzr4AssistantBase::uploadFileFailed, this, [this] { onUploadDocFinished({}); });
    m_uploader->upload(m_compressed);
}

void KxDocFileConvertApply::onUploadDocFinished(const QString& key)
{
    if (m_step != Uploading)
        return;
    m_stepTimer.reset();
    m_source.objectKey = key;
    if (key.isEmpty())
        fail(FrontDisplayState::Failed, "slideObjKey is empty");
    else
        convertFile();
}

} // namespace doc_to_theme
