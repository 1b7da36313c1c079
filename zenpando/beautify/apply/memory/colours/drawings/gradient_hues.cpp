/*
 * Remembers shapes whose gradient stays within one hue, along with the plain things in that hue,
 * and gives them back their old gradient after a change if those things have kept it. The
 * constructor has to run before the change and fills m_gradients by place.first. keep() runs
 * afterwards, finds the shapes by the same key and compares the colours now on the slide with the
 * remembered hue.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/gradient_hues.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/drawing/scheme.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using drawing::Color;
using drawing::Fill;

using Theme = drawing::SchemeColorInterpreter;

namespace
{

bool haveOneHue(QRgb one, QRgb other)
{
    // Colours that isColored() refuses never match, not even two equal ones.
    constexpr int sameHue = 12; // degrees
    return isColored(one) && isColored(other) && hueDistance(one, other) <= sameHue;
}

bool isInHue(const Fill& fill, QRgb hue, const Theme& theme)
{
    // This is true for a fill without colours, too, so the constructor tests for that itself.
    return std::ranges::all_of(colorsOf(fill), [&](const Color& color) { return haveOneHue(color.toRgb(theme), hue); });
}

Fill fixed(const Fill& fill, const Theme& theme)
{
    return withColors(fill, [&](const Color& color) {
        // Theme colours become plain RGB here, so that the remembered gradient doesn't shift when
        // the theme does.
        Color own = Color::fromRgb(color.toRgb(theme));
        own.setTransparency(color.transparency());
        return own;
    });
}

} // namespace

GradientHues::GradientHues(const std::vector<Thing>& things, _Slide& slide, const Theme& theme)
{
    colored::forEachThing(slide, [&](const auto& place, Shape* shape, const theme_color::IShapeFillAgent& agent) {
        const Fill fill = shape ? agent.getForeFill().value_or(Fill()) : Fill();
        if (fill.kind() != drawing::FillType::Gradient)
            return;
        const std::vector<Color> colors = colorsOf(fill);
        const QRgb hue = colors.empty() ? 0 : colors.front().toRgb(theme);
        if (colors.empty() || !isInHue(fill, hue, theme))
            return;
        std::vector<int> likes;
        for (const Thing& thing : things)
            if (!thing.isOfTable() && thing.ground && haveOneHue(thing.ground->color, hue))
                likes.push_back(thing.place.first);
        const std::optional<colored::Paint> line = colored::paintOf(agent.getLineFill(), theme);
        // A gradient without likes has to be dropped: in keep(), all_of over an empty list would
        // be true and always bring it back.
        if (!likes.empty())
            m_gradients.emplace(place.first,
                                Gradient{fixed(fill, theme), line ? std::optional(colored::fixed(*line)) : std::nullopt,
                                         hue, std::move(likes)});
    });
}

void GradientHues::keep(_Slide& slide) const
{
    if (m_gradients.empty())
        return;
    const Theme theme = slide.themeAgent().interpreter();
    std::map<int, QRgb> present;
    // Gathered in a pass of its own, so that gradients are judged by the colours found before this
    // method writes any.
    colored::forEachThing(slide, [&](const auto& place, Shape* shape, const theme_color::IShapeFillAgent& agent) {
        if (const auto paint = shape ? colored::paintOf(agent.getForeFill(), theme) : std::nullopt;
            paint && paint->isPicked) // others follow the look
            present.emplace(place.first, paint->color);
    });
    colored::forEachThing(slide, [&](const auto& place, Shape* shape, theme_color::IShapeFillAgent& agent) {
        const auto former = shape ? m_gradients.find(place.first) : m_gradients.end();
        if (former == m_gradients.end())
            return;
        const auto& [fill, line, hue, likes] = former->second;
        const auto hasStayed = [&, own = hue](int like) {
            const auto color = present.find(like);
            // A like that is gone or has no picked colour any more counts as changed, and one such
            // like is enough to leave the gradient alone.
            return color != present.end() && haveOneHue(color->second, own);
        };
        if (!std::ranges::all_of(likes, hasStayed))
            return;
        agent.setForeFill(fill);
        if (line)
            agent.setOutline(*line);
    });
}
