// What those below the tables need of their fitting. It hands itself in while the module is loaded; else tableFitting()
// is null, and tables are only stretched.
#pragma once

#include "host/base/result.h"

class QRectF;
class QSizeF;
class Shape;

class ITableFitting
{
public:
    virtual ~ITableFitting() = default;

    // Inside the caller's step. Texts take letters and margins with which the table fits the room, in points.
    virtual HRESULT fitInto(Shape& table, const QRectF& room) = 0;
    // What it would take with the smallest good letters, as services count: 3.525 for a point. Nothing is edited.
    virtual QSizeF smallestSize(Shape& table) = 0;
};

ITableFitting* tableFitting();
void setTableFitting(ITableFitting* fitting); // null takes it back
