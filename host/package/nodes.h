// Looking for elements in a tree.
#pragma once

#include <pugixml.hpp>

#include <string_view>
#include <vector>

namespace package
{

// All nodes below the top that the test accepts, in the order of the file. The list bears edits of the tree.
template<class Accepts>
std::vector<pugi::xml_node> findAll(pugi::xml_node top, const Accepts& accepts)
{
    std::vector<pugi::xml_node> found;
    top.find_node([&](pugi::xml_node node) {
        if (accepts(node))
            found.push_back(node);
        return false;
    });
    return found;
}

inline std::vector<pugi::xml_node> findNamed(pugi::xml_node top, std::string_view name)
{
    return findAll(top, [name](pugi::xml_node node) { return name == node.name(); });
}

// Whatever the prefix: for extensions whose namespaces we don't know.
inline bool hasLocalName(pugi::xml_node node, std::string_view name)
{
    const std::string_view whole = node.name();
    return whole.substr(whole.find(':') + 1) == name;
}

} // namespace package
