#include "zenpando/diagram/apply/aitexttosmartartdata.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/apply/user_content.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/transactiontool.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using ai_text_to_smartart::TransCountHelper;

TEST(DiagramWords, tellWhatATextWouldLose)
{
    using enum DiagramWords::Taken;
    const struct {
        const char* text;
        DiagramWords::Taken taken;
    } cases[] = {
        {"Dig the beds\rSow the peas", All},
        {"1. Dig the beds\r2) Sow the peas", All}, // the diagram counts by itself
        {"Dig the beds\rSow the peas twice", Some},
        {"Pick the beans", None},
        {"Dig the beds\rDig the beds", Some}, // it is there once
        {"整理土地", All},
        {"", All},
    };
    for (const auto& one : cases) {
        const Deck made = deck().slide().textBox("Sow the peas").textBox("Dig the beds").textBox("整理\r土地");
        Deck source = deck().slide().textBox(one.text);
        EXPECT_EQ(DiagramWords(made.on(1).shapes().range()).take(source.lastShape()), one.taken) << one.text;
    }
}

TEST(DiagramRoom, liesBelowTheTitleAndBesideWhatStays)
{
    Deck made = deck().slide().textBox("One\rTwo").at(60, 150, 400, 300);
    Shape& list = made.lastShape();
    const QSizeF page = made.on(1).size();
    const QRectF alone = diagramRoom(made.on(1), ShapeRange({&list}));
    EXPECT_GT(alone.width(), page.width() * 0.8);
    EXPECT_GE(alone.top(), 117);

    made.picture(plainImage(Qt::red)).at(float(page.width()) - 360, 140, 340, 340);
    const QRectF beside = diagramRoom(made.on(1), ShapeRange({&list}));
    EXPECT_FALSE(beside.intersects(made.lastShape().frame()));
    EXPECT_TRUE(beside.contains(QPointF(200, 200)));
}

TEST(TransCountHelper, takesBackItsOwnStepsOnly)
{
    Deck made = deck().slide().shape("Shape");
    TransactionTool& tool = made.tool();
    const auto step = [&](float left) {
        tool.begin();
        made.lastShape().setLeft(left);
        tool.commit("step");
    };
    TransCountHelper counter(made.presentation());
    step(10);
    step(20);
    counter.onTransactionCommit();
    counter.undoCounted();
    EXPECT_EQ(made.lastShape().left(), 10);

    step(20);
    counter.onTransactionCommit();
    step(30); // the user's
    counter.undoCounted();
    EXPECT_EQ(made.lastShape().left(), 30);
}
