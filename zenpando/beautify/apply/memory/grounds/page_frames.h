// A strong page around a white sheet that holds all else: of such a page only a frame is seen. On a light one the sheet
// would be a grey box.
#pragma once

#include "host/base/result.h"

#include <QRgb>

#include <optional>

class _Slide;

class PageFrame
{
public:
    explicit PageFrame(_Slide& slide); // before a change
    HRESULT keep(_Slide& slide) const; // in a strong colour of the new look, before its shapes are looked at

private:
    std::optional<int> m_sheet;
    QRgb m_color = 0; // of the page
};
