#include "zenpando/diagram/run/texttodiagramrequests.h"

#include "host/net/kpomranetwork.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/diagram/apply/zentexttosmartartdataservice.h"
#include "zenpando/online/requests/ai_payload.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QJsonArray>
#include <QJsonDocument>
#include <QNetworkInterface>
#include <QRandomGenerator>
#include <QUrl>
#include <QUuid>

#include <algorithm>

namespace
{

constexpr int patience = 5000; // ms

QString newId()
{
    return QUuid::createUuid().toString(QUuid::Id128);
}

QByteArray compact(const QJsonObject& object)
{
    return QJsonDocument(object).toJson(QJsonDocument::Compact);
}

QString buildRequestUrl(const QString& path)
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), path) + QStringLiteral("?rmsp=") +
           KPomraUtils::makeRmspValue(QStringLiteral("smartgraphic"));
}

QVariantMap buildRequestOptions(const QString& url, const QVariantMap& extraHeaders, const QByteArray& body)
{
    QVariantMap headers{
        {"X-Client-Type", "pcpando"},
        {"X-Client-Entrance", "texttodiagram"},
        {"X-Client-Version", KDcInfoCDetail::getVersion()},
        {"X-Client-Plugin-Version", getPluginVersion()},
        {"X-Pomra-Version", "3.0"},
        {"Content-Type", "application/json"},
    };
    applyPomraLoginState(headers, QUrl(url));
    for (auto header = extraHeaders.begin(); header != extraHeaders.end(); ++header)
        headers.insert(header.key(), header.value());
    return {{"header", headers}, {"data", body}, {"bRawData", true}};
}

template<class T>
KPomraNetWork::Failure rejecting(const Promise<T>& promise, Outcome code)
{
    return [promise, code](const ovpomraresnetwork::DownloadFailInfo& reason) {
        promise.reject({code, downloadFailInfoToString(reason)});
    };
}

QString codeOf(const QJsonObject& reply)
{
    return QStringLiteral("code %1").arg(reply["code"].toInt());
}

bool isRefused(const QJsonObject& reply)
{
    return reply.contains("code") && reply["code"].toInt() != 0;
}

// --- the assistant's lines ---

Outcome outcomeOfLine(int code)
{
    switch (code) {
    case 10605:
        return ServiceBusy;
    case 10608:
        return TextRejected;
    case 10609:
        return AssistantFailed;
    case 10610:
        return TextNotParsed;
    default:
        return RefineFailed;
    }
}

void parseRecognizeStream(const QStringList& lines, const Promise<QJsonObject>& promise)
{
    for (const QString& line : lines) {
        const QJsonDocument document = QJsonDocument::fromJson(line.toUtf8());
        if (!document.isObject())
            return promise.reject({NetworkFailed, QStringLiteral("parse json error")});
        const QJsonObject message = document.object();
        if (const int code = message["code"].toInt(-1); code != 0)
            return promise.reject({outcomeOfLine(code), QStringLiteral("code %1").arg(code)});
        if (!message.contains("type"))
            return promise.reject({NetworkFailed, QStringLiteral("rec msg error")});
        if (message["type"].toString() == QLatin1String("recognize_diagram_finish"))
            promise.resolve(message);
    }
}

Future<EncryptedData> parseRefineReply(const QJsonObject& message)
{
    const QJsonObject data = message["data"].toObject();
    const EncryptedData refined{data["diagram_item_cnt"].toInt(), data["encrypted_diagram"].toString(),
                                data["encrypted_aes_key"].toString()};
    if (refined.encryptedDiagram.isEmpty() || refined.encryptedAesKey.isEmpty())
        return Future<EncryptedData>::rejected({RefineFailed, QStringLiteral("no diagram")});
    return Future<EncryptedData>::resolved(refined);
}

// --- the others' answers ---

Future<QVector<TemplateInfo>> parseMatchReply(const QJsonObject& reply, const EncryptedData& content)
{
    using Templates = QVector<TemplateInfo>;
    if (isRefused(reply))
        return Future<Templates>::rejected({FetchFailed, codeOf(reply)});
    Templates templates;
    for (const QJsonValue item : reply["data"]["items"].toArray()) {
        TemplateInfo one;
        one.id = item["id"].toInt();
        one.rid = item["rid"].toInt();
        one.resourceKeyId = item["resource_key"].toInt();
        one.name = item["name"].toString();
        one.content = content;
        templates.append(one);
    }
    if (templates.isEmpty())
        return Future<Templates>::rejected({NothingMatches, QStringLiteral("no items")});
    return Future<Templates>::resolved(templates);
}

Future<TemplateInfo> parseDownloadTokenReply(const QJsonObject& reply, TemplateInfo chosen)
{
    if (isRefused(reply))
        return Future<TemplateInfo>::rejected({FetchFailed, codeOf(reply)});
    const QString voucher = reply["data"]["dl_voucher"].toString();
    chosen.downloadUrl = QJsonDocument::fromJson(voucher.toUtf8())["url"].toString();
    if (chosen.downloadUrl.isEmpty())
        return Future<TemplateInfo>::rejected({FetchFailed, QStringLiteral("no address")});
    return Future<TemplateInfo>::resolved(chosen);
}

} // namespace

TextToDiagramRequests::~TextToDiagramRequests()
{
    if (KPomraNetWork* network = getPomraNetWork())
        for (const int handle : qAsConst(m_handles))
            network->cancel(handle);
}

Future<QJsonObject> TextToDiagramRequests::post(const QString& path, const QJsonObject& body,
                                                const QVariantMap& headers, int ms, Outcome failure)
{
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return Future<QJsonObject>::rejected({FutureError::Terminated, {}});
    const Promise<QJsonObject> promise;
    const QString url = buildRequestUrl(path);
    const auto parseJsonReply = [promise, failure](const QByteArray& reply) {
        QJsonParseError problem;
        const QJsonDocument document = QJsonDocument::fromJson(reply, &problem);
        if (problem.error != QJsonParseError::NoError)
            promise.reject({failure, problem.errorString()});
        else
            promise.resolve(document.object());
    };
    m_handles.append(network->post(url, buildRequestOptions(url, headers, compact(body)), KPomraNetWork::Post,
                                   getModuleBaseName(), getModuleFileVersion(), parseJsonReply,
                                   rejecting(promise, failure), ms));
    return promise.future();
}

Future<EncryptedData> TextToDiagramRequests::requestLlmRecognize(QJsonObject texts, const ReportInfo& report)
{
    int length = 0;
    for (const QJsonValue text : texts["text_list"].toArray())
        length += text["content"].toString().size();
    texts["data_version"] = 1;
    QString encryptedText;
    QString encryptedKey;
    KPomraNetWork* network = getPomraNetWork();
    if (!network || !encryptAiRequestPayload(texts, encryptedText, encryptedKey))
        return Future<EncryptedData>::rejected({RefineFailed, QStringLiteral("encrypt failed")});

    QElapsedTimer timer;
    timer.start();
    postReportEvent("ai_createrequest", report, {{"ai_request_content", QStringLiteral("%1 letters").arg(length)}});
    const bool isFast = textToDiagramModel() == QLatin1String("minimax");
    const QJsonObject body{
        {"rmsp", KPomraUtils::makeRmspValue(QStringLiteral("smartgraphic"))},
        {"encrypted_text", encryptedText},
        {"encrypted_aes_key", encryptedKey},
        {"product_name", textToDiagramProduct},
        {"intention_code", textToDiagramIntention},
        {"sec_text", QJsonObject{{"from", "AI_QUARX_TOSMARTART"}, {"scene", "pc_ppt_win"}}},
        {"function_code", isFast ? "recognize_diagram" : "recognize_diagram_deepseek"},
    };
    const QString url = buildRequestUrl(QStringLiteral("/beautify/structppt/s/pomra/generate/diagram/recognize/v2"));
    const Promise<QJsonObject> promise;
    m_handles.append(network->stream(
        url, buildRequestOptions(url, {{"X-Request-ID", report.value("request_id")}}, compact(body)),
        KPomraNetWork::Post, getModuleBaseName(), getModuleFileVersion(),
        [promise](const QStringList& lines) { parseRecognizeStream(lines, promise); },
        [promise](const QByteArray&) {
            promise.reject({NetworkFailed, QStringLiteral("no finishing line")});
        },
        rejecting(promise, NetworkFailed), isFast ? 20000 : 60000));
    return promise.future()
        .then(this, parseRefineReply)
        .finally(this, [report, timer](const Settled<EncryptedData>& result) {
            ReportInfo fields{{"duration", QString::number(timer.elapsed())},
                              {"result", result.isOk() ? "success" : "fail"}};
            if (!result.isOk())
                fields.insert("fail_reason", QString::number(qint32(result.error().code)));
            postReportEvent("ai_requestresult", report, fields);
            return result.isOk() ? Future<EncryptedData>::resolved(result.value())
                                 : Future<EncryptedData>::rejected(result.error());
        });
}

Future<QVector<TemplateInfo>> TextToDiagramRequests::requestMatch(const EncryptedData& content,
                                                                  const DiagramPlace& place)
{
    QJsonObject body = placeMembers(place);
    body["hdid"] = KDcInfoCDetail::getHdid();
    body["position"] = "WBZTS1001";
    body["limit"] = maxMatchCount();
    body["content_size"] = maxMatchCount();
    body["mb_app"] = QJsonArray{"3"};
    body["platform"] = 8;
    body["token"] = content.encryptedAesKey;
    body["encrypt_data"] = content.encryptedDiagram;
    return post(QStringLiteral("/deliver/meta/v1/rec"), body, {}, patience, FetchFailed)
        .then(this, [content](const QJsonObject& reply) { return parseMatchReply(reply, content); });
}

Future<TemplateInfo> TextToDiagramRequests::requestDownloadToken(const TemplateInfo& chosen, const DiagramPlace& place)
{
    TemplateInfo asked = chosen;
    asked.downloadKey = newId();
    QJsonObject business{{"gen_file", true}, {"gen_thumb", false}, {"diagram_id", asked.id}};
    if (asked.content.encryptedDiagram.isEmpty()) {
        business["item_count"] = asked.content.itemCount;
    } else {
        business["encrypted_aes_key"] = asked.content.encryptedAesKey;
        business["encrypted_diagram"] = asked.content.encryptedDiagram;
    }
    QJsonObject body = placeMembers(place);
    body["resources"] =
        QJsonArray{QJsonObject{{"id", asked.id}, {"rid", asked.rid}, {"resource_key_id", asked.resourceKeyId}}};
    body["download_key"] = asked.downloadKey;
    body["timestamp"] = QDateTime::currentSecsSinceEpoch();
    body["device_id"] = ovolite::deviceID();
    body["ai_request_params"] =
        QJsonObject{{"product_name", textToDiagramProduct}, {"intention_code", textToDiagramIntention}};
    body["beauty_business"] = business;

    const QByteArray token = aes256EcbEncryptBase64WithBuiltInKey(compact(body));
    if (token.isEmpty())
        return Future<TemplateInfo>::rejected({FetchFailed, QStringLiteral("no key")});
    const QVariantMap headers{
        {"caller", "pc_windows"}, {"token", QString::fromLatin1(token)}, {"quarx-pomra-request-id", newId()}};
    return post(QStringLiteral("/download/pre/v2/token/beauty/diagram_slide"), body, headers, patience, FetchFailed)
        .then(this, [asked](const QJsonObject& reply) { return parseDownloadTokenReply(reply, asked); });
}

Future<QByteArray> TextToDiagramRequests::download(const QString& url)
{
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return Future<QByteArray>::rejected({FutureError::Terminated, {}});
    const Promise<QByteArray> promise;
    m_handles.append(network->request(
        url, {}, KPomraNetWork::Get, getModuleBaseName(), getModuleFileVersion(),
        [promise](const QByteArray& file) { promise.resolve(file); }, rejecting(promise, FetchFailed), patience));
    return promise.future();
}

QJsonObject placeMembers(const DiagramPlace& place)
{
    return {{"area", QJsonObject{{"left", place.area.left()},
                                 {"top", place.area.top()},
                                 {"width", place.area.width()},
                                 {"height", place.area.height()}}},
            {"slideSize", QJsonObject{{"width", place.slideSize.width()}, {"height", place.slideSize.height()}}}};
}

QString makeRequestId()
{
    const QString now = QString::number(QDateTime::currentMSecsSinceEpoch());
    const QList<QHostAddress> addresses = QNetworkInterface::allAddresses();
    const auto own = std::find_if(addresses.begin(), addresses.end(), [](const QHostAddress& address) {
        return address.protocol() == QAbstractSocket::IPv4Protocol && !address.isLoopback();
    });
    if (own != addresses.end()) {
        const quint32 address = own->toIPv4Address();
        return QStringLiteral("%1_%2.%3_%4")
            .arg(now)
            .arg(address >> 8 & 0xFF)
            .arg(address & 0xFF)
            .arg(newId().left(12));
    }
    auto* random = QRandomGenerator::global();
    return QStringLiteral("%1_%2_%3")
        .arg(now)
        .arg(random->bounded(1000000), 6, 10, QLatin1Char('0'))
        .arg(random->bounded(100), 2, 10, QLatin1Char('0'));
}
