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

HRESULT KBeautifyOperations::applyDiagramSchemeColorId(_Presentation&, _Slide&, const QString&, const QString&,
                                                       const QStringList&)
{
    return E_FAIL;
}

HRESULT KBeautifyOperations::applySchemeColorIds(Shape&, const QStringList&)
{
    return E_FAIL;
}

HRESULT KBeautifyOperations::recolorTimelineSlide(_Slide&, const QString&, const QStringList&)
{
    return E_FAIL;
}

HRESULT KBeautifyOperations::applyTimelineEmphasis(_Presentation&, _Slide&, const QStringList&, const QString&,
                                                   const QStringList&, QVector<int>&)
{
    return E_FAIL;
}

HRESULT KBeautifyOperations::applyTimelineAnimation(_Presentation&, _Slide&, const QStringList&, const QString&)
{
    return E_FAIL;
}
