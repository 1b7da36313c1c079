/*
 * Reads and changes the frame style of a text body, in points and in the numbers of the object
 * model. Setters that take a number from a limited set check it first and then, like the others,
 * go through changeStyle, which copies the whole style, alters the copy and hands it back to the
 * body. Getters ask the body again at each call. Without a body getters give a fallback value, and
 * setters fail with E_FAIL once their argument has passed.
 */
#include "host/text/textframe.h"

#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"

#include <cmath>

namespace
{

constexpr double twipsPerPoint = 20;
// Comes to 15 twips; text that exceeds its room by just that much still counts as fitting.
constexpr double overflowTolerance = 0.75 * twipsPerPoint;

float points(double twips)
{
    return static_cast<float>(twips / twipsPerPoint);
}

// As the object model numbers them; 1 horizontal.
constexpr text::TextDirection directions[] = {text::TextDirection::Horizontal, text::TextDirection::Rotated270,
                                              text::TextDirection::Rotated90,  text::TextDirection::EastAsianVertical,
                                              text::TextDirection::Stacked,    text::TextDirection::Mongolian};

// Reads the style, lets the function change it, writes it back.
template<class Change>
HRESULT changeStyle(text::TextBody* body, Change&& change)
{
    if (!body)
        return E_FAIL;
    // A copy, so the fields that the function leaves alone go back with the values they had.
    text::FrameStyle style = body->frameStyle();
    change(style);
    return body->setFrameStyle(style);
}

} // namespace

int TextFrame::hasText() const
{
    // A missing body answers false here, not mixed as in anchor().
    return triState(m_body && m_body->hasText());
}

TextRange TextFrame::textRange() const
{
    return m_body ? TextRange(m_body, 0, m_body->length()) : TextRange();
}

int TextFrame::anchor() const
{
    return m_body ? m_body->frameStyle().anchor : TriMixed;
}

HRESULT TextFrame::setAnchor(int anchor)
{
    // The valid numbers have a gap: 2 lies between top and middle and is refused, so a plain range
    // check would not do.
    if (anchor != AnchorTop && anchor != AnchorMiddle && anchor != AnchorBottom)
        return E_INVALIDARG;
    return changeStyle(m_body, [anchor](text::FrameStyle& style) { style.anchor = anchor; });
}

int TextFrame::horizontalAnchor() const
{
    return triState(m_body && m_body->frameStyle().isCentered);
}

HRESULT TextFrame::setHorizontalAnchor(bool centred)
{
    return changeStyle(m_body, [centred](text::FrameStyle& style) { style.isCentered = centred; });
}

int TextFrame::orientation() const
{
    if (!m_body)
        return TriMixed;
    // The place in the table gives the number: Rotated270 stands at index 1 and answers 2.
    const auto found = std::find(std::begin(directions), std::end(directions), m_body->frameStyle().direction);
    return static_cast<int>(found - std::begin(directions)) + 1;
}

HRESULT TextFrame::setOrientation(int orientation)
{
    // Keeps the index orientation - 1 inside the table, which is read without a further check.
    if (orientation < 1 || orientation > static_cast<int>(std::size(directions)))
        return E_INVALIDARG;
    return changeStyle(m_body,
                       [orientation](text::FrameStyle& style) { style.direction = directions[orientation - 1]; });
}

int TextFrame::autoSize() const
{
    return m_body ? m_body->frameStyle().fit : TriMixed;
}

HRESULT TextFrame::setAutoSize(int fit)
{
    if (fit < FitNone || fit > FitShrinkText)
        return E_INVALIDARG;
    return changeStyle(m_body, [fit](text::FrameStyle& style) { style.fit = fit; });
}

float TextFrame::marginLeft() const
{
    return m_body ? points(m_body->frameStyle().margins.left()) : 0;
}

float TextFrame::marginTop() const
{
    return m_body ? points(m_body->frameStyle().margins.top()) : 0;
}

float TextFrame::marginRight() const
{
    return m_body ? points(m_body->frameStyle().margins.right()) : 0;
}

float TextFrame::marginBottom() const
{
    return m_body ? points(m_body->frameStyle().margins.bottom()) : 0;
}

HRESULT TextFrame::setMargins(float left, float top, float right, float bottom)
{
    // Rounds to whole twips, so that whole twips read as points come back unchanged: 144 twips
    // read as 7.2 and are written as 144, despite the float between.
    const auto twips = [](float points) { return std::round(points * twipsPerPoint); };
    return changeStyle(m_body, [&](text::FrameStyle& style) {
        style.margins = {twips(left), twips(top), twips(right), twips(bottom)};
    });
}

int TextFrame::wordWrap() const
{
    return triState(m_body && m_body->frameStyle().wraps);
}

HRESULT TextFrame::setWordWrap(bool wrap)
{
    return changeStyle(m_body, [wrap](text::FrameStyle& style) { style.wraps = wrap; });
}

int TextFrame::columnCount() const
{
    // No valid count is 0, so 0 tells that there is no body.
    return m_body ? m_body->frameStyle().columns : 0;
}

HRESULT TextFrame::setColumnCount(int count)
{
    if (count < 1 || count > 16)
        return E_INVALIDARG;
    return changeStyle(m_body, [count](text::FrameStyle& style) { style.columns = count; });
}

int TextFrame::overflows() const
{
    if (!m_body)
        return TriFalse;
    const text::TextLayout& layout = m_body->layout();
    const QSizeF needed = layout.textRectangle().size();
    const QSizeF room = layout.frameRectangle().size();
    // Lines of vertical text follow each other across the width, so there the width runs out
    // first. With 300 twips needed and 285 of room the difference is 15, which is not yet an
    // overflow.
    const double more = layout.isVertical() ? needed.width() - room.width() : needed.height() - room.height();
    return triState(more > overflowTolerance);
}
