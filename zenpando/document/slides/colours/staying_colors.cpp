#include "zenpando/document/slides/colours/staying_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/showing_colors.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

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
    const Ground page = reader.isInPicture(shape) ? Ground() : reader.groundBesidePictures(shape);
    const auto isClear = [&](QRgb color, float wanted) {
        const auto contrastWith = [color](QRgb below) { return drawing::contrast(color, below); };
        return contrastOn(ground, color) >= seen && (page.empty() || middleOf(page, contrastWith) >= wanted);
    };
    const std::optional<QRgb> color =
        isClear(*before.pointer, striking)
            ? before.pointer
            : amberFor(*before.pointer, [&](QRgb shade) { return isClear(shade, clear); });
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
    if (line && line->kind() == FillType::Solid && line->color() == shape.fill().color())
        setLineFill(shape, Fill::solid(own));
    shape.setFill(Fill::solid(own));
    return true;
}

} // namespace BEAUTIFYDOCUMENT::visible
