/*
 * Answers the painter's questions about a shape, from the document or from another model.
 * DefaultRenderModel reads the frame, fill and outline of its shape and pairs the last two with
 * the theme interpreter that fits the environment. DelegateRubberRenderChildModel forwards to its
 * source, or gives empty answers without one. draw hands the model itself to paintShape, so that
 * the answers of a derived model count.
 */
#include "host/drawing/rendermodel.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/shapepainter.h"

namespace drawing
{

void ShapeVisual::draw(QPainter& painter, const KDrawingEnvParam& environment) const
{
    if (const AbstractShape* painted = shape(); painted && !painted->isFree())
        paintShape(painter, *this, environment);
}

QRectF DefaultRenderModel::boundingRectangle(QTransform* toPage) const
{
    return m_shape.frame().boundingRectangle(toPage);
}

FillFetcher DefaultRenderModel::fillFetcher(const KDrawingEnvParam& environment) const
{
    return {themeAgentFor(environment, m_shape).interpreter(), m_shape.fill()};
}

OutlineFetcher DefaultRenderModel::outlineFetcher(const KDrawingEnvParam& environment) const
{
    return {themeAgentFor(environment, m_shape).interpreter(), m_shape.outline()};
}

std::unique_ptr<ShapeVisual> DefaultRenderModel::childModel(AbstractShape& child) const
{
    return std::make_unique<DefaultRenderModel>(child);
}

AbstractShape* DelegateRubberRenderChildModel::shape() const
{
    return m_source ? m_source->shape() : nullptr;
}

QRectF DelegateRubberRenderChildModel::boundingRectangle(QTransform* toPage) const
{
    return m_source ? m_source->boundingRectangle(toPage) : QRectF();
}

FillFetcher DelegateRubberRenderChildModel::fillFetcher(const KDrawingEnvParam& environment) const
{
    return m_source ? m_source->fillFetcher(environment) : FillFetcher();
}

OutlineFetcher DelegateRubberRenderChildModel::outlineFetcher(const KDrawingEnvParam& environment) const
{
    return m_source ? m_source->outlineFetcher(environment) : OutlineFetcher();
}

std::unique_ptr<ShapeVisual> DelegateRubberRenderChildModel::childModel(AbstractShape& child) const
{
    // The source makes the member's model, so changes of a derived model reach group members only
    // if it overrides this as well.
    return m_source ? m_source->childModel(child) : nullptr;
}

} // namespace drawing
