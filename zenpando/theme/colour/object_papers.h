#pragma once

#include "zenpando/theme/colour/engine/colordata.h"

#include <QByteArray>
#include <QHash>
#include <QSet>

#include <vector>

class Shape;
class SlideBase;
class _Slide;

namespace theme_color
{

// By its effects, such as an icon: it changes with the theme, and may come close to its ground.
bool isPictureInAccents(const Shape& shape);

// Pictures and formulas on a see-through ground, see keepDrawingVisible. Made before a change.
class DrawingContrasts
{
public:
    // With the colours behind marks that will be cut out of the slide's ground, by picture.
    explicit DrawingContrasts(SlideBase& page, const QHash<QByteArray, QRgb>& groundsOfMarks = {});
    std::vector<Shape*> keepVisible(_Slide& slide) const; // those that need cards, see layCardsBehind
    // Those with rings, arrows or labels on them, which follow their colours. Before these are settled.
    void turnDrawingsBelowOthers(_Slide& slide) const;
    // Of a master or layout, whose other pictures are ornaments, or of a slide that takes other colours quickly.
    void keepLogosVisible(SlideBase& page) const;

private:
    std::vector<Shape*> keepVisible(SlideBase& page, bool (*isMeant)(Shape& picture)) const;

    QHash<QByteArray, ColorClusters> m_grounds; // by picture
    QSet<QByteArray> m_marks;                   // that were drawn into them
    ColorClusters m_page;                       // of pictures that weren't there
};

// The pictures of embedded objects were painted for the ground that their slide had, often with nothing of their own
// behind black letters. Where these sink into a dark one they get white paper; that of an earlier theme goes. Stands
// inside the caller's step.
void layPapersBehindObjects(_Slide& slide);

} // namespace theme_color
