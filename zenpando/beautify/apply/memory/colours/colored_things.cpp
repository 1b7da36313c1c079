#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/shared_colors.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"

#include <QColor>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Fill;
using drawing::FillType;
using theme_color::CellFillAgent;
using theme_color::ShapeFillAgent;

using Theme = drawing::SchemeColorInterpreter;

namespace colored
{

namespace
{

void add(std::vector<QRgb>& colors, const std::optional<Fill>& fill, const Theme& theme)
{
    if (const std::optional<Paint> paint = paintOf(fill, theme))
        colors.push_back(paint->color);
}

bool isIn(const std::vector<QRgb>& colors, QRgb color)
{
    return std::ranges::any_of(colors, [&](QRgb one) { return differenceBetween(one, color) <= same; });
}

} // namespace

Tone toneOf(QRgb color)
{
    constexpr double saturated = 0.5, darkest = 0.25, lightest = 0.72;
    const QColor shown(color);
    if (shown.hslSaturationF() < saturated || shown.lightnessF() < darkest || shown.lightnessF() > lightest)
        return Tone::None;
    const int hue = shown.hslHue();
    if (hue <= 10 || hue >= 345)
        return Tone::Red;
    return hue >= 32 && hue <= 58 ? Tone::Amber : hue >= 80 && hue <= 165 ? Tone::Green : Tone::None;
}

std::optional<Paint> paintOf(const std::optional<Fill>& fill, const Theme& theme, int least)
{
    if (!fill || fill->kind() != FillType::Solid)
        return {};
    const QRgb color = fill->color().toRgb(theme) | 0xFF000000;
    return chromaOf(color) < least ? std::nullopt : std::optional(Paint{*fill, color, !fill->color().isScheme()});
}

Fill fixed(const Paint& paint)
{
    if (paint.isPicked)
        return paint.fill;
    drawing::Color color = drawing::Color::fromRgb(paint.color);
    color.setTransparency(paint.fill.transparency());
    return Fill::solid(color);
}

bool isFigure(const QString& text)
{
    constexpr int mostLetters = 3; // of a unit
    const auto letters = std::ranges::count_if(text, [](QChar one) { return one.isLetter(); });
    return letters <= mostLetters && std::ranges::any_of(text, [](QChar one) { return one.isDigit(); });
}

bool isExclamation(const QString& text)
{
    static const QStringList marks{QStringLiteral("!"), QStringLiteral("?"), QStringLiteral("⚠")};
    return marks.contains(text.trimmed());
}

bool Thing::isLike(const Thing& other) const
{
    constexpr double tolerance = 0.1;
    const QSizeF difference = frame.size() - other.frame.size();
    return isOfTable() || other.isOfTable() ? place.first == other.place.first
                                            : std::abs(difference.width()) <= tolerance * frame.width() &&
                                                  std::abs(difference.height()) <= tolerance * frame.height();
}

bool Thing::isCaptionOf(const Thing& other) const
{
    constexpr double wider = 1.1;
    return !words.empty() && other.frame.contains(frame.center()) && frame.width() <= wider * other.frame.width();
}

std::array<std::vector<const Thing*>, 2> linesThrough(const Thing& first, const std::vector<Thing>& things)
{
    constexpr double equal = 0.1, similar = 0.4;
    const auto isPart = [&](const Thing& thing) {
        const auto differ = [](double a, double b) { return std::abs(a - b) / std::max({a, b, 1.0}); };
        const double widths = differ(first.frame.width(), thing.frame.width());
        const double heights = differ(first.frame.height(), thing.frame.height());
        return !thing.isOfTable() && thing.fill && thing.fill->isPicked && std::min(widths, heights) <= equal &&
               std::max(widths, heights) <= similar;
    };
    if (!isPart(first))
        return {};
    std::vector<const Thing*> row, column;
    for (const Thing& thing : things) {
        if (!isPart(thing))
            continue;
        if (thing.frame.top() < first.frame.bottom() && thing.frame.bottom() > first.frame.top())
            row.push_back(&thing);
        if (thing.frame.left() < first.frame.right() && thing.frame.right() > first.frame.left())
            column.push_back(&thing);
    }
    std::ranges::stable_sort(row, {}, [](const Thing* one) { return one->frame.left(); });
    std::ranges::stable_sort(column, {}, [](const Thing* one) { return one->frame.top(); });
    return {row, column};
}

void forEachThing(_Slide& slide,
                  const std::function<void(const std::pair<int, int>&, Shape*, theme_color::IShapeFillAgent&)>& visit)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (Table* table = shape.table()) {
            int number = 0;
            for (CellFillAgent& cell : CellFillAgent::cellsOf(*table))
                visit({shape.id(), ++number}, nullptr, cell);
        } else if (!leaf->isPicture() && !leaf->isEmbeddedObject() && shape.hasChart() != TriTrue &&
                   shape.hasSmartArt() != TriTrue && !shape.isTitle()) {
            ShapeFillAgent agent(shape);
            visit({shape.id(), 0}, &shape, agent);
        }
    }
}

Dress::Dress(_Slide& slide)
{
    for (SlideBase* page = &slide; page; page = page->parentPage()) {
        const Theme theme = page->themeAgent().interpreter();
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            const Shape& shape = leaf->api();
            if (shape.isTitle())
                for (const TextRun& run : textRunsOf(shape))
                    add(m_words, run.fill, theme);
            if (page != &slide) {
                add(m_art, shape.fill(), theme);
                add(m_art, shape.line().fill(), theme);
            }
        }
    }
}

bool Dress::has(QRgb color) const
{
    return isIn(m_art, color) || isIn(m_words, color);
}

bool Dress::hasWordsIn(QRgb color) const
{
    return isIn(m_words, color);
}

} // namespace colored
