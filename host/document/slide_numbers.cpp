/*
 * Works out the number a slide shows from its index and the presentation's firstSlideNum
 * attribute, which counts as 1 when missing, and changes that attribute within a transaction.
 */
#include "host/document/slide_numbers.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/package/journal.h"

namespace
{

const char firstNumber[] = "firstSlideNum";

int firstNumberOf(const _Presentation& presentation)
{
    const package::Part* main = presentation.package().mainPart();
    return main ? main->root().attribute(firstNumber).as_int(1) : 1;
}

} // namespace

int shownNumber(const _Slide& slide)
{
    // Slide 3 with a first number of 5 shows 3 + 5 - 1 = 7.
    return slide.isFree() ? 0 : slide.index() + firstNumberOf(slide.presentation()) - 1;
}

HRESULT setFirstNumber(_Presentation& presentation, int number)
{
    if (presentation.isClosed())
        return E_FAIL;
    if (number < 0)
        return E_INVALIDARG;
    if (number == firstNumberOf(presentation))
        return S_FALSE;
    return presentation.transactionTool().change([&] {
        presentation.journal().setAttribute(presentation.package().mainPart()->root(), firstNumber, number);
        return S_OK;
    });
}
