// Watches a reply that the caller has just asked for: one end, with a time-out.
#pragma once

#include "host/base/openwork.h"

#include <QByteArray>
#include <QNetworkReply>
#include <QObject>
#include <QPointer>
#include <QString>
#include <QTimer>

#include <optional>

class KCommonHttpAccess : public QObject
{
    Q_OBJECT
public:
    // The text is only kept. 0 ms or less: no time-out.
    KCommonHttpAccess(QNetworkReply* reply, const QString& callback, int ms);
    ~KCommonHttpAccess() override; // aborts the reply and tells nobody

    void go();

    bool stopTimer();  // was it running?
    void startTimer(); // the full time anew

    bool isTimeout() const { return m_isTimeout; }
    bool isNetworkError() const { return m_error != QNetworkReply::NoError; }
    QNetworkReply::NetworkError networkError() const { return m_error; }
    QByteArray rawResult() const { return m_body; } // of error replies, too
    QString callback() const { return m_callback; }

public slots:
    // Called before `done` when the reply fails. An override calls this one as well.
    virtual void onError(QNetworkReply::NetworkError code);

signals:
    // Once: finished, failed or timed out. The object may be deleted inside.
    void done(KCommonHttpAccess* access);

private:
    void finish();
    void giveUp();
    void end();

    QPointer<QNetworkReply> m_reply;
    QString m_callback;
    QTimer m_timer;
    std::optional<OpenWork> m_work;
    QByteArray m_body;
    QNetworkReply::NetworkError m_error = QNetworkReply::NoError;
    bool m_isTimeout = false;
    bool m_isRunning = false;
};
Q_DECLARE_METATYPE(KCommonHttpAccess*)

class KxHttpAccess : public KCommonHttpAccess
{
    Q_OBJECT
public:
    KxHttpAccess(QNetworkReply* reply, const QString& callback, const QString& type, int ms);
    QString type() const { return m_type; }

private:
    QString m_type;
};
