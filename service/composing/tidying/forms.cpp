/*
 * Reads the preset or drawn geometry in a shape's markup and turns it into facts for a layout: the
 * rectangle that words may fill, the width it takes up beside other words, where a speech bubble
 * points, and whether it is an arrow or a panel. Adjustments come from the guides in the markup,
 * or from the usual value where a guide is absent. tipOf and pointAt are each other's inverse, so
 * a tip can be read for one box and written back for another. Of these functions, pointAt alone
 * changes the markup.
 */
#include "service/composing/tidying/forms.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QPainterPath>
#include <QRegularExpression>

// A guide holds its value as text in hundred-thousandths: "val 20833" is cut at the space and
// becomes 0.20833. `usual` is the answer when no guide has that name.
static double setting(const pugi::xml_node& form, const char* name, double usual)
{
    for (const pugi::xml_node guide : form.child("a:avLst").children("a:gd"))
        if (qstrcmp(guide.attribute("name").value(), name) == 0)
            return QString(guide.attribute("fmla").value()).section(' ', 1).toDouble() / 100000;
    return usual;
}

// Signs for offsets from the middle. Guides ignore flips, so in a flipped shape the same guide
// lies on the other side.
static QPointF turnOf(const pugi::xml_node& shape)
{
    const pugi::xml_node frame = shape.child("p:spPr").child("a:xfrm");
    return {frame.attribute("flipH").as_bool() ? -1.0 : 1.0, frame.attribute("flipV").as_bool() ? -1.0 : 1.0};
}

std::optional<QPointF> tipOf(const SlideShape& shape, const pugi::xml_node& node)
{
    static const QStringList bubbles{"wedgeRectCallout", "wedgeRoundRectCallout", "wedgeEllipseCallout",
                                     "cloudCallout"};
    const pugi::xml_node form = node.child("p:spPr").child("a:prstGeom");
    if (!bubbles.contains(form.attribute("prst").value()) || shape.rotation != 0)
        return {};
    // With these usual guides, a box of 200 by 80 has its tip 41.7 left of the middle and 50 below
    // it, which is 10 below the lower edge.
    const QPointF turned = turnOf(node), own(setting(form, "adj1", -0.20833), setting(form, "adj2", 0.625));
    const QPointF from(turned.x() * own.x(), turned.y() * own.y()); // its middle, in its own size
    return shape.box.center() + QPointF(from.x() * shape.box.width(), from.y() * shape.box.height());
}

void pointAt(const pugi::xml_node& bubble, const QRectF& box, const QPointF& tip)
{
    const QPointF away = tip - box.center(), turned = turnOf(bubble);
    pugi::xml_node form = bubble.child("p:spPr").child("a:prstGeom");
    pugi::xml_node guides = form.child("a:avLst") ? form.child("a:avLst") : form.append_child("a:avLst");
    // Multiplying by the flip signs once more undoes what tipOf did with them. The box needs a
    // width and a height, as both are divided by.
    for (const auto& [name, share] : {std::pair("adj1", turned.x() * away.x() / box.width()),
                                      std::pair("adj2", turned.y() * away.y() / box.height())}) {
        pugi::xml_node guide = guides.find_child_by_attribute("a:gd", "name", name);
        if (!guide)
            guide = guides.append_child("a:gd");
        set(guide, "name", QString(name));
        set(guide, "fmla", "val " + QString::number(std::lround(share * 100000)));
    }
}

// Null where it has arcs, or is no plain figure.
static QPainterPath outlineIn(const pugi::xml_node& form, const QRectF& box)
{
    constexpr int mostPoints = 24;
    const pugi::xml_node path = form.child("a:pathLst").child("a:path");
    const QSizeF size(path.attribute("w").as_double(), path.attribute("h").as_double());
    const std::vector<pugi::xml_node> points = descendants(path, "a:pt");
    // A path without `w` or `h` reads as size 0 and is given up, as its points would have no
    // scale.
    if (size.isEmpty() || points.size() > mostPoints || path.next_sibling("a:path") || path.child("a:arcTo") ||
        path.child("a:cubicBezTo") || path.child("a:quadBezTo"))
        return {};
    QPolygonF outline;
    for (const pugi::xml_node& point : points)
        outline += QPointF(point.attribute("x").as_double(), point.attribute("y").as_double());
    QPainterPath drawn;
    drawn.addPolygon(transformBetween({{}, size}, box).map(outline));
    drawn.closeSubpath();
    return drawn;
}

// Level with the words, from their middle to both sides.
static QRectF withinOutline(const QPainterPath& outline, const QRectF& box, const QRectF& words)
{
    constexpr double larger = 1.3; // that they may become
    constexpr int steps = 40;
    // The words may grow by 1.3, so the rows are tested for that height, cut to just inside the
    // box.
    const QRectF rows = centredIn(words, words.size() * larger) & grown(box, -0.5);
    const auto isFree = [&](double x) {
        return outline.contains(QPointF(x, rows.top())) && outline.contains(QPointF(x, rows.center().y())) &&
               outline.contains(QPointF(x, rows.bottom()));
    };
    // Walks from the middle of the words towards `to` in 40 steps, testing the middle of each, and
    // returns the end of the last free one. If even the first is blocked, it returns the middle
    // itself.
    const auto reach = [&](double to) {
        const double from = words.center().x();
        int step = 0;
        while (step < steps && isFree(from + (to - from) * (step + 0.5) / steps))
            ++step;
        return from + (to - from) * step / steps;
    };
    return {QPointF(reach(box.left()), box.top()), QPointF(reach(box.right()), box.bottom())};
}

QRectF roomInForm(const SlideShape& shape, const QRectF& box, const QRectF& words)
{
    constexpr double usual = 0.7; // such as in circles
    const pugi::xml_node properties = shape.node.child("p:spPr"), form = properties.child("a:prstGeom");
    if (const pugi::xml_node own = properties.child("a:custGeom"); own && shape.hasText()) {
        const QPainterPath outline = outlineIn(own, box);
        return outline.isEmpty() || shape.rotation != 0 ? box : withinOutline(outline, box, words);
    }
    const QString name = form.attribute("prst").as_string("rect");
    // Has to come before the test for names that end in "Rect", which would return the full box.
    if (name == "roundRect") {                                   // words stay out of its corners
        constexpr double usualCorner = 1.0 / 6, atCorner = 0.29; // of the shorter side; of the corner
        const double inset = atCorner * setting(form, "adj", usualCorner) * std::min(box.width(), box.height());
        return grown(box, -inset);
    }
    if (name == "rect" || name.endsWith("Rect") || name == "flowChartProcess")
        return box;
    // For a chevron of 200 by 80 the tip is 0.5 * 80 = 40, which leaves 120 between notch and
    // point. One too short for two tips falls through to the usual share.
    const double tip = std::min(box.width(), box.height()) * setting(form, "adj", 0.5);
    if (name == "chevron" && 2 * tip < box.width())
        return box.adjusted(tip, 0, -tip, 0);
    if (name == "homePlate")
        return box.adjusted(0, 0, -tip / 2, 0);
    if (name == "diamond" || name == "flowChartDecision")
        return centredIn(box, box.size() / 2);
    return centredIn(box, box.size() * usual);
}

QRectF besideWords(const QString& form, const QRectF& box, const QRectF& words)
{
    const bool isRound = form == "ellipse" || form == "flowChartConnector";
    const bool isRhomb = form == "diamond" || form == "flowChartDecision";
    if ((!isRound && !isRhomb) || sharedHeight(box, words) <= 0)
        return box;
    const double middle = box.center().y(), nearest = std::clamp(middle, words.top(), words.bottom());
    // How far the widest row that meets the words is from the middle, from 0 to 1. In a box 80
    // high with words from 10 below the middle, it is 0.25: a circle keeps 0.97 of its width
    // there, a rhomb 0.75.
    const double away = 2 * std::abs(nearest - middle) / box.height();
    return centredIn(box, {box.width() * (isRound ? std::sqrt(1 - away * away) : 1 - away), box.height()});
}

static QString nameOfForm(const SlideShape& shape)
{
    return shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
}

bool isArrow(const SlideShape& shape)
{
    static const QRegularExpression arrows("Arrow|chevron|homePlate");
    return shape.isPainted && nameOfForm(shape).contains(arrows);
}

bool pointsAlong(const SlideShape& shape, Qt::Orientation way)
{
    static const QRegularExpression upright("^(?:up|down)");
    // The remainder lies between -90 and 90, so 90 and 270 degrees count as on its side and 180
    // doesn't. A "rightArrow" turned by 90 is therefore upright.
    const bool isOnSide = std::abs(std::remainder(shape.rotation, 180)) > 45;
    return isArrow(shape) && (nameOfForm(shape).contains(upright) != isOnSide) == (way == Qt::Vertical);
}

bool isPanel(const SlideShape& shape)
{
    constexpr double nearEdge = 0.15; // of the shorter side, such as the corners of a card
    const pugi::xml_node properties = shape.node.child("p:spPr");
    if (shape.kind != SlideShape::Kind::Text)
        return false;
    const pugi::xml_node path = properties.child("a:custGeom").child("a:pathLst").child("a:path");
    if (!path) {
        const QString name = properties.child("a:prstGeom").attribute("prst").as_string("rect");
        // "ect" matches both "rect" and names that end in "Rect".
        return name.endsWith("ect") || name.startsWith("round") || name.startsWith("snip") || name.endsWith("Process");
    }
    const double width = path.attribute("w").as_double(), height = path.attribute("h").as_double();
    const double near = nearEdge * std::min(width, height);
    const std::vector<pugi::xml_node> points = descendants(path, "a:pt");
    // In a path of 90 by 60, `near` is 9: a point at (0, 4) lies at the edge, while one at (40,
    // 20) is 20 away from the nearest edge and rules the panel out.
    return std::all_of(points.begin(), points.end(), [&](const pugi::xml_node& point) {
        const double x = point.attribute("x").as_double(), y = point.attribute("y").as_double();
        return std::min({x, y, width - x, height - y}) <= near;
    });
}
