// Pictures of slides, layouts and masters, of any presentation, with or without a window. Painting changes nothing.
// The same state always gives the same bytes.
#pragma once

#include "host/base/result.h"
#include "host/drawing/painterext.h"
#include "host/drawing/rendermodel.h"

#include <QImage>
#include <QSize>

#include <vector>

class QIODevice;
class SlideBase;

namespace drawing
{

// By factor: 1 = 96 dots per inch, 0.75 = one pixel for each point. By size: each axis is stretched to it.
// A null image when the page is gone or the size is empty.
QImage paintSlide(SlideBase& page, double factor = 1);
QImage paintSlide(SlideBase& page, const QSize& pixels);
QImage paintSlide(SlideBase& page, const QSize& pixels, const KDrawingEnvParam& environment);

// Pictures of unchanged pages are kept. Null when the page would have to be painted.
QImage keptPicture(const SlideBase& page, const QSize& pixels);
void forgetPaintedSlides(); // gives their memory back
QImage paintSlideOnce(SlideBase& page, const QSize& pixels); // keeps no copy: for pages that go soon

// The format is one that pictures can be written in ("png"). Without a size the page is painted with factor 1.
HRESULT exportSlide(SlideBase& page, const QString& path, const char* format = "png", const QSize& pixels = {});
HRESULT exportSlide(SlideBase& page, QIODevice& device, const char* format = "png", const QSize& pixels = {});

// Paints on any device. The painter counts in twips from the page's corner: PainterExt::setupPageCoordinate.
void paintPage(QPainter& painter, SlideBase& page, const KDrawingEnvParam& environment = {});
void paintBackground(QPainter& painter, SlideBase& page, const KDrawingEnvParam& environment = {});

// Shapes on a transparent ground that begins at their common corner: the same shapes on another page, or at
// another place, give the same pixels.
QImage paintShapes(const std::vector<AbstractShape*>& shapes, double dotsPerInch = 96,
                   const KDrawingEnvParam& environment = {});
QImage paintShapes(const std::vector<const ShapeVisual*>& models, double dotsPerInch,
                   const KDrawingEnvParam& environment);

} // namespace drawing
