// Small decks with what other programs write, and the edits that must lose nothing of it.
#include "host/animation/slideplayer.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shapenode.h"
#include "host/document/small_decks_test.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/elements.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/slidepainter.h"
#include "host/package/archive.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

#include <QBuffer>
#include <QRegularExpression>

namespace
{

using std::string;

// Measures come in points and are written in EMU, 12700 to the point, so 100 becomes "1270000"
// with its quotes. The element name is a parameter because the same two children stand under
// a:xfrm, p:xfrm or p14:xfrm.
string transform(const string& element, int x, int y, int width, int height)
{
    const auto emu = [](int points) { return '"' + std::to_string(points * 12700) + '"'; };
    return "<" + element + "><a:off x=" + emu(x) + " y=" + emu(y) + "/><a:ext cx=" + emu(width) + " cy=" + emu(height) +
           "/></" + element + ">";
}

// Covers 100 to 500 across and 100 to 300 down, in points. Pixel positions and drawn shares
// checked in the tests below depend on these numbers.
const string frame = transform("a:xfrm", 100, 100, 400, 200) + R"(<a:prstGeom prst="rect"><a:avLst/></a:prstGeom>)";
// Names its place by index alone, without a type, so the look has to come from the layout's shape
// with the same index.
const string body = R"(<p:ph idx="1"/>)";
const string words = "<a:p><a:r><a:t>Some words to look at</a:t></a:r></a:p>";
// Only the children of a style, without the element around them: shapes wrap them in p:style,
// smart art in dsp:style. They give an accent1 fill, an accent2 line, no effect and light text,
// which a shape has without saying so in its own properties.
const string styleOfShape =
    R"(<a:lnRef idx="2"><a:schemeClr val="accent2"/></a:lnRef><a:fillRef idx="1"><a:schemeClr val="accent1"/></a:fillRef>)"
    R"(<a:effectRef idx="0"><a:schemeClr val="accent1"/></a:effectRef>)"
    R"(<a:fontRef idx="minor"><a:schemeClr val="lt1"/></a:fontRef>)";

// The style goes between p:spPr and p:txBody because the format fixes that order, and the caller
// brings the p:style element itself. An empty placeholder string makes a plain shape. The result
// starts with "<p:sp", on which a later test relies to insert an attribute at offset 5.
string shapeXml(const string& placeholder, const string& properties, const string& paragraphs, const string& style = {})
{
    return R"(<p:sp><p:nvSpPr><p:cNvPr id="50" name="Made elsewhere"/><p:cNvSpPr/><p:nvPr>)" + placeholder +
           "</p:nvPr></p:nvSpPr><p:spPr>" + properties + "</p:spPr>" + style + "<p:txBody><a:bodyPr/><a:lstStyle/>" +
           paragraphs + "</p:txBody></p:sp>";
}

// The properties follow the transform inside p:grpSpPr, so a fill given here belongs to the group
// and is what a member with a:grpFill refers to.
string groupXml(const string& properties, const string& members)
{
    return R"(<p:grpSp><p:nvGrpSpPr><p:cNvPr id="49" name="Group"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr>)" +
           transform("a:xfrm", 100, 100, 400, 200) + properties + "</p:grpSpPr>" + members + "</p:grpSp>";
}

// The kind completes the uri of the graphic data and so decides how the content is read: "table"
// or "diagram". The transform is p:xfrm here, where shapes and groups have a:xfrm.
string frameXml(const string& placeholder, const string& kind, const string& content)
{
    return R"(<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="51" name="Frame"/><p:cNvGraphicFramePr/><p:nvPr>)" +
           placeholder + "</p:nvPr></p:nvGraphicFramePr>" + transform("p:xfrm", 100, 100, 400, 200) +
           R"(<a:graphic><a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/)" + kind + "\">" +
           content + "</a:graphicData></a:graphic></p:graphicFrame>";
}

// Three equal rows of 127000 EMU, 10 points each, and one column of 5080000, which is the 400
// points of the frame's width.
string tableXml(const string& placeholder)
{
    const string row = R"(<a:tr h="127000"><a:tc><a:txBody><a:bodyPr/>)" + words + "</a:txBody></a:tc></a:tr>";
    return frameXml(placeholder, "table",
                    R"(<a:tbl><a:tblPr firstRow="1"><a:tableStyleId>{5C22544A-7EE6-4342-B048-85BDC9FD1C3A})"
                    R"(</a:tableStyleId></a:tblPr><a:tblGrid><a:gridCol w="5080000"/></a:tblGrid>)" +
                        row + row + row + "</a:tbl>");
}

// What is needed is a namespace prefix: a reader that understands it takes the choice, others take
// the fallback.
string alternatives(const string& needs, const string& choice, const string& fallback)
{
    return "<mc:AlternateContent><mc:Choice Requires=\"" + needs + "\">" + choice + "</mc:Choice><mc:Fallback>" +
           fallback + "</mc:Fallback></mc:AlternateContent>";
}

// The new shape goes to the end of the shape tree, which makes it the topmost one. Shapes count
// from 1, so the item at the new count is the one just added.
Shape& add(SlideBase& page, const string& xml)
{
    edit(page.presentation(), [&](package::Journal& journal) { journal.insertXml(page.shapeTree(), xml); });
    return *page.shapes().item(page.shapes().count());
}

// A slide whose layout has a title and a body, without any shape.
Deck bareDeck()
{
    const Deck bare = deck().slide(LayoutObject);
    // Only the slide is emptied. Layout and master keep their shapes, so a placeholder added later
    // still has something to inherit from.
    bare.on(1).shapes().range().remove();
    return bare;
}

// Smart art is a chain: the frame names the data part, and the data part names the drawing part by
// a relationship id. The parts are therefore made from the far end, since each id must be known
// before it can be written into the next piece.
Shape& addSmartArt(_Slide& slide)
{
    string ids;
    edit(slide.presentation(), [&](package::Journal& journal) {
        // Adds one part, relates the slide to it and answers the id of that relationship. The
        // drawing's relationship hangs on the slide too, not on the data part that mentions it.
        const auto link = [&](const QString& kind, const string& xml) {
            package::Part& part = journal.addPart("/ppt/diagrams/" + kind + ".xml", "application/" + kind + "+xml",
                                                  std::string_view(xml));
            return journal.addRelationship(*slide.part(), relation::base + kind, part).toStdString();
        };
        // The single shape lies at 200, 0 and measures 200 by 200, so it fills the right half of
        // the 400 by 200 frame and leaves the left half empty.
        const string drawing = link(
            "diagramDrawing", "<dsp:drawing><dsp:spTree><dsp:sp><dsp:spPr>" + transform("a:xfrm", 200, 0, 200, 200) +
                                  "</dsp:spPr><dsp:style>" + styleOfShape + "</dsp:style><dsp:txBody><a:bodyPr/>" +
                                  words + "</dsp:txBody></dsp:sp></dsp:spTree></dsp:drawing>");
        ids = link("diagramData", "<dgm:dataModel><dgm:extLst><a:ext><dsp:dataModelExt relId=\"" + drawing +
                                      "\"/></a:ext></dgm:extLst></dgm:dataModel>");
    });
    return add(slide, frameXml({}, "diagram", "<dgm:relIds r:dm=\"" + ids + "\"/>"));
}

void setDefaults(const Deck& deck, const string& format)
{
    edit(deck.presentation(), [&](package::Journal& journal) {
        const pugi::xml_node main = deck.presentation().package().mainPart()->root();
        // The old element goes first, so that ensure makes an empty one and the first level isn't
        // stated twice.
        journal.removeChildren(main, {"p:defaultTextStyle"});
        journal.insertXml(journal.ensure(main, "p:defaultTextStyle"), "<a:lvl1pPr>" + format + "</a:lvl1pPr>");
        // The master's other style would speak for text boxes before the presentation's defaults
        // do. Without it the defaults set here show. Only the first design is changed.
        journal.removeChildren(deck.designs().item(1)->master().node().child("p:txStyles"), {"p:otherStyle"});
    });
}

// The share of pixels that differ plainly.
double difference(const QImage& a, const QImage& b)
{
    // A pixel counts when its grey differs by more than 60 of 255, so slightly shifted edges of
    // letters mostly pass. The second picture must be at least as large as the first, whose size
    // rules the loops, and the first must not be empty, as its area is the divisor.
    int count = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x)
            count += std::abs(qGray(a.pixel(x, y)) - qGray(b.pixel(x, y))) > 60;
    return count / double(a.width() * a.height());
}

// The name appears in the message of a failing test. The function fills slide 1 of a bare deck,
// but may also change its layout or master.
struct SmallDeck {
    const char* name;
    std::function<void(_Slide&)> fill;
};

const SmallDeck smallDecks[] = {
    {"text box", [](_Slide& slide) { add(slide, shapeXml({}, frame, words)); }},
    {"title", [](_Slide& slide) { add(slide, shapeXml(R"(<p:ph type="title"/>)", {}, words)); }},
    {"table", [](_Slide& slide) { add(slide, tableXml({})); }},
    {"table in a placeholder", [](_Slide& slide) { add(slide, tableXml(body)); }},
    {"smart art", addSmartArt},
    {"text on the master", [](_Slide& slide) { add(*slide.master(), shapeXml({}, frame, words)); }},
    {"placeholder with a style",
     [](_Slide& slide) {
         // The master's body says outright that it has no fill, while the shape on the slide
         // brings a fill by its style. The layout's list styles go, so that they don't cover what
         // style and master say about the text.
         edit(slide.presentation(), [&](package::Journal& journal) {
             const pugi::xml_node above = slide.master()->shapes().item(2)->node();
             journal.ensure(above.child("p:spPr"), "a:noFill");
             for (const pugi::xml_node list : package::findNamed(slide.layout()->node(), "a:lstStyle"))
                 journal.remove(list);
         });
         add(slide, shapeXml(body, {}, words, "<p:style>" + styleOfShape + "</p:style>"));
     }},
    {"placeholder that may shrink, empty paragraphs",
     [](_Slide& slide) {
         // Shrinking is set on the master and inherited by the slide's shape. One paragraph has
         // words and 40 are empty, so the height to be fitted comes mostly from paragraphs without
         // a single run.
         slide.master()->shapes().item(2)->textFrame().setAutoSize(FitShrinkText);
         add(slide, shapeXml(body, {}, words + QByteArray("<a:p/>").repeated(40).toStdString()));
     }},
    {"placeholder that may shrink, too much text",
     [](_Slide& slide) {
         // The same inherited setting, but here 20 paragraphs of real words have to be fitted.
         slide.master()->shapes().item(2)->textFrame().setAutoSize(FitShrinkText);
         add(slide, shapeXml(body, {}, QByteArray(words.c_str()).repeated(20).toStdString()));
     }},
};

// States nothing, so size, slant and typeface fall to what a reader assumes by itself.
const string plainDefaults = "<a:defRPr/>";
// 30 points, italic and a typewriter face: text that wrongly picks up these defaults changes
// visibly. Sizes are in hundredths of a point.
const string strikingDefaults = R"(<a:defRPr sz="3000" b="0" i="1"><a:latin typeface="Courier New"/></a:defRPr>)";

// Each deck travels in both directions, because a look can be lost in two ways: by not taking
// along what the source's defaults said, or by letting the target's defaults in where the source
// said nothing.
TEST(SmallDecks, keepTheirLookUnderOtherTextDefaults)
{
    for (const SmallDeck& one : smallDecks)
        for (const bool isStriking : {false, true}) {
            SCOPED_TRACE(string(one.name) + (isStriking ? ", from striking defaults" : ", to striking defaults"));
            const Deck source = bareDeck();
            const Deck target = bareDeck();
            one.fill(source.on(1));
            setDefaults(source, isStriking ? strikingDefaults : plainDefaults);
            setDefaults(target, isStriking ? plainDefaults : strikingDefaults);
            const QImage before = source.painted(1);

            // Inserted after slide 1, the copy is slide 2 of the target. It is compared after
            // reopening, so what counts is what was stored and not only what is in memory.
            ASSERT_EQ(source.slides().range(1).copyTo(target.presentation(), 1, nullptr), S_OK);
            EXPECT_TRUE(target.reopened().painted(2) == before) << "the slide";
            // The deck with its text on the master has no shape on the slide; for it the copied
            // slide is the whole test.
            if (source.on(1).shapes().count() == 0)
                continue;
            // The target's slide 1 is still empty, so its picture shows the pasted shape alone and
            // can be compared pixel by pixel.
            ASSERT_EQ(source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, nullptr), S_OK);
            EXPECT_TRUE(target.painted(1) == before) << "its shape";
            // Comes last because it changes the source, from which both copies above were taken.
            // Not every deck holds a placeholder, so any success will do, not just S_OK.
            ASSERT_TRUE(succeeded(source.shape(1, 1).detachPlaceholder()));
            EXPECT_TRUE(source.painted(1) == before) << "as a plain shape";
        }
}

TEST(SmallDecks, lookTheSameOnAPageOfHalfTheSize)
{
    for (const SmallDeck& one : smallDecks) {
        const Deck user = bareDeck();
        one.fill(user.on(1));
        setDefaults(user, plainDefaults);
        const QImage before = user.painted(1);
        ASSERT_EQ(user.presentation().pageSetup().setSize(480, 270), S_OK);
        // The smaller page is painted at the old pixel size, so both pictures line up. Rounded
        // measures may move an edge a little: of 960 by 540 pixels, 259 could differ plainly.
        EXPECT_LT(difference(drawing::paintSlide(user.on(1), before.size()), before), 0.0005) << one.name;
    }
}

TEST(Designs, leaveTextBoxesTheirSizeWhereOnlyTheMasterGaveIt)
{
    const Deck edited = deck().slide();
    ASSERT_EQ(edited.presentation().pageSetup().setSize(720, 540), S_OK);
    // Must come before the insertion below: it takes away the master's other style, so the one
    // with 20 points is the only one left, and the defaults give no size that could stand in for
    // it.
    setDefaults(edited, "<a:defRPr/>");
    edit(edited.presentation(), [&](package::Journal& journal) {
        const pugi::xml_node styles = edited.designs().item(1)->master().node().child("p:txStyles");
        journal.insertXml(styles, R"(<p:otherStyle><a:lvl1pPr><a:defRPr sz="2000"/></a:lvl1pPr></p:otherStyle>)");
    });
    const Shape& box = add(edited.on(1), shapeXml({}, frame, words));
    QTemporaryDir folder;
    const QString wide = folder.filePath("wide.pptx");
    ASSERT_EQ(deck().slide().presentation().saveCopyAs(wide, {}), S_OK);

    // Asks the shape anew each time, as the size isn't written in the box but found through the
    // master until a change of design has to put it there.
    const auto size = [&] { return box.textFrame().textRange().font().size(); };
    ASSERT_EQ(size(), 20);
    // The new design doesn't have the 20 points of the old master, so they must move into the box.
    ASSERT_EQ(edited.on(1).setDesign(*edited.designs().add("Other")), S_OK);
    EXPECT_EQ(size(), 20);
    // The template was saved from a deck that kept its page size, while this page was set to 720
    // by 540. The different shape of the page must not scale the text either.
    ASSERT_EQ(edited.designs().applyTemplate(wide), S_OK);
    EXPECT_EQ(size(), 20);
}

TEST(PageSizes, keepMeasuresWithinTheFormatsLimits)
{
    const Deck user = bareDeck();
    add(user.on(1), shapeXml({}, frame, R"(<a:p><a:pPr marL="40000000"/><a:endParaRPr sz="150"/></a:p>)"));
    // Taken before either page changes, so that shrinking and growing both start from the same
    // numbers.
    const Deck large = user.reopened();
    ASSERT_EQ(user.presentation().pageSetup().setSize(480, 270), S_OK);
    ASSERT_EQ(large.presentation().pageSetup().setSize(1920, 1080), S_OK);
    // Half of 150 would be 75, below the least size of 100, which is one point.
    EXPECT_TRUE(holds(user, "<a:endParaRPr sz=\"100\""));
    // Twice 40000000 would be 80000000, beyond the largest margin of 51206400.
    EXPECT_TRUE(holds(large, "marL=\"51206400\""));
}

TEST(SmartArt, followsItsFrame)
{
    const Deck user = bareDeck();
    // The frame shrinks to half its size, so the shape in its right half now covers 100 to 200
    // across and 0 to 100 down. The samples lie 10 inside its corner, 10 past the right edge and
    // 10 below the bottom; the one at 900, 500 is bare page.
    ASSERT_EQ(addSmartArt(user.on(1)).setFrame({0, 0, 200, 100}), S_OK);
    const QImage picture = drawing::paintSlide(user.on(1), 0.75);
    EXPECT_NE(picture.pixel(190, 90), picture.pixel(900, 500));
    EXPECT_EQ(picture.pixel(210, 90), picture.pixel(900, 500));
    EXPECT_EQ(picture.pixel(190, 110), picture.pixel(900, 500));
}

TEST(Equations, outliveAllButTyping)
{
    const string formula = "<a:p><a:r><a:t>Pythagoras</a:t></a:r><a14:m><m:oMath/></a14:m></a:p>";
    const string blank = "<a:p><a:r><a:t>_</a:t></a:r></a:p>";
    const auto equation = [&](const string& placeholder) {
        return alternatives("a14", shapeXml(placeholder, frame, formula), shapeXml(placeholder, frame, blank));
    };
    // The alternatives can stand inside a group or around a whole group. In the last form the two
    // versions of the shape have different parents, and an edit must still find both.
    const std::pair<const char*, string> forms[] = {
        {"text box", equation({})},
        {"placeholder", equation(body)},
        {"in a group", groupXml({}, equation({}))},
        {"with its group",
         alternatives("a14", groupXml({}, shapeXml({}, frame, formula)), groupXml({}, shapeXml({}, frame, blank)))}};
    // Each answers the shape that must hold the equation.
    const Deck other = deck().theme("dark").slide();
    // One deck receives the copies of every run and fills up, so the edits below take their result
    // from the returned range and not from a fixed position.
    setDefaults(other, strikingDefaults);
    // The comma drops the result of the change and answers the shape. Edits that don't apply are
    // kept as runs without effect: ungrouping a shape outside a group stops at the null parent.
    const std::pair<const char*, std::function<Shape*(Shape&)>> edits[] = {
        {"name", [](Shape& shape) { return shape.setName("Other"), &shape; }},
        {"hide", [](Shape& shape) { return shape.setVisible(false), &shape; }},
        {"lock", [](Shape& shape) { return shape.setLockAspect(true), &shape; }},
        {"move", [](Shape& shape) { return shape.setLeft(7), &shape; }},
        {"font", [](Shape& shape) { return shape.textFrame().textRange().font().setSize(9), &shape; }},
        {"detach", [](Shape& shape) { return shape.detachPlaceholder(), &shape; }},
        {"ungroup", [](Shape& shape) { return shape.parentGroup() && shape.parentGroup()->ungroup(nullptr), &shape; }},
        {"no place on the layout",
         [](Shape& shape) { return static_cast<_Slide&>(shape.page()).setLayoutCode(LayoutBlank), &shape; }},
        {"another place on the layout",
         [](Shape& shape) { return static_cast<_Slide&>(shape.page()).setLayoutCode(LayoutTitle), &shape; }},
        {"copy",
         [&](Shape& shape) {
             ShapeRange copies;
             ShapeRange({&shape}).copyTo(other.on(1), ShapeRange::KeepLook, &copies);
             return copies.item(1);
         }},
        {"copy the slide", [&](Shape& shape) {
             // The copied slide is searched for the old id, so this also relies on shapes keeping
             // their ids when their slide is copied.
             SlideRange copies;
             SlideRange({static_cast<_Slide*>(&shape.page())}).copyTo(other.presentation(), -1, &copies);
             return copies.item(1)->shapes().findById(shape.id());
         }}};
    for (const auto& [form, xml] : forms)
        for (const auto& [name, change] : edits) {
            SCOPED_TRACE(string(form) + ", " + name);
            const Deck user = bareDeck();
            Shape& top = add(user.on(1), xml);
            // In the two grouped forms the edit is aimed at the member, not at the group.
            const Shape* shape = change(top.drawing().isGroup() ? *top.groupItems().item(1) : top);
            ASSERT_TRUE(shape);
            const std::vector<pugi::xml_node> both = shapenode::alternatives(shape->node());
            ASSERT_EQ(both.size(), 2u);
            // Exactly one over both forms: none would mean the equation was lost, two that it was
            // written into the fallback, which is there for readers that can't show it.
            EXPECT_EQ(package::findNamed(both[0], "a14:m").size() + package::findNamed(both[1], "a14:m").size(), 1u);
            // Name, visibility and place must agree in both forms, or the shape would differ
            // between programs that read the one or the other.
            EXPECT_EQ(drawing::textOf(shapetree::nonVisual(both[0])), drawing::textOf(shapetree::nonVisual(both[1])));
            EXPECT_EQ(drawing::textOf(shapenode::transform(both[0])), drawing::textOf(shapenode::transform(both[1])));
        }
}

TEST(Ink, followsItsPicture)
{
    const Deck user = bareDeck();
    // The strokes lie 10 points inside the picture on each side: 110, 110, 380 by 180 within 100,
    // 100, 400 by 200.
    const string ink = R"(<p:contentPart><p14:nvContentPartPr><p14:cNvPr id="50" name="Ink"/></p14:nvContentPartPr>)" +
                       transform("p14:xfrm", 110, 110, 380, 180) + "</p:contentPart>";
    Shape& shape = *add(user.on(1), alternatives("p14", ink, shapeXml({}, frame, "<a:p/>"))).duplicate();
    const pugi::xml_node strokes = shapenode::alternatives(shape.node()).front();
    // A duplicate gets an id of its own, and the ink form must carry it as well as the fallback.
    EXPECT_EQ(shapenode::commonProperties(strokes).attribute("id").as_int(), shape.id());
    ASSERT_EQ(shape.setFrame({0, 0, 800, 400}), S_OK);
    ASSERT_EQ(user.presentation().pageSetup().setSize(480, 270), S_OK);
    // The frame doubles, which puts the strokes at 20, 20 with 760 by 360; the page then halves
    // everything to 10, 10 and 380 by 180. The node was fetched before both edits, so they must
    // change it in place.
    EXPECT_EQ(drawing::textOf(shapenode::transform(strokes)).toStdString(), transform("p14:xfrm", 10, 10, 380, 180));
}

TEST(GroupMembers, takeTheFillOfTheirGroupAlong)
{
    const Deck user = bareDeck();
    const Shape& group = add(user.on(1), groupXml(R"(<a:solidFill><a:schemeClr val="accent3"/></a:solidFill>)",
                                                  shapeXml({}, frame + "<a:grpFill/>", words)));
    // The member names no colour itself, only a:grpFill, so its duplicate has to answer the
    // accent3 that stands on the group.
    EXPECT_EQ(group.groupItems().item(1)->duplicate()->fill(), group.fill());
}

TEST(Placeholders, ofALayoutAreToldApart)
{
    const Deck user = deck().slide();
    CustomLayout& layout = *user.on(1).master()->layoutByCode(LayoutTitleOnly);
    ShapeRange titles;
    ASSERT_EQ(ShapeRange({layout.shapes().item(1)}).copyTo(layout, ShapeRange::KeepLook, &titles), S_OK);
    // Two titles on one layout differ only by an index, so the copy must have been given one.
    EXPECT_TRUE(placeholder::elementOf(titles.item(1)->node()).attribute("idx"));
    // Neither body has an index in its xml. The places 10 and 500 tell later which of them a shape
    // on the slide inherits from.
    for (const int left : {10, 500})
        add(layout, shapeXml(R"(<p:ph type="body"/>)", transform("a:xfrm", left, 200, 400, 200), words));

    ASSERT_EQ(user.on(1).setLayout(layout), S_OK);
    Shape& second = user.shape(1, 4);
    // The fourth shape goes to the back and the former third becomes the fourth. Each must still
    // find its own body on the layout, so the link can't rest on the order of the shapes.
    second.zOrder(Shape::ToBack);

    EXPECT_EQ(user.shape(1, 4).left(), 10);
    EXPECT_EQ(second.left(), 500);
}

TEST(TextFrames, bearGettingWhatTheyAnswered)
{
    const Deck user = bareDeck();
    string xml = shapeXml({}, frame, words);
    // 11 is the length of the replaced element. A margin of 1234 EMU is no round number of points,
    // so it survives only if the way to points and back is exact.
    xml.replace(xml.find("<a:bodyPr/>"), 11, R"(<a:bodyPr lIns="1234"><a:spAutoFit/></a:bodyPr>)");
    TextFrame text = add(user.on(1), xml).textFrame();
    user.tool().begin();
    text.setMargins(text.marginLeft(), text.marginTop(), text.marginRight(), text.marginBottom());
    text.setAnchor(text.anchor());
    text.setAutoSize(text.autoSize());
    // S_FALSE says that the step holds no change: setting a value to what was just read must not
    // write anything, such as margins that the file had left to their defaults.
    EXPECT_EQ(user.tool().commit("Nothing"), S_FALSE);
}

TEST(BackgroundFills, showThePartOfThePageBehindThem)
{
    const Deck user = bareDeck();
    user.on(1).background().item(1)->setFill(drawing::Fill::gradient({{accent(2), 0}, {accent(5), 1}}));
    const QImage ground = user.painted(1);
    // The black rectangle comes first and so lies under the shape that follows. If that shape let
    // through what is directly behind it, black would show instead of the page's gradient.
    add(*user.on(1).layout(),
        shapeXml({}, frame + R"(<a:solidFill><a:srgbClr val="000000"/></a:solidFill>)", "<a:p/>"));
    // The style would give this shape an accent1 fill and a line. The line is switched off here;
    // the fill has to give way to the background.
    string xml = shapeXml({}, transform("a:xfrm", 50, 50, 600, 400) + "<a:ln><a:noFill/></a:ln>", "<a:p/>",
                          "<p:style>" + styleOfShape + "</p:style>");
    add(*user.on(1).layout(), xml.insert(5, " useBgFill=\"1\""));
    const QImage covered = user.painted(1);
    // The first point lies over the black rectangle. A grey level of 1 is allowed for rounding in
    // the gradient.
    for (const QPoint point : {QPoint(150, 150), QPoint(600, 380)})
        EXPECT_NEAR(qGray(covered.pixel(point)), qGray(ground.pixel(point)), 1);
}

QByteArray fileOf(const QMap<QString, QByteArray>& parts)
{
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    package::ArchiveWriter writer(nullptr, file);
    // The map hands out its names in sorted order, and "[" sorts before "_" and small letters, so
    // the content types become the first entry, as is usual in these packages.
    for (auto part = parts.begin(); part != parts.end(); ++part)
        writer.add(part.key(), part.value());
    QString why;
    EXPECT_TRUE(writer.finish(why));
    return file.data();
}

TEST(SavedFiles, nameEveryNewPartAndHaveNoDateOfTheirOwn)
{
    QMap<QString, QByteArray> parts = partsOf(bareDeck().saved());
    QByteArray& types = parts["[Content_Types].xml"];
    // Without any default, the parts of the duplicated slide can't lean on their file extension
    // and need a content type of their own.
    types = QString(types).remove(QRegularExpression("<Default [^>]*>")).toUtf8();
    const Deck user = deckFrom(fileOf(parts));
    user.on(1).duplicate();

    const QByteArray saved = user.saved();
    const QByteArray written = partsOf(saved)["[Content_Types].xml"];
    EXPECT_TRUE(written.contains("Extension=\"rels\""));
    // The default for rels has to come back, but one for xml would give every unnamed part a type
    // without meaning.
    EXPECT_FALSE(written.contains("Extension=\"xml\""));
    // Bytes 10 to 13 of a ZIP entry hold time and day, low byte first. 0x0021 is month 1, day 1 of
    // the first year that ZIP can express, so equal decks don't differ by when they were saved.
    // The length is given because the text contains zero bytes.
    EXPECT_EQ(saved.mid(10, 4), QByteArray("\0\0\x21\0", 4)); // time and day of the first entry
}

TEST(SwollenPictures, areLeftOutBeyondWhatAPageBears)
{
    const ovpt::PixelAllowance page({960, 540});
    const QSize huge(9900, 9900);
    // The first picture uses up what the page bears, so the second of the same size is refused.
    // Asking again for the first is no new expense and must succeed, or a repeated picture would
    // vanish.
    EXPECT_TRUE(ovpt::PixelAllowance::admits("first", huge));
    EXPECT_FALSE(ovpt::PixelAllowance::admits("second", huge));
    EXPECT_TRUE(ovpt::PixelAllowance::admits("first", huge));
    // About 98 million pixels from 5 MB of data are in proportion, unlike the same size from a few
    // bytes, so this one passes although the allowance is spent.
    EXPECT_TRUE(ovpt::PixelAllowance::admits(QByteArray(5 << 20, 'p'), huge)); // a photo
}

// What a small file can ask for without end. Each took minutes; the time limit of the tests would tell.
TEST(EndlessContent, isPaintedAsFarAsItMakesSense)
{
    string scribble;
    // The remainders scatter 20,000 points over a field of 1009 by 997, the size of the path
    // below; number 1 lands at 856, 1. The lines cross each other countless times, which makes the
    // filling costly.
    for (int i = 0; i < 20'000; ++i)
        scribble += "<a:lnTo><a:pt x=\"" + std::to_string(i * 7919 % 1009) + "\" y=\"" +
                    std::to_string(qint64(i) * i % 997) + "\"/></a:lnTo>";
    const auto run = [](const QByteArray& text) {
        return "<a:p><a:r><a:t>" + text.toStdString() + "</a:t></a:r></a:p>";
    };
    // In turn: 100,000 letters that change direction at each one, a single word of a million
    // letters that offers no place to break, and the scribble, filled through its style.
    for (const string& xml :
         {shapeXml({}, frame, run(QByteArray("aא").repeated(50'000))),
          shapeXml({}, frame, run(QByteArray(1'000'000, 'a'))),
          shapeXml({},
                   transform("a:xfrm", 100, 100, 400, 200) + R"(<a:custGeom><a:pathLst><a:path w="1009" h="997">)" +
                       scribble + "</a:path></a:pathLst></a:custGeom>",
                   "<a:p/>", "<p:style>" + styleOfShape + "</p:style>")}) {
        const Deck user = bareDeck();
        const QImage empty = user.painted(1);
        add(user.on(1), xml);
        // Quick isn't enough: more than a hundredth of the page must change, so leaving the
        // content out altogether fails too.
        EXPECT_GT(difference(user.painted(1), empty), 0.01);
    }
}

TEST(EndlessContent, hasEffectsOnlyAsFarAsAPageBearsThem)
{
    // The radius is about 787 points, so each glow reaches far over the page and costs as much as
    // an effect can.
    const string glow = R"(<a:effectLst><a:glow rad="10000000"><a:srgbClr val="FF0000"/></a:glow></a:effectLst>)";
    const string line = R"(<a:noFill/><a:ln w="12700"><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:ln>)";
    const auto reddened = [&](int shapes) {
        const Deck user = bareDeck();
        for (int i = 0; i < shapes; ++i)
            add(user.on(1), shapeXml({}, frame + line + glow, "<a:p/>"));
        const QImage picture = user.painted(1);
        // Red glow on white takes away green, so the missing green measures its strength. The
        // point lies above the shapes, where nothing but the glow can colour it.
        return 255 - qGreen(picture.pixel(picture.width() / 2, picture.height() / 12));
    };
    const int one = reddened(1);
    EXPECT_GT(one, 5);
    // Equal pictures mean that the allowance was used up by the fortieth shape at the latest.
    EXPECT_EQ(reddened(40), reddened(80)); // further ones are painted bare
}

// The last of many glows is left out in every place: on the page, in the show, on the clipboard.
TEST(EndlessContent, hasNoMoreEffectsBesideThePageThanOnIt)
{
    const QSize pixels(480, 270);
    // On a page painted at half size the shapes cover 50 to 250 across and 50 to 150 down, and
    // this is their centre. They have no fill, so the glow shows there.
    const QPoint middle(150, 100); // of the shapes
    const std::function<QColor(_Slide&)> places[] = {
        [&](_Slide& slide) { return drawing::paintSlide(slide, pixels).pixelColor(middle); },
        [&](_Slide& slide) { return animation::pictureOfEffects(slide, 0, 0, pixels).pixelColor(middle); },
        [](_Slide& slide) {
            std::vector<drawing::AbstractShape*> shapes;
            for (Shape* shape : slide.shapes().range())
                shapes.push_back(&shape->drawing());
            // Painted without a page, the picture is as large as the shapes make it, so its own
            // centre is sampled and not the fixed point.
            const QImage picture = drawing::paintShapes(shapes);
            return picture.pixelColor(picture.rect().center());
        },
    };
    const auto addGlowing = [](const Deck& user, const string& colour) {
        add(user.on(1),
            shapeXml({},
                     frame +
                         R"(<a:noFill/><a:ln w="63500"><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:ln>)" +
                         R"(<a:effectLst><a:glow rad="10000000"><a:srgbClr val=")" + colour +
                         R"("/></a:glow></a:effectLst>)",
                     "<a:p/>"));
    };
    // Alone, the blue glow must show. After 30 red ones it is beyond the allowance and the middle
    // stays red. A place that counted differently would turn blue.
    for (const int before : {0, 30}) {
        const Deck user = bareDeck();
        for (int i = 0; i < before; ++i)
            addGlowing(user, "FF0000");
        addGlowing(user, "0000FF");
        for (const auto& colourIn : places) {
            const QColor colour = colourIn(user.on(1));
            EXPECT_EQ(colour.blue() > colour.red(), before == 0) << &colourIn - places;
        }
    }
}

// Other systems write a drawing of their own beside the picture that everybody can show.
TEST(PicturesInTwoForms, areShownAndKeepBothWhenTheyMove)
{
    const Deck user = bareDeck();
    const QImage empty = user.painted(1);
    QImage black(80, 40, QImage::Format_RGB32);
    black.fill(Qt::black);
    QBuffer png;
    black.save(&png, "PNG");
    Shape& picture = *user.on(1).shapes().addPicture(png.data(), 100, 100);
    // The fallback keeps the relationship id of the added picture, so it shows the same image,
    // while the choice gets an empty a:blip that has nothing to paint.
    const string fill = R"(<p:blipFill><a:blip r:embed=")" +
                        string(picture.node().child("p:blipFill").child("a:blip").attribute("r:embed").value()) +
                        R"("/><a:stretch><a:fillRect/></a:stretch></p:blipFill>)";
    edit(user.presentation(), [&](package::Journal& journal) {
        const pugi::xml_node shape = picture.node();
        // The old fill marks where the alternatives go, so it can be removed only afterwards. Just
        // direct children are removed; the fill inside the fallback stays.
        journal.insertXml(shape, alternatives("ma", "<p:blipFill><a:blip/></p:blipFill>", fill),
                          shape.child("p:blipFill"));
        journal.removeChildren(shape, {"p:blipFill"});
    });
    picture.setWidth(400);
    picture.setHeight(200);
    // 400 by 200 points are about 15 percent of a page of 960 by 540, so a tenth is passed only if
    // the picture is really drawn.
    EXPECT_GT(difference(user.painted(1), empty), 0.1);
    EXPECT_TRUE(picture.node().child("mc:AlternateContent").child("mc:Choice"));

    ASSERT_EQ(picture.picture().setCropLeft(20), S_OK); // which the other form doesn't have
    // A crop can't be told to both forms alike, so the pair is given up for the one that was
    // cropped. The check also holds if the whole element is gone, because a missing node has no
    // children; the painted share below shows that the picture itself remains.
    EXPECT_FALSE(picture.node().child("mc:AlternateContent").child("mc:Fallback"));
    EXPECT_GT(difference(user.painted(1), empty), 0.1);
}

} // namespace
