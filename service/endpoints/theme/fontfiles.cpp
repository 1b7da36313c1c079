#include "service/endpoints/theme/fontfiles.h"

#include "service/http/answers.h"
#include "service/secrets/tokens.h"
#include "service/store/designs.h"
#include "service/store/fontgroups.h"
#include "service/store/themes.h"

#include <algorithm>

namespace
{

enum FontType { Fetched = 1, Installed = 2 };

int idIn(const QJsonValue& holder)
{
    return holder["id"].toVariant().toInt();
}

bool shareATag(const QStringList& tags, const QJsonArray& wanted)
{
    return std::ranges::any_of(wanted, [&tags](const QJsonValue& tag) { return tags.contains(tag.toString()); });
}

struct Fonts {
    const Themes& themes;
    const FontGroups& groups;

    // As lists tell it: clients ask for the address when they need the file.
    QJsonObject entryOf(const QString& face, int use) const
    {
        const FetchedFont* font = themes.fetchedFont(face);
        return {{"id", font ? font->id : 0},
                {"name", face},
                {"file_url", QString()},
                {"font_type", font ? Fetched : Installed},
                {"use_type", use}};
    }

    QJsonObject groupRecord(const HttpRequest& request, const FontGroup& group) const
    {
        QJsonArray fonts;
        for (const QString& face : group.faces)
            fonts.append(entryOf(face, fonts.size() + 1));
        return {{"id", group.id},
                {"names", QJsonObject{{"en", group.name}, {"zh", group.chineseName}}},
                {"style_tags", QJsonArray::fromStringList(group.styles)},
                {"fonts", fonts},
                {"thumb_medium_url", Designs::address(request, group.card)}};
    }

    QJsonObject fileRecord(const HttpRequest& request, const QString& face, int use) const
    {
        const FetchedFont* font = themes.fetchedFont(face);
        const QJsonObject extra{{"font_type", font ? Fetched : Installed}, {"use_type", use}};
        return {{"mb_id", font ? font->id : 0},
                {"resource_name", face},
                {"md5", font ? font->archive.md5 : QString()},
                {"file_size", font ? font->archive.size : 0},
                {"storage_url", font ? Designs::address(request, font->archive.name) : QString()},
                {"extra", extra}};
    }

    // "lists" with the one group; empty for an unknown one.
    QJsonArray groupFiles(const HttpRequest& request, int id) const
    {
        const FontGroup* group = groups.byId(id);
        const DeckTheme* theme = themes.byId(id);
        if (!group && !theme)
            return {};
        QJsonArray files;
        for (const QString& face : group ? group->faces : theme->fonts)
            files.append(fileRecord(request, face, files.size() + 1));
        return {QJsonObject{{"mb_id", id}, {"rely_file_list", files}}};
    }

    // Of single fonts; empty when one of them is unknown.
    QJsonArray fontFiles(const HttpRequest& request, const QJsonArray& ids) const
    {
        QJsonArray files;
        for (const QJsonValue id : ids) {
            const FetchedFont* font = themes.fetchedFont(idIn(id));
            if (!font)
                return {};
            files.append(fileRecord(request, font->name, 1));
        }
        return files;
    }

    HttpReply list(const HttpRequest& request) const
    {
        const QJsonObject body = request.json();
        const QJsonValue deck = body["fontInfos"];
        const QJsonArray styles = body["style_tags"].toArray();
        QJsonArray records;
        for (const FontGroup* group :
             groups.forDeck(deck["major"]["latin"].toString(), deck["minor"]["latin"].toString()))
            if (styles.isEmpty() || shareATag(group->styles, styles))
                records.append(groupRecord(request, *group));
        return resultReply(QJsonObject{{"records", records}});
    }
};

} // namespace

void addFontRoutes(Routes& routes, const Keys& keys, const Themes& themes, const FontGroups& groups)
{
    const Fonts fonts{themes, groups};
    routes.on("POST", "/proxy/smart-font/api/search/v1/list",
              [fonts](const HttpRequest& request) { return fonts.list(request); });

    const auto onToken = [&](const QString& resource, auto filesOf) {
        routes.on("POST", "/download/pre/v2/token/" + resource, [&keys, filesOf](const HttpRequest& request) {
            if (!hasRightToken(request, keys))
                return tokenFailure(request, WrongToken, "token: not that of this request");
            const QJsonArray files = filesOf(request, request.json());
            return files.isEmpty() ? tokenFailure(request, UnknownResource, "no record")
                                   : tokenReply(request, {{"lists", files}});
        });
    };
    onToken("font_scheme",
            [fonts](auto& request, const QJsonObject& body) { return fonts.groupFiles(request, idIn(body)); });
    onToken("cloudfont",
            [fonts](auto& request, const QJsonObject& body) { return fonts.fontFiles(request, QJsonArray{body}); });

    const auto onAdapter = [&](const QString& resource, auto filesOf) {
        routes.on("POST", "/download/v2/adapter/" + resource, [filesOf](const HttpRequest& request) {
            const QJsonArray files = filesOf(request, request.json()["ids"].toArray());
            return files.isEmpty() ? codeFailure("no record") : codeReply(QJsonObject{{"lists", files}});
        });
    };
    onAdapter("font_scheme/0",
              [fonts](auto& request, const QJsonArray& ids) { return fonts.groupFiles(request, idIn(ids.first())); });
    onAdapter("cloudfont/2", [fonts](auto& request, const QJsonArray& ids) { return fonts.fontFiles(request, ids); });
}
