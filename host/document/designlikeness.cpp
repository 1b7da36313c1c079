/*
 * Compares two pages by walking both XML trees side by side and following their relationship
 * attributes into the parts behind them. The public functions hand parts to areEqualParts, which
 * compares bytes for binary parts and starts a Comparison for XML ones; that one calls
 * areEqualParts again for each reference it meets, one step further away. The two counts functions
 * decide which nodes and attributes take part at all. Null parts are allowed: two nulls are equal,
 * one is not.
 */
#include "host/document/designlikeness.h"

#include "host/document/design.h"
#include "host/document/shapetree.h"
#include "host/package/journal.h"
#include "host/package/jumpmarks.h"
#include "host/package/nodes.h"

#include <algorithm>

namespace
{

using package::Part;

constexpr int farthest = 8; // parts behind parts; what lies further counts as different

bool areEqualParts(const Part* a, const Part* b, int distance);

// A link is a jump if its relationship has the slide type or, when it has no relationship, if it
// carries a jump mark. Links to the web thus still count.
bool isJump(const Part& part, pugi::xml_node node)
{
    if (!package::isLink(node))
        return false;
    const package::Relationship* link = part.relationship(QString::fromUtf8(node.attribute("r:id").value()));
    return link ? link->type.endsWith(QLatin1String("/slide")) : !package::jumpMarkOf(node).empty();
}

bool counts(const Part& part, pugi::xml_node node)
{
    if (node.type() != pugi::node_element)
        return node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata;
    const std::string_view name = node.name();
    if (name == "p:sldLayoutIdLst" || name == "p:tags" || package::hasLocalName(node, "creationId"))
        return false;
    // Extension containers count only if something inside them does, so a list holding nothing but
    // a creationId equals a missing list. The uri tells an extension from the a:ext that gives a
    // size.
    if (name == "p:custDataLst" || package::hasLocalName(node, "extLst") ||
        (package::hasLocalName(node, "ext") && node.attribute("uri")))
        return node.find_child([&part](pugi::xml_node child) { return counts(part, child); });
    return !isJump(part, node);
}

bool counts(pugi::xml_node node, pugi::xml_attribute attribute)
{
    const std::string_view element = node.name();
    const std::string_view name = attribute.name();
    if (name.starts_with("xmlns") || name == "mc:Ignorable" || name == "preserve" || name == "dirty")
        return false;
    if (name == "id")
        return element != "p:cNvPr" && element != "a:stCxn" && element != "a:endCxn" && element != "a:fld";
    // The name on p:cSld is skipped directly below p:sldMaster only; a layout's name still counts.
    const bool namesDesign = element == "a:theme" || std::string_view(node.parent().name()) == "p:sldMaster";
    return name != "name" || !namesDesign;
}

class Comparison
{
public:
    Comparison(const Part& a, const Part& b, int distance)
        : m_a(a)
        , m_b(b)
        , m_distance(distance)
    {
    }

    bool areEqual(pugi::xml_node a, pugi::xml_node b) const
    {
        if (std::string_view(a.name()) != b.name() || std::string_view(a.value()) != b.value())
            return false;
        if (!haveEqualAttributes(a, b))
            return false;
        // counts hides the p:tags elements, so the tags are compared here by what they say.
        if ((shapetree::isShape(a) || a.child("p:cSld")) && !haveEqualTags(a, b))
            return false;
        pugi::xml_node left = firstCounted(m_a, a.first_child());
        pugi::xml_node right = firstCounted(m_b, b.first_child());
        while (left && right && areEqual(left, right)) {
            left = firstCounted(m_a, left.next_sibling());
            right = firstCounted(m_b, right.next_sibling());
        }
        // Both sides must have run out. After an unequal pair both are still set, which gives
        // false as well.
        return !left && !right;
    }

private:
    static pugi::xml_node firstCounted(const Part& part, pugi::xml_node node)
    {
        while (node && !counts(part, node))
            node = node.next_sibling();
        return node;
    }

    bool haveEqualAttributes(pugi::xml_node a, pugi::xml_node b) const
    {
        // The second loop starts from the left attributes, so one that only b has would go
        // unnoticed without this pass.
        for (const pugi::xml_attribute right : b.attributes())
            if (counts(b, right) && !a.attribute(right.name()))
                return false;
        for (const pugi::xml_attribute left : a.attributes()) {
            if (!counts(a, left))
                continue;
            const pugi::xml_attribute right = b.attribute(left.name());
            // Relationship ids are local to a part: rId2 here and rId5 there may lead to the same
            // thing, so their targets are compared.
            const bool isReference = std::string_view(left.name()).starts_with("r:");
            if (!right || !(isReference ? leadToEquals(left, right) : std::string_view(left.value()) == right.value()))
                return false;
        }
        return true;
    }

    bool leadToEquals(pugi::xml_attribute a, pugi::xml_attribute b) const
    {
        const package::Relationship* left = m_a.relationship(QString::fromUtf8(a.value()));
        const package::Relationship* right = m_b.relationship(QString::fromUtf8(b.value()));
        if (left && right && (left->external || right->external))
            return left->external == right->external && left->target == right->target;
        return areEqualParts(left ? m_a.targetOf(*left) : nullptr, right ? m_b.targetOf(*right) : nullptr,
                             m_distance + 1);
    }

    bool haveEqualTags(pugi::xml_node a, pugi::xml_node b) const
    {
        const package::TagStore& left = m_a.package().tags(a);
        const package::TagStore& right = m_b.package().tags(b);
        // With equal sizes it is enough to look up the left entries on the right; their order
        // doesn't matter.
        return left.entries.size() == right.entries.size() &&
               std::all_of(left.entries.begin(), left.entries.end(), [&](const package::TagStore::Entry& entry) {
                   const int index = right.indexOf(entry.name);
                   return index >= 0 && right.entries[index].value == entry.value;
               });
    }

    const Part& m_a;
    const Part& m_b;
    const int m_distance;
};

bool areEqualParts(const Part* a, const Part* b, int distance = 0)
{
    if (a == b)
        return true;
    // Distance 8 is still compared and 9 is refused, which also ends the walk where parts refer to
    // each other in a circle.
    if (!a || !b || a->isXml() != b->isXml() || distance > farthest)
        return false;
    if (!a->isXml())
        return a->size() == b->size() && a->bytes() == b->bytes();
    return Comparison(*a, *b, distance).areEqual(a->root(), b->root());
}

} // namespace

bool haveEqualThemes(const _Master& a, const _Master& b)
{
    return areEqualParts(a.themePart(), b.themePart());
}

bool areEqualMasters(const _Master& a, const _Master& b)
{
    return haveEqualThemes(a, b) && areEqualParts(a.part(), b.part());
}

bool areEqualLayouts(const CustomLayout& a, const CustomLayout& b)
{
    // No attribute in the layout's tree leads to its theme override, so it is compared separately;
    // two layouts without one pass.
    return areEqualParts(a.part(), b.part()) &&
           areEqualParts(a.part()->firstTarget("/themeOverride"), b.part()->firstTarget("/themeOverride"));
}
