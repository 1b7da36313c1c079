// Rings, arrows and numbers on pictures: these don't change, and nor does what is drawn on them.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

class PictureMarks
{
public:
    PictureMarks(const std::vector<colored::Thing>& things, const colored::Dress& dress, _Slide& slide);

    bool isOne(const colored::Thing& thing) const;
    // Words in the colour of their frame, on white or the like: on a dark ground they would be pale.
    bool isFramedNote(const colored::Thing& thing) const;
    const std::vector<QRgb>& colors() const { return m_colors; } // of rings and pointers

private:
    std::vector<const colored::Thing*> m_found;
    std::vector<QRgb> m_colors;
};
