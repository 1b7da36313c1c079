/*
 * Edits shapes right in the slide's markup: it moves and scales them, crops and frames pictures,
 * and keeps colours and letters readable when the theme changes. The boxes, kinds and order come
 * from a SlideContent read earlier, while changes go to its nodes, so boxes in that content are
 * those from before a move. Moving maps each shape's box and then scales letters, margins, table
 * grids and diagram drawings by the horizontal factor. The legibility part works out which colour
 * lies beneath a shape under the former and the new theme, and writes plain colours or faces where
 * the new ones would fail.
 */
#include "service/composing/setting/objects.h"

#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double whole = 100000; // of shares in the file

// An absent attribute stays absent unless `usual` is given; then the scaled default is written
// out, because the implied one would not shrink along. An absent lIns with a usual 91440 and a
// scale of 0.5 becomes 45720.
void scaleAttribute(const pugi::xml_node& node, const char* name, double by, double usual = 0)
{
    if (node && (node.attribute(name) || usual != 0))
        set(node, name, std::lround(node.attribute(name).as_double(usual) * by));
}

// The shape itself is added to the list where it holds text, since the search covers what is
// inside it. Table cells have text and margins of their own, and column widths and row heights
// need the same factor, or the grid would no longer fit its letters.
void scaleContents(const SlideFile& file, const pugi::xml_node& shape, double by)
{
    std::vector<pugi::xml_node> texts = descendants(shape, "p:sp");
    if (is(shape, "p:sp"))
        texts.push_back(shape);
    for (const pugi::xml_node cell : descendants(shape, "a:tc"))
        texts.push_back(cell);
    for (const pugi::xml_node& text : texts)
        scaleText(file, text, by);
    for (const pugi::xml_node column : descendants(shape, "a:gridCol"))
        scaleAttribute(column, "w", by);
    for (const pugi::xml_node row : descendants(shape, "a:tr"))
        scaleAttribute(row, "h", by);
}

// The shapes that the diagrams in it were last laid out to; they don't follow its frame by themselves.
std::vector<pugi::xml_node> drawingsOf(const SlideFile& file, const pugi::xml_node& shape)
{
    std::vector<pugi::xml_node> drawings;
    for (const pugi::xml_node parts : descendants(shape, "dgm:relIds")) {
        // The diagram's data part names its drawing by a relation id, which is looked up from the
        // slide. Where the data has no such entry or the id leads nowhere, the slide's relation of
        // the drawing type is used instead; with several diagrams on a slide that could not tell
        // them apart.
        const pugi::xml_node data = file.root(file.targetOf(file.slide(), parts.attribute("r:dm").value()));
        const std::vector<pugi::xml_node> named = descendants(data, "dsp:dataModelExt");
        const QString part =
            named.empty() ? QString() : file.targetOf(file.slide(), named.front().attribute("relId").value());
        drawings.push_back(file.root(part.isEmpty() ? file.target(file.slide(), "diagramDrawing") : part));
    }
    return drawings;
}

void scaleDrawing(const pugi::xml_node& node, double by)
{
    measurePaths(node);
    for (const pugi::xml_node child : node.children()) {
        // Offsets and extents of a group's inner coordinates take the same factor as the outer
        // ones, so that their ratio, and with it the scale of the children, stays as it was. The
        // recursion then scales each child once.
        if (is(child, "a:off") || is(child, "a:ext") || is(child, "a:chOff") || is(child, "a:chExt"))
            for (const char* name : {"x", "y", "cx", "cy"})
                scaleAttribute(child, name, by);
        for (const char* name : {"sz", "lIns", "tIns", "rIns", "bIns", "marL", "indent"})
            scaleAttribute(child, name, by);
        scaleDrawing(child, by);
    }
}

// Its fills and letters were chosen for each other.
void keepLook(const pugi::xml_node& drawing, const Theme& former)
{
    // Letters without a colour of their own or from the style get tx1 here, before the loop below
    // turns scheme colours into plain ones. In the other order that tx1 would remain a scheme
    // colour and follow the new theme.
    for (const pugi::xml_node shape : descendants(drawing, "dsp:sp")) {
        const bool isInked = shape.child("dsp:style").child("a:fontRef").first_child();
        for (const pugi::xml_node run : descendants(shape.child("dsp:txBody"), "a:r")) {
            const pugi::xml_node letters = lettersOf(run);
            if (!isInked && !letters.child("a:solidFill"))
                setFill(letters, "tx1");
            if (!letters.child("a:latin"))
                set(putInOrder(lettersOf(run).append_child("a:latin")), "typeface", former.face("+mn-lt"));
        }
    }
    // Renaming the node keeps its children, so shades and tints set on the scheme colour still
    // apply to the plain one. Names that the former theme can't resolve are left as they are.
    for (pugi::xml_node color : descendants(drawing, "a:schemeClr"))
        if (const QColor plain = former.color(color.attribute("val").value()); plain.isValid()) {
            color.set_name("a:srgbClr");
            set(color, "val", plain.name().mid(1).toUpper());
        }
}

// Values that stand on their bars.
void keepLabelsLegible(const pugi::xml_node& chart, const Inks& inks, const QColor& ground)
{
    for (pugi::xml_node series : descendants(chart, "c:ser")) {
        pugi::xml_node labels = series.child("c:dLbls") ? series.child("c:dLbls") : series.parent().child("c:dLbls");
        const QString position = labels.child("c:dLblPos").attribute("val").value();
        // The shortened word matches both "stacked" and "percentStacked". In such charts labels
        // without a stated position count as lying inside the bars.
        const bool isStacked = QString(series.parent().child("c:grouping").attribute("val").value()).contains("tacked");
        const bool isInside = position == "ctr" || position.startsWith("in") || (position.isEmpty() && isStacked);
        if (!is(series.parent(), "c:barChart") || !isInside || !labels.child("c:showVal").attribute("val").as_bool())
            continue;
        // Labels that stand at the chart group serve all its series. The series gets its own copy,
        // because each bar colour may need another ink; the copy goes before the elements that
        // must follow labels in the file's order.
        if (labels.parent() != series) {
            const pugi::xml_node next = series.find_child([](auto& one) {
                return is(one, "c:trendline") || is(one, "c:errBars") || is(one, "c:cat") || is(one, "c:val");
            });
            labels = series.insert_copy_before(labels, next);
        }
        // A series without a fill takes the accent that its index leads to, counted round in six:
        // index 0 gives accent1, index 7 gives accent2.
        const QColor own = inks.theme().fillIn(series.child("c:spPr"));
        const QColor usual =
            inks.theme().color(QString("accent%1").arg(series.child("c:idx").attribute("val").as_uint() % 6 + 1));
        // Text properties have to come before the position and the show flags, so the appended
        // element is moved in front of the first of these.
        if (!labels.child("c:txPr"))
            labels.insert_move_before(
                appendMarkup(labels, "<c:txPr><a:bodyPr/><a:lstStyle/><a:p><a:pPr><a:defRPr/></a:pPr></a:p></c:txPr>"),
                labels.find_child(
                    [](auto& one) { return is(one, "c:dLblPos") || qstrncmp(one.name(), "c:show", 6) == 0; }));
        for (const pugi::xml_node letters : descendants(labels, "a:defRPr"))
            setFill(letters, inks.readable("tx1", over(own.isValid() ? own : usual, ground)));
    }
}

// The frame around them.
bool isSeeThrough(Kind kind)
{
    // The boxes of these kinds say little about what is painted at a point, so groundWithin passes
    // over them.
    return kind == Kind::Group || kind == Kind::Line || kind == Kind::Diagram || kind == Kind::Chart;
}

// Of an arrow the shaft.
QRectF surfaceOf(const SlideShape& shape)
{
    // Only the middle half across an arrow's direction counts: a right arrow 100 high covers from
    // 25 to 75. Letters beside the shaft, though inside the box, are then judged against what is
    // really behind them.
    const QString form = shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
    const QRectF& box = shape.box;
    if (form == "leftArrow" || form == "rightArrow" || form == "leftRightArrow")
        return box.adjusted(0, box.height() / 4, 0, -box.height() / 4);
    if (form == "upArrow" || form == "downArrow" || form == "upDownArrow")
        return box.adjusted(box.width() / 4, 0, -box.width() / 4, 0);
    return box;
}

} // namespace

void scaleLetters(const SlideFile& file, const pugi::xml_node& shapeOrCell, double by)
{
    const Inheritance inherited(file, shapeOrCell);
    const pugi::xml_node body = textBodyOf(shapeOrCell);
    for (const pugi::xml_node paragraph : body.children("a:p")) {
        for (const pugi::xml_node run : runsOf(paragraph)) {
            // The size may come from a layout or master, so the inherited one is scaled and
            // written on the run itself. It is cut down to tenths of a point and is at least one
            // point: 1800 by 0.77 is 1386 and becomes 1380.
            const double size = inherited.ofRun(run, "sz").as_double(1800) * by;
            set(lettersOf(run), "sz", std::max(100L, long(size / 10) * 10));
        }
        // The end mark gives an empty paragraph its height; without a size it counts as 18 points,
        // as runs do.
        scaleAttribute(paragraph.child("a:endParaRPr"), "sz", by, 1800);
        for (const char* name : {"marL", "indent"})
            scaleAttribute(paragraph.child("a:pPr"), name, by);
    }
    // Spacing in points is absolute and must shrink with the letters; spacing in percent follows
    // them by itself.
    for (const pugi::xml_node distance : descendants(body, "a:spcPts"))
        scaleAttribute(distance, "val", by);
}

void scaleText(const SlideFile& file, const pugi::xml_node& shapeOrCell, double by)
{
    scaleLetters(file, shapeOrCell, by);
    const pugi::xml_node body = textBodyOf(shapeOrCell);
    const bool isCell = is(shapeOrCell, "a:tc");
    const pugi::xml_node margins = isCell ? shapeOrCell.child("a:tcPr") : body.child("a:bodyPr");
    for (const char side : {'L', 'R', 'T', 'B'}) {
        // Cells name their margins marL, marR, marT and marB, text bodies lIns, rIns, tIns and
        // bIns. Both have the same defaults, 91440 at the sides and 45720 above and below, which
        // are written out scaled when absent.
        const QByteArray name = isCell ? QByteArray("mar") + side : QByteArray(1, side).toLower() + "Ins";
        scaleAttribute(margins, name.constData(), by, side == 'L' || side == 'R' ? 91440 : 45720);
    }
}

void moveObject(const SlideFile& file, const SlideContent& content, const SlideObject& object, const QRectF& box)
{
    // One transform takes the object's old box to the new one, and each shape's box goes through
    // it, so gaps between the shapes scale too. Boxes come from `content`, which isn't updated
    // here: a second call would start from the old boxes again but scale the letters a second
    // time.
    const QTransform move = transformBetween(object.box, box);
    for (const int position : object.shapes) {
        const SlideShape& shape = content.shapes[position];
        setBox(shape.node, move.mapRect(shape.box));
        // Letters know one scale, and the horizontal one is taken: from 400 to 200 wide they
        // become half as large, whatever the height does. Differences up to a thousandth are
        // ignored, so a mere shift leaves texts untouched.
        if (std::abs(move.m11() - 1) > 0.001)
            scaleContents(file, shape.node, move.m11());
        for (const pugi::xml_node drawing : drawingsOf(file, shape.node))
            scaleDrawing(drawing, move.m11());
    }
}

void dropAir(const SlideFile& file)
{
    // Candidates are gathered before any is resized. The test for neighbours reads the current
    // boxes, so shrinking one picture in the same loop could change the answer for the next.
    const std::vector<pugi::xml_node> pictures = descendants(file.shapeTree(), "p:pic");
    std::vector<pugi::xml_node> airy;
    for (const pugi::xml_node picture : pictures) {
        // Pictures that take turns in one place hide each other by it.
        const auto isBelowOrAbove = [&](const pugi::xml_node& other) {
            return other != picture && other.parent() == picture.parent() &&
                   boxOf(other).contains(boxOf(picture).center());
        };
        if (pictureFill(picture).child("a:stretch").child("a:fillRect").first_attribute() &&
            std::none_of(pictures.begin(), pictures.end(), isBelowOrAbove))
            airy.push_back(picture);
    }
    for (const pugi::xml_node picture : airy) {
        pugi::xml_node air = ownPictureFill(picture).child("a:stretch").child("a:fillRect");
        const auto share = [&](const char* side) { return air.attribute(side).as_double() / whole; };
        // The margins are shares of the frame: in a box 400 wide, l and r of 25000 each give 0.25,
        // so the picture is seen from 100 to 300.
        const double left = share("l"), top = share("t"), right = share("r"), bottom = share("b");
        const QRectF box = boxOf(picture);
        const QRectF shown =
            box.adjusted(left * box.width(), top * box.height(), -right * box.width(), -bottom * box.height());
        // A negative margin means that the picture reaches beyond its frame and is cut by it; such
        // a frame has no air on that side and stays whole.
        if (std::min({left, top, right, bottom}) < 0 || shown.isEmpty())
            continue;
        setBox(picture, shown);
        // The new box already leaves the margins out. Kept, they would be taken off a second time.
        air.remove_attributes();
    }
}

void cropInto(const SlideShape& picture, const QRectF& box, const QRectF& subject)
{
    setBox(picture.node, box);
    // How the frame's form changes decides what is cut: below 1 the new frame is narrower and
    // loses sides, above 1 it loses top and bottom. From 400 by 300 to 300 by 300 the ratio is
    // 0.75.
    const double ratio = (box.width() / box.height()) / (picture.box.width() / picture.box.height());
    // The box has been set by now. Without a picture, with a frame that has no height, or with
    // nearly the same form, the cut is left alone.
    if (!pictureFill(picture.node).child("a:blip") || !std::isfinite(ratio) || std::abs(ratio - 1) < 0.002)
        return;
    pugi::xml_node fill = ownPictureFill(picture.node);
    const pugi::xml_node sides =
        fill.child("a:srcRect") ? fill.child("a:srcRect") : fill.insert_child_after("a:srcRect", fill.child("a:blip"));

    // What was cut before stays cut.
    const bool cutsSides = ratio < 1;
    const char* before = cutsSides ? "l" : "t";
    const char* behind = cutsSides ? "r" : "b";
    const double from = sides.attribute(before).as_double() / whole,
                 to = 1 - sides.attribute(behind).as_double() / whole;
    // The smaller of ratio and its inverse is the part of the visible span that remains. With
    // nothing cut before and a ratio of 0.75, 0.75 is kept from 0.125 on, so both sides get 12500.
    const double kept = (to - from) * std::min(ratio, 1 / ratio);
    double start = (from + to - kept) / 2;
    if (!subject.isNull()) {
        const double first = cutsSides ? subject.left() : subject.top();
        const double length = cutsSides ? subject.width() : subject.height();
        // The kept span is centred on the subject. When the subject is taller than the span, just
        // 15 percent of the excess goes at its top: from 0.1 with a length of 0.8 and 0.5 kept,
        // the start is 0.145.
        start = first + (length - kept) * (length > kept && !cutsSides ? 0.15 : 0.5); // heads are at the top
    }
    // The span may not leave what was visible before. A subject from 0.6 to 0.8 with 0.75 kept
    // asks for a start of 0.325, which is drawn back to 0.25.
    start = std::max(from, std::min(start, to - kept));
    set(sides, before, std::lround(start * whole));
    set(sides, behind, std::lround((1 - start - kept) * whole));
}

void putInFrame(const SlideShape& picture, const QRectF& frame, InFrame how, const QRectF& subject)
{
    constexpr long quarter = 90 * 60000;
    const bool isOnSide = liesOnSide(picture);
    // The file stores the box as it is before turning. A picture on its side gets width and height
    // exchanged around the same centre, so that it fills the frame once turned: 400 by 300 is
    // stored as 300 by 400.
    QRectF box({}, isOnSide ? frame.size().transposed() : frame.size());
    box.moveCenter(frame.center());
    if (how == InFrame::Cropped)
        cropInto(picture, box, subject);
    else
        setBox(picture.node, box);
    if (how == InFrame::Whole && pictureFill(picture.node).child("a:srcRect"))
        ownPictureFill(picture.node).remove_child("a:srcRect");

    // Small tilts go and the nearest quarter stays: 93 degrees become 90. Adding 4 before the
    // remainder turns -90 into 270, as the angle is to be written without a sign.
    if (const pugi::xml_node place = frameOf(picture.node); place.attribute("rot"))
        set(place, "rot", (std::lround(picture.rotation / 90) + 4) % 4 * quarter);
    pugi::xml_node properties = shownForm(picture.node).child("p:spPr");
    const pugi::xml_node form =
        properties.child("a:custGeom") ? properties.child("a:custGeom") : properties.child("a:prstGeom");
    if (qstrcmp(form.attribute("prst").value(), "rect") == 0)
        return;
    // The new form is inserted next to the old one before that is removed, because its place in
    // the order matters: right after the transform and before fills and lines. Removing a null
    // form does nothing.
    pugi::xml_node plain = form ? properties.insert_child_after("a:prstGeom", form)
                                : properties.insert_child_after("a:prstGeom", properties.child("a:xfrm"));
    set(plain, "prst", "rect");
    plain.append_child("a:avLst");
    properties.remove_child(form);
}

QRectF shownPartOf(const pugi::xml_node& picture)
{
    const pugi::xml_node cut = pictureFill(picture).child("a:srcRect");
    // Negative cuts are margins outside the picture and count as 0. Cuts of 10000 at the left and
    // 20000 at the right give the span from 0.1 to 0.8. Cuts that leave nothing yield the whole
    // picture.
    const auto share = [&](const char* side) { return std::max(0.0, cut.attribute(side).as_double() / whole); };
    const QRectF shown(QPointF(share("l"), share("t")), QPointF(1 - share("r"), 1 - share("b")));
    return shown.isEmpty() ? QRectF(0, 0, 1, 1) : shown;
}

void putOnPlate(const SlideShape& picture, const QRectF& part, const QRectF& box, double rim, const QColor& plate)
{
    setBox(picture.node, box);
    // `part` is in shares of what is visible now, and is turned into shares of the file: with 0.2
    // cut at the left, a part from 0.5 to 1 becomes 0.6 to 1. This must be read before the cuts
    // are overwritten below.
    const QRectF shown = transformBetween({0, 0, 1, 1}, shownPartOf(picture.node)).mapRect(part);
    // The part goes into the box less its rim, and the full box is mapped by the same scale, so it
    // reaches beyond the part. With a box 120 wide, a rim of 10 and the whole picture shown, the
    // cuts become -10000 on both sides, which leaves the rim empty for the plate.
    const QRectF cut = transformBetween(grown(box, -rim), shown).mapRect(box);
    pugi::xml_node fill = ownPictureFill(picture.node);
    const pugi::xml_node sides =
        fill.child("a:srcRect") ? fill.child("a:srcRect") : fill.insert_child_after("a:srcRect", fill.child("a:blip"));
    set(sides, "l", std::lround(cut.left() * whole));
    set(sides, "t", std::lround(cut.top() * whole));
    set(sides, "r", std::lround((1 - cut.right()) * whole));
    set(sides, "b", std::lround((1 - cut.bottom()) * whole));
    if (rim <= 0)
        return;
    pugi::xml_node properties = shownForm(picture.node).child("p:spPr");
    // A shape can have one fill, and it must stand after the form and before the line, so the old
    // one goes first.
    for (const char* name : {"a:noFill", "a:solidFill", "a:gradFill", "a:blipFill", "a:pattFill", "a:grpFill"})
        properties.remove_child(name);
    appendMarkup(properties.insert_child_after("a:solidFill", properties.child("a:prstGeom")),
                 "<a:srgbClr val=\"" + plate.name().mid(1).toUpper() + "\"/>");
}

void takeOutline(const SlideShape& picture, const pugi::xml_node& model)
{
    pugi::xml_node properties = picture.node.child("p:spPr");
    const pugi::xml_node own = properties.child("a:prstGeom"), form = model.child("p:spPr").child("a:prstGeom");
    const QString name = own.attribute("prst").value();
    const bool isOfDesign = picture.unitType == "d" && name.endsWith("Rect");
    // Plain and rounded rectangles count as not chosen. A picture without a preset form, such as
    // one with a drawn outline, has an empty name here and keeps what it has.
    if (!form || (name != "rect" && name != "roundRect" && !isOfDesign))
        return;
    properties.insert_copy_after(form, own);
    properties.remove_child(own);
}

// A frame is larger than what it shows, and its own fill is seen around that.
static bool hasAir(const pugi::xml_node& picture)
{
    const pugi::xml_node fill = pictureFill(picture);
    const auto cuts = fill.child("a:srcRect").attributes();
    return fill.child("a:stretch").child("a:fillRect").first_attribute() ||
           std::any_of(cuts.begin(), cuts.end(), [](const pugi::xml_attribute& side) { return side.as_int() < 0; });
}

bool hasPatches(const SlideContent& content, const QVector<int>& shapes, const Theme& theme, const QColor& ground)
{
    constexpr double leastArea = 0.02; // of the page
    constexpr double alike = 1.08;     // contrast
    return std::any_of(shapes.begin(), shapes.end(), [&](int shape) {
        const SlideShape& one = content.shapes[shape];
        // Other shapes yield an invalid colour and don't count: a picture that fills its frame
        // covers its own fill, so that can't show as a patch.
        const QColor fill = one.kind == Kind::Text || hasAir(one.node) ? theme.fillOf(shownForm(one.node)) : QColor();
        // Transparency is dropped for the comparison, so a half clear white on white counts as
        // well. On a page of 960 by 540 a shape has to exceed 10368 in area.
        return fill.isValid() && fill.alpha() > 0 && contrast(QColor(fill.rgb()), ground) < alike &&
               areaOf(one.box) > leastArea * content.size.width() * content.size.height();
    });
}

QColor groundWithin(const SlideContent& content, const QVector<int>& shapes, int shape, const Theme& theme,
                    QColor ground)
{
    const QPointF centre = content.shapes[shape].seen().center();
    // Goes upwards through the shapes, so the indices must be in ascending order, each layer put
    // over the result so far. The shape's own fill counts if its index is in the list; whoever
    // wants the ground beneath the shape must leave it out.
    for (const int below : shapes) {
        const SlideShape& other = content.shapes[below];
        if (below > shape || isSeeThrough(other.kind) || !surfaceOf(other).contains(centre))
            continue;
        const QColor fill = theme.fillOf(shownForm(other.node));
        // A picture or table makes the colour unknown. An opaque shape above it makes it known
        // again, while a half clear one leaves it unknown.
        ground = other.kind != Kind::Text                                      ? QColor()
                 : ground.isValid() || (fill.isValid() && fill.alpha() == 255) ? over(fill, ground)
                                                                               : QColor();
    }
    return ground;
}

namespace
{

// The figure's own shape right below the middle of some letters; null where the ground shows.
pugi::xml_node panelBelow(const SlideContent& content, const QVector<int>& shapes, int shape, const Theme& theme)
{
    const QPointF centre = content.shapes[shape].seen().center();
    // Goes from the top down and begins with the shape itself, so letters in a filled shape get
    // that shape as their panel. Half clear fills are passed over, since their colour depends on
    // what is beneath.
    for (auto below = shapes.rbegin(); below != shapes.rend(); ++below) {
        const SlideShape& other = content.shapes[*below];
        if (*below <= shape && other.kind == Kind::Text && surfaceOf(other).contains(centre) &&
            theme.fillOf(shownForm(other.node)).alpha() == 255 && theme.fillOf(shownForm(other.node)).isValid())
            return shownForm(other.node);
    }
    return {};
}

void fillPlainly(pugi::xml_node properties, const QColor& color)
{
    setFill(properties, color.name());
    const pugi::xml_node fill = properties.child("a:solidFill");
    // The order in the file matters: within a line the fill comes first, within a shape's
    // properties it stands before the line.
    if (is(properties, "a:ln"))
        properties.prepend_move(fill);
    else if (const pugi::xml_node line = properties.child("a:ln"))
        properties.insert_move_before(fill, line);
}

struct Grounds {
    QColor former;
    QColor now;
};

// White rays around a lamp would be lost on a ground of the same scheme colour.
void keepInSight(const pugi::xml_node& shape, const Theme& former, const Theme& theme, const Grounds& grounds)
{
    constexpr double hidden = 1.2, seen = 1.5; // contrasts
    if (!grounds.former.isValid() || !grounds.now.isValid())
        return;
    const pugi::xml_node properties = shape.child("p:spPr");
    for (const pugi::xml_node& part : {properties, properties.child("a:ln")}) {
        const QColor was = former.fillIn(part), now = theme.fillIn(part);
        // The old colour returns when it was visible before, the new one is lost on the new
        // ground, and the old one would be visible there too. Fill and line are tested apart, so
        // one may be restored without the other.
        if (was.isValid() && was.alpha() == 255 && contrast(was, grounds.former) >= seen &&
            contrast(now, grounds.now) < hidden && contrast(was, grounds.now) >= seen)
            fillPlainly(part, was);
    }
}

// Of a table without a style, whose own inks were chosen for another ground.
void keepCellsLegible(const pugi::xml_node& table, const Inks& inks, const QColor& ground)
{
    // With a style the cells' colours come from there, and the fills read below would not tell the
    // whole ground.
    if (!descendants(table, "a:tableStyleId").empty())
        return;
    const auto over = [&](const QColor& fill, const QColor& below) {
        return fill.isValid() && fill.alpha() > 0 ? ::over(fill, below) : below;
    };
    for (const pugi::xml_node cell : descendants(table, "a:tc")) {
        const QColor below = over(inks.theme().fillIn(cell.child("a:tcPr")), ground);
        for (const pugi::xml_node run : descendants(cell, "a:r")) {
            const pugi::xml_node letters = lettersOf(run);
            // Letters without a colour of their own are taken as tx1. A highlight lies between
            // them and the cell, so the contrast is measured against that where there is one.
            const QColor own = inks.theme().fillIn(letters), ink = own.isValid() ? own : inks.theme().color("tx1");
            const QColor behind = over(inks.theme().colorIn(letters.child("a:highlight")), below);
            if (contrast(ink, behind) < readableContrast)
                setFill(letters, inks.readable(ink.hsvSaturationF() > 0.3 ? ink.name() : "tx1", behind));
        }
    }
}

} // namespace

void keepLegible(const SlideFile& file, const SlideContent& content, const SlideObject& object, const Theme& former,
                 const Inks& inks, const QColor& ground)
{
    QVector<int> shapes;
    // Members of a group carry the group's index, so they are found through it and others by their
    // own. The list comes out in ascending order, which groundWithin and panelBelow rely on.
    for (int i = 0; i < content.shapes.size(); ++i)
        if (object.shapes.contains(content.shapes[i].group < 0 ? i : content.shapes[i].group))
            shapes += i;
    // If page and theme are both dark or both light, the page stood on the theme's background
    // colour; otherwise the two were exchanged and it stood on the text colour.
    const QColor formerGround = former.color(content.isDark() == former.isDark() ? "bg1" : "tx1");
    Measure measure;
    const auto widthIn = [&](const QString& face) { return measure.of("The quick brown fox", {face, {}}).width(); };
    for (const int shape : qAsConst(shapes)) {
        const pugi::xml_node node = content.shapes[shape].node;
        if (content.shapes[shape].kind == Kind::Table)
            keepCellsLegible(node, inks, ground);
        if (content.shapes[shape].kind == Kind::Diagram)
            for (const pugi::xml_node drawing : drawingsOf(file, node))
                keepLook(drawing, former);
        for (const pugi::xml_node chart :
             content.shapes[shape].kind == Kind::Chart ? descendants(node, "c:chart") : std::vector<pugi::xml_node>())
            keepLabelsLegible(file.root(file.targetOf(file.slide(), chart.attribute("r:id").value())), inks, ground);
        if (const SlideShape& one = content.shapes[shape];
            !one.hasText() && (one.kind == Kind::Text || one.kind == Kind::Line)) {
            // The shape is taken out of the list, because its fill is to be compared with what is
            // beneath it and not with itself.
            QVector<int> others = shapes;
            others.removeOne(shape);
            keepInSight(node, former, inks.theme(),
                        {groundWithin(content, others, shape, former, formerGround),
                         groundWithin(content, others, shape, inks.theme(), ground)});
        }
        const Inheritance inherited(file, node);
        const QColor below = groundWithin(content, shapes, shape, inks.theme(), ground);
        const pugi::xml_node panel = panelBelow(content, shapes, shape, former);
        for (const pugi::xml_node run : descendants(textBodyOf(node), "a:r")) {
            const QString face = inherited.faceOf(run);
            // A face up to two percent wider is accepted. Beyond that lines could break elsewhere,
            // so the former face is written on the run: 103 against 100 is too wide, 101 is not.
            if (widthIn(inks.theme().face(face)) > 1.02 * widthIn(former.face(face))) {
                lettersOf(run).remove_child("a:latin");
                set(putInOrder(lettersOf(run).append_child("a:latin")), "typeface", former.face(face));
            }
            const QColor ink = inherited.inkOf(run, inks.theme());
            const bool isLegible = below.isValid() && contrast(ink, below) >= readableContrast;
            // Panel and letters go back to the former colours together, as that pair was chosen to
            // be read. Either of them alone could clash with the other's new colour.
            if (panel && !isLegible)
                fillPlainly(panel.child("p:spPr"), former.fillOf(panel));
            // On a picture no contrast can be measured, so the letters keep the colour that they
            // had there. On a known ground a clearly coloured ink is the starting point for a
            // readable one, and a greyish ink gives way to the text colour.
            if (!below.isValid() || (panel && !isLegible))
                setFill(lettersOf(run), inherited.inkOf(run, former).name());
            else if (!isLegible)
                setFill(lettersOf(run), inks.readable(ink.hsvSaturationF() > 0.3 ? ink.name() : "tx1", below));
        }
    }
}
