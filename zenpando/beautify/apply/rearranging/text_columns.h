// How the texts at the side of pictures stand to these and to each other.
#pragma once

#include "zenpando/beautify/apply/rearranging/blocks.h"

#include <functional>

// Texts begin as high as the picture beside them, or at the highest line for texts, and keep their distances to it and
// to each other as far as there is room above the lowest line. The places as they are where they would meet others.
QVector<QRectF> withFormerAir(const std::vector<SlideBlock>& blocks, const QVector<QRectF>& places, double pageWidth,
                              double highest, double lowest,
                              const std::function<double(int text, double width)>& heightOf);

// A text that changes sides with a figure gets no wider by that, and stands as close to it: else its lines would run on
// in each other, and a hole open between the two.
QVector<QRectF> asCloseAsBefore(const std::vector<SlideBlock>& blocks, const QVector<QRectF>& places,
                                const std::vector<Shape*>& shapes);
