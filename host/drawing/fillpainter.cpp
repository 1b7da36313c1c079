/*
 * Fills one area, measured in twips, with a solid colour, pattern, gradient or picture. paintFill
 * saves the painter, builds a short-lived FillPainting around it, turns the area upright if the
 * fill does not rotate with its shape, then lets paint choose a routine by the fill's kind. The
 * brightness of a face goes into the colours themselves, but onto pictures as a translucent veil
 * afterwards. Nested gradients and stretched pictures are first drawn into a device layer, through
 * which the path is then filled. recoloredPicture provides the pixels for stretched and tiled
 * pictures alike.
 */
#include "host/drawing/fillpainter.h"

#include "host/drawing/devicelayer.h"
#include "host/drawing/recolor.h"

#include <QtMath>

#include <cmath>

namespace drawing
{

namespace
{

// An inch is 914400 EMU or 1440 twips, and 914400 / 1440 = 635.
constexpr double emuPerTwip = 635;
constexpr double twipsPerPoint = 20;
constexpr double twipsPerPixel = 15; // at 96 dots per inch

// Faces of a solid shape are lighter or darker than its front.
double brightnessOf(PathFill mode)
{
    switch (mode) {
    case PathFill::Lighten:
        return 0.4;
    case PathFill::LightenLess:
        return 0.2;
    case PathFill::Darken:
        return -0.4;
    case PathFill::DarkenLess:
        return -0.2;
    default:
        return 0;
    }
}

// Moves each channel by the given share towards white or black and leaves alpha alone. A channel
// of 100 becomes 100 + 155 * 0.4 = 162 at 0.4, and 100 - 100 * 0.4 = 60 at -0.4; at 0 nothing
// changes.
QRgb blended(QRgb rgb, double brightness)
{
    const int target = brightness > 0 ? 255 : 0;
    const auto part = [&](int value) { return qRound(value + (target - value) * std::abs(brightness)); };
    return qRgba(part(qRed(rgb)), part(qGreen(rgb)), part(qBlue(rgb)), qAlpha(rgb));
}

// Lives only for one paintFill call: painter, fill and theme are held by reference and must
// outlast it. Path and bounds are copies because keepUpright replaces them.
class FillPainting
{
public:
    FillPainting(QPainter& painter, const FillArea& area, const Fill& fill, const Color::InterpretingDelegation& theme)
        : m_painter(painter)
        , m_path(area.path)
        , m_fill(fill)
        , m_theme(theme)
        , m_brightness(brightnessOf(area.mode))
        , m_bounds(area.bounds.isEmpty() ? area.path.boundingRect() : area.bounds)
    {
    }

    // Has to run before paint, which reads the path and bounds that this changes.
    void keepUpright(double rotation);
    void paint();

private:
    QRgb rgb(const Color& color) const { return blended(color.toRgb(m_theme), m_brightness); }
    QGradientStops stops() const;
    QLinearGradient linearGradient() const;
    void paintGradient();
    void paintRadial();
    void paintNested();
    void paintPattern();
    void paintPicture();
    void paintTiles();
    void shadePicture(const QPainterPath& path);

    QPainter& m_painter;
    QPainterPath m_path;
    const Fill& m_fill;
    const Color::InterpretingDelegation& m_theme;
    double m_brightness;
    QRectF m_bounds;
};

// The shape's turn is in the painter already: turn back and fit the fill to the box of the turned shape.
void FillPainting::keepUpright(double rotation)
{
    if (m_painter.combinedTransform().determinant() < 0) // mirrored shapes turn the other way
        rotation = -rotation;
    const QPointF centre = m_bounds.center();
    const QTransform turn = QTransform::fromTranslate(-centre.x(), -centre.y()) * QTransform().rotate(rotation) *
                            QTransform::fromTranslate(centre.x(), centre.y());
    // The inverse turn goes in front of the painter's transform and the path gets the turn itself,
    // so the two cancel and the outline stays where it was. Only the axes along which the fill is
    // laid out change.
    m_painter.setWorldTransform(turn.inverted(), true);
    m_path = turn.map(m_path);
    // This is the upright box around the turned one: 200 by 100 turned by 90 degrees becomes 100
    // by 200 about the same centre.
    m_bounds = turn.mapRect(m_bounds);
}

void FillPainting::paint()
{
    switch (m_fill.kind()) {
    case FillType::Solid:
        return m_painter.fillPath(m_path, QColor::fromRgba(rgb(m_fill.color())));
    case FillType::Pattern:
        return paintPattern();
    case FillType::Gradient:
        return paintGradient();
    case FillType::Picture:
        return m_fill.isStretched() ? paintPicture() : paintTiles();
    case FillType::None:
    case FillType::Inherited:
    case FillType::Mixed:
        return;
    }
}

// Prepares the stops for Qt: positions within 0 to 1, ascending and distinct. The sort is stable,
// so stops at the same place keep their order, which decides the colour on each side of a hard
// edge.
QGradientStops FillPainting::stops() const
{
    QGradientStops result;
    for (const GradientStop& stop : m_fill.stops())
        result.append({std::clamp(stop.position, 0.0, 1.0), QColor::fromRgba(rgb(stop.color))});
    std::stable_sort(result.begin(), result.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    // Two stops at one place make a hard edge, but Qt would keep only the later one.
    constexpr double hair = 1e-6;
    // Pushes every stop at least a hair past the one before it, so 0.5 and 0.5 become 0.5 and
    // 0.500001. The limit of 1 can make stops coincide again at the end.
    for (int i = 1; i < result.size(); ++i)
        result[i].first = std::min(std::max(result[i].first, result[i - 1].first + hair), 1.0);
    // Walks back to separate the stops that piled up at the end: 1 and 1 become 0.999999 and 1.
    for (int i = result.size() - 2; i >= 0; --i)
        result[i].first = std::min(result[i].first, result[i + 1].first - hair);
    return result;
}

// Lays the gradient's line through the centre of the box, just long enough that the first and last
// colours fall on corners of the box. y points down, so growing angles turn clockwise.
QLinearGradient FillPainting::linearGradient() const
{
    const QRectF box = m_fill.tileRectangle().appliedTo(m_bounds);
    const double angle = qDegreesToRadians(m_fill.linearAngle().degrees());
    // The direction in which the colour changes fastest. A scaled angle is that of a square, stretched to the box.
    QPointF direction(std::cos(angle), std::sin(angle));
    if (m_fill.isAngleScaled() && !box.isEmpty()) {
        // For 45 degrees in a box of 200 by 100 this gives a direction of about (0.447, 0.894).
        // The lines of equal colour then run parallel to a diagonal of the box, as they would in a
        // square.
        direction = {direction.x() / box.width(), direction.y() / box.height()};
        direction /= std::hypot(direction.x(), direction.y());
    }
    // Half the length of the box as seen along the direction. For 200 by 100 and an unscaled 45
    // degrees it is (141.4 + 70.7) / 2, about 106.
    const double reach = (std::abs(direction.x()) * box.width() + std::abs(direction.y()) * box.height()) / 2;
    return {box.center() - direction * reach, box.center() + direction * reach};
}

void FillPainting::paintGradient()
{
    // Without stops there is no colour to paint with, so the area stays untouched.
    if (m_fill.stops().isEmpty())
        return;
    if (m_fill.shadeType() == ShadeType::Circle)
        return paintRadial();
    if (m_fill.shadeType() != ShadeType::Linear)
        return paintNested();
    QLinearGradient gradient = linearGradient();
    gradient.setStops(stops());
    // Repeating matters only when the gradient is fitted to a tile other than the bounds. The
    // spread runs along a single line, so every kind of flip leads to the same reflection.
    if (!m_fill.tileRectangle().isNull())
        gradient.setSpread(m_fill.tileFlip() == TileFlip::None ? QGradient::RepeatSpread : QGradient::ReflectSpread);
    m_painter.fillPath(m_path, gradient);
}

// Circles of a square that is stretched to the bounds; the last colour is reached in the farthest corner.
void FillPainting::paintRadial()
{
    // Worked out in a unit square; the brush's transform stretches it to the bounds, which turns
    // the circles into ellipses.
    const QRectF focus = m_fill.focusRectangle().appliedTo(QRectF(0, 0, 1, 1));
    // A centre far away would leave nothing but rounding errors between the colours, which the engine doesn't bear.
    const QPointF centre(std::clamp(focus.center().x(), -1.0, 2.0), std::clamp(focus.center().y(), -1.0, 2.0));
    // Distance to the farthest corner of the unit square: about 0.707 for a focus in the middle,
    // 1.414 for one in a corner.
    const double reach = std::hypot(std::max(centre.x(), 1 - centre.x()), std::max(centre.y(), 1 - centre.y()));
    QRadialGradient gradient(centre, reach);
    gradient.setStops(stops());
    QBrush brush(gradient);
    brush.setTransform(QTransform::fromScale(m_bounds.width(), m_bounds.height()) *
                       QTransform::fromTranslate(m_bounds.x(), m_bounds.y()));
    m_painter.fillPath(m_path, brush);
}

// Rectangles, or the shape itself, that shrink into the focus.
void FillPainting::paintNested()
{
    DeviceLayer layer(m_painter, m_path.boundingRect());
    if (layer.isNull())
        return;
    // The ramp is painted once into a row of 256 pixels, so that each ring can look up its colour
    // by index instead of interpolating between the stops.
    constexpr int steps = 256;
    QImage colors(steps, 1, QImage::Format_ARGB32_Premultiplied);
    colors.fill(Qt::transparent);
    QLinearGradient ramp(0, 0, steps, 0);
    ramp.setStops(stops());
    // The temporary painter ends with this statement, so the row is finished before its pixels are
    // read below.
    QPainter(&colors).fillRect(colors.rect(), ramp);

    const QRectF focus = m_fill.focusRectangle().appliedTo(m_bounds);
    layer.paint([&](QPainter& painter) {
        // Each ring must replace what lies under it. With normal blending, translucent colours
        // would add up towards the focus.
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        // Parts of the path that reach beyond the bounds get the last colour, as no ring covers
        // them.
        painter.fillRect(m_bounds.united(m_path.boundingRect()), colors.pixelColor(steps - 1, 0));
        // Goes from the outside in, since each smaller ring overwrites the middle of the larger
        // one.
        for (int i = steps - 1; i >= 0; --i) {
            const double share = (i + 1.0) / steps;
            // Each corner moves from the focus to the bounds: index 255 has share 1 and fills the
            // bounds, 127 lies halfway, and 0 is 1/256 of the way from the focus.
            const QRectF ring(focus.topLeft() + (m_bounds.topLeft() - focus.topLeft()) * share,
                              focus.bottomRight() + (m_bounds.bottomRight() - focus.bottomRight()) * share);
            if (m_fill.shadeType() == ShadeType::Rectangle) {
                painter.fillRect(ring, colors.pixelColor(i, 0));
                continue;
            }
            // Maps the bounds onto the ring, which shrinks the whole path with them. The
            // transforms apply from left to right: to the origin, scale, then to the ring's place.
            const QTransform shrink =
                QTransform::fromTranslate(-m_bounds.x(), -m_bounds.y()) *
                QTransform::fromScale(ring.width() / m_bounds.width(), ring.height() / m_bounds.height()) *
                QTransform::fromTranslate(ring.x(), ring.y());
            painter.fillPath(shrink.map(m_path), colors.pixelColor(i, 0));
        }
    });
    layer.fillPath(m_painter, m_path);
}

// Patterns stay upright and in whole pixels; else they would blur.
void FillPainting::paintPattern()
{
    const QTransform toDevice = m_painter.combinedTransform();
    // Device pixels for one pixel of the pattern, at least one however small the zoom. A device
    // with 0.1 pixels per twip gives 1.5, rounded to 2.
    const int dot = std::max(1, qRound(deviceScale(m_painter).width() * twipsPerPixel));
    const QImage tile = patternTile(m_fill.pattern(), rgb(m_fill.color()), rgb(m_fill.backgroundColor()));
    // The default scaling of QImage does not smooth, so the enlarged dots keep hard edges.
    QBrush brush(tile.scaled(tile.size() * dot));
    // Starts the pattern at the corner of the bounds, so it moves along with the shape, but rounds
    // to whole pixels to keep it sharp.
    const QPoint origin = toDevice.mapRect(m_bounds).topLeft().toPoint();
    brush.setTransform(QTransform::fromTranslate(origin.x(), origin.y()));
    // Path and brush are in device coordinates from here on, so the painter's own transform must
    // not be applied to them again.
    const DevicePixels pixels(m_painter);
    m_painter.fillPath(toDevice.map(m_path), brush);
}

void FillPainting::paintPicture()
{
    const QRectF target = m_fill.stretchRectangle().appliedTo(m_bounds);
    const RelativeRectangle& crop = m_fill.sourceRectangle();
    // Shares of the picture that remain after the crop. Negative crops make them larger than 1; a
    // crop that takes everything leaves nothing to paint.
    const double shareX = 1 - crop.left - crop.right;
    const double shareY = 1 - crop.top - crop.bottom;
    if (target.isEmpty() || shareX <= 0 || shareY <= 0)
        return;
    // Finds where the uncropped picture would lie so that its remaining part fills the target.
    // With a quarter cut off left and right and a target 100 wide at 0, the whole is 200 wide and
    // starts at -50.
    const QRectF whole(target.x() - crop.left * target.width() / shareX,
                       target.y() - crop.top * target.height() / shareY, target.width() / shareX,
                       target.height() / shareY);
    const QSizeF scale = deviceScale(m_painter);
    // The size asked for is that of the whole picture, not of the crop, so that the visible part
    // has enough pixels.
    const QImage image = recoloredPicture(
        m_fill.blip(), QSizeF(whole.width() * scale.width(), whole.height() * scale.height()), m_theme);
    // Negative crops make the whole smaller than the target; the margin around it then stays
    // empty.
    const QRectF visible = whole.intersected(target);
    if (image.isNull() || visible.isEmpty())
        return;
    // Uses the image's actual size, which may differ from the one asked for.
    const QSizeF pixels(image.width() / whole.width(), image.height() / whole.height());
    const QRectF source((visible.x() - whole.x()) * pixels.width(), (visible.y() - whole.y()) * pixels.height(),
                        visible.width() * pixels.width(), visible.height() * pixels.height());

    DeviceLayer layer(m_painter, m_path.boundingRect());
    if (layer.isNull())
        return;
    layer.paint([&](QPainter& painter) {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(visible, image, source);
    });
    layer.fillPath(m_painter, m_path);
    shadePicture(m_path);
}

void FillPainting::paintTiles()
{
    const PictureAtomPtr& atom = m_fill.blip().blipAtom();
    if (!atom)
        return;
    // The natural size is in points: 72 of them become 1440 twips.
    const QSizeF natural = atom->naturalSize() * twipsPerPoint;
    const QSizeF size(natural.width() * m_fill.tileHorizontalRatio(), natural.height() * m_fill.tileVerticalRatio());
    const QSizeF scale = deviceScale(m_painter);
    QImage tile =
        recoloredPicture(m_fill.blip(), QSizeF(size.width() * scale.width(), size.height() * scale.height()), m_theme);
    if (tile.isNull() || size.isEmpty())
        return;
    // Twips covered by one image pixel. This must be computed before mirroring, as the tile may
    // grow to twice its pixels while the scale stays the same.
    const QSizeF unit(size.width() / tile.width(), size.height() / tile.height());

    // A mirrored neighbour becomes part of the tile.
    const bool flipsX = m_fill.tileFlip() == TileFlip::Horizontal || m_fill.tileFlip() == TileFlip::Both;
    const bool flipsY = m_fill.tileFlip() == TileFlip::Vertical || m_fill.tileFlip() == TileFlip::Both;
    if (flipsX || flipsY) {
        QImage block(tile.width() * (flipsX ? 2 : 1), tile.height() * (flipsY ? 2 : 1), tile.format());
        block.fill(Qt::transparent);
        QPainter painter(&block);
        // The flags serve as loop limits: without a flip in a direction only index 0 runs, and
        // index 1 draws the mirrored copy beside or below the original.
        for (int x = 0; x <= flipsX; ++x)
            for (int y = 0; y <= flipsY; ++y)
                painter.drawImage(x * tile.width(), y * tile.height(), tile.mirrored(x, y));
        // The block must be finished before it takes the place of the tile.
        painter.end();
        tile = block;
    }

    // The alignments are numbered row by row, so the remainder by 3 is the column and the quotient
    // the row. Center is 4, column 1 and row 1, and gets half the spare room both ways;
    // BottomRight is 8 and gets all of it.
    const int place = static_cast<int>(m_fill.tileAlignment());
    // Aligns a single tile, even when it was joined with mirrored neighbours. The brush repeats in
    // all directions, so this fixes only where the pattern starts.
    const QPointF origin(m_bounds.x() + (m_bounds.width() - size.width()) * (place % 3) / 2 +
                             m_fill.tileHorizontalOffset() / emuPerTwip,
                         m_bounds.y() + (m_bounds.height() - size.height()) * (place / 3) / 2 +
                             m_fill.tileVerticalOffset() / emuPerTwip);
    QBrush brush(tile);
    brush.setTransform(QTransform::fromScale(unit.width(), unit.height()) *
                       QTransform::fromTranslate(origin.x(), origin.y()));
    m_painter.save();
    m_painter.setRenderHint(QPainter::SmoothPixmapTransform);
    m_painter.fillPath(m_path, brush);
    m_painter.restore();
    shadePicture(m_path);
}

// Gives pictures the brightness that rgb gives to colours. White at an opacity of 0.4 over an
// opaque 100 yields 162, the same as blended.
void FillPainting::shadePicture(const QPainterPath& path)
{
    if (m_brightness == 0)
        return;
    QColor veil = m_brightness > 0 ? Qt::white : Qt::black;
    veil.setAlphaF(std::abs(m_brightness));
    m_painter.fillPath(path, veil);
}

} // namespace

void paintFill(QPainter& painter, const FillArea& area, const Fill& fill, const Color::InterpretingDelegation& theme)
{
    if (area.mode == PathFill::None || area.path.isEmpty())
        return;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    FillPainting painting(painter, area, fill, theme);
    // Only fills that stay upright need the correction; the restore below also undoes the
    // transform it sets.
    if (!fill.rotatesWithShape() && area.rotation != 0)
        painting.keepUpright(area.rotation);
    painting.paint();
    painter.restore();
}

QImage recoloredPicture(const Blip& blip, const QSizeF& shownPixels, const Color::InterpretingDelegation& theme)
{
    const Svg svg = blip.svg();
    // The vector drawing is preferred whenever the blip has one.
    const PictureAtomPtr& atom = svg.isNull() ? blip.blipAtom() : svg.getSvgBilpAtom();
    if (!atom)
        return {};
    QImage image = atom->image().toImageFor(shownPixels);
    if (image.isNull() && blip.blipAtom()) // the drawing can't be read, its raster picture can
        image = blip.blipAtom()->image().toImageFor(shownPixels);
    recolor(image, blip, theme);
    return image;
}

} // namespace drawing
