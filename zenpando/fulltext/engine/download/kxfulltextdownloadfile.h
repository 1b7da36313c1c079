// Fetches a file of the full-text beautify service, one at a time, by its address or by the voucher that a page was
// given for it. The files go with this object.
#pragma once

#include "host/base/result.h"

#include <QObject>
#include <QSet>

class KxFeatureDownloadRunner;
class KxTemplateDownloadRunner;
class QJsonDocument;
class QNetworkAccessManager;

class kxFullTextDownloadFile : public QObject
{
    Q_OBJECT
public:
    explicit kxFullTextDownloadFile(QObject* parent = nullptr);
    ~kxFullTextDownloadFile() override; // ends what is under way without a word

    void setIndex(int index) { m_index = index; } // comes back with the end

    // A failure, for an empty text, has no signal. Each takes the place of what is under way.
    HRESULT requestByDlInfo(const QString& voucher);
    HRESULT downloadUrl(const QString& url);

signals:
    void downloadFileFinished(int index, const QString& path); // empty after a failure
    void onProgress(qlonglong received, qlonglong total);

private:
    void dropRequest();
    void download(const QString& url, int timeoutMs);
    void finish(const QString& path);

    int m_index = 0;
    QNetworkAccessManager* m_network;
    KxTemplateDownloadRunner* m_download;
    KxFeatureDownloadRunner* m_request = nullptr;
    QSet<QString> m_files;
};
