/*
 * Finds out on a small copy whether a drawing in few colours has one that sinks into the ground,
 * and then recolours the full picture pixel by pixel, leaving opacity as it was.
 */
#include "zenpando/theme/colour/engine/pictures/sunk_inks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/pictures/light_logos.h"
#include "zenpando/theme/colour/engine/pictures/tinted_art.h"

#include "host/drawing/contrast.h"

#include <algorithm>
#include <vector>

namespace theme_color
{

QImage withoutSunkInks(const QImage& drawing, QRgb ground)
{
    constexpr int side = 320;                       // pixels
    constexpr float visible = 2, clear = 2.6f;      // contrasts
    constexpr double noticeable = 0.05, most = 0.5; // of what is painted
    const auto sinks = [&](QRgb pixel) {
        return BEAUTIFYDOCUMENT::isColored(pixel) && drawing::contrast(pixel | 0xFF000000, ground) < visible;
    };
    const std::vector<QRgb> seen =
        drawing.isNull() ? std::vector<QRgb>()
                         : opaquePixels(drawing.scaled(side, side, Qt::KeepAspectRatio, Qt::SmoothTransformation)
                                            .convertToFormat(QImage::Format_ARGB32));
    // Sunk inks must make up between 5 and 50 percent of the opaque sample. With less there is
    // nothing worth changing, and with more it isn't a single ink among others.
    const auto sunk = double(std::ranges::count_if(seen, sinks));
    if (sunk < noticeable * double(seen.size()) || sunk > most * double(seen.size()) || !hasFewColors(seen))
        return {};
    QImage clearer = drawing.convertToFormat(QImage::Format_ARGB32);
    auto* pixels = reinterpret_cast<QRgb*>(clearer.bits());
    QRgb last = 0, ofLast = 0;
    std::transform(pixels, pixels + size_t(clearer.width()) * size_t(clearer.height()), pixels, [&](QRgb pixel) {
        const QRgb ink = pixel | 0xFF000000;
        // Inks are compared as opaque, so soft edges get the same new colour as the inside of a
        // line. An opaque ink is never 0, so the first pixel is always worked out.
        if (ink != last) {
            last = ink;
            // Aims at 2.6, above the 2 at which an ink counts as sunk. Greys and black stay as
            // they are.
            ofLast = BEAUTIFYDOCUMENT::isColored(ink) ? inkTowards(0xFFFFFFFF, ink, ground, clear) : ink;
        }
        return (ofLast & 0xFFFFFF) | (pixel & 0xFF000000);
    });
    return clearer;
}

} // namespace theme_color
