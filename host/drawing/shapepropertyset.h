// What a shape states about its look, as a numbered list, for comparing two shapes. The set is a copy: writing to it
// changes no document. Id, name, tags and the place on the page are left out, texts are compared by themselves.
#pragma once

#include "host/drawing/effects.h"
#include "host/drawing/fill.h"
#include "host/drawing/geometry2d.h"
#include "host/drawing/outline.h"
#include "host/drawing/shapestyle.h"

#include <memory>
#include <variant>
#include <vector>

namespace drawing
{

class AbstractShape;

class ShapePropertySet
{
public:
    // The top four bits tell the kind of value: 0 and F bytes, A and B objects, all others numbers.
    enum Id : quint32 {
        Inherited = 0xA0000000, // always the first: the set of what the shape inherits from
        Kind = 0xE0000001,
        Rotation = 0xE000000A,
        Normalized = 0xE0000014, // this and the next three are only ever written by those who compare
        Flips = 0xE0000020,
        Hidden = 0xE0000021,
        AspectLock = 0xE0000022,
        MediaKind = 0xE0000023,
        BackgroundMode = 0xE0000042,
        BackgroundSource = 0xE0000044,
        BackgroundTarget = 0xE0000046,
        FillValue = 0xB0000001,
        OutlineValue = 0xB0000002,
        EffectsValue = 0xB0000003,
        GeometryValue = 0xB0000004,
        StyleValue = 0xB0000006,
        PictureValue = 0xB0000007,
        ThreeDValue = 0xB0000008,
        TextFrame = 0xF0000001, // margins, anchor, columns: as written in the file
        Graphic = 0xF0000002    // table, diagram, object: as written
    };

    struct Object {
        std::variant<Fill, Outline, EffectList, Geometry2D, ShapeStyle, Shape3D> value;
        bool isEqual(const Object& other) const { return value == other.value; }
        bool operator==(const Object&) const = default;
    };
    using Value = std::variant<std::monostate, qint64, QByteArray, Object>; // the first: absent

    ShapePropertySet() = default;
    explicit ShapePropertySet(const AbstractShape& shape);

    int count() const; // the same for all shapes
    quint32 idAt(int position) const;
    Value value(quint32 id) const;
    void setValue(quint32 id, qint64 value);
    const ShapePropertySet* inherited() const { return m_inherited.get(); } // null when nothing is inherited

    bool operator==(const ShapePropertySet& other) const;

private:
    void put(quint32 id, Value value);

    std::vector<Value> m_values;
    std::shared_ptr<const ShapePropertySet> m_inherited;
};

} // namespace drawing
