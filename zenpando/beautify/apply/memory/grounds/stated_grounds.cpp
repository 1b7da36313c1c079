#include "zenpando/beautify/apply/memory/grounds/stated_grounds.h"

#include "zenpando/document/pictures/pictures.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

HRESULT dropStatedGround(_Slide& slide)
{
    constexpr QSize size(160, 90);
    constexpr int seen = 4; // of 255
    if (slide.followMasterBackground() == TriTrue && !slide.hasOwnColorMapping() && !slide.hasOwnColorScheme())
        return S_FALSE;
    const QImage stated = drawing::paintSlide(slide, size);
    const HRESULT code = slide.presentation().transactionTool().change([&] {
        HRESULT done = slide.setFollowMasterBackground(true);
        for (const auto step : {&_Slide::dropColorScheme, &_Slide::dropColorMapping})
            if (!failed(done))
                done = (slide.*step)();
        return failed(done) || !BEAUTIFYDOCUMENT::picturesMatch(stated, drawing::paintSlide(slide, size), seen) ? E_FAIL
                                                                                                                : S_OK;
    });
    return failed(code) ? S_FALSE : S_OK;
}
