// The boxes of a drawing that lines join, with all that belongs to them.
#pragma once

#include "service/composing/tidying/joints.h"

#include <QSet>

class Drawing;

struct JoinedParts {
    struct Box {
        int shape = 0;
        QRectF was;
        QString form;
        bool isLoose = false; // words without a panel
        bool isRound = false;
        bool isJoined = true;
        bool wasRound = false;
        int sign = -1; // a mark above its words
    };
    // What lies on a box, or beside a line.
    struct Mark {
        int shape = 0;
        int box = -1, joint = -1;
        QRectF now;
        bool isRule = false;                      // between the words in a box
        bool isNote = false;                      // below the drawing, nearest to that box
        bool isName = false;                      // right above or below that box
        double by = 1;                            // its letters
        static constexpr double mostRaised = 1.3; // of notes
    };
    struct Frame {
        int shape = 0;
        QRectF was, now;
        QVector<int> boxes;
    };
    // In points, on a slide of the usual size.
    static constexpr double padding = 8;      // in boxes
    static constexpr double aroundBoxes = 16; // in frames

    QVector<Box> boxes;
    QVector<Joint> joints;
    QVector<Mark> marks;
    QVector<Frame> frames;
    QSet<int> opened; // groups
    QRectF all;       // around them
    QRectF room;      // that they may take

    QVector<bool> areRound() const;
};

// Nothing where the drawing is of another kind, or more than boxes and lines.
std::optional<JoinedParts> findJoined(const Drawing& drawing);
// Words fill boxes better than circles. Two to four that hang on one stand in a row below it. False where there are
// other forms, or only few words.
bool squareUp(const Drawing& drawing, JoinedParts& parts);
