// Tables whose white and greys somebody has picked: on a page that turns dark they would be a glaring box. Their cells
// take shades of the page then, and the lines around them its colour for letters; so do dark ones on a page that turns
// light. Pale cells go along, also among clear ones, through which the page is seen.
#pragma once

#include "host/base/result.h"

#include <QSet>

class _Slide;

class GreyCells
{
public:
    explicit GreyCells(_Slide& slide); // before a change
    HRESULT follow(_Slide& slide) const;

    static HRESULT giveBack(_Slide& slide); // what was picked, for the next look

private:
    bool m_wasLight;       // by its theme
    QSet<int> m_following; // tables on a page that was dark already
    QSet<int> m_onDark;    // as it was painted
};
