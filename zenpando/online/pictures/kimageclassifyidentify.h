// Asks the picture service what pictures show, and where on them.
#pragma once

#include "zenpando/online/requests/latestrequest.h"

#include <QImage>
#include <QJsonArray>
#include <QMetaType>
#include <QString>
#include <QVector>

#include <array>

namespace aiapi
{

struct ClassifyItem {
    bool classified = false;
    QString label; // "logo", "portrait" ...
    QString classMessage;

    int detectionCode = 0; // 200: the coordinates hold the main object
    QString detectionMessage;
    double detectionTime = 0;
    std::array<double, 4> coordinate{}; // x, y, width, height
};

struct ApiResult {
    QVector<ClassifyItem> items; // one for each picture that was sent
    double time = 0;
    int status = 0; // the service's own; else a QNetworkReply::NetworkError, or -1 for an answer that can't be read
    QString message;
};

// There is one, and it hears only of its latest request: a new one ends the former without a word.
class KImageClassifyIdentify : public QObject
{
    Q_OBJECT
public:
    static KImageClassifyIdentify* instance(); // null once the module is unloaded

    KImageClassifyIdentify();

    // More members for a picture stand at its position in the list of extras. Empty pictures are not sent.
    void identify(int type, const QVector<QImage>& pictures, const QJsonArray& extras, const QString& recognizeId,
                  int timeoutMs);

    bool stopTimer() { return m_request.stopTimer(); }
    void startTimer() { m_request.startTimer(); }

signals:
    void callback(const aiapi::ApiResult& result); // to all listeners, in a later turn
    void requestBegins();                          // whoever still waits for a former one does so in vain

private:
    LatestRequest m_request;
};

} // namespace aiapi
Q_DECLARE_METATYPE(aiapi::ApiResult)
