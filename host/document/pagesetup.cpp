/*
 * Reads and changes the page size, which callers give in points and the file states in EMU at
 * p:sldSz of the main part. Width, height and kind are all set through setSize, which checks the
 * range, writes the size and has PageScale fit the content in the same change. The scale mode is
 * only remembered, so it must be set before the size it is meant for.
 */
#include "host/document/pagesetup.h"

#include "host/document/pagescale.h"
#include "host/document/presentation.h"
#include "host/package/journal.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr double emuPerPoint = 12700;
constexpr float smallestSide = 72;
constexpr float largestSide = 4032;

struct Kind {
    int code;
    float width;
    float height;
};

// The 4:3 page must stay first, as setSize compares with kinds[0] to write its type.
constexpr Kind kinds[] = {{1, 720, 540}, {101, 960, 540}, {102, 414, 736}};

bool isSame(float a, float b)
{
    return std::abs(a - b) < 0.05f;
}

pugi::xml_node sizeNode(const _Presentation& presentation)
{
    const package::Part* main = presentation.package().mainPart();
    return main ? main->root().child("p:sldSz") : pugi::xml_node();
}

// Files may state anything; 0 stays, and says that there is no size.
float sideOf(const _Presentation& presentation, const char* name)
{
    // 457200 EMU are 36 points and read as 72, the smallest side. A missing node or attribute
    // gives 0.
    const float points = float(sizeNode(presentation).attribute(name).as_llong() / emuPerPoint);
    return points <= 0 ? 0 : std::clamp(points, smallestSide, largestSide);
}

} // namespace

PageSetup::PageSetup(_Presentation& presentation)
    : m_presentation(presentation)
{
}

HRESULT PageSetup::getWidth(float* points) const
{
    if (!points)
        return E_POINTER;
    if (m_presentation.isClosed())
        return E_FAIL;
    *points = width();
    return S_OK;
}

HRESULT PageSetup::getHeight(float* points) const
{
    if (!points)
        return E_POINTER;
    if (m_presentation.isClosed())
        return E_FAIL;
    *points = height();
    return S_OK;
}

float PageSetup::width() const
{
    return sideOf(m_presentation, "cx");
}

float PageSetup::height() const
{
    return sideOf(m_presentation, "cy");
}

int PageSetup::kind() const
{
    // Width and height are not interchangeable: 720 x 540 is kind 1, but 540 x 720 is custom.
    for (const Kind& kind : kinds)
        if (isSame(width(), kind.width) && isSame(height(), kind.height))
            return kind.code;
    return CustomKind;
}

HRESULT PageSetup::setScaleMode(ScaleMode mode)
{
    if (mode != ScaleMode::Fit && mode != ScaleMode::KeepFullBleed)
        return E_INVALIDARG;
    m_scaleMode = mode;
    return S_OK;
}

HRESULT PageSetup::setSize(float width, float height)
{
    if (m_presentation.isClosed())
        return E_FAIL;
    const auto isLegal = [](float side) { return side >= smallestSide && side <= largestSide; };
    if (!isLegal(width) || !isLegal(height))
        return E_INVALIDARG;
    if (isSame(width, this->width()) && isSame(height, this->height()))
        return S_FALSE;
    return m_presentation.transactionTool().change([&] {
        package::Journal& journal = m_presentation.journal();
        // Must be read before the attributes are written, since width() and height() read the
        // tree; later, old and new would be equal and nothing would be scaled.
        const QSizeF old(this->width(), this->height());
        const pugi::xml_node size = journal.ensure(m_presentation.package().mainPart()->root(), "p:sldSz");
        journal.setAttribute(size, "cx", std::llround(width * emuPerPoint));
        journal.setAttribute(size, "cy", std::llround(height * emuPerPoint));
        // By now kind() sees the new size.
        if (kind() == kinds[0].code)
            journal.setAttribute(size, "type", "screen4x3");
        else
            journal.removeAttribute(size, "type");
        // Without an old size there is no ratio, so the content stays as it is.
        if (!old.isEmpty())
            PageScale(m_presentation, old, QSizeF(width, height), m_scaleMode).run();
        return S_OK;
    });
}

HRESULT PageSetup::setWidth(float points)
{
    // If the file states no size, the other side is 0 here, and setSize answers E_INVALIDARG.
    return setSize(points, height());
}

HRESULT PageSetup::setHeight(float points)
{
    return setSize(width(), points);
}

HRESULT PageSetup::setKind(int code)
{
    for (const Kind& kind : kinds)
        if (kind.code == code)
            return setSize(kind.width, kind.height);
    return E_INVALIDARG;
}
