/*
 * Finds colour schemes and font pairs for the words of a request and returns them best first;
 * further routes draw a scheme and list the files of a pair. Fixed tables turn words into hues and
 * style tags, and each candidate gets a rank of several parts that are compared in turn. Stable
 * sorting keeps the former order among equals. Schemes are sorted, passed through the turns and
 * then mixed, in this order, because mixing breaks the ranking on purpose to show different ones
 * first.
 */
#include "service/endpoints/assistant/chatschemes.h"

#include "service/endpoints/assistant/turns.h"
#include "service/http/answers.h"
#include "service/package/theme.h"
#include "service/schemes/colorcatalogue.h"
#include "service/schemes/lab.h"
#include "service/store/designs.h"
#include "service/store/fontgroups.h"
#include "service/store/themes.h"

#include <QJsonArray>
#include <QtMath>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace
{

constexpr int usualSize = 12;
// The accents are places 4 to 9, so a scheme needs ten colours to be drawn.
constexpr int firstAccent = 4; // in a scheme, after two pairs of dark and light
constexpr int accents = 6;

struct Word {
    const char* english;
    const char* chinese;
};

struct ColorWord {
    Word word;
    double hue;       // below 0: it has none
    double lightness; // that counts then; else the least with which it is itself
};
const ColorWord colorWords[] = {{{"red", "红"}, 32, 0},     {{"orange", "橙"}, 62, 60}, {{"yellow", "黄"}, 92, 68},
                                {{"green", "绿"}, 150, 0},  {{"blue", "蓝"}, 272, 0},   {{"purple", "紫"}, 318, 0},
                                {{"white", "白"}, -1, 100}, {{"black", "黑"}, -1, 0}};

struct StyleWord {
    Word word;
    const char* tag; // of schemes and fonts
};
// Two words may share a tag, as "gradient" and "cartoon" do, so styleTagsIn drops repeats. The
// Chinese words are kept short to be found inside longer ones: "简" also finds "简约" and "简洁".
const StyleWord styleWords[] = {{{"simple", "简"}, "simple"},      {{"business", "商务"}, "business"},
                                {{"chinese", "中国"}, "chinese"},  {{"gradient", "渐变"}, "cartoon"},
                                {{"tech", "科技"}, "technology"},  {{"fresh", "清新"}, "simple"},
                                {{"literary", "文艺"}, "chinese"}, {{"cartoon", "卡通"}, "cartoon"}};

bool contains(const QString& text, const Word& word)
{
    return text.contains(QLatin1String(word.english), Qt::CaseInsensitive) ||
           text.contains(QString::fromUtf8(word.chinese));
}

QString textsIn(const QJsonValue& list)
{
    // A missing list gives an empty text, in which no word is found.
    return list.toVariant().toStringList().join(' ');
}

QStringList styleTagsIn(const QString& text)
{
    QStringList tags;
    for (const StyleWord& style : styleWords)
        if (contains(text, style.word) && !tags.contains(style.tag))
            tags.append(style.tag);
    return tags;
}

bool shareATag(const QStringList& one, const QStringList& other)
{
    return std::ranges::any_of(one, [&](const QString& tag) { return other.contains(tag); });
}

QColor colorAt(const ColorScheme& scheme, int place)
{
    return QColor('#' + scheme.colors.value(place));
}

// --- colours ---

double distanceTo(const ColorScheme& scheme, const ColorWord& wanted)
{
    // The first accent stands for the whole scheme here; amountOf looks at the others.
    const Lab main = Lab::of(colorAt(scheme, firstAccent));
    constexpr double colourless = 12; // chroma
    // For white and black, colour itself counts as distance, and twice. Against black, an accent
    // of lightness 20 and chroma 5 is 30 away, while one of lightness 20 and chroma 40 is 100
    // away.
    if (wanted.hue < 0)
        return std::abs(main.lightness - wanted.lightness) + 2 * main.chroma();
    // The hue of an almost grey colour means little, so such an accent is put at half a circle, as
    // far away as a hue can be.
    return main.chroma() < colourless ? 180 : hueDistance(main.hue(), wanted.hue);
}

// How much of it all accents have together: designs mix them, and "green" shouldn't give a blue and red deck.
double amountOf(const ColorWord& wanted, const ColorScheme& scheme)
{
    double amount = 0;
    for (int i = 0; wanted.hue >= 0 && i < accents; ++i) {
        const Lab color = Lab::of(colorAt(scheme, firstAccent + i));
        // The cosine makes this a balance: an accent of chroma 40 adds 40 at the wanted hue,
        // nothing at 90 degrees from it, and takes 40 away at the opposite one. White and black
        // have no hue and leave the amount at 0.
        amount += color.chroma() * std::cos(qDegreesToRadians(hueDistance(color.hue(), wanted.hue)));
    }
    return amount;
}

// One that looks like a former one comes later.
QVector<const ColorScheme*> mixed(QVector<const ColorScheme*> ranked)
{
    constexpr double plain = 14; // difference of the first two accents
    constexpr int onOnePage = 4, looksAt = 24;
    // The differences of two accents are added up, hence twice the limit: below 28 in total, two
    // schemes look alike.
    const auto lookAlike = [&](const ColorScheme* one, const ColorScheme* other) {
        double difference = 0;
        for (const int place : {firstAccent, firstAccent + 1})
            difference += Lab::of(colorAt(*one, place)).distanceTo(Lab::of(colorAt(*other, place)));
        return difference < 2 * plain;
    };
    QVector<const ColorScheme*> order;
    // Fills the first four places and leaves the rest in its ranked order. Schemes are moved, not
    // copied, so none is lost or doubled.
    while (order.size() < onOnePage && !ranked.isEmpty()) {
        // If all that are looked at resemble a chosen one, the best of the rest is taken after
        // all. The limit of 24 keeps a badly ranked scheme from coming forward just because it is
        // different.
        int next = 0;
        for (int i = 0; i < std::min(int(ranked.size()), looksAt); ++i)
            if (std::ranges::none_of(order, [&](auto former) { return lookAlike(former, ranked[i]); })) {
                next = i;
                break;
            }
        order.append(ranked.takeAt(next));
    }
    return order + ranked;
}

QVector<const ColorScheme*> rankedSchemes(const ColorCatalogue& catalogue, const QString& words, const QString& style,
                                          Turns& turns)
{
    QVector<ColorWord> wanted;
    for (const ColorWord& color : colorWords)
        if (contains(words, color.word))
            wanted.append(color);
    const QStringList tags = styleTagsIn(style);
    QVector<const ColorScheme*> schemes;
    for (const ColorScheme& scheme : catalogue.all())
        schemes.append(&scheme);
    if (wanted.isEmpty()) { // round the circle of hues, in steps that don't end where they began
        std::ranges::stable_sort(schemes, {}, [](auto scheme) { return Lab::of(colorAt(*scheme, firstAccent)).hue(); });
        // With 40 schemes the order becomes 0, 17, 34, 1, 18, 35 and so on, so neighbours in the
        // list are far apart on the circle. The later sort is stable and keeps this order among
        // schemes of equal rank.
        constexpr int step = 17;
        QVector<const ColorScheme*> round;
        for (int start = 0; start < step; ++start)
            for (int i = start; i < schemes.size(); i += step)
                round.append(schemes[i]);
        schemes = round;
    }
    constexpr double oneStep = 12; // hues so near to each other are equal
    const auto rankOf = [&](const ColorScheme* scheme) {
        // Without colour words the distance is 0 for all, and the tags and the lightness decide.
        // With several, the nearest one gives the distance and the least lightness, while the
        // amounts of all are added.
        double nearest = wanted.isEmpty() ? 0 : 1000, least = 0, amount = 0;
        for (const ColorWord& color : wanted) {
            amount += amountOf(color, *scheme);
            if (const double distance = distanceTo(*scheme, color); distance < nearest) {
                nearest = distance;
                least = color.hue < 0 ? 0 : color.lightness;
            }
        }
        // Links and titles take the first accent; a pale one is hard to read on light slides.
        const double lightness = Lab::of(colorAt(*scheme, firstAccent)).lightness;
        // Orange and yellow turn the test round: they need a lightness of at least 60 or 68, so a
        // pale accent is right for them.
        const bool isOff = least > 0 ? lightness < least : lightness > 64;
        // Smaller comes first, and false before true. Hue distances of 5 and 11 both give step 0,
        // so a fitting style decides between them; 13 gives step 1 and loses to both whatever its
        // style. The amount is negated to put the larger one first.
        return std::tuple(int(nearest / oneStep), !tags.isEmpty() && !shareATag(scheme->styleTags, tags), isOff,
                          -amount);
    };
    std::ranges::stable_sort(schemes, {}, rankOf);
    // The turns get the sorted list and the very rank it was sorted by; the two have to agree.
    turns.take(schemes, rankOf);
    return mixed(schemes);
}

HttpReply colorsFor(const HttpRequest& request, const ColorCatalogue& catalogue, Turns& turns)
{
    const QJsonObject body = request.json();
    // Styles are looked for among the colour tags too, but colours only among the colour tags.
    const QString words = textsIn(body["color_tags"]), style = textsIn(body["style_tags"]) + ' ' + words;
    QJsonArray records;
    for (const ColorScheme* scheme :
         rankedSchemes(catalogue, words, style, turns).mid(0, std::clamp(body["size"].toInt(usualSize), 1, 100))) {
        QJsonObject record = scheme->record();
        record["tags"] = QJsonArray::fromStringList(scheme->colorTags + scheme->styleTags);
        records.append(record);
    }
    return resultReply(QJsonObject{{"records", records}});
}

// A tiny slide: its title, two lines, and the accents.
HttpReply pictureOf(const ColorScheme& scheme)
{
    const auto rectangle = [](double x, double y, double width, double height, const QString& color, double round = 2) {
        return QString(R"(<rect x="%1" y="%2" width="%3" height="%4" rx="%5" fill="#%6"/>)")
            .arg(x)
            .arg(y)
            .arg(width)
            .arg(height)
            .arg(round)
            .arg(color);
    };
    // These are read by index without a check, unlike in colorAt. The colours are stored without
    // their "#", which the pattern adds.
    const QString &text = scheme.colors[0], &ground = scheme.colors[1], &main = scheme.colors[firstAccent];
    QString drawn = rectangle(0, 0, 160, 90, ground, 0) + rectangle(0, 0, 6, 90, main, 0) +
                    rectangle(18, 14, 78, 9, main) + rectangle(18, 32, 112, 4, text) + rectangle(18, 41, 92, 4, text);
    // Six squares of 18 at steps of 22 start at 18 and end at 146, inside the width of 160.
    for (int i = 0; i < accents; ++i)
        drawn += rectangle(18 + 22 * i, 58, 18, 18, scheme.colors[firstAccent + i], 3);
    HttpReply reply;
    reply.type = "image/svg+xml";
    reply.body = ("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"320\" height=\"180\" viewBox=\"0 0 160 90\">" +
                  drawn + "</svg>")
                     .toUtf8();
    return reply;
}

// --- fonts ---

HttpReply fontsFor(const HttpRequest& request, const FontGroups& groups, Turns& turns)
{
    const QJsonObject body = request.json();
    const QStringList tags = styleTagsIn(body["keyword"].toString());
    QVector<const FontGroup*> ranked;
    for (const FontGroup& group : groups.all())
        ranked.append(&group);
    // The first style of a group says most about it.
    const auto rankOf = [&](const FontGroup* group) {
        // Counts the wanted styles that a group lacks. For "simple business", a group with just
        // "simple" gets 1, and one with "cartoon, simple, business" gets 0 and comes first, though
        // its first style wasn't asked for. Without known words all are equal and keep their
        // order.
        const auto missing = std::ranges::count_if(tags, [&](auto& tag) { return !group->styles.contains(tag); });
        return std::pair(missing, !tags.isEmpty() && !tags.contains(group->styles.value(0)));
    };
    std::ranges::stable_sort(ranked, {}, rankOf);
    turns.take(ranked, rankOf);
    QJsonArray records;
    for (const FontGroup* group : ranked.mid(0, std::clamp(body["size"].toInt(usualSize), 1, 100)))
        records.append(QJsonObject{{"id", group->id},
                                   {"name", group->name},
                                   {"tags", QJsonArray::fromStringList(group->styles)},
                                   {"thumb_medium_url", Designs::address(request, group->card)}});
    return resultReply(QJsonObject{{"records", records}});
}

HttpReply filesOfGroup(const HttpRequest& request, const FontGroups& groups, const Themes& themes)
{
    constexpr int fetched = 1, installed = 2;
    // Going through a variant accepts the id as a number or as a string of digits. Only the first
    // entry of ids is read.
    const FontGroup* group = groups.byId(request.json()["ids"].toArray().at(0)["id"].toVariant().toInt());
    if (!group)
        return codeFailure("ids: no such pair of fonts");
    QJsonArray fonts;
    for (const QString& face : group->faces) {
        const FetchedFont* font = themes.fetchedFont(face);
        // A face without a fetched file is still listed, as installed, with id 0 and no address.
        // use_type is the place of the face in the group, counted from 1, so the order of the
        // faces matters.
        const QJsonObject extra{{"id", font ? font->id : 0},
                                {"name", face},
                                {"font_type", font ? fetched : installed},
                                {"use_type", fonts.size() + 1},
                                {"file_url", font ? Designs::address(request, font->archive.name) : QString()}};
        fonts.append(QJsonObject{{"extra", extra}});
    }
    return codeReply(QJsonObject{{"lists", fonts}});
}

} // namespace

void addChatSchemeRoutes(Routes& routes, const ColorCatalogue& colors, const FontGroups& fonts, const Themes& themes)
{
    // Each of the two searches has its own Turns, kept inside the handler; it is mutable because a
    // search changes them.
    routes.on("POST", "/proxy/smart-color/api/search/v1/random",
              [&colors, turns = Turns()](auto& request) mutable { return colorsFor(request, colors, turns); });
    routes.below("GET", "/storage/svg/20230626/", [&colors](auto& request) {
        // "17.svg" gives 17. A name that isn't a number gives 0, which is looked up like any other
        // id.
        const ColorScheme* scheme = colors.byId(request.path.section('/', -1).section('.', 0, 0).toInt());
        return scheme ? pictureOf(*scheme) : jsonReply({{"msg", "no such scheme"}}, 404);
    });
    routes.on("POST", "/proxy/smart-font/api//search/v1/random",
              [&fonts, turns = Turns()](auto& request) mutable { return fontsFor(request, fonts, turns); });
    routes.on("POST", "/proxy/download/download/adapter/v1/smart_font",
              [&fonts, &themes](auto& request) { return filesOfGroup(request, fonts, themes); });
}
