// Without a compositor nothing of a window is translucent: its shadow would be a black frame.
#pragma once

#include <QMargins>

class QPainterPath;
class QWidget;

bool hasCompositor();
void cutOut(QWidget& window, const QPainterPath& shape);                   // what lies around it would be black
void cutOffShadow(QWidget& window, const QMargins& shadow, double radius); // where it would be black
