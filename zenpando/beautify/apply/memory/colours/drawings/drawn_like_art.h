// What somebody has drawn by hand in the colour of a strip that goes on in a picture. It follows the deck as that strip
// does, and where the strip has to stay with its picture, the drawing stays with both.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include "host/base/result.h"

#include <QRgb>

#include <map>
#include <vector>

class _Slide;

class DrawnLikeArt
{
public:
    explicit DrawnLikeArt(const std::vector<colored::Thing>& things);    // before a change
    HRESULT keep(_Slide& slide, const std::vector<QRgb>& staying) const; // colours of strips, when all have theirs

private:
    std::map<QRgb, colored::KeptLooks> m_things; // by their colours
};
