// Asks what the pictures of a slide show. All runners share one client, which serves the latest request only.
#pragma once

#include "zenpando/online/pictures/kimageclassifyidentify.h"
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

signals:
    // Once, in a later turn, for this runner's own latest request. One that another runner has replaced has failed.
    void finished(const aiapi::ApiResult& result);
};
