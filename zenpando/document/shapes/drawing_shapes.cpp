/*
 * Goes back and forth between the two faces of a shape, flattens slides and groups into plain
 * lists, and answers questions on text, media and outline. collectSlideShapes hands its range to
 * collectRangeShapes, which skips deleted shapes and opens groups through collect and
 * collectGroupChildren. The other way round, getTopLevelShape climbs from a member to its
 * outermost group. The lists hold bare pointers and own nothing.
 */
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/addons/mediacover.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr quint32 mediaKindProperty = 0xB0000005;
enum MediaKind : int { Video = 0, LastMediaKind = 2 };

void append(DrawingShapes& to, const DrawingShapes& more)
{
    to.insert(to.end(), more.begin(), more.end());
}

// Groups inside the shape's group are not kept: their members stand for them.
void collect(DrawingShapes& found, Shape& shape, Collect what)
{
    drawing::GroupShape* group = shape.drawing().asGroup();
    if (!group || what != Collect::Leaves)
        found.push_back(&shape.drawing());
    // The members are asked for as Leaves even when groups are wanted. For a group G with A and an
    // inner group H of B and C, GroupsAndLeaves finds G, A, B, C here; collectGroupChildren on G
    // would find A, H, B, C.
    if (group && what != Collect::TopLevel)
        append(found, collectGroupChildren(*group, Collect::Leaves));
}

} // namespace

drawing::AbstractShape* getDrawingShape(Shape* shape)
{
    return shape ? &shape->drawing() : nullptr;
}

Shape* getApiShape(drawing::AbstractShape* shape)
{
    return shape ? &shape->api() : nullptr;
}

drawing::AbstractShape* individualShapeOf(Shape* shape)
{
    return shape && !shape->isFree() ? &shape->drawing() : nullptr;
}

bool isGroupDrawingShape(drawing::AbstractShape* shape)
{
    return shape && shape->isGroup();
}

bool isGroupApiShape(Shape* shape)
{
    return isGroupDrawingShape(getDrawingShape(shape));
}

Shape* titlePlaceholderOf(Shapes& shapes)
{
    const std::vector<Shape*> all = shapes.range().shapes();
    const auto title = std::ranges::find_if(all, &Shape::isTitle);
    return title == all.end() ? nullptr : *title;
}

DrawingShapes collectSlideShapes(Shapes& shapes, Collect what)
{
    return collectRangeShapes(shapes.range(), what);
}

DrawingShapes collectRangeShapes(const ShapeRange& range, Collect what)
{
    DrawingShapes found;
    // Counts the top level only; opened groups can make the list grow beyond it.
    found.reserve(static_cast<size_t>(range.count()));
    for (Shape* shape : range)
        if (shape && !shape->isFree())
            collect(found, *shape, what);
    return found;
}

DrawingShapes collectGroupChildren(drawing::GroupShape& group, Collect what)
{
    DrawingShapes found;
    for (Shape* member : group.api().groupItems()) {
        // With TopLevel an inner group is treated like a plain member: it is kept whole and not
        // opened.
        drawing::GroupShape* inner = what == Collect::TopLevel ? nullptr : member->drawing().asGroup();
        if (!inner || what == Collect::GroupsAndLeaves)
            found.push_back(&member->drawing());
        if (inner)
            append(found, collectGroupChildren(*inner, what));
    }
    return found;
}

drawing::AbstractShape* getTopLevelShape(drawing::AbstractShape* shape)
{
    // Null ends the climb at once, and a shape in no group is its own answer.
    while (drawing::AbstractShape* group = shape ? shape->parentGroup() : nullptr)
        shape = group;
    return shape;
}

DrawingShapes toTopLevelShapes(const DrawingShapes& shapes)
{
    DrawingShapes tops;
    for (drawing::AbstractShape* shape : shapes) {
        drawing::AbstractShape* top = getTopLevelShape(shape);
        // Two members of one group lead to the same top, which is kept once. The list is searched
        // for each shape, so the cost can grow with the square of its length.
        if (top && std::find(tops.begin(), tops.end(), top) == tops.end())
            tops.push_back(top);
    }
    return tops;
}

text::TextBody* getShapeTextBody(drawing::AbstractShape* shape)
{
    return shape ? shape->textBody() : nullptr;
}

int countShapeTextLines(drawing::AbstractShape* shape)
{
    const text::TextBody* body = getShapeTextBody(shape);
    int lines = 0;
    for (int i = 0; body && i < body->paragraphCount(); ++i) {
        const text::TextSpan span = body->paragraph(i);
        QString words = body->text(span.start, span.length).trimmed();
        words.remove(QLatin1Char('\r')).remove(QLatin1Char('\n')).remove(QLatin1Char(' '));
        if (words.isEmpty())
            continue;
        // A paragraph counts two at most, however many breaks it holds. Breaks at its ends went
        // with trimmed, so "Sales" with a break after it gives 1, while "Sales", a break and
        // "Costs" give 2.
        const int lineBreak = words.indexOf(QLatin1Char('\v'));
        lines += lineBreak > 0 && lineBreak < words.size() - 1 ? 2 : 1;
    }
    return lines;
}

int getDrawingShapeKindProp(drawing::AbstractShape* shape)
{
    return shape ? shape->integerProperty(mediaKindProperty) : -1;
}

bool isDrawingShapeKindZero(drawing::AbstractShape* shape)
{
    return getDrawingShapeKindProp(shape) == Video;
}

bool isMediaShape(drawing::AbstractShape* shape)
{
    const int kind = getDrawingShapeKindProp(shape);
    // Kinds 0 to 2 count as media. The -1 of a null shape lies below them.
    return kind >= Video && kind <= LastMediaKind;
}

// Tags of its cover don't say that it has its place on the slide by a design.
bool isVideoShape(Shape* shape)
{
    // Null has kind -1 and leaves here, so the shape can be dereferenced below.
    if (!isDrawingShapeKindZero(getDrawingShape(shape)))
        return false;
    const Tags& tags = shape->tags();
    for (int i = 0; i < tags.count(); ++i)
        if (const QString name = tags.name(i); name != mediaCoverFlagTag && !name.startsWith(mediaCoverTagPrefix))
            return false;
    return true;
}

QRectF getShapeOutRect(Shape* shape)
{
    return shape ? drawing::CalcOutRect(shape->drawing()) : QRectF();
}

} // namespace BEAUTIFYDOCUMENT
