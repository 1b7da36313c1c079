/*
 * Walks the shapes under a page or group and hides the alternate content that may stand around
 * one. shapeOf goes inwards from a child to its shape, placeOf outwards from the shape to that
 * child; nextShape needs both, one to step to the next sibling and one to read it. Nothing is
 * stored or changed here, and a null node means that there is no such shape.
 */
#include "host/document/shapetree.h"

#include "host/package/namespaces.h"

#include <string_view>

namespace shapetree
{

namespace
{

bool isAlternateContent(pugi::xml_node node)
{
    return std::string_view(node.name()) == "mc:AlternateContent";
}

pugi::xml_node shapeInside(pugi::xml_node branch)
{
    for (pugi::xml_node child : branch.children())
        if (isShape(child))
            return child;
    return {};
}

} // namespace

bool isShape(pugi::xml_node node)
{
    const std::string_view name = node.name();
    return name == "p:sp" || name == "p:pic" || name == "p:grpSp" || name == "p:cxnSp" || name == "p:graphicFrame";
}

pugi::xml_node shapeOf(pugi::xml_node child)
{
    if (isShape(child))
        return child;
    if (!isAlternateContent(child))
        return {};
    // When the chosen branch holds no shape, the fallback is searched, as the shape would
    // otherwise drop out of the walk.
    const pugi::xml_node shape = shapeInside(package::readBranch(child));
    return shape ? shape : shapeInside(child.child("mc:Fallback"));
}

pugi::xml_node placeOf(pugi::xml_node shape)
{
    // A wrapped shape lies two levels down: the alternate content, then a branch, then the shape.
    const pugi::xml_node around = shape.parent().parent();
    return isAlternateContent(around) ? around : shape;
}

pugi::xml_node containerOf(pugi::xml_node shape)
{
    return placeOf(shape).parent();
}

pugi::xml_node firstShape(pugi::xml_node container)
{
    for (pugi::xml_node child : container.children())
        if (pugi::xml_node shape = shapeOf(child))
            return shape;
    return {};
}

pugi::xml_node nextShape(pugi::xml_node shape)
{
    for (pugi::xml_node next = placeOf(shape).next_sibling(); next; next = next.next_sibling())
        if (pugi::xml_node found = shapeOf(next))
            return found;
    return {};
}

pugi::xml_node nonVisual(pugi::xml_node shape)
{
    const std::string_view name = shape.name();
    if (name == "p:sp")
        return shape.child("p:nvSpPr");
    if (name == "p:pic")
        return shape.child("p:nvPicPr");
    if (name == "p:grpSp")
        return shape.child("p:nvGrpSpPr");
    if (name == "p:cxnSp")
        return shape.child("p:nvCxnSpPr");
    if (name == "p:graphicFrame")
        return shape.child("p:nvGraphicFramePr");
    return {};
}

int idOf(pugi::xml_node shape)
{
    // Lookups on a null pugixml node give null again, so a missing step ends as 0.
    return nonVisual(shape).child("p:cNvPr").attribute("id").as_int();
}

} // namespace shapetree
