// Colours a diagram's items, or its levels, in turn from a list of theme colours. What takes an item's colour, and in
// which tint, each shape has on record.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include <QStringList>
#include <QVector>

class QJsonObject;

struct DiagramColorConfig {
    enum Scheme : int { ThemeColors = 1, PlainColors = 2 };
    static constexpr int leaveUnchanged = 1; // as an entry of the list

    void setThemeColorIndexes(const QVector<int>& indexes);

    int colorScheme = ThemeColors;
    QVector<int> themeColorIndexes;
    QStringList rgbs; // are read, and not applied
    bool valid = false;
};

void readDiagramColorConfig(DiagramColorConfig& config, const QJsonObject& json);

// The shapes are those of one diagram; null is allowed among them. Stands in the caller's step.
void applyDiagramColorMatch(const DiagramColorConfig& config, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

bool hasColorMatchValue(Shape& shape);
