#include "zenpando/beautify/apply/memory/colours/drawings/line_strengths.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/drawings/ways_around.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <functional>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace
{

using Ground = std::vector<QRgb>;

constexpr float wellSeen = 2;                      // contrast
constexpr float clearly = 0.15f;                   // of all that tells colours apart, also their hue
constexpr float ofWideOnes = 2.5f, ofThinOnes = 4; // contrasts on a dark page

// Also the frame around words.
bool isBareLine(const drawing::AbstractShape& leaf)
{
    const Shape& shape = leaf.api();
    return !leaf.isPicture() && leaf.geometry() && !shape.isPlaceholder() && isShown(shape) &&
           shape.fill().kind() == FillType::None && shape.line().isVisible() &&
           shape.line().fill()->kind() == FillType::Solid;
}

bool areAlike(QRgb one, QRgb other)
{
    constexpr int same = 16; // of 255
    return differenceBetween(one, other) <= same;
}

std::optional<QRgb> middleOf(Ground ground)
{
    const auto middle = ground.begin() + long(ground.size() / 2);
    std::ranges::nth_element(ground, middle, {}, drawing::relativeLuminance);
    return ground.empty() ? std::nullopt : std::optional(*middle);
}

// `things`: what lies behind the line on the page, none where that is the page itself.
void forEachLine(_Slide& slide,
                 const std::function<void(Shape& line, const Ground& ground, std::optional<QRgb> things)>& visit)
{
    const std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    if (std::ranges::none_of(leaves, [](const drawing::AbstractShape* leaf) { return isBareLine(*leaf); }))
        return;
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : leaves) {
        Shape& shape = leaf->api();
        if (!isBareLine(*leaf)) {
            grounds.add(shape);
            continue;
        }
        const QPolygonF way = colored::wayAround(*leaf);
        const Ground ground = grounds.colorsAt(way);
        const std::optional<QRgb> behind = middleOf(ground);
        const std::optional<QRgb> ofPage = middleOf(page.colorsAt(way));
        visit(shape, ground, behind && ofPage && areAlike(*behind, *ofPage) ? std::nullopt : behind);
    }
}

// A pointer may run over the page and a drawing: a seventh of its ground may be less good, or better.
float contrastTo(const Ground& ground, QRgb color, bool isBest = false)
{
    constexpr size_t parts = 7;
    if (ground.empty())
        return 0;
    std::vector<float> contrasts;
    for (const QRgb below : ground)
        contrasts.push_back(drawing::contrast(color, below));
    const size_t aside = contrasts.size() / parts;
    const auto place = contrasts.begin() + long(isBest ? contrasts.size() - 1 - aside : aside);
    std::ranges::nth_element(contrasts, place);
    return *place;
}

double hiddenPartOn(const Ground& ground, QRgb color, float seen = wellSeen)
{
    const auto hides = [&](QRgb below) { return drawing::contrast(color, below) < seen; };
    return ground.empty() ? 0 : double(std::ranges::count_if(ground, hides)) / double(ground.size());
}

bool isLight(const Ground& ground)
{
    return contrastTo(ground, 0xFF000000) > contrastTo(ground, 0xFFFFFFFF);
}

// Lines of a faint grid would glare on a dark page. An arrow shows a way however faint it was.
Color quietened(const Color& own, float former, const Ground& ground, const drawing::SchemeColorInterpreter& theme,
                bool isArrow)
{
    constexpr double step = 0.05, most = 0.9;
    constexpr float louder = 2;
    const float leastSeen = isArrow ? drawing::visibleContrast : 1.6f;
    const auto contrastOf = [&](const Color& color) { return contrastTo(ground, color.toRgb(theme)); };
    if (ground.empty() || contrastOf(own) <= louder * former)
        return own;
    const double towards = isLight(ground) ? step : -step;
    Color shade = own;
    for (double change = towards; std::abs(change) <= most; change += towards) {
        Color next = own;
        next.setBrightness(std::clamp(own.brightness() + change, -1.0, 1.0));
        if (contrastOf(next) < std::max(former, leastSeen))
            break;
        shade = next;
    }
    return shade;
}

// In its own hue, towards white or black as far as it must go.
Color shadeThatStandsOut(const Color& own, float wanted, const Ground& ground,
                         const drawing::SchemeColorInterpreter& theme)
{
    constexpr double step = 0.1;
    constexpr float black = 0.04f; // of luminance: nobody sees its hue
    const auto contrastOf = [&](const Color& color) { return contrastTo(ground, color.toRgb(theme)); };
    const bool isNearlyBlack = drawing::relativeLuminance(own.toRgb(theme)) < black;
    const double most = isNearlyBlack ? 1 : 0.6; // greys are as dim as black on a strong colour, and white is clear
    const double away = isLight(ground) ? -1 : 1;
    Color shade = own; // the clearest on the way
    for (double change = step; change < most + step / 2 && contrastOf(shade) < wanted; change += step) {
        Color next = own;
        next.setBrightness(std::clamp(own.brightness() + away * change, -1.0, 1.0));
        if (!isNearlyBlack && !colored::keepsHue(next.toRgb(theme), own.toRgb(theme)))
            break;
        if (contrastOf(next) > contrastOf(shade))
            shade = next;
    }
    return shade;
}

// How much it lacks, and at how many places. On what is neither dark nor pale, a colour is seen by its hue.
float dimnessOn(const Ground& ground, QRgb color, const Shape& line)
{
    constexpr float dark = 0.05f, pale = 0.5f; // luminance
    const float onDark = visible::hasThinLine(line) ? ofThinOnes : ofWideOnes;
    float lack = 0;
    for (const QRgb below : ground) {
        const float light = drawing::relativeLuminance(below);
        const float wanted = light > pale ? wellSeen : light < dark ? onDark : drawing::visibleContrast;
        if (light < dark || light > pale || !isColored(color) || drawing::difference(color, below) < clearly)
            lack += std::max(0.f, wanted - drawing::contrast(color, below));
    }
    return lack;
}

// What is clearer on most of its way may be lost on the rest: a red arrow from a dark page into a white picture is
// neither dark nor pale. The nearest shade that is the least dim between its ends, which touch what it joins.
Color clearestAlong(const Shape& line, const Ground& ground, const Color& wanted,
                    const drawing::SchemeColorInterpreter& theme)
{
    constexpr double step = 0.05, most = 0.4;
    constexpr float hardly = 0.15f;
    constexpr size_t ofEnd = 20; // one place of so many
    const auto end = long(ground.size() / ofEnd);
    const Ground way(ground.begin() + end, ground.end() - end);
    const Color own = line.line().fill()->color();
    const auto lossOf = [&](const Color& color) { return dimnessOn(way, color.toRgb(theme), line); };
    for (const Color& shade : {own, wanted})
        if (lossOf(shade) <= hardly * float(way.size()))
            return shade;
    Color clearest = own;
    for (double change = step; change <= most; change += step)
        for (const double brightness : {change, -change}) {
            Color shade = own;
            shade.setBrightness(std::clamp(own.brightness() + brightness, -1.0, 1.0));
            if (colored::keepsHue(shade.toRgb(theme), own.toRgb(theme)) && lossOf(shade) < lossOf(clearest))
                clearest = shade;
        }
    return lossOf(wanted) < lossOf(clearest) ? wanted : clearest;
}

// A dark yellow would be an olive.
Color pointerOnLight(const Color& own, float wanted, const Ground& ground, const drawing::SchemeColorInterpreter& theme)
{
    const std::optional<QRgb> amber =
        amberFor(own.toRgb(theme), [&](QRgb color) { return contrastTo(ground, color) >= wanted; });
    return amber ? Color::fromRgb(*amber) : shadeThatStandsOut(own, wanted, ground, theme);
}

// Not a mint on white.
bool isSeenByHue(const Ground& ground, QRgb color)
{
    constexpr float pale = 0.5f; // luminance
    if (!isColored(color))
        return false;
    const QRgb below = middleOf(ground).value_or(color);
    const bool areBothPale = std::min(drawing::relativeLuminance(color), drawing::relativeLuminance(below)) > pale;
    return !areBothPale && drawing::difference(color, below) >= clearly;
}

struct Wish {
    Shape* line;
    Color shade;
    Ground ground;
};

// The middle of what lines of one colour need: one that runs over a shade between light and dark would make all pale.
// Of shades in one hue that are as vivid, that which is the least dim on all of them.
const Wish& leadingOf(std::vector<Wish>& lines, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double nearly = 0.7;
    const auto colorOf = [&](const Wish& wish) { return wish.shade.toRgb(theme); };
    const auto middle = lines.begin() + long(lines.size() / 2);
    std::ranges::nth_element(lines, middle, {},
                             [&](const Wish& wish) { return drawing::relativeLuminance(colorOf(wish)); });
    const QRgb ofMost = colorOf(*middle);
    const auto lossWith = [&](const Wish& wish) {
        float loss = 0;
        for (const Wish& one : lines)
            loss += dimnessOn(one.ground, colorOf(wish), *one.line);
        return loss;
    };
    const Wish* leading = &*middle;
    for (const Wish& wish : lines)
        if (isColored(ofMost) && areOfOneHue(colorOf(wish), ofMost) &&
            chromaOf(colorOf(wish)) >= nearly * chromaOf(ofMost) && lossWith(wish) < lossWith(*leading))
            leading = &wish;
    return *leading;
}

} // namespace

LineStrengths::LineStrengths(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    forEachLine(slide, [&](Shape& line, const Ground& ground, std::optional<QRgb> things) {
        const QRgb color = line.line().fill()->color().toRgb(theme);
        const float best = contrastTo(ground, color, true);
        const float apart = drawing::difference(color, middleOf(ground).value_or(color));
        m_lines.emplace(line.id(), Former{contrastTo(ground, color), best, hiddenPartOn(ground, color),
                                          hiddenPartOn(ground, color, drawing::visibleContrast), apart, color, things});
    });
}

Color LineStrengths::shadeNeeded(const Shape& line, const Former& former, const std::vector<QRgb>& ground,
                                 std::optional<QRgb> things, const drawing::SchemeColorInterpreter& theme)
{
    constexpr float nearly = 0.7f;
    const Color own = line.line().fill()->color();
    const QRgb color = own.toRgb(theme);
    if (former.best < wellSeen && (former.apart < clearly || !isColored(color))) // a frame holds its words together
        return line.drawing().hasText() ? own : quietened(own, former.best, ground, theme, isArrow(line));
    // Whatever they were in the last look, which would leave its trace.
    constexpr float ofBlackOnes = 7;
    const float onDark = !visible::hasThinLine(line) ? ofWideOnes
                         : isColored(color)          ? ofThinOnes
                                                     : std::clamp(nearly * former.contrast, ofThinOnes, ofBlackOnes);
    if (!isColored(color) && contrastTo(ground, color) >= std::clamp(nearly * former.contrast, wellSeen, onDark))
        return own;
    const bool isNearlyAsBefore = things && former.things && areOfOneHue(*things, *former.things) &&
                                  contrastTo(ground, color) >= nearly * former.contrast;
    const bool isAsBefore =
        color == former.color && (isNearlyAsBefore || (things && former.things && areAlike(*things, *former.things)));
    // A yellow pointer from a dark page into a white picture had that one end alone.
    constexpr double most = 0.2; // of its ground
    constexpr float half = 0.5f; // an orange way on a blue card that is red now
    const bool hasSunk = isColored(color) && contrastTo(ground, color) < wellSeen &&
                         drawing::difference(color, middleOf(ground).value_or(color)) < half * former.apart;
    const bool isLost = hasSunk || hiddenPartOn(ground, color) > former.hiddenPart + most;
    const bool isAsWell = !isLost && (isAsBefore || former.contrast < wellSeen);
    const bool isDim = isColored(color) && !isLight(ground) &&
                       hiddenPartOn(ground, color, drawing::visibleContrast) > former.dimPart + most;
    if (ground.empty() || (isAsWell && !isDim))
        return own;
    const Color shade = isAsWell           ? own
                        : !isLight(ground) ? shadeThatStandsOut(own, onDark, ground, theme)
                        : visible::isOpenLine(line) && contrastTo(ground, color) < wellSeen
                            ? pointerOnLight(own, std::clamp(nearly * former.best, wellSeen, ofWideOnes), ground, theme)
                            : shadeThatStandsOut(own, wellSeen, ground, theme);
    return isColored(color) ? clearestAlong(line, ground, shade, theme) : shade;
}

// Those of one colour go on sharing one. One on a band that has nearly become as it has the shade that it needs.
HRESULT LineStrengths::keep(_Slide& slide) const
{
    if (m_lines.empty())
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::map<QRgb, std::vector<Wish>> shades; // by the former colours
    forEachLine(slide, [&](Shape& line, const Ground& ground, std::optional<QRgb> things) {
        if (const auto former = m_lines.find(line.id()); former != m_lines.end())
            shades[former->second.color].push_back(
                {&line, shadeNeeded(line, former->second, ground, things, theme), ground});
    });
    for (auto& [former, lines] : shades) {
        const Wish& leading = leadingOf(lines, theme);
        const Color shared = leading.shade;
        const bool areOnLight = isLight(leading.ground);
        for (const auto& [line, shade, ground] : lines) {
            const QRgb color = shared.toRgb(theme);
            const float least = isLight(ground) == areOnLight ? wellSeen : drawing::visibleContrast;
            const bool isLost = contrastTo(ground, color) < least && !isSeenByHue(ground, color) &&
                                contrastTo(ground, shade.toRgb(theme)) >= least;
            const Fill fill = Fill::solid(isLost ? shade : shared);
            if (*line->line().fill() == fill)
                continue;
            const OwnColors before(*line);
            theme_color::ShapeFillAgent(*line).setOutline(fill);
            if (const HRESULT code = before.note(); failed(code))
                return code;
        }
    }
    return S_OK;
}
