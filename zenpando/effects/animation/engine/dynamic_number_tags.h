// What numbers that count have on record. It stands in users' files and in templates: never change one.
#pragma once

#include "zenpando/document/base/tag_keys.h"

namespace TagKey
{

inline const QString dynamicNumberStart = QStringLiteral("OVO_VQ_UNIT_DYNAMIC_NUM_START");
inline const QString dynamicNumberEnd = QStringLiteral("OVO_VQ_UNIT_DYNAMIC_NUM_END");
inline const QString dynamicNumberBindDuration = QStringLiteral("OVO_VQ_UNIT_DYNAMIC_NUM_BIND_DURATION");
inline const QString dynamicNumberType = QStringLiteral("OVO_VQ_UNIT_DYNMNUM_TYPE");
inline const QString dynamicNumberDiagramType = QStringLiteral("OVO_VQ_UNIT_DYNMNUM_DGM_ANIMTYPE");
inline const QString dynamicNumberSpeed = QStringLiteral("OVO_VQ_DYNAMICNUM_SPEED");

} // namespace TagKey
