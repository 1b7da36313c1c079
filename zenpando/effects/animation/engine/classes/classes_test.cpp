// Each animation that the service has, carried over to shapes that it is offered for.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/decorations/letter_pieces.h"
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QApplication>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>

using BEAUTIFYDOCUMENT::DrawingShapes;

namespace
{

struct Template {
    int animationClass;
    QString file;
};

QDir serviceData()
{
    // The catalogue and the templates are read from beside the test program, so they must be there
    // before it runs.
    return QDir(testApplication().applicationDirPath() + "/service-data");
}

QVector<Template> templates()
{
    const QByteArray catalogue = readFile(serviceData().filePath("animations.json"));
    QVector<Template> all;
    // JSON that can't be parsed gives an empty list here, not an error, so a test that loops over
    // the result has to check its size first.
    for (const QJsonValue entry : QJsonDocument::fromJson(catalogue).object()["animations"].toArray())
        all.append({entry["class"].toInt(), entry["file"].toString()});
    return all;
}

Deck templateOf(int animationClass)
{
    // The first entry of the class wins, even if the catalogue has several.
    for (const Template& one : templates())
        if (one.animationClass == animationClass)
            return deckFrom(readFile(serviceData().filePath(one.file)));
    // ADD_FAILURE doesn't end the test, so a blank slide is returned for the caller to go on with.
    ADD_FAILURE() << "no template of class " << animationClass;
    return deck().slide();
}

bool needsPictures(int animationClass)
{
    return animationClass == 17 || animationClass == 20;
}

// Three shapes that the class suits: pictures, numbers, titles, lists.
Deck deckFor(int animationClass)
{
    Deck made = deck().slide();
    const bool isTitle = animationClass >= 21 && animationClass <= 25;
    const bool isNumber = animationClass == 30 || animationClass == 31;
    // Number classes get a single shape, all others three.
    for (int i = 0; i < (isNumber ? 1 : 3); ++i) {
        if (needsPictures(animationClass))
            made.picture(plainImage(QColor::fromHsv(i * 90, 200, 200), 40 + 20 * i, 40));
        else
            made.textBox(isNumber ? "12.5" : isTitle ? "Two words" : "First\rSecond\rThird");
        // The lefts are 60, 290 and 520; with a width of 200 that leaves 30 between neighbours, so
        // no two shapes overlap at the start.
        made.at(60 + 230.f * i, 90, 200, 90);
        if (isTitle)
            made.tagged(TagKey::unitType, i == 1 ? "b" : "a");
    }
    return made;
}

DrawingShapes shapesOf(const Deck& deck)
{
    DrawingShapes shapes;
    for (Shape* shape : deck.on(1).shapes().range())
        shapes.push_back(&shape->drawing());
    return shapes;
}

int countEffects(const Deck& deck)
{
    // Adds up all sequences of the slide, so an effect counts wherever it was put.
    int count = 0;
    for (const AnimationSequence& sequence : allSequences(&deck.on(1)))
        count += sequence.count();
    return count;
}

// One paragraph's words, without blanks.
QString wordsOn(const Deck& deck)
{
    // Sorting makes the result independent of which shape holds a word, so a list that was spread
    // over cards still compares equal. Repeats are kept: three boxes with "Two words" give "Two
    // Two Two words words words", and a lost or doubled word shows. Decorations are left out, as
    // their text isn't the user's.
    QStringList words;
    for (Shape* shape : deck.on(1).shapes().range())
        if (!isDecorationShape(&shape->drawing()))
            words += shape->textFrame().textRange().text().split(QRegExp("\\s"), Qt::SkipEmptyParts);
    words.sort();
    return words.join(' ');
}

} // namespace

TEST(AnimationClasses, eachTemplateAnimatesAndGoesByOneUndo)
{
    const QVector<Template> all = templates();
    // Without this an unreadable catalogue would pass, since the loop below would have nothing to
    // run on.
    ASSERT_GT(all.size(), 25);
    for (const Template& one : all) {
        SCOPED_TRACE(one.file.toStdString());
        Deck user = deckFor(one.animationClass);
        // Both are taken before anything changes: the bytes are what undo must lead back to, the
        // words are what the animation must keep.
        const QByteArray before = user.saved();
        const QString words = wordsOn(user);
        Deck source = deckFrom(readFile(serviceData().filePath(one.file)));
        DrawingShapes shapes = shapesOf(user);
        // The class is read from the template's own slide, as opposed to the catalogue, and the
        // two must agree.
        const AnimationClass kind = animationClassOfStructureCode(slideAnimationType(&source.on(1)));
        ASSERT_EQ(kind, one.animationClass);

        // The whole animation stands in one step, which is why a single undo must be enough to
        // take it back.
        user.tool().begin();
        ASSERT_EQ(applyDiagramAnimationClass(&user.on(1), &source.on(1), kind, shapes), S_OK);
        user.tool().commit("animate");

        EXPECT_GT(countEffects(user), 0);
        EXPECT_EQ(wordsOn(user).toStdString(), words.toStdString());
        // Saving and reopening shows that the effects are written to the file. This has to come
        // before the undo, which takes them from the deck.
        const Deck again = user.reopened();
        EXPECT_EQ(countEffects(again), countEffects(user));
        EXPECT_EQ(user.tool().undo(), S_OK);
        EXPECT_TRUE(partsOf(user.saved()) == partsOf(before));
    }
}

TEST(AnimationClasses, picturesBeyondTheFramesJoinTheRound)
{
    Deck user = deckFor(20);
    // Three pictures from deckFor and two more make five.
    user.picture(plainImage(Qt::red)).picture(plainImage(Qt::blue));
    QVector<drawing::PictureAtomPtr> pictures;
    for (Shape* shape : user.on(1).shapes().range())
        pictures.append(shape->picture().atom());
    Deck source = templateOf(20);
    DrawingShapes shapes = shapesOf(user);

    ASSERT_EQ(applyDiagramAnimationClass(&user.on(1), &source.on(1), 20, shapes), S_OK);

    const ShapeRange frames = user.on(1).shapes().range();
    EXPECT_EQ(frames.count(), 5);
    // removeOne takes each picture out of the list once, so a second frame with the same picture
    // fails. With five frames for five pictures, none can be missing.
    for (const Shape* frame : frames)
        EXPECT_TRUE(pictures.removeOne(frame->picture().atom()));
    EXPECT_EQ(countEffects(user), 5 * 4); // all move with each click, until each has been everywhere
}

TEST(AnimationClasses, aTextWithoutRoomForItsCardsStaysAsItIs)
{
    // Twelve points in a box that starts at 400 are too many for the cards, which must be reported
    // by a code of its own and not by a general failure.
    Deck user = deck().slide().textBox(QString("One\r").repeated(12)).at(60, 400, 600, 100);
    Deck source = templateOf(18);
    DrawingShapes shapes = shapesOf(user);
    EXPECT_EQ(applyDiagramAnimationClass(&user.on(1), &source.on(1), 18, shapes), noRoomForAnimation);
}

TEST(AnimationClasses, cardsCanBeReadAndLeaveTheirNeighboursAlone)
{
    Deck user = deck().slide().shape().at(20, 20, 920, 500).fill(accent(1)); // the colour of the card's heading
    user.textBox("First point\rSecond point\rThird point\r\r\r\r").at(60, 100, 300, 90); // blank lines lie below
    // The list is noted before the neighbours are added, since lastShape would then be one of
    // them. Neither they nor the large shape behind are passed on to be animated.
    DrawingShapes list{&user.lastShape().drawing()};
    const QRectF below(60, 215, 300, 40);
    // It reaches into the list's frame, which spans 60 to 360 across, so the cards have to keep to
    // the left of 250 at this height.
    const QRectF beside(250, 90, 300, 100);
    for (const QRectF& place : {below, beside})
        user.shape().at(float(place.x()), float(place.y()), float(place.width()), float(place.height()));
    Deck source = templateOf(18);
    ASSERT_EQ(applyDiagramAnimationClass(&user.on(1), &source.on(1), 18, list), S_OK);

    const drawing::SchemeColorInterpreter& theme = user.on(1).themeAgent().interpreter();
    int cards = 0;
    for (Shape* shape : user.on(1).shapes().range()) {
        if (shape->textFrame().hasText() != TriTrue)
            continue;
        ++cards;
        const QRectF words = BEAUTIFYDOCUMENT::shapeTextBounds(shape);
        EXPECT_FALSE(words.intersects(below) || words.intersects(beside));
        // Theme colours say nothing about contrast by themselves, so both are first turned into
        // RGB with the slide's own theme.
        const drawing::Color ink = shape->drawing().textBody()->runProperties(0).fill().color();
        EXPECT_GT(drawing::contrast(ink.toRgb(theme), accent(1).toRgb(theme)), drawing::visibleContrast);
    }
    // Three points make three cards; the blank lines make none. The count also proves that the
    // checks in the loop ran.
    EXPECT_EQ(cards, 3);
}

TEST(AnimationClasses, pointsBelowOthersStayBelowThemOnACard)
{
    Deck user = deck().slide().textBox("Garden\rJobs\rDig\rSow\rTools").at(60, 60, 400, 150);
    const TextRange text = user.lastShape().textFrame().textRange();
    // Paragraphs count from 1 here: Garden stays at the top level, Jobs and Tools lie below it,
    // Dig and Sow below Jobs.
    for (const auto& [number, level] : {std::pair(2, 2), {3, 3}, {4, 3}, {5, 2}})
        text.paragraph(number).paragraphFormat().setLevel(level);
    Deck source = templateOf(18);
    DrawingShapes list = shapesOf(user);
    ASSERT_EQ(applyDiagramAnimationClass(&user.on(1), &source.on(1), 18, list), S_OK);

    QVector<bool> areIndented;
    for (Shape* shape : user.on(1).shapes().range())
        if (const text::TextBody* body = shape->drawing().textBody(); body && body->paragraphCount() == 4)
            for (int number = 0; number < 4; ++number)
                areIndented += body->layout().rectangle(body->paragraph(number).start, 1).left() >
                               body->layout().rectangle(0, 1).left();
    EXPECT_EQ(areIndented, QVector<bool>({false, true, true, false}));
}

TEST(LetterPieces, standOverTheTitlesLetters)
{
    const struct {
        QString text;
        QStringList letters;
    } cases[] = {{"A title", {"A", "t", "i", "t", "l", "e"}},
                 {QString::fromUtf8("你好，世界"), {QString::fromUtf8("你"), QString::fromUtf8("好"), QString::fromUtf8("，"),
                                                    QString::fromUtf8("世"), QString::fromUtf8("界")}},
                 {QString::fromUtf8("Go 🚀 é"), {"G", "o", QString::fromUtf8("🚀"), QString::fromUtf8("é")}},
                 {"", {}}};
    for (const auto& [text, letters] : cases) {
        SCOPED_TRACE(text.toStdString());
        Deck user = deck().slide().textBox(text).at(100, 100, 500, 80);
        Shape& title = user.lastShape();
        DrawingShapes pieces;
        // The function gives no effects, so only the making and placing of the pieces is tested.
        // An empty title must succeed too, with no pieces.
        ASSERT_EQ(createCharacterCopies(title.drawing(), [](auto&) { return S_OK; }, &pieces), S_OK);

        ASSERT_EQ(int(pieces.size()), letters.size());
        EXPECT_EQ(findDecorations(&user.on(1), &title.drawing()), pieces);
        EXPECT_EQ(title.zOrderPosition(), letters.size()); // in front of them all
        int at = 0;
        for (int i = 0; i < letters.size(); ++i) {
            const TextRange piece = pieces[size_t(i)]->api().textFrame().textRange();
            EXPECT_EQ(piece.text(), letters[i]);
            // The search goes on from the end of the last letter, so in "A title" the first "t" is
            // found at 2 and the second at 4.
            at = text.indexOf(letters[i], at);
            const TextRange there = title.textFrame().textRange().characters(at, letters[i].size());
            // Slightly more than the half point that placeOver lets pass without moving a piece.
            EXPECT_NEAR(piece.boundLeft(), there.boundLeft(), 0.6);
            EXPECT_NEAR(piece.boundTop(), there.boundTop(), 0.6);
            at += letters[i].size();
        }
    }
}
