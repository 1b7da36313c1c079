// Pictures in the form and size that clients ask for.
#pragma once

#include <QByteArray>
#include <QImage>
#include <QSize>

// Fitted into the size, centred on white. Empty when there is no picture or the size is out of bounds.
QByteArray toJpeg(const QImage& picture, const QSize& size);
QByteArray toJpeg(const QImage& picture, int width);
QByteArray toPng(const QImage& picture, const QSize& size); // fitted into the size, without a border

int paintedWidth(const QSizeF& slide, const QSize& size); // at which it needs no scaling to fit
