/*
 * Draws small slides, recolours them inside changeColors and checks which fills keep their former
 * RGB value. Most cases are entries of one table, which inAnotherLook draws, recolours and reads
 * back. The tests after it build their own decks where the form of a shape, its outline, the
 * colour of words or the theme itself matters. Every test creates its TestRuntime and calls
 * testApplication before it makes a deck. Many cases come in pairs that differ in one detail, one
 * that stays and one that follows, so that a rule that grows too wide fails as well as one that
 * grows too narrow.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

namespace
{

// The frame is left, top, width and height. The fill is compared as a whole QRgb later, so it is
// written with its alpha of FF.
struct Drawn {
    QRectF frame;
    QRgb fill;
    QString text;
};

// As every change of a look does it to what was coloured by hand.
std::vector<QRgb> inAnotherLook(const std::vector<Drawn>& drawn)
{
    Deck made = deck().slide();
    std::vector<Shape*> shapes;
    for (const Drawn& one : drawn) {
        shapes.push_back(&made.shape().text(one.text).lastShape());
        shapes.back()->setFrame(one.frame);
        shapes.back()->setFill(Fill::solid(Color::fromRgb(one.fill)));
    }
    // The recolouring is passed as a function, so that changeColors has the slide before and after
    // it. Its result has to be S_OK, else the colours read below would say nothing about the
    // rules.
    EXPECT_EQ(changeColors(made,
                           [&] {
                               // The first shape gets accent 1, the second accent 2 and so on.
                               // Every fill is overwritten, so one that comes back with its old
                               // value was restored. Themes have six accents, so a list should
                               // have no more than six shapes.
                               for (size_t i = 0; i < shapes.size(); ++i)
                                   shapes[i]->setFill(Fill::solid(accent(1 + int(i))));
                               return S_OK;
                           }),
              S_OK);
    std::vector<QRgb> colors;
    // A fill may refer to the theme by now, so it is resolved through the interpreter of the slide
    // before it can be compared with a plain RGB value. The colours keep the order of `drawn`, by
    // which the callers index them.
    for (const Shape* shape : shapes)
        colors.push_back(shape->fill().color().toRgb(made.on(1).themeAgent().interpreter()));
    return colors;
}

} // namespace

TEST(SignalColors, stayAndOthersFollowTheLook)
{
    const TestRuntime runtime;
    testApplication();
    // The pale ones are pale enough for cards and still have levels: paleRed has a hue of about
    // 354, paleOrange 29, paleYellow 49 and paleGreen 96. paleBlue with 209 is off the scale. Lime
    // with 73 already counts as green, and yellow with 47 and orange with 31 lie on either side of
    // the border at 36.
    constexpr QRgb petrol = 0xFF0B3C49, sand = 0xFFF2E6D0, paleRed = 0xFFF8D7DA, paleOrange = 0xFFFFE5CC,
                   paleYellow = 0xFFFFF8D6, paleBlue = 0xFFD6E6F5, paleGreen = 0xFFE2F0D9, red = 0xFFC62828,
                   rose = 0xFFFDECEA, yellow = 0xFFFFC800, lime = 0xFF8DB600, orange = 0xFFF07D00, blue = 0xFF0050A0,
                   black = 0xFF1A1A1A, grey = 0xFFCFCFCF, violet = 0xFF8E6BA8;
    // Three equal cards below each other, so their order on the slide is that of the arguments.
    // "Stop" stands on the first one, so that one must not be in a strong red, orange or yellow
    // where a case is about the levels alone.
    const auto cards = [](QRgb first, QRgb second, QRgb third) {
        return std::vector<Drawn>{{{40, 100, 200, 60}, first, "Stop"},
                                  {{40, 200, 200, 60}, second, "Ask"},
                                  {{40, 300, 200, 60}, third, "Note"}};
    };
    // Pairs show the borders. Pale green, yellow, orange falls step by step and stays; yellow,
    // green, orange has the same levels out of order and changes. Pale red, blue, yellow changes,
    // as blue has no level. The numbered palette has a red, but also a blue and a violet, and its
    // five colours are too few for a spectrum of seven. For the lamps, the grey one has its centre
    // at 205, 125, inside the black box from 40, 100 to 240, 150, and so stays with the lit ones.
    const struct {
        const char* about;
        std::vector<Drawn> drawn;
        // Holds for every shape of the case: with false, not one may come back in its old colour.
        // A slide on which some stay and others change can't be put into this table.
        bool stay;
    } cases[] = {
        {"samples",
         {{{40, 100, 300, 200}, petrol, "Deep #0B3C49"}, {{340, 100, 90, 200}, sand, "242 / 230 / 208"}},
         true},
        {"bare samples",
         {{{40, 100, 50, 50}, petrol, ""},
          {{140, 100, 50, 50}, sand, ""},
          {{240, 100, 50, 50}, orange, ""},
          {{340, 100, 50, 50}, black, ""},
          {{500, 100, 200, 90}, orange, "Honey"}}, // and what it is about
         true},
        {"samples of roux",
         {{{40, 100, 50, 50}, 0xFFFBF0D2, ""},
          {{40, 180, 50, 50}, 0xFFE6C67C, ""},
          {{40, 260, 50, 50}, 0xFF8A5426, ""},
          {{200, 260, 300, 50}, 0xFF8A5426, "Brown, 15 minutes"}},
         true},
        {"discs",
         {{{40, 100, 50, 50}, petrol, ""},
          {{140, 100, 50, 50}, sand, "2"},
          {{240, 100, 50, 50}, orange, "3"},
          {{340, 100, 50, 50}, black, "4"}},
         false},
        {"no samples", {{{40, 100, 300, 200}, petrol, "Deep"}, {{340, 100, 90, 200}, sand, "Sand"}}, false},
        {"levels", cards(paleRed, paleOrange, paleYellow), true},
        {"levels without a red", cards(paleGreen, paleYellow, paleOrange), true},
        {"three warm colours", cards(paleYellow, paleGreen, paleOrange), false},
        {"bars that grow louder",
         {{{40, 360, 90, 40}, lime, "30 dB"},
          {{150, 300, 90, 100}, yellow, "60 dB"},
          {{260, 240, 90, 160}, orange, "90 dB"},
          {{370, 180, 90, 220}, red, "105 dB"}},
         true},
        {"a scale from lime", cards(lime, yellow, red), true},
        {"a key",
         {{{40, 100, 200, 20}, orange, ""}, {{40, 200, 90, 20}, orange, "grau = fertig, orange = offen"}},
         true},
        {"what a key calls yellow",
         {{{40, 100, 130, 90}, 0xFFFDE3B3, "Medikamente"}, {{40, 300, 400, 20}, 0xFFFDE3B3, "Gelb = am Tag"}},
         true},
        {"a line in a key",
         {{{40, 100, 200, 20}, orange, ""}, {{40, 200, 90, 20}, orange, "Orange line = open"}},
         true},
        {"rows that a note explains",
         {{{40, 100, 200, 20}, orange, ""}, {{40, 200, 90, 20}, orange, "Orange rows: they differ most"}},
         true},
        {"what a sentence speaks of",
         {{{40, 100, 30, 30}, orange, ""}, {{40, 200, 90, 20}, orange, "Each orange dot is a hive"}},
         true},
        {"what a sentence counts",
         {{{40, 100, 30, 30}, orange, ""}, {{40, 200, 90, 20}, orange, "Nur die beiden orangen ändern sich"}},
         true},
        {"the odd ones",
         {{{40, 100, 158, 42}, violet, "Key"},
          {{240, 150, 158, 42}, 0xFFF4A0A0, "String"},
          {{440, 200, 158, 42}, violet, "Bridge"},
          {{640, 250, 177, 42}, 0xFFF4A0A0, "Only the red ones change"}},
         true},
        {"a map",
         {{{40, 100, 400, 12}, 0xFF9DC3E6, ""},
          {{40, 130, 90, 20}, 0xFF9DC3E6, "River Ash"},
          {{300, 200, 200, 120}, 0xFFC5E0B3, "Denby Wood"}},
         true},
        {"a single river", {{{40, 100, 400, 12}, 0xFF9DC3E6, ""}, {{40, 118, 90, 20}, 0xFF9DC3E6, "River Ash"}}, true},
        {"a lake that is no map",
         {{{40, 100, 400, 12}, 0xFF9DC3E6, ""},
          {{40, 130, 90, 20}, 0xFF9DC3E6, "Lake Street"},
          {{300, 200, 200, 120}, 0xFFC5E0B3, "Denby"}},
         false},
        {"a grey in a key", {{{40, 100, 200, 20}, grey, ""}, {{40, 200, 90, 20}, grey, "grey = subject"}}, true},
        {"lamps that are out",
         {{{40, 100, 200, 50}, black, ""},
          {{50, 105, 40, 40}, red, ""},
          {{95, 105, 40, 40}, yellow, ""},
          {{140, 105, 40, 40}, lime, ""},
          {{185, 105, 40, 40}, grey, ""}},
         true},
        {"a fruit", {{{40, 100, 200, 20}, orange, ""}, {{40, 200, 90, 20}, orange, "Orange und Apfel"}}, false},
        {"named signs",
         {{{40, 100, 200, 80}, blue, "Usa el azul"},
          {{60, 110, 30, 10}, black, ""}, // which is drawn on it
          {{300, 100, 90, 90}, lime, "No uses el verde"}},
         true},
        {"a white one among named ones",
         {{{40, 100, 158, 82}, yellow, "Caixa amarela"}, {{240, 100, 158, 82}, 0xFFFFFFFF, "Saco branco"}},
         true},
        {"a white one in another language",
         {{{40, 100, 158, 82}, yellow, "Gele doos"}, {{240, 100, 158, 82}, 0xFFFFFFFF, "Zak: wit"}},
         true},
        {"a black one", {{{240, 100, 158, 82}, 0xFF333333, "BLACK BIN"}}, true},
        {"a box for what is sorted", {{{240, 100, 158, 82}, 0xFF333333, "Sort your paper"}}, false},
        {"one beside named ones",
         {{{40, 100, 158, 82}, blue, "Azul: poco, rojo: mucho"},
          {{240, 100, 158, 82}, red, "Lado izquierdo"},
          {{440, 100, 170, 73}, violet, "Pulmones"}},
         true},
        {"a palette", cards(paleRed, paleBlue, paleYellow), false},
        {"numbers in a palette",
         {{{40, 100, 40, 40}, orange, "1"},
          {{140, 100, 40, 40}, violet, "2"},
          {{240, 100, 40, 40}, lime, "3"},
          {{340, 100, 40, 40}, blue, "4"},
          {{440, 100, 40, 40}, red, "5"}},
         false},
        {"bars of two kinds",
         {{{40, 100, 200, 30}, violet, ""}, {{260, 100, 90, 30}, blue, ""}, {{40, 150, 120, 30}, violet, ""}},
         true},
        {"the last step of a funnel",
         {{{40, 100, 400, 40}, 0xFF102A50, "Seen"},
          {{90, 150, 300, 40}, 0xFF1E4A88, "Asked"},
          {{140, 200, 200, 40}, 0xFF3A78C8, "Tried"},
          {{190, 250, 100, 40}, violet, "Bought"}},
         true},
        {"planets",
         {{{40, 100, 200, 200}, orange, "Jupiter"},
          {{260, 120, 120, 120}, violet, "Uranus"},
          {{400, 140, 70, 70}, blue, "Earth"},
          {{490, 150, 40, 40}, lime, "Pluto"}},
         true},
        {"a cross", {{{40, 130, 90, 30}, blue, ""}, {{70, 100, 30, 90}, blue, ""}}, true},
        {"a pale hand", {{{40, 130, 90, 80}, paleOrange, ""}, {{60, 90, 20, 60}, paleOrange, ""}}, true},
        {"a warning", {{{40, 200, 600, 90}, rose, ""}, {{60, 210, 60, 60}, red, "!"}}, true},
        {"a sign", {{{60, 210, 60, 60}, yellow, "!"}}, true},
        {"words of a sign", {{{60, 210, 260, 60}, red, "Unfall? 112 rufen"}}, true},
        {"exits", {{{60, 210, 60, 30}, 0xFF00803C, "EXIT 1"}, {{160, 410, 90, 4}, 0xFF00803C, ""}}, true},
        {"what has happened", {{{60, 210, 260, 60}, orange, "发现事故"}}, true},
        {"a fire", {{{60, 210, 260, 60}, orange, "Fire: call 112"}}, true},
        {"a warning in another language", {{{60, 210, 260, 60}, orange, "Brand! 112 rufen"}}, true},
        {"a brand", {{{60, 210, 260, 60}, orange, "Brand strategy"}}, false},
        {"a fare", {{{60, 210, 260, 60}, orange, "Fare: £3"}}, false},
        {"a fire pit", {{{60, 210, 260, 60}, orange, "Fire pit"}}, false},
        {"words of a sign in a calm colour", {{{60, 210, 260, 60}, blue, "Stop"}}, false},
        {"no sign", {{{60, 210, 60, 60}, yellow, "1"}}, false},
    };
    for (const auto& [about, drawn, stay] : cases) {
        const std::vector<QRgb> now = inAnotherLook(drawn);
        // The name of the case and the number of the shape are printed together, so "levels1" is
        // the second card of "levels".
        for (size_t i = 0; i < drawn.size(); ++i)
            EXPECT_EQ(now[i] == drawn[i].fill, stay) << about << i;
    }
}

// The same green square is drawn twice, as a plus and as a rectangle, and neither has words. The
// form alone makes the difference: the plus keeps 0xFF1E8449, the rectangle takes the accent.
TEST(SignalColors, thePharmacysCrossStaysGreen)
{
    const TestRuntime runtime;
    testApplication();
    for (const char* form : {"plus", "rect"}) {
        Deck made = deck().slide();
        Shape& sign = *made.on(1).shapes().addShape(form, 820, 40, 60, 60);
        sign.setFill(Fill::solid(Color::fromRgb(0xFF1E8449)));
        ASSERT_EQ(changeColors(made, [&] { return sign.setFill(Fill::solid(accent(1))); }), S_OK);
        EXPECT_EQ(sign.fill().color().toRgb(made.on(1).themeAgent().interpreter()) == 0xFF1E8449,
                  QByteArray(form) == "plus");
    }
}

// Six equal steps, of which the last is set off by its colour. It is recoloured with accent 6, and
// only this step is checked. Violet has a hue of about 265 and no level, so the row isn't kept as
// a scale.
TEST(SignalColors, theLastStepDoesntTurnRed)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paleBlue = 0xFFD6E6F5, violet = 0xFF7A4BB8;
    std::vector<Drawn> steps;
    for (int i = 0; i < 6; ++i)
        steps.push_back({{20 + 110 * double(i), 200, 100, 60}, i < 5 ? paleBlue : violet, "Step"});
    EXPECT_EQ(inAnotherLook(steps).back(), violet); // as the sixth accent is
}

// The theme's first accent turns into a red, 0xFFD43B47, while a card with "Delete" already is red
// by hand. The warning has to keep its own red, and the other card, which follows accent 1, has to
// keep looking as it did rather than become a second warning.
TEST(SignalColors, noCardOfTheThemeTurnsRedBesideAWarning)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC0504D;
    // At 280 the card is as large as the warning, at 120 it is clearly narrower, so the outcome
    // must not hang on both being equal shapes.
    for (const float width : {280, 120}) {
        Deck made = deck().slide();
        Shape& keep = made.shape().at(100, 100, width, 80).text("Move").fill(accent(1)).lastShape();
        Shape& warning = made.shape().at(100, 300, 280, 80).text("Delete").fill(Color::fromRgb(red)).lastShape();
        // Resolved before the change, because the fill refers to accent 1, whose value is replaced
        // below.
        const QRgb former = keep.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
                                   scheme.setColor(Color::Accent1, Color::fromRgb(0xFFD43B47));
                                   warning.setFill(Fill::solid(accent(2)));
                                   return made.on(1).master()->setColorScheme(scheme);
                               }),
                  S_OK);
        // Compares the fill itself and not the colour it resolves to: the warning has to end as a
        // plain RGB colour, not as an accent that happens to look alike.
        EXPECT_EQ(warning.fill(), Fill::solid(Color::fromRgb(red)));
        EXPECT_EQ(keep.fill().color().toRgb(made.on(1).themeAgent().interpreter()), former) << width;
    }
}

// The name stands 4 to the right of the river, whose edge is at 616, but has the colour of the
// district. All three are recoloured, name and district with the same accent. The name still has
// to go with the river and not with the district.
TEST(SignalColors, theNameOfARiverStaysBlueBesideItThoughADistrictHadItsColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb water = 0xFFBDD7EE, steel = 0xFF5B8DB0;
    Deck made = deck().slide();
    Shape& river = made.shape().at(600, 80, 16, 400).text("").fill(Color::fromRgb(water)).lastShape();
    Shape& district = made.shape().at(700, 300, 200, 140).text("East").fill(Color::fromRgb(steel)).lastShape();
    Font name = made.textBox("River Ash").at(620, 80, 140, 30).lastShape().textFrame().textRange().font();
    name.setColor(Color::fromRgb(steel));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               name.setColor(accent(2));
                               river.setFill(Fill::solid(accent(3)));
                               return district.setFill(Fill::solid(accent(2)));
                           }),
              S_OK);
    EXPECT_EQ(river.fill(), plain(water));
    // The hue alone is compared, within 5 degrees of about 205, so the words may become lighter or
    // darker as long as they stay blue.
    EXPECT_NEAR(QColor(name.color().toRgb(made.on(1).themeAgent().interpreter())).hslHue(), QColor(steel).hslHue(), 5);
}

// Here the shapes aren't touched: they refer to accents, and the theme changes beneath them. To
// keep its look, a bar has to give up its accent for the plain colour that the accent had before.
TEST(SignalColors, barsThatGrowFromGreenToRedStaySoInAnotherTheme)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array colors{0xFF4F81BD, 0xFFC0504D, 0xFF9BBB59};
    // The numbers are those of accents and start at 1, hence the -1 below. 3, 1, 2 gives green,
    // blue, red from top to bottom and stays; 1, 2, 3 gives blue, red, green from the same accents
    // and follows the theme.
    for (const auto& [order, stay] : {std::pair(std::array{3, 1, 2}, true), {std::array{1, 2, 3}, false}}) {
        Deck made = deck().slide();
        const auto setAccents = [&](const std::array<QRgb, 3>& next) {
            drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
            for (int i = 0; i < 3; ++i)
                scheme.setColor(Color::Accent1 + i, Color::fromRgb(next[size_t(i)]));
            return made.on(1).master()->setColorScheme(scheme);
        };
        ASSERT_EQ(setAccents(colors), S_OK);
        std::vector<Shape*> bars;
        // The bars get longer downwards, 120, 240 and 360, so they form a row that grows, not a
        // group of equal shapes.
        for (int i = 0; i < 3; ++i)
            bars.push_back(&made.shape()
                                .at(140, 170 + 85 * float(i), 120 * float(i + 1), 58)
                                .text("m")
                                .fill(accent(order[size_t(i)]))
                                .lastShape());
        ASSERT_EQ(changeColors(made, [&] { return setAccents({0xFF0E7490, 0xFF9B8CFA, 0xFFF075B5}); }), S_OK);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(bars[size_t(i)]->fill() == plain(colors[size_t(order[size_t(i)] - 1)]), stay) << i;
    }
}

// Paper and edge are both yellow, with hues near 45, and the edge is the stronger one. One such
// note is a note; with two, yellow is just a colour of the slide, and the first has to change.
TEST(SignalColors, aYellowNoteStaysSoWhereNothingElseIsYellow)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paper = 0xFFFFF2CC, gold = 0xFFBF9000;
    for (const int count : {1, 2}) {
        Deck made = deck().slide();
        std::vector<Shape*> notes;
        for (int i = 0; i < count; ++i) {
            notes.push_back(
                &made.shape().at(40 + 400 * float(i), 420, 330, 52).text("Sales are lost here").lastShape());
            notes.back()->setFill(Fill::solid(Color::fromRgb(paper)));
            // The outline is changed apart from the shape and has to be set again with setLine.
            drawing::Outline edge = notes.back()->line();
            edge.setFill(Fill::solid(Color::fromRgb(gold)));
            notes.back()->setLine(edge);
        }
        giveAccents(made, notes);
        EXPECT_EQ(notes.front()->fill() == Fill::solid(Color::fromRgb(paper)), count == 1);
    }
}
