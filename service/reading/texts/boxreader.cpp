#include "service/reading/texts/boxreader.h"

#include "service/reading/texts/counts.h"

#include <QRegularExpression>

#include <algorithm>

namespace
{

// Masked texts have plain marks for the Chinese ones, with no blank behind, and '*' for signs that they don't know.
// That of a currency stands before its amount.
const QRegularExpression typedBullet("^\\s*(?:[•●○■□◆◇▪►▶➢✓·※]\\s*|[-–—]\\s+|\\*\\s++(?!\\d)|\\*(?=\\p{Han}|\\p{Lu}))");

// Also a path. It stands by itself.
bool isAddress(const QString& text)
{
    static const QRegularExpression one("^[!-~]+[@/.][!-~]+$");
    return text.contains(one);
}

} // namespace

BoxReader::BoxReader(const SlideContent& content, int shape)
    : m_content(content)
    , m_lines(content.shapes[shape].lines)
    , m_passages(linesAsPassages(content, shape))
{
}

Passages BoxReader::run()
{
    takeTypedBullets();
    findDates();
    joinBrokenLines();
    findLevels();
    findBlocks();
    findLevelsByMarks();
    findNotes();
    return m_passages;
}

// Then a star at the front can be a word of one letter, too.
bool BoxReader::hasMaskedLetters() const
{
    static const QRegularExpression letters("\\*{3}|[A-Za-z]\\*|\\*[a-z]");
    return std::any_of(m_content.shapes.begin(), m_content.shapes.end(),
                       [](const SlideShape& shape) { return shape.text().contains(letters); });
}

// "* without the children" explains a word with a star; lists have more of them.
bool BoxReader::hasOneStar() const
{
    return std::count_if(m_passages.begin(), m_passages.end(), [this](const Passage& passage) {
               return textOf(m_content, passage.parts).startsWith('*');
           }) == 1;
}

// No language begins so many lines with words of one letter, or types several blanks behind such a word.
bool BoxReader::hasMaskedSigns() const
{
    constexpr int fewest = 3;
    static const QRegularExpression sign("^\\*\\s+[A-Za-z]"), withBlanks("^\\*(\\t|\\s{2,})[A-Za-z]");
    int signs = 0, apart = 0;
    for (const Passage& passage : m_passages) {
        const QString text = textOf(m_content, passage.parts);
        signs += text.contains(sign);
        apart += text.contains(withBlanks);
    }
    return signs >= fewest || (apart > 1 && apart == signs);
}

void BoxReader::takeTypedBullets()
{
    const bool isNoteStar = hasOneStar(), mayBeLetter = hasMaskedLetters() && !hasMaskedSigns();
    for (Passage& passage : m_passages) {
        const SlideLine& line = first(passage);
        passage.mark = line.followsBreak ? Mark::None : line.mark;
        const QString text = textOf(m_content, passage.parts);
        const int typed = typedBullet.match(text).capturedLength();
        const bool mayBeAnyWord = text.startsWith('*') && (isNoteStar || isWithinBullet(line) || mayBeLetter);
        if (typed == 0 || typed >= passage.parts.first().length || mayBeAnyWord)
            continue;
        passage.parts.first() = without(passage.parts.first(), typed);
        passage.mark = Mark::Bullet;
    }
}

// "24. February", "1. April": numbers that don't follow each other are words of their lines.
void BoxReader::findDates()
{
    QMap<QString, QStringList> marks; // by their form
    for (const Passage& passage : qAsConst(m_passages)) {
        const QString text = textOf(m_content, passage.parts), mark = text.left(typedNumberLength(text)).trimmed();
        if (!mark.isEmpty())
            marks[formOfMark(mark)] += mark;
    }
    for (auto one = marks.begin(); one != marks.end(); ++one)
        if (one->size() > 1 && !countOn(*one))
            m_dates += one.key();
}

// It begins with a typed number or letter.
bool BoxReader::counts(const QString& text) const
{
    const QString mark = text.left(typedNumberLength(text)).trimmed();
    return !mark.isEmpty() && !m_dates.contains(formOfMark(mark));
}

bool BoxReader::goesOn(const Passage& before, const Passage& passage) const
{
    const SlideLine& line = first(passage);
    const QString text = textOf(m_content, passage.parts);
    const QString earlier = textOf(m_content, before.parts);
    if (isAddress(text) && endsPair(passage) && !endsSentence(earlier) && !isAddress(earlier))
        return true;
    if (isWithinBullet(line) && text.startsWith('*')) // or an arrow, masked
        return true;
    if (text.startsWith('=') && !earlier.startsWith('=')) // the other side of an equation
        return true;
    if (before.mark == Mark::None && passage.mark == Mark::None && isIndentedBelow(passage, before) &&
        isLongUnfinished(before.parts.last()) && !text.front().isDigit())
        return true;
    const bool isApart = standApart(m_content, before.parts.last(), passage.parts.first());
    if ((isApart && !line.followsBreak && before.mark == Mark::None) || isAddress(text) || passage.mark != Mark::None ||
        counts(text) || line.bold != first(before).bold || (!line.followsBreak && line.level > first(before).level))
        return false;
    if (before.mark == Mark::None && !line.followsBreak && isParagraph(before.parts.last()))
        return false;
    if (line.followsBreak && before.mark != Mark::None && earlier.endsWith(':') && widthOf(earlier) <= shortLine)
        return false;
    if (before.mark != Mark::None && !text.front().isLower() && isHeadingOf(earlier, text))
        return false;
    if (line.followsBreak && (before.mark != Mark::None || !endsSentence(earlier)))
        return before.mark != Mark::None || text.front().isLower() || widthOf(earlier) > shortLine;
    if (endsSentence(earlier))
        return false;
    if (m_isBrokenByHand && before.mark == Mark::None && (!isApart || isLongUnfinished(before.parts.last())))
        return true;
    if (before.mark == Mark::None && widthOf(earlier) > shortLine && QStringLiteral(",،，").contains(earlier.right(1)))
        return true;
    return (text.front().isLower() && (before.mark != Mark::None || earlier.front().isUpper())) ||
           (isIndentedBelow(passage, before) && before.mark != Mark::None &&
            !text.front().isDigit()); // rows of numbers stay rows
}

// It is the second line of a paragraph that has no more.
bool BoxReader::endsPair(const Passage& passage) const
{
    const int line = passage.parts.first().line;
    return line > 0 && m_lines[line].followsBreak && !m_lines[line - 1].followsBreak &&
           (line + 1 == m_lines.size() || !m_lines[line + 1].followsBreak);
}

// With typed blanks or tabs.
bool BoxReader::isIndentedBelow(const Passage& passage, const Passage& before) const
{
    const auto blanksOf = [this](const Passage& one) {
        const QString& text = first(one).text;
        return std::find_if_not(text.begin(), text.end(), [](QChar sign) { return sign.isSpace(); }) - text.begin();
    };
    return blanksOf(passage) > blanksOf(before);
}

bool BoxReader::isLongUnfinished(const TextPart& line) const
{
    const QString text = textOf(m_content, line);
    return !endsSentence(text) && widthOf(text) > longSentence;
}

// It takes several lines of its frame: nobody has ended it there to go on in the next one.
bool BoxReader::isParagraph(const TextPart& line) const
{
    constexpr double letter = 0.5; // a Latin one's width, by its size
    constexpr double most = 2;     // lines; another face may have made one longer than the frame
    const double width = letter * lineOf(m_content, line).size * widthOf(textOf(m_content, line));
    return width > most * m_content.shapes[line.shape].box.width();
}

// Somebody has ended its lines by hand: one begins in the middle of a sentence. Where no line has an end mark, long
// ones are points of their own.
bool BoxReader::isBrokenByHand() const
{
    if (std::none_of(m_passages.begin(), m_passages.end(),
                     [&](const Passage& one) { return endsSentence(textOf(m_content, one.parts)); }))
        return false;
    for (int i = 1; i < m_passages.size(); ++i)
        if (m_passages[i].mark == Mark::None && m_passages[i - 1].mark == Mark::None &&
            isLongUnfinished(m_passages[i - 1].parts.last()) &&
            textOf(m_content, m_passages[i].parts).front().isLower())
            return true;
    return false;
}

void BoxReader::joinBrokenLines()
{
    m_isBrokenByHand = isBrokenByHand();
    Passages joined;
    for (const Passage& passage : qAsConst(m_passages)) {
        if (!joined.isEmpty() && goesOn(joined.last(), passage))
            joined.last().parts += passage.parts;
        else
            joined.append(passage);
    }
    m_passages = joined;
}

bool BoxReader::isHeadingOf(const QString& line, const QString& text)
{
    return widthOf(line) <= shortLine && widthOf(text) > shortLine;
}
