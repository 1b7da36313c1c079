// Texts that a master and its layouts colour by an accent: what could be read before the page got other colours can
// still be read afterwards.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"
#include "host/drawing/scheme.h"

#include <vector>

class SlideBase;
class _Master;

namespace theme_color
{

drawing::Fill groundOf(SlideBase& page);

class AccentTexts
{
public:
    explicit AccentTexts(_Master& master); // made before the change

    // Where it takes one, a text gets another shade of its accent, or text 1 when no shade can be read. Shades that an
    // earlier call gave go again with colours that don't need them.
    HRESULT keepReadable() const;

private:
    struct Look {
        explicit Look(SlideBase& shown);
        float contrastOf(const drawing::Color& color) const; // on the part of the ground where it is lowest
        drawing::Color readable(const drawing::Color& color, float former) const; // nearly as clear as it was

        SlideBase* page;
        drawing::SchemeColorInterpreter colors;
        std::vector<QRgb> ground;
    };
    std::vector<Look> m_before;
};

} // namespace theme_color
