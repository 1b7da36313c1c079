/*
 * Keeps paragraphs from taking more lines after a change of look, by moving their letters slightly
 * closer, and judges whether a line break tears apart what belongs together. A KeptLines made
 * before the change holds line counts, widths, blanks and distances to arrows. Afterwards keep
 * compares them with the new layout, corrects the spacing, turns justified titles with wide blanks
 * to one side, and notes each correction in a tag on the shape. Before a further change giveBack
 * can read these notes and undo what nobody has altered since.
 */
#include "zenpando/beautify/apply/memory/words/kept_lines.h"

#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/words/arrows_beside.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QLocale>
#include <QRegularExpression>
#include <QSet>

#include <algorithm>
#include <functional>

using namespace BEAUTIFYDOCUMENT;

static bool isMonth(const QString& word)
{
    // Filled once, at the first call. Both forms of a name are needed, since in Russian or Polish
    // the month beside a day has another ending than the month alone.
    static const QSet<QString> months = [] {
        QSet<QString> names;
        // In others the name of a month may be a usual word of these.
        for (const QLocale::Language language :
             {QLocale::English, QLocale::German, QLocale::French, QLocale::Spanish, QLocale::Italian,
              QLocale::Portuguese, QLocale::Dutch, QLocale::Russian, QLocale::Polish, QLocale::Swedish}) {
            const QLocale locale(language);
            for (int month = 1; month <= 12; ++month)
                names << locale.monthName(month).toLower() << locale.standaloneMonthName(month).toLower();
        }
        return names;
    }();
    return months.contains(word.toLower());
}

// As in "2 October", "2. Oktober" and "October 2".
static bool isDayAndMonth(const QString& before, const QString& after)
{
    // Only one or two digits count as a day, so "October 2" holds together while "October 2024"
    // may be broken before the year.
    static const QRegularExpression lastDay(QStringLiteral("(?<!\\S)\\d{1,2}(\\.|st|nd|rd|th)?$"));
    static const QRegularExpression firstDay(QStringLiteral("^\\d{1,2}(?!\\d)"));
    static const QRegularExpression firstWord(QStringLiteral("^\\p{L}{3,}")), lastWord(QStringLiteral("\\p{L}{3,}$"));
    return (lastDay.match(before).hasMatch() && isMonth(firstWord.match(after).captured())) ||
           (firstDay.match(after).hasMatch() && isMonth(lastWord.match(before).captured()));
}

// French has a blank before some marks, and numbers one before their unit or between their groups of digits; other
// words have none within them.
bool belongTogether(const QString& before, const QString& after)
{
    static const QString marks = QStringLiteral("?!:;»");
    // What follows the unit must not continue a word: "5 m" holds together, but "5 men" doesn't.
    // With Unicode properties an accented letter continues a word too, so the "l" of "là" isn't
    // taken for litres.
    static const QRegularExpression unit(
        QStringLiteral(
            "^([ap]m|[kcm]?m[²³]?|[km]?g|t|[cm]?l|m?s|min|h|[lm]/s|km/h|[kMG]?Wh?|[kM]?Hz|°[CF]|[%°€])(?![\\w/])"),
        QRegularExpression::UseUnicodePropertiesOption);
    // The sign must stand alone, so "no." holds on to a number but the end of "casino." doesn't.
    static const QRegularExpression sign(QStringLiteral("(^|[\\s(])([№§#]|no\\.|nr\\.?|n[°º])$"),
                                         QRegularExpression::CaseInsensitiveOption);
    // Lines of East Asian script may be broken between two signs, so these don't count as letters
    // of one word.
    constexpr ushort firstOfEastAsian = 0x2E80;
    const auto isOfWord = [](QChar one) { return one.isLetterOrNumber() && one.unicode() < firstOfEastAsian; };
    if (before.isEmpty() || after.isEmpty())
        return false;
    // Without a blank, the break lies inside a word such as "har|vest" or behind a slash as in
    // "km/|h". After a hyphen it is allowed, as that is neither a letter nor a digit.
    if (!before.back().isSpace())
        return ((isOfWord(before.back()) || before.back() == '/') && isOfWord(after.front())) ||
               (before.back().isDigit() && after.front().isLetter()); // such as 万
    // One blank between two digits is taken for a gap between groups, as in "10 000".
    if (before.back() == ' ' && before.size() > 1 && before[before.size() - 2].isDigit() && after.front().isDigit())
        return true;
    const QString words = before.trimmed();
    const bool isUnit = unit.match(after).hasMatch() || (after.front().isLetter() && !isOfWord(after.front()));
    return marks.contains(after.front()) || (after.front().isDigit() && sign.match(words).hasMatch()) ||
           (!words.isEmpty() && words.back().isDigit() && isUnit) || isDayAndMonth(words, after);
}

bool isTornOff(const text::TextBody& body, int line)
{
    // For the first line of a paragraph the text before it is empty, so such a line isn't torn
    // off.
    const int start = body.layout().line(line).start;
    const text::TextSpan whole = body.paragraph(body.paragraphAt(start));
    return belongTogether(body.text(whole.start, start - whole.start),
                          body.text(start, whole.start + whole.length - start));
}

bool hasTornLine(const text::TextBody& body)
{
    for (int line = 0; line < body.layout().lineCount(); ++line)
        if (isTornOff(body, line))
            return true;
    return false;
}

int wholeParagraphCount(const text::TextBody& body)
{
    int count = 0;
    for (int number = 0; number < body.paragraphCount(); ++number) {
        const text::TextSpan span = body.paragraph(number);
        // A paragraph is whole if its first and last signs share a line. The max lets an empty one
        // compare its start with itself, so it counts as whole.
        count += body.layout().lineAt(span.start) == body.layout().lineAt(span.start + std::max(0, span.length - 1));
    }
    return count;
}

namespace
{

// By paragraph: its number, by how much its letters were moved, and the space between them since. Twips. Or the
// alignment that a justified title has got. Behind them what its text's place had given it, and gives it again.
const QString closerTag = QStringLiteral("closerLetters");
const QString ofPlace = QStringLiteral("/place");

// A line that begins with what belongs to the one above counts twice.
std::vector<int> linesOfParagraphs(const text::TextBody& body)
{
    std::vector<int> lines(size_t(body.paragraphCount()));
    // Two lines of which the second begins with the "000" of "10 000" count as 3. The sum
    // therefore rises when a break moves to a bad place, even if the number of lines stays the
    // same.
    for (int number = 0; number < body.layout().lineCount(); ++number)
        lines[size_t(body.paragraphAt(body.layout().line(number).start))] += isTornOff(body, number) ? 2 : 1;
    return lines;
}

std::vector<double> widthsOfParagraphs(const text::TextBody& body) // of their widest lines, in twips
{
    std::vector<double> widths(size_t(body.paragraphCount()));
    for (const text::TextSpan& line : linesWithWords(body)) {
        double& widest = widths[size_t(body.paragraphAt(line.start))];
        widest = std::max(widest, body.layout().rectangle(line.start, line.length).width());
    }
    return widths;
}

// The widest between the words of a title, in sizes of its letters. Other texts may need their straight edges.
double widestBlank(const drawing::AbstractShape& leaf)
{
    if (!leaf.api().isTitle())
        return 0;
    const text::TextBody& body = *leaf.textBody();
    const QString letters = body.text();
    double widest = 0;
    // Widths are divided by the size as shown, after any shrinking to fit: a blank of 300 twips
    // beside letters of 400 gives 0.75. Texts of different sizes can so be compared.
    for (const text::TextSpan& line : linesWithWords(body))
        for (int at = line.start; at < line.start + line.length; ++at)
            if (letters[at].isSpace())
                widest = std::max(widest, body.layout().rectangle(at, 1).width() /
                                              (body.runProperties(at).size() * body.shownFontScale()));
    return widest;
}

std::vector<text::TextSpan> runsOf(const text::TextBody& body, int paragraph)
{
    std::vector<text::TextSpan> runs;
    for (int number = 0; number < body.runCount(); ++number)
        if (const text::TextSpan run = body.run(number); body.paragraphAt(run.start) == paragraph)
            runs.push_back(run);
    return runs;
}

void dropOwn(text::TextBody& body, const text::TextSpan& span, text::PropertySet look, quint32 id)
{
    // The rest of the look is applied again with missing values cleared, so only this property
    // goes and the inherited one shows through.
    look.clear(id);
    body.apply(look, span.start, span.length, clearMissingValues);
}

bool hasOwnSpacing(const text::TextBody& body, int paragraph)
{
    return std::ranges::any_of(runsOf(body, paragraph), [&](const text::TextSpan& run) {
        return body.runProperties(run.start).isOwn(text::RunSpacing);
    });
}

bool hasOwnAlignment(const text::TextBody& body)
{
    for (int number = 0; number < body.paragraphCount(); ++number)
        if (body.paragraphProperties(body.paragraph(number).start).isOwn(text::ParagraphAlignment))
            return true;
    return false;
}

int spacingAt(const text::TextBody& body, const text::TextSpan& span)
{
    const text::PropertySet look = body.runProperties(span.start);
    return look.has(text::RunSpacing) ? look.get(text::RunSpacing) : 0;
}

void moveCloser(text::TextBody& body, int paragraph, int way)
{
    std::vector<std::pair<text::TextSpan, int>> spacings; // all are read first, as runs join when they become alike
    for (const text::TextSpan& run : runsOf(body, paragraph))
        spacings.emplace_back(run, spacingAt(body, run) - way);
    for (const auto& [run, spacing] : spacings) {
        text::PropertySet letters;
        letters.set(text::RunSpacing, spacing);
        body.apply(letters, run.start, run.length);
    }
}

void justifyAgain(drawing::AbstractShape& title, int present, bool isOfPlace)
{
    text::TextBody& body = *title.textBody();
    ParagraphFormat format = title.api().textFrame().textRange().paragraphFormat();
    // Justifying again is right only while the alignment is still the one that keep has set.
    if (format.alignment() != present) // somebody has chosen another one since
        return;
    if (!isOfPlace) {
        format.setAlignment(AlignJustify);
        return;
    }
    // A justification that came from the place isn't written into the text; the paragraphs lose
    // their own alignment and inherit it again.
    for (int number = 0; number < body.paragraphCount(); ++number) {
        const text::TextSpan span = body.paragraph(number);
        dropOwn(body, span, body.paragraphProperties(span.start), text::ParagraphAlignment);
    }
}

void moveBack(text::TextBody& body, int paragraph, int way, int present, bool isOfPlace)
{
    // The paragraph may be gone, or its spacing may have been changed since. Only its first
    // letters are compared with the noted value.
    if (paragraph < 0 || paragraph >= body.paragraphCount() || spacingAt(body, body.paragraph(paragraph)) != present)
        return;
    if (!isOfPlace)
        return moveCloser(body, paragraph, -way);
    for (const text::TextSpan& run : runsOf(body, paragraph))
        dropOwn(body, run, body.runProperties(run.start), text::RunSpacing);
}

// The sign goes into the amount that moveCloser subtracts from the spacing, so a negative way
// widens it.
enum Way { Closer = 1, Apart = -1 };

// By how much; 0 where it takes more than anybody would overlook.
int keepLines(drawing::AbstractShape& leaf, int paragraph, Way direction, const std::function<bool()>& areKept)
{
    constexpr double most = 0.02; // of the size of the letters, which are half as wide
    constexpr int steps = 5;
    constexpr double nearly = 0.95; // texts are fitted in steps
    text::TextBody& body = *leaf.textBody();
    const int size = body.runProperties(body.paragraph(paragraph).start).size();
    const double scale = body.shownFontScale();
    // Letters of 24 points are 480 twips, of which 2 percent are 9 in whole twips. The five tries
    // then move them by 1, 3, 5, 7 and 9, so the smallest change that is enough wins.
    const int furthest = int(most * size * scale);
    for (int step = 1; step <= steps; ++step) {
        const int way = direction * furthest * step / steps;
        // A try that fails is undone before the next, so the amounts don't add up: each is
        // measured from the spacing before the first.
        if (succeeded(leaf.api().presentation().transactionTool().change([&] {
                moveCloser(body, paragraph, way);
                body.layoutNow(); // which may shrink the text for the empty lines at its end
                // A paragraph could also keep its lines because the whole text was shrunk to fit.
                // More than 5 percent of that counts as failure.
                return areKept() && body.shownFontScale() >= nearly * scale ? S_OK : E_FAIL;
            })))
            return way;
    }
    return 0;
}

} // namespace

KeptLines::KeptLines(_Slide& slide)
{
    const std::vector<QRectF> arrows = arrowsOn(slide);
    for (const drawing::AbstractShape* leaf : shownTexts(slide))
        m_texts.insert(leaf->id(),
                       {leaf->textBody()->text(), linesOfParagraphs(*leaf->textBody()),
                        widthsOfParagraphs(*leaf->textBody()), widestBlank(*leaf), spacesToArrows(*leaf, arrows)});
}

void KeptLines::keep(_Slide& slide) const
{
    constexpr double nearly = 1.02;
    constexpr double wide = 0.8, wider = 1.5; // of blanks
    const bool isOnPicture = seen_pages::groundPictureOf(slide) != nullptr;
    const std::vector<QRectF> arrows = arrowsOn(slide);
    for (drawing::AbstractShape* leaf : shownTexts(slide)) {
        const text::TextBody& body = *leaf->textBody();
        const auto former = m_texts.find(leaf->id());
        // Only unchanged letters guarantee the same number of paragraphs, on which the indices
        // into the former values rely.
        if (former == m_texts.end() || former->letters != body.text() || body.layout().isVertical())
            continue;
        QStringList notes;
        for (int number = 0; number < body.paragraphCount(); ++number) {
            const auto at = size_t(number);
            // These measure the current layout at every call, because keepLines asks them again
            // after each try.
            const auto hasNoMoreLines = [&] { return linesOfParagraphs(body)[at] <= former->lines[at]; };
            const auto isNoWider = [&] { return widthsOfParagraphs(body)[at] <= nearly * former->widths[at]; };
            const auto isOffArrow = [&] {
                return !runsIntoArrow(spacesToArrows(*leaf, arrows)[at], former->toArrows[at]);
            };
            // Read before anything is moved, since moving gives the letters a spacing of their own
            // and the origin could no longer be told.
            const QString origin = hasOwnSpacing(body, number) ? QString() : ofPlace;
            int way = 0;
            // A paragraph gets at most one correction, and extra lines come first. Over a picture,
            // letters set apart can push a word to the next line and so narrow the widest one, as
            // long as no line is added. An arrow is looked at only if the line count is exactly
            // the former.
            if (!hasNoMoreLines())
                way = keepLines(*leaf, number, Closer, hasNoMoreLines);
            else if (isOnPicture && former->lines[at] > 1 && !isNoWider())
                way = keepLines(*leaf, number, Apart, [&] { return hasNoMoreLines() && isNoWider(); });
            else if (linesOfParagraphs(body)[at] == former->lines[at] && !isOffArrow())
                way = keepLines(*leaf, number, Closer, isOffArrow);
            // "1/3/-3/place" says that the second paragraph was moved 3 twips closer, stands at -3
            // since, and had inherited its spacing before.
            if (way != 0)
                notes << QStringLiteral("%1/%2/%3").arg(number).arg(way).arg(spacingAt(body, body.paragraph(number))) +
                             origin;
        }
        ParagraphFormat format = leaf->api().textFrame().textRange().paragraphFormat();
        // Measured after the letters were moved, as that changes the blanks. A former widest blank
        // of 0.3 leaves the limit at 0.8, one of 0.6 raises it to 0.9. Other texts than titles
        // measure 0 and stay justified.
        if (format.alignment() == AlignJustify && widestBlank(*leaf) > std::max(wide, wider * former->blank)) {
            // This too must be read before the alignment is set, which makes it the text's own.
            const QString origin = hasOwnAlignment(body) ? QString() : ofPlace;
            format.setAlignment(body.paragraphProperties(0).get(text::RightToLeft) > 0 ? AlignRight : AlignLeft);
            notes << QString::number(format.alignment()) + origin;
        }
        // New notes go behind those of earlier changes, so that the tag keeps the order in which
        // they were made.
        if (!notes.isEmpty())
            leaf->api().tags().add(closerTag,
                                   (leaf->api().tags().value(closerTag) + u' ' + notes.join(u' ')).trimmed());
    }
}

void KeptLines::giveBack(_Slide& slide)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Tags& tags = leaf->api().tags();
        QStringList notes = tags.value(closerTag).split(u' ', Qt::SkipEmptyParts);
        if (notes.isEmpty())
            continue;
        // With "0/3/-3/place 0/2/-5" the spacing stands at -5. Only the second note fits that and
        // brings it back to -3, which the first then expects; in the other order the first would
        // be refused.
        std::ranges::reverse(notes); // the last change first
        // The notes go even if the text is empty now or some of them no longer fit, so they can't
        // be applied a second time.
        tags.remove(closerTag);
        if (!leaf->hasText())
            continue;
        for (QString& note : notes) {
            // The ending has to be read and cut off first, as its slash would add a part. One part
            // then means an alignment, three a moved paragraph.
            const bool isOfPlace = note.endsWith(ofPlace);
            const QStringList parts = note.remove(ofPlace).split(u'/');
            if (parts.size() == 1)
                justifyAgain(*leaf, parts[0].toInt(), isOfPlace);
            if (parts.size() == 3)
                moveBack(*leaf->textBody(), parts[0].toInt(), parts[1].toInt(), parts[2].toInt(), isOfPlace);
        }
    }
}
