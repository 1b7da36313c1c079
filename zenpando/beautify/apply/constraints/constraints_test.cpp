/*
 * Builds small decks, fits them against constraint text put together from JSON pieces, and
 * compares the frames that result. The string helpers nest: between, at and relative write one
 * constraint, area and series gather them, and document wraps both lists. Fitting needs slide 1
 * and shapes with ids, which twoShapes supplies for many of the tests. Expected frames are in
 * points, whereas the constraint text holds twips.
 */
#include "zenpando/beautify/apply/constraints/kbeautifyconstraintfitter.h"

#include "zenpando/beautify/apply/constraints/constraint_tags.h"

#include "host/testing/deck.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QDir>
#include <QUrl>

namespace
{

// Constraints are written here in points.
QString between(const QString& key, double least, double most)
{
    // Twenty twips make a point, so 50 is written as 1000. The two values keep their order, which
    // lets a test pass a range that runs backwards.
    return QString(R"("constraint%1":{"minValue":%2,"maxValue":%3})").arg(key).arg(least * 20).arg(most * 20);
}

QString at(const QString& key, double value)
{
    return between(key, value, value);
}

QString relative(const QString& key, const QString& shapes, int measure, int kind, double value)
{
    // The value goes in as it stands, not times 20: an offset is given in twips and a ratio as a
    // share.
    return QString(R"("constraint%1":{"minValue":%2,"maxValue":%2,"shapes":[%3],"paramRelativePosType":%4,)"
                   R"("paramRelativeValueType":%5})")
        .arg(key, QString::number(value), shapes, QString::number(measure), QString::number(kind));
}

QString area(const QStringList& constraints, const QString& shapes = "1")
{
    return "{\"shapes\":[" + shapes + "]," + constraints.join(',') + '}';
}

QString series(int bits, int layoutType)
{
    return QString(
               R"({"areagroup":[{"shapes":[1]},{"shapes":[2]}],"paramRelativePosType":%1,"constraintLayoutType":%2})")
        .arg(bits)
        .arg(layoutType);
}

QString document(const QString& areas, const QString& series = {})
{
    return R"({"slideConstraint":{"singleAreas":[)" + areas + R"(],"seriesAreas":[)" + series + "]}}";
}

const QRectF first(100, 100, 150, 60), second(400, 300, 200, 100);

Deck twoShapes()
{
    Deck made = deck().slide();
    made.shape().at(100, 100, 150, 60).tagged(TagKey::adjustLayoutId, "1");
    made.shape().at(400, 300, 200, 100).tagged(TagKey::adjustLayoutId, "2");
    return made;
}

void fit(const Deck& deck, const QString& text, const std::optional<SlideScaleRecord>& scale = {})
{
    EXPECT_EQ(KBeautifyConstraintFitter(deck.on(1), text, scale).run(), S_OK);
}

QRect frameOf(const Deck& deck, int number)
{
    return deck.shape(1, number).frame().toRect();
}

float sizeOf(Shape& shape)
{
    return shape.textFrame().textRange().font().size();
}

} // namespace

// A null entry reads as an area without ids and is counted, while the string after it throws, so
// three areas stay and the series are not reached. The id 99999999999 doesn't fit an int and
// throws as well. Groups given as an object can't be indexed by number, so the first series alone
// is kept.
TEST(Constraints, areReadUpToTheFirstValueOfAWrongKind)
{
    const QString good = area({at("L", 5)});
    const struct {
        QString text;
        std::size_t areas, series;
    } cases[] = {
        {document(good, series(1, 0)), 1, 1},
        {QUrl::toPercentEncoding("/* by hand */" + document(good, series(1, 0))), 1, 1},
        {document(good + ",null," + good + ",\"text\"," + good, series(1, 0)), 3, 0},
        {document(good + ',' + area({at("L", 5)}, "99999999999")), 1, 0},
        {document(good, series(1, 0) + R"(,{"areagroup":{"a":1}})"), 1, 1},
        {"no JSON", 0, 0},
        {"[1]", 0, 0},
        {QString(5000, '['), 0, 0},
        {"", 0, 0},
    };
    for (const auto& one : cases) {
        const KBeautifyConstraint model(one.text);
        EXPECT_EQ(model.singleAreaCopies().size(), one.areas) << one.text.left(200).toStdString();
        EXPECT_EQ(model.seriesAreaCopies().size(), one.series) << one.text.left(200).toStdString();
    }
}

// Shape 1 starts at 100, 100 with 150 by 60. Two fixed values settle an axis: left 100 and centre
// 200 put the right edge at 300, hence a width of 200. A lone width of 50 is taken around the old
// centre, 175, so the left edge becomes 150.
TEST(Constraints, bringAnAreaIntoItsRanges)
{
    // Relative cases measure shape 2, at 400, 300 with 200 by 100. Its right edge of 600 plus 200
    // twips, or 10 points, gives 610; a ratio of -0.5 brings the top to 150, half of 300; 0.4 of
    // its height gives 40.
    const struct {
        QStringList constraints;
        QRect frame;
    } cases[] = {
        {{at("L", 50), at("R", 250), at("Y", 10)}, {50, 100, 200, 60}},
        {{between("L", 140, 120)}, {120, 100, 150, 60}},
        {{between("B", 50, 90)}, {100, 30, 150, 60}},
        {{at("W", 50)}, {150, 100, 50, 60}},
        {{at("X", 200)}, {100, 170, 150, 60}},
        {{at("L", 100), at("Y", 200)}, {100, 100, 200, 60}},
        {{at("R", 250), at("Y", 200)}, {150, 100, 100, 60}},
        {{at("L", 100.4)}, {100, 100, 150, 60}},
        {{between("W", 100, 300)}, {100, 100, 150, 60}},
        {{at("T", 100), between("H", 80, 90)}, {100, 100, 150, 70}}, // too low: it takes the room that is free
        {{relative("L", "2", 2, 0, 200)}, {610, 100, 150, 60}},
        {{relative("T", "2", 4, 1, -0.5)}, {100, 150, 150, 60}},
        {{relative("H", "2", 128, 1, 0.4)}, {100, 110, 150, 40}},
        {{relative("L", "2", 4, 0, 0)}, {100, 100, 150, 60}}, // a measure of the other axis
        {{relative("L", "7", 1, 0, 0)}, {100, 100, 150, 60}},
        {{at("L", 300), at("R", 200)}, {100, 100, 150, 60}},
        {{at("L", 1e60)}, {100, 100, 150, 60}},
    };
    for (const auto& one : cases) {
        const Deck made = twoShapes();
        fit(made, document(area(one.constraints)));
        EXPECT_EQ(frameOf(made, 1), one.frame) << one.constraints.join(',').toStdString();
    }
}

// Shape 1 has an id of its own and would move to 0, yet a doubled id elsewhere empties the
// fitter's map, and run returns before it touches the slide.
TEST(Constraints, changeNothingWhenAnIdStandsTwice)
{
    Deck made = twoShapes();
    made.shape().tagged(TagKey::adjustLayoutId, "2");
    const QByteArray before = made.saved();
    fit(made, document(area({at("L", 0)})));
    EXPECT_EQ(made.saved(), before);
}

// From 19200 by 10800 to 14400 by 10000 lengths shrink by 0.75: left 80 becomes 60. The height
// would need 8100, and half of the 1900 left over, 47.5 points, pushes the top to 48. The tagged
// minimum of 18 becomes 13.5, stored as 13.
TEST(Constraints, followTheTemplateToAnotherSizeAndRegion)
{
    const QString text = document(area({at("L", 80), at("T", 0), at("W", 240)}));
    const struct {
        SlideScaleRecord scale;
        QRect frame;
        QString smallest;
    } cases[] = {
        {{19200, 10800, 19200, 10800, false, {}, {}}, {80, 0, 240, 60}, "18"},
        {{19200, 10800, 14400, 10000, false, {}, {}}, {60, 48, 180, 60}, "13"},
        {{19200, 10800, 19200, 10800, true, {0, 0, 8000, 8000}, {2000, 2000, 4000, 4000}}, {140, 100, 240, 60}, "9"},
        {{19200, 10800, 0, 0, true, {0, 0, 8000, 8000}, {}}, {80, 0, 240, 60}, "18"},
    };
    for (const auto& one : cases) {
        const Deck made = twoShapes();
        made.shape(1, 1).tags().add(TagKey::unitMinimumFontSize, "18");
        fit(made, text, one.scale);
        EXPECT_EQ(frameOf(made, 1), one.frame);
        EXPECT_EQ(made.shape(1, 1).tags().value(TagKey::unitMinimumFontSize), one.smallest);
    }
}

// With left and right both set, left wins and shape 2 goes to 100. Right alone puts its right edge
// at 250, so it starts at 250 - 200 = 50. A shared centre at 130 gives a height of 100 a top of
// 80.
TEST(Constraints, makeASeriesAlike)
{
    const struct {
        int bits, layoutType;
        QRect one, other;
    } cases[] = {
        {1 | 2, 0, first.toRect(), {100, 300, 200, 100}},      {2, 0, first.toRect(), {50, 300, 200, 100}},
        {16, 1, first.toRect(), {400, 80, 200, 100}},          {1, 1, first.toRect(), second.toRect()},
        {64 | 128, -1, {100, 100, 200, 100}, second.toRect()},
    };
    for (const auto& one : cases) {
        const Deck made = twoShapes();
        fit(made, document({}, series(one.bits, one.layoutType)));
        EXPECT_EQ(frameOf(made, 1), one.one) << one.bits;
        EXPECT_EQ(frameOf(made, 2), one.other) << one.bits;
    }

    // A series that an area names is fitted before the next area.
    const Deck made = twoShapes();
    // The series runs while shape 1 stands at 10 and takes shape 2 there. It is then used up, so
    // shape 2 stays when the second area moves shape 1 to 70.
    fit(made, document(area({at("L", 10), R"("serialConstraintIndex":0)"}) + ',' + area({at("L", 70)}), series(1, 0)));
    EXPECT_EQ(frameOf(made, 1).left(), 70);
    EXPECT_EQ(frameOf(made, 2).left(), 10);
}

TEST(Constraints, placeAMarkedAreaByItsTextAndRaiseSmallLetters)
{
    Deck made = deck().slide().textBox("Words").at(100, 100, 300, 60).tagged(TagKey::adjustLayoutId, "1");
    made.tagged(TagKey::unitMinimumFontSize, "14");
    const TextRange text = made.lastShape().textFrame().textRange();
    made.lastShape().textFrame().setAutoSize(FitNone);
    made.lastShape().setHeight(60);
    text.font().setSize(10);

    fit(made, document(area({at("L", 200), R"("areatextmark":1)"})));

    EXPECT_NEAR(text.boundLeft(), 200, 0.1);
    EXPECT_LT(made.lastShape().left(), 199);
    EXPECT_EQ(sizeOf(made.lastShape()), 14);
    EXPECT_GT(made.lastShape().height(), 70);
}

// 212 and 529 hundredths of a centimetre are about 60 and 150 points, the size that the picture
// has, so it is left alone. Otherwise 150 by 60 is scaled into 250 by 120 and stops at 250 by 100,
// where the width is full.
TEST(Constraints, keepPicturesInProportion)
{
    const struct {
        QString sample;
        QRect frame;
    } cases[] = {
        {"212*529", {100, 100, 150, 60}}, // as large as the sample
        {"500*500", {100, 70, 250, 100}},
        {"500*0", {100, 100, 150, 60}},
    };
    for (const auto& one : cases) {
        const Deck made = twoShapes();
        made.shape(1, 1).tags().add(TagKey::unitType, "d");
        made.shape(1, 1).tags().add(TagKey::unitValue, one.sample);
        fit(made, document(area({at("L", 100), between("W", 10, 250), between("H", 10, 120)})));
        EXPECT_EQ(frameOf(made, 1), one.frame) << one.sample.toStdString();
    }
}

TEST(Constraints, ofTheServicesDesignsLetALongDetailGrowAndEvenTheLetters)
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/service-data");
    QFile file(folder.filePath(folder.entryList({"harbour-text3-columns-headed-16x9-*.pptx"}).value(0)));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const Deck design = deckFrom(file.readAll());
    std::vector<Shape*> details;
    for (int number = 1; number <= design.on(1).shapes().count(); ++number)
        if (design.shape(1, number).tags().value(TagKey::unitType) == "l_h_f")
            details.push_back(&design.shape(1, number));
    ASSERT_EQ(details.size(), 3);
    const QRectF before = details[0]->frame();
    const float sizeBefore = sizeOf(*details[1]);
    // The first text is made too long, the second stays as it came and the third gets a paragraph
    // at half size, so one fit shows growth, evened letters and kept proportions.
    details[0]->textFrame().textRange().setText(QString("Some more words to say. ").repeated(20));
    details[2]->textFrame().textRange().setText("Beans\rEarly ones");
    details[2]->textFrame().textRange().paragraph(2).font().setSize(sizeBefore / 2);

    fit(design, design.on(1).tags().value(TagKey::slideConstraint));

    EXPECT_EQ(details[0]->frame().topLeft(), before.topLeft());
    EXPECT_GT(details[0]->height(), before.height() + 10);
    EXPECT_LT(details[0]->frame().bottom(), 500);
    EXPECT_EQ(details[0]->textFrame().overflows(), TriFalse);
    EXPECT_NEAR(details[1]->height(), before.height(), 0.1);
    EXPECT_LT(sizeOf(*details[1]), sizeBefore);
    EXPECT_NEAR(sizeOf(*details[1]), sizeOf(*details[0]), 0.1);
    EXPECT_NEAR(details[2]->textFrame().textRange().paragraph(2).font().size(), sizeOf(*details[0]) / 2, 0.1);
}
