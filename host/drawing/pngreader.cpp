/*
 * Decodes a PNG from memory with libpng, without a message on failure. readPng owns the library's
 * structures, the unread rest of the bytes and the image, while readInto does the work that may be
 * abandoned by a jump. So cleanup happens in one place, whether reading succeeds or not.
 */
#include "host/drawing/pngreader.h"

#include "host/drawing/pictureheader.h"

#include <png.h>

#include <bit>
#include <cstring>
#include <string_view>

namespace ovpt
{

namespace
{

void readBytes(png_structp png, png_bytep target, size_t count)
{
    auto& rest = *static_cast<std::string_view*>(png_get_io_ptr(png));
    // png_error doesn't return, so the copy below never runs past the end.
    if (count > rest.size())
        png_error(png, "");
    std::memcpy(target, rest.data(), count);
    rest.remove_prefix(count);
}

// A failure jumps back to the start, so nothing that needs an end may live in here.
bool readInto(QImage& image, png_structp png, png_infop info)
{
    if (setjmp(png_jmpbuf(png)))
        return false;
    png_read_info(png, info);
    const png_uint_32 width = png_get_image_width(png, info);
    const png_uint_32 height = png_get_image_height(png, info);
    // Checked before the image is allocated, from the stated size alone.
    if (qint64(width) * height > maximumPixels)
        return false;
    const bool hasAlpha =
        (png_get_color_type(png, info) & PNG_COLOR_MASK_ALPHA) || png_get_valid(png, info, PNG_INFO_tRNS);
    static_assert(std::endian::native == std::endian::little);
    png_set_expand(png);
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    png_set_bgr(png);
    // Every pixel now takes four bytes in the order blue, green, red, alpha, as QImage keeps them
    // on little-endian machines. Pictures without alpha are filled up as opaque, so they already
    // count as premultiplied.
    png_set_filler(png, 0xFF, PNG_FILLER_AFTER);
    const int passes = png_set_interlace_handling(png);
    png_read_update_info(png, info);

    image = QImage(int(width), int(height), hasAlpha ? QImage::Format_ARGB32 : QImage::Format_ARGB32_Premultiplied);
    // Rows of another length would be written past the scan line.
    if (image.isNull() || png_get_rowbytes(png, info) != size_t(image.bytesPerLine()))
        return false;
    image.setDotsPerMeterX(int(png_get_x_pixels_per_meter(png, info)));
    image.setDotsPerMeterY(int(png_get_y_pixels_per_meter(png, info)));
    // Interlaced pictures need several passes over the same rows, each adding pixels.
    for (int pass = 0; pass < passes; ++pass)
        for (int y = 0; y < image.height(); ++y)
            png_read_row(png, image.scanLine(y), nullptr);
    return true;
}

} // namespace

QImage readPng(const QByteArray& bytes)
{
    png_structp png = png_create_read_struct(
        PNG_LIBPNG_VER_STRING, nullptr, [](png_structp failed, png_const_charp) { png_longjmp(failed, 1); },
        [](png_structp, png_const_charp) {});
    png_infop info = png_create_info_struct(png);
    std::string_view rest(bytes.constData(), size_t(bytes.size()));
    png_set_read_fn(png, &rest, readBytes);
    QImage image;
    // A null info also covers a failed png; a half-read image is dropped below.
    const bool isRead = info && readInto(image, png, info);
    png_destroy_read_struct(&png, &info, nullptr);
    return isRead ? std::move(image).convertToFormat(QImage::Format_ARGB32_Premultiplied) : QImage();
}

} // namespace ovpt
