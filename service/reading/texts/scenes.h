// What a presentation is for, by the words that say most about it.
#pragma once

#include <QString>

QString sceneOf(const QString& lowerCaseText); // "education", "business", "technology", "health", else "general"
bool isFestive(const QString& lowerCaseText);  // feasts, customs, children
