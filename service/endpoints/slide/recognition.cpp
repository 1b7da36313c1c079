#include "service/endpoints/slide/recognition.h"

#include "service/http/answers.h"
#include "service/reading/recognition.h"
#include "service/reading/roles.h"
#include "service/reading/texts/scenes.h"
#include "service/reading/units.h"
#include "service/secrets/block.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

constexpr int vectorLength = 64;

const QString recognitionKeys = "recognition/";
const QString unreadableBlock = "the block can't be opened: wrong key or damaged";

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
    return {unitsJson(content, recognise(content), description["slide"]["slideID"].toInt(-1))};
}

// Layouts may also move pictures with what is said of them, or all that stands below the title, as one.
QJsonArray readingsWithFigures(const QJsonObject& description)
{
    const SlideContent content = readDescription(description);
    const Reading reading = recognise(content);
    const int slide = description["slide"]["slideID"].toInt(-1);
    QJsonArray readings{unitsJson(content, reading, slide)};
    if (const std::optional<Reading> figures = withTextsInFigures(content, reading))
        readings.append(unitsJson(content, *figures, slide, "figures"));
    if (!reading.objects.isEmpty() && !reading.isCover())
        readings.append(unitsJson(content, withBodyAsFigure(content, reading), slide, "whole"));
    return readings;
}

QJsonArray readingsForLayouts(const QJsonObject& description)
{
    const SlideContent content = readDescription(description);
    return {unitsJson(content, withStrewnPicturesApart(content, recognise(content)),
                      description["slide"]["slideID"].toInt(-1))};
}

// These descriptions leave out drawings and unknown objects: a headline or a label may stand above what isn't told.
bool isDoubtfulSection(const SlideContent& content, const Reading& reading)
{
    if (reading.type != "sectionTitle" || !content.layout.isEmpty() || !content.type.isEmpty())
        return false;
    const SlideShape& title = content.shapes[reading.title.first().parts.first().shape];
    return title.seen().center().y() < 0.25 * content.size.height() || title.size() < 24 * content.scale();
}

QJsonArray readingsForTags(const QJsonObject& description)
{
    const SlideContent content = ungrouped(readDescription(description));
    Reading reading = recognise(content);
    if (isDoubtfulSection(content, reading))
        reading.type = "text";
    return {wholeUnitsJson(content, reading, description["slide"]["slideID"].toInt(-1))};
}

} // namespace

QJsonObject keptDescription(const Uploads& uploads, const QString& key)
{
    const QJsonObject kept = key.startsWith(recognitionKeys)
                                 ? QJsonDocument::fromJson(uploads.object(key).value_or("")).object()
                                 : QJsonObject();
    return kept["slide"].isObject() ? kept : QJsonObject();
}

Recognition::Recognition(const Keys& keys, Uploads& uploads, Painters& painters)
    : m_keys(keys)
    , m_uploads(uploads)
    , m_painters(painters)
{
}

void Recognition::addRoutes(Routes& routes)
{
    const QString path = "/proxy/orvik/api/recognition/api/recognition/";
    routes.on("POST", path + "upinfo", [this](auto& request) { return recogniseOne(request); });
    routes.on("POST", path + "multi-text-upinfo",
              [this](auto& request) { return recogniseAll(request, readingsForLayouts); });
    routes.on("POST", path + "v3", [this](auto& request) { return recogniseAll(request, readingsForTags); });
    routes.on("POST", "/proxy/biz/api/recognition/split_text_diagram",
              [this](auto& request) { return splitText(request); });
    routes.on("POST", "/proxy/orvik/api/service/task/setcache",
              [this](auto& request) { return keepRecognition(request); });
    routes.on("POST", "/proxy/ai-quibo/text2vec", [this](auto& request) { return textVector(request); });
    routes.on("POST", "/proxy/orvik/api/easy/pandov3/multi/scene/match",
              [this](auto& request) { return sceneMatch(request); });
}

HttpReply Recognition::recogniseOne(const HttpRequest& request)
{
    const std::optional<Block> block = openBlock(request.body, m_keys);
    if (!block)
        return recognitionFailure(unreadableBlock);
    const QJsonObject description = QJsonDocument::fromJson(block->payload).object();
    if (!description["slide"].isObject())
        return recognitionFailure("slide: missing");
    m_painters.prepare();

    const QString key = recognitionKeys + hashOf(block->payload);
    if (!m_uploads.store(key, block->payload))
        return recognitionFailure("the reading can't be kept");
    const bool isForLayouts = block->lines.value("origin") == "1";
    QJsonObject answer = recognitionAnswer(isForLayouts ? readingsWithFigures(description) : readings(description));
    answer["cache_key"] = key;
    answer["ai_result_info"] =
        QJsonObject{{"ai_recognize_picture_type", needsPictureType(readDescription(description)) ? 0 : 1}};
    return jsonReply(answer);
}

HttpReply Recognition::recogniseAll(const HttpRequest& request, QJsonArray (*read)(const QJsonObject&)) const
{
    const std::optional<Block> block = openBlock(request.body, m_keys);
    if (!block)
        return recognitionFailure(unreadableBlock);
    QJsonArray slides;
    for (const QJsonValue slide : QJsonDocument::fromJson(block->payload).object()["slides"].toArray())
        slides.append(read(slide.toObject()));
    return jsonReply(recognitionAnswer(QJsonObject{{"slides", slides}}));
}

HttpReply Recognition::splitText(const HttpRequest& request) const
{
    const std::optional<Block> block = openBlock(request.body, m_keys);
    if (!block)
        return recognitionFailure(unreadableBlock);
    const SlideContent content = readShapeDescription(QJsonDocument::fromJson(block->payload).object());
    Reading reading = recogniseText(content, 0);
    if (reading.items.size() < 2)
        return recognitionFailure("text: fewer than two items");
    if (!reading.lead.isEmpty()) { // no word may be lost: a heading alone tells that the other items belong to it
        SlideItem first;
        first.heading = std::exchange(reading.lead, {});
        reading.items.prepend(first);
    }
    return jsonReply(recognitionAnswer(unitsJson(content, reading, -1)));
}

HttpReply Recognition::keepRecognition(const HttpRequest& request)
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

std::optional<QString> Recognition::wordsOf(const QJsonObject& body) const
{
    const QByteArray secret = QByteArray::fromBase64(body["raw_text"].toString().toLatin1());
    const auto text = decryptAesCbc(m_keys.text("aes"), QByteArray(16, '\0'), secret);
    return text ? std::optional(QString::fromUtf8(*text).toLower()) : std::nullopt;
}

// Words fall into a fixed number of places by their hash: equal topics give near vectors.
HttpReply Recognition::textVector(const HttpRequest& request) const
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
HttpReply Recognition::sceneMatch(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const std::optional<QString> text = wordsOf(body);
    if (!text)
        return resultFailure("raw_text: can't be decrypted");

    const QImage first = QImage::fromData(QByteArray::fromBase64(body["slide_screen"].toString().toLatin1()));
    if (first.isNull())
        return resultFailure("slide_screen: no picture");
    const bool isDark = qGray(first.scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixel(0, 0)) < 128;
    return resultReply(QJsonObject{{"scene", sceneOf(*text)}, {"dark", isDark}});
}
