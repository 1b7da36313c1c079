// A reading in the form that clients take: units with their shapes and ranges of characters.
#pragma once

#include "service/reading/reading.h"

QJsonObject unitsJson(const SlideContent& content, const Reading& reading, int slideId,
                      const QString& kind = QStringLiteral("normal"));
// For tags: each shape is one unit, whatever it holds. Only the entries of contents are told one by one.
QJsonObject wholeUnitsJson(const SlideContent& content, const Reading& reading, int slideId);
