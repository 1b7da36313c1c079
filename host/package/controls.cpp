/*
 * Carries the controls of a page between two forms: entries of p:controls in the file, and
 * p:graphicFrame elements among the shapes in memory. On reading, each entry moves whole into the
 * a:graphicData of a new frame, and its description and place are brought out to the frame. On
 * saving, a Journal takes the way back: description and place go into the entry, the entry into
 * the list, and the frame is removed. A place can stand in the control's own p:pic or in the
 * legacy drawing, which is tied to the control by its spid, so both are read and both are written.
 */
#include "host/package/controls.h"

#include "host/package/journal.h"
#include "host/package/legacydrawing.h"
#include "host/package/namespaces.h"

#include <string_view>

namespace package
{

namespace
{

// The uri that tells a frame with a control from other frames; entryOf goes by it alone.
constexpr std::string_view controlKind = "urn:pando:control";
constexpr char imageType[] = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/image";

bool isControl(pugi::xml_node node)
{
    return std::string_view(node.name()) == "p:control";
}

// An entry of the list is a control, or alternate content with one in each branch.
std::vector<pugi::xml_node> versionsIn(pugi::xml_node entry)
{
    if (isControl(entry))
        return {entry};
    std::vector<pugi::xml_node> versions;
    for (const pugi::xml_node branch : entry.children())
        if (const pugi::xml_node control = branch.child("p:control"))
            versions.push_back(control);
    return versions;
}

// If the branch that readBranch picks holds no p:control, the first of versionsIn stands in, which
// for a bare p:control is the entry itself. Null only when the entry has no control at all.
pugi::xml_node readVersion(pugi::xml_node entry)
{
    if (const pugi::xml_node control = readBranch(entry).child("p:control"))
        return control;
    const std::vector<pugi::xml_node> versions = versionsIn(entry);
    return versions.empty() ? pugi::xml_node() : versions.front();
}

pugi::xml_node entryOf(pugi::xml_node shape)
{
    const pugi::xml_node data = descend(shape, {"a:graphic", "a:graphicData"});
    return controlKind == data.attribute("uri").value() ? data.first_child() : pugi::xml_node();
}

// Not each version has a spid: one with its own picture can do without. The first one found counts
// for the entire entry; empty when there is none.
QString legacyIdOf(pugi::xml_node entry)
{
    for (const pugi::xml_node control : versionsIn(entry))
        if (const pugi::xml_attribute id = control.attribute("spid"))
            return QString::fromUtf8(id.value());
    return {};
}

void put(pugi::xml_node node, const char* name, const char* value)
{
    (node.attribute(name) ? node.attribute(name) : node.append_attribute(name)).set_value(value);
}

// --- reading ---

// What tells of the shape moves from the control's picture to the frame, and back when the page is saved.
void describe(pugi::xml_node frame, pugi::xml_node control, const QString& legacyId)
{
    const pugi::xml_node from = descend(control, {"p:pic", "p:nvPicPr"});
    pugi::xml_node to = frame.append_child("p:nvGraphicFramePr");
    // Moves the element out of the picture if it is there and creates an empty one if not, so the
    // frame gets the p:cNvPr and p:nvPr that isOwnFrame asks for on saving.
    const auto take = [&](const char* name) {
        return from.child(name) ? to.append_move(from.child(name)) : to.append_child(name);
    };
    pugi::xml_node common = take("p:cNvPr");
    // Without a picture the number comes from the legacy id: a spid of "2053" gives the id 2053.
    if (!common.attribute("id"))
        common.append_attribute("id") = LegacyDrawing::numberOf(legacyId);
    // A control without a name doesn't wipe out the one its picture has; if neither has one, an
    // empty attribute is still made.
    if (*control.attribute("name").value() || !common.attribute("name"))
        put(common, "name", control.attribute("name").value()); // macros know it by this one
    pugi::xml_node locks = to.append_child("p:cNvGraphicFramePr");
    if (const pugi::xml_attribute aspect = descend(from, {"p:cNvPicPr", "a:picLocks"}).attribute("noChangeAspect"))
        locks.append_child("a:graphicFrameLocks").append_copy(aspect);
    take("p:nvPr");
}

void place(pugi::xml_node frame, pugi::xml_node control, const QRectF& legacyPlace)
{
    // The picture's own place wins over the one in the drawing. It is copied, not moved, and stays
    // in the entry until writePlace replaces it.
    if (const pugi::xml_node own = descend(control, {"p:pic", "p:spPr", "a:xfrm"})) {
        frame.append_copy(own).set_name("p:xfrm");
        return;
    }
    pugi::xml_node transform = frame.append_child("p:xfrm");
    pugi::xml_node corner = transform.append_child("a:off");
    corner.append_attribute("x") = qint64(legacyPlace.x());
    corner.append_attribute("y") = qint64(legacyPlace.y());
    pugi::xml_node size = transform.append_child("a:ext");
    size.append_attribute("cx") = qint64(legacyPlace.width());
    size.append_attribute("cy") = qint64(legacyPlace.height());
}

// --- writing ---

QRectF placeOf(pugi::xml_node frame)
{
    const pugi::xml_node corner = descend(frame, {"p:xfrm", "a:off"});
    const pugi::xml_node size = descend(frame, {"p:xfrm", "a:ext"});
    return QRectF(corner.attribute("x").as_llong(), corner.attribute("y").as_llong(), size.attribute("cx").as_llong(),
                  size.attribute("cy").as_llong());
}

pugi::xml_attribute aspectLockOf(pugi::xml_node frame)
{
    return descend(frame, {"p:nvGraphicFramePr", "p:cNvGraphicFramePr", "a:graphicFrameLocks"})
        .attribute("noChangeAspect");
}

// Without a picture of its own a control has a number, a name and a place in the legacy drawing, and nothing else.
bool needsPicture(pugi::xml_node frame, const QString& legacyId, const LegacyDrawing& drawing)
{
    const pugi::xml_node common = descend(frame, {"p:nvGraphicFramePr", "p:cNvPr"});
    // A QRectF is null when width and height are both 0, so a place is lost only if the drawing
    // knows none and the frame has one.
    const bool losesPlace = drawing.place(legacyId).isNull() && !placeOf(frame).isNull();
    // Each of these is something the drawing can't hold: a changed id, a hidden shape, children of
    // p:cNvPr, a locked aspect, tags below p:nvPr, or an attribute of p:xfrm such as a rotation.
    return losesPlace || common.attribute("id").as_int() != LegacyDrawing::numberOf(legacyId) ||
           common.attribute("hidden") || common.first_child() || aspectLockOf(frame) ||
           descend(frame, {"p:nvGraphicFramePr", "p:nvPr"}).first_child() || frame.child("p:xfrm").first_attribute();
}

void givePicture(Journal& journal, Part& page, pugi::xml_node control, Part* image)
{
    // The p:pic is made even without an image, since the frame's description needs it as a place
    // to go.
    const pugi::xml_node fill = ensureObjectPicture(journal, control).child("p:blipFill");
    if (!image)
        return;
    const QString id = journal.addRelationship(page, QString::fromLatin1(imageType), *image);
    journal.setAttribute(journal.ensure(fill, "a:blip"), "r:embed", id.toStdString());
    journal.ensure(journal.ensure(fill, "a:stretch"), "a:fillRect");
}

void writePlace(Journal& journal, pugi::xml_node frame, pugi::xml_node picture)
{
    const pugi::xml_node properties = journal.ensure(picture, "p:spPr");
    // The old place goes first, then a copy of the frame's is put in front of the other
    // properties. It needs the new name because a frame calls it p:xfrm and a picture a:xfrm.
    journal.removeChildren(properties, {"a:xfrm"});
    journal.rename(journal.insertCopy(properties, frame.child("p:xfrm"), properties.first_child()), "a:xfrm");
}

void writeDescription(Journal& journal, pugi::xml_node frame, pugi::xml_node picture)
{
    const pugi::xml_node to = journal.ensure(picture, "p:nvPicPr");
    const pugi::xml_node own = journal.ensure(to, "p:cNvPicPr");
    if (const pugi::xml_attribute aspect = aspectLockOf(frame))
        journal.setAttribute(journal.ensure(own, "a:picLocks"), "noChangeAspect", aspect.value());
    else
        journal.removeAttribute(own.child("a:picLocks"), "noChangeAspect");
    // What is left of the old description has to go before the frame's moves in, or the elements
    // would stand there twice. The move empties the frame, so nothing may read its description
    // afterwards.
    journal.removeChildren(to, {"p:cNvPr", "p:nvPr"});
    journal.move(descend(frame, {"p:nvGraphicFramePr", "p:cNvPr"}), to, to.first_child());
    journal.move(descend(frame, {"p:nvGraphicFramePr", "p:nvPr"}), to);
}

void writeControl(Journal& journal, Part& page, pugi::xml_node frame, const LegacyDrawing& drawing)
{
    const pugi::xml_node entry = entryOf(frame);
    const pugi::xml_node read = readVersion(entry);
    const QString legacyId = legacyIdOf(entry);
    // Comes before the loop, so that a picture made here gets its place, id and name there like
    // those that were in the file.
    if (!read.child("p:pic") && needsPicture(frame, legacyId, drawing))
        givePicture(journal, page, read, drawing.picture(legacyId));

    const pugi::xml_node common = descend(frame, {"p:nvGraphicFramePr", "p:cNvPr"});
    for (const pugi::xml_node control : versionsIn(entry)) {
        journal.setAttribute(control, "name", common.attribute("name").value());
        const pugi::xml_node picture = control.child("p:pic");
        // A version without a picture gets its place through the legacy drawing, which
        // listControls writes at the end.
        if (!picture)
            continue;
        writePlace(journal, frame, picture);
        // The version that was read normally gave its p:cNvPr to the frame, so this is mostly for
        // the other branches and for a picture just made.
        if (const pugi::xml_node own = descend(picture, {"p:nvPicPr", "p:cNvPr"}))
            for (const char* name : {"id", "name"})
                journal.setAttribute(own, name, common.attribute(name).value());
    }
    // Has to be last, as it takes away the p:cNvPr from which the loop reads. If there is still no
    // picture, needsPicture found nothing that the drawing can't hold, and the description may go
    // with the frame.
    if (read.child("p:pic"))
        writeDescription(journal, frame, read.child("p:pic"));
}

// What only looks like one of our frames, in a file from outside, is left as it is.
bool isOwnFrame(pugi::xml_node shape)
{
    const pugi::xml_node nonVisual = shape.child("p:nvGraphicFramePr");
    return controlOf(shape) && nonVisual.child("p:cNvPr") && nonVisual.child("p:nvPr") && shape.child("p:xfrm");
}

} // namespace

void bringControlsAmongShapes(Part& page)
{
    pugi::xml_node content = page.root().child("p:cSld");
    const pugi::xml_node list = content.child("p:controls");
    pugi::xml_node tree = content.child("p:spTree");
    if (!list.first_child() || !tree)
        return;
    const LegacyDrawing drawing(page);
    const pugi::xml_node end = tree.child("p:extLst");
    // Walks a copy of the list, because moving an entry into its frame takes it out of the list.
    for (const pugi::xml_node entry : std::vector(list.begin(), list.end())) {
        const pugi::xml_node control = readVersion(entry);
        // Such an entry stays where it is and keeps p:controls from being removed below.
        if (!control)
            continue;
        // After all shapes, which is in front of them on the page, but still before p:extLst,
        // which has to remain the last child.
        pugi::xml_node frame =
            end ? tree.insert_child_before("p:graphicFrame", end) : tree.append_child("p:graphicFrame");
        const QString legacyId = legacyIdOf(entry);
        // describe, place and the a:graphic below each append to the frame, so their order here is
        // the order of its children.
        describe(frame, control, legacyId);
        place(frame, control, drawing.place(legacyId));
        pugi::xml_node data = frame.append_child("a:graphic").append_child("a:graphicData");
        data.append_attribute("uri") = controlKind.data();
        // All branches go along, also those that aren't read, so that saving can bring them up to
        // date and give them back.
        data.append_move(entry);
    }
    if (!list.first_child())
        content.remove_child(list);
}

void listControls(Journal& journal, Part& page)
{
    const pugi::xml_node content = page.root().child("p:cSld");
    if (!content)
        return;
    // Collected beforehand, because the loop further down removes the frames from the tree that
    // this one walks.
    std::vector<pugi::xml_node> frames;
    for (const pugi::xml_node shape : content.child("p:spTree").children("p:graphicFrame"))
        if (isOwnFrame(shape))
            frames.push_back(shape);

    const LegacyDrawing drawing(page);
    QHash<QString, QRectF> places;
    content.find_node([&](pugi::xml_node node) { // also those in places where we don't look for them
        // The predicate returns false for each node, so find_node goes through the whole content
        // and serves as a plain walk.
        if (isControl(node))
            places.insert(legacyIdOf(node), drawing.place(legacyIdOf(node)));
        return false;
    });
    for (const pugi::xml_node frame : frames) {
        // Replaces what the walk stored under this legacy id, while a control outside our frames
        // keeps the place it has in the drawing.
        places.insert(legacyIdOf(entryOf(frame)), placeOf(frame));
        writeControl(journal, page, frame, drawing);
        // The entry has to be out of the frame before the frame is removed, or it would be deleted
        // with it.
        journal.move(entryOf(frame), journal.ensure(content, "p:controls"));
        journal.remove(frame);
    }
    drawing.writeControls(journal, places);
}

pugi::xml_node controlOf(pugi::xml_node shape)
{
    return readVersion(entryOf(shape));
}

pugi::xml_node ensureObjectPicture(Journal& journal, pugi::xml_node object)
{
    if (const pugi::xml_node picture = object.child("p:pic"))
        return picture;
    // The id 0 and the empty name only fill the form; for a control writeControl sets both.
    return journal.insertXml(object, "<p:pic><p:nvPicPr><p:cNvPr id=\"0\" name=\"\"/><p:cNvPicPr/><p:nvPr/></p:nvPicPr>"
                                     "<p:blipFill/><p:spPr><a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom></p:spPr>"
                                     "</p:pic>");
}

void leaveLegacyPicture(Journal& journal, pugi::xml_node object)
{
    // The object may stand in a branch of alternate content, two levels below it. It is then moved
    // in front of the alternatives, and these are removed with the remaining branches.
    if (const pugi::xml_node alternatives = object.parent().parent();
        std::string_view(alternatives.name()) == "mc:AlternateContent") {
        const Journal::AllBranches keep(journal);
        journal.move(object, alternatives.parent(), alternatives);
        journal.remove(alternatives);
    }
    // The spid is the tie to the legacy drawing; without it the object no longer refers to a
    // picture there.
    journal.removeAttribute(object, "spid");
}

} // namespace package
