// Code and columns of signs whose face of one width comes from their layout. In that of another look they would lose
// their indents and columns.
#pragma once

#include "host/base/result.h"

#include <QHash>
#include <QString>

class _Slide;

class FixedWidthTexts
{
public:
    explicit FixedWidthTexts(_Slide& slide); // as it is before the change

    HRESULT keep(_Slide& slide) const; // after it, inside the caller's step, before lines are compared

private:
    QHash<int, QString> m_faces; // by the ids of shapes
};
