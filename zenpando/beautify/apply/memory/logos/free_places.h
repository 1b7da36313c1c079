// Room for a logo of the former look, or words beside one, on a page that has a look of its own.
#pragma once

#include <QRectF>

#include <optional>
#include <vector>

// With a gap around it: close beside letters it would seem to be one of them.
bool isFree(const QRectF& place, const std::vector<QRectF>& taken, double aside = 12);

// In shares of the place. Between them it may lie on other things.
using Parts = std::vector<QRectF>;
inline const Parts oneWhole{{0, 0, 1, 1}};

// Rather a little further in, or smaller, than in another corner.
std::optional<QRectF> freePlace(const QRectF& former, const QSizeF& page, const std::vector<QRectF>& taken,
                                double smallest = 0, const Parts& parts = oneWhole);

QRectF placeOfPart(const QRectF& part, const QRectF& whole);

// Off the stripes along the edges it still stands in its line, beside what it stood beside.
QRectF offStripes(QRectF place, const QSizeF& page, const std::vector<QRectF>& taken, double aside = 12,
                  double above = 6);

// As a wave or a ribbon is, or a tape down the side.
bool isAcross(const QRectF& logo, const QSizeF& page);

// Of a look. What is cut by the same edge may hide a part of it.
bool isStripeAtEdge(const QRectF& frame, const QSizeF& page);
