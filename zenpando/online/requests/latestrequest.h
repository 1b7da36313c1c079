// Requests to a service of which only the latest counts: a new one ends the former without a word.
#pragma once

#include <QByteArray>
#include <QObject>

#include <memory>

class KCommonHttpAccess;
class NetworkManager;
class QNetworkRequest;

class LatestRequest : public QObject
{
    Q_OBJECT
public:
    explicit LatestRequest(QObject* parent = nullptr);
    ~LatestRequest() override; // ends a request under way without a word

    // Posts at once. A request without address goes nowhere and fails like any other.
    void post(const QNetworkRequest& request, const QByteArray& body, int timeoutMs);
    void cancel(); // without a word

    bool stopTimer(); // was it running?
    void startTimer();

signals:
    // Once for each request that was not replaced, in a later turn. The error is a QNetworkReply::NetworkError; a
    // service that takes too long is a TimeoutError.
    void finished(int error, const QByteArray& body);

private:
    void finish();

    NetworkManager* m_network;
    std::unique_ptr<KCommonHttpAccess> m_access; // while a request is under way
};
