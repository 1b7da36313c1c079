#pragma once

#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/presentation.h"

// Changes the diagram with this key wholly or not at all, inside the caller's step. E_FAIL when there is none.
inline HRESULT editDiagram(_Slide& slide, const QString& diagramKey,
                           const std::function<HRESULT(const KBeautifySlide&, KPandoBeautifyUnit&)>& edit)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    KPandoBeautifyUnit* diagram = units.findUnitByKey(diagramKey, true);
    return diagram ? slide.presentation().transactionTool().change([&] { return edit(units, *diagram); }) : E_FAIL;
}
