// Depth, contour and bevels of a shape or of its text frame. They are kept, not painted.
#pragma once

#include "host/base/result.h"
#include "host/drawing/effects.h"

class Shape;

class ThreeDFormat
{
public:
    enum Of { OfShape, OfTextFrame };
    ThreeDFormat(Shape& shape, Of of)
        : m_shape(shape)
        , m_of(of)
    {
    }

    std::optional<drawing::Shape3D> value() const; // none for what is flat
    HRESULT setValue(const drawing::Shape3D& value);

private:
    pugi::xml_node holder() const;

    Shape& m_shape;
    Of m_of;
};
