/*
 * Remembers drawings made of light and dark parts before a slide's colours change, and gives them
 * their light and dark again where the change has mixed it up. The constructor heaps textless
 * freeforms that touch, and stores the near-black, white and grey colours of each heap that passes
 * as a figure by shape id. After the change, keep() reads the present fills, asks isTorn() about
 * each figure and hands the torn ones to bringBack(). The stored figures are all that links the
 * two steps, so the constructor has to run before the change and keep() after it.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/inked_figures.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/drawings/ways_around.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using colored::Things;
using drawing::Color;
using drawing::Fill;

namespace
{

// None stands for a missing paint, for a real colour and for a middle grey alike.
enum class Ink { None, Light, Dark };

// Black, white, and greys near to them. None of anything in a colour.
Ink inkOf(const std::optional<Paint>& paint)
{
    // On a scale from 0 to 1: 0xFF191919 has a lightness of about 0.1 and is dark, while a grey of
    // 0.5 is neither.
    constexpr double light = 0.8, dark = 0.3;
    if (!paint || isColored(paint->color))
        return Ink::None;
    const double lightness = QColor(paint->color).lightnessF();
    return lightness >= light ? Ink::Light : lightness <= dark ? Ink::Dark : Ink::None;
}

bool areInTouch(const Thing& one, const Thing& other)
{
    // In Qt a rectangle without width or height intersects nothing, so the other one grows too, or
    // a straight line would touch no part. A part that begins at 100.5 touches one that ends at
    // 100; one that begins at 102 does not.
    return one.frame.adjusted(-1, -1, 1, 1).intersects(other.frame.adjusted(0, 0, 1, 1));
}

// Icons have few parts.
bool haveLightAndDark(const Things& parts)
{
    constexpr size_t fewestParts = 16;
    constexpr ptrdiff_t fewestOfInk = 3;
    const auto countAreas = [&](Ink ink) {
        return std::ranges::count_if(parts, [&](const Thing* part) { return inkOf(part->ground) == ink; });
    };
    // Only fills count here, not outlines: of 16 parts at least 3 must be light and 3 dark.
    return parts.size() >= fewestParts && countAreas(Ink::Light) >= fewestOfInk && countAreas(Ink::Dark) >= fewestOfInk;
}

// Drawings in colours have their own ways.
bool isFigure(const Things& heap)
{
    const auto inked = std::ranges::count_if(
        heap, [](const Thing* part) { return inkOf(part->ground ? part->ground : part->stroke) != Ink::None; });
    // More than half must be inked: of 16 parts 8 are too few and 9 are enough. An outline speaks
    // for a part just where it has no fill.
    return 2 * inked > std::ssize(heap) && haveLightAndDark(heap);
}

// Below the first a part counts as lost. The second is what its new shade aims at, and what it
// must have had before to get one: a part that was always faint stays so.
constexpr float unseen = 1.2f, seen = 1.4f; // contrasts

// A little off the page: a face stays a light one.
Fill shadeOff(QRgb page, const Fill& own)
{
    constexpr double step = 0.05, furthest = 0.5;
    const double away = isDarkColor(QColor(page)) ? 1 : -1;
    Color shade = own.color();
    // Brightness goes by steps of 0.05, down on a light page and up on a dark one, and stops at
    // the first shade that is seen. After 0.5 the last shade is taken even if its contrast is
    // still too low.
    for (double change = step; drawing::contrast(shade.toRgb() | 0xFF000000, page) < seen && change <= furthest;
         change += step)
        shade.setBrightness(away * change);
    return Fill::solid(shade);
}

} // namespace

InkedFigures::InkedFigures(const std::vector<Thing>& things, _Slide& seen)
{
    constexpr double largest = 0.4; // of the page
    const QSizeF page = seen.size();
    Things parts;
    for (const Thing& thing : things)
        if (thing.isFreeform && thing.text.trimmed().isEmpty() &&
            thing.frame.width() * thing.frame.height() < largest * page.width() * page.height())
            parts.push_back(&thing);
    // No heap has more light or dark parts than all of them together, so no figure is missed by
    // leaving here.
    if (!haveLightAndDark(parts)) // before each is compared with each
        return;
    std::optional<SlideGrounds> grounds;
    for (const Things& heap : colored::heapsOf(parts, areInTouch)) {
        if (!isFigure(heap))
            continue;
        if (!grounds)
            grounds.emplace(seen, SlideGrounds::PageAlone);
        Figure& figure = m_figures.emplace_back();
        for (const Thing* part : heap) {
            const std::optional<Paint>& main = part->ground ? part->ground : part->stroke;
            const std::optional<QColor> behind = grounds->behind(part->frame);
            // A part in a real colour gets an entry without fill and line, so bringBack() leaves
            // its colours alone and still knows it as part of the figure. A contrast of 0, where a
            // colour or the ground is unknown, keeps it from ever being shaded.
            figure.emplace(part->place.first, Part{inkOf(part->ground) != Ink::None ? part->ground : std::nullopt,
                                                   inkOf(part->stroke) != Ink::None ? part->stroke : std::nullopt,
                                                   part->ground || part->gradient,
                                                   main && behind ? drawing::contrast(main->color, behind->rgb()) : 0});
        }
    }
}

// What was in one colour has several now, or what was light is dark and the other way round.
bool InkedFigures::isTorn(const Figure& figure, const std::map<int, Part>& present)
{
    std::map<QRgb, QRgb> changes;
    for (const auto& [id, part] : figure) {
        const auto now = present.find(id);
        if (!part.fill || now == present.end() || !now->second.fill)
            continue;
        const QRgb color = now->second.fill->color;
        // emplace() leaves an entry that is there already, so each former colour is held against
        // what its first part has become. Two white faces of which one is now black differ here.
        // If both are black they agree, and the test for dark finds them.
        const auto& [former, first] = *changes.emplace(part.fill->color, color).first;
        if (differenceBetween(first, color) > colored::same ||
            isDarkColor(QColor(color)) != (inkOf(part.fill) == Ink::Dark))
            return true;
    }
    return false;
}

HRESULT InkedFigures::bringBack(const Figure& figure, _Slide& slide)
{
    // The look may have its ground among the slide's shapes.
    SlideGrounds page(slide, SlideGrounds::PageAlone), below(slide, SlideGrounds::PageAlone);
    // `page` takes in only leaves outside the figure, so a face is measured against the page and
    // not against its own hair. `below` takes in every leaf once it has its final colours, for
    // lines that cross other parts.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (const auto own = figure.find(leaf->id()); own != figure.end()) {
            const Part& part = own->second;
            const OwnColors former(shape);
            theme_color::ShapeFillAgent agent(shape);
            if (part.fill) {
                const Fill fill = colored::fixed(*part.fill);
                const std::optional<QColor> behind = page.behind(shape.frame());
                const bool isLost = behind && drawing::contrast(part.fill->color, behind->rgb()) < unseen;
                agent.setForeFill(isLost && part.contrast >= seen ? shadeOff(behind->rgb(), fill) : fill);
            }
            if (part.line) {
                // Stays empty for a filled part, whose outline therefore always gets its former
                // colour back.
                const std::vector<QRgb> ground = part.isFilled || !leaf->geometry()
                                                     ? std::vector<QRgb>()
                                                     : below.colorsAt(colored::wayAround(*leaf));
                const bool isLost = !ground.empty() && visible::contrastOn(ground, part.line->color) < unseen;
                const auto other = std::ranges::find_if(figure, [&](const auto& one) {
                    return one.second.fill && inkOf(one.second.fill) != inkOf(part.line);
                });
                // A lost line takes the first fill of the opposite ink. There is one, as
                // isFigure() has asked for three light and three dark fills.
                agent.setOutline(colored::fixed(isLost && part.contrast >= seen ? *other->second.fill : *part.line));
            }
            if (const HRESULT code = former.note(); failed(code))
                return code;
        } else {
            page.add(shape);
        }
        // Not before its line is done, or the line would be measured against itself.
        below.add(shape);
    }
    return S_OK;
}

HRESULT InkedFigures::keep(_Slide& slide) const
{
    if (m_figures.empty())
        return S_OK;
    std::map<int, Part> present;
    // Cells are left out, as they are not shapes with an id of their own. Contrast stays 0 here
    // because isTorn() looks at fills alone.
    for (const Thing& thing : colored::thingsOf(slide, slide.themeAgent().interpreter()))
        if (!thing.isOfTable())
            present.emplace(thing.place.first, Part{.fill = thing.ground, .line = thing.stroke});
    for (const Figure& figure : m_figures)
        if (isTorn(figure, present))
            if (const HRESULT code = bringBack(figure, slide); failed(code))
                return code;
    return S_OK;
}
