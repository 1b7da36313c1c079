#include "zenpando/beautify/apply/memory/covers/cover_height.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool hasArtBelow(_Slide& slide, const QRectF& words)
{
    constexpr double least = 0.05; // of the page
    const QRectF page({}, slide.size());
    return std::ranges::any_of(artBeside(slide, words), [&](const QRectF& art) {
        const QRectF seen = art & page;
        return art.top() > words.bottom() && seen.width() * seen.height() > least * page.width() * page.height();
    });
}

} // namespace

CoverHeight::CoverHeight(_Slide& slide)
    : m_stoodAboveArt(isCoverOfWords(slide) && hasArtBelow(slide, CoverWords(slide).place()))
{
}

void CoverHeight::keep(_Slide& slide) const
{
    constexpr double middle = 0.46; // of the page's height, as it looks
    if (!m_stoodAboveArt || !isCoverOfWords(slide))
        return;
    const CoverWords words(slide);
    const QRectF place = words.place();
    const double way = middle * slide.size().height() - place.center().y();
    if (way <= 0 || hasArtBelow(slide, place))
        return;
    slide.presentation().transactionTool().change([&] { return words.move(way); });
}
