/*
 * Finds table styles in the part that the main part's "/tableStyles" relationship leads to, and
 * copies them between presentations. bring goes through a copied tree for style ids, takes each
 * style from the source with find and hands it to add, which writes through the target's journal.
 * A missing part, an empty id and an unknown id all come out of find as a null node.
 */
#include "host/document/tablestyles.h"

#include "host/document/presentation.h"
#include "host/package/journal.h"

namespace tablestyles
{

namespace
{

const QString relation = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/tableStyles";
const QString contentType = "application/vnd.openxmlformats-officedocument.presentationml.tableStyles+xml";
constexpr std::string_view emptyList = "<a:tblStyleLst def=\"{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}\"/>";

package::Part* partOf(const _Presentation& presentation)
{
    package::Part* main = presentation.package().mainPart();
    return main ? main->firstTarget(QStringLiteral("/tableStyles")) : nullptr;
}

} // namespace

pugi::xml_node find(const _Presentation& presentation, const std::string& id)
{
    const package::Part* part = partOf(presentation);
    return part && !id.empty() ? part->root().find_child_by_attribute("a:tblStyle", "styleId", id.c_str())
                               : pugi::xml_node();
}

void add(_Presentation& presentation, pugi::xml_node style)
{
    if (find(presentation, style.attribute("styleId").value()))
        return;
    package::Journal& journal = presentation.journal();
    package::Part* part = partOf(presentation);
    // The part is made at the first need, with an empty list as its root to take the copy. Without
    // the relationship partOf would not find it the next time.
    if (!part) {
        part = &journal.addPart(QStringLiteral("/ppt/tableStyles.xml"), contentType, emptyList);
        journal.addRelationship(*presentation.package().mainPart(), relation, *part);
    }
    journal.insertCopy(part->root(), style);
}

void bring(const _Presentation& source, _Presentation& target, pugi::xml_node tree)
{
    if (&source == &target)
        return;
    // find_node serves as a plain walk here: answering false for each node keeps it going to the
    // end of the tree.
    tree.find_node([&](pugi::xml_node node) {
        if (std::string_view(node.name()) == "a:tableStyleId")
            if (const pugi::xml_node style = find(source, node.child_value()))
                add(target, style);
        return false;
    });
}

} // namespace tablestyles
