// Pictures in the form and size that clients ask for.
#pragma once

#include <QByteArray>
#include <QImage>
#include <QSize>

#include <functional>

// Fitted into the size, centred on white. Empty when there is no picture or the size is out of bounds.
QByteArray toJpeg(const QImage& picture, const QSize& size);
QByteArray toJpeg(const QImage& picture, int width);

// Has the application paint the first slide of a deck. A null image when it can't be painted.
void paintSlide(const QByteArray& deck, std::function<void(const QImage&)> done);
