/*
 * Lays a design's windows over a photo, centred and as large as fits inside it, and estimates how
 * much of the main object they show. The estimate samples a grid of points and looks each up in
 * the design's mask.
 */
#include "service/matching/windows.h"

#include "service/package/geometry.h"

int onlyPicture(const SlideContent& content, const Reading& reading)
{
    const QVector<SlideObject> pictures = withPicturesApart(content, reading, true).objects;
    return pictures.size() == 1 && !reading.isCover() ? pictures.first().shapes.first() : -1;
}

QTransform windowsOver(const Design& design, const QRectF& picture)
{
    const QSizeF size = design.windows.size();
    return transformBetween(design.windows, centredIn(picture, size * scaleBetween(size, picture.size())));
}

double shownThrough(const Design& design, const QRectF& picture, const QRectF& subject)
{
    constexpr int steps = 24;
    // Without a main object the middle counts: a picture of 400 by 300 loses 75 at each side,
    // which leaves 250 by 150.
    const QRectF wanted =
        subject.isNull() ? grown(picture, -0.25 * std::min(picture.width(), picture.height())) : subject;
    const QTransform toMask =
        windowsOver(design, picture).inverted() *
        transformBetween(design.windows, QRectF(0, 0, design.mask.value(0).size(), design.mask.size()));
    int shown = 0;
    for (int y = 0; y < steps; ++y)
        for (int x = 0; x < steps; ++x) {
            const QPointF at = toMask.map(
                wanted.topLeft() + QPointF(wanted.width() * (x + 0.5) / steps, wanted.height() * (y + 0.5) / steps));
            // The sign is tested before the cast, since `int(-0.5)` is 0 and would count a point
            // outside as the first row.
            const QString row = at.y() >= 0 ? design.mask.value(int(at.y())) : QString();
            shown += at.x() >= 0 && at.x() < row.size() && row[int(at.x())] == '1';
        }
    return double(shown) / (steps * steps);
}
