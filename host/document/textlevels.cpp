/*
 * Puts the solid text colours of a page's level lists through a function. levelListsOf gathers the
 * lists from the page's text styles and its placeholders, and changeTextLevelColors rewrites the
 * fills in them within one change, so that a failure takes all of them back.
 */
#include "host/document/textlevels.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/fill.h"

using drawing::Fill;
using drawing::FillType;

namespace
{

// Elements that hold "a:lvl1pPr" and so on.
std::vector<pugi::xml_node> levelListsOf(const SlideBase& page)
{
    std::vector<pugi::xml_node> lists;
    // A page without "p:txStyles" gives a null node here, which has no children.
    for (const pugi::xml_node style : page.node().child("p:txStyles").children())
        lists.push_back(style);
    std::vector<pugi::xml_node> shapes;
    const pugi::xml_node tree = page.shapeTree();
    for (pugi::xml_node shape = shapetree::firstShape(tree); shape; shape = shapetree::nextShape(shape))
        shapenode::collect(shape, shapes);
    // Shapes that are no placeholders are left out. A placeholder without a list adds a null node,
    // over which the loop in changeTextLevelColors finds no levels.
    for (const pugi::xml_node shape : shapes)
        if (placeholder::elementOf(shape))
            lists.push_back(shape.child("p:txBody").child("a:lstStyle"));
    return lists;
}

} // namespace

HRESULT changeTextLevelColors(SlideBase& page, const std::function<drawing::Color(const drawing::Color&)>& change)
{
    if (page.isFree())
        return E_FAIL;
    return page.presentation().transactionTool().change([&] {
        for (const pugi::xml_node list : levelListsOf(page)) {
            for (const pugi::xml_node level : list.children()) {
                const pugi::xml_node properties = level.child("a:defRPr");
                if (Fill::typeIn(properties) != FillType::Solid)
                    continue;
                const Fill present = Fill::fromElement(Fill::elementIn(properties), page.part());
                // The write lands in "a:defRPr", below the lists and levels that the loops are
                // walking.
                Fill::solid(change(present.color())).writeTo(page.journal(), *page.part(), properties);
            }
        }
        return S_OK;
    });
}
