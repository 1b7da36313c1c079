#include "zenpando/online/pictures/kximagerecognizerunner.h"

#include "zenpando/online/pictures/kimageclassifyidentify.h"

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
    client->identify(RequestType, images, objects, recognizeId, Timeout);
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
