// A candidate of a collage as a small drawing: a grey rectangle for each picture.
#pragma once

#include <QRect>

class QIODevice;
struct KPlacingPicturesScheme;

// SVG. Whole pictures keep their proportions in it.
void writeCollagePreviewSvg(const KPlacingPicturesScheme& scheme, QIODevice& device, const QRect& pixels);
