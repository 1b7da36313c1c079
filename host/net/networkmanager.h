// The network manager of everything the host sends.
#pragma once

#include <QNetworkAccessManager>

class NetworkManager : public QNetworkAccessManager
{
    Q_OBJECT
public:
    static constexpr qint64 LargestBody = 512 * 1024 * 1024;

    explicit NetworkManager(QObject* parent = nullptr);

    void setLargestBody(qint64 bytes) { m_largestBody = bytes; }

protected:
    // Refuses addresses that are not secure, here and on redirects, and headers with control characters; the reply then
    // ends with an error. Headers with an empty value are left out together with the toolkit's own default for them.
    // Login headers go only to configured services. Names below "localhost" are dialled as this machine.
    QNetworkReply* createRequest(Operation operation, const QNetworkRequest& request, QIODevice* data) override;

private:
    void watchRedirects(QNetworkReply* reply, bool hasLogin);
    void watchSize(QNetworkReply* reply);

    qint64 m_largestBody = LargestBody;
};
