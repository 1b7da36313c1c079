#pragma once

#include "host/base/result.h"

class _Presentation;

// How the content of all pages follows a new size.
enum class ScaleMode : int {
    Fit = 0,          // by the smaller ratio, centred
    KeepFullBleed = 2 // as Fit, but shapes that covered the page on an axis cover it again
};

class PageSetup
{
public:
    explicit PageSetup(_Presentation& presentation);

    static constexpr int CustomKind = 100;

    HRESULT getWidth(float* points) const;
    HRESULT getHeight(float* points) const;
    float width() const; // 0 after closing
    float height() const;
    int kind() const;                           // 1 = 4:3, 101 = 16:9, 102 = phone; others CustomKind
    HRESULT setScaleMode(ScaleMode mode);       // for the next change of size
    HRESULT setSize(float width, float height); // points, 72 to 4032
    HRESULT setWidth(float points);
    HRESULT setHeight(float points);
    HRESULT setKind(int kind); // stores the code and takes its size

private:
    _Presentation& m_presentation;
    ScaleMode m_scaleMode = ScaleMode::Fit;
};
