// Where a diagram stands that takes the place of another one.
#pragma once

#include <QRectF>
#include <QVector>

namespace BEAUTIFYDOCUMENT
{

// Twips. In the middle of the old one, in its own size where there is room. It shrinks between obstacles, but not below
// half the page, and moves aside before it would leave the page.
QRectF placeOfNewDiagram(const QSizeF& size, const QRectF& old, const QVector<QRectF>& obstacles, const QSizeF& page);

} // namespace BEAUTIFYDOCUMENT
