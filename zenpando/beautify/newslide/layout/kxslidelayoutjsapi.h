// The page API of "Layout": beside the layouts that services offer, arrangements of the slide's own shapes.
#pragma once

#include "zenpando/scene/diagrampages/kxintelligentlayoutjsapi.h"

class KxSlideLayoutJsApi : public KxIntelligentLayoutJsApi
{
    Q_OBJECT

public:
    using KxIntelligentLayoutJsApi::KxIntelligentLayoutJsApi;

public slots:
    // A list of lists: the id of each outermost shape, with left, top, width and height in points where it moves.
    void getRearrangements(KxWebViewJSContext& context);
    // "frames" is one of them, "width", "height"; answers a "data:" address at once, or nothing.
    void getRearrangedPreviewThumb(KxWebViewJSContext& context);
    void rearrangeSlide(KxWebViewJSContext& context); // "frames", "addSlide"; answers whether it is done
};
