// What lies under each shape of a slide, its layout's and master's shapes included. Colours are read when they are
// first asked for, so shapes that are recoloured from the back are judged against the new colours below them.
#pragma once

#include <QColor>
#include <QHash>
#include <QImage>
#include <QRegion>

#include <deque>

class Shape;
class ShapeRange;
class _Slide;

class KBeautifyColorShapes
{
public:
    explicit KBeautifyColorShapes(_Slide& slide);

    // Both are invalid where it can't be told.
    QColor colorUnderShape(const Shape& shape);  // of the shape that holds its middle
    QColor colorUnderText(const Shape& shape);   // the most frequent one in a picture of the slide without texts
    bool isFilledLikeGround(const Shape& shape); // so that the fill can't be seen

private:
    struct ColorShapeBox {
        Shape* shape;
        QRect rectangle; // points
        ColorShapeBox* under = nullptr;
        QColor fillColor;
        bool hidesGround = false; // told once there is a picture
    };

    void addShapeRange(const ShapeRange& range, bool skipPlaceholders);
    void addBox(Shape& shape, const QRect& rectangle);
    QColor fillColor(ColorShapeBox* box);
    QColor pictureColor(Shape& shape) const;
    void paint();
    QRegion visiblePart(const Shape& shape, const QRect& area) const;

    _Slide& m_slide;
    std::deque<ColorShapeBox> m_boxes; // from the back
    QHash<const Shape*, ColorShapeBox*> m_boxOfShape;
    QImage m_picture;
};
