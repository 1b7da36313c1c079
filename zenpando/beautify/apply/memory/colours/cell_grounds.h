// Cells in a colour, as the heads of tables have one, go on bearing their words: where the new colour comes too near to
// these, it takes another shade.
#pragma once

#include "host/base/result.h"

#include "zenpando/document/shapes/text_colors.h"

#include "host/drawing/color.h"

#include <map>
#include <vector>

class Shape;
class _Slide;

class CellGrounds
{
public:
    explicit CellGrounds(_Slide& slide); // before a change, in the look that it has
    HRESULT keep(_Slide& slide) const;   // when all has its colours but the words

    // The colours that cells had before another shade was needed, so that each next change starts from these.
    static HRESULT giveBack(_Slide& slide);
    static HRESULT note(Shape& table, int cell, const drawing::Fill& corrected, const drawing::Fill& own); // from 1

private:
    struct Cell {
        QRgb ground = 0;                        // 0: in no plain colour
        BEAUTIFYDOCUMENT::TextRuns pickedWords; // in colours that were given by hand
        QRgb ofItsHue = 0;                      // words that may take a shade of the new colour, or stay
    };
    struct Cells {
        std::vector<Cell> all;
        std::map<QRgb, QRgb> words;             // on each ground, those that stand out most
        std::map<QRgb, drawing::Color> ofTheme; // and those of them that will follow it
    };
    std::map<int, Cells> m_tables; // by shape
};
