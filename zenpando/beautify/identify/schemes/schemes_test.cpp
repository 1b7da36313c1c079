// Arrangements and the room for them, worked out from plain rectangles and pictures.
#include "zenpando/beautify/identify/schemes/freeareascanner.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/beautify/identify/schemes/layout_region.h"
#include "zenpando/beautify/identify/schemes/trend.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace identify::diagram;
using namespace identify::layout;

namespace
{

Diagram diagramOf(const Points& corners, const QSizeF& item, float fontSize = 24)
{
    OriginalShapes records;
    Diagram diagram;
    for (const QPointF& corner : corners)
        diagram.sections.push_back(
            Section::of(records.append({.text = "Item", .rect = {corner, item}, .fontSize = fontSize})));
    // The sections point to records that end with this function, so the diagram must be detached
    // from them before it is returned.
    return diagram.detached();
}

std::string namesOf(const Diagram& diagram, size_t count, const QRectF& region)
{
    Schemes schemes;
    generate(diagram, count, region, schemes);
    QStringList names;
    for (const Scheme& scheme : schemes)
        names << scheme.name;
    return names.join(' ').toStdString();
}

// The row of three items, each 200 by 120, spans 140 to 820 and 250 to 370. Its centre, (480,
// 310), is also that of this region, and its gaps are 40.
const QRectF body(40, 110, 880, 400);
const Points row{{140, 250}, {380, 250}, {620, 250}};

} // namespace

TEST(Schemes, areNamedByTheirFormAndComeLargestFirst)
{
    const Diagram cards = diagramOf(row, {200, 120});
    EXPECT_EQ(namesOf(cards, 3, body), "3-1 3-13 3-23");
    EXPECT_EQ(namesOf(cards, 4, body), "4-13 4-11");
    EXPECT_EQ(namesOf(diagramOf(row, {200, 120}, 9.5), 4, body), "4-13"); // in one row it couldn't be read

    Diagram decorated = cards;
    // A shape of the diagram outside its sections is enough to rule out new arrangements: one
    // scheme is left for fewer items, and none for more.
    decorated.shapes.push_back(decorated.sections[0].shapes[0]);
    EXPECT_EQ(namesOf(decorated, 2, body), "2-31");
    EXPECT_EQ(namesOf(decorated, 4, body), "");
}

TEST(Schemes, stayInTheirRegionAndKeepItemsApart)
{
    const QSizeF item(200, 100);
    // A row, a single item, a column, a square of four, a staircase and a triangle, so that
    // different forms meet every count from 1 to 6.
    const Points layouts[] = {row,
                              {{380, 260}},
                              {{380, 140}, {380, 260}, {380, 380}},
                              {{260, 190}, {500, 190}, {260, 330}, {500, 330}},
                              {{100, 380}, {310, 300}, {520, 220}, {730, 140}},
                              {{260, 190}, {500, 190}, {380, 330}}};
    for (const Points& corners : layouts) {
        for (size_t count = 1; count <= 6; ++count) {
            Schemes schemes;
            EXPECT_TRUE(generate(diagramOf(corners, item), count, body, schemes));
            for (const Scheme& scheme : schemes) {
                SCOPED_TRACE(scheme.name.toStdString());
                // Must stop the test on failure, as the points are read by index below.
                ASSERT_EQ(scheme.points.size(), count);
                // From three items to five, for instance, duplicates less removals must come to 2.
                EXPECT_EQ(corners.size() + scheme.duplicateIndexes.size() - scheme.removeIndexes.size(), count);
                for (size_t i = 0; i < count; ++i) {
                    const QRectF placed(scheme.points[i], item * scheme.scale);
                    EXPECT_TRUE(liesWithin(placed, body));
                    for (size_t j = 0; j < i; ++j)
                        EXPECT_FALSE(placed.intersects({scheme.points[j], placed.size()}));
                }
            }
        }
    }
}

TEST(FreeArea, endsAtWhatLooksLikeTheDiagramsText)
{
    QImage picture(400, 300, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    // Black, the colour given for the text, bars the way at the top and on the right. The pale
    // strip at the bottom has another colour and must not stop the scan.
    painter.fillRect(0, 0, 400, 50, Qt::black);
    painter.fillRect(350, 0, 50, 300, Qt::black);
    painter.fillRect(0, 250, 350, 50, QColor(235, 235, 250));
    painter.end();
    const auto scan = [&](const QRect& start) {
        return FreeAreaScanner(picture, start, {Qt::black}).scan().boundingRect();
    };

    // QRect made of two points includes both, so this is 350 wide and 250 high: all but the black.
    EXPECT_EQ(scan({150, 120, 100, 60}), QRect(QPoint(0, 50), QPoint(349, 299)));
    // A start that reaches over the edges of the picture finds the same area.
    EXPECT_EQ(scan({-150, 200, 300, 600}), QRect(QPoint(0, 50), QPoint(349, 299)));
    // A start this small comes back as it was given.
    EXPECT_EQ(scan({150, 120, 30, 30}), QRect(150, 120, 30, 30));
    // The picture ends at 400, so this start lies wholly outside.
    EXPECT_TRUE(scan({500, 120, 100, 60}).isEmpty());
}

TEST(Region, liesAroundTheDiagramAndClearOfOtherThings)
{
    const QRectF slide(0, 0, 960, 540);
    const Diagram diagram = diagramOf({{300, 250}, {500, 250}}, {160, 100});
    const QRectF title(50, 30, 300, 70);
    // The diagram's centre is (480, 300). Without obstacles, 300 above and 240 below become 288
    // and 240, and the margin of 10 makes 12 to 540 into 22 to 530. Under the title, 200 and 240
    // become 200 each. The obstacle on the right leaves 300 there, so the left gets 360 and the
    // region begins at 120. The last obstacle covers the centre, and nothing is left.
    const struct {
        Surroundings around;
        QRectF region;
    } cases[] = {
        {{}, {10, 22, 940, 508}},
        {{{title}, title}, {10, 100, 940, 400}},
        {{{title, {780, 200, 150, 200}}, title}, {120, 100, 660, 400}},
        {{{{400, 280, 200, 40}}}, {}},
    };
    for (const auto& one : cases) {
        const QRectF region = chooseRegion(slide, slide, diagram, one.around);
        EXPECT_EQ(region.toRect(), one.region.toRect());
    }
}

TEST(Renumbering, changesOneNumeral)
{
    // A leading zero stays, only the last numeral changes, and a Chinese numeral remains one. No
    // result comes for a letter beside other text, for a target of 10, for a number other than the
    // one sought, or for -1, which unlike 0 doesn't stand for any.
    const struct {
        const char* text;
        int from;
        int to;
        const char* result;
    } cases[] = {{"03", 0, 4, "04"},   {"3 of 3", 3, 4, "3 of 4"}, {"第三步", 3, 4, "第四步"}, {"C", 0, 2, "B"},
                 {"Plan C", 3, 4, ""}, {"09", 0, 10, ""},          {"Step 2", 3, 4, ""},       {"Top 3", -1, 4, ""}};
    // An empty string in the table stands for no result.
    for (const auto& one : cases)
        EXPECT_EQ(identify::exten::renumberText(one.text, one.from, one.to).value_or("").toStdString(), one.result);
}
