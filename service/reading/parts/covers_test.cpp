/*
 * Builds slides by hand and checks what recognise makes of them: the type of the slide and, in
 * some tests, the title, subtitle, objects or elements that follow from the reading. slideOf puts
 * a shape of its own before the given ones, so several tests remove or replace
 * content.shapes.first() to have a headline of their own. Index 1 is the first slide, and an index
 * equal to count is the last. Many tests keep the slide nearly the same and change one thing, with
 * another type or text expected.
 */
#include "service/reading/parts/covers.h"

#include "service/package/markup.h"
#include "service/reading/contents_test.h"
#include "service/reading/recognition.h"
#include "service/reading/roles.h"
#include "service/reading/units.h"

#include <gtest/gtest.h>

TEST(Reading, smallPicturesMakeNoContentOfACover)
{
    using Kind = SlideShape::Kind;
    SlideContent content =
        slideOf({textAt({480, 272, 408, 26}, {"A game on paper"}, 16), shapeAt(Kind::Picture, {60, 250, 120, 120}),
                 shapeAt(Kind::Picture, {200, 300, 60, 60}), shapeAt(Kind::Picture, {300, 400, 80, 80})});
    // The first element spells out std::tuple, and the plain braces after it convert to that type.
    // The shapes stay the same in the three rounds, so the change of type comes from layout and
    // index alone.
    for (const auto& [layout, index, type] :
         {std::tuple("title", 1, "title"), {"title", 9, "endPage"}, {"", 5, "text"}}) {
        content.layout = layout;
        content.index = index;
        EXPECT_EQ(recognise(content).type.toStdString(), type);
    }
}

TEST(Reading, tellsCoversFromDrawingsAndParagraphs)
{
    // The same painted box serves for a name on a cover and for a part of a drawing, so its fill
    // and size can't decide between the two.
    const auto boxAt = [](double left, double top, const char* text) {
        SlideShape box = textAt({left, top, 180, 60}, {text});
        box.isPainted = true;
        return box;
    };
    // Wordless, and as large as 960 by 540: names that stand on it must still leave a title slide.
    const SlideShape sheet = shapeAt(SlideShape::Kind::Text, {0, 0, 960, 540});
    // Eight times 22 characters and the leading dash and space make 178: a paragraph, though its
    // placeholder claims a title.
    SlideShape paragraph = textAt({60, 30, 840, 400}, {"- " + QString("We dig, sow and water ").repeated(8)}, 28);
    paragraph.placeholder = "title";
    const SlideShape title = textAt({200, 200, 560, 90}, {"Beans"}, 60);
    SlideShape heading = textAt({490, 170, 360, 60}, {"Hours a day"}, 44);
    heading.placeholder = "title";
    SlideShape printout = shapeAt(SlideShape::Kind::Picture, {60, 180, 530, 180});
    printout.placeholder = "body";
    // Some rows belong in pairs. The same picture, at 50, 90, gives "text" beside a quotation and
    // "sectionTitle" with "02" standing on it; the large "9.3" is an amount, where "02" is a
    // section's number. A change that mends one row can easily break its partner.
    const struct {
        const char* name;
        QVector<SlideShape> shapes;
        int index;
        const char* type;
    } cases[] = {
        {"a picture has the place for a text", {printout, textAt({650, 180, 240, 100}, {"Estimates"}, 36)}, 5, "text"},
        {"names stand on what is drawn",
         {sheet, title, boxAt(300, 320, "Ann Lee"), boxAt(500, 320, "May")},
         1,
         "title"},
        {"a drawing lies behind the title",
         {shapeAt(SlideShape::Kind::Picture, {100, 120, 500, 400}), title,
          textAt({300, 360, 300, 60}, {"Ann Lee", "A school"}, 24)},
         1,
         "title"},
        {"boxes are the parts of a drawing",
         {title, boxAt(60, 320, "Soil"), boxAt(380, 320, "Water"), boxAt(700, 320, "Sun")},
         9,
         "text"},
        {"a photo is what the slide shows",
         {shapeAt(SlideShape::Kind::Picture, {50, 90, 510, 285}),
          textAt({590, 145, 320, 155}, {"I must have flowers,", "always and always"}, 30),
          textAt({590, 308, 320, 34}, {"Claude Monet"}, 18)},
         5,
         "text"},
        {"the section's number stands on a large ornament",
         {shapeAt(SlideShape::Kind::Picture, {50, 90, 510, 285}), textAt({250, 200, 100, 60}, {"02"}, 44),
          textAt({590, 200, 300, 50}, {"The harvest"}, 30)},
         5,
         "sectionTitle"},
        {"an amount is what the slide tells",
         {heading, textAt({490, 235, 350, 150}, {"So long do we sit"}, 22), textAt({110, 140, 370, 260}, {"9.3"}, 190)},
         5,
         "text"},
        {"the mark of a quotation stands above it",
         {textAt({560, 130, 200, 100}, {"“"}, 160), textAt({560, 260, 380, 100}, {"I was stung", "and cried"}, 46),
          textAt({560, 400, 380, 40}, {"Ellie Marsh"}, 26)},
         5,
         "text"},
        {"a paragraph fills the place of the title", {paragraph}, 5, "text"},
        {"typed numbers make points of short lines",
         {title, textAt({200, 320, 560, 120}, {"① Dig", "② Sow", "③ Reap"})},
         9,
         "text"},
        {"typed bullets make points right behind the cover",
         {title, textAt({200, 320, 560, 160}, {"• Dig early", "• Sow late", "• Reap dry", "• Rest"})},
         2,
         "text"},
    };
    for (const auto& one : cases) {
        SlideContent content = slideOf(one.shapes);
        // The rows bring their own headlines, so the shape that slideOf adds would be a second
        // one.
        content.shapes.removeFirst();
        content.index = one.index;
        // EXPECT lets the loop go on after a failure, and the name tells which row it was.
        EXPECT_EQ(recognise(content).type.toStdString(), one.type) << one.name;
    }
}

TEST(Reading, aDrawingOfGroupedBoxesIsNoEnd)
{
    SlideContent content = slideOf({textAt({60, 30, 560, 50}, {"Beans"}, 32)});
    // Must come before the loop: groups are referred to by index, and a removal afterwards would
    // shift the shapes but not the stored numbers.
    content.shapes.removeFirst();
    for (int place = 0; place < 3; ++place) {
        const QRectF box(200 + 120 * place, 200, 100, 40);
        // Taken before the three shapes are added, so it is the index that the group itself gets:
        // 1, 4 and 7. Its two members follow right behind it.
        const int group = content.shapes.size();
        content.shapes += shapeAt(SlideShape::Kind::Group, box);
        content.shapes += shapeAt(SlideShape::Kind::Text, box);
        content.shapes += textAt(box, {"Soil"}, 14);
        content.shapes[group + 1].isPainted = true;
        content.shapes[group + 1].group = content.shapes[group + 2].group = group;
    }
    content.index = content.count;
    EXPECT_EQ(recognise(content).type, "text");
}

TEST(Reading, aMessageInABoxBelowTheLastHeadlineIsContent)
{
    // Both texts get the same box, fill and size below the same headline; a whole sentence is
    // content, a mere address is not.
    for (const auto& [words, type] :
         {std::pair("Boat to the island tomorrow from the fish quay, call me if you are late", "text"),
          {"ann@example.com", "endPage"}}) {
        SlideContent content = slideOf({textAt({60, 200, 560, 60}, {"See you there"}, 24)});
        content.shapes.first() = textAt({60, 30, 560, 50}, {"Thank you!"}, 32);
        content.shapes += textAt({60, 400, 800, 50}, {words}, 20);
        content.shapes.last().isPainted = true;
        content.index = content.count;
        EXPECT_EQ(recognise(content).type.toStdString(), type);
    }
}

TEST(Reading, aDrawingBesideTheFirstTitleIsNoOrnament)
{
    // The wordless shape begins at 600 and the title ends at 540, so the two don't overlap; the
    // shape has to turn up as an object without costing the slide its type.
    SlideContent content =
        slideOf({textAt({60, 320, 400, 40}, {"Ann Lee"}, 24), shapeAt(SlideShape::Kind::Text, {600, 100, 300, 340})});
    content.shapes.first() = textAt({60, 200, 480, 90}, {"Beans"}, 60);
    content.index = 1;
    const Reading reading = recognise(content);
    EXPECT_EQ(reading.type, "title");
    EXPECT_EQ(reading.objects.size(), 1);
}

TEST(Reading, theLargestLineOfACoverIsItsSubtitleAndTheOthersKeepTheirOrder)
{
    SlideContent content = slideOf({textAt({480, 400, 400, 30}, {"Ann Lee"}), textAt({480, 350, 400, 30}, {"A school"}),
                                    textAt({480, 300, 400, 40}, {"How beans find their way"}, 28)});
    // Index 2 is "A school", as the shape of slideOf comes first. The larger line, of 28 points,
    // is expected to win over this placeholder.
    content.shapes[2].placeholder = "subTitle";
    content.layout = "title";
    content.index = 1;
    const Reading reading = recognise(content);
    ASSERT_EQ(reading.type, "title");
    EXPECT_EQ(textOf(content, reading.subtitle), "How beans find their way");
    // The byline holds what is left after title and subtitle. "A school" at 350 stands above "Ann
    // Lee" at 400, the reverse of their order in the list, and the expected ids run backwards too.
    const QJsonObject byline = unitsJson(content, reading, 1)["shapes"].toArray().last().toObject();
    EXPECT_EQ(byline["shape_id"].toArray(), QJsonArray({4, 3}));
}

TEST(Reading, theLinesOfAMessageOnTheLastPageStayTogetherThoughOneNamesADay)
{
    SlideContent content = slideOf({textAt({60, 230, 840, 90},
                                           {"Let us dig for one year", "First beans: Saturday 7 June",
                                            "In November we come back with the beans, and you decide"},
                                           26)});
    content.shapes.first() = textAt({60, 150, 840, 70}, {"Please say yes"}, 40);
    content.index = content.count;
    const Reading reading = recognise(content);
    ASSERT_EQ(reading.type, "endPage");
    const Elements elements = rolesOf(content, reading, {}).elements;
    // Title and message make two; a line split off for its date would make more. ASSERT stops here
    // otherwise, before last() is called on a list that may be empty.
    ASSERT_EQ(elements.size(), 2);
    EXPECT_EQ(elements.last().role, Role::Subtitle);
}

TEST(Reading, aQuarterAboveTheWordsOfACoverIsNotItsTitle)
{
    // In both rounds the upper text has the same size as the lower one and the same place, so only
    // its words can tell a quarter from a title.
    for (const auto& [first, title] : {std::pair("Q3", "Report on our sales"), {"Our sales", "Our sales"}}) {
        SlideContent content = slideOf({textAt({200, 250, 560, 60}, {"Report on our sales"}, 48)});
        content.shapes.first() = textAt({400, 150, 160, 60}, {first}, 48);
        content.index = 1;
        EXPECT_EQ(textOf(content, recognise(content).title).toStdString(), title);
    }
}

TEST(Reading, aLargeLineFarBelowAllOthersIsNoSubtitle)
{
    // The line of 16 points ends at 280. From there the larger line is 160 away in the first round
    // and 5 in the second, and only the near one may become the subtitle.
    for (const auto& [top, subtitle] : {std::pair(440, "Mondays at 7.30 pm"), {285, "Any questions?"}}) {
        // top is deduced as an int, and braces don't allow a variable int to narrow to double,
        // hence the cast.
        SlideContent content = slideOf({textAt({330, 240, 300, 40}, {"Mondays at 7.30 pm"}, 16),
                                        textAt({330, double(top), 300, 40}, {"Any questions?"}, 22)});
        content.shapes.first() = textAt({130, 130, 700, 70}, {"We are 17"}, 40);
        content.index = content.count;
        EXPECT_EQ(textOf(content, recognise(content).subtitle).toStdString(), subtitle);
    }
}

TEST(Reading, aHeadlineWhoseTextIsStillToBeTypedIsNoCover)
{
    SlideContent content = slideOf({shapeAt(SlideShape::Kind::Text, {60, 126, 840, 356})});
    content.shapes.first() = textAt({60, 30, 560, 50}, {"More beans"}, 44);
    // The empty box stays where it is; an unfilled body promises content, an unfilled subtitle
    // doesn't.
    for (const auto& [placeholder, type] : {std::pair("body", "text"), {"subTitle", "endPage"}}) {
        content.shapes.last().placeholder = placeholder;
        content.index = content.count;
        EXPECT_EQ(recognise(content).type.toStdString(), type);
    }
}
