// The poster of a video: taken from the film or from a file, and shown to pages.
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"

#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/effects/mediacover/selected_video.h"
#include "zenpando/web/utils/file_dialogs.h"

#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/filmframe.h"
#include "host/runtime/language.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QPainter>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Before scaling for the screen; getCoverThumbnail fits the video into it.
constexpr QSizeF thumbnailSize(132, 74);

// What the whole film measures, of which the frame shows a part.
QSizeF sizeOfFilm(Shape& video)
{
    // The cuts are fractions of the whole: a frame 300 wide with 0.125 cut off at the left and
    // right shows 0.75 of the film, which is therefore 400 wide. If the cuts leave nothing, the
    // size is empty, and middleOf then returns the picture whole.
    const drawing::RelativeRectangle cut = video.picture().sourceRectangle();
    const double across = 1 - cut.left - cut.right;
    const double down = 1 - cut.top - cut.bottom;
    return across > 0 && down > 0 ? QSizeF(video.width() / across, video.height() / down) : QSizeF();
}

// Cuts the largest centred part with the given proportions, so that the crop of the film fits the
// new poster without distorting it. A picture of 1000 by 1000 for a film of 400 by 225 keeps 1000
// by 563, starting at y = 218. At least one dot remains in each direction, however extreme the
// proportions.
QImage middleOf(const QImage& image, const QSizeF& proportions)
{
    if (image.isNull() || proportions.isEmpty())
        return image;
    const QSize size = proportions.scaled(image.size(), Qt::KeepAspectRatio).toSize().expandedTo({1, 1});
    return image.copy((image.width() - size.width()) / 2, (image.height() - size.height()) / 2, size.width(),
                      size.height());
}

// A file that cannot be read gives a null image, which passes through middleOf unchanged and makes
// setCoverFrame fail.
QImage pictureFrom(const QString& file)
{
    const drawing::PictureAtomPtr atom = drawing::PictureAtom::fromFile(file);
    return atom ? atom->image().toImage() : QImage();
}

// JPEG stores no transparency, so images with an alpha channel don't take that way.
drawing::PictureAtomPtr posterOf(const QImage& image)
{
    constexpr int goodQuality = 92;
    return image.hasAlphaChannel() ? drawing::PictureAtom::fromImage(image)
                                   : drawing::PictureAtom::fromImage(image, drawing::PictureAtom::Jpeg, goodQuality);
}

// The part of the poster that shows, over so many pixels.
HRESULT paintPoster(const QSizeF& pixels, QImage* out)
{
    // Without a video, a poster or a size of at least one pixel it fails and leaves the result
    // untouched.
    Shape* video = selectedVideo();
    const drawing::PictureAtomPtr atom = video ? getPictureBlipAtom(getDrawingShape(video)) : nullptr;
    const QSize size = pixels.toSize();
    if (!out || !atom || size.isEmpty())
        return E_FAIL;
    const drawing::RelativeRectangle cut = video->picture().sourceRectangle();
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    // A new QImage holds undefined dots, and a poster with transparent parts would let them show.
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    atom->image().render(painter, QRectF(QPointF(), size), {cut.left, cut.top, cut.right, cut.bottom});
    painter.end();
    *out = image;
    return S_OK;
}

QString dataUrlOf(const QImage& image)
{
    // If nothing could be encoded, the page gets an empty text rather than an address without
    // data.
    const QByteArray png = saveImageToBuffer(image, "png");
    return png.isEmpty() ? QString() : "data:image/png;base64," + QString::fromLatin1(png.toBase64());
}

} // namespace

HRESULT KxBeautifyMediaCover::setCoverFrame(int mode)
{
    Shape* video = selectedVideo();
    return video ? setCoverFrame(mode, video) : E_FAIL;
}

HRESULT KxBeautifyMediaCover::setCoverFrame(int mode, Shape* video)
{
    if (!video || !isDrawingShapeKindZero(getDrawingShape(video)))
        return E_FAIL;
    // Done before anything is read from the video, and before the dialog: the preview is over even
    // if the user then cancels.
    exitPreviewStyle();
    QImage image;
    if (mode == PictureFile) {
        // While the dialog is open the video may go, and its presentation too.
        const std::weak_ptr<const void> life = video->presentation().transactionTool().life();
        const QString file = showOpenPictureDialog(false);
        if (file.isEmpty())
            return S_FALSE;
        // The life must be asked first: once the presentation is gone, the pointer to the video
        // must not be touched.
        if (life.expired() || !isDrawingShapeKindZero(getDrawingShape(video)))
            return E_FAIL;
        image = middleOf(pictureFrom(file), sizeOfFilm(*video));
    } else if (mode == FirstFrame || mode == CurrentFrame) { // no film plays on a slide that is being edited
        // So both modes give the same picture.
        image = drawing::firstFrameOf(video->drawing().media());
    } else {
        // Other modes change nothing and still count as success, but the preview has ended.
        return S_OK;
    }
    // One check for both a missing picture and a failed conversion, before a step is opened.
    const drawing::PictureAtomPtr poster = image.isNull() ? nullptr : posterOf(image);
    if (!poster)
        return E_FAIL;
    const HRESULT code = inStep(
        video->presentation(), ovrt::kCachedTr("zenpando_translate", "change media cover", "ZenPando_ChangeMediaCover"),
        [&] { return video->drawing().setPicID(poster); });
    // The user is told only after the change has succeeded; resetting the poster from a page comes
    // through here too.
    if (succeeded(code))
        showSuccessToast();
    return code;
}

HRESULT KxBeautifyMediaCover::getCoverPicture(QImage* out) const
{
    Shape* video = selectedVideo();
    return video ? paintPoster(video->frame().size(), out) : E_FAIL;
}

HRESULT KxBeautifyMediaCover::getCoverThumbnail(QImage* out) const
{
    Shape* video = selectedVideo();
    // The proportions stay: at a scale of 1, a video of 400 by 300 becomes 99 by 74, not 132 by
    // 74.
    return video
               ? paintPoster(
                     video->frame().size().scaled(KQUARXStyle::dpiScaledSize(thumbnailSize), Qt::KeepAspectRatio), out)
               : E_FAIL;
}

QString KxBeautifyMediaCover::coverPictureDataUrl() const
{
    QImage image;
    return succeeded(getCoverPicture(&image)) ? dataUrlOf(image) : QString();
}

QString KxBeautifyMediaCover::coverThumbnailDataUrl(int* width, int* height) const
{
    // On failure width and height keep their values, so the caller has to set them beforehand.
    // Neither may be null. They are measured in dots of the image, after scaling for the screen.
    QImage image;
    if (failed(getCoverThumbnail(&image)))
        return {};
    *width = image.width();
    *height = image.height();
    return dataUrlOf(image);
}
