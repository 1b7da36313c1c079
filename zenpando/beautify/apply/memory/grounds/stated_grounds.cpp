#include "zenpando/beautify/apply/memory/grounds/stated_grounds.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

static bool areAlike(const QImage& one, const QImage& other)
{
    constexpr int seen = 4; // of 255
    for (int y = 0; y < one.height(); ++y)
        for (int x = 0; x < one.width(); ++x)
            if (BEAUTIFYDOCUMENT::differenceBetween(one.pixel(x, y), other.pixel(x, y)) > seen)
                return false;
    return true;
}

HRESULT dropStatedGround(_Slide& slide)
{
    constexpr QSize size(160, 90);
    if (slide.followMasterBackground() == TriTrue && !slide.hasOwnColorMapping() && !slide.hasOwnColorScheme())
        return S_FALSE;
    const QImage stated = drawing::paintSlide(slide, size);
    const HRESULT code = slide.presentation().transactionTool().change([&] {
        HRESULT done = slide.setFollowMasterBackground(true);
        for (const auto step : {&_Slide::dropColorScheme, &_Slide::dropColorMapping})
            if (!failed(done))
                done = (slide.*step)();
        return failed(done) || !areAlike(stated, drawing::paintSlide(slide, size)) ? E_FAIL : S_OK;
    });
    return failed(code) ? S_FALSE : S_OK;
}
