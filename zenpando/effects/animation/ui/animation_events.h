// What the ribbon's tab of animations reports of its use. Most sessions report nothing: who does is drawn once.
#pragma once

#include "zenpando/web/utils/telemetry.h"

enum class EventSampling : int { Always = 0, OneInTen = 1, OneInHundred = 2, OneInThousand = 3 };
bool isAnimationTabEventSampled(EventSampling level);

void postSampledAnimationEvent(const QString& name, EventArgs& args);
void postAnimationTabEvent(const QString& name, EventArgs& args);
void postGalleryDisplayEvent();
void postDeleteClickEvent();
