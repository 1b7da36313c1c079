// A finished slide from the service comes into the user's presentation.
#pragma once

#include "host/base/result.h"

class ConvertCacheEntry;
class QByteArray;
class _Slide;

struct DesignPlace {
    bool replacesSlide = false;     // else it comes behind the user's, and is selected
    bool followsUserLayout = false; // it stands on the design that the user's slide has
};

// The file's first slide, inside the caller's step. It gets the notes, and what its small copy had left out; the entry
// has that, and may be null. A slide that was edited since it was sent is never replaced: what is new is only there.
// A replaced slide stays known as what it was before, so the next choice is made from the user's own content.
HRESULT insertDesign(_Slide& slide, const QByteArray& file, ConvertCacheEntry* entry, const DesignPlace& place);
