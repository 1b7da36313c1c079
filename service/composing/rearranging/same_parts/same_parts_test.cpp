/*
 * Builds slides with parts made alike, has the arrangement "parts" rework them, and measures where
 * shapes and letters end up. Builders start from a sample slide, keep its title and append shapes
 * with fixed ids; the tests change these slides further, or make their own, to set up one special
 * case. A result is opened only after its outcome has been found to be Work::Done, and shapes are
 * then found again by id and cards by name. So the checks rest on ids surviving the rearrangement.
 * Most bounds are derived from the sizes and places the slide had before, which means that a
 * changed builder also changes what the tests prove.
 */
#include "service/composing/offers_test.h"

#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>

namespace
{

constexpr int count = 3;
// Part i has the ids sign + i, heading + i and text + i, so that idOf(node) - sign gives the index
// of a part again. The distance of 100 keeps the three ranges apart.
constexpr int sign = 100, heading = 200, text = 300; // ids of the first part's

// Three numbers, each above its heading and text, in the middle of the page.
SlideFile smallParts()
{
    // Only the title stays from the sample. Tests that compare with the title's edge or letters
    // rely on this.
    SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            tree.remove_child(shape.node);
    for (int i = 0; i < count; ++i) {
        // The parts begin at 180, 400 and 620. In the middle one the number and the text stand 4
        // lower than in the others while the heading does not, so parts have to be recognised as
        // alike although they are not quite level.
        const double left = 180 + 220 * i, down = i == 1 ? 4 : 0;
        appendTextBox(tree, sign + i, "Number", {left, 200 + down, 40, 30}, {18}, QString::number(i + 1));
        appendTextBox(tree, heading + i, "Heading", {left, 240, 160, 24}, {14}, "What is new");
        appendTextBox(tree, text + i, "Text", {left, 268 + down, 160, 60}, {11},
                      "The harvest was larger than in all of the years before, and goes on as planned.");
    }
    return file;
}

// The same below photos.
SlideFile photosWithWords()
{
    // A second sample is needed as the source of the photo because smallParts() has already
    // removed everything but the title from its own. Both come from the same sample, so the
    // reference to the picture that is copied along fits here too.
    const SlideFile other = sampleSlide(Photo);
    SlideFile file = smallParts();
    pugi::xml_node tree = file.shapeTree();
    for (int i = 0; i < count; ++i) {
        tree.remove_child(findShape(tree, sign + i));
        const pugi::xml_node photo = tree.append_copy(descendants(other.shapeTree(), "p:pic").front());
        set(identityOf(photo), "id", sign + i);
        // The widths are 160, 180 and 200 with a height of 112 each, so no two photos have the
        // same proportions. Their tops at 120, 123 and 126 put the lowest edge at 238, just above
        // the headings at 240.
        setBox(photo, {180 + 220.0 * i, 120.0 + 3 * i, 160.0 + 20 * i, 112});
    }
    return file;
}

// One below the other, in the middle of the page.
SlideFile boxesWithWords(double size, const char* words)
{
    SlideFile file = smallParts();
    pugi::xml_node tree = file.shapeTree();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            tree.remove_child(shape.node);
    // The boxes take the ids of the texts, as they hold the words themselves and have no sign or
    // heading. They are 36 high at steps of 50, which leaves gaps of 14.
    for (int i = 0; i < count; ++i)
        setFill(appendTextBox(tree, text + i, "Box", {380, 200 + 50.0 * i, 200, 36}, {size}, words).child("p:spPr"),
                "#DDE6F0");
    return file;
}

Work arranged(const SlideFile& file)
{
    return arrangedAs("parts", file);
}

// Cards are known only by a name that begins with "Card ". They come in the order in which
// readSlide() lists them, and tests that compare cards[i] with part i need this to be the order of
// the parts.
QVector<SlideShape> cardsOf(const SlideFile& file)
{
    QVector<SlideShape> cards;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card "))
            cards += shape;
    return cards;
}

} // namespace

TEST(SameParts, standOnEqualCardsWithLargerLetters)
{
    const Work work = arranged(smallParts());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> cards = cardsOf(result);
    // ASSERT leaves the test at once, which is needed here: with fewer cards the access to
    // cards[i] below would run past the end of the list.
    ASSERT_EQ(cards.size(), count);
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto title = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    // The title's left edge is taken as the margin of the page, and the last card has to keep the
    // same distance on the right, with 1 for rounding.
    EXPECT_LE(cards.last().box.right(), result.size().width() - title->box.left() + 1) << "as far from the edge";
    for (int i = 0; i < count; ++i) {
        // Sizes are compared in whole units, so that fractions from dividing up the width don't
        // count as a difference.
        EXPECT_EQ(cards[i].box.size().toSize(), cards[0].box.size().toSize());
        for (const int id : {sign, heading, text}) {
            const auto shape =
                std::find_if(shapes.begin(), shapes.end(), [&](auto& one) { return idOf(one.node) == id + i; });
            ASSERT_NE(shape, shapes.end());
            // The centre of a shape has to lie on a card, not the whole shape, because the box of
            // a text may reach a little beyond what its words need.
            EXPECT_TRUE(std::any_of(cards.begin(), cards.end(),
                                    [&](const SlideShape& card) { return card.box.contains(shape->box.center()); }));
            // Headings must exceed 1.15 * 14 = 16.1 and texts 1.15 * 11 = 12.65. The numbers were
            // 18 already, so their bound of 1.15 * 15 = 17.25 asks only that they don't become
            // noticeably smaller.
            EXPECT_GT(shape->size(), 1.15 * (id == heading ? 14 : id == text ? 11 : 15));
        }
    }
    // The result goes through the same arrangement again. It has to be refused, or else each
    // further run would go on changing a slide that is already done.
    EXPECT_EQ(arranged(result).outcome, Work::Refused) << "once is enough";
}

// The page changes its colour from left to right, so a colour worked out separately from the
// ground behind each card would differ between them. The set keeps distinct colours only, and a
// size of 1 also fails when there are no cards.
TEST(SameParts, shareOneColourOnAShadedPage)
{
    const SlideFile file = smallParts();
    shadeOff(file, "#FFFFFF", "#DCE8C8");
    set(descendants(file.shapeTree().parent(), "a:lin").front(), "ang", 0); // to the right
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    QSet<QRgb> colours;
    for (const SlideShape& card : cardsOf(result))
        colours += theme.fillOf(card.node).rgba();
    EXPECT_EQ(colours.size(), 1);
}

TEST(SameParts, photosFillTheHeadsOfTheirCardsFromEdgeToEdge)
{
    const Work work = arranged(photosWithWords());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> cards = cardsOf(result);
    ASSERT_EQ(cards.size(), count);
    for (const SlideShape& shape : readSlide(result).shapes) {
        // Shapes outside the range of the signs, such as the title, the words and the cards
        // themselves, are passed over.
        const int i = idOf(shape.node) - sign;
        if (i < 0 || i >= count)
            continue;
        // Comparing every photo with the top of the first card also proves that the cards stand in
        // one row.
        EXPECT_NEAR(shape.box.top(), cards[0].box.top(), 0.1);
        // This is a wide range on purpose: the photo may take from 0.2 to 0.8 of the height of its
        // card.
        EXPECT_NEAR(shape.box.height(), 0.5 * cards[i].box.height(), 0.3 * cards[i].box.height());
        EXPECT_NEAR(shape.box.left(), cards[i].box.left(), 0.1);
        EXPECT_NEAR(shape.box.width(), cards[i].box.width(), 0.1);
        // The proportions must stay those from photosWithWords(): 160 / 112 = 1.43, 180 / 112 =
        // 1.61 and 200 / 112 = 1.79. Filling the card by stretching the photo would show here.
        EXPECT_NEAR(shape.box.width() / shape.box.height(), (160.0 + 20 * i) / 112, 0.01) << "distorted";
        // A photo may lose at most 4 % of its height, down to about 107.5, to make room for the
        // words.
        EXPECT_GE(shape.box.height(), 0.96 * 112);
    }
}

TEST(SameParts, smallTextsGrowBelowLargeHeadingsThatTheSlidesOwnStaysAbove)
{
    const SlideFile file = photosWithWords();
    // The largest letters have to be looked up before the headings are enlarged below, so that
    // they are those of the slide as it was.
    double headline = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        headline = std::max(headline, shape.size());
    // The attribute "sz" counts hundredths of a point, so 2400 makes the headings 24, more than
    // twice the 11 of the texts below them.
    for (int i = 0; i < count; ++i)
        set(lettersOf(descendants(findShape(file.shapeTree(), heading + i), "a:r").front()), "sz", 2400);
    const Work work = arranged(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes) {
        // The first part stands for all three. Its text has to exceed 1.05 * 11 = 11.55, while its
        // heading stays below 0.9 of the largest letters from before, even though cards usually
        // make letters larger.
        if (idOf(shape.node) == text)
            EXPECT_GT(shape.size(), 1.05 * 11);
        if (idOf(shape.node) == heading)
            EXPECT_LT(shape.size(), 0.9 * headline);
    }
}

TEST(SameParts, headingsBelowPhotosStayOnTheirLine)
{
    const SlideFile file = photosWithWords();
    for (int i = 0; i < count; ++i)
        descendants(findShape(file.shapeTree(), heading + i), "a:t").front().text() = "Made with care inside";
    const Work work = arranged(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // The colour of the first card is used for the contrast of all headings.
    const QColor card = Theme(result).fillOf(cardsOf(result).first().node);
    int headings = 0;
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.text() == "Made with care inside") {
            ++headings;
            // A box with two lines would be more than two letter sizes high, because lines are set
            // further apart than the size of their letters. So this bound holds only for a heading
            // on one line.
            EXPECT_LT(shape.box.height(), 2 * shape.size());
            EXPECT_GE(contrast(shape.lines.first().ink, card), readableContrast);
        }
    // Without this count the test would pass even if no heading were found, as the checks in the
    // loop would not run at all.
    EXPECT_EQ(headings, count);
}

TEST(SameParts, photosAboveABandLoseALittleOfTheirEdgesForCards)
{
    const double width = 240, height = 240;
    SlideFile file = photosWithWords();
    pugi::xml_node tree = file.shapeTree();
    for (int i = 0; i < count; ++i) {
        // The squares of 240 stand at 60, 330 and 600. They end at 352, where the headings begin,
        // and the texts end at 404, just above the band at 406, so cards can't get their room by
        // growing downwards.
        const double left = 60 + 270 * i;
        setBox(findShape(tree, sign + i), {left, 112, width, height});
        setBox(findShape(tree, heading + i), {left, 352, width, 22});
        setBox(findShape(tree, text + i), {left, 370, width, 34});
    }
    // The band belongs to the layout and not to the slide, so it has to be noticed although it
    // isn't among the shapes of the slide's own tree. It covers the page from 406 to the lower
    // edge.
    pugi::xml_node art = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(art, 90, "Band", {0, 406, file.size().width(), file.size().height() - 406}, {}, "");
    setFill(findShape(art, 90).child("p:spPr"), "accent1");
    const Work work = arranged(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    for (int i = 0; i < count; ++i) {
        const QRectF photo = boxOf(findShape(result.shapeTree(), sign + i));
        // The width stays above 237.6, while the height falls at least 3 % short of what a square
        // photo of that width would have. Making the whole photo smaller would fail one of the two
        // checks.
        EXPECT_GT(photo.width(), 0.99 * width);
        EXPECT_LT(photo.height(), 0.97 * photo.width() * height / width);
    }
}

TEST(SameParts, cardsHaveLessAirRatherThanBrokenHeadings)
{
    const char* const words = "Developed in the lab";
    SlideFile file = sampleSlide(Photo, "en-4x3");
    pugi::xml_node tree = file.shapeTree();
    const pugi::xml_node model = descendants(tree, "p:pic").front();
    // Places and sizes are written for a page 720 wide and scaled to the real one. On that page
    // the last photo ends at 36 + 442 + 206 = 684, which leaves the same margin of 36 as on the
    // left.
    const double by = file.size().width() / 720;
    for (int i = 0; i < count; ++i) {
        const double left = 36 + 221 * i;
        const pugi::xml_node photo = tree.append_copy(model);
        set(identityOf(photo), "id", sign + i);
        setBox(photo, {left * by, 130 * by, 206 * by, 216 * by});
        pugi::xml_node body =
            textBodyOf(appendTextBox(tree, text + i, "Text", {(left + 7) * by, 353 * by, 192 * by, 100 * by}, {15 * by},
                                     "New driver board, 18 months of work, two patents filed"));
        // The heading isn't a shape of its own here but the first paragraph in the box of the
        // text: a copy of the only paragraph, made larger and bold, with its words replaced.
        const pugi::xml_node first = body.insert_copy_before(body.child("a:p"), body.child("a:p"));
        set(descendants(first, "a:rPr").front(), "sz", std::lround(1800 * by));
        set(descendants(first, "a:rPr").front(), "b", "1");
        descendants(first, "a:t").front().text() = words;
    }
    // This has to come after the copying, since the model photo is itself one of the shapes
    // removed. The new shapes have ids from 100 upwards and are kept.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && idOf(shape.node) < sign)
            tree.remove_child(shape.node);
    const Work work = arranged(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    Measure measure;
    int headings = 0;
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.text().startsWith(words)) {
            ++headings;
            const SlideLine& line = shape.lines.first();
            // The width is divided by the size of the letters because Measure is asked in units of
            // that size. The heading has to fit on one line in the box as it is now, with the
            // letters it has now.
            EXPECT_EQ(measure.of(line.text, {line.face, {}, line.bold}).linesIn(shape.box.width() / line.size), 1);
        }
    EXPECT_EQ(headings, count);
}

TEST(SameParts, picturesOfDifferentHeightsShareOneOnTheirCards)
{
    const SlideFile other = sampleSlide(Photo);
    SlideFile file = smallParts();
    pugi::xml_node tree = file.shapeTree();
    for (int i = 0; i < count; ++i) {
        tree.remove_child(findShape(tree, sign + i));
        const pugi::xml_node picture = tree.append_copy(descendants(other.shapeTree(), "p:pic").front());
        set(identityOf(picture), "id", sign + i);
        // The middle picture is 70 high and the others 90, all at the same width and top. Setting
        // them on cards with their own proportions would leave the middle one lower than its
        // neighbours.
        setBox(picture, {180 + 220.0 * i, 140, 160, i == 1 ? 70.0 : 90});
    }
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF first = boxOf(findShape(result.shapeTree(), sign));
    for (int i = 1; i < count; ++i) {
        const QRectF picture = boxOf(findShape(result.shapeTree(), sign + i));
        EXPECT_NEAR(picture.top(), first.top(), 0.1);
        EXPECT_NEAR(picture.height(), first.height(), 0.1);
    }
}

TEST(SameParts, theMiddleOneStaysBelowACentredHeadline)
{
    SlideFile file = smallParts();
    pugi::xml_node tree = file.shapeTree();
    const double middle = file.size().width() / 2;
    for (int i = 0; i < count; ++i) {
        // The centres lie 190 to the left of the middle of the page, on it, and 190 to the right.
        // The signs are 40 wide and the words 160, all about the same centre.
        const double centre = middle + 190 * (i - 1);
        tree.remove_child(findShape(tree, sign + i));
        setFill(appendTextBox(tree, sign + i, "Sign", {centre - 20, 190, 40, 40}, {}, "").child("p:spPr"), "accent1");
        setBox(findShape(tree, heading + i), {centre - 80, 240, 160, 24});
        setBox(findShape(tree, text + i), {centre - 80, 268, 160, 60});
    }
    for (const SlideShape& shape : readSlide(file).shapes) {
        if (shape.placeholder == "title")
            setBox(shape.node, {60, 30, 2 * middle - 120, 60});
        // The properties of a paragraph have to be its first child, so they are put in front where
        // they are missing.
        for (pugi::xml_node paragraph : descendants(shape.node, "a:p"))
            set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", "ctr");
    }
    // The stamp belongs to no part and takes up room on the right only. Cards that were centred in
    // the space left beside it would move to the left, away from the middle of the headline.
    setFill(appendTextBox(tree, 900, "Stamp", {2 * middle - 110, 180, 50, 160}, {}, "").child("p:spPr"), "accent2");
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_NEAR(boxOf(findShape(SlideFile::open(work.file).value().shapeTree(), sign + 1)).center().x(), middle, 1);
}

TEST(SameParts, textsInTheMiddleBelowACentredHeadlineStayThere)
{
    const SlideFile file = smallParts();
    pugi::xml_node tree = file.shapeTree();
    const double middle = file.size().width() / 2;
    // Without the numbers only headings and texts remain, and just the title is centred, not the
    // words of the parts. The position of the headline alone has to keep the cards in the middle.
    for (int i = 0; i < count; ++i)
        tree.remove_child(findShape(tree, sign + i));
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title") {
            setBox(shape.node, {60, 30, 2 * middle - 120, 60});
            for (pugi::xml_node paragraph : descendants(shape.node, "a:p"))
                set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn",
                    "ctr");
        }
    setFill(appendTextBox(tree, 900, "Stamp", {2 * middle - 110, 180, 50, 160}, {}, "").child("p:spPr"), "accent2");
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // An empty rectangle united with the first card gives that card, so this ends as the frame
    // around all cards. Its centre is compared rather than that of a single card.
    QRectF cards;
    for (const SlideShape& card : cardsOf(SlideFile::open(work.file).value()))
        cards |= card.box;
    EXPECT_NEAR(cards.center().x(), middle, 1);
}

TEST(SameParts, logosOnWhitePaperGetOneCellEach)
{
    const SlideFile other = sampleSlide(Photo);
    SlideFile file = smallParts();
    pugi::xml_node tree = file.shapeTree();
    // The logo is a blue square of 180 with a white border of 60 on each side. The format has no
    // transparency, so the white is part of the picture and would show on a coloured card.
    QImage logo(300, 300, QImage::Format_RGB32);
    logo.fill(Qt::white);
    for (int y = 60; y < 240; ++y)
        for (int x = 60; x < 240; ++x)
            logo.setPixelColor(x, y, Qt::darkBlue);
    QByteArray png;
    QBuffer buffer(&png);
    logo.save(&buffer, "PNG");
    // The picture is stored once and all three shapes refer to it.
    const QString part = file.addPicture(png);
    for (int i = 0; i < count; ++i) {
        for (const int id : {sign, heading, text})
            tree.remove_child(findShape(tree, id + i));
        const pugi::xml_node picture = tree.append_copy(descendants(other.shapeTree(), "p:pic").front());
        set(identityOf(picture), "id", sign + i);
        set(pictureFill(picture).child("a:blip"), "r:embed", part);
        // The parts stand below each other with the words on the right. The middle logo is 40
        // instead of 70, and the texts begin at 270, 278 and 286, so neither sizes nor edges agree
        // exactly.
        const double size = i == 1 ? 40 : 70;
        setBox(picture, {180, 140 + 100.0 * i, size, size});
        appendTextBox(tree, text + i, "Text", {270 + 8.0 * i, 150 + 100.0 * i, 380, 44}, {11},
                      "The harvest was larger than in all of the years before, and goes on.");
    }
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF first = boxOf(findShape(result.shapeTree(), sign));
    for (int i = 0; i < count; ++i) {
        const QRectF picture = boxOf(findShape(result.shapeTree(), sign + i));
        EXPECT_NEAR(picture.width(), first.width(), 0.1);
        int sheets = 0;
        // This counts the white cards that hold the whole picture. Exactly one means that each
        // logo has a white sheet, and that no second one lies below it.
        for (const SlideShape& card : cardsOf(result))
            sheets += card.box.contains(picture) && Theme(result).fillOf(card.node) == Qt::white;
        EXPECT_EQ(sheets, 1);
    }
}

TEST(SameParts, leaveFormulasOnThePageWhereTheirGroundWouldShowOnCards)
{
    // The same formula is tried on a transparent and on a white ground. Only the ground differs,
    // so it alone decides between the two outcomes.
    for (const QColor& ground : {QColor(Qt::transparent), QColor(Qt::white)}) {
        SlideFile file = sampleSlide(Photo);
        pugi::xml_node tree = file.shapeTree(), picture;
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.kind == SlideShape::Kind::Picture)
                picture = shape.node;
            else if (shape.placeholder != "title")
                tree.remove_child(shape.node);
        QImage formula(660, 90, QImage::Format_ARGB32);
        formula.fill(ground);
        for (int letter = 0; letter < 12; ++letter)
            for (int y = 25; y < 65; ++y)
                for (int x = 30; x < 40; ++x)
                    formula.setPixelColor(x + 50 * letter, y, Qt::black);
        QByteArray png;
        QBuffer buffer(&png);
        formula.save(&buffer, "PNG");
        set(pictureFill(picture).child("a:blip"), "r:embed", file.addPicture(png));
        // Two parts are enough here. The new picture has been set before the copies are made, so
        // both carry it, and the model is removed once they exist.
        for (int i = 0; i < 2; ++i) {
            const pugi::xml_node copy = tree.insert_copy_after(picture, picture);
            set(copy.first_child().child("p:cNvPr"), "id", sign + i);
            setBox(copy, {120, 200 + 110.0 * i, 220, 30});
            appendTextBox(tree, text + i, "Text", {120, 234 + 110.0 * i, 220, 22}, {11}, "It reacts completely");
        }
        tree.remove_child(picture);
        // Both sides are truth values: the transparent formula has to be arranged, and the white
        // one must not be. The alpha in the message, 0 or 255, tells which of them failed.
        EXPECT_EQ(arranged(file).outcome == Work::Done, ground != QColor(Qt::white)) << ground.alpha();
    }
}

TEST(SameParts, keepTheArrowsBetweenThem)
{
    constexpr int arrow = 400;
    SlideFile file = smallParts();
    for (int i = 0; i + 1 < count; ++i) {
        // The parts end at 340 and 560, and the next ones begin at 400 and 620. An arrow of 24
        // from 358 or 578 thus stands in the middle of each gap of 60.
        appendTextBox(file.shapeTree(), arrow + i, "Arrow", {358 + 220.0 * i, 282, 24, 18}, {}, {});
        pugi::xml_node look = findShape(file.shapeTree(), arrow + i).child("p:spPr");
        set(look.child("a:prstGeom"), "prst", QString("rightArrow"));
        setFill(look, "accent1");
    }
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> cards = cardsOf(result);
    ASSERT_EQ(cards.size(), count);
    for (const SlideShape& shape : readSlide(result).shapes)
        if (const int i = idOf(shape.node) - arrow; i >= 0 && i + 1 < count) {
            // The arrow with index i belongs between the cards i and i + 1. Its width has to stay
            // 24, so the gap between the cards must leave room for it.
            EXPECT_GT(shape.box.left(), cards[i].box.right());
            EXPECT_LT(shape.box.right(), cards[i + 1].box.left());
            EXPECT_NEAR(shape.box.width(), 24, 0.1);
        }
}

TEST(SameParts, stayInTheirRowWhereEachPointsToTheNext)
{
    constexpr int months = 4;
    for (const QString form : {"homePlate", "ellipse"}) {
        SlideFile file = smallParts();
        pugi::xml_node tree = file.shapeTree();
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title")
                tree.remove_child(shape.node);
        for (int i = 0; i < months; ++i) {
            // Each month stands 12 lower than the one before, from 134 to 170, and together they
            // take the width from 40 to 900.
            const double left = 40 + 218.0 * i, top = 134 + 12 * i;
            appendTextBox(tree, sign + i, "Month", {left, top, 206, 64}, {16}, "October");
            pugi::xml_node look = findShape(tree, sign + i).child("p:spPr");
            set(look.child("a:prstGeom"), "prst", form);
            setFill(look, "accent1");
            appendTextBox(tree, text + i, "Text", {left, top + 72, 190, 60}, {12},
                          "Read the meter, and send the photo to the office");
        }
        const Work work = arranged(file);
        // The set stays empty when the arrangement is refused. Left edges are cut to whole
        // numbers, so that tiny differences don't count as columns of their own.
        QSet<int> columns;
        if (work.outcome == Work::Done)
            for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
                if (const int i = idOf(shape.node) - sign; i >= 0 && i < months)
                    columns += int(shape.box.left());
        // Ellipses have to be arranged in fewer than four columns, so in more than one row. For
        // the shapes that point to the right both a refusal, with no columns, and a single row of
        // four are accepted, because a break would lose the order they point out.
        EXPECT_EQ(columns.size() > 0 && columns.size() < months, form == "ellipse") << form.toStdString();
    }
}

TEST(SameParts, bringTheirCardsAlongWhenTheyEnter)
{
    SlideFile file = smallParts();
    QString effects;
    // Only the first part enters: its number, heading and text each get an effect of their own.
    // The ids of the time nodes are 100, 101, 200, 201, 300 and 301, so none occurs twice.
    for (const int id : {sign, heading, text})
        effects += QString(R"(<p:par><p:cTn id="%1" presetID="1" presetClass="entr" nodeType="withEffect">)"
                           R"(<p:childTnLst><p:set><p:cBhvr><p:cTn id="%2"/><p:tgtEl><p:spTgt spid="%3"/></p:tgtEl>)"
                           "</p:cBhvr></p:set></p:childTnLst></p:cTn></p:par>")
                       .arg(id)
                       .arg(id + 1)
                       .arg(id);
    appendMarkup(file.root(file.slide()), "<p:timing><p:tnLst><p:par><p:cTn id=\"1\"><p:childTnLst>" + effects +
                                              "</p:childTnLst></p:cTn></p:par></p:tnLst></p:timing>");
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    QSet<int> entering;
    for (const pugi::xml_node target : descendants(result.root(result.slide()), "p:spTgt"))
        entering.insert(target.attribute("spid").as_int());
    int cards = 0;
    for (const SlideShape& card : cardsOf(result))
        cards += entering.contains(idOf(card.node));
    // One card has to be among the targets, that of the first part. More would mean that cards of
    // parts without any effect enter as well.
    EXPECT_EQ(cards, 1);
}

// Someone has grouped the third part, and its sign is a group within that one.
TEST(SameParts, takeSignsWithinGroupsAlong)
{
    constexpr int last = count - 1, mark = 900;
    SlideFile file = smallParts();
    pugi::xml_node tree = file.shapeTree(), group;
    // The group is left open so that frames can be put inside each other; the markup of the mark
    // closes both. Inner and outer coordinates are the same, so shapes keep their places on the
    // page when they are moved into it. In points it begins at 620 and 200, where the third part
    // stands.
    const auto frame = [](const char* name, int id) {
        return QString(R"(<p:grpSp><p:nvGrpSpPr><p:cNvPr id="%1" name="%2"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr>)"
                       R"(<p:grpSpPr><a:xfrm><a:off x="7874000" y="2540000"/><a:ext cx="2286000" cy="1778000"/>)"
                       R"(<a:chOff x="7874000" y="2540000"/><a:chExt cx="2286000" cy="1778000"/></a:xfrm>)"
                       R"(<a:solidFill><a:srgbClr val="203864"/></a:solidFill></p:grpSpPr>)")
            .arg(id)
            .arg(name);
    };
    // The mark takes its colour from the group around it by a:grpFill. It would lose its fill if
    // it were taken out of that group without carrying the colour over.
    appendMarkup(tree, frame("Part", 800) + frame("Sign", 801) +
                           QString(R"(<p:sp><p:nvSpPr><p:cNvPr id="%1" name="Mark"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr>)"
                                   R"(<p:spPr><a:xfrm><a:off x="7874000" y="2540000"/><a:ext cx="381000" cy="381000"/>)"
                                   R"(</a:xfrm><a:prstGeom prst="ellipse"><a:avLst/></a:prstGeom><a:grpFill/></p:spPr>)"
                                   "</p:sp></p:grpSp></p:grpSp>")
                               .arg(mark));
    // The last child of the tree is the outer group. The heading and text of the third part move
    // into it, while its number is dropped, as the mark takes its place.
    group = tree.last_child();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (const int id = idOf(shape.node); id == heading + last || id == text + last)
            group.append_move(shape.node);
        else if (id == sign + last)
            tree.remove_child(shape.node);
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> cards = cardsOf(result);
    ASSERT_EQ(cards.size(), count);
    QRectF words, icon;
    for (const SlideShape& shape : readSlide(result).shapes) {
        words = idOf(shape.node) == heading + last ? shape.box : words;
        icon = idOf(shape.node) == mark ? shape.box : icon;
    }
    // The same card has to hold both the whole mark and the centre of the heading. A mark that
    // wasn't found leaves an empty rectangle, which no card contains, so that fails too.
    EXPECT_TRUE(std::any_of(cards.begin(), cards.end(), [&](const SlideShape& card) {
        return card.box.contains(icon) && card.box.contains(words.center());
    })) << "the sign stayed behind";
}

TEST(SameParts, largerBoxesWithWordsFillThePage)
{
    const Work work = arranged(boxesWithWords(14, "What is new in the harvest"));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (idOf(shape.node) >= text && idOf(shape.node) < text + count) {
            // The boxes were 200 wide with letters of 14. They have to become more than three
            // times as wide, with letters above 18.2.
            EXPECT_GT(shape.box.width(), 600);
            EXPECT_GT(shape.size(), 1.3 * 14);
        }
}

TEST(SameParts, largerCardsLeaveAirBelowTheHeadline)
{
    constexpr double least = 24;
    SlideFile file = boxesWithWords(14, "What is new");
    pugi::xml_node tree = file.shapeTree();
    for (int i = 0; i < count; ++i) {
        // The panels of 260 by 266 stand at 60, 350 and 640 and already fill much of the page. In
        // this test the ids of the signs belong to the panels, and those of the headings to the
        // large numbers.
        const QRectF card(60 + 290.0 * i, 144, 260, 266);
        tree.remove_child(findShape(tree, text + i));
        setFill(appendTextBox(tree, sign + i, "Panel", card, {}, "").child("p:spPr"), "#DDE6F0");
        appendTextBox(tree, heading + i, "Number", card.adjusted(14, 25, -14, -154), {66}, QString::number(61 - i));
        appendTextBox(tree, text + i, "Text", card.adjusted(14, 126, -14, -18), {17},
                      "of all the beds have been watered in the last week of a dry and windy July");
    }
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<SlideShape> shapes = readSlide(SlideFile::open(work.file).value()).shapes;
    const auto title = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    for (const SlideShape& shape : shapes)
        if (idOf(shape.node) == sign)
            EXPECT_GT(shape.box.top(), title->seen().bottom() + least);
}

TEST(SameParts, boxesThatTheirWordsFillBecomeNoEmptier)
{
    // A box of 36 with letters of 18 is two letter sizes high at the start. The bound lets it grow
    // only together with its words: with letters of 30, for example, it has to stay below 69.
    constexpr double most = 2.3; // sizes of letters
    const Work work = arranged(boxesWithWords(18, "What is new in the harvest of the year"));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (idOf(shape.node) >= text && idOf(shape.node) < text + count)
            EXPECT_LT(shape.box.height(), most * shape.size());
}

TEST(SameParts, wordsThatRunPastTheMarginTakeNoPhotoAlong)
{
    // The photos end at 260, 577 and 894, but the texts are 56 wider, so the last one ends at 950.
    constexpr double left = 60, apart = 317, width = 200;
    const SlideFile file = photosWithWords();
    for (int i = 0; i < count; ++i) {
        setBox(findShape(file.shapeTree(), sign + i), {left + apart * i, 120, width, 200});
        setBox(findShape(file.shapeTree(), heading + i), {left + apart * i, 328, width, 24});
        setBox(findShape(file.shapeTree(), text + i), {left + apart * i, 356, width + 56, 60});
    }
    const Work work = arranged(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The margin on the right is measured like the one on the left, 60, with 2 to spare. The last
    // photo has to stay within it, even though its text ran beyond it before.
    EXPECT_LT(boxOf(findShape(SlideFile::open(work.file).value().shapeTree(), sign + count - 1)).right(),
              file.size().width() - left + 2);
}
