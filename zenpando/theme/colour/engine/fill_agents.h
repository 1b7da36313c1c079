// One face for the three things that have colours: shapes, table cells and chart elements. Agents move fills between
// them and the engine, and live for one step.
#pragma once

#include "zenpando/document/shapes/text_colors.h"

#include "host/document/cellborders.h"
#include "host/document/fillformat.h"
#include "host/drawing/charts/chartelements.h"

#include <QRectF>

class Table;

namespace objtable
{
class TableStyle;
}

namespace theme_color
{

struct FillSummary {
    explicit FillSummary(const drawing::Fill& fill);

    bool hasColors() const { return fillKind == FillFormatType::Solid || fillKind == FillFormatType::Gradient; }
    bool isInvisible() const;
    bool hidesGround() const { return hasColors() && transparency <= 0; }

    FillFormatType fillKind;
    float transparency = 0; // of a gradient its clearest stop's
};

QRectF readShapeBounds(const Shape& shape); // points, before rotation; never empty

using BEAUTIFYDOCUMENT::TextRun;
using BEAUTIFYDOCUMENT::TextRuns;

class IShapeFillAgent
{
public:
    virtual ~IShapeFillAgent() = default;

    // No value where there is nothing that may be recoloured.
    virtual std::optional<drawing::Fill> getForeFill() const = 0;
    virtual std::optional<drawing::Fill> getLineFill() const = 0;
    virtual TextRuns textRuns() const = 0;            // none for a blank text
    std::optional<drawing::Fill> getTextFill() const; // of the first visible run

    virtual void setForeFill(const drawing::Fill& fill) = 0;
    virtual void setOutline(const drawing::Fill& fill) = 0;
    virtual void setTextFills(const TextRuns& changed) = 0;
};

// What a placeholder has from its layout is the theme's own design, and none of this agent's business.
class ShapeFillAgent : public IShapeFillAgent
{
public:
    explicit ShapeFillAgent(Shape& shape)
        : m_shape(shape)
    {
    }

    std::optional<drawing::Fill> getForeFill() const override;
    std::optional<drawing::Fill> getLineFill() const override;
    TextRuns textRuns() const override;
    void setForeFill(const drawing::Fill& fill) override;
    void setOutline(const drawing::Fill& fill) override;
    void setTextFills(const TextRuns& changed) override;
    QString text() const;

protected:
    Shape& m_shape;
};

// Reads all at once: after each edit of a table, its next read would have to look at all of its cells again.
class CellFillAgent : public ShapeFillAgent
{
public:
    static std::vector<CellFillAgent> cellsOf(Table& table); // row by row, a merged one once

    std::optional<drawing::Fill> getForeFill() const override { return m_fill; } // as shown
    std::optional<drawing::Fill> getLineFill() const override;
    TextRuns textRuns() const override { return m_runs; }
    void setForeFill(const drawing::Fill& fill) override;
    void setOutline(const drawing::Fill& fill) override;

    void addressBorder(CellBorder border) { m_border = border; } // the one that counts as its line
    bool hasOwnFill() const { return m_hasOwnFill; }
    bool hasOwnBorder() const { return ownBorder(m_shape, m_border).has_value(); }
    int row() const { return m_row; } // from 1, as of a table
    int column() const { return m_column; }
    const QRectF& rectangle() const { return m_rectangle; } // points on the slide

private:
    CellFillAgent(Table& table, const objtable::TableStyle& style, int row, int column);

    std::optional<drawing::Fill> m_fill;
    std::map<CellBorder, drawing::Fill> m_styleBorders;
    TextRuns m_runs;
    QRectF m_rectangle;
    CellBorder m_border = CellBorder::Top;
    bool m_hasOwnFill;
    int m_row;
    int m_column;
};

class ChartShapeAgent : public IShapeFillAgent
{
public:
    explicit ChartShapeAgent(chart::Element& element, chart::Aspect aspect = chart::Aspect::Own)
        : m_element(element)
        , m_aspect(aspect)
    {
    }

    std::optional<drawing::Fill> getForeFill() const override { return m_element.fill(m_aspect); }
    std::optional<drawing::Fill> getLineFill() const override { return m_element.lineFill(m_aspect); }
    TextRuns textRuns() const override; // one for all of its text
    void setForeFill(const drawing::Fill& fill) override { m_element.setFill(fill, m_aspect); }
    void setOutline(const drawing::Fill& fill) override { m_element.setLineFill(fill, m_aspect); }
    void setTextFills(const TextRuns& changed) override;

private:
    chart::Element& m_element;
    chart::Aspect m_aspect;
};

} // namespace theme_color
