/*
 * Turns the bytes of a picture into pixels of the size that is asked for. Construction fills a
 * Data with the bytes and the header, and copies of a VariantImage share it. toImage() locks that
 * Data; Data::image() then looks into the Pixels cache, which serves all pictures, and on a miss
 * Data::make() decodes a raster or draws an SVG, into which metafiles are turned first. render()
 * works out the pixels that the painter's device needs and gets them through toImageFor().
 */
#include "host/drawing/variantimage.h"

#include "host/drawing/devicelayer.h"
#include "host/drawing/metafile.h"
#include "host/drawing/pictureheader.h"
#include "host/drawing/picturereading.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/pngreader.h"
#include "host/drawing/safesvg.h"

#include <QBuffer>
#include <QCache>
#include <QImageReader>
#include <QSvgRenderer>

#include <zlib.h>

#include <cmath>
#include <mutex>

namespace ovpt
{

namespace
{

// 393216 kilobytes, which is 384 MB; the cache counts its costs in kilobytes.
constexpr int cacheKilobytes = 384 << 10;

// Drawings and metafiles may come packed.
QByteArray unpacked(const QByteArray& bytes)
{
    // These two bytes open a gzip stream; other data is passed on as it is.
    if (!bytes.startsWith("\x1F\x8B"))
        return bytes;
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.constData()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    // Added to the window bits, this makes zlib expect the gzip header and trailer instead of its
    // own.
    constexpr int gzip = 16;
    if (inflateInit2(&stream, MAX_WBITS + gzip) != Z_OK)
        return {};
    QByteArray result;
    int code = Z_OK;
    // The result grows by pieces of 256 KB. The limit is tested before each piece, so the result
    // can pass it by less than one piece before the loop stops.
    while (code == Z_OK && result.size() <= maximumSvgBytes) {
        constexpr int piece = 1 << 18;
        const int filled = result.size();
        result.resize(filled + piece);
        stream.next_out = reinterpret_cast<Bytef*>(result.data() + filled);
        stream.avail_out = piece;
        code = inflate(&stream, Z_NO_FLUSH);
        result.resize(filled + piece - static_cast<int>(stream.avail_out));
    }
    inflateEnd(&stream);
    // A stream that is damaged, cut short or stopped at the limit gives nothing rather than its
    // first part.
    return code == Z_STREAM_END ? result : QByteArray();
}

// An empty size means the picture's own.
QImage decoded(const QByteArray& bytes, const PictureHeader& header, const QSize& reduced = {})
{
    if (header.format == "png")
        return readPng(bytes);
    QByteArray copy = bytes;
    QBuffer buffer(&copy);
    buffer.open(QIODevice::ReadOnly);
    // The format is given, so that no other reader gets hold of the bytes.
    QImageReader reader(&buffer, header.format);
    // Asked before read(), so that a picture with too many pixels is refused before memory is
    // taken for them. If the reader can't tell the size, decoding goes on.
    const QSize size = reader.size();
    if (size.isValid() && qint64(size.width()) * size.height() > maximumPixels)
        return {};
    // The default size is invalid and means no scaling.
    reader.setScaledSize(reduced);
    QImage image = reader.read();
    if (image.isNull())
        return {};
    image.setDevicePixelRatio(1);
    return std::move(image).convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

QImage drawn(const QByteArray& svg, const QSize& size)
{
    QSvgRenderer renderer;
    if (svg.isEmpty() || !renderer.load(svg))
        return {};
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        return {};
    // A new QImage has undefined content, which would show wherever the drawing leaves the ground
    // open.
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
    // The size may have other proportions than the drawing. It is stretched to fill the image,
    // because render() counts on the picture reaching all four edges.
    renderer.setAspectRatioMode(Qt::IgnoreAspectRatio);
    renderer.render(&painter, QRectF(QPointF(), size));
    return image;
}

// Pixels that were decoded or scaled lately, for all pictures together.
class Pixels
{
public:
    using Key = std::pair<const void*, qint64>;

    static Pixels& instance()
    {
        static auto* pixels = new Pixels; // pictures may go after everything else
        return *pixels;
    }

    // The returned copy shares the pixels and keeps them alive, even when the entry is pushed out
    // of the cache right afterwards.
    QImage find(const void* picture, const QSize& size)
    {
        const std::lock_guard lock(m_mutex);
        const QImage* image = m_cache.object(key(picture, size));
        return image ? *image : QImage();
    }

    void insert(const void* picture, const QSize& size, const QImage& image)
    {
        const std::lock_guard lock(m_mutex);
        // The cache takes ownership of the new image. A picture of 1920 by 1080 has 8294400 bytes
        // and costs 8101; the added 1 keeps tiny ones from costing nothing.
        m_cache.insert(key(picture, size), new QImage(image), static_cast<int>(image.sizeInBytes() / 1024) + 1);
    }

    // Keys hold a bare address. Without this, a later picture placed at the same address would be
    // given the pixels of the one that is gone.
    void forget(const void* picture)
    {
        const std::lock_guard lock(m_mutex);
        const QList<Key> keys = m_cache.keys();
        for (const Key& one : keys)
            if (one.first == picture)
                m_cache.remove(one);
    }

private:
    static Key key(const void* picture, const QSize& size)
    {
        // The width takes the upper 32 bits and the height the lower ones, so 2 by 3 and 3 by 2
        // differ. This needs a height that isn't negative; image() has turned empty sizes away
        // before.
        return {picture, (qint64(size.width()) << 32) | size.height()};
    }

    std::mutex m_mutex;
    QCache<Key, QImage> m_cache{cacheKilobytes};
};

} // namespace

// The state that all copies of a picture share. The header, the bytes and the own image are set
// before anybody else can see them and are read without the lock; the mutex guards the SVG and the
// flags. toImage() holds it during decoding too, so a second thread waits and then usually finds
// the pixels in the cache.
struct VariantImage::Data {
    PictureHeader header;
    QByteArray bytes;
    QImage own; // of pictures that were never encoded
    std::mutex mutex;
    QByteArray svg; // of drawings, made harmless; empty until it is needed
    bool isSvgReady = false;
    bool isBroken = false; // found out once, not at every painting

    ~Data() { Pixels::instance().forget(this); }

    QImage image(const QSize& size);

private:
    QImage make(const QSize& size);
    const QByteArray& harmlessSvg();
};

// Prepares the SVG on first use. The flag tells that this was done, not the content, so an empty
// result isn't worked out again. Needs the lock that toImage() takes.
const QByteArray& VariantImage::Data::harmlessSvg()
{
    if (!isSvgReady)
        svg = safeSvg(header.kind == PictureHeader::Kind::Svg ? bytes : svgOfMetafile(bytes, header.format));
    isSvgReady = true;
    return svg;
}

// Makes the pixels without looking for this size in the cache. Drawings are rendered afresh at
// each size, while rasters are scaled from their full size or, for a JPEG, from a half or a
// quarter of it.
QImage VariantImage::Data::make(const QSize& size)
{
    if (header.kind != PictureHeader::Kind::Raster)
        return drawn(harmlessSvg(), size);
    if (size == header.size)
        return own.isNull() ? decoded(bytes, header) : own;
    // Photos are made of blocks that unpack straight to a part of their size, which is much faster. A slide, its small
    // picture in the list and both at another zoom are made from the same part.
    QSize unpackedSize = header.size;
    // The last part that fits wins, so the smallest source is used that still covers the size. For
    // a photo of 4000 by 3000, a request for 900 by 675 starts from 1000 by 750, and one for 1200
    // by 900 from 2000 by 1500.
    for (const int part : {2, 4})
        if (header.format == "jpeg" && size.width() * part <= header.size.width() &&
            size.height() * part <= header.size.height())
            unpackedSize = {header.size.width() / part, header.size.height() / part};
    if (size == unpackedSize)
        return decoded(bytes, header, size);
    // Going through image() puts the larger picture into the cache for the next size. The
    // recursion ends there, since that size is either the header's own or decoded directly above.
    // image() doesn't lock, so the nested call can't block itself.
    const QImage larger = image(unpackedSize);
    return larger.isNull() ? QImage() : larger.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

QImage VariantImage::Data::image(const QSize& size)
{
    // A size refused here returns before isBroken is set, so the same picture can still be had at
    // another size.
    if (isBroken || !header.isDrawable() || size.isEmpty() || qint64(size.width()) * size.height() > maximumPixels)
        return {};
    QImage result = Pixels::instance().find(this, size);
    if (!result.isNull())
        return result;
    const PictureReading reading;
    result = make(size);
    isBroken = result.isNull();
    // The bound is 192 MB; anything larger is made again at each call.
    if (!isBroken && result.sizeInBytes() / 1024 <= cacheKilobytes / 2) // else it would push all others out
        Pixels::instance().insert(this, size, result);
    return result;
}

GraphicsSystem chooseSystem(int)
{
    return GraphicsSystem::Raster;
}

VariantImage::VariantImage(const QImage& image)
{
    if (image.isNull())
        return;
    m_data = std::make_shared<Data>();
    m_data->own = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    // Turns dots per metre into dots per inch: 3780 becomes about 96. The format stays empty, as
    // there are no encoded bytes.
    m_data->header = {
        PictureHeader::Kind::Raster, {}, image.size(), image.dotsPerMeterX() * 0.0254, image.dotsPerMeterY() * 0.0254};
}

VariantImage VariantImage::fromRawData(const QByteArray& bytes)
{
    VariantImage result;
    if (bytes.isEmpty())
        return result;
    const PictureReading reading;
    result.m_data = std::make_shared<Data>();
    // Unpacking comes before the header is read, so format() and the measures describe the content
    // and not its wrapping. Bytes that aren't recognised still get a Data; isNull() then goes by
    // the header.
    result.m_data->bytes = unpacked(bytes);
    result.m_data->header = readPictureHeader(result.m_data->bytes);
    return result;
}

bool VariantImage::isNull() const
{
    return !m_data || !m_data->header.isDrawable();
}

bool VariantImage::isRasterImage() const
{
    return m_data && m_data->header.kind == PictureHeader::Kind::Raster;
}

QByteArray VariantImage::format() const
{
    return m_data ? m_data->header.format : QByteArray();
}

int VariantImage::orgWidth() const
{
    return m_data ? m_data->header.size.width() : 0;
}

int VariantImage::orgHeight() const
{
    return m_data ? m_data->header.size.height() : 0;
}

double VariantImage::originalDpiX() const
{
    return m_data ? m_data->header.dpiX : 0;
}

double VariantImage::originalDpiY() const
{
    return m_data ? m_data->header.dpiY : 0;
}

NativeBitmap VariantImage::generateRasterImage(GraphicsSystem, const QSize& size) const
{
    return NativeBitmap(toImage(size));
}

QImage VariantImage::toImage(const QSize& size) const
{
    if (isNull())
        return {};
    const std::lock_guard lock(m_data->mutex);
    return m_data->image(size.isEmpty() ? m_data->header.size : size);
}

// Drawings are made at the wanted size up to a limit. Rasters are bounded by their own size on
// each side separately, so 500 by 3000 wanted from 1000 by 1000 gives 500 by 1000.
QImage VariantImage::toImageFor(const QSizeF& shown) const
{
    const QSize own(orgWidth(), orgHeight());
    // The bound comes before the conversion, as a double beyond the range of int has no defined
    // result there. Parts of a pixel are rounded up, so 0.3 still gives 1.
    const auto whole = [](double pixels) { return static_cast<int>(std::ceil(std::min(pixels, 1e6))); };
    const QSize wanted(whole(shown.width()), whole(shown.height()));
    if (wanted.isEmpty())
        return {};
    if (!isRasterImage()) {
        // Seen from very near a drawing becomes soft rather than fill the memory.
        constexpr double mostPixels = 16e6;
        // The root spreads the reduction over both sides: 8000 by 8000 is four times too much, so
        // the share is 0.5 and the drawing is made at 4000 by 4000.
        const double share = std::sqrt(mostPixels / (double(wanted.width()) * wanted.height()));
        return toImage(share >= 1 ? wanted : (QSizeF(wanted) * share).toSize().expandedTo(QSize(1, 1)));
    }
    if (!PixelAllowance::admits(m_data->bytes, own))
        return {};
    // Enlarging is the painter's work; reducing is not, it would leave pixels out.
    return toImage(wanted.boundedTo(own));
}

// The target holds only what the crop leaves, so the whole picture is laid out around it first.
// With a target from 0 to 100 and a quarter cut at the left and right, the whole is 200 wide and
// lies from -50 to 150. With -0.5 at the left alone, a target of 150 holds a picture of 100 that
// starts at 50, and the margin stays unpainted.
void VariantImage::render(QPainter& painter, const QRectF& target, const RelativeRect& crop) const
{
    const double shareX = 1 - crop.left - crop.right;
    const double shareY = 1 - crop.top - crop.bottom;
    if (isNull() || target.isEmpty() || shareX <= 0 || shareY <= 0)
        return;
    const QSizeF full(target.width() / shareX, target.height() / shareY);
    const QRectF place(target.x() - crop.left * full.width(), target.y() - crop.top * full.height(), full.width(),
                       full.height());
    const QSizeF scale = drawing::deviceScale(painter);
    const QImage image = toImageFor({full.width() * scale.width(), full.height() * scale.height()});
    const QRectF visible = place.intersected(target);
    if (image.isNull() || visible.isEmpty())
        return;
    // Measured on the image that came back, which may be reduced or smaller than the place, and
    // not on the picture's original size.
    const double pixelsX = image.width() / place.width();
    const double pixelsY = image.height() / place.height();
    const QRectF source((visible.x() - place.x()) * pixelsX, (visible.y() - place.y()) * pixelsY,
                        visible.width() * pixelsX, visible.height() * pixelsY);
    painter.save();
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(visible, image, source);
    painter.restore();
}

bool VariantImage::save(QIODevice* device, const char* format, int quality) const
{
    return toImage().save(device, format, quality);
}

ImagePainter::ImagePainter(const QSize& size, double devicePixelRatio, QImage::Format format)
    : m_image(size, format)
{
    m_image.fill(Qt::transparent);
    // The size counts device pixels: 200 by 100 at a ratio of 2 gives 100 by 50 units to paint on.
    // The ratio has to be set before begin(), which takes it over.
    m_image.setDevicePixelRatio(devicePixelRatio);
    begin(&m_image);
    setRenderHints(Antialiasing | TextAntialiasing | SmoothPixmapTransform);
}

// The image is a member and is destroyed before the QPainter base, so painting has to end here.
// The caller may have ended it already to use image().
ImagePainter::~ImagePainter()
{
    if (isActive())
        end();
}

void ImagePainter::drawImage(const VariantImage& image, const QRectF& target, const RelativeRect& crop)
{
    image.render(*this, target, crop);
}

} // namespace ovpt
