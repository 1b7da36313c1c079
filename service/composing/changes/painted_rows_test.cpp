/*
 * Builds three rows whose boxes leave their words the same air, then shortens the middle words and
 * checks that the same room is shared out anew.
 */
#include "service/composing/changes/painted_rows.h"

#include "service/painting/painters.h"

#include <gtest/gtest.h>

TEST(PaintedRows, aRowWhoseWordsTakeOneLineIsNoHigherThanOthers)
{
    constexpr double gap = 5, padding = 3, line = 26;
    Plan plan;
    PaintedSlide painted;
    Heights texts;
    double top = 100;
    // Less padding, the text boxes are 30, 56 and 82 high and the words 26, 52 and 78, so 4 is
    // left in each row.
    for (const double height : {36.0, 62.0, 88.0}) { // for one, two and three lines
        const QRectF row(40, top, 700, height);
        const int id = plan.rows.size() + 1;
        PlannedText text;
        text.place.item = id;
        text.place.box = row.adjusted(20, padding, -20, -padding);
        plan.rows += {QTransform(), row};
        plan.texts += text;
        texts.insert(id, text.place.box.height());
        painted.bounds.insert(id, QRectF(60, row.center().y() - id * line / 2, 600, id * line));
        top = row.bottom() + gap;
    }
    EXPECT_TRUE(unevenRows(plan.rows, painted, texts).isEmpty());
    painted.bounds[2].setHeight(2 * line - 8);
    EXPECT_FALSE(unevenRows(plan.rows, painted, texts).isEmpty());

    painted.bounds[2] = QRectF(60, plan.rows[1].box.center().y() - line / 2, 600, line);
    const double bottom = plan.rows.last().box.bottom();
    // The rows have 186 together and the words now take 26, 26 and 78. The other 56 are shared
    // equally, so heights of about 44.7, 44.7 and 96.7 still end at 296.
    fitRows(plan, unevenRows(plan.rows, painted, texts));
    EXPECT_NEAR(plan.rows[0].box.height(), plan.rows[1].box.height(), 0.1);
    EXPECT_NEAR(plan.rows[0].box.height() + 2 * line, plan.rows[2].box.height(), 0.1);
    EXPECT_NEAR(plan.rows.last().box.bottom(), bottom, 0.1);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(plan.texts[i].place.box, plan.rows[i].box.adjusted(20, padding, -20, -padding));
        EXPECT_TRUE(i == 0 || std::abs(plan.rows[i].box.top() - plan.rows[i - 1].box.bottom() - gap) < 0.1);
    }
}
