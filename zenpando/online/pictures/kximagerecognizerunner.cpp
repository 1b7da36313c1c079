#include "zenpando/online/pictures/kximagerecognizerunner.h"

#include <QNetworkReply>

using aiapi::KImageClassifyIdentify;

namespace
{
constexpr int RequestType = 1;
constexpr int Timeout = 3000; // ms
} // namespace

HRESULT KxImageRecognizeRunner::request(const QString& recognizeId, const QVector<QImage>& images,
                                        const QJsonArray& objects)
{
    KImageClassifyIdentify* client = KImageClassifyIdentify::instance();
    if (!client || images.isEmpty() || objects.isEmpty())
        return E_FAIL;
    client->disconnect(this);
    client->identify(RequestType, images, objects, recognizeId, Timeout);
    connect(client, &KImageClassifyIdentify::callback, this, [this, client](const aiapi::ApiResult& result) {
        client->disconnect(this);
        emit finished(result);
    });
    connect(client, &KImageClassifyIdentify::requestBegins, this, [this, client] {
        client->disconnect(this);
        QMetaObject::invokeMethod(
            this, [this] { emit finished({.status = QNetworkReply::OperationCanceledError}); }, Qt::QueuedConnection);
    });
    return S_OK;
}

bool KxImageRecognizeRunner::stopTimer()
{
    KImageClassifyIdentify* client = KImageClassifyIdentify::instance();
    return client && client->stopTimer();
}

void KxImageRecognizeRunner::startTimer()
{
    if (KImageClassifyIdentify* client = KImageClassifyIdentify::instance())
        client->startTimer();
}
