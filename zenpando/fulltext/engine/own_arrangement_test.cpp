/*
 * Runs the skin pass over small decks built in code and checks what a slide arranged in its own
 * way keeps and what it takes from the look. A deck is made, saved and opened again, so the pass
 * works on a loaded document and not on the one being built. The pass has to answer with a text
 * ending in "ok" before anything is compared. Where a slide should follow the look, an ordinary
 * slide of the same deck is often the measure.
 */
#include "zenpando/fulltext/engine/engine_test.h"

#include "zenpando/document/designs/theme_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"

#include <QPainter>

#include <algorithm>

using OwnArrangement = WithEngine;

// The slide's own photo has to stay while its title gives up the typed face for the theme's
// heading face.
TEST_F(OwnArrangement, wordsOnAPhotoTakeTheFacesOfTheLook)
{
    QImage photo(96, 54, QImage::Format_RGB32);
    // Squares of 6 pixels in diagonal stripes, two dark and one teal: x = 0, y = 0 gives 0 and
    // teal, x = 6, y = 0 gives 1 and dark. The picture is thus neither flat nor evenly dark.
    for (int y = 0; y < photo.height(); ++y)
        for (int x = 0; x < photo.width(); ++x)
            photo.setPixel(x, y, (x / 6 + y / 6) % 3 ? qRgb(10, 14, 30) : qRgb(30, 120, 160));
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    // A slide that follows its master shows the master's background, so this comes before the fill
    // of its own.
    made.on(2).setFollowMasterBackground(false);
    made.on(2).background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(photo)));
    TextRange title = made.on(2).shapes().item(1)->textFrame().textRange();
    title.setText("Harbour at night");
    // A face set by name doesn't refer to the theme, so the reference found at the end has to come
    // from the pass.
    title.font().setName("Times New Roman");
    title.font().setColor(drawing::Color::fromRgb(0xFFFFFFFF));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, skinPass(20260004)).endsWith("ok"));

    EXPECT_EQ(one.on(2).background().item(1)->fill().kind(), drawing::FillType::Picture);
    EXPECT_EQ(one.on(2).shapes().item(1)->textFrame().textRange().font().themeReference(Font::Latin), Font::MajorFont);
}

TEST_F(OwnArrangement, aSlideWhoseWordsStandOnItsLayoutTakesTheColoursOfTheLook)
{
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutBlank).slide(LayoutTitleOnly);
    made.on(1).shapes().item(1)->textFrame().textRange().setText("Harvest");
    made.on(3).shapes().item(1)->textFrame().textRange().setText("Prices");
    // The slide gets a copy of the layout for itself, so that the text box added next stands on no
    // layout that others may use.
    made.on(2).setLayoutOnly(*made.on(2).layout()->copyTo(*made.on(2).master(), -1));
    made.on(2).layout()->shapes().addTextBox(60, 180, 600, 40)->textFrame().textRange().setText("Free to share");
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, skinPass(20260004)).endsWith("ok"));

    // Slide 3 has nothing of its own on its layout and shows which colour the look gives.
    EXPECT_EQ(BEAUTIFYDOCUMENT::themeColorsOfModel(&one.on(2))[4], BEAUTIFYDOCUMENT::themeColorsOfModel(&one.on(3))[4]);
    // The box was added last, so it is looked for at the end of the layout's shapes.
    EXPECT_EQ(one.on(2).layout()->shapes().range().shapes().back()->textFrame().textRange().text(), "Free to share");
}

TEST_F(OwnArrangement, aPageOfBlackArtIsntLeftOverFromTheOldLook)
{
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    made.on(2).setLayoutOnly(*made.on(2).layout()->copyTo(*made.on(2).master(), -1));
    // Three black blocks, 300 wide with gaps of 30, reach from 0 to 960 across and from 270 to 540
    // down.
    for (const float left : {0.F, 330.F, 660.F})
        made.on(2)
            .layout()
            ->shapes()
            .addShape("rect", left, 270, 300, 270)
            ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF000000)));
    made.on(2).shapes().item(1)->textFrame().textRange().setText("Come and see");
    made.on(2).shapes().addTextBox(60, 180, 600, 40)->textFrame().textRange().setText("On Thursday in the yard");
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, skinPass(20260004)).endsWith("ok"));

    // Both are compared by design, so slide 2 fails here if it stays on the old one while slide 3
    // moves on.
    EXPECT_EQ(one.on(2).design(), one.on(3).design());
}

TEST_F(OwnArrangement, anEndLeavesThePictureBehindAllSlidesWithTheOthers)
{
    QImage evening(96, 54, QImage::Format_RGB32);
    // Only green and blue grow, by one for each row: from 60 and 80 at the top to 113 and 133 at
    // the bottom.
    for (int y = 0; y < evening.height(); ++y)
        for (int x = 0; x < evening.width(); ++x)
            evening.setPixel(x, y, qRgb(10, 60 + y, 80 + y));
    QImage code(300, 300, QImage::Format_RGB32);
    // Cells of 20 pixels, 15 by 15, black where both remainders agree. Column 1, row 2 gives 7 % 5
    // = 2 and 6 % 4 = 2, so it is black; column 1, row 0 gives 2 and 0, so it is white.
    for (int y = 0; y < code.height(); ++y)
        for (int x = 0; x < code.width(); ++x)
            code.setPixel(x, y, x / 20 * 7 % 5 == y / 20 * 3 % 4 ? 0xFF000000 : 0xFFFFFFFF);
    Deck made = deck();
    for (const char* title : {"From our field", "Who we are", "What we sell", "Thank you!"}) {
        made.slide(LayoutTitleOnly);
        made.slides().all().back()->shapes().item(1)->textFrame().textRange().setText(title);
    }
    // The picture is put on the master, not on the slides, so the last slide has no background of
    // its own to keep.
    made.on(1).master()->background().item(1)->setFill(
        drawing::Fill::picture(drawing::PictureAtom::fromImage(evening)));
    made.on(4).shapes().item(1)->setFrame({60, 300, 700, 60});
    made.textBox("ruth@field.example\nTel. 600 555 014").at(60, 40, 300, 40);
    made.textBox("The shop is open on Fridays.").at(60, 370, 500, 30);
    made.picture(code).at(730, 40, 150, 150);
    made.textBox("Price list").at(750, 200, 150, 30);
    const Deck talk = open(made.saved());

    ASSERT_TRUE(pass(talk, skinPass(20260004)).endsWith("ok"));

    EXPECT_EQ(talk.on(4).design(), talk.on(3).design());
    const ShapeRange shapes = talk.on(4).shapes().range();
    // The box with the address was placed at 40 from the top; 5 either way is allowed for.
    EXPECT_TRUE(std::ranges::any_of(shapes, [](Shape* shape) {
        return shape->textFrame().textRange().text().startsWith("ruth") && std::abs(shape->top() - 40) < 5;
    })) << "arranged as it was";
}

TEST_F(OwnArrangement, aDrawingKeepsItsColoursWithTheDiscBehindIt)
{
    // The ground stays transparent, so that the disc shows between the wheels.
    QImage wheels(600, 360, QImage::Format_ARGB32);
    wheels.fill(Qt::transparent);
    QPainter painter(&wheels);
    painter.setPen(QPen(Qt::black, 16));
    painter.drawEllipse(30, 130, 200, 200);
    painter.drawEllipse(370, 130, 200, 200);
    painter.fillRect(130, 100, 340, 30, QColor(0xD8461B));
    painter.end();
    Deck made = deck().slide(LayoutTitle);
    const auto write = [&](int place, const QRectF& frame, const char* text) {
        made.shape(1, place).setFrame(frame);
        made.shape(1, place).textFrame().textRange().setText(text);
    };
    write(1, {58, 65, 400, 136}, "Fix it yourself");
    write(2, {58, 216, 425, 115}, "An evening course");
    // The disc covers 497 to 907 across and 54 to 464 down. The drawing, from 475 to 929 and 151
    // to 423, sticks out on both sides but lies within its height.
    made.on(1)
        .shapes()
        .addShape("ellipse", 497, 54, 410, 410)
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFF7F1E3)));
    made.picture(wheels).at(475, 151, 454, 272);
    // The digest is taken before the pass; finding it again means that the picture's data wasn't
    // replaced by a recoloured one.
    const QByteArray own = made.lastShape().drawing().picture().blip().blipAtom()->digest();
    const Deck cover = open(made.saved());

    ASSERT_TRUE(pass(cover, skinPass(20260006)).endsWith("ok"));

    const ShapeRange shapes = cover.on(1).shapes().range();
    EXPECT_TRUE(std::ranges::any_of(shapes, [&](Shape* shape) {
        // Shapes without a picture give a null atom and are passed over.
        const drawing::PictureAtomPtr shown = shape->drawing().picture().blip().blipAtom();
        return shown && shown->digest() == own;
    }));
}

TEST_F(OwnArrangement, sectionsTakeTheLookWithOneNumberEach)
{
    Deck made = deck().slide(LayoutTitle);
    made.on(1).shapes().item(1)->textFrame().textRange().setText("The orchard");
    const QStringList sections{"Who does what", "What we have", "What is new", "What it costs"};
    const auto write = [&](const QString& text, const QRectF& frame, float size) {
        made.textBox(text).at(frame.x(), frame.y(), frame.width(), frame.height());
        made.lastShape().textFrame().textRange().font().setSize(size);
    };
    // Slide 1 is the title, so section i stands on slide 2 * i + 2 and its content on 2 * i + 3:
    // slides 2 and 3 for the first, 8 and 9 for the last.
    for (int i = 0; i < sections.size(); ++i) {
        made.slide(LayoutBlank);
        write(sections[i], {272, 233, 536, 87}, 66);
        write(QString("0%1").arg(i + 1), {74, 250, 96, 51}, 36);
        made.slide(LayoutTitleOnly);
        made.on(2 * i + 3).shapes().item(1)->textFrame().textRange().setText("More about it");
    }
    const Deck talk = open(made.saved());

    ASSERT_TRUE(pass(talk, skinPass(20260006)).endsWith("ok"));

    for (int i = 0; i < sections.size(); ++i) {
        const ShapeRange shapes = talk.on(2 * i + 2).shapes().range();
        QStringList numbers;
        // "01" reads as 1 and counts, while a title reads as 0 and doesn't. A number of the look
        // beside the typed one would make two.
        for (Shape* shape : shapes)
            if (const QString text = shape->textFrame().textRange().text(); text.toInt() > 0)
                numbers << text;
        EXPECT_EQ(numbers.size(), 1) << qPrintable(numbers.join(" "));
        // Title and number make two shapes, so a third has to come from the look.
        EXPECT_GT(shapes.count(), 2) << "its art";
    }
}
