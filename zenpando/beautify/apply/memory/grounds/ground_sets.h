// The pictures behind the pages of a template are often one set: a cover's table with tools on it, and behind all other
// slides a sheet on the same table. Or lines run across the cover, and a few of them along the edge of the others.
#pragma once

#include "host/drawing/pictureatom.h"

class _Slide;

class GroundSet
{
public:
    explicit GroundSet(_Slide& slide); // with the picture behind it

    bool has(_Slide& other) const; // the same picture lies behind that, or another one of the set

private:
    _Slide& m_slide;
    drawing::PictureAtomPtr m_picture;
};
