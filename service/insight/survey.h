// Which of a table's cells are names, and which figures that belong together.
#pragma once

#include "service/insight/figures.h"

#include <QStringList>
#include <QVector>

#include <optional>

struct Series {
    QString name;
    QVector<std::optional<Figure>> figures; // by label
    QString unit;
    bool mayBeShares = false; // the page speaks of percentages, the figures don't
    bool endedInSum = false;  // which is left out

    int count() const
    {
        return int(std::count_if(figures.begin(), figures.end(), [](auto& one) { return !!one; }));
    }
    bool canBeAdded() const { return unit != QLatin1String("%") && !mayBeShares; }
};

struct Grid {
    QStringList labels;
    QVector<Series> series;
    bool areTimes = false;      // the labels, from the first to the last
    bool isTurned = false;      // what are series here were rows, of which some may be missing
    bool areOnOneScale = false; // a chart has put them beside each other
};

QVector<QStringList> turned(const QVector<QStringList>& rows);
// A title across the table stands in the first cell of its row.
void dropTitles(QVector<QStringList>& rows);

// Without series where nothing can be told. `title`: of the page, which may speak of percentages.
Grid surveyed(QVector<QStringList> rows, const QString& title, bool isChart);
