/*
 * Turns a slide number into a slide and passes the question or change on, mostly to the beautify
 * operations, which take the slide itself. Slide and operations are looked up anew on every call
 * and nothing is kept here, so a number means whatever slide stands there at that moment.
 */
#include "zenpando/document/slides/slide_operations.h"

#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

namespace BEAUTIFYDOCUMENT
{

QString slideTypeAt(_Presentation* presentation, int number)
{
    return slideTypeOf(getSlideByIndex(presentation, number));
}

// The units are built for this one question, and they have to be before a key can be found. A key
// that names no unit gives false, the same answer as a unit that doesn't use the source format.
bool unitUsesSourceFormatAt(_Presentation* presentation, int number, const QString& unitKey)
{
    KBeautifySlide slide(getSlideByIndex(presentation, number));
    slide.buildUnits();
    KPandoBeautifyUnit* unit = slide.findUnitByKey(unitKey, false);
    return unit && unit->isUseSourceFormatApply();
}

// A null out is a failure, too, and is found before the operations are called.
HRESULT slideDiagramInfoAt(_Presentation* presentation, int number, const QString& unitKey, QVariantMap* out)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    IBeautifyOperations* operations = beautifyOperations();
    return slide && operations && out ? operations->getSlideDiagramInfo(*slide, unitKey, *out) : E_FAIL;
}

// Nothing is reported on failure: without slide or operations the list stays as it was.
void slideMatchInfoAt(_Presentation* presentation, int number, QVariantList& out)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    if (IBeautifyOperations* operations = beautifyOperations(); slide && operations)
        operations->buildSlideMatchInfo(*slide, out);
}

void slideDiagramMatchInfoAt(_Presentation* presentation, int number, QVariantMap& out)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    if (IBeautifyOperations* operations = beautifyOperations(); slide && operations)
        operations->getTextSlideBeautifyInfo(*slide, out);
}

// The presentation is dereferenced only after a slide was found in it.
HRESULT applyUnitSchemeColorAt(_Presentation* presentation, int number, const QString& unitKey, const QString& schemeId,
                               const QStringList& colors)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    IBeautifyOperations* operations = beautifyOperations();
    return slide && operations ? operations->applyDiagramSchemeColorId(*presentation, *slide, unitKey, schemeId, colors)
                               : E_FAIL;
}

HRESULT applyTimelineColorsAt(_Presentation* presentation, int number, const QString& schemeId,
                              const QStringList& colors)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    IBeautifyOperations* operations = beautifyOperations();
    return slide && operations ? operations->recolorTimelineSlide(*slide, schemeId, colors) : E_FAIL;
}

} // namespace BEAUTIFYDOCUMENT
