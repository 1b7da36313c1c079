/*
 * Lays pictures and tables into places and looks at size, position and cut: whether a picture
 * fills its place, stands whole in the middle of it or keeps its own size. Tests that lay compare
 * the shapes on the slide afterwards. Those with previewIntelligentLayout() write the design to a
 * file, select a fresh slide and only ask whether a preview comes back. Their numbers are chosen
 * close to a limit, so places, shades and picture sizes belong together and should be changed
 * together. The rest ask contentRoom() and LayoutCheck directly.
 */
#include "zenpando/beautify/apply/layout/laid_slides_test.h"

// The picture turned by 90 degrees needs 100 by 200 of the page, which fits the place of 100 by
// 300. Two pictures share the second place: (416 - 16) / 2 leaves 200 for each with a gap of 16,
// so the second starts at 416. At two to one they are 100 high and stand 50 below the top.
TEST_F(Layouts, picturesAndATableFitIntoTheirPlaces)
{
    Deck made = deck().slide();
    std::vector<ReadUnit> units;
    for (const QColor color : {Qt::red, Qt::green, Qt::blue})
        units.push_back({"d", QString::number(units.size() + 1), &made.picture(plainImage(color, 80, 40)).lastShape()});
    made.shape(1, 1).setRotation(90);
    units.push_back({"β", "1", made.on(1).shapes().addTable(2, 2, 0, 300, 400, 80)});
    // Nine line ends make ten paragraphs in one cell, far more than the table's height of 80 was
    // made for. The place is 200 high, and the table has to come out at exactly that.
    units.back().shape->table()->cell(2, 1)->textFrame().textRange().setText(QString("row\r").repeated(9));
    const KRecognitionStoreScope inForce(readingOf(made.on(1), units));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {0, 0, 100, 300});
    addPicturePlace(design, "2", {200, 0, 416, 200});
    addPicturePlace(design, "3", {200, 300, 600, 200});
    const QByteArray before = made.saved();

    ASSERT_EQ(lay(made.on(1), design, {"d*1", "d*2", "d*3>d*2", "β*1>d*3"}), S_OK);

    EXPECT_EQ(lostBetween(before, made.saved()), QStringList());
    ASSERT_EQ(made.on(1).shapes().count(), 4);
    const Shape& turned = made.shape(1, 1);
    EXPECT_EQ(turned.rotation(), 90);
    // The frame is that of the picture before it is turned. Its middle (50, 150) is the middle of
    // the place, and turned it covers 0 to 100 across and 50 to 250 down, so the negative left
    // edge is right.
    EXPECT_EQ(turned.frame(), QRectF(-50, 100, 200, 100)); // a drawing is not cut
    const CropState crop = turned.picture().crop().state();
    EXPECT_NEAR(crop.pictureWidth / crop.pictureHeight, 2, 0.01);
    EXPECT_EQ(made.shape(1, 2).frame(), QRectF(200, 50, 200, 100));
    EXPECT_EQ(made.shape(1, 3).frame(), QRectF(416, 50, 200, 100));
    EXPECT_EQ(made.shape(1, 4).frame().toRect(), QRect(200, 300, 600, 200));
    EXPECT_EQ(made.shape(1, 4).tags().value(TagKey::unitType), "β");
}

// To fill 250 by 200, a picture of 240 by 160 may show only 200 of its columns, about 20 less on
// either side. The block from 80 to 160 isn't touched by that, so the white beside it is cut. The
// block from 2 to 238 would be, so that picture stays whole. The outline has to survive in both
// cases.
TEST_F(Layouts, cutOnlyTheGroundOfAPictureAndLeaveItItsFrame)
{
    for (const bool isFull : {false, true}) {
        QImage board = plainImage(Qt::white, 240, 160);
        // The painter is a temporary and ends with this statement. The image is complete when
        // save() reads it below.
        QPainter(&board).fillRect(isFull ? QRect(2, 40, 236, 80) : QRect(80, 40, 80, 80), Qt::darkBlue);
        QBuffer photo;
        photo.open(QIODevice::WriteOnly);
        board.save(&photo, "jpg", 95);
        Deck made = deck().slide();
        Shape& own =
            *made.on(1).shapes().addPicture(drawing::PictureAtom::fromData(photo.data()), {100, 100, 240, 160});
        own.lineFormat().setVisible(true);
        own.lineFormat().setWeight(3);
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"d", "1", &made.shape(1, 1)}}));
        Deck design = deck().slide();
        addPicturePlace(design, "1", {400, 100, 250, 200});

        ASSERT_EQ(lay(made.on(1), design, {"d*1"}), S_OK);

        const Shape& picture = made.shape(1, 1);
        EXPECT_EQ(picture.picture().sourceRectangle().isNull(), isFull);
        EXPECT_EQ(picture.lineFormat().visible(), TriTrue);
        EXPECT_EQ(picture.lineFormat().weight(), 3);
    }
}

// The photo is 16 to 9 and covers the slide, while the place is about 2.15 to 1, so filling it
// would cost some 31 of the 180 rows. As the only thing on its slide the photo is shown whole.
// With a text on it, it was a background and may be cut.
TEST_F(Layouts, inAnotherLookShowAPictureWholeThatWasAllOfItsSlide)
{
    for (const bool isAlone : {true, false}) {
        QBuffer photo;
        photo.open(QIODevice::WriteOnly);
        plainImage(Qt::darkGreen, 320, 180).save(&photo, "jpg", 95);
        Deck made = deck().slide();
        made.on(1).shapes().addPicture(drawing::PictureAtom::fromData(photo.data()), {0, 0, 960, 540});
        if (!isAlone)
            made.textBox("The garden").at(60, 60, 300, 60);
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"d", "1", &made.shape(1, 1)}}));
        Deck design = deck().theme("dark").slide();
        addPicturePlace(design, "1", {60, 110, 840, 390});
        ASSERT_EQ(lay(made.on(1), design, {"d*1"}, {.takesDesign = true}), S_OK);
        const ShapeRange shapes = made.on(1).shapes().range();
        // Searched for by its picture, because a text box or shapes of the design may stand before
        // it.
        const auto picture = std::ranges::find_if(shapes, [](Shape* one) { return !one->picture().isNull(); });
        ASSERT_NE(picture, shapes.end());
        EXPECT_EQ((*picture)->picture().sourceRectangle().isNull(), isAlone);
    }
}

// Only the middle third of the photo is seen. For a place of 1.4 to 1, the full height would ask
// for 140 of the 300 columns, which would bring back hidden parts and move the left cut to about
// 0.27. It has to stay at 0.33, and the tolerance of 0.01 tells the two apart.
TEST_F(Layouts, leaveOutWhatWasCutFromAPhoto)
{
    QImage garden = plainImage(Qt::darkGreen, 300, 100);
    QPainter(&garden).fillRect(100, 20, 100, 80, Qt::red);
    QBuffer photo;
    photo.open(QIODevice::WriteOnly);
    garden.save(&photo, "jpg", 95);
    Deck made = deck().slide();
    Shape& own = *made.on(1).shapes().addPicture(drawing::PictureAtom::fromData(photo.data()), {100, 100, 100, 100});
    ASSERT_EQ(own.picture().setSourceRectangle({0.33, 0, 0.33, 0}), S_OK);
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"d", "1", &made.shape(1, 1)}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {400, 100, 210, 150});

    ASSERT_EQ(lay(made.on(1), design, {"d*1"}), S_OK);

    EXPECT_NEAR(made.shape(1, 1).picture().sourceRectangle().left, 0.33, 0.01);
}

TEST_F(Layouts, inAnotherLookAreOfferedWherePicturesStayLarge)
{
    for (const auto& [width, otherWidth, isOffered] :
         {std::tuple(320, 320, true), {120, 120, false}, {400, 200, false}}) {
        _Slide& slide = *presentation().slides().add(0, LayoutBlank).item(1);
        const auto addPhoto = [&slide](const QColor& color, double left) {
            return slide.shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(color, 80, 40)),
                                             {left, 100, 400, 200});
        };
        Shape* photo = addPhoto(Qt::red, 40);
        Shape* other = addPhoto(Qt::blue, 480);
        slide.select();
        const KRecognitionStoreScope inForce(readingOf(slide, {{"d", "1", photo}, {"d", "2", other}}));
        Deck design = deck().theme("dark").slide();
        addPicturePlace(design, "1", {40, 100, double(width), width / 2.0});
        addPicturePlace(design, "2", {480, 100, double(otherWidth), otherWidth / 2.0});
        KMatchTemplateInfo record;
        record.localPath = cachedFile(design);
        record.shapePairs = pairsOf(slide, {"d*1", "d*2"});
        EXPECT_EQ(!previewIntelligentLayout(record, 0, true, {160, 90}).isEmpty(), isOffered) << otherWidth;
    }
}

// Ten stripes of 50 points alternate with the ground below the title. Against white, a shade of
// 210 differs by 45, less than unrestDifference. 177 differs by 78, which is too restless for
// words though still below edgeDifference, so it is the unrest that refuses it and not an edge.
TEST_F(Layouts, inAnotherLookAreOfferedWhereWordsHaveACalmGround)
{
    for (const auto& [shade, isOffered] : {std::pair(210, true), {177, false}}) {
        _Slide& slide = *presentation().slides().add(0, LayoutTitleOnly).item(1);
        slide.shapes().item(1)->textFrame().textRange().setText("What we grow in the garden");
        slide.select();
        const KRecognitionStoreScope inForce(readingOf(slide, {{"a", "1", slide.shapes().item(1)}}));
        Deck design = deck().slide();
        for (int left = 0; left < 960; left += 100)
            design.shape().at(float(left), 0, 50, 540).fill(drawing::Color::fromQColor({shade, shade, shade}));
        makePlace(design.textBox("Example").at(40, 20, 880, 70), "a", "1");
        KMatchTemplateInfo record;
        record.localPath = cachedFile(design);
        record.shapePairs = pairsOf(slide, {"a*1"});
        EXPECT_EQ(!previewIntelligentLayout(record, 0, true, {160, 90}).isEmpty(), isOffered) << shade;
    }
}

// The photo is shown four times as large, so the painted thing covers 240 to 720 across and 40 to
// 280 down. A panel 180 high begins at 340 and leaves it free. One of 440 begins at 80 and hides
// most of it. When the thing is as white as the photo around it, the same panel hides nothing and
// is accepted.
TEST_F(Layouts, inAnotherLookAreOfferedWhereNoPanelHidesAPhoto)
{
    for (const auto& [height, thing, isOffered] :
         {std::tuple(180, Qt::darkRed, true), {440, Qt::darkRed, false}, {440, Qt::white, true}}) {
        QImage photo = plainImage(Qt::white, 240, 135);
        QPainter(&photo).fillRect(60, 10, 120, 60, thing);
        _Slide& slide = *presentation().slides().add(0, LayoutBlank).item(1);
        slide.shapes().addPicture(drawing::PictureAtom::fromImage(photo), {0, 0, 960, 540});
        slide.shapes().addShape("rect", 40, 340, 880, 180);
        Shape* words = slide.shapes().addTextBox(60, 350, 840, 160);
        words->textFrame().textRange().setText("What we grow in the garden");
        slide.select();
        const KRecognitionStoreScope inForce(readingOf(slide, {{"f", "1", words}}));
        Deck design = deck().slide();
        design.shape().at(40, 520 - float(height), 880, float(height)).fill(drawing::Color::fromQColor(Qt::white));
        // The text stays ten points inside the panel above and below, for either height, so that
        // its edge never runs through the words.
        addTextPlace(design, "f", "1", {60, 530.0 - height, 840, height - 20.0});
        KMatchTemplateInfo record;
        record.localPath = cachedFile(design);
        record.shapePairs = pairsOf(slide, {"f*1"});
        EXPECT_EQ(!previewIntelligentLayout(record, 0, true, {160, 90}).isEmpty(), isOffered) << height;
    }
}

TEST_F(Layouts, aPictureWhoseFileIsMissingGoesWithTheOthers)
{
    Deck made = deck().slide().picture(plainImage(Qt::red, 80, 40)).at(100, 100, 160, 80);
    Shape& own = made.lastShape();
    // The picture now points to a relation that doesn't exist. The shape is still there but has no
    // data, which the next line makes sure of.
    made.presentation().journal().setAttribute(package::findNamed(own.node(), "a:blip").front(), "r:embed", "rId99");
    ASSERT_FALSE(own.picture().atom());
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"d", "1", &own}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {400, 100, 250, 200});
    // The result is left open on purpose of the test: whether laid or refused, exactly one shape
    // has to be on the slide, neither lost nor doubled.
    lay(made.on(1), design, {"d*1"});
    EXPECT_EQ(made.on(1).shapes().count(), 1);
}

// A picture of 60 by 30 keeps its size in a place of 500 by 300 and stands in the middle: 400 +
// (500 - 60) / 2 = 620 and 100 + (300 - 30) / 2 = 235.
TEST_F(Layouts, aLogoIsNotBlownUpToAPhoto)
{
    Deck made = deck().slide().picture(plainImage(Qt::red, 80, 40)).at(100, 100, 60, 30);
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"d", "1", &made.shape(1, 1)}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {400, 100, 500, 300});

    ASSERT_EQ(lay(made.on(1), design, {"d*1"}), S_OK);

    EXPECT_EQ(made.shape(1, 1).frame(), QRectF(620, 235, 60, 30));
}

// The place reaches the right edge and the full height of the page. The picture keeps its 400 by
// 200 and stands at half height, (540 - 200) / 2 = 170. Across it is a little left of the middle,
// with 34 points to the inner edge of the place and 66 to that of the page.
TEST_F(Layouts, aPictureThatCantFillASideOfThePageStandsFreeInIt)
{
    Deck made = deck().slide().picture(plainImage(Qt::red, 80, 40)).at(100, 100, 400, 200);
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"d", "1", &made.shape(1, 1)}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {460, 0, 500, 540});

    ASSERT_EQ(lay(made.on(1), design, {"d*1"}), S_OK);

    EXPECT_EQ(made.shape(1, 1).frame().toRect(), QRect(494, 170, 400, 200));
}

// The title is a tall box at the left that ends at 440. Room counted only from below a title would
// miss the photo beside it, which begins at 60.
TEST_F(Layouts, haveTheRoomOfAPhotoBesideATitleAsHigh)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).setFrame({40, 40, 300, 400});
    made.picture(plainImage(Qt::gray)).at(400, 60, 480, 360);
    constexpr double twipsOfPoint = 20;
    const QRectF room = contentRoom(made.on(1));
    EXPECT_TRUE(room.contains(QRectF(QPointF(400, 60) * twipsOfPoint, QSizeF(480, 360) * twipsOfPoint)));
}

// The caption begins five points below the picture. Nothing changes between creating the check and
// asking it, so a refusal could only come from the way it matches a caption to a picture that has
// no digest.
TEST_F(Layouts, keepTheCaptionsOfPicturesWithoutData)
{
    Deck made = deck().slide().picture(plainImage(Qt::gray)).at(100, 100, 300, 200);
    Shape& picture = made.lastShape();
    made.textBox("Our garden").at(100, 305, 300, 30);
    const auto unlink = [&] {
        made.presentation().journal().removeAttribute(picture.node().select_node(".//a:blip").node(), "r:embed");
        return S_OK;
    };
    ASSERT_EQ(made.tool().change(unlink), S_OK);
    const Deck linked = made.reopened();
    ASSERT_FALSE(linked.shape(1, 1).picture().atom());
    EXPECT_TRUE(LayoutCheck(linked.on(1)).keepsContent());
}

// The two rounds differ only in the caller, which decides whether the chosen skin is noted on the
// table. In both the table keeps its words and stays within the place of 600 by 300, with a point
// of tolerance on each side, whatever the adjustments say.
TEST_F(Layouts, aTableTakesTheLookThatTheServiceChose)
{
    for (const bool isForUs : {true, false}) {
        Deck made = deck().slide();
        Shape& table = *made.on(1).shapes().addTable(3, 2, 0, 300, 400, 80);
        // Counts through three rows of two cells: 0 is row 1, column 1, and 5 is row 3, column 2.
        for (int cell = 0; cell < 6; ++cell)
            table.table()->cell(cell / 2 + 1, cell % 2 + 1)->textFrame().textRange().setText("Lamps");
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"β", "1", &table}}));
        Deck design = deck().slide();
        addPicturePlace(design, "1", {200, 100, 600, 300});
        FeatureResult features;
        features.tableBeautify = FeatureResult::TableBeautifyInfo();
        features.tableBeautify->skinIdx = 2;
        features.tableBeautify->colors = {0, 0xFFFFFF, 0x203040, 0xE0E0E0, 0x1F5FAF};
        features.tableBeautify->caller = isForUs ? 2 : 1;
        features.tableBeautify->adjustments = {{700, 500, "t*d*1"}};

        ASSERT_EQ(lay(made.on(1), design, {"β*1>d*1"}, {{}, false, false, &features}), S_OK);

        const Shape& placed = made.shape(1, 1);
        EXPECT_EQ(const_cast<Shape&>(placed).tags().value("TABLE_SKINIDX"), isForUs ? "2" : "");
        EXPECT_TRUE(QRectF(199, 99, 602, 302).contains(placed.frame()));
        EXPECT_EQ(placed.table()->cell(3, 2)->textFrame().textRange().text(), "Lamps");
    }
}

// The red picture goes to the second place. The first is paired with nothing and gets a grey
// picture of its full size. The third gets the picture of the service.
TEST_F(Layouts, placesWithoutAPictureOfTheUsersGetAGreyOneOrThatOfTheService)
{
    Deck made = deck().slide().picture(plainImage(Qt::red, 100, 100));
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"d", "1", &made.shape(1, 1)}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {0, 0, 400, 100});
    addPicturePlace(design, "2", {0, 200, 100, 100});
    addPicturePlace(design, "3", {500, 0, 100, 100});
    QImage wide = plainImage(Qt::green, 300, 100);
    QPainter(&wide).fillRect(200, 0, 100, 100, Qt::blue);
    const QString file = cachedFile(design);
    writeFile(file + ".png", pngOf(wide));
    FeatureResult features;
    features.keepSchemeDecision = true;
    // The file is three squares wide and its place is one square. With "rm" the last square is
    // seen, which is blue, where another part would be green.
    features.pictureReplacements = {{file + ".png", "t*d*3", 1, "rm"}};
    auto pairs = pairsOf(made.on(1), {"d*1>d*2"});
    // An empty source marks a place without a picture of the user's. The design has no "d*9", and
    // this pair must add no shape, so that three are left.
    pairs << qMakePair(QString(), QString("t*d*1")) << qMakePair(QString(), QString("t*d*9"));

    ASSERT_EQ(applyIntelligentLayout(&made.presentation(), 1, {file, {}, {}, pairs}, {{}, false, false, &features}),
              S_OK);

    EXPECT_EQ(made.on(1).shapes().count(), 3);
    EXPECT_TRUE(made.on(1).shapes().item("d 1")->tags().contains(greyPictureTag));
    EXPECT_EQ(made.on(1).shapes().item("d 1")->frame(), QRectF(0, 0, 400, 100));
    // Scaled to the size of the slide in points, so that a pixel can be looked up by the
    // coordinates of the places.
    const QImage painted = made.painted(1).scaled(960, 540);
    EXPECT_EQ(painted.pixelColor(50, 250), QColor(Qt::red));
    EXPECT_EQ(painted.pixelColor(520, 50), QColor(Qt::blue));
}
