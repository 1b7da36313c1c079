// A text box that came without words may say what belongs into it, as placeholders do: it shows while the slide is
// edited, goes with the first letter, and is never in a show or a picture.
#pragma once

#include "host/base/result.h"

#include <QString>

class Shape;

QString ownPrompt(const Shape& shape);                   // empty when it has none
HRESULT askForText(Shape& shape, const QString& prompt); // in place of its text, in the look of that
