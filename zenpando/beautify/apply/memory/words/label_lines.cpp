/*
 * Records where the lines of a slide's texts begin, and after a change narrows those whose new
 * breaks read worse. The constructor measures the shown texts before the change; keep() measures
 * them again, compares both looks by isWorse() and lets endEarlier() widen the margins step by
 * step until the text passes. What was added is noted in a tag on the shape, which outlives the
 * object. giveBack() restores the margins from it, and keep() calls that first, so that they do
 * not add up from look to look.
 */
#include "zenpando/beautify/apply/memory/words/label_lines.h"

#include "zenpando/beautify/apply/memory/words/arrows_beside.h"
#include "zenpando/beautify/apply/memory/words/formertext.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QRegularExpression>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Left and right, as its user had them, and how much more they are together since. Points.
const QString marginsTag = QStringLiteral("titleMargins");

std::vector<Shape*> textsOf(_Slide& slide)
{
    std::vector<Shape*> texts = slide.shapes().range().shapes();
    std::erase_if(texts, [](const Shape* shape) {
        return !isShown(*shape) || !shape->drawing().hasText() || shape->textFrame().orientation() != 1;
    });
    return texts;
}

// True only between two letters from 0x2E80 on. In "设备的cache" a line beginning with 备 counts as
// within a word; one beginning with the c does not, as c lies below that bound.
bool beginsWithinWord(const QString& letters, int start)
{
    constexpr ushort firstWithoutBlanks = 0x2E80;
    const auto isSign = [&](int at) {
        return letters[at].isLetterOrNumber() && letters[at].unicode() >= firstWithoutBlanks;
    };
    return start > 0 && isSign(start - 1) && isSign(start);
}

// That begin and end around it, or -1.
int bracketsAround(const QString& letters, int start)
{
    static const QRegularExpression opening(QStringLiteral("[(（]")), closing(QStringLiteral("[)）]"));
    // At 0 nothing stands before the line, and lastIndexOf() would take -1 for the end of the
    // text. In "Wait for the grant (some 3 weeks)" a line from the 3, at 25, finds the bracket at
    // 19; a line from that bracket itself gives -1.
    const int first = start > 0 ? letters.lastIndexOf(opening, start - 1) : -1;
    const int end = letters.indexOf(closing, std::max(first, 0));
    return end >= start ? first : -1;
}

// What is left of a paragraph on its last line.
bool isSingleWord(const QString& line)
{
    constexpr ushort firstWithoutBlanks = 0x2E80;
    constexpr int fewestSigns = 3; // with the mark behind them
    const bool hasSigns = std::ranges::any_of(line, [](QChar one) { return one.unicode() >= firstWithoutBlanks; });
    return hasSigns ? line.size() < fewestSigns : std::ranges::none_of(line, [](QChar one) { return one.isSpace(); });
}

// As in "49 years", or "20 minutes".
bool isNumberBeforeWord(const QString& before, const QString& after)
{
    // The blank at the line's end would hide the digit. "14" before "weeks" counts, "14" before
    // "Weeks" does not.
    const QString words = before.trimmed();
    return !words.isEmpty() && words.back().isDigit() && !after.isEmpty() && after.front().isLower();
}

void setMargins(Shape& label, double left, double right)
{
    // Laid out at once, since labelOf() reads the new line starts right after this.
    TextFrame frame = label.textFrame();
    frame.setMargins(float(left), frame.marginTop(), float(right), frame.marginBottom());
    label.drawing().textBody()->layoutNow();
}

} // namespace

LabelLines::LabelLines(_Slide& slide)
{
    const std::vector<QRectF> arrows = arrowsOn(slide);
    for (const Shape* text : textsOf(slide))
        m_labels.insert(text->id(), labelOf(*text, arrows));
}

LabelLines::Label LabelLines::labelOf(const Shape& shape, const std::vector<QRectF>& arrows)
{
    constexpr double gap = 12; // points
    const text::TextBody& body = *shape.drawing().textBody();
    constexpr double air = 6; // points
    const QRectF words = shapeWordBounds(shape), place = words.adjusted(-gap, 0, gap, 0);
    Label label{FormerText::lettersOf(shape.drawing()),
                {},
                {},
                std::ranges::min(spacesToArrows(shape.drawing(), arrows)),
                false,
                false};
    for (const text::TextSpan& line : linesWithWords(body)) {
        const text::TextSpan paragraph = body.paragraph(body.paragraphAt(line.start));
        const QString rest = body.text(line.start, paragraph.start + paragraph.length - line.start).trimmed();
        // A paragraph of one word does not count. The rest runs to the paragraph's end, so earlier
        // lines have further words in it.
        if (line.start > paragraph.start && isSingleWord(rest))
            label.lastWords.push_back(line.start);
        label.starts.push_back(line.start);
    }
    for (const drawing::AbstractShape* leaf : collectSlideShapes(shape.page().shapes(), Collect::Leaves)) {
        const QRectF other = isShown(leaf->api()) && &leaf->api() != &shape ? seenFrame(leaf->api()) : QRectF();
        label.meetsPicture |= leaf->isPicture() && other.intersects(place);
        // A card counts if it holds the words less 12 points on both sides, but not with 6 more.
        // For words from 101 to 519 on a card from 100 to 520, 113 to 507 lies inside and 95 to
        // 525 does not.
        label.fillsCard |= leaf->api().fill() && other.contains(words.adjusted(gap, 0, -gap, 0)) &&
                           !other.contains(words.adjusted(-air, 0, air, 0));
    }
    const TextFrame frame = shape.textFrame();
    // Its own fill is a card too, but only for a single line: with 200 points between the margins,
    // words wider than 188 fill it.
    label.fillsCard |= shape.fill() && label.starts.size() == 1 &&
                       words.width() > shape.width() - frame.marginLeft() - frame.marginRight() - 2 * air;
    return label;
}

bool LabelLines::tearsUnit(const Label& now, const Label& before)
{
    // Starts are positions, so both looks must have the same letters; keep() checks that. A former
    // break is not held against the text.
    return std::ranges::any_of(now.starts, [&](int start) {
        return std::ranges::find(before.starts, start) == before.starts.end() &&
               belongTogether(now.letters.left(start), now.letters.mid(start));
    });
}

bool LabelLines::isWorse(const Label& now, const Label& before)
{
    const auto isNew = [&](int start) { return std::ranges::find(before.starts, start) == before.starts.end(); };
    const auto tearsWord = [&](int start) {
        return isNew(start) && (beginsWithinWord(now.letters, start) ||
                                isNumberBeforeWord(now.letters.left(start), now.letters.mid(start)));
    };
    // Compared by bracket, not by line: brackets that already ran over a line's end before may
    // break elsewhere now.
    const auto tearsBrackets = [&](int start) {
        const int brackets = bracketsAround(now.letters, start);
        return brackets >= 0 && std::ranges::none_of(before.starts, [&](int former) {
                   return bracketsAround(now.letters, former) == brackets;
               });
    };
    const bool meetsOther = (now.meetsPicture && !before.meetsPicture) || runsIntoArrow(now.toArrow, before.toArrow);
    // Units, last words and cards count at any length; pictures, arrows, words and brackets only
    // where there were at most three lines before.
    return tearsUnit(now, before) || std::ranges::any_of(now.lastWords, isNew) ||
           (now.fillsCard && !before.fillsCard) ||
           (before.isShort() && (meetsOther || std::ranges::any_of(now.starts, tearsWord) ||
                                 std::ranges::any_of(now.starts, tearsBrackets)));
}

// In a narrower column. Its words stay where they begin, or about their middle.
void LabelLines::endEarlier(Shape& label, const Label& now, const Label& before, const std::vector<QRectF>& arrows)
{
    constexpr double step = 0.02, most = 0.45, mostOfLongText = 0.12; // of its width
    const int alignment = label.textFrame().textRange().paragraphFormat().alignment();
    // Of 40 points, a centred text gives 20 on both sides, a right-aligned one all 40 on its left,
    // others all on their right.
    const double share = alignment == AlignCenter ? 0.5 : alignment == AlignRight ? 1 : 0; // of what its left loses
    const double left = label.textFrame().marginLeft(), right = label.textFrame().marginRight();
    const bool isTorn = tearsUnit(now, before);
    const double narrowest = before.isShort() || isTorn ? most : mostOfLongText;
    // A torn unit may take back the lines that the text had before; otherwise a long text gets no
    // more than it has now.
    const size_t mostLines = (isTorn ? before : now).starts.size();
    label.presentation().transactionTool().change([&] {
        // Else they would grow in more lines.
        identify::layout::scaleShapeFonts(label, label.drawing().textBody()->shownFontScale());
        for (double narrower = step; narrower < narrowest; narrower += step) {
            const double less = narrower * label.width();
            setMargins(label, left + share * less, right + (1 - share) * less);
            const Label tried = labelOf(label, arrows);
            // A short label must break at exactly its former places; a longer one only has to stay
            // within its number of lines.
            const bool hasItsLines =
                before.isShort() ? tried.starts == before.starts : tried.starts.size() <= mostLines;
            if (hasItsLines && !isWorse(tried, before))
                return label.tags().add(marginsTag, QStringLiteral("%1 %2 %3").arg(left).arg(right).arg(less));
        }
        return E_FAIL;
    });
}

void LabelLines::keep(_Slide& slide) const
{
    constexpr size_t mostLines = 12;
    const std::vector<QRectF> arrows = arrowsOn(slide);
    giveBack(slide);                      // else those of the last look would pass for the user's
    for (Shape* label : textsOf(slide)) { // it may have become a text box
        const auto before = m_labels.find(label->id());
        if (before == m_labels.end() || before->starts.size() < 2 || before->starts.size() > mostLines)
            continue;
        const Label now = labelOf(*label, arrows);
        // Other letters make the starts incomparable. A text with more lines than before is left
        // as it is.
        if (now.letters != before->letters || now.starts.size() > before->starts.size())
            continue;
        // A title with as many lines as before goes back to its former breaks even where the new
        // ones are no worse.
        const bool breaksAnew =
            label->isTitle() && now.starts.size() == before->starts.size() && now.starts != before->starts;
        if (breaksAnew || isWorse(now, *before))
            endEarlier(*label, now, *before, arrows);
    }
}

void LabelLines::giveBack(_Slide& slide)
{
    constexpr double same = 0.1; // points
    for (Shape* label : slide.shapes().range()) {
        const QStringList notes = label->tags().value(marginsTag).split(u' ', Qt::SkipEmptyParts);
        if (notes.size() != 3)
            continue;
        // Taken away before the check: a note serves once, whether or not its margins still hold.
        label->tags().remove(marginsTag);
        const double left = notes[0].toDouble(), right = notes[1].toDouble();
        const double since = label->textFrame().marginLeft() + label->textFrame().marginRight();
        // A note "10 10 4" stands for 10 and 10 with 4 points added, so the margins must still sum
        // to 24. Otherwise they have been set since, and stay.
        if (label->drawing().hasText() && std::abs(since - left - right - notes[2].toDouble()) < same)
            setMargins(*label, left, right);
    }
}
