// A picture of any format: raster or drawing. Its measures come from the header; it is decoded on first use,
// once, for everybody who shares it. Any thread may read it.
#pragma once

#include <QByteArray>
#include <QImage>
#include <QPainter>
#include <QRectF>

#include <memory>

namespace ovpt
{

// Fractions cut away at each side; negative ones add an empty margin.
struct RelativeRect {
    double left = 0;
    double top = 0;
    double right = 0;
    double bottom = 0;

    bool isNull() const { return left == 0 && top == 0 && right == 0 && bottom == 0; }
    bool operator==(const RelativeRect&) const = default;
};

enum class GraphicsSystem { Raster };
GraphicsSystem chooseSystem(int number);

class NativeBitmap
{
public:
    NativeBitmap() = default;
    explicit NativeBitmap(const QImage& image)
        : m_image(image)
    {
    }
    static NativeBitmap fromImage(const QImage& image, GraphicsSystem) { return NativeBitmap(image); }

    bool isNull() const { return m_image.isNull(); }
    QImage toImage() const { return m_image; }

private:
    QImage m_image;
};

class VariantImage
{
public:
    VariantImage() = default;
    explicit VariantImage(const QImage& image);
    static VariantImage fromRawData(const QByteArray& bytes);

    bool isNull() const; // no picture that can be read, as far as the header tells
    bool isRasterImage() const;
    QByteArray format() const; // "png", "jpeg", "svg", "emf" ...

    int orgWidth() const; // pixels
    int orgHeight() const;
    double originalDpiX() const; // 0 when the file states none
    double originalDpiY() const;

    // An empty size means the picture's own. Null when it can't be decoded.
    NativeBitmap generateRasterImage(GraphicsSystem system, const QSize& size) const;
    QImage toImage(const QSize& size = {}) const;
    // In the size that serves best to be painted over so many pixels: drawings are drawn for it, large pictures
    // reduced, small ones left as they are.
    QImage toImageFor(const QSizeF& shownPixels) const;

    // The part that the crop leaves, over the whole target.
    void render(QPainter& painter, const QRectF& target, const RelativeRect& crop = {}) const;
    bool save(QIODevice* device, const char* format, int quality = -1) const;

private:
    struct Data;
    std::shared_ptr<Data> m_data;
};

// A painter on an image of its own.
class ImagePainter : public QPainter
{
public:
    static constexpr double defaultDevicePixelRatio = 1;

    explicit ImagePainter(const QSize& size, double devicePixelRatio = defaultDevicePixelRatio,
                          QImage::Format format = QImage::Format_ARGB32_Premultiplied);
    ~ImagePainter();

    void drawImage(const VariantImage& image, const QRectF& target, const RelativeRect& crop = {});
    const QImage& image() const { return m_image; } // whole once the painter has ended

private:
    QImage m_image;
};

} // namespace ovpt

namespace zid = ovpt;
