/*
 * Classifies short texts by their characters, splits numbers off their front, and measures
 * likeness by edit distance. isSimilarText() turns its tolerance into a limit for
 * editDistanceUpTo(), which gives up as soon as the limit can't be kept; editDistance() sets the
 * limit so high that the result is exact.
 */
#include "zenpando/beautify/identify/model/text_measures.h"

#include "zenpando/beautify/identify/model/rect_measures.h"

#include <algorithm>
#include <numeric>
#include <vector>

namespace identify::diagram
{

namespace
{

// Exact up to the limit; beyond it some larger number, found without filling the whole table.
int editDistanceUpTo(QStringView a, QStringView b, int limit)
{
    const int columns = int(b.size());
    // Each unit of difference in length costs at least one edit.
    if (std::abs(a.size() - b.size()) > limit)
        return limit + 1;
    // One row of the table is kept: row[j] is the distance between the part of a read so far and
    // the first j units of b.
    std::vector<int> row(size_t(columns) + 1);
    std::iota(row.begin(), row.end(), 0);
    for (int i = 1; i <= a.size(); ++i) {
        // Cells further than the limit from the diagonal can't lead to a result within it. The
        // cell left of the band is set to limit + 1 as a wall, after its old value has been saved
        // as the diagonal.
        const int first = std::max(1, i - limit);
        int diagonal = row[first - 1];
        int least = row[first - 1] = first == 1 ? i : limit + 1;
        for (int j = first; j <= std::min(columns, i + limit); ++j) {
            const int distance = std::min({row[j] + 1, row[j - 1] + 1, diagonal + (a[i - 1] != b[j - 1])});
            diagonal = std::exchange(row[j], distance);
            least = std::min(least, distance);
        }
        // Every path to the end crosses this row, and distances never shrink along it.
        if (least > limit)
            return limit + 1;
    }
    return row.back();
}

} // namespace

int editDistance(const QString& a, const QString& b)
{
    return editDistanceUpTo(a, b, std::max(a.size(), b.size()));
}

bool isSimilarText(const QString& a, const QString& b, double tolerance)
{
    const int longer = std::max(a.size(), b.size());
    if (longer > longestComparedText)
        return false;
    // The limit is the first whole number above the share allowed: for 10 units and 0.25 it is 3,
    // and 3 / 10 already fails. Comparing for equality first keeps two empty texts from a division
    // by zero.
    return a == b || double(editDistanceUpTo(a, b, int(longer * tolerance) + 1)) / longer <= tolerance;
}

bool isSimilarTextLength(const QString& a, const QString& b, double tolerance)
{
    return isNearlyEqual(a.size(), b.size(), tolerance);
}

int countAscii(const QString& text)
{
    return int(std::count_if(text.begin(), text.end(), [](QChar c) { return c.unicode() < 128; }));
}

bool isMostlyAscii(const QString& text)
{
    return countAscii(text) > text.size() / 2;
}

bool isAllDigits(const QString& text)
{
    return !text.isEmpty() && std::all_of(text.begin(), text.end(), isAsciiDigit);
}

// Chinese numerals must be a piece of the row from one to ten: 二三 passes, 十一 doesn't. Empty text
// passes as well.
bool isNumberText(const QString& text)
{
    return text.isEmpty() || isAllDigits(text) || commonNumerals.contains(text) || financialNumerals.contains(text);
}

// A lone "%" passes, as there is no other character to fail.
bool isPercentText(const QString& text)
{
    return text.endsWith(QLatin1Char('%')) && std::all_of(text.begin(), text.end() - 1, isAsciiDigit);
}

bool splitLeadingDecimal(const QString& text, double* number, QString* rest)
{
    if (text.isEmpty() || !isAsciiDigit(text.front()))
        return false;
    const auto end = std::find_if(text.begin(), text.end(), [](QChar c) { return !isAsciiDigit(c) && c != u'.'; });
    const int length = int(end - text.begin());
    bool isNumber = false;
    *number = text.leftRef(length).toDouble(&isNumber);
    *rest = text.mid(length);
    return isNumber;
}

// Writes both results even without digits: 0 and the whole text. Values beyond 32 bits wrap round.
bool splitLeadingInteger(const QString& text, quint32* number, QString* rest)
{
    int length = 0;
    for (*number = 0; length < text.size() && isAsciiDigit(text[length]); ++length)
        *number = *number * 10 + quint32(text[length].digitValue());
    *rest = text.mid(length);
    return length > 0;
}

} // namespace identify::diagram
