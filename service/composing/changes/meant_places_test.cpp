/*
 * Checks the questions about meant places, mostly with cases on both sides of a limit. Some tests
 * build content and reading by hand with few fields set, and there the index in a part must match
 * the shape's place in content.shapes. Others edit the markup of a sample slide, read it and let
 * recognise build the reading, so a change in recognition can make them fail too.
 */
#include "service/composing/changes/meant_places.h"

#include "service/package/markup.h"
#include "service/package/theme.h"
#include "service/reading/recognition.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

TEST(MeantPlaces, tellACaptionFromANoteAtTheFoot)
{
    SlideContent content;
    content.size = {960, 540};
    content.shapes.resize(2);
    content.shapes[0].kind = SlideShape::Kind::Picture;
    content.shapes[0].box = {520, 120, 360, 360};
    Passage passage;
    passage.parts.resize(1);
    passage.parts[0].shape = 1;
    Reading reading;
    reading.objects = {{{0}, content.shapes[0].box, {}}};
    reading.note = {passage};
    // Either note starts at 482, 2 points below the picture. From 520 its middle is at 700, within
    // the picture's 520 to 880, and from 50 it is at 230, outside.
    for (const double left : {520, 50}) {
        content.shapes[1].box = {left, 482, 360, 20};
        EXPECT_EQ(captionsAmongNotes(content, reading).isEmpty(), left != 520) << left;
    }
}

TEST(MeantPlaces, nameAPictureBesideWordsThatAreAStepSmallerThanThePoints)
{
    constexpr double points = 24;
    SlideContent content;
    content.size = {960, 540};
    content.shapes.resize(3);
    content.shapes[0].kind = SlideShape::Kind::Picture;
    // Its area of 100 * 150 = 15000 is above the smallest that counts, 0.02 * 960 * 540 = 10368.
    content.shapes[0].box = {770, 330, 100, 150};
    content.shapes[1].box = {80, 110, 560, 210};
    content.shapes[2].box = {575, 425, 150, 30};
    for (const int text : {1, 2})
        content.shapes[text].lines.resize(1);
    content.shapes[1].lines[0].size = points;
    content.shapes[2].lines[0].text = "Any questions?";
    // 22 is less than 0.95 * 24 = 22.8, and 24 is not. At size 22 the fourteen letters are
    // reckoned as 0.45 * 22 * 14 = 138.6 wide, so they end near 714, 56 short of the picture and
    // within the limit of 96.
    for (const double size : {points - 2, points}) {
        content.shapes[2].lines[0].size = size;
        EXPECT_EQ(pictureNamedBeside(content, 2), size < points ? 0 : -1) << size;
    }
}

TEST(MeantPlaces, tellARemarkFromThePoints)
{
    // A single arrow beside a plain box is a remark, while two arrows for two texts are steps.
    const struct {
        std::array<const char*, 2> forms;
        bool isRemark;
    } cases[] = {{{"rect", "rect"}, false},
                 {{"rect", "cloudCallout"}, true},
                 {{"rect", "rightArrow"}, true},
                 {{"rightArrow", "rightArrow"}, false}};
    for (const auto& [forms, isRemark] : cases) {
        // Has to outlive the shapes' nodes, which are only handles into it.
        pugi::xml_document shapes;
        SlideContent content;
        Reading reading;
        for (const char* form : forms) {
            SlideShape shape;
            shape.isPainted = true;
            shape.lines.resize(1);
            shape.node = shapes.append_child("p:sp");
            appendMarkup(shape.node, QString("<p:spPr><a:prstGeom prst=\"%1\"/></p:spPr>").arg(form));
            Passage passage;
            // Takes the size before the shape is added, which is then the index of that shape.
            passage.parts = {{content.shapes.size(), 0, 0, 0}};
            content.shapes += shape;
            reading.items += SlideItem{{}, {}, {}, {passage}};
        }
        EXPECT_EQ(hasRemark(content, reading), isRemark) << forms[0] << ' ' << forms[1];
    }
}

TEST(MeantPlaces, tellWhatGoesOnWithAHeadlineFromWhatLeadsToThePoints)
{
    // The points span 360 to 900. In the second case the title reaches across them, and in the
    // third the line stands above them instead of beside.
    const struct {
        QRectF title, line;
        bool isOfHeadline;
    } cases[] = {{{60, 200, 260, 60}, {60, 270, 260, 40}, true},
                 {{60, 60, 840, 60}, {60, 270, 260, 40}, false},
                 {{60, 200, 260, 60}, {360, 100, 540, 40}, false}};
    for (const auto& [title, line, isOfHeadline] : cases) {
        SlideContent content;
        Reading reading;
        for (const QRectF& box : {title, line, QRectF(360, 150, 540, 300)}) {
            SlideShape shape;
            shape.box = box;
            content.shapes += shape;
        }
        // The indices follow the order of the boxes above: title, line, points.
        reading.title = {{{{0, 0, 0, 0}}}};
        reading.lead = {{{{1, 0, 0, 0}}}};
        reading.items = {SlideItem{{}, {}, {}, {{{{2, 0, 0, 0}}}}}};
        EXPECT_EQ(hasLineOfHeadline(content, reading), isOfHeadline) << title.width() << ' ' << line.left();
    }
}

TEST(MeantPlaces, tellWhomToAskFromThePointsAboveIt)
{
    // Without a bullet the contact is a plain text below the list. With one it is a second marked
    // text, and hasTextBelowList wants just one.
    for (const bool isMarked : {false, true}) {
        const SlideFile file = sampleSlide(ShortPoints);
        // The node points into the file's own markup, so this moves the text for the readings that
        // follow.
        setBox(readSlide(file).shapes[1].node, {60, 120, 840, 200});
        const pugi::xml_node text =
            appendTextBox(file.shapeTree(), 100, "Contact", {60, 400, 400, 40}, {18}, "Ann Lee, 01632 960 418");
        appendTextBox(file.shapeTree(), 101, "Note", {60, 480, 400, 20}, {10}, "As of May");
        // The properties must be the first child of a paragraph, hence prepend_child.
        if (isMarked)
            appendMarkup(textBodyOf(text).child("a:p").prepend_child("a:pPr"), "<a:buChar char='-'/>");
        const SlideContent content = readSlide(file);
        EXPECT_EQ(hasRemark(content, recognise(content)), !isMarked);
    }
}

TEST(MeantPlaces, leaveAQuotationAboveItsSource)
{
    const SlideFile file = sampleSlide(ShortPoints);
    // Takes the sample's points away, so that they can't become items next to the quotation.
    file.shapeTree().remove_child(readSlide(file).shapes[1].node);
    appendTextBox(file.shapeTree(), 100, "Words", {120, 180, 720, 80}, {44, "tx1", "ctr"}, "\"Soil is patient.\"");
    appendTextBox(file.shapeTree(), 101, "Source", {120, 280, 720, 40}, {20, "tx1", "ctr"}, "Ann Lee");
    const SlideContent content = readSlide(file);
    EXPECT_TRUE(isOneMessage(file, content, recognise(content)));
}

TEST(MeantPlaces, tellRunningTextFromPoints)
{
    const QString sentence = "We water the beds each morning before the sun is up. ";
    // The sentence has 53 letters with its spaces: once is below the 110 of a paragraph, and four
    // times, some 212, is above. The 15 letters of the other lines are less than 0.3 * 212 = 63.6.
    for (const int longest : {1, 4}) {
        const SlideFile file = sampleSlide(ShortPoints);
        const SlideShape text = readSlide(file).shapes[1];
        for (const SlideLine& line : text.lines) {
            pugi::xml_node paragraph = line.paragraph;
            // Marks have to be off, since isOneMessage takes only lines without one.
            putInOrder(appendMarkup(
                paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "<a:buNone/>"));
            paragraph.child("a:r").child("a:t").text() = "With our thanks";
        }
        text.lines.first().paragraph.child("a:r").child("a:t").text() = sentence.repeated(longest).toUtf8().constData();
        const SlideContent content = readSlide(file);
        EXPECT_EQ(isOneMessage(file, content, recognise(content)), longest > 1);
        // All lines are equally long and end in a comma, so these pass as lines that go on and not
        // by their lengths.
        for (const SlideLine& line : text.lines) // verses
            line.paragraph.child("a:r").child("a:t").text() = "  And he that doth me feed,";
        const SlideContent verses = readSlide(file);
        EXPECT_TRUE(isOneMessage(file, verses, recognise(verses)));
    }
}

TEST(MeantPlaces, tellContactDetailsFromPoints)
{
    // Both first lines hold digits, but only one has a telephone number. One such line is enough
    // for up to three in all.
    for (const bool isContact : {true, false}) {
        const SlideFile file = sampleSlide(ShortPoints);
        const SlideShape text = readSlide(file).shapes[1];
        for (const SlideLine& line : text.lines) {
            pugi::xml_node paragraph = line.paragraph;
            putInOrder(appendMarkup(
                paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "<a:buNone/>"));
            paragraph.child("a:r").child("a:t").text() = "We look forward to you";
        }
        text.lines.first().paragraph.child("a:r").child("a:t").text() =
            isContact ? "Telephone 01632 960 418" : "Come at 9.30";
        const SlideContent content = readSlide(file);
        EXPECT_EQ(isOneMessage(file, content, recognise(content)), isContact);
    }
}

TEST(MeantPlaces, tellPartsByTheirColours)
{
    // The hues are about 123 and 0 degrees in the first case and 0 and 31 in the second, more than
    // 20 apart. The two greens differ by less than one degree, and the grey has no saturation,
    // which settles its case.
    const struct {
        std::array<const char*, 2> inks;
        bool areColoured;
    } cases[] = {{{"#2E7D32", "#C62828"}, true},
                 {{"#C00000", "#B45F06"}, true}, // danger and caution
                 {{"#2E7D32", "#388E3C"}, false},
                 {{"#2E7D32", "#222222"}, false}};
    for (const auto& [inks, areColoured] : cases) {
        SlideContent content;
        Reading reading;
        for (const char* ink : inks) {
            SlideShape shape;
            shape.lines.resize(1);
            shape.lines[0].ink = ink;
            Passage passage;
            passage.parts = {{content.shapes.size(), 0, 0, 0}};
            content.shapes += shape;
            reading.items += SlideItem{{}, {}, {}, {passage}};
        }
        // No fill is set, so the ink decides and an empty theme will do.
        EXPECT_EQ(hasColouredParts(content, reading, {}), areColoured) << inks[1];
    }
}
