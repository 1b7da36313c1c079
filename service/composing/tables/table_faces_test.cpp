/*
 * Checks what becomes of tables when a slide is laid out anew. Each test changes a sample slide,
 * asks for a design by a predicate or, in the last test, for tidying in place, and opens the
 * resulting file again to look at its XML or at the shapes read from it. Colours are resolved
 * through the theme of the slide in question, since a fill may be given as a reference. The tests
 * share no state, as each builds its own slide.
 */
#include "service/composing/offers_test.h"

#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

// Gives the runs 12 points and one named face, so that the widths measured do not hang on the
// theme. The old a:latin goes first, since a second one beside it would not be valid.
static void setLetters(const pugi::xml_node& shape, const char* face)
{
    for (const pugi::xml_node run : descendants(shape, "a:r")) {
        set(lettersOf(run), "sz", 1200);
        lettersOf(run).remove_child("a:latin");
        set(lettersOf(run).append_child("a:latin"), "typeface", face);
    }
}

TEST(Tables, haveRoomForTheirWordsBesideANoteInNarrowerLetters)
{
    // The note has the narrower face. If the table's words were measured in it, the first column
    // would come out too small for the wide face they have.
    const char *wide = "Liberation Sans", *narrow = "Liberation Sans Narrow";
    const char* name = "Whereabouts";
    const SlideFile file = sampleSlide(ShortPoints), other = sampleSlide(Table);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText()) {
            // The note starts at 420, 40 points below the table that ends at 130 + 250 = 380,
            // which leaves the table as the object above.
            setBox(shape.node, {60, 420, 800, 80});
            setLetters(shape.node, narrow);
        }
    // The node is copied from another slide together with its id, so the copy gets 300 to keep the
    // ids on this slide distinct.
    const pugi::xml_node table = file.shapeTree().append_copy(descendants(other.shapeTree(), "p:graphicFrame").front());
    set(identityOf(table), "id", 300);
    setBox(table, {60, 130, 800, 250});
    setLetters(table, wide);
    for (const pugi::xml_node text : descendants(table, "a:t")) {
        const bool isName = !text.select_node("ancestor::a:tc").node().previous_sibling("a:tc");
        text.text() = isName ? name : "Bring it to the yard by noon";
    }
    const Work work =
        offerFor(file, [](const Design& design) { return design.own && design.arrangement == "object-above"; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const pugi::xml_node cell = descendants(result.shapeTree(), "a:tc").front();
    const double size = descendants(cell, "a:rPr").front().attribute("sz").as_double() / 100;
    const double padding = 2 * cell.child("a:tcPr").attribute("marL").as_double() / emuPerPoint;
    const double width = descendants(result.shapeTree(), "a:gridCol").front().attribute("w").as_double() / emuPerPoint;
    Measure measure;
    // Measure gives widths in letter sizes, hence the factor: 6 sizes at 14 points need 84 points.
    // The bold form is asked for, as the cell belongs to the first row.
    EXPECT_GE(width - padding, size * measure.of(name, {wide, {}, true}).width());
}

TEST(Tables, keepTheFaceThatTheirFormerStyleGaveThem)
{
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node letters : descendants(file.shapeTree(), "a:rPr"))
        pugi::xml_node(letters).remove_child("a:latin");
    const pugi::xml_node style = descendants(file.shapeTree(), "a:tblPr").front();
    // The runs now name no face, so it has to come from the style.
    appendMarkup(style, "<a:tableStyleId>{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}</a:tableStyleId>");
    const Work work = offerFor(file, [](const Design& design) { return design.own; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // The new dress drops the style, so a face that came through it must be written on the runs;
    // +mn-lt refers to the theme's body face.
    ASSERT_EQ(descendants(result.shapeTree(), "a:tableStyleId").size(), 0);
    for (const pugi::xml_node run : descendants(descendants(result.shapeTree(), "a:tbl").front(), "a:r"))
        EXPECT_STREQ(run.child("a:rPr").child("a:latin").attribute("typeface").value(), "+mn-lt");
}

TEST(Tables, haveLightLettersWhereTheirPaleCellsGiveWayToADarkPage)
{
    constexpr double clearly = 7; // contrast
    const QColor page = "#123A7A";
    const SlideFile file = sampleSlide(Table);
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(page.name()) +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The background was appended last, but p:bg has to come before the shape tree in their
    // parent.
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    for (pugi::xml_node cell : descendants(file.shapeTree(), "a:tc")) {
        setFill(cell.child("a:tcPr") ? cell.child("a:tcPr") : cell.append_child("a:tcPr"), "#FFFFFF");
        for (const pugi::xml_node run : descendants(cell, "a:r"))
            setFill(lettersOf(run), "#222222");
    }
    const Work work = offerFor(file, [](const Design& design) { return design.own; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    // The fill is laid over the page because a cell without one, or with a translucent one, shows
    // the page through.
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tc"))
        for (const pugi::xml_node run : descendants(cell, "a:r"))
            EXPECT_GE(contrast(theme.fillIn(run.child("a:rPr")), over(theme.fillIn(cell.child("a:tcPr")), page)),
                      clearly);
}

TEST(Tables, keepTheLettersThatStandOnTheirMarks)
{
    // White on this green has a contrast of about 2.8 by the usual luminance formula, so a rule
    // that looks at contrast alone would change the letters.
    const QColor green = "#4CAF50";
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node row : descendants(file.shapeTree(), "a:tr")) {
        pugi::xml_node state = row.last_child();
        // The row may end in an element other than a cell, such as an extension list, hence the
        // walk back.
        while (!is(state, "a:tc"))
            state = state.previous_sibling();
        if (!row.previous_sibling("a:tr"))
            continue;
        setFill(state.child("a:tcPr") ? state.child("a:tcPr") : state.append_child("a:tcPr"), green.name());
        for (const pugi::xml_node run : descendants(state, "a:r"))
            setFill(lettersOf(run), "#FFFFFF");
    }
    const Work work = offerFor(file, [](const Design& design) { return design.own; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    int marked = 0;
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tc"))
        for (const pugi::xml_node run : descendants(cell, "a:r"))
            if (theme.fillIn(cell.child("a:tcPr")) == green) {
                EXPECT_EQ(theme.fillIn(run.child("a:rPr")), QColor(Qt::white));
                ++marked;
            }
    // Without a green cell the loop above would have compared nothing and passed.
    EXPECT_GT(marked, 0);
}

TEST(Tables, areNeverOutgrownByTheNoteBelowThem)
{
    const SlideFile file = sampleSlide(Prose), other = sampleSlide(Table);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText()) {
            setBox(shape.node, {60, 420, 800, 60});
            setLetters(shape.node, "Liberation Sans");
            for (const pugi::xml_node run : descendants(shape.node, "a:r")) {
                run.child("a:t").text() = "Pick them up at half past twelve, or at two when they sleep.";
                set(lettersOf(run), "b", 1);
            }
        }
    const pugi::xml_node table = file.shapeTree().append_copy(descendants(other.shapeTree(), "p:graphicFrame").front());
    set(identityOf(table), "id", 300);
    setBox(table, {60, 130, 800, 250});
    setLetters(table, "Liberation Sans");
    const Work work =
        offerFor(file, [](const Design& design) { return design.own && design.arrangement == "object-above"; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    double cells = 0, noted = 0;
    const SlideFile result = SlideFile::open(work.file).value();
    for (const SlideShape& shape : readSlide(result).shapes) {
        // The two sizes are compared after the loop, since the note may be read before the table.
        cells = std::max(cells, shape.cellSize);
        if (!shape.text().startsWith("Pick"))
            continue;
        noted = shape.size();
        EXPECT_TRUE(shape.lines.first().bold);
    }
    // 12 points is what setLetters gave. A note that was not found leaves noted at 0 and fails
    // here too.
    EXPECT_GT(noted, 12);
    EXPECT_LE(noted, cells);
}

TEST(Tables, growBetweenTheLineThatLeadsToThemAndTheOneThatFollows)
{
    const SlideFile file = sampleSlide(Table);
    // Text boxes other than the title make way, so that the two lines added below are the table's
    // neighbours.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText() && shape.placeholder != "title" && shape.kind == SlideShape::Kind::Text)
            file.shapeTree().remove_child(shape.node);
    const pugi::xml_node table = descendants(file.shapeTree(), "p:graphicFrame").front();
    // The table ends at 330 and the second line starts at 430, so there are 100 points to grow
    // into; above, just 10 lie between 170 and 180.
    setBox(table, {60, 180, 500, 150});
    setLetters(table, "Liberation Sans");
    appendTextBox(file.shapeTree(), 100, "Terms", {60, 130, 800, 40}, {18}, "48 months at 6 %, without a fee");
    appendTextBox(file.shapeTree(), 101, "Total", {60, 430, 800, 40}, {18}, "They pay 13,527 in all");
    const Work work = offerFor(file, [](const Design& design) { return design.own && design.arrangement == "whole"; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    QMap<QString, QRectF> boxes;
    for (const SlideShape& shape : readSlide(result).shapes)
        boxes[shape.text().left(4)] = shape.box;
    const QRectF grown = boxOf(descendants(result.shapeTree(), "p:graphicFrame").front());
    EXPECT_GT(grown.height(), 180);
    EXPECT_LE(boxes["48 m"].bottom(), grown.top());
    EXPECT_GE(boxes["They"].top(), grown.bottom());
}

TEST(Tables, keepTheColoursThatSomebodyHasChosenForThem)
{
    const QStringList rows{"#5A2D0C", "#F0DFB4", "#FAF0D7"}; // the head, then in turns
    const SlideFile file = sampleSlide(Table);
    int row = 0;
    for (const pugi::xml_node line : descendants(file.shapeTree(), "a:tr")) {
        // Row 1 takes the last colour, row 2 the middle one, row 3 the last again: 1 + 1 % 2 is 2
        // and 1 + 2 % 2 is 1.
        const QString fill = rows[row == 0 ? 0 : 1 + row % 2];
        for (pugi::xml_node cell : line.children("a:tc")) {
            setFill(cell.child("a:tcPr") ? cell.child("a:tcPr") : cell.append_child("a:tcPr"), fill);
            for (const pugi::xml_node run : descendants(cell, "a:r"))
                setFill(lettersOf(run), row == 0 ? "#FFFFFF" : "#222222");
        }
        ++row;
    }
    // Lists the fills in document order, so that equal lists mean equal colours cell by cell; each
    // slide is read through its own theme.
    const auto fillsOf = [](const SlideFile& slide) {
        const Theme theme(slide);
        QStringList fills;
        for (const pugi::xml_node cell : descendants(slide.shapeTree(), "a:tc"))
            fills += theme.fillIn(cell.child("a:tcPr")).name();
        return fills;
    };
    const Work work = offerFor(file, [](const Design& design) { return design.own; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_EQ(fillsOf(SlideFile::open(work.file).value()), fillsOf(file));
}

TEST(Tables, keepWhiteHeadsOnTheOrangeThatTheyHad)
{
    const SlideFile file = sampleSlide(Table);
    for (pugi::xml_node cell : descendants(file.shapeTree(), "a:tr").front().children("a:tc")) {
        // White on this orange has a contrast of about 2.5, which is little, yet the user's head
        // is to stay white.
        setFill(cell.child("a:tcPr") ? cell.child("a:tcPr") : cell.append_child("a:tcPr"), "#F58A1F");
        for (const pugi::xml_node run : descendants(cell, "a:r"))
            setFill(lettersOf(run), "#FFFFFF");
    }
    const Work work = offerFor(file, [](const Design& design) { return design.own; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const pugi::xml_node head = descendants(result.shapeTree(), "a:tc").front();
    EXPECT_EQ(Theme(result).fillIn(descendants(head, "a:rPr").front()), QColor(Qt::white));
}

TEST(Tables, keepAYellowHeadOnAPalePage)
{
    const SlideFile file = sampleSlide(Table);
    // A row without one before it is the head and gets the yellow; the rest is white.
    for (const pugi::xml_node cell : descendants(file.shapeTree(), "a:tc"))
        setFill(cell.child("a:tcPr") ? cell.child("a:tcPr") : pugi::xml_node(cell).append_child("a:tcPr"),
                cell.parent().previous_sibling("a:tr") ? "#FFFFFF" : "#FFD84D");
    const Work work = offerFor(file, [](const Design& design) { return design.own; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_EQ(Theme(result).fillIn(descendants(result.shapeTree(), "a:tcPr").front()), QColor("#FFD84D"));
}

TEST(Tables, haveNoHeadWhereTheFirstRowMeasuresLikeTheOthers)
{
    // The same plain table is tried twice, and just the last cell of the first row differs: "3
    // min" is a value like the "4 min" below it, "Time" is a heading.
    for (const bool isMeasured : {true, false}) {
        const SlideFile file = sampleSlide(Table);
        pugi::xml_node table = descendants(file.shapeTree(), "a:tbl").front();
        // Flag, style, fills and bold letters go, as they would give the head away before its
        // words are looked at.
        table.child("a:tblPr").remove_attributes();
        table.child("a:tblPr").remove_children();
        int row = 0;
        for (const pugi::xml_node line : table.children("a:tr")) {
            for (pugi::xml_node cell : line.children("a:tc")) {
                cell.child("a:tcPr").remove_children();
                for (const pugi::xml_node run : descendants(cell, "a:r"))
                    lettersOf(run).remove_attribute("b");
            }
            const QString time = row == 0 && !isMeasured ? "Time" : QString("%1 min").arg(3 + row);
            descendants(line.last_child(), "a:t").front().text() = time.toUtf8().constData();
            ++row;
        }
        const Work work = offerFor(file, [](const Design& design) { return design.own; });
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        // In both rounds the last run stays plain; the first cell is bold just where its row was
        // taken for a head.
        EXPECT_EQ(descendants(result.shapeTree(), "a:rPr").back().attribute("b").as_bool(), false);
        const pugi::xml_node head = descendants(result.shapeTree(), "a:tc").front();
        EXPECT_EQ(descendants(head, "a:rPr").front().attribute("b").as_bool(), !isMeasured);
    }
}

TEST(Tables, haveHeadsThatCanBeReadOnPaleCells)
{
    const SlideFile file = sampleSlide(Flow), other = sampleSlide(Table); // beside a drawing it keeps its look
    const pugi::xml_node shape = file.shapeTree().append_copy(descendants(other.shapeTree(), "p:graphicFrame").front());
    set(identityOf(shape), "id", 300);
    setBox(shape, {60, 380, 800, 120});
    const pugi::xml_node table = descendants(shape, "a:tbl").front();
    // Rows are taken from the end until two are left. The removal goes through the parent because
    // the handle itself is const.
    while (table.child("a:tr").next_sibling("a:tr").next_sibling("a:tr"))
        table.parent().child("a:tbl").remove_child(table.last_child());
    // White letters on this pale blue would have a contrast of about 1.4.
    for (pugi::xml_node cell : table.child("a:tr").children("a:tc"))
        setFill(cell.child("a:tcPr"), "#BFE0F2");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tr").front().children("a:tc"))
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            // An invalid colour means that the run states none of its own and leaves it to the
            // style, so this is checked before the contrast.
            const QColor ink = theme.fillIn(run.child("a:rPr"));
            ASSERT_TRUE(ink.isValid()) << "that of its style is white";
            EXPECT_GE(contrast(ink, theme.fillIn(cell.child("a:tcPr"))), readableContrast);
        }
}
