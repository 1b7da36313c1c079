/*
 * Serves sessions in which a client either calls a function by its code or sends a message in
 * plain words. Every completion first needs an id that is still in the bounded list of open
 * sessions. A request marked as an intention is then matched against word rules, and the client
 * gets back the code and parameters of what it should do itself. Other requests run a function
 * from a table here, whose text becomes the content of the reply.
 */
#include "service/endpoints/assistant/assistant.h"

#include "service/endpoints/assistant/intentions.h"
#include "service/http/answers.h"
#include "service/insight/findings.h"
#include "service/reading/texts/facts.h"

#include <QDateTime>
#include <QJsonArray>
#include <QUuid>

namespace
{

const QString base = "/zavuri/v5/ai/";
constexpr int mostSessions = 1000;

// The first two double as HTTP statuses; the third goes only into the body, and travels with
// status 400.
constexpr int badRequest = 400, noSession = 404, nothingToSay = 50010; // what clients are told

HttpReply refusal(int code, const QString& message)
{
    return jsonReply({{"error_code", code}, {"error_message", message}}, code == noSession ? noSession : badRequest);
}

HttpReply answer(const QString& content, const QJsonObject& call)
{
    const QJsonObject message{{"role", "assistant"}, {"content_type", "text"}, {"content", content}};
    return jsonReply({{"msg_body", QJsonObject{{"message", message}}}, {"biz_body", call}});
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

// What the figures of a table show, a line for each finding. Empty where they show too little.
QString analyse(const QJsonObject& parameters)
{
    QStringList lines;
    // Title and text are filled in together by one arg call. Two calls in a row would let a "%2"
    // inside a title be taken for the second place.
    for (const Finding& finding : findingsIn(parameters["describle"].toString(), parameters["sheet_name"].toString()))
        lines.append(QStringLiteral("【%1】%2").arg(finding.title, finding.text));
    return lines.join('\n');
}

using Function = QString (*)(const QJsonObject& parameters);
// Functions report by their text alone: an empty one means that they have nothing to say, and
// complete turns it into a refusal.
const QMap<QString, Function>& functions()
{
    static const QMap<QString, Function> all{{"pando_slide_beautify_identify", identify},
                                             {"vas_form_analysis_prompt", analyse}};
    return all;
}

// The client carries out what the user means.
HttpReply understand(const QJsonObject& request)
{
    // Steps that are absent from the JSON give an undefined value and at last an empty text, so an
    // incomplete request ends in the help text below. A language such as "zh-CN" counts as
    // Chinese, and a missing one as English.
    const QString message = request["msg_body"]["message"]["content"].toString();
    const bool inChinese = request["biz_body"]["function_parameters"]["language"].toString().startsWith("zh");
    const Intention intention = intentionOf(message, inChinese);
    // Content and call exclude each other: either the client shows a text and has nothing to carry
    // out, or the content is empty and the call counts. "Make it blue" gives function_code "4"
    // with the colour "blue".
    if (intention.function == 0)
        return answer(whatCanBeAsked(inChinese), {});
    return answer(
        {}, {{"function_code", QString::number(intention.function)}, {"function_parameters", intention.parameters}});
}

} // namespace

void Assistant::addRoutes(Routes& routes)
{
    routes.on("POST", base + "sessions", [this](const HttpRequest&) { return open(); });
    routes.on("POST", base + "completions", [this](const HttpRequest& request) { return complete(request.json()); });
    routes.below("POST", base + "sessions/", [this](const HttpRequest& request) { return close(request.path); });
}

HttpReply Assistant::open()
{
    const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    m_sessions.append(id);
    if (m_sessions.size() > mostSessions)
        m_sessions.removeFirst();
    const QString end = QDateTime::currentDateTimeUtc().addDays(1).toString(Qt::ISODate);
    return jsonReply({{"chat_sess_id", id}, {"sess_info", QJsonObject{{"expire_at", end}}}});
}

HttpReply Assistant::complete(const QJsonObject& request) const
{
    if (!m_sessions.contains(request["chat_sess_id"].toString()))
        return refusal(noSession, "chat_sess_id: no such session");
    // This comes before the lookup of the function, since here the code is what the client wants
    // to learn and not what it sends.
    if (request["intention"].toBool())
        return understand(request);
    const QJsonObject call = request["biz_body"].toObject();
    const QString code = call["function_code"].toString();
    const Function function = functions().value(code);
    if (!function)
        return refusal(badRequest, "function_code: unknown");
    const QString content = function(call["function_parameters"].toObject());
    // Only an analysis can end here: identify returns at least the JSON around an empty list, even
    // where it found no facts.
    if (content.isEmpty())
        return refusal(nothingToSay, "function_parameters: there is nothing to say about them");
    return answer(content, {{"function_code", code}});
}

HttpReply Assistant::close(const QString& path)
{
    // The id stands before the last part of the path. removeOne tells whether it was there, so
    // closing a session twice is refused the second time.
    const QString id = path.section('/', -2, -2);
    return path.endsWith("/close") && m_sessions.removeOne(id) ? jsonReply({}) : refusal(noSession, "no such session");
}
