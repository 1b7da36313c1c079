// What lies behind a shape: the slide without its own shapes and without any text, and over it the covers, which are
// the shapes that were met so far. Nothing is painted before somebody asks, and nothing twice.
#pragma once

#include "zenpando/theme/colour/engine/color_clustering.h"

#include <QImage>

class Shape;
class SlideBase;

namespace theme_color
{

class SlidePicture
{
public:
    SlidePicture(SlideBase& slide, const ClusterParams& params);

    void addCover(Shape& shape); // from the back, once it has its new fill; saying it again changes nothing

    // Empty for what lies off the slide.
    ColorClusters sampleArea(const QRectF& points);
    ColorClusters sampleShapeColors(const Shape& shape);

private:
    void drawCovers();
    ColorClusters sample(const QRectF& area, const QTransform& toPage);

    SlideBase& m_slide;
    ClusterParams m_params;
    QImage m_image;
    QTransform m_toPixels;
    std::vector<Shape*> m_covers;
    size_t m_drawnCount = 0;
};

} // namespace theme_color
