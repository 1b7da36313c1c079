// What was to be seen on a slide stays in sight when its ground changes.
#pragma once

#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/visible_shapes.h"

#include <functional>
#include <vector>

namespace theme_color
{

// How far all that is on the slide stood out. Taken before a change of colours, theme or look.
struct FormerLook {
    explicit FormerLook(_Slide& slide)
        : shapes(slide)
        , texts(slide)
    {
    }

    BEAUTIFYDOCUMENT::ShapeContrasts shapes;
    BEAUTIFYDOCUMENT::TextContrasts texts;
};

// Shapes, then pictures of drawings on a see-through ground and embedded objects, then texts. Stands inside the
// caller's step.
HRESULT keepInSight(_Slide& slide, const FormerLook& before);
// Around a change of the designs that slides share: of what is on the slides only texts take other colours, and
// embedded objects get paper.
HRESULT changeReadably(const std::vector<_Slide*>& slides, const std::function<HRESULT()>& change);

} // namespace theme_color
