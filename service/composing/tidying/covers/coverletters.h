// One bold step in size for the words of a cover: its title becomes as large as what it stands on allows, the lines
// around it grow with it, and all have one edge. The art stays as it is.
#pragma once

#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"

class CoverLetters
{
public:
    CoverLetters(Drawing& drawing, Heights& heights);

    // False, and nothing changed, where the title would grow by less than `least`, or timidly.
    bool run(double least, bool onlyOnArt);

private:
    static constexpr double boldestOfSmall = 2.4;
    static constexpr double nearMiddle = 0.02, farOff = 0.04; // of the page's width
    static constexpr int art = 24;                            // of 255, between neighbours

    enum class Kind { Text, Rule, Beside, Behind }; // the last ones go with the title: its number, a stroke below it

    struct Part {
        int shape = 0;
        Kind kind = Kind::Text;
        QRectF former;   // its letters, or what is seen of it
        double size = 0; // of its letters
        double by = 1;
        double loose = 0; // of its height: space between its paragraphs that larger letters don't need
        QRectF place;
        QSizeF broken; // its letters in two lines, as large as before; empty where they stay in theirs
    };

    // What a text stands on.
    struct Ground {
        int least[3] = {255, 255, 255}, most[3] = {0, 0, 0}; // of red, green and blue
        int edge = 0;                                        // between neighbours
        double unread = 0;                                   // the share that is too close to the ink
        double above = 0, below = 0;                         // the air up to what else is there
    };

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    bool enlarge(double least, bool onlyOnArt, double farthest);
    bool isOfTitle(const Part& part) const;
    bool standsAside(const Part& part) const;
    double mostFor(double size) const; // of the small lines in it, so that the widest ends at the margin
    void lay(double title, double others, const QPointF& move);
    bool isInRow() const;
    bool beginsAsAnother() const;
    bool letsLinesFall(const QPointF& move) const;
    bool search(double least);
    std::pair<double, QVector<Part>> largest(double least, double most, const QVector<QPointF>& moves);
    QSizeF inTwoLines() const;
    int rowsOfTitle() const;
    double growthOfLines() const;
    bool enlargeLines(double least);
    bool gainMoreByThemselves() const;
    bool tightenLines();
    double looseIn(int text) const;
    void write(const Part& part);

    // -- what belongs together
    bool isLabel(int shape) const;
    bool findTitle();
    void findCompanions();
    void addLines(bool below, double farthest); // that belong to the title; in sizes of its letters
    bool hasNeighbour(int shape) const;
    bool isFreeRule(int shape) const;
    void findEdge();

    // -- what it stands on
    QImage withoutParts() const;
    void findAir(const Part& part, Ground& ground) const;
    Ground groundIn(const QRectF& area, const QColor& ink) const;
    bool standsInBand() const;
    double artBelowLines(const Part& part, const QRectF& place) const;
    bool outgrowsPicture(const Part& part) const;
    bool isFree(const Part& part) const;

    Part& title() { return m_parts[m_title]; }
    const Part& title() const { return m_parts[m_title]; }

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_scale;
    const QRectF m_page;
    QVector<Part> m_parts; // from the top down; then what goes with the title
    int m_title = 0;
    bool m_isBelowLabel = false;
    bool m_isInBand = false;
    QVector<Ground> m_grounds;               // of the parts
    mutable std::vector<EdgesBelow> m_edges; // too
    QImage m_art;                            // the slide without them
    double m_grain = 0;                      // of the page
    // By inks: whether they can be read on a pixel of it.
    enum Legibility : char { Unknown, Readable, Unreadable };
    mutable QHash<QRgb, QByteArray> m_legible;
    enum class Edge { Left, Middle, Right } m_edge = Edge::Middle;
};
