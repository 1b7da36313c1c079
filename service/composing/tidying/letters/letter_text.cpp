/*
 * Works out how a text stands in its drawing, as a basis for making its letters larger. textOf
 * gathers this into a LetterText: which point is held, its margins, and whether it may shift. For
 * that it asks the helpers that look through the other shapes for signs, twins and shared edges.
 * The remaining functions judge pictures, blank lines and line breaks. Many limits are multiples
 * of the letters' present size, which is their own size times growth times raised. Only
 * dropLeadingBreaks changes the slide.
 */
#include "service/composing/tidying/letters/letter_text.h"

#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/letters/room_for_letters.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

// An icon or dot, which it belongs to.
static bool hasSignBefore(const Drawing& drawing, int shape)
{
    const QRectF& letters = drawing.letters[shape];
    const double size = drawing.at(shape).size() * drawing.growth * drawing.raised[shape];
    // Only a single line counts, and the sign must be small and close: at 20 points it is under 60
    // each way, ends less than 30 before the words or 4 inside them, and has its middle less than
    // 10 above or below theirs.
    return drawing.at(shape).lines.size() == 1 && letters.height() < 2 * size &&
           std::any_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
               const QRectF box = drawing.shownBox(other);
               const double gap = letters.left() - box.right();
               return !drawing.at(other).hasText() && !drawing.isLine(other) && box.height() < 3 * size &&
                      box.width() < 3 * size && gap > -0.2 * size && gap < 1.5 * size &&
                      std::abs(box.center().y() - letters.center().y()) < 0.5 * size;
           });
}

// The icon or tick below which a caption stands, whatever it is aligned to; else -1.
static int signAbove(const Drawing& drawing, const RoomForLetters& room, int shape)
{
    const QRectF& letters = drawing.letters[shape];
    const double size = drawing.at(shape).size() * drawing.growth * drawing.raised[shape];
    if (drawing.at(shape).lines.size() != 1 || letters.height() > 2 * size)
        return -1;
    const bool alignmentIsLeft = room.alignmentOf(shape) == "l";
    int found = -1;
    // Starting at one size, this is also the limit for how far off the words' middle a sign may
    // be. Each hit narrows it, so the nearest wins.
    double nearest = size; // of their middles
    for (const int other : drawing.body) {
        const QRectF box = drawing.shownBox(other);
        const bool isTick = box.width() < 1 && !alignmentIsLeft;
        const double away = std::abs(box.center().x() - letters.center().x());
        // Shared left edges speak for a column, not for a caption. An icon from 100 to 140 and
        // words from 100 to 160 have middles 10 apart but equal left edges, so the icon is passed
        // over.
        const bool sharesLeft = alignmentIsLeft && std::abs(box.left() - letters.left()) <= std::min(size, away);
        if (!drawing.at(other).hasText() && (!drawing.isLine(other) || isTick) && box.width() < 2 * letters.width() &&
            !sharesLeft && box.bottom() < letters.center().y() && letters.top() - box.bottom() < 2 * size &&
            away < nearest) {
            found = other;
            nearest = away;
        }
    }
    return found;
}

// As exactly as people do that by hand.
static bool isInLineWithOthers(const Drawing& drawing, int shape, double (*at)(const QRectF&))
{
    const double own = at(drawing.letters[shape]);
    const double nearly = 0.5 * drawing.at(shape).size() * drawing.growth * drawing.raised[shape];
    const auto hasIt = [&](const QRectF& box) { return std::abs(at(box) - own) < nearly; };
    for (int other = 0; other < drawing.content.shapes.size(); ++other)
        if (other != shape && drawing.isSeen(other) && !drawing.isLine(other) && hasIt(drawing.shownBox(other)))
            return true;
    // The page counts like another shape, so words in its middle are in line even when alone.
    return hasIt(drawing.page);
}

QRectF pictureAbove(const Drawing& drawing, int text)
{
    constexpr double near = 2; // sizes of letters
    const QRectF& letters = drawing.letters[text];
    const double size = drawing.at(text).size() * drawing.growth * drawing.raised[text];
    // The first picture in the order of body that fits is taken. At 16 points the words may start
    // less than 16 above its lower edge or 32 below it, and stick out by less than 16 on either
    // side.
    for (const int other : drawing.body) {
        const QRectF picture = drawing.shownBox(other);
        const double below = letters.top() - picture.bottom();
        if (drawing.at(other).kind == Kind::Picture && below > -size && below < near * size &&
            letters.left() > picture.left() - size && letters.right() < picture.right() + size)
            return picture;
    }
    return {};
}

bool liesOnPicture(const Drawing& drawing, int text)
{
    constexpr double most = 0.8; // of its letters
    return std::any_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
        return drawing.at(other).kind == Kind::Picture &&
               shareIn(drawing.letters[text], drawing.shownBox(other)) > most;
    });
}

bool isMixed(const SlideShape& text)
{
    constexpr double most = 1.8;
    return std::any_of(text.lines.begin(), text.lines.end(), [](const SlideLine& line) {
        // Runs without a size of their own are left out. sz is in hundredths: in a line of 12, a
        // run with 2400 gives 24 > 1.8 * 12 = 21.6 and is mixed, one with 2000 is not.
        double least = line.size, largest = line.size;
        for (const pugi::xml_node run : line.paragraph.children("a:r"))
            if (const double size = run.child("a:rPr").attribute("sz").as_double() / 100; size > 0) {
                least = std::min(least, size);
                largest = std::max(largest, size);
            }
        return largest > most * least;
    });
}

bool hasColumns(const SlideShape& text)
{
    // Trimmed first, so that a tab used as an indent isn't taken for a column; only one between
    // words counts.
    return std::any_of(text.lines.begin(), text.lines.end(),
                       [](const SlideLine& line) { return line.text.trimmed().contains('\t'); });
}

bool endsWithBlankLine(const pugi::xml_node& text)
{
    // a:endParaRPr holds only formatting, so the piece before it decides. A break there, or no
    // piece at all, means a blank line; a run of mere spaces doesn't.
    pugi::xml_node last = text.last_child().last_child();
    if (is(last, "a:endParaRPr"))
        last = last.previous_sibling();
    return !is(last, "a:r") && !is(last, "a:fld");
}

double blankAbove(const Drawing& drawing, int text)
{
    const SlideShape& one = drawing.at(text);
    const QString anchor = Inheritance(drawing.slide, one.node).ofFrame("anchor").as_string("t");
    const bool isBlank = positionOf(one.lines.first().paragraph) > 0;
    const double above = drawing.letters[text].top() - drawing.withoutInsets(text, drawing.boxes[text]).top();
    // With another anchor the distance also depends on where the frame holds its words, so it
    // isn't taken for blank lines.
    return isBlank && anchor == "t" ? std::max(0.0, above) : 0;
}

void dropLeadingBreaks(pugi::xml_node paragraph)
{
    const auto isBlank = [](const pugi::xml_node& piece) {
        return is(piece, "a:br") || (is(piece, "a:r") && textOfRun(piece).trimmed().isEmpty());
    };
    // A copy, since children are removed while walking over them. a:pPr is skipped because it
    // holds the paragraph's settings and has to stay.
    const std::vector<pugi::xml_node> pieces(paragraph.children().begin(), paragraph.children().end());
    const auto first = pieces.begin() + (!pieces.empty() && is(pieces.front(), "a:pPr"));
    const auto words = std::find_if_not(first, pieces.end(), isBlank);
    // Runs of spaces go only together with a break, and a paragraph without words stays as it is.
    // Break, space, break, Word becomes Word.
    if (words != pieces.end() && std::any_of(first, words, [](auto& piece) { return is(piece, "a:br"); }))
        std::for_each(first, words, [&](const pugi::xml_node& piece) { paragraph.remove_child(piece); });
}

bool isNoteBelowHeading(const SlideShape& text)
{
    constexpr double larger = 1.1; // than the note
    if (text.lines.size() < 2 || text.hasMarks())
        return false;
    const SlideLine &heading = text.lines.first(), &note = text.lines.last();
    return (heading.bold && !note.bold) || heading.size > larger * note.size;
}

// Gives 0 also when nothing is recorded for the shape, as value() then returns an empty list.
// standsWhole therefore goes by the height instead.
int linesOfUsers(const Drawing& drawing, int text)
{
    const QVector<PaintedLine> lines = drawing.order.users.lines.value(idOf(drawing.at(text).node));
    return int(std::count_if(lines.begin(), lines.end(),
                             [](const PaintedLine& one) { return !one.text.trimmed().isEmpty(); }));
}

bool standsWhole(const Drawing& drawing, const LetterText& text)
{
    const int paragraphs = drawing.at(text.shape).lines.size(), lines = linesOfUsers(drawing, text.shape);
    // One paragraph of 20 points is whole below a height of 34; two lines with usual spacing would
    // take some 48.
    return lines > 0 ? lines <= paragraphs : text.letters.height() < 1.7 * text.size * paragraphs;
}

// As they are painted, whatever measuring says.
static int linesOfUsers(const Drawing& drawing, int text, const SlideLine& line)
{
    const QVector<PaintedLine> lines = drawing.order.users.lines.value(idOf(drawing.at(text).node));
    const int paragraph = positionOf(line.paragraph);
    return int(
        std::count_if(lines.begin(), lines.end(), [&](const PaintedLine& one) { return one.paragraph == paragraph; }));
}

bool addsPoorLine(const Drawing& drawing, const LetterText& text, const SlideLine& line, const Measure::Text& measured,
                  const LargerLine& now)
{
    constexpr int most = 3;       // lines; more are running text
    constexpr double stub = 0.35; // of a line
    constexpr double ofLabel = 16;
    const int lines = measured.linesIn(now.width), former = linesOfUsers(drawing, text.shape, line);
    if (former == 0 || lines <= former || lines > most || drawing.at(text.shape).hasMarks())
        return false;
    // A label stood in one line, is shorter than 16 sizes and is no caption. Breaking it is poor
    // unless the letters become clearly larger. Other words are judged by their last line alone:
    // at a width of 20 it has to reach 7.
    const bool isLabel =
        former == 1 && measured.width() < ofLabel && standsWhole(drawing, text) && !isBelowPicture(drawing, text.shape);
    return measured.lastLineIn(now.width) < stub * now.width || (isLabel && !now.isClearlyLarger);
}

bool endsWithLoneWord(const Measure::Text& measured, double width)
{
    // In sizes of letters and the same for every width, unlike the stub above. A single line
    // doesn't count, however short it is.
    constexpr double lone = 3.5;
    return measured.linesIn(width) > 1 && measured.lastLineIn(width) < lone;
}

// It stands in a row or column with a box of that size, which would have to grow along.
static bool hasTwin(const Drawing& drawing, int box)
{
    constexpr double alike = 0.1, nearly = 4; // of its size; points
    const auto areAlike = [](double one, double other) { return std::abs(one - other) < alike * one; };
    const auto areInLine = [&](double one, double other) { return std::abs(one - other) < nearly * drawing.scale; };
    const QRectF& own = drawing.boxes[box];
    // Equal width and left edge make a column, equal height and top a row; either is enough.
    return std::any_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
        const QRectF& there = drawing.boxes[other];
        return other != box && drawing.at(other).isPainted && drawing.at(other).hasText() &&
               ((areAlike(own.width(), there.width()) && areInLine(own.left(), there.left())) ||
                (areAlike(own.height(), there.height()) && areInLine(own.top(), there.top())));
    });
}

// No line leads to it, and it holds nothing else.
bool isNote(const Drawing& drawing, int text)
{
    constexpr double near = 4; // points
    const SlideShape& one = drawing.at(text);
    const QRectF& frame = drawing.boxes[text];
    const bool followsWords = textBodyOf(one.node).child("a:bodyPr").child("a:spAutoFit");
    if (drawing.order.drawing.isCover() || !one.isPainted || !followsWords || one.group >= 0 || one.rotation != 0 ||
        drawing.liesOnPanel(text) || hasTwin(drawing, text))
        return false;
    return std::none_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
        if (other == text || !drawing.isSeen(other))
            return false;
        if (!drawing.isLine(other))
            return shareIn(drawing.shownBox(other), frame) > 0.5;
        const auto [from, to] = drawing.endsOf(other);
        // A line may end just short of the box and still lead to it, so its ends are looked for in
        // a slightly wider frame.
        const QRectF around = grown(frame, near * drawing.scale);
        return around.contains(from) || around.contains(to);
    });
}

LetterText textOf(const Drawing& drawing, const RoomForLetters& room, int shape)
{
    const SlideShape& one = drawing.at(shape);
    const Inheritance inherited(drawing.slide, one.node);
    LetterText text;
    text.shape = shape;
    text.letters = drawing.letters[shape];
    text.size = drawing.content.usualSize({shape}) * drawing.growth * drawing.raised[shape];
    text.align = room.alignmentOf(shape);
    // Centred words behind an icon are held at their left, so that they grow away from it and not
    // into it.
    text.held = text.align == "ctr" && hasSignBefore(drawing, shape) ? "l" : text.align;
    text.middle = text.letters.center().x();
    text.isNote = isNote(drawing, shape);
    if (text.isNote && std::abs(text.middle - drawing.page.center().x()) < text.size)
        text.held = "ctr"; // as its box is
    text.isBound = (one.isPainted && !text.isNote) || drawing.isDeepInGroup(shape);
    // A sign above outranks the alignment: even words aligned left then keep to its middle.
    // Whether they may shift or give way is decided only without such a sign.
    if (const int sign = signAbove(drawing, room, shape); sign >= 0 && !text.isBound && text.align != "r") {
        text.held = "ctr";
        text.middle = drawing.shownBox(sign).center().x();
    } else {
        // Centred words may leave their middle only if neither another shape nor the page shares
        // it. The same goes for the left edge below, and there a sign before the words forbids it
        // too.
        text.mayShift = text.held == "ctr" && !text.isBound &&
                        !isInLineWithOthers(drawing, shape, [](const QRectF& box) { return box.center().x(); });
        text.mayGiveWay = text.held == "l" && !text.isBound && !hasSignBefore(drawing, shape) &&
                          !isInLineWithOthers(drawing, shape, [](const QRectF& box) { return box.left(); });
    }
    const QRectF frame = drawing.withoutInsets(shape, drawing.boxes[shape]);
    // Measured from the inner frame to where the letters really stand, on the side they are
    // aligned to. Letters that stick out of the frame give 0, not a negative margin.
    if (text.align == "l" && !text.isBound)
        text.margin = std::max(0.0, text.letters.left() - frame.left());
    else if (text.align == "r" && !text.isBound)
        text.margin = std::max(0.0, frame.right() - text.letters.right()) / drawing.growth; // it hasn't grown
    else if (!text.isBound) // the words stand in the middle of what a sign leaves of the frame
        text.margin = one.lines.first().margin;
    // The smallest margin of all lines counts, brought to the letters' present size: margins of 18
    // and 36 with a growth of 1.2 and raised at 1 give 21.6.
    if (text.align == "l" && !one.lines.first().text.isRightToLeft()) {
        text.hang = one.lines.first().margin;
        for (const SlideLine& line : one.lines)
            text.hang = std::min(text.hang, line.margin);
        text.hang *= drawing.growth * drawing.raised[shape];
    }
    // Such a line is moved in by spaces typed before it. A height under 1.7 sizes makes sure that
    // it hasn't wrapped.
    text.isShifted = text.align == "l" && text.margin > 0 && one.lines.size() == 1 &&
                     one.lines.first().text.startsWith(' ') && text.letters.height() < 1.7 * text.size;
    text.isLevel = QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value());
    // Only an explicit none turns wrapping off; a frame that says nothing about it wraps.
    text.wraps = qstrcmp(inherited.ofFrame("wrap").value(), "none") != 0;
    text.isInRow = isOneLine(text) && isBelowPicture(drawing, shape) &&
                   std::any_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
                       const QRectF& words = drawing.letters[other];
                       return other != shape && drawing.at(other).hasText() && isBelowPicture(drawing, other) &&
                              std::abs(words.top() - text.letters.top()) < 0.5 * text.size;
                   });
    return text;
}
