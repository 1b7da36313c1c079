#include "service/endpoints/slide/newslides.h"

#include "service/composing/setting/looks.h"
#include "service/decks/deckfonts.h"
#include "service/http/answers.h"

#include <QCryptographicHash>
#include <QTimer>

#include <algorithm>

namespace
{

constexpr int slideFile = 41;
constexpr int designFile = 43;
constexpr int mostItems = 6;
constexpr int mostSlides = 50;         // in one question
constexpr int firstDarkBackground = 3; // of the four standard ones, from 1

const QString designKind = QStringLiteral("design");
const QStringList slideKinds{"title", "contents", "sectionTitle", "text", "endPage"};

// One look in one shape.
struct SlideSet {
    const Design* design = nullptr; // with the master alone
    QVector<const Design*> slides;

    int id() const { return design->number * 10 + (design->screen == QLatin1String("4:3") ? 1 : 2); }
};

// Samples of pictures and tables would stay on the slide.
bool isForNewSlides(const Design& design)
{
    return slideKinds.contains(design.kind) && !design.objects && design.items <= mostItems;
}

QVector<SlideSet> setsIn(const Designs& designs, const QString& screen)
{
    QVector<SlideSet> sets;
    for (const Design& design : designs.all())
        if (design.kind == designKind && (screen.isEmpty() || design.screen == screen))
            sets.append(SlideSet{&design, {}});
    for (const Design& design : designs.all())
        for (SlideSet& set : sets)
            if (design.look == set.design->look && design.screen == set.design->screen && isForNewSlides(design))
                set.slides.append(&design);
    for (SlideSet& set : sets)
        std::stable_sort(set.slides.begin(), set.slides.end(), [](const Design* one, const Design* other) {
            return slideKinds.indexOf(one->kind) < slideKinds.indexOf(other->kind);
        });
    return sets;
}

QJsonObject describe(const HttpRequest& request, const SlideSet& set)
{
    QJsonArray slides;
    for (const Design* slide : set.slides)
        slides.append(QJsonObject{{"sid", slide->id},
                                  {"stp", slide->kind},
                                  {"sdx", slide->index},
                                  {"items", slide->items},
                                  {"holds", slide->holds},
                                  {"file_type", slideFile},
                                  {"thumbUrl", Designs::address(request, slide->thumbnail)}});
    const Design& design = *set.design;
    return {{"name", design.look},     {"cat", design.category},
            {"tdx", design.number},    {"tid", set.id()},
            {"newId", set.id()},       {"mid", design.id},
            {"file_type", designFile}, {"thumbUrl", Designs::address(request, design.thumbnail)},
            {"hasLook", !design.own},  {"sids", slides}};
}

// Neither the names of the page's forms nor their numbers are there for upright slides, which have no designs.
QString screenIn(const QJsonObject& body)
{
    enum : int { Standard = 1, Phone = 3 };
    const int type = body["screenType"].toInt();
    const QString ratio = body["aspectRatio"].toString();
    if (type == Phone || ratio == QLatin1String("9:16"))
        return "none";
    return type == Standard || ratio == QLatin1String("4:3") ? "4:3" : "16:9";
}

void setDark(const SlideFile& file, bool isDark)
{
    pugi::xml_node map = file.root(file.master()).child("p:clrMap");
    const char* const roles[] = {"bg1", "tx1", "bg2", "tx2"};
    const char* const light[] = {"lt1", "dk1", "lt2", "dk2"};
    const char* const dark[] = {"dk1", "lt1", "dk2", "lt2"};
    for (int i = 0; i < 4; ++i)
        map.attribute(roles[i]).set_value(isDark ? dark[i] : light[i]);
}

} // namespace

NewSlides::NewSlides(const Designs& designs, Uploads& uploads)
    : m_designs(designs)
    , m_uploads(uploads)
{
}

// Slides without a look of their own suit every deck; then come sets as bright as the user's slides.
HttpReply NewSlides::sets(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    QVector<SlideSet> sets = setsIn(m_designs, screenIn(body));
    if (body["dark"].isBool())
        std::stable_partition(sets.begin(), sets.end(), [&](const SlideSet& set) {
            return set.design->own || m_designs.themeOf(*set.design).isDark() == body["dark"].toBool();
        });
    QJsonArray list;
    for (const SlideSet& set : qAsConst(sets))
        list.append(describe(request, set));
    return resultReply(QJsonObject{{"count", list.size()}, {"slides", list}});
}

HttpReply NewSlides::set(const HttpRequest& request) const
{
    const int id = request.json()["tid"].toVariant().toInt();
    for (const SlideSet& set : setsIn(m_designs, {}))
        if (set.id() == id)
            return resultReply(QJsonObject{{"detail", describe(request, set)}});
    return resultFailure("no record");
}

HttpReply NewSlides::fileUrls(const HttpRequest& request) const
{
    const QJsonArray ids = request.json()["ids"].toArray();
    if (ids.isEmpty() || ids.size() > mostSlides)
        return resultFailure("ids: 1 to 50 numbers are needed");
    QJsonArray records;
    for (const QJsonValue id : ids)
        if (const Design* design = m_designs.byId(id.toVariant().toInt()))
            records.append(Designs::fileRecord(request, *design));
    return records.isEmpty() ? resultFailure("no record") : resultReply(records);
}

// The user's colours and fonts, if wanted, are written into a copy of the slide's theme.
QJsonObject NewSlides::batchResult(const HttpRequest& request, const QJsonObject& wish, int index)
{
    const Design* design = m_designs.byId(wish["id"].toInt());
    QJsonObject result{
        {"index", index}, {"url", ""}, {"md5", ""}, {"theme_font", QJsonArray()}, {"meta_font", QJsonArray()}};
    if (!design)
        return result;
    const QJsonObject colors = wish["theme_color_info"].toObject();
    const QJsonObject fonts = wish["theme_font_info"]["font_infos"].toObject();
    if (colors.isEmpty() && fonts.isEmpty()) {
        result["url"] = Designs::address(request, design->file);
        result["md5"] = QString::fromLatin1(design->md5);
        return result;
    }
    std::optional<SlideFile> file = SlideFile::open(m_designs.contentOf(*design));
    if (!file)
        return result;
    if (const QStringList scheme = colors["color_scheme"].toVariant().toStringList(); !scheme.isEmpty()) {
        recolour(*file, scheme);
        setDark(*file, colors["background_index"].toInt() >= firstDarkBackground);
    }
    const auto face = [&](const char* kind, const char* script) { return fonts[kind][script].toString(); };
    changeFonts(*file, {face("major", "latin"), face("major", "east_asian"), face("minor", "latin"),
                        face("minor", "east_asian")});
    const QByteArray copy = file->save();
    if (const std::optional<QString> key = m_uploads.keep(copy, "slide.pptx")) {
        result["url"] = Uploads::address(request, *key);
        result["md5"] = QString::fromLatin1(QCryptographicHash::hash(copy, QCryptographicHash::Md5).toHex());
    }
    return result;
}

// One event for each slide as soon as its file is ready.
HttpReply NewSlides::batch(const HttpRequest& request)
{
    HttpReply reply;
    reply.type = "text/event-stream";
    reply.stream = [this, request](const std::shared_ptr<ReplyStream>& stream) {
        const QJsonArray wishes = request.json()["download_mbs"].toArray();
        const auto write = [this, request, wishes, stream](int index, const auto& again) -> void {
            if (index >= wishes.size())
                return stream->end();
            const QJsonObject event{{"type", "newslide_batch_download_result"},
                                    {"data", batchResult(request, wishes[index].toObject(), index)}};
            if (stream->write("data: " + QJsonDocument(event).toJson(QJsonDocument::Compact) + "\n\n"))
                QTimer::singleShot(0, [=] { again(index + 1, again); });
        };
        write(0, write);
    };
    return reply;
}

void NewSlides::addRoutes(Routes& routes)
{
    for (const char* proxy : {"/proxy/easy", "/proxy/orvik/api/easy"}) {
        routes.on("POST", QString(proxy) + "/pandov3/feature/stylembs",
                  [this](auto& request) { return sets(request); });
        routes.on("POST", QString(proxy) + "/pandov3/fetch/tmpldetail", [this](auto& request) { return set(request); });
    }
    routes.on("POST", "/proxy/smart-mb/api/smart_mb/v1/file_urls", [this](auto& request) { return fileUrls(request); });
    routes.on("POST", "/beautify/mb/sse/newslide/batch_download", [this](auto& request) { return batch(request); });
}
