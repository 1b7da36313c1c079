// Pages that show a sheet to write on: within a frame, or pinned to a wall. Its edges count as the page's own.
#pragma once

#include <QImage>
#include <QRectF>

// `bare`: the page without its content. All of it where it shows no such sheet.
QRectF sheetOn(const QImage& bare, const QSizeF& page);

// How wide a bar is that runs down the page's left side, or 0.
double barAtLeft(const QImage& bare, const QSizeF& page);
