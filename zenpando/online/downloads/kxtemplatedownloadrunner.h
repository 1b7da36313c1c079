// Downloads one template file after the other into the shared cache, or finds it there. Each download has one end; a
// new one replaces the former without a word.
#pragma once

#include <QObject>
#include <QPointer>
#include <QString>
#include <QTimer>

class KDownloadTask;

class KxTemplateDownloadRunner : public QObject
{
    Q_OBJECT

public:
    explicit KxTemplateDownloadRunner(QObject* parent = nullptr);

    // The id is the caller's own. Without a checksum any whole file counts. The time is that of silence; 0 ms: no
    // limit.
    void download(int id, const QString& url, const QString& md5, int timeoutMs, bool useCache);
    void startDownload(); // the same file once more, with the full time
    void cancel();

signals:
    void progress(qlonglong received, qlonglong total);
    void success(int id, const QString& path);
    void failure(int id);

private:
    void succeed();
    void fail();

    int m_id = -1;
    QString m_url;
    QString m_md5;
    QString m_path;
    QPointer<KDownloadTask> m_task;
    QTimer m_timeout;
    QTimer m_found; // the file was there; the answer comes in the next turn
};
