/*
 * Finds, changes and removes the numbers that section slides show, in digits, Chinese numerals or
 * English words. The work rests on findNumberChange, which finds a number from 1 to 20 in a text
 * together with what is to replace it; callers that merely read pass 1 and take the former number.
 * Some functions go by the unit type in a shape's tags, others by the words alone. numberSampleAs
 * joins the steps for a template: its number is written first, then a typed one that repeats it
 * goes.
 */
#include "zenpando/beautify/apply/deck/section_numbers.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/document/base/number_words.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/unit_tags.h"

#include <QRegularExpression>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int highestNumber = 20;

QString numeralText(int n, const QString& digits)
{
    constexpr int ten = 10;
    if (n < 1 || n > highestNumber)
        return {};
    // The string holds the numerals for one to ten in order. 14 gives digits[9] and digits[3],
    // "十四"; 20 has its own case, since digits[9] would otherwise stand twice and give "十十".
    if (n == highestNumber)
        return QString(digits[1]) + digits[ten - 1];
    return n <= ten ? QString(digits[n - 1]) : QString(digits[ten - 1]) + digits[n - ten - 1];
}

QString chineseNumeralText(int n)
{
    return numeralText(n, QStringLiteral("一二三四五六七八九十"));
}

QString chineseFinancialNumeralText(int n)
{
    return numeralText(n, QStringLiteral("壹贰叁肆伍陆柒捌玖拾"));
}

// One way to write a number. The pattern takes a whole run of characters, and that run must equal
// text(n) from end to end: the 20 in "2024" is therefore not found.
struct NumberForm {
    QRegularExpression whole; // finds what may be a number, with all that belongs to it
    QString (*text)(int);     // empty for numbers that have no such form
};

struct NumberChange {
    int start;
    int length;
    int former;
    QString text;
};

// The order of the forms comes before the order in the text: in "Chapter Three, 5" the 5 is found,
// as digits are tried first. A form without a text for the new number is skipped, so a Chinese
// numeral stays as it is when the new number is 21.
std::optional<NumberChange> findNumberChange(const QString& text, int number)
{
    static const QRegularExpression digits(QStringLiteral("[0-9]+"));
    static const QRegularExpression word(QStringLiteral("[A-Za-z]+(-[A-Za-z]+)*"));
    static const NumberForm forms[] = {
        {digits, [](int n) { return QStringLiteral("%1").arg(n, 2, 10, QLatin1Char('0')); }},
        {digits, [](int n) { return QString::number(n); }},
        {QRegularExpression(QStringLiteral("[一二三四五六七八九十百零]+")), chineseNumeralText},
        {word, englishNumberWordCapitalized},
        {word, englishNumberWordUpper},
        {QRegularExpression(QStringLiteral("[壹贰叁肆伍陆柒捌玖拾佰]+")), chineseFinancialNumeralText}};

    for (const NumberForm& form : forms) {
        const QString wanted = form.text(number);
        for (auto matches = form.whole.globalMatch(text); !wanted.isEmpty() && matches.hasNext();) {
            const QRegularExpressionMatch match = matches.next();
            // Nothing is parsed: the run is compared with the texts of 1 to 20, and one like "35"
            // is passed over while the search goes on.
            for (int n = 1; n <= highestNumber; ++n)
                if (match.captured() == form.text(n))
                    return NumberChange{match.capturedStart(), match.capturedLength(), n, wanted};
        }
    }
    return std::nullopt;
}

QString textOf(const text::TextBody& body)
{
    // The body's last character stays out. Positions found in this text still hold in the body,
    // which applyPresetTextNumber relies on when it replaces.
    return body.text(0, body.length() - 1);
}

// "Part 3: Harvest", "2. Numbers", "第三章 收获", but not "3 ways to go".
int numberBeforeWords(const QString& title)
{
    // Digits without a word before them need a separator and then something other than a digit:
    // "2. Numbers" gives 2, while "2.5 million" and "2." with nothing after it give 0.
    static const QRegularExpression beginning(
        QStringLiteral("^\\s*((?:part|chapter|section|no\\.?)\\s+[\\w-]+|第\\s*\\S{1,3}\\s*(?:章|节|部分|篇)|\\d{1,2}(?"
                       "=\\s*[.:：、)）]\\s*\\D))"),
        QRegularExpression::CaseInsensitiveOption);
    const QString start = beginning.match(title).captured(1);
    const std::optional<NumberChange> number = start.isEmpty() ? std::nullopt : findNumberChange(start, 1);
    return number ? number->former : 0;
}

bool isSectionNumberType(const QString& type)
{
    return type == QLatin1String("e");
}

QString titleWordsOf(_Slide& slide)
{
    for (const drawing::AbstractShape* drawn : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (drawn->hasText() &&
            (drawn->api().isTitle() || isTitleUnitType(drawn->api().tags().value(TagKey::unitType))))
            return textOf(*drawn->textBody()).simplified();
    return {};
}

// As an entry of an agenda.
bool isListedElsewhere(_Slide& slide)
{
    const QString title = titleWordsOf(slide);
    // A whole paragraph must equal the title, upper and lower case aside. Titles are left out, so
    // two slides with the same title placeholder text don't make each other sections.
    const auto lists = [&](const drawing::AbstractShape* drawn) {
        const QStringList lines = drawn->hasText() ? textOf(*drawn->textBody()).split(u'\r') : QStringList();
        return !drawn->api().isTitle() && std::ranges::any_of(lines, [&](const QString& line) {
            return line.simplified().compare(title, Qt::CaseInsensitive) == 0;
        });
    };
    return !title.isEmpty() && std::ranges::any_of(slide.presentation().slides().all(), [&](_Slide* other) {
        return other != &slide && std::ranges::any_of(collectSlideShapes(other->shapes(), Collect::Leaves), lists);
    });
}

} // namespace

// "Part 3: Harvest" with 4: the run "3" at position 5 is the plain form of 3, so one character is
// replaced and "Part 4: Harvest" comes out.
bool renumberSectionTitle(QString& text, int number)
{
    const std::optional<NumberChange> change = findNumberChange(text, number);
    if (change)
        text.replace(change->start, change->length, change->text);
    return change.has_value();
}

bool isSectionNumberText(const QString& text)
{
    // What is left without the number may hold these words and signs: "Part 3" leaves "Part " and
    // passes, "3 ways" leaves " ways" and fails. With the Unicode option Chinese characters are no
    // match for \W; without it "3 收获" would pass.
    static const QRegularExpression itsWords(QStringLiteral("^(\\W|part|chapter|section|no|第|章|节|部分|篇)*$"),
                                             QRegularExpression::CaseInsensitiveOption |
                                                 QRegularExpression::UseUnicodePropertiesOption);
    const std::optional<NumberChange> number = findNumberChange(text, 1);
    if (!number)
        return text.trimmed().isEmpty();
    return itsWords.match(QString(text).remove(number->start, number->length)).hasMatch();
}

// A tagged unit with a number wins wherever it stands, so the title's number is merely remembered
// until the shapes have all been seen. A tagged unit without a number doesn't end the search.
int shownSectionNumber(_Slide& slide)
{
    int ofTitle = 0;
    for (const drawing::AbstractShape* drawn : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QString type = drawn->textBody() ? drawn->api().tags().value(TagKey::unitType) : QString();
        if (isSectionNumberType(type))
            if (const auto number = findNumberChange(textOf(*drawn->textBody()), 1))
                return number->former;
        if (isTitleUnitType(type) && ofTitle == 0)
            ofTitle = numberBeforeWords(textOf(*drawn->textBody()));
    }
    return ofTitle;
}

int typedSectionNumber(_Slide& slide)
{
    if (const int number = numberBeforeWords(titleWordsOf(slide)); number > 0)
        return number;
    for (const drawing::AbstractShape* drawn : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QString text = drawn->hasText() ? textOf(*drawn->textBody()).trimmed() : QString();
        // isSectionNumberText also says yes to an empty text, which has no number; with that ruled
        // out the result can be read without a check. Headers and footers are left out, since a
        // slide's number there would look the same.
        if (!text.isEmpty() && isSectionNumberText(text) &&
            !placeholder::isHeaderOrFooter(PlaceholderKind(drawn->api().placeholderKind())))
            return findNumberChange(text, 1)->former;
    }
    return 0;
}

bool isCountedSection(_Slide& slide)
{
    return shownSectionNumber(slide) > 0 || typedSectionNumber(slide) > 0 || isListedElsewhere(slide);
}

// Members of a group come first, by recursion, and the first failure ends it with the earlier
// changes in place. A shape of another type, or without a number in its text, stays as it is and
// counts as success.
HRESULT applyPresetTextNumber(Shape& shape, int number, bool onlyUnchanged)
{
    if (number < 0)
        return E_FAIL;
    for (Shape* member : shape.groupItems())
        if (const HRESULT code = applyPresetTextNumber(*member, number, onlyUnchanged); failed(code))
            return code;

    KBeautifyShapeUnit unit(&shape);
    text::TextBody* body = shape.drawing().textBody();
    if (!body || !unit.isBeautifyUnit() || !isSectionNumberType(unit.unitType()) ||
        (onlyUnchanged && !unit.isPresetTextUnchanged()))
        return S_OK;
    const std::optional<NumberChange> change = findNumberChange(textOf(*body), number);
    if (!change)
        return S_OK;

    // Words of the user's must not pass for an example afterwards.
    const bool isExample =
        !unit.presetText().isEmpty() && (unit.isPresetTextUnchanged() || isSectionNumberText(textOf(*body)));
    // isExample is settled before this, while the old text still stands. The tag then takes the
    // new text, so that the preset text and the shown one agree again.
    const HRESULT code = body->replace(change->start, change->length, change->text);
    return failed(code) || !isExample ? code : unit.setTag(TagKey::unitPresetText, textOf(*body).simplified());
}

HRESULT applyPresetTextCount(_Slide& slide, int number, bool onlyUnchanged)
{
    if (number < 1)
        return E_FAIL;
    for (Shape* shape : slide.shapes().range())
        if (const HRESULT code = applyPresetTextNumber(*shape, number, onlyUnchanged); failed(code))
            return code;
    return S_OK;
}

HRESULT removeSectionNumberShapes(_Slide& slide, UnitPairs& pairs)
{
    const SlideRecContext* recognition = recognitionStore().get();
    for (drawing::AbstractShape* drawn : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = drawn->api();
        const QString type = readUnitTypeAndTextSubtype(&shape, recognition, true).type;
        if (!isSectionNumberType(type))
            continue;
        // The pair goes even when the shape stays because it says more, as with "3 Harvest". The
        // key is worked out while the shape still exists.
        const QString key = makeUnitPairKey(slide.id(), type, readUnitIndex(&shape, recognition));
        pairs.erase(std::remove_if(pairs.begin(), pairs.end(), [&](const auto& pair) { return pair.first == key; }),
                    pairs.end());
        if (drawn->textBody() && isSectionNumberText(textOf(*drawn->textBody())))
            if (const HRESULT code = shape.remove(); failed(code))
                return code;
    }
    return S_OK;
}

HRESULT removeRepeatedNumber(_Slide& slide, int number)
{
    constexpr int longest = 3;
    const auto numberIn = [](const drawing::AbstractShape& drawn) {
        const QString text = drawn.hasText() ? textOf(*drawn.textBody()).trimmed() : QString();
        const bool isNumber = !text.isEmpty() && text.size() <= longest && isSectionNumberText(text);
        return isNumber ? findNumberChange(text, 1)->former : 0;
    };
    const auto isOfTemplate = [](const drawing::AbstractShape& drawn) {
        return isSectionNumberType(drawn.api().tags().value(TagKey::unitType));
    };
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const auto showsIt = [&](const auto* drawn) { return isOfTemplate(*drawn) && numberIn(*drawn) == number; };
    // numberIn gives 0 for shapes without a number, so 0 would match them all and has to end here.
    // A typed number goes only when a tagged unit shows the same one.
    if (number <= 0 || std::ranges::none_of(leaves, showsIt))
        return S_OK;
    for (drawing::AbstractShape* drawn : leaves)
        if (Shape& shape = drawn->api(); !isOfTemplate(*drawn) && numberIn(*drawn) == number && !shape.fill() &&
                                         !shape.hasLink() && !shape.isTitle() &&
                                         !placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind())))
            if (const HRESULT code = shape.remove(); failed(code))
                return code;
    return S_OK;
}

HRESULT removeSampleNumbers(_Slide& slide)
{
    for (drawing::AbstractShape* drawn : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        KBeautifyShapeUnit unit(&drawn->api());
        if (drawn->textBody() && unit.isBeautifyUnit() && isSectionNumberType(unit.unitType()) &&
            unit.isPresetTextUnchanged())
            if (const HRESULT code = drawn->api().remove(); failed(code))
                return code;
    }
    return S_OK;
}

HRESULT numberSampleAs(_Slide& slide, int number)
{
    if (number < 1)
        return removeSampleNumbers(slide);
    // The order counts: removeRepeatedNumber does something only once a tagged unit shows the
    // number, and this call is what makes it show.
    const HRESULT code = applyPresetTextCount(slide, number, true);
    return failed(code) ? code : removeRepeatedNumber(slide, number);
}

bool countsByLetters(_Slide& slide)
{
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    return std::ranges::any_of(leaves, [](const drawing::AbstractShape* leaf) {
        const QString text = leaf->textBody() ? textOf(*leaf->textBody()).trimmed() : QString();
        // One capital letter and nothing else: "a" and "A." don't count.
        return text.size() == 1 && text[0] >= 'A' && text[0] <= 'Z';
    });
}
