/*
 * Ties pale grey paper textures to the colours of the page by a duotone, whether they are a page's
 * ground or a picture shape that nearly fills the slide. Papers::takeFrom finds the ground the
 * slide really shows, lays a plain background colour in its place and keeps the recoloured paper
 * in m_grounds; it then recolours the picture shapes where they stand. Papers::putBack sets the
 * kept fills again, so it has work only after takeFrom.
 */
#include "zenpando/beautify/apply/memory/papers.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::BlipEffect;
using drawing::Color;
using drawing::Fill;

namespace
{

BlipEffect colorsOfPage()
{
    BlipEffect colors{BlipEffect::Kind::Duotone};
    colors.from = Color(Color::Text1);
    colors.to = Color(Color::Background1);
    return colors;
}

Fill inColorsOfPage(Fill paper)
{
    QVector<BlipEffect> effects = paper.blip().effects();
    // Adding the effect only once keeps repeated runs from stacking it, and lets colorPapers see
    // by comparison that nothing has changed.
    if (!effects.contains(colorsOfPage()))
        paper.mutableBlip().setEffects(effects << colorsOfPage());
    return paper;
}

// One coloured or see-through pixel is enough to refuse, while up to a tenth may be dark: of 48 by
// 27 = 1296 pixels, 1167 need their lowest channel above 200.
bool isPaleAndGray(const drawing::PictureAtom& picture)
{
    constexpr QSize size(48, 27);
    constexpr int pale = 200, mostChroma = 24; // of 255
    constexpr double least = 0.9;              // of the picture
    const QImage image = picture.image().toImage(size).convertToFormat(QImage::Format_ARGB32);
    int count = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            const QRgb pixel = image.pixel(x, y);
            const auto [low, high] = std::minmax({qRed(pixel), qGreen(pixel), qBlue(pixel)});
            if (high - low > mostChroma || qAlpha(pixel) < 250)
                return false;
            count += low > pale;
        }
    // Without the null test an image that failed to load would pass, as 0 >= 0.
    return !image.isNull() && count >= least * image.width() * image.height();
}

// Lines of small letters look pale from afar.
bool hasInk(const drawing::PictureAtom& picture)
{
    // At this size 0.0005 of 518400 pixels is 259.2, so 260 dark ones are ink.
    constexpr QSize size(960, 540);
    constexpr int dark = 128;         // of 255
    constexpr double specks = 0.0005; // of the picture
    const QImage image = picture.image().toImage(size).convertToFormat(QImage::Format_Grayscale8);
    int count = 0;
    for (int y = 0; y < image.height(); ++y)
        count += int(std::count_if(image.constScanLine(y), image.constScanLine(y) + image.width(),
                                   [](uchar gray) { return gray < dark; }));
    return count > specks * image.width() * image.height();
}

} // namespace

bool isPaper(const Fill& picture)
{
    // Our own duotone is allowed, so paper coloured earlier is still known as paper. The larger
    // image for hasInk is made only once the small one has passed.
    const drawing::Blip& blip = picture.blip();
    return !blip.isNull() &&
           std::ranges::all_of(blip.effects(),
                               [](const BlipEffect& effect) {
                                   return effect.kind == BlipEffect::Kind::Alpha || effect == colorsOfPage();
                               }) &&
           isPaleAndGray(*blip.blipAtom()) && !hasInk(*blip.blipAtom());
}

HRESULT colorPapers(_Slide& slide)
{
    constexpr double large = 0.9; // of each side
    const QSizeF page = slide.size();
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const auto isContent = [](const drawing::AbstractShape* leaf) {
        return leaf->hasText() && !placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()));
    };
    if (std::ranges::none_of(leaves, isContent)) // the picture is what the slide shows
        return S_OK;
    for (drawing::AbstractShape* leaf : leaves) {
        // What is no picture gets an empty rectangle and drops out by its size. On a page of 960
        // by 540 at least 864 by 486 must be visible.
        const QRectF seen = leaf->isPicture() ? leaf->api().frame() & QRectF({}, page) : QRectF();
        if (seen.width() < large * page.width() || seen.height() < large * page.height() || !isPaper(leaf->picture()))
            continue;
        const Fill paper = inColorsOfPage(leaf->picture());
        if (const HRESULT code = paper == leaf->picture() ? S_OK : leaf->setPicture(paper); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT Papers::takeFrom(_Slide& slide)
{
    for (SlideBase* page = &slide; page; page = page->parentPage()) {
        // Climbs while a page borrows its master's background. A page without a parent is taken as
        // it is, so the climb ends at one ground, and only that one is looked at.
        if (page->parentPage() && page->followMasterBackground() == TriTrue)
            continue;
        Shape* ground = page->background().item(1);
        const Fill fill = ground->fill();
        if (fill.hasBlip() && isPaper(fill)) {
            // Kept before the fill is replaced, so a failing setFill loses nothing. A second slide
            // on the same master then finds a solid fill and does not list the ground twice.
            m_grounds.emplace_back(ground, inColorsOfPage(fill));
            if (const HRESULT code = ground->setFill(Fill::solid(Color(Color::Background1))); failed(code))
                return code;
        }
        break;
    }
    return colorPapers(slide);
}

HRESULT Papers::putBack() const
{
    // Sets the recoloured paper, not the fill as it was found, and stops at the first failure.
    for (const auto& [ground, paper] : m_grounds)
        if (const HRESULT code = ground->setFill(paper); failed(code))
            return code;
    return S_OK;
}
