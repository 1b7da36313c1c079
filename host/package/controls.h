// A file lists the controls of a page (buttons, players) apart from its shapes. In memory each stands among the
// shapes, in a p:graphicFrame like an embedded object, so that it is named, placed, tagged, copied and deleted as any
// other. The file has no place for its stacking position: a page opens with its controls in front.
#pragma once

#include <pugixml.hpp>

namespace package
{

class Journal;
class Part;

// Right after reading, and no edit: the page still counts as untouched.
void bringControlsAmongShapes(Part& page);

// For the time of saving: the page as the file wants it.
void listControls(Journal& journal, Part& page);

// The p:control that is read; null for all other shapes.
pugi::xml_node controlOf(pugi::xml_node shape);

// The p:pic in which a control or an embedded object keeps its picture; a new one has none yet.
pugi::xml_node ensureObjectPicture(Journal& journal, pugi::xml_node object);

// Files of older programs keep the picture of an embedded object in a drawing beside the page. It no longer shows that.
void leaveLegacyPicture(Journal& journal, pugi::xml_node object);

} // namespace package
