/*
 * Checks how tables and charts on a slide come out larger without doing harm to what stands around
 * them. Each test makes a slide in memory from a sample, changes its markup through the nodes of
 * the shapes, and in the usual case lets tidiedInPlace work on it and opens the resulting file
 * again to measure boxes and letters. Two tests go deeper and call GrowingTable or alignNumbers
 * themselves. Boxes are in points from the page's top left corner, while the "sz" of letters is in
 * hundredths of a point, so that 1200 is 12 points. The tables come from one helper, which gives
 * their frame the id 300, by which later tests find it again.
 */
#include "service/composing/offers_test.h"
#include "service/composing/tables/tablegrowth.h"
#include "service/composing/tables/tables.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <limits>

// Appends a cell with one run of 12 point letters and the same grey line at all four sides, so
// that a test can tell which of these lines are left afterwards. The fill comes last, since it
// needs the finished a:tcPr. The words go into the markup as they are, so they must not hold
// characters such as < or &.
static void addCell(pugi::xml_node row, const QString& words, const QString& fill)
{
    const QString line = "<a:solidFill><a:srgbClr val=\"BFBFBF\"/></a:solidFill>";
    const pugi::xml_node cell =
        appendMarkup(row, "<a:tc><a:txBody><a:bodyPr/><a:p><a:r><a:rPr sz=\"1200\"/><a:t>" + words +
                              "</a:t></a:r></a:p></a:txBody><a:tcPr anchor=\"ctr\"><a:lnL>" + line + "</a:lnL><a:lnR>" +
                              line + "</a:lnR><a:lnT>" + line + "</a:lnT><a:lnB>" + line + "</a:lnB></a:tcPr></a:tc>");
    setFill(cell.child("a:tcPr"), fill);
}

// The prose of the sample talk as a note in small letters, below a table with a head in a colour.
static SlideFile smallTableWithNote(const QVector<QStringList>& rows)
{
    // The slide is the prose sample, and the table's frame is copied into it from another one. All
    // cells and columns of that frame are then replaced.
    const SlideFile file = sampleSlide(Prose), other = sampleSlide(Table);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText()) {
            setBox(shape.node, {60, 350, 800, 30});
            // Keeps the first paragraph. The second one is asked for anew each time, because a
            // removed node can't lead to its next sibling.
            for (pugi::xml_node paragraph = textBodyOf(shape.node).child("a:p").next_sibling(); paragraph;
                 paragraph = textBodyOf(shape.node).child("a:p").next_sibling())
                paragraph.parent().remove_child(paragraph);
            const std::vector<pugi::xml_node> runs = descendants(shape.node, "a:r");
            for (const pugi::xml_node run : runs) {
                // The first run takes the whole sentence and the others become empty, so the
                // paragraph reads as this one note, however many runs the sample had.
                run.child("a:t").text() = run == runs.front() ? "All amounts are without tax, as of the last day." : "";
                set(lettersOf(run), "sz", 1100);
            }
        }
    // The copy brings its id along from the other slide, so it gets one of its own, which tests
    // also use to find the table.
    const pugi::xml_node frame = file.shapeTree().append_copy(descendants(other.shapeTree(), "p:graphicFrame").front());
    set(identityOf(frame), "id", 300);
    pugi::xml_node table = tableOf(frame);
    table.remove_children();
    appendMarkup(table, "<a:tblPr firstRow=\"1\"/>");
    pugi::xml_node grid = table.append_child("a:tblGrid");
    // The columns share 800 points evenly, the width that the frame gets below: three columns are
    // 266.7 points wide each.
    for (int column = 0; column < rows.first().size(); ++column)
        set(grid.append_child("a:gridCol"), "w", emu(800.0 / rows.first().size()));
    for (const QStringList& words : rows) {
        pugi::xml_node row = table.append_child("a:tr");
        set(row, "h", emu(30));
        // Rows are compared by their words, so a later row with the same words as the head would
        // get the head's colour too.
        for (const QString& word : words)
            addCell(row, word, words == rows.first() ? "#1F4E79" : "#FFFFFF");
    }
    // The box has to agree with the rows of 30 points: five of them make it 150 high, from 150 to
    // 300, which leaves 50 points above the note at 350.
    setBox(frame, {60, 150, 800, 30.0 * rows.size()});
    // Saved and opened again, so that tests begin with what a written file holds. Nodes taken
    // before this belong to the former file, not to the one returned.
    return SlideFile::open(file.save()).value();
}

// Five rows and a short note leave much of the page empty, so the letters must gain clearly while
// the head keeps its colour and the note stays below.
TEST(SmallTables, growInTheirOwnDressWithTheirNoteInOneLineBelow)
{
    const SlideFile file = smallTableWithNote({{"Item", "Place", "Amount"},
                                               {"Wood", "Yard", "£9,300"},
                                               {"Paint", "Shed", "£12,750"},
                                               {"Glass", "Shed", "£400"},
                                               {"Total", "", "£22,450"}});
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideContent after = readSlide(result);
    const auto table = std::find_if(after.shapes.begin(), after.shapes.end(),
                                    [](auto& shape) { return shape.kind == SlideShape::Kind::Table; });
    ASSERT_NE(table, after.shapes.end());
    // The cells begin with 12 points, so at least 15.6 are asked for.
    EXPECT_GE(table->cellSize, 1.3 * 12);
    const std::vector<pugi::xml_node> cells = descendants(table->node, "a:tc");
    EXPECT_EQ(Theme(result).fillIn(cells.front().child("a:tcPr")), QColor("#1F4E79"));
    for (size_t cell = 0; cell < cells.size(); ++cell) {
        const pugi::xml_node look = cells[cell].child("a:tcPr");
        // Lines at the sides of cells have to go, while those below them stay. All four were there
        // at first, so both checks tell something.
        EXPECT_FALSE(look.child("a:lnL").child("a:solidFill"));
        EXPECT_TRUE(look.child("a:lnB").child("a:solidFill"));
        const QString side = textBodyOf(cells[cell]).child("a:p").child("a:pPr").attribute("algn").value();
        // Cells come row by row, so in three columns the remainder 2 is the last one: cells 2, 5,
        // 8, 11 and 14, the head "Amount" among them. A paragraph that tells no side gives an
        // empty string here, which counts as not right.
        EXPECT_EQ(side == "r", cell % 3 == 2) << cell;
    }
    for (const SlideShape& shape : after.shapes)
        if (shape.text().startsWith("All amounts")) {
            // The note had 11 points. It has to gain as well, but may not become larger than the
            // letters of the table that it belongs to.
            EXPECT_GT(shape.size(), 11);
            EXPECT_LE(shape.size(), table->cellSize);
            EXPECT_GE(shape.box.top(), table->box.bottom() - 1);
        }
}

// Asks GrowingTable directly, over many widths of the room, whether a sentence that now breaks
// leaves a mere word in its last line.
TEST(SmallTables, leaveNoWordOverWhereLinesWereWhole)
{
    const SlideFile file = smallTableWithNote({{"Medicine", "Where to keep it", "Use within"},
                                               {"Insulin pen in use", "Out of the fridge, away from heat", "4 weeks"},
                                               {"Drops for the eyes", "Fridge until opened, then cupboard", "4 weeks"},
                                               {"Spray and tablets", "Cupboard or pocket, not the fridge", "8 weeks"}});
    SlideContent content = readSlide(file);
    const auto table = std::find_if(content.shapes.begin(), content.shapes.end(),
                                    [](auto& shape) { return shape.kind == SlideShape::Kind::Table; });
    ASSERT_NE(table, content.shapes.end());
    // These widths replace those in the file and are what the growth begins with. The middle
    // column is the widest, as it holds the sentences.
    table->columnWidths = {220, 360, 180};
    // The cells name the same face that the test measures with below. Otherwise the two could come
    // to different breaks.
    for (TableCell& cell : table->cells)
        cell.face = "Arial"; // the installed one
    Measure measure;
    int grown = 0;
    // Goes through 32 widths, from 380 to 690 points, since a word is left over at some widths
    // only. Letters may grow by 1.16 at most, and a caution of 1 adds nothing to their measured
    // width.
    for (double width = 380; width < 700; width += 10) {
        const auto growth = GrowingTable(file, *table, "Arial").in({width, 400}, 1.16, 1);
        if (!growth)
            continue;
        // Widths without an answer are passed over, so these are counted. Without the check at the
        // end the test would also pass if there was no growth at all.
        ++grown;
        const Measure::Text& words = measure.of("Fridge until opened, then cupboard", {"Arial", {}});
        // Turns the middle column's width into a multiple of the letter size, as the measured text
        // wants it: a point is taken off, the growth is divided out, then go the margins of 7.2 at
        // both sides and the 12 points of the letters. A column of 360 with a growth of 1 gives
        // (359 - 14.4) / 12 + 0.1, about 28.8.
        const double wide = ((growth->widths[1] - 1) / growth->by - 2 * 7.2) / 12 + 0.1;
        // Where the sentence breaks, its last line must fill more than 35 % of the width.
        if (words.linesIn(wide) > 1)
            EXPECT_GT(words.lastLineIn(wide), 0.35 * wide) << width;
        int broken = 0; // else the rows would be uneven
        // Cells are in order of rows, so 3 * row + 1 takes the middle one of each row below the
        // head: 4, 7 and 10. The comparison adds 1 for each that needs a second line.
        for (int row = 1; row < 4; ++row)
            broken += measure.of(table->cells[3 * row + 1].lines.first(), {"Arial", {}}).linesIn(wide) > 1;
        EXPECT_LE(broken, 1) << width;
    }
    EXPECT_GT(grown, 0);
}

// Here the note is the larger part, and the table must not push it off the page or run into it.
TEST(SmallTables, leaveALongNoteBelowThemItsRoom)
{
    constexpr int lines = 22;
    const SlideFile file = smallTableWithNote(
        {{"Item", "Place", "Amount"}, {"Wood", "Yard", "£9,300"}, {"Paint", "Shed", "£12,750"}, {"Glass", "", "£400"}});
    for (const SlideShape& shape : readSlide(file).shapes) {
        if (shape.kind == SlideShape::Kind::Table) {
            // Four rows of 22 points make the 88 of this box, which ends at 218. The note begins 4
            // points below it and reaches down to 520.
            setBox(shape.node, {60, 130, 800, 88});
            for (const pugi::xml_node row : descendants(shape.node, "a:tr"))
                set(row, "h", emu(22));
        }
        if (shape.text().startsWith("All amounts")) {
            setBox(shape.node, {60, 222, 800, 298});
            pugi::xml_node body = textBodyOf(shape.node);
            // The helper leaves one paragraph in the note. Counting from 1, the loop adds 21
            // copies, which makes 22 lines.
            for (int line = 1; line < lines; ++line)
                body.append_copy(body.child("a:p"));
        }
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent after = readSlide(*SlideFile::open(work.file));
    QRectF table, note;
    // Whatever is neither title nor table is taken for the note, which holds as long as the slide
    // has just these three shapes.
    for (const SlideShape& shape : after.shapes)
        if (shape.placeholder != "title")
            (shape.kind == SlideShape::Kind::Table ? table : note) = shape.box;
    EXPECT_LE(table.bottom(), note.top() + 1);
    EXPECT_LE(note.bottom(), after.size.height());
}

// The table ends at 860 and the art begins at 890. Growing to the right is allowed, but 14 points
// must stay free, so the table may reach 876 at most.
TEST(SmallTables, keepTheirDistanceFromArtAtThePagesSide)
{
    const SlideFile file = smallTableWithNote({{"Item", "Place"}, {"Wood", "Yard"}, {"Paint", "Shed"}});
    const QRectF art(890, 0, 70, 540);
    // The art goes into the layout and not onto the slide, so it isn't among the slide's own
    // shapes and has to be noticed as part of what lies behind them.
    setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Art", art, {}, "")
                .child("p:spPr"),
            "#A01020");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent after = readSlide(SlideFile::open(work.file).value());
    const auto table = std::find_if(after.shapes.begin(), after.shapes.end(),
                                    [](auto& shape) { return shape.kind == SlideShape::Kind::Table; });
    ASSERT_NE(table, after.shapes.end());
    EXPECT_GT(table->cellSize, 12);
    EXPECT_LE(table->box.right(), art.left() - 14);
}

// A span is a number from the file and may be anything. With the largest int, adding a column or
// row to it would overflow, and a loop over it would hardly end. Any outcome but a failure will do
// here, as such a table needn't be improved.
TEST(SmallTables, surviveSpansThatReachFarBeyondThem)
{
    for (const char* span : {"gridSpan", "rowSpan"}) {
        const SlideFile file = smallTableWithNote({{"Item", "Amount"}, {"Wood", "£9,300"}, {"Paint", "£400"}});
        set(descendants(file.shapeTree(), "a:tc")[1], span, std::numeric_limits<int>::max());
        EXPECT_NE(tidiedInPlace(SlideFile::open(file.save()).value()).outcome, Work::Failed) << span;
    }
}

// Without the note the slide holds its title and the table. The result of the first run is the
// input of the second, so the second meets a table that has already been worked on and must still
// come to a result.
TEST(SmallTables, areSetInAnotherLookWhereTheyGainNothingInTheirOwn)
{
    const SlideFile file = smallTableWithNote({{"Item", "Amount"}, {"Wood", "£9,300"}, {"Paint", "£400"}});
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.text().startsWith("All amounts"))
            file.shapeTree().remove_child(shape.node);
    const Work first = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(first.outcome, Work::Done) << first.problem.toStdString();
    const Work second = tidiedInPlace(SlideFile::open(first.file).value());
    EXPECT_EQ(second.outcome, Work::Done) << second.problem.toStdString();
}

// A column of numbers goes to the right when the one behind it holds numbers too, and its head
// goes along. Next to words it keeps the side that it had. The cases call alignNumbers on the
// frame alone, without the rest of the work.
TEST(Tables, alignNumbersAndTheHeadsAboveThem)
{
    const struct {
        QStringList words;  // of a column, without its head
        const char* before; // its side
        QString next;       // a word in the column behind it
        const char* after;
        // The last two tell the side that is expected afterwards, of the words and of the head
        // above them.
        const char* head;
    } cases[] = {
        {{"£9,300", "£400"}, "l", "", "l", "l"},      {{"£9,300", "£400"}, "l", "Shed", "l", "l"},
        {{"£9,300", "£400"}, "r", "Shed", "r", "r"},  {{"£9,300", "£400"}, "l", "£20,£1", "r", "r"},
        {{"-5%", "+12.5%"}, "l", "£20,£1", "r", "r"}, {{"−£400", "£1,250"}, "l", "£20,£1", "r", "r"},
        {{"5%", "£12"}, "l", "£20,£1", "l", "l"},
    };
    for (const auto& one : cases) {
        // An empty string splits into a list with one empty string, so first() and last() are
        // valid in each case. With one word both rows get the same one.
        const QStringList next = one.next.split(',');
        const SlideFile file = smallTableWithNote(
            {{"Item", "Column", "Next"}, {"Wood", one.words[0], next.first()}, {"Paint", one.words[1], next.last()}});
        const pugi::xml_node frame = descendants(file.shapeTree(), "p:graphicFrame").front();
        const std::vector<pugi::xml_node> cells = descendants(frame, "a:tc");
        const auto sideOf = [&](int cell) {
            // A paragraph without a side stands at the left, so a missing attribute is read as
            // "l".
            return QString(textBodyOf(cells[cell]).child("a:p").child("a:pPr").attribute("algn").as_string("l"));
        };
        // In three columns, cells 4 and 7 are the middle ones below the head, and 1 is the head
        // above them.
        for (const int cell : {4, 7}) {
            pugi::xml_node paragraph = textBodyOf(cells[cell]).child("a:p");
            set(paragraph.prepend_child("a:pPr"), "algn", one.before);
        }
        const bool changes = alignNumbers(frame);
        EXPECT_EQ(sideOf(4), one.after) << one.words[0].toStdString() << one.next.toStdString();
        EXPECT_EQ(sideOf(1), one.head) << one.words[0].toStdString() << one.next.toStdString();
        // The last column counts as well: with "5%" and "£12" the middle one stays as it is, but
        // "£20" and "£1" behind it move to the right, so something has changed.
        EXPECT_EQ(changes, sideOf(1) == "r" || next.size() > 1);
        // A second call must find nothing left to do, else each run would report a change.
        EXPECT_FALSE(alignNumbers(frame));
    }
}

// The chart reaches to 500 + 480 = 980 points, past the right edge of the page. Whatever it gains,
// its box must end within the page's width afterwards.
TEST(Charts, thatReachOffThePageGrowOnlyOntoIt)
{
    const SlideFile file = sampleSlide(Chart);
    setBox(descendants(file.shapeTree(), "p:graphicFrame").front(), {500, 200, 480, 250});
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_LE(boxOf(descendants(result.shapeTree(), "p:graphicFrame").front()).right(), result.size().width());
}

// Names below the bars can grow if they are short, but not if each is a long sentence. This is
// tried with the size told for the whole chart and with it told at the axis of the names alone.
TEST(Charts, haveLargerLabelsOnlyWhereTheseStandSideBySide)
{
    // A chart's content is a part of its own in the package. The slide holds just an id, which
    // leads to it.
    const auto labelsIn = [](const SlideFile& file) {
        const pugi::xml_node chart = descendants(file.shapeTree(), "c:chart").front();
        return file.root(file.targetOf(file.slide(), chart.attribute("r:id").value()));
    };
    struct Case {
        bool areLong;
        const char* where; // their size is told
        // The element that the new letters have to stand before, as the order of children is fixed
        // in this format.
        const char* before;
    };
    for (const auto& [areLong, where, before] : {Case{false, "c:chartSpace", "c:externalData"},
                                                 {true, "c:chartSpace", "c:externalData"},
                                                 {false, "c:catAx", "c:crossAx"},
                                                 {true, "c:catAx", "c:crossAx"}}) {
        const SlideFile file = sampleSlide(Chart);
        pugi::xml_node space = labelsIn(file);
        // All other sizes go first, so that the one added below is the only one that labels can
        // take theirs from. The list is complete before the loop starts, so removing nodes doesn't
        // disturb it.
        for (const pugi::xml_node former : descendants(space, "c:txPr"))
            former.parent().remove_child(former);
        // The root may be the owner itself, and a search among its descendants wouldn't find it.
        pugi::xml_node owner = is(space, where) ? space : descendants(space, where).front();
        const pugi::xml_node letters =
            appendMarkup(owner, "<c:txPr><a:bodyPr/><a:p><a:pPr><a:defRPr sz=\"1200\"/></a:pPr></a:p></c:txPr>");
        if (owner.child(before))
            owner.insert_move_before(letters, owner.child(before));
        pugi::xml_node chart = space.child("c:chart");
        chart.remove_child("c:title");
        // The title begins with 14 points. Labels that grow past 13 come close to it, so the check
        // at the end makes sure that it stays larger than they are.
        chart.prepend_move(appendMarkup(chart, "<c:title><c:tx><c:rich><a:bodyPr/><a:p><a:r><a:rPr sz=\"1400\"/>"
                                               "<a:t>Rain</a:t></a:r></a:p></c:rich></c:tx></c:title>"));
        for (const pugi::xml_node names : descendants(space, "c:cat"))
            for (const pugi::xml_node name : descendants(names, "c:v"))
                name.text() = areLong ? "A name that has as many words as there is room for them below a bar" : "May";
        for (const pugi::xml_node values : descendants(space, "c:val")) {
            // The stored value has 19 characters but is shown as 31%. Measured as stored, the
            // short names would seem to have no room for larger labels beside it.
            for (const pugi::xml_node format : descendants(values, "c:formatCode"))
                format.text() = "0%";
            for (const pugi::xml_node value : descendants(values, "c:v"))
                value.text() = "0.31379310344827588";
        }
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const double size = descendants(labelsIn(result), "a:defRPr").front().attribute("sz").as_double() / 100;
        // Labels begin with 12 points, so more than 13 is a real gain and not one of rounding.
        // Long names must go without it.
        EXPECT_EQ(size > 13, !areLong) << where << size;
        const pugi::xml_node title = labelsIn(result).child("c:chart").child("c:title");
        EXPECT_GT(descendants(title, "a:rPr").front().attribute("sz").as_double() / 100, size);
    }
}

// The names stay the same and the numbers along the other axis change: short ones let the letters
// grow, ones with many decimals don't. Bars that lie and bars that stand are both tried, since the
// numbers run along the bottom in one case and stand at the side in the other.
TEST(Charts, haveLargerLabelsOnlyWhereTheNumbersOfTheirAxisHaveRoom)
{
    for (const auto& [barsRun, areLong] :
         {std::pair("bar", false), std::pair("bar", true), std::pair("col", false), std::pair("col", true)}) {
        const SlideFile file = sampleSlide(Chart);
        const pugi::xml_node chart = descendants(file.shapeTree(), "c:chart").front();
        pugi::xml_node space = file.root(file.targetOf(file.slide(), chart.attribute("r:id").value()));
        space.remove_child("c:txPr");
        const pugi::xml_node letters =
            appendMarkup(space, "<c:txPr><a:bodyPr/><a:p><a:pPr><a:defRPr sz=\"1200\"/></a:pPr></a:p></c:txPr>");
        space.insert_move_after(letters, space.child("c:chart"));
        for (const pugi::xml_node direction : descendants(space, "c:barDir"))
            set(direction, "val", barsRun);
        for (const pugi::xml_node names : descendants(space, "c:cat"))
            for (const pugi::xml_node name : descendants(names, "c:v"))
                name.text() = "Early in the longer summer";
        // The axis gets a number format of its own, and sourceLinked='0' makes this one count
        // rather than that of the data. It is moved behind the grid lines because of the fixed
        // order. The copy of the node is needed as the loop's is const, and it still points to the
        // same element.
        for (const pugi::xml_node axis : descendants(space, "c:valAx"))
            pugi::xml_node(axis).insert_move_after(
                appendMarkup(axis, areLong ? "<c:numFmt formatCode='0.000000000000000' sourceLinked='0'/>"
                                           : "<c:numFmt formatCode='0' sourceLinked='0'/>"),
                axis.child("c:majorGridlines"));
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const pugi::xml_node after = descendants(result.shapeTree(), "c:chart").front();
        const double size =
            descendants(result.root(result.targetOf(result.slide(), after.attribute("r:id").value())).child("c:txPr"),
                        "a:defRPr")
                .front()
                .attribute("sz")
                .as_double() /
            100;
        EXPECT_EQ(size > 13, !areLong) << barsRun << size;
    }
}

// Values are written in the parts of stacked bars. Where one part is too low for larger numbers,
// these keep their size, but the other letters of the chart grow all the same.
TEST(Charts, keepTheSizeOfValuesThatWouldRunOverTheirBars)
{
    const auto spaceIn = [](const SlideFile& file) {
        const pugi::xml_node chart = descendants(file.shapeTree(), "c:chart").front();
        return file.root(file.targetOf(file.slide(), chart.attribute("r:id").value()));
    };
    const QByteArray letters = "<c:txPr><a:bodyPr/><a:p><a:pPr><a:defRPr sz=\"1200\"/></a:pPr></a:p></c:txPr>";
    for (const bool isLow : {false, true}) {
        const SlideFile file = sampleSlide(Chart);
        pugi::xml_node space = spaceIn(file);
        // Former values and sizes are cleared, so that the labels added below are the only ones
        // and all begin with 12 points.
        for (const char* name : {"c:txPr", "c:dLbls"})
            for (const pugi::xml_node former : descendants(space, name))
                former.parent().remove_child(former);
        space.insert_move_after(appendMarkup(space, letters), space.child("c:chart"));
        for (const pugi::xml_node grouping : descendants(space, "c:grouping"))
            set(grouping, "val", "stacked");
        for (const pugi::xml_node& series : descendants(space, "c:ser")) {
            for (const pugi::xml_node name : descendants(series.child("c:cat"), "c:v"))
                name.text() = "May";
            for (const pugi::xml_node value : descendants(series.child("c:val"), "c:v"))
                value.text() = 100;
            // The first point of each series becomes 2 among values of 100, so its part has a
            // fiftieth of the height of the others. One such part is enough to hold back all the
            // values.
            descendants(series.child("c:val"), "c:v").front().text() = isLow ? 2 : 100;
            const pugi::xml_node labels = appendMarkup(
                series, "<c:dLbls>" + letters + "<c:showLegendKey val='0'/><c:showVal val='1'/></c:dLbls>");
            // Labels must come before the names and values of their series, so they are moved up
            // after being appended.
            pugi::xml_node(series).insert_move_before(labels, series.child("c:cat"));
        }
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const pugi::xml_node values = descendants(spaceIn(result), "c:dLbls").front();
        // The values are read from their own labels and the rest from the chart's common letters,
        // as the two must differ in the low case.
        EXPECT_EQ(descendants(values, "a:defRPr").front().attribute("sz").as_int() > 1200, !isLow);
        EXPECT_GT(descendants(spaceIn(result).child("c:txPr"), "a:defRPr").front().attribute("sz").as_int(), 1200);
    }
}

// The band is part of the layout and ends at 215, and the words at 120 to 160 lie on it. The chart
// starts at 240, so it may gain 25 points upwards at most. It must still become higher than it
// was.
TEST(Charts, growNoFurtherThanToTheBandBelowTheWordsAboveThem)
{
    constexpr double band = 215;
    const SlideFile file = sampleSlide(Chart);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 900, "Band", {0, 0, 960, band}, {}, "").child("p:spPr"), "#B2DFDB");
    // Kept so that the chart can be found in the result, which is another file with nodes of its
    // own.
    int chart = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Chart) {
            chart = shape.id;
            setBox(shape.node, {60, 240, 840, 240});
        } else if (shape.placeholder != "title") {
            file.shapeTree().remove_child(shape.node);
        }
    appendTextBox(file.shapeTree(), 300, "Words", {60, 120, 840, 40}, {16, "tx1", "l", "t"},
                  "That is only a little above the mean of ten years, but it came at other times.");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QRectF grown = boxOf(findShape(SlideFile::open(work.file).value().shapeTree(), chart));
    EXPECT_GE(grown.top(), band);
    EXPECT_GT(grown.height(), 240);
}

// The cells have neither fills nor lines of their own here, so their look comes from a table
// style, which is too bright for a dark page.
TEST(SmallTables, takeThePagesDressWhereTheirStyleGlares)
{
    const QColor page = "#123A7A";
    const SlideFile file = smallTableWithNote({{"Item", "Place", "Amount"},
                                               {"Wood", "Yard", "£9,300"},
                                               {"Paint", "Shed", "£12,750"},
                                               {"Glass", "Shed", "£400"}});
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(page.name()) +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The background must be the first child, before the shapes, and appendMarkup puts it last.
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    const pugi::xml_node table = descendants(file.shapeTree(), "a:tbl").front();
    appendMarkup(table.child("a:tblPr"), "<a:tableStyleId>{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}</a:tableStyleId>");
    // Without this the fills and lines from the helper would hide the style.
    for (pugi::xml_node cell : descendants(table, "a:tcPr"))
        cell.remove_children();
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    const std::vector<pugi::xml_node> cells = descendants(result.shapeTree(), "a:tc");
    // Skips the three cells of the head, which may stand out from the page.
    for (size_t cell = 3; cell < cells.size(); ++cell) {
        // A fill may let the page shine through, so it is laid over the page's colour before the
        // two are compared. The ground must stay near the page, while the letters need a contrast
        // above 4.5 to be readable on it.
        const QColor ground = over(theme.fillIn(cells[cell].child("a:tcPr")), page);
        EXPECT_LT(contrast(ground, page), 2) << cell;
        EXPECT_GT(contrast(theme.fillIn(descendants(cells[cell], "a:rPr").front()), ground), 4.5) << cell;
    }
}

// The same words take far more room in the monospaced face than in the narrow one. If both were
// measured in one common face, the sizes would come out equal and the last check would fail. It
// needs both faces to be installed.
TEST(Charts, measureLabelsInTheirOwnFace)
{
    QMap<QString, double> sizes;
    for (const QString& face : {"Liberation Sans Narrow", "DejaVu Sans Mono"}) {
        const SlideFile file = sampleSlide(Chart);
        const pugi::xml_node chart = descendants(file.shapeTree(), "c:chart").front();
        // The id is read from the chart of the first file, also for the result, so this relies on
        // the work leaving that id as it is.
        const auto labelsIn = [&](const SlideFile& one) {
            return one.root(one.targetOf(one.slide(), chart.attribute("r:id").value()));
        };
        pugi::xml_node space = labelsIn(file);
        for (const pugi::xml_node former : descendants(space, "c:txPr"))
            former.parent().remove_child(former);
        space.insert_move_after(appendMarkup(space, "<c:txPr><a:bodyPr/><a:p><a:pPr><a:defRPr sz=\"1200\">"
                                                    "<a:latin typeface=\"" +
                                                        face + "\"/></a:defRPr></a:pPr></a:p></c:txPr>"),
                                space.child("c:chart"));
        for (const pugi::xml_node names : descendants(space, "c:cat"))
            for (const pugi::xml_node name : descendants(names, "c:v"))
                name.text() = "Early in the summer";
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        sizes[face] =
            descendants(labelsIn(SlideFile::open(work.file).value()), "a:defRPr").front().attribute("sz").as_double();
    }
    EXPECT_LT(sizes["DejaVu Sans Mono"], sizes["Liberation Sans Narrow"]);
}

// Sixty numbers below an axis leave no room for larger letters unless some are left out. That is
// fine where they go up in even steps, as a reader can fill the gaps, but not where one is out of
// step.
TEST(Charts, showSomeOfManyNumbersInLargerLetters)
{
    const auto spaceIn = [](const SlideFile& file) {
        const pugi::xml_node chart = descendants(file.shapeTree(), "c:chart").front();
        return file.root(file.targetOf(file.slide(), chart.attribute("r:id").value()));
    };
    for (const int last : {0, 50}) { // out of step
        const SlideFile file = sampleSlide(Chart);
        pugi::xml_node space = spaceIn(file);
        for (const pugi::xml_node former : descendants(space, "c:txPr"))
            former.parent().remove_child(former);
        space.insert_move_after(
            appendMarkup(space, "<c:txPr><a:bodyPr/><a:p><a:pPr><a:defRPr sz=\"1200\"/></a:pPr></a:p></c:txPr>"),
            space.child("c:chart"));
        for (pugi::xml_node names : descendants(space, "c:cat")) {
            names.remove_children();
            QByteArray points;
            // The numbers run from 5000 to 10900 in steps of 100. With 50 added, the last is
            // 10950, a step of 150, and this alone must keep all labels in place.
            for (int i = 0; i < 60; ++i)
                points += "<c:pt idx='" + QByteArray::number(i) + "'><c:v>" +
                          QByteArray::number(5000 + 100 * i + (i == 59 ? last : 0)) + "</c:v></c:pt>";
            appendMarkup(names, "<c:numLit>" + points + "</c:numLit>");
        }
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const pugi::xml_node after = spaceIn(SlideFile::open(work.file).value());
        // Both checks go together: even steps bring a skip and larger letters, an uneven one
        // brings neither.
        EXPECT_EQ(descendants(after, "c:tickLblSkip").empty(), last != 0);
        EXPECT_EQ(descendants(after.child("c:txPr"), "a:defRPr").front().attribute("sz").as_int() > 1200, last == 0);
    }
}

// The picture ends at 900, 200 points to the right of the table's end. If it were moved along as
// the table widens, it would leave the margin or the page.
TEST(SmallTables, keepAPictureOnThePageThatReachesPastThem)
{
    constexpr int picture = 400;
    const SlideFile file = smallTableWithNote({{"Item", "Place"}, {"Wood", "Yard"}, {"Paint", "Shed"}});
    for (const SlideShape& shape : readSlide(file).shapes) {
        if (shape.kind == SlideShape::Kind::Table) {
            setBox(shape.node, {60, 150, 640, 90});
            // Two columns of 320 make the 640 of the box. The two have to agree, as a table's real
            // width comes from its columns.
            for (const pugi::xml_node column : descendants(shape.node, "a:gridCol"))
                set(column, "w", emu(320));
        }
        if (shape.text().startsWith("All amounts"))
            setBox(shape.node, {60, 350, 560, 30});
    }
    const SlideFile other = sampleSlide(Photo);
    const pugi::xml_node copy = file.shapeTree().append_copy(descendants(other.shapeTree(), "p:pic").front());
    set(identityOf(copy), "id", picture);
    setBox(copy, {740, 340, 160, 120});
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // The picture may stay where it ended, with a point to spare for rounding, while the table
    // must become wider than its 640 points.
    EXPECT_LE(boxOf(findShape(result.shapeTree(), picture)).right(), 901);
    EXPECT_GT(boxOf(findShape(result.shapeTree(), 300)).width(), 650);
}

// The note's box ends at 880, 40 points past the table's 840. As the table grows to the right, the
// note must not be carried along by the same amount.
TEST(SmallTables, keepANoteWithinTheMarginsThatEndsPastThem)
{
    const SlideFile file = smallTableWithNote({{"Item", "Place"}, {"Wood", "Yard"}, {"Paint", "Shed"}});
    for (const SlideShape& shape : readSlide(file).shapes) {
        if (shape.kind == SlideShape::Kind::Table) {
            setBox(shape.node, {220, 150, 620, 90});
            for (const pugi::xml_node column : descendants(shape.node, "a:gridCol"))
                set(column, "w", emu(310));
        }
        if (shape.text().startsWith("All amounts")) {
            setBox(shape.node, {400, 260, 480, 30});
            // A paragraph may have just one a:pPr, and it must come first, so one that is there is
            // used and otherwise a new one is put in front.
            pugi::xml_node paragraph = textBodyOf(shape.node).child("a:p");
            set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", "r");
        }
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    double endOfTable = 0, endOfNote = 0;
    const SlideFile result = SlideFile::open(work.file).value();
    // The ends are those of what is seen and not of the boxes. With its letters at the right, the
    // note's visible end lies near the right side of its box.
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.placeholder != "title")
            (shape.kind == SlideShape::Kind::Table ? endOfTable : endOfNote) = shape.seen().right();
    EXPECT_GT(endOfTable, 840);
    EXPECT_LT(endOfNote - endOfTable, 34); // as before
}

// The table begins at 140 and the headline's box at 150, so their left sides nearly agree. A wider
// table must gain its room at the right: set in the middle of the page or moved to the box of the
// headline, it would miss the 140 by more than the point allowed.
TEST(SmallTables, goOnBeginningWhereTheHeadlineDoes)
{
    const QRectF box(140, 128, 640, 90);
    const SlideFile file = smallTableWithNote(
        {{"", "Practice", "The real thing"},
         {"How long", "Under 30 seconds, or all over the place, and never for long", "45 to 60 seconds, then longer"},
         {"How strong", "It stays the same all the time", "Stronger each time, until you stop talking"}});
    for (const SlideShape& shape : readSlide(file).shapes) {
        const bool isTable = shape.kind == SlideShape::Kind::Table;
        setBox(shape.node, isTable                        ? box
                           : shape.placeholder == "title" ? QRectF(150, 36, 720, 60)
                                                          : QRectF(150, 350, 720, 30));
        // Shapes without columns have none to go through, so this needs no check for the table.
        for (const pugi::xml_node column : descendants(shape.node, "a:gridCol"))
            set(column, "w", emu(box.width() / 3));
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 300)).left(), box.left(), 1);
}
