// Cards that the user has told apart by their colours, as three questions in blue, green and red. A template in the
// deck's own look has one accent for all that it lays beside their words: each takes that of its card again.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"

#include <QString>

#include <map>

class _Slide;

class ItemColors
{
public:
    explicit ItemColors(_Slide& slide); // as it is before the change
    HRESULT keep(_Slide& slide) const;

private:
    std::map<QString, drawing::Color> m_colors; // by the words on the cards
};
