// How far colours stand out from what is painted behind a shape, and which shapes that concerns.
#pragma once

#include "host/drawing/fill.h"
#include "host/drawing/scheme.h"

#include <algorithm>
#include <vector>

class Shape;
class SlideGrounds;

namespace BEAUTIFYDOCUMENT::visible
{

using Ground = std::vector<QRgb>;

constexpr float seen = 1.5f; // least contrast of what was meant to be seen
constexpr float lost = 1.2f;
constexpr float clear = 2;
constexpr float unseen = 1.05f; // even by somebody who looks for it

Ground groundBehind(const Shape& shape, const SlideGrounds& grounds);

// As a contrast; but colours that are equally light are told apart, too.
float difference(QRgb one, QRgb other);

// On the middle part of a ground that is light here and dark there.
template<class Contrast>
float middleOf(const Ground& ground, Contrast contrastWith)
{
    std::vector<float> contrasts;
    contrasts.reserve(ground.size());
    for (const QRgb below : ground)
        contrasts.push_back(contrastWith(below));
    const auto middle = contrasts.begin() + long(contrasts.size() / 2);
    std::nth_element(contrasts.begin(), middle, contrasts.end());
    return contrasts.empty() ? 0 : *middle;
}

float contrastOn(const Ground& ground, QRgb color);

// Patterns stay: in one colour they would be none.
std::vector<drawing::Color> changeableColorsOf(const drawing::Fill& fill);

float contrastOf(const drawing::Fill& fill, const Ground& ground, const drawing::SchemeColorInterpreter& theme);

// Where it has others, too.
quint32 stopsInColorOf(const Ground& ground, const drawing::Fill& fill, const drawing::SchemeColorInterpreter& theme);

bool isPlainDrawing(const Shape& shape);

double shareOfPage(const Shape& shape);

// A branch or a wave covers far less than its frame.
double filledShare(const Shape& shape);

// It is lost sooner than a form. On a page twice as large all lines are twice as thick.
bool hasThinLine(const Shape& shape);
bool isThinLine(const Shape& shape);

// An arrow, the line from a thing to its name, or a drawn outline such as that of a glass.
bool isOpenLine(const Shape& shape);

} // namespace BEAUTIFYDOCUMENT::visible
