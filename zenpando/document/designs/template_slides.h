// The look of a template's slide for a slide of the user, where the template is a presentation that is open beside his.
// Everything that changes the slide stands inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <QMap>
#include <QRectF>
#include <QString>

class Design;
class _Presentation;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

struct TemplateSlide {
    int design = 1;    // its number in the template
    QString slideKind; // "title", "sectionTitle", "contents", "endPage": the slide takes the design's layout for it
    QString backgroundKind; // "general", "frame", "leftRight" ...; empty: the master's background
    bool takesDesign = true;
    bool replacesPlaceholders = true; // by ordinary shapes with the same content
    bool keepsBackground = false;     // when the template has none of the wanted kind
    bool skipsSameTemplate = false;   // a slide that follows this template already stays as it is
};
// Backgrounds of a kind need the module's beautify operations: E_FAIL without them.
HRESULT applyTemplateSlide(_Presentation* presentation, _Slide* slide, _Presentation* source,
                           const TemplateSlide& choice);
// The design alone, with the layout for the kind of slide.
HRESULT applyTemplateDesign(_Presentation* presentation, _Slide* slide, _Presentation* source,
                            const TemplateSlide& choice);

// The presentation's design that is a copy of this one; null without one.
Design* findMatchingDesign(_Presentation* presentation, const Design* design);

// Where the slide's placeholders stand, by their ids. Points.
QMap<int, QRectF> placeholderFrames(_Slide* slide);
HRESULT restoreFrames(_Slide* slide, const QMap<int, QRectF>& frames);

// Slides whose designs come from one template and look alike get one of them, so that no copy for each slide is left.
HRESULT mergeDuplicateDesigns(_Presentation* presentation);

} // namespace BEAUTIFYDOCUMENT
