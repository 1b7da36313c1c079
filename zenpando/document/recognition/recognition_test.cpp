// What services say of slides, and how features see slides by it.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Single quotes stand for double ones to keep the tests readable, so the texts can't contain an
// apostrophe. Bad JSON fails the test, which then goes on with an empty array.
QJsonArray json(const QString& text)
{
    const QJsonDocument document = QJsonDocument::fromJson(QString(text).replace('\'', '"').toUtf8());
    EXPECT_TRUE(document.isArray()) << text.toStdString();
    return document.array();
}

// The ids and the further members go in as raw JSON: more must begin with a comma, and shapeIds
// may hold several ids or even a wrong value such as 'x'.
QString unit(const QString& type, const QString& index, const QString& shapeIds, const QString& more = {})
{
    return QString("{'label': {'OVO_VQ_UNIT_TYPE': '%1', 'OVO_VQ_UNIT_INDEX': '%2'}, 'shape_id': [%3]%4}")
        .arg(type, index, shapeIds, more);
}

QString reading(const QString& kind, const QString& slideType, const QStringList& units)
{
    return QString("{'recType': '%1', 'label': {'OVO_VQ_SLIDE_TYPE': '%2'}, 'shapes': [%3]}")
        .arg(kind, slideType, units.join(','));
}

SlideRecContext recognized(_Slide& slide, const QStringList& readings)
{
    SlideRecContext recognition;
    recognition.loadShapes(slide, json('[' + readings.join(',') + ']'));
    return recognition;
}

QString id(const Shape& shape)
{
    return QString::number(shape.id());
}

} // namespace

// Of the four readings, the first knows just the second shape, the next two know the first shape,
// and the last is empty.
TEST(Recognition, offersSeveralReadings)
{
    Deck one = deck().slide().shape().shape();
    const int slide = one.on(1).id();
    const int shape = one.shape(1, 1).id();
    SlideRecContext recognition =
        recognized(one.on(1), {reading("old", "title", {unit("a", "1", id(one.lastShape()))}),
                               reading("normal", "text", {unit("f", "2", "7," + id(one.shape(1, 1)))}),
                               reading("group", "contents", {unit("i", "3", id(one.shape(1, 1)))}), "{}"});
    ASSERT_EQ(recognition.readings().size(), 4);
    EXPECT_EQ(recognition.slide(), &one.on(1));
    // The first reading is current and says "title", yet the slide's type comes from the "normal"
    // one.
    EXPECT_EQ(recognition.slideType(slide), "text");
    EXPECT_EQ(recognition.currentUnit().recType, "old");
    EXPECT_FALSE(recognition.hasShapeInCurrentUnit(slide, shape));
    // With the last argument true, a shape that the current reading lacks is looked up in the
    // others, and the "2" of the second reading comes before the "3" of the third. With false the
    // answer is empty.
    EXPECT_EQ(recognition.tagValueForShape(slide, shape, TagKey::unitIndex, true), "2");
    EXPECT_EQ(recognition.tagValueForShape(slide, shape, TagKey::unitIndex, false), "");
    EXPECT_EQ(recognition.tagValuesForShape(slide, shape, TagKey::unitIndex), (QStringList{"2", "3"}));
    recognition.setCurrentUnit(2);
    EXPECT_TRUE(recognition.hasShapeInCurrentUnit(slide, shape));
    EXPECT_EQ(recognition.tagValueForShape(slide, shape, TagKey::unitType, false), "i");
    // There are readings 0 to 3, so 4 is one too far, and the first becomes current again instead
    // of the third staying so.
    recognition.setCurrentUnit(4);
    EXPECT_EQ(recognition.currentUnit().index, 0);
    EXPECT_EQ(recognition.readings()[3].layoutType, 1);
    EXPECT_EQ(recognition.readings()[3].priority, -1);

    // A recognition answers for its own slide only, even when the shape id is one that it knows.
    for (const int other : {-1, slide + 1}) {
        EXPECT_EQ(recognition.slideType(other), "");
        EXPECT_TRUE(recognition.tagValuesForShape(other, shape, TagKey::unitIndex).isEmpty());
    }
    // Without any reading the layout type is -1, unlike the 1 of a reading that doesn't tell it.
    EXPECT_EQ(SlideRecContext().currentUnit().layoutType, -1);
    EXPECT_EQ(SlideRecContext().slideType(-1), "");
}

// Six units go in and two come out. The first has a range of two numbers, the second no label, the
// third no shape_id, and the fourth isn't an object. The fifth stays, as its 'x' is read as id 0.
TEST(Recognition, leavesBrokenUnitsOut)
{
    Deck one = deck().slide().textBox("text");
    const QString shape = id(one.lastShape());
    const SlideRecContext recognition = recognized(
        one.on(1), {reading("normal", "",
                            {unit("a", "1", shape, ", 'text_range': [[[0, 4, 1], [5, 6]]]"), "{'shape_id': [1]}",
                             "{'label': {}}", "7", unit("b", "2", "'x'", ", 'text_range': [], 'with_group': " + shape),
                             unit("h", "3", shape, ", 'merge_textrange_idxs': [[0, 1], 'x']")})});
    const QVector<BeautifyUnitExtInfo>& units = recognition.currentUnit().units;
    ASSERT_EQ(units.size(), 2);
    EXPECT_EQ(units[0].shapeIds, QVector<int>{0});
    // The unit of type b names the text box in with_group, which makes the h unit that holds the
    // box overlying, not b itself.
    EXPECT_FALSE(units[0].overlying);
    EXPECT_TRUE(units[1].overlying);
    // A merge group that isn't an array stays as an empty one, so the groups keep their positions.
    EXPECT_EQ(units[1].mergeGroups, (QVector<QVector<int>>{{0, 1}, {}}));
}

TEST(Recognition, tellsHowTextsAreBuilt)
{
    // What counts is how many ranges each level has: one of level 1 and two of level 2 give
    // "one_multi". Without level 1 the outline is invalid, and level 9 isn't counted. In the last
    // case both starts lie outside the text, but their levels still count.
    const std::pair<const char*, const char*> cases[] = {{"[0,1,1],[2,3,2],[4,5,2]", "one_multi"},
                                                         {"[0,1,1],[2,3,1]", "multi"},
                                                         {"[0,1,1],[2,3,2],[4,5,3]", "one_one_one"},
                                                         {"[0,1,2]", "invalid"},
                                                         {"[0,1,1],[9,9,9]", "one"},
                                                         {"[-5,1,1],[99,4,2]", "one_one"}};
    for (const auto& [ranges, outline] : cases) {
        Deck one = deck().slide().textBox("a\rb\rc");
        const QString shape = id(one.lastShape());
        const QString text = QString(", 'text_range': [[%1]]").arg(ranges);
        const SlideRecContext recognition =
            recognized(one.on(1), {reading("normal", "",
                                           {unit("l_a", "1", shape, text), unit("i", "1", shape, text),
                                            unit("", "1", "99"), unit("a", "1", shape, text)})});
        const QVector<BeautifyUnitExtInfo>& units = recognition.currentUnit().units;
        ASSERT_EQ(units.size(), 4);
        EXPECT_EQ(units[0].outlineType, outline);
        // A type that bears no text gets no outline, not even "invalid".
        EXPECT_EQ(units[1].outlineType, "");
        // This unit is like the first, but stands behind the one without type, where the
        // assignment stops.
        EXPECT_EQ(units[3].outlineType, "");
    }
}

TEST(Recognition, paragraphsToComeMoveTheOthers)
{
    Deck one = deck().slide().textBox("0123456789");
    const QString shape = id(one.lastShape());
    // The text's own bullet is numbered, so it shows which ranges ask the text and which keep what
    // they were told.
    one.lastShape().textFrame().textRange().paragraphFormat().setBulletKind(BulletNumbered);
    const QString split = ", 'text_range': [[[0, 4, 1, {'split': true, 'bulletType': 0}], [5, 9, 1]]]";
    const auto placesOf = [](const BeautifyTextRanges& ranges) {
        return QString("%1-%2 %3-%4").arg(ranges[0].start).arg(ranges[0].end).arg(ranges[1].start).arg(ranges[1].end);
    };
    for (const bool isShared : {false, true}) {
        QStringList units{unit("f", "1", shape, split)};
        // A second unit with the same shape makes the shape shared, and then the positions must
        // not move.
        if (isShared)
            units += unit("f", "2", shape, split);
        const SlideRecContext recognition = recognized(one.on(1), {reading("normal", "", units)});
        const BeautifyUnitExtInfo& text = recognition.currentUnit().units[0];
        EXPECT_EQ(placesOf(text.paragraphs[0]), "0-4 5-9");
        // The split lengthens the first range by one character, from 0-4 to 0-5, and pushes 5-9 to
        // 6-10.
        EXPECT_EQ(placesOf(text.secondaryParagraphs[0]), isShared ? "0-4 5-9" : "0-5 6-10");
        // The told 0 stays although the paragraph is numbered; the second range told nothing and
        // takes the 2 from the text. The list as told keeps its -1.
        EXPECT_EQ(text.secondaryParagraphs[0][0].bulletType, 0);
        EXPECT_EQ(text.secondaryParagraphs[0][1].bulletType, 2);
        EXPECT_EQ(text.paragraphs[0][1].bulletType, -1);
    }
}

TEST(Recognition, oneIsInForce)
{
    Deck one = deck().slide().shape().slide().shape().shape();
    ShapeRange({&one.shape(2, 1), &one.shape(2, 2)}).group();
    // Taken from the group after grouping, so that the lookup by id below has to reach inside the
    // group.
    Shape* member = one.shape(2, 1).groupItems().item(1);
    const QJsonArray answer = json('[' + reading("normal", "contents", {unit("a", "1", id(*member))}) + ']');

    // Expects that no earlier test left a recognition in force. This one clears its own by the
    // load without readings near its end.
    EXPECT_EQ(loadSlideRecData(&one.on(2), answer), nullptr);
    const KPandoBeautifyUnit unit(member);
    EXPECT_EQ(unit.queryRecognitionTag(TagKey::unitType), "a");
    EXPECT_EQ(unit.queryRecognitionTags(TagKey::unitType), QStringList("a"));
    EXPECT_TRUE(unit.isInCurrentRecognizedUnit());
    EXPECT_FALSE(KPandoBeautifyUnit(&one.shape(1, 1)).isInCurrentRecognizedUnit());
    EXPECT_EQ(KBeautifySlide(&one.on(2)).slideType(), "contents");
    // The recognition belongs to the second slide, so its "contents" must not show up on the
    // first.
    EXPECT_EQ(KBeautifySlide(&one.on(1)).slideType(), "text");
    ASSERT_TRUE(findRecognizedShape(member->id()));
    EXPECT_EQ(&findRecognizedShape(member->id())->api(), member);
    {
        // A null store in a scope hides the recognition, even from a unit object made before; it
        // is back once the block ends.
        const KRecognitionStoreScope other(nullptr);
        EXPECT_EQ(findRecognizedShape(member->id()), nullptr);
        EXPECT_EQ(unit.queryRecognitionTag(TagKey::unitType), "");
    }
    EXPECT_TRUE(unit.isInCurrentRecognizedUnit());
    one.on(2).remove();
    // The recognition is still in force here, but its slide is gone, and it answers null instead
    // of a stale pointer.
    EXPECT_EQ(currentRecognition().slide(), nullptr);
    // Loading without readings still hands back the former recognition, which the test holds on to
    // for its last check.
    const RecognitionStore store = loadSlideRecData(&one.on(1), {});
    ASSERT_TRUE(store);
    EXPECT_EQ(currentRecognition().slideId(), -1);
    one = deck();
    EXPECT_EQ(store->slide(), nullptr); // its presentation is gone
}

TEST(Recognition, unitsComeFromItInPlaceOfTags)
{
    Deck one = deck().slide();
    // The tags are there to be overruled: neither type "z" nor template index "7" may appear while
    // the recognition is in force.
    for (const char* name : {"title", "text", "other text", "both", "old"})
        one.textBox(name).tagged(TagKey::unitType, "z").tagged(TagKey::templateIndex, "7");
    const auto idOf = [&](int number) { return id(one.shape(1, number)); };
    // Two units share the fourth box by ranges: b has characters 0 to 1, "bo", and c has 2 to 3,
    // "th".
    const QString split = ", 'text_range': [[[%1, %2, 1]]]";
    const KRecognitionStoreScope scope(std::make_shared<SlideRecContext>(recognized(
        one.on(1), {reading("normal", "", {}),
                    reading("group", "",
                            {QString("{'shape_id': [%1], 'label': {'OVO_VQ_UNIT_TYPE': 'l_h_a', 'OVO_VQ_UNIT_INDEX': "
                                     "'1_1_1', 'OVO_VQ_UNIT_RELATE_UNITID': %2}}")
                                 .arg(idOf(1), idOf(2)),
                             unit("l_h_f", "1_2_1", idOf(2)), unit("l_h_f", "1_1_1", idOf(3)),
                             unit("b", "1", idOf(4), split.arg(0).arg(1)), unit("c", "1", idOf(4), split.arg(2).arg(3)),
                             unit("g", "1", idOf(1) + ',' + idOf(2) + ',' + idOf(3)), unit("", "1", idOf(5)),
                             unit("e", "1", "4711")})})));
    KBeautifySlide slide(&one.on(1));
    slide.refreshUnits();
    EXPECT_TRUE(slide.units().empty()); // so says the first reading

    // Taken out of force to see what the tags alone give. The current reading is changed through
    // the pointer meanwhile, and counts once the store is back.
    const RecognitionStore store = swapRecognitionStore(nullptr);
    store->setCurrentUnit(1);
    slide.refreshUnits();
    EXPECT_TRUE(slide.units().empty()); // none of the tags is a unit's
    swapRecognitionStore(store);
    slide.refreshUnits();

    const auto textOf = [&](const char* type, const char* index) {
        const KPandoBeautifyUnit* found = slide.findUnit(type, index);
        return found ? found->unitText() : "none";
    };
    EXPECT_EQ(textOf("l_h_a", "1_1_1"), "title");
    // The reading gives 1_1_1 to the third box and 1_2_1 to the second. But the title names the
    // second box as related, so that one gets the title's index and the two texts change places.
    EXPECT_EQ(textOf("l_h_f", "1_1_1"), "text");
    EXPECT_EQ(textOf("l_h_f", "1_2_1"), "other text");
    // The unit above holds the title and its related text, not the third box.
    EXPECT_EQ(slide.findUnit("l_h", "1_1")->shapes(), (std::vector<Shape*>{&one.shape(1, 1), &one.shape(1, 2)}));
    EXPECT_EQ(textOf("b", "1") + textOf("c", "1"), "both");
    // A unit that is only part of a box has no single shape to offer, though its text can be read.
    EXPECT_EQ(slide.findUnit("b", "1")->shape(), nullptr);
    EXPECT_EQ(textOf("g", "1"), "title\rtext\rother text");
    // No shape has the id 4711, so no unit comes of it, and the tagged type doesn't step in
    // either.
    EXPECT_EQ(textOf("e", "1") + textOf("z", "1"), "nonenone");
    EXPECT_EQ(slide.findUnit("l", "1")->templateIndex(), "");

    // The fifth box counts as known as well, although its unit has no type.
    EXPECT_FALSE(hasPlainShapes(&one.on(1)));
    one.shape("new");
    bool allPlain = true;
    // The new shape is in no reading and so is plain, while the five boxes keep allPlain false.
    EXPECT_TRUE(hasPlainShapes(&one.on(1), &allPlain));
    EXPECT_FALSE(allPlain);
}
