#include "service/endpoints/diagram/scenediagrams.h"

#include "service/http/answers.h"

#include <QFile>
#include <QUrlQuery>

#include <algorithm>
#include <memory>

namespace
{

constexpr int mostEvents = 16;
constexpr int mostIcons = 60; // in one answer
constexpr int plainSlideFile = 1;

struct Range {
    int fewest;
    int most;
};
constexpr Range eventsOnSlide{3, 6};
constexpr Range numbers{1, 6};

std::optional<int> countIn(const Range& range, const QJsonValue& count)
{
    const int number = count.toVariant().toInt();
    return number < range.fewest || number > range.most ? std::nullopt : std::optional(number);
}

QVector<const Design*> designsOf(const Designs& designs, const QString& kind, const QString& screen)
{
    QVector<const Design*> found;
    for (const Design& design : designs.all())
        if (design.kind == kind && design.screen == screen)
            found.append(&design);
    return found;
}

// The fewest slides, and on none many more than on another.
QVector<int> spread(int events)
{
    const int slides = (events + eventsOnSlide.most - 1) / eventsOnSlide.most;
    QVector<int> counts(slides, events / slides);
    for (int i = 0; i < events % slides; ++i)
        ++counts[i];
    return counts;
}

QJsonObject slideRecord(const Design& design)
{
    return {{"sid", QString::number(design.id)},
            {"stp", "text"},
            {"sdx", design.index},
            {"itemCnt", design.items},
            {"file_type", plainSlideFile}};
}

// The slides of the style, then how an event looks that is emphasised, and how the others look then.
QJsonObject timelineStyle(const HttpRequest& request, const Designs& designs, const QString& screen,
                          const QString& style, const QVector<int>& counts)
{
    const QVector<const Design*> slides = designsOf(designs, "timeline", screen);
    QJsonArray records, pictures;
    const Design* first = nullptr;
    for (const int count : counts) {
        const auto design = std::ranges::find_if(
            slides, [&](const Design* one) { return one->arrangement == style && one->items == count; });
        if (design == slides.end())
            return {};
        first = first ? first : *design;
        records.append(slideRecord(**design));
        pictures.append(Designs::address(request, (*design)->thumbnail));
    }
    for (const char* look : {"emphasised", "plain"})
        for (const Design* design : designsOf(designs, "timelineEvent", screen))
            if (design->arrangement == style && design->variant == look)
                records.append(slideRecord(*design));
    return {{"style", style},
            {"thumbUrls", pictures},
            {"templateInfo", QJsonObject{{"cat", first->category},
                                         {"tdx", QString::number(first->number)},
                                         {"id", first->templateId()},
                                         {"slides", records}}}};
}

HttpReply timelines(const HttpRequest& request, const Designs& designs, const Animations& animations)
{
    const QJsonObject body = request.json();
    const QString screen = body["screen"].toString("16:9");
    const std::optional<int> count = countIn({eventsOnSlide.fewest, mostEvents}, body["count"]);
    if (!count)
        return resultFailure("count: 3 to 16 events");
    QStringList styles;
    for (const Design* design : designsOf(designs, "timeline", screen))
        styles.append(design->arrangement);
    styles.removeDuplicates();
    QJsonArray list;
    for (const QString& style : qAsConst(styles))
        if (const QJsonObject record = timelineStyle(request, designs, screen, style, spread(*count)); !record.isEmpty())
            list.append(record);

    // The first way to stand out is that of the files above; the others move.
    QJsonArray emphases{QJsonObject{{"emphasisStyle", "1"}}};
    for (const QJsonValue animation : animations.forModel(request, "timeline"))
        emphases.append(QJsonObject{{"emphasisStyle", QString::number(emphases.size() + 1)},
                                    {"names", animation["names"]},
                                    {"motion", animation["motion"]},
                                    {"animationInfo", QJsonObject{{"storageUrl", animation["url"]}, {"md5", animation["md5"]}}}});
    return resultReply(QJsonObject{{"styles", list}, {"emphases", emphases}});
}

HttpReply numberDiagrams(const HttpRequest& request, const Designs& designs)
{
    const QJsonObject body = request.json();
    const std::optional<int> count = countIn(numbers, body["count"]);
    if (!count)
        return resultFailure("count: 1 to 6 numbers");
    QVector<const Design*> found = designsOf(designs, "number", body["screen"].toString("16:9"));
    found.erase(std::remove_if(found.begin(), found.end(), [&](auto design) { return design->items != *count; }),
                found.end());
    const QString shade = body["dark"].toVariant().toBool() ? "dark" : "light";
    std::ranges::stable_partition(found, [&](const Design* design) { return design->variant == shade; });
    QJsonArray list;
    for (const Design* design : qAsConst(found)) {
        QJsonObject record = slideRecord(*design);
        record["cat"] = design->category;
        record["tdx"] = QString::number(design->number);
        record["id"] = design->templateId();
        record["diagGroupCode"] = QString::fromUtf8("ε1-1");
        record["unitType"] = QString::fromUtf8("ε");
        record["unitIndex"] = "1";
        list.append(QJsonObject{{"style", design->arrangement},
                                {"dark", design->variant == "dark"},
                                {"thumbUrl", Designs::address(request, design->thumbnail)},
                                {"templateInfo", record}});
    }
    return resultReply(QJsonObject{{"styles", list}});
}

// The list of icons, read when it is first asked for.
class Icons
{
public:
    explicit Icons(const QString& folder)
        : m_path(folder + "/icons.json")
    {
    }

    HttpReply search(const HttpRequest& request)
    {
        const QStringList wanted = request.json()["words"].toString().toLower().simplified().split(' ', Qt::SkipEmptyParts);
        QVector<QPair<int, QJsonObject>> ranked;
        for (const QJsonValue icon : list())
            if (const int share = sharedWords(icon["words"].toString(), wanted); share > 0 || wanted.isEmpty())
                ranked.append({share, record(request, icon)});
        std::ranges::stable_sort(ranked, std::greater(), [](const auto& one) { return one.first; });
        QJsonArray icons;
        for (const auto& one : ranked.mid(0, wanted.isEmpty() ? ranked.size() : mostIcons))
            icons.append(one.second);
        return resultReply(icons);
    }

    HttpReply byId(const HttpRequest& request, const QString& id)
    {
        QJsonArray found;
        for (const QJsonValue icon : list())
            if (icon["id"].toString() == id)
                found.append(record(request, icon));
        return resultReply(found);
    }

private:
    const QJsonArray& list()
    {
        if (QFile file(m_path); m_list.isEmpty() && file.open(QIODevice::ReadOnly))
            m_list = QJsonDocument::fromJson(file.readAll()).array();
        return m_list;
    }

    // Twice for a whole word. Words in Chinese stand without blanks.
    static int sharedWords(const QString& text, const QStringList& wanted)
    {
        const QStringList words = text.split(' ');
        int shared = 0;
        for (const QString& word : wanted) {
            const bool begins = std::ranges::any_of(words, [&](const QString& one) {
                return one.startsWith(word) || (one[0].unicode() > 0xFF && word.contains(one));
            });
            shared += words.contains(word) ? 2 : begins ? 1 : 0;
        }
        return shared;
    }

    static QJsonObject record(const HttpRequest& request, const QJsonValue& icon)
    {
        const QString url = Designs::address(request, icon["file"].toString());
        return {{"id", icon["id"]},
                {"name", icon["id"].toString().replace('-', ' ')},
                {"md5", icon["md5"]},
                {"filesize", QString::number(icon["size"].toInt())},
                {"storage_url", url},
                {"thumb_small_url", url}};
    }

    QString m_path;
    QJsonArray m_list;
};

QJsonObject formOf(const HttpRequest& request)
{
    QJsonObject values;
    for (const auto& [name, value] : QUrlQuery(QString::fromUtf8(request.body)).queryItems(QUrl::FullyDecoded))
        values.insert(name, value);
    return values;
}

} // namespace

void addSceneDiagramRoutes(Routes& routes, const Keys& keys, const Designs& designs, const Animations& animations)
{
    routes.on("POST", "/beautify/scene/v1/timelines",
              [&](const HttpRequest& request) { return timelines(request, designs, animations); });
    routes.on("POST", "/beautify/scene/v1/numbers",
              [&designs](const HttpRequest& request) { return numberDiagrams(request, designs); });

    const auto icons = std::make_shared<Icons>(designs.folder());
    routes.on("POST", "/beautify/scene/v1/icons", [icons](const HttpRequest& request) { return icons->search(request); });
    routes.on("POST", "/proxy/dapi-kelpi/mb.php/meta/get",
              [icons, key = keys.text("sign.icon")](const HttpRequest& request) {
                  const QJsonObject form = formOf(request);
                  return isSigned(form, key) ? icons->byId(request, form["mb_id"].toString())
                                             : resultFailure("sig: wrong signature");
              });
}
