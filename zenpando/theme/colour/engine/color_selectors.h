// A selector decides the new colours of one fill, line or run of text. It is made from the present ones and writes
// nothing.
#pragma once

#include "zenpando/theme/colour/engine/huecolormap.h"

#include <memory>

namespace theme_color
{

struct ColorFillRecord {
    ColorDataList colors; // one, or a gradient's stops by position
    bool changed = false;
    bool replaceColors = false; // else the fill's own colours only get the theme colours and brightnesses

    drawing::Fill appliedTo(drawing::Fill fill, FillPart part) const;
};

class IShapeColorSelector
{
public:
    IShapeColorSelector(const SchemeColorInterpreterEx& scheme, FillPart part, ColorDataList colors);
    virtual ~IShapeColorSelector() = default;

    virtual ColorFillRecord selectContrastColor(const ColorClusters& ground) const = 0;
    virtual ColorFillRecord selectIndex(const ColorClusters& ground, int index) const = 0; // 0 = its present one
    ColorFillRecord applyHueMap(const HueToIndex& hueToIndex) const;
    virtual bool needsChange() const;

    const ColorDataList& colors() const { return m_colors; }
    float contrastOn(const ColorClusters& ground) const;
    // The preferred theme colour when it stands out enough in the present brightness, else the better of the two.
    int chooseByContrast(const ColorClusters& ground, int preferred, int fallback, float threshold) const;

    bool recolour = true; // also what has theme colours already
    bool keepBrightness = false;
    bool startAtZero = true;

protected:
    float threshold() const { return minimumContrast(m_part); }
    void setIndex(ColorData& color, int index) const; // with that theme colour's own red, green and blue
    void searchBrightness(ColorData& color, const ColorClusters& ground) const;
    float indexContrast(int index, const ColorClusters& ground) const;

    const SchemeColorInterpreterEx& m_scheme;
    FillPart m_part;
    ColorDataList m_colors;
};

// Null for all but plain fills and gradients.
std::unique_ptr<IShapeColorSelector> createColorSelector(const drawing::Fill& fill,
                                                         const SchemeColorInterpreterEx& scheme, FillPart part);

// Coloured words in one text stay coloured, and apart from each other. The same hue on the same ground always gets the
// same colour.
class TextSolidHighlightSelector
{
public:
    TextSolidHighlightSelector(const SchemeColorInterpreterEx& scheme, int hueCount, ColorModMap& colorModMap);

    ColorFillRecord selectContrastColor(const IShapeColorSelector& run, const ColorClusters& ground);

private:
    ColorData highlightFor(ColorData color, QRgb ground);

    const SchemeColorInterpreterEx& m_scheme;
    int m_hueCount;
    int m_highlightIndex = 0;
    ColorModMap& m_colorModMap;
};

} // namespace theme_color
