/*
 * Writes a number as a spreadsheet's format code asks. formattedNumber picks the section for the
 * number's sign, has tokensOf part its literal text from what has a meaning, and gives the tokens
 * to dateText or their digit patterns to digitsText. Both write in the C locale, so the user's
 * settings don't change the result. isDateFormat splits codes in the same way, so that letters in
 * quotes don't turn a number into a date.
 */
#include "host/drawing/numberformat.h"

#include <QDateTime>
#include <QLocale>
#include <QStringList>

#include <algorithm>
#include <cmath>

namespace chart
{

namespace
{

// Neighbours of the same kind are merged by tokensOf, so a pattern like "0.0%" arrives as one
// token.
struct Token {
    bool isLiteral = false;
    QString text;
};

// Splits one section of a code: quoted and escaped texts, currencies in brackets, and what means something.
QVector<Token> tokensOf(const QString& section)
{
    QVector<Token> tokens;
    const auto add = [&tokens](bool isLiteral, const QString& text) {
        if (!tokens.isEmpty() && tokens.last().isLiteral == isLiteral)
            tokens.last().text += text;
        else
            tokens.append({isLiteral, text});
    };
    // Each branch moves i to the last character it used, and the loop steps past it. A quote that
    // is never closed takes the rest of the section.
    for (int i = 0; i < section.size(); ++i) {
        const QChar c = section[i];
        if (c == QLatin1Char('"')) {
            const int end = section.indexOf(QLatin1Char('"'), i + 1);
            add(true, section.mid(i + 1, (end < 0 ? section.size() : end) - i - 1));
            i = end < 0 ? section.size() : end;
        } else if (c == QLatin1Char('\\')) {
            add(true, section.mid(++i, 1));
        } else if (c == QLatin1Char('_')) {
            // The character after "_" only tells how wide the gap should be. It is dropped, and
            // one space stands for it.
            add(true, QStringLiteral(" "));
            ++i;
        } else if (c == QLatin1Char('*')) {
            ++i; // fills a cell's width
        } else if (c == QLatin1Char('[')) {
            // "[$€-407]" gives "€": the part after "[$", up to the first dash. Other brackets,
            // such as "[Red]", add nothing.
            const int end = section.indexOf(QLatin1Char(']'), i);
            if (section.mid(i + 1, 1) == QLatin1String("$"))
                add(true, section.mid(i + 2, end - i - 2).section(QLatin1Char('-'), 0, 0));
            i = end < 0 ? section.size() : end;
        } else {
            add(false, c);
        }
    }
    return tokens;
}

// Cuts a code at the semicolons outside quotes and leaves the quotes in for tokensOf. There is at
// least one section, even for an empty code, so callers may take the first unasked.
QStringList sectionsOf(const QString& code)
{
    QStringList sections{QString()};
    bool isQuoted = false;
    for (const QChar c : code) {
        if (c == QLatin1Char('"'))
            isQuoted = !isQuoted;
        if (c == QLatin1Char(';') && !isQuoted)
            sections.append(QString());
        else
            sections.last() += c;
    }
    return sections;
}

// Ten significant digits hide the noise of binary fractions: 0.1 + 0.2 reads "0.3".
QString general(double value)
{
    constexpr int digits = 10;
    return QString::number(value, 'g', digits);
}

// The value counts days from 30 December 1899, with the time of day as the fraction: 1.5 is noon
// on the 31st, and 43831 as "m/d/yyyy" gives "1/1/2020". Counting in UTC keeps clock changes out
// of the sum.
QString dateText(double value, const QVector<Token>& tokens)
{
    constexpr double millisecondsPerDay = 86400000;
    const QDateTime start(QDate(1899, 12, 30), QTime(0, 0), Qt::UTC);
    const QDateTime time = start.addMSecs(qint64(std::llround(value * millisecondsPerDay)));
    QString text;
    for (const Token& token : tokens) {
        if (token.isLiteral) {
            text += token.text;
            continue;
        }
        QString format = token.text;
        const bool hasHours = format.contains(QLatin1Char('h'), Qt::CaseInsensitive);
        format.replace(QLatin1String("AM/PM"), QLatin1String("AP"));
        if (!hasHours) // "m" counts months, beside hours minutes
            format.replace(QLatin1Char('m'), QLatin1Char('M'));
        text += QLocale::c().toString(time, format.replace(QLatin1Char('Y'), QLatin1Char('y')));
    }
    return text;
}

int countOf(const QString& text, const char* characters)
{
    return int(std::count_if(text.begin(), text.end(),
                             [characters](QChar c) { return QLatin1String(characters).contains(c); }));
}

QString digitsText(double value, QString pattern)
{
    for (; pattern.endsWith(QLatin1Char(',')); pattern.chop(1))
        value /= 1000;
    const int point = pattern.indexOf(QLatin1Char('.'));
    // Without a point, left(-1) gives the whole pattern.
    const QString whole = pattern.left(point);
    const QString fraction = point < 0 ? QString() : pattern.mid(point + 1);
    // "0.00E+00" has two places between the point and the E, so 12345 reads "1.23E+04".
    if (pattern.contains(QLatin1Char('E'), Qt::CaseInsensitive))
        return QString::number(value, 'E', countOf(fraction.section(QLatin1Char('E'), 0, 0), "0#?"));
    QLocale locale = QLocale::c();
    // The C locale leaves group separators out unless told otherwise, so both cases are set:
    // "#,##0" writes 1234567 as "1,234,567".
    locale.setNumberOptions(whole.contains(QLatin1Char(',')) ? QLocale::DefaultNumberOptions
                                                             : QLocale::OmitGroupSeparator);
    const int mostDigits = countOf(fraction, "0#?");
    const int leastDigits = countOf(fraction, "0");
    const double unit = std::pow(10.0, mostDigits);
    // Written with the most places first, then cut back to those that "0" demands: 1.5 as "0.0##"
    // goes from "1.500" to "1.5". As "#.##", 2 ends up as "2.", and the point goes too.
    QString text = locale.toString(std::round(value * unit) / unit, 'f', mostDigits);
    for (int i = mostDigits; i > leastDigits && text.endsWith(QLatin1Char('0')); --i)
        text.chop(1);
    if (text.endsWith(QLatin1Char('.')))
        text.chop(1);
    return text;
}

} // namespace

bool isDateFormat(const QString& code)
{
    for (const Token& token : tokensOf(sectionsOf(code).first()))
        if (!token.isLiteral && !token.text.contains(QLatin1String("General"), Qt::CaseInsensitive) &&
            countOf(token.text, "yYdD") > 0)
            return true;
    return false;
}

QString formattedNumber(double value, const QString& code)
{
    if (code.isEmpty() || code.contains(QLatin1String("General"), Qt::CaseInsensitive))
        return general(value);
    const QStringList sections = sectionsOf(code);
    QString section = sections.first();
    // A section for negative numbers brings its own sign, so the value loses its minus: -5 as
    // "0;-0" takes "-0" and reads "-5", not "--5". With a single section the minus stays and
    // digitsText writes it.
    if (value < 0 && sections.size() > 1) {
        section = sections[1];
        value = -value;
    } else if (value == 0 && sections.size() > 2) {
        section = sections[2];
    }
    const QVector<Token> tokens = tokensOf(section);
    if (isDateFormat(section))
        return dateText(value, tokens);

    constexpr auto digits = "0#?,.E+";
    QString text;
    bool hasNumber = false;
    // Asked before the loop, because the percent sign usually follows the digits it affects: 0.256
    // as "0.0%" must already be 25.6 when they are written.
    const bool isPercent = std::any_of(tokens.begin(), tokens.end(), [](const Token& token) {
        return !token.isLiteral && token.text.contains(QLatin1Char('%'));
    });
    for (const Token& token : tokens) {
        if (token.isLiteral) {
            text += token.text;
            continue;
        }
        QString pattern;
        // The null character at the end closes a pattern that reaches the end of the token, so one
        // branch writes them all. The number is written at the first pattern; later ones are
        // dropped.
        for (const QChar c : token.text + QLatin1Char('\0')) {
            if (c != QLatin1Char('\0') && QLatin1String(digits).contains(c)) {
                pattern += c;
                continue;
            }
            if (!pattern.isEmpty() && !hasNumber) {
                text += digitsText(isPercent ? value * 100 : value, pattern);
                hasNumber = true;
            }
            pattern.clear();
            if (c != QLatin1Char('\0'))
                text += c;
        }
    }
    return text;
}

} // namespace chart
