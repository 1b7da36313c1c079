/*
 * Tries both ways of following a look on small decks. The Latin test applies a master with other
 * faces and compares the resulting font names; the East Asian one calls its function directly and
 * reads which theme reference each text has got. In both, a text in a face of its own has to stay
 * as it was.
 */
#include "zenpando/beautify/apply/memory/words/written_faces.h"

#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/former_slides.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(WrittenFaces, aHeadingInTheFaceOfTheThemeFollowsTheLook)
{
    const TestRuntime runtime;
    testApplication();
    const QString lookFace("DejaVu Serif"), own("DejaVu Sans Mono");
    Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    _Master& look = slide.design()->duplicate()->master();
    drawing::ThemeFontScheme fonts = look.fontScheme();
    // Read before the scheme gets the new face, since one heading below is written in this former
    // one.
    const QString former = fonts.majorFont().latinFont();
    drawing::FontCollection major = fonts.majorFont(), minor = fonts.minorFont();
    // Major and minor get the same face, so the result doesn't hang on which of the two a heading
    // refers to.
    major.setLatinFont(lookFace);
    minor.setLatinFont(lookFace);
    fonts.setMajorFont(major);
    fonts.setMinorFont(minor);
    ASSERT_EQ(look.setFontScheme(fonts), S_OK);
    for (const QString& face : {former, own}) {
        made.textBox("How we play").at(40, 40, 400, 40);
        made.lastShape().textFrame().textRange().font().setName(face);
    }

    // Tips the balance towards the theme: its 54 letters have no written face, against 2 times 11
    // in the headings. Without it, the written ones would be the majority and stay.
    made.textBox("Full backs go forward, but never both at the same time").at(40, 140, 400, 80);

    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&slide}); }), S_OK);

    EXPECT_EQ(made.shape(1, 1).textFrame().textRange().font().name(), lookFace);
    EXPECT_EQ(made.shape(1, 2).textFrame().textRange().font().name(), own);
}

TEST(WrittenFaces, chineseInTheUsualOnesFollowsTheLook)
{
    const TestRuntime runtime;
    testApplication();
    const QString usual("SimSun"), other("KaiTi");
    Deck before = deck().slide(LayoutTitleOnly), made = deck().slide(LayoutTitleOnly);
    // Both decks get the same words and faces: the former one supplies the counts, the present one
    // is changed.
    for (Deck* one : {&before, &made}) {
        one->shape(1, 1).textFrame().textRange().setText("怎么量才准");
        one->textBox("坐着休息五分钟，双脚放平").at(40, 200, 400, 40);
        one->textBox("谢谢大家").at(40, 300, 400, 40);
        // Among the texts, SimSun has at least 11 signs against 4 in KaiTi, so it is the usual
        // face there. In the headline it is the only one.
        for (const auto& [number, face] : {std::pair(1, usual), std::pair(2, usual), std::pair(3, other)})
            one->shape(1, number).textFrame().textRange().font().setEastAsianName(face);
    }

    ASSERT_EQ(made.tool().change([&] { return followLookInUsualFaces({{&before.on(1), &made.on(1), true}}); }), S_OK);

    const auto reference = [&](int number) {
        return made.shape(1, number).textFrame().textRange().font().themeReference(Font::EastAsian);
    };
    // The title and the text were both in SimSun, yet get different references, as their places
    // differ.
    EXPECT_EQ(reference(1), Font::MajorFont);
    EXPECT_EQ(reference(2), Font::MinorFont);
    EXPECT_EQ(reference(3), Font::OwnFace);
}
