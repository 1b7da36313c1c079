#pragma once

#include <QImage>

namespace theme_color
{

// Coloured lines of one pixel, red ones above all, which were clear on white and are hardly seen on a dark ground: they
// get wider, as a lighter colour would no longer be theirs.
void widenFaintLines(const QImage& drawing, QImage& turned, QRgb ground); // on white; as large

// On a crimson ground red ones could only be seen in nearly the white of those that were black.
bool whitensColoredLines(const QImage& drawing, const QImage& turned); // on white; as large

// Down one side of a picture cut out of a screen: a dark strip of what stood beside it, which would be a white bar.
void clearStripOfScreen(const QImage& drawing, QImage& turned); // on white; as large

} // namespace theme_color
