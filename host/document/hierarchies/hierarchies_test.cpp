// Texts become hierarchies in all forms: nothing is lost, and boxes overlap only where one holds the other.
#include "host/document/hierarchies/texttosmartarthelper.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using texttosmartarthelper::textToSmartArtByShape;

namespace
{

Deck deckWithLevels(const std::vector<std::pair<int, const char*>>& lines)
{
    QStringList words;
    for (const auto& [level, line] : lines)
        words.append(line);
    Deck made = deck().slide().textBox(words.join('\r')).at(60, 120, 840, 380);
    const TextRange text = made.lastShape().textFrame().textRange();
    // Paragraphs count from 1 but the pairs from 0, hence i + 1.
    for (int i = 0; i < int(lines.size()); ++i)
        text.paragraph(i + 1).paragraphFormat().setLevel(lines[size_t(i)].first);
    // The frame is given again once autosize is off, so the tests can count on 840 by 380 points
    // whatever the text did to the box before.
    made.lastShape().textFrame().setAutoSize(FitNone);
    made.at(60, 120, 840, 380);
    return made;
}

// Ten different texts with one root, three entries below it and six leaves, shared out 2, 3 and 1.
// The uneven shares matter to the layout, and no text occurs twice, so each can be counted in the
// result.
const std::vector<std::pair<int, const char*>> club{
    {1, "Garden club"}, {2, "Beds"},    {3, "Digging"}, {3, "Sowing"}, {2, "Trees"},
    {3, "Cuts"},        {3, "Picking"}, {3, "Storing"}, {2, "Money"},  {3, "Yearly report"}};

} // namespace

TEST(Hierarchies, haveEightForms)
{
    for (const int key : {82, 49, 50, 61, 51, 52, 72, 80}) {
        SCOPED_TRACE(key);
        Deck made = deckWithLevels(club);
        const QByteArray before = made.saved();
        // The helper's own change() runs inside this transaction, and the single undo() below
        // takes back the whole.
        ASSERT_EQ(made.tool().begin(), S_OK);
        ASSERT_EQ(textToSmartArtByShape(made.shape(1, 1), key), S_OK);
        ASSERT_EQ(made.tool().commit("Hierarchy"), S_OK);

        // The source box is gone, and boxes and connectors count as one group.
        ASSERT_EQ(made.on(1).shapes().count(), 1);
        QStringList words;
        std::vector<Shape*> boxes;
        // Connectors are group items too, but have no text.
        for (Shape* shape : made.shape(1, 1).groupItems())
            if (shape->textFrame().hasText()) {
                words.append(shape->textFrame().textRange().text());
                boxes.push_back(shape);
                EXPECT_GE(shape->textFrame().textRange().font().size(), 10);
                EXPECT_FALSE(shape->textFrame().overflows()) << words.last().toStdString();
                // This is the frame of the text with one point to spare on each side, for
                // rounding.
                EXPECT_TRUE(QRectF(59, 119, 842, 382).contains(shape->frame()));
            }
        for (const auto& [level, line] : club)
            EXPECT_EQ(words.count(line), 1) << line;
        // A parent is added before what it holds, so the earlier box b may contain a, and the
        // other way round needs no check.
        for (size_t i = 0; i < boxes.size(); ++i)
            for (size_t j = 0; j < i; ++j) {
                const QRectF a = boxes[i]->frame();
                const QRectF b = boxes[j]->frame();
                EXPECT_TRUE(!a.intersects(b) || b.contains(a)) << words[int(i)].toStdString();
            }
        made.tool().undo();
        EXPECT_EQ(partsOf(made.saved()), partsOf(before));
    }
}

TEST(Hierarchies, knowBoldHeadingsInATextWithoutLevels)
{
    Deck made = deckWithLevels({{1, "Beds"}, {1, "Digging"}, {1, "Sowing"}, {1, "Trees"}, {1, "Cuts"}});
    // All five paragraphs share a level, so only the bold ones, 1 and 4, can become parents.
    for (const int heading : {1, 4})
        made.lastShape().textFrame().textRange().paragraph(heading).font().setBold(true);
    ASSERT_EQ(textToSmartArtByShape(made.shape(1, 1), 49), S_OK);
    QMap<QString, float> tops;
    for (const Shape* box : made.shape(1, 1).groupItems())
        tops[box->textFrame().textRange().text()] = box->top();
    // Both headings are roots at one height, and the first entry below each stands at one height
    // too.
    EXPECT_EQ(tops["Beds"], tops["Trees"]);
    EXPECT_GT(tops["Cuts"], tops["Trees"]);
    EXPECT_EQ(tops["Cuts"], tops["Digging"]);
}

TEST(Hierarchies, areRefusedWhereLettersWouldBeTooSmall)
{
    Deck made = deckWithLevels(club);
    made.at(60, 120, 120, 60);
    const QByteArray before = made.saved();
    EXPECT_EQ(textToSmartArtByShape(made.shape(1, 1), 82), E_FAIL);
    EXPECT_EQ(textToSmartArtByShape(made.shape(1, 1), 53), E_FAIL);
    // The letter size is tried only when the boxes already stand on the page, so equal parts show
    // that the failed change left nothing behind.
    EXPECT_EQ(partsOf(made.saved()), partsOf(before));
}
