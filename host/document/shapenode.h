// What a shape's element holds, whatever kind of shape it is.
#pragma once

#include <pugixml.hpp>

#include <vector>

namespace package
{
class Journal;
class Part;
}

namespace shapenode
{

enum class Graphic { None, Table, Chart, SmartArt, Object, Other };
Graphic graphicOf(pugi::xml_node shape); // None unless it is a p:graphicFrame

pugi::xml_node graphicData(pugi::xml_node shape);
pugi::xml_node table(pugi::xml_node shape);          // a:tbl
pugi::xml_node embeddedObject(pugi::xml_node shape); // p:oleObj or p:control
// Of smart art: what it says, and its ready drawing, which is what readers show. Null for other shapes.
package::Part* diagramData(pugi::xml_node shape);
package::Part* diagramDrawing(pugi::xml_node shape);

// p:spPr, p:grpSpPr, of a cell a:tcPr, of a background p:bgPr. Null where there is none.
pugi::xml_node properties(pugi::xml_node shape);
pugi::xml_node ensureProperties(package::Journal& journal, pugi::xml_node shape);

pugi::xml_node transform(pugi::xml_node shape); // a:xfrm or p:xfrm; null for an inherited frame
pugi::xml_node ensureTransform(package::Journal& journal, pugi::xml_node shape);

pugi::xml_node locks(pugi::xml_node shape); // a:spLocks and its likes
pugi::xml_node ensureLocks(package::Journal& journal, pugi::xml_node shape);

pugi::xml_node applicationProperties(pugi::xml_node shape); // p:nvPr: placeholder, media, tags
pugi::xml_node commonProperties(pugi::xml_node shape);      // p:cNvPr: id, name, links; ink has them too

// The same shape in all branches of the alternate content around it or around its group; the shape alone when it stands
// in the open. One of them may be ink (p:contentPart).
std::vector<pugi::xml_node> alternatives(pugi::xml_node shape);

// The shape and, for a group, everything inside it, from the back; groups come before their members.
void collect(pugi::xml_node shape, std::vector<pugi::xml_node>& out);

} // namespace shapenode
