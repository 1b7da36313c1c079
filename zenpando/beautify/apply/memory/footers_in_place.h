// A footer that a new look would write across a chart, a table or a picture, squeeze, or take from the line that others
// keep, stays where it was. One that has a place of its own is made for that. Beside waves that the look has drawn, its
// line goes on, also that of one that was typed.
#pragma once

#include "host/text/textstyle.h"

#include <QHash>
#include <QRectF>
#include <QSet>

#include <vector>

class Shape;
class _Slide;

namespace BEAUTIFYDOCUMENT
{
class TextContrasts;
}

class FootersInPlace
{
public:
    explicit FootersInPlace(_Slide& slide);

    void keep(_Slide& slide) const;                        // inside the caller's step
    void keepOff(const QRectF& logo, _Slide& slide) const; // the same; those that the new look writes there go back
    void keepOffNewArt(_Slide& slide) const;               // the same, once it shows only what it keeps
    void keepInSight(_Slide& slide) const;                 // the same, once all pictures have their paper

private:
    struct Place {
        QRectF frame;
        int alignment;
        float size;
        text::FrameStyle style;
        QRectF words;
    };
    static Place placeOf(const Shape& footer);
    static bool isSqueezed(const Shape& footer, const Place& former);
    static void write(const Place& former, Shape& footer);
    static void moveTo(const Place& former, Shape& footer);

    QHash<int, Place> m_places; // by the ids of their shapes
    QSet<int> m_covered;
    std::vector<QRectF> m_art; // of the pages behind the slide
};

// One that hardly showed stays as quiet, whatever colour the new look has for it. After all texts have theirs.
void keepFootersQuiet(_Slide& slide, const BEAUTIFYDOCUMENT::TextContrasts& before);
