/*
 * Decides which lines of a text are code, commands or program output. signOf judges a line by
 * itself; linesOfListings then widens the clear lines to weaker neighbours in several passes and
 * throws the result away when too little is found. hasListing and isTypedAsTable build on its
 * answer, which has one entry for each line or is empty. isTypedInColumns stands apart and looks
 * at a single line.
 */
#include "service/reading/texts/listings.h"

#include <QRegularExpression>

namespace
{

enum class Sign { None, Clear, Blank };

// Counts words of two letters or more with a blank or nothing before them. Ten make prose; "--all"
// isn't counted, as a sign stands before its letters.
bool isProse(const QString& text)
{
    static const QRegularExpression word("(^|\\s)\\p{L}{2,}(?=[\\s,.:]|$)");
    constexpr int most = 9; // words in a row of commands or code
    int count = 0;
    for (auto found = word.globalMatch(text); found.hasNext(); found.next())
        ++count;
    return count > most;
}

Sign signOf(const SlideLine& line)
{
    static const QRegularExpression prompt("^\\s*([$%]\\s*\\w|#\\s*\\S|>>>\\s|</?\\w+[^>]*>)"),
        end("([{}]|[)=].*;)\\s*$"), typedIn("^(\\t| {2,})\\s*\\S"), sentence("^\\s*\\p{Lu}.*\\s.*[.!?]\\s*$"),
        signs("\\w[=(]|(^|\\s)[.~]*/\\w|[^\\W_]_[^\\W_]|--\\w|==|::|->"),
        assigned("^\\s*\\w{2,}[\\w.]*\\s*=\\s*\\w{2,}[\\w.]*\\s?\\(");
    const QString& text = line.text;
    // An empty line is Blank even if it has a bullet, which keeps it out of the shares counted
    // later.
    if (text.trimmed().isEmpty())
        return Sign::Blank;
    if (line.mark != Mark::None)
        return Sign::None;
    // A monospaced face is enough alone, and a prompt needs only that the line isn't prose. Weaker
    // signs must not read as a sentence either: "data = load(file)" passes by its call, while a
    // line that is set in needs signs such as "->" besides.
    const bool isClear =
        isMonospaced(line.face) || (text.contains(prompt) && !isProse(text)) ||
        (!text.contains(sentence) && !isProse(text) &&
         (text.contains(end) || text.contains(assigned) || (text.contains(typedIn) && text.contains(signs))));
    return isClear ? Sign::Clear : Sign::None;
}

// What says nothing by itself: a declaration, or the head of lines that are set in below it.
bool goesWithCode(const QVector<SlideLine>& lines, int i)
{
    static const QRegularExpression end(";\\s*$"), head("^\\S.*\\)\\s*:\\s*$"), setIn("^\\s+\\S");
    const QString& text = lines[i].text;
    return lines[i].mark == Mark::None && !isProse(text) &&
           (text.contains(end) || (text.contains(head) && i + 1 < lines.size() && lines[i + 1].text.contains(setIn)));
}

} // namespace

QVector<bool> linesOfListings(const SlideShape& text)
{
    constexpr int fewest = 2;
    constexpr double least = 0.4; // of all lines, unless they have letters of their own
    constexpr int longest = 45;   // letters of a line among them that has no signs: "else", "return x"
    QVector<bool> belong;
    int words = 0;
    for (const SlideLine& line : text.lines) {
        belong += signOf(line) == Sign::Clear;
        words += signOf(line) != Sign::Blank;
    }
    // These weak lines count only once a clear one exists, or any text with a line that ends in
    // ";" could start a listing.
    for (int i = 0; i < belong.size() && belong.contains(true); ++i)
        belong[i] = belong[i] || goesWithCode(text.lines, i);
    // Goes from one found line to the next and fills the gap between them only if every line in it
    // goes on. Behind the last one indexOf gives -1, which ends the loop.
    for (int from = belong.indexOf(true), to; from >= 0; from = to) {
        to = belong.indexOf(true, from + 1);
        static const QRegularExpression comment("^\\s*(#|//|\\*\\s)");
        const auto goesOn = [&](int i) {
            const SlideLine& line = text.lines[i];
            return signOf(line) == Sign::Blank || line.text.contains(comment) ||
                   (line.mark == Mark::None && line.text.size() < longest && !line.text.trimmed().endsWith(':'));
        };
        bool isOne = to > 0;
        for (int i = from + 1; i < to; ++i)
            isOne = isOne && goesOn(i);
        for (int i = from + 1; isOne && i < to; ++i)
            belong[i] = true;
    }
    static const QRegularExpression goingOn("^\\s*(etc[.\u2026]*|[.\u2026]+)\\s*$");
    const auto isSetIn = [&](int i) { // as its neighbour is
        const SlideLine& line = text.lines[i];
        // The test for Blank must come before front(), which needs a letter to be there.
        return line.mark == Mark::None && signOf(line) != Sign::Blank && line.text.front().isSpace() &&
               !isProse(line.text);
    };
    // Each step sees the result of the one before, so one pass carries a listing down through a
    // whole run of lines set in. The next loop does the same upwards and must therefore start at
    // the end.
    for (int i = 1; i < belong.size(); ++i)
        belong[i] = belong[i] || (belong[i - 1] && (isSetIn(i) || text.lines[i].text.contains(goingOn)));
    for (int i = belong.size() - 2; i >= 0; --i)
        belong[i] = belong[i] || (belong[i + 1] && isSetIn(i));
    int count = 0, typed = 0;
    for (int i = 0; i < belong.size(); ++i) {
        const bool counts = belong[i] && signOf(text.lines[i]) != Sign::Blank;
        count += counts;
        typed += counts && isMonospaced(text.lines[i].face);
    }
    // Of 5 lines that aren't blank 2 are enough, as 0.4 * 5 is 2. Of 6 the limit is 2.4, and 2
    // pass only if both are monospaced.
    return count >= fewest && (count >= least * words || typed >= fewest) ? belong : QVector<bool>();
}

bool hasListing(const SlideShape& text)
{
    return !linesOfListings(text).isEmpty();
}

bool isTypedAsTable(const SlideShape& text)
{
    static const QRegularExpression columns("\\S(?: {3,}|\\s*\\t\\s*)\\S");
    const QVector<bool> belong = linesOfListings(text);
    int typed = 0, all = 0;
    for (int i = 0; i < belong.size(); ++i) {
        const SlideLine& line = text.lines[i];
        all += belong[i] && !line.text.trimmed().isEmpty();
        typed += belong[i] && line.text.contains(columns) && !isMonospaced(line.face);
    }
    // Strictly more than half: 3 of 5 lines pass, 2 of 4 don't. Without a listing both counts stay
    // 0 and the answer is false.
    return typed > 1 && 2 * typed > all;
}

bool isTypedInColumns(const QString& line)
{
    // Up to two signs may stand before the amount and up to three characters behind it, so both
    // "€1,200.50" and "300 EUR" fit behind a tab.
    static const QRegularExpression amount("\\S(?: {3,}|\\s*\\t\\s*)[^\\s\\w]{0,2}\\d[\\d.,']*\\s?\\S{0,3}\\s*$");
    return line.contains(amount);
}
