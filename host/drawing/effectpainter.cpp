/*
 * Paints a shape together with its shadow, glow and soft edges. The shape goes into a layer of
 * device pixels first; its alpha becomes a mask, which is blurred or turned into distances and
 * then coloured. Shadow and glow reach the painter before the shape, so they lie beneath it.
 * Finished effects are kept in a cache shared by all calls and found by the shape's pixels and the
 * effect's values. Without effects, or when they would need too many pixels, the shape is painted
 * directly.
 */
#include "host/drawing/effectpainter.h"

#include "host/drawing/devicelayer.h"
#include "host/drawing/digest.h"
#include "host/drawing/pixelallowance.h"

#include <QCache>
#include <QDataStream>
#include <QtMath>

#include <cmath>
#include <mutex>

namespace drawing
{

namespace
{

// An inch has 914400 EMU and 1440 twips. Bounds and painter units are twips here, effect lengths
// are EMU.
constexpr double emuPerTwip = 635;

// One value for each pixel, 0 to 1.
struct Mask {
    int width = 0;
    int height = 0;
    std::vector<float> values;

    // Rows follow each other without gaps, so a step of one width leads down a column; blur relies
    // on this.
    float* row(int y) { return values.data() + static_cast<size_t>(y) * width; }
    const float* row(int y) const { return values.data() + static_cast<size_t>(y) * width; }
};

Mask alphaOf(const QImage& image)
{
    Mask mask{image.width(), image.height(), std::vector<float>(static_cast<size_t>(image.width()) * image.height())};
    for (int y = 0; y < mask.height; ++y) {
        // Needs an image with 32 bits per pixel. Alpha reads the same whether the colours are
        // premultiplied or not.
        const auto* from = reinterpret_cast<const QRgb*>(image.constScanLine(y));
        std::transform(from, from + mask.width, mask.row(y), [](QRgb pixel) { return qAlpha(pixel) / 255.0f; });
    }
    return mask;
}

// The mean of the neighbours, along one line of pixels that lie "step" apart.
void smoothLine(float* first, int count, int step, int radius, std::vector<float>& copy)
{
    // The line is overwritten as it is read, so the old values are needed from a copy.
    copy.resize(count);
    for (int i = 0; i < count; ++i)
        copy[i] = first[static_cast<size_t>(i) * step];
    double sum = 0;
    for (int i = 0; i < std::min(radius, count); ++i)
        sum += copy[i];
    // The sum slides along: each step takes in the value at i + radius and drops the one at i -
    // radius - 1, so the cost doesn't grow with the radius. Pixels past the ends count as 0 while
    // the divisor stays, so a mask fades there. With radius 1, 0 0 3 0 0 becomes 0 1 1 1 0.
    for (int i = 0; i < count; ++i) {
        if (i + radius < count)
            sum += copy[i + radius];
        if (i - radius - 1 >= 0)
            sum -= copy[i - radius - 1];
        // Adding and subtracting can leave a sum slightly below zero by rounding.
        first[static_cast<size_t>(i) * step] = static_cast<float>(std::max(sum, 0.0) / (2 * radius + 1));
    }
}

// Three passes come close to the bell curve.
void blur(Mask& mask, double radius)
{
    std::vector<float> copy;
    for (int pass = 0; pass < 3; ++pass) {
        // The three reaches add up to the whole part of the radius: 7 gives 2, 2 and 3. Below 1
        // nothing is blurred.
        const int reach = static_cast<int>((radius + pass) / 3);
        if (reach < 1)
            continue;
        for (int y = 0; y < mask.height; ++y)
            smoothLine(mask.row(y), mask.width, 1, reach, copy);
        for (int x = 0; x < mask.width; ++x)
            smoothLine(mask.values.data() + x, mask.height, mask.width, reach, copy);
    }
}

// Stands for "no such pixel yet". It is finite because the difference of two infinities in
// crossing would not be a number.
constexpr float farAway = 1e12f;

// Squares of the distances along one line, from those across it: the lower envelope of parabolas.
void spreadLine(std::vector<float>& line, std::vector<int>& centres, std::vector<double>& borders)
{
    // Expects at least one value. centres lists the parabolas that are lowest somewhere, and
    // centres[k] rules from borders[k] to borders[k + 1].
    const int count = static_cast<int>(line.size());
    std::vector<float> result(line.size());
    centres.assign(count, 0);
    borders.assign(count + 1, 0);
    int last = 0;
    borders[0] = -1e20;
    borders[1] = 1e20;
    const auto crossing = [&](int a, int b) {
        // The place where the parabolas over a and b are equally high. With 0 at both 0 and 4 it
        // is 16 / 8 = 2, the middle.
        return ((line[b] + double(b) * b) - (line[a] + double(a) * a)) / (2.0 * (b - a));
    };
    for (int i = 1; i < count; ++i) {
        // A parabola overtaken before its own range begins is lowest nowhere and drops out. The
        // first border, far to the left, stops this before the list runs empty.
        while (crossing(centres[last], i) <= borders[last])
            --last;
        borders[last + 1] = crossing(centres[last], i);
        centres[++last] = i;
        borders[last + 1] = 1e20;
    }
    int nearest = 0;
    for (int i = 0; i < count; ++i) {
        // Borders only rise, so the search never has to go back and the whole line takes linear
        // time.
        while (borders[nearest + 1] < i)
            ++nearest;
        const double offset = i - centres[nearest];
        result[i] = static_cast<float>(std::min<double>(offset * offset + line[centres[nearest]], farAway));
    }
    // Results are gathered apart because later pixels still read the old heights. A line of far,
    // 0, far, far becomes 1, 0, 1, 4.
    line = result;
}

// How far each pixel is from the nearest one that is covered (or, for the inner distance, not covered).
Mask distances(const Mask& alpha, bool inner)
{
    Mask result{alpha.width, alpha.height, std::vector<float>(alpha.values.size())};
    for (size_t i = 0; i < alpha.values.size(); ++i) {
        const float covered = inner ? 1 - alpha.values[i] : alpha.values[i];
        // A pixel counts as covered from half alpha on. If none counts, every distance stays at
        // the root of farAway.
        result.values[i] = covered >= 0.5f ? 0 : farAway;
    }
    std::vector<float> line;
    std::vector<int> centres;
    std::vector<double> borders;
    for (int y = 0; y < result.height; ++y) {
        line.assign(result.row(y), result.row(y) + result.width);
        spreadLine(line, centres, borders);
        std::copy(line.begin(), line.end(), result.row(y));
    }
    // The rows left squares of the sideways distances, and the columns add the squares of the
    // vertical ones. The root has to wait until then: 3 across and 4 down give 9 + 16 = 25, hence
    // 5.
    for (int x = 0; x < result.width; ++x) {
        line.resize(result.height);
        for (int y = 0; y < result.height; ++y)
            line[y] = result.row(y)[x];
        spreadLine(line, centres, borders);
        for (int y = 0; y < result.height; ++y)
            result.row(y)[x] = std::sqrt(line[y]);
    }
    return result;
}

// The area within the distance, with an edge as soft as it is wide. Rounds the corners as it goes.
void softenAt(Mask& distance, float limit, bool beyond)
{
    // Within one pixel around the limit the value runs from 0 to 1. With limit 4 and beyond false,
    // distance 3 gives 1, 4 gives 0.5 and 5 gives 0; beyond true turns this round.
    for (float& value : distance.values)
        value = std::clamp((beyond ? value - limit : limit - value) + 0.5f, 0.0f, 1.0f);
    blur(distance, limit);
}

QImage colored(const Mask& mask, QRgb rgb)
{
    QImage image(mask.width, mask.height, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < mask.height; ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < mask.width; ++x) {
            // The mask scales the colour's own alpha, so a transparent effect colour stays
            // transparent at full coverage.
            const int alpha = static_cast<int>(std::clamp(mask.row(y)[x], 0.0f, 1.0f) * qAlpha(rgb) + 0.5f);
            row[x] = qPremultiply((rgb & 0xFFFFFF) | (static_cast<QRgb>(alpha) << 24));
        }
    }
    return image;
}

template<class... Values>
QByteArray keyOf(const Values&... values)
{
    // Values are written in the order given. The name that callers put first keeps kinds of effect
    // with equal numbers apart.
    QByteArray key;
    QDataStream stream(&key, QIODevice::WriteOnly);
    (stream << ... << values);
    return key;
}

// A slide is painted anew after each typed letter, while the effects of its other shapes stay as they were. The key
// holds all that the effect depends on beside the picture of the shape.
QImage effectOn(const QImage& shape, const QByteArray& key, const std::function<QImage()>& make)
{
    // The cache counts costs in kilobytes, so this is 64 MB.
    constexpr int mostKilobytes = 64 << 10;
    static std::mutex mutex;
    static QCache<QByteArray, QImage> effects(mostKilobytes);
    const auto* pixels = reinterpret_cast<const char*>(shape.constBits());
    // The size is part of the key because the digest sees only a row of bytes: 2 by 8 and 4 by 4
    // pixels have equally many. The raw data is not copied and must not outlive the shape.
    const QByteArray whole =
        key + keyOf(shape.size()) + digestOf(QByteArray::fromRawData(pixels, int(shape.sizeInBytes())));
    {
        const std::lock_guard lock(mutex);
        if (const QImage* known = effects.object(whole))
            return *known;
    }
    // Made without the lock, so slow work doesn't hold up other threads. Two may then make the
    // same effect, and the later one replaces the earlier.
    const QImage made = make();
    const std::lock_guard lock(mutex);
    // The cache owns the new image and deletes it at once if it costs more than the whole cache,
    // hence the return of made instead of a cached pointer.
    effects.insert(whole, new QImage(made), int(made.sizeInBytes() / 1024) + 1);
    return made;
}

// All kinds are painted as outer ones.
std::optional<OuterShadowEffect> shadowOf(const EffectList& effects)
{
    // One shadow is painted at most: an outer one goes before a preset one, and that before an
    // inner one. The latter two hand over just the common part; scale and skew keep their
    // defaults.
    if (effects.outerShadow)
        return effects.outerShadow;
    if (effects.presetShadow)
        return OuterShadowEffect{static_cast<const ShadowEffect&>(*effects.presetShadow)};
    if (effects.innerShadow)
        return OuterShadowEffect{static_cast<const ShadowEffect&>(*effects.innerShadow)};
    return std::nullopt;
}

double twips(int emu)
{
    return emu / emuPerTwip;
}

QPointF offsetOf(const ShadowEffect& shadow)
{
    const double angle = qDegreesToRadians(shadow.direction.degrees());
    // The painter's y axis points down, so 90 degrees lets the shadow fall below the shape.
    return QPointF(std::cos(angle), std::sin(angle)) * twips(shadow.distance);
}

// Scales and skews about the aligned point of the bounds.
QTransform placementOf(const OuterShadowEffect& shadow, const QRectF& bounds)
{
    const int place = static_cast<int>(shadow.alignment);
    // The alignment counts the nine points row by row. 7 is column 1 and row 2, the middle of the
    // lower edge. place / 3 is meant to drop the remainder.
    const QPointF fixed(bounds.x() + bounds.width() * (place % 3) / 2, bounds.y() + bounds.height() * (place / 3) / 2);
    const auto slope = [](int angle) { return std::tan(qDegreesToRadians(angle / 60000.0)); };
    // Moves the fixed point to zero, scales and skews, and moves it back, so that point alone is
    // sure to stay.
    return QTransform::fromTranslate(-fixed.x(), -fixed.y()) *
           QTransform(shadow.scaleX, slope(shadow.skewY), slope(shadow.skewX), shadow.scaleY, 0, 0) *
           QTransform::fromTranslate(fixed.x(), fixed.y());
}

// Serves one painting. It keeps references to the painter, effects and theme, which have to
// outlive it.
class EffectPainting
{
public:
    EffectPainting(QPainter& painter, const QRectF& bounds, const EffectList& effects,
                   const Color::InterpretingDelegation& theme)
        : m_painter(painter)
        , m_bounds(bounds)
        , m_effects(effects)
        , m_theme(theme)
        , m_scale(deviceScale(painter).width())
        , m_layer(painter, boundsWithEffects(bounds, effects), marginOf(painter, effects))
    {
    }

    void paint(const std::function<void(QPainter&)>& paintShape)
    {
        if (m_layer.isNull())
            return;
        m_layer.paint(paintShape);
        // Edges go first because shadow and glow are made from the layer's pixels and so follow
        // the softened shape.
        if (m_effects.softEdge && m_effects.softEdge->radius > 0)
            softenEdges();
        if (const std::optional<OuterShadowEffect> shadow = shadowOf(m_effects))
            paintShadow(*shadow);
        if (m_effects.glow && m_effects.glow->radius > 0)
            paintGlow();
        // The shape comes last and covers the parts of shadow and glow that lie under it.
        m_layer.putBack(m_painter);
    }

    // Of the layer, in pixels.
    static int marginOf(const QPainter& painter, const EffectList& effects)
    {
        return qCeil(twips(reachOf(effects)) * deviceScale(painter).width());
    }

private:
    static int reachOf(const EffectList& effects)
    {
        const std::optional<OuterShadowEffect> shadow = shadowOf(effects);
        const int glow = effects.glow ? effects.glow->radius : 0;
        const int edge = effects.softEdge ? 2 * effects.softEdge->radius : 0; // else the picture's border would fade
        // The largest reach is enough, since shadow and glow each start from the shape and not
        // from one another. Parts of the shape off the device can still throw an effect onto it.
        return std::max({glow, edge, shadow ? shadow->distance + shadow->blur : 0});
    }

    void softenEdges();
    void paintShadow(const OuterShadowEffect& shadow);
    void paintGlow();

    void put(const QImage& image) const
    {
        // The copy keeps place and transform; giving it another image leaves the shape in m_layer
        // untouched.
        DeviceLayer layer = m_layer;
        layer.image() = image;
        layer.putBack(m_painter);
    }

    QPainter& m_painter;
    QRectF m_bounds;
    const EffectList& m_effects;
    const Color::InterpretingDelegation& m_theme;
    double m_scale;
    DeviceLayer m_layer;
};

void EffectPainting::softenEdges()
{
    constexpr float share = 0.9f; // of the radius, where half of the shape is seen
    const float radius = static_cast<float>(twips(m_effects.softEdge->radius) * m_scale) * share;
    m_layer.image() = effectOn(m_layer.image(), keyOf(QStringLiteral("edge"), radius), [&] {
        QImage image = m_layer.image();
        Mask inside = distances(alphaOf(image), true);
        softenAt(inside, radius, true);
        for (int y = 0; y < image.height(); ++y) {
            auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
            for (int x = 0; x < image.width(); ++x) {
                const int seen = static_cast<int>(inside.row(y)[x] * 255 + 0.5f);
                // Colours are premultiplied, so all four channels shrink together; lowering alpha
                // alone would leave colours greater than it.
                const auto part = [&](int value) { return (value * seen + 127) / 255; };
                row[x] = qRgba(part(qRed(row[x])), part(qGreen(row[x])), part(qBlue(row[x])), part(qAlpha(row[x])));
            }
        }
        return image;
    });
}

void EffectPainting::paintShadow(const OuterShadowEffect& shadow)
{
    // Where the shadow falls, on the device: turned with the shape or not.
    const QTransform toDevice = m_painter.combinedTransform();
    const QPointF offset = offsetOf(shadow);
    // Subtracting the mapped zero point takes out the translation and leaves the turned offset.
    // Otherwise the offset is only scaled, and the shadow falls the same way however the shape is
    // turned.
    const QPointF fall = shadow.rotatesWithShape ? toDevice.map(offset) - toDevice.map(QPointF()) : offset * m_scale;
    const QPointF origin = m_layer.origin();
    // From layer pixels to the device, back to painter units where the alignment point is known,
    // through scale and skew, to the device again, then along the fall and back into the layer.
    // Without scale or skew only the fall remains.
    const QTransform onImage = QTransform::fromTranslate(origin.x(), origin.y()) * toDevice.inverted() *
                               placementOf(shadow, m_bounds) * toDevice *
                               QTransform::fromTranslate(fall.x() - origin.x(), fall.y() - origin.y());
    const double softness = twips(shadow.blur) * m_scale;
    // Resolved before the key is built, so another theme colour leads to another cached image.
    const QRgb color = shadow.color.toRgb(m_theme);
    put(effectOn(m_layer.image(), keyOf(QStringLiteral("shadow"), onImage, softness, color), [&] {
        QImage moved(m_layer.image().size(), QImage::Format_ARGB32_Premultiplied);
        moved.fill(Qt::transparent);
        QPainter painter(&moved);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.setWorldTransform(onImage);
        painter.drawImage(0, 0, m_layer.image());
        painter.end();

        // Only the coverage of the moved picture is used; the shape's own colours don't reach the
        // shadow.
        Mask mask = alphaOf(moved);
        blur(mask, softness);
        return colored(mask, color);
    }));
}

void EffectPainting::paintGlow()
{
    // Half of the radius is solid and the blur spreads by about the other half, so the glow ends
    // near its full radius.
    constexpr float share = 0.5f;
    const float radius = static_cast<float>(twips(m_effects.glow->radius) * m_scale) * share;
    const QRgb color = m_effects.glow->color.toRgb(m_theme);
    put(effectOn(m_layer.image(), keyOf(QStringLiteral("glow"), radius, color), [&] {
        Mask mask = distances(alphaOf(m_layer.image()), false);
        softenAt(mask, radius, false);
        return colored(mask, color);
    }));
}

} // namespace

void paintWithEffects(QPainter& painter, const QRectF& bounds, const EffectList& effects,
                      const Color::InterpretingDelegation& theme, const std::function<void(QPainter&)>& paintShape)
{
    const int count = bool(effects.softEdge) + bool(effects.glow) + bool(shadowOf(effects));
    if (count == 0)
        return paintShape(painter);
    // Measures the layer before any image is allocated. The floating-point size keeps the product
    // below from overflowing an int.
    const QSizeF layer = DeviceLayer::placeOf(painter, boundsWithEffects(bounds, effects),
                                              EffectPainting::marginOf(painter, effects))
                             .size();
    if (!ovpt::PixelAllowance::admitsEffects(layer.width() * layer.height() * count))
        return paintShape(painter);
    EffectPainting(painter, bounds, effects, theme).paint(paintShape);
}

QRectF boundsWithEffects(const QRectF& bounds, const EffectList& effects)
{
    QRectF result = bounds;
    if (const std::optional<OuterShadowEffect> shadow = shadowOf(effects)) {
        // Grows by distance and blur on every side, which holds for any direction of the shadow.
        const double reach = twips(shadow->distance + shadow->blur);
        result |= placementOf(*shadow, bounds).mapRect(bounds).adjusted(-reach, -reach, reach, reach);
    }
    const double glow = effects.glow ? twips(effects.glow->radius) : 0;
    // Soft edges add nothing here, as they only fade inwards.
    return result | bounds.adjusted(-glow, -glow, glow, glow);
}

} // namespace drawing
