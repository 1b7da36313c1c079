// The parts of a chart that have colours, and their edits. Values and workbook are never touched. Kinds of charts that
// aren't painted have their elements too.
#pragma once

#include "host/base/result.h"
#include "host/drawing/charts/chartmodel.h"

class SlideBase;

namespace chart
{

enum class ElementType : int {
    ChartArea = 17,
    Title = 23,
    DataLabel = 24,
    Legend = 26,
    Axis = 34,
    PlotArea = 36,
    DataTable = 39,
    GridLines = 44,
    TrendLine = 45,
    OtherLabel = 49,
    ErrorBars = 53,
    Series = 55, // or one of its points
    OtherLines = 58,
    Wall = 59, // floor, up and down bars too
};

enum class Aspect { Own, Marker };

// Reads tell what was shown when the element was listed, and what was set through it since. No value: nothing is shown.
// Not to be kept past the current call.
class Element
{
public:
    ElementType type() const { return m_type; }
    int point() const { return m_point; } // from 0, of a point or its label; else -1
    bool hasMarker() const { return m_hasMarker; }

    const std::optional<drawing::Fill>& fill(Aspect aspect = Aspect::Own) const { return look(aspect).fill; }
    const std::optional<drawing::Fill>& lineFill(Aspect aspect = Aspect::Own) const { return look(aspect).line; }
    const std::optional<drawing::Fill>& mainFill() const { return m_own.fill ? m_own.fill : m_own.line; }
    // No value gives it back to the automatic look.
    HRESULT setFill(const std::optional<drawing::Fill>& fill, Aspect aspect = Aspect::Own);
    HRESULT setLineFill(const std::optional<drawing::Fill>& fill, Aspect aspect = Aspect::Own);

    const std::optional<drawing::Fill>& textFill() const { return m_textFill; } // of its first characters
    bool hasOwnTextFill() const { return m_hasOwnTextFill; }
    HRESULT setTextFill(const std::optional<drawing::Fill>& fill); // of all of them
    // What a label lies on inside the chart area: its bar or slice, else the plot area.
    const std::optional<drawing::Fill>& ground() const { return m_ground; }

private:
    friend class ElementLister;
    struct Look {
        std::optional<drawing::Fill> fill;
        std::optional<drawing::Fill> line;
    };

    Element(Shape& shape, ElementType type, pugi::xml_node node);
    const Look& look(Aspect aspect) const { return aspect == Aspect::Own ? m_own : m_marker; }
    pugi::xml_node node() const; // null while the file leaves it to the chart
    pugi::xml_node ensureNode();
    HRESULT setLook(const std::optional<drawing::Fill>& fill, Aspect aspect, bool isLine);

    Shape* m_shape;
    ElementType m_type;
    pugi::xml_node m_node; // of points and labels their series, of the main title the chart
    int m_point = -1;
    bool m_hasMarker = false;
    bool m_hasOwnTextFill = false;
    Look m_own;
    Look m_marker;
    std::optional<drawing::Fill> m_textFill;
    std::optional<drawing::Fill> m_ground;
};

class Chart
{
public:
    explicit Chart(Shape& shape)
        : m_shape(shape)
    {
    }

    bool isNull() const;   // the shape has no chart, or its part is missing
    Kind mainType() const; // of its first group

    enum class Points {
        Custom,   // each series, and after it those of its points that have a look of their own
        OneByOne, // all points in place of their series
    };
    std::vector<Element> elements(Points points = Points::Custom) const; // the shown ones, the chart area first

    int style() const; // 1 to 48
    HRESULT setStyle(int style);
    HRESULT removeChartThemeAgent(); // it follows its page's theme and mapping from then on
    HRESULT takeColorsOfPage();      // and keeps the letters that its own theme gives it

private:
    Shape& m_shape;
};

// Grows with each edit of the page and of the charts on it, which have parts of their own.
quint64 revisionWithCharts(const SlideBase& page);

} // namespace chart
