/*
 * Notes before a change which shapes wear accents in the hue of their page, and afterwards paints
 * them to suit the new one. The constructor sorts the tellings into families of one hue, warnings
 * to keep and the colours shared with the page; where the slide is not dressed so, it leaves these
 * empty. `isOutgrownOn` asks whether the page has left those colours. `follow` brings back the
 * warnings, then lets the families choose their accents in turn, away from the hues already taken.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/page_dress.h"

#include "zenpando/beautify/apply/memory/colours/cards/shade_ramps.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// Those of the page, or else of the band behind its title, which may run from one hue to another. None where these are
// grey or light.
static std::vector<QRgb> huesOf(const SlideGrounds& page, _Slide& slide)
{
    constexpr int samples = 200;
    const auto huesBehind = [&](const QRectF& area) {
        std::vector<QRgb> colors = page.colorsBehind(QPolygonF(area), samples);
        // Counted before the erasing, as more than half of the samples have to be strong: 101 of
        // 200 will do, 100 will not.
        const auto all = std::ssize(colors);
        std::erase_if(colors, [](QRgb color) { return !hasHue(color) || !takesLightWords(color); });
        return 2 * std::ssize(colors) > all ? colors : std::vector<QRgb>();
    };
    std::vector<QRgb> hues = huesBehind({{}, slide.size()});
    for (const Shape* shape : slide.shapes().range())
        if (hues.empty() && shape->isTitle())
            hues = huesBehind(shape->frame());
    return hues;
}

// True for more than an eighth of the colours: of 200, 26 are needed, as 8 * 25 is not above 200.
// An empty page has no hue.
static bool hasHueOf(const std::vector<QRgb>& page, QRgb color, int degrees = colored::otherHue)
{
    constexpr ptrdiff_t part = 8; // one of so many
    const auto isAlike = [&](QRgb one) { return areOfOneHue(one, color, degrees); };
    return part * std::ranges::count_if(page, isAlike) > std::ssize(page);
}

template<typename Family>
static size_t countShapes(const Family& family)
{
    size_t count = 0;
    for (const auto& [shade, shapes] : family)
        count += shapes.size();
    return count;
}

template<typename Family>
static std::vector<double> lightnessOf(const Family& family) // from the lightest
{
    std::vector<double> steps;
    for (const auto& [shade, shapes] : family)
        steps.push_back(QColor(shade).lightnessF());
    std::ranges::sort(steps, std::greater());
    return steps;
}

PageDress::PageDress(const std::vector<colored::Telling>& tellings, const colored::KeptLooks& speaking,
                     const SlideGrounds& page, _Slide& seen)
{
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    const auto isAccent = [&](const colored::Telling& one) {
        return !speaking.contains(one.thing->place) &&
               std::ranges::any_of(accentsLike(one.color, theme), [&](const Color& accent) {
                   return differenceBetween(accent.toRgb(theme), one.color) <= colored::same;
               });
    };
    const auto warns = [&](const colored::Telling& one) {
        return speaking.contains(one.thing->place) || colored::isReddish(one.color) ||
               colored::toneOf(one.color) == colored::Tone::Amber;
    };
    std::vector<colored::Telling> accents, others;
    std::ranges::partition_copy(tellings, std::back_inserter(accents), std::back_inserter(others), isAccent);
    // One other colour that neither speaks nor warns is enough to give up, and nothing is noted.
    if (accents.empty() || !std::ranges::all_of(others, warns))
        return;
    const std::vector<QRgb> hues = huesOf(page, seen);
    const auto isOfPage = [&](const colored::Telling& one) { return hasHueOf(hues, one.color); };
    // With four accents, two in the page's hue are too few, as 4 <= 4; three will do. A page
    // without hues ends here, too.
    if (2 * std::ranges::count_if(accents, isOfPage) <= std::ssize(accents))
        return;
    // An accent that warns in another hue than the page's joins the warnings and no family; a red
    // on a red page is dress and goes with it.
    for (const colored::Telling& one : accents) {
        if (isOfPage(one))
            m_ofPage.push_back(one.color);
        else if (warns(one))
            others.push_back(one);
        if (one.thing->ground && (isOfPage(one) || !warns(one)))
            add(one.thing->place.first, one.color);
    }
    for (const auto& [thing, color] : others)
        m_warnings.emplace(thing->place, colored::lookOf(*thing));
    std::ranges::stable_sort(m_families, std::greater(), countShapes<Family>); // the first ones choose
}

void PageDress::add(int shape, QRgb color)
{
    // Measured from the family's first shade, so the order of adding can decide where a hue
    // between two families goes. `front` needs a shade in each family, which the last line here
    // gives a new one at once.
    const auto isOfHue = [&](const Family& one) { return hueDistance(one.front().first, color) < colored::otherHue; };
    auto family = std::ranges::find_if(m_families, isOfHue);
    if (family == m_families.end())
        family = m_families.emplace(family);
    const auto shade = std::ranges::find(*family, color, &Family::value_type::first);
    (shade == family->end() ? family->emplace_back(color, std::vector<int>()) : *shade).second.push_back(shape);
}

bool PageDress::isOutgrownOn(_Slide& slide) const
{
    if (m_ofPage.empty())
        return false;
    const std::vector<QRgb> hues = huesOf(SlideGrounds(slide, SlideGrounds::PageAlone), slide);
    constexpr int sameHue = 20; // degrees
    const auto isThere = [&](QRgb color) { return hasHueOf(hues, color, sameHue); };
    // Half of them still there is enough to stay: two of four give 4 < 4, but one gives 2 < 4, and
    // the page is outgrown.
    return 2 * std::ranges::count_if(m_ofPage, isThere) < std::ssize(m_ofPage);
}

// The one that they have found, rather that of the page, or else the next accent that is none of these.
std::optional<Color> PageDress::colorFor(const Family& family, const std::vector<QRgb>& taken, const Page& page,
                                         _Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::vector<Color> choice;
    // What the shapes wear now, after the change, is tried before the other accents.
    for (const auto& [former, shapes] : family)
        for (const int id : shapes)
            if (const Shape* shape = slide.shapes().findById(id);
                shape && shape->fill().kind() == drawing::FillType::Solid && shape->fill().color().isScheme())
                choice.push_back(shape->fill().color());
    std::ranges::stable_partition(choice, [&](const Color& one) { return hasHueOf(page.hues, one.toRgb(theme)); });
    const size_t own = choice.size();
    for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
        choice.emplace_back(Color::SchemeColor(accent));
    for (size_t i = 0; i < choice.size(); ++i) {
        const QRgb color = choice[i].toRgb(theme) | 0xFF000000;
        const auto isNear = [&](QRgb one) { return hueDistance(one, color) < colored::otherHue; };
        // The shapes' own accents need no contrast with the page; the six added behind `own` do.
        // If none fits, the family stays as it is.
        if (isColored(color) && std::ranges::none_of(taken, isNear) &&
            (i < own || drawing::contrast(color, page.color) >= drawing::visibleContrast))
            return choice[i];
    }
    return {};
}

void PageDress::follow(_Slide& slide) const
{
    constexpr double mostLift = 0.2; // deep steps don't turn pale
    // The warnings have their places first, so that no family chooses a hue near theirs.
    colored::bringBack(m_warnings, slide);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    const Page page{grounds.behind({{}, slide.size()}).value_or(Qt::white).rgb(), huesOf(grounds, slide)};
    const bool isOnDark = isPageDark(slide);
    std::vector<QRgb> taken;
    for (const auto& [place, look] : m_warnings)
        if (const std::optional<drawing::Fill>& paint = look.fill ? look.fill : look.line)
            taken.push_back(paint->color().toRgb(theme) | 0xFF000000);
    for (const Family& family : m_families) {
        const std::optional<Color> color = colorFor(family, taken, page, slide);
        if (!color)
            continue;
        // Closed to the later families, so that two of them do not end in one hue.
        taken.push_back(color->toRgb(theme) | 0xFF000000);
        const std::vector<double> steps = lightnessOf(family);
        // The same lift for each step keeps their distances: 0.3 and 0.5, lifted by 0.2, become
        // 0.5 and 0.7. A family of one shade takes the accent as it is, without a lift.
        const double lift = isOnDark ? std::min(mostLift, colored::liftOnDark(taken.back(), steps)) : 0;
        for (const auto& [former, shapes] : family) {
            const double lightness = QColor(former).lightnessF() + lift;
            Color shade = family.size() > 1 ? colored::shadeAsLight(*color, lightness, 1, theme) : *color;
            for (const int id : shapes)
                if (Shape* shape = slide.shapes().findById(id)) {
                    // `shade` serves several shapes, so each puts in its own transparency before
                    // it is painted.
                    shade.setTransparency(shape->fill().transparency());
                    theme_color::ShapeFillAgent(*shape).setForeFill(drawing::Fill::solid(shade));
                }
        }
    }
}
