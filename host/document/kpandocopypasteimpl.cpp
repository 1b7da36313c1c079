/*
 * Copies shapes, slides or a layout into a hidden presentation and pastes them from there as often
 * as wanted. Each copy builds a complete Buffer aside and moves it into the one static buffer only
 * when everything worked, so a failed copy leaves the earlier content in place. The paste methods
 * first compare the kind of content with what they can place and answer S_FALSE on a mismatch.
 * PasteShape goes round the buffer and reads its shape from bytes.
 */
#include "host/document/kpandocopypasteimpl.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/textdefaults.h"

#include <QCoreApplication>

namespace
{

// A hidden presentation holds what was copied, with the whole page around it: so what the shapes inherit from
// layout and master is still there when they are pasted.
struct Buffer {
    KPandoCopyPasteImpl::Content content = KPandoCopyPasteImpl::Nothing;
    // Owns everything that page, slides and layout refer to, so it has to move and go together
    // with them.
    std::unique_ptr<_Presentation> holder;
    SlideBase* page = nullptr;
    std::vector<int> shapeIds;
    SlideRange slides;
    CustomLayout* layout = nullptr;
};

// The first call creates the buffer and registers the clean-up, so a process that never copies or
// pastes registers nothing.
Buffer& buffer()
{
    // What it holds must not outlive the application.
    static Buffer buffer = [] {
        qAddPostRoutine([] { KPandoCopyPasteImpl::clear(); });
        return Buffer();
    }();
    return buffer;
}

// The same page of the copied design.
SlideBase* copyDesignOf(SlideBase& page, _Presentation& holder)
{
    _Master* master = page.master();
    Design* design = master ? master->copyTo(holder) : nullptr;
    if (!design || page.kind() == PageKind::Master)
        return design ? &design->master() : nullptr;
    // The layout is found again by its index, which relies on the copied master keeping its
    // layouts in the same order.
    return design->master().layout(static_cast<CustomLayout&>(page).index());
}

// Layouts and masters bring their whole design along; a slide is copied as a range of one. Other
// kinds of page give null, which makes the copy fail.
SlideBase* copyPage(SlideBase& page, _Presentation& holder)
{
    if (page.kind() == PageKind::Layout || page.kind() == PageKind::Master)
        return copyDesignOf(page, holder);
    if (page.kind() != PageKind::Slide)
        return nullptr;
    SlideRange copies;
    SlideRange({static_cast<_Slide*>(&page)}).copyTo(holder, 0, &copies, SlideRange::KeepLook);
    return copies.item(1);
}

} // namespace

KPandoCopyPasteImpl::Content KPandoCopyPasteImpl::content()
{
    return buffer().content;
}

void KPandoCopyPasteImpl::clear()
{
    buffer() = {};
}

HRESULT KPandoCopyPasteImpl::copy(const ShapeRange& shapes)
{
    // An empty range is no failure, and it leaves the earlier content of the buffer as it was.
    if (shapes.count() == 0)
        return S_FALSE;
    SlideBase& page = shapes.item(1)->page();
    Buffer made{ShapeContent, _Presentation::create()};
    for (const Shape* shape : shapes) {
        // One buffer holds one page, so all shapes must stand on the page of the first.
        if (shape->isFree() || !shape->takesTags() || &shape->page() != &page)
            return E_FAIL;
        // Ids are kept, not pointers: the copied page has shape objects of its own, and paste
        // looks these ids up there.
        made.shapeIds.push_back(shape->id());
    }
    made.page = made.holder ? copyPage(page, *made.holder) : nullptr;
    if (!made.page)
        return E_FAIL;
    buffer() = std::move(made);
    return S_OK;
}

HRESULT KPandoCopyPasteImpl::copy(const SlideRange& slides)
{
    if (slides.count() == 0)
        return S_FALSE;
    Buffer made{SlideContent, _Presentation::create()};
    // Under other text defaults their design would come back as another one.
    if (!made.holder || failed(copyTextDefaults(slides.item(1)->presentation(), *made.holder)))
        return E_FAIL;
    const HRESULT code = slides.copyTo(*made.holder, 0, &made.slides, SlideRange::KeepLook);
    if (succeeded(code))
        buffer() = std::move(made);
    return code;
}

HRESULT KPandoCopyPasteImpl::copy(CustomLayout& layout)
{
    if (layout.isFree())
        return E_FAIL;
    Buffer made{LayoutContent, _Presentation::create()};
    made.layout = made.holder ? static_cast<CustomLayout*>(copyDesignOf(layout, *made.holder)) : nullptr;
    if (!made.layout)
        return E_FAIL;
    buffer() = std::move(made);
    return S_OK;
}

HRESULT KPandoCopyPasteImpl::paste(SlideBase& page, ShapeRange* pasted, ShapeRange::Look look)
{
    // Cleared before the first return, so the caller doesn't keep an old range when nothing is
    // pasted.
    if (pasted)
        *pasted = {};
    if (page.isFree())
        return E_FAIL;
    if (buffer().content != ShapeContent)
        return S_FALSE;
    std::vector<Shape*> shapes;
    // Shapes are looked up anew at each paste, in the order in which they were copied; an id that
    // isn't found is passed over.
    for (int id : buffer().shapeIds)
        if (Shape* shape = buffer().page->shapes().findById(id))
            shapes.push_back(shape);
    return ShapeRange(std::move(shapes)).copyTo(page, look, pasted);
}

HRESULT KPandoCopyPasteImpl::PasteSlide(_Presentation& presentation, Slides&, int position, SlideRange* pasted,
                                        SlideRange::Look look)
{
    if (pasted)
        *pasted = {};
    if (buffer().content != SlideContent)
        return S_FALSE;
    // The position names the slide to paste behind, while copyTo takes the place of the first
    // copy: position 0 becomes 1, and -1 becomes 0, the front.
    return buffer().slides.copyTo(presentation, position + 1, pasted, look);
}

HRESULT KPandoCopyPasteImpl::paste(_Master& master, int position, CustomLayout** pasted)
{
    if (pasted)
        *pasted = nullptr;
    if (master.isFree())
        return E_FAIL;
    if (buffer().content != LayoutContent)
        return S_FALSE;
    CustomLayout* copy = buffer().layout->copyTo(master, position);
    if (pasted)
        *pasted = copy;
    return copy ? S_OK : E_FAIL;
}

HRESULT KPandoCopyPasteImpl::PasteShape(SlideBase& page, const QByteArray& bytes, Shape** pasted)
{
    const OpenFreePresentationFileHelper file(bytes);
    _Presentation* source = file.GetPresentation();
    // Only the first slide is looked at, and it must hold exactly one shape; slides behind it
    // don't matter.
    if (page.isFree() || !source || source->slides().count() < 1 || source->slides().item(1)->shapes().count() != 1)
        return E_FAIL;
    ShapeRange copies;
    const HRESULT code = source->slides().item(1)->shapes().range().copyTo(page, ShapeRange::TargetLook, &copies);
    // Without success the caller's pointer stays as it was, unlike in the paste methods, which
    // clear their result first.
    if (succeeded(code) && pasted)
        *pasted = copies.item(1);
    return code;
}
