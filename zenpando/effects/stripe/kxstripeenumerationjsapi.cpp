/*
 * Takes the calls of a page about its diagram, hands them to the module's data service and brings
 * the outcome back. Applying an animation is answered at once and ends later, through signals of
 * the service that lead to a callback in the page; clearing and recolouring are answered with
 * their result. All pages share the service, so its signals are filtered by the page that asked.
 * The diagram key ties the calls together and is replaced when the service or an applied slide
 * reports a new one.
 */
#include "zenpando/effects/stripe/kxstripeenumerationjsapi.h"

#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"
#include "zenpando/effects/stripe/stripe_tints.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Nothing below refers to item or model; they matter through their constructors alone.
const KJsApiFactoryItem<KxStripeEnumerationJsApi> item("stripeEnum");
const SceneModel model("stripeEnum", {.isList = true, .isAlsoDrawn = true});

QVariantMap answer(bool ok, const char* error = "")
{
    return {{"is_ok", ok}, {"error", error}};
}

constexpr auto noRecord = "no 'templateInfo' parameter.";

} // namespace

KxStripeEnumerationJsApi::KxStripeEnumerationJsApi(KxWebViewContainer* container)
    : KxIntelligentLayoutJsApi(container)
{
    using Service = KStripeEnumerationDataService;
    const Service* service = ZenPandoManager::instance()->getStripeEnumerationDataService();
    // Whether the service works for this page is asked when the signal arrives, not when it is
    // connected, because the asker changes from request to request.
    const auto ifOwn = [this, service](const auto& act) { // other pages' requests are told here, too
        return [this, service, act](auto... values) {
            if (service->isFor(this))
                act(values...);
        };
    };
    connect(service, &Service::applySmartAnimationFinish, this, ifOwn([this] { emit closeWindow(); }));
    connect(service, &Service::updateDiagramID, this, ifOwn([this](const QString& key) {
                // The old key is noted before setDiagramID replaces it, so both stay in the list.
                m_diagramKeys << getDiagramID() << key;
                setDiagramID(key);
            }));
    connect(service, &Service::applyTemplteFinish, this, ifOwn([this](bool ok) { callBackAfterApply(ok); }));
    connect(service, &Service::requestCancelled, this, ifOwn([this] { onDownloadTemplateFailed(); }));
    // Not filtered by asker: a layout change that another page began closes this window, too.
    connect(ZenPandoManager::instance()->getOnlineChangeLayoutDataService(),
            &KOnlineChangeLayoutDataService::afterChangeLayout, this, [this] { emit closeWindow(); });
    constexpr int gapBetweenPreviews = 200; // ms
    m_previewEnd.setSingleShot(true);
    m_previewEnd.setInterval(gapBetweenPreviews);
    connect(&m_previewEnd, &QTimer::timeout, this, &KxStripeEnumerationJsApi::endPreviewTime);
}

// Requests to the service go through here, so that it is connected to this page before the work
// starts. The constructor only listens and takes the service from the manager.
KStripeEnumerationDataService* KxStripeEnumerationJsApi::getStripeEnumerationDataService()
{
    KStripeEnumerationDataService* service = ZenPandoManager::instance()->getStripeEnumerationDataService();
    connectDataService(service);
    return service;
}

KOnlineDiagramDataService* KxStripeEnumerationJsApi::getChangeDiagramOnlineDataService()
{
    return getStripeEnumerationDataService();
}

// A call for a hidden page is dropped, not kept for later; results of applying that arrive
// meanwhile are lost to the page.
void KxStripeEnumerationJsApi::callbackToJS(const QString& function, const QString& text, bool now)
{
    if (isPageVisible())
        KxIntelligentLayoutJsApi::callbackToJS(function, text, now);
}

void KxStripeEnumerationJsApi::callBackAfterApply(bool ok)
{
    callbackToJS("afterApplyOnlineSlide", ok ? "true" : "false");
}

// The answer true means only that the work was started. How it ended comes through
// callBackAfterApply.
void KxStripeEnumerationJsApi::applyStripeEnum(KxWebViewJSContext& context)
{
    const QVariantMap record = context.getValue("templateInfo").toMap();
    if (record.isEmpty())
        return setResult(context, answer(false, noRecord));
    setShowDownloadWindow(false);
    getStripeEnumerationDataService()->startStripeEnumApply(record, context.getValue("data").toList(), getDiagramID(),
                                                            this);
    setResult(context, answer(true));
}

// Unlike applyStripeEnum, a call without arguments gets no answer, and a started one gets an empty
// value instead of is_ok. The end is again told by signals.
void KxStripeEnumerationJsApi::applySmartAnim(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    const QVariantMap record = context.getValue("templateInfo").toMap();
    if (record.isEmpty())
        return setResult(context, answer(false, noRecord));
    setShowDownloadWindow(false);
    getStripeEnumerationDataService()->startSmartAnimApply(record, context.getValue("data").toList(), getDiagramID(),
                                                           this);
    setResult(context, QVariant());
}

// Answers with a bare boolean, not with the map that the other calls give.
void KxStripeEnumerationJsApi::clearSmartAnim(KxWebViewJSContext& context)
{
    setResult(context, QVariant(succeeded(getStripeEnumerationDataService()->clearSmartAnimation(getDiagramID()))));
}

void KxStripeEnumerationJsApi::adjustStripeEnumColor(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    const QString color = context.getValue("stripeColor").toString();
    // A colour that the service can't read gives is_ok false with an empty error text.
    setResult(context, answer(succeeded(getStripeEnumerationDataService()->adjustStripeColor(getDiagramID(), color))));
}

void KxStripeEnumerationJsApi::insertDemoSlides(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    getStripeEnumerationDataService()->showDemoSlides(context.getValue("templateUrl").toString(),
                                                      context.getValue("md5").toString(), this);
    setResult(context, answer(true));
}

// Changes the colours at once and tells the page twice: by the answer, and by the callback that it
// also gets after applying a slide.
void KxStripeEnumerationJsApi::setColorScheme(KxWebViewJSContext& context)
{
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockCommit);
    if (context.arguments().isEmpty() || !getActivePresentation())
        return;
    StripeEnumLayout layout(getCurrentSlide(), getDiagramID());
    KStripeEnumerationDataService::TintRequest request;
    request.diagramKey = getDiagramID();
    // Without colours the list is empty and the theme stays. A missing tint likewise becomes 0,
    // and changeColors refuses numbers outside its range.
    request.colors = QJsonArray::fromVariantList(context.getValue("colors").toList());
    request.textTint = context.getValue("textTint").toInt();
    // Has to be asked before changeColors, which gives the diagram new colours.
    request.usedAccentColor = usesAccentColors(layout);
    const bool ok = succeeded(getStripeEnumerationDataService()->changeColors(request));
    setResult(context, QVariantMap{{"is_ok", ok}});
    callBackAfterApply(ok);
}

// Stopping the timer lets one preview follow another without a return to the original in between.
// If a preview ends at 0 ms and the next begins at 150, the end never takes place; if it begins at
// 250, the first was already ended at 200.
void KxStripeEnumerationJsApi::beginPreview(KxWebViewJSContext& context)
{
    m_previewEnd.stop();
    KxIntelligentLayoutJsApi::beginPreview(context);
}

void KxStripeEnumerationJsApi::endPreview(KxWebViewJSContext&)
{
    // Only starts the wait; a further call within it begins the 200 ms anew.
    m_previewEnd.start();
}

void KxStripeEnumerationJsApi::endPreviewTime()
{
    KxIntelligentLayoutJsApi::endPreviewTime();
}

// What the page's drawer, from which the slide was chosen, changes.
QString KxStripeEnumerationJsApi::applyTransactionName()
{
    const QString drawer = clickDrawer();
    // An unknown drawer gives an empty name.
    return drawer == "count"   ? tr("changeCnt")
           : drawer == "color" ? tr("changeColor")
           : drawer == "style" ? tr("changeStyle")
                               : QString();
}

void KxStripeEnumerationJsApi::onOnlineSlideApplied(bool ok, int option, const QString& callback)
{
    // Goes first, since the key is then read from the slide as it is after applying. Where no
    // model is found, the page keeps its old key.
    KxIntelligentLayoutJsApi::onOnlineSlideApplied(ok, option, callback);
    QString modelType;
    QString key;
    if (KSceneBeautifyAssistant::extractModel(&modelType, &key))
        setDiagramID(key);
}
