/*
 * Offers new looks, layouts, colours and fonts for an uploaded deck, and applies what was picked.
 * Options reads the deck, ranks the offers by its theme, subject and brightness and has its slides
 * painted; asked about one slide, it lists designs for that slide instead. Apply turns the request
 * into a DeckOrder, lets the studio carry it out and keeps the result as a new upload. Both check
 * the request at once but leave painting and changing to a later reply, so whatever these steps
 * use is copied into them.
 */
#include "service/endpoints/deck/decks.h"

#include "service/http/answers.h"
#include "service/matching/choice.h"
#include "service/reading/recognition.h"
#include "service/reading/texts/scenes.h"
#include "service/schemes/colorcatalogue.h"
#include "service/store/fontgroups.h"
#include "service/store/themes.h"

#include <algorithm>

namespace
{

constexpr int pictureWidth = 800; // pixels
// A request must name this many colours or none.
constexpr int schemeSize = 12;
constexpr int designsForOneSlide = 12;
// Font names come from the request and are cut to this length.
constexpr int longestFace = 100;

const QString path = "/proxy/orvik/api/easy/pandov3/multi/deck/";

// Ways to arrange a deck's texts, each with what it likes best and a design that shows it.
struct DeckLayout {
    // What a request sends as "layout".
    QString name;
    // The arrangement whose thumbnail stands for the layout, which need not be among those it
    // prefers.
    QString sample;
    // Goes into the order as it is. Empty for "mixed", which changes the layout without a
    // preference.
    QStringList arrangements;
};
const QVector<DeckLayout>& layouts()
{
    // Built once and handed out by reference, so that orderOf can compare a found position with
    // the end of the same list.
    static const QVector<DeckLayout> all{{"mixed", "steps", {}},
                                         {"cards", "cards", {"cards", "tiles", "grid", "card"}},
                                         {"lines", "rows", {"rows", "bands", "ruled", "labels"}},
                                         {"columns", "columns", {"columns", "numbers", "steps", "two-columns"}}};
    return all;
}

// What the deck is about and how it looks, by which everything is ranked that it is offered.
struct Deck {
    // One entry per slide, in their order. Options relies on this when it joins them with the
    // painted pictures.
    QStringList types; // of its slides
    QString screen = "16:9";
    QString scene = sceneOf({});
    bool isDark = false;
    Theme theme;

    Deck() = default; // without slides
    // Needs a file that it may change, because reading a slide means selecting it first.
    // Afterwards the last slide is still selected.
    explicit Deck(SlideFile& file)
        : screen(screenOf(file.size()))
        , theme(file)
    {
        const Neighbours neighbours(file);
        QStringList words;
        int dark = 0;
        for (int i = 0; i < file.slides().size(); ++i) {
            file.select(i);
            SlideContent slide = readSlide(file);
            // The slide is told about its neighbours before it is recognised, so that recognise
            // can take them into account.
            neighbours.tell(slide);
            types.append(recognise(slide).type);
            for (const SlideShape& shape : slide.shapes)
                words.append(shape.text());
            // Each slide votes for dark or light. With two of each the sum is 0 and the deck
            // counts as light.
            dark += slide.isDark() ? 1 : -1;
        }
        scene = sceneOf(words.join(' ').toLower());
        isDark = dark > 0;
    }
};

// Shows what a look has to offer, kind by kind: the first design of each arrangement, and at most
// six arrangements for a kind. The kinds are listed in the order in which a deck uses them, and
// the pages come out in that order.
QJsonArray pagesOf(const HttpRequest& request, const Designs& designs, const QString& look, const QString& screen)
{
    static const QStringList kinds{"title", "contents", "sectionTitle", "text", "endPage"};
    constexpr int mostOfKind = 6;
    QJsonArray pages;
    for (const QString& kind : kinds) {
        QStringList arrangements;
        for (const Design& design : designs.all()) {
            // Text pages count just when they are headed or take a picture.
            const bool isPage = design.look == look && design.screen == screen && design.kind == kind && !design.own &&
                                (kind != "text" || design.holds == "headed" || design.takes == "picture");
            // Contents and text pages come for various numbers of items, and those for four stand
            // for the rest. Pages that take something, such as a picture, are let through whatever
            // their number.
            if (!isPage || arrangements.contains(design.arrangement) || arrangements.size() == mostOfKind ||
                (kind != "title" && kind != "endPage" && kind != "sectionTitle" && design.items != 4 &&
                 design.takes.isEmpty()))
                continue;
            arrangements += design.arrangement;
            pages.append(QJsonObject{{"id", design.id},
                                     {"type", kind},
                                     {"arrangement", design.arrangement},
                                     {"thumbUrl", Designs::address(request, design.thumbnail)}});
        }
    }
    return pages;
}

// Orders the themes for a deck without dropping any. The pointers lead into the theme store, so
// they are good for as long as that stays unchanged.
QVector<const DeckTheme*> ranked(const Themes& themes, const QString& scene, bool isDark)
{
    QVector<const DeckTheme*> order;
    for (const DeckTheme& theme : themes.all())
        order.append(&theme);
    std::ranges::stable_sort(order, {}, [&](const DeckTheme* theme) {
        const int place = theme->scenes.indexOf(scene);
        // False sorts before true, so equal brightness counts first, then whether the theme names
        // the scene, then how early. The middle value is needed because a scene that isn't found
        // has place -1, which would otherwise come before 0. For a dark deck, a dark theme without
        // the scene still precedes a light one that names it first.
        return std::tuple(theme->isDark != isDark, place < 0, place);
    });
    return order;
}

// A theme that is named for its look shows it in its own colours.
QJsonArray looksFor(const HttpRequest& request, const Designs& designs, const QVector<const DeckTheme*>& themes,
                    const QString& screen)
{
    QJsonArray looks;
    for (const DeckTheme* theme : themes) {
        // The cover may have any shape, as just its number is used. The pages are chosen by the
        // deck's shape.
        const auto cover = std::ranges::find_if(designs.all(), [&](const Design& design) {
            return design.look == theme->look && design.kind == QLatin1String("title");
        });
        if (theme->name == theme->look && cover != designs.all().end())
            looks.append(QJsonObject{{"name", theme->look},
                                     {"tdx", cover->number},
                                     {"dark", theme->isDark},
                                     {"color", theme->colorTag},
                                     {"styles", QJsonArray::fromStringList(theme->styles)},
                                     {"scenes", QJsonArray::fromStringList(theme->scenes)},
                                     {"colors", QJsonArray::fromStringList(theme->colors)},
                                     {"pages", pagesOf(request, designs, theme->look, screen)}});
    }
    return looks;
}

QJsonArray layoutsFor(const HttpRequest& request, const Designs& designs, const QString& screen)
{
    QJsonArray offers;
    // The first design for three items in the sample arrangement pictures the layout, and the
    // break keeps it to one offer. A layout without such a design in this shape isn't offered.
    for (const DeckLayout& layout : layouts())
        for (const Design& design : designs.all())
            if (design.own && design.screen == screen && design.arrangement == layout.sample && design.items == 3) {
                offers.append(
                    QJsonObject{{"name", layout.name}, {"thumbUrl", Designs::address(request, design.thumbnail)}});
                break;
            }
    return offers;
}

QJsonArray colorsFor(const ColorCatalogue& catalogue, const QStringList& present)
{
    QJsonArray schemes;
    for (const ColorScheme* scheme : catalogue.forDeck(present, 0))
        schemes.append(scheme->record());
    return schemes;
}

// Those that every machine has installed.
QJsonArray fontsFor(const HttpRequest& request, const Themes& themes, const FontGroups& groups, const Theme& present)
{
    QJsonArray pairs;
    // The two names are the theme's placeholders for the Latin fonts of headings and of body text;
    // groups are ordered with the fonts behind them in mind. A single face that has to be fetched
    // rules out its whole group.
    for (const FontGroup* group : groups.forDeck(present.face("+mj-lt"), present.face("+mn-lt")))
        if (std::ranges::none_of(group->faces, [&](auto& face) { return themes.fetchedFont(face) != nullptr; }))
            pairs.append(QJsonObject{{"id", group->id},
                                     {"names", QJsonObject{{"en", group->name}, {"zh", group->chineseName}}},
                                     {"fonts", QJsonArray::fromStringList(group->faces)},
                                     {"card", Designs::address(request, group->card)}});
    return pairs;
}

QJsonObject choicesFor(const HttpRequest& request, const Decks::Choices& choices, const Deck& deck)
{
    QStringList present;
    // The theme writes "#1f4e79"; the catalogue is asked with "1F4E79".
    for (const QString& color : deck.theme.scheme())
        present += color.mid(1).toUpper();
    return {{"layouts", layoutsFor(request, choices.designs, deck.screen)},
            {"looks", looksFor(request, choices.designs, ranked(choices.themes, deck.scene, deck.isDark), deck.screen)},
            {"colors", colorsFor(choices.colors, present)},
            {"fonts", fontsFor(request, choices.themes, choices.fonts, deck.theme)}};
}

// Nothing when the request asks for something that there isn't.
std::optional<DeckOrder> orderOf(const QJsonObject& body, const Designs& designs, const SlideFile& deck)
{
    // Checks layout, look, colours, fonts and single picks in turn. What the request leaves out
    // stays at the order's defaults; an unknown layout, look or design gives up the whole order,
    // so that nothing is applied in part. The deck's bytes aren't filled in here, which is up to
    // the caller.
    DeckOrder order;
    if (const QString name = body["layout"].toString(); !name.isEmpty()) {
        const auto layout = std::ranges::find(layouts(), name, &DeckLayout::name);
        if (layout == layouts().end())
            return {};
        order.changesLayout = true;
        order.arrangements = layout->arrangements;
    }
    order.look = body["skin"].toString();
    const auto hasLook = [&](const Design& design) { return design.look == order.look && !design.own; };
    // An empty name passes, as it asks for no other look.
    if (!order.look.isEmpty() && !std::ranges::any_of(designs.all(), hasLook))
        return {};
    // Colours may come with or without the hash. One that can't be read is skipped, which makes
    // the count below wrong: eleven good ones out of twelve are refused.
    for (const QJsonValue color : body["color"].toArray())
        if (const QColor value('#' + color.toString().remove('#')); value.isValid())
            order.colors.append(value.name());
    if (!order.colors.isEmpty() && order.colors.size() != schemeSize)
        return {};
    const QJsonArray faces = body["font"].toArray();
    const auto face = [&](int use) { return faces.at(use).toString().left(longestFace); };
    // The order needs the faces in another sequence than the request: A, B, C, D becomes C, A, D,
    // B. A position that the request doesn't fill yields an empty name.
    order.fonts = {face(2), face(0), face(3), face(1)};
    for (const QJsonValue pick : body["slides"].toArray()) {
        // A missing index becomes -1 and is refused below, instead of passing for the first slide.
        const int index = pick["index"].toInt(-1);
        // The design is looked up in the deck's own shape, so the id of a design in the other one
        // isn't enough.
        const Design* design = designs.bySlideId(pick["sid"].toString(), screenOf(deck.size()));
        if (index < 0 || index >= deck.slides().size() || !design)
            return {};
        order.picks.insert(index, design);
    }
    order.pictureWidth = pictureWidth;
    return order;
}

} // namespace

Decks::Decks(const Choices& choices, Uploads& uploads, Painters& painters)
    : m_choices(choices)
    , m_uploads(uploads)
    , m_painters(painters)
    , m_studio(choices.designs, painters)
{
}

void Decks::addRoutes(Routes& routes)
{
    // The handlers hold this object's address, so it must outlive the routes and not be moved.
    routes.on("POST", path + "options", [this](auto& request) { return options(request); });
    routes.on("POST", path + "apply", [this](auto& request) { return apply(request); });
}

QString Decks::keepPicture(const HttpRequest& request, const QString& key, int slide, const QImage& picture)
{
    // Slides are counted from 0 here and from 1 in the store.
    return Uploads::address(request, m_uploads.keepPicture(key, picture, picture.size(), slide + 1));
}

// Three requests in one: without a key it offers choices for an empty deck, with a "slide" it
// offers designs for that slide, and otherwise it describes the whole deck with pictures.
HttpReply Decks::options(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    const QString key = body["objectKey"].toString();
    if (key.isEmpty()) // a presentation without slides isn't uploaded
        return resultReply(choicesFor(request, m_choices, Deck()));
    // An upload that is gone turns into empty bytes, so it ends in the same failure as a file that
    // can't be read.
    const QByteArray bytes = m_uploads.object(key).value_or("");
    std::optional<SlideFile> file = SlideFile::open(bytes);
    if (!file || file->size().isEmpty())
        return resultFailure("objectKey: no readable presentation, or it has expired");
    if (body.contains("slide")) {
        const int slide = body["slide"].toInt(-1);
        const std::optional<DeckOrder> order = orderOf(body, m_choices.designs, *file);
        if (!order || slide < 0 || slide >= file->slides().size())
            return resultFailure("slide: no such slide or look");
        // The slide's number isn't passed on. The selection in the file is what tells slideOptions
        // which slide is meant.
        file->select(slide);
        return slideOptions(request, *order, *file);
    }

    const Deck deck(*file);
    QJsonObject answer = choicesFor(request, m_choices, deck);
    HttpReply reply;
    // Painting ends after this method has returned, so everything is captured by value. The inner
    // function is mutable because it adds the slides to its own copy of the answer.
    reply.later = [=, this](const ReplyLater& done) {
        m_painters.paint(bytes, pictureWidth, [=, this](const QVector<PaintedSlide>& painted) mutable {
            // Pictures and types are joined by index below, so their numbers must agree.
            if (painted.size() != deck.types.size())
                return done(resultFailure("objectKey: the slides can't be painted"));
            QJsonArray slides;
            for (int i = 0; i < painted.size(); ++i)
                slides.append(QJsonObject{{"type", deck.types[i]},
                                          {"picture", keepPicture(request, key, i, painted[i].picture)}});
            answer.insert("slides", slides);
            done(resultReply(answer));
        });
    };
    return reply;
}

HttpReply Decks::slideOptions(const HttpRequest& request, const DeckOrder& order, const SlideFile& deck) const
{
    QJsonArray designs;
    QStringList arrangements;
    DeckOrder all = order;
    // Designs are wanted here even if the request names no layout. The change is made on a copy,
    // as the order belongs to the caller.
    all.changesLayout = true;
    for (const Design* design : all.designsFor(m_choices.designs, deck, Neighbours(deck))) {
        // The first design of an arrangement stands for it, so the list shows different
        // arrangements and not variants of one, up to the limit.
        if (arrangements.contains(design->arrangement) || designs.size() == designsForOneSlide)
            continue;
        arrangements += design->arrangement;
        designs.append(QJsonObject{{"sid", design->slideId()},
                                   {"arrangement", design->arrangement},
                                   {"thumbUrl", Designs::address(request, design->thumbnail)}});
    }
    return resultReply(QJsonObject{{"designs", designs}});
}

HttpReply Decks::apply(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    const QByteArray bytes = m_uploads.object(body["objectKey"].toString()).value_or("");
    const std::optional<SlideFile> file = SlideFile::open(bytes);
    if (!file || file->size().isEmpty())
        return resultFailure("objectKey: no readable presentation, or it has expired");
    std::optional<DeckOrder> order = orderOf(body, m_choices.designs, *file);
    if (!order)
        return resultFailure("skin, layout, color, slides: no such look, layout, scheme or design");
    // The studio works from these bytes, and orderOf has left them empty.
    order->deck = bytes;

    HttpReply reply;
    // The order is copied because the work outlasts this call. Its picks still point into the
    // design store, which has to stay unchanged until the work is done.
    reply.later = [this, request, order = *order](const ReplyLater& done) {
        m_studio.change(order, [this, request, done](const DeckWork& work) {
            // After a problem nothing is kept. The key is then missing just as when keeping fails,
            // and the message below tells the two apart.
            const std::optional<QString> key =
                work.problem.isEmpty() ? m_uploads.keep(work.file, "deck.pptx") : std::nullopt;
            if (!key)
                return done(resultFailure(work.problem.isEmpty() ? "the deck can't be kept" : work.problem));
            QJsonArray slides;
            // Slides that stayed as they were are left out, so the index is sent along. The
            // pictures are kept under the new deck's key, not under that of the upload it was made
            // from.
            for (int i = 0; i < work.slides.size(); ++i)
                if (const DeckWork::Slide& slide = work.slides[i]; slide.isChanged)
                    slides.append(QJsonObject{{"index", i},
                                              {"sid", slide.design},
                                              {"picture", keepPicture(request, *key, i, slide.picture)}});
            done(resultReply(QJsonObject{{"url", Uploads::address(request, *key)}, {"slides", slides}}));
        });
    };
    return reply;
}
