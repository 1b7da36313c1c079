#include "zenpando/beautify/apply/memory/colours/chart_contrasts.h"

#include "zenpando/beautify/apply/memory/colours/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/own_chart_colors.h"
#include "zenpando/document/slides/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/drawing/scheme.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using chart::Element;
using chart::ElementType;
using drawing::Color;
using drawing::Fill;

namespace
{

class Reader
{
public:
    Reader(Shape& shape, const std::optional<QColor>& behind)
        : m_theme(shape.page().themeAgent().interpreter())
        , m_elements(chart::Chart(shape).elements())
        , m_kind(chart::Chart(shape).mainType())
    {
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
        std::vector<Element*> found = all(ElementType::GridLines);
        std::ranges::copy(all(ElementType::Axis), std::back_inserter(found));
        return found;
    }

    // Of a pie there are only its slices.
    std::vector<Element*> series()
    {
        std::vector<Element*> found = all(ElementType::Series);
        const bool isRound = m_kind == chart::Kind::Pie || m_kind == chart::Kind::Doughnut;
        const bool isOfLines =
            m_kind == chart::Kind::Line || m_kind == chart::Kind::Scatter || m_kind == chart::Kind::Radar;
        std::erase_if(found, [&](const Element* element) {
            return (isRound && element->point() < 0) || !(element->fill() || (isOfLines && element->lineFill()));
        });
        return found;
    }

    colored::Paint seriesPaint(const Element& element) const
    {
        constexpr int anyChroma = 0;
        return colored::paintOf(element.fill() ? element.fill() : element.lineFill(), m_theme, anyChroma)
            .value_or(colored::Paint());
    }
    QRgb seriesColor(const Element& element) const
    {
        return colorOf(element.fill() ? element.fill() : element.lineFill(), 0);
    }
    QRgb lineColor(const Element& element) const { return colorOf(element.lineFill(), m_ground); }
    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }
    QRgb ground() const { return m_ground; }

private:
    QRgb colorOf(const std::optional<Fill>& fill, QRgb otherwise) const
    {
        return fill && fill->kind() == drawing::FillType::Solid
                   ? drawing::blended(fill->color().toRgb(m_theme), otherwise | 0xFF000000) | 0xFF000000
                   : otherwise;
    }

    drawing::SchemeColorInterpreter m_theme;
    std::vector<Element> m_elements;
    chart::Kind m_kind;
    QRgb m_ground = 0;
};

// In the small squares of a legend.
bool areConfused(QRgb one, QRgb other)
{
    constexpr int alikeHue = 35, alikeGrey = 48; // degrees, of 255
    constexpr float alike = 1.6f;                // contrast
    if (drawing::contrast(one, other) >= alike)
        return false;
    return isColored(one) && isColored(other) ? hueDistance(one, other) < alikeHue
                                              : differenceBetween(one, other) < alikeGrey;
}

void recolor(Element& element, const Color& color)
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

// Labels lie on bars and slices that may be light now.
void keepLabelsReadable(Reader& reader)
{
    for (Element* label : reader.all(ElementType::DataLabel)) {
        if (!label->ground() || !label->textFill())
            continue;
        const auto contrastOf = [&](const Color& color) {
            return drawing::contrast(color.toRgb(reader.theme()), label->ground()->color().toRgb(reader.theme()));
        };
        if (contrastOf(label->textFill()->color()) < drawing::visibleContrast)
            label->setTextFill(
                Fill::solid(std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, contrastOf)));
    }
}

// Those that were told apart before go on being so. What warns or agrees stays as it was, and nothing else begins to.
bool keepApart(Reader& reader, const std::vector<QRgb>& former, const std::vector<size_t>& speaking)
{
    const std::vector<Element*> series = reader.series();
    if (series.size() != former.size())
        return false;
    for (const size_t number : speaking)
        recolor(*series[number], Color::fromRgb(former[number]));
    std::vector<QRgb> now;
    for (const Element* element : series)
        now.push_back(reader.seriesColor(*element));
    const auto speaks = [&](size_t number) { return std::ranges::find(speaking, number) != speaking.end(); };
    const auto beginsToWarn = [&](size_t number, QRgb color) {
        constexpr int nearby = 45; // degrees
        return isColored(color) && !speaks(number) && std::ranges::any_of(speaking, [&](size_t one) {
                   return colored::isReddish(former[one]) && hueDistance(color, former[one]) < nearby &&
                          (!isColored(former[number]) || hueDistance(former[number], former[one]) >= nearby);
               });
    };
    const auto isLost = [&](size_t number, QRgb color, size_t count) {
        if (beginsToWarn(number, color))
            return true;
        for (size_t other = 0; other < series.size(); ++other)
            if ((other < count || speaks(other)) && other != number && !areConfused(former[other], former[number]) &&
                areConfused(now[other], color))
                return true;
        return false;
    };
    std::vector<Color> choice;
    for (const double brightness : {0.0, 0.4, -0.25})
        for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent) {
            choice.emplace_back(Color::SchemeColor(accent));
            choice.back().setBrightness(brightness);
        }
    constexpr float seen = 1.5f;
    bool hasChanged = !speaking.empty();
    for (size_t number = 0; number < series.size(); ++number) {
        if (former[number] == now[number] || !isLost(number, now[number], number))
            continue;
        const auto free = std::ranges::find_if(choice, [&](const Color& color) {
            const QRgb shown = color.toRgb(reader.theme()) | 0xFF000000;
            return isColored(shown) && drawing::contrast(shown, reader.ground()) >= seen &&
                   !isLost(number, shown, series.size());
        });
        if (free == choice.end())
            continue;
        hasChanged = true;
        const QRgb left = now[number], taken = free->toRgb(reader.theme()) | 0xFF000000;
        for (size_t same = number; same < series.size(); ++same) // points of one colour share the next one, too
            if (now[same] == left && former[same] == former[number]) {
                recolor(*series[same], *free);
                now[same] = taken;
            }
    }
    return hasChanged;
}

// What stood out from all others does so again, in a shade of its new colour.
bool keepLoudest(Reader& reader, const std::vector<QRgb>& former, QRgb formerGround)
{
    constexpr float clearly = 1.3f;
    constexpr double step = 0.05, most = 0.6;
    const std::vector<Element*> series = reader.series();
    if (series.size() != former.size() || series.size() < 2)
        return false;
    const auto formerContrast = [&](QRgb color) { return drawing::contrast(color, formerGround); };
    const QRgb loudest = std::ranges::max(former, {}, formerContrast);
    float others = 0, loud = 0; // at present
    for (size_t number = 0; number < series.size(); ++number) {
        const bool isLoudest = former[number] == loudest;
        if (!isLoudest && clearly * formerContrast(former[number]) > formerContrast(loudest))
            return false;
        float& contrast = isLoudest ? loud : others;
        contrast = std::max(contrast, drawing::contrast(reader.seriesColor(*series[number]), reader.ground()));
    }
    if (loud >= drawing::visibleContrast || clearly * loud > others)
        return false;
    const float enough = std::min(others, drawing::readableContrast);
    const double away = isDarkColor(reader.ground()) ? step : -step;
    for (size_t number = 0; number < series.size(); ++number) {
        const std::optional<Fill>& fill = series[number]->fill() ? series[number]->fill() : series[number]->lineFill();
        if (former[number] != loudest || !fill || fill->kind() != drawing::FillType::Solid)
            continue;
        Color shade = fill->color();
        for (double change = away; std::abs(change) <= most; change += away) {
            shade.setBrightness(std::clamp(fill->color().brightness() + change, -1.0, 1.0));
            if (drawing::contrast(shade.toRgb(reader.theme()), reader.ground()) >= enough)
                break;
        }
        recolor(*series[number], shade);
    }
    return true;
}

void keepRulesQuiet(Reader& reader, const std::vector<ChartContrasts::Rule>& former)
{
    constexpr float louder = 1.5f;
    constexpr int moreColorful = 48;            // of 255
    constexpr int step = 5, most = 95;          // percent
    constexpr int greyish = drawing::whole / 3; // darker, a pale blue would shine
    const std::vector<Element*> rules = reader.rules();
    for (size_t number = 0; number < std::min(rules.size(), former.size()); ++number) {
        const QRgb present = reader.lineColor(*rules[number]);
        const float contrast = former[number].contrast;
        if (drawing::contrast(reader.ground(), present) < louder * contrast &&
            (present == reader.ground() || chromaOf(present) < former[number].chroma + moreColorful))
            continue;
        const QRgb text = Color(Color::Text1).toRgb(reader.theme());
        const int direction = drawing::relativeLuminance(text) > drawing::relativeLuminance(reader.ground()) ? -1 : 1;
        Color faint(Color::Text1);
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

template<class Visit>
void forEachChart(_Slide& slide, const Visit& visit) // with the ground behind it
{
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (shape.hasChart() == TriTrue && !chart::Chart(shape).isNull())
            visit(shape, grounds.behind(shape.frame()));
        grounds.add(shape);
    }
}

} // namespace

ChartContrasts::ChartContrasts(_Slide& slide)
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
        former.speaking = colored::speakingAmong(paints, dress);
        former.ground = reader.ground();
        for (const Element* rule : reader.rules()) {
            const QRgb color = reader.lineColor(*rule);
            former.rules.push_back({drawing::contrast(color, former.ground), chromaOf(color)});
        }
    });
}

void ChartContrasts::keep(_Slide& slide) const
{
    forEachChart(slide, [&](Shape& shape, const std::optional<QColor>& behind) {
        const auto former = m_charts.find(shape.id());
        if (former == m_charts.end())
            return;
        const OwnChartColors own(shape);
        Reader reader(shape, behind);
        bool haveNewColors = keepApart(reader, former->series, former->speaking);
        haveNewColors |= keepLoudest(reader, former->series, former->ground);
        keepRulesQuiet(reader, former->rules);
        if (haveNewColors) {
            Reader now(shape, behind);
            keepLabelsReadable(now);
        }
        own.note();
    });
}
