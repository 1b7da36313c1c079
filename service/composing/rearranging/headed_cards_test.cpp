/*
 * Tests the arrangement "parts" on slides with a row of captioned pictures, which should come back
 * as cards headed by them. The helpers draw an image, put copies of it with captions on the sample
 * slide, and optionally lay a pattern or a bar into the slide's layout. The tests save and reopen
 * the slide, arrange it and read the cards from the result by their names, and the pictures by
 * their ids.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>
#include <QPainter>

namespace
{

// The new shapes count up from here. Ids below the first one mark the sample's own shapes, which
// slideWith() removes.
constexpr int picture = 100, caption = 200; // ids of the first ones

QByteArray thingOn(const QColor& paper)
{
    QImage image(300, 300, QImage::Format_ARGB32);
    image.fill(paper);
    // The block leaves at least 60 pixels of paper on all sides, so the colour of the paper alone
    // decides how the picture's edges look. The temporary painter is gone at the end of the
    // statement, before the image is saved.
    QPainter(&image).fillRect(70, 60, 160, 180, Qt::darkGreen);
    QByteArray png;
    QBuffer buffer(&png);
    image.save(&buffer, "PNG");
    return png;
}

SlideFile slideWith(const QVector<QRectF>& pictures, const QByteArray& image, double letters = 14)
{
    SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const pugi::xml_node model = descendants(tree, "p:pic").front();
    const QString part = file.addPicture(image);
    for (int i = 0; i < pictures.size(); ++i) {
        const pugi::xml_node copy = tree.append_copy(model);
        set(identityOf(copy), "id", picture + i);
        set(pictureFill(copy).child("a:blip"), "r:embed", part);
        setBox(copy, pictures[i]);
        // Begins 6 points below the picture and at its left edge, so the middle of the caption
        // lies 26 points below the picture, as a caption must for these cards.
        appendTextBox(tree, caption + i, "Caption", {pictures[i].left(), pictures[i].bottom() + 6, 180, 40}, {letters},
                      "What it is and how we use it");
    }
    // Comes last, because the picture that served as the model is among the shapes removed.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && idOf(shape.node) < picture)
            tree.remove_child(shape.node);
    return file;
}

QVector<QRectF> cardsOf(const SlideFile& file)
{
    QVector<QRectF> cards;
    // Cards are recognised by the beginning of the name they get in the result.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card "))
            cards += shape.box;
    return cards;
}

void putPatternBelow(SlideFile& file)
{
    constexpr double wide = 30;
    // The tiles go into the layout, so they belong to the page's background and not to the slide's
    // own shapes.
    pugi::xml_node art = file.root(file.layout()).child("p:cSld").child("p:spTree");
    for (int row = 0; row * wide < file.size().height(); ++row)
        for (int column = row % 2; column * wide < file.size().width(); column += 2) {
            const QRectF box(column * wide, row * wide, wide, wide);
            // A hundred ids per row keep them distinct as long as a row has fewer than 100
            // columns.
            pugi::xml_node look = appendTextBox(art, 1000 + 100 * row + column, "Tile", box, {}, "").child("p:spPr");
            set(look.child("a:prstGeom"), "prst", "diamond");
            setFill(look, "#D0D8D0");
        }
}

} // namespace

TEST(HeadedCards, pictureOfAllKindsComeToOneHeight)
{
    const QVector<QRectF> uneven{{60, 130, 190, 190}, {330, 140, 160, 160}, {620, 124, 200, 200}};
    // The forms are about 1.76, 0.95 and 1.76, a ratio of 1.86. That is below the 2 up to which a
    // single row may keep its own forms.
    const QVector<QRectF> tallOne{{60, 160, 300, 170}, {420, 140, 190, 200}, {640, 168, 210, 119}};
    const struct {
        const char* what;
        QVector<QRectF> boxes;
        QColor paper;
        double rim;
        bool isOnPattern;
    } rows[]{{"things on the page's own colour, which a rim holds together", uneven, Qt::white, 3, false},
             {"a tall one among wide ones", tallOne, "#F0C060", 0, false},
             {"on a pattern", uneven, "#F0C060", 0, true}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        SlideFile file = slideWith(row.boxes, thingOn(row.paper));
        if (row.isOnPattern)
            putPatternBelow(file);
        const Work work = arrangedAs("parts", SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QVector<QRectF> cards = cardsOf(result);
        ASSERT_EQ(cards.size(), row.boxes.size());
        for (int i = 0; i < cards.size(); ++i) {
            const QRectF now = boxOf(findShape(result.shapeTree(), picture + i)), &card = cards[i];
            // All pictures are compared with the first one, while their widths follow from their
            // former proportions.
            EXPECT_NEAR(now.height(), boxOf(findShape(result.shapeTree(), picture)).height(), 0.1);
            EXPECT_NEAR(now.width() / now.height(), row.boxes[i].width() / row.boxes[i].height(), 0.01);
            // The picture has to reach the card's edges at the left, right and top, except for the
            // rim where its paper is as white as the page.
            EXPECT_NEAR(now.left() - card.left(), row.rim, 0.1);
            EXPECT_NEAR(card.right() - now.right(), row.rim, 0.1);
            EXPECT_NEAR(now.top() - card.top(), row.rim, 0.1);
        }
    }
}

TEST(HeadedCards, endAboveABarAcrossAPatternedPage)
{
    SlideFile file = slideWith({{60, 130, 190, 190}, {330, 140, 160, 160}, {620, 124, 200, 200}}, thingOn("#F0C060"));
    putPatternBelow(file);
    // As wide as the page and 80 high at its lower edge; the cards must end above it although it
    // is part of the layout.
    const QRectF bar(0, file.size().height() - 80, file.size().width(), 80);
    const pugi::xml_node art = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(art, 9000, "Bar", bar, {}, "").child("p:spPr"), "#B82030");
    const Work work = arrangedAs("parts", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<QRectF> cards = cardsOf(SlideFile::open(work.file).value());
    ASSERT_EQ(cards.size(), 3);
    for (const QRectF& card : cards)
        EXPECT_LT(card.bottom(), bar.top());
}

TEST(HeadedCards, standInTheMiddleBelowACentredHeadline)
{
    const SlideFile file =
        slideWith({{60, 130, 250, 167}, {350, 126, 200, 167}, {580, 134, 260, 173}}, thingOn("#F0C060"));
    const double wide = file.size().width();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title") {
            setBox(shape.node, {48, 30, wide - 96, 60});
            // Paragraph properties must be the first child of a paragraph, so missing ones are put
            // in front.
            for (pugi::xml_node paragraph : descendants(shape.node, "a:p"))
                set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn",
                    "ctr");
        }
    const Work work = arrangedAs("parts", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<QRectF> cards = cardsOf(SlideFile::open(work.file).value());
    ASSERT_EQ(cards.size(), 3);
    // Equal margins at the left and right, within 2 points, mean that the row is centred on the
    // page.
    EXPECT_NEAR(cards.first().left(), wide - cards.last().right(), 2);
}

// Such as three logos; the widest ones have hardly room there.
TEST(HeadedCards, holdFiguresWhoseWordsAreLargeAlready)
{
    for (const double width : {180, 229}) {
        QVector<QRectF> boxes;
        // The pictures begin 280 apart, so a width of 180 leaves gaps of 100, and 229 leaves 51
        // with the row ending at 859.
        for (int i = 0; i < 3; ++i)
            boxes += {70 + 280.0 * i, 130, width, 160};
        const Work work =
            arrangedAs("parts", SlideFile::open(slideWith(boxes, thingOn(Qt::transparent), 24).save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << width << work.problem.toStdString();
        EXPECT_EQ(cardsOf(SlideFile::open(work.file).value()).size(), 3);
    }
}
