// The names of the tags that the module keeps on shapes and slides. They stand in users' files: never change one.
#pragma once

#include <QString>

namespace TagKey
{

// The example text that a template left in a shape: the text itself, or kind and length of a prompt.
inline const QString unitPresetText = QStringLiteral("OVO_VQ_UNIT_PRESET_TEXT");
inline const QString unitPresetTextIndex = QStringLiteral("OVO_VQ_UNIT_PRESET_TEXT_INDEX");
inline const QString unitPresetTextLength = QStringLiteral("OVO_VQ_UNIT_PRESET_TEXT_LEN");

// "0": the picture's frame keeps its proportions when its place changes.
inline const QString unitPictureClipFlag = QStringLiteral("OVO_VQ_UNIT_PICTURE_CLIP_FLAG");

// On shapes of a slide that is away at a service: which shape of the open document it was.
inline const QString originalShape = QStringLiteral("REFSHAPE");
inline const QString originalShapeId = QStringLiteral("LU_OLD_SHAPE_ID");
inline const QString replacingFeature = QStringLiteral("FEATURENAME");

} // namespace TagKey
