#include "service/endpoints/matching.h"

#include "service/http/answers.h"
#include "service/matching/pairs.h"
#include "service/secrets/block.h"
#include "service/slides/composer.h"

#include <QCryptographicHash>
#include <QImage>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace
{

constexpr int designsOnPage = 14;
constexpr int vectorLength = 64;
constexpr int mostPlaces = 6; // for points, on a design

const QString recognitionPath = "/proxy/orvik/api/recognition/api/recognition/";
const QString aiPath = "/proxy/orvik/api/easy/pandov3/";
const QString taskPath = "/proxy/orvik/api/service/task/";
const QString recognitionKeys = "recognition/";

const QString wholeLayouts = "smartlayout";
// Designs for a part of the slide. There are none for pictures that are cropped, videos and supporting pages.
const QMap<QString, QString> kindsOfFeatures{
    {"carousel", "carousel"}, {"collage", "collage"}, {"beautitable", "table"}, {"texttodiagram", "diagram"},
    {"creativecrop", ""},     {"beautivideo", ""},    {"supporting", ""},
};

QString hashOf(const QByteArray& data)
{
    return QString::fromLatin1(QCryptographicHash::hash(data, QCryptographicHash::Sha256).toHex());
}

bool needsPictureType(const SlideContent& content)
{
    return std::any_of(content.shapes.begin(), content.shapes.end(),
                       [](const SlideShape& shape) { return shape.kind == SlideShape::Kind::Picture; });
}

QJsonArray readings(const QJsonObject& description)
{
    const SlideContent content = readDescription(description);
    return readingsJson(content, recognise(content), description["slide"].toObject()["slideID"].toInt(-1));
}

QJsonObject offerOf(const HttpRequest& request, const Design& design, const Pairing& pairing)
{
    const QString file = pairing.tailoring.fileName(design);
    return {{"sid", design.slideId()},
            {"cat", design.category},
            {"tdx", design.number},
            {"name", design.look},
            {"url", Designs::address(request, file)},
            {"thumbUrl", Designs::address(request, design.thumbnail)},
            {"featureTypes", QJsonArray{kindsOfFeatures.key(design.kind, wholeLayouts)}},
            {"dlInfo", QJsonObject{{"dlVoucher", file}, {"sUidMap", pairing.pairs}}},
            {"regIndex", pairing.regIndex},
            {"sUidMap", pairing.pairs}};
}

} // namespace

Matching::Matching(const Keys& keys, const Designs& designs, Uploads& uploads)
    : m_keys(keys)
    , m_designs(designs)
    , m_uploads(uploads)
{
}

void Matching::addRoutes(Routes& routes)
{
    routes.on("POST", recognitionPath + "upinfo", [this](auto& request) { return recogniseOne(request); });
    for (const QString name : {"v3", "multi-text-upinfo"})
        routes.on("POST", recognitionPath + name, [this](auto& request) { return recogniseAll(request); });
    routes.on("POST", taskPath + "setcache", [this](auto& request) { return keepRecognition(request); });
    routes.on("POST", "/proxy/ai-quibo/text2vec", [this](auto& request) { return textVector(request); });
    routes.on("POST", aiPath + "multi/scene/match", [this](auto& request) { return sceneMatch(request); });
    routes.on("POST", aiPath + "sm/fetch/tmplsInfo/bycattdxs", [this](auto& request) { return templates(request); });

    routes.below("POST", aiPath + "match/", [this](auto& request) { return match(request); });
    for (const QString name : {"feature/download", "feature/downloads"})
        routes.on("POST", aiPath + name, [this](auto& request) { return download(request); });
    routes.below("POST", taskPath + "apply", [this](auto& request) { return apply(request); });
    routes.on("POST", "/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy",
              [this](auto& request) { return download(request); });
}

HttpReply Matching::recogniseOne(const HttpRequest& request)
{
    const std::optional<Block> block = openBlock(request.body, m_keys);
    if (!block)
        return recognitionFailure("the block can't be opened: wrong key or damaged");
    const QJsonObject description = QJsonDocument::fromJson(block->payload).object();
    if (!description["slide"].isObject())
        return recognitionFailure("slide: missing");

    const SlideContent content = readDescription(description);
    const Wish wish = wishFor(content);
    const QJsonObject kept{
        {"type", wish.type}, {"items", wish.items}, {"objects", wish.objects}, {"screen", wish.screen}};
    const QString key = recognitionKeys + hashOf(block->payload);
    if (!m_uploads.store(key, QJsonDocument(kept).toJson()))
        return recognitionFailure("the reading can't be kept");

    QJsonObject answer = recognitionAnswer(readings(description));
    answer["cache_key"] = key;
    answer["ai_result_info"] = QJsonObject{{"ai_recognize_picture_type", needsPictureType(content) ? 0 : 1}};
    return jsonReply(answer);
}

HttpReply Matching::recogniseAll(const HttpRequest& request) const
{
    const std::optional<Block> block = openBlock(request.body, m_keys);
    if (!block)
        return recognitionFailure("the block can't be opened: wrong key or damaged");
    QJsonArray slides;
    for (const QJsonValue slide : QJsonDocument::fromJson(block->payload).object()["slides"].toArray())
        slides.append(readings(slide.toObject()));
    return jsonReply(recognitionAnswer(QJsonObject{{"slides", slides}}));
}

HttpReply Matching::keepRecognition(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    if (!isSigned(body, m_keys.text("sign.template")))
        return resultFailure("sig: wrong signature");
    const QByteArray data = body["data"].toString().toUtf8();
    const QString key = recognitionKeys + hashOf(data);
    if (!m_uploads.store(key, data))
        return resultFailure("the data can't be kept");
    return resultReply(QJsonObject{{"cacheKey", key}});
}

std::optional<QString> Matching::wordsOf(const QJsonObject& body) const
{
    const QByteArray secret = QByteArray::fromBase64(body["raw_text"].toString().toLatin1());
    const auto text = decryptAesCbc(m_keys.text("aes"), QByteArray(16, '\0'), secret);
    return text ? std::optional(QString::fromUtf8(*text).toLower()) : std::nullopt;
}

// Words fall into a fixed number of places by their hash: equal topics give near vectors.
HttpReply Matching::textVector(const HttpRequest& request) const
{
    const std::optional<QString> text = wordsOf(request.json());
    if (!text)
        return recognitionFailure("raw_text: can't be decrypted");

    static const QRegularExpression word("\\p{Han}|\\w+");
    std::vector<double> places(vectorLength);
    double length = 0;
    for (auto match = word.globalMatch(*text); match.hasNext();) {
        const QByteArray hash = QCryptographicHash::hash(match.next().captured().toUtf8(), QCryptographicHash::Md5);
        places[static_cast<unsigned char>(hash[0]) % vectorLength] += 1;
    }
    for (const double value : places)
        length += value * value;
    QJsonArray vector;
    for (const double value : places)
        vector.append(length > 0 ? value / std::sqrt(length) : 0);
    return jsonReply(recognitionAnswer(QJsonObject{{"vector", vector}}));
}

// What the presentation is for, by the words that say most about it, and whether its first slide is dark.
HttpReply Matching::sceneMatch(const HttpRequest& request) const
{
    static const std::pair<const char*, QRegularExpression> scenes[] = {
        {"education", QRegularExpression("lesson|school|student|teach|learn|course|教学|课程|学生")},
        {"business", QRegularExpression("revenue|market|sales|customer|quarter|budget|市场|销售|业绩")},
        {"technology", QRegularExpression("software|data|system|network|engineer|技术|数据|系统")},
        {"health", QRegularExpression("patient|medical|health|doctor|健康|医疗")},
    };
    const QJsonObject body = request.json();
    const std::optional<QString> text = wordsOf(body);
    if (!text)
        return resultFailure("raw_text: can't be decrypted");

    QString scene = "general";
    int most = 0;
    for (const auto& [name, words] : scenes) {
        if (const int count = text->count(words); count > most) {
            most = count;
            scene = name;
        }
    }
    const QImage first = QImage::fromData(QByteArray::fromBase64(body["slide_screen"].toString().toLatin1()));
    if (first.isNull())
        return resultFailure("slide_screen: no picture");
    const bool isDark = qGray(first.scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixel(0, 0)) < 128;
    return resultReply(QJsonObject{{"scene", scene}, {"dark", isDark}});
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

// -- matching --------------------------------------------------------------------------------------------------------

Matching::Wish Matching::wishFor(const SlideContent& content)
{
    const Reading reading = recognise(content);
    Wish wish{reading.type, reading.items.size(), !reading.objects.isEmpty(), screenOf(content.size)};
    const bool isListed = wish.type == "text" || wish.type == "contents";
    if (isListed && (wish.items == 1 || wish.items > mostPlaces))
        wish.type = "text", wish.items = 1; // a design with one place for a list of any length
    else if (isListed && wish.items == 0 && !wish.objects)
        wish.type = "sectionTitle"; // only a headline
    return wish;
}

std::optional<Matching::Wish> Matching::wishOf(const QJsonObject& body) const
{
    const std::optional<QByteArray> kept = m_uploads.object(body["structObjKey"].toString());
    if (!kept)
        return {};
    if (const std::optional<SlideFile> slide = SlideFile::open(*kept)) // not recognised yet, but here
        return wishFor(readSlide(*slide));
    const QJsonObject wish = QJsonDocument::fromJson(*kept).object();
    if (wish.contains("type"))
        return Wish{wish["type"].toString(), wish["items"].toInt(), wish["objects"].toBool(),
                    wish["screen"].toString()};
    // Kept by a client, in a form of its own.
    const QJsonArray units = wish["slideRecData"].toArray().first()["units"].toArray();
    if (units.isEmpty()) {
        const auto slide = SlideFile::open(m_uploads.object(body["userSlideObjectKey"].toString()).value_or(""));
        return slide ? std::optional(wishFor(readSlide(*slide))) : std::nullopt;
    }
    QSet<QString> items;
    Wish known{"sectionTitle", 0, false, body["aspectRatio"].toString("16:9")};
    for (const QJsonValue unit : units) {
        QMap<QString, QString> tags;
        for (const QJsonValue tag : unit["tags"].toArray())
            tags[tag["key"].toString()] = tag["value"].toString();
        const QString type = tags["OVO_VQ_UNIT_TYPE"];
        if (type.contains('_')) {
            items.insert(tags["OVO_VQ_UNIT_INDEX"].section('_', 1, 1));
            known.type = type == "l_t" ? "contents" : "text";
        }
        known.objects |= QString("dαβηθ").contains(type);
    }
    known.items = items.size() > mostPlaces ? 1 : items.size();
    if (known.objects || known.items == 1)
        known.type = "text";
    else if (const QString type = body["preSlideType"].toString(); type == "title" || type == "endPage")
        known.type = type;
    return known;
}

QVector<const Design*> Matching::fitting(const Wish& wish, const QJsonObject& body) const
{
    QVector<const Design*> designs;
    for (const Design& design : m_designs.all())
        if (design.kind == wish.type && design.screen == wish.screen && !design.isPlain() && design.holds != "points" &&
            (wish.items < 0 || design.items == wish.items) && design.objects == (wish.objects && wish.type == "text"))
            designs.append(&design);

    // Each slide starts elsewhere in the list, so that different slides get different first offers;
    // but the look of the neighbours comes before all others.
    const uint turn = qHash(body["structObjKey"].toString(), 0) % std::max(1, designs.size());
    std::rotate(designs.begin(), designs.begin() + turn, designs.end());
    const QJsonArray used = body["used_ids"].toArray();
    std::stable_partition(designs.begin(), designs.end(), [&](const Design* design) {
        return used.contains(design->category + QString::number(design->number));
    });
    return designs;
}

QVector<const Design*> Matching::ofFeature(const QString& feature, const QString& screen) const
{
    QVector<const Design*> designs;
    for (const Design& design : m_designs.all())
        if (design.kind == kindsOfFeatures.value(feature) && design.screen == screen && !design.isPlain())
            designs.append(&design);
    return designs;
}

HttpReply Matching::match(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const std::optional<Wish> wish = wishOf(body);
    if (!wish)
        return resultFailure("structObjKey: the slide must be recognised first");

    const QString feature = request.path.section('/', -1);
    QVector<const Design*> designs =
        kindsOfFeatures.contains(feature) ? ofFeature(feature, wish->screen) : fitting(*wish, body);
    for (const QJsonValue other : body["features"].toArray()) // what else the slide has a use for
        if (other != feature)
            designs += ofFeature(other.toString(), wish->screen);
    const int size = std::max(1, body["pageNum"].toInt(designsOnPage));
    const int first = (std::max(1, body["page"].toInt(1)) - 1) * size;
    QJsonArray results;
    const UserUnits units = UserUnits::read(body["slideInfos"].toArray());
    int count = 0;
    for (const Design* design : designs) {
        const std::optional<Pairing> pairing = pairUnits(units, *design);
        if (pairing && count++ >= first && results.size() < size)
            results.append(QJsonObject{{"group", QJsonArray{offerOf(request, *design, *pairing)}}});
    }
    return resultReply(QJsonObject{
        {"resultType", 0}, {"count", count}, {"aiCount", 0}, {"totalNum", size}, {"fetchResults", results}});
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
    const std::optional<QByteArray> slide = m_uploads.object(data["userSlideObjectKey"].toString());
    if (!slide)
        return resultFailure("userSlideObjectKey: no such object, or it has expired");
    std::optional<SlideFile> file = SlideFile::open(*slide);
    if (!file)
        return resultFailure("userSlideObjectKey: no readable slide");

    const QString id = data["templateInfo"].toObject()["sid"].toString();
    const QString screen = screenOf(readSlide(*file).size);
    const auto& designs = m_designs.all();
    const auto design = std::find_if(designs.begin(), designs.end(), [&](const Design& entry) {
        return entry.slideId() == id && entry.screen == screen;
    });
    if (design == designs.end())
        return resultFailure("templateInfo: no such design");

    const auto result = applyDesign(*file, m_designs.contentOf(*design), data["denyCrop"].toBool());
    const std::optional<QString> key = result ? m_uploads.keep(*result, "slide.pptx") : std::nullopt;
    if (!key)
        return resultFailure("the finished slide can't be kept");
    const QJsonObject size = data["smallThumb"].toObject();
    const QString picture = QString("/%1X%2.jpg").arg(size["width"].toInt(320)).arg(size["height"].toInt(180));
    return resultReply(
        QJsonObject{{"small_thumb_url", Uploads::address(request, *key) + picture}, {"dl_voucher", *key}});
}
