/*
 * Finds the numbers in a text and decides whether a comma groups thousands or parts two numbers.
 * The scanner cuts the text into runs of digits with separators between them, notes which
 * separators a run holds and picks the splitter for that mix. The numbers stay strings as written,
 * commas included, until numberValue turns one into a double.
 */
#include "zenpando/effects/animation/engine/number_tokens.h"

#include <algorithm>

namespace
{

constexpr QChar comma{u','};
constexpr QChar point{u'.'};

bool isDigits(const QString& text)
{
    return std::all_of(text.begin(), text.end(), [](QChar letter) { return letter.isNumber(); });
}

bool isGroupedByThousands(const QString& text)
{
    // Counted from the end, each fourth character must be a comma and the others digits: "1,250"
    // passes, "1,2,3" fails at the second one.
    for (int fromEnd = 0; fromEnd < text.size(); ++fromEnd) {
        const QChar letter = text[text.size() - 1 - fromEnd];
        const bool wantsComma = fromEnd % 4 == 3;
        if (wantsComma ? letter != comma : !letter.isNumber())
            return false;
    }
    return true;
}

} // namespace

QStringList splitGroupedInteger(const QString& token)
{
    if (isGroupedByThousands(token))
        return {token};
    return token.split(comma, Qt::SkipEmptyParts);
}

QStringList splitDecimalToken(const QString& token)
{
    const QStringList parts = token.split(point, Qt::SkipEmptyParts);
    return parts.size() == 2 ? QStringList{parts[0] + point + parts[1]} : parts;
}

QStringList splitDecimalCommaToken(const QString& token)
{
    const QStringList parts = token.split(point);
    QStringList numbers;
    // "1,250.5.7" has three parts, so no point is taken as a decimal one: the numbers are "1,250",
    // "5" and "7".
    if (parts.size() != 2) {
        for (const QString& part : parts)
            numbers += isDigits(part) ? QStringList{part} : splitGroupedInteger(part);
        return numbers;
    }
    // The point joins the number before it and the one behind it.
    numbers = splitGroupedInteger(parts[0]);
    const QStringList decimals = parts[1].split(comma);
    if (numbers.isEmpty())
        numbers.append(QString());
    // "1,2.5,3" has "1", "2" before the point and "5", "3" behind it, which gives "1", "2.5" and
    // "3".
    numbers.last() += point + decimals.first();
    return numbers + decimals.mid(1);
}

QStringList scanNumberTokens(const QString& text)
{
    QStringList numbers;
    const int end = text.size();
    const auto isNumber = [&](int at) { return at < end && text[at].isNumber(); };
    for (int at = 0; at < end; ++at) {
        const int start = at;
        bool grouped = false;
        bool decimal = false;
        while (isNumber(at)) {
            ++at;
            // A separator belongs to the token only with a digit behind it; the full stop in
            // "costs 5." stays out.
            if (at < end && (text[at] == comma || text[at] == point) && isNumber(at + 1)) {
                (text[at] == comma ? grouped : decimal) = true;
                ++at;
            }
        }
        const QString token = text.mid(start, at - start);
        if (token.isEmpty())
            continue;
        if (decimal && grouped)
            numbers += splitDecimalCommaToken(token);
        else if (decimal)
            numbers += splitDecimalToken(token);
        else if (grouped)
            numbers += splitGroupedInteger(token);
        else
            numbers += token;
    }
    return numbers;
}

double numberValue(const QString& number)
{
    return QString(number).remove(comma).toDouble();
}
