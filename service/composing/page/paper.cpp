/*
 * Judges from the pixels of the bare page whether shapes can lie on it without panels.
 * liesWellOnPaper() gives up at the first painted line that isHardToRead() rejects, and then wants
 * both texture and colour below the words. bringsAreas() is independent of this and compares the
 * shapes of two readings of a slide.
 */
#include "service/composing/page/paper.h"

#include "service/package/geometry.h"
#include "service/package/theme.h"
#include "service/reading/slidecontent.h"

using Kind = SlideShape::Kind;

// Gradients have hardly any.
static bool hasTexture(const QRectF& area, const QRectF& page, const QImage& bare)
{
    constexpr int faint = 4; // of 255
    constexpr double least = 0.2;
    return artIn(area, page, bare, faint) > least;
}

// On grey photos panels take their tone.
static bool isColoured(const QRectF& area, const QRectF& page, const QImage& bare)
{
    constexpr double least = 0.12; // saturation
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(area).toAlignedRect() & bare.rect();
    // Scaling to a single pixel averages the area. The caller has ruled out an empty one, for
    // which copy() would get a null rectangle and take the whole picture.
    const QImage mean = bare.copy(pixels).scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return mean.pixelColor(0, 0).hsvSaturationF() > least;
}

bool liesWellOnPaper(const LaidOutSlide& slide, const QVector<int>& shapes, const QImage& bare)
{
    const QRectF page({}, slide.content.size);
    QRectF all, words;
    for (const int index : shapes) {
        const SlideShape& shape = slide.content.shapes[index];
        if (shape.isHidden)
            continue;
        all |= shape.seen();
        if (shape.kind != Kind::Text || shape.isPainted || !shape.hasText())
            continue;
        for (const PaintedLine& line : slide.painted.lines.value(shape.id)) {
            if (isHardToRead(shape.lines.first().ink, line.box, page, bare))
                return false;
            words |= line.box;
        }
    }
    // Where no such words were found, the extent of all the shapes is judged instead.
    const QRectF ground = (words.isEmpty() ? all : words) & page;
    return !bare.isNull() && !ground.isEmpty() && hasTexture(ground, page, bare) && isColoured(ground, page, bare);
}

bool bringsAreas(const SlideContent& before, const SlideContent& after)
{
    QSet<int> known;
    for (const SlideShape& shape : before.shapes)
        known += shape.id;
    return std::any_of(after.shapes.begin(), after.shapes.end(), [&](const SlideShape& shape) {
        // Only new ids count: a shape that was there before is no new area, even if it has been
        // filled since.
        return shape.kind == Kind::Text && shape.isPainted && !shape.isHidden && !known.contains(shape.id);
    });
}

bool isHardToRead(const QColor& ink, const QRectF& letters, const QRectF& page, const QImage& bare)
{
    constexpr double some = 0.02; // of their area
    const QRect pixels = transformBetween(page, bare.rect()).mapRect(letters).toAlignedRect() & bare.rect();
    int dull = 0;
    for (int y = pixels.top(); y <= pixels.bottom() && ink.isValid(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            dull += contrast(ink, bare.pixelColor(x, y)) < readableContrast;
    // Over 100 by 20 pixels the limit is 40, so 41 dull ones make letters hard to read. An invalid
    // ink skips the loop and letters off the page have no pixels, so both give false.
    return dull > some * pixels.width() * pixels.height();
}
