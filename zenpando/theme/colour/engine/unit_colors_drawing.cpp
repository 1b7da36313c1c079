// Smart art and pictures keep their colours, which were made for another ground.
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/document/smartart.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/painterext.h"
#include "host/drawing/shapepainter.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace theme_color
{

namespace
{

constexpr double twipsPerPoint = 20;

const Fill& paper()
{
    static const Fill light = Fill::solid(Color(Color::Light1));
    return light;
}

QImage paintAlone(const Shape& shape)
{
    constexpr int longestSide = 160;
    const QRectF frame = shape.frame();
    QImage image(frame.size().scaled(longestSide, longestSide, Qt::KeepAspectRatio).toSize().expandedTo({1, 1}),
                 QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    ovpt::PainterExt painter(&image);
    painter.scale(image.width() / frame.width(), image.height() / frame.height());
    painter.translate(-frame.topLeft());
    painter.scale(1 / twipsPerPoint, 1 / twipsPerPoint);
    drawing::paintShape(painter, drawing::DefaultRenderModel(shape.drawing()), {.page = &shape.page()});
    return image;
}

// Black or nearly black ink on a see-through ground, which would sink into this colour.
bool isDarkDrawing(const QImage& image, const ColorClusters& ground)
{
    constexpr double fewestInk = 0.005, mostInk = 0.7, darkShare = 0.7; // of all pixels; of the ink
    constexpr float hardlySeen = 2;
    constexpr int opaque = 200, clear = 20, dark = 90;
    int ink = 0, lost = 0, open = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            const QRgb pixel = image.pixel(x, y);
            open += qAlpha(pixel) < clear;
            if (qAlpha(pixel) < opaque)
                continue;
            ++ink;
            lost += std::max({qRed(pixel), qGreen(pixel), qBlue(pixel)}) < dark &&
                    weightedContrast(pixel, ground) < hardlySeen;
        }
    const double all = double(image.width()) * image.height();
    return ink >= fewestInk * all && ink <= mostInk * all && open >= (1 - mostInk) * all && lost >= darkShare * ink;
}

// Texts on a plate would keep the ink that they had without it. What reaches the edge is an ornament.
bool standsFree(const Shape& picture, const QSizeF& page)
{
    const QRectF frame = picture.frame();
    return QRectF({}, page).contains(frame) &&
           std::ranges::none_of(
               collectSlideShapes(picture.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* other) {
                   return &other->api() != &picture && other->hasText() && other->api().frame().intersects(frame);
               });
}

} // namespace

void keepSmartArtReadable(ChangeThemeColorContext& context, Shape& shape)
{
    recolorSmartArtTexts(shape, [&](const QRectF& place, const Fill& present) -> std::optional<Color> {
        const ColorClusters ground = context.picture.sampleArea(place);
        const auto contrastOf = [&](const Color& color) {
            return weightedContrast(color.toRgb(context.schemeColors), ground);
        };
        if (ground.empty() || present.kind() != drawing::FillType::Solid ||
            contrastOf(present.color()) >= drawing::visibleContrast)
            return {};
        return std::ranges::max({Color(Color::Dark1), Color(Color::Light1)}, {}, contrastOf);
    });
}

void keepDrawingVisible(ChangeThemeColorContext& context, Shape& shape)
{
    const bool hasPaper = shape.fill() == paper();
    if ((shape.fill() && !hasPaper) || shape.drawing().mediaType() >= 0 || shape.frame().isEmpty())
        return;
    if (hasPaper)
        shape.setFill(Fill(drawing::FillType::None));
    const ColorClusters ground = context.groundBehind(shape)();
    if (!ground.empty() && isDarkDrawing(paintAlone(shape), ground) && standsFree(shape, context.slideSize))
        shape.setFill(paper());
}

} // namespace theme_color
