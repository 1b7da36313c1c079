// A batch of online slides that the user has ticked. One request names their files as these become ready; each is
// fetched and inserted at once, and all stand in the ticked order. They are one step in the user's list, also with those
// that another try brings.
#pragma once

#include "host/net/networkmanager.h"
#include "zenpando/beautify/newslide/newslideplace.h"

#include <QPointer>
#include <QSet>
#include <QVariantMap>
#include <QVector>

#include <memory>
#include <optional>

class KCommonHttpAccess;
class OpenWork;
class QNetworkReply;
class TemplateDownloadRunners;

namespace slide_theme
{
class CloudFont;
}

class KxNewSlideApplyService : public QObject
{
    Q_OBJECT

public:
    struct SlideInfo {
        int id = -1; // -1: there is nothing more to do for it
        int rid = -1;
        bool isUserFont = false;
        bool isUserLayout = false;
        bool isUserColor = false;
        QString url;
        QString md5;
        QString filePath;
        QVariantList fonts;
        SlideReference inserted;
    };

    struct ApplyParams {
        QString downloadKey;
        QString channel;
        QString entrance;
        QVariantMap infoCollect;
    };

    enum ErrorInfo { ResourceFail = 0, InsertFail = 1 };
    Q_ENUM(ErrorInfo)

    explicit KxNewSlideApplyService(QObject* parent = nullptr);
    ~KxNewSlideApplyService() override;

    void beginApply(const QVector<SlideInfo>& slides, const ApplyParams& params); // behind the current slide
    void retryApply();                                                            // what is missing
    void stopApplyService();                                                      // without a word
    void setReports(bool reports) { m_reports = reports; }

signals:
    void sigSingleApplySuccess(int index);
    void sigSingleApplyFail(KxNewSlideApplyService::ErrorInfo kind);
    void sigApplyFinish();

private:
    void applyPage();
    void requestUrl(const QJsonArray& wishes);
    void endRequest();
    void readEvents();
    void onUrl(const QVariantMap& result);
    void onRequestFinished();
    void downloadFont(const SlideInfo& slide);
    void downloadResource(int index);
    void onDownloadResourceSuccess(int index, const QString& path);
    void onDownloadResourceFailure(int index);
    bool insertSlide(int index);
    int positionFor(int index) const;
    void singleApplyFail(ErrorInfo kind, int status);
    void finishIfDone();

    void reportDownload(int index, bool ok) const;
    void reportApply() const;

    QVector<SlideInfo> m_slides;
    ApplyParams m_params;
    NewSlidePlace m_place;
    quint32 m_step = 0;   // the undo step of the last insertion; 0 before the first
    QVector<int> m_asked; // which slides the request is about, in its order

    NetworkManager m_network;
    QPointer<QNetworkReply> m_reply;
    std::unique_ptr<KCommonHttpAccess> m_access; // watches it
    QPointer<TemplateDownloadRunners> m_downloads;
    int m_pendingDownloads = 0;
    std::unique_ptr<slide_theme::CloudFont> m_fonts;
    QSet<QString> m_fontSums;
    std::unique_ptr<OpenWork> m_work;
    int m_status = -1;
    bool m_reports = true;
};
