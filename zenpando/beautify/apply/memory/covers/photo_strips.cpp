/*
 * Gives the bare strip beside a cover's large photo a strong colour from the theme. colorBareStrip
 * first checks that the words keep clear of the photos and that the rest of the page is white,
 * then runs colorStrip as a change of the slide's colours. colorStrip picks the colour and paints
 * either the slide's own ground or, where a logo belongs to this slide's layout alone, the ground
 * of that layout. S_FALSE means that the page was left as it is.
 */
#include "zenpando/beautify/apply/memory/covers/photo_strips.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/logos/pagebehind.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"

#include <QRegion>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// But for its photos and words.
static bool isWhite(_Slide& slide)
{
    constexpr int nearlyWhite = 245; // of 255
    constexpr double few = 0.01;     // a thin line
    const QImage seen = drawing::paintSlide(slide, (slide.size() / 4).toSize(), {.paintsText = false});
    const double scale = seen.width() / slide.size().width();
    QRegion rest = seen.rect();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->isPicture() && isShown(leaf->api())) {
            const QRectF photo = seenFrame(leaf->api());
            // Rounds outwards, so pixels on the edge of a photo do not count as page.
            rest -= QRectF(photo.topLeft() * scale, photo.size() * scale).toAlignedRect();
        }
    int all = 0, others = 0;
    for (const QRect& part : rest)
        for (int y = part.top(); y <= part.bottom(); ++y)
            for (int x = part.left(); x <= part.right(); ++x, ++all)
                others += qGray(seen.pixel(x, y)) < nearlyWhite;
    // A page of 960 x 540 is painted as 240 x 135; below a photo 370 high 42 rows or 10080 pixels
    // remain, of which 100 may be darker. Where photos cover everything, nothing is left to be
    // white.
    return all > 0 && others <= few * all;
}

bool hasWordsBesidePhoto(_Slide& slide)
{
    constexpr double large = 0.4; // of the page
    constexpr int fewLetters = 150;
    if (!isFirstOrLast(slide))
        return false;
    std::vector<QRectF> photos;
    double largest = 0;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const drawing::PictureAtomPtr picture = leaf->isPicture() && !leaf->hasMedia() && isShown(leaf->api())
                                                        ? page_shares::pictureOf(*leaf)
                                                        : nullptr;
            picture && !isSeeThrough(smallCopyOf(*picture))) {
            photos.push_back(seenFrame(leaf->api()));
            largest = std::max(largest, page_shares::shareOfPage(leaf->api()));
        }
    int letters = 0;
    for (const Shape* text : textsOfCover(slide)) {
        const QRectF words = shapeWordBounds(*text);
        // Small photos count here as well, though only the largest one has to pass the share
        // below.
        if (std::ranges::any_of(photos, [&](const QRectF& photo) { return photo.intersects(words); }))
            return false;
        letters += text->drawing().textBody()->text().size();
    }
    // The share is that of one photo, not a sum: two of 0.3 each do not make a large one. Spaces
    // count as letters.
    return largest > large && letters > 0 && letters <= fewLetters;
}

// The one that is seen most in the art of its page, even below the photo, and bears white words.
static std::optional<Color> strongColorOf(_Slide& slide)
{
    constexpr int near = 24; // of 255
    // Without the slide's own shapes the photo hides nothing, so the art beneath it can be
    // counted.
    const QImage art =
        drawing::paintSlide(slide, (slide.size() / 4).toSize(), {.paintsText = false, .paintsOwnShapes = false});
    std::optional<Color> strongest;
    // Below zero, so that the first suitable colour wins even where the art shows none of them. On
    // a tie the earlier name stays.
    int most = -1;
    for (const Color::SchemeColor name :
         {Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4, Color::Dark2}) {
        const QRgb color = Color(name).toRgb(slide.themeAgent().interpreter());
        if (drawing::contrast(color, 0xFFFFFFFF) < drawing::readableContrast || !isColored(color))
            continue;
        int count = 0;
        for (int y = 0; y < art.height(); ++y)
            for (int x = 0; x < art.width(); ++x)
                count += differenceBetween(art.pixel(x, y), color) <= near;
        if (count > most) {
            most = count;
            strongest = Color(name);
        }
    }
    return strongest;
}

static HRESULT colorGround(SlideBase& page, const Color& color)
{
    // The page must stop following its master first, or the fill would not be its own.
    const HRESULT code = page.setFollowMasterBackground(false);
    return failed(code) ? code : page.background().item(1)->setFill(drawing::Fill::solid(color));
}

// A logo of the layout goes with the ground of its own page.
static bool isAloneOnLogo(_Slide& slide)
{
    CustomLayout* layout = slide.layout();
    // Counts the slides on this layout; with a second one, a new ground for the layout would
    // change that slide too.
    return std::ranges::any_of(layout->shapes().range(), [](const Shape* one) { return isLogo(*one); }) &&
           std::ranges::count(slide.presentation().slides().all(), layout, &_Slide::layout) == 1;
}

// One that other slides share is drawn for their page, and would stand here on a white patch.
static bool showsLogoOfOthers(_Slide& slide)
{
    PageBehind behind(slide);
    bool isSeen = false;
    seen_pages::forEachPage(slide, [&](SlideBase& page) {
        isSeen = isSeen || (&page != &slide && std::ranges::any_of(page.shapes().range(), [&](const Shape* one) {
                     // The slide's own logos do not matter here, nor do those that are hidden or
                     // covered.
                     return isLogo(*one) && isShown(*one) && !behind.isCovered(one->frame());
                 }));
    });
    return isSeen;
}

HRESULT colorStrip(_Slide& slide)
{
    const std::optional<Color> color = strongColorOf(slide);
    if (!color)
        return S_FALSE;
    if (!isAloneOnLogo(slide))
        return showsLogoOfOthers(slide) ? S_FALSE : colorGround(slide, *color);
    CustomLayout& layout = *slide.layout();
    // Taken before the ground changes, because keepLogosVisible needs the contrasts that the logos
    // had on the old one.
    const theme_color::DrawingContrasts logos(layout);
    // A ground of the slide's own would hide the one that the layout is about to get.
    HRESULT code = slide.setFollowMasterBackground(true);
    if (succeeded(code))
        code = colorGround(layout, *color);
    if (succeeded(code))
        logos.keepLogosVisible(layout);
    return code;
}

HRESULT colorBareStrip(_Slide& slide)
{
    // The order saves work: the page is painted only when its words and photo already fit.
    if (!hasWordsBesidePhoto(slide) || !isWhite(slide))
        return S_FALSE;
    return changeLook({&slide}, SlideMemory::Colors, [&] { return colorStrip(slide); });
}
