// Smart diagrams from the page to the slide: asks for the files of the chosen one, downloads and inserts it, remembers
// what the user took lately and reports it. One for the module: ZenPandoManager::getPandoSmartDiagramDataService.
#pragma once

#include "host/base/result.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"

class KPandoSmartDiagramDataService : public KPandoBeautifyMultiOnlineDataServiceBase
{
    Q_OBJECT

public:
    explicit KPandoSmartDiagramDataService(QObject* parent = nullptr);

    // The record is the diagram as pages know it: "id", "cat", "tdx" ...; the request's own values are for reports.
    // What follows comes by signals; E_FAIL: nothing begins. The asker is the page API that it is for.
    HRESULT requestDiagramFile(const QVariantMap& record, const QVariantMap& request, bool showDownloadWindow,
                               QObject* asker = nullptr);
    // The same with the addresses of the files, for pages that know them.
    HRESULT requestDiagramFiles(const QVariantMap& record, const QVariantMap& request, const QVariantMap& files,
                                bool showDownloadWindow, QObject* asker = nullptr);
    // A file on the disk: "filename" and "filekey" in the record. Inserts it at once.
    bool applyLocalDiagramFile(const QVariantMap& record);

    // The newest first, each with its "sid". Screen type 0: of all screens.
    QVariantList recentTemplateList(int screenType) const;

    int operationCode() override { return 7; }
    QString currentTemplateId() override { return templateInfo().sid; }
    QString slideBackgroundColorText(const QString& slideKey) override;
    bool collectSlideCanvasInfo(QJsonArray& infos) override;

protected:
    bool parseTemplateInfo(const QVariantMap& record) override;
    void loadTemplateInfoFromServer(const QString& id) override;
    QString bulkAddress() override;
    QVariantMap bulkBody(const QStringList& ids) override;
    void onMultiTemplateFileDownloadSuccess(TASKID id) override;
    void onMultiTemplateFileDownloadError(TASKID id, const KDownloadErrorInfo& error) override;

    bool applyTemplate() override;

    QString recentGroupName(int screenType) override;
    int recentListMaxCount() override { return 48; }
    void addRecentTemplate(const KMatchTemplateInfo& info) override;

private:
    void reportDownload(const QString& status) const;
    void reportApplied(const KMatchTemplateInfo& info);

    QVariantMap m_request;
};
