/*
 * Checks that captions stay with their pictures when a whole slide is tidied. Each test takes the
 * sample slide with a photo, clears it but for the title, and puts pictures and text boxes with
 * known ids at chosen places. The slide is then tidied, the result is opened as a file of its own,
 * and shapes are found in it by their ids. The checks allow some play, because they are about what
 * stands with what and not about exact places.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Captions, stayBelowTheirPictureAtThePagesFoot)
{
    constexpr int text = 300, caption = 301;
    const SlideFile file = sampleSlide(Photo);
    int photo = 0;
    // The shapes were read before the loop begins, so nodes can be taken out of the tree while it
    // runs. The id of the photo is kept to find it again in the result.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            photo = shape.id;
            setBox(shape.node, {547, 115, 331, 354});
        } else if (shape.placeholder != "title") {
            file.shapeTree().remove_child(shape.node);
        }
    appendTextBox(file.shapeTree(), text, "Words", {50, 122, 446, 360}, {16, "tx1", "l", "t"},
                  "After dinner we walked up the little hill behind the hut with our jackets over our pyjamas. "
                  "Somebody had told us that you can see the sun go down over four valleys from there.");
    // The photo ends at 115 + 354 = 469, so the caption begins 3 below it, at the same left edge.
    appendTextBox(file.shapeTree(), caption, "Caption", {547, 472, 331, 25}, {10, "tx1", "l", "t"}, "No filter");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF picture = boxOf(findShape(result.shapeTree(), photo));
    // The photo has to have moved, or the next check would also hold on a slide where nothing
    // happened to it.
    EXPECT_NE(picture.left(), 547);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), caption)).left(), picture.left(), 8);
}

// A photo alone on its slide, with texts in boxes of their own.
static SlideFile photoAt(const QRectF& place)
{
    // The file is const, yet the tree that it hands out can be changed, so setBox and remove_child
    // alter the slide that is returned.
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, place);
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    return file;
}

TEST(Captions, keepTheLeftEdgeOfPicturesThatGrow)
{
    const SlideFile file = photoAt({65, 139, 317, 211});
    pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    // Without its p:ph the photo is a free picture and no longer fills a placeholder of the
    // layout. This comes before the copy is made, so that the copy has none either.
    photo.child("p:nvPicPr").child("p:nvPr").remove_child("p:ph");
    // A copied node brings its id along. It gets 299 instead, or the two pictures couldn't be told
    // apart in the result.
    const pugi::xml_node other = photo.parent().append_copy(photo);
    set(identityOf(other), "id", 299);
    setBox(other, {490, 136, 215, 215});
    // Column 0 begins at 65 and column 1 at 65 + 425 = 490, the left edges of the two pictures.
    // The texts are wider than the pictures above them, 377 against 317 and 215.
    for (const int column : {0, 1})
        appendTextBox(file.shapeTree(), 300 + column, "Words", {65.0 + 425 * column, 360, 377, 100},
                      {14, "tx1", "l", "t"},
                      "Every third driver whom we have asked at the lights was sent here by the device, though the "
                      "ring road is only a little longer.");
    // Saved and opened again, so that the tidying reads the slide as it is after these edits.
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // The ids come from the slide before, so this also relies on the tidying to keep them.
    for (const auto& [picture, text] : {std::pair(idOf(photo), 300), std::pair(299, 301)})
        EXPECT_NEAR(boxOf(findShape(result.shapeTree(), text)).left(),
                    boxOf(findShape(result.shapeTree(), picture)).left(), 8);
}

TEST(Captions, keepTheirLineWhileWordsBelowThemGrow)
{
    constexpr int caption = 300;
    // Two lines of 16-point letters at 1.2 times their size take 38.4, so a caption lower than
    // that still has one line.
    constexpr double twoLines = 2 * 16 * 1.2; // points
    const SlideFile file = photoAt({66, 133, 403, 181});
    pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    photo.child("p:nvPicPr").child("p:nvPr").remove_child("p:ph");
    const pugi::xml_node other = photo.parent().append_copy(photo);
    set(identityOf(other), "id", 299);
    setBox(other, {489, 133, 403, 181});
    // One caption for both pictures: it begins with the first at 66 and reaches to 858, below the
    // second. The larger words under it want to grow and could take its room.
    appendTextBox(file.shapeTree(), caption, "Caption", {66, 320, 792, 28}, {16, "tx1", "l", "t"},
                  "The next board takes the cells of the old one (with Owen)");
    appendTextBox(file.shapeTree(), 301, "Words", {66, 367, 813, 108}, {20, "tx1", "l", "t"},
                  "Forty-nine kilometres on one charge\nAll cells are within twelve millivolts\n"
                  "Thanks! Come and look at it, it is outside on the rack");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_LT(boxOf(findShape(result.shapeTree(), caption)).height(), twoLines);
}

TEST(Captions, endWithTheirPicture)
{
    constexpr int inOneLine = 300, inThree = 301;
    const SlideFile file = photoAt({60, 130, 400, 240});
    pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    photo.child("p:nvPicPr").child("p:nvPr").remove_child("p:ph");
    const pugi::xml_node other = photo.parent().append_copy(photo);
    set(identityOf(other), "id", 299);
    setBox(other, {500, 150, 300, 220});
    appendTextBox(file.shapeTree(), inOneLine, "Caption", {60, 374, 400, 22}, {14, "tx1", "l", "t"},
                  "The photo is from the mission that gets all that we collect on day 14");
    // This caption reaches to 810, already 10 past the right edge of its picture at 800.
    appendTextBox(file.shapeTree(), inThree, "Caption", {500, 374, 310, 44}, {14, "tx1", "l", "t"},
                  "The four boxes, which I have tried out in my hall. We need twenty of them, so please keep yours!");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    // A slide that is left as it was is fine here too, as long as nothing failed. In that case the
    // checks below read the file that went in.
    ASSERT_NE(work.outcome, Work::Failed) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
    const pugi::xml_node caption = findShape(result.shapeTree(), inOneLine);
    // With wrap set to "none" the words would run on in one line past the picture. An attribute
    // that isn't there reads as an empty string, which passes.
    EXPECT_STRNE(textBodyOf(caption).child("a:bodyPr").attribute("wrap").value(), "none");
    EXPECT_LT(boxOf(findShape(result.shapeTree(), inThree)).right(),
              boxOf(findShape(result.shapeTree(), 299)).right() + 14);
}
