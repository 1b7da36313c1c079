#include "zenpando/web/pomra/khttpaccesssseventsaccess.h"

KHttpAccessSSEventsAccess::KHttpAccessSSEventsAccess(QNetworkReply* reply, const QString& callback, const QString& type,
                                                     int ms, QStringList* events)
    : KPomraCommonHttpAccess(reply, callback, type, ms)
    , m_events(events)
{
    if (reply)
        connect(reply, &QNetworkReply::readyRead, this, &KHttpAccessSSEventsAccess::onSSEEvent);
}

QStringList takeServerEvents(QIODevice& reply)
{
    QStringList events;
    while (reply.canReadLine()) {
        const QByteArray line = reply.readLine();
        if (line.startsWith("data:"))
            events.append(QString::fromUtf8(line.mid(5)));
    }
    return events;
}

void KHttpAccessSSEventsAccess::onSSEEvent()
{
    auto* reply = qobject_cast<QNetworkReply*>(sender());
    const QStringList events = reply ? takeServerEvents(*reply) : QStringList();
    if (events.isEmpty())
        return;
    if (m_events)
        m_events->append(events);
    emit ssEvent(events);
}
