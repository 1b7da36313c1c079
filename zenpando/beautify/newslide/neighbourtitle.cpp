/*
 * Gives a new slide's title the place and the letters that headings on the slides around it share.
 * takeTitleOf first picks one heading that stands in line with one on another slide and hands it
 * on in Headings, together with those it was compared with. takePlace works from the way they
 * stand in line, takeLetters from the letters in which they agree, and the place is set before the
 * letters. Without a heading to go by the title stays as it is, and a failing call ends the work
 * with its code.
 */
#include "zenpando/beautify/newslide/neighbourtitle.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/beautify/newslide/neighbourlook.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>

using namespace BEAUTIFYDOCUMENT;

namespace
{

Font lettersOf(const Shape& text)
{
    return text.textFrame().textRange().font();
}

int alignmentOf(const Shape& text)
{
    return text.textFrame().textRange().paragraphFormat().alignment();
}

QColor colorOf(const Shape& text)
{
    const drawing::SchemeColorInterpreter theme = text.page().themeAgent().interpreter();
    return lettersOf(text).color().toQColor(&theme);
}

// That of an earlier new slide may still be empty. Typed ones are short words near the top, the largest first.
std::vector<Shape*> headingsOf(_Slide& slide)
{
    constexpr double zone = 0.2; // of the page's height
    constexpr int longest = 60;
    // A title that is found here is the sole heading wherever it stands on the page; the zone
    // below holds for typed texts alone.
    Shape* title = titlePlaceholderOf(slide.shapes());
    if (title && (title->textFrame().hasText() == TriTrue || slide.tags().contains(TagKey::slideType)))
        return {title};
    std::vector<Shape*> headings = slide.shapes().range().shapes();
    // On a page 540 points high the middle of a typed text must lie within the upper 108.
    std::erase_if(headings, [&](Shape* shape) {
        const QRectF place = shape->frame();
        return !isPlainTextShape(shape) || place.top() < 0 || place.center().y() > zone * slide.size().height() ||
               shape->textFrame().textRange().text().size() > longest;
    });
    // Stable, so that texts of one size keep the order of the slide's shapes.
    std::ranges::stable_sort(headings, std::greater(), [](const Shape* shape) { return lettersOf(*shape).size(); });
    return headings;
}

// The order counts: headingsOf takes the smallest value over several comparisons, so a shared left
// edge goes before a shared middle, and Elsewhere comes last.
enum class Stands { InLineAtLeft, InLineInMiddle, Elsewhere };

Stands standsLike(const Shape& one, const Shape& other)
{
    constexpr double near = 12; // points
    const QRectF place = one.frame(), like = other.frame();
    if (std::abs(place.top() - like.top()) > near)
        return Stands::Elsewhere;
    const double page = one.page().size().width();
    // Short boxes of one width in the middle of the page share their left edge as well. On a page
    // 960 wide, two boxes 300 wide at 330 are therefore compared by their middles, and the new
    // title is centred instead of starting at 330.
    const bool isShortInMiddle = place.width() < page / 2 && std::abs(place.center().x() - page / 2) < near;
    if (std::abs(place.left() - like.left()) < near && !isShortInMiddle)
        return Stands::InLineAtLeft;
    return std::abs(place.center().x() - like.center().x()) < near ? Stands::InLineInMiddle : Stands::Elsewhere;
}

struct Headings {
    // Null when no heading was found; agreeIn and takeLetters read it without asking.
    const Shape* usual = nullptr;
    Stands stands = Stands::Elsewhere; // as one of the others does
    std::vector<Shape*> others;

    // Exact equality with one other heading is enough; without others the answer is no.
    template<class Read>
    bool agreeIn(Read read) const
    {
        return std::ranges::any_of(others, [&](const Shape* other) { return read(*other) == read(*usual); });
    }
};

// None where what was typed stands nowhere else: it may be no heading. The model's own may be out of line.
Headings headingsOf(const Neighbours& neighbours)
{
    std::vector<_Slide*> slides = neighbours.others;
    if (neighbours.model)
        slides.insert(slides.begin(), neighbours.model);
    Headings headings;
    // The model is tried first, and the search ends with the first slide that has a heading in
    // line with one elsewhere.
    for (size_t at = 0; at < slides.size() && headings.stands == Stands::Elsewhere; ++at) {
        std::vector<Shape*> others;
        for (size_t other = 0; other < slides.size(); ++other)
            if (other != at)
                std::ranges::copy(headingsOf(*slides[other]), std::back_inserter(others));
        for (const Shape* heading : headingsOf(*slides[at])) {
            Stands stands = Stands::Elsewhere;
            for (const Shape* other : others)
                stands = std::min(stands, standsLike(*heading, *other));
            // The first slide's real title is kept even when it stands alone. Its stand is then
            // Elsewhere, so takePlace leaves the place, while takeLetters can still use its
            // letters. A later slide with a heading in line replaces it.
            if (stands != Stands::Elsewhere || (at == 0 && heading->isTitle()))
                headings = {heading, stands, others};
            if (stands != Stands::Elsewhere)
                break;
        }
    }
    return headings;
}

HRESULT takeLetters(const Headings& headings, Shape& title)
{
    // Sets a value where another heading shares it and the title has a different one, so nothing
    // is written without need.
    const auto take = [&](auto read, auto set) {
        const bool isAnother = headings.agreeIn(read) && read(*headings.usual) != read(title);
        return isAnother ? set(read(*headings.usual)) : S_OK;
    };
    constexpr int alike = 40; // of 255: reds, for example
    // Colours are compared as they show under the theme of their own page. They may differ a
    // little from each other, but what is set is the usual heading's own.
    const QRgb color = colorOf(*headings.usual).rgb();
    const bool isTheirs = std::ranges::any_of(
        headings.others, [&](const Shape* other) { return differenceBetween(colorOf(*other).rgb(), color) < alike; });
    Font letters = lettersOf(title);
    HRESULT code =
        isTheirs && colorOf(title).rgb() != color ? letters.setColor(lettersOf(*headings.usual).color()) : S_OK;
    const auto sizeOf = [](const Shape& text) { return lettersOf(text).size(); };
    const float size = sizeOf(*headings.usual);
    // With a title of 40 points, a usual heading of 28 and others of 24 and 32, no size is shared,
    // but 40 would be larger than them all, so 28 is taken.
    const bool areAllSmaller =
        !headings.others.empty() && size < letters.size() &&
        std::ranges::all_of(headings.others, [&](const Shape* other) { return sizeOf(*other) < letters.size(); });
    const bool isTyped = !headings.usual->isTitle(); // and as high as its words
    const bool isMeant = isTyped || headings.agreeIn(sizeOf) || areAllSmaller;
    if (succeeded(code) && isMeant && size > 0 && size != letters.size())
        code = letters.setSize(size);
    if (succeeded(code))
        code = take([](const Shape& text) { return lettersOf(text).bold(); },
                    [&](int bold) { return bold == TriMixed ? S_OK : letters.setBold(bold == TriTrue); });
    if (succeeded(code))
        code = take([](const Shape& text) { return lettersOf(text).name(); },
                    [&](const QString& name) { return name.isEmpty() ? S_OK : letters.setName(name); });
    if (succeeded(code))
        code = take([](const Shape& text) { return lettersOf(text).eastAsianName(); },
                    [&](const QString& name) { return name.isEmpty() ? S_OK : letters.setEastAsianName(name); });
    return code;
}

bool standsAsInLayout(const Shape& title)
{
    // A typed heading has no source and so counts as moved.
    const Shape* source = title.isTitle() ? title.placeholderSource() : nullptr;
    return source && source->frame() == title.frame();
}

bool crossesArt(SlideBase& page, const QRectF& place)
{
    return hasEdge(SlideGrounds(page, SlideGrounds::PageAlone), place);
}

// Boxes of typed titles are as wide as their words: the new ones get the room up to the same margin on the other side.
HRESULT takePlace(const Headings& headings, Shape& title)
{
    if (headings.stands == Stands::Elsewhere)
        return S_OK;
    const double page = title.page().size().width();
    const bool isInMiddle = headings.stands == Stands::InLineInMiddle;
    int alignment = isInMiddle ? int(AlignCenter) : alignmentOf(*headings.usual);
    QRectF place = headings.usual->frame();
    if (isInMiddle) {
        constexpr double most = 0.9; // of the way to the nearer edge of the page
        const double middle = place.center().x();
        // A box 300 wide around 480 on a page 960 wide gets half = max(150, 0.9 * 480) = 432 and
        // reaches from 48 to 912.
        const double half = std::max(place.width() / 2, most * std::min(middle, page - middle));
        place = QRectF(middle - half, place.top(), 2 * half, place.height());
    } else if (!headings.usual->isTitle() || place.width() < page / 2) {
        // A box from 60 to 260 on a page 960 wide is drawn out to 900; its left edge stays.
        place.setRight(std::max(place.right(), page - place.left()));
        alignment = AlignLeft;
    }
    // A title that is clear of the art isn't brought onto it. One that crosses it already is moved
    // all the same.
    if (crossesArt(title.page(), place) && !crossesArt(title.page(), title.frame()))
        return S_OK;
    const HRESULT code = place == title.frame() ? S_OK : title.setFrame(place);
    return failed(code) || alignment == alignmentOf(title)
               ? code
               : title.textFrame().textRange().paragraphFormat().setAlignment(alignment);
}

} // namespace

bool hasHeading(_Slide& slide)
{
    // headingsOf returns a title placeholder whatever its height, so this limit sorts out the low
    // ones: on a page of 540 the middle must lie above 162.
    constexpr double lowest = 0.3; // of the page's height; covers and dividers have theirs further down
    return std::ranges::any_of(headingsOf(slide), [&](const Shape* heading) {
        return heading->frame().center().y() < lowest * slide.size().height();
    });
}

HRESULT takeTitleOf(const Neighbours& neighbours, Shape& title, TellingTitles telling)
{
    const Headings headings = headingsOf(neighbours);
    if (!headings.usual)
        return S_OK;
    // The letters are taken even when the place stays.
    const bool staysInPlace = telling == TellingTitles::Moved && standsAsInLayout(*headings.usual);
    const HRESULT code = staysInPlace ? S_OK : takePlace(headings, title);
    return failed(code) ? code : takeLetters(headings, title);
}
