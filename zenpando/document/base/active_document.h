// What the user is working on: the presentation of the current main window, its selection and its slides.
// Objects come as plain pointers that the document owns, null when there is none; ranges come as values.
// Nothing here keeps state, and everything may be asked at any time, also before and after the application's life.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "zenpando/web/utils/host_access.h" // getActivePresentation

class IKApplication;
class IKView;
class KxSubWindow;
class Selection;
class Slides;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

IKApplication* getApplication();
Slides* getActivePresentationSlides();
int getSlideCount(_Presentation* presentation);
int getActivePresentationSlideCount();

// Numbers count from 1.
_Slide* getSlideByIndex(_Presentation* presentation, int number);
_Slide* getActivePresentationSlide(int number);

// The slide that edits go to: the last one of the selection, not the first.
_Slide* getCurrentSlide();
int getCurrentSlideIndex(); // from 1; -1 without one
int getCurrentSlideId();    // -1 without one

Selection* getSelection();
ShapeRange getSelectionShapeRange(); // top-level shapes
ShapeRange getSelectionSubRange();   // shapes chosen inside a group
int getSelectionSubRangeCount();
SlideRange getSelectionSlideRange();
Shape* getFirstSelectedShape(); // null unless exactly one is selected
HRESULT clearActiveSelection(); // the current slide stays

IKView* getActiveView(); // null while no document view is active
// The slide on the screen; null while the view shows a layout or a master.
_Slide* getActiveViewSlide();
int getActiveViewSlideId(); // -1 without one
ShapeRange getViewSelectionShapeRange(IKView* view);
Shape* getViewSingleSelectedShape(IKView* view); // null unless exactly one is selected

// See KxSubWindow::ViewType; 0 without a window.
int getActiveWindowViewType();
KxSubWindow* getActiveSubWindow();

// A page, or the page of a shape, when it is a slide; else null.
_Slide* querySlideInterface(SlideBase* page);
_Slide* querySlideInterface(Shape* shape);

// Views paint again. No edit, no event loop.
void refreshPresentation(_Presentation* presentation);
void refreshActivePresentation();
HRESULT refreshCurrentSlide();

} // namespace BEAUTIFYDOCUMENT
