/*
 * Maps command names to numbers and carries the commands out for a window or for the application.
 * A new slide goes behind the current one, and most of the code picks its layout: predicates judge
 * a layout by its placeholders, nearest() searches outwards from the current slide, and
 * layoutToGoOnWith() tries the candidates in order of preference. addSlide() then adds the slide,
 * lets the add-on work on it and selects it, within one user step.
 */
#include "host/shell/builtincommands.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

#include <algorithm>
#include <functional>

namespace
{

double areaOf(const Shape& shape)
{
    const QRectF frame = shape.frame();
    return frame.width() * frame.height();
}

// A title with more room for content than for itself. Covers and sections are followed by what they announce.
bool isForContent(CustomLayout& layout)
{
    if (layout.code() == LayoutTitle || layout.code() == LayoutSectionHeader)
        return false;
    const std::vector<Shape*> places = placeholder::offeredBy(layout);
    const auto title = std::ranges::find_if(places, &Shape::isTitle);
    // One larger place is enough. A title of 800 by 100 has an area of 80000: a body of 800 by 400
    // exceeds it, one of 800 by 60 does not, and an equal one does not count either.
    return title != places.end() && std::ranges::any_of(places, [&](const Shape* place) {
               const auto kind = PlaceholderKind(place->placeholderKind());
               return (kind == PlaceholderKind::Object || kind == PlaceholderKind::Body) &&
                      areaOf(*place) > areaOf(**title);
           });
}

std::vector<Shape*> contentPlacesOf(CustomLayout& layout)
{
    std::vector<Shape*> places = placeholder::offeredBy(layout);
    // Headers and footers would upset the counts made by the callers: a title with a footer still
    // has to count as one place.
    std::erase_if(places, [](const Shape* place) {
        return placeholder::isHeaderOrFooter(PlaceholderKind(place->placeholderKind()));
    });
    return places;
}

// Its content is all drawn by hand.
bool isForTitleAlone(CustomLayout& layout)
{
    const std::vector<Shape*> places = contentPlacesOf(layout);
    return places.size() == 1 && PlaceholderKind(places[0]->placeholderKind()) == PlaceholderKind::Title;
}

bool isForTitleAndText(CustomLayout& layout)
{
    const std::vector<Shape*> places = contentPlacesOf(layout);
    // Exactly two places are left, and one of them has to be a title. Two columns below a title
    // make three and do not match.
    return places.size() == 2 && std::ranges::any_of(places, &Shape::isTitle) &&
           std::ranges::any_of(places, [](const Shape* place) {
               const auto kind = PlaceholderKind(place->placeholderKind());
               return kind == PlaceholderKind::Object || kind == PlaceholderKind::Body;
           });
}

// Such as that of a headline which is no title.
bool isForWords(CustomLayout& layout)
{
    return std::ranges::any_of(contentPlacesOf(layout), [](const Shape* place) {
        return placeholder::areAlike(PlaceholderKind(place->placeholderKind()), PlaceholderKind::Body);
    });
}

// Several slides have it, but not the cover: the deck goes on with it, however little room it has for text.
bool isUsual(CustomLayout& layout)
{
    const Slides& slides = layout.presentation().slides();
    // The first slide is used without a null check, so the deck must not be empty. That holds here
    // because the layouts come from slides in use.
    if (slides.item(1)->layout() == &layout || layout.code() == LayoutTitle || layout.code() == LayoutSectionHeader ||
        !(isForTitleAlone(layout) || isForTitleAndText(layout)))
        return false;
    int count = 0;
    // Counting stops at the second slide found, as more would not change the answer.
    for (int number = 1; number <= slides.count() && count < 2; ++number)
        count += slides.item(number)->layout() == &layout;
    return count > 1;
}

// Of two that are as near, the one before.
CustomLayout* nearest(const _Slide& current, const std::function<CustomLayout*(const _Slide&)>& layoutFrom)
{
    const Slides& slides = current.presentation().slides();
    const int index = current.index();
    // From slide 3 of 5 the order is 3, 3, 2, 4, 1, 5. Numbers outside the deck are asked for as
    // well and rely on item() giving null. The farthest slide is count - 1 away, so the whole deck
    // is covered.
    for (int distance = 0; distance < slides.count(); ++distance)
        for (const int number : {index - distance, index + distance})
            if (const _Slide* slide = slides.item(number))
                if (CustomLayout* layout = layoutFrom(*slide))
                    return layout;
    return nullptr;
}

CustomLayout* nearestInUse(const _Slide& current, bool (*suits)(CustomLayout&))
{
    return nearest(current, [&](const _Slide& slide) {
        CustomLayout* layout = slide.layout();
        return layout && suits(*layout) ? layout : nullptr;
    });
}

// Of its master, whether or not a slide has it.
CustomLayout* layoutForText(const _Slide& slide)
{
    const _Master* master = slide.master();
    if (!master)
        return nullptr;
    // A layout marked with the code for title and content wins without a look at its places. The
    // search below is for masters that have no such mark.
    if (CustomLayout* marked = master->layoutByCode(LayoutObject))
        return marked;
    for (int number = 1; number <= master->layoutCount(); ++number) {
        CustomLayout& layout = *master->layout(number);
        const bool isVertical = layout.code() == LayoutVerticalText || layout.code() == LayoutVerticalTitle;
        // Vertical layouts can have the same kinds of places, so they are told apart by their
        // code.
        if (!isVertical && isForTitleAndText(layout) && isForContent(layout))
            return &layout;
    }
    return nullptr;
}

// That of the nearest slide on which one could go on writing.
CustomLayout* layoutToGoOnWith(const _Slide& current)
{
    // The order matters: a roomy layout already in use comes before the marked one of the current
    // master, and that before a cramped layout which the deck repeats. Next come the masters of
    // the other slides, and at the end layouts with a title alone or with text but no fitting
    // title. Null means that nothing suited.
    if (CustomLayout* layout = nearestInUse(current, isForContent))
        return layout;
    const _Master* master = current.master();
    if (CustomLayout* marked = master ? master->layoutByCode(LayoutObject) : nullptr)
        return marked;
    if (CustomLayout* layout = nearestInUse(current, isUsual))
        return layout;
    if (CustomLayout* layout = nearest(current, layoutForText))
        return layout;
    CustomLayout* layout = nearestInUse(current, isForTitleAlone);
    return layout ? layout : nearestInUse(current, isForWords);
}

} // namespace

// The type is not looked at, and an unknown name gives the null id 0.
OvoCommandId builtInCommand(int, const QString& name)
{
    if (name == QLatin1String("Beautify"))
        return {CommandBeautify, 0};
    if (name == QLatin1String("NewSlide"))
        return {CommandNewSlide, 0};
    if (name == QLatin1String("Symbol"))
        return {CommandSymbol, 0};
    return {};
}

HRESULT HostActionTarget::execute(int id, int parameter, const QVariant& option, IActionTarget* source)
{
    switch (id) {
    // The source is handed itself as source, and without one the command fails.
    case CommandBeautify:
        // Nothing else happens around the call: its steps and locks are the caller's own.
        return source ? source->execute(id, parameter, option, source) : E_FAIL;
    case CommandNewSlide:
        return addSlide();
    // S_FALSE says that the command was not carried out here, which is also the answer for
    // CommandSymbol.
    default:
        return S_FALSE;
    }
}

HRESULT HostActionTarget::addSlide() const
{
    // Without a window of its own the target asks for the current one at each call, so it follows
    // the user from window to window.
    const KMainWindow* window = m_window ? m_window : kxApp->currentMainWindow();
    _Presentation* presentation = window ? window->activePresentation() : nullptr;
    if (!presentation)
        return E_FAIL;
    if (!presentation->transactionTool().readyForUser())
        return S_FALSE;

    const _Slide* current = presentation->selection().currentSlide();
    UserStep step(presentation->transactionTool(), ovrt::kCachedTr("pando_pandocore", "New Slide", "New Slide"));
    CustomLayout* layout = current ? layoutToGoOnWith(*current) : nullptr;
    // From slide 3 the new one becomes number 4. Without a current slide the number is 0 and no
    // layout has been chosen, so the layout code is used below.
    const int number = current ? current->index() + 1 : 0;
    const SlideRange added =
        layout ? presentation->slides().add(number, *layout) : presentation->slides().add(number, LayoutObject);
    if (added.count() == 0)
        return E_FAIL;
    IPandoAiBeautifyTool* tool = presentationTool();
    // The add-on's work runs before the step is finished. If it fails, the selection is left as it
    // is and the failure code goes to finish().
    const HRESULT code = tool ? tool->afterAddSlide(*added.item(1)) : S_OK;
    return step.finish(failed(code) ? code : presentation->selection().setSlides(added));
}
