// Bars, dots and rings that come with a design, beside the drawings that a slide has already.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

class _Slide;

namespace theme_template
{

// Those that the slide's own pictures and drawings would cut or touch, and those that run into its logos and words, are
// left out: of its layout and master, and of the art that came onto the slide itself. Where that is most of them, all
// are. S_FALSE where all can stay. Stands inside the caller's step.
HRESULT hideOrnamentsInTheWay(_Slide& slide, const ShapeRange& art = {});

// The same where a design's page has art and pictures of its own, which suit each other: only art that lies below the
// pictures which the slide had before.
HRESULT hideOrnamentsBelowPictures(_Slide& slide, _Slide& former);

// For a slide that takes another design, which shows its own or none. S_FALSE where none were hidden.
HRESULT showHiddenOrnaments(_Slide& slide);

} // namespace theme_template
