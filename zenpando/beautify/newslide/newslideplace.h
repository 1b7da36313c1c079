// Where new slides go, kept from the moment in which they were asked for: behind a slide of a presentation. Meanwhile
// the user may have moved that slide or turned to another presentation. A value.
#pragma once

#include "zenpando/document/slides/slidereference.h"

class _Presentation;

class NewSlidePlace
{
public:
    NewSlidePlace() = default;
    explicit NewSlidePlace(int position); // behind so many slides of the active presentation; 0: as the first

    _Presentation* presentation() const; // null once it is closed
    int position() const;                // -1 when the slide or the presentation has gone

private:
    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_life;
    SlideReference m_before;
    bool m_isFirst = true;
};
