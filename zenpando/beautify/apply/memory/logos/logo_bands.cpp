/*
 * Handles logos that stand on a band, a low filled shape that runs across the page, told by its
 * geometry and its place in the stack alone. levelLogosWithoutBands looks for logos that were on a
 * band in the former slide, finds their counterparts on the new one and moves them to the height
 * of the title where there is room. darkenBandsOfLogos leaves the logo where it is and lowers the
 * brightness of the band's theme colour instead. Both rest on bandUnder, which takes the first
 * match from the back.
 */
#include "zenpando/beautify/apply/memory/logos/logo_bands.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/logos/taken_places.h"
#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static bool isInWhiteInk(const Shape& logo)
{
    constexpr int painted = 128;        // of 255
    constexpr float nearlyWhite = 1.2f; // contrast
    const drawing::PictureAtomPtr picture = originalOf(logo.drawing().picture().blip().blipAtom());
    const QImage ink = picture ? smallCopyOf(*picture).convertToFormat(QImage::Format_ARGB32) : QImage();
    // An opaque picture brings its own ground along, so the colour of the band behind it doesn't
    // matter.
    if (ink.isNull() || !isSeeThrough(ink))
        return false;
    const auto* pixels = reinterpret_cast<const QRgb*>(ink.constBits());
    // ARGB32 has four bytes a pixel and so no padding between rows: the whole picture reads as one
    // run. Pixels with an alpha below 128 are passed over, and a single painted one that isn't
    // nearly white gives false.
    return std::all_of(pixels, pixels + ink.width() * ink.height(), [](QRgb pixel) {
        return qAlpha(pixel) < painted || drawing::contrast(pixel, 0xFFFFFFFF) < nearlyWhite;
    });
}

// Of this page, or of one behind that of the logo.
static const Shape* bandUnder(const Shape& logo, SlideBase& page)
{
    constexpr double highest = 0.25; // of the page
    const ShapeRange shapes = page.shapes().range();
    // Only what comes before the logo in the range can lie under it. A logo of another page isn't
    // found here, so end is the end of the range, and every shape of this page is a candidate.
    const auto end = std::ranges::find(shapes, &logo);
    const auto band = std::find_if(shapes.begin(), end, [&](const Shape* below) {
        return isShown(*below) && !below->isPlaceholder() && !below->drawing().hasText() && below->fill() &&
               isAcross(below->frame(), page.size()) && below->height() < highest * page.size().height() &&
               below->frame().contains(logo.frame());
    });
    return band == end ? nullptr : *band;
}

const Shape* bandUnder(const Shape& logo)
{
    return bandUnder(logo, logo.page());
}

bool bearsLogoAlone(const Shape& band)
{
    const ShapeRange shapes = band.page().shapes().range();
    return std::ranges::any_of(shapes, [&](const Shape* one) { return isLogo(*one) && bandUnder(*one) == &band; }) &&
           std::ranges::none_of(shapes, [&](const Shape* text) {
               // The centre of the words decides: a text that merely reaches into the band with
               // its edge doesn't count.
               return text->drawing().hasText() && isShown(*text) &&
                      band.frame().contains(shapeWordBounds(*text).center());
           });
}

// Which is drawn in two pieces then, one on each side of it.
static bool isInGapOfBand(const Shape& logo, SlideBase& page)
{
    constexpr double same = 1; // points
    // A piece lies strictly between the top and bottom of the logo, which also keeps out the logo
    // itself. One from 112 to 132 accepts pieces from 118 to 126.
    std::vector<QRectF> pieces;
    for (const Shape* shape : page.shapes().range())
        if (const QRectF frame = shape->frame();
            isShown(*shape) && !shape->isPlaceholder() && !shape->drawing().hasText() && shape->fill() &&
            frame.height() < logo.height() && frame.top() > logo.top() && frame.bottom() < logo.frame().bottom())
            pieces.push_back(frame);
    return std::ranges::any_of(pieces, [&](const QRectF& left) {
        return std::ranges::any_of(pieces, [&](const QRectF& right) {
            // The two are measured as one, gap included, since each of them ends beside the logo.
            return left.right() <= logo.left() && right.left() >= logo.frame().right() &&
                   std::abs(left.top() - right.top()) < same && std::abs(left.height() - right.height()) < same &&
                   isAcross(left | right, page.size());
        });
    });
}

static bool isOnBand(const Shape& logo, _Slide& slide)
{
    bool isOn = false;
    seen_pages::forEachPage(
        slide, [&](SlideBase& page) { isOn |= bandUnder(logo, page) != nullptr || isInGapOfBand(logo, page); });
    return isOn;
}

// Of the slide itself, or one that has come along from its layout.
static Shape* sameLogoOn(_Slide& slide, const Shape& logo)
{
    if (logo.page().kind() == PageKind::Slide)
        return slide.shapes().findById(logo.id());
    // A logo from a layout or master is a new shape on the slide with an id of its own, so its
    // picture has to identify it: the tag holds the same name in hex.
    const QString name = QString::fromLatin1(seen_pages::pictureOf(logo.drawing()).toHex());
    const ShapeRange shapes = slide.shapes().range();
    const auto same =
        std::ranges::find_if(shapes, [&](Shape* one) { return one->tags().value(theme_color::keptLogoTag) == name; });
    return same == shapes.end() ? nullptr : *same;
}

void levelLogosWithoutBands(_Slide& former, _Slide& now)
{
    constexpr double edgeZone = 0.1; // of the page's height; logos may stand there by themselves
    constexpr double headZone = 0.3; // the title of a cover is no place for them
    const double height = former.size().height();
    const QRectF title = wordsOfTitle(now);
    const auto level = [&](const Shape& before) {
        // The former place decides, not the present one. On a page 540 high, the middle of the
        // logo has to lie between 54 and 486.
        const double middle = before.frame().center().y();
        Shape* logo =
            isLogo(before) && middle > edgeZone * height && middle < (1 - edgeZone) * height && isOnBand(before, former)
                ? sameLogoOn(now, before)
                : nullptr;
        // Still on a band in the new look, it needs no other place.
        if (!logo || isOnBand(*logo, now))
            return;
        // Only the height changes. The logo's own id is left out of the taken places, or its
        // present frame could block a short move.
        const QRectF place = logo->frame().translated(0, title.center().y() - logo->frame().center().y());
        if (isFree(place, takenPlaces(now, {}, {logo->id()})))
            logo->setFrame(place);
    };
    if (!title.isEmpty() && title.bottom() < headZone * height)
        seen_pages::forEachPage(former, [&](SlideBase& page) {
            for (const Shape* shape : page.shapes().range())
                level(*shape);
        });
}

HRESULT darkenBandsOfLogos(_Slide& slide)
{
    constexpr double step = 0.05, darkest = -0.75;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (Shape* band : slide.shapes().range()) {
        const drawing::Fill fill = band->fill();
        const auto isOnIt = [&](const Shape* logo) {
            return isLogo(*logo) && bandUnder(*logo) == band && isInWhiteInk(*logo);
        };
        // A fixed colour is left alone; only one that comes from the theme is shaded, and it stays
        // a theme colour with another brightness.
        if (fill.kind() != drawing::FillType::Solid || !fill.color().isScheme() ||
            std::ranges::none_of(slide.shapes().range(), isOnIt))
            continue;
        drawing::Color shade = fill.color();
        // Ends at the first shade that is readable under white, or once the brightness has reached
        // the limit, even if the contrast is still too low. From 0.6 it takes at most about 27
        // steps.
        while (drawing::contrast(shade.toRgb(theme), 0xFFFFFFFF) < drawing::readableContrast &&
               shade.brightness() > darkest)
            shade.setBrightness(shade.brightness() - step);
        if (shade == fill.color())
            continue;
        // Made before the fill changes and noted only after that has succeeded. A failure ends the
        // loop, with the bands before it already changed.
        const OwnColors own(*band);
        HRESULT code = band->setFill(drawing::Fill::solid(shade));
        if (!failed(code))
            code = own.note();
        if (failed(code))
            return code;
    }
    return S_OK;
}
