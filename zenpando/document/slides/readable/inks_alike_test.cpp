/*
 * Checks that texts which had one colour still share one after keepTextsReadable, and that a
 * design's own headings are left alone. Each test builds slides, records the contrasts, and then
 * compares colours after the call. The record must be made before colours or theme are changed,
 * since it is all that tells which texts once looked alike; one test takes it from a second deck
 * instead.
 */
#include "zenpando/document/slides/readable/written_texts_test.h"

#include "host/document/design.h"
#include "host/document/presentation.h"

#include <array>

// A word within a large heading and a separate label are both amber, then both wine. They differ
// in size and shape, so only their former colour ties them together.
TEST(ReadableTexts, aWordThatGetsBrighterStaysLikeTheLabelsInItsColour)
{
    constexpr int large = 40;
    const Color amber = Color::fromRgb(0xFFFFC000), wine = Color::fromRgb(0xFF6D1920);
    Deck made = deck().slide();
    const Shape& label = write(made, {20, 200}, amber);
    const TextRange heading = write(made, {20, 20}, Color(Color::Text1)).textFrame().textRange();
    heading.font().setSize(large);
    Font word = heading.characters(0, 2).font(), other = fontOf(label);
    // Only the first two characters turn amber; the rest of the heading stays in the theme's text
    // colour.
    word.setColor(amber);
    const TextContrasts before(made.on(1));
    word.setColor(wine);
    other.setColor(wine);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // Without this the next check would also hold if nothing had been done at all, as both were
    // set to the same wine.
    EXPECT_NE(word.color(), wine);
    EXPECT_EQ(word.color(), other.color());
}

// Neither text is touched by hand after the record: both name accent 1, and the theme moves it
// from a light green to a darker one. The lighter ground makes the subtitle the harder of the two.
TEST(ReadableTexts, aPriceInAPlaceholderStaysLikeTheOthersThoughItsGroundIsLighter)
{
    Deck made = deck().slide(LayoutTitle);
    const Shape& other = write(made, {20, 20}, accent(1));
    Shape& subtitle = made.shape(1, 2);
    subtitle.textFrame().textRange().setText("Rs 30,000");
    fontOf(subtitle).setSize(14);
    fontOf(subtitle).setColor(accent(1));
    subtitle.setFill(drawing::Fill::solid(Color::fromRgb(0xFF2E5145)));
    made.lastShape().setFill(drawing::Fill::solid(Color::fromRgb(0xFF101E1A)));
    const auto setAccent = [&](QRgb color) {
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(color));
        // A failed ASSERT leaves only this lambda and not the test, which goes on with the theme
        // as it is.
        ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
    };
    setAccent(0xFF9EC544);
    const TextContrasts before(made.on(1));
    setAccent(0xFF2A7758);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // Both named accent 1 from the start, so equal colours alone would prove nothing. The subtitle
    // must have left it.
    EXPECT_NE(fontOf(subtitle).color(), accent(1));
    EXPECT_EQ(fontOf(subtitle).color(), fontOf(other).color());
}

// The record comes from the user's deck, where the words at this place were plain throughout. The
// design sets the first three letters in a darker accent, and sharing one colour by the former
// look must not undo that.
TEST(ReadableTexts, headingsKeepTheColourThatADesignGivesThem)
{
    constexpr int letters = 3;
    Deck user = deck().slide(), design = deck().slide();
    write(user, {20, 20}, Color(Color::Text1));
    write(design, {400, 400}, Color(Color::Text1)); // another shape has the user's words there
    const TextRange card = write(design, {20, 20}, Color(Color::Text1)).textFrame().textRange();
    Color accent(Color::Accent1);
    accent.setBrightness(-0.5);
    Font heading = card.characters(0, letters).font();
    heading.setColor(accent);
    ASSERT_EQ(keepTextsReadable(design.on(1), TextContrasts(user.on(1))), S_OK);
    EXPECT_EQ(heading.color(), accent);
}

// The tint of the first cell is 8, 4 and 5 steps away from that of the others in red, green and
// blue, so they are near but not equal. Only cells 2 and 3 are recoloured, and the first has to
// follow them.
TEST(ReadableTexts, captionsInATableThatLookedAlikeDoSoThoughSomeHadTheirColourByHand)
{
    constexpr int columns = 3;
    const Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(1, columns, 100, 100, 600, 60)->table();
    const auto fontIn = [&](int column) { return fontOf(*table.cell(1, column)); };
    for (int column = 1; column <= columns; ++column) {
        table.cell(1, column)->setFill(drawing::Fill::solid(Color::fromRgb(night)));
        table.cell(1, column)->textFrame().textRange().setText("Growth " + QString::number(column));
        fontIn(column).setColor(Color::fromRgb(column == 1 ? 0xFFE0F0F3 : 0xFFD8F4F8));
    }
    const TextContrasts before(made.on(1));
    for (int column = 2; column <= columns; ++column)
        fontIn(column).setColor(Color(Color::Background1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    for (int column = 1; column <= columns; ++column)
        EXPECT_EQ(fontIn(column).color(), Color(Color::Background1)) << column;
}

// Figures of 28 points stand above captions of 14, over a lighter and a darker part. Only the
// figures change, from cream to pale, and which colour they end in is left open as long as both
// have the same.
TEST(ReadableTexts, figuresThatLookedAlikeDoSoOverLightAndDarkPartsOfAPhoto)
{
    const Color cream = Color::fromRgb(0xFFF0CDA1), pale = Color::fromRgb(0xFFF1DAE2);
    const std::array<QRgb, 2> photo{0xFF8A6272, 0xFF481D33};
    const Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(2, int(photo.size()), 100, 100, 600, 120)->table();
    const auto fontIn = [&](int row, int column) { return fontOf(*table.cell(row, column)); };
    for (int column = 1; column <= int(photo.size()); ++column)
        for (const int row : {1, 2}) {
            // Columns of a table count from 1, those of the array from 0.
            table.cell(row, column)->setFill(drawing::Fill::solid(Color::fromRgb(photo[size_t(column - 1)])));
            table.cell(row, column)->textFrame().textRange().setText(row == 1 ? "14%" : "A quiet caption");
            fontIn(row, column).setColor(row == 1 ? cream : Color::fromRgb(0xFFE0F0F3));
            fontIn(row, column).setSize(row == 1 ? 28 : 14);
        }
    const TextContrasts before(made.on(1));
    for (int column = 1; column <= int(photo.size()); ++column)
        fontIn(1, column).setColor(pale);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontIn(1, 1).color(), fontIn(1, 2).color());
}

// Only the second caption is changed, to a tint near white, while the first keeps the old one on a
// lighter ground. Either may follow the other.
TEST(ReadableTexts, paleCaptionsOverAPhotoStayAlikeThoughSomeNameTheirTintByHand)
{
    const Color tint = Color::fromRgb(0xFFE0F0F3), next = Color::fromRgb(0xFFFFFDFC);
    const Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(1, 2, 100, 100, 600, 60)->table();
    const auto fontIn = [&](int column) { return fontOf(*table.cell(1, column)); };
    for (const int column : {1, 2}) {
        table.cell(1, column)->setFill(drawing::Fill::solid(Color::fromRgb(column == 1 ? 0xFF6A4252 : 0xFF280D23)));
        table.cell(1, column)->textFrame().textRange().setText("Growth");
        fontIn(column).setColor(tint);
    }
    const TextContrasts before(made.on(1));
    fontIn(2).setColor(next);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontIn(1).color(), fontIn(2).color());
}

// The text fills are gradients, so there is no single former colour to match them by. What joins
// the two headings is the accent at the start of the new fill.
TEST(ReadableTexts, headingsInOneGradientBecomeOneShadeThoughThePageIsDarkerBehindOne)
{
    const auto fade = [](const Color& from, const Color& to) {
        drawing::Fill fill(drawing::FillType::Gradient);
        fill.setStops({{from, 0}, {to, 1}});
        return fill;
    };
    Deck made = deck().slide();
    _Master& master = made.presentation().designs().item(1)->master();
    drawing::ThemeColorScheme scheme = master.colorScheme();
    scheme.setColor(Color::Accent1, Color::fromRgb(0xFF1F5FA8));
    ASSERT_EQ(master.setColorScheme(scheme), S_OK);
    // Two areas, each 480 wide, split the page at 480. The headings start at 20 and 500, so each
    // has an area of its own behind it.
    made.shape().at(0, 0, 480, 540).fill(Color::fromRgb(0xFF0E3B4F));
    made.shape().at(480, 0, 480, 540).fill(Color::fromRgb(0xFF11475F));
    const std::array headings{&write(made, {20, 20}, Color(Color::Text1)),
                              &write(made, {500, 20}, Color(Color::Text1))};
    for (const Shape* heading : headings)
        fontOf(*heading).setFill(fade(Color::fromRgb(0xFF94D7E4), Color::fromRgb(0xFFFFFFFF)));
    const TextContrasts before(made.on(1));
    for (const Shape* heading : headings)
        fontOf(*heading).setFill(fade(accent(1), Color::fromRgb(0xFFFFFFFF)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(*headings[0]).color(), fontOf(*headings[1]).color());
}

// Both headings are in places of the layout and name the same accent, which changes in the theme
// only. Their grounds differ clearly, so a choice made for each alone could part them.
TEST(ReadableTexts, headingsInPlacesOfALayoutShareAShadeThoughThePageIsLighterBehindOne)
{
    Deck made = deck().slide(LayoutTwoObjects);
    const auto setAccent = [&](QRgb color) {
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(color));
        ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
    };
    setAccent(0xFF9FD9DE);
    const std::array headings{&made.shape(1, 2), &made.shape(1, 3)};
    for (Shape* heading : headings) {
        const bool isFirst = heading == headings.front();
        heading->setFill(drawing::Fill::solid(Color::fromRgb(isFirst ? 0xFF0A1640 : 0xFF2E5E78)));
        heading->textFrame().textRange().setText(isFirst ? "Dogs" : "Cats");
        fontOf(*heading).setColor(accent(1));
    }
    const TextContrasts before(made.on(1));
    setAccent(0xFF6F9FE0);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // The second heading, on the lighter ground, must leave the accent. Together with the next
    // check this means that the first has to leave it too, though its own ground is darker.
    EXPECT_NE(fontOf(*headings[1]).color(), accent(1));
    EXPECT_EQ(fontOf(*headings[0]).color(), fontOf(*headings[1]).color());
}
