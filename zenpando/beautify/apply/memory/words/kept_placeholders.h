// Titles and texts that a change of look has taken out of their placeholders. The outline, screen readers and later
// changes of the layout know them by these.
#pragma once

#include "host/base/result.h"

#include <QRectF>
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

    // Those without words go back to where they were if the deck's logo or band lies on their new places.
    void clearOfArt(_Slide& slide) const;

private:
    struct Text {
        int id;
        int kind;
        QString words;
    };
    struct EmptyPlace {
        int kind;
        QRectF frame;
        QRectF words; // where they will be typed
    };
    std::vector<Text> m_texts; // the title first
    std::vector<EmptyPlace> m_emptyPlaces;
};
