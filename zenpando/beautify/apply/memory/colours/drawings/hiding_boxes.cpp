/*
 * Finds boxes painted in the page's own colour and repaints them when that colour has changed. The
 * constructor sifts out boxes without stroke or words that match the page, takes at once those
 * mostly covered by later things, and tests the others as gaps while it walks the slide's leaves.
 * Both kinds end up in m_boxes by shape id. isOne() looks them up there, and keep() reads the
 * page's present colour behind each after the change.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/hiding_boxes.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/drawings/ways_around.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <iterator>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

// What a panel bears doesn't hide it.
static bool isBehindOthers(const Thing& box, const std::vector<Thing>& things)
{
    constexpr double nearly = 0.8;
    QVector<QRectF> inFront;
    // Goes by addresses, so `box` has to be an element of `things` itself and not a copy, and
    // `things` has to run from back to front. For the last element the loop doesn't run.
    for (const Thing* other = &box + 1; other <= &things.back(); ++other)
        if (!other->isOfTable() && other->ground && !colored::holds(box, *other))
            inFront.push_back(other->frame);
    return coveredShare(box.frame, inFront) >= nearly;
}

// It stands out from a panel below it, whatever the page has there.
static bool isOnAnotherColor(const Thing& box, const std::vector<Thing>& things)
{
    // The reversed search begins just before `box` and goes down, so the nearest panel that holds
    // it decides, not one further below.
    const auto below = std::find_if(
        std::make_reverse_iterator(things.begin() + (&box - things.data())), things.rend(),
        [&](const Thing& other) { return !other.isOfTable() && other.ground && colored::holds(other, box); });
    return below != things.rend() && differenceBetween(below->ground->color, box.ground->color) > 1;
}

// Which were made for its light ground.
static bool bearsPicturesOrWords(const Thing& box, const std::vector<Thing>& things, const DrawingShapes& leaves)
{
    // The centre decides, so a picture that sticks out over the edge still counts.
    const auto isOnIt = [&](const QRectF& frame) { return box.frame.contains(frame.center()); };
    return std::ranges::any_of(leaves,
                               [&](const auto* leaf) { return leaf->isPicture() && isOnIt(leaf->api().frame()); }) ||
           std::ranges::any_of(things, [&](const Thing& other) {
               return !other.isOfTable() && !other.ground && !other.text.trimmed().isEmpty() && isOnIt(other.frame);
           });
}

// Open towards the page. `below` is what lies there.
static bool isGap(const drawing::AbstractShape& box, QRgb color, const SlideGrounds& below)
{
    constexpr int samples = 100;
    constexpr double beside = 3, mostlyCovers = 0.8, narrowest = 0.25; // points, of its area, of its edge
    const auto shareOfPage = [&](const std::vector<QRgb>& colors) {
        const auto ofPage =
            std::ranges::count_if(colors, [&](QRgb other) { return differenceBetween(other, color) <= 1; });
        // Without samples the share is 0 instead of a division by zero, so a box with no colours
        // found around it is no gap.
        return double(ofPage) / double(std::max<size_t>(1, colors.size()));
    };
    // About four fifths of what lies under the box must differ from the page, while a quarter of
    // the way around it must match. If 10 of 100 samples beneath have the page's colour, the first
    // test passes, and with 30 it fails; 30 of 100 around the edge are enough for the second.
    return box.geometry() &&
           shareOfPage(below.colorsBehind(QPolygonF(box.api().frame()), samples)) <= 1 - mostlyCovers &&
           shareOfPage(below.colorsAt(colored::wayAround(box, beside))) >= narrowest;
}

HidingBoxes::HidingBoxes(const std::vector<Thing>& things, _Slide& seen)
{
    const SlideGrounds page(seen, SlideGrounds::PageAlone);
    const DrawingShapes leaves = collectSlideShapes(seen.shapes(), Collect::Leaves);
    std::map<int, QRgb> others; // that may be gaps
    for (const Thing& thing : things) {
        if (thing.isOfTable() || !thing.ground || thing.stroke || !thing.text.trimmed().isEmpty())
            continue;
        const std::optional<QColor> behind = page.behind(thing.frame);
        if (!behind || differenceBetween(behind->rgb(), thing.ground->color) > 1)
            continue;
        // A freeform isn't taken for being covered, but it can still turn out to be a gap below.
        if (!thing.isFreeform && isBehindOthers(thing, things) && !isOnAnotherColor(thing, things))
            m_boxes.insert(thing.place.first);
        else if (!bearsPicturesOrWords(thing, things, leaves))
            others.emplace(thing.place.first, thing.ground->color);
    }
    if (others.empty())
        return;
    SlideGrounds below = page;
    for (const drawing::AbstractShape* leaf : leaves) {
        if (const auto box = others.find(leaf->id()); box != others.end() && isGap(*leaf, box->second, below))
            m_boxes.insert(leaf->id());
        // Added after the test, so that a box is compared with what lies below it and not with
        // itself. Leaves that are no candidates are added, too, since they are what a gap cuts
        // into.
        below.add(leaf->api());
    }
}

bool HidingBoxes::isOne(const Thing& thing) const
{
    return m_boxes.contains(thing.place.first);
}

HRESULT HidingBoxes::keep(_Slide& slide) const
{
    if (m_boxes.empty())
        return S_OK;
    // With the page alone, boxes already repainted in this loop don't affect the colour read for
    // the next one.
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const std::optional<QColor> behind =
            m_boxes.contains(leaf->id()) ? page.behind(leaf->api().frame()) : std::nullopt;
        if (!behind)
            continue;
        const OwnColors own(leaf->api());
        theme_color::ShapeFillAgent(leaf->api()).setForeFill(drawing::Fill::solid(drawing::Color::fromQColor(*behind)));
        // The first failure ends the loop, and boxes painted before it keep their new colour.
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
