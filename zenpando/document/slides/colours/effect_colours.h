// The colours in which effects leave the parts of their shapes. Edits stand inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "host/drawing/color.h"

#include <QSet>
#include <QString>

#include <functional>
#include <optional>
#include <vector>

class AnimationEffect;
class Shape;
class _Slide;

enum ColourPart : int { FillPart = 1, LinePart = 2, TextPart = 4 };
// Of several colours the one that stands for them.
std::optional<drawing::Color> ownColor(const Shape& shape, int part);
// The behaviours that colour one of these parts of a shape end with this colour.
HRESULT applyEffectColour(AnimationEffect* effect, int parts, const drawing::Color& colour);

namespace BEAUTIFYDOCUMENT
{

bool givesColors(const AnimationEffect& effect);
std::optional<drawing::Color> effectFill(const AnimationEffect& effect); // that it leaves
// A copy of what another shape had. It leads back to this shape's own colours, and its words can be read meanwhile on
// the ground that they then have.
HRESULT fitEffectColors(AnimationEffect& effect, Shape& shape, Shape& former, QRgb ground);

// Effects that give a shape its own colours back, as after a highlight. Taken before a change of colours.
class ReturningEffects
{
public:
    ReturningEffects() = default;
    explicit ReturningEffects(_Slide& slide);

    // From now on they lead to the colours that the shapes have after it. Shapes are known by their words, so new ones
    // may have taken the effects over.
    HRESULT renew(_Slide& slide) const;

private:
    QSet<QString> m_returning;
};
// The same around one change.
HRESULT recolorWithEffects(const std::vector<_Slide*>& slides, const std::function<HRESULT()>& change);

} // namespace BEAUTIFYDOCUMENT
