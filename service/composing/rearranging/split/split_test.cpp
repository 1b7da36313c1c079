/*
 * Checks how words are set on a panel beside, above or among pictures, by changing a sample slide
 * and arranging it. A test moves boxes, letters or words in the slide's XML, runs split() or
 * arrangedAs(), and looks at the outcome. Where a panel is expected, the resulting file is opened
 * anew and its shapes are measured, so the checks rest on what was written and not on the plan.
 * Refused cases matter as much: they mark where a panel would gain too little or part things that
 * belong together. The outcome must be asserted before work.file is opened.
 */
#include "service/composing/rearranging/split/split_pages_test.h"

#include "service/matching/fitting/measure.h"

TEST_F(SplitPages, wordsStandOnAQuietPanelUpToTheEdge)
{
    // The two passes differ in their colours alone, so the check of the panel's fill further down
    // can tell a pale panel from a coloured one.
    for (const bool hasColours : {false, true}) {
        // Each pass needs a fresh slide, because the helpers below change its XML in place
        // although the variable is const.
        const SlideFile file = sampleSlide(Photo);
        if (!hasColours)
            dropColours(file);
        roundCorners(descendants(file.shapeTree(), "p:pic").front());
        const Work work = split(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const SlideShape text = textOn(result);
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        // The panel has no fixed id in the result, so it is found by its unit type and by holding
        // the centre of the words.
        const auto panel = std::find_if(shapes.begin(), shapes.end(), [&](auto& one) {
            return one.unitType == "i" && one.box.contains(text.box.center());
        });
        ASSERT_NE(panel, shapes.end());
        // Either edge of the page will do, within one point.
        EXPECT_TRUE(std::abs(panel->box.left()) < 1 || std::abs(panel->box.right() - result.size().width()) < 1);
        EXPECT_FALSE(panel->box.intersects(pictureOn(result)));
        const Theme theme(result);
        // Works both ways: without colours the fill must be nearly white, with a contrast below
        // 1.5, and with colours it must stand out by 1.5 or more.
        EXPECT_EQ(contrast(theme.fillOf(panel->node), Qt::white) < 1.5, !hasColours);
        // The picture may pay for the panel with at most a twentieth of its area.
        EXPECT_GE(areaOf(pictureOn(result)), 0.95 * areaOf(pictureOn(file)));
        // The title's left edge serves as the page's margin, which the picture has to leave free
        // on the right as well.
        const double margin = std::find_if(shapes.begin(), shapes.end(), [](auto& one) {
                                  return one.placeholder == "title";
                              })->box.left();
        EXPECT_LT(pictureOn(result).right(), result.size().width() - margin + 1);
        // The picture stands in the middle of what the panel leaves. With a panel ending at 400 on
        // a page 960 wide, its centre belongs at (400 + 960) / 2 = 680.
        EXPECT_NEAR(pictureOn(result).center().x(), (panel->box.right() + result.size().width()) / 2, 1);
        EXPECT_GE(text.size(), 0.99 * textOn(file).size());
        EXPECT_EQ(text.text(), textOn(file).text());

        // A run need not name its own colour, so the ink is resolved through what it inherits
        // before it is held against the panel's fill.
        const Inheritance inherited(result, text.node);
        for (const pugi::xml_node run : descendants(textBodyOf(text.node), "a:r"))
            EXPECT_GE(contrast(inherited.inkOf(run, theme), theme.fillOf(panel->node)), readableContrast);

        // The result goes in once more. If it were arranged again, the user would be offered the
        // slide already on screen.
        EXPECT_EQ(split(result).outcome, Work::Refused) << "it is what the user has";
    }
}

TEST_F(SplitPages, whereThePageHasArtAtItsEdgesThePanelStaysBetweenThem)
{
    const SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    // The bands go into the layout and not onto the slide, so they belong to the page's art and
    // are nothing that could be moved.
    pugi::xml_node art = file.root(file.layout()).child("p:cSld").child("p:spTree");
    for (const double left : {0.0, page.width() - 30}) {
        // The band at the left edge gets 90 and the one at the right edge 91, so that findShape()
        // meets the right one.
        const int id = left > 0 ? 91 : 90;
        appendTextBox(art, id, "Band", {left, 0, 30, page.height()}, {}, "");
        setFill(findShape(art, id).child("p:spPr"), "accent1");
    }
    // On a page 960 wide the picture runs from 528 to 864 and the words from 60 to about 463, so
    // both begin clear of the bands at 0 to 30 and 930 to 960.
    const QRectF picture(0.55 * page.width(), 120, 0.35 * page.width(), 310);
    const pugi::xml_node node = descendants(file.shapeTree(), "p:pic").front();
    // Without its crop the picture is no longer tied to the part it showed in the sample's box.
    node.child("p:blipFill").remove_child("a:srcRect");
    setBox(node, picture);
    setBox(textOn(file).node, {60, 145, 0.42 * page.width(), 285});
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF panel = panelOn(result).box;
    // The left band ends at 30, so a panel drawn up to the page's edge, as in the test before,
    // would fail here.
    EXPECT_GT(panel.left(), 30);
    EXPECT_LT(panel.right(), pictureOn(result).left() + 1);
    EXPECT_TRUE(panel.contains(textOn(result).seen()));
}

TEST_F(SplitPages, aPanelNeedsClearlyLargerLettersAndPartsNoWordsFromTheirHeadline)
{
    // The first case is the one that works. Each of the others changes one value of it, the size
    // of the letters or the place of the headline, so a failure points to its cause.
    struct {
        double letters;
        bool isHeadlineBeside;
        bool isOffered;
    } const cases[] = {{16, false, true}, {23.4, false, false}, {16, true, false}};
    for (const auto& one : cases) {
        const SlideFile file = sampleSlide(Photo);
        const QSizeF page = file.size();
        pugi::xml_node text = textOn(file).node, picture = descendants(file.shapeTree(), "p:pic").front();
        // Sizes are written in hundredths of a point, so 16 becomes 1600. A run's properties must
        // come before its text, hence a missing element is put in front.
        for (pugi::xml_node run : descendants(textBodyOf(text), "a:r"))
            set(run.child("a:rPr") ? run.child("a:rPr") : run.prepend_child("a:rPr"), "sz", int(100 * one.letters));
        picture.child("p:blipFill").remove_child("a:srcRect");
        const QRectF words(0.5 * page.width() + 10, 130, 0.5 * page.width() - 50, 300);
        setBox(text, words);
        // The picture fills the left half from the very edge. It begins at 112 under a headline
        // above it, or at 20 where the headline stands beside it.
        setBox(picture, {0, one.isHeadlineBeside ? 20.0 : 112.0, 0.5 * page.width(), page.height() - 130});
        // The headline takes the left edge and width of the words and ends at 90, forty above
        // them, so the two read as one column.
        if (one.isHeadlineBeside)
            setBox(shapesIn(file.shapeTree()).front(), {words.left(), 40, words.width(), 50});
        // An outcome other than Done counts as not offered, whatever its reason.
        EXPECT_EQ(split(file).outcome == Work::Done, one.isOffered) << one.letters << ' ' << one.isHeadlineBeside;
    }
}

TEST_F(SplitPages, noPanelLeavesTheHeadlineThatStandsBesideADrawing)
{
    const SlideFile file = sampleSlide(Photo);
    // On a page 960 wide, headline and words share a column from 480 to 910, and the picture and
    // its band one from 50 to 450.
    const double left = 0.5 * file.size().width(), width = left - 50;
    for (const pugi::xml_node run : descendants(textBodyOf(textOn(file).node), "a:r"))
        set(lettersOf(run), "sz", 1600);
    setBox(shapesIn(file.shapeTree()).front(), {left, 60, width, 50});
    setBox(textOn(file).node, {left, 130, width, 250});
    setBox(descendants(file.shapeTree(), "p:pic").front(), {50, 60, width - 30, 250});
    // This markup has no position of its own; setBox() below gives it one. The band then begins at
    // 310, just where the picture ends, with the same left edge and width, so both form one block.
    appendMarkup(
        file.shapeTree(),
        R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Band"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr>)"
        R"(<a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:solidFill><a:srgbClr val="24433A"/>)"
        R"(</a:solidFill></p:spPr><p:txBody><a:bodyPr/><a:p><a:r><a:t>60 guests</a:t></a:r></a:p></p:txBody></p:sp>)");
    setBox(findShape(file.shapeTree(), 90), {50, 310, width - 30, 100});
    EXPECT_NE(split(SlideFile::open(file.save()).value()).outcome, Work::Done);
}

TEST_F(SplitPages, noPanelStandsBetweenAHeadlineAndAPicture)
{
    const SlideFile file = sampleSlide(Photo);
    const double width = file.size().width();
    for (const pugi::xml_node run : descendants(textBodyOf(textOn(file).node), "a:r"))
        set(lettersOf(run), "sz", 1400);
    // Three columns side by side: on a page 960 wide the headline ends at about 260, the words run
    // from 307 to 624 and the picture begins at 662. A panel behind the words would come between
    // the other two.
    setBox(shapesIn(file.shapeTree()).front(), {30, 60, 0.24 * width, 80});
    setBox(textOn(file).node, {0.32 * width, 60, 0.33 * width, 380});
    setBox(descendants(file.shapeTree(), "p:pic").front(), {0.69 * width, 0, 0.31 * width, 430});
    EXPECT_NE(arrangedAs("beside", SlideFile::open(file.save()).value()).outcome, Work::Done);
}

TEST_F(SplitPages, fewWordsGetNoNarrowPanel)
{
    // Boxes and letters are the same in both passes; only the amount of text decides. Once gives
    // 23 characters, four times gives 92.
    for (const int times : {1, 4}) {
        SlideFile file = sampleSlide(Photo);
        const QSizeF page = file.size();
        pugi::xml_node text = textOn(file).node, picture = descendants(file.shapeTree(), "p:pic").front();
        pugi::xml_node body = textBodyOf(text);
        // Stops at a single paragraph. Elements before the paragraphs, such as the body's
        // properties, stay because removal goes from the end.
        while (body.child("a:p").next_sibling("a:p"))
            body.remove_child(body.last_child());
        descendants(body, "a:t").front().text() =
            QString("No stock smiles, ever. ").repeated(times).toUtf8().constData();
        picture.child("p:blipFill").remove_child("a:srcRect");
        // A narrow column, about 211 wide on a page of 960, at the right of a picture that takes
        // 0.68 of the width.
        setBox(text, {0.74 * page.width(), 130, 0.22 * page.width(), 300});
        setBox(picture, {40, 112, 0.68 * page.width(), page.height() - 160});
        EXPECT_EQ(split(file).outcome, times == 1 ? Work::Refused : Work::Done) << times;
    }
}

TEST_F(SplitPages, numbersStayBesideTheirLines)
{
    const SlideFile file = sampleSlide(Photo);
    const QRectF words = textOn(file).seen();
    // The sign ends 6 to the left of the words, since it begins 34 before them and is 28 wide, and
    // it stands level with their first line.
    const QRectF sign(words.left() - 34, words.top() + 4, 28, 28);
    appendTextBox(file.shapeTree(), 300, "Number", sign, {16}, "1");
    appendMarkup(findShape(file.shapeTree(), 300).child("p:spPr"),
                 "<a:solidFill><a:schemeClr val=\"accent2\"/></a:solidFill>");
    // Words set anew on a panel would leave the number without its line, so the whole arrangement
    // is turned down.
    EXPECT_EQ(split(file).outcome, Work::Refused);
}

TEST_F(SplitPages, aSentenceAboveAPictureStandsOnABandIfThatGrows)
{
    SlideFile file = sampleSlide(Photo);
    pugi::xml_node text = textOn(file).node, picture = descendants(file.shapeTree(), "p:pic").front();
    pugi::xml_node body = textBodyOf(text);
    // Removes whatever follows the first paragraph, which leaves one sentence.
    while (body.last_child() != body.child("a:p"))
        body.remove_child(body.last_child());
    setBox(text, {60, 120, 800, 40});
    // This picture covers 840 by 270 and leaves little to win.
    setBox(picture, {60, 190, 840, 270});
    picture.child("p:blipFill").remove_child("a:srcRect");
    EXPECT_EQ(split(file).outcome, Work::Refused) << "it would only be louder than its headline";
    // The picture shrinks to 560 by 180 around the same centre line, x = 480. Now there is space
    // to enlarge, and the band is worth having.
    setBox(picture, {200, 190, 560, 180});
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto band = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(band, shapes.end());
    // The band runs across the whole page, not just behind the sentence.
    EXPECT_NEAR(band->box.width(), result.size().width(), 2);
    EXPECT_LE(band->box.bottom(), pictureOn(result).top());
    EXPECT_TRUE(band->box.contains(textOn(result).seen().center()));
    // Of 560 by 180, which is 100800, about 94750 must be left.
    EXPECT_GE(areaOf(pictureOn(result)), 0.94 * areaOf(pictureOn(file)));
}

TEST_F(SplitPages, aPanelBelowItsHeadlineHidesNoWords)
{
    SlideFile file = sampleSlide(Photo);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto title = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    roundCorners(descendants(file.shapeTree(), "p:pic").front());
    // Shapes later in the tree are painted over earlier ones. With the title last, a panel
    // inserted just beneath it would lie on top of the words.
    file.shapeTree().append_move(title->node); // above all else
    // A short headline fits into the width of a panel.
    for (pugi::xml_node words : descendants(title->node, "a:t"))
        words.text().set("Harbour");
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> after = readSlide(result).shapes;
    // Gives a position in the order of the shapes, or after.size() where none matches, which the
    // assertion below catches.
    const auto indexOf = [&](auto isWanted) {
        return std::find_if(after.begin(), after.end(), isWanted) - after.begin();
    };
    const auto panel = indexOf([](auto& one) { return one.unitType == "i"; });
    ASSERT_LT(panel, after.size());
    EXPECT_LT(after[panel].box.top(), 1) << "it takes the headline in";
    // The panel has to come earlier than the words, or its fill would cover them.
    EXPECT_LT(panel, indexOf([&](auto& one) { return one.text() == textOn(file).text(); }));
}

TEST_F(SplitPages, wordsBeginBelowTheHeadlineAndLeaveThePagesArtInSight)
{
    SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    setBox(textOn(file).node, {60, 130, 0.45 * page.width(), 250});
    setBox(descendants(file.shapeTree(), "p:pic").front(), {0.55 * page.width(), 130, 0.3 * page.width(), 200});
    roundCorners(descendants(file.shapeTree(), "p:pic").front());
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto title = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    // Finds the panel behind the words of whichever slide it is given, as two results are looked
    // at here.
    const auto panelOf = [](const SlideFile& file) {
        for (const SlideShape& one : readSlide(file).shapes)
            if (one.unitType == "i" && one.box.contains(textOn(file).box.center()))
                return one.box;
        return QRectF();
    };
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_LT(panelOf(result).left(), 1);
    // The words line up with the letters of the headline, not with the panel's edge, so the
    // padding has to follow the title.
    EXPECT_NEAR(textOn(result).seen().left(), title->seen().left(), 2);

    // A square in the lower left corner, where the panel of the first result reaches the page's
    // edge. It is added to the layout of the same slide, which is then arranged a second time.
    const QRectF ornament(0, page.height() - 90, 90, 90);
    appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Art", ornament, {}, "");
    setFill(findShape(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900).child("p:spPr"), "#F4D8D2");
    const Work other = split(file);
    // A refusal is fine here. Only a panel that is offered must keep off the ornament.
    if (other.outcome == Work::Done)
        EXPECT_FALSE(panelOf(SlideFile::open(other.file).value()).intersects(ornament));
}

TEST_F(SplitPages, aPictureBeginsLevelWithAHigherPalePanel)
{
    SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    const SlideShape text = textOn(file);
    // Longer text makes the words need far more height than the picture beside them, which is only
    // 98 high.
    for (pugi::xml_node words : descendants(text.node, "a:t"))
        words.text().set((QString(words.text().get()) + " and all that the harbour has to say").toUtf8().constData());
    setBox(text.node, {60, 130, 0.42 * page.width(), 330});
    pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
    picture.child("p:blipFill").remove_child("a:srcRect");
    setBox(picture, {0.5 * page.width(), 130, 0.33 * page.width(), 98});
    const Work work = arrangedAs("beside", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [&](auto& one) {
        return one.unitType == "i" && one.box.contains(textOn(result).box.center());
    });
    ASSERT_NE(panel, shapes.end());
    // Makes sure the case arises at all: with panel and picture about equally high, level tops
    // would prove nothing.
    ASSERT_GT(panel->box.height(), pictureOn(result).height() + 20);
    EXPECT_NEAR(panel->box.top(), pictureOn(result).top(), 1);
    EXPECT_LT(contrast(Theme(result).fillOf(panel->node), Qt::white), 1.5) << "rows are as pale";
}

TEST_F(SplitPages, wordsThatEnterLaterBringTheirPanelAlong)
{
    SlideFile file = sampleSlide(Photo);
    // The animation below names its target by this id, so it is read first and compared again in
    // the result.
    const int id = idOf(textOn(file).node);
    // The timing belongs to the slide itself, two levels above the shape tree. It lets the words
    // fade in on a click.
    appendMarkup(file.shapeTree().parent().parent(),
                 QString(R"(<p:timing><p:tnLst><p:par><p:cTn id="1" nodeType="tmRoot"><p:childTnLst><p:par>
                     <p:cTn id="2" presetID="10" presetClass="entr" nodeType="clickEffect"><p:childTnLst><p:animEffect
                     transition="in" filter="fade"><p:cBhvr><p:cTn id="3" dur="500"/><p:tgtEl><p:spTgt spid="%1"/>
                     </p:tgtEl></p:cBhvr></p:animEffect></p:childTnLst></p:cTn></p:par></p:childTnLst></p:cTn></p:par>
                     </p:tnLst></p:timing>)")
                     .arg(id));
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideShape text = textOn(result);
    // With another id the animation would lose its target.
    EXPECT_EQ(idOf(text.node), id);
    // The words' own shape carries the fill, so words and ground enter together. A separate panel
    // would be there from the start.
    EXPECT_TRUE(text.isPainted);
    for (const SlideShape& one : readSlide(result).shapes)
        EXPECT_FALSE(one.unitType == "i" && one.box.contains(text.box.center())) << "it would stand there empty";
}

TEST_F(SplitPages, picturesKeepTheirOrderHoweverTheyLieInTheFile)
{
    SlideFile file = sampleSlide(Photo);
    pugi::xml_node first = descendants(file.shapeTree(), "p:pic").front();
    first.child("p:blipFill").remove_child("a:srcRect");
    // Read before either box is set, since both pictures share out this one place.
    const QRectF place = boxOf(first);
    pugi::xml_node second = file.shapeTree().insert_copy_before(first, first); // to its right, but earlier in the file
    // The copy must not keep the id of its source, or the two could not be told apart in the
    // result.
    second.child("p:nvPicPr").child("p:cNvPr").attribute("id").set_value(301);
    // With a place 400 wide, the first picture covers 0 to 192 and the second 200 to 392, so on
    // the page the first comes first, against the order in the file.
    setBox(first, {place.left(), place.top(), 0.48 * place.width(), 0.6 * place.height()});
    setBox(second, {place.center().x(), place.top(), 0.48 * place.width(), 0.6 * place.height()});
    const int id = idOf(first);
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF one = boxOf(findShape(result.shapeTree(), id)), other = boxOf(findShape(result.shapeTree(), 301));
    // Holds for a row as well as for a column: the first picture has to be further left or higher
    // up.
    EXPECT_TRUE(one.left() < other.left() - 1 || one.top() < other.top() - 1);
}

TEST_F(SplitPages, namesStayBesideTheirPortraits)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node text = textOn(file).node, picture = descendants(file.shapeTree(), "p:pic").front();
    pugi::xml_node tree = file.shapeTree(), otherPicture = tree.append_copy(picture),
                   otherText = tree.append_copy(text);
    set(identityOf(otherPicture), "id", 301);
    set(identityOf(otherText), "id", 302);
    // Two rows, 130 to 280 and 310 to 460, each with a portrait at the left and its name 30 beside
    // it. One panel for both names would break up these pairs.
    setBox(picture, {60, 130, 150, 150});
    setBox(otherPicture, {60, 310, 150, 150});
    setBox(text, {240, 130, 300, 150});
    setBox(otherText, {240, 310, 300, 150});
    for (const pugi::xml_node& one : {text, otherText}) {
        pugi::xml_node body = textBodyOf(one);
        // Ends when no paragraph is left before the last one, so each name keeps one.
        while (body.last_child().previous_sibling("a:p"))
            body.remove_child(body.last_child());
    }
    EXPECT_EQ(split(SlideFile::open(file.save()).value()).outcome, Work::Refused);
}

TEST_F(SplitPages, aHeadlineBesideThePictureComesOntoThePanelOfItsWords)
{
    // Mirrors the slide: words left and picture right, then the reverse. The size of the letters
    // changes too, 12 points at the left and 18 at the right.
    for (const bool isLeft : {true, false}) {
        const SlideFile file = sampleSlide(Photo);
        const double width = file.size().width(), left = isLeft ? 50 : 0.6 * width;
        const QVector<SlideShape> shapes = readSlide(file).shapes;
        const auto title =
            std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
        ASSERT_NE(title, shapes.end());
        for (pugi::xml_node words : descendants(title->node, "a:t"))
            words.text().set("Harbour");
        setBox(title->node, {left, 130, 0.35 * width, 50});
        const pugi::xml_node text = textOn(file).node;
        setBox(text, {left, 190, 0.35 * width, 220});
        for (const pugi::xml_node run : descendants(text, "a:r"))
            set(lettersOf(run), "sz", isLeft ? 1200 : 1800);
        setBox(descendants(file.shapeTree(), "p:pic").front(), {(isLeft ? 0.44 : 0.06) * width, 100, 0.5 * width, 300});
        const Work work = split(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << isLeft << ' ' << work.problem.toStdString();
        const QVector<SlideShape> after = readSlide(SlideFile::open(work.file).value()).shapes;
        const auto panel = std::find_if(after.begin(), after.end(), [](auto& one) { return one.unitType == "i"; });
        ASSERT_NE(panel, after.end());
        // Covers the headline as well as the words, so neither may stay behind outside the panel.
        for (const SlideShape& shape : after)
            if (shape.hasText())
                EXPECT_TRUE(panel->box.contains(shape.seen().center())) << shape.text().toStdString();
        // The words' box began at 190, ten below the headline's. They may sink by less than 25, so
        // they are not centred far down in a high panel.
        EXPECT_LT(textOn(SlideFile::open(work.file).value()).seen().top(), 215) << "near its headline";
    }
}

TEST_F(SplitPages, aPanelIsAGainByItselfWhereItLeavesAir)
{
    constexpr double air = 12; // points
    const SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    const SlideShape text = textOn(file);
    for (pugi::xml_node words : descendants(text.node, "a:t"))
        words.text().set(
            (QString(words.text().get()) + " and all that the harbour has to say about it").toUtf8().constData());
    for (const pugi::xml_node run : descendants(textBodyOf(text.node), "a:r"))
        set(lettersOf(run), "sz", 2600);
    // On a page 960 wide the picture fills 0 to 336 and the words 376 to 920, so there is hardly
    // space for either to grow.
    setBox(text.node, {0.35 * page.width() + 40, 120, 0.65 * page.width() - 80, 380});
    pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
    picture.child("p:blipFill").remove_child("a:srcRect");
    setBox(picture, {0, 120, 0.35 * page.width(), 390});
    roundCorners(picture);
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // Below 27.3 points, and with the picture less than a tenth larger: the two checks make sure
    // that neither growth explains the gain.
    EXPECT_LT(textOn(result).size(), 1.05 * 26);
    EXPECT_LT(areaOf(pictureOn(result)), 1.1 * areaOf(pictureOn(file)));
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    // The panel is drawn in by 12 on each side before it is compared, which demands that much air
    // around the words.
    EXPECT_TRUE(grown(panel->box, -air).contains(textOn(result).seen()));
    EXPECT_FALSE(panel->box.intersects(grown(pictureOn(result), 8)));
}

TEST_F(SplitPages, aRemarkInABoxComesOntoThePanelWithTheWordsAboveIt)
{
    const Work work = split(withRemarkAt(340));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    const auto remark = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.id == 90; });
    ASSERT_TRUE(panel != shapes.end() && remark != shapes.end());
    // The whole box of the remark, not only its centre, must lie on the panel with the same air
    // around it.
    EXPECT_TRUE(grown(panel->box, -12).contains(remark->box));
    EXPECT_GT(remark->box.top(), textOn(result).seen().bottom());
    // The fill is read from the remark itself, so it has to remain a box of its own upon the
    // panel.
    EXPECT_EQ(Theme(result).fillOf(remark->node), QColor("#FFF2CC"));
}

// In hardly larger letters that is no gain.
TEST_F(SplitPages, noPanelTearsTheLastWordOffALine)
{
    // The box is 50 wider than its longest line. In a panel of the same width, the usual padding
    // of 26 on both sides takes 52, and the last word would drop to a new line.
    constexpr double letters = 22, spare = 50;
    const SlideFile file = sampleSlide(Photo);
    const QString longest = "Boats leave at seven for Northumberland";
    pugi::xml_node body = textBodyOf(textOn(file).node);
    while (body.child("a:p"))
        body.remove_child("a:p");
    // The long line is the fifth of eight; the others are short and would fit in any case.
    for (int line = 0; line < 8; ++line)
        appendMarkup(body, QString("<a:p><a:r><a:rPr sz=\"%1\"/><a:t>%2</a:t></a:r></a:p>")
                               .arg(100 * letters)
                               .arg(line == 4 ? longest : "Boats leave at seven"));
    Measure measure;
    // The width is measured in the face the slide really uses and multiplied by the size of the
    // letters, so the spare space holds whatever font is found.
    const double width = letters * measure.of(longest, {textOn(file).lines[4].face, {}, false}).width() + spare;
    setBox(textOn(file).node, {60, 130, width, 330});
    pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
    picture.child("p:blipFill").remove_child("a:srcRect");
    // The picture begins 10 after the words and ends 40 before the page's edge, whatever the
    // measured width is, so the words cannot simply be given more room.
    setBox(picture, {70 + width, 130, file.size().width() - width - 110, 330});
    // Both ways of arranging have to refuse, or the torn line would come back under the other
    // name.
    for (const char* name : {"split", "beside"})
        EXPECT_EQ(arrangedAs(name, SlideFile::open(file.save()).value()).outcome, Work::Refused) << name;
}
