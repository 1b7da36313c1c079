// Colours of the theme that show on a ground, that hide there, or that bear words.
#pragma once

#include "zenpando/document/slides/shapereader.h"

#include <optional>

namespace BEAUTIFYDOCUMENT::visible
{

bool isAccent(const drawing::Color& color);
bool isForCards(const drawing::Color& color); // hardly seen in many themes where no words stand on it

// Half as light as a white that has a little blue is a strong blue, which was grey beside a plain white.
bool isBlueGrey(const drawing::Fill& fill, const ShapeReader& reader);

// Half as light as a white with a little blue, or lighter than a navy, is a strong blue.
drawing::Color asGrey(drawing::Color shade, const ShapeReader& reader);

// As far from its ground as the lost one was. The lit half of a moon stays lighter than the other, if it can.
std::optional<drawing::Color> colorThatShows(bool isColored, const Ground& ground, const ShapeReader& reader,
                                             float former, float needed, bool wasLighter = false);
// One that somebody has picked, nearly clear enough: it goes on being that grey, whatever hue the theme's words have.
std::optional<drawing::Color> greyThatShows(const drawing::Color& own, const Ground& ground, const ShapeReader& reader,
                                            float needed);

drawing::Fill recolored(const drawing::Fill& fill, const drawing::Color& color);

// The theme's colour that can't be told from the ground, else the ground's own.
drawing::Color colorThatHides(const Ground& ground, const ShapeReader& reader);

// As faint on its ground as this contrast: in a shade of the ground's colour, else in one of what stands out from it.
drawing::Fill faintFill(const drawing::Fill& fill, const drawing::Color& plain, const Ground& ground,
                        const ShapeReader& reader, float wanted);

void setLineFill(Shape& shape, const drawing::Fill& fill);

// Light enough for the dark words on it.
std::optional<drawing::Color> paleColor(const drawing::Color& color, float needed, const ShapeReader& reader);

// A coral becomes it where it gets darker.
bool isAlarming(QRgb color);

// Dark enough for the light words that stand on it or on others like it. A design has large ones on plain accents.
std::optional<drawing::Color> bearingColor(const drawing::Color& color, const Look& before, float needed,
                                           const ShapeReader& reader);

} // namespace BEAUTIFYDOCUMENT::visible
