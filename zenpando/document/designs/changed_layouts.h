// Layouts for slides that need another one than those they share theirs with.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <functional>

class CustomLayout;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// The slide takes a copy of its layout with this change, and others go on with theirs. Slides that want the same change
// share one copy, which is known by the tag and what that says of the change. Inside the caller's step.
HRESULT takeChangedLayout(_Slide& slide, const QString& tag, const QString& way,
                          const std::function<HRESULT(CustomLayout&)>& change);

} // namespace BEAUTIFYDOCUMENT
