// One network manager for all features that send plain requests. Its replies delete themselves after they have
// finished.
#pragma once

#include <QObject>
#include <QPointer>

class QNetworkAccessManager;
class QNetworkReply;
class QNetworkRequest;

class KxNetworkManager : public QObject
{
    Q_OBJECT

public:
    static KxNetworkManager* instance(); // null once the module is unloaded

    QNetworkAccessManager* networkAccessManager() const;

    // Null, and nothing sent, when the manager is gone.
    QNetworkReply* get(const QNetworkRequest& request);
    QNetworkReply* post(const QNetworkRequest& request, const QByteArray& body);

private slots:
    void onFinished(QNetworkReply* reply);

private:
    KxNetworkManager();

    QPointer<QNetworkAccessManager> m_manager;
};
