/*
 * Clones the XML of shapes into another page, or into their own, and then repairs what a bare
 * clone can't carry. Each source is inserted, then gets new ids and tags, its stored pictures, its
 * frame and its look, in that order. Connectors and effects refer to shapes by id, so they wait
 * until all sources are copied and the map from old ids to new ones is complete.
 */
#include "host/document/shapecopy.h"

#include "host/animation/shapeanimation.h"
#include "host/document/branches.h"
#include "host/document/embeddedfonts.h"
#include "host/document/explicitlook.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/document/tablestyles.h"
#include "host/drawing/abstractshape.h"
#include "host/package/controls.h"
#include "host/package/journal.h"

#include <optional>

namespace
{

using package::Journal;

// The hash answers lookups by old id for the connectors, while the list keeps the order of copying
// for the effects.
struct Ids {
    QHash<int, int> toCopy;
    QVector<QPair<int, int>> inOrder;
};

std::vector<pugi::xml_node> allIn(pugi::xml_node shape)
{
    std::vector<pugi::xml_node> shapes;
    shapenode::collect(shape, shapes);
    return shapes;
}

std::vector<int> idsIn(const Shape& source)
{
    std::vector<int> ids;
    for (pugi::xml_node shape : allIn(source.node()))
        ids.push_back(source.page().shapeId(shape));
    return ids;
}

// "oldIds" were read before the copy stood on the page, which may be the source's own and would tell them apart.
void giveIds(const Shape& source, const std::vector<int>& oldIds, SlideBase& page, pugi::xml_node copy, Ids& ids)
{
    // The copy is a clone, so both walks meet the same shapes in the same order and one index
    // pairs them. The old ids must come from that same walk, as they are read by this index too.
    const std::vector<pugi::xml_node> from = allIn(source.node());
    const std::vector<pugi::xml_node> to = allIn(copy);
    for (size_t at = 0; at < from.size() && at < to.size(); ++at) {
        const int old = oldIds[at];
        const int id = page.presentation().takeShapeId();
        ids.toCopy.insert(old, id);
        ids.inOrder.append({old, id});
        branches::setId(page.journal(), to[at], id);
        page.journal().setTags(page.presentation().package().tags(to[at]),
                               source.presentation().package().tags(from[at]));
    }
}

// Connectors stay tied to what came along.
void tieConnectors(Journal& journal, pugi::xml_node copy, const Ids& ids)
{
    const auto tie = [&](pugi::xml_node shape) {
        for (const char* name : {"a:stCxn", "a:endCxn"}) {
            // For a shape that is no connector this chain ends in a null node, and neither branch
            // below touches it. If shape 4 was copied as 9, an end tied to 4 now says 9; an end
            // tied to a shape that stayed behind is removed.
            const pugi::xml_node end = shapetree::nonVisual(shape).child("p:cNvCxnSpPr").child(name);
            const int other = end.attribute("id").as_int();
            if (end && ids.toCopy.contains(other))
                journal.setAttribute(end, "id", static_cast<long long>(ids.toCopy.value(other)));
            else if (end)
                journal.remove(end);
        }
    };
    for (pugi::xml_node shape : allIn(copy))
        branches::editAll(journal, shape, tie);
}

// The copy gets as its own what stands in a drawing beside the page.
void bringObjectPicture(const Shape& source, SlideBase& page, pugi::xml_node copy)
{
    const pugi::xml_node data = shapenode::graphicData(copy);
    const pugi::xml_node object = shapenode::embeddedObject(copy);
    // Without a spid in its data the object points to no shape in a legacy drawing, and the copy
    // stays as it was cloned.
    if (!object || !data.find_node([](pugi::xml_node node) { return bool(node.attribute("spid")); }))
        return;
    Journal& journal = page.journal();
    package::leaveLegacyPicture(journal, object);
    // An object with a p:pic was cloned together with its picture, so the source is asked only
    // when there is none.
    const drawing::PictureAtomPtr picture = object.child("p:pic") ? nullptr : source.drawing().storedPicture();
    if (picture)
        drawing::Fill::picture(picture).writeTo(journal, *page.part(), package::ensureObjectPicture(journal, object));
}

void bringObjectPictures(const Shape& source, SlideBase& page, pugi::xml_node copy)
{
    const std::vector<pugi::xml_node> from = allIn(source.node());
    const std::vector<pugi::xml_node> to = allIn(copy);
    for (size_t at = 0; at < from.size() && at < to.size(); ++at)
        bringObjectPicture(*Shape::of(source.page(), from[at]), page, to[at]);
}

} // namespace

std::vector<Shape*> copyShapes(const std::vector<Shape*>& sources, SlideBase& page, ShapeRange::Look look)
{
    // The first source speaks for all, so the list must not be empty and its shapes must share one
    // page.
    SlideBase& from = sources.front()->page();
    Journal& journal = page.journal();
    const bool leavesTheme = look == ShapeRange::KeepLook && &from != &page && !explicitlook::haveSameTheme(from, page);
    // Text defaults matter only where the themes agree but the masters differ; a copy that leaves
    // its theme takes the other path.
    const bool leavesTextDefaults = look == ShapeRange::KeepLook && !leavesTheme && from.master() != page.master();
    const bool isLayout = page.kind() == PageKind::Layout || page.kind() == PageKind::Master;

    std::vector<Shape*> copies;
    Ids ids;
    for (const Shape* source : sources) {
        const std::vector<int> oldIds = idsIn(*source);
        const pugi::xml_node tree = page.shapeTree();
        // Going in before p:extLst keeps that element last and puts each copy above the one before
        // it.
        const pugi::xml_node place =
            journal.insertCopy(tree, shapetree::placeOf(source->node()), tree.child("p:extLst"));
        const pugi::xml_node node = shapetree::shapeOf(place);
        branches::takeAlong(journal, source->node(), node);
        giveIds(*source, oldIds, page, node, ids);
        bringObjectPictures(*source, page, node);
        Shape* copy = Shape::of(page, node);
        // Layouts and masters keep the placeholder as one, but its frame is written out. The same
        // is done for a group member, whose own numbers count in the group's coordinates.
        if (source->isPlaceholder() && !isLayout)
            explicitlook::detachPlaceholder(*copy, *source);
        else if (source->parentGroup() || source->isPlaceholder())
            shapeframe::writeInContainer(journal, node, shapeframe::onPage(*source));
        // From the innermost group outwards, since each may add to what the member shows.
        for (const Shape* group = source->parentGroup(); group; group = group->parentGroup())
            explicitlook::leaveGroup(*copy, *group);
        if (copy->isPlaceholder())
            placeholder::settleIndex(*copy);
        if (leavesTheme)
            explicitlook::leaveTheme(*copy, *source);
        else
            tablestyles::bring(source->presentation(), page.presentation(), shapetree::placeOf(node));
        embeddedfonts::bring(source->presentation(), page.presentation(), shapetree::placeOf(node));
        if (leavesTextDefaults)
            explicitlook::leaveTextDefaults(*copy, *source);
        copies.push_back(copy);
    }
    // A connector can come before the shape it is tied to, so this needs the ids of all copies.
    for (const Shape* copy : copies)
        tieConnectors(journal, copy->node(), ids);
    animation::copyEffects(from, page, ids.inOrder);
    return copies;
}
