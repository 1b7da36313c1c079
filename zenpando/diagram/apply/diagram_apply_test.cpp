#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/diagram/apply/diagram_apply_services.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/ownprompt.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/transactiontool.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

using ai_text_to_smartart::TransCountHelper;

namespace
{

// Of all shapes of the first slide.
template<class Service>
bool applyTo(const Deck& target, const Deck& diagram)
{
    QVariantList ids;
    for (const Shape* shape : target.on(1).shapes().range())
        ids.append(shape->id());
    const auto data = std::make_shared<ai_text_to_smartart::AITextToSmartArtData>();
    data->init({{"presentation", QVariant::fromValue(static_cast<void*>(&target.presentation()))},
                {"SelectSlideID", target.on(1).id()},
                {"SelectShapeIDs", ids}});
    return Service(data).apply(diagram.saved());
}

QStringList textsOn(const Deck& made)
{
    QStringList texts;
    for (const Shape* shape : made.on(1).shapes().range())
        texts.append(shape->picture().isNull() ? shape->drawing().textBody()->text().trimmed()
                                               : QStringLiteral("a picture"));
    texts.sort();
    return texts;
}

} // namespace

TEST(DiagramWords, tellWhatATextWouldLose)
{
    using enum DiagramWords::Taken;
    const struct {
        const char* text;
        DiagramWords::Taken taken;
    } cases[] = {
        {"Dig the beds\rSow the peas", All},
        {"1. Dig the beds\r2) Sow the peas", All}, // the diagram counts by itself
        {"Dig the beds\rSow the peas twice", Some},
        {"Pick the beans", None},
        {"Dig the beds\rDig the beds", Some}, // it is there once
        {"整理土地", All},
        {"", All},
    };
    for (const auto& one : cases) {
        const Deck made = deck().slide().textBox("Sow the peas").textBox("Dig the beds").textBox("整理\r土地");
        Deck source = deck().slide().textBox(one.text);
        EXPECT_EQ(DiagramWords(made.on(1).shapes().range()).take(source.lastShape()), one.taken) << one.text;
    }
}

TEST(DiagramWords, dontTakeATypedLetterForAWord)
{
    const Deck made = deck().slide().textBox("Spread the soil").textBox("Take a pack");
    Deck source = deck().slide().textBox("A. Spread the soil\rB. Take a pack");
    EXPECT_EQ(DiagramWords(made.on(1).shapes().range()).take(source.lastShape()), DiagramWords::Taken::All);
}

TEST(CountersAmong, areThoseThatFollowEachOther)
{
    const struct {
        QStringList texts, counters;
    } cases[] = {
        {{"1", "Dig", "2", "Sow"}, {"1", "2"}},
        {{"03.", "Dig", "04.", "Sow"}, {"03.", "04."}},
        {{"12", "countries", "48", "partners"}, {}},
        {{"12", "countries"}, {}},
        {{"a)", "Dig", "b)", "Sow"}, {"a)", "b)"}},
        {{"0", "emissions"}, {}},
        {{"3", "countries", "4", "offices"}, {}},
        {{"1 %", "waste"}, {}},
        {{"Step 3", "Dig", "Step 4", "Sow"}, {"Step 3", "Step 4"}},
    };
    for (const auto& one : cases)
        EXPECT_EQ(countersAmong(one.texts), one.counters) << one.texts.join(' ').toStdString();
}

TEST(DiagramApply, leavesWhatTheDiagramDoesntSay)
{
    Deck numbers = deck().slide().textBox("12").at(50, 150, 80, 40).textBox("countries").at(150, 150, 200, 40);
    ASSERT_TRUE(applyTo<KTextToSmartArtDataService>(numbers, deck().slide().textBox("Countries")));
    EXPECT_EQ(textsOn(numbers), (QStringList{"12", "Countries"}));

    Deck counted = deck().slide().textBox("1").at(50, 150, 80, 40).textBox("Dig").at(150, 150, 200, 40);
    ASSERT_TRUE(applyTo<KTextToSmartArtDataService>(counted, deck().slide().textBox("Dig")));
    EXPECT_EQ(textsOn(counted), QStringList{"Dig"});
}

TEST(DiagramApply, takesTheArrowsBetweenItsTextsAlong)
{
    Deck steps = deck().slide().textBox("Dig").at(50, 150, 200, 40).textBox("Sow").at(300, 150, 200, 40);
    steps.on(1).shapes().addLine(255, 170, 295, 170);
    steps.on(1).shapes().addLine(50, 400, 500, 400); // not among them
    ASSERT_TRUE(applyTo<KTextToSmartArtDataService>(steps, deck().slide().textBox("Dig\rSow")));
    EXPECT_EQ(steps.on(1).shapes().count(), 2);
}

// "here" stands in both lines, and the diagram splits the second one.
TEST(DiagramApply, keepsLinksAndMarkedLettersWhereTheyWere)
{
    Deck target = deck().slide().textBox("1. There are two gardens\rRead about both here: 10 2 m2");
    text::TextBody& text = *target.lastShape().drawing().textBody();
    text::PropertySet link;
    link.put(text::RunClickLink,
             text::WrittenElement{R"(<a:hlinkClick r:id="" action="ppaction://hlinkshowjump?jump=lastslide"/>)", {}});
    text::PropertySet raised;
    raised.set(text::RunBaseline, 30000);
    const int here = text.text().lastIndexOf("here");
    ASSERT_EQ(text.apply(link, here, 4), S_OK);
    ASSERT_EQ(text.apply(raised, text.text().lastIndexOf('2'), 1), S_OK);
    text::PropertySet bold;
    bold.set(text::RunBold, 1);
    ASSERT_EQ(text.apply(bold, text.text().indexOf("two"), 3), S_OK);
    ASSERT_TRUE(applyTo<KTextToSmartArtDataService>(
        target, deck().slide().textBox("There are two gardens").textBox("Read about both here").textBox("10 2 m2")));

    QStringList marked;
    for (const Shape* shape : target.on(1).shapes().range()) {
        const text::TextBody& body = *shape->drawing().textBody();
        for (int i = 0; i < body.runCount(); ++i) {
            const text::PropertySet format = body.runProperties(body.run(i).start);
            if (format.has(text::RunClickLink) || format.get(text::RunBaseline) > 0 || format.get(text::RunBold) > 0)
                marked +=
                    body.text(0, body.run(i).start) + '|' + body.text(body.run(i).start, body.run(i).length).trimmed();
        }
    }
    EXPECT_EQ(marked, (QStringList{"There are |two", "Read about both |here", "10 2 m|2"}));
}

TEST(DiagramApply, keepsPicturesOfTheFormerDiagram)
{
    Deck team = deck().slide().textBox("Ada").at(50, 300, 200, 40).textBox("Ben").at(300, 300, 200, 40);
    team.picture(plainImage(Qt::red)).at(50, 150, 200, 140);
    ASSERT_TRUE(applyTo<KDiagramToDiagramSmartartDataService>(team, deck().slide().textBox("Ada\rBen")));
    EXPECT_EQ(textsOn(team), (QStringList{"Ada\rBen", "a picture"}));
}

TEST(DiagramApply, takesThePlaceOfAnEmptyTextButOfNoPanel)
{
    Deck target = deck().slide().textBox("").at(50, 150, 200, 40).textBox("Sow").at(50, 400, 200, 40);
    target.textBox("").at(700, 150, 200, 300).fill(accent(1));
    ASSERT_TRUE(applyTo<KInsertSmartArtDataService>(target, deck().slide().textBox("Dig")));
    EXPECT_EQ(textsOn(target), (QStringList{"", "Dig", "Sow"}));
}

TEST(DiagramApply, asksForWordsAsLongAsTheFormerDiagramHasNone)
{
    Deck empty = deck().slide().textBox("").at(50, 150, 200, 40);
    ASSERT_EQ(askForText(empty.lastShape(), "Name it"), S_OK);
    ASSERT_TRUE(applyTo<KDiagramToDiagramSmartartDataService>(empty, deck().slide().textBox("Heading")));
    EXPECT_EQ(textsOn(empty), QStringList{""});
    EXPECT_EQ(ownPrompt(empty.shape(1, 1)), "Heading");
}

TEST(DiagramRoom, liesBelowTheTitleAndBesideWhatStays)
{
    Deck made = deck().slide().textBox("One\rTwo").at(60, 150, 400, 300);
    Shape& list = made.lastShape();
    const QSizeF page = made.on(1).size();
    const QRectF alone = diagramRoom(made.on(1), ShapeRange({&list}));
    EXPECT_GT(alone.width(), page.width() * 0.8);
    EXPECT_GE(alone.top(), 117);

    made.picture(plainImage(Qt::red)).at(float(page.width()) - 360, 140, 340, 340);
    const QRectF beside = diagramRoom(made.on(1), ShapeRange({&list}));
    EXPECT_FALSE(beside.intersects(made.lastShape().frame()));
    EXPECT_TRUE(beside.contains(QPointF(200, 200)));
}

TEST(DiagramRoom, endsBelowTheBandThatTheDeckHasForItsTitles)
{
    constexpr float band = 150;
    Deck made = deck().slide().textBox("One\rTwo").at(60, band + 20, 400, 300);
    made.presentation()
        .designs()
        .item(1)
        ->master()
        .shapes()
        .addShape("rect", 0, 0, 960, band)
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF203040)));
    EXPECT_GE(diagramRoom(made.on(1), ShapeRange({&made.lastShape()})).top(), band);
}

// Its frame is as wide as the page, and the note stands within it.
TEST(DiagramRoom, leavesTheWordsOfAListFreeAndNoMore)
{
    Deck made = deck().slide(LayoutObject);
    Shape& list = made.shape(1, 2);
    list.textFrame().textRange().setText("One\rTwo\rThree");
    const QRectF words = BEAUTIFYDOCUMENT::shapeTextBounds(&list);
    made.textBox("Dig the beds").at(float(words.right()) + 300, float(words.top()) + 20, 200, 40);
    for (const ShapeRange& leaving : {ShapeRange({&made.lastShape()}), ShapeRange()}) {
        const QRectF room = diagramRoom(made.on(1), leaving);
        EXPECT_FALSE(room.intersects(words));
        EXPECT_GT(room.width() * room.height(), 300 * 200);
    }
}

TEST(ReplaceableTexts, haveTheirSignsAndTheIconsInThese)
{
    Deck made = deck().slide().textBox("Dig").at(100, 340, 100, 30);
    made.shape("sign").at(100, 190, 100, 100).shape("icon").at(130, 220, 40, 40).shape("far away").at(600, 190, 40, 40);
    QStringList names;
    for (const Shape* shape : replaceableTexts(made.on(1).shapes().range()))
        names.append(shape->name());
    EXPECT_EQ(names.mid(1), (QStringList{"sign", "icon"}));
}

TEST(DiagramRoom, isTakenByADiagramThatCoversSomething)
{
    Deck made = deck().slide().textBox("One\rTwo\rThree").at(60, 130, 300, 80).shape("Diagram").at(80, 150, 700, 250);
    const ShapeRange diagram({&made.lastShape()});
    ASSERT_EQ(moveDiagramAside(made.on(1), diagram), S_OK);
    const QRectF aside = made.lastShape().frame();
    EXPECT_FALSE(aside.intersects(BEAUTIFYDOCUMENT::shapeTextBounds(&made.shape(1, 1))));
    ASSERT_EQ(moveDiagramAside(made.on(1), diagram), S_OK);
    EXPECT_EQ(made.lastShape().frame(), aside);

    Deck full = deck().slide().picture(plainImage(Qt::red)).at(60, 40, 840, 430).shape("Diagram").at(80, 150, 700, 250);
    ASSERT_EQ(moveDiagramAside(full.on(1), ShapeRange({&full.lastShape()})), S_OK);
    EXPECT_EQ(full.lastShape().frame(), QRectF(80, 150, 700, 250));
}

TEST(TransCountHelper, takesBackItsOwnStepsOnly)
{
    Deck made = deck().slide().shape("Shape");
    TransactionTool& tool = made.tool();
    const auto step = [&](float left) {
        tool.begin();
        made.lastShape().setLeft(left);
        tool.commit("step");
    };
    TransCountHelper counter(made.presentation());
    step(10);
    step(20);
    counter.onTransactionCommit();
    counter.undoCounted();
    EXPECT_EQ(made.lastShape().left(), 10);

    step(20);
    counter.onTransactionCommit();
    step(30); // the user's
    counter.undoCounted();
    EXPECT_EQ(made.lastShape().left(), 30);
}
