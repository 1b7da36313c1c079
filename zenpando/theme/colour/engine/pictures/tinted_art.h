// Art that is drawn in shades of one hue, such as waves or a hill, or has one beside its paper, such as a ribbon: it
// looks as well in another one. Photos, letters and art in several hues have their colours for a reason.
#pragma once

#include <QImage>

#include <optional>

namespace theme_color
{

struct ArtHue {
    int hue;                 // degrees
    int reach;               // to either side
    bool isOnly = true;      // a sun above a hill has another one: it is a picture of them
    bool isGradient = false; // a page from blue to violet: both come closer to a theme's one colour
};

std::vector<QRgb> opaquePixels(const QImage& picture);
bool hasFewColors(std::vector<QRgb> pixels);              // and soft changes between them, as drawings and textures do
std::optional<ArtHue> hueOfArt(const QImage& picture);    // none for all that has to keep its colours
bool isDrawnIn(const ArtHue& hue, const QImage& picture); // among others
QImage artInHueOf(QRgb color, const QImage& picture, const ArtHue& own); // as light as it is

} // namespace theme_color
