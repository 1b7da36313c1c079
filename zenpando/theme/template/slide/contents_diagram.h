// Keeps the entries of an agenda together. A theme takes the heading of each entry to a new place; the texts that
// belong to it follow, as they stood to it before. All of it stands inside the caller's step.
#pragma once

#include <QMap>
#include <QPointF>
#include <QString>

class _Slide;

namespace theme_template
{

struct ContentsDiagramState {
    static constexpr int unknownOrientation = 5;

    _Slide& slide;
    QMap<QString, QPointF> offsets = {}; // points from the entry's reference item, by contentsItemKey
    int orientation = unknownOrientation;
    int referenceTextLength = 0;
    float referenceFontSize = 0;
};

QString contentsItemKey(const QString& unitType, const QString& unitIndex); // the same in all entries

void recordContentsDiagram(ContentsDiagramState& state); // from the first entry, before the layout changes
void regroupContentsDiagram(ContentsDiagramState& state);

} // namespace theme_template
