#include "zenpando/online/pictures/kimageclassifyidentify.h"
#include "zenpando/online/pictures/kximagecutoutrunner.h"
#include "zenpando/online/pictures/kximagerecognizerunner.h"
#include "zenpando/online/pictures/kxslideimagesinfos.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/online/uploads/completecommondataattachments.h"

#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/runtime/hostconfig.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/root.h"

#include <QPainter>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

const QString classifyPath = "/proxy/ai-quibo/cr_sd/v2";
const QString cutoutPath = "/Interface/cv/salient-object-detection/dist";
const QString uploadPath = "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload";

// A mark in one colour on a plain ground.
QImage mark(const QSize& size, const QRect& box, const QColor& ground = Qt::white, const QColor& colour = Qt::blue)
{
    QImage picture(size, QImage::Format_ARGB32);
    picture.fill(ground);
    QPainter(&picture).fillRect(box, colour);
    return picture;
}

// Many colours up to the edge.
QImage landscape(const QSize& size)
{
    QImage picture(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            picture.setPixel(x, y,
                             qRgb(x * 255 / size.width(), y * 255 / size.height(), (x / 40 * 70 + y / 40 * 50) % 256));
    return picture;
}

struct Sights : std::vector<aiapi::ApiResult> {
    Sights()
    {
        connection =
            QObject::connect(aiapi::KImageClassifyIdentify::instance(), &aiapi::KImageClassifyIdentify::callback,
                             [this](const aiapi::ApiResult& result) { push_back(result); });
    }
    ~Sights() { QObject::disconnect(connection); }

    aiapi::ApiResult next()
    {
        EXPECT_TRUE(waitUntil([&] { return !empty(); }));
        runEvents(20);
        EXPECT_EQ(size(), 1U);
        const aiapi::ApiResult first = empty() ? aiapi::ApiResult() : front();
        clear();
        return first;
    }
    QMetaObject::Connection connection;
};

struct Cutout : KxImageCutoutRunner {
    Cutout()
    {
        connect(this, &KxImageCutoutRunner::imageCutoutFinished,
                [this](RunnerResult result, const ImgCutoutInfo& info) { ends.emplace_back(result, info); });
    }
    bool wait()
    {
        const bool hasCome = waitUntil([&] { return !ends.empty(); });
        runEvents(30);
        return hasCome && ends.size() == 1;
    }
    std::vector<std::pair<RunnerResult, ImgCutoutInfo>> ends;
};

} // namespace

using PictureRequests = HostFixture;

TEST_F(PictureRequests, theServiceSeesWhatPicturesShow)
{
    aiapi::KImageClassifyIdentify& client = *aiapi::KImageClassifyIdentify::instance();
    Sights sights;
    // An empty picture is not sent, and takes its extra with it.
    const QJsonArray extras{QJsonObject{{"shape_id", 1}}, QJsonObject{{"shape_id", 2}}, QJsonObject{{"shape_id", 3}}};
    client.identify(
        1, {mark({1000, 500}, {500, 100, 250, 200}, Qt::transparent, Qt::black), QImage(), landscape({300, 900})},
        extras, "slide-1", 5000);
    const aiapi::ApiResult result = sights.next();

    EXPECT_EQ(result.status, 0);
    ASSERT_EQ(result.items.size(), 2);
    EXPECT_TRUE(result.items[0].classified);
    EXPECT_EQ(result.items[0].label, "logo");
    EXPECT_EQ(result.items[1].label, "photo");
    EXPECT_EQ(result.items[0].detectionCode, 200);
    const double expected[] = {208, 41.6, 104, 83.2}; // 416 pixels wide
    for (int i = 0; i < 4; ++i)
        EXPECT_NEAR(result.items[0].coordinate[i], expected[i], 4);

    const QJsonObject body = lastBody(classifyPath);
    EXPECT_EQ(body["recognize_id"], "slide-1");
    EXPECT_EQ(body["imgs"][1]["shape_id"], 3);
}

TEST_F(PictureRequests, eachAnswerAboutPicturesIsRead)
{
    const struct {
        const char* name;
        QJsonObject how;
        int status;
        QString message;
        int items;
    } cases[] = {
        {"refused", {{"status", 503}}, QNetworkReply::ServiceUnavailableError, "", 0},
        {"no JSON", {{"body", "{"}}, -1, "unterminated object", 0},
        {"a list", {{"body", "[1]"}}, -1, "response data is not object", 0},
        {"its own status",
         {{"body", R"({"status": 7, "data": [3, {"cr": 1, "sd": {"coordinate": [1, 2, "3", 4]}}]})"}},
         7,
         "",
         2},
        {"too late", Silent, QNetworkReply::TimeoutError, "", 0}, // the last: it may be given up before it has arrived
    };
    Sights sights;
    for (const auto& one : cases) {
        bend(classifyPath, one.how);
        const int limit = one.how.contains("delay") ? 400 : 20000;
        aiapi::KImageClassifyIdentify::instance()->identify(1, {mark({40, 40}, {10, 10, 9, 9})}, {}, {}, limit);
        EXPECT_TRUE(sights.empty()) << one.name;
        const aiapi::ApiResult result = sights.next();
        EXPECT_EQ(result.status, one.status) << one.name;
        EXPECT_EQ(result.message, one.message) << one.name;
        ASSERT_EQ(result.items.size(), one.items) << one.name;
        for (const aiapi::ClassifyItem& item : result.items) {
            EXPECT_FALSE(item.classified);
            EXPECT_EQ(item.coordinate, (std::array<double, 4>{}));
        }
    }
}

// A request from inside an answer is not lost, and a new one silences the former.
TEST_F(PictureRequests, onlyTheLatestQuestionAboutPicturesIsAnswered)
{
    KxImageRecognizeRunner runner;
    EXPECT_EQ(runner.request("a", {}, QJsonArray{1}), E_FAIL);
    EXPECT_EQ(runner.request("a", {mark({9, 9}, {3, 3, 3, 3})}, {}), E_FAIL);

    const QImage logo = mark({40, 40}, {10, 10, 9, 9});
    const QJsonArray extra{QJsonObject()};
    std::vector<int> counts;
    auto* client = aiapi::KImageClassifyIdentify::instance();
    const auto connection =
        QObject::connect(client, &aiapi::KImageClassifyIdentify::callback, [&](const aiapi::ApiResult& result) {
            counts.push_back(result.items.size());
            if (counts.size() == 1)
                EXPECT_EQ(runner.request("c", {logo, logo, logo}, extra), S_OK);
        });
    EXPECT_EQ(runner.request("a", {logo}, extra), S_OK);
    EXPECT_EQ(runner.request("b", {logo, logo}, extra), S_OK);
    EXPECT_TRUE(waitUntil([&] { return counts.size() == 2; }));
    runEvents(50);
    EXPECT_EQ(counts, (std::vector{2, 3}));
    QObject::disconnect(connection);
}

TEST_F(PictureRequests, anObjectIsCutOutOnceForEachPicture)
{
    const QImage picture = mark({1080, 720}, {200, 100, 400, 300}, Qt::white, QColor(10, 120, 60));
    Cutout first;
    ASSERT_EQ(first.request({picture}, {7}), S_OK);
    ASSERT_TRUE(first.wait());
    const auto [result, info] = first.ends[0];
    ASSERT_EQ(result, RunnerResult::Success);
    EXPECT_EQ(info.shapeId, 7);
    EXPECT_NEAR(info.width, 200, 4); // the picture was sent 540 pixels wide
    EXPECT_NEAR(info.height, 150, 4);
    const QImage object = QImage::fromData(fetchFromStandIn(info.effectDirectory + "/object.png"));
    EXPECT_EQ(object.size(), QSize(info.width, info.height));
    EXPECT_EQ(object.pixelColor(object.rect().center()), QColor(10, 120, 60));

    const int asked = seen("/").size();
    Cutout second;
    ASSERT_EQ(second.request({picture}, {8}), S_OK);
    EXPECT_TRUE(second.ends.empty());
    ASSERT_TRUE(second.wait());
    EXPECT_EQ(second.ends[0].second.shapeId, 8);
    EXPECT_EQ(second.ends[0].second.effectDirectory, info.effectDirectory);
    EXPECT_EQ(seen("/").size(), asked);
}

TEST_F(PictureRequests, cutoutsAtTheSameTimeKeepTheirOwnAnswers)
{
    Cutout wide, high;
    ASSERT_EQ(wide.request({mark({200, 200}, {50, 90, 100, 20}, Qt::white, Qt::red)}, {1}), S_OK);
    ASSERT_EQ(high.request({mark({200, 200}, {90, 50, 20, 100}, Qt::white, Qt::red)}, {2}), S_OK);
    ASSERT_TRUE(wide.wait());
    ASSERT_TRUE(high.wait());
    EXPECT_GT(wide.ends[0].second.width, wide.ends[0].second.height);
    EXPECT_LT(high.ends[0].second.width, high.ends[0].second.height);
}

// Its short side must not shrink to nothing. And a runner that asks again is answered once each time.
TEST_F(PictureRequests, aVeryLongPictureIsOne)
{
    const QImage line = mark({3000, 3}, {1000, 0, 300, 3});
    Sights sights;
    aiapi::KImageClassifyIdentify::instance()->identify(1, {line}, {}, {}, 5000);
    const aiapi::ApiResult sight = sights.next();
    ASSERT_EQ(sight.items.size(), 1);
    EXPECT_TRUE(sight.items[0].classified);

    Cutout runner;
    const std::pair<QImage, RunnerResult> cases[] = {
        {line, RunnerResult::NetworkError}, // the service sees it, and nothing stands out
        {mark({70, 70}, {9, 9, 20, 20}), RunnerResult::Success},
        {mark({80, 80}, {9, 9, 20, 20}), RunnerResult::Success},
    };
    for (const auto& [picture, result] : cases) {
        runner.ends.clear();
        ASSERT_EQ(runner.request({picture}, {1}), S_OK);
        ASSERT_TRUE(runner.wait());
        EXPECT_EQ(runner.ends[0].first, result);
    }
}

TEST_F(PictureRequests, aFailedCutoutEndsOnce)
{
    const QString tokenPath = "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token";
    const struct {
        const char* name;
        QString path;
        QJsonObject how;
        QImage picture;
        RunnerResult result;
    } cases[] = {
        {"not stored", tokenPath, {{"status", 503}}, mark({50, 50}, {9, 9, 20, 20}), RunnerResult::NothingToSend},
        {"refused",
         cutoutPath,
         {{"body", "{\"code\": 500}"}},
         mark({50, 50}, {9, 9, 20, 20}),
         RunnerResult::NetworkError},
        {"nothing stands out", {}, {}, mark({50, 50}, {}), RunnerResult::NetworkError},
        {"no picture", {}, {}, QImage(), RunnerResult::NothingToSend},
    };
    for (const auto& one : cases) {
        Cutout runner;
        if (!one.path.isEmpty())
            bend(one.path, one.how);
        ASSERT_EQ(runner.request({one.picture}, {1}), S_OK) << one.name;
        ASSERT_TRUE(runner.wait()) << one.name;
        EXPECT_EQ(runner.ends[0].first, one.result) << one.name;
        EXPECT_EQ(runner.ends[0].second.shapeId, -1) << one.name;
    }
    Cutout runner;
    EXPECT_EQ(runner.request({QImage(), QImage()}, {1, 2}), E_FAIL);
    ASSERT_EQ(runner.request({mark({60, 60}, {9, 9, 20, 20})}, {1}), S_OK);
    EXPECT_EQ(runner.request({}, {}), E_FAIL);
    runEvents(200);
    EXPECT_TRUE(runner.ends.empty());
}

TEST(SlidePictures, areCollectedWithTheirPlaces)
{
    Deck built = deck().slide().picture(plainImage(Qt::red, 50, 40)).at(10, 20, 100, 80);
    built.textBox("A picture behind words").shape("Filled").at(200, 20, 60, 60).picture(plainImage(Qt::green, 20, 10));
    Shape& green = built.lastShape();
    built.shape("Plain");
    const int red = built.shape(1, 1).id();
    Shape& filled = built.shape(1, 3);
    ASSERT_EQ(filled.setFill(green.drawing().picture()), S_OK);
    ASSERT_EQ(built.shape(1, 2).setFill(green.drawing().picture()), S_OK);

    KxSlideImagesInfos infos;
    infos.collect(built.on(1));
    EXPECT_EQ(infos.shapeIds(), (QVector<int>{red, filled.id(), green.id()}));
    ASSERT_EQ(infos.images().size(), 3);
    EXPECT_EQ(infos.images()[0].size(), QSize(50, 40));
    ASSERT_EQ(infos.objects().size(), 3);
    EXPECT_EQ(infos.objects()[0].toObject(),
              (QJsonObject{{"shape_id", red}, {"points", QJsonArray{10, 20, 100, 80, 960, 540}}}));
}

TEST(SlidePictures, areFoundInGroupsAndDocuments)
{
    Deck built = deck().slide().picture(plainImage(Qt::red, 50, 40)).textBox("Words");
    const int red = built.shape(1, 1).id();
    const QString blip = built.shape(1, 1).node().select_node(".//a:blip").node().attribute("r:embed").value();
    ASSERT_TRUE(built.on(1).shapes().range().group());
    const QString frame = R"(<p:graphicFrame>
        <p:nvGraphicFramePr><p:cNvPr id="%1" name="Object"/><p:cNvGraphicFramePr/><p:nvPr/></p:nvGraphicFramePr>
        <p:xfrm><a:off x="0" y="0"/><a:ext cx="12700" cy="12700"/></p:xfrm>
        <a:graphic><a:graphicData uri="http://schemas.openxmlformats.org/presentationml/2006/ole">
            <p:oleObj progId="%2"><p:embed/><p:pic><p:blipFill><a:blip r:embed="%3"/></p:blipFill></p:pic></p:oleObj>
        </a:graphicData></a:graphic></p:graphicFrame>)";
    int id = 90;
    for (const char* program : {"Word.Document.12", "Excel.Sheet.12"}) // a sheet is data, no picture
        built.presentation().journal().insertXml(built.on(1).shapeTree(),
                                                 frame.arg(id++).arg(program, blip).toStdString());
    KxSlideImagesInfos infos;
    infos.collect(built.on(1));
    EXPECT_EQ(infos.shapeIds(), (QVector<int>{red, 90}));
    EXPECT_EQ(infos.images().size(), 2);
}

namespace
{
using namespace beautify_common_data;

struct Tree : Root {
    Picture& add(const QString& shapeGuid)
    {
        if (!rootNode)
            rootNode = createNode(NodeType::Page);
        NodePtr node = createNode(NodeType::Icon);
        auto& picture = static_cast<Picture&>(*node);
        picture.shapeGuid = shapeGuid;
        static_cast<ContainerNode&>(*rootNode).addChild(std::move(node));
        return picture;
    }
};
} // namespace

TEST_F(PictureRequests, picturesOfATreeAreAttachedToIt)
{
    Deck built =
        deck().slide().picture(plainImage(Qt::red, 900, 600)).picture(plainImage(Qt::red, 900, 600)).shape("Plain");
    built.picture(plainImage(Qt::green, 10, 10));
    const auto id = [&](int number) { return QString::number(built.shape(1, number).id()); };
    Tree tree;
    const Picture& first = tree.add(id(1));
    const Picture& twin = tree.add(id(2));
    const Picture& plain = tree.add(id(3));
    const Picture& other = tree.add(id(4));
    const Picture& lost = tree.add("9999");
    const Picture& word = tree.add("logo");

    CompleteCommonDataAttachments completer(tree, built.on(1));
    EXPECT_EQ(completer.count(), 4);
    EXPECT_EQ(lost.shapeGuid + word.shapeGuid, "");
    std::vector<bool> ends;
    QObject::connect(&completer, &CompleteCommonDataAttachments::finish, [&](bool inTime) { ends.push_back(inTime); });
    ASSERT_TRUE(completer.start());
    EXPECT_TRUE(ends.empty());
    ASSERT_TRUE(waitUntil([&] { return !ends.empty(); }));
    runEvents(50);
    EXPECT_EQ(ends, std::vector{true});

    EXPECT_EQ(tree.attachment.items.size(), 3U);
    EXPECT_FALSE(first.attachmentId.isEmpty());
    EXPECT_EQ(first.attachmentId, twin.attachmentId);
    EXPECT_NE(first.attachmentId, other.attachmentId);
    EXPECT_EQ(plain.attachmentId, "");
    EXPECT_EQ(seen(uploadPath).size(), 2);
    for (const AttachmentItem& item : tree.attachment.items) {
        const QImage stored = QImage::fromData(fetchFromStandIn(item.url));
        EXPECT_EQ(stored.size(), item.attachmentId == first.attachmentId ? QSize(450, 300) : QSize(10, 10));
    }

    // What is there already is not sent again.
    Tree next;
    const Picture& again = next.add(id(1));
    CompleteCommonDataAttachments later(next, built.on(1));
    int count = 0;
    QObject::connect(&later, &CompleteCommonDataAttachments::finish, [&] { ++count; });
    ASSERT_TRUE(later.start());
    EXPECT_TRUE(waitUntil([&] { return count == 1; }));
    EXPECT_EQ(again.attachmentId, first.attachmentId);
    EXPECT_EQ(seen(uploadPath).size(), 2);
}

TEST_F(PictureRequests, attachmentsThatFailDontKeepAnyoneWaiting)
{
    Deck built =
        deck().slide().shape("Plain").picture(plainImage(Qt::blue, 12, 10)).picture(plainImage(Qt::cyan, 12, 10));
    Tree nothing;
    nothing.add(QString::number(built.shape(1, 1).id()));
    EXPECT_FALSE(CompleteCommonDataAttachments(nothing, built.on(1)).start());

    Tree tree;
    tree.add(QString::number(built.shape(1, 2).id()));
    tree.add(QString::number(built.shape(1, 3).id()));
    bend(uploadPath, {{"status", 500}});
    CompleteCommonDataAttachments completer(tree, built.on(1));
    int ends = 0;
    QObject::connect(&completer, &CompleteCommonDataAttachments::finish, [&] { ++ends; });
    ASSERT_TRUE(completer.start());
    EXPECT_TRUE(waitUntil([&] { return ends > 0; }));
    runEvents(50);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(tree.attachment.items.size(), 1U);

    // Nothing comes after the wait is over.
    Deck slow = deck().slide().picture(plainImage(Qt::gray, 12, 10));
    Tree late;
    late.add(QString::number(slow.shape(1, 1).id()));
    bend(uploadPath, {{"delay", 300}});
    CompleteCommonDataAttachments impatient(late, slow.on(1));
    std::vector<bool> inTime;
    QObject::connect(&impatient, &CompleteCommonDataAttachments::finish, [&](bool good) { inTime.push_back(good); });
    ASSERT_TRUE(impatient.start(100));
    runEvents(500);
    EXPECT_EQ(inTime, std::vector{false});
    EXPECT_TRUE(late.attachment.items.empty());
}
