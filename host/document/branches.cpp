/*
 * Keeps the branches of a shape in step when a file stores it several times under
 * mc:AlternateContent. The edit functions run one change on each alternative, and setId builds on
 * them. takeAlong carries such a pair of branches over to another element.
 */
#include "host/document/branches.h"

#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"

namespace branches
{

using package::Journal;

void editAll(Journal& journal, pugi::xml_node shape, const std::function<void(pugi::xml_node)>& edit)
{
    const Journal::AllBranches keep(journal);
    // Alternatives that aren't shapes are passed over, so edit can rely on getting one.
    for (const pugi::xml_node one : shapenode::alternatives(shape))
        if (shapetree::isShape(one))
            edit(one);
}

void editCommonProperties(Journal& journal, pugi::xml_node shape, const std::function<void(pugi::xml_node)>& edit)
{
    const Journal::AllBranches keep(journal);
    for (const pugi::xml_node one : shapenode::alternatives(shape))
        if (const pugi::xml_node properties = shapenode::commonProperties(one))
            edit(properties);
}

void setId(Journal& journal, pugi::xml_node shape, int id)
{
    editCommonProperties(journal, shape, [&](pugi::xml_node properties) {
        journal.setAttribute(properties, "id", static_cast<long long>(id));
    });
}

void takeAlong(Journal& journal, pugi::xml_node source, pugi::xml_node member)
{
    // A member that doesn't stand at its own place is left alone, so it isn't wrapped a second
    // time.
    if (shapetree::placeOf(member) != member)
        return;
    const auto isUnreadable = [](pugi::xml_node node) {
        return std::string_view(node.name()) == "a14:m" || package::hasLocalName(node, "contentPart");
    };
    for (const pugi::xml_node twin : shapenode::alternatives(source)) {
        pugi::xml_node branch = twin;
        // Climbs to the enclosing mc:Choice; a twin from a fallback finds none and is skipped
        // below.
        while (branch && std::string_view(branch.name()) != "mc:Choice")
            branch = branch.parent();
        // find_node looks only at descendants, so the twin itself is tested separately.
        if (twin == source || !branch || !(isUnreadable(twin) || twin.find_node(isUnreadable)))
            continue;
        const Journal::AllBranches keep(journal);
        const pugi::xml_node content = journal.insert(member.parent(), "mc:AlternateContent", member);
        const pugi::xml_node choice = journal.insert(content, "mc:Choice");
        // Requires is copied, as it names what a reader must understand to take this choice.
        journal.setAttribute(choice, "Requires", branch.attribute("Requires").value());
        journal.insertCopy(choice, twin);
        // The member goes in last, since mc:Fallback must follow mc:Choice.
        journal.move(member, journal.insert(content, "mc:Fallback"));
        return;
    }
}

} // namespace branches
