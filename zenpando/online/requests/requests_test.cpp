#include "zenpando/online/matching/kxapplyrunners.h"
#include "zenpando/online/matching/kxfetchrunners.h"
#include "zenpando/online/matching/kxtopicvectorrecognizerunner.h"
#include "zenpando/online/pictures/kimageclassifyidentify.h"
#include "zenpando/online/pictures/kimagecreativecutout.h"
#include "zenpando/online/requests/kslideinfocoll.h"
#include "zenpando/online/runners_test.h"
#include "zenpando/online/uploads/zenlayoutzr4assistant.h"

#include "host/addons/kpomraaccount.h"
#include "host/document/slide.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/settings.h"
#include "host/runtime/sixbit.h"
#include "host/testing/deck.h"
#include "host/testing/httpresponder.h"
#include "zenpando/core/zenpandomanager.h"

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

const QString idPath = QStringLiteral("/proxy/easy/pandov3/fetch/");
const QString voucherPath = QStringLiteral("/proxy/quibo-beautify/beautify/v1/download/");

QJsonObject lastHeaders(const QString& path)
{
    const QList<QJsonObject> requests = seen(path);
    return requests.isEmpty() ? QJsonObject() : requests.last()["headers"].toObject();
}

} // namespace

using Requests = HostFixture;

TEST_F(Requests, vouchersAndIdsLeadToFiles)
{
    QVariantMap person{{"user", "Ada"}};
    pomraAccount()->signIn(person, [] {});
    ASSERT_TRUE(waitUntil([] { return pomraAccount()->isSignedIn(); }));

    Asked<KxFetchfileurlsRunner> byId;
    byId.request(network(), {1000, 1001});
    ASSERT_TRUE(byId.wait());
    const QJsonArray files = byId.data()["fetchResults"].toArray();
    ASSERT_EQ(files.size(), 2);
    EXPECT_FALSE(lastHeaders(idPath).contains("x-request-id"));
    EXPECT_TRUE(lastHeaders(idPath)["cookie"].toString().startsWith("sid="));

    const auto voucherOf = [&](int i) { return files[i]["mb_url"].toString().section('/', -1); };
    Asked<KxFeatureDownloadRunner> one;
    EXPECT_EQ(one.index(), -1);
    one.request(network(), voucherOf(0), 3, "multibeautify");
    ASSERT_TRUE(one.wait());
    EXPECT_EQ(one.index(), 3);
    EXPECT_EQ(one.data()["url"], files[0]["mb_url"]);
    one.request(network(), voucherOf(0), 3, "");
    ASSERT_TRUE(one.wait());
    EXPECT_EQ(lastHeaders(QUrl(makeApiUrl(ApiPath::FeatureDownload, ApiProxy::Ai)).path())["zq-client-entrance"],
              "multibeautify");

    Asked<KxMultiFeatureDownloadRunner> several;
    several.request(network(), {voucherOf(1), voucherOf(0)}, {5, 4}, "multibeautify");
    ASSERT_TRUE(several.wait());
    EXPECT_EQ(several.indexes(), (std::vector{5, 4}));
    EXPECT_EQ(several.data()[0]["url"], files[1]["mb_url"]);
    EXPECT_EQ(several.data()[1]["url"], files[0]["mb_url"]);

    // The voucher of a finished slide: with the login, but without cookies of other requests.
    Asked<KxGetApplyFileUrlRunner> applied;
    applied.request(voucherOf(0), "r1");
    ASSERT_TRUE(applied.wait());
    EXPECT_EQ(applied.data()["url"], files[0]["mb_url"]);
    EXPECT_TRUE(lastHeaders(voucherPath)["cookie"].toString().startsWith("sid="));
    EXPECT_EQ(lastHeaders(voucherPath)["x-request-id"], "r1");
    EXPECT_FALSE(lastHeaders(voucherPath).contains("zq-client-type"));
}

TEST_F(Requests, aTaskIsNamedAfterTheDesignsFirstFeature)
{
    EXPECT_EQ(KxApplyRunner::taskName({"collage", "smartlayout"}), "applycollage");
    EXPECT_EQ(KxApplyRunner::taskName({"smartlayout"}), "applysmartlayout");
    EXPECT_EQ(KxApplyRunner::taskName({"../x"}), "applysmartlayout");
    EXPECT_EQ(KxApplyRunner::taskName({}), "applysmartlayout");

    Asked<KxApplyRunner> runner;
    KxApplyRunner::Task task;
    task.userSlideObjectKey = "absent";
    task.templateInfo = {{"sid", "x1_1"}};
    task.thumbnailSize = {320, 180};
    task.generateFile = true;
    task.parameters = {{"a", 1}};
    runner.request(network(), task, "smartmenu", "r2");
    ASSERT_TRUE(runner.wait());
    EXPECT_NE(runner.answer["result"], "ok"); // no such slide
    const QJsonObject expected{{"smallThumb", QJsonObject{{"width", 320}, {"height", 180}}},
                               {"genFile", true},
                               {"genThumb", false},
                               {"thumbType", "jpg"},
                               {"templateInfo", task.templateInfo},
                               {"userSlideObjectKey", "absent"},
                               {"recognizeDataObjectKey", ""},
                               {"denyCrop", false},
                               {"applyParams", QJsonObject{{"a", 1}}}};
    EXPECT_EQ(lastBody("/proxy/orvik/api/service/task/applysmartlayout")["data"].toObject(), expected);
}

TEST(TopicTexts, comeFromTheSlidesAround)
{
    Deck built = deck();
    for (int i = 1; i <= 7; ++i)
        i == 4 ? built.slide() : built.slide().textBox(QString::number(i)).textBox("a").shape("Plain");
    const struct {
        int index;
        QString text;
    } cases[] = {{1, "1a\f2a\f3a\f5a\f"}, {2, "1a\f2a\f3a\f5a\f"}, {5, "3a\f5a\f6a\f7a\f"}, {7, "5a\f6a\f7a\f"}};
    for (const auto& one : cases) {
        QString text;
        EXPECT_EQ(KxTopicVectorRecognizeRunner::collectSlideTexts(built.presentation(), one.index, &text), S_OK);
        EXPECT_EQ(text, one.text);
    }
    QString text;
    EXPECT_EQ(KxTopicVectorRecognizeRunner::collectSlideTexts(deck().presentation(), 1, &text), E_FAIL);
}

TEST_F(Requests, aTopicIsFoundInEncryptedWords)
{
    const auto vectorOf = [](const QString& words) {
        Deck built = deck().slide().textBox(words);
        Asked<KxTopicVectorRecognizeRunner> runner;
        runner.request(network(), built.on(1), "key-1");
        EXPECT_TRUE(runner.wait());
        return runner.data()["vector"].toArray();
    };
    const auto likeness = [](const QJsonArray& a, const QJsonArray& b) {
        double sum = 0;
        for (int i = 0; i < a.size(); ++i)
            sum += a[i].toDouble() * b[i].toDouble();
        return sum;
    };
    const QJsonArray garden = vectorOf("Flowers and trees grow in the garden");
    EXPECT_GT(likeness(garden, vectorOf("Trees grow in every garden")),
              likeness(garden, vectorOf("Quarterly revenue")));
    EXPECT_FALSE(seen("/proxy/ai-quibo/text2vec").last()["body"].toString().contains("revenue"));

    Deck built = deck().slide().textBox("Trees").slide();
    Asked<KxTopicVectorRecognizeRunner> runner;
    runner.requestSceneMatch(network(), built.presentation(), 1, "multibeautify", "", "doc-1");
    ASSERT_TRUE(runner.wait());
    EXPECT_EQ(runner.data()["dark"], false);
    const QJsonObject body = lastBody("/proxy/orvik/api/easy/pandov3/multi/scene/match");
    EXPECT_EQ(body["slide_count"], 2);
    EXPECT_EQ(body["object_key"], "");
    EXPECT_EQ(body["protocolVersion"], "2.0");
    const QByteArray png = QByteArray::fromBase64(body["slide_screen"].toString().toLatin1());
    EXPECT_EQ(QImage::fromData(png).size(), QSize(200, 200));

    // Without slides there is no question, but an answer.
    runner.requestSceneMatch(network(), deck().presentation(), 1, "multibeautify", "", "doc-1");
    EXPECT_TRUE(runner.results.empty());
    EXPECT_TRUE(runner.wait(RunnerResult::NothingToSend));

    // The answer to a former question is not taken for that to the next.
    runner.requestSceneMatch(network(), deck().presentation(), 1, "multibeautify", "", "doc-1");
    runner.requestSceneMatch(network(), built.presentation(), 1, "multibeautify", "", "doc-1");
    EXPECT_TRUE(runner.wait());
}

TEST_F(Requests, usageEventsLeaveOnlyForAConfiguredServer)
{
    const QString path = "/quarxv6internet/infos.ads";
    const auto lines = [&] {
        const QString query = seen(path).last()["query"].toString();
        return QString::fromUtf8(decodeSixBit(query.section("d=", 1).toLatin1())).split('\n');
    };
    buildApplyDiagramTemplateEvent({});
    runEvents(50);
    EXPECT_TRUE(seen(path).isEmpty());

    HostConfig::instance().set(HostConfig::Section::Values, "InfoCollect", "server",
                               getDomainUrlWithPath("icquarx", path));
    buildApplyDiagramTemplateEvent(
        {{"p7", "x\np8=y"}, {"templateID", 42}, {"templateTotalPage", 5}, {"selectedPageNum", 3}});
    ASSERT_TRUE(waitUntil([&] { return seen(path).size() == 1; }));
    EXPECT_EQ(lines()[0], "dm=/quarx/client/app");
    EXPECT_EQ(lines()[1], "action=apply_diagramtemplate");
    EXPECT_EQ(lines()[2], "pnum=12");
    EXPECT_EQ(lines().mid(8, 7),
              (QStringList{"p5=newDiagram", "p6=", "p7=x p8=y", "p8=", "p9=", "p10=", "p11=42#5:3"}));

    buildSplitTextEvent({{"pageSource", 309}, {"payStatus", "paid"}, {"unitType", "l"}, {"dgmItemCnt", 4}});
    ASSERT_TRUE(waitUntil([&] { return seen(path).size() == 2; }));
    EXPECT_EQ(lines().mid(8, 5), (QStringList{"p5=splitText", "p6=sideMenu_SplitText", "p7=1", "p8=l", "p9=4"}));

    buildDownloadFailedEvent({{"operate", 7}, {"id", 9}, {"status", 404}});
    ASSERT_TRUE(waitUntil([&] { return seen(path).size() == 3; }));
    EXPECT_EQ(lines().mid(8, 4), (QStringList{"p5=smartDiagram", "p6=9", "p7=404", "p8="}));

    _ovo_CreateRegistry(3)->setValue("ICNotSend", 1);
    buildDownloadFailedEvent({});
    runEvents(50);
    EXPECT_EQ(seen(path).size(), 3);
}

// What is to be encrypted or signed does not leave in another form.
TEST(RequestsWithoutKeys, stayHere)
{
    const TestRuntime withoutKeys;
    HttpResponder server;
    NetworkManager network;
    Deck built = deck().slide().textBox("Plans");
    Asked<KxFetchfileurlsRunner> files;
    files.request(&network, {1000});
    EXPECT_TRUE(files.wait(RunnerResult::NothingToSend));
    Asked<KxTopicVectorRecognizeRunner> topic;
    topic.request(&network, built.on(1), {});
    EXPECT_TRUE(topic.wait(RunnerResult::NothingToSend));
    topic.requestSceneMatch(&network, built.presentation(), 1, {}, {}, {});
    EXPECT_TRUE(topic.wait(RunnerResult::NothingToSend));

    QStringList failed;
    KCoverZr4Assistant pictures("aicutout", "smartmenu");
    QObject::connect(&pictures, &Kzr4AssistantBase::uploadFileFailed, [&] { failed += "permission"; });
    pictures.startUpload("a.png", "picture", {});
    ZenLayoutZr4Assistant slides("smartmenu");
    QObject::connect(&slides, &ZenLayoutZr4Assistant::uploadFileFinished, [&](bool hasFailed) {
        if (hasFailed)
            failed += "upload";
    });
    slides.startUpload("a.pptx", "slide", {});
    aiapi::KImageClassifyIdentify eyes;
    QObject::connect(&eyes, &aiapi::KImageClassifyIdentify::callback, [&](const aiapi::ApiResult& result) {
        if (result.status != 0)
            failed += "sight";
    });
    eyes.identify(1, {plainImage(Qt::red)}, {}, {}, 1000);
    aicutoutapi::KImageCreativeCutout scissors;
    QObject::connect(&scissors, &aicutoutapi::KImageCreativeCutout::callback,
                     [&](const aicutoutapi::ImageHttpResult& result) {
                         if (result.code != 200)
                             failed += "cutout";
                     });
    scissors.cutout(server.url("/a.png"), 1000);
    EXPECT_TRUE(waitUntil([&] { return failed.size() == 4; })) << failed.join(' ').toStdString();
    EXPECT_TRUE(server.asked.isEmpty());
}
