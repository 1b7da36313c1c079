#include "zenpando/diagram/gallery/kxpandotxtodgmjsapi.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/dialog/kxsmartdiagramdialog.h"
#include "zenpando/diagram/dialog/kxsmartdiagramjsapi.h"
#include "zenpando/diagram/gallery/konlinetxttodgmdataservice.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slide_zones.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/online/matching/split_text.h"
#include "zenpando/online/requests/kslideinfocoll.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <utility>

using namespace BEAUTIFYDOCUMENT;
using Api = KxPandoTxToDgmJsApi;

Shape* getCoreSelectedShape()
{
    const ShapeRange members = getSelectionSubRange();
    return (members.count() > 0 ? members : getSelectionShapeRange()).item(1);
}

Api::KxPandoTxToDgmJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentRestartCommandJsApi(container, pageWidget)
{
    setShowDownloadWindow(false);
    if (Shape* text = getCoreSelectedShape()) {
        m_slide = SlideReference(querySlideInterface(text));
        m_textId = text->id();
    }
    connect(dataService(), &KBeautifyOnlineDataServiceBase::applyTemplteFinish, this, &Api::onApplied);
}

void Api::initHandlers()
{
    KxBeautifyDocumentRestartCommandJsApi::initHandlers();
    setHandler(QStringLiteral("smartdiagram"), new KxSmartDiagramJsApi(webViewContainer(), this));
}

KOnlineTxtToDgmDataService* Api::dataService()
{
    KOnlineTxtToDgmDataService* service = ZenPandoManager::instance()->getOnlineTxtToDgmDataService();
    connectDataService(service);
    return service;
}

Shape* Api::sentText() const
{
    _Slide* slide = m_slide.slide();
    return slide ? slide->shapes().findById(m_textId) : nullptr;
}

// "More": the window for whatever is selected.
ovolite::KxCommonWebDialog* Api::createNewUrlWidget(QWidget*, int, int, bool, bool)
{
    return new KxSmartDiagramDialog(currentMainWindow(), command());
}

void Api::canChangeTextToDiagram(KxWebViewJSContext& context)
{
    Shape* text = getCoreSelectedShape();
    m_slide = SlideReference(text ? querySlideInterface(text) : nullptr);
    m_textId = text ? text->id() : -1;
    setResult(context, QVariantMap{{"canChangeTextToDiagram", text && BEAUTIFYDOCUMENT::canChangeTextToDiagram(text)}});
}

void Api::getSplitTextDiagramInfo(KxWebViewJSContext& context)
{
    const QString callback = context.getValue("callback").toString();
    m_reading = {};
    Shape* text = sentText();
    const auto answer = [this, callback](const QString& status, const QJsonObject& reading) {
        QVariantMap info;
        const bool ok = status == "ok" && succeeded(getTextToSmartArtInfo(sentText(), reading, &info));
        if (ok)
            m_reading = reading;
        callbackStatusToJS(callback, ok ? info : QVariantMap(), ok || status != "ok" ? status : "fail");
    };
    QNetworkAccessManager* network = KxNetworkManager::instance()->networkAccessManager();
    if (!text || !network || !requestSplitTextDiagram(*network, *text, this, answer))
        callbackStatusToJS(callback, {}, "fail");
}

void Api::getDiagramInfo(KxWebViewJSContext& context)
{
    if (const QVariantMap info = dataService()->diagramInfoOfShape(sentText()); !info.isEmpty())
        setResult(context, info);
}

void Api::getZoneInfos(KxWebViewJSContext& context)
{
    Shape* text = sentText();
    _Slide* slide = m_slide.slide();
    m_zones.clear();
    if (!text || !slide)
        return setResult(context, QVariantMap{{"status", "error"}});
    QVector<QRect> zones;
    if (failed(getSlideZoneInfos(text, &zones)) && zones.isEmpty())
        return setResult(context, QVariantMap{{"status", "error"}});
    if (const QRectF room = diagramRoom(*slide, ShapeRange({text})); !room.isEmpty())
        m_zones.append(room);
    for (const QRect& zone : qAsConst(zones))
        m_zones.append(zone);
    QVariantList infos;
    for (const QRectF& zone : qAsConst(m_zones))
        infos.append(QVariantMap{{"idx", infos.size() + 1},
                                 {"left", zone.left()},
                                 {"top", zone.top()},
                                 {"width", zone.width()},
                                 {"height", zone.height()},
                                 {"isExt", 1}});
    QJsonObject look;
    addLook(look, *slide);
    setResult(context, QVariantMap{{"zoneInfos", infos},
                                   {"theme", look["theme"].toVariant()},
                                   {"slideSize",
                                    QVariantMap{{"width", slide->size().width()}, {"height", slide->size().height()}}},
                                   {"status", "ok"}});
}

void Api::beginOpPreview(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    if (IKPomraCore* core = getPomraCore())
        core->setWindowState(mainWindowOf(GetHostWidget()), true);
    KxOpPreviewAdapter* adapter = ZenPandoManager::instance()->beginOpPreview(
        this, arguments.value("callback").toString(), stepName(Step::PageSetup));
    if (adapter && !downloadAndApplyTemplate(arguments, true))
        ZenPandoManager::instance()->replyToOpPreview(false);
}

void Api::endOpPreview(KxWebViewJSContext& context)
{
    IKPomraCore* core = getPomraCore();
    KMainWindow* window = mainWindowOf(GetHostWidget());
    if (core)
        core->holdPreview(window, true);
    KxBeautifyDocumentRestartCommandJsApi::endOpPreview(context);
    if (core)
        core->setWindowState(window, false);
}

void Api::changeDiagramStyle(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return setResult(context, QVariantMap{{"result", "fail"}});
    ZenPandoManager* module = ZenPandoManager::instance();
    KxOpPreviewAdapter* adapter = module->opPreviewAdapter();
    if (!adapter || !adapter->hasTransaction()) {
        module->endOpPreview(false, false);
        const bool begins = downloadAndApplyTemplate(arguments, false);
        return setResult(context, QVariantMap{{"result", begins ? "ok" : "fail"}});
    }

    const QVariantMap report = adapter->property("infoCollect").toMap();
    module->endOpPreview(false, true);
    IKPomraCore* core = getPomraCore();
    if (IFeaturePane* pane = core ? core->featurePane() : nullptr; pane && pane->isAvailable(0))
        pane->open(currentMainWindow(), {{"func", "pomra_infeature"},
                                         {"first_entry", property("isLockWidget").toBool() ? "topmenu"
                                                         : property("isMoreDlg").toBool()  ? "other"
                                                                                           : "proce"},
                                         {"second_func", "smartart"},
                                         {"second_entry", "txtpic5"},
                                         {"pluginName", "zenpando"},
                                         {"targetid", "TpReleatedDiagramV2"}});
    buildSplitTextEvent(report);
    setResult(context, QVariantMap{{"result", "ok"}});
    doFinish();
}

bool Api::downloadAndApplyTemplate(const QVariantMap& arguments, bool isPreview)
{
    TextDiagramRequest request;
    request.text = sentText();
    request.reading = m_reading;
    request.screenType = arguments.value("templateScreenType", 2).toInt();
    request.templateInfo = arguments.value("templateInfo").toMap();
    request.infoCollect = arguments.value("infoCollect").toMap();
    request.infoCollect.insert("pageSource", arguments.value("pageSource").toInt());
    request.files = arguments.value("data").toList();
    request.showDownloadWindow = !isPreview && arguments.value("showDownLoadWindow").toBool();
    request.target = m_zones.value(arguments.value("zoneIdx").toInt() - 1);
    request.asker = this;
    request.isPreview = isPreview;
    setShowDownloadWindow(request.showDownloadWindow);
    m_isApplying = succeeded(dataService()->downloadTemplate(request));
    return m_isApplying;
}

void Api::onApplied(bool ok)
{
    if (!std::exchange(m_isApplying, false))
        return;
    ZenPandoManager* module = ZenPandoManager::instance();
    if (module->isOpPreviewing())
        module->replyToOpPreview(ok);
    else if (ok)
        QMetaObject::invokeMethod(
            this, [this] { doFinish(); }, Qt::QueuedConnection);
}

void Api::doFinish()
{
    if (!ZenPandoManager::instance()->isOpPreviewing())
        KxBeautifyDocumentRestartCommandJsApi::doFinish();
}
