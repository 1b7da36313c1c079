// The pictures behind the pages of a template are often one set: a cover's table with tools on it, and behind all other
// slides a sheet on the same table. Or lines run across the cover, and a few of them along the edge of the others.
#pragma once

class _Slide;

// The same picture lies behind both, or two of one set.
bool haveGroundOfOneSet(_Slide& one, _Slide& other);
