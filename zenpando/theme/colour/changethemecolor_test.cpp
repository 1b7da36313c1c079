/*
 * Builds small slides whose colours were set by hand, recolours them and checks what can be seen
 * afterwards. A typical case adds shapes in plain colours, calls recolour() with a palette and a
 * light or dark background, and then reads theme colour indexes, contrasts or pixels of the
 * painted slide. The TEST_P cases share the deck and slide of their fixture, while the plain TEST
 * cases make their own deck. Where a case recolours twice, the second run starts from what the
 * first has written, so the order of its steps counts.
 */
#include "zenpando/theme/colour/recolouring_test.h"

#include "zenpando/document/base/tag_keys.h"

namespace
{

// QRgb keeps alpha in its top byte, which is zero in these three. The cases pass them through
// rgb() before they reach a shape, so they shouldn't be compared with painted pixels as they
// stand.
constexpr QRgb red = 0xD01010;
constexpr QRgb green = 0x20A040;
constexpr QRgb navy = 0x102070;

// One box in a tint, and its text in the slide's text colour; at its right an icon on a ground of its own.
Shape& addSmartArt(Deck& deck, const std::string& colorOfBox = "F0F0FF")
{
    // All parts, relationships and XML are written inside one change(), through the journal of the
    // presentation. Lengths are in EMU, 12700 to a point: the frame at 1270000 stands at 100 pt,
    // and the box of 2540000 by 1270000 measures 200 by 100 pt.
    _Slide& slide = deck.on(1);
    deck.tool().change([&] {
        package::Journal& journal = deck.presentation().journal();
        const std::string text = R"(<a:bodyPr/><a:p><a:r><a:rPr><a:solidFill><a:schemeClr val="tx1"/></a:solidFill>)"
                                 R"(</a:rPr><a:t>Beds</a:t></a:r></a:p>)";
        // Points 2 and 3 are the ones that the drawing's two accent-tinted shapes name in their
        // modelId, and both are styled as background shapes. The box with the text has no modelId,
        // and the line names a point 4 that the data doesn't hold.
        const std::string data =
            R"(<dgm:dataModel><dgm:ptLst><dgm:pt modelId="1"><dgm:t>)" + text +
            R"(</dgm:t></dgm:pt><dgm:pt modelId="2" type="pres"><dgm:prSet presStyleLbl="bgShp"/></dgm:pt>)" +
            R"(<dgm:pt modelId="3" type="pres"><dgm:prSet presStyleLbl="bgShp"/></dgm:pt></dgm:ptLst></dgm:dataModel>)";
        // On the slide, after adding the frame's 100 pt: the backing shape covers 100 to 300 both
        // ways, the box its upper half down to 200, the icon's ground 300 to 350 by 100 to 150,
        // the icon 310 to 340 by 110 to 140, and the line runs at 310. The pixels that the cases
        // look at depend on these numbers. The backing shape must come before the box, since later
        // shapes are painted over earlier ones.
        const std::string drawing =
            R"(<dsp:drawing><dsp:spTree><dsp:sp modelId="2"><dsp:spPr><a:xfrm><a:off x="0" y="0"/>)"
            R"(<a:ext cx="2540000" cy="2540000"/></a:xfrm><a:prstGeom prst="rect"/><a:solidFill>)"
            R"(<a:schemeClr val="accent1"><a:tint val="40000"/></a:schemeClr></a:solidFill></dsp:spPr></dsp:sp>)"
            R"(<dsp:sp><dsp:spPr><a:xfrm><a:off x="0" y="0"/>)"
            R"(<a:ext cx="2540000" cy="1270000"/></a:xfrm><a:prstGeom prst="rect"/><a:solidFill>)"
            R"(<a:srgbClr val=")" +
            colorOfBox + R"("/></a:solidFill></dsp:spPr><dsp:txBody>)" + text +
            R"(</dsp:txBody></dsp:sp><dsp:sp modelId="3"><dsp:spPr><a:xfrm><a:off x="2540000" y="0"/>)"
            R"(<a:ext cx="635000" cy="635000"/></a:xfrm><a:prstGeom prst="rect"/><a:solidFill>)"
            R"(<a:schemeClr val="accent1"><a:tint val="40000"/></a:schemeClr></a:solidFill></dsp:spPr></dsp:sp>)"
            R"(<dsp:sp><dsp:spPr><a:xfrm><a:off x="2667000" y="127000"/><a:ext cx="381000" cy="381000"/></a:xfrm>)"
            R"(<a:prstGeom prst="rect"/><a:blipFill/></dsp:spPr></dsp:sp><dsp:sp modelId="4"><dsp:spPr><a:xfrm>)"
            R"(<a:off x="0" y="2667000"/><a:ext cx="2540000" cy="0"/></a:xfrm><a:prstGeom prst="line"/><a:noFill/>)"
            R"(<a:ln w="25400"><a:solidFill><a:schemeClr val="dk1"/></a:solidFill></a:ln></dsp:spPr></dsp:sp>)"
            R"(</dsp:spTree></dsp:drawing>)";
        // Adds a part and ties it to the slide, and returns the id of that relationship, which the
        // frame needs to name the part.
        const auto add = [&](const QString& name, const std::string& xml) {
            package::Part& part =
                journal.addPart("/ppt/diagrams/" + name + ".xml", "application/" + name + "+xml", xml);
            return journal.addRelationship(*slide.part(), "http://example.com/" + name, part).toStdString();
        };
        // The id is dropped here because the frame names only the data part. The drawing hangs on
        // the slide by its relationship alone.
        add("diagramDrawing", drawing);
        journal.insertXml(
            slide.shapeTree(),
            R"(<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="51" name="Beds"/><p:cNvGraphicFramePr/>)"
            R"(<p:nvPr/></p:nvGraphicFramePr><p:xfrm><a:off x="1270000" y="1270000"/>)"
            R"(<a:ext cx="2540000" cy="1270000"/></p:xfrm><a:graphic>)"
            R"(<a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/diagram"><dgm:relIds r:dm=")" +
                add("diagramData", data) + R"("/></a:graphicData></a:graphic></p:graphicFrame>)");
        return S_OK;
    });
    // Shapes count from 1 and the frame was inserted last, so the item at count() is the new one.
    return *slide.shapes().item(slide.shapes().count());
}

} // namespace

// Each TEST_P runs once for either background. GetParam() is handed to recolour(), and several
// expectations turn round with it.
INSTANTIATE_TEST_SUITE_P(LightAndDark, Recolouring, testing::Values(BackgroundLight1, BackgroundDark1));

TEST_P(Recolouring, aParagraphOnABarOfItsOwnStaysReadable)
{
    // The bar has the lightness that the page lacks: pale on a dark page, nearly black on a light
    // one. One text colour for the whole list would therefore fail either on the bar or below it.
    const bool isDark = GetParam() == BackgroundDark1;
    const Shape& bar = addCard(deck, {90, 95, 500, 36}, rgb(isDark ? 0xEEEEEE : 0x222222));
    const Shape& list = addBlackText(deck, {100, 100, 400, 300}, "Soil\rSeeds\rWater\rLight\rWeeds\rPests\rRest");

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    // The bar reaches from 95 to 131 and lies behind the first line only. Characters 0 to 3 are
    // "Soil", on the bar; 17 to 21 are "Light", the fourth paragraph, on the page.
    EXPECT_GT(drawing::contrast(shownOn(slide, fontOf(list, 0, 4).color()), shownOn(slide, bar.fill().color())), 3);
    EXPECT_GT(contrastOf(list, 17, 5), 3);
}

TEST_P(Recolouring, aPhotoThatFillsItsSlideKeepsTheBlackAroundIt)
{
    // At full height and 880 wide the photo leaves a black strip of 40 on either side, which
    // belongs to the picture and must stay. At 300 wide the black is an ordinary background and
    // has to become a theme colour.
    for (const bool fillsSlide : {true, false}) {
        Deck photo = ::deck().slide();
        _Slide& page = photo.on(1);
        photo.picture(plainImage(Qt::darkGreen)).at(40, 0, fillsSlide ? 880 : 300, 540);
        page.setFollowMasterBackground(false);
        page.background().item(1)->setFill(drawing::Fill::solid(rgb(0xFF000000)));
        ASSERT_EQ(recolour(page, sea, GetParam()), S_OK);
        EXPECT_EQ(!page.background().item(1)->fill().color().isScheme(), fillsSlide);
    }
}

TEST_P(Recolouring, smartArtAndDarkDrawingsCanBeSeen)
{
    QImage ink(200, 200, QImage::Format_ARGB32);
    ink.fill(Qt::transparent);
    // Two black rows in a clear picture of 200 by 200, shown at one pixel to the point: on the
    // slide the line lies at 200 to 202, which is why y = 201 is looked at below, and y = 150 for
    // the clear part.
    for (int i = 0; i < 200; ++i)
        ink.setPixelColor(i, 100, Qt::black), ink.setPixelColor(i, 101, Qt::black);
    deck.picture(ink).at(500, 100, 200, 200);
    // Fills the top left corner, 50 by 50, with yellow. The same black line now has a colour
    // beside it, and on a dark page the picture is expected to get a fill behind it instead of
    // staying without one.
    for (int i = 0; i < 2500; ++i)
        ink.setPixelColor(i % 50, i / 50, QColor(0xFFE060));
    const Shape& withColours = deck.picture(ink).at(720, 100, 200, 200).lastShape();
    const Shape& art = addSmartArt(deck);

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    const QImage painted = deck.painted(1);
    const auto at = [&](double x, double y) {
        return painted.pixel(int(x * painted.width()), int(y * painted.height()));
    };
    EXPECT_GT(drawing::contrast(at(600 / 960.0, 201 / 540.0), at(600 / 960.0, 150 / 540.0)), 7);
    EXPECT_EQ(bool(withColours.fill()), GetParam() == BackgroundDark1);
    QList<QRgb> colors;
    // The callback only looks: it notes the place and the fill and gives back an empty optional.
    // The place comes in slide points, the frame's 100 plus the box's own offset of 0, and only
    // the one box with text may be reported.
    recolorSmartArtTexts(const_cast<Shape&>(art), [&](const QRectF& place, const Fill& fill) {
        EXPECT_EQ(place, QRectF(100, 100, 200, 100));
        colors << shownOn(slide, fill.color());
        return std::optional<drawing::Color>();
    });
    ASSERT_EQ(colors.size(), 1);
    EXPECT_GT(drawing::contrast(colors[0], 0xFFF0F0FF), 3);

    EXPECT_GT(drawing::contrast(at(200 / 960.0, 310 / 540.0), at(200 / 960.0, 330 / 540.0)), 3)
        << "a line between boxes";
    // The point is below the box, which ends at 200, and still within the backing shape, which
    // ends at 300. So it shows the colour of the backing shape alone.
    const QPointF ground(200 / 960.0, 250 / 540.0);
    EXPECT_GT(drawing::contrast(shownOn(slide, drawing::Color(drawing::Color::Text1)), at(ground.x(), ground.y())), 4.5)
        << "words over what lies behind the boxes";
    // The point 304, 104 is within the icon's ground, which begins at 300, 100, but outside the
    // icon itself, which begins at 310, 110.
    EXPECT_GT(qGray(at(304 / 960.0, 104 / 540.0)), 160) << "icons are made for a pale ground";
    // A second run on the same slide must lead back from dark to light: what was darkened for a
    // dark page may not remain so.
    ASSERT_EQ(recolour(slide, sea, BackgroundLight1), S_OK);
    EXPECT_GT(qGray(deck.painted(1).pixel(int(ground.x() * painted.width()), int(ground.y() * painted.height()))), 160)
        << "pale again";
}

TEST_P(Recolouring, aBoxOfSmartArtInAShadeOfItsOthersGoesWithThem)
{
    // The master gets the first palette before the SmartArt is added, so that the plain blue of
    // the box stands beside shapes in that palette's accent. The change to the second palette then
    // has to take both along.
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, GetParam()), S_OK);
    addSmartArt(deck, "2F7F9E");

    ASSERT_EQ(recolour(slide, wine, GetParam()), S_OK);

    const QImage painted = deck.painted(1);
    // The point 110, 190 is near the lower left corner of the box, away from its words, so that
    // the fill is measured and no letter.
    const QColor box = painted.pixelColor(110 * painted.width() / 960, 190 * painted.height() / 540);
    EXPECT_NEAR(box.hslHue(), wine[4].hslHue(), 5);
}

TEST_P(Recolouring, aTableInAPictureGetsPaperWhereItsClearRowsWouldBeLost)
{
    QImage table(400, 300, QImage::Format_ARGB32);
    table.fill(Qt::transparent);
    QPainter painter(&table);
    // Rows 0, 2 and 4 are pale and the others clear, and all have a black rule and black strokes
    // for letters. On a dark page the black in the clear rows would be lost, so a fill is expected
    // behind the picture; on a light page none.
    for (int row = 0; row < 6; ++row) {
        const int top = 50 * row;
        painter.fillRect(0, top, 400, 50, row % 2 == 0 ? QColor(0xDBE5F1) : QColor(Qt::transparent));
        painter.fillRect(0, top, 400, 3, Qt::black);
        for (int letter = 0; letter < 10; ++letter)
            painter.fillRect(100 + 15 * letter, top + 18, 2, 14, Qt::black);
    }
    painter.end();
    const Shape& picture = deck.picture(table).at(100, 100, 400, 300).lastShape();

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_EQ(bool(picture.fill()), GetParam() == BackgroundDark1);
}

TEST_P(Recolouring, whiteWordsBesideLargeFiguresInAPictureGetDarkPaperOnALightPage)
{
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(drawing::Fill::solid(rgb(navy)));
    QImage chart(400, 200, QImage::Format_ARGB32);
    chart.fill(Qt::transparent);
    QPainter painter(&chart);
    painter.fillRect(20, 20, 160, 100, QColor(0x41AEBE));
    // The 24 strokes cover 9600 pixels and the teal block 16000, so white has the smaller share of
    // what is painted. It must still decide about the paper, since the words are what gets lost.
    for (int letter = 0; letter < 24; ++letter)
        painter.fillRect(20 + 15 * letter, 140, 10, 40, Qt::white);
    painter.end();
    const Shape& picture = deck.picture(chart).at(100, 100, 700, 350).lastShape();

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    // What counts is how light the page really came out, so a pixel near its corner is asked and
    // not the parameter.
    EXPECT_EQ(bool(picture.fill()), qGray(deck.painted(1).pixel(2, 2)) > 128);
}

TEST_P(Recolouring, aBarBelowADrawingKeepsItsColour)
{
    constexpr QRgb ink = 0xFF15499A;
    QImage skyline(400, 100, QImage::Format_ARGB32);
    skyline.fill(Qt::transparent);
    QPainter painter(&skyline);
    // Each house starts 10 lower than the one before and all are cut off at the bottom edge of the
    // picture, so every one of them touches the bar that begins at 500, just where the picture
    // ends.
    for (int house = 0; house < 8; ++house)
        painter.fillRect(50 * house, 10 * house, 40, 100, QColor(ink));
    painter.end();
    deck.picture(skyline).at(0, 400, 960, 100);
    const Shape& bar = addCard(deck, {0, 500, 960, 40}, rgb(ink));
    // The same ink far from the picture. It shows that the bar is kept for its place below the
    // drawing and not for its colour.
    const Shape& other = addCard(deck, {0, 100, 200, 40}, rgb(ink));

    ASSERT_EQ(recolour(slide, wine, GetParam()), S_OK);

    EXPECT_EQ(bar.fill().color(), rgb(ink));
    EXPECT_NE(other.fill().color(), rgb(ink));
}

TEST_P(Recolouring, aGreyRuleInAPictureBecomesNoWhiteBar)
{
    QImage rule(600, 6, QImage::Format_RGB32);
    rule.fill(Qt::white);
    // The painter is a temporary and ends with the statement, so the image is finished before it
    // becomes a picture. The orange further down is painted over the same two rows.
    QPainter(&rule).fillRect(0, 2, 600, 2, QColor(0xC0C0C0));
    const Shape& grey = deck.picture(rule).at(100, 260, 600, 3).lastShape();
    QPainter(&rule).fillRect(0, 2, 600, 2, QColor(0xE06010));
    const Shape& orange = deck.picture(rule).at(100, 300, 600, 3).lastShape();

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    EXPECT_EQ(grey.drawing().picture().blip().effects().isEmpty(), GetParam() != BackgroundDark1);
    EXPECT_TRUE(orange.drawing().picture().blip().effects().isEmpty());
    // The effect that the grey picture got for a dark page must go again when the page turns
    // light, or the rule would keep the wrong lightness.
    ASSERT_EQ(recolour(slide, wine, BackgroundLight1), S_OK);
    EXPECT_TRUE(grey.drawing().picture().blip().effects().isEmpty());
}

TEST_P(Recolouring, largePanelsStayQuietAndBearWhiteLetters)
{
    QVector<QColor> bright = sea;
    // Two accents too bright for white letters: by the WCAG formula white has a contrast of about
    // 2.0 on the first and 3.2 on the second, both below the 3.5 asked for. Taking them as they
    // are would fail.
    bright[4] = "#45c3ef";
    bright[5] = "#8f7ff7";
    const Shape& panel = addCard(deck, {500, 100, 400, 400}, rgb(navy));
    const Shape& earth = addCard(deck, {20, 100, 400, 400}, rgb(0x94857B));

    ASSERT_EQ(recolour(slide, bright, GetParam()), S_OK);

    for (const Shape* card : {&panel, &earth})
        EXPECT_GE(drawing::contrast(shownOn(slide, card->fill().color()), 0xFFFFFFFF), 3.5);
    const QColor quiet(shownOn(slide, earth.fill().color()));
    // The distance between the strongest and the weakest channel stands for how loud a colour is.
    // The brown panel starts with 0x94 - 0x7B = 25 and may not come near a full accent.
    EXPECT_LT(std::max({quiet.red(), quiet.green(), quiet.blue()}) -
                  std::min({quiet.red(), quiet.green(), quiet.blue()}),
              90);
}

TEST_P(Recolouring, aLargeNavyPanelTakesTheDarkColourOfALightThemeAndNoDullAccent)
{
    const Shape& panel = addCard(deck, {500, 100, 400, 400}, rgb(0x14283C));
    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    // Only the light look has an expectation of its own here; for the dark one it is enough that
    // recolouring succeeds.
    if (GetParam() == BackgroundLight1)
        EXPECT_EQ(panel.fill().color().getScheme(), drawing::Color::Dark2);
}

TEST_P(Recolouring, aRedWordAmongOthersWarnsInAnyLook)
{
    Shape& text = addBlackText(deck, {40, 100, 800, 60}, QStringLiteral("What it does NOT do"));
    fontOf(text, 13, 3).setColor(rgb(0xFF0000));
    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    const QColor shown(shownOn(slide, fontOf(text, 13, 3).color()));
    // "NOT" is at characters 13 to 15. Its red may change in shade, but it must stay at least
    // twice as strong as green and blue, so that no accent of another hue takes its place.
    EXPECT_GT(shown.red(), 2 * std::max(shown.green(), shown.blue()));
}

TEST_P(Recolouring, wordsThatWerePickedOutInALongTextStandOutStill)
{
    Shape& list = addBlackText(deck, {40, 100, 800, 300}, QStringLiteral("ab ").repeated(60));
    // Every word takes three characters with its space, so word n begins at 3 * n. One word in
    // three is red, 20 of 60, which is too many for a single warning and still a mark that must be
    // seen.
    for (int word = 0; word < 60; word += 3)
        fontOf(list, 3 * word, 2).setColor(rgb(red));

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    const QColor shown(shownOn(slide, fontOf(list, 0, 2).color()));
    EXPECT_GT(shown.red() - shown.blue(), 80);
    EXPECT_GE(contrastOf(list), 3);
}

TEST_P(Recolouring, framesOfWordsStandOut)
{
    Shape& frame = addBlackText(deck, {20, 20, 200, 60}, "Motor");
    // line() is taken as a copy, so the changed outline has to be set again. Black is the hard
    // case for a dark page, where the frame would vanish.
    drawing::Outline line = frame.line();
    line.setFill(Fill::solid(rgb(0)));
    frame.setLine(line);

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_GT(drawing::contrast(shownOn(slide, frame.line().fill()->color()),
                                shownOn(slide, drawing::Color(drawing::Color::Background1))),
              3);
}

TEST_P(Recolouring, aBlackSlideStaysDarkWhereTextsTurnLight)
{
    // The sheet covers the whole slide in the theme's text colour. That colour turns light in a
    // dark theme, so a sheet that simply kept its theme colour would turn into a white page.
    const Shape& ground = addCard(deck, {0, 0, 960, 540}, drawing::Color(drawing::Color::Text1));

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_LT(qGray(shownOn(slide, ground.fill().color())), 80);
}

TEST_P(Recolouring, aSlideInPlainColoursFollowsTheTheme)
{
    // The grounds are nested on purpose: "Over a card" lies on the white card, which lies on the
    // navy panel, while "Panel" lies on the navy itself. Each text has to be measured against the
    // topmost shape below it.
    Shape& panel = addCard(deck, {20, 20, 400, 230}, rgb(navy));
    Shape& onPanel = addCard(deck, {50, 60, 170, 90}, rgb(0xFFFFFF));
    Shape& overCard = addBlackText(deck, {60, 90, 150, 30}, "Over a card");
    Shape& overPanel = addBlackText(deck, {240, 190, 120, 30}, "Panel");
    Shape& opaque = addCard(deck, {450, 30, 110, 60}, rgb(green), "An opaque card");
    Shape& clear = addCard(deck, {600, 120, 330, 70}, rgb(green, 0.88), "It lets the slide through");
    Shape& graded = addCard(deck, {470, 220, 60, 170}, rgb(0), "Graded");
    graded.setFill(Fill::gradient({{rgb(green), 0}, {tinted(rgb(green), -0.25), 1}}));
    Shape& grey = addCard(deck, {860, 10, 30, 80}, rgb(0x909090));
    Shape& grouped = addCard(deck, {580, 440, 240, 40}, rgb(navy), "In a group");
    // Green fills three shapes, navy two and red this dot alone; they are expected to get accents
    // 1, 2 and 3. The dot is in a group, so shapes within groups have to be found too.
    Shape& dot = addCard(deck, {900, 500, 12, 12}, rgb(red));
    ShapeRange({&grouped, &dot}).group();
    Shape& words = addBlackText(deck, {20, 290, 420, 40}, "One word matters here, and it is red");
    fontOf(words, 4, 4).setColor(rgb(red));
    Shape& photo = deck.picture(plainImage(QColor(0x181C20))).at(40, 380, 280, 150).lastShape();
    Shape& caption = addBlackText(deck, {90, 470, 90, 30}, "Photo");
    // The picture and the frame are kept as values before recolouring, to compare that neither has
    // changed.
    const Fill picture = photo.drawing().picture();
    const QRectF frame = words.frame();

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    for (Shape* shape : {&opaque, &words, &overCard})
        ASSERT_FALSE(shape->tags().contains(TagKey::unitType)) << "taken for a diagram";
    for (const Shape* card : {&opaque, &clear, &graded})
        EXPECT_EQ(indexOf(card->fill()), Accent1);
    EXPECT_EQ(indexOf(panel.fill()), Accent2);
    EXPECT_EQ(grouped.fill(), panel.fill());
    EXPECT_EQ(indexOf(dot.fill()), Accent3);
    EXPECT_NEAR(clear.fill().transparency(), 0.88, 1e-4);
    EXPECT_NEAR(graded.fill().stops()[1].color.brightness(), -0.25, 1e-4);
    EXPECT_EQ(grey.fill().color(), rgb(0x909090));
    EXPECT_EQ(onPanel.fill().color(), rgb(0xFFFFFF));
    EXPECT_EQ(photo.drawing().picture(), picture);
    EXPECT_FALSE(opaque.line().isVisible());
    EXPECT_EQ(words.frame(), frame);
    EXPECT_EQ(slide.followMasterBackground(), TriTrue);
    for (const Shape* text : {&overCard, &overPanel, &opaque, &clear, &graded, &grouped, &words, &caption})
        EXPECT_GE(contrastOf(*text), 3) << text->textFrame().textRange().text().toStdString();
    EXPECT_EQ(themeIndexOf(fontOf(words, 4, 4).color()), Accent3) << "as the dot, which is red, too";
    EXPECT_GE(contrastOf(words, 4, 4), 3);

    // A second run finds theme colours where the first found plain ones. It must paint the same,
    // or a slide would drift with each change of look.
    const QImage once = deck.painted(1);
    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    EXPECT_EQ(deck.painted(1), once);
}

TEST_P(Recolouring, groundsBecomeTheBackgroundAndTitlesKeepTheirInk)
{
    _Slide& titled = deck.slide(LayoutTitleOnly).on(2);
    Shape& title = deck.shape(2, 1);
    title.textFrame().textRange().setText("A title");
    titled.background().item(1)->setFill(Fill::solid(rgb(green)));
    // The sheet has the size of the slide but sits 6 points too high, so a strip at the bottom
    // stays uncovered. It has to count as a ground all the same.
    Shape& sheet = addCard(deck, {{0, -6}, titled.size()}, rgb(navy)); // laid on by hand
    sheet.zOrder(Shape::ToBack);
    // The revision shows whether the title was written at all, which a comparison of colours would
    // miss if the same colour were written again.
    const quint64 revision = title.revision();

    ASSERT_EQ(recolour(titled, sea, GetParam()), S_OK);

    EXPECT_EQ(indexOf(titled.background().item(1)->fill()), Background1);
    EXPECT_EQ(indexOf(sheet.fill()), Background1);
    EXPECT_EQ(title.revision(), revision);
}

TEST_P(Recolouring, tablesKeepTheirPatternAndCanBeRead)
{
    Table& own = *slide.shapes().addTable(3, 3, 20, 20, 420, 150)->table();
    Table& styled = *slide.shapes().addTable(3, 2, 500, 250, 300, 150)->table();
    // A merged head: the first cell spans two columns, and the second must be marked as merged
    // into it for the table to be valid.
    deck.presentation().journal().setAttribute(own.cellNode(1, 1), "gridSpan", 2);
    deck.presentation().journal().setAttribute(own.cellNode(1, 2), "hMerge", 1);
    own.cell(1, 1)->setFill(Fill::solid(rgb(navy)));
    own.cell(2, 1)->setFill(Fill::solid(rgb(green)));
    own.cell(2, 2)->setFill(Fill::solid(rgb(green)));
    own.cell(3, 1)->setFill(Fill());
    drawing::Outline line;
    line.setFill(Fill::solid(rgb(navy)));
    // 25400 EMU are 2 points. The border has the same navy as the head, so both should end in the
    // same accent.
    line.setWidth(25400);
    ASSERT_EQ(setOwnBorder(*own.cell(2, 1), CellBorder::Bottom, line), S_OK);
    const std::vector<Shape*> written{own.cell(1, 1), own.cell(2, 1),    own.cell(3, 1),
                                      own.cell(3, 3), styled.cell(1, 1), styled.cell(2, 2)};
    for (Shape* cell : written) {
        cell->textFrame().textRange().setText("Text");
        // Only the table on the left, which begins at 20, gets black letters set by hand. The one
        // at 500 keeps what its style gives it.
        if (cell->frame().left() < 500)
            fontOf(*cell).setColor(rgb(0));
    }

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_EQ(indexOf(own.cell(2, 1)->fill()), Accent2) << "the style has accent 1";
    EXPECT_EQ(own.cell(2, 2)->fill(), own.cell(2, 1)->fill());
    EXPECT_EQ(indexOf(own.cell(1, 1)->fill()), Accent3);
    // Only the fill of the expected border is replaced, by what the head has now. The comparison
    // thus proves that its width and the rest stayed as they were.
    line.setFill(own.cell(1, 1)->fill());
    EXPECT_EQ(ownBorder(*own.cell(2, 1), CellBorder::Bottom), line);
    // A cell coloured by its table style follows the theme already. A fill or border written into
    // it would cut it off from its style.
    EXPECT_FALSE(styled.cell(1, 1)->drawing().hasFillProp());
    EXPECT_FALSE(ownBorder(*styled.cell(1, 1), CellBorder::Bottom));
    for (size_t i = 0; i < written.size(); ++i)
        EXPECT_GE(contrastOf(*written[i]), 3) << i;
}

TEST_P(Recolouring, shadesOfOneHueStayAFamilyAndDarkGreysAreNone)
{
    Shape& bar = addCard(deck, {40, 60, 600, 40}, rgb(0x0F6E84));
    Shape& box = addCard(deck, {40, 140, 100, 50}, rgb(0x2E8B9E));
    Shape& pale = addCard(deck, {40, 240, 120, 60}, rgb(0x7DB3BF));
    Shape& dull = addCard(deck, {240, 240, 120, 60}, rgb(0xA9C8CE));
    Shape& other = addCard(deck, {40, 340, 80, 70}, rgb(0xC55A11));
    Shape& brown = addCard(deck, {240, 340, 130, 50}, rgb(0x7D6142));
    Shape& slate = addCard(deck, {40, 440, 500, 30}, rgb(0x3D4852));
    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    EXPECT_FALSE(isAccent(indexOf(slate.fill())));
    // Two shades close together may share one fill exactly, while the paler ones keep the accent
    // and are told apart by brightness.
    EXPECT_EQ(box.fill(), bar.fill());
    EXPECT_EQ(indexOf(pale.fill()), indexOf(bar.fill()));
    EXPECT_GT(pale.fill().color().brightness(), 0.2);
    EXPECT_EQ(indexOf(dull.fill()), indexOf(bar.fill()));
    EXPECT_NE(indexOf(other.fill()), indexOf(bar.fill()));
    EXPECT_NE(indexOf(brown.fill()), indexOf(other.fill())) << "as light as the orange, it would be the same";
}

TEST_P(Recolouring, aGreenAsDarkAsBlackTakesTheThemesDarkColourWithoutAnAccent)
{
    const Shape& box = addCard(deck, {40, 60, 600, 120}, rgb(0x17313B));
    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    EXPECT_TRUE(box.fill().color().isScheme());
    EXPECT_FALSE(isAccent(indexOf(box.fill())));
}

TEST_P(Recolouring, greyWordsStayQuietBesideOthers)
{
    Shape& box = addBlackText(deck, {40, 60, 600, 60}, "What no longer counts");
    fontOf(box).setColor(rgb(0x8C8C8C));
    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    // By the WCAG formula this grey has a contrast of about 3.4 to white and 6.2 to black. It must
    // stay as it is in both looks and not take the text colour.
    EXPECT_EQ(fontOf(box).color(), rgb(0x8C8C8C));
}

TEST(RecolouringForADarkGround, wordsInAQuietBlueAreAsClearOnASecondDarkPage)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    const Shape& words = addBlackText(deck, {100, 300, 600, 50}, "The last bus leaves at ten");
    fontOf(words).setColor(rgb(0xFF4A6982));
    fontOf(words).setSize(24);
    fontOf(words).setBold(true);
    slide.setFollowMasterBackground(false);
    // Both pages are set on the same slide, so the second round starts with the colour that the
    // words got in the first.
    for (const QRgb page : {0xFF3A3A44, 0xFF15191D}) { // only white is clear on the first one
        const auto setGround = [&] { return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(page))); };
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, setGround), S_OK);
        EXPECT_GT(contrastOf(words), 5);
    }
}

TEST(Tints, oneThatIsNearlyGreyGoesWithTheStrongColourBesideIt)
{
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    const Shape& other = addCard(deck, {40, 20, 600, 40}, rgb(0xB06010));
    const Shape& done = addCard(deck, {40, 100, 300, 40}, rgb(0x2E7D4F));
    // The two bars meet at x = 340. The channels of the pale one differ by 14 at most, too little
    // for its hue alone to count, so its neighbour decides, though the orange bar is larger.
    const Shape& planned = addCard(deck, {340, 100, 200, 40}, rgb(0xDCEAE1));
    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);
    EXPECT_EQ(indexOf(planned.fill()), indexOf(done.fill()));
    EXPECT_NE(indexOf(planned.fill()), indexOf(other.fill()));
    EXPECT_GT(planned.fill().color().brightness(), 0.5);
}

TEST(Tints, aBrightOneStaysStrongerThanQuietOnesAroundIt)
{
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    const Shape& step = addCard(deck, {40, 100, 110, 60}, rgb(0xBBE0E3));
    const Shape& stressed = addCard(deck, {180, 100, 110, 60}, rgb(0xFF99CC));
    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);
    EXPECT_NE(indexOf(stressed.fill()), indexOf(step.fill()));
    // A lower brightness is a stronger colour here. The channels of the pink lie 102 apart and
    // those of the other 40, and that order has to survive.
    EXPECT_LT(stressed.fill().color().brightness(), step.fill().color().brightness());
}

TEST_P(Recolouring, paleBandsStayPaleBesideAStrongColour)
{
    Table& table = *slide.shapes().addTable(3, 1, 20, 20, 420, 150)->table();
    // The second numbers are the brightness expected. The red has an HSL lightness of 0.44; going
    // 0.6 of the way to white gives 0.78 and 0.8 gives 0.89, close to the 0.76 and 0.88 of the two
    // bands.
    const std::pair<QRgb, double> rows[] = {{red, 0}, {0xDFA7A6, 0.6}, {0xEFD3D2, 0.8}};
    for (int row = 1; row <= 3; ++row) {
        table.cell(row, 1)->setFill(Fill::solid(rgb(rows[row - 1].first)));
        table.cell(row, 1)->textFrame().textRange().setText("Text");
    }

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    for (int row = 1; row <= 3; ++row) {
        const Shape& cell = *table.cell(row, 1);
        EXPECT_TRUE(isAccent(indexOf(cell.fill()))) << row;
        EXPECT_NEAR(cell.fill().color().brightness(), rows[row - 1].second, 1e-4) << row;
        EXPECT_GE(contrastOf(cell), 3) << row;
    }
}

TEST_P(Recolouring, theHeadOfATableAndTheBandsBelowItShareAnAccent)
{
    const QRgb heads[] = {0x3B2A2A, 0x8C2F23}; // dull and strong
    // Both tables are put on the same slide, so the second round also meets the first table,
    // already recoloured. Neither may change what the other's rows have in common.
    for (const QRgb head : heads) {
        Table& table = *slide.shapes().addTable(4, 1, 20, 20, 420, 150)->table();
        const QRgb rows[] = {head, 0xF6E8C4, 0xECD6A0, 0xF6E8C4};
        for (int row = 1; row <= 4; ++row)
            table.cell(row, 1)->setFill(Fill::solid(rgb(rows[row - 1])));

        ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

        EXPECT_NE(indexOf(table.cell(1, 1)->fill()), NoThemeColor);
        for (int row = 2; row <= 4; ++row)
            EXPECT_EQ(indexOf(table.cell(row, 1)->fill()), indexOf(table.cell(1, 1)->fill())) << row;
    }
}

TEST_P(Recolouring, wordsInAShadeOfTheirCellFollowIt)
{
    const QRgb gold = 0xF5B800, brown = 0x7A4B00;
    Shape& cell = *slide.shapes().addTable(1, 1, 20, 20, 420, 50)->table()->cell(1, 1);
    cell.setFill(Fill::solid(rgb(gold)));
    cell.textFrame().textRange().setText("Day");
    fontOf(cell).setColor(rgb(brown));

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_TRUE(fontOf(cell).color().isScheme());
    // The letters are expected to give way and not the cell: the accent stays pure, neither
    // lighter nor darker, and the words find a shade that can be read on it.
    EXPECT_EQ(cell.fill().color().brightness(), 0) << "it needn't bear brown letters";
    EXPECT_GE(contrastOf(cell), 3);
}

TEST_P(Recolouring, aDarkTableStaysDarkOnADarkPage)
{
    Table& table = *slide.shapes().addTable(3, 1, 20, 20, 420, 150)->table();
    const QRgb rows[] = {0x2F070C, 0x6A1520, 0x7A1A25};
    for (int row = 1; row <= 3; ++row)
        table.cell(row, 1)->setFill(Fill::solid(rgb(rows[row - 1])));

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // The condition on the parameter is in the loop's head, so on a light page nothing is
    // compared. On a dark one the lightness of about 0.11, 0.25 and 0.29 has to stay within 0.02.
    for (int row = 1; row <= 3 && GetParam() == BackgroundDark1; ++row)
        EXPECT_NEAR(QColor(table.cell(row, 1)->fill().color().toRgb(theme)).lightnessF(),
                    QColor(rows[row - 1]).lightnessF(), 0.02)
            << row;
}

TEST_P(Recolouring, aNodeHasOneColourOnAllSlidesAndARedRingGoesOnWarning)
{
    constexpr QRgb signal = 0xFF0000;
    const auto addNode = [](Deck& on, double left, drawing::Color::SchemeColor accent) -> Shape& {
        return addCard(on, {left, 300, 60, 60}, drawing::Color(accent));
    };
    // Both nodes name an accent already, and accent 1 is not used on the slide. They must keep 3
    // and 2: numbering them anew for each slide would give the same node another colour elsewhere.
    const Shape& alone = addNode(deck, 100, drawing::Color::Accent3);
    Shape& ring = addNode(deck, 300, drawing::Color::Accent2);
    drawing::Outline edge = ring.line();
    edge.setFill(Fill::solid(rgb(signal)));
    ring.setLine(edge);

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_EQ(indexOf(alone.fill()), Accent3);
    EXPECT_EQ(indexOf(ring.fill()), Accent2);
    EXPECT_EQ(QColor(shownOn(slide, ring.line().fill()->color())).hslHue(), 0);
}

TEST_P(Recolouring, drawnCardsGetAnAccentForEachColourWhoeverTaggedThem)
{
    for (const bool byService : {false, true}) {
        // The object is evaluated before the argument, as C++17 lays down, so count() includes the
        // slide just added and on() returns that one.
        _Slide& drawn = deck.slide().on(deck.slides().count());
        std::vector<Shape*> cards;
        std::vector<Shape*> texts;
        for (const QRgb color : {red, green, navy, green}) {
            // Each card is 205 wide with a gap of 20: they begin at 40, 265, 490 and 715, and the
            // last ends at 920, within the 960 of the slide.
            const double left = 40 + 225.0 * double(cards.size());
            cards.push_back(&addCard(deck, {left, 160, 205, 240}, rgb(color)));
            texts.push_back(&addBlackText(deck, {left + 20, 180, 165, 30}, "A heading"));
            fontOf(*texts.back()).setSize(24);
            texts.push_back(&addBlackText(deck, {left + 20, 250, 165, 80}, "Some words that tell more about it"));
        }
        // Here the diagram is found and tagged before recolouring, as by the service. In the other
        // round nothing is tagged beforehand, and recolour() is expected to leave the tags itself.
        if (byService) {
            identify::diagram::Diagrams found;
            identify::diagram::Identify identification(&drawn, &found);
            identification.identify();
            ASSERT_EQ(found.size(), 1u);
            tagRecognizedDiagram(drawn, recognizedUnitsOf(found.front()), RecognizedBy::Service);
        }

        ASSERT_EQ(recolour(drawn, sea, GetParam()), S_OK);

        EXPECT_EQ(texts[0]->tags().value("OVO_VQ_TAG_VERSION"), byService ? "3.0" : "2.0");
        // Red, green and navy get accents 1, 2 and 3 in the order of the cards. The fourth card is
        // green again and so gets no accent of its own.
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(indexOf(cards[size_t(i)]->fill()), Accent1 + i);
        EXPECT_EQ(cards[3]->fill(), cards[1]->fill());
        for (const Shape* text : texts)
            EXPECT_GE(contrastOf(*text), 2.5);
    }
}

TEST_P(Recolouring, equalCardsStayEqualWhenOneIsNoPartOfTheirDiagram)
{
    for (const drawing::Color& color : {drawing::Color(drawing::Color::Text1), rgb(0xFFC000)}) {
        _Slide& drawn = deck.slide().on(deck.slides().count());
        Shape& alone = addCard(deck, {700, 360, 200, 160}, color);
        std::vector<Shape*> cards;
        for (const double left : {60.0, 300.0, 540.0}) {
            cards.push_back(&addCard(deck, {left, 60, 200, 160}, color));
            fontOf(addBlackText(deck, {left + 10, 70, 180, 30}, "A heading")).setSize(20);
            addBlackText(deck, {left + 10, 120, 180, 60}, "Some words that tell more");
        }

        ASSERT_EQ(recolour(drawn, sea, GetParam()), S_OK);

        // Both conditions are needed for the comparison to mean something: the three cards are
        // tagged as a diagram and the single one is not, so they are coloured in different ways
        // and must still agree.
        ASSERT_GT(cards[0]->tags().count(), 0) << "no diagram";
        ASSERT_FALSE(alone.tags().contains(TagKey::unitType));
        for (const Shape* card : cards)
            EXPECT_EQ(card->fill(), alone.fill());
    }
}

TEST_P(Recolouring, aWhiteVeilGoesOnHidingWhatLiesBelow)
{
    drawing::Color white = rgb(0xFFFFFF);
    white.setTransparency(0.3);
    const Shape& veil = addCard(deck, {100, 100, 500, 300}, white);

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    const QRgb ground = shownOn(slide, drawing::Color(drawing::Color::Background1));
    // The alpha is set to full so that the colour alone is compared with the page. The veil has to
    // take the page's colour, or it would show as a tinted sheet.
    EXPECT_LT(drawing::contrast(shownOn(slide, veil.fill().color()) | 0xFF000000, ground), 1.2);
    EXPECT_NEAR(veil.fill().transparency(), 0.3, 0.01);
}

TEST_P(Recolouring, aLinkOnAButtonCanBeReadAndStillLeadsThere)
{
    Shape& button = addCard(deck, {40, 40, 200, 60}, rgb(green), "Home");
    const QString id = slide.journal().addExternalRelationship(
        *slide.part(), "http://schemas.openxmlformats.org/officeDocument/2006/relationships/hyperlink",
        "https://example.org/");
    // The node is looked up anew at each call, so that after recolouring the run is read as it is
    // then.
    const auto run = [&] { return button.node().child("p:txBody").child("a:p").child("a:r").child("a:rPr"); };
    slide.journal().setAttribute(slide.journal().ensure(run(), "a:hlinkClick"), "r:id", id.toStdString());

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    const pugi::xml_node link = run().child("a:hlinkClick");
    // PowerPoint shows a link in the theme's link colour unless this extension tells it to use the
    // colour of the run. Without it the readable colour would be set but not seen.
    EXPECT_TRUE(link.child("a:extLst").child("a:ext").child("ahyp:hlinkClr"));
    EXPECT_EQ(slide.part()->relationship(link.attribute("r:id").value())->target, "https://example.org/");
    EXPECT_GE(contrastOf(button), 3);
}

TEST_P(Recolouring, aParagraphOnABandCanBeReadLikeTheOthers)
{
    addCard(deck, {30, 96, 500, 32}, rgb(GetParam() == BackgroundLight1 ? 0x202020 : 0xC8C8C8));
    Shape& list = addBlackText(deck, {40, 100, 480, 300}, "Marked\rSecond\rThird\rFourth\rFifth\rSixth\rSeventh");

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    // The band covers only the first line. "Marked" takes characters 0 to 5 and the break is at 6,
    // so everything from 7 on lies on the page and takes its text colour.
    EXPECT_EQ(themeIndexOf(fontOf(list, 0, 6).color()), Background1);
    EXPECT_EQ(themeIndexOf(fontOf(list, 7).color()), Text1);
}

TEST_P(Recolouring, badgesDoNotVanishInTheirGreyCards)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    _Slide& cards = talk.on(13);

    ASSERT_EQ(recolour(cards, sea, GetParam()), S_OK);

    QSet<int> indexes;
    for (const auto& [id, shape] : BEAUTIFYDOCUMENT::collectSlideShapeIdMap(cards)) {
        if (shape->fill())
            indexes.insert(indexOf(shape->fill()));
        if (shape->textFrame().hasText() == TriTrue)
            EXPECT_GE(contrastOf(*shape), 2.5) << id;
    }
    // Equal fills fall together in the set. Two indexes mean that the badges have accent 1 and the
    // rest share one other, so that a badge differs from its card.
    EXPECT_EQ(indexes.size(), 2);
    EXPECT_TRUE(indexes.contains(Accent1));
}

TEST(RecolouringForADarkGround, theNumberOfAHighlightedLineStaysVisible)
{
    Deck deck = ::deck().slide();
    Shape& list = addBlackText(deck, {40, 100, 480, 300}, "Wrong\rRight");
    text::TextBody& body = *list.drawing().textBody();
    text::PropertySet numbered(text::PropertySet::Kind::Paragraph);
    numbered.setBulletKind(BulletNumbered);
    body.apply(numbered, 0, body.length());
    text::PropertySet marked;
    marked.put(text::RunHighlight, rgb(0xFFFF00));
    // "Right" starts at 6, after "Wrong" and the break. The yellow lies behind the letters only
    // and not behind the number in front of them.
    body.apply(marked, 6, 5);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    EXPECT_EQ(themeIndexOf(fontOf(list, 6, 5).color()), Background1);
    // A number takes the colour of its text unless it has its own. The words turn dark for the
    // yellow, so the number needs the light text colour for the dark page; the first paragraph
    // needs none.
    EXPECT_EQ(themeIndexOf(body.paragraphProperties(6).value<drawing::Color>(text::BulletColor)), Text1);
    EXPECT_FALSE(body.paragraphProperties(0).has(text::BulletColor));
}

TEST_P(Recolouring, theOtherApplyTypes)
{
    Shape& card = addCard(deck, {40, 40, 200, 100}, rgb(green), "Card");
    Shape& heading = addBlackText(deck, {300, 300, 400, 40}, "A heading that stands alone");
    heading.tags().add("OVO_VQ_UNIT_TYPE", "a");
    // White on a light page and black on a dark one: the heading can't be read in either look
    // before recolouring.
    fontOf(heading).setColor(rgb(GetParam() == BackgroundLight1 ? 0xFFFFFF : 0));
    slide.layout()->setName("节标题");

    // TextOnly has to run first, while the card still has its plain green; SameIndex then turns
    // the same card into accent 1.
    ASSERT_EQ(recolour(slide, sea, GetParam(), {.applyType = UpdateThemeColorParams::TextOnly}), S_OK);
    EXPECT_EQ(card.fill().color(), rgb(green));
    EXPECT_GE(contrastOf(heading), 3);

    ASSERT_EQ(recolour(slide, sea, GetParam(), {.applyType = UpdateThemeColorParams::SameIndex}), S_OK);
    EXPECT_EQ(indexOf(card.fill()), Accent1);
    EXPECT_GE(contrastOf(card), 3);
}

TEST_P(Recolouring, whatTheLookHasBroughtStaysAsItIs)
{
    Shape& own = addCard(deck, {60, 60, 200, 100}, rgb(green), "Card");
    Shape& art = addCard(deck, {0, 500, 960, 40}, rgb(green));
    ASSERT_EQ(recolour(slide, sea, GetParam(), {.keptShapes = {art.id()}}), S_OK);
    EXPECT_TRUE(isAccent(indexOf(own.fill())));
    EXPECT_EQ(art.fill().color(), rgb(green));
}

TEST_P(Recolouring, oddShapesAndTagsStopNothing)
{
    EXPECT_EQ(recolour(slide, sea, GetParam()), E_FAIL) << "no shapes";
    // The list mixes usable entries with others. The one green card ends with accent 4, which is 8
    // in Office's numbering of theme colours, so the 24, the text and the negative number before
    // it are passed over.
    slide.tags().add("OVO_VQ_TEMPLATE_COLORSCHEME",
                     R"({"colorConfig": {"colorScheme": 1, "themeColorIndexs": [24, "x", -1, 8, 6]}})");
    addBlackText(deck, {100, 100, 0, 0}, "No size");
    addBlackText(deck, {-5000, 90000, 200, 50}, "Far away");
    addBlackText(deck, {900, 500, 200, 50}, "Turned").setRotation(30);
    // A gradient without any stops has no colour to read, and it must not keep the other shapes
    // from being coloured.
    addCard(deck, {300, 300, 50, 50}, rgb(0)).setFill(Fill(drawing::FillType::Gradient));
    Shape& card = addCard(deck, {500, 40, 200, 100}, rgb(green), "Card");

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_EQ(indexOf(card.fill()), Accent4);
    EXPECT_EQ(ChangeThemeColor().updateThemeColor(nullptr, true, nullptr), E_INVALIDARG);
}
