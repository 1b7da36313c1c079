// A picture that is shown whole leaves a part of its frame free. That part shows the same picture, large and blurred.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/pictures/picture_crops.h"

namespace BEAUTIFYDOCUMENT
{

constexpr double usualBlur = 2;

// Puts the shape's picture into the frame, see cropPictureToRect(), and gives it such a ground when the fit is `Show`.
// Twips. S_FALSE for other shapes. Stands inside the caller's step.
HRESULT blurPictureImage(drawing::AbstractShape* shape, const QRectF& frame, PictureFit fit, int alignment = 0,
                         double blur = usualBlur);

} // namespace BEAUTIFYDOCUMENT
