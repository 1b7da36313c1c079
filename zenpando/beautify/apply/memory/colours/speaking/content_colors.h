// The colours with which somebody has told things apart on a slide: planets, seasons, brands, the bars of a plan with
// their key. Where colours come back on it, they stay as a whole, with whatever shares them; else those that the deck
// hasn't, with what is told apart by them, and what is white among these. What comes back on the slides around is the
// deck's dress and follows each look, as does what has one colour only.
#pragma once

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_things.h"
#include "zenpando/beautify/apply/memory/colours/kept_looks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/page_dress.h"

#include "host/base/result.h"

#include <vector>

class _Slide;

class ContentColors
{
public:
    ContentColors() = default;
    // Before a change. `speaking` and `drawn` keep their colours anyway, and `seen` is the slide in the look that it
    // has.
    ContentColors(const std::vector<colored::Thing>& things, const colored::Dress& dress,
                  const colored::KeptLooks& speaking, const DrawnThings& drawn, _Slide& seen);
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    PageDress m_dress;
    DrawnLooks m_looks;
    colored::KeptLooks m_panels; // in their own hues, also where they turn dark with the page
    colored::KeptLooks m_words;  // in these colours, beside them
};
