// Without a compositor nothing of a window is translucent: its shadow would be a black frame.
#pragma once

#include <QMargins>

class QWidget;

bool hasCompositor();
void cutOffShadow(QWidget& window, const QMargins& shadow, double radius); // where it would be black
