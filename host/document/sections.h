// Named stretches of the slide order. A slide that comes between two others joins the section of the one before it.
#pragma once

#include "host/document/slide.h"

#include <pugixml.hpp>

class Sections
{
public:
    explicit Sections(_Presentation& presentation);

    int count() const;
    QString name(int number) const;           // from 1
    int sectionOf(const _Slide& slide) const; // from 1; 0 = in none
    SlideRange slides(int number) const;

    int current() const; // the one that the view shows; 0 = none
    void setCurrent(int number);

    HRESULT moveToStart(const SlideRange& slides, int section);
    HRESULT moveToIndex(const SlideRange& slides, int index); // of a slide, from 1

    // Keep the lists in step with the slides. They stand inside the caller's edit.
    void slidePlaced(const _Slide& slide);
    void idChanges(const _Slide& slide, int id); // comes before the change
    void slideLeaves(const _Slide& slide);

private:
    pugi::xml_node list() const;
    pugi::xml_node section(int number) const;
    pugi::xml_node entryOf(int slideId) const;
    HRESULT moveAll(const SlideRange& slides, int index, int section);

    _Presentation& m_presentation;
    int m_current = 0;
};
