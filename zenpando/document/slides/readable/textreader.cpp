/*
 * Collects the coloured runs of text on a page, together with samples of the colours behind them.
 * The shapes are walked in the order of collection, and each is added to m_grounds before its
 * texts are read, so a text is measured against its own shape and those before it. A run is split
 * where its ground changes, then before a last word on another ground, then where an earlier state
 * had other colours. groundOf() takes the samples for all these steps, and contrastOf() and
 * isCovered() judge the finished runs.
 */
#include "zenpando/document/slides/readable/textreader.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/readable/text_grounds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/smartart.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textlayout.h"

#include <algorithm>
#include <limits>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::readable
{

namespace
{

constexpr double twipsPerPoint = 20;

// The lines around a cell are a good part of the few pixels behind its letters.
void dropRules(std::vector<QRgb>& ground)
{
    constexpr double most = 0.4;
    if (ground.empty())
        return;
    // The middle is taken once, before samples are erased. Of 40 samples, 10 of another colour are
    // dropped, being no more than 16; 20 would stay, as so many are a ground of their own.
    const auto isRule = [middle = middleOf(ground)](QRgb color) { return isAnotherColor(color, middle); };
    if (double(std::ranges::count_if(ground, isRule)) <= most * double(ground.size()))
        std::erase_if(ground, isRule);
}

// Rows are painted as high as their texts need, which may be more than the file says.
double loweringOf(const Shape& cell, const QRectF& shown)
{
    const QRectF stated = cell.frame();
    const int anchor = cell.textFrame().anchor();
    // A cell stated 20 high but shown 30 high from the same top moves its text by 0 when anchored
    // at the top, by 5 in the middle and by 10 at the bottom.
    return anchor == AnchorTop      ? shown.top() - stated.top()
           : anchor == AnchorMiddle ? shown.center().y() - stated.center().y()
                                    : shown.bottom() - stated.bottom();
}

// The sign for a page number is longer than the number, and looks out of what lies behind it.
SlideBase& slideWith(SlideBase& page)
{
    const std::vector<_Slide*> slides = page.presentation().slides().all();
    // Searched from the end, so the last slide that uses the page as layout or master is taken. A
    // page that no slide uses in this way stands for itself.
    const auto last = std::ranges::find_if(slides.rbegin(), slides.rend(), [&](const _Slide* slide) {
        return slide->layout() == &page || slide->master() == &page;
    });
    return last == slides.rend() ? page : **last;
}

} // namespace

TextReader::TextReader(SlideBase& page, const TextContrasts& before)
    : m_shownOn(slideWith(page))
    , m_theme(page.themeAgent().interpreter())
    , m_grounds(page, SlideGrounds::PageAlone)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape))
            continue;
        // Has to come before the reading, or the shape's own fill would be missing behind its
        // text.
        m_grounds.add(shape);
        if (const Table* table = shape.table())
            readCells(*table, before);
        else if (shape.hasSmartArt() == TriTrue)
            readSmartArt(shape);
        else
            readText(shape, before);
    }
}

void TextReader::readSmartArt(Shape& art)
{
    constexpr int samples = 200;
    // The callback only measures and answers with no new colour. The contrast stays unset where
    // the fill isn't solid or no ground was found.
    recolorSmartArtTexts(art, [&](const QRectF& place, const drawing::Fill& fill) {
        SmartArtText& text = m_smartArts[&art].emplace_back(m_grounds.colorsBehind(QPolygonF(place), samples));
        if (fill.kind() == FillType::Solid && !text.ground.empty())
            text.contrast = contrastOn(text.ground, fill.color().toRgb(m_theme));
        return std::optional<Color>();
    });
}

void TextReader::readCells(const Table& table, const TextContrasts& before)
{
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column) {
            const CellBlock area = table.mergeArea(row, column);
            // Rows and columns count from 1 here, but from 0 in the block. A merged block is read
            // once, at its first cell: one over columns 2 and 3 at column 2.
            if (area.isEmpty() || area.firstRow != row - 1 || area.firstColumn != column - 1)
                continue;
            Shape& cell = *table.cell(row, column);
            // groundOf() reads this, so it has to be set before the cell is read and go back to 0
            // after the table, or the shapes that follow would be sampled too low.
            m_lowered = twipsPerPoint * loweringOf(cell, table.shownFrame(row, column));
            readText(cell, before);
        }
    m_lowered = 0;
}

// Where one colour has taken the place of two: a white number on its box and the words beside it.
static TextRuns splitAtFormerColors(TextRun run, const QString& paragraph, int number, int paragraphStart,
                                    const TextContrasts& before)
{
    TextRuns parts;
    // Cuts off one former colour at a time. A run of 11 letters whose first 5 had another colour
    // gives parts of 5 and 6. An end that isn't ahead, or lies at or beyond the run's own, stops
    // the loop.
    while (!before.isNull()) {
        const int position = run.start - paragraphStart;
        const int length = before.endOfColorAt(paragraph, number, position) - position;
        if (length <= 0 || length >= run.length)
            break;
        parts.emplace_back(run).length = length;
        run.start += length;
        run.length -= length;
    }
    parts.push_back(run);
    return parts;
}

void TextReader::readText(Shape& shape, const TextContrasts& before)
{
    const text::TextBody* body = shape.drawing().textBody();
    int last = -1;
    for (TextRun& run : textRunsOf(shape)) {
        const int paragraph = body->paragraphAt(run.start);
        const text::TextSpan span = body->paragraph(paragraph);
        const QString words = body->text(span.start, span.length).trimmed();
        // Counted once per paragraph, not per run, and also where the run is then skipped, so
        // invisible texts keep their place in the numbering. The second "Total" on a page gets the
        // number 1.
        if (paragraph != last)
            ++m_counts[words];
        last = paragraph;
        // A gradient without stops has no colour to measure; contrastOf() would give the largest
        // float for it.
        const bool hasColor = run.fill.kind() == FillType::Solid ||
                              (run.fill.kind() == FillType::Gradient && !run.fill.stops().isEmpty());
        if (!run.isVisible || !hasColor)
            continue;
        for (const TextRun& line : splitAtGrounds(shape, *body, run))
            for (const TextRun& part : splitAtLastWord(shape, *body, line)) {
                const std::vector<QRgb> shared = groundOf(shape, *body, part);
                if (shared.empty())
                    continue;
                const int number = m_counts[words] - 1;
                for (const TextRun& one : splitAtFormerColors(part, words, number, span.start, before)) {
                    // An equal length means that the run wasn't split, so its samples are used
                    // again. A part without samples of its own takes those of the whole.
                    std::vector<QRgb> own = one.length == part.length ? shared : groundOf(shape, *body, one);
                    m_runs.push_back({&shape, one, words, number, one.start - span.start,
                                      own.empty() ? shared : std::move(own), contrastOfHighlight(shape, *body, one)});
                }
            }
    }
}

float TextReader::contrastOfHighlight(const Shape& shape, const text::TextBody& body, TextRun run) const
{
    if (!run.highlight)
        return 0;
    const QRgb highlight = run.highlight->toRgb(m_theme);
    // With the highlight still set, groundOf() would give back the highlight itself instead of
    // what lies behind it. The run is a copy, so the caller's keeps its highlight.
    run.highlight.reset();
    const std::vector<QRgb> ground = groundOf(shape, body, run);
    constexpr float pointsApart = 180; // in one channel, where it stands out as a contrast of 2 does
    const QRgb below = ground.empty() ? highlight : meanOf(ground);
    return ground.empty() ? 0
                          : std::max(drawing::contrast(highlight, below),
                                     1 + float(differenceBetween(highlight, below)) / pointsApart);
}

static bool isPlain(const std::vector<QRgb>& ground)
{
    return !isAnotherColor(meanOf(ground), middleOf(ground));
}

// Where the text goes on upon a card, or below one.
TextRuns TextReader::splitAtGrounds(const Shape& shape, const text::TextBody& body, const TextRun& run) const
{
    const text::TextLayout& layout = body.layoutOn(&m_shownOn);
    const int end = run.start + run.length;
    // On a fill or a highlight the ground goes along with the text, and a run on a single line has
    // nowhere to be split.
    if (shape.fill() || shape.isCell() || run.highlight || layout.lineAt(run.start) == layout.lineAt(end - 1))
        return {run};
    const std::vector<QRgb> whole = groundOf(shape, body, run);
    if (whole.empty() ||
        std::ranges::none_of(whole, [middle = middleOf(whole)](QRgb one) { return isAnotherColor(one, middle); }))
        return {run};
    TextRuns parts;
    std::vector<QRgb> ground; // of the last part
    for (int start = run.start, next = start; start < end; start = next) {
        while (next < end && layout.lineAt(next) == layout.lineAt(start))
            ++next;
        TextRun line = run;
        line.start = start;
        line.length = next - start;
        std::vector<QRgb> own = groundOf(shape, body, line);
        const bool isOther = !parts.empty() && !own.empty() && !ground.empty() && isPlain(own) && isPlain(ground) &&
                             isAnotherColor(meanOf(own), meanOf(ground));
        if (!parts.empty() && !isOther) {
            parts.back().length += line.length;
            continue;
        }
        parts.push_back(line);
        ground = std::move(own);
    }
    return parts;
}

// It may look out of the card behind the others, into another ground.
TextRuns TextReader::splitAtLastWord(const Shape& shape, const text::TextBody& body, const TextRun& run) const
{
    // "Made in Rome" gives 8, so the blank stays with the first part. A single word gives 0, as
    // lastIndexOf() returns -1.
    const int length = body.text(run.start, run.length).trimmed().lastIndexOf(QLatin1Char(' ')) + 1;
    if (length == 0 || shape.fill())
        return {run};
    TextRun first = run;
    first.length = length;
    TextRun last = run;
    last.start += length;
    last.length -= length;
    const std::vector<QRgb> ground = groundOf(shape, body, first);
    const std::vector<QRgb> groundOfLast = groundOf(shape, body, last);
    if (ground.empty() || groundOfLast.empty() || !isAnotherColor(meanOf(ground), meanOf(groundOfLast)))
        return {run};
    // Small runs are split only between two plain grounds; for large ones a clear difference of
    // the means is enough.
    if (!run.isLarge && (!isPlain(ground) || !isPlain(groundOfLast)))
        return {run};
    return {first, last};
}

std::vector<QRgb> TextReader::groundOf(const Shape& shape, const text::TextBody& body, const TextRun& run) const
{
    constexpr int mostSamples = 600;
    constexpr int fewestOfLine = 40;
    if (run.highlight)
        return {run.highlight->toRgb(m_theme)};
    // Qt applies the left transform first, so the text is lowered in the shape's own directions
    // before it is placed on the page.
    const QTransform toPage = QTransform::fromTranslate(0, m_lowered) * shapeToPage(shape.drawing());
    const text::TextLayout& layout = body.layoutOn(&m_shownOn);
    // Blanks at its ends may reach beyond the card that the letters are seen on.
    const QString words = body.text(run.start, run.length), letters = words.trimmed();
    std::vector<QRectF> lines = letters.isEmpty()
                                    ? layout.selection(run.start, run.length)
                                    : layout.selection(run.start + int(words.indexOf(letters)), int(letters.size()));
    // Lines have air above and below the letters, where a card behind these may have ended.
    constexpr double topOfLetters = 1.05, footOfLetters = 0.2; // above the line's foot, in sizes
    const double size =
        twipsPerPoint * getShapeTextRange(const_cast<Shape*>(&shape)).characters(run.start, run.length).font().size();
    for (QRectF& line : lines)
        if (size > 0 && line.height() > size && !layout.isVertical()) {
            // The top has to be set first, as it is measured from the old foot. At 20 points, or
            // 400 twips, a line from 520 to 1000 shrinks to 580 and 920.
            line.setTop(std::max(line.top(), line.bottom() - topOfLetters * size));
            line.setBottom(line.bottom() - footOfLetters * size);
        }
    // A text belongs to its own card, also where a few of its letters look out of it.
    const QRectF card({}, shape.drawing().frame().boundingRectangle(nullptr).size());
    const auto isOnCard = [&](const QRectF& line) { return line.intersects(card); };
    // If no line touches the card, they stay as they are, since clipping would leave nothing to
    // sample.
    if (shape.fill() && std::ranges::any_of(lines, isOnCard)) {
        std::erase_if(lines, std::not_fn(isOnCard));
        for (QRectF& line : lines)
            line &= card;
    }
    std::vector<QRgb> ground;
    for (const QRectF& line : lines) {
        // Three lines get 200 samples each, while 20 lines get 40 instead of 30, so that a short
        // share still says something. Without lines the loop is skipped, and the ground returned
        // is empty.
        const std::vector<QRgb> part = m_grounds.colorsBehind(toPage.map(QPolygonF(line)),
                                                              std::max(fewestOfLine, mostSamples / int(lines.size())));
        ground.insert(ground.end(), part.begin(), part.end());
    }
    if (shape.isCell())
        dropRules(ground);
    return ground;
}

float contrastOf(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::Fill& fill = seen.run.fill;
    if (fill.kind() != FillType::Gradient)
        return contrastOn(seen.ground, fill.color().toRgb(theme));
    float least = std::numeric_limits<float>::max(); // letters are lost where their last colour is
    for (const drawing::GradientStop& stop : fill.stops())
        least = std::min(least, contrastOn(seen.ground, stop.color.toRgb(theme)));
    return least;
}

Font fontOf(const SeenRun& seen)
{
    return getShapeTextRange(seen.shape).characters(seen.run.start, seen.run.length).font();
}

bool isCovered(const SeenRun& seen, const TextReader& reader,
               const std::function<bool(const SeenRun&)>& isMeantToBeSeen)
{
    // Of a text area of 100 by 50, more than 1000 have to be shared with one other text. Runs of
    // the same shape don't count, and an area of no size is not covered.
    constexpr double share = 0.2;
    const QRectF own = shapeTextBounds(seen.shape);
    return std::ranges::any_of(reader.runs(), [&](const SeenRun& other) {
        const QRectF common = other.shape == seen.shape ? QRectF() : shapeTextBounds(other.shape) & own;
        return common.width() * common.height() > share * own.width() * own.height() && isMeantToBeSeen(other);
    });
}

const TextContrasts::Stretch* formerOf(const SeenRun& seen, const TextContrasts& before)
{
    return before.at(seen.paragraph, seen.number, seen.position);
}

} // namespace BEAUTIFYDOCUMENT::readable
