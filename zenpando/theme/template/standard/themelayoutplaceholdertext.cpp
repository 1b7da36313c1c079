/*
 * Picks the prompt text for a placeholder on a theme layout. The type of slide and unit leads to a
 * list of candidate prompts, special cases first, and the one whose display width is nearest to
 * the present text wins. Text that is already one of the candidates is kept, and an empty result
 * means there is no prompt for that type.
 */
#include "zenpando/theme/template/standard/themelayoutplaceholdertext.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/document/base/tag_keys.h"

#include <algorithm>

namespace theme_template
{

namespace
{

int displayWidth(const QString& text)
{
    // Counts an ASCII character as 1 and any other as 2: "标题ab" has 4 characters, 2 of them ASCII,
    // so 8 - 2 = 6.
    return 2 * text.size() - identify::diagram::countAscii(text);
}

} // namespace

QString ThemeLayoutPlaceholderText::promptFor(const QString& slideType, const QString& unitType,
                                              const QString& unitSubtype, const QString& text) const
{
    const QStringList candidates = promptsOf(slideType, unitType, unitSubtype);
    // Returning here also keeps choosePrompt from getting an empty list, which it can't handle.
    if (candidates.isEmpty())
        return {};
    return candidates.contains(text, Qt::CaseInsensitive) ? text : choosePrompt(candidates, displayWidth(text));
}

QString ThemeLayoutPlaceholderText::promptForShape(const QString& slideType, Shape& shape, const QString& text) const
{
    // The tag takes precedence. An untagged shape gets a prompt only if it is a title placeholder,
    // and is then treated as unit type "a".
    if (const QString type = shape.tags().value(TagKey::unitType); !type.isEmpty())
        return promptFor(slideType, type, shape.tags().value(TagKey::unitSubType), text);
    return shape.placeholderType() == int(PlaceholderType::Title) ? promptFor(slideType, "a", {}, text) : QString();
}

QStringList ThemeLayoutPlaceholderText::specialPrompts(const QString& unitType, const QString& unitSubtype)
{
    static const QMap<QString, QString> smallPrint{{"b", "署名"}, {"c", "时间日期"}, {"e", "年号"}, {"g", "公司"}};
    // An "f" with any other subtype falls through to an empty list, and promptsOf then gives it
    // the body prompts.
    if (unitType == "f" && smallPrint.contains(unitSubtype))
        return {smallPrint[unitSubtype]};
    if (unitType.contains("h_a"))
        return {"标题",
                "单击添加标题",
                "单击此处添加标题",
                "单击此处添加标题内容",
                "单击此处添加智能图形标题",
                "单击此处添加智能图形标题内容"};
    if (unitType.contains("h_f"))
        return {"正文",
                "单击添加正文",
                "单击此处添加正文",
                "单击此处添加正文内容",
                "单击此处添加智能图形正文",
                "单击此处添加智能图形正文内容"};
    return {};
}

QStringList ThemeLayoutPlaceholderText::promptsOf(const QString& slideType, const QString& unitType,
                                                  const QString& unitSubtype)
{
    // Must come before the general tests: a type ending in "h_f" would otherwise be caught by
    // endsWith('f') below.
    if (const QStringList special = specialPrompts(unitType, unitSubtype); !special.isEmpty())
        return special;
    if (slideType == "sectionTitle" && unitType == "e")
        return {"编号", "节编号", "编辑节编号"};
    if (unitType == "a")
        return {
            "标题", "编辑标题", "编辑母版标题", "单击编辑母版标题", "单击此处编辑母版标题", "单击此处编辑母版标题样式"};
    if (unitType == "b")
        return {"副标题", "编辑副标题", "单击编辑副标题", "单击此处编辑副标题"};
    if (unitType.endsWith('f'))
        return {"添加正文", "单击此处添加正文", "单击此处添加正文，文字是您思想的提炼，请尽量言简意赅地阐述观点"};
    return {};
}

QString ThemeLayoutPlaceholderText::choosePrompt(const QStringList& candidates, int width)
{
    // The list must not be empty. On a tie the earlier prompt wins: for width 8, "副标题" (6) and
    // "编辑副标题" (10) are both 2 away, and "副标题" is taken.
    return std::ranges::min(candidates, {},
                            [width](const QString& prompt) { return qAbs(displayWidth(prompt) - width); });
}

} // namespace theme_template
