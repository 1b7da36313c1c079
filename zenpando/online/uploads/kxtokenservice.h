// One object on its way to the storage of the online services, with the permission to store it.
#pragma once

#include "zenpando/online/requests/latestrequest.h"
#include "zenpando/web/utils/signing.h"

#include <QByteArray>
#include <QObject>
#include <QString>
#include <QVariantMap>

class QJsonObject;

// Asks nobody: for storage that needs no permission beforehand.
class KxTokenService : public QObject
{
    Q_OBJECT
public:
    // The data, or without any the file at the path.
    KxTokenService(QObject* parent, const QString& localFilePath, const QByteArray& fileData,
                   const QString& resourceKey, const QString& clientName);

    virtual void requestToken() {}
    void cancelRequest(); // without a word
    virtual bool isPublicRead() const { return false; }

    QString localFilePath() const { return m_localFilePath; }
    QByteArray fileData() const { return m_fileData; }
    QString resourceKey() const { return m_resourceKey; } // as the asker wishes; the answer may bring another
    QString tokenClientName() const { return m_clientName; }

    QByteArray authorization() const { return m_authorization; } // empty: not permitted
    QByteArray date() const { return m_date; }
    QByteArray objectKey() const { return m_objectKey; }
    QByteArray domain() const { return m_domain; }
    QByteArray bucket() const { return m_bucket; }
    QString objectUrl() const { return m_objectUrl; }

signals:
    void requestFinished(); // once for each request, in a later turn

protected:
    struct Question {
        QVariantMap body;
        SigningConstant constant;
        QString entrance;
        QByteArray contentType;
        int timeoutMs;
    };
    void ask(const Question& question);
    virtual void readAnswer(const QJsonObject& data);
    virtual void onFailure(int error, const QString& url); // a QNetworkReply::NetworkError, or none for an empty answer

    QString m_resourceKey;
    QByteArray m_bucket;
    QString m_objectUrl;

private:
    void finish(int error, const QByteArray& body);

    QString m_localFilePath;
    QByteArray m_fileData;
    QString m_clientName;
    QByteArray m_authorization;
    QByteArray m_date;
    QByteArray m_objectKey;
    QByteArray m_domain;
    LatestRequest* m_request = nullptr;
};

// For pictures. The key is made here.
class Kzr4ImageTokenService : public KxTokenService
{
    Q_OBJECT
public:
    Kzr4ImageTokenService(QObject* parent, const QString& localFilePath, const QByteArray& fileData,
                          const QString& clientName, const QString& entrance, const QString& functionName);

    void requestToken() override;

private:
    void readAnswer(const QJsonObject& data) override;

    QString m_entrance;
    QString m_functionName;
};

// For presentations and other documents.
class ZenLayoutZr4TokenService : public KxTokenService
{
    Q_OBJECT
public:
    // With a private address the object can be read for a few hours by whoever has the address.
    ZenLayoutZr4TokenService(QObject* parent, const QString& localFilePath, const QByteArray& fileData,
                             const QString& resourceKey, const QString& clientName, const QString& entrance,
                             bool withPrivateUrl);

    void requestToken() override;

private:
    void readAnswer(const QJsonObject& data) override;
    void onFailure(int error, const QString& url) override;

    QString m_entrance;
    bool m_withPrivateUrl;
};
