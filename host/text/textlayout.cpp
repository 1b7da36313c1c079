/*
 * Lays text out and answers where its characters stand. The constructor breaks the text into lines
 * in their own space, then builds one transform from there to the shape, and its inverse.
 * Questions about positions find their line by lineAt, measure in the space of the lines and map
 * the result to the shape; a point goes the other way. Positions count in the whole body, while
 * the Qt lines count in their paragraph, so the paragraph's start is taken off or added at each
 * crossing.
 */
#include "host/text/textlayout.h"

#include "host/text/textlayout_p.h"

#include <cmath>

namespace text
{

namespace
{

// True for Rotated270 too, whose lines run upwards; what matters to callers is that lines run
// along the height of the frame.
bool runsDownwards(TextDirection direction)
{
    return direction != TextDirection::Horizontal;
}

QSizeF roomIn(const QRectF& frame, TextDirection direction)
{
    return runsDownwards(direction) ? frame.size().transposed() : frame.size();
}

QTransform turnInto(const QRectF& frame, TextDirection direction)
{
    if (direction == TextDirection::Horizontal)
        return QTransform::fromTranslate(frame.left(), frame.top());
    // The start of the first line goes to the bottom left corner; x then runs up and further lines
    // follow to the right.
    if (direction == TextDirection::Rotated270)
        return {0, -1, 1, 0, frame.left(), frame.bottom()};
    // The start goes to the top right corner; x runs down and further lines follow to the left.
    return {0, 1, -1, 0, frame.right(), frame.top()};
}

QRectF lessMargins(const QRectF& area, const QMarginsF& margins)
{
    // May have a negative size, whose center still lies midway between the crossed edges. A width
    // of 100 with margins of 80 and 60 puts them at 80 and 40, and the frame becomes 1 wide around
    // 60.
    QRectF frame = area.marginsRemoved(margins);
    // Margins that leave no room meet in the middle.
    if (frame.width() < 1)
        frame.setRect(frame.center().x() - 0.5, frame.y(), 1, frame.height());
    if (frame.height() < 0)
        frame.setRect(frame.x(), frame.center().y(), frame.width(), 0);
    return frame;
}

} // namespace

// The frame is made from the input and the flow from both, so the members must be declared in this
// order. The flow keeps a reference to its input, hence it gets the member and not the parameter.
TextLayout::Private::Private(const TextLayoutInput& given)
    : input(given)
    , frame(lessMargins(input.area, input.frame.margins))
    , flow(input, roomIn(frame, input.frame.direction))
{
    const FrameStyle& style = input.frame;
    const QSizeF room = roomIn(frame, style.direction);
    if (style.direction == TextDirection::Mongolian)
        for (FlowLine& line : flow.lines)
            line.top = flow.height - line.top - line.height;

    // Negative when the text overflows. Text 140 high in 100 of room then starts 20 before the
    // frame if anchored in the middle, 40 before it if at the bottom.
    const double free = room.height() - flow.height;
    const double down = style.anchor == 3 ? free / 2 : style.anchor == 4 ? free : 0;
    double along = 0;
    if (style.isCentered && style.columns == 1) {
        double left = room.width();
        double right = 0;
        for (const FlowLine& line : flow.lines) {
            left = std::min(left, line.textStart);
            right = std::max(right, line.textEnd);
        }
        // Moves all lines by the same amount, so they keep their alignment to each other. In a
        // room of 200, lines that reach from 0 to 120 move by 40.
        along = (room.width() - right - left) / 2;
    }
    // Qt applies the left factor first: the shift happens in the space of the lines, so anchoring
    // works along the stack of lines in vertical text too.
    toFrame = QTransform::fromTranslate(along, down) * turnInto(frame, style.direction);
    if (style.rotation != 0) {
        const QPointF center = frame.center();
        // Turns about the center of the frame: the center goes to the origin, is turned there and
        // goes back.
        toFrame *= QTransform::fromTranslate(-center.x(), -center.y()) * QTransform().rotate(style.rotation) *
                   QTransform::fromTranslate(center.x(), center.y());
    }
    // Must come after the last change to toFrame, or points would map back to the wrong place.
    fromFrame = toFrame.inverted();
    lettersOfLines.resize(flow.lines.size());
}

QTextLine TextLayout::Private::textLine(const FlowLine& line) const
{
    return flow.paragraphs[static_cast<size_t>(line.paragraph)].text->lineAt(line.number);
}

// Gives the x of a position in the space of the lines. Positions outside the line are clamped to
// its ends.
double TextLayout::Private::placeOf(const FlowLine& line, int position) const
{
    const FlowParagraph& paragraph = flow.paragraphs[static_cast<size_t>(line.paragraph)];
    const QTextLine text = textLine(line);
    if (!text.isValid())
        return line.textStart;
    const int last = text.textStart() + text.textLength();
    const int inParagraph = std::clamp(position - paragraph.start, text.textStart(), last);
    return line.left + text.cursorToX(inParagraph);
}

QRectF TextLayout::Private::rectangleOf(const FlowLine& line, int start, int end) const
{
    // The text's start may lie right of its end, and std::clamp needs its bounds in order.
    // Clamping to them keeps trailing blanks and hanging marks out of the width.
    const double low = std::min(line.textStart, line.textEnd);
    const double high = std::max(line.textStart, line.textEnd);
    const auto placeAt = [&](int position) { return std::clamp(placeOf(line, position), low, high); };
    // The braces choose the std::minmax that returns values; with two plain arguments it would
    // return references to temporaries.
    auto [left, right] = std::minmax({placeAt(start), placeAt(end)});
    // Among words of both directions the first and the last character may stand side by side.
    const FlowParagraph& paragraph = flow.paragraphs[static_cast<size_t>(line.paragraph)];
    const QStringView letters = QStringView(paragraph.source->text).mid(start - paragraph.start, end - start);
    const auto runsLeft = [](QChar c) { return c.direction() == QChar::DirR || c.direction() == QChar::DirAL; };
    const QTextLine text = textLine(line);
    if (!text.isValid() || std::none_of(letters.begin(), letters.end(), runsLeft))
        return {left, line.top, right - left, line.height};
    // Looks at both edges of each character, since the outermost place may belong to one in the
    // middle of the range.
    for (int position = start; position < end; ++position)
        for (const QTextLine::Edge edge : {QTextLine::Leading, QTextLine::Trailing}) {
            const double place = std::clamp(line.left + text.cursorToX(position - paragraph.start, edge), low, high);
            left = std::min(left, place);
            right = std::max(right, place);
        }
    return {left, line.top, right - left, line.height};
}

TextLayout::TextLayout(const TextLayoutInput& input)
    : d(new Private(input))
{
}

// Defined here because the unique_ptr can delete Private only where its type is complete.
TextLayout::~TextLayout() = default;

const TextLayoutInput& TextLayout::input() const
{
    return d->input;
}

QRectF TextLayout::frameRectangle() const
{
    return d->frame;
}

QRectF TextLayout::textRectangle() const
{
    QRectF whole;
    for (const FlowLine& line : d->flow.lines) {
        // Empty lines count with their height.
        const QRectF one(line.textStart, line.top, std::max(1e-3, line.textEnd - line.textStart), line.height);
        whole = whole.isNull() ? one : whole.united(one);
    }
    // For a rotated frame style this is the upright box around the turned text, thus larger than
    // the text itself.
    return d->toFrame.mapRect(whole);
}

bool TextLayout::isVertical() const
{
    return runsDownwards(d->input.frame.direction);
}

int TextLayout::lineCount() const
{
    return static_cast<int>(d->flow.lines.size());
}

TextSpan TextLayout::line(int number) const
{
    if (number < 0 || number >= lineCount())
        return {};
    const FlowLine& line = d->flow.lines[static_cast<size_t>(number)];
    return {line.start, line.length};
}

int TextLayout::lineAt(int position) const
{
    const auto& lines = d->flow.lines;
    const auto after = std::upper_bound(lines.begin(), lines.end(), position,
                                        [](int position, const FlowLine& line) { return position < line.start; });
    return std::max(0, static_cast<int>(after - lines.begin()) - 1);
}

QRectF TextLayout::lineRectangle(int number) const
{
    const TextSpan span = line(number);
    return rectangle(span.start, span.length);
}

QRectF TextLayout::rectangle(int start, int length) const
{
    QRectF whole;
    for (const QRectF& one : selection(start, length))
        whole = whole.isNull() ? one : whole.united(one);
    return whole;
}

std::vector<QRectF> TextLayout::selection(int start, int length) const
{
    std::vector<QRectF> rectangles;
    const int end = start + std::max(0, length);
    const int first = lineAt(start);
    // Asks for the last character, not for the end: with lines at 0 and 6, a range of 6 from 0
    // touches only the first line. A length of 0 or less leaves one rectangle without width.
    const int last = length > 0 ? lineAt(end - 1) : first;
    for (int i = first; i <= last; ++i) {
        const FlowLine& line = d->flow.lines[static_cast<size_t>(i)];
        const QRectF one = d->rectangleOf(line, std::max(start, line.start), std::min(end, line.start + line.length));
        rectangles.push_back(d->toFrame.mapRect(one));
    }
    return rectangles;
}

int TextLayout::positionAt(const QPointF& point) const
{
    const QPointF place = d->fromFrame.map(point);
    const FlowLine* nearest = nullptr;
    double least = 0;
    for (const FlowLine& line : d->flow.lines) {
        const double above = line.top - place.y();
        const double below = place.y() - line.top - line.height;
        const double beside = std::max({0.0, line.textStart - place.x(), place.x() - line.textEnd});
        // Among the columns the nearest one counts, among the lines of a column only the height.
        const double far = std::max({0.0, above, below}) * 1000 + (d->input.frame.columns > 1 ? beside : 0);
        if (!nearest || far < least)
            nearest = &line, least = far;
    }
    const QTextLine text = d->textLine(*nearest);
    if (!text.isValid())
        return nearest->start;
    const int start = d->flow.paragraphs[static_cast<size_t>(nearest->paragraph)].start;
    // Takes off the shift that placeOf adds, because the Qt line doesn't know it.
    const int position = start + text.xToCursor(place.x() - nearest->left);
    // Keeps the caret on the line that was hit; the place after its last character would already
    // show on the next one.
    return std::clamp(position, nearest->start, lineEnd(nearest->start));
}

QRectF TextLayout::caretRectangle(int position) const
{
    const FlowLine& line = d->flow.lines[static_cast<size_t>(lineAt(position))];
    // Has no width in the space of the lines; mapped to quarter-turned text it has no height
    // instead.
    return d->toFrame.mapRect(QRectF(d->placeOf(line, position), line.top, 0, line.height));
}

int TextLayout::positionOnNextLine(int position, int direction, qreal along) const
{
    const int number = lineAt(position) + (direction < 0 ? -1 : 1);
    if (number < 0)
        return 0;
    // Below the last line the caret goes to the end of the line it is on, as above the first it
    // goes to the start of the text.
    if (number >= lineCount())
        return lineEnd(position);
    // Only the coordinate across the lines is used from this point; "along" replaces the other, so
    // the caret keeps its place over lines of different lengths.
    const QPointF middle = d->toFrame
                               .mapRect(QRectF(0, d->flow.lines[static_cast<size_t>(number)].top, 0,
                                               d->flow.lines[static_cast<size_t>(number)].height))
                               .center();
    return positionAt(isVertical() ? QPointF(middle.x(), along) : QPointF(along, middle.y()));
}

int TextLayout::lineStart(int position) const
{
    return line(lineAt(position)).start;
}

int TextLayout::lineEnd(int position) const
{
    // The place after the last character of a wrapped line belongs to the next one.
    const TextSpan span = line(lineAt(position));
    // The length includes the break or mark, so a line at 0 with length 6 ends at 5, before its
    // break. An empty line ends where it starts.
    return span.start + std::max(0, span.length - 1);
}

} // namespace text
