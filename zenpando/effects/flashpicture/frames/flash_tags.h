// What carousels have on record, beside TagKey::flashPictureRate.
#pragma once

#include <QString>

namespace FlashTag
{

inline const QString layout = QStringLiteral("OVO_VQ_UNIT_FLASH_PICTURE_TYPE"); // of the slide
inline const QString mode = QStringLiteral("OVO_VQ_UNIT_FLASH_PICTURE_MODE");
inline const QString times = QStringLiteral("OVO_VQ_UNIT_FLASH_PICTURE_TIMES");
inline const QString userCrop = QStringLiteral("OVO_VQ_UNIT_FLASH_PICTURE_CROP"); // of a frame's picture
inline const QString configStatus = QStringLiteral("OVO_VQ_UNIT_FLASH_PICTURE_CONFIGSTATUS");

} // namespace FlashTag
