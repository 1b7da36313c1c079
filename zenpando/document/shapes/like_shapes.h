// On how many of the slides around it a shape stands alike.
#pragma once

#include "likeness/likeness.h"

#include <QString>

#include <map>
#include <memory>
#include <vector>

class Shape;
class ShapeRange;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// On shapes of a slide that is away from its deck: both counts, with a comma between them. Then these hold.
inline const QString likeShapesTag = QStringLiteral("LU_LIKE_SHAPES");
void markLikes(const LikeCount& likes, Shape& copy);
void markLikes(const ShapeRange& originals, const ShapeRange& copies); // in the same order

std::vector<_Slide*> slidesAround(_Slide& slide); // as far as likenessReach, with itself

// Remembers the slides that it has looked at, so it is made for one walk over shapes that stay as they are.
class LikeShapes
{
public:
    // On which others to look, too, however far away they are.
    explicit LikeShapes(std::vector<_Slide*> others = {});

    // Members count as their outermost group. Shapes of layouts and masters have none.
    LikeCount countFor(Shape& shape);

private:
    const SeenSlide& seen(_Slide& slide);
    void countOn(_Slide& slide);

    const std::vector<_Slide*> m_others;
    std::map<const _Slide*, std::shared_ptr<const SeenSlide>> m_slides;
    std::map<const Shape*, LikeCount> m_counts;
};

} // namespace BEAUTIFYDOCUMENT
