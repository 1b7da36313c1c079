// What document/ needs of the fitting of tables, which stands further up. It hands itself in while the module is
// loaded; else tableFitting() is null, and tables are only stretched.
#pragma once

#include "host/base/result.h"

class QRectF;
class Shape;

class ITableFitting
{
public:
    virtual ~ITableFitting() = default;

    // Inside the caller's step. Texts take letters and margins with which the table fits the room, in points.
    virtual HRESULT fitInto(Shape& table, const QRectF& room) = 0;
};

ITableFitting* tableFitting();
void setTableFitting(ITableFitting* fitting); // null takes it back
