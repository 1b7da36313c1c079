/*
 * Decides from wording, length, type size and area what a text is, and writes the result as unit
 * type and subtype. The corrections read the shapes through textEntries and their tags through the
 * snapshot, which must exist. Their changes go through setUnitType, which updates slide and
 * snapshot together, so a later correction sees what an earlier one wrote.
 */
#include "zenpando/theme/template/pages/text_roles.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/document/base/tag_keys.h"

#include <QRegularExpression>

#include <algorithm>

using namespace identify::diagram;

namespace
{

const QString titleUnit = QStringLiteral("a");
const QString textUnit = QStringLiteral("f");

const QString authorLine = QStringLiteral("b");
const QString companyLine = QStringLiteral("g");
const QString dateLine = QStringLiteral("c");
const QString yearLine = QStringLiteral("e");

QString unitTypeOf(PageRecord& page, const OriginalShape& entry)
{
    const ShapeTagSnapshot* shape = page.snapshot->findShapeSnapshot(entry.id);
    return shape ? shape->tag(TagKey::unitType) : QString();
}

bool hasTitle(const PageRecord& page)
{
    return std::ranges::any_of(page.snapshot->shapes,
                               [](const auto& shape) { return shape.tag(TagKey::unitType) == titleUnit; });
}

bool isPlainTextCandidate(PageRecord& page, const OriginalShape& entry)
{
    // An unknown shape yields an empty type too, so its presence in the snapshot is asked first.
    return page.snapshot->findShapeSnapshot(entry.id) &&
           QStringList{"", "f", "b", "k"}.contains(unitTypeOf(page, entry));
}

bool isLine(const OriginalShape& entry, int longest, float largestSize)
{
    return entry.text.size() >= 3 && entry.text.size() <= longest && entry.fontSize >= 11 &&
           entry.fontSize <= largestSize;
}

bool hasBreak(const QString& text)
{
    return text.contains(QChar::CarriageReturn) || text.contains(QChar::LineFeed);
}

bool startsWithLabel(const QString& text, const QStringList& words)
{
    return std::ranges::any_of(words, [&](const QString& word) {
        // The length is compared first so that a character after the word exists. It must be a
        // blank or a colon of either width: "汇报日期" does not pass for the label "汇报", as "日"
        // follows.
        return text.size() > word.size() && text.startsWith(word) && QStringLiteral(" :：").contains(text[word.size()]);
    });
}

bool namesAuthor(const QString& text)
{
    static const QStringList words = {"演讲人", "汇报人", "汇报",   "作者",   "署名",   "撰写人",
                                      "名称",   "报告人", "总结人", "请示人", "呈报人", "汇总人",
                                      "策划人", "教师",   "医生",   "分享人", "主讲人"};
    return !hasBreak(text) && (startsWithLabel(text, words) || text == QStringLiteral("米朵朵"));
}

bool namesCompany(const QString& text)
{
    static const QStringList endings = {"公司", "企业", "工作室", "团队", "组", "小组"};
    // The ending alone is no name: "公司" fails, "设计公司" passes.
    const auto endsIt = [&](const QString& ending) { return text.size() > ending.size() && text.endsWith(ending); };
    return startsWithLabel(text, {"公司", "公司名称", "公司名", "企业名", "企业名称"}) ||
           std::ranges::any_of(endings, endsIt);
}

bool isDate(const QString& text)
{
    // Any one character may stand between the numbers.
    static const QRegularExpression date(QRegularExpression::anchoredPattern(
        QStringLiteral(R"(\d{4}(.\d{1,2}){1,2}|\d{4}年\d{1,2}月(\d{1,2}日)?|\d{1,2}月\d{1,2}日)")));
    // The pattern must fit the whole text: "2024年5月" is a date, "2024年5月6日 下午" is not. With a
    // label such as "日期：" no numbers are needed.
    return date.match(text).hasMatch() || (!hasBreak(text) && startsWithLabel(text, {"汇报日期", "日期"}));
}

bool isYear(const QString& text)
{
    static const QRegularExpression year(QRegularExpression::anchoredPattern(QStringLiteral(R"(\d{4}年?|20[2X]X)")),
                                         QRegularExpression::CaseInsensitiveOption);
    return year.match(text).hasMatch();
}

} // namespace

void setUnitType(PageRecord& page, int shapeId, const QString& type, const QString& subtype)
{
    // Either side may lack the shape; the other is still written.
    ShapeTagSnapshot* known = page.snapshot->findShapeSnapshot(shapeId);
    Shape* shape = page.slide->shapes().findById(shapeId);
    const auto write = [&](const QString& name, const QString& value) {
        if (known)
            known->tags.insert(name, value);
        if (shape)
            shape->tags().add(name, value);
    };
    write(TagKey::unitType, type);
    if (!subtype.isEmpty())
        write(TagKey::unitSubType, subtype);
}

void chooseTitle(PageRecord& page)
{
    constexpr float smallestTitle = 24;
    if (hasTitle(page))
        return;
    const OriginalShape* largest = nullptr;
    // The area of the frame decides, not the type size, and of equal areas the first wins.
    for (const OriginalShape* entry : textEntries(page))
        if (entry->text.size() >= 2 && entry->role.isEmpty() && entry->fontSize >= smallestTitle &&
            (!largest || area(entry->rect) > area(largest->rect)))
            largest = entry;
    if (largest)
        setUnitType(page, largest->id, titleUnit);
}

void demoteLongTitles(PageRecord& page)
{
    constexpr int tooLong = 48;
    constexpr float smallestTitle = 12;
    // One reason is enough: 60 letters at 20 points become text, and so do 5 letters at 10 points;
    // 47 letters at 12 points stay a title.
    for (const OriginalShape* entry : textEntries(page))
        if (entry->hasText() && (entry->text.size() >= tooLong || entry->fontSize < smallestTitle) &&
            unitTypeOf(page, *entry) == titleUnit)
            setUnitType(page, entry->id, textUnit);
}

void markAuthorCompanyDate(PageRecord& page)
{
    const ShapeList entries = textEntries(page);
    const auto markFirst = [&](const QString& subtype, const auto& fits) {
        const auto found = std::ranges::find_if(
            entries, [&](const OriginalShape* entry) { return fits(*entry) && isPlainTextCandidate(page, *entry); });
        if (found != entries.end())
            setUnitType(page, (*found)->id, textUnit, subtype);
    };
    // The order matters: both steps accept type "f", so the second may replace what the first
    // wrote. "演讲人：设计团队" gets "b" for its label and then, if it is the first company found, "g" for
    // its ending.
    markFirst(authorLine, [](const OriginalShape& entry) { return isLine(entry, 16, 48) && namesAuthor(entry.text); });
    markFirst(companyLine,
              [](const OriginalShape& entry) { return isLine(entry, 46, 32) && namesCompany(entry.text); });

    // Here each fitting line is marked, not just the first, and its former type is not asked: a
    // title "2024" in 40 points becomes a text of subtype "e".
    for (const OriginalShape* entry : entries) {
        if (isLine(*entry, 16, 48) && isDate(entry->text))
            setUnitType(page, entry->id, textUnit, dateLine);
        else if (isLine(*entry, 16, 48) && isYear(entry->text))
            setUnitType(page, entry->id, textUnit, yearLine);
    }
}

void correctContentsHeading(PageRecord& page)
{
    constexpr float smallestHeading = 32;
    // The whole text must match, with no, one or two blanks inside. A heading without a unit type
    // stays as it is.
    for (const OriginalShape* entry : textEntries(page))
        if (QStringList{"目录", "目 录", "目  录"}.contains(entry->text) && entry->fontSize >= smallestHeading &&
            !unitTypeOf(page, *entry).isEmpty())
            setUnitType(page, entry->id, titleUnit);
}
