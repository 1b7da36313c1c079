/*
 * Tests the way from a user's slide to a designed one, and the requests sent along it. The first
 * test calls collectUsedIds directly; the others run on the host fixture, where each runner is
 * asked, waited for and then read. finished() chains the runners, each fed with a key, design or
 * voucher from the answer before. The tests after it compare the deck that comes back with the one
 * that was sent, or the last request body with the expected one.
 */
#include "zenpando/online/matching/kxapplyrunners.h"
#include "zenpando/online/matching/kxfetchrunners.h"
#include "zenpando/online/matching/kxmatchrunner.h"
#include "zenpando/online/matching/kxrecognizerunner.h"
#include "zenpando/online/runners_test.h"
#include "zenpando/online/uploads/zenlayoutzr4assistant.h"

#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/testing/deck.h"

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

const QString matchPath = "/proxy/orvik/api/easy/pandov3/match";

// The master gets the same number but the fixed category "m". An expected id thus shows which pair
// of fields it was made from: "a7" comes from cat and tdx, "m7" from the master's fields.
QVariantMap neighbour(const QString& type, const QString& category, int number, const QString& assembly = {})
{
    return {{"slideType", type}, {"cat", category},     {"tdx", number},
            {"masterCat", "m"},  {"masterTdx", number}, {"chipXid", assembly}};
}

QString uploaded(const QByteArray& file)
{
    // The assistant has to live until its signal has come, so the wait happens in here. The signal
    // is connected before the upload starts, so that it can't be missed. If no key arrives, the
    // expectation fails and the result is an empty string.
    ZenLayoutZr4Assistant assistant("smartmenu");
    QStringList stored;
    QObject::connect(&assistant, &ZenLayoutZr4Assistant::uploadFileFinished,
                     [&](bool, const QStringList& keys) { stored = keys; });
    assistant.startUpload("slide.pptx", file, {});
    EXPECT_TRUE(waitUntil([&] { return !stored.isEmpty(); }));
    return stored.value(0);
}

} // namespace

using Matches = HostFixture;

// An id is the category followed by the number, so "a" and 7 give "a7". In the second case a7
// occurs twice and is listed once, while its two assemblies x and y both stay. In the third, a1
// and a2 are both titles and just a1 is kept, yet the assemblies of both are. The last has an
// empty type and expects ids of masters. Empty neighbours add nothing.
TEST(UsedDesigns, ofTheSlidesAroundGoAlong)
{
    const QVariantMap nothing;
    const struct {
        const char* name;
        QString type;
        QVariantList neighbours;
        QJsonArray templates;
        QJsonArray assemblies;
    } cases[] = {
        {"alone", "text", {}, {}, {}},
        {"text, nearest first, each once",
         "text",
         {neighbour("text", "a", 7, "x"), nothing, neighbour("title", "b", 1), neighbour("text", "a", 7, "y")},
         {"a7", "b1"},
         {"x", "y"}},
        {"of each kind the nearest",
         "title",
         {neighbour("title", "a", 1, "x"), neighbour("title", "a", 2, "y"), neighbour("endPage", "e", 3)},
         {"a1", "e3"},
         {"y", "x"}},
        {"masters of slides with text",
         "",
         {neighbour("text", "a", 1), neighbour("contents", "a", 2), nothing},
         {"m2", "m1"},
         {}},
    };
    for (const auto& one : cases) {
        const KxMatchRunner::UsedIds used = KxMatchRunner::collectUsedIds(one.type, one.neighbours);
        EXPECT_EQ(used.templates, one.templates) << one.name;
        EXPECT_EQ(used.assemblyLayouts, one.assemblies) << one.name;
    }
}

TEST_F(Matches, eachFeatureHasItsPathAndForm)
{
    // The fixed parameters say pageNum 4 and the second map says 5. The body must hold 5, so the
    // second map wins over the first.
    Deck built = deck().slide().textBox("Hello");
    const QVariantMap parameters{{"slideInfoJson", "{}"}, {"features", "x"}, {"pageNum", 4}};
    const struct {
        const char* feature;
        const char* path;
        // Whether the body also carries the document id, slideInfoJson and features. The
        // comparison below is exact, so for the other features these must be absent. A feature
        // that is unknown or empty goes to /features/v2 in the whole form.
        bool isWhole;
    } cases[] = {{"smartlayout", "/smartlayout", true},
                 {"carousel", "/carousel", false},
                 {"multisp_commit", "/multisp/commit", false},
                 {"unheard-of", "/features/v2", true},
                 {"", "/features/v2", true}};
    for (const auto& one : cases) {
        Asked<KxMatchRunner> runner;
        runner.request(network(), {one.feature, parameters, {{"pageNum", 5}}, "smartmenu", "r1"}, built.on(1), 2,
                       "doc");
        ASSERT_TRUE(runner.wait()) << one.feature;
        QJsonObject expected{{"page", 2}, {"pageNum", 5}, {"used_ids", QJsonArray()}};
        if (one.isWhole) {
            expected["docid"] = "doc";
            expected["slideInfoJson"] = "{}";
            expected["features"] = "x";
        }
        EXPECT_EQ(lastBody(matchPath + one.path), expected) << one.feature;
    }
}

// From the user's slide to the finished one, as the features go: recognised, matched, applied by the service, fetched.
static Deck finished(Deck& built, const QString& feature)
{
    // The checks in this function are EXPECT and not ASSERT, because ASSERT can't be used in a
    // function that returns a value. A failed step therefore doesn't stop the ones after it, and
    // the first failure reported is the one to look at.
    Asked<KxRecognizeRunner> recognise;
    recognise.request("multibeautify", network(), &built.presentation(), &built.on(1), "r0");
    EXPECT_TRUE(recognise.wait());
    // The match refers to the reading that the service has kept, by the cache key from the
    // recognition.
    const QVariantMap parameters{{"structObjKey", recognise.answer["cache_key"].toString()}};
    Asked<KxMatchRunner> match;
    match.request(network(), {feature, parameters, {}, "smartmenu", "r1"}, built.on(1), 1, "doc");
    EXPECT_TRUE(match.wait());
    const QJsonObject design = match.data()["fetchResults"][0]["group"][0].toObject();
    EXPECT_EQ(design["featureTypes"], QJsonArray{feature});

    Asked<KxApplyRunner> apply;
    KxApplyRunner::Task task;
    // The service works on the saved file, so the deck is uploaded first and named by its storage
    // key.
    task.userSlideObjectKey = uploaded(built.saved());
    task.templateInfo = design;
    task.generateFile = true;
    apply.request(network(), task, "smartmenu", "r2");
    EXPECT_TRUE(apply.wait());
    // The apply answer holds a voucher and no address; this further request trades it for the
    // address of the file.
    Asked<KxGetApplyFileUrlRunner> file;
    file.request(apply.data()["dl_voucher"].toString(), "r3");
    EXPECT_TRUE(file.wait());
    return deckFrom(fetchFromStandIn(file.data()["url"].toString()));
}

TEST_F(Matches, aSlideComesBackInItsDesign)
{
    Deck built = deck().slide(LayoutObject);
    built.on(1).shapes().item(1)->textFrame().textRange().setText("Plans");
    built.on(1).shapes().item(2)->textFrame().textRange().setText("Spring: sow\rSummer: water\rAutumn: reap");
    const Deck result = finished(built, "smartlayout");
    QStringList texts;
    for (int i = 1; i <= result.on(1).shapes().count(); ++i)
        texts += result.shape(1, i).textFrame().textRange().text();
    // contains() compares whole entries. "Spring: sow" as one text wouldn't do, so heading and
    // explanation must have come back in shapes of their own.
    for (const char* text : {"Plans", "Spring", "water", "Autumn"})
        EXPECT_TRUE(texts.contains(text)) << text;
}

TEST_F(Matches, picturesAndTablesGetDesignsOfTheirOwn)
{
    Deck album = deck().slide(LayoutTitleOnly);
    album.on(1).shapes().item(1)->textFrame().textRange().setText("Holidays");
    // Qt numbers these colours 7, 8 and 9, which puts the pictures at 450, 500 and 550.
    for (const Qt::GlobalColor colour : {Qt::red, Qt::green, Qt::blue})
        album.picture(plainImage(colour, 300, 200)).at(100 + 50 * colour, 200, 150, 100);
    for (const char* feature : {"collage", "carousel"}) {
        const Deck result = finished(album, feature);
        int pictures = 0;
        for (int i = 1; i <= result.on(1).shapes().count(); ++i)
            pictures += result.shape(1, i).type() == ShapeType::Picture;
        EXPECT_EQ(pictures, 3) << feature;
    }

    Deck figures = deck().slide();
    Shape* table = figures.on(1).shapes().addTable(4, 3, 50, 50, 500, 200);
    for (int row = 1; row <= 4; ++row)
        table->table()->cell(row, 1)->textFrame().textRange().setText("Row");
    const Deck result = finished(figures, "beautitable");
    QStringList lastRows;
    for (int i = 1; i <= result.on(1).shapes().count(); ++i)
        if (Table* dressed = result.shape(1, i).table())
            lastRows += dressed->cell(4, 1)->textFrame().textRange().text();
    // Exactly one entry means that the slide came back with one table, whose fourth row still has
    // its word. The next check makes sure that the look has changed all the same.
    EXPECT_EQ(lastRows, QStringList{"Row"});
    EXPECT_NE(result.painted(1), figures.painted(1));
}

TEST_F(Matches, specialPagesKeepTheirNumber)
{
    Asked<KxSpecialPageMatchRunner> runner;
    // The number is 0 until a request sets it. It stays in the runner and isn't sent: the body is
    // just the two maps joined.
    EXPECT_EQ(runner.pageIndex(), 0);
    runner.request(network(), {"multisp", {{"a", 1}}, {{"b", 2}}, "multibeautify", "r1"}, 4);
    ASSERT_TRUE(runner.wait());
    EXPECT_EQ(runner.pageIndex(), 4);
    EXPECT_EQ(lastBody(matchPath + "/features/multisp"), (QJsonObject{{"a", 1}, {"b", 2}}));
}
