#include "service/store/themes.h"

#include "service/http/answers.h"
#include "service/store/designs.h"

#include <QFile>

#include <algorithm>

namespace
{

constexpr int fetchedFontType = 1;

StoredFile readFile(const QJsonValue& entry)
{
    return {entry["file"].toString(), entry["md5"].toString(), entry["size"].toInt()};
}

DeckTheme readTheme(const QJsonValue& entry)
{
    const auto texts = [&](const char* key) { return entry[key].toVariant().toStringList(); };
    DeckTheme theme;
    theme.id = entry["id"].toInt();
    theme.name = entry["name"].toString();
    theme.look = entry["look"].toString();
    theme.colorTag = entry["color"].toString();
    theme.styles = texts("styles");
    theme.scenes = texts("scenes");
    theme.isDark = entry["dark"].toBool();
    theme.backgroundStyle = entry["style"].toInt();
    theme.colors = texts("colors");
    theme.fonts = texts("fonts");
    theme.file = readFile(entry);
    for (const QJsonValue file : entry["contents"].toArray())
        theme.contents.insert(file["items"].toInt(), readFile(file));
    theme.pictures = texts("pictures");
    for (const QJsonValue design : entry["designs"].toArray()) {
        theme.designs.append(Design::read(design.toObject()));
        theme.designs.last().id = theme.id;
    }
    return theme;
}

QJsonObject fileEntry(const HttpRequest& request, const StoredFile& file)
{
    return {{"storage_url", Designs::address(request, file.name)}, {"md5", file.md5}, {"file_size", file.size}};
}

} // namespace

Themes::Themes(const QString& folder)
{
    QFile file(folder + "/themes.json");
    if (!file.open(QIODevice::ReadOnly))
        return;
    const QJsonDocument catalogue = QJsonDocument::fromJson(file.readAll());
    for (const QJsonValue entry : catalogue["themes"].toArray())
        m_themes.append(readTheme(entry));
    for (const QJsonValue font : catalogue["fonts"].toArray())
        m_fonts.append({font["id"].toInt(), font["name"].toString(), readFile(font["archive"]), readFile(font["bare"])});
}

const DeckTheme* Themes::byId(int id) const
{
    const auto found = std::ranges::find(m_themes, id, &DeckTheme::id);
    return found == m_themes.end() ? nullptr : &*found;
}

const FetchedFont* Themes::fetchedFont(const QString& name) const
{
    const auto found = std::ranges::find(m_fonts, name, &FetchedFont::name);
    return found == m_fonts.end() ? nullptr : &*found;
}

const FetchedFont* Themes::fetchedFont(int id) const
{
    const auto found = std::ranges::find(m_fonts, id, &FetchedFont::id);
    return found == m_fonts.end() ? nullptr : &*found;
}

QJsonObject Themes::record(const HttpRequest& request, const DeckTheme& theme) const
{
    QJsonArray fonts;
    for (int use = 1; use <= theme.fonts.size(); ++use) {
        const FetchedFont* font = fetchedFont(theme.fonts[use - 1]);
        if (!font)
            continue;
        QJsonObject entry = fileEntry(request, font->archive);
        entry.insert("id", font->id);
        entry.insert("name", font->name);
        entry.insert("file_url", Designs::address(request, font->archive.name));
        entry.insert("font_type", fetchedFontType);
        entry.insert("use_type", use);
        fonts.append(entry);
    }
    QJsonObject entry = fileEntry(request, theme.file);
    entry.insert("id", theme.id);
    entry.insert("extra",
                 QJsonObject{{"id", theme.id}, {"file_key", theme.file.name.section('.', 0, 0)}, {"font_list", fonts}});
    return {{"lists", QJsonArray{entry}}, {"datas", QJsonObject{{"id", theme.id}, {"name", theme.name}}}};
}

QJsonArray Themes::contentsFiles(const HttpRequest& request, const DeckTheme& theme)
{
    QJsonArray files;
    for (auto file = theme.contents.begin(); file != theme.contents.end(); ++file) {
        QJsonObject entry = fileEntry(request, *file);
        entry.insert("filesize", file->size);
        entry.insert("item_cnt", QString::number(file.key()));
        files.append(entry);
    }
    return files;
}

void Themes::addRoutes(Routes& routes) const
{
    routes.on("POST", "/proxy/download/download/adapter/v1/theme_mb", [this](const HttpRequest& request) {
        const QJsonArray ids = request.json()["ids"].toArray();
        if (ids.isEmpty())
            return resultFailure("ids: a theme is needed");
        const DeckTheme* theme = byId(ids.first()["id"].toVariant().toInt());
        return theme ? resultReply(record(request, *theme)) : resultFailure("no record");
    });
    routes.on("GET", "/proxy/newpando/api/theme_mb/v1/cententsmb", [this](const HttpRequest& request) {
        const DeckTheme* theme = byId(request.query.queryItemValue("rid").toInt());
        return theme ? resultReply(contentsFiles(request, *theme)) : resultFailure("no record");
    });
}
