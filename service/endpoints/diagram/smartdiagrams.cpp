#include "service/endpoints/diagram/smartdiagrams.h"

#include "service/http/answers.h"
#include "service/matching/pairs.h"
#include "service/secrets/block.h"
#include "service/secrets/tokens.h"
#include "service/store/pictures.h"

#include <QDateTime>

namespace
{

constexpr int mostOffers = 40;
constexpr QSize tileSize(480, 270);
constexpr int mostTexts = 60, mostLetters = 20000;
constexpr int cannotBeOpened = 1, hasNoPoints = 10610, nothingFits = 10600;
const QString pictures = "/beautify/diagram/v1/picture/";
const QString matchPath = "/proxy/quibo-beautify/diagram/v1/match/diag/by_cat_name";

QByteArray lineOf(int code, const QString& type, const QJsonObject& data = {})
{
    QJsonObject line{{"code", code}};
    if (!type.isEmpty())
        line.insert("type", type);
    if (!data.isEmpty())
        line.insert("data", data);
    return QJsonDocument(line).toJson(QJsonDocument::Compact) + '\n';
}

// The names that pages and the chat have for them; empty for any.
QString structureNamed(const QString& name)
{
    static const QHash<QString, QString> names{
        {"列表", Structure::parallel},  {"并列", Structure::parallel}, {"流程", Structure::steps},
        {"时间轴", Structure::steps},   {"递进", Structure::steps},    {"循环", Structure::cycle},
        {"金字塔", Structure::pyramid}, {"层级", Structure::pyramid},  {"对比", Structure::contrast},
        {"总分", Structure::centre},    {"图片", Structure::pictures}};
    return names.value(name, name);
}

// Clients that fill a design by themselves tell how long its texts will be, not what they say.
DiagramWords wordsAsLongAs(const UserUnits& user, const QJsonValue& theme)
{
    DiagramWords words;
    words.fonts = DiagramWords::read({{"theme", theme}}).fonts;
    QStringList items;
    QSet<QString> withText; // beside or without a heading
    for (const UserUnits::Unit& unit : user.units) {
        const QString item = unit.index.section('_', 0, 1);
        if (unit.item() == 0 || unit.letter() == 'd' || unit.letter() == 'i')
            continue;
        if (unit.letter() != 'a')
            withText.insert(item);
        if (!items.contains(item)) {
            items.append(item);
            words.items.append(DiagramWords::Item());
        }
        QVector<DiagramWords::Line>& lines = words.items[items.indexOf(item)].lines;
        const QVector<int> paragraphs = unit.lengths.isEmpty() ? QVector<int>{unit.letters} : unit.lengths;
        const int level = paragraphs.size() > 1 ? 2 : 1; // several are a list, with marks and indents
        for (const int length : paragraphs.mid(0, mostTexts)) {
            const int letters = std::clamp(length, 1, mostLetters);
            const QString text = QString("words ").repeated(letters / 6 + 1).left(letters);
            lines.append({text.trimmed(), lines.isEmpty() ? 0 : level});
        }
    }
    if (items.size() > 2 && withText.size() == items.size() - 1 && !withText.contains(items.first()))
        words.structure = Structure::centre; // what leads to the points
    return words;
}

QJsonArray diagramPairs(const QJsonArray& pairs)
{
    QStringList seen;
    QJsonArray containers;
    for (const QJsonValue pair : pairs) {
        // "template*l_h_f*1_2_1" lies in the diagram "template*l*1".
        const auto containerOf = [](const QString& unit) {
            return unit.section('*', 0, 0) + '*' + unit.section('*', 1, 1).section('_', 0, 0) + '*' +
                   unit.section('*', 2, 2).section('_', 0, 0);
        };
        const QString user = containerOf(pair["csUid"].toString());
        if (!seen.contains(user))
            containers.append(QJsonObject{{"cdUid", user}, {"sdUid", containerOf(pair["ssUid"].toString())}});
        seen.append(user);
    }
    return containers;
}

} // namespace

SmartDiagrams::SmartDiagrams(const Designs& designs, const Keys& keys, Uploads& uploads, Painters& painters)
    : m_designs(designs)
    , m_keys(keys)
    , m_uploads(uploads)
    , m_painters(painters)
    , m_maker(designs, painters)
{
}

void SmartDiagrams::addRoutes(Routes& routes, Recommendations& recommendations)
{
    recommendations.on({"WBZTS1001"}, [this](auto& request) { return recommend(request); });
    routes.below("GET", pictures, [this](auto& request) { return picture(request.path.mid(pictures.size())); });
    routes.on("POST", "/download/pre/v2/token/beauty/diagram_slide",
              [this](auto& request) { return download(request); });
    routes.on("POST", "/beautify/structppt/s/pomra/generate/diagram/recognize/v2",
              [this](auto& request) { return recognise(request); });
    routes.on("POST", "/proxy/orvik/api/structppt/s/pomra/generate/diagram",
              [this](auto& request) { return generate(request); });
    routes.on("POST", "/proxy/quibo-beautify/beautify/v1/download/pomra_smartgraph",
              [this](auto& request) { return downloadGenerated(request); });
    routes.on("POST", "/proxy/smart-mb/api/feature/v1/file_urls/pomra_2smartart", [this](auto& request) {
        QJsonArray files;
        for (const QJsonValue id : request.json()["ids"].toArray())
            if (const Design* design = m_designs.byId(id.toInt()))
                files.append(QJsonObject{{"mb_url", Designs::address(request, design->file)},
                                         {"file_size", QString::number(design->size)},
                                         {"md_5", QString::fromLatin1(design->md5)},
                                         {"file_key", design->file.section('.', 0, 0)}});
        return jsonReply({{"msg", files.isEmpty() ? "no such diagram" : "success"}, {"data", files}});
    });
    routes.on("POST", matchPath, [this](auto& request) { return match(request); });
}

std::optional<SmartDiagrams::Wanted> SmartDiagrams::wantedBy(const QJsonObject& request, const QJsonValue& wrappedKey,
                                                             const QJsonValue& sealed, const QJsonValue& count) const
{
    const std::optional<Room> room = Room::read(request);
    if (!room)
        return {};
    if (sealed.toString().isEmpty())
        return count.toInt() > 0 ? std::optional(Wanted{DiagramWords::ofCount(count.toInt()), *room}) : std::nullopt;
    const std::optional<QJsonObject> tree = openAiPayload(wrappedKey.toString(), sealed.toString(), m_keys);
    return tree ? std::optional(Wanted{DiagramWords::read(*tree), *room}) : std::nullopt;
}

QVector<const Design*> SmartDiagrams::designsFor(const DiagramWords& words, const Room& room,
                                                 const Accepts& accepts) const
{
    if (words.items.size() < 2)
        return {};
    if (!words.hasText())
        return emptyDiagramsFor(m_designs, words, room);
    for (const Design& model : m_designs.all()) // any will do: they share their master
        if (model.isDiagram()) {
            const std::optional<Draft> draft = Draft::make(words, room, m_designs.contentOf(model));
            return draft ? diagramsFor(m_designs, *draft, room, accepts) : QVector<const Design*>();
        }
    return {};
}

HttpReply SmartDiagrams::recommend(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    const std::optional<Wanted> wanted = wantedBy(body, body["token"], body["encrypt_data"], body["item_count"]);
    if (!wanted)
        return resultFailure("encrypt_data: no diagram for this service, or no room for one");
    const QVector<const Design*> designs = designsFor(wanted->words, wanted->room);
    if (!designs.isEmpty())
        m_painters.prepare();
    const QString name = QString::fromLatin1(makeRandomText(24));
    m_offered.insert(name, new Wanted(*wanted));
    const QString folder = "http://" + request.header("host") + pictures + name + '/';
    QJsonArray items;
    for (const Design* design : designs.mid(0, std::clamp(body["limit"].toInt(10), 1, mostOffers)))
        items.append(QJsonObject{{"id", design->id},
                                 {"rid", design->id},
                                 {"resource_key", design->number},
                                 {"name", design->arrangement},
                                 {"structure", design->structure},
                                 {"thumb_url", folder + QString::number(design->id) + ".jpg"}});
    return resultReply(QJsonObject{{"items", items}});
}

// For the chat. Each style comes in several accents and in one, by turns.
HttpReply SmartDiagrams::generate(const HttpRequest& request)
{
    constexpr int mostStyles = 6;
    const QJsonObject body = request.json();
    const auto fail = [](int code, const char* message) { return jsonReply({{"code", code}, {"msg", message}}); };
    if (!Room::read(body))
        return fail(nothingFits, "there is no room for a diagram");
    std::optional<Wanted> wanted = wantedBy(body, body["encrypted_aes_key"], body["encrypted_diagram"], {});
    if (!wanted)
        return fail(cannotBeOpened, "encrypted_diagram: no diagram for this service");
    if (body["structure"].isString())
        wanted->words.structure = structureNamed(body["structure"].toString());
    QVector<const Design*> designs = designsFor(wanted->words, wanted->room);
    if (body["deny_cross_match"].toBool() && !designs.isEmpty()) {
        const QString structure =
            wanted->words.structure.isEmpty() ? designs.first()->structure : wanted->words.structure;
        designs.erase(std::remove_if(designs.begin(), designs.end(),
                                     [&](const Design* one) { return one->structure != structure; }),
                      designs.end());
    }
    if (designs.isEmpty())
        return fail(nothingFits, "no diagram has room for these words");
    m_painters.prepare();
    const QString name = QString::fromLatin1(makeRandomText(24));
    m_offered.insert(name, new Wanted(*wanted));
    const QString folder = "http://" + request.header("host") + pictures;
    designs = designs.mid(0, mostStyles);
    QJsonArray diagrams;
    for (const bool isSecond : {false, true})
        for (int i = 0; i < designs.size(); ++i) {
            const QString made =
                name + '/' + QString::number(designs[i]->id) + (isSecond == (i % 2 == 0) ? "-one" : "");
            diagrams.append(QJsonObject{{"dl_voucher", made}, {"thumb_url", folder + made + ".jpg"}});
        }
    return jsonReply({{"code", 0}, {"msg", "success"}, {"data", QJsonObject{{"diagrams", diagrams}}}});
}

// "name/id", with "-one" for one accent.
std::optional<DiagramMaker::Order> SmartDiagrams::orderNamed(const QString& name) const
{
    const Wanted* wanted = m_offered[name.section('/', 0, 0)];
    const QString made = name.section('/', 1).section('.', 0, 0);
    const Design* design = m_designs.byId(made.section('-', 0, 0).toInt());
    if (!wanted || !design || !design->isDiagram())
        return {};
    return DiagramMaker::Order{wanted->words, wanted->room, design, made.endsWith("-one")};
}

HttpReply SmartDiagrams::downloadGenerated(const HttpRequest& request)
{
    const std::optional<DiagramMaker::Order> order = orderNamed(request.json()["dlVoucher"].toString());
    if (!order)
        return resultFailure("dlVoucher: no such diagram");
    HttpReply reply;
    reply.later = [=, this](const ReplyLater& done) {
        m_maker.make(*order, [=, this](const DiagramMaker::Made& made) {
            const std::optional<QString> key =
                made.file.isEmpty() ? std::nullopt : m_uploads.keep(made.file, "diagram.pptx");
            done(key ? resultReply(QJsonObject{{"url", Uploads::address(request, *key)}})
                     : resultFailure("the words don't fit this diagram"));
        });
    };
    return reply;
}

// Made when it is first looked at.
HttpReply SmartDiagrams::picture(const QString& name)
{
    const std::optional<DiagramMaker::Order> order = orderNamed(name);
    if (!order)
        return jsonReply({{"msg", "no such picture"}}, 404);
    HttpReply reply;
    reply.later = [this, order = *order](const ReplyLater& done) {
        m_maker.make(order, [done](const DiagramMaker::Made& made) {
            HttpReply picture;
            picture.type = "image/jpeg";
            picture.body = toJpeg(made.picture, tileSize);
            picture.status = picture.body.isEmpty() ? 404 : 200;
            done(picture);
        });
    };
    return reply;
}

HttpReply SmartDiagrams::download(const HttpRequest& request)
{
    if (!hasRightToken(request, m_keys))
        return tokenFailure(request, cannotBeOpened, "token: not that of this request");
    const QJsonObject body = request.json(), wish = body["beauty_business"].toObject();
    const std::optional<Wanted> wanted =
        wantedBy(body, wish["encrypted_aes_key"], wish["encrypted_diagram"], wish["item_count"]);
    const Design* design = m_designs.byId(wish["diagram_id"].toInt());
    if (!wanted || !design || !design->isDiagram())
        return tokenFailure(request, cannotBeOpened, "beauty_business: no such diagram");
    HttpReply reply;
    reply.later = [=, this, order = DiagramMaker::Order{wanted->words, wanted->room, design}](const ReplyLater& done) {
        m_maker.make(order, [=, this](const DiagramMaker::Made& made) {
            const std::optional<QString> key =
                made.file.isEmpty() ? std::nullopt : m_uploads.keep(made.file, "diagram.pptx");
            if (!key)
                return done(tokenFailure(request, cannotBeOpened, "the words don't fit this diagram"));
            const QJsonObject voucher{{"url", Uploads::address(request, *key)}};
            done(tokenReply(
                request, {{"dl_voucher", QString::fromUtf8(QJsonDocument(voucher).toJson(QJsonDocument::Compact))}}));
        });
    };
    return reply;
}

HttpReply SmartDiagrams::recognise(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const std::optional<QJsonObject> content =
        openAiPayload(body["encrypted_aes_key"].toString(), body["encrypted_text"].toString(), m_keys);
    QStringList texts;
    int letters = 0;
    const QJsonObject told = content.value_or(QJsonObject());
    for (const QJsonValue entry : told["text_list"].toArray()) {
        QStringList lines; // "content" has them in one
        for (const QJsonValue paragraph : entry["paragraphs"].toArray())
            lines.append(paragraph.toString());
        texts.append(lines.isEmpty() ? entry["content"].toString() : lines.join('\n'));
        letters += texts.last().size();
    }
    HttpReply reply;
    reply.type = "application/x-ndjson";
    reply.stream = [=, this](const std::shared_ptr<ReplyStream>& stream) {
        if (texts.isEmpty() || texts.size() > mostTexts || letters > mostLetters) {
            stream->write(lineOf(cannotBeOpened, {}));
            return stream->end();
        }
        stream->write(lineOf(0, "recognize_diagram_progress"));
        const DiagramWords words = DiagramWords::ofTexts(texts, told["items"].toArray());
        QJsonObject document = words.toJson();
        document["theme"] = told["theme"]; // it is to be read where the texts were
        const std::optional<AiPayload> sealed = words.items.size() < 2 ? std::nullopt : sealAiPayload(document, m_keys);
        if (sealed)
            stream->write(lineOf(0, "recognize_diagram_finish",
                                 {{"diagram_item_cnt", words.items.size()},
                                  {"encrypted_aes_key", sealed->wrappedKey},
                                  {"encrypted_diagram", sealed->sealed},
                                  {"model", "rules"}}));
        else
            stream->write(lineOf(words.items.size() < 2 ? hasNoPoints : cannotBeOpened, {}));
        stream->end();
    };
    return reply;
}

// For clients that fill the design's own file by themselves.
HttpReply SmartDiagrams::match(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const UserUnits user = UserUnits::read({body["diagramInfo"]});
    const std::optional<Room> room = Room::read(body);
    if (user.units.isEmpty() || !room)
        return resultFailure("diagramInfo: no items");
    const QString wanted = structureNamed(body["cat_name"].toString());
    const auto accepts = [&](const Design& design) {
        const std::optional<Pairing> pairing = pairUnits(user, design);
        return pairing && pairing->tailoring.removed.empty() && (wanted.isEmpty() || wanted == design.structure);
    };
    const QVector<const Design*> designs = designsFor(wordsAsLongAs(user, body["theme"]), *room, accepts);
    QJsonArray results;
    for (const Design* design : designs.mid(0, std::clamp(body["limit"].toInt(20), 1, mostOffers))) {
        const QJsonArray pairs = pairUnits(user, *design)->pairs;
        const QString type = design->places.first().type.section('_', 0, 0);
        results.append(QJsonObject{{"sid", QString::number(design->id)},
                                   {"tid", QString::number(design->id)},
                                   {"cat", design->category},
                                   {"tdx", QString::number(design->number)},
                                   {"sdx", design->index},
                                   {"stp", "text"},
                                   {"diagGroupCode", type + "1-1"},
                                   {"unitType", type},
                                   {"unitIndex", "1"},
                                   {"name", design->arrangement},
                                   {"structure", design->structure},
                                   {"thumbUrl", Designs::address(request, design->thumbnail)},
                                   {"dUidMap", diagramPairs(pairs)},
                                   {"sUidMap", pairs}});
    }
    return resultReply(QJsonObject{{"fetchResults", results}});
}
