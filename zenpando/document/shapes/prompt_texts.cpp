/*
 * Rebuilds the example text that a template gave a shape. shapePresetText prefers the text stored
 * in the tags; else it reads a kind and a length from them and has placeholderPromptText repeat
 * the prompt of that kind.
 */
#include "zenpando/document/shapes/prompt_texts.h"

#include "zenpando/document/base/tag_keys.h"

#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/runtime/language.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

QString hostText(const char* text)
{
    return ovrt::kCachedTr("pando_pandocore", text);
}

// One turn of the repetition, with what stands between two of them.
QString promptOf(int kind)
{
    switch (kind) {
    case TitlePrompt:
        return hostText("Please Enter Your Title Here");
    case SubTitlePrompt:
        return hostText("Please Enter Your SubTitle Here");
    case TextPrompt:
        return hostText("Please Enter Your Text Here.");
    case LatinTitlePrompt:
        return QStringLiteral("LOREM IPSUM DOLOR ");
    case LatinSentencePrompt:
        return QStringLiteral("Lorem ipsum dolor sit amet, consectetur adipisicing elit.");
    case LatinParagraphsPrompt:
        return QStringLiteral("Lorem ipsum dolor sit amet, consectetur adipisicing elit, sed do eiusmod tempor "
                              "incididunt ut labore et dolore magna aliqua. Ut enim ad minim veniam, quis nostrud "
                              "exercitation ullamco laboris nisi ut aliquip ex ea commodo consequat.\n");
    // The sentence five times makes one paragraph, ended by a line break.
    case TextParagraphsPrompt:
        return promptOf(TextPrompt).repeated(5) + QLatin1Char('\n');
    default:
        return {};
    }
}

// A missing or unreadable number gives -1, as 0 would mean TitlePrompt. As a kind or as a length,
// -1 leads to an empty text.
int numberIn(const Tags& tags, const QString& name)
{
    bool isNumber = false;
    const int number = tags.value(name).toInt(&isNumber);
    return isNumber ? number : -1;
}

} // namespace

QString placeholderPromptText(int kind, int length)
{
    constexpr int longest = 10000;
    const QString prompt = promptOf(kind);
    length = std::min(length, longest);
    // Also keeps the division below from meeting an empty prompt.
    if (prompt.isEmpty() || length <= 0)
        return {};
    // The Latin title has 18 characters with its last space. For 40 of them 40 / 18 + 1 = 3 turns
    // give 54, which are cut to 40.
    return prompt.repeated(length / prompt.size() + 1).left(length);
}

QString shapePresetText(Shape* shape)
{
    if (!shape)
        return {};
    const Tags& tags = shape->tags();
    const QString text = tags.value(TagKey::unitPresetText);
    if (!text.isEmpty())
        return text;
    return placeholderPromptText(numberIn(tags, TagKey::unitPresetTextIndex),
                                 numberIn(tags, TagKey::unitPresetTextLength));
}

} // namespace BEAUTIFYDOCUMENT
