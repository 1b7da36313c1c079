#include "zenpando/beautify/apply/memory/covers/photo_strips.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

bool hasWordsBesidePhoto(_Slide& slide)
{
    constexpr double large = 0.4; // of the page
    constexpr int fewLetters = 150;
    if (slide.index() != 1 && slide.index() != slide.presentation().slides().count())
        return false;
    std::vector<QRectF> photos;
    double largest = 0;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const drawing::PictureAtomPtr picture =
                leaf->isPicture() && isShown(leaf->api()) ? page_shares::pictureOf(*leaf) : nullptr;
            picture && !isSeeThrough(smallCopyOf(*picture))) {
            photos.push_back(seenFrame(leaf->api()));
            largest = std::max(largest, page_shares::shareOfPage(leaf->api()));
        }
    int letters = 0;
    for (const Shape* text : textsOfCover(slide)) {
        const QRectF words = shapeWordBounds(*text);
        if (std::ranges::any_of(photos, [&](const QRectF& photo) { return photo.intersects(words); }))
            return false;
        letters += text->drawing().textBody()->text().size();
    }
    return largest > large && letters > 0 && letters <= fewLetters;
}

HRESULT colorStrip(_Slide& slide)
{
    const auto bearsWhite = [&](Color::SchemeColor accent) {
        return drawing::contrast(Color(accent).toRgb(slide.themeAgent().interpreter()), 0xFFFFFFFF) >=
               drawing::readableContrast;
    };
    constexpr Color::SchemeColor accents[] = {Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4};
    const auto* strong = std::ranges::find_if(accents, bearsWhite);
    if (strong == std::end(accents))
        return S_OK;
    const HRESULT code = slide.setFollowMasterBackground(false);
    return failed(code) ? code : slide.background().item(1)->setFill(drawing::Fill::solid(Color(*strong)));
}
