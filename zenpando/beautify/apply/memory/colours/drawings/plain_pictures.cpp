/*
 * Picks out groups of shapes whose colours mean something, so that they can be told from shapes
 * that merely decorate. Each search first drops shapes by their paint, text and preset form, and
 * then looks at how the rest lie to each other. The results are pointers into the caller's vector,
 * which must outlive them and must not grow meanwhile. The slide is asked only for the form and
 * edge of a shape, by its id, and for the size of the page.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/plain_pictures.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/geometry2d.h"

#include <QColor>

#include <algorithm>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace colored
{

namespace
{

// What passes has a ground, so areSameColor may read it unchecked, and a frame with an area, so
// isFlag never divides by a height of zero.
bool isPlain(const Thing& thing)
{
    return !thing.isOfTable() && thing.ground && thing.ground->isPicked && thing.ground->fill.transparency() <= 0 &&
           thing.text.trimmed().isEmpty() && !thing.frame.isEmpty();
}

// A shape that isn't found, or has no geometry, gives an empty name. That equals none of the forms
// asked for, so such a thing drops out without a check by the callers.
QByteArray formOf(const Thing& thing, _Slide& slide)
{
    const Shape* shape = slide.shapes().findById(thing.place.first);
    const std::optional<drawing::Geometry2D> form = shape ? shape->drawing().geometry() : std::nullopt;
    return form ? form->presetName() : QByteArray();
}

bool hasEdge(const Thing& thing, _Slide& slide)
{
    const Shape* shape = slide.shapes().findById(thing.place.first);
    return shape && shape->line().isVisible();
}

// The centre decides, so a thing may stick out over the edge of the area. Things are told apart by
// address: both must come from the same vector, or a copy would lie on itself.
bool isOn(const Thing& area, const Thing& thing)
{
    return &thing != &area && !thing.isOfTable() && area.frame.contains(thing.frame.center());
}

bool areSameColor(const Thing& one, const Thing& other)
{
    return one.ground->color == other.ground->color;
}

bool areOfOneCloud(const Thing& one, const Thing& other)
{
    return areSameColor(one, other) && one.frame.intersects(other.frame);
}

constexpr size_t fewestBands = 2, mostBands = 5;
// Must stay above the tolerance in nextBand. A band that is found as its own follower would count
// as having one before it, and stripesOf would never start from it.
constexpr double thinnestBand = 4; // points

// Side by side, or one below the other.
const Thing* nextBand(const Thing& band, const Things& bands, bool isBeside)
{
    constexpr double tolerance = 1.5; // points; a band as thin would stand beside itself
    const auto areNear = [](double one, double other) { return std::abs(one - other) <= tolerance; };
    // The corner where the next band must start: a band at x = 20 that is 68 wide looks for one at
    // x = 88, with the same top and size.
    const QPointF next = isBeside ? band.frame.topRight() : band.frame.bottomLeft();
    const auto found = std::ranges::find_if(bands, [&](const Thing* other) {
        return areNear(other->frame.left(), next.x()) && areNear(other->frame.top(), next.y()) &&
               areNear(other->frame.width(), band.frame.width()) && areNear(other->frame.height(), band.frame.height());
    });
    return found == bands.end() ? nullptr : *found;
}

// Rows or columns, which end where they are too long for a flag.
std::vector<Things> stripesOf(const Things& bands, bool areBeside)
{
    // Each band is linked to the one after it, and those that are followers are noted, so that the
    // second pass can start at the first band of each row or column.
    std::map<const Thing*, const Thing*> following;
    std::set<const Thing*> followers;
    for (const Thing* band : bands)
        if (const Thing* next = nextBand(*band, bands, areBeside)) {
            following[band] = next;
            followers.insert(next);
        }
    std::vector<Things> stripes;
    for (const Thing* band : bands) {
        // Starting here too would give the tail of a stripe as a stripe of its own, and the last
        // three of six bands could pass for a flag.
        if (followers.contains(band))
            continue;
        Things& stripe = stripes.emplace_back(Things{band});
        // The size is compared before a band is added, so a stripe may reach six, one more than a
        // flag may have. isFlag then refuses it, whereas a cut at five would make a flag of the
        // start of a long row.
        for (auto next = following.find(band); next != following.end() && stripe.size() <= mostBands;
             next = following.find(next->second))
            stripe.push_back(next->second);
    }
    return stripes;
}

bool isFlag(const Things& bands, const QSizeF& page)
{
    constexpr double narrowest = 1, widest = 2.1, largest = 0.25; // of its height, of the page
    // Comes first, since front() and back() need a band to be there.
    if (bands.size() < fewestBands || bands.size() > mostBands)
        return false;
    // The bands stand in order, so the first and the last span all between them.
    const QRectF frame = bands.front()->frame | bands.back()->frame;
    const double form = frame.width() / frame.height();
    // Only neighbours must differ: blue, white, blue may be a flag, but two red bands side by side
    // may not. At least one band must be coloured, which leaves out rows of greys.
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
        // An outline would show the single rounds, which are to look like one cloud.
        if (!isPlain(thing) || thing.isLarge || hasEdge(thing, slide))
            continue;
        const QByteArray form = formOf(thing, slide);
        if (form == "cloud")
            clouds.push_back(&thing);
        else if (form == "ellipse")
            rounds.push_back(&thing);
    }
    // A preset cloud counts alone, but rounds need at least three in one heap of the same colour.
    for (const Things& heap : heapsOf(std::move(rounds), areOfOneCloud))
        if (heap.size() >= fewestRounds)
            clouds.insert(clouds.end(), heap.begin(), heap.end());
    // Runs after both kinds are gathered, so it holds for both. A part on an area of another
    // colour stands out from that area and not from the page. On an area of its own colour it
    // stays.
    std::erase_if(clouds, [&](const Thing* part) {
        return std::ranges::any_of(
            things, [&](const Thing& area) { return area.ground && isOn(area, *part) && !areSameColor(area, *part); });
    });
    return clouds;
}

Things landscapeOf(const std::vector<Thing>& things, const Dress& dress, _Slide& slide)
{
    constexpr int longestName = 20; // letters
    constexpr size_t fewestAreas = 3, fewestHues = 2;
    static const std::set<QByteArray> sky{"cloud", "sun", "moon", "lightningBolt"};
    const auto isOwn = [&](const std::optional<Paint>& paint) {
        return paint && paint->isPicked && !dress.has(paint->color);
    };
    Things parts, areas;
    for (const Thing& thing : things) {
        if (thing.isOfTable() || thing.text.trimmed().size() > longestName ||
            !(isOwn(thing.ground) || isOwn(thing.line)))
            continue;
        // A thing with a line alone, such as a road, belongs to the picture but doesn't count as
        // an area. The hues are compared by ground, which the areas are sure to have.
        parts.push_back(&thing);
        if (thing.ground && !thing.frame.isEmpty())
            areas.push_back(&thing);
    }
    // Two areas with words that are like each other are enough to make it a diagram. Equal areas
    // without words are allowed, as trees may be.
    const auto areBoxes = [&](const Thing* one) {
        return !one->text.trimmed().isEmpty() && std::ranges::any_of(areas, [&](const Thing* other) {
            return other != one && !other->text.trimmed().isEmpty() && one->isLike(*other);
        });
    };
    const auto haveOneHue = [](const Thing& one, const Thing& other) {
        return !hasOtherHue(one.ground->color, other.ground->color);
    };
    const bool isLandscape =
        areas.size() >= fewestAreas &&
        std::ranges::any_of(areas, [&](const Thing* area) { return sky.contains(formOf(*area, slide)); }) &&
        std::ranges::none_of(areas, areBoxes) && countKinds(areas, haveOneHue) >= fewestHues;
    // All or nothing: the parts are kept together, or none of them is.
    return isLandscape ? parts : Things();
}

Things riversOf(const std::vector<Thing>& things, const Dress& dress, _Slide& slide)
{
    constexpr double longer = 5;                // times its height
    constexpr int longestName = 24;             // letters
    constexpr int greenest = 180, bluest = 225; // degrees
    Things rivers;
    for (const Thing& thing : things) {
        // Zero stands for no fill or no colour. It lies outside the range from 180 to 225, so such
        // things drop out below.
        const int hue = thing.fill && isColored(thing.fill->color) ? QColor(thing.fill->color).hslHue() : 0;
        // The form is looked up last, only for what passed the rest. In small letters both "wave"
        // and "doubleWave" end with "wave".
        if (!thing.isOfTable() && thing.fill && thing.fill->isPicked && hue >= greenest && hue <= bluest &&
            !dress.hasHueOf(thing.fill->color) && thing.frame.width() >= longer * thing.frame.height() &&
            thing.text.trimmed().size() <= longestName && formOf(thing, slide).toLower().endsWith("wave"))
            rivers.push_back(&thing);
    }
    return rivers;
}

Things flagsOf(const std::vector<Thing>& things, _Slide& slide)
{
    const auto isBand = [&](const Thing& thing) {
        // Nothing may have its centre on a band, not even another band. A rectangle with a caption
        // or an icon over it is therefore a card here.
        return isPlain(thing) && std::min(thing.frame.width(), thing.frame.height()) >= thinnestBand &&
               formOf(thing, slide) == "rect" &&
               std::ranges::none_of(things, [&](const Thing& other) { return isOn(thing, other); });
    };
    Things bands, flags;
    for (const Thing& thing : things)
        if (isBand(thing))
            bands.push_back(&thing);
    // A band that has no neighbour in one direction gives a stripe of one there, which isFlag
    // refuses, so both directions can be tried on the same bands.
    for (const bool areBeside : {true, false})
        for (const Things& stripe : stripesOf(bands, areBeside))
            if (isFlag(stripe, slide.size()))
                flags.insert(flags.end(), stripe.begin(), stripe.end());
    return flags;
}

Things orderingSignsOf(const std::vector<Thing>& things, const Dress& dress, _Slide& slide)
{
    constexpr QRgb ofOrders = 0xFF005EB8;
    constexpr int sameHue = 15, strong = 120, white = 245; // degrees, of 255
    Things signs;
    for (const Thing& disc : things) {
        // The disc must be strong in colour and near the hue of ofOrders, and the deck must not
        // use that hue itself.
        if (!isPlain(disc) || chromaOf(disc.ground->color) < strong ||
            hueDistance(disc.ground->color, ofOrders) > sameHue || dress.hasHueOf(disc.ground->color) ||
            dress.isMain(disc.ground->color) || formOf(disc, slide) != "ellipse")
            continue;
        Things parts{&disc};
        for (const Thing& thing : things)
            if (isOn(disc, thing))
                parts.push_back(&thing);
        const bool hasWords =
            std::ranges::any_of(parts, [](const Thing* part) { return !part->text.trimmed().isEmpty(); });
        const bool hasPicture = std::ranges::any_of(
            parts, [](const Thing* part) { return part->ground && qGray(part->ground->color) >= white; });
        // One part with words rules out the whole sign, as a number on a disc would. Without
        // anything nearly white on it, the disc is taken for an ordinary one.
        if (hasPicture && !hasWords)
            signs.insert(signs.end(), parts.begin(), parts.end());
    }
    return signs;
}

} // namespace colored
