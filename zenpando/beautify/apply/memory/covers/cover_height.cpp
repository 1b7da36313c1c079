/*
 * Moves the words of a cover to the middle of the page when large art of its design, beside which
 * they stood high or low, is gone. The constructor notes how the words stood to the art, and
 * keep() compares this with the slide after the change. So the object has to be made before the
 * change and keep() called after it.
 */
#include "zenpando/beautify/apply/memory/covers/cover_height.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double middle = 0.46; // of the page's height, as it looks

bool isLarge(const QRectF& art, const _Slide& slide)
{
    constexpr double least = 0.05; // of the page
    // What hangs over the edge of the page doesn't count. On a page of 960 by 540 more than 25920
    // is needed, so a strip across it is large when 80 high and isn't when 20 high.
    const QRectF page({}, slide.size()), seen = art & page;
    return seen.width() * seen.height() > least * page.width() * page.height();
}

bool hasArtBelow(_Slide& slide, const QRectF& words)
{
    return std::ranges::any_of(artBeside(slide, words),
                               [&](const QRectF& art) { return art.top() > words.bottom() && isLarge(art, slide); });
}

// It may be of thin lines.
bool hasHigherArt(_Slide& slide, const QRectF& words)
{
    // Lines that are each too small count by the rectangle around them all.
    QRectF all;
    for (const QRectF& art : artBeside(slide, words))
        if (art.top() < words.top())
            all |= art;
    return isLarge(all, slide);
}

// Nothing of the user's is above them.
bool isLowCover(_Slide& slide, const QRectF& words)
{
    constexpr double low = 0.55; // of the page's height
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    return words.center().y() > low * slide.size().height() &&
           std::ranges::any_of(shapes,
                               [](const Shape* shape) {
                                   return PlaceholderKind(shape->placeholderKind()) == PlaceholderKind::Subtitle;
                               }) &&
           std::ranges::none_of(shapes, [&](const Shape* shape) {
               const QRectF frame = shape->frame();
               return !shape->drawing().hasText() && isShown(*shape) && frame.top() < words.top() &&
                      frame.left() < words.right() && frame.right() > words.left();
           });
}

} // namespace

CoverHeight::CoverHeight(_Slide& slide)
    : m_stoodAboveArt(isCoverOfWords(slide) && hasArtBelow(slide, CoverWords(slide).place()))
    , m_stoodLowByArt(false)
{
    const QRectF words = CoverWords(slide).place();
    m_stoodLowByArt = isLowCover(slide, words) && hasHigherArt(slide, words);
}

void CoverHeight::keep(_Slide& slide) const
{
    const CoverWords words(slide);
    const QRectF place = words.place();
    // Words centred at 400 on a height of 540 get 248.4 - 400, about 152 upwards. For low words
    // the way is negative by itself, as 0.55 is further down than 0.46, while goesDown has to ask
    // for its sign.
    const double way = middle * slide.size().height() - place.center().y();
    const bool goesDown = m_stoodAboveArt && way > 0 && isCoverOfWords(slide) && !hasArtBelow(slide, place);
    const bool goesUp = m_stoodLowByArt && isLowCover(slide, place) && !hasHigherArt(slide, place);
    if (!goesDown && !goesUp)
        return;
    slide.presentation().transactionTool().change([&] { return words.move(way); });
}
