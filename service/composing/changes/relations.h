// What the shapes of a slide are to each other, as anybody sees it: alike, in a row, beside or within one another,
// joined by lines. Remembered before an arrangement, they tell what that has torn apart.
#pragma once

#include "service/composing/changes/harm.h"
#include "service/package/theme.h"
#include "service/reading/slidecontent.h"

#include <QSet>

class Relations
{
public:
    Relations() = default;
    // `headline`: the id of the shape, which needn't be a placeholder.
    Relations(const LaidOutSlide& slide, const Theme& theme, int headline = -1);
    bool isEmpty() const { return m_things.isEmpty(); }

    struct Torn {
        QSet<int> apart;   // ids of what has left its row, its line or its like
        QSet<int> smaller; // letters or pictures
        QSet<int> moved; // of labels that stand at another side of what they name, and of that; of boxes that have come
                         // close together, and the arrow between them
        QSet<int> unlike;             // of texts that became larger or coloured beside others of their kind
        bool hasSpoiltGround = false; // a new panel cuts through something, or words on it are hard to read
    };
    Torn tornIn(const Relations& now) const;

    struct Thing {
        int id = 0;
        SlideShape::Kind kind = SlideShape::Kind::Text;
        QString form;
        QRectF box; // of what can be seen
        QRectF frame;
        QColor fill;
        bool isPainted = false;
        bool isTitle = false;    // by its placeholder
        bool isHeadline = false; // by what it says
        bool hasPlaces = false;  // for what lies on it, as a map has
        QVector<QPointF> ends;   // of a line

        QVector<QRectF> lines; // of its words
        double height = 0;     // of the lowest: blank ends may be higher
        double advance = 0;    // of a letter in the first
        double contrast = 0;   // of the one that is the hardest to read
        int length = 0;        // in Latin letters
        bool isMarked = false;
        bool isBold = false;
        QColor ink;

        bool hasForm() const { return isPainted || kind != SlideShape::Kind::Text; }
        bool isStraight() const { return ends.size() == 2 && (form == "line" || form == "straightConnector1"); }
        QLineF way() const { return {ends[0], ends[1]}; } // of one that is straight
    };
    struct Pair {
        const Thing *was, *now;
    };

private:
    QVector<Thing> m_things;
    QSizeF m_page;
    double m_unit = 1; // a point, on a slide of the usual size
};
