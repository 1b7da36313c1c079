// The one rule by which colour schemes are made of a few colours.
#pragma once

#include <QColor>
#include <QStringList>
#include <QVector>

enum class Harmony { OneHue, Neighbours, Complement, Triad };
enum class Mood { Bright, Soft, Deep };

constexpr int LargestChoice = 3;

// Twelve colours "RRGGBB" in the order of a theme's scheme. The given ones, one to three, are the first accents as they
// are. All text can be read on both grounds of its kind, the added accents stand out on light and on dark ones, and no
// accent looks like the one before it.
QStringList makeScheme(const QVector<QColor>& given, Harmony harmony, Mood mood);
