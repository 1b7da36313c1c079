#include "service/service.h"

#include "service/endpoints/assistant/chatschemes.h"
#include "service/endpoints/assistant/looks.h"
#include "service/endpoints/deck/deckmatching.h"
#include "service/endpoints/deck/survey.h"
#include "service/endpoints/diagram/scenediagrams.h"
#include "service/endpoints/diagram/tips.h"
#include "service/endpoints/picture/carousels.h"
#include "service/endpoints/picture/videocovers.h"
#include "service/endpoints/picture/vision.h"
#include "service/endpoints/profession.h"
#include "service/endpoints/slide/buttonlook.h"
#include "service/endpoints/slide/classifiers.h"
#include "service/endpoints/slide/layoutmatching.h"
#include "service/endpoints/text/tableunits.h"
#include "service/endpoints/text/textadditions.h"
#include "service/endpoints/text/textboxstyles.h"
#include "service/endpoints/theme/colorschemes.h"
#include "service/endpoints/theme/fontfiles.h"
#include "service/endpoints/theme/oneclick.h"
#include "service/endpoints/theme/ownschemes.h"
#include "service/endpoints/theme/themelist.h"
#include "service/http/answers.h"
#include "service/secrets/block.h"

#include <QCryptographicHash>
#include <QDate>
#include <QFile>
#include <QHostAddress>
#include <QTimer>
#include <QUrl>

namespace
{

constexpr int seenLimit = 500;
constexpr int seenBodyLimit = 1024 * 1024;

bool isOnThisMachine(const QUrl& url)
{
    const QString host = url.host();
    return host == "localhost" || host.endsWith(".localhost") || QHostAddress(host).isLoopback();
}

// A page from elsewhere can point a host name of its own at this machine; such requests are turned away.
bool isForThisMachine(const HttpRequest& request)
{
    return isOnThisMachine(QUrl("http://" + request.header("host")));
}

// Browsers name the page that sends a request, if it may change something. A page of another program knows the port at
// most, and can't read answers; but it could change the user's records.
bool isFromOwnPage(const HttpRequest& request)
{
    const QByteArray origin = request.header("origin");
    if (origin.isEmpty())
        return true;
    const QUrl page(QString::fromLatin1(origin));
    return isOnThisMachine(page) && page.port(80) == QUrl("http://" + request.header("host")).port(80);
}

QJsonValue withWrongMd5(const QJsonValue& value)
{
    if (value.isArray()) {
        QJsonArray list;
        for (const QJsonValue item : value.toArray())
            list.append(withWrongMd5(item));
        return list;
    }
    if (!value.isObject())
        return value;
    QJsonObject object = value.toObject();
    for (auto it = object.begin(); it != object.end(); ++it)
        it.value() = it.key() == "md5" ? QJsonValue(QString(32, '0')) : withWrongMd5(it.value());
    return object;
}

void bend(HttpReply& reply, const QJsonObject& wish)
{
    reply.status = wish["status"].toInt(reply.status);
    reply.delay = wish["delay"].toInt();
    reply.cutAfter = wish["cutAfter"].toInt(-1);
    if (wish.contains("status") || wish.contains("body"))
        reply.stream = nullptr;
    if (wish["wrongMd5"].toBool() && reply.type == "application/json")
        reply.body = QJsonDocument(withWrongMd5(QJsonDocument::fromJson(reply.body).object()).toObject()).toJson();
    else if (wish["wrongMd5"].toBool() && !reply.body.isEmpty())
        reply.body.back() = static_cast<char>(~reply.body.back());
    if (wish["body"].isString())
        reply.body = wish["body"].toString().toUtf8();
    else if (wish["body"].isObject())
        reply.body = QJsonDocument(wish["body"].toObject()).toJson();
}

HttpReply page(const QString& path)
{
    HttpReply reply;
    QFile file(":/pages" + path + (path.endsWith('/') ? "index.html" : ""));
    if (!file.open(QIODevice::ReadOnly))
        return jsonReply({{"msg", "no such page"}}, 404);
    reply.body = file.readAll();
    reply.type = path.endsWith(".css")   ? "text/css"
                 : path.endsWith(".js")  ? "text/javascript"
                 : path.endsWith(".png") ? "image/png"
                 : path.endsWith(".svg") ? "image/svg+xml"
                                         : "text/html; charset=utf-8";
    return reply;
}

} // namespace

Service::Service(const QString& dataFolder, const Keys& keys, Designs& designs)
    : m_keys(keys)
    , m_designs(designs)
    , m_themes(designs.folder())
    , m_colorSchemes(m_themes)
    , m_fontGroups(designs.folder())
    , m_animations(designs)
    , m_uploads(dataFolder, keys, m_painters)
    , m_studio(designs, m_painters)
    , m_recognition(keys, m_uploads, m_painters)
    , m_matching(designs, m_uploads, m_studio)
    , m_singleSlide(designs, m_themes, m_keys, m_uploads, m_studio)
    , m_newSlides(designs, m_uploads)
    , m_smartDiagrams(designs, m_keys, m_uploads, m_painters)
    , m_styleCloning(dataFolder, designs.folder() + "/bare-theme.pptx", m_uploads, m_painters)
    , m_summaries(designs, m_keys, m_uploads, m_studio)
    , m_decks({designs, m_themes, m_colorSchemes, m_fontGroups}, m_uploads, m_painters)
{
    m_designs.addRoutes(m_routes, m_keys, m_painters);
    m_themes.addRoutes(m_routes);
    m_animations.addRoutes(m_routes);
    addTipsRoute(m_routes, designs.folder());
    addCarouselRoute(m_routes, m_designs);
    addVideoCoverRoute(m_routes);
    addTableUnitsRoute(m_routes, designs.folder());
    addOneClickRoutes(m_routes, m_keys, m_themes);
    addColorSchemeRoutes(m_routes, dataFolder, m_colorSchemes);
    addChatSchemeRoutes(m_routes, m_colorSchemes, m_fontGroups, m_themes);
    addFontRoutes(m_routes, m_keys, m_themes, m_fontGroups);
    m_uploads.addRoutes(m_routes);
    m_recognition.addRoutes(m_routes);
    m_matching.addRoutes(m_routes);
    m_singleSlide.addRoutes(m_routes, m_recommendations);
    m_newSlides.addRoutes(m_routes);
    m_smartDiagrams.addRoutes(m_routes, m_recommendations);
    m_styleCloning.addRoutes(m_routes);
    addDeckMatchingRoutes(m_routes, designs);
    addLayoutMatchingRoutes(m_routes, designs);
    addThemeLists(m_recommendations, m_themes, m_keys);
    addLookRoutes(m_routes, m_designs, m_themes);
    m_recommendations.addRoutes(m_routes);
    m_assistant.addRoutes(m_routes);
    m_summaries.addRoutes(m_routes);
    m_decks.addRoutes(m_routes);
    addProfessionRoute(m_routes);
    addSurveyRoutes(m_routes, dataFolder);
    addOwnSchemeRoutes(m_routes, dataFolder);
    addButtonLookRoute(m_routes, dataFolder);
    addClassifierRoutes(m_routes, m_keys, m_uploads);
    addVisionRoutes(m_routes, m_keys, m_uploads);
    addSceneDiagramRoutes(m_routes, m_keys, m_designs, m_animations);
    addTextboxStyleRoutes(m_routes, m_keys, m_designs);
    addTextAdditionRoutes(m_routes, m_keys, designs.folder());
    m_routes.below("GET", "/alveo/resources/",
                   [](auto& request) { return page("/beautifypando/hierarchies/" + request.path.section('/', -1)); });
    m_routes.on("POST", "/standin/signin", [this](auto& request) { return signIn(request); });
    m_routes.on("GET", "/quarxv6internet/infos.ads", [](auto&) { return jsonReply({}, 204); }); // nobody counts events
    for (const char* path : {"/feedback/front", "/feedback/pc"})
        m_routes.on("GET", path, [](auto&) { return page("/beautifypando/feedback/front.html"); });
    for (const char* path : {"/policies/privacy/QUARX-AI", "/policies/privacy/Quarx-AI"})
        m_routes.on("GET", path, [](auto&) { return page("/beautifypando/privacy/assistant.html"); });
    m_routes.on("GET", "/v/8uo3B",
                [](auto&) { return page("/beautifypando/pomra-beautifypando/v1/smartanim/help.html"); });
    m_routes.below("GET", "/beautifypando/", [](auto& request) { return page(request.path); });
    // The pages of these addresses lie in folders of the same names, and take the kit from "/beautifypando/common/".
    for (const char* start : {"/pomra-", "/project/", "/single/"})
        m_routes.below("GET", start, [](auto& request) { return page("/beautifypando" + request.path); });
}

HttpReply Service::answer(const HttpRequest& request)
{
    if (!isForThisMachine(request))
        return jsonReply({{"msg", "only for requests from this machine"}}, 403);
    if (!isFromOwnPage(request))
        return jsonReply({{"msg", "only for this service's own pages"}}, 403);
    if (m_isTested && request.path == "/standin/seen")
        return jsonReply({{"requests", seenBelow(request.query.queryItemValue("path", QUrl::FullyDecoded))}});
    if (m_isTested && request.path == "/standin/next") {
        const QJsonObject wish = request.json();
        if (request.method != "POST" || wish["path"].toString().isEmpty())
            return jsonReply({{"msg", "a path is needed"}}, 400);
        m_next[wish["path"].toString()].append(wish);
        return jsonReply({});
    }

    if (m_isTested)
        remember(request);
    std::optional<QJsonObject> wish;
    if (auto wishes = m_next.find(request.path); wishes != m_next.end()) {
        wish = wishes->takeFirst();
        if (wishes->isEmpty())
            m_next.erase(wishes);
    }
    const auto finished = [headers = request.headers, wish](HttpReply reply) {
        for (const QByteArray name : {"X-Request-Id", "quarx-pomra-request-id"})
            if (const QByteArray id = headers.value(name.toLower()); !id.isEmpty())
                reply.headers.insert(name, id);
        if (wish)
            bend(reply, *wish);
        return reply;
    };
    HttpReply reply = m_routes.answer(request);
    if (!reply.later)
        return finished(reply);
    reply.later = [work = reply.later, finished](const ReplyLater& done) {
        work([=](const HttpReply& made) {
            const HttpReply late = finished(made);
            QTimer::singleShot(late.delay, [=] { done(late); });
        });
    };
    return reply;
}

// Tests ask again and again until a request has come: all of them, with their pictures, would keep both sides busy.
QJsonArray Service::seenBelow(const QString& path) const
{
    QJsonArray requests;
    for (const QJsonValue request : m_seen)
        if (request["path"].toString().startsWith(path))
            requests.append(request);
    return requests;
}

void Service::remember(const HttpRequest& request)
{
    const std::optional<Block> block = openBlock(request.body, m_keys);
    const bool isText = request.body.startsWith('{') || request.body.startsWith('[');
    const QByteArray body = block ? block->payload : isText ? request.body : QByteArray();
    QJsonObject headers;
    for (auto it = request.headers.begin(); it != request.headers.end(); ++it)
        headers.insert(QString::fromLatin1(it.key()), QString::fromUtf8(it.value()));
    m_seen.append(QJsonObject{{"method", QString::fromLatin1(request.method)},
                              {"path", request.path},
                              {"query", request.query.toString()},
                              {"headers", headers},
                              {"size", request.body.size()},
                              {"body", QString::fromUtf8(body.left(seenBodyLimit))}});
    if (m_seen.size() > seenLimit)
        m_seen.removeFirst();
}

// Any name signs in; the same name is the same person.
HttpReply Service::signIn(const HttpRequest& request) const
{
    const QString user = request.json()["user"].toString().trimmed();
    if (user.isEmpty())
        return jsonReply({{"msg", "user: a name is needed"}}, 400);
    const QByteArray secret = hmacSha256(m_keys.text("digest"), user.toUtf8()).toHex();
    const quint32 id = 100000 + secret.left(7).toUInt(nullptr, 16);
    const QString token = QString::fromLatin1(secret.mid(16, 32));
    return jsonReply(
        {{"userId", QString::number(id)},
         {"cookie", "sid=" + token},
         {"token", token},
         {"memberships", QJsonObject{{"designs", QDate::currentDate().addYears(1).toString(Qt::ISODate)}}}});
}
