/*
 * Measures shapes and their texts and converts between twips, points, pixels and page units.
 * Rectangles of drawn shapes and text bodies come in twips and leave in points, while those of the
 * object model are taken as they are. The rotation helpers serve the frames as they are seen on
 * the page, and the coverage tests compare areas, with lines given a thickness first. Nothing here
 * changes a shape; only rectangles passed in for the purpose are written.
 */
#include "zenpando/document/shapes/shape_geometry.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/fillformat.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"
#include "host/text/textlayout.h"

#include <QtMath>

#include <algorithm>
#include <cmath>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr double pointsPerInch = 72;
// Lengths below this count as zero, since computed ones seldom come out as exactly 0.
constexpr double nothing = 1e-12;

double area(const QRectF& rectangle)
{
    return rectangle.width() * rectangle.height();
}

// A horizontal or vertical line has no area. With a side of 1 it can be intersected and divided by
// like any other rectangle.
QRectF withLength(QRectF rectangle)
{
    if (rectangle.width() <= 0)
        rectangle.setWidth(1);
    if (rectangle.height() <= 0)
        rectangle.setHeight(1);
    return rectangle;
}

bool liesOnItsSide(double degrees)
{
    // The inner remainder may be negative, hence the added 360. -90 becomes 270 and then 90, which
    // lies on its side; 315 becomes 135, which no longer does. 45 itself still counts.
    const double turned = std::fmod(std::fmod(degrees, 360) + 360, 180);
    return turned >= 45 && turned < 135;
}

// Placeholders for anything but text show an icon or what was put into them.
bool isPlaceholderForText(const Shape& shape)
{
    switch (PlaceholderType(shape.placeholderType())) {
    case PlaceholderType::Title:
    case PlaceholderType::Body:
    case PlaceholderType::CenterTitle:
    case PlaceholderType::Subtitle:
    case PlaceholderType::VerticalTitle:
    case PlaceholderType::VerticalBody:
    case PlaceholderType::Header:
    case PlaceholderType::Footer:
        return true;
    default:
        return false;
    }
}

} // namespace

QRectF twipsRectToPixels(const PixelMapping& mapping, const QRectF& twips)
{
    constexpr double twipsPerInch = 1440;
    // Scaled twips per inch become pixels: 1440 twips at a resolution of 96 and scale 1 give 96.
    // The offset is already in pixels and shifts the position only, never the size.
    const double factorX = mapping.resolutionX * mapping.scaleX / twipsPerInch;
    const double factorY = mapping.resolutionY * mapping.scaleY / twipsPerInch;
    return {twips.x() * factorX + mapping.offsetX, twips.y() * factorY + mapping.offsetY, twips.width() * factorX,
            twips.height() * factorY};
}

bool rectCoverageExceeds(const QRectF& outer, QRectF inner, double ratio)
{
    if (outer.isEmpty())
        return false;
    inner = withLength(inner);
    // The share of the inner rectangle that lies within the outer one. If exactly half of it does,
    // a ratio of 0.5 is not exceeded.
    return area(outer & inner) / area(inner) > ratio;
}

bool rectFillExceeds(const QRectF& first, QRectF second, double ratio)
{
    // The other way round: the share of the first rectangle that the second one covers. An empty
    // first one is ruled out before the division.
    return !first.isEmpty() && area(first & withLength(second)) / area(first) > ratio;
}

QRectF shapeRectF(Shape* shape)
{
    return shape ? QRectF(shape->left(), shape->top(), shape->width(), shape->height()) : QRectF();
}

HRESULT shapeTextRect(Shape* shape, TextRectMode mode, QRectF* out)
{
    if (!shape || shape->isFree() || !out)
        return E_FAIL;
    // Text without a visible fill or line is seen only where its words are, so their bounds stand
    // in for the frame.
    if (mode == TextRectMode::TextOrTurned && isPlainTextShape(shape)) {
        *out = shapeTextBounds(shape);
        return S_OK;
    }
    *out = shapeRectF(shape);
    const float rotation = shape->rotation();
    // A half turn about its own centre leaves a rectangle's bounds as they were, so only other
    // angles need the corners.
    if (mode != TextRectMode::Plain && rotation != 0 && rotation != 180)
        *out = rotatedRectBounds(*out, rotation, out->center());
    return S_OK;
}

// True for words that stand on the page with neither fill nor line around them. Placeholders count
// only if they are meant for text.
bool isPlainTextShape(Shape* shape)
{
    if (!shape)
        return false;
    const ShapeType type = shape->type();
    if (type != ShapeType::AutoShape && type != ShapeType::Freeform && type != ShapeType::TextBox &&
        !(type == ShapeType::Placeholder && isPlaceholderForText(*shape)))
        return false;
    return shape->hasTextFrame() == TriTrue && shape->textFrame().hasText() == TriTrue &&
           shape->fillFormat().visible() == TriFalse && shape->lineFormat().visible() == TriFalse;
}

QRectF seenFrame(Shape& shape)
{
    QRectF rect;
    // The rectangle is not filled in on failure, so the plain frame takes its place.
    return failed(shapeTextRect(&shape, TextRectMode::TextOrTurned, &rect)) ? shape.frame() : rect;
}

QVector<QPointF> rotatedRectCorners(const QRectF& rectangle, double degrees, const QPointF& centre, float factorX,
                                    float factorY)
{
    // The factors apply before the turn, so the centre has to be given in scaled units already.
    const double left = rectangle.left() * factorX;
    const double top = rectangle.top() * factorY;
    const double right = rectangle.right() * factorX;
    const double bottom = rectangle.bottom() * factorY;
    // Bottom left, top left, top right, bottom right; the order stays the same after turning.
    QVector<QPointF> corners = {{left, bottom}, {left, top}, {right, top}, {right, bottom}};
    if (degrees == 0)
        return corners;
    const double cosine = std::cos(qDegreesToRadians(degrees));
    const double sine = std::sin(qDegreesToRadians(degrees));
    for (QPointF& corner : corners) {
        const QPointF arm = corner - centre;
        // As y grows downwards, positive degrees turn clockwise: at 90 degrees an arm of (1, 0)
        // becomes (0, 1).
        corner = centre + QPointF(arm.x() * cosine - arm.y() * sine, arm.y() * cosine + arm.x() * sine);
    }
    return corners;
}

QRectF rotatedRectBounds(const QRectF& rectangle, double degrees, const QPointF& centre, float factorX, float factorY)
{
    const QVector<QPointF> corners = rotatedRectCorners(rectangle, degrees, centre, factorX, factorY);
    // Given a braced list, minmax returns values and not references, so the results outlive the
    // list.
    const auto [left, right] = std::minmax({corners[0].x(), corners[1].x(), corners[2].x(), corners[3].x()});
    const auto [top, bottom] = std::minmax({corners[0].y(), corners[1].y(), corners[2].y(), corners[3].y()});
    return {left, top, right - left, bottom - top};
}

QRectF drawingShapeRect(drawing::AbstractShape* shape, bool viaTransform)
{
    if (!shape || shape->isFree())
        return {};
    QRectF rectangle = shape->frame().anchorRectangle();
    if (viaTransform) {
        QTransform toPage;
        // This call also fills the transform that the next line needs. Only the centre is mapped
        // to the page; the size remains that of the shape's own rectangle.
        rectangle = shape->frame().boundingRectangle(&toPage);
        rectangle.moveCenter(toPage.map(rectangle.center()));
    }
    rectangle = rectTwipsToPoints(rectangle);
    if (!liesOnItsSide(shape->rotation()))
        return rectangle;
    // Width and height change places about the centre. A frame of 100 by 40 at (0, 0) becomes 40
    // by 100 at (30, -30). Whole numbers result only here, with fractions cut off towards zero.
    const QPointF centre = rectangle.center();
    const QSizeF size = rectangle.size().transposed();
    return QRect(int(centre.x() - size.width() / 2), int(centre.y() - size.height() / 2), int(size.width()),
                 int(size.height()));
}

bool getTextBodyRects(drawing::AbstractShape* shape, QRectF* frameRect, QRectF* textRect)
{
    const text::TextBody* body = getShapeTextBody(shape);
    if (!body)
        return false;
    *frameRect = rectTwipsToPoints(body->outerRectangle());
    *textRect = rectTwipsToPoints(body->textRectangle());
    return true;
}

QRectF adjustedShapeRect(drawing::AbstractShape* shape, const QString& text, int shapeType, bool wholeShape)
{
    QRectF rectangle = drawingShapeRect(shape);
    QRectF frameRect;
    QRectF textRect;
    // The text passed in matters only by being empty or not; the words measured are those of the
    // body. Its rectangle is relative to the shape and is moved to the shape's corner.
    if (!wholeShape && !text.isEmpty() && ShapeType(shapeType) != ShapeType::Freeform &&
        getTextBodyRects(shape, &frameRect, &textRect))
        rectangle = textRect.translated(rectangle.topLeft());
    // A line gets a thickness of 1, but a rectangle without either side stays empty.
    const bool hasWidth = std::abs(rectangle.width()) > nothing;
    const bool hasHeight = std::abs(rectangle.height()) > nothing;
    if (hasWidth && !hasHeight)
        rectangle.setHeight(1);
    if (hasHeight && !hasWidth)
        rectangle.setWidth(1);
    return rectangle;
}

QRectF boundsOf(const TextRange& words)
{
    return {words.boundLeft(), words.boundTop(), words.boundWidth(), words.boundHeight()};
}

QRectF shapeTextBounds(Shape* shape)
{
    const TextRange range = shape ? shape->textFrame().textRange() : TextRange();
    return range.isNull() ? QRectF() : boundsOf(range);
}

QRectF shapeWordBounds(const Shape& shape)
{
    const TextRange text = shape.textFrame().textRange();
    const QString letters = text.text();
    const auto isSpace = [](QChar letter) { return letter.isSpace(); };
    const int start = int(std::find_if_not(letters.begin(), letters.end(), isSpace) - letters.begin());
    // The base of the reverse iterator is one past the last visible letter. Two spaces, "two
    // words" and one more space give 2 and 11, so 9 letters. With nothing but spaces the start
    // lies behind the end or level with it, and the result is empty.
    const int end = int(std::find_if_not(letters.rbegin(), letters.rend(), isSpace).base() - letters.begin());
    return start < end ? boundsOf(text.characters(start, end - start)) : QRectF();
}

std::vector<text::TextSpan> linesWithWords(const text::TextBody& body)
{
    const text::TextLayout& layout = body.layout();
    const QString letters = body.text();
    std::vector<text::TextSpan> lines;
    for (int number = 0; number < layout.lineCount(); ++number) {
        const text::TextSpan line = layout.line(number);
        const QString all = letters.mid(line.start, line.length);
        const auto first = std::ranges::find_if_not(all, [](QChar letter) { return letter.isSpace(); });
        // Blank lines are dropped, and the others lose the spaces at both ends. A line that starts
        // at 10 with two spaces, "ab" and a space becomes start 12, length 2, counted from the
        // start of the body.
        if (first != all.end())
            lines.push_back({line.start + int(first - all.begin()), all.trimmed().size()});
    }
    return lines;
}

QTransform shapeToPage(const drawing::AbstractShape& shape)
{
    QTransform toPage;
    shape.frame().boundingRectangle(&toPage);
    // The left factor applies first: from the shape to the page in twips, then to points.
    return toPage * QTransform::fromScale(twipsToPoints(1), twipsToPoints(1));
}

QPainterPath shapeForm(const drawing::AbstractShape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.geometry();
    // An empty path stands for a missing, custom or plain rectangular form. Any other outline is
    // built at the shape's own size and then placed on the page.
    return !form || form->isCustom() || form->geometryType() == drawing::Geometry2D::rectangleType
               ? QPainterPath()
               : shapeToPage(shape).map(form->outlines(shape.frame().boundingRectangle(nullptr).size()).whole());
}

bool textOverflowsFrame(drawing::AbstractShape* shape)
{
    return shape && shape->hasText() && shape->api().textFrame().overflows() == TriTrue;
}

bool shapeCoversSlide(drawing::AbstractShape* shape, double ratio)
{
    const QSizeF page = getOwnerSlideSize(getApiShape(shape));
    // Asks how much of the page the shape covers, not how much of the shape is on the page.
    // Without a valid page size the answer is no.
    return page.isValid() && rectFillExceeds(QRectF(QPointF(0, 0), page), drawingShapeRect(shape), ratio);
}

double lengthToPoints(int unit, double value)
{
    switch (unit) {
    case Inches:
        return value * pointsPerInch;
    case Centimetres:
        return value / 2.54 * pointsPerInch;
    case Millimetres:
        return value / 25.4 * pointsPerInch;
    default:
        return value;
    }
}

HRESULT clampRectToSlideMargins(const AbstractModel* object, QRectF* rectangle, double left, double right, double top,
                                double bottom)
{
    const QSizeF page = getOwnerSlideSize(object);
    if (!page.isValid() || !rectangle)
        return E_FAIL;
    const auto points = [](double centimetres) { return lengthToPoints(Centimetres, centimetres); };
    // The margins come in centimetres: 2.54 on the left and right of a page 720 points wide leave
    // 72 to 648.
    const QRectF allowed =
        QRectF(QPointF(0, 0), page).adjusted(points(left), points(top), -points(right), -points(bottom));
    // Each edge moves by itself, so a rectangle that sticks out is cut, not shifted.
    rectangle->setLeft(std::max(rectangle->left(), allowed.left()));
    rectangle->setRight(std::min(rectangle->right(), allowed.right()));
    rectangle->setTop(std::max(rectangle->top(), allowed.top()));
    rectangle->setBottom(std::min(rectangle->bottom(), allowed.bottom()));
    return S_OK;
}

float slideFitScale(_Presentation* presentation, const QSize& pixels)
{
    constexpr double pointsPerPixel = 0.75;
    const QSizeF page = getSlideSize(presentation);
    if (pixels.isEmpty() || page.isEmpty())
        return 1;
    // The smaller ratio lets the whole slide fit. For a page of 960 by 540 and 1920 by 1200 pixels
    // the ratios are 2 and about 2.2, so the scale is 1.5.
    return float(pointsPerPixel * std::min(pixels.width() / page.width(), pixels.height() / page.height()));
}

} // namespace BEAUTIFYDOCUMENT
