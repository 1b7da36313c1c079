#include "zenpando/beautify/apply/memory/colours/speaking/content_colors.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/deck_colors.h"
#include "zenpando/beautify/apply/memory/colours/drawings/scenes.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/tellings.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/huecolormap.h"
#include "zenpando/theme/colour/match/diagramcolorconfig.h"

#include "host/document/designelements.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <QColor>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Telling;
using colored::Thing;

namespace
{

// What has the colours of the page turns with it, and so does a white or light grey paper.
bool isContent(const std::optional<Paint>& paint)
{
    constexpr double paper = 0.85;
    return paint && !paint->isOfPage &&
           (chromaOf(paint->color) >= colored::leastTint || QColor(paint->color).lightnessF() < paper);
}

// In a colour of the page that isn't grey, told apart from others like it: the third of four arrows. Longer names have
// made some boxes in this colour larger.
bool isAmongContent(const Thing& thing, const std::vector<Thing>& things)
{
    const auto isToldApart = [&](const Thing& one) {
        return std::ranges::any_of(things, [&](const Thing& other) {
            return isContent(other.fill) && !colored::isPale(other.fill->color) && one.isLike(other);
        });
    };
    const auto isOneBoxOfSeveral = [&](const Thing& other) {
        return !other.isOfTable() && other.fill && other.fill->color == thing.fill->color &&
               !thing.text.trimmed().isEmpty() && !other.text.trimmed().isEmpty() && isToldApart(other);
    };
    return !thing.isOfTable() && thing.fill && thing.fill->isOfPage && !colored::isPale(thing.fill->color) &&
           (isToldApart(thing) || std::ranges::any_of(things, isOneBoxOfSeveral));
}

// The page's own ground, what stands alike on the slides around or is art by its record, and diagrams that follow the
// theme by theirs.
bool isDress(const Thing& thing, _Slide& slide, LikeShapes& likes)
{
    constexpr double most = 0.7; // of the page
    const QSizeF page = slide.size();
    Shape* shape = slide.shapes().findById(thing.place.first);
    return !shape || thing.frame.width() * thing.frame.height() > most * page.width() * page.height() ||
           likes.countFor(*shape).slides > 1 || isDesignElement(*shape) || hasColorMatchValue(*shape);
}

// Of a thing that stands out from the page, but for grey lines. Pale panels on a light one lie behind what is told
// apart.
std::optional<QRgb> tellingColorOf(const Thing& thing, bool isOnDark)
{
    const std::optional<Paint>& paint = mainPaintOf(thing);
    return paint && (isOnDark || !colored::isPale(paint->color)) ? std::optional(paint->color) : std::nullopt;
}

// Headings and texts lie on it. Such cards are dressed like the deck.
bool isCard(const Thing& thing, const std::vector<Thing>& things)
{
    return thing.text.trimmed().isEmpty() && std::ranges::count_if(things, [&](const Thing& other) {
                                                 return !other.ground && !other.words.empty() &&
                                                        other.isCaptionOf(thing);
                                             }) > 1;
}

// Bare parts in one colour that run into one another, as a cross or a hand has them.
bool haveSilhouette(const std::vector<Thing>& content)
{
    const auto isPartWith = [](const Thing& one, const Thing& other) {
        const QRectF common = one.frame & other.frame;
        return one.fill && other.fill && one.fill->color == other.fill->color && !common.isEmpty() &&
               common != one.frame && common != other.frame && !one.isLike(other) && one.text.trimmed().isEmpty() &&
               other.text.trimmed().isEmpty();
    };
    return std::ranges::any_of(content, [&](const Thing& one) {
        return one.fill && isColored(one.fill->color) &&
               std::ranges::any_of(content, [&](const Thing& other) { return isPartWith(one, other); });
    });
}

// Of those that have nothing but words.
std::vector<QRgb> colorsOfWords(const std::vector<Thing>& things)
{
    std::vector<QRgb> colors;
    for (const Thing& thing : things)
        for (const TextRun& run : thing.words)
            if (const std::optional<QRgb> color = colored::pickedColorOf(run);
                color && !thing.ground && !thing.isOfTable())
                colors.push_back(*color);
    return colors;
}

bool isThemed(_Slide& slide)
{
    return getAppliedThemeTemplateId(&slide) != 0 || slide.master()->tags().contains(recoloredCopy);
}

enum class Given { Without, Too };

// The accents that a theme has given go with it, or looks tried in turn would leave traces.
std::vector<Thing> contentOf(const std::vector<Thing>& things, _Slide& slide, LikeShapes& likes,
                             const drawing::SchemeColorInterpreter& theme, Given given)
{
    const auto isGiven = [&](const std::optional<Paint>& paint) {
        return given == Given::Without && paint && !paint->isPicked;
    };
    const std::optional<Paint> page = colored::paintOf(pageOfGround(slide).background().item(1)->fill(), theme, 0);
    // Gaps and the grounds of labels turn with the page. A card may differ a little from it, and is seen.
    const auto isOfPage = [&](const std::optional<Paint>& paint, int difference) {
        return page && paint && differenceBetween(paint->color, page->color) <= difference;
    };
    std::vector<Thing> content;
    std::set<std::pair<int, int>> panels;
    for (const Thing* panel : colored::panelsBesideGreyOnes(things, colored::leastTint, colored::Beside::InLine))
        panels.insert(panel->place);
    for (Thing thing : things) {
        if (thing.ground && isOfPage(thing.stroke, colored::same))
            thing.stroke = thing.line = {};
        if (isOfPage(thing.ground, 0) || (!isContent(thing.ground) && !isAmongContent(thing, things)) ||
            isGiven(thing.ground) || panels.contains(thing.place))
            thing.ground = thing.fill = {};
        if (!isContent(thing.stroke) || isGiven(thing.stroke))
            thing.stroke = thing.line = {};
        if (thing.isOfTable() || !(thing.ground || thing.stroke) || isDress(thing, slide, likes))
            continue;
        colored::fixWords(thing.words, theme);
        content.push_back(std::move(thing));
    }
    return content;
}

// With its papers and greys, which others would turn with the page.
std::vector<Thing> partsOf(const std::vector<colored::Things>& scenes, _Slide& slide, LikeShapes& likes,
                           const drawing::SchemeColorInterpreter& theme)
{
    std::vector<Thing> parts;
    for (const colored::Things& scene : scenes)
        for (const Thing* one : scene)
            if ((one->ground || one->stroke) && !isDress(*one, slide, likes)) {
                Thing& part = parts.emplace_back(*one);
                part.fill = part.ground;
                part.line = part.stroke;
                colored::fixWords(part.words, theme);
            }
    return parts;
}

std::vector<Telling> tellingsOf(const std::vector<Thing>& content, const std::vector<Thing>& things, bool isOnDark)
{
    std::vector<Telling> tellings;
    for (const Thing& thing : content)
        if (const std::optional<QRgb> color = tellingColorOf(thing, isOnDark); color && !isCard(thing, things))
            tellings.push_back({&thing, *color});
    return tellings;
}

bool isIn(const std::vector<QRgb>& colors, QRgb color)
{
    return std::ranges::find(colors, color) != colors.end();
}

std::vector<Paint> paintsOf(const std::vector<Telling>& tellings, const std::vector<Thing>& things)
{
    std::vector<Paint> paints;
    for (const Telling& one : tellings)
        paints.push_back(*mainPaintOf(*one.thing));
    for (const Thing& thing : things)
        for (const TextRun& run : thing.words)
            if (const std::optional<QRgb> color = colored::pickedColorOf(run); color && !thing.isOfTable())
                paints.push_back({run.fill, *color, !thing.hasAccents});
    return paints;
}

// Many a curve has its name in a darker shade of its colour. Pale words are made for a dark page.
bool isNameOfLine(const Telling& line, QRgb words, const std::vector<Telling>& tellings)
{
    return !line.thing->ground && !colored::isPale(words) && theme_color::areOfOneFamily(line.color, words) &&
           std::ranges::none_of(tellings, [&](const Telling& other) {
               return other.color != line.color && theme_color::areOfOneFamily(other.color, words);
           });
}

// What has one of these colours, with all that is told apart by it.
bool isToldBy(const std::vector<QRgb>& own, const Thing& thing, const std::vector<Telling>& tellings)
{
    return std::ranges::any_of(
        tellings, [&](const Telling& one) { return isIn(own, one.color) && colored::areOfOneKind(thing, *one.thing); });
}

bool areWordsToldBy(const std::vector<QRgb>& own, const Thing& thing, const std::vector<Thing>& things)
{
    constexpr double nearly = 0.2; // frames are as large as their words need it
    return !thing.isOfTable() && !thing.hasAccents && std::ranges::any_of(things, [&](const Thing& other) {
        return !other.isOfTable() && thing.isLike(other, nearly) &&
               std::ranges::any_of(other.words, [&](const TextRun& run) {
                   const std::optional<QRgb> color = colored::pickedColorOf(run);
                   return color && isIn(own, *color);
               });
    });
}

// Where one of several names keeps its colour, the others keep theirs, and so does what they name in it.
void addNamedBeside(std::vector<QRgb>& own, const std::vector<Telling>& tellings, const std::vector<Thing>& things)
{
    std::vector<QRgb> named;
    for (const Thing& thing : things)
        if (!thing.ground && areWordsToldBy(own, thing, things))
            for (const TextRun& run : thing.words)
                if (const std::optional<QRgb> color = colored::pickedColorOf(run);
                    color && !isIn(own, *color) &&
                    std::ranges::find(tellings, *color, &Telling::color) != tellings.end())
                    named.push_back(*color);
    own.insert(own.end(), named.begin(), named.end());
}

// White things that belong to what keeps its colours: a cloud before a sky, the gaps in the walls of a plan, and its
// floor, which has an edge. Others turn with the page.
void addWhites(colored::Things& kept, const std::vector<Thing>& whites)
{
    constexpr double mostly = 0.5;
    const auto isOnKept = [&](const Thing& white) {
        QVector<QRectF> grounds;
        for (const Thing* one : kept)
            if (one->ground)
                grounds.push_back(one->frame);
        return coveredShare(white.frame, grounds) > mostly;
    };
    const auto isAmong = [&](const Thing& white) {
        const auto holdsIt = [&](const Thing* one) {
            return one->ground && one->place != white.place && colored::holds(*one, white);
        };
        return std::ranges::any_of(kept, holdsIt) || (white.ground && white.stroke && isOnKept(white));
    };
    const auto keep = [&](const Thing& white) {
        std::erase_if(kept, [&](const Thing* one) { return one->place == white.place; });
        kept.push_back(&white);
    };
    colored::Things found, others;
    for (const Thing& white : whites) // from the largest, on which others lie
        if (isAmong(white)) {
            keep(white);
            found.push_back(&white);
        } else {
            others.push_back(&white);
        }
    for (const Thing* white : others)
        if (white->ground && std::ranges::any_of(found, [&](const Thing* one) { return white->isLike(*one); }))
            keep(*white);
}

std::vector<Thing> whitesOf(const std::vector<Thing>& things, _Slide& slide, LikeShapes& likes)
{
    constexpr double lightest = 0.97;
    std::vector<Thing> whites;
    for (Thing thing : things) {
        const std::optional<Paint>& paint = thing.ground ? thing.ground : thing.stroke;
        if (thing.isOfTable() || !paint || !paint->isPicked || QColor(paint->color).lightnessF() < lightest ||
            isDress(thing, slide, likes))
            continue;
        thing.line = thing.stroke;
        whites.push_back(std::move(thing));
    }
    std::ranges::stable_sort(whites, std::greater(),
                             [](const Thing& one) { return one.frame.width() * one.frame.height(); });
    return whites;
}

// The snow of an iceberg and the wood of a pencil: pale, drawn point by point, and seen on the page.
std::vector<Thing> paleFormsOf(const std::vector<Thing>& things, _Slide& slide, LikeShapes& likes,
                               const SlideGrounds& page)
{
    constexpr double darkest = 0.8;
    constexpr int visible = 16; // of 255
    std::vector<Thing> forms;
    for (const Thing& thing : things) {
        if (!thing.isFreeform || !thing.ground || isContent(thing.ground) || !thing.text.trimmed().isEmpty() ||
            QColor(thing.ground->color).lightnessF() < darkest || isDress(thing, slide, likes))
            continue;
        const std::optional<QColor> behind = thing.stroke ? std::nullopt : page.behind(thing.frame);
        if (thing.stroke || (behind && differenceBetween(behind->rgb(), thing.ground->color) >= visible))
            forms.push_back(thing);
    }
    return forms;
}

// Those that go on from other forms. What others lie on is a panel.
void addPaleForms(colored::Things& kept, const std::vector<Thing>& forms)
{
    colored::Things found;
    for (const Thing& form : forms) {
        const auto goesOnFrom = [&](const Thing* other) {
            return other->isFreeform && other->ground && form.frame.adjusted(-1, -1, 1, 1).intersects(other->frame);
        };
        const auto liesOnIt = [&](const Thing* other) {
            return other->ground && other->place != form.place && form.frame.contains(other->frame.center());
        };
        if (std::ranges::any_of(kept, goesOnFrom) && std::ranges::none_of(kept, liesOnIt))
            found.push_back(&form);
    }
    std::erase_if(kept, [&](const Thing* one) { // there for its edge alone
        return std::ranges::find(found, one->place, &Thing::place) != found.end();
    });
    kept.insert(kept.end(), found.begin(), found.end());
}

// A pale band behind the bars of a plan, which cross its edges: a part of the page.
bool isBandBehind(const Thing& band, const colored::Things& others, const SlideGrounds& page)
{
    constexpr float faint = 1.25f;
    const std::optional<QColor> behind = page.behind(band.frame);
    return band.ground && !band.stroke && !band.isFreeform && band.text.trimmed().isEmpty() && behind &&
           colored::isPale(band.ground->color) && drawing::contrast(band.ground->color, behind->rgb()) < faint &&
           std::ranges::none_of(
               others,
               [&](const Thing* other) { return other != &band && other->ground && colored::holds(*other, band); }) &&
           std::ranges::any_of(others, [&](const Thing* other) {
               return other->ground && !colored::isPale(other->ground->color) && other->frame.intersects(band.frame) &&
                      !other->frame.contains(band.frame) && !band.frame.contains(other->frame);
           });
}

// With words on it, by which it is seen. Others like it in a light grey turn dark, too, and have to be told from it.
bool isBlackBox(const Thing& box, const std::vector<Thing>& things)
{
    const auto isLightOne = [&](const Thing& other) {
        return other.ground && !isContent(other.ground) && other.isLike(box);
    };
    return box.ground && colored::isBlack(box.ground->color) && std::ranges::none_of(things, isLightOne) &&
           std::ranges::any_of(things, [&](const Thing& words) {
               return !words.text.trimmed().isEmpty() && (words.place == box.place || words.isCaptionOf(box));
           });
}

// A flow chart in the colours of the bars above its title, which another look gives others. One hue may be chance, and
// so may a single box.
bool isDressedLikeArt(const std::vector<Telling>& tellings, const colored::Dress& dress)
{
    constexpr size_t fewestColors = 2, fewestBoxes = 3;
    std::multiset<QRgb> ofArt;
    for (const auto& [thing, color] : tellings) {
        if (!dress.hasArtIn(color) && hasHue(color) && colored::toneOf(color) != colored::Tone::Red)
            return false;
        if (dress.hasArtIn(color) && thing->ground && hasHue(color) && !thing->text.trimmed().isEmpty())
            ofArt.insert(color);
    }
    return ofArt.size() >= fewestBoxes && std::set(ofArt.begin(), ofArt.end()).size() >= fewestColors;
}

// Greys, which go with any look.
colored::Things quietOnesOf(const std::vector<Telling>& tellings)
{
    colored::Things quiet;
    for (const auto& [thing, color] : tellings)
        if (!hasHue(color))
            quiet.push_back(thing);
    return quiet;
}

} // namespace

ContentColors::ContentColors(const std::vector<Thing>& things, const colored::Dress& dress,
                             const colored::KeptLooks& speaking, const DrawnThings& drawn, _Slide& seen)
{
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    LikeShapes likes; // for all: it looks at the slides around
    const bool hasGiven = isThemed(seen);
    const std::vector<Thing> content = contentOf(things, seen, likes, theme, hasGiven ? Given::Without : Given::Too);
    const std::vector<Telling> tellings = tellingsOf(content, things, isPageDark(seen));
    const std::vector<colored::Things> scenes = colored::scenesAmong(things, dress, seen.size());
    const bool isWhole = !scenes.empty() || colored::tellThingsApart(tellings, colorsOfWords(things), dress, seen) ||
                         haveSilhouette(content);
    const SlideGrounds page(seen, SlideGrounds::PageAlone);
    if (scenes.empty() && !hasGiven) {
        m_dress = PageDress(tellings, speaking, page, seen);
    } else if (scenes.empty()) {
        const std::vector<Thing> all = contentOf(things, seen, likes, theme, Given::Too);
        m_dress = PageDress(tellingsOf(all, things, isPageDark(seen)), speaking, page, seen);
    }
    std::vector<QRgb> own = colored::ownColorsAmong(paintsOf(tellings, things), seen);
    if (!isWhole && own.empty())
        return;
    if (scenes.empty() && isDressedLikeArt(tellings, dress)) {
        m_looks = DrawnLooks(quietOnesOf(tellings), {}, page);
        return;
    }
    addNamedBeside(own, tellings, things);
    colored::Things kept;
    for (const Thing& thing : content)
        if (isWhole || isToldBy(own, thing, tellings))
            kept.push_back(&thing);
    const colored::Things greys = colored::greysBeside(kept, content, things);
    kept.insert(kept.end(), greys.begin(), greys.end());
    if (isWhole && !isPageDark(seen))
        for (const colored::Things& panels :
             {colored::panelsBesideGreyOnes(things, colored::leastTint, colored::Beside::InLine),
              colored::greyPanelsBesideOthers(things)})
            for (const Thing* panel : panels)
                if (!drawn.has(panel->place.first)) // the rooms of a plan stay as light as each other
                    m_panels.emplace(panel->place, colored::KeptLook{.fill = colored::fixed(*panel->ground)});
    const std::vector<Thing> whites = whitesOf(things, seen, likes);
    addWhites(kept, whites);
    std::set<int> ofPage;
    for (const Thing* thing : kept)
        if (isBandBehind(*thing, kept, page) || (!isPageDark(seen) && isBlackBox(*thing, things)))
            ofPage.insert(thing->place.first);
    const std::vector<Thing> forms = paleFormsOf(things, seen, likes, page);
    addPaleForms(kept, forms);
    const std::vector<Thing> onScenes = partsOf(scenes, seen, likes, theme);
    for (const Thing& part : onScenes) {
        std::erase_if(kept, [&](const Thing* one) { return one->place == part.place; });
        kept.push_back(&part);
    }
    m_looks = DrawnLooks(kept, {}, page);
    m_looks.darkenWithPage(std::move(ofPage));
    const auto isShared = [&](const TextRun& run) { // dull colours, too
        const std::optional<Paint> paint =
            run.isOwn && run.isVisible ? colored::paintOf(run.fill, theme) : std::nullopt;
        const std::optional<QRgb> color = paint && paint->isPicked ? std::optional(paint->color) : std::nullopt;
        const bool mayBeShade = color && !dress.hasWordsIn(*color);
        return color && std::ranges::any_of(tellings, [&](const Telling& one) {
                   return (isWhole || isIn(own, one.color)) && (differenceBetween(one.color, *color) <= colored::same ||
                                                                (mayBeShade && isNameOfLine(one, *color, tellings)));
               });
    };
    for (Thing thing : things) {
        colored::KeptLook look{.length = colored::lengthOf(thing.words)};
        const bool isCaption = !thing.ground && std::ranges::any_of(kept, [&](const Thing* other) {
            return other->ground && thing.isCaptionOf(*other);
        });
        const bool areTold = areWordsToldBy(own, thing, things);
        if (isCaption)
            colored::fixWords(thing.words, theme);
        std::ranges::copy_if(thing.words, std::back_inserter(look.words), [&](const TextRun& run) {
            return isCaption || isShared(run) || (areTold && colored::pickedColorOf(run));
        });
        if (!look.words.empty())
            m_words.emplace(thing.place, std::move(look));
    }
}

HRESULT ContentColors::keep(_Slide& slide) const
{
    if (m_dress.isOutgrownOn(slide)) {
        m_dress.follow(slide);
        return S_OK;
    }
    colored::bringBack(m_words, slide);
    colored::bringBack(m_panels, slide);
    if (!m_panels.empty() && isPageDark(slide)) {
        std::vector<std::pair<int, int>> places;
        std::ranges::transform(m_panels, std::back_inserter(places), [](const auto& panel) { return panel.first; });
        colored::darkenPaleThings(places, slide);
    }
    return m_looks.keep(slide);
}
