/*
 * Takes the ground out of a panel's picture and leaves the drawing as inks that can be seen
 * through. The picture is first laid on the ground, then inksOn looks for strong colours of which
 * nearly all other pixels are mixtures with the ground. If that works, pixels off the ground
 * become their ink with a matching alpha; otherwise the result of withoutColor stands as it is.
 */
#include "zenpando/theme/colour/engine/pictures/panel_art.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include <QVector3D>

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <vector>

using BEAUTIFYDOCUMENT::differenceBetween;

namespace
{

QVector3D wayBetween(QRgb from, QRgb to)
{
    return QVector3D(float(qRed(to) - qRed(from)), float(qGreen(to) - qGreen(from)), float(qBlue(to) - qBlue(from)));
}

// A mixture lies on the way from the ground to its ink.
class Inks
{
public:
    explicit Inks(QRgb ground)
        : m_ground(ground)
    {
        for (const QRgb color : {0xFFFFFFFF, 0xFF000000})
            if (differenceBetween(color, ground) > theme_color::noise)
                add(color);
    }

    void add(QRgb color) { m_inks.push_back({color, wayBetween(m_ground, color)}); }

    // Picks the ink whose direction from the ground is nearest to that of the pixel, then measures
    // how far along it the pixel lies. On (0, 0, 255), a pixel of (102, 102, 255) is 0.4 of the
    // way to white and becomes white with alpha 102. The pixel must differ from the ground, since
    // a way of no length would divide zero by zero.
    std::optional<QRgb> seenThrough(QRgb pixel) const
    {
        constexpr float alike = 0.97F, whole = 1.05F; // cosine, share
        const QVector3D way = wayBetween(m_ground, pixel);
        const auto likeness = [&](const Ink& ink) {
            return QVector3D::dotProduct(way, ink.way) / (way.length() * ink.way.length());
        };
        const auto ink = std::ranges::max_element(m_inks, {}, likeness);
        if (ink == m_inks.end() || likeness(*ink) < alike)
            return {};
        const float share = QVector3D::dotProduct(way, ink->way) / ink->way.lengthSquared();
        if (share > whole)
            return {};
        return (ink->color & 0xFFFFFF) | QRgb(qRound(255 * std::min(1.F, share))) << 24;
    }

private:
    struct Ink {
        QRgb color;
        QVector3D way;
    };
    QRgb m_ground;
    std::vector<Ink> m_inks;
};

// None where photos or soft changes between colours are on it.
std::optional<Inks> inksOn(const QImage& panel, QRgb ground)
{
    constexpr double least = 0.01, nearlyAll = 0.9; // of what isn't ground
    std::map<QRgb, int> counts;
    int all = 0, mixed = 0;
    for (int y = 0; y < panel.height(); ++y)
        for (int x = 0; x < panel.width(); ++x)
            if (const QRgb pixel = panel.pixel(x, y); differenceBetween(pixel, ground) > theme_color::noise) {
                ++counts[pixel];
                ++all;
            }
    std::vector<QRgb> colors;
    for (const auto& [color, count] : counts)
        if (count >= least * all)
            colors.push_back(color);
    // Strongest first, so that weaker tones are found to be mixtures of it. The other way round, a
    // strong colour would lie beyond the weak one, with a share above whole, and become one more
    // ink.
    std::ranges::sort(colors, std::greater(), [&](QRgb color) { return wayBetween(ground, color).length(); });
    Inks inks(ground);
    for (const QRgb color : colors) // rings around a sun are its ink, seen through
        if (!inks.seenThrough(color))
            inks.add(color);
    for (const auto& [color, count] : counts)
        mixed += inks.seenThrough(color) ? count : 0;
    // With nothing but ground both sides are 0, and the inks are just white and black, as far as
    // they differ from it.
    return mixed >= nearlyAll * all ? std::optional(inks) : std::nullopt;
}

} // namespace

QImage theme_color::artOnPanel(const QImage& picture, QRgb ground)
{
    const QImage panel = on(ground, picture); // what is clear is no ink
    QImage art = withoutColor(panel, ground);
    const std::optional<Inks> inks = inksOn(panel, ground);
    if (!inks)
        return art;
    // Pixels within noise of the ground stay clear, as withoutColor left them, and those that no
    // ink explains keep its result.
    for (int y = 0; y < art.height(); ++y)
        for (int x = 0; x < art.width(); ++x)
            if (const QRgb pixel = panel.pixel(x, y); differenceBetween(pixel, ground) > noise)
                art.setPixel(x, y, inks->seenThrough(pixel).value_or(art.pixel(x, y)));
    return art;
}
