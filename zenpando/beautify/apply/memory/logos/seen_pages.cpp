/*
 * Answers what can be seen on a slide together with the layout and master behind it: which
 * pictures, which ground, which words and where their lines run. The searches go through
 * forEachPage, which can't be stopped, so a flag carries the first find through the remaining
 * pages. Pages::Behind leaves out the slide's own shapes, though isShownOn compares the ground in
 * either case.
 */
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"

#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textlayout.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace seen_pages
{

QByteArray pictureOf(const drawing::AbstractShape& shape)
{
    return digestOfOriginal(shownPictureOf(shape).blip().blipAtom());
}

drawing::Fill groundOf(_Slide& slide)
{
    return pageOfGround(slide).background().item(1)->fill();
}

drawing::PictureAtomPtr groundPictureOf(_Slide& slide)
{
    const drawing::Fill ground = groundOf(slide);
    // A picture that isn't stretched over the page gives null, as a ground without a picture does.
    return ground.hasBlip() && ground.isStretched() ? ground.blip().blipAtom() : nullptr;
}

bool isShownOn(_Slide& slide, const QByteArray& picture, Pages pages)
{
    const drawing::PictureAtomPtr ground = groundPictureOf(slide);
    bool isFound = ground && ground->digest() == picture;
    forEachPage(slide, [&](SlideBase& page) {
        if (pages == Pages::Behind && &page == &slide)
            return;
        for (const drawing::AbstractShape* shape : collectSlideShapes(page.shapes(), Collect::Leaves))
            isFound = isFound || (isShown(shape->api()) && pictureOf(*shape) == picture);
        // Comes last and just for the pages behind, so a find among the shapes spares the search
        // for logos within drawings.
        if (!isFound && &page != &slide)
            isFound =
                std::ranges::any_of(drawnLogosOn(page), [&](const DrawnLogo& one) { return one.name == picture; });
    });
    return isFound;
}

QString wordsOf(const drawing::AbstractShape& shape)
{
    return shape.hasText() ? wordsApartFromFields(*shape.textBody()) : QString();
}

bool saysOn(_Slide& slide, const QString& words, Pages pages)
{
    bool isFound = false;
    forEachPage(slide, [&](SlideBase& page) {
        // A placeholder of the layout or master holds a prompt that the slide doesn't show, so its
        // words don't count; those of one on the slide itself do.
        for (const drawing::AbstractShape* shape : collectSlideShapes(page.shapes(), Collect::Leaves))
            isFound = isFound || (!(pages == Pages::Behind && &page == &slide) && isShown(shape->api()) &&
                                  !(&page != &slide && shape->isPlaceholder()) && wordsOf(*shape) == words);
    });
    return isFound;
}

std::vector<QRectF> linesOf(drawing::AbstractShape& shape)
{
    constexpr double widthOfBullet = 1.2; // with the gap after it, in heights
    std::vector<QRectF> lines;
    if (shape.hasText())
        for (const text::TextSpan& line : linesWithWords(*shape.textBody())) {
            QRectF words = shape.textBody()->layout().rectangle(line.start, line.length);
            if (const text::PropertySet paragraph = shape.textBody()->paragraphProperties(line.start);
                paragraph.bulletKind() != 0) {
                const double gap = paragraph.get(text::TextDistance);
                const double most = widthOfBullet * words.height();
                words.setLeft(words.left() - (gap > 0 ? std::min(gap, most) : most));
            }
            lines.push_back(shapeToPage(shape).mapRect(words));
        }
    return lines;
}

} // namespace seen_pages
