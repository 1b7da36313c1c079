#pragma once

#include <QImage>

namespace theme_color
{

// A thing that was photographed or drawn on white, with a white line around it in place of its ground and the soft
// shadow there: on a dark page even its dark edges are seen. Null for words, for logos and for what ends softly.
QImage cutOutOfWhite(const QImage& picture);

} // namespace theme_color
