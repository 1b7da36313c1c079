// Rows and columns for the boxes of a drawing that lines join, with letters as large as the room allows.
#pragma once

#include "service/composing/rearranging/joined/joined_parts.h"
#include "service/matching/fitting/measure.h"

class JoinedPlaces
{
public:
    JoinedPlaces(const Drawing& drawing, const JoinedParts& parts);

    struct Sizes {
        double wider = 1, raised = 1, gaps = 1;
        QVector<QSizeF> boxes;
        QVector<double> lefts, tops; // middles
    };
    // Letters become at most so much larger. Nothing where some words have no room.
    std::optional<Sizes> sizes(double mostRaised);
    QVector<QRectF> boxesAt(const Sizes& sizes) const;
    double raisedIn(int box, double by) const; // large letters already are
    double heightOfSign(int box) const;

private:
    void makeAlike(double alike);
    bool areJoined(int one, int other) const;
    bool hangsOn(int upper, int lower) const;
    void findBranches();
    double roomForMarks(int one, int other, double by) const;
    double heightOfMarks(int one, int other) const;
    double heightOfNames(int upper, int lower) const;
    std::optional<Sizes> bestSizes();
    double widthIn(int box, double wider) const;
    bool setColumns(Sizes& sizes) const;
    bool needsLength(int joint) const;
    bool areBeside(const QRectF& one, const QRectF& other) const;
    bool setRows(Sizes& sizes);
    void centreBranches(QVector<QRectF>& boxes) const;
    void spanAgain(QVector<QRectF>& boxes) const;
    bool isFramedApart(int one, int other) const;
    const Measure::Text& measured(const SlideLine& line) const;
    double widestLineOf(int box) const;
    std::optional<double> heightOf(int box, double width, double by);

    const Drawing& m_drawing;
    const JoinedParts& m_parts;
    const double m_scale;
    mutable Measure m_measure;
    struct Branches {
        int upper = 0, lower = 0, box = 0;
    };
    QVector<Branches> m_branches;
    QVector<int> m_kinds; // the first box of those that are alike
    QHash<int, QSizeF> m_sizes;
    double m_mostRaised = 1;
    double m_leastBeside = 0.1; // share of the lower one's height by which boxes are in one row
};
