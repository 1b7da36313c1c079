/*
 * Turns colours written as fixed values on the pages behind slides into names of the theme, so
 * that a theme set later recolours them. The parent pages of the slides are weighed by how much of
 * a page each colour covers, and nothing changes unless the fixed colours outweigh the accents.
 * The weights then decide the names of dark tones, accents and tints, which go onto those pages,
 * onto the slides and into the series of their charts. Contrasts between areas are recorded before
 * the first name is given and kept after the last one.
 */
#include "zenpando/beautify/apply/memory/colours/written_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/area_contrasts.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using theme_color::isTint;

namespace
{

constexpr int nearHue = 20, dullest = 24; // degrees, and between the channels

// Shares of the page.
struct Weights {
    std::map<QRgb, double> written;
    double ofAccents = 0; // of the theme
};

// The bar is 56 between the channels below a luminance of 0.75, and 128 from there on. Lime D7F26B
// has a luminance near 0.79 and a spread of 135, so it passes; mint A8DCCB spreads over only 52
// and is left to isTint.
bool isAccentLike(QRgb color)
{
    constexpr int leastChroma = 56, vivid = 128; // a lime or a yellow is as light as a tint
    constexpr float palest = 0.75f;
    return chromaOf(color) >= (drawing::relativeLuminance(color) < palest ? leastChroma : vivid);
}

// A navy, a wine or a dull green for panels and letters. Black and greys go with any theme.
bool isDarkTone(QRgb color)
{
    // A colour strong enough for an accent has to be darker than a dull one to count here. Navy
    // 16335E, with a spread of 72 and a luminance near 0.034, passes both tests, so namesFor asks
    // for the dark tone first.
    constexpr float lightest = 0.04f, lightestDull = 0.1f;
    return chromaOf(color) >= dullest &&
           drawing::relativeLuminance(color) < (isAccentLike(color) ? lightest : lightestDull);
}

void weigh(SlideBase& page, Weights& weights)
{
    constexpr double ofWords = 0.01;
    for (const auto& [color, count] : colorsByHand(page))
        weights.written[color] += count * ofWords;
    weights.ofAccents += accentsNamed(page) * ofWords;
    const auto add = [&](const drawing::Fill& fill, double share) {
        // Every colour of a gradient gets the whole share, and scheme colours other than the six
        // accents count on neither side.
        for (const drawing::Color& color : colorsOf(fill))
            if (!color.isScheme())
                weights.written[color.base().toRgb()] += share;
            else if (color.getScheme() >= drawing::Color::Accent1 && color.getScheme() <= drawing::Color::Accent6)
                weights.ofAccents += share;
    };
    // A page that follows its master shows the master's background, which is weighed with the
    // master itself.
    if (page.followMasterBackground() != TriTrue)
        add(page.background().item(1)->fill(), 1);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (const Shape& shape = leaf->api(); isShown(shape) && !shape.isPlaceholder())
            add(shape.fill(), double(shape.width()) * shape.height() / (page.size().width() * page.size().height()));
}

// By how many percent a colour has to be darker for what stands on the former one.
int darkerFor(QRgb former, const QColor& coming)
{
    constexpr int step = 5, most = 70;
    const auto isDarkEnough = [&](int percent) {
        drawing::Color shade = drawing::Color::fromQColor(coming);
        shade.setBrightness(-percent / 100.0);
        return drawing::relativeLuminance(shade.toRgb()) <= drawing::relativeLuminance(former);
    };
    int percent = 0;
    // Tries 0, 5, 10 and so on, and gives 70 even where that is still too light.
    while (percent < most && !isDarkEnough(percent))
        percent += step;
    return percent;
}

bool saysMoreThanTheme(const Weights& weights)
{
    double written = 0;
    for (const auto& [color, weight] : weights.written)
        if (isDarkTone(color) || isAccentLike(color) || isTint(color))
            written += weight;
    // A tie leaves the pages as they are, also where both sums are 0.
    return written > weights.ofAccents;
}

std::string accentAt(size_t place)
{
    constexpr size_t accents = 6;
    return "accent" + std::to_string(place % accents + 1);
}

std::map<QRgb, GivenName> namesFor(const Weights& weights, const QVector<QColor>& coming)
{
    std::vector<std::pair<double, QRgb>> order;
    std::map<QRgb, GivenName> names;
    for (const auto& [color, weight] : weights.written) {
        if (isDarkTone(color))
            names[color] = {"dk2", "tx2"};
        else if (isAccentLike(color))
            order.emplace_back(-weight, color);
    }
    // Negated weights bring the heaviest colour to the front; equal weights fall back on the
    // colour's value.
    std::ranges::sort(order);
    std::vector<QRgb> leading; // of each hue
    for (const auto& [weight, color] : order) {
        // A colour is compared with the heaviest of a hue, not with its followers. With hues of 0,
        // 15 and 30 degrees in this order, the second joins the first and the third leads a hue of
        // its own.
        auto hue = std::ranges::find_if(leading, [&](QRgb one) { return areOfOneHue(one, color, nearHue, dullest); });
        if (hue == leading.end())
            hue = leading.insert(hue, color);
        const std::string name = accentAt(size_t(hue - leading.begin()));
        // The last digit is enough, as accentAt stays within 1 to 6; QVector::value gives a
        // default colour where the list is too short.
        names[color] = {name, name, darkerFor(color, coming.value(drawing::Color::Accent1 + name.back() - '1'))};
    }
    return names;
}

// The names for what is drawn on the pages behind slides, where tints go with the colours that they stand beside. A
// mint for all bands leads them itself.
std::map<QRgb, GivenName> withTints(std::map<QRgb, GivenName> names, const Weights& weights)
{
    std::map<QRgb, std::string> leading;
    std::set<std::string> taken;
    for (const auto& [color, name] : names)
        if (isAccentLike(color)) {
            // A strong navy leads here too, so its tints follow dk2, but it uses up no accent.
            leading[color] = name.ofFill;
            if (!isDarkTone(color))
                taken.insert(name.ofFill);
        }
    for (const auto& [color, weight] : weights.written) {
        if (isAccentLike(color) || !isTint(color))
            continue;
        auto beside = std::ranges::find_if(
            leading, [tint = color](const auto& name) { return areOfOneHue(name.first, tint, nearHue, dullest); });
        if (beside == leading.end()) {
            // Accents are given out without gaps, so the number taken is the place of the next
            // free one. With accent1 and accent2 taken, a tint of a new hue gets accent3 and leads
            // later tints of its hue.
            beside = leading.emplace(color, accentAt(taken.size())).first;
            taken.insert(beside->second);
        }
        // The tint keeps its own lightness in percent: 76 for mint A8DCCB.
        names[color] = {beside->second, {}, 0, int(100 * QColor(color).lightnessF())};
    }
    return names;
}

// Bars and slices have parts of their own in the file.
HRESULT nameInCharts(_Slide& slide, const std::map<QRgb, GivenName>& names)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!leaf->api().hasChart())
            continue;
        for (chart::Element& element : chart::Chart(leaf->api()).elements()) {
            const drawing::Fill fill = element.fill().value_or(drawing::Fill());
            const bool isPicked = fill.kind() == drawing::FillType::Solid && !fill.color().isScheme();
            const auto name = isPicked ? names.find(fill.color().toRgb()) : names.end();
            // A dark tone is called dk2, and the digit below would turn that into Accent2.
            if (element.type() != chart::ElementType::Series || name == names.end() || isDarkTone(name->first))
                continue;
            drawing::Color accent(
                drawing::Color::SchemeColor(drawing::Color::Accent1 + name->second.ofFill.back() - '1'));
            accent.setBrightness(-name->second.darker / 100.0);
            accent.setTransparency(fill.transparency());
            if (const HRESULT code = element.setFill(drawing::Fill::solid(accent)); failed(code))
                return code;
        }
    }
    return S_OK;
}

} // namespace

HRESULT nameWrittenColors(const std::vector<_Slide*>& slides, const QVector<QColor>& coming)
{
    std::set<SlideBase*> pages;
    for (_Slide* slide : slides)
        for (SlideBase* page = slide->parentPage(); page; page = page->parentPage())
            pages.insert(page);
    Weights weights;
    for (SlideBase* page : pages)
        weigh(*page, weights);
    if (!saysMoreThanTheme(weights))
        return S_FALSE;
    const std::map<QRgb, GivenName> names = namesFor(weights, coming);
    const std::map<QRgb, GivenName> ofArt = withTints(names, weights);
    std::vector<SlideBase*> drawn(pages.begin(), pages.end());
    // The set is ordered by address, so masters have to be brought to the front: keep() runs in
    // this order below.
    std::ranges::partition(drawn, [](const SlideBase* page) { return page->kind() == PageKind::Master; });
    std::vector<AreaContrasts> before; // layouts lie on their masters
    for (SlideBase* page : drawn)
        before.emplace_back(*page);
    for (SlideBase* page : pages)
        if (const HRESULT code = giveNames(*page, ofArt); failed(code))
            return code;
    for (_Slide* slide : slides)
        if (HRESULT code = giveNames(*slide, names); failed(code) || failed(code = nameInCharts(*slide, names)))
            return code;
    for (const AreaContrasts& areas : before)
        if (const HRESULT code = areas.keep(); failed(code))
            return code;
    return S_OK;
}
