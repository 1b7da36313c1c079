// How a slide follows a new layout or design.
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"

#include <set>

namespace
{

// One placeholder of the slide and the place it gets in the new layout. A place stands in one pair
// at most. Without one, applyLayout unlinks a filled shape and removes an empty one.
struct Pair {
    Shape* shape;
    Shape* source; // placeholder of the layout; null = none is left for the shape
};

std::vector<Shape*> placeholdersOf(SlideBase& page)
{
    std::vector<Shape*> found;
    for (Shape* shape : page.shapes().range())
        if (shape->isPlaceholder())
            found.push_back(shape);
    return found;
}

// An index that is a body's in one layout may be the date's in the next, or that of a picture, which has no marks for
// lists.
bool canTakePlace(const Shape& shape, const Shape& place)
{
    // The same kind always fits, so a date may take a date's place. A body can't take a date's
    // place, nor can a shape with text take a picture's.
    const auto own = PlaceholderKind(shape.placeholderKind());
    const auto offered = PlaceholderKind(place.placeholderKind());
    const bool isTextForPicture = offered == PlaceholderKind::Picture && shape.drawing().hasText();
    return own == offered ||
           (!placeholder::isHeaderOrFooter(own) && !placeholder::isHeaderOrFooter(offered) && !isTextForPicture);
}

// Compares type and index as text, such as "body 1", in any order but with repeats counted. Names
// and positions of the shapes play no part.
bool offerTheSame(CustomLayout& a, CustomLayout& b)
{
    const auto offers = [](CustomLayout& layout) {
        std::multiset<std::string> all;
        for (const Shape* shape : placeholder::offeredBy(layout)) {
            const pugi::xml_node element = placeholder::elementOf(shape->node());
            all.insert(std::string(element.attribute("type").value()) + ' ' + element.attribute("idx").value());
        }
        return all;
    };
    return offers(a) == offers(b);
}

// Pairs the slide's placeholders with places of the new layout and changes nothing yet. Shapes
// choose one after the other, and the second choice of an early one can be the best of a later
// one, so the order set up here decides who goes without.
std::vector<Pair> matchAll(_Slide& slide, CustomLayout& layout)
{
    std::vector<Shape*> own = placeholdersOf(slide);
    // Filled ones choose first, so that content finds a place before empty frames do; and before those that have left
    // the layout, which stay apart when they would find nothing new.
    const auto isLinked = [old = slide.layout()](Shape* shape) {
        return old && placeholder::matchOn(*old, *shape, false);
    };
    std::stable_partition(own.begin(), own.end(), isLinked);
    // The partition has put the linked shapes first, so this cuts off the rest. They get no pair,
    // and applyLayout leaves them untouched.
    if (slide.layout() && offerTheSame(*slide.layout(), layout))
        own.erase(std::find_if_not(own.begin(), own.end(), isLinked), own.end());
    // A stable partition keeps the former order within each half: filled linked, filled unlinked,
    // empty linked, empty unlinked.
    std::stable_partition(own.begin(), own.end(), [](Shape* shape) { return placeholder::hasContent(*shape); });
    std::vector<Shape*> free = placeholder::offeredBy(layout);
    // Takes a place out of the free ones, so that no second shape can get it.
    const auto take = [&free](auto&& fits) -> Shape* {
        const auto found = std::find_if(free.begin(), free.end(), fits);
        if (found == free.end())
            return nullptr;
        Shape* taken = *found;
        free.erase(found);
        return taken;
    };

    std::vector<Pair> pairs;
    for (Shape* shape : own) {
        // The layout's own match comes first, if it is still free and of a fitting kind; else any
        // free place of a similar kind will do. Of two filled bodies and one body place, the
        // second body ends without a source.
        const Shape* best = placeholder::matchOn(layout, *shape, true);
        Shape* source = take([&](Shape* one) { return one == best && canTakePlace(*shape, *one); });
        if (!source)
            source = take([&](Shape* one) {
                return placeholder::areAlike(PlaceholderKind(one->placeholderKind()),
                                             PlaceholderKind(shape->placeholderKind()));
            });
        pairs.push_back({shape, source});
    }
    return pairs;
}

std::vector<PlaceholderKind> placesOf(CustomLayout& layout)
{
    std::vector<PlaceholderKind> kinds;
    for (const Shape* shape : placeholder::offeredBy(layout))
        if (const auto kind = PlaceholderKind(shape->placeholderKind()); !placeholder::isHeaderOrFooter(kind))
            kinds.push_back(kind);
    return kinds;
}

// Subtitles are for covers, though they take a body's text.
bool areForTheSame(PlaceholderKind a, PlaceholderKind b)
{
    return placeholder::areAlike(a, b) && (a == PlaceholderKind::Subtitle) == (b == PlaceholderKind::Subtitle);
}

// Tries the name, then the code, then the set of places, then a title-only layout and at last the
// first one. Null comes back only when the master has no first layout.
CustomLayout* counterpart(const _Master& master, CustomLayout* layout)
{
    CustomLayout* found = layout ? master.layoutByName(layout->name()) : nullptr;
    if (found || !layout)
        return found ? found : master.layout(1);
    if (layout->code() != LayoutCustom) {
        found = master.layoutByCode(layout->code());
        return found ? found : master.layout(1);
    }
    // That code says nothing of what the layout is for; its places do.
    const std::vector<PlaceholderKind> wanted = placesOf(*layout);
    // The order of places doesn't matter: title, body, body fits a layout that lists body, title,
    // body.
    for (CustomLayout* other : master.layouts())
        if (std::ranges::is_permutation(placesOf(*other), wanted, areForTheSame))
            return other;
    found = master.layoutByCode(LayoutTitleOnly);
    return found ? found : master.layout(1);
}

} // namespace

// The order of steps counts: shapes without a place are dealt with under the old layout, then the
// link is changed, then the others are linked to the new places. Call it within a change; it
// throws when an edit is refused.
void _Slide::applyLayout(CustomLayout& layout, bool addMissing)
{
    const std::vector<Pair> pairs = matchAll(*this, layout);
    // While the old layout still answers for the frames.
    for (const Pair& pair : pairs) {
        if (pair.source)
            continue;
        if (placeholder::hasContent(*pair.shape))
            placeholder::unlink(*pair.shape);
        else if (failed(pair.shape->remove()))
            throw package::EditRefused();
    }

    // The sizes are read now, because a frame may come from the layout and would be the new one
    // after the link is changed.
    std::vector<std::pair<Shape*, QSizeF>> pictures;
    for (const Pair& pair : pairs)
        if (pair.source && pair.shape->drawing().isPicture())
            pictures.emplace_back(pair.shape, pair.shape->frame().size());

    package::Part& own = *part();
    // Goes over a copy of the list, since removing a relationship changes the original.
    for (const package::Relationship& link : std::vector(own.relationships()))
        if (link.type.endsWith(QLatin1String("/slideLayout")))
            journal().removeRelationship(own, link.id);
    journal().addRelationship(own, relation::slideLayout, *layout.part());

    for (const Pair& pair : pairs)
        if (pair.source)
            placeholder::link(*pair.shape, *pair.source);
    for (const auto& [picture, former] : pictures)
        if (failed(picture->picture().followFrame(former)))
            throw package::EditRefused();
    if (!addMissing)
        return;
    // Places that no pair has taken are filled with new placeholders. Date, footer and number are
    // left out; AddHeadersFooters is the way to get those.
    for (Shape* source : placeholder::offeredBy(layout)) {
        const bool isTaken =
            std::any_of(pairs.begin(), pairs.end(), [&](const Pair& pair) { return pair.source == source; });
        if (!isTaken && !placeholder::isHeaderOrFooter(PlaceholderKind(source->placeholderKind())))
            placeholder::addTo(*this, *source);
    }
}

HRESULT _Slide::setLayout(CustomLayout& layout)
{
    if (isFree() || layout.isFree() || &layout.presentation() != &presentation())
        return E_FAIL;
    return presentation().transactionTool().change([&] {
        // Read before the layout changes, since design() would give the new one afterwards. Only
        // once the slide has left it can the old design turn out to be unused.
        Design* old = design();
        applyLayout(layout, true);
        if (old)
            old->vanishWhenUnused();
        return S_OK;
    });
}

HRESULT _Slide::setLayoutOnly(CustomLayout& layout)
{
    if (isFree() || layout.isFree() || &layout.presentation() != &presentation())
        return E_FAIL;
    return presentation().transactionTool().change([&] {
        Design* old = design();
        applyLayout(layout, false);
        if (old)
            old->vanishWhenUnused();
        return S_OK;
    });
}

// Looks only in the master that the slide has now, so the design stays. A code that no layout
// there has gives E_INVALIDARG.
HRESULT _Slide::setLayoutCode(int code)
{
    const _Master* master = isFree() ? nullptr : this->master();
    if (!master)
        return E_FAIL;
    CustomLayout* layout = master->layoutByCode(code);
    return layout ? setLayout(*layout) : E_INVALIDARG;
}

// Adds no placeholders for places left over. It throws instead of returning a code, as it runs
// inside the changes of setDesign and SlideRange::copyTo, which take care of the old design
// themselves.
void _Slide::applyDesign(Design& design)
{
    CustomLayout* target = counterpart(design.master(), layout());
    if (!target)
        throw package::EditRefused();
    applyLayout(*target, false);
    if (failed(dropColorScheme()))
        throw package::EditRefused();
}

HRESULT _Slide::setDesign(Design& design)
{
    if (isFree() || design.isFree() || &design.master().presentation() != &presentation())
        return E_FAIL;
    if (this->design() == &design)
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        Design* old = this->design();
        applyDesign(design);
        if (old)
            old->vanishWhenUnused();
        return S_OK;
    });
}
