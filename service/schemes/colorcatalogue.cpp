#include "service/schemes/colorcatalogue.h"

#include "service/package/theme.h"
#include "service/schemes/lab.h"
#include "service/schemes/schemerule.h"
#include "service/store/themes.h"

#include <QHash>
#include <QJsonArray>

#include <algorithm>

namespace
{

constexpr int firstThemeSchemeId = 20281001;
constexpr int firstMadeSchemeId = 20281101;
constexpr int firstSunnySchemeId = 20281201;
constexpr int firstAccent = 4; // in a scheme
constexpr int accentCount = 6;
constexpr double leastChroma = 12; // below, a colour is a grey

struct Names {
    const char* english;
    const char* chinese;
};

// Round the circle of hues, from its beginning.
constexpr Names hueNames[] = {{"rose", "玫瑰"},   {"coral", "珊瑚"}, {"terracotta", "赤陶"}, {"amber", "琥珀"},
                              {"brass", "黄铜"},  {"olive", "橄榄"}, {"moss", "苔绿"},       {"fern", "蕨绿"},
                              {"jade", "翠玉"},   {"teal", "青碧"},  {"lagoon", "湖水"},     {"sky", "天蓝"},
                              {"cobalt", "钴蓝"}, {"iris", "鸢尾"},  {"plum", "梅紫"},       {"orchid", "兰花"}};
constexpr int hueCount = std::size(hueNames);

struct MoodLook {
    Mood mood;
    Names names;
    double lightness;
    double chroma;
};
constexpr MoodLook moods[] = {{Mood::Bright, {"Bright", "明亮"}, 55, 72},
                              {Mood::Soft, {"Soft", "柔和"}, 58, 36},
                              {Mood::Deep, {"Deep", "深邃"}, 46.5, 50}};

QString chineseNameOf(const QString& theme)
{
    static const QHash<QString, QString> names{
        {"Harbour", "港湾"}, {"Terracotta", "陶土"}, {"Midnight", "午夜"}, {"Grove", "林间"},
        {"Ink", "墨色"},     {"Sunrise", "日出"},    {"Slate", "岩板"},    {"Orchid", "幽兰"},
        {"Eclipse", "日食"}, {"Vermilion", "朱砂"},  {"Daybreak", "破晓"}, {"Bamboo", "竹韵"},
        {"Lacquer", "漆器"}, {"Lagoon", "泻湖"},     {"Graphite", "石墨"}, {"Carnival", "嘉年华"}};
    return names.value(theme, theme);
}

Lab accentOf(const QStringList& colors, int number = 1)
{
    return Lab::of(QColor('#' + colors.value(firstAccent + number - 1)));
}

ColorScheme themeScheme(const DeckTheme& theme, int id)
{
    ColorScheme scheme{id, theme.name, chineseNameOf(theme.name)};
    for (const QString& color : theme.colors)
        scheme.colors.append(color.mid(1).toUpper());
    scheme.themeId = theme.id;
    return scheme;
}

ColorScheme madeScheme(int hue, int mood, int id)
{
    const MoodLook& look = moods[mood];
    const QColor main = Lab::polar(look.lightness, look.chroma, 360.0 * hue / hueCount).color();
    const auto harmony = static_cast<Harmony>((hue + mood) % 4);
    return {id, QString("%1 %2").arg(look.names.english, hueNames[hue].english),
            QString::fromUtf8(look.names.chinese) + QString::fromUtf8(hueNames[hue].chinese),
            makeScheme({main}, harmony, look.mood)};
}

// Headlines and white letters on bands can be read in its main colour, greys stay grey on its white, and it has more
// than one colour beside these.
bool isForAnyDeck(const ColorScheme* scheme)
{
    const QColor white(Qt::white);
    return accentOf(scheme->colors, 2).chroma() >= leastChroma && QColor('#' + scheme->colors.value(1)) == white &&
           contrast(QColor('#' + scheme->colors.value(firstAccent)), white) >= readableContrast;
}

// Yellow and orange are themselves only when they are lighter than the moods are.
constexpr struct {
    Names names;
    const char* color;
} sunnyColors[] = {{{"Sunflower", "向日葵"}, "#d9a400"}, {{"Tangerine", "橘子"}, "#e8750a"}};

} // namespace

QString colorTagOf(const QStringList& colors)
{
    const Lab main = accentOf(colors);
    if (main.chroma() < leastChroma)
        return main.lightness < 25 ? "black" : main.lightness > 90 ? "white" : "grey";
    const struct {
        double end;
        const char* tag;
    } hues[] = {{50, "red"}, {76, "orange"}, {108, "yellow"}, {195, "green"}, {300, "blue"}, {345, "purple"}};
    for (const auto& [end, tag] : hues)
        if (main.hue() < end)
            return tag;
    return "red";
}

QStringList styleTagsOf(const QStringList& colors)
{
    const Lab main = accentOf(colors);
    const bool isCool = hueDistance(main.hue(), 255) < 60;
    double chroma = 0, spread = 0;
    for (int number = 1; number <= accentCount; ++number) {
        const Lab accent = accentOf(colors, number);
        chroma += accent.chroma() / accentCount;
        spread = std::max(spread, accent.chroma() < leastChroma ? 0 : hueDistance(accent.hue(), main.hue()));
    }
    QStringList tags;
    if (isCool && chroma < 42)
        tags.append("business");
    if (isCool && chroma >= 34)
        tags.append("technology");
    if (chroma >= 40 && spread > 90)
        tags.append("cartoon");
    if (!isCool && main.lightness < 52 && main.chroma() >= 30)
        tags.append("chinese");
    if (chroma < 34 || tags.isEmpty())
        tags.append("simple");
    return tags;
}

QJsonObject ColorScheme::record() const
{
    return {{"id", id},
            {"names", QJsonObject{{"en", name}, {"zh", chineseName}}},
            {"colors", QJsonArray::fromStringList(colors)},
            {"color_tags", QJsonArray::fromStringList(colorTags)},
            {"style_tags", QJsonArray::fromStringList(styleTags)}};
}

ColorCatalogue::ColorCatalogue(const Themes& themes)
{
    for (const DeckTheme& theme : themes.all())
        m_schemes.append(themeScheme(theme, firstThemeSchemeId + m_schemes.size()));
    for (int mood = 0; mood < int(std::size(moods)); ++mood)
        for (int hue = 0; hue < hueCount; ++hue)
            m_schemes.append(madeScheme(hue, mood, firstMadeSchemeId + mood * hueCount + hue));
    int id = firstSunnySchemeId;
    for (const auto& [names, color] : sunnyColors)
        m_schemes.append({id++, names.english, QString::fromUtf8(names.chinese),
                          makeScheme({QColor(color)}, Harmony::Triad, Mood::Bright)});
    for (ColorScheme& scheme : m_schemes) {
        scheme.colorTags = QStringList{colorTagOf(scheme.colors)};
        scheme.styleTags = styleTagsOf(scheme.colors);
    }
}

const ColorScheme* ColorCatalogue::byId(int id) const
{
    const auto found = std::ranges::find(m_schemes, id, &ColorScheme::id);
    return found == m_schemes.end() ? nullptr : &*found;
}

QVector<const ColorScheme*> ColorCatalogue::forDeck(const QStringList& colors, int themeId,
                                                    const QColor& mainColor) const
{
    constexpr double otherHue = 75;
    const Lab main = mainColor.isValid() ? Lab::of(mainColor) : accentOf(colors);
    const auto distance = [&](const ColorScheme* scheme) {
        return hueDistance(accentOf(scheme->colors).hue(), main.hue());
    };
    const ColorScheme* own = nullptr;
    QVector<const ColorScheme*> others, similar;
    for (const ColorScheme& scheme : m_schemes) {
        if (scheme.colors == colors)
            continue;
        if (themeId != 0 && scheme.themeId == themeId)
            own = &scheme;
        else
            (distance(&scheme) > otherHue ? others : similar).append(&scheme);
    }
    std::ranges::stable_sort(similar, {}, distance);
    std::ranges::stable_partition(others, isForAnyDeck);
    QVector<const ColorScheme*> order;
    if (own)
        order.append(own);
    while (!others.isEmpty() || !similar.isEmpty())
        for (QVector<const ColorScheme*>* next : {&others, &similar})
            if (!next->isEmpty())
                order.append(next->takeFirst());
    return order;
}
