// Diagrams, and texts that are to become one, as pages and services are told of them.
#include "zenpando/beautify/info/diagram_info.h"

#include "zenpando/beautify/info/diagrams_test.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/slides/slide_diagrams.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/unit_key.h"

#include "host/testing/hostfixture.h"

#include <QCoreApplication>
#include <QDir>
#include <QJsonArray>

using namespace BEAUTIFYDOCUMENT;

namespace
{

class DiagramInfo : public HostFixture
{
};

// One shape entry of a reading. The text range is nested twice: a list for the shape, and in it
// the ranges, each with start, end, a 1 and further properties.
QJsonObject textUnit(const QString& type, const QString& index, int start, int end, const QJsonObject& more = {})
{
    // Held as a QJsonValue, because braces around a QJsonArray may copy the array instead of
    // nesting it.
    const QJsonValue range = QJsonArray{start, end, 1, more};
    const QJsonValue ofShape = QJsonArray{range};
    return {{"label", QJsonObject{{TagKey::unitType, type}, {TagKey::unitIndex, index}}},
            {"shape_id", QJsonArray()},
            {"text_range", QJsonArray{ofShape}}};
}

// 36 characters in four paragraphs, which start at 0, 7, 20 and 25.
const QString twoLevels = "1.Plan\rAsk everyone\r2.Do\rStart small";

QJsonObject readingOfTwoLevels(const QString& letter, int lastEnd = 36)
{
    // The ends are exclusive and leave out the returns: "1.Plan" takes 0 to 6, the return stands
    // at 6, and the next range starts at 7. The title ranges include the typed number, which is
    // named again as their bullet.
    return {{"shapes", QJsonArray{textUnit(letter + "_h_a", "1_1_1", 0, 6, {{"bulletCustom", "1."}}),
                                  textUnit(letter + "_h_f", "1_1_1", 7, 19),
                                  textUnit(letter + "_h_a", "1_2_1", 20, 24, {{"bulletCustom", "2."}}),
                                  textUnit(letter + "_h_f", "1_2_1", 25, lastEnd)}}};
}

// Writes a tree as one line: the node's own text, with # before a title, then each child in
// brackets. An item with a title and a text reads [#Plan][Ask everyone].
std::string outlineOf(const beautify_common_data::TreeNodeBase& node)
{
    using namespace beautify_common_data;
    const auto* span = dynamic_cast<const Span*>(&node);
    std::string text = span ? (dynamic_cast<const Title*>(span) ? "#" : "") + span->text.toStdString() : "";
    if (const auto* branch = dynamic_cast<const OutLine*>(&node))
        text = branch->text.toStdString();
    if (const auto* container = dynamic_cast<const ContainerNode*>(&node))
        for (const auto& child : container->children())
            text += '[' + outlineOf(*child) + ']';
    return text;
}

} // namespace

TEST_F(DiagramInfo, namesKindItemsAndContentOfEveryDiagramOfTheService)
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/service-data");
    const QFileInfoList files = folder.entryInfoList({"*diagram*.pptx"});
    // Without this the loop would pass on an empty folder.
    ASSERT_GT(files.size(), 10);
    for (const QFileInfo& file : files) {
        if (file.fileName().startsWith("icon-")) // one shows a diagram
            continue;
        SCOPED_TRACE(qPrintable(file.fileName()));
        const Deck design = deckFrom(readFile(file.filePath()));
        QString key;
        // Keeps the first key that is not empty; shapes may come before it that belong to no unit.
        for (Shape* shape : design.on(1).shapes().range())
            key = key.isEmpty() ? unitKey(&shape->drawing()) : key;
        QVariantMap info;
        ASSERT_EQ(slideDiagramInfoAt(&design.presentation(), 1, key, &info), S_OK);
        // The fourth part of the key, between the stars, is the letter, whose short name is the
        // entry that holds the items.
        const QVariant items = at(info, unitTypeShortName(key.section('*', 3, 3)) + "/cpl");
        EXPECT_EQ(at(items, "cnt").toInt(), KBeautifySlide(&design.on(1)).itemCount());
        // No item may be listed without a title, a text or a picture.
        for (const QVariant& item : at(items, "cpls").toList())
            EXPECT_GT(at(item, "tit/cnt").toInt() + at(item, "txt/cnt").toInt() + at(item, "pic/cnt").toInt(), 0);
    }
}

TEST_F(DiagramInfo, tellsTheVersionAndListsItemsInTheOrderOfTheirIndexesAsTexts)
{
    Deck made = deck().slide();
    asUnit(made.shape().text("Two\rlines"), "l_h_f", "1_2_1");
    asUnit(made.shape().text("Tenth"), "l_h_f", "1_10_1");
    asUnit(made.shape(), "l_h_i", "1_2_1");
    asUnit(made.shape().text("Odd"), "l_h_f", "1_x_y");

    QVariantMap info;
    ASSERT_EQ(operations().getSlideDiagramInfo(made.on(1), diagramKey("l"), info), S_OK);
    EXPECT_EQ(textAt(info, "tdx"), "7");
    EXPECT_EQ(textAt(info, "version"), "2.0");
    EXPECT_TRUE(info.contains("scheme"));
    EXPECT_EQ(textAt(info, "seq/diagCnt"), "none");
    // Compared as texts, 1_10_1 comes before 1_2_1, so "Tenth" with its 5 characters is item 0.
    // "Two\rlines" follows with one count for each paragraph, 3*5.
    EXPECT_EQ(textAt(info, "seq/cpl/cpls/0/txt/ppcCnt"), "5");
    EXPECT_EQ(textAt(info, "seq/cpl/cpls/1/txt/ppcCnt"), "3*5");
    // The number unit of the same item does not show up beside the text.
    EXPECT_EQ(at(info, "seq/cpl/cpls/1").toMap().keys(), QStringList{"txt"});

    made.shape(1, 2).tags().add(TagKey::tagVersion, "3.0");
    QVariantMap newer;
    // A key that matches no unit must leave the map empty, which also lets the next call start
    // from a clean one.
    EXPECT_EQ(operations().getSlideDiagramInfo(made.on(1), "diagram*7*l1-1*l", newer), E_FAIL);
    EXPECT_TRUE(newer.isEmpty());
    ASSERT_EQ(operations().recognizedSlideDiagramInfo(made.on(1), diagramKey("l"), newer), S_OK);
    EXPECT_EQ(textAt(newer, "version"), "3.0");
    EXPECT_FALSE(newer.contains("scheme"));

    KBeautifySlide plain(&made.on(1));
    EXPECT_FALSE(hasChartMapOrIconContent(plain));
    asUnit(made.shape(), "α", "1");
    // The same slide object now answers differently, so the shape added since the first call is
    // seen.
    EXPECT_TRUE(hasChartMapOrIconContent(plain));
}

TEST_F(DiagramInfo, aRecognisedListBecomesATreeOfItems)
{
    Deck made = deck().slide().textBox(twoLevels);
    // The same reading under four letters: items that hold their leaves, the leaves without items,
    // one span for each branch with its texts joined, and for a contrast no children at all.
    const std::pair<const char*, const char*> cases[] = {{"l", "[[#Plan][Ask everyone]][[#Do][Start small]]"},
                                                         {"n", "[#Plan][Ask everyone][#Do][Start small]"},
                                                         {"p", "[Plan\rAsk everyone][Do\rStart small]"},
                                                         {"r", ""}};
    for (const auto& [letter, outline] : cases) {
        QJsonObject json;
        ASSERT_EQ(buildCommonDataTree(&made.lastShape(), readingOfTwoLevels(letter), &json), S_OK) << letter;
        beautify_common_data::Root tree;
        // The tree is read back from the JSON, so the outline checks both the writing and the
        // reading.
        ASSERT_TRUE(tree.fromJson(json));
        EXPECT_EQ(outlineOf(*tree.rootNode), outline);
    }

    QVariantMap info;
    ASSERT_EQ(getTextToSmartArtInfo(&made.lastShape(), readingOfTwoLevels("m"), &info), S_OK);
    EXPECT_EQ(textAt(info, "stp/cpl/cnt"), "2");
    // "Plan" has 4 characters, so the typed "1." is not counted; "Start small" has 11.
    EXPECT_EQ(textAt(info, "stp/cpl/cpls/0/tit/ppcCnt"), "4");
    EXPECT_EQ(textAt(info, "stp/cpl/cpls/1/txt/ppcCnt"), "11");

    KBeautifySlide slide(&made.on(1));
    const KPandoBeautifyUnit* diagram = slide.addStoreUnits(&made.lastShape());
    ASSERT_TRUE(diagram);
    EXPECT_EQ(diagram->children().size(), 2U);
    // Changed text makes the stored units useless: the range ends belong to the old one, and no
    // diagram comes back.
    made.text("Typed since then");
    EXPECT_FALSE(KBeautifySlide(&made.on(1)).addStoreUnits(&made.lastShape()));
}

TEST_F(DiagramInfo, aReadingThatDoesNotFitTheTextIsRefused)
{
    const Deck made = deck().slide().textBox(twoLevels);
    // One reading ends a character past the 36 of the text, one ends at 3 although it starts at
    // 25, one is empty, and the last holds a lone text that belongs to no diagram.
    for (const QJsonObject& reading : {readingOfTwoLevels("l", 37), readingOfTwoLevels("l", 3), QJsonObject(),
                                       QJsonObject{{"shapes", QJsonArray{textUnit("f", "1", 0, 6)}}}}) {
        QJsonObject tree;
        QVariantMap info;
        EXPECT_EQ(buildCommonDataTree(&made.lastShape(), reading, &tree), E_FAIL);
        EXPECT_EQ(getTextToSmartArtInfo(&made.lastShape(), reading, &info), E_FAIL);
        // Both calls have to leave their results untouched when they fail.
        EXPECT_TRUE(tree.isEmpty() && info.isEmpty());
    }
}

TEST_F(DiagramInfo, theParagraphsOfATextSlideAreReadAsAList)
{
    Deck made = deck().slide().tagged(TagKey::slideType, "text").textBox("Plan\rDo\rCheck");
    made.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue).tagged(TagKey::unitType, "f");
    Shape& body = made.lastShape();

    int count = 0;
    EXPECT_EQ(textToSmartArtItemCount(&body, &count), S_OK);
    EXPECT_EQ(count, 3);
    QVariantMap request;
    fillDiagramRequestInfo(&body, &request);
    // The count is passed as text here, while textToSmartArtItemCount gives a number.
    EXPECT_EQ(request, (QVariantMap{{"unitType", "l"}, {"dgmItemCnt", "3"}}));
    QVariantMap info;
    slideDiagramMatchInfoAt(&made.presentation(), 1, info);
    EXPECT_EQ(textAt(info, "seq/itms/0/cpl/cnt"), "3");
    EXPECT_EQ(textAt(info, "diagCnt"), "single");

    // With a diagram unit on the slide, its body text is no longer taken for a list.
    asUnit(made.shape().text("Item"), "l_h_f", "1_1_1");
    // Emptied so that the last check proves that neither of the following calls wrote anything.
    info.clear();
    EXPECT_EQ(getShapeTextToSmartArtInfo(&body, &info), E_FAIL);
    slideDiagramMatchInfoAt(&made.presentation(), 1, info);
    EXPECT_TRUE(info.isEmpty());
}

TEST_F(DiagramInfo, aNumberDiagramTellsItsValuesAndIcons)
{
    Deck made = numberDeck();
    made.shape(1, 1).tags().add(TagKey::numValue, "12.5");
    // An item with an icon of its own: its visuals lie a level deeper.
    addVisual(made, "deep", "ε_h_h_h_i", "1_4_7_1_1", 8);
    asUnit(made.shape(), "ε_h_x", "1_4_1", {{TagKey::iconFileId, "sun"}});

    const QVariantMap info = operations().numDiagramItemInfoOfSlide(made.on(1), diagramKey("ε"));
    EXPECT_EQ(textAt(info, "diagramType"), "ε");
    EXPECT_EQ(at(info, "itemInfo"), (QVariantMap{{"cur", 4}, {"normalItemCnt", 7}}));
    EXPECT_EQ(at(info, "num/0/numValues").toList().size(), 1);
    EXPECT_EQ(at(info, "num/0/numValues/0"),
              (QVariantMap{{"numid", "1"}, {"value", 12.5F}, {"iconid", "star"}, {"icontype", 2}}));
    EXPECT_TRUE(at(info, "num/0/itemIcon").toMap().isEmpty());
    // A value without an icon has no icon entries at all, rather than empty ones.
    EXPECT_EQ(at(info, "num/1/numValues/0"), (QVariantMap{{"numid", "2"}, {"value", 40.F}}));
    EXPECT_EQ(textAt(info, "num/2/numValues/0/iconid"), "man");
    // The icon of the fourth item belongs to the item itself, so it stands under itemIcon and not
    // among the values.
    EXPECT_EQ(textAt(info, "num/3/itemIcon/id"), "sun");
    EXPECT_TRUE(at(info, "num/3/itemIcon/bindID").toString().endsWith("*ε_h_x*1_4_1"));
    EXPECT_EQ(textAt(info, "iconStyle"), "1");
    // Both ways of asking must give the same map, down to the last entry.
    EXPECT_EQ(operations().recognizedNumDiagramItemInfo(made.on(1), diagramKey("ε")), info);
    EXPECT_TRUE(operations().numDiagramItemInfoOfSlide(made.on(1), diagramKey("l")).isEmpty());

    QVariantMap units;
    ASSERT_EQ(operations().getSlideDiagramInfo(made.on(1), diagramKey("ε"), units), S_OK);
    // One word for each of the four items; the fourth, with the icon of its own, has false.
    EXPECT_EQ(textAt(units, "num/cpl/hnv"), "true true true false");
    EXPECT_EQ(at(units, "num/cpl/cpls/1").toMap().keys(), QStringList{"txt"});
}

TEST_F(DiagramInfo, iconsOfOneFileGetOneIdentityWithoutAStep)
{
    Deck made = deck().slide();
    int number = 0;
    // Four shapes share two icon files in turn, so the first and third show the cat.
    for (const char* file : {"cat", "dog", "cat", "dog"})
        asUnit(made.shape(), "ζ_h_x", QString("1_1_%1").arg(++number),
               {{TagKey::diagramModelType, "creativeNum"}, {TagKey::iconFileId, file}, {TagKey::iconStyle, "1"}});
    // Set before the reading, because the tags get their identities during it, and that must
    // neither mark the document as changed nor add an undo step.
    made.tool().setSaved(true);
    const int steps = made.tool().undoCount();

    const QVariantMap info = operations().numDiagramItemInfoOfSlide(made.on(1), diagramKey("ζ"));
    EXPECT_EQ(textAt(info, "itemInfo/cur"), "2");
    // The identity is read from the third shape's tags and leads to the entry of its file.
    EXPECT_EQ(textAt(info, "icons/" + made.shape(1, 3).tags().value(TagKey::iconIdentity) + "/iconId"), "cat");
    // A second reading must find the same identities instead of giving out new ones.
    EXPECT_EQ(operations().numDiagramItemInfoOfSlide(made.on(1), diagramKey("ζ")), info);
    EXPECT_TRUE(made.tool().isSaved());
    EXPECT_EQ(made.tool().undoCount(), steps);
}
