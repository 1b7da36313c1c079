#include "service/composing/composing_test.h"

#include "service/composing/page/ownlook.h"

#include <QPainter>

TEST_F(Composing, tablesStayBelowTheLinesThatAnnounceThem)
{
    const SlideFile file = sampleSlide(Table);
    pugi::xml_node tree = file.shapeTree();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText() && shape.placeholder != "title" && shape.kind == Kind::Text)
            tree.remove_child(shape.node);
    appendTextBox(tree, 100, "Words", {80, 130, 800, 300}, {18}, "The numbers of last year are these:");
    pugi::xml_node words = textBodyOf(findShape(tree, 100));
    for (int i = 0; i < 8; ++i)
        appendMarkup(words, "<a:p><a:endParaRPr sz=\"1800\"/></a:p>");
    appendMarkup(words, "<a:p><a:r><a:rPr sz=\"1800\"/><a:t>They were counted in spring.</a:t></a:r></a:p>");
    setBox(firstOf(file, Kind::Table).node, {80, 170, 600, 150});
    for (const Design* design : offersFor(file))
        if (design->own && !design->tidies())
            EXPECT_EQ(workOn(file, design).outcome, Work::Refused) << design->arrangement.toStdString();
}

TEST_F(Composing, dressedCellsLoseMarkersThatHideTheirLetters)
{
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node run : descendants(file.shapeTree(), "a:r"))
        putInOrder(appendMarkup(lettersOf(run), "<a:highlight><a:srgbClr val=\"9DC3E6\"/></a:highlight>"));
    const auto dress = std::find_if(designs().all().begin(), designs().all().end(),
                                    [](const Design& design) { return design.kind == "table"; });
    const SlideFile result = composed(file, &*dress);
    const Theme theme(result);
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tc"))
        for (const pugi::xml_node look : descendants(cell, "a:rPr"))
            if (look.child("a:highlight"))
                EXPECT_GE(contrast(theme.fillIn(look), QColor("#9DC3E6")), readableContrast);
}

TEST_F(Composing, tablesKeepTheirHeadsColourAndMarkedRows)
{
    const SlideFile file = sampleSlide(Table);
    const std::vector<pugi::xml_node> rows = descendants(file.shapeTree(), "a:tr");
    for (const pugi::xml_node cell : rows.front().children("a:tc")) {
        if (!cell.child("a:tcPr"))
            pugi::xml_node(cell).append_child("a:tcPr");
        setFill(cell.child("a:tcPr"), "#7030A0");
    }
    for (const pugi::xml_node run : descendants(rows.back(), "a:r"))
        setFill(lettersOf(run), "#C00000");
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const std::vector<pugi::xml_node> dressed = descendants(result.shapeTree(), "a:tr");
    const Theme theme(result);
    EXPECT_EQ(theme.fillIn(dressed.front().child("a:tc").child("a:tcPr")), QColor("#7030A0"));
    for (const pugi::xml_node run : descendants(dressed.back(), "a:r"))
        EXPECT_EQ(theme.fillIn(run.child("a:rPr")), QColor("#C00000"));
}

TEST_F(Composing, tablesKeepTheirLettersAndTheColoursThatTellTheirRows)
{
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node cell : descendants(file.shapeTree(), "a:tc")) {
        if (!cell.child("a:tcPr"))
            pugi::xml_node(cell).append_child("a:tcPr");
        setFill(cell.child("a:tcPr"), {});
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            setFill(lettersOf(run), cell.previous_sibling("a:tc") ? "#202020" : "#007030");
            set(lettersOf(run), "sz", 2400);
        }
    }
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const Theme theme(result);
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tc"))
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            EXPECT_EQ(theme.fillIn(run.child("a:rPr")).name(), cell.previous_sibling("a:tc") ? "#202020" : "#007030");
            EXPECT_GE(run.child("a:rPr").attribute("sz").as_int(), 2250);
        }
}

TEST_F(Composing, cellsKeepTheirFormulas)
{
    const SlideFile file = sampleSlide(Table);
    appendMarkup(descendants(file.shapeTree(), "a:txBody").back(),
                 "<a:p><a14:m><m:oMath><m:r><m:t>x=1</m:t></m:r></m:oMath></a14:m></a:p>");
    const auto dress = std::find_if(designs().all().begin(), designs().all().end(),
                                    [](const Design& design) { return design.kind == "table"; });
    EXPECT_EQ(descendants(composed(file, &*dress).shapeTree(), "a14:m").size(), 1u);
}

TEST_F(Composing, aTableStaysInItsColumnsAboveArtInACorner)
{
    const SlideFile file = sampleSlide(Table);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    const QRectF table = reading.objects.first().box;
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    bare.picture.fill(Qt::white);
    QPainter(&bare.picture).fillRect(QRectF(table.right() - 60, table.bottom() + 15, 200, 400), Qt::darkGreen);
    const QRectF room = roomForBody(file, content, reading, bare);
    EXPECT_LE(room.left(), table.left() + 1);
    EXPECT_GE(room.right(), table.right() - 1);
}

TEST_F(Composing, tablesKeepRulesInTheirOwnColour)
{
    const char* blue = "#33558B";
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node table : descendants(file.shapeTree(), "a:tbl"))
        table.child("a:tblPr").remove_children();
    for (pugi::xml_node cell : descendants(file.shapeTree(), "a:tc")) {
        cell.remove_child("a:tcPr");
        appendMarkup(cell, "<a:tcPr><a:lnB w=\"12700\"><a:solidFill>" + colorMarkup(blue) +
                               "</a:solidFill></a:lnB><a:noFill/></a:tcPr>");
        for (const pugi::xml_node run : descendants(cell, "a:r"))
            setFill(lettersOf(run), cell.parent().previous_sibling("a:tr") ? "#202020" : blue);
    }
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tcPr"))
        EXPECT_EQ(Theme(result).fillIn(cell.child("a:lnB")), QColor(blue));
}

TEST_F(Composing, tablesKeepCellsThatSpeakByTheirTints)
{
    const char* tints[] = {"#FFCC99", "#CCFFFF", "#FFFF99"};
    const SlideFile file = sampleSlide(Table);
    std::vector<pugi::xml_node> cells = descendants(file.shapeTree(), "a:tc");
    const auto tintOf = [&](size_t cell) { return cell % 4 < 3 ? tints[cell % 4] : nullptr; };
    for (const pugi::xml_node table : descendants(file.shapeTree(), "a:tbl"))
        table.child("a:tblPr").remove_children();
    for (size_t cell = 0; cell < cells.size(); ++cell) {
        cells[cell].remove_child("a:tcPr");
        if (const pugi::xml_node look = cells[cell].append_child("a:tcPr"); tintOf(cell))
            setFill(look, tintOf(cell));
    }
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const std::vector<pugi::xml_node> now = descendants(result.shapeTree(), "a:tc");
    for (size_t cell = 0; cell < now.size(); ++cell)
        EXPECT_EQ(Theme(result).fillIn(now[cell].child("a:tcPr")), tintOf(cell) ? QColor(tintOf(cell)) : QColor())
            << cell;
}

TEST_F(Composing, tablesLeaveAirAboveThePagesFoot)
{
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node table : descendants(file.shapeTree(), "a:tbl"))
        for (int more = 0; more < 6; ++more)
            pugi::xml_node(table).append_copy(table.last_child());
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    EXPECT_LE(firstOf(result, Kind::Table).box.bottom(), 0.89 * readSlide(result).size.height());
}

TEST_F(Composing, lettersThatOnlyTheirOutlineShowedAreSeenInADressedTable)
{
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node table : descendants(file.shapeTree(), "a:tbl"))
        table.child("a:tblPr").remove_children();
    for (pugi::xml_node cell : descendants(file.shapeTree(), "a:tc")) {
        cell.remove_child("a:tcPr");
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            setFill(lettersOf(run), "bg1");
            putInOrder(
                appendMarkup(lettersOf(run), "<a:ln><a:solidFill><a:schemeClr val=\"tx1\"/></a:solidFill></a:ln>"));
        }
    }
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const Theme theme(result);
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tc"))
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            const QColor fill = theme.fillIn(cell.child("a:tcPr"));
            const QColor ground = fill.isValid() ? over(fill, Qt::white) : Qt::white;
            EXPECT_GE(contrast(theme.fillIn(run.child("a:rPr")), ground), readableContrast);
            EXPECT_FALSE(run.child("a:rPr").child("a:ln"));
        }
}

TEST_F(Composing, aTableThatEndsOnThePagesFootComesOffItWithSmallerLetters)
{
    constexpr double foot = 0.98, letters = 22; // of the page's height; points
    const SlideFile file = sampleSlide(Table);
    const QRectF box = firstOf(file, Kind::Table).box;
    const double height = readSlide(file).size.height();
    for (pugi::xml_node table : descendants(file.shapeTree(), "a:tbl")) {
        table.child("a:tblPr").remove_children(); // whose head would keep its look
        for (pugi::xml_node cell : descendants(table, "a:tc"))
            cell.remove_child("a:tcPr");
        while (descendants(table, "a:tr").size() < 11)
            table.append_copy(table.last_child());
        for (pugi::xml_node row : table.children("a:tr"))
            set(row, "h", emu((foot * height - box.top()) / 11));
    }
    for (const pugi::xml_node run : descendants(firstOf(file, Kind::Table).node, "a:r"))
        set(lettersOf(run), "sz", 100 * letters);
    setBox(firstOf(file, Kind::Table).node, {box.topLeft(), QSizeF(box.width(), foot * height - box.top())});
    const Work work = workOn(file, firstThatFits(file, [](auto* design) { return design->own; }));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_LT(firstOf(SlideFile::open(work.file).value(), Kind::Table).box.bottom(), 0.96 * height);
}
