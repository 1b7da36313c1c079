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

    // Where letters shared one size before a design has reached some of them.
    void takeSizesFrom(const TablesInPlace& earlier);
    HRESULT keep(_Slide& slide) const; // inside the caller's step: with letters of another size

private:
    struct Rows {
        std::vector<float> heights;
        QRectF frame; // as it is painted
        int brokenWords = 0;
        int lines = 0;
        int headLines = 0;       // of the first row; one that begins with what belongs to the line above counts twice
        OwnLetters letters = {}; // of the cell with most of them
        float spacing = 0;       // of its lines
        float size = 0;          // that all letters share
        bool isTorn = false;     // a design has given some of them its own
    };
    static Rows rowsOf(Shape& shape);
    static HRESULT keepHead(Shape& shape, const Rows& before);
    static HRESULT enlarge(Shape& shape, const Rows& before);
    static HRESULT keepSpacing(Shape& shape, const Rows& before);
    static HRESULT shrink(Shape& shape, const Rows& before, std::optional<double> smallest);

    QHash<int, Rows> m_tables; // by the ids of their shapes
};
