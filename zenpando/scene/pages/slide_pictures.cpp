#include "zenpando/scene/pages/slide_pictures.h"

#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/temporary_files.h"

#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"

using namespace BEAUTIFYDOCUMENT;

QString slidePictureAddress(_Slide& slide, const QSize& size)
{
    // A tenth of what a lossless picture costs, in time and in length.
    const QByteArray picture =
        saveImageToBuffer(drawing::paintSlideOnce(slide, scaledSlideSize(&slide.presentation(), size)), "jpg");
    return picture.isEmpty() ? QString()
                             : QStringLiteral("data:image/jpeg;base64,") + QString::fromLatin1(picture.toBase64());
}
