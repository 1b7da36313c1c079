#include "service/composing/page/sheet.h"

#include "service/package/geometry.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace
{

constexpr int width = 320; // pixels

struct Sight {
    int visible;   // of 255, in one of red, green and blue
    double edge;   // shares of its length that differ from the ground: there,
    double beyond; // and a little farther on
};

constexpr Sight usual{20, 0.85, 0.85};
// There the eye sees smaller differences, and fine art around a card comes near to its colour.
constexpr Sight inTheDark{3, 0.8, 0.5};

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
int edgeTowards(int end, int across, const std::function<QRgb(int away, int across)>& at, QRgb ground,
                const Sight& sight)
{
    constexpr int soft = 2; // pixels
    const auto differ = [&](QRgb one, QRgb other) {
        return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                         std::abs(qBlue(one) - qBlue(other))}) > sight.visible;
    };
    const auto shareWhere = [&](auto isSo) {
        int count = 0;
        for (int i = across / 4; i < across * 3 / 4; ++i)
            count += isSo(i);
        return count / (across * 0.5);
    };
    for (int away = soft; away < end; ++away) { // lines have the ground at both sides, shades no edge
        const int behind = std::min(end - 1, away + 2 * soft);
        if (shareWhere([&](int i) { return differ(at(away, i), ground); }) > sight.edge &&
            shareWhere([&](int i) { return differ(at(away, i), ground) && differ(at(behind, i), ground); }) >
                sight.beyond &&
            shareWhere([&](int i) { return differ(at(away - soft, i), at(behind, i)); }) > sight.beyond)
            return away;
    }
    return end;
}

int leftSideOn(const QImage& sample, QRgb ground, const Sight& sight)
{
    constexpr int x = width / 2;
    return x - edgeTowards(
                   x, sample.height(), [&](int away, int i) { return sample.pixel(x - 1 - away, i); }, ground, sight);
}

constexpr double widest = 0.25; // of the page, at each side

// In pixels; empty without one.
QRect sheetIn(const QImage& sample, QRgb ground, const Sight& sight)
{
    const int high = sample.height(), x = width / 2, y = high / 2;
    const int left = leftSideOn(sample, ground, sight);
    const int right = x + edgeTowards(
                              x, high, [&](int away, int i) { return sample.pixel(x + away, i); }, ground, sight);
    const int top = y - edgeTowards(
                            y, width, [&](int away, int i) { return sample.pixel(i, y - 1 - away); }, ground, sight);
    const int bottom =
        y + edgeTowards(
                high - y, width, [&](int away, int i) { return sample.pixel(i, y + away); }, ground, sight);
    const bool hasSides = left > 0 && right < width && left < widest * width && right > (1 - widest) * width &&
                          top < widest * high && bottom > (1 - widest) * high;
    return hasSides ? QRect(left, top, right - left, bottom - top) : QRect();
}

} // namespace

double barAtLeft(const QImage& bare, const QSizeF& page)
{
    if (bare.isNull())
        return 0;
    const QImage sample = bare.scaledToWidth(width, Qt::SmoothTransformation);
    const int left = leftSideOn(sample, groundOf(sample), usual);
    return left < widest * width ? left * page.width() / width : 0;
}

QRectF sheetOn(const QImage& bare, const QSizeF& page)
{
    constexpr int dark = 80; // of 255
    const QRectF all({}, page);
    if (bare.isNull())
        return all;
    const QImage sample = bare.scaledToWidth(width, Qt::SmoothTransformation);
    const QRgb ground = groundOf(sample);
    QRect sheet = sheetIn(sample, ground, usual);
    if (sheet.isEmpty() && qGray(ground) < dark) {
        sheet = sheetIn(sample, ground, inTheDark);
        if (sheet.top() == 0 || sheet.bottom() == sample.height() - 1) // else shades of the page look like walls
            sheet = {};
    }
    return sheet.isEmpty() ? all : transformBetween(sample.rect(), all).mapRect(QRectF(sheet));
}
