// What the widgets of the bar share: their look in the skin and their animations.
#pragma once

#include <QSize>
#include <QVariant>

class QAnimationGroup;

namespace slide_theme
{

QString joinThemeClass(const QString& base, const QString& suffix);
QString toastClass(const char* suffix = "");
int toastPixels(const char* suffix, const QString& entry, int otherwise); // scaled for the screen
QSize toastIconSize(const char* suffix);
int toastFadeTime(); // ms

// Adds a linear one to the group. Nothing without a target or a group.
void createPropertyAnimation(QObject* target, QAnimationGroup* group, const QByteArray& property, const QVariant& start,
                             const QVariant& end, int durationMs);

} // namespace slide_theme
