/*
 * Runs the colour change on small decks and looks at what it leaves on the slide: fills, tags,
 * contrasts, undo steps and painted pictures. Each run has a new changer, so whatever a second run
 * knows of the first has to come from the slide itself. The palettes sea and wine take turns as
 * the new scheme. Their entries count from 0 and theme indexes from 1, so accent 3, which is index
 * 7, is found at 6.
 */
#include "zenpando/theme/colour/changer/kslidethemecolorchanger.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/colours_test.h"

using namespace theme_color;
using drawing::Fill;

namespace
{

// 1 + 2 + 4 + 8 + 16: shapes and texts are recoloured and corrected and the master changes, but
// neither of the title flags is set.
constexpr int everything = 31;
const QString foreKey = "OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX";

HRESULT change(const Deck& deck, const QVector<QColor>& colors, int flags, int mode)
{
    return KSlideThemeColorChanger().applyThemeColors(&deck.on(1), colors, flags, mode);
}

Deck designedSlide()
{
    Deck deck = ::deck().slide(LayoutTitleOnly);
    deck.shape(1, 1).textFrame().textRange().setText("A title");
    deck.shape(1, 1).tags().add("OVO_VQ_UNIT_TYPE", "a");
    // Odd cards have the full accent under words in the background colour, even ones a tint of 0.8
    // under words in the text colour, so strong and pale grounds both take part.
    for (int i = 1; i <= 6; ++i) {
        Shape& card = addCard(deck, {i * 130.0, 180, 120, 100}, tinted(accent(i), i % 2 ? 0 : 0.8), "Card");
        fontOf(card).setColor(drawing::Color(i % 2 ? drawing::Color::Background1 : drawing::Color::Text1));
    }
    addBlackText(deck, {100, 320, 300, 40}, "In plain black");
    deck.textBox("In the theme's ink").at(500, 320, 300, 40);
    // Comes last and has no words, so the contrast loop of the first test stops before it.
    Shape& graded = addCard(deck, {100, 400, 600, 60}, accent(1));
    const Fill gradient = Fill::gradient({{accent(2), 0.8}, {tinted(accent(1), 0.4), 0.1}});
    graded.setFill(gradient);
    drawing::Outline line;
    line.setFill(gradient);
    line.setWidth(76200);
    graded.setLine(line);
    return deck.reopened();
}

} // namespace

TEST(ThemeColorChanger, aSchemeLooksTheSameAfterAnotherOneAndIsOneStep)
{
    const QByteArray file = designedSlide().saved();
    // 16 changes the master alone, 76 only corrects, 112 adds the two title flags to the master's,
    // and 127 sets every flag.
    for (const int flags : {16, 31, 76, 112, 127}) {
        for (int mode = 0; mode < 4; ++mode) {
            SCOPED_TRACE(std::to_string(flags) + " " + std::to_string(mode));
            const Deck deck = deckFrom(file);
            const auto picture = [&] { return drawing::paintSlide(deck.on(1), QSize(320, 180)); };
            const QByteArray before = deck.saved();
            ASSERT_EQ(change(deck, sea, flags, mode), S_OK);
            const QImage first = picture();
            // Holds for 31, 76 and 127. The numbers 1 to 9 are the title, the six cards and the
            // two text boxes.
            if (flags & KSlideThemeColorChanger::CorrectTexts)
                for (int number = 1; number <= 9; ++number)
                    EXPECT_GE(contrastOf(deck.shape(1, number)), 2) << number;
            EXPECT_EQ(deck.tool().undoCount(), 1);
            deck.tool().undo();
            EXPECT_EQ(deck.saved(), before);
            // The first result has to be back before another scheme is tried on top of it.
            deck.tool().redo();

            // 3 - mode gives another ground: 0 and 3 change places, as do 1 and 2. With 76 the
            // given colours do not count, and the mode stays the same.
            ASSERT_EQ(change(deck, wine, flags, flags == 76 ? mode : 3 - mode), S_OK);
            // Back to the first settings. Shades that were only chosen to suit wine must leave no
            // trace.
            ASSERT_EQ(change(deck, sea, flags, mode), S_OK);
            EXPECT_EQ(picture(), first);
        }
    }
}

TEST(ThemeColorChanger, aColourKeepsItsPlaceInThePalette)
{
    Deck deck = ::deck().slide();
    applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundLight1);
    Shape& card = addCard(deck, {50, 50, 200, 100}, tinted(accent(3), 0.55));
    Shape& edged = addCard(deck, {350, 50, 200, 100}, rgb(0x123456));
    drawing::Outline line;
    line.setFill(Fill::gradient({{tinted(accent(1), 0.4), 0}, {accent(2), 1}}));
    edged.setLine(line);

    // 3 recolours without ChangeMaster. The master keeps sea, so the new colours are expected as
    // fixed values.
    ASSERT_EQ(change(deck, wine, 3, BackgroundLight1), S_OK);

    // The record holds the tint as it was first seen, although the fill itself ends up at 0.75.
    EXPECT_EQ(card.tags().value(foreKey), "7");
    EXPECT_EQ(card.tags().value(foreKey + "_BRIGHTNESS"), "0.55");
    EXPECT_EQ(card.fill().color(), rgb(drawing::withBrightness(wine[6].rgb(), 0.75)))
        << "a very dark one's second shade";
    // A plain fill has no place in the palette and stays, while the theme colours of the line
    // around it change.
    EXPECT_EQ(edged.fill().color(), rgb(0x123456));
    EXPECT_EQ(edged.line().fill()->stops()[0].color, rgb(drawing::withBrightness(wine[4].rgb(), 0.4)));
}

TEST(ThemeColorChanger, whatWouldVanishTakesAnotherShadeUnlessItIsFixed)
{
    Deck deck = ::deck().slide();
    Shape& card = addCard(deck, {50, 50, 200, 100}, accent(3));
    Shape& fixed = addCard(deck, {350, 50, 200, 100}, accent(3));
    fixed.tags().add("OVO_VQ_UNIT_IGNORE_FIXCOLOR", "1");
    Shape& text = deck.textBox("Dark on dark").at(50, 300, 300, 40).lastShape();
    fontOf(text).setColor(accent(3));

    ASSERT_EQ(change(deck, wine, everything, BackgroundDark1), S_OK);

    // Still accent 3, only lighter: on a dark ground the search for a shade goes upwards.
    EXPECT_EQ(indexOf(card.fill()), Accent3);
    EXPECT_GT(card.fill().color().brightness(), 0);
    EXPECT_EQ(fixed.fill().color(), accent(3));
    EXPECT_GE(contrastOf(text), 4.5);

    // Puts back the colour that cannot be read, so the run that only corrects has something to do.
    // It goes by the slide's present colours, which is why none are given.
    fontOf(text).setColor(accent(3));
    ASSERT_EQ(change(deck, {}, 76, BackgroundLight2), S_OK);
    EXPECT_GE(contrastOf(text), 4.5) << "the slide is dark, whatever the mode says";
}

TEST(ThemeColorChanger, equalBoxesTakeOneShadeOnAGroundThatHasGotTheirColour)
{
    Deck deck = ::deck().slide();
    addCard(deck, {0, 0, 960, 540}, accent(1));
    Shape& heading = addCard(deck, {200, 100, 500, 100}, accent(2));
    // The type ends in e, so fixShapeColor takes another way for the heading than for the box.
    // That both end up equal is the work of shareFills.
    heading.tags().add("OVO_VQ_UNIT_TYPE", "l_h_e");
    Shape& box = addCard(deck, {200, 210, 500, 100}, accent(2));
    QVector<QColor> colors = wine;
    // Ground and boxes get the same colour, so without a correction neither box could be seen.
    colors[drawing::Color::Accent1] = colors[drawing::Color::Accent2] = QColor(0x1F5EA8);

    ASSERT_EQ(change(deck, colors, everything, BackgroundLight1), S_OK);

    EXPECT_NE(box.fill(), Fill::solid(accent(2)));
    EXPECT_EQ(heading.fill(), box.fill());
}

TEST(ThemeColorChanger, cardsOfADarkDeckStayAsLightAsTheyWere)
{
    // 1 + 2 + 16: what is seen comes from the recolouring alone, and no contrast correction can
    // hide a mistake in it.
    constexpr int withoutCorrections = 19;
    for (const int mode : {BackgroundDark1, BackgroundLight1}) {
        Deck deck = ::deck().slide();
        applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundDark1);
        // On a dark master Text1 shows the light colour and Background1 the dark one. The cards
        // have to come out in the light and the dark colour of wine, entries 1 and 0, even when
        // the new mapping is light.
        const Shape& white = addCard(deck, {50, 50, 200, 100}, drawing::Color(drawing::Color::Text1));
        const Shape& dark = addCard(deck, {100, 70, 100, 60}, drawing::Color(drawing::Color::Background1));

        ASSERT_EQ(change(deck, wine, withoutCorrections, mode), S_OK);

        EXPECT_EQ(shownOn(deck.on(1), white.fill().color()), wine[1].rgb()) << mode;
        EXPECT_EQ(shownOn(deck.on(1), dark.fill().color()), wine[0].rgb()) << mode;
    }
}

TEST(ThemeColorChanger, aFillThatCouldNotBeSeenStaysUnseen)
{
    for (const int from : {BackgroundLight1, BackgroundDark1})
        for (const int to : {BackgroundLight1, BackgroundDark1}) {
            Deck deck = ::deck().slide();
            applyThemeColorsToMaster(deck.on(1).master(), sea, from);
            // The fill equals its ground, which the contrast correction would otherwise take for a
            // fault. It has to go along with the ground through all four pairs of mappings, and
            // only the words must stand out.
            const Shape& title =
                addCard(deck, {50, 50, 200, 100}, drawing::Color(drawing::Color::Background1), "Words");
            ASSERT_EQ(change(deck, wine, everything, to), S_OK);
            EXPECT_EQ(shownOn(deck.on(1), title.fill().color()),
                      shownOn(deck.on(1), drawing::Color(drawing::Color::Background1)))
                << from << to;
            EXPECT_GE(contrastOf(title), 4.5);
        }
}

TEST(ThemeColorChanger, whiteOrnamentsOnADarkPictureStayInSight)
{
    for (const bool hasOwnGround : {false, true}) {
        Deck deck = ::deck().slide();
        // The picture lies once on the slide and once on its master; both have to be found as the
        // ground of the ornaments.
        SlideBase& page = hasOwnGround ? static_cast<SlideBase&>(deck.on(1)) : *deck.on(1).master();
        page.background().item(1)->drawing().setFill(
            Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::black))));
        // Under a dark mapping this slot shows the dark colour, so ornaments that merely kept it
        // would sink into the black.
        const drawing::Color white(drawing::Color::Background1);
        Shape& ray = addCard(deck, {50, 50, 200, 20}, white);
        Shape& cord = addCard(deck, {350, 50, 2, 200}, white);
        drawing::Outline line;
        line.setFill(Fill::solid(white));
        cord.setLine(line);

        ASSERT_EQ(change(deck, wine, everything, BackgroundDark1), S_OK);

        EXPECT_GE(drawing::contrast(shownOn(deck.on(1), ray.fill().color()), qRgb(0, 0, 0)), 3) << hasOwnGround;
        EXPECT_GE(drawing::contrast(shownOn(deck.on(1), cord.line().fill()->color()), qRgb(0, 0, 0)), 3)
            << hasOwnGround;
    }
}

TEST(ThemeColorChanger, cardsInFrontOfATextAreNotItsGround)
{
    Deck deck = ::deck().slide();
    Shape& text = deck.textBox("Above the card").at(50, 50, 300, 100).lastShape();
    // Begins at 40 percent of the text's height and lies in front of it. Taken for the ground,
    // this dark card would call for light words, but the slide behind them is light.
    addCard(deck, {40, text.frame().y() + 0.4 * text.frame().height(), 400, 300}, rgb(0x203040));

    ASSERT_EQ(change(deck, sea, everything, BackgroundLight1), S_OK);

    EXPECT_LT(QColor(shownOn(deck.on(1), fontOf(text).color())).lightness(), 128);
}

TEST(ThemeColorChanger, strikingWordsStayStrikingGreyOnesGreyAndDarkOnesTakeTheThemesInk)
{
    Deck deck = ::deck().slide();
    Shape& warning = deck.textBox("Mind the step").at(50, 50, 300, 60).lastShape();
    // The channels are 192 apart, twice the 96 from which a colour counts as striking.
    fontOf(warning).setColor(rgb(0xD01010));
    Shape& plain = deck.textBox("In slate").at(50, 150, 300, 60).lastShape();
    // Only 20 between the channels and a lightness of 0.29, below the 0.35 from which a grey is
    // kept.
    fontOf(plain).setColor(rgb(0x414455));
    Shape& quiet = deck.textBox("In taupe").at(50, 250, 300, 60).lastShape();
    // A lightness of about 0.53, enough for a grey to stay.
    fontOf(quiet).setColor(rgb(0x94857B));

    ASSERT_EQ(change(deck, sea, everything, BackgroundLight1), S_OK);

    EXPECT_EQ(shownOn(deck.on(1), fontOf(warning).color()) & RGB_MASK, 0xD01010u);
    EXPECT_EQ(shownOn(deck.on(1), fontOf(quiet).color()) & RGB_MASK, 0x94857Bu);
    EXPECT_EQ(shownOn(deck.on(1), fontOf(plain).color()), sea[0].rgb());
}

TEST(ThemeColorChanger, darkWordsOnSandAreAsDarkAsTheThemeHasThem)
{
    Deck deck = ::deck().slide();
    // With a lightness of 202 and a saturation of about 240 this is no neutral ground, so
    // fixTextColor gives the words the pure Dark1 as long as it can be read.
    addCard(deck, {0, 0, 960, 540}, rgb(0xFCD798));
    const Shape& text = deck.textBox("Back on Friday").at(50, 50, 300, 60).lastShape();

    ASSERT_EQ(change(deck, sea, everything, BackgroundLight1), S_OK);

    EXPECT_EQ(shownOn(deck.on(1), fontOf(text).color()), sea[0].rgb());
}

TEST(ThemeColorChanger, anArrowInADarkColourGoesWithTheWords)
{
    // The channels of 0x5B2A2A are 49 apart: coloured and dark, but not striking, so it gives way
    // to the text colour.
    for (const QRgb color : {0xFF5B2A2A, 0xFF666666}) { // a grey goes with any colours
        Deck deck = ::deck().slide();
        Shape& arrow = addCard(deck, {100, 200, 200, 1}, rgb(color));
        drawing::Outline line;
        line.setFill(Fill::solid(rgb(color)));
        line.setWidth(19050);
        // A line without a fill is what ensureContrast takes for an arrow.
        arrow.setFill(Fill());
        arrow.setLine(line);

        ASSERT_EQ(change(deck, sea, everything, BackgroundLight1), S_OK);

        const QRgb shown = shownOn(deck.on(1), arrow.line().fill()->color()) | 0xFF000000;
        EXPECT_EQ(shown, color == 0xFF666666 ? color : sea[0].rgb());
    }
}

TEST(ThemeColorChanger, damagedAndIncompleteRecords)
{
    Deck deck = ::deck().slide();
    const auto recorded = [&](const QString& type, const QString& key, const QString& index) -> Shape& {
        Shape& card = addCard(deck, {deck.on(1).shapes().count() * 100.0, 50, 90, 90}, tinted(accent(2), 0.6));
        deck.tagged("OVO_VQ_UNIT_FILL_TYPE", type).tagged(key, index);
        return card;
    };
    // 24 and -1 are no theme colours, x is no number, and 6 is accent 2, which the fill has
    // already.
    for (const char* index : {"24", "x", "-1", "6"})
        recorded("1", foreKey, index);
    // Here the index would do, but neither type fits a shape with a solid fill.
    recorded("3", foreKey + "_1", "5");
    recorded("99", foreKey, "5");
    // The one record that counts: index 5 turns accent 2 into accent 1, and the tint of 0.6 stays.
    Shape& sound = recorded("1", foreKey, "5");
    const QByteArray before = deck.saved();
    // Eleven colours instead of twelve, with and without corrections, and then a mode past the
    // last one. None of these may alter the saved file.
    EXPECT_EQ(change(deck, sea.mid(1), everything, 0), E_FAIL);
    EXPECT_EQ(change(deck, sea.mid(1), 3, 0), E_FAIL);
    EXPECT_EQ(change(deck, sea, everything, 4), E_FAIL);
    EXPECT_EQ(deck.saved(), before);

    ASSERT_EQ(change(deck, sea, everything, BackgroundLight1), S_OK);

    for (int number = 1; number <= 6; ++number)
        EXPECT_EQ(deck.shape(1, number).fill(), Fill::solid(tinted(accent(2), 0.6))) << number;
    EXPECT_EQ(sound.fill(), Fill::solid(tinted(accent(1), 0.6)));
}

TEST(ThemeColorChanger, halfTransparentBlackOnWhiteIsGrey)
{
    // Half of 255 is cut to 127, not rounded up to 128.
    EXPECT_EQ(BEAUTIFYDOCUMENT::blendOverBackground(0.5, Qt::black, Qt::white), QColor(127, 127, 127));
    // The lowest byte, 0x12, is red and the highest is blue, so the name reads the other way
    // round.
    EXPECT_EQ(BEAUTIFYDOCUMENT::colorNameFromRgbValue(0x563412), "#123456");
}
