// Sibling units sorted by what they are.
#pragma once

#include <QMap>
#include <QString>

#include <vector>

class KPandoBeautifyUnit;

// By type, then by index. Both are ordered as texts: "1_10" comes before "1_2".
using UnitGroup = QMap<QString, KPandoBeautifyUnit*>;
using UnitGroups = QMap<QString, UnitGroup>;

// Without decorations, shapes that only show a number, and pictures without size. A unit whose index is taken stands
// under the next free one.
UnitGroups groupUnitsByType(const std::vector<KPandoBeautifyUnit*>& units);
