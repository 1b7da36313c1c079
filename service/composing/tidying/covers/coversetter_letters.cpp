/*
 * Finds how large the letters of a cover slide can become and how much room they then take.
 * calibrate compares the measured text with what was drawn and keeps the correction in fit, wide
 * and spread. setSizes builds on these: it tries title sizes from large to small, fits the other
 * texts to the title and stores a factor by and a height for each. The gaps and the column
 * complete what is needed to place them.
 */
#include "service/composing/tidying/covers/coversetter.h"

#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

#include <numeric>

namespace
{

// In points, on a slide of the usual size.
constexpr double titleInOneLine = 60;
constexpr double titleOfFewLetters = 80;
constexpr double titleInTwo = 60;
constexpr double titleOfSection = 60;
constexpr double titleOnField = 72;
constexpr double leastInOneLine = 48;
constexpr double goodSubtitle = 28;
constexpr double goodNames = 28;

constexpr double nearlyAsLarge = 0.95; // nobody sees a difference
constexpr double ofTitle = 0.6;        // other letters, where the user has them no larger

} // namespace

// Meant to run once for each text: the last line multiplies size by fit, so a second run would
// shrink it again.
void CoverSetter::calibrate(Words& words)
{
    const QRectF& letters = m_drawing.letters[words.shape];
    double width =
        1.01 * std::max(m_drawing.withoutInsets(words.shape, m_drawing.boxes[words.shape]).width(), letters.width());
    const QVector<SlideLine>& lines = at(words.shape).lines;
    const Inheritance inherited(m_drawing.slide, at(words.shape).node);
    const auto textOf = [&](const SlideLine& line) {
        QString text = line.text;
        while (!text.isEmpty() && text.back().isSpace())
            text.chop(1);
        return m_measure.of(text, {line.face, {}, line.bold});
    };
    const auto heightOf = [&](const SlideLine& line) {
        return line.size * textOf(line).lineHeight * inherited.spacingOf(line.paragraph);
    };
    constexpr double usual = 1.2; // of what is shown to what is measured
    const double unbroken = std::accumulate(lines.begin(), lines.end(), 0.0,
                                            [&](double height, auto& line) { return height + heightOf(line); });
    int painted = 0;
    double shown = 0; // the width of all lines
    for (const PaintedLine& line : m_drawing.order.users.lines.value(at(words.shape).id))
        if (!line.text.trimmed().isEmpty()) {
            ++painted;
            shown += line.box.width();
        }
    // Without painted lines only the height tells whether a line was wrapped. Two lines of height
    // 20 give a limit of 1.2 * 40 * 2.6 / 2 = 62.4, while a third row would bring about 72.
    const bool isUnbroken = painted > 0 ? painted <= lines.size()
                                        : letters.height() < usual * unbroken * (lines.size() + 0.6) / lines.size();
    const auto heightAt = [&](double fit) {
        double height = 0;
        for (const SlideLine& line : lines)
            height +=
                (isUnbroken ? 1 : textOf(line).linesIn(width / line.size / fit / words.wide)) * fit * heightOf(line);
        return height;
    };
    const auto widestAt = [&](double fit) {
        double widest = 0;
        for (const SlideLine& line : lines)
            widest = std::max(widest, textOf(line).width() * line.size * fit);
        return widest;
    };
    constexpr double leastFit = 0.4, nearlyAll = 0.85, nearly = 1.12;
    // Goes on only while height and width are both more than 12 % too large; as soon as one of
    // them agrees, the letters count as found.
    while (hasFittedLetters(words.shape) && words.fit > leastFit &&
           usual * heightAt(words.fit) > nearly * letters.height() && widestAt(words.fit) > nearly * letters.width())
        words.fit -= 0.02;
    if (words.fit > nearlyAll) // some letters are only set closely
        words.fit = 1;
    const double measured = std::accumulate(lines.begin(), lines.end(), 0.0, [&](double all, auto& line) {
        return all + textOf(line).width() * line.size * words.fit;
    });
    // Painted widths of 330 against 300 measured give 1.1. Without painted lines wide keeps its
    // value.
    if (shown > 0 && measured > 0)
        words.wide = std::clamp(shown / measured, 0.75, 1.3);
    const auto breaksAsPainted = [&] {
        return painted <= std::accumulate(lines.begin(), lines.end(), 0, [&](int rows, auto& line) {
                   return rows + textOf(line).linesIn(width / line.size / words.fit / words.wide);
               });
    };
    // Narrows the column until the measure breaks the text into at least as many rows as were
    // painted. heightAt holds width by reference, so spread is reckoned with the narrower column.
    while (!breaksAsPainted() && width > nearlyAll * letters.width())
        width -= m_scale;
    words.spread =
        std::clamp(letters.height() / std::max(1.0, heightAt(words.fit)), 0.8, hasBlankEnd(words.shape) ? 1.2 : 2.2);
    words.rows = painted;
    // From here size is as shown, while the lines keep their sizes from the file; hence sizeOf and
    // heightOf multiply line.size by fit.
    words.size *= words.fit;
}

bool CoverSetter::hasBlankEnd(int shape) const
{
    const pugi::xml_node text = textBodyOf(at(shape).node);
    const std::vector<pugi::xml_node> first = runsOf(text.child("a:p")), last = runsOf(text.last_child());
    return first.empty() || last.empty() || textOfRun(first.front()).trimmed().isEmpty() ||
           textOfRun(last.back()).trimmed().isEmpty();
}

bool CoverSetter::hasFittedLetters(int shape) const
{
    const pugi::xml_node frame = textBodyOf(at(shape).node).child("a:bodyPr");
    // A placeholder that says nothing about fitting may inherit it from its layout, so it counts
    // as fitted.
    return frame.child("a:normAutofit") ||
           (!at(shape).placeholder.isEmpty() && !frame.child("a:spAutoFit") && !frame.child("a:noAutofit"));
}

const Measure::Text& CoverSetter::measured(const Words& words, const SlideLine& line)
{
    // A title is measured in bold even if it is not bold yet, since setInks may make it so.
    return isSubtitle(words, line) ? m_measure.of(line.text.simplified(), {line.face, {}, false})
                                   : m_measure.of(line.text.trimmed(), {line.face, {}, isTitle(words) || line.bold});
}

// A size to divide widths by, not one to write: wide, 3 % to spare and caution are in it. With fit
// and caution at 1, size 40, by 1.5 and wide 1.1 give about 68. A line of size 0 counts as 1,
// against a division by zero.
double CoverSetter::sizeOf(const Words& words, const SlideLine& line, double by) const
{
    constexpr double spare = 1.03;
    return std::max(1.0, line.size) * words.fit * (isSubtitle(words, line) ? m_subtitle : by) * words.wide * spare *
           m_drawing.order.caution;
}

// A subtitle within the text counts as one row however long it is; only heightOf counts the rows
// it really takes.
int CoverSetter::rowsIn(const Words& words, double width, double by)
{
    int rows = 0;
    for (const SlideLine& line : at(words.shape).lines)
        rows += isSubtitle(words, line) ? 1 : measured(words, line).linesIn(width / sizeOf(words, line, by));
    return rows;
}

double CoverSetter::heightOf(const Words& words, double width, double by)
{
    const Inheritance inherited(m_drawing.slide, at(words.shape).node);
    double height = 0;
    // wide and the spare width only decide the number of rows here; the height of a row comes from
    // the plain letter size.
    for (const SlideLine& line : at(words.shape).lines)
        height += measured(words, line).linesIn(width / sizeOf(words, line, by)) * line.size * words.fit *
                  (isSubtitle(words, line) ? m_subtitle : by) * measured(words, line).lineHeight *
                  inherited.spacingOf(line.paragraph);
    return height * words.spread;
}

double CoverSetter::widthOf(const Words& words, double width)
{
    double widest = 0;
    for (const SlideLine& line : at(words.shape).lines)
        widest = std::max(widest, measured(words, line).width() * sizeOf(words, line, words.by));
    return std::min(width, widest);
}

bool CoverSetter::breaksWord(const Words& words, double width, double by)
{
    const QVector<SlideLine>& lines = at(words.shape).lines;
    return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
        return measured(words, line).widestWord() * sizeOf(words, line, by) > width;
    });
}

// Returns false if no title size fits or if a word of another text would be split. By then the
// factors of some texts may have changed.
bool CoverSetter::setSizes(double width)
{
    Words& title = m_words[m_title];
    const int lines = at(title.shape).lines.size();
    const auto largest = [&](double from, int rows) {
        // Starts no lower than the present size, so largest(0, rows) tries that size alone. A
        // result of 0 means that nothing fitted.
        for (double size = std::max(m_more * from * m_scale, title.size); size >= title.size; size -= 1)
            if (rowsIn(title, width, size / title.size) <= rows && !breaksWord(title, width, size / title.size))
                return size;
        return 0.0;
    };
    const bool isSection = m_drawing.order.drawing.type == "sectionTitle"; // others of the deck look alike
    const double ofSection = m_isField ? titleOnField : titleOfSection;
    double size = largest(isSection ? ofSection : titleInOneLine, lines);
    constexpr double mostOfLine = 0.6; // that few letters take
    const auto takesLittle = [&](double now) {
        return widthOf({.shape = title.shape, .fit = title.fit, .wide = title.wide, .by = now / title.size}, width) <
               mostOfLine * width;
    };
    // The title must stay below 60 % of the column, such as 540 of 900, so it cannot wrap while it
    // grows.
    while (size >= titleInOneLine * m_scale && size < m_more * titleOfFewLetters * m_scale && lines == 1 &&
           takesLittle(size + 1))
        ++size;
    const auto fits = [&](double by) {
        return rowsIn(title, width, by) <= title.rows && !breaksWord(title, width, by);
    };
    // One more row is allowed below 60 if the title was wrapped before, otherwise only below 48. A
    // line that reaches just 44 may so become two rows at 60; the larger size wins.
    if (size < (title.rows > lines ? titleInOneLine : leastInOneLine) * m_scale)
        size = std::max(size, largest(isSection ? ofSection : titleInTwo, lines + 1));
    if (size == 0)
        size = largest(0, std::max(3, lines + 1));
    // If the present size takes more rows than were painted, 5 % less may restore them: 50 becomes
    // 47.5.
    if (size <= title.size && !fits(1) && fits(nearlyAsLarge))
        size = nearlyAsLarge * title.size;
    if (size == 0)
        return false;
    title.by = size / title.size;
    for (Words& words : m_words) {
        if (isTitle(words))
            continue;
        const bool isNear = &words - m_words.data() < inBandAtFirst();
        // With m_more and m_scale at 1, a title of 60 would allow 36, but 28 is the limit; a text
        // of 20 then gets the factor 1.4.
        const double wanted = std::min(ofTitle * size, m_more * (isNear ? goodSubtitle : goodNames) * m_scale);
        words.by = std::max(1.0, wanted / std::max(1.0, words.size));
        while (words.by > 1 && rowsIn(words, width, words.by) > words.rows)
            words.by = std::max(1.0, words.by - 0.05);
        if (rowsIn(words, width, 1) > words.rows && words.size > goodNames * m_scale &&
            rowsIn(words, width, nearlyAsLarge) <= words.rows)
            words.by = nearlyAsLarge;
        if (breaksWord(words, width, words.by))
            return false;
    }
    // A second pass, because it compares the factors of all texts. Beside a subtitle at 24, a name
    // of 20 raised to 28 is brought back to 24 / 20 = 1.2. The height comes last, as it depends on
    // by.
    for (Words& words : m_words) {
        for (const Words& larger : qAsConst(m_words)) // which it stays below, such as a name below a subtitle
            if (!isTitle(words) && larger.size > words.size)
                words.by = std::min(words.by, std::max(1.0, larger.size * larger.by / words.size));
        words.height = heightOf(words, width, words.by);
    }
    return true;
}

double CoverSetter::gapAfter(int words) const
{
    constexpr double aboveTitle = 0.7, belowTitle = 0.2, betweenOthers = 0.35; // of letters
    // Goes by the letters above the gap, counted as 40 at most: below a title of 60 at scale 1 it
    // is 0.2 * 40 = 8.
    return (words + 1 == m_title ? aboveTitle
            : words == m_title   ? belowTitle
                                 : betweenOthers) *
           std::min(m_words[words].size * m_words[words].by, 40 * m_scale);
}

// Leaves out last and the gap before it, and gives 0 for an empty range. The heights must have
// been stored by setSizes.
double CoverSetter::heightOf(int first, int last) const
{
    double height = 0;
    for (int i = first; i < last; ++i)
        height += m_words[i].height + (i + 1 < last ? gapAfter(i) : 0);
    return height;
}

QRectF CoverSetter::columnIn(const QRectF& band) const
{
    constexpr double inPart = 0.6; // of the page's width
    // A band narrower than the page gets only 60 % of the margins; the 1 allows for rounding.
    const double of = band.width() < m_page.width() - 1 ? inPart : 1, atEnd = of * marginAtEnd();
    return band.adjusted(m_align == QLatin1String("l") ? of * m_side : m_margin * atEnd, 0,
                         m_align == QLatin1String("r") ? -atEnd : -m_margin * atEnd, 0);
}
