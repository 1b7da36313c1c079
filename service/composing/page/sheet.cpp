#include "service/composing/page/sheet.h"

#include "service/package/geometry.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace
{

constexpr int width = 320;    // pixels
constexpr int visible = 20;   // of 255, in one of red, green and blue
constexpr double most = 0.85; // of an edge that nothing hides

bool differ(QRgb one, QRgb other)
{
    return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                     std::abs(qBlue(one) - qBlue(other))}) > visible;
}

QRgb groundOf(const QImage& sample)
{
    std::vector<QRgb> middle;
    for (int y = sample.height() / 4; y < sample.height() * 3 / 4; ++y)
        for (int x = sample.width() / 4; x < sample.width() * 3 / 4; ++x)
            middle.push_back(sample.pixel(x, y));
    const auto median = middle.begin() + middle.size() / 2;
    std::nth_element(middle.begin(), median, middle.end(), [](QRgb a, QRgb b) { return qGray(a) < qGray(b); });
    return *median;
}

// From the middle to that side, across the page's inner half. The same as `end` where the ground goes on to there.
int edgeTowards(int end, int across, const std::function<QRgb(int away, int across)>& at, QRgb ground)
{
    constexpr int soft = 2; // pixels
    const auto shareWhere = [&](auto isSo) {
        int count = 0;
        for (int i = across / 4; i < across * 3 / 4; ++i)
            count += isSo(i);
        return count / (across * 0.5);
    };
    for (int away = soft; away < end; ++away) { // lines have the ground at both sides, shades no edge
        const int behind = std::min(end - 1, away + 2 * soft);
        if (shareWhere([&](int i) { return differ(at(away, i), ground) && differ(at(behind, i), ground); }) > most &&
            shareWhere([&](int i) { return differ(at(away - soft, i), at(behind, i)); }) > most)
            return away;
    }
    return end;
}

int leftSideOn(const QImage& sample, QRgb ground)
{
    constexpr int x = width / 2;
    return x - edgeTowards(
                   x, sample.height(), [&](int away, int i) { return sample.pixel(x - 1 - away, i); }, ground);
}

constexpr double widest = 0.25; // of the page, at each side

} // namespace

double barAtLeft(const QImage& bare, const QSizeF& page)
{
    if (bare.isNull())
        return 0;
    const QImage sample = bare.scaledToWidth(width, Qt::SmoothTransformation);
    const int left = leftSideOn(sample, groundOf(sample));
    return left < widest * width ? left * page.width() / width : 0;
}

QRectF sheetOn(const QImage& bare, const QSizeF& page)
{
    const QRectF all({}, page);
    if (bare.isNull())
        return all;
    const QImage sample = bare.scaledToWidth(width, Qt::SmoothTransformation);
    const QRgb ground = groundOf(sample);
    const int high = sample.height(), x = width / 2, y = high / 2;
    const int left = leftSideOn(sample, ground);
    const int right = x + edgeTowards(
                              x, high, [&](int away, int i) { return sample.pixel(x + away, i); }, ground);
    const int top = y - edgeTowards(
                            y, width, [&](int away, int i) { return sample.pixel(i, y - 1 - away); }, ground);
    const int bottom = y + edgeTowards(
                               high - y, width, [&](int away, int i) { return sample.pixel(i, y + away); }, ground);
    const bool hasSides = left > 0 && right < width && left < widest * width && right > (1 - widest) * width &&
                          top < widest * high && bottom > (1 - widest) * high;
    return hasSides ? transformBetween(sample.rect(), all).mapRect(QRectF(left, top, right - left, bottom - top)) : all;
}
