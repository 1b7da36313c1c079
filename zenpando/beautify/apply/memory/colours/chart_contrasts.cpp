/*
 * Lets charts keep what could be seen and told apart in them when a slide gets other colours. The
 * ChartContrasts constructor records series colours, ground, label contrasts and rules by shape id
 * before the change, and for a lone chart the words and shapes in a series' colour. Afterwards
 * keep() corrects the series first, then rules and other texts, and last the labels that lie on
 * the series. keepFellows() passes on the colours that the series have by then, so it belongs
 * after keep(). Matching goes by place in the lists that Reader returns, so their order must hold.
 */
#include "zenpando/beautify/apply/memory/colours/chart_contrasts.h"

#include "zenpando/beautify/apply/memory/colours/deck_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/own_chart_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/drawing/scheme.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using chart::Element;
using chart::ElementType;
using drawing::Color;
using drawing::Fill;

// Something with an area takes the colour there, a line takes it on its stroke. Markers are
// recoloured only in the parts that they have, so a hollow one stays hollow.
void recolorSeries(Element& element, const Color& color)
{
    const Fill fill = Fill::solid(color);
    if (element.fill())
        element.setFill(fill);
    else
        element.setLineFill(fill);
    if (!element.hasMarker())
        return;
    if (element.fill(chart::Aspect::Marker))
        element.setFill(fill, chart::Aspect::Marker);
    if (element.lineFill(chart::Aspect::Marker))
        element.setLineFill(fill, chart::Aspect::Marker);
}

namespace
{

constexpr int greyish = drawing::whole / 3;         // a pale blue that is darker would shine
// Smallest values of drawing::difference that count as distinct. New coloured choices for a series
// are held to the wider one, greys to the narrower.
constexpr float apart = 0.13f, widelyApart = 0.18f; // to the eye

// Resolves a chart's elements against the theme and ground at the time it is made, so a change of
// theme needs a new one. The lists hold pointers into m_elements: they are valid while the Reader
// lives and that vector isn't resized.
class Reader
{
public:
    Reader(Shape& shape, const std::optional<QColor>& behind)
        : m_theme(shape.page().themeAgent().interpreter())
        , m_elements(chart::Chart(shape).elements())
        , m_kind(chart::Chart(shape).mainType())
    {
        // Starts with what lies behind the chart, or the page's background, and lays the solid
        // fills of chart and plot area over it in the order of the elements. An area without a
        // solid fill leaves the ground as it was.
        m_ground = behind.value_or(QColor(Color(Color::Background1).toRgb(m_theme))).rgb();
        for (const Element& element : m_elements)
            if (element.type() == ElementType::ChartArea || element.type() == ElementType::PlotArea)
                m_ground = colorOf(element.fill(), m_ground);
    }

    std::vector<Element*> all(ElementType type)
    {
        std::vector<Element*> found;
        for (Element& element : m_elements)
            if (element.type() == type)
                found.push_back(&element);
        return found;
    }

    std::vector<Element*> rules()
    {
        // Grid lines come first, then axes. keepRulesQuiet() matches by this order with what the
        // constructor stored.
        std::vector<Element*> found = all(ElementType::GridLines);
        std::ranges::copy(all(ElementType::Axis), std::back_inserter(found));
        return found;
    }

    // Of a pie there are only its slices.
    std::vector<Element*> series()
    {
        std::vector<Element*> found = all(ElementType::Series);
        // In pies and doughnuts the element with a negative point is the series as a whole, and it
        // is dropped. What has no main fill is dropped as well, so later code can count on one at
        // first reading.
        std::erase_if(
            found, [&](const Element* element) { return (isRound() && element->point() < 0) || !element->mainFill(); });
        return found;
    }

    std::vector<Element*> labels()
    {
        // For pies and doughnuts only the labels of single points remain, as with their slices.
        std::vector<Element*> found = all(ElementType::DataLabel);
        std::erase_if(found, [&](const Element* element) { return isRound() && element->point() < 0; });
        return found;
    }

    colored::Paint seriesPaint(const Element& element) const
    {
        constexpr int anyChroma = 0;
        // With a least chroma of 0 greys get a paint too. What yields none gets an empty one, so
        // that the paints stay in step with the series.
        return colored::paintOf(element.mainFill(), m_theme, anyChroma).value_or(colored::Paint());
    }
    // A gradient or another fill that isn't solid gives 0, which keepApart() reads as not plain
    // and leaves alone.
    QRgb seriesColor(const Element& element) const { return colorOf(element.mainFill(), 0); }
    // A rule without a solid line counts as the ground itself, which gives it a contrast of 1.
    QRgb lineColor(const Element& element) const { return colorOf(element.lineFill(), m_ground); }
    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }
    QRgb ground() const { return m_ground; }

private:
    bool isRound() const { return m_kind == chart::Kind::Pie || m_kind == chart::Kind::Doughnut; }

    QRgb colorOf(const std::optional<Fill>& fill, QRgb otherwise) const
    {
        // Translucent colours are blended with what lies below and the result is made opaque,
        // since contrast is measured on what is seen.
        return fill && fill->kind() == drawing::FillType::Solid
                   ? drawing::blended(fill->color().toRgb(m_theme), otherwise | 0xFF000000) | 0xFF000000
                   : otherwise;
    }

    drawing::SchemeColorInterpreter m_theme;
    std::vector<Element> m_elements;
    chart::Kind m_kind;
    QRgb m_ground = 0;
};

// Of labels that lie on bars and slices; 0 for others.
float contrastOfLabel(const Element& label, const std::optional<Color>& color, const Reader& reader)
{
    // A real contrast is at least 1, so 0 can't be mistaken for a poor one.
    return label.ground() && color
               ? drawing::contrast(color->toRgb(reader.theme()), label.ground()->color().toRgb(reader.theme()))
               : 0;
}

// Has one entry for each label, 0 included, so that the places match those of Reader::labels().
std::vector<float> contrastsOfLabels(Reader& reader)
{
    std::vector<float> contrasts;
    for (const Element* label : reader.labels())
        contrasts.push_back(contrastOfLabel(
            *label, label->textFill() ? std::optional(label->textFill()->color()) : std::nullopt, reader));
    return contrasts;
}

// What lies below them may be light now, or another strong colour. Labels of points follow those of their series, so
// they are read when those have their new colour.
void keepLabelsReadable(Shape& chart, const std::optional<QColor>& behind, const std::vector<float>& former)
{
    // Allows for a small loss: a label that had 4 before is left alone at 3.8, provided that 4
    // isn't above readableContrast and 3.8 isn't below visibleContrast.
    constexpr float tolerance = 0.95f;
    for (const bool ofPoints : {false, true}) {
        // Made anew in each pass, so that the second one sees the colours that the first gave to
        // the labels of whole series.
        Reader reader(chart, behind);
        const std::vector<Element*> labels = reader.labels();
        const std::vector<float> present = contrastsOfLabels(reader);
        for (size_t number = 0; number < labels.size(); ++number) {
            // If the number of labels has changed, places no longer match. The former contrast
            // then counts as 0, and visibleContrast alone is asked for.
            const float before = former.size() == labels.size() ? former[number] : 0;
            const float needed =
                std::max(drawing::visibleContrast, tolerance * std::min(before, drawing::readableContrast));
            if ((labels[number]->point() >= 0) != ofPoints || present[number] == 0 || present[number] >= needed)
                continue;
            const auto contrastOf = [&](const Color& color) { return contrastOfLabel(*labels[number], color, reader); };
            // Of the theme's text and background colours the one with more contrast is taken, and
            // set only if it beats the present one. On a middle tone both may fall short of what
            // is needed, but the better still helps.
            const Color plain = std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, contrastOf);
            if (contrastOf(plain) > present[number])
                labels[number]->setTextFill(Fill::solid(plain));
        }
    }
}

// Beside what is drawn, on the chart's own paper or on that of the slide, which may stay white on a page that turns
// dark.
bool keepWordsReadable(Reader& reader)
{
    // Elements with a ground of their own are left to keepLabelsReadable(). The rest are measured
    // against the chart's ground, and changed only if they are below visibleContrast and the
    // better plain colour reaches it.
    bool hasChanged = false;
    for (const ElementType type : {ElementType::Axis, ElementType::Legend, ElementType::Title, ElementType::DataLabel})
        for (Element* element : reader.all(type)) {
            if (element->ground() || !element->textFill())
                continue;
            const auto contrastOf = [&](const Color& color) {
                return drawing::contrast(color.toRgb(reader.theme()) | 0xFF000000, reader.ground());
            };
            const Color plain = std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, contrastOf);
            if (contrastOf(element->textFill()->color()) >= drawing::visibleContrast ||
                contrastOf(plain) < drawing::visibleContrast)
                continue;
            element->setTextFill(Fill::solid(plain));
            hasChanged = true;
        }
    return hasChanged;
}

// The series of a chart before and after a change, each with its ground.
class SeriesColors
{
public:
    // The former colours are held by reference and must outlive this object, as must the reader
    // whose elements are recoloured. The speaking places count as settled from the start, so the
    // others have to keep clear of them.
    SeriesColors(Reader& reader, const std::vector<QRgb>& former, QRgb formerGround,
                 const std::vector<size_t>& speaking)
        : m_reader(reader)
        , m_series(reader.series())
        , m_former(former)
        , m_formerGround(formerGround)
        , m_speaking(speaking.begin(), speaking.end())
        , m_settled(m_speaking)
    {
    }

    // Those that were told apart and seen before go on being so. What warns or agrees stays as it was, and nothing else
    // begins to. Greys give way to the others, behind which they stood.
    bool keepApart()
    {
        // Former colours are matched by place, which means nothing once series were added or
        // removed.
        if (m_series.size() != m_former.size())
            return false;
        // The speaking ones get their colours before the present colours are read, so that m_now
        // holds what the others are really compared with.
        for (const size_t number : m_speaking)
            recolorSeries(*m_series[number], seenShade(number));
        for (const Element* element : m_series)
            m_now.push_back(m_reader.seriesColor(*element));
        std::vector<size_t> order(m_series.size());
        std::iota(order.begin(), order.end(), 0);
        // The partition is stable: coloured ones come first, then greys, both in the order of the
        // chart. Whoever comes earlier settles earlier, and later ones must make way.
        std::ranges::stable_partition(order, [&](size_t number) { return isColored(m_former[number]); });
        // Each one that settles counts at once in worth() for those after it. If two series now
        // share a colour but didn't before, the first keeps it and the second has to move.
        for (const size_t number : order)
            if (const bool isPlain = m_now[number] != 0; !isPlain || worth(number, m_now[number]) >= enough)
                m_settled.insert(number);
        bool hasChanged = !m_speaking.empty();
        for (const size_t number : order)
            if (!m_settled.contains(number))
                hasChanged |= takeFreeColor(number);
        return hasChanged;
    }

private:
    static constexpr float enough = 0.9f; // of what is wanted
    // Brightness of the accents to try: 0 is the accent itself, values above it are lighter and
    // those below it darker.
    inline static const std::vector<double> shades{0.0, 0.4, -0.25, 0.6, -0.5};

    // Of its own colour. Thin lines are lost sooner than areas.
    Color seenShade(size_t number) const
    {
        constexpr double step = 0.05, furthest = 0.6;
        // Never more than it had before. On an unchanged ground the former colour therefore passes
        // at once and the loop makes no step.
        const float wanted = std::min(drawing::contrast(m_former[number], m_formerGround),
                                      m_series[number]->fill() ? drawing::visibleContrast : drawing::readableContrast);
        const double away = isDarkColor(m_reader.ground()) ? step : -step;
        const Color own = Color::fromRgb(m_former[number]);
        Color shade = own;
        for (double change = away; drawing::contrast(shown(shade), m_reader.ground()) < wanted; change += away) {
            // After twelve steps or so without success the former colour is returned as it was,
            // not the palest or darkest shade tried.
            if (std::abs(change) > furthest)
                return own;
            shade.setBrightness(change);
        }
        return shade;
    }

    // The first that goes with those that stay, else the best. Points of one colour share the next one, too.
    bool takeFreeColor(size_t number)
    {
        const QRgb left = m_now[number];
        std::optional<Color> best;
        // The present colour is the one to beat, measured by the wider distance. A candidate that
        // is only as good changes nothing.
        float most = worth(number, left, widelyApart);
        for (const Color& color : choiceFor(number)) {
            const float own = worth(number, shown(color), isColored(shown(color)) ? widelyApart : apart);
            if (own > most) {
                most = own;
                best = color;
            }
            // The choice is ordered by preference, so the search ends at the first that is good
            // enough, though a later one might score higher.
            if (most >= enough)
                break;
        }
        // Four bars that shared a blue and share a colour now move together. They are settled even
        // when nothing better was found, so that no second search could split them and later
        // series are compared with them.
        for (size_t same = number; same < m_series.size(); ++same)
            if (m_now[same] == left && m_former[same] == m_former[number]) {
                if (best) {
                    recolorSeries(*m_series[same], *best);
                    m_now[same] = shown(*best);
                }
                m_settled.insert(same);
            }
        return best.has_value();
    }

    // What sank into the ground takes another shade of the same colour first.
    std::vector<Color> choiceFor(size_t number) const
    {
        const QRgb former = m_former[number];
        std::vector<Color> choice;
        // Former greys try three greys made from the text colour first: on a light ground they are
        // lightened by 0.5, 0.35 or 0.65, on a dark one darkened by as much, and so drawn towards
        // the ground.
        if (!isColored(former))
            for (const double brightness : {0.5, 0.35, 0.65}) {
                Color grey(Color::Text1);
                grey.setTransform(drawing::ColorTransform::SaturationModulate, greyish);
                grey.setBrightness(isDarkColor(m_reader.ground()) ? -brightness : brightness);
                choice.push_back(grey);
            }
        std::vector<Color> accents;
        // Accents that are grey in this theme are left out, since they would turn a coloured
        // series into a grey one.
        for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
            if (const Color color{Color::SchemeColor(accent)}; isColored(shown(color)))
                accents.push_back(color);
        // Its own base colour is offered before the accents only to a series that is hard to see.
        // One that is seen but too near to another goes straight to the accents.
        if (visibility(number, m_now[number]) < enough)
            if (const Color& own = m_series[number]->mainFill()->color(); own.isScheme())
                std::ranges::copy(shadesOf({own.base()}, shades, former, m_reader.theme()), std::back_inserter(choice));
        std::ranges::copy(shadesOf(accents, shades, former, m_reader.theme()), std::back_inserter(choice));
        return choice;
    }

    // How well it can be seen, and told from those that stay, as far as it could before: 1 for all that is wanted.
    float worth(size_t number, QRgb color, float wanted = apart) const
    {
        if (beginsToWarn(number, color))
            return 0;
        // The weakest point decides. With a wanted distance of 0.13, two series that were 0.4
        // apart and are 0.12 apart now score 0.12 / 0.13 = 0.92, which is enough. If they were
        // only 0.1 apart and now are 0.08, they score 0.8, which isn't.
        float least = std::min(1.0f, visibility(number, color));
        for (const size_t other : m_settled)
            if (m_former[other] != m_former[number])
                least = std::min(least, drawing::difference(color, m_now[other]) /
                                            std::min(wanted, drawing::difference(m_former[number], m_former[other])));
        return least;
    }

    float visibility(size_t number, QRgb color) const
    {
        const QRgb ground = m_reader.ground();
        if (m_series.size() == 1 && isDarkColor(ground) &&
            drawing::relativeLuminance(color) < drawing::relativeLuminance(ground))
            return 0; // dark bars on a dark card
        const float before = drawing::contrast(m_former[number], m_formerGround);
        // A ratio to what is asked, which is at most what there was. If 1.5 is wanted, a contrast
        // of 1.4 gives 0.93 and passes, while 1.3 gives 0.87 and fails. It may exceed 1; worth()
        // cuts it there.
        return drawing::contrast(color, m_reader.ground()) / std::min(before, contrastFor(number, color));
    }

    // Areas of another hue are seen on any light ground that isn't as light. Greys may stand back.
    float contrastFor(size_t number, QRgb color) const
    {
        constexpr float forAreas = 1.5f, forAreasOnDark = 2.5f, forGreys = 2;
        constexpr int nearby = 45; // degrees
        const QRgb ground = m_reader.ground();
        const bool isInHueOfGround = isColored(ground) && hueDistance(color, ground) < nearby;
        const bool isAlone = m_series.size() == 1; // nothing has to be told from it
        // This comes before the test for greys, so a grey area on a light ground needs 1.5, and
        // the 2 below is for grey lines and for greys on a ground of their hue.
        if (m_series[number]->fill() && !isInHueOfGround)
            return !isDarkColor(ground) ? forAreas : isAlone ? drawing::visibleContrast : forAreasOnDark;
        if (!isColored(m_former[number]))
            return forGreys;
        return isAlone && isDarkColor(ground) ? drawing::readableContrast : drawing::visibleContrast;
    }

    bool beginsToWarn(size_t number, QRgb color) const
    {
        constexpr int nearby = 45; // degrees
        // Near a reddish speaking series only those may come that were near it before. With a red
        // one speaking, a former blue can't become an orange 30 degrees from the red, but a series
        // that already was such an orange can.
        return isColored(color) && !m_speaking.contains(number) && std::ranges::any_of(m_speaking, [&](size_t one) {
                   return colored::isReddish(m_former[one]) && hueDistance(color, m_former[one]) < nearby &&
                          (!isColored(m_former[number]) || hueDistance(m_former[number], m_former[one]) >= nearby);
               });
    }

    // Full alpha is set so that the value compares with those of Reader, which have it too.
    QRgb shown(const Color& color) const { return color.toRgb(m_reader.theme()) | 0xFF000000; }

    Reader& m_reader;
    std::vector<Element*> m_series;
    const std::vector<QRgb>& m_former;
    QRgb m_formerGround;
    std::set<size_t> m_speaking;
    // Copied from m_speaking, so it must stay declared after it: members are initialised in the
    // order of their declaration.
    std::set<size_t> m_settled;
    // Filled by appending in keepApart(), which therefore runs once for each object. worth() and
    // choiceFor() rely on it being there.
    std::vector<QRgb> m_now;
};

// Which the theme tells apart better than a shade near the other one would.
bool exchangeTwoColors(Reader& reader, const std::vector<QRgb>& former)
{
    // Works only if the series had exactly two former colours, and those that shared one now have
    // the same theme colour. All this is checked before anything is recoloured, so a false return
    // leaves the chart as it was.
    const std::vector<Element*> series = reader.series();
    std::map<QRgb, Fill> fills; // by their former colours
    for (size_t number = 0; number < series.size(); ++number) {
        const Fill fill = series[number]->mainFill().value_or(Fill());
        if (fill.kind() != drawing::FillType::Solid || !fill.color().isScheme() ||
            fills.try_emplace(former[number], fill).first->second != fill)
            return false;
    }
    if (fills.size() != 2)
        return false;
    // The map is sorted by former colour and has two entries here, so its first and last are the
    // pair. If the former brown has accent 1 and the former grey accent 2, brown gets accent 2 and
    // grey accent 1.
    std::swap(fills.begin()->second, fills.rbegin()->second);
    for (size_t number = 0; number < series.size(); ++number)
        recolorSeries(*series[number], fills.at(former[number]).color());
    return true;
}

// What stood out from all others does so again, in a shade of its new colour. Two colours change places only where no
// other chart has them.
bool keepLoudest(Reader& reader, const std::vector<QRgb>& former, QRgb formerGround, bool isAlone)
{
    constexpr float clearly = 1.3f;
    constexpr double step = 0.05, most = 0.8;
    const std::vector<Element*> series = reader.series();
    if (series.size() != former.size() || series.size() < 2)
        return false;
    const auto formerContrast = [&](QRgb color) { return drawing::contrast(color, formerGround); };
    // Several series may have this colour; below they are treated as one group by comparing
    // colours, not places.
    const QRgb loudest = std::ranges::max(former, {}, formerContrast);
    float others = 0, loud = 0; // at present
    for (size_t number = 0; number < series.size(); ++number) {
        const bool isLoudest = former[number] == loudest;
        // It must have led by a factor of 1.3. With 6 against 5 there was no clear lead, as 1.3 *
        // 5 = 6.5 is more than 6, and nothing is done.
        if (!isLoudest && clearly * formerContrast(former[number]) > formerContrast(loudest))
            return false;
        float& contrast = isLoudest ? loud : others;
        contrast = std::max(contrast, drawing::contrast(reader.seriesColor(*series[number]), reader.ground()));
    }
    // Nothing is lost as long as it is well visible by itself, or the others are less than 1.3
    // times as loud.
    if (loud >= drawing::visibleContrast || clearly * loud > others)
        return false;
    // It has to draw level with the loudest of the others, but not beyond readableContrast.
    const float enough = std::min(others, drawing::readableContrast);
    const double away = isDarkColor(reader.ground()) ? step : -step;
    for (size_t number = 0; number < series.size(); ++number) {
        const std::optional<Fill>& fill = series[number]->mainFill();
        if (former[number] != loudest || !fill || fill->kind() != drawing::FillType::Solid)
            continue;
        // Past the shade of another one that has the same accent.
        const auto isApart = [&](const Color& shade, float least) {
            return std::ranges::all_of(series, [&](const Element* other) {
                // Those of the loudest colour are passed over, since they get the same treatment
                // and needn't differ from one another.
                return former[size_t(std::ranges::find(series, other) - series.begin())] == loudest ||
                       drawing::difference(shade.toRgb(reader.theme()), reader.seriesColor(*other)) >= least;
            });
        };
        Color shade = fill->color();
        // Steps are added to the brightness that the fill already has and clamped to the valid
        // range. If no shade fits, the last one tried remains for the tests below.
        for (double change = away; std::abs(change) <= most; change += away) {
            shade.setBrightness(std::clamp(fill->color().brightness() + change, -1.0, 1.0));
            if (drawing::contrast(shade.toRgb(reader.theme()), reader.ground()) >= enough && isApart(shade, apart))
                break;
        }
        // The exchange is tried only if the shade would come close to another series. It recolours
        // all series at once, hence the return from within the loop.
        if (isAlone && !isApart(shade, widelyApart) && exchangeTwoColors(reader, former))
            return true;
        if (isApart(shade, apart))
            recolorSeries(*series[number], shade);
    }
    // True even if no shade was far enough apart and nothing was set; the caller then merely
    // checks the labels as well.
    return true;
}

// Bars, slices and lines that stood behind a strong one do so again, in a paler or darker shade of their new colour.
bool keepQuiet(Reader& reader, const std::vector<QRgb>& former, QRgb formerGround)
{
    constexpr float clearly = 1.5f, tolerance = 1.3f;
    constexpr int dull = 96;                              // of 255: an orange is strong, however light
    const float onDark = 2.5f, ofArea = 1.5f, ofLine = 2; // where greys are lost sooner
    constexpr double step = 0.05, most = 0.85;
    const std::vector<Element*> series = reader.series();
    if (series.size() != former.size() || series.size() < 2)
        return false;
    const auto formerContrast = [&](QRgb color) { return drawing::contrast(color, formerGround); };
    const float loudest = formerContrast(std::ranges::max(former, {}, formerContrast));
    const double towardsGround = isDarkColor(reader.ground()) ? -step : step;
    bool hasChanged = false;
    for (size_t number = 0; number < series.size(); ++number) {
        const float leastSeen = isDarkColor(reader.ground()) ? onDark : series[number]->fill() ? ofArea : ofLine;
        // A series that stood at 1.2 isn't pushed back below what can be seen, so an area on a
        // light ground aims at 1.5 at least.
        const float wanted = std::max(leastSeen, formerContrast(former[number]));
        const std::optional<Fill>& fill = series[number]->mainFill();
        // Only what was dull, faint and clearly behind the loudest is to be quiet. With 1.8
        // against 5 it was, as 1.5 * 1.8 = 2.7 is less than 5; with 1.8 against 2.5 it wasn't.
        if (!fill || chromaOf(former[number]) > dull || wanted >= drawing::visibleContrast ||
            clearly * wanted > loudest || fill->kind() != drawing::FillType::Solid)
            continue;
        Color shade = fill->color();
        const auto contrast = [&] { return drawing::contrast(shade.toRgb(reader.theme()), reader.ground()); };
        // A grey that aims at 1.8 is left alone up to 1.3 * 1.8 = 2.34. Beyond this it is moved
        // until it is at 1.8 or just below, not merely back within the tolerance.
        if (contrast() <= tolerance * wanted)
            continue;
        for (double change = towardsGround; contrast() > wanted && std::abs(change) <= most; change += towardsGround)
            shade.setBrightness(std::clamp(fill->color().brightness() + change, -1.0, 1.0));
        const auto isLost = [&](const Element* other) { // in one that had to become lighter on the dark
            const size_t place = size_t(std::ranges::find(series, other) - series.begin());
            // Being quiet comes second to being told apart: if the paler shade came too near to a
            // series that had another colour, this one stays as loud as it is.
            return former[place] != former[number] &&
                   drawing::difference(shade.toRgb(reader.theme()), reader.seriesColor(*other)) <
                       std::min(apart, drawing::difference(former[number], former[place]));
        };
        if (std::ranges::any_of(series, isLost))
            continue;
        recolorSeries(*series[number], shade);
        hasChanged = true;
    }
    return hasChanged;
}

// Rules beyond the shorter of the two lists have no counterpart and are left as they are.
void keepRulesQuiet(Reader& reader, const std::vector<ChartContrasts::Rule>& former)
{
    constexpr float louder = 1.5f;
    constexpr int moreColorful = 48;   // of 255
    constexpr int step = 5, most = 95; // percent
    const std::vector<Element*> rules = reader.rules();
    for (size_t number = 0; number < std::min(rules.size(), former.size()); ++number) {
        const QRgb present = reader.lineColor(*rules[number]);
        const float contrast = former[number].contrast;
        // A rule that had a contrast of 1.3 may have up to 1.95 before it counts as louder. One
        // without a line equals the ground, so its chroma isn't judged and no line is drawn for
        // it.
        if (drawing::contrast(reader.ground(), present) < louder * contrast &&
            (present == reader.ground() || chromaOf(present) < former[number].chroma + moreColorful))
            continue;
        const QRgb text = Color(Color::Text1).toRgb(reader.theme());
        // Brightness moves the text colour towards the ground: darker where the text is the
        // lighter of the two, else lighter.
        const int direction = drawing::relativeLuminance(text) > drawing::relativeLuminance(reader.ground()) ? -1 : 1;
        Color faint(Color::Text1);
        // Keeps the faintest grey that still has the former contrast, since the loop ends at the
        // first that falls below it. If already the first step does, the rule gets the plain text
        // colour. Whole percents avoid the drift of added fractions.
        for (int percent = step; percent <= most; percent += step) {
            Color next(Color::Text1);
            next.setTransform(drawing::ColorTransform::SaturationModulate, greyish);
            next.setBrightness(direction * percent / 100.0);
            if (drawing::contrast(next.toRgb(reader.theme()), reader.ground()) < contrast)
                break;
            faint = next;
        }
        rules[number]->setLineFill(Fill::solid(faint));
    }
}

// Programs give series the accents in turn. Another one has been picked as much as any colour.
std::vector<colored::Paint> withChosenAccents(std::vector<colored::Paint> series)
{
    // The seventh series starts again with accent 1. The third one in accent 3 counts as given by
    // the program, but in accent 1 as picked. The list is a copy, so the caller's paints keep
    // their own marks.
    for (size_t number = 0; number < series.size(); ++number)
        if (const Color& color = series[number].fill.color(); !series[number].isOfPage && color.isScheme())
            series[number].isPicked = color.getScheme() != Color::Accent1 + int(number % 6);
    return series;
}

template<class Visit>
void forEachChart(_Slide& slide, const Visit& visit) // with the ground behind it
{
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    // A shape is added to the grounds after its visit, so a chart sees behind it only what came
    // earlier in the list, and not itself.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (shape.hasChart() == TriTrue && !chart::Chart(shape).isNull())
            visit(shape, grounds.behind(shape.frame()));
        grounds.add(shape);
    }
}

} // namespace

ChartContrasts::ChartContrasts(_Slide& slide, const std::vector<colored::Thing>& things)
{
    const colored::Dress dress(slide);
    forEachChart(slide, [&](Shape& shape, const std::optional<QColor>& behind) {
        Reader reader(shape, behind);
        Former& former = m_charts[shape.id()];
        std::vector<colored::Paint> paints;
        for (const Element* series : reader.series()) {
            former.series.push_back(reader.seriesColor(*series));
            paints.push_back(reader.seriesPaint(*series));
        }
        // The marks for chosen accents are used for this question alone; the own colours below are
        // sought among the unchanged paints.
        former.speaking = colored::speakingAmong(withChosenAccents(paints), dress);
        const std::vector<QRgb> own = colored::ownColorsAmong(paints, slide);
        const bool isRedAlone = !former.speaking.empty() && std::ranges::all_of(own, colored::isReddish) &&
                                std::ranges::none_of(paints, [](const colored::Paint& one) {
                                    return colored::toneOfOpposite(one.color) == colored::Tone::Green;
                                });
        // With all places listed as speaking, keepApart() returns every series to its former
        // colour. If reds are the only own colours and no green stands against them, just the
        // speaking ones are held and the others may follow the theme.
        if (!own.empty() && !isRedAlone) { // the others are told apart from these
            former.speaking.resize(paints.size());
            std::iota(former.speaking.begin(), former.speaking.end(), 0);
        }
        former.ground = reader.ground();
        former.labels = contrastsOfLabels(reader);
        for (const Element* rule : reader.rules()) {
            const QRgb color = reader.lineColor(*rule);
            former.rules.push_back({drawing::contrast(color, former.ground), chromaOf(color)});
        }
    });
    // With several charts, a colour in the text could belong to a series of either. The list
    // mustn't be empty either, because fellowsOf() starts from its first colour.
    if (m_charts.size() == 1 && !m_charts.begin()->series.empty())
        m_charts.begin()->fellows = fellowsOf(m_charts.begin()->series, things);
}

// The series that words mean which are in a hue beside its own: a red orange below orange bars. By their colours; none
// where two words would mean the same one, or only one is so. Dull greens and browns are told apart, too.
static std::map<QRgb, size_t> meantByHue(const std::vector<QRgb>& series, const std::vector<colored::Thing>& things)
{
    constexpr int nearHue = 35, apart = 15, farther = 3; // degrees, times as far to any other
    std::map<QRgb, size_t> meant;
    std::set<QRgb> taken;
    for (const colored::Thing& thing : things)
        for (const TextRun& run : thing.words) {
            const std::optional<QRgb> color =
                thing.isOfTable() ? std::nullopt : colored::pickedColorOf(run, colored::leastChroma);
            if (!color || meant.contains(*color))
                continue;
            // A series without a hue gets 360, more than two hues can ever be apart, so it is
            // neither taken as the nearest nor in the way of another.
            const auto distance = [&](QRgb one) {
                return hasHue(one, colored::leastChroma) ? hueDistance(one, *color) : 360;
            };
            const auto nearest = std::ranges::min_element(series, {}, distance);
            // With a word 10 degrees from its series, any other must be 30 or more away; with one
            // only 2 degrees away, the floor of 15 counts.
            const auto isApart = [&](QRgb other) {
                return other == *nearest || distance(other) >= std::max(apart, farther * distance(*nearest));
            };
            const bool isMeant = distance(*nearest) <= nearHue && std::ranges::all_of(series, isApart);
            if (!isMeant && !isColored(*color))
                continue; // a grey
            // One coloured word that fits no series, or a second colour for a series already
            // taken, makes the whole reading doubtful, and all matches are dropped.
            if (!isMeant || !taken.insert(*nearest).second)
                return {};
            meant.emplace(*color, size_t(nearest - series.begin()));
        }
    // A single match may be chance, so at least two different colours must each have found their
    // series.
    return meant.size() > 1 ? meant : std::map<QRgb, size_t>();
}

// Things and words in the colour of one series among others. Where there is only one, a figure is taken from it.
std::vector<ChartContrasts::Fellow> ChartContrasts::fellowsOf(const std::vector<QRgb>& series,
                                                              const std::vector<colored::Thing>& things)
{
    std::vector<Fellow> fellows;
    const auto isOther = [&](QRgb color) { return differenceBetween(color, series.front()) > colored::same; };
    const bool areMany = std::ranges::any_of(series, isOther);
    const std::map<QRgb, size_t> meant = meantByHue(series, things);
    const auto add = [&](const colored::Thing& thing, QRgb color, const TextRuns& words) {
        // The same colour goes before a similar hue. If several series have it, the first stands
        // for them all.
        const auto same = std::ranges::find_if(
            series, [&](QRgb one) { return isColored(one) && differenceBetween(color, one) <= colored::same; });
        if (same != series.end())
            fellows.push_back({thing.place, size_t(same - series.begin()), words});
        else if (const auto near = meant.find(color); near != meant.end())
            fellows.push_back({thing.place, near->second, words});
    };
    for (const colored::Thing& thing : things) {
        if (thing.isOfTable())
            continue;
        // A fellow without words stands for the fill of a shape; keep() and keepFellows() tell the
        // two kinds apart by this.
        if (thing.fill && areMany)
            add(thing, thing.fill->color, {});
        // Each run becomes a fellow of its own, so keepFellows() can take the first word of a
        // fellow as the only one.
        for (const TextRun& run : thing.words)
            if (const std::optional<QRgb> color = colored::pickedColorOf(run, colored::leastChroma);
                color && (areMany || colored::isFigure(thing.text.mid(run.start, run.length))))
                add(thing, *color, {run});
    }
    return fellows;
}

void ChartContrasts::keep(_Slide& slide, const colored::KeptLooks& kept) const
{
    // True if the fellow's own colour, of its fill or of its words, is among the looks that are
    // kept through the change.
    const auto staysWith = [&](const Fellow& fellow) {
        const auto look = kept.find(fellow.place);
        return look != kept.end() &&
               (fellow.words.empty() ? look->second.fill.has_value() : !look->second.words.empty());
    };
    forEachChart(slide, [&](Shape& shape, const std::optional<QColor>& behind) {
        const auto former = m_charts.find(shape.id());
        if (former == m_charts.end())
            return;
        // Made before the first series is touched and asked to note after the last correction, so
        // it spans all changes in between.
        const OwnChartColors own(shape);
        Reader reader(shape, behind);
        std::vector<size_t> speaking = former->speaking;
        // A fellow that keeps its colour would no longer match a series that moved on, so the
        // whole chart goes back to its former colours.
        if (std::ranges::any_of(former->fellows, staysWith)) { // the others are told apart from it
            speaking.resize(former->series.size());
            std::iota(speaking.begin(), speaking.end(), 0);
        }
        // The order matters: keepLoudest() and keepQuiet() start from the colours that this step
        // leaves, and the labels come last because these colours are their ground.
        bool haveNewColors = SeriesColors(reader, former->series, former->ground, speaking).keepApart();
        // Compared by the colours before the change: if another chart shared one of them,
        // exchanging two here would make the same colour mean different things on the slide.
        const bool isAlone = std::ranges::none_of(m_charts, [&](const Former& other) {
            return &other != &*former && std::ranges::find_first_of(other.series, former->series) != other.series.end();
        });
        haveNewColors |= keepLoudest(reader, former->series, former->ground, isAlone);
        const auto isInKey = [](const Fellow& fellow) { return fellow.words.empty(); };
        // Two or more shapes filled in series colours are taken for a key drawn by hand.
        if (std::ranges::count_if(former->fellows, isInKey) < 2) // drawn beside it, and kept with its colours
            haveNewColors |= keepQuiet(reader, former->series, former->ground);
        keepRulesQuiet(reader, former->rules);
        haveNewColors |= keepWordsReadable(reader);
        // The labels there were before are checked even if nothing was recoloured here, since the
        // change itself may have altered what lies below them.
        if (haveNewColors || !former->labels.empty())
            keepLabelsReadable(shape, behind, former->labels);
        own.note();
    });
}

// In a tint that tells a slice from others, words would hardly stand out from plain ones.
static Fill fillOfWords(const Fill& series, QRgb former, const drawing::SchemeColorInterpreter& theme)
{
    // A lightened theme colour counts as a tint once its chroma is less than half the former one:
    // from 160 down to 70 the words take the base colour, at 90 they take the same shade as the
    // series.
    const bool isTint = series.kind() == drawing::FillType::Solid && series.color().isScheme() &&
                        series.color().brightness() > 0 && 2 * chromaOf(series.color().toRgb(theme)) < chromaOf(former);
    return isTint ? Fill::solid(series.color().base()) : series;
}

void ChartContrasts::keepFellows(_Slide& slide) const
{
    if (m_charts.size() != 1 || m_charts.begin()->fellows.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Read from the slide again, as keep() may have given the series other shades. A series
    // without a fill adds an empty one, so that places still match.
    std::vector<Fill> series;
    forEachChart(slide, [&](Shape& shape, const std::optional<QColor>& behind) {
        Reader reader(shape, behind);
        for (const Element* element : reader.series())
            series.push_back(element->mainFill().value_or(Fill()));
    });
    // With a different number of series the stored places would point to the wrong ones, so
    // nothing is passed on.
    if (series.size() == m_charts.begin()->series.size())
        colored::forEachThing(slide, [&](const auto& place, Shape*, theme_color::IShapeFillAgent& agent) {
            for (const Fellow& fellow : m_charts.begin()->fellows) {
                // The loop goes on after a match, as one place can have a fellow for its fill and
                // others for its words.
                if (fellow.place != place)
                    continue;
                if (fellow.words.empty()) {
                    agent.setForeFill(series[fellow.series]);
                    continue;
                }
                TextRuns words = fellow.words;
                const Fill& now = series[fellow.series];
                const QRgb former = m_charts.begin()->series[fellow.series];
                // If the series looks as it did, the words are set to the fill stored before the
                // change, which may be a slightly different shade of their own. Only a new colour
                // is passed on to them.
                if (now.kind() != drawing::FillType::Solid || differenceBetween(now.color().toRgb(theme), former) >
                                                                  colored::same) // else they have their own shade
                    words.front().fill = fillOfWords(now, former, theme);
                agent.setTextFills(words);
            }
        });
}
