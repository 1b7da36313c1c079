/*
 * Keeps lines from touching when a text gets other letters. The gap between two lines is measured
 * from the ink of their letters, column by column, not from the line height. TightLines notes it
 * before the change; keep() compares afterwards, widens the spacing where lines have come too
 * close, and makes letters smaller if the text gets too high. What was there before and what came
 * of it are written into a tag of the shape, and giveBack() uses it to restore the old values,
 * provided that they haven't been changed since.
 */
#include "zenpando/beautify/apply/memory/words/tight_lines.h"

#include "zenpando/beautify/apply/memory/words/own_letters.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/fonts.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QFontMetricsF>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double twipsPerPoint = 20;

// Faces are told apart by their Latin letters, Greek and Cyrillic ones included.
bool isWrittenInLetters(const QString& words)
{
    // One letter of another script rules the whole text out, since the outlines are measured in
    // the Latin face alone.
    return std::ranges::none_of(
        words, [](QChar letter) { return text::scriptOf(letter.unicode(), false) != text::Script::Latin; });
}

// How far the letters of a line reach up and down from its baseline, column by column. In sizes of the letters.
struct Outline {
    QHash<int, double> above, below;
};

class Outlines
{
public:
    // Twips divided by the size in twips, and pixels divided by 200, both give sizes of the
    // letter, so layout and font metrics can be added. The size must be above zero, which
    // smallestGap() checks first.
    explicit Outlines(const drawing::AbstractShape& text)
        : m_body(*text.textBody())
        , m_size(shownSizeOf(text.api()) * twipsPerPoint)
        , m_metrics(latinFaceOf(text.api(), pixels))
    {
    }

    Outline of(const text::TextSpan& line)
    {
        constexpr double columns = 8; // for each letter as wide as high
        Outline outline;
        // Starts where the line really begins, so that columns of centred or indented lines lie
        // above each other as they do on the page.
        double left = m_body.layout().rectangle(line.start, line.length).left() / m_size;
        for (const QChar letter : m_body.text(line.start, line.length)) {
            const Letter& seen = lookOf(letter);
            // A letter 0.5 wide at 1.0 fills columns 8 to 12, with both ends included. Spaces have
            // no ink and only move on.
            for (int column = int(left * columns); column <= int((left + seen.width) * columns) && seen.hasInk;
                 ++column) {
                // A missing column counts as 0, the baseline, so ink that stays wholly below it
                // never makes the reach upwards negative.
                outline.above[column] = std::max(outline.above.value(column), seen.above);
                outline.below[column] = std::max(outline.below.value(column), seen.below);
            }
            left += seen.width;
        }
        return outline;
    }

private:
    static constexpr int pixels = 200;
    struct Letter {
        double width, above, below;
        bool hasInk;
    };

    const Letter& lookOf(QChar letter)
    {
        // Letters are measured once and kept. The reference that is returned holds only until the
        // next new letter, as an insertion may move the entries.
        auto known = m_letters.find(letter);
        if (known == m_letters.end()) {
            const QRectF ink = m_metrics.tightBoundingRect(QString(letter));
            known = m_letters.insert(letter, {m_metrics.horizontalAdvance(letter) / pixels, -ink.top() / pixels,
                                              ink.bottom() / pixels, !ink.isEmpty()});
        }
        return *known;
    }

    const text::TextBody& m_body;
    double m_size;
    QFontMetricsF m_metrics;
    QHash<QChar, Letter> m_letters;
};

// The smallest distance between what reaches down from a line and what reaches up to it from the next one of its
// paragraph.
std::optional<double> smallestGap(const drawing::AbstractShape& leaf)
{
    const text::TextBody& body = *leaf.textBody();
    const text::TextLayout& layout = body.layout();
    const double size = shownSizeOf(leaf.api()) * twipsPerPoint;
    if (layout.lineCount() < 2 || layout.isVertical() || size <= 0 || !isWrittenInLetters(body.text()))
        return {};
    Outlines outlines(leaf);
    Outline upper = outlines.of(layout.line(0));
    std::optional<double> least;
    for (int line = 1; line < layout.lineCount(); ++line) {
        const Outline lower = outlines.of(layout.line(line));
        // Both lines are taken at their lower edges, so the difference is how far one stands below
        // the other, in sizes of the letters.
        const double distance = (layout.lineRectangle(line).bottom() - layout.lineRectangle(line - 1).bottom()) / size;
        // With a distance of 1.2, a descender of 0.2 above an ascender of 0.7 leaves 0.3; below
        // zero they overlap. Columns with ink in only one line don't count. Between paragraphs
        // nothing is compared, but the lower line still becomes the upper one for the next turn.
        if (body.paragraphAt(layout.line(line).start) == body.paragraphAt(layout.line(line - 1).start))
            for (auto column = lower.above.begin(); column != lower.above.end(); ++column)
                if (const auto above = upper.below.find(column.key()); above != upper.below.end())
                    least = std::min(least.value_or(distance), distance - *above - *column);
        upper = lower;
    }
    return least;
}

// As the user had them, and as they became.
const QString spacingTag = QStringLiteral("ownLineSpacing");

struct Spacing {
    std::vector<ParagraphFormat> paragraphs;
    std::vector<Font> runs;
    QStringList values; // the distances of their lines, and their sizes

    explicit Spacing(const drawing::AbstractShape& text)
    {
        const TextRange words = text.api().textFrame().textRange();
        for (int number = 1; number <= words.paragraphCount(); ++number) {
            paragraphs.push_back(words.paragraph(number).paragraphFormat());
            values << QString::number(paragraphs.back().spaceWithin(), 'f', 3);
        }
        // The frame's font scale is divided out, so that mere fitting doesn't look like a change
        // by the user.
        for (int number = 1; number <= words.runCount(); ++number) {
            runs.push_back(words.run(number).font());
            values << QString::number(runs.back().size() / text.textBody()->shownFontScale(), 'f', 2);
        }
    }

    void become(const QStringList& own)
    {
        // Paragraphs come first in the list and runs after them, so with 2 paragraphs index 3
        // means the second run. The other list must be just as long. Equal values aren't set
        // again.
        for (int i = 0; i < values.size(); ++i) {
            if (own[i] == values[i])
                continue;
            if (const auto run = i - int(paragraphs.size()); run < 0)
                paragraphs[size_t(i)].setSpaceWithin(own[i].toFloat());
            else
                runs[size_t(run)].setSize(own[i].toFloat());
        }
    }
};

void moveLinesApart(drawing::AbstractShape& leaf, double wanted)
{
    constexpr double step = 1.03;
    constexpr int mostSteps = 5;
    const text::TextBody& body = *leaf.textBody();
    // A text that already runs out of its frame may keep that height but not exceed it.
    const double room = std::max(body.outerRectangle().height(), body.textRectangle().height());
    // Must be read before the first step, as it is what giveBack() will restore.
    const QString own = Spacing(leaf).values.join(u' ');
    // Five steps of 3 percent widen the distance by at most 16 percent. A text whose gap can't be
    // measured any more ends the loop.
    for (int number = 0; number < mostSteps && smallestGap(leaf).value_or(wanted) < wanted; ++number) {
        const TextRange words = leaf.api().textFrame().textRange();
        for (int paragraph = 1; paragraph <= words.paragraphCount(); ++paragraph)
            if (ParagraphFormat format = words.paragraph(paragraph).paragraphFormat(); format.lineRule() == TriTrue)
                format.setSpaceWithin(float(format.spaceWithin() * step));
        // The heights below are only right once the new spacing has been laid out.
        leaf.textBody()->layoutNow();
        if (body.textRectangle().height() > room)
            identify::layout::scaleShapeFonts(leaf.api(), 1 / step);
    }
    // The numbers contain neither blanks nor slashes, so the note can be split at them again.
    leaf.api().tags().add(spacingTag, own + u'/' + Spacing(leaf).values.join(u' '));
}

} // namespace

TightLines::TightLines(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && isShown(leaf->api()))
            if (const std::optional<double> gap = smallestGap(*leaf))
                m_texts.insert(leaf->id(), {leaf->textBody()->text(), *gap});
}

void TightLines::keep(_Slide& slide) const
{
    constexpr double clear = 0.03, less = 0.02; // in sizes of the letters
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const auto former = m_texts.find(leaf->id());
        if (former == m_texts.end() || !leaf->hasText() || former->letters != leaf->textBody()->text())
            continue;
        // A text that had 0.1 must get back only to 0.03 and is touched only below 0.01. One whose
        // lines overlapped by 0.05 before is held to that and touched only below -0.07.
        const double wanted = std::min(former->gap, clear);
        if (const std::optional<double> gap = smallestGap(*leaf); gap && *gap < wanted - less)
            moveLinesApart(*leaf, wanted);
    }
}

void TightLines::giveBack(_Slide& slide)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Tags& tags = leaf->api().tags();
        const QStringList note = tags.value(spacingTag).split(u'/');
        if (note.size() != 2)
            continue;
        // The note goes even if nothing is restored, because it no longer applies once the values
        // have been changed.
        tags.remove(spacingTag);
        if (!leaf->hasText())
            continue;
        Spacing present(*leaf);
        const QStringList own = note[0].split(u' ');
        // The present values must equal the noted result to the last digit written; otherwise
        // someone's later choice would be overwritten.
        if (note[1] == present.values.join(u' ') && own.size() == present.values.size()) // nobody has changed it since
            present.become(own);
    }
}
