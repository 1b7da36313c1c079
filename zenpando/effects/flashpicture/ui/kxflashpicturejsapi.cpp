/*
 * Connects the web pages for carousels with the flash picture service. Slots take their arguments
 * from the page's call, and those that change the carousel first compare the current slide with
 * the one remembered by getFlashPictureList, so that a page can't alter a slide it doesn't show.
 * Most answers go back within the call. Applying or previewing a template ends later: the
 * service's signals come in through the connections made in the constructor, and
 * onApplyFlashPictureFinish answers a waiting preview.
 */
#include "zenpando/effects/flashpicture/ui/kxflashpicturejsapi.h"

#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/effects/flashpicture/frames/frame_pictures.h"
#include "zenpando/effects/flashpicture/service/kflashpictureonlinedataservice.h"

#include "host/document/slide.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"
#include "host/web/kxwebviewcontainer.h"

#include <algorithm>

namespace
{

const KJsApiFactoryItem<KxFlashPictureJsApi> item("flashPicture");
const SceneModel model("flashPicture", {.page = "/pomra-beautifypando/v1/mulpicanim/#/mulpicanim/edit"});

// Mode, repetitions and settings status are answered in this form, whereas deleting and moving
// pictures answer a bare boolean. A page has to tell them apart.
QVariantMap resultText(bool ok)
{
    return {{"result", ok ? "ok" : "fail"}};
}

} // namespace

KxFlashPictureJsApi::KxFlashPictureJsApi(KxWebViewContainer* container)
    : KxSceneJsApi(container)
{
    if (container)
        container->setEnableDrag(true);
    const KFlashPictureOnlineDataService* service = getFlashPictureDataService();
    connect(service, &KFlashPictureOnlineDataService::applyFlashPictureFinish, this,
            &KxFlashPictureJsApi::applyFlashPictureFinish);
    connect(service, &KFlashPictureOnlineDataService::applyTemplteFinish, this,
            &KxFlashPictureJsApi::onApplyFlashPictureFinish);
    // Failure reaches the page by two signals. The one with a message can also carry "ok", which
    // must not end a preview as failed.
    connect(service, &KFlashPictureOnlineDataService::downloadTemplateFailed, this,
            [this] { onApplyFlashPictureFinish(false); });
    connect(service, &KFlashPictureOnlineDataService::downloadFailedWithMessage, this, [this](const QString& result) {
        if (result != QLatin1String("ok"))
            onApplyFlashPictureFinish(false);
    });
    // The shape is still there; the page reads anew in a later turn.
    connect(
        service, &KFlashPictureOnlineDataService::showFlashPictureToolBarTips, this,
        [this] { callbackToJSRaw("onFlashPictureDeleted", {}); }, Qt::QueuedConnection);

    // The scene's events may not exist yet when a page opens; then the connection waits for
    // sceneEventReady.
    ZenPandoManager* module = ZenPandoManager::instance();
    if (module->getSceneEvent())
        followDeletions();
    else
        connect(module, &ZenPandoManager::sceneEventReady, this, &KxFlashPictureJsApi::followDeletions);
}

void KxFlashPictureJsApi::followDeletions()
{
    connect(ZenPandoManager::instance()->getSceneEvent(), &KSceneEvent::beforeDeleteShape, this,
            &KxFlashPictureJsApi::onBeforeDeleteShape);
}

// Passes the service through connectDataService at each access, so the slots here come this way
// instead of asking ZenPandoManager themselves.
KFlashPictureOnlineDataService* KxFlashPictureJsApi::getFlashPictureDataService()
{
    KFlashPictureOnlineDataService* service = ZenPandoManager::instance()->getFlashPictureOnlineDataService();
    connectDataService(service);
    return service;
}

bool KxFlashPictureJsApi::showsCurrentSlide() const
{
    // As long as the page hasn't asked for the list, no slide is remembered and its calls apply to
    // whichever slide is current.
    return !m_readSlide || m_readSlide->slide() == BEAUTIFYDOCUMENT::getCurrentSlide();
}

void KxFlashPictureJsApi::onBeforeDeleteShape(int shapeId)
{
    KFlashPictureOnlineDataService* service = getFlashPictureDataService();
    // While the service is busy it removes shapes itself, as when a new template replaces a
    // carousel. Those deletions aren't the user's and are not passed on.
    if (!service->isBusy())
        service->onShapeAboutToBeDeleted(shapeId);
}

// --- the pictures ---

void KxFlashPictureJsApi::getFlashPictureList(KxWebViewJSContext& context)
{
    const QSize size(context.getValue("thumbWidth", 80).toInt(), context.getValue("thumbHeight", 80).toInt());
    const Carousel carousel = getFlashPictureDataService()->loadFlashPictures();
    _Slide* slide = BEAUTIFYDOCUMENT::getCurrentSlide();
    // Remembered before the check for an empty carousel, so a page that found none is tied to this
    // slide as well.
    m_readSlide = SlideReference(slide);
    if (carousel.isEmpty()) {
        KxLoggerLite::writeWarning(QStringLiteral("zenpando"), QStringLiteral("getFlashPictureList failed."));
        return;
    }
    FlashPictureFrames listed;
    // playedFrames gives indexes into the stored frames. If it gave 2, 0, 1, the third stored
    // frame would be listed first.
    for (const int i : playedFrames(carousel.layout, carousel.frames.size()))
        listed.append(carousel.frames[i]);
    QVariantList pictures;
    // Spares follow the played frames. "pictureIndex" is the frame's own playOrder, not its
    // position in this list.
    for (const FlashPictureFrame& frame : listed + carousel.spares) {
        pictures.append(QVariantMap{{"pictureId", frame.unitId},
                                    {"pictureIndex", frame.playOrder},
                                    {"pictrueContent", "data:image/png;base64," + frameThumbnail(frame, size)}});
    }
    setResult(context, QVariantMap{{"slide", slide->id()}, {"pictures", pictures}});
}

void KxFlashPictureJsApi::addFlashPicture(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // Without arguments there is no callback name either, so the page hears nothing.
    if (arguments.isEmpty())
        return;
    const QPointer<KxFlashPictureJsApi> self(this); // the page may be closed behind the dialog
    // A missing "pictureId" arrives as an empty string, which means adding; with an id the picture
    // is replaced.
    const bool ok =
        showsCurrentSlide() && getFlashPictureDataService()->addPictures(arguments.value("pictureId").toString());
    // The answer goes to the callback named in the arguments; neither context nor any member is
    // touched unless this object has outlived the dialog.
    if (self)
        callbackToJS(arguments.value("callback").toString(),
                     ok ? QStringLiteral("{\"isOk\":true}") : QStringLiteral("{\"isOk\":false}"));
}

void KxFlashPictureJsApi::deleteFlashPicture(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // The page gets false both when the user has left the slide and when the service couldn't
    // delete; it can't tell which.
    if (!arguments.isEmpty())
        setResult(context, QVariant(showsCurrentSlide() && getFlashPictureDataService()->deletePicture(
                                                               arguments.value("pictureId").toString())));
}

void KxFlashPictureJsApi::changeFlashPictures(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // A missing or unreadable index becomes 0, which is no valid position, as the page counts from
    // 1.
    if (!arguments.isEmpty())
        setResult(context, QVariant(showsCurrentSlide() &&
                                    getFlashPictureDataService()->changePictures(arguments.value("srcIndex").toInt(),
                                                                                 arguments.value("dstIndex").toInt())));
}

// --- how they play ---

void KxFlashPictureJsApi::getFlashMode(KxWebViewJSContext& context)
{
    // Getters skip the check of the slide: they change nothing, and the page gets an answer even
    // after the user has moved on.
    setResult(context, QVariantMap{{"switchMode", getFlashPictureDataService()->settings().mode}});
}

void KxFlashPictureJsApi::setFlashMode(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!arguments.isEmpty())
        setResult(context, resultText(showsCurrentSlide() &&
                                      getFlashPictureDataService()->setFlashMode(arguments.value("mode").toInt())));
}

void KxFlashPictureJsApi::getFlashRate(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"flashRate", getFlashPictureDataService()->settings().rate}});
}

void KxFlashPictureJsApi::setFlashRate(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // A refusal because of another slide is silent here, unlike in the other setters, and a
    // missing rate reaches the service as 0.
    if (!arguments.isEmpty() && showsCurrentSlide())
        getFlashPictureDataService()->setFlashRate(arguments.value("flashRate").toInt());
}

void KxFlashPictureJsApi::getFlashTimes(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"repeatTimes", getFlashPictureDataService()->settings().times}});
}

void KxFlashPictureJsApi::setFlashTimes(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!arguments.isEmpty())
        setResult(context, resultText(showsCurrentSlide() &&
                                      getFlashPictureDataService()->setFlashTimes(arguments.value("repeat").toInt())));
}

void KxFlashPictureJsApi::getFlashConfig(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"openStatus", getFlashPictureDataService()->configStatus()}});
}

void KxFlashPictureJsApi::setFlashConfig(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // QVariant decides what counts as true: for a string, "false", "0" and the empty one are
    // false, and all others are true.
    if (!arguments.isEmpty())
        setResult(context, resultText(showsCurrentSlide() && getFlashPictureDataService()->setConfigStatus(
                                                                 arguments.value("status").toBool())));
}

void KxFlashPictureJsApi::previewFlashPicture(KxWebViewJSContext& context)
{
    // The answer is the success of the service's refresh, turned from its HRESULT into a boolean.
    setResult(context, QVariantMap{{"is_ok", succeeded(getFlashPictureDataService()->refreshView())}});
}

// --- templates ---

void KxFlashPictureJsApi::getFlashAnimationType(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"listType", getFlashPictureDataService()->detectLayoutType()}});
}

void KxFlashPictureJsApi::applyOnlineFlashPicture(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    KFlashPictureOnlineDataService* service = getFlashPictureDataService();
    if (!showsCurrentSlide())
        return callbackToJS("downloadTemplateFailed", {});
    // This must be asked before the preview is ended, because it needs the preview's transaction
    // to be still open.
    const bool isShown = service->isPreviewShown(arguments);
    ZenPandoManager::instance()->endOpPreview(false, isShown);
    // The wanted template is already on the slide and endOpPreview was told to keep it, so success
    // is reported without another download.
    if (isShown) {
        callbackToJS("applyTemplateFinished", formatResult(true));
        BEAUTIFYDOCUMENT::refreshActiveView();
        return;
    }
    // The whole arguments serve as file lists here, since "data" lies directly in them.
    // beginOpPreview passes the inner map instead: {"data": [file]} here corresponds to {"data":
    // {"data": [file]}} there.
    if (!service->applyOnlineTemplate(arguments.value("templateType").toString(),
                                      arguments.value("templateInfo").toMap(), arguments, this))
        callbackToJS("downloadTemplateFailed", {});
}

void KxFlashPictureJsApi::beginOpPreview(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty() || !showsCurrentSlide())
        return;
    // The callback is handed over here and used later through replyToOpPreview. Without a preview
    // adapter no request is made.
    const KxOpPreviewAdapter* preview = ZenPandoManager::instance()->beginOpPreview(
        this, arguments.value("callback").toString(),
        ovrt::kCachedTr("zenpando_translate", "other flash picture", "ZenPando_OtherFlashPicture"),
        {true, tr("animated after application")});
    // False means that no download will report back, so the failure is answered at once. Otherwise
    // the answer comes from onApplyFlashPictureFinish.
    if (preview && !getFlashPictureDataService()->beginTemplatePreview(arguments.value("templateType").toString(),
                                                                       arguments.value("templateInfo").toMap(),
                                                                       arguments.value("data").toMap(), this))
        ZenPandoManager::instance()->replyToOpPreview(false);
}

void KxFlashPictureJsApi::endOpPreview(KxWebViewJSContext&)
{
    // The second argument is false, in contrast to applyOnlineFlashPicture with a template on
    // show, so the preview isn't kept.
    ZenPandoManager::instance()->endOpPreview(false, false);
}

void KxFlashPictureJsApi::onApplyFlashPictureFinish(bool ok)
{
    // Each open page listens to the same service, so only the one that asked may answer, and only
    // while a preview is waiting for it.
    if (getFlashPictureDataService()->isFor(this) && ZenPandoManager::instance()->isOpPreviewing())
        ZenPandoManager::instance()->replyToOpPreview(ok);
}
