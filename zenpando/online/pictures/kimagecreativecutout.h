// Asks the picture service to cut the main object out of a picture that lies in the object storage.
#pragma once

#include "zenpando/online/requests/latestrequest.h"

#include <QMetaType>
#include <QSize>
#include <QString>

namespace aicutoutapi
{

struct ImageHttpResult {
    int code = -1;           // 200 is success; else the service's own, or a QNetworkReply::NetworkError
    int time = -1;           // of the answer, in seconds since the epoch
    QString effectDirectory; // address of the folder with the files that were made
    QSize outputSize;        // of the cut-out picture; not valid when the service doesn't tell
};

// Hears only of its latest request: a new one ends the former without a word.
class KImageCreativeCutout : public QObject
{
    Q_OBJECT
public:
    KImageCreativeCutout();

    void cutout(const QString& pictureUrl, int timeoutMs);
    void cancel() { m_request.cancel(); } // without a word

    bool stopTimer() { return m_request.stopTimer(); }
    void startTimer() { m_request.startTimer(); }

signals:
    void callback(const aicutoutapi::ImageHttpResult& result); // in a later turn

private:
    LatestRequest m_request;
};

} // namespace aicutoutapi
Q_DECLARE_METATYPE(aicutoutapi::ImageHttpResult)
