#include "zenpando/beautify/apply/memory/logos/keptlogos.h"

#include "zenpando/beautify/apply/memory/grounds/covered_art.h"
#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Rings or dots of the new look in the corner that the logo has. They are seen as one, and go as one.
void KeptLogos::removeOrnamentsAt(const QRectF& logo, _Slide& slide) const
{
    constexpr double largest = 0.3, largestOfTwo = 0.45; // of either side of the page
    constexpr double gap = 0.4;                          // of the logo's height
    const QSizeF size = slide.size();
    const auto isWithin = [&](const QRectF& art, double share) {
        return art.width() <= share * size.width() && art.height() <= share * size.height();
    };
    struct Ornament {
        Shape* shape;
        QRectF frame;
    };
    std::vector<Ornament> ornaments;
    std::vector<QRectF> words;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText())
            words.push_back(shapeWordBounds(leaf->api()));
    const auto isUnderWords = [&](const QRectF& frame) {
        return std::ranges::any_of(words, [&](const QRectF& one) { return one.intersects(frame); });
    };
    for (SlideBase* page = &slide; page;
         page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage()) {
        if (page != &slide && std::ranges::find(m_pages, page) != m_pages.end())
            continue; // its ornaments stood beside the logo before, and do so on other slides
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (const QRectF frame = thickened(seenFrame(leaf->api())) & QRectF({}, size);
                (page != &slide || !m_shapes.contains(leaf->id())) && !isUnderWords(frame) && isShown(leaf->api()) &&
                !leaf->api().isPlaceholder() && !leaf->hasText() && !leaf->isPicture() && !frame.isEmpty() &&
                isWithin(frame, largestOfTwo))
                ornaments.push_back({&leaf->api(), frame});
    }
    const double near = gap * logo.height();
    QRectF place = logo;
    for (bool grows = true; grows;) {
        grows = false;
        for (const Ornament& one : ornaments)
            if (!place.contains(one.frame) && one.frame.intersects(place.adjusted(-near, -near, near, near))) {
                place |= one.frame;
                grows = true;
            }
    }
    const auto others =
        std::ranges::partition(ornaments, [&](const Ornament& one) { return place.contains(one.frame); });
    const auto areaOf = [](const auto& some) {
        QRectF area;
        for (const Ornament& one : some)
            area |= one.frame;
        return area;
    };
    const QRectF art = areaOf(std::ranges::subrange(ornaments.begin(), others.begin())), rest = areaOf(others);
    const bool hasLike = rest.width() > art.width() / 2 && rest.height() > art.height() / 2; // in another corner
    if (!isWithin(art, hasLike ? largestOfTwo : largest))
        return; // a pattern
    ornaments.erase(others.begin(), others.end());
    std::vector<int> ofLayout;
    for (const Ornament& one : ornaments)
        if (&one.shape->page() == slide.master())
            return; // other slides show them, too
        else if (&one.shape->page() == slide.layout())
            ofLayout.push_back(one.shape->id());
    if (!ofLayout.empty() && failed(takeLayoutWithout(ofLayout, slide)))
        return;
    for (const Ornament& one : ornaments)
        if (&one.shape->page() == &slide)
            one.shape->setVisible(false);
}

// A large sun that rises beside the words would send the logo to another corner than on all other slides. A little
// lower it is the same sun.
void KeptLogos::lowerArtBelow(const QRectF& logo, _Slide& slide) const
{
    constexpr double aside = 12, above = 8, step = 4; // points
    constexpr double furthest = 0.25;                 // of the page's height
    constexpr double ground = 0.9;                    // of the page's width
    const QRectF around = logo.adjusted(-aside, -above, aside, above), page({}, slide.size());
    std::vector<Shape*> art = slide.shapes().range().shapes();
    std::erase_if(art, [&](Shape* shape) {
        return m_shapes.contains(shape->id()) || !isShown(*shape) || shape->isPlaceholder() ||
               shape->drawing().hasText() || shape->drawing().isPicture() || shape->width() >= ground * page.width() ||
               page.contains(shape->frame());
    });
    const auto isInTheWay = [&](Shape* shape) {
        return std::ranges::any_of(placesOnPage(*shape), [&](const QRectF& part) { return part.intersects(around); });
    };
    const auto lower = [&](double way) {
        for (Shape* shape : art)
            shape->setTop(shape->top() + float(way));
    };
    if (std::ranges::any_of(art, [&](const Shape* shape) { return shape->frame().center().y() < logo.bottom(); }))
        return;
    double down = 0;
    for (; down <= furthest * page.height() && std::ranges::any_of(art, isInTheWay); down += step)
        lower(step);
    if (down > furthest * page.height())
        lower(-down);
}

// A wave along the foot of the page has words on it, which the new look's stripe there would cross.
void KeptLogos::removeStripesIn(const QRectF& logo, _Slide& slide) const
{
    constexpr double same = 1; // points
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const QRectF frame = seenFrame(leaf->api()); !m_shapes.contains(leaf->id()) && !leaf->hasText() &&
                                                         !leaf->isPicture() && isStripeAtEdge(frame, slide.size()) &&
                                                         logo.adjusted(-same, -same, same, same).contains(frame))
            leaf->api().setVisible(false);
}
