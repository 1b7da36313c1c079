/*
 * Takes a page's request for a design through download, host command and slide replacement, and
 * uploads the current slide when asked. requestOnlineSlide puts the whole request into m_design; a
 * cached file and a finished download both lead to onDownloadSuccess, which runs the "Beautify"
 * command with this object as its source, so that execute applies m_design. The outcome comes back
 * through m_isApplied, because execute answers S_OK in either case. Steps in the document
 * meanwhile clear the keys of earlier uploads.
 */
#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"

#include "host/document/slide.h"
#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/kscenenotifyfilter.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/web/utils/host_access.h"

#include <QFile>

namespace
{

const QString LogTag = QStringLiteral("zenpando smart base");

} // namespace

KxSmartBeautifyJsApiBase::KxSmartBeautifyJsApiBase(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
{
    setHostWidget(pageWidget);
    connect(this, &KxWebViewJsApiBase::cancelDownloadTemplate, this, &KxSmartBeautifyJsApiBase::cancelDownload);
    ZenPandoManager* module = ZenPandoManager::instance();
    // The filter may not exist yet when the page is made. followDocuments needs it, so the
    // connections then wait for sceneEventReady.
    if (module->sceneNotifyFilter())
        followDocuments();
    else
        connect(module, &ZenPandoManager::sceneEventReady, this, &KxSmartBeautifyJsApiBase::followDocuments);
}

KxSmartBeautifyJsApiBase::~KxSmartBeautifyJsApiBase()
{
    // A download that still runs has its target among the files to be removed, so it is cancelled
    // before they are deleted.
    cancelDownload();
    removeDownloadedFiles();
}

// A slide is uploaded with its design, so any step can make an upload stale.
void KxSmartBeautifyJsApiBase::followDocuments()
{
    KSceneNotifyFilter* documents = ZenPandoManager::instance()->sceneNotifyFilter();
    const auto forgetKeys = [this] { clearObjKeyCache(); };
    connect(documents, &KSceneNotifyFilter::onDocBeforeClose, this, forgetKeys);
    connect(documents->sceneEvent(), &KSceneEvent::transactionStart, this, forgetKeys);
    connect(documents->sceneEvent(), &KSceneEvent::transactionCommit, this, forgetKeys);
    connect(documents->sceneEvent(), &KSceneEvent::transactionUndo, this, forgetKeys);
}

void KxSmartBeautifyJsApiBase::startTypesetting(KxWebViewJSContext& context)
{
    // Ends an upload that still waits while its own callback is in place; setPendingCallback below
    // puts the new name there. This happens even if the new request is then refused with -1 for
    // want of a callback.
    finishUpload();
    const QString callback = context.getValue("callback").toString();
    if (callback.isEmpty())
        return setResult(context, QVariantMap{{"result", -1}});
    if (_Slide* slide = currentSlide())
        settlePendingEdits(*slide);
    setPendingCallback(callback);
    uploadFile();
    startRecCacheRequest(context.getValue("uploadJson", true).toBool(), networkManager());
    // The 1 says only that the request was accepted. The keys, or a failure, go to the callback
    // from onUploadRequestFinished.
    setResult(context, QVariantMap{{"result", 1}});
}

void KxSmartBeautifyJsApiBase::onUploadRequestFinished(bool failed, const QString& callback,
                                                       const QString& structureKey, const QString& slideObjKey)
{
    QVariantMap keys{{"result", failed ? 0 : 1}};
    if (!failed)
        keys.insert("slideObjKey", slideObjKey);
    // An upload without a structure key still counts as a success: the page gets "result" 1 and
    // "slideObjKey", and the other entry is left out rather than sent empty.
    if (!failed && !structureKey.isEmpty())
        keys.insert("structObjKey", structureKey);
    callbackToJS(callback, formatResult(keys));
    KxSmartBeautifyAdapter::onUploadRequestFinished(failed, callback, structureKey, slideObjKey);
}

void KxSmartBeautifyJsApiBase::insertOnlineSlideByUrl(KxWebViewJSContext& context)
{
    requestOnlineSlide(context.arguments());
}

void KxSmartBeautifyJsApiBase::requestOnlineSlide(const QVariantMap& arguments, bool previewAnimation)
{
    // Comes before the check for arguments, so even an empty request takes the preview away, while
    // it leaves a running download alone.
    KxSmartBeautifyPreviewAdapter::endPreview();
    if (arguments.isEmpty())
        return;
    cancelDownload();
    m_clickDrawer = arguments.value("clickDrawer").toString();
    const QString url = arguments.value("url").toString();
    _Slide* slide = BEAUTIFYDOCUMENT::getSlideByIndex(currentPresentation(), targetSlideIndex());
    if (!slide || url.isEmpty())
        return onDownloadError();

    // Settled before the reference is taken. applyOnlineSlide settles edits again and then asks
    // isUnchanged, so edits left pending here could count as a change made since the request.
    settlePendingEdits(*slide);
    m_design = {.slide = SlideReference(slide),
                .filePath = onlineTemplateLocalPath(url),
                .category = arguments.value("cat", "custom").toString(),
                .useSourceFormat = arguments.value("useSourceFormat").toBool(),
                .previewAnimation = previewAnimation,
                .callback = arguments.value("callback").toString()};
    // With a cached file the whole apply runs inside this call; otherwise it runs once the task
    // reports success.
    if (isTemplateCached(m_design.filePath, {}))
        onDownloadSuccess();
    else
        download(url);
}

void KxSmartBeautifyJsApiBase::download(const QString& url)
{
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    if (!manager)
        return onDownloadError();
    // Noted before the task runs, so that removeDownloadedFiles also finds what a cancelled
    // download may leave behind. A file that was already cached does not come through here and is
    // not added.
    m_downloadedFiles.insert(m_design.filePath);
    m_designDownload = new KDownloadTask(this);
    m_designDownload->attach(manager->createTask(templateDownload(url, m_design.filePath, {})), manager);
    connect(m_designDownload, &KDownloadTask::onSuccess, this, &KxSmartBeautifyJsApiBase::onDownloadSuccess);
    connect(m_designDownload, &KDownloadTask::onError, this, &KxSmartBeautifyJsApiBase::onDownloadError);
    // The signal gives the total first and the received amount second, the handler takes them the
    // other way round.
    connect(m_designDownload, &KDownloadTask::onProgress, this,
            [this](TASKID, qint64 total, qint64 received) { onUpdateTemplateDownloadProgress(received, total); });
    // A stop that does not come from cancelDownload ends as a failed apply, so that the page isn't
    // left waiting. cancelDownload disconnects beforehand and so does not get here.
    connect(m_designDownload, &KDownloadTask::onStatus, this, [this](TASKID, DownloadStatus, DownloadStatus now) {
        if (now == DownloadStatus::Stopped)
            tellApplied(false);
    });
    m_designDownload->run();
    onBeginDownloadTemplate();
}

void KxSmartBeautifyJsApiBase::cancelDownload()
{
    if (!m_designDownload)
        return;
    // The order keeps the cancelling silent: once disconnected, the task can no longer reach the
    // handlers that would report to the page.
    m_designDownload->disconnect(this);
    m_designDownload->cancel();
    // Not deleted at once, because onDownloadSuccess and onDownloadError come here from the task's
    // own signals.
    m_designDownload->deleteLater();
    m_designDownload = nullptr;
}

void KxSmartBeautifyJsApiBase::removeDownloadedFiles()
{
    for (const QString& path : std::as_const(m_downloadedFiles))
        QFile::remove(path);
}

void KxSmartBeautifyJsApiBase::onDownloadError()
{
    cancelDownload();
    KxLoggerLite::writeError(LogTag, "onDownloadError:");
    // tellApplied is not used here, since nothing was applied: listeners hear false, and the page
    // hears of a failed download instead of a finished apply.
    emit onApplyFinish(false);
    onDownloadTemplateFailed();
}

// The host's command calls execute().
void KxSmartBeautifyJsApiBase::onDownloadSuccess()
{
    cancelDownload();
    // Stays false when there is no target, no such command, or the command doesn't reach execute,
    // so each of these is reported as a failed apply.
    m_isApplied = false;
    // This object may be deleted while the command runs. The guard is checked before any member is
    // used again; execute does the same for its own part.
    const QPointer<QObject> self(this);
    const OvoCommandId beautify = kxApp->findOvoCmd(kxApp->getAppType(), "Beautify");
    if (IActionTarget* target = getActionTarget(mainWindowOf(GetHostWidget())); target && !beautify.isNull())
        target->execute(beautify.id, beautify.parameter, {}, this);
    if (self)
        tellApplied(m_isApplied);
}

HRESULT KxSmartBeautifyJsApiBase::execute(int, int, const QVariant&, IActionTarget*)
{
    const QPointer<QObject> self(this);
    // Works on a copy, so the request stays whole even if m_design is overwritten or goes away
    // during the apply.
    const bool isApplied = applyOnlineSlide(OnlineSlide(m_design));
    if (self)
        m_isApplied = isApplied;
    return S_OK;
}

void KxSmartBeautifyJsApiBase::tellApplied(bool ok)
{
    KxLoggerLite::write(ok ? KxLoggerLite::Info : KxLoggerLite::Error, LogTag, QStringLiteral("Apply: %1").arg(ok));
    onApplyTemplateFinished(ok);
    emit onApplyFinish(ok);
}

bool KxSmartBeautifyJsApiBase::applyOnlineSlide(const OnlineSlide& design)
{
    // Lasts until the return, so commit events stay blocked through the closing hook too. A commit
    // is one of the events on which followDocuments forgets the upload keys.
    const KSceneEventBlocker ownStep(KSceneEvent::BlockCommit);
    int option = 0;
    if (_Slide* slide = design.slide.slide())
        settlePendingEdits(*slide);
    // The order counts: the hook may refuse or set the option, then the slide must be as it was at
    // the request, and only then is it replaced. The closing hook is called in any case, with ok
    // false if one of the three said no.
    const bool ok = canApplyOnlineSlide(option) && design.slide.isUnchanged() && replaceSlide(design, option);
    onOnlineSlideApplied(ok, option, design.callback);
    return ok;
}

bool KxSmartBeautifyJsApiBase::replaceSlide(const OnlineSlide& design, int option)
{
    KxSmartBeautifyAdapter* uploads = uploadOwner();
    if (!uploads)
        return false;
    QString name = applyTransactionName();
    if (name.isEmpty())
        name = ovrt::kCachedTr("KxSmartBeautifyJsApiBase", "Smart beautify");
    const HRESULT code = replaceSlideFromFile(
        *design.slide.slide(), {design.filePath, design.category, design.useSourceFormat, name, option > 0}, *uploads);
    if (code == E_INVALIDARG) // or it would be taken from the cache again
        QFile::remove(design.filePath);
    if (succeeded(code) && design.previewAnimation)
        BEAUTIFYDOCUMENT::refreshActivePresentation();
    return succeeded(code);
}

int KxSmartBeautifyJsApiBase::targetSlideIndex()
{
    const _Slide* slide = BEAUTIFYDOCUMENT::getActiveViewSlide();
    return slide ? slide->index() : -1;
}

// Agrees and leaves the option at 0, so that by default the apply makes a step of its own.
bool KxSmartBeautifyJsApiBase::canApplyOnlineSlide(int&)
{
    return true;
}

void KxSmartBeautifyJsApiBase::onOnlineSlideApplied(bool, int, const QString&) {}

QString KxSmartBeautifyJsApiBase::applyTransactionName()
{
    return {};
}

void KxSmartBeautifyJsApiBase::beginPreview(KxWebViewJSContext& context)
{
    m_previewCallback = context.getValue("callback").toString();
    // Without a callback the preview is refused before the adapter sees it, as there would be no
    // one to tell the result.
    setResult(context, m_previewCallback.isEmpty() ? QVariantMap{{"result", false}}
                                                   : KxSmartBeautifyPreviewAdapter::beginPreview(context.arguments()));
}

void KxSmartBeautifyJsApiBase::endPreview(KxWebViewJSContext&)
{
    KxSmartBeautifyPreviewAdapter::endPreview();
}

void KxSmartBeautifyJsApiBase::getPreviewImgSize(KxWebViewJSContext& context)
{
    setResult(context, previewSizeMap(context.arguments()));
}

void KxSmartBeautifyJsApiBase::notifyPreviewResult(bool ok)
{
    // The bool is written as a number, so the page gets {"result": 1} or {"result": 0}.
    callbackToJS(m_previewCallback, QStringLiteral("{\"result\": %1}").arg(ok));
}

void KxSmartBeautifyJsApiBase::stopPreviewDownload(bool notify)
{
    // While a preview is downloading it is stopped and this message is not sent, even with notify
    // set. The page gets it only when there was nothing to stop.
    if (hasPreviewDownload())
        KxSmartBeautifyPreviewAdapter::stopPreviewDownload(notify);
    else if (notify)
        callbackToJS("onBlurSmartmenu ", {}); // pages know it with the blank
}
