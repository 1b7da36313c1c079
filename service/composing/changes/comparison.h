// The things of a slide before and after an arrangement, one with another: what that has torn apart.
#pragma once

#include "service/composing/changes/relations.h"

// Judges an arrangement by pairs: a Pair gives the same thing as it was and as it is now. The
// compare methods look for a relation that held before and, where it is gone, put the ids of those
// concerned into one of the sets of m_torn.
class Comparison
{
public:
    // Keeps a reference to the things, not a copy, so the vector passed in must outlive this
    // object. A temporary would leave it dangling.
    Comparison(const QVector<Relations::Pair>& things, const QSizeF& page, double unit)
        : m_things(things)
        , m_page({}, page)
        , m_unit(unit)
        , m_inLine(2 * unit)
        , m_outOfLine(5 * unit)
    {
    }

    Relations::Torn run();
    bool isHardToReadOn(const Relations::Thing& panel) const;
    bool isCutBy(const Relations::Thing& panel) const;

private:
    using Thing = Relations::Thing;
    using Pair = Relations::Pair;
    // Where the first box lies as seen from the second. On means that they overlap too deeply for
    // any side to be named.
    enum Side { Above, Below, Left, Right, On };
    static constexpr double otherLetters = 0.08;

    static bool isLabel(const Thing& thing);
    static Side sideOf(const QRectF& label, const QRectF& thing);
    static void add(QSet<int>& torn, const Pair& one, const Pair& other);
    bool wasCramped(const Thing& thing) const;
    double leastOfPictures() const;
    bool isSmaller(const Pair& one) const;
    bool areInLine(const Thing& one, const Thing& other, double by) const;
    bool moveAsOne(const Pair& one, const Pair& other) const;
    void compareLikes(const Pair& one, const Pair& other);
    void compareAir(const Pair& one, const Pair& other);
    bool haveEdgeBetween(const Pair& one, const Pair& other) const;
    void compareWithPage(const Pair& one);
    bool wereLevel(const Thing& one, const Thing& other) const;
    void compareLevels(const Pair& one, const Pair& other);
    void compareWithHeadline(const Pair& one);
    void compareWithRow(const Pair& label, const Pair& form);
    void compareWithGround(const Pair& one, const Pair& ground);
    bool leavesMiddle(const Pair& one, const Pair& ground) const;
    bool leavesSpot(const Pair& mark, const Pair& ground) const;
    static bool isCaptionOf(const QRectF& words, const Thing& picture);
    void compareWithNamed(const Pair& label);
    void compareWithPictures(const Pair& words);
    bool leavesPlaceAt(const Pair& label, const Pair& picture, Side side) const;
    void compareWithLine(const Pair& label);
    void compareEnds(const Pair& line);
    void compareLength(const Pair& line);
    void compareLevelLines(const Pair& one, const Pair& other);
    bool leaves(const Pair& thing, const QPointF& was, const QPointF& now) const;
    bool endsAtForm(const Pair& line, int end) const;
    void compareAim(const Pair& line, int end, const Pair& words);

    const QVector<Pair>& m_things;
    const QRectF m_page;
    // Two limits with room between them, so that small shifts count for nothing. With a unit of 1,
    // things within 2 were in line, and only those more than 5 off have left it; 3 or 4 is
    // neither.
    const double m_unit, m_inLine, m_outOfLine;
    // Only ever added to by the tests in comparison_named.cpp, none of which reads it.
    Relations::Torn m_torn;
};
