// What counts in points, whatever the size of its shape: sizes of letters, margins, weights of lines, effects.
// All edits stand inside the caller's.
#pragma once

#include <pugixml.hpp>

#include <QSizeF>

namespace package
{
class Journal;
}

namespace measures
{

// Everything in the tree, within the limits of the format. Margins and weights that come from nowhere else are
// stated; what a shape of a page inherits is the caller's business.
void scale(package::Journal& journal, pugi::xml_node tree, double ratio);
void stateInsets(package::Journal& journal, pugi::xml_node bodyProperties); // those that it leaves open

// The stored drawing of smart art follows its frame. Does nothing for other shapes.
void scaleDiagram(package::Journal& journal, pugi::xml_node shape, const QSizeF& ratios, double measureRatio);

} // namespace measures
