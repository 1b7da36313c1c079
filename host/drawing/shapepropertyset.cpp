/*
 * Collects what a shape states about its look into a list of values with fixed places, so that two
 * shapes can be compared place by place. The constructor reads the values from the shape and its
 * XML and leaves a place empty where the shape states nothing. What a placeholder inherits from
 * becomes a set of its own, linked behind the first, and comparing follows these links. All access
 * by id goes through one table of ids, which gives each its place.
 */
#include "host/drawing/shapepropertyset.h"

#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <array>
#include <sstream>

namespace drawing
{

namespace
{

using Set = ShapePropertySet;

// An id's index here is its index in m_values, so Kind is found at 1. An id that is missing here
// can neither be stored nor read.
constexpr std::array<quint32, 20> order = {
    Set::Inherited,        Set::Kind,         Set::Rotation,     Set::Normalized,     Set::Flips,
    Set::Hidden,           Set::AspectLock,   Set::MediaKind,    Set::BackgroundMode, Set::BackgroundSource,
    Set::BackgroundTarget, Set::FillValue,    Set::OutlineValue, Set::EffectsValue,   Set::GeometryValue,
    Set::StyleValue,       Set::PictureValue, Set::ThreeDValue,  Set::TextFrame,      Set::Graphic};

QByteArray written(pugi::xml_node node)
{
    std::ostringstream text;
    // Raw output has no added indentation or line breaks. The comparison is one of text, so the
    // same attributes in another order count as different.
    node.print(text, "", pugi::format_raw);
    return QByteArray::fromStdString(text.str());
}

} // namespace

ShapePropertySet AbstractShape::propertySet() const
{
    return ShapePropertySet(*this);
}

ShapePropertySet::ShapePropertySet(const AbstractShape& shape)
    : m_values(order.size())
{
    // A free shape gives a full list of absent values.
    if (shape.isFree())
        return;
    const Shape& api = shape.api();
    const pugi::xml_node node = api.node();
    const pugi::xml_node properties = shapenode::properties(node);
    put(Kind, qint64(api.type()));
    put(Rotation, qint64(shape.integerProperty(Rotation)));
    // One bit for each direction: 1 horizontal, 2 vertical, 3 both.
    put(Flips, qint64(shape.isFlippedHorizontally()) | qint64(shape.isFlippedVertically()) << 1);
    put(Hidden, qint64(api.visible() == TriFalse));
    put(AspectLock, qint64(api.lockAspect() == TriTrue));
    if (shape.hasMedia())
        put(MediaKind, qint64(shape.mediaType()));
    // Optional values are stored only if the shape itself has them, so an absent fill differs from
    // any stated one.
    if (shape.hasFillProp())
        put(FillValue, Object{shape.ownFill()});
    if (shape.hasOutlineProp())
        put(OutlineValue, Object{Outline::fromElement(properties.child("a:ln"), api.part())});
    if (const std::optional<EffectList> effects = EffectList::readFrom(properties))
        put(EffectsValue, Object{*effects});
    if (Geometry2D::isIn(properties))
        put(GeometryValue, Object{Geometry2D::readFrom(properties)});
    if (shape.hasStyle())
        put(StyleValue, Object{shape.style()});
    if (shape.isPicture())
        put(PictureValue, Object{shape.picture()});
    if (const std::optional<Shape3D> depth = Shape3D::readFrom(properties))
        put(ThreeDValue, Object{*depth});
    if (const pugi::xml_node frame = node.child("p:txBody").child("a:bodyPr"))
        put(TextFrame, written(frame));
    if (const pugi::xml_node graphic = shapenode::graphicData(node))
        put(Graphic, written(graphic));
    // The source builds its own set in the same way, so the chain goes on until a shape has no
    // source.
    if (const Shape* source = api.placeholderSource())
        m_inherited = std::make_shared<ShapePropertySet>(source->drawing());
}

int ShapePropertySet::count() const
{
    return int(m_values.size());
}

quint32 ShapePropertySet::idAt(int position) const
{
    // Positions outside the list give 0, which is no id.
    return position >= 0 && position < count() ? order[position] : 0;
}

ShapePropertySet::Value ShapePropertySet::value(quint32 id) const
{
    const auto found = std::find(order.begin(), order.end(), id);
    // A set built without a shape has no places at all, hence the check for an empty list. Unknown
    // ids read as absent.
    return found == order.end() || m_values.empty() ? Value() : m_values[found - order.begin()];
}

void ShapePropertySet::setValue(quint32 id, qint64 value)
{
    put(id, value);
}

void ShapePropertySet::put(quint32 id, Value value)
{
    const auto found = std::find(order.begin(), order.end(), id);
    // Unknown ids, and any id in a set built without a shape, are ignored without notice.
    if (found != order.end() && !m_values.empty())
        m_values[found - order.begin()] = std::move(value);
}

bool ShapePropertySet::operator==(const ShapePropertySet& other) const
{
    if (m_values != other.m_values)
        return false;
    // Sharing the same inherited set, or having none on both sides, is enough. Otherwise both must
    // exist and are compared by value, down the whole chain.
    return m_inherited == other.m_inherited || (m_inherited && other.m_inherited && *m_inherited == *other.m_inherited);
}

} // namespace drawing
