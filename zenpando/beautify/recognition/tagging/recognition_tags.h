// Writes what the services have said of a slide onto it, so that features treat it like a slide of a template. Shapes
// that aren't there are passed over. Both stand inside the caller's step.
#pragma once

#include "zenpando/beautify/recognition/irecognizemarkingtag.h"

#include "host/base/result.h"

class QJsonObject;
class SlideRecContext;
class _Slide;

namespace beautify_ai_recognize
{

// Contents whose entries share a box get a box for each.
HRESULT markSlideTagsFromRecords(_Slide& slide, const SlideRecContext& store);
// From the answer of the merge classifier; S_FALSE when that can't be read. The durations may be null.
HRESULT markSlideTags(_Slide& slide, const QJsonObject& answer, SplitTexts split, DurationMap* durations);

inline const QString markTagTime = QStringLiteral("mark_tag_time");

} // namespace beautify_ai_recognize
