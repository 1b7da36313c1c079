#include "zenpando/document/description/textinfohelper.h"

#include <QRegularExpression>
#include <QStringList>

#include <algorithm>

namespace
{

const QStringList& numberingWords()
{
    static const QStringList words =
        QStringLiteral("i ii iii iv v vi vii viii ix x Ⅰ Ⅱ Ⅲ Ⅳ Ⅴ Ⅵ Ⅶ Ⅷ Ⅸ Ⅹ ⅰ ⅱ ⅲ ⅳ ⅴ ⅵ ⅶ ⅷ ⅸ ⅹ "
                       "one two three four five six seven eight nine ten ① ② ③ ④ ⑤ ⑥ ⑦ ⑧ ⑨ ⑩ "
                       "first second third fourth fifth sixth seventh eighth ninth tenth "
                       "一 二 三 四 五 六 七 八 九 十 壹 贰 叁 肆 伍 陆 柒 捌 玖 拾 甲 乙 丙 丁 戊 己 庚 辛 壬 癸 "
                       "子 丑 寅 卯 辰 巳 午 未 申 酉 戌 亥 首先 其次 再次 最后")
            .split(QLatin1Char(' '));
    return words;
}

bool isMonthName(const QString& text)
{
    static const QStringList names = QStringLiteral("January February March April May June July August September "
                                                    "October November December Jan. Feb. Mar. Apr. May. Jun. Jul. "
                                                    "Aug. Sep. Oct. Nov. Dec.")
                                         .split(QLatin1Char(' '));
    return names.contains(text);
}

bool isUrl(const QString& text)
{
    static const QRegularExpression url(
        QStringLiteral("\\A(https?://)?([a-z0-9]([a-z0-9-]{0,61}[a-z0-9])?\\.)+[a-z]{2,6}\\z"),
        QRegularExpression::CaseInsensitiveOption);
    return url.match(text).hasMatch();
}

bool isDigit(ushort c)
{
    return c >= '0' && c <= '9';
}

bool isUpper(ushort c)
{
    return c >= 'A' && c <= 'Z';
}

bool isLatin(ushort c)
{
    return isUpper(c) || (c >= 'a' && c <= 'z');
}

bool isIdeograph(ushort c)
{
    return c >= 0x4E00 && c <= 0x9FA5;
}

bool isBlank(ushort c)
{
    return c == ' ' || c == '\t';
}

bool endsSentence(ushort c)
{
    return QStringLiteral("!,.;?、。").contains(QChar(c));
}

ushort masked(ushort c)
{
    static const QString kept = QStringLiteral("\t \"#$%&'()+-/:<=>@[\\]^_{|}~`¤§°·—‘’“”…※№⊙《》【】￥");
    if (isDigit(c))
        return '0';
    if (isLatin(c))
        return isUpper(c) ? 'Z' : 'z';
    if (isIdeograph(c))
        return u'阿';
    return kept.contains(QChar(c)) || endsSentence(c) ? c : '*';
}

// Full-width forms become their plain counterparts.
QString normalized(QString text)
{
    constexpr ushort firstWide = 0xFF01, lastWide = 0xFF5E, distance = 0xFEE0, wideBlank = 0x3000;
    for (QChar& c : text) {
        if (c.unicode() == wideBlank)
            c = QLatin1Char(' ');
        else if (c.unicode() >= firstWide && c.unicode() <= lastWide)
            c = QChar(c.unicode() - distance);
    }
    return text;
}

int numeralValue(QChar c)
{
    if (isDigit(c.unicode()))
        return c.unicode() - '0';
    const int plain = QStringLiteral("〇一二三四五六七八九十").indexOf(c);
    return plain >= 0 ? plain : QStringLiteral("零壹贰叁肆伍陆柒捌玖拾").indexOf(c);
}

TextDataType classifyDate(const QString& text)
{
    constexpr int earliestYear = 1900, latestYear = 2100, ten = 10;
    int value = 0, length = 0;
    bool shifts = true;
    for (; length < text.size() && value <= latestYear; ++length) {
        const int digit = numeralValue(text[length]);
        if (digit < 0)
            break;
        shifts &= digit != ten;
        value = value * (shifts ? ten : 1) + digit;
    }
    const QString rest = text.mid(length);
    if (value >= 1 && value <= 12)
        return rest == QStringLiteral("月") ? TextDataType::Month : TextDataType::Other;
    if (value >= earliestYear && value <= latestYear && (rest.isEmpty() || rest == QStringLiteral("年")))
        return TextDataType::Year;
    return TextDataType::Other;
}

TextDataType classify(QString text)
{
    static const QRegularExpression blanks(QStringLiteral("\\s"));
    text.remove(blanks);
    if (isUrl(text))
        return TextDataType::Url;
    return isMonthName(text) ? TextDataType::Month : classifyDate(text);
}

} // namespace

TextInfoHelper::TextInfoHelper(const QString& text, bool keepThanks)
    : m_text(normalized(text))
    , m_keepsThanks(keepThanks)
{
}

QString TextInfoHelper::desensitize(TextDataType* type)
{
    *type = classify(m_text);
    while (m_cursor < m_text.size() && scanSentence())
        ;
    return m_text;
}

bool TextInfoHelper::scanSentence()
{
    while (isBlank(at(m_cursor)) || at(m_cursor) == '(' || at(m_cursor) == '[' || at(m_cursor) == u'【')
        ++m_cursor;
    if (!matchNumberingPrefix())
        skipLeadIn();
    return maskSentence();
}

// A word before the number belongs to it: "Chapter 12", "第一章". Without a number the cursor stays.
void TextInfoHelper::skipLeadIn()
{
    constexpr int mostIdeographs = 2;
    const int start = m_cursor;
    while (isLatin(at(m_cursor)))
        ++m_cursor;
    if (m_cursor > start) {
        m_cursor += isBlank(at(m_cursor)) ? 1 : 0;
        if (!matchNumberingPrefix())
            m_cursor = start;
        return;
    }
    while (m_cursor - start < mostIdeographs && isIdeograph(at(m_cursor))) {
        ++m_cursor;
        if (matchNumberingPrefix())
            return;
    }
    m_cursor = start;
}

bool TextInfoHelper::matchNumberingPrefix()
{
    if (isDigit(at(m_cursor)))
        return skipNumber();
    if (!isLatin(at(m_cursor)) || isLatin(at(m_cursor + 1)))
        return matchNumberingWord();
    ++m_cursor; // a single letter
    if (at(m_cursor) == '.' || at(m_cursor) == '-')
        ++m_cursor;
    if (isDigit(at(m_cursor)))
        skipNumber();
    return true;
}

// Three digits are no numbering but a value or a year.
bool TextInfoHelper::skipNumber()
{
    constexpr int mostDigits = 2;
    int position = m_cursor, digits = 0;
    for (; isDigit(at(position)) || at(position) == '.' || at(position) == '-'; ++position) {
        digits = !isDigit(at(position)) ? 0 : digits + (digits > 0 || at(position) != '0');
        if (digits > mostDigits)
            return false;
    }
    const bool hasSeparator = position < m_text.size() && !isLatin(at(position));
    m_cursor = position + hasSeparator;
    return true;
}

bool TextInfoHelper::matchNumberingWord()
{
    const QStringRef rest = m_text.midRef(m_cursor);
    int length = -1;
    for (const QString& word : numberingWords()) {
        if (rest.startsWith(word, Qt::CaseInsensitive))
            length = std::max(length, word.size());
        else if (rest.startsWith(word[0]))
            length = std::max(length, 0);
    }
    if (length < 0 || (isLatin(at(m_cursor)) && isLatin(at(m_cursor + length))))
        return false;
    m_cursor += length;
    return true;
}

bool TextInfoHelper::maskSentence()
{
    while (m_cursor < m_text.size()) {
        if (const int length = std::max(lengthOfThanks(), lengthOfPart()); length > 0) {
            m_cursor += length;
            continue;
        }
        const ushort c = at(m_cursor);
        m_text[m_cursor++] = masked(c);
        if (endsSentence(c))
            return true;
    }
    return false;
}

int TextInfoHelper::lengthOfThanks() const
{
    if (!m_keepsThanks)
        return 0;
    const QStringRef rest = m_text.midRef(m_cursor);
    for (const QString& word : {QStringLiteral("thank you"), QStringLiteral("thanks"), QStringLiteral("thank"),
                                QStringLiteral("感谢"), QStringLiteral("谢谢")})
        if (rest.startsWith(word, Qt::CaseInsensitive))
            return word.size();
    return 0;
}

// "Part One" at the end of a text, with any blanks in it.
int TextInfoHelper::lengthOfPart() const
{
    static const QStringList words =
        QStringLiteral("part partone parttwo partthree partfour partfive partsix partseven parteight partnine partten")
            .split(QLatin1Char(' '));
    constexpr int longest = 9;
    if (at(m_cursor) != 'P' && at(m_cursor) != 'p')
        return 0;
    QString letters;
    int last = m_cursor;
    for (int i = m_cursor; i < m_text.size() && letters.size() <= longest; ++i) {
        if (at(i) == ' ')
            continue;
        letters += m_text[i].toLower();
        last = i;
    }
    return words.contains(letters) ? last - m_cursor + 1 : 0;
}
