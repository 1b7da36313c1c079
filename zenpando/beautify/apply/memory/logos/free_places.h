// Room for a logo of the former look, or words beside one, on a page that has a look of its own.
#pragma once

#include <QRectF>

#include <optional>
#include <vector>

// With a gap around it: close beside letters it would seem to be one of them.
bool isFree(const QRectF& place, const std::vector<QRectF>& taken, double aside = 12);

// Rather a little further in, or smaller, than in another corner.
std::optional<QRectF> freePlace(const QRectF& former, const QSizeF& page, const std::vector<QRectF>& taken,
                                double smallest = 0);
