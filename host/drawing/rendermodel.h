// What the painter asks a shape while it paints it. A model can stand before another one and change its answers:
// nothing is asked behind its back.
#pragma once

#include "host/drawing/abstractshape.h"
#include "host/drawing/theme.h"

#include <QPainter>

#include <memory>

namespace drawing
{

// How one painting is made. The defaults are those of a picture of a slide.
struct KDrawingEnvParam {
    const IThemeAgent* themeAgent = nullptr; // every colour comes from it; null = the page's own
    const SlideBase* page = nullptr; // the one that is painted: texts of its master show its number
    bool paintsText = true;
    bool paintsOwnShapes = true; // without them a page shows its background and what its layout and master put on it
    bool paintsPrompts = false; // texts of empty placeholders, for edit views
    const AbstractShape* typedShape = nullptr; // has a caret, so its prompt doesn't show
};

// A fill together with what its colours mean.
class FillFetcher
{
public:
    FillFetcher() = default;
    FillFetcher(const SchemeColorInterpreter& interpreter, const Fill& fill)
        : m_interpreter(interpreter)
        , m_fill(fill)
    {
    }

    const SchemeColorInterpreter& interpreter() const { return m_interpreter; }
    const Fill& fill() const { return m_fill; }

private:
    SchemeColorInterpreter m_interpreter;
    Fill m_fill;
};

class OutlineFetcher
{
public:
    OutlineFetcher() = default;
    OutlineFetcher(const SchemeColorInterpreter& interpreter, const Outline& outline)
        : m_interpreter(interpreter)
        , m_outline(outline)
    {
    }

    const SchemeColorInterpreter& interpreter() const { return m_interpreter; }
    const Outline& outline() const { return m_outline; }

private:
    SchemeColorInterpreter m_interpreter;
    Outline m_outline;
};

class ShapeVisual
{
public:
    virtual ~ShapeVisual() = default;

    virtual AbstractShape* shape() const = 0; // may be null
    // The shape's own rectangle in twips and the way from there to the page: rotation, flips, groups.
    virtual QRectF boundingRectangle(QTransform* toPage) const = 0;
    virtual FillFetcher fillFetcher(const KDrawingEnvParam& environment) const = 0;
    virtual OutlineFetcher outlineFetcher(const KDrawingEnvParam& environment) const = 0;
    // The model of a group's member.
    virtual std::unique_ptr<ShapeVisual> childModel(AbstractShape& child) const = 0;

    QRectF rect() const { return boundingRectangle(nullptr); }
    // Paints the shape with its effects, text and members. The painter counts in twips from the page's corner.
    void draw(QPainter& painter, const KDrawingEnvParam& environment) const;
};

// The shape as the document has it.
class DefaultRenderModel : public ShapeVisual
{
public:
    explicit DefaultRenderModel(AbstractShape& shape)
        : m_shape(shape)
    {
    }

    AbstractShape* shape() const override { return &m_shape; }
    QRectF boundingRectangle(QTransform* toPage) const override;
    FillFetcher fillFetcher(const KDrawingEnvParam& environment) const override;
    OutlineFetcher outlineFetcher(const KDrawingEnvParam& environment) const override;
    std::unique_ptr<ShapeVisual> childModel(AbstractShape& child) const override;

private:
    AbstractShape& m_shape;
};

// Stands before another model, which outlives it, and passes everything on. To be derived from.
class DelegateRubberRenderChildModel : public ShapeVisual
{
public:
    explicit DelegateRubberRenderChildModel(const ShapeVisual* source)
        : m_source(source)
    {
    }

    const ShapeVisual* source() const { return m_source; }
    AbstractShape* shape() const override;
    QRectF boundingRectangle(QTransform* toPage) const override;
    FillFetcher fillFetcher(const KDrawingEnvParam& environment) const override;
    OutlineFetcher outlineFetcher(const KDrawingEnvParam& environment) const override;
    std::unique_ptr<ShapeVisual> childModel(AbstractShape& child) const override;

private:
    const ShapeVisual* m_source;
};

} // namespace drawing
