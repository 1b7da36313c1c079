/*
 * Keeps what is selected as plain pointers and answers queries from them, passing over objects
 * that have been freed since. The setters for slides, shapes and text check their input before
 * they touch the state, then store it and queue a notice for slides or shapes. The levels depend
 * on each other: choosing slides drops shapes and text, choosing shapes brings their page into
 * view, and editing text first selects its shape. Saved states can be put back later, and whatever
 * was freed meanwhile is dropped then.
 */
#include "host/document/selection.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/inheritance.h"

namespace
{

template<class Thing>
bool contains(const std::vector<Thing*>& all, const Thing* one)
{
    return std::find(all.begin(), all.end(), one) != all.end();
}

// Asks the stored pointers themselves, so a freed object must still exist in memory. True when
// something was taken out.
template<class Thing>
bool eraseFreed(std::vector<Thing*>& all)
{
    return std::erase_if(all, [](const Thing* one) { return one->isFree(); }) > 0;
}

Shape* topOf(Shape* shape)
{
    while (Shape* group = shape->parentGroup())
        shape = group;
    return shape;
}

} // namespace

// The state is a base class so that it can be copied out and put back alone, while the notice
// sources and their listeners stay.
struct Selection::Private : SelectionState {
    KNotifySource slideNotices;
    KNotifySource shapeNotices;
};

Selection::Selection(_Presentation& presentation)
    : m_presentation(presentation)
    , d(new Private)
{
    d->slideNotices.addNotifyParent(&presentation.notices());
    d->shapeNotices.addNotifyParent(&presentation.notices());
}

// Defined here because unique_ptr needs the complete Private to delete it.
Selection::~Selection() = default;

KNotifySource& Selection::shapeNotices()
{
    return d->shapeNotices;
}

KNotifySource& Selection::slideNotices()
{
    return d->slideNotices;
}

// Goes through tellLater because setters call this in the middle of a change. setSlides, for one,
// reports the shapes before it has stored the new slides, and a notice sent at once would show
// listeners half of it.
void Selection::tellSlides()
{
    m_presentation.tellLater([this] { d->slideNotices.sendNotify(NotifySlideSelection); }, &d->slideNotices);
}

void Selection::tellShapes()
{
    m_presentation.tellLater([this] { d->shapeNotices.sendNotify(NotifyShapeSelection); }, &d->shapeNotices);
}

// Shapes win over slides, and text being edited counts as its shape. A slide that is merely shown,
// not chosen, gives None.
Selection::Type Selection::type() const
{
    if (shapes().count() > 0)
        return ShapesSelected;
    return d->areSlidesChosen && slides().count() > 0 ? SlidesSelected : None;
}

SlideRange Selection::slides() const
{
    // Cleans a copy, so that asking doesn't alter the state.
    std::vector<_Slide*> slides = d->slides;
    eraseFreed(slides);
    // A view always shows a slide as long as there is one.
    if (slides.empty() && !m_presentation.isHidden() && m_presentation.slides().count() > 0)
        slides.push_back(m_presentation.slides().item(1));
    return SlideRange(std::move(slides));
}

_Slide* Selection::currentSlide() const
{
    const SlideRange slides = this->slides();
    // Items count from 1, so the last of three is item(3).
    return slides.item(slides.count());
}

SlideBase* Selection::shownPage() const
{
    return masterPage() ? masterPage() : currentSlide();
}

// A chosen group member stands for its outermost group, and each group comes once: two members of
// one group and a plain shape give two shapes.
ShapeRange Selection::shapes() const
{
    std::vector<Shape*> top;
    for (Shape* shape : d->shapes)
        if (!shape->isFree() && !contains(top, topOf(shape)))
            top.push_back(topOf(shape));
    return ShapeRange(std::move(top));
}

ShapeRange Selection::childShapes() const
{
    std::vector<Shape*> inside;
    for (Shape* shape : d->shapes)
        if (!shape->isFree() && shape->parentGroup())
            inside.push_back(shape);
    return ShapeRange(std::move(inside));
}

int Selection::alternativeRangeFlag() const
{
    return triState(childShapes().count() > 0);
}

// A layout leads to the design through its master, so both kinds of page give one design.
std::vector<Design*> Selection::designs() const
{
    const SlideBase* page = masterPage();
    const _Master* master = page ? page->master() : nullptr;
    return master ? std::vector<Design*>{master->design()} : std::vector<Design*>();
}

std::optional<TextRange> Selection::textRange() const
{
    if (!d->textShape || d->textShape->isFree())
        return std::nullopt;
    // For a table cell this is the cell's text, though the selected shape is the table.
    return TextRange(d->textShape->textFrame().body(), d->textStart, d->textLength);
}

HRESULT Selection::setSlides(const SlideRange& slides)
{
    // All slides are checked before anything changes, so a refused range leaves the selection as
    // it was.
    for (const _Slide* slide : slides)
        if (slide->isFree() || &slide->presentation() != &m_presentation)
            return E_FAIL;
    d->masterPage = nullptr;
    d->areSlidesChosen = slides.count() > 0;
    // Covers text as well, since setText puts a shape into the list.
    const bool hadShapes = !d->shapes.empty();
    d->shapes.clear();
    d->textShape = nullptr;
    if (hadShapes)
        tellShapes();
    // Order counts too: the same slides with another one last mean another current slide.
    if (d->slides != slides.slides()) {
        d->slides = slides.slides();
        tellSlides();
    }
    return S_OK;
}

// An empty range clears the selection when replacing and does nothing when adding. Otherwise all
// shapes must lie on one page of this presentation.
HRESULT Selection::setShapes(const ShapeRange& shapes, bool replace)
{
    if (shapes.count() == 0)
        return replace ? unselect() : S_FALSE;
    SlideBase* page = &shapes.item(1)->page();
    for (const Shape* shape : shapes)
        if (shape->isFree() || &shape->page() != page || &shape->presentation() != &m_presentation)
            return E_FAIL;

    // Read before the page is switched, because the decision to keep the old shapes below depends
    // on it.
    const bool isShown = page == shownPage();
    if (!isShown) {
        // A master or layout leaves the chosen slides alone, so they are there again when the
        // master view closes.
        d->masterPage = page->kind() == PageKind::Slide ? nullptr : page;
        if (page->kind() == PageKind::Slide)
            d->slides = {static_cast<_Slide*>(page)};
        tellSlides();
    }
    // Shapes of a page that is no longer shown are dropped even when adding. On the same page,
    // adding B and C to A and B gives A, B, C.
    std::vector<Shape*> chosen = replace || !isShown ? std::vector<Shape*>() : d->shapes;
    for (Shape* shape : shapes)
        if (!contains(chosen, shape))
            chosen.push_back(shape);
    d->areSlidesChosen = false;
    // The same shapes again are no news, unless text was being edited: then selecting its shape
    // ends that.
    if (chosen == d->shapes && !d->textShape)
        return S_OK;
    d->shapes = std::move(chosen);
    d->textShape = nullptr;
    tellShapes();
    return S_OK;
}

// Negative positions are refused. The upper end isn't compared with the length of the text.
HRESULT Selection::setText(Shape& shape, int start, int length)
{
    if (shape.isFree() || start < 0 || length < 0)
        return shape.isFree() ? E_FAIL : E_INVALIDARG;
    // A cell is no shape of the page: its table is what is selected.
    Shape* table = text::tableShapeOf(shape.drawing());
    Shape* chosen = table ? table : &shape;
    // While only the caret moves nobody hears that the text was left.
    const bool isChosen = &chosen->page() == shownPage() && d->shapes == std::vector<Shape*>{chosen};
    if (const HRESULT code = isChosen ? S_OK : setShapes(ShapeRange({chosen})); failed(code))
        return code;
    // Has to follow setShapes, which clears the text shape.
    d->textShape = &shape;
    d->textStart = start;
    d->textLength = length;
    tellShapes();
    return S_OK;
}

HRESULT Selection::setMasterPage(SlideBase* page)
{
    if (page && (page->isFree() || page->kind() == PageKind::Slide))
        return E_INVALIDARG;
    if (page == d->masterPage)
        return S_FALSE;
    // The shapes belong to the page being left, so they go before the switch. The slides stay for
    // the return.
    unselect();
    d->masterPage = page;
    tellSlides();
    return S_OK;
}

// A freed page counts as none, which makes the callers fall back to the current slide.
SlideBase* Selection::masterPage() const
{
    return d->masterPage && !d->masterPage->isFree() ? d->masterPage : nullptr;
}

HRESULT Selection::unselect()
{
    // Happens even when the answer is S_FALSE: slides chosen by hand are then merely shown.
    d->areSlidesChosen = false;
    if (d->shapes.empty() && !d->textShape)
        return S_FALSE;
    d->shapes.clear();
    d->textShape = nullptr;
    tellShapes();
    return S_OK;
}

// Must run while the slide still has its index, by which its neighbours are found. A neighbour
// steps in only when no other slide is selected. Of five slides the fifth has none after it, so
// the fourth is taken.
void Selection::slideLeaves(const _Slide& slide)
{
    if (!contains(d->slides, const_cast<_Slide*>(&slide)))
        return;
    std::erase(d->slides, &slide);
    if (d->slides.empty()) {
        const Slides& slides = m_presentation.slides();
        _Slide* next = slides.item(slide.index() + 1);
        if (!next)
            next = slides.item(slide.index() - 1);
        if (next)
            d->slides.push_back(next);
    }
    d->areSlidesChosen = false;
    tellSlides();
}

void Selection::dropFreed()
{
    if (eraseFreed(d->slides))
        tellSlides();
    bool changed = eraseFreed(d->shapes);
    // Tested apart from the shapes, since a cell can go while its selected table stays.
    if (d->textShape && d->textShape->isFree()) {
        d->textShape = nullptr;
        changed = true;
    }
    if (changed)
        tellShapes();
}

SelectionState Selection::state() const
{
    return *d;
}

void Selection::restore(const SelectionState& state)
{
    // Swaps the state part only; the notice sources keep their listeners.
    const SelectionState old = std::exchange(static_cast<SelectionState&>(*d), state);
    eraseFreed(d->slides);
    eraseFreed(d->shapes);
    if (d->textShape && d->textShape->isFree())
        d->textShape = nullptr;
    // Compared after the freed objects are gone, so a notice goes out only for a real difference.
    // Another caret position in the same text isn't one.
    if (d->slides != old.slides || d->masterPage != old.masterPage)
        tellSlides();
    if (d->shapes != old.shapes || d->textShape != old.textShape)
        tellShapes();
}
