// How shapes stand in the tree of a page or group. Alternate content counts as one shape: the branch that we know.
#pragma once

#include <pugixml.hpp>

namespace shapetree
{

bool isShape(pugi::xml_node node); // p:sp, p:pic, p:grpSp, p:cxnSp, p:graphicFrame

// The shape that a child of a shape tree or group stands for: itself or the one inside alternate content.
// Null for children that are no shapes.
pugi::xml_node shapeOf(pugi::xml_node child);

// What is moved, copied and deleted for a shape: itself or the alternate content around it.
pugi::xml_node placeOf(pugi::xml_node shape);

// The p:spTree or p:grpSp around a shape.
pugi::xml_node containerOf(pugi::xml_node shape);

// Shapes of a container from the back; null after the last.
pugi::xml_node firstShape(pugi::xml_node container);
pugi::xml_node nextShape(pugi::xml_node shape);

// p:nvSpPr and its likes: the element that holds p:cNvPr, the kind's own properties and p:nvPr.
pugi::xml_node nonVisual(pugi::xml_node shape);
int idOf(pugi::xml_node shape); // as the file has it; 0 when absent

} // namespace shapetree
