#include "zenpando/beautify/recognition/asking/krecognizerunner.h"

#include "zenpando/beautify/recognition/asking/shape_descriptions.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/uploads/completecommondataattachments.h"
#include "zenpando/online/uploads/zenlayoutzr4assistant.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include "host/base/threadpool.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"
#include "host/runtime/codecs.h"

#include <QNetworkAccessManager>
#include <QNetworkRequest>
#include <QUuid>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace beautify_ai_recognize
{

namespace
{

constexpr int recognitionSettings = 65467;
const QStringList appSources = {"YMBU", "TYOE", "ZZBI"};
const QStringList classifierPaths = {"merge_classifier", "outline_classifier", "theme/shape_classifier",
                                     "theme/layout_classifier", "page_shape_classifier"};

// Null for a number that no slide has.
std::vector<SlideBase*> slidesOf(_Presentation& presentation, const std::vector<int>& numbers)
{
    std::vector<SlideBase*> pages;
    for (const int number : numbers)
        pages.push_back(presentation.slides().item(number));
    return pages;
}

std::vector<SlideBase*> masterAndLayoutsOf(_Presentation& presentation)
{
    const Design* design = presentation.designs().item(1);
    if (!design)
        return {};
    std::vector<SlideBase*> pages{&design->master()};
    pages.insert(pages.end(), design->master().layouts().begin(), design->master().layouts().end());
    return pages;
}

CryptoParams cryptoParams()
{
    CryptoParams params;
    initRecognizeCryptoParams(params);
    return params;
}

// "key" and "encrypt_data"; empty on failure.
QJsonObject encryptPayload(const QJsonObject& payload)
{
    const CryptoParams params = cryptoParams();
    const QByteArray key = KAesCodec::generateAesKey(params.keyLength);
    const QByteArray iv(params.ivLength, '\0'); // no key is used twice
    QString wrappedKey, sealed;
    if (key.isEmpty() || !KRsaCodec::rsaEncrypt(params.publicKey, key, wrappedKey) ||
        !KAesCodec::aesEncryptCBCMode(key, iv, QJsonDocument(payload).toJson(QJsonDocument::Compact), sealed))
        return {};
    return {{"key", wrappedKey}, {"encrypt_data", sealed}};
}

} // namespace

UploadType readUploadType()
{
    const bool isStored = jsonString(recognitionSettings, QStringLiteral("uploadType"), {}) == QLatin1String("zr4");
    return isStored ? UploadType::ObjectStorage : UploadType::Multipart;
}

KRecognizeRunner::KRecognizeRunner(QObject* parent, int appSource, UploadType uploadType, int timeoutMs,
                                   const QSize& imageSize)
    : KxRunnerBase(parent)
    , m_appSource(appSource)
    , m_uploadType(uploadType)
    , m_timeoutMs(timeoutMs)
    , m_imageSize(imageSize)
{
}

KRecognizeRunner::~KRecognizeRunner() = default;

void KRecognizeRunner::recognizeSlides(const QString& name, QNetworkAccessManager* manager, _Presentation* presentation,
                                       const std::vector<int>& slides, const QString& requestId, Classifier kind)
{
    if (!manager || !presentation)
        return refuse();
    m_question = {name, manager, requestId, kind};
    const std::vector<SlideBase*> pages =
        kind == Classifier::ThemeLayouts ? masterAndLayoutsOf(*presentation) : slidesOf(*presentation, slides);
    if (!describe(*presentation, pages) || !exportSlideImages(pages))
        refuse();
}

bool KRecognizeRunner::uploadSlideImages(const QString& name, _Presentation* presentation,
                                         const std::vector<int>& slides)
{
    m_question = {name};
    m_uploadType = UploadType::ObjectStorage;
    m_sendsAfterUpload = false;
    return presentation && exportSlideImages(slidesOf(*presentation, slides));
}

bool KRecognizeRunner::recognizeUploaded(const QString& name, QNetworkAccessManager* manager,
                                         _Presentation* presentation, const QVector<QString>& objectKeys,
                                         const std::vector<int>& slides)
{
    m_question = {name, manager};
    m_uploadType = UploadType::ObjectStorage;
    if (!manager || !presentation || size_t(objectKeys.size()) != slides.size() ||
        !describe(*presentation, slidesOf(*presentation, slides)))
        return false;
    postJson(objectKeys.toList());
    return true;
}

QString KRecognizeRunner::url() const
{
    const QString path = classifierPaths.value(int(m_question.kind), classifierPaths.first());
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"),
                                "/beautify/recogz/" + path + (m_uploadType == UploadType::Multipart ? "/v2" : ""));
}

bool KRecognizeRunner::describe(_Presentation& presentation, const std::vector<SlideBase*>& pages)
{
    m_question.slideCount = presentation.slides().count();
    return succeeded(buildSlidesShapeJson(m_imageSize, pages, &m_question.pages));
}

bool KRecognizeRunner::exportSlideImages(const std::vector<SlideBase*>& pages)
{
    std::vector<QImage> images;
    for (SlideBase* page : pages) {
        images.push_back(page ? drawing::paintSlide(*page, m_imageSize) : QImage());
        if (images.back().isNull())
            return false;
    }
    return deliver(images);
}

bool KRecognizeRunner::deliver(const std::vector<QImage>& images)
{
    if (images.empty() || cryptoParams().publicKey.isEmpty())
        return false;
    m_images = QVector<QByteArray>(int(images.size()));
    m_exportedImages = 0;
    for (int position = 0; position < m_images.size(); ++position) {
        auto task = std::make_unique<ExportImageTask>(images[size_t(position)]);
        connect(task.get(), &ExportImageTask::exportFinished, this,
                [this, position](const QByteArray& png) { onExportImageFinished(position, png); });
        if (!ovolite::KThreadPool::globalInstance()->queue(task.release()))
            return false;
    }
    m_encoding.emplace(QStringLiteral("pictures for a classifier"));
    return true;
}

void KRecognizeRunner::onExportImageFinished(int position, const QByteArray& png)
{
    m_images[position] = png;
    if (++m_exportedImages < m_images.size())
        return;
    m_encoding.reset();
    if (m_images.contains(QByteArray()))
        return refuse();
    if (m_uploadType == UploadType::Multipart)
        return postMultipart();

    // All begin in one turn: so they are one batch, and the keys come in their order.
    m_uploader = std::make_unique<ZenRecognizeZr4Assistant>(m_question.name);
    connect(m_uploader.get(), &ZenLayoutZr4Assistant::uploadFileFinished, this,
            &KRecognizeRunner::onUploadFileFinished);
    for (const QByteArray& image : qAsConst(m_images)) {
        const QString name = QString::fromLatin1(md5Hex(image)) + QLatin1String(".png");
        m_uploader->startUpload(name, image, name);
    }
}

void KRecognizeRunner::onUploadFileFinished(bool hasFailed, const QStringList& keys)
{
    if (hasFailed || keys.size() != m_images.size() || keys.contains(QString()))
        return answerAtOnce(RunnerResult::NetworkError);
    if (m_sendsAfterUpload)
        return postJson(keys);
    emit uploadFinish(keys.toVector());
}

QJsonObject KRecognizeRunner::buildSlideBody() const
{
    return {{"slide_json", m_question.pages}, {"slide_num", m_question.slideCount}};
}

QJsonObject KRecognizeRunner::sealedFields(const QJsonObject& payload) const
{
    QJsonObject fields = encryptPayload(payload);
    if (!fields.isEmpty() && m_question.kind == Classifier::Merge)
        fields["app_source"] = appSources.value(m_appSource, appSources.first());
    return fields;
}

void KRecognizeRunner::postJson(const QStringList& objectKeys)
{
    QJsonObject payload = buildSlideBody();
    payload["image_object_keys"] = QJsonArray::fromStringList(objectKeys);
    const QJsonObject fields = sealedFields(payload);
    if (fields.isEmpty())
        return refuse();
    post("application/json", QJsonDocument(fields).toJson());
}

// The form is put together here, since a runner keeps its body as bytes to send it again.
void KRecognizeRunner::postMultipart()
{
    const QJsonObject fields = sealedFields(buildSlideBody());
    if (fields.isEmpty())
        return refuse();
    const QByteArray boundary = QUuid::createUuid().toByteArray(QUuid::Id128);
    QByteArray body;
    const auto addPart = [&](const QString& disposition, const QByteArray& content) {
        body += "--" + boundary + "\r\nContent-Disposition: form-data; " + disposition.toLatin1() + "\r\n\r\n" +
                content + "\r\n";
    };
    for (int i = 0; i < m_images.size(); ++i)
        addPart(QStringLiteral(R"(name="image_files"; filename="image_%1.png")").arg(i + 1), m_images[i]);
    for (const QString name : {"encrypt_data", "key", "app_source"})
        if (fields.contains(name))
            addPart(QStringLiteral(R"(name="%1")").arg(name), fields[name].toString().toLatin1());
    post("multipart/form-data; boundary=" + boundary, body + "--" + boundary + "--\r\n");
}

void KRecognizeRunner::post(const QByteArray& contentType, const QByteArray& body)
{
    if (!m_question.manager)
        return refuse();
    m_contentType = contentType;
    init(m_question.name, m_question.manager, url(), m_timeoutMs, body, m_question.requestId);
}

void KRecognizeRunner::prepareRequest(QNetworkRequest& request)
{
    const QString client = getClientVersion();
    const QString plugin = getPluginVersion();
    request.setRawHeader("Content-Type", m_contentType);
    request.setRawHeader("X-Client-Type", "pcpando");
    request.setRawHeader("X-Client-Entrance", m_question.name.toUtf8());
    request.setRawHeader("X-Client-Version", client.toUtf8());
    request.setRawHeader("X-Client-Plugin-Version", (plugin.isEmpty() ? client : plugin).toUtf8());
}

} // namespace beautify_ai_recognize
