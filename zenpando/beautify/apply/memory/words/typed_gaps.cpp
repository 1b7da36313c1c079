/*
 * Keeps words at their height beside or below drawings when other letters change the lines above
 * them. The constructor stores two kinds of Gap: paragraphs under blank lines that a picture
 * largely covers, and, through findPoints, paragraphs that each have a drawing at their side.
 * After the change, keep measures the same first lines again and shifts them by the space before
 * paragraphs. Heights are compared in points on the slide, while the layout works in twips within
 * the shape. A changed text or a moved picture makes its entry void.
 */
#include "zenpando/beautify/apply/memory/words/typed_gaps.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double twipsPerPoint = 20;

// The layout's rectangle is only scaled and shifted by the frame's corner, which fits neither
// turned nor vertical text; the constructor leaves those out.
QRectF firstLineOf(const drawing::AbstractShape& leaf, int paragraph)
{
    const text::TextLayout& layout = leaf.textBody()->layout();
    const QRectF line = layout.lineRectangle(layout.lineAt(leaf.textBody()->paragraph(paragraph).start));
    return QRectF(line.topLeft() / twipsPerPoint, line.size() / twipsPerPoint).translated(leaf.api().frame().topLeft());
}

// Several blank lines in a row count once, by the paragraph that follows them.
bool isBelowBlankLines(const text::TextBody& body, int paragraph)
{
    return paragraph > 0 && !body.isBlank(paragraph) && body.isBlank(paragraph - 1);
}

QRectF wholeParagraph(const drawing::AbstractShape& leaf, int paragraph)
{
    const text::TextBody& body = *leaf.textBody();
    const text::TextSpan span = body.paragraph(paragraph);
    const QRectF words = body.layout().rectangle(span.start, span.length);
    return QRectF(words.topLeft() / twipsPerPoint, words.size() / twipsPerPoint)
        .translated(leaf.api().frame().topLeft());
}

// From the top of the first blank line in the row to the top of the words below it. The walk may
// go up to the first paragraph.
QRectF gapAbove(const drawing::AbstractShape& leaf, int paragraph)
{
    int first = paragraph;
    while (first > 0 && leaf.textBody()->isBlank(first - 1))
        --first;
    return {firstLineOf(leaf, first).topLeft(), firstLineOf(leaf, paragraph).topRight()};
}

// In points, whichever way it was set. Space counted in lines is taken as that many letter sizes:
// 0.5 at 24 points gives 12.
double spaceBefore(const text::TextBody& body, int paragraph)
{
    const int start = body.paragraph(paragraph).start;
    const text::Spacing space = body.paragraphProperties(start).spacing(text::SpaceBefore);
    const double unit = space.inLines ? body.runProperties(start).size() / twipsPerPoint : 1;
    return std::max(0.0, space.value * unit);
}

// Written in points even where it was counted in lines, so it no longer follows the size of the
// letters.
void setSpaceBefore(text::TextBody& body, int paragraph, double points)
{
    text::PropertySet space(text::PropertySet::Kind::Paragraph);
    space.setSpacing(text::SpaceBefore, {points, false});
    const text::TextSpan span = body.paragraph(paragraph);
    body.apply(space, span.start, span.length);
}

// Down, or up as far as there is space between the empty lines.
void moveBy(text::TextBody& body, int paragraph, double way)
{
    if (way > 0)
        return setSpaceBefore(body, paragraph, spaceBefore(body, paragraph) + way);
    // Takes from the paragraph first, then from the blank ones above it, until the way is used up:
    // 10 points up with 4 before each paragraph takes 4, 4 and 2. It ends at the next written
    // paragraph, whose own space stays, and what can't be found by then is dropped.
    for (int number = paragraph; way < 0 && number > 0 && (number == paragraph || body.isBlank(number)); --number) {
        const double own = spaceBefore(body, number), less = std::min(own, -way);
        if (less > 0)
            setSpaceBefore(body, number, own - less);
        way += less;
    }
}

} // namespace

TypedGaps::TypedGaps(_Slide& slide)
{
    constexpr double most = 0.5; // of the gap's height
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::vector<Part> parts;
    // Candidates for findPoints: whatever is visible and isn't plain text.
    for (const drawing::AbstractShape* leaf : leaves)
        if (const QRectF seen = isShown(leaf->api()) ? seenFrame(leaf->api()) : QRectF();
            !seen.isEmpty() && !isPlainTextShape(&leaf->api()))
            parts.push_back({&leaf->api(), seen});
    for (const drawing::AbstractShape* leaf : shownTexts(slide)) {
        const text::TextBody& body = *leaf->textBody();
        if (leaf->api().rotation() != 0 || body.layout().isVertical())
            continue;
        findPoints(*leaf, parts);
        for (int number = 1; number < body.paragraphCount(); ++number) {
            if (!isBelowBlankLines(body, number))
                continue;
            const QRectF gap = gapAbove(*leaf, number);
            // The picture has to cover more than half of the gap's height: over 100 points of a
            // gap of 200. One whose visible frame encloses the whole text shape lies around or
            // behind it and leaves no gap.
            const auto picture = std::ranges::find_if(leaves, [&](const drawing::AbstractShape* other) {
                return other != leaf && isShown(other->api()) &&
                       (seenFrame(other->api()) & gap).height() > most * gap.height() &&
                       !seenFrame(other->api()).contains(leaf->api().frame());
            });
            if (picture != leaves.end())
                m_gaps.push_back({leaf->id(), (*picture)->id(), (*picture)->api().frame(), body.text(), number,
                                  firstLineOf(*leaf, number).center().y()});
        }
    }
}

// Takes the parts by value, because it uses up its list for each text. Parts that overlap are
// treated as one drawing, and a drawing makes a point if it is level with a single paragraph.
void TypedGaps::findPoints(const drawing::AbstractShape& leaf, std::vector<Part> parts)
{
    const text::TextBody& body = *leaf.textBody();
    std::vector<std::pair<int, QRectF>> paragraphs;
    QRectF text;
    for (int number = 0; number < body.paragraphCount(); ++number)
        if (!body.isBlank(number)) {
            paragraphs.emplace_back(number, wholeParagraph(leaf, number));
            text |= paragraphs.back().second;
        }
    // A single paragraph has no distance to another that could be kept.
    if (paragraphs.size() < 2)
        return;
    // What reaches into the width of the words isn't beside them.
    std::erase_if(parts, [&](const Part& part) {
        const bool isBeside = part.seen.right() <= text.left() || part.seen.left() >= text.right();
        return part.shape == &leaf.api() || !isBeside;
    });
    // The paragraph's middle has to lie within the drawing's height: one from 100 to 126 is level
    // with a paragraph from 100 to 130, whose middle is 115.
    const auto areLevel = [](const QRectF& seen, const QRectF& paragraph) {
        return seen.top() < paragraph.center().y() && seen.bottom() > paragraph.center().y();
    };
    const auto isLevelWithAny = [&](const Part& part) {
        return std::ranges::any_of(paragraphs, [&](const auto& one) { return areLevel(part.seen, one.second); });
    };
    std::vector<Gap> points;
    // The search starts over each time, so it counts on takeHeap taking parts out of the list;
    // otherwise it would find the same one forever.
    for (auto first = parts.begin(); (first = std::ranges::find_if(parts, isLevelWithAny)) != parts.end();) {
        const std::vector<Part> drawing =
            takeHeap(parts, first, [](const Part& one, const Part& other) { return one.seen.intersects(other.seen); });
        QRectF seen;
        for (const Part& part : drawing)
            seen |= part.seen;
        const auto isLevel = [&](const auto& paragraph) { return areLevel(seen, paragraph.second); };
        const auto point = std::ranges::find_if(paragraphs, isLevel);
        // A drawing that spans two paragraphs belongs to neither, and a second drawing beside the
        // same paragraph adds nothing.
        if (std::ranges::count_if(paragraphs, isLevel) == 1 &&
            std::ranges::find(points, point->first, &Gap::paragraph) == points.end())
            points.push_back({leaf.id(), drawing.front().shape->id(), drawing.front().shape->frame(), body.text(),
                              point->first, firstLineOf(leaf, point->first).center().y(),
                              firstLineOf(leaf, 0).center().y()});
    }
    std::ranges::sort(points, {}, &Gap::paragraph); // each takes those below along
    // One point alone is no row of points. The first paragraph counts towards the two but isn't
    // stored, as the distances of the others are measured from it.
    if (points.size() > 1)
        std::ranges::copy_if(points, std::back_inserter(m_gaps), [](const Gap& point) { return point.paragraph > 0; });
}

void TypedGaps::keep(_Slide& slide) const
{
    constexpr double unseen = 1; // points
    for (const Gap& gap : m_gaps) {
        Shape* text = slide.shapes().findById(gap.text);
        const Shape* picture = slide.shapes().findById(gap.picture);
        // The stored height means something only next to the same picture in the same place, and
        // the paragraph's number only in the same letters.
        if (!text || !picture || picture->frame() != gap.place || !text->drawing().hasText() ||
            text->drawing().textBody()->text() != gap.letters)
            continue;
        text::TextBody& body = *text->drawing().textBody();
        const auto middleOf = [&](int paragraph) { return firstLineOf(text->drawing(), paragraph).center().y(); };
        // For points the target moves along with the first paragraph. If that went from 80 to 85
        // and a point from 140 to 139, the way is 140 + 5 - 139 = 6 points down. The distance then
        // comes out right even in text anchored to its middle, which shifts as a whole when space
        // is added.
        const double moved = gap.first ? middleOf(0) - *gap.first : 0;
        const double way = gap.middle + moved - middleOf(gap.paragraph);
        const bool hasGrown = gap.first && way < 0; // the air between its points isn't given up for that
        if (std::abs(way) <= unseen || hasGrown)
            continue;
        // More space may make a text that fits itself to its shape shrink. The step fails if the
        // letters or the line spacing end up tighter than they were before the move.
        const double scale = body.shownFontScale(), reduction = body.frameStyle().lineReduction;
        slide.presentation().transactionTool().change([&] {
            moveBy(body, gap.paragraph, way);
            body.layoutNow();
            return body.shownFontScale() >= scale && body.frameStyle().lineReduction <= reduction ? S_OK : E_FAIL;
        });
    }
}
