/*
 * Recognises small pictures that are drawn from plain shapes: clouds, striped flags and round blue
 * signs. It goes by preset form, colour and position and changes nothing on the slide. Each search
 * picks candidates with isPlain, then looks at what overlaps, adjoins or lies on them. The results
 * point into the caller's vector of things, so that must neither go away nor be resized while they
 * are in use.
 */
#include "zenpando/beautify/apply/memory/colours/plain_pictures.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/shared_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/geometry2d.h"

#include <QColor>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace colored
{

namespace
{

using Things = std::vector<const Thing*>;

// Later steps build on this: a thing that passes has a ground to read and a frame with a height to
// divide by.
bool isPlain(const Thing& thing)
{
    return !thing.isOfTable() && thing.ground && thing.ground->isPicked && thing.ground->fill.transparency() <= 0 &&
           thing.text.trimmed().isEmpty() && !thing.frame.isEmpty();
}

QByteArray formOf(const Thing& thing, _Slide& slide)
{
    const Shape* shape = slide.shapes().findById(thing.place.first);
    const std::optional<drawing::Geometry2D> form = shape ? shape->drawing().geometry() : std::nullopt;
    // Without a shape or geometry the name is empty and so matches none of the forms asked for.
    return form ? form->presetName() : QByteArray();
}

bool hasEdge(const Thing& thing, _Slide& slide)
{
    const Shape* shape = slide.shapes().findById(thing.place.first);
    return shape && shape->line().isVisible();
}

bool isOn(const Thing& area, const Thing& thing)
{
    // The centre decides, so a part that juts out over the edge still lies on the area.
    return &thing != &area && !thing.isOfTable() && area.frame.contains(thing.frame.center());
}

bool areSameColor(const Thing& one, const Thing& other)
{
    // Both need a ground; callers check that first.
    return one.ground->color == other.ground->color;
}

// All that hang together with the first one.
Things chainFrom(const Thing* first, const Things& rounds)
{
    Things chain{first};
    // The chain grows while it is walked, so by index, as push_back may move the elements. If A
    // meets B and B meets C, all three are found from A even where A and C don't meet.
    for (size_t i = 0; i < chain.size(); ++i)
        for (const Thing* other : rounds)
            if (std::ranges::find(chain, other) == chain.end() && areSameColor(*chain[i], *other) &&
                chain[i]->frame.intersects(other->frame))
                chain.push_back(other);
    return chain;
}

// Side by side, or one below the other.
const Thing* nextBand(const Thing& band, const Things& bands, bool isBeside)
{
    constexpr double tolerance = 1.5; // points
    const auto areNear = [](double one, double other) { return std::abs(one - other) <= tolerance; };
    // The corner where the next band has to begin. After a band from 0 to 30, one that starts at
    // 31 is next, one at 32 is not.
    const QPointF next = isBeside ? band.frame.topRight() : band.frame.bottomLeft();
    const auto found = std::ranges::find_if(bands, [&](const Thing* other) {
        return areNear(other->frame.left(), next.x()) && areNear(other->frame.top(), next.y()) &&
               areNear(other->frame.width(), band.frame.width()) && areNear(other->frame.height(), band.frame.height());
    });
    return found == bands.end() ? nullptr : *found;
}

bool isFlag(const Things& bands, const QSizeF& page)
{
    constexpr size_t fewest = 2, most = 5;
    constexpr double narrowest = 1, widest = 2.1, largest = 0.25; // of its height, of the page
    if (bands.size() < fewest || bands.size() > most)
        return false;
    // The bands come in order, so the first and the last span the whole. Three of 30 by 60 give 90
    // by 60, a form of 1.5, which passes.
    const QRectF frame = bands.front()->frame | bands.back()->frame;
    const double form = frame.width() / frame.height();
    // Stripes that are all without colour are no flag, nor are neighbours of the same colour. The
    // first and third of three may well be equal.
    return form >= narrowest && form <= widest &&
           frame.width() * frame.height() < largest * page.width() * page.height() &&
           std::ranges::any_of(bands, [](const Thing* band) { return isColored(band->ground->color); }) &&
           std::ranges::adjacent_find(
               bands, [](const Thing* one, const Thing* next) { return areSameColor(*one, *next); }) == bands.end();
}

} // namespace

Things cloudsOf(const std::vector<Thing>& things, _Slide& slide)
{
    constexpr size_t fewestRounds = 3;
    Things rounds, clouds;
    for (const Thing& thing : things) {
        if (!isPlain(thing) || thing.isLarge || hasEdge(thing, slide))
            continue;
        const QByteArray form = formOf(thing, slide);
        if (form == "cloud")
            clouds.push_back(&thing);
        else if (form == "ellipse")
            rounds.push_back(&thing);
    }
    // Each round is tested with its own chain, so every member of a long enough chain is added,
    // and just once.
    for (const Thing* round : rounds)
        if (chainFrom(round, rounds).size() >= fewestRounds)
            clouds.push_back(round);
    // On an area of another colour it is not taken for a cloud. Areas of the same colour don't
    // count, or the rounds of one cloud would rule each other out.
    std::erase_if(clouds, [&](const Thing* part) {
        return std::ranges::any_of(
            things, [&](const Thing& area) { return area.ground && isOn(area, *part) && !areSameColor(area, *part); });
    });
    return clouds;
}

Things flagsOf(const std::vector<Thing>& things, const QSizeF& page)
{
    Things bands, flags;
    // Anything centred on a shape, such as a label, shows that it is a box and not a stripe.
    for (const Thing& thing : things)
        if (isPlain(thing) && std::ranges::none_of(things, [&](const Thing& other) { return isOn(thing, other); }))
            bands.push_back(&thing);
    for (const bool isBeside : {true, false})
        for (const Thing* band : bands) {
            // A run is followed only from its first band. Otherwise the last two of three stripes
            // would be found again as a flag of their own.
            const auto isBefore = [&](const Thing* other) { return nextBand(*other, bands, isBeside) == band; };
            if (std::ranges::any_of(bands, isBefore))
                continue;
            Things flag{band};
            while (const Thing* next = nextBand(*flag.back(), bands, isBeside))
                flag.push_back(next);
            // Judged as a whole: a run of six is refused, not cut down to five.
            if (isFlag(flag, page))
                flags.insert(flags.end(), flag.begin(), flag.end());
        }
    return flags;
}

Things orderingSignsOf(const std::vector<Thing>& things, const Dress& dress, _Slide& slide)
{
    constexpr QRgb ofOrders = 0xFF005EB8;
    constexpr int sameHue = 15, strong = 120, white = 245; // degrees, of 255
    Things signs;
    for (const Thing& disc : things) {
        // The hue of ofOrders is about 209 degrees, so blues from about 194 to 224 pass. If the
        // dress has that hue itself, the disc may be mere decoration and is passed over.
        if (!isPlain(disc) || chromaOf(disc.ground->color) < strong ||
            hueDistance(disc.ground->color, ofOrders) > sameHue || dress.hasHueOf(disc.ground->color) ||
            formOf(disc, slide) != "ellipse")
            continue;
        Things parts{&disc};
        for (const Thing& thing : things)
            if (isOn(disc, thing))
                parts.push_back(&thing);
        // The disc has no text, as isPlain saw to that, so words can come only from what lies on
        // it.
        const bool hasWords =
            std::ranges::any_of(parts, [](const Thing* part) { return !part->text.trimmed().isEmpty(); });
        // A nearly white part on the disc is its picture. The disc can't pass for it: 0xFF005EB8
        // has a grey value of about 75, far below 245.
        const bool hasPicture = std::ranges::any_of(
            parts, [](const Thing* part) { return part->ground && qGray(part->ground->color) >= white; });
        // Disc and parts are returned together, so that the sign is treated as one.
        if (hasPicture && !hasWords)
            signs.insert(signs.end(), parts.begin(), parts.end());
    }
    return signs;
}

} // namespace colored
