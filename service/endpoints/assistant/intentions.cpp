#include "service/endpoints/assistant/intentions.h"

#include <QJsonArray>
#include <QRegularExpression>
#include <QVector>

#include <algorithm>

namespace
{

enum Function { None = 0, BeautifySlide = 1, Diagram = 2, Colors = 4, Look = 8, Fonts = 16, SlideDesigns = 32 };

struct Name {
    const char* english; // as clients call it
    const char* chinese;
    const char* words; // by which people mean it
};

const Name colors[] = {
    {"red", "红色", "red|redder|reddish|crimson|scarlet|pink|红|粉色"},
    {"orange", "橙色", "orange|amber|warm|warmer|橙|橘|暖"},
    {"yellow", "黄色", "yellow\\w*|golden?|黄|金色"},
    {"green", "绿色", "green|greener|greenish|emerald|olive|绿"},
    {"blue", "蓝色", "blue|bluer|bluish|navy|azure|teal|turquoise|cool|cooler|蓝|青色|冷色"},
    {"purple", "紫色", "purple|violet|lilac|magenta|紫"},
    {"white", "白色", "white|lighter|brighter|白|浅色|亮一"},
    {"black", "黑色", "black|dark|darker|gr[ae]y|黑|深色|灰|暗一"},
};

const Name styles[] = {
    {"simple", "简约", "simpler?|minimal\\w*|clean\\w*|plain\\w*|modern|简约|简洁|简单|极简|现代"},
    {"business", "商务", "business\\w*|professional|corporate|formal|serious|office|商务|专业|正式|职场"},
    {"chinese style", "中国风", "chinese|oriental|ink|traditional|中国风|国风|古风|水墨|中式"},
    {"gradient style", "渐变风", "gradients?|渐变"},
    {"tech style", "科技风", "tech\\w*|futuristic|digital|cyber\\w*|科技|未来|数码"},
    {"literary and artistic freshness", "文艺清新",
     "fresh\\w*|artistic|literary|elegant|poetic|natural|文艺|清新|小清新|优雅|自然"},
    {"cartoon", "卡通", "cartoons?|playful|fun|funny|friendl\\w+|cute|child\\w*|kids?|卡通|可爱|活泼|童趣|有趣|亲切"},
};

// Clients know these by their Chinese names in every language.
const Name structures[] = {
    {"", "步骤", "steps?|process|procedure|flow\\w*|sequence|timeline|步骤|流程|顺序"},
    {"", "循环", "cycles?|circular|loops?|循环|闭环"},
    {"", "金字塔", "pyramids?|金字塔"},
    {"", "层次", "hierarch\\w+|org(?:ani[sz]ation)? charts?|tree|层次|层级|组织架构|树状"},
    {"", "对比", "contrast|compar\\w+|versus|vs|pros and cons|对比|比较|优缺点"},
    {"", "总分式", "parts of a whole|cent(?:re|er|ral)\\w*|hub|mind ?map|总分"},
    {"", "并列", "parallel|side by side|cards?|并列|平行|卡片"},
};

bool says(const QString& message, const QString& words)
{
    // English words stand alone; in Chinese nothing parts them.
    QStringList latin, han;
    for (const QString& word : words.split('|'))
        (word.contains(QRegularExpression("\\p{Han}")) ? han : latin).append(word);
    const QString pattern = "\\b(?:" + latin.join('|') + ")\\b";
    return (!latin.isEmpty() && QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption |
                                                                QRegularExpression::UseUnicodePropertiesOption)
                                    .match(message)
                                    .hasMatch()) ||
           std::any_of(han.begin(), han.end(), [&](auto& word) { return message.contains(word); });
}

template<size_t Count>
QJsonArray namesIn(const QString& message, const Name (&names)[Count], bool inChinese)
{
    QJsonArray found;
    for (const Name& name : names)
        if (says(message, QString::fromUtf8(name.words)))
            found.append(QString::fromUtf8(inChinese ? name.chinese : name.english));
    return found;
}

} // namespace

Intention intentionOf(const QString& message, bool inChinese)
{
    const QJsonArray color = namesIn(message, colors, inChinese), style = namesIn(message, styles, inChinese);
    if (says(message, "fonts?|typefaces?|lettering|字体|字形"))
        return {Fonts, {{"changefont", style}}};

    const bool isAboutDiagrams =
        says(message, "diagrams?|smart ?art|infographics?|graphics?|图示|图形|流程图|结构图|信息图");
    const QJsonArray structure = namesIn(message, structures, true);
    if (isAboutDiagrams || !structure.isEmpty()) {
        QJsonObject parameters;
        if (!structure.isEmpty())
            parameters["action_key"] = structure.first();
        return {Diagram, parameters};
    }

    const bool isAboutLook =
        says(message, "looks?|themes?|styles?|skins?|templates?|feel|主题|风格|皮肤|模板|外观|换肤");
    const bool isAboutSlide =
        says(message, "(?:this|the|my|current) (?:slide|page)|slide|page|这页|本页|当前页|这一页|页面|版式");
    const bool wantsChoice = says(
        message,
        "options?|choices?|choose|alternatives?|ideas?|suggest\\w*|designs|layouts|几个|几种|方案|挑选|可选|推荐|选择");
    const bool wantsBeauty =
        says(message,
             "beautif\\w+|improve|prettier|nicer|better|tidy|polish|redesign|rearrange|美化|优化|好看|漂亮|整理|排版");
    if (isAboutSlide && wantsChoice && !isAboutLook)
        return {SlideDesigns, {}};
    if (wantsBeauty && color.isEmpty() && style.isEmpty() && !isAboutLook)
        return {wantsChoice ? SlideDesigns : BeautifySlide, {}};
    if (isAboutLook || !style.isEmpty()) {
        QJsonObject parameters;
        if (!color.isEmpty())
            parameters["color"] = color;
        if (!style.isEmpty())
            parameters["style"] = style;
        return {Look, parameters};
    }
    if (!color.isEmpty())
        return {Colors, {{"color", color}}};
    if (says(message, "colou?rs?|colou?r schemes?|palettes?|颜色|配色|色调|色彩"))
        return {Colors, {}};
    return {};
}

QString whatCanBeAsked(bool inChinese)
{
    return inChinese ? QStringLiteral("我可以更换整份演示文稿的颜色、字体或风格，把选中的文字转换为图示，美化当前页，"
                                      "或者为它推荐几个设计。例如：“换成蓝色”。")
                     : QStringLiteral("I can change the colors, the fonts or the look of the whole deck, turn the "
                                      "selected text into a diagram, beautify this slide, or show designs for it. For "
                                      "example: “make it blue”.");
}
