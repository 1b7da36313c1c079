// Places in the stacking order, groups.
#include "host/animation/shapeanimation.h"
#include "host/document/branches.h"
#include "host/document/explicitlook.h"
#include "host/document/presentation.h"
#include "host/document/shape_p.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

#include <algorithm>
#include <string_view>

using drawing::Placement;

namespace
{

// In tree order, which is also the stacking order: index 0 is at the back, the last at the front.
// Members of a nested group are not listed, only the group.
std::vector<pugi::xml_node> siblingsOf(pugi::xml_node shape)
{
    std::vector<pugi::xml_node> siblings;
    const pugi::xml_node container = shapetree::containerOf(shape);
    for (pugi::xml_node one = shapetree::firstShape(container); one; one = shapetree::nextShape(one))
        siblings.push_back(one);
    return siblings;
}

int positionIn(const std::vector<pugi::xml_node>& siblings, pugi::xml_node shape)
{
    const auto found = std::find(siblings.begin(), siblings.end(), shape);
    return found == siblings.end() ? -1 : int(found - siblings.begin());
}

// The position is the index the shape has after the move, hence the list without it. In A B C D,
// moving A to 2 leaves B C D and puts A before D, which gives B C A D.
void moveTo(package::Journal& journal, pugi::xml_node shape, int position)
{
    std::vector<pugi::xml_node> others = siblingsOf(shape);
    others.erase(std::remove(others.begin(), others.end(), shape), others.end());
    const pugi::xml_node place = shapetree::placeOf(shape);
    // The last shape stands before the extension list, when there is one.
    const pugi::xml_node before = position < int(others.size()) ? shapetree::placeOf(others[position])
                                  : others.empty()              ? pugi::xml_node()
                                                                : shapetree::placeOf(others.back()).next_sibling();
    // For a shape that is last already and is to stay there, the place after the last other one is
    // its own.
    if (place != before)
        journal.move(place, place.parent(), before);
}

// Both must have the same container. The order of the moves matters: for B and D in A B C D, D
// goes to 1, giving A D B C, then B goes to 3, giving A D C B. The shapes between them keep their
// order.
void exchange(package::Journal& journal, pugi::xml_node a, pugi::xml_node b)
{
    const std::vector<pugi::xml_node> siblings = siblingsOf(a);
    const int first = std::min(positionIn(siblings, a), positionIn(siblings, b));
    const int second = std::max(positionIn(siblings, a), positionIn(siblings, b));
    moveTo(journal, siblings[second], first);
    moveTo(journal, siblings[first], second);
}

} // namespace

// The number counts only while the step in which it was set is still open. Parking therefore
// lapses by itself, and nobody has to reset it when the step ends.
bool Shape::isParked() const
{
    const TransactionTool& tool = presentation().transactionTool();
    return d->parkedIn != 0 && tool.depth() > 0 && tool.stepNumber() == d->parkedIn;
}

// A parked shape reads -1, the same value that parks it in setZOrderPosition.
int Shape::zOrderPosition() const
{
    return isFree() || !takesTags() || isParked() ? -1 : positionIn(siblingsOf(node()), node());
}

// A parked shape stays where it is in the tree: its place counts as free because somebody may take it, and then the
// two change places. So nothing is left to do when the step ends.
HRESULT Shape::setZOrderPosition(int position)
{
    if (isFree())
        return E_FAIL;
    if (!takesTags())
        return E_NOTIMPL;
    const std::vector<pugi::xml_node> siblings = siblingsOf(node());
    if (position < -1 || position >= int(siblings.size()))
        return E_INVALIDARG;
    // Only the number of the step is noted; the tree stays untouched.
    if (position == -1) {
        d->parkedIn = presentation().transactionTool().stepNumber();
        return S_OK;
    }
    return change([&] {
        // A real position ends the parking, even when the shape already stands there. To swap A at
        // 0 with B at 2: A is parked, B is set to 0 and changes places with it, and setting A to 2
        // then finds it in place.
        d->parkedIn = 0;
        if (siblings[position] == node())
            return S_OK;
        // The result is null when no Shape exists for that element yet; such a one cannot have
        // been parked.
        const Shape* there = presentation().models().find<Shape>(siblings[position]);
        if (there && there->isParked())
            exchange(journal(), node(), siblings[position]);
        else
            moveTo(journal(), node(), position);
        return S_OK;
    });
}

HRESULT Shape::zOrder(ZOrder command)
{
    if (isFree())
        return E_FAIL;
    if (!takesTags())
        return E_NOTIMPL;
    // Front and back are those of the container, so a member of a group stays within its group.
    const std::vector<pugi::xml_node> siblings = siblingsOf(node());
    const int last = int(siblings.size()) - 1;
    const int position = positionIn(siblings, node());
    switch (command) {
    case ToFront:
        return setZOrderPosition(last);
    case ToBack:
        return setZOrderPosition(0);
    case Forward:
        // The ends are clamped: a shape that is at the front or back already gets S_OK and stays.
        return setZOrderPosition(std::min(position + 1, last));
    case Backward:
        return setZOrderPosition(std::max(position - 1, 0));
    }
    return E_INVALIDARG;
}

// --- groups ---

ShapeRange Shape::groupItems() const
{
    // Direct members only, from back to front; a nested group counts as one item. For a shape that
    // is no group the range is empty.
    std::vector<Shape*> members;
    if (drawing().isGroup())
        for (pugi::xml_node member = shapetree::firstShape(node()); member; member = shapetree::nextShape(member))
            members.push_back(of(page(), member));
    return ShapeRange(std::move(members));
}

HRESULT Shape::ungroup(ShapeRange* members)
{
    if (isFree())
        return E_FAIL;
    if (!drawing().isGroup())
        return E_INVALIDARG;
    // Taken before the step, as the group has no members left to list afterwards.
    const ShapeRange items = groupItems();
    const HRESULT code = change([&] {
        const package::Journal::AllBranches keep(journal());
        animation::removeEffectsOf(page(), {id()});
        // Each member is moved before this place in turn, so together they take over the group's
        // level and keep their order. That is why the group itself is removed last.
        const pugi::xml_node place = shapetree::placeOf(node());
        const std::optional<drawing::GroupSpace> around = shapeframe::spaceAround(node());
        for (Shape* member : items) {
            // Must be read while the member is still inside, because after the move the group's
            // scale and turn no longer enter. A member at 10 in an upright group that starts at
            // 100 and doubles its content is seen at 120, and that is written when no outer group
            // remains.
            const Placement seen = shapeframe::onPage(*member);
            explicitlook::leaveGroup(*member, *this);
            branches::takeAlong(journal(), member->node(), member->node());
            journal().move(shapetree::placeOf(member->node()), place.parent(), place);
            shapeframe::writeInContainer(journal(), member->node(), around ? around->toInside(seen) : seen);
        }
        journal().remove(place);
        return S_OK;
    });
    if (members)
        *members = succeeded(code) ? items : ShapeRange();
    return code;
}

// --- the end of a shape ---

namespace
{

// Connectors that were tied to these shapes end where they are.
void cutConnections(SlideBase& page, const QSet<int>& ids)
{
    // Connectors inside groups count too, so the whole tree of the page is gathered first and
    // edited afterwards.
    std::vector<pugi::xml_node> shapes;
    for (pugi::xml_node one = shapetree::firstShape(page.shapeTree()); one; one = shapetree::nextShape(one))
        shapenode::collect(one, shapes);
    for (pugi::xml_node shape : shapes) {
        if (std::string_view(shape.name()) != "p:cxnSp")
            continue;
        branches::editAll(page.journal(), shape, [&](pugi::xml_node one) {
            // Only the tie to a listed id goes; the other end and the connector's own transform
            // are left as they are.
            const pugi::xml_node ties = shapetree::nonVisual(one).child("p:cNvCxnSpPr");
            for (const char* end : {"a:stCxn", "a:endCxn"})
                if (pugi::xml_node tie = ties.child(end); tie && ids.contains(tie.attribute("id").as_int()))
                    page.journal().remove(tie);
        });
    }
}

} // namespace

HRESULT Shape::remove()
{
    if (!isFree() && !takesTags())
        return E_NOTIMPL;
    return change([&] {
        // Gathered together with what lies inside the shape, so that effects and connectors of a
        // group's members are dealt with as well. The ids have to be read while the elements still
        // exist.
        std::vector<pugi::xml_node> gone;
        shapenode::collect(node(), gone);
        QSet<int> ids;
        for (pugi::xml_node one : gone)
            ids.insert(page().shapeId(one));
        animation::removeEffectsOf(page(), ids);
        cutConnections(page(), ids);

        // Container and group are looked up now, since the removed node can no longer lead to
        // them.
        const pugi::xml_node container = shapetree::containerOf(node());
        Shape* group = parentGroup();
        const package::Journal::AllBranches keep(journal());
        const pugi::xml_node place = shapetree::placeOf(node());
        for (const pugi::xml_node twin : shapenode::alternatives(node()))
            if (shapetree::placeOf(twin) != place) // in another branch of its group
                journal().remove(shapetree::placeOf(twin));
        journal().remove(place);
        if (!group)
            return S_OK;
        // The removal climbs: a group that loses its last member goes the same way, and its own
        // parent is then refitted or removed in turn.
        if (!shapetree::firstShape(container))
            return group->remove(); // nobody could ever select an empty one
        shapeframe::refitGroup(journal(), container);
        return S_OK;
    });
}
