// A reading in the form that clients take: units with their shapes and ranges of characters.
#pragma once

#include "service/reading/reading.h"

QJsonObject unitsJson(const SlideContent& content, const Reading& reading, int slideId);
