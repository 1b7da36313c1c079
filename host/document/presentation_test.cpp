/*
 * Exercises the document model on small decks that are built in memory, from new presentations
 * through slides, layouts and designs to saved files. A typical test builds a deck, makes one
 * change and compares model objects, painted images or the parts of the saved file. Reading from a
 * reopened deck proves that a value has reached the file and doesn't just live in memory. Where a
 * test needs a state that the model wouldn't produce, it writes XML through the journal or
 * straight into the nodes.
 */
#include "host/animation/timeline.h"
#include "host/document/application.h"
#include "host/document/customproperties.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/table.h"
#include "host/document/tablestyles.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{

// Left, top and width of a page's placeholders, in whole points.
std::vector<std::array<int, 3>> places(SlideBase& page)
{
    std::vector<std::array<int, 3>> all;
    // Rounds halves up, so 504.5 becomes 505 and small fractions from unit conversion don't
    // matter.
    const auto whole = [](float points) { return int(std::floor(points + 0.5f)); };
    // The list follows the order of the shapes on the page, so comparing it checks that order
    // along with the places.
    for (const Shape* shape : page.shapes().range())
        all.push_back({whole(shape->left()), whole(shape->top()), whole(shape->width())});
    return all;
}

// The three stand in one row. The number box ends at 699 + 213 = 912, just where a title box of 48
// + 864 ends.
const std::array<int, 3> dateBox{48, 497, 213}, footerBox{324, 497, 312}, numberBox{699, 497, 213};

} // namespace

TEST(NewPresentation, holdsTheDefaultDesignAndOneTitleSlide)
{
    const std::unique_ptr<_Presentation> made = _Presentation::create();
    // These two stop the test on failure, because the items are used right below.
    ASSERT_EQ(made->designs().count(), 1);
    ASSERT_EQ(made->slides().count(), 1);
    _Master& master = made->designs().item(1)->master();

    EXPECT_EQ(made->pageSetup().kind(), 101);
    EXPECT_EQ(master.colorScheme().name(), "Zavuri");
    EXPECT_EQ(master.tags().value("OVO_VQ_BEAUTIFY_FLAG"), "#vq#");
    EXPECT_EQ(master.tags().value("OVO_VQ_TEMPLATE_CATEGORY"), "custom");
    EXPECT_EQ(master.tags().value("OVO_VQ_TEMPLATE_INDEX"), "20205081");

    using Places = std::vector<std::array<int, 3>>;
    EXPECT_EQ(places(master), (Places{{48, 48, 864}, {48, 117, 864}, dateBox, footerBox, numberBox}));
    // In the order of the master's layouts. Where a title stands last in a list, it also comes
    // last among the shapes of that layout.
    const struct {
        const char* name;
        int code;
        Places places;
    } layouts[] = {
        {"标题幻灯片", 1, {{94, 72, 772}, {94, 280, 772}, dateBox, footerBox, numberBox}},
        {"标题和内容", 16, {{48, 48, 864}, {48, 117, 864}, dateBox, footerBox, numberBox}},
        {"节标题", 33, {{157, 303, 612}, {157, 363, 612}, dateBox, footerBox, numberBox}},
        {"两栏内容", 29, {{48, 48, 864}, {48, 118, 408}, {505, 118, 408}, dateBox, footerBox, numberBox}},
        {"比较",
         34,
         {{48, 48, 864},
          {48, 113, 421},
          {48, 146, 421},
          {491, 112, 421},
          {491, 146, 421},
          dateBox,
          footerBox,
          numberBox}},
        {"仅标题", 11, {{48, 48, 864}, dateBox, footerBox, numberBox}},
        {"空白", 12, {dateBox, footerBox, numberBox}},
        {"图片与标题", 36, {{48, 122, 412}, {500, 122, 412}, dateBox, footerBox, numberBox, {48, 48, 864}}},
        {"竖排标题与文本", 27, {{806, 72, 82}, {72, 72, 722}, dateBox, footerBox, numberBox}},
        {"内容", 15, {dateBox, footerBox, numberBox, {48, 61, 864}}},
        {"末尾幻灯片", 32, {dateBox, footerBox, numberBox, {94, 196, 772}, {94, 280, 772}}},
    };
    // Guards the table: with more layouts than rows, the loop would read past its end.
    ASSERT_EQ(master.layoutCount(), int(std::size(layouts)));
    for (int number = 1; number <= master.layoutCount(); ++number) {
        CustomLayout& layout = *master.layout(number);
        // Layouts count from 1, the rows of the table from 0.
        EXPECT_EQ(layout.name(), layouts[number - 1].name);
        EXPECT_EQ(layout.code(), layouts[number - 1].code);
        EXPECT_EQ(places(layout), layouts[number - 1].places) << layout.name().toStdString();
    }

    _Slide& slide = *made->slides().item(1);
    EXPECT_EQ(slide.layout(), master.layout(1));
    EXPECT_EQ(slide.tags().value("OVO_VQ_SLIDE_SUBTYPE"), "defaultBlank");
    ASSERT_EQ(slide.shapes().count(), 2);
    // These are numbers of PlaceholderType: 3 is the centre title and 4 the subtitle. As
    // PlaceholderKind the same two would be 2 and 3.
    EXPECT_EQ(slide.shapes().item(1)->placeholderType(), 3);
    EXPECT_EQ(slide.shapes().item(2)->placeholderType(), 4);
    EXPECT_EQ(slide.shapes().item(1)->textFrame().hasText(), 0);
}

TEST(Slides, keepTheirLookInAnotherPresentation)
{
    Deck source = deck().slide().shape("A").tagged("kind", "a").fill(accent(1)).shape("B");
    // The name tells the design that comes along from the one the target has already.
    source.designs().item(1)->setName("source");
    Deck target = deck().theme("dark").slide();
    const int shapeId = source.shape(1, 2).id();

    // The first round brings the source's design along. The second has to find it there, so the
    // count stays at 2 instead of growing to 3.
    for (int round = 1; round <= 2; ++round) {
        SlideRange copies;
        // Position 0 puts the copy in front. After both rounds slides 1 and 2 are copies and slide
        // 3 is the target's own.
        ASSERT_EQ(source.slides().range(1).copyTo(target.presentation(), 0, &copies), S_OK);
        EXPECT_EQ(target.designs().count(), 2) << round;
        EXPECT_EQ(copies.item(1)->index(), 1);
        EXPECT_EQ(copies.item(1)->design(), target.designs().item(2));
        EXPECT_EQ(copies.item(1)->design()->name(), "source");
    }
    EXPECT_EQ(target.shape(1, 1).tags().value("kind"), "a");
    EXPECT_EQ(target.shape(1, 2).id(), shapeId);
    // Equal images show that the dark theme of the target hasn't touched the copy, although its
    // fill is a theme colour.
    EXPECT_EQ(target.painted(1), source.painted(1));

    SlideRange adapted;
    // A position beyond the end means the end: with three slides there, the copy becomes the
    // fourth. It takes the design of the slide before it, and no further design is added.
    ASSERT_EQ(source.slides().range(1).copyTo(target.presentation(), 99, &adapted, SlideRange::TargetLook), S_OK);
    EXPECT_EQ(adapted.item(1)->index(), 4);
    EXPECT_EQ(adapted.item(1)->design(), target.on(3).design());
    EXPECT_EQ(target.designs().count(), 2);
}

TEST(Slides, bringWhatTheirPresentationKeepsForThem)
{
    Deck source = deck().slide().textBox("plain text").at(50, 300, 300, 60);
    Shape* table = source.on(1).shapes().addTable(2, 2, 50, 50, 300, 100);
    const pugi::xml_node main = source.presentation().package().mainPart()->root();
    package::Journal& journal = source.presentation().journal();
    // Font sizes are written in hundredths of a point, so this is 30 points. The style belongs to
    // the presentation, not to the slide, and a copy of the slide's part alone would lose it.
    journal.setAttribute(package::descend(main, {"p:defaultTextStyle", "a:lvl1pPr", "a:defRPr"}), "sz", 3000);
    pugi::xml_document style;
    style.load_string("<a:tblStyle styleId=\"{1}\" styleName=\"own\"><a:wholeTbl><a:tcStyle><a:fill><a:solidFill>"
                      "<a:srgbClr val=\"FF0000\"/></a:solidFill></a:fill></a:tcStyle></a:wholeTbl></a:tblStyle>");
    tablestyles::add(source.presentation(), style.first_child());
    // The table names its style by id; the definition lies outside the slide as well.
    journal.setText(package::descend(table->table()->node(), {"a:tblPr", "a:tableStyleId"}), "{1}");

    package::Part& face = journal.addPart("/ppt/fonts/font1.fntdata", "application/x-fontdata", QByteArray("face"));
    const QString fontLink = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/font";
    // Built from the inside out: the list is made if need be, the font entry goes into it, and its
    // regular face is tied to the font part by the id of a new relationship.
    journal.setAttribute(
        journal
            .insertXml(journal.ensure(main, "p:embeddedFontLst"),
                       "<p:embeddedFont><p:font typeface=\"Odd\"/><p:regular/></p:embeddedFont>")
            .child("p:regular"),
        "r:id", journal.addRelationship(*source.presentation().package().mainPart(), fontLink, face).toStdString());
    // Shape 1 is the text box. With this the slide really uses the embedded font.
    source.shape(1, 1).textFrame().textRange().font().setName("Odd");

    Deck target = deck().slide();
    // Position 1 puts the copy after the target's own slide, which is why it is read as slide 2
    // below.
    ASSERT_EQ(source.slides().range().copyTo(target.presentation(), 1, nullptr), S_OK);
    EXPECT_EQ(target.reopened().painted(2), source.painted(1));
    EXPECT_EQ(partsOf(target.saved()).value("ppt/fonts/font1.fntdata"), "face");

    // Now the theme of the master names the font. Copying just the master, without any slide, must
    // bring the face along, too.
    drawing::ThemeFontScheme fonts = source.on(1).master()->fontScheme();
    drawing::FontCollection faces = fonts.majorFont();
    faces.setLatinFont("Odd");
    fonts.setMajorFont(faces);
    ASSERT_EQ(source.on(1).master()->setFontScheme(fonts), S_OK);
    const Deck other = deck().slide();
    ASSERT_TRUE(source.on(1).master()->copyTo(other.presentation()));
    EXPECT_EQ(partsOf(other.saved()).value("ppt/fonts/font1.fntdata"), "face");
    // The same for shapes without their slide: put on an empty slide with their look kept, they
    // must paint as at home.
    ASSERT_EQ(source.on(1).shapes().range().copyTo(target.on(1), ShapeRange::KeepLook, nullptr), S_OK);
    EXPECT_EQ(target.reopened().painted(1), source.painted(1));
}

TEST(Slides, keepTheirLinksToSlidesThatComeAlong)
{
    Deck source = deck().slide().shape("to 2").slide().shape("to 1").shape("to 3").slide();
    // Makes a click on a shape jump to another slide. This takes a relationship between the two
    // parts and, on the shape, an element that names it by id.
    const auto link = [&](int slide, int shape, int target) {
        package::Journal& journal = source.presentation().journal();
        const QString id = journal.addRelationship(
            *source.on(slide).part(), "http://schemas.openxmlformats.org/officeDocument/2006/relationships/slide",
            *source.on(target).part());
        const pugi::xml_node facts = source.shape(slide, shape).node().child("p:nvSpPr").child("p:cNvPr");
        const pugi::xml_node element = journal.ensure(facts, "a:hlinkClick");
        journal.setAttribute(element, "r:id", id.toStdString());
        journal.setAttribute(element, "action", "ppaction://hlinksldjump");
    };
    // Forwards, backwards, and to a slide that won't be copied.
    link(1, 1, 2);
    link(2, 1, 1);
    link(2, 2, 3);

    Deck target = deck();
    // This list counts from 0, so slides 1 and 2 go and slide 3 stays.
    ASSERT_EQ(source.slides().range({0, 1}).copyTo(target.presentation(), 0, nullptr), S_OK);
    target = target.reopened();
    const auto targetOf = [&](int slide, int shape) {
        const pugi::xml_node element =
            target.shape(slide, shape).node().child("p:nvSpPr").child("p:cNvPr").child("a:hlinkClick");
        // Follows the id through the relationships of the copied slide. An id merely carried over
        // as text wouldn't lead to the right part.
        return element ? target.on(slide).part()->target(element.attribute("r:id").value()) : nullptr;
    };
    EXPECT_EQ(targetOf(1, 1), target.on(2).part());
    EXPECT_EQ(targetOf(2, 1), target.on(1).part());
    EXPECT_EQ(targetOf(2, 2), nullptr); // stayed behind
    EXPECT_STREQ(target.shape(1, 1).node().child("p:nvSpPr").child("p:cNvPr").first_child().attribute("action").value(),
                 "ppaction://hlinksldjump");
}

TEST(Designs, giveLayoutsOfNoKnownKindOneWithTheSamePlaces)
{
    const Deck own = deck().slide(LayoutObject);
    CustomLayout& layout = *own.on(1).layout();
    layout.setName("Ours");
    // Without the type, and with a name of its own, nothing but the placeholders tells what this
    // layout is like.
    layout.node().remove_attribute("type");
    ASSERT_EQ(layout.code(), LayoutCustom);
    // The other design has no layout called "Ours". The one whose places agree with it has to be
    // chosen, which is the layout for one object.
    ASSERT_EQ(own.on(1).setDesign(*own.designs().add("Other")), S_OK);
    EXPECT_EQ(own.on(1).layoutCode(), LayoutObject);
}

TEST(Designs, vanishWithTheirLastSlide)
{
    Deck hidden = deck().slide().slide();
    Design* added = hidden.designs().add("second");
    ASSERT_TRUE(added);
    EXPECT_EQ(hidden.designs().count(), 2);
    // Slide 1 is now the only one with the second design; slide 2 keeps the first.
    hidden.on(1).setDesign(*added);

    // One step around the removal, so that a single undo brings back the slide together with its
    // design.
    hidden.tool().begin();
    ASSERT_EQ(hidden.on(1).remove(), S_OK);
    hidden.tool().commit("delete");
    EXPECT_TRUE(added->isFree());
    EXPECT_EQ(hidden.designs().count(), 1);
    hidden.tool().undo();
    // Compared by address: undo revives the same object, so pointers that callers hold are good
    // again.
    EXPECT_EQ(hidden.designs().item(2), added);
    EXPECT_EQ(hidden.on(1).design(), added);

    // A design that a slide uses can't be removed.
    EXPECT_EQ(added->remove(), E_FAIL);
    // A preserved design outlasts its last slide. It stays until it is removed by hand, which
    // works now that no slide uses it.
    added->setPreserved(true);
    hidden.on(1).remove();
    EXPECT_EQ(hidden.designs().count(), 2);
    EXPECT_EQ(added->remove(), S_OK);
    // This one is in use by the remaining slide and is also the last design.
    EXPECT_EQ(hidden.designs().item(1)->remove(), E_FAIL);
}

TEST(Designs, takeSlidesAlongThatOnlyLeftTheOrder)
{
    Deck edited = deck().slide().slide();
    edited.designs().add("other", -1);
    // Takes the second slide out of the order while its part stays in the package, still tied to
    // the first design.
    edited.presentation().journal().remove(
        edited.presentation().package().mainPart()->root().child("p:sldIdLst").last_child());
    ASSERT_EQ(edited.slides().count(), 1);

    // The first design is now held by the slide outside the order alone. That must not keep it
    // alive, nor may that slide turn up again in the saved file.
    ASSERT_EQ(edited.on(1).setDesign(*edited.designs().item(2)), S_OK);
    EXPECT_EQ(edited.designs().count(), 1);
    EXPECT_EQ(edited.reopened().slides().count(), 1);
}

TEST(Slides, mayAllGoWhileTheirDocumentIsOpen)
{
    Deck shown = shownDeck().slide().slide();
    // shownDeck() starts with a slide of its own, so there are three here and the middle one is
    // selected.
    shown.on(2).select();
    shown.on(2).remove();
    // The slide that followed moves up to number 2 and becomes the current one.
    EXPECT_EQ(shown.selection().currentSlide(), &shown.on(2));
    shown.slides().range().remove();
    EXPECT_EQ(shown.slides().count(), 0);
    EXPECT_EQ(shown.selection().currentSlide(), nullptr);
    EXPECT_EQ(shown.presentation().currentSlideNumber(), -1);

    // The first slide to come back becomes current without being selected.
    shown.slide();
    EXPECT_EQ(shown.selection().currentSlide(), &shown.on(1));
}

TEST(Layouts, changeKeepsWhatHasContent)
{
    Deck hidden = deck().slide(LayoutTwoObjects);
    Shape& title = hidden.shape(1, 1);
    Shape& filled = hidden.shape(1, 2);
    Shape& empty = hidden.shape(1, 3);
    title.textFrame().textRange().setText("Title");
    filled.textFrame().textRange().setText("Body");
    // Kept for later: this frame comes from the layout, so it would get lost with the link unless
    // the shape takes it over.
    const QRectF place = filled.frame();

    // The new layout has a place for the title but none for the two bodies.
    ASSERT_EQ(hidden.on(1).setLayoutCode(LayoutTitleOnly), S_OK);

    EXPECT_EQ(title.placeholderSource(), hidden.on(1).layout()->shapes().item(1));
    EXPECT_FALSE(filled.isFree());
    // No link any more, but the frame it showed is now its own.
    EXPECT_EQ(filled.placeholderSource(), nullptr);
    EXPECT_EQ(filled.frame(), place);
    EXPECT_TRUE(empty.isFree());
    EXPECT_EQ(hidden.on(1).shapes().count(), 2);

    // On the way back the filled body finds a free place and is linked again. The other place gets
    // a new empty placeholder, which makes three shapes.
    ASSERT_EQ(hidden.on(1).setLayoutCode(LayoutTwoObjects), S_OK);
    EXPECT_EQ(hidden.on(1).shapes().count(), 3);
    EXPECT_TRUE(filled.placeholderSource());
}

TEST(Layouts, aBodyNeverBecomesTheDateThatHasItsIndex)
{
    Deck hidden = deck().slide(LayoutObject);
    Shape& body = hidden.shape(1, 2);
    body.textFrame().textRange().setText("Body");
    CustomLayout& layout = *hidden.on(1).master()->layoutByCode(LayoutTwoObjects);
    const ShapeRange places = layout.shapes().range();
    // Compares the kind of each shape; the check below guards the iterator before it is followed.
    const auto date = std::ranges::find(places, int(PlaceholderKind::Date), &Shape::placeholderKind);
    ASSERT_NE(date, places.end());
    hidden.tool().change([&] {
        // The slide's body and the layout's date now share index 77. A search by index alone would
        // turn the body into a date.
        for (const Shape* shape : {&body, *date})
            hidden.presentation().journal().setAttribute(placeholder::elementOf(shape->node()), "idx", "77");
        return S_OK;
    });

    ASSERT_EQ(hidden.on(1).setLayout(layout), S_OK);

    EXPECT_EQ(body.placeholderKind(), int(PlaceholderKind::Object));
    EXPECT_TRUE(body.placeholderSource());
}

TEST(Layouts, wordsNeverTakeThePlaceOfAPictureThatHasTheirIndex)
{
    const Deck made = deck().slide(LayoutObject);
    Shape& body = made.shape(1, 2);
    body.textFrame().textRange().setText("Body");

    ASSERT_EQ(made.on(1).setLayout(*made.on(1).master()->layoutByCode(LayoutPictureCaption)), S_OK);

    // The layout offers a place for a picture and one for words. The text has to end up as body,
    // whatever its index would suggest.
    EXPECT_EQ(body.placeholderKind(), int(PlaceholderKind::Body));
}

TEST(Layouts, cutPicturesAnewForTheirPlaces)
{
    // Once with the cut that insertion makes for the place, and once with a cut that the user has
    // set.
    for (const bool isCutByUser : {false, true}) {
        const Deck made = deck().slide(LayoutPictureCaption);
        _Slide& slide = made.on(1);
        const std::vector<Shape*> shapes = slide.shapes().range().shapes();
        const auto offersPicture = [](const Shape* one) { return one->acceptsPicture() == TriTrue; };
        Shape& photo = **std::ranges::find_if(shapes, offersPicture);
        // Two layouts with different places for the picture: 100 by 200 in the first and 400 by
        // 200 in its copy.
        CustomLayout& wide = *slide.layout()->copyTo(*slide.master(), -1);
        photo.placeholderSource()->setFrame({600, 100, 100, 200});
        for (Shape* place : wide.shapes().range())
            if (place->placeholderKind() == photo.placeholderKind())
                place->setFrame({60, 100, 400, 200});
        // The picture is square, so it has to lose part of its width to fill the narrow place.
        ASSERT_EQ(photo.insertPicture(drawing::PictureAtom::fromImage(plainImage(Qt::blue, 300, 300))), S_OK);
        if (isCutByUser)
            ASSERT_EQ(photo.picture().setSourceRectangle({0.5, 0, 0, 0}), S_OK);

        ASSERT_EQ(slide.setLayout(wide), S_OK);

        EXPECT_EQ(photo.width(), 400);
        const CropState crop = photo.picture().crop().state();
        // The whole picture, cut-off parts included, must still be square; a stretched one would
        // come out as 400 by 200.
        EXPECT_NEAR(crop.pictureWidth, crop.pictureHeight, 1);
        // Filling 400 by 200 takes a square of 400, so height is cut and nothing at the left. The
        // user's cut of the left half stays instead of being made anew.
        EXPECT_NEAR(photo.picture().sourceRectangle().left, isCutByUser ? 0.5 : 0, 0.001);
    }
}

TEST(Layouts, changeLeavesAloneWhatStandsTheSameInTheNewOne)
{
    const Deck user = deck().slide(LayoutTwoObjects);
    for (Shape* shape : user.on(1).shapes().range())
        shape->textFrame().textRange().setText("text");
    // A frame of its own, away from the layout's place, which a change of layout has to leave
    // alone.
    user.shape(1, 2).setFrame({500, 400, 90, 50});
    user.tool().change([&] { // it has left the layout, so its place there is free
        user.presentation().journal().setAttribute(placeholder::elementOf(user.shape(1, 2).node()), "idx",
                                                   "4294967295");
        return S_OK;
    });
    const QImage before = user.painted(1);
    // The duplicate has the same layouts, so nothing on the slide may move. The unlinked body must
    // not slip into the place it once left.
    ASSERT_EQ(user.on(1).setDesign(*user.on(1).design()->duplicate()), S_OK);
    EXPECT_EQ(user.painted(1), before);
    // The former design went with its last slide, leaving the duplicate.
    EXPECT_EQ(user.designs().count(), 1);
}

// Some files have layouts whose placeholders were cut off from all slides.
TEST(Layouts, unlinkedPlaceholdersTakeNoContent)
{
    Deck hidden = deck().slide(LayoutTitleOnly);
    Shape& title = hidden.shape(1, 1);
    title.textFrame().textRange().setText("Title");
    const QRectF place = title.frame();
    CustomLayout& layout = *hidden.on(1).master()->layoutByCode(LayoutTwoObjects);
    hidden.tool().change([&] {
        // With this index on them, the layout's placeholders offer nothing to slides.
        for (const Shape* shape : layout.shapes().range())
            hidden.presentation().journal().setAttribute(placeholder::elementOf(shape->node()), "idx", "4294967295");
        return S_OK;
    });

    ASSERT_EQ(hidden.on(1).setLayout(layout), S_OK);

    // The title finds no place to link to, so it stays where it was. No empty placeholders are
    // added either.
    EXPECT_EQ(title.frame(), place);
    EXPECT_EQ(hidden.on(1).shapes().count(), 1);
    // A new slide on such a layout starts without shapes.
    EXPECT_EQ(hidden.slides().add(2, layout).item(1)->shapes().count(), 0);
}

TEST(Colors, ofOneSlideStayWhenItsMasterChanges)
{
    Deck hidden = deck().slide().slide();
    const auto schemeWithAccent = [](QRgb rgb) {
        drawing::ThemeColorScheme scheme = drawing::ThemeColorScheme::standard();
        scheme.setColor(drawing::Color::Accent1, drawing::Color::fromRgb(rgb));
        return scheme;
    };
    const auto accentOf = [&](int slide) {
        return hidden.on(slide).colorScheme().getColor(drawing::Color::Accent1).getRgb();
    };

    // Slide 1 gets colours of its own, slide 2 goes on following the master.
    ASSERT_EQ(hidden.on(1).setColorScheme(schemeWithAccent(0xFF112233)), S_OK);
    ASSERT_EQ(hidden.designs().item(1)->master().setColorScheme(schemeWithAccent(0xFF445566)), S_OK);

    EXPECT_EQ(accentOf(1), 0xFF112233);
    EXPECT_EQ(accentOf(2), 0xFF445566);
    // Without its own colours the slide falls back to the master's current ones, not to those from
    // before.
    EXPECT_EQ(hidden.on(1).dropColorScheme(), S_OK);
    EXPECT_EQ(accentOf(1), 0xFF445566);
}

TEST(PageSetup, fitsContentToTheNewSize)
{
    // The page goes from 960 by 540 to 720 by 540, a factor of 0.75. Fitted content is 405 high
    // and moves down by (540 - 405) / 2 = 67.5, so a top of 100 becomes 75 + 67.5 = 142.5. With
    // full bleed kept, the picture fills the page, and a shape cut by the upper edge stays there:
    // -20 * 0.75 = -15.
    const struct {
        ScaleMode mode;
        QRectF picture;
        QRectF cut; // by the upper edge
    } cases[] = {{ScaleMode::Fit, {0, 67.5, 720, 405}, {75, 52.5, 150, 60}},
                 {ScaleMode::KeepFullBleed, {0, 0, 720, 540}, {75, -15, 150, 60}}};
    // The picture covers the page, the second shape lies inside it and the third reaches over the
    // upper edge.
    for (const auto& one : cases) {
        Deck hidden = deck().slide().picture(plainImage(Qt::red)).at(0, 0, 960, 540);
        hidden.shape("small").at(100, 100, 200, 80).shape("cut").at(100, -20, 200, 80);
        hidden.presentation().pageSetup().setScaleMode(one.mode);
        ASSERT_EQ(hidden.presentation().pageSetup().setSize(720, 540), S_OK);
        EXPECT_EQ(hidden.shape(1, 1).frame(), one.picture);
        EXPECT_EQ(hidden.shape(1, 2).frame(), QRectF(75, 142.5, 150, 60));
        EXPECT_EQ(hidden.shape(1, 3).frame(), one.cut);
        EXPECT_EQ(hidden.presentation().pageSetup().kind(), 1);
    }
    Deck hidden = deck();
    // 71 points are too few for a page side. The size a deck has already is no error, but nothing
    // changes either.
    EXPECT_EQ(hidden.presentation().pageSetup().setSize(960, 71), E_INVALIDARG);
    EXPECT_EQ(hidden.presentation().pageSetup().setSize(960, 540), S_FALSE);
}

TEST(Selection, staysWhenARangeIsBuiltElsewhere)
{
    // After the slide that shownDeck() brings, A stands on slide 2 and B on slide 3.
    Deck shown = shownDeck().slide().shape("A").slide().shape("B");
    Shape& selected = shown.shape(2, 1);
    selected.select();
    const SelectionState before = shown.selection().state();
    // The range is built for a shape of a slide that isn't the current one. Neither the selected
    // shape nor the current slide may follow it.
    const ShapeRange range = makeShapeRange({&shown.shape(3, 1).drawing()}, true);
    EXPECT_EQ(range.item(1), &shown.shape(3, 1));
    EXPECT_EQ(shown.selection().state(), before);
    EXPECT_EQ(shown.selection().currentSlide(), &shown.on(2));
}

TEST(Sections, takeInSlidesThatComeBetween)
{
    // Writes the list of sections as a file has it: an extension of the presentation that names
    // the slides of each section by id.
    const auto sectionList = [](const std::vector<std::pair<const char*, std::vector<int>>>& sections) {
        QByteArray xml = "<p:extLst><p:ext uri=\"{521415D9-36F7-43E2-AB2F-B90AF26B5E84}\"><p14:sectionLst>";
        for (const auto& [name, ids] : sections) {
            xml += QByteArray("<p14:section name=\"") + name +
                   "\" id=\"{00000000-0000-0000-0000-000000000001}\"><p14:sldIdLst>";
            for (int id : ids)
                xml += "<p14:sldId id=\"" + QByteArray::number(id) + "\"/>";
            xml += "</p14:sldIdLst></p14:section>";
        }
        return xml + "</p14:sectionLst></p:ext></p:extLst>";
    };
    Deck hidden = deck().slide().slide().slide();
    const QByteArray xml =
        sectionList({{"first", {hidden.on(1).id(), hidden.on(2).id()}}, {"second", {hidden.on(3).id()}}});
    hidden.presentation().journal().insertXml(hidden.presentation().package().mainPart()->root(), xml.toStdString());
    Sections& sections = hidden.presentation().sections();
    ASSERT_EQ(sections.count(), 2);

    // The new slide comes between the last of the first section and the first of the second. It
    // joins the section of the slide before it.
    _Slide* added = hidden.slides().add(3, LayoutBlank).item(1);
    EXPECT_EQ(sections.sectionOf(*added), 1);
    // At the end it follows the slide of the second section, and so belongs there.
    added->moveTo(4);
    EXPECT_EQ(sections.sectionOf(*added), 2);
    EXPECT_EQ(sections.moveToStart(SlideRange({added}), 1), S_OK);
    EXPECT_EQ(added->index(), 1);
    EXPECT_EQ(sections.slides(1).item(1), added);
    // The section keeps the two slides it began with; the id of the removed one no longer counts.
    added->remove();
    EXPECT_EQ(sections.slides(1).count(), 2);
}

TEST(Transitions, areReadAsTheyWereWritten)
{
    Deck hidden = deck().slide();
    EXPECT_EQ(hidden.on(1).transition().entryEffect, 3849);
    SlideTransition transition = hidden.on(1).transition();
    // Each number is written and read back in turn, so two effects that share one form in the file
    // would show up.
    for (int effect = 1; effect <= 54; ++effect) {
        transition.entryEffect = effect;
        ASSERT_EQ(hidden.on(1).setTransition(transition), S_OK);
        EXPECT_EQ(hidden.on(1).transition().entryEffect, effect);
    }
    transition.speed = 1;
    transition.duration = 2.5f;
    // -1 stands for true here, as in the automation interface.
    transition.advanceOnTime = -1;
    transition.advanceTime = 3;
    transition.hidden = -1;
    hidden.on(1).setTransition(transition);
    const SlideTransition read = hidden.reopened().on(1).transition();
    // 2.5 has an exact binary form, so plain equality will do.
    EXPECT_EQ(read.duration, 2.5f);
    EXPECT_EQ(read.advanceTime, 3);
    EXPECT_EQ(read.hidden, -1);

    // A default transition takes the element away instead of writing an empty one.
    hidden.on(1).setTransition({});
    EXPECT_FALSE(hidden.on(1).node().child("p:transition"));
}

TEST(Transitions, bringTheirSoundToAnotherPresentation)
{
    Deck source = deck().slide();
    SlideTransition transition;
    transition.entryEffect = 1;
    transition.sound = "bell";
    transition.soundData = "RIFF of a bell";
    ASSERT_EQ(source.on(1).setTransition(transition), S_OK);

    Deck target = deck().slide();
    // Both decks are read from saved bytes, so the sound has to pass through the transition value
    // itself and into the target's package.
    ASSERT_EQ(target.on(1).setTransition(source.reopened().on(1).transition()), S_OK);
    const SlideTransition heard = target.reopened().on(1).transition();
    EXPECT_EQ(heard.sound, "bell");
    EXPECT_EQ(heard.soundData, "RIFF of a bell");

    transition = heard;
    // The data is still in the value, but without a name there is no sound, and the data must go,
    // too.
    transition.sound.clear();
    ASSERT_EQ(target.on(1).setTransition(transition), S_OK);
    EXPECT_TRUE(target.on(1).transition().soundData.isEmpty());
}

TEST(Comments, keepTheirAuthorsInAnotherPresentation)
{
    // Builds a deck whose single comment has the author with id 0, whatever the name.
    const auto withComment = [](const char* author) {
        Deck built = deck().slide();
        package::Journal& journal = built.presentation().journal();
        const std::string xml = std::string("<p:cmAuthorLst><p:cmAuthor id=\"0\" name=\"") + author +
                                "\" initials=\"x\" lastIdx=\"1\" clrIdx=\"0\"/></p:cmAuthorLst>";
        const QString type = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";
        const QString content = "application/vnd.openxmlformats-officedocument.presentationml.";
        package::Part& authors =
            journal.addPart("/ppt/commentAuthors.xml", content + "commentAuthors+xml", std::string_view(xml));
        journal.addRelationship(*built.presentation().package().mainPart(), type + "commentAuthors", authors);
        package::Part& comments = journal.addPart(
            "/ppt/comments/comment1.xml", content + "comments+xml",
            std::string_view("<p:cmLst><p:cm authorId=\"0\" idx=\"1\"><p:text>Why?</p:text></p:cm></p:cmLst>"));
        journal.addRelationship(*built.on(1).part(), type + "comments", comments);
        return built;
    };
    // Ada and Ben have the same id in their files. Copied unchanged, Ada's comment would be taken
    // for Ben's.
    Deck source = withComment("Ada");
    Deck target = withComment("Ben");
    SlideRange copies;
    ASSERT_EQ(source.slides().range().copyTo(target.presentation(), 1, &copies), S_OK);
    EXPECT_EQ(copies.item(1)->commentCount(), 1);
    // Goes from the copied comment by its author id to the target's list, as a reader of the file
    // would.
    const pugi::xml_node comment = copies.item(1)->part()->firstTarget("/comments")->root().first_child();
    const pugi::xml_node authors = target.presentation().package().mainPart()->firstTarget("/commentAuthors")->root();
    const char* id = comment.attribute("authorId").value();
    EXPECT_STREQ(authors.find_child_by_attribute("id", id).attribute("name").value(), "Ada");
}

TEST(Comments, inThreadsKeepTheirAuthors)
{
    // Comments in threads have parts, namespaces and author ids of another form than the older
    // ones, so they need a test of their own.
    Deck source = deck().slide();
    package::Journal& journal = source.presentation().journal();
    const QString type = "http://schemas.microsoft.com/office/2018/10/relationships/";
    const QString content = "application/vnd.ms-powerpoint.";
    const std::string space = " xmlns:p188=\"http://schemas.microsoft.com/office/powerpoint/2018/8/main\"";
    package::Part& authors =
        journal.addPart("/ppt/authors.xml", content + "authors+xml",
                        "<p188:authorLst" + space + "><p188:author id=\"{A}\" name=\"Ada\"/></p188:authorLst>");
    journal.addRelationship(*source.presentation().package().mainPart(), type + "authors", authors);
    package::Part& comments =
        journal.addPart("/ppt/comments/modernComment1.xml", content + "comments+xml",
                        "<p188:cmLst" + space + "><p188:cm id=\"{1}\" authorId=\"{A}\"/></p188:cmLst>");
    journal.addRelationship(*source.on(1).part(), type + "comments", comments);

    // The target has no list of authors yet, so one must be made and tied to the main part.
    const Deck target = deck();
    ASSERT_EQ(source.slides().range().copyTo(target.presentation(), 0, nullptr), S_OK);
    const Deck again = target.reopened();
    EXPECT_EQ(again.on(1).commentCount(), 1);
    const package::Part* known = again.presentation().package().mainPart()->firstTarget("/authors");
    ASSERT_TRUE(known);
    EXPECT_STREQ(known->root().first_child().attribute("name").value(), "Ada");
}

TEST(ClosedPresentations, answerNeutrally)
{
    Deck hidden = deck().slide(LayoutObject).shape("A").text("text").tagged("kind", "a").picture(plainImage(Qt::red));
    _Slide& slide = hidden.on(1);
    // Taken before closing, since the test is about objects and ranges that callers still hold
    // afterwards.
    const ShapeRange shapes = slide.shapes().range();
    // Shapes 1 and 2 are the layout's placeholders, so "A" is the third.
    const TextRange text = hidden.shape(1, 3).textFrame().textRange();
    EXPECT_EQ(text.text(), "text");
    hidden.presentation().close();

    // Facts come back as empty or neutral values and edits fail. Nothing here may touch the trees
    // that are gone.
    for (Shape* shape : shapes) {
        EXPECT_TRUE(shape->isFree());
        EXPECT_EQ(shape->id(), -1);
        EXPECT_EQ(shape->name(), "");
        EXPECT_EQ(shape->type(), ShapeType::Unreadable);
        EXPECT_EQ(shape->frame(), QRectF());
        EXPECT_EQ(shape->tags().count(), 0);
        EXPECT_EQ(shape->setName("x"), E_FAIL);
        EXPECT_EQ(shape->setFrame(QRectF(1, 1, 1, 1)), E_FAIL);
        EXPECT_EQ(shape->tags().add("a", "b"), E_FAIL);
        EXPECT_EQ(shape->textFrame().textRange().text(), "");
        // Without a check on the result: it is enough that these calls return.
        shape->fill();
        shape->line();
    }
    EXPECT_EQ(text.text(), "");
    EXPECT_EQ(slide.id(), -1);
    EXPECT_EQ(slide.index(), 0);
    EXPECT_EQ(slide.shapes().count(), 0);
    EXPECT_EQ(slide.layout(), nullptr);
    EXPECT_EQ(slide.remove(), E_FAIL);
    slide.colorScheme();
    EXPECT_EQ(hidden.slides().count(), 0);
    // Adding answers with an empty range or with null instead of an error code, as these calls
    // return objects.
    EXPECT_EQ(hidden.slides().add(1, LayoutBlank).count(), 0);
    EXPECT_EQ(hidden.designs().add("x"), nullptr);
    EXPECT_EQ(hidden.presentation().pageSetup().setSize(720, 540), E_FAIL);
    QByteArray bytes;
    EXPECT_EQ(hidden.presentation().saveToBytes(bytes), E_FAIL);
}

TEST(Notes, areMadeWhenWritten)
{
    Deck hidden = deck().slide();
    // Reading gives an empty text as long as the slide has no notes.
    EXPECT_EQ(hidden.on(1).notesText(), "");
    ASSERT_EQ(hidden.on(1).setNotesText("Say this"), S_OK);
    EXPECT_EQ(hidden.reopened().on(1).notesText(), "Say this");
}

TEST(HeadersAndFooters, comeFromTheLayout)
{
    Deck hidden = deck().slide();
    _Slide& slide = hidden.on(1);
    EXPECT_EQ(slide.headersFooters(), 0);
    ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
    // A second time on purpose: what is there already must not be added twice, so the count stays
    // at three.
    ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
    EXPECT_EQ(slide.GetHeadersFooters().count(), 3);
    EXPECT_EQ(slide.headersFooters(), -1);
}

TEST(CustomProperties, keepTheirTypes)
{
    Deck hidden = deck();
    CustomProperties& properties = hidden.presentation().customProperties();
    properties.set("whole", 7);
    properties.set("yes", true);
    // The sign has to be escaped in the file and come back as it was.
    properties.set("text", QString("a < b"));
    properties.set("half", 0.5);
    // A second value under the same name replaces the first one and moves to the end. That gives
    // four properties, with the number last in the order of types below.
    properties.set("whole", 8);
    Deck again = hidden.reopened();
    CustomProperties& read = again.presentation().customProperties();
    ASSERT_EQ(read.count(), 4);
    EXPECT_EQ(read.value("whole"), QVariant(8));
    EXPECT_EQ(read.value("text"), QVariant("a < b"));
    const QVector<int> types{read.type(1), read.type(2), read.type(3), read.type(4)};
    EXPECT_EQ(types, (QVector<int>{CustomProperties::YesNo, CustomProperties::Text, CustomProperties::Float,
                                   CustomProperties::Number}));
}

// --- files ---

TEST(Files, untouchedPartsAreWrittenAsTheyWere)
{
    Deck built = deck().slide().shape("A").text("Text").slide().picture(plainImage(Qt::blue));
    const QByteArray file = built.saved();
    Deck opened = deckFrom(file);
    // Compares the contents of the parts, so a save without edits must give back the same bytes
    // for each of them.
    EXPECT_EQ(partsOf(opened.saved()), partsOf(file));

    opened.shape(1, 1).setName("B");
    QMap<QString, QByteArray> parts = partsOf(opened.saved());
    QStringList changed;
    const QMap<QString, QByteArray> before = partsOf(file);
    // Collects the parts of the old file that differ now. Renaming one shape may touch nothing but
    // the part of its slide; on failure the names are printed.
    for (auto part = before.begin(); part != before.end(); ++part)
        if (parts.value(part.key()) != part.value())
            changed << part.key();
    EXPECT_EQ(changed.size(), 1) << changed.join(' ').toStdString();
}

TEST(Files, repeatedShapeIdsEnterTheFileWithTheNextEdit)
{
    Deck built = deck().slide().shape("A").shape("B");
    const int id = built.shape(1, 1).id();
    // Gives B the id of A, which the model itself wouldn't do.
    built.presentation().journal().setAttribute(built.shape(1, 2).node().first_child().child("p:cNvPr"), "id",
                                                static_cast<long long>(id));
    const QByteArray file = built.saved();

    Deck opened = deckFrom(file);
    EXPECT_EQ(opened.shape(1, 1).id(), id);
    // The first shape keeps the id and the second gets a new one, for now in memory only. The file
    // saved below is therefore unchanged.
    const int fresh = opened.shape(1, 2).id();
    EXPECT_NE(fresh, id);
    EXPECT_EQ(partsOf(opened.saved()), partsOf(file));

    // An edit to the other shape is enough to carry the waiting id into the file.
    opened.shape(1, 1).setName("edited");
    EXPECT_EQ(opened.reopened().shape(1, 2).id(), fresh);

    // A shape that goes has no id to write any more.
    Deck shortened = deckFrom(file);
    // The shape leaves while its new id still waits to be written.
    EXPECT_EQ(shortened.shape(1, 2).remove(), S_OK);
    EXPECT_EQ(shortened.on(1).shapes().count(), 1);

    // Neither have those of a slide that goes, although the undo before has brought the repeated ids back.
    Deck undone = deckFrom(file);
    _Slide& slide = undone.on(1);
    undone.slide();
    // Asking for the id makes the slide's shapes known, so that there is a new id waiting.
    EXPECT_NE(slide.shapes().item(2)->id(), id);
    undone.tool().begin();
    slide.shapes().item(1)->setName("edited");
    undone.tool().commit("Rename");
    ASSERT_EQ(undone.tool().undo(), S_OK);
    // Setting the same name is no edit. The waiting ids alone must not make one either, or the
    // step to redo would be lost.
    slide.shapes().item(1)->setName("A"); // as it is called already
    EXPECT_EQ(undone.tool().redoCount(), 1);
    EXPECT_EQ(slide.remove(), S_OK);
    EXPECT_EQ(undone.slides().count(), 1);
}

TEST(Files, tagsOfThePresentationAreKeptAndUndone)
{
    const Deck user = deck().slide();
    user.tool().begin();
    EXPECT_EQ(user.presentation().tags().add("state", "beautified"), S_OK);
    user.tool().commit("Tag");
    // The reopened deck shows that the tag is in the file; after the undo it must be gone from
    // there as well.
    EXPECT_EQ(user.reopened().presentation().tags().value("state"), "beautified");
    user.tool().undo();
    EXPECT_EQ(user.reopened().presentation().tags().count(), 0);
    user.presentation().close();
    EXPECT_EQ(user.presentation().tags().add("state", "closed"), E_FAIL);
}

TEST(Files, tagsTravelWithShapeAndSlide)
{
    // Reopened before copying, so the tags are read from a file and not from objects still in
    // memory.
    Deck source = deck().slide().tagged("page", "1").shape("A").tagged("kind", "a").reopened();
    Deck target = deck();
    ASSERT_EQ(source.slides().range(1).copyTo(target.presentation(), 0, nullptr), S_OK);
    target = target.reopened();
    EXPECT_EQ(target.shape(1, 1).tags().value("kind"), "a");
    EXPECT_EQ(target.on(1).tags().value("page"), "1");
}

TEST(Files, aCopyWithAPasswordLoadsAsDesign)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("locked.pptx");
    Deck source = deck().slide();
    source.designs().item(1)->setName("locked");
    ASSERT_EQ(source.presentation().saveCopyAs(path, "secret"), S_OK);
    // A copy leaves the presentation as it was: this hidden one still has neither name nor path.
    EXPECT_EQ(source.presentation().fullName(), "");

    Deck target = deck().slide();
    Design* loaded = nullptr;
    // With the wrong password the call fails and the result stays null.
    EXPECT_EQ(target.designs().load(path, "wrong", 1, &loaded), E_FAIL);
    EXPECT_EQ(loaded, nullptr);
    ASSERT_EQ(target.designs().load(path, "secret", 1, &loaded), S_OK);
    // Position 1 puts the loaded design before the target's own.
    EXPECT_EQ(loaded, target.designs().item(1));
    EXPECT_EQ(loaded->name(), "locked");
}

TEST(Files, savingFollowsThePath)
{
    QTemporaryDir folder;
    Deck shown = shownDeck();
    _Presentation& presentation = shown.presentation();
    EXPECT_EQ(presentation.path(), "");
    // Shown presentations get a name at once, but there is no folder or file to save to yet.
    EXPECT_FALSE(presentation.fullName().isEmpty());
    EXPECT_EQ(presentation.save(), E_FAIL);
    shown.slide().shape("A");
    const QString path = folder.filePath("deck.pptx");
    // The unsupported format is refused before the file is made.
    EXPECT_EQ(presentation.saveAs(path, 1), E_NOTIMPL);
    EXPECT_FALSE(QFile::exists(path));

    ASSERT_EQ(presentation.saveAs(path), S_OK);
    EXPECT_EQ(presentation.fullName(), path);
    EXPECT_EQ(presentation.name(), "deck.pptx");
    EXPECT_EQ(presentation.saved(), -1);
    // The first slide of a shown presentation has been painted into the file.
    EXPECT_FALSE(package::readThumbnail(path).isEmpty());
    // One edit after the save is enough to count as changed.
    shown.lastShape().setName("B");
    EXPECT_EQ(presentation.saved(), 0);
    EXPECT_EQ(presentation.save(), S_OK);

    const OpenFreePresentationFileHelper again(path);
    ASSERT_TRUE(again.GetPresentation());
    // Slide 2, because shownDeck() begins with a slide of its own. The new name shows that save()
    // wrote to the path given to saveAs().
    EXPECT_EQ(again.GetPresentation()->slides().item(2)->shapes().item(1)->name(), "B");
    // The helper's presentation is hidden, so the collection doesn't know it.
    EXPECT_EQ(DocumentCollection::instance().findPresentationById(again.GetPresentation()->id()), nullptr);
}
