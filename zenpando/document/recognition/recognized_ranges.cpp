/*
 * Brings a text into the shape that recognised ranges describe. The rebuild first makes line
 * breaks into paragraphs, sorts the ranges and cuts where they ask for it. It then reads the
 * paragraphs' properties, lets applyUnitTextRanges work out levels and bullets on these copies,
 * and writes them back from the last range to the first, removing the typed bullets on the way.
 */
#include "zenpando/document/recognition/recognized_ranges.h"

#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <algorithm>
#include <array>

using text::PropertySet;

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr QChar paragraphMark{0x000D};
constexpr QChar lineBreak{0x000B};
constexpr int arabicWithPeriod = 3; // numbering style

// Paragraphs count on as long as they name the same first number.
void giveBullet(PropertySet& paragraph, const BeautifyTextRange& range, const RangeRules& rules, int& firstNumber)
{
    const int kind = paragraphBulletKind(paragraph);
    if (range.bulletType == BulletCharacter && kind != BulletCharacter)
        applyDefaultBullet(paragraph);
    // A paragraph that is numbered already keeps its numbering. A range without a number starts a
    // list only when counting from one is asked for.
    if (range.bulletType != BulletNumbered || kind == BulletNumbered ||
        (range.bulletNumber < 0 && !rules.countsFromOne))
        return;
    // The first paragraph of a list sets the number and the later ones repeat it: told 3 and 4,
    // both get 3 as start. At least 1, since 0 means that no list is running.
    if (firstNumber == 0)
        firstNumber = rules.countsFromOne ? 1 : std::max(1, range.bulletNumber);
    paragraph.setBulletKind(BulletNumbered);
    paragraph.set(text::BulletNumberingStyle, arabicWithPeriod);
    paragraph.set(text::BulletStartNumber, firstNumber);
}

// Services read masked texts, which have plain signs for the wide ones and a star for those that they don't know.
bool standsFor(QChar told, QChar typed)
{
    if (told == QLatin1Char('*') && QStringLiteral("•●○■□◆◇▪►▶➢–").contains(typed))
        return true;
    // Compatibility normalisation turns a full-width "１" into the plain "1" that the service
    // tells.
    return told == typed || QString(typed).normalized(QString::NormalizationForm_KC) == told;
}

bool startsWithBullet(const QString& text, const QString& bullet)
{
    // The told bullet must come first, as standsFor treats its two sides differently. An empty
    // bullet fits any text.
    return text.size() >= bullet.size() && std::equal(bullet.begin(), bullet.end(), text.begin(), standsFor);
}

// What stands between the start of its paragraph and a range, when that only separated it from the range before.
int separatorsBefore(const text::TextBody& body, const BeautifyTextRange& range)
{
    const int start = body.paragraph(body.paragraphAt(range.start)).start;
    const QString before = range.start > start ? body.text(start, range.start - start) : QString();
    const QString separators = QStringLiteral(",;:.-–—，；：。、");
    const auto separates = [&](QChar c) { return c.isSpace() || separators.contains(c); };
    // One other character means that the range starts within a sentence, and nothing is removed:
    // ", b" gives 2 for a range at b, "a, b" gives 0.
    return std::all_of(before.begin(), before.end(), separates) ? before.size() : 0;
}

} // namespace

OutlineType applyUnitTextRanges(std::vector<PropertySet>& paragraphs, const BeautifyTextRanges& ranges,
                                const RangeRules& rules)
{
    std::array<int, paragraphLevelCount> counts{};
    std::array<int, paragraphLevelCount> firstNumbers{}; // of the lists that are running; 0 = none
    for (size_t i = 0; i < paragraphs.size(); ++i) {
        PropertySet& paragraph = paragraphs[i];
        const BeautifyTextRange range = ranges.value(int(i));
        // Told levels start at 1, those of paragraphs at 0. Without a told level the paragraph
        // keeps its own, which is then the one counted.
        if (range.outline > 0)
            paragraph.setLevel(std::min(range.outline, paragraphLevelCount) - 1);
        const auto level = size_t(paragraphLevel(paragraph));
        ++counts[level];
        // An item ends the lists of deeper levels, so a sublist under the next item starts anew,
        // while its own list and those above run on.
        std::fill(firstNumbers.begin() + level + 1, firstNumbers.end(), 0);
        if (rules.takesNumbers || range.bulletType != BulletNumbered)
            giveBullet(paragraph, range, rules, firstNumbers[level]);
    }
    return outlineTypeFromCounts(counts[0], counts[1], counts[2]);
}

int typedBulletLength(const QString& text, const BeautifyTextRange& range)
{
    if (!startsWithBullet(text, range.customBullet))
        return 0;
    int length = range.customBullet.size();
    for (int blanks = 0; blanks < range.spaceCount && length < text.size(); ++blanks, ++length)
        if (!text[length].isSpace() || text[length] == paragraphMark)
            break;
    return length;
}

void dropBulletUnlessTyped(const QString& text, BeautifyTextRange& range)
{
    if (startsWithBullet(text, range.customBullet))
        return;
    range.customBullet.clear();
    // With both at -1 giveBullet leaves the paragraph alone and typedBulletLength finds nothing to
    // remove.
    range.bulletType = range.spaceCount = -1;
}

HRESULT rebuildTextByRanges(text::TextBody* body, BeautifyTextRanges ranges)
{
    const auto isOutside = [&](const BeautifyTextRange& range) { return body->paragraphAt(range.start) < 0; };
    // Checked before the first change, so this failure leaves the text as it was. The test for
    // null must come first, as isOutside uses the body.
    if (!body || std::any_of(ranges.begin(), ranges.end(), isOutside))
        return E_FAIL;
    if (ranges.isEmpty())
        return S_OK;
    // One character takes the place of another, so the positions of the ranges still hold.
    if (const HRESULT code = replaceTextChar(*body, lineBreak, paragraphMark); failed(code))
        return code;

    // Both the moving of later ranges and the writing from behind need them in text order.
    std::stable_sort(ranges.begin(), ranges.end(), [](const auto& a, const auto& b) { return a.start < b.start; });
    for (BeautifyTextRange& range : ranges) {
        // Where a paragraph already ends at the range's last character or right behind it, another
        // break would leave an empty paragraph.
        range.split = range.split && !body->text(range.end, 2).contains(paragraphMark);
        dropBulletUnlessTyped(body->text(range.start, std::max(0, range.length())), range);
    }
    insertParagraphBreaks(body, &ranges);
    const auto lacksBreak = [&](const BeautifyTextRange& range) {
        return range.split && range.length() > 0 && range.end < body->length() - 1;
    };
    // A range that still asks for its split, with text behind it, didn't get its break. The text
    // may have changed by now.
    if (std::any_of(ranges.begin(), ranges.end(), lacksBreak))
        return E_FAIL;

    std::vector<PropertySet> paragraphs;
    for (const BeautifyTextRange& range : qAsConst(ranges)) {
        paragraphs.push_back(body->paragraphProperties(range.start));
        pinParagraphFormat(paragraphs.back());
    }
    applyUnitTextRanges(paragraphs, ranges);

    // From behind, so that the positions stay true.
    for (int i = ranges.size(); i-- > 0;) {
        const BeautifyTextRange& range = ranges[i];
        const int before = separatorsBefore(*body, range);
        const int typed = typedBulletLength(body->text(range.start, std::max(0, range.length())), range);
        // Applied before the removal, while range.start still points at the right character.
        HRESULT code = body->apply(paragraphs[size_t(i)], range.start, 1);
        if (succeeded(code) && before + typed > 0)
            code = body->remove(range.start - before, before + typed);
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
