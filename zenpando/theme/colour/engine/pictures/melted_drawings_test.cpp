/*
 * Draws small pictures in code, puts them on a slide, changes the slide's background and compares
 * single pixels of the painted page. deckWith places the picture at (100, 50) in its own size, so
 * pixel (x, y) of the drawing is found at (x + 100, y + 50) on the page. paintedOn changes the
 * background within changeLook, which is what sets the pictures to work, and then paints the
 * slide.
 */
#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

using namespace theme_color;

namespace
{

constexpr QRgb slate = 0xFF3A3A3C, navy = 0xFF0F1830, white = 0xFFFFFFFF;

QImage planOnSlate()
{
    QImage plan(600, 400, QImage::Format_RGB32);
    plan.fill(slate);
    QPainter painter(&plan);
    // Its two ends take 8 of the 1996 pixels of the rim, so the slate still makes up more than the
    // nine tenths that clearMeltedGround asks for.
    painter.fillRect(0, 360, 600, 4, QColor(0xE8E6E1)); // runs out of it
    painter.fillRect(100, 100, 400, 10, QColor(0xE8E6E1));
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(120 + 20 * letter, 200, 3 + letter % 3 * 3, 14, QColor(0xE8E6E1));
    return plan;
}

// A house with a white door and dark outlines, and maybe a dark rail beside it.
QImage houseOnWhite(bool hasRail)
{
    QImage house(600, 400, QImage::Format_RGB32);
    house.fill(white);
    QPainter painter(&house);
    painter.fillRect(150, 100, 300, 220, QColor(0x55423A));
    painter.fillRect(155, 105, 290, 210, QColor(0xE0A070));
    painter.fillRect(280, 200, 60, 100, Qt::white);
    if (hasRail)
        painter.fillRect(480, 100, 5, 220, QColor(0x55423A));
    return house;
}

Deck deckWith(const QImage& drawing, QRgb ground)
{
    Deck made = ::deck().slide().picture(drawing).at(100, 50, 600, 400);
    made.on(1).setFollowMasterBackground(false);
    made.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
    return made;
}

// The deck itself is changed, const or not, so a second call starts from the look the first one
// left.
QImage paintedOn(QRgb ground, const Deck& deck)
{
    _Slide& slide = deck.on(1);
    const auto change = [&] { return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground))), S_OK; };
    EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
    return drawing::paintSlide(slide, slide.size().toSize());
}

} // namespace

TEST(MeltedDrawings, takeTheGroundOfTheirPageAlong)
{
    const Deck deck = deckWith(planOnSlate(), slate);
    const auto shown = [&] { return deck.shape(1, 1).drawing().picture().blip().blipAtom(); };
    const drawing::PictureAtomPtr original = shown();

    // Navy is dark like slate, white is the other way round, and slate at the end leads back to
    // the start.
    for (const QRgb color : {navy, white, slate}) {
        const QImage page = paintedOn(color, deck);
        EXPECT_EQ(page.pixel(110, 60), color);
        EXPECT_GT(drawing::contrast(page.pixel(300, 155), color), 8) << "a wall";
    }
    // Back on slate the drawing has to hold the picture atom it began with, not one made from
    // turned inks.
    EXPECT_EQ(shown(), original);
}

TEST(MeltedDrawings, inColoursLoseTheWhiteAroundThemAndStandOnACardWhereTheyWouldSink)
{
    for (const bool hasRail : {false, true}) {
        const QImage page = paintedOn(navy, deckWith(houseOnWhite(hasRail), white));
        EXPECT_EQ(page.pixel(120, 70), navy);
        // This is pixel (477, 200) of the drawing, three to the left of the rail. With a rail the
        // dark parts keep white close to them, while the corner tested above is clear either way.
        EXPECT_EQ(page.pixel(577, 250), hasRail ? white : navy) << "beside the rail";
        EXPECT_EQ(page.pixel(582, 250), hasRail ? 0xFF55423A : navy);
        // The door is enclosed by the wall, so its white doesn't hang together with the rim and
        // has to stay.
        EXPECT_EQ(page.pixel(410, 300), white) << "the door";
        EXPECT_EQ(page.pixel(300, 200), 0xFFE0A070);
    }
}

TEST(MeltedDrawings, needNoPaperWhereOthersShowThroughTheirClearedWhite)
{
    const Deck deck = deckWith(houseOnWhite(true), white);
    drawing::Fill house = deck.shape(1, 1).drawing().picture();
    drawing::BlipEffect cleared{drawing::BlipEffect::Kind::ColorChange};
    cleared.from = rgb(white);
    cleared.to = rgb(white, 1);
    // White becomes fully clear through an effect, while the pixels of the picture stay white. The
    // changed fill is a local one and has to be set again.
    house.mutableBlip().setEffects({cleared});
    deck.shape(1, 1).drawing().setPicture(house);
    Shape* table = deck.on(1).shapes().addShape("rect", 60, 80, 100, 300);
    table->setFill(drawing::Fill::solid(rgb(0xFFFFE0B0)));
    // Behind the picture it can be seen just through the cleared white, which is what the check at
    // (130, 200) looks for.
    table->zOrder(Shape::ToBack);

    const QImage page = paintedOn(navy, deck);

    EXPECT_EQ(page.pixel(565, 250), navy) << "between the house and its rail";
    EXPECT_EQ(page.pixel(130, 200), 0xFFFFE0B0);
    EXPECT_EQ(page.pixel(300, 200), 0xFFE0A070);
}

TEST(MeltedDrawings, aMapLosesTheWhiteAroundItWithAllItsNames)
{
    QImage map(600, 400, QImage::Format_RGB32);
    map.fill(white);
    QPainter painter(&map);
    painter.setPen(QPen(QColor(0x9A9A9A), 4));
    painter.setBrush(QColor(0xF0EDE4));
    painter.drawPolygon(QPolygon({{60, 80}, {300, 20}, {540, 100}, {480, 380}, {120, 320}}));
    // The names are black pieces within the pale land, so they belong to what the grey outline
    // encloses.
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(180 + 20 * letter, 180, 3 + letter % 3 * 3, 14, Qt::black);
    painter.end();

    const QImage page = paintedOn(navy, deckWith(map, white));

    EXPECT_EQ(page.pixel(120, 70), navy);
    // Pixel (300, 150) of the map lies on the land above the names.
    EXPECT_EQ(page.pixel(400, 200), 0xFFF0EDE4);
}

TEST(MeltedDrawings, inBlackInkOnIvoryTurnLight)
{
    constexpr QRgb ivory = 0xFFF4F1EA;
    // Without an area the 6208 black pixels are nearly all the ink there is. The brown one adds
    // 24000 more, far beyond the 15 percent of other inks that isInBlackLines lets pass. Such
    // notes keep their ivory and their black.
    for (const QColor& area : {QColor(), QColor(0xA87850), QColor(Qt::white)}) {
        QImage notes(600, 400, QImage::Format_RGB32);
        notes.fill(ivory);
        QPainter painter(&notes);
        for (int line = 0; line < 5; ++line)
            painter.fillRect(40, 100 + 12 * line, 520, 2, Qt::black);
        for (int note = 0; note < 12; ++note)
            painter.fillRect(60 + 40 * note, 110 + note % 3 * 12, 12, 9, Qt::black);
        if (area.isValid())
            painter.fillRect(100, 200, 400, 60, area);
        painter.end();
        const QImage page = paintedOn(navy, deckWith(notes, white));
        EXPECT_EQ(page.pixel(120, 70), area.isValid() ? ivory : navy);
        // Pixel (66, 115) lies in the first note. It has to be readable in each case, light on
        // navy or black on ivory.
        EXPECT_GT(drawing::contrast(page.pixel(166, 165), page.pixel(120, 70)), 8) << "a note";
    }
}
