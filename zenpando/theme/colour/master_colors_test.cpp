/*
 * Runs changes of a master's colours from end to end: a test builds a small deck, gives its master
 * a list of colours and a mode, plants grounds, shapes or words, applies another list and then
 * reads colours, text mappings or painted pixels. The lists sea and wine serve as the two themes,
 * sometimes as altered copies; places 0 to 3 hold dark 1, light 1, dark 2 and light 2, and the six
 * accents start at 4. The order of steps counts, because a colour set by hand is matched with the
 * theme that the master has when the next one arrives. Some checks ask which scheme colour a thing
 * follows, others which colour is shown in the end, and both can matter for one shape.
 */
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/changer/kslidethemecolorchanger.h"
#include "zenpando/theme/colour/colours_test.h"

#include "host/document/textlevels.h"
#include "host/drawing/contrast.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/package/package.h"

#include <QPainter>

using drawing::Fill;
using drawing::SchemeColorMapping;

// The mode is read back from the master and the page is painted as well, so a mode that is stored
// but not shown would fail, and so would the reverse.
TEST(MasterColors, eachModeGivesItsBackgroundAndIsFoundAgain)
{
    const Deck deck = ::deck().slide();
    _Master* master = deck.on(1).master();
    // Modes and places don't run in the same order: light 1 shows place 1, light 2 place 3, dark 1
    // place 0 and dark 2 place 2. The sequence 2, 0, 3, 1 changes the ground at each step, so no
    // step can pass on what the one before it left.
    for (const auto& [mode, slot] : {std::pair(2, 0), {0, 1}, {3, 2}, {1, 3}}) {
        ASSERT_EQ(applyThemeColorsToMaster(master, sea, mode), S_OK);
        int found = -1;
        EXPECT_EQ(KSlideThemeColorChanger::getBackgroundStyleIndex(master, &found), S_OK);
        EXPECT_EQ(found, mode);
        EXPECT_EQ(deck.painted(1).pixel(5, 5), sea[slot].rgb());
    }
}

// Each refused call is made on the same deck, and the saved bytes are compared once at the end, so
// a trace left by any of the four shows.
TEST(MasterColors, whatMakesNoSenseChangesNothing)
{
    const Deck deck = ::deck().slide();
    const QByteArray before = deck.saved();
    // One colour fewer than the twelve that this function demands.
    EXPECT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea.mid(1), 0), E_FAIL);
    // Mode 4 is the first value past BackgroundDark2, which is 3.
    EXPECT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea, 4), E_FAIL);
    // A short list is allowed in this function, so the refusal comes from the invalid second
    // colour. The valid red before it must not have been applied either.
    EXPECT_EQ(applyColorSchemeToMaster(deck.on(1).master(), {Qt::red, QColor()}, 0), E_FAIL);
    EXPECT_EQ(applyColorSchemeToMaster(nullptr, sea, 0), E_FAIL);
    EXPECT_EQ(deck.saved(), before);
}

// A page with a picture or a ground of its own was laid out for certain text colours, so its
// mapping must not follow the master's. Layout 3 has a mapping but no ground of its own and is the
// counterpart that does follow.
TEST(MasterColors, picturesAndOwnGroundsKeepTheirTextColours)
{
    const Deck deck = ::deck().slide().picture(plainImage(Qt::yellow));
    const Fill photo = deck.lastShape().drawing().picture();
    _Master& master = *deck.on(1).master();
    master.layout(1)->background().item(1)->setFill(photo);
    master.layout(2)->background().item(1)->setFill(Fill::solid(rgb(0x202020)));
    master.layout(2)->setColorMapping(SchemeColorMapping::dark());
    master.layout(3)->setColorMapping(SchemeColorMapping::light());
    deck.on(1).background().item(1)->setFill(photo);

    // The master turns dark here. The slide and layout 1 have a picture behind their words and
    // stay with the mapping for light grounds, while layout 3 gives up the light mapping it was
    // given above.
    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundDark1), S_OK);
    EXPECT_EQ(deck.on(1).colorMapping(), SchemeColorMapping::light());
    EXPECT_EQ(master.layout(1)->colorMapping(), SchemeColorMapping::light());
    EXPECT_EQ(master.layout(3)->colorMapping(), SchemeColorMapping::dark());
    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);
    // Now the other way round: the master is light again, but the words on layout 2 still lie on
    // 0x202020 and need the dark mapping.
    EXPECT_EQ(master.layout(2)->colorMapping(), SchemeColorMapping::dark());

    master.background().item(1)->setFill(photo);
    // With a picture on the master itself even a dark mode changes neither the picture nor the
    // mapping; only the colours are new.
    ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundDark2), S_OK);
    EXPECT_TRUE(master.background().item(1)->fill().hasBlip());
    EXPECT_EQ(master.colorMapping(), SchemeColorMapping::light());
}

// The brightness data is a list whose entries belong to the stops of the gradient by position, and
// the key in an entry names the background that it is meant for.
TEST(MasterColors, brightShapesFollowTheBackground)
{
    const Deck deck = ::deck().slide();
    Shape& glow = *deck.on(1).layout()->shapes().addShape("rect", 0, 0, 50, 50);
    glow.setFill(Fill::gradient({{accent(1), 0}, {accent(1), 1}}));
    glow.tags().add("OVO_VQ_SHAPE_UPDATE_BRIGHT", "1");
    // For dk2 the first stop gets 35, thus a brightness of 0.35. The second entry is a number and
    // no object, so the second stop keeps its colour. The third entry has no stop to go to and
    // must do no harm.
    glow.tags().add("OVO_VQ_SHAPE_BRIGHT_DATA", R"([{"dk2": 35}, 7, {"dk2": 10}])");

    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundDark2), S_OK);

    EXPECT_NEAR(glow.fill().stops()[0].color.brightness(), 0.35, 1e-4);
    EXPECT_EQ(glow.fill().stops()[1].color, accent(1));
    // The shape notes which background it was last fitted to.
    EXPECT_EQ(glow.tags().value("OVO_VQ_SHAPE_BGTYPE"), "dk2");
}

// Only the brightness of an accent may be moved to keep words readable: the accent stays the same
// one, the step can be undone, and a return to the first theme brings back the exact former
// colour.
TEST(MasterColors, textsInAnAccentStayReadable)
{
    const Deck deck = ::deck().slide(LayoutObject);
    _Master& master = *deck.on(1).master();
    Shape& body = deck.shape(1, 2);
    body.textFrame().textRange().setText("One\rTwo");
    body.textFrame().textRange().paragraph(2).paragraphFormat().setLevel(2);
    // start() counts from 1 and fontOf from 0. "One" and its paragraph mark take four characters,
    // so the second paragraph starts at 5 and the index is 4.
    const int second = body.textFrame().textRange().paragraph(2).start() - 1;
    // Asks anew at each call, since the colour comes from the master's text level and changes
    // without the shape being touched.
    const auto colorOfTwo = [&] { return fontOf(body, second, 1).color(); };

    // An accent that is pale among the colours of wine, and one that is dark there.
    for (const auto& [number, mode] : {std::pair(4, BackgroundLight1), {3, BackgroundDark1}}) {
        // The slight tint of 0.1 makes the colour differ from the plain accent, so a return to the
        // plain accent instead of the former colour would be noticed.
        const drawing::Color own = tinted(accent(number), 0.1);
        ASSERT_EQ(applyThemeColorsToMaster(&master, sea, mode), S_OK);
        // Must follow the change to sea, so that the colour is set under the theme against which
        // its readability is judged next.
        changeTextLevelColors(master, [&](const drawing::Color&) { return own; });
        ASSERT_EQ(colorOfTwo(), own);
        const QMap<QString, QByteArray> before = partsOf(deck.saved());

        // The call joins the step that is open in the tool and opens none itself, so begin and
        // commit around it are what undo takes back as one.
        deck.tool().begin();
        ASSERT_EQ(applyThemeColorsToMaster(&master, wine, mode), S_OK);
        deck.tool().commit("Colours");
        // Same accent as before, perhaps in another brightness; the contrast of 4.5 to 1 on the
        // next line is the usual demand for body text.
        EXPECT_EQ(colorOfTwo().getScheme(), own.getScheme());
        EXPECT_GE(contrastOf(body, second), 4.5f);

        ASSERT_EQ(deck.tool().undo(), S_OK);
        EXPECT_EQ(partsOf(deck.saved()), before);
        // Redo puts wine back first, because the next line checks the way from wine to sea and not
        // from sea to sea.
        ASSERT_EQ(deck.tool().redo(), S_OK);
        ASSERT_EQ(applyThemeColorsToMaster(&master, sea, mode), S_OK);
        EXPECT_EQ(colorOfTwo(), own);
    }
}

// Accent 2 can hardly be read on the light page even before the change. Such words are taken to
// lie on something darker, so fitting them to the page would spoil them.
TEST(MasterColors, textsThatLieOnSomethingElseThanThePageKeepTheirAccent)
{
    const Deck deck = ::deck().slide(LayoutObject);
    _Master& master = *deck.on(1).master();
    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);
    changeTextLevelColors(master, [](const drawing::Color&) { return accent(2); }); // pale, for a dark band
    ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundLight1), S_OK);
    // Serves only to look: the function is handed the colours of the levels one by one, checks
    // them and gives them back as they are.
    changeTextLevelColors(master, [](const drawing::Color& color) {
        EXPECT_EQ(color, accent(2));
        return color;
    });
}

// Accent 4 goes from a near white to a strong teal. A large sheet filled with it must go on
// looking like paper, yet keep following accent 4.
TEST(MasterColors, paleGroundsOfTheDesignStayPale)
{
    constexpr int quiet = 48; // between the channels
    QVector<QColor> pale = sea, vivid = wine;
    pale[7] = QColor(0xF0F0F4);
    // Its channels are 0, 157 and 166, which gives a lightness of 83 and 166 between the channels.
    // A sheet that took it unchanged would miss both limits below, 190 and 48.
    vivid[7] = QColor(0x009DA6);
    // Once as the plain accent and once already tinted by half, since a tint that is there must be
    // reckoned with too.
    for (const double tint : {0.0, 0.5}) {
        const Deck deck = ::deck().slide();
        _Master& master = *deck.on(1).master();
        ASSERT_EQ(applyThemeColorsToMaster(&master, pale, BackgroundLight1), S_OK);
        Shape& sheet = *deck.on(1).layout()->shapes().addShape("rect", 0, 60, 960, 480);
        sheet.setFill(Fill::solid(tinted(accent(4), tint)));

        ASSERT_EQ(applyThemeColorsToMaster(&master, vivid, BackgroundLight1), S_OK);

        const QRgb shown = shownOn(*deck.on(1).layout(), sheet.fill().color());
        EXPECT_EQ(indexOf(sheet.fill()), theme_color::Accent4);
        EXPECT_GT(QColor(shown).lightness(), 190);
        EXPECT_LT(BEAUTIFYDOCUMENT::chromaOf(shown), quiet);
    }
}

// Of a theme whose accents are all one blue, and of one that has light and dark the wrong way round.
TEST(MasterColors, whatSharedOneColourSharesOneAgainAndWhiteStaysWhite)
{
    // Places 4 to 9 are the six accents and get one blue. Dark 1 is white and light 1 is brown, so
    // the names of these places say the opposite of what they show.
    QVector<QColor> strange = sea;
    std::fill(strange.begin() + 4, strange.begin() + 10, QColor("#335b74"));
    strange[0] = Qt::white;
    strange[1] = "#7b4a2a";
    // The same must hold on both ways to new colours, through recolour and through
    // applyThemeColorsToMaster.
    for (const bool isSmart : {false, true}) {
        Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        ASSERT_EQ(applyThemeColorsToMaster(slide.master(), strange, BackgroundLight1), S_OK);
        // White at this moment, because dark 1 is white in this theme. If the ground kept its
        // place in the scheme, it would turn into the dark colour of wine.
        slide.layout()->background().item(1)->setFill(Fill::solid(drawing::Color(drawing::Color::Dark1)));
        std::vector<Shape*> cards;
        for (int number = 1; number <= 6; ++number)
            cards.push_back(&addCard(deck, {140.0 * number - 100, 200, 100, 80}, accent(number)));

        if (isSmart)
            ASSERT_EQ(recolour(slide, wine, BackgroundLight1), S_OK);
        else
            ASSERT_EQ(applyThemeColorsToMaster(slide.master(), wine, BackgroundLight1), S_OK);

        // Six accents that looked alike become six different ones in wine, so the cards would fall
        // apart if each just followed its number.
        for (const Shape* card : cards)
            EXPECT_EQ(shownOn(slide, card->fill().color()), shownOn(slide, cards.front()->fill().color()));
        EXPECT_GE(drawing::contrast(shownOn(slide, cards.front()->fill().color()), 0xFFFFFF), 4.5f);
        // The ground went over to light 1, by what it looked like and not by the name of its
        // place.
        EXPECT_EQ(deck.painted(1).pixel(5, 5), wine[1].rgb());
    }
}

// Colours set by hand are matched with the theme: a near match takes the accent, a tint or shade
// takes its hue, and colours foreign to the theme stay as they are.
TEST(MasterColors, whatHasAColourOfTheThemeByHandGoesWithIt)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    const Shape& like = addCard(deck, {40, 40, 100, 80}, rgb(0x0e7095));
    const Shape& red = addCard(deck, {200, 40, 100, 80}, rgb(0xff0000));
    const Shape& grey = addCard(deck, {360, 40, 100, 80}, rgb(0x404040));
    const drawing::Color pale = rgb(0x4892b2); // a quarter of it is white
    // The same pale colour stands first in words and then in a fill. What is decided for it at the
    // words must not keep the card from changing.
    deck.textBox("Words in it come first").lastShape().textFrame().textRange().font().setColor(pale);
    const Shape& tint = addCard(deck, {520, 40, 100, 80}, pale);
    const Shape& shade = addCard(deck, {680, 40, 100, 80}, rgb(0x2f7f9e));
    const Shape& words = deck.textBox("Letters hardly show a difference").lastShape();
    // The mask drops the alpha byte, and adding 14 then shifts the last channel, blue. Such a
    // distance still counts as the same colour.
    words.textFrame().textRange().font().setColor(rgb(int(sea[4].rgb() & 0xFFFFFF) + 14)); // of blue
    Shape& ground = *slide.background().item(1);
    // One stop belongs to the theme and the other is set by hand. If only the first one changed,
    // the gradient would run between two unrelated tones.
    ground.setFill(Fill::gradient({{drawing::Color(drawing::Color::Text1), 0}, {rgb(0x4a1916), 1}}));

    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), wine, BackgroundLight1), S_OK);

    EXPECT_EQ(shownOn(slide, like.fill().color()), wine[4].rgb());
    for (const Shape* one : {&tint, &shade})
        EXPECT_NEAR(QColor(shownOn(slide, one->fill().color())).hslHue(), wine[4].hslHue(), 3);
    EXPECT_EQ(shownOn(slide, words.textFrame().textRange().font().color()), wine[4].rgb());
    EXPECT_EQ(red.fill().color(), rgb(0xff0000));
    EXPECT_EQ(grey.fill().color(), rgb(0x404040));
    const drawing::Color rim = ground.fill().stops().last().color;
    EXPECT_EQ(rim.getScheme(), drawing::Color::Text1) << "the whole ground in one tone";
    // The rim now follows Text1, but with a brightness that keeps the luminance of the former dark
    // red.
    EXPECT_NEAR(drawing::relativeLuminance(shownOn(slide, rim)), drawing::relativeLuminance(0x4a1916), 0.01);
}

// The scheme is set on the master directly, as an older deck would bring it, with a dark navy in
// the place for light 2.
TEST(MasterColors, paleCardsAndTitlesInTheNavyForBandsGoWithAnOlderTheme)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    drawing::ThemeColorScheme scheme = slide.master()->colorScheme();
    scheme.setColor(drawing::Color::Light2, rgb(0x00007D));
    scheme.setColor(drawing::Color::Accent1, rgb(0x9999FF));
    ASSERT_EQ(slide.master()->setColorScheme(scheme), S_OK);
    // A tint of accent 1: from 0x99 to 0xCA is 49 of the 102 steps to white, about 48 percent. The
    // card must take the new hue at its old lightness of roughly 0.9.
    const Shape& card = addCard(deck, {40, 140, 300, 80}, rgb(0xCACAFF));
    const Font title = deck.textBox("Our survey").lastShape().textFrame().textRange().font();
    Font(title).setColor(rgb(0x00007D));

    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), wine, BackgroundLight1), S_OK);

    const QColor now(shownOn(slide, card.fill().color()));
    EXPECT_NEAR(now.hslHue(), wine[4].hslHue(), 3);
    EXPECT_NEAR(now.lightnessF(), QColor(0xCACAFF).lightnessF(), 0.03);
    // The navy stood in light 2 but was dark, so the title goes to dark 2; the light 2 of wine
    // would make it pale.
    EXPECT_EQ(shownOn(slide, title.color()), wine[drawing::Color::Dark2].rgb());
}

// The edge and the effect of a run have colours of their own in the XML, apart from the fill of
// the letters. Both must come to follow the accent, though the letters are grey and stay out of
// it.
TEST(MasterColors, theEdgeOfLettersGoesWithTheirShadow)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    deck.textBox("Thank you").lastShape().textFrame().textRange().font().setColor(rgb(0xb2b2b2));
    // Finds the last run's properties anew at each use instead of holding a node over the changes
    // in between.
    const auto letters = [&] { return package::findNamed(slide.part()->root(), "a:rPr").back(); };
    const auto add = [&](pugi::xml_node parent, QRgb color) {
        package::Journal& journal = slide.journal();
        // The attribute takes six hex digits without the # that QColor puts in front.
        journal.setAttribute(journal.insert(journal.insert(parent, "a:solidFill"), "a:srgbClr"), "val",
                             QColor(color).name().mid(1).toStdString());
    };
    // These nodes are written straight into the slide's part, past the shape's own methods, so the
    // writing is wrapped in a change of the tool.
    ASSERT_EQ(deck.tool().change([&] {
        // A factor of 130 divides the brightness by 1.3. The edge is thus a darker shade of the
        // accent, and the effect on the next line has the accent itself.
        add(slide.journal().insert(letters(), "a:ln"), sea[4].darker(130).rgb());
        add(slide.journal().insert(letters(), "a:effectLst"), sea[4].rgb());
        return S_OK;
    }),
              S_OK);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), wine, BackgroundLight1), S_OK);
    for (const char* part : {"a:ln", "a:effectLst"})
        EXPECT_STREQ(letters().child(part).child("a:solidFill").child("a:schemeClr").attribute("val").value(),
                     "accent1")
            << part;
}

// The new accent is much lighter than the old shade. Darkening a light violet to the same depth
// could give a far stronger colour than the shade ever was.
TEST(MasterColors, aDarkShadeOfAnAccentIsNoMoreVividInALightOne)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    addCard(deck, {40, 40, 100, 80}, accent(1));
    // The shade is 40 percent darker than accent 1 and is given to the card by hand, so the link
    // to the accent has to be found by its look.
    const QRgb dark = drawing::withBrightness(sea[4].rgb(), -0.4);
    const Shape& shade = addCard(deck, {200, 40, 100, 80}, rgb(int(dark & 0xFFFFFF)));
    QVector<QColor> violet = wine;
    violet[4] = QColor(0xa78bfa);

    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), violet, BackgroundLight1), S_OK);

    const QRgb now = shownOn(slide, shade.fill().color());
    EXPECT_NEAR(QColor(now).hslHue(), violet[4].hslHue(), 5);
    // The distance between the channels may grow by 4 at most, which leaves room for rounding.
    EXPECT_LE(BEAUTIFYDOCUMENT::chromaOf(now), BEAUTIFYDOCUMENT::chromaOf(dark) + 4);
}

// Among the things this test adds, only the two tones of the picture use accent 1. That use must
// be enough for a shade set by hand to go along.
TEST(MasterColors, aShadeOfAnAccentGoesWithArtInItsTones)
{
    Deck deck = ::deck().slide().picture(plainImage(Qt::gray));
    _Slide& slide = deck.on(1);
    drawing::AbstractShape& art = deck.lastShape().drawing();
    Fill toned = art.picture();
    // The effects are set on a copy of the picture, so it has to be handed back to the shape
    // afterwards.
    toned.mutableBlip().setEffects({{drawing::BlipEffect::Kind::Duotone, 0, 0, accent(1), rgb(0xffffff)}});
    art.setPicture(toned);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    const Shape& shade = addCard(deck, {200, 40, 100, 80}, rgb(0x2f7f9e));

    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), wine, BackgroundLight1), S_OK);

    EXPECT_NEAR(QColor(shownOn(slide, shade.fill().color())).hslHue(), wine[4].hslHue(), 3);
}

// A grey made from Text1 depends on how dark the text colour is. Over a lighter dark 1 the same
// brightness would give paler words, so the brightness has to be fitted.
TEST(MasterColors, greyWordsStayAsDarkAsTheyWere)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    const Shape& card = addCard(deck, {40, 40, 300, 80}, rgb(0xffffff));
    drawing::Color grey(drawing::Color::Text1);
    grey.setBrightness(0.35);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    card.textFrame().textRange().setText("A grey sentence");
    card.textFrame().textRange().font().setColor(grey);
    const auto lightness = [&] {
        return drawing::relativeLuminance(shownOn(slide, card.textFrame().textRange().font().color()));
    };
    const float former = lightness();
    QVector<QColor> brown = wine;
    brown[0] = QColor("#4a352c");
    // Four rounds there and back would add up small errors. Under brown the luminance may be off
    // by 0.03, but back in sea it must be within 0.01 of the start each time.
    for (int round = 0; round < 4; ++round) {
        ASSERT_EQ(applyThemeColorsToMaster(slide.master(), brown, BackgroundLight1), S_OK);
        EXPECT_NEAR(lightness(), former, 0.03);
        ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
        EXPECT_NEAR(lightness(), former, 0.01);
    }
}

// The card has wine's first accent by hand while the theme is sea. Once wine is applied the two
// look the same, and a match made then would carry the card off with the next theme.
TEST(MasterColors, aColourThatIsOnlyLikeATriedThemeStays)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    const drawing::Color chosen = rgb(int(wine[4].rgb() & 0xFFFFFF));
    const Shape& card = addCard(deck, {40, 40, 100, 80}, chosen);
    for (const QVector<QColor>& tried : {wine, sea, wine})
        ASSERT_EQ(applyThemeColorsToMaster(slide.master(), tried, BackgroundLight1), S_OK);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    // The colour must still be the plain value and not a scheme colour that merely looks like it.
    EXPECT_EQ(card.fill().color(), chosen);
}

// Of a cover in the blue of "dark 1", and a slide whose sheet hides it.
TEST(MasterColors, aStrongGroundStaysStrong)
{
    // Dark 1 is a bright blue here, so a ground in it is a strong one. In wine and sea the first
    // accent takes over that part, not their dark 1.
    QVector<QColor> strange = sea;
    strange[0] = "#4285f4";
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    ASSERT_EQ(applyThemeColorsToMaster(&master, strange, BackgroundLight1), S_OK);
    master.background().item(1)->setFill(Fill::solid(drawing::Color(drawing::Color::Dark1)));
    // From the second round on the ground is already in accent 1, and it must neither go back to
    // dark 1 nor wander to another accent.
    for (const QVector<QColor>& colors : {wine, sea, wine}) {
        ASSERT_EQ(applyThemeColorsToMaster(&master, colors, BackgroundLight1), S_OK);
        EXPECT_EQ(deck.painted(1).pixel(5, 5), colors[4].rgb());
    }
    // Same colours but another mode: that is a choice of ground and outranks the strong one.
    ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundDark1), S_OK); // another ground was chosen
    EXPECT_EQ(deck.painted(1).pixel(5, 5), wine[0].rgb());
}

// The panel's blue is that of dark 1, set by hand. Matched by place alone it would take the text
// colour of wine; as a large strong area it goes to accent 1.
TEST(MasterColors, aPanelThatWasGivenTheStrongColourOfTextsStaysStrong)
{
    QVector<QColor> strange = sea;
    strange[0] = "#4285f4";
    Deck deck = ::deck().slide();
    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), strange, BackgroundLight1), S_OK);
    const Shape& panel = deck.shape().at(0, 0, 960, 200).fill(rgb(0x4285F4)).lastShape();
    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), wine, BackgroundLight1), S_OK);
    EXPECT_EQ(panel.fill().color(), accent(1));
}

// One navy stands in dark 2 and in accent 2, so a colour set by hand fits both. For the ground of
// a page dark 2 wins.
TEST(MasterColors, aDarkPageStaysDarkThoughAnAccentHadItsColour)
{
    QVector<QColor> navy = sea;
    navy[drawing::Color::Dark2] = navy[drawing::Color::Accent2] = "#243a5e";
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), navy, BackgroundLight1), S_OK);
    slide.layout()->background().item(1)->setFill(Fill::solid(rgb(0x243A5E)));
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), wine, BackgroundLight1), S_OK);
    EXPECT_EQ(deck.painted(1).pixel(5, 5), wine[drawing::Color::Dark2].rgb());
}

// The master has its ground from the scheme and the layout has the same 0x191919 by hand. Both
// must end in dark 1, or pages that looked alike would differ.
TEST(MasterColors, pagesOfOneGroundGoOnSharingItThoughSomeHaveItByHand)
{
    const Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    QVector<QColor> black = sea;
    black[drawing::Color::Dark1] = "#191919";
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), black, BackgroundLight1), S_OK);
    slide.master()->background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Dark1)));
    slide.layout()->background().item(1)->setFill(drawing::Fill::solid(rgb(0x191919)));
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), wine, BackgroundLight1), S_OK);
    EXPECT_EQ(deck.painted(1).pixel(5, 5), wine[drawing::Color::Dark1].rgb());
}

// Applying the colours that the master already has must not reset a ground in accent 1. The list
// does so twice, and only the change of mode in its last entry brings dark 1.
TEST(MasterColors, aStrongGroundStaysWhenTheDecksOwnColoursAreChosen)
{
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundLight1), S_OK);
    master.background().item(1)->setFill(Fill::solid(accent(1)));
    for (const auto& [mode, slot] : {std::pair(BackgroundLight1, 4), {BackgroundLight1, 4}, {BackgroundDark1, 0}}) {
        ASSERT_EQ(applyThemeColorsToMaster(&master, wine, mode), S_OK);
        EXPECT_EQ(deck.painted(1).pixel(5, 5), wine[slot].rgb());
    }
}

// Background2 means dark 2 in a dark mode, a strong blue in this theme. The change to a light mode
// keeps the ground strong and moves it to an accent on which light letters can be read.
TEST(MasterColors, aStrongGradientBehindAllSlidesTakesTheNewColourThatBearsItsLetters)
{
    QVector<QColor> strange = sea;
    strange[2] = "#1f86c4";
    QVector<QColor> paleFirst = wine;
    // This orange reaches only about 1.8 to 1 against white, too little for letters. The former
    // first accent now stands second, and that is the one to be taken.
    paleFirst[drawing::Color::Accent1] = "#f4b860";
    paleFirst[drawing::Color::Accent2] = wine[drawing::Color::Accent1];
    for (const auto& [coming, number] : {std::pair(wine, 1), {paleFirst, 2}}) {
        const Deck deck = ::deck().slide();
        _Master& master = *deck.on(1).master();
        ASSERT_EQ(applyThemeColorsToMaster(&master, strange, BackgroundDark1), S_OK);
        const drawing::Color ground(drawing::Color::Background2);
        master.background().item(1)->setFill(Fill::gradient({{tinted(ground, 0.3), 0}, {tinted(ground, -0.3), 1}}));
        ASSERT_EQ(applyThemeColorsToMaster(&master, coming, BackgroundLight1), S_OK);
        const Fill fill = master.background().item(1)->fill();
        ASSERT_EQ(fill.stops().size(), 2);
        // The stops keep their own brightness of 0.3 and -0.3; only the colour under them is
        // exchanged.
        EXPECT_EQ(fill.stops()[0].color, tinted(accent(number), 0.3));
        EXPECT_EQ(master.colorMapping(), SchemeColorMapping::dark()) << "for the light letters";
    }
}

// White patches on the page are covers and should vanish into it. When the page turns dark they
// must take its colour, or they would stand out as bright boxes.
TEST(MasterColors, whatCouldNotBeToldFromThePageStillCannot)
{
    const Deck deck = ::deck().slide();
    SlideBase& layout = *deck.on(1).layout();
    Shape& photo = *layout.shapes().addShape("rect", 0, 0, 300, 540);
    photo.setFill(Fill::solid(rgb(0xA08060)));
    // It covers the whole photo, 300 wide, and reaches 100 further onto the page, where its edge
    // can't be seen as long as both have one colour.
    Shape& sheet = *layout.shapes().addShape("rect", 0, 0, 400, 540); // lets the photo fade, and ends on the page
    sheet.setFill(Fill::solid(rgb(0xFFFFFF, 0.05)));
    Shape& mark = *layout.shapes().addShape("rect", 600, 10, 40, 40);
    mark.setFill(Fill::solid(rgb(0xFFFFFF)));
    // An outline would make the patches visible whatever their fill.
    for (Shape* shape : {&photo, &sheet, &mark})
        shape->lineFormat().setVisible(false);

    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundDark2), S_OK);

    // The alpha is left out, since the sheet stays slightly transparent; that is checked
    // separately below.
    for (const Shape* shape : {&sheet, &mark})
        EXPECT_EQ(shownOn(layout, shape->fill().color()) & RGB_MASK, sea[2].rgb() & RGB_MASK);
    EXPECT_NEAR(sheet.fill().transparency(), 0.05, 1e-3);
}

// Ground, bar and star all have a hue of about 355 degrees. The bar is a darker shade of the
// ground and goes with it, whereas the star, with a lightness of 127 against 56, is a colour in
// its own right.
TEST(MasterColors, barsInAShadeOfTheGroundGoWithIt)
{
    const Deck deck = ::deck().slide(LayoutBlank);
    _Master& master = *deck.on(1).master();
    master.background().item(1)->setFill(Fill::solid(rgb(0x5E1218)));
    Shape& bar = *master.shapes().addShape("rect", 0, 0, 20, 540);
    bar.setFill(Fill::solid(rgb(0x3D0A0E)));
    Shape& star = *master.shapes().addShape("star5", 900, 20, 40, 40);
    star.setFill(Fill::solid(rgb(0xD9262E)));

    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundDark2), S_OK);
    // The bar is 20 wide, so x = 5 lies on it and x = 200 on the open ground.
    const QColor ground = deck.painted(1).pixelColor(200, 200), side = deck.painted(1).pixelColor(5, 200);
    EXPECT_LT(side.lightness(), ground.lightness());
    EXPECT_NEAR(side.hslHue(), ground.hslHue(), 5);
    EXPECT_EQ(star.fill().color(), rgb(0xD9262E));
}

// The three accents share the hue 240 and differ only in lightness, about 62, 178 and 217. In sea
// they are separate colours, so art that followed the numbers would lose its unity.
TEST(MasterColors, artInShadesOfOneHueStaysSo)
{
    const Deck deck = ::deck().slide(LayoutBlank);
    _Master& master = *deck.on(1).master();
    QVector<QColor> blues = sea;
    blues[4] = "#00007d", blues[5] = "#9999cc", blues[6] = "#cccce6";
    ASSERT_EQ(applyThemeColorsToMaster(&master, blues, BackgroundLight1), S_OK);
    std::vector<Shape*> art;
    for (const int step : {1, 2, 3}) {
        art.push_back(master.shapes().addShape("rect", 100 * step, 0, 100, 100));
        art.back()->setFill(Fill::solid(accent(step)));
    }

    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);

    // Compares each piece with the one before it: the hue may differ by 5 degrees and the
    // lightness must still rise.
    for (size_t step : {1, 2}) {
        const QColor color = shownOn(master, art[step]->fill().color());
        const QColor darker = shownOn(master, art[step - 1]->fill().color());
        EXPECT_NEAR(color.hslHue(), darker.hslHue(), 5);
        EXPECT_GT(color.lightness(), darker.lightness());
    }
}

// The dark places hold light colours and the light places dark ones. The card in light 2 is
// therefore dark, and the dot in accent 6 is pale and easily seen on it.
TEST(MasterColors, dotsOnADarkCardStayClearWhereTheThemeHadItsColoursTurnedRound)
{
    using drawing::Color;
    const Deck deck = ::deck().slide(LayoutBlank);
    _Master& master = *deck.on(1).master();
    drawing::ThemeColorScheme scheme = master.colorScheme();
    for (const auto& [slot, color] : {std::pair(Color::Dark1, 0xFFFFFF),
                                      {Color::Light1, 0x202426},
                                      {Color::Dark2, 0xF3F3F3},
                                      {Color::Light2, 0x2B3235},
                                      {Color::Accent6, 0xBAF8FF}})
        scheme.setColor(slot, rgb(color));
    ASSERT_EQ(master.setColorScheme(scheme), S_OK);
    master.shapes().addShape("rect", 100, 100, 300, 200)->setFill(Fill::solid(Color(Color::Light2)));
    Shape& dot = *master.shapes().addShape("ellipse", 110, 110, 12, 12);
    dot.setFill(Fill::solid(accent(6)));

    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundDark2), S_OK);

    // The dot keeps the plain accent, with no brightness added, because it is judged by the card
    // beneath it and not by the page.
    EXPECT_EQ(dot.fill().color(), accent(6));
}

// The card is a grey made from Text1 with a tint of 0.35. A tint that keeps the full saturation of
// a dark blue would show a clear blue instead.
TEST(MasterColors, greysDontBecomeBluesBesideADarkBlue)
{
    Deck deck = ::deck().slide();
    Shape& card =
        deck.shape().at(100, 100, 100, 100).fill(tinted(drawing::Color(drawing::Color::Text1), 0.35)).lastShape();
    QVector<QColor> night = sea;
    night[0] = "#0a1a50";

    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), night, BackgroundLight1), S_OK);

    const QColor shown(shownOn(deck.on(1), card.fill().color()));
    // The new text colour itself has 80 - 10 = 70 between blue and red, and the tint must stay
    // below that. Lightened at full saturation it would have about 184.
    EXPECT_LT(shown.blue() - shown.red(), 70);
}

// A soft play of greys is part of a light ground and must survive unchanged as long as the ground
// stays light. On a dark one the light grey would swallow light words, so there the fill becomes
// plain.
TEST(MasterColors, lightsOnTheGroundStay)
{
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    Shape& background = *master.background().item(1);
    const drawing::Color ground(drawing::Color::Background1);
    background.setFill(Fill::gradient({{rgb(0xD9D9D9), 0}, {tinted(ground, -0.05), 1}}));
    const Fill lit = background.fill();

    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);
    EXPECT_EQ(background.fill(), lit);
    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundDark1), S_OK);
    EXPECT_EQ(background.fill().kind(), drawing::FillType::Solid) << "made for dark words";
}

// This mapping swaps the two dark places of the usual dark one, so Background1 already means dark
// 2. The mode asks for just that, and the gradient needs no change.
TEST(MasterColors, anOlderMasterKeepsItsGradient)
{
    using drawing::Color;
    const Deck deck = ::deck().slide(LayoutBlank);
    _Master& master = *deck.on(1).master();
    SchemeColorMapping older = SchemeColorMapping::dark();
    older.setMapping(Color::Background1, Color::Dark2);
    older.setMapping(Color::Background2, Color::Dark1);
    ASSERT_EQ(master.setColorMapping(older), S_OK);
    const Color ground(Color::Background1);
    Shape& background = *master.background().item(1);
    // Both stops up to the middle have the same colour, so the pixel near the corner can be
    // compared exactly.
    background.setFill(Fill::gradient({{ground, 0}, {ground, 0.5}, {tinted(ground, -0.5), 1}}));
    const Fill former = background.fill();

    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundDark2), S_OK);
    EXPECT_EQ(background.fill(), former);
    EXPECT_EQ(deck.painted(1).pixel(5, 5), sea[Color::Dark2].rgb());
}

// Green letters have to become lighter on a dark page without losing their green, once with white
// around them in the picture and once with nothing.
TEST(MasterColors, logosOnLayoutsTurnLightOnADarkPageAndBack)
{
    const Deck deck = ::deck().slide();
    SlideBase& layout = *deck.on(1).layout();
    std::vector<const Shape*> logos;
    for (const QColor ground : {Qt::white, Qt::transparent}) {
        QImage logo(400, 120, QImage::Format_ARGB32);
        logo.fill(ground);
        // The painter is a temporary that ends with its statement, so none is still at work when
        // the image is made into a picture. Against black the green has a contrast of only about
        // 3.5 to 1.
        for (int letter = 0; letter < 6; ++letter)
            QPainter(&logo).fillRect(20 + 60 * letter, 30, 24, 60, QColor(0x007439)); // seen on black, but dull
        logos.push_back(layout.shapes().addPicture(drawing::PictureAtom::fromImage(logo),
                                                   {740, 20 + 80.0 * double(logos.size()), 200, 60}));
    }
    // Taken before the first change, as the way back must restore the very same pictures and not
    // just similar ones.
    const std::vector<Fill> originals{logos[0]->drawing().picture(), logos[1]->drawing().picture()};
    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundDark1), S_OK);
    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    for (const int top : {20, 100}) {
        // The picture is shown at half size, so the first letter lies between 10 and 22 from the
        // left and 15 and 45 from the top. The point 16, 30 is in its middle, and x = 730 is on
        // the page beside the picture.
        const QRgb letter = page.pixel(740 + 16, top + 30);
        EXPECT_GE(drawing::contrast(letter, page.pixel(730, top + 30)), drawing::readableContrast);
        EXPECT_GT(qGreen(letter), qRed(letter) + 40);
    }
    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundLight1), S_OK);
    for (size_t i = 0; i < logos.size(); ++i)
        EXPECT_EQ(logos[i]->drawing().picture(), originals[i]);
}

// The image has no transparency, so its white margin would show as a box once the page is dark.
// The turn by 30 degrees makes sure that this is also solved for a picture that lies askew.
TEST(MasterColors, aStrokeOfTheBrushHasNoWhiteBoxAroundItOnADarkPage)
{
    const Deck deck = ::deck().slide();
    QImage stroke(800, 24, QImage::Format_RGB32);
    stroke.fill(Qt::white);
    QPainter(&stroke).fillRect(20, 8, 760, 8, QColor(0x1F3A7A));
    Shape& rule =
        *deck.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(stroke), {80, 260, 800, 24});
    rule.setRotation(30);
    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundDark1), S_OK);
    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // The centre is at 480, 272. This point is 8 above it, which makes about 7 across the turned
    // picture: outside the stroke, which reaches 4, but within the margin, which reaches 12.
    EXPECT_EQ(page.pixel(480, 264), page.pixel(480, 200));
    EXPECT_GT(drawing::contrast(page.pixel(480, 272), page.pixel(480, 200)), 1.5);
}

// The sign is black on a transparent image and ends 30 to the left of the place for words. It must
// be made visible just as a logo is.
TEST(MasterColors, aSignBesideAPlaceForWordsIsSeenOnADarkPage)
{
    const Deck deck = ::deck().slide(LayoutObject);
    Shapes& shapes = deck.on(1).layout()->shapes();
    shapes.item(2)->setFrame({600, 260, 300, 40}); // for a name
    QImage sign(80, 80, QImage::Format_ARGB32);
    sign.fill(Qt::transparent);
    QPainter(&sign).fillRect(20, 10, 40, 70, Qt::black);
    shapes.addPicture(drawing::PictureAtom::fromImage(sign), {490, 240, 80, 80});
    ASSERT_EQ(applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundDark1), S_OK);
    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // On the page the black part runs from 510 to 550 across and from 250 to 320 down, so the
    // first point is on it and the second on the page to its left.
    EXPECT_GE(drawing::contrast(page.pixel(530, 280), page.pixel(480, 280)), drawing::readableContrast);
}

// The words are pale by hand and not through the mapping, so the change to dark text colours
// doesn't reach them by itself. On white their 0xB8C4E0 would have a contrast of only about 1.8 to
// 1.
TEST(MasterColors, wordsOnTheMasterCanBeReadOnANewGround)
{
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    master.background().item(1)->setFill(Fill::solid(rgb(0x00093A)));
    Shape& words = *master.shapes().addTextBox(600, 500, 300, 24);
    words.textFrame().textRange().setText("Spring workshop");
    fontOf(words).setColor(rgb(0xB8C4E0));
    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);
    EXPECT_GE(drawing::contrast(fontOf(words).color().toRgb(master.themeAgent().interpreter()), 0xFFFFFFFF),
              drawing::readableContrast);
}
