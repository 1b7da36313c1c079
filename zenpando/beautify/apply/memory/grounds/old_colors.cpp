/*
 * Paints what lies behind a slide in its former and its new look, compares the two pixel by pixel,
 * and tells whether much of it has kept colours that the new look doesn't have.
 */
#include "zenpando/beautify/apply/memory/grounds/old_colors.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"

#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

bool staysInOldColors(_Slide& former, _Slide& dressed)
{
    constexpr double large = 0.1, seen = 0.03;         // of the page
    constexpr int same = 12, clearly = 12, alike = 24; // of 255
    const auto paint = [](_Slide& slide) {
        return drawing::paintSlide(slide, 6 * page_shares::smallPage, {.paintsText = false, .paintsOwnShapes = false});
    };
    const QVector<QColor> look = themeColorsOfModel(&dressed);
    const auto isOfLook = [&](QRgb pixel) {
        // White passes for a part of any look, or an unchanged white page would count as left
        // over.
        return differenceBetween(pixel, qRgb(255, 255, 255)) <= clearly ||
               std::ranges::any_of(look,
                                   [&](const QColor& own) { return differenceBetween(own.rgb(), pixel) <= alike; });
    };
    const QImage before = paint(former), now = paint(dressed);
    const QRgb page = page_shares::mostFrequent(now).color;
    int left = 0, drawn = 0;
    for (int y = 0; y < now.height(); ++y)
        for (int x = 0; x < now.width(); ++x) {
            left += differenceBetween(before.pixel(x, y), now.pixel(x, y)) <= same && !isOfLook(now.pixel(x, y));
            drawn += differenceBetween(now.pixel(x, y), page) > alike;
        }
    const double area = double(now.width()) * now.height();
    // Of 10000 pixels, more than 1000 left over are enough by themselves. 400 are above the lower
    // limit of 300, but count only if fewer than 800 are drawn.
    return left > large * area || (left > seen * area && 2 * left > drawn);
}
