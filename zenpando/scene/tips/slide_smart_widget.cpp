/*
 * Finds thumbnails in the slide list and places the button for new slides under one of them.
 */
#include "zenpando/scene/tips/slide_smart_widget.h"

#include "host/document/slide.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"
#include "zenpando/core/new_slide_button.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"

bool slideThumbnailRect(const KxView& view, int position, QRect* rectangle)
{
    QRectF pixels;
    if (!view.coreView()->thumbnailRectangle(position, pixels))
        return false;
    *rectangle = pixels.toRect();
    return true;
}

bool showSmartWidgetAtSlide(int slideIndex, KQuickHelpShadowButton** button, KxPandoSlideSmartWidget** widget)
{
    const auto* view = qobject_cast<KxView*>(BEAUTIFYDOCUMENT::findMainWindowFrameWidget(IKView::SlideFrame));
    _Slide* slide = BEAUTIFYDOCUMENT::getActivePresentationSlide(slideIndex);
    // Nothing is selected unless the view, the slide and the button have all been found.
    if (!view || !slide || !findNewSlideSmartButton(view, widget, button, true))
        return false;
    slide->select();
    // The slide's index counts from 1, the position in the list from 0, so slide 1 stands at
    // position 0.
    return (*widget)->standUnderThumbnail(slideIndex - 1);
}
