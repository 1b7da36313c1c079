// What lies behind the texts of a slide, as it looks: shapes, pictures and gradients alike. Painted without text.
#pragma once

#include <QColor>
#include <QImage>
#include <QPolygonF>

#include <optional>
#include <vector>

class Shape;
class SlideBase;

class SlideGrounds
{
public:
    enum Extent {
        WholeSlide,
        PageAlone // without the slide's own shapes: they are added one by one, from the back
    };
    explicit SlideGrounds(SlideBase& slide, Extent extent = WholeSlide); // or a master or layout, as a page by itself

    // No group: its members. Page and shapes are painted when something at their place is asked for, so they may change
    // only before they are added.
    void add(Shape& shape);

    bool isNull() const;
    // As light as most of the area, which counts in points. Nothing beside the slide.
    std::optional<QColor> behind(const QRectF& area) const;
    // An even choice of what is to be seen there, at the most so many.
    std::vector<QRgb> colorsBehind(const QPolygonF& area, int most) const; // four corners, in their order
    std::vector<QRgb> colorsAt(const QPolygonF& points) const;             // beside the slide that of its edge

private:
    struct Waiting {
        Shape* shape;
        QRectF area;
    };
    void paint(const QRectF& area) const;
    void paint(Shape& shape) const;

    mutable QImage m_picture;
    mutable SlideBase* m_page = nullptr; // until it is painted
    mutable std::vector<Waiting> m_waiting;
    QSizeF m_size;
};

// A window or card of the deck, whose edges aren't hidden by others.
bool isSeenOn(const SlideGrounds& page, const QRectF& panel);
