#include "zenpando/diagram/gallery/kpandosmartdiagramdataservice.h"

#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/online/requests/kslideinfocoll.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include <QCoreApplication>
#include <QFile>
#include <QJsonArray>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int mostRecentOfOneScreen = 50;
constexpr int wholeDiagram = 100; // how much of the resource was used, in percent
constexpr double wideRatio = 16.0 / 9;
const QString recommendation = QStringLiteral("TpReleatedDiagramV2");

// The kind under which the use of a resource is counted.
int resourceKind(int fileType)
{
    switch (fileType) {
    case 120:
        return 68;
    case 121:
        return 69;
    case 122:
        return 70;
    default:
        return 0;
    }
}

ScreenType screenTypeOfFile(const KMatchTemplateInfo& info)
{
    QSizeF size;
    if (failed(KPandoBeautifyDiagramTool::instance().measureDiagramFile(info.localPath, &size, info.fileKeyDigest)))
        return WideScreen;
    const double ratio = size.width() / size.height();
    return ratio > wideRatio || qFuzzyCompare(ratio, wideRatio) ? WideScreen : StandardScreen;
}

// The application may offer more diagrams beside the slide, once.
void recommendRelatedDiagrams(IFeaturePane& pane, const QString& sourceCommand)
{
    if (!pane.isAvailable(0) || !readSceneRecommendOnceFlag(recommendation, false))
        return;
    const QString entry = sourceCommand.isEmpty() ? QStringLiteral("zngrap5")
                          : sourceCommand == QLatin1String("KxPandoSmartDiagramBridgeCommand") ? QStringLiteral("store")
                                                                                               : QString();
    const QVariantMap feature{{QStringLiteral("pluginName"), QStringLiteral("zenpando")},
                              {QStringLiteral("targetid"), recommendation},
                              {QStringLiteral("func"), QStringLiteral("pomra_infeature")},
                              {QStringLiteral("second_func"), QStringLiteral("smartart")},
                              {QStringLiteral("first_entry"), QStringLiteral("topmenu")},
                              {QStringLiteral("second_entry"), entry}};
    if (pane.open(currentMainWindow(), feature))
        readSceneRecommendOnceFlag(recommendation, true);
}

} // namespace

KPandoSmartDiagramDataService* ZenPandoManager::getPandoSmartDiagramDataService()
{
    return service<KPandoSmartDiagramDataService>([] { return new KPandoSmartDiagramDataService; });
}

KPandoSmartDiagramDataService::KPandoSmartDiagramDataService(QObject* parent)
    : KPandoBeautifyMultiOnlineDataServiceBase(parent)
{
    loadRecentTemplates(WideScreen);
}

HRESULT KPandoSmartDiagramDataService::requestDiagramFile(const QVariantMap& record, const QVariantMap& request,
                                                          bool showDownloadWindow, QObject* asker)
{
    beginRequest(showDownloadWindow, asker);
    m_request = request;
    if (!parseTemplateInfo(record))
        return E_FAIL;
    loadTemplateInfoFromServer(currentTemplateId());
    return S_OK;
}

HRESULT KPandoSmartDiagramDataService::requestDiagramFiles(const QVariantMap& record, const QVariantMap& request,
                                                           const QVariantMap& files, bool showDownloadWindow,
                                                           QObject* asker)
{
    beginRequest(showDownloadWindow, asker);
    m_request = request;
    if (files.isEmpty() || !parseTemplateInfo(record))
        return E_FAIL;
    return downloadOrBulkFetch(files, {}) ? S_OK : E_FAIL;
}

bool KPandoSmartDiagramDataService::applyLocalDiagramFile(const QVariantMap& record)
{
    if (!parseTemplateInfo(record))
        return false;
    KMatchTemplateInfo& info = *templateInfos().front();
    setFile(info, {}, {}, {}, record.value(QStringLiteral("filekey")).toString());
    info.localPath = record.value(QStringLiteral("filename")).toString();
    setProperty("sourceCommandId", record.value(QStringLiteral("commandId")));
    return applyTemplate();
}

bool KPandoSmartDiagramDataService::parseTemplateInfo(const QVariantMap& record)
{
    clearTemplateInfos();
    if (!KPandoBeautifyMultiOnlineDataServiceBase::parseTemplateInfo(record))
        return false;
    KMatchTemplateInfo& current = templateInfo();
    current.sid = record.value(QStringLiteral("id")).toString();
    addTemplateInfo() = current;
    return true;
}

void KPandoSmartDiagramDataService::loadTemplateInfoFromServer(const QString&)
{
    QStringList ids;
    for (const KMatchTemplateInfo* info : templateInfos())
        ids.append(info->sid);
    bulkFetchDownloadInfo(ids);
}

QString KPandoSmartDiagramDataService::bulkAddress()
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"),
                                QStringLiteral("/proxy/zqsuitmb/quibo/v1/diagram/fileurls"));
}

QVariantMap KPandoSmartDiagramDataService::bulkBody(const QStringList& ids)
{
    QVariantMap body = KPandoBeautifyMultiOnlineDataServiceBase::bulkBody(ids);
    body.insert(QStringLiteral("app"), 3);
    return body;
}

void KPandoSmartDiagramDataService::onMultiTemplateFileDownloadSuccess(TASKID id)
{
    reportDownload(QStringLiteral("success"));
    KPandoBeautifyMultiOnlineDataServiceBase::onMultiTemplateFileDownloadSuccess(id);
}

void KPandoSmartDiagramDataService::onMultiTemplateFileDownloadError(TASKID id, const KDownloadErrorInfo& error)
{
    reportDownload(QStringLiteral("failed"));
    KPandoBeautifyMultiOnlineDataServiceBase::onMultiTemplateFileDownloadError(id, error);
}

bool KPandoSmartDiagramDataService::applyTemplate()
{
    IKPomraCore* core = getPomraCore();
    IFeaturePane* pane = core ? core->featurePane() : nullptr;
    const Records records = templateInfos();
    IKView* view = getActiveView();
    if (!pane || !view || records.size() != 1)
        return false;
    KMatchTemplateInfo& info = *records.front();
    info.screenType = screenTypeOfFile(info);

    const KSceneBeautifyAssistant::Marks marks;
    refreshActivePresentation();
    _Slide* slide = getActiveViewSlide();
    const auto insert = [&] {
        const HRESULT code =
            KPandoBeautifyDiagramTool::instance().insertDiagramFile(view, info.localPath, info.fileKeyDigest);
        if (failed(code) || !slide)
            return code;
        const HRESULT moved = moveDiagramAside(*slide, getSelectionShapeRange());
        return failed(moved) ? moved : removeEmptyPlaceholders(*slide);
    };
    const QString step = QCoreApplication::translate("zenpando_translate", "Insert Diagram");
    if (failed(slide ? inStep(slide->presentation(), step, [&] { return changeWithPrompts(*slide, insert); })
                     : insert())) {
        if (!info.url.isEmpty())
            QFile::remove(info.localPath); // the next try fetches it anew
        return false;
    }

    recordRecentTemplates();
    QString type;
    QString id;
    if (KSceneBeautifyAssistant::extractModel(&type, &id))
        selectInView(id);
    reportApplied(info);
    recommendRelatedDiagrams(*pane, property("sourceCommandId").toString());
    return true;
}

void KPandoSmartDiagramDataService::reportApplied(const KMatchTemplateInfo& info)
{
    if (m_request.isEmpty())
        return;
    m_request.insert(QStringLiteral("templateID"), info.category + QLatin1Char('_') + info.tdx);
    buildApplyDiagramTemplateEvent(m_request);
}

void KPandoSmartDiagramDataService::reportDownload(const QString& status) const
{
    EventArgs event;
    for (auto it = m_request.begin(); it != m_request.end(); ++it)
        event.insert(it.key(), it.value().toString());
    event.insert(QStringLiteral("download_status"), status);
    event.insert(QStringLiteral("KLM"), QStringLiteral("pomra_smartart.homepage.resource_list.resource[resource]"));
    event.insert(QStringLiteral("entry_id"), KPomraUtils::generateTraceId());
    event.insert(QStringLiteral("member_identity"), KPomraUtils::getMemberIdentity());
    event.insert(QStringLiteral("component"), QCoreApplication::applicationName().toLower());
    postTelemetryEvent(QStringLiteral("pomra_smartart_click"), event);

    IKPomraCore* core = getPomraCore();
    const _Presentation* presentation = getActivePresentation();
    if (IResourceUse* use = core ? core->resourceUse() : nullptr; use && presentation)
        use->record(*presentation, resourceKind(m_request.value(QStringLiteral("file_type")).toInt()),
                    m_request.value(QStringLiteral("resource_id")).toString(), wholeDiagram);
}

QString KPandoSmartDiagramDataService::recentGroupName(int)
{
    return QStringLiteral("pando_smartdiagram_recenttemplatelist_wide");
}

void KPandoSmartDiagramDataService::addRecentTemplate(const KMatchTemplateInfo& info)
{
    const auto isSame = [&](const auto& other) { return other->sid == info.sid; };
    const auto isOfScreen = [&](const auto& other) { return other->screenType == info.screenType; };
    auto& recent = m_recentTemplates;
    const auto known = std::find_if(recent.begin(), recent.end(), isSame);
    if (known != recent.end())
        recent.erase(known);
    else if (std::count_if(recent.begin(), recent.end(), isOfScreen) >= mostRecentOfOneScreen)
        recent.erase(std::find_if(recent.begin(), recent.end(), isOfScreen));
    appendRecentTemplate(info);
}

QVariantList KPandoSmartDiagramDataService::recentTemplateList(int screenType) const
{
    QVariantList list;
    for (auto info = m_recentTemplates.rbegin(); info != m_recentTemplates.rend(); ++info)
        if (screenType == 0 || (*info)->screenType == screenType)
            list.append(QVariantMap{{QStringLiteral("sid"), (*info)->sid}});
    return list;
}

QString KPandoSmartDiagramDataService::slideBackgroundColorText(const QString&)
{
    _Slide* slide = getActiveViewSlide();
    return slide ? backgroundColorOfSlideWithLayout(*slide) : QString();
}

bool KPandoSmartDiagramDataService::collectSlideCanvasInfo(QJsonArray& infos)
{
    const Records records = templateInfos();
    if (records.size() != 1)
        return false;
    const KMatchTemplateInfo& info = *records.front();
    infos.append(QJsonObject{{QStringLiteral("templateIndex"), info.tdx.toInt()},
                             {QStringLiteral("slideID"), info.sid.toInt()},
                             {QStringLiteral("slideType"), info.stp},
                             {QStringLiteral("slideIndex"), info.sdx},
                             {QStringLiteral("slideCanvasColor"), slideBackgroundColorText({})}});
    return true;
}
