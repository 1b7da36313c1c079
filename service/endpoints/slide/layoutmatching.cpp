#include "service/endpoints/slide/layoutmatching.h"

#include "service/http/answers.h"
#include "service/matching/choice.h"
#include "service/matching/deckpages.h"

#include <algorithm>

namespace
{

constexpr int slideFile = 41;
constexpr int mostOffers = 24;
const QString designKind = QStringLiteral("design");

QJsonObject describe(const HttpRequest& request, Designs& designs, const DeckPage& page)
{
    const Design& design = *page.design;
    return {{"sid", QString::number(designs.copyId(design, page.pairing.tailoring))},
            {"cat", design.category},
            {"tdx", design.number},
            {"tid", design.templateId()},
            {"sdx", design.index},
            {"stp", design.kind},
            {"file_type", slideFile},
            {"name", design.look},
            {"arrangement", design.arrangement},
            {"own", isForOwnLook(design)},
            {"thumbUrl", Designs::address(request, design.thumbnail)},
            {"regIndex", page.pairing.regIndex},
            {"dUidMap", QJsonArray()},
            {"sUidMap", page.pairing.pairs}};
}

// In turns, so that the first ones differ.
QVector<DeckPage> variedOffers(QVector<DeckPage> pages)
{
    QVector<DeckPage> offers;
    QStringList shown;
    while (!pages.isEmpty() && offers.size() < mostOffers) {
        const auto next = std::find_if(pages.begin(), pages.end(),
                                       [&](const DeckPage& page) { return !shown.contains(page.design->arrangement); });
        if (next == pages.end()) {
            shown.clear();
            continue;
        }
        shown += next->design->arrangement;
        offers += *next;
        pages.erase(next);
    }
    return offers;
}

// The slide as it is read, then with each picture and what is said of it as one figure, then with all below its title
// as one. What belongs together is never parted: the later readings are for slides that have such things.
QVector<UserUnits> readingsOf(const QJsonArray& infos)
{
    QVector<UserUnits> readings{UserUnits::read(infos)};
    for (const char* type : {"figures", "whole"})
        for (const QJsonValue info : infos)
            if (info["regType"] == type)
                readings.append(UserUnits::read({info}));
    const auto isFigures = [](const QJsonValue& info) { return info["regType"] == "figures"; };
    readings.first().arePaired = std::any_of(infos.begin(), infos.end(), isFigures);
    return readings;
}

// "slideInfos" of one slide, "aspectRatio", "own": only layouts that leave the deck's look as it is, or only others.
HttpReply layouts(const HttpRequest& request, Designs& designs)
{
    const QJsonObject body = request.json();
    const QJsonArray infos = body["slideInfos"].toArray();
    if (infos.isEmpty())
        return resultFailure("slideInfos: the slide must be described");
    const QString screen = body["aspectRatio"].toString("16:9");
    QString kind = infos.last()["tp"].toString("text");
    const QJsonValue own = body["own"];
    QJsonArray results;
    if (own.toBool() && kind == "contents") // in the deck's own look they are a list like others
        kind = "text";
    if (own.toBool() && kind != "text") // the deck's covers have a look of their own
        return resultReply(QJsonObject{{"count", 0}, {"fetchResults", results}});
    for (const UserUnits& reading : readingsOf(infos)) {
        QVector<DeckPage> pages = rankDeckPages(designs, reading, kind, screen);
        const auto isContent = [](const UserUnits::Unit& unit) { return unit.letter() != 'a'; };
        const bool isAsBefore =
            !results.isEmpty() && std::count_if(reading.units.begin(), reading.units.end(), isContent) == 1;
        const auto isUnasked = [&](const DeckPage& page) {
            return (own.isBool() && isForOwnLook(*page.design) != own.toBool()) ||
                   (isAsBefore && page.design->tidies());
        };
        pages.erase(std::remove_if(pages.begin(), pages.end(), isUnasked), pages.end());
        for (const DeckPage& page : variedOffers(pages))
            results.append(describe(request, designs, page));
    }
    return resultReply(QJsonObject{{"count", results.size()}, {"fetchResults", results}});
}

// One look for all slides. Those that no layout fits, or that come without a description, take only the design.
HttpReply deckDesign(const HttpRequest& request, Designs& designs)
{
    const QJsonObject body = request.json();
    const int look = body["appointTdxs"][0].toInt();
    const QString screen = body["tempInfo"]["aspectRatio"].toString("16:9");
    const auto design = std::find_if(designs.all().begin(), designs.all().end(), [&](const Design& one) {
        return one.kind == designKind && one.number == look && one.screen == screen;
    });
    if (design == designs.all().end())
        return resultFailure("appointTdxs: no such design");

    QJsonArray slides;
    for (const QJsonValue info : body["tempInfo"]["slides"].toArray()) {
        std::optional<DeckPage> page;
        if (!info.toObject().isEmpty())
            page = chooseDeckPage(designs, {UserUnits::read({info})}, {look, info["tp"].toString("text"), screen, {}});
        slides.append(page ? describe(request, designs, *page) : QJsonObject{{"sid", "0"}});
    }
    constexpr int designFile = 43;
    const QJsonObject record{{"cat", design->category},
                             {"tdx", design->number},
                             {"tid", design->number * 10 + (screen == "4:3" ? 1 : 2)},
                             {"mid", design->id},
                             {"file_type", designFile}};
    return resultReply(
        QJsonObject{{"fetchResults", QJsonArray{QJsonObject{{"design", record}, {"slides", slides}}}}});
}

} // namespace

void addLayoutMatchingRoutes(Routes& routes, Designs& designs)
{
    for (const QString proxy : {"/proxy/easy", "/proxy/orvik/api/easy"})
        routes.on("POST", proxy + "/pandov3/match/tmpl", [&](auto& request) { return deckDesign(request, designs); });
    routes.on("POST", "/proxy/easy/pandov3/match", [&](auto& request) { return layouts(request, designs); });
}
