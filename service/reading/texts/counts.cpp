/*
 * Reads the count out of a typed mark and turns it into a number, so that marks can be compared.
 * countIn takes the first run of digits, letters or Chinese digits, and valueOf maps it to a
 * position: "b)" is 2 and "③" is 3. formOfMark drops the value and keeps the style, while countOn
 * drops the style and judges the values.
 */
#include "service/reading/texts/counts.h"

#include <QRegularExpression>

#include <set>

namespace
{

const QString chineseDigits = QStringLiteral("一二三四五六七八九十");
constexpr char16_t firstCircled = 0x2460, lastCircled = 0x2473;

bool isCircled(QChar letter)
{
    return letter >= QChar(firstCircled) && letter <= QChar(lastCircled);
}

QString countIn(const QString& mark)
{
    static const QRegularExpression count("[\\dA-Za-z]+|[①-⑳]|[一二三四五六七八九十]+");
    return count.match(mark).captured();
}

int valueOf(const QString& mark)
{
    const QString count = countIn(mark);
    if (count.isEmpty())
        return 0;
    const QChar first = count.front();
    if (isCircled(first))
        return first.unicode() - firstCircled + 1;
    if (first.isDigit())
        return count.toInt();
    if (!chineseDigits.contains(first))
        return first.toUpper().unicode() - 'A' + 1;
    int value = 0; // 二十三 is two tens and three
    // The max lets a leading 十 stand for one ten: 十二 goes 0, 10, 12.
    for (const QChar digit : count)
        value = digit == chineseDigits.back() ? 10 * std::max(1, value) : value + chineseDigits.indexOf(digit) + 1;
    return value;
}

} // namespace

QString formOfMark(const QString& mark)
{
    QString form;
    // Equal kinds in a row shrink to one, so "9." and "12." both give "1.". Chinese digits are
    // letters too and must be tested before isLetter.
    for (const QChar c : mark) {
        const QChar kind = isCircled(c)                ? u'①'
                           : c.isDigit()               ? u'1'
                           : chineseDigits.contains(c) ? u'一'
                           : c.isLetter()              ? u'a'
                                                       : c;
        if (form.isEmpty() || form.back() != kind)
            form += kind;
    }
    return form;
}

bool beginsCount(const QString& mark)
{
    return QStringList{"", "1", "①", "一", "a", "A"}.contains(countIn(mark));
}

bool countOn(const QStringList& marks)
{
    constexpr int mostGaps = 1;
    std::set<int> values;
    for (const QString& mark : marks)
        values.insert(valueOf(mark));
    // A single value, repeated or not, passes only if it is 1; an empty list fails.
    if (values.size() < 2)
        return values.count(1) > 0;
    int steps = 0, gaps = 0;
    for (auto value = std::next(values.begin()); value != values.end(); ++value) {
        const int step = *value - *std::prev(value);
        steps += step == 1;
        gaps += step == 2;
    }
    // Values 1, 2, 4 have one step and one gap, and 1 + 1 + 1 is their number. A wider jump is
    // counted in neither and breaks the sum.
    return steps > 0 && gaps <= mostGaps && steps + gaps + 1 == int(values.size());
}
