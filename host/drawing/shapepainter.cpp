/*
 * Draws a single shape or a group at its place on a page. Shapes that are left out are dropped
 * first, groups hand each child to a model made by their own model, and any other shape moves the
 * painter from page twips to its own corner. There the content decides the way: table, chart,
 * smart art and stored picture go to their own painters, everything else is drawn as geometry with
 * fill, picture, outline and text. The environment passed along decides about theme, page, prompts
 * and text. Painter changes are undone by guards, which have to stand before the painter is moved.
 */
#include "host/drawing/shapepainter.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/charts/chartpainter.h"
#include "host/drawing/effectpainter.h"
#include "host/drawing/fillpainter.h"
#include "host/drawing/mediacovers.h"
#include "host/drawing/smartartpainter.h"
#include "host/drawing/strokepainter.h"
#include "host/drawing/tablepainter.h"
#include "host/text/textlayout.h"

namespace drawing
{

namespace
{

constexpr double promptOpacity = 0.6;
constexpr double twipsPerPoint = 20;

// Lines that cross each other again and again take time by the square of their number. Long before the bound they
// have covered their whole area; maps and handwriting of any length stay far below it.
void cutScribbles(GeometryOutlines& outlines)
{
    constexpr int fewPoints = 500;
    // The length allowed grows with the box around the path: a box of 1000 by 500 twips gives 250
    // * 1500 = 375000 twips of line.
    constexpr double mostCrossings = 250; // of the path's whole area
    for (GeometryPath& part : outlines.paths) {
        if (part.path.elementCount() <= fewPoints)
            continue;
        const QRectF bounds = part.path.controlPointRect();
        double left = mostCrossings * (bounds.width() + bounds.height());
        QPainterPath start;
        start.setFillRule(part.path.fillRule());
        for (int i = 0; i < part.path.elementCount() && left >= 0; ++i) {
            // Curves come as their control points here, so the copy joins these by straight lines.
            // That roughness only shows in a path that is really cut.
            const QPainterPath::Element point = part.path.elementAt(i);
            if (point.isMoveTo()) {
                start.moveTo(point);
                continue;
            }
            // Horizontal and vertical distance are added, which is never less than the true
            // length. It has to be taken before lineTo moves the current position. Jumps by moveTo
            // cost nothing.
            left -= (QPointF(point) - start.currentPosition()).manhattanLength();
            start.lineTo(point);
        }
        // Only a path that used up its length is replaced, ending with the line that went over.
        // Any other keeps its original elements, curves included.
        if (left < 0)
            part.path = start;
    }
}

bool isEmptyPlaceholder(const AbstractShape& shape)
{
    // On pages of other kinds than slides an empty placeholder does not count as empty, so it is
    // painted there.
    return shape.page().kind() == PageKind::Slide && shape.isPlaceholder() && !placeholder::hasContent(shape.api());
}

// One shape that is no group, in its own coordinates: twips from its top-left corner before rotation.
class SingleShapePainter
{
public:
    // Model and environment are kept as references and must outlive the painter, and the model
    // must have a shape. The agent is looked up through m_shape, which therefore has to stay
    // declared before m_agent.
    SingleShapePainter(const ShapeVisual& model, const QSizeF& size, const KDrawingEnvParam& environment)
        : m_model(model)
        , m_shape(*model.shape())
        , m_size(size)
        , m_environment(environment)
        , m_agent(themeAgentFor(environment, m_shape))
    {
    }

    void paint(QPainter& painter) const
    {
        // The first match wins. Effects are put around a table here, while charts and smart art
        // get the painter directly, without effects from this place. None of these branches goes
        // on to paintText.
        if (m_shape.hasTable())
            paintWithEffects(painter, frame(), m_shape.effects(), m_agent.interpreter(),
                             [this](QPainter& target) { paintTable(target, m_shape, m_agent, m_environment); });
        else if (m_shape.hasChart())
            paintChart(painter, m_shape, m_size, m_agent, m_environment);
        else if (m_shape.hasSmartArt())
            paintSmartArt(painter, m_shape, m_size, m_agent, m_environment);
        else if (const PictureAtomPtr picture = m_shape.storedPicture())
            picture->image().render(painter, frame());
        else
            paintGeometry(painter);
    }

    void paintTextAlone(QPainter& painter) const { paintText(painter); }

private:
    QRectF frame() const { return QRectF(QPointF(), m_size); }

    void paintGeometry(QPainter& painter) const
    {
        // Without a geometry the text is not painted either.
        const std::optional<Geometry2D> geometry = m_shape.geometry();
        if (!geometry)
            return;
        GeometryOutlines outlines = geometry->outlines(m_size);
        // Cut before the bounds are taken and the body is painted, so that both see the same
        // paths.
        cutScribbles(outlines);
        const FillFetcher fill = m_model.fillFetcher(m_environment);
        const OutlineFetcher outline = m_model.outlineFetcher(m_environment);
        // A picture's image is a second fill, laid over the ordinary one, which shows through
        // where the image is transparent.
        const Fill picture = m_shape.isPicture() ? m_shape.picture() : Fill();
        const bool isBare = !fill.fill() && !picture && !outline.outline().isVisible();

        const auto paintBody = [&](QPainter& target) {
            // Fill and outline are finished part by part, so a later part can cover the outline of
            // an earlier one.
            for (const GeometryPath& part : outlines.paths) {
                if (m_shape.showsBackground())
                    paintBackgroundIn(target, part);
                else
                    paintArea(target, part, fill.fill(), fill.interpreter());
                paintArea(target, part, picture, fill.interpreter());
                if (part.stroke && outline.outline().isVisible())
                    paintOutline(target, part.path, outline.outline(), outline.interpreter());
            }
            if (isBare) // a shape without a body of its own throws the shadow of its text
                paintText(target);
        };
        // The outline's width goes from EMU to twips: 12700 / 635 = 20. The bounds grow by all of
        // it on each side, though a centred pen covers only half, here 10.
        const double reach = outline.outline().isVisible() ? outline.outline().width() / emuPerTwip : 0;
        QRectF bounds = frame();
        for (const GeometryPath& part : outlines.paths) // callouts point beyond the frame
            bounds |= part.path.boundingRect();
        bounds.adjust(-reach, -reach, reach, reach);
        paintWithEffects(painter, bounds, m_shape.effects(), fill.interpreter(), paintBody);
        // With a body, the text goes on top and outside the effects. The same flag steers both
        // places, so the text is painted in just one of them.
        if (!isBare)
            paintText(painter);
    }

    void paintArea(QPainter& painter, const GeometryPath& part, const Fill& fill,
                   const SchemeColorInterpreter& interpreter) const
    {
        if (!fill || part.fill == PathFill::None)
            return;
        FillArea area;
        area.path = part.path;
        area.bounds = frame();
        area.mode = part.fill;
        // The path itself is not rotated, since the painter's transform does that. The angle is
        // handed on separately for the fill.
        area.rotation = m_shape.rotation();
        paintFill(painter, area, fill, interpreter);
    }

    // The very part of the page's background that lies behind the shape.
    void paintBackgroundIn(QPainter& painter, const GeometryPath& part) const
    {
        // The page being painted goes before the shape's own page: a layout's shape seen through a
        // slide shows the slide's background.
        SlideBase& page = m_environment.page ? const_cast<SlideBase&>(*m_environment.page) : m_shape.page();
        const Shape* background = Shape::backgroundOf(page);
        if (!background || part.fill == PathFill::None)
            return;
        QTransform toPage;
        const QRectF own = m_shape.frame().boundingRectangle(&toPage);
        // This shift acts before the rotation, so toPage now leads from the shape's corner to the
        // page.
        toPage.translate(own.x(), own.y());
        const PainterStateGuard guard(painter);
        // The painter goes back to page coordinates and the path is mapped forward, so it lands
        // where it was, while the fill spreads over the whole page. For an unrotated shape at
        // (200, 100), the corner (0, 0) becomes (200, 100) and is drawn at the shape's corner
        // again.
        painter.setTransform(toPage.inverted(), true);
        const FillArea area{toPage.map(part.path), QRectF(QPointF(), page.size() * twipsPerPoint), part.fill, 0};
        painter.fillPath(area.path, Qt::white); // the paper below a background that lets it through
        paintFill(painter, area, background->fill(), m_agent.interpreter());
    }

    void paintFrameOfPrompt(QPainter& painter) const
    {
        const PainterStateGuard guard(painter);
        // Width 0 and cosmetic: the line stays one pixel wide at any zoom.
        QPen pen(QColor(0x9a, 0xa0, 0xa6), 0, Qt::DashLine);
        pen.setCosmetic(true);
        painter.setPen(pen);
        painter.setBrush(Qt::NoBrush);
        painter.drawRect(frame());
    }

    // Text is never mirrored: in a flipped shape it stands in the mirrored place, the right way round.
    void paintText(QPainter& painter) const
    {
        if (!m_environment.paintsText)
            return;
        const text::TextBody* body = m_shape.textBody();
        if (!body)
            return;
        const bool isShown = body->hasText() || (body->isPrompt() && body->length() > 1);
        // Real text is laid out for the page being painted. Otherwise the prompt's layout is taken
        // if prompts are wanted, and without either nothing is drawn.
        const text::TextLayout* shown = isShown                       ? &body->layoutOn(m_environment.page)
                                        : m_environment.paintsPrompts ? body->promptLayout()
                                                                      : nullptr;
        if (!shown)
            return;
        if (!isShown) {
            paintFrameOfPrompt(painter);
            // In the shape being typed into, the frame stays but the prompt's words give way.
            if (m_environment.typedShape == &m_shape)
                return;
        }
        const text::TextLayout& layout = *shown;
        const PainterStateGuard guard(painter);
        if (!isShown)
            painter.setOpacity(painter.opacity() * promptOpacity);
        // A negative determinant means mirrored. Two flips together are a half turn and need
        // nothing. The text is mirrored once more about the middle of its frame: with the middle
        // at 300, x = 100 goes to 500, and the frame stays in place.
        if (painter.transform().determinant() < 0) {
            const double middle = layout.frameRectangle().center().x();
            painter.translate(middle, 0);
            painter.scale(-1, 1);
            painter.translate(-middle, 0);
        }
        layout.paint(painter, m_agent);
    }

    static constexpr double emuPerTwip = 635;

    const ShapeVisual& m_model;
    const AbstractShape& m_shape;
    QSizeF m_size;
    const KDrawingEnvParam& m_environment;
    const IThemeAgent& m_agent;
};

void paintMembers(QPainter& painter, const ShapeVisual& model, GroupShape& group, const KDrawingEnvParam& environment)
{
    // Later children lie on top of earlier ones. Their models come from the group's model, so that
    // a model which moves the group can move its members too.
    for (int i = 0; i < group.childCount(); ++i) {
        AbstractShape* child = group.childAt(i);
        if (const std::unique_ptr<ShapeVisual> visual = child ? model.childModel(*child) : nullptr)
            visual->draw(painter, environment);
    }
}

// From the page's coordinates to the shape's own. Answers its size.
QSizeF enterShape(QPainter& painter, const ShapeVisual& model)
{
    QTransform toPage;
    const QRectF own = model.boundingRectangle(&toPage);
    // The translation comes second and so acts first on what is drawn: (0, 0) becomes the shape's
    // top-left corner, then rotation and place follow. The painter stays changed, so callers need
    // a guard around this.
    painter.setTransform(toPage, true);
    painter.translate(own.topLeft());
    return own.size();
}

} // namespace

const IThemeAgent& themeAgentFor(const KDrawingEnvParam& environment, const AbstractShape& shape)
{
    return environment.themeAgent ? *environment.themeAgent : shape.page().themeAgent();
}

bool isLeftOut(const AbstractShape& shape, const KDrawingEnvParam& environment)
{
    // Being free is asked first, because the other questions reach into the shape.
    if (shape.isFree() || shape.api().visible() == TriFalse)
        return true;
    // With prompts on, empty placeholders have to stay, as their prompt is to be seen, and the
    // shape's own visibility decides instead.
    return environment.paintsPrompts ? !shape.isVisibleSelf() : isEmptyPlaceholder(shape);
}

void paintShape(QPainter& painter, const ShapeVisual& model, const KDrawingEnvParam& environment)
{
    AbstractShape& shape = *model.shape();
    if (isLeftOut(shape, environment))
        return;
    // A group paints nothing of its own, and the painter is not moved for it.
    if (GroupShape* group = shape.asGroup()) {
        paintMembers(painter, model, *group, environment);
        return;
    }
    const PainterStateGuard guard(painter);
    const QSizeF size = enterShape(painter, model);
    SingleShapePainter(model, size, environment).paint(painter);
    // The cover comes last, over the finished shape and still in the shape's coordinates.
    if (hasMediaCover(shape))
        paintMediaCover(painter, shape, size, environment);
}

void paintShapeText(QPainter& painter, AbstractShape& shape)
{
    const KDrawingEnvParam environment;
    if (isLeftOut(shape, environment))
        return;
    const DefaultRenderModel model(shape);
    const PainterStateGuard guard(painter);
    // enterShape runs as an argument, so the painter already stands at the shape's corner when the
    // text is painted.
    SingleShapePainter(model, enterShape(painter, model), environment).paintTextAlone(painter);
}

} // namespace drawing
