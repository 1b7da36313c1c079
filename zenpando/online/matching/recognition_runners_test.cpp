// Slides described, sealed, sent to the service and recognised there.
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/matching/kxmasterinforunner.h"
#include "zenpando/online/matching/kxmultirecognizerunner.h"
#include "zenpando/online/matching/kxrecognizerunner.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/sixbit.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/online/runners_test.h"

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

// Opens a block into its lines by name. Only the first equals sign divides, so "scene=x=y" gives
// "scene" and "x=y". A line without one gets an empty value, and of two lines with the same name
// the later counts.
QMap<QString, QString> linesOf(const QByteArray& block)
{
    QMap<QString, QString> lines;
    for (const QString& line : QString::fromUtf8(decodeSixBit(block)).split("\r\n"))
        lines[line.section('=', 0, 0)] = line.section('=', 1);
    return lines;
}

// The tests count on the order of the shapes: 1 is the title, 2 the text box, 3 the picture and 4
// the bar. They also search logs and requests for "harbour" and "plan", so a change to these words
// must be made there too.
Deck planDeck()
{
    Deck plan = deck().slide(LayoutTitleOnly);
    plan.shape(1, 1).textFrame().textRange().setText("Secret plan");
    plan.textBox("North: open a shop in the harbour\rSouth: close the old factory\rWest: wait for the summer")
        .at(60, 150, 500, 300);
    plan.picture(plainImage(Qt::blue, 300, 200)).at(600, 150, 300, 200).shape("Bar").at(0, 520, 960, 10);
    return plan;
}

} // namespace

// Collects what is logged during a test, so that the test can check that no words of a slide and
// no keys get into it. The sink holds a pointer to the fixture and has to be taken away before the
// fixture goes.
class Recognition : public HostFixture
{
protected:
    Recognition()
    {
        KxLoggerLite::setSink([this](KxLoggerLite::Level, const QString&, const QString& text) { log += text + '\n'; });
    }
    ~Recognition() override { KxLoggerLite::setSink({}); }

    QString log;
};

TEST_F(Recognition, namesTheShapesOfASlide)
{
    const Deck plan = planDeck();
    Asked<KxRecognizeRunner> runner;
    runner.request("smartmenu", network(), &plan.presentation(), &plan.on(1), "rec/1");
    ASSERT_TRUE(runner.wait());
    EXPECT_EQ(runner.answer["code"], "2000");
    EXPECT_FALSE(runner.answer["cache_key"].toString().isEmpty());

    // The answer is loaded the way the program keeps it, and the checks ask the store for types by
    // slide and shape id.
    SlideRecContext reading;
    reading.loadShapes(plan.on(1), runner.data().toArray());
    const int slide = plan.on(1).id();
    EXPECT_EQ(reading.slideType(slide), "text");
    const auto typeOf = [&](int shape) {
        return reading.tagValueForShape(slide, plan.shape(1, shape).id(), TagKey::unitType, false);
    };
    EXPECT_EQ(typeOf(1), "a");
    EXPECT_EQ(typeOf(2), "l_h_a");
    EXPECT_EQ(typeOf(3), "d");
    EXPECT_EQ(typeOf(4), ""); // decoration

    // Three headings, each with what belongs to it, are found without one readable word.
    const QString words = plan.shape(1, 2).textFrame().textRange().text();
    QStringList headings;
    // The service answers with positions, and the words are cut from the slide here. For the first
    // heading, start 0 and length 5 in "North: open a shop" give "North".
    for (const BeautifyUnitExtInfo& unit : reading.currentUnit().units)
        if (unit.tags[TagKey::unitType] == "l_h_a")
            headings += words.mid(unit.paragraphs[0][0].start, unit.paragraphs[0][0].length());
    EXPECT_EQ(headings, (QStringList{"North", "South", "West"}));

    // The request itself is checked as well: it carries the id and the flags, but not the word
    // from the text box.
    const QJsonObject description = lastBody("/proxy/orvik/api/recognition/");
    EXPECT_EQ(description["recognize_id"], "rec/1");
    EXPECT_EQ(description["require_ai_picture"], true);
    EXPECT_EQ(description["allShapeHasTag"], false);
    EXPECT_FALSE(QJsonDocument(description).toJson().contains("harbour"));
    // The log may hold neither words of the slide, nor the "sk" line of an opened block, nor the
    // beginning of the configured secret. Twenty characters of the secret are enough to search
    // for, so a shortened copy would be found too.
    for (const QString& secret : {QStringLiteral("harbour"), QStringLiteral("plan"), QStringLiteral("sk="),
                                  HostConfig::instance().secret("rsa.20160113").left(20)})
        EXPECT_FALSE(log.contains(secret)) << secret.toStdString();
}

// Each row gives a layout and its texts, and the kind of slide that the service should see in
// them. Rows without a text get no text box, and their unit isn't checked.
TEST_F(Recognition, knowsKindsOfSlidesWithoutTheirWords)
{
    const struct {
        int layout;
        const char* title;
        const char* text;
        const char* kind;
        const char* unit = nullptr; // what the text is
    } slides[] = {
        {LayoutTitle, "Our year", nullptr, "title"},
        {LayoutTitleOnly, "Contents", "North\rSouth\rWest", "contents", "l_t"},
        {LayoutSectionHeader, "North", nullptr, "sectionTitle"},
        {LayoutTitleOnly, "Shops", "We open one in the harbour.\rWe close one in the old town, as planned.", "text",
         "l_h_f"},
        {LayoutTitleOnly, "Thank you", nullptr, "endPage"},
    };
    // All slides are built before the first request, so each is recognised in the same finished
    // deck of five. The deck starts empty, which is why the new slide's number is the count, and
    // why the second loop can number the rows from 1.
    Deck year = deck();
    for (const auto& one : slides) {
        year.slide(one.layout);
        year.shape(year.slides().count(), 1).textFrame().textRange().setText(one.title);
        if (one.text)
            year.textBox(one.text).at(60, 150, 800, 300);
    }
    int number = 0;
    for (const auto& one : slides) {
        _Slide& slide = year.on(++number);
        Asked<KxRecognizeRunner> runner;
        runner.request("smartmenu", network(), &year.presentation(), &slide, {});
        ASSERT_TRUE(runner.wait());
        SlideRecContext reading;
        reading.loadShapes(slide, runner.data().toArray());
        EXPECT_EQ(reading.slideType(slide.id()), one.kind);
        // The text box was added after the shapes of the layout, so it is the last one.
        const int last = slide.shapes().item(slide.shapes().count())->id();
        if (one.text)
            EXPECT_EQ(reading.tagValueForShape(slide.id(), last, TagKey::unitType, false), one.unit) << one.title;
    }
}

// The slides are asked for by indexes from 0, out of order, and with one that doesn't exist. Index
// 2 is the third slide, index 1 has just a bare shape, index 0 is the plan and 9 lies beyond the
// end. The answer keeps the order asked for and leaves out 1 and 9, so it holds slide 3 and then
// slide 1. slideIndexes() still gives all four.
TEST_F(Recognition, readsSeveralSlidesAtOnce)
{
    Deck plan = planDeck().slide().shape().slide(LayoutTitle);
    plan.shape(3, 1).textFrame().textRange().setText("Thank you");
    for (const auto reading : {KxMultiRecognizeRunner::Reading::Features, KxMultiRecognizeRunner::Reading::Texts}) {
        Asked<KxMultiRecognizeRunner> runner;
        runner.request("design_tab", network(), &plan.presentation(), {2, 1, 0, 9}, "rec/2", reading);
        ASSERT_TRUE(runner.wait());
        const QJsonArray slides = runner.data()["slides"].toArray();
        EXPECT_EQ(runner.slideIndexes().size(), 4);
        ASSERT_EQ(slides.size(), 2); // one has nothing but decoration
        EXPECT_EQ(slides[0][0]["id"], plan.on(3).id());
        EXPECT_EQ(slides[0][0]["label"]["OVO_VQ_SLIDE_TYPE"], "endPage");
        EXPECT_EQ(slides[1][0]["id"], plan.on(1).id());
        EXPECT_EQ(slides[1][0]["shapes"][0]["shape_id"], QJsonArray{plan.shape(1, 1).id()});
    }
    EXPECT_FALSE(log.contains("harbour"));

    // Index 1 alone leaves no slide worth describing, so the runner ends without a request.
    Asked<KxMultiRecognizeRunner> idle;
    idle.request("design_tab", network(), &plan.presentation(), {1}, {}, KxMultiRecognizeRunner::Reading::Texts);
    EXPECT_TRUE(idle.wait(RunnerResult::NothingToSend));
}

TEST_F(Recognition, asksWhichMastersTemplatesBring)
{
    // Makes a master look as if a template had brought it: the flag, the category and the number
    // are all tags on the master.
    const auto templateOf = [](Design& design, const char* number) {
        Tags& tags = design.master().tags();
        tags.add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
        tags.add(TagKey::templateCategory, "custom");
        tags.add(TagKey::templateIndex, number);
    };
    Deck one = planDeck();
    using Scope = KxMasterInfoRunner::Scope;
    Asked<KxMasterInfoRunner> runner;
    runner.request("smartmenu", &one.presentation(), &one.on(1), network(), Scope::WholeDocument);
    // The result is there right after the call, with no wait, because nothing had to be asked. It
    // is cleared below so that the later requests start from an empty list.
    EXPECT_EQ(runner.results, std::vector{RunnerResult::Success}); // made with no template: nothing is sent
    EXPECT_TRUE(runner.answer.isEmpty());
    runner.results.clear();

    awaitDesigns();
    templateOf(*one.on(1).design(), "20260001");
    // The deck has one slide, so both scopes must find the same single design. The tag holds the
    // number as text, and the answer gives it as a number.
    for (const Scope scope : {Scope::OnlySlide, Scope::WholeDocument}) {
        runner.request("smartmenu", &one.presentation(), &one.on(1), network(), scope);
        ASSERT_TRUE(runner.wait());
        EXPECT_EQ(runner.data(), (QJsonArray{QJsonObject{{"cat", "custom"}, {"tdx", 20260001}, {"masterType", 1}}}));
    }
    EXPECT_EQ(runner.designIndexes()["designs"].toList().size(), 1);
    EXPECT_EQ(lastBody("/proxy/orvik/api/easy/pandov3/sm")["withMasterType"], true);

    // Writes over the number on the same master, to show that masterType follows the number: it
    // was 1 for 20260001 and is 0 for 7.
    templateOf(*one.on(1).design(), "7");
    runner.request("smartmenu", &one.presentation(), &one.on(1), network(), Scope::OnlySlide);
    ASSERT_TRUE(runner.wait());
    EXPECT_EQ(runner.data()[0]["masterType"], 0);
}

// The second request comes while the first is still under way and has no slide. It must end the
// first one as well: events run for a while so that a late answer would show, and the result must
// still be that there was nothing to send.
TEST_F(Recognition, sendsNothingWithoutSlide)
{
    const Deck plan = planDeck();
    Asked<KxRecognizeRunner> runner;
    runner.request("smartmenu", network(), &plan.presentation(), &plan.on(1), {});
    runner.request("smartmenu", network(), &plan.presentation(), nullptr, {});
    runEvents(100); // the answer to the former question doesn't come any more
    EXPECT_TRUE(runner.wait(RunnerResult::NothingToSend));
}

// Uses a bare runtime in place of the host fixture, so that no keys are configured. The block must
// then be empty and not go out unencrypted.
TEST(RecognitionKeys, nothingIsSealedWithoutThem)
{
    const TestRuntime withoutKeys;
    EXPECT_EQ(buildEncryptedRequestParams("{}"), "");
}

// The same input is sealed twice. The "sk" and "info" lines must differ between the two blocks,
// while the other parameters can be read as they are.
TEST_F(Recognition, sealsEachBlockAnew)
{
    const RequestParameters parameters{
        .origin = 3, .infoType = 4, .matchParameters = "{\"a\":1}", .extra = {{"scene", "x=y"}, {"count", 7}}};
    const QMap<QString, QString> first = linesOf(buildEncryptedRequestParams("{}", parameters));
    const QMap<QString, QString> second = linesOf(buildEncryptedRequestParams("{}", parameters));
    EXPECT_NE(first["sk"], second["sk"]);
    EXPECT_NE(first["info"], second["info"]);
    EXPECT_EQ(first["kv"], "20160113");
    EXPECT_EQ(first["origin"], "3");
    EXPECT_EQ(first["infotype"], "4");
    EXPECT_EQ(first["version"], "2");
    EXPECT_EQ(first["scene"], "x=y");
    // The line is there but empty, since 7 is no string; "none" would come back if the line were
    // missing.
    EXPECT_EQ(first.value("count", "none"), "");
    EXPECT_EQ(first["matchpars"], "{\"a\":1}");
    EXPECT_FALSE(first["guid"].isEmpty() || first["hdid"].isEmpty() || first["timestamp"].isEmpty());

    // An empty description gives no block. Neither does an extra value with a line break:
    // "x\r\nkv=1" would add a second "kv" line, and linesOf would take that for the key version.
    EXPECT_EQ(buildEncryptedRequestParams(""), "");
    EXPECT_EQ(buildEncryptedRequestParams("{}", {.extra = {{"scene", "x\r\nkv=1"}}}), "");
}

TEST_F(Recognition, describesOneShapeForTextServices)
{
    presentation().slides().item(1)->shapes().item(1)->textFrame().textRange().setText("Title");
    // The box is 100 wide, too narrow for the sentence, so the text wraps and the line count must
    // exceed 1.
    Shape* shape = presentation().slides().item(1)->shapes().addTextBox(50, 200, 100, 50);
    shape->textFrame().textRange().setText("a few words that need more than one line");
    shape->tags().add(TagKey::textBoxStyle, "9");

    QJsonObject payload;
    ASSERT_EQ(buildSlideAttributeJson(&presentation(), presentation().slides().item(1), shape, &payload), S_OK);
    EXPECT_GT(payload["lineCount"].toInt(), 1);
    EXPECT_EQ(payload["slideAttribute"], (QJsonObject{{"isHasOtherTitleStyle", false},
                                                      {"isHasOtherTitleTag", false},
                                                      {"isTitleAreaHasTextbox", true},
                                                      {"isHasTitlePlaceHold", true},
                                                      {"slideCount", 3},
                                                      {"activeSlideIndex", 1},
                                                      {"isMultOutline", true}}));

    // A block for a single shape has the encrypted description but not the "version" and
    // "matchpars" lines that the test above finds in a block made with parameters. Without a shape
    // the block is empty.
    const QMap<QString, QString> block = linesOf(buildRecognizeRequestParams(shape).toLatin1());
    EXPECT_FALSE(block["info"].isEmpty());
    EXPECT_FALSE(block.contains("version") || block.contains("matchpars"));
    EXPECT_FALSE(buildMatchRequestParams(shape, 2).isEmpty());
    EXPECT_EQ(buildRecognizeRequestParams(nullptr), "");
}

// tagged() marks the slide added last, so the chain describes three slides one after the other.
// Slide 1 has all the tags of a template, slide 2 a diagram code and a category but no numbers,
// and slide 3 just its type.
TEST(SlideRecords, tellWhereSlidesComeFrom)
{
    Deck one = deck().slide().tagged("OVO_VQ_TEMPLATE_CATEGORY", "cat").tagged("OVO_VQ_TEMPLATE_INDEX", "12");
    one.tagged("OVO_VQ_SLIDE_INDEX", "3").tagged("OVO_VQ_SLIDE_TYPE", "text").tagged("OVO_VQ_SLIDE_ITEM_CNT", "4");
    one.slide().tagged("OVO_VQ_SLIDE_TYPE", "text").tagged("OVO_VQ_DIAGRAM_GROUP_CODE", "1");
    one.tagged("OVO_VQ_TEMPLATE_CATEGORY", "a_b").slide().tagged("OVO_VQ_SLIDE_TYPE", "text");

    QVariantMap record;
    buildSlideRecordJson(&one.on(1), &record);
    // The sid joins category, template number and slide number with underscores, here "cat", 12
    // and 3. The tagged type "text" is reported as "pictureText", and the item count turns from
    // text into a number.
    EXPECT_EQ(record, (QVariantMap{{"sid", "cat_12_3"},
                                   {"category", "cat"},
                                   {"tdx", "12"},
                                   {"sdx", "3"},
                                   {"slideType", "pictureText"},
                                   {"itemCnt", 4}}));
    record.clear();
    buildSlideRecordJson(&one.on(2), &record);
    EXPECT_FALSE(record.contains("category"));
    // The range may reach past the end: 1 to 9 counts the three slides there are. Slides 1 and 3
    // are "pictureText", and slide 2 with its diagram code is "diagramText". A range that runs
    // backwards gives an empty text.
    EXPECT_EQ(summarizeSlideTypes(&one.presentation(), 1, 9), "pictureText:2_diagramText:1");
    EXPECT_EQ(summarizeSlideTypes(&one.presentation(), 5, 2), "");
}
