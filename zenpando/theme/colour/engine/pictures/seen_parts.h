// Whether all that could be seen of a picture is still seen in other colours, or on another ground.
#pragma once

#include <QImage>

namespace theme_color
{

struct PictureOnGround {
    QImage picture; // painted alone
    QRgb ground;
};

enum class PartsOf { Logo, Drawing };

// The same picture twice, equally large. Part by part: letters are small beside a seal, and a sign within it.
bool losesParts(const PictureOnGround& before, const PictureOnGround& now, PartsOf kind = PartsOf::Logo);

// What stood out from its ground doesn't any more, and nothing large beside it does.
bool losesInk(const PictureOnGround& before, const PictureOnGround& now);

// White boxes on a clear ground, such as those of charts: on white paper nobody saw where they end.
bool hasWhiteBoxes(const QImage& alone);

} // namespace theme_color
