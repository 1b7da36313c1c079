/*
 * Looks up what has become of each colour that things on a slide once had, and gives them a common
 * colour again where that can be seen and read. The constructor finds the things once and files
 * them by their former colour in m_kinds; the queries only read that record. share() and leave()
 * ask canBecome() first and then go through give(), which sends words on to write() and keeps
 * shape and record in step. What lies behind the words is worked out on demand in m_grounds, which
 * has to be dropped after an area changes and before words are measured again.
 */
#include "zenpando/beautify/apply/memory/colours/slide_tones.h"

#include "zenpando/beautify/apply/memory/colours/cards/shade_ramps.h"
#include "zenpando/beautify/apply/memory/colours/chart_contrasts.h"
#include "zenpando/beautify/apply/memory/colours/seen_areas.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <algorithm>
#include <functional>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

constexpr int sameHue = 20; // degrees, for things that had one colour

// The colour comes by value, so only a copy gets the other's transparency: an area that lets half
// of its ground through still does so in its new colour.
static Color withTransparencyOf(const Color& other, Color color)
{
    color.setTransparency(other.transparency());
    return color;
}

// One side within 2 percent is enough, or both within 20. Boxes of 100 x 50 and 115 x 58 are
// fellows by the second rule: 15 is less than 23, and 8 less than 11.6. Boxes of 200 x 50 and 400
// x 50 are so by their height alone. Shares are taken of the larger value, so the order of the two
// doesn't matter.
bool DeckTones::Present::areFellows(const QRectF& one, const QRectF& other)
{
    constexpr double nearly = 0.2, same = 0.02; // boxes are as large as their words need it
    const auto areAbout = [](double a, double b, double share) { return std::abs(a - b) <= share * std::max(a, b); };
    return areAbout(one.width(), other.width(), same) || areAbout(one.height(), other.height(), same) ||
           (areAbout(one.width(), other.width(), nearly) && areAbout(one.height(), other.height(), nearly));
}

// A solid fill with a transparency of 1 shows nothing, so its colour doesn't count.
bool DeckTones::Present::isPlain(const Fill& fill)
{
    return fill.kind() == drawing::FillType::Solid && fill.transparency() < 1;
}

// The numbers are indexes into all elements of the chart, not a count of its series: with a legend
// at 0 and series at 1 and 2, they are 1 and 2. Places of series keep the same index, and give()
// uses it on elements(), so it mustn't be counted anew. Series without a plain fill are left out,
// which can leave gaps.
std::vector<std::pair<int, Color>> DeckTones::Present::seriesOf(Shape& shape)
{
    std::vector<std::pair<int, Color>> series;
    const std::vector<chart::Element> elements = chart::Chart(shape).elements();
    for (size_t number = 0; number < elements.size(); ++number)
        if (const Fill fill = elements[number].mainFill().value_or(Fill());
            elements[number].type() == chart::ElementType::Series && isPlain(fill))
            series.emplace_back(int(number), fill.color());
    return series;
}

// Only the first run of a title is looked at. A title without words, or one that starts with a
// gradient, is passed over for the next one, and without any there is no colour.
std::optional<Color> DeckTones::Present::colorOfTitle(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const TextRuns words = leaf->api().isTitle() ? textRunsOf(leaf->api()) : TextRuns();
            !words.empty() && isPlain(words.front().fill))
            return words.front().fill.color();
    return {};
}

DeckTones::Present::Present(_Slide& slide, const Tones& tones, const std::vector<Place>& greys)
    : m_slide(slide)
    , m_theme(slide.themeAgent().interpreter())
{
    // Places whose shape has gone, or which have no plain colour now, are dropped here. The things
    // keep bare pointers to the shapes, so these must outlive this object.
    const auto add = [&](const std::vector<Place>& places, std::vector<Thing>& things) {
        for (const Place& place : places)
            if (Shape* shape = slide.shapes().findById(place.shape))
                if (const std::optional<Color> color = colorAt(*shape, place))
                    things.push_back({shape, place, *color, seen(*color)});
    };
    for (const auto& [former, places] : tones)
        add(places, m_kinds[former]);
    // The index above adds a list for each former colour, even where nothing was found. Without
    // this step isOfWordsAlone() would be true for an empty list, and lookups would take a colour
    // for present that has no things.
    std::erase_if(m_kinds, [](const auto& kind) { return kind.second.empty(); });
    add(greys, m_greys);
}

std::optional<Color> DeckTones::Present::mainOf(QRgb former) const
{
    // Only things that still have a hue vote, so words that turned black or white don't outvote
    // the rest.
    std::vector<const Thing*> colored;
    if (const auto kind = m_kinds.find(former); kind != m_kinds.end())
        for (const Thing& thing : kind->second)
            if (hasHue(thing.now))
                colored.push_back(&thing);
    if (colored.empty())
        return {};
    // Each thing counts those of its hue, itself included, and the first with the highest count
    // wins. For blue, orange and another blue the counts are 2, 1 and 2, which gives the colour of
    // the first blue, not a mixture.
    return (*std::ranges::max_element(colored, {},
                                      [&](const Thing* one) {
                                          return std::ranges::count_if(colored, [&](const Thing* other) {
                                              return areOfOneHue(one->now, other->now);
                                          });
                                      }))
        ->color;
}

bool DeckTones::Present::isTaken(QRgb former, const Color& color) const
{
    const auto hasIt = [&](const Thing& one) {
        return isColored(one.now) && areOfOneHue(one.now, seen(color)); // a slate is told from blues
    };
    // A grey thing matters only if an area in the former colour is about as large as it: the two
    // were told apart by colour, and would no longer be. If nothing has the former colour, greys
    // can't take anything.
    const auto own = m_kinds.find(former);
    const auto isToldFromOwn = [&](const Thing& grey) {
        return own != m_kinds.end() && std::ranges::any_of(own->second, [&](const Thing& one) {
                   return one.place.part == Part::Fill && areFellows(one.place.frame, grey.place.frame);
               });
    };
    // Kinds that were in the hue of the former one are left out, as they looked alike before and
    // may do so again.
    return std::ranges::any_of(m_kinds,
                               [&](const auto& kind) {
                                   return !areOfOneHue(kind.first, former) && std::ranges::any_of(kind.second, hasIt);
                               }) ||
           std::ranges::any_of(m_greys, [&](const Thing& grey) { return hasIt(grey) && isToldFromOwn(grey); });
}

bool DeckTones::Present::hasContentStayed(QRgb former, const DeckTones& deck) const
{
    // One area is enough, if it has a colour of its own rather than one of the theme, is still in
    // its former hue and isn't repeated on other slides.
    const auto kind = m_kinds.find(former);
    return kind != m_kinds.end() && std::ranges::any_of(kind->second, [&](const Thing& one) {
               return one.place.part == Part::Fill && !one.color.isScheme() && areOfOneHue(one.now, former) &&
                      !deck.m_places.comesBack(*one.shape);
           });
}

std::vector<std::vector<QRgb>> DeckTones::Present::familiesOfContent(const DeckTones& deck) const
{
    std::vector<std::vector<QRgb>> families;
    for (const auto& [former, things] : m_kinds) {
        if (!hasContentStayed(former, deck))
            continue;
        // A colour is compared with the first of each family only, and the map goes by ascending
        // colour values. A colour that fits a later member but not the first therefore starts a
        // family of its own.
        const auto family = std::ranges::find_if(
            families, [&](const auto& one) { return theme_color::areOfOneFamily(one.front(), former); });
        (family != families.end() ? *family : families.emplace_back()).push_back(former);
    }
    std::erase_if(families, [](const auto& family) { return family.size() < 2; });
    // Stable, so that colours with equally many things keep the order of the map and the result is
    // the same each time.
    for (std::vector<QRgb>& family : families)
        std::ranges::stable_sort(family, std::greater(), [&](QRgb former) { return m_kinds.at(former).size(); });
    return families;
}

bool DeckTones::Present::canContentBecome(QRgb former, const Color& color, const DeckTones& deck) const
{
    // The former colour must be in m_kinds, else at() throws. What comes back on other slides
    // needn't fit, since share() leaves it out for content as well.
    return std::ranges::all_of(m_kinds.at(former), [&](const Thing& one) {
        return deck.m_places.comesBack(*one.shape) || canBecome(one, seen(color));
    });
}

Color DeckTones::Present::asLightAs(QRgb former, const Color& color) const
{
    return colored::shadeAsLight(color, QColor(former).lightnessF(), drawing::relativeLuminance(former), m_theme);
}

bool DeckTones::Present::isOfWordsAlone(QRgb former) const
{
    return std::ranges::all_of(m_kinds.at(former), [](const Thing& one) { return one.place.part == Part::Words; });
}

std::optional<Color> DeckTones::Present::sharedColorFor(QRgb former) const
{
    const std::vector<Thing>& things = m_kinds.at(former);
    // A chart goes first, whatever colour its series has now, because share() never recolours a
    // series: the others can only come to it.
    if (const auto series = std::ranges::find(things, Part::Series, [](const Thing& one) { return one.place.part; });
        series != things.end())
        return series->color;
    // Next comes what is drawn and has kept its hue within 20 degrees. Words don't count here, as
    // they may have been left behind by accident of their ground.
    const auto stayed = std::ranges::find_if(things, [&](const Thing& one) {
        return one.place.part != Part::Words && areOfOneHue(one.now, former, sameHue);
    });
    const auto isOfTheme = [](const Thing& one) { return one.color.isScheme() && hasHue(one.now); };
    auto ofTheme =
        std::ranges::find_if(things, [&](const Thing& one) { return isOfTheme(one) && !isTaken(former, one.color); });
    // A theme colour that nothing else has taken is preferred, but a taken one is still better
    // than none. Only without either does the majority in mainOf() decide.
    if (ofTheme == things.end())
        ofTheme = std::ranges::find_if(things, isOfTheme);
    return stayed != things.end()    ? std::optional(stayed->color)
           : ofTheme != things.end() ? std::optional(ofTheme->color)
                                     : mainOf(former);
}

bool DeckTones::Present::isKeptInChart(QRgb former) const
{
    const auto kind = m_kinds.find(former);
    return kind != m_kinds.end() && std::ranges::any_of(kind->second, [&](const Thing& one) {
               return one.place.part == Part::Series && !one.color.isScheme() && areOfOneHue(one.now, former);
           });
}

std::vector<std::pair<Color, QRgb>> DeckTones::Present::dressIn(QRgb former, const RepeatedPlaces& places) const
{
    // Each mark is given with its colour as set and as seen: the first can be passed on as a theme
    // colour, the second be compared by hue without the theme.
    std::vector<std::pair<Color, QRgb>> dress;
    if (const auto kind = m_kinds.find(former); kind != m_kinds.end())
        for (const Thing& one : kind->second)
            if ((one.place.part == Part::Fill || one.place.part == Part::Line) && hasHue(one.now) &&
                places.isDress(one.place.frame, former))
                dress.emplace_back(one.color, one.now);
    return dress;
}

bool DeckTones::Present::isDressedIn(QRgb former, const Color& color, const RepeatedPlaces& places) const
{
    return std::ranges::any_of(dressIn(former, places),
                               [&](const auto& mark) { return areOfOneHue(mark.second, seen(color)); });
}

// It either changes all that is meant or nothing: candidates are collected and tested first, and
// S_FALSE comes before the first change. With says, things still in the hue of the former colour
// are spared. The former colour must be in m_kinds.
HRESULT DeckTones::Present::share(QRgb former, const Color& color, const DeckTones& deck, Sharing sharing, bool says)
{
    // Whether anything drawn has kept a hue decides if colourless things may get one back further
    // down. Words alone are no reason for that.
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
    const bool isLikeHeadlines = sharing == Sharing::LikeHeadlines;
    // Things of a like hue stay as they are if that is near enough. Take a former hue of 200
    // degrees, a new one of 230, and a thing at 205 that counts as of one hue with it: it is 25
    // away, but only 5 from the former, so it stays. One at 255 is also 25 away, but 55 from the
    // former and more than 30, so it is changed.
    const auto hasHueLikeIt = [&](const Thing& thing) { // or the one nearer to the former
        const bool leavesTheme = thing.place.part == Part::Words && !color.isScheme();
        return areOfOneHue(thing.now, seen(color)) &&
               (leavesTheme || hueDistance(thing.now, seen(color)) < sameHue ||
                hueDistance(thing.now, former) <= hueDistance(seen(color), former));
    };
    // These pointers go into the list in m_kinds, which must not grow or shrink until the end of
    // this method.
    std::vector<Thing*> others;
    for (Thing& thing : m_kinds.at(former))
        if (thing.place.part != Part::Series && !isShade(thing.color) && !hasHueLikeIt(thing) &&
            !(says && areOfOneHue(thing.now, former)) && isMeant(thing) &&
            (hasHue(thing.now) ||
             (isDrawn && isColored(former) && !thing.shape->isTitle() && !deck.m_places.comesBack(*thing.shape))))
            others.push_back(&thing);
    if (std::ranges::any_of(others, [&](const Thing* thing) { // which would tear them apart once more
            return !canBecome(*thing, seen(color), isLikeHeadlines);
        }))
        return S_FALSE;
    // For headlines, canBecome() also accepts areas whose words can only be read once they turn.
    // Where there is one, the contrasts have to be taken now, before any area changes, since
    // keepTextsReadable() needs them to compare with.
    const bool turnWords =
        isLikeHeadlines && std::ranges::any_of(others, [&](const Thing* thing) {
            return thing->place.part == Part::Fill && !areWordsReadOn(m_slide, *thing->shape, thing->now, seen(color));
        });
    const TextContrasts before = turnWords ? TextContrasts(m_slide) : TextContrasts();
    m_grounds.reset();
    // Words in another shade of the same theme colour were passed over above, so none gets into
    // the list twice. They take the colour itself where it can be read on their ground.
    for (Thing& thing : m_kinds.at(former)) // a shade needn't be one where they are read without
        if (isLikeHeadlines && thing.place.part == Part::Words && isShade(thing.color) && thing.color != color &&
            isReadIn(thing, color))
            others.push_back(&thing);
    // Areas and lines go before words, because write() chooses its shade by the ground, which must
    // have its new colour by then.
    std::ranges::stable_partition(others, [](const Thing* thing) { return thing->place.part != Part::Words; });
    m_grounds.reset();
    // The state of each shape is taken before its change, but noted only after shareShades(),
    // which may change words once more. If a note fails, the colours have already been given.
    std::vector<OwnColors> own;
    for (Thing* thing : others) {
        own.emplace_back(*thing->shape);
        give(*thing, color);
    }
    shareShades(others);
    for (const OwnColors& one : own)
        if (const HRESULT code = one.note(); failed(code))
            return code;
    return turnWords ? keepTextsReadable(m_slide, before) : S_OK;
}

HRESULT DeckTones::Present::leave(QRgb former, const Color& color)
{
    const auto kind = m_kinds.find(former);
    if (kind == m_kinds.end())
        return S_FALSE;
    Color calm = color;
    // The chroma may grow by half at most. From 60 to 120 is too much: 90 is allowed, so the
    // saturation is set to about three quarters. The division can't be by zero, as it is only
    // reached with a chroma above that limit. A former grey allows none at all.
    if (const int chroma = chromaOf(seen(color)), most = 3 * chromaOf(former) / 2; chroma > most)
        calm.addTransform(drawing::ColorTransform::SaturationModulate, drawing::whole / chroma * most);
    for (Thing& thing : kind->second) {
        // Only an exact match has stayed. Unlike in share(), each thing is decided by itself, so
        // some may change while others can't.
        if (thing.now != former || !canBecome(thing, seen(calm)))
            continue;
        const OwnColors own(*thing.shape);
        give(thing, calm);
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}

bool DeckTones::Present::canBecome(const Thing& thing, QRgb next, bool mayWordsTurn) const
{
    constexpr float leastOfLines = 2.5f;
    // An area must stand out and carry its words, a line only stand out, but by more. Words always
    // pass, because write() looks for a shade that can be read and leaves them alone if there is
    // none.
    switch (thing.place.part) {
    case Part::Fill:
        return isSeenIn(m_slide, *thing.shape, thing.now, next) &&
               (areWordsReadOn(m_slide, *thing.shape, thing.now, next) ||
                (mayWordsTurn && canWordsTurnOn(m_slide, *thing.shape, thing.now, next)));
    case Part::Line:
        return isSeenIn(m_slide, *thing.shape, thing.now, next, leastOfLines);
    default:
        return true;
    }
}

// Cells are counted from 1 in the order of cellsOf(), as followInTablesAndCharts() does, so number
// 1 is cells[0] and the number must be at least 1. Without a table the list is empty and the empty
// fill is returned.
static Fill fillOfCell(const Shape& shape, int number)
{
    Table* table = shape.table();
    const auto cells = table ? theme_color::CellFillAgent::cellsOf(*table) : std::vector<theme_color::CellFillAgent>();
    return number <= std::ssize(cells) ? cells[size_t(number) - 1].getForeFill().value_or(Fill()) : Fill();
}

// What start means depends on the part: the index of a chart element, the number of a cell from 1,
// or the position of a character. Words have the colour of the run that holds their first
// character: start 5 is in a run of 4 from 3, but not in one of 2 from 3, which ends before it.
std::optional<Color> DeckTones::Present::colorAt(Shape& shape, const Place& place)
{
    Fill fill;
    if (place.part == Part::Series) {
        for (const auto& [number, color] : seriesOf(shape))
            if (number == place.start)
                return color;
        return {};
    }
    if (place.part == Part::Cell)
        fill = fillOfCell(shape, place.start);
    else if (place.part == Part::Fill)
        fill = shape.fill();
    else if (place.part == Part::Line)
        fill = shape.line().isVisible() ? shape.line().fill().value_or(Fill()) : Fill();
    else
        for (const TextRun& run : textRunsOf(shape))
            if (run.start <= place.start && place.start < run.start + run.length)
                fill = run.fill;
    return isPlain(fill) ? std::optional(fill.color()) : std::nullopt;
}

// Words may be left as they are, as write() can find no shade for them; all else takes the colour
// at once. The thing's record is renewed with the shape, since later steps compare by it and not
// by the shape.
void DeckTones::Present::give(Thing& thing, const Color& color)
{
    if (thing.place.part == Part::Words)
        return write(thing, color);
    const Fill fill = Fill::solid(withTransparencyOf(thing.color, color));
    if (thing.place.part == Part::Series) {
        std::vector<chart::Element> elements = chart::Chart(*thing.shape).elements();
        recolorSeries(elements[size_t(thing.place.start)], fill.color());
    } else if (thing.place.part == Part::Fill) {
        setFillWithEdge(*thing.shape, fill);
    } else {
        drawing::Outline line = thing.shape->line();
        line.setFill(fill);
        thing.shape->setLine(line);
    }
    // Words may stand on what has just changed, so the grounds have to be worked out again when
    // next asked for.
    m_grounds.reset();
    thing.color = fill.color();
    thing.now = seen(color);
}

// Keeps each run that overlaps the words, and keeps it whole. For words from 5 with a length of 4,
// a run that ends at 5 is dropped, while one from 8 to 12 stays, though only its first character
// is among them.
TextRuns DeckTones::Present::runsOf(const Thing& words) const
{
    TextRuns runs = textRunsOf(*words.shape);
    std::erase_if(runs, [&](const TextRun& run) {
        return run.start + run.length <= words.place.start || run.start >= words.place.start + words.place.length;
    });
    return runs;
}

// The first run speaks for all. Words that are no longer there have size 0, too, which
// shareShades() takes as a sign to skip them.
double DeckTones::Present::sizeOf(const Thing& thing) const
{
    const TextRuns runs = thing.place.part == Part::Words ? runsOf(thing) : TextRuns();
    return runs.empty() ? 0 : runs.front().size;
}

// Renews the record as give() does, but keeps m_grounds: words change no area.
void DeckTones::Present::setColor(Thing& words, TextRuns runs, const Color& color)
{
    for (TextRun& run : runs)
        run.fill = Fill::solid(color);
    setTextFills(*words.shape, runs);
    words.color = color;
    words.now = seen(color);
}

// The reference holds only until m_grounds is reset, so it is to be used at once and not kept over
// a call of give().
const SlideGrounds& DeckTones::Present::grounds()
{
    return m_grounds ? *m_grounds : m_grounds.emplace(m_slide);
}

bool DeckTones::Present::isReadIn(const Thing& words, const Color& color)
{
    // Without a known ground the answer is no. The limits differ from those in write(), which has
    // another one for large words and takes a little less in the dark.
    const std::optional<QColor> ground = grounds().behind(shapeWordBounds(*words.shape));
    return ground && drawing::contrast(seen(color), ground->rgb()) >=
                         (takesLightWords(ground->rgb()) ? clearOnDark : drawing::readableContrast);
}

// Compares each with each, so words end up with the shade, among those of exactly their size, that
// stands out most on their own ground. With contrasts of 4.6 for theirs and 5.2 for another's,
// they take the other. Areas and lines have size 0 and drop out.
void DeckTones::Present::shareShades(const std::vector<Thing*>& things)
{
    for (Thing* one : things)
        for (const Thing* other : things) {
            if (one->color == other->color || sizeOf(*one) <= 0 || sizeOf(*one) != sizeOf(*other))
                continue;
            const std::optional<QColor> ground = grounds().behind(shapeWordBounds(*one->shape));
            if (ground && drawing::contrast(other->now, ground->rgb()) > drawing::contrast(one->now, ground->rgb()))
                setColor(*one, runsOf(*one), other->color);
        }
}

// Reports nothing: where the ground is unknown, the words are gone or no shade is good enough,
// shape and record simply stay as they were.
void DeckTones::Present::write(Thing& thing, const Color& color)
{
    const std::optional<QColor> ground = grounds().behind(shapeWordBounds(*thing.shape));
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
    // On a light ground, lightening is what makes a colour hard to read, so it starts from its
    // base before it is darkened.
    if (!isDark && color.brightness() > 0 && contrast(shade) < needed) // that of a pale card
        shade = withTransparencyOf(thing.color, color.base());
    constexpr double most = 0.8, further = 0.2;
    // Up to 0.8 the steps are 0.1 for a colour of its own, giving 0.1, 0.2 and so on. A theme
    // colour gets 0.5 and then 0.7 on a light ground, as 0.9 would be too much, and just 0.8 on a
    // dark one.
    const double step = !color.isScheme() ? 0.1
                        : isDark          ? most
                                          : halfway;     // as single words are when the same look comes again
    const bool hasShades = hasHue(seen(color)); // white would become a grey
    // The contrast is tested before each step, so it stops at the first shade that is enough, and
    // a colour that can be read at once isn't changed. The last shade may still fail, which is why
    // it is tested again below.
    for (double change = step; hasShades && contrast(shade) < needed && change <= most;
         change += std::min(step, further))
        shade.setBrightness(isDark ? change : -change);
    const auto isLight = [&](QRgb one) {
        return drawing::relativeLuminance(one) > drawing::relativeLuminance(ground->rgb());
    };
    // On a middle grey both light and dark words may be readable. Words that are lighter than it
    // now aren't turned into darker ones, even with enough contrast.
    const bool turnsDarkOnGrey = isMiddleGrey(ground->rgb()) && isLight(thing.now) && !isLight(seen(shade));
    if (contrast(shade) < needed || turnsDarkOnGrey)
        return;
    setColor(thing, runs, shade);
}
