/*
 * Lets a slide stay light when its design turns dark, where it shows a large light photo and has
 * fades over pictures, and takes that back later. The constructor looks at the slide before the
 * change, keepPageLight acts on it afterwards, and giveBack undoes it before the next one. What
 * was lent is noted in a tag on the slide, so giveBack needs no object from the earlier change.
 */
#include "zenpando/beautify/apply/memory/grounds/soft_photos.h"

#include "zenpando/beautify/apply/memory/covers/picture_fades.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static bool isOnWhite(Shape& photo)
{
    constexpr double large = 0.2, mostly = 0.5; // of the page, of the photo
    const drawing::PictureAtomPtr picture =
        photo.drawing().isPicture() && isShown(photo) && page_shares::shareOfPage(photo) > large
            ? page_shares::pictureOf(photo.drawing())
            : nullptr;
    return picture && page_shares::shareOf(smallCopyOf(*picture), page_shares::isLight) > mostly;
}

SoftPhotos::SoftPhotos(_Slide& slide)
    : m_areOnWhite(!isPageDark(slide) && !fadesOfPictures(slide).empty() &&
                   std::ranges::any_of(slide.shapes().range(), [](Shape* shape) { return isOnWhite(*shape); }))
{
}

// What a slide has got to stay light, besides the colours for texts.
static const QString lentTag = QStringLiteral("lightForPhoto");
static const QString lentGround = QStringLiteral("ground"), lentNothing = QStringLiteral("nothing");

static const drawing::Fill& whitePage()
{
    static const drawing::Fill white = drawing::Fill::solid(drawing::Color(drawing::Color::Background1));
    return white;
}

// The slide must have a background of its own to pass: a light one that comes from the master
// counts as none.
static bool isOnLightGroundOfItsOwn(_Slide& slide)
{
    constexpr double mostly = 0.5;
    return slide.followMasterBackground() != TriTrue &&
           page_shares::shareOf(
               drawing::paintSlide(slide, page_shares::smallPage, {.paintsText = false, .paintsOwnShapes = false}),
               page_shares::isLight) > mostly;
}

HRESULT SoftPhotos::keepPageLight(_Slide& slide) const
{
    if (!m_areOnWhite || !isPageDark(slide) || fadesOfPictures(slide).empty())
        return S_FALSE;
    HRESULT code = slide.setColorMapping(drawing::SchemeColorMapping::light());
    // Measured after the light mapping is set, because the slide is painted in its own colours: a
    // ground that follows them may be light only now.
    const bool needsGround = !isOnLightGroundOfItsOwn(slide);
    if (succeeded(code))
        code = slide.tags().add(lentTag, needsGround ? lentGround : lentNothing);
    if (succeeded(code) && needsGround)
        code = slide.setFollowMasterBackground(false);
    return failed(code) || !needsGround ? code : slide.background().item(1)->setFill(whitePage());
}

HRESULT SoftPhotos::giveBack(_Slide& slide)
{
    if (!slide.tags().contains(lentTag))
        return S_FALSE;
    const bool hasGround = slide.tags().value(lentTag) == lentGround;
    HRESULT code = slide.tags().remove(lentTag);
    // The mapping goes only if it is still the light one, and the ground below only if it still
    // has the lent fill, so what was set in between stays.
    if (succeeded(code) && slide.hasOwnColorMapping() && slide.colorMapping() == drawing::SchemeColorMapping::light())
        code = slide.dropColorMapping();
    const bool isUnchanged =
        slide.followMasterBackground() != TriTrue && slide.background().item(1)->fill() == whitePage();
    return succeeded(code) && hasGround && isUnchanged ? slide.setFollowMasterBackground(true) : code;
}
