#include "zenpando/beautify/apply/memory/covers/title_bar.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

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

double textSizeOf(_Master& master)
{
    for (const Shape* place : master.shapes().range())
        if (PlaceholderKind(place->placeholderKind()) == PlaceholderKind::Body)
            return sizeOf(*place);
    return 0;
}

bool isColoredBar(drawing::AbstractShape& shape, const QRectF& words, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double highest = 0.25; // of the page
    const drawing::Fill fill = shape.api().fill();
    const QRectF place = seenFrame(shape.api());
    return !shape.isPlaceholder() && isShown(shape.api()) && fill.kind() == drawing::FillType::Solid &&
           isColored(fill.color().toRgb(theme)) && rectFillExceeds(words, place, 0.9) &&
           place.height() < highest * shape.api().page().size().height();
}

bool isOnBar(_Slide& slide, const Shape& title)
{
    const QRectF words = shapeWordBounds(title);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        if (std::ranges::any_of(collectSlideShapes(page->shapes(), Collect::Leaves),
                                [&](auto* shape) { return isColoredBar(*shape, words, theme); }))
            return true;
    }
    return false;
}

} // namespace

TitleBar::TitleBar(_Slide& slide)
{
    constexpr double clearlyLarger = 1.2;
    const Shape* title = titleOf(slide);
    const auto isPlain = [theme = slide.themeAgent().interpreter()](const TextRun& run) {
        return run.fill.kind() == drawing::FillType::Solid && !isColored(run.fill.color().toRgb(theme));
    };
    m_isNeeded = title && slide.master() && sizeOf(*title) < clearlyLarger * textSizeOf(*slide.master()) &&
                 isOnBar(slide, *title) && std::ranges::all_of(textRunsOf(*title), isPlain);
}

HRESULT TitleBar::follow(_Slide& slide) const
{
    constexpr int alike = 48; // of 255
    Shape* title = m_isNeeded ? titleOf(slide) : nullptr;
    const std::optional<QColor> ground =
        title ? SlideGrounds(slide).behind(shapeWordBounds(*title)) : std::optional<QColor>();
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    if (!ground || differenceBetween(ground->rgb(), Color(Color::Background1).toRgb(theme)) > alike)
        return S_FALSE; // it is on another bar
    for (const auto accent : {Color::Accent1, Color::Accent2, Color::Accent3})
        if (drawing::contrast(Color(accent).toRgb(theme), ground->rgb()) >= drawing::readableContrast) {
            const OwnColors own(*title);
            title->textFrame().textRange().font().setColor(Color(accent));
            return own.note();
        }
    return S_FALSE;
}
