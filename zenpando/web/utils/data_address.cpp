/*
 * Turns an image file into a base64 data address whose type comes from the detected format: "png"
 * gives image/png, but "svg" has to become image/svg+xml.
 */
#include "zenpando/web/utils/data_address.h"

#include <QFile>
#include <QImageReader>

QString pictureDataAddress(const QString& path)
{
    const QByteArray format = QImageReader::imageFormat(path);
    QFile file(path);
    if (format.isEmpty() || !file.open(QIODevice::ReadOnly))
        return {};
    return QStringLiteral("data:image/%1;base64,%2")
        .arg(QString::fromLatin1(format == "svg" ? "svg+xml" : format), QString::fromLatin1(file.readAll().toBase64()));
}

QString takePictureAsDataAddress(const QString& path)
{
    const QString address = pictureDataAddress(path);
    // The file goes even when no address could be made, so a second call finds nothing.
    QFile::remove(path);
    return address;
}
