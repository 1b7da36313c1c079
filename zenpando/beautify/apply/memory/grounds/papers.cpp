/*
 * Finds pale grey pictures that serve as paper and gives them a duotone from the text colour to
 * the page colour, so that they follow the theme. isPaper decides by effects, pixels and how often
 * the picture is used in the deck. Pictures among the shapes are recoloured at once and for good
 * by colorPapers. A picture that is the ground is swapped for a plain fill by takeFrom, and comes
 * back recoloured with putBack, so the change of colours belongs between these two calls.
 */
#include "zenpando/beautify/apply/memory/grounds/papers.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/package.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::BlipEffect;
using drawing::Color;
using drawing::Fill;

namespace
{

BlipEffect colorsOfPage()
{
    // Both ends are scheme colours, so they are resolved anew from whatever theme the page has.
    BlipEffect colors{BlipEffect::Kind::Duotone};
    colors.from = Color(Color::Text1);
    colors.to = Color(Color::Background1);
    return colors;
}

Fill inColorsOfPage(Fill paper)
{
    QVector<BlipEffect> effects = paper.blip().effects();
    // Paper that has the duotone already comes back unchanged, by which colorPapers knows that
    // there is nothing to write.
    if (effects.contains(colorsOfPage()))
        return paper;
    effects.erase(std::remove_if(effects.begin(), effects.end(),
                                 [](const BlipEffect& effect) { return effect.kind == BlipEffect::Kind::Duotone; }),
                  effects.end());
    // Another duotone makes way for this one, while effects of other kinds, such as transparency,
    // stay in front of it.
    paper.mutableBlip().setEffects(effects << colorsOfPage());
    return paper;
}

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
            // A single coloured or clear pixel of the small copy settles it. Cream such as
            // 0xFFFFFAEE still passes, since 255 - 238 = 17.
            if (high - low > mostChroma || qAlpha(pixel) < 250)
                return false;
            count += low > pale;
        }
    // Of 48 * 27 = 1296 pixels, 1167 have to be pale. Without the test for null, an empty image
    // would pass with 0 >= 0.
    return !image.isNull() && count >= least * image.width() * image.height();
}

// Lines of small letters look pale from afar.
bool hasInk(const drawing::PictureAtom& picture)
{
    constexpr QSize size(960, 540);
    constexpr int dark = 128;         // of 255
    constexpr double specks = 0.0005; // of the picture
    const QImage image = picture.image().toImage(size).convertToFormat(QImage::Format_Grayscale8);
    int count = 0;
    for (int y = 0; y < image.height(); ++y)
        count += int(std::count_if(image.constScanLine(y), image.constScanLine(y) + image.width(),
                                   [](uchar gray) { return gray < dark; }));
    // The limit is 259.2 pixels of 518400, so 260 dark ones make ink.
    return count > specks * image.width() * image.height();
}

// The red line of a plot, which may stand on several slides.
bool hasColoredInk(const drawing::PictureAtom& picture)
{
    constexpr QSize size(960, 540);
    constexpr double specks = 0.0005; // of the picture
    const QImage image = picture.image().toImage(size).convertToFormat(QImage::Format_RGB32);
    // RGB32 takes four bytes a pixel, so the rows follow one another without padding and can be
    // read as one run.
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const int all = image.width() * image.height();
    return double(std::count_if(pixels, pixels + all, isColored)) > specks * all;
}

// Content stands on one slide, once.
bool comesAgain(const drawing::PictureAtom& picture, const _Slide& slide)
{
    const auto shows = [&](const drawing::Blip& blip) {
        return blip.blipAtom() && blip.blipAtom()->digest() == picture.digest();
    };
    // Reading all shapes of a long deck takes its time.
    const auto mayShow = [&](const SlideBase& page) {
        // Equal size in bytes is a cheap first sign; the digest then decides.
        return std::ranges::any_of(page.part()->targets("/image"),
                                   [&](const package::Part* part) { return part->size() == picture.data().size(); });
    };
    std::ptrdiff_t count = 0;
    for (_Slide* one : slide.presentation().slides().all()) {
        // A ground is counted once for each slide that shows it, so one on a master behind two
        // slides comes again. Shapes are looked up in the slide's own parts, hence the second call
        // of mayShow.
        if (SlideBase& page = pageOfGround(*one); mayShow(page))
            count += shows(page.background().item(1)->fill().blip());
        if (mayShow(*one))
            count += std::ranges::count_if(
                collectSlideShapes(one->shapes(), Collect::Leaves),
                [&](const drawing::AbstractShape* leaf) { return shows(leaf->picture().blip()); });
        if (count > 1)
            return true;
    }
    return false;
}

} // namespace

bool isPaper(const Fill& picture, _Slide& slide)
{
    const drawing::Blip& blip = picture.blip();
    const auto isFromBlackToWhite = [&](const BlipEffect& effect) {
        const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
        return effect.kind == BlipEffect::Kind::Duotone && effect.from.toRgb(theme) == QColor(Qt::black).rgb() &&
               effect.to.toRgb(theme) == QColor(Qt::white).rgb();
    };
    // The null test has to come first, as the later ones read the picture. Its own pixels are
    // judged, without effects, and the page's duotone is let through, so paper that has been
    // darkened is still known as paper. The search through the deck comes last and runs only for
    // pictures with ink.
    return !blip.isNull() &&
           std::ranges::all_of(blip.effects(),
                               [&](const BlipEffect& effect) {
                                   return effect.kind == BlipEffect::Kind::Alpha || effect == colorsOfPage() ||
                                          isFromBlackToWhite(effect);
                               }) &&
           isPaleAndGray(*blip.blipAtom()) && (!hasInk(*blip.blipAtom()) || comesAgain(*blip.blipAtom(), slide));
}

bool arePapersSeen(_Slide& slide, const std::optional<QRgb>& formerPage)
{
    constexpr int unseen = 3; // of 255
    if (isPageDark(slide))
        return true;
    const auto isWhite = [](QRgb color) { return differenceBetween(color, 0xFFFFFFFF) <= unseen; };
    const Fill page = pageOfGround(slide).background().item(1)->fill();
    // On a light page, paper shows only if the page was white and has become another plain colour.
    // From 0xFFFFFFFF to 0xFFFFFAEE it does; on a former 0xFFE0F4E4 white paper already stood out,
    // so the answer is false. It is false too where the former page is unknown.
    return formerPage && isWhite(*formerPage) && page.kind() == drawing::FillType::Solid &&
           !isWhite(page.color().toRgb(slide.themeAgent().interpreter()));
}

HRESULT colorPapers(_Slide& slide)
{
    constexpr double large = 0.9, largeArt = 0.25; // of each side
    const QSizeF page = slide.size();
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const auto isContent = [](const drawing::AbstractShape* leaf) {
        return leaf->hasText() && !placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()));
    };
    // Page numbers and other footers don't count as words.
    if (std::ranges::none_of(leaves, isContent)) // the picture is what the slide shows
        return S_OK;
    for (drawing::AbstractShape* leaf : leaves) {
        const QRectF seen = leaf->isPicture() ? leaf->api().frame() & QRectF({}, page) : QRectF();
        // The smaller of the two ratios counts, so a long narrow strip isn't large. What is no
        // picture has an empty rectangle and a share of 0, and drops out before its picture is
        // read.
        const double share = std::min(seen.width() / page.width(), seen.height() / page.height());
        // From 0.9 on, being paper is enough. Between 0.25 and 0.9 the picture must also come
        // again and have no coloured lines, which a duotone would wipe out. One of 600 by 340 on
        // 960 by 540 has 0.625 and falls under this stricter rule.
        if (share < largeArt || !isPaper(leaf->picture(), slide) ||
            (share < large && (!comesAgain(*leaf->picture().blip().blipAtom(), slide) ||
                               hasColoredInk(*leaf->picture().blip().blipAtom()))))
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
        // Climbs to the page that the ground really comes from. The topmost page has no parent and
        // is taken whatever its flag says.
        if (page->parentPage() && page->followMasterBackground() == TriTrue)
            continue;
        Shape* ground = page->background().item(1);
        const Fill fill = ground->fill();
        if (fill.hasBlip() && isPaper(fill, slide)) {
            // Noted before the ground is changed. A second slide on the same master finds the
            // plain fill there and doesn't note it again, so one object can serve several slides.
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
    // The first failure ends the loop, and the grounds after it keep their plain fill. The
    // pointers must still be valid, so the shapes have to outlive the change.
    for (const auto& [ground, paper] : m_grounds)
        if (const HRESULT code = ground->setFill(paper); failed(code))
            return code;
    return S_OK;
}
