#include "zenpando/beautify/apply/memory/colours/color_relations.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/cell_grounds.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <QColor>

#include <algorithm>
#include <cmath>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using colored::hasOtherHue;
using colored::Paint;
using colored::Thing;
using colored::Tone;
using theme_color::areOfOneFamily;

namespace
{

// Of lightness and hue, as the eye tells them.
constexpr float clearly = 0.04f;
constexpr float stillApart = 0.65f; // of what it was
constexpr float stronger = 1.5f;    // by its contrast to the page

bool lookAlike(QRgb one, QRgb other)
{
    constexpr double nearly = 0.15; // of lightness
    return one == other ||
           (areOfOneFamily(one, other) && std::abs(QColor(one).lightnessF() - QColor(other).lightnessF()) < nearly);
}

using Colors = std::map<QRgb, QRgb>; // by the former ones
using Change = Colors::value_type;

bool isAsItWas(const Change& color)
{
    return color.first == color.second;
}

// Two colours that were clearly different and hardly are now, as the tan and the orange of one family of hues. Its
// lighter and darker shades may become one.
bool haveJoined(const Change& one, const Change& other)
{
    constexpr float hardly = 0.02f;
    constexpr double asLight = 0.06;
    return drawing::difference(one.first, other.first) >= clearly &&
           std::abs(QColor(one.first).lightnessF() - QColor(other.first).lightnessF()) < asLight &&
           drawing::difference(one.second, other.second) < hardly;
}

// Shades that have stayed are there to be told apart: two blues of a map, a mark and the band on which it lies.
bool haveComeNear(const Change& one, const Change& other)
{
    constexpr float nearby = 0.055f;
    const float before = drawing::difference(one.first, other.first);
    return before >= clearly && drawing::difference(one.second, other.second) < std::min(nearby, stillApart * before);
}

bool haveMetInOneHue(const Change& one, const Change& other)
{
    return one.first != other.first &&
           ((!areOfOneFamily(one.first, other.first) && lookAlike(one.second, other.second)) || haveJoined(one, other));
}

bool areConfused(const Colors& colors)
{
    return std::ranges::any_of(colors, [&](const Change& one) {
        return std::ranges::any_of(colors, [&](const Change& other) { return haveMetInOneHue(one, other); });
    });
}

// By the theme's colours around it.
bool isMarkHidden(const Colors& marks, const Colors& ofTheme)
{
    return std::ranges::any_of(marks, [&](const Change& mark) {
        return isAsItWas(mark) && std::ranges::any_of(ofTheme, [&](const Change& other) {
                   return haveMetInOneHue(mark, other) || haveComeNear(mark, other);
               });
    });
}

// As it is all around the things on it.
QRgb pageOf(_Slide& slide)
{
    const QRectF area({}, slide.size());
    return SlideGrounds(slide, SlideGrounds::PageAlone).behind(area).value_or(Qt::white).rgb();
}

// Several cards like it are strong, each in a colour of its own, and none of them is the one that is on. Layers of
// earth are as wide as each other.
bool isInSetOfColors(int shape, const std::vector<Thing>& things)
{
    const auto card = std::ranges::find(things, std::pair(shape, 0), &Thing::place);
    std::set<QRgb> strong;
    for (const Thing& other : things)
        if (other.fill && (other.isLike(*card) || other.isInLineWith(*card)) && !colored::isPale(other.fill->color))
            strong.insert(other.fill->color);
    return strong.size() > 1;
}

// Pale green and red beside each other say what is good and what is bad. Where another card comes to say so, they have
// lost their sense; strong colours dress the slide, too.
bool areMisread(const Colors& colors)
{
    const auto toneOf = [](QRgb color) { return colored::isPale(color) ? colored::toneOfOpposite(color) : Tone::None; };
    const auto hadTone = [&](Tone tone) {
        return std::ranges::any_of(colors, [&](const auto& one) { return toneOf(one.first) == tone; });
    };
    return hadTone(Tone::Red) && hadTone(Tone::Green) && std::ranges::any_of(colors, [&](const auto& one) {
               const Tone now = toneOf(one.second);
               return (now == Tone::Red || now == Tone::Green) && toneOf(one.first) != now;
           });
}

// Such as show amounts by their sizes.
bool isCircleWithWords(const Thing& thing)
{
    constexpr double nearly = 0.05;
    return !thing.isOfTable() && !thing.text.trimmed().isEmpty() &&
           std::abs(thing.frame.width() - thing.frame.height()) <= nearly * thing.frame.width();
}

// As the sea behind the places at its shores. Things come from the lowest one up.
bool isBehind(const Thing& area, const Thing& thing)
{
    return &area < &thing && !area.stroke && !thing.isOfTable() && area.frame.intersects(thing.frame) &&
           !area.frame.contains(thing.frame) && !thing.frame.contains(area.frame);
}

bool isOfTheme(const Thing& thing)
{
    return thing.ground && !thing.ground->isPicked && !thing.ground->isOfPage;
}

bool isToldApart(const Thing& thing, const std::vector<Thing>& things)
{
    return std::ranges::any_of(things, [&](const Thing& other) {
        return !other.isOfTable() && other.fill && !other.fill->isOfPage && thing.isLike(other) &&
               !areOfOneFamily(thing.fill->color, other.fill->color);
    });
}

struct SetColors {
    Colors picked;
    Colors ofTheme;
    Colors stayed; // of the picked ones, in any shade
};

} // namespace

// The colours that a slide shows now, with those that they are to become.
class ColorRelations::Present
{
public:
    explicit Present(_Slide& slide)
        : m_slide(slide)
        , m_theme(slide.themeAgent().interpreter())
        , m_page(pageOf(slide))
    {
        colored::forEachThing(slide, [&](const Place& place, Shape* shape, const theme_color::IShapeFillAgent& agent) {
            if (const std::optional<Paint> now = colored::paintOf(agent.getForeFill(), m_theme, 0))
                m_now.emplace(place, *now);
            if (!shape && !static_cast<const theme_color::CellFillAgent&>(agent).hasOwnFill())
                m_ofStyles.insert(place);
        });
    }

    const Paint* at(const Place& place) const
    {
        const auto now = m_now.find(place);
        return now == m_now.end() ? nullptr : &now->second;
    }

    // A veil stays one in any colour.
    void set(const Place& place, drawing::Fill fill)
    {
        const auto now = m_now.find(place);
        if (now != m_now.end() && fill.transparency() <= 0 && now->second.fill.transparency() > 0)
            fill.setTransparency(now->second.fill.transparency());
        const std::optional<Paint> next = colored::paintOf(fill, m_theme, 0);
        if (next && now != m_now.end() && now->second.fill != fill && !m_ofStyles.contains(place)) {
            now->second = *next;
            m_changed.insert(place);
        }
    }

    SetColors colorsOf(const Paints& set) const
    {
        SetColors colors;
        for (const auto& [place, former] : set)
            if (const Paint* now = at(place)) {
                (former.isPicked ? colors.picked : colors.ofTheme).emplace(former.color, now->color);
                if (former.isPicked && now->isPicked && areOfOneFamily(former.color, now->color))
                    colors.stayed.emplace(former.color, now->color);
            }
        return colors;
    }

    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }
    QRgb page() const { return m_page; }

    // Each next change starts from the user's own colours.
    void write(const Paints& own) const
    {
        if (m_changed.empty())
            return;
        colored::forEachThing(m_slide, [&](const Place& place, Shape* shape, theme_color::IShapeFillAgent& agent) {
            if (!m_changed.contains(place))
                return;
            const drawing::Fill& fill = m_now.at(place).fill;
            const auto former = own.find(place);
            if (former == own.end() || former->second.fill == fill) {
                agent.setForeFill(fill);
            } else if (shape) {
                agent.setForeFill(former->second.fill);
                const OwnColors noted(*shape);
                agent.setForeFill(fill);
                noted.note();
            } else {
                agent.setForeFill(fill);
                CellGrounds::note(*m_slide.shapes().findById(place.first), place.second, fill, former->second.fill);
            }
        });
    }

private:
    _Slide& m_slide;
    drawing::SchemeColorInterpreter m_theme;
    QRgb m_page;
    Paints m_now;
    std::set<Place> m_ofStyles; // cells without colours of their own
    std::set<Place> m_changed;
};

ColorRelations::ColorRelations(const std::vector<Thing>& things, const colored::Dress& dress, _Slide& seen)
{
    LikeShapes likes;
    constexpr int sameHue = 12; // degrees
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    for (const Thing& thing : things)
        if (thing.fill && !thing.fill->isOfPage) {
            m_all.emplace(thing.place, *thing.fill);
            if (colored::hasLightWords(thing.words, theme))
                m_belowLightWords.insert(thing.fill->color);
            Shape* shape = thing.isOfTable() ? nullptr : seen.shapes().findById(thing.place.first);
            if (shape && likes.countFor(*shape).slides > 1)
                m_ofDeck.emplace(thing.place, OfDeck{dress.hasMainHue(thing.fill->color, sameHue) ||
                                                         dress.hasWordsIn(thing.fill->color),
                                                     thing.isLarge, isToldApart(thing, things)});
        }
    findSets(things);
    findQuietOnes(things, seen);
    std::map<int, bool> areInSets;
    for (const Quiet& quiet : m_quiet)
        if (const auto [known, isNew] = areInSets.emplace(quiet.shape, false); isNew)
            known->second = isInSetOfColors(quiet.shape, things);
    std::erase_if(m_quiet, [&](const Quiet& quiet) { return areInSets.at(quiet.shape); });
    findWeakerShades(things, seen);
}

// A band in the theme's colour may come to hide what has been marked on it, and a card to look like a warning beside
// it. The head has its own colour, which says nothing about the cells below.
void ColorRelations::findSets(const std::vector<Thing>& things)
{
    std::set<std::pair<int, QRgb>> ofHeads;
    for (const colored::Thing& thing : things)
        if (thing.row == 1 && thing.fill)
            ofHeads.emplace(thing.place.first, thing.fill->color);
    colored::Things told;
    for (const colored::Thing& thing : things)
        if (((thing.fill && thing.fill->isPicked) || isOfTheme(thing)) &&
            !ofHeads.contains({thing.place.first, thing.ground->color}))
            told.push_back(&thing);
    const auto areAlike = [](const Thing& one, const Thing& other) {
        return one.isNearlyLike(other) || (isCircleWithWords(one) && isCircleWithWords(other));
    };
    for (const colored::Things& set : colored::heapsOf(std::move(told), areAlike)) {
        if (std::ranges::all_of(set, [](const Thing* thing) { return isOfTheme(*thing); }))
            continue;
        auto& paints = m_sets.emplace_back();
        for (const Thing* thing : set)
            paints.emplace(thing->place, *thing->ground);
    }
}

// Equal cards in one hue, of which one is strong and the others hardly leave the page: the part of a talk that is on. A
// grey step may be the weakest of several that grow.
void ColorRelations::findQuietOnes(const std::vector<Thing>& things, _Slide& seen)
{
    constexpr float faint = 1.25f, quiet = 1.6f;
    const QRgb page = pageOf(seen);
    const auto contrastOf = [&](const Thing& thing) { return drawing::contrast(thing.ground->color, page); };
    // And no white paper on a tinted page.
    const auto isGrey = [&](const Thing& thing) {
        return !thing.fill && thing.ground->isPicked &&
               drawing::relativeLuminance(thing.ground->color) < drawing::relativeLuminance(page);
    };
    const auto liesOnOthers = [&](const Thing& thing) {
        return std::ranges::any_of(things, [&](const Thing& other) { return colored::liesOn(thing, other); });
    };
    colored::Things strongOnes, paleOnes;
    for (const Thing& thing : things) {
        if (thing.isOfTable() || !thing.ground || thing.ground->isOfPage || thing.text.trimmed().isEmpty())
            continue;
        const bool isPale = colored::isPale(thing.ground->color);
        if (thing.fill && !isPale)
            strongOnes.push_back(&thing);
        else if (isPale && (thing.fill || isGrey(thing)) && !liesOnOthers(thing))
            paleOnes.push_back(&thing);
    }
    const auto standsBehind = [&](const Thing& one, const Thing& strong) {
        if (contrastOf(one) < faint && isBehind(one, strong))
            return true;
        return isGrey(one) ? strong.isStepBeside(one) && contrastOf(strong) - 1 >= stronger * (contrastOf(one) - 1)
                           : contrastOf(strong) >= drawing::visibleContrast && strong.isLike(one) &&
                                 hueDistance(strong.fill->color, one.fill->color) < colored::otherHue;
    };
    const auto isQuiet = [&](const Thing& one) {
        return contrastOf(one) < quiet &&
               std::ranges::any_of(strongOnes, [&](const Thing* strong) { return standsBehind(one, *strong); });
    };
    // Which stays so, as the column or the step beside it, or another house in the same grey.
    const auto hasPaleFellow = [&](const Thing& one) {
        return std::ranges::any_of(paleOnes, [&](const Thing* other) {
            return (other->isLike(one) || (isGrey(one) && other->hasColorsOf(one))) && !isQuiet(*other);
        });
    };
    for (const Thing* strong : strongOnes)
        for (const Thing* other : paleOnes)
            if (isQuiet(*other) && standsBehind(*other, *strong) && !hasPaleFellow(*other)) {
                m_all.emplace(other->place, *other->ground);
                m_quiet.push_back({other->place.first, strong->place.first, contrastOf(*other)});
            }
}

// Bars of which the first two count, and the others are in a lighter shade of their colour.
void ColorRelations::findWeakerShades(const std::vector<Thing>& things, _Slide& seen)
{
    const QRgb page = pageOf(seen);
    std::vector<std::pair<const Thing*, float>> shades; // with their contrasts to the page
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && thing.fill->isPicked)
            shades.emplace_back(&thing, drawing::contrast(thing.fill->color, page));
    for (const auto& [weak, contrast] : shades)
        for (const auto& [strong, strongContrast] : shades)
            if (strongContrast >= stronger * contrast && strong->isStepBeside(*weak) &&
                theme_color::areShadesOfOne(strong->fill->color, weak->fill->color))
                m_quiet.push_back({weak->place.first, strong->place.first, contrast, true});
}

void ColorRelations::keep(_Slide& slide) const
{
    if (m_all.size() < 2)
        return;
    Present present(slide);
    dressAlike(present);
    share(present);
    tellApart(present);
    standBack(present);
    present.write(m_all);
}

// What comes back on the slides around, as a tag does, takes its accent by its own colour, whatever else a slide shows:
// the first one where it had that of the headings. A panel stays as quiet as it was.
void ColorRelations::dressAlike(Present& present) const
{
    const std::map<QRgb, drawing::Color> ofSets = accentsOfSets(present);
    for (const auto& [place, dressed] : m_ofDeck) {
        const Paint *now = present.at(place), &former = m_all.at(place);
        if (!now || now->isPicked || now->isOfPage || colored::isPale(former.color))
            continue;
        const std::vector<drawing::Color> like = accentsLike(former.color, present.theme());
        const auto ofSet = ofSets.find(former.color);
        const drawing::Color accent = ofSet != ofSets.end()            ? ofSet->second
                                      : dressed.isMain || like.empty() ? drawing::Color(drawing::Color::Accent1)
                                                                       : like.front();
        const std::optional<drawing::Color> quiet =
            dressed.isLarge ? quietColor(accent, former.color, present.theme()) : std::nullopt;
        present.set(place, drawing::Fill::solid(quiet.value_or(accent)));
    }
}

// Each hue has its own while there are enough. Those that are the most like an accent take it first.
std::map<QRgb, drawing::Color> ColorRelations::accentsOfSets(const Present& present) const
{
    std::vector<std::pair<int, QRgb>> wishes;
    for (const auto& [place, dressed] : m_ofDeck)
        if (const QRgb former = m_all.at(place).color; dressed.isOfSet && !colored::isPale(former))
            if (const std::vector<drawing::Color> like = accentsLike(former, present.theme()); !like.empty())
                wishes.emplace_back(dressed.isMain ? -1 : hueDistance(like.front().toRgb(present.theme()), former),
                                    former);
    std::ranges::sort(wishes);
    std::map<QRgb, drawing::Color> accents;
    for (const auto& [distance, former] : wishes) {
        std::vector<drawing::Color> like = accentsLike(former, present.theme());
        if (distance < 0)
            like = {drawing::Color(drawing::Color::Accent1)};
        const auto free = std::ranges::find_if(like, [&](const drawing::Color& accent) {
            return std::ranges::none_of(accents, [&](const auto& taken) {
                return taken.second == accent && !areOfOneFamily(taken.first, former);
            });
        });
        accents.emplace(former, free == like.end() ? like.front() : *free);
    }
    return accents;
}

// A key goes with the cells that it explains: with those that have stayed the most like their former colour. Cells in
// the colour of a bar that comes back on the slides around go with that.
void ColorRelations::share(Present& present) const
{
    std::map<QRgb, Paint> cells, ofDeck; // by their former colours
    for (const auto& [place, dressed] : m_ofDeck)
        if (const Paint* now = present.at(place); now && !dressed.isOfSet)
            ofDeck.emplace(m_all.at(place).color, *now);
    for (const auto& [place, former] : m_all) {
        const auto shared = place.second > 0 ? ofDeck.find(former.color) : ofDeck.end();
        const Paint* now = present.at(place);
        if (now && shared != ofDeck.end() && now->color != shared->second.color)
            present.set(place, shared->second.fill);
    }
    const auto distance = [](QRgb now, QRgb former) { return isColored(now) ? hueDistance(now, former) : 360; };
    for (const auto& [place, former] : m_all)
        if (const Paint* now = place.second > 0 ? present.at(place) : nullptr)
            if (const auto [known, isNew] = cells.emplace(former.color, *now);
                !isNew && distance(now->color, former.color) < distance(known->second.color, former.color))
                known->second = *now;
    for (const auto& [place, former] : m_all) {
        const auto cell = place.second == 0 && !m_ofDeck.contains(place) ? cells.find(former.color) : cells.end();
        const Paint* now = present.at(place);
        if (now && cell != cells.end() && hasOtherHue(now->color, cell->second.color))
            present.set(place, cell->second.fill);
    }
}

void ColorRelations::tellApart(Present& present) const
{
    for (const Paints& set : m_sets) {
        partShades(set, present);
        const auto& [picked, ofTheme, stayed] = present.colorsOf(set);
        const bool arePicked = areConfused(picked) || (ofTheme.empty() && areMisread(picked)),
                   areOfTheme = isMarkHidden(picked, ofTheme);
        for (const auto& [place, former] : set)
            if (former.isPicked ? arePicked : areOfTheme)
                present.set(place, colored::fixed(former));
        partFromMark(set, present);
        partFromBands(set, present);
    }
}

// One had to take another shade to be seen on the page: the other one goes on from there.
void ColorRelations::partShades(const Paints& set, Present& present) const
{
    const Colors stayed = present.colorsOf(set).stayed;
    for (auto one = stayed.begin(); one != stayed.end(); ++one)
        for (auto other = std::next(one); other != stayed.end(); ++other)
            if (haveComeNear(*one, *other)) {
                const bool isLighter =
                    drawing::relativeLuminance(one->second) > drawing::relativeLuminance(other->second);
                const bool moves = isLighter == isDarkColor(present.page());
                const Change &moving = moves ? *one : *other, &staying = moves ? *other : *one;
                if (!losesWords(moving, staying, present)) {
                    recolor(moving, shadeBeside(moving, staying, present), present);
                    continue;
                }
                recolor(staying, drawing::Color::fromRgb(staying.first), present);
                recolor(moving, drawing::Color::fromRgb(moving.first), present);
            }
}

// Light words could no longer be read on the next shade, though both colours are seen on the page as they were.
bool ColorRelations::losesWords(const Change& moving, const Change& staying, const Present& present) const
{
    constexpr QRgb white = 0xFFFFFFFF;
    constexpr float seen = 1.5f;
    return m_belowLightWords.contains(moving.first) &&
           drawing::contrast(moving.first, white) >= drawing::readableContrast &&
           drawing::contrast(shadeBeside(moving, staying, present).toRgb() | 0xFF000000, white) <
               drawing::readableContrast &&
           std::min(drawing::contrast(moving.first, present.page()),
                    drawing::contrast(staying.first, present.page())) >= seen;
}

// The last step is orange as ever, and the blue ones before it have come to be coral.
void ColorRelations::partFromMark(const Paints& set, Present& present) const
{
    constexpr float strikingly = 0.3f, dim = 0.35f, half = 0.5f; // of what it was
    const Colors picked = present.colorsOf(set).picked;
    const auto isToldFrom = [](const Change& mark, const Change& other, QRgb now, float share) {
        return drawing::difference(now, mark.second) >= share * drawing::difference(other.first, mark.first);
    };
    for (const Change& mark : picked)
        for (const Change& other : picked) {
            if (!isAsItWas(mark) || isAsItWas(other) || !isColored(other.first) ||
                drawing::difference(mark.first, other.first) < strikingly || isToldFrom(mark, other, other.second, dim))
                continue;
            const std::vector<drawing::Color> accents = accentsLike(other.first, present.theme());
            const auto next = std::ranges::find_if(accents, [&](const drawing::Color& accent) {
                const QRgb now = accent.toRgb(present.theme()) | 0xFF000000;
                return isToldFrom(mark, other, now, half) &&
                       drawing::contrast(now, present.page()) >= drawing::visibleContrast;
            });
            if (next != accents.end())
                recolor(other, *next, present);
        }
}

// Those of a table's style can't change: what is marked on them does.
void ColorRelations::partFromBands(const Paints& set, Present& present) const
{
    const auto& [picked, ofTheme, stayed] = present.colorsOf(set);
    for (const Change& mark : picked)
        for (const Change& band : ofTheme)
            if (isAsItWas(mark) && haveComeNear(mark, band))
                recolor(mark, shadeBeside(mark, band, present), present);
}

// In its own hue, and away from the page.
drawing::Color ColorRelations::shadeBeside(const Change& moving, const Change& staying, const Present& present)
{
    constexpr double step = 0.05, furthest = 0.6;
    const bool isOnDark = isDarkColor(present.page());
    constexpr float nearly = 0.85f;
    const float wanted = nearly * drawing::difference(moving.first, staying.first);
    drawing::Color shade = drawing::Color::fromRgb(moving.first);
    for (double change = step; change <= furthest; change += step) {
        shade.setBrightness(isOnDark ? change : -change);
        if (drawing::difference(shade.toRgb() | 0xFF000000, staying.second) >= wanted)
            break;
    }
    return shade;
}

// All that has come from one colour to another.
void ColorRelations::recolor(Change change, const drawing::Color& next, Present& present) const
{
    for (const auto& [place, former] : m_all)
        if (const Paint* now = present.at(place); now && former.color == change.first && now->color == change.second)
            present.set(place, drawing::Fill::solid(next));
}

void ColorRelations::standBack(Present& present) const
{
    constexpr double step = 0.05, furthest = 0.9;
    const float leastSeen = isDarkColor(present.page()) ? 1.5f : 1.2f;
    for (const Quiet& quiet : m_quiet) {
        const Paint *now = present.at({quiet.shape, 0}), *strong = present.at({quiet.strongOne, 0});
        const auto contrastOf = [&](QRgb color) { return drawing::contrast(color, present.page()); };
        const bool isOfDeck = m_ofDeck.contains({quiet.strongOne, 0});
        if (!now || !strong)
            continue;
        const bool standsBack = quiet.isShade ? now->color != strong->color
                                : isOfDeck    ? now->isPicked
                                              : contrastOf(now->color) <= contrastOf(strong->color);
        if (standsBack)
            continue;
        const float wanted =
            quiet.isShade ? std::min(quiet.contrast, contrastOf(strong->color) / stronger) : quiet.contrast;
        drawing::Color shade = (isOfDeck ? strong : now)->fill.color().base();
        const bool isOnDark = isDarkColor(present.page());
        for (double change = step;
             change <= furthest && contrastOf(shade.toRgb(present.theme()) | 0xFF000000) > std::max(leastSeen, wanted);
             change += step)
            shade.setBrightness(isOnDark ? -change : change);
        recolor({m_all.at({quiet.shape, 0}).color, now->color}, shade, present);
    }
}
