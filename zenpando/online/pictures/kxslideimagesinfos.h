// The pictures of a slide as the picture services are asked about them: those that carry no text, groups included.
#pragma once

#include <QImage>
#include <QJsonArray>
#include <QVector>

class KxRunnerTimerPauseGuard;
class Shape;
class _Slide;

class KxSlideImagesInfos
{
public:
    void collect(_Slide& slide); // adds to what is there

    // In the same order, one entry for each picture.
    const QVector<QImage>& images() const { return m_images; } // in their own size
    const QVector<int>& shapeIds() const { return m_shapeIds; }
    // "shape_id"; "points": left, top, width and height of the shape, width and height of the slide.
    const QJsonArray& objects() const { return m_objects; }

private:
    void collectShape(Shape& shape, const QSizeF& slideSize, KxRunnerTimerPauseGuard& pause);

    QVector<QImage> m_images;
    QVector<int> m_shapeIds;
    QJsonArray m_objects;
};
