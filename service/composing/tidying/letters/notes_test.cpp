/*
 * Checks how short explaining texts grow on tinted boxes, on cards, below a line or beside a
 * chart. One helper leaves just the title on a sample slide; the other tidies a slide and returns
 * the shapes with words from a given id upwards. The tests therefore give the shapes around the
 * notes ids from 200 and the notes ids from 300. Sizes are checked against bounds relative to
 * those at the start.
 */
#include "service/composing/offers_test.h"

#include "service/matching/fitting/measure.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

// The title stays because tidying is to see an ordinary slide. The nodes can be edited through a
// const file as well, since pugixml nodes are handles to the tree.
SlideFile slideWithItsTitle()
{
    SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    return file;
}

// Returns a value, so it can't use ASSERT. If tidying fails, the test is marked as failed here and
// gets an empty list, over which its loops run without checking anything.
QVector<SlideShape> tidiedFrom(const SlideFile& file, int first)
{
    const Work work = tidiedInPlace(file);
    EXPECT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    QVector<SlideShape> shapes;
    if (work.outcome == Work::Done)
        for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
            if (shape.id >= first && shape.hasText())
                shapes += shape;
    return shapes;
}

} // namespace

// The frame is tinted and fits itself to its words, so it needn't limit them: letters have to pass
// 21 points and the frame has to become higher than 64.
TEST(Notes, growTogetherWithTheTintedBoxThatHoldsThem)
{
    constexpr int note = 300;
    const QRectF box(560, 200, 340, 64);
    const SlideFile file = slideWithItsTitle();
    // The ids come from the widths, 204 and 600. The second is above that of the note, and is left
    // out of the result because an axis has no words; the count of 1 below relies on that.
    for (const QRectF& axis : {QRectF(100, 130, 4, 340), QRectF(100, 470, 400, 4)})
        setFill(appendTextBox(file.shapeTree(), 200 + int(axis.width()), "Axis", axis, {}, "").child("p:spPr"), "tx1");
    const pugi::xml_node text = appendTextBox(file.shapeTree(), note, "Note", box, {14, "tx1", "l", "t"},
                                              "Whoever waters the beds in the evening needs half as much water as "
                                              "those who come at noon, whatever they grow");
    setFill(text.child("p:spPr"), "#FFFFCC");
    // Tells that the shape takes its height from its text.
    textBodyOf(text).child("a:bodyPr").append_child("a:spAutoFit");
    const QVector<SlideShape> tidied = tidiedFrom(file, note);
    ASSERT_EQ(tidied.size(), 1);
    EXPECT_GT(tidied.first().size(), 1.5 * 14);
    EXPECT_GT(tidied.first().box.height(), box.height());
}

// Five notes, 6 points apart below a line, with words of different length. Those that need a
// further line must not keep the row below 16.1 points.
TEST(Notes, takeASecondLineWhereOthersBesideThemHaveOne)
{
    constexpr int notes = 300;
    const QStringList words{"Beans and peas go to the beds by the wall", "Gates open from 10 to 4",
                            "Guests move to the pond and back", "Closed until the 20th, tea is at the mill house",
                            "Open again, in time for the apples"};
    const SlideFile file = slideWithItsTitle();
    setFill(appendTextBox(file.shapeTree(), 200, "Line", {60, 240, 840, 4}, {}, "").child("p:spPr"), "accent1");
    for (int i = 0; i < words.size(); ++i)
        appendTextBox(file.shapeTree(), notes + i, "Note", {60 + 166.0 * i, 260, 160, 60}, {14}, words[i]);
    for (const SlideShape& shape : tidiedFrom(file, notes))
        EXPECT_GT(shape.size(), 1.15 * 14) << shape.text().toStdString();
}

// The same with a bold year above each note, so that a frame holds two sizes and the last line has
// to be checked.
TEST(Notes, belowHeadingsTakeASecondLineWhereOthersHaveOne)
{
    constexpr int notes = 300;
    const QStringList words{"Twelve beds are dug behind the old mill house", "First planted orchard, Venlo",
                            "A well is found under the shed by the wall", "Gates open to all the town"};
    const SlideFile file = slideWithItsTitle();
    setFill(appendTextBox(file.shapeTree(), 200, "Line", {40, 240, 880, 4}, {}, "").child("p:spPr"), "accent1");
    for (int i = 0; i < words.size(); ++i) {
        const pugi::xml_node text = appendTextBox(file.shapeTree(), notes + i, "Note", {40 + 193.0 * i, 260, 166, 100},
                                                  {17, "tx1", "ctr", "t", true}, QString::number(1900 + 10 * i));
        // Copied from the year, then made smaller and no longer bold; sz counts hundredths of a
        // point.
        pugi::xml_node note = textBodyOf(text).append_copy(textBodyOf(text).child("a:p"));
        set(note.child("a:r").child("a:rPr"), "sz", 1400);
        set(note.child("a:r").child("a:rPr"), "b", 0);
        note.child("a:r").child("a:t").text() = words[i].toUtf8().constData();
    }
    for (const SlideShape& shape : tidiedFrom(file, notes))
        EXPECT_GT(shape.lines.last().size, 1.15 * 14) << shape.text().toStdString();
}

// The cards are 165 wide and their notes 149 by 220, which leaves much height unused at 14 points.
// The letters have to pass 22.4 in spite of the narrow lines.
TEST(Notes, fillTheNarrowCardsOnWhichTheyStand)
{
    constexpr int cards = 200, notes = 300;
    const SlideFile file = slideWithItsTitle();
    for (int i = 0; i < 5; ++i) {
        const QRectF card(45 + 175.0 * i, 150, 165, 300);
        setFill(appendTextBox(file.shapeTree(), cards + i, "Card", card, {}, "").child("p:spPr"), "#E4ECF4");
        appendTextBox(file.shapeTree(), notes + i, "Note", card.adjusted(8, 60, -8, -20), {14},
                      "One basket holds the beans of a bed, and two are kept");
    }
    for (const SlideShape& shape : tidiedFrom(file, notes))
        EXPECT_GT(shape.size(), 1.6 * 14);
}

// Bounded on both sides: the note may grow from 15, but has to stay below 21, though its frame has
// room beside the chart.
TEST(Notes, stayQuietBesideAChart)
{
    constexpr int note = 300;
    const SlideFile file = sampleSlide(Chart);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Chart)
            setBox(shape.node, {50, 130, 580, 350});
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), note, "Note", {670, 150, 230, 120}, {15},
                  "Seven or eight beds stood empty in May. The week of the fair was full, so we go on with it.");
    for (const SlideShape& shape : tidiedFrom(file, note)) {
        EXPECT_GT(shape.size(), 15);
        EXPECT_LT(shape.size(), 21);
    }
}

// White on the grey of the streets has a contrast of about 2.5 to 1. Both streets must get another
// ink, and the same one, although they start with different sizes.
TEST(Notes, areNoneThatStandOnABoxOfAPlan)
{
    constexpr int streets = 300;
    const SlideFile file = slideWithItsTitle();
    const auto add = [&](int id, const QRectF& box, const char* fill, const char* words, double size = 14) {
        setFill(appendTextBox(file.shapeTree(), id, "Box", box, {size, "#FFFFFF", "ctr", "ctr"}, words).child("p:spPr"),
                fill);
    };
    add(200, {40, 250, 90, 180}, "#D9C4A5", "Hall");
    add(201, {134, 250, 307, 180}, "#F0E2BF", "");
    add(202, {445, 250, 90, 180}, "#D9C4A5", "Bank");
    add(streets, {40, 206, 495, 41}, "#9EA3AA", "High Street, one way");
    add(streets + 1, {40, 439, 495, 43}, "#9EA3AA", "Sheep Street (buses and deliveries before 10am)", 12);
    QSet<QString> inks;
    for (const SlideShape& shape : tidiedFrom(file, streets))
        inks += shape.lines.first().ink.name();
    EXPECT_EQ(inks.size(), 1);
    EXPECT_FALSE(inks.contains("#ffffff"));
}

TEST(Notes, ofAListFillTheirBoxBehindItsSigns)
{
    constexpr int boxes = 300, small = 18;
    const QStringList words{"in the village, all children can walk there", "belongs to the council already",
                            "three large trees for shade", "water at the well", "but only 620 square metres"};
    const SlideFile file = slideWithItsTitle();
    for (int i = 0; i < 2; ++i) {
        const pugi::xml_node box = appendTextBox(file.shapeTree(), boxes + i, "Box", {60 + 430.0 * i, 150, 410, 300},
                                                 {small, "tx1", "l", "t"}, words.first());
        setFill(box.child("p:spPr"), "#E2F0D9");
        pugi::xml_node body = textBodyOf(box);
        // Starts at 1, as the box was made with the first words.
        for (int line = 1; line < words.size(); ++line)
            descendants(body.append_copy(body.child("a:p")), "a:t").front().text() = words[line].toUtf8().constData();
        // In EMU, 12700 to a point: words begin at 36 points and the signs 27 before them, at 9.
        // The font of the sign has to come before the sign, as the schema fixes their order.
        for (pugi::xml_node paragraph : body.children("a:p")) {
            pugi::xml_node look = paragraph.child("a:pPr");
            set(look, "marL", 457200);
            set(look, "indent", -342900);
            appendMarkup(look, "<a:buFont typeface=\"Arial\"/>");
            appendMarkup(look, "<a:buChar char=\"•\"/>");
        }
    }
    for (const SlideShape& shape : tidiedFrom(file, boxes))
        EXPECT_GT(shape.size(), 1.18 * small);
}

// Five equal short paragraphs in a box of 410 by 300. As none of them needs to break, they have to
// get beyond 25.2 points, more than the usual 24.
TEST(Notes, onCardsBecomeAsLargeAsOnNewPanelsWhereNoLineBreaks)
{
    constexpr int boxes = 300;
    constexpr double usual = 24;
    const SlideFile file = slideWithItsTitle();
    for (int i = 0; i < 2; ++i) {
        const pugi::xml_node box = appendTextBox(file.shapeTree(), boxes + i, "Box", {60 + 430.0 * i, 150, 410, 300},
                                                 {20, "tx1", "l", "t"}, "Ninety-nine days at best");
        setFill(box.child("p:spPr"), "#E2F0D9");
        for (int line = 1; line < 5; ++line)
            textBodyOf(box).append_copy(textBodyOf(box).child("a:p"));
    }
    for (const SlideShape& shape : tidiedFrom(file, boxes))
        EXPECT_GT(shape.size(), 1.05 * usual);
}

// The words are at least 790 points wide at 18.5. A tenth more would make them 869, wider than the
// frame of 840, so that growth would cost a second line.
TEST(Notes, stayOnOneLineRatherThanGrowALittle)
{
    constexpr int note = 300;
    constexpr double size = 18.5, width = 790;
    const SlideFile file = slideWithItsTitle();
    // Runs before the note is added, so it changes the title alone.
    for (const pugi::xml_node run : descendants(file.shapeTree(), "a:r"))
        set(lettersOf(run), "sz", 2400);
    const QString face = readSlide(file).shapes.first().lines.first().face;
    // Adds words until the line is wide enough, so that the test doesn't depend on the width of a
    // certain font. The measured width is in sizes of letters and becomes points when multiplied
    // by the size.
    QString words = "Whoever waters";
    while (size * Measure().of(words, {face, {}}).width() < width)
        words += " one bed";
    appendTextBox(file.shapeTree(), note, "Note", {60, 250, 840, 40}, {size}, words);
    for (const SlideShape& shape : tidiedFrom(file, note))
        EXPECT_LT(shape.size(), 1.1 * size);
}
