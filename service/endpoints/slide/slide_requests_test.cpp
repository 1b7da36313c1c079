#include "service/service_test.h"

#include "service/reading/slidecontent.h"
#include "service/secrets/codec.h"

#include <QImage>

TEST_F(OnlineService, offersDiagramsWhoseShapesAllBelongToThem)
{
    for (const QString screen : {"16:9", "4:3"}) {
        QHash<int, int> itemsOf;
        QHash<int, int> stylesFor;
        QJsonArray ids;
        for (const QJsonValue diagram :
             service.post("/proxy/zqsuitmb/quibo/v1/diagram/list", {{"screen", screen}}).data()["diagrams"].toArray()) {
            const int items = diagram["items"].toInt();
            ids.append(diagram["templateInfo"]["id"].toString());
            itemsOf.insert(ids.last().toString().toInt(), items);
            ++stylesFor[items];
        }
        for (int items = 2; items <= 6; ++items)
            EXPECT_GE(stylesFor[items], 5) << screen.toStdString() << items;

        const QJsonArray records = service.post("/proxy/zqsuitmb/quibo/v1/diagram/fileurls", {{"ids", ids}, {"app", 3}})
                                       .data()["fetchResults"]
                                       .toArray();
        ASSERT_EQ(records.size(), ids.size());
        for (const QJsonValue record : records) {
            const std::optional<SlideFile> file = SlideFile::open(service.get(record["mb_url"].toString()).body);
            ASSERT_TRUE(file);
            int headings = 0;
            for (const SlideShape& shape : readSlide(*file).shapes) {
                EXPECT_TRUE(shape.unitType.contains('_')) << record["mb_url"].toString().toStdString();
                headings += shape.unitType.endsWith("_h_a");
            }
            EXPECT_EQ(headings, itemsOf[record["id"].toInt()]);
        }
    }
}

TEST_F(OnlineService, offersDesignsThatFitTheSlide)
{
    struct Case {
        QJsonArray shapes;
        QString type;
        int items;
    };
    const QString line = "A sentence that is long enough to be no heading at all";
    const Case cases[] = {
        {{textShape(2, 30, {"Plans"}, 1), textShape(3, 130, {line, line, line}, 2)}, "text", 3},
        {{textShape(2, 30, {"Contents"}, 1), textShape(3, 130, {"One", "Two", "Three", "Four"}, 2)}, "contents", 4},
        {{textShape(2, 200, {"Second part"}, 1)}, "sectionTitle", 0},
        {{textShape(2, 30, {"Plans"}, 1), textShape(3, 130, {QString(line + ", and ").repeated(4)}, 2)}, "text", 0},
        {{textShape(2, 30, {"Plans"}, 1), textShape(3, 130, {line, line, line, line, line, line, line}, 2)}, "text", 7},
    };
    for (const Case& one : cases) {
        const QJsonObject reading = recognise(slideOf(one.shapes)).json();
        EXPECT_EQ(reading["data"][0]["label"]["OVO_VQ_SLIDE_TYPE"].toString(), one.type);

        const QJsonArray designs = match(reading["cache_key"].toString());
        EXPECT_GE(designs.size(), 8);
        EXPECT_NE(designs.first(), designs.last());
        for (const QJsonValue design : designs) {
            const std::optional<SlideFile> file = SlideFile::open(service.get(design["url"].toString()).body);
            ASSERT_TRUE(file);
            QSet<QString> items; // none where one place takes the whole list
            for (const SlideShape& shape : readSlide(*file).shapes)
                if (shape.unitType == "l_h_f" || shape.unitType == "l_t")
                    items.insert(shape.unitIndex);
            EXPECT_TRUE(items.isEmpty() || items.size() == one.items) << design["url"].toString().toStdString();
        }
    }
}

TEST_F(OnlineService, refusesADescriptionSealedForAnotherKey)
{
    const QByteArray key = QByteArray::fromBase64(secrets("rsa.page")["public"].toString().toLatin1());
    const Answer answer = service.send("POST", "/proxy/orvik/api/recognition/api/recognition/upinfo", seal("{}", key));
    EXPECT_NE(answer.json()["code"], "2000");
}

TEST_F(OnlineService, carriesWordsEmphasisAndPicturesIntoADesign)
{
    // The slide to beautify: one of the designs, written on by the user.
    const QJsonObject picture{{"shapeID", 4}, {"shapeType", 13}, {"left", 500},
                              {"top", 220},   {"width", 360},    {"height", 270}};
    const QString structure =
        recognise(slideOf({textShape(2, 30, {"Year"}, 1),
                           textShape(3, 130,
                                     {"Spring: we sow all that the seed bank has", "Summer: we water the beds in turns",
                                      "Autumn: we reap and share the harvest"},
                                     2),
                           picture}))
            .json()["cache_key"]
            .toString();
    const QJsonArray all = match(structure, {{"pageNum", 100}});
    const auto headed = std::find_if(all.begin(), all.end(), [](const QJsonValue& design) {
        return design["arrangement"].toString().endsWith("-picture");
    });
    ASSERT_NE(headed, all.end());
    const QJsonValue first = *headed;
    std::optional<SlideFile> slide = SlideFile::open(service.get(first["url"].toString()).body);
    ASSERT_TRUE(slide);
    QStringList written;
    for (const SlideShape& shape : readSlide(*slide).shapes) {
        if (shape.unitType != "a" && shape.unitType != "l_h_a" && shape.unitType != "l_h_f")
            continue;
        written += "Words & more " + QString::number(written.size());
        pugi::xml_node run = shape.node.child("p:txBody").child("a:p").child("a:r");
        run.child("a:t").text() = written.last().toUtf8().constData();
        run.child("a:rPr").append_attribute("i") = "1";
    }
    ASSERT_EQ(written.size(), 7);

    const QString key = upload(slide->save());
    const QJsonArray designs = match(key, {{"pageNum", 8}});
    ASSERT_GE(designs.size(), 8);
    int carried = 0; // some designs are refused: the slide as it is shows more
    for (const QJsonValue design : designs) {
        const QJsonObject task{{"templateInfo", design}, {"userSlideObjectKey", key}, {"genFile", true}};
        const QJsonObject done =
            service.post("/proxy/orvik/api/service/task/applysmartlayout", {{"data", task}}).data();
        const QString url = service
                                .post("/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy",
                                      {{"dlVoucher", done["dl_voucher"]}})
                                .data()["url"]
                                .toString();
        const std::optional<SlideFile> result = SlideFile::open(service.get(url).body);
        if (!result)
            continue;
        ++carried;

        QStringList slanted;
        int pictures = 0;
        for (const SlideShape& shape : readSlide(*result).shapes) {
            pictures += shape.kind == SlideShape::Kind::Picture;
            for (const SlideLine& line : shape.lines)
                if (line.paragraph.child("a:r").child("a:rPr").attribute("i").as_bool())
                    slanted += line.text;
        }
        slanted.sort();
        EXPECT_EQ(slanted, written);
        EXPECT_EQ(pictures, 1);
    }
    EXPECT_GE(carried, 4);
}

TEST_F(OnlineService, splitsOneTextIntoItems)
{
    const auto split = [&](const QStringList& lines) {
        const QByteArray key = QByteArray::fromBase64(secrets("rsa.20160113")["public"].toString().toLatin1());
        return service.send("POST", "/proxy/biz/api/recognition/split_text_diagram",
                            seal(QJsonDocument(textShape(7, 130, lines)).toJson(), key));
    };
    const QJsonArray units =
        split({"We sow in March. We water in June. We reap in August."}).data()["shapes"].toArray();
    ASSERT_EQ(units.size(), 3);
    EXPECT_EQ(units[1]["shape_id"], QJsonArray{7});
    EXPECT_EQ(units[1]["text_range"][0][0][0], 17);
    EXPECT_NE(split({"One word"}).json()["code"], "2000");

    // Every word has a place in a diagram, also what leads to the points.
    const QJsonArray led = split({"The common issues are:", "Leave", "Pay", "Hours"}).data()["shapes"].toArray();
    ASSERT_EQ(led.size(), 4);
    QJsonArray ids;
    for (const QJsonValue one : led)
        ids.append("1*" + one["label"]["OVO_VQ_UNIT_TYPE"].toString() + '*' +
                   one["label"]["OVO_VQ_UNIT_INDEX"].toString());
    EXPECT_EQ(ids, (QJsonArray{"1*l_h_a*1_1_1", "1*l_h_f*1_2_1", "1*l_h_f*1_3_1", "1*l_h_f*1_4_1"}));
    const QJsonObject info{{"units", QJsonObject{{"uid", ids}, {"cCnt", QJsonArray{22, 5, 3, 5}}}}};
    const QJsonArray offers =
        service.post("/proxy/quibo-beautify/diagram/v1/match/diag/by_cat_name", {{"diagramInfo", info}})
            .data()["fetchResults"]
            .toArray();
    ASSERT_FALSE(offers.isEmpty());
    for (const QJsonValue offer : offers)
        EXPECT_EQ(offer["structure"], "centre");
}

TEST_F(OnlineService, readsTheTextOfABoxForStyles)
{
    const QByteArray key = QByteArray::fromBase64(secrets("rsa.20160113")["public"].toString().toLatin1());
    const QJsonObject reading = service
                                    .send("POST", "/proxy/biz/api/recognition/quick_text",
                                          seal(QJsonDocument(textShape(7, 130, {"1. Sow", "2. Water"})).toJson(), key))
                                    .json();
    EXPECT_EQ(reading["code"], "2000");
    EXPECT_EQ(reading["data"]["shape_id"], 7);
    EXPECT_EQ(reading["data"]["type"], "MultPara");
    EXPECT_EQ(service.send("POST", "/proxy/biz/api/recognition/quick_text", "x").json()["code"], "4000");
}

TEST_F(OnlineService, offersStylesForEachKindOfText)
{
    QSet<int> types;
    for (const QString kind : {"CoverTitle", "BottomTitle", "TextTitle", "OtherTitle", "SmallTextTitle", "OtherText",
                               "MultPara", "MultOutline", "MultPara_icon", "MultOutline_icon"}) {
        SCOPED_TRACE(kind.toStdString());
        const QJsonArray styles =
            service.post("/beautify/textbox/v1/styles", {{"textboxType", kind}}).json()["data"].toArray();
        EXPECT_GE(styles.size(), 8);
        EXPECT_EQ(styles[0]["type"].toInt() >= 8, kind.endsWith("_icon")) << "marks come first, and only for points";
        for (const QJsonValue style : styles)
            types.insert(style["type"].toInt());
    }
    EXPECT_EQ(types.size(), 11);
    EXPECT_EQ(service.post("/beautify/textbox/v1/styles", {{"textboxType", "Poem"}}).json()["result"], "fail");

    const QJsonValue style =
        service.post("/beautify/textbox/v1/styles", {{"textboxType", "MultPara_icon"}}).json().value("data")[0];
    const QJsonValue file = service.post("/proxy/easy/pandov3/fetch/fileurls", {{"ids", QJsonArray{style["id"]}}})
                                .data()
                                .value("fetchResults")[0];
    EXPECT_TRUE(SlideFile::open(service.get(file["mb_url"].toString()).body));
    EXPECT_EQ(service.get(style["thumbUrl"].toString()).status, 200);
}

TEST_F(OnlineService, tellsARefusalFromAFailure)
{
    QJsonArray designs;
    for (const QJsonValue design :
         match(recognise(slideOf({textShape(2, 200, {"Part two"}, 1)})).json()["cache_key"].toString()))
        if (design["look"] != "own")
            designs.append(design);
    std::optional<SlideFile> slide = SlideFile::open(service.get(designs.first()["url"].toString()).body);
    const auto apply = [&](const QString& title, const QString& wrongKey = {}) {
        for (const SlideShape& shape : readSlide(*slide).shapes)
            if (shape.unitType == "a")
                shape.node.child("p:txBody").child("a:p").child("a:r").child("a:t").text() = qPrintable(title);
        const QJsonObject task{{"templateInfo", designs[1]}, {"userSlideObjectKey", upload(slide->save()) + wrongKey}};
        return service.post("/proxy/orvik/api/service/task/applysmartlayout", {{"data", task}});
    };
    EXPECT_EQ(apply("Part two").json()["result"], "ok");
    EXPECT_EQ(apply(QString("Far too long. ").repeated(200)).json()["refused"], true);
    const QJsonObject failure = apply("Part two", "x").json();
    EXPECT_EQ(failure["result"], "fail");
    EXPECT_FALSE(failure.contains("refused"));

    service.post("/standin/next", {{"path", "/proxy/orvik/api/service/task/applysmartlayout"}, {"status", 503}});
    EXPECT_EQ(apply("Part two").status, 503);
}

TEST_F(OnlineService, showsTheUsersSlideInEachDesign)
{
    const QString structure = recognise(slideOf({textShape(2, 200, {"Part two"}, 1)})).json()["cache_key"].toString();
    const QJsonObject design = match(structure).first().toObject();
    const QString key = upload(service.get(design["url"].toString()).body);
    EXPECT_EQ(QImage::fromData(service.get(design["thumbUrl"].toString()).body, "JPG").width(), 480);
    for (const QSize size : {QSize(320, 180), QSize(200, 200)}) {
        const QString address = QString("/%1/%2X%3.jpg").arg(key).arg(size.width()).arg(size.height());
        EXPECT_EQ(QImage::fromData(service.get(address).body, "JPG").size(), size);
    }
}

TEST_F(OnlineService, makesADiagramOfTextsThatOnlyItCanRead)
{
    const auto pair = secrets("rsa.ai").toObject();
    const auto key = makeRandomText(32);
    const QByteArray wrapped =
        encryptRsa(QByteArray::fromBase64(pair["public"].toString().toLatin1()), key).value().toBase64();
    const QByteArray texts = R"({"data_version":1,"text_list":[{"content":"Open it"},{"content":"Clean it"}]})";
    const QByteArray sealed = encryptAesCbc(key, QByteArray(16, '\0'), texts).value().toBase64();
    const QString recognise = "/beautify/structppt/s/pomra/generate/diagram/recognize/v2";
    const QList<QByteArray> lines =
        service.post(recognise, {{"encrypted_text", sealed.data()}, {"encrypted_aes_key", wrapped.data()}})
            .body.trimmed()
            .split('\n');
    const QJsonObject found = QJsonDocument::fromJson(lines.last())["data"].toObject();
    ASSERT_EQ(found["diagram_item_cnt"], 2);

    const QJsonObject line{{"left", 60}, {"top", 100}, {"width", 380}, {"height", 30}};
    const QJsonObject inLine{{"encrypted_diagram", found["encrypted_diagram"]},
                             {"encrypted_aes_key", found["encrypted_aes_key"]},
                             {"area", line}};
    EXPECT_EQ(service.post("/proxy/orvik/api/structppt/s/pomra/generate/diagram", inLine).json()["code"], 10600)
        << "too low for any";

    const QJsonObject offers = service
                                   .post("/deliver/meta/v1/rec", {{"position", "WBZTS1001"},
                                                                  {"token", found["encrypted_aes_key"]},
                                                                  {"encrypt_data", found["encrypted_diagram"]}})
                                   .data();
    const QJsonObject offer = offers["items"][0].toObject();
    EXPECT_EQ(service.get(offer["thumb_url"].toString()).status, 200);

    QJsonObject wish = found;
    wish["diagram_id"] = offer["id"];
    const QByteArray order = QJsonDocument(QJsonObject{{"beauty_business", wish}}).toJson(QJsonDocument::Compact);
    const auto token = [&](const QByteArray& text) {
        return encryptAesEcb(secret("ecb"), text).value_or(QByteArray()).toBase64();
    };
    const QString path = "/download/pre/v2/token/beauty/diagram_slide";
    EXPECT_NE(service.send("POST", path, order, {{"caller", "pc_windows"}, {"token", token("{}")}}).json()["code"], 0);
    const QJsonObject answer =
        service.send("POST", path, order, {{"caller", "pc_windows"}, {"token", token(order)}}).data();
    const QString url = QJsonDocument::fromJson(answer["dl_voucher"].toString().toUtf8())["url"].toString();
    const std::optional<SlideFile> file = SlideFile::open(service.get(url).body);
    ASSERT_TRUE(file);
    QStringList said;
    for (const SlideShape& shape : readSlide(*file).shapes)
        said += shape.text();
    EXPECT_TRUE(said.contains("Open it") && said.contains("Clean it"));
}
