// Tables that came with a design and now hold the user's words: they are fitted into the design's place and take one of
// its skins. Stands inside the caller's step.
#pragma once

#include "zenpando/table/skin/table_skins.h"

#include <QRectF>
#include <QString>

class Shape;

struct TablePostProcessContext {
    enum Kind { ForPresentations = 2 }; // others are not for this application
    enum Mode { FitAndSkin = 1, SkinOnly = 2, FitOnly = 3 };

    QRectF targetRect; // points; it is kept away from the slide's edges
    int skinIndex = 0; // -1 to 4
    TablePalette schemeColors{};
    bool keepsDeckColors = false; // the slide has these still, and so has its table
    QString colorIndex;           // what the service calls these colours
    QSizeF referenceSize;         // what the table would take, as the service counts: 3.525 for a point
    int kind = ForPresentations;
    int mode = FitAndSkin;
};

// A table without head row is only placed; it can't have a skin.
HRESULT runTablePostProcessor(Shape& table, const TablePostProcessContext& context);
