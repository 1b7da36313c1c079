/*
 * Reads figures as people write them in tables, with signs, separators, money, units and words for
 * large numbers. hasDecimalCommas() looks at many texts together to learn what a comma means, and
 * its result goes into readFigure(), which needs it where one text alone is ambiguous: "1,234" is
 * 1234 or 1.234.
 */
#include "service/insight/figures.h"

#include <QHash>
#include <QRegularExpression>

namespace
{

constexpr int longestUnit = 12;

// Blanks are part of it, so "12 000" is one number; a trailing blank is trimmed off later.
const QRegularExpression number("[-−–+]?\\d[\\d.,'\\x{00A0}\\x{202F} ]*");

QString digitsOf(QString written, bool decimalComma)
{
    written.remove(QRegularExpression("['\\x{00A0}\\x{202F} ]"));
    // With both marks present the later one is the decimal, whatever the flag says: "1.234,5"
    // gives "1234.5". With one kind only, the flag decides.
    const int comma = written.lastIndexOf(','), point = written.lastIndexOf('.');
    const QChar decimal = comma >= 0 && point >= 0 ? written[std::max(comma, point)] : QChar(decimalComma ? ',' : '.');
    written.remove(decimal == ',' ? '.' : ',');
    return written.replace(decimal, '.');
}

// "3万", "1.2 m", "5 Mio.": the number counts so many.
double factorOf(const QString& unit)
{
    if (unit.isEmpty())
        return 1;
    static const QHash<QString, double> factors{{"万", 1e4},      {"亿", 1e8},   {"k", 1e3},       {"thousand", 1e3},
                                                {"mio", 1e6},     {"mio.", 1e6}, {"million", 1e6}, {"m", 1e6},
                                                {"billion", 1e9}, {"bn", 1e9},   {"千", 1e3}};
    // After the word the unit must end or go on with a counter, so "m" doesn't match "mio". "万人"
    // gives 10000, "$m" and "M" a million, a plain "m" 1.
    for (auto factor = factors.begin(); factor != factors.end(); ++factor)
        if (QRegularExpression("^[$€£¥￥]?\\s*" + QRegularExpression::escape(factor.key()) + "(?:$|[元円人个件])",
                               QRegularExpression::CaseInsensitiveOption)
                .match(unit)
                .hasMatch())
            return unit == "m" ? 1 : factor.value(); // metres, unless money says otherwise
    return 1;
}

} // namespace

bool hasDecimalCommas(const QStringList& texts)
{
    static const QRegularExpression decimal("\\d,\\d{1,2}(?!\\d)|\\d,\\d{4,}|\\d\\.\\d{3},\\d");
    static const QRegularExpression thousands("\\d,\\d{3}[.,]\\d|\\d\\.\\d{1,2}(?!\\d)");
    // A text votes at most once each way: "3,5" for commas, "3.5" against. "1,234" alone doesn't
    // vote, and a tie means decimal points.
    int balance = 0;
    for (const QString& text : texts)
        balance += decimal.match(text).hasMatch() - thousands.match(text).hasMatch();
    return balance > 0;
}

std::optional<Figure> readFigure(const QString& text, bool decimalComma)
{
    // How sure it is, and marks that lead to notes.
    static const QRegularExpression asides(QStringLiteral("\\s*(?:±|\\+/-)\\s*\\d[\\d.,]*|[*†‡]+$"));
    const QString plain = text.trimmed().remove(asides);
    const QRegularExpressionMatch match = number.match(plain);
    if (!match.hasMatch())
        return {};
    // Letters in front make a name of it ("Oak-2", "B 12"), unless they are money or say that it is rounded.
    static const QRegularExpression before(
        QStringLiteral("^[^\\p{L}]*(?:(?:US|HK|NT|[ACRS])(?=\\$)|USD|EUR|GBP|CNY|RMB|JPY|CHF|INR|SEK|NOK|DKK|Rs|kr|ca|"
                       "approx|about|约|大约|人民币)?[^\\p{L}]*$"),
        QRegularExpression::CaseInsensitiveOption);
    if (!before.match(plain.left(match.capturedStart())).hasMatch())
        return {};
    QString digits = match.captured().trimmed();
    const bool isInBrackets = plain.startsWith('(') && plain.endsWith(')');
    // What is left once the number is taken out: "$5 " leaves the money sign, and "(1,234)" only
    // the brackets, which make it -1234.
    QString around = (plain.left(match.capturedStart()) + plain.mid(match.capturedStart() + digits.size())).trimmed();
    if (isInBrackets)
        around = around.mid(1, around.size() - 2).trimmed();
    bool isNegative = isInBrackets;
    if (QStringLiteral("-−–").contains(digits[0]))
        isNegative = true;
    if (around.startsWith('-') || around.startsWith(u'−')) { // "-$5"
        isNegative = true;
        around = around.mid(1).trimmed();
    }
    // The sign is already in isNegative, and a closing mark belongs to the sentence: "5." is read
    // as 5.
    digits.remove(QRegularExpression("^[-−–+]|[.,]$"));
    // Words, dates, telephone numbers and ranges are no figures.
    if (around.size() > longestUnit || around.contains(QRegularExpression("\\d")) || around.contains(' '))
        return {};
    bool isRead = false;
    const double value = digitsOf(digits, decimalComma).toDouble(&isRead);
    if (!isRead)
        return {};
    // "3万" gives 30000 with the unit "万": the factor is already in the value and must not be
    // applied again.
    return Figure{(isNegative ? -value : value) * factorOf(around), around == u"％" ? QStringLiteral("%") : around,
                  text.trimmed()};
}
