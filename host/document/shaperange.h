// Shapes of one page in any order; a value. Building one selects nothing.
#pragma once

#include "host/base/result.h"

#include <QRectF>

#include <vector>

class _Presentation;
class Shape;
class SlideBase;

namespace drawing
{
class AbstractShape;
}

class ShapeRange
{
public:
    ShapeRange() = default;
    explicit ShapeRange(std::vector<Shape*> shapes)
        : m_shapes(std::move(shapes))
    {
    }

    int count() const { return int(m_shapes.size()); }
    Shape* item(int number) const; // from 1; null outside
    const std::vector<Shape*>& shapes() const { return m_shapes; }
    auto begin() const { return m_shapes.begin(); }
    auto end() const { return m_shapes.end(); }

    QRectF outerRectangle() const; // twips, rotation included
    HRESULT remove();
    HRESULT select(bool replace = true);
    Shape* group(HRESULT* code = nullptr); // placed where the topmost member was

    enum Look { TargetLook = 0, KeepLook = 1 };
    // As the last shapes of the page, in the source's stacking order, which is also the order of "copies".
    HRESULT copyTo(SlideBase& page, Look look, ShapeRange* copies) const;

private:
    std::vector<Shape*> m_shapes;
};

// Over any drawing shapes of one page of any presentation. lift = take their top-level shapes.
ShapeRange makeShapeRange(const std::vector<drawing::AbstractShape*>& shapes, bool lift);
