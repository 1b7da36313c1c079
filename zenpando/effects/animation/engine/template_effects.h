// Copies of a template's effects on the user's shapes, in colours that suit these.
#pragma once

#include "zenpando/effects/animation/engine/effect_behaviours.h"

#include <optional>

enum class EffectColours {
    Template, // as the template has them
    OfShape,  // fill, line and text end in the shape's own colours
    Given
};

// At the end of the main sequence. Null when there is nothing to copy.
AnimationEffect* addTemplateEffect(_Slide* slide, animation::Trigger trigger, EffectColours colours,
                                   const AnimationEffect* templateEffect, drawing::AbstractShape* shape);
// What every copy goes through. A given colour goes to the part that the mask mode names for the shape's kind.
void finishTemplateEffect(AnimationEffect* effect, drawing::AbstractShape* shape, animation::Trigger trigger,
                          EffectColours colours, const drawing::Color& given = {}, int maskMode = 0);

int effectColourMask(const QString& unitSubType, const QString& unitType, int maskMode); // ColourPart or 0
void applyOwnColoursToEffect(AnimationEffect* effect, drawing::AbstractShape* shape);
// What has no colour keeps the effect's.
HRESULT setEffectColours(AnimationEffect* effect, const std::optional<drawing::Color>& line,
                         const std::optional<drawing::Color>& fill, const std::optional<drawing::Color>& text);
