/*
 * Checks what becomes of pictures when a slide is composed: how they come off the words and off
 * each other, how much of them may be cropped, and how collages, carousels and windows show them.
 * The tests put the pictures of a sample in awkward places, choose a design, and compare boxes,
 * crops, tags and timing of the result with what was there before. Several tests give copied
 * pictures ids from 200 on, because findShape looks them up by id in the result. Where a refusal
 * is a possible answer, workOn is called and its outcome examined, since composed hands back only
 * a finished slide.
 */
#include "service/composing/composing_test.h"

#include "service/composing/setting/objects.h"

#include <QBuffer>
#include <QPainter>

#include <numeric>

TEST_F(Composing, aTextComesOutFromUnderALargePicture)
{
    SlideFile file = sampleSlide(Photo);
    const pugi::xml_node picture = firstOf(file, Kind::Picture).node;
    // The last shape in the tree is drawn on top, so the picture, which begins at the left edge of
    // the text and is 640 wide, now lies over the words.
    file.shapeTree().append_move(picture);
    setBox(picture, {bodyOf(file).box.left(), 130, 640, 380});
    const SlideFile result = composed(file, offerFor(file, "Plain", "beside"));
    EXPECT_FALSE(bodyOf(result).box.intersects(firstOf(result, Kind::Picture).box));
    // Clearing the overlap by means of smaller letters doesn't count as a solution.
    EXPECT_GE(bodyOf(result).size(), bodyOf(file).size());
}

TEST_F(Composing, picturesComeOffTheWordsAndStandInARow)
{
    const QString words = "Those who sort their waste at home save the town a good deal of money each year.";
    for (const int pictures : {1, 2}) {
        const SlideFile file = sampleSlide(Photo);
        pugi::xml_node tree = file.shapeTree();
        const SlideShape photo = firstOf(file, Kind::Picture);
        // Only the body text goes. The headline stays, and the new box below takes the place of
        // the body.
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder == "body" && shape.hasText())
                tree.remove_child(shape.node);
        appendTextBox(tree, 100, "Words", {60, 140, 840, 120}, {24}, words + ' ' + words);
        QVector<QRectF> former;
        for (int i = 0; i < pictures; ++i) {
            pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
            tree.append_move(picture);
            set(identityOf(picture), "id", 200 + i);
            // The first picture covers 560 to 770 by 150 to 290, the second 590 to 800 by 240 to
            // 380. They overlap each other by 50 in height, and both reach into the box of the
            // words, which ends at 900 and 260.
            former += QRectF(560 + 30 * i, 150 + 90 * i, 210, 140);
            setBox(picture, former.last());
        }

        // Designs that rearrange the slide are passed over, so it is tidying alone that has to
        // solve the overlap.
        const Design* tidying =
            firstThatFits(file, [](auto* design) { return design->tidies() && !design->rearranges; });
        ASSERT_TRUE(tidying);
        const SlideFile result = composed(file, tidying);
        const SlideShape text = shapeSaying(result, words.left(30));
        // The words were written in 24 and may become a little smaller to make room, but have to
        // stay above 21.
        EXPECT_GT(text.size(), 21);
        QVector<QRectF> boxes;
        for (int i = 0; i < pictures; ++i) {
            boxes += boxOf(findShape(result.shapeTree(), 200 + i));
            EXPECT_FALSE(boxes.last().intersects(text.box));
            // Each picture keeps at least 95 percent of its own former width, so the room has to
            // come from the text.
            EXPECT_GE(boxes.last().width(), 0.95 * former[i].width());
        }
        // With a single picture the first and the last box are the same and would intersect, hence
        // the check of the number.
        EXPECT_FALSE(pictures > 1 && boxes.first().intersects(boxes.last()));
    }
}

TEST_F(Composing, picturesComeOffTheHeadlineHoweverTheyLie)
{
    // One after the other they cover each other in the show, and stay so.
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto title = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    for (const SlideShape& shape : shapes)
        if (shape.placeholder == "body" && shape.hasText())
            tree.remove_child(shape.node);
    // The place of the letters is taken before the pictures are put over it, and serves below as
    // the limit that they have to respect.
    const QRectF words = title->seen();
    for (int i = 0; i < 2; ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        tree.append_move(picture);
        set(identityOf(picture), "id", 200 + i);
        // The first picture begins at the very top of the headline's letters and ends at 510; the
        // second has the same size and lies 10 further right and down. The dot in 90. makes the
        // sum a double, as braces don't allow an int variable to be narrowed to one.
        setBox(picture, {90. + 10 * i, words.top() + 10 * i, 560, 510 - words.top()});
    }
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const QRectF lower = boxOf(findShape(result.shapeTree(), 200)), upper = boxOf(findShape(result.shapeTree(), 201));
    EXPECT_GE(std::min(lower.top(), upper.top()), words.bottom() - 4);
    // Merely shrinking the pictures until they clear the headline would pass the check above, so
    // over 60 percent of the height has to remain.
    EXPECT_GT(lower.height(), 0.6 * (510 - words.top()));
    EXPECT_TRUE(lower.intersects(upper));
}

TEST_F(Composing, picturesThatHideEachOtherComeApartBesideTheirText)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    appendTextBox(tree, 100, "Words", {60, 130, 220, 120}, {20}, "Three views of the same hall");
    // The first picture overlaps both others, by 140 times 130 and by 190 times 60, while those
    // two don't touch. The text ends at x 280, to the left of the first, but the third reaches
    // back to 60, below the text.
    const QVector<QRectF> former{{300, 130, 380, 230}, {540, 230, 380, 250}, {60, 300, 430, 200}};
    for (int i = 0; i < former.size(); ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        tree.append_move(picture);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, former[i]);
    }
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies() && !design->rearranges; });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape text = shapeSaying(result, "Three views");
    EXPECT_GE(text.size(), 20);
    for (int i = 0; i < former.size(); ++i) {
        const QRectF box = boxOf(findShape(result.shapeTree(), 200 + i));
        EXPECT_FALSE(box.intersects(text.seen()));
        // Three pictures side by side can't keep their size here, but none may fall to less than
        // 45 percent of its height.
        EXPECT_GT(box.height(), 0.45 * former[i].height());
        // Looking only at the earlier pictures tests each pair once and never a picture against
        // itself.
        for (int other = 0; other < i; ++other)
            EXPECT_FALSE(box.intersects(boxOf(findShape(result.shapeTree(), 200 + other))));
    }
}

TEST_F(Composing, aSmallPictureBelowAListTakesTheOtherSideOfThePage)
{
    const QStringList points{"A colony uses half a kilo a month until Christmas, and more from February on",
                             "Below 22 kg with one brood box it gets fondant, whatever the calendar says",
                             "Nobody opens the hive below 8 degrees just to look"};
    const SlideFile file = sampleSlide(Photo);
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    appendTextBox(file.shapeTree(), 100, "Words", {60, 130, 840, 120}, {20}, points.join('\n'));
    // The picture lies to the lower right, below a text that takes the full width to 900. The
    // remark stands to the left of the picture, from 420 to 620 and 400 to 440.
    const QRectF former(640, 360, 180, 120);
    setBox(photo.node, former);
    appendTextBox(file.shapeTree(), 101, "Remark", {420, 400, 200, 40}, {12}, "Photo: the hive in January");
    const SlideFile result = composed(file, tidyingOf(file));
    const SlideShape words = shapeSaying(result, "brood box"), remark = shapeSaying(result, "in January");
    const QRectF picture = firstOf(result, Kind::Picture).box;
    // The picture was 180 wide and has to exceed 198: the move to the side is meant to gain size,
    // not just to change places.
    EXPECT_GT(picture.width(), 1.1 * former.width());
    EXPECT_GE(words.size(), 20);
    EXPECT_LT(words.seen().right(), picture.left());
    // More than half of the picture's height is shared with the words, so the two really stand
    // side by side and the picture isn't just a little to the right and below.
    EXPECT_GT(sharedHeight(words.seen(), picture), 0.5 * picture.height());
    // The remark was to the left of the picture and now has to be below it. The second check keeps
    // it from being left behind at its old place on the left, where the words now are.
    EXPECT_GT(remark.seen().top(), picture.bottom());
    EXPECT_GT(remark.seen().right(), picture.left());
}

TEST_F(Composing, aFewWordsAtTheFootBesideAPictureComeAlongWithIt)
{
    const SlideFile file = sampleSlide(Photo);
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    appendTextBox(file.shapeTree(), 100, "Words", {60, 130, 840, 120}, {24},
                  "Thanks to the beekeepers of the valley\nPaid for until March\nAny questions?");
    // The picture begins at 640, just where the box of the remark ends, so the two touch before
    // composing.
    setBox(photo.node, {640, 340, 180, 150});
    appendTextBox(file.shapeTree(), 101, "Remark", {430, 460, 210, 24}, {12}, "Our youngest member");
    const SlideFile result = composed(file, tidyingOf(file));
    const QRectF remark = shapeSaying(result, "youngest").seen(), picture = firstOf(result, Kind::Picture).box;
    // The picture began at 340 and has to move up beyond 300. Otherwise the small gap checked next
    // would prove nothing, as both could simply have stayed.
    EXPECT_LT(picture.top(), 300);
    EXPECT_LT(gapBetween(remark, picture), 30);
}

TEST_F(Composing, theSignOfALicenceStaysWhereItIs)
{
    SlideFile file = sampleSlide(Photo);
    const SlideShape sign = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    appendTextBox(file.shapeTree(), 100, "Words", {60, 130, 840, 120}, {24},
                  "Photographs in twelve colours of light, from ultraviolet to infrared\n"
                  "The computer subtracts the prayers\nAll pictures are free since October");
    // The plate is made up like such a sign: wide and low, with a black bar along its foot and a
    // white disc at the left on grey.
    QImage plate(480, 180, QImage::Format_RGB32);
    plate.fill(Qt::gray);
    QPainter painter(&plate);
    painter.fillRect(0, 130, 480, 50, Qt::black);
    painter.setBrush(Qt::white);
    painter.drawEllipse(20, 10, 110, 110);
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    plate.save(&buffer, "PNG");
    // A crop left over from the sample's photo would cut the plate as well, so it goes before the
    // new picture is put in.
    sign.node.child("p:blipFill").remove_child("a:srcRect");
    set(sign.node.child("p:blipFill").child("a:blip"), "r:embed", file.addPicture(png));
    // The box has the proportions of the plate, 192 to 72 like 480 to 180, so the sign is shown
    // undistorted.
    const QRectF former(640, 420, 192, 72);
    setBox(sign.node, former);
    // The slide is saved and opened again, so that the design works on the new picture as it is
    // read from a file.
    const SlideFile saved = SlideFile::open(file.save()).value();
    const SlideFile result = composed(saved, tidyingOf(saved));
    // Unlike other small pictures below a text, this one may be neither moved nor enlarged, so the
    // whole box is compared.
    EXPECT_EQ(firstOf(result, Kind::Picture).box, former);
}

TEST_F(Composing, aSmallPictureTakesNoRoomFromTheLargerOneBesideIt)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    appendTextBox(tree, 100, "Words", {60, 130, 840, 110}, {28},
                  "The first ring reads what the kernel has left in the cache\n"
                  "Fill a set of the cache, let the other program run, and measure which of its lines have gone");
    // The first picture is 430 wide and 190 high, the second 250 and 115. There is a gap of 100
    // between them and a caption 3 below the second.
    const QVector<QRectF> former{{70, 290, 430, 190}, {600, 310, 250, 115}};
    for (int i = 0; i < former.size(); ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, former[i]);
    }
    appendTextBox(tree, 101, "Caption", {600, 428, 250, 20}, {11}, "Figure: a student's thesis");
    const SlideFile result = composed(file, tidyingOf(file));
    // The larger picture may lose at most one percent of its width, whatever becomes of the
    // smaller one and its caption.
    EXPECT_GE(boxOf(findShape(result.shapeTree(), 200)).width(), 0.99 * former.first().width());
}

TEST_F(Composing, picturesComeOntoThePanelOfThePageThatTheyHangOver)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    const QRectF paper(90, 20, 780, 500);
    pugi::xml_node master = file.root(file.master()).child("p:cSld").child("p:spTree");
    // The paper isn't drawn itself. It is what two coloured shapes on the master leave free
    // between x 90 and 870, over the full height of the page; the rectangle serves only to place
    // them and to measure the result.
    for (const QRectF& side : {QRectF(0, 0, paper.left(), 540), QRectF(paper.right(), 0, 960 - paper.right(), 540)})
        setBox(appendMarkup(master, R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Wall"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr>)"
                                    R"(<p:spPr><a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:solidFill>)"
                                    R"(<a:srgbClr val="507090"/></a:solidFill></p:spPr></p:sp>)"),
               side);
    for (int i = 0; i < 2; ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        tree.append_move(picture);
        set(identityOf(picture), "id", 200 + i);
        // The pictures run from 60 to 470 and from 490 to 900, so each hangs 30 over its side of
        // the paper.
        setBox(picture, {60. + 430 * i, 170, 410, 300});
    }
    // The headline is put well inside the paper, so that the pictures alone are out of place.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            setBox(shape.node, {130, 50, 700, 70});
    colourTitle(file);
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    for (const int id : {200, 201}) {
        const QRectF box = boxOf(findShape(result.shapeTree(), id));
        EXPECT_TRUE(paper.contains(box));
        // Both have to fit into a width of 780 and still keep over 328 each, so they can't be made
        // small just to be inside.
        EXPECT_GT(box.width(), 0.8 * 410);
    }
}

TEST_F(Composing, aPhotoLosesAThirdAtMostAndAScreenshotNothing)
{
    SlideFile file = sampleSlide(Photo);
    const SlideShape photo = firstOf(file, Kind::Picture);
    // The tag is there to see whether data attached to the picture survives the cropping; it is
    // looked up again in the result.
    file.setTags(applicationPart(photo.node), {{"REFSHAPE", "77"}});
    const Design* design = offerFor(file, "Harbour", "picture-edge");

    const SlideFile result = composed(file, design);
    const SlideShape cropped = firstOf(result, Kind::Picture);
    const pugi::xml_node cut = cropped.node.child("p:blipFill").child("a:srcRect");
    // The sides of a:srcRect count in thousandths of a percent. With l at 10000 and r at 20000,
    // the share kept in width is 0.7.
    const double kept = 1 - (cut.attribute("l").as_double() + cut.attribute("r").as_double()) / 100000;
    EXPECT_GT(kept, 0.66);
    // If only the width is cut, the proportions of the frame have to change by the share kept, or
    // the photo would be stretched: one of 1.5 that keeps 0.8 needs a frame of 1.2.
    EXPECT_NEAR(cropped.box.width() / cropped.box.height(), kept * photo.box.width() / photo.box.height(), 0.01);
    EXPECT_EQ(result.tags(applicationPart(cropped.node))["REFSHAPE"], "77");

    // There are two ways to rule out cropping: the order denies it for all pictures, or it gives
    // the kind of this one picture by its id.
    Order denied, told;
    denied.denyCrop = true;
    told.pictureKinds[photo.id] = "wenzi";
    for (const Order& order : {denied, told}) {
        // The design that needs a crop has to refuse outright instead of showing the picture in
        // some other way, whereas the next one manages with the whole picture and may leave no
        // a:srcRect behind.
        EXPECT_EQ(workOn(file, design, order).outcome, Work::Refused);
        const SlideFile whole = composed(file, offerFor(file, "Harbour", "picture-left"), order);
        EXPECT_TRUE(descendants(whole.shapeTree(), "a:srcRect").empty());
    }
}

// Other systems write a drawing of their own beside the picture; it goes when the user edits the picture.
TEST_F(Composing, aPhotoInTwoFormsIsCroppedAsAnyOther)
{
    // In the first form the choice has a fill of its own and the plain one ends up in the
    // fallback. In the second there is no fallback, and the plain fill goes into the only choice.
    for (const char* forms :
         {R"(<mc:Choice Requires="ma"><p:blipFill/></mc:Choice><mc:Fallback/>)", R"(<mc:Choice Requires="p"/>)"}) {
        const SlideFile file = sampleSlide(Photo);
        pugi::xml_node photo = firstOf(file, Kind::Picture).node;
        const pugi::xml_node plain = photo.child("p:blipFill");
        const pugi::xml_node written = appendMarkup(
            photo,
            QString(R"(<mc:AlternateContent xmlns:mc="http://schemas.openxmlformats.org/markup-compatibility/2006">)"
                    "%1</mc:AlternateContent>")
                .arg(forms));
        // The wrapper takes the place of the fill before the fill moves into its last child. The
        // other way round, the fill would no longer be a child of the photo and couldn't mark the
        // place.
        photo.insert_move_before(written, plain);
        written.last_child().append_move(plain);

        const SlideFile result = composed(file, offerFor(file, "Harbour", "picture-edge"));
        // The fill is looked for as a direct child of the picture, so this also requires that the
        // wrapper around it has gone.
        EXPECT_TRUE(firstOf(result, Kind::Picture).node.child("p:blipFill").child("a:srcRect")) << forms;
    }
}

TEST_F(Composing, collagesKeepTheirPicturesApartAndInSight)
{
    // The shares kept in both directions are multiplied: a tenth cut from the width and a fifth
    // from the height leave 0.72, so 0.28 of the area is lost. Sides that aren't given read as 0.
    const auto shareCut = [](const SlideShape& picture) {
        const pugi::xml_node cut = picture.node.child("p:blipFill").child("a:srcRect");
        double kept = 1;
        for (const auto& [start, end] : {std::pair("l", "r"), {"t", "b"}})
            kept *= 1 - (cut.attribute(start).as_double() + cut.attribute(end).as_double()) / 100000;
        return 1 - kept;
    };
    for (const int number : {2, 3, 4, 5}) {
        const SlideFile file = sampleSlide(number, "photos");
        const QVector<const Design*> offers = offersFor(file, {Feature::collage, {}});
        ASSERT_FALSE(offers.isEmpty()) << number;
        for (const bool crops : {true, false}) {
            SCOPED_TRACE(testing::Message() << number << (crops ? " cut" : " whole"));
            Order order;
            order.collage.crops = crops;
            const Work work = workOn(file, offers.first(), order);
            if (work.outcome != Work::Done) {
                // A refusal is accepted only for cropping collages of the samples 3 and 4. Those
                // that leave the pictures whole have to succeed for all four samples.
                EXPECT_TRUE(crops && number != 2 && number != 5)
                    << work.problem.toStdString(); // too much would be lost
                continue;
            }
            const SlideFile result = SlideFile::open(work.file).value();
            expectKept(file, result);
            QVector<SlideShape> pictures = readSlide(result).shapes;
            pictures.erase(std::remove_if(pictures.begin(), pictures.end(),
                                          [](const SlideShape& shape) { return shape.kind != Kind::Picture; }),
                           pictures.end());
            for (const SlideShape& picture : pictures) {
                EXPECT_GT(shareIn(picture.bounds(), {{}, result.size()}), 0.99);
                // A cropped picture may lose about a third of its area. For a whole one only a
                // trace is allowed, which leaves room for rounding.
                EXPECT_LE(shareCut(picture), crops ? 0.34 : 0.001);
                // Every picture is measured against every other one, and a touch of less than one
                // percent still counts as standing apart.
                for (const SlideShape& other : pictures)
                    if (other.id != picture.id)
                        EXPECT_LT(shareIn(picture.bounds(), other.bounds()), 0.01);
            }
        }
    }
}

TEST_F(Composing, theFirstTwoCollagesDiffer)
{
    int refused = 0;
    for (const int number : {2, 3, 4, 5}) {
        const SlideFile file = sampleSlide(number, "photos");
        const Design* design = offersFor(file, {Feature::collage, {}}).first();
        Order second;
        // The second collage is asked for with whole pictures, while the one it is compared with
        // comes from a default order.
        second.collage.crops = false;
        second.collage.isSecond = true;
        const Work work = workOn(file, design, second);
        // A refusal doesn't fail the test here but is counted, and at the end at least one of the
        // samples must have led to it.
        refused += work.outcome == Work::Refused;
        // The place of the first picture is enough to tell two collages apart.
        if (work.outcome == Work::Done)
            EXPECT_NE(firstOf(SlideFile::open(work.file).value(), Kind::Picture).box,
                      firstOf(composed(file, design, {}), Kind::Picture).box)
                << number;
    }
    EXPECT_GT(refused, 0);
}

TEST_F(Composing, picturesOfACarouselTakeTurnsInOnePlace)
{
    for (const int number : {3, 4, 5}) {
        const SlideFile file = sampleSlide(number, "photos");
        const QVector<const Design*> offers = offersFor(file, {Feature::carousel, {}});
        // Several arrangements have to be offered for each sample, and the loop tests every one of
        // them, not just the first.
        ASSERT_GE(offers.size(), 4) << number;
        for (const Design* design : offers) {
            SCOPED_TRACE(testing::Message() << number << design->arrangement.toStdString());
            const Work work = workOn(file, design, {});
            ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
            const SlideFile result = SlideFile::open(work.file).value();
            expectKept(file, result);
            const SlideContent content = readSlide(result);
            int pictures = 0;
            for (const SlideShape& shape : content.shapes)
                if (shape.kind == Kind::Picture) {
                    const QMap<QString, QString> tags = result.tags(applicationPart(shape.node));
                    // The pictures are numbered from 1 in the order of the shapes, giving 1_1_1,
                    // 1_2_1 and so on. The count may rise inside the macro, since EXPECT_EQ
                    // evaluates its arguments once.
                    EXPECT_EQ(tags["OVO_VQ_UNIT_INDEX"], QString("1_%1_1").arg(++pictures));
                    EXPECT_EQ(tags["OVO_VQ_UNIT_DIAGRAM_MODELTYPE"], "flashPicture");
                    // Pictures that wait for their turn stay on the slide as well; none is parked
                    // beyond its edge.
                    EXPECT_GT(shareIn(shape.bounds(), {{}, result.size()}), 0.99);
                }
            const pugi::xml_node timing = result.root(result.slide()).child("p:timing");
            // The first picture is there from the start and each further one takes a click, so
            // four pictures need three click effects.
            EXPECT_EQ(int(timing.select_nodes(".//p:cTn[@nodeType='clickEffect']").size()), pictures - 1);
        }
    }
}

TEST_F(Composing, theAirAroundAPictureStaysBehind)
{
    SlideFile file = sampleSlide(2, "photos");
    colourTitle(file);
    const Design* design = offersFor(file, {Feature::collage, {}}).first();
    // The result for the photo without any air is kept as the measure. The same photo in a wider
    // frame has to come out in the same size in the end.
    const QRectF expected = firstOf(composed(file, design), Kind::Picture).box;
    const SlideShape photo = firstOf(file, Kind::Picture);
    // A third of the width is added on either side, so the frame becomes five thirds as wide. The
    // 20000 below is a fifth of that, again a third of the photo's width, so the photo itself
    // appears where it was before.
    const double air = photo.box.width() / 3;
    setBox(photo.node, photo.box.adjusted(-air, 0, air, 0));
    pugi::xml_node fill = ownPictureFill(photo.node);
    fill.remove_child("a:stretch");
    appendMarkup(fill, "<a:stretch><a:fillRect l=\"20000\" r=\"20000\"/></a:stretch>");

    // The one that is shown in the same place needs it to hide this one.
    const pugi::xml_node other = photo.node.parent().append_copy(photo.node);
    dropAir(file);
    EXPECT_STREQ(ownPictureFill(other).child("a:stretch").child("a:fillRect").attribute("l").value(), "20000");
    // The copy goes again, so that from here on nothing else is shown in the place of the photo.
    photo.node.parent().remove_child(other);

    // On a card the frame's own fill would show.
    const auto showsPatch = [&] {
        const SlideContent content = readSlide(file);
        // hasPatches gets the shapes by their index, so all of them are listed as 0, 1, 2 and so
        // on.
        QVector<int> all(content.shapes.size());
        std::iota(all.begin(), all.end(), 0);
        return hasPatches(content, all, Theme(file), Qt::green);
    };
    EXPECT_FALSE(showsPatch());
    pugi::xml_node properties = photo.node.child("p:spPr");
    const pugi::xml_node paper = appendMarkup(properties, "<a:solidFill><a:srgbClr val=\"00FF00\"/></a:solidFill>");
    EXPECT_TRUE(showsPatch());
    // The fill is taken out again, because the composing below is about a frame that shows nothing
    // but air around the photo.
    properties.remove_child(paper);

    // Composing gives a new file and leaves the frame in this one as it is, which the last check
    // of the test needs.
    const QRectF box = firstOf(composed(file, design), Kind::Picture).box;
    EXPECT_NEAR(box.width(), expected.width(), 0.5);
    EXPECT_NEAR(box.height(), expected.height(), 0.5);

    // Who only tidies keeps the frame.
    const auto all = offersFor(file);
    const auto tidying = std::find_if(all.begin(), all.end(), [](auto one) { return one->tidies(); });
    ASSERT_NE(tidying, all.end());
    const pugi::xml_node kept = ownPictureFill(firstOf(composed(file, *tidying), Kind::Picture).node);
    EXPECT_STREQ(kept.child("a:stretch").child("a:fillRect").attribute("l").value(), "20000");
}

TEST_F(Composing, aDrawnPictureGetsThePageWithoutItsEmptyEdges)
{
    SlideFile file = sampleSlide(Photo);
    // Removes the p:sp that follows the first text shape, so that the picture hasn't got to share
    // the page with it.
    file.shapeTree().remove_child(shapeSaying(file, firstOf(file, Kind::Text).text()).node.next_sibling("p:sp"));
    QImage drawing(900, 600, QImage::Format_RGB32);
    drawing.fill(Qt::white);
    QPainter painter(&drawing);
    painter.fillRect(0, 0, 900, 2, Qt::lightGray); // of the window
    // The three outlines begin at x 90, 210 and 330 and are 90 wide, so the drawing takes 90 to
    // 420 by 60 to 240 and leaves much of the image empty. The thin line at the top runs across
    // the full width and isn't part of it.
    for (int i = 0; i < 3; ++i)
        painter.drawRect(90 + 120 * i, 60, 90, 180);
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    drawing.save(&buffer, "PNG");
    const SlideShape photo = firstOf(file, Kind::Picture);
    const QRectF box = photo.box;
    ownPictureFill(photo.node)
        .child("a:blip")
        .attribute("r:embed")
        .set_value(file.addPicture(png).toUtf8().constData());
    // The new image is 3 to 2, so the frame is fitted into the old box with these proportions. A
    // frame of another shape would distort the drawing from the start and spoil the comparison of
    // scales.
    setBox(photo.node, {box.topLeft(), QSizeF(drawing.size()).scaled(box.size(), Qt::KeepAspectRatio)});
    const double before = boxOf(photo.node).width() / drawing.width(); // points for a pixel

    const auto all = offersFor(file);
    const auto tidying =
        std::find_if(all.begin(), all.end(), [](auto one) { return one->tidies() && !one->rearranges; });
    ASSERT_NE(tidying, all.end());
    const SlideFile result = composed(file, *tidying);
    const pugi::xml_node shown = firstOf(result, Kind::Picture).node;
    const pugi::xml_node cut = ownPictureFill(shown).child("a:srcRect");
    const auto share = [&](const char* side) { return cut.attribute(side).as_double() / 100000; };
    // Turns the shares cut from the sides into the pixels that remain visible: with l at 5000, the
    // part begins at pixel 45 of 900.
    const QRectF part(QPointF(900 * share("l"), 600 * share("t")),
                      QPointF(900 * (1 - share("r")), 600 * (1 - share("b"))));
    EXPECT_TRUE(part.contains(QRectF(90, 60, 330, 180)));
    // The drawing itself is 330 wide, so some margin may remain, but more than half of the image's
    // width has to go. The next check makes sure that the line at the top is cut off too.
    EXPECT_LT(part.width(), 450);
    EXPECT_GT(part.top(), 2);
    const QRectF now = boxOf(shown);
    // Size is measured for each pixel of the visible part, because a cropped picture can show its
    // content larger even in a frame that hasn't grown.
    EXPECT_GT(now.width() / part.width(), 1.3 * before);
    EXPECT_NEAR(now.width() / part.width(), now.height() / part.height(), 0.01);
    EXPECT_TRUE(QRectF({}, result.size()).contains(now));
    // Tidying has to come to an end: applied to its own result, the same design finds nothing more
    // to do and refuses.
    EXPECT_EQ(workOn(result, *tidying).outcome, Work::Refused);
}

TEST_F(Composing, aLonePictureIsSeenWholeAndLarge)
{
    const SlideFile file = sampleSlide(Photo);
    file.shapeTree().remove_child(shapeSaying(file, firstOf(file, Kind::Text).text()).node.next_sibling("p:sp"));
    const pugi::xml_node photo = firstOf(file, Kind::Picture).node;
    const QRectF page({}, file.size());
    const double high = page.height();
    // Each call moves the photo in the same file and chooses a design afresh. If none fits, the
    // empty rectangle makes the checks that follow fail.
    const auto tidied = [&](const QRectF& box) {
        setBox(photo, box);
        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        return tidying ? boxOf(firstOf(composed(file, tidying), Kind::Picture).node) : QRectF();
    };
    const QRectF small(0.3 * high, 0.4 * high, 0.3 * high, 0.2 * high);
    EXPECT_GT(tidied(small).width(), 1.8 * small.width());
    // From 0.7 of the page's height and 0.6 high, this picture hangs over the lower edge by 0.3
    // and has to come back onto the page whole.
    const QRectF cut = tidied({0.2 * high, 0.7 * high, 0.9 * high, 0.6 * high});
    EXPECT_FALSE(cut.isEmpty());
    EXPECT_TRUE(page.contains(cut));
    // The headline is removed only now, after the cases in which it still takes up room.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            shape.node.parent().remove_child(shape.node);
    EXPECT_GT(tidied(small).height(), 0.8 * high); // nor does the place of a headline stay free
}

// It comes there from above where the picture becomes higher by it.
TEST_F(Composing, aHeadlineThatMakesWayForAPictureStandsOnAColumnBesideIt)
{
    const SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    colourTitle(file);
    // The box is given in shares of the page, which the transform turns into the slide's units:
    // 0.3 to 0.7 across and 0.24 to 0.92 down.
    const QRectF picture(0.3, 0.24, 0.4, 0.68);
    const QTransform onPage = QTransform::fromScale(page.width(), page.height());
    // Headline and picture get fixed places and other texts except the footer go, so that the
    // picture has free space at both sides.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            setBox(shape.node, onPage.mapRect(QRectF(0.04, 0.04, 0.9, 0.14)));
        else if (shape.kind == Kind::Picture)
            setBox(shape.node, onPage.mapRect(picture));
        else if (shape.hasText() && shape.placeholder != "footer")
            shape.node.parent().remove_child(shape.node);
    const auto all = offersFor(file);
    const auto tidying =
        std::find_if(all.begin(), all.end(), [](auto one) { return one->tidies() && !one->rearranges; });
    ASSERT_NE(tidying, all.end());
    Order order;
    order.kind = "text";
    const QVector<SlideShape> shapes = readSlide(composed(file, *tidying, order)).shapes;
    // The column is expected as the first shape, which means that it is drawn below all the others
    // and can't cover the headline.
    const SlideShape& column = shapes.first();
    EXPECT_EQ(column.box.height(), page.height());
    for (const SlideShape& shape : shapes)
        if (shape.placeholder == "title")
            EXPECT_TRUE(column.box.contains(shape.seen().center()));
        else if (shape.kind == Kind::Picture) {
            EXPECT_FALSE(column.box.intersects(shape.box));
            // The picture had 0.68 of the page's height and has to exceed about 0.82, which is
            // possible only when it takes the room above it that the headline had.
            EXPECT_GT(shape.box.height(), 1.2 * picture.height() * page.height());
        }
}

TEST_F(Composing, aCollageTakesTheLayoutThatWasChosen)
{
    const SlideFile file = sampleSlide(2, "photos");
    const Design* design = offersFor(file, {Feature::collage, {}}).first();
    Order order;
    order.collage.schema = "2-1";
    // The order is captured by reference, so each call composes with the schema that was set last.
    const auto firstPicture = [&] { return firstOf(composed(file, design, order), Kind::Picture); };
    const QRectF one = firstPicture().box;
    order.collage.schema = "2-2";
    EXPECT_NE(firstPicture().box, one);
    // A schema that can't be met leads to a refusal and not to some other layout in its place.
    order.collage.schema = "2-99";
    EXPECT_EQ(workOn(file, design, order).outcome, Work::Refused);
}

TEST_F(Composing, allWindowsShowOnePhoto)
{
    SlideFile file = sampleSlide(6, "photos");
    const SlideShape photo = firstOf(file, Kind::Picture);
    file.setTags(applicationPart(photo.node), {{"REFSHAPE", "77"}});
    int count = 0;
    // All designs of this kind are tried, whether or not they would be offered for the slide.
    for (const Design& design : designs().all()) {
        if (design.kind != Feature::crop)
            continue;
        SCOPED_TRACE(design.file.toStdString());
        const Work work = workOn(file, &design);
        if (work.outcome == Work::Refused)
            continue; // it would hide too much
        ++count;
        const SlideFile result = SlideFile::open(work.file).value();
        EXPECT_TRUE(descendants(result.shapeTree(), "p:pic").empty());
        // Animations name their targets by shape id, so a shape with the id of the photo has to
        // remain although the picture itself has gone.
        EXPECT_TRUE(findShape(result.shapeTree(), photo.id)) << "its effects go on";
        int windows = 0;
        // As a:blipFill the image is the fill of an ordinary shape, unlike the p:blipFill of a
        // picture. Its parent is the shape's properties, and the parent of those is the window.
        for (const pugi::xml_node fill : descendants(result.shapeTree(), "a:blipFill")) {
            const pugi::xml_node window = fill.parent().parent();
            const pugi::xml_node cut = fill.child("a:srcRect");
            const auto share = [&](const char* side) { return cut.attribute(side).as_double() / 100000; };
            const QRectF box = boxOf(window);
            // Each window is reckoned back to the whole photo. One that is 100 wide with l at 0.25
            // and r at 0.5 shows a quarter, so the photo is 400 wide and begins 100 to the left of
            // it. All windows have to lead to the photo's former box, or the image would be broken
            // between them.
            const double width = box.width() / (1 - share("l") - share("r"));
            const double height = box.height() / (1 - share("t") - share("b"));
            EXPECT_NEAR(box.left() - share("l") * width, photo.box.left(), 0.2);
            EXPECT_NEAR(box.top() - share("t") * height, photo.box.top(), 0.2);
            EXPECT_NEAR(width, photo.box.width(), 0.2);
            EXPECT_NEAR(height, photo.box.height(), 0.2);
            // The tags of the photo have to be found on every window, not just on the shape that
            // keeps its id.
            EXPECT_EQ(result.tags(applicationPart(window))["REFSHAPE"], "77");
            ++windows;
        }
        // Without any window the loop above would have checked nothing and the test would pass.
        EXPECT_GT(windows, 0);
    }
    // Refusals are skipped above, so this keeps the test from passing when nearly all designs
    // refuse.
    EXPECT_GE(count, 4);
}
