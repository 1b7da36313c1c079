/*
 * Checks what shapes, effects, placeholders and the private copy buffer do when content moves
 * between slides and decks. Each test builds small decks in memory, changes them through the same
 * calls that a user of the document classes has, and compares properties, XML or the painted
 * slide. Some decks are also reopened, to show that the result doesn't depend on the live objects.
 * The helpers at the top write timing XML by hand and read back which shapes it moves and whether
 * its numbers are unique.
 */
#include "host/animation/shapeanimation.h"
#include "host/animation/timeline.h"
#include "host/document/explicitlook.h"
#include "host/document/kpandocopypasteimpl.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shapetree.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <string>

namespace
{

// Builds one entrance effect from nested time nodes that take four numbers in a row: effectXml(3,
// ...) uses 3 to 6. Callers must leave room between effects, which is why a second one starts at
// 10. "type" becomes the nodeType of the innermost p:par.
std::string effectXml(int number, int shape, const char* type)
{
    return "<p:par><p:cTn id=\"" + std::to_string(number) +
           "\" fill=\"hold\"><p:stCondLst><p:cond delay=\"indefinite\"/>"
           "</p:stCondLst><p:childTnLst><p:par><p:cTn id=\"" +
           std::to_string(number + 1) +
           "\" fill=\"hold\"><p:stCondLst><p:cond delay=\"0\"/></p:stCondLst><p:childTnLst><p:par><p:cTn id=\"" +
           std::to_string(number + 2) +
           "\" presetID=\"1\" presetClass=\"entr\" presetSubtype=\"0\" fill=\"hold\" nodeType=\"" + type +
           "\"><p:stCondLst><p:cond delay=\"0\"/></p:stCondLst><p:childTnLst><p:set><p:cBhvr><p:cTn id=\"" +
           std::to_string(number + 3) + "\" dur=\"1\" fill=\"hold\"/><p:tgtEl><p:spTgt spid=\"" +
           std::to_string(shape) +
           "\"/></p:tgtEl><p:attrNameLst><p:attrName>style.visibility</p:attrName></p:attrNameLst></p:cBhvr><p:to>"
           "<p:strVal val=\"visible\"/></p:to></p:set></p:childTnLst></p:cTn></p:par></p:childTnLst></p:cTn></p:par>"
           "</p:childTnLst></p:cTn></p:par>";
}

// Without a trigger this is the main sequence, otherwise an interactive one that starts on a click
// on the shape with that id. The sequence itself is numbered 2 or 200, so its effects should start
// above that, at 3 or 210 for example, for both kinds to fit on one slide.
std::string sequenceXml(const std::string& effects, int trigger = 0)
{
    const std::string kind = trigger ? "interactiveSeq" : "mainSeq";
    const std::string start = trigger ? "<p:stCondLst><p:cond evt=\"onClick\" delay=\"0\"><p:tgtEl><p:spTgt spid=\"" +
                                            std::to_string(trigger) + "\"/></p:tgtEl></p:cond></p:stCondLst>"
                                      : "";
    return "<p:seq concurrent=\"1\" nextAc=\"seek\"><p:cTn id=\"" + std::to_string(trigger ? 200 : 2) +
           "\" dur=\"indefinite\" nodeType=\"" + kind + "\">" + start + "<p:childTnLst>" + effects +
           "</p:childTnLst></p:cTn></p:seq>";
}

// Meant for a slide that has no time tree yet, as it inserts a whole new p:tnLst whose root has
// the number 1. The build list has to follow the time nodes, so it goes in second.
void animate(_Slide& slide, const std::string& sequences, const std::string& builds = {})
{
    slide.presentation().transactionTool().change([&] {
        const pugi::xml_node timing = slide.journal().ensure(slide.node(), "p:timing");
        slide.journal().insertXml(timing, "<p:tnLst><p:par><p:cTn id=\"1\" dur=\"indefinite\" restart=\"never\" "
                                          "nodeType=\"tmRoot\"><p:childTnLst>" +
                                              sequences + "</p:childTnLst></p:cTn></p:par></p:tnLst>");
        if (!builds.empty())
            slide.journal().insertXml(timing, "<p:bldLst>" + builds + "</p:bldLst>");
        return S_OK;
    });
}

// The shapes that the slide's effects move, in the order of the tree.
std::vector<int> targetsOf(const _Slide& slide)
{
    std::vector<int> targets;
    slide.node().child("p:timing").find_node([&](pugi::xml_node node) {
        // A trigger names its shape in a p:spTgt too, but there the grandparent is a p:cond.
        // Asking for p:cBhvr leaves only the shapes that are moved.
        if (std::string_view(node.name()) == "p:spTgt" && std::string_view(node.parent().parent().name()) == "p:cBhvr")
            targets.push_back(node.attribute("spid").as_int());
        // A match would end the search, so the predicate denies every node and the walk covers the
        // whole tree.
        return false;
    });
    return targets;
}

// Compares the number of time nodes with the number of different ids among them. Ids 1, 2, 3, 3
// give four nodes but a set of three, so the answer is false. A slide without timing counts as
// unique, with zero on both sides.
bool hasUniqueNumbers(const _Slide& slide)
{
    std::set<int> numbers;
    int count = 0;
    slide.node().child("p:timing").find_node([&](pugi::xml_node node) {
        if (std::string_view(node.name()) == "p:cTn") {
            numbers.insert(node.attribute("id").as_int());
            ++count;
        }
        return false;
    });
    return int(numbers.size()) == count;
}

} // namespace

// --- copies ---

TEST(ShapeCopy, keepsTheSourcesStackingOrder)
{
    // The leading colons are needed because the new variable already hides the function of the
    // same name in its own initializer.
    Deck deck = ::deck().slide().shape("bottom").shape("middle").shape("top").tagged("kind", "t");
    Shape& bottom = deck.shape(1, 1);
    Shape& top = deck.shape(1, 3);
    // The effect of the top shape comes first here, against the stacking order, so that the test
    // can tell the two orders apart.
    animate(deck.on(1), sequenceXml(effectXml(3, top.id(), "clickEffect") + effectXml(10, bottom.id(), "clickEffect")));
    deck.slide().shape("there");

    ShapeRange copies;
    // The range names the top shape first as well; the copies must still come out with the bottom
    // one first.
    ASSERT_EQ(ShapeRange({&top, &bottom}).copyTo(deck.on(2), ShapeRange::KeepLook, &copies), S_OK);

    ASSERT_EQ(copies.count(), 2);
    EXPECT_EQ(deck.on(2).shapes().count(), 3);
    // The shape that was there before stays lowest at 1, and the copies follow at 2 and 3.
    EXPECT_EQ(deck.on(2).shapes().item(2), copies.item(1));
    EXPECT_EQ(deck.on(2).shapes().item(3), copies.item(2));
    EXPECT_EQ(copies.item(1)->name(), "bottom");
    EXPECT_EQ(copies.item(2)->name(), "top");
    EXPECT_EQ(copies.item(2)->tags().value("kind"), "t");
    EXPECT_EQ(copies.item(2)->frame(), top.frame());
    EXPECT_NE(copies.item(1)->id(), bottom.id());
    EXPECT_NE(copies.item(1)->id(), copies.item(2)->id());
    // The copied effects follow the paint order of their shapes, not the source's timeline, where
    // the top shape came first.
    EXPECT_EQ(targetsOf(deck.on(2)), (std::vector<int>{copies.item(1)->id(), copies.item(2)->id()}));
    EXPECT_TRUE(hasUniqueNumbers(deck.on(2)));
}

// The source hands out twenty or more ids while the target has used few. If the target's count
// didn't move past the ids that arrive with the slide, the new text box could get one that is
// already taken there.
TEST(ShapeCopy, newShapesGetNoIdThatACopiedSlideHasBrought)
{
    const Deck target = deck().slide().shape();
    Deck source = deck().slide();
    for (int i = 0; i < 20; ++i)
        source.shape();
    // Position 1 puts the slide behind the target's only one, so it is found as number 2 below.
    ASSERT_EQ(source.slides().range().copyTo(target.presentation(), 1, nullptr), S_OK);
    EXPECT_GT(target.on(2).shapes().addTextBox(0, 0, 50, 20)->id(), source.lastShape().id());
}

TEST(ShapeCopy, damageDoesNotSpread)
{
    const auto embedded = [](const Shape& picture) { return picture.node().child("p:blipFill").child("a:blip"); };
    const auto damage = [](_Presentation& presentation, pugi::xml_node node, const char* name, const char* id) {
        presentation.transactionTool().change([&] {
            presentation.journal().setAttribute(node, name, id);
            return S_OK;
        });
    };
    // A picture without its part doesn't show another one in its place.
    const Deck target = deck().slide().picture(plainImage(Qt::red)).picture(plainImage(Qt::green));
    const Deck source = deck().slide().picture(plainImage(Qt::blue));
    // This id belongs to the green picture in the target. Writing it into the source's blip sets a
    // trap: if the copy took the id over as mere text, it would show green.
    const std::string taken = embedded(target.lastShape()).attribute("r:embed").value();
    damage(source.presentation(), embedded(source.lastShape()), "r:embed", taken.c_str());
    ShapeRange copies;
    ASSERT_EQ(ShapeRange({&source.lastShape()}).copyTo(target.on(1), ShapeRange::KeepLook, &copies), S_OK);
    // An absent attribute reads as an empty string too, so either form passes.
    EXPECT_STREQ(embedded(*copies.item(1)).attribute("r:embed").value(), "");

    // A design leaves out layouts that its file doesn't have.
    _Master& master = source.designs().item(1)->master();
    const int layouts = master.layoutCount();
    // The last layout entry now points to a relationship that doesn't exist, and the copied design
    // is expected to have exactly one entry fewer.
    damage(source.presentation(), master.node().child("p:sldLayoutIdLst").last_child(), "r:id", "rId999");
    const Design* copy = target.designs().insertCopy(master);
    ASSERT_TRUE(copy);
    const pugi::xml_node list = copy->master().node().child("p:sldLayoutIdLst");
    EXPECT_EQ(std::distance(list.begin(), list.end()), layouts - 1);
}

// The source is closed and destroyed before anything is read from the copies. Picture and text
// must therefore belong to the target by then, and reopening it shows that they were saved with
// it.
TEST(ShapeCopy, outlivesItsSource)
{
    Deck target = deck().slide();
    ShapeRange copies;
    {
        Deck source = deck().slide().picture(plainImage(Qt::red)).shape("a").text("words");
        ASSERT_EQ(source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, &copies), S_OK);
        source.presentation().close();
    }
    Deck again = target.reopened();
    EXPECT_EQ(again.shape(1, 1).picture().atom()->image().toImage().pixelColor(1, 1), QColor(Qt::red));
    EXPECT_EQ(again.shape(1, 2).textFrame().textRange().text(), "words");
}

// Builds an object in the old style, without a p:pic of its own: the spid leads to a shape in the
// VML drawing beside the slide, and that shape leads to the image. A clone of the slide's XML
// alone would lose the picture.
TEST(ShapeCopy, ofAnOldObjectBringsItsPicture)
{
    const QString type = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";
    Deck source = deck().slide().slide();
    package::Journal& journal = source.presentation().journal();
    package::Part& object = journal.addPart("/ppt/embeddings/o.bin", "application/x-ole", QByteArray("object"));
    package::Part& image = journal.addPart("/ppt/media/o.png", "image/png", pngOf(plainImage(Qt::green)));
    package::Part& drawing = journal.addPart(
        "/ppt/drawings/vmlDrawing1.vml", "application/vnd.openxmlformats-officedocument.vmlDrawing",
        QByteArray("<xml><v:shape id=\"_x0000_s1026\" style='left:0'><v:imagedata o:relid=\"rId1\"/></v:shape></xml>"));
    // The drawing's markup names rId1, so the image has to be the first relationship that the
    // drawing gets.
    journal.addRelationship(drawing, type + "image", image);
    package::Part& page = *source.on(1).part();
    const std::string id = journal.addRelationship(page, type + "oleObject", object).toStdString();
    journal.addRelationship(page, type + "vmlDrawing", drawing);
    journal.insertXml(source.on(1).shapeTree(),
                      "<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id=\"2\" name=\"Object\"/><p:cNvGraphicFramePr/>"
                      "<p:nvPr/></p:nvGraphicFramePr><p:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"900000\" "
                      "cy=\"900000\"/></p:xfrm><a:graphic><a:graphicData "
                      "uri=\"http://schemas.openxmlformats.org/presentationml/2006/ole\"><p:oleObj "
                      "spid=\"_x0000_s1026\" progId=\"Sheet\" r:id=\"" +
                          id + "\"><p:embed/></p:oleObj></a:graphicData></a:graphic></p:graphicFrame>");
    // Makes sure that the hand-written parts fit together; otherwise two missing pictures would
    // compare as equal at the end.
    ASSERT_TRUE(source.shape(1, 1).drawing().storedPicture());

    ShapeRange copies;
    ASSERT_EQ(source.on(1).shapes().range().copyTo(source.on(2), ShapeRange::KeepLook, &copies), S_OK);
    EXPECT_EQ(copies.item(1)->programId(), "Sheet");
    EXPECT_EQ(copies.item(1)->drawing().storedPicture(), source.shape(1, 1).drawing().storedPicture());
}

TEST(ShapeCopy, keepsTheSeenColoursWhereTheThemeDiffers)
{
    Deck source = deck().slide().shape().fill(drawing::Color(drawing::Color::Background1));
    Deck target = deck().theme("dark").slide();
    // Resolves the colour with the theme of the shape's own page, so one and the same scheme
    // colour can give different values in the two decks.
    const auto seen = [](const Shape& shape) {
        return shape.fill().color().toRgb(shape.page().themeAgent().interpreter());
    };
    const QRgb before = seen(source.shape(1, 1));
    ShapeRange copies;
    ASSERT_EQ(source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, &copies), S_OK);
    // With the look kept, the copy must show the source's colour although the dark theme would
    // resolve Background1 differently.
    EXPECT_EQ(seen(*copies.item(1)), before);
    ASSERT_EQ(source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::TargetLook, &copies), S_OK);
    EXPECT_NE(seen(*copies.item(1)), before);
    // With the target's look the fill stays a reference to the scheme, which is why it follows the
    // new theme.
    EXPECT_TRUE(copies.item(1)->fill().color().isScheme());
}

TEST(ShapeCopy, looksTheSameInAnotherTheme)
{
    // Background and master shapes come from the theme and would differ between the decks. A fixed
    // grey and hidden master shapes leave only the copied shapes to compare in the painted slides.
    const auto onGrey = [](Deck deck) {
        Shape::backgroundOf(deck.on(1))->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF808080)));
        deck.on(1).setDisplayMasterShapes(false);
        return deck;
    };
    Deck source = onGrey(deck().slide(LayoutTitle).shape("a").text("words"));
    source.shape(1, 1).textFrame().textRange().setText("Title");
    source.textBox("more words").at(400, 300, 200, 50);
    // Text in the first row and in the second covers both a heading cell and a body cell, whose
    // looks a table style can set apart.
    Shape* table = source.on(1).shapes().addTable(2, 2, 500, 50, 200, 100);
    table->table()->cell(1, 1)->textFrame().textRange().setText("head");
    table->table()->cell(2, 1)->textFrame().textRange().setText("body");
    Deck target = onGrey(deck().theme("dark").slide());

    ASSERT_EQ(source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, nullptr), S_OK);

    // Comparing whole painted slides catches any visible difference, without a list of the
    // properties that have to be carried over.
    EXPECT_EQ(target.painted(1), source.painted(1));
    EXPECT_EQ(target.reopened().painted(1), source.painted(1));
}

TEST(ShapeCopy, aChartBringsTheThemeThatItWasMadeIn)
{
    // Both pages show nothing but the chart on the same grey.
    const auto bare = [](_Slide& slide) {
        Shape::backgroundOf(slide)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF808080)));
        slide.setDisplayMasterShapes(false);
    };
    const Deck source = deckFrom(readFile(sampleTalk("en-16x9-branded")));
    _Slide& page = source.on(11);
    bare(page);
    // Counts down because removing a shape moves the later ones forward. If number 2 went while
    // counting up, the old number 3 would take its place and be skipped.
    for (int number = page.shapes().count(); number > 0; --number)
        if (Shape& shape = *page.shapes().item(number); !shape.hasChart())
            shape.remove();
    ASSERT_EQ(page.shapes().count(), 1);
    const Deck target = deck().theme("dark").slide();
    bare(target.on(1));

    ShapeRange copies;
    ASSERT_EQ(page.shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, &copies), S_OK);
    EXPECT_EQ(target.painted(1), source.painted(11));
    EXPECT_EQ(target.reopened().painted(1), source.painted(11));

    // From there it goes on with the same theme, and without one it looks like its new deck.
    const Deck third = deck().slide();
    bare(third.on(1));
    // The source is now the copy in the dark deck, so the chart has to carry its first theme along
    // and not pick up that of the deck in between.
    ASSERT_EQ(copies.copyTo(third.on(1), ShapeRange::KeepLook, nullptr), S_OK);
    EXPECT_EQ(third.painted(1), source.painted(11));
    // The first copy has to go, or it would stay on the slide and be painted together with the
    // next one.
    ASSERT_EQ(copies.remove(), S_OK);
    ASSERT_EQ(page.shapes().range().copyTo(target.on(1), ShapeRange::TargetLook, nullptr), S_OK);
    EXPECT_NE(target.painted(1), source.painted(11));
}

// Size, alignment, anchor and frame may come from the layout or the master. Once the copy is no
// longer a placeholder it can't inherit them that way, so they must be written into it to stay the
// same.
TEST(ShapeCopy, aPlaceholderBecomesAPlainShapeThatLooksTheSame)
{
    Deck deck = ::deck().slide(LayoutTitle);
    Shape& title = deck.shape(1, 1);
    ASSERT_TRUE(title.isPlaceholder());
    title.textFrame().textRange().setText("Title");
    // Read through the text range, which gives the value in effect, wherever it is set.
    const float size = title.textFrame().textRange().font().size();
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    deck.slide();

    ShapeRange copies;
    ASSERT_EQ(ShapeRange({&title}).copyTo(deck.on(2), ShapeRange::KeepLook, &copies), S_OK);
    const Shape& copy = *copies.item(1);
    EXPECT_EQ(copy.type(), ShapeType::TextBox);
    EXPECT_EQ(copy.frame(), title.frame());
    EXPECT_EQ(copy.textFrame().textRange().text(), "Title");
    EXPECT_EQ(copy.textFrame().textRange().font().size(), size);
    EXPECT_EQ(copy.textFrame().textRange().paragraphFormat().alignment(), alignment);
    EXPECT_EQ(copy.textFrame().anchor(), title.textFrame().anchor());

    // A layout is a place where placeholders belong, so here the copy stays one.
    ASSERT_EQ(ShapeRange({&title}).copyTo(*deck.on(2).layout(), ShapeRange::KeepLook, &copies), S_OK);
    EXPECT_TRUE(copies.item(1)->isPlaceholder());
}

// With the presentation's default text style and the master's text styles both removed, neither
// can supply the title's size. Detaching still has to write down the size that is shown, or the
// next style to come along would change it.
TEST(ShapeCopy, aPlaceholderWhoseMasterHasNoStylesKeepsItsSizeInAnotherDesign)
{
    Deck deck = ::deck().slide(LayoutTitleOnly);
    Shape& title = deck.shape(1, 1);
    title.textFrame().textRange().setText("Title");
    const auto styles = [&] { return deck.on(1).master()->node().child("p:txStyles"); };
    ASSERT_EQ(deck.tool().change([&] {
        deck.presentation().journal().remove(
            deck.presentation().package().mainPart()->root().child("p:defaultTextStyle"));
        deck.presentation().journal().remove(styles());
        return S_OK;
    }),
              S_OK);
    const float size = title.textFrame().textRange().font().size();
    ASSERT_EQ(title.detachPlaceholder(), S_OK);
    // The size is given in hundredths of a point, so 900 means 9 points. Other styles apply to
    // text outside title and body placeholders, which is what the detached title has become.
    ASSERT_EQ(deck.tool().change([&] { // as another design may have it
        return deck.presentation().journal().insertXml(
                   deck.on(1).master()->node(),
                   R"(<p:txStyles><p:otherStyle><a:lvl1pPr><a:defRPr sz="900"/></a:lvl1pPr></p:otherStyle></p:txStyles>)")
                   ? S_OK
                   : E_FAIL;
    }),
              S_OK);
    EXPECT_EQ(title.textFrame().textRange().font().size(), size);
}

// The group is given a new frame and is turned after grouping, so the member's place on the page
// depends on the group. The copy stands outside it and must have size, place and rotation written
// into itself.
TEST(ShapeCopy, membersOfAGroupStandAloneAtTheirPlace)
{
    Deck deck = ::deck().slide().shape("a").shape("b");
    Shape* group = ShapeRange({&deck.shape(1, 1), &deck.shape(1, 2)}).group();
    ASSERT_EQ(group->setFrame({200, 100, 300, 300}), S_OK);
    ASSERT_EQ(group->setRotation(30), S_OK);
    Shape* member = group->groupItems().item(2);
    Shape* copy = member->duplicate();
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->parentGroup(), nullptr);
    // Small tolerances leave room for rounding when the frame is converted and stored.
    EXPECT_NEAR(copy->left(), member->left(), 0.01);
    EXPECT_NEAR(copy->width(), member->width(), 0.01);
    EXPECT_NEAR(copy->rotation(), 30, 0.01);
    // The group counts as one shape at 1, and the copy lies directly above it.
    EXPECT_EQ(deck.on(1).shapes().item(2), copy);
}

// The line is tied to "a" at its start and to "b" at its end, but only "b" is copied with it. So
// one tie must go and the other must move to the new id.
TEST(ShapeCopy, connectorsStayTiedToWhatCameAlong)
{
    Deck deck = ::deck().slide().shape("a").shape("b");
    Shape* line = deck.on(1).shapes().addLine(0, 0, 50, 50);
    const pugi::xml_node ties = shapetree::nonVisual(line->node()).child("p:cNvCxnSpPr");
    deck.tool().change([&] {
        for (const auto& [name, shape] : {std::pair("a:stCxn", &deck.shape(1, 1)), {"a:endCxn", &deck.shape(1, 2)}}) {
            const pugi::xml_node tie = line->journal().ensure(ties, name);
            line->journal().setAttribute(tie, "id", static_cast<long long>(shape->id()));
            line->journal().setAttribute(tie, "idx", 0LL);
        }
        return S_OK;
    });
    ShapeRange copies;
    // The line is named first but lies above "b", so the copies come back with "b" as item 1 and
    // the line as item 2.
    ASSERT_EQ(ShapeRange({line, &deck.shape(1, 2)}).copyTo(deck.on(1), ShapeRange::KeepLook, &copies), S_OK);
    const pugi::xml_node copied = shapetree::nonVisual(copies.item(2)->node()).child("p:cNvCxnSpPr");
    EXPECT_FALSE(copied.child("a:stCxn"));
    EXPECT_EQ(copied.child("a:endCxn").attribute("id").as_int(), copies.item(1)->id());

    ASSERT_EQ(deck.shape(1, 1).remove(), S_OK);
    // The handle still points to the original line. Deleting "a" cuts the tie to it, while the one
    // to "b" stays.
    EXPECT_FALSE(ties.child("a:stCxn"));
    EXPECT_TRUE(ties.child("a:endCxn"));
}

// Makes the journal fail at the edits 1, 4, 7 and so on, to interrupt the copy at different
// stages. After each failure the target must hold just the one shape it had before.
TEST(ShapeCopy, aFailedCopyLeavesNothingBehind)
{
    Deck source = deck().slide().shape("a").text("words").shape("b");
    Deck target = deck().slide().shape("there");
    for (int edit = 1; edit < 40; edit += 3) {
        target.presentation().journal().failAt(edit);
        const HRESULT code = source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, nullptr);
        // The failure is switched off before the result is looked at, so that it can't hit a later
        // edit.
        target.presentation().journal().failAt(0);
        // A success means that the chosen edit lies beyond the last one the copy needs, and higher
        // numbers would test nothing new.
        if (succeeded(code))
            break;
        EXPECT_EQ(target.on(1).shapes().count(), 1);
    }
}

// --- the private buffer ---

TEST(CopyPaste, holdsOneContentThatOutlivesItsSource)
{
    Deck target = deck().slide();
    {
        Deck source = deck().slide().shape("a").tagged("kind", "x").shape("b");
        ASSERT_EQ(source.shape(1, 1).copy(), S_OK);
        // The rename comes after the copy, so pasting the name "a" shows that the buffer holds the
        // state at the time of copying.
        source.shape(1, 1).setName("changed");
        source.presentation().close();
    }
    // Pasting doesn't use up the buffer: the second round must give the same shape again and bring
    // the slide to two.
    for (int times = 1; times <= 2; ++times) {
        const ShapeRange pasted = target.on(1).shapes().paste();
        ASSERT_EQ(pasted.count(), 1);
        EXPECT_EQ(pasted.item(1)->name(), "a");
        EXPECT_EQ(pasted.item(1)->tags().value("kind"), "x");
        EXPECT_EQ(target.on(1).shapes().count(), times);
    }
    SlideRange slides;
    // The buffer holds shapes at this point, so there is no slide to paste. That is answered with
    // S_FALSE, not with an error code.
    EXPECT_EQ(KPandoCopyPasteImpl::PasteSlide(target.presentation(), target.slides(), 0, &slides), S_FALSE);

    // Copying a slide replaces the shapes in the buffer, and pasting shapes then gives an empty
    // range.
    ASSERT_EQ(KPandoCopyPasteImpl::copy(target.slides().range(1)), S_OK);
    EXPECT_EQ(target.on(1).shapes().paste().count(), 0);
    ASSERT_EQ(KPandoCopyPasteImpl::PasteSlide(target.presentation(), target.slides(), 0, &slides), S_OK);
    ASSERT_EQ(slides.count(), 1);
    // With 0 as the position the slide lands behind the only one there, as number 2.
    EXPECT_EQ(slides.item(1)->index(), 2);
    KPandoCopyPasteImpl::clear();
    EXPECT_EQ(target.on(1).shapes().paste().count(), 0);
}

// --- effects ---

TEST(Effects, bringTheirSound)
{
    Deck source = deck().slide().shape("a");
    package::Journal& journal = source.presentation().journal();
    package::Part& bell = journal.addPart("/ppt/media/bell.wav", "audio/x-wav", QByteArray("RIFF of a bell"));
    const QString id = journal.addRelationship(
        *source.on(1).part(), "http://schemas.openxmlformats.org/officeDocument/2006/relationships/audio", bell);
    std::string effect = effectXml(3, source.shape(1, 1).id(), "clickEffect");
    // The first closing tag found is that of the innermost child list, so the sound ends up beside
    // the p:set of the effect. Its number 50 stays clear of the 3 to 6 that the effect uses.
    effect.insert(effect.find("</p:childTnLst>"),
                  "<p:audio><p:cMediaNode><p:cTn id=\"50\"/><p:tgtEl><p:sndTgt r:embed=\"" + id.toStdString() +
                      "\" name=\"bell\"/></p:tgtEl></p:cMediaNode></p:audio>");
    animate(source.on(1), sequenceXml(effect));

    // The sound's relationship id may already stand for something else in this slide. An id
    // carried over unchanged could then lead to the picture.
    Deck target = deck().slide().picture(plainImage(Qt::red)); // has relationships of its own
    ASSERT_EQ(source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, nullptr), S_OK);
    const Deck again = target.reopened();
    const pugi::xml_node sound =
        again.on(1).node().find_node([](pugi::xml_node node) { return std::string_view(node.name()) == "p:sndTgt"; });
    // Follows the id through the part's relationships down to the bytes, since an id alone would
    // not show that the right sound came along.
    const package::Part* played = again.on(1).part()->target(sound.attribute("r:embed").value());
    ASSERT_TRUE(played);
    EXPECT_EQ(played->bytes(), "RIFF of a bell");
}

// Deletes three shapes one after another and watches what becomes of the effects: "a" has one in
// the main sequence, "b" has one there and one that waits for a click on the trigger. All of it
// happens in one edit, so a single undo must bring everything back.
TEST(Effects, goWithTheirShape)
{
    Deck deck = ::deck().slide().shape("a").shape("b").shape("trigger");
    const int a = deck.shape(1, 1).id();
    const int b = deck.shape(1, 2).id();
    const int trigger = deck.shape(1, 3).id();
    animate(deck.on(1),
            sequenceXml(effectXml(3, a, "clickEffect") + effectXml(10, b, "clickEffect")) +
                sequenceXml(effectXml(210, b, "clickEffect"), trigger),
            "<p:bldP spid=\"" + std::to_string(a) + "\" grpId=\"0\"/>");
    EXPECT_EQ(deck.on(1).timeline().interactiveSequenceCount(), 1);

    deck.tool().begin();
    ASSERT_EQ(deck.shape(1, 1).remove(), S_OK);
    EXPECT_EQ(targetsOf(deck.on(1)), (std::vector<int>{b, b}));
    // The only build entry belonged to "a", and an empty list is not left standing.
    EXPECT_FALSE(deck.on(1).node().child("p:timing").child("p:bldLst"));

    // Without its trigger an effect waits for any click.
    ASSERT_EQ(deck.shape(1, 2).remove(), S_OK);
    EXPECT_EQ(targetsOf(deck.on(1)), (std::vector<int>{b, b}));
    EXPECT_EQ(deck.on(1).timeline().interactiveSequenceCount(), 0);
    // The effect of "b" that had waited for the trigger has joined the main sequence, which grows
    // from one effect to two.
    EXPECT_EQ(deck.on(1).timeline().mainSequenceCount(), 2);

    // The last shape left is "b". Without it no effect remains, and the whole timing element goes
    // as well.
    ASSERT_EQ(deck.shape(1, 1).remove(), S_OK);
    EXPECT_FALSE(deck.on(1).node().child("p:timing"));
    ASSERT_EQ(deck.tool().commit("delete"), S_OK);
    ASSERT_EQ(deck.tool().undo(), S_OK);
    EXPECT_EQ(targetsOf(deck.on(1)), (std::vector<int>{a, b, b}));
    EXPECT_EQ(deck.on(1).timeline().interactiveSequenceCount(), 1);
}

// Copied together with its trigger, the effect stays interactive. Copied alone, it has nothing to
// wait for on the new slide and goes to the main sequence.
TEST(Effects, followTriggersThatWereCopiedToo)
{
    Deck deck = ::deck().slide().shape("a").shape("trigger").slide();
    const int a = deck.shape(1, 1).id();
    animate(deck.on(1), sequenceXml(effectXml(210, a, "clickEffect"), deck.shape(1, 2).id()));

    ShapeRange copies;
    ASSERT_EQ(deck.on(1).shapes().range().copyTo(deck.on(2), ShapeRange::KeepLook, &copies), S_OK);
    EXPECT_EQ(deck.on(2).timeline().interactiveSequenceCount(), 1);
    EXPECT_EQ(deck.on(2).timeline().mainSequenceCount(), 0);
    EXPECT_EQ(targetsOf(deck.on(2)), (std::vector<int>{copies.item(1)->id()}));

    ASSERT_EQ(ShapeRange({&deck.shape(1, 1)}).copyTo(deck.on(2), ShapeRange::KeepLook, &copies), S_OK);
    EXPECT_EQ(deck.on(2).timeline().mainSequenceCount(), 1);
    // The slide already had a timeline from the first copy, so the numbers of the second must
    // avoid those in use.
    EXPECT_TRUE(hasUniqueNumbers(deck.on(2)));
}

// The effect's numbers run from 2147483640 to 2147483643, only four below the largest 32-bit int.
// Simply counting on from the highest number would soon overflow, yet the duplicate's time nodes
// still need numbers of their own.
TEST(Effects, areCopiedFromTimelinesWithAbsurdNumbers)
{
    Deck deck = ::deck().slide().shape("a");
    animate(deck.on(1), sequenceXml(effectXml(2147483640, deck.shape(1, 1).id(), "clickEffect")));
    ASSERT_TRUE(deck.shape(1, 1).duplicate());
    EXPECT_EQ(deck.on(1).timeline().mainSequenceCount(), 2);
    EXPECT_TRUE(hasUniqueNumbers(deck.on(1)));
}

// The effect of "a" goes when "a" joins a group, while "c", which stays outside, keeps its own.
TEST(Effects, ofMembersGoWhenTheyAreGrouped)
{
    Deck deck = ::deck().slide().shape("a").shape("b").shape("c");
    const int c = deck.shape(1, 3).id();
    animate(deck.on(1),
            sequenceXml(effectXml(3, deck.shape(1, 1).id(), "clickEffect") + effectXml(10, c, "clickEffect")));
    ASSERT_TRUE(ShapeRange({&deck.shape(1, 1), &deck.shape(1, 2)}).group());
    EXPECT_EQ(targetsOf(deck.on(1)), (std::vector<int>{c}));
}

// --- placeholders ---

TEST(Placeholder, asksLayoutAndMaster)
{
    // The title has no frame or fill of its own, so what it reports is looked up on the layout's
    // title, which in turn has its source on the master.
    Deck deck = ::deck().slide(LayoutObject);
    Shape& title = deck.shape(1, 1);
    ASSERT_EQ(title.placeholderType(), int(PlaceholderType::Title));
    EXPECT_EQ(title.type(), ShapeType::Placeholder);
    Shape* onLayout = title.placeholderSource();
    ASSERT_TRUE(onLayout);
    EXPECT_EQ(&onLayout->page(), deck.on(1).layout());
    ASSERT_TRUE(onLayout->placeholderSource());
    EXPECT_EQ(&onLayout->placeholderSource()->page(), deck.on(1).master());

    ASSERT_EQ(onLayout->setFrame({10, 20, 300, 40}), S_OK);
    EXPECT_EQ(title.frame(), QRectF(10, 20, 300, 40));
    EXPECT_FALSE(title.drawing().hasFillProp());
    ASSERT_EQ(onLayout->setFill(drawing::Fill::solid(accent(2))), S_OK);
    EXPECT_EQ(title.fill().color(), accent(2));
    // Still no fill of its own: the colour was read through the layout and not stored in the
    // title.
    EXPECT_FALSE(title.drawing().hasFillProp());
}

// The index decides first, so 14 finds "second" although "first" is a body too, and 13 finds
// "first" even without a type. An index unknown to the layout falls back to the kind: a subtitle
// with 99 gets the first body. A picture finds nothing, nor does the body with the largest
// unsigned 32-bit index.
TEST(Placeholder, matchesByIndexThenByKind)
{
    struct Case {
        const char* element;
        const char* expected; // name on the layout
    };
    const Case cases[] = {
        {"<p:ph type=\"title\"/>", "heading"},
        {"<p:ph type=\"ctrTitle\"/>", "heading"},
        {"<p:ph idx=\"14\" type=\"body\"/>", "second"},
        {"<p:ph idx=\"99\" type=\"subTitle\"/>", "first"},
        {"<p:ph idx=\"99\" type=\"pic\"/>", ""},
        {"<p:ph idx=\"4294967295\" type=\"body\"/>", ""},
        {"<p:ph idx=\"13\"/>", "first"},
    };
    Deck deck = ::deck().slide();
    CustomLayout& layout = *deck.on(1).layout();
    // Inserts a bare shape with the given placeholder element and returns the topmost shape of the
    // page, which is the new one.
    const auto add = [&](SlideBase& page, const std::string& name, const std::string& element) {
        deck.tool().change([&] {
            page.journal().insertXml(page.shapeTree(), "<p:sp><p:nvSpPr><p:cNvPr id=\"0\" name=\"" + name +
                                                           "\"/><p:cNvSpPr/><p:nvPr>" + element +
                                                           "</p:nvPr></p:nvSpPr><p:spPr/></p:sp>");
            return S_OK;
        });
        return page.shapes().item(page.shapes().count());
    };
    // The layout's own placeholders would be found as well, so it is emptied before the three
    // known ones are added.
    layout.shapes().range().remove();
    add(layout, "heading", "<p:ph type=\"title\"/>");
    add(layout, "first", "<p:ph idx=\"13\" type=\"body\"/>");
    add(layout, "second", "<p:ph idx=\"14\" type=\"body\"/>");
    for (const Case& one : cases) {
        SCOPED_TRACE(one.element);
        const Shape* found = placeholder::matchOn(layout, *add(deck.on(1), "x", one.element));
        // No match gives an empty name, which is what the table expects in those cases.
        EXPECT_EQ(found ? found->name() : QString(), one.expected);
    }
}

TEST(Placeholder, isMadeFromAPlainShape)
{
    Deck deck = ::deck().slide(LayoutTitleOnly);
    // Removes the slide's title first, so that the text box can take its place as the only one.
    deck.shape(1, 1).remove();
    deck.textBox("words").at(50, 60, 200, 80);
    Shape& shape = deck.lastShape();
    ASSERT_EQ(shape.ConvertToPlaceHolder(int(PlaceholderKind::Title), deck.on(1).master()), S_OK);
    EXPECT_EQ(shape.type(), ShapeType::Placeholder);
    EXPECT_EQ(shape.placeholderKind(), int(PlaceholderKind::Title));
    // The source is the title on the layout, even though the call was given the master.
    EXPECT_EQ(&shape.placeholderSource()->page(), deck.on(1).layout());
    // The shape keeps the place it was given and doesn't jump to the layout's frame.
    EXPECT_EQ(shape.left(), 50);
    // 77 is no known kind and is refused; the shape remains the placeholder it had become, with
    // its text.
    EXPECT_EQ(shape.ConvertToPlaceHolder(77), E_INVALIDARG);
    EXPECT_TRUE(placeholder::hasContent(shape));
}
