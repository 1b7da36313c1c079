#include "service/endpoints/theme/colorschemes.h"

#include "service/http/answers.h"
#include "service/schemes/colorcatalogue.h"
#include "service/schemes/schemerule.h"
#include "service/store/owner.h"
#include "service/store/recordstore.h"

#include <QJsonArray>

#include <algorithm>

namespace
{

constexpr int rememberedSchemes = 12;

// With or without "#".
QColor colorOf(const QJsonValue& value)
{
    const QString name = value.toString();
    return QColor(name.startsWith('#') ? name : '#' + name);
}

bool hasWantedTag(const QStringList& tags, const QJsonValue& wanted)
{
    const QJsonArray names = wanted.toArray();
    return names.isEmpty() ||
           std::ranges::any_of(names, [&tags](const QJsonValue& name) { return tags.contains(name.toString()); });
}

HttpReply listFor(const HttpRequest& request, const ColorCatalogue& catalogue)
{
    const QJsonObject body = request.json();
    QStringList colors;
    for (const QJsonValue color : body["colors"].toArray())
        colors.append(colorOf(color).name().mid(1).toUpper());
    QJsonArray records;
    for (const ColorScheme* scheme :
         catalogue.forDeck(colors, body["preview_id"].toVariant().toInt(), colorOf(body["main_color"])))
        if (hasWantedTag(scheme->colorTags, body["color_tags"]) && hasWantedTag(scheme->styleTags, body["style_tags"]))
            records.append(scheme->record());
    return resultReply(QJsonObject{{"records", records}});
}

HttpReply generated(const HttpRequest& request)
{
    QVector<QColor> colors;
    for (const QJsonValue color : request.json()["colors"].toArray())
        colors.append(colorOf(color));
    if (colors.isEmpty() || colors.size() > LargestChoice || !std::ranges::all_of(colors, &QColor::isValid))
        return resultFailure("colors: one to three colours are needed");

    const struct {
        Harmony harmony;
        Mood mood;
        const char* name;
        const char* chineseName;
    } kinds[] = {{Harmony::Neighbours, Mood::Bright, "Related", "邻近色"},
                 {Harmony::Complement, Mood::Bright, "Contrasting", "对比色"},
                 {Harmony::OneHue, Mood::Soft, "One color", "单色"},
                 {Harmony::Triad, Mood::Bright, "Colorful", "多彩"},
                 {Harmony::Neighbours, Mood::Soft, "Related, soft", "邻近色·柔和"},
                 {Harmony::Complement, Mood::Deep, "Contrasting, deep", "对比色·深邃"},
                 {Harmony::OneHue, Mood::Deep, "One color, deep", "单色·深邃"},
                 {Harmony::Triad, Mood::Soft, "Colorful, soft", "多彩·柔和"}};
    QJsonArray records;
    for (const auto& kind : kinds) {
        ColorScheme scheme{0, kind.name, QString::fromUtf8(kind.chineseName),
                           makeScheme(colors, kind.harmony, kind.mood)};
        scheme.colorTags = QStringList{colorTagOf(scheme.colors)};
        scheme.styleTags = styleTagsOf(scheme.colors);
        records.append(scheme.record());
    }
    return resultReply(QJsonObject{{"records", records}});
}

HttpReply remember(const RecordStore& store, const ColorCatalogue& catalogue, int id)
{
    const std::optional<QList<QJsonObject>> records = store.newestFirst();
    if (!catalogue.byId(id) || !records)
        return codeFailure("moban_id: no such scheme, or it can't be kept");
    QList<int> outdated;
    int kept = 1; // with the new one
    for (const QJsonObject& record : *records)
        if (record["moban_id"].toInt() == id || ++kept > rememberedSchemes)
            outdated.append(record["id"].toInt());
    if (!store.add({{"moban_id", id}}) || (!outdated.isEmpty() && !store.remove(outdated)))
        return codeFailure("the scheme can't be kept");
    return codeReply(QJsonObject());
}

HttpReply lastUsed(const RecordStore& store, const ColorCatalogue& catalogue)
{
    QJsonArray schemes;
    for (const QJsonObject& record : store.newestFirst().value_or(QList<QJsonObject>()))
        if (const ColorScheme* scheme = catalogue.byId(record["moban_id"].toInt()))
            schemes.append(scheme->record());
    return codeReply(QJsonObject{{"records", schemes}});
}

} // namespace

void addColorSchemeRoutes(Routes& routes, const QString& dataFolder, const ColorCatalogue& catalogue)
{
    routes.on("POST", "/proxy/smart-color/api/search/v1/list",
              [&catalogue](const HttpRequest& request) { return listFor(request, catalogue); });
    routes.on("POST", "/proxy/smart-color/api/search/v1/generate", generated);

    const auto storeOf = [folder = dataFolder + "/used-colors/"](const HttpRequest& request) {
        return RecordStore(folder + ownerOf(request) + ".json");
    };
    const QString path = "/user/lateuse/v1/smart_color";
    routes.on("POST", path, [=, &catalogue](const HttpRequest& request) {
        return remember(storeOf(request), catalogue, request.json()["moban_id"].toVariant().toInt());
    });
    routes.on("GET", path,
              [=, &catalogue](const HttpRequest& request) { return lastUsed(storeOf(request), catalogue); });
}
