/*
 * Answers the calls of the number diagram pages: it reads the arguments, finds the slide and the
 * diagram, and hands the work to the module's one KNumDiagramDataService. Requests that need files
 * end later, through the service's signals, which go on to the page only if this API was the one
 * that asked. onRequestEnd then takes over the diagram's key and answers the callback that
 * beginOpPreview stored. A change can first be shown as a preview; when the page then asks for it
 * in earnest, keepShownChange keeps what is shown instead of making it again.
 */
#include "zenpando/scene/numbers/knumdiagramjsapi.h"

#include "host/runtime/language.h"
#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/scene/numbers/knumdiagramdataservice.h"
#include "zenpando/scene/numbers/number_animation.h"
#include "zenpando/scene/pages/preview_size.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Constructing these registers the page APIs when the module loads. The names "numdgm" and
// "normal" are also those of two scene models below.
const KJsApiFactoryItem<KNumDiagramJsApi> numbers("numdgm");
const KJsApiFactoryItem<KNumDiagramIntelligentJsApi> diagrams("normal");
const SceneModel numberModel("numdgm", {.command = "InsertNumberDiagram",
                                        .tipPicture = "numdgm",
                                        .tip = QT_TRANSLATE_NOOP("KxSceneTips", "Insert a number diagram")});
const SceneModel countingModel("dynamicNum", {.pageOf = "null", // a text that counts has none
                                              .tipPicture = "dynamicdigit",
                                              .tip = QT_TRANSLATE_NOOP("KxSceneTips", "Let this number count up")});
const SceneModel anyDiagram("normal", {.isList = true});

// These are the numbers that pages send as "actionType" to beginOpPreview, so they can't be
// changed here alone.
enum ShownChange : int { Value = 0, ItemCount = 1, Colors = 2 };

KNumDiagramDataService::Template templateIn(const QVariantMap& arguments)
{
    return {arguments.value(QStringLiteral("templateInfo")).toMap(), arguments.value(QStringLiteral("data")).toMap()};
}

QVariantMap parametersIn(const QVariantMap& arguments)
{
    // Only what the page sent is passed on, because the service takes an absent parameter as
    // "leave as it is".
    QVariantMap parameters;
    for (const QString& key : {QStringLiteral("num"), QStringLiteral("colorid"), QStringLiteral("iconStyle")})
        if (arguments.contains(key))
            parameters.insert(key, arguments[key]);
    return parameters;
}

QString translated(const char* text, const char* id)
{
    return ovrt::kCachedTr("zenpando_translate", text, id);
}

} // namespace

KNumDiagramJsApi::KNumDiagramJsApi(KxWebViewContainer* container)
    : KxIntelligentLayoutJsApi(container)
{
    KNumDiagramDataService* service = getNumDiagramDataService();
    if (!service)
        return;
    // The service works for several pages; only the one that asked hears of it.
    const auto isOurs = [this, service] { return service->isFor(this); };
    // With this as the receiver, Qt ends the connections when the API is destroyed, so the lambdas
    // don't outlive it. Each holds its own copy of isOurs, as the local one is gone after the
    // constructor.
    connect(service, &KNumDiagramDataService::signal_getPreview, this, [this, isOurs](const QString& json) {
        if (isOurs())
            callbackToJS(QStringLiteral("onGetPreviewThumb"), json);
    });
    connect(service, &KNumDiagramDataService::signal_getPreviewProgress, this, [this, isOurs](int step) {
        if (isOurs())
            callbackToJS(QStringLiteral("onPreviewProgress"), QString::number(step));
    });
    const auto onFailure = [this, isOurs] {
        if (isOurs())
            onRequestEnd(false);
    };
    connect(service, &KNumDiagramDataService::applyTemplteFinish, this, [this, isOurs](bool ok) {
        if (isOurs())
            onRequestEnd(ok);
    });
    connect(service, &KNumDiagramDataService::downloadTemplateFailed, this, onFailure);
    connect(service, &KNumDiagramDataService::downloadFailedWithMessage, this, [onFailure](const QString& result) {
        // The signal also brings "ok", which must not end the request as failed.
        if (result != QLatin1String("ok"))
            onFailure();
    });
    connect(service, &KNumDiagramDataService::requestCancelled, this, onFailure); // when the pointer leaves the page
}

KNumDiagramDataService* KNumDiagramJsApi::getNumDiagramDataService()
{
    KNumDiagramDataService* service = ZenPandoManager::instance()->getNumDiagramDataService();
    // Runs at each call, so connectDataService has to bear being given the same service again, and
    // a null one.
    connectDataService(service);
    return service;
}

KSceneColorSchemeTool* KNumDiagramJsApi::getSceneColorSchemeTool()
{
    return getNumDiagramDataService();
}

QString KNumDiagramJsApi::getDiagramID() const
{
    // The page's own key comes first. Until it has one, the diagram of the service's last request
    // stands in, for example one that was just inserted. The manager is asked directly, as
    // getNumDiagramDataService isn't const.
    const QString own = KxIntelligentLayoutJsApi::getDiagramID();
    const KNumDiagramDataService* service = ZenPandoManager::instance()->getNumDiagramDataService();
    return own.isEmpty() && service ? service->diagramID() : own;
}

// The callback's name is emptied as it is taken, so it serves one answer only, even if a failed
// request is reported by more than one signal.
void KNumDiagramJsApi::onRequestEnd(bool ok)
{
    // After a change of item count the diagram may have a new key, and later calls must use it. A
    // failure leaves the page's key as it was.
    if (ok)
        setDiagramID(getNumDiagramDataService()->diagramID());
    // What is shown may have ended by itself meanwhile; the page waits all the same.
    callbackToJS(std::exchange(m_itemCountCallback, {}),
                 ok ? QStringLiteral("{\"result\": true}") : QStringLiteral("{\"result\": false}"));
}

void KNumDiagramJsApi::insertNumDiagram(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    // Set before the request, since the download may start within it.
    setShowDownloadWindow(false);
    getNumDiagramDataService()->insertNumDiagram(getRelatedSlideIndex(), templateIn(arguments), parametersIn(arguments),
                                                 this);
}

void KNumDiagramJsApi::getNumDiagramPreview(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    setShowDownloadWindow(false);
    QVariantMap parameters = parametersIn(arguments);
    // Only a preview gets a size; without it the service paints no picture.
    parameters.insert(QStringLiteral("thumbSize"), previewSizeIn(arguments));
    getNumDiagramDataService()->getNumDiagramPreview(getRelatedSlideIndex(), templateIn(arguments), parameters, this);
}

// Returns true if a previewed change is on the slide and has been kept; the caller must then not
// make it again. For example, the page shows five items as a preview and the user clicks five: the
// shown change stays and the call's own arguments aren't used.
bool KNumDiagramJsApi::keepShownChange()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    const KxOpPreviewAdapter* preview = module->opPreviewAdapter();
    // Has to be read before endOpPreview, which ends what it asks about. With no transaction the
    // preview is ended all the same, with nothing to keep.
    const bool isShown = preview && preview->hasTransaction();
    module->endOpPreview(false, isShown);
    return isShown;
}

void KNumDiagramJsApi::setItemCount(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // The arguments are checked first, so that an empty call doesn't end a preview.
    if (!arguments.isEmpty() && !keepShownChange())
        getNumDiagramDataService()->setItemCount(getRelatedSlideIndex(), getDiagramID(), templateIn(arguments),
                                                 parametersIn(arguments), this);
}

void KNumDiagramJsApi::setNumValue(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty() && !keepShownChange())
        getNumDiagramDataService()->setNumValue(getRelatedSlideIndex(), getDiagramID(),
                                                context.getValue("numid").toString(),
                                                context.getValue("numValue").toFloat());
}

void KNumDiagramJsApi::setNumIcon(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    NumIconInfo icon;
    icon.iconId = context.getValue("iconid").toString();
    icon.iconType = context.getValue("iconType").toString();
    icon.isItemIcon = context.getValue("bItemIcon").toBool();
    // "24*32" gives 24 by 32. Text without exactly one '*' leaves the size at its default.
    if (const QStringList sides = context.getValue("iconSize").toString().split('*'); sides.size() == 2)
        icon.iconSize = {sides[0].toInt(), sides[1].toInt()};
    getNumDiagramDataService()->setNumIcon(getRelatedSlideIndex(), getDiagramID(), context.getValue("numid").toString(),
                                           icon, this);
}

void KNumDiagramJsApi::setIconStyle(KxWebViewJSContext& context)
{
    // Icon styles have no preview in ShownChange, so there is no shown change to keep first.
    if (!context.arguments().isEmpty())
        getNumDiagramDataService()->setIconStyle(getRelatedSlideIndex(), getDiagramID(),
                                                 context.getValue("iconStyle").toInt());
}

void KNumDiagramJsApi::setDynamicNumAnimFlag(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        getNumDiagramDataService()->setDynamicNumAnimFlag(getRelatedSlideIndex(),
                                                          context.getValue("bDynamicNumAnimation").toBool());
}

void KNumDiagramJsApi::setDynamicNumAnimSeqType(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        getNumDiagramDataService()->setDynamicNumAnimSeqType(getRelatedSlideIndex(),
                                                             context.getValue("animationSeqType").toInt());
}

void KNumDiagramJsApi::getDynamicNumAnimInfo(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    // Without a slide the page still gets both fields: animation off, start on click.
    const NumberStart start = slide ? getDynamicNumAnimSeqType(*slide) : NumberStart::OnClick;
    setResult(context, QVariantMap{{"bDynamicNumAnimation", slide && getDynamicNumAnimFlag(*slide)},
                                   {"animationSeqType", int(start)}});
}

void KNumDiagramJsApi::previewDynamicNumAnim(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"is_ok", succeeded(getNumDiagramDataService()->previewDynamicNumAnim())}});
}

void KNumDiagramJsApi::beginOpPreview(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    ZenPandoManager* module = ZenPandoManager::instance();
    KNumDiagramDataService* service = getNumDiagramDataService();
    // Left before a preview is begun, so that an empty call doesn't leave one open.
    if (arguments.isEmpty())
        return;
    const int slide = getRelatedSlideIndex();
    switch (context.getValue("actionType").toInt()) {
    case Value:
        // The service sets a value at once, so the preview step must have begun before the call
        // below. The name is that of the service's own step for values.
        module->beginOpPreview(this, {}, translated("set numDgm num", "ZenPando_SetNumDgmNum"))->beginPreviewStep();
        service->setNumValue(slide, getDiagramID(), context.getValue("numid").toString(),
                             context.getValue("numValue").toFloat());
        break;
    case ItemCount:
        // No step is begun here: the template has to come first, and changeItemCount begins the
        // step when it is there.
        module->beginOpPreview(this, {}, translated("set numDgm item count", "ZenPando_SetNumDgmItemCnt"));
        // Stored before the request, as the request could end within the call and onRequestEnd
        // needs the name.
        m_itemCountCallback = context.getValue("callback").toString();
        service->setItemCount(slide, getDiagramID(), templateIn(arguments), parametersIn(arguments), this);
        break;
    case Colors:
        module->beginOpPreview(this, {}, translated("set numDgm color", "ZenPando_SetNumDgmColor"))->beginPreviewStep();
        // Spelled "colorID" here, but "colorid" among the parameters that go with a template.
        service->applyColorScheme(slide, getDiagramID(), context.getValue("colorID").toString());
        break;
    default:
        break;
    }
}

void KNumDiagramJsApi::insertOnlineSlideByUrl(KxWebViewJSContext& context)
{
    sendRightPressToMainWindow();
    KxIntelligentLayoutJsApi::insertOnlineSlideByUrl(context);
}

void KNumDiagramIntelligentJsApi::setColorScheme(KxWebViewJSContext& context)
{
    // The base makes the change first, so the page is told only after that call is back.
    KNumDiagramJsApi::setColorScheme(context);
    callbackToJSRaw(QStringLiteral("afterApplyOnlineSlide"), QStringLiteral("true"));
}

void KNumDiagramIntelligentJsApi::onOnlineSlideApplied(bool ok, int option, const QString& callback)
{
    KNumDiagramJsApi::onOnlineSlideApplied(ok, option, callback);
    QString type;
    QString key;
    // The slide just applied may hold another diagram, so the key is read anew; otherwise later
    // calls would go to the former one. If none can be read, the key stays.
    if (KSceneBeautifyAssistant::extractModel(&type, &key))
        setDiagramID(key);
}

QString KNumDiagramIntelligentJsApi::applyTransactionName()
{
    // The name follows the drawer that was clicked: "count" gives changeCnt, for example. Any
    // source other than these three gives an empty name.
    const QString source = clickDrawer();
    if (source == QLatin1String("count"))
        return tr("changeCnt");
    if (source == QLatin1String("color"))
        return tr("changeColor");
    return source == QLatin1String("style") ? tr("changeStyle") : QString();
}
