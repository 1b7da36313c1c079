/*
 * Weighs colours against samples of the ground behind a text. contrastOn(), meanOf() and
 * middleOf() need at least one sample, while the others compare two single colours.
 */
#include "zenpando/document/slides/readable/text_grounds.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/drawing/contrast.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT::readable
{

float contrastOn(const std::vector<QRgb>& ground, QRgb color, double worstPart)
{
    std::vector<float> contrasts;
    contrasts.reserve(ground.size());
    for (const QRgb below : ground)
        contrasts.push_back(drawing::contrast(drawing::blended(color, below), below));
    // Of a small label there are few samples, and one more would be lost in a finer picture.
    const auto place = contrasts.begin() + long(std::max(0.0, worstPart * double(contrasts.size()) - 1));
    // With 10 samples this is the second lowest contrast, at index 0.2 * 10 - 1 = 1; with 4 it is
    // the lowest, as the index can't fall below 0.
    std::nth_element(contrasts.begin(), place, contrasts.end());
    return *place;
}

QRgb meanOf(const std::vector<QRgb>& ground)
{
    int red = 0, green = 0, blue = 0;
    for (const QRgb color : ground) {
        red += qRed(color);
        green += qGreen(color);
        blue += qBlue(color);
    }
    const int count = int(ground.size());
    return qRgb(red / count, green / count, blue / count);
}

bool isAnotherColor(QRgb one, QRgb other)
{
    constexpr int difference = 48;
    return differenceBetween(one, other) > difference;
}

bool isLighter(QRgb one, QRgb other)
{
    return drawing::relativeLuminance(one) > drawing::relativeLuminance(other);
}

// Takes a copy, since finding the median reorders it. Each channel has its own median, so the
// result may be a colour that none of the samples has.
QRgb middleOf(std::vector<QRgb> ground)
{
    const auto middle = [&](int (*part)(QRgb)) {
        const auto place = ground.begin() + long(ground.size() / 2);
        std::ranges::nth_element(ground, place, {}, part);
        return part(*place);
    };
    return qRgb(middle(qRed), middle(qGreen), middle(qBlue));
}

} // namespace BEAUTIFYDOCUMENT::readable
