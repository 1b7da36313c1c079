// Lets the user take a colour from anywhere on the screen.
#pragma once

#include <QColor>

class QWidget;

QColor pickScreenColor(QWidget* parent); // invalid after Esc, and where the screen can't be read
