#include "service/composing/tidying/drawing.h"

#include "service/composing/changes/harm.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/page_marks.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double mostGrown = 2.5;
constexpr double usuallyGrown = 1.3;  // also plain texts, and those with large letters
constexpr double largestLetters = 48; // points
constexpr double leastGrown = 1.05;
constexpr double leastOnWords = 0.6;     // of pictures that hide the headline
constexpr double leastBelowWords = 0.85; // of one that touches its letters
constexpr double leastNearWords = 0.88;  // and of one that nearly does
constexpr double headZone = 0.18;
constexpr double leastInRoom = 0.9;
constexpr double leastOnPage = 0.95;       // of a picture
constexpr double leastBesideMarks = 0.025; // of the page's width
constexpr double besideTitle = 0.1;        // of the page's width, on covers
constexpr double nearMiddle = 0.02;        // of the page's width; it stays there
constexpr double lowDrawing = 0.4;         // of the room
constexpr double slightlyAbove = 0.08;
constexpr double smallDrawing = 0.5; // of the room; it takes its middle

double growthIn(const QRectF& room, const QRectF& used, double most)
{
    return std::min({room.width() / used.width(), room.height() / used.height(), most});
}

} // namespace

double Drawing::largestGrowthOf(const QVector<int>& shapes) const
{
    double most = std::numeric_limits<double>::infinity();
    const QVector<int> all = outermost();
    const bool isWhole = all.size() > 1 && std::all_of(all.begin(), all.end(), [&](int shape) {
                             return shapes.contains(shape) || forgotten.contains(shape);
                         });
    for (auto one = order.largest.begin(); one != order.largest.end() && !isWhole;
         ++one) // together they outgrow nobody
        for (const int shape : body)
            if (at(shape).id == one.key() && (shapes.contains(shape) || shapes.contains(topOf(shape))))
                most = std::min(most, *one);
    if (shapes.size() == 1 && is(at(shapes.first()).node, "p:pic"))
        most = std::min(
            most, sharpGrowthOf(order.subjectOf(at(shapes.first())), boxes[shapes.first()].width(), page.width()));
    if (!order.drawing.isCover())
        return most;
    for (int title = 0; title < content.shapes.size(); ++title) // which nothing else outgrows
        for (const int shape : shapes)
            if (at(title).placeholder == "title" && at(title).hasText() && isSeen(title) && !shapes.contains(title) &&
                at(shape).hasText())
                most = std::min(most, std::max(1.0, growth * raised[title] * at(title).size() / at(shape).size()));
    return most;
}

// The signs of a list hang out of its letters, at the left.
double Drawing::hangOfMarks(const QRectF& used) const
{
    double left = used.left();
    for (const int shape : body) {
        if (at(shape).hasMarks())
            left = std::min(left, withoutInsets(shape, boxes[shape]).left());
    }
    return used.left() - left;
}

// It begins below the headline's first letter.
bool Drawing::keepsLeft(const QRectF& used) const
{
    constexpr double nearly = 0.016; // of the page's width
    const Passages& title = order.drawing.title;
    const auto beginsAt = [&](double left) {
        return std::abs(letters[title.first().parts.first().shape].left() - left) < nearly * page.width();
    };
    return !title.isEmpty() && (beginsAt(used.left()) || beginsAt(used.left() - hangOfMarks(used)));
}

// What the headline's words may cost, where it touches them.
double Drawing::leastBelowHeadline(const QRectF& used) const
{
    constexpr double gap = 5, touched = 3; // points; the words' box is higher than they are
    constexpr double hidden = 0.25;        // of their height
    const Passages& title = order.drawing.title;
    const QRectF words = title.isEmpty() ? QRectF() : letters[title.first().parts.first().shape];
    const auto isEmbedded = [&](int shape) { return at(shape).kind == Kind::Other; }; // such as a chart
    const auto isPicture = [&](int shape) { return at(shape).kind == Kind::Picture || isEmbedded(shape); };
    const auto hidesWords = [&](int shape) {
        return isPicture(shape) && shape > title.first().parts.first().shape &&
               (isEmbedded(shape) || !order.subjectOf(at(shape)).isSeeThrough) &&
               boxes[shape].intersects(words.adjusted(0, hidden * words.height(), 0, -hidden * words.height()));
    };
    if (!words.isEmpty() && std::all_of(body.begin(), body.end(), isPicture) && used.bottom() > room.center().y() &&
        std::any_of(body.begin(), body.end(), hidesWords))
        return leastOnWords;
    if (body.size() > 1 || at(body.first()).kind == Kind::Text || at(body.first()).kind == Kind::Chart ||
        used.center().y() < words.bottom())
        return leastGrown; // who knows what belongs to what; charts have air around them
    return grown(words, -touched * scale).intersects(used) ? leastBelowWords
           : grown(words, gap * scale).intersects(used)    ? leastNearWords
                                                           : leastGrown;
}

// 0 where nothing stands at that side of the page, or the drawing begins there, too.
double Drawing::leftOfHeadlineBesideBar() const
{
    const QRectF used = shownArea();
    const Passages& title = order.drawing.title;
    const double left = title.isEmpty() ? 0 : letters[title.first().parts.first().shape].left();
    const QRectF aside(page.left(), used.top(), left, used.height());
    return left < page.center().x() && used.left() > left - 1 && !isEvenIn(aside, order.inks.groundOf(used)) ? left : 0;
}

// Words would still stand on what they stood on, and come no nearer to the page's art and lines.
bool Drawing::keepsGrounds(const QTransform& move) const
{
    constexpr double clear = 0.3;                    // of the size of letters
    constexpr double alike = 1.3;                    // contrast
    constexpr double newOutline = 0.003, more = 1.3; // of the ground
    const CalmGround calm(bare, page, alike);
    return std::all_of(body.begin(), body.end(), [&](int text) {
        if (!at(text).hasText() || at(text).isPainted || !isSeen(text) || liesOnPanel(text))
            return true;
        const QRectF &former = letters[text], now = move.mapRect(former);
        const double size = at(text).size(), air = clear * size;
        return order.marks.leaveAir(former, now, size, move.m11()) &&
               contrast(order.inks.groundOf(former), order.inks.groundOf(now)) < alike &&
               artIn(now, page, bare, faintOutline) < more * artIn(former, page, bare, faintOutline) + newOutline &&
               (!calm.hasNoEdgeIn(grown(former, air)) || calm.hasNoEdgeIn(grown(now, air)));
    });
}

// The drawing as one.
struct Drawing::Whole {
    QRectF used;            // by it
    QRectF room;            // that it may take
    bool isCut = false;     // a picture that runs off the page: it shall be seen whole
    bool isAllText = false; // without panels
    bool keepsLeft = false;
};

bool Drawing::growAsWhole()
{
    Whole whole;
    whole.isCut =
        body.size() == 1 && at(body.first()).kind == Kind::Picture && shareIn(boxes[body.first()], page) < leastOnPage;
    whole.isAllText =
        std::all_of(body.begin(), body.end(), [&](int shape) { return at(shape).hasText() && !at(shape).isPainted; });
    whole.used = whole.isCut ? shownBox(body.first()) : shownArea();
    whole.room = roomAsWhole(whole.used);
    // Ornaments within the margins are looked out for when letters grow.
    area = areaBelow(whole.room.top());
    if (whole.used.isEmpty() || whole.room.isEmpty() || staysAsWhole(whole))
        return false;
    const double most = mostGrownAsWhole(whole.isAllText);
    alignAsWhole(whole, most);
    double by = growthIn(whole.room, whole.used, most);
    const double stretch = stretchIn(whole.room.height(), whole.used.height() * std::max(1.0, by));
    if (stretch > 1)
        by = std::max(1.0, by);
    else if (!whole.isCut && by < leastBelowHeadline(whole.used))
        return false;
    const std::optional<QTransform> way =
        wayAsWhole(whole, {whole.used.width() * by, whole.used.height() * by * stretch});
    if (!way)
        return false;
    for (const int shape : qAsConst(body)) {
        const QRectF frame = boxes[shape], words = letters[shape];
        moveBy(shape, *way);
        if (stretch <= 1 || !at(shape).hasText())
            continue;
        letters[shape] = centredIn(letters[shape], words.size() * by);
        if (!at(shape).isPainted) // letters are never stretched
            boxes[shape] = {letters[shape].topLeft() - (words.topLeft() - frame.topLeft()) * by, frame.size() * by};
    }
    growth = by;
    return true;
}

// What stands beside the headline grows away from it.
QRectF Drawing::besideHeadline(QRectF room, const QRectF& used) const
{
    const Passages& title = order.drawing.title;
    const QRectF headline = title.isEmpty() ? QRectF() : letters[title.first().parts.first().shape];
    if (headline.isEmpty() || sharedHeight(headline, used) <= 0)
        return room;
    if (headline.right() < used.left())
        room.setLeft(std::max(room.left(), used.left()));
    else if (headline.left() > used.right())
        room.setRight(std::min(room.right(), used.right()));
    return room;
}

QRectF Drawing::roomAsWhole(const QRectF& used) const
{
    constexpr double ofCards = 14; // points around texts
    QRectF room = this->room & withinMargins();
    const double atSides = besideTitle * page.width();
    room = order.drawing.isCover() ? room & (page.adjusted(atSides, 0, -atSides, 0) | used)
                                   : inLineWithHeadline(room, used);
    if (!order.drawing.isCover() && !longTexts().isEmpty())
        room = grown(room, -ofCards * scale);
    room.setLeft(std::max(room.left(), leastBesideMarks * page.width() + usuallyGrown * hangOfMarks(used)));
    if (const double headline = leftOfHeadlineBesideBar(); headline > 0)
        room.setLeft(std::max(room.left(), headline));
    return besideHeadline(room, used);
}

QString Drawing::alignmentOf(int text) const
{
    return Inheritance(slide, at(text).node).ofParagraph(at(text).lines.first().paragraph, "algn").as_string("l");
}

// It belongs to something where it is.
bool Drawing::staysAsWhole(const Whole& whole) const
{
    if (body.size() == 1 && isPlacedOnPaper(body.first()))
        return true; // its letters can grow where they are
    if (!whole.isCut && shareIn(whole.used, grown(whole.room, page.height() * leastMargin)) < leastInRoom)
        return true; // to the deck's ornaments
    // Nobody knows the headline that is among the rest.
    return order.drawing.title.isEmpty() && !order.drawing.isCover() && whole.used.top() < headZone * page.height();
}

double Drawing::mostGrownAsWhole(bool isAllText) const
{
    double largest = 1; // of its letters
    for (const int shape : body)
        largest = std::max(largest, at(shape).hasText() && !at(shape).isHidden ? content.usualSize({shape}) : 0);
    const bool hasIcons = std::any_of(body.begin(), body.end(), [&](int shape) { return isIcon(at(shape)); });
    return std::min(largestGrowthOf(body), isAllText || hasIcons
                                               ? usuallyGrown
                                               : std::clamp(largestLetters * scale / largest, usuallyGrown, mostGrown));
}

// What is in the middle of the page stays there, and what begins at the left begins there.
void Drawing::alignAsWhole(Whole& whole, double most) const
{
    const double middle = page.center().x();
    const auto isAtLeft = [&](int shape) { return alignmentOf(shape) == "l"; };
    const bool isInMiddle = std::abs(whole.used.center().x() - middle) < nearMiddle * page.width();
    const bool isAloneInMiddle = isInMiddle && body.size() == 1; // put there by eye, whatever its alignment
    whole.keepsLeft = keepsLeft(whole.used) || (whole.isAllText && order.drawing.isCover() && !isAloneInMiddle &&
                                                std::all_of(body.begin(), body.end(), isAtLeft));
    QRectF& room = whole.room;
    if (!(whole.isAllText && whole.keepsLeft) && isInMiddle) {
        const double side = std::min(middle - room.left(), room.right() - middle);
        const QRectF around(middle - side, room.top(), 2 * side, room.height());
        room = growthIn(around, whole.used, most) < leastGrown ? room : around;
    }
    if (whole.keepsLeft) // also where the room begins further right, for cards
        room.setLeft(whole.used.left());
}

// As near to where it is as the room allows. Nothing where words would leave what they stand on.
std::optional<QTransform> Drawing::wayAsWhole(const Whole& whole, const QSizeF& size) const
{
    constexpr double stepDown = 0.01; // of the page's height
    constexpr int mostSteps = 5;
    const QRectF &used = whole.used, &room = whole.room;
    QRectF box = centredIn(used, size);
    if (box.width() < room.width() + 1) // else it reaches into the margins at both sides, as it did
        box.moveLeft(std::clamp(box.left(), room.left(), std::max(room.left(), room.right() - box.width())));
    box.moveTop(std::clamp(box.top(), room.top(), std::max(room.top(), room.bottom() - box.height())));
    const bool isSmall = used.width() < smallDrawing * room.width() && used.height() < smallDrawing * room.height();
    if (whole.isCut || (isSmall && !whole.keepsLeft && !whole.isAllText))
        box.moveCenter(room.center());
    else if (!order.drawing.isCover() &&
             box.height() < lowDrawing * room.height()) // it hangs below the headline, with nothing under it
        box.moveCenter({box.center().x(), room.center().y() - slightlyAbove * room.height()});
    QTransform way = transformBetween(used, box);
    const bool hasGrounds = order.drawing.isCover() || !order.drawing.grounds.isEmpty(); // such as a photo above it
    for (int step = 0; hasGrounds && !keepsGrounds(way); ++step) { // a little lower it may be clear
        box.translate(0, stepDown * page.height());
        if (step == mostSteps || box.bottom() > room.bottom())
            return {};
        way = transformBetween(used, box);
    }
    return way;
}

// Boxes and the lines between them can become higher alone, until they have a good form.
double Drawing::stretchIn(double room, double height) const
{
    constexpr int fewest = 3;
    constexpr double ofMost = 0.6, ofEach = 0.75; // height by width
    constexpr double least = 1.12;
    QVector<double> forms;
    for (const int shape : body) {
        const SlideShape& one = at(shape);
        const QString form = one.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        const bool isBox = one.kind == Kind::Text && (form.endsWith("ect") || form.startsWith("flowChart"));
        if (one.isHidden)
            continue;
        if (one.group >= 0 || (!isLine(shape) && !isBox) || (isBox && one.rotation != 0))
            return 1;
        if (one.isPainted && one.hasText())
            forms += one.box.height() / one.box.width();
    }
    if (forms.size() < fewest)
        return 1;
    std::sort(forms.begin(), forms.end());
    const double by = std::min({room / height, ofMost / forms[forms.size() / 2], ofEach / forms.last()});
    return by < least ? 1 : by;
}
