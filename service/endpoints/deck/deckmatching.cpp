/*
 * Chooses designs for slides that the client describes as units, and tells which unit goes to
 * which place. Each of the three handlers reads the units, states a wish (look, kind, shape,
 * designs already used) and hands both to chooseDeckPage. For text slides the chosen page may then
 * be changed for a collage or dressed with table colours, and its description is written after
 * that. Finding no design is a successful answer without a match; a missing slide description is a
 * failure.
 */
#include "service/endpoints/deck/deckmatching.h"

#include "service/http/answers.h"
#include "service/matching/choice.h"
#include "service/matching/deckpages.h"
#include "service/matching/fitting/collagefit.h"

namespace
{

// Clients give slide sizes in twips, twentieths of a point.
constexpr double twipsPerPoint = 20;

// Takes the shape from the first slide. The array must not be empty, which the caller checks. A
// size of 19200 by 10800 becomes 960 by 540 points.
QString screenIn(const QJsonArray& slideInfos)
{
    const QJsonValue size = slideInfos.first()["size"];
    return screenOf({size["w"].toDouble() / twipsPerPoint, size["h"].toDouble() / twipsPerPoint});
}

// Designs come in two shapes.
QString screenNamed(const QString& aspectRatio)
{
    // Any other name, and none at all, counts as 4:3.
    return aspectRatio == "16:9" ? aspectRatio : QString("4:3");
}

// Reads the tailoring and the pairs as they are now, so it has to be called after takeCollage,
// which changes both.
QJsonObject matchOf(const DeckPage& page)
{
    return {{"dlInfo", page.pairing.tailoring.fileName(*page.design)},
            {"sid", page.design->slideId()},
            {"cat", page.design->category},
            {"tdx", page.design->number},
            {"regIndex", page.pairing.regIndex},
            {"sUidMap", page.pairing.pairs}};
}

// Without a page the result is an empty object, not an error.
HttpReply matchReply(const std::optional<DeckPage>& page)
{
    return resultReply(page ? QJsonObject{{"matchResult", matchOf(*page)}} : QJsonObject());
}

// Groups of units tell the sizes of their pictures and tables side by side with the units.
void collectSizes(const QJsonValue& value, QHash<QString, QJsonObject>& sizes)
{
    // Walks the whole tree. On a plain value both conversions give something empty, so neither
    // loop runs and the recursion ends there.
    for (const QJsonValue element : value.toArray())
        collectSizes(element, sizes);
    const QJsonObject group = value.toObject();
    // The i-th size belongs to the i-th unit of the same group. When a unit turns up again, the
    // size found later replaces the earlier one.
    for (int i = 0; i < group["picSize"].toArray().size(); ++i)
        sizes.insert(group["uid"][i].toString(), group["picSize"][i].toObject());
    for (const QJsonValue member : group)
        collectSizes(member, sizes);
}

// Several pictures and one place: they share it as a collage.
QJsonArray takeCollage(DeckPage& page, const QJsonArray& infos)
{
    // A collage needs a design with a single object place. With none or several, place stays null
    // and the function gives up below, before it has changed the page.
    const Place* place = page.design->objectCount == 1 ? page.design->place("object") : nullptr;
    QHash<QString, QJsonObject> sizes;
    collectSizes(infos, sizes);
    CollagePictures pictures;
    QJsonArray pairs, ofPictures;
    for (const QJsonValue pair : qAsConst(page.pairing.pairs)) {
        const QString unit = pair["csUid"].toString();
        // The second part of a unit's name, between the asterisks, tells its sort: "d" marks those
        // that go into the collage. The others keep their pairs.
        if (unit.section('*', 1, 1) != "d") {
            pairs.append(pair);
            continue;
        }
        const QJsonObject size = sizes.value(unit);
        // Sides of at least 1 keep a picture whose size is missing or zero from bringing a zero
        // into the proportions.
        pictures.push_back(
            CollageFrame::ofSize(std::max(1.0, size["w"].toDouble()), std::max(1.0, size["h"].toDouble())));
        // Each picture is paired with the same place, since they share it.
        if (place)
            ofPictures.append(QJsonObject{{"csUid", unit}, {"ssUid", page.design->unitId(*place)}});
    }
    // The count must agree with the objects that the page was tailored for, and stay within what a
    // collage can hold. An empty result leaves the page as it was chosen, and the caller then
    // offers no collage.
    if (!place || page.pairing.tailoring.objects != int(pictures.size()) || pictures.size() > collageMaxPictures)
        return {};
    const BestCollage best = bestCollage(pictures, place->box.size());
    if (best.layout.frames.empty())
        return {};

    // From here on the page is changed, so nothing below may give up. The pictures' new pairs go
    // behind those of the other units.
    page.pairing.tailoring.objects = 0;
    for (const QJsonValue pair : qAsConst(ofPictures))
        pairs.append(pair);
    page.pairing.pairs = pairs;
    // Frames are measured against the layout's area if it has one, otherwise against its canvas.
    // They are then stretched to the place, each direction by itself: with a canvas 200 wide and a
    // place 500 wide, a frame at 50 that is 100 wide lands at 125 and is 250 wide.
    const CollageFrame& canvas = best.layout.area.width > 0 ? best.layout.area : best.layout.canvas;
    QJsonArray frames;
    for (const CollageFrame& frame : best.layout.frames)
        frames.append(QJsonObject{{"left", frame.x * place->box.width() / canvas.width},
                                  {"top", frame.y * place->box.height() / canvas.height},
                                  {"width", frame.width * place->box.width() / canvas.width},
                                  {"height", frame.height * place->box.height() / canvas.height},
                                  {"index", frames.size()}});
    const QJsonObject scheme{{"rect", frames},
                             {"width", place->box.width()},
                             {"height", place->box.height()},
                             {"code", QString::fromStdString(best.isWhole ? best.layout.name : best.layout.code)}};
    // Type and code go together: a whole layout is "full" and known by its name, any other is
    // "crop" and known by its code.
    return {QJsonObject{{"scheme", scheme}, {"type", best.isWhole ? "full" : "crop"}, {"uidMap", ofPictures}}};
}

// Each look has a skin of its own for tables, in its colours. Heads are white on the accents, so these are dark enough.
QJsonArray dressTables(const Designs& designs, const DeckPage& page, const QJsonArray& infos)
{
    constexpr int colors = 10;
    constexpr int skins = 5;
    constexpr int firstAccent = 4;
    QHash<QString, QJsonObject> sizes;
    collectSizes(infos, sizes);
    QJsonArray palette;
    for (const QString& name : designs.themeOf(*page.design).scheme().mid(0, colors)) {
        // The palette grows by one colour per pass, so its size is the index of the current one.
        // The first four stay as they are; from the fifth on they are shaded to suit white text.
        const QColor color = palette.size() < firstAccent ? QColor(name) : shadeFor(QColor(name), Qt::white);
        // Clients get colours without the hash and in capitals: "#1f4e79" becomes "1F4E79".
        palette.append(color.name().mid(1).toUpper());
    }
    QJsonArray tables;
    for (const QJsonValue pair : page.pairing.pairs) {
        const QString unit = pair["csUid"].toString();
        // Tables are the units whose second name part ends in this letter. Others need no skin.
        if (!unit.section('*', 1, 1).endsWith(u'β'))
            continue;
        const QJsonObject size = sizes.value(unit);
        // The remainder gives a design number the same skin every time: 12 gets skin 2. Each table
        // has an entry of its own, with one pair, and sizes that aren't known are sent as 0.
        tables.append(QJsonObject{{"caller", 2},
                                  {"strategy", 1},
                                  {"skinIdx", page.design->number % skins},
                                  {"colorIdx", "1"},
                                  {"rgbs", palette},
                                  {"uidMap", QJsonArray{pair}},
                                  {"adjustW", size["adjustW"].toDouble()},
                                  {"adjustH", size["adjustH"].toDouble()}});
    }
    return tables;
}

// A page of a skin, for one slide.
HttpReply supportingPage(const HttpRequest& request, const Designs& designs)
{
    const QJsonObject body = request.json();
    const QJsonArray infos = body["slideInfos"].toArray();
    if (infos.isEmpty())
        return resultFailure("slideInfos: the slide must be described");
    const int look = body["tdx"].toInt();
    // Here the shape follows from the slide's own size, while the other two handlers take it from
    // "aspectRatio". The last value asks for a page that agrees with the look's cover in being
    // inverted or not.
    const DeckPageWish wish{look, body["stp"].toString(), screenIn(infos), {}, false, hasInvertedCover(designs, look)};
    const std::optional<DeckPage> page = chooseDeckPage(designs, {UserUnits::read(infos)}, wish);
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
    // Designs that the deck already uses are passed along as part of the wish.
    std::optional<DeckPage> page =
        chooseDeckPage(designs, {UserUnits::read(infos)},
                       {body["layoutTid"].toInt(), "text", screenNamed(body["aspectRatio"].toString()),
                        body["usedDiagMbIds"].toVariant().toStringList()});
    const QJsonArray wishes = body["features"].toArray();
    QJsonObject features;
    const auto add = [&features](const QString& name, const QJsonArray& entries) {
        if (!entries.isEmpty())
            features.insert(name, entries);
    };
    // The collage comes first because it rewrites the page's pairs, which dressTables then reads.
    // A feature that yields nothing is left out of the answer.
    if (page && wishes.contains(Feature::collage))
        add(Feature::collage, takeCollage(*page, infos));
    if (page && wishes.contains(Feature::table))
        add(Feature::table, dressTables(designs, *page, infos));
    // Features are collected just for a page that was found, so past this line there is one and it
    // can be dereferenced.
    if (features.isEmpty())
        return matchReply(page);
    QJsonObject match = matchOf(*page);
    match["featureInfos"] = features;
    return resultReply(QJsonObject{{"matchResult", match}});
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
    // Section titles are read slide by slide, so three of them give three sets of units for which
    // one common design is chosen. For any other kind the descriptions are read together as one
    // slide.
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
        // The handler is copied into the route, as the parameter is gone once add returns.
        routes.on("POST", path + name, [answer, &designs](auto& request) { return answer(request, designs); });
    };
    add("supporting", supportingPage);
    add("multi/matchlayout", layout);
    add("multi/special", specialPage);
}
