/*
 * Turns the stored transforms of shapes into placements on the page, measured in EMU, and writes
 * changed placements back; the Shape members at the end convert these to and from points. Reading
 * goes outwards: the nearest stored transform is taken first and then carried through the space of
 * the enclosing groups. Writing starts from the page placement, alters a copy and hands it to
 * place, which converts it into the container's space and stores it. Diagrams, text and enclosing
 * groups follow afterwards, in that order, because they measure what has just been written.
 */
#include "host/document/shapeframe.h"

#include "host/document/branches.h"
#include "host/document/measures.h"
#include "host/document/presentation.h"
#include "host/document/shape_p.h"
#include "host/document/shapenode.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

#include <cmath>
#include <string_view>

using drawing::GroupSpace;
using drawing::Placement;

namespace
{

// An inch holds 914400 EMU and 72 points, so a side of 36 points is stored as 457200.
constexpr double emuPerPoint = 12700;
constexpr double largestSide = 200000; // points; what a float still tells apart to a fraction of a point

bool isGroup(pugi::xml_node node)
{
    return std::string_view(node.name()) == "p:grpSp";
}

bool isSound(double points)
{
    return std::isfinite(points) && std::abs(points) <= largestSide;
}

// Climbs from the cell to its p:graphicFrame, asks the table there for the cell's rectangle and
// shifts that by the table's corner on the page. Without a frame or a table the placement is
// empty.
Placement cellPlacement(const Shape& cell)
{
    pugi::xml_node frame = cell.node();
    while (frame && std::string_view(frame.name()) != "p:graphicFrame")
        frame = frame.parent();
    Shape* table = frame ? Shape::of(cell.page(), frame) : nullptr;
    if (!table || !table->table())
        return {};
    const QRectF inside = table->table()->cellRectangle(cell.node());
    const Placement whole = shapeframe::onPage(*table);
    return Placement::of(inside.translated(whole.rectangle().topLeft()));
}

Placement pagePlacement(const Shape& background)
{
    const QSizeF size = background.page().size();
    return Placement::of({0, 0, size.width() * emuPerPoint, size.height() * emuPerPoint});
}

// Ink is a little smaller than its picture, and stays so.
void moveInk(package::Journal& journal, pugi::xml_node xfrm, const Placement& old, const Placement& now)
{
    // The old box serves as inner space, first of the old placement, then of the new one. Ink 20
    // units from the left edge of an upright box thus ends 40 units from it when the box doubles
    // its width.
    const QRectF inner(QPointF(), old.size);
    if (xfrm)
        drawing::writeTransform(
            journal, xfrm,
            GroupSpace(now, inner).toOutside(GroupSpace(old, inner).toInside(drawing::readTransform(xfrm))));
}

// The size is that before a change; followFrame needs it to work out the ratios once the new one
// is stored.
struct Diagram {
    const Shape* shape;
    QSizeF size;
};

std::vector<Diagram> diagramsIn(const Shape& shape)
{
    std::vector<pugi::xml_node> inside;
    shapenode::collect(shape.node(), inside);
    std::vector<Diagram> diagrams;
    for (const pugi::xml_node node : inside)
        if (shapenode::graphicOf(node) == shapenode::Graphic::SmartArt) {
            const Shape* diagram = Shape::of(shape.page(), node);
            diagrams.push_back({diagram, shapeframe::onPage(*diagram).size});
        }
    return diagrams;
}

// Its letters keep their share of the area.
void followFrame(const Diagram& before)
{
    // Measured anew, so this must run after the transform was written. An empty size on either
    // side gives no usable ratio, and the diagram is then left alone.
    const QSizeF now = shapeframe::onPage(*before.shape).size;
    if (now.isEmpty() || before.size.isEmpty())
        return;
    // From 200 x 100 to 400 x 100 the ratios are 2 and 1, and the letters grow by the root of 2,
    // about 1.41.
    const QSizeF ratios(now.width() / before.size.width(), now.height() / before.size.height());
    measures::scaleDiagram(before.shape->journal(), before.shape->node(), ratios,
                           std::sqrt(ratios.width() * ratios.height()));
}

} // namespace

namespace shapeframe
{

// The result is in the coordinates of the direct container, not of the page. A placeholder without
// an a:ext of its own takes the transform of the nearest source that has one; when none has, the
// placement is empty.
Placement inContainer(const Shape& shape)
{
    for (const Shape* one = &shape; one; one = one->placeholderSource()) {
        const pugi::xml_node xfrm = shapenode::transform(one->node());
        if (!xfrm.child("a:ext"))
            continue;
        Placement placement = drawing::readTransform(xfrm);
        // For a table only the corner comes from the transform; the size is what the table itself
        // reports.
        if (const Table* table = one->table())
            placement = Placement::of({placement.rectangle().topLeft(), table->size()});
        return placement;
    }
    return {};
}

Placement onPage(const Shape& shape)
{
    if (shape.isCell())
        return cellPlacement(shape);
    if (shape.isBackground())
        return pagePlacement(shape);
    // One conversion is enough even in nested groups, since spaceAround already leads all the way
    // to the page.
    const Placement own = inContainer(shape);
    const std::optional<GroupSpace> around = spaceAround(shape.node());
    return around ? around->toOutside(own) : own;
}

std::optional<GroupSpace> spaceAround(pugi::xml_node shape)
{
    const pugi::xml_node container = shapetree::containerOf(shape);
    return isGroup(container) ? std::optional(spaceInside(container)) : std::nullopt;
}

// Calls itself through spaceAround until the container is no group. An upright group at 100, 200
// wide outside and 0 to 100 inside, puts a member at 10 to 120; if an outer group shifts it by
// 1000, the same space gives 1120.
GroupSpace spaceInside(pugi::xml_node group)
{
    const pugi::xml_node xfrm = shapenode::transform(group);
    const Placement own = drawing::readTransform(xfrm);
    const std::optional<GroupSpace> around = spaceAround(group);
    return GroupSpace(around ? around->toOutside(own) : own, drawing::readInnerRectangle(xfrm));
}

void writeInContainer(package::Journal& journal, pugi::xml_node shape, const Placement& placement)
{
    // Where a shape stands is true for all branches of alternate content.
    const package::Journal::AllBranches keep(journal);
    // Read before the loop, because the first write replaces it and ink in a later alternative
    // still needs the step from old to new.
    const Placement old = drawing::readTransform(shapenode::transform(shape));
    for (const pugi::xml_node one : shapenode::alternatives(shape)) {
        if (!shapetree::isShape(one)) {
            moveInk(journal, shapenode::transform(one), old, placement);
            continue;
        }
        const pugi::xml_node xfrm = shapenode::ensureTransform(journal, one);
        // Such a group gets the inner rectangle it had before the write, so this has to be read
        // before the transform changes.
        const bool needsInner = isGroup(one) && !xfrm.child("a:chExt");
        const QRectF inner = needsInner ? drawing::readInnerRectangle(xfrm) : QRectF();
        drawing::writeTransform(journal, xfrm, placement);
        if (needsInner) // without it the members would no longer follow
            drawing::writeInnerRectangle(journal, xfrm, inner);
    }
}

// The target is in page coordinates. The steps depend on their order: old sizes are read first,
// then the transform is written, and only then do the contents and the enclosing groups adapt.
void place(Shape& shape, const Placement& target)
{
    const pugi::xml_node node = shape.node();
    const std::optional<GroupSpace> around = spaceAround(node);
    // Must be known before the table is resized, since onPage takes a table's size from the table.
    // A mere move or turn skips diagrams and text layout.
    const bool changesSize = target.size != onPage(shape).size;
    Placement placement = around ? around->toInside(target) : target;
    const package::Journal::AllBranches keep(shape.journal());
    if (Table* table = shape.table()) {
        // The table may settle on another size than asked for. Rebuilding the placement from the
        // corner keeps the upper left in place instead of the centre.
        const QPointF corner = placement.rectangle().topLeft();
        table->resize(placement.size);
        placement = Placement::of({corner, table->size()});
    }
    const std::vector<Diagram> diagrams = changesSize ? diagramsIn(shape) : std::vector<Diagram>();
    writeInContainer(shape.journal(), node, placement);
    for (const Diagram& diagram : diagrams)
        followFrame(diagram);
    if (text::TextBody* body = changesSize ? shape.drawing().textBody() : nullptr)
        body->layoutNow();
    if (around)
        refitGroup(shape.journal(), shapetree::containerOf(node));
}

// Fits a group to its direct members without moving them on the page: the inner rectangle becomes
// their common box, the outer one the same box seen from outside. With 100 inner units shown as
// 200, members that now reach 150 give an outer width of 300, so the scale stays 2.
void refitGroup(package::Journal& journal, pugi::xml_node group)
{
    if (!isGroup(group))
        return;
    QRectF box;
    // The default rectangle lies at 0, 0; joining it with the first member would stretch the box
    // to the origin.
    bool isFirst = true;
    for (pugi::xml_node member = shapetree::firstShape(group); member; member = shapetree::nextShape(member)) {
        const QRectF one = drawing::readTransform(shapenode::transform(member)).outerRectangle();
        // QRectF::united leaves out rectangles without an area, which lines have.
        box = isFirst ? one
                      : QRectF(QPointF(std::min(box.left(), one.left()), std::min(box.top(), one.top())),
                               QPointF(std::max(box.right(), one.right()), std::max(box.bottom(), one.bottom())));
        isFirst = false;
    }
    if (isFirst)
        return;
    box = QRectF(QPointF(std::round(box.left()), std::round(box.top())),
                 QPointF(std::round(box.right()), std::round(box.bottom())));

    const pugi::xml_node xfrm = shapenode::transform(group);
    const QRectF inner = drawing::readInnerRectangle(xfrm);
    // When the box is unchanged the outer groups need no change either, so the climb ends here
    // too. Without a:chExt the inner rectangle is not stored yet and has to be written once.
    if (box == inner && xfrm.child("a:chExt"))
        return;
    const Placement old = drawing::readTransform(xfrm);
    Placement outer = GroupSpace(old, inner).toOutside(Placement::of(box));
    // The box is upright inside the group, so the group's own turn is the whole turn.
    outer.rotation = old.rotation;
    // Another branch may hold something other than a group in its place, which takes the outer
    // transform but has no inner rectangle.
    branches::editAll(journal, group, [&](pugi::xml_node one) {
        const pugi::xml_node own = shapenode::ensureTransform(journal, one);
        drawing::writeTransform(journal, own, outer);
        if (isGroup(one))
            drawing::writeInnerRectangle(journal, own, box);
    });
    // The new outer rectangle may change the box of the next group; the call ends at the first
    // container that is no group.
    refitGroup(journal, shapetree::containerOf(group));
}

} // namespace shapeframe

// --- the automation face ---

float Shape::left() const
{
    return isFree() ? 0 : float(shapeframe::onPage(*this).rectangle().x() / emuPerPoint);
}

float Shape::top() const
{
    return isFree() ? 0 : float(shapeframe::onPage(*this).rectangle().y() / emuPerPoint);
}

float Shape::width() const
{
    return isFree() ? 0 : float(shapeframe::onPage(*this).size.width() / emuPerPoint);
}

float Shape::height() const
{
    return isFree() ? 0 : float(shapeframe::onPage(*this).size.height() / emuPerPoint);
}

QRectF Shape::frame() const
{
    if (isFree())
        return {};
    const QRectF emu = shapeframe::onPage(*this).rectangle();
    return {emu.x() / emuPerPoint, emu.y() / emuPerPoint, emu.width() / emuPerPoint, emu.height() / emuPerPoint};
}

float Shape::rotation() const
{
    return isFree() ? 0 : float(shapeframe::onPage(*this).rotation);
}

// The other three sides go through float getters here; setFrame recognises them and keeps their
// exact EMU.
HRESULT Shape::setLeft(float points)
{
    return setFrame({points, top(), width(), height()});
}

HRESULT Shape::setTop(float points)
{
    return setFrame({left(), points, width(), height()});
}

HRESULT Shape::setWidth(float points)
{
    if (points == width())
        return isFree() ? E_FAIL : S_OK;
    // A locked shape of 200 x 100 set to a width of 300 gets a height of 150. A width of 0 has no
    // ratio to keep, so the height then stays.
    const bool follows = lockAspect() == TriTrue && width() > 0;
    return setFrame({left(), top(), points, follows ? double(height()) * points / width() : height()});
}

HRESULT Shape::setHeight(float points)
{
    if (points == height())
        return isFree() ? E_FAIL : S_OK;
    const bool follows = lockAspect() == TriTrue && height() > 0;
    return setFrame({left(), top(), follows ? double(width()) * points / height() : width(), points});
}

HRESULT Shape::setFrame(const QRectF& points)
{
    if (isFree())
        return E_FAIL;
    if (isBackground() || isCell())
        return E_NOTIMPL;
    if (!isSound(points.x()) || !isSound(points.y()) || !isSound(points.width()) || !isSound(points.height()) ||
        points.width() < 0 || points.height() < 0)
        return E_INVALIDARG;

    // Sides that read as they are asked for keep their exact value.
    const Placement old = shapeframe::onPage(*this);
    const QRectF exact = old.rectangle();
    // A side stored as 12192001 EMU reads as about 960.00006 points, which would come back as
    // roughly 12192000.8. Comparing as float finds such untouched sides and returns the stored
    // number.
    const auto side = [](double wanted, double emu) {
        return float(wanted) == float(emu / emuPerPoint) ? emu : wanted * emuPerPoint;
    };
    const QRectF emu(side(points.x(), exact.x()), side(points.y(), exact.y()), side(points.width(), exact.width()),
                     side(points.height(), exact.height()));
    if (emu == exact)
        return S_OK;
    return change([&] {
        // Starting from the old placement keeps turn and flips; only centre and size are replaced.
        Placement target = old;
        target.center = emu.center();
        target.size = emu.size();
        shapeframe::place(*this, target);
        return S_OK;
    });
}

HRESULT Shape::setRotation(float degrees)
{
    if (isFree())
        return E_FAIL;
    if (isBackground() || isCell() || table())
        return E_NOTIMPL;
    if (!std::isfinite(degrees))
        return E_INVALIDARG;
    if (degrees == rotation())
        return S_OK;
    return change([&] {
        // Centre and size stay, so the shape turns about its middle and place leaves its diagrams
        // and text layout alone.
        Placement target = shapeframe::onPage(*this);
        target.rotation = drawing::normalizedDegrees(degrees);
        shapeframe::place(*this, target);
        return S_OK;
    });
}

int Shape::lockAspect() const
{
    return triState(!isFree() && shapenode::locks(node()).attribute("noChangeAspect").as_bool());
}

HRESULT Shape::setLockAspect(bool lock)
{
    if (!isFree() && !takesTags())
        return E_NOTIMPL;
    return change([&] {
        if (triState(lock) == lockAspect())
            return S_OK;
        // Unlocking removes the attribute instead of writing a 0, as a missing one already reads
        // as false.
        branches::editAll(journal(), node(), [&](pugi::xml_node one) {
            const pugi::xml_node locks = shapenode::ensureLocks(journal(), one);
            if (lock)
                journal().setAttribute(locks, "noChangeAspect", "1");
            else
                journal().removeAttribute(locks, "noChangeAspect");
        });
        return S_OK;
    });
}

int Shape::horizontalFlip() const
{
    return triState(!isFree() && shapeframe::onPage(*this).isFlippedHorizontally);
}

int Shape::verticalFlip() const
{
    return triState(!isFree() && shapeframe::onPage(*this).isFlippedVertically);
}

HRESULT Shape::flip(Flip direction)
{
    if (isFree())
        return E_FAIL;
    if (isBackground() || isCell() || table())
        return E_NOTIMPL;
    if (direction != Horizontal && direction != Vertical)
        return E_INVALIDARG;
    return change([&] {
        // What is seen is mirrored, so a turned shape leans to the other side.
        Placement target = shapeframe::onPage(*this);
        // A second flip in the same direction restores both the flag and the turn.
        bool& flag = direction == Horizontal ? target.isFlippedHorizontally : target.isFlippedVertically;
        flag = !flag;
        target.rotation = drawing::normalizedDegrees(-target.rotation);
        shapeframe::place(*this, target);
        return S_OK;
    });
}
