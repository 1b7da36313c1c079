/*
 * Measures how high a text gets at a width by resizing the real shape for a moment, and remembers
 * the result by steps of 6 points.
 */
#include "zenpando/beautify/apply/rearranging/text_heights.h"

#include "host/document/shape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"

#include <algorithm>

TextHeights::TextHeights(Shape& shape)
    : m_shape(&shape)
    , m_scale(std::min(1.0, double(shape.textFrame().body()->shownFontScale())))
{
}

double TextHeights::operator()(double width)
{
    constexpr double step = 6;
    constexpr double endless = 4000;
    // Rounds down: 100 points are measured as 96, so the height is rather too large than too
    // small.
    const int steps = int(width / step);
    const auto known = m_known.find(steps);
    if (known != m_known.end())
        return known->second;
    const QRectF former = m_shape->frame();
    // Letters shown at half their size need twice the width here, and the height is scaled back
    // below.
    const QRectF words(0, 0, steps * step / m_scale, endless);
    m_shape->setFrame(words.marginsAdded(marginsOf(*m_shape)));
    const double height = m_shape->textFrame().textRange().boundHeight() * m_scale;
    m_shape->setFrame(former);
    return m_known[steps] = height;
}
