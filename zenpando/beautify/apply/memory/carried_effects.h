// Designs have shapes of their own for the user's words. The effects of his shapes follow the words there. All of it
// stands inside the caller's step.
#pragma once

#include <QHash>
#include <QSet>

#include <vector>

class AnimationEffect;
class AnimationSequence;
class Shape;
class ShapeRange;
class _Slide;

class CarriedEffects
{
public:
    // Where no former slide tells of the effects, a copy stands behind an animated one meanwhile.
    explicit CarriedEffects(_Slide& slide, _Slide* former = nullptr);
    ~CarriedEffects();
    CarriedEffects(const CarriedEffects&) = delete;
    CarriedEffects& operator=(const CarriedEffects&) = delete;

    void restore(); // those whose shapes have gone

private:
    struct Heir {
        Shape* shape;
        int paragraph = -1; // in which the words stand; −1 where they have the shape for themselves
    };
    void note(const ShapeRange& former, const ShapeRange& own);
    void restore(const AnimationSequence& former, AnimationSequence sequence, bool isKept);
    std::vector<Heir> heirsOf(Shape& former, const QString& words, bool withCards = true) const;
    std::vector<Shape*> newShapes() const;

    _Slide& m_slide;
    _Slide* m_former = nullptr;
    bool m_isCopy = false;
    QHash<int, int> m_ids; // of the slide's shapes, by those of the former one
    QSet<int> m_outermost; // of these
};
