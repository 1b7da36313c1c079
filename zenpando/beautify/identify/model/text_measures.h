// What short texts are, and how alike two texts are. Lengths count UTF-16 units. For any thread.
#pragma once

#include <QString>

namespace identify::diagram
{

// One to ten.
inline const QString commonNumerals = QStringLiteral("一二三四五六七八九十");
inline const QString financialNumerals = QStringLiteral("壹贰叁肆伍陆柒捌玖拾");

constexpr int longestComparedText = 1024;

int editDistance(const QString& a, const QString& b);
// The distance is at most this share of the longer text. False for texts too long to compare.
bool isSimilarText(const QString& a, const QString& b, double tolerance);
bool isSimilarTextLength(const QString& a, const QString& b, double tolerance);

constexpr bool isAsciiDigit(QChar c)
{
    return c.unicode() >= '0' && c.unicode() <= '9';
}
int countAscii(const QString& text);
bool isMostlyAscii(const QString& text);
bool isAllDigits(const QString& text);   // and not empty
bool isNumberText(const QString& text);  // digits, or Chinese numerals that follow each other
bool isPercentText(const QString& text); // a whole number

// "12.5cm" is 12.5 and "cm"; "3rd" is 3 and "rd".
bool splitLeadingDecimal(const QString& text, double* number, QString* rest);
bool splitLeadingInteger(const QString& text, quint32* number, QString* rest);

} // namespace identify::diagram
