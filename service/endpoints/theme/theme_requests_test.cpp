/*
 * Drives a running service through its routes and judges it by what clients would get: schemes and
 * font groups, searches for colours and fonts, looks and covers, the making of themes, and choices
 * for whole decks. Most tests build their own state step by step, so the order of requests within
 * a test matters. Sample and design files are read from paths under "bin", so the tests have to
 * run from the folder that holds it.
 */
#include "service/service_test.h"

#include "service/store/designs.h"

#include <QDir>
#include <QFileInfo>
#include <QImage>

TEST_F(OnlineService, tellsWhichSetsCanDressAWholeDeck)
{
    const QJsonArray sets = service.post("/proxy/easy/pandov3/feature/stylembs", {}).data()["slides"].toArray();
    // More than one set is needed, or the loop might never see one with a look. "Plain" has to say
    // that it has none, and all others that they have one.
    EXPECT_GT(sets.size(), 1);
    for (const QJsonValue set : sets)
        EXPECT_EQ(set["hasLook"].toBool(), set["name"] != "Plain") << set["name"].toString().toStdString();
}

TEST_F(OnlineService, keepsEachUsersSchemesForGood)
{
    const QString path = "/user/my_resource/v1/color_scheme/";
    QJsonObject scheme{{"name", "Mine"}, {"back_ground", 4}};
    for (int number = 1; number <= 12; ++number)
        scheme[QString("color%1").arg(number)] = "#00ff7f";
    // Each variant differs from the good scheme in one field, so a refusal can only come from that
    // field.
    const auto with = [&](const QString& key, const QJsonValue& value) {
        QJsonObject changed = scheme;
        changed[key] = value;
        return changed;
    };
    // Blank instead of empty, one above the highest background, and the last of the twelve
    // colours: each sits at the edge of its check.
    for (const QJsonObject& bad : {with("name", " "), with("back_ground", 5), with("color12", "red")})
        EXPECT_NE(service.post(path + "add", bad).json()["code"], 0);
    EXPECT_NE(service.post("/user/font_group/v1/create", {{"group_name", "No fonts"}}).json()["code"], 0);
    EXPECT_NE(service.send("DELETE", "/user/font_group/v1/del/1").json()["code"], 0);

    const QJsonValue first = service.post(path + "add", scheme).data()["id"];
    const QJsonValue gone = service.post(path + "add", scheme).data()["id"];
    // One unknown id fails the whole request, and the first scheme must survive it; the list after
    // the restart shows that it did.
    EXPECT_NE(service.post(path + "del", {{"ids", QJsonArray{first, "77"}}}).json()["code"], 0);
    EXPECT_EQ(service.post(path + "del", {{"ids", QJsonArray{gone}}}).json()["code"], 0);
    // The scheme itself is valid, so only the deleted id can be the reason for the refusal.
    EXPECT_NE(service.post(path + "update", with("id", gone)).json()["code"], 0);
    // The token makes this another user's scheme, which must not turn up in the list of those who
    // aren't signed in.
    service.send("POST", path + "add", QJsonDocument(scheme).toJson(), {{"X-Pop-Token", "ada"}});

    // A second service on the same folder can know the schemes only from the files.
    RunningService restarted(folder.path());
    const QJsonValue next = restarted.post(path + "add", scheme).data()["id"];
    // The deleted scheme had the newest id, and even after a restart that id must not be given out
    // again.
    EXPECT_NE(next, gone);
    // The newest comes first, each scheme is whole and carries the id that it was given, and ada's
    // isn't among them.
    EXPECT_EQ(restarted.get(path + "list").json()["data"], (QJsonArray{with("id", next), with("id", first)}));
    // The cookie must lead to the same user as the header did above.
    EXPECT_EQ(restarted.send("GET", path + "list", {}, {{"Cookie", "a=b; sid=ada"}}).json()["data"].toArray().size(),
              1);
}

TEST_F(OnlineService, findsColoursAndFontsByWords)
{
    const QString path = "/proxy/smart-color/api/search/v1/random";
    // Each colour is asked for in both languages, but the records carry the English tag either
    // way.
    const std::pair<const char*, const char*> words[] = {{"red", "红色"},   {"orange", "橙色"}, {"yellow", "黄色"},
                                                         {"green", "绿色"}, {"blue", "蓝色"},   {"purple", "紫色"}};
    for (const auto& [english, chinese] : words)
        for (const char* word : {english, chinese}) {
            const QJsonArray records =
                service.post(path, {{"color_tags", QJsonArray{QString::fromUtf8(word)}}}).data()["records"].toArray();
            ASSERT_EQ(records.size(), 12);
            EXPECT_EQ(records[0]["color_tags"][0], english) << word;
        }
    const QJsonArray greens = service.post(path, {{"color_tags", QJsonArray{"green"}}}).data()["records"].toArray();
    for (int accent = 4; accent < 7; ++accent) {
        // The colours come without the "#" that QColor needs to read them as hex.
        const QColor color('#' + greens[0]["colors"][accent].toString());
        EXPECT_GT(color.green(), color.red()) << accent;
        EXPECT_GE(color.green(), color.blue()) << accent;
    }
    // A word that means no colour still gets a full answer instead of an empty one.
    EXPECT_EQ(service.post(path, {{"color_tags", QJsonArray{"shiny"}}}).data()["records"].toArray().size(), 12);
    const QJsonObject first = service.post(path, {}).data()["records"].toArray()[0].toObject();
    EXPECT_TRUE(service.get(QString("/storage/svg/20230626/%1.svg").arg(first["id"].toInt())).body.contains("<svg"));

    // The space after the word must not spoil the match.
    const QJsonArray fonts =
        service.post("/proxy/smart-font/api//search/v1/random", {{"keyword", "cartoon "}}).data()["records"].toArray();
    EXPECT_EQ(fonts[0]["tags"][0], "cartoon");

    // "Another one, please"
    const std::pair<QString, const char*> lists[] = {{path, "records"},
                                                     {"/proxy/smart-font/api//search/v1/random", "records"},
                                                     {"/proxy/orvik/api/easy/v3/stylembs/aiExpSource", "slides"}};
    for (const auto& [any, list] : lists) {
        // Asks the service anew at each call, so the comparison below is between two separate
        // answers to the same empty request.
        const auto first = [&, any = any, list = list] {
            return service.post(any, {}).data()[QLatin1String(list)].toArray()[0].toObject();
        };
        EXPECT_TRUE(first() != first()) << any.toStdString();
    }
}

TEST_F(OnlineService, offersLightLooksWithLightCovers)
{
    const QJsonObject wish{{"filter", QJsonObject{{"colorTags", QJsonArray{"white"}}}}};
    const QJsonArray looks =
        service.post("/proxy/orvik/api/easy/v3/stylembs/aiExpSource", wish).data()["slides"].toArray();
    // The answers name designs by file or id only; what a design takes and how its title is inked
    // has to be looked up in the data.
    Designs designs;
    ASSERT_TRUE(designs.load("bin/service-data"));
    for (int card = 0; card < 4; ++card) {
        const int look = looks[card]["tdx"].toInt();
        QJsonArray units;
        for (const char* unit : {"256*a*1", "256*b*1", "256*d*1"})
            units.append(unit);
        // The three lists go together by position: the third unit has 0 in both counts.
        const QJsonObject group{{"uid", units}, {"cCnt", QJsonArray{20, 20, 0}}, {"pCnt", QJsonArray{1, 1, 0}}};
        const QJsonObject slide{{"regType", "normal"}, {"regIndex", 0}, {"units", QJsonArray{group}}};
        const QJsonArray fitting = service
                                       .post("/proxy/orvik/api/easy/pandov3/match/supporting",
                                             {{"tdx", look}, {"stp", "title"}, {"slideInfos", QJsonArray{slide}}})
                                       .data()["fetchResults"]
                                       .toArray();
        const Design* cover = designs.byFile(fitting[0]["dlInfo"].toString());
        // An unknown file gives a null pointer, so the test has to stop here before the cover is
        // used.
        ASSERT_TRUE(cover) << look;
        EXPECT_EQ(cover->takes, "picture");
        EXPECT_TRUE(cover->place("title")->ink.startsWith("tx")) << look;

        // Where none fits the slide, clients take one of these.
        const QJsonObject pages{{"catTdxs", QJsonArray{looks[card]}}, {"stps", QJsonArray{"title"}}};
        const QJsonArray others =
            service.post("/proxy/orvik/api/easy/pandov3/sm/fetch/supporting", pages).data()["slides"].toArray();
        EXPECT_FALSE(others.isEmpty());
        // The covers that clients fall back on must keep the same rule for the title's ink as the
        // one that fits.
        for (const QJsonValue other : others)
            EXPECT_TRUE(designs.byId(other["id"].toInt())->place("title")->ink.startsWith("tx")) << look;
    }
}

TEST_F(OnlineService, offersColorsAndFontsForADeck)
{
    const QString colors = "/proxy/smart-color/api/search/v1/";
    const QJsonArray schemes =
        service.post(colors + "list", {{"colors", QJsonArray{"#1b2a41"}}}).data()["records"].toArray();
    // Also makes sure that the indexes up to 12 used below exist.
    ASSERT_GT(schemes.size(), 48);
    EXPECT_EQ(schemes[0]["colors"].toArray().size(), 12);
    EXPECT_EQ(service.post(colors + "generate", {{"colors", QJsonArray{"#ffffff"}}}).data()["records"].toArray().size(),
              8);
    // A text that is no colour must fail, not bring schemes made from some default.
    EXPECT_EQ(service.post(colors + "generate", {{"colors", QJsonArray{"no colour"}}}).json()["result"], "fail");

    const QString used = "/user/lateuse/v1/smart_color";
    // Thirteen different schemes are used, and the one at 3 twice. The list keeps twelve, so 0
    // drops out; the second use moves 3 to the front without doubling it. That leaves 3, 12, 11
    // and so on down to 4, then 2 and 1, which is why the last is 1.
    for (int at : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 3})
        EXPECT_EQ(service.post(used, {{"moban_id", schemes[at]["id"]}}).json()["code"], 0);
    EXPECT_EQ(service.post(used, {{"moban_id", 5}}).json()["code"], 1);
    const QJsonArray last = service.get(used).data()["records"].toArray();
    ASSERT_EQ(last.size(), 12);
    EXPECT_EQ(last[0]["id"], schemes[3]["id"]);
    EXPECT_EQ(last[11]["id"], schemes[1]["id"]);

    const QJsonArray pairs = service.post("/proxy/smart-font/api/search/v1/list", {}).data()["records"].toArray();
    ASSERT_GE(pairs.size(), 12);
    // Asks for the files of one id; an unknown id gives an empty list, as the end of this test
    // checks.
    const auto files = [&](const QString& resource, const QJsonValue& id) {
        const QJsonObject body{{"ids", QJsonArray{QJsonObject{{"id", id}}}}};
        return service.post("/download/v2/adapter/" + resource, body).data()["lists"].toArray();
    };
    int fetched = 0;
    for (const QJsonValue pair : pairs) {
        EXPECT_EQ(service.get(pair["thumb_medium_url"].toString()).status, 200);
        // The files of a pair come in the order of its fonts, whose use types run from 1 to 4, so
        // one index serves both.
        const QJsonArray group = files("font_scheme/0", pair["id"]).first().toObject()["rely_file_list"].toArray();
        ASSERT_EQ(group.size(), 4);
        for (int use = 0; use < 4; ++use) {
            const QJsonValue font = pair["fonts"][use];
            EXPECT_EQ(font["use_type"], use + 1);
            EXPECT_EQ(group[use]["resource_name"], font["name"]);
            // Only fonts of type 1 are asked for as files; the others are checked by name alone.
            if (font["font_type"] != 1)
                continue;
            ++fetched;
            const QJsonValue file = files("cloudfont/2", font["id"]).first();
            // Compares the bytes that were really sent with the sum that was promised for them.
            EXPECT_EQ(md5(service.get(file["storage_url"].toString()).body), file["md5"].toString().toLatin1());
        }
    }
    // Without this count, the checks after the skip could pass by never running.
    EXPECT_EQ(fetched, 4);
    EXPECT_TRUE(files("cloudfont/2", 7).isEmpty());
    EXPECT_TRUE(files("font_scheme/0", 7).isEmpty());
}

TEST_F(OnlineService, tellsEachStepOfMakingATheme)
{
    const QString path = "/beautify/service/task/convertthemetemplate";
    // Nothing is stored under this key, so the source is empty. The next upload is found but can't
    // be opened as a presentation, which gives another code.
    EXPECT_TRUE(service.post(path, {{"user_pptx_object_key", "none"}}).body.contains("40412"));
    EXPECT_TRUE(service.post(path, {{"user_pptx_object_key", upload("no presentation")}}).body.contains("40414"));

    const QString drive = folder.filePath("drive/7/42.pptx");
    // The folder has to be there first, as QFile::copy doesn't make it. Its name is the group and
    // the file's name is the id, which is how the service looks for it.
    QDir().mkpath(QFileInfo(drive).path());
    ASSERT_TRUE(QFile::copy("bin/service-data/house-style.pptx", drive));
    const Answer stream = service.post(path, {{"cloud_file_id", 42}, {"cloud_file_group_id", 7}});
    QStringList types;
    QString address;
    for (const QByteArray& line : stream.body.split('\n')) {
        // Cuts off "data:"; JSON allows the space that remains. Empty lines, also those that keep
        // the connection alive, give empty objects and are skipped.
        const QJsonObject event = QJsonDocument::fromJson(line.mid(5)).object();
        if (event.isEmpty())
            continue;
        EXPECT_EQ(event["msg"], "success");
        types.append(event["type"].toString());
        // Two events carry the address, and the later one wins; both name the same file.
        if (const QString url = event["data"].toObject()["file_url"].toString(); !url.isEmpty())
            address = url;
    }
    // Nine steps up to "export_start", then the thumbnails, the file, "export_finish" and
    // "finish". Here value() gives an empty text if there are fewer, where an index would be out
    // of range.
    EXPECT_EQ(types.size(), 13);
    EXPECT_EQ(types.value(12), "finish");
    EXPECT_GT(service.get(address).body.size(), 10000);

    // SHA-1 in hex has 40 digits. The request names no group, so the file is found by looking
    // through the folders.
    EXPECT_EQ(service.get("/api/v5/files/42/metadata").json()["fileinfo"].toObject()["fsha"].toString().size(), 40);
    const QString remove = "/proxy/tools/api/cloud/v1/delete_file";
    EXPECT_EQ(service.post(remove, {{"group_id", 7}, {"file_id", 42}}).json()["result"], "ok");
    // The first request has deleted the file, so the same one now fails, and the metadata is gone
    // too.
    EXPECT_EQ(service.post(remove, {{"group_id", 7}, {"file_id", 42}}).json()["msg"], "fileNotExists");
    EXPECT_EQ(service.get("/api/v5/files/42/metadata").status, 404);
}

TEST_F(OnlineService, takesOnlyChoicesForWholeDecksThatThereAre)
{
    QFile talk("bin/samples/talk-en-16x9.pptx");
    ASSERT_TRUE(talk.open(QIODevice::ReadOnly));
    const QString key = upload(talk.readAll());
    const QString path = "/proxy/orvik/api/easy/pandov3/multi/deck/";
    const QJsonObject offers = service.post(path + "options", {{"objectKey", key}}).data();
    EXPECT_EQ(offers["slides"].toArray().size(), 14);
    EXPECT_EQ(offers["looks"].toArray().size(), 8);
    const QJsonArray plans =
        service.post(path + "options", {{"objectKey", key}, {"slide", 3}}).data()["designs"].toArray();
    // The choice below takes the second of these, so there must be more than one.
    ASSERT_GE(plans.size(), 4);

    QJsonObject choice{{"objectKey", key}};
    choice["slides"] = QJsonArray{QJsonObject{{"index", 3}, {"sid", plans[1]["sid"]}}};
    const QJsonObject result = service.post(path + "apply", choice).data();
    // Only one slide was chosen, so only that one may come back.
    ASSERT_EQ(result["slides"].toArray().size(), 1);
    EXPECT_EQ(result["slides"][0]["index"].toInt(-1), 3);
    EXPECT_FALSE(QImage::fromData(service.get(result["slides"][0]["picture"].toString()).body).isNull());

    // Each body has one thing wrong: an unknown upload, skin or layout, a single colour, and a
    // slide far beyond the 14 that the talk has.
    const QJsonObject wrong[] = {{{"objectKey", "none"}},
                                 {{"objectKey", key}, {"skin", "None"}},
                                 {{"objectKey", key}, {"layout", "none"}},
                                 {{"objectKey", key}, {"color", QJsonArray{"#102030"}}},
                                 {{"objectKey", key}, {"slides", QJsonArray{QJsonObject{{"index", 99}}}}}};
    for (const QJsonObject& body : wrong)
        EXPECT_EQ(service.post(path + "apply", body).json()["result"], "fail")
            << QJsonDocument(body).toJson().constData();
}
