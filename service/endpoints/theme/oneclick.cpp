#include "service/endpoints/theme/oneclick.h"

#include "service/http/answers.h"
#include "service/secrets/tokens.h"
#include "service/store/designs.h"
#include "service/store/themes.h"

#include <QSet>

#include <algorithm>

namespace
{

constexpr int Success = 1000000;
constexpr int Failure = 4999999;
constexpr int WholeThemeFile = 113;
constexpr int FreeOfCharge = 1;

// These services tell their code three times.
HttpReply tripleReply(int code, const QString& message, const QJsonValue& data = QJsonObject())
{
    return jsonReply({{"code", code},
                      {"errCode", code},
                      {"error_code", code},
                      {"result", code == Success ? "ok" : "fail"},
                      {"msg", message},
                      {"data", data}});
}

// The catalogue is walked on from the last theme that the user has had, so that clicking on shows all of them.
const DeckTheme* recommend(const Themes& themes, const QString& style, const QString& color, const QSet<int>& used)
{
    std::vector<const DeckTheme*> unused;
    for (const DeckTheme& theme : themes.all())
        if (!used.contains(theme.id))
            unused.push_back(&theme);
    const auto prefer = [&unused](const auto& suits) {
        std::ranges::stable_partition(unused, [&suits](const DeckTheme* theme) { return suits(*theme); });
    };
    if (used.isEmpty())
        prefer([&color](const DeckTheme& theme) { return theme.colorTag == color; });
    else
        prefer([last = std::ranges::max(used)](const DeckTheme& theme) { return theme.id > last; });
    prefer([&style](const DeckTheme& theme) { return theme.styles.contains(style); });
    return unused.empty() ? nullptr : unused.front();
}

HttpReply recommendation(const HttpRequest& request, const Themes& themes)
{
    const QJsonObject body = request.json();
    if (!body["tdx"].isArray() || !body["style_tags"].isArray())
        return tripleReply(Failure, "tdx, style_tags: lists are needed");
    QSet<int> used;
    for (const QJsonValue tdx : body["tdx"].toArray())
        used.insert(tdx.toInt());
    const DeckTheme* theme =
        recommend(themes, body["style_tags"][0].toString(), body["color_tags"][0].toString(), used);
    if (!theme)
        return tripleReply(Failure, "no record");

    QJsonArray pictures;
    for (const QString& picture : theme->pictures)
        pictures.append(Designs::address(request, picture));
    QJsonObject entry{{"id", theme->id},
                      {"tdx", theme->id},
                      {"name", theme->name},
                      {"theme_view_urls", pictures},
                      {"file_type", WholeThemeFile},
                      {"moban_type", FreeOfCharge}};
    for (const char* key : {"thumb_big_url", "thumb_medium_url", "thumb_small_url"})
        entry.insert(key, pictures.at(0).toString());
    return tripleReply(Success, "success", QJsonArray{entry});
}

HttpReply themeRecord(const HttpRequest& request, const Themes& themes)
{
    const QJsonValue id = request.json().value("ids")[0]["id"];
    if (id.isUndefined())
        return tripleReply(Failure, "ids: a theme is needed");
    const DeckTheme* theme = themes.byId(id.toVariant().toInt());
    return theme ? tripleReply(Success, "success", themes.record(request, *theme))
                 : tripleReply(UnknownResource, "no record");
}

QJsonObject themeFiles(const HttpRequest& request, const Themes& themes, const DeckTheme& theme)
{
    if (request.json().value("slide_type") == "contents")
        return {{"lists", Themes::contentsFiles(request, theme)}};
    return themes.record(request, theme);
}

} // namespace

void addOneClickRoutes(Routes& routes, const Keys& keys, const Themes& themes)
{
    routes.on("POST", "/proxy/newpando/api/theme_mb/v1/rec",
              [&themes](auto& request) { return recommendation(request, themes); });
    routes.on("POST", "/download/v1/theme_mb", [&themes](auto& request) { return themeRecord(request, themes); });

    routes.on("POST", "/download/pre/v2/token/theme_mb_zt", [&](const HttpRequest& request) {
        if (!hasRightToken(request, keys))
            return tokenFailure(request, WrongToken, "token: not that of this request");
        const DeckTheme* theme = themes.byId(request.json().value("id").toVariant().toInt());
        return theme ? tokenReply(request, themeFiles(request, themes, *theme))
                     : tokenFailure(request, UnknownResource, "no record");
    });
}
