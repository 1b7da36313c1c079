// Tables that a style paints in one colour of the theme. Where a new theme has a loud one in the place of a grey, or
// the hue in which cells are marked or figures warn, they take the same style in another of its colours.
#pragma once

#include "host/base/result.h"

#include <QColor>

#include <map>

class _Slide;

class StyledTables
{
public:
    explicit StyledTables(_Slide& slide); // before a change
    HRESULT keep(_Slide& slide) const;    // when what says something by its colour has it again

    static HRESULT giveBack(_Slide& slide); // the user's style, for the next look

private:
    std::map<int, QRgb> m_colors; // by shape
    bool m_isGrey;                // the deck itself
};
