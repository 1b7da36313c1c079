// Applies that have no body yet. Whoever writes one deletes it here; the file goes with the last.
#include "zenpando/beautify/info/kbeautifyoperations.h"

HRESULT KBeautifyOperations::applyLayoutFromTemplateFile(_Presentation&, _Slide&, const LayoutSource&,
                                                         const LayoutChoice&)
{
    return E_FAIL;
}

HRESULT KBeautifyOperations::changeDiagramStyle(_Presentation&, _Slide&, const LayoutSource&, DiagramChoice&)
{
    return E_FAIL;
}

HRESULT KBeautifyOperations::changeDiagramItemCount(_Presentation&, _Slide&, const LayoutSource&, DiagramChoice&)
{
    return E_FAIL;
}

HRESULT KBeautifyOperations::applySlideBackground(_Presentation&, _Presentation&, _Slide&, const QString&,
                                                  const QMap<int, QRectF>&, int)
{
    return E_FAIL;
}
