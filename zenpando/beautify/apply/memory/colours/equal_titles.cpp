#include "zenpando/beautify/apply/memory/colours/equal_titles.h"

#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A slide that has its former design again may call another colour by that name.
bool canTakeColorOf(const Heading& usual, const Heading& heading)
{
    const auto colorOn = [&](_Slide& slide) { return usual.color.toRgb(slide.themeAgent().interpreter()); };
    const std::optional<QColor> ground = SlideGrounds(*heading.slide).behind(shapeWordBounds(*heading.shape));
    return ground && colorOn(*heading.slide) == colorOn(*usual.slide) &&
           drawing::contrast(colorOn(*heading.slide), ground->rgb()) >= drawing::readableContrast;
}

} // namespace

std::optional<drawing::Color> colorOfAllWords(const Shape& text)
{
    const TextRuns runs = textRunsOf(text);
    const bool isOne = !runs.empty() && runs.front().fill.kind() == drawing::FillType::Solid &&
                       std::ranges::all_of(runs, [&](const TextRun& run) { return run.fill == runs.front().fill; });
    return isOne ? std::optional(runs.front().fill.color()) : std::nullopt;
}

HRESULT makeHeadingsAlike(const std::vector<Heading>& headings)
{
    constexpr ptrdiff_t fewest = 3;
    const auto countOf = [&](const Heading& one) { return std::ranges::count(headings, one.color, &Heading::color); };
    const Heading& usual = *std::ranges::max_element(headings, {}, countOf);
    if (countOf(usual) < fewest || 2 * countOf(usual) <= std::ssize(headings))
        return S_FALSE;
    HRESULT done = S_FALSE;
    for (const Heading& heading : headings) {
        if (heading.color == usual.color || !canTakeColorOf(usual, heading))
            continue;
        const OwnColors own(*heading.shape);
        heading.shape->textFrame().textRange().font().setColor(usual.color);
        if (done = own.note(); failed(done))
            return done;
    }
    return done;
}

HRESULT keepTitlesAlike(const std::vector<SlideInLook>& slides)
{
    std::map<QRgb, std::vector<Heading>> titles; // by their former colour
    for (const SlideInLook& one : slides) {
        const Shape* former = one.isText ? titlePlaceholderOf(one.former->shapes()) : nullptr;
        Shape* now = former ? titlePlaceholderOf(one.now->shapes()) : nullptr;
        const std::optional<drawing::Color> before = now ? colorOfAllWords(*former) : std::nullopt;
        const std::optional<drawing::Color> color = before ? colorOfAllWords(*now) : std::nullopt;
        if (color)
            titles[before->toRgb(one.former->themeAgent().interpreter())].push_back({one.now, now, *color});
    }
    HRESULT done = S_FALSE;
    for (const auto& [before, alike] : titles) {
        const HRESULT code = makeHeadingsAlike(alike);
        if (failed(code))
            return code;
        if (code == S_OK)
            done = S_OK;
    }
    return done;
}
