/*
 * Checks how the texts and shapes of a slide are read as points, headings, titles, captions,
 * drawings and parts of the page. A test builds its slide in memory or takes one of the samples,
 * gives it to recognise, and compares the reading, often as the one line that outlineOf makes of
 * its points. The headline that slideOf supplies is shape 0, so the shapes a test passes count
 * from 1, and the indices expected in objects, head, fixed and spent rest on that. Where a test
 * removes the headline, the indices move down by one. The later tests carry the reading of a
 * masked slide over to the real one, or use what other slides of a deck show.
 */
#include "service/reading/recognition.h"

#include "service/package/markup.h"
#include "service/reading/contents_test.h"
#include "service/reading/neighbours.h"
#include "service/reading/parts/ornaments.h"
#include "service/reading/samples_test.h"
#include "service/reading/texts/points.h"
#include "service/reading/units.h"

#include <gtest/gtest.h>

// Several cases differ from another in one small thing, so a change that mends one may break its
// neighbour. "Spring: sow" and "Summer: water" are both split at the colon, but "Costs: high"
// stays whole because the point after it has none. "1. Dig" is counted, "1.5 tons of soil" is not.
// A closing "Thank you" is dropped, while "Thanks to rain: reap" stays a point.
TEST(Reading, findsThePointsOfAText)
{
    // How to read the expected outlines: a bar parts two points, braces hold what belongs to the
    // words before them, and slashes part the entries inside. Square brackets hold words that lead
    // to the points and are none themselves. A hash stands before a point that is counted by a
    // typed number or letter, and a closing > says that the points follow an order, which "1." and
    // "2." give but "A)" and "B)" don't. A slash without braces ties a quotation to whoever said
    // it.
    const std::pair<QStringList, const char*> cases[] = {
        {{"@Beds are dug", "   by hand", "@Seeds are sown"}, "Beds are dug by hand | Seeds are sown"},
        {{"@Get the seeds", "\thttps://beans.example/seeds", "@Sow"},
         "Get the seeds{https://beans.example/seeds} | Sow"},
        {{"@ Find out which of all the beds belong to", "  Gardeners of the club", "@ Ask"},
         "Find out which of all the beds belong to Gardeners of the club | Ask"},
        {{"@Yield per bed", "@= beans + peas", "@Water"}, "Yield per bed = beans + peas | Water"},
        {{"@annual leave", "@public holidays"}, "annual leave | public holidays"},
        {{"We need:", "@Soil", "@Water"}, "[We need:] Soil | Water"},
        {{"@Spring", "@>Dig", "@>Sow", "@Summer", "@>Water"}, "Spring{Dig/Sow} | Summer{Water}"},
        {{"If beds stay dry", ">then beans die", ">then soil blows away"},
         "[If beds stay dry] then beans die | then soil blows away"},
        {{"!Vision", "A garden.", "!Mission", "To dig."}, "Vision{A garden.} | Mission{To dig.}"},
        {{"Spring: sow", "Summer: water"}, "Spring{sow} | Summer{water}"},
        {{"阿阿:阿阿阿", "阿阿:阿阿"}, "阿阿{阿阿阿} | 阿阿{阿阿}"},
        {{"@Costs: high", "@Nobody knows why"}, "Costs: high | Nobody knows why"},
        {{"1. Dig", "2. Sow"}, "#1. Dig | #2. Sow >"},
        {{"1.) Dig", "2.) Sow"}, "#1.) Dig | #2.) Sow >"},
        {{"1.5 tons of soil", "2.5 tons of sand"}, "1.5 tons of soil | 2.5 tons of sand"},
        {{"4. What grows?", "A) Soil", "B) Beans"}, "[4. What grows?] #A) Soil | #B) Beans"},
        {{"@F. Smith, Beans", "@G. Lee, Peas", "@B. Day, Leeks"}, "F. Smith, Beans | G. Lee, Peas | B. Day, Leeks"},
        {{"@24. and 25. May: dig", "@By 6. June: sow", "@13. June: water", "@1. July: reap"},
         "24. and 25. May{dig} | By 6. June{sow} | 13. June{water} | 1. July{reap}"},
        {{"@Sun", "It shines on all of the beds from the morning on.", "@Rain",
          "It falls too seldom, so that we have to carry cans."},
         "Sun{It shines on all of the beds from the morning on.} | "
         "Rain{It falls too seldom, so that we have to carry cans.}"},
        {{"- Dig", "- Sow"}, "Dig | Sow"},
        {{"@Dig", "@Sow", "@Thank you"}, "Dig | Sow"},
        {{"@Graben", "@Säen", "@Vielen Dank!"}, "Graben | Säen"},
        {{"@Dig", "@Sow", "@Thanks to rain: reap"}, "Dig | Sow | Thanks to rain: reap"},
        {{"@Spring", "@- Dig", "@- Sow", "@Summer", "@- Water"}, "Spring{Dig/Sow} | Summer{Water}"},
        {{"Spring:", "1. Dig", "2. Sow", "Summer:", "1. Water"}, "Spring:{1. Dig/2. Sow} | Summer:{1. Water}"},
        {{"@!Spring", "@Dig", "@Sow", "@!Summer", "@Water"}, "Spring{Dig/Sow} | Summer{Water}"},
        {{"* ******", "* *** ****"}, "* ****** | * *** ****"},                 // masked: words of one letter
        {{"* Zz z*zzz", "* Zzz zz", "* Zzzz"}, "Zz z*zzz | Zzz zz | Zzzz"},    // masked: signs
        {{"* 120.000 Zzzz", "* 58.320 Zzz"}, "* 120.000 Zzzz | * 58.320 Zzz"}, // and euros
        {{"All children* eat at noon.", "* Those of the first group"},
         "All children* eat at noon. | * Those of the first group"},
        {{"*** ****** ************ ** **** ******* ***********,", "* ***** * ************ ********."},
         "*** ****** ************ ** **** ******* ***********, * ***** * ************ ********."},
        {{"After a summer with the new hoses and cans we can say that they may be used by the",
          "Growers of both beds. They like them.",
          "Next year they shall be made lighter and get other handles, for the growers and their",
          "children who carry them."},
         "After a summer with the new hoses and cans we can say that they may be used by the "
         "Growers of both beds. They like them. | "
         "Next year they shall be made lighter and get other handles, for the growers and their "
         "children who carry them."},
        {{"boxes with tall sides for everything that climbs, such as the beans, the peas and the vines",
          "flat boxes near the door for what is picked each day, such as lettuce, herbs and radishes",
          "pots on wheels for what can't bear the cold and spends the months of winter in the house"},
         "boxes with tall sides for everything that climbs, such as the beans, the peas and the vines | "
         "flat boxes near the door for what is picked each day, such as lettuce, herbs and radishes | "
         "pots on wheels for what can't bear the cold and spends the months of winter in the house"},
        {{"@1.) Who digs in spring?", "^2.) Who brings the seeds?", "^3.) Who reaps?"},
         "#1.) Who digs in spring? | #2.) Who brings the seeds? | #3.) Who reaps? >"},
        {{"@Why we dig:", "^The soil has to be loose before anything is sown."},
         "Why we dig:{The soil has to be loose before anything is sown.}"},
        {{"@松土", "\t播种之前，菜地里的泥土必须先用铁锹松开，再把石头捡走。", "@浇水",
          "^夏天每天早上都要浇水，不然豆子很快就会干死在菜地里。", "@收获"},
         "松土{播种之前，菜地里的泥土必须先用铁锹松开，再把石头捡走。} | "
         "浇水{夏天每天早上都要浇水，不然豆子很快就会干死在菜地里。} | 收获"},
        {{"Beds are dug in spring, by hand and with care", "Water", "and soil"},
         "Beds are dug in spring, by hand and with care | Water | and soil"},
        {{"Spring: all beds are dug by hand and with care, the stones go to the wall, the roots to the heap behind the "
          "shed, and whatever is left of last year's beans, peas and vines is carried to the gate of the farm",
          "open on each day of the week"},
         "Spring: all beds are dug by hand and with care, the stones go to the wall, the roots to the heap behind the "
         "shed, and whatever is left of last year's beans, peas and vines is carried to the gate of the farm | "
         "open on each day of the week"},
        {{"Made by us", "To be found at", "^https://beans.example", "Free for all"},
         "Made by us | To be found at https://beans.example | Free for all"},
        {{"2024 — Dug", "2025 — Sown"}, "2024{Dug} | 2025{Sown} >"},
        {{"@The hose leaks", "@^* wet paths", "@^* dry beds", "@Mend it"}, // masked arrows
         "The hose leaks * wet paths * dry beds | Mend it"},
        {{"Whoever takes the last of the seeds writes down which ones they were.",
          "Note:", "The list hangs in the shed, beside the door to the beds."},
         "Whoever takes the last of the seeds writes down which ones they were. | "
         "Note:{The list hangs in the shed, beside the door to the beds.}"},
        {{"The growers of both beds have agreed to share all of the tools that help them to save",
          "\ttime and water, and to bring them back."},
         "The growers of both beds have agreed to share all of the tools that help them to save "
         "time and water, and to bring them back."},
        {{"“We dig by hand.”", "Ann, gardener"}, "“We dig by hand.”/Ann, gardener"},
        {{"@*Zz z*zz zz zzzz.*", "@Zzz, zzzzzzzz"}, "*Zz z*zz zz zzzz.*/Zzz, zzzzzzzz"}, // masked
        {{"“We dig by hand.”", "Ann, gardener", "“We sow.”", "Ben", "Both have been here for years."},
         "“We dig by hand.”/Ann, gardener | “We sow.”/Ben | Both have been here for years."},
        {{"“We dig by hand.”", "“We sow.”"}, "“We dig by hand.” | “We sow.”"},
    };
    for (const auto& [lines, expected] : cases) {
        // The text is the only shape besides the headline, so its own lines alone decide the
        // outline, and no neighbour can serve as a heading or a caption.
        const SlideContent content = slideOf({textAt({60, 130, 840, 340}, lines)});
        EXPECT_EQ(outlineOf(content, recognise(content)), expected);
    }
}

// The words that lead to the points may come from two shapes: the small text above the list, and
// the first line of the list itself, whose other two lines lie deeper. Both end up in the same
// brackets, the upper one first.
TEST(Reading, whatStandsAboveAllPointsLeadsToThem)
{
    const SlideShape points = textAt({60, 150, 840, 300}, {"If beds stay dry:", ">beans die", ">soil blows away"});
    SlideContent content = slideOf({textAt({700, 104, 200, 30}, {"Our worries"}, 18), points});
    EXPECT_EQ(outlineOf(content, recognise(content)), "[Our worries\nIf beds stay dry:] beans die | soil blows away");
    content.shapes[1].placeholder = "body"; // the layout has a place for it at the other end of the head
    EXPECT_EQ(outlineOf(content, recognise(content)), "[If beds stay dry:] beans die | soil blows away");
    // A bare number in the same place is no lead. The list then comes out as a single item instead
    // of the two points of before.
    content = slideOf({textAt({700, 104, 200, 30}, {"03"}, 18), points});
    EXPECT_EQ(recognise(content).items.size(), 1);
}

// The same words are read twice, with and without a gap between the two lines. Without it they
// make the title of a section, with it the second line counts as text of the slide.
TEST(Reading, aSmallSentenceBelowABlankLineIsNoPartOfATitle)
{
    for (const int blanks : {0, 1}) {
        SlideContent content = slideOf({});
        // Replaces the headline as well, so the title box is the only shape there is and nothing
        // else can decide the type.
        content.shapes = {textAt({60, 200, 840, 90},
                                 {"The garden", "Founding a club for all who dig, with a plan of the beds, tools and a "
                                                "shed of its own"},
                                 14)};
        content.shapes[0].placeholder = "title";
        // Only the start of the second line moves, by the one character that an empty line would
        // take up. Words, size and box stay as they are, so the verdict hangs on this gap alone.
        content.shapes[0].lines[1].start += blanks;
        EXPECT_EQ(recognise(content).type, blanks > 0 ? "text" : "sectionTitle");
    }
}

TEST(Reading, theNumberBeforeATitleIsAPartOfIt)
{
    SlideContent content = slideOf({textAt({60, 30, 50, 70}, {"03"}, 32), textAt({60, 130, 840, 340}, {"Dig", "Sow"})});
    // The number's box ends at 60 + 50 = 110, so a headline that starts at 130 stands right behind
    // it. setLeft keeps the right edge and makes the box narrower.
    content.shapes[0].box.setLeft(130);
    const Reading reading = recognise(content);
    EXPECT_EQ(outlineOf(content, reading), "Dig | Sow");
    // The number is shape 1 and the headline shape 0, yet the number has to come first: the title
    // is put together by place, not by index.
    EXPECT_TRUE(textOf(content, reading.title).startsWith("03"));
}

// "Growers:" is bold and "Traders: all that sells" isn't, but both are bullets with the same
// margin. The boldness of one must not put the other below it.
TEST(Reading, bulletsThatStandAlikeAreEqualsBoldOrNot)
{
    SlideContent content = slideOf({textAt(
        {60, 130, 840, 340}, {"!We lack:", "@!Growers:", "@Seeds", "@Soil", "@Traders: all that sells", "@Beans"})});
    // Seeds, Soil and Beans are moved in, which leaves Growers and Traders as the only bullets at
    // the outer margin. Each then takes what follows it up to the next outer one.
    for (const int line : {2, 3, 5})
        content.shapes[1].lines[line].margin = 100;
    const Reading reading = recognise(content);
    EXPECT_EQ(outlineOf(content, reading), "[We lack:] Growers:{Seeds/Soil} | Traders: all that sells{Beans}");
}

TEST(Reading, aPointWithOthersBelowItIsSplitAtItsColonLikeItsNeighbours)
{
    SlideContent content =
        slideOf({textAt({60, 130, 840, 340}, {"@Monday: dig", "@Tuesday: sow", "@Bring seeds", "@Friday: water"})});
    // "Bring seeds" becomes a line below Tuesday. Tuesday is still split at its colon, as Monday
    // and Friday are, and the rest of its line comes before the line below it: first sow, then
    // Bring seeds.
    content.shapes[1].lines[2].margin = 100;
    EXPECT_EQ(outlineOf(content, recognise(content)), "Monday{dig} | Tuesday{sow/Bring seeds} | Friday{water}");
}

// Two readings of the same four lines. The third has no bullet and either goes on with the point
// above it or heads the one below it, depending on where it starts.
TEST(Reading, aPlainLineBelowTheWordsOfABulletBelongsToIt)
{
    SlideShape text = textAt({60, 140, 800, 300}, {"@Beans", "@Peas", "(sow them early)", "@Leeks"});
    // All margins are alike, so only the measured boxes of the lines are left to tell the two
    // readings apart.
    for (int i = 0; i < text.lines.size(); ++i) {
        text.lines[i].margin = 27;
        text.lines[i].box = {90, 140 + 30.0 * i, 200, 24};
    }
    const SlideContent hanging = slideOf({text});
    EXPECT_EQ(outlineOf(hanging, recognise(hanging)), "Beans | Peas{(sow them early)} | Leeks");
    // From 90 to 63 is just the margin of 27. The line no longer starts beneath the words of the
    // bullets, so it stops belonging to Peas and takes Leeks as its own.
    text.lines[2].box.moveLeft(63);
    const SlideContent heading = slideOf({text});
    EXPECT_EQ(outlineOf(heading, recognise(heading)), "Beans | Peas | (sow them early){Leeks}");
}

// Levels can't be read from the margins alone when numbers are typed between bullets. The count
// has to hold the numbered lines together, and the bullet after them has to find its way back to
// its own level.
TEST(Reading, bulletsGoOnBehindTypedNumbersBelowOne)
{
    SlideContent content = slideOf({textAt({60, 130, 840, 340}, {"@!Our plans", "@Dig the beds", "1. In spring",
                                                                 "2. By hand", "@Sow", "@!Our tools", "@Spades"})});
    // "1. In spring" has the margin of the bullet above it, 72, and is still one level deeper. "2.
    // By hand" has 36, the margin of the bold headings, and stays at level 2 because it goes on
    // counting. "Sow", at 72 again, returns to level 1.
    const double margins[] = {36, 72, 72, 36, 72, 36, 72};
    for (int line = 0; line < 7; ++line)
        content.shapes[1].lines[line].margin = margins[line];
    QVector<int> levels;
    for (const Passage& passage : passagesOf(content, 1))
        levels += passage.level;
    EXPECT_EQ(levels, QVector({0, 1, 2, 2, 1, 0, 1}));
}

TEST(Reading, joinsPicturesWithWhatIsSaidOfThem)
{
    using Kind = SlideShape::Kind;
    // The pictures end at 130 + 240 = 370 and the texts start at 376, each as wide as the picture
    // above it. All pictures come before all texts, so the pairs can't be found by order: 1 goes
    // with 3, and 2 with 4.
    const SlideContent content = slideOf({
        shapeAt(Kind::Picture, {60, 130, 360, 240}),
        shapeAt(Kind::Picture, {500, 130, 360, 240}),
        textAt({60, 376, 360, 24}, {"The site in May"}, 14),
        textAt({500, 376, 360, 24}, {"The site in June"}, 14),
    });
    // What was read as points moves into the objects, hence no items are left. An empty result
    // means that there was nothing to join, so it has to be checked before it is used.
    const std::optional<Reading> figures = withTextsInFigures(content, recognise(content));
    ASSERT_TRUE(figures);
    EXPECT_TRUE(figures->items.isEmpty());
    ASSERT_EQ(figures->objects.size(), 2);
    EXPECT_EQ(figures->objects[0].shapes, QVector({1, 3}));
    EXPECT_EQ(figures->objects[1].shapes, QVector({2, 4}));

    // Here the text stands beside the picture and is a list. It must remain points, so no new
    // reading comes back.
    const SlideContent list =
        slideOf({shapeAt(Kind::Picture, {500, 130, 360, 240}), textAt({60, 130, 400, 240}, {"@Dig", "@Sow"})});
    EXPECT_FALSE(withTextsInFigures(list, recognise(list))) << "nothing is said of it";
}

// Searching from top to bottom across the slide would go wrong here: the right heading starts at
// 152, the left one at 158, the right text at 180 and the left one at 190. Only staying within a
// column gives each heading its own text.
TEST(Reading, looksForTheTextOfAHeadingInItsOwnColumnFirst)
{
    const QString machines = "They find the weeds between the beds before anybody else does.";
    const QString markets = "On Saturdays we sell what is left, and that is more each year.";
    SlideContent content =
        slideOf({textAt({60, 158, 350, 63}, {"!Machines:"}), textAt({55, 190, 350, 280}, {machines}),
                 textAt({440, 152, 350, 63}, {"!Markets:"}), textAt({433, 180, 350, 290}, {markets})});
    // The words of the left heading now run from 191 to 221, while the frame of its text starts at
    // 190 already. The heading is therefore not wholly above its text, and a strict test of above
    // and below would part them.
    for (const int heading : {1, 3}) { // at the foot of its frame
        SlideShape& shape = content.shapes[heading];
        shape.lines.first().box = {shape.box.left(), shape.box.bottom() - 30, 150, 30};
    }
    EXPECT_EQ(outlineOf(content, recognise(content)),
              ("Machines:{" + machines + "} | Markets:{" + markets + '}').toStdString());
}

TEST(Reading, headingsOfColumnsBesideATitleAreNoPartOfIt)
{
    const QString early = "We dig, and whoever has seeds left over brings them along to the beds.";
    const QString late = "We reap, and whoever has baskets left over brings them along to the beds.";
    SlideContent content =
        slideOf({textAt({317, 54, 281, 26}, {"!In spring"}, 22), textAt({317, 108, 281, 90}, {early}),
                 textAt({634, 54, 281, 26}, {"!In autumn"}, 22), textAt({634, 108, 281, 90}, {late})});
    // The title becomes a narrow box at the left, from 50 to 158. Both bold headings start at 54,
    // level with it, and would be taken into the title if height alone counted.
    content.shapes[0].box = {32, 50, 160, 108};
    EXPECT_EQ(outlineOf(content, recognise(content)),
              ("In spring{" + early + "} | In autumn{" + late + '}').toStdString());
}

// Read by rows, the three bold names would come first, then "Orchard" three times. The frame
// behind each column has to keep its four lines together, with the bold one as the heading of the
// rest.
TEST(Reading, keepsTogetherWhatSharesAFrame)
{
    QVector<SlideShape> shapes;
    const QStringList names{"Apples", "Quinces", "Sloes"};
    // Each round adds a frame and three texts that lie 10 inside it. The frames start at 60, 350
    // and 640 and are 270 wide, so a gap of 20 parts them.
    for (int i = 0; i < names.size(); ++i) {
        const double left = 60 + 290 * i;
        shapes += shapeAt(SlideShape::Kind::Text, {left, 130, 270, 300});
        shapes += textAt({left + 10, 150, 250, 40}, {'!' + names[i]}, 26);
        shapes += textAt({left + 10, 250, 250, 40}, {"Orchard"}, 18);
        shapes += textAt({left + 10, 310, 250, 60}, {"In October", "With Ann"}, 17);
    }
    const SlideContent content = slideOf(shapes);
    EXPECT_EQ(outlineOf(content, recognise(content)),
              "Apples{Orchard/In October/With Ann} | Quinces{Orchard/In October/With Ann} | "
              "Sloes{Orchard/In October/With Ann}");
}

// A bold first point becomes the heading of its column only if the other column begins in the same
// way.
TEST(Reading, aBoldPointAboveEachOfTwoColumnsIsItsHeading)
{
    const auto outline = [](const QStringList& second) {
        const SlideContent content = slideOf(
            {textAt({60, 130, 400, 300}, {"@!Keep", "@Beans", "@>Runners"}), textAt({500, 130, 400, 300}, second)});
        return outlineOf(content, recognise(content));
    };
    EXPECT_EQ(outline({"@!Change", "@Peas", "@Leeks"}), "Keep{Beans/Runners} | Change{Peas/Leeks}");
    // With a plain "Change", the bold "Keep" is no heading either: both stay points beside the
    // others. Only Runners keeps its place below Beans, since its level says so.
    EXPECT_EQ(outline({"@Change", "@Peas", "@Leeks"}), "Keep | Beans{Runners} | Change | Peas | Leeks");
}

TEST(Reading, followsTheNumbersOfBoxesInColumns)
{
    // The boxes are passed row by row, as 1, 3, 2, 4. Their typed numbers run down the columns,
    // and the outline has to follow these.
    const SlideContent content =
        slideOf({textAt({60, 130, 400, 60}, {"1. Dig"}), textAt({500, 130, 400, 60}, {"3. Water"}),
                 textAt({60, 300, 400, 60}, {"2. Sow"}), textAt({500, 300, 400, 60}, {"4. Reap"})});
    EXPECT_EQ(outlineOf(content, recognise(content)), "#1. Dig | #2. Sow | #3. Water | #4. Reap >");
}

// "1. Dig" and "3. Water" stand at the top of two columns, where headings might be. As the second
// text goes on with the count of the first, all four lines are points of one list.
TEST(Reading, aCountedLineIsNoHeadingOfThoseThatGoOnCounting)
{
    const SlideContent content = slideOf(
        {textAt({60, 130, 400, 300}, {"1. Dig", "2. Sow"}), textAt({500, 130, 400, 300}, {"3. Water", "4. Reap"})});
    EXPECT_EQ(outlineOf(content, recognise(content)), "#1. Dig | #2. Sow | #3. Water | #4. Reap >");
}

TEST(Reading, tellsTheNumbersBesideAnAgendasEntriesAsTheirs)
{
    SlideContent content = slideOf({});
    content.shapes[0].lines[0].text = "Agenda";
    const QStringList entries{"Welcome", "Numbers", "Plans", "Budget"};
    // Each number ends at 90 and its entry starts at 100 at the same height. Rows are 62 apart, so
    // a number is much nearer to its own entry than to the next.
    for (int i = 0; i < entries.size(); ++i) {
        content.shapes += textAt({50, 130 + 62.0 * i, 40, 40}, {QString::number(i + 1)}, 24);
        content.shapes += textAt({100, 130 + 62.0 * i, 300, 40}, {entries[i]}, 24);
    }
    // Gives each shape an id of its own that follows its index: 2 for the headline, 3 and 4 for
    // the first number and its entry.
    for (int i = 0; i < content.shapes.size(); ++i)
        content.shapes[i].id = i + 2;

    QStringList units;
    // Type and index are written without a gap, so "l_h_f" with "1_2_1" gives l_h_f1_2_1. The
    // middle figure counts the entries, and the two shapes of one row must share it: the second
    // row gives l_h_f1_2_1 and l_h_i1_2_1. With the headline that makes nine labels.
    for (const QJsonValue unit : wholeUnitsJson(content, recognise(content), 1)["shapes"].toArray())
        units += unit["label"]["OVO_VQ_UNIT_TYPE"].toString() + unit["label"]["OVO_VQ_UNIT_INDEX"].toString();
    EXPECT_EQ(units.join(' ').toStdString(), "a1 l_h_f1_1_1 l_h_i1_1_1 l_h_f1_2_1 l_h_i1_2_1 l_h_f1_3_1 l_h_i1_3_1 "
                                             "l_h_f1_4_1 l_h_i1_4_1");
}

// One slide with a shape for each role beside the points: a panel behind the list, a picture with
// its caption, a small picture in the corner and a source at the foot. Each must land in its own
// part of the reading, and none among the points.
TEST(Reading, knowsWhatStandsAroundThePoints)
{
    using Kind = SlideShape::Kind;
    const SlideContent content = slideOf({
        shapeAt(Kind::Text, {50, 120, 400, 300}), // the list's panel
        textAt({60, 130, 380, 280}, {"@Dig", "@Sow", "@Water", "@Reap"}),
        shapeAt(Kind::Picture, {520, 130, 360, 240}),
        textAt({520, 376, 360, 24}, {"The site in May"}, 14),
        shapeAt(Kind::Picture, {890, 10, 56, 56}),
        textAt({60, 490, 600, 20}, {"Source: our own count"}, 10),
    });
    const Reading reading = recognise(content);
    EXPECT_EQ(outlineOf(content, reading), "Dig | Sow | Water | Reap");
    // The panel runs around the list by 10 on all sides. It is noted as spent, so it turns up
    // neither as an object nor among what is fixed.
    EXPECT_EQ(reading.spent, QVector{1});
    ASSERT_EQ(reading.objects.size(), 1);
    EXPECT_EQ(textOf(content, reading.objects[0].caption), "The site in May");
    EXPECT_EQ(reading.fixed, QVector{5});
    EXPECT_EQ(textOf(content, reading.note), "Source: our own count");
}

TEST(Reading, aSmallLineSomeWayBelowAPictureIsItsCaption)
{
    // The same line is tried in a small and in the larger size. The picture ends at 370 and the
    // line starts at 410, a gap of 40, at which only the small one is still a caption.
    for (const double size : {12, 20}) {
        const SlideContent content = slideOf({
            textAt({500, 130, 400, 240}, {"@Dig", "@Sow", "@Water"}),
            shapeAt(SlideShape::Kind::Picture, {60, 130, 400, 240}),
            textAt({60, 410, 400, 24}, {"Photo: the club"}, size),
        });
        const Reading reading = recognise(content);
        ASSERT_EQ(reading.objects.size(), 1);
        EXPECT_EQ(textOf(content, reading.objects[0].caption), size < 20 ? "Photo: the club" : "");
    }
}

// The texts have to follow the pictures from left to right, though shapes and heights both suggest
// another order. The sentences start at 390, 480 and 440 from left to right, so sorting by height
// would put the third before the second.
TEST(Reading, textsBelowPicturesComeInTheOrderOfThese)
{
    using Kind = SlideShape::Kind;
    const SlideContent content = slideOf({
        textAt({660, 440, 260, 60}, {"The sun came round, and the beans came up."}),
        textAt({360, 480, 260, 60}, {"We had got used to it and went on digging."}),
        textAt({60, 390, 260, 60}, {"You see the slope, but hardly any of the beds."}),
        textAt({360, 440, 260, 30}, {"8:45"}),
        textAt({660, 400, 260, 30}, {"9:20"}),
        textAt({60, 350, 260, 30}, {"8:10"}),
        shapeAt(Kind::Picture, {360, 130, 260, 290}),
        shapeAt(Kind::Picture, {660, 130, 260, 250}),
        shapeAt(Kind::Picture, {60, 130, 260, 200}),
    });
    // The times above the sentences are no points, and so they are missing from the outline.
    EXPECT_EQ(outlineOf(content, recognise(content)),
              "You see the slope, but hardly any of the beds. | We had got used to it and went on digging. | "
              "The sun came round, and the beans came up.");
}

TEST(Reading, takesAPanelOfSeveralPartsAsTheTitles)
{
    using Kind = SlideShape::Kind;
    SlideContent content =
        slideOf({shapeAt(Kind::Group, {40, 28, 880, 74}), shapeAt(Kind::Text, {40, 28, 8, 74}),
                 shapeAt(Kind::Text, {48, 28, 872, 74}), textAt({60, 130, 840, 280}, {"@Dig", "@Sow"})});
    // The two parts name the index of their group, which is 1 since the headline takes 0. Shapes
    // put in before the group would shift that number.
    content.shapes[2].group = content.shapes[3].group = 1;
    const Reading reading = recognise(content);
    // The group stands for its parts: the head names 1 alone, without 2 and 3.
    EXPECT_EQ(reading.head, QVector{1});
    EXPECT_TRUE(reading.objects.isEmpty());
}

// A diagram with an empty text in it is kept as one object, so its box, its number and the place
// for the words stay together. Once the words are there, it is no object any more.
TEST(Reading, leavesADiagramWholeThatWaitsForItsWords)
{
    SlideContent content = slideOf({
        textAt({60, 130, 840, 100}, {"@Dig", "@Sow"}),
        shapeAt(SlideShape::Kind::Text, {60, 260, 400, 200}),
        textAt({60, 260, 40, 40}, {"1"}),
        textAt({100, 260, 360, 40}, {}),
    });
    const char* const units[] = {"l_h_i", "l_h_i", "l_h_a"};
    // Shapes 2, 3 and 4 are the box, the number and the empty text. Their marks are what ties them
    // together.
    for (int part = 0; part < 3; ++part)
        content.shapes[2 + part].unitType = units[part];
    const Reading reading = recognise(content);
    EXPECT_EQ(outlineOf(content, reading), "Dig | Sow");
    // value(0) gives an empty object if there is none, so a failed reading shows up as a
    // difference and not as a crash.
    EXPECT_EQ(reading.objects.value(0).shapes, QVector({2, 3, 4}));

    SlideContent headline = content; // which is no section for that
    headline.shapes[1].lines.clear();
    EXPECT_EQ(recognise(headline).objects.value(0).shapes, QVector({2, 3, 4}));

    // A line is borrowed from the headline so that all its fields are filled, and then only its
    // words are changed. Masked words are enough to count as words.
    content.shapes[4].lines = content.shapes[1].lines.mid(0, 1);
    content.shapes[4].lines[0].text = "****";
    EXPECT_TRUE(recognise(content).objects.isEmpty()) << "now it speaks";
}

// "Garden" is twice as large as the other texts and there is no headline, which would make it a
// likely title. The lines that join the boxes have to outweigh the size and keep all of it as one
// drawing.
TEST(Reading, theLargestOfJoinedBoxesIsNoTitle)
{
    SlideShape middle = textAt({392, 200, 392, 344}, {"Garden"}, 36);
    SlideShape upper = textAt({104, 40, 322, 215}, {"Places to sit"}, 18);
    SlideShape lower = textAt({96, 400, 336, 130}, {"Tools for the beds"}, 18);
    middle.isPainted = upper.isPainted = lower.isPainted = true;
    // Each line reaches from one box into another. The first spans 380 to 450, while the upper box
    // ends at 426 and the middle one starts at 392.
    SlideContent content = slideOf({middle, upper, lower, shapeAt(SlideShape::Kind::Line, {380, 224, 70, 26}),
                                    shapeAt(SlideShape::Kind::Line, {382, 420, 67, 32})});
    // Without the headline the three boxes and two lines are all there is, and the object has to
    // hold all five.
    content.shapes.removeFirst();
    const Reading reading = recognise(content);
    EXPECT_TRUE(reading.title.isEmpty());
    EXPECT_TRUE(reading.items.isEmpty());
    ASSERT_EQ(reading.objects.size(), 1);
    EXPECT_EQ(reading.objects.first().shapes.size(), 5);
}

// A bar lies behind its percentage much as a panel lies behind a text. Were it taken for a panel,
// it would be spent and be missing from the diagram.
TEST(Reading, aDiagramThatStaysAsItIsKeepsItsBars)
{
    SlideContent content = slideOf({});
    const auto add = [&](SlideShape shape, const char* unit) {
        shape.unitType = unit;
        content.shapes += shape;
    };
    // Three rows of four shapes make the twelve expected below. The percentages start at 700, 600
    // and 500, and so lie on bars that run from 320 to 820.
    for (int i = 0; i < 3; ++i) {
        const double top = 220 + 90 * i;
        add(shapeAt(SlideShape::Kind::Picture, {64, top, 44, 44}), "l_h_x");
        add(textAt({116, top, 190, 44}, {"Sales"}), "l_h_a");
        add(shapeAt(SlideShape::Kind::Text, {320, top + 6, 500, 32}), "l_h_i");
        add(textAt({700.0 - 100 * i, top, 80, 44}, {"80%"}), "l_h_f");
    }
    const Reading reading = recognise(content);
    ASSERT_EQ(reading.objects.size(), 1);
    EXPECT_EQ(reading.objects[0].shapes.size(), 12);
    EXPECT_TRUE(reading.spent.isEmpty());
}

TEST(Reading, takesTheSampleTalksAsTheyAreMeant)
{
    // What each sample must be read as: its type, the number of its points and the number of
    // shapes in its first object, which is 0 where a row leaves it out.
    const struct {
        SampleSlide slide;
        const char* type;
        int items;
        int shapesOfObject = 0;
    } cases[] = {
        {Cover, "title", 0, 1},     {Agenda, "contents", 8}, {Section, "sectionTitle", 0}, {ShortPoints, "text", 3},
        {LongPoints, "text", 5},    {Nested, "text", 3},     {Prose, "text", 2},           {Photo, "text", 3, 1},
        {Screenshot, "text", 0, 5}, {Table, "text", 0, 1},   {Chart, "text", 0, 1},        {Flow, "text", 0, 7},
        {Cards, "text", 3},         {End, "endPage", 0},
    };
    // The same table holds for both talks, so neither the language nor the shape of the page may
    // change a reading.
    for (const char* talk : {"en-16x9-branded", "zh-4x3"})
        for (const auto& one : cases) {
            SCOPED_TRACE(std::string(talk) + ' ' + std::to_string(one.slide));
            const SlideFile file = sampleSlide(one.slide, talk);
            SlideContent content = readSlide(file);
            // Tells the slide its place in the talk and how many slides there are. The samples are
            // numbered from 1 and End is the last, so its number serves as the count.
            std::tie(content.index, content.count) = std::pair(one.slide, End);
            const Reading reading = recognise(content);
            EXPECT_EQ(reading.type.toStdString(), one.type);
            EXPECT_EQ(reading.items.size(), one.items);
            EXPECT_EQ(reading.objects.value(0).shapes.size(), one.shapesOfObject);
            // The comparison gives 1 for the flow chart and 0 for the others, so just that one has
            // a note, of one shape.
            EXPECT_EQ(reading.note.size(), one.slide == Flow);
            EXPECT_EQ(reading.isOrdered, one.slide == Cards);
        }
}

// The size and place of the shape stay the same in both halves. Only isFilm turns it from
// something fixed on the page into an object of the slide.
TEST(Reading, aLoudspeakerStandsForItsSoundAndIsNoContent)
{
    SlideShape sound = shapeAt(SlideShape::Kind::Media, {655, 475, 48, 48});
    const SlideShape points = textAt({60, 120, 800, 200}, {"@Move all elements", "@Then make the last one free"});
    const Reading reading = recognise(slideOf({points, sound}));
    EXPECT_TRUE(reading.objects.isEmpty());
    EXPECT_EQ(reading.fixed, QVector<int>{2});
    sound.isFilm = true;
    EXPECT_EQ(recognise(slideOf({points, sound})).objects.size(), 1);
}

TEST(Reading, tellsWhatPeopleHaveDrawnFromWhatTheySay)
{
    using Kind = SlideShape::Kind;
    // Sets by hand on how many slides a like shape stands, and on how many of them it says the
    // same. Without the second number the words differ from slide to slide.
    const auto onOthers = [](SlideShape shape, int slides, int sameText = 0) {
        shape.likes = {slides, sameText};
        return shape;
    };
    // The parts name group 1, so a drawing has to come first after the headline or have its groups
    // set anew. With six parts it takes up the indices 1 to 7, and what is added behind it starts
    // at 8.
    const auto drawingAt = [](const QRectF& box, int parts) { // a group
        QVector<SlideShape> shapes{shapeAt(Kind::Group, box)};
        for (int i = 0; i < parts; ++i) {
            shapes += shapeAt(Kind::Text, {box.topLeft() + QPointF(9 * i, 9 * i), QSizeF(40, 40)});
            shapes.last().group = 1;
        }
        return shapes;
    };
    const SlideShape list = textAt({60, 130, 380, 280}, {"@Dig", "@Sow", "@Water", "@Reap"});
    const SlideShape dot = shapeAt(Kind::Text, {500, 250, 60, 60});
    const QString apart = "Whoever digs in spring will have beans in the summer";
    // Makes three shapes, a group and its two texts, so the index of the group has to be passed: 1
    // for the first passage and 4 for the second. The group isn't painted, so it can't pass for a
    // panel. The upper text is long but larger, 24 to 14, which makes it a heading.
    const auto passageAt = [&](double left, int group) {
        QVector<SlideShape> shapes{shapeAt(Kind::Group, {left, 200, 380, 200}),
                                   textAt({left, 200, 380, 70}, {apart + ", and everybody will eat"}, 24),
                                   textAt({left, 280, 380, 120}, {apart + '.'}, 14)};
        shapes[0].isPainted = false;
        shapes[1].group = shapes[2].group = group;
        return shapes;
    };
    // The bars share their foot at 430 and grow upwards. Their heights are 0.3 of what they say,
    // as in 150 for 500 and 240 for 800, so moving them into a list would lose what they show.
    const auto barAt = [](double left, double height, const QString& count) {
        SlideShape bar = textAt({left, 430 - height, 100, height}, {count});
        bar.isPainted = true;
        return bar;
    };
    // In "text 'Plans' 4 [] [1] []" there are four points, no objects, shape 1 in the head and
    // nothing fixed. A group is listed without its parts: "[1 8 9]" is a drawing of six parts and
    // the two labels behind it.
    const struct {
        const char* name;
        QVector<SlideShape> shapes; // behind the first, which is the headline
        const char* expected;       // type, title, number of items, shapes of objects, head and fixed
    } cases[] = {
        {"an ornament stands on other slides", {onOthers(dot, 2, 2), list}, "text 'Plans' 4 [] [1] []"},
        {"a drawing may touch the edge", drawingAt({560, 200, 400, 340}, 6) + QVector{list},
         "text 'Plans' 4 [1] [] []"},
        {"a stray shape hangs over it", {shapeAt(Kind::Text, {900, 300, 100, 100}), list}, "text 'Plans' 4 [] [1] []"},
        {"a running text says the same",
         {list, onOthers(textAt({60, 505, 300, 20}, {"Garden"}, 12), 3, 3)},
         "text 'Plans' 4 [] [] [2]"},
        {"a strip at the foot belongs to the page, with its number, whatever that is",
         {list, onOthers(shapeAt(Kind::Text, {0, 500, 960, 40}), 3, 3),
          textAt({20, 505, 300, 30}, {"Beans for all"}, 18)},
         "text 'Plans' 4 [] [2] [3]"},
        {"a photo that lies on the text hides it",
         {list, shapeAt(Kind::Picture, {40, 110, 500, 330})},
         "text 'Plans' 4 [2] [] []"},
        {"the labels of a drawing go with it",
         drawingAt({300, 200, 300, 200}, 6) +
             QVector{textAt({60, 220, 150, 40}, {"Soil"}), textAt({700, 300, 150, 40}, {"Air"})},
         "text 'Plans' 0 [1 8 9] [] []"},
        {"a label beside the headline stays in its box",
         drawingAt({300, 200, 300, 200}, 6) +
             QVector{shapeAt(Kind::Text, {700, 85, 150, 50}), textAt({705, 86, 100, 24}, {"Air"})},
         "text 'Plans' 0 [1 8 9] [] []"},
        {"a text apart speaks for itself",
         drawingAt({500, 200, 300, 200}, 6) + QVector{textAt({60, 200, 380, 90}, {apart})}, "text 'Plans' 1 [1] [] []"},
        {"a long heading is in one group with its text", passageAt(60, 1) + passageAt(500, 4),
         "text 'Plans' 2 [] [] []"},
        {"a panel from the edge parts the words",
         {shapeAt(Kind::Text, {0, 120, 480, 420}), textAt({60, 200, 380, 90}, {apart}),
          textAt({520, 200, 380, 90}, {apart, apart})},
         "text 'Plans' 0 [1 2 3] [] []"},
        {"a warning keeps its sign",
         {list, shapeAt(Kind::Text, {60, 430, 600, 80}), shapeAt(Kind::Text, {80, 440, 60, 60}),
          textAt({80, 450, 60, 40}, {"!"}, 32), textAt({180, 440, 400, 60}, {"Never eat them raw."})},
         "text 'Plans' 4 [2 3 4 5] [] []"},
        {"figures stand where they are",
         {textAt({60, 200, 300, 60}, {"200,000+"}, 40), list},
         "text 'Plans' 0 [1 2] [] []"},
        {"bars say by their heights how much each of them is",
         {barAt(100, 150, "500"), textAt({80, 440, 140, 30}, {"Beans"}), barAt(300, 180, "600"),
          textAt({280, 440, 140, 30}, {"Peas"}), barAt(500, 240, "800"), textAt({480, 440, 140, 30}, {"Leeks"})},
         "text 'Plans' 0 [1 2 3 4 5 6] [] []"},
    };
    const auto listed = [](const QVector<int>& shapes) {
        QStringList numbers;
        for (const int shape : shapes)
            numbers += QString::number(shape);
        return '[' + numbers.join(' ') + ']';
    };
    for (const auto& one : cases) {
        const SlideContent content = slideOf(one.shapes);
        const Reading reading = recognise(content);
        // The shapes of all objects are put into one list in the order of the reading. It tells
        // which shapes belong to objects, not how they are shared out among them.
        QVector<int> objects;
        for (const SlideObject& object : reading.objects)
            objects += object.shapes;
        EXPECT_EQ(QString("%1 '%2' %3 %4 %5 %6")
                      .arg(reading.type, textOf(content, reading.title))
                      .arg(reading.items.size())
                      .arg(listed(objects), listed(reading.head), listed(reading.fixed))
                      .toStdString(),
                  one.expected)
            << one.name;
    }

    // The headline is marked by its unit and the text beside it by its placeholder. Neither mark
    // shuts out the other, so the title is made of both.
    SlideContent parted = slideOf({textAt({600, 30, 300, 70}, {"Garden"}, 30), list});
    parted.shapes[0].unitType = "a";
    parted.shapes[1].placeholder = "title";
    EXPECT_EQ(textOf(parted, recognise(parted).title), "Plans Garden");

    // What hangs from the edge around a title is no content of it.
    QVector<SlideShape> lamps = drawingAt({100, -10, 120, 300}, 6), more = drawingAt({180, -10, 90, 200}, 6);
    // The second drawing starts at index 8, behind the headline and the seven shapes of the first,
    // so its parts need that number. The loop starts at 1 because shape 0 is the group itself.
    for (int i = 1; i < more.size(); ++i)
        more[i].group = 8;
    SlideContent end = slideOf(lamps + more);
    // Makes it the last slide, which an end page has to be.
    end.index = end.count;
    end.shapes[0].box.moveTop(300);
    EXPECT_EQ(recognise(end).type, "endPage");
    EXPECT_EQ(recognise(end).head, (QVector<int>{1, 8}));

    // The same place on each slide makes the title, not the size; a number, a name and small lines make a section.
    SlideContent drawn =
        slideOf({onOthers(textAt({60, 110, 400, 40}, {"Harvest"}, 24), 4), textAt({300, 250, 90, 90}, {"77%"}, 60)});
    drawn.shapes.removeFirst();
    EXPECT_EQ(textOf(drawn, recognise(drawn).title), "Harvest");
    QVector<SlideShape> quiz{textAt({60, 100, 500, 60}, {"What do beans need?"})};
    for (const QString& answer : {"A) Soil", "B) Jam", "C) Ink"}) {
        // The question is in the list already, so size() is 1 for the first answer and the tops
        // are 210, 280 and 350. Shapes like the answers stand on four slides, but with other
        // words, and they must still be read as points.
        quiz += onOthers(textAt({60, 140 + 70.0 * quiz.size(), 200, 40}, {answer}), 4);
        quiz.last().isPainted = true;
    }
    SlideContent answers = slideOf(quiz);
    answers.shapes.removeFirst();
    EXPECT_EQ(recognise(answers).items.size(), 3);
    // The name is smaller than the number, 32 to 60, and three bullets in size 14 stand below it.
    // Bullets this small must not turn the slide into one with points.
    SlideContent section =
        slideOf({textAt({300, 200, 90, 90}, {"02"}, 60), textAt({400, 230, 300, 50}, {"Harvest"}, 32),
                 textAt({400, 300, 300, 90}, {"@Beans", "@Peas", "@Leeks"}, 14)});
    section.shapes.removeFirst();
    EXPECT_EQ(recognise(section).type, "sectionTitle");
}

TEST(Reading, knowsRunningTextsOfAWholeDeck)
{
    // The path is a relative one, so the test has to run in the folder that holds bin.
    QFile file("bin/samples/talk-en-16x9.pptx");
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    std::optional<SlideFile> deck = SlideFile::open(file.readAll());
    ASSERT_TRUE(deck);
    constexpr int id = 900;
    // Puts the same words in the same place on each slide of the deck in memory. The file itself
    // was opened for reading only.
    for (int i = 0; i < deck->slides().size(); ++i) {
        deck->select(i);
        appendTextBox(deck->shapeTree(), id, "Badge", {20, 200, 60, 20}, {}, "Spring");
    }
    // The samples count from 1 and the slides of a file from 0. The choice has to come before
    // readSlide, as the loop left the last slide selected.
    deck->select(LongPoints - 1);
    SlideContent content = readSlide(*deck);
    // Has to come before recognise: a slide alone can't show that its badge is repeated on the
    // others.
    Neighbours(*deck).tell(content);
    const Reading reading = recognise(content);
    // Must stop the test here if nothing was found, since last() may not be called on an empty
    // list.
    ASSERT_FALSE(reading.fixed.isEmpty());
    EXPECT_EQ(content.shapes[reading.fixed.last()].id, id);
}

// A reading made from masked words is applied to the slide with the real ones. The lengths of the
// lines show that both are the same slide: "Zzz" fits "Dig", and "Zzzzz" fits "Water".
TEST(Reading, isCarriedOverOnlyToTheSlideThatWasRead)
{
    const SlideContent told = slideOf({textAt({60, 130, 840, 340}, {"@Zzz", "@Zzzzz"})});
    SlideContent file = slideOf({textAt({60, 130, 840, 340}, {"@Dig", "@Water"})});
    // The shapes now come in another order than in the masked slide, so the indices of the reading
    // have to be translated and can't be taken as they are.
    std::swap(file.shapes[0], file.shapes[1]);
    const std::optional<Reading> carried = carryOver(recognise(told), told, file);
    ASSERT_TRUE(carried);
    EXPECT_EQ(outlineOf(file, *carried), "Dig | Water");

    const SlideContent masked = slideOf({textAt({60, 130, 840, 340}, {"@Z: Zzzz zz?", "@Z: Zzz zzzz."})});
    const SlideContent asked = slideOf({textAt({60, 130, 840, 340}, {"@Q: What is?", "@A: Not much."})});
    const std::optional<Reading> answered = carryOver(recognise(masked), masked, asked);
    ASSERT_TRUE(answered);
    // The colon survived the masking, so the place where the point is split is carried over with
    // its blank.
    EXPECT_EQ(textOf(asked, answered->items[0].separator), ": ");

    const SlideContent dashed = slideOf({textAt({60, 130, 840, 340}, {"@Zzzz * Zzz Zzz", "@Zzzzzz * Zz Zzz"})});
    const SlideContent roles = slideOf({textAt({60, 130, 840, 340}, {"@Cook – Ann Lee", "@Grower – Bo Day"})});
    std::optional<Reading> named = carryOver(recognise(dashed), dashed, roles);
    // In the masked slide the dash had become a star. After carrying over, the headings are looked
    // for again in the real words, where the dash parts "Grower" from the name. The check on named
    // comes first because findHeadings needs a reading to work on.
    ASSERT_TRUE(named && findHeadings(roles, *named));
    EXPECT_EQ(textOf(roles, named->items[1].heading), "Grower");

    // Three different boxes to tick were masked with the same star. They say something about their
    // points, so they stay in the text and are not dropped as bullets.
    const SlideContent hidden = slideOf({textAt({60, 130, 840, 340}, {"* Zzz", "* Zzzzz", "* Zzz"})});
    const SlideContent list = slideOf({textAt({60, 130, 840, 340}, {"☑ Dig", "☐ Water", "□ Sow"})});
    const std::optional<Reading> ticked = carryOver(recognise(hidden), hidden, list);
    ASSERT_TRUE(ticked);
    EXPECT_EQ(outlineOf(list, *ticked), "☑ Dig | ☐ Water | □ Sow");

    // The list is shape 0 since the swap. Its second line now has 11 characters instead of 5, so
    // this can't be the slide that was read, and there is no reading to carry over.
    file.shapes[0].lines[1].text = "Water often";
    EXPECT_FALSE(carryOver(recognise(told), told, file));
}

TEST(Reading, aBandAcrossThePagesFootIsNoContent)
{
    // The group spans the whole width of 960 near the foot. Its text, "Spring 4", is shape 4 and
    // goes with the group: only 2 is fixed, and the body is left with the list alone.
    SlideContent content =
        slideOf({textAt({60, 150, 400, 200}, {"@Dig the beds", "@Sow the seeds"}),
                 shapeAt(SlideShape::Kind::Group, {0, 500, 960, 34}),
                 shapeAt(SlideShape::Kind::Text, {0, 504, 960, 28}), textAt({900, 500, 60, 34}, {"Spring 4"}, 14)});
    content.shapes[3].group = content.shapes[4].group = 2;
    const Reading reading = recognise(content);
    EXPECT_EQ(reading.fixed, QVector<int>{2});
    EXPECT_EQ(reading.body, QVector<int>{1});
}

TEST(Reading, aStampBesideTheHeadlineBelongsToIt)
{
    SlideContent content = slideOf({textAt({60, 150, 840, 200}, {"@Dig the beds", "@Sow the seeds"}),
                                    shapeAt(SlideShape::Kind::Picture, {730, 25, 120, 110})});
    // Makes the headline narrower, so that the picture stands beside it and not on it.
    content.shapes[0].box.setWidth(500);
    EXPECT_EQ(recognise(content).fixed, QVector<int>{2});
    content.shapes[2].box = {620, 10, 220, 125}; // a wide logo
    EXPECT_EQ(recognise(content).fixed, QVector<int>{2});
    // From 90 the picture reaches down to 215, well below 150, where the list starts. Before, both
    // boxes ended at 135, above the list. It now counts as content.
    content.shapes[2].box.moveTop(90); // beside the list
    EXPECT_EQ(recognise(content).objects.size(), 1);
}

// Shapes that other slides repeat can be ornaments, but the lines of a flow chart join its texts
// and have to stay with them.
TEST(Reading, linesBetweenTextsAreNoOrnamentsHoweverOftenSlidesRepeatThem)
{
    SlideContent content = readSlide(sampleSlide(Flow));
    QVector<int> shapes, lines;
    for (int i = 0; i < content.shapes.size(); ++i) {
        shapes += i;
        if (content.shapes[i].kind == SlideShape::Kind::Line) {
            lines += i;
            content.shapes[i].likes.slides = 3;
        }
    }
    // Without this check the test would also pass on a slide that has no lines at all.
    ASSERT_FALSE(lines.isEmpty());
    EXPECT_TRUE(ornamentsAmong(content, shapes).drawn.isEmpty());
}

// Clients mask a blank that isn't a plain one, as they do with any sign.
TEST(Reading, takesNoBlankForAPoint)
{
    QJsonArray lines;
    // The star in the middle is all that its line has, and that line must not be read as a point.
    // qstrlen counts bytes, which equals the number of characters only as long as these words are
    // plain ASCII.
    for (const char* words : {"Zzz zz zzzz", "*", "Zzzz zz zz zzz"})
        lines += QJsonObject{{"charCount", int(qstrlen(words))}, {"data", words}};
    const QJsonObject text{{"shapeType", 17}, {"text", lines}};
    const SlideContent content = readDescription({{"slide", QJsonObject{{"shapes", QJsonArray{text}}}}});
    // Three lines go in and two are left, as the one with the lone star is dropped.
    EXPECT_EQ(content.shapes.first().lines.size(), 2);
}
