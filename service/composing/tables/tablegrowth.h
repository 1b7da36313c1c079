// A table in a larger room, in its own dress: its letters grow as far as no text needs more lines than it has, but for
// a few sentences, which may take one more for clearly larger ones. Words stand in the middle of the higher rows,
// unless they say much.
#pragma once

#include "service/matching/fitting/measure.h"
#include "service/reading/slidecontent.h"

#include <QMarginsF>

struct TableGrowth {
    double by = 1;    // letters, and the margins of cells
    double aside = 0; // the least of these at both sides, in points
    QVector<double> widths, heights;

    QSizeF size() const;
};

class GrowingTable
{
public:
    // `face`: the installed one that shows its letters, where cells tell none.
    GrowingTable(const SlideFile& file, const SlideShape& table, const QString& face);

    // Nothing where not even the letters that it has leave air in that room. `caution`: they are taken to be so much
    // larger.
    std::optional<TableGrowth> in(const QSizeF& room, double most, double caution) const;

private:
    struct Line {
        Measure::Text text;
        double size = 0, spacing = 1, indent = 0, below = 0;
    };
    struct Cell {
        int row = 0, column = 0, rows = 1, columns = 1;
        QMarginsF margins;
        QVector<Line> lines;
        int count = 0; // of lines, as they break now
    };

    static int rowsOf(const Cell& cell, const Line& line, double width, double by);
    static int linesOf(const Cell& cell, double width, double by);
    static bool isSentence(const Cell& cell);
    static bool leavesWordOver(const Cell& cell, double width, double by);
    static double leastWidthOf(const Cell& cell, double by, double widest, int lines);
    bool keepsMostRows(const QVector<double>& widths, double by) const;
    std::optional<TableGrowth> grownBy(double by, const QSizeF& room, double caution, bool breaksSentences) const;

    QVector<Cell> m_cells;
    QVector<double> m_widths, m_heights;
    double m_size; // of most letters
    double m_air;  // above and below the lines of most rows, in letters
};

void growTable(const SlideFile& file, const pugi::xml_node& shape, const QPointF& corner, const TableGrowth& growth);
