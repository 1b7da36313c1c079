#include "service/endpoints/deck/survey.h"

#include "service/http/answers.h"
#include "service/store/owner.h"
#include "service/store/recordstore.h"

#include <algorithm>

namespace
{

constexpr int secondsBetween = 7 * 24 * 60 * 60;
constexpr int highestScore = 5;
constexpr int longestMessage = 800;
constexpr int longestContact = 50;

enum Source { AfterFinishing = 1, AfterQuitting = 2 };

QString faultOf(const QJsonObject& answer)
{
    const QJsonValue score = answer["score"];
    if (score.toDouble() != score.toInt() || score.toInt() < 1 || score.toInt() > highestScore)
        return "score: 1 to 5";
    if (answer["source"].toInt() != AfterFinishing && answer["source"].toInt() != AfterQuitting)
        return "source: 1 or 2";
    if (answer["msg"].toString().size() > longestMessage || answer["contact"].toString().size() > longestContact)
        return "msg, contact: too long";
    return {};
}

} // namespace

void addSurveyRoutes(Routes& routes, const QString& dataFolder)
{
    const auto storeOf = [folder = dataFolder + "/survey/"](const HttpRequest& request) {
        return RecordStore(folder + ownerOf(request) + ".json");
    };
    const QString path = "/proxy/orvik/api/easy/pandov3/multi/";

    routes.on("GET", "/easy/pandov3/fetch/config", [](const HttpRequest&) {
        return resultReply(QJsonObject{{"feedback", QJsonObject{{"switch", true}, {"AskCircle", secondsBetween}}}});
    });
    routes.on("POST", path + "distribute/limit", [storeOf](const HttpRequest& request) {
        const QList<QJsonObject> answers = storeOf(request).newestFirst().value_or(QList<QJsonObject>());
        const auto hasAnswered = [&](Source source) {
            return std::ranges::any_of(answers, [source](auto& answer) { return answer["source"].toInt() == source; });
        };
        return resultReply(
            QJsonObject{{"finish_exceed", hasAnswered(AfterFinishing)}, {"quit_exceed", hasAnswered(AfterQuitting)}});
    });
    routes.on("POST", path + "feedback/add", [storeOf](const HttpRequest& request) {
        const QJsonObject body = request.json();
        if (const QString fault = faultOf(body); !fault.isEmpty())
            return resultFailure(fault);
        QJsonObject answer;
        for (const char* key : {"score", "msg", "contact", "source", "fileId", "beaFileId", "useFunc"})
            answer.insert(key, body[QLatin1String(key)]);
        return storeOf(request).add(answer) ? resultReply(QJsonObject()) : resultFailure("the answer can't be kept");
    });
}
