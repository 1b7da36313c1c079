// Tables get higher in wider letters. They may not leave the page for that, nor grow over what stands below them. In
// narrower ones they go on filling their rows.
#pragma once

#include "zenpando/beautify/apply/memory/words/own_letters.h"

#include "host/base/result.h"

#include <QHash>
#include <QRectF>

#include <optional>
#include <vector>

class Shape;
class _Slide;

class TablesInPlace
{
public:
    explicit TablesInPlace(_Slide& slide);

    HRESULT keep(_Slide& slide) const; // inside the caller's step: with letters of another size

private:
    struct Rows {
        std::vector<float> heights;
        QRectF frame; // as it is painted
        int brokenWords;
        int lines;
        OwnLetters letters; // of the cell with most of them
        float spacing;      // of its lines
    };
    static Rows rowsOf(Shape& shape);
    static HRESULT enlarge(Shape& shape, const Rows& before);
    static HRESULT keepSpacing(Shape& shape, const Rows& before);
    static HRESULT shrink(Shape& shape, const Rows& before, std::optional<double> smallest);

    QHash<int, Rows> m_tables; // by the ids of their shapes
};
