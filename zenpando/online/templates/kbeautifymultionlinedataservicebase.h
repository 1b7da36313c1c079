// Several templates in one request: their files are asked for in batches, and the apply begins when all have come. One
// refused batch, or one template without a file, ends the request.
#pragma once

#include "zenpando/online/templates/kbeautifyonlinedataservicebase.h"

#include <QStringList>

class KBeautifyMultiOnlineDataServiceBase : public KBeautifyOnlineDataServiceBase
{
    Q_OBJECT

public:
    using KBeautifyOnlineDataServiceBase::KBeautifyOnlineDataServiceBase;

    Records templateInfos() override; // the current record when there are no others
    QString currentTemplateId() override { return templateInfo().tid; }

protected:
    static constexpr int MostIds = 50; // in one request

    // A further record of the request, which the feature fills.
    KMatchTemplateInfo& addTemplateInfo();
    void clearTemplateInfos() { m_templateInfoList.clear(); }

    // Both read the files that the page knows, or ask the service when it knows none. False: nothing begins.
    bool downloadOrBulkFetch(const QVariantMap& lists, const QStringList& ids);
    bool downloadOrFetchTemplateInfo(const QVariantMap& lists, const QString& id);
    virtual bool parseDownloadLists(const QVariantMap& lists);

    virtual void bulkFetchDownloadInfo(const QStringList& ids);
    // What one batch is asked with, and where.
    virtual QString bulkAddress() { return fileUrlsAddress(); }
    virtual QVariantMap bulkBody(const QStringList& ids);
    // One POST for each body, with the user's login. Not running yet.
    KMultiDownloadTasks* postBulkRequest(const QString& url, const QList<QVariantMap>& bodies, const QString& tag);
    virtual void onMultiDownloadRequestSuccess(TASKID id, const QString& path, const QByteArray& reply);
    virtual void onMultiDownloadRequestError(TASKID id, const KDownloadErrorInfo& error);
    virtual void parseBulkDownloadInfo(const QJsonValue& data);
    virtual Records templateInfosById(const QString& id);
    virtual QString moduleName() const; // in reports of downloads

    void onMultiTemplateFileDownloadSuccess(TASKID id) override;
    void onMultiTemplateFileDownloadError(TASKID id, const KDownloadErrorInfo& error) override;

    // --- Templates that the user applied lately, the newest last ---
    // Each kind of screen may have a list of its own. Without a name nothing is kept.
    virtual QString recentGroupName(int /*screenType*/) { return {}; }
    virtual int recentListMaxCount() { return 20; }
    virtual void addRecentTemplate(const KMatchTemplateInfo& info);
    void appendRecentTemplate(const KMatchTemplateInfo& info); // as the newest, even when it is there already
    void recordRecentTemplates();                              // those of this request
    void saveRecentTemplates();
    void loadRecentTemplates(int screenType);

    QString m_channel;
    QString m_subChannel;
    std::vector<std::unique_ptr<KMatchTemplateInfo>> m_templateInfoList;
    std::vector<std::unique_ptr<KMatchTemplateInfo>> m_recentTemplates;

private:
    void postDownloadEvents(const KDownloadErrorInfo* error);
};
