// A request whose answer comes as a stream of events, told as their lines arrive.
#pragma once

#include "zenpando/web/pomra/kpomracommonhttpaccess.h"

// The events whose lines are complete, each as it stands after "data:".
QStringList takeServerEvents(QIODevice& reply);

class KHttpAccessSSEventsAccess : public KPomraCommonHttpAccess
{
    Q_OBJECT

public:
    // Every event is added to the caller's list, too, which has to outlive this. It may be null.
    KHttpAccessSSEventsAccess(QNetworkReply* reply, const QString& callback, const QString& type, int ms,
                              QStringList* events);

signals:
    void ssEvent(const QStringList& events); // what came since the last time, each text as it stands after "data:"

private slots:
    void onSSEEvent();

private:
    QStringList* m_events;
};
