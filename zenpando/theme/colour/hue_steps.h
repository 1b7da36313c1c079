// The art of a master or layout in shades of one hue, by several names of its theme, which may have as many hues in
// the next one: steps in pale blues beside a dark blue band would be brick, lime and green.
#pragma once

#include "host/base/result.h"

#include <QRgb>

#include <vector>

class Shape;
class _Master;

namespace theme_color
{

class HueSteps
{
public:
    explicit HueSteps(_Master& master); // made before anything of it has other names

    // Where they have other hues by now, they become shades of the darkest one. Stands inside the caller's step.
    HRESULT keep() const;

private:
    struct Piece {
        Shape* shape;
        std::vector<QRgb> colors; // of its fill
    };
    using Art = std::vector<Piece>; // of one page, from the darkest
    static HRESULT keep(const Art& art);

    std::vector<Art> m_pages;
};

} // namespace theme_color
