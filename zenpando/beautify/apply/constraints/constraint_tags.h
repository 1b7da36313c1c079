// What templates write on shapes for their constraints alone.
#pragma once

#include "zenpando/document/base/tag_keys.h"

namespace TagKey
{

// Shapes that a slide's constraint speaks of have a number here.
inline const QString adjustLayoutId = QStringLiteral("OVO_VQ_UNIT_ADJUSTLAYOUT_ID");
inline const QString unitMinimumFontSize = QStringLiteral("OVO_VQ_UNIT_PRESET_TEXT_FONT_MINSIZE"); // points
// The size that a picture had in the template: "height*width" in hundredths of a centimetre.
inline const QString unitValue = QStringLiteral("OVO_VQ_UNIT_VALUE");

} // namespace TagKey
