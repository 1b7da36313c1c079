/*
 * Writes two kinds of tags on shapes and reads them back later: a generated id and a number for
 * the place in the stacking order. Ids are assigned first, then looked up one by one, and what is
 * found goes to selectSlideShapes. The numbers are written for a whole slide, can be handed from
 * one shape to another, and serve as sort key until they are cleared.
 */
#include "zenpando/document/units/shape_identity.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QUuid>

#include <algorithm>
#include <utility>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Stops at the first failure, when earlier shapes have already lost the tag.
HRESULT removeTag(const ShapeRange& shapes, const QString& name)
{
    for (Shape* shape : shapes)
        if (const HRESULT code = shape->tags().remove(name); failed(code))
            return code;
    return S_OK;
}

} // namespace

// An empty identity must not match, since a shape without the tag also reads as empty.
bool shapeHasIdentity(Shape* shape, const QString& identity)
{
    return shape && !identity.isEmpty() && shape->tags().value(TagKey::shapeIdentity) == identity;
}

QString assignShapeIdentity(Shape* shape)
{
    const QString identity = QUuid::createUuid().toString();
    return shape && succeeded(shape->tags().add(TagKey::shapeIdentity, identity)) ? identity : QString();
}

QStringList assignShapeIdentities(const ShapeRange& shapes)
{
    QStringList identities;
    // Failed shapes add an empty string, so ids and shapes keep the same positions.
    for (Shape* shape : shapes)
        identities.append(assignShapeIdentity(shape));
    return identities;
}

Shape* findShapeByIdentity(_Slide* slide, const QString& identity)
{
    if (!slide)
        return nullptr;
    const auto hasIt = [&](Shape* shape) { return shapeHasIdentity(shape, identity); };
    for (Shape* shape : slide->shapes().range()) {
        if (hasIt(shape))
            return shape;
        const ShapeRange members = shape->groupItems();
        const auto member = std::find_if(members.begin(), members.end(), hasIt);
        if (member != members.end())
            return *member;
    }
    return nullptr;
}

HRESULT findShapesByIdentities(_Slide* slide, const QStringList& identities, ShapeRange* out)
{
    if (identities.isEmpty())
        return S_OK;
    // Ids that are gone are skipped. The range is built without going to top level, so a member of
    // a group stands for itself and not for its group.
    DrawingShapes found;
    for (const QString& identity : identities)
        if (Shape* shape = findShapeByIdentity(slide, identity))
            found.push_back(getDrawingShape(shape));
    return found.empty() ? E_FAIL : selectSlideShapes(found, false, out);
}

HRESULT removeShapeIdentities(const ShapeRange& shapes)
{
    return removeTag(shapes, TagKey::shapeIdentity);
}

HRESULT markZOrderFlags(_Slide* slide)
{
    if (!slide)
        return E_FAIL;
    // Counting starts at 1 because 0 is what getZOrderFlag gives for an unmarked shape.
    int flag = 0;
    for (Shape* shape : slide->shapes().range())
        if (const HRESULT code = shape->tags().add(TagKey::zOrderFlag, QString::number(++flag)); failed(code))
            return code;
    return S_OK;
}

int getZOrderFlag(Shape* shape)
{
    return shape ? shape->tags().value(TagKey::zOrderFlag).toInt() : 0;
}

HRESULT copyZOrderFlagTag(Shape* source, Shape* target)
{
    const QString flag = source ? source->tags().value(TagKey::zOrderFlag) : QString();
    // S_FALSE says that there was nothing to copy, and does not count as a failure.
    return flag.isEmpty() || !target ? S_FALSE : target->tags().add(TagKey::zOrderFlag, flag);
}

HRESULT clearZOrderFlags(_Slide* slide)
{
    return slide ? removeTag(slide->shapes().range(), TagKey::zOrderFlag) : E_FAIL;
}

void sortShapesByZOrderFlag(DrawingShapes& shapes)
{
    // Pairs compare by flag first, then by present index, and the sort runs downwards: (3, 1)
    // comes before (2, 3), and (0, 5) before (0, 4). Null and deleted shapes get (-1, -1), which
    // is below even an unmarked shape. isFree() has to be asked before api() is used.
    const auto rank = [](const drawing::AbstractShape* shape) {
        return shape && !shape->isFree() ? std::make_pair(getZOrderFlag(&shape->api()), getIndexByShape(shape))
                                         : std::make_pair(-1, -1);
    };
    std::stable_sort(shapes.begin(), shapes.end(), [&](const auto* a, const auto* b) { return rank(a) > rank(b); });
}

} // namespace BEAUTIFYDOCUMENT
