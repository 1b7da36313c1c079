// One request of a page: a time-out, the whole body, and one end. Deleting it aborts the reply and tells nobody.
#pragma once

#include "host/net/kcommonhttpaccess.h"

#include <QStringList>

#include <optional>

class KPomraCommonHttpAccess : public QObject
{
    Q_OBJECT

public:
    // Callback and type are only kept for the receiver. A time-out of 0 ends the request at once.
    KPomraCommonHttpAccess(QNetworkReply* reply, const QString& callback, const QString& type, int ms);

    void start() { m_access.go(); } // once, after `done` is connected

    QString callback() const { return m_access.callback(); }
    QString type() const { return m_type; }
    QByteArray body() const { return m_body; } // unpacked when it came as "deflate"
    bool isError() const { return m_networkError != QNetworkReply::NoError && !m_isTimedOut; }
    bool isTimedOut() const { return m_isTimedOut; }
    QNetworkReply::NetworkError networkError() const { return m_networkError; }
    qint64 startTime() const { return m_startTime; } // ms since the epoch
    qint64 elapsed() const { return m_elapsed; }     // ms
    QString url() const { return m_url; }
    QString method() const { return m_method; }
    void setMethod(const QString& method) { m_method = method; }

signals:
    void done(KPomraCommonHttpAccess* access); // finished, failed or timed out

private:
    void onDone();

    KCommonHttpAccess m_access;
    QPointer<QNetworkReply> m_reply;
    QString m_type;
    QString m_method = QStringLiteral("get");
    QString m_url;
    QByteArray m_body;
    QNetworkReply::NetworkError m_networkError = QNetworkReply::NoError;
    qint64 m_startTime = 0;
    qint64 m_elapsed = 0;
    bool m_isTimedOut = false;
};
Q_DECLARE_METATYPE(KPomraCommonHttpAccess*)

// Unpacks a body sent as "deflate", with or without a zlib header; a stream without its end counts, too. Nothing for
// other data and for more than 64 MB.
std::optional<QByteArray> inflateBody(const QByteArray& body);
