/*
 * Picks shapes from a slide, layout or master by their tags and content, and copies them to
 * another page or removes them. Each public operation first filters a range, and those for
 * layouts, masters and items write stacking tags on the source shapes before copying. The user's
 * words, links and objects are tested through whole groups, so one such member keeps its group
 * from counting as decoration or item.
 */
#include "zenpando/theme/template/shapes/shape_transfer.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/theme/template/shapes/z_order.h"

using BEAUTIFYDOCUMENT::unitTypeOf;

namespace
{

template<class Test>
ShapeRange where(const ShapeRange& shapes, Test test)
{
    std::vector<Shape*> passed = shapes.shapes();
    std::erase_if(passed, [&](Shape* shape) { return !test(*shape); });
    return ShapeRange(passed);
}

// The visitor must return true to go on, so the test is negated twice: the first shape that passes
// stops the visit and makes the result true.
template<class Test>
bool isOrHolds(Shape& shape, Test test)
{
    return !BEAUTIFYDOCUMENT::visitShapeTree(shape, [&](Shape& one) { return !test(one); });
}

bool isItemUnit(Shape& shape)
{
    return unitTypeOf(shape) == "i";
}

ShapeRange shapesOf(SlideBase& page, Placeholders placeholders)
{
    return where(page.shapes().range(),
                 [=](Shape& shape) { return placeholders == Placeholders::Take || !shape.isPlaceholder(); });
}

// Words that a template has brought as an ornament are not the user's. Those that a recognition takes for one are.
bool isUsersText(Shape& shape)
{
    // A missing tag reads as 0, so the words of an item without an origin count as the user's.
    const int origin = shape.tags().value(TagKey::templateIndex).toInt();
    const bool isOrnament = isItemUnit(shape) && origin != 0 && origin != recognizedTemplateIndex;
    return !isOrnament && shape.textFrame().hasText() == TriTrue &&
           !shape.textFrame().textRange().text().trimmed().isEmpty();
}

bool mustStay(Shape& shape)
{
    return holdsUsersObject(shape) || isOrHolds(shape, [](Shape& one) { return isUsersText(one) || one.hasLink(); });
}

bool isDecoration(Shape& shape)
{
    // An index such as "1_2" marks a part of a diagram; "1" or "_2" doesn't.
    const bool isInDiagram = !unitTypeOf(shape).isEmpty() && shape.tags().value(TagKey::unitIndex).indexOf('_') > 0;
    // Pictures are let through here, as isObjectUnit() is asked not to count them. Whether they
    // may be removed is decided in copyDecorationShapes().
    return !isInDiagram && !isObjectUnit(shape, false) && !isItemJUnit(shape) && !mustStay(shape) &&
           !shape.tags().contains(TagKey::usersDrawing);
}

bool isUsersPicture(Shape& shape)
{
    // The tag of the outer shape decides first: a group tagged "i" is no user's picture, whatever
    // it holds. Otherwise one member is enough, either by its type "d" or by showing a picture
    // without being an item.
    return !isItemUnit(shape) && isOrHolds(shape, [](Shape& one) {
        const bool showsPicture = one.drawing().isPicture() || one.fill().type() == int(drawing::FillType::Picture);
        return unitTypeOf(one) == "d" || (showsPicture && !isItemUnit(one));
    });
}

HRESULT copy(const ShapeRange& shapes, SlideBase& target)
{
    ShapeRange copies;
    // An empty range is answered here and doesn't reach copyTo().
    return shapes.count() == 0 ? S_OK : shapes.copyTo(target, ShapeRange::KeepLook, &copies);
}

HRESULT removeAll(ShapeRange shapes)
{
    return shapes.count() == 0 ? S_OK : shapes.remove();
}

} // namespace

bool isItemJUnit(Shape& shape)
{
    return isItemUnit(shape) && shape.tags().value(TagKey::unitSubType) == "j";
}

bool isObjectUnit(Shape& shape, bool countPictures)
{
    const QString type = unitTypeOf(shape);
    // The size must be tested first: contains() is true for an empty string, and would also accept
    // several letters that stand side by side in the list.
    return type.size() == 1 && (QStringLiteral("αβδεζηθ").contains(type) || (countPictures && type == "d"));
}

bool holdsUsersObject(Shape& shape)
{
    return isOrHolds(shape, [](Shape& one) {
        const drawing::AbstractShape& face = one.drawing();
        return face.hasTable() || face.hasChart() || face.hasSmartArt() || face.mediaType() >= 0 ||
               face.isEmbeddedObject() || face.isEquation() || face.isWebShape() || one.type() == ShapeType::Control ||
               one.type() == ShapeType::LinkedObject || one.type() == ShapeType::Unreadable;
    });
}

HRESULT copyLayoutShapes(SlideBase& source, SlideBase& target, Placeholders placeholders)
{
    const ShapeRange shapes = shapesOf(source, placeholders);
    // Tags must be written before the copy, so that the copies bring them along. They stay on the
    // source, and a later call leaves them as they are.
    writeZOrderTags(shapes, source.kind() == PageKind::Master ? ZOrderTag::master : ZOrderTag::layout);
    return copy(shapes, target);
}

HRESULT copySlideLayoutShapes(_Slide& slide, SlideBase& target, Placeholders placeholders)
{
    return slide.layout() ? copyLayoutShapes(*slide.layout(), target, placeholders) : E_FAIL;
}

// A layout that hides the shapes of its master gives an empty range and S_OK; E_FAIL means that
// the slide lacks a layout or master. The shapes in the range belong to the master itself, so
// removing them would change the master.
HRESULT masterShapesOfSlide(_Slide& slide, ShapeRange* range, Placeholders placeholders)
{
    if (!slide.layout() || !slide.master())
        return E_FAIL;
    *range = slide.layout()->displayMasterShapes() == TriTrue ? shapesOf(*slide.master(), placeholders) : ShapeRange();
    writeZOrderTags(*range, ZOrderTag::master);
    return S_OK;
}

HRESULT copyMasterShapesOfSlide(_Slide& slide, SlideBase& target, Placeholders placeholders)
{
    ShapeRange shapes;
    const HRESULT code = masterShapesOfSlide(slide, &shapes, placeholders);
    return failed(code) ? code : copy(shapes, target);
}

HRESULT copyDecorationShapes(_Slide& source, SlideBase& target, const DecorationTransfer& transfer)
{
    // One range serves both steps, so what is removed has been chosen by the same test as what is
    // copied.
    const ShapeRange decorations = where(shapesOf(source, transfer.placeholders), isDecoration);
    // Copying comes first, and its failure ends the call, so that nothing leaves the source
    // without having arrived.
    if (const HRESULT code = transfer.copyToTarget ? copy(decorations, target) : S_OK; failed(code))
        return code;
    if (!transfer.removeFromSource)
        return S_OK;
    // The copy includes the user's pictures even when keepPictures holds them on the source, where
    // they then exist twice.
    return removeAll(
        where(decorations, [&](Shape& shape) { return !transfer.keepPictures || !isUsersPicture(shape); }));
}

// Asking for the range already changes the slide, as untagged items get a master tag. That tag
// makes their copies stack among the master's shapes, at the back.
ShapeRange itemShapesRange(_Slide& source)
{
    const ShapeRange items = where(source.shapes().range(), [](Shape& shape) {
        return isItemUnit(shape) && !isItemJUnit(shape) && !shape.isPlaceholder() && !mustStay(shape);
    });
    writeZOrderTags(items, ZOrderTag::master);
    return items;
}

HRESULT copyItemShapes(_Slide& source, SlideBase& target)
{
    return copy(itemShapesRange(source), target);
}

// Chooses by the same rule as copyItemShapes(), so to move the items, copy before this call.
HRESULT deleteItemShapes(_Slide& source)
{
    return removeAll(itemShapesRange(source));
}
