/*
 * Splits a slide into a ground picture and a stack of layers, then puts them together for each
 * frame with the looks of that moment. The constructor walks the shapes from bottom to top,
 * gathers neighbours that don't move into one picture and cuts each animated shape out through
 * cut(), in parts where paragraphs or the ground have targets of their own. paint() then goes
 * through the layers in the same order. A cut keeps its picture and, where possible, the function
 * that painted it, for sharp painting at rest. Slide, script and shapes are only referred to and
 * must outlive the object.
 */
#include "host/animation/slidelayers.h"

#include "host/animation/runningnumber.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QPainter>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace animation
{

namespace
{

constexpr double twipsPerPoint = 20;

void setHints(QPainter& painter)
{
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
}

drawing::KDrawingEnvParam environmentOf(_Slide& slide)
{
    drawing::KDrawingEnvParam environment;
    environment.themeAgent = &slide.themeAgent();
    environment.page = &slide;
    return environment;
}

// The part of an image that isn't transparent.
QRect usedPart(const QImage& image)
{
    const int width = image.width();
    const auto row = [&](int y) { return reinterpret_cast<const QRgb*>(image.constScanLine(y)); };
    const auto isUsed = [](QRgb pixel) { return pixel != 0; };
    int left = width;
    int right = -1;
    int top = -1;
    int bottom = -1;
    for (int y = 0; y < image.height(); ++y) {
        const QRgb* pixels = row(y);
        const auto first = std::find_if(pixels, pixels + width, isUsed);
        if (first == pixels + width)
            continue;
        const QRgb* last = pixels + width - 1;
        // Needs no bound, as the search from the left has already found a used pixel in this row.
        while (!isUsed(*last))
            --last;
        left = std::min(left, int(first - pixels));
        right = std::max(right, int(last - pixels));
        top = top < 0 ? y : top;
        bottom = y;
    }
    // Both corners belong to the rectangle: used pixels at (3, 2) and (7, 5) give 5 by 4 pixels.
    // An empty image gives an empty rectangle.
    return right < 0 ? QRect() : QRect(QPoint(left, top), QPoint(right, bottom));
}

// Fills and lines of a shape and its members in given colours.
class Recoloured : public drawing::DelegateRubberRenderChildModel
{
public:
    // The base gets the bare pointer before the member takes ownership; the object behind it stays
    // the same and lives as long as this model. A colour without a value leaves the shape's own
    // fill or line.
    Recoloured(std::unique_ptr<drawing::ShapeVisual> source, const std::optional<QColor>& fill,
               const std::optional<QColor>& line)
        : DelegateRubberRenderChildModel(source.get())
        , m_owned(std::move(source))
        , m_fill(fill)
        , m_line(line)
    {
    }

    drawing::FillFetcher fillFetcher(const drawing::KDrawingEnvParam& environment) const override
    {
        const drawing::FillFetcher own = DelegateRubberRenderChildModel::fillFetcher(environment);
        return m_fill ? drawing::FillFetcher(own.interpreter(),
                                             drawing::Fill::solid(drawing::Color::fromQColor(*m_fill, true)))
                      : own;
    }
    drawing::OutlineFetcher outlineFetcher(const drawing::KDrawingEnvParam& environment) const override
    {
        const drawing::OutlineFetcher own = DelegateRubberRenderChildModel::outlineFetcher(environment);
        if (!m_line)
            return own;
        // Only the fill of the line is replaced in this copy; its other properties stay as they
        // were.
        drawing::Outline outline = own.outline();
        outline.setFill(drawing::Fill::solid(drawing::Color::fromQColor(*m_line, true)));
        return drawing::OutlineFetcher(own.interpreter(), outline);
    }
    std::unique_ptr<ShapeVisual> childModel(drawing::AbstractShape& child) const override
    {
        // Wrapping each member again carries the colours down through nested groups.
        return std::make_unique<Recoloured>(DelegateRubberRenderChildModel::childModel(child), m_fill, m_line);
    }

private:
    std::unique_ptr<drawing::ShapeVisual> m_owned;
    std::optional<QColor> m_fill;
    std::optional<QColor> m_line;
};

// Paints into a transparent image as large as the device and under the same transform, then lets
// the colour replace what was painted, weighted by its alpha: a half covered pixel on the edge of
// a letter gets the colour at half strength. The result goes back pixel for pixel, hence the reset
// transform. If the image can't be created, nothing is painted.
void paintInColour(QPainter& painter, const QColor& colour, const std::function<void(QPainter&)>& paint)
{
    QImage image(painter.device()->width(), painter.device()->height(), QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        return;
    image.fill(0);
    QPainter text(&image);
    setHints(text);
    text.setTransform(painter.transform());
    paint(text);
    text.resetTransform();
    text.setCompositionMode(QPainter::CompositionMode_SourceIn);
    text.fillRect(image.rect(), colour);
    text.end();
    const drawing::PainterStateGuard guard(painter);
    painter.resetTransform();
    painter.drawImage(0, 0, image);
}

// Where a paragraph stands on the page, with its bullet: whole lines, as wide as they like.
QPainterPath areaOf(const Shape& shape, int paragraph)
{
    constexpr double far = 20000; // twips
    const text::TextBody& body = *shape.drawing().textBody();
    const text::TextLayout& layout = body.layout();
    const text::TextSpan span = body.paragraph(paragraph);
    QRectF lines;
    // Begins at the line that holds the paragraph's first character and ends before the first line
    // past it: for a start of 10 and a length of 5, a line starting at 13 counts and one starting
    // at 15 doesn't. The shape must have a text body.
    for (int line = layout.lineAt(span.start); line < layout.lineCount(); ++line) {
        if (layout.line(line).start >= span.start + span.length)
            break;
        lines |= layout.lineRectangle(line);
    }
    if (layout.isVertical())
        lines.adjust(0, -far, 0, far);
    else
        lines.adjust(-far, 0, far, 0);
    QTransform toPage;
    const QRectF own = shape.drawing().frame().boundingRectangle(&toPage);
    QPainterPath area;
    // The lines are measured from the corner of the frame, so they are shifted there before the
    // frame's transform takes them to the page.
    area.addPolygon(toPage.map(QPolygonF(lines.translated(own.topLeft()))));
    area.closeSubpath();
    return area;
}

// What a wipe or wheel shows so far, of a rectangle.
QPainterPath revealed(const QRectF& area, const Look::Filter& filter)
{
    QPainterPath path;
    const double shown = std::clamp(filter.shown, 0.0, 1.0);
    const auto part = [&](double left, double top, double right, double bottom) {
        path.addRect(QRectF(QPointF(area.left() + left * area.width(), area.top() + top * area.height()),
                            QPointF(area.left() + right * area.width(), area.top() + bottom * area.height())));
    };
    // What goes is wiped away from the same side where what comes begins.
    const bool fromStart = filter.comes;
    // With a quarter shown, what comes fills the left quarter, and what goes has only its right
    // quarter left.
    if (filter.name == QLatin1String("wipe(left)"))
        fromStart ? part(0, 0, shown, 1) : part(1 - shown, 0, 1, 1);
    else if (filter.name == QLatin1String("wipe(right)"))
        fromStart ? part(1 - shown, 0, 1, 1) : part(0, 0, shown, 1);
    else if (filter.name == QLatin1String("wipe(up)"))
        fromStart ? part(0, 0, 1, shown) : part(0, 1 - shown, 1, 1);
    else if (filter.name.startsWith(QLatin1String("wipe")))
        fromStart ? part(0, 1 - shown, 1, 1) : part(0, 0, 1, shown);
    else { // a wheel with some spokes, clockwise from the top
        // The digit after "wheel(" is the number of spokes; if it can't be read, it counts as 0
        // and is raised to 1.
        const int spokes = std::clamp(filter.name.midRef(6, 1).toInt(), 1, 8);
        // The full diagonal as radius reaches past the corners, so a finished wheel covers the
        // whole rectangle.
        const double radius = std::hypot(area.width(), area.height());
        const QRectF circle(area.center() - QPointF(radius, radius), QSizeF(2 * radius, 2 * radius));
        for (int spoke = 0; spoke < spokes; ++spoke) {
            // Angles start at the right and grow anticlockwise, so 90 is the top and a negative
            // sweep runs clockwise. With four spokes half shown, the first sector of what comes
            // runs from 90 to 45 degrees; for what goes it runs from 45 to 0, the half not yet
            // wiped away.
            const double begin = 90 - 360.0 / spokes * (spoke + (fromStart ? 0 : 1 - shown));
            path.moveTo(area.center());
            path.arcTo(circle, begin, -360.0 / spokes * shown);
            path.closeSubpath();
        }
    }
    return path;
}

bool isPlayed(const QString& filter)
{
    // Filters with other names are shown as a fade by paintCut().
    return filter.startsWith(QLatin1String("wipe")) || filter.startsWith(QLatin1String("wheel"));
}

} // namespace

// The running number of one layer with the picture of the digits last shown, so that frames with
// the same digits reuse it. The function kept in the cut refers to this object, which therefore
// lives on the heap and stays put when its layer is moved.
class SlideLayers::Count
{
public:
    explicit Count(Shape& shape)
        : number(shape)
    {
    }
    RunningNumber number;
    QString text;
    Cut cut;
};

SlideLayers::SlideLayers(_Slide& slide, const EffectScript& script, const QSize& pixels)
    : m_slide(slide)
    , m_script(script)
    , m_size(pixels)
{
    const QSizeF page = slide.size() * twipsPerPoint;
    // A page of 960 by 540 points is 19200 by 10800 twips; on 1920 by 1080 pixels that makes 0.1
    // pixels for each twip.
    m_scale = QSizeF(pixels.width() / page.width(), pixels.height() / page.height());
    m_scratch = QImage(pixels, QImage::Format_ARGB32_Premultiplied);
    if (m_scratch.isNull())
        return;

    const ovpt::PixelAllowance allowance(m_size);
    std::vector<Shape*> still;
    const auto paintStill = [this, &still](QPainter& painter) {
        for (const Shape* shape : still)
            drawing::DefaultRenderModel(shape->drawing()).draw(painter, environmentOf(m_slide));
    };
    drawing::KDrawingEnvParam withoutShapes;
    withoutShapes.paintsOwnShapes = false;
    m_ground = drawing::paintSlide(slide, pixels, withoutShapes);
    const auto closeStill = [&] {
        if (still.empty())
            return;
        // Shapes below the first animated one go straight into the ground, later ones get a layer
        // of their own to stay above what moves. Of A, B, C and D with only C animated, A and B
        // join the ground, C is a layer and D another.
        if (m_layers.empty()) {
            QPainter painter(&m_ground);
            setHints(painter);
            painter.scale(m_scale.width(), m_scale.height());
            paintStill(painter);
        } else {
            Layer layer;
            layer.all = cut(paintStill);
            // The function refers to the local list, which is emptied next and gone after the
            // constructor; only the picture may be kept.
            layer.all.paint = nullptr;
            m_layers.push_back(std::move(layer));
        }
        still.clear();
    };
    for (Shape* shape : slide.shapes().range()) {
        Layer layer;
        for (int target = 0; target < int(script.targets.size()); ++target) {
            if (script.targets[size_t(target)].shape != shape)
                continue;
            const int part = script.targets[size_t(target)].part;
            // From 0 on, the part is the index of a paragraph; otherwise it means the whole shape
            // or its ground. One shape can have several targets, and all of them meet in one
            // layer.
            if (part >= 0)
                layer.paragraphs.push_back(target);
            else
                (part == Target::Whole ? layer.whole : layer.ground) = target;
            layer.shape = shape;
        }
        if (!layer.shape) {
            still.push_back(shape);
            continue;
        }
        // What has gathered so far lies below this shape and must enter the stack before it.
        closeStill();
        if (layer.paragraphs.empty() && layer.ground < 0)
            layer.all = cut(
                [this, shape](QPainter& painter) {
                    drawing::DefaultRenderModel(shape->drawing()).draw(painter, environmentOf(m_slide));
                },
                shape);
        else
            cutParts(layer);
        m_layers.push_back(std::move(layer));
    }
    closeStill();
}

SlideLayers::~SlideLayers() = default;

SlideLayers::Cut SlideLayers::cut(Paint paint, const Shape* shape)
{
    const QRect page({}, m_size);
    QRect area = page;
    if (shape) {
        constexpr double room = 0.2; // for what reaches beyond its frame
        const QRectF frame =
            QTransform::fromScale(m_scale.width(), m_scale.height()).mapRect(drawing::CalcOutRect(shape->drawing()));
        // A margin in pixels: a frame 100 wide and 50 high gets 0.2 * 100 + 20 = 40 on each side.
        const double margin = room * std::max(frame.width(), frame.height()) + 20;
        const QRect reach = frame.adjusted(-margin, -margin, margin, margin).toAlignedRect();
        // A shape that reaches over the edge is painted in an area of its own, so that it is
        // complete when it moves onto the page. Beyond three times the page in either direction
        // the area falls back to the page, which limits the memory used.
        if (!page.contains(frame.toAlignedRect()) && reach.width() <= 3 * page.width() &&
            reach.height() <= 3 * page.height())
            area = reach;
    }
    QImage beside;
    if (area != page)
        beside = QImage(area.size(), m_scratch.format());
    // The scratch image serves all cuts of page size and is the fallback when the other image
    // can't be created. It still holds the last cut, so it has to be cleared.
    QImage& image = beside.isNull() ? m_scratch : beside;
    if (beside.isNull())
        area = page;
    image.fill(0);
    QPainter painter(&image);
    setHints(painter);
    // Set before the scale, so the shift is in pixels.
    painter.translate(-area.topLeft());
    painter.scale(m_scale.width(), m_scale.height());
    paint(painter);
    painter.end();
    const QRect used = usedPart(image);
    // The copy is independent of the scratch image, which the next cut overwrites. With the area
    // at (1860, 460) and the first used pixel at (35, 38) in it, the cut stands at (1895, 498). If
    // nothing was painted, the image is null and paintCut() skips it.
    return {used.isEmpty() ? QImage() : image.copy(used), area.topLeft() + used.topLeft(), std::move(paint)};
}

void SlideLayers::cutParts(Layer& layer)
{
    Shape* shape = layer.shape;
    layer.body = cut(
        [this, shape](QPainter& painter) {
            drawing::KDrawingEnvParam environment = environmentOf(m_slide);
            environment.paintsText = false;
            drawing::DefaultRenderModel(shape->drawing()).draw(painter, environment);
        },
        shape);
    // The list of texts then stays empty even if there are paragraph targets; paintLayer() goes by
    // the texts and so paints the body alone.
    if (!shape->drawing().textBody())
        return;
    QPainterPath others;
    others.addRect(QRectF(QPointF(), m_slide.size() * twipsPerPoint).adjusted(-20000, -20000, 20000, 20000));
    for (const int target : layer.paragraphs) {
        const QPainterPath area = areaOf(*shape, m_script.targets[size_t(target)].part);
        // Taking each animated paragraph out of the clip leaves the text that stays, so no
        // paragraph is painted in two cuts.
        others -= area;
        layer.texts.push_back(cut(
            [shape, area](QPainter& painter) {
                // Intersecting matters when paintCut() calls this again at rest: replacing the
                // clip would undo a wipe already set there.
                painter.setClipPath(area, Qt::IntersectClip);
                drawing::paintShapeText(painter, shape->drawing());
            },
            shape));
    }
    layer.otherText = cut(
        [shape, others](QPainter& painter) {
            painter.setClipPath(others, Qt::IntersectClip);
            drawing::paintShapeText(painter, shape->drawing());
        },
        shape);
}

void SlideLayers::paint(QPainter& painter, const std::vector<Look>& looks, bool atRest)
{
    const ovpt::PixelAllowance allowance(m_size);
    const drawing::PainterStateGuard guard(painter);
    setHints(painter);
    painter.drawImage(0, 0, m_ground);
    // From bottom to top, as the constructor stacked them. The looks are found by target index, so
    // there must be one for each target of the script.
    for (Layer& layer : m_layers) {
        if (layer.shape)
            paintLayer(painter, layer, looks, atRest);
        else
            painter.drawImage(layer.all.at, layer.all.image);
    }
}

void SlideLayers::paintLayer(QPainter& painter, Layer& layer, const std::vector<Look>& looks, bool atRest)
{
    const auto paintPart = [&](const Cut& part, int target) {
        if (target >= 0)
            paintCut(painter, part, m_script.targets[size_t(target)], looks[size_t(target)], atRest);
        else
            painter.drawImage(part.at, part.image);
    };
    if (layer.paragraphs.empty() && layer.ground < 0) {
        const Look& look = looks[size_t(layer.whole)];
        // A running number goes before colours: while a look counts, its colours aren't applied.
        const Cut& seen = look.counted                          ? countedCut(layer, look)
                          : look.fill || look.line || look.text ? colouredCut(layer, look)
                                                                : layer.all;
        paintPart(seen, layer.whole);
        return;
    }
    if (layer.whole >= 0 && !looks[size_t(layer.whole)].isVisible)
        return;
    // The body follows the target of the ground if there is one, else that of the whole shape;
    // with neither it is drawn as it stands. The remaining text follows the whole shape, and each
    // paragraph below its own target.
    paintPart(layer.body, layer.ground >= 0 ? layer.ground : layer.whole);
    paintPart(layer.otherText, layer.whole);
    for (size_t i = 0; i < layer.texts.size(); ++i) {
        const int target = layer.paragraphs[i];
        const Look& look = looks[size_t(target)];
        if (!look.text) {
            paintPart(layer.texts[i], target);
            continue;
        }
        // A copy, whose pixels part from the stored ones as soon as a painter opens on it, so the
        // layer keeps its own colour for later frames.
        Cut coloured = layer.texts[i];
        QPainter text(&coloured.image);
        text.setCompositionMode(QPainter::CompositionMode_SourceIn);
        text.fillRect(coloured.image.rect(), *look.text);
        text.end();
        // Without this, paintCut() could paint the text again at rest in its old colour.
        coloured.paint = nullptr;
        paintPart(coloured, target);
    }
}

void SlideLayers::paintCut(QPainter& painter, const Cut& cut, const Target& target, const Look& look, bool atRest) const
{
    if (!look.isVisible || look.opacity <= 0 || cut.image.isNull())
        return;
    const drawing::PainterStateGuard guard(painter);
    painter.setOpacity(painter.opacity() * look.opacity);
    const bool isInPlace = look.isInPlace(target);
    if (!isInPlace) {
        const auto onPage = [&](const QPointF& part) {
            return QPointF(part.x() * m_size.width(), part.y() * m_size.height());
        };
        // A horizontal line has no height to divide by; such a side keeps its scale of 1.
        const auto factor = [](double now, double own) { return own > 0 ? now / own : 1; };
        const double own = target.shape->drawing().rotation();
        const QPointF centre = onPage(target.centre);
        // Works on the picture from the last call to the first: its centre goes to the origin, the
        // shape's own rotation is undone, the size changes along the shape's own axes, then both
        // rotations are applied and the centre goes to its new place. Scaling without undoing the
        // rotation would skew a turned shape.
        painter.translate(onPage(look.centre));
        painter.rotate(own + look.rotation);
        painter.scale(factor(look.size.width(), target.size.width()), factor(look.size.height(), target.size.height()));
        painter.rotate(-own);
        painter.translate(-centre);
    }
    for (const Look::Filter& filter : look.filters) {
        // The clip is set under the transform above, so a wipe moves and turns with the shape. It
        // spans the painted pixels, not the frame, and several filters narrow each other.
        if (isPlayed(filter.name))
            painter.setClipPath(revealed(QRectF(cut.at, cut.image.size()), filter), Qt::IntersectClip);
        else
            painter.setOpacity(painter.opacity() * filter.shown);
    }
    // In place the picture already has the right pixels, and in motion drawing it is quicker than
    // painting the shape. Only what rests moved, turned or resized is painted anew, since a
    // transformed picture would look blurred.
    if (isInPlace || !atRest || !cut.paint) {
        painter.drawImage(cut.at, cut.image);
        return;
    }
    painter.scale(m_scale.width(), m_scale.height());
    cut.paint(painter);
}

const SlideLayers::Cut& SlideLayers::colouredCut(Layer& layer, const Look& look)
{
    const auto key = [](const std::optional<QColor>& colour) {
        return colour ? std::optional(colour->rgba()) : std::nullopt;
    };
    const std::array<std::optional<QRgb>, 3> colours{key(look.fill), key(look.line), key(look.text)};
    // Only the latest colours are kept: a running colour change paints anew for each new value, a
    // steady one reuses the cut. The stored colours start out empty and the caller comes here with
    // at least one set, so the first call does paint.
    if (colours == layer.colours)
        return layer.coloured;
    layer.colours = colours;
    Shape* shape = layer.shape;
    layer.coloured = cut(
        [this, shape, look](QPainter& painter) {
            drawing::KDrawingEnvParam environment = environmentOf(m_slide);
            // Text in a new colour is left out of the shape and painted over it on its own. A
            // group paints its members' text along with them, in their own colours.
            const bool hasOwnText = look.text && !shape->drawing().isGroup();
            environment.paintsText = !hasOwnText;
            Recoloured(std::make_unique<drawing::DefaultRenderModel>(shape->drawing()), look.fill, look.line)
                .draw(painter, environment);
            if (hasOwnText)
                paintInColour(painter, *look.text,
                              [&](QPainter& text) { drawing::paintShapeText(text, shape->drawing()); });
        },
        shape);
    layer.coloured.paint = nullptr; // the colour is mixed in pixels
    return layer.coloured;
}

const SlideLayers::Cut& SlideLayers::countedCut(Layer& layer, const Look& look)
{
    if (!layer.count)
        layer.count = std::make_unique<Count>(*layer.shape);
    Count& count = *layer.count;
    const QString text = count.number.textAt(*look.counted);
    // There is no number to run, so the shape is shown as it is.
    if (text.isNull())
        return layer.all;
    // Painted only when the digits change: a "10" counted up from 0 needs at most 11 pictures,
    // however many frames there are. The digits must be in the copy before cut(), which paints at
    // once.
    if (text != count.text) {
        count.text = text;
        count.number.show(text);
        count.cut = cut([this, &count](QPainter& painter) { count.number.paint(painter, environmentOf(m_slide)); },
                        layer.shape);
    }
    return count.cut;
}

} // namespace animation
