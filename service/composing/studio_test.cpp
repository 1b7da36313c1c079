#include "service/composing/studio.h"

#include "service/composing/objects.h"
#include "service/composing/ownlook.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/turns.h"
#include "service/matching/choice.h"
#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/recognition.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QCoreApplication>
#include <QEventLoop>
#include <QPainter>
#include <QRegularExpression>

#include <csignal>
#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

const Designs& designs()
{
    static Designs all;
    [[maybe_unused]] static const bool isLoaded = all.load("bin/service-data");
    return all;
}

QVector<const Design*> offersFor(const SlideFile& file, const Wish& wish = {})
{
    SlideContent content = readSlide(file);
    content.index = 5;
    content.count = 20;
    return chooseDesigns(designs(), content, recognise(content), wish);
}

const Design* offerFor(const SlideFile& file, const QString& look, const QString& arrangement)
{
    for (const Design* design : offersFor(file))
        if (design->look == look && design->arrangement == arrangement)
            return design;
    throw std::runtime_error("not offered: " + look.toStdString() + ' ' + arrangement.toStdString());
}

QStringList wordsOf(const SlideFile& file)
{
    static const QRegularExpression word("\\p{Han}|(?:(?!\\p{Han})[\\p{L}\\p{N}])+");
    QStringList words;
    for (const pugi::xml_node paragraph : descendants(file.shapeTree(), "a:p")) {
        QString text;
        for (const pugi::xml_node piece : paragraph.children())
            text += textOfRun(piece);
        for (auto match = word.globalMatch(text); match.hasNext();)
            words += match.next().captured();
    }
    return words;
}

SlideShape firstOf(const SlideFile& file, Kind kind)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == kind)
            return shape;
    return {};
}

SlideShape bodyOf(const SlideFile& file)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "body" && shape.hasText())
            return shape;
    return {};
}

void removeBodyTexts(const SlideFile& file)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "body" && shape.hasText())
            file.shapeTree().remove_child(shape.node);
}

SlideShape shapeSaying(const SlideFile& file, const QString& words)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.text().contains(words))
            return shape;
    return {};
}

QVector<SlideShape> logosOn(const SlideFile& file)
{
    QVector<SlideShape> logos = readSlide(file).shapes;
    logos.erase(std::remove_if(logos.begin(), logos.end(), [](auto& shape) { return shape.unitType != "j"; }),
                logos.end());
    return logos;
}

class Composing : public testing::Test
{
protected:
    Work workOn(const SlideFile& file, const Design* design, Order order = {})
    {
        order.slide = file.save();
        order.design = design;
        order.isWanted = true;
        order.pictureWidth = 160;
        Work result;
        QEventLoop loop;
        studio.compose(order, [&](const Work& work) {
            result = work;
            loop.quit();
        });
        loop.exec();
        return result;
    }

    SlideFile composed(const SlideFile& file, const Design* design, const Order& order = {})
    {
        const Work work = workOn(file, design, order);
        if (work.outcome != Work::Done)
            throw std::runtime_error((design->file + ": " + work.problem).toStdString());
        return SlideFile::open(work.file).value();
    }

    // Some are refused: they would show the user's letters or pictures smaller.
    const Design* firstThatFits(const SlideFile& file, const std::function<bool(const Design*)>& isWanted)
    {
        for (const Design* design : offersFor(file))
            if (isWanted(design) && workOn(file, design).outcome == Work::Done)
                return design;
        return nullptr;
    }

    // What stays where it is, but for room and letters.
    static const Design* tidyingOf(const SlideFile& file)
    {
        const QVector<const Design*> offers = offersFor(file);
        return *std::find_if(offers.begin(), offers.end(), [](auto* one) { return one->tidies() && !one->rearranges; });
    }

    Painters painters;
    Studio studio{designs(), painters};
};

void expectKept(const SlideFile& before, const SlideFile& after)
{
    QStringList words = wordsOf(after);
    for (const QString& word : wordsOf(before))
        EXPECT_TRUE(words.removeOne(word)) << word.toStdString();
    for (const QString& word : qAsConst(words))
        EXPECT_GT(word.toInt(), 0) << "only numerals are the design's: " << word.toStdString();
    EXPECT_EQ(descendants(after.shapeTree(), "p:pic").size(),
              descendants(before.shapeTree(), "p:pic").size() + logosOn(after).size());
    for (const char* name : {"p:graphicFrame", "p:cxnSp", "a:hlinkClick", "a:fld"})
        EXPECT_EQ(descendants(after.shapeTree(), name).size(), descendants(before.shapeTree(), name).size()) << name;
    EXPECT_EQ(after.target(after.slide(), "notesSlide").isEmpty(),
              before.target(before.slide(), "notesSlide").isEmpty());

    const QVector<SlideShape> shapes = readSlide(after).shapes;
    for (const SlideShape& shape : shapes) {
        if (!shape.hasText() || shape.placeholder == "footer" || shape.unitType.endsWith('i'))
            continue;
        EXPECT_GT(shareIn(shape.box, {{}, after.size()}), 0.98) << shape.text().toStdString();
        const bool mayBeSmall = shape.unitType.isEmpty() || (shape.unitType == "f" && shape.unitIndex != "1");
        EXPECT_GE(shape.lines.last().size, mayBeSmall ? 11 : 14) << shape.text().toStdString();
    }
}

} // namespace

TEST_F(Composing, everyOrdinarySlideGetsGoodAndDifferentOffers)
{
    for (const QString talk : {"en-16x9-branded", "zh-4x3"})
        for (int number = Cover; number <= End; ++number) {
            SCOPED_TRACE(talk.toStdString() + ' ' + std::to_string(number));
            const SlideFile file = sampleSlide(number, talk);
            const QVector<const Design*> offers = offersFor(file);
            ASSERT_GE(offers.size(), 6);
            QSet<QString> arrangements;
            for (const Design* design : offers.mid(0, 6))
                arrangements.insert(design->arrangement);
            EXPECT_GE(arrangements.size(), 3);

            const Design* inOwnLook = firstThatFits(file, [](auto* design) { return design->own; });
            const Design* inAnother = firstThatFits(file, [](auto* design) { return !design->own; });
            EXPECT_TRUE(inOwnLook || recognise(readSlide(file)).isCover());
            EXPECT_TRUE(inAnother);
            for (const Design* design : {inOwnLook, inAnother}) {
                if (!design) // a tidy cover can't be tidied
                    continue;
                SCOPED_TRACE(design->file.toStdString());
                const SlideFile result = composed(file, design);
                expectKept(file, result);
                EXPECT_EQ(result.master() == file.master(), design->own);
            }
        }
}

TEST_F(Composing, aDrawingIsTidiedOnce)
{
    const SlideFile file = sampleSlide(Flow);
    const auto steps = [](const SlideFile& slide) {
        QVector<SlideShape> boxes;
        for (const SlideShape& shape : readSlide(slide).shapes)
            if (shape.hasText() && shape.isPainted)
                boxes += shape;
        return boxes;
    };
    const SlideShape second = steps(file)[1];
    setBox(second.node, second.box.translated(7, 4));

    const Design* tidying = tidyingOf(file);
    const SlideFile result = composed(file, tidying);
    expectKept(file, result);
    const QVector<SlideShape> boxes = steps(result);
    ASSERT_EQ(boxes.size(), steps(file).size());
    for (int i = 1; i < boxes.size(); ++i) {
        EXPECT_NEAR(boxes[i].box.center().y(), boxes[0].box.center().y(), 0.1);
        EXPECT_NEAR(boxes[i].box.left() - boxes[i - 1].box.left(), boxes[1].box.left() - boxes[0].box.left(), 0.1);
        EXPECT_GT(boxes[i].size(), second.size());
        EXPECT_GT(boxes[i].box.height(), 1.1 * second.box.height()) << "there is no room beside them, but below";
    }
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.kind == Kind::Line)
            EXPECT_NEAR(shape.box.center().y(), boxes[0].box.center().y(), 0.1);
    EXPECT_EQ(workOn(result, tidying).outcome, Work::Refused);

    // Who edits it, or has drawn it so, gets it back as it is, without an ornament.
    const auto withoutMark = [](SlideFile slide) {
        slide.setTags(slide.shapeTree().parent(), {});
        return slide;
    };
    const SlideFile again = composed(withoutMark(result), tidying);
    EXPECT_EQ(steps(again)[1].box, boxes[1].box);
    EXPECT_EQ(steps(again)[1].size(), boxes[1].size());
    EXPECT_EQ(readSlide(again).shapes.size(), readSlide(result).shapes.size());

    // Where there is no room beside it the card that holds it becomes a band.
    const QVector<SlideShape> drawn = steps(file);
    setBox(drawn.first().node, drawn.first().box.translated(4 - drawn.first().box.left(), 0));
    setBox(drawn.last().node, drawn.last().box.translated(file.size().width() - 4 - drawn.last().box.right(), 0));
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#F0C090") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    const QVector<SlideShape> shapes = readSlide(composed(file, tidying)).shapes;
    EXPECT_TRUE(std::any_of(shapes.begin(), shapes.end(), [&](auto& shape) {
        return shape.unitType == "i" && shape.box.width() == result.size().width();
    }));
}

TEST_F(Composing, aDrawingGrowsInAFrameThatNobodySees)
{
    const SlideFile file = sampleSlide(Flow);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1)) { // a small drawing
        const QPointF middle(480, 300);
        const QRectF box = shape.box.translated(-middle);
        setBox(shape.node, QRectF(middle + box.topLeft() * 0.6, box.size() * 0.6));
    }
    const Design* tidying = tidyingOf(file);
    const QString first = "Apply online";
    const double alone = shapeSaying(composed(file, tidying), first).box.width();
    EXPECT_GT(alone, 1.2 * shapeSaying(file, first).box.width());

    pugi::xml_node frame = file.shapeTree().append_copy(shapeSaying(file, first).node);
    set(frame.child("p:nvSpPr").child("p:cNvPr"), "id", 100);
    setBox(frame, {60, 120, 840, 370});
    frame.remove_child("p:txBody");
    pugi::xml_node look = frame.child("p:spPr");
    for (const char* part : {"a:solidFill", "a:ln"})
        look.remove_child(part);
    appendMarkup(look, "<a:noFill/>");
    appendMarkup(look, "<a:ln><a:solidFill>" + colorMarkup("bg1") + "</a:solidFill></a:ln>");
    const SlideFile result = composed(file, tidying);
    EXPECT_NEAR(shapeSaying(result, first).box.width(), alone, 1);
    EXPECT_TRUE(findShape(result.shapeTree(), 100).child("p:spPr").child("a:ln").child("a:noFill"));
}

TEST_F(Composing, emptyBoxesOfAFlowTakeTheDecksColours)
{
    const SlideFile file = sampleSlide(Flow);
    const auto boxesOn = [](const SlideFile& slide) {
        QVector<SlideShape> boxes = readSlide(slide).shapes;
        boxes.erase(std::remove_if(boxes.begin(), boxes.end(),
                                   [](auto& shape) { return !shape.hasText() || !shape.isPainted; }),
                    boxes.end());
        return boxes;
    };
    const auto redraw = [](const SlideShape& box, const QString& outline) {
        pugi::xml_node look = box.node.child("p:spPr");
        for (const char* part : {"a:solidFill", "a:ln"})
            look.remove_child(part);
        appendMarkup(look, "<a:noFill/>");
        appendMarkup(look, "<a:ln><a:solidFill>" + colorMarkup(outline) + "</a:solidFill></a:ln>");
        for (const pugi::xml_node run : descendants(box.node, "a:r")) {
            setFill(lettersOf(run), "tx1");
            set(lettersOf(run), "sz", 1200);
        }
    };
    const QVector<SlideShape> drawn = boxesOn(file);
    for (const SlideShape& box : drawn)
        redraw(box, &box == &drawn.last() ? "#00A050" : "#000000");
    const auto fills = [&](const SlideFile& slide) {
        QVector<QColor> fills;
        for (const SlideShape& box : boxesOn(slide))
            fills += Theme(slide).fillOf(box.node);
        return fills;
    };

    const SlideFile result = composed(file, tidyingOf(file));
    const QVector<QColor> painted = fills(result);
    ASSERT_EQ(painted.size(), 4);
    EXPECT_EQ(painted[0], painted[1]);
    EXPECT_EQ(painted[1], painted[2]);
    for (const QColor& fill : painted)
        EXPECT_GE(contrast(fill, Qt::white), readableContrast) << "a tint is hardly seen";
    EXPECT_EQ(boxesOn(result)[0].lines.first().ink, QColor(Qt::white));
    EXPECT_NEAR(painted[3].hsvHue(), 150, 5) << "a line's colour tells something";

    // Beside one that the user has filled they stay empty.
    setFill(drawn[1].node.child("p:spPr"), "accent1");
    const QVector<QColor> marked = fills(composed(file, offersFor(file).first()));
    EXPECT_EQ(marked[0].alpha(), 0);
    EXPECT_EQ(marked[2].alpha(), 0);
}

TEST_F(Composing, aTidiedDiagramKeepsItsCardsBelowItsWords)
{
    SlideFile file = sampleSlide(ShortPoints);
    file.shapeTree().remove_child(readSlide(file).shapes[1].node);
    const auto add = [&](int id, const QRectF& box, const TextBoxLook& look, const QString& words, const char* type) {
        appendTextBox(file.shapeTree(), id, "Part", box, look, words);
        file.setTags(applicationPart(findShape(file.shapeTree(), id)),
                     {{"OVO_VQ_UNIT_TYPE", type}, {"OVO_VQ_UNIT_INDEX", QString("1_%1_1").arg(id % 10)}});
    };
    for (const int item : {1, 2, 3}) {
        const QRectF card(54 + 292 * (item - 1), 190, 268, 200);
        add(100 + item, card, {}, {}, "l_h_i");
        pugi::xml_node properties = findShape(file.shapeTree(), 100 + item).child("p:spPr");
        properties.remove_child("a:noFill");
        appendMarkup(properties, "<a:solidFill>" + colorMarkup("#E0E0E0") + "</a:solidFill>");
        add(110 + item, card.adjusted(8, 80, -8, -84), {16, "tx1", "ctr", "t", true}, "Members", "l_h_a");
        add(120 + item, card.adjusted(8, 118, -8, -16), {14, "tx1", "ctr"}, "Look after their own beds", "l_h_f");
    }
    const QVector<const Design*> offers = offersFor(file);
    const auto tidying = std::find_if(offers.begin(), offers.end(), [](auto* design) { return design->tidies(); });
    ASSERT_NE(tidying, offers.end());
    const SlideFile result = composed(file, *tidying);
    const auto boxIn = [&](int id) { return boxOf(findShape(result.shapeTree(), id)); };
    for (const int item : {1, 2, 3})
        for (const int words : {110, 120})
            EXPECT_TRUE(grown(boxIn(100 + item), 0.1).contains(boxIn(words + item))) << words + item;
}

TEST_F(Composing, textsPlacedByHandShowWhatBelongsTogether)
{
    const auto slideWith = [](const QVector<std::pair<QRectF, TextBoxLook>>& boxes, const QString& words) {
        SlideFile file = sampleSlide(ShortPoints);
        file.shapeTree().remove_child(readSlide(file).shapes[1].node);
        int id = 100;
        for (const auto& [box, look] : boxes)
            appendTextBox(file.shapeTree(), ++id, "Text", box, look, box.height() > 60 ? words : "Growth");
        return file;
    };
    const auto tidyingFor = [](const SlideFile& file) {
        for (const Design* design : offersFor(file))
            if (design->tidies() && !design->rearranges)
                return design;
        throw std::runtime_error("not tidied");
    };
    const auto tidied = [&](const SlideFile& file) { return composed(file, tidyingFor(file)); };
    const auto cardsOn = [](const SlideFile& file) {
        QVector<SlideShape> cards = readSlide(file).shapes;
        const auto isOther = [&](const SlideShape& shape) { // also what the page gets from edge to edge
            return shape.unitType != "i" || shape.box.width() == file.size().width();
        };
        cards.erase(std::remove_if(cards.begin(), cards.end(), isOther), cards.end());
        return cards;
    };

    // Columns get a card each, and their headings keep their ink.
    QVector<std::pair<QRectF, TextBoxLook>> columns;
    for (const double left : {80, 380, 680}) {
        columns += {QRectF(left, 200, 180, 26), {20, "tx1", "l", "t", true}};
        columns += {QRectF(left, 234, 180, 100), {16}};
    }
    const SlideFile file = slideWith(columns, "It was larger than in all of the years before, and goes on.");
    const SlideFile result = tidied(file);
    expectKept(file, result);
    const QVector<SlideShape> cards = cardsOn(result);
    ASSERT_EQ(cards.size(), 3);
    for (const SlideShape& card : cards)
        EXPECT_EQ(card.box.size(), cards.first().box.size());
    const SlideShape heading = shapeSaying(result, "Growth");
    EXPECT_EQ(heading.lines.first().ink, shapeSaying(file, "Growth").lines.first().ink);
    EXPECT_EQ(workOn(result, tidyingFor(file)).outcome, Work::Refused) << "there is nothing left to do";

    // They don't stand there empty before their texts come.
    letTakeTurns(file.root(file.slide()), {101, 103, 105}, "fade");
    EXPECT_TRUE(cardsOn(tidied(file)).isEmpty());

    // So does the text behind one that ends in a soft line break.
    const QString words = "It was larger than in all of the years before, and goes on.";
    const SlideFile mixed =
        slideWith({{{80, 200, 180, 130}, {16}}, {{380, 200, 180, 130}, {16}}, {{680, 200, 180, 130}, {16}}}, words);
    for (const int id : {101, 102, 103}) {
        pugi::xml_node text = descendants(findShape(mixed.shapeTree(), id), "a:p").front();
        pugi::xml_node heading = id == 103 ? text : text.parent().insert_copy_before(text, text);
        const pugi::xml_node run = heading.insert_copy_before(text.child("a:r"), heading.child("a:r"));
        run.child("a:t").text() = "Growth";
        set(run.child("a:rPr"), "b", 1);
        id == 103 ? heading.insert_child_after("a:br", run) : heading.remove_child(run.next_sibling("a:r"));
    }
    const SlideFile plain = tidied(mixed);
    EXPECT_STREQ(descendants(findShape(plain.shapeTree(), 103), "a:schemeClr").back().attribute("val").value(), "tx1");

    // One heading gets no ornament.
    EXPECT_TRUE(cardsOn(tidied(slideWith({{QRectF(100, 200, 300, 36), {24, "tx1", "l", "t", true}},
                                          {QRectF(100, 250, 600, 120), {18}}},
                                         "It was larger than in all of the years before, and goes on as it was planned "
                                         "by those who had asked for it.")))
                    .isEmpty());

    // Of a list that is pale but for one row, this one stands on a band.
    QVector<std::pair<QRectF, TextBoxLook>> rows;
    for (const double top : {160, 220, 280, 340})
        rows += {QRectF(100, top, 400, 30), {22, top == 220 ? "tx1" : "bg1 -15"}};
    const QVector<SlideShape> bands = cardsOn(tidied(slideWith(rows, {})));
    ASSERT_EQ(bands.size(), 1);
    EXPECT_LT(bands.first().box.height(), 60);

    // Points in larger letters than the others keep them.
    const SlideFile led = slideWith({{QRectF(100, 150, 600, 200), {20}}}, "What it brings");
    const SlideShape points = shapeSaying(led, "What it brings");
    for (int i = 0; i < 5; ++i)
        textBodyOf(points.node).append_copy(points.lines.first().paragraph);
    set(textBodyOf(points.node).last_child().child("a:r").child("a:rPr"), "sz", 3000);
    const Design* first = firstThatFits(led, [](auto*) { return true; });
    ASSERT_TRUE(first);
    QVector<double> sizes;
    for (const SlideShape& shape : readSlide(composed(led, first)).shapes)
        for (const SlideLine& line : shape.lines)
            if (line.text == "What it brings")
                sizes += line.size;
    ASSERT_EQ(sizes.size(), 6);
    std::sort(sizes.begin(), sizes.end());
    EXPECT_GE(sizes.last(), 1.2 * sizes.first()) << first->file.toStdString();

    // What begins below the headline's first letter stays there.
    const double left = file.size().width() * 0.1;
    const SlideFile headed = slideWith({{{left, 150, 300, 40}, {32}},
                                        {{left, 190, 500, 70}, {14}},
                                        {{left, 290, 300, 40}, {32}},
                                        {{left, 330, 500, 70}, {14}}},
                                       "It was larger than in all of the years before, and goes on as it was planned.");
    const SlideShape title = readSlide(headed).shapes.first();
    setBox(title.node, {left, title.box.top(), title.box.width() / 2, title.box.height()});
    const SlideShape larger = shapeSaying(tidied(headed), "It was larger");
    EXPECT_GT(larger.size(), 14);
    EXPECT_NEAR(larger.box.left(), left, 2);

    // Words that lie over others get a place of their own, and a word that is wider than its frame becomes smaller.
    const SlideFile parted =
        tidied(slideWith({{QRectF(100, 180, 300, 40), {30}}, {QRectF(100, 200, 600, 120), {18}}}, words));
    EXPECT_GE(shapeSaying(parted, "It was larger").box.top(), 205);
    const SlideFile broken = slideWith({{QRectF(100, 180, 72, 40), {30}}, {QRectF(100, 300, 600, 120), {18}}}, words);
    textBodyOf(findShape(broken.shapeTree(), 101)).child("a:bodyPr").remove_child("a:normAutofit");
    const SlideShape word = shapeSaying(tidied(broken), "Growth");
    EXPECT_GT(word.box.width() / word.size(), 1.05 * 72 / 30);

    // Letters that grow keep a margin to the page's edge.
    const SlideFile grown = tidied(slideWith({{QRectF(540, 200, 370, 100), {14}}},
                                             "It was larger than in all of the years before, and goes on as it was "
                                             "planned by those who had asked for it in the first place."));
    const SlideShape text = shapeSaying(grown, "It was larger");
    EXPECT_GT(text.size(), 14);
    EXPECT_LT(text.box.right(), 0.97 * grown.size().width());
}

TEST_F(Composing, aTextStandsOnAPanelBesideItsPicture)
{
    const SlideFile file = sampleSlide(Photo);
    const Design* design = firstThatFits(file, [](auto* one) { return one->own && one->arrangement == "beside"; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    expectKept(file, result);
    const auto textIn = [](const SlideFile& slide) {
        const QVector<SlideShape> shapes = readSlide(slide).shapes;
        return *std::max_element(shapes.begin(), shapes.end(),
                                 [](auto& a, auto& b) { return a.text().size() < b.text().size(); });
    };
    const SlideShape before = firstOf(file, Kind::Picture), picture = firstOf(result, Kind::Picture);
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto card = std::find_if(shapes.begin(), shapes.end(), [&](auto& one) {
        return one.unitType == "i" && one.box.contains(textIn(result).box.center());
    });
    ASSERT_NE(card, shapes.end());
    EXPECT_FALSE(card->box.intersects(picture.box));
    EXPECT_GE(areaOf(picture.box), 0.95 * areaOf(before.box));
    EXPECT_GE(textIn(result).size(), textIn(file).size());
}

TEST_F(Composing, aTextInABoxThatItsLayoutFillsHasItsPanel)
{
    const SlideFile file = sampleSlide(Photo);
    const SlideShape text = bodyOf(file);
    for (const pugi::xml_node place : shapesIn(file.root(file.layout()).child("p:cSld").child("p:spTree")))
        if (placeholderOf(place).attribute("idx").as_int() == placeholderOf(text.node).attribute("idx").as_int())
            appendMarkup(place.child("p:spPr"), "<a:solidFill><a:srgbClr val=\"4E5B99\"/></a:solidFill>");
    ASSERT_TRUE(bodyOf(file).isOpaque);
    const Design* design = firstThatFits(file, [](auto* one) { return one->own && one->arrangement == "beside"; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const QRectF box = bodyOf(result).box;
    for (const SlideShape& shape : readSlide(result).shapes)
        EXPECT_TRUE(shape.id == text.id || !shape.seen().intersects(box)) << "it covers " << shape.id;
}

// Pictures with lines of their own stay as they are, and the text beside them takes larger letters on a panel.
TEST_F(Composing, aTextStandsOnAPanelBesideADrawing)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "body" && shape.hasText())
            tree.remove_child(shape.node);
    const pugi::xml_node photo = firstOf(file, Kind::Picture).node;
    const pugi::xml_node other = tree.append_copy(photo);
    set(identityOf(photo), "id", 200);
    set(identityOf(other), "id", 201);
    setBox(photo, {80, 170, 240, 130});
    setBox(other, {80, 350, 240, 130});
    appendTextBox(tree, 100, "Words", {80, 140, 240, 26}, {14}, "In spring");
    appendTextBox(tree, 101, "Words", {80, 320, 240, 26}, {14}, "In autumn");
    appendTextBox(
        tree, 102, "Words", {420, 220, 440, 120}, {14},
        "The harvest was larger than in all of the years before, and goes on as it was planned by those who "
        "had asked for it. Nobody knows yet whether the next one will be as large, and so the stores stay open for "
        "all who want to bring something.");

    const Design* design = firstThatFits(file, [](auto* one) { return one->own && one->arrangement == "beside"; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    expectKept(file, result);
    for (const int id : {100, 101, 200, 201})
        EXPECT_EQ(boxOf(findShape(result.shapeTree(), id)), boxOf(findShape(tree, id))) << id;
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto text = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return idOf(one.node) == 102; });
    EXPECT_GE(text->size(), 1.15 * 14);
    EXPECT_TRUE(std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& one) {
        return one.unitType == "i" && one.box.contains(text->box.center()) && one.box.left() > 320;
    }));
}

TEST_F(Composing, anEquationBelowTheWordsBesideAPictureStays)
{
    const SlideFile file = sampleSlide(Photo);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto text = std::max_element(shapes.begin(), shapes.end(),
                                       [](auto& a, auto& b) { return a.text().size() < b.text().size(); });
    appendMarkup(textBodyOf(text->node), "<a:p><a14:m><m:oMath><m:r><m:t>x</m:t></m:r></m:oMath></a14:m></a:p>");
    const Design* design = firstThatFits(file, [](auto* one) { return one->own && one->arrangement == "beside"; });
    ASSERT_TRUE(design);
    EXPECT_EQ(descendants(composed(file, design).shapeTree(), "m:oMath").size(), 1);
}

TEST_F(Composing, noLineBreakStaysBehindTheWordsBesideAPicture)
{
    const SlideFile file = sampleSlide(Photo);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto text = std::max_element(shapes.begin(), shapes.end(),
                                       [](auto& a, auto& b) { return a.text().size() < b.text().size(); });
    appendMarkup(textBodyOf(text->node).last_child(), R"(<a:br><a:rPr sz="5400"/></a:br>)");
    const pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
    setBox(picture, grown(boxOf(picture), -40)); // that gains by more room
    const Design* design = firstThatFits(file, [](auto* one) { return one->own && one->arrangement == "beside"; });
    ASSERT_TRUE(design);
    EXPECT_TRUE(descendants(composed(file, design).shapeTree(), "a:br").empty());
}

TEST_F(Composing, whatLeadsToAPictureStaysAboveIt)
{
    SlideContent content = readSlide(sampleSlide(Photo));
    const auto putBelow = [&] {
        const QVector<const Design*> offers = chooseDesigns(designs(), content, recognise(content), {});
        return std::count_if(offers.begin(), offers.end(), [](const Design* design) {
            const Place* object = design->place("object");
            return object && std::any_of(design->places.begin(), design->places.end(), [&](const Place& place) {
                       return place.role != "object" && place.box.top() >= object->box.bottom();
                   });
        });
    };
    const auto place = [&](const QRectF& picture, const QRectF& text) {
        for (SlideShape& shape : content.shapes)
            if (shape.kind == Kind::Picture) {
                shape.box = picture;
            } else if (shape.hasText() && shape.placeholder != "title") {
                shape.box = text;
                shape.lines.resize(1);
                shape.lines.first().text = "The harvest was larger than in all of the years before.";
            }
    };
    place({300, 130, 300, 200}, {60, 350, 840, 60});
    EXPECT_GT(putBelow(), 0);
    place({300, 230, 300, 200}, {60, 130, 840, 60});
    EXPECT_EQ(putBelow(), 0);
}

// A band that would end before the right edge looks like a mistake: there the words only grow.
TEST_F(Composing, theWordsOfACoverStandOnABandThatReachesTheRightEdge)
{
    for (const double left : {0.1, 0.85}) {
        const SlideFile file = sampleSlide(End);
        const QRectF page({}, file.size());
        const QRectF art(left * page.width(), 0, 0.05 * page.width(), page.height());
        const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
        appendTextBox(layout, 100, "Ornament", art, {12}, " ");
        setFill(findShape(layout, 100).child("p:spPr"), "accent1");
        const auto titleOf = [](const SlideFile& slide) {
            const QVector<SlideShape> shapes = readSlide(slide).shapes;
            return *std::max_element(shapes.begin(), shapes.end(),
                                     [](auto& a, auto& b) { return a.size() < b.size(); });
        };

        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        ASSERT_TRUE(tidying);
        const SlideFile result = composed(file, tidying);
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        const auto panel =
            std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return shape.unitType == "i"; });
        ASSERT_EQ(panel != shapes.end(), left < 0.5);
        EXPECT_GE(titleOf(result).size(), (left < 0.5 ? 1 : 1.25) * titleOf(file).size());
        if (panel == shapes.end())
            continue;
        const QRectF band = panel->box;
        EXPECT_NEAR(band.right(), page.right(), 1);
        EXPECT_EQ(Theme(result).fillOf(panel->node).hsvHue(), Theme(result).color("accent1").hsvHue());
        EXPECT_LT(band.height(), 0.6 * page.height());
        EXPECT_FALSE(band.intersects(art.adjusted(0, 0, -2, 0)));
        EXPECT_TRUE(grown(band, 1).contains(titleOf(result).box));
        EXPECT_GT(contrast(titleOf(result).lines.first().ink, Theme(result).fillOf(panel->node)), 4);
    }
}

// Its letters can be as large as those of the title above it; only the title is for all to see.
TEST_F(Composing, theNameOnACoverStaysBelowItsTitle)
{
    const SlideFile file = sampleSlide(End);
    const QRectF page({}, file.size());
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 100, "Ornament", {0.85 * page.width(), 0, 0.05 * page.width(), page.height()}, {12}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "accent1");
    const auto sizesOf = [](const SlideFile& slide) { // from the top down
        QVector<SlideShape> texts = readSlide(slide).shapes;
        std::sort(texts.begin(), texts.end(), [](auto& a, auto& b) { return a.box.top() < b.box.top(); });
        return std::pair(texts.first().size(), texts.last().size());
    };
    const QVector<SlideShape> texts = readSlide(file).shapes;
    ASSERT_EQ(texts.size(), 2);
    for (const SlideShape& shape : texts)
        for (const pugi::xml_node run : descendants(shape.node, "a:r")) {
            const bool isTitle = shape.box.top() == std::min(texts.first().box.top(), texts.last().box.top());
            set(lettersOf(run), "sz", isTitle ? 2800 : 2900);
            setFill(lettersOf(run), isTitle ? "tx1" : "accent2");
        }

    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const auto [title, name] = sizesOf(composed(file, tidying));
    EXPECT_GE(title, 1.25 * 28);
    EXPECT_LE(name, 29.5);
}

TEST_F(Composing, aNumberInANarrowFrameStandsInOneLine)
{
    const SlideFile file = sampleSlide(End);
    const QRectF page({}, file.size());
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 101, "Ornament", {0.85 * page.width(), 0, 0.05 * page.width(), page.height()}, {12}, " ");
    setFill(findShape(layout, 101).child("p:spPr"), "accent1");
    appendTextBox(file.shapeTree(), 100, "Number", {453, 20, 30, 55}, {40}, "01");
    const auto frameOf = [](const SlideFile& slide) {
        return textBodyOf(findShape(slide.shapeTree(), 100)).child("a:bodyPr");
    };
    frameOf(file).remove_child("a:normAutofit");

    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    EXPECT_STREQ(frameOf(composed(file, tidying)).attribute("wrap").value(), "none");
}

TEST_F(Composing, whatStandsInTheFrameOfACoverStaysInSight)
{
    for (const bool isNumber : {true, false}) {
        const SlideFile file = sampleSlide(End);
        pugi::xml_node tree = file.shapeTree();
        const QVector<SlideShape> words = readSlide(file).shapes;
        const QRectF sign = isNumber ? QRectF(440, 115, 80, 40) : QRectF(440, 300, 80, 40);
        appendTextBox(tree, 100, "Frame", {180, 100, 600, 380}, {12}, " ");
        appendMarkup(findShape(tree, 100).child("p:spPr"),
                     "<a:ln w=\"38100\"><a:solidFill>" + colorMarkup("#C03030") + "</a:solidFill></a:ln>");
        appendTextBox(tree, 101, "Sign", sign, {20}, isNumber ? "7" : " ");
        if (!isNumber)
            setFill(findShape(tree, 101).child("p:spPr"), "#203040");
        for (const int id : isNumber ? QVector<int>{100, 101} : QVector<int>{100}) // the rest lies above the words
            tree.insert_move_before(findShape(tree, id), words.first().node);
        setBox(words.first().node, {200, isNumber ? 220. : 120., 560, 60});
        setBox(words.last().node, {200, isNumber ? 300. : 200., 560, 60});

        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        ASSERT_TRUE(tidying);
        const QVector<SlideShape> shapes = readSlide(composed(file, tidying)).shapes;
        const auto kept = std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return shape.id == 101; });
        ASSERT_NE(kept, shapes.end());
        for (auto other = shapes.begin(); other != shapes.end(); ++other)
            if (other != kept && (other->hasText() || (other > kept && other->unitType == "i")))
                EXPECT_FALSE(other->seen().intersects(kept->box)) << isNumber << other->text().toStdString();
    }
}

TEST_F(Composing, whatStoodOnAStripOfTheFormerLookCanStillBeRead)
{
    const SlideFile file = sampleSlide(ShortPoints);
    appendTextBox(file.shapeTree(), 100, "Strip", {0, 490, 960, 50}, {12}, " ");
    setFill(findShape(file.shapeTree(), 100).child("p:spPr"), "#203040");
    appendTextBox(file.shapeTree(), 101, "Number", {60, 500, 60, 30}, {18, "#FFFFFF"}, "12");
    const Design* design = firstThatFits(file, [](auto* one) { return !one->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    EXPECT_FALSE(findShape(result.shapeTree(), 100));
    EXPECT_GE(contrast(shapeSaying(result, "12").lines.first().ink, Theme(result).color("bg1")), readableContrast);
}

TEST_F(Composing, aTextThatEntersLaterBringsItsPanelAlong)
{
    SlideFile file = sampleSlide(Photo);
    pugi::xml_node slide = file.root(file.slide());
    slide.remove_child("p:timing");
    appendMarkup(slide, QString(R"(<p:timing><p:tnLst><p:par><p:cTn id="1" presetClass="entr"><p:childTnLst><p:set>)"
                                R"(<p:cBhvr><p:cTn id="2"/><p:tgtEl><p:spTgt spid="%1"/></p:tgtEl></p:cBhvr></p:set>)"
                                R"(</p:childTnLst></p:cTn></p:par></p:tnLst></p:timing>)")
                            .arg(bodyOf(file).id));
    EXPECT_FALSE(bodyOf(file).isPainted);
    const SlideFile result = composed(file, offerFor(file, "Plain", "beside"));
    EXPECT_TRUE(bodyOf(result).isPainted);
    EXPECT_FALSE(bodyOf(result).box.intersects(firstOf(result, Kind::Picture).box));
}

TEST_F(Composing, aTextComesOutFromUnderALargePicture)
{
    SlideFile file = sampleSlide(Photo);
    const pugi::xml_node picture = firstOf(file, Kind::Picture).node;
    file.shapeTree().append_move(picture);
    setBox(picture, {bodyOf(file).box.left(), 130, 640, 380});
    const SlideFile result = composed(file, offerFor(file, "Plain", "beside"));
    EXPECT_FALSE(bodyOf(result).box.intersects(firstOf(result, Kind::Picture).box));
    EXPECT_GE(bodyOf(result).size(), bodyOf(file).size());
}

TEST_F(Composing, picturesComeOffTheWordsAndStandInARow)
{
    const QString words = "Those who sort their waste at home save the town a good deal of money each year.";
    for (const int pictures : {1, 2}) {
        const SlideFile file = sampleSlide(Photo);
        pugi::xml_node tree = file.shapeTree();
        const SlideShape photo = firstOf(file, Kind::Picture);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder == "body" && shape.hasText())
                tree.remove_child(shape.node);
        appendTextBox(tree, 100, "Words", {60, 140, 840, 120}, {24}, words + ' ' + words);
        QVector<QRectF> former;
        for (int i = 0; i < pictures; ++i) {
            pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
            tree.append_move(picture);
            set(identityOf(picture), "id", 200 + i);
            former += QRectF(560 + 30 * i, 150 + 90 * i, 210, 140);
            setBox(picture, former.last());
        }

        const Design* tidying =
            firstThatFits(file, [](auto* design) { return design->tidies() && !design->rearranges; });
        ASSERT_TRUE(tidying);
        const SlideFile result = composed(file, tidying);
        const SlideShape text = shapeSaying(result, words.left(30));
        EXPECT_GT(text.size(), 21);
        QVector<QRectF> boxes;
        for (int i = 0; i < pictures; ++i) {
            boxes += boxOf(findShape(result.shapeTree(), 200 + i));
            EXPECT_FALSE(boxes.last().intersects(text.box));
            EXPECT_GE(boxes.last().width(), 0.95 * former[i].width());
        }
        EXPECT_FALSE(pictures > 1 && boxes.first().intersects(boxes.last()));
    }
}

TEST_F(Composing, picturesComeOffTheHeadlineHoweverTheyLie)
{
    // One after the other they cover each other in the show, and stay so.
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto title = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    for (const SlideShape& shape : shapes)
        if (shape.placeholder == "body" && shape.hasText())
            tree.remove_child(shape.node);
    const QRectF words = title->seen();
    for (int i = 0; i < 2; ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        tree.append_move(picture);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, {90. + 10 * i, words.top() + 10 * i, 560, 510 - words.top()});
    }
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const QRectF lower = boxOf(findShape(result.shapeTree(), 200)), upper = boxOf(findShape(result.shapeTree(), 201));
    EXPECT_GE(std::min(lower.top(), upper.top()), words.bottom() - 4);
    EXPECT_GT(lower.height(), 0.6 * (510 - words.top()));
    EXPECT_TRUE(lower.intersects(upper));
}

TEST_F(Composing, picturesThatHideEachOtherComeApartBesideTheirText)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    appendTextBox(tree, 100, "Words", {60, 130, 220, 120}, {20}, "Three views of the same hall");
    const QVector<QRectF> former{{300, 130, 380, 230}, {540, 230, 380, 250}, {60, 300, 430, 200}};
    for (int i = 0; i < former.size(); ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        tree.append_move(picture);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, former[i]);
    }
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies() && !design->rearranges; });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape text = shapeSaying(result, "Three views");
    EXPECT_GE(text.size(), 20);
    for (int i = 0; i < former.size(); ++i) {
        const QRectF box = boxOf(findShape(result.shapeTree(), 200 + i));
        EXPECT_FALSE(box.intersects(text.seen()));
        EXPECT_GT(box.height(), 0.45 * former[i].height());
        for (int other = 0; other < i; ++other)
            EXPECT_FALSE(box.intersects(boxOf(findShape(result.shapeTree(), 200 + other))));
    }
}

TEST_F(Composing, picturesComeOntoThePanelOfThePageThatTheyHangOver)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    const QRectF paper(90, 20, 780, 500);
    pugi::xml_node master = file.root(file.master()).child("p:cSld").child("p:spTree");
    for (const QRectF& side : {QRectF(0, 0, paper.left(), 540), QRectF(paper.right(), 0, 960 - paper.right(), 540)})
        setBox(appendMarkup(master, R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Wall"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr>)"
                                    R"(<p:spPr><a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:solidFill>)"
                                    R"(<a:srgbClr val="507090"/></a:solidFill></p:spPr></p:sp>)"),
               side);
    for (int i = 0; i < 2; ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        tree.append_move(picture);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, {60. + 430 * i, 170, 410, 300});
    }
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            setBox(shape.node, {130, 50, 700, 70});
    colourTitle(file);
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    for (const int id : {200, 201}) {
        const QRectF box = boxOf(findShape(result.shapeTree(), id));
        EXPECT_TRUE(paper.contains(box));
        EXPECT_GT(box.width(), 0.8 * 410);
    }
}

TEST_F(Composing, tablesStayBelowTheLinesThatAnnounceThem)
{
    const SlideFile file = sampleSlide(Table);
    pugi::xml_node tree = file.shapeTree();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText() && shape.placeholder != "title" && shape.kind == Kind::Text)
            tree.remove_child(shape.node);
    appendTextBox(tree, 100, "Words", {80, 130, 800, 300}, {18}, "The numbers of last year are these:");
    pugi::xml_node words = textBodyOf(findShape(tree, 100));
    for (int i = 0; i < 8; ++i)
        appendMarkup(words, "<a:p><a:endParaRPr sz=\"1800\"/></a:p>");
    appendMarkup(words, "<a:p><a:r><a:rPr sz=\"1800\"/><a:t>They were counted in spring.</a:t></a:r></a:p>");
    setBox(firstOf(file, Kind::Table).node, {80, 170, 600, 150});
    for (const Design* design : offersFor(file))
        if (design->own && !design->tidies())
            EXPECT_EQ(workOn(file, design).outcome, Work::Refused) << design->arrangement.toStdString();
}

TEST_F(Composing, wordsOnAPaintedCoverAreWhite)
{
    const SlideFile file = sampleSlide(End);
    const auto colour = [](const SlideShape& shape, const QString& ink) {
        for (const pugi::xml_node run : descendants(shape.node, "a:r"))
            setFill(lettersOf(run), ink);
    };
    const QVector<SlideShape> texts = readSlide(file).shapes;
    colour(texts.first(), "#1F3864"); // which the ground takes
    colour(texts.last(), "accent1");  // it could be read there, too
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    for (const SlideShape& shape : readSlide(composed(file, tidying)).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_EQ(line.ink, QColor(Qt::white)) << line.text.toStdString();
}

TEST_F(Composing, whatIsWrongOnTheSlideIsMended)
{
    const QString words = "It was larger than in all of the years before, and goes on as it was planned by those.";
    const auto tidied = [&](const SlideFile& file) {
        const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
        return design ? composed(file, design) : throw std::runtime_error("not tidied");
    };
    const auto letters = [](const SlideFile& file, int id) { return findShape(file.shapeTree(), id); };
    const auto slideWith = [&](const QVector<std::pair<QRectF, TextBoxLook>>& boxes) {
        SlideFile file = sampleSlide(Screenshot);
        for (const SlideShape& shape : readSlide(file).shapes.mid(1))
            if (shape.hasText())
                file.shapeTree().remove_child(shape.node);
        int id = 100;
        for (const auto& [box, look] : boxes)
            appendTextBox(file.shapeTree(), ++id, "Text", box, look, words);
        setBox(firstOf(file, Kind::Picture).node, {60, 130, 400, 200});
        return file;
    };
    const auto pictureOn = [](const SlideFile& file) { return firstOf(file, Kind::Picture); };

    // A headline that runs into a picture moves aside.
    const SlideFile cut = slideWith({{{100, 300, 500, 60}, {18}}});
    const SlideShape title = readSlide(cut).shapes.first();
    setBox(title.node, {60, 60, 600, 50});
    setBox(pictureOn(cut).node, {title.seen().right() - 60, 20, 300, 180});
    const SlideFile cleared = tidied(cut);
    EXPECT_LT(readSlide(cleared).shapes.first().box.right(), pictureOn(cleared).box.left() + 8);

    // One that runs over both sides of the page comes back.
    SlideFile wide = slideWith({{{100, 400, 500, 60}, {18}}});
    const pugi::xml_node headline = readSlide(wide).shapes.first().node;
    descendants(headline, "a:t").front().text() = (words + words.left(20)).toUtf8().constData();
    set(lettersOf(descendants(headline, "a:r").front()), "sz", 2400);
    set(textBodyOf(headline).child("a:bodyPr"), "wrap", "none");
    setBox(headline, {20, 30, 920, 50});
    pugi::xml_node paragraph = textBodyOf(headline).child("a:p");
    set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", "ctr");
    EXPECT_LT(readSlide(tidied(wide)).shapes.first().size(), 24);

    // A word that had its line until another face broke it has it again.
    const SlideFile broken = slideWith({{{100, 420, 300, 58}, {48}}});
    const pugi::xml_node word = letters(broken, 101);
    descendants(word, "a:t").front().text() = "Gardeners";
    pugi::xml_node fitted = textBodyOf(word).child("a:bodyPr");
    fitted.remove_children();
    fitted.append_child("a:spAutoFit");
    const double needed = Measure().of("Gardeners", {shapeSaying(broken, "Gardeners").lines.first().face, {}}).width();
    setBox(word, {100, 420, 0.95 * needed * 48, 58});
    const SlideFile whole = tidied(broken);
    EXPECT_STREQ(textBodyOf(letters(whole, 101)).child("a:bodyPr").attribute("wrap").value(), "none");

    // So has the last sign of a line for which its frame was a little too narrow.
    const SlideFile torn = slideWith({{{100, 400, 300, 60}, {30}}});
    const pugi::xml_node last = letters(torn, 101);
    const QString greeting = QString::fromUtf8("\u3054\u3056\u3044\u307E\u3057\u305F");
    descendants(last, "a:t").front().text() = greeting.toUtf8().constData();
    setBox(last, {100, 400, 14.4 + 5.6 * 30, 60});
    EXPECT_GT(shapeSaying(tidied(torn), greeting).box.width(), 14.4 + 6 * 30);

    // Words behind the lower end of a picture come to light.
    const SlideFile hidden = slideWith({{{100, 290, 500, 80}, {18}}});
    setBox(pictureOn(hidden).node, {100, 140, 400, 165});
    hidden.shapeTree().append_move(pictureOn(hidden).node);
    const SlideFile shown = tidied(hidden);
    EXPECT_GE(shapeSaying(shown, words).box.top(), pictureOn(shown).box.bottom() - 1);

    // Of a column nothing becomes smaller alone.
    const SlideFile column =
        slideWith({{{600, 130, 300, 130}, {24}}, {{600, 270, 300, 130}, {24}}, {{600, 410, 300, 150}, {24}}});
    const SlideContent together = readSlide(tidied(column));
    QSet<double> sizes;
    for (const SlideShape& shape : together.shapes)
        if (shape.text() == words) {
            sizes.insert(shape.size());
            EXPECT_LE(shape.box.bottom(), together.size.height());
        }
    EXPECT_EQ(sizes.size(), 1);

    // Pale words can be read, unless they step back beside others.
    const auto inkOf = [](const SlideFile& file, int id) {
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.id == id)
                return shape.lines.first().ink;
        return QColor();
    };
    const QRectF above{60, 400, 500, 40}, below{60, 460, 500, 40};
    EXPECT_GE(contrast(inkOf(tidied(slideWith({{above, {16, "#BBBBBB"}}})), 101), Qt::white), readableContrast);
    EXPECT_EQ(inkOf(tidied(slideWith({{above, {16, "#AAAAAA"}}, {below, {16}}})), 101), QColor("#AAAAAA"));
    EXPECT_GE(contrast(inkOf(tidied(slideWith({{above, {11, "#AAAAAA"}}, {below, {16}}})), 101), Qt::white),
              readableContrast);

    // Justified lines have wide gaps in a narrow column.
    const SlideFile justified = slideWith({{{600, 130, 300, 160}, {18}}});
    set(descendants(letters(justified, 101), "a:pPr").front(), "algn", "just");
    EXPECT_STREQ(descendants(letters(tidied(justified), 101), "a:pPr").front().attribute("algn").value(), "l");

    // The picture of a formula's text keeps its form, also below the page.
    const SlideFile formula = slideWith({{{60, 400, 600, 180}, {18}}});
    pugi::xml_node forms = formula.shapeTree().append_child("mc:AlternateContent");
    set(forms, "xmlns:mc", "http://schemas.openxmlformats.org/markup-compatibility/2006");
    pugi::xml_node newer = forms.append_child("mc:Choice");
    set(newer, "Requires", "a14");
    set(newer, "xmlns:a14", "http://schemas.microsoft.com/office/drawing/2010/main");
    newer.append_copy(letters(formula, 101));
    forms.append_child("mc:Fallback").append_move(letters(formula, 101));
    const QRectF kept = shapeSaying(tidied(formula), words).box;
    EXPECT_NEAR(kept.width() / kept.height(), 600 / 180.0, 0.02);
}

TEST_F(Composing, aChartsTitleThatIsWiderThanItIsWrapped)
{
    const QString words =
        "Most of the gardens in our town grew at a rate of two to three percent in all of these years";
    const auto titleIn = [](const SlideFile& file) {
        const pugi::xml_node chart = descendants(firstOf(file, Kind::Chart).node, "c:chart").front();
        return file.root(file.targetOf(file.slide(), chart.attribute("r:id").value())).child("c:chart");
    };
    const SlideFile file = sampleSlide(Chart);
    setBox(firstOf(file, Kind::Chart).node, {60, 130, 600, 350});
    titleIn(file).remove_child("c:title");
    titleIn(file).remove_child("c:autoTitleDeleted");
    const pugi::xml_node title =
        appendMarkup(titleIn(file), "<c:title><c:tx><c:rich><a:bodyPr/><a:p><a:r><a:rPr sz=\"2000\"/><a:t>" +
                                        words.left(31) + "</a:t></a:r><a:r><a:rPr sz=\"2000\"/><a:t>" + words.mid(31) +
                                        "</a:t></a:r></a:p></c:rich></c:tx></c:title>");
    titleIn(file).prepend_move(title);
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const std::vector<pugi::xml_node> lines = descendants(titleIn(result).child("c:title"), "a:p");
    EXPECT_GT(lines.size(), 1u);
    QString all;
    for (const pugi::xml_node& line : lines)
        for (const pugi::xml_node run : line.children("a:r"))
            all += run.child("a:t").text().get();
    EXPECT_EQ(all, words);
}

TEST_F(Composing, lastLinesComeOffTheArtOfACorner)
{
    const SlideFile file = sampleSlide(Screenshot);
    const QSizeF page = readSlide(file).size;
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QString words = "It was larger than in all of the years before, and goes on as it was planned by those. ";
    appendTextBox(file.shapeTree(), 100, "Text", {60, 170, page.width() - 120, 350}, {28}, words.repeated(6).trimmed());
    const pugi::xml_node body = findShape(file.shapeTree(), 100).child("p:txBody");
    body.child("a:p").child("a:pPr").remove_child("a:lnSpc");
    appendMarkup(body.child("a:lstStyle"), R"(<a:lvl1pPr><a:lnSpc><a:spcPct val="90000"/></a:lnSpc></a:lvl1pPr>)");
    constexpr double top = 370; // within the last of seven lines
    appendTextBox(file.root(file.master()).child("p:cSld").child("p:spTree"), 900, "Corner",
                  {0, top, 200, page.height() - top}, {12}, "");
    pugi::xml_node look = findShape(file.root(file.master()).child("p:cSld").child("p:spTree"), 900).child("p:spPr");
    look.remove_child("a:noFill");
    appendMarkup(look, "<a:solidFill>" + colorMarkup("#203040") + "</a:solidFill>");
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const pugi::xml_node spacing = descendants(findShape(composed(file, tidying).shapeTree(), 100), "a:spcPct").back();
    EXPECT_LT(spacing.attribute("val").as_int(), 90000);
}

TEST_F(Composing, barsInTheColourOfTheGroundComeToLight)
{
    const SlideFile file = sampleSlide(Chart);
    const auto chartIn = [](const SlideFile& one) {
        const pugi::xml_node chart = descendants(firstOf(one, Kind::Chart).node, "c:chart").front();
        return one.root(one.targetOf(one.slide(), chart.attribute("r:id").value()));
    };
    const std::vector<pugi::xml_node> series = descendants(chartIn(file), "c:ser");
    pugi::xml_node(series.front()).remove_child("c:spPr");
    const QString accent = QString("a:accent%1").arg(series.front().child("c:idx").attribute("val").as_int() % 6 + 1);
    pugi::xml_node hidden = descendants(file.root(file.target(file.master(), "theme")), accent.toUtf8()).front();
    hidden.remove_children();
    set(hidden.append_child("a:srgbClr"), "val", "FFFFFF");
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const QColor shown = Theme(result).fillIn(descendants(chartIn(result), "c:ser").front().child("c:spPr"));
    EXPECT_GT(contrast(shown, Qt::white), 1.5);
}

TEST_F(Composing, dressedCellsLoseMarkersThatHideTheirLetters)
{
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node run : descendants(file.shapeTree(), "a:r"))
        putInOrder(appendMarkup(lettersOf(run), "<a:highlight><a:srgbClr val=\"9DC3E6\"/></a:highlight>"));
    const auto dress = std::find_if(designs().all().begin(), designs().all().end(),
                                    [](const Design& design) { return design.kind == "table"; });
    const SlideFile result = composed(file, &*dress);
    const Theme theme(result);
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tc"))
        for (const pugi::xml_node look : descendants(cell, "a:rPr"))
            if (look.child("a:highlight"))
                EXPECT_GE(contrast(theme.fillIn(look), QColor("#9DC3E6")), readableContrast);
}

TEST_F(Composing, tablesKeepTheirHeadsColourAndMarkedRows)
{
    const SlideFile file = sampleSlide(Table);
    const std::vector<pugi::xml_node> rows = descendants(file.shapeTree(), "a:tr");
    for (const pugi::xml_node cell : rows.front().children("a:tc")) {
        if (!cell.child("a:tcPr"))
            pugi::xml_node(cell).append_child("a:tcPr");
        setFill(cell.child("a:tcPr"), "#7030A0");
    }
    for (const pugi::xml_node run : descendants(rows.back(), "a:r"))
        setFill(lettersOf(run), "#C00000");
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const std::vector<pugi::xml_node> dressed = descendants(result.shapeTree(), "a:tr");
    const Theme theme(result);
    EXPECT_EQ(theme.fillIn(dressed.front().child("a:tc").child("a:tcPr")), QColor("#7030A0"));
    for (const pugi::xml_node run : descendants(dressed.back(), "a:r"))
        EXPECT_EQ(theme.fillIn(run.child("a:rPr")), QColor("#C00000"));
}

TEST_F(Composing, tablesKeepTheirLettersAndTheColoursThatTellTheirRows)
{
    const SlideFile file = sampleSlide(Table);
    for (const pugi::xml_node cell : descendants(file.shapeTree(), "a:tc")) {
        if (!cell.child("a:tcPr"))
            pugi::xml_node(cell).append_child("a:tcPr");
        setFill(cell.child("a:tcPr"), {});
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            setFill(lettersOf(run), cell.previous_sibling("a:tc") ? "#202020" : "#007030");
            set(lettersOf(run), "sz", 2400);
        }
    }
    const Design* design = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const Theme theme(result);
    for (const pugi::xml_node cell : descendants(result.shapeTree(), "a:tc"))
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            EXPECT_EQ(theme.fillIn(run.child("a:rPr")).name(), cell.previous_sibling("a:tc") ? "#202020" : "#007030");
            EXPECT_GE(run.child("a:rPr").attribute("sz").as_int(), 2250);
        }
}

TEST_F(Composing, cellsKeepTheirFormulas)
{
    const SlideFile file = sampleSlide(Table);
    appendMarkup(descendants(file.shapeTree(), "a:txBody").back(),
                 "<a:p><a14:m><m:oMath><m:r><m:t>x=1</m:t></m:r></m:oMath></a14:m></a:p>");
    const auto dress = std::find_if(designs().all().begin(), designs().all().end(),
                                    [](const Design& design) { return design.kind == "table"; });
    EXPECT_EQ(descendants(composed(file, &*dress).shapeTree(), "a14:m").size(), 1u);
}

TEST_F(Composing, coversKeepFormulasAndWhatIsOutOfSight)
{
    for (const bool isFormula : {true, false}) {
        const SlideFile file = sampleSlide(End);
        pugi::xml_node text = readSlide(file).shapes.last().node;
        if (isFormula) {
            pugi::xml_node forms = text.parent().insert_child_before("mc:AlternateContent", text);
            set(forms, "xmlns:mc", "http://schemas.openxmlformats.org/markup-compatibility/2006");
            forms.append_child("mc:Choice").append_copy(text);
            forms.append_child("mc:Fallback").append_move(text);
        } else {
            for (const pugi::xml_node run : descendants(text, "a:r"))
                setFill(lettersOf(run), "#FFFFFF");
        }
        const QString words = readSlide(file).shapes.last().text();
        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        if (!tidying) // it stays as it is
            continue;
        const QVector<SlideShape> shapes = readSlide(composed(file, tidying)).shapes;
        EXPECT_EQ(shapes.last().text(), words);
        EXPECT_TRUE(std::none_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
            return shape.unitType == "i" && shape.box.intersects(shapes.last().seen());
        })) << isFormula;
    }
}

// In its colour and place, and without a bar of its own: the deck's other slides have none. Cards keep away from it.
TEST_F(Composing, aHeadlineAboveADrawingStandsAsOnOtherSlides)
{
    const SlideFile file = sampleSlide(Flow);
    colourTitle(file);
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#F0E0C8") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    setBox(readSlide(file).shapes.first().node, {240, 20, 400, 60});
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText() && shape.isPainted)
            setBox(shape.node, {shape.box.left(), 120, shape.box.width(), 300});
    const SlideShape former = readSlide(file).shapes.first();
    const QVector<SlideShape> shapes = readSlide(composed(file, tidyingOf(file))).shapes;
    const auto title =
        std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return shape.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    EXPECT_EQ(title->box, former.box);
    EXPECT_EQ(title->lines.first().ink, former.lines.first().ink);
    for (const SlideShape& shape : shapes)
        EXPECT_FALSE(shape.unitType == "i" && shape.box.intersects(title->seen()));
}

TEST_F(Composing, tidiedTextsBreakNowhereElseAndStayInTheirLines)
{
    SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        if (shape.hasText())
            file.shapeTree().remove_child(shape.node);
    setBox(firstOf(file, Kind::Picture).node, {60, 130, 400, 200});
    const QString code = "public static Harvest createHarvest(int year)";
    appendTextBox(file.shapeTree(), 101, "Code", {560, 130, 500, 30}, {24}, code);
    appendTextBox(file.shapeTree(), 102, "Signed", {60, 350, 300, 80}, {14, "tx1", "l", "b"}, "Growth");
    findShape(file.shapeTree(), 102).child("p:txBody").child("a:p").append_child("a:br");

    const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    EXPECT_GT(shapeSaying(result, code).box.right(), file.size().width()) << "its words reach over the edge, too";
    const SlideShape text = shapeSaying(result, "Growth");
    ASSERT_GT(text.size(), 14);
    EXPECT_STREQ(text.node.child("p:txBody").child("a:bodyPr").attribute("anchor").value(), "t")
        << "the blank line would push it up";
}

TEST_F(Composing, smallTextsThatStandCloseTakeTheFreeRoomTogether)
{
    SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        if (shape.hasText())
            file.shapeTree().remove_child(shape.node);
    setBox(firstOf(file, Kind::Picture).node, {60, 130, 400, 340});
    const QStringList points = {"Early apples", "Late pears", "Few cherries", "Many plums"};
    for (int i = 0; i < points.size(); ++i)
        appendTextBox(file.shapeTree(), 101 + i, "Point", {560, 220.0 + 19 * i, 200, 24}, {i == 2 ? 15.0 : 14.0},
                      points[i]);

    const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    for (int i = 0; i < points.size(); ++i) {
        const SlideShape point = shapeSaying(result, points[i]);
        EXPECT_GE(point.size(), 1.2 * 14);
        EXPECT_NEAR(point.size(), shapeSaying(result, points[0]).size(), 0.1) << "one of them was larger";
        if (i > 0)
            EXPECT_GE(point.box.top() - shapeSaying(result, points[i - 1]).box.top(), 1.2 * 19);
    }
}

TEST_F(Composing, smallWordsThatFillTheWidthOfTheirCardTakeASecondLine)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 4; ++i) {
        const QRectF card(50 + 220 * i, 140, 200, 330);
        appendTextBox(file.shapeTree(), 100 + i, "Card", card, {}, "");
        pugi::xml_node look = findShape(file.shapeTree(), 100 + i).child("p:spPr");
        look.remove_child("a:noFill");
        appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
        appendTextBox(file.shapeTree(), 200 + i, "Text", {card.left() + 5, 200, 190, 60}, {11},
                      "Many more beds were lent to young gardeners");
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    EXPECT_GE(shapeSaying(composed(file, tidying), "Many more").size(), 14);
}

// A text box with a fill.
void appendPanel(const SlideFile& file, int id, const QRectF& box, const char* form = "rect")
{
    appendTextBox(file.shapeTree(), id, "Panel", box, {}, "");
    pugi::xml_node look = findShape(file.shapeTree(), id).child("p:spPr");
    look.remove_child("a:noFill");
    set(look.child("a:prstGeom"), "prst", form);
    appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
}

TEST_F(Composing, aFreeLabelOfADrawingGrowsNoMoreThanThoseInItsCircles)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 4; ++i) {
        const QRectF circle(300 + 160 * (i % 2), 150 + 160 * (i / 2), 56, 56);
        appendPanel(file, 100 + i, circle, "ellipse");
        appendTextBox(file.shapeTree(), 200 + i, "Name", {circle.left() - 5, circle.top() + 18, 66, 20},
                      {11, "tx1", "ctr", "ctr"}, "Node " + QString::number(i + 1));
    }
    appendTextBox(file.shapeTree(), 300, "Label", {600, 230, 100, 22}, {12}, "Boss");
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    EXPECT_LE(shapeSaying(result, "Boss").size() / 12, shapeSaying(result, "Node 1").size() / 11 + 0.01);
}

TEST_F(Composing, wordsOnCardsOfOneRowStayOnOneLineHoweverManyLinesTheyTake)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QStringList words = {"Plums", "Many more beds were lent to gardeners", "Pears"};
    for (int i = 0; i < words.size(); ++i) {
        const QRectF card(50 + 290 * i, 140, 270, 330);
        appendTextBox(file.shapeTree(), 100 + i, "Card", card, {}, "");
        pugi::xml_node look = findShape(file.shapeTree(), 100 + i).child("p:spPr");
        look.remove_child("a:noFill");
        appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
        appendTextBox(file.shapeTree(), 200 + i, "Text", {card.left() + 5, 200, 260, 40}, {14, "tx1", "ctr", "ctr"},
                      words[i]);
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape first = shapeSaying(result, words[0]);
    ASSERT_GT(first.size(), 14);
    for (const QString& text : words) {
        EXPECT_EQ(shapeSaying(result, text).size(), first.size());
        EXPECT_NEAR(shapeSaying(result, text).box.top(), first.box.top(), 1);
    }
}

TEST_F(Composing, wordsThatBreakInCirclesComeWholeAgainInOneSize)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QStringList words = {"Parents", "Neighbourhood", "Gardeners"};
    for (int i = 0; i < words.size(); ++i) {
        appendTextBox(file.shapeTree(), 100 + i, "Circle", {100 + 250.0 * i, 220, 160, 160}, {18, "tx1", "ctr", "ctr"},
                      words[i]);
        pugi::xml_node look = findShape(file.shapeTree(), 100 + i).child("p:spPr");
        look.remove_child("a:noFill");
        set(look.child("a:prstGeom"), "prst", "ellipse");
        appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
    }
    pugi::xml_node flat = file.shapeTree().append_copy(findShape(file.shapeTree(), 100)); // is like no other
    set(identityOf(flat), "id", 110);
    setBox(flat, {100, 450, 160, 0});
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape broken = shapeSaying(result, words[1]);
    const double inset = textBodyOf(broken.node).child("a:bodyPr").attribute("lIns").as_double() / emuPerPoint;
    Measure measure;
    EXPECT_LT(measure.of(words[1], {broken.lines.first().face, {}, false}).widestWord() * broken.size(),
              0.7 * broken.box.width() - 2 * inset);
    for (const QString& word : words)
        EXPECT_EQ(shapeSaying(result, word).size(), broken.size());
}

TEST_F(Composing, cardsThatFillTheWidthGrowIntoTheGapsBetweenThem)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QStringList words = {"Early apples", "Late pears", "Few cherries", "Many plums"};
    for (int i = 0; i < words.size(); ++i) {
        const QRectF card(60 + 230.0 * i, 240, 150, 44);
        appendPanel(file, 100 + i, card);
        appendTextBox(file.shapeTree(), 200 + i, "Text", card, {20, "tx1", "ctr", "ctr"}, words[i]);
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    for (int i = 0; i < words.size(); ++i) {
        const QRectF card = boxOf(findShape(result.shapeTree(), 100 + i));
        const SlideShape text = shapeSaying(result, words[i]);
        EXPECT_GE(card.width(), 1.14 * 150);
        EXPECT_GE(text.size(), 1.14 * 20);
        EXPECT_NEAR(text.box.center().x(), card.center().x(), 1);
        if (i > 0)
            EXPECT_GE(card.left() - boxOf(findShape(result.shapeTree(), 99 + i)).right(), 8);
    }
}

TEST_F(Composing, entriesOnAPanelGrowWithinIt)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QRectF panel(480, 110, 480, 430);
    appendPanel(file, 90, panel);
    appendTextBox(file.shapeTree(), 91, "Text", {60, 200, 300, 40}, {24, "tx1"}, "What we grow");
    const QStringList words = {"Early apples", "Late pears", "Few cherries"};
    for (int i = 0; i < words.size(); ++i)
        appendTextBox(file.shapeTree(), 100 + i, "Text", {540, 180 + 50.0 * i, 300, 30}, {20, "bg1"}, words[i]);
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    EXPECT_EQ(boxOf(findShape(result.shapeTree(), 90)), panel);
    EXPECT_EQ(shapeSaying(result, "What we grow").size(), 24);
    for (const QString& word : words) {
        EXPECT_GE(shapeSaying(result, word).size(), 1.3 * 20);
        EXPECT_TRUE(panel.contains(shapeSaying(result, word).box.center()));
    }
}

TEST_F(Composing, panelsGrowIntoTheGapsAroundThemForTheirWords)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    appendPanel(file, 90, {40, 130, 360, 360}, "ellipse");
    const QStringList words = {"Early apples", "Late pears", "Few cherries"};
    for (int i = 0; i < words.size(); ++i) {
        const QRectF panel(440, 140 + 130.0 * i, 480, 60);
        appendPanel(file, 100 + i, panel);
        appendTextBox(file.shapeTree(), 200 + i, "Text", panel, {14, "tx1", "l", "ctr"},
                      words[i] + " are what most gardeners ask for when they come to us in spring, and many of them "
                                 "take a second tree along for a neighbour who has helped them");
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    for (int i = 0; i < words.size(); ++i) {
        const QRectF panel = boxOf(findShape(result.shapeTree(), 100 + i));
        const SlideShape text = shapeSaying(result, words[i]);
        EXPECT_GE(text.size(), 1.15 * 14);
        EXPECT_GT(panel.height(), 60);
        EXPECT_TRUE(grown(panel, 4).contains(text.box.center()));
        if (i > 0)
            EXPECT_GE(panel.top() - boxOf(findShape(result.shapeTree(), 99 + i)).bottom(), 8);
    }
}

TEST_F(Composing, theTextBelowANumberedHeadlineTakesTheFreeRoom)
{
    SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    file.shapeTree().remove_child(shapes[1].node);
    setBox(shapes[0].node, {150, 30, 500, 50});
    appendTextBox(file.shapeTree(), 101, "Number", {40, 32, 50, 46}, {32}, "03");
    appendTextBox(file.shapeTree(), 102, "Text", {150, 130, 500, 40}, {16}, "All maps come from one class");
    const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    EXPECT_GE(shapeSaying(result, "All maps").size(), 1.2 * 16);
    EXPECT_EQ(shapeSaying(result, "03").box, QRectF(40, 32, 50, 46));
}

TEST_F(Composing, aLongParagraphStandsBelowItsHeading)
{
    SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node text = textBodyOf(readSlide(file).shapes[1].node);
    const pugi::xml_node model = text.child("a:p");
    for (const QString& heading : {"Vision", "Mission"})
        for (const QString& words : {heading, heading + QString(" that each of us can tell").repeated(12)}) {
            pugi::xml_node paragraph = text.append_copy(model);
            descendants(paragraph, "a:t").front().text() = words.toUtf8().constData();
            if (words != heading)
                set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl", 1);
        }
    while (text.child("a:p").next_sibling("a:p").next_sibling("a:p").next_sibling("a:p").next_sibling("a:p"))
        text.remove_child("a:p");
    const SlideFile result = composed(file, offerFor(file, "Plain", "rows"));
    EXPECT_EQ(shapeSaying(result, "Vision").id, shapeSaying(result, "Vision that each").id);
}

TEST(Ground, wordsCrossEdgesOfPanelsButNoSoftLight)
{
    const QRectF page(0, 0, 320, 180), former(100, 80, 60, 30);
    QImage ground(320, 180, QImage::Format_RGB32);
    const auto crosses = [&](const QRectF& now) { return crossesEdge(ground, page, former, now); };
    ground.fill(QColor(33, 37, 39));
    QPainter(&ground).fillRect(80, 60, 120, 70, QColor(37, 44, 46)); // a faint window
    EXPECT_FALSE(crosses({90, 70, 100, 50}));
    EXPECT_TRUE(crosses({90, 70, 120, 50}));
    EXPECT_TRUE(crosses({90, 70, 100, 70}));
    for (int x = 0; x < 320; ++x)
        QPainter(&ground).fillRect(x, 0, 1, 180, QColor(x / 2, x / 2, x / 2));
    EXPECT_FALSE(crosses({60, 70, 200, 50}));
}

TEST_F(Composing, twoSidesNeverBecomeOneList)
{
    SlideFile file = sampleSlide(ShortPoints);
    file.shapeTree().remove_child(readSlide(file).shapes[1].node);
    const auto add = [&](int id, double left, const QStringList& lines) {
        appendTextBox(file.shapeTree(), id, "Side", {left, 150, 300, 200}, {18}, lines.first());
        pugi::xml_node text = findShape(file.shapeTree(), id).child("p:txBody");
        for (int i = 0; i < lines.size(); ++i) {
            pugi::xml_node paragraph = i == 0 ? text.child("a:p") : text.append_copy(text.child("a:p"));
            paragraph.child("a:r").child("a:t").text() = lines[i].toUtf8().constData();
            set(paragraph.child("a:r").child("a:rPr"), "b", int(lines[i].size() < 8));
        }
    };
    add(101, 60, {"Cash", "It needs no power at all"});
    add(102, 500, {"Card", "It is quick in each shop", "Phone", "It is always at hand"});
    const Design* first = firstThatFits(file, [](auto* one) { return one->own; });
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->tidies());
}

TEST_F(Composing, aSlideThatNeedsNothingIsOfferedInItsOwnLookFirst)
{
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == Kind::Picture) {
            setBox(shape.node, {260, 27, 440, 486});
            pugi::xml_node outline = shape.node.child("p:spPr").append_child("a:ln");
            setFill(outline, "#000000");
            putInOrder(outline);
        } else {
            shape.node.parent().remove_child(shape.node);
        }
    const Design* first = firstThatFits(file, [](auto*) { return true; });
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->tidies());
    EXPECT_EQ(firstOf(composed(file, first), Kind::Picture).box, QRectF(260, 27, 440, 486));
}

TEST_F(Composing, aCoverKeepsThePanelThatItsWordsStandOn)
{
    const SlideFile file = sampleSlide(Cover);
    const QRectF panel(0, 240, 600, 200);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == Kind::Picture)
            setBox(shape.node, {0, 0, 960, 540});
        else
            shape.node.parent().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 100, "Panel", panel, {12}, "");
    setFill(findShape(file.shapeTree(), 100).child("p:spPr"), "#FFFFFF");
    appendTextBox(file.shapeTree(), 101, "Title", {40, 260, 500, 60}, {36}, "Growth of gardens");
    appendTextBox(file.shapeTree(), 102, "Name", {40, 350, 500, 30}, {14}, "Ada Jones");
    Order order;
    order.kind = "title";
    for (const Design* design : offersFor(file))
        if (design->tidies())
            if (const Work work = workOn(file, design, order); work.outcome == Work::Done)
                for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
                    EXPECT_FALSE(shape.unitType == "i" && shape.box.intersects(panel));
}

TEST_F(Composing, aTitleBelowItsLabelGrowsAndTheLabelStays)
{
    const SlideFile file = sampleSlide(Cover);
    for (const SlideShape& shape : readSlide(file).shapes)
        shape.node.parent().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 100, "Panel", {330, 90, 300, 100}, {12}, "");
    setFill(findShape(file.shapeTree(), 100).child("p:spPr"), "#4472C4");
    appendTextBox(file.shapeTree(), 101, "Label", {380, 105, 200, 70}, {54}, "Part 2");
    appendTextBox(file.shapeTree(), 102, "Title", {330, 220, 300, 60}, {40}, "Our gardens");
    appendTextBox(file.shapeTree(), 103, "Second title", {330, 290, 300, 30}, {14}, "What we have planted");
    Order order;
    order.kind = "sectionTitle";
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying, order);
    EXPECT_GT(shapeSaying(result, "Our gardens").size(), 1.4 * 40);
    EXPECT_NEAR(shapeSaying(result, "Part 2").size(), 54, 1);
}

TEST_F(Composing, eachPointOfATidiedListGetsAPanelWhereItStands)
{
    const SlideFile file = sampleSlide(ShortPoints);
    appendMarkup(file.shapeTree().parent(),
                 "<p:bg><p:bgPr><a:gradFill><a:gsLst><a:gs pos=\"0\">" + colorMarkup("#5FC8E8") +
                     "</a:gs><a:gs pos=\"100000\">" + colorMarkup("#D8F0FA") +
                     "</a:gs></a:gsLst><a:lin ang=\"5400000\"/></a:gradFill><a:effectLst/></p:bgPr></p:bg>");
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    for (const pugi::xml_node& paragraph : descendants(readSlide(file).shapes[1].node, "a:p")) {
        pugi::xml_node own =
            paragraph.child("a:pPr") ? paragraph.child("a:pPr") : pugi::xml_node(paragraph).prepend_child("a:pPr");
        for (const char* name : {"a:spcBef", "a:spcAft"})
            own.remove_child(name);
        putInOrder(appendMarkup(own, R"(<a:spcBef><a:spcPts val="0"/></a:spcBef>)"));
        putInOrder(appendMarkup(own, R"(<a:spcAft><a:spcPct val="30000"/></a:spcAft>)"));
    }
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape list = readSlide(file).shapes[1];
    PaintedSlide painted;
    QEventLoop loop;
    painters.paint(result.save(), 160, [&](const QVector<PaintedSlide>& slides) {
        painted = slides.value(0);
        loop.quit();
    });
    loop.exec();
    const QVector<QRectF> points = placesOfParagraphs(painted.lines[list.id]);
    QVector<QRectF> panels;
    for (const SlideShape& shape : readSlide(result).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card"))
            panels += shape.box;
    ASSERT_EQ(points.size(), list.lines.size());
    ASSERT_EQ(panels.size(), points.size()); // one for all would be a patch on the page
    for (int i = 0; i < points.size(); ++i)
        EXPECT_TRUE(grown(panels[i], 0.5).contains(points[i])) << i;
}

TEST_F(Composing, aLongPointGetsAHigherRowAndNoneShrinks)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    const pugi::xml_node words = list.lines.first().paragraph.child("a:r").child("a:t");
    words.text() = QString(words.text().get()).append(' ').repeated(12).trimmed().toUtf8().constData();
    QVector<double> heights;
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "rows"))).shapes) {
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card"))
            heights += shape.box.height();
        for (const SlideLine& line : shape.lines)
            EXPECT_TRUE(shape.placeholder == "title" || line.size >= list.size() - 0.1) << line.size;
    }
    ASSERT_EQ(heights.size(), list.lines.size());
    EXPECT_GT(heights.first(), 1.5 * heights.last());
}

TEST_F(Composing, sentencesStandInRowsRatherThanInNarrowCards)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    for (const SlideLine& line : list.lines)
        line.paragraph.child("a:r").child("a:t").text() = "We water the beds each morning before the sun is up";
    const Design* first = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(first);
    EXPECT_EQ(first->arrangement, "rows");
}

TEST_F(Composing, columnsDontPartAHeadingFromItsText)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideLine> lines = readSlide(file).shapes[1].lines;
    set(lettersOf(lines.first().paragraph.child("a:r")), "b", 1);
    for (const SlideLine& line : lines.mid(2))
        set(line.paragraph.child("a:pPr"), "lvl", 1);
    for (int i = 0; i < 4; ++i)
        lines.last().paragraph.parent().append_copy(lines.last().paragraph);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    ASSERT_EQ(reading.items.size(), 2);
    Measure measure;
    int planned = 0;
    for (const Design& design : designs().all())
        if (design.holds == "list" && !design.own)
            if (const auto plan = planSlide(content, reading, design, stageOf(designs().themeOf(design)), measure)) {
                ++planned;
                for (const PlannedText& text : plan->texts)
                    EXPECT_TRUE(text.place.role != "list" || text.paragraphs.size() > 1) << design.file.toStdString();
            }
    EXPECT_GT(planned, 0);
}

TEST_F(Composing, accentsAreThoseThatTheDecksOrnamentsShow)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const Theme theme(file);
    QImage ground(320, 180, QImage::Format_RGB32);
    ground.fill(Qt::white);
    const auto accent = [&] { return Inks(theme, file.size(), ground).accentOn(Qt::white); };
    EXPECT_EQ(accent(), "accent1");
    for (int x = 0; x < 40; ++x)
        for (int y = 0; y < 40; ++y)
            ground.setPixelColor(x, y, QColor::fromHsv(6 * x, 200, 80 + 4 * y));
    EXPECT_EQ(accent(), "accent1") << "a photo's colours aren't the deck's";
    QPainter(&ground).fillRect(0, 0, 40, 40, "#a0206f");
    EXPECT_EQ(accent(), "#a0206f");
    EXPECT_LT(contrast(over(theme.color(accent() + " @10"), Qt::white), Qt::white), 1.3);

    ground.fill(Qt::white);
    QPainter painter(&ground);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor("#a0206f"), 1.3));
    for (int x = 0; x < 60; x += 5)
        painter.drawLine(QPointF(250.3 + x, 0), QPointF(210.7 + x, 180));
    EXPECT_NEAR(theme.color(accent()).hsvHue(), QColor("#a0206f").hsvHue(), 10) << "fine lines have many shades of it";
}

TEST_F(Composing, panelsTakeTheToneOfGroundsThatTheAccentIsStrangeTo)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const Inks inks(Theme(file), file.size());
    const QString accent = "#C55A11";
    for (const QColor ground : {"#E6EFD0", "#2A6A6E", "#0C2038"}) {
        const QColor panel = over(inks.theme().color(inks.toneOn(ground, accent)), ground);
        EXPECT_TRUE(panel.hsvSaturationF() < 0.05 || std::abs(panel.hsvHue() - ground.hsvHue()) < 10)
            << panel.name().toStdString() << " on " << ground.name().toStdString();
        EXPECT_GT(contrast(panel, ground), 1.1) << ground.name().toStdString();
    }
    for (const char* ground : {"#FFFFFF", "#E8E8E8", "#FBE5D6"})
        EXPECT_EQ(inks.toneOn(QColor(ground), accent), QString()) << ground;
    const QColor besideRed = over(inks.theme().color(inks.toneOn(Qt::white, "#E30916")), Qt::white);
    EXPECT_LT(besideRed.hsvSaturationF(), 0.05) << "not pink";
}

TEST_F(Composing, lightLettersOnFullColoursStayLightOnADarkerPanel)
{
    const QColor ground("#00ADEF"); // black has the greater contrast there
    const SlideFile file = sampleSlide(ShortPoints);
    SlideContent content = readSlide(file);
    const auto toneWith = [&](const QColor& ink) {
        for (SlideShape& shape : content.shapes)
            for (SlideLine& line : shape.lines)
                line.ink = ink;
        Inks inks(Theme(file), file.size());
        inks.takeColoursOf(content);
        return inks.toneOn(ground, "accent1");
    };
    EXPECT_EQ(toneWith(Qt::black), QString());
    EXPECT_GE(contrast(over(Theme(file).color(toneWith(Qt::white)), ground), Qt::white), readableContrast);
}

const char* const square = R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Square"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr>
    <a:xfrm><a:off x="5000000" y="2500000"/><a:ext cx="3000000" cy="3000000"/></a:xfrm>
    <a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:solidFill><a:srgbClr val="%1"/></a:solidFill></p:spPr></p:sp>)";

TEST_F(Composing, accentsAreThoseOfTheSlidesShapes)
{
    const SlideFile file = sampleSlide(ShortPoints);
    appendMarkup(file.shapeTree(), QString(square).arg("B3672E"));
    Inks inks(Theme(file), file.size());
    inks.takeColoursOf(readSlide(file));
    EXPECT_EQ(inks.accentOn(Qt::white), "#b3672e");
    EXPECT_TRUE(inks.headingInk({}, "#f1f1eb", {}).startsWith('#')) << "a darker shade where it is too faint";

    const QColor dark("#000070");
    const QString onDark = inks.headingInk({}, dark, Qt::white);
    EXPECT_TRUE(onDark.isEmpty() || contrast(inks.theme().color(onDark), dark) > 0.7 * contrast(Qt::white, dark));
}

TEST_F(Composing, cardsHideTheArtBelowThem)
{
    for (const char* art : {"E6E6E6", "F3F3F4"}) {
        const SlideFile file = sampleSlide(ShortPoints);
        const Design* cards = offerFor(file, "Plain", "cards");
        const auto seeThrough = [&] {
            const SlideFile result = composed(file, cards);
            return descendants(result.shapeTree(), "a:alpha").size();
        };
        EXPECT_GT(seeThrough(), 0);
        appendMarkup(file.root(file.layout()).child("p:cSld").child("p:spTree"), QString(square).arg(art));
        EXPECT_EQ(seeThrough(), 0) << art;
    }
}

TEST_F(Composing, codeAndCommandsStandOnAPanel)
{
    const QStringList code{"int beds = 4;", "int seeds = 40 * beds;", "sow(seeds);", "water(beds);"};
    const QStringList commands{"$ garden sow --beds 4", "$ garden water --all", "$ garden rest", "$ garden save"};
    for (const QStringList& lines : {code, commands}) {
        const SlideFile file = sampleSlide(ShortPoints);
        appendMarkup(file.root(file.layout()).child("p:cSld").child("p:spTree"),
                     QString(square).arg("B3672E").replace("5000000", "8500000"));
        const SlideShape list = readSlide(file).shapes[1];
        list.node.parent().remove_child(list.node);
        appendTextBox(file.shapeTree(), 100, "Code", {60, 200, 300, 140}, {20}, lines[0]);
        pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 100));
        for (const QString& line : lines.mid(1))
            text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() = line.toUtf8().constData();
        const Design* tidying =
            firstThatFits(file, [](auto* design) { return design->tidies() && !design->rearranges; });
        ASSERT_TRUE(tidying);
        const SlideFile result = composed(file, tidying);
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        const QRectF words = shapeSaying(result, lines[0]).seen();
        EXPECT_TRUE(std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
            return shape.unitType == "i" && shape.box.width() < 0.99 * file.size().width() &&
                   shareIn(words, shape.box) > 0.9;
        })) << lines[0].toStdString();
    }
}

TEST_F(Composing, theBodyIsNoWiderThanTheTitlesBar)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    PaintedSlide bare{QImage(320, 180, QImage::Format_RGB32), {}};
    bare.bounds.insert(idOf(content.shapes[reading.title.first().parts.first().shape].node), {200, 40, 300, 40});
    const auto areaWithBar = [&](int left) {
        bare.picture.fill(Qt::white);
        QPainter(&bare.picture).fillRect(left, 0, 320 - 2 * left, 60, Qt::darkBlue);
        return areaForBody(file, content, reading, bare);
    };
    EXPECT_GT(areaWithBar(0).width(), 0.85 * content.size.width());
    EXPECT_LE(areaWithBar(30).width(), 260.5 / 320 * content.size.width());
}

TEST_F(Composing, theBodyStaysBetweenFaintLinesAndEdgesOfThePage)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    const QRect page = bare.picture.rect();
    const auto endWith = [&](const QRect& art) {
        bare.picture.fill(Qt::white);
        QPainter(&bare.picture).fillRect(art, QColor(246, 246, 246));
        return roomForBody(file, content, reading, bare).bottom();
    };
    const double usual = endWith({});
    const int foot = int(usual) - 6;
    EXPECT_LT(endWith({40, foot, page.width() - 80, 1}), foot - 8);
    EXPECT_LT(endWith({0, foot, page.width(), page.height() - foot}), foot - 8);
    EXPECT_EQ(endWith({40, foot, page.width() / 5, 1}), usual);
    const int head = int(roomForBody(file, content, reading, bare).top()) + 6;
    endWith({0, 0, page.width(), head});
    EXPECT_GT(roomForBody(file, content, reading, bare).top(), head + 8) << "on the title's pale panel";
}

TEST_F(Composing, theBodyMayLieOnSpecksButNotOnOrnaments)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    const auto roomWithSpots = [&](int size) {
        bare.picture.fill(Qt::white);
        for (int spot = 1; spot < 8; ++spot)
            QPainter(&bare.picture).fillRect(spot * 120, 160 + spot * 37 % 250, size, size, QColor(190, 190, 190));
        return roomForBody(file, content, reading, bare);
    };
    EXPECT_EQ(roomWithSpots(9), roomWithSpots(0));
    EXPECT_LT(areaOf(roomWithSpots(40)), 0.7 * areaOf(roomWithSpots(0)));
}

TEST_F(Composing, aTableStaysInItsColumnsAboveArtInACorner)
{
    const SlideFile file = sampleSlide(Table);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    const QRectF table = reading.objects.first().box;
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    bare.picture.fill(Qt::white);
    QPainter(&bare.picture).fillRect(QRectF(table.right() - 60, table.bottom() + 15, 200, 400), Qt::darkGreen);
    const QRectF room = roomForBody(file, content, reading, bare);
    EXPECT_LE(room.left(), table.left() + 1);
    EXPECT_GE(room.right(), table.right() - 1);
}

TEST_F(Composing, aLineAtTheOtherEndOfTheHeadStaysInAllLooks)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape title = readSlide(file).shapes.first(), body = bodyOf(file);
    setBox(title.node, {60, 30, 500, 50});
    setBox(body.node, {60, 150, 840, 330});
    pugi::xml_node line = appendTextBox(file.shapeTree(), 100, "Line", {640, 84, 260, 30}, {16}, "Garden club");
    appendMarkup(line.child("p:nvSpPr").child("p:nvPr"), R"(<p:ph type="body" idx="17"/>)");
    ASSERT_EQ(recognise(readSlide(file)).items.size(), recognise(readSlide(sampleSlide(ShortPoints))).items.size());
    for (const Design* design : offersFor(file))
        EXPECT_TRUE(wordsOf(composed(file, design)).contains("Garden")) << design->look.toStdString();
}

TEST_F(Composing, anItemWithItsOwnNumberGetsNoDot)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const Design* bands = offerFor(file, "Harbour", "bands");
    const auto dots = [&] {
        const QVector<SlideShape> shapes = readSlide(composed(file, bands)).shapes;
        return std::count_if(shapes.begin(), shapes.end(), [](auto& shape) {
            return QString(identityOf(shape.node).attribute("name").value()).startsWith("Mark");
        });
    };
    const auto before = dots();
    const pugi::xml_node words = descendants(readSlide(file).shapes[1].node, "a:t").front();
    words.text() = ("1. " + std::string(words.text().get())).c_str();
    EXPECT_EQ(dots(), before - 1);
}

TEST_F(Composing, anEmptySlideGetsNoOffers)
{
    const SlideFile file = sampleSlide(ShortPoints);
    for (pugi::xml_node shape : shapesIn(file.shapeTree()))
        shape.parent().remove_child(shape);
    EXPECT_TRUE(offersFor(file).isEmpty());
}

TEST_F(Composing, nothingGetsMuchSmallerThanTheUserHasIt)
{
    const SlideFile file = sampleSlide(Screenshot);
    const SlideShape picture = firstOf(file, Kind::Picture);
    const Design* framed = offerFor(file, "Grove", "framed");
    EXPECT_EQ(workOn(file, framed).outcome, Work::Done);
    setBox(picture.node, {60, 50, 840, 480});
    EXPECT_EQ(workOn(file, framed).outcome, Work::Refused);
}

TEST_F(Composing, lettersStayAsLargeInTheDecksOwnLook)
{
    for (const double size : {20, 24, 28}) {
        const SlideFile file = sampleSlide(LongPoints);
        const SlideShape list = readSlide(file).shapes[1];
        for (const pugi::xml_node paragraph : textBodyOf(list.node).children("a:p"))
            for (pugi::xml_node run : paragraph.children("a:r"))
                set(run.child("a:rPr") ? run.child("a:rPr") : run.prepend_child("a:rPr"), "sz", 100 * size);
        for (const Design* design : offersFor(file)) {
            if (!design->own || design->tidies())
                continue;
            if (const Work work = workOn(file, design); work.outcome == Work::Done)
                for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
                    if (shape.hasText() && shape.placeholder != "title" && shape.text().size() > 20)
                        EXPECT_GE(shape.size(), 0.95 * size) << design->arrangement.toStdString();
        }
    }
}

TEST_F(Composing, largeLettersShrinkALittleForPanelsInTheDecksOwnLook)
{
    const SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node words = textBodyOf(readSlide(file).shapes[1].node);
    while (std::distance(words.children("a:p").begin(), words.children("a:p").end()) < 6)
        words.append_copy(words.child("a:p"));
    for (const pugi::xml_node run : descendants(words, "a:r"))
        set(lettersOf(run), "sz", 3200);
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "rows"))).shapes)
        EXPECT_TRUE(!shape.hasText() || shape.size() >= 26);
}

TEST_F(Composing, boldPointsStayBoldAbovePlainOnes)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideLine> points = readSlide(file).shapes[1].lines;
    for (const SlideLine& line : points)
        set(lettersOf(line.paragraph.child("a:r")), "b", 1);
    pugi::xml_node below =
        points.first().paragraph.parent().insert_copy_after(points.first().paragraph, points.first().paragraph);
    set(below.child("a:pPr") ? below.child("a:pPr") : below.prepend_child("a:pPr"), "lvl", 1);
    set(lettersOf(below.child("a:r")), "b", 0);
    below.child("a:r").child("a:t").text() = "by hand";
    const SlideFile result = composed(file, offerFor(file, "Plain", "rows"));
    for (const SlideLine& line : points)
        EXPECT_TRUE(shapeSaying(result, line.text).lines.first().bold) << line.text.toStdString();
    EXPECT_FALSE(shapeSaying(result, "by hand").lines.last().bold);
}

TEST_F(Composing, pointsDontTakeTheColourOfTheirHeading)
{
    const SlideFile file = sampleSlide(ShortPoints);
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#202020") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    pugi::xml_node words = textBodyOf(readSlide(file).shapes[1].node);
    while (std::distance(words.children("a:p").begin(), words.children("a:p").end()) < 6)
        words.append_copy(words.child("a:p"));
    words.remove_child("a:lstStyle");
    appendMarkup(words, "<a:lstStyle><a:lvl2pPr><a:defRPr><a:solidFill>" + colorMarkup("#FFFFFF") +
                            "</a:solidFill></a:defRPr></a:lvl2pPr></a:lstStyle>");
    words.insert_move_after(words.last_child(), words.child("a:bodyPr"));
    int number = 0;
    for (pugi::xml_node paragraph : words.children("a:p")) {
        const bool isHeading = number++ % 3 == 0;
        for (const pugi::xml_node run : paragraph.children("a:r"))
            setFill(lettersOf(run), isHeading ? "#FF9020" : "");
        set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl",
            isHeading ? 0 : 1);
    }
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "bands"))).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_TRUE(line.level < 2 || isPlain(line.ink)) << line.ink.name().toStdString();
}

TEST_F(Composing, theNeighboursLookLeadsThenTheDecksOwn)
{
    const SlideFile file = sampleSlide(ShortPoints);
    EXPECT_TRUE(offersFor(file).first()->own);
    const Design* grove = offerFor(file, "Grove", "rows");
    const QVector<const Design*> offers = offersFor(file, {Feature::wholeSlide, {grove->templateId()}, false});
    EXPECT_EQ(offers.first()->look, "Grove");
    for (const Design* design : offers)
        EXPECT_FALSE(design->own || design->ordered) << design->file.toStdString();
}

TEST_F(Composing, theBodyKeepsClearOfTheMastersOrnaments)
{
    const SlideFile file = sampleSlide(ShortPoints, "en-16x9-branded");
    const QRectF panel(700, 0, 260, 540);
    setBox(shapesIn(file.root(file.master()).child("p:cSld").child("p:spTree")).front(), panel);
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "bands"))).shapes)
        if (!shape.unitType.isEmpty())
            EXPECT_FALSE(shape.box.intersects(panel));
}

TEST_F(Composing, aTitleAtTheSlidesEdgeReturnsToItsPlace)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape title = readSlide(file).shapes.first();
    ASSERT_EQ(title.placeholder, "title");
    setBox(title.node, {0, 220, 120, 60});
    set(textBodyOf(title.node).child("a:bodyPr"), "lIns", 0);
    for (const pugi::xml_node letters : descendants(title.node, "a:rPr"))
        set(letters, "sz", 1100);
    const SlideFile result = composed(file, offerFor(file, "Plain", "bands"));
    const SlideShape after = shapeSaying(result, title.text());
    EXPECT_EQ(after.box, title.box);
    EXPECT_EQ(after.size(), title.size());
    for (const SlideShape& shape : readSlide(result).shapes)
        if (!shape.unitType.isEmpty() && shape.id != after.id)
            EXPECT_FALSE(shape.box.intersects(after.box)) << shape.text().toStdString();
}

TEST_F(Composing, theMastersLogoGoesAlongIntoANewLookOnce)
{
    for (const int number : {Section, ShortPoints}) {
        const SlideFile file = sampleSlide(number, "en-16x9-branded");
        const auto newLookFor = [](const SlideFile& slide) {
            const QVector<const Design*> offers = offersFor(slide);
            return *std::find_if(offers.begin(), offers.end(), [](auto* design) { return !design->own; });
        };
        const SlideFile once = composed(file, newLookFor(file));
        const SlideFile twice = composed(once, newLookFor(once));
        for (const SlideFile* result : {&once, &twice}) {
            ASSERT_EQ(logosOn(*result).size(), 1);
            const SlideShape logo = logosOn(*result).first();
            const pugi::xml_node blip = logo.node.child("p:blipFill").child("a:blip");
            EXPECT_FALSE(result->bytes(result->targetOf(result->slide(), blip.attribute("r:embed").value())).isEmpty());
            EXPECT_NEAR(logo.box.width(), logo.box.height(), 0.1);
            for (const SlideShape& shape : readSlide(*result).shapes)
                EXPECT_FALSE(shape.hasText() && shape.box.intersects(logo.box)) << shape.text().toStdString();
        }
    }
}

TEST_F(Composing, aDesignInTheDecksLookTakesThePlaceOfAnother)
{
    const auto ornamentsOn = [](const SlideFile& file) {
        const QVector<SlideShape> shapes = readSlide(file).shapes;
        return std::count_if(shapes.begin(), shapes.end(), [](auto& shape) { return !shape.hasText(); });
    };
    const SlideFile file = sampleSlide(ShortPoints);
    const Design* design = offerFor(file, "Plain", "rows");
    const SlideFile once = composed(file, design);
    EXPECT_GT(ornamentsOn(once), 0);
    EXPECT_EQ(ornamentsOn(composed(once, design)), ornamentsOn(once));

    const QVector<SlideShape> shapes = readSlide(once).shapes;
    const auto ornament = std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return !shape.hasText(); });
    const pugi::xml_node rule = once.shapeTree().append_copy(ornament->node);
    frameOf(rule).child("a:off").attribute("y") = int(270 * emuPerPoint);
    frameOf(rule).child("a:ext").attribute("cy") = 0;
    EXPECT_EQ(ornamentsOn(composed(once, design)), ornamentsOn(once) - 1) << "a rule among points";
}

TEST_F(Composing, aCoverWithManyNamesIsNotMadeTiny)
{
    const SlideFile file = sampleSlide(Cover);
    const QVector<const Design*> designs = offersFor(file);
    for (int i = 0; i < 5; ++i)
        appendTextBox(file.shapeTree(), 100 + i, "Name", {100, 380.0 + 24 * i, 760, 24}, {20}, "Ada Jones, Gardener");
    Order order;
    order.kind = "title";
    for (const Design* design : designs)
        if (const Work work = workOn(file, design, order); work.outcome == Work::Done)
            for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
                EXPECT_TRUE(!shape.hasText() || shape.lines.last().size >= 12) << design->file.toStdString();
}

TEST_F(Composing, aCoverThatAllLooksShowSmallerGetsTheBestOfThem)
{
    const SlideFile file = sampleSlide(Cover);
    set(file.root(file.target("", "officeDocument")).child("p:sldSz"), "cx", emu(720));
    const pugi::xml_node picture = firstOf(file, Kind::Picture).node;
    picture.parent().remove_child(picture);
    for (int i = 0; i < 6; ++i)
        appendTextBox(file.shapeTree(), 100 + i, "Name", {100, 340.0 + 30 * i, 760, 30}, {20}, "Ada Jones, Gardener");
    SlideContent content = readSlide(file);
    content.type = "title";
    Order order;
    order.kind = content.type;
    const QVector<const Design*> covers = chooseDesigns(designs(), content, recognise(content), {});
    EXPECT_TRUE(std::any_of(covers.begin(), covers.end(), [&](const Design* design) {
        return !design->own && workOn(file, design, order).outcome == Work::Done;
    }));
}

TEST_F(Composing, tellsWhetherATidiedSlideSeemsUnchanged)
{
    const Design* tidying = offersFor(sampleSlide(Flow)).first();
    ASSERT_TRUE(tidying->tidies());
    Findings findings;
    SlideOrder order;
    order.design = tidying;
    Workpiece piece(designs(), findings, order);
    QImage users(320, 180, QImage::Format_RGB32);
    users.fill(Qt::white);
    piece.setUsers({users, {}});
    const auto with = [&](const QRect& area, const QColor& color) {
        QImage changed = users.scaled(960, 540);
        QPainter(&changed).fillRect(area, color);
        return changed;
    };
    EXPECT_TRUE(piece.seemsUnchanged(with({40, 60, 60, 3}, Qt::red)));
    EXPECT_FALSE(piece.seemsUnchanged(with({40, 60, 200, 30}, Qt::red)));
    EXPECT_FALSE(piece.seemsUnchanged(with({0, 0, 960, 400}, "#F0E8E0")));
}

TEST_F(Composing, uprightSlidesGetOneColumn)
{
    const SlideFile file = sampleSlide(LongPoints, "en-4x3");
    set(file.root(file.target("", "officeDocument")).child("p:sldSz"), "cy", emu(960));
    const QVector<const Design*> offers = offersFor(file);
    ASSERT_GE(offers.size(), 6);
    for (const Design* design : offers)
        EXPECT_EQ(design->columns, 1);
    const Design* design = firstThatFits(file, [](auto*) { return true; });
    ASSERT_TRUE(design);
    expectKept(file, composed(file, design));
}

TEST_F(Composing, linesInScriptsFromTheRightRunFromThere)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const char* const words[] = {"أهداف", "مكان", "طعام", "Made in C++."};
    int next = 0;
    for (pugi::xml_node text : descendants(file.shapeTree(), "a:t"))
        text.text() = words[next++ % 4];
    const SlideFile result = composed(file, offersFor(file).last());
    for (const SlideShape& shape : readSlide(result).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_EQ(line.paragraph.child("a:pPr").attribute("rtl").as_bool(), line.text.isRightToLeft())
                << line.text.toStdString();
}

TEST_F(Composing, pointsInScriptsFromTheRightGetMirroredArrangements)
{
    const SlideFile file = sampleSlide(Nested);
    for (pugi::xml_node text : descendants(file.shapeTree(), "a:t"))
        text.text() = "أهداف المكان";
    const Design* design = firstThatFits(file, [](auto* one) { return one->own && !one->tidies() && one->items > 1; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    expectKept(file, result);
    for (const pugi::xml_node form : descendants(result.shapeTree(), "a:prstGeom"))
        EXPECT_TRUE(form.parent().child("a:xfrm").attribute("flipH").as_bool());
}

TEST_F(Composing, aPhotoLosesAThirdAtMostAndAScreenshotNothing)
{
    SlideFile file = sampleSlide(Photo);
    const SlideShape photo = firstOf(file, Kind::Picture);
    file.setTags(applicationPart(photo.node), {{"REFSHAPE", "77"}});
    const Design* design = offerFor(file, "Harbour", "picture-edge");

    const SlideFile result = composed(file, design);
    const SlideShape cropped = firstOf(result, Kind::Picture);
    const pugi::xml_node cut = cropped.node.child("p:blipFill").child("a:srcRect");
    const double kept = 1 - (cut.attribute("l").as_double() + cut.attribute("r").as_double()) / 100000;
    EXPECT_GT(kept, 0.66);
    EXPECT_NEAR(cropped.box.width() / cropped.box.height(), kept * photo.box.width() / photo.box.height(), 0.01);
    EXPECT_EQ(result.tags(applicationPart(cropped.node))["REFSHAPE"], "77");

    Order denied, told;
    denied.denyCrop = true;
    told.pictureKinds[photo.id] = "wenzi";
    for (const Order& order : {denied, told}) {
        EXPECT_EQ(workOn(file, design, order).outcome, Work::Refused);
        const SlideFile whole = composed(file, offerFor(file, "Harbour", "picture-left"), order);
        EXPECT_TRUE(descendants(whole.shapeTree(), "a:srcRect").empty());
    }
}

// Other systems write a drawing of their own beside the picture; it goes when the user edits the picture.
TEST_F(Composing, aPhotoInTwoFormsIsCroppedAsAnyOther)
{
    for (const char* forms :
         {R"(<mc:Choice Requires="ma"><p:blipFill/></mc:Choice><mc:Fallback/>)", R"(<mc:Choice Requires="p"/>)"}) {
        const SlideFile file = sampleSlide(Photo);
        pugi::xml_node photo = firstOf(file, Kind::Picture).node;
        const pugi::xml_node plain = photo.child("p:blipFill");
        const pugi::xml_node written = appendMarkup(
            photo,
            QString(R"(<mc:AlternateContent xmlns:mc="http://schemas.openxmlformats.org/markup-compatibility/2006">)"
                    "%1</mc:AlternateContent>")
                .arg(forms));
        photo.insert_move_before(written, plain);
        written.last_child().append_move(plain);

        const SlideFile result = composed(file, offerFor(file, "Harbour", "picture-edge"));
        EXPECT_TRUE(firstOf(result, Kind::Picture).node.child("p:blipFill").child("a:srcRect")) << forms;
    }
}

TEST_F(Composing, whatTheUserHasMarkedStays)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = shapeSaying(file, "A place to meet");
    appendMarkup(list.lines[0].paragraph,
                 R"(<a:r><a:rPr b="1"><a:solidFill><a:srgbClr val="C00000"/></a:solidFill></a:rPr>)"
                 "<a:t> now</a:t></a:r>");
    appendMarkup(list.lines[1].paragraph, "<a14:m><m:oMath><m:r><m:t>x=1</m:t></m:r></m:oMath></a14:m>");
    for (const SlideLine& line : list.lines)
        appendMarkup(line.paragraph.child("a:pPr"), R"(<a:buAutoNum type="alphaUcPeriod"/>)");
    for (const Design* design : offersFor(file))
        EXPECT_NE(design->arrangement, "arrows") << "letters name choices";

    const SlideFile result = composed(file, offerFor(file, "Slate", "steps"));
    const pugi::xml_node now = shapeSaying(result, "now").lines[0].paragraph.last_child().child("a:rPr");
    EXPECT_TRUE(now.attribute("b").as_bool());
    EXPECT_EQ(Theme(result).fillIn(now), QColor("#C00000"));
    EXPECT_TRUE(result.shapeTree().select_node("mc:AlternateContent/mc:Choice//a14:m"));
    EXPECT_TRUE(wordsOf(result).contains("C"));
}

// Bold and coloured as a whole, so nothing in its own text tells that it is marked.
TEST_F(Composing, aMarkedLineStaysMarkedInTheDecksOwnLook)
{
    const SlideFile file = sampleSlide(LongPoints);
    const SlideShape list = readSlide(file).shapes[1];
    pugi::xml_node last = list.lines.last().paragraph;
    set(last.child("a:pPr") ? last.child("a:pPr") : last.prepend_child("a:pPr"), "lvl", 1);
    for (const pugi::xml_node run : last.children("a:r")) {
        set(lettersOf(run), "b", 1);
        setFill(lettersOf(run), "#C00000");
    }
    const QString words = list.lines.last().text.left(12);
    const Design* card = firstThatFits(file, [](auto* design) { return design->own && !design->tidies(); });
    ASSERT_TRUE(card);
    const SlideFile result = composed(file, card);
    for (const SlideLine& line : shapeSaying(result, words).lines)
        if (line.text.contains(words)) {
            EXPECT_TRUE(line.bold);
            EXPECT_EQ(line.ink, QColor("#C00000"));
        }
}

TEST_F(Composing, effectsPassToTheShapesThatTookTheirText)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const auto click = [id = 10](int shape, int paragraph) mutable {
        id += 4;
        return QString(
                   R"(<p:par><p:cTn id="%1"><p:childTnLst><p:par><p:cTn id="%2" presetClass="entr" grpId="0" )"
                   R"(nodeType="clickEffect"><p:childTnLst><p:set><p:cBhvr><p:cTn id="%3"/><p:tgtEl><p:spTgt spid="%4">)"
                   R"(<p:txEl><p:pRg st="%5" end="%5"/></p:txEl></p:spTgt></p:tgtEl></p:cBhvr></p:set></p:childTnLst>)"
                   "</p:cTn></p:par></p:childTnLst></p:cTn></p:par>")
            .arg(id)
            .arg(id + 1)
            .arg(id + 2)
            .arg(shape)
            .arg(paragraph);
    };
    const int list = shapeSaying(file, "A place to meet").id;
    QString clicks;
    auto next = click;
    for (const auto& [shape, paragraph] : {std::pair(list, 1), {999, 0}, {list, 2}})
        clicks += next(shape, paragraph);
    appendMarkup(file.root(file.slide()), "<p:timing><p:tnLst><p:par><p:cTn id=\"1\"><p:childTnLst>" + clicks +
                                              "</p:childTnLst></p:cTn></p:par></p:tnLst></p:timing>");

    const SlideFile result = composed(file, offerFor(file, "Plain", "cards"));
    const pugi::xml_node timing = result.root(result.slide()).child("p:timing");
    const pugi::xpath_node_set first = timing.select_nodes(".//p:cTn[@nodeType='clickEffect']//p:spTgt");
    ASSERT_EQ(first.size(), 2u);
    EXPECT_EQ(first.first().node().attribute("spid").as_int(), shapeSaying(result, "A place to meet").id);
    EXPECT_TRUE(timing.select_node(".//p:cTn[@nodeType='withEffect']")) << "its card comes with it";
    QSet<int> ids;
    for (const pugi::xml_node node : descendants(timing, "p:cTn"))
        ids.insert(node.attribute("id").as_int());
    EXPECT_EQ(size_t(ids.size()), descendants(timing, "p:cTn").size());
    for (const pugi::xml_node target : descendants(timing, "p:spTgt"))
        EXPECT_TRUE(findShape(result.shapeTree(), target.attribute("spid").as_int()));
}

TEST_F(Composing, aLogosColoursReplaceTheLooks)
{
    const SlideFile file = sampleSlide(ShortPoints);
    Order order;
    order.colors = QStringList{"#FFD000"};
    const Theme theme(composed(file, offerFor(file, "Harbour", "tiles"), order));
    EXPECT_NEAR(theme.color("accent1").hslHue(), QColor("#FFD000").hslHue(), 2);
    EXPECT_GE(contrast(theme.color("accent1"), theme.color("bg1")), readableContrast);
}

TEST_F(Composing, featuresHaveOffersOfTheirOwn)
{
    QImage object(200, 300, QImage::Format_ARGB32);
    object.fill(Qt::darkGreen);
    QBuffer png;
    object.save(&png, "PNG");
    for (const auto& [number, feature] : {std::pair(Table, Feature::table),
                                          {ShortPoints, Feature::diagram},
                                          {LongPoints, Feature::diagram},
                                          {Photo, Feature::cutout}}) {
        SCOPED_TRACE(feature.toStdString());
        const SlideFile file = sampleSlide(number);
        const QVector<const Design*> offers = offersFor(file, {feature, {}});
        ASSERT_GE(offers.size(), 4);
        Order order;
        order.cutouts[firstOf(file, Kind::Picture).id] = png.data();
        expectKept(file, composed(file, offers.first(), order));
    }
    EXPECT_TRUE(offersFor(sampleSlide(Chart), {Feature::table, {}}).isEmpty());
}

TEST_F(Composing, collagesKeepTheirPicturesApartAndInSight)
{
    const auto shareCut = [](const SlideShape& picture) {
        const pugi::xml_node cut = picture.node.child("p:blipFill").child("a:srcRect");
        double kept = 1;
        for (const auto& [start, end] : {std::pair("l", "r"), {"t", "b"}})
            kept *= 1 - (cut.attribute(start).as_double() + cut.attribute(end).as_double()) / 100000;
        return 1 - kept;
    };
    for (const int number : {2, 3, 4, 5}) {
        const SlideFile file = sampleSlide(number, "photos");
        const QVector<const Design*> offers = offersFor(file, {Feature::collage, {}});
        ASSERT_FALSE(offers.isEmpty()) << number;
        for (const bool crops : {true, false}) {
            SCOPED_TRACE(testing::Message() << number << (crops ? " cut" : " whole"));
            Order order;
            order.collage.crops = crops;
            const Work work = workOn(file, offers.first(), order);
            if (work.outcome != Work::Done) {
                EXPECT_TRUE(crops && number != 2 && number != 5)
                    << work.problem.toStdString(); // too much would be lost
                continue;
            }
            const SlideFile result = SlideFile::open(work.file).value();
            expectKept(file, result);
            QVector<SlideShape> pictures = readSlide(result).shapes;
            pictures.erase(std::remove_if(pictures.begin(), pictures.end(),
                                          [](const SlideShape& shape) { return shape.kind != Kind::Picture; }),
                           pictures.end());
            for (const SlideShape& picture : pictures) {
                EXPECT_GT(shareIn(picture.bounds(), {{}, result.size()}), 0.99);
                EXPECT_LE(shareCut(picture), crops ? 0.34 : 0.001);
                for (const SlideShape& other : pictures)
                    if (other.id != picture.id)
                        EXPECT_LT(shareIn(picture.bounds(), other.bounds()), 0.01);
            }
        }
    }
}

TEST_F(Composing, theFirstTwoCollagesDiffer)
{
    int refused = 0;
    for (const int number : {2, 3, 4, 5}) {
        const SlideFile file = sampleSlide(number, "photos");
        const Design* design = offersFor(file, {Feature::collage, {}}).first();
        Order second;
        second.collage.crops = false;
        second.collage.isSecond = true;
        const Work work = workOn(file, design, second);
        refused += work.outcome == Work::Refused;
        if (work.outcome == Work::Done)
            EXPECT_NE(firstOf(SlideFile::open(work.file).value(), Kind::Picture).box,
                      firstOf(composed(file, design, {}), Kind::Picture).box)
                << number;
    }
    EXPECT_GT(refused, 0);
}

TEST_F(Composing, picturesOfACarouselTakeTurnsInOnePlace)
{
    for (const int number : {3, 4, 5}) {
        const SlideFile file = sampleSlide(number, "photos");
        const QVector<const Design*> offers = offersFor(file, {Feature::carousel, {}});
        ASSERT_GE(offers.size(), 4) << number;
        for (const Design* design : offers) {
            SCOPED_TRACE(testing::Message() << number << design->arrangement.toStdString());
            const Work work = workOn(file, design, {});
            ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
            const SlideFile result = SlideFile::open(work.file).value();
            expectKept(file, result);
            const SlideContent content = readSlide(result);
            int pictures = 0;
            for (const SlideShape& shape : content.shapes)
                if (shape.kind == Kind::Picture) {
                    const QMap<QString, QString> tags = result.tags(applicationPart(shape.node));
                    EXPECT_EQ(tags["OVO_VQ_UNIT_INDEX"], QString("1_%1_1").arg(++pictures));
                    EXPECT_EQ(tags["OVO_VQ_UNIT_DIAGRAM_MODELTYPE"], "flashPicture");
                    EXPECT_GT(shareIn(shape.bounds(), {{}, result.size()}), 0.99);
                }
            const pugi::xml_node timing = result.root(result.slide()).child("p:timing");
            EXPECT_EQ(int(timing.select_nodes(".//p:cTn[@nodeType='clickEffect']").size()), pictures - 1);
        }
    }
}

TEST_F(Composing, theAirAroundAPictureStaysBehind)
{
    SlideFile file = sampleSlide(2, "photos");
    colourTitle(file);
    const Design* design = offersFor(file, {Feature::collage, {}}).first();
    const QRectF expected = firstOf(composed(file, design), Kind::Picture).box;
    const SlideShape photo = firstOf(file, Kind::Picture);
    const double air = photo.box.width() / 3;
    setBox(photo.node, photo.box.adjusted(-air, 0, air, 0));
    pugi::xml_node fill = ownPictureFill(photo.node);
    fill.remove_child("a:stretch");
    appendMarkup(fill, "<a:stretch><a:fillRect l=\"20000\" r=\"20000\"/></a:stretch>");

    // The one that is shown in the same place needs it to hide this one.
    const pugi::xml_node other = photo.node.parent().append_copy(photo.node);
    dropAir(file);
    EXPECT_STREQ(ownPictureFill(other).child("a:stretch").child("a:fillRect").attribute("l").value(), "20000");
    photo.node.parent().remove_child(other);

    // On a card the frame's own fill would show.
    const auto showsPatch = [&] {
        const SlideContent content = readSlide(file);
        QVector<int> all(content.shapes.size());
        std::iota(all.begin(), all.end(), 0);
        return hasPatches(content, all, Theme(file), Qt::green);
    };
    EXPECT_FALSE(showsPatch());
    pugi::xml_node properties = photo.node.child("p:spPr");
    const pugi::xml_node paper = appendMarkup(properties, "<a:solidFill><a:srgbClr val=\"00FF00\"/></a:solidFill>");
    EXPECT_TRUE(showsPatch());
    properties.remove_child(paper);

    const QRectF box = firstOf(composed(file, design), Kind::Picture).box;
    EXPECT_NEAR(box.width(), expected.width(), 0.5);
    EXPECT_NEAR(box.height(), expected.height(), 0.5);

    // Who only tidies keeps the frame.
    const auto all = offersFor(file);
    const auto tidying = std::find_if(all.begin(), all.end(), [](auto one) { return one->tidies(); });
    ASSERT_NE(tidying, all.end());
    const pugi::xml_node kept = ownPictureFill(firstOf(composed(file, *tidying), Kind::Picture).node);
    EXPECT_STREQ(kept.child("a:stretch").child("a:fillRect").attribute("l").value(), "20000");
}

TEST_F(Composing, aDrawnPictureGetsThePageWithoutItsEmptyEdges)
{
    SlideFile file = sampleSlide(Photo);
    file.shapeTree().remove_child(shapeSaying(file, firstOf(file, Kind::Text).text()).node.next_sibling("p:sp"));
    QImage drawing(900, 600, QImage::Format_RGB32);
    drawing.fill(Qt::white);
    QPainter painter(&drawing);
    painter.fillRect(0, 0, 900, 2, Qt::lightGray); // of the window
    for (int i = 0; i < 3; ++i)
        painter.drawRect(90 + 120 * i, 60, 90, 180);
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    drawing.save(&buffer, "PNG");
    const SlideShape photo = firstOf(file, Kind::Picture);
    const QRectF box = photo.box;
    ownPictureFill(photo.node)
        .child("a:blip")
        .attribute("r:embed")
        .set_value(file.addPicture(png).toUtf8().constData());
    setBox(photo.node, {box.topLeft(), QSizeF(drawing.size()).scaled(box.size(), Qt::KeepAspectRatio)});
    const double before = boxOf(photo.node).width() / drawing.width(); // points for a pixel

    const auto all = offersFor(file);
    const auto tidying =
        std::find_if(all.begin(), all.end(), [](auto one) { return one->tidies() && !one->rearranges; });
    ASSERT_NE(tidying, all.end());
    const SlideFile result = composed(file, *tidying);
    const pugi::xml_node shown = firstOf(result, Kind::Picture).node;
    const pugi::xml_node cut = ownPictureFill(shown).child("a:srcRect");
    const auto share = [&](const char* side) { return cut.attribute(side).as_double() / 100000; };
    const QRectF part(QPointF(900 * share("l"), 600 * share("t")),
                      QPointF(900 * (1 - share("r")), 600 * (1 - share("b"))));
    EXPECT_TRUE(part.contains(QRectF(90, 60, 330, 180)));
    EXPECT_LT(part.width(), 450);
    EXPECT_GT(part.top(), 2);
    const QRectF now = boxOf(shown);
    EXPECT_GT(now.width() / part.width(), 1.3 * before);
    EXPECT_NEAR(now.width() / part.width(), now.height() / part.height(), 0.01);
    EXPECT_TRUE(QRectF({}, result.size()).contains(now));
    EXPECT_EQ(workOn(result, *tidying).outcome, Work::Refused);
}

TEST_F(Composing, aLonePictureIsSeenWholeAndLarge)
{
    const SlideFile file = sampleSlide(Photo);
    file.shapeTree().remove_child(shapeSaying(file, firstOf(file, Kind::Text).text()).node.next_sibling("p:sp"));
    const pugi::xml_node photo = firstOf(file, Kind::Picture).node;
    const QRectF page({}, file.size());
    const double high = page.height();
    const auto tidied = [&](const QRectF& box) {
        setBox(photo, box);
        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        return tidying ? boxOf(firstOf(composed(file, tidying), Kind::Picture).node) : QRectF();
    };
    const QRectF small(0.3 * high, 0.4 * high, 0.3 * high, 0.2 * high);
    EXPECT_GT(tidied(small).width(), 1.8 * small.width());
    const QRectF cut = tidied({0.2 * high, 0.7 * high, 0.9 * high, 0.6 * high});
    EXPECT_FALSE(cut.isEmpty());
    EXPECT_TRUE(page.contains(cut));
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            shape.node.parent().remove_child(shape.node);
    EXPECT_GT(tidied(small).height(), 0.8 * high); // nor does the place of a headline stay free
}

// It comes there from above where the picture becomes higher by it.
TEST_F(Composing, aHeadlineThatMakesWayForAPictureStandsOnAColumnBesideIt)
{
    const SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    colourTitle(file);
    const QRectF picture(0.3, 0.24, 0.4, 0.68);
    const QTransform onPage = QTransform::fromScale(page.width(), page.height());
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            setBox(shape.node, onPage.mapRect(QRectF(0.04, 0.04, 0.9, 0.14)));
        else if (shape.kind == Kind::Picture)
            setBox(shape.node, onPage.mapRect(picture));
        else if (shape.hasText() && shape.placeholder != "footer")
            shape.node.parent().remove_child(shape.node);
    const auto all = offersFor(file);
    const auto tidying =
        std::find_if(all.begin(), all.end(), [](auto one) { return one->tidies() && !one->rearranges; });
    ASSERT_NE(tidying, all.end());
    Order order;
    order.kind = "text";
    const QVector<SlideShape> shapes = readSlide(composed(file, *tidying, order)).shapes;
    const SlideShape& column = shapes.first();
    EXPECT_EQ(column.box.height(), page.height());
    for (const SlideShape& shape : shapes)
        if (shape.placeholder == "title")
            EXPECT_TRUE(column.box.contains(shape.seen().center()));
        else if (shape.kind == Kind::Picture) {
            EXPECT_FALSE(column.box.intersects(shape.box));
            EXPECT_GT(shape.box.height(), 1.2 * picture.height() * page.height());
        }
}

TEST_F(Composing, aCollageTakesTheLayoutThatWasChosen)
{
    const SlideFile file = sampleSlide(2, "photos");
    const Design* design = offersFor(file, {Feature::collage, {}}).first();
    Order order;
    order.collage.schema = "2-1";
    const auto firstPicture = [&] { return firstOf(composed(file, design, order), Kind::Picture); };
    const QRectF one = firstPicture().box;
    order.collage.schema = "2-2";
    EXPECT_NE(firstPicture().box, one);
    order.collage.schema = "2-99";
    EXPECT_EQ(workOn(file, design, order).outcome, Work::Refused);
}

TEST_F(Composing, allWindowsShowOnePhoto)
{
    SlideFile file = sampleSlide(6, "photos");
    const SlideShape photo = firstOf(file, Kind::Picture);
    file.setTags(applicationPart(photo.node), {{"REFSHAPE", "77"}});
    int count = 0;
    for (const Design& design : designs().all()) {
        if (design.kind != Feature::crop)
            continue;
        SCOPED_TRACE(design.file.toStdString());
        const Work work = workOn(file, &design);
        if (work.outcome == Work::Refused)
            continue; // it would hide too much
        ++count;
        const SlideFile result = SlideFile::open(work.file).value();
        EXPECT_TRUE(descendants(result.shapeTree(), "p:pic").empty());
        EXPECT_TRUE(findShape(result.shapeTree(), photo.id)) << "its effects go on";
        int windows = 0;
        for (const pugi::xml_node fill : descendants(result.shapeTree(), "a:blipFill")) {
            const pugi::xml_node window = fill.parent().parent();
            const pugi::xml_node cut = fill.child("a:srcRect");
            const auto share = [&](const char* side) { return cut.attribute(side).as_double() / 100000; };
            const QRectF box = boxOf(window);
            const double width = box.width() / (1 - share("l") - share("r"));
            const double height = box.height() / (1 - share("t") - share("b"));
            EXPECT_NEAR(box.left() - share("l") * width, photo.box.left(), 0.2);
            EXPECT_NEAR(box.top() - share("t") * height, photo.box.top(), 0.2);
            EXPECT_NEAR(width, photo.box.width(), 0.2);
            EXPECT_NEAR(height, photo.box.height(), 0.2);
            EXPECT_EQ(result.tags(applicationPart(window))["REFSHAPE"], "77");
            ++windows;
        }
        EXPECT_GT(windows, 0);
    }
    EXPECT_GE(count, 4);
}

TEST_F(Composing, goesOnWhenThePaintersAreKilled)
{
    const SlideFile file = sampleSlide(Section);
    const Design* design = offersFor(file).first();
    painters.prepare();
    EXPECT_EQ(workOn(file, design).outcome, Work::Done);

    QFile children(QString("/proc/self/task/%1/children").arg(QCoreApplication::applicationPid()));
    if (!children.open(QIODevice::ReadOnly))
        GTEST_SKIP() << "this system doesn't tell a process its children";
    for (const QByteArray& id : children.readAll().simplified().split(' '))
        if (id.toInt() > 0)
            kill(id.toInt(), SIGKILL);
    EXPECT_EQ(workOn(file, design).outcome, Work::Done);
}
