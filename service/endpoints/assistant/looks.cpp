/*
 * Answers two requests about looks for whole decks. The first ranks the looks by the colours and
 * styles that the client names and sends one cover for each, with its category and number. The
 * second takes such categories and numbers back and lists the pages that belong to them. Wishes
 * change the order of the looks but never remove one, and a counter that lives as long as the
 * route varies which of the equally good ones comes first.
 */
#include "service/endpoints/assistant/looks.h"

#include "service/endpoints/assistant/turns.h"
#include "service/http/answers.h"
#include "service/matching/deckpages.h"

#include <algorithm>

namespace
{

// What clients call a colour or a style, in their languages, and what the catalogue calls it.
const QHash<QString, QString> tags{{"红色", "red"},          {"橙色", "orange"},
                                   {"黄色", "yellow"},       {"绿色", "green"},
                                   {"蓝色", "blue"},         {"紫色", "purple"},
                                   {"白色", "white"},        {"黑色", "black"},
                                   {"简约", "simple"},       {"商务", "business"},
                                   {"中国风", "chinese"},    {"chinese style", "chinese"},
                                   {"渐变风", "technology"}, {"gradient style", "technology"},
                                   {"科技风", "technology"}, {"tech style", "technology"},
                                   {"文艺清新", "simple"},   {"literary and artistic freshness", "simple"},
                                   {"卡通", "cartoon"}};

// Counts the wanted names that are among the known tags. A name missing from the table stands for
// itself, so "blue" works as well as its Chinese name. Two names with one tag count twice:
// "gradient style" and "tech style" give 2 for a look tagged "technology". Without a list the
// result is 0.
int fitting(const QJsonValue& wanted, const QStringList& known)
{
    int count = 0;
    for (const QJsonValue name : wanted.toArray())
        count += known.contains(tags.value(name.toString(), name.toString()));
    return count;
}

// Its covers stand for a look. Themes that only colour it anew tell what else it can be.
HttpReply looksFor(const HttpRequest& request, const Designs& designs, const Themes& themes, Turns& turns)
{
    const QJsonObject body = request.json();
    const QJsonValue filter = body["filter"];
    // Anything other than "4:3", even a missing value, means the wide shape.
    const QString screen = body["aspectRatio"] == "4:3" ? "4:3" : "16:9";
    QVector<std::pair<std::pair<int, int>, QJsonObject>> found;
    for (const DeckTheme& theme : themes.all()) {
        const auto cover = std::ranges::find_if(designs.all(), [&](const Design& design) {
            return design.look == theme.look && design.kind == "title" && design.screen == screen && !design.own &&
                   design.takes.isEmpty(); // nobody's deck has the picture that the others show
        });
        // This has to come before the cover is used below, as the search may have ended without
        // one.
        if (theme.name != theme.look || cover == designs.all().end())
            continue;
        // Styles of every theme with this look are pooled, so a look is also found by a style that
        // just one of its colourings has. Repeated entries do no harm, since fitting asks whether
        // a tag is there and not how often.
        QStringList styles = theme.styles;
        for (const DeckTheme& other : themes.all())
            if (other.look == theme.look)
                styles += other.styles;
        // A light theme with an inverted cover doesn't pass for white, as the cover is what people
        // get to see.
        const bool isLight = !theme.isDark && !isInverted(*cover);
        const QStringList colors{theme.colorTag, isLight ? "white" : QString()};
        // A colour weighs twice as much as a style. For blue and "tech style", a blue look without
        // the style gets 2, a technology look in another colour 1, and one with both 3.
        const int share = 2 * fitting(filter["colorTags"], colors) + fitting(filter["styleTags"], styles);
        // Breaks ties between equal shares and no more, being second in the pair. The number must
        // come as a JSON number to be found.
        const bool isOnTop = body["top_mbids"].toArray().contains(cover->number);
        found.append(
            {{share, isOnTop},
             {{"thumbUrl", Designs::address(request, cover->thumbnail)},
              {"name", theme.name},
              {"cat", cover->category},
              {"tdx", cover->number},
              {"tid", cover->number},
              {"colorSchemes", QJsonArray{QJsonObject{{"colors", QJsonArray::fromStringList(theme.colors)}}}}}});
    }
    const auto rankOf = [](const auto& one) { return one.first; };
    // Highest rank first, and the catalogue's order among equals. Turns::take compares with the
    // first element and stops at the first difference, so it needs the list sorted.
    std::ranges::stable_sort(found, std::greater(), rankOf);
    turns.take(found, rankOf);
    QJsonArray looks;
    for (const auto& one : found)
        looks.append(one.second);
    return looks.isEmpty() ? resultFailure("aspectRatio: no such looks") : resultReply(QJsonObject{{"slides", looks}});
}

HttpReply pagesOf(const HttpRequest& request, const Designs& designs)
{
    const QJsonObject body = request.json();
    const QJsonArray types = body["stps"].toArray();
    const QString screen = body["aspectRatio"] == "4:3" ? "4:3" : "16:9";
    QJsonArray pages;
    // Pages come in the order of the designs, not of the request, and a look that is listed twice
    // brings its pages twice. Titles are taken just when they are inverted or not like the look's
    // cover, so that the two don't differ. An empty "stps" matches nothing and ends in the failure
    // below.
    for (const Design& design : designs.all())
        for (const QJsonValue look : body["catTdxs"].toArray())
            if (design.category == look["cat"].toString() && design.number == look["tdx"].toVariant().toInt() &&
                design.screen == screen && types.contains(design.kind) &&
                (design.kind != "title" || isInverted(design) == hasInvertedCover(designs, design.number)))
                pages.append(QJsonObject{{"cat", design.category},
                                         {"id", design.id},
                                         {"itemCnt", design.items},
                                         {"stp", design.kind},
                                         {"tdx", design.number}});
    return pages.isEmpty() ? resultFailure("catTdxs: no such look") : resultReply(QJsonObject{{"slides", pages}});
}

} // namespace

void addLookRoutes(Routes& routes, const Designs& designs, const Themes& themes)
{
    // The handler owns the Turns, so the count goes on from request to request, whoever asks.
    // Designs and themes are held by reference and must outlive the routes.
    routes.on("POST", "/proxy/orvik/api/easy/v3/stylembs/aiExpSource",
              [&designs, &themes, turns = Turns()](const HttpRequest& request) mutable {
                  return looksFor(request, designs, themes, turns);
              });
    routes.on("POST", "/proxy/orvik/api/easy/pandov3/sm/fetch/supporting",
              [&designs](const HttpRequest& request) { return pagesOf(request, designs); });
}
