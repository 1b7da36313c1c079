// The format's own tag parts: "/ppt/tags/tag1.xml", reached from the list of custom data of a shape or page.
#pragma once

#include "host/package/journal.h"

namespace package
{

// What the file says. The owner is the element of a shape, or the root of a slide, layout, master or presentation.
std::vector<TagStore::Entry> readTags(const Part& part, pugi::xml_node owner);

// Writes the list into the owner's tag part. Other custom data stays; an empty list leaves no part.
// For saving: whoever calls it takes it back afterwards.
void writeTags(Journal& journal, Part& part, pugi::xml_node owner, const TagStore& tags);

} // namespace package
