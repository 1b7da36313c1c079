/*
 * Runs whole beautify passes over the sample talk and over small decks built for one case, then
 * looks at shapes, painted pixels and the saved parts. Many tests use pass(), which gives progress
 * and end as one text such as "0/3 1/3 2/3 3/3 ok", then undo once and compare with the file as it
 * was. Others drive a controller as a page does and read the notes that Page took of its calls.
 * bend() spoils the answer of one service path, to show what a pass does with it.
 */
#include "zenpando/fulltext/engine/engine_test.h"

#include "host/animation/timeline.h"
#include "host/document/table.h"
#include "host/package/package.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/fulltext/engine/commandplan.h"
#include "zenpando/fulltext/engine/fullbeautifyrequests.h"
#include "zenpando/fulltext/engine/ifullbeautifypage.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/fulltext/engine/kxonlinetemplatedownloadservice.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include "host/drawing/contrast.h"

#include <QBuffer>

namespace
{

const QString recognitionPath = "/proxy/orvik/api/recognition/api/recognition/v3";

// Each test gets a talk opened afresh, so none sees the changes of another. expectUntouched()
// compares with the state at the start, so a test that wrote something has to undo it first.
class Engine : public WithEngine
{
protected:
    Engine()
        : talk(open(readFile(sampleTalk())))
        , before(talk.saved())
    {
    }

    // The six accents take places 4 to 9 of the twelve theme colours, so 4 is the first of them.
    QColor accentOf(int slide) const { return BEAUTIFYDOCUMENT::themeColorsOfModel(&talk.on(slide))[4]; }
    void expectUntouched() const
    {
        // A pass that ended early must not leave the tool at a depth above 0, even when the
        // contents look right.
        EXPECT_EQ(talk.tool().depth(), 0);
        EXPECT_EQ(partsOf(talk.saved()), partsOf(before));
    }

    // Declared before the bytes, which the constructor saves from it; members are set up in this
    // order.
    const Deck talk;
    const QByteArray before;
};

// A page that drives the engine and notes what it hears.
class Page : public QObject, public IFullBeautifyPage
{
public:
    QString callbackName() const override { return "heard"; }
    // Turns each message into a short note that tests can compare: "all ChangeColor" for the end
    // of a command, "0:7" for slide index 0 with status 7, or else the function and its data. The
    // end is looked for first, so such a message counts as an end even if it names a slide.
    void callPage(const QString& function, const QString& data) override
    {
        const QJsonObject message = QJsonDocument::fromJson(data.toUtf8()).object();
        if (message["isFinished"].toBool())
            told << "all " + message["method"].toString();
        else if (message.contains("slideIndex"))
            told << QStringLiteral("%1:%2").arg(message["slideIndex"].toInt()).arg(message["status"].toInt());
        else
            told << function + " " + data;
        picture = QImage::fromData(QByteArray::fromBase64(message["img"].toString().toLatin1()));
    }
    void notifyDownloadPercent(int value) override { percent = value; }
    void notifyDownloadTemplateFailed() override { told << "no templates"; }
    void notifyBeginApplyTemplate() override { told << "writing"; }
    void notifyApplyTemplateFinished(bool ok) override { told << (ok ? "written" : "not written"); }
    void notifyPreviewFinished(bool ok) override { told << (ok ? "slide" : "no slide"); }
    void onMultiSceneMatchResult(BEAUTIFYDOCUMENT::RunnerResult, const QJsonDocument&) override { told << "scenes"; }

    QStringList told;
    QImage picture;
    int percent = 0;
};

} // namespace

// The progress counts from 0 up to the number of slides. The number of designs stays the same and
// the first and last slide still share one, so the pass has to recolour the design in place
// instead of leaving copies behind. One undo must take back colours and tag together.
TEST_F(Engine, recoloursATalkInOneStep)
{
    const int count = talk.slides().count();
    const int designs = talk.designs().count();
    const QString told = pass(talk, colorPass());
    EXPECT_TRUE(told.startsWith(QStringLiteral("0/%1 1/%1").arg(count))) << qPrintable(told);
    EXPECT_TRUE(told.endsWith(QStringLiteral("%1/%1 ok").arg(count))) << qPrintable(told);

    EXPECT_EQ(accentOf(1), QColor("#0b6e99"));
    EXPECT_EQ(talk.designs().count(), designs);
    EXPECT_EQ(talk.on(1).design(), talk.on(count).design());
    EXPECT_EQ(lostBetween(before, talk.saved()), QStringList());
    EXPECT_EQ(talk.presentation().tags().value("FULLTEXTBEAUTIFYED"), "1");
    talk.tool().undo();
    expectUntouched();
}

// The ground names the first dark colour of the theme, but that colour is made a strong blue. It
// has to become the new first accent, behind both slides of the master, and the card in the same
// fill has to go with it.
TEST_F(Engine, aStrongGroundStaysBehindAllSlidesOfItsMaster)
{
    const Deck made = deck().slide().slide();
    _Master& master = *made.on(1).master();
    drawing::ThemeColorScheme blue = master.colorScheme();
    blue.setColor(0, drawing::Color::fromRgb(0xFF4285F4));
    master.setColorScheme(blue);
    master.background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Dark1)));
    made.on(2).shapes().addShape("rect", 700, 20, 40, 30)->setFill(master.background().item(1)->fill());
    // Saved and opened again, so that the pass works on a deck as it is read from a file.
    const Deck two = open(made.saved());

    // The second round starts from what the first one wrote. A ground that moved on to another
    // colour with each pass would show here.
    for (const char* time : {"first", "again"}) {
        ASSERT_TRUE(pass(two, colorPass({{"style", 1}})).endsWith("ok"));
        for (const int number : {1, 2})
            EXPECT_EQ(two.painted(number).pixelColor(5, 5), QColor("#0b6e99")) << time << number;
        // The colour is resolved by the theme of its own page, so this checks what is seen and not
        // which name the fill has.
        const Shape& card = two.shape(2, 1);
        EXPECT_EQ(card.fill().color().toRgb(card.page().themeAgent().interpreter()), 0xFF0B6E99) << time;
    }
}

// Box and text have a fixed colour that no theme name stands for. The box must end in one of the
// six new accents, and the text must name the same theme colour as the box, so that the two still
// match.
TEST_F(Engine, aSingleColourThatWasPickedByHandFollowsToo)
{
    Shape& card = *talk.on(4).shapes().addShape("rect", 700, 20, 40, 30);
    card.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFC03060)));
    // Kept so that the shapes can be looked up after the pass, without relying on the old
    // references.
    const int id = card.id();
    Shape& words = *talk.on(4).shapes().addTextBox(700, 80, 200, 40);
    words.textFrame().textRange().setText("In its colour");
    words.textFrame().textRange().font().setColor(card.fill().color());
    const int idOfWords = words.id();

    // The parameters count slides from 0 and the deck from 1: index 3 is the talk's fourth slide.
    ASSERT_TRUE(pass(talk, colorPass({{"smartChangeColor", true}, {"slideIndexs", QVariantList{3}}})).endsWith("ok"));

    _Slide& slide = talk.on(4);
    const QRgb seen = slide.shapes().findById(id)->fill().color().toRgb(slide.themeAgent().interpreter());
    EXPECT_TRUE(newColors.mid(4, 6).contains(QColor(seen).name())) << qPrintable(QColor(seen).name());
    EXPECT_EQ(slide.shapes().findById(idOfWords)->textFrame().textRange().font().color().getScheme(),
              slide.shapes().findById(id)->fill().color().getScheme());
}

// Two blues of one hue must get one accent, the pale one as a lighter shade of it. The same goes
// for the cells of a table and for the greens on the master, where the meadow has to stay lighter
// than the animal that stands on it.
TEST_F(Engine, pickedColoursOfOneHueShareAnAccentAndSoDoesAMeadowWithItsAnimals)
{
    const auto plain = [](QRgb color) { return drawing::Fill::solid(drawing::Color::fromRgb(color)); };
    constexpr QRgb navy = 0xFF1D3461, paleBlue = 0xFFA9BAD9, green = 0xFF74B531, meadow = 0xFF9ECF6C,
                   cream = 0xFFF6E8C4;
    pugi::xml_document outline;
    // A triangle through (0, 0), (2, 0) and (1, 2) as a free outline, so that the parts of the
    // animal aren't plain rectangles.
    outline.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='2' h='2'><a:moveTo><a:pt x='0' y='0'/></a:moveTo>"
                        "<a:lnTo><a:pt x='2' y='0'/></a:lnTo><a:lnTo><a:pt x='1' y='2'/></a:lnTo><a:close/></a:path>"
                        "</a:pathLst></a:custGeom></p:spPr>");
    Deck made = deck().slide();
    _Master& master = *made.on(1).master();
    master.shapes().addShape("rect", 0, 500, 960, 40)->setFill(plain(meadow));
    std::vector<Shape*> animal;
    // Each part is 12 wide and starts 8 after the one before, so neighbours overlap by 4. They
    // reach from 480 down to 510, and the meadow begins at 500, so the animal stands in it.
    for (int i = 0; i < 8; ++i) {
        animal.push_back(master.shapes().addShape("rect", 700 + 8 * float(i), 480, 12, 30));
        animal.back()->drawing().setGeometry(drawing::Geometry2D::readFrom(outline.first_child()));
        animal.back()->setFill(plain(green));
    }
    ShapeRange(animal).group();
    for (const QRgb color : {navy, paleBlue})
        made.shape().at(color == navy ? 40 : 400, 60, 300, 100).fill(drawing::Color::fromRgb(color));
    Table& table = *made.on(1).shapes().addTable(2, 1, 40, 200, 400, 100)->table();
    table.cell(1, 1)->setFill(plain(navy));
    table.cell(2, 1)->setFill(plain(cream));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const int accent = one.shape(1, 1).fill().color().getScheme();
    EXPECT_GE(accent, drawing::Color::Accent1);
    EXPECT_EQ(one.shape(1, 2).fill().color().getScheme(), accent);
    // Both shapes name the same accent by now; only the brightness still tells the pale one from
    // the navy one.
    EXPECT_GT(one.shape(1, 2).fill().color().brightness(), 0.2);
    for (const int row : {1, 2})
        EXPECT_EQ(one.shape(1, 3).table()->cell(row, 1)->fill().color().getScheme(), accent) << row;
    const auto scheme = [](const Shape* shape) { return shape->fill().color().getScheme(); };
    std::vector<Shape*> art = one.on(1).master()->shapes().range().shapes();
    // Without the placeholders of the master two shapes are left, in the order in which they were
    // added: the meadow, then the group of the animal.
    std::erase_if(art, &Shape::isPlaceholder);
    ASSERT_EQ(art.size(), 2);
    EXPECT_GE(scheme(art[0]), drawing::Color::Accent1);
    EXPECT_EQ(scheme(art[0]), scheme(art[1]->groupItems().item(1)));
    EXPECT_GT(art[0]->fill().color().brightness(), art[1]->groupItems().item(1)->fill().color().brightness());
}

// A patterned band must stay a pattern, with both its colours on one accent and the lines still
// darker than the ground between them. A slate band takes a dark theme colour instead of an
// accent.
TEST_F(Engine, bandsOfAMasterFollowInASlateOrWithAPattern)
{
    const auto plain = [](QRgb color) { return drawing::Fill::solid(drawing::Color::fromRgb(color)); };
    Deck made = deck().slide();
    Shapes& art = made.on(1).master()->shapes();
    drawing::Fill grid = plain(0xFF009EDA);
    grid.setType(drawing::FillType::Pattern);
    grid.setColor(drawing::Color::fromRgb(0xFF3465A4));
    grid.setBackgroundColor(drawing::Color::fromRgb(0xFF009EDA));
    art.addShape("rect", 0, 0, 960, 80)->setFill(grid);
    art.addShape("rect", 0, 480, 960, 60)->setFill(plain(0xFF2C3E50));
    // Alpha 0xA0 is 160 of 255, so the step is about 63 percent opaque.
    made.on(1).shapes().addShape("rect", 100, 200, 160, 160)->setFill(plain(0xA02C3E50)); // a see-through step
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    std::vector<Shape*> bands = one.on(1).master()->shapes().range().shapes();
    std::erase_if(bands, &Shape::isPlaceholder);
    ASSERT_EQ(bands.size(), 2);
    const drawing::Fill fill = bands[0]->fill();
    EXPECT_EQ(fill.kind(), drawing::FillType::Pattern);
    EXPECT_GE(fill.backgroundColor().getScheme(), drawing::Color::Accent1);
    EXPECT_EQ(fill.color().getScheme(), fill.backgroundColor().getScheme());
    EXPECT_LT(fill.color().brightness(), fill.backgroundColor().brightness());
    // The same slate becomes Dark2 on the master but Text2 on the slide, although the slide's step
    // can be seen through.
    EXPECT_EQ(bands[1]->fill().color().getScheme(), drawing::Color::Dark2);
    EXPECT_EQ(one.on(1).shapes().range().shapes().back()->fill().color().getScheme(), drawing::Color::Text2);
}

// The first slide has a pink stripe at its edge and a pale card, the second a layout with a pink
// ground of its own. The ground must change and match the stripe, and the card must name the same
// theme colour as the stripe.
TEST_F(Engine, aPageInAPickedColourFollowsWithBandsAndPaleCards)
{
    const drawing::Fill pink = drawing::Fill::solid(drawing::Color::fromRgb(0xFFFF4D6D));
    Deck made = deck().slide().slide(LayoutBlank);
    made.on(1).shapes().addShape("rect", 0, 0, 20, 540)->setFill(pink);
    made.on(1)
        .shapes()
        .addShape("rect", 400, 300, 200, 80)
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFF7ECEE)));
    made.on(2).layout()->setFollowMasterBackground(false);
    made.on(2).layout()->background().item(1)->setFill(pink);
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    EXPECT_NE(one.painted(2).pixelColor(5, 5), QColor("#ff4d6d"));
    // The stripe is 20 wide and as high as the page, so the pixel near the corner shows the stripe
    // on slide 1 and the ground on slide 2.
    EXPECT_EQ(one.painted(2).pixelColor(5, 5), one.painted(1).pixelColor(5, 5));
    const std::vector<Shape*> shapes = one.on(1).shapes().range().shapes();
    EXPECT_EQ(shapes.back()->fill().color().getScheme(), shapes[shapes.size() - 2]->fill().color().getScheme());
}

// Ground and rectangle have one green, so the rectangle's edge can't be seen. If they got
// different colours, a frame 30 wide would appear around it.
TEST_F(Engine, aPitchGoesOnBeyondItsLines)
{
    Deck made = deck().slide(LayoutTitleOnly);
    CustomLayout& cover = *made.on(1).layout();
    cover.setFollowMasterBackground(false);
    for (Shape* grass : {cover.background().item(1), cover.shapes().addShape("rect", 30, 30, 900, 480)})
        grass->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF2E7D32)));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const QImage page = one.painted(1);
    // This pixel lies in the margin, the centre of the page inside the rectangle. Both must have
    // left the old green, and for the same colour.
    EXPECT_NE(page.pixelColor(3, 3), QColor("#2e7d32"));
    EXPECT_EQ(page.pixelColor(3, 3), page.pixelColor(page.rect().center()));
}

// A picture of a thin black line on nothing is put on a slide whose ground turns dark. The ground
// must really be dark, and the line must then stand out from it, which black would not.
TEST_F(Engine, whatIsDrawnInBlackCanBeSeenOnADarkGround)
{
    QImage ink(200, 200, QImage::Format_ARGB32);
    ink.fill(Qt::transparent);
    for (int i = 0; i < 200; ++i)
        ink.setPixelColor(i, 100, Qt::black), ink.setPixelColor(i, 101, Qt::black);
    QBuffer png;
    ink.save(&png, "PNG");
    talk.on(4).shapes().addPicture(png.data(), 740, 10, 200, 200);

    constexpr int dark = 4;
    ASSERT_TRUE(pass(talk, colorPass({{"style", dark}, {"slideIndexs", QVariantList{3}}})).endsWith("ok"));

    const QImage painted = talk.painted(4);
    // Takes places on a page of 960 by 540, whatever size the image was painted in.
    const auto at = [&](double x, double y) {
        return painted.pixel(int(x / 960 * painted.width()), int(y / 540 * painted.height()));
    };
    // At y 60 the picture is transparent, so this is the ground; y 111 hits the line.
    EXPECT_LT(qGray(at(840, 60)), 80);
    EXPECT_GT(drawing::contrast(at(840, 111), at(840, 60)), 4.5);
}

// Both boxes hold more lines than fit, one of them mostly empty lines. A skin may not switch on
// fitting for them: the text overflowed before, and shrinking it would change what the user had
// accepted.
TEST_F(Engine, aSkinShrinksNoTextThatOverflowedBefore)
{
    Shape& full = *talk.on(4).shapes().addTextBox(20, 500, 200, 20);
    full.textFrame().textRange().setText("One\rTwo\rThree\rFour");
    full.textFrame().setAutoSize(0);
    // Set again after fitting is off, so that the box keeps its height of 20 with four paragraphs
    // in it.
    full.setFrame({20, 400, 200, 20});
    Shape& blank = *talk.on(4).shapes().addTextBox(300, 400, 200, 60);
    blank.textFrame().textRange().setText("One\r\r\r\r\r");
    blank.textFrame().setAutoSize(0);
    blank.setFrame({300, 400, 200, 60});

    const int ids[] = {full.id(), blank.id()};
    QVariantMap skin = skinPass(20260004);
    skin["slideIndexs"] = QVariantList{3};
    ASSERT_TRUE(pass(talk, skin).endsWith("ok"));

    for (const int id : ids)
        EXPECT_EQ(talk.on(4).shapes().findById(id)->textFrame().autoSize(), 0);
}

// A refused recognition doesn't stop the colours, so that case ends with "ok" and has to be
// undone. After stop() or resetState() at the first slide nothing more is told, not even an end,
// and a slide show ends the pass as interrupted. None of these three may have written anything.
TEST_F(Engine, endsOnceWhateverHappens)
{
    const struct {
        const char* name;
        std::function<void(KxFullBeautifyControllerTp&, int)> during;
        QString end;
        bool isUntouched;
    } cases[] = {
        {"refused", {}, "ok", false},
        {"stopped", [](auto& engine, int done) { done == 1 ? void(engine.stop()) : void(); }, "1/3", true},
        {"reset", [](auto& engine, int done) { done == 1 ? engine.resetState() : void(); }, "1/3", true},
        {"slide show", [&](auto&, int done) { talk.presentation().setSlideShowState(done == 1); }, "interrupted", true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        // The case without an action is the one that gets a failing service instead.
        if (!one.during)
            bend(recognitionPath, {{"status", 500}});
        const QString told = pass(talk, colorPass({{"slideIndexs", QVariantList{0, 1, 2}}}), one.during);
        // The show starts at count 1 and only a later count would end it. An interrupted pass has
        // none, so it is ended here before the next pass.
        talk.presentation().setSlideShowState(0);
        EXPECT_TRUE(told.endsWith(one.end)) << qPrintable(told);
        if (!one.isUntouched)
            talk.tool().undo();
        expectUntouched();
    }
    // An unknown method is refused before any slide is counted.
    EXPECT_EQ(pass(talk, {{"method", "Polish"}}), "0/0 refused");
}

// The document closes before the first slide, after the first, and after the last of 14. Until
// then the pass is interrupted; at 14/14 the slides are done but there is nothing left to write
// to, so it fails.
TEST_F(Engine, endsWithTheDocument)
{
    for (const QVariantMap& parameters : {colorPass(), skinPass(20260004)})
        for (const int stage : {0, 1, 14}) {
            // A deck for each round, since the round closes it.
            const Deck deck = open(before);
            const QString told = pass(deck, parameters, [&](KxFullBeautifyControllerTp&, int done) {
                if (done == stage)
                    closeActiveDocument();
            });
            const QString end = stage == 14 ? " failed" : " interrupted";
            EXPECT_TRUE(told.endsWith(QStringLiteral("%1/14").arg(stage) + end)) << qPrintable(told);
        }
}

// A listener may delete the engine from within a signal: after a slide, before writing, or at the
// end. Code that touched the engine after such a signal would use freed memory. Whatever the
// moment, the tool must be back at depth 0.
TEST_F(Engine, mayBeDeletedInItsOwnSignals)
{
    using Tp = KxFullBeautifyControllerTp;
    const std::function<void(Tp&, std::function<void()>)> signalsOf[] = {
        [](Tp& engine, auto end) { QObject::connect(&engine, &Tp::sigSlideFinished, end); },
        [](Tp& engine, auto end) { QObject::connect(&engine, &Tp::beginApplyTemplate, end); },
        [](Tp& engine, auto end) { QObject::connect(&engine, &Tp::sigFullTextBeautifyApplyFinished, end); },
    };
    QVariantMap parameters = colorPass({{"slideIndexs", QVariantList{0, 3}}, {"width", 320}, {"height", 180}});
    for (const auto& connectEnd : signalsOf) {
        auto engine = std::make_unique<Tp>();
        engine->attachPresentation(&talk.presentation());
        ASSERT_EQ(engine->apply(parameters), S_OK);
        connectEnd(*engine, [&] { engine.reset(); });
        EXPECT_TRUE(waitUntil([&] { return !engine; }, 120000));
        // Gives what was still queued for the deleted engine the chance to arrive.
        turn(10);
        EXPECT_EQ(talk.tool().depth(), 0);
    }
    talk.tool().undo(); // the last one had written
    expectUntouched();
}

// The first face goes to the title and the second to the text below it. No content may be lost,
// and one undo brings the former fonts back.
TEST_F(Engine, givesTitlesAndTextsOtherFonts)
{
    EXPECT_TRUE(pass(talk, fontPass("Caladea", "Carlito")).endsWith("ok"));
    EXPECT_EQ(talk.on(4).shapes().item(1)->textFrame().textRange().font().name(), "Caladea");
    EXPECT_EQ(talk.on(4).shapes().item(2)->textFrame().textRange().font().name(), "Carlito");
    EXPECT_EQ(lostBetween(before, talk.saved()), QStringList());
    talk.tool().undo();
    expectUntouched();
}

// The edits come after the last slide is done but before anything is written. Slide 1 goes, the
// former slide 2 gets a new shape, and the former slide 3 moves to place 5. The edited slide keeps
// the user's version, while the moved one still gets its colours at its new place.
TEST_F(Engine, leavesWhatTheUserDoesMeanwhile)
{
    const int id = talk.on(3).id();
    const QString told =
        pass(talk, colorPass({{"slideIndexs", QVariantList{0, 1, 2}}}), [&](KxFullBeautifyControllerTp&, int done) {
            if (done != 3)
                return;
            talk.on(1).remove();
            // After the removal number 1 is the former slide 2, and number 2 below is the former
            // slide 3.
            talk.on(1).shapes().addShape("rect", 0, 0, 9, 9);
            talk.on(2).moveTo(5);
        });
    EXPECT_TRUE(told.endsWith("3/3 ok")) << qPrintable(told);
    EXPECT_NE(accentOf(1), QColor("#0b6e99"));
    EXPECT_EQ(talk.on(5).id(), id);
    EXPECT_EQ(accentOf(5), QColor("#0b6e99"));
}

// A page first has slides prepared and shown, which leaves the document as it is, and has them
// written later. Slides are asked for as 1, 0 and told as 0, 1, in the order of the deck.
TEST_F(Engine, worksForAPage)
{
    Page page;
    KxFullBeautifyController engine;
    engine.setJsApi(&page);
    EXPECT_TRUE(engine.startBeautify());
    EXPECT_EQ(engine.apply(colorPass({{"needBeautifyIndexs", QVariantList{1, 0}}})), E_FAIL); // no size
    QVariantMap parameters = colorPass({{"needBeautifyIndexs", QVariantList{1, 0}}, {"width", 320}, {"height", 180}});
    ASSERT_EQ(engine.apply(parameters), S_OK);
    EXPECT_TRUE(waitUntil([&] { return page.told.contains("all ChangeColor"); }, 120000));
    // The moment at which this note comes is not what is tested, so it is taken out before the
    // order is compared.
    page.told.removeAll("scenes");
    EXPECT_EQ(page.told, (QStringList{"0:7", "1:7", "all ChangeColor"}));
    expectUntouched();

    engine.clearRunFlags();
    // Indexes 0 and 1 were prepared above and 3 was not, yet all of them must be written. Index 2
    // is in neither list, so slide 3 keeps its colours.
    engine.setSlideIndexes({0, 1}, {3});
    engine.setApplyMode(true);
    page.told.clear();
    ASSERT_EQ(engine.startOnWorkingCopy(), S_OK);
    EXPECT_TRUE(waitUntil([&] { return page.told.contains("written"); }, 120000));
    EXPECT_EQ(page.percent, 100);
    EXPECT_EQ(accentOf(2), QColor("#0b6e99"));
    EXPECT_NE(accentOf(3), QColor("#0b6e99"));
    EXPECT_EQ(accentOf(4), QColor("#0b6e99"));
    talk.tool().undo();
    expectUntouched();
    // With nothing under way, stopping and restoring still succeed, but there is nothing left to
    // start on.
    EXPECT_EQ(engine.stopIfNotApplying(), S_OK);
    EXPECT_EQ(engine.restoreSlide({}), S_OK);
    EXPECT_EQ(engine.startOnWorkingCopy(), E_FAIL);
}

// Each request of a page is answered through its callback or the preview note. Without a
// presentation it fails at once, and then no answer is to be waited for.
TEST_F(Engine, answersThePage)
{
    Page page;
    KxFullBeautifyController engine;
    engine.setJsApi(&page);
    EXPECT_EQ(engine.requests().getColors({{"callback", "colors"}}), E_FAIL);
    engine.attachActivePresentation();
    engine.createDirtyDocuments();
    engine.workingCopy()->dirtySlide(3);
    // Waits for the first note after an accepted request and empties the list, so that the next
    // call can't take an old answer for its own.
    const auto answer = [&](HRESULT code) {
        EXPECT_EQ(code, S_OK);
        EXPECT_TRUE(waitUntil([&] { return !page.told.isEmpty(); }, 120000));
        return std::exchange(page.told, {}).join('|');
    };
    const QVariantMap copied{{"slideIndex", 3}, {"callback", "done"}, {"isBeaFinished", true}};
    const QString key = answer(engine.requests().uploadSlide(copied));
    EXPECT_TRUE(key.startsWith(R"(done {"is_ok":true,"slideObjKey":")")) << qPrintable(key);
    EXPECT_EQ(answer(engine.requests().uploadSlide(copied)), key); // as it is known
    EXPECT_EQ(engine.requests().uploadSlide({{"slideIndex", 2}, {"isBeaFinished", true}}), E_FAIL);
    // One "#" for each of the twelve theme colours.
    EXPECT_EQ(answer(engine.requests().getColors({{"callback", "colors"}})).count('#'), 12);
    EXPECT_TRUE(answer(engine.requests().requestMasterInfo(copied)).startsWith("done {"));
    // An unknown voucher is accepted as a request and fails only later, as a preview that didn't
    // come.
    EXPECT_EQ(answer(engine.requests().downloadFile({{"dlInfo", "nothing"}, {"slideIndex", 3}})), "no slide");

    const QJsonObject question{{"ids", QJsonArray{1000}}};
    const QString files = getDomainUrlWithPath("pomraapiquarx", "/proxy/easy/pandov3/fetch/fileurls");
    const QJsonDocument found = QJsonDocument::fromJson(fetchFromStandIn(files, &question));
    // The voucher is what follows the last slash of the address.
    const QString voucher = found["data"]["fetchResults"][0]["mb_url"].toString().section('/', -1);
    const int shapes = talk.on(4).shapes().count();
    // Looks the copy up anew each time instead of holding on to a slide that a download or a
    // restore may replace.
    const auto shapesOfCopy = [&] { return engine.workingCopy()->existingDirtySlide(3)->shapes().count(); };
    EXPECT_EQ(answer(engine.requests().downloadFile({{"dlInfo", voucher}, {"slideIndex", 3}})), "slide");
    // The downloaded page takes the place of the copy's contents, so the count differs. Restoring
    // the download brings the former count back, and the talk itself is left alone throughout.
    EXPECT_NE(shapesOfCopy(), shapes);
    EXPECT_EQ(engine.restoreDownloadSlide({{"slideIndex", 3}}), S_OK);
    EXPECT_EQ(shapesOfCopy(), shapes);
    EXPECT_FALSE(engine.priorWorkingCopy()->hasDirtySlides());
    EXPECT_EQ(engine.restoreSlide({{"slideIndex", 3}}), S_OK);
    EXPECT_FALSE(engine.workingCopy()->hasDirtySlides());
    expectUntouched();
}

// Whatever is answered, each pass ends; slides that got nothing stay as they are.
TEST_F(Engine, bearsWrongAnswersToSkinsAndLayouts)
{
    const QString service = "/proxy/orvik/api/easy/pandov3/";
    const QJsonObject refusal{{"body", R"({"result": "error", "msg": "no"})"}};
    // The failures go along the way of a pass: the match, the files of the template, their
    // addresses and their check sums. The last two cases ask for templates that don't exist, so
    // they need no spoilt answer and have no path.
    const struct {
        const char* name;
        QVariantMap parameters;
        QString path;
        QJsonObject how;
    } cases[] = {
        {"skin not matched", skinPass(20260004), service + "match/supporting", refusal},
        {"no answer", skinPass(20260004), service + "match/supporting", {{"delay", 60000}}},
        {"match cut off", skinPass(20260004), service + "match/supporting", {{"cutAfter", 10}}},
        {"no file of the skin", skinPass(20260004), service + "feature/download", {{"status", 500}}},
        {"no addresses", skinPass(20260004), "/proxy/easy/pandov3/fetch/fileurlssig", refusal},
        {"wrong sums", skinPass(20260004), "/proxy/easy/pandov3/fetch/fileurlssig", {{"wrongMd5", true}}},
        {"layout not matched", layoutPass(20260001), service + "match/multi/matchlayout", {{"status", 404}}},
        {"no files of the layout", layoutPass(20260001), service + "feature/downloads", {{"body", "[1"}}},
        {"no such skin", skinPass(1), {}, {}},
        {"no such layout", layoutPass(1), {}, {}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        if (!one.path.isEmpty())
            bend(one.path, one.how);
        QVariantMap parameters = one.parameters;
        parameters["slideIndexs"] = QVariantList{0, 2, 3};
        const QString told = pass(talk, parameters);
        // Every slide is counted, with or without a result, so a failure in one step may not end
        // the pass early.
        EXPECT_TRUE(told.startsWith("0/3 1/3 2/3 3/3 ")) << qPrintable(told);
        EXPECT_EQ(lostBetween(before, talk.saved()), QStringList());
        // Some failures still leave something to write and others nothing. An undo without a step
        // of the pass would take back something else.
        if (told.endsWith("ok"))
            talk.tool().undo();
        expectUntouched();
    }
}

// What slides share changes with the first of them.
TEST_F(Engine, changesSlidesInTheirOrderWhicheverAnswerComesFirst)
{
    Page page;
    KxFullBeautifyController engine;
    engine.setJsApi(&page);
    engine.startBeautify();
    QVariantMap parameters = skinPass(20260004);
    parameters.insert({{"needBeautifyIndexs", QVariantList{0, 3, 4}}, {"width", 320}, {"height", 180}});
    // The first of the three slides gets its match 1.5 seconds late, so the other two are answered
    // before it.
    bend("/proxy/orvik/api/easy/pandov3/match/supporting", {{"delay", 1500}}); // of the cover

    ASSERT_EQ(engine.apply(parameters), S_OK);

    EXPECT_TRUE(waitUntil([&] { return page.told.contains("all ChangeSkin"); }, 120000));
    // Notes of slides have the form index:status. The cover must still be told first, although its
    // answer came last.
    EXPECT_EQ(page.told.filter(":"), (QStringList{"0:7", "3:7", "4:7"}));
}

// With the copy at place 7 the talk has two sections, which get the numbers 1 and 2 in the order
// of the deck. The list on slide 2 gets one entry more, and that entry has to appear with its
// number 9. Everything from the file before the pass must still be there.
TEST_F(Engine, numbersSectionsAndKeepsAllContents)
{
    talk.on(3).duplicate()->moveTo(7);
    TextRange entries = talk.on(2).shapes().item(2)->textFrame().textRange();
    entries.setText(entries.text() + "\rA ninth entry");
    const QByteArray file = talk.saved();
    ASSERT_TRUE(pass(talk, skinPass(20260002)).endsWith("ok"));
    const QByteArray beautified = talk.saved();
    EXPECT_EQ(lostBetween(file, beautified), QStringList());
    const QMap<QString, QByteArray> parts = partsOf(beautified);
    // Looks for a whole run of text, so a "9" inside a longer text doesn't count. The part's name
    // begins with a slash that the keys of the map don't have.
    const auto shows = [&](int slide, const char* text) {
        return parts[talk.on(slide).part()->name().mid(1)].contains(QByteArray("<a:t>") + text + "</a:t>");
    };
    EXPECT_TRUE(shows(2, "9") && shows(2, "A ninth entry"));
    EXPECT_TRUE(shows(3, "1") && shows(3, "What we learned from 240 neighbours"));
    EXPECT_TRUE(shows(7, "2") && shows(7, "What we learned from 240 neighbours"));
}

// A typed number wins over counting: the only section of this deck would be the first, but a typed
// 4 has to stay 4. The look may write it with a leading zero, as "04".
TEST_F(Engine, keepsTheTypedNumberOfALoneSection)
{
    for (const QString& number : {"1", "4"}) {
        Deck made = ::deck().slide(LayoutTitle).slide(LayoutSectionHeader);
        made.shape(1, 1).textFrame().textRange().setText("Soil");
        made.shape(2, 1).textFrame().textRange().setText("The experiment");
        made.shape(2, 2).textFrame().textRange().setText("Roofs on a meadow");
        made.textBox(number);
        const Deck sections = open(made.saved());
        ASSERT_TRUE(pass(sections, skinPass(20260002)).endsWith("ok"));
        const QByteArray slide = partsOf(sections.saved()).value(sections.on(2).part()->name().mid(1));
        EXPECT_TRUE(slide.contains("<a:t>" + number.toUtf8() + "</a:t>") ||
                    slide.contains("<a:t>0" + number.toUtf8() + "</a:t>"));
    }
}

// The cover's title moves into another design together with its effect. The effect may neither get
// lost nor be added a second time, so exactly one is left.
TEST_F(Engine, carriesEachEffectOfACoverOnce)
{
    Deck made = ::deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee");
    made.on(1).timeline().mainSequence().addEffect(made.shape(1, 1), animation::EffectType::Fade,
                                                   animation::EffectClass::Entrance);
    const Deck cover = open(made.saved());

    ASSERT_TRUE(pass(cover, skinPass(20260002)).endsWith("ok"));

    EXPECT_EQ(cover.on(1).timeline().mainSequenceCount(), 1);
}

// With this look slide 3 becomes a section with the number 1. Once a large object lies on it, it
// must be treated as content: the object stays and no number appears.
TEST_F(Engine, dressesNoSlideOfALargeObjectAsASection)
{
    addObject(talk.on(3), "Map", 470);
    QVariantMap skin = skinPass(20260002);
    skin["slideIndexs"] = QVariantList{2};
    ASSERT_TRUE(pass(talk, skin).endsWith("ok"));
    const QByteArray slide = partsOf(talk.saved()).value(talk.on(3).part()->name().mid(1));
    // Either kind of quotes may enclose the name in the saved part.
    EXPECT_TRUE(slide.contains("'Map'") || slide.contains("\"Map\""));
    EXPECT_FALSE(slide.contains("<a:t>1</a:t>")) << "a section's number";
}

// The cell has a typed font name before the pass. Afterwards it must refer to the theme's minor
// font, so that it follows the look like other text.
TEST_F(Engine, writesTablesInTheLettersOfTheLook)
{
    // Finds the table anew on each call, because the pass may rebuild the slide. It relies on
    // there being one, which the first assertion makes sure of.
    const auto firstCell = [&] {
        const ShapeRange shapes = talk.on(4).shapes().range();
        const auto table = std::ranges::find_if(shapes, [](const Shape* shape) { return shape->table(); });
        return (*table)->table()->cell(1, 1)->textFrame().textRange();
    };
    ASSERT_TRUE(talk.on(4).shapes().addTable(2, 2, 60, 400, 400, 80));
    firstCell().setText("Team");
    firstCell().font().setName("Times New Roman");
    QVariantMap skin = skinPass(20260004);
    skin["slideIndexs"] = QVariantList{3};

    ASSERT_TRUE(pass(talk, skin).endsWith("ok"));

    EXPECT_EQ(firstCell().font().themeReference(Font::Latin), Font::MinorFont);
}

// Sixteen boxes from one corner make a drawing, with a logo inside, and a bulb hangs on a cord as
// a group. The pass may move or scale the drawing but not take the logo out of it, drop a part or
// break up the group.
TEST_F(Engine, leavesDrawingsOfACoverWholeWithTheirPictures)
{
    Deck made = ::deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Music sound interpreter");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee");
    for (int i = 0; i < 16; ++i)
        made.shape("Part").at(100, 150, 60 + 8 * i, 40 + 10 * i).fill(accent(1 + i % 6));
    made.picture(plainImage(Qt::red, 600, 400)).at(110, 160, 90, 60).lastShape().setName("Logo");
    Shape& bulb = made.picture(plainImage(Qt::yellow)).at(800, 60, 40, 40).lastShape();
    // The cord is centred at 820, as the bulb is, and ends at 60 where the bulb begins.
    Shape& cord = made.shape("Cord").at(819, 20, 2, 40).fill(accent(1)).lastShape();
    ShapeRange({&bulb, &cord}).group();
    const Deck cover = open(made.saved());

    ASSERT_TRUE(pass(cover, skinPass(20260006)).endsWith("ok"));

    const ShapeRange shapes = cover.on(1).shapes().range();
    EXPECT_EQ(std::ranges::count(shapes, QString("Part"), &Shape::name), 16);
    const auto logo = std::ranges::find(shapes, QString("Logo"), &Shape::name);
    const auto part = std::ranges::find(shapes, QString("Part"), &Shape::name);
    ASSERT_TRUE(logo != shapes.end() && part != shapes.end());
    // The logo began at 110 and the parts at 100, so it was 10 to the right of them. The tolerance
    // of 5 leaves room for some scaling.
    EXPECT_NEAR((*logo)->left() - (*part)->left(), 10, 5);
    EXPECT_TRUE(std::ranges::any_of(shapes, [](const Shape* shape) { return shape->groupItems().count() == 2; }));
}

// Pictures that are placed together carry a tag. Slides 2 to 5 must have 2, 5, 9 and 3 tagged
// shapes, so no picture may be left out of the collage of its slide.
TEST_F(Engine, makesACollageOfSeveralPictures)
{
    const Deck photos = open(readFile(QCoreApplication::applicationDirPath() + "/samples/talk-photos.pptx"));
    ASSERT_TRUE(pass(photos, layoutPass(20260001)).endsWith("ok"));
    for (const auto& [number, count] : {std::pair(2, 2), {3, 5}, {4, 9}, {5, 3}}) {
        QStringList collages;
        for (Shape* shape : photos.on(number).shapes().range())
            if (const QString key = shape->tags().value(TagKey::placingPicture); !key.isEmpty())
                collages += key;
        EXPECT_EQ(collages.size(), count);
    }
}

// The table is tagged with the skin it was dressed in, which follows from the look's number:
// 20260001 leaves 1 when divided by 5, and 20260003 leaves 3. Contents must survive, and one undo
// must restore every part.
TEST_F(Engine, dressesTablesInTheColoursOfTheLook)
{
    constexpr int tableSlide = 10;
    for (const int look : {20260001, 20260003}) {
        const Deck deck = open(before);
        EXPECT_TRUE(pass(deck, layoutPass(look)).endsWith("ok"));
        EXPECT_EQ(lostBetween(before, deck.saved()), QStringList());
        Shape* table = nullptr;
        for (Shape* shape : deck.on(tableSlide).shapes().range())
            table = shape->table() ? shape : table;
        ASSERT_TRUE(table);
        EXPECT_EQ(table->tags().value("TABLE_SKINIDX"), QString::number(look % 5));
        deck.tool().undo();
        EXPECT_EQ(partsOf(deck.saved()), partsOf(before));
    }
}

// A layout and then a skin are tried on the same six slides, and both are written together
// afterwards. Slides 3 and 4 were among the six and end in one look; slide 6 was not and keeps
// another.
TEST_F(Engine, givesAPageSkinsAndLayouts)
{
    Page page;
    KxFullBeautifyController engine;
    engine.setJsApi(&page);
    engine.startBeautify();
    const QVariantMap slides{{"needBeautifyIndexs", QVariantList{0, 1, 2, 3, 4, 13}}, {"width", 320}, {"height", 180}};
    for (QVariantMap parameters : {layoutPass(20260001), skinPass(20260004)}) {
        parameters.insert(slides);
        ASSERT_EQ(engine.apply(parameters), S_OK);
        const QString end = "all " + parameters["method"].toString();
        ASSERT_TRUE(waitUntil([&] { return page.told.contains(end); }, 120000)) << qPrintable(page.told.join(' '));
    }
    page.told.clear();
    engine.clearRunFlags();
    engine.setSlideIndexes({0, 1, 2, 3, 4, 13}, {});
    engine.setApplyMode(true);
    ASSERT_EQ(engine.startOnWorkingCopy(), S_OK);
    // Nothing is waited for here: the slides are ready on the working copy, so they are written
    // within the call.
    EXPECT_EQ(page.told, (QStringList{"writing", "written"}));
    EXPECT_EQ(lostBetween(before, talk.saved()), QStringList());
    const auto lookOf = [&](int slide) { return BEAUTIFYDOCUMENT::templateOf(talk.on(slide).design()).index; };
    EXPECT_EQ(lookOf(3), lookOf(4));
    EXPECT_NE(lookOf(3), lookOf(6));
    talk.tool().undo();
    expectUntouched();
}

// The second choice comes while the first is still at its beginning. Only slide 3 of the latest
// may be told; a note for 0 or 2 would be a late result of the choice that was given up.
TEST_F(Engine, goesOnWithTheLatestChoice)
{
    Page page;
    KxFullBeautifyController engine;
    engine.setJsApi(&page);
    engine.startBeautify();
    const QVariantMap size{{"width", 320}, {"height", 180}};
    QVariantMap former = layoutPass(20260001);
    QVariantMap latest = skinPass(20260004);
    former.insert(size);
    latest.insert(size);
    former["needBeautifyIndexs"] = QVariantList{0, 2};
    latest["needBeautifyIndexs"] = QVariantList{3};
    ASSERT_EQ(engine.apply(former), S_OK); // it has to read the slides first
    ASSERT_EQ(engine.apply(latest), S_OK);
    EXPECT_TRUE(waitUntil([&] { return page.told.contains("all ChangeSkin"); }, 120000));
    EXPECT_EQ(page.told.filter(":"), QStringList("3:7"));
    expectUntouched();
}

// Online slides come in behind the user's own, in the step of the pass.
TEST_F(Engine, bringsOnlineSlidesIn)
{
    const QStringList ids{"1000", "1001"};
    const int count = talk.slides().count();
    // The refused round comes first and must add no slide, so the second round still starts from
    // the same count.
    for (const bool isRefused : {true, false}) {
        Page page;
        KxFullBeautifyController engine;
        engine.setJsApi(&page);
        engine.setPresentation(&talk.presentation());
        engine.createDirtyDocuments();
        if (isRefused)
            bend("/proxy/easy/pandov3/fetch/fileurlssig", {{"body", R"({"result": "error", "msg": "no"})"}});
        // An empty list of slides is refused at once, without a note to the page.
        EXPECT_EQ(engine.downloadTemplates({}, {}), E_FAIL);
        ASSERT_EQ(engine.downloadTemplates(ids, {}), S_OK);
        const QString end = isRefused ? "no templates" : "written";
        EXPECT_TRUE(waitUntil([&] { return page.told.contains(end); }, 120000)) << qPrintable(page.told.join(' '));
        EXPECT_EQ(talk.slides().count() > count, !isRefused);
    }
    // One undo takes out everything that the second round brought in.
    talk.tool().undo();
    expectUntouched();
}

// A skin that is chosen after a font replaces it in the plan. When everything is switched off and
// a layout is chosen, the earlier skin comes back with it but the font stays off.
TEST(CommandPlans, letLaterChoicesDecide)
{
    using Command = KxFullTextBeautifyCommand;
    CommandPlan plan;
    plan.setPlanParameters(Command::ChangeFont, {{"method", "ChangeFont"}});
    plan.setPlanParameters(Command::ChangeSkin, {{"method", "ChangeSkin"}});
    EXPECT_EQ(plan.kinds(), QList<int>{Command::ChangeSkin});
    plan.disableAllKinds();
    plan.setPlanParameters(Command::TidyLayout, {{"method", "TidyLayout"}});
    EXPECT_TRUE(plan.isKindEnabled(Command::ChangeSkin));
    EXPECT_FALSE(plan.isKindEnabled(Command::ChangeFont));
    // Names are matched without regard to case, and an empty one stands for no command.
    EXPECT_EQ(Command::typeFromName("changecolor"), Command::ChangeColor);
    EXPECT_EQ(Command::typeFromName({}), Command::None);
    // The list comes back sorted, without the text and the negative number, and 2.0 counts as 2.
    EXPECT_EQ(readSortedIntList({{"n", QVariantList{3, "x", -1, 1, 2.0}}}, "n"), (std::vector<int>{1, 2, 3}));
}
