#include "zenpando/beautify/apply/memory/logos/free_places.h"

#include <algorithm>
#include <array>

static constexpr double gap = 4; // points

bool isFree(const QRectF& place, const std::vector<QRectF>& taken, double aside)
{
    const QRectF around = place.adjusted(-aside, -gap, aside, gap);
    return std::ranges::none_of(taken, [&](const QRectF& one) { return one.intersects(around); });
}

std::optional<QRectF> freePlace(const QRectF& former, const QSizeF& page, const std::vector<QRectF>& taken,
                                double smallest)
{
    constexpr double step = 6, furthest = 36; // points
    constexpr std::array scales{1.0, 0.85, 0.7};
    const double side = std::clamp(std::min(former.left(), page.width() - former.right()), 12.0, 48.0);
    const double rim = std::clamp(std::min(former.top(), page.height() - former.bottom()), 9.0, 24.0);
    const bool isLeft = former.center().x() < page.width() / 2, isUpper = former.center().y() < page.height() / 2;
    const QRectF inner = QRectF({}, page).adjusted(side, rim, -side, -rim);
    if (isFree(former, taken, gap))
        return former;
    const std::array<std::pair<bool, bool>, 4> corners{
        {{isLeft, isUpper}, {!isLeft, isUpper}, {isLeft, !isUpper}, {!isLeft, !isUpper}}};
    for (const QRectF& room : {former, inner})
        for (const auto& [left, upper] : corners)
            for (const double scale : scales) {
                if (scale < smallest || (room == former && std::pair(left, upper) != corners.front()))
                    continue;
                const QSizeF size = former.size() * scale;
                const QRectF place(QPointF(left ? room.left() : room.right() - size.width(),
                                           upper ? room.top() : room.bottom() - size.height()),
                                   size);
                for (double in = 0; in <= furthest; in += step) {
                    const double across = left ? in : -in, down = upper ? in : -in;
                    for (const QPointF& shift : {QPointF(across, 0), QPointF(0, down), QPointF(across, down)})
                        if (isFree(place.translated(shift), taken))
                            return place.translated(shift);
                }
            }
    return {};
}

bool isAcross(const QRectF& logo, const QSizeF& page)
{
    constexpr double narrowest = 0.8;
    return logo.width() > narrowest * page.width() || logo.height() > narrowest * page.height();
}

bool isStripeAtEdge(const QRectF& frame, const QSizeF& page)
{
    constexpr double widest = 0.05, shortest = 0.5; // of the page
    const bool isLying = frame.height() < widest * page.height() && frame.width() > shortest * page.width();
    const bool isStanding = frame.width() < widest * page.width() && frame.height() > shortest * page.height();
    return (isLying && (frame.top() < 1 || frame.bottom() > page.height() - 1)) ||
           (isStanding && (frame.left() < 1 || frame.right() > page.width() - 1));
}
