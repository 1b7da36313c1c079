// Asks the service what the shapes of one slide are. The service keeps its reading, so that designs can be matched with
// it later.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonObject>

class _Presentation;
class _Slide;

class KxRecognizeRunner : public KxRunnerBase
{
    Q_OBJECT

public:
    using KxRunnerBase::KxRunnerBase;

    // The parameters go along as lines of their own.
    void request(const QString& entrance, QNetworkAccessManager* manager, _Presentation* presentation, _Slide* slide,
                 const QString& requestId, QJsonObject parameters = {});
    // A description that the caller has made.
    void sendDescription(const QString& entrance, QNetworkAccessManager* manager, const QByteArray& description,
                         const QString& requestId);

    // When the description of the last request was begun and finished; ms since the epoch.
    void buildTimes(QString* start, QString* end) const;

private:
    QString m_buildStart;
    QString m_buildEnd;
};
