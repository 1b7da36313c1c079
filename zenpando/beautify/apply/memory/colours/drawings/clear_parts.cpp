#include "zenpando/beautify/apply/memory/colours/drawings/clear_parts.h"

#include "zenpando/beautify/apply/memory/colours/drawings/ways_around.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>
#include <set>
#include <span>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace
{

struct Sides { // of a line at one place; it may be the edge between two areas
    QRgb one;
    QRgb other;
};
using Ground = std::vector<Sides>; // along the way of a line, or around a small thing

using Former = ClearParts::Former;

struct Part {
    Shape* shape;
    Fill ink;
    Ground ground;
};

constexpr size_t places = colored::placesOnWay;
constexpr int few = 5; // of these

// Its fill, or the stroke of a bare line. None of what is neither that nor small.
Fill inkOf(const drawing::AbstractShape& leaf)
{
    constexpr double largest = 0.05; // of the page's width
    const Shape& shape = leaf.api();
    if (leaf.isPicture() || leaf.hasText() || shape.isPlaceholder() || !isShown(shape) || !leaf.geometry())
        return {};
    if (shape.fill().kind() == FillType::None)
        return shape.line().isVisible() ? *shape.line().fill() : Fill();
    const bool isSmall = std::max(shape.width(), shape.height()) <= largest * shape.page().size().width();
    return isSmall && shape.fill().kind() == FillType::Solid ? shape.fill() : Fill();
}

Ground groundOf(const drawing::AbstractShape& part, const SlideGrounds& grounds)
{
    constexpr double beside = 3; // points
    const QPolygonF way = colored::wayAround(part);
    const std::vector<QRgb> one = grounds.colorsAt(way.translated(-beside, -beside));
    const std::vector<QRgb> other = grounds.colorsAt(way.translated(beside, beside));
    Ground ground;
    for (size_t i = 0; i < one.size(); ++i)
        ground.push_back({one[i], other[i]});
    return ground;
}

std::vector<Part> partsOf(_Slide& slide)
{
    std::vector<Part> parts;
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const Fill ink = inkOf(*leaf);
        if (ink)
            if (Ground ground = groundOf(*leaf, grounds); !ground.empty())
                parts.push_back({&shape, ink, std::move(ground)});
        if (!ink || shape.fill())
            grounds.add(shape);
    }
    return parts;
}

struct Losses { // places where an ink is lost or weak
    int hidden = 0;
    int faint = 0; // these among them

    int weight() const { return hidden + faint; }
    Losses operator+(const Losses& other) const { return {hidden + other.hidden, faint + other.faint}; }
    Losses operator-(const Losses& other) const { return {hidden - other.hidden, faint - other.faint}; }
    auto operator<=>(const Losses&) const = default;
};

// Also yellow on white, which are as light.
bool areAsPale(QRgb one, QRgb other)
{
    constexpr float pale = 0.5f, nearly = 1.25f; // luminance, contrast
    return std::min(drawing::relativeLuminance(one), drawing::relativeLuminance(other)) > pale &&
           drawing::contrast(one, other) < nearly;
}

// Colours are told apart by their hue, too.
Losses lossesOn(std::span<const Sides> ground, QRgb ink)
{
    constexpr float seen = 1.8f, clear = 3, otherHue = 0.15f;
    const auto isOtherHue = [&](QRgb side) {
        return drawing::difference(ink, side) >= otherHue && !areAsPale(ink, side);
    };
    Losses losses;
    for (const auto& [one, other] : ground) {
        const float contrast = std::max(drawing::contrast(ink, one), drawing::contrast(ink, other));
        const bool isSeenByHue = isColored(ink) && (isOtherHue(one) || isOtherHue(other));
        losses.hidden += contrast < seen && !isSeenByHue;
        losses.faint += contrast < clear;
    }
    return losses;
}

// Where an ink runs into the area on one of its sides: a way up a mountain is no edge of that. The ends of a short arrow
// touch the boxes that it joins.
int joinedPlaces(std::span<const Sides> ground, QRgb ink)
{
    constexpr size_t ofEnd = 7; // one place of so many
    const size_t end = ground.size() / ofEnd;
    ground = ground.subspan(end, ground.size() - 2 * end);
    constexpr float apart = 1.8f, nearly = 1.6f, sameHue = 0.15f;
    const auto joins = [&](QRgb side) {
        return drawing::contrast(ink, side) < nearly && drawing::difference(ink, side) < sameHue;
    };
    return int(std::ranges::count_if(ground, [&](const Sides& sides) {
        return drawing::contrast(sides.one, sides.other) >= apart && (joins(sides.one) || joins(sides.other));
    }));
}

// The nearest one that is seen as well as the former ink was, or else the clearest: a pale disc is not to turn black.
QRgb shadeSeenOn(const Ground& ground, QRgb ink, int hidden)
{
    constexpr double step = 0.05;
    QRgb clearest = ink;
    for (double change = step; change <= 1; change += step)
        for (const double brightness : {-change, change}) {
            const QRgb shade = drawing::withBrightness(ink, brightness);
            const Losses losses = lossesOn(ground, shade);
            if (losses.hidden <= hidden)
                return shade;
            if (losses < lossesOn(ground, clearest))
                clearest = shade;
        }
    return clearest;
}

struct TwoInks { // the second one on a part of the way, which may reach its end
    QRgb first = 0;
    QRgb second = 0;
    size_t from = 0;
    size_t to = 0;
    Losses losses{int(places), int(places)};
};

// Where both are as good, along an edge, they change in the middle.
TwoInks twoInksOn(const Ground& ground, QRgb first, QRgb second)
{
    constexpr size_t shortest = 3;
    const auto lossesUpTo = [&](QRgb ink) { // each place
        std::vector<Losses> sums{{}};
        for (const Sides& place : ground)
            sums.push_back(sums.back() + lossesOn({&place, 1}, ink));
        return sums;
    };
    const std::vector<Losses> ofFirst = lossesUpTo(first), ofSecond = lossesUpTo(second);
    const size_t end = ground.size();
    const auto lossesWith = [&](size_t from, size_t to) {
        return ofFirst[from] + ofSecond[to] - ofSecond[from] + ofFirst[end] - ofFirst[to];
    };
    TwoInks best{first, second};
    const auto look = [&](size_t from, size_t to) {
        if (const Losses losses = lossesWith(from, to); losses < best.losses)
            best = {first, second, from, to, losses};
    };
    for (size_t from = 1; from < end; ++from)
        look(from, end);
    for (size_t from = shortest; from + 2 * shortest <= end; ++from)
        for (size_t to = from + shortest; to + shortest <= end; ++to)
            look(from, to);
    size_t lastFrom = best.from, lastTo = best.to;
    while (lastFrom + 1 < best.to && lossesWith(lastFrom + 1, best.to) == best.losses)
        ++lastFrom;
    while (lastTo + 1 < end && lossesWith(best.from, lastTo + 1) == best.losses)
        ++lastTo;
    best.from = (best.from + lastFrom + 1) / 2;
    best.to = (best.to + lastTo + 1) / 2;
    return best;
}

// Along a side of the line's frame that isn't turned round.
std::optional<Fill> gradientOf(const TwoInks& inks, const Shape& line)
{
    constexpr double shortest = 0.25; // of the longer side
    const drawing::AbstractShape& drawn = line.drawing();
    const double across = drawn.isFlippedHorizontally() ? 0 : line.width();
    const double down = drawn.isFlippedVertically() ? 0 : line.height();
    if (std::max(across, down) <= shortest * std::max(line.width(), line.height()))
        return {};
    const Color first = Color::fromRgb(inks.first), second = Color::fromRgb(inks.second);
    const double from = double(inks.from) / places, to = double(inks.to) / places;
    QVector<drawing::GradientStop> stops{{first, 0}, {first, from}, {second, from}, {second, to}};
    if (inks.to < places)
        stops += {{first, to}, {first, 1}};
    return Fill::gradient(stops, drawing::PositiveFixedAngle::fromDegrees(across >= down ? 0 : 90));
}

// Of a straight line, where that does more than one ink. A blue that is nearly white all along would be no stream.
std::optional<Fill> dividedFill(const Part& part, QRgb now, const Former& former)
{
    const drawing::SchemeColorInterpreter theme = part.shape->page().themeAgent().interpreter();
    const QByteArray form = part.shape->drawing().geometry()->presetName();
    if (part.shape->fill() || (form != "line" && form != "straightConnector1"))
        return {};
    TwoInks best;
    std::vector<QRgb> others = former.colors;
    others.push_back(Color(Color::Text1).toRgb(theme) | 0xFF000000); // it may have its former ink already
    if (isColored(now)) // half red and half black, it would be no red arrow
        std::erase_if(others, [&](QRgb color) { return !areOfOneHue(now, color); });
    for (const QRgb color : others)
        for (const auto& [first, second] : {std::pair(now, color), std::pair(color, now)})
            if (const TwoInks inks = twoInksOn(part.ground, first, second); inks.losses < best.losses)
                best = inks;
    const size_t ofSecond = best.to - best.from;
    if (isColored(now) && (now == best.first ? places - ofSecond : ofSecond) < size_t(few))
        return {};
    const bool isClearer = best.losses.weight() + few < lossesOn(part.ground, now).weight();
    const bool isClear = best.losses.hidden <= former.hidden + few && best.losses.faint <= former.faint + few;
    return isClearer && isClear ? gradientOf(best, *part.shape) : std::nullopt;
}

// `gain`: by how much the former ink must be the better one as a whole.
std::optional<Fill> formerFill(const Part& part, QRgb now, const Former& former, int gain)
{
    const int present = lossesOn(part.ground, now).weight();
    for (const QRgb color : former.colors)
        if (const Losses losses = lossesOn(part.ground, color);
            color != now && losses.hidden <= former.hidden + few && losses.weight() + gain <= present)
            return Fill::solid(Color::fromRgb(color));
    return dividedFill(part, now, former);
}

// Of a line that was clear, and is weak along most of its way: an arrow on a pale panel in an ink for the dark page.
std::optional<Fill> clearFill(const Part& part, QRgb now, const Former& former)
{
    constexpr int most = int(places) / 2;
    if (part.shape->fill())
        return {};
    const int present = lossesOn(part.ground, now).faint;
    for (const QRgb color : former.colors)
        if (present > former.faint + most && lossesOn(part.ground, color).faint <= former.faint + few)
            return Fill::solid(Color::fromRgb(color));
    return {};
}

// Lines in shades of one hue that run over the page and over things share the shade that is weak at the fewest places.
// The present one was chosen for the page, and the former one for the things.
QRgb sharedInk(const std::vector<const Part*>& lines, QRgb now, QRgb former)
{
    constexpr int steps = 8;
    const auto lossesIn = [&](QRgb ink) {
        Losses losses;
        for (const Part* line : lines)
            losses = losses + lossesOn(line->ground, ink);
        return losses.weight();
    };
    QRgb best = now;
    for (int step = 1; step <= steps; ++step) {
        const QRgb ink = blendOverBackground(float(step) / steps, QColor(now), QColor(former)).rgb();
        if (lossesIn(ink) < lossesIn(best))
            best = ink;
    }
    return best;
}

// A line that has come to run into what lies beside it.
bool isJoined(const Part& line, QRgb ink, const Former& former)
{
    constexpr int most = int(places) / 4;
    return joinedPlaces(line.ground, ink) > former.joined + most;
}

// Coloured pointers of which one would be divided, or run into what lies beside it: the nearest shade that does for all
// of them. White ones would turn grey.
std::optional<Fill> shadeForAll(const std::vector<const Part*>& lines, QRgb now, const std::map<int, Former>& formers)
{
    constexpr double step = 0.1, most = 0.6;
    const auto isClearIn = [&](QRgb ink) {
        return std::ranges::all_of(lines, [&](const Part* line) {
            const Former& former = formers.at(line->shape->id());
            const Losses losses = lossesOn(line->ground, ink);
            return losses.hidden <= former.hidden + few && losses.faint <= former.faint + few &&
                   !isJoined(*line, ink, former);
        });
    };
    for (double change = step; change <= most; change += step)
        for (const double brightness : {-change, change})
            if (const QRgb shade = drawing::withBrightness(now, brightness); isClearIn(shade))
                return Fill::solid(Color::fromRgb(shade));
    return {};
}

// None where it is seen as it was, or can't be. An ink that stays goes on being like that of others.
std::optional<Fill> lostFill(const Part& part, QRgb now, const Former& former)
{
    const Losses present = lossesOn(part.ground, now);
    if (present.hidden <= former.hidden + few)
        return {};
    const auto isClear = [&](QRgb shade) { return lossesOn(part.ground, shade).hidden <= former.hidden + few; };
    if (const std::optional<QRgb> amber = part.shape->fill() ? std::nullopt : amberFor(now, isClear))
        return Fill::solid(Color::fromRgb(*amber));
    if (const std::optional<Fill> fill = formerFill(part, now, former, few))
        return fill;
    const bool isSame =
        std::ranges::any_of(former.colors, [&](QRgb color) { return differenceBetween(color, now) <= colored::same; });
    const QRgb shade = shadeSeenOn(part.ground, now, former.hidden);
    const bool isClearer = lossesOn(part.ground, shade).weight() + few < present.weight();
    return isClearer && !isSame ? std::optional(Fill::solid(Color::fromRgb(shade))) : std::nullopt;
}

HRESULT setInk(Shape& part, const Fill& ink)
{
    const OwnColors before(part);
    theme_color::ShapeFillAgent agent(part);
    if (part.fill())
        agent.setForeFill(ink);
    else
        agent.setOutline(ink);
    return before.note();
}

// Of an icon, which has one colour as a whole.
bool isPiece(const Part& part, const std::vector<colored::Thing>& things)
{
    const auto own = std::ranges::find(things, std::pair(part.shape->id(), 0), &colored::Thing::place);
    return own != things.end() && own->ground && std::ranges::any_of(things, [&](const colored::Thing& other) {
               return other.place != own->place && other.ground && other.ground->color == own->ground->color &&
                      other.frame.adjusted(-1, -1, 1, 1).intersects(own->frame);
           });
}

} // namespace

ClearParts::ClearParts(_Slide& slide, const std::vector<colored::Thing>& things)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto seen = [&](const Color& color) { return color.toRgb(theme) | 0xFF000000; };
    for (const Part& part : partsOf(slide)) {
        const Fill& ink = part.ink;
        if (isPiece(part, things))
            continue;
        if (ink.kind() == FillType::Solid) {
            const Losses losses = lossesOn(part.ground, seen(ink.color()));
            m_parts[part.shape->id()] = {
                {seen(ink.color())}, losses.hidden, losses.faint, joinedPlaces(part.ground, seen(ink.color()))};
        } else if (ink.kind() == FillType::Gradient && !ink.stops().isEmpty()) // divided by the last change
            m_parts[part.shape->id()] = {
                {seen(ink.stops().first().color), seen(ink.stops().at(ink.stops().size() / 2).color)}, 0};
    }
}

// Pointers of one colour go on being alike.
HRESULT ClearParts::keep(_Slide& slide) const
{
    if (m_parts.empty())
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::vector<Part> parts = partsOf(slide);
    std::erase_if(parts, [&](const Part& part) {
        return part.ink.kind() != FillType::Solid || !m_parts.contains(part.shape->id());
    });
    std::vector<std::optional<Fill>> fills;
    std::set<std::vector<QRgb>> changed; // former colours
    const auto nowOf = [&](const Part& part) { return part.ink.color().toRgb(theme) | 0xFF000000; };
    for (const Part& part : parts) {
        const Former& former = m_parts.at(part.shape->id());
        fills.push_back(lostFill(part, nowOf(part), former));
        if (fills.back())
            changed.insert(former.colors);
    }
    std::map<std::pair<QRgb, QRgb>, std::vector<const Part*>> alike; // lines, by their former and present inks
    std::map<std::pair<QRgb, QRgb>, std::vector<const Part*>> lines; // divided ones, too
    std::set<std::pair<QRgb, QRgb>> weak;
    for (size_t i = 0; i < parts.size(); ++i) {
        const Former& former = m_parts.at(parts[i].shape->id());
        const std::pair inks(former.colors.front(), nowOf(parts[i]));
        if (!parts[i].shape->fill())
            lines[inks].push_back(&parts[i]);
        if (!fills[i] && changed.contains(former.colors))
            fills[i] = formerFill(parts[i], inks.second, former, -few);
        if (fills[i])
            continue;
        fills[i] = clearFill(parts[i], inks.second, former);
        if (!parts[i].shape->fill() && areOfOneHue(inks.first, inks.second)) {
            alike[inks].push_back(&parts[i]);
            if (fills[i])
                weak.insert(inks);
        }
    }
    for (const std::pair<QRgb, QRgb>& inks : weak) {
        const Fill shared = Fill::solid(Color::fromRgb(sharedInk(alike[inks], inks.second, inks.first)));
        for (const Part* line : alike[inks])
            fills[size_t(line - parts.data())] = shared;
    }
    const auto fillOf = [&](const Part* line) -> std::optional<Fill>& { return fills[size_t(line - parts.data())]; };
    const auto isDivided = [&](const Part* line) { return fillOf(line) && fillOf(line)->kind() == FillType::Gradient; };
    const auto areTornApart = [&](const std::vector<const Part*>& equal) {
        const auto changing = std::ranges::count_if(equal, [&](const Part* line) { return fillOf(line).has_value(); });
        return equal.size() > 1 &&
               (std::ranges::any_of(equal, isDivided) || (changing > 0 && changing < std::ssize(equal)));
    };
    const auto runsIntoArea = [&](const Part* line) {
        const QRgb ink =
            fillOf(line) && !isDivided(line) ? fillOf(line)->color().toRgb(theme) | 0xFF000000 : nowOf(*line);
        return isJoined(*line, ink, m_parts.at(line->shape->id()));
    };
    for (const auto& [inks, equal] : lines) {
        if (!isColored(inks.second) || (!areTornApart(equal) && std::ranges::none_of(equal, runsIntoArea)))
            continue;
        if (const std::optional<Fill> shade = shadeForAll(equal, inks.second, m_parts))
            for (const Part* line : equal)
                fillOf(line) = shade;
    }
    for (size_t i = 0; i < parts.size(); ++i)
        if (const HRESULT code = fills[i] ? setInk(*parts[i].shape, *fills[i]) : S_OK; failed(code))
            return code;
    return S_OK;
}
