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

// Of all its words.
std::optional<drawing::Color> colorOf(const Shape& title)
{
    const TextRuns runs = textRunsOf(title);
    const bool isOne = !runs.empty() && runs.front().fill.kind() == drawing::FillType::Solid &&
                       std::ranges::all_of(runs, [&](const TextRun& run) { return run.fill == runs.front().fill; });
    return isOne ? std::optional(runs.front().fill.color()) : std::nullopt;
}

struct Title {
    _Slide* slide;
    Shape* shape;
    drawing::Color color;
};

// A slide that has its former design again may call another colour by that name.
bool canTakeColorOf(const Title& usual, const Title& title)
{
    const auto colorOn = [&](_Slide& slide) { return usual.color.toRgb(slide.themeAgent().interpreter()); };
    const std::optional<QColor> ground = SlideGrounds(*title.slide).behind(shapeWordBounds(*title.shape));
    return ground && colorOn(*title.slide) == colorOn(*usual.slide) &&
           drawing::contrast(colorOn(*title.slide), ground->rgb()) >= drawing::readableContrast;
}

HRESULT makeAlike(const std::vector<Title>& titles)
{
    constexpr ptrdiff_t fewest = 3;
    const auto countOf = [&](const Title& one) { return std::ranges::count(titles, one.color, &Title::color); };
    const Title& usual = *std::ranges::max_element(titles, {}, countOf);
    if (countOf(usual) < fewest || 2 * countOf(usual) <= std::ssize(titles))
        return S_FALSE;
    HRESULT done = S_FALSE;
    for (const Title& title : titles) {
        if (title.color == usual.color || !canTakeColorOf(usual, title))
            continue;
        const OwnColors own(*title.shape);
        title.shape->textFrame().textRange().font().setColor(usual.color);
        if (done = own.note(); failed(done))
            return done;
    }
    return done;
}

} // namespace

HRESULT keepTitlesAlike(const std::vector<SlideInLook>& slides)
{
    std::map<QRgb, std::vector<Title>> titles; // by their former colour
    for (const SlideInLook& one : slides) {
        const Shape* former = one.isText ? titlePlaceholderOf(one.former->shapes()) : nullptr;
        Shape* now = former ? titlePlaceholderOf(one.now->shapes()) : nullptr;
        const std::optional<drawing::Color> before = now ? colorOf(*former) : std::nullopt;
        const std::optional<drawing::Color> color = before ? colorOf(*now) : std::nullopt;
        if (color)
            titles[before->toRgb(one.former->themeAgent().interpreter())].push_back({one.now, now, *color});
    }
    HRESULT done = S_FALSE;
    for (const auto& [before, alike] : titles) {
        const HRESULT code = makeAlike(alike);
        if (failed(code))
            return code;
        if (code == S_OK)
            done = S_OK;
    }
    return done;
}
