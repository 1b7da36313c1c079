/*
 * Lets users list, add, change and delete two kinds of records, colour schemes and font groups,
 * with one Shelf for each kind. What a client sends to be kept first passes the kind's check,
 * which answers with an empty text when nothing is wrong. Then a RecordStore is opened on the file
 * of the request's owner and asked to do the work. A Shelf holds no records itself, so what lasts
 * between requests is in those files.
 */
#include "service/endpoints/theme/ownschemes.h"

#include "service/http/answers.h"
#include "service/store/owner.h"
#include "service/store/recordstore.h"

#include <QRegularExpression>

namespace
{

constexpr int LongestName = 255;
constexpr int ColorCount = 12;
constexpr int BackgroundCount = 4;

bool isName(const QJsonValue& value)
{
    // A missing key or a value that isn't a text reads as an empty text here, and so fails like a
    // blank name.
    const QString name = value.toString();
    return !name.trimmed().isEmpty() && name.size() <= LongestName;
}

QString faultOfColorScheme(const QJsonObject& scheme)
{
    // \A and \z tie the pattern to the whole text; with $ a line break at the end would still
    // pass. "#00ff7f" matches, "#fff" and "red" don't.
    static const QRegularExpression color("\\A#[0-9a-fA-F]{6}\\z");
    if (!isName(scheme["name"]))
        return "name: a name is needed";
    // toInt gives 0 for a missing value, a text or a fraction, so all of these fall below 1 and
    // are refused.
    if (const int background = scheme["back_ground"].toInt(); background < 1 || background > BackgroundCount)
        return "back_ground: 1 to 4";
    for (int number = 1; number <= ColorCount; ++number)
        if (const QString key = QString("color%1").arg(number); !color.match(scheme[key].toString()).hasMatch())
            return key + ": a colour is needed";
    return {};
}

QString faultOfFontGroup(const QJsonObject& group)
{
    for (const QString key :
         {"group_name", "c_title_font_name", "e_title_font_name", "c_body_font_name", "e_body_font_name"})
        if (!isName(group[key]))
            return key + ": a name is needed";
    return {};
}

// Clients send ids as texts and as numbers.
int idOf(const QJsonValue& value)
{
    // Both "7" and 7 give 7; a text that is no number gives 0.
    return value.isString() ? value.toString().toInt() : value.toInt();
}

struct Shelf {
    // Ends with a slash, as the owner's name is joined on directly.
    QString folder;
    QString (*faultOf)(const QJsonObject& record);
    bool hasTextIds;

    RecordStore storeOf(const HttpRequest& request) const { return RecordStore(folder + ownerOf(request) + ".json"); }
    QJsonValue told(int id) const { return hasTextIds ? QJsonValue(QString::number(id)) : QJsonValue(id); }

    HttpReply list(const HttpRequest& request) const
    {
        const std::optional<QList<QJsonObject>> records = storeOf(request).newestFirst();
        if (!records)
            return codeFailure("the schemes can't be read");
        QJsonArray list;
        // A copy, so that its id can be told in the form that this kind's clients expect.
        for (QJsonObject record : *records) {
            record["id"] = told(record["id"].toInt());
            list.append(record);
        }
        return codeReply(list);
    }

    HttpReply add(const HttpRequest& request) const
    {
        if (const QString fault = faultOf(request.json()); !fault.isEmpty())
            return codeFailure(fault);
        const std::optional<int> id = storeOf(request).add(request.json());
        return id ? codeReply(QJsonObject{{"id", told(*id)}}) : codeFailure("the scheme can't be kept");
    }

    HttpReply update(const HttpRequest& request) const
    {
        const QJsonObject record = request.json();
        if (const QString fault = faultOf(record); !fault.isEmpty())
            return codeFailure(fault);
        return changed(storeOf(request).replace(idOf(record["id"]), record));
    }

    HttpReply remove(const HttpRequest& request, const QJsonArray& ids) const
    {
        QList<int> numbers;
        for (const QJsonValue id : ids)
            numbers.append(idOf(id));
        // Without ids the store isn't even opened, and the client gets the same failure as for an
        // unknown id.
        return changed(!numbers.isEmpty() && storeOf(request).remove(numbers));
    }

    static HttpReply changed(bool isDone)
    {
        return isDone ? codeReply(QJsonObject()) : codeFailure("id: no such scheme, or it can't be changed");
    }
};

} // namespace

void addOwnSchemeRoutes(Routes& routes, const QString& dataFolder)
{
    const QString colorPath = "/user/my_resource/v1/color_scheme/";
    // The handlers run long after this function has returned, so each takes its own copy of the
    // shelf.
    const Shelf colors{dataFolder + "/color-schemes/", faultOfColorScheme, true};
    routes.on("GET", colorPath + "list", [=](auto& request) { return colors.list(request); });
    routes.on("POST", colorPath + "add", [=](auto& request) { return colors.add(request); });
    routes.on("POST", colorPath + "update", [=](auto& request) { return colors.update(request); });
    routes.on("POST", colorPath + "del",
              [=](const HttpRequest& request) { return colors.remove(request, request.json()["ids"].toArray()); });

    const QString fontPath = "/user/font_group/v1/";
    const Shelf fonts{dataFolder + "/font-groups/", faultOfFontGroup, false};
    routes.on("GET", fontPath + "list", [=](auto& request) { return fonts.list(request); });
    routes.on("POST", fontPath + "create", [=](auto& request) { return fonts.add(request); });
    routes.on("POST", fontPath + "update", [=](auto& request) { return fonts.update(request); });
    // The id is the last part of the path: "del/17" gives the text "17", which idOf turns into 17.
    routes.below("DELETE", fontPath + "del/",
                 [=](const HttpRequest& request) { return fonts.remove(request, {request.path.section('/', -1)}); });
}
