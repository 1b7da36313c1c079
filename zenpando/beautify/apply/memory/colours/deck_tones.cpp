#include "zenpando/beautify/apply/memory/colours/deck_tones.h"

#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <optional>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

bool isPlain(const Fill& fill)
{
    return fill.kind() == drawing::FillType::Solid && fill.transparency() < 1;
}

Color withTransparencyOf(const Color& other, Color color)
{
    color.setTransparency(other.transparency());
    return color;
}

} // namespace

static bool isClear(QRgb other, QRgb now, QRgb next, float enough)
{
    return drawing::contrast(next, other) >= std::min(enough, drawing::contrast(now, other));
}

bool isSeenIn(_Slide& slide, const Shape& area, QRgb now, QRgb next, float leastOnDark)
{
    const std::optional<QColor> page = SlideGrounds(slide, SlideGrounds::PageAlone).behind(area.frame());
    return !page || isClear(page->rgb(), now, next, isDarkColor(*page) ? leastOnDark : leastSeen);
}

bool areWordsReadOn(_Slide& slide, const Shape& area, QRgb now, QRgb next)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto isReadable = [&](const TextRun& run) {
        return run.fill.kind() != drawing::FillType::Solid ||
               isClear(run.fill.color().toRgb(theme), now, next, drawing::readableContrast);
    };
    const QRectF frame = area.frame();
    return std::ranges::all_of(
        collectSlideShapes(slide.shapes(), Collect::Leaves),
        [&](const drawing::AbstractShape* leaf) { // they may stand above it in a box of their own
            return !frame.contains(leaf->api().frame().center()) ||
                   std::ranges::all_of(textRunsOf(leaf->api()), isReadable);
        });
}

// By their numbers among all that a chart consists of.
static std::vector<std::pair<int, Color>> seriesOf(Shape& shape)
{
    std::vector<std::pair<int, Color>> series;
    const std::vector<chart::Element> elements = chart::Chart(shape).elements();
    for (size_t number = 0; number < elements.size(); ++number)
        if (const Fill fill = elements[number].mainFill().value_or(Fill());
            elements[number].type() == chart::ElementType::Series && isPlain(fill))
            series.emplace_back(int(number), fill.color());
    return series;
}

static std::optional<Color> colorOfTitle(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const TextRuns words = leaf->api().isTitle() ? textRunsOf(leaf->api()) : TextRuns();
            !words.empty() && isPlain(words.front().fill))
            return words.front().fill.color();
    return {};
}

void DeckTones::add(_Slide& slide, const std::vector<colored::Thing>& things)
{
    Tones tones, areas, ofPage;
    m_places.add(things);
    // Words that an earlier look has given an accent may have another shade of it, to be read.
    const auto placesOfWords = [&](QRgb color, bool hasAccents) -> std::vector<Place>& {
        const auto known = std::ranges::find_if(
            tones, [&](const auto& one) { return hasAccents && theme_color::areOfOneFamily(one.first, color); });
        return known != tones.end() ? known->second : tones[color];
    };
    const auto isStepOfPanels = [&](const colored::Thing& thing) { // which have their own ways
        return std::ranges::any_of(things, [&](const colored::Thing& panel) {
            return panel.isLarge && panel.ground && panel.ground->color == thing.ground->color &&
                   (qRound(panel.frame.width() - thing.frame.width()) == 0 ||
                    qRound(panel.frame.height() - thing.frame.height()) == 0);
        });
    };
    for (const colored::Thing& thing : things) {
        if (thing.isOfTable())
            continue;
        const int shape = thing.place.first;
        const auto addPaint = [&](const std::optional<colored::Paint>& paint, Part part) {
            if (paint && isPlain(paint->fill) && hasHue(paint->color))
                (paint->isOfPage ? ofPage : tones)[paint->color].push_back(
                    {.shape = shape, .part = part, .frame = thing.frame});
        };
        if (!thing.isLarge && thing.ground && !isStepOfPanels(thing))
            addPaint(thing.ground, Part::Fill);
        if (thing.isLarge && thing.ground && !thing.ground->isOfPage && isPlain(thing.ground->fill) &&
            hasHue(thing.ground->color))
            areas[thing.ground->color].push_back({.shape = shape, .part = Part::Fill, .frame = thing.frame});
        if (!thing.ground || !areOfOneHue(thing.ground->color, thing.stroke ? thing.stroke->color : 0)) // else an edge
            addPaint(thing.stroke, Part::Line);
        for (const TextRun& run : thing.words)
            if (run.isOwn && run.isVisible && !run.showsLinkColor && isPlain(run.fill) && !run.fill.color().isScheme())
                if (const QRgb color = run.fill.color().toRgb() | 0xFF000000; hasHue(color))
                    placesOfWords(color, thing.hasAccents)
                        .push_back({shape, Part::Words, run.start, run.length,
                                    thing.ground ? std::optional(thing.ground->color) : std::nullopt, thing.frame});
    }
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->api().hasChart() == TriTrue)
            for (const auto& [number, color] : seriesOf(leaf->api()))
                if (const QRgb seen = color.toRgb(theme) | 0xFF000000; hasHue(seen))
                    tones[seen].push_back({leaf->id(), Part::Series, number});
    const std::optional<Color> title = colorOfTitle(slide);
    const auto isOfWords = [](const Place& place) { return place.part == Part::Words; };
    std::set<QRgb> telling;
    for (const auto& [color, places] : tones)
        if (colored::toneOf(color) != colored::Tone::None)
            telling.insert(color);
    if (!telling.empty())
        std::erase_if(telling, [&, dress = colored::Dress(slide)](QRgb color) {
            return dress.hasArtIn(color) && std::ranges::all_of(tones[color], isOfWords);
        });
    const NamedColors named(things);
    for (const auto& [color, places] : tones)
        if (named.has(color))
            telling.insert(color);
    for (auto& [color, places] : ofPage)
        if (const auto alike = tones.find(color); alike != tones.end())
            places.insert(places.end(), alike->second.begin(), alike->second.end());
    if (!tones.empty() || !ofPage.empty())
        m_slides.push_back({&slide, std::move(tones), std::move(areas), std::move(ofPage),
                            title ? std::optional(title->toRgb(theme) | 0xFF000000) : std::nullopt,
                            std::move(telling)});
}

// What has become of the colours of one slide.
class DeckTones::Present
{
public:
    Present(_Slide& slide, const Tones& tones)
        : m_slide(slide)
        , m_theme(slide.themeAgent().interpreter())
    {
        for (const auto& [former, places] : tones)
            for (const Place& place : places)
                if (Shape* shape = slide.shapes().findById(place.shape))
                    if (const std::optional<Color> color = colorAt(*shape, place))
                        m_kinds[former].push_back({shape, place, *color, seen(*color)});
    }

    // The colour that most of these have now. Words may have lost theirs to be read.
    std::optional<Color> mainOf(QRgb former) const
    {
        std::vector<const Thing*> colored;
        if (const auto kind = m_kinds.find(former); kind != m_kinds.end())
            for (const Thing& thing : kind->second)
                if (hasHue(thing.now))
                    colored.push_back(&thing);
        if (colored.empty())
            return {};
        return (*std::ranges::max_element(colored, {},
                                          [&](const Thing* one) {
                                              return std::ranges::count_if(colored, [&](const Thing* other) {
                                                  return areOfOneHue(one->now, other->now);
                                              });
                                          }))
            ->color;
    }

    // Something in another colour has that hue now.
    bool isTaken(QRgb former, const Color& color) const
    {
        return std::ranges::any_of(m_kinds, [&](const auto& kind) {
            return !areOfOneHue(kind.first, former) && std::ranges::any_of(kind.second, [&](const Thing& one) {
                return areOfOneHue(one.now, seen(color));
            });
        });
    }

    // On this slide alone, as the parts of a drawing.
    bool hasContentStayed(QRgb former, const DeckTones& deck) const
    {
        const auto kind = m_kinds.find(former);
        return kind != m_kinds.end() && std::ranges::any_of(kind->second, [&](const Thing& one) {
                   return one.place.part == Part::Fill && !one.color.isScheme() && areOfOneHue(one.now, former) &&
                          !deck.m_places.comesBack(*one.shape);
               });
    }

    bool isOfWordsAlone(QRgb former) const
    {
        return std::ranges::all_of(m_kinds.at(former), [](const Thing& one) { return one.place.part == Part::Words; });
    }

    // Where something drawn has stayed, it was for a reason, which holds for the others, too.
    std::optional<Color> sharedColorFor(QRgb former) const
    {
        const std::vector<Thing>& things = m_kinds.at(former);
        if (const auto series =
                std::ranges::find(things, Part::Series, [](const Thing& one) { return one.place.part; });
            series != things.end())
            return series->color;
        const auto stayed = std::ranges::find_if(
            things, [&](const Thing& one) { return one.place.part != Part::Words && areOfOneHue(one.now, former); });
        const auto ofTheme =
            std::ranges::find_if(things, [](const Thing& one) { return one.color.isScheme() && hasHue(one.now); });
        return stayed != things.end()    ? std::optional(stayed->color)
               : ofTheme != things.end() ? std::optional(ofTheme->color)
                                         : mainOf(former);
    }

    bool isKeptInChart(QRgb former) const
    {
        const auto kind = m_kinds.find(former);
        return kind != m_kinds.end() && std::ranges::any_of(kind->second, [&](const Thing& one) {
                   return one.place.part == Part::Series && !one.color.isScheme() && areOfOneHue(one.now, former);
               });
    }

    // What the marks and lines have become in which the deck was dressed.
    std::vector<std::pair<Color, QRgb>> dressIn(QRgb former, const RepeatedPlaces& places) const
    {
        std::vector<std::pair<Color, QRgb>> dress;
        if (const auto kind = m_kinds.find(former); kind != m_kinds.end())
            for (const Thing& one : kind->second)
                if ((one.place.part == Part::Fill || one.place.part == Part::Line) && hasHue(one.now) &&
                    places.isDress(one.place.frame, former))
                    dress.emplace_back(one.color, one.now);
        return dress;
    }

    // Words that have become plain get a colour back with what is drawn in it, but for those of headlines, and those
    // in a slate, which were as plain before. What comes back on other slides is the deck's dress, and doesn't take the
    // colour of a chart, or one that this slide needs beside its own things. S_FALSE if some can't have that colour.
    HRESULT share(QRgb former, const Color& color, const DeckTones& deck, Sharing sharing, bool says)
    {
        const bool isDrawn = std::ranges::any_of(
            m_kinds.at(former), [](const Thing& one) { return one.place.part != Part::Words && hasHue(one.now); });
        const auto isShade = [&](const Color& one) { return one.isScheme() && one.getScheme() == color.getScheme(); };
        const auto isMeant = [&](const Thing& thing) {
            switch (sharing) {
            case Sharing::Content:
                return !deck.m_places.comesBack(*thing.shape);
            case Sharing::Dress:
                return deck.m_places.isDress(thing.place.frame, former);
            case Sharing::AllButDress:
                return !deck.m_places.isDress(thing.place.frame, former);
            default:
                return true;
            }
        };
        std::vector<Thing*> others;
        for (Thing& thing : m_kinds.at(former))
            if (thing.place.part != Part::Series && !isShade(thing.color) && !areOfOneHue(thing.now, seen(color)) &&
                !(says && areOfOneHue(thing.now, former)) && isMeant(thing) &&
                (hasHue(thing.now) ||
                 (isDrawn && isColored(former) && !thing.shape->isTitle() && !deck.m_places.comesBack(*thing.shape))))
                others.push_back(&thing);
        if (std::ranges::any_of(others, [&](const Thing* thing) { // which would tear them apart once more
                return !canBecome(*thing, seen(color));
            }))
            return S_FALSE;
        std::vector<OwnColors> own;
        for (Thing* thing : others) {
            own.emplace_back(*thing->shape);
            give(*thing, color);
        }
        shareShades(others);
        for (const OwnColors& one : own)
            if (const HRESULT code = one.note(); failed(code))
                return code;
        return S_OK;
    }

    // Headings in the colour of the slide's title, which has another one now.
    HRESULT followTitle(QRgb former)
    {
        const std::optional<Color> title = colorOfTitle(m_slide);
        const auto kind = m_kinds.find(former);
        if (!title || kind == m_kinds.end() || areOfOneHue(seen(*title), former) ||
            colored::toneOf(former) != colored::Tone::None)
            return S_FALSE;
        for (Thing& thing : kind->second) {
            if (thing.place.part != Part::Words || thing.color.isScheme() || !areOfOneHue(thing.now, former))
                continue;
            const OwnColors own(*thing.shape);
            write(thing, *title);
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
        return S_OK;
    }

    // Words in the hue of the area that they stand on: brown ones on honey, which has turned blue.
    HRESULT followAreas()
    {
        for (auto& [former, things] : m_kinds)
            for (Thing& words : things) {
                const Fill area = words.shape->fill();
                if (!words.place.area || words.color.isScheme() || !areOfOneHue(*words.place.area, former) ||
                    colored::toneOf(former) != colored::Tone::None || !isPlain(area) || !area.color().isScheme() ||
                    !hasHue(seen(area.color())) || areOfOneHue(seen(area.color()), words.now))
                    continue;
                Color shade = area.color().base();
                if (isDarkColor(former))
                    shade.setBrightness(-halfway);
                const OwnColors own(*words.shape);
                write(words, shade);
                if (const HRESULT code = own.note(); failed(code))
                    return code;
            }
        return S_OK;
    }

private:
    static constexpr double halfway = 0.5; // to black

    struct Thing {
        Shape* shape;
        Place place;
        Color color;
        QRgb now;
    };

    // In the dark, a dim arrow is lost sooner than an area.
    bool canBecome(const Thing& thing, QRgb next) const
    {
        constexpr float leastOfLines = 2.5f;
        switch (thing.place.part) {
        case Part::Fill:
            return isSeenIn(m_slide, *thing.shape, thing.now, next) &&
                   areWordsReadOn(m_slide, *thing.shape, thing.now, next);
        case Part::Line:
            return isSeenIn(m_slide, *thing.shape, thing.now, next, leastOfLines);
        default:
            return true;
        }
    }

    QRgb seen(const Color& color) const { return color.toRgb(m_theme) | 0xFF000000; }

    static std::optional<Color> colorAt(Shape& shape, const Place& place)
    {
        Fill fill;
        if (place.part == Part::Series) {
            for (const auto& [number, color] : seriesOf(shape))
                if (number == place.start)
                    return color;
            return {};
        }
        if (place.part == Part::Fill)
            fill = shape.fill();
        else if (place.part == Part::Line)
            fill = shape.line().isVisible() ? shape.line().fill().value_or(Fill()) : Fill();
        else
            for (const TextRun& run : textRunsOf(shape))
                if (run.start <= place.start && place.start < run.start + run.length)
                    fill = run.fill;
        return isPlain(fill) ? std::optional(fill.color()) : std::nullopt;
    }

    void give(Thing& thing, const Color& color)
    {
        if (thing.place.part == Part::Words)
            return write(thing, color);
        const Fill fill = Fill::solid(withTransparencyOf(thing.color, color));
        if (thing.place.part == Part::Fill) {
            thing.shape->setFill(fill);
        } else {
            drawing::Outline line = thing.shape->line();
            line.setFill(fill);
            thing.shape->setLine(line);
        }
        thing.now = seen(color);
    }

    TextRuns runsOf(const Thing& words) const
    {
        TextRuns runs = textRunsOf(*words.shape);
        std::erase_if(runs, [&](const TextRun& run) {
            return run.start + run.length <= words.place.start || run.start >= words.place.start + words.place.length;
        });
        return runs;
    }

    void setColor(Thing& words, TextRuns runs, const Color& color)
    {
        for (TextRun& run : runs)
            run.fill = Fill::solid(color);
        setTextFills(*words.shape, runs);
        words.color = color;
        words.now = seen(color);
    }

    // Names below photos stay alike, though a picture of the page is a little darker behind one of them.
    void shareShades(const std::vector<Thing*>& things)
    {
        const SlideGrounds grounds(m_slide);
        const auto sizeOf = [&](const Thing& one) {
            const TextRuns runs = one.place.part == Part::Words ? runsOf(one) : TextRuns();
            return runs.empty() ? 0 : runs.front().size;
        };
        for (Thing* one : things)
            for (const Thing* other : things) {
                if (one->color == other->color || sizeOf(*one) <= 0 || sizeOf(*one) != sizeOf(*other))
                    continue;
                const std::optional<QColor> ground = grounds.behind(shapeWordBounds(*one->shape));
                if (ground && drawing::contrast(other->now, ground->rgb()) > drawing::contrast(one->now, ground->rgb()))
                    setColor(*one, runsOf(*one), other->color);
            }
    }

    // In a shade that can be read.
    void write(Thing& thing, const Color& color)
    {
        const std::optional<QColor> ground = SlideGrounds(m_slide).behind(shapeWordBounds(*thing.shape));
        const TextRuns runs = runsOf(thing);
        if (!ground || runs.empty())
            return;
        const bool isDark = takesLightWords(ground->rgb());
        constexpr float nearly = 0.95f; // else a small step would make it nearly white
        const float needed = isDark                 ? nearly * clearOnDark
                             : runs.front().isLarge ? drawing::visibleContrast
                                                    : drawing::readableContrast;
        const auto contrast = [&](const Color& one) { return drawing::contrast(seen(one), ground->rgb()); };
        Color shade = withTransparencyOf(thing.color, color);
        constexpr double most = 0.8, further = 0.2;
        const double step = !color.isScheme() ? 0.1
                            : isDark          ? most
                                              : halfway;     // as single words are when the same look comes again
        const bool hasShades = hasHue(seen(color)); // white would become a grey
        for (double change = step; hasShades && contrast(shade) < needed && change <= most;
             change += std::min(step, further))
            shade.setBrightness(isDark ? change : -change);
        if (contrast(shade) < needed)
            return;
        setColor(thing, runs, shade);
    }

    _Slide& m_slide;
    drawing::SchemeColorInterpreter m_theme;
    std::map<QRgb, std::vector<Thing>> m_kinds; // by their former colours
};

// An area that looked like the theme's colour for words may have stayed as it was: its frame in that one does so, too.
HRESULT DeckTones::shareColorsOfPage(const Known& known) const
{
    Present present(*known.slide, known.ofPage);
    for (const auto& [former, places] : known.ofPage)
        if (present.hasContentStayed(former, *this))
            if (const HRESULT code =
                    present.share(former, *present.sharedColorFor(former), *this, Sharing::Content, false);
                failed(code))
                return code;
    return S_OK;
}

// What each colour has become, on each slide.
using Found = std::map<QRgb, std::vector<std::pair<Color, QRgb>>>;

// Those that one colour has mostly become, in any shade.
static std::map<QRgb, std::pair<Color, QRgb>> mostOf(const Found& found)
{
    std::map<QRgb, std::pair<Color, QRgb>> main;
    for (const auto& [former, colors] : found) {
        const auto votesFor = [&, &all = colors](const auto& one) {
            return std::ranges::count_if(all, [&](const auto& other) { return areOfOneHue(one.second, other.second); });
        };
        const auto most = std::ranges::max_element(colors, {}, votesFor);
        if (votesFor(*most) > 1 && 2 * votesFor(*most) > std::ssize(colors))
            main.emplace(former, *most);
    }
    return main;
}

struct DeckTones::OfDeck {
    OfDeck(const Found& found, const Found& ofDress);

    std::map<QRgb, Color> usual; // on most slides
    std::map<QRgb, Color> dress; // of what comes back, where the slides have found several
    std::set<QRgb> staying;      // there
    std::set<QRgb> ofCharts;     // which say the same on other slides
};

DeckTones::OfDeck::OfDeck(const Found& found, const Found& ofDress)
{
    constexpr int otherShade = 10; // degrees; yellow words become amber on a light page
    for (const auto& [former, most] : mostOf(found))
        if (most.first.isScheme() || hueDistance(most.second, former) >= otherShade)
            usual.emplace(former, most.first);
        else
            staying.insert(former);
    for (const auto& [former, most] : mostOf(ofDress))
        if (most.first.isScheme() && !usual.contains(former) && !staying.contains(former))
            dress.emplace(former, most.first);
}

HRESULT DeckTones::keep() const
{
    std::vector<std::pair<const Known*, Present>> slides;
    Found found, ofDress;
    std::set<QRgb> ofCharts;
    for (const Known& known : m_slides) {
        if (known.slide->isFree())
            continue;
        const Present& present = slides.emplace_back(&known, Present(*known.slide, known.tones)).second;
        for (const auto& [former, places] : known.tones) {
            if (const std::optional<Color> main = present.mainOf(former))
                found[former].emplace_back(*main, main->toRgb(known.slide->themeAgent().interpreter()) | 0xFF000000);
            if (present.isKeptInChart(former))
                ofCharts.insert(former);
            if (auto dress = present.dressIn(former, m_places); !dress.empty())
                std::ranges::move(dress, std::back_inserter(ofDress[former]));
        }
    }
    OfDeck ofDeck(found, ofDress);
    ofDeck.ofCharts = std::move(ofCharts);
    for (auto& [known, present] : slides) {
        const Present areas(*known->slide, known->areas);
        for (const auto& [former, places] : known->tones)
            if (const HRESULT code = present.mainOf(former) ? share(former, known->telling.contains(former), ofDeck,
                                                                    areas.mainOf(former), present)
                                                            : S_OK;
                failed(code))
                return code;
        if (const HRESULT code = shareColorsOfPage(*known); failed(code))
            return code;
        if (const HRESULT code = present.followAreas(); failed(code))
            return code;
        if (const HRESULT code = known->title ? present.followTitle(*known->title) : S_FALSE; failed(code))
            return code;
    }
    return S_OK;
}

HRESULT DeckTones::share(QRgb former, bool says, const OfDeck& ofDeck, const std::optional<Color>& ofArea,
                         Present& present) const
{
    const bool isOfChart = ofDeck.ofCharts.contains(former);
    if (ofArea && !isOfChart)
        if (const HRESULT code = present.share(former, *ofArea, *this, Sharing::Content, says); code != S_FALSE)
            return code;
    const bool staysInWords = ofDeck.staying.contains(former) && present.isOfWordsAlone(former);
    const auto dress = isOfChart ? ofDeck.dress.end() : ofDeck.dress.find(former);
    if (dress != ofDeck.dress.end() && present.hasContentStayed(former, *this)) {
        const HRESULT code = present.share(former, dress->second, *this, Sharing::Dress, false);
        return failed(code) ? code
                            : present.share(former, *present.sharedColorFor(former), *this, Sharing::AllButDress, says);
    }
    const auto usual = ofDeck.usual.find(former);
    const bool isFree = usual != ofDeck.usual.end() && !present.isTaken(former, usual->second);
    const Color color = isOfChart || staysInWords ? Color::fromRgb(former)
                        : isFree                  ? usual->second
                                                  : *present.sharedColorFor(former);
    const bool isOfContent = isOfChart || (usual != ofDeck.usual.end() && !isFree);
    return present.share(former, color, *this, isOfContent ? Sharing::Content : Sharing::All, says);
}
