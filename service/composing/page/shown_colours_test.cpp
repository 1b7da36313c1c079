/*
 * Checks which accent and which panel tone Inks derives from a page's picture, theme and words,
 * and whether lost hues are noticed. Most tests take the same sample slide, change its markup,
 * inks or picture, and then build a new Theme or Inks, so that the change is seen. Expected
 * colours are given exactly where a choice is tested, and as relations of hue, lightness or
 * contrast where only the look matters.
 */
#include "service/composing/page/inks.h"
#include "service/composing/page/shown_colours.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(ShownColours, accentsAreThoseThatThePageShows)
{
    struct Case {
        const char* paper;
        const char* headline;
        const char* accent; // the theme's only on pages that have nothing else
        QRect ornament{};
        const char* colour = "#000000";
        const char* ofDeck = "#FFFFFF";
    };
    // An accent is either the name of a theme colour or a hex value in lower case. It needn't be
    // the exact colour on the page: #505050 gives #606060, and #70ADA9 gives the darker #4e8884.
    // The two rows with a #505050 line differ only in the deck's colour, which replaces the grey
    // when it is #8C2F1B.
    for (const Case& one : {Case{"#FFFFFF", "#000000", "accent1"},
                            {"#FFFFFF", "#B3672E", "#b3672e"},
                            {"#F7EEE9", "#7A5C6B", "#7a5c6b"},
                            {"#FFFFFF", "#000000", "#f2c12e", {0, 0, 200, 10}, "#F2C12E"},
                            {"#FFFFFF", "#FFFFFF", "#24433a", {0, 0, 100, 180}, "#24433A"},
                            {"#FBF9F5", "#14263D", "#d8601e", {9, 165, 6, 6}, "#D8601E"},  // a logo's, for navy
                            {"#FFFFFF", "#000000", "#606060", {0, 20, 300, 1}, "#505050"}, // it wants no colours
                            {"#FFFFFF", "#000000", "#8c2f1b", {0, 20, 300, 1}, "#505050", "#8C2F1B"},
                            {"#FFFFFF", "#000000", "#4e8884", {5, 0, 2, 180}, "#70ADA9"}}) { // melted into the page
        const SlideFile file = sampleSlide(ShortPoints);
        SlideContent content = readSlide(file);
        for (SlideShape& shape : content.shapes)
            for (SlideLine& line : shape.lines)
                line.ink = shape.placeholder == "title" ? one.headline : "#000000";
        content.deckColours = {one.ofDeck};
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(QColor(one.paper));
        QPainter(&page).fillRect(one.ornament, QColor(one.colour));
        Inks inks(Theme(file), file.size(), page);
        inks.takeColoursOf(content);
        EXPECT_EQ(inks.accentOn(QColor(one.paper)), one.accent);
    }
}

TEST(ShownColours, theThemesOwnHueComesBeforeThatOfDrawingsOnOtherSlides)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const Theme theme(file);
    SlideContent content = readSlide(file);
    for (SlideShape& shape : content.shapes)
        for (SlideLine& line : shape.lines)
            line.ink = Qt::black;
    // The opposite side of the colour circle is as far from the theme's hue as can be. It is also
    // listed first below, so taking the deck's first colour would fail.
    const QColor own = theme.color("accent1"), other = QColor::fromHsv((own.hsvHue() + 180) % 360, 200, 150);
    content.deckColours = {other, own};
    QImage page(320, 180, QImage::Format_RGB32);
    page.fill(theme.color("bg1"));
    Inks inks(theme, file.size(), page);
    inks.takeColoursOf(content);
    EXPECT_EQ(inks.accentOn(theme.color("bg1")), "accent1");
}

TEST(ShownColours, panelsOnTintedPaperAreNeitherBeigeNorGrey)
{
    const SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node lightest =
        descendants(file.root(file.target(file.master(), "theme")), "a:lt1").front(); // often the paper itself
    const struct {
        const char *paper, *accent;
        bool isTint;
    } cases[] = {{"#FFFFFF", "#E07B20", true},
                 {"#EEF4F8", "#E07B20", false},
                 {"#E9F1F3", "#1F2F56", false},
                 {"#F3EFE8", "#B5482F", false}};
    // With #EEF4F8 the second paper is the theme's own light colour, with #FFFFFF it is foreign to
    // the theme. The results must be the same.
    for (const char* ofTheme : {"#FFFFFF", "#EEF4F8"}) {
        lightest.remove_children();
        appendMarkup(lightest, colorMarkup(ofTheme));
        const Theme theme(file);
        for (const auto& one : cases) {
            const QColor paper(one.paper);
            const QString tone = Inks(theme, {960, 540}).toneOn(paper, one.accent);
            // An empty tone means that no panel colour was found. Only the other papers go on to
            // the next check, where the tone is laid over the paper and must come out lighter than
            // it.
            EXPECT_EQ(tone.isEmpty(), one.isTint) << one.paper;
            if (!one.isTint)
                EXPECT_GT(over(theme.color(tone), paper).lightnessF(), paper.lightnessF()) << one.paper;
        }
    }
}

TEST(ShownColours, panelsOnPaleBluePaperAreBlueWhateverTheAccent)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QColor paper("#F2F7FA");
    for (const char* accent : {"#D5362B", "#E07B20", "#17324D"}) {
        const QColor panel(Inks(Theme(file), {960, 540}).toneOn(paper, accent));
        // The paper's hue is about 202 degrees, so the panel's must lie between about 192 and 212,
        // though the accents are red, orange and navy.
        EXPECT_LT(hueDistance(panel, paper), 10) << accent;
        EXPECT_GT(panel.hsvSaturationF(), paper.hsvSaturationF()) << accent;
    }
}

TEST(ShownColours, theFrameOfAWarningIsMissed)
{
    const auto pageWith = [](const char* frame) {
        SlideFile file = sampleSlide(ShortPoints);
        // The shape has an outline but no fill of its own, so its colour is found only by the part
        // of coloursOfForms() that reads outlines.
        appendMarkup(file.shapeTree(), QString(R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Note"/><p:cNvSpPr/><p:nvPr/>)"
                                               R"(</p:nvSpPr><p:spPr><a:prstGeom prst="rect"/><a:ln><a:solidFill>)"
                                               R"(<a:srgbClr val="%1"/></a:solidFill></a:ln></p:spPr></p:sp>)")
                                           .arg(frame));
        return file;
    };
    const auto coloursIn = [](const SlideFile& file) { return coloursOfForms(readSlide(file), Theme(file)); };
    const SlideFile red = pageWith("C62828"), darker = pageWith("A01818"), grey = pageWith("808080");
    // Both reds have a hue of 0, so the darker one replaces the other. Grey isn't strong and is
    // left out of the list, so nothing near red remains.
    EXPECT_FALSE(losesHue(coloursIn(red), coloursIn(darker)));
    EXPECT_TRUE(losesHue(coloursIn(red), coloursIn(grey)));
}

TEST(ShownColours, ofWordsAreLostWhereTheyTurnPale)
{
    const auto coloursWith = [](const QStringList& inks) {
        const SlideFile file = sampleSlide(ShortPoints);
        for (const QString& ink : inks)
            appendTextBox(file.shapeTree(), 100, "Words", {60, 400, 200, 30}, {18, ink}, "Pro");
        return coloursInTexts(readSlide(file), Theme(file));
    };
    const QVector<QColor> signs = coloursWith({"#008000", "#FF0000"});
    EXPECT_FALSE(losesHueOfWords(signs, coloursWith({"#006000", "#C00000"})));
    // Darker green and red above keep their hues and stay strong. These pale ones have saturations
    // of about 0.26 and 0.08, below the 0.4 of isStrong(), so neither gets into the later list.
    EXPECT_TRUE(losesHueOfWords(signs, coloursWith({"#BDFFBD", "#FFEBEB"})));
    EXPECT_FALSE(losesHueOfWords(coloursWith({"#FF0000"}), coloursWith({"#FFEBEB"}))) << "nothing to tell apart";
}

TEST(ShownColours, letTheGroundShineThroughATint)
{
    const SlideFile file = sampleSlide(ShortPoints);
    for (const char* ground : {"#FFFFFF", "#FFF6E0"}) {
        const pugi::xml_node card = appendTextBox(file.shapeTree(), 100, "Card", {0, 0, 100, 100}, {}, "");
        // A shape has room for one fill, so the text box's a:noFill goes before the tint is added.
        card.child("p:spPr").remove_child("a:noFill");
        appendMarkup(card.child("p:spPr"),
                     R"(<a:solidFill><a:srgbClr val="1F6FB5"><a:alpha val="10000"/></a:srgbClr></a:solidFill>)");
        makeOpaque(card, "#1F6FB5", ground);
        const QColor tint = Theme(file).fillOf(card);
        EXPECT_EQ(tint.alpha(), 255);
        // A tenth of #1F6FB5 over white gives a red of about 233 and a blue of about 248. Over
        // #FFF6E0 red is the same but blue falls to about 220, so their order turns round.
        EXPECT_EQ(tint.red() < tint.blue(), ground == QString("#FFFFFF")) << tint.name().toStdString();
        // Both rounds use the same document, so the card has to go before the next one is added.
        file.shapeTree().remove_child(card);
    }
}

TEST(ShownColours, panelsAreNotPinkWhereOnlySmallThingsAreRed)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QColor paper("#F7F2E8"), bar("#12332B");
    QImage page(320, 180, QImage::Format_RGB32);
    page.fill(paper);
    // The page is captured by reference and Inks is built anew at each call, so the second call
    // sees the bar that is painted in between.
    const auto tone = [&] { return Inks(Theme(file), {960, 540}, page).toneOn(paper, "#D9532C"); };
    EXPECT_EQ(tone(), QString());
    // The bar takes 5 of 320 columns, under 2 % of the page, yet it is enough to give panels a
    // tone. They must then lean to its green and not to the red accent, and stay close to the
    // paper.
    QPainter(&page).fillRect(0, 0, 5, 180, bar);
    const QColor panel(tone());
    EXPECT_LT(panel.red(), panel.green()) << panel.name().toStdString();
    EXPECT_LT(contrast(panel, paper), 1.3);
}
