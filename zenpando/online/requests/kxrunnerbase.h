#pragma once

#include "zenpando/online/requests/kxrunnertimercontrol.h"

#include <QByteArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QMetaType>
#include <QObject>
#include <QPointer>
#include <QString>

#include <memory>

class KxHttpAccess;
class QNetworkAccessManager;
class QNetworkRequest;

namespace BEAUTIFYDOCUMENT
{
// The values go to pages.
enum class RunnerResult : int {
    Success = 0,
    Timeout = -1,
    NetworkError = -2,
    InvalidAnswer = -3, // no JSON object
    NothingToSend = -4, // no body, or the network manager is gone
    SlideChanged = -5   // from those who give a request up because its slide is no longer the same
};
} // namespace BEAUTIFYDOCUMENT
Q_DECLARE_METATYPE(BEAUTIFYDOCUMENT::RunnerResult)

// One request of a feature: JSON goes out, a JSON object comes back. Connect `done` before the request begins, then
// `retry` or `release` in the connected slot.
class KxRunnerBase : public QObject, public KxRunnerTimerControl
{
    Q_OBJECT

public:
    static constexpr int MostRetries = 3;

    explicit KxRunnerBase(QObject* parent = nullptr);
    ~KxRunnerBase() override; // ends a request under way without a word

    // Sends at once. The manager is lent; the entrance names the asking feature, and an empty one leaves the former.
    void init(const QString& entrance, QNetworkAccessManager* manager, const QString& url, int timeoutMs,
              const QByteArray& body, const QString& requestId);
    void init(const QString& entrance, QNetworkAccessManager* manager, const QString& url, int timeoutMs,
              const QJsonObject& body, const QString& requestId);
    // The same request once more; one under way is given up. After the last retry it does nothing.
    void retry();
    bool canRetry() const { return m_retries < MostRetries; }
    void release(); // instead of deleting it

    qint64 elapsedMs() const; // of the last attempt, once it has ended

    bool stopTimer() override;
    void startTimer() override;

signals:
    // Once for each attempt. The document is that of the last success, so read it only with `Success`.
    void done(BEAUTIFYDOCUMENT::RunnerResult result, QJsonDocument document);

protected:
    virtual void prepareRequest(QNetworkRequest& request);
    void get(QNetworkAccessManager* manager, const QString& url, int timeoutMs); // in place of `init`: no body
    void prepareBareRequest(QNetworkRequest& request) const; // without a word about this application
    void sendAsUser() { m_sendsLogin = true; }               // from now on, with the login of whoever is signed in
    // For requests that can't be made: `done` with `NothingToSend` in a later turn.
    void refuse();
    // For questions that need no service: `done` inside the call, with an empty document.
    void answerAtOnce(BEAUTIFYDOCUMENT::RunnerResult result);

private:
    void forgetQuestion(); // whoever asks anew is done with the former one
    void send();           // with nothing to send, `done` comes inside the call
    void finish();
    BEAUTIFYDOCUMENT::RunnerResult readAnswer(const KxHttpAccess& access);

    QJsonDocument m_result;
    std::unique_ptr<KxHttpAccess> m_access; // while a request is under way
    QString m_entrance;
    QPointer<QNetworkAccessManager> m_manager;
    QString m_url;
    QByteArray m_body;
    QString m_requestId;
    int m_timeoutMs = 0;
    int m_retries = 0;
    int m_question = 0; // its number
    bool m_sendsLogin = false;
    bool m_gets = false;
    qint64 m_sendTime = 0; // ms since the epoch
    qint64 m_finishTime = 0;
};
