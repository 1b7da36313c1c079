#include "service/endpoints/slide/matching.h"

#include "service/composing/creativecrop.h"
#include "service/endpoints/slide/recognition.h"
#include "service/http/answers.h"
#include "service/matching/choice.h"
#include "service/matching/pairs.h"
#include "service/matching/windows.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/recognition.h"
#include "service/reading/sight.h"
#include "service/store/pictures.h"

#include <QUrl>

#include <algorithm>

namespace
{

constexpr int designsOnPage = 14;
constexpr int longestSide = 4096; // pixels

const QString aiPath = "/proxy/orvik/api/easy/pandov3/";
const QStringList partFeatures{Feature::table,    Feature::diagram, Feature::collage,
                               Feature::carousel, Feature::crop,    Feature::film};
const QStringList featuresWithoutDesigns{"supporting"};

QStringList textsIn(const QJsonValue& list)
{
    return list.toVariant().toStringList();
}

bool isSet(const QJsonValue& flag)
{
    return flag.toVariant().toBool();
}

Wish wishOf(const HttpRequest& request, const QJsonObject& body)
{
    const QString name = request.path.section('/', -1);
    const QStringList features = textsIn(body["features"]);
    Wish wish;
    if ((partFeatures + featuresWithoutDesigns).contains(name))
        wish.feature = name;
    else if (features == QStringList{Feature::cutout})
        wish.feature = Feature::cutout;
    wish.neighbours = textsIn(body["used_ids"]);
    wish.wantsOwnLook = !body.contains("blankTdx");
    wish.denyCrop = isSet(body["denyCrop"]);
    return wish;
}

// The slide as it was described, or else as it was uploaded. Crops need to see the picture.
std::optional<SlideContent> contentOf(const Uploads& uploads, const QJsonObject& body, const Wish& wish,
                                      std::optional<SlideFile>& file)
{
    if (wish.feature == Feature::crop)
        if ((file = SlideFile::open(uploads.object(body["userSlideObjectKey"].toString()).value_or(""))))
            return readSlide(*file);
    if (const QJsonObject description = keptDescription(uploads, body["structObjKey"].toString());
        !description.isEmpty())
        return readDescription(description);
    for (const char* key : {"structObjKey", "userSlideObjectKey"})
        if ((file = SlideFile::open(uploads.object(body[key].toString()).value_or(""))))
            return readSlide(*file);
    return {};
}

// Of a slide that is known only by the units that a client has left here.
QVector<const Design*> designsForUnits(const Designs& designs, const QJsonObject& body, const UserUnits& units)
{
    const QString type = body["preSlideType"].toString("text");
    QVector<const Design*> found;
    for (const Design& design : designs.all())
        if (design.kind == type && design.screen == body["aspectRatio"].toString("16:9") && !design.own &&
            pairUnits(units, design))
            found += &design;
    const auto waste = [&](const Design* design) { return pairUnits(units, *design)->tailoring.removed.size(); };
    std::stable_sort(found.begin(), found.end(), [&](auto a, auto b) { return waste(a) < waste(b); });
    return found;
}

// Those that show most of the photo's main object first. Where it is can only be seen in the slide's file.
QVector<const Design*> cropsFor(const Designs& designs, const SlideContent& content, const Reading& reading,
                                const SlideFile* file, const Wish& wish)
{
    const int position = onlyPicture(content, reading);
    QVector<const Design*> crops;
    if (position < 0 || wish.denyCrop)
        return crops;
    const SlideShape& picture = content.shapes[position];
    QRectF object;
    if (file) {
        const pugi::xml_node blip = pictureFill(picture.node).child("a:blip");
        const Subject subject =
            lookAtPicture(file->bytes(file->targetOf(file->slide(), blip.attribute("r:embed").value())));
        if (!mayBeCropped(subject.kind))
            return crops;
        object = transformBetween({0, 0, 1, 1}, wholeBoxOf(picture)).mapRect(subject.box) & picture.box;
    }
    QHash<const Design*, double> shown;
    for (const Design& design : designs.all())
        if (design.kind == Feature::crop) {
            shown[&design] = shownThrough(design, picture.box, object);
            if (!file || shown[&design] >= leastShownThrough)
                crops += &design;
        }
    std::stable_sort(crops.begin(), crops.end(), [&](auto a, auto b) { return shown[a] > shown[b]; });
    return crops;
}

QJsonArray featuresWithOffers(const Designs& designs, const SlideContent& content, const Reading& reading,
                              const QJsonObject& body)
{
    QJsonArray names;
    for (const QString& feature :
         {Feature::table, Feature::collage, Feature::carousel, Feature::diagram, Feature::film, Feature::cutout})
        if ((feature != Feature::cutout || body.contains(Feature::cutout)) &&
            !chooseDesigns(designs, content, reading, {feature, {}}).isEmpty())
            names.append(feature);
    if (onlyPicture(content, reading) >= 0)
        names.append(Feature::crop);
    return names;
}

QJsonObject offerOf(const HttpRequest& request, const Designs& designs, const Design& design, const UserUnits& units)
{
    // No template for clients: only the service knows how to rearrange what is there.
    const Pairing pairing = design.rearranges ? Pairing() : pairUnits(units, design).value_or(Pairing());
    const QString file = pairing.tailoring.fileName(design);
    const QJsonObject colors{{"colors", QJsonArray::fromStringList(designs.themeOf(design).scheme())}};
    return {{"sid", design.slideId()},
            {"cat", design.category},
            {"tdx", design.number},
            {"name", design.look},
            {"look", lookOf(design)},
            {"arrangement", design.arrangement},
            {"url", Designs::address(request, file)},
            {"thumbUrl", Designs::address(request, design.thumbnail)},
            {"featureTypes", QJsonArray{featureOf(design)}},
            {"applyStyleInfo", QJsonObject{{"colorSchemes", colors}}},
            {"dlInfo", QJsonObject{{"dlVoucher", file}, {"sUidMap", pairing.pairs}}},
            {"regIndex", pairing.regIndex},
            {"sUidMap", pairing.pairs}};
}

// Each place for a collage is offered with the layout that suits best; the first ones also with others.
struct Offer {
    const Design* design;
    QJsonObject collage;
};
QVector<Offer> offersOf(const QVector<const Design*>& designs, const Wish& wish)
{
    QVector<Offer> offers;
    for (const Design* design : designs)
        offers += Offer{design, {}};
    if (wish.feature != Feature::collage || designs.isEmpty())
        return offers;
    const auto layout = [](bool crops, int rank) { return QJsonObject{{"crop", crops}, {"rank", rank}}; };
    for (Offer& offer : offers)
        offer.collage = layout(!wish.denyCrop, 0);
    if (!wish.denyCrop) {
        QJsonObject second = layout(false, 0);
        second["second"] = true;
        offers.insert(1, {designs.first(), second});
    }
    for (int rank = 1; rank <= 4; ++rank)
        offers += Offer{designs.first(), layout(!wish.denyCrop, rank)};
    for (int rank = 1; rank <= 4 && !wish.denyCrop; ++rank)
        offers += Offer{designs.first(), layout(false, rank)};
    return offers;
}

CollageWish collageIn(const QJsonObject& data)
{
    const QJsonObject chosen = data["applyParams"]["collage"].toObject();
    const QJsonObject offered = data["templateInfo"]["collage"].toObject();
    const QJsonObject& collage = chosen.isEmpty() ? offered : chosen;
    CollageWish wish;
    wish.crops = collage["crop"].toBool(true);
    wish.rank = collage["rank"].toInt();
    wish.isSecond = collage["second"].toBool();
    wish.schema = collage["schema"].toString();
    wish.name = collage["name"].toString();
    return wish;
}

Order orderOf(const Uploads& uploads, const QJsonObject& data)
{
    Order order;
    order.description = keptDescription(uploads, data["recognizeDataObjectKey"].toString());
    order.denyCrop = isSet(data["denyCrop"]);
    order.collage = collageIn(data);
    order.colors = textsIn(data["templateInfo"]["applyStyleInfo"]["colorSchemes"]["colors"]);
    const QJsonObject pictures = data["applyParams"]["imageInfoMap"].toObject();
    for (auto picture = pictures.begin(); picture != pictures.end(); ++picture)
        if (const QString kind = picture.value()["type"].toString(); !kind.isEmpty())
            order.pictureKinds.insert(picture.key().toInt(), kind);
    for (const QJsonValue picture : data["replacePics"].toArray())
        if (const auto png = uploads.object(QUrl(picture["url"].toString()).path().mid(1)))
            order.cutouts.insert(picture["shapeId"].toInt(), *png);
    return order;
}

} // namespace

Matching::Matching(const Designs& designs, Uploads& uploads, Studio& studio)
    : m_designs(designs)
    , m_uploads(uploads)
    , m_studio(studio)
{
}

void Matching::addRoutes(Routes& routes)
{
    routes.on("POST", aiPath + "sm/fetch/tmplsInfo/bycattdxs", [this](auto& request) { return templates(request); });
    routes.below("POST", aiPath + "match/", [this](auto& request) { return match(request); });
    for (const QString name : {"feature/download", "feature/downloads"})
        routes.on("POST", aiPath + name, [this](auto& request) { return download(request); });
    routes.below("POST", "/proxy/orvik/api/service/task/apply", [this](auto& request) { return apply(request); });
    routes.on("POST", "/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy",
              [this](auto& request) { return download(request); });
}

// Designs of ours bring a master of their own (1); of other templates nothing is known (0).
HttpReply Matching::templates(const HttpRequest& request) const
{
    QJsonArray list;
    for (const QJsonValue value : request.json()["catTdxs"].toArray()) {
        QJsonObject entry = value.toObject();
        const bool known = std::any_of(m_designs.all().begin(), m_designs.all().end(), [&](const Design& design) {
            return design.category == entry["cat"].toString() && design.number == entry["tdx"].toInt();
        });
        entry["masterType"] = known ? 1 : 0;
        list.append(entry);
    }
    return resultReply(list);
}

HttpReply Matching::match(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const Wish wish = wishOf(request, body);
    const UserUnits units = UserUnits::read(body["slideInfos"].toArray());
    std::optional<SlideFile> file;
    QVector<const Design*> designs;
    QJsonArray features;
    if (const std::optional<SlideContent> content = contentOf(m_uploads, body, wish, file)) {
        const Reading reading = recognise(*content);
        designs = wish.feature == Feature::crop ? cropsFor(m_designs, *content, reading, file ? &*file : nullptr, wish)
                                                : chooseDesigns(m_designs, *content, reading, wish);
        if (wish.feature == Feature::wholeSlide)
            features = featuresWithOffers(m_designs, *content, reading, body);
    } else if (!units.units.isEmpty() && m_uploads.object(body["structObjKey"].toString())) {
        designs = wish.feature == Feature::wholeSlide ? designsForUnits(m_designs, body, units) : designs;
    } else {
        return resultFailure("structObjKey: the slide must be recognised first");
    }
    if (!designs.isEmpty())
        features.prepend(wish.feature);

    QStringList looks, arrangements;
    QVector<const Design*> wanted;
    for (const Design* design : qAsConst(designs)) {
        looks += lookOf(*design);
        arrangements += design->arrangement;
        const auto passes = [&](const char* key, const QString& value) {
            return QStringList{"", value}.contains(body[key].toString());
        };
        if (passes("look", looks.last()) && passes("arrangement", arrangements.last()))
            wanted += design;
    }
    looks.removeDuplicates();
    arrangements.removeDuplicates();

    const int size = std::clamp(body["pageNum"].toInt(designsOnPage), 1, 1000);
    const int page = std::clamp(body["page"].toVariant().toInt(), 1, 1000);
    const QVector<Offer> offers = offersOf(wanted, wish);
    QJsonArray results;
    for (const Offer& offer : offers.mid(std::min((page - 1) * size, offers.size()), size)) {
        QJsonObject entry = offerOf(request, m_designs, *offer.design, units);
        if (!offer.collage.isEmpty())
            entry["collage"] = offer.collage;
        results.append(QJsonObject{{"group", QJsonArray{entry}}});
    }
    return resultReply(QJsonObject{{"resultType", 0},
                                   {"count", offers.size()},
                                   {"aiCount", 0},
                                   {"totalNum", size},
                                   {"features", features},
                                   {"looks", QJsonArray::fromStringList(looks)},
                                   {"arrangements", QJsonArray::fromStringList(arrangements)},
                                   {"fetchResults", results}});
}

// A voucher names a design's file or an object that was made for the user.
HttpReply Matching::download(const HttpRequest& request) const
{
    const auto address = [&](const QString& voucher) -> QString {
        if (m_designs.byFile(voucher))
            return Designs::address(request, voucher);
        return m_uploads.object(voucher) ? Uploads::address(request, voucher) : QString();
    };

    const QJsonObject body = request.json();
    if (body.contains("dlVouchers")) {
        QJsonArray urls;
        for (const QJsonValue voucher : body["dlVouchers"].toArray())
            urls.append(QJsonObject{{"url", address(voucher.toString())}});
        return resultReply(urls);
    }
    const QString url = address(body["dlVoucher"].toString());
    return url.isEmpty() ? resultFailure("no record") : resultReply(QJsonObject{{"url", url}});
}

HttpReply Matching::apply(const HttpRequest& request)
{
    const QJsonObject data = request.json()["data"].toObject();
    Order order = orderOf(m_uploads, data);
    order.slide = m_uploads.object(data["userSlideObjectKey"].toString()).value_or("");
    if (order.slide.isEmpty())
        return resultFailure("userSlideObjectKey: no such object, or it has expired");
    const std::optional<SlideFile> file = SlideFile::open(order.slide);
    if (!file || file->size().isEmpty())
        return resultFailure("userSlideObjectKey: no readable slide");
    const QString sid = data["templateInfo"]["sid"].toString();
    order.design = m_designs.bySlideId(sid, screenOf(file->size()));
    if (!order.design) // some lie on slides of any form
        order.design = m_designs.bySlideId(sid, "16:9");
    if (!order.design)
        return resultFailure("templateInfo: no such design");
    const QSize size(std::clamp(data["smallThumb"]["width"].toInt(320), 16, longestSide),
                     std::clamp(data["smallThumb"]["height"].toInt(180), 16, longestSide));
    order.pictureWidth = paintedWidth(file->size(), size);

    HttpReply reply;
    reply.later = [this, request, order, size](const ReplyLater& done) {
        m_studio.compose(order, [this, request, size, done](const Work& work) {
            if (work.outcome == Work::Refused)
                return done(jsonReply({{"result", "fail"}, {"msg", work.problem}, {"refused", true}}));
            if (work.outcome == Work::Failed)
                return done(resultFailure(work.problem));
            const std::optional<QString> key = m_uploads.keep(work.file, "slide.pptx");
            if (!key)
                return done(resultFailure("the finished slide can't be kept"));
            const QString picture = m_uploads.keepPicture(*key, work.picture, size);
            done(resultReply(
                QJsonObject{{"small_thumb_url", Uploads::address(request, picture)}, {"dl_voucher", *key}}));
        });
    };
    return reply;
}
