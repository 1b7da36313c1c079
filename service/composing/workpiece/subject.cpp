/*
 * Finds out what a picture shows, which part of it is solid and how far it may grow. Boxes are
 * given as shares of the picture, from 0 to 1, so they hold for scaled copies, too; the size
 * counts pixels of the original.
 */
#include "service/composing/workpiece/subject.h"

#include "service/package/geometry.h"
#include "service/reading/sight.h"

namespace
{

constexpr int sampleSide = 640;

// Screenshots often come with the soft shadow of their window.
QRectF solidPart(const QImage& picture)
{
    constexpr int side = 128, solid = 160; // of 255; logos may have letters that the page shines through
    // Stretched to a square, so that x and y are shares of 128 whatever the picture's proportions.
    const QImage alpha = picture.scaled(side, side).convertToFormat(QImage::Format_Alpha8);
    QRect found;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            if (alpha.constScanLine(y)[x] >= solid)
                found |= QRect(x, y, 1, 1);
    // Solid columns 16 to 111 give 0.125 to 0.875. Without any solid pixel, the whole picture
    // counts.
    return found.isNull() ? QRectF(0, 0, 1, 1) : transformBetween(alpha.rect(), {0, 0, 1, 1}).mapRect(QRectF(found));
}

bool hasClearPixels(const QImage& picture)
{
    // Rows of 32 bytes need no padding, which the search below would otherwise read as pixels.
    const QImage alpha = picture.scaled(32, 32).convertToFormat(QImage::Format_Alpha8);
    return std::any_of(alpha.constBits(), alpha.constBits() + alpha.sizeInBytes(),
                       [](uchar value) { return value < 128; });
}

} // namespace

double sharpGrowthOf(const Subject& picture, double width, double page)
{
    constexpr int sideOfCopies = 440; // pixels; large pictures come as such copies, and nobody knows how sharp they are
    constexpr double sharp = 600;     // across the page
    // A picture 300 pixels wide, shown at 100 on a page of 960, may grow 4.8 times.
    return std::max(picture.size.width(), picture.size.height()) >= sideOfCopies || picture.size.isEmpty()
               ? std::numeric_limits<double>::infinity()
               : std::max(1.0, picture.size.width() * page / sharp / std::max(1.0, width));
}

Subject lookAtPicture(const QByteArray& bytes, const QRectF& shown)
{
    Subject subject;
    if (QImage picture = QImage::fromData(bytes); !picture.isNull()) {
        const QRect part = transformBetween({0, 0, 1, 1}, picture.rect()).mapRect(shown).toRect();
        const Edges edges = lookAtEdges(picture, part);
        const bool isOnScreen = isPainted(picture);
        // Edges and isPainted need the original pixels, so this comes after them. Very thin
        // pictures would be scaled to no height at all without expandedTo.
        if (std::max(picture.width(), picture.height()) > sampleSide)
            picture =
                picture.scaled(picture.size().scaled(sampleSide, sampleSide, Qt::KeepAspectRatio).expandedTo({1, 1}));
        const Sight sight = lookAt(picture);
        subject = {sight.kind == "photo" && isOnScreen ? "tubiao" : sight.kind,
                   transformBetween(picture.rect(), {0, 0, 1, 1}).mapRect(QRectF(sight.object)),
                   hasClearPixels(picture),
                   solidPart(picture),
                   edges,
                   part.size()};
    }
    return subject;
}
