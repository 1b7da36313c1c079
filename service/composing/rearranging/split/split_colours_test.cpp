/*
 * Checks which colour the panel behind the words gets and what that does to words and bullets. The
 * tests repaint a sample photo slide in its runs, theme, background or layout, have it arranged,
 * and read the colours back from the result through its theme and inheritance. Contrast with white
 * often serves as the measure of strength: below 1.5 stands for a pale panel, while
 * readableContrast or more means that white words can be read on it. The outcome is asserted
 * before the result is opened, since the later checks depend on that file.
 */
#include "service/composing/rearranging/split/split_pages_test.h"

#include <QBuffer>
#include <QPainter>

TEST_F(SplitPages, wordsTurnLightOnAPanelInTheDecksColour)
{
    const SlideFile file = sampleSlide(Photo);
    // All runs get the same red, so it is the colour of the text as a whole and not a mark on one
    // word; the panel may then take it over.
    for (const pugi::xml_node run : descendants(textBodyOf(textOn(file).node), "a:r"))
        setFill(lettersOf(run), "#C00000");
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    const QColor fill = theme.fillOf(panelOn(result).node);
    EXPECT_GE(contrast(fill, Qt::white), readableContrast);
    const SlideShape text = textOn(result);
    const std::vector<pugi::xml_node> runs = descendants(textBodyOf(text.node), "a:r");
    // The ink is resolved through inheritance because a run without a fill of its own takes its
    // colour from further up.
    for (const pugi::xml_node& run : runs)
        EXPECT_GE(contrast(Inheritance(result, text.node).inkOf(run, theme), fill), readableContrast);
    // The words have to become lighter but stay red: their hue may move by no more than 5 from the
    // one they started with.
    EXPECT_NEAR(hueDistance(Inheritance(result, text.node).inkOf(runs.front(), theme), QColor("#C00000")), 0, 5);
}

// The same slide runs twice with a different title colour. With #104080 the panel must reach a
// contrast of at least 1.5 with white, with #B01820 it must stay below that; comparing with isRed
// checks both directions in one line.
TEST_F(SplitPages, aRedHeadlineGetsNoRedPanelBelowIt)
{
    for (const bool isRed : {false, true}) {
        const SlideFile file = sampleSlide(Photo);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder == "title")
                for (const pugi::xml_node run : descendants(textBodyOf(shape.node), "a:r"))
                    setFill(lettersOf(run), isRed ? "#B01820" : "#104080");
        const Work work = split(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        EXPECT_EQ(contrast(Theme(result).fillOf(panelOn(result).node), Qt::white) < 1.5, isRed);
    }
}

TEST_F(SplitPages, aPureBlueHeadlineGetsACalmerBluePanelBelowIt)
{
    const QColor blue = "#0000FF";
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            for (const pugi::xml_node run : descendants(textBodyOf(shape.node), "a:r"))
                setFill(lettersOf(run), blue.name());
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QColor fill = Theme(result).fillOf(panelOn(result).node);
    EXPECT_LT(hueDistance(fill, blue), 5);
    // Keeping the hue is not enough, as the pure blue itself would pass that check. The panel must
    // also lose more than 30 percent of the chroma, yet stay dark enough for white words.
    EXPECT_LT(chroma(fill), 0.7 * chroma(blue));
    EXPECT_GE(contrast(fill, Qt::white), readableContrast);
}

// Its lower corner would end in the air.
TEST_F(SplitPages, aPanelBesideAPhotoThatFadesIntoThePageIsPale)
{
    for (const bool fades : {false, true}) {
        SlideFile file = sampleSlide(Photo);
        QImage sky(300, 300, QImage::Format_RGB32);
        QPainter painter(&sky);
        QLinearGradient light(0, 0, 0, 300);
        light.setColorAt(0, "#204080");
        // The last stop sits at 0.9 of 300 rows, so the colour is reached at row 270 and fills the
        // rest down to the lower edge. In white it merges with the page there, in grey the edge
        // remains visible.
        light.setColorAt(0.9, fades ? Qt::white : Qt::gray);
        painter.fillRect(sky.rect(), light);
        // Painting has to be finished before the image is saved.
        painter.end();
        QBuffer png;
        // QImage::save opens the buffer for writing by itself.
        sky.save(&png, "PNG");
        const pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
        // A crop left over from the sample photo could cut off the lower rows, which are what this
        // test is about.
        photo.child("p:blipFill").remove_child("a:srcRect");
        set(photo.child("p:blipFill").child("a:blip"), "r:embed", file.addPicture(png.data()));
        const Work work = split(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        EXPECT_EQ(contrast(Theme(result).fillOf(panelOn(result).node), Qt::white) < 1.5, fades);
    }
}

// Here a single run is coloured, unlike the test where all of them are red. Such a colour carries
// a meaning, so the panel stays pale and the run keeps its hue instead of turning light.
TEST_F(SplitPages, aWordThatSpeaksByItsColourKeepsIt)
{
    for (const char* colour : {"#C00000", "accent1"}) { // also in that of strong panels
        const SlideFile file = sampleSlide(Photo);
        setFill(lettersOf(descendants(textBodyOf(textOn(file).node), "a:r").front()), colour);
        const Work work = split(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const Theme theme(result);
        EXPECT_LT(contrast(theme.fillOf(panelOn(result).node), Qt::white), 1.5);
        const SlideShape text = textOn(result);
        const pugi::xml_node warning = descendants(textBodyOf(text.node), "a:r").front();
        const QColor ink = Inheritance(result, text.node).inkOf(warning, theme);
        EXPECT_FALSE(isPlain(ink)) << ink.name().toStdString();
        // The theme resolves both kinds of name used here, the hex value and the accent, so one
        // comparison serves both rounds.
        EXPECT_LT(hueDistance(ink, theme.color(colour)), 5);
    }
}

TEST_F(SplitPages, bulletsStandOutOnThePanel)
{
    // Of the four combinations, one lets the bullets keep a colour of their own: dark 202020 on a
    // slide without colours. In the other three inkOfBullet must return an invalid colour.
    for (const bool hasColours : {false, true}) {
        for (const char* colour : {"202020", "C8C8C8"}) {
            SlideFile file = sampleSlide(Photo);
            if (!hasColours)
                dropColours(file);
            for (pugi::xml_node paragraph : textBodyOf(textOn(file).node).children("a:p")) {
                // The schema wants a:pPr as the first child of its paragraph, so a missing one is
                // prepended. Its own children have a fixed order too, which is why the new a:buClr
                // is put in order afterwards.
                pugi::xml_node look =
                    paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
                putInOrder(appendMarkup(look, QString("<a:buClr><a:srgbClr val=\"%1\"/></a:buClr>").arg(colour)));
            }
            const Work work = split(file);
            ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
            const SlideFile result = SlideFile::open(work.file).value();
            const SlideShape text = textOn(result);
            for (const pugi::xml_node paragraph : textBodyOf(text.node).children("a:p")) {
                const QColor bullet = Inheritance(result, text.node).inkOfBullet(paragraph, Theme(result));
                // Wrapping the literal in QString compares the text; two char pointers would
                // compare addresses.
                EXPECT_EQ(bullet.isValid(), !hasColours && colour == QString("202020"))
                    << "faint ones take the words' colour";
            }
        }
    }
}

// Where the page has colours of its own, or a dark ground, another one would shout.
TEST_F(SplitPages, aPanelTakesNoColourThatThePageDoesNotShow)
{
    struct Case {
        const char *ground, *band, *words;
    };
    // In the first case the band has the colour of the ground and cannot be seen, so the dark page
    // shows no other colour. In the second a light green band is the one colour on a white page.
    for (const Case& one : {Case{"#14141C", "#14141C", "#FFFFFF"}, Case{"#FFFFFF", "#B8E880", "#202020"}}) {
        const SlideFile file = sampleSlide(Photo);
        pugi::xml_node page = file.root(file.layout()).child("p:cSld"), tree = page.child("p:spTree");
        // The background is replaced in the layout, and the master's shapes are hidden, so that
        // the page shows no colours from there.
        page.remove_child("p:bg");
        set(page.parent(), "showMasterSp", 0);
        // The schema wants p:bg before p:spTree, so the appended element is moved in front of the
        // tree.
        page.insert_move_before(appendMarkup(page, "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(one.ground) +
                                                       "</a:solidFill><a:effectLst/></p:bgPr></p:bg>"),
                                tree);
        appendTextBox(tree, 90, "Band", {0, 500, file.size().width(), 40}, {}, "");
        setFill(findShape(tree, 90).child("p:spPr"), one.band);
        for (const pugi::xml_node run : descendants(file.shapeTree(), "a:r"))
            setFill(lettersOf(run), one.words);
        const Work work = arrangedAs("beside", file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        int panels = 0;
        // Other shapes may have the same unitType, so the panel is recognised by holding the
        // centre of the words.
        for (const SlideShape& shape : readSlide(result).shapes)
            if (shape.unitType == "i" && shape.box.contains(textOn(result).box.center())) {
                ++panels;
                // The fill may be translucent, so it is laid over the ground first to get the
                // colour that is seen.
                const QColor fill = over(Theme(result).fillOf(shape.node), one.ground);
                EXPECT_LT(contrast(fill, one.ground), 2);
                // The band's hue is 240 in the first case and about 88 in the second, so the panel
                // may lie between 210 and 270 or between about 58 and 118. A grey panel fails, as
                // Qt gives it a hue of -1.
                EXPECT_NEAR(fill.hsvHue(), QColor(one.band).hsvHue(), 30) << one.band;
            }
        // Without this count the test would pass if no panel were found, because the checks in the
        // loop would not run.
        EXPECT_EQ(panels, 1);
    }
}

TEST_F(SplitPages, aPanelOnTintedPaperIsDeeperThanThat)
{
    const SlideFile file = sampleSlide(Photo);
    const QColor paper("#F6E8CC");
    pugi::xml_node page = file.root(file.slide()).child("p:cSld");
    page.remove_child("p:bg");
    appendMarkup(page.prepend_child("p:bg"), "<p:bgPr><a:solidFill><a:srgbClr val=\"F6E8CC\"/></a:solidFill>"
                                             "<a:effectLst/></p:bgPr>");
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    // Both contrasts are taken against white, so a panel lighter than the paper fails. If the
    // paper had 1.2, the panel would need more than 1.32.
    EXPECT_GT(contrast(Theme(result).fillOf(panel->node), Qt::white), 1.1 * contrast(paper, Qt::white));
}

TEST_F(SplitPages, aPanelBelowGreyWordsOnTintedPaperCanBeSeen)
{
    const QColor paper = "#FBF4E8";
    const SlideFile file = sampleSlide(Photo);
    dropColours(file);
    pugi::xml_node page = file.shapeTree().parent();
    page.prepend_move(appendMarkup(page, "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(paper.name()) +
                                             "</a:solidFill><a:effectLst/></p:bgPr></p:bg>"));
    for (const pugi::xml_node run : descendants(textBodyOf(textOn(file).node), "a:r"))
        setFill(lettersOf(run), "#7D8A80");
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QColor fill = Theme(result).fillOf(panelOn(result).node);
    // A panel without a fill gives no colour to compare, so the test stops here.
    ASSERT_TRUE(fill.isValid());
    EXPECT_GT(contrast(fill, paper), 1.1);
}

TEST_F(SplitPages, noPanelTurnsYellowIntoBrown)
{
    const SlideFile file = sampleSlide(Photo);
    const pugi::xml_node theme = file.root(file.target(file.master(), "theme"));
    // All accents become the same yellow and a:dk2 a dark brown, so the theme offers no other
    // accent to turn to. An entry holds a single colour element, hence the old one is removed
    // first.
    for (pugi::xml_node entry : theme.child("a:themeElements").child("a:clrScheme").children())
        if (QString(entry.name()).startsWith("a:accent") || is(entry, "a:dk2")) {
            entry.remove_children();
            set(entry.append_child("a:srgbClr"), "val", is(entry, "a:dk2") ? "3B2A1E" : "E8A202");
        }
    // Black words give no hue of their own, which leaves the theme as the source of colour.
    for (const pugi::xml_node run : descendants(file.shapeTree(), "a:r"))
        setFill(lettersOf(run), "#000000");
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // Yellow darkened until it could carry white words would turn brown and go past this limit.
    EXPECT_LT(contrast(over(Theme(result).fillOf(panelOn(result).node), Qt::white), Qt::white), 3);
}

TEST_F(SplitPages, noPanelInAFullColourHangsFromABand)
{
    const SlideFile file = sampleSlide(Photo);
    roundCorners(descendants(file.shapeTree(), "p:pic").front());
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto title = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    for (const pugi::xml_node run : descendants(textBodyOf(title->node), "a:r"))
        setFill(lettersOf(run), "#FFFFFF");
    const pugi::xml_node art = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // The band goes into the layout, which is drawn beneath the slide's own shapes, so the white
    // title stands on it. It spans the page's width and ends 10 below the title: one ending at 90
    // gives a band 100 high.
    appendTextBox(art, 90, "Band", {0, 0, file.size().width(), title->seen().bottom() + 10}, {}, "");
    setFill(findShape(art, 90).child("p:spPr"), "accent1");
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // The panel has to start at the left edge of the page, as the band does, and still be pale
    // although accent1 is in plain sight above it.
    EXPECT_LT(panelOn(result).box.left(), 1);
    EXPECT_LT(contrast(Theme(result).fillOf(panelOn(result).node), Qt::white), 1.5);
}
