/*
 * Checks that swapping a diagram's design or item count keeps the user's words, values, animation
 * and place. The tests build small decks, save a design deck to a cached file and mostly hand it
 * to changeDiagramStyleOrNum; one goes through applyDiagramToShape and one through
 * applyIntelligentLayout instead. Shapes are found by names such as "l_h_f 1_2_1", whose middle
 * number is the item, so the same item can be compared before and after. A change replaces the
 * diagram's shapes, so the unit key is read anew for each one.
 */
#include "zenpando/beautify/apply/layout/layouts_test.h"

#include "zenpando/beautify/info/diagrams_test.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/colours/effect_colours.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/unit_key.h"

#include "host/animation/timeline.h"
#include "host/document/fillformat.h"
#include "host/drawing/contrast.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

using DiagramChanges = HostFixture;

// The design carries its item count as a slide tag, which the user's slide must show after a
// change. The top differs from that of the typed diagram, so a result that stays at the design's
// height can be told from one moved to the old place.
LayoutSource diagramFile(int items, double top = 150)
{
    Deck made = deck().slide().tagged(TagKey::slideItemCount, QString::number(items));
    return {cachedFile(addItems(made, items, top))};
}

// Items 1, 3 and 4 get short words and item 2 a long text, so that font sizes have to be evened
// out between unequal neighbours.
Deck typedDiagram()
{
    Deck made = deck().slide();
    addItems(made, 4, 250);
    for (int item = 1; item <= 4; ++item) {
        const Shapes& shapes = made.on(1).shapes();
        shapes.item(QString("l_h_a 1_%1_1").arg(item))->textFrame().textRange().setText(QString("Head %1").arg(item));
        // "long " has 5 characters, so 40 of them make 200, or 199 without the last blank.
        shapes.item(QString("l_h_f 1_%1_1").arg(item))
            ->textFrame()
            .textRange()
            .setText(item == 2 ? QString("long ").repeated(40).trimmed() : QString("Text %1").arg(item));
    }
    return made;
}

// Takes the first shape on slide 1 as a member of the diagram. Tests whose first shape may not
// serve, or whose design has another unit type than "l", build their own choice.
HRESULT change(Deck& made, DiagramChange what, const LayoutSource& file)
{
    DiagramChoice choice{unitKey(&made.shape(1, 1).drawing()), "l", "1"};
    return changeDiagramStyleOrNum(&made.presentation(), 1, what, file, choice);
}

} // namespace

// Runs three changes in a row on one slide: a new style, then growth from 4 to 6 items, then a cut
// to 3. Each starts from the result of the one before, so a drift in place or font size would add
// up.
TEST_F(DiagramChanges, textsStayInOrderEqualInSizeAndInTheOldPlace)
{
    Deck made = typedDiagram();
    _Slide& slide = made.on(1);
    // Measured before the first change, because the designs lie at 50 and 150 while the typed
    // diagram starts at 250.
    const QPointF middle = slide.shapes().range().outerRectangle().center();

    ASSERT_EQ(change(made, DiagramChange::Style, diagramFile(4, 50)), S_OK);
    ASSERT_EQ(change(made, DiagramChange::ItemCount, diagramFile(6)), S_OK);
    EXPECT_EQ(textIn(slide, "l_h_a 1_4_1"), "Head 4");
    // Items 5 and 6 have no user text and show the design's sample, which must be gone again after
    // the cut to three.
    EXPECT_EQ(textIn(slide, "l_h_a 1_5_1"), "Example");
    const TextFrame longest = slide.shapes().item("l_h_f 1_2_1")->textFrame();
    EXPECT_FALSE(longest.overflows());
    EXPECT_LT(longest.textRange().font().size(), 18);
    // The short text of item 1 would fit at a larger size, but has to follow the shrunken text of
    // item 2.
    EXPECT_EQ(slide.shapes().item("l_h_f 1_1_1")->textFrame().textRange().font().size(),
              longest.textRange().font().size());

    ASSERT_EQ(change(made, DiagramChange::ItemCount, diagramFile(3)), S_OK);
    EXPECT_EQ(textIn(slide, "l_h_a 1_1_1"), "Head 1");
    // Four typed items on three places: the heading and text of item 4 become further paragraphs
    // of the last text, in reading order.
    EXPECT_EQ(textIn(slide, "l_h_f 1_3_1"), "Text 3|Head 4|Text 4");
    // Three items of three shapes each: l_h_i, l_h_a and l_h_f.
    EXPECT_EQ(slide.shapes().count(), 9);
    EXPECT_EQ(slide.tags().value(TagKey::slideItemCount), "3");
    // Manhattan length adds the shifts in x and y, so 12 across and 7 down would pass and 12 and 8
    // would not.
    EXPECT_LT((slide.shapes().range().outerRectangle().center() - middle).manhattanLength(), 20);
    EXPECT_EQ(made.slides().count(), 1);
}

// Only items 1 and 3 are grouped and animated. Afterwards their new parts must be effect targets,
// while item 2, which never had an effect, must not gain one.
TEST_F(DiagramChanges, itemsThatCameAsGroupsStillCome)
{
    Deck made = typedDiagram();
    _Slide& slide = made.on(1);
    for (const char* item : {"1", "3"}) {
        const auto part = [&](const char* name) { return slide.shapes().item(QString(name).arg(item)); };
        Shape* group = ShapeRange({part("l_h_a 1_%1_1"), part("l_h_f 1_%1_1")}).group();
        ASSERT_TRUE(group);
        slide.timeline().mainSequence().addEffect(*group, animation::EffectType::Fade,
                                                  animation::EffectClass::Entrance);
    }
    // Item 2 was left ungrouped, so its heading still stands on its own and can supply the key.
    DiagramChoice choice{unitKey(&slide.shapes().item("l_h_a 1_2_1")->drawing()), "l", "1"};
    ASSERT_EQ(changeDiagramStyleOrNum(&made.presentation(), 1, DiagramChange::Style, diagramFile(4), choice), S_OK);
    QStringList moving;
    for (const AnimationEffect* effect : slide.timeline().mainSequence().effects())
        moving += effect->target()->name();
    EXPECT_TRUE(moving.contains("l_h_a 1_1_1") && moving.contains("l_h_f 1_3_1")) << moving.join(' ').toStdString();
    EXPECT_FALSE(moving.contains("l_h_a 1_2_1"));
}

// Every item is one group with its own entrance. Growing must give the new items effects of the
// same kind, and shrinking must leave exactly one for each item that stays.
TEST_F(DiagramChanges, moreItemsComeInTheirTurnAndFewerKeepTheirs)
{
    Deck made = typedDiagram();
    _Slide& slide = made.on(1);
    for (int item = 1; item <= 4; ++item) {
        const auto part = [&](const char* name) { return slide.shapes().item(QString(name).arg(item)); };
        slide.timeline().mainSequence().addEffect(*ShapeRange({part("l_h_a 1_%1_1"), part("l_h_f 1_%1_1")}).group(),
                                                  animation::EffectType::Fade, animation::EffectClass::Entrance);
    }
    // The second round starts from the six items of the first, so it tests 6 to 3, not 4 to 3.
    for (const int items : {6, 3}) {
        // The l_h_i shape is the part of an item that the groups leave out.
        DiagramChoice choice{unitKey(&slide.shapes().item("l_h_i 1_1_1")->drawing()), "l", "1"};
        ASSERT_EQ(
            changeDiagramStyleOrNum(&made.presentation(), 1, DiagramChange::ItemCount, diagramFile(items), choice),
            S_OK);
        const std::vector<AnimationEffect*> effects = slide.timeline().mainSequence().effects();
        // Stops here on a wrong count, because the loop below indexes the effects up to the number
        // of items.
        ASSERT_EQ(int(effects.size()), items);
        for (int item = 1; item <= items; ++item) {
            EXPECT_EQ(effects[size_t(item - 1)]->triggerType(), animation::Trigger::OnClick);
            QStringList parts;
            for (const Shape* part : effects[size_t(item - 1)]->target()->groupItems())
                parts += part->name();
            // Heading before text, as they were grouped, and both with the number of the item
            // whose turn it is.
            EXPECT_EQ(parts.join(','), QString("l_h_a 1_%1_1,l_h_f 1_%1_1").arg(item));
        }
    }
}

TEST_F(DiagramChanges, itemsWithoutHeadingsGetNone)
{
    Deck made = typedDiagram();
    // This collection is held across the change and asked again at the end, so it has to reflect
    // the slide's new shapes.
    const Shapes& shapes = made.on(1).shapes();
    for (int item = 1; item <= 4; ++item)
        shapes.item(QString("l_h_a 1_%1_1").arg(item))->remove();
    Deck design = deck().slide();
    addItems(design, 4);
    // Without a visible fill, an empty heading place would be no part of the card's look, so
    // nothing calls for keeping it.
    for (int item = 1; item <= 4; ++item)
        design.on(1).shapes().item(QString("l_h_a 1_%1_1").arg(item))->fillFormat().setVisible(false);
    ASSERT_EQ(change(made, DiagramChange::Style, {cachedFile(design)}), S_OK);
    EXPECT_EQ(textIn(made.on(1), "l_h_f 1_4_1"), "Text 4");
    EXPECT_EQ(shapes.item("l_h_a 1_4_1"), nullptr);
}

// Applies one design after another to the same slide, so each style also has to cope with what the
// previous one left behind.
TEST_F(DiagramChanges, aTypedDiagramGoesThroughAllStylesOfTheService)
{
    Deck made = typedDiagram();
    const QDir folder(QCoreApplication::applicationDirPath() + "/service-data");
    const QStringList styles = folder.entryList({"*-diagram4-*-16x9-*.pptx"});
    // Without enough files the loop would check little or nothing and still pass.
    ASSERT_GT(styles.size(), 3);
    const QByteArray before = made.saved();
    for (const QString& style : styles) {
        SCOPED_TRACE(style.toStdString());
        const LayoutSource file{folder.filePath(style)};
        // The design is opened here as well because its unit type differs from file to file and
        // the choice has to name it.
        const Deck design = deckFrom(readFile(file.path));
        KBeautifySlide units(&design.on(1));
        units.buildUnits();
        DiagramChoice choice{unitKey(&made.shape(1, 1).drawing()), units.collectGraphicUnits().at(0)->unitType(), "1"};

        ASSERT_EQ(changeDiagramStyleOrNum(&made.presentation(), 1, DiagramChange::Style, file, choice), S_OK);

        QStringList headings;
        // Headings are gathered in slide order, so this checks their sequence as well as their
        // presence.
        for (Shape* shape : made.on(1).shapes().range()) {
            const QString letter = KBeautifyShapeUnit(shape).unitTypeLetter();
            if (letter == "a")
                headings += shape->textFrame().textRange().text();
            EXPECT_FALSE(letter == "f" && shape->textFrame().overflows());
        }
        EXPECT_EQ(headings.join(',').toStdString(), "Head 1,Head 2,Head 3,Head 4");
    }
    // Compares the first state with the last, so whatever any of the styles dropped for good shows
    // up here.
    EXPECT_EQ(lostBetween(before, made.saved()), QStringList());
}

TEST_F(DiagramChanges, noDesignIsTakenWhoseCardsTheWordsWouldBurst)
{
    Deck made = typedDiagram();
    // 700 times 5 characters make 3500, far more than the 199 that the other tests shrink into a
    // card.
    made.on(1).shapes().item("l_h_f 1_1_1")->textFrame().textRange().setText(QString("long ").repeated(700));
    const std::string before = contentOf(made.presentation());
    const QDir folder(QCoreApplication::applicationDirPath() + "/service-data");
    const LayoutSource file{folder.filePath(folder.entryList({"*-diagram4-cards-16x9-*.pptx"}).value(0))};
    EXPECT_EQ(change(made, DiagramChange::Style, file), E_FAIL);
    EXPECT_TRUE(contentOf(made.presentation()) == before);
}

// With the third accent set to white, a design that colours its items by accent would make one of
// them vanish. The change has to pass over that accent and still use several others.
TEST_F(DiagramChanges, noItemHidesInAnAccentThatLooksLikeTheGround)
{
    Deck made = typedDiagram();
    _Slide& slide = made.on(1);
    QJsonArray colors;
    for (const QColor& color : themeColorsOfModel(slide.master()))
        colors.append(color.name());
    colors[6] = "#ffffff"; // the third accent
    ASSERT_EQ(setThemeSchemeColors(slide.master(), colors), S_OK);
    const QDir folder(QCoreApplication::applicationDirPath() + "/service-data");
    const LayoutSource file{folder.filePath(folder.entryList({"*-diagram4-stairs-16x9-*.pptx"}).value(0))};
    DiagramChoice choice{unitKey(&made.shape(1, 1).drawing()), "m", "1"};

    ASSERT_EQ(changeDiagramStyleOrNum(&made.presentation(), 1, DiagramChange::Style, file, choice), S_OK);

    QSet<int> accents;
    // Only solid fills are counted, since other kinds have no single colour to compare. At least
    // three different scheme colours must remain, so painting all items alike would fail too.
    for (const Shape* shape : slide.shapes().range())
        if (shape->fill().kind() == drawing::FillType::Solid)
            accents.insert(shape->fill().color().getScheme());
    EXPECT_GT(accents.size(), 2);
    EXPECT_FALSE(accents.contains(drawing::Color::Accent3));
}

TEST_F(DiagramChanges, failWhollyAndWhenWordsWouldBeLost)
{
    Deck made = typedDiagram();
    Deck headings = deck().slide();
    // The design offers one heading and no place for any text, so the typed words could not all be
    // kept.
    addTextPlace(headings, "l_h_a", "1_1_1", {100, 100, 200, 100});
    const std::string before = contentOf(made.presentation());
    EXPECT_EQ(change(made, DiagramChange::Style, {cachedFile(headings)}), E_FAIL);
    EXPECT_TRUE(contentOf(made.presentation()) == before);

    // Three places for four typed items, so the edit under test has to join texts as well as swap
    // shapes.
    const LayoutSource file = diagramFile(3);
    for (const DiagramChange what : {DiagramChange::Style, DiagramChange::ItemCount})
        expectWholeEdit(made.presentation(), "diagram", [&] { return change(made, what, file); });
}

// The three paragraphs are labelled as the text of item 1, the heading of item 2 and the text of
// item 2. The design has its headings removed, so the heading "Autumn" must join the text place of
// its item and stand out by bold type.
TEST_F(DiagramChanges, aTextBecomesADiagramInsideItsTarget)
{
    Deck made = deck();
    addTextSlide(made, "Title", "Spring|Autumn|\tPick apples");
    Shape& text = made.shape(1, 2);
    QJsonArray units;
    const char* const labels[][2] = {{"l_h_f", "1_1_1"}, {"l_h_a", "1_2_1"}, {"l_h_f", "1_2_1"}};
    for (int line = 0; line < 3; ++line) {
        QJsonArray ranges;
        ranges.append(paragraphRanges(text, line, line));
        const QJsonObject label{{TagKey::unitType, labels[line][0]}, {TagKey::unitIndex, labels[line][1]}};
        units.append(QJsonObject{{"label", label}, {"shape_id", QJsonArray{text.id()}}, {"text_range", ranges}});
    }
    KBeautifyOperations& operations = KBeautifyOperations::instance();
    QVariantMap info;
    ASSERT_EQ(operations.getTextToSmartArtInfo(text, {{"shapes", units}}, info), S_OK);
    Deck design = deck().slide();
    addItems(design, 2, 150);
    for (const char* heading : {"l_h_a 1_1_1", "l_h_a 1_2_1"})
        design.on(1).shapes().item(heading)->remove();

    // In the middle pair the user's heading, left of the sign, goes to the text place on its
    // right. The last pair fills the same place, which gives "Autumn|Pick apples".
    const auto pairs = pairsOf(made.on(1), {"l_h_f*1_1_1", "l_h_a*1_2_1>l_h_f*1_2_1", "l_h_f*1_2_1"});
    const LayoutSource file{cachedFile(design), {}, {}, pairs};

    ASSERT_EQ(operations.applyDiagramToShape(text, file, "l", "1", {100, 100, 395, 300}), S_OK);

    EXPECT_TRUE(text.isFree());
    EXPECT_EQ(textIn(made.on(1), "l_h_f 1_2_1"), "Autumn|Pick apples");
    const TextRange headed = made.on(1).shapes().item("l_h_f 1_2_1")->textFrame().textRange();
    EXPECT_EQ(headed.paragraph(1).paragraphFormat().bulletKind(), BulletNone) << "as beside it";
    const text::TextBody& body = *made.on(1).shapes().item("l_h_f 1_2_1")->drawing().textBody();
    EXPECT_GT(body.runProperties(0).get(text::RunBold), 0) << "a heading";
    // Position 0 lies in the heading and the last position in the sentence, so bold must end
    // between them.
    EXPECT_LE(body.runProperties(body.length() - 1).get(text::RunBold), 0) << "its sentence";
    // Centred in the target's height: 100 + (300 - 100) / 2 = 200. Two cards of 195 leave 5 of the
    // width of 395 between them.
    EXPECT_EQ(made.on(1).shapes().item("l_h_i 1_1_1")->frame(), QRectF(100, 200, 195, 100));
}

// The design is a fresh number deck on which 80 was never set, so the label and the bar can only
// get that value from the user's slide.
TEST_F(DiagramChanges, valuesMoveOverAlsoWhenNoWordWasTyped)
{
    Deck made = numberDeck();
    _Slide& slide = made.on(1);
    slide.shapes().item("words")->tags().add(TagKey::unitPresetText, "Returning guests");
    ASSERT_EQ(operations().setNumValue(slide, diagramKey("ε"), "1", 80, {}), S_OK);
    DiagramChoice choice{diagramKey("ε"), "ε", "1"};

    ASSERT_EQ(
        changeDiagramStyleOrNum(&made.presentation(), 1, DiagramChange::Style, {cachedFile(numberDeck())}, choice),
        S_OK);

    EXPECT_EQ(textIn(slide, "label"), "80%");
    // 240 is 80 percent of 300.
    EXPECT_NEAR(slide.shapes().item("bar")->width(), 240, 0.01);
    EXPECT_NEAR(slide.shapes().item("label")->left(), 350, 0.01);
}

TEST_F(DiagramChanges, aLayoutShowsTheIconsThatTheServiceChose)
{
    Deck made = numberDeck();
    Deck design = numberDeck();
    design.on(1).shapes().item("icon")->tags().add(TagKey::unitId, "diagram7*ε_h_x*1_1_1");
    const QString file = cachedFile(design);
    writeFile(file + ".png", pngOf(plainImage(Qt::red)));
    FeatureResult features;
    const QVariantMap icon{{"icon_id", "sun"}, {"icon_path", file + ".png"}, {"icon_size", "40*40"}};
    features.replaceContents = FeatureResult::ReplaceContentSet();
    // The last argument equals the unit id tagged on the design's icon, which is how the chosen
    // icon finds its place.
    features.replaceContents->add({"x", QVariantList{icon}, {}, "diagram7*ε_h_x*1_1_1"});

    ASSERT_EQ(applyIntelligentLayout(&made.presentation(), 1, {file}, {{}, false, false, &features}), S_OK);

    const ShapeRange shapes = made.on(1).shapes().range();
    EXPECT_EQ(std::ranges::count_if(shapes, [](Shape* one) { return one->tags().value(TagKey::iconFileId) == "sun"; }),
              1);
}

// The heading's own fill turns red and then back to blue. The new style has no visible heading
// fill, so the effects on the words must become text colour effects that stay readable on the card
// lit behind them.
TEST_F(DiagramChanges, wordsCanBeReadWhenTheirNewCardLightsUp)
{
    const drawing::Color blue = drawing::Color::fromRgb(0xFF2040C0), red = drawing::Color::fromRgb(0xFFC02020);
    Deck made = typedDiagram();
    _Slide& slide = made.on(1);
    Shape& head = *slide.shapes().item("l_h_a 1_2_1");
    head.fillFormat().setForeColor(blue);
    for (const drawing::Color& color : {red, blue})
        ASSERT_EQ(applyEffectColour(slide.timeline().mainSequence().addEffect(head, animation::EffectType::FillColor,
                                                                              animation::EffectClass::Emphasis),
                                    FillPart, color),
                  S_OK);

    Deck style = deck().slide().tagged(TagKey::slideItemCount, "4");
    addItems(style, 4, 50);
    for (Shape* shape : style.on(1).shapes().range())
        if (shape->name().startsWith("l_h_a"))
            shape->fillFormat().setVisible(false);

    ASSERT_EQ(change(made, DiagramChange::Style, {cachedFile(style)}), S_OK);

    std::vector<AnimationEffect*> effects = slide.timeline().mainSequence().effects();
    std::erase_if(effects, [](AnimationEffect* effect) { return !shapeHasText(effect->target()); }); // the card's
    ASSERT_EQ(effects.size(), 2u);
    for (AnimationEffect* effect : effects) {
        ASSERT_EQ(effect->count(), 1);
        EXPECT_EQ(effect->item(0)->property(), animation::Property::TextColor);
    }
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    EXPECT_GE(drawing::contrast(effects[0]->item(0)->color().toRgb(theme), red.toRgb(theme)), drawing::visibleContrast)
        << "on the card, which is lit, too";
    // The second effect led back to the heading's first fill, so the words must return to their
    // resting colour.
    EXPECT_EQ(effects[1]->item(0)->color(), effects[1]->target()->textFrame().textRange().font().color());
}
