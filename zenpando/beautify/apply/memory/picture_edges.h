// Light screenshots and the like whose edge was seen on their ground. On one in their own colour they get a thin line.
// Thick lines around pictures that would sink into it take the colour of texts.
#pragma once

#include <QHash>
#include <QSet>

#include <array>

class Shape;
class _Slide;

// A little apart from the page. The next change of the look takes it away again.
void giveThinEdge(Shape& shape, bool isOnDark);

class PictureEdges
{
public:
    explicit PictureEdges(_Slide& slide);
    void keep(_Slide& slide) const;

    // The lines that pictures and samples got in an earlier change, for a ground that is to go now.
    static void takeAway(_Slide& slide);

    struct SeenEdge { // shares
        double whole = 1;
        std::array<double, 4> sides{1, 1, 1, 1};
    };

private:
    QHash<int, SeenEdge> m_seen; // by the ids of the pictures
    QSet<int> m_framed;          // by a line that stood out
};
