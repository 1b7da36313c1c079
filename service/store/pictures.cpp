#include "service/store/pictures.h"

#include <QBuffer>
#include <QPainter>

#include <algorithm>

namespace
{

constexpr int sideLimit = 4096; // pixels
constexpr int quality = 90;

} // namespace

QByteArray toJpeg(const QImage& picture, const QSize& size)
{
    if (picture.isNull() || size.isEmpty() || size.width() > sideLimit || size.height() > sideLimit)
        return {};
    QImage out(size, QImage::Format_RGB32);
    out.fill(Qt::white);
    const QImage scaled = picture.convertToFormat(QImage::Format_ARGB32_Premultiplied)
                              .scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    QPainter painter(&out);
    painter.drawImage((size.width() - scaled.width()) / 2, (size.height() - scaled.height()) / 2, scaled);
    painter.end();

    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    out.save(&buffer, "JPG", quality);
    return buffer.data();
}

QByteArray toJpeg(const QImage& picture, int width)
{
    return picture.isNull() ? QByteArray() : toJpeg(picture, {width, picture.height() * width / picture.width()});
}

QByteArray toPng(const QImage& picture, const QSize& size)
{
    if (picture.isNull() || size.isEmpty() || size.width() > sideLimit || size.height() > sideLimit)
        return {};
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    picture.scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation).save(&buffer, "PNG", quality);
    return buffer.data();
}

int paintedWidth(const QSizeF& slide, const QSize& size)
{
    return std::clamp(qRound(slide.scaled(size, Qt::KeepAspectRatio).width()), 1, sideLimit);
}
