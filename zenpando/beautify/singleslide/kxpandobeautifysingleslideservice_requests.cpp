// The requests to the template service, and what it answers.
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

#include "host/document/presentation.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/beautify/singleslide/template_ids.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QJsonDocument>
#include <QNetworkRequest>
#include <QUrlQuery>
#include <QUuid>

using Service = KxPandoBeautifySingleSlideService;

namespace
{

constexpr int Feature = 48309;        // whose parameters the server delivers
constexpr int ResourceKeyId = 66;     // of designs for one slide
constexpr int SilenceMs = 30 * 1000;  // without a byte of an answer
const QString unfitDesign = QStringLiteral("4010104");
const QString textPage = QStringLiteral("text");

QString newKey()
{
    return QUuid::createUuid().toString(QUuid::Id128);
}

QString rmsp()
{
    return KPomraUtils::makeRmspValue(getModuleAppTag());
}

QUrl serviceUrl(const QString& path, const QUrlQuery& query = {})
{
    QUrl url(getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), path));
    if (!query.isEmpty())
        url.setQuery(query);
    return url;
}

QVariantMap clientHeaders(const QString& moduleVersion)
{
    return {{"X-Pomra-Version", "3.0"},
            {"X-Client-Type", "pcpando"},
            {"X-Client-Entrance", "newpage_beautify"},
            {"X-Client-Version", getClientVersion()},
            {"X-Client-Plugin-Version", moduleVersion},
            {"Content-Type", "application/json"}};
}

QVariantMap userHeaders(const QUrl& url)
{
    QVariantMap headers = clientHeaders(getPluginVersion());
    headers.insert("quarx-pomra-request-id", QUuid::createUuid().toString(QUuid::WithoutBraces));
    applyPomraLoginState(headers, url);
    return headers;
}

// Who asks, and for which design. The defaults are those of the button that takes the first design.
QVariantMap downloadBody(const QVariantMap& parameters, int templateId)
{
    const auto text = [&](const char* key, const char* otherwise) {
        const QString given = parameters.value(key).toString();
        return given.isEmpty() ? QString(otherwise) : given;
    };
    return {{"guid", KDcInfoCDetail::getGuid()},
            {"hdid", KDcInfoCDetail::getHdid()},
            {"uuid", KDcInfoCDetail::getUuid()},
            {"dist", KDcInfoCDetail::getMC()},
            {"channel", text("channel", parameters.contains("template_sid") ? "newest_0_resourcebtn"
                                                                            : "newest_0_previewbtn")},
            {"sub_channel", text("sub_channel", "pc_pomra_lumeo_beautifyslide")},
            {"client_type", text("client_type", "beautifyslide")},
            {"component", text("component", "pando_menu_design")},
            {"resources", QVariantList{QVariantMap{{"id", templateId}, {"resource_key_id", ResourceKeyId}}}}};
}

int contentSize()
{
    constexpr int usual = 3;
    if (!isSpecialEdition())
        return jsonInt(Feature, "content_size", usual);
    QVariant size;
    return ovrt::onlineparams::getParam_extra("pc_pando_beautify", "content_size", size) && !size.isNull()
               ? size.toInt()
               : usual;
}

void logFailure(const QString& what, int slideIndex, const QString& why)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando KxPandoBeautifySingleSlideService"),
                            QStringLiteral("%1 error : slideIndex: %2, message : %3").arg(what).arg(slideIndex).arg(why));
}

template<class Id>
QVariantList toVariants(const QList<Id>& ids)
{
    return {ids.begin(), ids.end()};
}

} // namespace

// --- waiting and failing ---

bool Service::requestPreview(const QVariantMap& parameters)
{
    return begin(Request::Preview, parameters);
}

bool Service::requestRecommend(const QVariantMap& parameters)
{
    m_downloadInfo.clear();
    return begin(Request::Recommend, parameters);
}

bool Service::requestApply(const QVariantMap& parameters)
{
    return begin(Request::Apply, parameters);
}

bool Service::requestTokenDownload(const QVariantMap& parameters)
{
    return begin(Request::TokenDownload, parameters);
}

// A slide that was edited since it was recognised isn't ready any more, nor one whose copy the service has removed.
bool Service::begin(Request request, const QVariantMap& parameters)
{
    if (request == Request::Apply || request == Request::TokenDownload)
        dropApply(); // the former choice would come, too
    if (_Slide* slide = request == Request::Apply ? currentSlide() : nullptr)
        settlePendingEdits(*slide); // what is still being typed belongs into the design
    if (isReady() && m_entry->isUpToDate() && m_entry->upload() == ConvertCacheEntry::Stage::Done) {
        if (send(request, parameters))
            return true;
        failRequest(request);
        return false;
    }
    m_pendingRequest = request;
    m_pendingParameters = parameters;
    later([this] {
        if (m_pendingRequest == Request::None)
            return;
        if (m_upload != Stage::Running)
            uploadFile();
        if (m_pendingRequest != Request::None && m_recognition != Stage::Running && !onRecognizer(m_isWholeDocument))
            failRequest(std::exchange(m_pendingRequest, Request::None));
    });
    return true;
}

void Service::resumePendingRequest()
{
    const Request request = std::exchange(m_pendingRequest, Request::None);
    const QVariantMap parameters = std::exchange(m_pendingParameters, {});
    const QPointer<Service> self(this);
    if (request != Request::Recommend && request != Request::TokenDownload)
        emit skeletonGenerated();
    if (self && request != Request::None && !send(request, parameters))
        failRequest(request);
}

void Service::failRequest(Request request)
{
    switch (request) {
    case Request::None:
        break;
    case Request::Preview:
        later([this] { emit requestPreviewUrlFinish({}); });
        break;
    case Request::Apply:
        later([this] { emit applyFinish(StatusCode::Failure); });
        break;
    case Request::Recommend:
    case Request::TokenDownload:
        later([this] { emit recommendStatus(RecommendStatu::Failure); });
        break;
    }
}

// --- sending ---

bool Service::send(Request request, const QVariantMap& parameters)
{
    switch (request) {
    case Request::None:
        return false;
    case Request::Preview:
        return sendPreview(parameters);
    case Request::Apply:
        return sendApply(parameters);
    case Request::TokenDownload:
        return sendTokenDownload(parameters);
    case Request::Recommend:
        return sendRecommend();
    }
    return false;
}

bool Service::post(Request request, const QUrl& url, const QVariantMap& headers, const QVariantMap& body)
{
    QNetworkRequest message(url);
    message.setTransferTimeout(SilenceMs);
    for (auto header = headers.begin(); header != headers.end(); ++header)
        message.setRawHeader(header.key().toUtf8(), header->toString().toUtf8());
    const QByteArray text = QJsonDocument(QJsonObject::fromVariantMap(body)).toJson(QJsonDocument::Compact);
    constexpr int whileBytesCome = 0;
    if (request == Request::Apply) {
        m_isApplySent = true;
        m_applyRequest.post(message, text, whileBytesCome);
    } else {
        m_sentRequest = request;
        m_request.post(message, text, whileBytesCome);
    }
    return true;
}

bool Service::sendPreview(const QVariantMap& parameters)
{
    QString slide, key;
    if (!encryptCurrentSlide(slide, key))
        return false;
    const QVariant followsUser = parameters.value("follow_user_layout", currentSlidePageType() == textPage);
    QVariantMap body = parameters;
    body.insert({{"encrypted_aes_key", key},
                 {"encrypted_slide", slide},
                 {"follow_user_layout", followsUser.toBool()},
                 {"position", "single_slide_beautify"},
                 {"slide_match_picture", parameters.value("slide_match_picture", isSlideMatchPictureOn())},
                 {"diagram_match_picture", parameters.value("diagram_match_picture", isDiagramMatchPictureOn())}});
    if (const int background = BEAUTIFYDOCUMENT::backgroundStyleNumber(currentSlide()))
        body.insert("background_index", QVariantList{background});
    const QUrl url = serviceUrl(ovrt::ovcmc::value("PANDOBeautify", "SingleSlidePrivewPath"),
                                {{"position", "PC-SINGLE-SLIDE-BEAUTIFY"}, {"rmsp", rmsp()}});
    return post(Request::Preview, url, clientHeaders(getPluginVersion()), body);
}

UsedTemplates Service::usedTemplates() const
{
    return collectTemplateIds(activePresentation(), currentSlide());
}

bool Service::sendRecommend()
{
    QString slide, key;
    if (!encryptCurrentSlide(slide, key))
        return false;
    const QString pageType = currentSlidePageType();
    const UsedTemplates used = usedTemplates();
    QVariantMap body{{"hdid", KDcInfoCDetail::getHdid()},
                     {"position", m_isWholeDocument ? "AUTOAIQWMHDYMB2198" : "DYMHYLYZYTJ1001"},
                     {"limit", contentSize()},
                     {"filter", QVariantMap{{"slide_type", pageType}}},
                     {"user_slide_info", QVariantMap{{"used_slide_tdxs", toVariants(used.slideIds)},
                                                     {"used_theme_tdxs", toVariants(used.masterIds)},
                                                     {"current_slide_tdx", used.slideId.toUInt()}}},
                     {"mb_apps", QVariantList{3}},
                     {"platform", 8},
                     {"token", key},
                     {"encrypt_data", slide}};

    constexpr int notGiven = -1;
    const bool isText = pageType == textPage;
    QVariantMap package;
    if (const int paid = m_isWholeDocument ? 0 : jsonInt(Feature, "one_key_top_paid_resources", 0))
        package.insert("top_paid_num", paid);
    if (const int fuzzy = isText ? jsonInt(Feature, "one_key_fuzzy_match_num", notGiven) : 0; fuzzy != notGiven)
        package.insert("fuzzy_match_num", fuzzy);
    if (!package.isEmpty())
        body.insert("content_package_params", package);
    if (const int mode = isText ? jsonInt(Feature, "one_key_strategy", notGiven) : 0; mode != notGiven)
        body.insert("match_mode", mode);
    return post(Request::Recommend, serviceUrl("/deliver/meta/v1/rec", {{"rmsp", rmsp()}}),
                clientHeaders(getModuleFileVersion()), body);
}

// What both ways to a design's file say of the slide and of what it is to become.
QVariantMap Service::beautyBusiness(const QVariantMap& parameters, int templateId) const
{
    QString slide, key;
    if (!encryptCurrentSlide(slide, key))
        return {};
    return {{"gen_thumb", false},
            {"gen_file", true},
            {"encrypted_slide", slide},
            {"encrypted_aes_key", key},
            {"template_sid", templateId},
            {"follow_user_layout", m_followsUserLayout},
            {"slide_match_picture", parameters.value("slide_match_picture", isSlideMatchPictureOn()).toBool()},
            {"diagram_match_picture", parameters.value("diagram_match_picture", isDiagramMatchPictureOn()).toBool()},
            {"follow_diag_items", parameters.value("follow_diag_items", true).toBool()},
            {"delete_no_use_layout", parameters.value("delete_no_use_layout", deleteNoUseLayout()).toBool()},
            {"set_user_pic_blank", true}};
}

bool Service::sendApply(const QVariantMap& parameters)
{
    bool isNumber = false;
    const int templateId = parameters.value("template_sid", parameters.value("id")).toInt(&isNumber);
    if (!isNumber)
        return false;
    m_followsUserLayout = parameters.value("follow_user_layout", currentSlidePageType() == textPage).toBool();
    QVariantMap business = beautyBusiness(parameters, templateId);
    if (business.isEmpty())
        return false;
    if (const QString token = parameters.value("file_token").toString(); !token.isEmpty())
        business.insert("file_token", token);
    if (const int background = BEAUTIFYDOCUMENT::backgroundStyleNumber(currentSlide()))
        business.insert("background_index", background);
    QVariantMap body = downloadBody(parameters, templateId);
    body.insert("download_key", newKey());
    body.insert("beauty_business", business);

    const QUrl url = serviceUrl("/download/beautify/v2/single_ppt/3");
    QVariantMap headers = userHeaders(url);
    headers.insert("rmsp", rmsp());
    return post(Request::Apply, url, headers, body);
}

bool Service::sendTokenDownload(const QVariantMap& parameters)
{
    const int templateId = parameters.value("id").toInt();
    const bool isThemed = m_isWholeDocument && m_themeTemplateId != 0;
    m_followsUserLayout = m_isWholeDocument ? !isThemed : currentSlidePageType() == textPage;
    QVariantMap business = beautyBusiness({{"slide_match_picture", parameters.value("slide_match_picture",
                                                                                    isSlideMatchPictureOn())},
                                           {"diagram_match_picture", parameters.value("diagram_match_picture",
                                                                                      isDiagramMatchPictureOn())},
                                           {"follow_diag_items", parameters.value("follow_diag_items", true)}},
                                          templateId);
    if (business.isEmpty())
        return false;
    if (isThemed)
        business.insert("theme_mb_id", m_themeTemplateId);
    QVariantMap body = downloadBody({{"component", "pando_null_round"}}, templateId);
    body.insert("download_key", parameters.value("download_key", newKey()).toString());
    body.insert("timestamp", QDateTime::currentSecsSinceEpoch());
    body.insert("beauty_business", business);
    const QByteArray token = aes256EcbEncryptBase64WithBuiltInKey(
        QJsonDocument(QJsonObject::fromVariantMap(body)).toJson(QJsonDocument::Compact));
    if (token.isEmpty())
        return false;
    body.insert("token", QString::fromLatin1(token));

    const QUrl url = serviceUrl("/download/pre/v2/token/beauty/single_ppt", {{"rmsp", rmsp()}});
    QVariantMap headers = userHeaders(url);
    headers.insert("caller", "pc_windows");
    return post(Request::TokenDownload, url, headers, body);
}

// --- answers ---

void Service::onAnswer(Request request, int error, const QByteArray& body)
{
    const QJsonObject answer = error == 0 ? JsonHelper::convertByteArrayToQJson(body) : QJsonObject();
    logSingleSlideInfo(QStringLiteral("request: %1, error: %2, size: %3").arg(int(request)).arg(error).arg(body.size()),
                       QStringLiteral("KxPandoBeautifySingleSlideService::onAnswer"));
    switch (request) {
    case Request::None:
        break;
    case Request::Preview:
        emit requestPreviewUrlFinish(answer.toVariantMap());
        break;
    case Request::Recommend:
        onParseRecommendData(error, answer);
        break;
    case Request::Apply:
        onParseApplyData(answer["data"].toObject());
        break;
    case Request::TokenDownload:
        onParseTokenDownload(answer["data"].toObject());
        break;
    }
}

void Service::onParseRecommendData(int error, const QJsonObject& answer)
{
    const QJsonObject data = answer["data"].toObject();
    const QJsonArray items = data["items"].toArray();
    if (error != 0 || data.isEmpty() || items.isEmpty()) {
        logFailure("ParseRecommendData", slideIndex(),
                   error != 0         ? "error"
                   : answer.isEmpty() ? "recommendData is empty."
                   : data.isEmpty()   ? "recommendData.data is empty."
                                      : "recommendData.item is empty.");
        emit recommendStatus(error != 0      ? RecommendStatu::NetworkError
                             : data.isEmpty() ? RecommendStatu::Failure
                                              : RecommendStatu::NoDesigns);
        return;
    }
    m_recommendation.items = items;
    m_recommendation.mkKey = data["transmitted_data"]["mk_key"].toString();
    chooseInTurn(
        [this] { emit recommendStatus(downloadCandidate() ? RecommendStatu::Chosen : RecommendStatu::Failure); });
}

void Service::onParseApplyData(const QJsonObject& data)
{
    const QString url = data["file_url"].toString();
    if (!url.isEmpty())
        applyFile(url, data["rely_file_list"].toArray().toVariantList(), m_followsUserLayout);
    else
        emit applyFinish(data["third_err_code"].toVariant().toString() == unfitDesign ? StatusCode::NoDesignFits
                                                                                      : StatusCode::Failure);
}

void Service::onParseTokenDownload(const QJsonObject& data)
{
    const QString url = data["file_url"].toString();
    if (QUrl(url).isValid() && !url.isEmpty())
        return applyFile(url, data["rely_file_list"].toArray().toVariantList(), m_followsUserLayout);
    logFailure("ParseTokenDownload", slideIndex(),
               url.isEmpty() ? "jsonObj.data not contains file_url." : "jsonObj.data file_url is invalid.");
    emit recommendStatus(RecommendStatu::Failure);
}

// --- the recommended designs, one after the other ---

QJsonObject Service::currentRecommendItem() const
{
    return m_recommendation.items.at(m_recommendation.cursor - 1).toObject();
}

QVariantMap Service::nextCandidate()
{
    const auto next = [this] {
        if (m_recommendation.cursor >= m_recommendation.items.size())
            m_recommendation.cursor = 0;
        return m_recommendation.items.at(m_recommendation.cursor++).toObject().toVariantMap();
    };
    QVariantMap candidate = next();
    _Slide* slide = currentSlide();
    if (!slide)
        return candidate;
    // Not the template that the slide has. One that has none begins with the second design.
    if (candidate["name"].toString().contains(slide->tags().value(TagKey::templateIndex)))
        candidate = next();
    if (m_isWholeDocument) {
        if (skipCandidate(candidate))
            candidate = next();
        adjustCandidate(candidate);
    }
    return candidate;
}

bool Service::downloadCandidate()
{
    QVariantMap candidate = nextCandidate();
    if (!candidate.contains("id"))
        return false;
    candidate.insert("component", "pando_null_round");
    candidate.insert("download_key", newKey());
    m_downloadInfo = candidate;
    m_downloadInfo.insert("mk_key", m_recommendation.mkKey);
    return m_isWholeDocument ? requestTokenDownload(candidate) : requestApply(candidate);
}
