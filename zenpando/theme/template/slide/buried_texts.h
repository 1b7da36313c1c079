#pragma once

#include <vector>

class _Presentation;
class _Slide;

namespace theme_template
{

// Words in the colour of their ground, with others written over them: forgotten ones, which nobody has ever seen. On
// another ground they would come up between the lines. So they stay aside while the slides change, and then take the
// colour of the new ground. Stands inside the caller's step.
class BuriedTexts
{
public:
    void putAside(_Slide& slide);
    void bringBack(_Presentation& presentation);

private:
    struct Place {
        int slideId;
        int shapeId;
    };
    std::vector<Place> m_places;
};

} // namespace theme_template
