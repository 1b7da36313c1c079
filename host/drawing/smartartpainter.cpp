/*
 * Paints a diagram by walking the tree of shapes in the XML of its drawing part. paintSmartArt()
 * finds the part and hands its tree to a DiagramPainter, which lives for that one call.
 * paintTree() and paintGroup() call each other down through nested groups, and a group with a
 * transform maps the coordinates of its children onto the painter before they are painted. A shape
 * paints its body first and its text after it, each under a painter state of its own.
 */
#include "host/drawing/smartartpainter.h"

#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/drawing/effectpainter.h"
#include "host/drawing/elements.h"
#include "host/drawing/fillpainter.h"
#include "host/drawing/shapepainter.h"
#include "host/drawing/strokepainter.h"
#include "host/package/package.h"
#include "host/text/diagramtext.h"

#include <string_view>

namespace drawing
{

namespace
{

constexpr double emuPerTwip = 635;
constexpr double fixedPerDegree = 60000;
constexpr int deepest = 64; // groups in groups

// Gives twips: a cx of 914400 EMU is 1440 twips, one inch. The other names serve the children's
// space of a group, which is stored in the same element.
QRectF rectangleOf(pugi::xml_node transform, const char* offset = "a:off", const char* extent = "a:ext")
{
    const pugi::xml_node place = transform.child(offset);
    const pugi::xml_node size = transform.child(extent);
    return QRectF(number(place.attribute("x")) / emuPerTwip, number(place.attribute("y")) / emuPerTwip,
                  number(size.attribute("cx")) / emuPerTwip, number(size.attribute("cy")) / emuPerTwip);
}

// Turns and mirrors the painter around the middle of the rectangle.
void turn(QPainter& painter, const QRectF& rectangle, pugi::xml_node transform)
{
    // What is set last acts first on a point: it is mirrored, then turned, then put back in place.
    // A rot of 5400000 is 90 degrees.
    painter.translate(rectangle.center());
    painter.rotate(number(transform.attribute("rot")) / fixedPerDegree);
    painter.scale(transform.attribute("flipH").as_bool() ? -1 : 1, transform.attribute("flipV").as_bool() ? -1 : 1);
    painter.translate(-rectangle.center());
}

class DiagramPainter
{
public:
    DiagramPainter(QPainter& painter, const AbstractShape& owner, const package::Part& part, const IThemeAgent& agent,
                   bool withText)
        : m_painter(painter)
        , m_owner(owner)
        , m_part(part)
        , m_agent(agent)
        , m_interpreter(agent.interpreter())
        , m_withText(withText)
    {
    }

    void paintTree(pugi::xml_node tree, int depth = 0)
    {
        // Levels 0 to 64 are painted and deeper ones dropped, which bounds the recursion.
        if (depth > deepest)
            return;
        for (const pugi::xml_node node : tree.children()) {
            const std::string_view name = node.name();
            if (name == "dsp:sp")
                paintShape(node);
            if (name == "dsp:grpSp")
                paintGroup(node, depth);
        }
    }

private:
    void paintGroup(pugi::xml_node group, int depth)
    {
        const PainterStateGuard guard(m_painter);
        if (const pugi::xml_node transform = group.child("dsp:grpSpPr").child("a:xfrm")) {
            const QRectF outer = rectangleOf(transform);
            const QRectF inner = rectangleOf(transform, "a:chOff", "a:chExt");
            // The turn needs the rectangle in the outer coordinates, so it comes before shift and
            // scale. With the group at x = 100 and 200 wide, and a children's space from 0 and 400
            // wide, a child at 40 lands at 100 + 40 * 0.5 = 120.
            turn(m_painter, outer, transform);
            m_painter.translate(outer.topLeft());
            // Guards the division; a space without area leaves the children unscaled.
            if (!inner.isEmpty())
                m_painter.scale(outer.width() / inner.width(), outer.height() / inner.height());
            m_painter.translate(-inner.topLeft());
        }
        paintTree(group, depth + 1);
    }

    void paintShape(pugi::xml_node node)
    {
        const pugi::xml_node properties = node.child("dsp:spPr");
        const pugi::xml_node transform = properties.child("a:xfrm");
        const QRectF rectangle = rectangleOf(transform);
        {
            // The state ends before the text is painted, so a mirrored shape doesn't mirror its
            // words.
            const PainterStateGuard guard(m_painter);
            turn(m_painter, rectangle, transform);
            m_painter.translate(rectangle.topLeft());
            paintBody(node, properties, rectangle.size());
        }
        if (m_withText)
            paintText(node, rectangle);
    }

    void paintBody(pugi::xml_node node, pugi::xml_node properties, const QSizeF& size)
    {
        const pugi::xml_node style = node.child("dsp:style");
        const pugi::xml_node ownFill = Fill::elementIn(properties);
        const Fill fill = ownFill ? Fill::fromElement(ownFill, &m_part)
                                  : m_agent.fill(StyleMatrixReference::read(style.child("a:fillRef")));
        const Outline line = Outline::fromElement(properties.child("a:ln"), &m_part)
                                 .over(m_agent.outline(StyleMatrixReference::read(style.child("a:lnRef"))));
        const std::optional<EffectList> ownEffects = EffectList::readFrom(properties);
        // What counts is whether the shape has a list, not whether it has entries, so an own list
        // without effects keeps the theme's away.
        const EffectList effects =
            ownEffects ? *ownEffects : m_agent.effectList(StyleMatrixReference::read(style.child("a:effectRef")));
        const GeometryOutlines outlines = Geometry2D::readFrom(properties).outlines(size);
        const QRectF bounds(QPointF(), size);
        // The body has to go to the painter handed in here, which needn't be m_painter. Each path
        // is filled before it is stroked, so its line lies on top of its fill.
        paintWithEffects(m_painter, bounds, effects, m_interpreter, [&](QPainter& painter) {
            for (const GeometryPath& part : outlines.paths) {
                if (fill && part.fill != PathFill::None)
                    paintFill(painter, {part.path, bounds, part.fill, 0}, fill, m_interpreter);
                if (part.stroke && line.isVisible())
                    paintOutline(painter, part.path, line, m_interpreter);
            }
        });
    }

    // Texts have a rectangle of their own, with a rotation of their own.
    void paintText(pugi::xml_node node, const QRectF& shapeRectangle)
    {
        const pugi::xml_node body = node.child("dsp:txBody");
        if (!body)
            return;
        const pugi::xml_node own = node.child("dsp:txXfrm");
        const QRectF rectangle = own ? rectangleOf(own) : shapeRectangle;
        // The rotations add up: 5400000 on the shape and -5400000 on the text give 0, level words.
        // Flips are left out.
        const double rotation =
            number(node.child("dsp:spPr").child("a:xfrm").attribute("rot")) + number(own.attribute("rot"));
        const PainterStateGuard guard(m_painter);
        m_painter.translate(rectangle.center());
        m_painter.rotate(rotation / fixedPerDegree);
        m_painter.translate(-rectangle.width() / 2, -rectangle.height() / 2);
        text::paintDiagramText(m_painter, {m_owner, body, &m_part}, rectangle.size(), m_agent);
    }

    QPainter& m_painter;
    const AbstractShape& m_owner;
    const package::Part& m_part;
    const IThemeAgent& m_agent;
    SchemeColorInterpreter m_interpreter;
    bool m_withText;
};

} // namespace

void paintSmartArt(QPainter& painter, const AbstractShape& shape, const QSizeF&, const IThemeAgent& agent,
                   const KDrawingEnvParam& environment)
{
    // Shapes without such a part, or with one that isn't XML, paint nothing. The size isn't used:
    // the tree brings its own coordinates.
    const package::Part* part = shapenode::diagramDrawing(shape.api().node());
    if (part && part->isXml())
        DiagramPainter(painter, shape, *part, agent, environment.paintsText)
            .paintTree(part->root().child("dsp:spTree"));
}

} // namespace drawing
