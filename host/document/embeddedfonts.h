// Faces that a presentation brings along in its file.
#pragma once

#include <pugixml.hpp>

class _Master;
class _Presentation;

namespace embeddedfonts
{

// Adds those that a copied tree names. Inside the caller's edit.
void bring(const _Presentation& source, _Presentation& target, pugi::xml_node tree);
// The same for a copied master with its layouts and its theme.
void bring(const _Presentation& source, const _Master& copy);

} // namespace embeddedfonts
