// Where a page is calm.
#pragma once

#include <QImage>
#include <QRectF>
#include <QTransform>

#include <vector>

// Of one colour, which a share of its pixels may leave by more than a contrast: soft shades and faint patterns.
bool isCalm(const QImage& ground, const QRect& pixels, const QColor& colour, double alike, double most);

class CalmGround
{
public:
    // `edge`: the contrast from which neighbours are one.
    CalmGround(const QImage& bare, const QRectF& page, double edge = 1.3);

    // As wide as the ground is calm between two heights, around a point, but for some room beside art that has no
    // straight edge. Null when it is nowhere.
    QRectF strip(double top, double bottom, double around, double besideArt) const;
    bool hasNoEdgeIn(const QRectF& area) const;
    bool hasPanelsEdgeIn(const QRectF& area) const; // upright from top to bottom, however faint
    bool hasSignIn(const QRectF& area) const;       // art of its own, rather than the edge of a panel
    double heightAround(const QRectF& place) const; // how far it is calm above and below

private:
    int edgesIn(const QRect& area) const;
    bool isCalm(int column, const QRect& rows) const;
    bool isEdgeOfPanel(int column, const QRect& rows) const; // however faint: an upright edge all along

    QSize m_size;
    QTransform m_toPixels;
    std::vector<int> m_edges; // above and left of each pixel
    std::vector<bool> m_fineEdges;
};

// The straight edges of what lies below some words, such as a panel's, however faint. Each is looked for once, as many
// places may be tried for the words.
class EdgesBelow
{
public:
    EdgesBelow(const QImage& ground, const QRectF& page, const QRectF& words);

    bool areCrossedBy(const QRectF& now);             // the words, which have grown
    bool areBelow();                                  // some
    bool areAboveAndBelow(double top, double bottom); // on paper, between these heights and the words

private:
    enum Found : char { Unknown, None, Edge };
    bool isEdge(const QPoint& from, const QPoint& along, int count, const QPoint& across) const;
    bool isSharp(QPoint at, const QPoint& along, int count, const QPoint& across) const;
    bool isSoft(const QPoint& middle, const QPoint& along, int count, const QPoint& across) const;
    bool isColumn(int x);
    bool isRow(int y);

    QImage m_ground;
    QRectF m_page, m_words;
    QRect m_inner;        // pixels below the words
    double m_visible = 1; // contrast of a sharp edge; among the grain of paper nobody sees faint ones
    std::vector<Found> m_columns, m_rows;
};

bool crossesEdge(const QImage& ground, const QRectF& page, const QRectF& former, const QRectF& now);
// Words that have stood on a band of ornaments from top to bottom stand over its edge, whatever form that has.
bool straddlesArt(const QImage& ground, const QRectF& page, const QRectF& former, const QRectF& now);
bool liesOnEdge(const QImage& ground, const QRectF& page, const QRectF& box);
