#include "zenpando/document/pictures/filters/blurred_ground.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/pictures/filters/kfilter_gaussblur.h"
#include "zenpando/document/pictures/pictures.h"

#include <QGuiApplication>
#include <QScreen>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr double twipsPerInch = 1440;
constexpr double longestSide = 200; // pixels; nobody sees more of what is blurred

QSizeF sizeOfGround(const QRectF& frame)
{
    const QScreen* screen = QGuiApplication::primaryScreen();
    const double dpiX = screen ? screen->logicalDotsPerInchX() : 96;
    const double dpiY = screen ? screen->logicalDotsPerInchY() : 96;
    const QSizeF size(frame.width() / twipsPerInch * dpiX, frame.height() / twipsPerInch * dpiY);
    const double longer = std::max(size.width(), size.height());
    return longer > longestSide ? size * (longestSide / longer) : size;
}

// By how many pixels the picture falls short of the ground.
double freeHeight(const ovpt::VariantImage& picture, const QSizeF& ground)
{
    return std::abs(ground.width() * picture.orgHeight() / picture.orgWidth() - ground.height());
}

QImage blurredCover(const drawing::PictureAtomPtr& atom, const QSizeF& size, double blur)
{
    constexpr double muchIsFree = 40;
    constexpr double paler = 0.8;
    QImage image(QSize(int(size.width()), int(size.height())).expandedTo({1, 1}), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    const drawing::RelativeRectangle cut = computeFitCrop(atom, image.rect(), PictureFit::Fill);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.setOpacity(freeHeight(atom->image(), size) > muchIsFree ? paler : 1);
    atom->image().render(painter, image.rect(), {cut.left, cut.top, cut.right, cut.bottom});
    painter.end();
    KFilter_GaussBlur(blur).run(image);
    return image;
}

} // namespace

HRESULT blurPictureImage(drawing::AbstractShape* shape, const QRectF& frame, PictureFit fit, int alignment, double blur)
{
    if (!shape || !shape->isPicture() || frame.isEmpty())
        return S_FALSE;
    const HRESULT code = cropPictureToRect(shape, frame, fit, alignment);
    const drawing::PictureAtomPtr atom = getPictureBlipAtom(shape);
    if (failed(code) || fit != PictureFit::Show || !atom || atom->image().orgWidth() <= 0 ||
        atom->image().orgHeight() <= 0)
        return code;
    const QSizeF size = sizeOfGround(frame);
    if (freeHeight(atom->image(), size) < 1)
        return code;
    const drawing::PictureAtomPtr ground = drawing::PictureAtom::fromImage(blurredCover(atom, size, blur));
    return ground ? shape->setFill(drawing::Fill::picture(ground)) : code;
}

} // namespace BEAUTIFYDOCUMENT
