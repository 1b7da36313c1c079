// What is told of every edit of an open package.
#pragma once

#include "host/package/forward.h"

#include <pugixml.hpp>

namespace package
{

class JournalListener
{
public:
    virtual ~JournalListener() = default;
    // After each edit, undone and redone ones included. The node is the one whose content, place or
    // attributes changed; for an inserted or removed child it is the parent. A move tells of the node itself,
    // then of its old and its new parent.
    virtual void nodeChanged(Part& part, pugi::xml_node node) = 0;
    virtual void nodeInserted(Part& part, pugi::xml_node node) { nodeChanged(part, node.parent()); }
    // The node still stands in its old place while this runs.
    virtual void nodeRemoved(Part& part, pugi::xml_node node) { nodeChanged(part, node.parent()); }
    // The node's tree is about to be freed for good; nobody can bring it back.
    virtual void nodeDropped(Part& part, pugi::xml_node node) = 0;
    virtual void partChanged(Part& part) = 0; // added, removed, bytes or relationships
    virtual void tagsChanged(TagStore& tags) = 0;
};

} // namespace package
