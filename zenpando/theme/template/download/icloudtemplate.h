// Fetches the template file that a record of the template service describes, and opens it.
#pragma once

#include "host/base/openwork.h"
#include "zenpando/document/designs/templatadata.h"
#include "zenpando/theme/template/download/cloudtemplatecache.h"

#include <QObject>
#include <QVariantMap>

#include <functional>
#include <memory>
#include <optional>

namespace slide_theme
{

// Each download has one end, in a later turn of the event loop, and none after `stop` or another `takeReply`. A file
// that is damaged or doesn't open is a failure. The object may be deleted inside any of its signals.
class ICloudTemplate : public QObject
{
    Q_OBJECT

public:
    // The first entry of "lists": "storage_url", and as far as they are known "md5", "file_size", "id", "item_count",
    // "checkLocal", "isCustom", "extra" {"file_key"}. False, and no signal, without an address.
    bool takeReply(const QVariantMap& reply);
    bool stop(); // was it running?
    bool isRunning() const { return m_work.has_value(); }
    int itemCount() const; // the number in the signals: of a contents file its items, else the template's id
    void emitResult();     // the last success again, with the file opened anew

signals:
    void startCloudTemplateDownloadCollectDcInfo(QString url, int fileSize);
    void postCloudTemplateDownloadResult(bool isSuccess);
    void progress(qlonglong total, qlonglong received);
    // The data's mode is 0 for a template of the user's own, else 1.
    void downloadSuccess(int number, slide_theme::TemplataData data, QString fileKey);
    void downloadFailure(int number);
    void downloadContentSuccess(int number, slide_theme::TemplataData data, QString fileKey);
    void downloadContentFailure(int number);

protected:
    struct Source {
        cache::TemplateKey key;
        QString url;
        QString md5;
        int fileSize = 0;
        bool checkLocal = false;
        bool isCustom = false;
        QString fileKey; // what opens the file
    };

    virtual void start() = 0;
    virtual void abandon() = 0;
    virtual TemplataData open() const = 0; // what has come
    virtual void keep() {}                 // it is good
    virtual void discard() {}              // it is not

    // For `start` and whatever follows from it: these tell in a later turn, unless the download is over by then.
    void tellProgress(qlonglong total, qlonglong received);
    void tellEnd(bool hasArrived);

    Source m_source;

private:
    void later(std::function<void()> step);
    void end(bool hasArrived);
    void deliver(TemplataData data);

    std::optional<OpenWork> m_work;
    int m_download = 0; // its number
};

// Into a file of the module's cache folder, or into memory by way of the cache of recent templates.
std::unique_ptr<ICloudTemplate> createCloudTemplate(bool downloadToFile);

} // namespace slide_theme
