// After a new theme or colour scheme: what was coloured by hand on a slide follows the colours that its master has now.
// Whether its texts can still be read is asked afterwards (zenpando/document/slides/readable_texts.h).
#pragma once

#include "host/base/result.h"

#include <QSet>

class _Slide;

struct UpdateThemeColorParams {
    enum ApplyType : int {
        SameIndex = 0, // every plain colour becomes accent 1
        FromTag = 1,   // hues get the accents in the order of the slide's template; tables and charts too
        TextOnly = 2,  // only the headings of title, contents, section and end slides, where they can't be read
    };
    enum ChartType : int { BarChart = 0xB0000, ColumnChart = 0x30000, LineChart = 0xD0000, PieChart = 0x80000 };

    int applyType = FromTag;
    bool skipDiagramColorConfig = false; // what diagrams have on record about their colours is not asked
    QSet<int> targetChartTypes;          // empty = all charts
    QSet<int> keptShapes;                // ids of what the new look itself has brought
};

namespace theme_color
{

class ChangeThemeColor
{
public:
    // Stands in the caller's step. Shapes that fail are passed over. With checkBackground, pictures and embedded
    // objects keep their frames as they are. E_INVALIDARG without slide or parameters, E_FAIL for a slide without
    // shapes.
    HRESULT updateThemeColor(_Slide* slide, bool checkBackground, const UpdateThemeColorParams* params);
};

} // namespace theme_color
