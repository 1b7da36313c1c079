// Brings online slides into a presentation: their files are fetched first, and inserted behind its last slide when the
// owner asks for it.
#pragma once

#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"

class _Presentation;

class KxOnlineTemplateDownloadService : public KPandoBeautifyMultiOnlineDataServiceBase
{
    Q_OBJECT
public:
    // The presentation that the slides go into.
    explicit KxOnlineTemplateDownloadService(_Presentation* presentation, QObject* parent = nullptr);

    // Then `downloadTemplateSuccessed` or `downloadTemplateFailed`. E_FAIL: neither. The lists name the files that the
    // page knows already; without them the service is asked.
    HRESULT downloadTemplates(const QStringList& ids, const QVariantMap& lists = {});
    void cancelBulkRequest() { onCancelTemplateDownload(); } // without a word
    void requestApply() { onApplyTemplateExec(); }           // after the success; then `applyTemplteFinish`

signals:
    void updateInsertSlidesProgress(int inserted, int total);

protected:
    bool applyTemplate() override;
    bool useSignedRequest() override { return true; }
    void doApplyTemplateCommand() override;
    void onMultiTemplateFileDownloadSuccess(TASKID id) override;

private:
    HRESULT insertSlides(_Presentation& presentation);

    _Presentation* m_presentation;
    std::weak_ptr<const void> m_presentationLife;
};
