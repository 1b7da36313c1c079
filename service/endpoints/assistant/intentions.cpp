/*
 * Works out from a chat message which function of the client is meant and with what parameters, by
 * matching lists of English and Chinese words. The message is first parted into what is wanted and
 * what is unwanted. A request about a single thing on a slide is turned down; otherwise the wanted
 * part is tried, and the unwanted part only if that gives nothing. The tests run from the special
 * to the general and the first hit wins, so their order is part of the rules.
 */
#include "service/endpoints/assistant/intentions.h"

#include <QJsonArray>
#include <QRegularExpression>
#include <QVector>

#include <algorithm>

namespace
{

// The numbers go to the client as function codes. None has to stay 0, because the caller takes 0
// to mean that nothing was understood.
enum Function { None = 0, BeautifySlide = 1, Diagram = 2, Colors = 4, Look = 8, Fonts = 16, SlideDesigns = 32 };

struct Name {
    const char* english; // as clients call it
    const char* chinese;
    const char* words; // by which people mean it
};

// They say how light slides are.
constexpr Name white{"white", "白色", "white|lighter|brighter|白|浅色|亮一"};
constexpr Name black{"black", "黑色", "black|dark|darker|gr[ae]y|黑|深色|灰|暗一"};

const Name colors[] = {
    {"red", "红色", "red|redder|reddish|crimson|scarlet|pink|红|粉色"},
    {"orange", "橙色", "orange|amber|warm|warmer|橙|橘|暖"},
    {"yellow", "黄色", "yellow\\w*|golden?|honey|黄|金色|蜂蜜"},
    {"green", "绿色", "green|greener|greenish|emerald|olive|绿"},
    {"blue", "蓝色", "blue|bluer|bluish|navy|azure|teal|turquoise|cool|cooler|蓝|青色|冷色"},
    {"purple", "紫色", "purple|violet|lilac|magenta|紫"},
    white,
    black,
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
    {"", "对比", "contrast (?:of|the|these|them)|compar\\w+|versus|vs|pros and cons|对比(?!度)|比较图|优缺点"},
    {"", "总分式", "parts of a whole|cent(?:re|er|ral)\\w*|hub|mind ?map|总分"},
    {"", "并列", "parallel|side by side|cards?|并列|平行|卡片"},
};

bool says(const QString& message, const QString& words)
{
    // English words stand alone; in Chinese nothing parts them.
    QStringList latin, han;
    // This also cuts groups such as "cent(?:re|er|ral)" into pieces. They become whole again
    // because the pieces are joined in their old order with the same sign, which works as long as
    // a group doesn't mix English and Chinese.
    for (const QString& word : words.split('|'))
        (word.contains(QRegularExpression("\\p{Han}")) ? han : latin).append(word);
    QStringList patterns;
    // The word boundaries keep "red" from being found in "hundred" or "redesign".
    if (!latin.isEmpty())
        patterns.append("\\b(?:" + latin.join('|') + ")\\b");
    return QRegularExpression((patterns + han).join('|'), QRegularExpression::CaseInsensitiveOption |
                                                              QRegularExpression::UseUnicodePropertiesOption)
        .match(message)
        .hasMatch();
}

QString nameOf(const Name& name, bool inChinese)
{
    return QString::fromUtf8(inChinese ? name.chinese : name.english);
}

template<size_t Count>
QJsonArray namesIn(const QString& message, const Name (&names)[Count], bool inChinese)
{
    QJsonArray found;
    // Names come in the order of the table, not of the message, and each at most once.
    for (const Name& name : names)
        if (says(message, QString::fromUtf8(name.words)))
            found.append(nameOf(name, inChinese));
    return found;
}

// Neither white nor black is a colour to turn to.
template<size_t Count>
QJsonArray othersThan(const QJsonArray& said, const Name (&names)[Count], bool inChinese)
{
    QJsonArray others;
    // White and black are recognised by the address of their words, not by the text. That works
    // because the table holds copies of the two constants, which share their pointers; writing the
    // entries out anew could break it.
    for (const Name& name : names)
        if (const QString known = nameOf(name, inChinese);
            !said.contains(known) && name.words != white.words && name.words != black.words)
            others.append(known);
    return others;
}

const char* const fontWords = "fonts?|typefaces?|lettering|字体|字形";
const char* const lookWords = "looks?|themes?|styles?|skins?|templates?|feel|主题|风格|皮肤|模板|外观|换肤";
const char* const colorWords = "colou?rs?|colou?r schemes?|palettes?|颜色|配色|色调|色彩";
const char* const diagramWords =
    "diagrams?|smart ?art|infographics?|graphics?|timelines?|图示|图形|流程图|结构图|信息图|时间轴";

// What a message asks for, and what its writer has had enough of: "less blue", "the fonts are too playful".
struct Wishes {
    QString wanted;
    QString unwanted;
};

// Takes a copy, as the harmless phrases are cut out of it before the split. From "can't you make
// it blue" the no disappears, and blue is wanted.
Wishes wishesIn(QString message)
{
    constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;
    // Questions only sound like a no.
    static const QRegularExpression harmless(
        "\\b(?:ca|could|would|wo)n['’]?t (?:you|we)\\b|\\bwhy (?:not|don['’]?t (?:you|we))\\b|"
        "\\b(?:not|isn['’]?t|aren['’]?t)\\b(?=[\\w ]* enough)|(\\p{Han})不\\1|不[够如错]|[特分]别",
        options);
    // Before "instead of" the split takes no characters, so these words stay with the clause that
    // follows and mark it as a no: "use blue instead of red" wants blue and not red. A plain "and"
    // doesn't split, so "less blue and red" is against both.
    static const QRegularExpression ends("[,;.!?:，。；！？：\n]+|\\bbut\\b|\\band (?=more|make|use)|"
                                         "(?=\\binstead of\\b|\\brather than\\b)|但|而是|换成",
                                         options);
    Wishes wishes;
    for (const QString& clause : message.remove(harmless).split(ends)) {
        // "Too" needs a word after it, so "too playful" is a no and "me too" isn't. The line break
        // after each clause keeps patterns of several words from matching across two clauses.
        const bool isNo =
            says(clause, "\\w+n['’]t|dont|not|no|never|without|less|fewer|hate|dislike|instead of|rather than|"
                         "tired of|too(?= \\w)|不|别|太|没|讨厌|除了|少一");
        (isNo ? wishes.unwanted : wishes.wanted) += clause + '\n';
    }
    return wishes;
}

// Single things on a slide are beyond the client's functions, which would change the whole deck instead.
bool isAboutOneThing(const QString& message, bool hasColor)
{
    if (says(message, "delet\\w+|remove|erase|only|pictures?|photos?|images?|删除|删掉|去掉|只|仅|图片|照片|插图"))
        return true;
    // "Add a timeline" may go on, because a diagram is something the client can make; adding
    // anything else may not.
    if (says(message, "add|insert|添加|插入|加一|加个|加张"))
        return !says(message, diagramWords);
    // Parts of a slide count only together with a colour: "make the title red" is turned down,
    // while "make the title nicer" can still beautify the slide.
    return hasColor &&
           says(message,
                "slide \\d+|this (?:slide|page)|(?:sub)?titles?|head(?:ing|line)s?|texts?|words?|letters|shapes?|"
                "circles?|squares?|box(?:es)?|arrows?|lines?|logos?|tables?|charts?|backgrounds?|"
                "这页|这一页|本页|当前页|标题|文字|形状|圆|方框|箭头|线条|表格|图表|背景");
}

Intention intentionIn(const QString& message, bool inChinese)
{
    const QJsonArray color = namesIn(message, colors, inChinese), style = namesIn(message, styles, inChinese);
    // Fonts come before styles, so "playful fonts" changes the fonts and not the whole look. The
    // list of styles may be empty.
    if (says(message, fontWords))
        return {Fonts, {{"changefont", style}}};

    // Always asks for the Chinese names, as the English ones are empty in this table. The first in
    // the table wins: "a cycle of steps" becomes "步骤".
    const QJsonArray structure = namesIn(message, structures, true);
    if (says(message, diagramWords) || !structure.isEmpty()) {
        QJsonObject parameters;
        if (!structure.isEmpty())
            parameters["action_key"] = structure.first();
        return {Diagram, parameters};
    }

    const bool isAboutLook = says(message, lookWords);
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
    // A colour, a style or a word for the look says more than "nicer", so "prettier in blue" goes
    // on to the colours.
    if (wantsBeauty && color.isEmpty() && style.isEmpty() && !isAboutLook)
        return {wantsChoice ? SlideDesigns : BeautifySlide, {}};
    // New colours leave light slides light, and dark ones dark.
    const bool isAboutLight =
        color.size() == 1 && (color.contains(nameOf(white, inChinese)) || color.contains(nameOf(black, inChinese)));
    // White or black alone changes the look, so "make it darker" ends here; "black and red" names
    // two colours and goes on to Colors.
    if (isAboutLook || isAboutLight || !style.isEmpty()) {
        QJsonObject parameters;
        if (!color.isEmpty())
            parameters["color"] = color;
        if (!style.isEmpty())
            parameters["style"] = style;
        return {Look, parameters};
    }
    if (!color.isEmpty())
        return {Colors, {{"color", color}}};
    // Reached only if no known colour was named. "The color of the sea" can't be met and gives
    // nothing, while "the color of the deck" asks for new colours in general.
    const bool isUnknownColor =
        says(message, "colou?r (?:of|like) (?!(?:the|my|our|this|these|all) (?:deck|slides?|presentation|theme))");
    if (says(message, colorWords) && !isUnknownColor)
        return {Colors, {}};
    return {};
}

// Away from what the deck has now. A mere ban ("don't make it blue") asks for nothing.
Intention intentionAgainst(const QString& message, bool inChinese)
{
    if (says(message,
             "(?:\\w+n['’]t|dont|not|never) (?:make|turn|change|use|do|touch|beautify)|不要改|别改|别动|不要动"))
        return {};
    const QJsonArray color = namesIn(message, colors, inChinese), style = namesIn(message, styles, inChinese);
    // Complaining about a style asks for all the others. If none was named the list stays empty,
    // so that it doesn't turn into a list of every style.
    const QJsonArray otherStyles = style.isEmpty() ? style : othersThan(style, styles, inChinese);
    if (says(message, fontWords))
        return {Fonts, {{"changefont", otherStyles}}};
    // "Too dark" names black and asks for white, and the next test does the reverse. With two
    // colours named, as in "less black and red", it is about the colours: orange, yellow, green,
    // blue and purple are left.
    if (color.size() < 2 && says(message, "dark|black|gloomy|暗|黑"))
        return {Look, {{"color", QJsonArray{nameOf(white, inChinese)}}}};
    if (color.size() < 2 && says(message, "light|bright|white|pale|亮|白|浅"))
        return {Look, {{"color", QJsonArray{nameOf(black, inChinese)}}}};
    if (!style.isEmpty())
        return {Look, {{"style", otherStyles}}};
    const bool isAboutLook = says(message, lookWords);
    if (!color.isEmpty())
        return {isAboutLook ? Look : Colors, {{"color", othersThan(color, colors, inChinese)}}};
    return {isAboutLook ? Look : says(message, colorWords) ? Colors : None, {}};
}

} // namespace

Intention intentionOf(const QString& message, bool inChinese)
{
    const Wishes wishes = wishesIn(message);
    // Looks at the whole message, since a clause alone may lack either the colour or the thing it
    // is for.
    if (isAboutOneThing(message, !namesIn(message, colors, inChinese).isEmpty()))
        return {};
    const Intention wanted = intentionIn(wishes.wanted, inChinese);
    // In "less blue, more green" the wish for green decides, and the complaint isn't looked at.
    return wanted.function == None ? intentionAgainst(wishes.unwanted, inChinese) : wanted;
}

QString whatCanBeAsked(bool inChinese)
{
    // The examples have to be messages that the rules above understand; both lead to Colors with
    // blue.
    return inChinese ? QStringLiteral("我可以更换整份演示文稿的颜色、字体或风格，把选中的文字转换为图示，美化当前页，"
                                      "或者为它推荐几个设计。例如：“换成蓝色”。")
                     : QStringLiteral("I can change the colors, the fonts or the look of the whole deck, turn the "
                                      "selected text into a diagram, beautify this slide, or show designs for it. For "
                                      "example: “make it blue”.");
}
