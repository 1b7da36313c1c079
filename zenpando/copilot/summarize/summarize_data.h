// The table or chart that is selected, as rows of texts. Empty when there is nothing to say about it.
#pragma once

#include <QList>
#include <QStringList>

class Shape;

bool hasTextInTable(const Shape* shape); // cheap: it looks no further than the first text
QList<QStringList> tableRows(const Shape* shape);
// The first row names the series, the first column the categories as the chart writes them.
QList<QStringList> chartRows(const Shape* shape);
