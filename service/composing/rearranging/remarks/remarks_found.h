// A figure with remarks around it, some of which lines tie to a spot on it.
#pragma once

#include "service/composing/tidying/drawing.h"

struct Remarks {
    enum Side { Left, Right, Above, Below };
    struct Remark {
        int shape = 0;
        Side side = Left;
        QRectF was;
        bool isBoxed = false; // in a fill or outline of its own

        bool isAside() const { return side == Left || side == Right; }
    };
    struct Leader {
        int line = -1; // none where the remark is a bubble that points there
        int remark = 0;
        bool leavesRemark = false; // else it arrives there
        QPointF spot;              // its other end
    };

    QVector<int> figure;    // with all that lies on it
    QRectF shown;           // of it
    QVector<QRectF> labels; // words on it
    QVector<Remark> all;    // from the top
    QVector<Leader> leaders;
    QRectF headline; // null where it is marked as one

    QVector<int> at(Side side) const;
    const Leader* leaderOf(int remark) const;
};

// Nothing where there is anything else.
std::optional<Remarks> findRemarks(const Drawing& drawing);
