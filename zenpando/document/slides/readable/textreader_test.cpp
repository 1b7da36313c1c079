/*
 * Checks which colours keepTextsReadable() picks when one text lies on more than one ground or
 * touches another text. Each test builds a slide, takes a TextContrasts as the record of how it
 * looked, changes what lies behind the words, and then measures the contrast of what came out. The
 * record has to be taken before the change, since the new look is compared with it.
 */
#include "zenpando/document/slides/readable/written_texts_test.h"

namespace
{

constexpr QRgb white = 0xFFFFFFFF;

void turnDark(Deck& made)
{
    // While a slide follows its master it shows the master's background, so this has to end before
    // a fill of its own counts.
    made.on(1).setFollowMasterBackground(false);
    made.on(1).background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(night)));
}

} // namespace

TEST(ReadableTexts, linesBelowACardAreReadOnThePageAndThoseOnItOnTheCard)
{
    Deck made = deck().slide();
    made.shape().at(0, 0, 400, 48).fill(Color::fromRgb(white));
    Shape& text = write(made, {20, 20}, Color::fromRgb(0xFF000000));
    text.textFrame().textRange().setText("On the card\vis one line, and two are\vbelow, on the page");
    fontOf(text).setSize(20);
    const TextContrasts before(made.on(1));
    turnDark(made);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // Lines count from 1, and two letters stand for a line. The breaks make three lines: the first
    // lies on the card, which ends at 48, the third below it.
    const auto colorAt = [&](int line) {
        return text.textFrame().textRange().line(line).characters(0, 2).font().color().toRgb(
            made.on(1).themeAgent().interpreter());
    };
    EXPECT_GE(drawing::contrast(colorAt(1), white), drawing::readableContrast);
    EXPECT_GE(drawing::contrast(colorAt(3), night), drawing::readableContrast);
}

TEST(ReadableTexts, aNumberOnABoxIsReadThereThoughItsBlanksOrTheWordsBesideItReachBeyond)
{
    constexpr QRgb blue = 0xFF2F5597, brown = 0xFF9C4F33;
    // Two digits and four blanks make 6; the eight characters of "Race day" bring it to 14.
    constexpr int ofNumber = 6, ofAll = 14; // letters
    for (const int recolored : {ofNumber, ofAll}) {
        Deck made = deck().slide();
        Shape& box = made.shape().at(20, 20, 36, 40).fill(Color::fromRgb(blue)).lastShape();
        Shape& text = write(made, {16, 20}, Color(Color::Text1));
        TextRange words = text.textFrame().textRange();
        words.setText("01    Race day");
        fontOf(text).setSize(24);
        words.characters(0, ofNumber).font().setColor(Color(Color::Background1));
        const TextContrasts before(made.on(1));
        box.setFill(drawing::Fill::solid(Color::fromRgb(brown)));
        words.characters(0, recolored).font().setColor(Color::fromRgb(night));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        const auto colorAt = [&](int place) {
            return words.characters(place, 1).font().color().toRgb(made.on(1).themeAgent().interpreter());
        };
        EXPECT_GE(drawing::contrast(colorAt(0), brown), drawing::readableContrast) << recolored;
        // Place 6 is the R, the first letter after the blanks, which is judged against the page
        // and not the box.
        EXPECT_GE(drawing::contrast(colorAt(ofNumber), white), drawing::readableContrast) << recolored;
    }
}

TEST(ReadableTexts, faintWordsThatOthersTouchAreNoPaleLetterBehindThem)
{
    constexpr QRgb orange = 0xFFFF9A35, teal = 0xFF9AC2C2;
    Deck made = deck().slide();
    made.on(1).setFollowMasterBackground(false);
    Shape& page = *made.on(1).background().item(1);
    page.setFill(drawing::Fill::solid(Color::fromRgb(teal)));
    Shape& names = write(made, {20, 50}, Color::fromRgb(orange));
    // Boxes from write() are 40 high, so these two, at 50 and at 20, overlap between 50 and 60.
    Shape& other = write(made, {20, 20}, Color::fromRgb(0xFF000099));
    for (Shape* text : {&names, &other})
        fontOf(*text).setSize(32);
    const TextContrasts before(made.on(1));
    page.setFill(drawing::Fill::solid(Color::fromRgb(white)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(drawing::blended(seen(names), white), white), drawing::visibleContrast);
}
