/*
 * Checks that words and figures which differed in colour before a slide was recoloured can still
 * be told apart afterwards. Each test builds a slide, takes a TextContrasts of it, gives the texts
 * colours that blur or lose the difference, and hands both slide and snapshot to
 * keepTextsReadable. The snapshot has to come before the recolouring, as it is the record of how
 * the texts looked, and the results are then read back from the shapes themselves.
 */
#include "zenpando/document/slides/readable/written_texts_test.h"

#include <set>

TEST(ReadableTexts, partsOfATitleStayAsFarApartAndAsClearAsTheyWere)
{
    constexpr QRgb white = 0xFFFFFFFF, hardlyBlue = 0xFFCCECFF, orange = 0xFFFB8C00, grey = 0xFF353535;
    const QString first = "Problem: ", second = "shopping takes long";
    for (const QRgb former : {hardlyBlue, orange}) {
        Deck made = deck().slide(LayoutTitleOnly);
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent5, Color::fromRgb(0xFF73869E));
        ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
        Shape& title = made.shape(1, 1);
        // The grey page is added after the title, so it has to go to the back to become the ground
        // behind the title instead of covering it.
        made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(grey)).lastShape().zOrder(Shape::ToBack);
        title.textFrame().textRange().setText(first + second);
        // Offsets passed in count from zero and characters() gets start + 1: the second part
        // begins at first.size(), which is 9, and is asked for as character 10.
        const auto part = [&](int start, int length) {
            return title.textFrame().textRange().characters(start + 1, length).font();
        };
        part(0, first.size()).setColor(Color::fromRgb(white));
        part(first.size(), second.size()).setColor(Color::fromRgb(former));
        const TextContrasts before(made.on(1));
        part(first.size(), second.size()).setColor(former == orange ? Color(Color::Accent5) : Color::fromRgb(white));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        const QRgb now = textRunsOf(title).back().fill.color().toRgb(made.on(1).themeAgent().interpreter());
        // Pale blue beside white hardly showed before, so plain white is its right result, while
        // orange has to keep over nine tenths of its contrast to the grey.
        EXPECT_GT(drawing::contrast(now, grey), 0.9f * drawing::contrast(former, grey)) << former;
        if (former == hardlyBlue)
            EXPECT_EQ(now, white);
    }
}

TEST(ReadableTexts, figuresInSeveralColorsStayToldApart)
{
    Deck made = deck().slide(LayoutBlank);
    drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
    for (const auto& [accent, color] : {std::pair(Color::Accent1, 0xFF1F5FA8),
                                        {Color::Accent2, 0xFFEF6F61},
                                        {Color::Accent3, 0xFF2A9D9B},
                                        {Color::Accent4, 0xFFE9A93B},
                                        {Color::Accent5, 0xFF73869E},
                                        {Color::Accent6, 0xFF5868B8}})
        scheme.setColor(accent, Color::fromRgb(color));
    ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
    std::vector<Shape*> figures;
    for (const QRgb color : {0xFF4F81BD, 0xFFC0504D, 0xFF9BBB59, 0xFF8064A2}) {
        const double top = 120 + 90 * double(figures.size());
        figures.push_back(&write(made, {60, top}, Color::fromRgb(color)));
        fontOf(*figures.back()).setSize(60);
        write(made, {400, top}, Color(Color::Text1)).textFrame().textRange().setText("what has been counted this year");
    }
    const TextContrasts before(made.on(1));
    for (const Shape* figure : figures)
        fontOf(*figure).setColor(Color(Color::Text1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // Starting with the colour of the captions makes a figure fail that stayed like them, as well
    // as one that repeats the colour of an earlier figure.
    std::set<QRgb> colors{Color(Color::Text1).toRgb(made.on(1).themeAgent().interpreter())};
    for (const Shape* figure : figures)
        EXPECT_TRUE(colors.insert(seen(*figure)).second) << QColor(seen(*figure)).name().toStdString();
}

TEST(ReadableTexts, aWordInLimeOnAPhotoKeepsItWhereNoColorOfTheThemeIsSeen)
{
    constexpr QRgb white = 0xFFFFFFFF, lime = 0xFFC6FF00, photo = 0xFF7A7570;
    Deck made = deck().slide(LayoutTitleOnly);
    drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
    // With one dull grey in all six accents, at a contrast of about 1.8 to the photo, the theme
    // offers nothing that could replace the lime.
    for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
        scheme.setColor(Color::SchemeColor(accent), Color::fromRgb(0xFF4A4E55));
    ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
    made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(photo)).lastShape().zOrder(Shape::ToBack);
    TextRange words = made.shape(1, 1).textFrame().textRange();
    words.setText("We start Monday");
    words.font().setColor(Color::fromRgb(white));
    words.characters(10, 6).font().setColor(Color::fromRgb(lime));
    const TextContrasts before(made.on(1));
    words.font().setColor(Color::fromRgb(white));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(words.characters(10, 6).font().color().toRgb(), lime);
    EXPECT_EQ(words.characters(1, 8).font().color().toRgb(), white);
}
