/*
 * Answers the calls of scene pages from the active presentation and its current or related slide,
 * and tells the page when a step is committed or undone. Answers go through setResult; several
 * methods return without one when arguments or a slide are missing, while others report "is_ok" as
 * false. The colour calls rely on getSceneColorSchemeTool, which gives null here, so they have no
 * effect unless a derived class supplies a tool.
 */
#include "zenpando/scene/pages/kxscenejsapi.h"

#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/kcommand.h"
#include "host/shell/quickhelp.h"
#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/scene/pages/kscenebeautifypomraassistant.h"
#include "zenpando/scene/pages/kscenecolorschemetool.h"
#include "zenpando/scene/pages/kxscenebeautifywebdialog.h"
#include "zenpando/scene/tips/slide_smart_widget.h"

#include <QBuffer>

using namespace BEAUTIFYDOCUMENT;

KxSceneJsApi::KxSceneJsApi(KxWebViewContainer* container)
    : KxSmartBeautifyJsApiBase(container)
{
    ZenPandoManager* module = ZenPandoManager::instance();
    // The event object may not exist yet when a page opens. Connecting needs a sender, so
    // followSteps is then put off until sceneEventReady.
    if (module->getSceneEvent())
        followSteps();
    else
        connect(module, &ZenPandoManager::sceneEventReady, this, &KxSceneJsApi::followSteps);
}

KxSceneJsApi::~KxSceneJsApi()
{
    delete m_insertion; // the service cancels what this page asked for, and nobody hears of it any more
}

void KxSceneJsApi::followSteps()
{
    const KSceneEvent* steps = ZenPandoManager::instance()->getSceneEvent();
    // Passing this as the context ends both connections with the API object, so the lambdas can't
    // run on a deleted one.
    connect(steps, &KSceneEvent::transactionCommit, this, [this] { callbackToJSRaw("onTransaction", {}); });
    connect(steps, &KSceneEvent::transactionUndo, this, [this] { callbackToJSRaw("onTransactionUndo", {}); });
}

void KxSceneJsApi::onBeforeDeleteShape(int) {}

void KxSceneJsApi::endPreviewTime()
{
    KxSmartBeautifyPreviewAdapter::endPreview();
}

void KxSceneJsApi::releaseDownloads()
{
    // Downloads are cancelled before the files go, so that the removal doesn't run alongside them.
    cancelDownload();
    removeDownloadedFiles();
}

void KxSceneJsApi::getTransferData(KxWebViewJSContext& context)
{
    setResult(context, m_transferData);
}

void KxSceneJsApi::showPreviewWindow(KxWebViewJSContext& context)
{
    const QString url = context.getValue("url").toString();
    const QVariant data = context.getValue("data");
    const QString modelType = context.getValue("jsApi", getModelType()).toString();
    if (url.isEmpty() || data.isNull() || modelType.isEmpty())
        return;
    // The new window shares this page's command, and with it the properties set there. Without
    // "jsApi" it also uses this page's model type. A width or height of 0 makes it fill the
    // screen. When show gives null, the page gets no result.
    if (KxSceneBeautifyWebDialog::show(modelType, url, context.getValue("width").toInt(),
                                       context.getValue("height").toInt(), data.toMap(), command()))
        setResult(context, QVariant(QStringLiteral(R"({"callstatus":"ok","result":""})")));
}

void KxSceneJsApi::hideWindow(KxWebViewJSContext&)
{
    // Hiding isn't closing: a window with WA_DeleteOnClose, such as KxSceneBeautifyWebDialog,
    // isn't deleted by it.
    if (QWidget* window = hostWindow())
        window->hide();
}

void KxSceneJsApi::navigateToNewSlide(KxWebViewJSContext&)
{
    KQuickHelpShadowButton* button = nullptr;
    KxPandoSlideSmartWidget* widget = nullptr;
    // The order of the conditions matters, since button is null until showSmartWidgetAtSlide has
    // filled it in.
    if (showSmartWidgetAtSlide(getCurrentSlideIndex(), &button, &widget) && button->getDefaultCommand())
        button->getDefaultCommand()->setProperty("isExpand", false);
}

void KxSceneJsApi::getPreviewImgSize(KxWebViewJSContext& context)
{
    clearPreviewFiles();
    KxSmartBeautifyJsApiBase::getPreviewImgSize(context);
}

KSceneColorSchemeTool* KxSceneJsApi::getSceneColorSchemeTool()
{
    return nullptr;
}

void KxSceneJsApi::getColorSchemeList(KxWebViewJSContext& context)
{
    // Building this list also stores the theme's colours under "0" in the tool, so a page has to
    // ask for it before setColorScheme can apply that id.
    if (KSceneColorSchemeTool* tool = getSceneColorSchemeTool())
        setResult(context, QVariant(tool->colorSchemesForPage()));
}

void KxSceneJsApi::setColorScheme(KxWebViewJSContext& context)
{
    KSceneColorSchemeTool* tool = getSceneColorSchemeTool();
    if (context.arguments().isEmpty() || !tool)
        return;
    ZenPandoManager* module = ZenPandoManager::instance();
    const KxOpPreviewAdapter* preview = module->opPreviewAdapter();
    // Has to be read before endOpPreview, since ending the preview can change the answer. With an
    // open transaction, ending the preview is all that happens here; otherwise the tool applies
    // the scheme as a step of its own.
    const bool isShown = preview && preview->hasTransaction();
    module->endOpPreview(false, isShown);
    if (!isShown)
        tool->applyColorScheme(getRelatedSlideIndex(), getDiagramID(), context.getValue("colorID").toString());
}

void KxSceneJsApi::getDiagramData(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    // The arguments only have to be present; slide and diagram come from getRelatedSlideIndex and
    // getDiagramID.
    if (slide && !context.arguments().isEmpty())
        setResult(context, KBeautifyOperations::instance().numDiagramItemInfoOfSlide(*slide, getDiagramID()));
}

void KxSceneJsApi::getSlideThumb(KxWebViewJSContext& context)
{
    _Slide* slide = getCurrentSlide();
    QSize room(context.getValue("width").toInt(), context.getValue("height").toInt());
    // QSize::isEmpty is true as soon as one side is 0 or less, so a request for 300 by 0 skips the
    // scaling and reaches exportSlide as it came.
    if (slide && !room.isEmpty())
        room = scaledSlideSize(&slide->presentation(), room);
    QBuffer picture;
    picture.open(QIODevice::WriteOnly);
    // exportSlide takes a reference, so the slide is tested first. The PNG is written to memory
    // and sent as Base64, because its raw bytes can't be carried as text.
    const bool ok = slide && succeeded(drawing::exportSlide(*slide, picture, "png", room));
    setResult(context, ok ? QVariantMap{{"is_ok", true}, {"data", QString::fromLatin1(picture.data().toBase64())}}
                          : QVariantMap{{"is_ok", false}});
}

void KxSceneJsApi::getCurrentSlideTags(KxWebViewJSContext& context)
{
    _Slide* slide = getCurrentSlide();
    if (!slide)
        return setResult(context, QVariantMap{{"is_ok", false}});
    const KBeautifySlide read(slide);
    // The value under "slideIndex" is the slide's id, not its position in the presentation.
    setResult(context, QVariantMap{{TagKey::templateCategory, read.templateCategory()},
                                   {TagKey::templateSubcategory, read.templateSubcategory()},
                                   {TagKey::templateIndex, read.templateIndex()},
                                   {TagKey::slideType, read.slideType()},
                                   {"slideIndex", slide->id()},
                                   {"is_ok", true}});
}

void KxSceneJsApi::getResourceSource(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"resource_source", getDiagramTagSource()}});
}

void KxSceneJsApi::getDocumentSource(KxWebViewJSContext& context)
{
    const KSceneBeautifyPomraAssistant* sources = ZenPandoManager::instance()->getSceneBeautifyPomraAssistant();
    setResult(context, QVariantMap{{"source", sources->documentSource(getActivePresentation())}});
}

void KxSceneJsApi::onOnlineSlideApplied(bool ok, int, const QString& callback)
{
    // The page hears of success and failure alike, first by "afterApplyOnlineSlide" and then by
    // the callback it named, if there is one. The key cache is cleared last, whatever the outcome.
    const QString text = ok ? "true" : "false";
    callbackToJSRaw("afterApplyOnlineSlide", text);
    if (!callback.isEmpty())
        callbackToJSRaw(callback, text);
    clearObjKeyCache();
}
