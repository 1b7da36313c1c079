#include "zenpando/online/pictures/kximagecutoutrunner.h"

#include "zenpando/document/base/temporary_files.h"
#include "zenpando/online/pictures/picture_sizes.h"
#include "zenpando/online/uploads/kzr4assistantbase.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QMap>
#include <QNetworkReply>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{
constexpr int LongestSide = 540;          // pixels
constexpr quint32 CacheLifetime = 129600; // seconds
constexpr int Timeout = 10000;            // ms
constexpr int Success = 200;

QMap<QString, ImgCutoutInfo>& cache()
{
    static QMap<QString, ImgCutoutInfo> known; // by picture key
    return known;
}

// A time in the future counts as old: the clock was set back.
bool isFresh(const ImgCutoutInfo& info)
{
    return info.time != -1 && currentSecsSinceEpoch() - quint32(info.time) < CacheLifetime;
}

QByteArray pngOf(const QImage& picture)
{
    const bool isLarge = std::max(picture.width(), picture.height()) > LongestSide;
    return BEAUTIFYDOCUMENT::saveImageToBuffer(isLarge ? scaledTo(picture, LongestSide) : picture, "PNG");
}
} // namespace

KxImageCutoutRunner::KxImageCutoutRunner(QObject* parent)
    : QObject(parent)
{
    connect(&m_client, &aicutoutapi::KImageCreativeCutout::callback, this, &KxImageCutoutRunner::readAnswer);
}

KxImageCutoutRunner::~KxImageCutoutRunner() = default;

HRESULT KxImageCutoutRunner::request(const QVector<QImage>& images, const QVector<int>& shapeIds)
{
    ++m_request;
    m_client.cancel();
    if (m_uploader)
        m_uploader->cancelUpload();
    if (images.size() != 1 || shapeIds.size() != 1)
        return E_FAIL;

    const QByteArray png = images[0].isNull() ? QByteArray() : pngOf(images[0]);
    if (png.isEmpty()) {
        finishLater(RunnerResult::NothingToSend, {});
        return S_OK;
    }
    const QString key = QString::fromLatin1(md5Hex(png));
    m_info = cache().value(key);
    m_info.shapeId = shapeIds[0];
    m_info.pictureKey = key;
    if (isFresh(m_info))
        finishLater(RunnerResult::Success, m_info);
    else
        upload(png);
    return S_OK;
}

void KxImageCutoutRunner::upload(const QByteArray& png)
{
    if (!m_uploader) {
        m_uploader = std::make_unique<KCoverZr4Assistant>(QStringLiteral("aicutout"), QStringLiteral("smartmenu"));
        connect(m_uploader.get(), &Kzr4AssistantBase::uploadFileSucceeded, this,
                [this](const QString&, const QString&, const QString& url) { m_client.cutout(url, Timeout); });
        connect(m_uploader.get(), &Kzr4AssistantBase::uploadFileFailed, this,
                [this] { emit imageCutoutFinished(RunnerResult::NothingToSend, {}); });
    }
    m_uploader->startUpload(QStringLiteral("0.png"), png, QString());
}

void KxImageCutoutRunner::readAnswer(const aicutoutapi::ImageHttpResult& answer)
{
    if (answer.code != Success) {
        const bool isTimeout = answer.code == QNetworkReply::TimeoutError;
        emit imageCutoutFinished(isTimeout ? RunnerResult::Timeout : RunnerResult::NetworkError, {});
        return;
    }
    m_info.effectDirectory = answer.effectDirectory;
    m_info.width = answer.outputSize.width();
    m_info.height = answer.outputSize.height();
    m_info.time = answer.time;
    cache().insert(m_info.pictureKey, m_info);
    emit imageCutoutFinished(RunnerResult::Success, ImgCutoutInfo(m_info));
}

void KxImageCutoutRunner::finishLater(RunnerResult result, const ImgCutoutInfo& info)
{
    const auto finish = [this, result, info, request = m_request] {
        if (request == m_request)
            emit imageCutoutFinished(result, info);
    };
    QMetaObject::invokeMethod(this, finish, Qt::QueuedConnection);
}
