/*
 * Finds titles that stood on a coloured bar and have a plain page behind them now, and gives them
 * other means to stand out. For a single slide, a TitleBar notes before the change whether the bar
 * was needed, and afterwards colours the title with a readable accent. For a deck, former and
 * present slides are compared in pairs, and the titles get the weight and, where they fit, the
 * size of their placeholders in the look. Both ways share the same tests for a bar and for a plain
 * page.
 */
#include "zenpando/beautify/apply/memory/covers/title_bar.h"

#include "zenpando/beautify/apply/memory/colours/equal_titles.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

Shape* titleOf(_Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    const auto title = std::ranges::find_if(
        shapes, [](const Shape* shape) { return shape->isTitle() && isShown(*shape) && shape->drawing().hasText(); });
    return title == shapes.end() ? nullptr : *title;
}

double sizeOf(const Shape& text)
{
    return text.textFrame().textRange().characters(0, 1).font().size();
}

bool isBold(const Shape& text)
{
    return text.textFrame().textRange().characters(0, 1).font().bold() == TriTrue;
}

double textSizeOf(_Master& master)
{
    // Without a body placeholder the result is 0. No title is smaller than 1.2 times that, so the
    // slide then needs no help from here.
    for (const Shape* place : master.shapes().range())
        if (PlaceholderKind(place->placeholderKind()) == PlaceholderKind::Body)
            return sizeOf(*place);
    return 0;
}

// Painted by itself, or left free by a sheet on a page in a colour.
bool isOnBar(_Slide& slide, const Shape& title)
{
    constexpr int alike = 24, apart = 60; // of 255
    constexpr int places = 9;
    const QRectF words = shapeWordBounds(title);
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const std::optional<QColor> bar = page.behind(words);
    const QSizeF size = slide.size();
    // The page from the end of the words down to its lower edge is compared with the bar. A page
    // in one colour throughout therefore has no bar, however strong that colour is. The height is
    // kept from going below 0 for words that reach beyond the page.
    const std::optional<QColor> rest =
        page.behind({0, words.bottom(), size.width(), std::max(0.0, size.height() - words.bottom())});
    return bar && rest && isColored(bar->rgb()) && differenceBetween(bar->rgb(), rest->rgb()) > apart &&
           std::ranges::all_of(page.colorsBehind(words, places),
                               [&](QRgb color) { return differenceBetween(color, bar->rgb()) <= alike; });
}

// Where there is no bar behind the words now.
std::optional<QColor> plainPageBehind(const Shape& title, _Slide& slide)
{
    constexpr int alike = 48; // of 255
    const std::optional<QColor> ground = SlideGrounds(slide).behind(shapeWordBounds(title));
    const QRgb page = Color(Color::Background1).toRgb(slide.themeAgent().interpreter());
    // The colour itself is returned, and not just a yes, because the contrast of a new letter
    // colour is measured against it.
    return ground && differenceBetween(ground->rgb(), page) <= alike ? ground : std::nullopt;
}

std::vector<Shape*> titlesWithoutBar(const std::vector<SlideInLook>& slides)
{
    std::vector<Shape*> titles;
    for (const SlideInLook& one : slides) {
        const Shape* former = one.isText ? titleOf(*one.former) : nullptr;
        Shape* title = former && isOnBar(*one.former, *former) ? titleOf(*one.now) : nullptr;
        if (title && title->placeholderSource() && plainPageBehind(*title, *one.now))
            titles.push_back(title);
    }
    return titles;
}

// On as many lines as now, within its place, which may make letters smaller.
bool fitsIn(float size, Shape& title)
{
    const size_t lines = linesWithWords(*title.drawing().textBody()).size();
    bool fits = false;
    title.page().presentation().transactionTool().change([&] {
        title.textFrame().textRange().font().setSize(size);
        // The size is read back because the text may have been shrunk to fit its place. All three
        // answers must be taken here, before the step is undone.
        fits = sizeOf(title) >= size && linesWithWords(*title.drawing().textBody()).size() == lines &&
               title.frame().contains(shapeWordBounds(title));
        return E_FAIL; // it was only tried
    });
    return fits;
}

// Those of one size.
HRESULT enlarge(const std::vector<Shape*>& titles)
{
    const double own = sizeOf(*titles.front());
    // The size only goes down from title to title, so the tightest one decides for all. From 18
    // with a placeholder of 28, a first title that fits at 28 and a second that fits at 24 both
    // get 24. If nothing above the present size fits, none is changed.
    double size = sizeOf(*titles.front()->placeholderSource());
    for (Shape* title : titles)
        while (size > own && !fitsIn(float(size), *title))
            --size;
    for (Shape* title : titles)
        if (const HRESULT code = size > own ? title->textFrame().textRange().font().setSize(float(size)) : S_FALSE;
            failed(code))
            return code;
    return S_OK;
}

} // namespace

TitleBar::TitleBar(_Slide& slide)
{
    constexpr double clearlyLarger = 1.2;
    const Shape* title = titleOf(slide);
    const auto isPlain = [theme = slide.themeAgent().interpreter()](const TextRun& run) {
        return run.fill.kind() == drawing::FillType::Solid && !isColored(run.fill.color().toRgb(theme));
    };
    // The order matters: title and master are tested before they are read. Where the text has 20
    // points, the title must be below 24. One run in a colour of its own is enough to leave the
    // title alone.
    m_isNeeded = title && slide.master() && sizeOf(*title) < clearlyLarger * textSizeOf(*slide.master()) &&
                 isOnBar(slide, *title) && std::ranges::all_of(textRunsOf(*title), isPlain);
}

HRESULT TitleBar::follow(_Slide& slide) const
{
    // Only the answer was kept from before the change, so the title is looked up anew.
    Shape* title = m_isNeeded ? titleOf(slide) : nullptr;
    const std::optional<QColor> ground = title ? plainPageBehind(*title, slide) : std::optional<QColor>();
    if (!ground)
        return S_FALSE;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // The first accent that can be read wins, in the order of the theme; if none of the three can,
    // the title keeps its colour.
    for (const auto accent : {Color::Accent1, Color::Accent2, Color::Accent3})
        if (drawing::contrast(Color(accent).toRgb(theme), ground->rgb()) >= drawing::readableContrast) {
            // Made before the colour is set and asked to note it afterwards; the two must stay
            // around the change.
            const OwnColors own(*title);
            title->textFrame().textRange().font().setColor(Color(accent));
            return own.note();
        }
    return S_FALSE;
}

HRESULT strengthenTitlesWithoutBar(const std::vector<SlideInLook>& slides)
{
    std::map<double, std::vector<Shape*>> bySize;
    for (Shape* title : titlesWithoutBar(slides)) {
        if (isBold(*title->placeholderSource()))
            setWeight(*title, true); // unless it would need another line
        // Grouped after the weight is set, since bold letters are wider and the sizes must be
        // tried with them. Titles of 18 and of 24 points form two groups, so one long title holds
        // back only those of its own size.
        bySize[sizeOf(*title)].push_back(title);
    }
    for (const auto& [size, titles] : bySize)
        if (const HRESULT code = enlarge(titles); failed(code))
            return code;
    return S_OK;
}
