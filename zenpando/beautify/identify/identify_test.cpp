// What is found on slides that people have drawn, and on those that tags describe.
#include "zenpando/beautify/identify/identify.h"

#include "zenpando/beautify/identify/drawn_slides_test.h"
#include "zenpando/beautify/identify/kcorrectprevtext.h"
#include "zenpando/beautify/identify/model/decoration_numbers.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/recognized_units.h"

#include "host/testing/belongings.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace identify::diagram;
using namespace drawn;

namespace
{

// "01 Prepare (4), 02 Sow seed (4)": number, title and count of shapes. Else the reasons.
std::string told(const Diagrams& found, const Diagrams& rejected = {})
{
    QStringList items;
    // Only the first diagram is told, so tests that expect more check the count themselves.
    for (const Section& section : found.empty() ? std::vector<Section>() : found.front().sections) {
        QString item = section.numberShape ? section.numberShape->text + ' ' : QString();
        // Shapes of other types are counted but not named, which is why "Rival" with "m_h_a" shows
        // up only in the count of "One Twin (3)".
        for (const OriginalShape* shape : section.shapes)
            if (shape->unitType == "l_h_a")
                item += shape->text + ' ';
        items << item + QString("(%1)").arg(section.shapes.size());
    }
    if (found.empty())
        for (const Diagram& diagram : rejected)
            items << "not: " + diagram.reason;
    return items.join(", ").toStdString();
}

// Tells the result while the identification still lives, since the diagrams point to shapes that
// it keeps. Without reasons, an empty string means that nothing was found.
std::string foundOn(_Slide& slide, bool withReasons = true)
{
    Diagrams found;
    Identify identification(&slide, &found);
    identification.identify();
    return told(found, withReasons ? identification.rejected : Diagrams());
}

// Builds what told() should return. Two numbered titles with four shapes each give "01 Prepare
// (4), 02 Sow seed (4)". The fixed "0" suits counts up to nine.
std::string items(const QStringList& titles, int count, int shapes, bool numbered)
{
    QStringList all;
    for (int i = 0; i < count; ++i)
        all << (numbered ? QString("0%1 ").arg(i + 1) : QString()) + titles[i] + QString(" (%1)").arg(shapes);
    return all.join(", ").toStdString();
}

// Rows stand 115 apart, at 130, 245 and 360, but are drawn last row first, so the drawing order
// can't give the reading order. Each has five shapes: three concentric pieces that make up an
// icon, and two labels.
void drawIconColumn(_Slide& slide, const Words& words)
{
    for (const int i : {2, 0, 1}) {
        const double top = 130 + i * 115;
        box(slide, {200, top, 60, 60}, "ellipse");
        box(slide, {215, top + 15, 30, 30}, "ellipse");
        box(slide, {225, top + 25, 10, 10});
        label(slide, {280, top, 400, 32}, words.titles[i], 22, true);
        label(slide, {280, top + 36, 400, 28}, words.details[i], 15);
    }
}

// 2021 stands rightmost at 740 and 2024 leftmost at 80. The expected order is by year, so sorting
// by position alone would fail here.
void drawYears(_Slide& slide, const Words& words)
{
    for (const int i : {3, 1, 0, 2}) { // from the right
        label(slide, {740.0 - i * 220, 200, 190, 44}, QString::number(2021 + i), 30, true);
        label(slide, {740.0 - i * 220, 260, 190, 48}, words.details[i], 16);
    }
}

} // namespace

TEST(Identification, findsTheItemsOfDrawnDiagrams)
{
    for (const Words& words : {english, chinese}) {
        const struct {
            std::function<void(_Slide&)> draw;
            std::string found;
        } cases[] = {
            {[&](_Slide& slide) { cards(slide, 4, 4, words); }, items(words.titles, 4, 4, true)},
            {[&](_Slide& slide) { cards(slide, 6, 3, words); }, items(words.titles, 6, 4, true)},
            {[&](_Slide& slide) {
                 // Groups the shapes of each card. The result must be the same as for loose
                 // shapes, with four shapes to an item.
                 std::ranges::for_each(cards(slide, 3, 3, words), [](ShapeRange one) { one.group(); });
             },
             items(words.titles, 3, 4, true)},
            {[&](_Slide& slide) { drawIconColumn(slide, words); }, items(words.titles, 3, 5, false)},
            {[&](_Slide& slide) { drawYears(slide, words); }, "2021 (2), 2022 (2), 2023 (2), 2024 (2)"},
        };
        for (const auto& one : cases) {
            Deck drawing = deck().slide();
            // Each slide also has a heading, which must not turn up as an item or in a count.
            heading(drawing.on(1));
            one.draw(drawing.on(1));
            EXPECT_EQ(foundOn(drawing.on(1)), one.found);
        }
    }
}

TEST(Identification, takesTheItemOfARowWhoseTitleIsLongAndWrittenElsewhere)
{
    // The item that differs takes each of the three places in turn, so that no place in the row is
    // favoured.
    for (const int odd : {0, 1, 2}) {
        Deck drawing = deck().slide();
        QStringList titles{"Sow peas", "Mow hay", "Trim it"};
        for (int i = 0; i < 3; ++i) {
            const double left = 80 + i * 280;
            box(drawing.on(1), {left, 240, 60, 60}, "ellipse");
            Shape* circle = box(drawing.on(1), {left + 50, 190, 150, 150}, "ellipse");
            // The assignment also changes the expected title, so the check below looks for the
            // long text in the circle and not for the short one.
            if (i == odd)
                written(circle, titles[i] = "Pick what is ripe, then store it", 18, false);
            else
                label(drawing.on(1), {left + 60, 235, 130, 40}, titles[i], 18);
            // The odd item's detail is longer as well, while the others are cut to 24 characters.
            label(drawing.on(1), {left, 380, 220, 40},
                  i == odd ? english.details[i] + " unless it is raining" : english.details[i].left(24), 14);
        }
        std::string found = foundOn(drawing.on(1));
        // Only the presence of the titles is checked. Their order and the counts of shapes are
        // left open.
        for (int i = 0; i < 3; ++i)
            EXPECT_NE(found.find(titles[i].toStdString()), std::string::npos) << odd << ": " << found;
    }
}

TEST(Identification, findsNothingElseInATalk)
{
    for (const char* name : {"en-16x9", "en-4x3-branded", "zh-16x9-branded", "zh-4x3"}) {
        const Deck talk = deckFrom(readFile(sampleTalk(name)));
        // Slide 13 of each talk must yield a diagram and the other slides none. The reasons are
        // left out of the comparison, because they would make the string non-empty, and go into
        // the message instead.
        for (int number = 1; number <= talk.slides().count(); ++number)
            EXPECT_EQ(foundOn(talk.on(number), false).empty(), number != 13)
                << name << ' ' << number << ' ' << foundOn(talk.on(number));
    }
}

TEST(Identification, takesNeitherScatteredNotesNorNineItems)
{
    Deck drawing = deck().slide().slide();
    // Five labels of one size whose corners share neither a left edge nor a top, so only their
    // likeness could suggest a diagram.
    const QPointF places[] = {{60, 110}, {610, 150}, {130, 190}, {380, 420}, {90, 300}};
    for (int i = 0; i < 5; ++i)
        label(drawing.on(1), {places[i], QSizeF(240, 30)}, english.details[i], 16);
    EXPECT_EQ(foundOn(drawing.on(1), false), "");

    // A regular grid of three by three, with lefts at 150, 374 and 598 and tops at 10, 170 and
    // 330. It must be refused for its count, not for its layout, hence the check of the reason
    // below.
    for (int i = 0; i < 9; ++i)
        card(drawing.on(2), {150.0 + i % 3 * 224, 10.0 + i / 3 * 160}, QString("0%1").arg(i + 1), english, i);
    EXPECT_EQ(foundOn(drawing.on(2), false), "");
    EXPECT_NE(foundOn(drawing.on(2)).find("the diagram has too many items."), std::string::npos);
}

// Without a bound on its tries this takes years.
TEST(Identification, endsOnACrowdedSlideWithTheSameAnswerEachTime)
{
    // No slide is needed: the shapes are appended directly, and identifyDiagrams() is called
    // without loadShapes().
    Identify identification;
    for (int i = 0; i < 1000; ++i) {
        // The remainders scatter the corners over about 211 by 197, far less than the shapes cover
        // together, so they overlap heavily. Fifteen neighbours share a size, and the sizes go
        // from tall and narrow to wide and low.
        OriginalShape shape{.id = i,
                            .rect = QRectF(20 + i * 37 % 211, 20 + i * 53 % 197, 30 + i / 15 * 4, 300 - i / 15 * 4)};
        // The first 29 become small texts, 14 like titles and 15 like details. They offer very
        // many ways to pair them.
        if (i < 29) {
            shape.text = i < 14 ? "Alike" : "All these are alike, too";
            shape.fontSize = i < 14 ? 30 : 14;
            shape.rect.setSize(i < 14 ? QSizeF(20, 9) : QSizeF(40, 5));
        }
        // Ten shapes lie far off, which stretches the extent of the whole.
        if (i % 100 == 99)
            shape.rect.translate(-5000, 1e6);
        identification.shapes.append(shape);
    }
    const auto pass = [&] {
        Diagrams found;
        // The list lives in the identification, so without this the second pass would be told with
        // the reasons of the first.
        identification.rejected.clear();
        identification.identifyDiagrams(found);
        return told(found, identification.rejected);
    };
    const std::string first = pass();
    // Something must be told, a diagram or a reason. Otherwise two empty answers would count as
    // equal.
    EXPECT_NE(first, "");
    EXPECT_EQ(pass(), first);
}

TEST(Identification, aDetachedDiagramOutlivesItsIdentification)
{
    Deck drawing = deck().slide();
    drawIconColumn(drawing.on(1), english);
    // A shape without any extent must not disturb the result.
    box(drawing.on(1), {300, 300, 0, 0});
    Diagrams found;
    {
        Identify identification(&drawing.on(1), &found);
        identification.identify();
        // Appends to the list, so the same diagram now stands in it twice.
        identification.identifyDiagrams(found); // the pieces of the icons are chained anew
        ASSERT_EQ(found.size(), 2u);
        // Must happen before the block ends: the shapes that an ordinary diagram points to go with
        // the identification.
        found = {found.back().detached()};
    }
    const Diagrams copy = std::exchange(found, {});
    // Reads a copy of a copy after the first list was emptied, so copies too must reach the
    // detached shapes.
    EXPECT_EQ(told(Diagrams(copy)), items(english.titles, 3, 5, false));
}

TEST(Identification, readsDiagramsFromTagsAndLeavesOutTheDamagedOnes)
{
    struct Unit {
        const char* text;
        const char* type;
        const char* index;
        const char* role = "";
    };
    // In order: shapes out of sequence; a gap at section 2, which drops the whole diagram; bad
    // indices, which cost only their own shapes; a flat shape without sections; and a unit that
    // occurs twice beside one of another type, all of which are kept.
    const struct {
        std::vector<Unit> units;
        const char* found;
    } cases[] = {
        {{{"Two", "l_h_a", "1_2_1"}, {"07", "l_h_i", "1_1_1", "d"}, {"One", "l_h_a", "1_1_1"}}, "07 One (2), Two (1)"},
        {{{"One", "l_h_a", "1_1_1"}, {"Three", "l_h_a", "1_3_1"}}, ""},
        {{{"One", "l_h_a", "1_1_1"}, {"a", "l_h_a", "1_99999_1"}, {"b", "l_h_a", "x"}, {"c", "___", "1_-1_"}},
         "One (1)"},
        {{{"Line", "l_i", "1_1"}}, ""},
        {{{"One", "l_h_a", "1_1_1"}, {"Rival", "m_h_a", "1_1_1"}, {"Twin", "l_h_a", "1_1_1"}}, "One Twin (3)"},
    };
    for (const auto& one : cases) {
        Deck tagged = deck().slide();
        for (const Unit& unit : one.units) {
            tagged.textBox(unit.text).tagged(TagKey::unitType, unit.type).tagged(TagKey::unitIndex, unit.index);
            // An empty role leaves the tag off altogether.
            if (*unit.role)
                tagged.tagged(TagKey::unitSubType, unit.role);
        }
        Diagrams found;
        Identify identification(&tagged.on(1));
        // identifySubset() walks the loaded shapes, so loading has to come first.
        identification.loadShapes();
        identification.identifySubset(found, BEAUTIFYDOCUMENT::collectSlideShapeIdMap(tagged.on(1)));
        EXPECT_EQ(told(found), one.found);
    }
}

// What the tags of a former diagram said of its cards is forgotten.
TEST(Identification, marksTheCardsThatAreLeftOfATaggedDiagramAnew)
{
    Deck drawing = deck().slide();
    std::vector<ShapeRange> drawn = cards(drawing.on(1), 3, 3);
    Diagrams found;
    Identify whole(&drawing.on(1), &found); // keeps the shapes that the diagrams name
    whole.identify();
    ASSERT_EQ(tagRecognizedDiagram(drawing.on(1), recognizedUnitsOf(found.front()), RecognizedBy::Service), S_OK);
    // The tags left on the slide now name sections 1 and 3. Section 2 is empty, so the diagram is
    // incomplete and identifySubset() adds nothing.
    drawn[1].remove();

    found.clear();
    Identify identification(&drawing.on(1));
    identification.loadShapes();
    identification.identifySubset(found, BEAUTIFYDOCUMENT::collectSlideShapeIdMap(drawing.on(1)));
    EXPECT_TRUE(found.empty());
    // The same identification goes on, with records that still hold the indices read from the
    // tags.
    identification.identifyDiagrams(found);
    ASSERT_EQ(told(found), "01 Prepare (4), 03 Watering (4)");
    // The card that shows "03" is now the second item. Its former index began with "1_3_", so this
    // fails if the old value stays.
    for (const OriginalShape* shape : found.front().sections[1].shapes)
        EXPECT_TRUE(shape->unitIndex.startsWith("1_2_"));
}

TEST(DecorationNumbers, areReadInFourWritings)
{
    // "2024" is read but not exact, because only numbers below 13 can be. The numeral inside a
    // text of seven characters is not exact either, since labels end at five.
    const struct {
        NumberParser parse;
        const char* text;
        int value; // -1: none
        bool exact = false;
    } cases[] = {
        {parseDigitNumber, "01", 1, true},       {parseDigitNumber, "3.", 3, true},
        {parseDigitNumber, "No.3", 3},           {parseDigitNumber, "12%", -1},
        {parseDigitNumber, "2024", 2024},        {parseChineseNumeral, "第三章", 3, true},
        {parseChineseNumeral, "贰", 2, true},    {parseChineseNumeral, "这是第三个部分", 3},
        {parseLetterNumber, "b", 2, true},       {parseLetterNumber, "AB", -1},
        {parseEnglishNumberWord, "twofold", -1}, {parseEnglishNumberWord, "Step TWO.", 2, true},
    };
    for (const auto& one : cases) {
        const std::optional<ParsedNumber> number = one.parse(one.text);
        EXPECT_EQ(number ? int(number->value) : -1, one.value) << one.text;
        // When nothing is read, exact must be false in the table as well.
        EXPECT_EQ(number && number->exact, one.exact) << one.text;
    }
}

TEST(TextMeasures, similarTextsAreThoseWithinTheirEditDistance)
{
    const QStringList texts{"",    "flaw", "lawn", "kitten", "sitting", "Add your text here", "Add the text here!",
                            "here"};
    EXPECT_EQ(editDistance("kitten", "sitting"), 3);
    // Checks the function against its plain definition for each pair in both orders. "kitten" and
    // "sitting" have distance 3: within 0.5 * 7 = 3.5, but not within 0.3 * 7 = 2.1. Two empty
    // texts are similar, as 0 <= 0.
    for (const QString& a : texts)
        for (const QString& b : texts)
            for (const double tolerance : {0.1, 0.3, 0.5})
                EXPECT_EQ(isSimilarText(a, b, tolerance),
                          editDistance(a, b) <= tolerance * std::max(a.size(), b.size()));
}

TEST(ExampleTexts, areReplacedByOnesOfTheirLengthAndTheUsersOwnStay)
{
    // "Lorem ipsum dolor" weighs 5, as 17 narrow characters count a third each, and a title of
    // weight 5 gets the phrase above threshold 3. The ten wide characters weigh 10 and get the one
    // above 8. "l_h_i" has no example text, and the last text differs from its preset, so both
    // stay.
    const struct {
        const char* type;
        const char* preset;
        const char* text;
        const char* corrected;
    } cases[] = {
        {"a", "Lorem ipsum dolor", "Lorem ipsum dolor", "Add the title"},
        {"l_h_f", "单击此处输入你的正文", "单击此处输入你的正文", "Click here to add text."},
        {"l_h_i", "Lorem ipsum dolor", "Lorem ipsum dolor", "Lorem ipsum dolor"},
        {"a", "Lorem ipsum dolor", "Our garden's year", "Our garden's year"},
    };
    for (const auto& one : cases) {
        Deck slide = deck().slide().textBox(one.text).tagged(TagKey::beautifyFlag, "#vq#");
        slide.tagged(TagKey::unitType, one.type).tagged(TagKey::unitPresetText, one.preset);
        EXPECT_EQ(KCorrectPrevText().correctSlide(slide.on(1), {.requireUnchangedPreset = true}), S_OK);
        EXPECT_EQ(slide.lastShape().textFrame().textRange().text().toStdString(), one.corrected);
    }
}
