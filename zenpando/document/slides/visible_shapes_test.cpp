#include "zenpando/document/slides/visible_shapes.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/document/cellborders.h"
#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

TEST(VisibleShapes, whatSankIntoItsGroundComesUpAgain)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830)).lastShape();
    Shape& icon = made.shape().at(20, 20, 60, 60).fill(white).lastShape();
    Shape& stroke = *slide.shapes().addLine(100, 50, 300, 50);
    drawing::Outline line = stroke.line();
    line.setFill(Fill::solid(white));
    stroke.setLine(line);
    Shape& card = made.shape().at(400, 20, 300, 200).fill(white).text("Words on a card").lastShape();
    Shape& panel = made.shape().at(0, 280, 380, 260).fill(Color::fromRgb(0xFF94857B)).lastShape();
    Shape& oval = made.shape().at(20, 300, 150, 100).fill(Color::fromRgb(0xFFFFC000)).lastShape();
    Color clear = Color::fromRgb(0xFF101830);
    clear.setTransparency(0.3);
    Shape& veil = made.shape().at(400, 300, 400, 200).fill(clear).lastShape();
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    made.shape().at(800, 20, 100, 100).fill(Color::fromRgb(0xFFEFDF00));
    Shape& diamond = made.lastShape();
    Shape& people = made.shape().at(830, 50, 40, 40).fill(Color::fromRgb(0xFF2B2B33)).lastShape();
    Shape& chalk = made.shape().at(-20, 150, 60, 8).fill(white).lastShape(); // on no card
    for (Shape* shape : {&icon, &oval, &people, &chalk})
        shape->setLine(none);
    const ShapeContrasts before(slide);

    night.setFill(Fill::solid(white));
    for (Shape* shape : {&panel, &oval})
        shape->setFill(Fill::solid(accent(1)));
    diamond.setFill(Fill::solid(Color::fromRgb(0xFFD33C47)));
    people.setFill(Fill::solid(Color::fromRgb(0xFFC65A11)));
    chalk.setFill(Fill::solid(Color::fromRgb(0xFFDDDDDD)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto contrast = [&](const Color& color) { return drawing::contrast(color.toRgb(theme), 0xFFFFFFFF); };
    EXPECT_GT(contrast(icon.fill().color()), 7);
    EXPECT_GT(contrast(stroke.line().fill()->color()), 7);
    EXPECT_GT(contrast(chalk.fill().color()), 7) << "grey on white was a faint rest";
    EXPECT_GT(drawing::contrast(people.fill().color().toRgb(theme), 0xFFD33C47), 3);
    EXPECT_NE(oval.fill(), panel.fill());
    EXPECT_EQ(card.fill().color(), white);
    EXPECT_EQ(veil.fill().color().toRgb(theme) & RGB_MASK, 0xFFFFFFu);
    EXPECT_NEAR(veil.fill().transparency(), 0.3, 1e-3);
}

TEST(VisibleShapes, aLargeDiscIsACardOnlyWhereItBearsSomething)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    for (const bool bearsWords : {false, true}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830)).lastShape();
        Shape& disc = *slide.shapes().addShape("ellipse", 300, 200, 160, 160);
        disc.setFill(Fill::solid(white));
        drawing::Outline none;
        none.setFill(Fill(drawing::FillType::None));
        disc.setLine(none);
        if (bearsWords)
            made.textBox("Supernova").at(320, 260, 120, 40);
        const ShapeContrasts before(slide);

        night.setFill(Fill::solid(white));
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

        EXPECT_EQ(disc.fill().color() == white, bearsWords);
    }
}

// The last step of a plan, in the colour of the years above it.
TEST(VisibleShapes, aBarStandsOutAlsoWhereWordsInItsColourHavePaleCards)
{
    const Color navy = Color::fromRgb(0xFF00007D);
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    Deck made = deck().slide();
    for (const char* words : {"2026", "2027", "2028", ""})
        made.shape().at(100, 100, 43, 26).fill(navy).text(words).lastShape().setLine(none);
    const std::vector<Shape*> shapes = made.on(1).shapes().range().shapes();
    for (size_t i = 0; i < shapes.size(); ++i)
        shapes[i]->setLeft(100 + 100 * float(i));
    const ShapeContrasts before(made.on(1));

    Color ofCards(Color::Background2);
    ofCards.setBrightness(-0.05);
    for (Shape* shape : shapes) {
        shape->setFill(Fill::solid(ofCards));
        shape->textFrame().textRange().font().setColor(Color(Color::Text1));
    }
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_GT(drawing::contrast(shapes.back()->fill().color().toRgb(theme), 0xFFFFFFFF), 2);
}

TEST(VisibleShapes, hiddenMarksOfListsStayHidden)
{
    Deck made = deck().slide().textBox("Beside a picture of a tick");
    text::TextBody& body = *made.lastShape().drawing().textBody();
    text::PropertySet hidden(text::PropertySet::Kind::Paragraph);
    hidden.setBulletKind(BulletNumbered);
    hidden.put(text::BulletColor, Color(Color::Background1));
    hidden.put(text::BulletColorFollows, 0);
    body.apply(hidden, 0, body.length());
    const auto followsText = [&] { return body.paragraphProperties(0).get(text::BulletColorFollows) == 1; };

    ASSERT_EQ(keepShapesVisible(made.on(1), ShapeContrasts(made.on(1))), S_OK);
    EXPECT_FALSE(followsText());
    Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830)).lastShape();
    ASSERT_EQ(night.zOrder(Shape::ToBack), S_OK);
    const ShapeContrasts before(made.on(1));
    night.setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_TRUE(followsText()) << "they could be seen";
}

TEST(VisibleShapes, marksOfListsFollowTheirWordsAndNoCardVanishes)
{
    Deck made = deck().slide();
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    Shape& card = made.shape().at(20, 400, 60, 60).fill(Color::fromRgb(0xFF101830)).lastShape();
    card.lineFormat().setVisible(false);
    text::TextBody& body = *made.textBox("Apples").lastShape().drawing().textBody();
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.setBulletKind(BulletNumbered);
    look.put(text::BulletColor, Color::fromRgb(0xFF101830));
    look.put(text::BulletColorFollows, 0);
    body.apply(look, 0, body.length());
    const ShapeContrasts before(made.on(1));
    page.setFill(Fill::solid(Color::fromRgb(0xFF101830)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletColorFollows), 1);
    EXPECT_NE(card.fill().color(), Color::fromRgb(0xFF101830));
}

TEST(VisibleShapes, marksInTheColourOfTheirWordsChangeWithThem)
{
    for (const auto& [wereAlike, isOnPanel] : {std::pair(true, false), {false, false}, {true, true}}) {
        const Color maroon = Color::fromRgb(0xFF990033);
        Deck made = deck().slide().textBox("Apples");
        Shape& list = made.lastShape();
        if (isOnPanel)
            list.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        list.textFrame().textRange().font().setColor(wereAlike ? maroon : Color::fromRgb(0xFF000000));
        text::TextBody& body = *list.drawing().textBody();
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.setBulletKind(BulletNumbered);
        look.put(text::BulletColor, maroon);
        look.put(text::BulletColorFollows, 0);
        body.apply(look, 0, body.length());
        const ShapeContrasts before(made.on(1));
        list.textFrame().textRange().font().setColor(Color::fromRgb(0xFF1F4E9C));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        EXPECT_EQ(body.paragraphProperties(0).get(text::BulletColorFollows) == 1, wereAlike);
    }
}

TEST(VisibleShapes, theNumberOfALineOnABarFollowsItsWords)
{
    Deck made = deck().slide().shape().at(0, 100, 960, 44).fill(Color::fromRgb(0xFFFFD966));
    Shape& list = made.textBox("Apples\rPears\rPlums\rQuinces").at(40, 100, 600, 300).lastShape();
    text::TextBody& body = *list.drawing().textBody();
    list.textFrame().textRange().font().setSize(32);
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.setBulletKind(BulletNumbered);
    look.set(text::LeftIndent, 40 * 20);
    look.set(text::FirstLineIndent, -40 * 20);
    look.put(text::BulletColor, Color(Color::Text1));
    look.put(text::BulletColorFollows, 0);
    body.apply(look, 0, body.length());
    const ShapeContrasts before(made.on(1));
    ASSERT_EQ(made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    made.on(1).background().item(1)->setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletColorFollows), 1);
    EXPECT_NE(body.paragraphProperties(body.length() - 2).get(text::BulletColorFollows), 1);
}

TEST(VisibleShapes, colouredMarksOfListsChangeTogether)
{
    Deck made = deck().slide().shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830));
    made.shape().at(0, 140, 960, 400).fill(Color::fromRgb(0xFF2050A0)); // the ground is lighter below
    text::TextBody& above = *made.textBox("Fruit").at(40, 20, 600, 60).lastShape().drawing().textBody();
    text::TextBody& body =
        *made.textBox("Apples\rPears\rPlums\rQuinces").at(40, 100, 600, 300).lastShape().drawing().textBody();
    for (const int shape : {3, 4}) {
        made.shape(1, shape).textFrame().textRange().font().setSize(32);
        made.shape(1, shape).textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    }
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.setBulletKind(BulletNumbered);
    look.set(text::LeftIndent, 40 * 20);
    look.set(text::FirstLineIndent, -40 * 20);
    look.put(text::BulletColorFollows, 0);
    const auto colorMarks = [&](QRgb color) {
        look.put(text::BulletColor, Color::fromRgb(color));
        for (text::TextBody* list : {&above, &body})
            list->apply(look, 0, list->length());
    };
    colorMarks(0xFFFFFF00);
    const ShapeContrasts before(made.on(1));
    colorMarks(0xFF4080D0);
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    for (const int place : {0, body.length() - 2})
        EXPECT_EQ(body.paragraphProperties(place).get(text::BulletColorFollows), 1) << place;
    EXPECT_EQ(above.paragraphProperties(0).get(text::BulletColorFollows), 1);
}

TEST(VisibleShapes, forgottenIconsStayUnseenAndPaleGroundsPale)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = made.shape().at(0, 0, 960, 540).fill(white).lastShape();
    Shape& icon = made.shape().at(20, 20, 60, 60).fill(white).lastShape();
    Shape& card = made.shape().at(400, 20, 300, 200).fill(Color::fromRgb(0xFFBBE0E3)).lastShape();
    for (Shape* shape : {&page, &icon, &card})
        shape->lineFormat().setVisible(false);
    const ShapeContrasts before(slide);

    page.setFill(Fill::solid(Color::fromRgb(0xFF101830)));
    icon.setFill(Fill::solid(accent(1)));
    card.setFill(Fill::solid(accent(2)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    EXPECT_LT(drawing::contrast(icon.fill().color().toRgb(theme), page.fill().color().toRgb(theme)), 1.05);
    EXPECT_EQ(card.fill().color().getScheme(), Color::Accent2);
    EXPECT_GT(card.fill().color().brightness(), 0.5);
    EXPECT_LT(chromaOf(card.fill().color().toRgb(theme)), 70) << "an orange that doesn't glare";
}

TEST(VisibleShapes, paleCardsDontGlareInTheTintOfAVividColour)
{
    constexpr int quiet = 56; // between the channels
    Deck made = deck().slide();
    Shape& card = made.shape().at(400, 20, 300, 200).fill(Color::fromRgb(0xFFF5E9DB)).lastShape();
    card.lineFormat().setVisible(false);
    const ShapeContrasts before(made.on(1));
    Color tint = accent(2);
    tint.setBrightness(0.6);
    card.setFill(Fill::solid(tint));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(card.fill().color().getScheme(), Color::Accent2);
    EXPECT_LT(chromaOf(card.fill().color().toRgb(made.on(1).themeAgent().interpreter())), quiet);
}

TEST(VisibleShapes, paleCardsDontMeltIntoTheirGround)
{
    for (const bool isLighter : {true, false}) { // on dark ground, on a light one
        Deck made = deck().slide();
        if (isLighter)
            made.theme("dark");
        Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFEFF0EB)).lastShape();
        Shape& card = made.shape().at(100, 100, 700, 300).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
        for (Shape* shape : {&page, &card})
            shape->lineFormat().setVisible(false);
        const ShapeContrasts before(made.on(1));
        const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
        const QRgb present = Color(Color::Background1).toRgb(theme);
        page.setFill(Fill::solid(Color(Color::Background1)));
        card.setFill(Fill::solid(Color(Color::Background1)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(theme);
        EXPECT_GT(drawing::contrast(now, present), 1.05) << isLighter;
        EXPECT_LT(drawing::contrast(now, present), 1.3) << isLighter;
        EXPECT_EQ(qGray(now) > qGray(present), isLighter);
    }
}

TEST(VisibleShapes, equalCardsKeepOneColourWhereSomeLieOnArtAsFaint)
{
    constexpr QRgb faint = 0xFF2B3235, navy = 0xFF0F2C52;
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF202426)).lastShape();
    Shape& art = made.shape().at(0, 290, 400, 250).fill(Color::fromRgb(faint)).lastShape();
    Shape& card = made.shape().at(40, 40, 276, 160).fill(Color::fromRgb(faint)).lastShape();
    Shape& other = made.shape().at(40, 320, 276, 160).fill(Color::fromRgb(faint)).lastShape();
    for (Shape* shape : {&page, &art, &card, &other})
        shape->lineFormat().setVisible(false);
    const ShapeContrasts before(made.on(1));
    for (Shape* shape : {&page, &art, &card, &other})
        shape->setFill(Fill::solid(Color::fromRgb(navy)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_GT(drawing::contrast(card.fill().color().toRgb(theme), navy), 1.05);
    EXPECT_EQ(other.fill(), card.fill());
}

// The photo below it isn't needed here.
TEST(VisibleShapes, aDarkVeilOverTheSlideStaysDarkOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Color dark(Color::Text2);
    dark.setTransparency(0.3);
    Shape& veil = made.shape().at(0, 0, 960, 540).fill(dark).lastShape();
    const ShapeContrasts before(slide);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_LT(qGray(veil.fill().color().toRgb(slide.themeAgent().interpreter())), 128);
    EXPECT_NEAR(veil.fill().transparency(), 0.3, 1e-3);
}

TEST(VisibleShapes, aVeilOfTheDesignGoesWithItsGround)
{
    enum Veil { OfAllTexts, OnPicture, OfThisText };
    QImage sky(8, 8, QImage::Format_RGB32);
    sky.fill(0xFFEAF4F5);
    for (const Veil veil : {OfAllTexts, OnPicture, OfThisText}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        Color white = Color::fromRgb(0xFFFFFFFF);
        white.setTransparency(0.5);
        title.setFill(Fill::solid(white));
        if (veil == OfAllTexts)
            title.placeholderSource()->setFill(title.fill());
        Shape& page = *made.on(1).master()->background().item(1);
        page.setFill(veil == OnPicture ? Fill::picture(drawing::PictureAtom::fromImage(sky))
                                       : Fill::solid(Color::fromRgb(sky.pixel(0, 0))));
        const ShapeContrasts before(made.on(1));
        page.setFill(Fill::solid(Color(Color::Background1)));
        title.placeholderSource()->setFill(Fill(drawing::FillType::None));

        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

        const QRgb card = title.fill().color().toRgb(made.on(1).themeAgent().interpreter()) | 0xFF000000;
        EXPECT_EQ(card == 0xFFFFFFFF, veil != OfThisText) << std::hex << card;
    }
}

TEST(VisibleShapes, aPaleGradientStaysAFaintOneWhereItsPageTurnsDark)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& plate = made.shape().at(100, 100, 500, 200).fill(accent(1)).lastShape();
    plate.lineFormat().setVisible(false);
    plate.setFill(Fill::gradient({{Color(Color::Background1), 0}, {Color::fromRgb(0xFFE0E0E0), 1}}));
    const ShapeContrasts before(slide);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const Fill now = plate.fill();
    ASSERT_EQ(now.stops().size(), 2);
    for (const drawing::GradientStop& stop : now.stops())
        EXPECT_LT(qGray(stop.color.toRgb(slide.themeAgent().interpreter())), 80);
}

// A grey made of the theme's white, in a theme whose white is a little blue.
TEST(VisibleShapes, greyDoesntTurnIntoAStrongColour)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Color grey(Color::Light1);
    grey.setBrightness(-0.5);
    Shape& icon = made.shape().at(20, 20, 60, 60).fill(grey).lastShape();
    icon.lineFormat().setVisible(false);
    const ShapeContrasts before(slide);
    drawing::ThemeColorScheme night = slide.colorScheme();
    night.setColor(0, Color::fromRgb(0xFF0F172E));
    night.setColor(1, Color::fromRgb(0xFFF5F7FC));
    ASSERT_EQ(slide.setColorScheme(night), S_OK);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const QRgb now = icon.fill().color().toRgb(slide.themeAgent().interpreter());
    EXPECT_LT(qBlue(now) - qRed(now), 96);
    EXPECT_GT(drawing::contrast(now, 0xFF0F172E), 4.5);
}

TEST(VisibleShapes, aPaleGreyBarIsSeenOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& bar = made.shape().at(100, 200, 50, 200).fill(Color::fromRgb(0xFFD9D9D9)).lastShape();
    bar.lineFormat().setVisible(false);
    const ShapeContrasts before(slide);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const QRgb now = bar.fill().color().toRgb(slide.themeAgent().interpreter()) | 0xFF000000;
    EXPECT_GE(drawing::contrast(now, 0xFF000000), 2);
    EXPECT_LT(drawing::contrast(now, 0xFF000000), 7) << "it was the quiet one";
}

TEST(VisibleShapes, strongBoxesWithWordsAreClearlySeenOnADarkPageAndPanelsStayDarkThere)
{
    for (const auto& [words, least, most] : {std::tuple("Ring the bell", 1.7F, 2.5F), {"", 1.35F, 1.6F}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape& box = made.shape().at(100, 100, 300, 200).fill(Color::fromRgb(0xFF3B4256)).text(words).lastShape();
        box.lineFormat().setVisible(false);
        const ShapeContrasts before(slide);
        const QRgb night = 0xFF0F172E;
        slide.setColorMapping(drawing::SchemeColorMapping::dark());
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(night)));
        box.setFill(Fill::solid(Color::fromRgb(words[0] ? 0xFF1B2747 : night)));
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
        const float now = drawing::contrast(box.fill().color().toRgb(slide.themeAgent().interpreter()), night);
        EXPECT_GE(now, least) << words;
        EXPECT_LE(now, most) << words;
    }
}

TEST(VisibleShapes, likeCardsGoOnBearingWhiteWords)
{
    Deck made = deck().slide();
    std::vector<Shape*> cards;
    for (const QRgb color : {0xFF2F6080, 0xFF86A8C4}) {
        Shape& card = made.shape().at(20 + 300 * int(cards.size()), 20, 200, 200).text("01").lastShape();
        card.setFill(Fill::solid(Color::fromRgb(color)));
        card.textFrame().textRange().font().setColor(Color(Color::Background1));
        card.textFrame().textRange().font().setSize(32);
        cards.push_back(&card);
    }
    const ShapeContrasts before(made.on(1));
    cards[0]->setFill(Fill::solid(Color::fromRgb(0xFFD9B26A)));
    cards[1]->setFill(Fill::solid(Color::fromRgb(0xFFA0C4B4)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    for (const Shape* card : cards)
        EXPECT_GE(drawing::contrast(card->fill().color().toRgb(), 0xFFFFFFFF), drawing::visibleContrast);
}

TEST(VisibleShapes, paleCardsStayPaleUnderDarkWords)
{
    Deck made = deck().slide();
    Shape& card = made.shape().at(20, 20, 200, 200).text("Plan").fill(Color::fromRgb(0xFFF2B005)).lastShape();
    card.textFrame().textRange().font().setColor(Color(Color::Text1));
    const ShapeContrasts before(made.on(1));
    card.setFill(Fill::solid(accent(1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(card.fill().color().getScheme(), Color::Accent1);
    EXPECT_GE(drawing::contrast(card.fill().color().toRgb(made.on(1).themeAgent().interpreter()), 0xFF000000), 6.5);
}

// On a blue that is neither, whatever the colour that a change has given the words meanwhile.
TEST(VisibleShapes, cardsGrowDarkForSmallLightWordsAndLightForDarkOnes)
{
    constexpr QRgb wine = 0xFF7A1F2B, orange = 0xFFF4A71D, white = 0xFFFFFFFF, black = 0xFF000000;
    Color blue = accent(1);
    blue.setBrightness(0.15);
    for (const auto& [former, words] : {std::pair(wine, white), {orange, black}}) {
        Deck made = deck().slide();
        Shape& card = made.shape().at(20, 20, 200, 60).text("Plan").fill(Color::fromRgb(former)).lastShape();
        Font letters = card.textFrame().textRange().font();
        letters.setSize(14);
        letters.setColor(Color::fromRgb(words));
        const ShapeContrasts before(made.on(1));
        card.setFill(Fill::solid(blue));
        letters.setColor(Color::fromRgb(white));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GE(drawing::contrast(now, words), words == white ? 4.5 : 7);
    }
}

TEST(VisibleShapes, anAccentOfTheThemeGrowsDarkForSmallWhiteWordsOnly)
{
    for (const auto& [size, needed] : {std::pair(13, drawing::readableContrast), {32, 2.5F}}) {
        Deck made = deck().slide();
        drawing::ThemeColorScheme colors = made.on(1).colorScheme();
        colors.setColor(Color::Accent2, Color::fromRgb(0xFF8E2F5C));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        Shape& card = made.shape().at(20, 20, 200, 80).text("Winter").fill(accent(2)).lastShape();
        card.textFrame().textRange().font().setSize(float(size));
        card.textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
        const ShapeContrasts before(made.on(1));
        constexpr QRgb teal = 0xFF2A9D9B;
        colors.setColor(Color::Accent2, Color::fromRgb(teal));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GE(drawing::contrast(now, 0xFFFFFFFF), needed);
        EXPECT_EQ(now == teal, size == 32);
    }
}

TEST(VisibleShapes, anAccentDoesntTakeTheShadeOfTheStepBesideIt)
{
    constexpr QRgb cyan = 0xFF16A0D0;
    QRgb shade = 0xFF1B2A41;
    for (const bool isBesideItsShade : {false, true}) {
        Deck made = deck().slide();
        drawing::ThemeColorScheme colors = made.on(1).colorScheme();
        colors.setColor(Color::Accent2, Color::fromRgb(0xFF2E75B6));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        Shape& first = made.shape().at(20, 20, 200, 80).text("").fill(Color::fromRgb(0xFF5B9BD5)).lastShape();
        Shape& next = made.shape().at(240, 20, 200, 80).text("Then").fill(accent(2)).lastShape();
        next.textFrame().textRange().font().setSize(13);
        next.textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
        const ShapeContrasts before(made.on(1));
        first.setFill(Fill::solid(Color::fromRgb(shade)));
        colors.setColor(Color::Accent2, Color::fromRgb(cyan));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        shade = next.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_EQ(shade == cyan, isBesideItsShade);
    }
}

TEST(VisibleShapes, panelsStayPaleUnderDrawingsInDarkLines)
{
    QImage lines(400, 300, QImage::Format_ARGB32);
    lines.fill(Qt::transparent);
    QPainter(&lines).fillRect(20, 20, 360, 4, Qt::black);
    Deck made = deck().slide();
    Shape& panel = made.shape().at(100, 60, 700, 440).fill(Color::fromRgb(0xFF54C4ED)).lastShape();
    made.picture(lines).at(200, 100, 400, 300);
    const ShapeContrasts before(made.on(1));
    panel.setFill(Fill::solid(accent(1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(panel.fill().color().toRgb(made.on(1).themeAgent().interpreter()), 0xFF000000), 6.5);
}

// Whose ground runs from white to a colour.
TEST(VisibleShapes, whiteBoxesAndSpeechBubblesOfADarkPageAreSeenOnAWhiteOne)
{
    for (const auto& [form, least] : {std::pair("rect", 1.1f), {"wedgeRoundRectCallout", 1.25f}}) {
        SCOPED_TRACE(form);
        Deck made = deck().slide();
        Shape& page = *made.on(1).background().item(1);
        page.setFill(Fill::solid(Color::fromRgb(0xFF14284B)));
        Shape& card = *made.on(1).shapes().addShape(form, 100, 100, 200, 120);
        card.textFrame().textRange().setText("Due in May");
        card.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        card.lineFormat().setVisible(false);
        const ShapeContrasts before(made.on(1));
        page.setFill(Fill::solid(Color(Color::Background1)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GT(drawing::contrast(now, 0xFFFFFFFF), least);
        EXPECT_LT(drawing::contrast(now, 0xFFFFFFFF), least + 0.2f);
    }
}

TEST(VisibleShapes, whiteCardsWithAnEdgeStayEqual)
{
    Deck made = deck().slide();
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFEAF0DC)));
    Shape& card = made.shape().at(20, 20, 200, 200).text("Plan").fill(Color(Color::Background1)).lastShape();
    drawing::Outline line = card.line();
    line.setFill(Fill::solid(Color::fromRgb(0xFF205080)));
    card.setLine(line);
    const ShapeContrasts before(made.on(1));
    page.setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(card.fill().color(), Color(Color::Background1));
}

TEST(VisibleShapes, equalThingsInTwoColoursStayApart)
{
    Deck made = deck().slide();
    std::vector<Shape*> squares;
    for (int i = 0; i < 4; ++i) {
        made.shape().at(20 + 40 * i, 20, 30, 30).fill(Color::fromRgb(i % 2 == 0 ? 0xFF2080C0 : 0xFFFF99CC));
        squares.push_back(&made.lastShape());
    }
    const ShapeContrasts before(made.on(1));
    for (Shape* square : squares)
        square->setFill(Fill::solid(accent(1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(squares[0]->fill(), squares[2]->fill());
    EXPECT_EQ(squares[1]->fill(), squares[3]->fill());
    EXPECT_NE(squares[0]->fill(), squares[1]->fill());
}

TEST(VisibleShapes, theGroundOfASlideStaysQuiet)
{
    Deck made = deck().slide();
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFC4BD97)));
    const ShapeContrasts before(made.on(1));
    page.setFill(Fill::solid(Color::fromRgb(0xFF6E9FFF)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    const QRgb now = page.fill().color().toRgb();
    EXPECT_LT(qBlue(now) - qRed(now), 70);
    EXPECT_GT(qBlue(now), qRed(now));
}

TEST(VisibleShapes, aShadowGoesOnEndingInItsPage)
{
    const Color white = Color::fromRgb(0xFFF9F9F9), grey = Color::fromRgb(0xFF999999);
    Deck made = deck().slide();
    Shape& sheet = made.shape().at(0, 60, 960, 480).fill(white).lastShape();
    Shape& shadow = made.shape().at(0, 60, 960, 12).lastShape();
    shadow.setFill(Fill::gradient({{white, 0}, {grey, 1}}));
    const ShapeContrasts before(made.on(1));

    sheet.setFill(Fill::solid(Color::fromRgb(0xFFE6E0F0)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    EXPECT_EQ(shadow.fill().stops().first().color.toRgb(), 0xFFE6E0F0);
    EXPECT_EQ(shadow.fill().stops().last().color, grey);
}

TEST(VisibleShapes, whatIsLightOnABandStaysLightAndAPanelOfADarkPageIsQuietOnALightOne)
{
    Deck made = deck().slide();
    Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF303030)).lastShape();
    Color thin = Color::fromRgb(0xFF7F7F7F);
    thin.setTransparency(0.5);
    Shape& panel = made.shape().at(40, 120, 800, 300).fill(thin).lastShape();
    Shape& band = made.shape().at(0, 0, 960, 60).fill(Color::fromRgb(0xFF2E5A74)).lastShape();
    Shape& dot = made.shape().at(800, 15, 30, 30).fill(Color(Color::Background1)).lastShape();
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    for (Shape* shape : {&night, &panel, &band, &dot})
        shape->setLine(none);
    const ShapeContrasts before(made.on(1));

    night.setFill(Fill::solid(Color(Color::Background1)));
    band.setFill(Fill::solid(Color::fromRgb(0xFF107597)));
    dot.setFill(Fill::solid(Color::fromRgb(0xFF0F172A)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_EQ(dot.fill().color().toRgb(theme), 0xFFFFFFFF);
    EXPECT_LT(drawing::contrast(drawing::blended(panel.fill().color().toRgb(theme), 0xFFFFFFFF), 0xFFFFFFFF), 1.3f);
}

TEST(VisibleShapes, blackWallsAroundAWhiteFloorStandOutOnADarkPage)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = *slide.background().item(1);
    page.setFill(Fill::solid(white));
    Shape& walls = made.shape().at(115, 122, 600, 300).fill(Color::fromRgb(0xFF222222)).lastShape();
    walls.lineFormat().setVisible(false);
    made.shape().at(130, 137, 570, 270).fill(white);
    const ShapeContrasts before(slide);
    const QRgb night = 0xFF101830;
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    page.setFill(Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const QRgb now = walls.fill().color().toRgb(slide.themeAgent().interpreter());
    EXPECT_GE(drawing::contrast(now, night), 3);
    EXPECT_GE(drawing::contrast(now, 0xFFFFFFFF), 3);
}

TEST(VisibleShapes, aPalePartOfADrawingGoesOnBeingSeenWithTheOthers)
{
    Deck made = deck().slide();
    pugi::xml_document outline;
    outline.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='2' h='2'><a:moveTo><a:pt x='0' y='0'/></a:moveTo>"
                        "<a:lnTo><a:pt x='2' y='0'/></a:lnTo><a:lnTo><a:pt x='2' y='2'/></a:lnTo><a:lnTo>"
                        "<a:pt x='0' y='2'/></a:lnTo><a:close/></a:path></a:pathLst></a:custGeom></p:spPr>");
    Color pale(Color::Background1);
    pale.setBrightness(-0.15);
    Shape& cab = made.shape().at(100, 200, 120, 160).fill(pale).lastShape();
    Shape& load = made.shape().at(220, 200, 200, 160).fill(accent(1)).lastShape();
    for (Shape* part : {&cab, &load}) {
        part->drawing().setGeometry(drawing::Geometry2D::readFrom(outline.first_child()));
        part->lineFormat().setVisible(false);
    }
    ASSERT_TRUE(ShapeRange({&cab, &load}).group());
    const ShapeContrasts before(made.on(1));
    made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_GE(drawing::contrast(cab.fill().color().toRgb(theme), Color(Color::Background1).toRgb(theme)), 1.35);
}

TEST(VisibleShapes, theLitHalfOfAMoonStaysTheLighterOne)
{
    constexpr QRgb moon = 0xFFF3EBD0, night = 0xFF232B50, sky = 0xFF47C0EE, paleSky = 0xFFDAF3FB;
    Deck made = deck().slide().theme("dark");
    made.on(1).shapes().addShape("ellipse", 100, 100, 120, 120)->setFill(Fill::solid(Color::fromRgb(night)));
    Shape& lit = *made.on(1).shapes().addShape("chord", 100, 100, 120, 120);
    lit.setFill(Fill::solid(Color::fromRgb(moon)));
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    lit.setLine(none);
    const ShapeContrasts before(made.on(1));
    made.shape(1, 1).setFill(Fill::solid(Color::fromRgb(sky)));
    lit.setFill(Fill::solid(Color::fromRgb(paleSky)));

    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    EXPECT_GT(qGray(lit.fill().color().toRgb(made.on(1).themeAgent().interpreter())), qGray(sky));
}

TEST(VisibleShapes, aDiscInTheColourOfTheGroundGoesOnCuttingACrescent)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const Color dark(Color::Text1);
    const Shape& ground = made.shape().at(0, 0, 960, 540).fill(dark).lastShape();
    made.shape().at(70, 80, 374, 374).fill(Color::fromRgb(0xFFFFFFFF));
    Shape& disc = made.shape().at(58, 72, 374, 374).fill(dark).lastShape();
    for (Shape* round : {&made.shape(1, 2), &disc})
        round->drawing().setGeometry(drawing::Geometry2D("ellipse"));
    drawing::Outline edge;
    edge.setFill(Fill::solid(Color(Color::Background1)));
    disc.setLine(edge);
    const ShapeContrasts before(slide);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const QRgb night = ground.fill().color().toRgb(theme);
    EXPECT_EQ(disc.fill().color().toRgb(theme), night);
    EXPECT_GE(drawing::contrast(disc.line().fill()->color().toRgb(theme), night), 3);
}

TEST(VisibleShapes, aLabelInTheGapOfALineIsNoCardOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& line = made.shape().at(0, 98, 960, 15).fill(Color::fromRgb(0xFFE0823D)).lastShape();
    Shape& label = made.textBox("On the road").at(700, 88, 170, 30).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    for (Shape* box : {&line, &label})
        box->lineFormat().setVisible(false);
    const ShapeContrasts before(slide);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    EXPECT_EQ(label.fill().color().toRgb(theme), Color(Color::Background1).toRgb(theme));
}

TEST(VisibleShapes, aBlackLabelOnAPhotoGoesOnFromTheMarginBesideIt)
{
    const Color black = Color::fromRgb(0xFF000000);
    for (const bool reachesMargin : {true, false}) {
        Deck made = deck().slide().picture(plainImage(Qt::darkYellow)).at(40, 0, 880, 540);
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(black));
        Shape& label = made.textBox("Leaf 61").at(reachesMargin ? 640 : 600, 490, 300, 30).fill(black).lastShape();
        label.lineFormat().setVisible(false);
        const ShapeContrasts before(slide);
        slide.setFollowMasterBackground(true);
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
        EXPECT_EQ(label.fill().color() == black, !reachesMargin);
    }
}

TEST(VisibleShapes, aGradientThatLiesOnItsCopyKeepsItsColours)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    const Color black = Color::fromRgb(0xFF000000), cyan = Color::fromRgb(0xFF00FFFF);
    slide.background().item(1)->setFill(Fill::solid(black));
    std::vector<Shape*> bars;
    for (const float left : {40.F, 40.4F})
        bars.push_back(&made.shape().at(left, 20, 700, 5).lastShape());
    const auto paint = [&](const Color& page) {
        slide.background().item(1)->setFill(Fill::solid(page));
        for (Shape* bar : bars)
            bar->setFill(Fill::gradient({{page, 0}, {cyan, 1}}, drawing::PositiveFixedAngle::fromDegrees(0)));
    };
    paint(black);
    const ShapeContrasts before(slide);
    paint(Color::fromRgb(0xFF003B65));
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_EQ(bars[0]->fill(), bars[1]->fill());
    EXPECT_EQ(bars[0]->fill().stops().back().color, cyan);
}

TEST(VisibleShapes, aFigureWithALineInItsOwnInkStaysOne)
{
    const Fill black = Fill::solid(Color::fromRgb(0xFF000000));
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& half = made.shape().at(100, 100, 20, 20).fill(black.color()).lastShape();
    half.drawing().setGeometry(drawing::Geometry2D("pie"));
    drawing::Outline line;
    line.setFill(black);
    half.setLine(line);
    const ShapeContrasts before(slide);

    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_NE(half.fill(), black);
    EXPECT_EQ(half.line().fill(), half.fill());
}
