// What has no place in a theme's slide stays on it: the photo of a cover, a logo, a further line. All of it stands
// inside the caller's step.
#pragma once

#include <QHash>
#include <QRectF>
#include <QSet>

#include <unordered_map>
#include <vector>

class Shape;
class _Slide;

namespace theme_template
{

QRectF seenRect(Shape& shape); // where something of it can be seen, in points; null when nothing can

// Of shapes that stay where they are meanwhile.
class SeenRects
{
public:
    const QRectF& of(Shape& shape);

private:
    std::unordered_map<const Shape*, QRectF> m_rects;
};

// Takes the first one out, with all that lie on it or on those.
std::vector<Shape*> takeCluster(std::vector<Shape*>& shapes, std::vector<Shape*>::iterator first, SeenRects& rects);

// How far down the paragraphs of a slide begin.
class ParagraphTops
{
public:
    explicit ParagraphTops(_Slide& slide);
    double of(const QString& paragraph) const; // 0 for unknown words

private:
    QHash<QString, double> m_tops;
};

// Plain texts among the shapes with these ids join the theme's texts below the title, in the order that they had.
// Their look is that of the theme's layout, or of the text that they join.
enum class JoinedLook { OfLayout, OfText };
void joinLeftoverTexts(_Slide& slide, const QSet<int>& formerIds, const ParagraphTops& former,
                       JoinedLook joined = JoinedLook::OfLayout);
// Those of the shapes with these ids that lie on the theme's words go to the free room, smaller if need be.
void moveLeftoversAside(_Slide& slide, const QSet<int>& formerIds);
// Back to where the user had them, unless he has moved them since: the next theme has its room elsewhere.
void bringLeftoversBack(_Slide& slide);

} // namespace theme_template
