/*
 * Works out the palette of a scheme colour and finds shades in it. A node stores just the base,
 * the theme index and the shade number; brightness and colour are computed from them at each call,
 * so one shade number can mean different brightnesses for different bases.
 */
#include "zenpando/theme/colour/changer/colornode.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/color_values.h"

#include <algorithm>

namespace theme_color
{

namespace
{

std::array<ColorNode, 6> paletteOf(const ColorNode& node)
{
    return {node.shade(0), node.shade(1), node.shade(2), node.shade(3), node.shade(4), node.shade(5)};
}

} // namespace

float ColorNode::brightness() const
{
    return shadeNumber == 0 ? 0 : shadeBrightnessTable(base)[size_t(shadeNumber - 1)];
}

QColor ColorNode::color() const
{
    return QColor(drawing::withBrightness(base, brightness()));
}

ColorNode ColorNode::nearestShade(float brightness) const
{
    // In a tie the lowest number wins, so brightness 0 gives the colour itself.
    return std::ranges::min(paletteOf(*this), {},
                            [&](const ColorNode& one) { return std::abs(one.brightness() - brightness); });
}

std::optional<ColorNode> ColorNode::neighbourShade(bool darker) const
{
    std::array palette = paletteOf(*this);
    std::ranges::stable_sort(palette, {}, [darker](const ColorNode& one) {
        return BEAUTIFYDOCUMENT::colorLuminance(one.color()) * (darker ? -1.f : 1.f);
    });
    // Sorted towards the wanted end, the neighbour is the next element. The number has to be 0 to
    // 5, or find gives the end and + 1 steps past it.
    const auto next = std::ranges::find(palette, shadeNumber, &ColorNode::shadeNumber) + 1;
    return next == palette.end() ? std::nullopt : std::optional(*next);
}

std::optional<ColorNode> colorNodeOf(const QVector<QColor>& scheme, int index)
{
    // FollowedLink + 1 becomes 1 and reads scheme[0].
    const int own = index > FollowedLink ? index - FollowedLink : index;
    if (!isThemeIndex(index) || own > scheme.size())
        return {};
    return ColorNode{scheme[own - 1].rgb(), own};
}

} // namespace theme_color
