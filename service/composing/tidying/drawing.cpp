#include "service/composing/tidying/drawing.h"

#include "service/composing/changes/harm.h"
#include "service/composing/page/sheet.h"
#include "service/composing/setting/objects.h"
#include "service/composing/tidying/forms.h"
#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

void reachAroundMembers(const pugi::xml_node& group)
{
    const pugi::xml_node frame = frameOf(group);
    const auto point = [&](const char* child, const char* x, const char* y) {
        return QPointF(frame.child(child).attribute(x).as_double(), frame.child(child).attribute(y).as_double()) /
               emuPerPoint;
    };
    const QPointF extent = point("a:chExt", "cx", "cy");
    const QRectF inner(point("a:chOff", "x", "y"), QSizeF(extent.x(), extent.y()));
    QRectF all = inner;
    for (const pugi::xml_node member : shapesIn(group))
        all |= boxOf(member);
    setBox(group, transformBetween(inner, boxOf(group)).mapRect(all));
    set(frame.child("a:chOff"), "x", emu(all.x()));
    set(frame.child("a:chOff"), "y", emu(all.y()));
    set(frame.child("a:chExt"), "cx", emu(all.width()));
    set(frame.child("a:chExt"), "cy", emu(all.height()));
}

QRectF headlineOf(const TidyingOrder& order)
{
    if (order.drawing.title.isEmpty())
        return {};
    const SlideShape& title = order.content.shapes[order.drawing.title.first().parts.first().shape];
    return order.users.bounds.value(title.id, title.seen());
}

} // namespace

bool isIcon(const SlideShape& shape)
{
    const std::vector<pugi::xml_node> objects = descendants(shape.node, "p:oleObj");
    return std::any_of(objects.begin(), objects.end(),
                       [](const pugi::xml_node& object) { return object.attribute("showAsIcon").as_bool(); });
}

Drawing::Drawing(SlideFile& file, const TidyingOrder& order)
    : slide(file)
    , order(order)
    , content(order.content)
    , page(QPointF(), order.content.size)
    , sheet(sheetOn(order.bare, order.content.size))
    , margins(file, order.bare, order.content.size)
    , scale(order.content.scale())
    , raised(order.content.shapes.size(), 1)
    , room(order.room)
    , bare(order.bare)
    , art(order.bare, order.users, order.content.size, headlineOf(order), order.marks.texts())
    , isPatterned(::isPatterned(order.bare))
{
    for (const SlideShape& shape : content.shapes) {
        boxes += shape.box;
        const QRectF found = order.users.bounds.value(idOf(shape.node), shape.seen());
        letters += is(shape.node, "mc:AlternateContent") ? shape.box : found; // formulas are larger than they say
    }
    for (int i = 0; i < content.shapes.size(); ++i)
        if (order.drawing.body.contains(topOf(i)) && !isBehindPage(i))
            body += i;
    QVector<int> notes;
    for (const Passage& caption : order.drawing.note)
        notes += caption.parts.first().shape;
    for (const int note : qAsConst(notes)) // they stay quiet beside larger letters, but grow with others of their size
        if (std::none_of(body.begin(), body.end(), [&](int other) {
                return at(other).hasText() && !notes.contains(other) && at(other).size() <= at(note).size();
            }))
            parted.insert(note);
    for (const int shape : qAsConst(body))
        if (isForgottenFrame(shape))
            forgotten.insert(shape);
    for (const pugi::xml_node effect : descendants(slide.root(slide.slide()), "p:cTn"))
        if (qstrcmp(effect.attribute("presetClass").value(), "entr") == 0)
            for (const pugi::xml_node target : descendants(effect, "p:spTgt"))
                entering.insert(target.attribute("spid").as_int());
}

bool Drawing::isPlainText(int shape) const
{
    const SlideShape& one = at(shape);
    return one.kind == SlideShape::Kind::Text && one.hasText() && !one.isHidden && !one.isPainted && one.group < 0 &&
           one.rotation == 0 && !is(one.node, "mc:AlternateContent") &&
           QStringList{"", "horz"}.contains(Inheritance(slide, one.node).ofFrame("vert").value());
}

bool Drawing::isSeen(int shape) const
{
    const SlideShape& one = at(shape);
    return !one.isHidden && one.kind != Kind::Group && (one.hasText() || one.isPainted || one.kind != Kind::Text);
}

QVector<int> Drawing::outermost() const
{
    QVector<int> shapes;
    for (const int shape : body)
        if (at(shape).group < 0 && !at(shape).isHidden && (at(shape).kind == Kind::Group || isSeen(shape)))
            shapes += shape;
    return shapes;
}

bool Drawing::isDeepInGroup(int shape) const
{
    return at(shape).group >= 0 &&
           (at(at(shape).group).rotation != 0 || at(shape).node.parent() != at(at(shape).group).node);
}

bool Drawing::liesOnPanel(int shape, double least) const
{
    return std::any_of(body.begin(), body.end(), [&](int other) {
        return other != shape && at(other).isPainted && at(other).kind == Kind::Text && !at(other).isHidden &&
               shareIn(letters[shape], shownBox(other)) > 0.8 &&
               (least <= 1 ||
                !(contrast(order.inks.theme().fillOf(at(other).node), order.inks.groundOf(letters[shape])) < least));
    });
}

QRectF Drawing::shownBox(int shape) const
{
    const SlideShape& one = at(shape);
    if (one.hasText() && !one.isPainted)
        return letters[shape];
    return liesOnSide(one) ? centredIn(boxes[shape], boxes[shape].size().transposed()) : boxes[shape];
}

QRectF Drawing::withMarks(int text, QRectF words) const
{
    const double frame = withoutInsets(text, boxes[text]).left(), first = words.left();
    const Inheritance inherited(slide, at(text).node);
    for (const SlideLine& line : at(text).lines) {
        if (line.mark == Mark::None || line.text.isRightToLeft())
            continue;
        const double hang = inherited.ofParagraph(line.paragraph, "indent").as_double() / emuPerPoint;
        const QString align = inherited.ofParagraph(line.paragraph, "algn").as_string("l");
        const bool isAtLeft = align == "l" || align == "just";
        words.setLeft(
            std::min(words.left(), isAtLeft ? frame + std::max(0.0, line.margin + hang) : first + std::min(0.0, hang)));
    }
    return words;
}

QRectF Drawing::coveredBy(int shape) const
{
    QRectF box = at(shape).hasText() && !at(shape).isPainted ? withMarks(shape, shownBox(shape)) : shownBox(shape);
    double rows = 0;
    if (at(shape).kind == Kind::Table)
        for (const pugi::xml_node row : descendants(at(shape).node, "a:tr"))
            rows += row.attribute("h").as_double() / emuPerPoint;
    box.setHeight(std::max(box.height(), rows * box.width() / std::max(1.0, at(shape).box.width())));
    return box;
}

QRectF Drawing::withoutInsets(int shape, const QRectF& box) const
{
    const Inheritance inherited(slide, at(shape).node);
    const auto inset = [&](const char* name, double usual) {
        const pugi::xml_attribute found = inherited.ofFrame(name);
        return found ? found.as_double() / emuPerPoint : usual;
    };
    const double by = at(shape).group < 0 ? magnified.value(shape, 1) : growth; // within groups they grow along
    return box.adjusted(by * inset("lIns", 7.2), by * inset("tIns", 3.6), -by * inset("rIns", 7.2),
                        -by * inset("bIns", 3.6));
}

QRectF Drawing::withinForm(int shape) const
{
    const QRectF box = at(shape).hasText() ? boxes[shape] : shownBox(shape);
    return at(shape).kind == Kind::Text ? roomInForm(at(shape), box, letters[shape]) : box;
}

QRectF Drawing::lineOfWords(int shape) const
{
    constexpr double usual = 1.25; // of the size
    const double high = usual * at(shape).size() * growth * raised[shape];
    QRectF words = shownBox(shape);
    const bool isOneLine = !at(shape).isPainted && at(shape).lines.size() == 1 && words.height() < 1.8 * high;
    if (isOneLine && !is(at(shape).node, "mc:AlternateContent"))
        words.setTop(std::max(words.top(), words.bottom() - high));
    return words;
}

// A short line right below the headline, nearer to it than to all else.
bool Drawing::isSubtitle(int text) const
{
    constexpr double near = 0.8; // of the headline's letters
    const int title = order.drawing.title.isEmpty() ? -1 : order.drawing.title.first().parts.first().shape;
    if (title < 0 || !isPlainText(text) || at(text).lines.size() != 1 || at(text).hasMarks() ||
        letters[text].height() >= 1.8 * at(text).size() || at(text).size() >= at(title).size())
        return false;
    const QRectF &words = letters[text], &headline = letters[title];
    const double above = words.top() - headline.bottom();
    return above > -near * at(title).size() && above < near * at(title).size() &&
           std::abs(words.left() - headline.left()) < 0.5 * at(title).size() &&
           std::all_of(body.begin(), body.end(), [&](int other) {
               return other == text || !isSeen(other) ||
                      shownBox(other).top() > words.bottom() + std::max(above, 0.5 * at(text).size());
           });
}

QRectF Drawing::takeHeadline(QVector<int>& texts) const
{
    if (texts.size() < 2)
        return {};
    const int first = texts.first();
    const double size = at(first).size();
    const QRectF words = letters[first];
    if (isSubtitle(first)) {
        texts.removeFirst();
        return words;
    }
    if (!order.drawing.title.isEmpty())
        return {};
    const bool isAbove = std::all_of(texts.begin() + 1, texts.end(), [&](int other) {
        return letters[other].top() >= words.bottom() - 0.2 * size && at(other).size() <= size * 1.1;
    });
    if (!isAbove || at(first).lines.size() != 1 || words.height() >= 1.8 * size)
        return {};
    texts.removeFirst();
    return words;
}

double Drawing::weightAsTitle(int shape) const
{
    constexpr double ofOthers = 1.5; // as large they may be in letters, and still say less than what is meant for it
    return at(shape).size() * (at(shape).placeholder == "title" ? ofOthers : 1);
}

QColor Drawing::headlineInk() const
{
    const Passages& title = order.drawing.title;
    return title.isEmpty() ? QColor() : lineOf(content, title.first().parts.first()).ink;
}

void Drawing::moveBy(int shape, const QTransform& move)
{
    boxes[shape] = move.mapRect(boxes[shape]);
    letters[shape] = move.mapRect(letters[shape]);
}

void Drawing::place(int shape, const QRectF& box)
{
    const QTransform move = transformBetween(boxes[shape], box);
    for (const int one : qAsConst(body))
        if (topOf(one) == shape)
            moveBy(one, move);
}

// A panel that another has covered, which stands for the page.
bool Drawing::isBehindPage(int shape) const
{
    const auto isPanel = [&](int one) {
        return at(one).kind == Kind::Text && at(one).group < 0 && at(one).isPainted && !at(one).hasText();
    };
    const auto covers = [&](int other) {
        return isPanel(other) && !order.drawing.body.contains(other) && holds(at(other).box, at(shape).box) &&
               order.inks.theme().fillOf(at(other).node).alpha() == 255;
    };
    for (int other = shape + 1; isPanel(shape) && other < content.shapes.size(); ++other)
        if (covers(other))
            return true;
    return false;
}

// Around nothing, and in the colour of the page.
bool Drawing::isForgottenFrame(int shape) const
{
    const pugi::xml_node look = at(shape).node.child("p:spPr");
    if (at(shape).kind != Kind::Text || at(shape).hasText() || !look.child("a:noFill"))
        return false;
    const QColor outline = order.inks.theme().fillIn(look.child("a:ln"));
    const auto isLostBeside = [&](double by) {
        const QColor ground = shownAround(grown(boxes[shape], by * scale), order.users.picture, content.size);
        return ground.isValid() && contrast(outline, ground) < unseen;
    };
    return outline.isValid() && isLostBeside(4) && isLostBeside(-4);
}

QRectF Drawing::shownArea() const
{
    QRectF shown = panel;
    for (const int shape : body)
        if (isSeen(shape) && !forgotten.contains(shape))
            shown |= grown(shownBox(shape), 0.1) & page; // lines have no area
    return shown;
}

QRectF Drawing::areaBelow(double top) const
{
    return (withinMargins() & QRectF(0, top, page.width(), page.height())) | shownArea();
}

bool Drawing::isPlacedOnPaper(int shape) const
{
    return order.keepsPaper && at(shape).hasText() && !at(shape).placeholder.isEmpty();
}

QRectF Drawing::withinMargins() const
{
    return grown(sheet, -leastMargin * sheet.height());
}

QRectF Drawing::inLineWithHeadline(QRectF room, const QRectF& used) const
{
    constexpr double most = 0.12, nearly = 0.02; // of the page's width; else it is centred, or set off
    const Passages& title = order.drawing.title;
    const int headline = title.isEmpty() ? -1 : title.first().parts.first().shape;
    const double margin = title.isEmpty() ? 0 : letters[headline].left();
    const bool isInLine =
        headline >= 0 && std::abs(used.left() - margin) < nearly * page.width() && alignmentOf(headline) != "ctr";
    if (margin <= 0 || (margin > most * page.width() && !isInLine))
        return title.isEmpty() ? room : betweenDecksMargins(room, used);
    room.setLeft(std::max(room.left(), std::min(margin, used.left())));
    room.setRight(std::min(room.right(), std::max(margins.endFrom(margin), used.right())));
    return room;
}

QRectF Drawing::betweenDecksMargins(QRectF room, const QRectF& used) const
{
    if (this->room.isEmpty())
        return room;
    room.setLeft(std::max(room.left(), std::min(this->room.left(), used.left())));
    room.setRight(std::min(room.right(), std::max(this->room.right(), used.right())));
    return room;
}

void Drawing::write()
{
    magnifyLines();
    writeStretched();
    QVector<int> stretching; // groups around them
    for (const int shape : qAsConst(body)) {
        const SlideShape& one = at(shape);
        if (forgotten.contains(shape)) { // it would show on a tinted page
            pugi::xml_node outline = one.node.child("p:spPr").child("a:ln");
            outline.remove_children();
            appendMarkup(outline, "<a:noFill/>");
        }
        const bool isStretched = stretched.contains(topOf(shape));
        const bool hasOutgrown =
            !isStretched && one.group >= 0 && one.hasText() && raised[shape] != 1 && !one.isPainted;
        if (parting.contains(shape) || (hasOutgrown && !isDeepInGroup(shape))) {
            // Its measures are those of the group.
            const int group = one.group;
            const QRectF former = transformBetween(boxes[group], at(group).box).mapRect(boxes[shape]);
            setBox(one.node, transformBetween(one.box, boxOf(one.node)).mapRect(former));
            stretching += shape;
        }
        if (one.group < 0 && one.hasText() && !one.isPainted)
            boxes[shape] = onPage(shape);
        if (one.group < 0 && !isStretched && boxes[shape] != one.box) {
            if (tables.contains(shape))
                growTable(slide, one.node, boxes[shape].topLeft(), tables[shape]);
            else if (one.kind == Kind::Text || one.kind == Kind::Line || one.kind == Kind::Picture)
                setBox(one.node, boxes[shape]);
            else
                moveObject(slide, content, {{shape}, one.box, {}}, boxes[shape]);
        }
        const double by = raised[shape] * ((one.group < 0 || isStretched) && one.kind == Kind::Text ? growth : 1);
        if (one.hasText() && std::abs(by - 1) > 0.001)
            writeLetters(shape, by);
        if (spaces.contains(shape))
            writeSpaces(shape);
    }
    for (const int shape : qAsConst(stretching))
        for (pugi::xml_node group = at(shape).node.parent(); is(group, "p:grpSp"); group = group.parent())
            reachAroundMembers(group);
}

void Drawing::writeSpaces(int text) const
{
    for (pugi::xml_node paragraph : textBodyOf(at(text).node).children("a:p")) {
        pugi::xml_node own = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
        const double above = paragraph.previous_sibling("a:p") ? spaces[text] : 0;
        for (const auto& [side, points] : {std::pair("a:spcBef", above), {"a:spcAft", 0.0}}) {
            own.remove_child(side);
            putInOrder(
                appendMarkup(own, QString("<%1><a:spcPts val=\"%2\"/></%1>").arg(side).arg(std::lround(points * 100))));
        }
    }
}

// The first line of a text, which is larger than the others, stays below the headline, and these below that line.
void Drawing::writeLetters(int shape, double by) const
{
    constexpr double ofHeadline = 0.9, larger = 1.2;
    scaleLetters(slide, at(shape).node, by);
    const double heading = by * at(shape).lines.first().size, note = by * at(shape).lines.last().size;
    if (raisedNotes.contains(shape))
        for (const pugi::xml_node& run : descendants(textBodyOf(at(shape).node), "a:rPr"))
            if (const double size = run.attribute("sz").as_double(); size > 0 && size < 50 * (heading + note))
                set(run, "sz", std::lround(raisedNotes[shape] * size / 10) * 10);
    const Passages& title = order.drawing.title;
    const double headline = title.isEmpty() ? 0 : lineOf(content, title.first().parts.first()).size;
    const double former = at(shape).size(), most = std::max(former, ofHeadline * headline);
    if (former >= headline || former * by < headline || former < larger * content.usualSize({shape}))
        return;
    std::vector<pugi::xml_node> letters;
    double largest = 0;
    for (const pugi::xml_node& run : descendants(textBodyOf(at(shape).node), "a:rPr"))
        if (run.attribute("sz")) {
            letters.push_back(run);
            largest = std::max(largest, run.attribute("sz").as_double());
        }
    for (const pugi::xml_node& run : letters) {
        const double size = run.attribute("sz").as_double();
        const double share = std::min(1.0, most / (former * by) * std::sqrt(largest / size));
        set(run, "sz", std::lround(share * size / 100) * 100);
    }
}

// The frame around letters, without what has grown over the page's edge. The letters stay where they are, and no line
// breaks.
QRectF Drawing::onPage(int shape) const
{
    constexpr double spare = 2; // points; a line that fills its frame exactly would break
    QRectF box = boxes[shape];
    const QRectF inner = grown(withoutInsets(shape, box), -spare);
    const Inheritance inherited(slide, at(shape).node);
    const QString align = inherited.ofParagraph(at(shape).lines.first().paragraph, "algn").as_string("l");
    const QString anchor = inherited.ofFrame("anchor").as_string("t");
    const double left = std::clamp(-box.left(), 0.0, std::max(0.0, letters[shape].left() - inner.left()));
    const double right =
        std::clamp(box.right() - page.right(), 0.0, std::max(0.0, inner.right() - letters[shape].right()));
    const double above = std::max(0.0, -box.top()), below = std::max(0.0, box.bottom() - page.bottom());
    const double sides = std::max(left, right), ends = std::max(above, below);
    if (at(shape).rotation != 0 || is(at(shape).node, "mc:AlternateContent")) // the picture of a formula is no frame
        return box;
    box.adjust(align == "ctr" ? sides
               : align == "r" ? left
                              : 0,
               anchor == "ctr" ? ends
               : anchor == "b" ? above
                               : 0,
               align == "ctr" ? -sides
               : align == "r" ? 0
                              : -right,
               anchor == "ctr" ? -ends
               : anchor == "b" ? 0
                               : -below);
    return box.width() > 0 && box.height() > 0 ? box : boxes[shape];
}
