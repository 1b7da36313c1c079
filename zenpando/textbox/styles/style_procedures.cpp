/*
 * Checks that the box lies on a slide and has text and a kind, and that the style has a typed
 * sample, then leaves the work and the result to a StyleRun.
 */
#include "zenpando/textbox/styles/style_procedures.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/textbox/styles/stylerun.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

HRESULT applyTemplateSlide(Shape& box, SlideBase& styleSlide, const StyleRequest& request)
{
    _Slide* slide = querySlideInterface(&box);
    Shape* sample = findTemplateMainShape(styleSlide);
    const TemplateType type = sample ? templateTypeOf(*sample) : TemplateType::None;
    if (!slide || !box.drawing().hasText() || type == TemplateType::None || request.kind == TextboxKind::None)
        return E_FAIL;
    return StyleRun(box, *slide, type, request).run(styleSlide);
}
