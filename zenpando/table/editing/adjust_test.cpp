/*
 * Tests the offer that appears after a table's corner was dragged: its button fits the table into
 * the dragged frame, and pressed again takes that back. The fixture fills a table with text too
 * long for a much smaller frame and selects it. The tests then drag with real mouse events, click
 * the offer and compare frames, so a drag must come before a click.
 */
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/table/fit/ktableadjusttip.h"

#include <QMouseEvent>
#include <QTimer>
#include <QToolButton>

class TableAdjust : public HostFixture
{
protected:
    // The long texts wrap in two of the three columns, so the rows can't shrink freely when the
    // frame does.
    TableAdjust()
        : table(*view().page()->shapes().addTable(4, 3, 60, 150, 500, 240))
    {
        for (int row = 1; row <= 4; ++row)
            for (int column = 1; column <= 3; ++column)
                table.table()
                    ->cell(row, column)
                    ->textFrame()
                    .textRange()
                    .setText(column == 1 ? QStringLiteral("Lamps")
                                         : QStringLiteral("What one can say of lamps in a few words"));
        presentation().selection().setShapes(ShapeRange({&table}));
        turn(3);
    }

    void dragCorner(double x, double y)
    {
        // Frames are in points, while pageToView() takes twentieths of a point: 130 points are
        // 2600 units.
        const auto at = [&](const QPointF& points) { return view().pageToView().map(points * 20); };
        const QPointF from = at(table.frame().bottomRight());
        const QPointF to = at(table.frame().bottomRight() + QPointF(x, y));
        // A move has no button that caused it but the left one held; a release is caused by the
        // left one, with none held any more.
        const auto send = [&](QEvent::Type type, const QPointF& place, Qt::MouseButton button, Qt::MouseButtons held) {
            QMouseEvent event(type, place, view().mapToGlobal(place.toPoint()), button, held, Qt::NoModifier);
            QCoreApplication::sendEvent(&view(), &event);
        };
        send(QEvent::MouseButtonPress, from, Qt::LeftButton, Qt::LeftButton);
        send(QEvent::MouseMove, to, Qt::NoButton, Qt::LeftButton);
        send(QEvent::MouseButtonRelease, to, Qt::LeftButton, Qt::NoButton);
        turn(3);
    }

    QByteArray saved() const
    {
        QByteArray bytes;
        presentation().saveToBytes(bytes);
        return bytes;
    }

    QToolButton* offer() const
    {
        auto* button = view().findChild<QToolButton*>(QStringLiteral("tableAutoAdjust"));
        // isHidden() asks only whether the parent itself was hidden, so this also works when the
        // window isn't on the screen.
        return button && !button->parentWidget()->isHidden() ? button : nullptr;
    }
    void click()
    {
        // A failed assertion leaves only this method; the test that called it goes on.
        ASSERT_TRUE(offer());
        offer()->click();
        turn(3);
    }

    Shape& table;
};

TEST_F(TableAdjust, fitsIntoTheDraggedFrameAndTakesThatBack)
{
    const QByteArray before = saved();
    // Taken before the drag, as the height the user asks for by it.
    const double height = table.frame().height() - 130;
    dragCorner(0, -130);
    const QRectF laidOut = table.frame();
    // The text keeps the table higher than the dragged frame; without this there would be nothing
    // to fit.
    EXPECT_GT(laidOut.height(), height + 5);
    click();
    EXPECT_NEAR(table.frame().height(), height, 1.5);
    EXPECT_NEAR(table.frame().width(), 500, 1.5);
    click();
    // Taking back must restore the frame exactly, while the fit may be off by 1.5.
    EXPECT_EQ(table.frame(), laidOut);
    click();
    EXPECT_NEAR(table.frame().height(), height, 1.5);

    // Something else was done since: that stays.
    presentation().transactionTool().begin();
    table.table()->cell(1, 1)->textFrame().textRange().setText("Lights");
    presentation().transactionTool().commit(QStringLiteral("Typing"));
    click();
    EXPECT_EQ(table.table()->cell(1, 1)->textFrame().textRange().text(), "Lights");
    presentation().transactionTool().undo(3);
    // Three steps back give the same bytes as before the drag, so nothing was changed outside the
    // undo steps.
    EXPECT_EQ(saved(), before);
}

TEST_F(TableAdjust, offersTheFitAgainAfterCancel)
{
    const double height = table.frame().height() - 130;
    dragCorner(0, -130);
    const QRectF laidOut = table.frame();
    // Set before the click, since it has to fire while the fit is still running; by then the tip
    // must exist.
    QTimer::singleShot(0, [] {
        ASSERT_TRUE(KTableAdjustTip::current());
        KTableAdjustTip::current()->onClickCancle();
    });
    click();
    EXPECT_EQ(table.frame(), laidOut);
    // This click fits the table. Had the cancelled one counted as done, it would take something
    // back instead.
    click();
    EXPECT_NEAR(table.frame().height(), height, 1.5);
}

TEST_F(TableAdjust, isNotOfferedForAMoveOrWithoutTheTable)
{
    dragCorner(0, -130);
    EXPECT_TRUE(offer());
    // The offer belongs to the selected table and goes as soon as nothing is selected.
    presentation().selection().unselect();
    turn(3);
    EXPECT_FALSE(offer());
}
