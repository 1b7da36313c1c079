/*
 * Finds the colon or dash at which a line falls into heading and detail. separatorIn walks through
 * all candidates from the left and passes over those that hold a range together or come before a
 * better colon. The tests for ranges look at the words next to the sign: numbers, names of days
 * and months, single capitals.
 */
#include "service/reading/texts/separators.h"

#include <QLocale>
#include <QSet>

#include <algorithm>

namespace
{

// A plain colon needs a blank behind it or a Chinese character beside it, so "9:30" is no
// candidate; a single dash needs blanks on both sides. The blanks around belong to the match, and
// the checks below rely on that.
const QRegularExpression separator("\\s*(?:：|:\\s|:(?=\\p{Han})|(?<=\\p{Han}):|\\s[–—-]\\s|——)\\s*");

// Days and months in all languages, also as they are shortened: "Mo" and "So", but not "so".
bool isInCalendar(const QString& word)
{
    // Collected once, at the first call, as it goes through every locale. Dots are removed and
    // case is folded, so that "Mon." and "mon" are one entry.
    static const QSet<QString> names = [] {
        QSet<QString> found;
        for (const QLocale& locale :
             QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyCountry))
            for (const QLocale::FormatType form : {QLocale::LongFormat, QLocale::ShortFormat}) {
                for (int day = 1; day <= 7; ++day)
                    found += locale.dayName(day, form).remove('.').toCaseFolded();
                for (int month = 1; month <= 12; ++month)
                    found << locale.monthName(month, form).remove('.').toCaseFolded()
                          << locale.standaloneMonthName(month, form).remove('.').toCaseFolded();
            }
        return found;
    }();
    static const QRegularExpression signs("^\\W+|\\W+$", QRegularExpression::UseUnicodePropertiesOption);
    const QString name = QString(word).remove(signs);
    // Some languages count their months, as in "1月"; words that begin with a digit are left to
    // areNumbers.
    const bool isOtherWord = name.size() < 2 || name.front().isDigit() || (name.size() == 2 && name.front().isLower());
    return !isOtherWord && names.contains(name.toCaseFolded());
}

// "1836 – 1921", "9:30 – 11", "10 am – 4 pm"; not "2019 – 12 schools", nor "2018-19 – 20 schools".
bool areNumbers(const QString& before, const QString& after)
{
    static const QRegularExpression last("(?<![\\d–-])(\\d+)[.,:/\\d]*\\D?(?:\\s\\p{L}{1,3}\\.?)?$"),
        first("^\\D?(\\d+)");
    // The second number may have one digit less: "10 am – 4 pm" gives 2 and 1, and 1 + 1 >= 2
    // holds. "2019 – 12 schools" gives 4 and 2, and 3 >= 4 fails. Without a match the length is 0.
    const int from = last.match(before).capturedLength(1), to = first.match(after).capturedLength(1);
    return from > 0 && to > 0 && to + 1 >= from;
}

// What the separator stands between is one thing with two ends: "Monday – Friday", "A – Z", "1 : 50".
bool isWithinRange(const QString& text, const QRegularExpressionMatch& separator)
{
    static const QRegularExpression blanks("\\s+"), capital("^\\p{Lu}$");
    // A colon right behind a word parts, whatever follows it.
    if (!separator.captured().front().isSpace())
        return false;
    const QString before = text.left(separator.capturedStart()), after = text.mid(separator.capturedEnd());
    // With single blanks these are the last two words before and the first two behind, enough for
    // "5 May – 7 June" and "May 5 – June 7".
    const QStringList from = before.split(blanks).mid(std::max(0, before.count(' ') - 1)),
                      to = after.split(blanks).mid(0, 2);
    return areNumbers(before, after) ||
           (std::any_of(from.begin(), from.end(), isInCalendar) && std::any_of(to.begin(), to.end(), isInCalendar)) ||
           (from.last().contains(capital) && to.first().contains(capital));
}

// "Rome – Paris: two hours"
bool joinsBeforeColon(const QString& text, const QRegularExpressionMatch& separator)
{
    // The word behind the dash has a capital and runs up to a colon. The dash is then skipped, and
    // the colon becomes the separator.
    static const QRegularExpression end("^\\p{Lu}\\S*(?:\\s?:\\s|：)");
    return separator.captured().front().isSpace() && text.mid(separator.capturedEnd()).contains(end);
}

} // namespace

QRegularExpressionMatch separatorIn(const QString& text)
{
    for (auto found = separator.globalMatch(text); found.hasNext();) {
        const QRegularExpressionMatch match = found.next();
        if (!isWithinRange(text, match) && !joinsBeforeColon(text, match))
            return match;
    }
    return {};
}
