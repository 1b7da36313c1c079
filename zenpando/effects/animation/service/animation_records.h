// The record of an animation template as pages hand it over.
#pragma once

#include <QVariantMap>

struct KMatchTemplateInfo;

// In place of what the record held. False for an empty map, which changes nothing.
bool readAnimationRecord(KMatchTemplateInfo& info, const QVariantMap& record, int screenType);
