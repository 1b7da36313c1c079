/*
 * Lets a client open a session, call named functions in it and close it, over three POST routes.
 * Opening puts a fresh id into a bounded list, and both other routes look the id up there, so a
 * client has to open a session first. A completion finds its function by the code in biz_body,
 * hands it the parameters, and wraps the text that comes back as a message of the assistant.
 */
#include "service/endpoints/assistant.h"

#include "service/http/answers.h"
#include "service/reading/facts.h"

#include <QDateTime>
#include <QJsonArray>
#include <QUuid>

namespace
{

const QString base = "/zavuri/v5/ai/";
constexpr int mostSessions = 1000;

HttpReply refusal(int status, const QString& message)
{
    return jsonReply({{"error_code", status}, {"error_message", message}}, status);
}

QJsonArray results(const QStringList& texts)
{
    QJsonArray list;
    for (const QString& text : texts)
        list.append(QJsonObject{{"result", text}});
    return list;
}

// Years, companies, telephone numbers and mail addresses, by the texts that have some.
QString identify(const QJsonObject& parameters)
{
    // The input is a string that holds JSON of its own, so it is parsed a second time. Where that
    // fails, the list is empty and the result is an object with empty contents, not an error.
    const QJsonArray asked = QJsonDocument::fromJson(parameters["input"].toString().toUtf8())["contents"].toArray();
    QJsonArray contents;
    for (const QJsonValue entry : asked) {
        const QJsonObject item = entry["guid"].toObject();
        const Facts facts = factsIn(item["text"].toString());
        if (facts.isEmpty())
            continue;
        const QJsonObject contacts{{"telephone_numbers", results(facts.telephoneNumbers)},
                                   {"mails", results(facts.mails)}};
        contents.append(QJsonObject{{"results", QJsonObject{{"guid", QJsonObject{{"guid", item["guid"]}}},
                                                            {"years", results(facts.years)},
                                                            {"companys", results(facts.companies)},
                                                            {"contacts", contacts}}}});
    }
    return QString::fromUtf8(QJsonDocument(QJsonObject{{"contents", contents}}).toJson(QJsonDocument::Compact));
}

using Function = QString (*)(const QJsonObject& parameters);
const QMap<QString, Function>& functions()
{
    static const QMap<QString, Function> all{{"pando_slide_beautify_identify", identify}};
    return all;
}

} // namespace

void Assistant::addRoutes(Routes& routes)
{
    // The handlers keep a pointer to this object, so it has to live as long as the routes can be
    // called.
    routes.on("POST", base + "sessions", [this](const HttpRequest&) { return open(); });
    routes.on("POST", base + "completions", [this](const HttpRequest& request) { return complete(request.json()); });
    routes.below("POST", base + "sessions/", [this](const HttpRequest& request) { return close(request.path); });
}

HttpReply Assistant::open()
{
    const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    m_sessions.append(id);
    // Opening session 1001 drops the oldest id, and completions with that id are refused with 404
    // from then on.
    if (m_sessions.size() > mostSessions)
        m_sessions.removeFirst();
    const QString end = QDateTime::currentDateTimeUtc().addDays(1).toString(Qt::ISODate);
    return jsonReply({{"chat_sess_id", id}, {"sess_info", QJsonObject{{"expire_at", end}}}});
}

HttpReply Assistant::complete(const QJsonObject& request) const
{
    if (!m_sessions.contains(request["chat_sess_id"].toString()))
        return refusal(404, "chat_sess_id: no such session");
    const QJsonObject call = request["biz_body"].toObject();
    const QString code = call["function_code"].toString();
    // A code that isn't in the map gives a null pointer, which has to be tested before the call.
    const Function function = functions().value(code);
    if (!function)
        return refusal(400, "function_code: unknown");
    const QString content = function(call["function_parameters"].toObject());
    const QJsonObject message{{"role", "assistant"}, {"content_type", "text"}, {"content", content}};
    return jsonReply(
        {{"msg_body", QJsonObject{{"message", message}}}, {"biz_body", QJsonObject{{"function_code", code}}}});
}

HttpReply Assistant::close(const QString& path)
{
    // In ".../sessions/abc/close" the second part from the end is "abc". The ending is tested
    // first, so another path below sessions removes nothing.
    const QString id = path.section('/', -2, -2);
    return path.endsWith("/close") && m_sessions.removeOne(id) ? jsonReply({}) : refusal(404, "no such session");
}
