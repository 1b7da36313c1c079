// A shape that takes the content of another one and stays the same shape.
#include "host/document/explicitlook.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/document/shaperange.h"
#include "host/drawing/abstractshape.h"
#include "host/package/child_order.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <string_view>

namespace
{

using drawing::Placement;
using package::Journal;

// A free shape is turned down before its node is asked for a name. Other kinds of shape, such as
// p:pic or p:grpSp, don't pass either.
bool holdsText(const Shape& shape)
{
    return !shape.isFree() && std::string_view(shape.node().name()) == "p:sp";
}

// Text doesn't mirror. Flipped from top to bottom it stands on its head.
double textAngle(const Placement& placement)
{
    // Rotation 30 with a vertical flip gives 210.
    return placement.rotation + (placement.isFlippedVertically ? 180 : 0);
}

// Everything but the rotation comes from the model. The rotation makes up for the model's flip:
// own text at 30 degrees and a vertically flipped model give 30 - 180 = -150, and the flip adds
// the 180 again.
Placement placeOf(const Shape& model, const Placement& own)
{
    Placement place = shapeframe::onPage(model);
    place.rotation = drawing::normalizedDegrees(textAngle(own) - (place.isFlippedVertically ? 180 : 0));
    return place;
}

// The shape's own a:xfrm is the one child that stays; replaceWith sets the frame afterwards.
void takeProperties(Journal& journal, pugi::xml_node shape, pugi::xml_node model)
{
    const auto isFrame = [](pugi::xml_node node) { return std::string_view(node.name()) == "a:xfrm"; };
    const pugi::xml_node own = shapenode::ensureProperties(journal, shape);
    // A removed node has no sibling to go on from, so the next one is read first.
    for (pugi::xml_node child = own.first_child(), next; child; child = next) {
        next = child.next_sibling();
        if (!isFrame(child))
            journal.remove(child);
    }
    for (const pugi::xml_node child : shapenode::properties(model).children())
        if (child.type() == pugi::node_element && !isFrame(child))
            journal.insertCopy(own, child);
}

// A model without this child leaves the shape without it too.
void takeChild(Journal& journal, pugi::xml_node shape, pugi::xml_node model, const char* name)
{
    if (const pugi::xml_node old = shape.child(name))
        journal.remove(old);
    if (const pugi::xml_node child = model.child(name))
        journal.insertCopy(shape, child, package::placeOf(shape, name));
}

// p:nvSpPr isn't touched, so the shape keeps its id, its name and its role as a placeholder.
void takeContent(Journal& journal, pugi::xml_node shape, pugi::xml_node model)
{
    if (const pugi::xml_attribute ground = model.attribute("useBgFill"))
        journal.setAttribute(shape, "useBgFill", ground.value());
    else
        journal.removeAttribute(shape, "useBgFill");
    takeProperties(journal, shape, model);
    takeChild(journal, shape, model, "p:style");
    takeChild(journal, shape, model, "p:txBody");
}

// Adds to the tags that the shape already has; none is removed first.
void takeTags(Shape& shape, const Shape& model)
{
    const Tags& tags = const_cast<Shape&>(model).tags();
    for (int position = 0; position < tags.count(); ++position)
        shape.tags().add(tags.name(position), tags.value(position));
}

} // namespace

// The other shape is copied onto this page, the copy's content is taken over, and the copy is
// removed again.
HRESULT Shape::replaceWith(const Shape& other)
{
    if (!holdsText(*this) || !holdsText(other))
        return E_FAIL;
    if (&other == this)
        return S_FALSE;
    return change([&] {
        // A copy on this page brings all that the other one has from its own theme and layout.
        ShapeRange copies;
        const ShapeRange source({const_cast<Shape*>(&other)});
        if (const HRESULT code = source.copyTo(page(), ShapeRange::KeepLook, &copies); failed(code))
            return code;
        Shape& model = *copies.item(1);
        // A placeholder would fill whatever the model leaves open from its layout, so the model
        // has to state it first.
        if (isPlaceholder())
            explicitlook::leaveNothingOpen(model);

        const Placement place = placeOf(model, shapeframe::onPage(*this));
        // Read before takeContent, which exchanges p:txBody and the direction with it.
        const text::TextDirection direction = drawing().textBody()->frameStyle().direction;
        takeContent(journal(), node(), model.node());
        takeTags(*this, other);
        shapeframe::place(*this, place);
        text::TextBody& body = *drawing().textBody();
        text::FrameStyle style = body.frameStyle();
        style.direction = direction;
        if (const HRESULT code = body.setFrameStyle(style); failed(code))
            return code;
        if (const HRESULT code = model.remove(); failed(code))
            return code;
        return body.layoutNow();
    });
}
