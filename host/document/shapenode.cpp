/*
 * Finds the parts of a shape's element under the names that its kind uses, so that callers needn't
 * tell pictures, groups, frames, table cells and backgrounds apart. Lookups return null nodes
 * where something is missing, and these can be chained, as pugixml answers a null node with
 * another. The ensure functions create what is missing through the journal and so belong inside a
 * change. Alternate content needs care: a shape can stand in several branches at once, and an edit
 * to one leaves its twins as they were.
 */
#include "host/document/shapenode.h"

#include "host/document/shapetree.h"
#include "host/package/controls.h"
#include "host/package/journal.h"
#include "host/package/namespaces.h"
#include "host/package/nodes.h"

#include <string_view>

namespace shapenode
{

namespace
{

std::string_view nameOf(pugi::xml_node node)
{
    return node.name();
}

bool endsWith(std::string_view text, std::string_view end)
{
    return text.size() >= end.size() && text.substr(text.size() - end.size()) == end;
}

// The child with this name, also inside the branch of alternate content that is read.
pugi::xml_node childThroughAlternatives(pugi::xml_node parent, const char* name)
{
    // A direct child wins; the alternate content is looked into only when there is none.
    if (pugi::xml_node plain = parent.child(name))
        return plain;
    const pugi::xml_node alternatives = parent.child("mc:AlternateContent");
    return alternatives ? package::readBranch(alternatives).child(name) : pugi::xml_node();
}

bool isInk(pugi::xml_node node)
{
    return package::hasLocalName(node, "contentPart");
}

bool isShapeOrInk(pugi::xml_node node)
{
    return shapetree::isShape(node) || isInk(node);
}

const char* propertiesName(pugi::xml_node shape)
{
    const std::string_view name = nameOf(shape);
    if (name == "p:grpSp" || name == "p:spTree")
        return "p:grpSpPr";
    if (name == "a:tc")
        return "a:tcPr";
    // A graphic frame has no properties element and keeps its transform directly below itself,
    // hence no name. Callers must test for this before using the result.
    return name == "p:graphicFrame" ? nullptr : "p:spPr";
}

} // namespace

pugi::xml_node graphicData(pugi::xml_node shape)
{
    return nameOf(shape) == "p:graphicFrame" ? shape.child("a:graphic").child("a:graphicData") : pugi::xml_node();
}

Graphic graphicOf(pugi::xml_node shape)
{
    const pugi::xml_node data = graphicData(shape);
    // A frame without data is still a frame, so it counts as Other; None is kept for elements of
    // another kind.
    if (!data)
        return nameOf(shape) == "p:graphicFrame" ? Graphic::Other : Graphic::None;
    const std::string_view kind = data.attribute("uri").value();
    // Only the end of the URI is compared, slash included. "/chart" therefore doesn't match a URI
    // ending in "/chartex", which needs its own test.
    if (endsWith(kind, "/table"))
        return Graphic::Table;
    if (endsWith(kind, "/chart") || endsWith(kind, "/chartex"))
        return Graphic::Chart;
    if (endsWith(kind, "/diagram"))
        return Graphic::SmartArt;
    return endsWith(kind, "/ole") ? Graphic::Object : Graphic::Other;
}

pugi::xml_node table(pugi::xml_node shape)
{
    return graphicData(shape).child("a:tbl");
}

pugi::xml_node embeddedObject(pugi::xml_node shape)
{
    const pugi::xml_node object = childThroughAlternatives(graphicData(shape), "p:oleObj");
    // Controls aren't below the frame's p:oleObj, so they are asked for only when no such object
    // turns up.
    return object ? object : package::controlOf(shape);
}

package::Part* diagramData(pugi::xml_node shape)
{
    const package::Part* page = graphicOf(shape) == Graphic::SmartArt ? package::partHolding(shape) : nullptr;
    const char* id = graphicData(shape).child("dgm:relIds").attribute("r:dm").value();
    return page ? page->target(QString::fromUtf8(id)) : nullptr;
}

// The data part names the drawing that belongs to it; older files have just one.
package::Part* diagramDrawing(pugi::xml_node shape)
{
    const package::Part* page = graphicOf(shape) == Graphic::SmartArt ? package::partHolding(shape) : nullptr;
    if (!page)
        return nullptr;
    // The relId stands in the data part but is resolved against the page's relationships. An id
    // that leads nowhere doesn't end the search: the next extension is tried, and then the page's
    // first diagram drawing.
    if (const package::Part* data = diagramData(shape))
        for (const pugi::xml_node extension : data->root().child("dgm:extLst").children())
            if (const pugi::xml_attribute id = extension.child("dsp:dataModelExt").attribute("relId"))
                if (package::Part* drawing = page->target(QString::fromUtf8(id.value())))
                    return drawing;
    return page->firstTarget("/diagramDrawing");
}

pugi::xml_node properties(pugi::xml_node shape)
{
    // For a background the caller passes p:cSld. One that only refers to the theme by p:bgRef has
    // no p:bgPr, so the result is null.
    if (nameOf(shape) == "p:cSld")
        return shape.child("p:bg").child("p:bgPr");
    const char* name = propertiesName(shape);
    return name ? shape.child(name) : pugi::xml_node();
}

pugi::xml_node ensureProperties(package::Journal& journal, pugi::xml_node shape)
{
    if (nameOf(shape) == "p:cSld") {
        const pugi::xml_node background = journal.ensure(shape, "p:bg");
        journal.removeChildren(background, {"p:bgRef"}); // the format allows one of the two
        return journal.ensure(background, "p:bgPr");
    }
    // Null for a graphic frame, with nothing written.
    const char* name = propertiesName(shape);
    return name ? journal.ensure(shape, name) : pugi::xml_node();
}

pugi::xml_node transform(pugi::xml_node shape)
{
    if (isInk(shape))
        return shape.child("p14:xfrm");
    return nameOf(shape) == "p:graphicFrame" ? shape.child("p:xfrm") : properties(shape).child("a:xfrm");
}

pugi::xml_node ensureTransform(package::Journal& journal, pugi::xml_node shape)
{
    // The frame must be handled first: ensureProperties gives it a null node, which has no room
    // for a transform.
    if (nameOf(shape) == "p:graphicFrame")
        return journal.ensure(shape, "p:xfrm");
    return journal.ensure(ensureProperties(journal, shape), "a:xfrm");
}

namespace
{

struct LockNames {
    const char* holder;
    const char* locks;
};

LockNames lockNames(pugi::xml_node shape)
{
    const std::string_view name = nameOf(shape);
    if (name == "p:pic")
        return {"p:cNvPicPr", "a:picLocks"};
    if (name == "p:grpSp")
        return {"p:cNvGrpSpPr", "a:grpSpLocks"};
    if (name == "p:cxnSp")
        return {"p:cNvCxnSpPr", "a:cxnSpLocks"};
    if (name == "p:graphicFrame")
        return {"p:cNvGraphicFramePr", "a:graphicFrameLocks"};
    // Whatever isn't named above is treated as an ordinary p:sp.
    return {"p:cNvSpPr", "a:spLocks"};
}

} // namespace

pugi::xml_node locks(pugi::xml_node shape)
{
    const LockNames names = lockNames(shape);
    return shapetree::nonVisual(shape).child(names.holder).child(names.locks);
}

pugi::xml_node ensureLocks(package::Journal& journal, pugi::xml_node shape)
{
    const LockNames names = lockNames(shape);
    // From the outside in, as the locks need their holder to exist first.
    return journal.ensure(journal.ensure(shapetree::nonVisual(shape), names.holder), names.locks);
}

pugi::xml_node applicationProperties(pugi::xml_node shape)
{
    return shapetree::nonVisual(shape).child("p:nvPr");
}

pugi::xml_node commonProperties(pugi::xml_node shape)
{
    return isInk(shape) ? shape.child("p14:nvContentPartPr").child("p14:cNvPr")
                        : shapetree::nonVisual(shape).child("p:cNvPr");
}

// Works in two steps: first the alternate content directly around the shape, then that around each
// enclosing group. With shape 7 in a group that has a Choice and a Fallback branch, the first step
// yields the shape itself and the second finds the element with id 7 in the other branch.
std::vector<pugi::xml_node> alternatives(pugi::xml_node shape)
{
    const pugi::xml_node place = shapetree::placeOf(shape);
    std::vector<pugi::xml_node> shapes;
    if (place == shape)
        shapes.push_back(shape);
    else
        for (pugi::xml_node branch : place.children())
            if (const pugi::xml_node twin = branch.find_child(isShapeOrInk))
                shapes.push_back(twin);

    // Twins inside a group are known by their shared id alone. Id 0 means there is none to
    // compare, and would otherwise match every shape that lacks one.
    const auto isTwin = [id = shapetree::idOf(shape)](pugi::xml_node node) {
        return id != 0 && isShapeOrInk(node) && commonProperties(node).attribute("id").as_int() == id;
    };
    // Starts from the parent of the place, not of the shape, which may be a mere branch. A group
    // in the open is passed over, but the walk goes on, as a group further out may have
    // alternatives.
    for (pugi::xml_node group = place.parent(); nameOf(group) == "p:grpSp"; group = shapetree::containerOf(group)) {
        if (shapetree::placeOf(group) == group)
            continue;
        // The branch that holds this group is left out, because its shape is already in the list.
        for (pugi::xml_node branch : shapetree::placeOf(group).children())
            if (const pugi::xml_node twin = branch == group.parent() ? pugi::xml_node() : branch.find_node(isTwin))
                shapes.push_back(twin);
    }
    return shapes;
}

void collect(pugi::xml_node shape, std::vector<pugi::xml_node>& out)
{
    out.push_back(shape);
    if (nameOf(shape) != "p:grpSp")
        return;
    // Depth first: a group G with members A and H, where H holds B, gives G, A, H, B.
    for (pugi::xml_node member = shapetree::firstShape(shape); member; member = shapetree::nextShape(member))
        collect(member, out);
}

} // namespace shapenode
