// What is selected. Objects keep their address over undo, so that a remembered state can simply be put back.
#pragma once

#include <vector>

class _Slide;
class Shape;
class SlideBase;

struct SelectionState {
    std::vector<_Slide*> slides;     // the current one last
    bool areSlidesChosen = false;    // by hand; else one is only shown
    std::vector<Shape*> shapes;      // as chosen, at any depth
    SlideBase* masterPage = nullptr; // master or layout that is shown instead of a slide
    Shape* textShape = nullptr;      // whose text is being edited
    int textStart = 0;
    int textLength = 0;

    bool operator==(const SelectionState&) const = default;
};
