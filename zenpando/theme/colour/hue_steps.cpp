/*
 * Keeps the art of a master or layout in one hue when its theme names come to mean several. The
 * constructor notes, page by page, which coloured pieces were shades of one hue and what colours
 * they had. After the change keep() compares these with the present colours and, where the hues
 * have parted, rebuilds the lighter shades from the theme name of the darkest. Shape pointers are
 * held in between, so the shapes must still exist.
 */
#include "zenpando/theme/colour/hue_steps.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <QColor>
#include <QSet>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace theme_color
{

namespace
{

bool hasHue(QRgb color) // pale ones count
{
    constexpr int least = 20;
    return chromaOf(color) >= least;
}

std::vector<QRgb> seenColorsOf(const Shape& shape)
{
    std::vector<QRgb> colors;
    for (const Color& color : colorsOf(shape.fill()))
        colors.push_back(color.toRgb(shape.page().themeAgent().interpreter()) | 0xFF000000);
    return colors;
}

// No black or grey, unless there is nothing else.
QRgb darkestOf(const std::vector<QRgb>& colors)
{
    // The pair puts coloured before colourless, and only then dark before light: a pale blue of
    // lightness 200 gives (false, 200) and wins over black with (true, 0). The list must not be
    // empty.
    return *std::ranges::min_element(colors, {},
                                     [](QRgb color) { return std::pair(!hasHue(color), QColor(color).lightness()); });
}

bool areInOneHue(const std::vector<QRgb>& colors, QRgb darkest)
{
    return std::ranges::all_of(
        colors, [&](QRgb color) { return !hasHue(color) || color == darkest || areOfOneFamily(darkest, color); });
}

// At the most by so much, and no closer to white than the former shade: yellows are lighter than blues.
Color lighterThan(const Color& darkest, float brightness, QRgb former, const Shape& shape)
{
    constexpr float step = 0.05f;
    constexpr QRgb white = 0xFFFFFFFF;
    // Starts from the theme name alone, so no brightness or transparency of the darkest colour is
    // carried over.
    Color lighter(Color::SchemeColor(darkest.getScheme()));
    lighter.setBrightness(brightness);
    // Darkens in steps of 0.05 while the new shade is closer to white than the former one was.
    // From 0.40 it tries 0.35, then 0.30, and it ends at 0.05 at the latest.
    for (; brightness > step && drawing::contrast(lighter.toRgb(shape.page().themeAgent().interpreter()), white) <
                                    drawing::contrast(former, white);
         brightness -= step)
        lighter.setBrightness(brightness - step);
    return lighter;
}

} // namespace

HueSteps::HueSteps(_Master& master)
{
    constexpr int fewest = 3; // shades
    std::vector<SlideBase*> pages{&master};
    pages.insert(pages.end(), master.layouts().begin(), master.layouts().end());
    for (SlideBase* page : pages) {
        const QSet<int> ofLogos = partsOfDrawnLogos(*page);
        Art art;
        QSet<QRgb> shades;
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            const std::vector<QRgb> colors = seenColorsOf(shape);
            // Also drops shapes without any colour, since none_of holds for an empty list. Every
            // piece noted therefore has a colour for darkestOf() to find.
            if (std::ranges::none_of(colors, hasHue) || ofLogos.contains(leaf->id()))
                continue;
            art.push_back({&shape, colors});
            for (const QRgb color : colors)
                if (hasHue(color))
                    shades.insert(color);
        }
        // Two shades are no series of steps. Greys are not counted, so a page with blue, pale blue
        // and grey is passed over.
        if (shades.size() < fewest)
            continue;
        const auto lightness = [](const Piece& piece) { return QColor(darkestOf(piece.colors)).lightness(); };
        // keep() relies on the darkest piece being in front. Pieces of equal lightness stay in the
        // order of the page.
        std::ranges::stable_sort(art, {}, lightness);
        const QRgb darkest = darkestOf(art.front().colors);
        if (std::ranges::all_of(art, [&](const Piece& piece) { return areInOneHue(piece.colors, darkest); }))
            m_pages.push_back(art);
    }
}

HRESULT HueSteps::keep(const Art& art)
{
    const Piece& first = art.front();
    const QRgb former = darkestOf(first.colors);
    // The position of the darkest colour within the fill is what links the former colour to the
    // present one, as in a gradient with several stops.
    const auto place = std::ranges::find(first.colors, former) - first.colors.begin();
    const std::vector<Color> present = colorsOf(first.shape->fill());
    // If the fill now has another number of colours, positions mean nothing any more. A fixed
    // colour has no theme name to build shades from.
    if (present.size() != first.colors.size() || !present[size_t(place)].isScheme())
        return S_OK;
    // Taken before the loop, which may write to this very shape.
    const Color darkest = present[size_t(place)];
    const QRgb now = seenColorsOf(*first.shape)[size_t(place)];
    // Nothing is done if the darkest has lost its hue, or if all pieces are still of one hue in
    // the new theme.
    if (!hasHue(now) ||
        std::ranges::all_of(art, [&](const Piece& piece) { return areInOneHue(seenColorsOf(*piece.shape), now); }))
        return S_OK;
    for (const Piece& piece : art) {
        size_t at = 0;
        const auto next = [&](const Color& color) {
            // Each call moves on by one former colour. In a gradient from dark to pale blue the
            // first call meets the darkest and leaves it, the second gives the pale stop a lighter
            // shade of it. Surplus colours fall back to the darkest and stay too.
            const QRgb shade = at < piece.colors.size() ? piece.colors[at++] : former;
            if (!color.isScheme() || !hasHue(shade) || shade == former)
                return color;
            // The distance in brightness is that between the two former shades, so the steps keep
            // their spacing in the new hue.
            Color lighter = lighterThan(darkest, brightnessBeside(former, shade), shade, *piece.shape);
            lighter.setTransparency(color.transparency());
            return lighter;
        };
        if (const HRESULT code = piece.shape->setFill(withColors(piece.shape->fill(), next)); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT HueSteps::keep() const
{
    for (const Art& art : m_pages)
        if (const HRESULT code = keep(art); failed(code))
            return code;
    return S_OK;
}

} // namespace theme_color
