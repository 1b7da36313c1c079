/*
 * Tidies a slide with four equal cards, each with a heading and a note below it, and checks that
 * the notes become clearly larger, all alike, yet stay smaller than their headings and on their
 * cards.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Letters, ofNotesOnAlikeCardsGrowTogetherBelowTheirHeadings)
{
    constexpr int cards = 300, headings = 400, notes = 500, count = 4;
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    // Of different lengths, so they break differently while one size has to suit all.
    const QStringList words = {"Four probes in each bay read the leaf", "The box checks what they say",
                               "One rule at a time, and never two", "Motors turn all vents by three degrees"};
    for (int i = 0; i < count; ++i) {
        // 215 from card to card leaves 15 between them; the last ends at 60 + 645 + 200 = 905.
        const QRectF card(60 + 215.0 * i, 150, 200, 200);
        // Without words, so the card counts as a panel rather than as a column of its own.
        setFill(appendTextBox(file.shapeTree(), cards + i, "Card", card, {}, "").child("p:spPr"), "accent1 80");
        appendTextBox(file.shapeTree(), headings + i, "Heading", {card.left() + 6, 160, 188, 30}, {18, "tx1", "l", "t"},
                      "Step " + QString::number(i + 1));
        appendTextBox(file.shapeTree(), notes + i, "Note", {card.left() + 6, 188, 188, 60}, {12, "tx1", "l", "t"},
                      words[i]);
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const auto sizeOf = [&](int id) {
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        return std::find_if(shapes.begin(), shapes.end(), [&](auto& shape) { return shape.id == id; })->size();
    };
    for (int i = 0; i < count; ++i) {
        // At least 15.6 points for notes of 12.
        EXPECT_GE(sizeOf(notes + i), 1.3 * 12);
        EXPECT_NEAR(sizeOf(notes + i), sizeOf(notes), 0.1);
        EXPECT_GT(sizeOf(headings + i), sizeOf(notes + i));
        const QRectF card = boxOf(findShape(result.shapeTree(), cards + i));
        EXPECT_TRUE(card.contains(boxOf(findShape(result.shapeTree(), notes + i)).center()));
    }
}
