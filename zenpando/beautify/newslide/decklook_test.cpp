// New slides look as if they had always been in their deck.
#include "zenpando/beautify/newslide/neighbourlook.h"
#include "zenpando/beautify/newslide/newslide_test.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/design.h"
#include "host/document/ownprompt.h"
#include "host/document/placeholder.h"
#include "host/text/textframe.h"

#include <QPainter>

// The deck's second background becomes a dark red, far from a white page, which is the case where
// keepCardsQuiet() has to act. The walk goes through the whole shape tree, so a card inside a
// group would be found as well.
TEST_F(NewSlides, haveQuietCardsWhereTheDecksSecondBackgroundIsStrong)
{
    _Slide* first = slides().item(1);
    QStringList colors = BEAUTIFYDOCUMENT::themeColorNames(first->master());
    // Written in lower case, because QColor::name() gives its digits so and the check below
    // compares texts.
    colors[3] = "#a60033";
    ASSERT_EQ(BEAUTIFYDOCUMENT::setThemeSchemeColors(first->master(), QJsonArray::fromStringList(colors)), S_OK);
    first->select();
    ASSERT_TRUE(addTextSlide());
    // The new slide comes in behind the selected one, so after slide 1 it is slide 2.
    _Slide* added = slides().item(2);
    const drawing::SchemeColorInterpreter theme = added->themeAgent().interpreter();
    BEAUTIFYDOCUMENT::visitSlideShapeTree(*added, [&](Shape& shape) {
        EXPECT_FALSE(shape.fill() && shape.fill().color().toQColor(&theme).name() == colors[3])
            << shape.name().toStdString();
        return true;
    });
}

// The master is dark and the layout of the contents lays a light ground over it. A new layout on
// that master would show the dark one unless takeGround() gave it the fill of the contents.
TEST_F(NewSlides, standOnTheGroundOfTheDecksContents)
{
    const Deck own = open(deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly).saved());
    const auto ground = [](SlideBase& page) { return page.background().item(1)->fill().color(); };
    const drawing::Color dark = drawing::Color::fromRgb(0xFF001040);
    const drawing::Color light = drawing::Color::fromRgb(0xFFFAFAFA);
    CustomLayout& contents = *own.on(1).layout();
    contents.master()->background().item(1)->setFill(drawing::Fill::solid(dark));
    contents.setFollowMasterBackground(false);
    contents.background().item(1)->setFill(drawing::Fill::solid(light));
    own.on(1).select();
    ASSERT_TRUE(addTextSlide());
    ASSERT_EQ(own.slides().count(), 3);
    // Only layouts on the master of the contents get their ground, so this must hold for the next
    // check to mean anything.
    EXPECT_EQ(own.on(2).master(), contents.master());
    EXPECT_EQ(ground(own.on(2)), light);
}

TEST_F(NewSlides, standOnTheSheetOfPaperThatTheirPageShows)
{
    // On a page 960 wide the sheet runs from 78 to 882 and leaves the same margin on both sides.
    const QRectF sheet(78, 0, 804, 540); // a little narrower than most slides are filled
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    // Ground and paper are put on the layout that the slides share, so the new slide has to find
    // the sheet there and not among its neighbours' own shapes.
    CustomLayout& contents = *made.on(1).layout();
    contents.setFollowMasterBackground(false);
    contents.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF405060)));
    Shape& paper = *contents.shapes().addShape("rect", 0, 0, 1, 1);
    paper.setFrame(sheet);
    paper.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::white)));
    for (const int number : {1, 2}) {
        // Without their title, and with a table from 40 downwards, the neighbours do not show
        // where a title would stand.
        made.shape(number, 1).remove();
        made.on(number).shapes().addTable(3, 3, 120, 40, 700, 400); // where others have their title
    }
    const Deck own = open(made.saved());
    own.on(1).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    // The range is kept in a variable, because the iterator found in it is used until the end of
    // the test.
    const ShapeRange shapes = own.on(2).shapes().range();
    const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
    ASSERT_NE(title, shapes.end());
    // The area is as high as the whole sheet and starts below the title, so it reaches past the
    // foot of the page. What the check binds are the two sides and the upper edge.
    const QRectF below(sheet.left(), (*title)->frame().bottom(), sheet.width(), sheet.height());
    for (const Shape* shape : shapes)
        EXPECT_TRUE(shape->isPlaceholder() || below.contains(shape->frame())) << shape->name().toStdString();
}

// Here ground and band belong to the slides themselves and not to their layout, so the new slide
// can only get them by copying from a neighbour.
TEST_F(NewSlides, takeTheGroundAndTheBandThatTheirNeighboursCarryThemselves)
{
    Deck made = deck();
    for (int number = 1; number <= 2; ++number) {
        made.slide(LayoutTitleOnly).shape("band").at(0, 0, 120, 540).fill(drawing::Color::fromRgb(0xFFA00020));
        made.on(number).setFollowMasterBackground(false);
        made.on(number).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF101020)));
    }
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide());
    _Slide& added = own.on(3);
    EXPECT_EQ(added.background().item(1)->fill(), own.on(2).background().item(1)->fill());
    ASSERT_TRUE(added.shapes().item("band"));
    const drawing::SchemeColorInterpreter theme = added.themeAgent().interpreter();
    for (Shape* shape : added.shapes().range())
        if (!ownPrompt(*shape).isEmpty()) {
            const QColor words = shape->textFrame().textRange().font().color().toQColor(&theme);
            // The colour is looked up where the text stands, which may be the band or the page.
            // Both are dark, #a00020 and #101020, so dark letters would fail on either.
            const std::optional<QColor> ground = SlideGrounds(added).behind(shape->frame());
            EXPECT_FALSE(BEAUTIFYDOCUMENT::isTextColorTooClose(words, *ground)) << words.name().toStdString();
        }
}

// The slides have plain text boxes for titles and hide what their master shows. The new slide must
// hide it too, or the master's bar from 180 to 360 would run behind its text.
TEST_F(NewSlides, lookLikeTheirNeighboursWhereNoLayoutHasAPlaceForATitle)
{
    Deck made = deck();
    for (int number = 1; number <= 2; ++number) {
        made.slide().shape("panel").at(0, 0, 120, 540).fill(drawing::Color::fromRgb(0xFFA00020));
        made.textBox("What we found").at(160, 20, 400, 40);
        made.on(number).setDisplayMasterShapes(false);
    }
    _Master& master = *made.on(1).master();
    master.shapes().addShape("rect", 0, 180, 960, 180); // of the deck's dividers
    // Counts down, because each removal changes the numbers of the layouts behind it. The layout
    // that the slides use has to stay.
    for (int number = master.layoutCount(); number > 0; --number)
        if (CustomLayout* layout = master.layout(number); layout != made.on(1).layout())
            layout->remove();
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide());
    _Slide& added = own.on(3);
    EXPECT_FALSE(added.displayMasterShapes());
    EXPECT_TRUE(added.shapes().item("panel"));
    // The panel of the neighbours takes the place of the template's art, so none of that may be
    // left.
    EXPECT_TRUE(std::ranges::none_of(added.shapes().range(), isArtOfTemplate));
}

// Most slides are dividers, or all have their title in the middle.
TEST_F(NewSlides, haveNoTitleOnTheirCards)
{
    // In the first round only slide 3 has contents and the other four are dividers with a title in
    // the middle. In the second all five have such a title and a text below it.
    for (const bool areDividers : {true, false}) {
        Deck made = deck();
        for (int number = 1; number <= 5; ++number) {
            const bool isDivider = areDividers && number != 3;
            made.slide(LayoutTitleOnly).shape(number, 1).textFrame().textRange().setText("What we found");
            // A title from 230 to 310 reaches past the middle of a page 540 high, right where the
            // cards of a new slide would lie. In the first round slide 3 alone keeps the title
            // place of its layout.
            if (isDivider || !areDividers)
                made.shape(number, 1).setFrame({60, 230, 700, 80});
            if (!isDivider)
                made.textBox("Sow the beans early, and reap them in July, as long as the days are dry")
                    .at(60, 400, 700, 60);
        }
        const Deck own = open(made.saved());
        own.on(2).select();
        ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
        const ShapeRange shapes = own.on(3).shapes().range();
        const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
        ASSERT_NE(title, shapes.end());
        for (const Shape* shape : shapes)
            EXPECT_TRUE(shape->isTitle() || !shape->frame().intersects((*title)->frame()))
                << areDividers << shape->name().toStdString();
        ends.clear();
    }
}

// Three slides with three layouts leave no layout in the majority, so the choice must fall on that
// of the selected slide rather than on that of slide 1.
TEST_F(NewSlides, haveTheLayoutOfTheSlideBeforeRatherThanTheCoversWhereEachHasItsOwn)
{
    Deck made = deck().slide(LayoutObject).slide(LayoutTwoObjects).slide(LayoutComparison);
    for (const int number : {1, 2, 3})
        made.shape(number, 1).textFrame().textRange().setText("What we found");
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    EXPECT_EQ(own.on(3).layout(), own.on(2).layout());
}

// The slide is added behind a divider, but its look has to come from the contents on either side
// of it.
TEST_F(NewSlides, haveTheMarkOfTheContentsBehindADivider)
{
    Deck made = deck();
    for (int number = 1; number <= 3; ++number) {
        const bool isDivider = number == 2;
        made.slide().textBox(isDivider ? "Part two" : "What we found").at(100, isDivider ? 240 : 20, 400, 40);
        // Disc and mark have the same place and colour, so the name alone tells from which kind of
        // slide the shape was taken.
        made.shape(isDivider ? "disc" : "mark").at(20, 20, 40, 40).fill(drawing::Color::fromRgb(0xFFA00020));
    }
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    EXPECT_TRUE(own.on(3).shapes().item("mark"));
}

// The mark reaches from 110 to 150 and the band only from 120 to 136. What is below the title must
// clear the lower of the two, so the check measures from the mark.
TEST_F(NewSlides, standBelowTheBandThatPartsTheirTitleFromTheRest)
{
    Deck made = deck();
    for (int number = 1; number <= 2; ++number) {
        made.slide(LayoutTitleOnly).shape("band").at(220, 120, 740, 16).fill(drawing::Color::fromRgb(0xFFA00020));
        made.shape("mark").at(100, 110, 80, 40).fill(drawing::Color::fromRgb(0xFFA00020));
        BEAUTIFYDOCUMENT::titlePlaceholderOf(made.on(number).shapes())->setFrame({40, 20, 880, 60});
    }
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    const Shape* mark = own.on(3).shapes().item("mark");
    ASSERT_TRUE(mark);
    for (const Shape* shape : own.on(3).shapes().range())
        EXPECT_TRUE(shape->isTitle() || shape->name() == "band" || shape == mark ||
                    shape->top() > mark->frame().bottom())
            << shape->name().toStdString();
}

// The table ends at 530 on a page 540 high, down where the slide number stands. A slide that
// simply filled the area of its neighbours' contents would cover the number.
TEST_F(NewSlides, standAboveTheirNumberBesideABand)
{
    Deck made = deck();
    for (int number = 1; number <= 2; ++number) {
        made.slide(LayoutTitleOnly).shape("band").at(0, 0, 200, 540).fill(drawing::Color::fromRgb(0xFFA00020));
        made.on(number).shapes().addTable(3, 3, 220, 140, 720, 390);
        made.on(number).setHeadersFooters(true);
    }
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    const ShapeRange shapes = own.on(3).shapes().range();
    const auto number = std::ranges::find_if(shapes, [](const Shape* shape) {
        return PlaceholderKind(shape->placeholderKind()) == PlaceholderKind::SlideNumber;
    });
    ASSERT_NE(number, shapes.end());
    // The band runs down the whole page and may meet the number, so it is left out of the check,
    // as are the placeholders.
    for (const Shape* shape : shapes)
        EXPECT_TRUE(shape->isPlaceholder() || !shape->frame().intersects((*number)->frame()) || shape->name() == "band")
            << shape->name().toStdString();
}

// The new slide is added behind a heading in one design and before contents in another, and it has
// to follow the contents.
TEST_F(NewSlides, lookLikeTheContentsBehindAHeadingInAnotherDesign)
{
    constexpr int band = 200;
    Deck made = deck().slide(LayoutSectionHeader).slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    made.on(1).setDesign(*made.presentation().designs().insertCopy(*made.on(1).master()));
    QImage ground = plainImage(Qt::white, 960, 540);
    // The painter is a temporary that ends with this statement, so the image is complete and free
    // again before it becomes a picture.
    QPainter(&ground).fillRect(0, 0, band, 540, Qt::darkRed);
    const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromImage(ground);
    for (const int number : {2, 3}) {
        made.on(number).setFollowMasterBackground(false);
        made.on(number).background().item(1)->setFill(drawing::Fill::picture(picture));
        made.on(number).shapes().addTable(3, 3, 240, 140, 680, 300);
    }
    const Deck own = open(made.saved());
    // If both designs had become one on saving, the comparison below would hold whatever the new
    // slide took.
    ASSERT_NE(own.on(1).design(), own.on(2).design());
    own.on(1).select();
    ASSERT_TRUE(addTextSlide());
    _Slide& added = own.on(2);
    EXPECT_EQ(added.design(), own.on(3).design());
    EXPECT_EQ(added.background().item(1)->fill(), own.on(3).background().item(1)->fill());
    for (const Shape* shape : added.shapes().range()) {
        // The look of the neighbours comes along but not their contents, so no table may appear.
        EXPECT_FALSE(shape->table());
        // The red part of the ground picture is 200 wide and no shape of its own, so its edge has
        // to be found in the picture.
        EXPECT_TRUE(shape->left() > band && shape->frame().right() < 960) << shape->name().toStdString();
    }
}

// The contents stand on the layout meant for titles, while the cover is a plain text on a blank
// one. Layout kinds alone would take each for the other.
TEST_F(NewSlides, lookLikeContentsOnTheLayoutOfTitlesRatherThanACoverOfPlainTexts)
{
    Deck made = deck();
    made.slide(LayoutBlank).textBox("The harvest of a year").at(100, 240, 700, 60);
    for (int number = 2; number <= 3; ++number)
        made.slide(LayoutTitle).textBox("What we found").at(100, 20, 400, 40);
    // Only the cover gets a copy of the design, so that the design of the new slide shows which of
    // them it followed.
    made.on(1).setDesign(*made.presentation().designs().insertCopy(*made.on(1).master()));
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide());
    EXPECT_EQ(own.on(3).design(), own.on(2).design());
}

TEST_F(NewSlides, haveTheirTitleBesideTheBarOfTheirNeighboursAndNothingBehindTheirWords)
{
    Deck made = deck();
    for (int number = 1; number <= 2; ++number) {
        made.slide(LayoutTitleOnly).shape("bar").fill(drawing::Color::fromRgb(0xFF003090));
        const QRectF title = made.shape(number, 1).frame();
        // The bar lies inside the title's own place, from 20 to 40 points behind its left edge. A
        // title left where the layout has it would run across the bar.
        made.lastShape().setFrame({title.left() + 20, title.top(), 20, title.height()});
        made.shape("disc").at(300, 260, 120, 120).fill(drawing::Color::fromRgb(0xFF003090));
    }
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    const Shapes& shapes = own.on(3).shapes();
    ASSERT_TRUE(shapes.item("bar"));
    // The disc is on each neighbour just as the bar is, but it lies in the middle of the page,
    // where it would stand behind the new slide's words.
    EXPECT_FALSE(shapes.item("disc"));
    for (const Shape* shape : shapes.range())
        EXPECT_FALSE(shape->isTitle() && shape->frame().intersects(shapes.item("bar")->frame()));
}

// The title placeholders are gone, so place, size, colour and alignment of the title can only be
// learnt from the typed texts.
TEST_F(NewSlides, haveTheirTitleWhereTheirNeighboursTypedTheirsAndTheirLabel)
{
    constexpr float size = 22;
    const drawing::Color white = drawing::Color::fromQColor(Qt::white);
    Deck made = deck();
    for (int number = 1; number <= 3; ++number) {
        made.slide(LayoutTitleOnly).shape(number, 1).remove();
        made.shape("band").at(0, 0, 960, 60).fill(drawing::Color::fromQColor(Qt::darkBlue));
        made.shape("label").at(20, 512, 300, 24).text("Harwick School");
        // The boxes are 120, 240 and 360 wide and start at 420, 360 and 300. Their left edges
        // differ but each has its centre at 480, which shows that the titles are centred.
        made.textBox(QString("Need %1").arg(number)).at(480 - 60 * number, 10, 120 * number, 40);
        Font letters = made.lastShape().textFrame().textRange().font();
        letters.setSize(size);
        letters.setColor(white);
    }
    const Deck own = open(made.saved());
    own.on(3).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    const ShapeRange shapes = own.on(4).shapes().range();
    const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
    ASSERT_NE(title, shapes.end());
    EXPECT_EQ((*title)->frame().center().x(), 480);
    // The band ends at 60, and white letters could not be read on a white page below it.
    EXPECT_LT((*title)->frame().bottom(), 60);
    (*title)->textFrame().textRange().setText("Results");
    // Read after typing, as the letters that count are those the user gets and not those of the
    // prompt.
    const TextRange words = (*title)->textFrame().textRange();
    EXPECT_EQ(words.font().size(), size);
    EXPECT_EQ(words.font().color(), white);
    EXPECT_EQ(words.paragraphFormat().alignment(), AlignCenter);
    EXPECT_TRUE(own.on(4).shapes().item("label"));
}

// The cards have their green as a fixed colour, so the theme's accents do not tell what the deck
// looks like. The new slide should use the green instead of the first accent.
TEST_F(NewSlides, showTheColourOfADeckThatNeverShowsItsThemes)
{
    const QRgb green = 0xFF108040;
    Deck made = deck();
    for (int number = 1; number <= 2; ++number)
        made.slide(LayoutTitleOnly).shape("card").at(100 * number, 200, 300, 200).fill(drawing::Color::fromRgb(green));
    const Deck own = open(made.saved());
    own.on(2).select();
    ASSERT_TRUE(addTextSlide(catalogueSet(2, 0)));
    // The check against the accent would also pass on a slide without any fills, so the greens are
    // counted too.
    int greens = 0;
    BEAUTIFYDOCUMENT::visitSlideShapeTree(own.on(3), [&](Shape& shape) {
        const drawing::Color color = shape.fill().color();
        EXPECT_FALSE(shape.fill() && color.getScheme() == drawing::Color::Accent1) << shape.name().toStdString();
        greens += shape.fill() && color.base().getRgb() == green;
        return true;
    });
    EXPECT_GT(greens, 0);
}
