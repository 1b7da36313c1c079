#include "service/endpoints/deckmatching.h"

#include "service/http/answers.h"
#include "service/matching/deckpages.h"

namespace
{

constexpr double twipsPerPoint = 20;

QString screenIn(const QJsonArray& slideInfos)
{
    const QJsonValue size = slideInfos.first()["size"];
    return screenOf({size["w"].toDouble() / twipsPerPoint, size["h"].toDouble() / twipsPerPoint});
}

// Designs come in two shapes.
QString screenNamed(const QString& aspectRatio)
{
    return aspectRatio == "16:9" ? aspectRatio : QString("4:3");
}

QJsonObject matchOf(const DeckPage& page)
{
    return {{"dlInfo", page.pairing.tailoring.fileName(*page.design)},
            {"sid", page.design->slideId()},
            {"cat", page.design->category},
            {"tdx", page.design->number},
            {"regIndex", page.pairing.regIndex},
            {"sUidMap", page.pairing.pairs}};
}

HttpReply matchReply(const std::optional<DeckPage>& page)
{
    return resultReply(page ? QJsonObject{{"matchResult", matchOf(*page)}} : QJsonObject());
}

// A page of a skin, for one slide.
HttpReply supportingPage(const HttpRequest& request, const Designs& designs)
{
    const QJsonObject body = request.json();
    const QJsonArray infos = body["slideInfos"].toArray();
    if (infos.isEmpty())
        return resultFailure("slideInfos: the slide must be described");
    const std::optional<DeckPage> page = chooseDeckPage(
        designs, {UserUnits::read(infos)}, {body["tdx"].toInt(), body["stp"].toString(), screenIn(infos), {}});
    return resultReply(
        QJsonObject{{"count", page ? 1 : 0}, {"fetchResults", page ? QJsonArray{matchOf(*page)} : QJsonArray()}});
}

// For a text slide.
HttpReply layout(const HttpRequest& request, const Designs& designs)
{
    const QJsonObject body = request.json();
    const QJsonArray infos = body["slideInfos"].toArray();
    if (infos.isEmpty())
        return resultFailure("slideInfos: the slide must be described");
    return matchReply(chooseDeckPage(designs, {UserUnits::read(infos)},
                                     {body["layoutTid"].toInt(), "text", screenNamed(body["aspectRatio"].toString()),
                                      body["usedDiagMbIds"].toVariant().toStringList()}));
}

// For one slide of another kind, or for several of the same.
HttpReply specialPage(const HttpRequest& request, const Designs& designs)
{
    const QJsonObject body = request.json();
    const QJsonArray infos = body["slideInfos"].toArray();
    if (infos.isEmpty())
        return resultFailure("slideInfos: the slides must be described");
    const QString kind = body["fetchSlideType"].toString();
    QVector<UserUnits> slides;
    if (kind == "sectionTitle")
        for (const QJsonValue info : infos) // one for each slide
            slides.append(UserUnits::read({info}));
    else
        slides.append(UserUnits::read(infos));
    return matchReply(chooseDeckPage(designs, slides,
                                     {body["layoutTid"].toInt(), kind, screenNamed(body["aspectRatio"].toString()),
                                      body["usedDiagMbIds"].toVariant().toStringList()}));
}

} // namespace

void addDeckMatchingRoutes(Routes& routes, const Designs& designs)
{
    const QString path = "/proxy/orvik/api/easy/pandov3/match/";
    const auto add = [&](const char* name, auto answer) {
        routes.on("POST", path + name, [answer, &designs](auto& request) { return answer(request, designs); });
    };
    add("supporting", supportingPage);
    add("multi/matchlayout", layout);
    add("multi/special", specialPage);
}
