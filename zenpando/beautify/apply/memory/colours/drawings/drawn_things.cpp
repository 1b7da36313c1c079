#include "zenpando/beautify/apply/memory/colours/drawings/drawn_things.h"

#include "zenpando/beautify/apply/memory/colours/drawings/plain_pictures.h"
#include "zenpando/beautify/apply/memory/colours/drawings/signs_on_white.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/art_pictures.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using colored::countKinds;
using colored::Paint;
using colored::Thing;
using colored::Things;

namespace
{

double sizeOf(const Thing& thing)
{
    return thing.frame.width() * thing.frame.height();
}

// What has the colours of the page turns with it.
bool isChosen(const std::optional<Paint>& paint)
{
    return paint && !paint->isOfPage;
}

// It may have a name on it. Cards bear whole sentences, while on a mountain there is a note at one place.
bool mayBePart(const Thing& thing, const std::vector<Thing>& things)
{
    constexpr int longestName = 16, longestOnIt = 20; // letters
    constexpr double mostOfForm = 0.25;
    if (thing.isOfTable() || !(isChosen(thing.ground) || isChosen(thing.line)) ||
        thing.text.trimmed().size() > longestName)
        return false;
    double covered = 0;
    for (const Thing& other : things)
        if (!other.isOfTable() && thing.frame.contains(other.frame.center()) &&
            other.text.trimmed().size() > longestOnIt)
            covered += sizeOf(other);
    return covered <= (thing.isFreeform ? mostOfForm * sizeOf(thing) : 0);
}

bool areNear(const Thing& one, const Thing& other)
{
    constexpr double reach = 8; // points
    return one.frame.adjusted(-reach, -reach, reach, reach)
        .intersects(other.frame.adjusted(0, 0, 1, 1)); // a line has no height
}

const Thing& largestOf(const Things& heap)
{
    return **std::ranges::max_element(heap, {}, [](const Thing* part) { return sizeOf(*part); });
}

// The areas of a map may have frames that are alike.
bool areOfOneForm(const Thing& one, const Thing& other)
{
    constexpr double alike = 0.12;
    if (one.isFreeform || other.isFreeform)
        return one.isFreeform && other.isFreeform && one.isLike(other);
    const auto formOf = [](const Thing& thing) { return std::log(thing.frame.width() / thing.frame.height()); };
    return std::abs(formOf(one) - formOf(other)) < alike;
}

const std::optional<Paint>& ownPaintOf(const Thing& thing)
{
    return thing.fill ? thing.fill : thing.line;
}

QRgb ownColorOf(const Thing& thing)
{
    return ownPaintOf(thing)->color;
}

bool haveOneHue(const Thing& one, const Thing& other)
{
    return hueDistance(ownColorOf(one), ownColorOf(other)) < colored::otherHue;
}

// A funnel, or a bar in several colours.
bool areInOneRow(const Things& areas)
{
    constexpr double alike = 0.1;
    const auto haveSame = [&](auto&& lengthOf) {
        const double first = lengthOf(areas.front()->frame);
        return std::ranges::all_of(
            areas, [&](const Thing* one) { return std::abs(lengthOf(one->frame) - first) <= alike * first; });
    };
    return !areas.empty() && (haveSame([](const QRectF& frame) { return frame.width(); }) ||
                              haveSame([](const QRectF& frame) { return frame.height(); }));
}

// Wood has several shades of a hue that isn't the deck's. Bare parts show it, and their edges.
bool areOfMaterial(const Things& heap, const colored::Dress& dress)
{
    constexpr size_t fewest = 3;
    constexpr int fewestColored = 2, sameHue = 12; // degrees
    constexpr int mostLetters = 2;
    std::vector<QRgb> shades;
    for (const Thing* part : heap)
        for (const std::optional<Paint>& paint : {part->ground, part->stroke})
            if (paint && paint->isPicked && part->text.trimmed().size() <= mostLetters &&
                std::ranges::none_of(
                    shades, [&](QRgb shade) { return differenceBetween(shade, paint->color) <= colored::same; }))
                shades.push_back(paint->color);
    return shades.size() >= fewest && std::ranges::count_if(shades, [&](QRgb shade) {
                                          return isColored(shade) && !dress.hasHueOf(shade, sameHue) &&
                                                 !dress.hasMainHue(shade, sameHue);
                                      }) >= fewestColored;
}

// An island, drawn point by point, and the largest of all. Segments and arrows come several times.
bool haveOutlineOfTheirOwn(const Things& forms)
{
    const Thing* largest = forms.empty() ? nullptr : &largestOf(forms);
    return largest && largest->isFreeform && largest->ground && std::ranges::none_of(forms, [&](const Thing* form) {
               return form != largest && form->isFreeform && form->isLike(*largest);
           });
}

// A cup or a wheel, seen from above.
bool areAroundOneMiddle(const Things& areas)
{
    constexpr ptrdiff_t fewest = 4;
    constexpr double near = 3; // points
    return std::ranges::any_of(areas, [&](const Thing* one) {
        return std::ranges::count_if(areas, [&](const Thing* other) {
                   const QPointF way = one->frame.center() - other->frame.center();
                   return std::hypot(way.x(), way.y()) <= near;
               }) >= fewest;
    });
}

// Parts in many forms and several colours, with hardly a word. Charts are made of like ones, diagrams of names, and
// ornaments have the theme's colours alone.
bool isDrawing(const Things& heap, const colored::Dress& dress)
{
    constexpr size_t fewestParts = 4, fewestForms = 3, fewestHues = 2;
    constexpr size_t fewestOwn = 4;     // colours that the deck doesn't have, such as those of rock and ashes
    constexpr double mostLetters = 2.5; // for each part
    Things areas, forms, colored;       // a river or a road is a form without an area
    double letters = 0;
    for (const Thing* part : heap) {
        letters += part->text.trimmed().size();
        if (part->ground && !part->frame.isEmpty())
            areas.push_back(part);
        if ((part->ground || part->isFreeform) && !part->frame.isEmpty())
            forms.push_back(part);
        if ((part->fill || part->line) && isColored(ownColorOf(*part)))
            colored.push_back(part);
    }
    Things own = areas;
    std::erase_if(own, [&](const Thing* area) { return area->ground->isOfPage || dress.has(area->ground->color); });
    const auto haveOneColor = [](const Thing& one, const Thing& other) {
        return one.ground->color == other.ground->color;
    };
    const auto isPicked = [](const Thing* part) {
        const std::optional<Paint>& paint = part->ground ? part->ground : part->stroke;
        return paint && paint->isPicked;
    };
    const bool isDressed =
        std::ranges::none_of(colored, isPicked) && 2 * std::ranges::count_if(heap, isPicked) < std::ssize(heap);
    const size_t kinds = countKinds(forms, areOfOneForm) + haveOutlineOfTheirOwn(forms);
    return heap.size() >= fewestParts && !isDressed && letters <= mostLetters * double(heap.size()) &&
           !areInOneRow(areas) &&
           (kinds >= fewestForms ? countKinds(colored, haveOneHue) >= fewestHues ||
                                       countKinds(own, haveOneColor) >= fewestOwn || areOfMaterial(heap, dress)
                                 : areAroundOneMiddle(areas) && areOfMaterial(heap, dress));
}

// By what the words say about several of its colours.
bool isExplained(const Things& heap, const NamedColors& named)
{
    constexpr size_t fewestHues = 2;
    Things parts;
    std::ranges::copy_if(heap, std::back_inserter(parts), [&](const Thing* part) {
        return (part->fill || part->line) && part->text.trimmed().isEmpty() && named.has(*part);
    });
    return countKinds(parts, haveOneHue) >= fewestHues;
}

// Bare, about as large, and in line with it.
bool isBeside(const Thing& sign, const Thing& thing)
{
    constexpr double larger = 1.2, smaller = 0.5, tolerance = 0.1;
    constexpr int mostLetters = 2;
    const auto isAsLong = [](double one, double other) { return other <= larger * one && other >= smaller * one; };
    const QPointF way = thing.frame.center() - sign.frame.center();
    return thing.text.trimmed().size() <= mostLetters && isAsLong(sign.frame.width(), thing.frame.width()) &&
           isAsLong(sign.frame.height(), thing.frame.height()) &&
           (std::abs(way.x()) <= tolerance * sign.frame.width() ||
            std::abs(way.y()) <= tolerance * sign.frame.height());
}

std::vector<Things> heapsOfParts(const std::vector<Thing>& things, const QSizeF& page)
{
    constexpr double largest = 0.7; // of the page, or it is its ornament
    Things parts, others;
    for (const Thing& thing : things)
        (mayBePart(thing, things) ? parts : others).push_back(&thing);
    std::erase_if(parts, [&](const Thing* part) { // a card with few words among equal ones
        return part->ground && std::ranges::any_of(others, [&](const Thing* other) { return part->isEqual(*other); });
    });
    std::vector<Things> heaps = colored::heapsOf(parts, areNear);
    std::erase_if(heaps, [&](const Things& heap) {
        const QSizeF size = colored::frameOf(heap).size();
        return size.width() * size.height() >= largest * page.width() * page.height();
    });
    return heaps;
}

// On equal plates, what is drawn on one makes all of them pictures. Where one of several signs forbids, those like it
// tell what is allowed or a must.
std::vector<Things> drawingsOf(const std::vector<Things>& heaps, const Things& bans, const colored::Dress& dress,
                               const NamedColors& named)
{
    const auto forbids = [&](const Things& heap) { return std::ranges::find_first_of(heap, bans) != heap.end(); };
    const auto isDrawn = [&](const Things& heap) { return isDrawing(heap, dress) || isExplained(heap, named); };
    const auto isOfSet = [&](const Things& heap) {
        return std::ranges::any_of(heaps, [&](const Things& other) {
            return colored::areAsLarge(heap, other) &&
                   (forbids(other) || (largestOf(heap).isLike(largestOf(other)) && isDrawn(other)));
        });
    };
    std::vector<Things> drawings, others;
    for (const Things& heap : heaps)
        (isDrawn(heap) || isOfSet(heap) ? drawings : others).push_back(heap);
    // A chair behind the one who sits on it.
    for (Things& drawing : drawings)
        for (const Things& heap : others)
            if (colored::frameOf(drawing).contains(colored::frameOf(heap).center()))
                drawing.insert(drawing.end(), heap.begin(), heap.end());
    return drawings;
}

// Red rings with a bar across them.
Things bansOf(const std::vector<Thing>& things)
{
    constexpr double tolerance = 0.1, shortest = 0.5; // of the ring's width
    const auto isAcross = [&](const Thing& bar, const Thing& ring) {
        const std::optional<Paint>& paint = bar.ground ? bar.ground : bar.line;
        const QPointF way = bar.frame.center() - ring.frame.center();
        return &bar != &ring && !bar.isOfTable() && paint && paint->color == ring.line->color &&
               std::hypot(way.x(), way.y()) <= tolerance * ring.frame.width() &&
               std::hypot(bar.frame.width(), bar.frame.height()) >= shortest * ring.frame.width();
    };
    Things bans;
    for (const Thing& ring : things) {
        if (ring.isOfTable() || ring.ground || !isChosen(ring.line) ||
            colored::toneOf(ring.line->color) != colored::Tone::Red ||
            std::abs(ring.frame.width() - ring.frame.height()) > tolerance * ring.frame.width())
            continue;
        for (const Thing& bar : things)
            if (isAcross(bar, ring))
                bans.insert(bans.end(), {&ring, &bar});
    }
    return bans;
}

// With those beside them, and what is drawn on them.
Things signsOf(const std::vector<Thing>& things, const colored::Dress& dress)
{
    const auto isOwn = [&](const Thing& thing) {
        const std::optional<Paint>& paint = ownPaintOf(thing);
        return !thing.isOfTable() && isChosen(paint) && !dress.has(paint->color);
    };
    // As a sun and a face are, also in a yellow deck.
    const auto isYellow = [](const Thing& thing) {
        return isChosen(thing.fill) && colored::toneOf(thing.fill->color) == colored::Tone::Amber;
    };
    Things signs;
    for (const Thing& thing : things)
        if (thing.isSketch && (isOwn(thing) || isYellow(thing)))
            signs.push_back(&thing);
    const auto addAll = [&](auto&& belongs) {
        const Things found = signs;
        for (const Thing& thing : things)
            if (std::ranges::find(found, &thing) == found.end() &&
                std::ranges::any_of(found, [&](const Thing* sign) { return belongs(thing, *sign); }))
                signs.push_back(&thing);
    };
    addAll([&](const Thing& thing, const Thing& sign) { return isOwn(thing) && isBeside(sign, thing); });
    addAll([&](const Thing& thing, const Thing& sign) {
        return !thing.isOfTable() && isChosen(thing.ground) && thing.text.isEmpty() && colored::liesOn(thing, sign);
    });
    return signs;
}

// Parts of it on which a longer name stands, and grey ones.
Things largePartsOf(const Things& drawing, const std::vector<Thing>& things)
{
    constexpr double reach = 8; // points
    const QRectF frame = colored::frameOf(drawing).adjusted(-reach, -reach, reach, reach);
    Things parts;
    for (const Thing& thing : things)
        if (std::ranges::find(drawing, &thing) == drawing.end() && !thing.isOfTable() &&
            (isChosen(thing.ground) || isChosen(thing.stroke)) && thing.text.trimmed().isEmpty() &&
            frame.contains(thing.frame.adjusted(0, 0, 1, 1)))
            parts.push_back(&thing);
    return parts;
}

// In white or grey, as the streets of a map are. What points to a part of it from beside must be seen on the page.
Things linesOn(const Things& drawn, const std::vector<Thing>& things)
{
    Things lines;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && !thing.ground && !thing.line && isChosen(thing.stroke) && thing.text.isEmpty() &&
            std::ranges::any_of(drawn, [&](const Thing* area) { return area->ground && colored::holds(*area, thing); }))
            lines.push_back(&thing);
    return lines;
}

// Small, with hardly a letter, as in the key beside a map or a plan.
bool mayBeSample(const Thing& thing, const QSizeF& page)
{
    constexpr double largest = 0.1; // of the page's width or height
    constexpr int mostLetters = 2;
    return thing.text.trimmed().size() <= mostLetters && thing.frame.width() <= largest * page.width() &&
           thing.frame.height() <= largest * page.height();
}

// Samples and what shares a colour with them, which is meant by the words there.
Things keyTo(const Things& drawn, const std::vector<Thing>& things, const colored::Dress& dress, const QSizeF& page)
{
    constexpr int longestName = 20; // letters
    const auto areSame = [](const std::optional<Paint>& one, const std::optional<Paint>& other) {
        return one && other && isChosen(one) && one->color == other->color;
    };
    const auto isNamed = [&](const Thing& thing) {
        return thing.text.trimmed().size() <= longestName && (thing.fill || thing.line) &&
               !dress.has(ownColorOf(thing)) && !dress.isMain(ownColorOf(thing));
    };
    Things key;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && std::ranges::find(drawn, &thing) == drawn.end() &&
            std::ranges::any_of(drawn, [&](const Thing* part) {
                return (mayBeSample(thing, page) || (mayBeSample(*part, page) && isNamed(thing))) &&
                       (areSame(thing.fill, part->fill) || ((!thing.fill || (thing.line && thing.line->isPicked)) &&
                                                            areSame(thing.line, ownPaintOf(*part))));
            }))
            key.push_back(&thing);
    return key;
}

// Boxes in the fill and the edge of a ring or an area say what it means.
Things boxesLike(const Things& drawn, const std::vector<Thing>& things)
{
    const auto areSame = [](const std::optional<Paint>& one, const std::optional<Paint>& other) {
        return one && other && one->isPicked && other->isPicked && one->color == other->color;
    };
    Things boxes;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && std::ranges::find(drawn, &thing) == drawn.end() &&
            std::ranges::any_of(drawn, [&](const Thing* part) {
                return areSame(thing.fill, part->fill) && areSame(thing.line, part->line);
            }))
            boxes.push_back(&thing);
    return boxes;
}

Things logosOf(const std::vector<Thing>& things, _Slide& slide)
{
    const QSet<int> parts = partsOfDrawnLogos(slide);
    Things logos;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && parts.contains(thing.place.first))
            logos.push_back(&thing);
    return logos;
}

// Of drawings that are kept for the most part.
Things restOf(const std::vector<Things>& heaps, const Things& drawn)
{
    Things rest;
    for (const Things& heap : heaps) {
        Things others;
        std::ranges::copy_if(heap, std::back_inserter(others),
                             [&](const Thing* part) { return std::ranges::find(drawn, part) == drawn.end(); });
        if (2 * others.size() < heap.size())
            rest.insert(rest.end(), others.begin(), others.end());
    }
    return rest;
}

// Strips along an edge of the page that come back on other slides, whatever is drawn right beside them.
std::vector<Thing> withoutBarsOfDeck(const std::vector<Thing>& things, _Slide& slide)
{
    constexpr double thickest = 0.2, rim = 1; // of the page, points
    const QRectF page({}, slide.size());
    const auto isFlatAtEdge = [&](const QRectF& bar) {
        return (bar.height() <= thickest * page.height() &&
                (bar.top() <= rim || bar.bottom() >= page.bottom() - rim)) ||
               (bar.width() <= thickest * page.width() && (bar.left() <= rim || bar.right() >= page.right() - rim));
    };
    LikeShapes likes;
    std::vector<Thing> others;
    std::ranges::remove_copy_if(things, std::back_inserter(others), [&](const Thing& thing) {
        Shape* shape = !thing.isOfTable() && thing.ground && isFlatAtEdge(thing.frame)
                           ? slide.shapes().findById(thing.place.first)
                           : nullptr;
        return shape && theme_color::isAlongEdge(*shape) && likes.countFor(*shape).slides > 1;
    });
    return others;
}

} // namespace

DrawnThings::DrawnThings(const std::vector<Thing>& all, const colored::Dress& dress, const NamedColors& named,
                         _Slide& slide)
{
    const std::vector<Thing> things = withoutBarsOfDeck(all, slide);
    const std::vector<Things> heaps = heapsOfParts(things, slide.size());
    Things drawn = bansOf(things);
    for (Things drawing : drawingsOf(heaps, drawn, dress, named)) {
        const Things large = largePartsOf(drawing, things);
        drawing.insert(drawing.end(), large.begin(), large.end());
        drawn.insert(drawn.end(), drawing.begin(), drawing.end());
    }
    const Things lines = linesOn(drawn, things);
    drawn.insert(drawn.end(), lines.begin(), lines.end());
    const Things key = keyTo(drawn, things, dress, slide.size());
    drawn.insert(drawn.end(), key.begin(), key.end());
    const Things rest = restOf(heaps, drawn);
    drawn.insert(drawn.end(), rest.begin(), rest.end());
    const Things flags = colored::flagsOf(things, slide);
    for (const Things& pictures :
         {signsOf(things, dress), colored::cloudsOf(things, slide), colored::landscapeOf(things, dress, slide),
          colored::riversOf(things, dress, slide), colored::orderingSignsOf(things, dress, slide),
          colored::signsOnWhite(things, dress, slide.size()), logosOf(things, slide), flags})
        drawn.insert(drawn.end(), pictures.begin(), pictures.end());
    const Things boxes = boxesLike(drawn, things);
    drawn.insert(drawn.end(), boxes.begin(), boxes.end());
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    m_looks = DrawnLooks(drawn, flags, page);
    m_apart = PartsApart(heaps, page);
}

HRESULT DrawnThings::keep(_Slide& slide) const
{
    const HRESULT code = m_looks.keep(slide);
    return failed(code) ? code : m_apart.keep(slide);
}
