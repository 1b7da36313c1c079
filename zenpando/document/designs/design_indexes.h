// Which templates a presentation was made with, as pages and services want to know it: so they match new designs to
// the old ones, and offer none twice. A template's key is its category and its index, joined by '*'.
#pragma once

#include "zenpando/document/base/template_tags.h"

#include "host/base/result.h"

#include <QVariantList>
#include <QVariantMap>

class SlideBase;
class _Presentation;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// "cat", "tdx" and more of the slide with this number, from 1. E_FAIL when it comes from no template.
HRESULT slideTemplateInfo(_Presentation* presentation, int number, QVariantMap* out);

// That of the design of the slide with this number, else the slide's own. E_FAIL without such a slide.
HRESULT collectSlidesTemplateCatIdx(_Presentation* presentation, int number, TemplateName* out);
// As the first title or body placeholder of the page tells it; empty without one.
TemplateName placeholderTemplateCatIdx(SlideBase* page);
// Which slide of which template: category, index and the slide's own number there, joined by '_'.
QString slideTemplateKey(_Slide* slide);

// Each key once, where it was seen last.
HRESULT collectDesignTemplateCatIdx(_Presentation* presentation, QVariantList* keys);
// Each key once, where it was seen first; that of the slide with the given number, where that slide stands.
HRESULT collectUsedTemplateCatIdx(_Presentation* presentation, int relatedSlide, QVariantList* keys);

// "slide", "slideDesignIdxs" and "designs": which design each slide has, and which template each design.
HRESULT buildSlideDesignIndexes(_Presentation* presentation, _Slide* slide, QVariantMap* out);
// The same as if the slide were alone in its presentation.
HRESULT buildSingleDesignIndexes(_Slide* slide, QVariantMap* out);

} // namespace BEAUTIFYDOCUMENT
