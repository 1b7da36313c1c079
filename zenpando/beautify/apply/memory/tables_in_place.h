// Tables get higher in wider letters. They may not leave the page for that, nor grow over what stands below them.
#pragma once

#include "host/base/result.h"

#include <QHash>
#include <QRectF>

#include <vector>

class Table;
class _Slide;

class TablesInPlace
{
public:
    explicit TablesInPlace(_Slide& slide);

    HRESULT keep(_Slide& slide) const; // inside the caller's step: with smaller letters

private:
    struct Rows {
        std::vector<float> heights;
        QRectF frame; // as it is painted
        int brokenWords;
    };
    static Rows rowsOf(const Table& table);
    static HRESULT shrink(Table& table, const Rows& before);

    QHash<int, Rows> m_tables; // by the ids of their shapes
};
