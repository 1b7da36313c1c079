#include "zenpando/beautify/apply/memory/grounds/soft_photos.h"

#include "zenpando/beautify/apply/memory/covers/picture_fades.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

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

HRESULT SoftPhotos::keepPageLight(_Slide& slide) const
{
    if (!m_areOnWhite || !isPageDark(slide) || fadesOfPictures(slide).empty())
        return S_FALSE;
    HRESULT code = slide.setColorMapping(drawing::SchemeColorMapping::light());
    if (succeeded(code))
        code = slide.setFollowMasterBackground(false);
    return failed(code)
               ? code
               : slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1)));
}
