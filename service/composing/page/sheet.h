// Pages that show a sheet to write on: within a frame, or pinned to a wall. Its edges count as the page's own.
#pragma once

#include <QImage>
#include <QRectF>

// `bare`: the page without its content. All of it where it shows no such sheet.
QRectF sheetOn(const QImage& bare, const QSizeF& page);
