// Diagrams as a whole: files with one are measured and inserted, items are added, and colours change.
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/diagrams/diagram_numbers.h"
#include "zenpando/document/diagrams/diagram_place.h"
#include "zenpando/document/diagrams/diagrammodel.h"
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"
#include "zenpando/document/diagrams/visible_accents.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/drawing/pictureatom.h"
#include "host/package/journal.h"
#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/text/textbody.h"

#include <QCoreApplication>
#include <QDir>
#include <QPainter>
#include <QTemporaryDir>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

// Adds a shape with the tags of a diagram's unit and returns the deck, so that position, fill and
// text can be chained onto the new shape. A test that needs another group code tags the shape once
// more.
Deck& unit(Deck& deck, const QString& type, const QString& index)
{
    return deck.shape()
        .tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue)
        .tagged(TagKey::unitType, type)
        .tagged(TagKey::unitIndex, index)
        .tagged(TagKey::diagramGroupCode, "l1-1");
}

// One of the diagrams that the service hands out.
QString served(const QString& name)
{
    // The file's name has a part that the tests don't know, hence the wildcard. Without a match,
    // value(0) is empty and the path is that of the folder.
    const QDir folder(QCoreApplication::applicationDirPath() + "/service-data");
    return folder.filePath(folder.entryList({"harbour-" + name + "-16x9-*.pptx"}).value(0));
}

// Lists the item number and the text of each unit of a type: "Two" in the unit "1_2_1" becomes "2
// Two". The diagram's own number is dropped, so the items of two diagrams end up in one list.
// Sorting makes the result independent of the order of shapes.
QString textsOf(_Slide& slide, const QString& unitType)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    QStringList texts;
    for (const KPandoBeautifyUnit* unit : units.units())
        if (unit->unitType() == unitType)
            texts += unit->unitIndex().section('_', 1, 1) + ' ' + unit->shape()->textFrame().textRange().text();
    texts.sort();
    return texts.join(", ");
}

// Looks for one exact pixel, so a blended edge doesn't count. The alpha is filled in because
// pixel() returns it as well.
bool hasColor(const QImage& image, QRgb color)
{
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (image.pixel(x, y) == (color | 0xFF000000))
                return true;
    return false;
}

} // namespace

// Works on the first slide of the host's presentation. Units are looked up anew for each call,
// since adding an item replaces the shapes; a reference from unitOf must not be used after such a
// step. The files that the tests make lie in a temporary folder that goes away with the fixture.
class Diagrams : public HostFixture
{
protected:
    _Slide& slide() { return *presentation().slides().item(1); }
    Shape& unitOf(const QString& type, const QString& index)
    {
        KBeautifySlide units(&slide());
        units.buildUnits();
        // The unit list ends with this method, the shape belongs to the slide and stays. The unit
        // has to exist, as the result of the search is used unchecked.
        return *units.findUnit(type, index)->shape();
    }
    // Where the link on the shape's first words leads.
    static pugi::xml_node linkOf(const Shape& shape)
    {
        const pugi::xml_node body = shape.textFrame().textRange().body()->node();
        return body.child("a:p").child("a:r").child("a:rPr").child("a:hlinkClick");
    }
    void linkToSlide(Shape& shape, int number)
    {
        package::Journal& journal = presentation().journal();
        // A relationship id only has a meaning within its own part, so it is made for the slide
        // that holds the shape.
        const QString id = journal.addRelationship(
            *slide().part(), "http://schemas.openxmlformats.org/officeDocument/2006/relationships/slide",
            *presentation().slides().item(number)->part());
        const pugi::xml_node body = shape.textFrame().textRange().body()->node();
        const pugi::xml_node link = journal.ensure(body.child("a:p").child("a:r").child("a:rPr"), "a:hlinkClick");
        journal.setAttribute(link, "r:id", id.toStdString());
        journal.setAttribute(link, "action", "ppaction://hlinksldjump");
    }
    void write(Shape& shape, const QString& text) { shape.textFrame().textRange().setText(text); }
    QString file(const Deck& deck, const QString& password = {})
    {
        // Each call counts up to a new name, so one test can have several files at the same time.
        const QString path = m_folder.filePath(QString("%1.pptx").arg(++m_files));
        EXPECT_EQ(deck.presentation().saveCopyAs(path, password), S_OK);
        return path;
    }
    // A file with pictures above texts. The type of what holds a picture and its text: a pair, or the diagram itself.
    QString textsAndPictures(int items, const QString& holder)
    {
        Deck deck = ::deck().slide();
        for (int i = 1; i <= items; ++i) {
            // Pairs need a third number: the second item is "1_2_1" in pairs and "1_2" where texts
            // and pictures stand directly in the diagram.
            const QString index = QString(holder == "l_h_" ? "1_%1_1" : "1_%1").arg(i);
            unit(deck, holder + 'f', index).at(100 * i, 200, 90, 90).fill(Color(Color::Text1)).text("Prompt");
            // The tag repeats the shape's text, which marks the text as a prompt and not as the
            // user's words.
            deck.tagged(TagKey::unitPresetText, "Prompt");
            // Each place has an accent of its own, so a test can tell from a text's color which
            // place it has taken on.
            deck.lastShape().textFrame().textRange().font().setColor(accent(i));
            deck.picture(plainImage(Qt::gray)).at(100 * i, 100, 90, 90).tagged(TagKey::unitType, holder + 'd');
            deck.tagged(TagKey::unitIndex, index).tagged(TagKey::diagramGroupCode, "l1-1");
        }
        return file(deck);
    }
    HRESULT insert(const QString& path, const QString& password = {})
    {
        return KPandoBeautifyDiagramTool::instance().insertDiagramFile(view().coreView(), path, password);
    }

private:
    QTemporaryDir m_folder;
    int m_files = 0;
};

TEST(DiagramColors, ofTextsGiveWayOnADarkSlideOfALightDeck)
{
    Deck made = deck().slide();
    // Ground and shape have the same color, so the shape can't be seen before the call.
    made.on(1).background().item(1)->setFill(drawing::Fill::solid(Color(Color::Text1)));
    made.shape().fill(Color(Color::Text1));
    ASSERT_EQ(replaceHiddenAccents(made.on(1), made.on(1).shapes().range()), S_OK);
    EXPECT_EQ(made.lastShape().fill().color().getScheme(), Color::Background1);
}

TEST(DiagramColors, areThoseThatShowOnALayoutsOwnGround)
{
    Deck made = deck().slide();
    made.on(1).master()->background().item(1)->setFill(drawing::Fill::solid(Color(Color::Accent1)));
    const QSizeF page = made.on(1).size();
    // The cover fills the whole page and hides the master's ground. Accent 1 is therefore visible,
    // although the master's background has it, and only accent 2 has to give way.
    Shape* cover = made.on(1).layout()->shapes().addShape("rect", 0, 0, float(page.width()), float(page.height()));
    cover->setFill(drawing::Fill::solid(Color(Color::Accent2)));
    for (const Color::SchemeColor accent : {Color::Accent1, Color::Accent2})
        made.shape().fill(Color(accent));
    ASSERT_EQ(replaceHiddenAccents(made.on(1), made.on(1).shapes().range()), S_OK);
    EXPECT_EQ(made.shape(1, 1).fill().color().getScheme(), Color::Accent1);
    EXPECT_NE(made.shape(1, 2).fill().color().getScheme(), Color::Accent2);
}

TEST(DiagramColors, areLikeThoseOfThePage)
{
    for (const Color::SchemeColor shown : {Color::Accent1, Color::Accent2}) {
        Deck made = deck().slide();
        // The layout's band gets the plain RGB value and no reference to the theme, so the match
        // has to be found by the color itself. With accent 1 on the band the shape stays as it is,
        // with accent 2 it changes.
        const QRgb seen = Color(shown).toRgb(made.on(1).themeAgent().interpreter());
        made.on(1)
            .layout()
            ->shapes()
            .addShape("rect", 0, 0, 900, 60)
            ->setFill(drawing::Fill::solid(Color::fromRgb(seen)));
        made.shape().fill(Color(Color::Accent1));
        ASSERT_EQ(suitAccentsToPage(made.on(1), made.on(1).shapes().range()), S_OK);
        EXPECT_EQ(made.lastShape().fill().color().getScheme(), shown);
    }
}

TEST_F(Diagrams, filesAreMeasured)
{
    Deck small = deck().slide();
    small.presentation().pageSetup().setSize(720, 540);
    const KPandoBeautifyDiagramTool& tool = KPandoBeautifyDiagramTool::instance();
    // An unlikely size to start with, which shows that the failing calls below don't write to it.
    QSizeF size(1, 2);
    EXPECT_EQ(tool.measureDiagramFile("", &size), E_FAIL);
    EXPECT_EQ(tool.measureDiagramFile("/no/such/file.pptx", &size), E_FAIL);
    EXPECT_EQ(tool.measureDiagramFile(file(small, "secret"), &size), E_FAIL);
    EXPECT_EQ(size, QSizeF(1, 2));
    EXPECT_EQ(tool.measureDiagramFile(file(small, "secret"), &size, "secret"), S_OK);
    EXPECT_EQ(size, QSizeF(720, 540));

    // The same measurement once more through the interface that the application uses, with a file
    // as it is handed out.
    ZenPandoBeautifyTool held; // by the application
    EXPECT_EQ(held.presentationTool()->measureDiagramFile(served("diagram2-orbit"), &size, {}), S_OK);
    EXPECT_EQ(size, QSizeF(960, 540));
}

TEST_F(Diagrams, filesAreInsertedInTheSizeAndColorsOfTheSlide)
{
    Deck source = deck().slide();
    // The file's page is smaller than the slide, so positions and sizes have to grow by the ratio
    // of the widths. Text and shapes would otherwise fill only a corner.
    source.presentation().pageSetup().setSize(480, 270);
    unit(source, "l_h_f", "1_1_1").at(240, 135, 100, 50).fill(accent(2)).text("One");
    unit(source, "l_h_f", "1_2_1").at(360, 135, 100, 50).fill(accent(3)).text("Two");
    const QString path = file(source);
    Shapes& shapes = presentation().slides().item(1)->shapes();
    const int before = shapes.count();

    expectWholeEdit(presentation(), "insert", [&] { return insert(path); });

    // Inserted again, since the check of the whole edit leaves nothing behind: the count below is
    // just two above the one from the beginning.
    ASSERT_EQ(insert(path), S_OK);
    ASSERT_EQ(shapes.count(), before + 2);
    Shape& first = *shapes.item(before + 1);
    const float scale = presentation().pageSetup().width() / 480;
    EXPECT_NEAR(first.left(), 240 * scale, 0.1);
    EXPECT_NEAR(first.width(), 100 * scale, 0.1);
    // The fill still names the theme's accent and hasn't become a plain color, so it can follow
    // the slide's theme.
    EXPECT_EQ(first.fill().color().getScheme(), drawing::Color::Accent2);
    EXPECT_EQ(first.tags().value("OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    EXPECT_EQ(presentation().selection().shapes().count(), 2);
    // A single step back removes both shapes, so the insertion is one step for the user.
    EXPECT_EQ(presentation().transactionTool().undo(), S_OK);
    EXPECT_EQ(shapes.count(), before);

    const std::string untouched = contentOf(presentation());
    // A file without a diagram, an empty path and a missing view are all refused, and the slide is
    // the same afterwards.
    EXPECT_EQ(insert(file(deck().slide())), E_FAIL);
    EXPECT_EQ(insert(""), E_FAIL);
    EXPECT_EQ(KPandoBeautifyDiagramTool::instance().insertDiagramFile(nullptr, path), E_FAIL);
    EXPECT_TRUE(contentOf(presentation()) == untouched);
}

TEST_F(Diagrams, anItemMoreKeepsWhatTheUserHasWritten)
{
    ASSERT_EQ(insert(served("diagram3-orbit")), S_OK);
    write(unitOf("l_h_a", "1_1_1"), "One");
    write(unitOf("l_h_a", "1_2_1"), "Two");
    write(unitOf("l_h_f", "1_2_1"), "a bold word");
    write(unitOf("l_h_f", "1_3_1"), "c");
    // Characters count from 0: the four from position 2 are "bold". The formatting within a text
    // has to survive the move as well as its words.
    unitOf("l_h_f", "1_2_1").textFrame().textRange().characters(2, 4).font().setBold(true);
    linkToSlide(unitOf("l_h_a", "1_2_1"), 2);
    // Drawn after the diagram and so above it. It isn't part of the diagram and must keep its
    // place on top.
    Shape* remark = slide().shapes().addShape("ellipse", 300, 300, 50, 50);
    const QRectF before = slide().shapes().range().outerRectangle();
    // The commas stand for the number of decorations. If parts of the old diagram were left beside
    // the new one, there would be more of them.
    const int ring = textsOf(slide(), "l_i").count(',');

    const KPandoBeautifyDiagramTool& tool = KPandoBeautifyDiagramTool::instance();
    ViewEditContext& context = view().coreView()->editContext();
    const QString four = served("diagram4-orbit");
    unitOf("l_h_f", "1_2_1").select();
    const std::string untouched = contentOf(presentation());
    // A file with three items offers no additional place for a diagram of three, so it is refused
    // before anything changes.
    EXPECT_EQ(tool.addDiagramItem(context, served("diagram3-orbit"), true), E_FAIL);
    EXPECT_EQ(tool.addDiagramItem(context, "/no/such/file.pptx", true), E_FAIL);
    EXPECT_TRUE(contentOf(presentation()) == untouched);
    expectWholeEdit(presentation(), "add", [&] { return tool.addDiagramItem(context, four, true); });

    ASSERT_EQ(tool.addDiagramItem(context, four, true), S_OK);
    // The second item is selected and the new one comes after it, so it is number 3 with the
    // template's text. The old third item becomes the fourth: its heading was only a prompt, but
    // its description "c" has moved along.
    EXPECT_EQ(textsOf(slide(), "l_h_a"), "1 One, 2 Two, 3 Heading, 4 Heading");
    EXPECT_TRUE(textsOf(slide(), "l_h_f").contains("2 a bold word, 3 Describe"));
    EXPECT_TRUE(textsOf(slide(), "l_h_f").endsWith("4 c"));
    const TextRange text = unitOf("l_h_f", "1_2_1").textFrame().textRange();
    EXPECT_EQ(text.characters(2, 4).font().bold(), TriTrue);
    EXPECT_EQ(text.characters(0, 1).font().bold(), TriFalse);
    EXPECT_EQ(textsOf(slide(), "l_i").count(','), ring); // nothing is left of the old one
    const pugi::xml_node link = linkOf(unitOf("l_h_a", "1_2_1"));
    // Ids may differ after the move, so the test follows the link to its target instead of
    // comparing ids.
    EXPECT_EQ(slide().part()->target(link.attribute("r:id").value()), presentation().slides().item(2)->part());
    EXPECT_EQ(remark->zOrderPosition(), slide().shapes().count() - 1); // still on top
    const QRectF after = slide().shapes().range().outerRectangle();
    // Measured in twips, so the center may be off by one point.
    EXPECT_NEAR(after.center().x(), before.center().x(), 20);
    EXPECT_TRUE(QRectF(0, 0, 960 * 20, 540 * 20).contains(after));

    EXPECT_EQ(presentation().transactionTool().undo(), S_OK);
    EXPECT_TRUE(contentOf(presentation()) == untouched);
    unitOf("l_h_f", "1_2_1").select();
    // The same step with the new item before the selected one: now "Two" moves from 2 to 3.
    ASSERT_EQ(tool.addDiagramItem(context, four, false), S_OK);
    EXPECT_EQ(textsOf(slide(), "l_h_a"), "1 One, 2 Heading, 3 Two, 4 Heading");
}

// Numbers count on, what the user has written over them moves along with its item.
TEST_F(Diagrams, anItemMoreKeepsWhatWasWrittenOverItsNumber)
{
    ASSERT_EQ(insert(served("diagram3-cards")), S_OK);
    write(unitOf("l_h_i", "1_2_2"), "2021");
    unitOf("l_h_a", "1_1_1").select();
    ViewEditContext& context = view().coreView()->editContext();
    ASSERT_EQ(KPandoBeautifyDiagramTool::instance().addDiagramItem(context, served("diagram4-cards"), true), S_OK);
    // Each item has two units of this type, the first without text. The new item comes after the
    // first, so "2021" goes from item 2 to item 3. The old "3" isn't the user's, because item 3 of
    // the new file says the same; the last item therefore shows the file's "4".
    EXPECT_EQ(textsOf(slide(), "l_h_i"), "1 , 1 1, 2 , 2 2, 3 , 3 2021, 4 , 4 4");
}

TEST_F(Diagrams, anItemMoreKeepsPicturesListsAndColors)
{
    ASSERT_EQ(insert(textsAndPictures(2, "l_h_")), S_OK);
    // Four times as wide as high, while the frames are square. Only so does the check of the frame
    // below show that the picture is cropped.
    const drawing::PictureAtomPtr photo = drawing::PictureAtom::fromImage(plainImage(Qt::red, 80, 20));
    unitOf("l_h_d", "1_1_1").picture().replace(photo);
    write(unitOf("l_h_f", "1_1_1"), "one\rtwo");
    unitOf("l_h_f", "1_1_1").textFrame().textRange().paragraphFormat().setBulletKind(BulletNumbered);
    write(unitOf("l_h_f", "1_2_1"), "red");
    // A plain color set by the user, unlike the accents that the prompts come with.
    unitOf("l_h_f", "1_2_1").textFrame().textRange().font().setColor(Color::fromRgb(0xFFFF0000));
    unitOf("l_h_f", "1_1_1").select();

    ViewEditContext& context = view().coreView()->editContext();
    ASSERT_EQ(KPandoBeautifyDiagramTool::instance().addDiagramItem(context, textsAndPictures(3, "l_h_"), false), S_OK);
    // The new item comes before the first one, so both old items move up by one and the prompt
    // stands at 1.
    EXPECT_EQ(textsOf(slide(), "l_h_f"), "1 Prompt, 2 one\rtwo, 3 red");
    EXPECT_EQ(unitOf("l_h_d", "1_2_1").picture().atom(), photo);
    const QSizeF frame = unitOf("l_h_d", "1_2_1").frame().size();
    EXPECT_NEAR(frame.width(), frame.height(), 0.1); // the picture is cut, not the frame
    const TextRange list = unitOf("l_h_f", "1_2_1").textFrame().textRange();
    EXPECT_EQ(list.paragraphFormat().bulletKind(), BulletNumbered);
    // The first item stands in the second place now. Its color was the template's, so it takes
    // that place's accent but keeps its numbering.
    EXPECT_EQ(list.font().color(), accent(2)); // of its new place
    // The user's own red isn't replaced by the accent of the third place.
    EXPECT_EQ(unitOf("l_h_f", "1_3_1").textFrame().textRange().font().color(), Color::fromRgb(0xFFFF0000));
}

// Some diagrams have their texts and pictures side by side, not in pairs.
TEST_F(Diagrams, anItemMoreKeepsTextsAndPicturesTogether)
{
    ASSERT_EQ(insert(textsAndPictures(2, "l_")), S_OK);
    const drawing::PictureAtomPtr photo = drawing::PictureAtom::fromImage(plainImage(Qt::red));
    unitOf("l_d", "1_2").picture().replace(photo);
    write(unitOf("l_f", "1_2"), "Two");
    // The selected shape is a text, yet the pictures have to move too: there are as many of them
    // as texts, so they count as parts of the same items.
    unitOf("l_f", "1_1").select();
    const KPandoBeautifyDiagramTool& tool = KPandoBeautifyDiagramTool::instance();
    ViewEditContext& context = view().coreView()->editContext();
    ASSERT_EQ(tool.addDiagramItem(context, textsAndPictures(3, "l_"), true), S_OK);
    EXPECT_EQ(textsOf(slide(), "l_f"), "1 Prompt, 2 Prompt, 3 Two");
    EXPECT_EQ(unitOf("l_d", "1_3").picture().atom(), photo);

    // A table has no way into the new diagram, so the old one stays.
    Shape* table = slide().shapes().addTable(2, 2, 10, 10, 100, 50);
    // The tags make the table a part of the diagram, though the files made here have no
    // counterpart for it.
    for (const auto& [name, value] : {std::pair(TagKey::unitType, "l_β"), std::pair(TagKey::unitIndex, "1_1"),
                                      std::pair(TagKey::diagramGroupCode, "l1-1")})
        table->tags().add(name, value);
    unitOf("l_f", "1_1").select();
    const std::string untouched = contentOf(presentation());
    // The file with four items would fit the three on the slide. The table alone is the reason for
    // the refusal.
    EXPECT_EQ(tool.addDiagramItem(context, textsAndPictures(4, "l_"), true), E_FAIL);
    EXPECT_TRUE(contentOf(presentation()) == untouched);
}

TEST(DiagramPlace, isAsLargeAsTheRoomAllows)
{
    const QSizeF page(19200, 10800);
    // Strips of one twip just outside the page on all four sides, so that its edges limit the room
    // like other obstacles.
    const QVector<QRectF> edges = {{0, -1, 19200, 1}, {-1, 0, 1, 10800}, {0, 10800, 19200, 1}, {19200, 0, 1, 10800}};
    const QRectF beside(12000, 4000, 3000, 3000); // another diagram
    // The expected places can be followed by hand. In the second case the page leaves 19200 by
    // 9600 for the ratio 2, and a margin of 283 on the left and right makes it 18634 by 9317. In
    // the third the neighbor leaves less than half the page, so 9600 by 4800 is used. The fourth
    // is smaller than that and keeps its size, although it reaches 600 twips into the neighbor.
    const struct {
        QSizeF size;
        QPointF center; // of the old one
        QVector<QRectF> obstacles;
        QRectF place;
    } cases[] = {
        {{6000, 3000}, {9600, 5400}, edges, {6600, 3900, 6000, 3000}},
        {{19200, 9600}, {9600, 5400}, edges, {283, 741, 18634, 9317}},                    // with a margin
        {{12000, 6000}, {9600, 5400}, edges + QVector{beside}, {4800, 3000, 9600, 4800}}, // half the page
        {{6000, 3000}, {9600, 5400}, edges + QVector{beside}, {6600, 3900, 6000, 3000}},
        {{12000, 6000}, {13000, 5000}, edges + QVector{beside}, {7000, 2000, 12000, 6000}}, // nothing is free there
        {{6000, 3000}, {1000, 10000}, edges, {0, 7800, 6000, 3000}},                        // a small one in a corner
    };
    for (const auto& one : cases) {
        // The old diagram's size has no influence on the result, only its center does.
        QRectF old(0, 0, 100, 100);
        old.moveCenter(one.center);
        const QRectF place = placeOfNewDiagram(one.size, old, one.obstacles, page);
        EXPECT_NEAR(place.left(), one.place.left(), 1);
        EXPECT_NEAR(place.top(), one.place.top(), 1);
        EXPECT_NEAR(place.width(), one.place.width(), 1);
        EXPECT_NEAR(place.height(), one.place.height(), 1);
    }
}

TEST_F(Diagrams, twoOfOneKindGrowApart)
{
    ASSERT_EQ(insert(served("diagram2-cards")), S_OK);
    write(unitOf("l_h_a", "1_1_1"), "First");
    ASSERT_EQ(insert(served("diagram2-cards")), S_OK);
    // The second diagram comes from the same file but has the number 2 now, which is how its units
    // can be told from the first one's.
    write(unitOf("l_h_a", "2_2_1"), "Second");
    unitOf("l_h_a", "2_2_1").select();
    ViewEditContext& context = view().coreView()->editContext();
    ASSERT_EQ(KPandoBeautifyDiagramTool::instance().addDiagramItem(context, served("diagram3-cards"), false), S_OK);
    // The first diagram still has its two items. The second has three, with the new one before
    // "Second", which moves from 2 to 3.
    EXPECT_EQ(textsOf(slide(), "l_h_a"), "1 First, 1 Heading, 2 Heading, 2 Heading, 3 Second");
}

TEST_F(Diagrams, aCopiedItemIsOneMoreAndACopiedDiagramAnother)
{
    const auto count = [this] {
        KBeautifySlide units(&slide());
        units.buildUnits();
        return units.collectGraphicUnits().size();
    };
    ASSERT_EQ(insert(served("diagram3-cards")), S_OK);
    // Taken before the loop, so the second round copies the original diagram without the single
    // item that the first round has added.
    const ShapeRange whole = slide().shapes().range();
    Shape& item = unitOf("l_h_a", "1_2_1");
    // A copied item has the index of its original and stays in the same diagram. All three items
    // together get a new number and make the count 2.
    for (const auto& [what, diagrams] : {std::pair(ShapeRange({&item}), 1U), {whole, 2U}}) {
        ShapeRange copies;
        ASSERT_EQ(what.copyTo(slide(), ShapeRange::TargetLook, &copies), S_OK);
        ASSERT_EQ(separateCopiedDiagrams(copies), S_OK);
        EXPECT_EQ(count(), diagrams);
    }
}

TEST_F(Diagrams, areListsToPagesUnlessTheSlideIsSpecial)
{
    ZenPandoBeautifyTool tool;
    // The application outlives this test, so its former tool is remembered and put back at the
    // end.
    IAiBeautifyTool* former = kxApp->aiBeautifyTool();
    kxApp->setAiBeautifyTool(&tool);
    ASSERT_EQ(insert(served("diagram2-orbit")), S_OK);
    Shape& item = unitOf("l_h_a", "1_1_1");
    QString type;
    QString id;
    EXPECT_TRUE(isVirtualSceneDiagram(&item, &type, &id));
    EXPECT_EQ(type, "stripeEnum");
    // The id ends with the type "l" and the number of the diagram, which is 1 for the first on the
    // slide.
    EXPECT_TRUE(id.endsWith("*l*1"));
    slide().tags().add(TagKey::slideType, "endPage");
    // The slide's own type comes before the diagram: the same shape now gives false, and the type
    // is the slide's.
    EXPECT_FALSE(isVirtualSceneDiagram(&item, &type, &id));
    EXPECT_EQ(type, "endPage");
    EXPECT_FALSE(isVirtualSceneDiagram(nullptr, &type, &id));
    kxApp->setAiBeautifyTool(former);
}

TEST_F(Diagrams, growToSixItems)
{
    const KPandoBeautifyDiagramTool& tool = KPandoBeautifyDiagramTool::instance();
    for (const char* style : {"orbit", "stairs", "cards", "arrows", "timeline", "cycle", "pyramid"}) {
        // Each style starts on an empty slide, or the headings of the one before would be counted
        // too.
        slide().shapes().range().remove();
        ASSERT_EQ(insert(served(QString("diagram2-") + style)), S_OK);
        // Every round checks the diagram, writes into its last item and adds one behind it. At a
        // count of 4, "Item 2" and "Item 3" have to be there from the rounds before; at 2 nothing
        // has been written yet.
        for (int count = 2; count <= 6; ++count) {
            // The units are collected again in each round, because the step before has put new
            // shapes in place of the old ones.
            KBeautifySlide units(&slide());
            units.buildUnits();
            QStringList texts;
            Shape* last = nullptr;
            for (const KPandoBeautifyUnit* unit : units.units())
                if (unit->unitType().endsWith("_h_a")) {
                    // The loop runs to its end, so this is the last heading in the order of the
                    // units and the new item is added behind it.
                    last = unit->shape();
                    texts += last->textFrame().textRange().text();
                }
            EXPECT_EQ(texts.size(), count) << style;
            for (int i = 2; i < count; ++i)
                EXPECT_TRUE(texts.contains(QString("Item %1").arg(i))) << style << count;
            write(*last, QString("Item %1").arg(count));
            last->select();
            // Six items are only checked, so no file with seven is needed.
            if (count < 6)
                EXPECT_EQ(tool.addDiagramItem(view().coreView()->editContext(),
                                              served(QString("diagram%1-%2").arg(count + 1).arg(style)), true),
                          S_OK);
        }
    }
}

TEST_F(Diagrams, areShownInTheColorsOfOtherThemes)
{
    ASSERT_EQ(insert(served("diagram4-orbit")), S_OK);
    const ShapeRange shapes = presentation().selection().shapes();
    const std::string untouched = contentOf(presentation());
    const drawing::ThemeColorScheme own = slide().colorScheme();
    // Draws the same shapes with another color scheme onto a ground that the caller chooses. The
    // scheme is only an argument: the slide keeps its own throughout.
    const auto paint = [&](const drawing::ThemeColorScheme& scheme, QColor ground) {
        QImage image(640, 360, QImage::Format_ARGB32_Premultiplied);
        image.fill(ground);
        QPainter painter(&image);
        EXPECT_EQ(KPandoBeautifyDiagramTool::instance().renderDiagram(&painter, image.size(), shapes, scheme), S_OK);
        return image;
    };
    drawing::ThemeColorScheme warm = own;
    drawing::ThemeColorScheme dark = own;
    const QRgb warmAccents[] = {0xFFBF5636, 0xFFC98A42, 0xFF6B7B52, 0xFF8C5A45, 0xFFA8937A, 0xFF4F6D7A};
    const QRgb darkAccents[] = {0xFF46C2EC, 0xFF8F7FF7, 0xFFF075B5, 0xFF3DD6A3, 0xFFF9BF4B, 0xFF6AA5FB};
    for (int i = 0; i < 6; ++i) {
        warm.setColor(Color::Accent1 + i, Color::fromRgb(warmAccents[i]));
        dark.setColor(Color::Accent1 + i, Color::fromRgb(darkAccents[i]));
    }
    // Taken from the untouched scheme, so it doesn't matter that the light color itself is
    // replaced next. Dark and light change sides, as they do in a dark theme.
    dark.setColor(Color::Dark1, own.getColor(Color::Light1));
    dark.setColor(Color::Light1, Color::fromRgb(0xFF0F172E));
    dark.setColor(Color::Light2, Color::fromRgb(0xFF1B2747));

    const QRgb ownAccent = own.getColor(Color::Accent1).toRgb();
    const QImage first = paint(own, Qt::white);
    const QImage second = paint(warm, Qt::white);
    // The ground is the same color as the dark scheme's first light color.
    const QImage third = paint(dark, QColor(0x0F, 0x17, 0x2E));
    EXPECT_TRUE(hasColor(first, ownAccent));
    EXPECT_TRUE(hasColor(second, warmAccents[0]));
    EXPECT_TRUE(hasColor(third, darkAccents[0]));
    // Finding the new accent isn't enough: the slide's own accent must be gone from the picture as
    // well.
    EXPECT_FALSE(hasColor(second, ownAccent));
    EXPECT_FALSE(hasColor(third, ownAccent));
    // Drawing in other colors must leave no trace in the presentation.
    EXPECT_TRUE(contentOf(presentation()) == untouched);
}

TEST_F(Diagrams, picturesShowWholeLines)
{
    Deck one = deck().slide().shape().at(300, 200, 200, 100).fill(accent(1));
    one.lastShape().lineFormat().setForeColor(accent(2));
    one.lastShape().lineFormat().setWeight(20);
    // Half of the line's 20 points lies outside the shape on each side, which makes 220 by 120
    // points and, at twice the size, 440 by 240 pixels.
    QImage image(440, 240, QImage::Format_ARGB32_Premultiplied); // twice as large as the shape with its lines
    image.fill(Qt::white);
    QPainter painter(&image);
    const drawing::ThemeColorScheme scheme = one.on(1).colorScheme();
    const ShapeRange shapes = one.on(1).shapes().range();
    ASSERT_EQ(KPandoBeautifyDiagramTool::instance().renderDiagram(&painter, image.size(), shapes, scheme), S_OK);
    // The line on the left covers 20 points, so pixels 0 to 39. Pixel 36 is still on it, pixel 44
    // is already in the fill. If the line were cut off at the shape's edge, both would lie
    // elsewhere.
    EXPECT_EQ(image.pixel(36, 120), scheme.getColor(Color::Accent2).toRgb());
    EXPECT_EQ(image.pixel(44, 120), scheme.getColor(Color::Accent1).toRgb());
}

TEST_F(Diagrams, areTreesOfPartsWithAnIdOfTheirOwn)
{
    // The second item's parts are made before the first one's, so that the order of the tree can
    // be told from the order of the shapes.
    Deck one = deck().slide();
    unit(one, "l_h_f", "1_2_1");
    unit(one, "l_h_i", "1_2_1");
    unit(one, "l_h_f", "1_1_1");
    unit(one, "l_a", "1_1");
    one.shape("plain");
    // This container and the next have different types but the same id in their tags, so they make
    // up one diagram.
    unit(one, "m", "1").tagged(TagKey::diagramGroupCode, "m1").tagged(TagKey::diagramUniqueId, "77");
    unit(one, "m_t", "1_1").tagged(TagKey::diagramGroupCode, "m1");
    unit(one, "n", "1").tagged(TagKey::diagramGroupCode, "n1").tagged(TagKey::diagramUniqueId, "77");
    unit(one, "ζ_t", "1_1").tagged(TagKey::diagramGroupCode, "z1");
    unit(one, "a", "1");
    const KPandoBeautifyDiagramTool& tool = KPandoBeautifyDiagramTool::instance();
    const auto model = DiagramModel::build(tool, collectSlideShapes(one.on(1).shapes(), Collect::Leaves));
    ASSERT_TRUE(model);
    // One is the list, the other the two containers with the id 77. The plain shape and the last
    // two units belong to neither.
    ASSERT_EQ(model->diagrams().size(), 2U);

    const DiagramNode& list = *model->diagrams()[0].node;
    // Neither the diagram nor its pairs have shapes of their own here. The fourth shape hangs
    // directly on the diagram, so its id is used before those of shapes deeper down.
    EXPECT_EQ(model->diagrams()[0].id, one.shape(1, 4).id()); // the nearest one
    ASSERT_EQ(list.groups().size(), 2U);
    EXPECT_EQ(list.groups()[0].nodes.size(), 2U);
    EXPECT_EQ(list.shapes().size(), 4U);
    std::vector<Shape*> contents;
    for (const DiagramNode* node : list.contentNodes())
        contents.push_back(node->shape());
    // The parts of the first item come first, although they were made later. The second shape is
    // missing, as it is a decoration.
    EXPECT_EQ(contents, (std::vector<Shape*>{&one.shape(1, 3), &one.shape(1, 1), &one.shape(1, 4)}));
    EXPECT_EQ(list.contentNodes()[0]->item(), list.groups()[0].nodes[0].get());

    const DiagramNode* shared = model->findDiagram(77);
    ASSERT_TRUE(shared);
    // Both containers count with their shapes, and the text in the first one makes three.
    EXPECT_EQ(shared->shapes().size(), 3U);
    EXPECT_EQ(model->findDiagramWith(one.shape(1, 7)), shared);
    EXPECT_EQ(model->findDiagramWith(one.shape(1, 10)), nullptr);
    // No shapes at all give no model, while a shape without tags gives a model without diagrams.
    EXPECT_EQ(DiagramModel::build(tool, {}), nullptr);
    EXPECT_TRUE(DiagramModel::build(tool, {&one.shape(1, 5).drawing()})->diagrams().empty());
}
