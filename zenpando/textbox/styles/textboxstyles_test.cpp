// Styles of text boxes as a person meets them: pointed at, kept, changed for another one, and taken back.
#include "zenpando/textbox/styles/textboxstyles_test.h"

// Puts all styles of this kind on the same list one after another, without undoing in between. So
// each one must clear away the ornaments of the one before and carry over raised letters, links
// and words.
TEST_F(TextboxStyles, keepAllThatStandsInAList)
{
    Shape& box = addText("First water\rSecond m2\rThird");
    text::TextBody& body = *box.drawing().textBody();
    text::PropertySet up;
    up.set(text::RunBaseline, raised);
    // Character 20 is the "2" of "m2": "First water" and its break fill 0 to 11, and "Second m"
    // fills 12 to 19.
    body.apply(up, 20, 1);
    // The link goes to the first run of the first paragraph, so "water" must keep it and "Third"
    // must never get it.
    presentation().journal().insertXml(presentation().journal().ensure(body.node().child("a:p").child("a:r"), "a:rPr"),
                                       R"(<a:hlinkClick r:id="" action="ppaction://hlinkshowjump?jump=firstslide"/>)");
    const int designs = presentation().designs().count();
    const int slides = presentation().slides().count();
    // An unstyled copy with the same words. It must stay untouched however often the original
    // changes.
    const Shape* copy = box.duplicate();
    const QStringList words = wordsOf(box);
    const int others = slide.shapes().count() - 1;

    const QString kind = read(box).textboxType;
    ASSERT_EQ(kind, "MultPara_icon");
    for (const QJsonValue style : stylesFor(kind)) {
        SCOPED_TRACE(style["name"].toString().toStdString());
        const int steps = presentation().transactionTool().undoCount();
        ASSERT_EQ(read(box).textboxType, kind);
        ASSERT_EQ(choose(style["id"].toVariant().toString(), Choice::Click), "kept");
        // A style counts as one step for the user, whatever number of shapes it adds or removes.
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
        EXPECT_EQ(wordsOf(box), words);
        const int two = body.text().indexOf('2');
        EXPECT_EQ(body.runProperties(two).get(text::RunBaseline), raised);
        EXPECT_EQ(body.runProperties(two - 1).get(text::RunBaseline), -1);
        EXPECT_TRUE(body.runProperties(body.text().indexOf("water")).has(text::RunClickLink));
        EXPECT_FALSE(body.runProperties(body.text().indexOf("Third")).has(text::RunClickLink));
        // All shapes other than the box, then the box, then its present ornaments. An ornament
        // left from an earlier style would make the count too high.
        EXPECT_EQ(slide.shapes().count(), others + 1 + int(accessoriesOf(box).size())); // no old ornaments
        EXPECT_EQ(wordsOf(*copy), words);
        EXPECT_EQ(presentation().designs().count(), designs);
        EXPECT_EQ(presentation().slides().count(), slides);
        EXPECT_TRUE(presentation().selection().shapes().shapes() == ShapeList{&box});
    }
}

TEST_F(TextboxStyles, leaveWhatStandsInAndBelowAList)
{
    // Four blank lines lie between "First" and "Second", and the shape below is laid over them,
    // from 160 to 230. The user has made room for it in the text, so a style has to keep that
    // room.
    Shape& box = addText("First\r\r\r\r\rSecond\rThird", 100, 130);
    const Shape& gap = *slide.shapes().addShape("rect", 100, 160, 380, 70);
    const QString kind = read(box).textboxType;
    ASSERT_EQ(choose(styleOfType(kind, TemplateType::NumberIcon), Choice::Click), "kept");
    // The layout counts in twips from the top of the box, so the bottom is divided by 20 and added
    // to the box's top.
    const auto bottomOf = [&](const QString& words) {
        const text::TextBody& body = *box.drawing().textBody();
        return box.top() + body.layout().rectangle(body.text().indexOf(words), words.size()).bottom() / 20;
    };
    EXPECT_LT(bottomOf("First"), gap.top() + 1);
    // "Second" has to end more than 10 points below the shape, that is, below 240, so the line
    // does not slip up into the gap.
    EXPECT_GT(bottomOf("Second"), gap.frame().bottom() + 10);

    // Dividers go with the lines that were made for them, and leave the user's.
    for (const TemplateType type : {TemplateType::Icon, TemplateType::NumberIcon})
        ASSERT_EQ(choose(styleOfType(read(box).textboxType, type), Choice::Click), "kept");
    // The text is compared with its blank lines: after changes between two types of style, exactly
    // the user's four must be there.
    EXPECT_EQ(box.textFrame().textRange().text(), "First\r\r\r\r\rSecond\rThird");

    // The frame of a list may reach far below its words, and its last line may touch what stands there.
    for (const float distance : {60.0F, -2.0F}) {
        Shape& list = addText("Fourth\rFifth\rSixth", 520, 130);
        const auto bottomOfWords = [&] {
            return list.top() + float(list.drawing().textBody()->textRectangle().bottom() / 20);
        };
        ASSERT_EQ(list.textFrame().setAutoSize(FitNone), S_OK);
        // The frame is fixed at 300 points, far more than three lines need. What counts is
        // therefore where the words end and not where the frame does.
        ASSERT_EQ(list.setHeight(300), S_OK);
        // Stands 60 points below the words in the first round and overlaps them by 2 in the
        // second. After the style the words may reach at most 3 points into it.
        Shape& source = *slide.shapes().addShape("rect", 520, bottomOfWords() + distance, 380, 20);
        ASSERT_EQ(choose(styleOfType(read(list).textboxType, TemplateType::NumberIcon), Choice::Click), "kept");
        EXPECT_LT(bottomOfWords(), source.top() + 3) << distance;
        ASSERT_EQ(removeStyleAccessories(list), S_OK);
        ASSERT_EQ(list.remove(), S_OK);
        ASSERT_EQ(source.remove(), S_OK);
    }
}

// The blank line between the two lines is filled by other shapes. A number at the left must
// neither push "Keys" up or down nor break the first line into two.
TEST_F(TextboxStyles, keepLinesWholeAroundAFilledGap)
{
    for (const bool hasRoomForMarks : {true, false}) {
        Shape& box = addText("Curves and signatures\r\rKeys");
        const auto placeOf = [&](const QString& words) {
            const text::TextBody& body = *box.drawing().textBody();
            const QRectF place = body.layout().rectangle(body.text().indexOf(words), words.size());
            return QRectF(place.topLeft() / 20, place.size() / 20).translated(box.frame().topLeft());
        };
        const QRectF first = placeOf("Curves and signatures");
        // Only 20 points wider than the first line, margins included, so there is hardly room to
        // move the words to the right within the frame.
        ASSERT_EQ(box.setWidth(float(first.width() + 20)), S_OK);
        const QRectF last = placeOf("Keys");
        // The first shape stands just right of "Keys" and begins 5 points below the first line;
        // the second stands 15 points right of the first line. Together they leave no free room on
        // the right.
        ShapeList others{slide.shapes().addShape("rect", float(last.right() + 5), float(first.bottom() + 5), 60, 30),
                         slide.shapes().addShape("rect", float(first.right() + 15), 150, 200, 100)};
        // In the second round a shape from 20 to 90 takes the room at the left as well, where the
        // marks would otherwise go.
        if (!hasRoomForMarks)
            others.push_back(slide.shapes().addShape("rect", 20, 150, 70, 100));
        ASSERT_EQ(choose(styleOfType(read(box).textboxType, TemplateType::NumberIcon), Choice::Click), "kept");
        EXPECT_NEAR(placeOf("Keys").center().y(), last.center().y(), 4);
        // With room at the left the words stay within 4 points of their old place. Without it they
        // have to give way to the marks, so the same comparison must come out false.
        EXPECT_EQ(std::abs(placeOf("Keys").left() - last.left()) < 4, hasRoomForMarks);
        ASSERT_EQ(removeStyleAccessories(box), S_OK);
        ASSERT_EQ(box.remove(), S_OK);
        for (Shape* other : others)
            ASSERT_EQ(other->remove(), S_OK);
    }
}

TEST_F(TextboxStyles, leaveWhatStandsBesideAList)
{
    Shape& list = addText("Water every single morning\rLight for at least six hours\rSoil that is rich and loose");
    const auto rightOfWords = [&] {
        return list.left() + float(list.drawing().textBody()->textRectangle().right() / 20);
    };
    for (const float distance : {10.0F, -2.0F}) { // over the empty part of the list's frame, and touching the words
        // Begins 10 points right of the words, or 2 points inside them.
        Shape& picture = *slide.shapes().addShape("rect", rightOfWords() + distance, 140, 200, 300);
        // Guards the set-up: the picture has to overlap the frame of the list, or the test would
        // not show that the words, and not the frame, decide.
        ASSERT_LT(picture.left(), list.frame().right());
        ASSERT_EQ(choose(styleOfType(read(list).textboxType, TemplateType::NumberIcon), Choice::Click), "kept");
        // Even words that touched the picture before must end left of it, although the numbers
        // need room too.
        EXPECT_LT(rightOfWords(), picture.left()) << distance;
        ASSERT_EQ(presentation().transactionTool().undo(), S_OK);
        ASSERT_EQ(picture.remove(), S_OK);
    }
}

TEST_F(TextboxStyles, letAListComePointByPoint)
{
    Shape& box = addText("Water: every morning\r\rSoil: rich and loose\r\rLight: six hours");
    Shape& picture = *slide.shapes().addPicture(pngOf(plainImage(Qt::green)), 600, 100, 100, 80);
    // The list comes between two effects of the same picture, so a point that slipped to the front
    // or to the end of the show would be noticed.
    fadeIn({{&picture, -1}, {&box, 0}, {&picture, -1}});
    const QString kind = read(box).textboxType;
    ASSERT_EQ(choose(styleOfType(kind, TemplateType::NumberIcon), Choice::Click), "kept");
    ASSERT_EQ(accessoriesOf(box).size(), 3U);
    const QStringList order = orderInShow(box, picture);
    EXPECT_EQ(order.filter("number").size(), 3);
    // Two clicks bring the picture at the start and at the end, which leaves three in between for
    // the list. Each of the three numbers has to come along without a click of its own.
    EXPECT_EQ(order.filter("click").size(), 5) << order.join(", ").toStdString();
    EXPECT_EQ(order.first(), "click picture");
    EXPECT_EQ(order.last(), "click picture");
}

TEST_F(TextboxStyles, leaveEachPointItsOwnEffects)
{
    // Blank lines count as paragraphs: "First" is 0, "Second" 2, "Third" 4 and "Fourth" 5.
    Shape& box = addText("First\r\rSecond\r\rThird\rFourth");
    Shape& picture = *slide.shapes().addPicture(pngOf(plainImage(Qt::green)), 600, 100, 100, 80);
    fadeIn({{&box, 0}, {&picture, -1}, {&box, 2}});
    presentation().transactionTool().change([&] { // the last effect brings two points
        // The range that began at paragraph 2 now ends at 4 and so takes in "Second" and "Third".
        // "Fourth" has no effect at all.
        for (pugi::xml_node node : package::findNamed(slide.timeline().mainSequence().item(2)->node(), "p:pRg"))
            slide.journal().setAttribute(node, "end", 4);
        return S_OK;
    });
    const QString kind = read(box).textboxType;
    ASSERT_EQ(choose(styleOfType(kind, TemplateType::NumberIcon), Choice::Click), "kept");
    // The effect for two points stays one click and brings two numbers. "Second" is now text 1, so
    // the range has followed the words to their new paragraphs. The number of "Fourth" is not in
    // the list, as its point has no effect either.
    EXPECT_EQ(orderInShow(box, picture).join(", "),
              "click text 0, number, click picture, click text 1, number, number");
}

TEST_F(TextboxStyles, keepEquations)
{
    // Builds the same shape with a different end to its first paragraph. At 12700 units to a point
    // it stands at 100 and 150 and measures 400 by 100.
    const auto shape = [](const char* end) {
        return QStringLiteral(
                   R"(<p:sp><p:nvSpPr><p:cNvPr id="77" name="Laws"/><p:cNvSpPr txBox="1"/><p:nvPr/></p:nvSpPr>)"
                   R"(<p:spPr><a:xfrm><a:off x="1270000" y="1905000"/><a:ext cx="5080000" cy="1270000"/>)"
                   R"(</a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom></p:spPr><p:txBody><a:bodyPr/>)"
                   R"(<a:p>%1</a:p><a:p><a:r><a:t>Newton</a:t></a:r></a:p></p:txBody></p:sp>)")
            .arg(QLatin1String(end));
    };
    // Office files keep an equation twice: as a choice for programs that know the a14 extension,
    // and as a plain fallback for others. Both halves have to survive a change of style.
    const QString both =
        QStringLiteral(R"(<mc:AlternateContent><mc:Choice Requires="a14">%1</mc:Choice><mc:Fallback>%2)"
                       R"(</mc:Fallback></mc:AlternateContent>)")
            .arg(shape("<a:r><a:t>Pythagoras</a:t></a:r><a14:m><m:oMath/></a14:m>"),
                 shape("<a:r><a:t>Pythagoras</a:t></a:r>"));
    presentation().transactionTool().change([&] {
        slide.journal().insertXml(slide.shapeTree(), both.toStdString());
        return S_OK;
    });
    // Shapes are counted from 1, so the number of shapes is also the index of the last one, which
    // has just been inserted.
    Shape& box = *slide.shapes().item(slide.shapes().count());
    ASSERT_TRUE(box.drawing().isEquation());
    const QString kind = read(box).textboxType;
    ASSERT_FALSE(kind.isEmpty());
    for (const QJsonValue style : stylesFor(kind)) {
        SCOPED_TRACE(style["name"].toString().toStdString());
        ASSERT_EQ(read(box).textboxType, kind);
        ASSERT_EQ(choose(style["id"].toVariant().toString(), Choice::Click), "kept");
        EXPECT_TRUE(box.drawing().isEquation());
        // Looks at the file and not at the model: exactly one equation and one fallback show that
        // neither half was lost, nor written twice, by any of the styles in a row.
        const QByteArray xml = partsOf(saved()).value("ppt/slides/slide2.xml");
        EXPECT_EQ(xml.count("<m:oMath"), 1);
        EXPECT_EQ(xml.count("<mc:Fallback"), 1);
    }
}

TEST_F(TextboxStyles, leaveATitleTheTitleOfItsSlide)
{
    _Slide& titled = *presentation().slides().item(1);
    // The styles work on what is selected, so the slide with the title has to come up first.
    titled.select();
    Shape& title = *titled.shapes().item(1);
    ASSERT_TRUE(title.isPlaceholder());
    title.textFrame().textRange().setText("Our year");
    // An effect on the title, to see below that it is neither lost nor doubled when the style
    // changes the shape.
    titled.timeline().mainSequence().addEffect(title, animation::EffectType::Fade, animation::EffectClass::Entrance);
    const int id = title.id();
    const QString kind = read(title).textboxType;
    ASSERT_EQ(kind, "CoverTitle");
    const QByteArray before = partsOf(saved()).value("ppt/slides/slide1.xml");
    for (const QJsonValue style : stylesFor(kind)) {
        SCOPED_TRACE(style["name"].toString().toStdString());
        ASSERT_EQ(read(title).textboxType, kind);
        ASSERT_EQ(choose(style["id"].toVariant().toString(), Choice::Click), "kept");
        // A style must change the shape itself. A new box in its place would look the same, but
        // would no longer be the slide's title and would lose its id.
        EXPECT_TRUE(title.isPlaceholder());
        EXPECT_EQ(title.id(), id);
        EXPECT_EQ(wordsOf(title), QStringList("Our year"));
        const TextFrame frame = title.textFrame(); // another font may be wider
        const double room = title.width() - frame.marginLeft() - frame.marginRight();
        // Styles leave a tenth of the words' width as spare room for other fonts; 1.09 asks for
        // that with a little slack for rounding. Words of 200 points need more than 218 between
        // the margins.
        EXPECT_GT(room, 1.09 * title.drawing().textBody()->textRectangle().width() / 20);
        EXPECT_EQ(listShapeEffects(&titled, &title.drawing()).size(), 1U);
        ASSERT_EQ(presentation().transactionTool().undo(), S_OK);
        // After the undo the slide's part must be the same byte for byte, so no tag, margin or
        // width may be left behind. Each style therefore starts from the same title.
        EXPECT_EQ(partsOf(saved()).value("ppt/slides/slide1.xml"), before);
    }
}

TEST_F(TextboxStyles, letATitleBeReadOnADarkPictureAfterAnyOther)
{
    const QColor night(20, 20, 40);
    // The layout's colour for titles is a dark one.
    _Slide& titled = *presentation().slides().item(1);
    // Once a plain box and once the title placeholder, whose colour can also come from the layout.
    for (Shape* title : {&addText("Our year"), titled.shapes().item(1)}) {
        _Slide& page = title->isPlaceholder() ? titled : slide;
        page.select();
        // Covers the whole slide of 960 by 540 points and goes to the very back, so it becomes the
        // ground on which the title is read.
        page.shapes().addPicture(pngOf(plainImage(night)), 0, 0, 960, 540)->setZOrderPosition(0);
        title->textFrame().textRange().setText("Our year");
        Font font = title->textFrame().textRange().font();
        font.setSize(32);
        font.setColor(drawing::Color(drawing::Color::Background1));
        // The styles follow one another without an undo. The colour that one of them set for a
        // ground of its own must not remain when the next one has the dark picture behind it.
        for (const char* name : {"Label", "Underline", "Side bar"}) {
            ASSERT_EQ(choose(styleNamed(read(*title).textboxType, name), Choice::Click), "kept") << name;
            const drawing::Color color = title->drawing().textBody()->runProperties(0).fill().color();
            EXPECT_GT(drawing::contrast(color.toRgb(page.themeAgent().interpreter()), night.rgb()), 4.5) << name;
        }
    }
}

TEST_F(TextboxStyles, giveATitleItsOwnColourBackWhenItsPlateHasGone)
{
    _Slide& titled = *presentation().slides().item(1);
    titled.select();
    Shape& title = *titled.shapes().item(1);
    title.textFrame().textRange().setText("Our year");
    const drawing::Color blue = drawing::Color::fromRgb(0xFF1F3FBF);
    // Works on a Font made from the range's one, as setColor changes the object it is called on.
    Font(title.textFrame().textRange().font()).setColor(blue);
    for (const char* name : {"Label", "Ribbon", "Underline"}) {
        ASSERT_EQ(choose(styleNamed(read(title).textboxType, name), Choice::Click), "kept") << name;
        // Only "Underline" may show the blue again, while the two before it must not. The colour
        // has to outlast both: remembering it anew at "Ribbon" would keep the colour of "Label"
        // instead of the user's.
        EXPECT_EQ(title.textFrame().textRange().font().color() == blue, name == std::string_view("Underline")) << name;
    }
}

TEST_F(TextboxStyles, letATextBeReadOnItsCardOverADarkPicture)
{
    slide.shapes().addPicture(pngOf(plainImage(QColor(20, 20, 40))), 0, 0, 960, 540);
    Shape& box =
        addText("For new users we ask a few questions, so that all they find here suits what they have to do.");
    // The light colour suits the dark picture but may vanish on a card, so a style that adds one
    // has to look at the new ground.
    box.textFrame().textRange().font().setColor(drawing::Color(drawing::Color::Background1));
    const QString kind = read(box).textboxType;
    for (const QJsonValue style : stylesFor(kind)) {
        SCOPED_TRACE(style["name"].toString().toStdString());
        ASSERT_EQ(read(box).textboxType, kind);
        ASSERT_EQ(choose(style["id"].toVariant().toString(), Choice::Click), "kept");
        // Asks for the ground after the style has come, so a card counts where there is one, and
        // the picture where there is none.
        const std::optional<QColor> ground = SlideGrounds(slide).behind(box.frame());
        ASSERT_TRUE(ground);
        const drawing::Color color = box.drawing().textBody()->runProperties(0).fill().color();
        EXPECT_GT(drawing::contrast(color.toRgb(slide.themeAgent().interpreter()), ground->rgb()), 3);
    }
}

TEST_F(TextboxStyles, areGoneWhenThePointerLeaves)
{
    Shape& box = addText("First\rSecond\rThird");
    const QString kind = read(box).textboxType;
    const QByteArray before = saved();
    const QJsonArray styles = stylesFor(kind);
    // The styles are shown one after another without leaving in between, so each has to take the
    // place of the one before. Those at 1, 4, 7 and so on are passed over: the next choice is made
    // after a few turns only, whether or not they had come.
    for (int at = 0; at < styles.size(); ++at) {
        const QString id = styles[at]["id"].toVariant().toString();
        if (at % 3 == 1) { // gone on before the style has come
            service().selectTemplate(&service(), id, -1, Choice::Hover);
            turn(at);
            continue;
        }
        ASSERT_EQ(choose(id, Choice::Hover), "shown");
        EXPECT_EQ(templateIdOf(box), id);
    }
    service().leaveTemplate();
    // Compared part by part with the file from before the first hover. After all the styles that
    // were shown, nothing of them may be found in it.
    EXPECT_EQ(partsOf(saved()), partsOf(before));
    // A preview that was not closed would leave the depth above 0, and the user's next step would
    // become part of it.
    EXPECT_EQ(presentation().transactionTool().depth(), 0);

    // A click on the style that is shown keeps it at once.
    const QString first = styles[1]["id"].toVariant().toString();
    ASSERT_EQ(choose(first, Choice::Hover), "shown");
    ends.clear();
    // Called directly and not through "choose", which would wait. The next line expects "kept" to
    // be there already when the call returns, so the click must not apply the style a second time.
    service().selectTemplate(&service(), first, -1, Choice::Click);
    EXPECT_EQ(ends, QStringList("kept"));
    // Leaving after a click has nothing to take back, so the style must still be on the box in the
    // end.
    EXPECT_EQ(service().leaveTemplate(), S_OK);
    EXPECT_EQ(templateIdOf(box), first);
}

TEST_F(TextboxStyles, endBeforeTheUserEdits)
{
    Shape& box = addText("First\rSecond\rThird");
    const QString kind = read(box).textboxType;
    const QByteArray before = saved();
    ASSERT_EQ(choose(styleOfType(kind, TemplateType::NumberIcon), Choice::Hover), "shown");
    // Any edit of the user's asks for this first. It must take the shown style away by itself, so
    // that the edit starts from the user's own text and not from a preview.
    EXPECT_TRUE(presentation().transactionTool().readyForUser());
    EXPECT_EQ(partsOf(saved()), partsOf(before));
}

TEST_F(TextboxStyles, failOnceAndLeaveTheTextAlone)
{
    Shape& box = addText("First\rSecond\rThird");
    const QString kind = read(box).textboxType;
    const QString id = styleOfType(kind, TemplateType::NumberIcon);
    const QByteArray before = saved();
    // An id that no style has. The run must end in "failed", stop being busy and leave the file as
    // it was.
    EXPECT_EQ(choose("987654321", Choice::Hover), "failed");
    EXPECT_FALSE(service().isBusy());
    EXPECT_EQ(partsOf(saved()), partsOf(before));

    // The text has changed since it was read.
    ends.clear();
    service().selectTemplate(&service(), id, -1, Choice::Click);
    // The call above returns before the style has come, so this change falls between reading the
    // text and applying the style. The run has to notice it and give up, as it would otherwise
    // work with words that are no longer there.
    box.textFrame().textRange().setText("Other words");
    ASSERT_TRUE(waitUntil([this] { return !ends.isEmpty(); }, Long));
    // The whole list is compared, so a second end, or a "kept" after the failure, would show.
    EXPECT_EQ(ends, QStringList("failed"));
    EXPECT_EQ(wordsOf(box), QStringList("Other words"));
}

// Each case spoils one answer on the way to a style with icons: the list of files, the style file
// itself, or the list of icons. Whichever step fails, the run has to end once and leave nothing in
// the file.
TEST_F(TextboxStyles, endOnceWhateverTheServicesSay)
{
    const QString files = "/proxy/easy/pandov3/fetch/fileurls";
    const QString icons = "/proxy/easy/pandov3/fetch/aiicon";
    Shape& box = addText("Budget\rTeam\rSchedule");
    const QString kind = read(box).textboxType;
    const QString withIcons = styleOfType(kind, TemplateType::AiIcon);
    const QString file = fileOf(withIcons.toInt());
    const struct {
        const char* what;
        QString path;
        QJsonObject how;
    } cases[] = {
        {"no files", files, {{"status", 503}}},
        {"half an answer", files, {{"cutAfter", 20}}},
        {"no record", files, {{"body", R"({"result":"ok","msg":"","data":{"fetchResults":[]}})"}}},
        {"no object", files, {{"body", "[]"}}},
        {"no download", file, {{"status", 404}}},
        {"a damaged file", file, {{"cutAfter", 100}}},
        {"no icons", icons, {{"status", 500}}},
        {"too few icons", icons, {{"body", R"({"result":"ok","data":{"fetchResults":[{"id":1,"mb_url":"/a"}]}})"}}},
    };
    const QByteArray before = saved();
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        // The icon cases come last, as their request is reached only when the style file has
        // arrived whole. One icon for three words is too few, so TextAdditions reports a failure
        // and no style appears with gaps.
        bend(one.path, one.how);
        EXPECT_EQ(choose(withIcons, Choice::Hover), "failed");
        EXPECT_FALSE(service().isBusy());
        EXPECT_EQ(partsOf(saved()), partsOf(before));
    }
    // The same style must work after all the failures, with nothing reset in between. A damaged
    // file kept in the cache, or a failure that was remembered, would show here.
    EXPECT_EQ(choose(withIcons, Choice::Hover), "shown");
    service().leaveTemplate();
    EXPECT_EQ(partsOf(saved()), partsOf(before));
}

TEST_F(TextboxStyles, sayATitleInEnglishToo)
{
    Shape& box = addText(QStringLiteral("项目背景"));
    box.textFrame().textRange().font().setSize(32);
    const QString kind = read(box).textboxType;
    // Finds the first text among the ornaments. An ornament can be a group whose text sits in a
    // member, so groups are opened and single shapes are treated as a range of one.
    const auto english = [&box] {
        for (Shape* shape : accessoriesOf(box))
            for (Shape* member : shape->drawing().isGroup() ? shape->groupItems() : ShapeRange({shape}))
                if (member->textFrame().hasText() == TriTrue)
                    return member->textFrame().textRange().text();
        return QString();
    };
    const QString id = styleOfType(kind, TemplateType::AddEnglish);
    ASSERT_EQ(choose(id, Choice::Hover), "shown");
    EXPECT_EQ(english().toLower(), "project background");
    service().leaveTemplate();

    // New words, so the kept translation does not fit any more and the service has to be asked
    // again.
    box.textFrame().textRange().setText(QStringLiteral("时间计划"));
    ASSERT_EQ(read(box).textboxType, kind);
    bend("/v1/translate", {{"status", 500}});
    ASSERT_EQ(choose(id, Choice::Hover), "shown");
    // With the service down the style is still shown, and the ornament repeats the title's own
    // words. A missing translation is not a failure.
    EXPECT_EQ(english(), QStringLiteral("时间计划"));
    service().leaveTemplate();
}

// Lines such as "Front beds: Ada Reed" can become a heading and a text below it, which doubles the
// lines. That is allowed only where the slide has room for them.
TEST_F(TextboxStyles, leaveLinesWholeWhoseHalvesHaveNoRoom)
{
    for (const bool hasRoom : {true, false}) {
        Shape& box = addText("Front beds: Ada Reed\rBack beds: Tom Hill\rOrchard: Mary Stone");
        box.textFrame().textRange().font().setSize(24);
        // Stands 200 points below the box in the first round and 10 in the second. In the second,
        // six lines would run into it.
        Shape* below =
            slide.shapes().addShape("rect", 100, float(box.frame().bottom() + (hasRoom ? 200 : 10)), 380, 60);
        const QString kind = read(box).textboxType;
        EXPECT_EQ(kind, hasRoom ? "MultOutline_icon" : "MultPara_icon");
        ASSERT_EQ(choose(styleOfType(kind, TemplateType::NumberIcon), Choice::Click), "kept");
        // Three lines split at the colon give six paragraphs; whole lines stay three.
        EXPECT_EQ(wordsOf(box).size(), hasRoom ? 6 : 3);
        // The letters may shrink from 24, but not below 16. In steps of 0.92, four lead to 17.2
        // and a fifth would give 15.8.
        EXPECT_GE(box.textFrame().textRange().characters(0, 1).font().size(), 16);
        ASSERT_EQ(service().removeStyleDecorations(&box), S_OK);
        box.remove();
        below->remove();
    }
}

TEST_F(TextboxStyles, fadeOutWithoutTearingSigns)
{
    // The sign in the middle is one character outside the basic plane and takes two places in a
    // QString. A style that colours the letters one by one must not give the halves different
    // runs.
    const QString words = QString::fromUtf8("Spring \xF0\x9F\x8C\xB1 and summer");
    Shape& box = addText(words);
    box.textFrame().textRange().font().setSize(32);
    const pugi::xml_node run = box.drawing().textBody()->node().child("a:p").child("a:r");
    presentation().transactionTool().change([&] {
        // Adds a date field after the run, in the same paragraph. It is not a run itself, so
        // splitting the words into letters must pass it by whole.
        presentation().journal().insertXml(run.parent(),
                                           R"(<a:fld id="{B1}" type="datetime1"><a:t> 2026</a:t></a:fld>)");
        return S_OK;
    });
    const QString all = box.textFrame().textRange().text();
    const QString kind = read(box).textboxType;
    ASSERT_EQ(choose(styleOfType(kind, TemplateType::FadeOut), Choice::Click), "kept");
    // Read back from a saved file, since half of a pair can't be written as proper UTF-8 and would
    // come back as another sign.
    const Deck again = deckFrom(saved());
    EXPECT_EQ(again.on(2).shapes().findById(box.id())->textFrame().textRange().text(), all);
    EXPECT_EQ(partsOf(saved()).value("ppt/slides/slide2.xml").count("<a:fld"), 1); // the date still changes
}

TEST_F(TextboxStyles, belongToTheNearestBox)
{
    Shape& box = addText("First\rSecond\rThird");
    const QString kind = read(box).textboxType;
    ASSERT_EQ(choose(styleOfType(kind, TemplateType::NumberIcon), Choice::Click), "kept");
    ShapeList all = accessoriesOf(box);
    // The box goes in last, so that it can be found below as the last of the copies.
    all.push_back(&box);
    ShapeRange copies;
    ASSERT_EQ(ShapeRange(all).copyTo(slide, ShapeRange::KeepLook, &copies), S_OK);
    // Moves the copied marks together with their box, so each set of three stands beside its own
    // box and far from the other.
    for (Shape* copy : copies)
        copy->setLeft(copy->left() + 420);
    Shape& second = *copies.item(copies.count());
    EXPECT_EQ(accessoriesOf(box).size(), 3U);
    EXPECT_EQ(accessoriesOf(second).size(), 3U);
    // Taking the style from the first box must remove its three marks only. The copies come from
    // the same marks, so the test shows that place decides which box they belong to.
    EXPECT_EQ(service().removeStyleDecorations(&box), S_OK);
    EXPECT_TRUE(accessoriesOf(box).empty());
    EXPECT_EQ(accessoriesOf(second).size(), 3U);
}
