/*
 * Settles for single shapes whether they return to the colour they had before a slide was
 * recoloured, or to a shade close to it. The four functions compare the former Look with the shape
 * and the ground it lies on. They return false and leave the shape alone when their case does not
 * apply, and true once its colour is settled. The old colour comes from the Look, so it is still
 * known after the shape has been given another.
 */
#include "zenpando/document/slides/colours/staying_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/showing_colors.h"
#include "zenpando/document/slides/visible_cards.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <algorithm>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::visible
{

bool keepPointer(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader)
{
    constexpr float striking = 2.5f;
    if (!before.pointer || !now.pointer)
        return false;
    // A pointer that lies within the picture has no part on the page. Its page stays empty, which
    // switches off the second half of isClear.
    const Ground page = reader.isInPicture(shape) ? Ground() : reader.groundBesidePictures(shape);
    const auto isClear = [&](QRgb color, float wanted) {
        const auto contrastWith = [color](QRgb below) { return drawing::contrast(color, below); };
        return contrastOn(ground, color) >= seen && (page.empty() || middleOf(page, contrastWith) >= wanted);
    };
    // The old colour is tried first and needs 2.5 against the page; failing that, an amber near it
    // has to reach clear. If none does, the line keeps its present colour and the result is false.
    const std::optional<QRgb> color =
        isClear(*before.pointer, striking)
            ? before.pointer
            : nearestAmber(*before.pointer, [&](QRgb shade) { return isClear(shade, clear); });
    if (color && now.pointer != color)
        setLineFill(shape, recolored(*shape.line().fill(), Color::fromRgb(*color)));
    return color.has_value();
}

bool keepPatch(Shape& shape, const Look& before, const Look& now, const ShapeReader& reader)
{
    if (!before.color || !now.color || before.color == now.color || before.isColored || before.fill >= seen ||
        shape.drawing().hasText() || shape.fill().transparency() > 0 || !reader.isInPicture(shape))
        return false;
    const std::optional<Fill> line = shape.line().isVisible() ? shape.line().fill() : std::nullopt;
    const Color own = Color::fromRgb(*before.color);
    // Compared before the fill is set: afterwards the fill would have the old colour, and an
    // outline that matches the present one would be missed.
    if (line && line->kind() == FillType::Solid && line->color() == shape.fill().color())
        setLineFill(shape, Fill::solid(own));
    shape.setFill(Fill::solid(own));
    return true;
}

bool keepMarkOfCell(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader)
{
    const auto isLight = [](QRgb below) { return !isDarkColor(below); };
    // More than half of the ground must be light: 2 of 4 colours give 4 <= 4 and end here, 3 of 4
    // give 6 and go on. An empty ground ends here as well, with 0 <= 0.
    if (!before.color || !now.color || before.isColored || before.isLighter || isDarkColor(*before.color) ||
        !isDarkColor(*now.color) || !reader.isDark(Color(Color::Background1)) ||
        shape.fill().kind() != FillType::Solid || shape.fill().transparency() > 0 ||
        2 * std::ranges::count_if(ground, isLight) <= std::ssize(ground))
        return false;
    shape.setFill(Fill::solid(Color::fromRgb(*before.color)));
    return true;
}

bool keepPaleForm(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader)
{
    constexpr double lightest = 0.85, step = 0.02, most = 0.2;
    constexpr float stillSeen = 1.25f;
    constexpr int leastHue = 8; // of 255, between the channels
    if (!before.color || !before.isLighter || before.fill < clear || QColor(*before.color).lightnessF() < lightest ||
        shape.drawing().hasText() || shape.fill().kind() != FillType::Solid || bearsOthers(shape) ||
        contrastOn(ground, *before.color) >= seen)
        return false;
    const std::optional<Fill> edge = shape.line().isVisible() ? shape.line().fill() : std::nullopt;
    // An edge that still shows is enough to carry the form, so the fill can have its old colour
    // back undarkened.
    if (edge && contrastOf(*edge, ground, reader.theme()) >= seen) {
        shape.setFill(recolored(shape.fill(), Color::fromRgb(*before.color)));
        return true;
    }
    // The first shade that reaches 1.25 wins, so the form stays as pale as the ground allows. A
    // cream like 0xFFFFFDF0 has channels 15 apart and is tried; white has 0, fails the hue test at
    // once and ends in false.
    for (double darker = step; chromaOf(*before.color) >= leastHue && darker <= most; darker += step)
        if (const QRgb shade = drawing::withBrightness(*before.color, -darker);
            contrastOn(ground, shade) >= stillSeen) {
            shape.setFill(recolored(shape.fill(), Color::fromRgb(shade)));
            return true;
        }
    return false;
}

} // namespace BEAUTIFYDOCUMENT::visible
