/*
 * Copies entries of the source's embedded font list into the target's for faces that a copied tree
 * names. The overload for a master runs the one for trees on the master, its theme and each of its
 * layouts.
 */
#include "host/document/embeddedfonts.h"

#include "host/document/presentation.h"
#include "host/package/journal.h"

#include <string_view>

namespace embeddedfonts
{

namespace
{

pugi::xml_node listOf(const _Presentation& presentation)
{
    const package::Part* main = presentation.package().mainPart();
    return main ? main->root().child("p:embeddedFontLst") : pugi::xml_node();
}

pugi::xml_node find(pugi::xml_node list, std::string_view face)
{
    return list.find_child(
        [face](pugi::xml_node font) { return face == font.child("p:font").attribute("typeface").value(); });
}

} // namespace

void bring(const _Presentation& source, _Presentation& target, pugi::xml_node tree)
{
    const pugi::xml_node fonts = listOf(source);
    if (&source == &target || !fonts.first_child())
        return;
    tree.find_node([&](pugi::xml_node node) {
        const std::string_view face = node.attribute("typeface").value();
        const pugi::xml_node font = face.empty() ? pugi::xml_node() : find(fonts, face);
        // The target's list is searched afresh for each node, because an earlier node of the same
        // walk may have added the face; a face named by twenty runs is thus added once.
        if (font && !find(listOf(target), face)) {
            package::Journal& journal = target.journal();
            journal.insertCopy(journal.ensure(target.package().mainPart()->root(), "p:embeddedFontLst"), font);
        }
        // Returning false keeps find_node going, which turns the search into a walk over the whole
        // tree.
        return false;
    });
}

void bring(const _Presentation& source, const _Master& copy)
{
    bring(source, copy.presentation(), copy.node());
    if (const package::Part* theme = copy.themePart())
        bring(source, copy.presentation(), theme->root());
    for (const CustomLayout* layout : copy.layouts())
        bring(source, copy.presentation(), layout->node());
}

} // namespace embeddedfonts
