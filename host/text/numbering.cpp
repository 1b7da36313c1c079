/*
 * Turns a paragraph's number into the text shown before it. A style number is an index into one
 * table, whose row gives the kind of digits and what stands before and after them; numberText()
 * picks the row, plainNumber() sends the number to the routine for its script, and the result is
 * put between the two affixes. The routines count from 1 and don't check this themselves, so
 * numberText() raises smaller numbers first.
 */
#include "host/text/numbering.h"

#include <array>
#include <cstring>

namespace text
{

namespace
{

// Chinese and TraditionalChinese are kept apart in the table but are written with the same
// characters.
enum class Digits {
    LowerLetters,
    UpperLetters,
    LowerRoman,
    UpperRoman,
    Arabic,
    WideArabic,
    Chinese,
    TraditionalChinese,
    CircledWhite,
    CircledBlack,
    Hebrew,
    ArabicLetters,
    ArabicAbjad,
    ThaiLetters,
    ThaiDigits,
    HindiLetters,
    HindiConsonants,
    HindiDigits,
};

struct Style {
    const char* name;
    Digits digits;
    const char* before;
    const char* after;
};

// The position of a row is its style number, which callers pass in and get back. Moving or
// inserting rows would change the meaning of those numbers; the names are compared exactly.
constexpr std::array<Style, 41> styles{{
    {"alphaLcPeriod", Digits::LowerLetters, "", "."},
    {"alphaUcPeriod", Digits::UpperLetters, "", "."},
    {"arabicParenR", Digits::Arabic, "", ")"},
    {"arabicPeriod", Digits::Arabic, "", "."},
    {"romanLcParenBoth", Digits::LowerRoman, "(", ")"},
    {"romanLcParenR", Digits::LowerRoman, "", ")"},
    {"romanLcPeriod", Digits::LowerRoman, "", "."},
    {"romanUcPeriod", Digits::UpperRoman, "", "."},
    {"alphaLcParenBoth", Digits::LowerLetters, "(", ")"},
    {"alphaLcParenR", Digits::LowerLetters, "", ")"},
    {"alphaUcParenBoth", Digits::UpperLetters, "(", ")"},
    {"alphaUcParenR", Digits::UpperLetters, "", ")"},
    {"arabicParenBoth", Digits::Arabic, "(", ")"},
    {"arabicPlain", Digits::Arabic, "", ""},
    {"romanUcParenBoth", Digits::UpperRoman, "(", ")"},
    {"romanUcParenR", Digits::UpperRoman, "", ")"},
    {"ea1ChsPlain", Digits::Chinese, "", ""},
    {"ea1ChsPeriod", Digits::Chinese, "", "."},
    {"circleNumDbPlain", Digits::CircledWhite, "", ""},
    {"circleNumWdWhitePlain", Digits::CircledWhite, "", ""},
    {"circleNumWdBlackPlain", Digits::CircledBlack, "", ""},
    {"ea1ChtPlain", Digits::TraditionalChinese, "", ""},
    {"ea1ChtPeriod", Digits::TraditionalChinese, "", "."},
    {"arabic1Minus", Digits::ArabicLetters, "", "-"},
    {"arabic2Minus", Digits::ArabicAbjad, "", "-"},
    {"hebrew2Minus", Digits::Hebrew, "", "-"},
    {"ea1JpnKorPlain", Digits::Chinese, "", ""},
    {"ea1JpnKorPeriod", Digits::Chinese, "", "."},
    {"arabicDbPlain", Digits::WideArabic, "", ""},
    {"arabicDbPeriod", Digits::WideArabic, "", "．"},
    {"thaiAlphaPeriod", Digits::ThaiLetters, "", "."},
    {"thaiAlphaParenR", Digits::ThaiLetters, "", ")"},
    {"thaiAlphaParenBoth", Digits::ThaiLetters, "(", ")"},
    {"thaiNumPeriod", Digits::ThaiDigits, "", "."},
    {"thaiNumParenR", Digits::ThaiDigits, "", ")"},
    {"thaiNumParenBoth", Digits::ThaiDigits, "(", ")"},
    {"hindiAlphaPeriod", Digits::HindiLetters, "", "."},
    {"hindiNumPeriod", Digits::HindiDigits, "", "."},
    {"ea1JpnChsDbPeriod", Digits::Chinese, "", "．"},
    {"hindiNumParenR", Digits::HindiDigits, "", ")"},
    {"hindiAlpha1Period", Digits::HindiConsonants, "", "."},
}};

// Index of the "arabicPeriod" row, the fallback for unknown names and numbers. It has to follow if
// that row ever moves.
constexpr int arabicPeriod = 3;

// a, b ... z, aa, bb ...: the letter repeats in each round.
QString letters(int number, const QString& alphabet)
{
    // Needs a number of at least 1, or the index falls below zero. With 26 letters, 28 gives 27 /
    // 26 + 1 = 2 copies of letter 27 % 26 = 1, so "bb".
    const int count = alphabet.size();
    return QString((number - 1) / count + 1, alphabet[(number - 1) % count]);
}

QString roman(int number)
{
    struct Step {
        int value;
        const char* text;
    };
    // Falling values with the subtractive pairs among them let the loop simply take the largest
    // that fits: 14 takes 10 and then 4, "xiv", never "xiiii".
    static constexpr Step steps[] = {{1000, "m"}, {900, "cm"}, {500, "d"}, {400, "cd"}, {100, "c"},
                                     {90, "xc"},  {50, "l"},   {40, "xl"}, {10, "x"},   {9, "ix"},
                                     {5, "v"},    {4, "iv"},   {1, "i"}};
    QString text;
    for (const Step& step : steps)
        for (; number >= step.value; number -= step.value)
            text += QLatin1String(step.text);
    return text;
}

QString digits(int number, char32_t zero)
{
    QString text;
    // Shifts each decimal digit to the script whose zero is given: 12 with 0x0E50 becomes 0x0E51,
    // 0x0E52. The cast leaves room only for digits within 16 bits.
    for (const QChar digit : QString::number(number))
        text += QChar(static_cast<ushort>(zero + static_cast<char32_t>(digit.digitValue())));
    return text;
}

// 1 to 9999: 一, 十, 十一, 二十, 一百零一.
QString chinese(int number)
{
    static const QString names = QStringLiteral("零一二三四五六七八九");
    // The blank holds the place of the ones, which have no unit sign, so that the index is the
    // power of ten.
    static const QString units = QStringLiteral(" 十百千");
    // The units end at thousands; larger numbers are written in ordinary digits.
    if (number > 9999)
        return digits(number, '0');
    const QString plain = QString::number(number);
    QString text;
    bool skipped = false;
    for (int i = 0; i < plain.size(); ++i) {
        const int digit = plain[i].digitValue();
        const int unit = plain.size() - 1 - i;
        if (digit == 0) {
            skipped = true;
            continue;
        }
        // A run of zeros is written once, and only when another digit follows: 1001 gives 一千零一,
        // while 100 stays 一百.
        if (skipped)
            text += names[0];
        skipped = false;
        // 12 is 十二 without a leading 一. Within a larger number the 一 stays, because text is no
        // longer empty: 112 gives 一百一十二.
        const bool isTeen = digit == 1 && unit == 1 && text.isEmpty();
        if (!isTeen)
            text += names[digit];
        if (unit > 0)
            text += units[unit];
    }
    return text;
}

QString circled(int number, char32_t first, char32_t afterTen, int last)
{
    // There is no circled sign beyond the last one, so plain digits stand in.
    if (number > last)
        return QString::number(number);
    // The signs from 11 on may lie elsewhere than the first ten, hence two starting points: black
    // 10 is 0x2776 + 9 = 0x277F, black 12 is 0x24EB + 1 = 0x24EC.
    const char32_t code =
        number <= 10 ? first + static_cast<char32_t>(number) - 1 : afterTen + static_cast<char32_t>(number) - 11;
    return QChar(static_cast<ushort>(code));
}

// Letters for hundreds, tens and ones; 15 and 16 avoid the two holy names.
QString hebrew(int number)
{
    static const QString ones = QStringLiteral("אבגדהוזחט");
    static const QString tens = QStringLiteral("יכלמנסעפצ");
    static const QString hundreds = QStringLiteral("קרשת");
    QString text;
    // 400 is the highest letter and repeats: 500 is ת and ק. What remains is below 400, which
    // keeps the index for the hundreds within the string.
    for (; number >= 400; number -= 400)
        text += hundreds[3];
    if (number >= 100)
        text += hundreds[number / 100 - 1];
    number %= 100;
    // Written as 9 + 6 and 9 + 7 instead of 10 + 5 and 10 + 6. The hundreds are already taken off,
    // so 115 is covered too.
    if (number == 15 || number == 16)
        return text + ones[8] + ones[number - 10];
    if (number >= 10)
        text += tens[number / 10 - 1];
    if (number % 10 > 0)
        text += ones[number % 10 - 1];
    return text;
}

QString plainNumber(Digits kind, int number)
{
    // The order of the letters is the counting order, and the length of each string sets when
    // letters() starts to double them.
    static const QString latin = QStringLiteral("abcdefghijklmnopqrstuvwxyz");
    static const QString arabic = QStringLiteral("أبتثجحخدذرزسشصضطظعغفقكلمنهوي");
    static const QString abjad = QStringLiteral("أبجدهوزحطيكلمنسعفصقرشتثخذضظغ");
    static const QString thai = QStringLiteral("กขคงจฉชซฌญฎฏฐฑฒณดตถทธนบปผฝพฟภมยรลวศษสหฬอฮ");
    static const QString vowels = QStringLiteral("अआइईउऊऋएऐओऔ");
    static const QString consonants = QStringLiteral("कखगघङचछजझञटठडढणतथदधनपफबभमयरलवशषसह");
    switch (kind) {
    case Digits::LowerLetters:
        return letters(number, latin);
    case Digits::UpperLetters:
        return letters(number, latin).toUpper();
    case Digits::LowerRoman:
        return roman(number);
    case Digits::UpperRoman:
        return roman(number).toUpper();
    case Digits::Arabic:
        return QString::number(number);
    case Digits::WideArabic:
        return digits(number, 0xFF10);
    case Digits::Chinese:
    case Digits::TraditionalChinese:
        return chinese(number);
    case Digits::CircledWhite:
        return circled(number, 0x2460, 0x246A, 20);
    case Digits::CircledBlack:
        return circled(number, 0x2776, 0x24EB, 20);
    case Digits::Hebrew:
        return hebrew(number);
    case Digits::ArabicLetters:
        return letters(number, arabic);
    case Digits::ArabicAbjad:
        return letters(number, abjad);
    case Digits::ThaiLetters:
        return letters(number, thai);
    case Digits::ThaiDigits:
        return digits(number, 0x0E50);
    case Digits::HindiLetters:
        return letters(number, vowels);
    case Digits::HindiConsonants:
        return letters(number, consonants);
    case Digits::HindiDigits:
        return digits(number, 0x0966);
    }
    return {};
}

} // namespace

int numberingStyleCount()
{
    return static_cast<int>(styles.size());
}

const char* numberingStyleName(int style)
{
    return style < 0 || style >= numberingStyleCount() ? nullptr : styles[static_cast<size_t>(style)].name;
}

// The name must not be null, since it goes straight to strcmp().
int numberingStyleOfName(const char* name)
{
    for (int style = 0; style < numberingStyleCount(); ++style)
        if (std::strcmp(name, styles[static_cast<size_t>(style)].name) == 0)
            return style;
    return arabicPeriod;
}

QString numberText(int style, int number)
{
    // Checked before the table is indexed, so a style outside it is shown like "1.".
    if (!numberingStyleName(style))
        style = arabicPeriod;
    const Style& form = styles[static_cast<size_t>(style)];
    // The affixes are read as UTF-8 because some rows end in a full-width period. Numbers below 1
    // are shown as 1.
    return QString::fromUtf8(form.before) + plainNumber(form.digits, std::max(1, number)) +
           QString::fromUtf8(form.after);
}

} // namespace text
