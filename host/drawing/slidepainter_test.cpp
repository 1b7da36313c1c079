/*
 * Checks the painting of slides, layouts, masters, shapes and thumbnails by what ends up in the
 * pixels. Each test builds a small presentation with a Deck, paints it, and looks at counts of an
 * exact colour, single pixels, whole images or raw bytes. The plain call may hand out a kept
 * picture, while paintedAnew() passes an environment and so goes past the kept ones; the two are
 * set against each other. A theme agent and a shape model of the tests' own show that the painter
 * asks these for its colours.
 */
#include "host/document/table.h"
#include "host/drawing/delegatethemeagent.h"
#include "host/drawing/slidepainter.h"
#include "host/drawing/thumbnails.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QFile>
#include <QTemporaryDir>

using namespace drawing;

namespace
{

const QSize small(480, 270);

// Alpha and any padding of the rows count too, but the size isn't among the bytes.
QByteArray bytesOf(const QImage& image)
{
    return QByteArray(reinterpret_cast<const char*>(image.constBits()), int(image.sizeInBytes()));
}

// Alpha is masked out on both sides, so 0x112233 and 0xFF112233 find the same pixels. The match is
// exact: blended pixels at smoothed edges don't count.
int countOf(const QImage& image, QRgb color)
{
    int count = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            count += (image.pixel(x, y) & 0xFFFFFF) == (color & 0xFFFFFF);
    return count;
}

// A null image passes as well, for 0 pixels equal 0 * 0.
bool isBlank(const QImage& image)
{
    return countOf(image, 0xFFFFFFFF) == image.width() * image.height();
}

// Always anew: pictures made with an environment of their own aren't kept.
QImage paintedAnew(SlideBase& page, const QSize& pixels = small)
{
    return paintSlide(page, pixels, KDrawingEnvParam());
}

// Gathers what could make painting vary: a line break, a blurred shadow, a gradient at an angle, a
// rotation and a picture. lastShape() moves on with each new shape, so the shadow is set before
// the next one is added.
Deck richDeck()
{
    Deck deck = ::deck().slide().textBox("Some text with\vtwo lines").shape("Shadow").fill(accent(1)).text("Words");
    OuterShadowEffect shadow;
    shadow.blur = 100000;
    shadow.distance = 50000;
    Effects effects = deck.lastShape().effects();
    effects.outerShadow = shadow;
    deck.lastShape().setEffects(effects);
    deck.shape("Gradient").at(300, 200, 200, 100);
    deck.lastShape().setFill(Fill::gradient({{accent(2), 0}, {accent(3), 1}}, PositiveFixedAngle::fromDegrees(30)));
    deck.lastShape().setRotation(20);
    return deck.picture(plainImage(Qt::darkGreen));
}

// The wrapped theme with another colour scheme.
class RecoloredTheme : public DelegateThemeAgent
{
public:
    RecoloredTheme(const IThemeAgent& source, const ThemeColorScheme& scheme)
        : DelegateThemeAgent(source)
        , m_scheme(scheme)
    {
    }

    // Both ways to the colours lead to the new scheme: the interpreter that resolves them and the
    // scheme itself. The mapping still comes from the wrapped agent.
    SchemeColorInterpreter interpreter() const override { return SchemeColorInterpreter(m_scheme, colorMapping()); }
    const ThemeColorScheme* colorScheme() const override { return &m_scheme; }

private:
    ThemeColorScheme m_scheme;
};

class RedModel : public DelegateRubberRenderChildModel
{
public:
    using DelegateRubberRenderChildModel::DelegateRubberRenderChildModel;

    FillFetcher fillFetcher(const KDrawingEnvParam& environment) const override
    {
        return {DelegateRubberRenderChildModel::fillFetcher(environment).interpreter(),
                Fill::solid(Color::fromRgb(0xFFFF0000))};
    }
    OutlineFetcher outlineFetcher(const KDrawingEnvParam&) const override { return {}; }
};

} // namespace

TEST(SlidePainter, theSameStateGivesTheSameBytes)
{
    const Deck deck = richDeck();
    const QByteArray first = bytesOf(paintedAnew(deck.on(1)));
    EXPECT_EQ(bytesOf(paintedAnew(deck.on(1))), first);
    // The first plain call may have to paint and the second may hand out the kept picture; both
    // must equal the picture painted anew.
    EXPECT_EQ(bytesOf(paintSlide(deck.on(1), small)), first);
    EXPECT_EQ(bytesOf(paintSlide(deck.on(1), small)), first);
    // A reopened copy has other objects at other addresses, so bytes that depended on these or on
    // anything not saved would differ.
    const Deck copy = deck.reopened();
    EXPECT_EQ(bytesOf(paintedAnew(copy.on(1))), first);
}

TEST(SlidePainter, sizesAndFactors)
{
    const Deck deck = ::deck().slide();
    // A page of 960 by 540 points is 13.333 by 7.5 inches; times 96 this gives 1280 by 720, and
    // factor 0.75 gives one pixel for each point.
    EXPECT_EQ(paintSlide(deck.on(1)).size(), QSize(1280, 720));
    EXPECT_EQ(paintSlide(deck.on(1), 0.75).size(), QSize(960, 540));
    EXPECT_EQ(paintSlide(deck.on(1), QSize(101, 77)).size(), QSize(101, 77));
    EXPECT_EQ(paintSlide(deck.on(1), small).devicePixelRatio(), 1);
    EXPECT_TRUE(paintSlide(deck.on(1), QSize()).isNull());
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_EQ(exportSlide(deck.on(1), file, "png", small), S_OK);
    EXPECT_EQ(QImage::fromData(file.data()).size(), small);
    EXPECT_EQ(exportSlide(deck.on(1), QStringLiteral("/no/such/folder/slide.png")), E_FAIL);
}

TEST(SlidePainter, picturesFollowEveryEditAtOnce)
{
    Deck deck = ::deck().slide().shape("Square").fill(Color::fromRgb(0xFF112233));
    ASSERT_GT(countOf(paintSlide(deck.on(1), small), 0x112233), 0);
    // The edit is still open here, and the picture must follow it all the same. After cancel() the
    // old colour has to be back, so a picture kept during the edit mustn't be handed out again.
    deck.tool().begin();
    deck.fill(Color::fromRgb(0xFF445566));
    EXPECT_EQ(countOf(paintSlide(deck.on(1), small), 0x112233), 0);
    EXPECT_GT(countOf(paintSlide(deck.on(1), small), 0x445566), 0);
    deck.tool().cancel();
    EXPECT_GT(countOf(paintSlide(deck.on(1), small), 0x112233), 0);
    deck.lastShape().setVisible(false);
    EXPECT_TRUE(isBlank(paintSlide(deck.on(1), small)));
}

TEST(SlidePainter, emptyPlaceholdersOnlyShowInPicturesOfLayouts)
{
    const Deck deck = ::deck().slide(LayoutTitle);
    // Makes sure that there are placeholders to leave out; on a page without shapes the next check
    // would prove nothing.
    ASSERT_GT(deck.on(1).shapes().count(), 0);
    EXPECT_TRUE(isBlank(paintSlide(deck.on(1), small)));
    EXPECT_FALSE(isBlank(paintSlide(*deck.on(1).layout(), small)));
    EXPECT_FALSE(isBlank(paintSlide(*deck.on(1).master(), small)));
    ASSERT_EQ(deck.shape(1, 1).textFrame().textRange().setText("Title"), S_OK);
    EXPECT_FALSE(isBlank(paintSlide(deck.on(1), small)));
}

TEST(SlidePainter, shapesOfTheMasterShowUnlessThePageHidesThem)
{
    const Deck deck = ::deck().slide();
    Shape* line = deck.on(1).master()->shapes().addShape(QStringLiteral("rect"), 100, 100, 100, 100);
    ASSERT_TRUE(line);
    line->setFill(Fill::solid(Color::fromRgb(0xFF112233)));
    EXPECT_GT(countOf(paintSlide(deck.on(1), small), 0x112233), 0);
    deck.on(1).setDisplayMasterShapes(false);
    EXPECT_EQ(countOf(paintSlide(deck.on(1), small), 0x112233), 0);
}

TEST(SlidePainter, numbersOnTheMasterAreThoseOfTheSlides)
{
    const Deck deck = ::deck().slide().slide();
    Shape* box = deck.on(1).master()->shapes().addTextBox(100, 100, 100, 50);
    ASSERT_TRUE(box);
    text::TextBody& body = *box->drawing().textBody();
    ASSERT_EQ(body.setText("x"), S_OK);
    // The paragraph becomes "x" with a number field whose stored text is "#". Were that text
    // painted, the pictures couldn't equal the later ones with "x1" and "x2" typed in.
    const pugi::xml_node letter = body.node().child("a:p").child("a:r");
    deck.presentation().journal().insertXml(letter.parent(),
                                            R"(<a:fld id="{1}" type="slidenum"><a:rPr/><a:t>#</a:t></a:fld>)");
    const QImage first = paintSlide(deck.on(1), small);
    const QImage second = paintSlide(deck.on(2), small);
    ASSERT_EQ(body.setText("x1"), S_OK);
    EXPECT_EQ(paintSlide(deck.on(1), small), first);
    ASSERT_EQ(body.setText("x2"), S_OK);
    EXPECT_EQ(paintSlide(deck.on(2), small), second);
}

TEST(SlidePainter, allColorsComeFromTheAgent)
{
    Deck deck = ::deck().slide().shape("Filled").fill(accent(1)).text("Words");
    deck.lastShape().setLine(Outline());
    Shape* table = deck.on(1).shapes().addTable(3, 3, 300, 100, 300, 150);
    ASSERT_TRUE(table);
    const int saved = deck.presentation().saved();

    const IThemeAgent& own = deck.on(1).themeAgent();
    ThemeColorScheme scheme = *own.colorScheme();
    const QRgb old = accent(1).toRgb(own.interpreter());
    for (int slot = Color::Accent1; slot <= Color::Accent6; ++slot)
        scheme.setColor(slot, Color::fromRgb(0xFF00C000));
    const RecoloredTheme agent(own, scheme);
    KDrawingEnvParam environment;
    environment.themeAgent = &agent;

    EXPECT_GT(countOf(paintedAnew(deck.on(1)), old), 0);
    const QImage recolored = paintSlide(deck.on(1), small, environment);
    EXPECT_EQ(countOf(recolored, old), 0);
    EXPECT_GT(countOf(recolored, 0x00C000), 0);
    EXPECT_EQ(deck.presentation().saved(), saved);
    // A recoloured picture kept for the page would show up here as green.
    EXPECT_GT(countOf(paintSlide(deck.on(1), small), old), 0);
}

TEST(SlidePainter, aShapeLooksTheSameOnEverySlide)
{
    // Fractions of points and a rotation put edges between pixels, where a different start of the
    // grid would show in the bytes. The copy stands at other fractions.
    Deck deck = ::deck().slide().shape("One").at(33.3f, 47.1f, 77.7f, 51.9f).text("Text").fill(accent(4));
    deck.lastShape().setRotation(17);
    Deck target = deck.slide();
    ShapeRange copies;
    ASSERT_EQ(ShapeRange({&deck.shape(1, 1)}).copyTo(target.on(2), ShapeRange::KeepLook, &copies), S_OK);
    copies.item(1)->setLeft(401.7f);
    copies.item(1)->setTop(211.9f);

    const QImage one = paintShapes(std::vector<AbstractShape*>{&deck.shape(1, 1).drawing()});
    const QImage other = paintShapes(std::vector<AbstractShape*>{&copies.item(1)->drawing()});
    EXPECT_EQ(one.size(), other.size());
    EXPECT_EQ(bytesOf(one), bytesOf(other));
    EXPECT_EQ(qAlpha(one.pixel(0, 0)), 0);
    EXPECT_EQ(paintShapes(std::vector<AbstractShape*>()).size(), QSize(1, 1));
}

TEST(SlidePainter, modelsDecideWhatIsPainted)
{
    const Deck deck = ::deck().slide().shape("Blue").fill(accent(1));
    const DefaultRenderModel own(deck.shape(1, 1).drawing());
    const RedModel red(&own);
    const QImage image = paintShapes(std::vector<const ShapeVisual*>{&red}, 96, KDrawingEnvParam());
    EXPECT_EQ(image.pixel(image.rect().center()), 0xFFFF0000);
    EXPECT_EQ(countOf(image, accent(1).toRgb(deck.on(1).themeAgent().interpreter())), 0);
}

TEST(SlidePainter, tablesTakeTheirLookFromTheStyleAndGrowWithTheirText)
{
    const Deck deck = ::deck().slide();
    Shape* shape = deck.on(1).shapes().addTable(2, 2, 100, 100, 400, 80);
    ASSERT_TRUE(shape);
    const IThemeAgent& theme = deck.on(1).themeAgent();
    const QRgb header = accent(1).toRgb(theme.interpreter());
    // With factor 0.75 pixels equal points. The table covers y 100 to 180 with two rows of 40: 110
    // lies in the header, 160 in the second row and 220 below the table.
    const QImage before = paintSlide(deck.on(1), 0.75);
    EXPECT_EQ(before.pixel(200, 110) & 0xFFFFFF, header & 0xFFFFFF);
    EXPECT_NE(before.pixel(200, 160) & 0xFFFFFF, 0xFFFFFFu);
    EXPECT_EQ(before.pixel(200, 220) & 0xFFFFFF, 0xFFFFFFu);
    // A file may state rows that are too low for their texts.
    shape->table()->cell(2, 1)->textFrame().textRange().setText("1\r2\r3\r4\r5");
    // 12700 EMU are one point, so by the stated heights the table would end at 141. Five lines
    // have to push the row past 220. At x = 400, in the second column, no letters stand, so the
    // pixel shows the cell itself.
    shape->journal().setAttribute(shape->table()->cellNode(2, 1).parent(), "h", 12700);
    EXPECT_NE(paintSlide(deck.on(1), 0.75).pixel(400, 220) & 0xFFFFFF, 0xFFFFFFu);
}

TEST(SlidePainter, nothingShinesThroughBetweenCells)
{
    const Deck deck = ::deck().slide();
    // 301 points in three columns make 100.33 each, so the borders fall at 200.33 and 300.67,
    // inside pixels. Cells smoothed one by one would let the white ground through there.
    Shape* shape = deck.on(1).shapes().addTable(2, 3, 100, 100, 301, 80);
    ASSERT_TRUE(shape);
    const pugi::xml_node style = shape->table()->node().child("a:tblPr").child("a:tableStyleId");
    shape->journal().setText(style, "{B301B821-A1FF-4177-AEE7-76D212191A09}"); // no lines between its columns
    const QImage image = paintSlide(deck.on(1), 0.75);
    const QRgb header = accent(1).toRgb(deck.on(1).themeAgent().interpreter());
    for (int x = 102; x < 399; ++x)
        ASSERT_EQ(image.pixel(x, 115), header) << x;
}

TEST(SlidePainter, thumbnailsOfLayouts)
{
    const Deck deck = ::deck().slide();
    const std::unique_ptr<IKSlideLayoutHelp> helper = CreateSlideLayoutHelp(&deck.presentation());
    ASSERT_TRUE(helper);
    EXPECT_EQ(helper->pageSize(), QSizeF(19200, 10800));
    EXPECT_EQ(helper->slideImage(deck.on(1), small).size(), small);
    QSet<QString> looks; // by their empty places one can tell them apart
    for (const QVariant& thumbnail : helper->layoutThumbnails(nullptr, QSize(320, 180)))
        looks.insert(thumbnail.toMap()["thumb"].toString());
    EXPECT_EQ(looks.size(), 11);
    // The start counts from zero while "index" and layout() count from one: 2 skips two layouts
    // and the third comes first.
    const QVariantList some = helper->layoutThumbnails(&deck.on(1), QSize(32, 18), 2, 3);
    ASSERT_EQ(some.size(), 3);
    const QVariantMap third = some.first().toMap();
    const CustomLayout* layout = deck.on(1).master()->layout(3);
    EXPECT_EQ(third["layoutId"].toInt(), layout->id());
    EXPECT_EQ(third["name"].toString(), layout->name());
    EXPECT_EQ(third["index"].toInt(), 3);
    EXPECT_EQ(QImage::fromData(QByteArray::fromBase64(third["thumb"].toByteArray())).size(), QSize(32, 18));

    QTemporaryDir folder;
    for (const char* name : {"a.pptx", "b.pptx", "c.pptx"}) {
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(deck.saved());
    }
    // Here 1 is the number of a page, not of a file: with two to a page, page 0 holds a and b, and
    // page 1 holds c alone.
    const QVariantList presets = helper->presetThumbnails(QSize(32, 18), IKSlideLayoutHelp::Wide, folder.path(), 1, 2);
    ASSERT_EQ(presets.size(), 1);
    EXPECT_EQ(presets.first().toMap()["path"].toString(), folder.filePath("c.pptx"));
    EXPECT_TRUE(helper->presetThumbnails(QSize(32, 18), IKSlideLayoutHelp::Standard, folder.path(), 0, 2).isEmpty());
    EXPECT_FALSE(CreateSlideLayoutHelp(nullptr));
}

TEST(SlidePainter, theUnseenBlankBesideAFormulasPictureHasNoBullet)
{
    // The text is one no-break space, which leaves no ink. In the first round the bullet alone
    // keeps the page from being blank; in the second the text has no fill, and the bullet must go
    // with it despite its own colour.
    for (const bool isSeen : {true, false}) {
        Deck made = deck().slide(LayoutBlank).textBox(QString(QChar::Nbsp)).at(40, 40, 400, 60);
        text::PropertySet point(text::PropertySet::Kind::Paragraph);
        point.setBulletKind(BulletCharacter);
        point.set(text::BulletCharacterProperty, 0x2022);
        point.put(text::BulletColor, Color::fromRgb(0xFF2A7F9E));
        point.set(text::BulletColorFollows, 0);
        text::TextBody& body = *made.lastShape().drawing().textBody();
        body.apply(point, 0, body.length());
        if (!isSeen)
            made.lastShape().textFrame().textRange().font().setFill(Fill());
        EXPECT_EQ(isBlank(paintSlide(made.on(1), small)), !isSeen);
    }
}
