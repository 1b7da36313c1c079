// What kind of diagram a slide holds, and what stands in its items.
#pragma once

#include "host/base/result.h"

#include <QVariantMap>

class KBeautifySlide;
class KPandoBeautifyUnit;

// Where the diagram comes from, and under the short name of its letter its items, with the given entries beside them.
void describeDiagram(const KPandoBeautifyUnit& diagram, QVariantMap description, QVariantMap& info);

// Of a slide whose units are built. E_FAIL, with the map as it was, when the key names no unit.
HRESULT buildDiagramInfo(const KBeautifySlide& slide, const QString& unitKey, QVariantMap& info);

// A number diagram, a chart or a map: such slides are copied, not laid out anew. Builds the slide's units.
bool hasChartMapOrIconContent(KBeautifySlide& slide);
