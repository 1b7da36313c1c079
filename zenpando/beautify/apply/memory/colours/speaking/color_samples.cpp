/*
 * Recognises rows of bare shapes whose hand-picked colours stand for something, and keeps these
 * colours through a change. `ColorSamples` gathers bare shapes, sorts them into groups of like
 * ones and tests the colours of each group; then it adds whatever else on the slide has a sample's
 * colour. `keepSamples` runs after the change on the remembered looks and gives an edge to samples
 * that the ground behind them would hide. `losesSamples` compares two states of a slide by the ids
 * of their shapes.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/color_samples.h"

#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/beautify/apply/memory/picture_edges.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <QColor>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

namespace
{

bool mayBeSample(const Thing& thing)
{
    return !thing.isOfTable() && thing.words.empty() && thing.ground && thing.ground->isPicked;
}

// Nothing stands on it, such as an icon on its disc. The panel below it is far larger.
bool isBare(const Thing& thing, const std::vector<QRectF>& frames)
{
    constexpr double farLarger = 4;
    const double size = thing.frame.width() * thing.frame.height();
    // A disc of 100 by 100 with an icon of 50 by 50 at its centre is not bare. A panel of 200 by
    // 200 behind it has four times its area and doesn't count. Equal frames are skipped, or each
    // shape would be found standing on itself.
    return std::ranges::none_of(frames, [&](const QRectF& other) {
        return other != thing.frame && other.contains(thing.frame.center()) &&
               other.width() * other.height() < farLarger * size;
    });
}

// From dark to pale, or back.
bool areSteps(const std::vector<const Thing*>& things)
{
    const auto lightnessOf = [](const Thing* thing) { return QColor(thing->ground->color).lightnessF(); };
    return std::ranges::is_sorted(things, {}, lightnessOf) ||
           std::ranges::is_sorted(things, std::greater(), lightnessOf);
}

// Shades of one hue are steps, unless the words beside them say what colours they are. A colour may come back in
// another row.
bool areOfManyColors(const std::vector<const Thing*>& things, const NamedColors& named)
{
    const bool areNamed = std::ranges::any_of(things, [&](const Thing* thing) { return named.mayName(*thing); });
    const size_t fewest = areNamed ? 3 : 4;
    constexpr double nearlyAll = 0.8;
    std::vector<QRgb> colors;
    for (const Thing* thing : things)
        if (std::ranges::none_of(colors, [&](QRgb color) { return color == thing->ground->color; }))
            colors.push_back(thing->ground->color);
    const auto hasOtherHue = [&](QRgb one) {
        return isColored(one) && std::ranges::any_of(colors, [&](QRgb other) {
                   return isColored(other) && hueDistance(one, other) >= colored::otherHue;
               });
    };
    // Five shapes in four colours pass, as 0.8 of five is four; six in four colours don't. Without
    // names beside them, a row of one hue or of greys still passes if its lightness goes up and
    // down.
    return colors.size() >= fewest && double(colors.size()) >= nearlyAll * double(things.size()) &&
           (areNamed || std::ranges::any_of(colors, hasOtherHue) || !areSteps(things));
}

// White ones are paper, but for the samples themselves.
bool hasColorOf(const Thing& thing, const Thing* sample)
{
    constexpr double white = 0.95;
    return &thing == sample || (thing.ground && thing.ground->color == sample->ground->color &&
                                QColor(thing.ground->color).lightnessF() < white);
}

} // namespace

ColorSamples::ColorSamples(const std::vector<Thing>& things, const NamedColors& named, _Slide& slide)
{
    std::vector<QRectF> frames;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (leaf->api().hasChart() == TriTrue) // its parts take new colours, and so does its key
            return;
        frames.push_back(leaf->api().frame());
    }
    std::vector<const Thing*> bare;
    for (const Thing& thing : things)
        if (mayBeSample(thing) && isBare(thing, frames))
            bare.push_back(&thing);
    std::vector<const Thing*> samples;
    while (!bare.empty()) {
        // The partition has to be stable: `areSteps` reads the lightness in the order of the
        // things, and a shuffled row of shades would pass for samples.
        const auto others = std::stable_partition(
            bare.begin(), bare.end(), [first = bare.front()](const Thing* one) { return one->isLike(*first); });
        const std::vector<const Thing*> equal(bare.begin(), others);
        bare.erase(bare.begin(), others);
        if (areOfManyColors(equal, named))
            samples.insert(samples.end(), equal.begin(), equal.end());
    }
    for (const Thing& thing : things)
        if (std::ranges::any_of(samples, [&](const Thing* sample) { return hasColorOf(thing, sample); }))
            m_found.push_back(&thing);
}

bool ColorSamples::isOne(const Thing& thing) const
{
    // Found by address, not by place or look, so this takes things of the very vector given to the
    // constructor, which has to outlive this object.
    return std::ranges::find(m_found, &thing) != m_found.end();
}

HRESULT keepSamples(const colored::KeptLooks& samples, _Slide& slide)
{
    if (samples.empty())
        return S_OK;
    colored::bringBack(samples, slide);
    // Starts with the page and grows by one shape at a time, so that a sample on a panel is
    // compared with the panel and not with the page.
    SlideGrounds below(slide, SlideGrounds::PageAlone);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const auto sample = samples.find({leaf->id(), 0});
        const std::optional<QColor> behind =
            sample != samples.end() && sample->second.fill ? below.behind(shape.frame()) : std::nullopt;
        if (behind && !shape.line().isVisible() &&
            drawing::contrast(sample->second.fill->color().toRgb(), behind->rgb()) < visible::lost)
            giveThinEdge(shape, isDarkColor(*behind));
        // Added only after its own test, or a sample would be compared with itself.
        below.add(shape);
    }
    return S_OK;
}

bool losesSamples(_Slide& former, _Slide& now)
{
    const std::vector<Thing> things = colored::thingsOf(former, former.themeAgent().interpreter());
    const ColorSamples samples(things, NamedColors(things), former);
    LikeShapes likes;
    // True as soon as one thing in a sample's colour had a shape before, has none with that id
    // now, and has no count of like ones on other slides. Things that share the colour count as
    // much as the samples themselves.
    return std::ranges::any_of(things, [&](const Thing& thing) {
        Shape* shape = samples.isOne(thing) ? former.shapes().findById(thing.place.first) : nullptr;
        return shape && !now.shapes().findById(thing.place.first) && likes.countFor(*shape).slides == 0;
    });
}
