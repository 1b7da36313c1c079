// Yes in green and no in red among steps in one other colour, as in a flow chart or a calculation.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include <vector>

class _Slide;

namespace colored
{

// Beside each other green and red are told apart in pale and dull shades, too.
Tone toneOfOpposite(QRgb color);
bool isHintOfGreen(QRgb color); // nearly grey, which says as much as green beside this
bool isPaleRedOrOrange(QRgb color);
Tone toneOfOpposite(const Paint& paint); // a theme has dull reds and greens side by side that say nothing

} // namespace colored

class AnswerColors
{
public:
    AnswerColors() = default;
    explicit AnswerColors(const std::vector<colored::Thing>& things); // before a change
    void keep(_Slide& slide) const;                                   // when all has its colours but the words

private:
    bool wouldJoin(_Slide& slide) const;

    colored::KeptLooks m_answers; // with the question
    colored::KeptLooks m_steps;
};
