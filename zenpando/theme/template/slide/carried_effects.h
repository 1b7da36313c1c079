// A theme has shapes of its own for the words of covers, agendas, section and end slides. The effects of the user's
// shapes follow the words there. All of it stands inside the caller's step.
#pragma once

#include <QHash>

class Shape;
class _Slide;

namespace theme_template
{

class CarriedEffects
{
public:
    explicit CarriedEffects(_Slide& slide); // while the slide is animated, a copy of it stands behind it
    ~CarriedEffects();
    CarriedEffects(const CarriedEffects&) = delete;
    CarriedEffects& operator=(const CarriedEffects&) = delete;

    void restore(); // those whose shapes have gone

private:
    Shape* successorOf(const Shape& former) const;

    _Slide& m_slide;
    _Slide* m_former = nullptr;
    QHash<int, int> m_ids; // of the slide's shapes, by those of the copy
};

} // namespace theme_template
