// White signs on coloured discs. Signs and discs find their new colours one after the other, so that a sign may have
// got an accent for a disc that was to be white, and isn't any more.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <QRgb>

#include <vector>

class _Slide;

class WhiteSigns
{
public:
    explicit WhiteSigns(const std::vector<colored::Thing>& things); // before a change
    // When all else has its colours: white again, or dark where that would be lost.
    HRESULT keep(_Slide& slide) const;

private:
    struct Sign {
        int shape;
        int disc;
        QRgb color;
        float contrast; // to its disc
    };
    std::vector<Sign> m_signs;
};
