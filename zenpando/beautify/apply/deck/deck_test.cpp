/*
 * Checks, on small decks built in code, how slides take a template's arrangement: section numbers,
 * pairing of units, theme slides, content areas, backgrounds, repeated shapes, text outlines and
 * typed lists. Most tests build a deck, run one operation and compare what is then on the slide.
 * Where an operation needs to know what the user's shapes are, a KRecognitionStoreScope puts a
 * reading in force first and must outlive the call. Tests with several cases build their decks
 * afresh for each one, so no case sees the edits of another.
 */
#include "zenpando/beautify/apply/layout/layouts_test.h"

#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/beautify/apply/deck/shape_pairing.h"
#include "zenpando/beautify/apply/text_outlines.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/designs/template_slides.h"
#include "zenpando/document/recognition/recognized_ranges.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

using namespace BEAUTIFYDOCUMENT;

using WholeDecks = HostFixture;

// The new number takes on the writing of the old one: leading zero, capitals, words or Chinese
// numerals. Digits in a year and the "Ten" in "Tennis" are no section numbers. The row with 21
// keeps its text, though it counts as a number.
TEST(SectionNumbers, onlyWholeNumbersChange)
{
    const struct {
        QString text;
        int number;
        QString expected;
        bool isOnlyNumber;
    } cases[] = {{"Part 05", 3, "Part 03", true}, {"Section 7", 12, "Section 12", true},
                 {"第十二章", 3, "第三章", true}, {"第三章", 21, "第三章", true},
                 {"Sixteen", 3, "Three", true},   {"CHAPTER TWO", 4, "CHAPTER FOUR", true},
                 {"拾壹", 20, "贰拾", true},      {"Plans for 2020", 3, "Plans for 2020", false},
                 {"Tennis", 3, "Tennis", false},  {"Part 1 Market overview", 2, "Part 2 Market overview", false}};
    for (const auto& one : cases) {
        // Renumbering edits the text in place, so each case works on its own copy.
        QString text = one.text;
        // The result says whether the text changed, so it has to be false for the rows that expect
        // their own text.
        EXPECT_EQ(renumberSectionTitle(text, one.number), one.text != one.expected);
        EXPECT_EQ(text, one.expected);
        // Asked of the text as it was. "Part 1 Market overview" shows that a title can be
        // renumbered without being a number alone.
        EXPECT_EQ(isSectionNumberText(one.text), one.isOnlyNumber) << one.text.toStdString();
    }
}

// A section counts when the contents slide lists its title or when it carries a number, in the
// title or beside it. The saying has neither.
TEST(SectionNumbers, countWhatIsNumberedOrListed)
{
    const struct {
        const char *title, *beside;
        bool isCounted;
    } cases[] = {{"Harvest", "What we grew", true},
                 {"Seek first to understand.", "An old saying", false},
                 {"Part 3: Costs", "", true},
                 {"Costs", "03", true}};
    for (const auto& one : cases) {
        // The first slide plays the table of contents and the second is the section that is asked
        // about.
        Deck made = deck().slide().textBox("Site\rHarvest").slide();
        made.textBox(one.title).tagged(TagKey::unitType, "a").textBox(one.beside);
        EXPECT_EQ(isCountedSection(made.on(2)), one.isCounted) << one.title << ' ' << one.beside;
    }
}

// One of the four shapes goes only when the template's number is that of the section. With "04"
// for section 4 the typed 3 is another number, and section 0 has none; both leave all four and
// still give S_OK.
TEST(SectionNumbers, aTypedOneGoesWhereTheTemplateShowsItToo)
{
    // The first entry names the pair type, and the bare braces after it rely on that.
    for (const auto& [ofTemplate, section] : {std::pair("03", 3), {"04", 4}, {"03", 0}}) { // the last is a cover
        Deck made = deck().slide();
        made.textBox(ofTemplate).tagged(TagKey::unitType, "e").textBox("Harvest").textBox("3").textBox("Part 3");
        ASSERT_EQ(removeRepeatedNumber(made.on(1), section), S_OK);
        EXPECT_EQ(made.on(1).shapes().count(), section == 3 ? 3 : 4);
    }
}

// Units are written as type*index, and a pair as user>design, or as one name when both are the
// same.
TEST(Pairing, goesFromTheSameToTheAlike)
{
    // All places get the same rectangle, so only types and indexes can decide the pairs.
    const auto slideOf = [](const QString& units) {
        Deck made = deck().slide();
        for (const QString& unit : units.split(' '))
            addTextPlace(made, unit.section('*', 0, 0), unit.section('*', 1, 1), {0, 0, 50, 50});
        return made;
    };
    const struct {
        const char* user;
        const char* design;
        // In the first row f*1 finds its equal before f*2 takes the f*5 that is left. In the
        // fourth no type is on both sides: b goes to f and j to d, while e and c stay without a
        // partner.
        QStringList pairs;
    } cases[] = {{"f*2 f*1 i*1", "f*1 f*5 i*1", {"f*1", "f*2>f*5"}},
                 {"l_h_f*1_1_1", "l_h_f*1_1_1 l_h_a*1_1_1", {"l_h_f*1_1_1>l_h_a*1_1_1"}},
                 {"l_h_a*1_1_1 l_h_f*1_1_1", "l_h_f*1_1_1", {"l_h_a*1_1_1>l_h_f*1_1_1"}},
                 {"e*1 j*1 b*1", "f*1 d*1 c*1", {"b*1>f*1", "j*1>d*1"}},
                 {"f*1 f*1", "f*1 b*1", {"f*1", "f*2>b*1"}},
                 {"m_h_a*1_2_1", "l_h_a*1_2_1", {"m_h_a*1_2_1>l_h_a*1_2_1"}}};
    for (const auto& one : cases) {
        const Deck user = slideOf(one.user);
        const Deck design = slideOf(one.design);
        std::vector<ReadUnit> units;
        // The reading repeats what the tags say, so both ways of pairing start from the same
        // facts.
        for (Shape* shape : user.on(1).shapes().range())
            units.push_back({shape->tags().value(TagKey::unitType), shape->tags().value(TagKey::unitIndex), shape});
        const UnitPairs expected = pairsOf(user.on(1), one.pairs);
        // Pairing by a reading and pairing by the slide's tags must agree. Mind the arguments: the
        // first call begins with the design's slide, the second with the user's.
        EXPECT_EQ(pairSlideWithRecognition(design.on(1), *readingOf(user.on(1), units), user.on(1).id()), expected)
            << one.user;
        EXPECT_EQ(pairSlideWithSlide(user.on(1), design.on(1), user.on(1).id()), expected) << one.user;
    }
}

// The number comes from the request and its writing from the theme: "PART 01" with section 3 gives
// "PART 03", and the user's own "7." is dropped.
TEST_F(WholeDecks, aSectionTakesTheThemesSlideWithItsOwnNumber)
{
    Deck theme = deck().theme("dark").slide().tagged(TagKey::slideType, "sectionTitle");
    addTextPlace(theme, "e", "1", {40, 100, 200, 80}, "PART 01");
    addTextPlace(theme, "a", "1", {40, 200, 800, 80});
    Deck made = deck();
    // Gives the slide two shapes, a title and a text, which the reading below marks as "a" and
    // "e".
    addTextSlide(made, "Harvest", "7.");
    const KRecognitionStoreScope inForce(
        readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}, {"e", "1", &made.shape(1, 2)}}));
    const auto apply = [&](const char* name) {
        return KBeautifyOperations::instance().applyThemeLayoutToSlide(made.on(1), theme.presentation(), {name, 3});
    };

    // No slide of the theme has this type, so there is nothing to apply.
    EXPECT_EQ(apply("endPage"), E_FAIL);
    expectWholeEdit(made.presentation(), "theme", [&] { return apply("sectionTitle"); });
    // Applied once more after the check of the whole edit; the expectations below look at this
    // second result.
    ASSERT_EQ(apply("sectionTitle"), S_OK);

    // Two and not four: the user's old shapes are gone once their text stands in the theme's
    // places.
    EXPECT_EQ(made.on(1).shapes().count(), 2);
    EXPECT_EQ(textIn(made.on(1), "a 1"), "Harvest");
    EXPECT_EQ(textIn(made.on(1), "e 1"), "PART 03");
    // The tag must hold the renumbered text and not the theme's example.
    EXPECT_EQ(made.on(1).shapes().item("e 1")->tags().value(TagKey::unitPresetText), "PART 03");
}

// The request names only the slide type, without a section number, so the theme's place for a
// number must not be left with its example "PART 01".
TEST_F(WholeDecks, aSectionOfADeckThatCountsNoneHasNoNumber)
{
    Deck theme = deck().theme("dark").slide().tagged(TagKey::slideType, "sectionTitle");
    addTextPlace(theme, "e", "1", {40, 100, 200, 80}, "PART 01");
    addTextPlace(theme, "a", "1", {40, 200, 800, 80});
    Deck made = deck();
    addTextSlide(made, "Harvest", "");
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}}));
    ASSERT_EQ(KBeautifyOperations::instance().applyThemeLayoutToSlide(made.on(1), theme.presentation(),
                                                                      {QStringLiteral("sectionTitle")}),
              S_OK);
    EXPECT_EQ(textIn(made.on(1), "a 1"), "Harvest");
    EXPECT_FALSE(made.on(1).shapes().item("e 1"));
}

// Three shapes tell the cases apart: the ground covers the whole slide and stays, the card lies
// inside the area without text and goes, and the note lies inside too but has text of the user's
// and stays.
TEST_F(WholeDecks, tidyingReplacesOnlyTheContentThatWentIntoTheTemplate)
{
    Deck made = deck();
    addTextSlide(made, "Title", "Sow|Reap");
    made.shape("ground")
        .at(0, 0, 960, 540)
        .shape("card")
        .at(700, 200, 100, 100)
        .shape("note")
        .text("Mine")
        .at(700, 300, 99, 50);
    const KRecognitionStoreScope inForce(
        readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}, {"f", "1", &made.shape(1, 2)}}));
    Deck design = deck().slide();
    addTextPlace(design, "f", "1", {0, 0, 200, 100});
    FeatureResult features;
    const auto tidy = [&](const char* pair) {
        // The area reaches to 1060 on a slide 960 wide, so that it has to be moved before it is
        // used.
        return KBeautifyOperations::instance().tidyContentArea(
            made.on(1), design.presentation(), pairsOf(made.on(1), {pair}), {660, 100, 400, 300}, false, features);
    };

    // The slide has no such unit, so nothing can go into the template.
    EXPECT_EQ(tidy("f*9"), E_FAIL);
    ASSERT_EQ(tidy("f*1"), S_OK);

    QStringList names;
    for (const Shape* shape : made.on(1).shapes().range())
        names += shape->name();
    // The first shape is the title, which takes no part here. The new shape comes last, above
    // those that stayed.
    EXPECT_EQ(names.mid(1), (QStringList{"ground", "note", "f 1"}));
    EXPECT_EQ(textIn(made.on(1), "f 1"), "Sow|Reap");
    // The area is moved left to 560, so its centre is at 760, 250; a place of 200 x 100 around it
    // begins at 660, 200.
    EXPECT_EQ(made.shape(1, 4).frame(), QRectF(660, 200, 200, 100));
    // The working copy of the template's slide must be gone.
    EXPECT_EQ(made.slides().count(), 1);
}

// Two layouts get a background each, so that the second can be seen to replace the first.
TEST_F(WholeDecks, aBackgroundTakesThePlaceOfTheOneBefore)
{
    Deck design = deck().slide();
    for (const auto& [number, kind] : {std::pair(2, "frame"), {4, "belt"}}) {
        Shapes& shapes = design.on(1).master()->layout(number)->shapes();
        shapes.addShape("rect", 0, 0, 20, 540)->tags().add(TagKey::slideBackgroundType, kind);
        // The last shape added is the rectangle, which goes to the very back; the ellipse carries
        // the name by which the test finds the background.
        shapes.item(shapes.count())->zOrder(Shape::ToBack);
        shapes.addShape("ellipse", 900, 0, 20, 20)->setName(kind);
    }
    Deck made = deck();
    addTextSlide(made, "Title", "Write int x");
    const TextRange text = made.shape(1, 2).textFrame().textRange();
    // A stretch of code within plain text: its font must outlast the change of background.
    text.characters(6, 5).font().setName("Consolas");
    const auto apply = [&](const char* kind) {
        return applyTemplateSlide(&made.presentation(), &made.on(1), &design.presentation(), {1, {}, kind, false});
    };

    expectWholeEdit(made.presentation(), "background", [&] { return apply("frame"); });
    ASSERT_EQ(apply("frame"), S_OK);
    ASSERT_EQ(apply("belt"), S_OK);
    // No layout is tagged with this kind. The failure must leave the belt in place, as the
    // expectations after it show.
    EXPECT_EQ(apply("navigation"), E_FAIL);

    // Title, text and the two shapes of the belt; with the frame left behind there would be six.
    EXPECT_EQ(made.on(1).shapes().count(), 4);
    // The belt's rectangle is at the back and its ellipse next, both beneath the user's title and
    // text.
    EXPECT_EQ(made.shape(1, 2).name(), "belt");
    EXPECT_EQ(made.on(1).tags().value(TagKey::slideBackgroundType), "belt");
    EXPECT_EQ(text.characters(6, 5).font().name(), "Consolas") << "its columns would go";
}

// The ground and the logo are alike on all three slides, while "own" stands at 0, 200 and 400 and
// so repeats nowhere.
TEST_F(WholeDecks, repeatedDecorationsGoAndBackgroundsComeBack)
{
    Deck made = deck();
    SlideRecognitions recognitions;
    for (int position = 0; position < 3; ++position) {
        made.slide().shape("ground").at(0, 0, 960, 540).shape("logo").at(900, 10, 40, 40);
        made.shape("own").at(10, float(position) * 200, 30, 30);
        // Creates an empty entry, since collect passes over slides that have none.
        recognitions[position];
    }
    // The shapes of the reopened deck are other objects than those collected, so they can only be
    // found by likeness.
    const Deck working = made.reopened();
    _Slide& slide = working.on(2);
    KRepeatedShapeGroups groups;

    // A single slide can't show a repetition.
    EXPECT_FALSE(groups.collect(made.presentation(), recognitions, {0}));
    ASSERT_TRUE(groups.collect(made.presentation(), recognitions, {0, 1, 2}));
    // Positions count from 0 and slides from 1, so position 1 belongs to the second slide.
    ASSERT_EQ(groups.stripSlide(slide, nullptr, 1, false), S_OK);
    EXPECT_EQ(slide.shapes().count(), 1);
    // Nothing was taken off at position 0, so this succeeds and adds nothing. Only the next call
    // brings back the ground, and the logo stays away because it is a decoration.
    ASSERT_EQ(groups.restoreBackgrounds(slide, 0), S_OK);
    ASSERT_EQ(groups.restoreBackgrounds(slide, 1), S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_EQ(slide.shapes().item(1)->name(), "ground");
}

// Levels come from the leading tabs, and the blank item is passed over. "Deep" is two levels below
// "Top", so an empty item has to fill the gap, while "Middle" becomes the next child of "Top".
TEST(TextOutlines, skippedLevelsGetEmptyItemsAndExamplesAreNone)
{
    using namespace beautify_common_data;
    const auto child = [](const ContainerNode& node, size_t position) -> const Span& {
        // The cast is to a reference, so a node of another kind throws and fails the test at once.
        return dynamic_cast<const Span&>(*node.children().at(position));
    };
    Deck made = deck();
    addTextSlide(made, "Title", "\tTop| |\t\t\tDeep|\t\tMiddle");
    addTextPlace(made, "f", "1", {0, 0, 99, 99});

    const auto diagram = buildTextDiagramOutline(made.shape(1, 2), false);
    ASSERT_TRUE(diagram);
    EXPECT_EQ(diagram->type, DiagramType::Discrete);
    const Span& top = child(*diagram, 0);
    EXPECT_EQ(child(top, 0).text + '>' + child(child(top, 0), 0).text + ',' + child(top, 1).text, ">Deep,Middle");
    // A single title makes no diagram unless the second argument allows it.
    EXPECT_FALSE(buildTextDiagramOutline(made.shape(1, 1), false));
    EXPECT_TRUE(buildTextDiagramOutline(made.shape(1, 1), true));

    bool isExample = false;
    // This place still holds the text it was made with, which is an example and not content.
    EXPECT_FALSE(buildUnitTextOutline(KPandoBeautifyUnit(&made.shape(1, 3)), &isExample));
    EXPECT_TRUE(isExample);
    EXPECT_EQ(buildUnitTextOutline(KPandoBeautifyUnit(&made.shape(1, 1)))->children().size(), 1U);
}

// Preparing the data of one slide must leave the store in force as it was; the new reading goes
// into a store of its own.
TEST_F(WholeDecks, eachSlideKeepsItsRecognitionApart)
{
    Deck made = deck();
    addTextSlide(made, "Title", "Text");
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"f", "1", &made.shape(1, 2)}}));
    const RecognitionStore former = recognitionStore();
    const QJsonObject title{{"label", QJsonObject{{TagKey::unitType, "a"}, {TagKey::unitIndex, "1"}}},
                            {"shape_id", QJsonArray{made.shape(1, 1).id()}}};
    QJsonArray readings;
    // The two readings of the same kind show which of them is chosen.
    for (const char* kind : {"normal", "tag", "tag"})
        readings.append(QJsonObject{{"recType", kind}, {"shapes", QJsonArray{title}}});

    KSlideRecognizeData data = KSlideRecognizeData::fromReadings(made.on(1), readings);
    const Deck working = made.reopened();
    data.ensureMatchInfos(working.on(1), false);

    EXPECT_EQ(recognitionStore(), former);
    EXPECT_EQ(data.slideRecJson["slideRecData"].toArray().size(), 3);
    EXPECT_EQ(data.matchInfos.size(), 3);
    // The ids are those of the first deck and are still good for the reopened one.
    EXPECT_EQ(data.shapeTypes.value(made.shape(1, 1).id()), "a");
    EXPECT_TRUE(data.store->speaksOf(working.on(1)));
    EXPECT_TRUE(data.selectTagRecord());
    // No reading is of that kind, so this fails and must not disturb the choice made before.
    EXPECT_FALSE(data.selectMultiTextDiagramRecord());
    // The first of the two tag readings, right after the normal one.
    EXPECT_EQ(&data.store->currentUnit(), &data.store->readings()[1]);
}

// The ends of the ranges are inclusive: 0 to 6 is "1. Plan". The ": " at 7 and 8 lies in no range
// and disappears.
TEST(RecognizedRanges, aTypedListIsRebuiltInPlace)
{
    Deck made = deck().slide().shape().text("1. Plan: dig\r2. Do");
    text::TextBody& body = *made.lastShape().textFrame().body();
    const auto numbered = [](int start, int end, int number) {
        BeautifyTextRange range{start, end, 1};
        // The bullet and one space, three characters such as "1. ", are typed text that has to go
        // when the real numbering replaces it.
        range.customBullet = QString("%1.").arg(number);
        range.bulletType = BulletNumbered;
        range.bulletNumber = number;
        range.spaceCount = 1;
        range.split = true;
        return range;
    };
    // The text has fewer than 20 characters, so this range lies wholly outside it.
    EXPECT_EQ(rebuildTextByRanges(&body, {numbered(90, 99, 1)}), E_FAIL);

    ASSERT_EQ(rebuildTextByRanges(&body, {numbered(0, 6, 1), {9, 12, 2}, numbered(13, 18, 2)}), S_OK);

    EXPECT_EQ(made.lastShape().textFrame().textRange().text().toStdString(), "Plan\rdig\rDo");
    // Ranges count levels from 1 and paragraphs from 0, so the range of level 2 becomes level 1.
    // It has no bullet of its own, unlike its two neighbours.
    for (const auto& [number, level] : {std::pair(0, 0), {1, 1}, {2, 0}}) {
        const text::PropertySet paragraph = body.paragraphProperties(body.paragraph(number).start);
        EXPECT_EQ(paragraph.level(), level);
        EXPECT_EQ(paragraph.bulletKind() == BulletNumbered, level == 0);
    }
}
