// Objects of other programs that stand on slides.
#pragma once

#include <QString>

class Shape;

namespace BEAUTIFYDOCUMENT
{

// Pictures, charts and sheets: what recognition counts as content. The name is that of Shape::programId.
bool isKnownObjectProgram(const QString& programId);
bool isUnknownOleObject(const Shape* shape); // false for all that is no object
QString objectClass(const Shape& shape);     // what the user knows it as: "Worksheet"; empty for other shapes

} // namespace BEAUTIFYDOCUMENT
