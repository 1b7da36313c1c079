#include "zenpando/online/pictures/kxslideimagesinfos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/embedded_objects.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"

#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{
drawing::PictureAtomPtr pictureOf(Shape& shape)
{
    const drawing::AbstractShape& drawing = shape.drawing();
    if (drawing.isEmbeddedObject()) {
        const QString program = shape.programId();
        return program.isEmpty() || isKnownObjectProgram(program) ? nullptr : drawing.storedPicture();
    }
    const KPandoBeautifyUnit unit(&shape);
    return unit.unitText().isEmpty() ? unit.fillBlip() : nullptr;
}
} // namespace

void KxSlideImagesInfos::collect(_Slide& slide)
{
    KxRunnerTimerPauseGuard pause(false);
    const QSizeF size = getOwnerSlideSize(&slide);
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        collectShape(shape->api(), size, pause);
}

void KxSlideImagesInfos::collectShape(Shape& shape, const QSizeF& slideSize, KxRunnerTimerPauseGuard& pause)
{
    if (isMediaShape(&shape.drawing()))
        return;
    const drawing::PictureAtomPtr picture = pictureOf(shape);
    if (!picture)
        return;
    pause.pause(); // decoding may take long
    const QImage image = picture->image().toImage(QSize());
    if (image.isNull())
        return;
    m_images.append(image);
    m_shapeIds.append(shape.id());
    m_objects.append(
        QJsonObject{{"shape_id", shape.id()},
                    {"points", QJsonArray{int(shape.left()), int(shape.top()), int(shape.width()), int(shape.height()),
                                          int(slideSize.width()), int(slideSize.height())}}});
}
