// Template files for many askers: who asks for a file that is on its way joins that download. A failed download is
// tried again; each asker is answered once, with its own id, or not at all when it is gone by then.
#pragma once

#include <QObject>
#include <QPointer>
#include <QString>

#include <map>
#include <vector>

class KxTemplateDownloadRunner;

class TemplateDownloadRunners : public QObject
{
    Q_OBJECT

public:
    static constexpr int MostRetries = 3;

    // The time is that of one attempt.
    explicit TemplateDownloadRunners(QObject* parent = nullptr, int timeoutMs = 10000);

    void download(int id, const QString& url, const QString& md5, QObject* requester, bool useCache);

signals:
    void success(int id, const QString& path, QObject* requester);
    void failure(int id, QObject* requester);
    void progress(int id, qlonglong received, qlonglong total);

private:
    struct Asker {
        int id;
        QPointer<QObject> requester;
        bool hasRequester;

        bool isGone() const { return hasRequester && !requester; }
    };
    struct Download {
        KxTemplateDownloadRunner* runner; // a child of this object
        std::vector<Asker> askers;
        int retries = 0;
    };
    using Key = std::pair<QString, QString>; // address and checksum

    void onFailure(const Key& key);
    void dropForsaken();
    std::vector<Asker> take(const Key& key);
    template<class Tell>
    void tellAll(const std::vector<Asker>& askers, Tell tell);

    std::map<Key, Download> m_downloads;
    int m_timeoutMs;
};
