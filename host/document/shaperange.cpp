/*
 * Carries out actions on several shapes at once: measuring, selecting, deleting, grouping and
 * copying. Edits first check that the shapes are live and on one page, then run as one change of
 * the presentation's transaction tool, whose code they hand back. Grouping and copying also bring
 * the shapes into paint order without duplicates, since the order in which a caller lists them
 * says nothing about what lies on top. An empty range gives S_FALSE where there is simply nothing
 * to do, but can't be grouped.
 */
#include "host/document/shaperange.h"

#include "host/animation/shapeanimation.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/shapecopy.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

#include <algorithm>
#include <string_view>

namespace
{

constexpr int deepestGroup = 64; // what a file may hold to be opened again

// Each shape once, from the back.
std::vector<Shape*> inPaintOrder(std::vector<Shape*> shapes)
{
    std::vector<Shape*> once;
    for (Shape* shape : shapes)
        if (std::find(once.begin(), once.end(), shape) == once.end())
            once.push_back(shape);
    // A shape comes first when the other one paints above it. Shapes that neither rule puts first
    // keep their given order.
    std::stable_sort(once.begin(), once.end(),
                     [](const Shape* a, const Shape* b) { return drawing::paintsAbove(b->drawing(), a->drawing()); });
    return once;
}

bool areLiveOnOnePage(const std::vector<Shape*>& shapes)
{
    // True for an empty list, so callers test for that themselves. The null test has to stay in
    // front: it also covers the first shape before its page is read.
    return std::all_of(shapes.begin(), shapes.end(), [&](const Shape* shape) {
        return shape && !shape->isFree() && shape->takesTags() && &shape->page() == &shapes.front()->page();
    });
}

// Levels of members below a shape: 0 for a plain shape or an empty group, 1 for a group of plain
// shapes, 2 if one of those is itself a group with members.
int depthBelow(pugi::xml_node shape)
{
    int deepest = 0;
    if (std::string_view(shape.name()) == "p:grpSp")
        for (pugi::xml_node one = shapetree::firstShape(shape); one; one = shapetree::nextShape(one))
            deepest = std::max(deepest, 1 + depthBelow(one));
    return deepest;
}

bool canBeGrouped(const std::vector<Shape*>& shapes)
{
    constexpr size_t fewestMembers = 2;
    if (shapes.size() < fewestMembers || !areLiveOnOnePage(shapes))
        return false;
    // Starts at 1 for the group about to be made. With two groups around it the depth is 3, so a
    // member with 61 levels below it just fits into 64 and one with 62 doesn't.
    int depth = 1;
    for (const Shape* group = shapes.front()->parentGroup(); group; group = group->parentGroup())
        ++depth;
    return std::all_of(shapes.begin(), shapes.end(), [&](const Shape* shape) {
        return shape->parentGroup() == shapes.front()->parentGroup() && !shape->isPlaceholder() && !shape->table() &&
               shape->type() != ShapeType::Control && depth + depthBelow(shape->node()) <= deepestGroup;
    });
}

} // namespace

Shape* ShapeRange::item(int number) const
{
    return number >= 1 && number <= count() ? m_shapes[number - 1] : nullptr;
}

QRectF ShapeRange::outerRectangle() const
{
    QRectF whole;
    // The first rectangle is taken as it is; joining it to the empty one would stretch the result
    // to the page's origin.
    bool isFirst = true;
    for (const Shape* shape : m_shapes) {
        if (!shape || shape->isFree())
            continue;
        const QRectF one = drawing::CalcOutRect(shape->drawing());
        // QRectF::united leaves out rectangles without an area, which lines have.
        whole = isFirst ? one
                        : QRectF(QPointF(std::min(whole.left(), one.left()), std::min(whole.top(), one.top())),
                                 QPointF(std::max(whole.right(), one.right()), std::max(whole.bottom(), one.bottom())));
        isFirst = false;
    }
    return whole;
}

HRESULT ShapeRange::remove()
{
    if (m_shapes.empty())
        return S_FALSE;
    if (!areLiveOnOnePage(m_shapes))
        return E_FAIL;
    return m_shapes.front()->presentation().transactionTool().change([&] {
        for (Shape* shape : m_shapes) {
            const HRESULT code = shape->isFree() ? S_OK : shape->remove(); // a group took its members along
            if (failed(code))
                return code;
        }
        return S_OK;
    });
}

HRESULT ShapeRange::select(bool replace)
{
    if (m_shapes.empty())
        return S_FALSE;
    return areLiveOnOnePage(m_shapes) ? m_shapes.front()->presentation().selection().setShapes(*this, replace) : E_FAIL;
}

Shape* ShapeRange::group(HRESULT* code)
{
    // Duplicates are gone before members are counted, so one shape listed twice can't become a
    // group.
    const std::vector<Shape*> members = inPaintOrder(m_shapes);
    Shape* group = nullptr;
    HRESULT result = E_FAIL;
    if (canBeGrouped(members)) {
        SlideBase& page = members.front()->page();
        result = page.presentation().transactionTool().change([&] {
            package::Journal& journal = page.journal();
            QSet<int> ids;
            for (const Shape* member : members)
                ids.insert(member->id());
            animation::removeEffectsOf(page, ids);

            const std::string id = std::to_string(page.presentation().takeShapeId());
            // The group takes the place of its topmost member: A and C out of A, B, C, D give B,
            // group, D. Places are used instead of nodes so that alternate content moves whole,
            // with all its branches.
            const pugi::xml_node top = shapetree::placeOf(members.back()->node());
            const pugi::xml_node node =
                journal.insertXml(top.parent(),
                                  "<p:grpSp><p:nvGrpSpPr><p:cNvPr id=\"" + id + "\" name=\"Group " + id +
                                      "\"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/></p:grpSp>",
                                  top.next_sibling());
            for (const Shape* member : members)
                journal.move(shapetree::placeOf(member->node()), node);
            // Only now, because the frame follows from the members, and the new group starts with
            // empty properties.
            shapeframe::refitGroup(journal, node);
            group = Shape::of(page, node);
            return S_OK;
        });
    }
    if (code)
        *code = result;
    return succeeded(result) ? group : nullptr;
}

HRESULT ShapeRange::copyTo(SlideBase& page, Look look, ShapeRange* copies) const
{
    // Emptied before any check, so that a failed call leaves no earlier copies behind.
    if (copies)
        *copies = {};
    if (page.isFree())
        return E_FAIL;
    if (m_shapes.empty())
        return S_FALSE;
    if (!areLiveOnOnePage(m_shapes))
        return E_FAIL;
    const std::vector<Shape*> sources = inPaintOrder(m_shapes);
    std::vector<Shape*> made;
    const HRESULT code = page.presentation().transactionTool().change([&] {
        made = copyShapes(sources, page, look);
        return S_OK;
    });
    if (copies && succeeded(code))
        *copies = ShapeRange(std::move(made));
    return code;
}

ShapeRange makeShapeRange(const std::vector<drawing::AbstractShape*>& shapes, bool lift)
{
    std::vector<Shape*> range;
    for (const drawing::AbstractShape* shape : shapes) {
        // Climbs to the outermost group. Two members of one group then yield that group twice; the
        // duplicates stay in the range.
        while (lift && shape && shape->parentGroup())
            shape = shape->parentGroup();
        if (shape)
            range.push_back(&shape->api());
    }
    return ShapeRange(std::move(range));
}
