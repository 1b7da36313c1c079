#include "service/endpoints/slide/singleslide.h"

#include "service/composing/setting/looks.h"
#include "service/http/answers.h"
#include "service/matching/choice.h"
#include "service/reading/recognition.h"
#include "service/secrets/block.h"
#include "service/secrets/codec.h"
#include "service/store/themes.h"

#include <QCryptographicHash>
#include <QTimer>
#include <QUrl>

#include <algorithm>
#include <numeric>

namespace
{

constexpr QSize tileSize(320, 180);
constexpr int mostTiles = 60;
constexpr int designFileType = 66;
constexpr int freeTemplate = 1;
constexpr int textSlideOfThemes = 3; // from 0
constexpr int mostAttempts = 5;
const QString pagePosition = "PC-SINGLE-SLIDE-BEAUTIFY";
const QString deckPosition = "AUTOAIQWMHDYMB2198";
const QString unfitDesign = "4010104";

QString kindOf(const QJsonObject& tree)
{
    static const QHash<QString, QString> kinds{{"pt_title", "title"},
                                               {"pt_contents", "contents"},
                                               {"pt_section_title", "sectionTitle"},
                                               {"pt_end", "endPage"}};
    return kinds.value(tree["root_node"]["page_type"].toString(), "text");
}

SlideContent contentOf(const QByteArray& bytes, const QString& kind)
{
    const std::optional<SlideFile> file = SlideFile::open(bytes);
    SlideContent content = file ? readSlide(*file) : SlideContent();
    content.type = kind;
    return content;
}

bool isEmpty(const SlideContent& content)
{
    return std::none_of(content.shapes.begin(), content.shapes.end(), [](const SlideShape& shape) {
        return shape.hasText() || (shape.kind != SlideShape::Kind::Text && shape.kind != SlideShape::Kind::Line);
    });
}

// A lone headline is often taken for a page of text. In another look it makes a section; in its own there is nothing to
// arrange.
bool isHeadlineAlone(const QByteArray& file)
{
    const Reading reading = recognise(contentOf(file, "text"));
    return !reading.title.isEmpty() && reading.items.isEmpty() && reading.objects.isEmpty();
}

// Slides that one of our looks was laid on are to keep it; all others keep their master.
QString lookOfDeck(const Designs& designs, const SlideContent& content)
{
    const auto ofThatTemplate = [&](const Design& design) { return design.templateId() == content.templateId; };
    const auto found = std::find_if(designs.all().begin(), designs.all().end(), ofThatTemplate);
    return content.templateId.isEmpty() || found == designs.all().end() ? "own" : lookOf(*found);
}

QVector<const Design*> designsOf(const DeckTheme& theme, const QString& kind, int entries)
{
    QVector<const Design*> designs;
    for (const Design& design : theme.designs)
        if (design.kind == kind && (design.items == 0 || design.items == entries))
            designs += &design;
    return designs;
}

QStringList usedTemplates(const QJsonObject& body)
{
    QStringList ids;
    for (const char* list : {"used_slide_tdxs", "used_theme_tdxs"})
        for (const QJsonValue number : body["user_slide_info"][list].toArray())
            ids += "custom" + QString::number(number.toInt());
    return ids;
}

QJsonObject itemOf(const Design& design)
{
    return {{"id", design.id},
            {"rid", QString::number(design.id)},
            {"name", QString("%1 %2 %3").arg(design.look, design.arrangement).arg(design.number)},
            {"resource_key", "beauty_slide"},
            {"file_type", designFileType},
            {"moban_type", freeTemplate},
            {"tag_groups", QJsonArray{}}};
}

} // namespace

SingleSlide::SingleSlide(const Designs& designs, const Themes& themes, const Keys& keys, Uploads& uploads,
                         Studio& studio)
    : m_designs(designs)
    , m_themes(themes)
    , m_keys(keys)
    , m_uploads(uploads)
    , m_studio(studio)
{
}

void SingleSlide::addRoutes(Routes& routes, Recommendations& recommendations)
{
    recommendations.on({"DYMHYLYZYTJ1001", deckPosition, pagePosition},
                       [this](auto& request) { return recommend(request); });
    routes.on("POST", "/beautify/single/v1/preview", [this](auto& request) { return preview(request); });
    routes.on("POST", "/download/beautify/v2/single_ppt/3", [this](auto& request) { return download(request); });
    routes.on("POST", "/download/pre/v2/token/beauty/single_ppt",
              [this](auto& request) { return downloadWithToken(request); });
}

std::optional<SingleSlide::UserSlide> SingleSlide::slideOf(const QJsonValue& wrappedKey, const QJsonValue& sealed) const
{
    const std::optional<QJsonObject> tree = openAiPayload(wrappedKey.toString(), sealed.toString(), m_keys);
    if (!tree)
        return {};
    for (const QJsonValue attachment : (*tree)["attachment"].toArray())
        if (attachment["attachment_format"] == "af_pptx") {
            const QString key = QUrl(attachment["url"].toString()).path().mid(1);
            if (const std::optional<QByteArray> file = m_uploads.object(key); file && SlideFile::open(*file))
                return UserSlide{*file, kindOf(*tree)};
        }
    return {};
}

// --- which designs ---

SingleSlide::Offers SingleSlide::designsFor(const UserSlide& slide, const QJsonObject& body) const
{
    const SlideContent content = contentOf(slide.file, slide.kind);
    if (isEmpty(content))
        return {};
    const Reading reading = recognise(content);
    Wish wish;
    wish.neighbours = usedTemplates(body);
    wish.wantsOwnLook = false;
    QVector<const Design*> inLooks = chooseDesigns(m_designs, content, reading, wish);
    inLooks.erase(std::remove_if(inLooks.begin(), inLooks.end(), [](auto design) { return design->own; }),
                  inLooks.end());
    if (slide.kind != "text") {
        Offers offers(3);
        for (const QJsonValue number : body["user_slide_info"]["used_theme_tdxs"].toArray())
            if (const DeckTheme* theme = m_themes.byId(number.toInt());
                theme && content.templateId != "custom" + QString::number(theme->id))
                offers[0] += designsOf(*theme, slide.kind, reading.items.size()).mid(0, 1); // its number stands for all
        for (const Design* design : qAsConst(inLooks))
            offers[wish.neighbours.contains(design->templateId())            ? 0
                   : m_designs.themeOf(*design).isDark() == content.isDark() ? 1
                                                                             : 2] += design;
        return offers;
    }

    // They keep the deck's look unless the user wants another. So it is the arrangements that count; each is named by
    // a design of another look.
    wish.look = lookOfDeck(m_designs, content);
    wish.wantsOwnLook = true;
    QVector<const Design*> arrangements = chooseDesigns(m_designs, content, reading, wish);
    if (arrangements.isEmpty() && body["position"] == pagePosition)
        arrangements = inLooks; // there he can choose
    QVector<const Design*> chosen;
    QSet<QString> seen;
    QHash<QString, int> looks;
    for (const Design* design : qAsConst(arrangements)) {
        if (seen.contains(design->arrangement))
            continue;
        seen += design->arrangement;
        if (body["position"] == deckPosition) { // by the same name neighbours know that they would look alike
            chosen += design;
            continue;
        }
        const Design* best = design;
        for (const Design* other : qAsConst(inLooks))
            if (other->arrangement == design->arrangement &&
                (best == design || looks.value(other->look) < looks.value(best->look)))
                best = other;
        ++looks[best->look];
        chosen += best;
    }
    return {chosen};
}

// The best of each, as far as it is worth trying.
QVector<const Design*> SingleSlide::arrangementsFor(const UserSlide& slide, const QString& look) const
{
    const SlideContent content = contentOf(slide.file, slide.kind);
    Wish wish;
    wish.look = look;
    return chooseDesigns(m_designs, content, recognise(content), wish).mid(0, mostAttempts);
}

// The same arrangement for the look that the slide has. Null when there is none.
const Design* SingleSlide::variantOf(const Design* design, const UserSlide& slide) const
{
    const SlideContent content = contentOf(slide.file, slide.kind);
    const QString look = lookOfDeck(m_designs, content);
    const auto isIt = [&](const Design& other) {
        return lookOf(other) == look && other.arrangement == design->arrangement && other.kind == design->kind &&
               other.items == design->items && other.screen == design->screen;
    };
    const auto found = std::find_if(m_designs.all().begin(), m_designs.all().end(), isIt);
    return found == m_designs.all().end() ? nullptr : &*found;
}

// --- the finished slide ---

void SingleSlide::make(UserSlide slide, const Wanted& wanted, const Done& done)
{
    if (slide.kind == "text" && !wanted.inDecksLook && isHeadlineAlone(slide.file))
        slide.kind = "sectionTitle";
    QCryptographicHash hash(QCryptographicHash::Md5);
    hash.addData(slide.file);
    hash.addData(QString("%1 %2 %3").arg(slide.kind).arg(wanted.design).arg(wanted.inDecksLook).toUtf8());
    const QByteArray name = hash.result();
    if (const Made* known = m_made[name]; known && (known->file.isEmpty() || m_uploads.object(known->file)))
        return QTimer::singleShot(0, [done, made = *known] { done(made); });
    QVector<Done>& waiting = m_underWay[name];
    waiting += done;
    if (waiting.size() > 1)
        return;

    const auto end = [this, name](const Made& made) {
        m_made.insert(name, new Made(made));
        for (const Done& one : m_underWay.take(name))
            one(made);
    };
    if (const DeckTheme* theme = m_themes.byId(wanted.design))
        return makeInTheme(slide, *theme, end);
    const Design* design = m_designs.byId(wanted.design);
    if (design && wanted.inDecksLook)
        design = variantOf(design, slide);
    compose(slide, design ? QVector<const Design*>{design} : QVector<const Design*>(), end);
}

// The theme has covers and contents of its own. For all else the slide moves to its master and gets an arrangement
// there.
void SingleSlide::makeInTheme(UserSlide slide, const DeckTheme& theme, const Done& end)
{
    QStringList fonts = theme.fonts;
    fonts.removeDuplicates();
    const Done endWithFonts = [end, fonts](Made made) {
        made.fonts = fonts;
        end(made);
    };
    const int entries = recognise(contentOf(slide.file, slide.kind)).items.size();
    if (const auto designs = designsOf(theme, slide.kind, entries); !designs.isEmpty())
        return compose(slide, designs, endWithFonts);

    std::optional<SlideFile> file = SlideFile::open(slide.file);
    Design whole;
    whole.file = theme.file.name;
    std::optional<SlideFile> model = SlideFile::open(m_designs.contentOf(whole));
    if (!file || !model || model->slides().size() <= textSlideOfThemes)
        return compose(slide, {}, endWithFonts);
    model->select(textSlideOfThemes);
    standOn(*file, *model);
    slide.file = file->save();
    compose(slide, arrangementsFor(slide, "own"), endWithFonts);
}

void SingleSlide::compose(const UserSlide& slide, QVector<const Design*> designs, const Done& end)
{
    if (designs.isEmpty())
        return QTimer::singleShot(0, [end] { end({}); });
    Order order;
    order.slide = slide.file;
    order.kind = slide.kind;
    order.changesVisibly = true;
    order.design = designs.takeFirst();
    m_studio.compose(order, [=, this](const Work& work) {
        const std::optional<QString> key =
            work.outcome == Work::Done ? m_uploads.keep(work.file, "slide.pptx") : std::nullopt;
        if (!key)
            return compose(slide, designs, end);
        m_uploads.keepPicture(*key, work.picture, tileSize);
        end({*key, {}});
    });
}

QJsonArray SingleSlide::fontFiles(const HttpRequest& request, const QStringList& names) const
{
    QJsonArray files;
    for (const QString& name : names)
        if (const FetchedFont* font = m_themes.fetchedFont(name))
            files.append(QJsonObject{{"resource_name", font->name},
                                     {"mb_id", QString::number(font->id)},
                                     {"rid", QString::number(font->id)},
                                     {"md5", font->bare.md5},
                                     {"file_size", font->bare.size},
                                     {"storage_url", Designs::address(request, font->bare.name)}});
    return files;
}

// --- requests ---

// One click takes one of the first without a look at it. So these are known to succeed, and are all of one group.
HttpReply SingleSlide::recommend(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    std::optional<UserSlide> slide = slideOf(body["token"], body["encrypt_data"]);
    if (!slide)
        return resultFailure("encrypt_data: no slide that was uploaded here");
    const bool isSection = body["position"] != pagePosition && slide->kind == "text" && isHeadlineAlone(slide->file);
    if (isSection)
        slide->kind = "sectionTitle";
    const int limit = std::clamp(body["limit"].toInt(3), 1, mostTiles);
    const Offers offers = designsFor(*slide, body);
    const auto answer = [isSection](const QVector<const Design*>& chosen) {
        QJsonArray items;
        for (const Design* design : chosen) {
            QJsonObject item = itemOf(*design);
            if (isSection) // clients keep the deck's look of what they take for a page of text
                item.insert("follow_user_layout", false);
            items.append(item);
        }
        const QJsonObject key{{"mk_key", QString::fromLatin1(makeRandomText(32))}};
        return resultReply(QJsonObject{{"items", items}, {"transmitted_data", key}});
    };
    if (body["position"] == pagePosition)
        return answer(std::accumulate(offers.begin(), offers.end(), QVector<const Design*>()).mid(0, limit));
    HttpReply reply;
    reply.later = [=, this](const ReplyLater& done) {
        findFitting(*slide, offers, limit, [=](auto& fitting) { done(answer(fitting)); });
    };
    return reply;
}

// Of the first group with any that take the slide, so many at most.
void SingleSlide::findFitting(const UserSlide& slide, Offers offers, int limit,
                              const std::function<void(const QVector<const Design*>&)>& done)
{
    if (offers.isEmpty())
        return QTimer::singleShot(0, [done] { done({}); });
    const QVector<const Design*> designs = offers.takeFirst();
    struct Search {
        QMap<int, const Design*> fitting; // by their place among the designs
        int next = 0;
        int open = 0;
        std::function<void()> step;
    };
    const auto search = std::make_shared<Search>();
    search->step = [=, this, search = search.get(), alive = std::weak_ptr(search)] {
        while (search->fitting.size() + search->open < limit && search->next < designs.size()) {
            const int place = search->next++;
            ++search->open;
            make(slide, {designs[place]->id, slide.kind == "text"}, [=, held = alive.lock()](const Made& made) {
                --held->open;
                if (!made.file.isEmpty())
                    held->fitting.insert(place, designs[place]);
                held->step();
            });
        }
        if (search->open > 0)
            return;
        if (search->fitting.isEmpty())
            findFitting(slide, offers, limit, done);
        else
            done(search->fitting.values().toVector());
    };
    search->step();
}

HttpReply SingleSlide::preview(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    const std::optional<UserSlide> slide = slideOf(body["encrypted_aes_key"], body["encrypted_slide"]);
    if (!slide)
        return resultFailure("encrypted_slide: no slide that was uploaded here");
    const QVector<QVariant> ids = body["template_sids"].toArray().toVariantList().toVector().mid(0, mostTiles);
    if (ids.isEmpty())
        return resultReply(QJsonObject{{"items", QJsonArray()}});

    HttpReply reply;
    reply.later = [=, this](const ReplyLater& done) {
        const auto made = std::make_shared<QMap<int, QString>>();
        for (int place = 0; place < ids.size(); ++place)
            make(*slide, {ids[place].toInt(), body["follow_user_layout"].toBool()}, [=](const Made& one) {
                made->insert(place, one.file);
                if (made->size() < ids.size())
                    return;
                QJsonArray items;
                for (int i = 0; i < ids.size(); ++i)
                    if (const QString file = made->value(i); !file.isEmpty()) {
                        const QString picture = Uploads::address(request, file);
                        const QString size = QString("/%1X%2.jpg").arg(tileSize.width()).arg(tileSize.height());
                        items.append(QJsonObject{
                            {"id", ids[i].toInt()}, {"thumb_url", picture + size}, {"picture_url", picture}});
                    }
                done(resultReply(QJsonObject{{"items", items}}));
            });
    };
    return reply;
}

HttpReply SingleSlide::download(const HttpRequest& request)
{
    const QJsonObject business = request.json()["beauty_business"].toObject();
    const std::optional<UserSlide> slide = slideOf(business["encrypted_aes_key"], business["encrypted_slide"]);
    if (!slide)
        return resultFailure("beauty_business: no slide that was uploaded here");
    // A slide that has its theme already keeps it.
    const bool inDecksLook =
        business["follow_user_layout"].toBool() || business["theme_mb_id"].toVariant().toInt() != 0;
    const Wanted wanted{business["template_sid"].toVariant().toInt(), inDecksLook};
    HttpReply reply;
    reply.later = [=, this](const ReplyLater& done) {
        make(*slide, wanted, [=, this](const Made& made) {
            if (made.file.isEmpty())
                return done(resultReply(QJsonObject{{"file_url", ""}, {"third_err_code", unfitDesign}}));
            done(resultReply(QJsonObject{{"file_url", Uploads::address(request, made.file)},
                                         {"rely_file_list", fontFiles(request, made.fonts)}}));
        });
    };
    return reply;
}

HttpReply SingleSlide::downloadWithToken(const HttpRequest& request)
{
    QJsonObject body = request.json();
    const QByteArray token = QByteArray::fromBase64(body.take("token").toString().toLatin1());
    const std::optional<QByteArray> text = decryptAesEcb(m_keys.text("ecb"), token);
    if (!text || body.isEmpty() || QJsonDocument::fromJson(*text).object() != body)
        return resultFailure("token: not that of this request");
    return download(request);
}
