/*
 * Fits text and shape to each other after edits and changes of size. fit() chooses by where the
 * text stands and by the fit mode: a cell lets its table row grow, mode 1 changes the shape's
 * frame, mode 2 looks for a font scale and line reduction and writes them. fittingLayout() is
 * apart from this: it finds a scale for showing only and writes nothing. Layouts measure in twips
 * and shape frames in points, so differences are converted on the way.
 */
#include "host/text/textbody.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/fonts.h"
#include "host/text/textbody_p.h"

#include <QScopedValueRollback>

#include <algorithm>
#include <cmath>

namespace text
{

namespace
{

constexpr double twipsPerPoint = 20;
constexpr double tolerance = 0.5;  // twips
constexpr int smallestFactor = 10; // steps of 2.5 percent
constexpr int wholeFactor = 40;
// In rising order, which the search for the smallest sufficient one relies on.
constexpr double reductions[] = {0, 0.1, 0.2};

// Lines of vertical text follow each other sideways, so their number shows in the width.
double neededHeight(const TextLayout& layout)
{
    return layout.isVertical() ? layout.textRectangle().width() : layout.textRectangle().height();
}

double roomFor(const TextLayout& layout)
{
    return layout.isVertical() ? layout.frameRectangle().width() : layout.frameRectangle().height();
}

bool hasRoom(const TextLayout& layout)
{
    return neededHeight(layout) <= roomFor(layout) + tolerance;
}

// Ideographs fill their lines from top to bottom.
bool areIdeographsApart(const TextLayout& layout, const TextLayoutInput& input)
{
    constexpr double inked = 0.95; // of their size
    int position = 0;
    for (const LayoutParagraph& paragraph : *input.paragraphs) {
        for (const LayoutRun& run : paragraph.runs) {
            const QString letters = paragraph.text.mid(run.start, run.length);
            const bool hasIdeographs = std::any_of(letters.begin(), letters.end(), [](QChar letter) {
                return scriptOf(letter.unicode(), false) == Script::EastAsian;
            });
            // A run is judged by the line in which it starts. A size of 400 at the scale 0.5 asks
            // for a line of at least 190.
            const int line = layout.lineAt(position + run.start);
            if (hasIdeographs && layout.lineRectangle(line).height() < inked * run.style.size * input.frame.fontScale)
                return false;
        }
        // The mark takes one position too.
        position += paragraph.text.size() + 1;
    }
    return true;
}

// Empty paragraphs at the end may run out of the frame: nobody sees them.
bool showsAllLetters(const TextLayout& layout, const TextLayoutInput& input)
{
    if (hasRoom(layout))
        return true;
    int length = 0;
    int position = 0;
    for (const LayoutParagraph& paragraph : *input.paragraphs) {
        position += paragraph.text.size() + 1;
        // Ends up behind the mark of the last paragraph with text. "ab" and two empty paragraphs
        // give a length of 3 and a position of 5.
        if (!paragraph.text.isEmpty())
            length = position;
    }
    if (length == position || layout.isVertical())
        return false;
    // Measures from the top of the first line to the bottom of the last one with text.
    return layout.lineRectangle(layout.lineAt(length - 1)).bottom() - layout.lineRectangle(0).top() <=
           roomFor(layout) + tolerance;
}

} // namespace

HRESULT TextBody::layoutNow()
{
    if (d->owner.isFree())
        return E_FAIL;
    const package::Journal::AllBranches keep(d->journal());
    return d->owner.api().presentation().transactionTool().change([this] { return d->fit(); });
}

// Changing the shape asks for the same again, so the first call does the work.
HRESULT TextBody::Private::fit()
{
    if (isFitting)
        return S_OK;
    // Resets the flag on each way out, failures included; a flag left set would stop all later
    // fitting.
    const QScopedValueRollback guard(isFitting, true);
    if (cell)
        return growRow();
    const int fit = inheritance().frame().fit;
    // An empty drawn shape keeps the size it was given instead of closing around one empty line.
    // Text boxes do follow their empty line.
    const bool isDrawnAlone = content().length == 1 && owner.api().type() != ShapeType::TextBox;
    if (fit == 1)
        return isDrawnAlone ? S_OK : growShape();
    return fit == 2 ? shrinkText() : S_OK;
}

HRESULT TextBody::Private::growRow()
{
    const int row = Table::numberOf(cell.parent());
    Shape* shape = tableShapeOf(owner);
    Table* table = shape ? shape->table() : nullptr;
    return table ? table->fitRows(row, row) : S_OK;
}

// Changes the frame in both directions: it also gets smaller when the text needs less.
HRESULT TextBody::Private::growShape()
{
    const TextLayout& layout = this->layout();
    const FrameStyle& frame = inheritance().frame();
    const QRectF area = this->area();
    const bool isVertical = layout.isVertical();
    const QRectF old = owner.api().frame();
    QRectF now = old;

    const auto grow = [](double side, double inner, double room, double needed) {
        // Forms other than rectangles give their text only a part of their size.
        const double share = side > 0 ? std::clamp(inner / side, 0.1, 1.0) : 1;
        // A side of 100 points that gives its text 50 has a share of 0.5. Text that lacks 200
        // twips, or 10 points, then needs 20 more, so the side becomes 120. The lower limit of the
        // share keeps thin areas from blowing up the shape.
        return side + (needed - room) / twipsPerPoint / share;
    };
    const double besideMargins = area.height() - frame.margins.top() - frame.margins.bottom(); // they may be higher
    const double room = isVertical ? roomFor(layout) : std::min(roomFor(layout), besideMargins);
    const double needed = neededHeight(layout);
    if (std::abs(needed - room) > tolerance) {
        if (isVertical) {
            now.setWidth(grow(old.width(), area.width() / twipsPerPoint, room, needed));
        } else {
            now.setHeight(grow(old.height(), area.height() / twipsPerPoint, room, needed));
            const double more = now.height() - old.height();
            // Keeps the anchored edge in place: with 20 points more, anchor 3 moves the top up by
            // 10 and anchor 4 by 20, which leaves the bottom where it was.
            now.translate(0, frame.anchor == 3 ? -more / 2 : frame.anchor == 4 ? -more : 0);
        }
    }
    if (!frame.wraps && !isVertical) {
        const double more = (layout.textRectangle().width() - layout.frameRectangle().width()) / twipsPerPoint;
        if (std::abs(more) > tolerance / twipsPerPoint) {
            // The first paragraph decides which part stays: the middle for 2, the right edge for
            // 3, else the left edge.
            const int alignment = (*layoutInput().paragraphs).front().style.alignment;
            now.setWidth(old.width() + more);
            now.translate(alignment == 2 ? -more / 2 : alignment == 3 ? -more : 0, 0);
        }
    }
    // Setting the frame asks for the fitting again, which returns at once while this one runs.
    return now == old ? S_OK : owner.api().setFrame(now);
}

// The stored factor holds as long as the text fits with it. Where our fonts are wider than its author's, the text would
// run out of its frame: it is shown smaller then. Texts that only inherit the wish to fit wait for an edit.
std::unique_ptr<TextLayout> TextBody::Private::fittingLayout(TextLayoutInput input, double& fontScale) const
{
    const auto layoutWith = [&input](double scale) {
        input.frame.fontScale = scale;
        return std::make_unique<TextLayout>(input);
    };
    fontScale = input.frame.fontScale;
    std::unique_ptr<TextLayout> layout = layoutWith(fontScale);
    // Only a body with its own a:normAutofit is scaled further, and only when letters would be
    // lost.
    if (!node().child("a:bodyPr").child("a:normAutofit") || showsAllLetters(*layout, input))
        return layout;
    constexpr double precision = 0.01;
    double tooLarge = fontScale;
    fontScale = std::min(fontScale, smallestFactor / double(wholeFactor)); // taken when nothing fits
    layout = layoutWith(fontScale);
    // The layout kept is the one made with fontScale, and tooLarge is known to fail. From 1 and
    // 0.25 the first try is 0.625, and seven tries bring the gap below 0.01.
    while (tooLarge - fontScale > precision) {
        const double middle = (fontScale + tooLarge) / 2;
        std::unique_ptr<TextLayout> tried = layoutWith(middle);
        if (showsAllLetters(*tried, input)) {
            layout = std::move(tried);
            fontScale = middle;
        } else {
            tooLarge = middle;
        }
    }
    return layout;
}

// Runs after edits only: a text that was just opened has the factors that its file states, as its author saw it.
HRESULT TextBody::Private::shrinkText()
{
    TextLayoutInput input = layoutInput();
    const auto fits = [&input](int factor, double reduction) {
        input.frame.fontScale = factor / double(wholeFactor);
        input.frame.lineReduction = reduction;
        return hasRoom(TextLayout(input));
    };
    int factor = wholeFactor;
    double reduction = 0;
    // Text that fits at full size gets the usual factors back, so it grows again after a deletion.
    if (!fits(factor, reduction)) {
        double tightest = 0;
        for (const double more : reductions) {
            input.frame.lineReduction = more;
            // Tried at full size, which the failed test above left in the input. The largest
            // reduction that keeps ideographs apart wins; vertical text takes the largest of all.
            if (const TextLayout layout(input); layout.isVertical() || areIdeographsApart(layout, input))
                tightest = more;
        }
        int low = smallestFactor; // taken when nothing fits
        // One above the full size, so that 40 itself can be found with tighter lines. If 30 is the
        // largest that fits, the tries are 25, 33, 29, 31 and 30, and 75 percent is written.
        int high = wholeFactor + 1;
        while (high - low > 1) {
            const int middle = (low + high) / 2;
            (fits(middle, tightest) ? low : high) = middle;
        }
        factor = low;
        const auto* const enough = std::ranges::find_if(
            reductions, [&](double smaller) { return smaller >= tightest || fits(factor, smaller); });
        reduction = *enough;
    }
    return writeFactors(factor * 2500, static_cast<int>(std::lround(reduction * 100000)));
}

HRESULT TextBody::Private::writeFactors(int fontScale, int reduction)
{
    const FrameStyle& frame = inheritance().frame();
    const auto thousandths = [](double value) { return static_cast<int>(std::lround(value * 100000)); };
    // Compared as whole numbers, since the doubles may differ in their last digits. Equal values
    // write nothing and leave the revision alone.
    if (thousandths(frame.fontScale) == fontScale && thousandths(frame.lineReduction) == reduction)
        return S_OK;
    const pugi::xml_node shrink = journal().ensure(journal().ensure(node(), "a:bodyPr"), "a:normAutofit");
    const auto write = [&](const char* name, int value, int usual) {
        // Usual values are expressed by the missing attribute, so full size leaves a bare
        // a:normAutofit.
        if (value == usual)
            journal().removeAttribute(shrink, name);
        else
            journal().setAttribute(shrink, name, value);
    };
    write("fontScale", fontScale, 100000);
    write("lnSpcReduction", reduction, 0);
    return S_OK;
}

} // namespace text
