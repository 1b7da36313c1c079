#pragma once

#include <QImage>

#include <algorithm>

// The picture with its longer side at this length, the other in proportion, neither without a pixel.
inline QImage scaledTo(const QImage& picture, int longestSide)
{
    const int longer = std::max(picture.width(), picture.height());
    const auto scaled = [&](int side) { return std::max(1, int(qint64(side) * longestSide / longer)); };
    return picture.scaled(scaled(picture.width()), scaled(picture.height()), Qt::IgnoreAspectRatio,
                          Qt::SmoothTransformation);
}
