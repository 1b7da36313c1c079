// Asks what the pictures of a slide show. The answer comes from the client that all share:
// aiapi::KImageClassifyIdentify.
#pragma once

#include "zenpando/online/requests/kxrunnertimercontrol.h"

#include "host/base/result.h"

#include <QImage>
#include <QJsonArray>
#include <QObject>
#include <QVector>

class KxImageRecognizeRunner : public QObject, public KxRunnerTimerControl
{
    Q_OBJECT
public:
    using QObject::QObject;

    // E_FAIL, and nothing sent, without pictures or without what goes with them.
    HRESULT request(const QString& recognizeId, const QVector<QImage>& images, const QJsonArray& objects);

    bool stopTimer() override;
    void startTimer() override;
};
