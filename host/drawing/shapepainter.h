// Paints one shape with everything in it. What there is to see comes from its model.
#pragma once

#include "host/drawing/rendermodel.h"

namespace drawing
{

// The painter counts in twips from the page's corner.
void paintShape(QPainter& painter, const ShapeVisual& model, const KDrawingEnvParam& environment);

void paintShapeText(QPainter& painter, AbstractShape& shape); // the same, of nothing but its text

// A shape that this painting leaves out: hidden ones, and placeholders without content on slides.
bool isLeftOut(const AbstractShape& shape, const KDrawingEnvParam& environment);

// The environment's agent, else that of the shape's page.
const IThemeAgent& themeAgentFor(const KDrawingEnvParam& environment, const AbstractShape& shape);

// Gives back the painter as it was.
class PainterStateGuard
{
public:
    explicit PainterStateGuard(QPainter& painter)
        : m_painter(painter)
    {
        m_painter.save();
    }
    ~PainterStateGuard() { m_painter.restore(); }
    PainterStateGuard(const PainterStateGuard&) = delete;
    PainterStateGuard& operator=(const PainterStateGuard&) = delete;

private:
    QPainter& m_painter;
};

} // namespace drawing
