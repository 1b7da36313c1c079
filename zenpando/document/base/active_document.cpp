#include "zenpando/document/base/active_document.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "zenpando/web/utils/host_access.h"

namespace BEAUTIFYDOCUMENT
{

IKApplication* getApplication()
{
    return kxApp ? kxApp->coreApplication() : nullptr;
}

Slides* getActivePresentationSlides()
{
    _Presentation* presentation = getActivePresentation();
    return presentation ? &presentation->slides() : nullptr;
}

int getSlideCount(_Presentation* presentation)
{
    return presentation ? presentation->slides().count() : 0;
}

int getActivePresentationSlideCount()
{
    return getSlideCount(getActivePresentation());
}

_Slide* getSlideByIndex(_Presentation* presentation, int number)
{
    return presentation ? presentation->slides().item(number) : nullptr;
}

_Slide* getActivePresentationSlide(int number)
{
    return getSlideByIndex(getActivePresentation(), number);
}

_Slide* getCurrentSlide()
{
    const SlideRange slides = getSelectionSlideRange();
    return slides.item(slides.count());
}

int getCurrentSlideIndex()
{
    const _Slide* slide = getCurrentSlide();
    return slide ? slide->index() : -1;
}

int getCurrentSlideId()
{
    const _Slide* slide = getCurrentSlide();
    return slide ? slide->id() : -1;
}

Selection* getSelection()
{
    _Presentation* presentation = getActivePresentation();
    return presentation ? &presentation->selection() : nullptr;
}

ShapeRange getSelectionShapeRange()
{
    const Selection* selection = getSelection();
    return selection ? selection->shapes() : ShapeRange();
}

ShapeRange getSelectionSubRange()
{
    const Selection* selection = getSelection();
    return selection ? selection->childShapes() : ShapeRange();
}

int getSelectionSubRangeCount()
{
    return getSelectionSubRange().count();
}

SlideRange getSelectionSlideRange()
{
    const Selection* selection = getSelection();
    return selection ? selection->slides() : SlideRange();
}

Shape* getFirstSelectedShape()
{
    const ShapeRange shapes = getSelectionShapeRange();
    return shapes.count() == 1 ? shapes.item(1) : nullptr;
}

HRESULT clearActiveSelection()
{
    Selection* selection = getSelection();
    return selection ? selection->unselect() : E_FAIL;
}

IKView* getActiveView()
{
    const IKApplication* application = getApplication();
    const KxView* view = application ? application->activeView() : nullptr;
    return view ? view->coreView() : nullptr;
}

_Slide* getActiveViewSlide()
{
    const IKView* view = getActiveView();
    return view ? querySlideInterface(view->page()) : nullptr;
}

int getActiveViewSlideId()
{
    const _Slide* slide = getActiveViewSlide();
    return slide ? slide->id() : -1;
}

ShapeRange getViewSelectionShapeRange(IKView* view)
{
    return view ? view->selection().shapes() : ShapeRange();
}

Shape* getViewSingleSelectedShape(IKView* view)
{
    const ShapeRange shapes = getViewSelectionShapeRange(view);
    return shapes.count() == 1 ? shapes.item(1) : nullptr;
}

int getActiveWindowViewType()
{
    const KxSubWindow* window = getActiveSubWindow();
    return window ? window->viewType() : 0;
}

KxSubWindow* getActiveSubWindow()
{
    const IKApplication* application = getApplication();
    const KMainWindow* window = application ? application->activeWindow() : nullptr;
    const KSubWindow* subWindow = window ? window->currentSubWindow() : nullptr;
    return subWindow ? subWindow->content() : nullptr;
}

_Slide* querySlideInterface(SlideBase* page)
{
    return dynamic_cast<_Slide*>(page);
}

_Slide* querySlideInterface(Shape* shape)
{
    return shape ? querySlideInterface(&shape->page()) : nullptr;
}

void refreshPresentation(_Presentation* presentation)
{
    if (presentation)
        presentation->refresh();
}

void refreshActivePresentation()
{
    refreshPresentation(getActivePresentation());
}

HRESULT refreshCurrentSlide()
{
    const _Slide* slide = getCurrentSlide();
    return slide ? slide->presentation().refresh() : E_FAIL;
}

} // namespace BEAUTIFYDOCUMENT
