#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/composing/workpiece.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

// Half of the edge looks like what lies around it.
static bool meltsIntoGround(const QImage& painted, const QRect& picture)
{
    constexpr double alike = 1.14; // contrast
    constexpr int steps = 24;
    int same = 0, all = 0;
    const auto compare = [&](const QPoint& inside, const QPoint& outside) {
        if (!painted.rect().contains(inside) || !painted.rect().contains(outside))
            return;
        ++all;
        same += contrast(painted.pixelColor(inside), painted.pixelColor(outside)) < alike;
    };
    for (int i = 1; i < steps; ++i) {
        const int x = picture.left() + picture.width() * i / steps, y = picture.top() + picture.height() * i / steps;
        compare({x, picture.top() + 2}, {x, picture.top() - 2});
        compare({x, picture.bottom() - 2}, {x, picture.bottom() + 2});
        compare({picture.left() + 2, y}, {picture.left() - 2, y});
        compare({picture.right() - 2, y}, {picture.right() + 2, y});
    }
    return 2 * same > all;
}

bool Drawing::outlinePictures()
{
    constexpr double least = 0.08; // of the page
    static const QStringList kinds{"tubiao", "biaoge", "wenzi"};
    QVector<pugi::xml_node> alike; // one without an edge among others looks like a mistake
    bool melts = false;
    for (const int shape : qAsConst(body)) {
        const SlideShape& one = at(shape);
        if (one.kind != Kind::Picture || one.rotation != 0 || areaOf(one.box) < least * areaOf(page) ||
            order.users.picture.isNull())
            continue;
        const pugi::xml_node properties = shownForm(one.node).child("p:spPr");
        if (properties.child("a:ln") || !is(one.node, "p:pic") ||
            qstrcmp(properties.child("a:prstGeom").attribute("prst").value(), "rect") != 0)
            continue;
        const QString number = pictureFill(one.node).child("a:blip").attribute("r:embed").value();
        const Subject subject = lookAtPicture(slide.bytes(slide.targetOf(slide.slide(), number)));
        if (subject.isSeeThrough || !kinds.contains(subject.kind))
            continue;
        alike += properties;
        melts |= meltsIntoGround(order.users.picture,
                                 transformBetween(page, order.users.picture.rect()).mapRect(one.box).toRect());
    }
    if (!melts)
        return false;
    for (const pugi::xml_node properties : qAsConst(alike)) {
        pugi::xml_node outline = outlineIn(properties);
        set(outline, "w", 9525);
        appendMarkup(outline, "<a:solidFill>" + colorMarkup("tx1 @30") + "</a:solidFill>");
    }
    return true;
}

bool Drawing::hasOurs() const
{
    return std::any_of(content.shapes.begin(), content.shapes.end(), [](const SlideShape& one) {
        const QString name = identityOf(one.node).attribute("name").value();
        return one.unitType == "i" && (name.startsWith("Card ") || name.startsWith("Line "));
    });
}

bool Drawing::decorate()
{
    const bool isPlainText = std::all_of(
        body.begin(), body.end(), [&](int shape) { return at(shape).hasText() && !at(shape).placeholder.isEmpty(); });
    if (isPlainText && !order.drawing.isCover()) // designs do more for it
        return false;
    const bool hasTitle = !order.drawing.title.isEmpty();
    return (hasTitle && (hold(Hold::ByGround) || markText())) || underlineTitle(false) ||
           (hasTitle && (hold(Hold::ByLines) || underlineTitle(true)));
}

// What leaves no margin beside it lies on a band across the page. Lines alone hold together what has panels or patches
// of its own, which a card would show.
bool Drawing::hold(Hold how)
{
    constexpr double padding = 12; // points
    constexpr double leastPadding = 4;
    constexpr double leastMargin = 14;
    constexpr double panel = 0.5; // of the drawing
    constexpr double highestBand = 0.85;
    const QRectF shown = shownArea();
    const auto isPanel = [&](const SlideShape& one) {
        return one.kind != Kind::Line && one.kind != Kind::Group && !one.hasText() &&
               areaOf(one.box & shown) > panel * areaOf(shown);
    };
    const QVector<SlideShape>& shapes = content.shapes;
    const QImage& bare = order.bare;
    if (bare.isNull() || shown.isEmpty())
        return false;
    const QColor ground = order.inks.groundOf(shown);
    const auto isEven = [&](const QRectF& area) { return isEvenIn(area, ground); };
    const QRectF within = grown(page, -leastMargin * scale);
    QRectF card = grown(shown, padding * scale);
    const bool isBand = !within.contains(card);
    if (isBand) {
        card.setLeft(page.left());
        card.setRight(page.right());
        while (card.top() < shown.top() - leastPadding * scale && !isEven({card.topLeft(), QSizeF(card.width(), 1)}))
            card.setTop(card.top() + 1);
        while (card.bottom() > shown.bottom() + leastPadding * scale &&
               !isEven({card.left(), card.bottom() - 1, card.width(), 1}))
            card.setBottom(card.bottom() - 1);
        if (card.bottom() > within.bottom() && isEven({QPointF(0, card.bottom() - 1), page.bottomRight()}))
            card.setBottom(page.bottom());
        if (card.top() < within.top() || card.height() > highestBand * page.height())
            return false;
    }
    if (!isEven(card))
        return false;
    if (how == Hold::ByLines && !(isBand && card.bottom() < page.bottom()))
        return false; // a frame only comes close to what it holds, and a single line holds nothing

    const bool isOpen =
        std::any_of(shapes.begin(), shapes.end(), isPanel) || hasPatches(content, body, order.inks.theme(), ground);
    if (isOpen != (how == Hold::ByLines))
        return false;
    const double beyond = isOpen && isBand ? 3 : 0; // the ends of a band aren't drawn
    addBelow("Card", card.adjusted(-beyond, 0, beyond, card.bottom() < page.bottom() ? 0 : beyond),
             isOpen ? "<a:noFill/><a:ln w=\"12700\"><a:solidFill>" + colorMarkup(order.inks.accentOn(ground) + " @45") +
                          "</a:solidFill></a:ln>"
                    : cardLook(ground));
    return true;
}

// A little lighter than the ground; on white a breath of the accent.
QString Drawing::cardLook(const QColor& ground) const
{
    const Theme& theme = order.inks.theme();
    const QString light = theme.isDark() ? "tx1" : "bg1";
    const bool isWhite = contrast(theme.color(light), ground) < 1.07;
    const bool isDark = contrast(Qt::white, ground) > contrast(Qt::black, ground);
    const QString fill = isWhite ? order.inks.accentOn(ground) + " @8" : light + (isDark ? " @9" : " @65");
    return "<a:solidFill>" + colorMarkup(fill) + "</a:solidFill><a:ln><a:noFill/></a:ln>";
}

// Nothing for lines that stand as columns.
static QString alignmentOf(const SlideFile& slide, const SlideShape& text)
{
    const Inheritance inherited(slide, text.node);
    const bool isLevel = QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value());
    return isLevel ? inherited.ofParagraph(text.lines.first().paragraph, "algn").as_string("l") : QString();
}

bool Drawing::underlineTitle(bool isLast)
{
    constexpr double length = 64; // points, on a slide of the usual size
    constexpr double width = 4;
    constexpr double gap = 8;
    const bool isOnTitle = !order.drawing.title.isEmpty();
    int title = isOnTitle ? order.drawing.title.first().parts.first().shape : -1;
    for (const int shape : qAsConst(body))
        if (!isOnTitle && at(shape).hasText() && (title < 0 || at(shape).size() > at(title).size()))
            title = shape;
    if (title < 0 || at(title).group >= 0 || at(title).rotation != 0 || hasPanel(title))
        return false;
    const QString align = alignmentOf(slide, at(title));
    if (align.isEmpty())
        return false;
    const QRectF& words = letters[title];
    const auto level = [&](double top) {
        QRectF line(words.left(), top, length * scale, width * scale);
        if (align == "ctr")
            line.moveLeft(words.center().x() - line.width() / 2);
        else if (align == "r")
            line.moveRight(words.right());
        return line;
    };
    return addLine(level(words.bottom() + gap * scale), title) ||
           ((order.drawing.isCover() || isLast) && addLine(level(words.top() - (gap + width) * scale), title));
}

// Templates also fill titles with the colour of their ground.
bool Drawing::hasPanel(int title) const
{
    constexpr double alike = 1.08; // contrast
    const pugi::xml_node node = shownForm(at(title).node);
    const Theme& theme = order.inks.theme();
    const QColor outline = theme.fillIn(node.child("p:spPr").child("a:ln")), fill = theme.fillOf(node);
    const bool hasOutline =
        outline.isValid() ? outline.alpha() > 0 : node.child("p:style").child("a:lnRef").attribute("idx").as_int() > 0;
    const QRectF& box = boxes[title];
    const QRectF below(box.left(), box.bottom() + 2 * scale, box.width(), 4 * scale);
    return at(title).isPainted &&
           (hasOutline || (fill.isValid() && fill.alpha() > 0 && contrast(fill, order.inks.groundOf(below)) > alike));
}

bool Drawing::markHeadings()
{
    constexpr int most = 3;
    constexpr double width = 5; // points
    constexpr double gap = 8;
    constexpr double before = 24; // signs and numbers that stand there mark a heading already
    const double farthest = shownArea().left() + 0.05 * page.width(); // those of columns have none
    QVector<QRectF> lines;
    for (const int shape : qAsConst(coloured)) {
        const SlideShape& one = at(shape);
        const QRectF words = lineOfWords(shape);
        const bool isOneLine = one.lines.size() == 1 && words.height() < 1.5 * one.size() * growth * raised[shape];
        const QRectF line(words.left() - (gap + width) * scale, words.top(), width * scale, words.height());
        if (!isOneLine || one.group >= 0 || one.rotation != 0 || words.left() > farthest ||
            !isFreeFor(line.adjusted(-before * scale, 0, 0, 0), shape))
            return false;
        lines += line;
    }
    if (lines.size() > most)
        return false;
    for (int i = 0; i < lines.size(); ++i)
        drawLine(lines[i], coloured[i]);
    return !lines.isEmpty();
}

bool Drawing::markText()
{
    constexpr double width = 4; // points
    constexpr double gap = 12;
    constexpr int fewest = 24; // in Latin letters
    int longest = -1;
    for (const int shape : qAsConst(body))
        if (const SlideShape& one = at(shape); one.hasText() && one.group < 0 && !one.isPainted && one.rotation == 0 &&
                                               one.lines.first().mark == Mark::None)
            longest = longest < 0 || widthOf(one.text()) > widthOf(at(longest).text()) ? shape : longest;
    if (longest < 0 || widthOf(at(longest).text()) < fewest ||
        letters[longest].height() < 1.9 * at(longest).size() * growth)
        return false;
    const bool isOneOfSome = std::any_of(body.begin(), body.end(), [&](int other) {
        return other != longest && !at(other).isPainted && std::abs(at(other).size() - at(longest).size()) < 1 &&
               2 * widthOf(at(other).text()) > widthOf(at(longest).text());
    });
    const QRectF& words = letters[longest];
    const QString align = alignmentOf(slide, at(longest));
    const double left = align == "r" ? words.right() + gap * scale : words.left() - (gap + width) * scale;
    return !isOneOfSome && !align.isEmpty() && align != "ctr" &&
           addLine({left, words.top(), width * scale, words.height()}, longest);
}

bool Drawing::isFreeFor(const QRectF& line, int owner) const
{
    constexpr double clear = 6; // points
    const QRectF room = grown(line, clear * scale);
    for (int shape = 0; shape < content.shapes.size(); ++shape)
        if (shape != owner && !at(shape).isHidden && !shownBox(shape).contains(page) &&
            grown(shownBox(shape), 0.1).intersects(room))
            return false;
    return page.contains(room) && isEvenIn(line, order.inks.groundOf(line));
}

// Above its owner, which can have a fill like the ground.
void Drawing::drawLine(const QRectF& line, int owner)
{
    const QString ink = order.inks.accentOn(order.inks.groundOf(line), headlineInk());
    const pugi::xml_node made =
        addBelow("Line", line, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill><a:ln><a:noFill/></a:ln>");
    slide.shapeTree().insert_move_after(made, at(owner).node);
}

bool Drawing::addLine(const QRectF& line, int owner)
{
    if (!isFreeFor(line, owner))
        return false;
    drawLine(line, owner);
    return true;
}

// Paper may be shaded softly; what has an edge is an ornament.
bool Drawing::isEvenIn(const QRectF& area, const QColor& ground) const
{
    constexpr double alike = 1.3; // contrast
    constexpr double edge = 1.12;
    const QRect pixels = transformBetween(page, order.bare.rect()).mapRect(area).toAlignedRect() & order.bare.rect();
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x) {
            const QColor pixel = order.bare.pixelColor(x, y);
            if (contrast(pixel, ground) > alike ||
                contrast(pixel, order.bare.pixelColor(std::max(pixels.left(), x - 1), y)) > edge ||
                contrast(pixel, order.bare.pixelColor(x, std::max(pixels.top(), y - 1))) > edge)
                return false;
        }
    return true;
}

pugi::xml_node Drawing::addBelow(const QString& name, const QRectF& box, const QString& look)
{
    pugi::xml_node made =
        appendMarkup(slide.shapeTree(),
                     R"(<p:sp><p:nvSpPr><p:cNvPr/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr><a:prstGeom prst="rect">)"
                     "<a:avLst/></a:prstGeom>" +
                         look + "</p:spPr></p:sp>");
    const int id = slide.lastShapeId() + 1;
    made = slide.shapeTree().insert_move_before(made, at(topOf(body.first())).node);
    set(identityOf(made), "id", id);
    set(identityOf(made), "name", name + ' ' + QString::number(id));
    setBox(made, box);
    slide.setTags(applicationPart(made), {{"OVO_VQ_UNIT_TYPE", "i"}});
    return made;
}
