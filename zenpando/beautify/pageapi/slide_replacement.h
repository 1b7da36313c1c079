// A finished slide from a service takes the place of the user's.
#pragma once

#include "host/base/result.h"

#include <QString>

class KxSmartBeautifyAdapter;
class _Slide;

struct SlideReplacement {
    QString filePath;
    QString category = QStringLiteral("custom");
    bool useSourceFormat = true;
    QString stepName;
    bool joinsPreviousStep = false;
};

// With the file's first slide, as one step. The slide stays the same object, with its place and all that leads to it,
// and is selected. "uploads" has sent the slide, if anybody has, and gives back what the upload left out.
// E_INVALIDARG: it is no presentation with a slide. E_ABORT: it does not fit the slide as it is now.
// On every failure the document is as it was.
HRESULT replaceSlideFromFile(_Slide& slide, const SlideReplacement& replacement, KxSmartBeautifyAdapter& uploads);

// Writes what the user is still typing into the slide's presentation, and ends a preview on it.
void settlePendingEdits(_Slide& slide);
