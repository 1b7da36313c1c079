/*
 * Follows the words of a diagram from plain texts or a JSON tree to DiagramWords, on to a draft
 * with its structure and the designs offered for it, and at last to a finished slide that is
 * opened and searched. Small helpers build the trees and flatten the words that were read into
 * strings, so that a whole outcome can be compared at once. The designs come from a relative path,
 * so the tests must run in the directory that holds bin.
 */
#include "service/diagrams/maker.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <gtest/gtest.h>

#include <QEventLoop>
#include <QJsonArray>

namespace
{

const Designs& designs()
{
    static Designs all;
    [[maybe_unused]] static const bool isLoaded = all.load("bin/service-data");
    return all;
}

// Puts the entries under a single diagram node, the shape that DiagramWords::read is given in
// these tests. The type matters only to tests that check the structure.
QJsonObject document(const QJsonArray& entries, const QString& type = "dt_seq")
{
    return {{"data_version", "1.0"},
            {"root_node", QJsonObject{{"node_type", "nt_diagram"}, {"diagram_type", type}, {"children", entries}}}};
}

// The first text becomes the title and the others plain texts, because `children` is still empty
// when the first object is built. {"Plan", "Set the goals"} gives one title and one text below it.
QJsonObject item(const QStringList& texts)
{
    QJsonArray children;
    for (const QString& text : texts)
        children.append(QJsonObject{{"node_type", children.isEmpty() ? "nt_title" : "nt_text"}, {"text", text}});
    return {{"node_type", "nt_diagram_item"}, {"children", children}};
}

QJsonArray items(const QVector<QStringList>& texts)
{
    QJsonArray list;
    for (const QStringList& one : texts)
        list.append(item(one));
    return list;
}

// One string for each item: its lines are joined by "|" and each is led by as many ">" as its
// level. An item "Plan" with one line below it reads "Plan|>Set the goals", so a wrong level shows
// up as well as a wrong word.
QStringList saidBy(const DiagramWords& words)
{
    QStringList said;
    for (const DiagramWords::Item& item : words.items) {
        said.append(QString());
        for (const DiagramWords::Line& line : item.lines)
            said.last() += (said.last().isEmpty() ? "" : "|") + QString(line.level, '>') + line.text;
    }
    return said;
}

// An empty list can mean that no draft could be made or that no design suits. In the first case
// `structure` is left untouched.
QVector<const Design*> offersFor(const DiagramWords& words, const Room& room, QString* structure = nullptr)
{
    const Design* model = designs().byId(1000);
    const std::optional<Draft> draft = Draft::make(words, room, designs().contentOf(*model));
    if (!draft)
        return {};
    if (structure)
        *structure = draft->structure;
    return diagramsFor(designs(), *draft, room);
}

Room roomOf(const QRectF& area)
{
    Room room;
    room.area = area;
    return room;
}

} // namespace

TEST(DiagramWords, areFoundInTexts)
{
    // Several texts become points, and a short one followed by a longer one is read as a title
    // with its explanation. A text that stands alone is split instead, at sentences, at numbers in
    // brackets or at line ends. A single sentence stays whole, and blank texts give no items.
    const struct {
        QStringList texts;
        QStringList said;
    } cases[] = {
        {{"Fast", "Cheap", "Good"}, {"Fast", "Cheap", "Good"}},
        {{"Plan", "Set the goals for the next year", "Build", "Make a small version that works"},
         {"Plan|>Set the goals for the next year", "Build|>Make a small version that works"}},
        {{"We met on Monday. Nobody came on Tuesday. It rained."},
         {"We met on Monday.", "Nobody came on Tuesday.", "It rained."}},
        {{"Steps: (1) open it (2) clean it (3) close it"}, {"Steps:", "(1) open it", "(2) clean it", "(3) close it"}},
        {{"提高质量\r降低成本\r扩大市场"}, {"提高质量", "降低成本", "扩大市场"}},
        {{"One sentence only."}, {"One sentence only."}},
        {{"  ", ""}, {}},
    };
    for (const auto& one : cases)
        EXPECT_EQ(saidBy(DiagramWords::ofTexts(one.texts)), one.said) << one.texts.join(" / ").toStdString();

    const QStringList apart{"Plan", "Build", "Make a small version", "Set the goals"};
    // The numbers are places in `apart`: text 3 explains text 0, and text 2 explains text 1,
    // although other texts lie between the first two.
    const QJsonArray items{QJsonArray{0, 3}, QJsonArray{1, 2}};
    EXPECT_EQ(saidBy(DiagramWords::ofTexts(apart, items)),
              (QStringList{"Plan|>Set the goals", "Build|>Make a small version"}));
    // Texts 1 and 2 are missing from this grouping, so it is dropped as a whole and all four stand
    // as points of their own.
    EXPECT_EQ(saidBy(DiagramWords::ofTexts(apart, {QJsonArray{0, 3}})), apart); // not all of them
}

TEST(DiagramWords, areReadFromTrees)
{
    // A span that has words and children is the centre: its own text comes first, then its parts
    // as further items.
    const QJsonObject parts{{"node_type", "nt_span"}, {"text", "Values"}, {"children", items({{"Care"}, {"Craft"}})}};
    const DiagramWords centre = DiagramWords::read(document({parts}));
    EXPECT_EQ(saidBy(centre), (QStringList{"Values", "Care", "Craft"}));
    EXPECT_EQ(centre.structure, Structure::centre);

    // A whole diagram as the only entry of another one. The inner type decides, so the result is a
    // cycle although the outer type is the default one.
    const DiagramWords inner =
        DiagramWords::read(document({document(items({{"A", "a1", "a2"}, {"B"}}), "dt_cir")["root_node"]}));
    EXPECT_EQ(saidBy(inner), (QStringList{"A|>a1|>a2", "B"}));
    EXPECT_EQ(inner.structure, Structure::cycle);

    // Levels without words of their own add none below them.
    const QJsonObject wordless{{"node_type", "nt_span"}, {"children", items({{"Care"}, {"Craft"}, {"Calm"}})}};
    // Here the words lie under an item, an outline, a lead and a span without text. The three
    // points must still come out at the top level, beside "Values" and not below it.
    const QJsonObject lead{{"node_type", "nt_span"}, {"text", "Values"}, {"children", QJsonArray{wordless}}};
    const QJsonObject outline{{"node_type", "nt_outline"}, {"children", QJsonArray{lead}}};
    EXPECT_EQ(saidBy(DiagramWords::read(
                  document({QJsonObject{{"node_type", "nt_diagram_item"}, {"children", QJsonArray{outline}}}}))),
              (QStringList{"Values", "Care", "Craft", "Calm"}));

    // What is handed to clients reads the same when it comes back.
    EXPECT_EQ(saidBy(DiagramWords::read(inner.toJson())), saidBy(inner));
    EXPECT_TRUE(DiagramWords::read({}).items.isEmpty());
}

TEST(DiagramOffers, followTheStructureOfThePoints)
{
    const Room room = roomOf({48, 120, 864, 380});
    // Leading numbers and words of order, in English or Chinese, make steps. Three points with
    // neither are parallel, and a pair of before and after is a contrast.
    const struct {
        QVector<QStringList> texts;
        QString structure;
    } cases[] = {
        {{{"1. Open the case"}, {"2. Remove the battery"}, {"3. Close it"}}, Structure::steps},
        {{{"First, open the case"}, {"Then remove the battery"}, {"Finally, close it"}}, Structure::steps},
        {{{"首先打开外壳"}, {"然后取出电池"}, {"最后合上外壳"}}, Structure::steps},
        {{{"Low prices"}, {"Good advice"}, {"Short ways"}}, Structure::parallel},
        {{{"Before", "Nine days"}, {"After", "Two days"}}, Structure::contrast},
    };
    for (const auto& one : cases) {
        QString found;
        const QVector<const Design*> offers = offersFor(DiagramWords::read(document(items(one.texts))), room, &found);
        ASSERT_GE(offers.size(), 5) << one.texts.first().first().toStdString();
        EXPECT_EQ(found, one.structure) << one.texts.first().first().toStdString();
        EXPECT_EQ(offers.first()->structure, one.structure);
        // A set holds each arrangement once, so equal sizes mean that no arrangement is offered
        // twice.
        QSet<QString> styles;
        for (const Design* design : offers)
            styles.insert(design->arrangement);
        EXPECT_EQ(styles.size(), offers.size());
    }
}

TEST(DiagramOffers, holdACentreWithManyParts)
{
    // The ten texts form one entry, a title with nine lines. As there is no other entry, the title
    // is expected to become the centre and each line an item of its own, which is why saidBy
    // returns the texts without a level mark.
    QStringList texts{"The common issues are:"};
    for (int i = 0; i < 9; ++i)
        texts.append(QString("Issue %1").arg(QChar('A' + i)));
    const DiagramWords words = DiagramWords::read(document({item(texts)}));
    EXPECT_EQ(saidBy(words), texts);
    EXPECT_EQ(words.structure, Structure::centre);
    EXPECT_FALSE(offersFor(words, roomOf({48, 120, 864, 380})).isEmpty());
}

TEST(DiagramMaking, keepsEveryWordWithinTheArea)
{
    Painters painters;
    DiagramMaker maker(designs(), painters);
    QStringList many;
    // The letters run from B to K, so each point differs from the others and a lost one is
    // noticed.
    for (int i = 1; i <= 10; ++i)
        many.append(QString("Point %1 says something that needs a few words").arg(QChar('A' + i)));
    const struct {
        DiagramWords words;
        QRectF area;
    } cases[] = {
        {DiagramWords::read(
             document(items({{"Research", "Interviews", "Survey"}, {"Design", "Sketches"}, {"Launch", "Fair"}}))),
         {48, 120, 864, 380}},
        {DiagramWords::ofTexts(many), {48, 120, 864, 380}},
        {DiagramWords::ofTexts({"Customers wait nine days", "Nobody owns the answers", "A list would help"}),
         {500, 120, 400, 380}},
    };
    for (const auto& one : cases) {
        const QVector<const Design*> offers = offersFor(one.words, roomOf(one.area));
        ASSERT_GE(offers.size(), 3);
        // Three designs for each of the three cases, so nine slides are made. The assertion above
        // makes sure that there are as many.
        for (const Design* design : offers.mid(0, 3)) {
            QEventLoop loop;
            DiagramMaker::Made made;
            maker.make({one.words, roomOf(one.area), design}, [&](const DiagramMaker::Made& done) {
                made = done;
                loop.quit();
            });
            loop.exec();
            const std::optional<SlideFile> file = SlideFile::open(made.file);
            ASSERT_TRUE(file) << design->file.toStdString();
            QString said;
            for (const SlideShape& shape : readSlide(*file).shapes) {
                // The line end keeps the words of neighbouring shapes apart, so a line that was
                // torn over two shapes is not found by chance.
                said += shape.text() + '\n';
                // A box may stick out of the area by 2 on each side.
                EXPECT_TRUE(grown(one.area, 2).contains(shape.box)) << design->file.toStdString();
            }
            for (const DiagramWords::Item& item : one.words.items)
                for (const DiagramWords::Line& line : item.lines)
                    EXPECT_TRUE(said.contains(line.text))
                        << line.text.toStdString() << " in " << design->file.toStdString();
            // None of the cases has these words, so they would be text that nobody asked for.
            EXPECT_FALSE(said.contains("Say one thing"));
            EXPECT_FALSE(made.picture.isNull());
        }
    }
}

// Discs stay round where the area is higher than the design.
TEST(DiagramMaking, keepsWordsWithinDiscs)
{
    const DiagramWords words = DiagramWords::read(document(QJsonArray{
        QJsonObject{{"node_type", "nt_diagram_item"},
                    {"text", "As well as some changes sought by the parties, these will be made to all awards"},
                    {"children", items({{"Drafting changes"}, {"Clear examples"}, {"An index"}})}}}));
    const Room room = roomOf({48, 100, 500, 420});
    const std::optional<Draft> draft = Draft::make(words, room, designs().contentOf(*designs().byId(1000)));
    Measure measure;
    int discs = 0;
    for (const Design& design : designs().all()) {
        if (!design.isDiagram() || design.structure != Structure::centre)
            continue;
        const std::optional<Plan> plan =
            planSlide(draft->content, draft->reading, design, stageIn(*draft, room), measure);
        // A design that can't take the words has no plan and is passed over with an empty list. Of
        // the others only texts whose place is square in the design are checked, and these must
        // stay square in the planned slide, too.
        for (const PlannedText& text : plan ? plan->texts : QVector<PlannedText>())
            if (const Place& disc = *design.place(text.place.role, text.place.item); isSquare(disc.box)) {
                ++discs;
                EXPECT_TRUE(isSquare(text.place.box)) << design.file.toStdString();
            }
    }
    // Designs without a plan or a square place check nothing, so at least one disc must have been
    // seen.
    EXPECT_GT(discs, 0);
}

TEST(DiagramMaking, samplesCanBeReadOnDarkSlides)
{
    // Three points with empty titles, so the words found in the slide later on are samples and not
    // the caller's.
    QJsonObject empty = document(items({{""}, {""}, {""}}));
    // The colours travel within the words: neither the room nor the design passes them on to the
    // maker.
    empty["theme"] = QJsonObject{{"color", QJsonArray{0x000000, 0x14284B, 0x222222, 0x333333, 0xE08020, 0x30A060,
                                                      0x3080E0, 0xB050C0, 0xC04040, 0x909090, 0x8888FF, 0xFF88FF}}};
    const DiagramWords words = DiagramWords::read(empty);
    const Room room = roomOf({48, 120, 864, 380});
    const QVector<const Design*> offers = emptyDiagramsFor(designs(), words, room);
    ASSERT_FALSE(offers.isEmpty());
    Painters painters;
    DiagramMaker maker(designs(), painters);
    QEventLoop loop;
    DiagramMaker::Made made;
    maker.make({words, room, offers.first()}, [&](const DiagramMaker::Made& done) {
        made = done;
        loop.quit();
    });
    loop.exec();
    const std::optional<SlideFile> file = SlideFile::open(made.file);
    ASSERT_TRUE(file);
    const Theme theme(*file);
    int texts = 0;
    for (const pugi::xml_node run : descendants(file->shapeTree(), "a:r")) {
        const QString text = run.child("a:t").text().get();
        if (text.size() < 3) // a number, on a ground of its own
            continue;
        ++texts;
        // The colour may be a reference, so it is resolved with the theme of the finished file.
        // More than half the lightness is what a dark ground asks for.
        EXPECT_GT(theme.colorIn(run.child("a:rPr").child("a:solidFill")).lightnessF(), 0.5) << text.toStdString();
    }
    // Keeps the test from passing on a slide that has no sample texts, or hardly any.
    EXPECT_GE(texts, 6);
}
