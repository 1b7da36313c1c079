// A text with formulas is shown by the picture that its file keeps of it, which another frame would stretch.
#pragma once

#include "host/base/result.h"

#include <QHash>
#include <QSizeF>

class _Slide;

class FormulaFrames
{
public:
    explicit FormulaFrames(_Slide& slide);
    HRESULT keep(_Slide& slide) const; // inside the caller's step: each as large as before, in its new place

private:
    QHash<int, QSizeF> m_sizes; // by the ids of the texts
};
