// Cards below a bar with their heading, in whose hue they are framed or tinted. Where the bar has kept its colour, as a
// red one does that warns, its card keeps its own beside it.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <vector>

class _Slide;

class HeadedCards
{
public:
    explicit HeadedCards(const std::vector<colored::Thing>& things); // before a change
    HRESULT keep(_Slide& slide) const;                               // when all bars have their colours

private:
    enum class Part { Ground, Edge };
    struct Card {
        int shape;
        Part part;
        colored::Paint former;
        int head; // the bar's shape
        QRgb ofHead;
    };
    std::vector<Card> m_cards;
};
