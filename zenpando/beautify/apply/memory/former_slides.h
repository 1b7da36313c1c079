// Slides that another look would cost something: a photo, words, an animation, or the heading its size. They are their
// former selves again then, and take the colours and fonts alone.
#pragma once

#include "host/base/result.h"

#include <QHash>
#include <QVector>

#include <memory>
#include <vector>

class _Master;
class _Presentation;
class _Slide;
struct SlideBeforeAndNow;

// Whether something of the former slide can't be seen on this one, or has lost its weight.
bool losesContent(_Slide& former, _Slide& now);
bool losesMoreThanPanels(_Slide& former, _Slide& now); // or other art behind its words

struct SlideInLook {
    _Slide* former;
    _Slide* now;
    bool isText; // neither a cover nor the like
};
// One deck has one design. Where many slides of text keep their own, all others go back to it, inside the caller's
// step; else S_FALSE.
HRESULT keepOneDesign(const std::vector<SlideInLook>& slides);

// Copies of slides, for a change that gives them new shapes.
class FormerSlides
{
public:
    explicit FormerSlides(_Presentation& presentation);
    ~FormerSlides();

    void add(_Slide& slide);                   // as it is now; one that can't be copied is left to the change
    _Slide* copyOf(const _Slide& slide) const; // null for such a one
    HRESULT regainSizes(_Slide& slide) const;  // inside the step that has given it new shapes
    void compare(_Slide& slide);               // once it has changed
    void compareLooks(const std::vector<_Slide*>& slides); // the same for a look that may be plainer than their own
    HRESULT bringBackLosers(_Presentation& presentation, _Master& look) const; // inside the caller's step

private:
    std::vector<SlideBeforeAndNow> compared(_Presentation& presentation) const;
    HRESULT bringBack(_Presentation& presentation, _Master& look) const;

    std::unique_ptr<_Presentation> m_copies;
    QHash<int, int> m_ids; // of the copies, by those of their slides
    QVector<int> m_compared;
    QVector<int> m_richer; // which were dark before, with more to see than the new look has
    QVector<int> m_losers;
    QVector<int> m_bare; // covers and ends of few words that are on a white page now
};
