// Numbers as people write them in tables: with separators, signs, currencies and units.
#pragma once

#include <QString>
#include <QStringList>

#include <optional>

struct Figure {
    double value = 0;
    QString unit;    // what stands around the number; "%" for percentages
    QString written; // as it stands in the cell

    bool isPercent() const { return unit == QLatin1String("%"); }
};

// A comma can part thousands or decimals; all texts of a table together tell which.
bool hasDecimalCommas(const QStringList& texts);
std::optional<Figure> readFigure(const QString& text, bool decimalComma);
