/*
 * Answers a web page's calls about timelines by passing them to one shared KTimelineDataService,
 * and carries the service's signals back as script callbacks. The page's arguments become a
 * TimelineChoice, and this object goes along as the asker, so that a later signal can be matched
 * to the page that caused it. A change ends in onTimeLineChanged, which answers either a running
 * preview or the callback name kept in m_callback. The queries at the end answer at once through
 * the context's result.
 */
#include "zenpando/scene/timeline/kxtimelinediagramjsapi.h"

#include "host/runtime/language.h"
#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/scene/pages/preview_size.h"
#include "zenpando/scene/timeline/ktimelinedataservice.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KJsApiFactoryItem<KxTimeLineDiagramJsApi> item("timeline");
const SceneModel model("timeline", {.isList = true,
                                    .tag = &TagKey::timelineIdInGroup,
                                    .command = "InsertTimeline",
                                    .tipPicture = "timeline",
                                    .tip = QT_TRANSLATE_NOOP("KxSceneTips", "Insert a timeline")});

// Keys the page leaves out become empty maps, strings or lists, so this never fails. The values
// are matched by position and must keep the order TimelineChoice expects.
TimelineChoice choiceIn(const QVariantMap& arguments)
{
    const auto text = [&](const char* key) { return arguments.value(QLatin1String(key)).toString(); };
    const QString emphasis = text("emphasisIndex");
    // Splitting an empty string would give a list with one empty entry, hence the test: "2,5"
    // becomes "2" and "5", while "" becomes an empty list.
    return {arguments.value(QStringLiteral("templateInfo")).toMap(),
            arguments.value(QStringLiteral("data")).toMap(),
            emphasis.isEmpty() ? QStringList() : emphasis.split(QLatin1Char(',')),
            text("colorID"),
            text("emphasisStyle"),
            arguments.value(QStringLiteral("animationInfo")).toMap()};
}

} // namespace

KxTimeLineDiagramJsApi::KxTimeLineDiagramJsApi(KxWebViewContainer* container)
    : KxSceneJsApi(container)
{
    KTimelineDataService* service = getTimelineDataService();
    // Without a service there is nothing to connect to, and the object gets none of the signals
    // below.
    if (!service)
        return;
    // The service works for several pages; only the one that asked hears of it.
    const auto isOurs = [this, service] { return service->isFor(this); };
    // With this as the context object, Qt ends the connection when the object is destroyed, so the
    // captured pointer is not used after that. The same holds for the other three.
    connect(service, &KTimelineDataService::getTimeLinePreview, this, [this, isOurs](const QString& json) {
        if (isOurs())
            tell(QStringLiteral("onGetTimeLinePreviewThumb"), json);
    });
    connect(service, &KTimelineDataService::timeLineGetPreviewProgress, this, [this, isOurs](int step) {
        if (isOurs())
            tell(QStringLiteral("timeLineProgress"), QString::number(step));
    });
    connect(service, &KTimelineDataService::timeLineChanged, this, [this, isOurs](bool ok) {
        if (isOurs())
            onTimeLineChanged(ok);
    });
    connect(service, &KTimelineDataService::sigNeedSelectDiagram, this, [this, isOurs] {
        if (isOurs())
            onNeedSelectDiagram();
    });
}

KxTimeLineDiagramJsApi::~KxTimeLineDiagramJsApi() = default;

// Each fetch also hands the service to connectDataService, before a caller can test it for null,
// so that call runs many times for one object.
KTimelineDataService* KxTimeLineDiagramJsApi::getTimelineDataService()
{
    KTimelineDataService* service = ZenPandoManager::instance()->getTimelineDataService();
    connectDataService(service);
    return service;
}

KSceneColorSchemeTool* KxTimeLineDiagramJsApi::getSceneColorSchemeTool()
{
    // The data service derives from the colour scheme tool, so the same object serves both roles.
    return getTimelineDataService();
}

// A message for a hidden page is dropped, not queued: a page that comes back into view does not
// hear of what it missed.
void KxTimeLineDiagramJsApi::tell(const QString& function, const QString& data)
{
    if (isPageVisible())
        callbackToJSRaw(function, data);
}

void KxTimeLineDiagramJsApi::insertTimeLine(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    setShowDownloadWindow(false);
    getTimelineDataService()->insertTimeLine(getRelatedSlideIndex(), choiceIn(arguments), this);
}

void KxTimeLineDiagramJsApi::getTimeLinePreview(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    setShowDownloadWindow(false);
    getTimelineDataService()->requestTimeLinePreview(getRelatedSlideIndex(), choiceIn(arguments),
                                                     previewSizeIn(arguments), this);
}

// Puts the manager into preview mode and then runs an ordinary template change. Its end arrives in
// onTimeLineChanged, where the preview mode sends the result to the manager, so the page's
// callback name goes to beginOpPreview and not into m_callback.
void KxTimeLineDiagramJsApi::beginOpPreview(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    OpPreviewOptions options;
    options.showTip = true;
    options.tipText = ovrt::kCachedTr("zenpando_translate", "apply to set emphasis");
    KxOpPreviewAdapter* preview = ZenPandoManager::instance()->beginOpPreview(
        this, arguments.value(QStringLiteral("callback")).toString(),
        ovrt::kCachedTr("zenpando_translate", "change timeline", "ZenPando_ChangeTimeline"), options);
    preview->beginPreviewStep();
    // Drops the connections from the adapter to this object, so that an adapter handed out again
    // does not run the handler below several times for one signal.
    preview->disconnect(this);
    // The release is connected before the ban is set, so an end of the preview cannot slip by and
    // leave the ban in force.
    connect(preview, &KxOpPreviewAdapter::onEndTrans, this, [this] { forbidResetVirtualDiagram(false); });
    forbidResetVirtualDiagram(true);
    getTimelineDataService()->changeTimeLine(getRelatedSlideIndex(), choiceIn(arguments), TimelineChange::Template,
                                             this);
}

void KxTimeLineDiagramJsApi::changeTimeLine(KxWebViewJSContext& context)
{
    // A preview must end before the change starts, or onTimeLineChanged would take the result for
    // the preview's. It ends even when the call turns out to have no arguments.
    endOpPreview(context);
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    // A name still held belongs to a change not yet answered. It has to be answered before the
    // assignment below overwrites it.
    if (!m_callback.isEmpty())
        onTimeLineChanged(false); // the new change takes the place of the one that still runs
    m_callback = arguments.value(QStringLiteral("callback")).toString();
    // A call without "action" counts as 1, a change of template.
    const int action = arguments.value(QStringLiteral("action"), 1).toInt();
    getTimelineDataService()->changeTimeLine(getRelatedSlideIndex(), choiceIn(arguments), TimelineChange(action), this);
}

void KxTimeLineDiagramJsApi::onTimeLineChanged(bool ok)
{
    ZenPandoManager* module = ZenPandoManager::instance();
    if (module->isOpPreviewing())
        return module->replyToOpPreview(ok);
    afterApply(ok);
    // The name is taken out before the page is told, so a second signal finds nothing to answer
    // and a change started from the callback finds m_callback empty.
    if (const QString callback = std::exchange(m_callback, {}); !callback.isEmpty())
        tell(callback, ok ? QStringLiteral("{\"result\":\"ok\"}") : QStringLiteral("{\"result\":\"failed\"}"));
}

void KxTimeLineDiagramJsApi::afterApply(bool) {}

void KxTimeLineDiagramJsApi::onNeedSelectDiagram()
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    // The slide's own key, when it has one, replaces the stored id. With no slide or no key, the
    // id known so far is selected.
    if (const QString key = slide ? timelineKey(*slide) : QString(); !key.isEmpty())
        setDiagramID(key);
    selectInView(getDiagramID());
}

void KxTimeLineDiagramJsApi::onOnlineSlideApplied(bool ok, int, const QString&)
{
    if (ok)
        tell(QStringLiteral("afterApplyOnlineSlide"), {});
}

void KxTimeLineDiagramJsApi::getTimeLineItemCount(KxWebViewJSContext& context)
{
    context.setResult(getTimelineDataService()->getTimeLineItemCount());
}

void KxTimeLineDiagramJsApi::getMinMaxCount(KxWebViewJSContext& context)
{
    context.setResult(getTimelineDataService()->getMinMaxCount());
}

void KxTimeLineDiagramJsApi::getTimeLineType(KxWebViewJSContext& context)
{
    context.setResult(getTimelineDataService()->getTimeLineType());
}

void KxTimeLineDiagramJsApi::getCurrentTimeLineInfo(KxWebViewJSContext& context)
{
    context.setResult(getTimelineDataService()->getCurrentTimeLineInfo());
}

void KxTimeLineDiagramJsApi::getTimeLineColorSchemeList(KxWebViewJSContext& context)
{
    context.setResult(getTimelineDataService()->colorSchemesForPage());
}

void KxTimeLineDiagramJsApi::getCurrentSlideColorScheme(KxWebViewJSContext& context)
{
    _Slide* slide = getCurrentSlide();
    if (!slide)
        return;
    const QStringList colors = getTimelineDataService()->getSlideColorScheme(slide);
    // A slide without colours answers "error", while a missing slide above returns without setting
    // any result.
    if (colors.isEmpty())
        return context.setResult("{\"result\":\"error\"}");
    const QJsonObject answer{{"result", "ok"}, {"data", QJsonArray::fromStringList(colors)}};
    context.setResult(QString::fromUtf8(QJsonDocument(answer).toJson()));
}
