/*
 * Carries a request for a new design from its start to the download of its files. A request waits
 * for its turn, clears what the former one left, and then fills the records: one for the design,
 * one for each entry of the match, and one for each slide that comes along. When the template was
 * chosen without a match, its details are asked for if its slides aren't known, and then the
 * service matches it to the document. Both ways end in the download, which finds its records
 * through templateInfos and templateInfosById; applying them is done elsewhere in the class.
 */
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"

#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/newslide/templaterecords.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/map_values.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/web/pomra/kpomracommonhttpaccess.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/document/presentation.h"

#include <QJsonArray>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The size of a page in the request for a match. That request names one template, and its reply is
// used only if it holds exactly one result.
constexpr int mostOffers = 24;
// These names travel with the requests and come back as the callback, by which replies are told
// apart. A reply under another name goes to the base class.
const QString matchRequest = QStringLiteral("allMatchTemplateInfo");
const QString detailRequest = QStringLiteral("loadTemplateInfo");
const QString noMatch = QStringLiteral("0"); // the number of the slide that there isn't

void readTemplate(const QVariantMap& map, KMatchTemplateInfo& record)
{
    record.category = textIn(map, "cat");
    record.tdx = textIn(map, "tdx");
    record.tid = textIn(map, "tid");
    record.mid = textIn(map, "mid");
    record.fileType = map.value(QStringLiteral("file_type")).toInt();
}

// In the order of the slides, so that a comparison of two such lists also notices slides that only
// changed places.
QVector<int> slideIdsOf(_Presentation& presentation)
{
    QVector<int> ids;
    for (const _Slide* slide : presentation.slides().all())
        ids.append(slide->id());
    return ids;
}

} // namespace

KDesignTemplateDataService* ZenPandoManager::getDesignTemplateDataService()
{
    return service<KDesignTemplateDataService>([] { return new KDesignTemplateDataService; });
}

KDesignTemplateDataService::KDesignTemplateDataService(QObject* parent)
    : KPandoBeautifyMultiOnlineDataServiceBase(parent)
{
}

void KDesignTemplateDataService::start(const DesignRequest& request, const std::function<void()>& ask)
{
    // The request may have to wait, and its asker may be gone by then. The raw pointer in the
    // request only tells whether there was one; the guarded pointer tells whether it still lives.
    const QPointer<QObject> asker(request.asker);
    m_turns.run([this, request, ask, asker] {
        if (request.asker && !asker)
            return;
        beginRequest(request.showsDownloadWindow, asker);
        // Cleared when the turn comes and not when the request is made, since the request before
        // it may still be using these records.
        templateInfo().clear();
        m_matched.clear();
        m_inserted.clear();
        m_special.clear();
        m_deleteCacheKey.clear();
        // The document and its slides are noted before ask runs, as ask may go straight on to a
        // download or, with local files, to applying.
        keepDocument(request.position);
        m_screenType = request.screenType;
        m_splitType = request.splitType;
        m_usesSourceSlideSize = request.usesSourceSlideSize;
        m_infoCollect = request.infoCollect;
        m_infoCollect.insert(QStringLiteral("screenType"), screenTypeName(request.screenType));
        ask();
    });
}

void KDesignTemplateDataService::keepDocument(int position)
{
    m_place = NewSlidePlace(position);
    _Presentation* presentation = m_place.presentation();
    m_slideIds = presentation ? slideIdsOf(*presentation) : QVector<int>();
}

void KDesignTemplateDataService::beautifyDocumentWithMatchTemplate(const DesignRequest& request,
                                                                   const QVariantMap& match, const QVariantMap& files)
{
    // Captures copies, because the turn may come after the caller's arguments are gone.
    start(request, [=, this] {
        readMatch(match, 0);
        reportTemplateInfo(operationCode(), templateInfo());
        // With the files' details at hand there is no need to ask the service for them.
        if (files.isEmpty())
            fetchFiles();
        else
            downloadOrBulkFetch(files, {});
    });
}

void KDesignTemplateDataService::beautifyDocumentWithSpecialTemplate(const DesignRequest& request,
                                                                     const QVariantMap& info,
                                                                     const QVector<int>& selectedSlides,
                                                                     const QStringList& selectedTypes)
{
    start(request, [=, this] {
        m_special = info;
        m_selectedSlides = selectedSlides;
        m_selectedTypes = selectedTypes;
        m_deleteCacheKey = textIn(info, "deleteCacheKey");
        const QVariantList slides = info.value(QStringLiteral("sids")).toList();
        // Without the list of slides the details are fetched first; their reply goes on in
        // prepareSpecialSlides too.
        if (slides.isEmpty())
            requestTemplateDetail(textIn(info, "id"));
        else
            prepareSpecialSlides(slides);
    });
}

QVariantMap KDesignTemplateDataService::getActivedDocumnentBeautifyInfo() const
{
    _Presentation* presentation = getActivePresentation();
    if (!presentation)
        return {};
    return {{QStringLiteral("aspectRatio"), aspectRatioText(presentation)},
            {QStringLiteral("slides"), collectSlidesTemplateInfo(presentation)}};
}

void KDesignTemplateDataService::readMatch(const QVariantMap& match, int slideFileType)
{
    readTemplate(match.value(QStringLiteral("design")).toMap(), templateInfo());
    templateInfo().screenType = static_cast<char>(m_screenType);
    m_matched.clear();
    for (const QVariant& entry : match.value(QStringLiteral("slides")).toList()) {
        const QVariantMap slide = entry.toMap();
        // The record is added before the number is looked at, so that places agree with the
        // presentation's slides. From "0", "71", "0" come three records, of which only the second
        // has a sid; the others are passed over in the download but still hold their places.
        m_matched.push_back(createTemplateInfo());
        KMatchTemplateInfo& record = *m_matched.back();
        const QString sid = textIn(slide, "sid");
        if (sid == noMatch)
            continue;
        readTemplate(slide, record);
        // Replaces the type that readTemplate took from the entry: the caller knows what kind of
        // file the slides come as.
        record.fileType = slideFileType;
        record.screenType = static_cast<char>(m_screenType);
        record.sid = sid;
        record.stp = textIn(slide, "stp");
        record.sdx = slide.value(QStringLiteral("sdx")).toInt();
        record.score = slide.value(QStringLiteral("score")).toInt();
        // Only 1 counts as accurate. A missing value reads as 0, so the record needs adapting.
        record.needsAdapting = slide.value(QStringLiteral("asAccurate")).toInt() != 1;
        readUnitPairs(slide, record);
    }
}

// The reference stays good while more slides are added, since the list holds pointers to the
// records, but not after the list is cleared.
KMatchTemplateInfo& KDesignTemplateDataService::addInsertedSlide(const QVariantMap& design, const QVariantMap& slide)
{
    m_inserted.push_back(createTemplateInfo());
    KMatchTemplateInfo& record = *m_inserted.back();
    readTemplate(design, record);
    // The values come from the design's map, but the record stands for a single slide, so the type
    // for a whole design is exchanged for that of a slide.
    record.fileType = record.fileType == TemplateFile::Design ? TemplateFile::Slide : record.fileType;
    record.screenType = static_cast<char>(m_screenType);
    record.sid = textIn(slide, "sid");
    record.stp = textIn(slide, "stp");
    record.sdx = slide.value(QStringLiteral("sdx")).toInt();
    return record;
}

KBeautifyOnlineDataServiceBase::Records KDesignTemplateDataService::templateInfos()
{
    // The design comes first, then matched and inserted slides. Records without a sid have no file
    // to fetch and are left out. The pointers last until the next request clears the lists.
    Records records{&templateInfo()};
    for (const RecordList* list : {&m_matched, &m_inserted})
        for (const auto& record : *list)
            if (!record->sid.isEmpty())
                records.push_back(record.get());
    return records;
}

KBeautifyOnlineDataServiceBase::Records KDesignTemplateDataService::templateInfosById(const QString& id)
{
    if (id == templateInfo().mid)
        return {&templateInfo()};
    // Several records can have the same sid, when two slides got the same layout or one is
    // inserted as well. They are all returned, so that one download serves them.
    Records records;
    for (KMatchTemplateInfo* record : templateInfos())
        if (record != &templateInfo() && record->sid == id)
            records.push_back(record);
    return records;
}

void KDesignTemplateDataService::fetchFiles()
{
    QStringList ids;
    for (const KMatchTemplateInfo* record : templateInfos())
        ids.append(record == &templateInfo() ? record->mid : record->sid);
    // An id that occurs twice is asked for once: a design 12 with slides 7, 7 and 9 gives 12, 7,
    // 9.
    ids.removeAll({});
    ids.removeDuplicates();
    // Slides alone are no use: without a number for the design the request fails before anything
    // is fetched.
    if (templateInfo().mid.isEmpty())
        return queueFailure();
    bulkFetchDownloadInfo(ids);
}

void KDesignTemplateDataService::requestTemplateDetail(const QString& id)
{
    // Kept so that this same question can be put again; the id is copied into it.
    m_fetchAgain = [=, this] { requestTemplateDetail(id); };
    httpPost(makeApiUrl(ApiPath::TemplateDetail, ApiProxy::Easy), templateDetailBody(id.toInt()), detailRequest);
    if (m_showsDownloadWindow)
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Start);
}

void KDesignTemplateDataService::parseTemplateDetail(const QByteArray& reply)
{
    const QVariantMap detail = templateDetailOf(reply);
    if (detail.isEmpty())
        return failDownload(0);
    prepareSpecialSlides(detail.value(QStringLiteral("sids")).toList());
}

void KDesignTemplateDataService::prepareSpecialSlides(const QVariantList& slides)
{
    QVector<int> places = m_selectedSlides;
    // Kinds count only when no places were chosen. Each wanted kind is struck off at the first
    // slide that has it, so "text" wanted twice from text, cover, text gives the places 0 and 2. A
    // kind that the template lacks is passed over.
    QStringList missing = places.isEmpty() ? m_selectedTypes : QStringList();
    for (int i = 0; i < slides.size(); ++i)
        if (missing.removeOne(textIn(slides[i].toMap(), "stp")))
            places.append(i);
    // Cleared because asking for the details again leads here a second time, and the slides would
    // be doubled.
    m_inserted.clear();
    for (const int place : qAsConst(places))
        if (place >= 0 && place < slides.size())
            addInsertedSlide(m_special, slides[place].toMap());
    KBeautifyOperations::instance().resetRecognitionStore(false);
    requestAllMatchTemplateInfo();
}

void KDesignTemplateDataService::requestAllMatchTemplateInfo()
{
    _Presentation* presentation = m_place.presentation();
    if (!presentation)
        return queueFailure();
    m_fetchAgain = [this] { requestAllMatchTemplateInfo(); };
    // Taken anew, as time may have passed since the start. The list has to describe the same
    // slides that are sent with this request, because the layouts in the reply are assigned by
    // place.
    m_slideIds = slideIdsOf(*presentation);
    QVariantMap body = clientBody();
    body.insert(QStringLiteral("page"), 0);
    body.insert(QStringLiteral("pageNum"), mostOffers);
    body.insert(QStringLiteral("appointTdxs"), QVariantList{m_special.value(QStringLiteral("tdx")).toInt()});
    body.insert(QStringLiteral("splitType"), m_splitType);
    body.insert(QStringLiteral("tempInfo"),
                QVariantMap{{QStringLiteral("aspectRatio"), screenTypeRatioText(m_screenType)},
                            {QStringLiteral("slides"), collectSlidesTemplateInfo(presentation)}});
    httpPost(makeApiUrl(ApiPath::MatchTemplates, ApiProxy::Easy), body, matchRequest);
    if (m_showsDownloadWindow)
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Start);
}

void KDesignTemplateDataService::parseAllMatchTemplateInfo(const QByteArray& reply)
{
    const TemplateAnswer answer = getDataValueByParseJson(reply);
    if (answer.isRefused())
        return refuse(answer);
    // One template was asked for, so one result is expected; none or several count as a failed
    // download.
    const QJsonArray results = answer.data[QLatin1String("fetchResults")].toArray();
    if (results.size() != 1)
        return failDownload(0);
    const QVariantMap match = results[0].toObject().toVariantMap();
    const int fileType = match.value(QStringLiteral("design")).toMap().value(QStringLiteral("file_type")).toInt();
    // When the design is a file for whole decks, its layouts come as slide files; otherwise their
    // type is 0.
    readMatch(match, fileType == TemplateFile::Design ? TemplateFile::Slide : 0);
    reportTemplateInfo(operationCode(), templateInfo());
    fetchFiles();
}

void KDesignTemplateDataService::onHttpAccessSuccess(const KPomraCommonHttpAccess& access)
{
    if (access.callback() == matchRequest)
        parseAllMatchTemplateInfo(access.body());
    else if (access.callback() == detailRequest)
        parseTemplateDetail(access.body());
    else
        KPandoBeautifyMultiOnlineDataServiceBase::onHttpAccessSuccess(access);
}

void KDesignTemplateDataService::onHttpAccessError(const KPomraCommonHttpAccess& access)
{
    if (access.callback() == matchRequest || access.callback() == detailRequest)
        failDownload(access.networkError());
    else
        KPandoBeautifyMultiOnlineDataServiceBase::onHttpAccessError(access);
}
