/*
 * Answers requests for themes, at four positions in the client, with one page of a list and the
 * length of the whole. Each request starts from the same varied order and drops the themes that
 * the client has ruled out. If it brings encrypted page data, the rest is ranked by what the
 * slide's words and background ask for. The steps build on each other: ranking is stable and so
 * keeps the variety among equals, and cutting the list needs it ranked. The lists hold pointers
 * into the themes, which must therefore outlive the routes, as must the keys.
 */
#include "service/endpoints/theme/themelist.h"

#include "service/http/answers.h"
#include "service/reading/texts/scenes.h"
#include "service/secrets/block.h"
#include "service/store/designs.h"
#include "service/store/themes.h"

#include <algorithm>

namespace
{

constexpr int themeFileType = 113;
constexpr int freeTemplate = 1;
constexpr int usualLimit = 25;
constexpr int wholeThemeKey = 65;
constexpr int mostDrawnByLot = 5;
const QString wholeDocument = QStringLiteral("AUTOAIQXRLZTMB880");
constexpr int firstDarkBackground = 3; // of the four standard ones, from 1

using ThemeList = QVector<const DeckTheme*>;

// How much a theme would repeat of those just before it; the nearer, the more it counts.
int sameness(const DeckTheme& theme, const ThemeList& before)
{
    // A theme with the same look, colour and darkness as the one just before it gets 20 * (3 + 2)
    // + 2 = 102; two places further on it would be 5, as darkness counts against the nearest
    // alone.
    int sum = 0;
    for (int back = 1; back <= before.size(); ++back) {
        const DeckTheme& other = *before[before.size() - back];
        const int weight = back == 1 ? 20 : 1;
        sum += weight * (3 * (other.look == theme.look) + 2 * (other.colorTag == theme.colorTag));
        sum += back == 1 && other.isDark == theme.isDark ? 2 : 0;
    }
    return sum;
}

ThemeList inVariedOrder(const Themes& themes)
{
    ThemeList left, order;
    for (const DeckTheme& theme : themes.all())
        left.append(&theme);
    while (!left.isEmpty()) {
        // Takes the theme that repeats least. Among equals the earliest wins, so the order is the
        // same for every request and starts with the first theme.
        const auto next =
            std::ranges::min_element(left, {}, [&](const DeckTheme* theme) { return sameness(*theme, order); });
        // Must come before the erasing, which makes the iterator invalid.
        order.append(*next);
        left.erase(next);
    }
    return order;
}

// What a deck asks for. Balloons and the red of New Year suit those alone that speak of such things.
struct Wish {
    QString scene;
    bool isFestive;
    bool isDark;

    bool isMetBy(const DeckTheme& theme) const
    {
        return theme.isDark == isDark && suits(theme) && theme.scenes.contains(scene);
    }
    bool suits(const DeckTheme& theme) const
    {
        return isFestive || !(theme.styles.contains("cartoon") || theme.styles.contains("chinese"));
    }
};

void rank(ThemeList& themes, const Wish& wish)
{
    std::ranges::stable_sort(themes, {}, [&](const DeckTheme* theme) {
        const int place = theme->scenes.indexOf(wish.scene);
        // False sorts before true, so the right darkness counts most, then suitability, then
        // having the scene at all, and last how early the theme names it. A missing scene has
        // place -1, which would come first without the check before it.
        return std::tuple(theme->isDark != wish.isDark, !wish.suits(*theme), place < 0, place);
    });
}

// For a client that draws one of them by lot. The best one always stays.
void keepFitting(ThemeList& themes, const Wish& wish)
{
    // Ranking has put all that meet the wish in front, so the first that doesn't marks the end of
    // them.
    const auto end = std::ranges::find_if_not(themes, [&](const DeckTheme* theme) { return wish.isMetBy(*theme); });
    // In an empty list, begin() + 1 would lie beyond the end.
    if (!themes.isEmpty())
        themes.erase(std::max(end, themes.begin() + 1), themes.end());
}

QJsonObject itemOf(const HttpRequest& request, const DeckTheme& theme)
{
    QJsonArray previews;
    for (const QString& picture : theme.pictures)
        previews.append(QJsonObject{{"image_url", Designs::address(request, picture)}});
    return {{"id", theme.id},
            {"rid", theme.id},
            {"resource_key", wholeThemeKey},
            {"name", theme.name},
            {"file_type", themeFileType},
            {"moban_type", freeTemplate},
            {"resource_type", "THEME_MB"},
            {"theme_mb_data", QJsonObject{{"cover_pic", Designs::address(request, theme.pictures.value(0))}}},
            {"preview_urls", previews},
            {"styles", QJsonArray::fromStringList(theme.styles)},
            {"tag_groups", QJsonArray{QJsonObject{{"taggroup_list", QJsonArray::fromStringList(theme.styles)}}}},
            {"color", theme.colorTag},
            {"dark", theme.isDark}};
}

} // namespace

void addThemeLists(Recommendations& recommendations, const Themes& themes, const Keys& keys)
{
    const QStringList positions{"PANDOSJXXK1001", "AUTOMBZTHYZXXXK877", "PC-CHANGE-THEME", wholeDocument};
    recommendations.on(positions, [&themes, &keys](const HttpRequest& request) {
        const QJsonObject body = request.json();
        // A missing offset reads as 0 and a missing limit as 25, so a request without either gets
        // the first page.
        const int offset = body["offset"].toInt();
        const int limit = body["limit"].toInt(usualLimit);
        if (offset < 0 || limit < 1)
            return resultFailure("offset, limit: out of bounds");

        ThemeList order = inVariedOrder(themes);
        // An unknown id finds no theme, and then nothing is removed.
        for (const QJsonValue id : body["content_package_params"]["blackIds"].toArray())
            order.removeOne(themes.byId(id.toInt()));
        if (body.contains("encrypt_data")) {
            const std::optional<QByteArray> page = openPageData(body, keys);
            if (!page)
                return resultFailure("encrypt_data: can't be decrypted");
            const QJsonDocument slide = QJsonDocument::fromJson(*page);
            const QStringList words{slide["docName"].toString(), slide["pageTitle"].toString(),
                                    slide["pageContent"].toString()};
            const DeckTheme* own = themes.byId(slide["templateIds"][0].toVariant().toInt());
            const int background = body["background_index"][0].toInt();
            // The deck's own theme decides if it is known, then the background, where 1 and 2 are
            // light and 3 and 4 dark, and only then the slide's own word. A missing background
            // reads as 0 and is passed over.
            const bool isDark = own              ? own->isDark
                                : background > 0 ? background >= firstDarkBackground
                                                 : slide["isDark"].toBool();
            const QString text = words.join(' ').toLower();
            const Wish wish{sceneOf(text), isFestive(text), isDark};
            rank(order, wish);
            if (body["position"].toString() == wholeDocument && limit <= mostDrawnByLot)
                keepFitting(order, wish);
        }
        QJsonArray items;
        // An offset beyond the end gives no items, not a failure. With 30 themes, offset 25 and
        // limit 25 give the last 5, and the total stays 30.
        for (const DeckTheme* theme : order.mid(offset, limit))
            items.append(itemOf(request, *theme));
        return resultReply(QJsonObject{{"items", items}, {"total", order.size()}});
    });
}
