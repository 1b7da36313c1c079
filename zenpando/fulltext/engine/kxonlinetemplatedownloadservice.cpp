/*
 * Fetches the files of online slides and, as a separate act, inserts them behind the last slide of
 * a presentation. downloadTemplates() sets up one record per id and starts the downloads; when the
 * tasks are done only the success is reported. The owner's request then leads to applyTemplate(),
 * which inserts the fetched files within one step. Both halves share the records of the base
 * class, so a new download in between replaces what would be inserted.
 */
#include "zenpando/fulltext/engine/kxonlinetemplatedownloadservice.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/document_edits.h"

using namespace BEAUTIFYDOCUMENT;

KxOnlineTemplateDownloadService::KxOnlineTemplateDownloadService(_Presentation* presentation, QObject* parent)
    : KPandoBeautifyMultiOnlineDataServiceBase(parent)
    , m_presentation(presentation)
{
    // The raw pointer is followed later only while this life lasts.
    if (presentation)
        m_presentationLife = presentation->transactionTool().life();
    // There is no window that would tell of a refusal.
    connect(this, &KBeautifyOnlineDataServiceBase::downloadFailedWithMessage, this,
            &KBeautifyOnlineDataServiceBase::downloadTemplateFailed);
}

HRESULT KxOnlineTemplateDownloadService::downloadTemplates(const QStringList& ids, const QVariantMap& lists)
{
    if (ids.isEmpty())
        return E_FAIL;
    beginRequest(false);
    // Records of an earlier request would otherwise be inserted along with the new ones. The order
    // of the ids becomes the order of the slides.
    clearTemplateInfos();
    for (const QString& id : ids)
        addTemplateInfo().sid = id;
    return downloadOrBulkFetch(lists, ids) ? S_OK : E_FAIL;
}

void KxOnlineTemplateDownloadService::doApplyTemplateCommand()
{
    // Nothing is applied here: the insertion waits for requestApply().
    emit downloadTemplateSuccessed();
}

void KxOnlineTemplateDownloadService::onMultiTemplateFileDownloadSuccess(TASKID)
{
    if (isAllTaskDone())
        emit downloadTemplateSuccessed();
}

bool KxOnlineTemplateDownloadService::applyTemplate()
{
    if (m_presentationLife.expired() || m_presentation->isClosed())
        return false;
    const QString step = ovrt::kCachedTr("zenpando_translate", "insert slide", "ZenPando_InsertSlide");
    return succeeded(inStep(*m_presentation, step, [this] { return insertSlides(*m_presentation); }));
}

HRESULT KxOnlineTemplateDownloadService::insertSlides(_Presentation& presentation)
{
    const Records records = templateInfos();
    const int total = int(records.size());
    for (int inserted = 0; inserted < total; ++inserted) {
        NewSlidesChoice choice;
        choice.path = records[inserted]->localPath;
        choice.password = records[inserted]->fileKeyDigest;
        // Counted anew in each round, so that a file lands behind the one before it. With 10
        // slides and one slide per file the positions are 10, 11, 12.
        const int position = presentation.slides().count();
        if (const HRESULT code = insertNewSlideFromFile(&presentation, position, choice); failed(code))
            return code;
        emit updateInsertSlidesProgress(inserted, total);
        // Events run between two files, and the presentation may not outlast them; then the loop
        // must not touch it again.
        if (!letEventsPass(presentation))
            return E_ABORT;
    }
    refreshPresentation(&presentation);
    return S_OK;
}
