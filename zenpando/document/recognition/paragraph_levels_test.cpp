#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/number_words.h"
#include "zenpando/document/recognition/paragraph_levels.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

namespace
{

class ParagraphLevels : public testing::Test
{
protected:
    ParagraphLevels()
    {
        testApplication();
        document = _Presentation::create();
    }

    text::TextBody* body(const QString& text)
    {
        shape = document->slides().item(1)->shapes().addTextBox(10, 10, 400, 300);
        EXPECT_GE(setShapeText(shape, text), 0);
        return getShapeTextBody(getDrawingShape(shape));
    }

    TextRange paragraph(int number) const { return shape->textFrame().textRange().paragraph(number); }

    std::unique_ptr<_Presentation> document;
    Shape* shape = nullptr;
};

BeautifyTextRange range(int start, int end, int level = -1, bool split = false)
{
    BeautifyTextRange made;
    made.start = start;
    made.end = end;
    made.outline = level;
    made.split = split;
    return made;
}

} // namespace

TEST_F(ParagraphLevels, sizesAreReadAndWrittenByLevel)
{
    text::TextBody* text = body("One\r \v \rTwo\rThree");
    ASSERT_TRUE(text);
    const std::pair<int, float> formats[] = {{2, 18}, {1, 60}, {1, 24}, {2, 12}};
    for (int i = 0; i < 4; ++i) {
        paragraph(i + 1).paragraphFormat().setLevel(formats[i].first);
        paragraph(i + 1).font().setSize(formats[i].second);
    }
    QMap<int, float> sizes;
    EXPECT_EQ(collectLevelFontSizes(text, &sizes, 5), 24 * 20);
    EXPECT_EQ(sizes, (QMap<int, float>{{0, 24 * 20}, {1, 18 * 20}}));
    EXPECT_EQ(collectLevelFontSizes(text, &sizes, 0), 24 * 20);
    EXPECT_EQ(sizes.size(), 1);
    EXPECT_EQ(collectLevelFontSizes(nullptr, &sizes, 5), -1);
    EXPECT_TRUE(sizes.isEmpty());

    shape->textFrame().textRange().characters(1, 1).font().setBold(true);
    applyLevelFontSizes(text, {{0, 200.0f}, {1, 374.9f}}, 5, 280);
    EXPECT_EQ(text->runProperties(0).size(), 374);
    EXPECT_EQ(paragraph(2).font().size(), 60); // blank
    EXPECT_EQ(paragraph(3).font().size(), 14);
    EXPECT_EQ(paragraph(1).font().bold(), TriMixed); // emphasis stays where it was
}

TEST_F(ParagraphLevels, breaksMoveWhatFollows)
{
    text::TextBody* text = body("one two three");
    BeautifyTextRanges ranges{range(0, 3, 1, true), range(-1, -1, 1, true), range(4, 7, 2, true), range(8, 12, 2),
                              range(13, 900, 1, true)};
    EXPECT_TRUE(insertParagraphBreaks(text, &ranges));
    EXPECT_EQ(text->text(), "one \rtwo \rthree\r");
    const std::pair<int, int> places[] = {{0, 4}, {-1, -1}, {5, 9}, {10, 14}};
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(std::pair(ranges[i].start, ranges[i].end), places[i]) << i;
    EXPECT_FALSE(insertParagraphBreaks(text, &ranges));
    EXPECT_FALSE(insertParagraphBreaks(nullptr, &ranges));

    EXPECT_EQ(setParagraphLevels(text, {ranges[0], ranges[2], ranges[3]}), OutlineType::OneMulti);
    EXPECT_EQ(paragraph(1).paragraphFormat().level(), 1);
    EXPECT_EQ(paragraph(3).paragraphFormat().level(), 2);
    EXPECT_EQ(setParagraphLevels(text, {range(0, 1, 900)}), OutlineType::Invalid);
    EXPECT_EQ(paragraph(1).paragraphFormat().level(), 9);
    EXPECT_FALSE(setParagraphLevels(text, {range(500, 501, 1)}));
    EXPECT_FALSE(setParagraphLevels(text, {range(-1, -1, 1)}));
    EXPECT_FALSE(setParagraphLevels(nullptr, {}));
}

TEST_F(ParagraphLevels, tellHowATextIsBuilt)
{
    text::TextBody* text = body("One\rTwo\rThree\rFour");
    EXPECT_EQ(outlineTypeOfText(*text), OutlineType::Multi);
    for (const int number : {2, 3})
        paragraph(number).paragraphFormat().setLevel(2);
    paragraph(4).paragraphFormat().setLevel(3);
    EXPECT_EQ(outlineTypeOfText(*text), OutlineType::OneMulti);
}

TEST(OutlineTypes, followTheNumbersOfParagraphs)
{
    const struct {
        int counts[3];
        OutlineType type;
    } cases[] = {{{0, 4, 4}, OutlineType::Invalid},  {{1, 0, 3}, OutlineType::One},
                 {{2, 0, 3}, OutlineType::Multi},    {{1, 1, 0}, OutlineType::OneOne},
                 {{1, 2, 3}, OutlineType::OneMulti}, {{2, 1, 0}, OutlineType::MultiMulti},
                 {{1, 1, 2}, OutlineType::OneOneOne}};
    for (const auto& one : cases)
        EXPECT_EQ(outlineTypeFromCounts(one.counts[0], one.counts[1], one.counts[2]), one.type);
}

TEST(NumberWords, reachFromOneToTwenty)
{
    EXPECT_EQ(englishNumberWord(1), "one");
    EXPECT_EQ(englishNumberWordCapitalized(12), "Twelve");
    EXPECT_EQ(englishNumberWordUpper(20), "TWENTY");
    for (const int n : {INT_MIN, 0, 21})
        EXPECT_EQ(englishNumberWord(n), "") << n;
}

TEST(NumberWords, entriesAreKnownByTheirNumId)
{
    EXPECT_TRUE(matchesNumId(QVariantMap{{"numid", 7}}, "7"));
    EXPECT_FALSE(matchesNumId(QVariantMap{{"numid", "70"}}, "7"));
    EXPECT_FALSE(matchesNumId("7", ""));
}
