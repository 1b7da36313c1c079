/*
 * Checks roomInForm and isPanel on small pieces of shape markup, parsed anew for each case. The
 * expected rectangles follow from the box of 200 by 80 and the usual adjustments, as the markup
 * sets no guides.
 */
#include "service/composing/tidying/forms.h"

#include <gtest/gtest.h>

TEST(Forms, haveLessRoomForWordsThanTheirBox)
{
    // The words matter to the drawn triangle alone. Their middle is at (200, 140), and 1.3 times
    // their height spans 127 to 153. The triangle's upper edge passes 127 at x = 235, hence a room
    // 135 wide from 100.
    const QRectF box(100, 100, 200, 80), words(160, 130, 80, 20);
    const struct {
        const char* what;
        const char* form;
        QRectF room;
    } cases[] = {
        {"a box", "<a:prstGeom prst='rect'/>", box},
        {"an arrow with a notch", "<a:prstGeom prst='chevron'/>", {140, 100, 120, 80}},
        {"a rhomb", "<a:prstGeom prst='diamond'/>", {150, 120, 100, 40}},
        {"a drawn triangle",
         "<a:custGeom><a:pathLst><a:path w='2' h='2'><a:moveTo><a:pt x='0' y='0'/></a:moveTo><a:lnTo><a:pt x='2' "
         "y='1'/></a:lnTo><a:lnTo><a:pt x='0' y='2'/></a:lnTo><a:close/></a:path></a:pathLst></a:custGeom>",
         {100, 100, 135, 80}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        pugi::xml_document markup;
        markup.load_string(("<p:sp><p:spPr>" + std::string(one.form) + "</p:spPr></p:sp>").c_str());
        SlideShape shape;
        shape.node = markup.first_child();
        SlideLine line;
        // Without words on the shape, roomInForm would skip the drawn outline and return the box.
        line.text = "May";
        shape.lines += line;
        const QRectF room = roomInForm(shape, box, words);
        // The sides are found in steps of 2.5 (100 / 40), so they may be off by about that much.
        EXPECT_NEAR(room.left(), one.room.left(), 3);
        EXPECT_NEAR(room.right(), one.room.right(), 3);
        EXPECT_NEAR(room.height(), one.room.height(), 1);
    }
}

TEST(Forms, arePanelsWhereNothingHasAPlaceOfItsOwn)
{
    // The shorter side of both drawn paths is 60, so points may lie up to 9 from an edge. The cut
    // corner of the card does; the island's point at (40, 20) doesn't.
    const struct {
        const char* what;
        const char* form;
        bool isPanel;
    } cases[] = {
        {"a card", "<a:prstGeom prst='roundRect'/>", true},
        {"a circle", "<a:prstGeom prst='ellipse'/>", false},
        {"a drawn card",
         "<a:custGeom><a:pathLst><a:path w='90' h='60'><a:pt x='0' y='4'/><a:pt x='4' y='0'/><a:pt x='90' y='0'/>"
         "<a:pt x='90' y='60'/><a:pt x='0' y='60'/></a:path></a:pathLst></a:custGeom>",
         true},
        {"an island",
         "<a:custGeom><a:pathLst><a:path w='90' h='60'><a:pt x='0' y='4'/><a:pt x='40' y='20'/><a:pt x='90' y='0'/>"
         "<a:pt x='70' y='60'/></a:path></a:pathLst></a:custGeom>",
         false},
    };
    for (const auto& one : cases) {
        pugi::xml_document markup;
        markup.load_string(("<p:sp><p:spPr>" + std::string(one.form) + "</p:spPr></p:sp>").c_str());
        SlideShape shape;
        shape.node = markup.first_child();
        EXPECT_EQ(isPanel(shape), one.isPanel) << one.what;
    }
}
