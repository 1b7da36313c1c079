/*
 * Prepares and starts the downloads for number diagrams: to insert one, preview it, change its
 * number of items or change an icon. The public calls record the diagram's key and describe the
 * work in m_request; the first three share begin(), while an icon change needs no template and
 * sets itself up. If icons are involved, their details are requested first, otherwise
 * fetchTemplate() follows at once. onDownloadTemplateData() then gathers the template and icon
 * files into one download.
 */
#include "zenpando/scene/numbers/knumdiagramdataservice.h"

#include "zenpando/beautify/newslide/templaterecords.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/map_values.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

QString keyOfTemplate(const QVariantMap& info)
{
    // The order of the fields is part of the key. For example, "a", "7", "g", "2" and "5" give
    // "a*7*g*2*5"; an empty third field gives "a*7**2*5", so the others keep their places.
    return QStringList{textIn(info, "cat"), textIn(info, "tdx"), textIn(info, "diagGroupCode"),
                       textIn(info, "unitType"), textIn(info, "unitIndex")}
        .join(QLatin1Char('*'));
}

} // namespace

KNumDiagramDataService* ZenPandoManager::getNumDiagramDataService()
{
    return service<KNumDiagramDataService>([] { return new KNumDiagramDataService; });
}

QString KNumDiagramDataService::colorSchemeListJson()
{
    // The adjacent literals form a single JSON text. The ids run on through both groups, 1 to 3 in
    // the light one and 4 to 6 in the dark one, so an id names a scheme without its group.
    return QStringLiteral(R"([{"title":"浅色","list":[)"
                          R"({"colors":["#4276aa","#5268a5","#5e5ca2","#2c85ae","#00a09d","#1891ab"],"id":"1"},)"
                          R"({"colors":["#508e53","#69a35b","#85b311","#b1c646","#e9bf35","#d9973f"],"id":"2"},)"
                          R"({"colors":["#e34d4d","#e1448b","#a84fae","#7e4cbe","#5454d4","#3269b5"],"id":"3"}]},)"
                          R"({"title":"深色","list":[)"
                          R"({"colors":["#ffcc00","#decc00","#a0bb0c","#689626","#44750f","#06620a"],"id":"4"},)"
                          R"({"colors":["#ff170c","#ff4200","#ff6000","#ff8400","#ff9c00","#ffba00"],"id":"5"},)"
                          R"({"colors":["#359eff","#25c4ff","#00e4ff","#00cfb9","#00a977","#1a8755"],"id":"6"}]}])");
}

void KNumDiagramDataService::insertNumDiagram(int slideIndex, const Template& file, const QVariantMap& params,
                                              QObject* asker)
{
    m_diagramKey = keyOfTemplate(file.info);
    begin({Task::Insert, NewSlidePlace(slideIndex), {}, params, file.files, {}, {}}, file.info, asker);
}

void KNumDiagramDataService::getNumDiagramPreview(int slideIndex, const Template& file, const QVariantMap& params,
                                                  QObject* asker)
{
    m_diagramKey = keyOfTemplate(file.info);
    begin({Task::Preview, NewSlidePlace(slideIndex), {}, params, file.files, {}, {}}, file.info, asker);
    emit signal_getPreviewProgress(1);
}

void KNumDiagramDataService::setItemCount(int slideIndex, const QString& diagramKey, const Template& file,
                                          const QVariantMap& params, QObject* asker)
{
    // Insert and preview derive the key from the template; here the caller names the diagram,
    // since the one to change is already on the slide.
    m_diagramKey = diagramKey;
    const SlideReference slide(getActivePresentationSlide(slideIndex));
    begin({Task::ItemCount, {}, slide, params, file.files, {}, {}}, file.info, asker);
}

void KNumDiagramDataService::setNumIcon(int slideIndex, const QString& diagramKey, const QString& key,
                                        const NumIconInfo& icon, QObject* asker)
{
    m_diagramKey = diagramKey;
    beginRequest(false, asker);
    // With no template record left, fetchTemplate() goes straight to the download of the icons; a
    // record of the former request would send it after a template.
    clearTemplateInfos();
    m_request = {Task::Icons, {}, SlideReference(getActivePresentationSlide(slideIndex)), {}, {}, {}, {}};
    m_icons.clear();
    addIcon(key, icon);
    if (m_icons.empty())
        return queueFailure();
    requestIconInfos();
}

void KNumDiagramDataService::begin(const Request& request, const QVariantMap& templateInfo, QObject* asker)
{
    beginRequest(false, asker);
    m_request = request;
    m_icons.clear();
    addIconsIn(request.params.value(QStringLiteral("num")).toList());
    // Icons listed under "num" win. Only without them, and only for a request that names an
    // existing slide, are the icons taken from that slide, with keepsIcons marking where they came
    // from.
    if (_Slide* slide = request.slide.slide(); slide && m_icons.empty()) { // the user may have chosen them
        m_request.keepsIcons = true;
        addIconsOf(*slide);
    }
    if (!parseTemplateInfo(templateInfo))
        return queueFailure();
    m_request.unitType = textIn(templateInfo, "unitType");
    m_request.unitIndex = textIn(templateInfo, "unitIndex");
    // The details come first because onDownloadTemplateData() leaves out icons that have no
    // address by then.
    if (m_icons.empty())
        fetchTemplate();
    else
        requestIconInfos();
}

bool KNumDiagramDataService::parseTemplateInfo(const QVariantMap& info)
{
    // Cleared before the test for empty info, so that a request refused here doesn't leave the
    // records of the one before it.
    templateInfo().clear();
    clearTemplateInfos();
    if (info.isEmpty())
        return false;
    KMatchTemplateInfo& record = addTemplateInfo();
    record.category = textIn(info, "cat");
    record.tdx = textIn(info, "tdx");
    record.tid = textIn(info, "id");
    record.sid = textIn(info, "sid");
    record.stp = textIn(info, "stp");
    record.sdx = info.value(QStringLiteral("sdx")).toInt();
    record.fileType = info.value(QStringLiteral("file_type")).toInt();
    readUnitPairs(info, record);
    return true;
}

// What an icon change needs are the icons alone.
void KNumDiagramDataService::fetchTemplate()
{
    if (m_templateInfoList.empty())
        return queueDownload();
    if (!downloadOrBulkFetch(m_request.files, {m_templateInfoList.front()->sid}))
        queueFailure();
}

// An icon that the service doesn't know has no address, and is left out.
void KNumDiagramDataService::onDownloadTemplateData()
{
    // Collects bare pointers to records owned by m_templateInfoList and m_icons, so neither may be
    // cleared while this list is in use.
    Records files;
    for (const auto& record : m_templateInfoList)
        files.push_back(record.get());
    for (const auto& icon : m_icons)
        if (!icon->file.url.isEmpty())
            files.push_back(&icon->file);
    downloadBeautifyTemplate(files);
}
