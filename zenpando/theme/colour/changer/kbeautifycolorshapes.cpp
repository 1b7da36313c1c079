/*
 * Stacks the shapes of a slide as boxes from back to front and answers which colour lies below one
 * of them. There are two ways: colorUnderShape and isFilledLikeGround follow the links from box to
 * box and compute the colour from the fills, while colorUnderText counts pixels in a painted
 * picture of the slide. Both keep what they found, the first per box and the second as one
 * picture, so a shape has to get its new colour before something above it is asked about.
 */
#include "zenpando/theme/colour/changer/kbeautifycolorshapes.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

#include <cmath>

using drawing::FillType;

namespace
{

constexpr double farthest = 1e6; // points; what lies beyond is off any slide
constexpr double pixelsPerPoint = 96.0 / 72;

QRect wholeNumbers(const QRectF& rectangle)
{
    // Limited before the conversion, because turning a double that is out of int's range into an
    // int is undefined.
    const auto whole = [](double value) { return int(std::clamp(value, -farthest, farthest)); };
    return {whole(rectangle.x()), whole(rectangle.y()), whole(rectangle.width()), whole(rectangle.height())};
}

QRect rectangleOf(const Shape& shape)
{
    const QRect frame = wholeNumbers(shape.frame());
    const double degrees = std::fmod(shape.rotation(), 180);
    // A shape that is closer to lying on its side gets its sides exchanged around the same centre:
    // at 270 degrees the remainder is 90, and a frame of 100 by 20 becomes 20 by 100. Other angles
    // are rounded to the nearer of the two positions.
    if (degrees < 45 || degrees >= 135)
        return frame;
    QRect upright = frame.transposed();
    upright.moveCenter(frame.center());
    return upright;
}

QColor dominantColor(const QImage& picture, const QRegion& area)
{
    constexpr qint64 mostSamples = 172800;
    qint64 pixels = 0;
    for (const QRect& part : area)
        pixels += qint64(part.width()) * part.height();
    // The step holds for columns and rows alike. An area of 1280 by 720 has 921600 pixels, 921600
    // / 172800 gives 5, so every sixth pixel of every sixth column is counted.
    const int step = int(pixels / mostSamples) + 1;
    const qint64 enough = std::min(pixels, mostSamples) / 2;
    QHash<QRgb, int> counts;
    QRgb best = 0;
    int bestCount = 0;
    for (const QRect& part : area) {
        for (int x = part.left(); x <= part.right(); x += step) {
            for (int y = part.top(); y <= part.bottom(); y += step) {
                const QRgb pixel = picture.pixel(x, y);
                // A count can pass the best one by no more than 1, so raising bestCount by 1 keeps
                // it equal to the count of best. In a tie the colour that got there first stays.
                if (++counts[pixel] <= bestCount)
                    continue;
                best = pixel;
                if (++bestCount >= enough)
                    return QColor(best);
            }
        }
    }
    return QColor(best);
}

} // namespace

KBeautifyColorShapes::KBeautifyColorShapes(_Slide& slide)
    : m_slide(slide)
{
    // Without a background there are no boxes at all, and the questions about fills get an invalid
    // colour or false.
    Shape* background = slide.background().item(1);
    if (!background)
        return;
    addBox(*background, wholeNumbers({QPointF(), slide.size()}));
    // A slide can hide the shapes of its layout and master together, a layout just those of its
    // master. Placeholders of both are left out, as they don't show on the slide.
    if (CustomLayout* layout = slide.layout(); layout && slide.displayMasterShapes() == TriTrue) {
        if (layout->master() && layout->displayMasterShapes() == TriTrue)
            addShapeRange(layout->master()->shapes().range(), true);
        addShapeRange(layout->shapes().range(), true);
    }
    addShapeRange(slide.shapes().range(), false);
}

void KBeautifyColorShapes::addShapeRange(const ShapeRange& range, bool skipPlaceholders)
{
    for (Shape* shape : range) {
        // Groups get no box of their own; their members take their place in the order.
        if (shape->type() == ShapeType::Group)
            addShapeRange(shape->groupItems(), skipPlaceholders);
        else if (!skipPlaceholders || !shape->isPlaceholder())
            addBox(*shape, rectangleOf(*shape));
    }
}

void KBeautifyColorShapes::addBox(Shape& shape, const QRect& rectangle)
{
    // Searched from the front, so the topmost box that holds the centre is found, even if the new
    // shape reaches beyond it. Where none does, the background at the front of the deque stands
    // in.
    const auto holder = std::find_if(m_boxes.rbegin(), m_boxes.rend(), [&](const ColorShapeBox& box) {
        return box.rectangle.contains(rectangle.center());
    });
    ColorShapeBox* under = holder != m_boxes.rend() ? &*holder : m_boxes.empty() ? nullptr : &m_boxes.front();
    // The links and m_boxOfShape point into the deque, which works because push_back on a deque
    // doesn't move its elements. A vector would leave them dangling when it grows.
    m_boxes.push_back({&shape, rectangle, under});
    m_boxOfShape.insert(&shape, &m_boxes.back());
}

// Designs tell whether their pictures are dark. The page's own can be looked at.
QColor KBeautifyColorShapes::pictureColor(Shape& shape) const
{
    const QString isDark = shape.isBackground() ? m_slide.tags().value(TagKey::slideDarkOrLight)
                                                : shape.tags().value(QStringLiteral("OVO_VQ_UNIT_BK_DARK_LIGHT"));
    if (isDark.isEmpty())
        return shape.isBackground() ? SlideGrounds(m_slide, SlideGrounds::PageAlone)
                                          .behind({QPointF(), m_slide.size()})
                                          .value_or(QColor())
                                    : QColor();
    return isDark == u'1' ? Qt::black : Qt::white;
}

QColor KBeautifyColorShapes::fillColor(ColorShapeBox* box)
{
    if (!box)
        return Qt::white;
    if (box->fillColor.isValid())
        return box->fillColor;
    const drawing::Fill fill = box->shape->fill();
    if (box->shape->drawing().isPicture() || fill.kind() == FillType::Picture)
        return box->fillColor = pictureColor(*box->shape);
    if (!fill)
        return box->fillColor = fillColor(box->under);
    // Gradients and other kinds have no single colour. The invalid result makes transparent shapes
    // above them invalid too.
    if (fill.kind() != FillType::Solid && fill.kind() != FillType::Pattern)
        return {};
    const QColor own(fill.color().toRgb(m_slide.themeAgent().interpreter()));
    if (fill.transparency() <= 0)
        return box->fillColor = own;
    // The recursion ends because a box can lie only on one that was added before it. If the colour
    // below can't be told, nothing is kept and the next call tries again.
    const QColor under = fillColor(box->under);
    if (under.isValid())
        box->fillColor = BEAUTIFYDOCUMENT::blendOverBackground(float(fill.transparency()), own, under);
    return box->fillColor;
}

QColor KBeautifyColorShapes::colorUnderShape(const Shape& shape)
{
    const ColorShapeBox* box = m_boxOfShape.value(&shape);
    return box && box->under ? fillColor(box->under) : QColor();
}

bool KBeautifyColorShapes::isFilledLikeGround(const Shape& shape)
{
    ColorShapeBox* box = m_boxOfShape.value(&shape);
    if (!box || !box->under || shape.fill().kind() != FillType::Solid)
        return false;
    const QColor ground = fillColor(box->under);
    const QColor own = fillColor(box);
    return ground.isValid() && own.isValid() && BEAUTIFYDOCUMENT::isNearlySameColor(own, ground);
}

void KBeautifyColorShapes::paint()
{
    m_picture = drawing::paintSlide(m_slide, (m_slide.size() * pixelsPerPoint).toSize(), {.paintsText = false});
    for (ColorShapeBox& box : m_boxes) {
        const drawing::Fill fill = box.shape->fill();
        // Just an opaque solid fill at a multiple of 90 degrees counts as hiding what is behind
        // it; at 30 degrees it wouldn't fill the rectangle that is taken away for it.
        box.hidesGround =
            fill.kind() == FillType::Solid && fill.transparency() <= 0 && std::fmod(box.shape->rotation(), 90) == 0;
    }
}

// What plain shapes in front of it hide says nothing about its ground.
QRegion KBeautifyColorShapes::visiblePart(const Shape& shape, const QRect& area) const
{
    const QTransform toPixels = QTransform::fromScale(pixelsPerPoint, pixelsPerPoint);
    QRegion visible = area;
    // From the front back to the shape itself, so neither it nor what lies behind it is taken
    // away.
    for (auto box = m_boxes.rbegin(); box != m_boxes.rend() && box->shape != &shape; ++box)
        if (box->hidesGround)
            visible -= toPixels.mapRect(QRectF(box->rectangle)).toAlignedRect();
    // If nothing is left to see, the whole area is judged after all, so the result is never empty
    // for a filled area.
    return visible.isEmpty() ? QRegion(area) : visible;
}

QColor KBeautifyColorShapes::colorUnderText(const Shape& shape)
{
    constexpr double twipsPerPoint = 20;
    if (m_picture.isNull())
        paint();
    // From twips straight to pixels: 1500 twips are 75 points and so 100 pixels.
    const double scale = pixelsPerPoint / twipsPerPoint;
    const QRectF pixels = QTransform::fromScale(scale, scale).mapRect(drawing::CalcOutRect(shape.drawing()));
    // Cut to the picture, because dominantColor reads pixels without checking their place. A shape
    // that lies wholly off the slide ends with an empty area and an invalid colour.
    const QRect area = wholeNumbers(pixels) & m_picture.rect();
    return area.isEmpty() ? QColor() : dominantColor(m_picture, visiblePart(shape, area));
}
