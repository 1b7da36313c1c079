// Designs have shapes of their own for the user's words. The effects of his shapes follow the words there. All of it
// stands inside the caller's step.
#pragma once

#include "zenpando/document/diagrams/item_effects.h"

#include <QHash>
#include <QSet>

#include <map>
#include <vector>

class AnimationEffect;
class AnimationSequence;
class Shape;
class ShapeRange;
class _Slide;

class CarriedEffects
{
public:
    enum Change {
        OtherDesign,
        OtherItems // the same diagram with more or fewer of them
    };
    // Where no former slide tells of the effects, a copy stands behind an animated one meanwhile.
    CarriedEffects(_Slide& slide, _Slide* former, Change change);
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
    void findSameParts();
    Shape* sameAs(Shape& former) const; // null for an item that has gone

    _Slide& m_slide;
    _Slide* m_former = nullptr;
    bool m_isCopy = false;
    QHash<int, int> m_ids; // of the slide's shapes, by those of the former one
    QSet<int> m_outermost; // of these
    Change m_change;
    QHash<int, Shape*> m_sameParts;                      // by the ids of the former ones
    std::map<int, BEAUTIFYDOCUMENT::ItemShapes> m_items; // by their numbers
    int m_formerItems = 0;
};
