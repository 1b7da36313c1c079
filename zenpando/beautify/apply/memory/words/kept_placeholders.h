// Titles and texts that a change of look has taken out of their placeholders. The outline, screen readers and later
// changes of the layout know them by these.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <vector>

class _Slide;

class KeptPlaceholders
{
public:
    explicit KeptPlaceholders(_Slide& slide);

    // Those that are plain now take the places of the slide's new layout, and look as they do. Inside the caller's
    // step.
    HRESULT restore(_Slide& slide) const;

private:
    struct Text {
        int id;
        int kind;
        QString words;
    };
    std::vector<Text> m_texts; // the title first
};
