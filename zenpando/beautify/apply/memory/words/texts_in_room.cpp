/*
 * Gives texts that shrink to fit their frames more room, so that another look leaves their letters
 * and lines about as large as they were. The constructor notes size, line distance, line count and
 * place of the slide's texts; keep() finds them again by id and by unchanged words. It tries the
 * mildest means first: a wider frame for a title on one line, then the old spacing, then a higher
 * frame, and somewhat smaller letters last. Steps that may fail run as transactions whose E_FAIL
 * takes them back. keepLevel() comes at the end, since it compares the frames that result.
 */
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Whose frame nobody sees.
std::vector<drawing::AbstractShape*> shrinkingTexts(_Slide& slide)
{
    std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    // A fill or an outline would show that the frame has grown. Groups, rotated and vertical texts
    // are left out because the reckoning below takes frames as upright and lets them grow up and
    // down.
    std::erase_if(leaves, [](drawing::AbstractShape* leaf) {
        Shape& shape = leaf->api();
        return !leaf->hasText() || !isShown(shape) || shape.parentGroup() || shape.rotation() != 0 || shape.fill() ||
               leaf->outline().isVisible() || shape.textFrame().orientation() != 1 ||
               shape.textFrame().autoSize() != FitShrinkText;
    });
    return leaves;
}

double sizeOf(const drawing::AbstractShape& leaf)
{
    // The size comes as it is shown, with the frame's font scale already in it: letters of 32 at a
    // scale of 0.75 count as 24.
    return leaf.api().textFrame().textRange().characters(0, 1).font().size();
}

double linesOf(const drawing::AbstractShape& leaf)
{
    // A reduction of 0.2 leaves 0.8 of the distance; 1 means that nothing was pressed together.
    return 1 - leaf.textBody()->frameStyle().lineReduction;
}

// Some have air to give.
bool areLinesTight(const drawing::AbstractShape& leaf)
{
    const text::Spacing lines = leaf.textBody()->paragraphProperties(0).spacing(text::LineSpacing);
    // Spacing of 1.2 lines reduced by 0.1 still leaves 1.1 and isn't tight, while 1.0 reduced by
    // 0.1 leaves 0.9 and is. A distance that isn't given in lines counts as tight.
    return !lines.inLines || lines.value - leaf.textBody()->frameStyle().lineReduction < 1;
}

int lineCountOf(const drawing::AbstractShape& leaf)
{
    return leaf.api().textFrame().textRange().lineCount();
}

bool isFooter(const Shape& shape)
{
    return placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()));
}

// The words that the slide's master and layout show on it. They come along into another look.
std::vector<QRectF> linesOfPage(_Slide& slide)
{
    std::vector<QRectF> lines;
    // Climbs from the slide to its parents and stops at the first page that hides the shapes of
    // its master, so nothing is collected from beyond it.
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (leaf->hasText() && !leaf->isPlaceholder() && isShown(leaf->api()))
                lines.push_back(shapeWordBounds(leaf->api()));
    }
    return lines;
}

// What stands above and below the text's column bounds it, and so does what it lies on. Lines of the page need air.
QRectF roomAround(Shape& text, std::vector<QRectF> linesOfPage)
{
    constexpr double air = 10;      // points
    constexpr double gap = 6;       // points
    constexpr double margin = 0.05; // of the page's height
    constexpr double overlap = 2;   // points that count for nothing
    const QRectF frame = text.frame();
    const QSizeF page = text.page().size();
    // On a page 540 points high the limits begin at 27 and 513. A frame that already reaches
    // further keeps its edge, so the room is never smaller than the frame and growth never becomes
    // negative.
    double top = std::min(frame.top(), margin * page.height());
    double bottom = std::max(frame.bottom(), (1 - margin) * page.height());
    std::vector<QRectF> others = artBeside(text.page(), frame);
    // Footers count as lines of the page and get the wider air; the rest counts with its seen
    // frame. The list came by value, so the caller's lines stay as they are.
    for (drawing::AbstractShape* leaf : collectSlideShapes(text.page().shapes(), Collect::Leaves))
        if (isFooter(leaf->api()) && leaf->hasText() && isShown(leaf->api()))
            linesOfPage.push_back(shapeWordBounds(leaf->api()));
        else if (&leaf->api() != &text && isShown(leaf->api()))
            others.push_back(seenFrame(leaf->api()));
    // Together with the gap this keeps the text 16 points away from such a line, but only 6 from a
    // picture.
    for (const QRectF& line : linesOfPage)
        others.push_back(line.adjusted(0, -air, 0, air));
    for (const QRectF& other : others) {
        // What surrounds the frame limits it from inside, 6 points before its own edges.
        if (other.contains(frame)) {
            top = std::max(top, std::min(frame.top(), other.top() + gap));
            bottom = std::min(bottom, std::max(frame.bottom(), other.bottom() - gap));
        } else if (other.right() > frame.left() + overlap && other.left() < frame.right() - overlap) {
            // The centres decide which side is blocked. For a frame that ends at 200, a picture
            // from 260 on sets the bottom to 254; one from 202 on would give 196, so the frame's
            // own 200 stays.
            if (other.center().y() > frame.center().y())
                bottom = std::min(bottom, std::max(frame.bottom(), other.top() - gap));
            else
                top = std::max(top, std::min(frame.top(), other.bottom() + gap));
        }
    }
    return QRectF(QPointF(frame.left(), top), QPointF(frame.right(), bottom));
}

// The same for what stands beside a single line.
QRectF rowAround(Shape& text, const QRectF& line)
{
    constexpr double gap = 6;       // points
    constexpr double margin = 0.05; // of the page's width
    const QRectF frame = text.frame();
    const QSizeF page = text.page().size();
    double left = std::min(frame.left(), margin * page.width());
    double right = std::max(frame.right(), (1 - margin) * page.width());
    // Obstacles are judged by the line of words, not by the frame, which may be much higher; the
    // limits still never fall inside the frame.
    std::vector<QRectF> others = artBeside(text.page(), line);
    for (drawing::AbstractShape* leaf : collectSlideShapes(text.page().shapes(), Collect::Leaves))
        if (&leaf->api() != &text && isShown(leaf->api()))
            others.push_back(seenFrame(leaf->api()));
    for (const QRectF& other : others) {
        if (other.contains(line)) {
            left = std::max(left, std::min(frame.left(), other.left() + gap));
            right = std::min(right, std::max(frame.right(), other.right() - gap));
        } else if (other.bottom() > line.top() && other.top() < line.bottom()) {
            if (other.center().x() > line.center().x())
                right = std::min(right, std::max(frame.right(), other.left() - gap));
            else
                left = std::max(left, std::min(frame.left(), other.right() + gap));
        }
    }
    return QRectF(QPointF(left, frame.top()), QPointF(right, frame.bottom()));
}

// Words that begin where others do belong in one column with them.
bool sharesItsEdge(Shape& text, double left)
{
    constexpr double same = 6; // points
    return std::ranges::any_of(collectSlideShapes(text.page().shapes(), Collect::Leaves),
                               [&](drawing::AbstractShape* leaf) {
                                   return &leaf->api() != &text && isShown(leaf->api()) &&
                                          std::abs(seenFrame(leaf->api()).left() - left) < same;
                               });
}

QRectF placeOf(Shape& text)
{
    const TextFrame frame = text.textFrame();
    // Margins are added so that the result compares with a frame: a frame of this size would just
    // hold the words.
    return shapeTextBounds(&text).marginsAdded(
        {frame.marginLeft(), frame.marginTop(), frame.marginRight(), frame.marginBottom()});
}

std::vector<text::PropertySet> distancesOf(const text::TextBody& body)
{
    std::vector<text::PropertySet> distances;
    for (int number = 0; number < body.paragraphCount(); ++number) {
        // Takes the spacing that is in effect at the paragraph's start, wherever it comes from,
        // and puts just these three values into a set, so that applying it later touches nothing
        // else.
        const text::PropertySet look = body.paragraphProperties(body.paragraph(number).start);
        text::PropertySet& own = distances.emplace_back(text::PropertySet::Kind::Paragraph);
        for (const auto kind : {text::LineSpacing, text::SpaceBefore, text::SpaceAfter})
            own.setSpacing(kind, look.spacing(kind));
    }
    return distances;
}

// The new look may have more air between the lines than there is room for. What this gives back is no reason for
// letters that are larger than before.
void closeUp(drawing::AbstractShape& leaf, const std::vector<text::PropertySet>& distances, double formerSize)
{
    text::TextBody& body = *leaf.textBody();
    // The distances belong to paragraphs by their number, so another count leaves no way to match
    // them.
    if (body.paragraphCount() != int(distances.size()))
        return;
    const double missing = missingHeight(leaf), largest = std::max(formerSize, sizeOf(leaf));
    leaf.api().presentation().transactionTool().change([&] {
        for (int number = 0; number < body.paragraphCount(); ++number) {
            const text::TextSpan span = body.paragraph(number);
            body.apply(distances[size_t(number)], span.start, span.length);
        }
        body.layoutNow();
        // With less air the fitting may show larger letters. The factor turns the text's own size
        // into the largest allowed: if 28.8 is shown at a scale of 0.9, the own size is 32, and 24
        // / 28.8 * 0.9 = 0.75 makes it 24.
        if (const double size = sizeOf(leaf); size > largest)
            identify::layout::scaleShapeFonts(leaf.api(), largest / size * body.shownFontScale());
        // Old spacing that saves no height is taken back, and the new look keeps its own.
        return missingHeight(leaf) < missing ? S_OK : E_FAIL;
    });
}

} // namespace

double missingHeight(drawing::AbstractShape& leaf)
{
    double missing = 0;
    Shape& shape = leaf.api();
    shape.presentation().transactionTool().change([&] {
        // Without fitting, the text is laid out in full size, so its height over the frame's is
        // what is missing. Zero or less means that it fits.
        shape.textFrame().setAutoSize(FitNone);
        const text::TextBody& body = *leaf.textBody();
        missing = twipsToPoints(body.textRectangle().height() - body.outerRectangle().height());
        return E_FAIL; // this was a trial
    });
    return missing;
}

bool TextsInRoom::Text::isAsLargeIn(const drawing::AbstractShape& leaf) const
{
    constexpr double nearly = 0.97;
    // Letters that were 24 may be 23.28 and still pass, but the distance of the lines must pass as
    // well.
    return sizeOf(leaf) >= nearly * size && linesOf(leaf) >= nearly * lines;
}

// A title on one line that has broken, or shrinks to stay there, gets a wider frame; where there is no room for it,
// smaller letters, too.
void TextsInRoom::keepOneLine(drawing::AbstractShape& leaf, const Text& former)
{
    constexpr double smaller = 0.95, smallest = 0.7;
    constexpr double air = 2;            // points
    constexpr double inTheMiddle = 0.03; // of the page's width
    Shape& shape = leaf.api();
    // One line isn't enough if fitting has made it clearly smaller than before.
    const bool isWhole =
        lineCountOf(leaf) == 1 && (leaf.textBody()->frameStyle().fontScale == 1 || former.isAsLargeIn(leaf));
    if (!shape.isTitle() || former.lineCount != 1 || isWhole || shape.frame() != former.frame) // a layout has moved it
        return;
    const double page = shape.page().size().width();
    const int alignment = shape.textFrame().textRange().paragraphFormat().alignment();
    const QRectF place = former.place;
    // A title that isn't aligned to the centre also counts as centred if its words stand within 3
    // percent of the page's middle, unless another shape begins at its left edge and makes them a
    // column.
    const bool isCentred = alignment == AlignCenter ||
                           (alignment != AlignRight && std::abs(place.center().x() - page / 2) < inTheMiddle * page &&
                            !sharesItsEdge(shape, former.frame.left()));
    shape.presentation().transactionTool().change([&] {
        const QRectF row = rowAround(shape, place);
        // The frame first takes the whole free row, so that the words can be measured unbroken;
        // the final width comes from that.
        shape.setFrame({row.left(), former.frame.top(), row.width(), former.frame.height()});
        // Steps of 5 percent go on only while the next size stays above 70 percent of the old one:
        // a title of 60 never gets to 42.
        while (lineCountOf(leaf) > 1 && smaller * sizeOf(leaf) > smallest * former.size)
            identify::layout::scaleShapeFonts(shape, smaller);
        const double width = std::max(placeOf(shape).width() + air, former.frame.width());
        const double left = isCentred                 ? place.center().x() - width / 2
                            : alignment == AlignRight ? former.frame.right() - width
                                                      : former.frame.left();
        // If the width exceeds the row, its left end serves for both bounds, because std::clamp
        // must not get a lower bound above the upper one.
        const double last = std::max(row.left(), row.right() - width);
        shape.setFrame({std::clamp(left, row.left(), last), former.frame.top(), width, former.frame.height()});
        // If the words still break, frame and letters go back to what they were, and keep() goes
        // on with its other means.
        return lineCountOf(leaf) == 1 ? S_OK : E_FAIL;
    });
}

TextsInRoom::TextsInRoom(_Slide& slide)
    : m_linesOfPage(linesOfPage(slide))
{
    // Texts that don't shrink yet are noted, too, as the change itself may turn fitting on.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText())
            m_texts.insert(leaf->id(),
                           {leaf->textBody()->text().trimmed(), sizeOf(*leaf), linesOf(*leaf), lineCountOf(*leaf),
                            leaf->api().frame(), placeOf(leaf->api()), distancesOf(*leaf->textBody())});
}

void TextsInRoom::keep(_Slide& slide) const
{
    constexpr double nearly = 0.97, smaller = 0.95, smallestLine = 0.8;
    constexpr int mostSteps = 4;
    for (drawing::AbstractShape* leaf : shrinkingTexts(slide)) {
        const auto former = m_texts.find(leaf->id());
        // An id alone isn't enough: other words have other needs, and their old measures would
        // mislead.
        if (former == m_texts.end() || former->letters != leaf->textBody()->text().trimmed())
            continue;
        // Must come before the style is read, since a new frame changes how far the text is
        // shrunk.
        keepOneLine(*leaf, *former);
        const text::FrameStyle style = leaf->textBody()->frameStyle();
        if ((style.fontScale == 1 && style.lineReduction == 0) || former->isAsLargeIn(*leaf))
            continue;
        Shape& shape = leaf->api();
        // Empty lines at the end may run out of the frame, until the text is fitted anew.
        if (shape.frame() == former->frame) {
            // Words may have stood beyond their frame before. If no layout has set a new frame, it
            // is stretched to where they reached, which may already end the shrinking.
            QRectF whole = former->frame;
            whole.setTop(std::min(whole.top(), former->place.top()));
            whole.setBottom(std::max(whole.bottom(), former->place.bottom()));
            if (whole != former->frame)
                shape.setFrame(whole);
            if (former->isAsLargeIn(*leaf))
                continue;
        }
        // Spacing is restored before the missing height is measured, so that the frame doesn't
        // grow for air that can be given back.
        closeUp(*leaf, former->distances, former->size);
        const QRectF own = shape.frame();
        const double missing = missingHeight(*leaf);
        if (missing <= 0)
            continue;
        const QRectF room = roomAround(shape, m_linesOfPage);
        QRectF frame = shape.frame();
        const double below = std::min(missing, room.bottom() - frame.bottom());
        const double above = std::min(missing, (frame.top() - room.top()) / 2); // a heading keeps its distance
        // The edge away from the anchor moves first, and the other gives the rest. With 40
        // missing, 25 free below and 60 above, above becomes 30: a text at the bottom grows 30 up
        // and 10 down, others 25 down and 15 up.
        if (shape.textFrame().anchor() == AnchorBottom)
            frame.adjust(0, -above, 0, std::min(below, missing - above));
        else
            frame.adjust(0, -std::min(above, missing - below), 0, below);
        if (frame != shape.frame())
            shape.setFrame(frame);
        // Rather somewhat smaller letters than lines that touch.
        for (int step = 0; step < mostSteps && linesOf(*leaf) < nearly * former->lines && areLinesTight(*leaf); ++step)
            identify::layout::scaleShapeFonts(shape, smaller);
        if (lineCountOf(*leaf) <= former->lineCount)
            continue;
        // Gets rid of additional lines only by taking back growth. From 28 to a former 24 the
        // steps give 26.6, 25.3 and 24; one more would fall below 97 percent.
        for (int step = 0; step < mostSteps && lineCountOf(*leaf) > former->lineCount &&
                           smaller * sizeOf(*leaf) > nearly * former->size;
             ++step)
            identify::layout::scaleShapeFonts(shape, smaller);
        const QRectF higher = shape.frame();
        // With smaller letters the growth may have become needless, so the frame from before it is
        // tried again. Size and line count are read only after this, because the fitting follows
        // the frame.
        shape.setFrame(own);
        const bool isLineStill = former->lineCount == 1 && sizeOf(*leaf) > smallestLine * former->size;
        // The smaller frame stays only if there are no more lines than before and the text is as
        // large as it was; a single line may go down to 80 percent.
        if (lineCountOf(*leaf) > former->lineCount || !(isLineStill || former->isAsLargeIn(*leaf)))
            shape.setFrame(higher);
    }
    keepLevel(slide);
}

// Where one of two columns has grown upwards, the other begins as high.
void TextsInRoom::keepLevel(_Slide& slide) const
{
    constexpr double same = 1; // points
    const std::vector<drawing::AbstractShape*> leaves = shrinkingTexts(slide);
    // Gives nothing for texts that aren't known or don't hang from their top, where a common
    // beginning means nothing.
    const auto formerOf = [&](const drawing::AbstractShape* leaf) {
        const auto former = m_texts.find(leaf->id());
        return former == m_texts.end() || leaf->api().textFrame().anchor() != AnchorTop ? nullptr : &*former;
    };
    for (const drawing::AbstractShape* leaf : leaves) {
        const Text* former = formerOf(leaf);
        const double top = leaf->api().top();
        // Only a column that has risen by more than a point draws others with it.
        if (!former || top >= former->frame.top() - same)
            continue;
        for (const drawing::AbstractShape* other : leaves)
            if (const Text* beside = formerOf(other); beside && other->api().frame() == beside->frame &&
                                                      std::abs(beside->frame.top() - former->frame.top()) < same &&
                                                      roomAround(other->api(), m_linesOfPage).top() <= top) {
                // The neighbour still has its old frame, began level and has free room up there.
                // Moving only the top keeps its foot: with tops at 120 and one risen to 105, the
                // other begins at 105, too.
                QRectF frame = beside->frame;
                frame.setTop(top);
                other->api().setFrame(frame);
            }
    }
}
