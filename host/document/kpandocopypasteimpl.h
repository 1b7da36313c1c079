// The process's own buffer for copying and pasting. It never touches the user's clipboard, works at once, holds
// a deep copy and so outlives what it was copied from. One content at a time; pasting may be repeated.
#pragma once

#include "host/document/design.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"

class Slides;

class KPandoCopyPasteImpl
{
public:
    enum Content { Nothing, ShapeContent, SlideContent, LayoutContent };
    static Content content();
    static void clear();

    static HRESULT copy(const ShapeRange& shapes);
    static HRESULT copy(const SlideRange& slides);
    static HRESULT copy(CustomLayout& layout);

    // Nothing to paste: 1 and an empty range.
    static HRESULT paste(SlideBase& page, ShapeRange* pasted, ShapeRange::Look look = ShapeRange::KeepLook);
    // After the slide at the position, which counts from 0.
    static HRESULT PasteSlide(_Presentation& presentation, Slides& slides, int position, SlideRange* pasted = nullptr,
                              SlideRange::Look look = SlideRange::KeepLook);
    static HRESULT paste(_Master& master, int position, CustomLayout** pasted);

    // Not from the buffer: the one shape of a small presentation, in the look of the page's theme. E_FAIL when the
    // bytes hold anything else.
    static HRESULT PasteShape(SlideBase& page, const QByteArray& bytes, Shape** pasted);
};
