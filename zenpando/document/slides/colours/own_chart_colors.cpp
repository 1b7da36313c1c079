/*
 * Notes the colours that the parts of a chart had before a correction and gives them back later.
 * Everything runs through forEachColor, which passes a visitor the key, the present fill and a
 * setter for each place that can have a colour. OwnChartColors stores the fills when it is built,
 * and note compares them with those after the correction. The notes lie in the tags of the shape.
 */
#include "zenpando/document/slides/colours/own_chart_colors.h"

#include "zenpando/document/slides/colours/own_colors.h"

#include "host/document/shape.h"
#include "host/drawing/charts/chartelements.h"

#include <functional>

using chart::Aspect;
using chart::Element;
using drawing::Fill;

namespace BEAUTIFYDOCUMENT
{

// Visits the fills, lines, markers and letters of all parts; each comes with a key for notes about it.
static HRESULT forEachColor(Shape& shape,
                            const std::function<HRESULT(const QString& key, const Fill& shown,
                                                        const std::function<HRESULT(const Fill&)>&)>& visit)
{
    if (shape.hasChart() != TriTrue || chart::Chart(shape).isNull())
        return S_OK;
    int part = 0;
    for (Element& element : chart::Chart(shape).elements()) {
        // Parts are known by their position only: the first gives keys such as ownChart1Fill and
        // ownChart1MarkerLine. A note finds its part again as long as the order of the elements
        // stays the same.
        const QString key = QStringLiteral("ownChart%1").arg(++part);
        HRESULT code = S_OK;
        for (const Aspect aspect : {Aspect::Own, Aspect::Marker}) {
            const QString name = aspect == Aspect::Own ? key : key + "Marker";
            // A place without a fill is visited all the same, with an empty one. Each element thus
            // makes five visits, which keeps two walks over the same chart in step.
            if (!failed(code))
                code = visit(name + "Fill", element.fill(aspect).value_or(Fill()),
                             [&](const Fill& fill) { return element.setFill(fill, aspect); });
            if (!failed(code))
                code = visit(name + "Line", element.lineFill(aspect).value_or(Fill()),
                             [&](const Fill& fill) { return element.setLineFill(fill, aspect); });
        }
        if (!failed(code))
            code = visit(key + "Ink", element.textFill().value_or(Fill()),
                         [&](const Fill& fill) { return element.setTextFill(fill); });
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT returnOwnChartColors(Shape& shape)
{
    return forEachColor(shape, [&](const QString& key, const Fill& shown, const auto& setColors) {
        return takeOwnColors(shape.tags(), key, shown, setColors);
    });
}

OwnChartColors::OwnChartColors(Shape& shape)
    : m_shape(shape)
{
    forEachColor(shape, [&](const QString&, const Fill& shown, const auto&) {
        m_fills.push_back(shown);
        return S_OK;
    });
}

HRESULT OwnChartColors::note() const
{
    auto former = m_fills.begin();
    return forEachColor(m_shape, [&](const QString& key, const Fill& shown, const auto&) {
        // The n-th visit belongs to the n-th stored fill, since both walks take the same order.
        // Places beyond the stored ones get no note.
        return former == m_fills.end() ? S_OK : noteOwnColors(m_shape.tags(), key, shown, *former++);
    });
}

} // namespace BEAUTIFYDOCUMENT
