// What has no place in a theme's slide stays on it: the photo of a cover, a logo, a further line. All of it stands
// inside the caller's step.
#pragma once

#include "zenpando/beautify/apply/memory/words/reading_directions.h"
#include "zenpando/document/shapes/seen_rects.h"

#include <QHash>
#include <QRectF>
#include <QSet>

class Shape;
class _Slide;

namespace theme_template
{

using BEAUTIFYDOCUMENT::seenRect;
using BEAUTIFYDOCUMENT::SeenRects;
using BEAUTIFYDOCUMENT::takeCluster;

bool isGroundArt(Shape& shape); // large ornaments of a design are ground, unless its words stand on them

// What a slide holds before it takes a theme's.
class FormerContent
{
public:
    explicit FormerContent(_Slide& slide);
    bool held(const Shape& shape) const;
    bool isLeftIn(_Slide& slide, Shape& shape) const; // it has no place in the theme's slide
    const ReadingDirections& directions() const { return m_directions; }
    // Texts side by side are never quite level: the left one counts as higher.
    double topOf(const QString& paragraph) const; // 0 for unknown words
    double topOf(const Shape& shape) const;
    QRectF placeOf(const QString& paragraph) const;     // of all that stood in its shape; null for unknown words
    bool wasInLineWithTitle(const QRectF& place) const; // by their middles
    bool wasFarAboveTitle(const QRectF& place) const;   // no line that leads to it
    QRectF cornerOf(const QString& paragraph) const;    // where its text stood by itself; null for all others

private:
    bool isInCorner(Shape& text) const;

    ReadingDirections m_directions;
    QSet<int> m_ids;
    QHash<int, double> m_orders; // by ids
    QHash<QString, double> m_tops;
    QHash<QString, QRectF> m_places;
    QHash<QString, QRectF> m_corners;
    QRectF m_title; // its words
};

// Plain texts that are left of it join the theme's texts below the title, in the order that they had, but for those
// from far above it, which would come between it and its subtitle. Their look is that of the theme's layout, or of the
// text that they join.
enum class JoinedLook { OfLayout, OfText };
void joinLeftoverTexts(_Slide& slide, const FormerContent& former, JoinedLook joined = JoinedLook::OfLayout);
// What is left of it and lies on the theme's words goes to the free room, smaller if need be.
void moveLeftoversAside(_Slide& slide, const FormerContent& former);

} // namespace theme_template
