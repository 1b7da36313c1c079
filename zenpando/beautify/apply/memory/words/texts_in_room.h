// Texts that would shrink in another look, or press their lines together, although there is room around them.
#pragma once

#include "host/text/propertyset.h"

#include <QHash>
#include <QRectF>
#include <QString>

#include <vector>

namespace drawing
{
class AbstractShape;
}
class _Slide;

class TextsInRoom
{
public:
    explicit TextsInRoom(_Slide& slide); // as they are before the change

    // After it, inside the caller's step: their lines stand as close as they did, and their frames grow into the free
    // room.
    void keep(_Slide& slide) const;

private:
    struct Text {
        QString letters; // without empty lines around them, which a look may take away
        double size;     // of the first letter, as it is seen
        double lines;    // share of their distance that is left
        int lineCount;
        QRectF frame;                             // points
        QRectF place;                             // of the words with their margins, which may be more
        std::vector<text::PropertySet> distances; // of its paragraphs
        bool isAsLargeIn(const drawing::AbstractShape& leaf) const;
    };
    void keepLevel(_Slide& slide) const;
    static void keepOneLine(drawing::AbstractShape& leaf, const Text& former);

    QHash<int, Text> m_texts; // by the ids of their shapes
    std::vector<QRectF> m_linesOfPage;
};

// How much higher its frame must be for letters and lines in their full size.
double missingHeight(drawing::AbstractShape& leaf);
