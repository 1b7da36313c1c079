// Questions to the classifiers, and the trees that their answers give.
#include "zenpando/beautify/recognition/answers/airesexporthelper.h"
#include "zenpando/beautify/recognition/answers/tag_model.h"
#include "zenpando/beautify/recognition/asking/shape_descriptions.h"
#include "zenpando/beautify/recognition/asking/zentextrecognizer.h"
#include "zenpando/beautify/recognition/talks_test.h"

#include <QFile>
#include <QRandomGenerator>

using namespace beautify_ai_recognize;
using namespace beautify_common_data;
using BEAUTIFYDOCUMENT::RunnerResult;

// The tests compare whole trees written out in words, so a change in the kind, order or nesting of
// nodes shows up as a changed string.
class Classifiers : public HostFixture
{
protected:
    // Asks about one slide and tells its tree. If the answer cannot be parsed, its "msg" is
    // returned instead, so a failed comparison shows the reason. The context is made anew each
    // time because it serves one answer.
    static QString treeOf(const Deck& talk, int number)
    {
        AskedClassifier runner;
        runner.ask(talk.presentation(), {number});
        ClassifierAnswerContext context(&talk.presentation());
        Root root;
        _Slide& slide = talk.on(number);
        const bool isRead = parsePageAnswer(context, slide, runner.reply, root, recognizeImageSize, idsAsGuids(slide));
        return isRead ? told(*root.rootNode) : runner.reply["msg"].toString();
    }
};

TEST_F(Classifiers, readATalkIntoTrees)
{
    // The trees must be the same with and without placeholders, so they cannot hang on what a
    // placeholder says of its text.
    for (const bool withPlaceholders : {true, false}) {
        const Deck talk = untaggedTalk(englishTalk, withPlaceholders);
        // Three lines of one shape come back as one subtitle, in keeping with arrangePageNodes: a
        // cover's shape is one text, and SubTitle has a better claim than Author or Date.
        EXPECT_EQ(treeOf(talk, 1),
                  "title(The garden's year) subtitle(What grew and what did not\rSpeaker: Ada Rowan\r12 March 2024)");
        // The outline stands before the title, since single texts are added after other nodes.
        EXPECT_EQ(treeOf(talk, 2), "outline[span(The beds) span(The harvest) span(Next year)] title(Contents)");
        const QString cards = treeOf(talk, 5);
        // Here only parts are counted. A count of exactly 1 also shows that no text of the cards
        // appears twice.
        EXPECT_EQ(cards.count("diagram_item["), 3) << cards.toStdString();
        EXPECT_EQ(cards.count("title(Sow seed)"), 1);
        EXPECT_EQ(cards.count("text(Begin with the peas in April)"), 1);
        EXPECT_EQ(treeOf(talk, 6), "table title(What we did)");
        // Pictures come last, while the table on the slide before came ahead of its title.
        EXPECT_EQ(treeOf(talk, 7), "title(What we did) picture");
    }
}

TEST_F(Classifiers, tellLinesAndPicturesOfACoverApart)
{
    QImage code(25, 25, QImage::Format_RGB32);
    // The seed is fixed, so the 25 by 25 random dots are the same in each run.
    QRandomGenerator random(1);
    for (int dot = 0; dot < 25 * 25; ++dot)
        code.setPixelColor(dot % 25, dot / 25, random.bounded(2) ? Qt::black : Qt::white);
    // The yellow picture fills the slide, the red one is a small mark near the upper right corner,
    // and the dots are drawn at ten pixels each so that they stay sharp.
    Deck made = deck().slide().picture(plainImage(Qt::yellow)).at(0, 0, 960, 540);
    made.picture(plainImage(Qt::red)).at(860, 10, 80, 40).picture(code.scaled(250, 250)).at(780, 360, 150, 150);
    drawn::label(made.on(1), {80, 130, 700, 60}, "菜园的\v一年", 40);
    double top = 250;
    for (const char* line : {"绿叶园艺有限公司", "2024", "电话：010 5550 1234", "汇报人：林小满"})
        drawn::label(made.on(1), {80, top += 40, 500, 30}, line, 18);
    // bg_picture comes first, so the classifier itself must have named it: a Picture turned into a
    // ground by arrangePageNodes would come after the texts. The vertical tab in the title is told
    // as a line break.
    EXPECT_EQ(treeOf(made.slide(), 1),
              "bg_picture logo qrcode title(菜园的\n一年) company(绿叶园艺有限公司) year(2024) "
              "contact(电话：010 5550 1234) author(汇报人：林小满)");
}

TEST_F(Classifiers, knowCoversAndSectionsByTheDeckAroundThem)
{
    // The slides share their pictures and the place of their titles. They differ in the words, the
    // font size and where they stand in the deck.
    Deck made = deck();
    const QStringList titles{"A game of ships", "The rules", "The board", "The moves", "See you"};
    for (const QString& title : titles) {
        const bool isSection = title.startsWith("The");
        // The new slide is added before the count is taken, so this is the last slide.
        _Slide& slide = made.slide(LayoutTitle).on(made.slides().count());
        // Shapes count from 1 and move up when one is removed, so the first is taken until none is
        // left.
        while (slide.shapes().count() > 0)
            slide.shapes().item(1)->remove();
        for (const QRectF box : {QRectF(410, 130, 145, 145), QRectF(180, 125, 85, 85), QRectF(730, 90, 85, 85)})
            made.picture(plainImage(Qt::yellow)).at(box.left(), box.top(), box.width(), box.height());
        drawn::label(slide, {320, 340, 400, 60}, title, isSection ? 28 : 48);
    }
    QVector<int> types;
    // The first slide and the last look alike but for their words, and still get the different
    // types 0 and 4. Slides 3 and 4 are both of type 2.
    for (const QJsonValue answer : AskedClassifier().ask(made.presentation(), {1, 3, 4, 5}))
        types += answer["page_type"].toInt();
    EXPECT_EQ(types, QVector<int>({0, 2, 2, 4}));
}

TEST_F(Classifiers, findLevelsByIndentsAndNameTwinsOneByOne)
{
    Deck made = deck().slide().slide(LayoutObject);
    TextRange list = made.shape(2, 2).textFrame().textRange();
    list.setText("Beds\rPeas\rBeans\rTools\rSpade");
    // Peas and Beans go below Beds, Spade below Tools.
    for (const int below : {2, 3, 5})
        made.shape(2, 2).textFrame().textRange().paragraph(below).paragraphFormat().setLevel(2);
    // The veil has the very place of both pictures, but the tree must show only the pictures.
    made.shape("veil").at(600, 200, 300, 200);
    for (const auto color : {Qt::red, Qt::blue})
        made.picture(plainImage(color)).at(600, 200, 300, 200);
    EXPECT_EQ(treeOf(made, 2), "outline[span(Beds)[span(Peas) span(Beans)] span(Tools)[span(Spade)]] picture picture");

    ClassifierAnswerContext context(&made.presentation());
    context.setImageSize({960, 540});
    context.collectSlideShapes(made.on(2));
    // The same question is put twice and must give shape 4, then shape 5. The left edge is off by
    // 0.9, which is within a point.
    for (const int number : {4, 5})
        EXPECT_EQ(context.matchObject(QJsonObject{{"position", QJsonArray{600.9, 200, 900, 400}}})->shape,
                  &made.shape(2, number));
    // Off by 1.1, the place is no longer the same.
    EXPECT_FALSE(context.matchObject(QJsonObject{{"position", QJsonArray{601.1, 200, 900, 400}}}));
}

TEST_F(Classifiers, answerTheSameByBothWaysOfDelivery)
{
    const Deck talk = untaggedTalk(chineseTalk, true);
    // This answer is the measure for the two asked below. Its slides are deliberately out of
    // order, so a way that sorted them would be noticed.
    const QJsonArray inForm = AskedClassifier(UploadType::Multipart).ask(talk.presentation(), {7, 1, 5});
    EXPECT_EQ(inForm.size(), 3);
    EXPECT_EQ(AskedClassifier(UploadType::ObjectStorage).ask(talk.presentation(), {7, 1, 5}), inForm);
    EXPECT_EQ(lastBody("/beautify/recogz/merge_classifier")["app_source"], "TYOE");
    EXPECT_EQ(AskedClassifier().ask(talk.presentation(), {7, 1, 5}, Classifier::PageShapes), inForm);
    EXPECT_EQ(seen("/beautify/recogz/page_shape_classifier/v2").value(0).value("headers")["x-client-entrance"], "test");

    AskedClassifier absent, halfUploaded(UploadType::ObjectStorage), unknownKey;
    absent.ask(talk.presentation(), {1, 99});
    // One slide that does not exist is enough for nothing to be sent, though slide 1 is there.
    EXPECT_EQ(absent.result, RunnerResult::NothingToSend);
    bend("/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload", {{"status", 403}});
    halfUploaded.ask(talk.presentation(), {1, 2});
    EXPECT_EQ(halfUploaded.result, RunnerResult::NetworkError);
    // There must be one key for each slide: one key for two slides is refused at once. With one
    // slide the call is accepted, and the unknown key shows only in the reply.
    EXPECT_FALSE(unknownKey.recognizeUploaded("test", network(), &talk.presentation(), {"a"}, {1, 2}));
    EXPECT_TRUE(unknownKey.recognizeUploaded("test", network(), &talk.presentation(), {"a"}, {1}));
    waitUntil([&] { return unknownKey.result.has_value(); }, 60000);
    EXPECT_EQ(unknownKey.reply["msg"], "picture 1: unknown, or not readable");
}

TEST_F(Classifiers, findThePointsOfOneText)
{
    // The first text has numbers and heads, which are cut off or split at the colon. The second
    // has a lead-in with its points below. The third has no marks, so it is split by sentences and
    // not at the comma.
    const std::pair<const char*, const char*> cases[] = {
        {"1. Plan: draw the beds\r2. Dig: turn the soil",
         "span(Plan)[span(draw the beds)] span(Dig)[span(turn the soil)]"},
        {"We have two aims: (1) feed us; (2) feed the bees.",
         "span(We have two aims:)[span(feed us;) span(feed the bees.)]"},
        {"先翻地，再播种。天旱时浇水！", "span(先翻地，再播种。) span(天旱时浇水！)"}};
    ZenTextRecognizer recognizer;
    QList<std::pair<RunnerResult, QJsonDocument>> ends;
    QObject::connect(&recognizer, &ZenTextRecognizer::recognizeFinished,
                     [&](RunnerResult result, const QJsonDocument& reply) {
                         ends.append({result, reply});
                     });
    Deck made = deck().slide().textBox("An older question");
    Shape& older = made.lastShape();
    for (const auto& [words, points] : cases) {
        // The second call follows at once and must replace the first. The first end to arrive is
        // taken for the answer to the second text, so a report on the older one would fail the
        // comparison.
        recognizer.recognize(&made.presentation(), &older, {});
        recognizer.recognize(&made.presentation(), drawn::label(made.on(1), {800, 100, 700, 200}, words, 18), {});
        ASSERT_TRUE(waitUntil([&] { return !ends.isEmpty(); }, 60000));
        ClassifierAnswerContext context(&made.presentation());
        Diagram diagram;
        int count = 0;
        EXPECT_TRUE(parseTextDiagramAnswer(context, ends.takeFirst().second, diagram, &count));
        EXPECT_EQ(told(diagram), QString("diagram[%1]").arg(points));
        EXPECT_EQ(diagram.type, count == 1 ? DiagramType::Discrete : DiagramType::Sequence);
    }
    // A null shape is refused without a report. A shape without text is accepted, and its report
    // must come before the call returns, as nothing waits here. A size of 1 also shows that no
    // replaced question reported late.
    EXPECT_FALSE(recognizer.recognize(&made.presentation(), nullptr, {}));
    EXPECT_TRUE(recognizer.recognize(&made.presentation(), &made.shape().lastShape(), {}));
    ASSERT_EQ(ends.size(), 1);
    EXPECT_EQ(ends[0].first, RunnerResult::NothingToSend);
}

TEST_F(Classifiers, seeWhiteTextAloneOnBlack)
{
    Deck made = deck().slide().shape().at(100, 100, 400, 200).fill(accent(2)).text("WWWW");
    made.lastShape().textFrame().textRange().font().setColor(drawing::Color::fromRgb(qRgb(255, 255, 255)));
    const QImage image = renderTextFrameImage(made.lastShape(), {});
    // The accent fill would bring colour into the image, so gray alone means that it was left out.
    EXPECT_TRUE(image.allGray());
    // This point is inside the shape, near its corner and away from the letters.
    EXPECT_EQ(image.pixelColor(110, 110), QColor(Qt::black));
    // An image that was black all over would pass the two checks above. The part with the shape
    // must therefore differ from an equal part outside it.
    EXPECT_NE(image.copy(100, 100, 400, 200), image.copy(500, 300, 400, 200));
}

TEST_F(Classifiers, knowLayoutsAndDrawWhatTheyFound)
{
    const Deck talk = untaggedTalk(englishTalk, true);
    TagLayouts found;
    ASSERT_TRUE(
        found.fromJson(AskedClassifier().ask(talk.presentation(), {}, Classifier::ThemeLayouts), recognizeImageSize));
    // The first entry is the base, so a layout with index 1 is found at place 1 and no offset is
    // needed below.
    EXPECT_EQ(found.layouts.at(0).name, "基础版式");
    const std::pair<int, const char*> names[] = {{LayoutTitle, "标题幻灯片"},     {LayoutObject, "标题和内容"},
                                                 {LayoutSectionHeader, "节标题"}, {LayoutTwoObjects, "两栏内容"},
                                                 {LayoutTitleOnly, "仅标题"},     {LayoutBlank, "空白"}};
    for (const auto& [code, name] : names)
        EXPECT_EQ(found.layouts.at(size_t(talk.on(1).master()->layoutByCode(code)->index())).name, name);

    const QTemporaryDir folder;
    // The folder is declared before the helper, so it is removed only after the helper is gone.
    test_export::AiResExportHelper helper(talk.presentation(), folder.path());
    QList<bool> ends;
    QObject::connect(&helper, &test_export::AiResExportHelper::exportFinished, [&](bool ok) { ends += ok; });
    helper.start();
    ASSERT_TRUE(waitUntil([&] { return !ends.isEmpty(); }, 120000));
    // The export must end once, and well.
    EXPECT_EQ(ends, QList{true});
    EXPECT_TRUE(QFile::exists(folder.filePath("layouts/0.png")) && QFile::exists(folder.filePath("slides/8.png")));
}

TEST(TagModel, numbersShapesAndRefusesOtherForms)
{
    // Each "@" becomes the same position, so order can come only from type and subtype. A unit is
    // told as type, subtype and index. Shapes of a diagram that are in no item are not told.
    const auto read = [](QByteArray slide, bool contentsDiagrams) {
        TagSlides all;
        if (!all.fromJson(
                QJsonDocument::fromJson('[' + slide.replace("@", R"("position": [9, 0, 20, 10])") + ']').array(),
                {1, 1}, contentsDiagrams))
            return QString("refused");
        TagShapes shapes = all.slides[0].shapes;
        for (const TagDiagram& diagram : all.slides[0].diagrams)
            for (const TagShapes& item : diagram.items)
                shapes.insert(shapes.end(), item.begin(), item.end());
        QStringList units;
        for (const TagShape& shape : shapes)
            units += shape.unitType + shape.unitSubType + ':' + shape.unitIndex;
        return units.join(' ');
    };
    // Class 6 comes first in the diagram, which makes the item after it the second.
    const QByteArray contents = R"({"page_type": 1, "boxes": [{"class_id": 8, @}, {"class_id": 5, @},
        {"class_id": 20, "items": [{"class_id": 6, @}, {"class_id": 21, "shapes": [{"class_id": 0, @}, {"class_id": 2, @}]}]}]})";
    // "fa" sorts before "fc" and both count as type "f". The item's lone title has become "l_h_f",
    // and its index 1_2_1 means first diagram, second entry, first of its type.
    EXPECT_EQ(read(contents, true), "fa:1 fc:2 l_h_f:1_2_1 l_h_id:1_2_1");
    // Laid flat, the title stays "a" and class 6 is told as well: "i" sorts before "id", and they
    // share one count.
    EXPECT_EQ(read(contents, false), "a:1 fa:1 fc:2 i:1 id:2");
    // Refused in turn: a page type without a kind, a slide without boxes, class 12 where the list
    // ends at 11, and a position of three numbers.
    for (const char* odd : {R"({"page_type": 0, "boxes": []})", R"({"page_type": 4})",
                            R"({"page_type": 4, "boxes": [{"class_id": 12, @}]})",
                            R"({"page_type": 4, "boxes": [{"class_id": 0, "position": [1, 2, 3]}]})"})
        EXPECT_EQ(read(odd, true), "refused") << odd;
}
