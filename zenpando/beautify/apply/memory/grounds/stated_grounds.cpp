/*
 * Takes grounds off slides so that they follow their master again. One function does so for a
 * single slide where the painted page stays nearly the same, the other for slides that share a
 * light ground picture under a dark master.
 */
#include "zenpando/beautify/apply/memory/grounds/stated_grounds.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/pictureatom.h"
#include "host/drawing/slidepainter.h"

#include <QHash>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

HRESULT dropStatedGround(_Slide& slide)
{
    constexpr QSize size(160, 90);
    constexpr int seen = 4; // of 255
    if (slide.followMasterBackground() == TriTrue && !slide.hasOwnColorMapping() && !slide.hasOwnColorScheme())
        return S_FALSE;
    const QImage stated = drawing::paintSlide(slide, size);
    // A trial: background, scheme and mapping are dropped and the slide is painted again. A
    // difference beyond the tolerance fails the step with E_FAIL, which the caller gets as
    // S_FALSE, just like an error on the way.
    const HRESULT code = slide.presentation().transactionTool().change([&] {
        HRESULT done = slide.setFollowMasterBackground(true);
        for (const auto step : {&_Slide::dropColorScheme, &_Slide::dropColorMapping})
            if (!failed(done))
                done = (slide.*step)();
        return failed(done) || !picturesMatch(stated, drawing::paintSlide(slide, size), seen) ? E_FAIL : S_OK;
    });
    return failed(code) ? S_FALSE : S_OK;
}

HRESULT dropLightGroundsInTheDark(const std::vector<_Slide*>& slides)
{
    constexpr double mostly = 0.5;
    const auto isOnLight = [](_Slide& slide) {
        return shareOf(drawing::paintSlide(slide, smallPage, {.paintsText = false, .paintsOwnShapes = false}),
                       isLight) > mostly;
    };
    // Keyed by the picture's digest, so the same picture on two slides makes one group and goes
    // from both, while one that a single slide has stays.
    QHash<QByteArray, std::vector<_Slide*>> grounds;
    for (_Slide* slide : slides)
        if (slide->followMasterBackground() != TriTrue && isPageDark(*slide->master()))
            if (const drawing::PictureAtomPtr picture = groundPictureOf(*slide); picture && isOnLight(*slide))
                grounds[picture->digest()].push_back(slide);
    for (const std::vector<_Slide*>& alike : std::as_const(grounds))
        for (_Slide* slide : alike)
            if (alike.size() > 1)
                if (const HRESULT code = slide->setFollowMasterBackground(true); failed(code))
                    return code;
    return S_OK;
}
