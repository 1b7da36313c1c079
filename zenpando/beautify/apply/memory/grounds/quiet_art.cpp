/*
 * Remembers which words of a slide lie on art of nearly one shade, and brings that art back to
 * such a shade when new colours have made it loud. The constructor measures the contrasts behind
 * the words and notes the colours of the art there; keep measures behind the same words again and
 * recolours. Both go through artBehind in the same order, because a piece is known again just by
 * its index and frame.
 */
#include "zenpando/beautify/apply/memory/grounds/quiet_art.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

// The gap between them keeps small shifts from counting: words at 1.4 before and 1.6 after are
// left alone.
constexpr float quiet = 1.5f, loud = 1.75f; // contrasts

std::vector<Shape*> artBehind(_Slide& slide)
{
    std::vector<Shape*> art;
    // Climbs from the slide to its parents, and stops at the first page that doesn't display the
    // shapes of its own.
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (!leaf->isPlaceholder() && !leaf->isPicture() && isShown(leaf->api()))
                art.push_back(&leaf->api());
    }
    return art;
}

// From the darkest to the lightest. None where no art lies.
std::vector<QRgb> colorsBehind(const QRectF& words, const std::vector<Shape*>& art, const SlideGrounds& page)
{
    constexpr int samples = 400;
    if (std::ranges::none_of(art, [&](Shape* one) { return seenFrame(*one).intersects(words); }))
        return {};
    std::vector<QRgb> colors = page.colorsBehind(QPolygonF(words), samples);
    std::ranges::sort(colors, {}, drawing::relativeLuminance);
    return colors;
}

float spreadOf(const std::vector<QRgb>& colors)
{
    constexpr size_t few = 50; // one of so many is a soft edge
    // Of 400 colours 8 are dropped at each end, so the 9th is compared with the 392nd. Fewer than
    // 50 lose none.
    const size_t rim = colors.size() / few;
    // No colours count as no contrast, so that keep passes over words without art.
    return colors.empty() ? 1 : drawing::contrast(colors[rim], colors[colors.size() - 1 - rim]);
}

bool isPlain(const Fill& fill)
{
    return fill.kind() == drawing::FillType::Solid && fill.transparency() <= 0;
}

Color nearTo(QRgb ground, Color color, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double step = 0.05;
    const double direction =
        drawing::relativeLuminance(ground) > drawing::relativeLuminance(color.toRgb(theme)) ? step : -step;
    double brightness = color.brightness();
    // Ends at a contrast of 1.5, or before the brightness would reach 1 or -1, even if the
    // contrast is still higher then.
    while (drawing::contrast(color.toRgb(theme), ground) > quiet && std::abs(brightness + direction) < 1)
        color.setBrightness(brightness += direction);
    return color;
}

HRESULT quieten(Shape& shape, QRgb ground, const drawing::SchemeColorInterpreter& theme)
{
    const auto quieter = [&](const Fill& fill) {
        return isPlain(fill) && drawing::contrast(fill.color().toRgb(theme), ground) > quiet
                   ? Fill::solid(nearTo(ground, fill.color(), theme))
                   : fill;
    };
    // Made before the colours change, and noted only if both changes succeeded.
    const OwnColors own(shape);
    HRESULT code = shape.setFill(quieter(shape.fill()));
    drawing::Outline line = shape.line();
    if (succeeded(code) && line.isVisible()) {
        line.setFill(quieter(*line.fill()));
        code = shape.setLine(line);
    }
    return failed(code) ? code : own.note();
}

} // namespace

QuietArt::QuietArt(_Slide& slide)
{
    const std::vector<Shape*> art = artBehind(slide);
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Fills that aren't plain give 0, which may get into quietColors. That is why isPlain is asked
    // again for m_art.
    const auto colorOf = [&](const Shape& shape) {
        return isPlain(shape.fill()) ? shape.fill().color().toRgb(theme) : QRgb(0);
    };
    QSet<QRgb> quietColors;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QRectF words = leaf->hasText() && isShown(leaf->api()) ? shapeWordBounds(leaf->api()) : QRectF();
        const std::vector<QRgb> colors = colorsBehind(words, art, page);
        if (colors.empty() || spreadOf(colors) >= quiet)
            continue;
        m_texts.insert(leaf->id());
        for (Shape* shape : art)
            if (seenFrame(*shape).intersects(words))
                quietColors.insert(colorOf(*shape));
    }
    // A piece far from the words counts, too, if it shares its colour with one behind them, or a
    // pattern would fall apart into two shades.
    for (const Shape* shape : art)
        m_art.push_back({shape->frame(), isPlain(shape->fill()) && quietColors.contains(colorOf(*shape))});
}

HRESULT QuietArt::keep(_Slide& slide) const
{
    const std::vector<Shape*> art = m_texts.isEmpty() ? std::vector<Shape*>() : artBehind(slide);
    // Count, order and frames have to be the same, or the indices of m_art would mean other
    // pieces.
    if (art.empty() || !std::ranges::equal(art, m_art, {}, &Shape::frame, &Piece::frame))
        return S_FALSE;
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QRectF words = m_texts.contains(leaf->id()) ? shapeWordBounds(leaf->api()) : QRectF();
        const std::vector<QRgb> colors = colorsBehind(words, art, page);
        if (spreadOf(colors) < loud)
            continue;
        // The middle colour behind the first loud words is what all quiet pieces move to. Other
        // words aren't looked at after that.
        for (size_t i = 0; i < art.size(); ++i)
            if (const HRESULT code = m_art[i].isQuiet ? quieten(*art[i], colors[colors.size() / 2], theme) : S_OK;
                failed(code))
                return code;
        return S_OK;
    }
    return S_FALSE;
}
