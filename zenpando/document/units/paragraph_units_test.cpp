// Texts as lists, and texts that belong together and get one size.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/font_sizes.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A slide whose body has these lines. Each stands as deep as it has blanks before it.
Deck textSlide(const QStringList& lines, BulletKind bullets = BulletCharacter)
{
    Deck made = deck().slide().textBox(QString());
    made.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue).tagged(TagKey::unitType, "f");
    QStringList texts;
    for (const QString& line : lines)
        texts += line.trimmed();
    // The paragraphs exist once the text is in, so levels and bullets can be set only after this.
    made.text(texts.join('\r'));
    const TextRange text = made.lastShape().textFrame().textRange();
    for (int i = 0; i < lines.size(); ++i) {
        // Only blanks at the start are cut: "  d" shrinks from 3 characters to 1, which is 2
        // blanks and so level 3. The lines count from 0, the paragraphs from 1.
        const int blanks = lines[i].size() - QString(lines[i]).replace(QRegExp("^ +"), "").size();
        text.paragraph(i + 1).paragraphFormat().setLevel(1 + blanks);
        text.paragraph(i + 1).paragraphFormat().setBulletKind(bullets);
    }
    return made;
}

// Splits the slide and writes each resulting unit as type, index and text, with "/" between
// paragraphs. Units without a text host are left out, as they don't come from paragraphs.
QString itemsOf(Deck& made)
{
    KBeautifySlide slide(&made.on(1));
    if (!slide.splitTextSlide())
        return "not split";
    QStringList items;
    for (const KPandoBeautifyUnit* unit : slide.units())
        if (unit->hasTextHost())
            items += unit->unitType() + ' ' + unit->unitIndex() + ' ' + unit->unitText().replace('\r', '/');
    // Holds for each text that was split: the body no longer counts as an "f", and the slide has a
    // graphic unit instead.
    EXPECT_EQ(slide.letterCount("f"), 0);
    EXPECT_TRUE(slide.hasGraphicUnit());
    return items.join("; ");
}

} // namespace

TEST(ParagraphUnits, aTextIsReadAsAList)
{
    // In order: a blank line between items, numbered items, headings with points, one heading
    // without points, a first line deeper than the rest, and nothing but blank lines. The last
    // expects a trailing blank, since the text after the index is empty.
    const struct {
        QStringList lines;
        BulletKind bullets;
        const char* items;
    } cases[] = {
        {{"one", "", "two"}, BulletCharacter, "l_h_f 1_1_1 one; l_h_f 1_2_1 two"},
        {{"one", "two"}, BulletNumbered, "m_h_f 1_1_1 one; m_h_f 1_2_1 two"},
        {{"A", " a", " b", "B", " c", "  d"},
         BulletCharacter,
         "l_h_a 1_1_1 A; l_h_f 1_1_1 a/b; l_h_a 1_2_1 B; l_h_f 1_2_1 c/d"},
        {{"A", " a", "B"}, BulletCharacter, "l_h_f 1_1_1 A/a; l_h_f 1_2_1 B"},
        {{" a", "B", "C"}, BulletCharacter, "l_h_f 1_1_1 a; l_h_f 1_2_1 B; l_h_f 1_3_1 C"},
        {{"", ""}, BulletCharacter, "l_h_f 1_1_1 "},
    };
    for (const auto& one : cases) {
        Deck made = textSlide(one.lines, one.bullets);
        EXPECT_EQ(itemsOf(made), one.items) << one.lines.join('/').toStdString();
    }

    Deck example = textSlide({"Write", "here"});
    // The text has a paragraph mark where the tag has a blank, and must still count as the
    // unchanged example.
    example.tagged(TagKey::unitPresetText, "Write here");
    EXPECT_EQ(itemsOf(example), "l_h_f 1_1_1 ");
}

TEST(ParagraphUnits, onlyTheOnlyBodyOfATextSlideIsSplit)
{
    Deck two = textSlide({"one"});
    two.textBox("two").tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue).tagged(TagKey::unitType, "f");
    EXPECT_EQ(itemsOf(two), "not split");
    // Tags go to the shape added last, so the second box becomes a list item. One "f" body
    // remains, but a slide that already has a list item isn't split either.
    two.tagged(TagKey::unitType, "l_h_f").tagged(TagKey::unitIndex, "1_1_1");
    EXPECT_EQ(itemsOf(two), "not split");
    Deck contents = textSlide({"one"});
    contents.on(1).tags().add(TagKey::slideType, "contents");
    EXPECT_EQ(itemsOf(contents), "not split");
    // A missing slide must give a plain refusal.
    KBeautifySlide none(nullptr);
    EXPECT_FALSE(none.splitTextSlide());
}

// Each test gets a fresh slide, fills it with boxes and runs unify over all of its shapes at once.
class UniformFontSizes : public testing::Test
{
protected:
    // Its text fits at about this size.
    Shape& box(float height, float size, TextFit fit = FitNone, const char* type = "l_h_f")
    {
        one.textBox("Text on one line").at(0, 0, 600, height).tagged(TagKey::unitType, type);
        one.lastShape().textFrame().setAutoSize(fit);
        one.lastShape().textFrame().setMargins(0, 0, 0, 0);
        // A fit mode can resize the box, so the height is set again once fit and margins stand.
        one.lastShape().setHeight(height);
        one.lastShape().textFrame().textRange().font().setSize(size);
        return one.lastShape();
    }
    HRESULT unify()
    {
        return unifyTitleAndBodyFontSizes(collectSlideShapes(one.on(1).shapes(), Collect::GroupsAndLeaves));
    }
    static float sizeOf(Shape& shape) { return getShapeTextFont(&shape)->size(); }

    Deck one = deck().slide();
};

TEST_F(UniformFontSizes, theLargestThatFitsEverywhere)
{
    Shape& large = box(200, 40);
    // The same text at the same size as in the large box, but in 30 instead of 200 of height: this
    // box decides the common size.
    Shape& tight = box(30, 40);
    Shape& shrinking = box(20, 40, FitShrinkText);
    Shape& growing = box(200, 40, FitGrowShape);
    Shape& title = box(200, 50, FitNone, "l_h_a");
    // At a height of 10 it would ask for less than the tight box. It must take the common size
    // without having a say in it.
    Shape& example = box(10, 40);
    example.tags().add(TagKey::unitPresetText, "Text on one line");
    Shape& mixed = box(200, 12);
    // Two sizes in one text, 14 and 12, keep the box out of the common size altogether.
    mixed.textFrame().textRange().characters(0, 4).font().setSize(14);
    // Read before the edit, because shrinking may already have made the text smaller than the 40
    // it was given.
    const float shrunk = sizeOf(shrinking);

    EXPECT_EQ(unify(), S_OK);
    const float common = sizeOf(tight);
    // The exact size depends on the font's metrics, so it is only held between bounds here; the
    // other boxes are compared with it exactly.
    EXPECT_GT(common, 15);
    EXPECT_LT(common, 40);
    EXPECT_EQ(sizeOf(large), common);
    EXPECT_EQ(sizeOf(growing), common);
    EXPECT_EQ(sizeOf(example), common);
    EXPECT_EQ(sizeOf(shrinking), shrunk);
    EXPECT_EQ(sizeOf(title), 50);
    EXPECT_EQ(mixed.textFrame().textRange().characters(0, 4).font().size(), 14);
    EXPECT_EQ(tight.textFrame().autoSize(), FitNone);
    EXPECT_EQ(growing.textFrame().autoSize(), FitGrowShape);
}

TEST_F(UniformFontSizes, tinyTextsDontPullTheOthersDown)
{
    Shape& large = box(200, 20);
    Shape& tiny = box(8, 20);
    expectWholeEdit(one.presentation(), "unify", [&] { return unify(); });
    EXPECT_EQ(unify(), S_OK);
    EXPECT_EQ(sizeOf(large), 20);
    // The box of height 8 can't hold a size of 20. It gets a small size of its own, while the
    // large one stays at 20.
    EXPECT_LT(sizeOf(tiny), 10);
}
