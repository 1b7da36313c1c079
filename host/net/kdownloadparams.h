// What a download or an upload is given, and how it ends.
#pragma once

#include <QByteArray>
#include <QMap>
#include <QMetaType>
#include <QString>

using TASKID = quint64; // unique in the process; 0 is none

// One end only: `Done` comes with onSuccess, `Failed` with onError, `Stopped` and `Cancelled` with neither.
enum class DownloadStatus {
    Waiting = 0,
    Running = 1,
    Paused = 2,
    Done = 3,
    Stopped = 4, // by the library itself, when the application ends
    Failed = 5,
    Cancelled = 6
};
Q_DECLARE_METATYPE(DownloadStatus)

struct KDownloadErrorInfo {
    enum Code { NoError, Network, Refused, FileError, Incomplete, WrongContent };

    int downloadCode = NoError;
    int serverStatus = 0; // of the HTTP answer: 200 when only what followed was bad, 0 when none came
    QString message;
    QString url;
};
Q_DECLARE_METATYPE(KDownloadErrorInfo)

class KDownloadParams
{
public:
    enum Operation {
        Post = 3,  // POST of the upload data; the body is the result
        Store = 4, // PUT of data or a file to a storage address; the body is the result
        Fetch = 5  // GET into the save path; without one the body is the result
    };

    void setUrl(const QString& url) { m_url = url; }
    void setSavePath(const QString& path) { m_savePath = path; }
    void setOperation(int operation) { m_operation = operation; }
    void setPriority(int priority) { m_priority = priority; } // 1 to 5, the higher first
    void setEnableSSL(bool) {}                                // certificates are checked in any case
    void setTag(const QString& tag) { m_tag = tag; }
    // An empty value leaves the header out, also where the network stack has a default.
    void setHeader(const QString& name, const QString& value) { m_headers.insert(name, value); }
    void setCookie(const QString& cookie) { m_headers.insert(QStringLiteral("Cookie"), cookie); }
    void setUploadData(const QByteArray& data) { m_uploadData = data; }
    void setUploadFilePath(const QString& path) { m_uploadFilePath = path; }
    void setEnableRetry(bool isEnabled) { m_isRetryEnabled = isEnabled; }
    // ms without a byte, after which it fails. 0: 10 s for a request, 30 s for a file.
    void setLongestSilence(int ms) { m_longestSilence = ms; }

    // Checked before a file takes its name, when given.
    void setExpectedSize(qint64 bytes) { m_expectedSize = bytes; }
    void setExpectedMd5(const QString& hex) { m_expectedMd5 = hex; }

    QString url() const { return m_url; }
    QString savePath() const { return m_savePath; }
    int operation() const { return m_operation; }
    int priority() const { return m_priority; }
    QString tag() const { return m_tag; }
    const QMap<QString, QString>& headers() const { return m_headers; }
    QByteArray uploadData() const { return m_uploadData; }
    QString uploadFilePath() const { return m_uploadFilePath; }
    bool isRetryEnabled() const { return m_isRetryEnabled; }
    int longestSilence() const { return m_longestSilence; }
    qint64 expectedSize() const { return m_expectedSize; }
    QString expectedMd5() const { return m_expectedMd5; }

private:
    QString m_url;
    QString m_savePath;
    int m_operation = Fetch;
    int m_priority = 3;
    QString m_tag;
    QMap<QString, QString> m_headers;
    QByteArray m_uploadData;
    QString m_uploadFilePath;
    bool m_isRetryEnabled = false;
    int m_longestSilence = 0;
    qint64 m_expectedSize = 0;
    QString m_expectedMd5;
};
