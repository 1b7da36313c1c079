// The diagram that the active view shows over its slide. All answer false without a view.
#pragma once

#include <QString>

namespace BEAUTIFYDOCUMENT
{

bool hideVirtualDiagram();
bool resetVirtualDiagram();
bool showVirtualDiagram(const QString& modelKey);

// What pages switch: on shows the model of the current slide, when it has one.
void setVirtualDiagramVisible(bool visible);
bool isVirtualDiagramVisible(); // as it was switched last

} // namespace BEAUTIFYDOCUMENT
