// Texts that belong to no shape of their own: those in the stored drawing of a diagram.
#pragma once

#include <QSizeF>

#include <pugixml.hpp>

class QPainter;

namespace drawing
{
class AbstractShape;
class IThemeAgent;
} // namespace drawing

namespace package
{
class Part;
} // namespace package

namespace text
{

struct DiagramText {
    const drawing::AbstractShape& diagram;
    pugi::xml_node body; // "dsp:txBody"
    const package::Part* part = nullptr;
};

// From the painter's origin, in twips.
void paintDiagramText(QPainter& painter, const DiagramText& text, const QSizeF& size,
                      const drawing::IThemeAgent& agent);

} // namespace text
