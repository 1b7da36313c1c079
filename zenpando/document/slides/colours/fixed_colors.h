// Decks whose colours were picked by hand: new ones of the theme would reach little of what they show.
#pragma once

#include <QRgb>

#include <optional>

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

// By area, of all that stands out from white paper: fills, letters and grounds. What looks like a colour of the theme
// follows it, whatever it states.
bool showsFixedColors(_Presentation& deck);

// One in the hue that most of this has, whoever has picked it; none for a deck in greys.
std::optional<QRgb> mainColor(_Presentation& deck);

} // namespace BEAUTIFYDOCUMENT
