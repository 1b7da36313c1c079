/*
 * Resolves the parameters of a conversion to a living slide, and reports a null or closed
 * presentation and an index without a slide under the same error code.
 */
#include "zenpando/convert/slide/convertparams.h"

#include "host/document/presentation.h"

namespace slide_convert
{

_Slide& slideOf(const ConvertParams& params)
{
    if (!params.presentation || params.presentation->isClosed())
        throw ConvertException("Presentation is null", InputUnreachable);
    if (_Slide* slide = params.presentation->slides().item(params.slideIndex))
        return *slide;
    throw ConvertException("Slide is null", InputUnreachable);
}

} // namespace slide_convert
