// Columns that follow their content, rows as high as their texts, and the largest letters that leave the table in its
// room. Lengths are points.
#pragma once

#include "service/matching/fitting/measure.h"
#include "service/reading/slidecontent.h"

struct TableFit {
    double size = 0; // of most letters
    QSizeF padding;  // at each side of a cell
    QVector<double> widths;
    QVector<double> heights;
    int broken = 0; // so many more lines than its texts have

    QSizeF total() const;
};

constexpr double lowestTable = 0.885; // of the page's height: there is air above its foot

struct TableWish {
    QSizeF room;
    Face face;
    double scale = 1;        // of letters
    double caution = 1;      // texts are taken to be so much larger
    bool keepsFaces = false; // of the cells, where they are told
    bool keepsWidth = false; // also where it has little to say
};
// Nothing when the letters would be smaller than tables can bear, and smaller than the user's.
std::optional<TableFit> fitTable(const SlideShape& table, const TableWish& wish, Measure& measure);
