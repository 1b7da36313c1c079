// The name of a diagram on its slide, as its shapes' tags tell it.
#pragma once

#include <QString>

class KPandoBeautifyUnit;

namespace drawing
{
class AbstractShape;
}

namespace BEAUTIFYDOCUMENT
{

// Template category, template index, group code, type and index of the diagram that the shape belongs to, joined by
// '*'. Diagrams inside of a diagram count as part of it when they stand on the same level. Empty for other shapes.
QString unitKey(drawing::AbstractShape* shape);
QString unitKey(const KPandoBeautifyUnit& unit);
// Does the key name a diagram that was recognised, not one of a template?
bool isAiDiagramId(const QString& key);

} // namespace BEAUTIFYDOCUMENT
