// The user's pictures, tables, charts and videos go to the place that a template keeps for them.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

// On a picture that only keeps a place until the user has one of his own.
inline const QString greyPictureTag = QStringLiteral("OVO_VQ_UNIT_PLACING_PICTURE_PLACEHOLDER");

bool isObjectUnit(const KPandoBeautifyUnit& unit);
// Its ground shows in no small part of it, whether the file or a clear colour says so.
bool isCutOut(drawing::AbstractShape& picture);

// One picture fills a place that shows or expects one. Other objects stand where it stood, several side by side, and
// the place goes. S_FALSE: it is gone already, or the sources have no shapes.
HRESULT applyObjectUnit(ApplyState& state, const Units& sources, KPandoBeautifyUnit& place);
