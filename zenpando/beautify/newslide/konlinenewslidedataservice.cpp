/*
 * Turns a request for new slides into a list of records, one for each slide or file, and finds the
 * address of each file. Every insertion goes through start(), which waits for its turn, resets the
 * members that the last request left and then runs the rest. The records are filled from the
 * page's own data or by asking the service, and applyTemplate() puts the slides of templates in.
 * Templates used lately are held in memory for one screen type at a time.
 */
#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"

#include "zenpando/beautify/info/thumbnails.h"
#include "zenpando/beautify/newslide/templaterecords.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/map_values.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/web/pomra/kpomracommonhttpaccess.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"

#include <QFileInfo>
#include <QJsonArray>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString detailRequest = QStringLiteral("fetchTemplateDetail");

} // namespace

KOnlineNewSlideDataService* ZenPandoManager::getOnlineNewSlideDataService()
{
    return service<KOnlineNewSlideDataService>([] { return new KOnlineNewSlideDataService; });
}

KOnlineNewSlideDataService::KOnlineNewSlideDataService(QObject* parent)
    : KPandoBeautifyMultiOnlineDataServiceBase(parent)
{
}

void KOnlineNewSlideDataService::start(const NewSlideRequest& request, const std::function<void()>& ask)
{
    const QPointer<QObject> asker(request.asker);
    // The turn may come later than the call. So the place is taken now, while the deck that the
    // caller means is the active one, and the asker is watched through a QPointer, since
    // request.asker may dangle by then.
    m_turns.run([this, request, ask, asker, place = NewSlidePlace(request.position)] {
        // request.asker is only compared with null: that tells an asker that has died, whose
        // request is dropped, from a request that never had one.
        if (request.asker && !asker)
            return;
        beginRequest(request.showsDownloadWindow, asker);
        clearTemplateInfos();
        templateInfo().clear();
        m_place = place;
        m_screenType = request.screenType;
        m_usesSourceFormat = request.usesSourceFormat;
        m_usesSourceSlideSize = request.usesSourceSlideSize;
        m_channel = request.channel;
        m_subChannel = request.subChannel;
        m_infoCollect = request.infoCollect;
        m_infoCollect.insert(QStringLiteral("changeColorWay"), request.usesSourceFormat);
        m_infoCollect.insert(QStringLiteral("screenType"), screenTypeName(request.screenType));
        m_previewData = request.previewData;
        m_transferData.clear();
        m_deleteCacheKey.clear();
        m_animEffect.clear();
        // It pointed at one of the records cleared above.
        m_animationFile = nullptr;
        m_selectedSlides = {0};
        m_wantedTypes.clear();
        m_isMulti = false;
        m_isFullTemplate = false;
        // Last, because the callers' steps set some of these members anew, such as m_isMulti.
        ask();
    });
}

void KOnlineNewSlideDataService::setTransferData(const QVariantMap& templateInfo)
{
    m_deleteCacheKey = textIn(templateInfo, "deleteCacheKey");
    m_transferData = textIn(templateInfo, "transferData");
}

void KOnlineNewSlideDataService::insertOnlineSlide(const NewSlideRequest& request, const QVariantMap& templateInfo,
                                                   const QVariantMap& files)
{
    // Captured by value, as the step may run after the caller's maps are gone.
    start(request, [=, this] {
        setTransferData(templateInfo);
        if (!parseTemplateInfo(templateInfo))
            return queueFailure();
        fetchOrDownload(files);
    });
}

void KOnlineNewSlideDataService::insertRecentSlide(NewSlideRequest request, const QVariantMap& templateInfo,
                                                   const QVariantMap& files)
{
    request.showsDownloadWindow = true;
    insertOnlineSlide(request, templateInfo, files);
}

void KOnlineNewSlideDataService::insertMultiOnlineSlide(const NewSlideRequest& request, const QVariantMap& templateInfo,
                                                        const QVector<int>& selectedSlides, const QVariantMap& files)
{
    start(request, [=, this] {
        m_isMulti = true;
        m_selectedSlides = selectedSlides;
        m_transferData = textIn(templateInfo, "transferData");
        // Places outside "sids" add no record, so a set can be read well and still leave nothing
        // to insert.
        if (!parseTemplateInfo(templateInfo) || m_templateInfoList.empty())
            return queueFailure();
        fetchOrDownload(files);
    });
}

void KOnlineNewSlideDataService::insertMultiOnlineSlideByType(const NewSlideRequest& request, int templateId,
                                                              const QStringList& slideTypes,
                                                              const QString& deleteCacheKey,
                                                              const QString& transferData)
{
    start(request, [=, this] {
        m_isMulti = true;
        m_wantedTypes = slideTypes;
        m_deleteCacheKey = deleteCacheKey;
        m_transferData = transferData;
        // The plain number stands until parseTemplateDetail() writes "cat" and "newId" over it.
        // That reply also brings the records, of which there are none yet.
        m_infoCollect.insert(QStringLiteral("templateID"), templateId);
        fetchTemplateDetail(templateId);
    });
}

void KOnlineNewSlideDataService::insertOnlineSlideByUrl(const NewSlideRequest& request, const QString& url,
                                                        const QString& category, const QString& md5)
{
    start(request, [=, this] {
        KMatchTemplateInfo& info = templateInfo();
        info.screenType = static_cast<char>(m_screenType);
        info.category = category;
        setFile(info, url, {}, md5, {});
        queueDownload();
    });
}

void KOnlineNewSlideDataService::insertMultiOnlineSlideByUrl(const NewSlideRequest& request,
                                                             const QVariantList& templateInfos,
                                                             const QVariantList& files, const QVariantList& data,
                                                             const QVariantMap& animEffect)
{
    start(request, [=, this] {
        insertByUrl(templateInfos, files, animEffect, [=, this] {
            const bool areKnown = parseFileInfo(data);
            if (!areKnown)
                queueFailure(); // the page waits for an end
            return areKnown;
        });
    });
}

void KOnlineNewSlideDataService::insertSceneSlidesByUrl(const NewSlideRequest& request,
                                                        const QVariantList& templateInfos, const QVariantList& files,
                                                        const QVariantMap& data, const QVariantMap& animEffect)
{
    start(request, [=, this] {
        insertByUrl(templateInfos, files, animEffect, [=, this] {
            parseFileInfo(data.value(QStringLiteral("lists")).toList());
            fetchOrDownload(data);
            // fetchOrDownload() has taken the request on already; true would make insertByUrl()
            // queue a second download.
            return false;
        });
    });
}

// `findFiles` answers whether the download can begin now.
void KOnlineNewSlideDataService::insertByUrl(const QVariantList& templateInfos, const QVariantList& files,
                                             const QVariantMap& animEffect, const std::function<bool()>& findFiles)
{
    m_isMulti = true;
    // Templates come first, because parseFileInfo() pairs records and files by place. With two
    // templates, an effect and one further file, records 0 and 1 are the slides, 2 the effect and
    // 3 the further file; two entries of data fill just 0 and 1.
    for (const QVariant& entry : templateInfos)
        addSlideRecord(entry.toMap(), entry.toMap(), textIn(entry.toMap(), "id"));
    addAnimationRecord(animEffect);
    addFileRecords(files);
    if (m_templateInfoList.empty())
        return queueFailure();
    // The further files brought their addresses with them, so there is nothing to find.
    if (templateInfos.isEmpty())
        return queueDownload();
    for (const auto& record : m_templateInfoList)
        reportTemplateInfo(operationCode(), *record);
    if (findFiles())
        queueDownload();
}

void KOnlineNewSlideDataService::insertLocalSlide(const NewSlideRequest& request, const QVariantMap& templateInfo)
{
    start(request, [=, this] {
        const bool isPreset = templateInfo.value(QStringLiteral("bPresetLayout")).toBool();
        m_infoCollect.insert(QStringLiteral("bPresetLayout"), isPreset);
        m_transferData = textIn(templateInfo, "transferData");
        if (!isPreset)
            return reportLayoutSlide(textIn(templateInfo, "layoutId"), insertLayoutSlide(templateInfo));

        const QString path = textIn(templateInfo, "templatePath");
        if (!QFileInfo(path).isFile())
            return queueFailure();
        // The file is on this machine: a record with its path goes straight on to the applying,
        // without a download.
        KMatchTemplateInfo& info = addTemplateInfo();
        info.screenType = static_cast<char>(m_screenType);
        info.localPath = path;
        onApplyTemplateExec();
    });
}

// Fills one record from two maps: the set's fields come from the template, the page's own from the
// slide. Where one map describes both, it is passed twice. The id comes apart, as its key is "id"
// in one place and "sid" in another.
void KOnlineNewSlideDataService::addSlideRecord(const QVariantMap& templateInfo, const QVariantMap& slide,
                                                const QString& id)
{
    KMatchTemplateInfo& record = addTemplateInfo();
    record.screenType = static_cast<char>(m_screenType);
    record.category = textIn(templateInfo, "cat");
    record.tdx = textIn(templateInfo, "tdx");
    record.tid = textIn(templateInfo, "tid");
    record.mid = textIn(templateInfo, "mid");
    record.sid = id;
    record.stp = textIn(slide, "stp");
    record.sdx = slide.value(QStringLiteral("sdx")).toInt();
    record.fileType = slide.value(QStringLiteral("file_type")).toInt();
    record.mobanType = textIn(slide, "moban_type");
}

void KOnlineNewSlideDataService::addFileRecords(const QVariantList& files)
{
    for (const QVariant& entry : files) {
        // These records get no sid, which keeps them out of the ids sent to the service and out of
        // the templates used lately.
        KMatchTemplateInfo& record = addTemplateInfo();
        record.screenType = static_cast<char>(m_screenType);
        setFile(record, textIn(entry.toMap(), "url"), textIn(entry.toMap(), "filesize"), {}, {});
    }
}

void KOnlineNewSlideDataService::addAnimationRecord(const QVariantMap& effect)
{
    m_animEffect = effect;
    if (effect.isEmpty())
        return;
    KMatchTemplateInfo& record = addTemplateInfo();
    setFile(record, textIn(effect, "url"), {}, textIn(effect, "md5"), textIn(effect, "key"));
    // The list holds its records by pointer, so this address stays good when addFileRecords() adds
    // more.
    m_animationFile = &record;
}

bool KOnlineNewSlideDataService::parseTemplateInfo(const QVariantMap& info)
{
    if (!KPandoBeautifyMultiOnlineDataServiceBase::parseTemplateInfo(info))
        return false;
    if (!m_isMulti) {
        addSlideRecord(info, info, textIn(info, "id"));
        return true;
    }
    // A place counts from 0, and one outside the list is passed over: of five slides, {0, 4, 7}
    // gives records for the first and the last.
    const QVariantList slides = info.value(QStringLiteral("sids")).toList();
    for (const int place : qAsConst(m_selectedSlides))
        if (place >= 0 && place < slides.size())
            addSlideRecord(info, slides[place].toMap(), textIn(slides[place].toMap(), "sid"));
    return true;
}

bool KOnlineNewSlideDataService::parseFileInfo(const QVariantList& files)
{
    if (files.isEmpty() || m_templateInfoList.empty())
        return false;
    // Pairs by place and stops at the shorter list, so records behind the last file keep what they
    // have, such as the effect with its own address. An empty entry ends it with false, though the
    // records before it are filled by then.
    for (int i = 0; i < files.size() && i < int(m_templateInfoList.size()); ++i) {
        const QVariantMap file = files[i].toMap();
        if (file.isEmpty())
            return false;
        setFile(*m_templateInfoList[i], textIn(file, "mb_url"), textIn(file, "file_size"), textIn(file, "md_5"),
                textIn(file, "file_key"));
    }
    return true;
}

void KOnlineNewSlideDataService::fetchOrDownload(const QVariantMap& files)
{
    reportTemplateInfo(operationCode(), templateInfo());
    if (files.isEmpty())
        loadTemplateInfoFromServer({});
    else
        downloadOrBulkFetch(files, {});
}

void KOnlineNewSlideDataService::loadTemplateInfoFromServer(const QString&)
{
    QStringList ids;
    for (const auto& record : m_templateInfoList)
        if (!record->sid.isEmpty())
            ids.append(record->sid);
    // Records without an id, such as effects and further files, were left out above. If none has
    // one, there is nothing to ask for and the request fails.
    if (ids.isEmpty())
        return queueFailure();
    bulkFetchDownloadInfo(ids);
}

QString KOnlineNewSlideDataService::bulkAddress()
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"),
                                QStringLiteral("/proxy/smart-mb/api/smart_mb/v1/file_urls"));
}

QVariantMap KOnlineNewSlideDataService::bulkBody(const QStringList& ids)
{
    QVariantMap body = KPandoBeautifyMultiOnlineDataServiceBase::bulkBody(ids);
    body.insert(QStringLiteral("guid"), KDcInfoCDetail::getGuid());
    body.insert(QStringLiteral("hdid"), KDcInfoCDetail::getHdid());
    body.insert(QStringLiteral("uuid"), KDcInfoCDetail::getUuid());
    return body;
}

void KOnlineNewSlideDataService::parseBulkDownloadInfo(const QJsonValue& data)
{
    // The list comes either bare or under "fetchResults"; anything else gives an empty array, and
    // no record changes.
    const QJsonArray entries = data.isArray() ? data.toArray() : data[QLatin1String("fetchResults")].toArray();
    // Ids are compared as text, as JSON may carry them as numbers or strings. A slide that was
    // chosen twice has two records under one id, and both get the file.
    for (const QJsonValue entry : entries)
        for (KMatchTemplateInfo* record : templateInfosById(JsonHelper::convertJsonValueToString(entry["id"]))) {
            readFileRecord(*record, entry.toObject());
            // "storage_url" serves only where the entry gave no other address; size, checksum and
            // key stay as they are in the record.
            if (record->url.isEmpty())
                setFile(*record, entry["storage_url"].toString(), record->fileSize, record->md5, record->fileKey);
        }
}

void KOnlineNewSlideDataService::fetchTemplateDetail(int templateId)
{
    // Kept before the request goes out, so that another try asks for the same template.
    m_fetchAgain = [=, this] { fetchTemplateDetail(templateId); };
    httpPost(makeApiUrl(ApiPath::TemplateDetail, ApiProxy::Easy), templateDetailBody(templateId), detailRequest);
}

void KOnlineNewSlideDataService::onHttpAccessSuccess(const KPomraCommonHttpAccess& access)
{
    // The callback name tells the replies apart; those to the base's own requests must go on to
    // it.
    if (access.callback() == detailRequest)
        parseTemplateDetail(access.body());
    else
        KPandoBeautifyMultiOnlineDataServiceBase::onHttpAccessSuccess(access);
}

void KOnlineNewSlideDataService::onHttpAccessError(const KPomraCommonHttpAccess& access)
{
    if (access.callback() == detailRequest)
        failDownload(access.networkError());
    else
        KPandoBeautifyMultiOnlineDataServiceBase::onHttpAccessError(access);
}

void KOnlineNewSlideDataService::parseTemplateDetail(const QByteArray& reply)
{
    const QVariantMap detail = templateDetailOf(reply);
    const QVariantList slides = detail.value(QStringLiteral("sids")).toList();
    clearTemplateInfos();
    QStringList missing = m_wantedTypes; // another try begins with all of them
    // Each match takes one name off the list, so a kind named twice takes two slides. Title, text,
    // text wanted from title, text, chart, text, text gives slides 1, 2 and 4, in the template's
    // order and not in that of the wanted kinds.
    for (const QVariant& entry : slides)
        if (missing.removeOne(textIn(entry.toMap(), "stp")))
            addSlideRecord(detail, entry.toMap(), textIn(entry.toMap(), "sid"));
    // Kinds that the template lacks are simply left out; the request fails only if none was found.
    if (m_templateInfoList.empty())
        return failDownload(0);

    m_infoCollect.insert(QStringLiteral("templateID"), textIn(detail, "cat") + '_' + textIn(detail, "newId"));
    m_infoCollect.insert(QStringLiteral("templateTotalPage"), slides.size());
    // Set only once slides were found: applyTemplate() marks the page properties by it, and
    // describeInserted() leaves the templateID above alone.
    m_isFullTemplate = true;
    fetchOrDownload({});
}

QString KOnlineNewSlideDataService::recentGroupName(int screenType)
{
    return QStringLiteral("newslide_recenttemplatelist_") + screenTypeName(screenType);
}

// The list in memory is that of one screen type.
void KOnlineNewSlideDataService::loadRecentOf(int screenType)
{
    // The new type is stored while the old one is compared, so the list is read again only on a
    // change. As the member starts at 0, a first call for type 2 loads.
    if (std::exchange(m_recentScreenType, screenType) != screenType)
        loadRecentTemplates(screenType);
}

void KOnlineNewSlideDataService::addRecentTemplate(const KMatchTemplateInfo& info)
{
    // getRecentThumbnails() names a template by its sid alone, so a record without one could not
    // be told from others there.
    if (!info.sid.isEmpty())
        KPandoBeautifyMultiOnlineDataServiceBase::addRecentTemplate(info);
}

QVariantList KOnlineNewSlideDataService::getRecentThumbnails(int screenType)
{
    loadRecentOf(screenType);
    QVariantList list;
    // New entries stand at the end, so reading backwards gives the newest first.
    for (auto info = m_recentTemplates.rbegin(); info != m_recentTemplates.rend(); ++info)
        list.append(QVariantMap{{QStringLiteral("sid"), (*info)->sid}});
    return list;
}

QVariantList KOnlineNewSlideDataService::getLocalThumbnails(int screenType, const QSize& size, int page, int pageSize)
{
    // Pages count from 1 for callers and from 0 below: page 1 goes on as 0. A size with no width
    // or no height counts as none.
    return localTemplateThumbnails(getActivePresentation(),
                                   size.isEmpty() ? thumbnailSizeForScreenType(screenType) : size,
                                   presetLayoutResPath(), page - 1, pageSize);
}
