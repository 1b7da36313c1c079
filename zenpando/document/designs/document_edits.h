// Changes of slides that features make for the user. Each is one step in his list, or nothing at all. Slide numbers
// count from 1, positions from 0.
#pragma once

#include "zenpando/core/services/ibeautifyoperations.h"

#include "host/base/result.h"

#include <QSize>

class CustomLayout;
class SlideRange;
class _Presentation;
struct KMatchTemplateInfo;

namespace BEAUTIFYDOCUMENT
{

// One of ScreenType. S_FALSE: the slides have that form.
HRESULT setPresentationScreenType(_Presentation* presentation, int screenType);

HRESULT changeSlidesLayout(_Presentation* presentation, const SlideRange& slides, int layoutId);
// The new slide is selected.
HRESULT insertNewSlideWithLayout(_Presentation* presentation, int position, int layoutId,
                                 SlideRange* inserted = nullptr);

// These answer E_FAIL while the module's beautify operations are not there.
HRESULT applyIntelligentLayout(_Presentation* presentation, int number, const LayoutSource& file,
                               const LayoutChoice& choice);
enum class DiagramChange { Style, ItemCount };
// "choice.format" tells afterwards what was decided.
HRESULT changeDiagramStyleOrNum(_Presentation* presentation, int number, DiagramChange change, const LayoutSource& file,
                                DiagramChoice& choice);
HRESULT insertNewSlideFromFile(_Presentation* presentation, int position, const NewSlidesChoice& choice,
                               SlideRange* inserted = nullptr);

LayoutSource layoutSource(const KMatchTemplateInfo& record);
LayoutChoice layoutChoice(const KMatchTemplateInfo& record, bool takesDesign);
// What the selected slide, or the given one, would look like in the layout. The path of a picture; empty when it can't
// be had. Layouts for another screen type (0: for any) are shown in their own size.
QString previewIntelligentLayout(const KMatchTemplateInfo& record, int screenType, bool takesDesign, const QSize& size,
                                 const SlideRange& slides = {});

} // namespace BEAUTIFYDOCUMENT
