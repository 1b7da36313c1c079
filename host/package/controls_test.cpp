/*
 * Runs the same tests over three forms in which a file can hold a control: an entry with its
 * picture in the legacy drawing, an entry with a p:pic of its own, and alternate content with
 * both. fileWith saves a small deck, unzips it, splices the control's XML, relationships and parts
 * into the entries and zips them again. The tests then look at the opened deck, at the bytes that
 * it saves, or at a deck opened again from these.
 */
#include "host/drawing/abstractshape.h"
#include "host/package/small_deck_test.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace package::test;

namespace
{

const QByteArray slideName = "ppt/slides/slide1.xml";
const QByteArray drawingName = "ppt/drawings/vmlDrawing1.vml";
const QByteArray classId = "{11111111-2222-3333-4444-555555555555}";
// In points. The p:pic below says the same in units of 12700 to the point: 1270000 / 12700 = 100,
// 635000 / 12700 = 50, 2540000 / 12700 = 200 and 1016000 / 12700 = 80.
const QRectF startFrame(100, 50, 200, 80);

// The spid leads to the shape _x0000_s2053 in the drawing. The p:pic of the other form has the id
// 2053 itself, so the tests can expect one number for all forms.
const QByteArray oldControl = "<p:control spid=\"2053\" name=\"Button\" r:id=\"rId90\"/>";
const QByteArray pictureControl =
    "<p:control name=\"Button\" r:id=\"rId90\"><p:pic><p:nvPicPr><p:cNvPr id=\"2053\" name=\"Button\"/><p:cNvPicPr/>"
    "<p:nvPr/></p:nvPicPr><p:blipFill><a:blip r:embed=\"rId92\"/><a:stretch><a:fillRect/></a:stretch></p:blipFill>"
    "<p:spPr><a:xfrm><a:off x=\"1270000\" y=\"635000\"/><a:ext cx=\"2540000\" cy=\"1016000\"/></a:xfrm></p:spPr>"
    "</p:pic></p:control>";
const QByteArray bothControls =
    "<mc:AlternateContent xmlns:mc=\"http://schemas.openxmlformats.org/markup-compatibility/2006\"><mc:Choice "
    "xmlns:v=\"urn:schemas-microsoft-com:vml\" Requires=\"v\">" +
    oldControl + "</mc:Choice><mc:Fallback>" + pictureControl + "</mc:Fallback></mc:AlternateContent>";

QByteArray link(const char* id, const char* type, const char* target)
{
    return QByteArray("<Relationship Id=\"") + id +
           "\" Type=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships/" + type + "\" Target=\"" +
           target + "\"/>";
}

// Two slides; the first has a shape and a green control.
QByteArray fileWith(const QByteArray& control)
{
    // The plain shape covers 500 to 550 by 300 to 350 points, well away from the control, so it
    // can't hide the green that isGreenAt looks for.
    Entries entries = unzip(deck().slide().shape("Plain").at(500, 300, 50, 50).slide().saved());
    entries = changed(entries, slideName, "</p:spTree>",
                      "</p:spTree><p:controls xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/"
                      "relationships\">" +
                          control + "</p:controls>");
    entries = changed(entries, "ppt/slides/_rels/slide1.xml.rels", "</Relationships>",
                      link("rId90", "control", "../controls/control1.xml") +
                          link("rId91", "vmlDrawing", "../drawings/vmlDrawing1.vml") +
                          link("rId92", "image", "../media/button.png") + "</Relationships>");
    entries = changed(entries, "[Content_Types].xml", "</Types>",
                      "<Default Extension=\"png\" ContentType=\"image/png\"/><Default Extension=\"vml\" "
                      "ContentType=\"application/vnd.openxmlformats-officedocument.vmlDrawing\"/></Types>");
    entries =
        with(entries, "ppt/controls/control1.xml",
             "<ax:ocx xmlns:ax=\"http://schemas.microsoft.com/office/2006/activeX\" ax:classid=\"" + classId + "\"/>");
    entries = with(entries, "ppt/media/button.png", pngOf(plainImage(Qt::green)));
    // The form with only a picture of its own has no spid and needs no drawing.
    if (!control.contains("spid"))
        return zip(entries);
    // This isn't well-formed XML: it has conditional sections, and the title holds a byte that
    // isn't UTF-8. The style also breaks across lines. The reader has to find the shape all the
    // same, and an unchanged control must leave these bytes as they are.
    entries =
        with(entries, drawingName,
             "<xml><v:shape id=\"Button\" o:spid=\"_x0000_s2053\" type=\"#_x0000_t201\"\n style='position:absolute;"
             "left:100pt;top:50pt;width:200pt;\n height:80pt'><![if gte 9]><v:imagedata o:relid=\"rId1\" "
             "o:title=\"\xE9\"/><![endif]></v:shape></xml>");
    entries = with(entries, "ppt/drawings/_rels/vmlDrawing1.vml.rels",
                   "<Relationships xmlns=\"http://schemas.openxmlformats.org/package/2006/relationships\">" +
                       link("rId1", "image", "../media/button.png") + "</Relationships>");
    return zip(entries);
}

bool isGreenAt(const Deck& deck, int slide, const QPointF& points)
{
    const QImage image = deck.painted(slide);
    // Points become pixels by the ratio of the widths. With an image 1280 wide and a slide of 960,
    // the centre (200, 90) of startFrame becomes (267, 120).
    return image.pixelColor((points * image.width() / deck.on(slide).size().width()).toPoint()) == QColor(Qt::green);
}

struct Form {
    const char* name;
    QByteArray xml;
};

class Controls : public testing::TestWithParam<Form>
{
protected:
    // Has to be declared before opened, which is built from it: members are initialised in the
    // order of their declaration.
    const QByteArray file = fileWith(GetParam().xml);
    Deck opened = deckFrom(file);
    Shape& control() const { return *opened.on(1).shapes().item("Button"); }
};

} // namespace

TEST_P(Controls, areShapesOfTheirSlide)
{
    ASSERT_EQ(opened.on(1).shapes().count(), 2);
    // Second, because the frames of controls are appended after the shapes in the file.
    EXPECT_EQ(&opened.shape(1, 2), &control());
    EXPECT_EQ(control().type(), ShapeType::Control);
    EXPECT_EQ(control().id(), 2053);
    EXPECT_EQ(control().frame(), startFrame);
    EXPECT_EQ(control().programId(), classId);
    EXPECT_TRUE(isGreenAt(opened, 1, startFrame.center()));
    EXPECT_EQ(opened.on(1).shapes().range().group(), nullptr); // the file has no place for one in a group
    // Bringing the control among the shapes and reading it must not count as an edit, so the file
    // comes back byte for byte.
    EXPECT_EQ(opened.saved(), file);

    const Shape* added = opened.on(1).shapes().addTextBox(0, 0, 50, 50);
    EXPECT_EQ(&opened.shape(1, 3), added);
}

TEST_P(Controls, stayAsTheyWereWhenTheirSlideChanges)
{
    // An edit of the other shape is enough to have the slide written anew, and the control with
    // it.
    opened.shape(1, 1).setName("Other");
    const QByteArray saved = opened.saved();
    // The list was removed on opening and is made anew on saving, hence without the namespace
    // declaration that fileWith had put on it.
    EXPECT_TRUE(entry(saved, slideName).contains("</p:spTree><p:controls>" + GetParam().xml + "</p:controls>"));
    EXPECT_EQ(entry(saved, drawingName), entry(file, drawingName));
    EXPECT_EQ(opened.on(1).shapes().count(), 2); // saving left no trace
}

TEST_P(Controls, keepEachEditInTheFile)
{
    // Pairs of an edit and what must hold after opening again. Tags, visibility, rotation and the
    // locked aspect have no place in the legacy drawing, so there the control must be given a
    // p:pic.
    const std::pair<std::function<void(Shape&)>, std::function<bool(Shape&)>> edits[] = {
        {[](Shape& one) { one.setLeft(300); }, [](Shape& one) { return one.left() == 300; }},
        {[](Shape& one) { one.setName("Start"); }, [](Shape& one) { return one.name() == "Start"; }},
        {[](Shape& one) { one.tags().add("kind", "a"); }, [](Shape& one) { return one.tags().value("kind") == "a"; }},
        {[](Shape& one) { one.setVisible(false); }, [](Shape& one) { return one.visible() == TriFalse; }},
        {[](Shape& one) { one.setRotation(30); }, [](Shape& one) { return one.rotation() == 30; }},
        {[](Shape& one) { one.setLockAspect(true); }, [](Shape& one) { return one.lockAspect() == TriTrue; }},
    };
    int number = 0;
    for (const auto& [edit, holds] : edits) {
        SCOPED_TRACE(++number);
        // Makes the edit a single step, so that undo(1) takes it back whole and the next pair
        // starts from the original file.
        opened.tool().begin();
        edit(control());
        opened.tool().commit("edit");

        const Deck again = opened.reopened();
        EXPECT_TRUE(holds(again.shape(1, 2)));
        EXPECT_EQ(again.shape(1, 2).id(), 2053);
        // When the control gets its p:pic on saving, the image from the drawing has to come along.
        EXPECT_EQ(again.shape(1, 2).drawing().storedPicture(), opened.shape(1, 2).drawing().storedPicture());
        opened.tool().undo(1);
        EXPECT_EQ(opened.saved(), file);
    }
}

TEST_P(Controls, moveForOlderReadersToo)
{
    opened.presentation().pageSetup().setKind(1); // three quarters as wide
    const QRectF frame = control().frame();
    EXPECT_EQ(frame.size(), startFrame.size() * 0.75);

    const QByteArray drawing = entry(opened.saved(), drawingName);
    // The left side goes from 100 to 100 * 0.75 = 75 points. The form with only a picture has no
    // drawing in which this could stand.
    EXPECT_EQ(drawing.contains("left:75.00000pt"), GetParam().xml != pictureControl);
    EXPECT_EQ(opened.reopened().shape(1, 2).frame(), frame);
}

TEST_P(Controls, leaveNothingInTheFileWhenDeleted)
{
    ASSERT_EQ(control().remove(), S_OK);
    const QByteArray saved = opened.saved();
    EXPECT_FALSE(entry(saved, slideName).contains("control"));
    // Nothing else in the file uses these parts, so they have to go together with the control.
    for (const char* name : {"ppt/controls/control1.xml", "ppt/media/button.png", drawingName.constData()})
        EXPECT_TRUE(entry(saved, name).isNull()) << name;
}

TEST_P(Controls, areCopiedAsControls)
{
    Deck other = deck().slide();
    ASSERT_EQ(opened.on(1).shapes().range().copyTo(other.on(1), ShapeRange::KeepLook, nullptr), S_OK);
    // The slide is duplicated before the control is. So the second slide has one control, at the
    // old top of 50, and only the first has a third shape, at 200.
    opened.on(1).duplicate();
    control().duplicate()->setTop(200);

    const Deck here = opened.reopened();
    const Deck there = other.reopened();
    EXPECT_EQ(here.shape(1, 2).frame(), startFrame);
    EXPECT_NE(here.shape(1, 2).id(), here.shape(1, 3).id());
    // Deck, slide, number of the shape and the expected top.
    const std::tuple<const Deck&, int, int, double> copies[] = {{there, 1, 2, 50}, {here, 2, 2, 50}, {here, 1, 3, 200}};
    for (const auto& [deck, slide, number, top] : copies) {
        const Shape& copy = deck.shape(slide, number);
        EXPECT_EQ(copy.type(), ShapeType::Control);
        EXPECT_EQ(copy.programId(), classId);
        EXPECT_EQ(copy.frame(), QRectF(100, top, 200, 80));
        EXPECT_TRUE(isGreenAt(deck, slide, copy.frame().center()));
    }
}

// The last argument names each test after its form, as in
// Forms/Controls.areShapesOfTheirSlide/inDrawing.
INSTANTIATE_TEST_SUITE_P(Forms, Controls,
                         testing::Values(Form{"inDrawing", oldControl}, Form{"withPicture", pictureControl},
                                         Form{"both", bothControls}),
                         [](const auto& info) { return info.param.name; });
