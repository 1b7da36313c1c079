// The places of a page where something is painted, in pixels. All pages are equally wide.
#pragma once

#include <QImage>
#include <QTransform>

#include <utility>

class Shape;
class SlideBase;

namespace theme_template
{

class PaintedSheet
{
public:
    static constexpr double width = 480;

    explicit PaintedSheet(const QSizeF& page);

    void add(const Shape& shape, SlideBase& page, const QTransform& change = {});
    void add(const QRectF& area);

    // Pixels of this sheet, and how many of them the other one covers, or has something near them.
    std::pair<int, int> coveredBy(const PaintedSheet& other, int reach = 0) const;
    // How far it runs along something that the other one has.
    int lengthBeside(const PaintedSheet& other, int reach) const;
    // No form of it ends or begins on the edges of that frame.
    bool isEvenAlong(const QRectF& frame) const;
    // Only dots, at the most as large, that have others beside, above or below them. How many there are.
    int keepPattern(int largest);
    int pixelCount() const { return m_image.width() * m_image.height(); }

private:
    bool isPainted(int x, int y, int least) const;
    bool isPaintedNear(int x, int y, int reach) const;

    double m_scale;
    QImage m_image;
};

} // namespace theme_template
