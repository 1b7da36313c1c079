// Filters that change the colours of a picture, never its opacity.
#pragma once

#include "zenpando/document/pictures/filters/kfilter_base.h"

#include <QColor>

class KFilter_Contrast : public KFilter_Base
{
public:
    // -127 to 127: above 0 the range of colours is stretched, below 0 it is narrowed.
    explicit KFilter_Contrast(int contrast)
        : m_contrast(contrast)
    {
    }

    HRESULT beginApply(QImage& image, const QRect& rect) override;
    bool isPixelFilter() const override { return true; }

private:
    int m_contrast;
};

// Mixes one colour into all others. Its opacity tells how much.
class KFilter_ColorMask : public KFilter_Base
{
public:
    explicit KFilter_ColorMask(const QColor& color)
        : m_color(color.rgba())
    {
    }

    bool isPixelFilter() const override { return true; }
    void filterPixel(int& alpha, int& red, int& green, int& blue) const override;

private:
    QRgb m_color;
};

class KFilter_HueModifier : public KFilter_Base
{
public:
    KFilter_HueModifier(int degrees, int saturationPercent, int lightnessPercent)
        : m_hueShift(degrees / 360.0)
        , m_saturationShift(saturationPercent / 100.0)
        , m_lightnessShift(lightnessPercent / 100.0)
    {
    }

    void setRelativeHue(bool relative) { m_relativeHue = relative; } // false: all get that hue

    bool isPixelFilter() const override { return true; }
    void filterPixel(int& alpha, int& red, int& green, int& blue) const override;

private:
    double m_hueShift;
    double m_saturationShift;
    double m_lightnessShift;
    bool m_relativeHue = true;
};
