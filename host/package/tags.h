// The format's own tag parts: "/ppt/tags/tag1.xml", reached from the list of custom data of a shape or page.
#pragma once

#include "host/package/journal.h"

namespace package
{

// What the file says. The owner is the element of a shape, or the root of a slide, layout, master or presentation.
std::vector<TagStore::Entry> readTags(const Part& part, pugi::xml_node owner);

// Writes lists into the tag parts of their owners, at saving: whoever uses it takes the edits back afterwards.
class TagWriter
{
public:
    explicit TagWriter(Journal& journal)
        : m_journal(journal)
    {
    }

    // Other custom data of the owner stays; an empty list leaves no part.
    void write(Part& part, pugi::xml_node owner, const TagStore& tags);

private:
    bool isShared(const Part& list);
    Part& newList(const Package& package);

    Journal& m_journal;
    std::optional<QHash<const Part*, int>> m_uses; // as the file had them
    int m_lastNumber = 0;
};

} // namespace package
