// A title that is hardly larger than the text, and is told from it by a coloured bar of its design. Where the new look
// has none, it has that look's colour instead.
#pragma once

#include "host/base/result.h"

#include <vector>

class _Slide;
struct SlideInLook;

class TitleBar
{
public:
    explicit TitleBar(_Slide& slide); // as it is before the change

    // After it, inside the caller's step, when all words can be read: texts that had one colour have been given one.
    HRESULT follow(_Slide& slide) const;

private:
    bool m_isNeeded;
};

// Titles of a deck that stood out by such a bar, and have lost it, are as bold as those of the new look, and as large
// if all of them fit. Inside the caller's step.
HRESULT strengthenTitlesWithoutBar(const std::vector<SlideInLook>& slides);
