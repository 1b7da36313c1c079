/*
 * Replaces a picture by a design whose windows show parts of it. run opens the template, checks it
 * and the picture, and only then starts a step on the slide. In that step Crop copies the design
 * over, scales it into the target, fills the windows, tags the leaves and finally removes the
 * picture. The order matters: cuts are reckoned from the moved windows, and the picture's tags and
 * place are read until the end.
 */
#include "zenpando/picture/creativecrop/creativecropalgorithm.h"

#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/shapes/shape_copies.h"

#include <QDateTime>
#include <QSet>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using drawing::RelativeRectangle;

namespace
{

const QString originalRect = QStringLiteral("OVO_VQ_CREATIVE_CROP_ORG_");
const QString shapeRect = QStringLiteral("OVO_VQ_CREATIVE_CROP_SHAPE_");
const QString blipRect = QStringLiteral("OVO_VQ_BLIP_RECT_");

// Only the part after the last "_" counts, so "d" and "a_d" both make a window.
bool isWindow(Shape& shape)
{
    return shape.tags().value(TagKey::unitType).section('_', -1) == QLatin1String("d");
}

std::vector<Shape*> leavesOf(const ShapeRange& shapes)
{
    std::vector<Shape*> leaves;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves))
        leaves.push_back(&shape->api());
    return leaves;
}

// Empty if there is no window, which callers take as a design that can't be used. Ornaments aren't
// counted and may reach beyond the target.
QRectF aroundWindows(const std::vector<Shape*>& shapes)
{
    QRectF around;
    for (Shape* shape : shapes)
        if (isWindow(*shape))
            around |= shape->frame();
    return around;
}

// All of the picture, with what is cut away, when the part that is seen covers the target.
QRectF wholePicture(const Shape& picture, const QRectF& target)
{
    const RelativeRectangle cut = picture.picture().sourceRectangle();
    // The seen part, not the whole, is made to cover the target. A 400 by 300 frame with its left
    // half cut away, in a target of that size, gives a whole 800 wide that starts 400 further
    // left.
    QRectF seen(QPointF(), picture.frame().size().scaled(target.size(), Qt::KeepAspectRatioByExpanding));
    seen.moveCenter(target.center());
    const QSizeF size(seen.width() / std::max(0.01, 1 - cut.left - cut.right),
                      seen.height() / std::max(0.01, 1 - cut.top - cut.bottom));
    return {seen.topLeft() - QPointF(cut.left * size.width(), cut.top * size.height()), size};
}

int freeGroupCode(_Slide& slide)
{
    QSet<QString> taken;
    visitSlideShapeTree(slide, [&](Shape& shape) {
        taken.insert(shape.tags().value(TagKey::diagramGroupCode));
        return true;
    });
    // Milliseconds divided by 1024 fit into an int. Crops made within one such unit would share
    // the number, so it counts up past the codes already on the slide.
    int code = int(QDateTime::currentMSecsSinceEpoch() >> 10);
    while (taken.contains(QString::number(code)))
        ++code;
    return code;
}

// Does one replacement. It holds references to the slide and the picture, so both must outlive it,
// and it ends by removing the picture, so run is good for one use.
class Crop
{
public:
    Crop(_Slide& slide, Shape& picture, const QRectF& target)
        : m_slide(slide)
        , m_picture(picture)
        , m_target(target)
        , m_whole(wholePicture(picture, target))
        , m_atom(getPictureBlipAtom(&picture.drawing()))
        , m_code(freeGroupCode(slide))
    {
    }

    bool hasPicture() const { return m_atom && !m_atom->image().isNull(); }

    HRESULT run(const ShapeRange& design)
    {
        ShapeRange copies;
        HRESULT code = design.copyTo(m_slide, ShapeRange::TargetLook, &copies);
        const std::vector<Shape*> leaves = leavesOf(copies);
        const QRectF from = aroundWindows(leaves);
        if (failed(code) || from.isEmpty())
            return E_FAIL;
        const QRectF to = CreativeCropAlgorithm::fitExternalRect(from, m_target);
        for (Shape* shape : copies)
            if (succeeded(code))
                code = shape->setFrame(mapRectBetweenFrames(shape->frame(), to, from));
        // Only now, as fillWindow and mark read the frames that the loop above has set.
        for (Shape* shape : leaves) {
            if (succeeded(code) && isWindow(*shape))
                code = fillWindow(*shape);
            if (succeeded(code))
                code = mark(*shape);
        }
        return failed(code) ? code : takePlace(copies);
    }

private:
    HRESULT fillWindow(Shape& window)
    {
        const QRectF frame = window.frame();
        drawing::Fill fill = drawing::Fill::picture(m_atom);
        // Shares of the whole picture cut off at each side. With the whole from 200 to 600 and a
        // window from 212.5 to 337.5, left is 12.5 / 400 = 0.03125. A window that juts out beyond
        // the picture gets a negative share.
        fill.setSourceRectangle({(frame.left() - m_whole.left()) / m_whole.width(),
                                 (frame.top() - m_whole.top()) / m_whole.height(),
                                 (m_whole.right() - frame.right()) / m_whole.width(),
                                 (m_whole.bottom() - frame.bottom()) / m_whole.height()});
        HRESULT code = window.drawing().setPicture(fill);
        // The same distances with the opposite sign, in percent of the window: -210 on the right
        // means that the picture goes on for 2.1 window widths.
        const auto percent = [](double distance, double length) {
            return QString::number(CreativeCropAlgorithm::roundPercent(distance / length * 100));
        };
        const std::pair<const char*, QString> insets[] = {
            {"LEFT", percent(m_whole.left() - frame.left(), frame.width())},
            {"RIGHT", percent(frame.right() - m_whole.right(), frame.width())},
            {"TOP", percent(m_whole.top() - frame.top(), frame.height())},
            {"BOTTOM", percent(frame.bottom() - m_whole.bottom(), frame.height())}};
        for (const auto& [side, inset] : insets)
            if (succeeded(code))
                code = window.tags().add(blipRect + QLatin1String(side), inset);
        return failed(code) ? code : window.takeLinkAndDescription(m_picture);
    }

    static HRESULT addRect(Tags& tags, const QString& start, const QRectF& rect)
    {
        const std::pair<const char*, double> sides[] = {
            {"LEFT", rect.left()}, {"TOP", rect.top()}, {"WIDTH", rect.width()}, {"HEIGHT", rect.height()}};
        HRESULT code = S_OK;
        for (const auto& [side, value] : sides)
            if (succeeded(code))
                code = tags.add(start + QLatin1String(side), QString::number(value, 'g', 6));
        return code;
    }

    HRESULT copyTags(Shape& target, std::initializer_list<QString> names)
    {
        HRESULT code = S_OK;
        for (const QString& name : names)
            if (const QString value = m_picture.tags().value(name); succeeded(code) && !value.isEmpty())
                code = target.tags().add(name, value);
        return code;
    }

    // By these the arrangement is found again, and can take another picture.
    HRESULT mark(Shape& shape)
    {
        HRESULT code = addRect(shape.tags(), originalRect, m_target);
        if (succeeded(code))
            code = addRect(shape.tags(), shapeRect, shape.frame());
        if (succeeded(code))
            code = shape.tags().add(TagKey::diagramGroupCode, QString::number(m_code));
        return failed(code) ? code
                            : copyTags(shape, {TagKey::originalShape, TagKey::replacingFeature, TagKey::zOrderFlag});
    }

    HRESULT takePlace(const ShapeRange& copies)
    {
        HRESULT code = S_OK;
        // -1 inside a group, where the z order is left alone. Otherwise the copies go in one after
        // another from the picture's position, which keeps their own order.
        int position = m_picture.parentGroup() ? -1 : m_picture.zOrderPosition();
        for (Shape* shape : copies) {
            if (succeeded(code))
                code = copyTags(*shape, {TagKey::creativeCropPictureId, TagKey::zOrderFlag});
            // Several copies would each turn about their own centre and lose their arrangement, so
            // only a single one takes the rotation.
            if (succeeded(code) && copies.count() == 1 && m_picture.rotation() != 0)
                code = shape->setRotation(m_picture.rotation() + shape->rotation());
            if (succeeded(code) && position >= 0)
                code = shape->setZOrderPosition(position++);
        }
        // Last, since its tags and rotation are read above, and not at all after a failure.
        return failed(code) ? code : m_picture.remove();
    }

    _Slide& m_slide;
    Shape& m_picture;
    const QRectF m_target;
    // Worked out once, so that the windows cut from one rectangle and their parts join up.
    const QRectF m_whole;
    const drawing::PictureAtomPtr m_atom;
    const int m_code;
};

} // namespace

HRESULT CreativeCropAlgorithm::run(_Slide& slide, Shape& picture, const QRectF& target, const QString& templatePath)
{
    // Must outlive the step below, which copies shapes out of its presentation.
    const KEditTransactionScope file(templatePath, {});
    _Presentation* design = file.presentation();
    Crop crop(slide, picture, target);
    if (!design || design->slides().count() == 0 || picture.isFree() || target.isEmpty() || !crop.hasPicture())
        return E_FAIL;
    const ShapeRange shapes = design->slides().item(1)->shapes().range();
    // The last check before any change: up to here E_FAIL leaves the slide as it was.
    if (aroundWindows(leavesOf(shapes)).isEmpty())
        return E_FAIL;
    return slide.presentation().transactionTool().change([&] { return crop.run(shapes); });
}

QRectF CreativeCropAlgorithm::fitExternalRect(const QRectF& external, const QRectF& target)
{
    QRectF fitted(QPointF(), external.size().scaled(target.size(), Qt::KeepAspectRatio));
    fitted.moveCenter(target.center());
    return fitted;
}

int CreativeCropAlgorithm::roundPercent(double value)
{
    // Halves go away from zero: 12.5 becomes 13 and -12.5 becomes -13.
    return int(std::round(value));
}
