/*
 * Gives white or light papers to logos on dark grounds so that they match their neighbours and
 * their copies on other slides, and tells whether a logo is shown bare on white elsewhere. Both
 * ways in start from the small pictures of a slide and know a logo by the digest of its original
 * picture. layPapersAlike goes through the rows of each slide first and through the copies of each
 * logo afterwards, so papers from the first pass count in the second.
 */
#include "zenpando/theme/colour/alike_logos.h"

#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_halos.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

bool hasLightPaper(Shape& logo)
{
    return hasPaper(logo) && !hasHalo(logo) && logo.fill() != darkPaper();
}

std::vector<Shape*> smallPicturesOf(_Slide& slide)
{
    constexpr double largest = 0.08; // of the page
    // Sizes are compared by area: on a page of 960 by 540 a picture has to stay below 41472, so
    // one of 240 by 106 is small enough.
    const double page = slide.size().width() * slide.size().height();
    std::vector<Shape*> pictures;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Shape& shape = leaf->api(); leaf->isPicture() && leaf->mediaType() < 0 && isShown(shape) &&
                                        shape.width() * shape.height() < largest * page)
            pictures.push_back(&shape);
    return pictures;
}

bool areInOneRow(const Shape& one, const Shape& other)
{
    const QRectF first = one.frame(), second = other.frame();
    // Two pictures 50 high are in one row while their centres are less than 25 apart. The lower
    // height decides, so a tall picture doesn't draw in everything beside it.
    return std::abs(first.center().y() - second.center().y()) < std::min(first.height(), second.height()) / 2;
}

void layPaperLike(const Shape& fellow, Shape& logo)
{
    const std::optional<QColor> ground = SlideGrounds(logo.page(), SlideGrounds::PageAlone).behind(logo.frame());
    // A ground that can't be determined, or one too close to white for a white paper to stand out,
    // leaves the logo without paper.
    if (ground && drawing::contrast(ground->rgb(), 0xFFFFFFFF) >= drawing::visibleContrast)
        showOnPaper(logo, fellow.fill(), ground->rgb());
}

} // namespace

bool standsOnWhiteElsewhere(Shape& logo)
{
    constexpr int fewest = 2;       // slides
    constexpr float nearly = 1.25f; // contrast to white
    // Going by the original lets a recoloured copy count as the same logo.
    const auto pictureOf = [](Shape& shape) { return digestOfOriginal(shape.drawing().picture().blip().blipAtom()); };
    if (logo.page().kind() != PageKind::Slide)
        return false;
    auto& slide = static_cast<_Slide&>(logo.page());
    const QByteArray own = pictureOf(logo);
    int count = 0;
    for (_Slide* other : BEAUTIFYDOCUMENT::slidesAround(slide)) {
        if (count >= fewest)
            break;
        const auto isOnWhite = [&](Shape* shape) {
            if (pictureOf(*shape) != own || hasPaper(*shape))
                return false;
            const std::optional<QColor> ground = SlideGrounds(*other, SlideGrounds::PageAlone).behind(shape->frame());
            return ground && drawing::contrast(ground->rgb(), 0xFFFFFFFF) < nearly;
        };
        // A slide adds one at most, however often it shows the logo, and the logo's own slide adds
        // none.
        count += other != &slide && std::ranges::any_of(smallPicturesOf(*other), isOnWhite);
    }
    return count >= fewest;
}

void layPapersAlike(const std::vector<_Slide*>& slides)
{
    std::vector<std::vector<Shape*>> pictures; // by slide
    for (_Slide* slide : slides)
        if (!slide->isFree())
            pictures.push_back(smallPicturesOf(*slide));
    const auto hasPapers = [](const std::vector<Shape*>& some) {
        return std::ranges::any_of(some, [](Shape* picture) { return hasLightPaper(*picture); });
    };
    // Both passes copy a light paper that is already there, so without one they have nothing to
    // do.
    if (std::ranges::none_of(pictures, hasPapers))
        return;
    std::map<QByteArray, std::vector<Shape*>> logos; // by picture
    for (const std::vector<Shape*>& some : pictures) {
        // The models are chosen before this slide gets new papers. Otherwise a paper could pass
        // from picture to picture down a staggered row.
        std::vector<Shape*> onPaper = some;
        std::erase_if(onPaper, [](Shape* picture) { return !hasLightPaper(*picture) || hasCard(*picture); });
        for (Shape* picture : some) {
            const auto fellow =
                std::ranges::find_if(onPaper, [&](const Shape* other) { return areInOneRow(*other, *picture); });
            if (fellow != onPaper.end() && !hasPaper(*picture))
                layPaperLike(**fellow, *picture);
            logos[digestOfOriginal(picture->drawing().picture().blip().blipAtom())].push_back(picture);
        }
    }
    for (auto& [picture, same] : logos) {
        const auto others = std::ranges::partition(same, [](Shape* logo) { return hasLightPaper(*logo); });
        // Only a majority is followed: with papers on two of three copies the third gets one, with
        // two of four nothing happens. The majority also makes sure that the front, after the
        // partition, is a copy with light paper.
        if (2 * others.size() < same.size())
            for (Shape* logo : others)
                layPaperLike(*same.front(), *logo);
    }
}

} // namespace theme_color
