// What is selected in a presentation. That of a hidden one has no view. Selecting is no edit.
#pragma once

#include "host/base/notify.h"
#include "host/document/selectionstate.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"

#include <optional>

class TextRange;

class Selection
{
public:
    explicit Selection(_Presentation& presentation);

    enum Type { None = 0, ShapesSelected = 1, SlidesSelected = 2 };
    Type type() const;

    SlideRange slides() const; // the current one last
    _Slide* currentSlide() const;
    ShapeRange shapes() const;                  // top-level ones
    ShapeRange childShapes() const;             // those chosen inside a group
    int alternativeRangeFlag() const;           // -1 when childShapes is not empty
    std::vector<Design*> designs() const;       // in the master view only
    std::optional<TextRange> textRange() const; // only while text is being edited

    HRESULT setSlides(const SlideRange& slides);
    HRESULT setShapes(const ShapeRange& shapes, bool replace = true); // shows their slide first
    HRESULT setText(Shape& shape, int start, int length);             // positions from 0
    HRESULT setMasterPage(SlideBase* page); // the page that the master view shows; null outside of it
    SlideBase* masterPage() const;
    HRESULT unselect(); // drops shapes and text; the current slide stays

    // The slide is about to go: the next one becomes current, else the one before.
    void slideLeaves(const _Slide& slide);
    void dropFreed(); // what an edit has deleted is selected no longer

    SelectionState state() const;
    void restore(const SelectionState& state);

    KNotifySource& shapeNotices(); // 48
    KNotifySource& slideNotices(); // 47

    ~Selection();

private:
    SlideBase* shownPage() const;
    void tellSlides();
    void tellShapes();

    _Presentation& m_presentation;
    struct Private;
    std::unique_ptr<Private> d;
};
