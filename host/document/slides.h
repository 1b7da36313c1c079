#pragma once

#include "host/document/pagelist.h"
#include "host/document/slide.h"

// All slides of a presentation, from 1.
class Slides
{
public:
    explicit Slides(_Presentation& presentation);

    int count() const;
    _Slide* item(int number) const;
    SlideRange range() const;
    SlideRange range(int number) const;
    SlideRange range(const QVector<int>& positions) const; // from 0, in any order; wrong ones are left out
    _Slide* findById(int id) const;

    // Before the slide with this number; 0 or beyond the end appends. Layout by code from the master of the slide
    // before.
    SlideRange add(int number, int layoutCode);
    SlideRange add(int number, CustomLayout& layout);
    SlideRange addFresh(int number); // exactly like the first slide of a new presentation

    const std::vector<_Slide*>& all() const;
    // Enters a part that is a slide into the order, from 0. Stands inside the caller's edit.
    _Slide* enter(package::Part& part, int position);

    static constexpr int FirstId = 256; // smaller ones are not allowed in a file
    int takeSlideId();                  // one that no slide has had

private:

    _Presentation& m_presentation;
    mutable PageList<_Slide> m_list;
    int m_lastId = 0;
};
